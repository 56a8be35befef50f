// Network games: setting one up, joining one, and what this machine knows of the match, whether it hosts it or not. What is
// printed here is the same on every machine, so that vantar-match can compare it.

#include "Driver/Driver.h"

#include "Core/Mireo_String.h"
#include "Driver/Driver_Things.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Entity/Player/Tovak_PlayerConsoles.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_Network.h"
#include "Scoring/Tovak_Score_System.h"
#include "Scoring/Tovak_Team_Score.h"
#include "Support/Test_MenuTexts.h"

#include <map>

namespace
{
Tovak_Game_Options& GetFrontEndOptions()
{
    if ( Tovak_Menu_System::GetOpenSet() != TOVAK_MENU_SET_FRONT_END )
        throw Driver_Failure( "the front end is not open" );
    return Tovak_Menu_System::GetOptionsForMenu();
}

std::u16string Widen( const std::string& xText )
{
    return { xText.begin(), xText.end() };
}

int FindProfile( const std::string& xName )
{
    for ( int iProfile = 0; iProfile < Tovak_Game_Profile_Manager::GetNumberOfProfiles(); ++iProfile )
    {
        if ( Test_Narrow( Tovak_Game_Profile_Manager::GetProfile( iProfile )->m_wszName ) == xName )
            return iProfile;
    }
    return TOVAK_PROFILE_NONE;
}

int CreateProfile( const std::string& xName )
{
    const int iProfile = Tovak_Game_Profile_Manager::CreateProfile();
    if ( iProfile == TOVAK_PROFILE_NONE )
        throw Driver_Failure( "there is no room for a profile" );
    Tovak_Game_Profile_Manager::GetProfile( iProfile )->SetName( Widen( xName ).c_str() );
    if ( !Tovak_Game_Profile_Manager::SaveProfile( iProfile ) )
        throw Driver_Failure( "the profile can't be saved" );
    return iProfile;
}

// The host's settings. Those of a mode go to every mode's block, so that they hold whichever is started.
void SetHostOption( Tovak_Game_Mode_Data& xGame, const std::string& xOption, float fValue )
{
    using Setter = void ( * )( Tovak_Mode_Options&, float );
    static const std::map<std::string, Setter> xModeOptions = {
        { "time", []( auto& x, float f ) { x.m_xLimits.m_uTimeLimit = uint16_t( f ); } },
        { "score", []( auto& x, float f ) { x.m_xLimits.m_uFragLimit = uint16_t( f ); } },
        { "turns", []( auto& x, float f ) { x.m_xLimits.m_uRoleTurns = uint16_t( f ); } },
        { "lives", []( auto& x, float f ) { x.m_xLimits.m_uLives = uint16_t( f ); } },
        { "sudden-death", []( auto& x, float f ) { x.m_xLimits.m_bSuddenDeath = f != 0; } },
        { "tags", []( auto& x, float f ) { x.m_eDogTagMode = Tovak_Dog_Tag_Mode( f ); } },
        { "respawn", []( auto& x, float f ) { x.m_fRespawnTime = f; } },
        { "protection", []( auto& x, float f ) { x.m_fSpawnProtectionTime = f; } },
        { "friendly-fire", []( auto& x, float f ) { x.m_fFriendlyFireScale = f; } },
        { "share", []( auto& x, float f ) { x.m_fRoleShare = f; } }
    };
    if ( xModeOptions.contains( xOption ) )
        std::ranges::for_each( xGame.m_axModes, [&]( Tovak_Mode_Options& x ) { xModeOptions.at( xOption )( x, fValue ); } );
    else if ( xOption == "games" )
        xGame.m_iGamesPerMap = int( fValue );
    else if ( xOption == "players" )
        xGame.m_iMaxPlayers = int( fValue );
    else if ( xOption == "internet" )
    {
        xGame.m_bInternetGame = fValue != 0;
        xGame.m_bLANGame = fValue == 0;
    }
    else
        throw Driver_Failure( "a host has no such option" );
}

Tovak_PlayerConsoles& GetConsoles()
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    if ( !pxPlayer )
        throw Driver_Failure( "nobody plays" );
    return pxPlayer->GetConsoles();
}

std::vector<std::string> GetConsoleLines()
{
    const Tovak_PlayerConsoles& xConsoles = GetConsoles();
    std::vector<std::string> axLines;
    const auto fnAdd = [&]( const Tovak_ConsoleMessage_System& xConsole ) {
        for ( int iLine = 0; iLine < xConsole.GetNumberOfLines(); ++iLine )
            axLines.push_back( Test_Narrow( xConsole.GetLineText( iLine ) ) );
    };
    if ( xConsoles.m_xKills )
        fnAdd( *xConsoles.m_xKills );
    fnAdd( xConsoles.m_xMessages );
    fnAdd( xConsoles.m_xAnnouncements );
    fnAdd( xConsoles.m_xEvents );
    return axLines;
}

