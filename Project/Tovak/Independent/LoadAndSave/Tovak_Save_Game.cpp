/*
 * Turns the blocks in memory into saved games of a profile, and asks for them to be loaded again.
 * Every save is described by an info record, which FillSaveInfo makes from the profile and the
 * current game. A save for a slot goes through Save_Write, which stages the files, writes the
 * profile that lists them and only then commits them, so the profile decides which save counts. A
 * quick save is not listed there: it is handed to the platform code, and FinishSaving has to be
 * called before its file is looked for. Loading first brings the blocks into memory and then
 * passes the info to SetLoadRequest.
 */
#include "LoadAndSave/Tovak_Save_Game.h"

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_String.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_ProfileData.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "LoadAndSave/Tovak_Platform_Save_Game.h"
#include "Network/Mireo_MsgID.h"
#include "Scoring/Tovak_PointsOfFame.h"
#include "Scoring/Tovak_Score_System.h"

#include <tuple>

namespace
{
constexpr int32_t SAVE_INFO_CHUNK_VERSION = 0x0B435A80;
// Written in front of the fields. ReadInfoChunk skips it and checks the size of the whole chunk
// instead.
constexpr uint32_t SAVE_INFO_BODY_SIZE = 100;
constexpr uint32_t SAVE_INFO_TRAILER = 0x4F464E49;

// Indexed by the save kind, so the order must follow that enumeration. The assertion below notices
// a wrong number of codes, but not a wrong order.
constexpr const char* s_aszSaveKindCodes[] = { "Rs", "Ig", "Im" };
constexpr const char* s_aszSaveModeCodes[] = { "Sp", "Cl", "Cn", "Dm", "Dt", "Mh", "As" }; // by the mode's bit
static_assert( std::size( s_aszSaveKindCodes ) == TOVAK_NUMBER_OF_SAVE_KINDS );
// Each mode is a single bit, and its position is the index: with seven codes the last mode must be
// 1 << 6.
static_assert( 1 << ( std::size( s_aszSaveModeCodes ) - 1 ) == TOVAK_GAME_MODE_ASSASSINATION );

// 0 where no points of fame are kept for the first player GUID.
int Save_GetFame()
{
    const Tovak_PointsOfFame* const pxFame = Tovak_Score_System::GetPointsOfFame( MIREO_GUID_PLAYER_START );
    return pxFame ? pxFame->GetTotal() : 0;
}

// For a save that has been written and counted.
void Save_Charge( const Tovak_ProfileData& xProfile )
{
    Tovak_PointsOfFame* const pxFame = Tovak_Score_System::GetPointsOfFame( MIREO_GUID_PLAYER_START );
    // The count already includes this save. The one that brings it up to FREE_SAVES is still free,
    // and the next is the first to cost anything.
    if ( pxFame && xProfile.m_iSavesInMission > Tovak_PointsOfFame::FREE_SAVES )
        pxFame->ApplySavePenalty();
}

// xSlot serves only as a key, by slot and mode. The entry that is found may describe quite another
// save; null means that the slot is not used.
const Tovak_Save_Game_Info* Save_FindListed( const Tovak_ProfileData& xProfile, const Tovak_Save_Game_Info& xSlot )
{
    return xProfile.IsSaveSlotUsed( xSlot.m_iSlot, xSlot.m_eGameModeType )
               ? xProfile.GetSaveSlotInfo( xSlot.m_iSlot, xSlot.m_eGameModeType )
               : nullptr;
}

// With a world there are two files: the world under the given info, and the restart block under a
// second name for the same slot. Without one, xRestart goes into the only file. The info is taken
// by value, because its kind and name are changed for the second file.
bool Save_StageFiles( const std::string& xFolder, Tovak_Save_Game_Info xInfo, const Mireo_SaveBlock& xRestart,
                      const Mireo_SaveBlock* pxWorld )
{
    if ( !MIREO_VERIFY( Tovak_Platform_Save_Game::StageSaveFile( xFolder, xInfo, pxWorld ? *pxWorld : xRestart ),
                        "Unable to save game" ) )
        return false;

    xInfo.m_eKind = TOVAK_SAVE_RESTART;
    Mireo_String::Copy( xInfo.m_szFileName, Tovak_Save_Game::GetFileName( xInfo ).c_str() );
    return !pxWorld ||
           MIREO_VERIFY( Tovak_Platform_Save_Game::StageSaveFile( xFolder, xInfo, xRestart ), "Unable to save restart block" );
}

// The profile in memory stays as the one on the disk does.
bool Save_ListInProfile( int iProfile, const Tovak_Save_Game_Info& xInfo )
{
    Tovak_ProfileData& xProfile = *Tovak_Game_Profile_Manager::GetProfile( iProfile );
    // A copy of the whole profile, since both the slot and the count change before it is known
    // whether the disk accepts them.
    const Tovak_ProfileData xBefore = xProfile;
    xProfile.FillSaveSlot( xInfo.m_iSlot, xInfo );
    // Adds 1 for a save in the middle of a mission and 0 for one between missions. It comes before
    // SaveProfile so that the count reaches the disk, and Save_Charge relies on it later.
    xProfile.m_iSavesInMission += xInfo.m_eKind == TOVAK_SAVE_IN_GAME;
    if ( Tovak_Game_Profile_Manager::SaveProfile( iProfile ) )
        return true;

    xProfile = xBefore;
    return false;
}

// The way into a numbered slot. pxWorld decides the kind: with a world it is a save in the game,
// and null makes it an intermission, for which xRestart is the continuity block.
bool Save_Write( const Mireo_SaveBlock& xRestart, const Mireo_SaveBlock* pxWorld, int iMission, int iProfile, int iSlot,
                 int iPointsOfFame )
{
    // A profile has a folder from its first saving on, which a quick save may have begun just now.
    Tovak_Game_Profile_Manager::FinishSaving();
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( iProfile );
    // SaveProfile comes last in the condition, so that nothing is written for a slot or mission
    // that is refused anyway.
    if ( !MIREO_VERIFY( pxProfile, "Profile doesn't exist" ) || !Tovak_ProfileData::IsSaveSlotIndexValid( iSlot ) ||
         !Tovak_Mission_System::IsMission( iMission ) ||
         ( !pxProfile->m_bSignatureSet && !Tovak_Game_Profile_Manager::SaveProfile( iProfile ) ) )
        return false;

    // Can be dereferenced at once: FillSaveInfo returns nothing only for a missing profile, and
    // that has been ruled out above.
    Tovak_Save_Game_Info xInfo = *Tovak_Save_Game::FillSaveInfo( pxWorld ? TOVAK_SAVE_IN_GAME : TOVAK_SAVE_INTERMISSION, iMission,
                                                                 iProfile, iSlot, iPointsOfFame );
    // Set before staging and listing, so that the files and the profile get the same digest.
    xInfo.m_aucDigest = Tovak_Save_Game::Digest( xRestart, pxWorld );

    // The older save may have been cut off while it was still staged, where the new one is about to go.
    const std::string xFolder = Tovak_Game_Profile_Manager::GetFolderPath( iProfile );
    const Tovak_Save_Game_Info* const pxOlder = Save_FindListed( *pxProfile, xInfo );
    if ( pxOlder && !Tovak_Platform_Save_Game::CommitStagedFiles( xFolder, *pxOlder ) )
        return false;

    // The order is what protects the older save. If staging or listing fails, the profile still
    // names the older one, whose files were committed above; once the profile is written, the new
    // one counts.
    const bool bSaved = Save_StageFiles( xFolder, xInfo, xRestart, pxWorld ) && Save_ListInProfile( iProfile, xInfo );
    // The result is not asked for, because the profile lists the save already. Files that are
    // still staged are committed when the slot is next written.
    if ( bSaved )
        Tovak_Platform_Save_Game::CommitStagedFiles( xFolder, xInfo );
    // The profile is asked anew: after a success it gives the new save, after a failure the older
    // one, or null if the slot was free.
    Tovak_Platform_Save_Game::DeleteUnlistedFiles( xFolder, xInfo, Save_FindListed( *pxProfile, xInfo ) );
    return bSaved;
}
}

