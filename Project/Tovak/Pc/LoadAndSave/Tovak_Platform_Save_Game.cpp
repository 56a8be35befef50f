/*
 * Keeps a profile's saves as files, each made of a signature, an info chunk and compressed
 * contents. A slot's file is first staged beside its final place and later renamed by
 * CommitStagedFiles; until then readers accept either place, provided the info in the file matches
 * the one wanted. An in-game save consists of two such files, the world and the restart block,
 * while a quick save packs both into one, written by a queued job. Loading compares a digest of
 * the contents with the info before any block is adopted.
 */
#include "LoadAndSave/Tovak_Platform_Save_Game.h"

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "ChunkSystem/Tovak_Platform_Chunk_Profile.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_RecordCursor.h"
#include "FileAccess/Mireo_Huffman.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "LoadAndSave/Tovak_Save_Game.h"

#include <atomic>

namespace
{
constexpr const char* SAVES_STAGED_SUFFIX = ".new";
constexpr size_t SAVES_HEAD_SIZE = MIREO_FILE_SIGNATURE_SIZE + Tovak_Save_Game::GetInfoChunkSize();

// Set by the queued job and collected by TakeQuickSaveFailure, as the job has no caller to return
// a result to.
std::atomic<bool> s_bQuickSaveFailed = false;

// Signature, info and packed contents, at once.
bool Saves_WriteFile( const std::string& xPath, const Tovak_Save_Game_Info& xInfo, std::span<const uint8_t> aucContents )
{
    // The file is put together in memory, so that compression or writing to the record can fail
    // before the disk is touched.
    const std::vector<uint8_t> aucPackage = HuffmanCompression( aucContents );
    std::vector<uint8_t> aucFile;
    aucFile.reserve( SAVES_HEAD_SIZE + aucPackage.size() );
    Mireo_RecordCursor xFile = Mireo_RecordCursor::Writer( aucFile );
    xFile.WriteBytes( { reinterpret_cast<const uint8_t*>( MIREO_FILE_SIGNATURE.data() ), MIREO_FILE_SIGNATURE.size() } );
    Tovak_Save_Game::WriteInfoChunk( xFile, xInfo );
    xFile.WriteBytes( aucPackage );
    return !aucPackage.empty() && !xFile.HasFailed() && Mireo_Os::WriteFile( xPath.c_str(), aucFile.data(), aucFile.size() );
}

Tovak_Save_Game_Info Saves_WithKind( Tovak_Save_Game_Info xInfo, Tovak_Save_Kind eKind )
{
    xInfo.m_eKind = eKind;
    return xInfo;
}

// The infos that head its files.
std::vector<Tovak_Save_Game_Info> Saves_GetParts( const Tovak_Save_Game_Info& xInfo )
{
    // The restart part comes last; LoadGame fetches it with back(), which for other kinds is the
    // only part.
    if ( xInfo.m_eKind == TOVAK_SAVE_IN_GAME )
        return { xInfo, Saves_WithKind( xInfo, TOVAK_SAVE_RESTART ) };
    return { xInfo };
}

// In its place, or staged.
std::optional<std::string> Saves_FindFile( const std::string& xFolder, const Tovak_Save_Game_Info& xPart )
{
    const std::string xPlace = Tovak_Platform_Save_Game::GetFilePath( xFolder, xPart );
    for ( const std::string& xPath : { xPlace, xPlace + SAVES_STAGED_SUFFIX } )
    {
        const std::optional<Tovak_Save_Game_Info> xOnDisk = Tovak_Platform_Save_Game::ReadSaveInfo( xPath.c_str() );
        // The name alone isn't enough: after staging, an older save may still lie in the final
        // place, and the comparison leads past it to the staged file.
        if ( xOnDisk && Tovak_Save_Game::Equals( *xOnDisk, xPart ) )
            return xPath;
    }
    return std::nullopt;
}

// The contents, into an empty block.
bool Saves_ReadFile( const std::string& xPath, Mireo_SaveBlock& xBlock )
{
    std::vector<uint8_t> aucFile;
    if ( !Mireo_Os::ReadFile( xPath.c_str(), aucFile ) )
        return false;

    Mireo_RecordCursor xFile = Mireo_RecordCursor::Reader( aucFile );
    xFile.Skip( MIREO_FILE_SIGNATURE_SIZE );
    // Skips the info chunk by its own size, not today's, so the contents are found behind a
    // shorter chunk as well. Peek leaves the cursor at the header.
    xFile.Skip( xFile.Peek<Mireo_ChunkHeader>().m_uSize );
    const std::span<const uint8_t> aucPackage = xFile.ReadBytes( xFile.GetBytesLeft() );
    const std::optional<HuffmanPackage> xPackage = HuffmanPackage::Read( aucPackage );
    // An unreadable package leaves no block to unpack into, and the function fails.
    uint8_t* const pucContents = xPackage ? xBlock.Allocate( xPackage->UncompressedDataSize ) : nullptr;
    return pucContents &&
           HuffmanDecompressToBuffer( aucPackage, { pucContents, static_cast<size_t>( xPackage->UncompressedDataSize ) } );
}

bool Saves_ReadPart( const std::string& xFolder, const Tovak_Save_Game_Info& xPart, Mireo_SaveBlock& xBlock )
{
    const std::optional<std::string> xPath = Saves_FindFile( xFolder, xPart );
    return xPath && Saves_ReadFile( *xPath, xBlock );
}

std::span<const uint8_t> Saves_GetContents( const Mireo_SaveBlock& xBlock )
{
    // A block's bytes begin with a signature, which files carry in their own head, so it is left
    // out here.
    return xBlock.GetBytes().subspan( MIREO_FILE_SIGNATURE_SIZE );
}

// The rest of a quick save's file, or so many bytes of it, into an empty block.
bool Saves_TakeContents( Mireo_RecordCursor& xContents, uint32_t uSize, Mireo_SaveBlock& xBlock )
{
    const std::span<const uint8_t> aucBytes = xContents.ReadBytes( uSize );
    // A size beyond the bytes that are left makes the cursor fail, and then nothing is allocated.
    uint8_t* const pucBlock = xContents.HasFailed() || aucBytes.empty() ? nullptr : xBlock.Allocate( int( aucBytes.size() ) );
    if ( pucBlock )
        std::ranges::copy( aucBytes, pucBlock );
    return pucBlock;
}
}