// Where he stands, and a point 6 metres ahead of him: there 2 degrees are 0.2 m.
std::string DescribeBody( const Tovak_ClientEntity_Player* pxBody )
{
    if ( !pxBody || pxBody->IsHidden() )
        return "unseen";
    const Mireo_Vector_3 xAhead = pxBody->GetPosition() + pxBody->GetOrientation().GetColumn( 2 ) * 6.0f;
    return "team " + std::to_string( pxBody->GetTeam() ) + ", state " +
           std::to_string( pxBody->GetStatus().m_eMultiplayerState ) + ( pxBody->IsCarryingCorpse() ? ", carries a body" : "" ) +
           ( pxBody->GetHealth() > 0 ? ", at " : ", dead at " ) + Driver::ToText( pxBody->GetPosition(), 1 ) + ", faces " +
           Driver::ToText( xAhead, 1 );
}
}

DRIVER_WORD( "profile", "NAME", "in the front end: chooses the profile of that name, which is made if there is none" )
{
    const std::string xName = xArguments.Word();
    Tovak_Game_Options& xOptions = GetFrontEndOptions();
    Tovak_Game_Profile_Manager::EnumerateProfiles();
    const int iFound = FindProfile( xName );
    xOptions.m_aiProfileIndex[0] = iFound == TOVAK_PROFILE_NONE ? CreateProfile( xName ) : iFound;
    xOptions.m_bProfileChosen = true;
}

DRIVER_WORD( "set", "OPTION VALUE",
             "in the front end, for the game that will be hosted: time, score, turns, lives, sudden-death, tags, respawn, "
             "protection, friendly-fire, share, games, players or internet; also `rotation` and some missions, or `password` and "
             "a word" )
{
    Tovak_Game_Mode_Data& xGame = GetFrontEndOptions().m_xServerOptions;
    const std::string xOption = xArguments.Word();
    if ( xOption == "password" )
        return Tovak_Game_Options::SetPassword( xGame, Widen( xArguments.Word() ).c_str(), true );
    if ( xOption != "rotation" )
        return SetHostOption( xGame, xOption, xArguments.Float() );
    xGame.m_xRotation = {};
    while ( xArguments.HasMore() )
        xGame.m_xRotation.Add( xArguments.Int() );
}

DRIVER_WORD( "join", "ADDRESS MISSION MODE", "leaves the front end for the game that is hosted there" )
{
    Tovak_Game_Options& xOptions = GetFrontEndOptions();
    Mireo_String::Copy( xOptions.m_szServerAddress, xArguments.Word().c_str() );
    xOptions.m_xServerOptions.m_iMission = xArguments.Int();
    xOptions.m_xServerOptions.m_eGameModeType = Tovak_Game_Mode_Type( xArguments.Int() );
    xOptions.m_bJoinRequested = true;
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
}

DRIVER_WORD( "port", "N", "for the next network game; players who look for one ask the ports from 3658 to 3708" )
{
    Mireo_GameSpy_GT2::SetPort( uint16_t( xArguments.Int() ) );
}

DRIVER_WORD( "version", "N", "the version of the game that this machine tells others" )
{
    Mireo_GameSpy::SetGameVersion( xArguments.Int() );
}

DRIVER_WORD( "print match", "",
             "the match's state, mission, mode and game, and the reason why the connection has ended (100: none)" )
{
    Driver::Print( "match state %d, mission %d, mode %d, game %d, players %d, reason %u", Tovak_Game_Client::GetGameState(),
                   Tovak_Mission_System::GetCurrentMission(), Tovak_Game_Mode::GetGameOptions().m_eGameModeType,
                   Tovak_Game_Client::GetGameNumber(), Tovak_Game_Client::GetNumberOfClients(),
                   Tovak_Game_Client::GetTerminationReason() );
}

DRIVER_WORD( "print clock", "", "the seconds that are left of the match, as this machine shows them" )
{
    Driver::Print( "seconds left %.1f", Tovak_Game_Client::GetTimeRemaining() );
}

