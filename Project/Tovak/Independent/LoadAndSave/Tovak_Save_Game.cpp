#include "LoadAndSave/Tovak_Save_Game.h"

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_String.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"

#include <tuple>

namespace
{
constexpr uint32_t SAVE_INFO_TAG = Mireo_ChunkTag( "ssif" );
constexpr int32_t SAVE_INFO_CHUNK_VERSION = 0x0B435A80;
constexpr uint32_t SAVE_INFO_BODY_SIZE = 100;
constexpr uint32_t SAVE_INFO_TRAILER = 0x4F464E49;

constexpr const char* s_aszSaveKindCodes[] = { "Rs", "Ig", "Im" };
constexpr const char* s_aszSaveModeCodes[] = { "Sp", "Cl", "Cn", "Dm", "Dt", "Mh", "As" }; // by the mode's bit
static_assert( std::size( s_aszSaveKindCodes ) == TOVAK_NUMBER_OF_SAVE_KINDS );
static_assert( 1 << ( std::size( s_aszSaveModeCodes ) - 1 ) == TOVAK_GAME_MODE_ASSASSINATION );
}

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
    Mireo_String::Copy( xInfo.m_szFileName, GetFileName( xInfo ).c_str() );
    return xInfo;
}

bool Tovak_Save_Game::Equals( const Tovak_Save_Game_Info& xInfo, const Tovak_Save_Game_Info& xOther )
{
    const auto Compared = []( const Tovak_Save_Game_Info& x ) {
        return std::tuple( std::string_view( x.m_szSignature ), x.m_aucDigest, x.m_iDifficulty, x.m_eGameModeType, x.m_iMission,
                           x.m_eKind, x.m_iSavesLeft, x.m_iSavesInMission, x.m_iPointsOfFame, x.m_bCheatsInMission );
    };
    return Compared( xInfo ) == Compared( xOther ) && xInfo.m_xDate.IsSameMoment( xOther.m_xDate );
}

void Tovak_Save_Game::WriteInfoChunk( Mireo_RecordCursor& xRecord, const Tovak_Save_Game_Info& xInfo )
{
    xRecord.Write( Mireo_ChunkHeader{ SAVE_INFO_TAG, GetInfoChunkSize(), SAVE_INFO_CHUNK_VERSION } );
    xRecord.Write( SAVE_INFO_BODY_SIZE );
    xRecord.Write( xInfo );
    xRecord.Write( SAVE_INFO_TRAILER );
}

bool Tovak_Save_Game::ReadInfoChunk( Mireo_RecordCursor& xRecord, Tovak_Save_Game_Info& xInfo )
{
    const uint32_t uStart = xRecord.GetPosition();
    const auto xHeader = xRecord.Read<Mireo_ChunkHeader>();
    xRecord.Skip( sizeof( SAVE_INFO_BODY_SIZE ) );
    if ( xRecord.HasFailed() || !xInfo.Fields( xRecord ) )
        return false;

    const bool bTrailerSound = xRecord.Marker( SAVE_INFO_TRAILER );
    return MIREO_VERIFY( xRecord.GetPosition() - uStart == xHeader.m_uSize, "Unexpected number of bytes read" ) && bTrailerSound;
}

bool Tovak_Save_Game::SaveInGame( Mireo_SaveBlock*, Mireo_SaveBlock*, int, int, int, int )
{
    return MIREO_PENDING( "write the two files of a save in a mission" );
}

bool Tovak_Save_Game::SaveIntermission( Mireo_SaveBlock*, int, int, int, int )
{
    return MIREO_PENDING( "write the file of a save between missions" );
}