std::string Tovak_Platform_Save_Game::GetFilePath( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo )
{
    return xFolder + '\\' + Tovak_Save_Game::GetFileName( xInfo );
}

// ---- Writing

bool Tovak_Platform_Save_Game::StageSaveFile( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo,
                                              const Mireo_SaveBlock& xBlock )
{
    // Leaves the file in the final place alone, so the slot's earlier save can still be read until
    // the new one is committed.
    return Saves_WriteFile( GetFilePath( xFolder, xInfo ) + SAVES_STAGED_SUFFIX, xInfo, Saves_GetContents( xBlock ) );
}

// Can be repeated after a failure: parts already renamed are found in place and passed over.
bool Tovak_Platform_Save_Game::CommitStagedFiles( const std::string& xFolder, const Tovak_Save_Game_Info& xListed )
{
    return std::ranges::all_of( Saves_GetParts( xListed ), [&]( const Tovak_Save_Game_Info& xPart ) {
        const std::string xPlace = GetFilePath( xFolder, xPart );
        // If neither file matches, the final place is assumed and there is nothing to rename, so
        // true means that no rename failed and not that the save exists.
        const std::string xPath = Saves_FindFile( xFolder, xPart ).value_or( xPlace );
        return xPath == xPlace || Mireo_Os::RenameFile( xPath.c_str(), xPlace.c_str() );
    } );
}

// Removes the slot's final and staged files of all three kinds, except one file for each part of
// the listed save. For a listed in-game save, one restart and one in-game file stay and both
// intermission files go. Without a listed save everything goes.
void Tovak_Platform_Save_Game::DeleteUnlistedFiles( const std::string& xFolder, const Tovak_Save_Game_Info& xSlot,
                                                    const Tovak_Save_Game_Info* pxListed )
{
    const std::vector<Tovak_Save_Game_Info> axListed =
        pxListed ? Saves_GetParts( *pxListed ) : std::vector<Tovak_Save_Game_Info>();
    for ( const Tovak_Save_Kind eKind : { TOVAK_SAVE_RESTART, TOVAK_SAVE_IN_GAME, TOVAK_SAVE_INTERMISSION } )
    {
        const std::string xPlace = GetFilePath( xFolder, Saves_WithKind( xSlot, eKind ) );
        const auto pxPart = std::ranges::find( axListed, eKind, &Tovak_Save_Game_Info::m_eKind );
        // Keeps whichever file holds the listed info, even if it is still staged, and then the
        // outdated file in the final place is deleted. If none matches, the final place is spared.
        const std::string xKept = pxPart == axListed.end() ? "" : Saves_FindFile( xFolder, *pxPart ).value_or( xPlace );
        for ( const std::string& xPath : { xPlace, xPlace + SAVES_STAGED_SUFFIX } )
        {
            if ( xPath != xKept )
                Mireo_Os::DeleteFile( xPath.c_str() );
        }
    }
}

