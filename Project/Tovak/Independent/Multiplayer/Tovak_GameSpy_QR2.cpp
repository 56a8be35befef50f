#include "Multiplayer/Tovak_GameSpy_QR2.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_String.h"
#include "Core/Tovak_Interrupt.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_System.h"
#include "Scoring/Tovak_Score_System.h"
#include "Scoring/Tovak_Team_Score.h"

namespace
{
constexpr int QR2_TEXT_FIRST_TEAM = 613, QR2_TEXT_SECOND_TEAM = 614;

struct QR2_Distribution
{
    const char* m_szCode; // of the option "distribution"
    int m_iID;            // at the matchmaking service
};
constexpr QR2_Distribution s_axDistributions[] = {
    { "europe", 1173 }, { "america", 1174 }, { "asia", 1175 }, { "online", 1176 }
};

int s_iDistribution = 0;

Mireo_AdvertisedGame::Team QR2_DescribeTeam( Tovak_Team eTeam, int iNameText )
{
    const Tovak_Team_Score* const pxScore = Tovak_Score_System::GetServerTeamScore( eTeam );
    return { Mireo_LocalisedText::GetText( iNameText ), pxScore ? pxScore->GetFrags() : 0 };
}
}

void Tovak_GameSpy_QR2::InstallHooks()
{
    Mireo_GameSpy_QR2::s_xProjectHooks = { .m_pfnDescribeGame = DescribeGame, .m_pfnDescribePlayer = DescribePlayer };
    Mireo_GameSpy_Peer::s_xHooks = { .m_pfnDescribeStagedGame = DescribeStagedGame,
                                     .m_pfnOnRoomMessage = OnRoomMessage,
                                     .m_pfnOnDisconnected = [] { Tovak_Interrupt::Raise( TOVAK_INTERRUPT_CHAT_LOST ); } };
}

const char* Tovak_GameSpy_QR2::GetSecretKey()
{
    static char s_szKey[7];
    Mireo_String::Copy( s_szKey, Mireo_Os::GetSetting( "OnlineSecretKey" ).c_str() );
    return s_szKey;
}

void Tovak_GameSpy_QR2::ParseDistributionOption( const char* szOption )
{
    s_iDistribution = 0;
    if ( !MIREO_VERIFY( szOption, "no Distribution ID" ) )
        return;
    const auto* const pxFound = std::ranges::find_if( s_axDistributions, [=]( const QR2_Distribution& xDistribution ) {
        return std::strstr( szOption, xDistribution.m_szCode ) != nullptr;
    } );
    if ( pxFound != std::end( s_axDistributions ) )
        s_iDistribution = static_cast<int>( pxFound - s_axDistributions );
}

int Tovak_GameSpy_QR2::GetDistributionId()
{
    return s_axDistributions[s_iDistribution].m_iID;
}

Mireo_AdvertisedGame Tovak_GameSpy_QR2::DescribeGame()
{
    const int iMission = Tovak_Mission_System::GetCurrentMission();
    const Tovak_Game_Mode_Type eMode = Tovak_Game_Mode::GetGameModeType();
    const Mireo_UnicodeChar* const wszMission = Tovak_Mission_System::GetMissionNameText( iMission );
    Mireo_AdvertisedGame xGame = { .m_xMissionName = wszMission ? wszMission : u"",
                                   .m_xModeName = Tovak_Game_Options::GetGameModeTypeName( eMode ),
                                   .m_iMission = iMission,
                                   .m_iMode = eMode,
                                   .m_iScoreLimit = Tovak_Game_Mode::GetFragLimit(),
                                   .m_iTimeLimit = Tovak_Game_Mode::GetRoundTimeLimit(),
                                   .m_axTeams = {} };
    if ( Tovak_Game_Mode::IsTeamGame() )
        xGame.m_axTeams = { QR2_DescribeTeam( TOVAK_TEAM_GERMAN, QR2_TEXT_FIRST_TEAM ),
                            QR2_DescribeTeam( TOVAK_TEAM_RUSSIAN, QR2_TEXT_SECOND_TEAM ) };
    return xGame;
}

Mireo_AdvertisedPlayer Tovak_GameSpy_QR2::DescribePlayer( uint32_t uPlayer )
{
    const Tovak_ServerEntity_Player* const pxBody = Tovak_ServerEntity_Player::FindByGuid( uPlayer );
    const Tovak_Frag_Count* const pxScore = Tovak_Score_System::GetServerFragCount( uPlayer );
    return { pxBody ? pxBody->m_eTeam : 0, pxScore ? pxScore->m_sScore : 0, pxScore ? pxScore->m_sDeaths : 0 };
}

bool Tovak_GameSpy_QR2::IsKnownMatch( int iMode, int iMission )
{
    constexpr uint32_t MATCH_MODES = TOVAK_GAME_MODES_NETWORKED & ~TOVAK_GAME_MODES_COOP;
    return Tovak_IsGameMode( Tovak_Game_Mode_Type( iMode ) ) && ( iMode & MATCH_MODES ) &&
           Tovak_Mission_System::IsMission( iMission ) && Tovak_Mission_System::IsMissionAvailableInMode( iMission, MATCH_MODES );
}

void Tovak_GameSpy_QR2::SendChosenGame()
{
    const Tovak_Game_Mode_Data& xGame = Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions;
    Mireo_GameSpy_Peer::SendRoomMessage( GAME_CHOSEN,
                                         std::to_string( xGame.m_eGameModeType ) + ' ' + std::to_string( xGame.m_iMission ) );
}

void Tovak_GameSpy_QR2::OnRoomMessage( const std::string& xCommand, const std::string& xParameters )
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    if ( !xCommand.starts_with( GAME_CHOSEN ) || !xOptions.m_bJoinRequested )
        return;

    int iMode = -1, iMission = -1;
    std::sscanf( xParameters.c_str(), "%d %d", &iMode, &iMission );
    if ( !MIREO_VERIFY( IsKnownMatch( iMode, iMission ), "Invalid mission / gametype" ) )
        return;
    xOptions.m_xServerOptions.m_eGameModeType = Tovak_Game_Mode_Type( iMode );
    xOptions.m_xServerOptions.m_iMission = iMission;
}

Mireo_StagedGame Tovak_GameSpy_QR2::DescribeStagedGame()
{
    const Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    const Tovak_Game_Mode_Data& xGame = xOptions.m_xServerOptions;
    const Tovak_Mode_Limits& xLimits = Tovak_Game_Options::GetModeOptionsConst( xGame ).m_xLimits;
    const Mireo_UnicodeChar* const wszMission = Tovak_Mission_System::GetMissionNameText( xGame.m_iMission );
    Mireo_UnicodeChar wszName[Tovak_Game_Mode_Header::MAX_GAME_NAME_LENGTH + 1];
    Tovak_Game_Options::GetGameName( xGame, wszName, xOptions.m_aiProfileIndex[0] );
    return { .m_xName = wszName,
             .m_iMaxPlayers = xGame.m_iMaxPlayers,
             .m_bPassword = xGame.m_bPasswordNeeded,
             .m_xGame = { .m_xMissionName = wszMission ? wszMission : u"",
                          .m_xModeName = Tovak_Game_Options::GetGameModeTypeName( xGame.m_eGameModeType ),
                          .m_iMission = xGame.m_iMission,
                          .m_iMode = xGame.m_eGameModeType,
                          .m_iScoreLimit = int( xLimits.m_uFragLimit ),
                          .m_iTimeLimit = int( xLimits.m_uTimeLimit ),
                          .m_axTeams = {} } };
}
