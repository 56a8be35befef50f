#include "LoadAndSave/Tovak_Platform_Save_Game.h"

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_RecordCursor.h"
#include "LoadAndSave/Tovak_Save_Game.h"

namespace
{
bool Saves_FileHolds( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo )
{
    const std::optional<Tovak_Save_Game_Info> xOnDisk =
        Tovak_Platform_Save_Game::ReadSaveInfo( Tovak_Platform_Save_Game::GetFilePath( xFolder, xInfo ).c_str() );
    return xOnDisk && Tovak_Save_Game::Equals( *xOnDisk, xInfo );
}
}

std::string Tovak_Platform_Save_Game::GetFilePath( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo )
{
    return xFolder + '\\' + Tovak_Save_Game::GetFileName( xInfo );
}

std::optional<Tovak_Save_Game_Info> Tovak_Platform_Save_Game::ReadSaveInfo( const char* szPath )
{
    size_t uFileSize = 0;
    const Mireo_Os::File pxFile = Mireo_Os::OpenForReading( szPath, uFileSize );
    if ( !pxFile )
        return std::nullopt;

    // No version of the chunk is longer than today's, so its own size field decides nothing here.
    uint8_t aucBuffer[MIREO_FILE_SIGNATURE_SIZE + Tovak_Save_Game::GetInfoChunkSize()];
    const std::span aucHead( aucBuffer, std::fread( aucBuffer, 1, sizeof( aucBuffer ), pxFile.get() ) );
    Mireo_RecordCursor xRecord = Mireo_RecordCursor::Reader( aucHead );
    xRecord.Skip( MIREO_FILE_SIGNATURE_SIZE );

    Tovak_Save_Game_Info xInfo;
    if ( !Mireo_HasFileSignature( aucHead ) || !Tovak_Save_Game::ReadInfoChunk( xRecord, xInfo ) )
        return std::nullopt;
    return xInfo;
}

bool Tovak_Platform_Save_Game::IsSaveOnDisk( const std::string& xFolder, const Tovak_Save_Game_Info& xInfo )
{
    Tovak_Save_Game_Info xRestart = xInfo;
    xRestart.m_eKind = TOVAK_SAVE_RESTART;
    return Saves_FileHolds( xFolder, xInfo ) && ( xInfo.m_eKind != TOVAK_SAVE_IN_GAME || Saves_FileHolds( xFolder, xRestart ) );
}

void Tovak_Platform_Save_Game::DeleteAllSaves( const std::string& xFolder )
{
    for ( int iKind = 0; iKind < TOVAK_NUMBER_OF_SAVE_KINDS; ++iKind )
    {
        for ( int iMode = TOVAK_GAME_MODE_SINGLE_PLAYER; iMode <= TOVAK_GAME_MODE_ASSASSINATION; iMode <<= 1 )
        {
            Tovak_Save_Game_Info xInfo = { .m_eKind = Tovak_Save_Kind( iKind ),
                                           .m_eGameModeType = Tovak_Game_Mode_Type( iMode ) };
            for ( ; xInfo.m_iSlot < TOVAK_SAVE_SLOTS_PER_SET; ++xInfo.m_iSlot )
                Mireo_Os::DeleteFile( GetFilePath( xFolder, xInfo ).c_str() );
        }
    }
}

bool Tovak_Platform_Save_Game::LoadGame( int, int, Tovak_Game_Mode_Type )
{
    return MIREO_PENDING( "read the files of a slot into the save blocks" );
}
