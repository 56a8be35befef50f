/*
 * Answers questions about the running game that come to its socket and, for a public game, runs a
 * heartbeat to the online service. ProcessQuery offers each datagram to the heartbeat first; the
 * rest is checked, counted by MayAnswer and answered with what QR2_DescribeServer gathers from the
 * network and the project hooks. The heartbeat is given the same function, so both describe the
 * game alike. The state lies in s_xQR2, which Initialise and Shutdown replace as a whole; the
 * hooks are kept outside it.
 */
#include "Multiplayer/Mireo_GameSpy_QR2.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Multiplayer/Mireo_GameSpy_Heartbeat.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_Network.h"
#include "Network/Mireo_UdpSocket.h"

#include <algorithm>
#include <array>

namespace
{
// Nobody needs more answers than a browser's few questions, and they are long.
constexpr int QR2_MAX_ANSWERS_PER_SECOND = 20;
constexpr int QR2_SECOND_MS = 1000;

// One address and its count for the current second. m_iSince is when that second began, not when
// the last question came.
struct QR2_Asker
{
    uint32_t m_uIP = 0;
    int m_iSince = 0; // milliseconds
    int m_iAnswers = 0;
};

struct QR2_State
{
    bool m_bActive = false;
    uint32_t m_uInstance = 0;
    std::array<QR2_Asker, 64> m_axAskers; // the longest silent makes room
    Mireo_GameSpy_Heartbeat m_xHeartbeat; // of a public game
    uint32_t m_uPlayersTold = 0;
};

QR2_State s_xQR2;

void QR2_AddGame( Mireo_NetQuery::Keys& axKeys, const Mireo_AdvertisedGame& xGame )
{
    const auto fnNumber = []( auto xValue ) { return std::to_string( xValue ); };
    // Without teams all are one side: an empty m_axTeams gives numteams 1 and teamplay 0, two
    // teams give 2 and 1.
    const size_t uTeams = std::max<size_t>( xGame.m_axTeams.size(), 1 );
    // The assignment drops whatever axKeys held, so the game has to come before the players and
    // teams.
    axKeys = { { "hostname", Mireo_NetQuery::EncodeText( Mireo_Network::GetHostName() ) },
               { "gamever", fnNumber( Mireo_GameSpy::GetGameVersion() ) },
               { "hostport", "" }, // it is where the answer comes from
               { "mapname", Mireo_NetQuery::EncodeText( xGame.m_xMissionName ) },
               { "gametype", Mireo_NetQuery::EncodeText( xGame.m_xModeName ) },
               { "numplayers", fnNumber( Mireo_Network::GetNumberOfPlayers() ) },
               { "numteams", fnNumber( uTeams ) },
               { "maxplayers", fnNumber( Mireo_Network::GetMaxNumberOfPlayers() ) },
               { "gamemode", "openplaying" },
               { "teamplay", fnNumber( uTeams > 1 ) },
               { "fraglimit", fnNumber( xGame.m_iScoreLimit ) },
               { "timelimit", fnNumber( xGame.m_iTimeLimit ) },
               { "password", fnNumber( Mireo_GameSpy_GT2::HasPassword() ) },
               { "mapid", fnNumber( xGame.m_iMission ) },
               { "gametypeid", fnNumber( xGame.m_iMode ) } };
    if ( Mireo_GameSpy_QR2::s_iGroupRoom != Mireo_GameSpy_QR2::NO_GROUP_ROOM )
        axKeys.emplace_back( "groupid", fnNumber( Mireo_GameSpy_QR2::s_iGroupRoom ) );
}

// A player who has no GUID yet is left out, but his index isn't passed on: if the second of three
// is missing, numplayers says 3 and the names are player_0 and player_2.
void QR2_AddPlayer( Mireo_NetQuery::Keys& axKeys, uint32_t uIndex )
{
    const uint32_t uPlayer = Mireo_Network::GetPlayerGuid( uIndex );
    if ( uPlayer == MIREO_GUID_UNREGISTERED )
        return;
    const Mireo_UnicodeChar* const wszName = Mireo_Network::GetPlayerName( uPlayer );
    const Mireo_AdvertisedPlayer xPlayer = Mireo_GameSpy_QR2::s_xProjectHooks.m_pfnDescribePlayer( uPlayer );
    const std::string xIndex = std::to_string( uIndex );
    axKeys.emplace_back( "player_" + xIndex, Mireo_NetQuery::EncodeText( wszName ? wszName : u"" ) );
    axKeys.emplace_back( "score_" + xIndex, std::to_string( xPlayer.m_iScore ) );
    axKeys.emplace_back( "deaths_" + xIndex, std::to_string( xPlayer.m_iDeaths ) );
    axKeys.emplace_back( "ping_" + xIndex, std::to_string( Mireo_Network::GetPlayerPing( uPlayer ) ) );
    axKeys.emplace_back( "team_" + xIndex, std::to_string( xPlayer.m_iTeam ) );
}

Mireo_NetQuery::Keys QR2_DescribeServer()
{
    const Mireo_AdvertisedGame xGame = Mireo_GameSpy_QR2::s_xProjectHooks.m_pfnDescribeGame();
    Mireo_NetQuery::Keys axKeys;
    QR2_AddGame( axKeys, xGame );
    for ( uint32_t uIndex = 0; uIndex < Mireo_Network::GetNumberOfPlayers(); ++uIndex )
        QR2_AddPlayer( axKeys, uIndex );
    for ( size_t uTeam = 0; uTeam < xGame.m_axTeams.size(); ++uTeam )
    {
        // The t keeps these apart from the players' keys: team_t0 is the name of team 0, team_0
        // the team of player 0.
        axKeys.emplace_back( "team_t" + std::to_string( uTeam ), Mireo_NetQuery::EncodeText( xGame.m_axTeams[uTeam].m_xName ) );
        axKeys.emplace_back( "score_t" + std::to_string( uTeam ), std::to_string( xGame.m_axTeams[uTeam].m_iScore ) );
    }
    return axKeys;
}
}