DRIVER_WORD( "print players", "",
             "all who play, as this machine shows them: each one's team, state, load, place, and a point 6 m ahead" )
{
    std::map<uint32_t, std::string> xNames;
    for ( const Tovak_Client_Record& xClient : Tovak_Game_Client::GetClients().GetActiveClients() )
        xNames[xClient.m_uGuid] = Test_Narrow( xClient.m_wszName );
    Driver::Print( "players %zu", xNames.size() );
    for ( const auto& [uGuid, xName] : xNames )
        Driver::Print( "  %u %s: %s", uGuid, xName.c_str(),
                       DescribeBody( Tovak_ClientEntity_Player::FindByGuid( uGuid ) ).c_str() );
}

DRIVER_WORD( "print pitch", "GUID", "whether a player is seen to look up or down" )
{
    constexpr float CLEARLY = 0.25f; // radians
    const Tovak_ClientEntity_Player* const pxBody = Tovak_ClientEntity_Player::FindByGuid( xArguments.Int() );
    const float fPitch = pxBody ? pxBody->GetViewPitch() : 0.0f;
    Driver::Print( "looks %s", fPitch > CLEARLY ? "up" : fPitch < -CLEARLY ? "down" : "ahead" );
}

DRIVER_WORD( "print scores", "", "each player's row of the score table, and the teams'" )
{
    Driver::Print( "scores:" );
    for ( const Tovak_Client_Record& xClient : Tovak_Game_Client::GetClients().GetActiveClients() )
    {
        if ( const Tovak_Frag_Count* const pxRow = Tovak_Score_System::GetFragCount( xClient.m_uGuid ) )
            Driver::Print( "  %s: score %d, kills %d, deaths %d, turns %u, lives %u", Test_Narrow( xClient.m_wszName ).c_str(),
                           pxRow->m_sScore, pxRow->m_sKills, pxRow->m_sDeaths, pxRow->m_usRoleTurns, pxRow->m_usLives );
    }
    for ( const int iTeam : { TOVAK_TEAM_GERMAN, TOVAK_TEAM_RUSSIAN } )
    {
        if ( const Tovak_Team_Score* const pxTeam = Tovak_Score_System::GetTeamScore( iTeam ) )
            Driver::Print( "  team %d: score %d", iTeam, pxTeam->GetFrags() );
    }
}

DRIVER_WORD( "print console", "", "the lines of the first player's consoles: kills and chat first" )
{
    Driver::Print( "console:" );
    for ( const std::string& xLine : GetConsoleLines() )
        Driver::Print( "  %s", xLine.c_str() );
}

DRIVER_WORD( "print traffic", "", "bytes a second of the last five, with the headers of IP and UDP" )
{
    const Mireo_Bandwidth xNow = Mireo_Network::GetBandwidth(), xMost = Mireo_Network::GetMaxBandwidth();
    Driver::Print( "sent %u, received %u, most %u and %u", xNow.m_uSent, xNow.m_uReceived, xMost.m_uSent, xMost.m_uReceived );
}

DRIVER_WORD( "until match", "STATE FRAMES", "runs until this machine knows the match to be in that state" )
{
    const int iState = xArguments.Int();
    Driver::RunUntil( xArguments.Int(), [iState] { return Tovak_Game_Client::GetGameState() == iState; } );
}

DRIVER_WORD( "until play", "FRAMES", "runs until no menu is open" )
{
    Driver::RunUntil( xArguments.Int(), [] { return !Tovak_Menu_System::AreMenusActive(); } );
}

DRIVER_WORD( "until console", "FRAMES TEXT", "runs until a line of the consoles has this text in it" )
{
    const int iFrames = xArguments.Int();
    Driver::RunUntil( iFrames, [xText = xArguments.Rest()] {
        return std::ranges::any_of( GetConsoleLines(), [&]( const std::string& x ) { return x.find( xText ) != x.npos; } );
    } );
}

DRIVER_WORD( "place player", "NAME|GUID X Y Z [HEADING]", "on the host: that player stands there, looking that way in degrees" )
{
    const std::string xWho = xArguments.Word();
    const bool bNumber = std::ranges::all_of( xWho, []( unsigned char c ) { return std::isdigit( c ); } );
    Tovak_ServerEntity_Player* const pxBody =
        Tovak_ServerEntity_Player::FindByGuid( bNumber ? std::stoul( xWho ) : Driver_Thing::Find( xWho ).m_uGuid );
    if ( !pxBody )
        throw Driver_Failure( "he has no body here" );
    const Mireo_Vector_3 xPlace = xArguments.Vector();
    const float fHeading = xArguments.HasMore() ? Mireo_Maths::DegToRad( xArguments.Float() ) : 0.0f;
    pxBody->Teleport( xPlace, { std::sin( fHeading ), 0.0f, std::cos( fHeading ) } );
}