bool Tovak_Save_Game::SaveRunningGame( int iProfile, int iSlot, bool bMissionOver )
{
    if ( bMissionOver )
    {
        // Core's QuickSave refuses while a mission is ending, so what the players take along is
        // stored instead, under the mission that follows. If there is none, Save_Write refuses.
        return Tovak_Core_Save_Data::StoreContinuityInContinuityBlock() &&
               SaveIntermission( Tovak_Core_Save_Data::GetContinuityBlock(), Tovak_Mission_System::GetDirectNextMission(),
                                 iProfile, iSlot, Save_GetFame() );
    }

    // QuickSave has to run first, as it fills the block that is written next. It also replaces the
    // quick save in memory, so a quick load afterwards comes back to this moment.
    return Tovak_Core_Save_Data::QuickSave() &&
           SaveInGame( Tovak_Core_Save_Data::GetRestartBlock(), Tovak_Core_Save_Data::GetQuickSaveBlock(),
                       Tovak_Mission_System::GetCurrentMission(), iProfile, iSlot, Save_GetFame() );
}

// True means that the save exists in memory. Neither a missing profile nor trouble with the file
// changes that.
bool Tovak_Save_Game::QuickSave( Tovak_ProfileData* pxProfile )
{
    if ( !Tovak_Core_Save_Data::QuickSave() )
        return false;
    // Without a profile nothing is counted, charged or written to a file.
    if ( !pxProfile )
        return true;

    // A profile has a folder from its first saving on.
    if ( !pxProfile->m_bSignatureSet )
        Tovak_Game_Profile_Manager::SaveProfileOrTell( pxProfile->m_iIndex );
    // Filled before the count goes up, because FillSaveInfo adds this save itself: after 2 saves
    // the info says 3, and the increment below brings the profile to 3 as well. The fame is also
    // taken before the penalty.
    const std::optional<Tovak_Save_Game_Info> xInfo =
        FillSaveInfo( TOVAK_SAVE_IN_GAME, Tovak_Mission_System::GetCurrentMission(), pxProfile->m_iIndex, 0, Save_GetFame() );
    ++pxProfile->m_iSavesInMission;
    Save_Charge( *pxProfile );
    // The signature is still missing if the profile could not be saved above. Then there is no
    // folder to write to.
    if ( xInfo && pxProfile->m_bSignatureSet )
        Tovak_Platform_Save_Game::StartQuickSave( Tovak_Game_Profile_Manager::GetFolderPath( pxProfile->m_iIndex ), *xInfo,
                                                  *Tovak_Core_Save_Data::GetRestartBlock(),
                                                  *Tovak_Core_Save_Data::GetQuickSaveBlock() );
    return true;
}