void Mireo_GameSpy_QR2::Initialise( bool bLanOnly )
{
    s_xQR2 = {};
    s_xQR2.m_bActive = true;
    s_xQR2.m_uInstance = Mireo_UdpSocket::GetUnguessableNumber();
    // A local game never starts the heartbeat, and without a group room its answers carry no
    // groupid.
    if ( bLanOnly )
        s_iGroupRoom = NO_GROUP_ROOM;
    else
        s_xQR2.m_xHeartbeat.Start( QR2_DescribeServer, Mireo_GameSpy_GT2::BeginServerNatNegotiation );
}

void Mireo_GameSpy_QR2::Shutdown()
{
    // Stop needs the heartbeat's own state, which the next line wipes.
    s_xQR2.m_xHeartbeat.Stop();
    s_xQR2 = {};
}

void Mireo_GameSpy_QR2::Think()
{
    if ( !Mireo_Network::IsServer() )
        return;
    const uint32_t uPlayers = Mireo_Network::GetNumberOfPlayers();
    // The exchange stores the new count and gives back the old, so going from 3 to 4 players is
    // told once, not every frame.
    if ( std::exchange( s_xQR2.m_uPlayersTold, uPlayers ) != uPlayers ) // who looks for a game wants to know whether it has room
        SendStateChanged();
    s_xQR2.m_xHeartbeat.Think();
}

void Mireo_GameSpy_QR2::SendStateChanged()
{
    s_xQR2.m_xHeartbeat.StateChanged();
}

bool Mireo_GameSpy_QR2::IsActive()
{
    return s_xQR2.m_bActive;
}

// Gives each address a window of one second. If the first question comes at 5000, those until 5999
// share its count, and one at 6000 starts anew; the 20th is still answered, the 21st isn't.
// Unknown addresses take the slot with the oldest window, and unused slots, which have 0 there, go
// first.
bool Mireo_GameSpy_QR2::MayAnswer( uint32_t uIP )
{
    const int iNow = Mireo_Timers::GetMSecsSinceStart();
    auto& axAskers = s_xQR2.m_axAskers;
    auto xAsker = std::ranges::find( axAskers, uIP, &QR2_Asker::m_uIP );
    if ( xAsker == axAskers.end() )
        xAsker = std::ranges::min_element( axAskers, {}, &QR2_Asker::m_iSince );
    if ( xAsker->m_uIP != uIP || iNow - xAsker->m_iSince >= QR2_SECOND_MS )
        *xAsker = { uIP, iNow, 0 };
    return ++xAsker->m_iAnswers <= QR2_MAX_ANSWERS_PER_SECOND;
}

void Mireo_GameSpy_QR2::ProcessQuery( Mireo_NetAddress xFrom, std::span<const uint8_t> aucDatagram )
{
    if ( s_xQR2.m_xHeartbeat.Process( xFrom, aucDatagram ) )
        return;
    const bool bServer = MIREO_VERIFY( Mireo_Network::IsInitialised(), "network not initialised" ) &&
                         MIREO_VERIFY( Mireo_Network::IsServer(), "gamespy server callback but not server" );
    // MayAnswer comes last because it counts: a question that can't be answered anyway uses up
    // nothing, and one too many is dropped before the costly description is made.
    if ( !bServer || !IsActive() || !s_xProjectHooks.m_pfnDescribeGame || !MayAnswer( xFrom.m_uIP ) )
        return;
    const std::vector<uint8_t> aucAnswer = Mireo_NetQuery::WriteAnswer( aucDatagram, s_xQR2.m_uInstance, QR2_DescribeServer() );
    if ( !aucAnswer.empty() )
        Mireo_GameSpy_GT2::SendRaw( xFrom, aucAnswer );
}