void Tovak_Platform_Save_Game::DeleteAllSaves( const std::string& xFolder )
{
    // The modes are single bits, so shifting moves on to the next one.
    for ( int iMode = TOVAK_GAME_MODE_SINGLE_PLAYER; iMode <= TOVAK_GAME_MODE_ASSASSINATION; iMode <<= 1 )
    {
        Tovak_Save_Game_Info xSlot = { .m_eGameModeType = Tovak_Game_Mode_Type( iMode ) };
        for ( ; xSlot.m_iSlot < TOVAK_SAVE_SLOTS_PER_SET; ++xSlot.m_iSlot )
            DeleteUnlistedFiles( xFolder, xSlot, nullptr );
    }
    // Quick saves have only these two paths, as all modes but local co-op share the first.
    for ( const Tovak_Game_Mode_Type eMode : { TOVAK_GAME_MODE_SINGLE_PLAYER, TOVAK_GAME_MODE_COOP_LOCAL } )
        Mireo_Os::DeleteFile( GetQuickSavePath( xFolder, eMode ).c_str() );
}

// ---- The quick save

std::string Tovak_Platform_Save_Game::GetQuickSavePath( const std::string& xFolder, Tovak_Game_Mode_Type eMode )
{
    return xFolder + ( eMode == TOVAK_GAME_MODE_COOP_LOCAL ? "\\QuickCl.sav" : "\\Quick.sav" );
}

// Moves a local co-op quick save that lies under the shared name to its own, judging by the mode
// in its info.
void Tovak_Platform_Save_Game::SortQuickSaves( const std::string& xFolder )
{
    const std::string xPath = GetQuickSavePath( xFolder, TOVAK_GAME_MODE_SINGLE_PLAYER );
    const std::optional<Tovak_Save_Game_Info> xInfo = ReadSaveInfo( xPath.c_str() );
    if ( xInfo && xInfo->m_eGameModeType == TOVAK_GAME_MODE_COOP_LOCAL )
        Mireo_Os::RenameFile( xPath.c_str(), GetQuickSavePath( xFolder, TOVAK_GAME_MODE_COOP_LOCAL ).c_str() );
}

// Its contents are the size of the restart block's, and those of both blocks.
void Tovak_Platform_Save_Game::StartQuickSave( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo,
                                               const Mireo_SaveBlock& xRestart, const Mireo_SaveBlock& xWorld )
{
    std::vector<uint8_t> aucContents;
    aucContents.reserve( sizeof( uint32_t ) + xRestart.GetSize() + xWorld.GetSize() );
    Mireo_RecordCursor xContents = Mireo_RecordCursor::Writer( aucContents );
    xContents.Write( uint32_t( Saves_GetContents( xRestart ).size() ) );
    xContents.WriteBytes( Saves_GetContents( xRestart ) );
    xContents.WriteBytes( Saves_GetContents( xWorld ) );

    // The job owns copies of path, info and contents, so the caller may change or free the blocks
    // as soon as this returns.
    Tovak_Platform_Chunk_Profile::RunInTurn( [xPath = GetQuickSavePath( xFolder, xInfo.m_eGameModeType ), xInfo = xInfo,
                                              aucContents = std::move( aucContents )]() mutable {
        // Covers the size field as well as both blocks, just as LoadQuickSave computes it.
        xInfo.m_aucDigest = Mireo_MD5::Digest( aucContents.data(), int( aucContents.size() ) );
        if ( !Saves_WriteFile( xPath, xInfo, aucContents ) )
            s_bQuickSaveFailed = true;
    } );
}

bool Tovak_Platform_Save_Game::TakeQuickSaveFailure()
{
    // Reads and clears in one step, so each failure is reported once and one that comes in
    // meanwhile isn't lost.
    return s_bQuickSaveFailed.exchange( false );
}