std::optional<Tovak_Save_Game_Info> Tovak_Save_Game::FindQuickSave( int iProfile, Tovak_Game_Mode_Type eMode )
{
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( iProfile );
    if ( !pxProfile || !pxProfile->m_bSignatureSet )
        return std::nullopt;

    // A quick save that was started a moment ago may still be on its way to this file.
    Tovak_Game_Profile_Manager::FinishSaving();
    const std::string xPath =
        Tovak_Platform_Save_Game::GetQuickSavePath( Tovak_Game_Profile_Manager::GetFolderPath( iProfile ), eMode );
    const std::optional<Tovak_Save_Game_Info> xInfo = Tovak_Platform_Save_Game::ReadSaveInfo( xPath.c_str() );
    // The file speaks for itself here, with no profile entry to compare it with, so kind, mode and
    // mission are checked before anyone relies on them.
    const bool bOfThisGame = xInfo && xInfo->m_eKind == TOVAK_SAVE_IN_GAME && xInfo->m_eGameModeType == eMode &&
                             Tovak_Mission_System::IsMission( xInfo->m_iMission );
    return bOfThisGame ? xInfo : std::nullopt;
}

std::optional<Tovak_Save_Game_Info> Tovak_Save_Game::RequestSavedGame( int iProfile, int iSlot, Tovak_Game_Mode_Data& xGame )
{
    const Tovak_Game_Mode_Type eMode = xGame.GetGameModeType();
    std::optional<Tovak_Save_Game_Info> xInfo;
    // The info of the quick save comes from its own file, that of a numbered slot from the
    // profile. If LoadGame fails, xInfo stays empty and the check below ends the request.
    if ( iSlot == TOVAK_QUICK_SAVE_SLOT )
    {
        xInfo = FindQuickSave( iProfile, eMode );
        if ( xInfo && !Tovak_Platform_Save_Game::LoadQuickSave( iProfile, *xInfo ) )
            return std::nullopt;
    }
    else if ( Tovak_Platform_Save_Game::LoadGame( iProfile, iSlot, eMode ) )
    {
        xInfo = *Tovak_Game_Profile_Manager::GetProfile( iProfile )->GetSaveSlotInfo( iSlot, eMode );
    }
    // Must follow the loading, because it judges the blocks that are in memory at this moment.
    if ( !xInfo || !Tovak_Core_Save_Data::SetLoadRequest( *xInfo, xGame ) )
        return std::nullopt;

    // Cheats that are on now mark the mission in its first frame.
    Tovak_Game_Profile_Manager::GetProfile( iProfile )->m_bCheatsInMission = xInfo->m_bCheatsInMission;
    return xInfo;
}

// Kind code, mode code, slot: kind 1, a mode with the value 4 and slot 3 give "Ig", then "Cn", as
// countr_zero( 4 ) is 2, and so "IgCn3.sav". An unknown kind or mode is reported, and its code is
// left out of the name.
std::string Tovak_Save_Game::GetFileName( const Tovak_Save_Game_Info& xInfo )
{
    std::string xName;
    if ( MIREO_VERIFY( xInfo.m_eKind >= 0 && xInfo.m_eKind < TOVAK_NUMBER_OF_SAVE_KINDS, "Unknown Save type" ) )
        xName += s_aszSaveKindCodes[xInfo.m_eKind];
    if ( MIREO_VERIFY( Tovak_IsGameMode( xInfo.m_eGameModeType ), "Unknown game mode" ) )
        xName += s_aszSaveModeCodes[std::countr_zero( static_cast<uint32_t>( xInfo.m_eGameModeType ) )];
    return xName + std::to_string( xInfo.m_iSlot ) + ".sav";
}

std::optional<Tovak_Save_Game_Info> Tovak_Save_Game::FillSaveInfo( Tovak_Save_Kind eKind, int iMission, int iProfile, int iSlot,
                                                                   int iPointsOfFame )
{
    const Tovak_ProfileData* pxProfile = Tovak_Game_Profile_Manager::GetProfile( iProfile );
    if ( !MIREO_VERIFY( pxProfile, "Profile doesn't exist" ) )
        return std::nullopt;

    // The two counts are given as if this save had been counted already, which the callers do only
    // later. The digest is not set here; Save_Write adds it.
    Tovak_Save_Game_Info xInfo = { .m_eKind = eKind,
                                   .m_xDate = Mireo_Time_System::GetCurrentTimeAndDate(),
                                   .m_iSavesLeft = pxProfile->m_iSavesLeft - 1,
                                   .m_iSavesInMission = pxProfile->m_iSavesInMission + 1,
                                   .m_iSlot = iSlot,
                                   .m_iPointsOfFame = iPointsOfFame,
                                   .m_iMission = iMission,
                                   .m_eGameModeType = Tovak_Game_Mode::GetGameModeType(),
                                   .m_iDifficulty = Tovak_Game_Mode::GetGameOptions().GetDifficultyLevel(),
                                   .m_bCheatsInMission = pxProfile->m_bCheatsInMission };
    Mireo_String::Copy( xInfo.m_szSignature, pxProfile->m_szSignature );
    // Last, because the name is made from the kind, mode and slot that were filled in above.
    Mireo_String::Copy( xInfo.m_szFileName, GetFileName( xInfo ).c_str() );
    return xInfo;
}