bool Tovak_Platform_Save_Game::LoadQuickSave( int iProfile, const Tovak_Save_Game_Info& xInfo )
{
    const std::string xFolder = Tovak_Game_Profile_Manager::GetFolderPath( iProfile );
    Mireo_SaveBlock xFile, xRestart, xWorld;
    if ( !Saves_ReadFile( GetQuickSavePath( xFolder, xInfo.m_eGameModeType ), xFile ) )
        return false;

    const std::span<const uint8_t> aucContents = Saves_GetContents( xFile );
    Mireo_RecordCursor xContents = Mireo_RecordCursor::Reader( aucContents );
    const auto uRestartSize = xContents.Read<uint32_t>();
    // The order matters: nothing is taken out before the digest fits, and the game's data is
    // touched only when both blocks are complete. The second block is whatever remains after the
    // first.
    return Mireo_MD5::Digest( aucContents.data(), int( aucContents.size() ) ) == xInfo.m_aucDigest &&
           Saves_TakeContents( xContents, uRestartSize, xRestart ) &&
           Saves_TakeContents( xContents, xContents.GetBytesLeft(), xWorld ) &&
           Tovak_Core_Save_Data::AdoptBlocks( xRestart, &xWorld, xInfo.m_eGameModeType );
}

// ---- Reading

std::optional<Tovak_Save_Game_Info> Tovak_Platform_Save_Game::ReadSaveInfo( const char* szPath )
{
    size_t uFileSize = 0;
    const Mireo_Os::File pxFile = Mireo_Os::OpenForReading( szPath, uFileSize );
    if ( !pxFile )
        return std::nullopt;

    // No version of the chunk is longer than today's, so its own size field decides nothing here.
    uint8_t aucBuffer[SAVES_HEAD_SIZE];
    // A file shorter than the head gives a shorter span, and the checks below then work on the
    // bytes that were really read.
    const std::span aucHead( aucBuffer, std::fread( aucBuffer, 1, sizeof( aucBuffer ), pxFile.get() ) );
    Mireo_RecordCursor xRecord = Mireo_RecordCursor::Reader( aucHead );
    xRecord.Skip( MIREO_FILE_SIGNATURE_SIZE );

    Tovak_Save_Game_Info xInfo;
    if ( !Mireo_HasFileSignature( aucHead ) || !Tovak_Save_Game::ReadInfoChunk( xRecord, xInfo ) )
        return std::nullopt;
    return xInfo;
}

// Looks for the names only and doesn't open the files, so a file with another save's info counts
// too. Saves_FindFile is the stricter test.
bool Tovak_Platform_Save_Game::IsSaveOnDisk( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo )
{
    return std::ranges::all_of( Saves_GetParts( xInfo ), [&]( const Tovak_Save_Game_Info& xPart ) {
        const std::string xPlace = GetFilePath( xFolder, xPart );
        std::string xFound;
        return Mireo_Os::FindFile( xPlace.c_str(), xFound ) ||
               Mireo_Os::FindFile( ( xPlace + SAVES_STAGED_SUFFIX ).c_str(), xFound );
    } );
}

bool Tovak_Platform_Save_Game::LoadGame( int iProfile, int iSlot, Tovak_Game_Mode_Type eMode )
{
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( iProfile );
    if ( !pxProfile || !Tovak_ProfileData::IsSaveSlotIndexValid( iSlot ) || !pxProfile->IsSaveSlotUsed( iSlot, eMode ) )
        return false;

    const Tovak_Save_Game_Info& xInfo = *pxProfile->GetSaveSlotInfo( iSlot, eMode );
    const std::string xFolder = Tovak_Game_Profile_Manager::GetFolderPath( iProfile );
    // Only checks that a matching file is there; no block is read or adopted.
    if ( xInfo.m_eKind == TOVAK_SAVE_RESTART ) // no game by itself
        return Saves_FindFile( xFolder, xInfo ).has_value();

    Mireo_SaveBlock xRestart, xWorld;
    Mireo_SaveBlock* const pxWorld = xInfo.m_eKind == TOVAK_SAVE_IN_GAME ? &xWorld : nullptr;
    // Both blocks are read and checked against the digest in the profile before AdoptBlocks runs,
    // so a missing or altered part leaves the current data alone.
    return Saves_ReadPart( xFolder, Saves_GetParts( xInfo ).back(), xRestart ) &&
           ( !pxWorld || Saves_ReadPart( xFolder, xInfo, xWorld ) ) &&
           Tovak_Save_Game::Digest( xRestart, pxWorld ) == xInfo.m_aucDigest &&
           Tovak_Core_Save_Data::AdoptBlocks( xRestart, pxWorld, eMode );
}