// Slot and file name are not compared, so infos that differ only in these are equal. The signature
// is compared as text, up to its terminator, and the date by its moment.
bool Tovak_Save_Game::Equals( const Tovak_Save_Game_Info& xInfo, const Tovak_Save_Game_Info& xOther )
{
    const auto Compared = []( const Tovak_Save_Game_Info& x ) {
        return std::tuple( std::string_view( x.m_szSignature ), x.m_aucDigest, x.m_iDifficulty, x.m_eGameModeType, x.m_iMission,
                           x.m_eKind, x.m_iSavesLeft, x.m_iSavesInMission, x.m_iPointsOfFame, x.m_bCheatsInMission );
    };
    return Compared( xInfo ) == Compared( xOther ) && xInfo.m_xDate.GetMoment() == xOther.m_xDate.GetMoment();
}

// Header, body size, fields, trailer: ReadInfoChunk must follow the same order. GetInfoChunkSize
// has to cover all four, since the reader compares it with the number of bytes it has used.
void Tovak_Save_Game::WriteInfoChunk( Mireo_RecordCursor& xRecord, const Tovak_Save_Game_Info& xInfo )
{
    xRecord.Write( Mireo_ChunkHeader{ INFO_CHUNK_TAG, GetInfoChunkSize(), SAVE_INFO_CHUNK_VERSION } );
    xRecord.Write( SAVE_INFO_BODY_SIZE );
    xRecord.Write( xInfo );
    xRecord.Write( SAVE_INFO_TRAILER );
}

bool Tovak_Save_Game::ReadInfoChunk( Mireo_RecordCursor& xRecord, Tovak_Save_Game_Info& xInfo )
{
    const uint32_t uStart = xRecord.GetPosition();
    const auto xHeader = xRecord.Read<Mireo_ChunkHeader>();
    xRecord.Skip( sizeof( SAVE_INFO_BODY_SIZE ) );
    // The fields go straight into xInfo, so after false it may be partly filled and must not be
    // used.
    if ( xRecord.HasFailed() || !xInfo.Fields( xRecord ) )
        return false;

    // Read before the size is checked, because the trailer counts towards it. Both checks must
    // pass.
    const bool bTrailerSound = xRecord.Marker( SAVE_INFO_TRAILER );
    return MIREO_VERIFY( xRecord.GetPosition() - uStart == xHeader.m_uSize, "Unexpected number of bytes read" ) && bTrailerSound;
}

Mireo_MD5Digest Tovak_Save_Game::Digest( const Mireo_SaveBlock& xRestart, const Mireo_SaveBlock* pxWorld )
{
    const auto fnDigest = []( const Mireo_SaveBlock& xBlock ) {
        return Mireo_MD5::Digest( xBlock.GetBytes().data(), xBlock.GetSize() );
    };
    Mireo_MD5Digest aucDigest = fnDigest( xRestart );
    // Byte by byte, so that two digests fit in the room of one: 0x5A and 0x0F give 0x55. A change
    // in either block changes the result, and whoever compares digests has to combine the same
    // pair.
    if ( pxWorld )
        std::ranges::transform( aucDigest, fnDigest( *pxWorld ), aucDigest.begin(), std::bit_xor<uint8_t>() );
    return aucDigest;
}

bool Tovak_Save_Game::SaveInGame( Mireo_SaveBlock* pxRestartBlock, Mireo_SaveBlock* pxQuickSaveBlock, int iMission, int iProfile,
                                  int iSlot, int iPointsOfFame )
{
    if ( !MIREO_VERIFY( pxRestartBlock && pxQuickSaveBlock, "Null save block" ) ||
         !Save_Write( *pxRestartBlock, pxQuickSaveBlock, iMission, iProfile, iSlot, iPointsOfFame ) )
        return false;

    // Only now that files and profile are written, so a failed save costs nothing. The count that
    // decides about the penalty was raised in Save_ListInProfile.
    Save_Charge( *Tovak_Game_Profile_Manager::GetProfile( iProfile ) );
    return true;
}

// The continuity block takes the place of the restart block, since the next mission begins with
// what it holds. Such a save is neither counted in the mission nor charged.
bool Tovak_Save_Game::SaveIntermission( Mireo_SaveBlock* pxContinuityBlock, int iNextMission, int iProfile, int iSlot,
                                        int iPointsOfFame )
{
    return MIREO_VERIFY( pxContinuityBlock, "Null save block" ) &&
           Save_Write( *pxContinuityBlock, nullptr, iNextMission, iProfile, iSlot, iPointsOfFame );
}
