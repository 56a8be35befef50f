/*
 * Turns the figures gathered during a game into one line of text and asks the online service to
 * take it. The link must be made first and a game begun after it; without both, a report is only
 * logged as failed. The answer comes later and has to be polled for. Ending the game bars further
 * reports but keeps the link, so an answer still on its way can be fetched until the link is
 * closed.
 */
#include "Multiplayer/Mireo_GameSpy_StatLogging.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Mireo_GameSpy_GP.h"
#include "Network/Mireo_NetLink.h"
#include "Network/Mireo_Network_StatLogging.h"
#include "Service/Service_Protocol.h"

#include <algorithm>

using Variable = Mireo_Network_StatLogging::Variable;

namespace
{
constexpr int SNAPSHOT_WAIT_MS = 2000;
constexpr char SNAPSHOT_HOST_NAME[] = "VantarHost";

std::unique_ptr<Mireo_NetLink> s_pxStatisticsLink;
bool s_bStatisticsGame = false;

// Players and teams are numbered as the report comes upon them.
class Snapshot_Numbers
{
public:
    size_t Find( std::pair<int64_t, bool> xOwner )
    {
        const auto xFound = std::ranges::find( m_axOwners, xOwner );
        // A newcomer's number is the count before him, so numbers run from 0 without gaps. It is
        // worked out before push_back, which may move the vector's storage and leave xFound
        // dangling.
        const size_t uNumber = xFound - m_axOwners.begin();
        if ( xFound == m_axOwners.end() )
            m_axOwners.push_back( xOwner );
        return uNumber;
    }
    size_t GetCount() const { return m_axOwners.size(); }

private:
    std::vector<std::pair<int64_t, bool>> m_axOwners;
};

// A backslash would begin a key.
void Snapshot_Append( std::string& xText, const std::string& xKey, std::string xValue )
{
    // Only the value is stripped: the key must come without a backslash of its own.
    std::erase( xValue, '\\' );
    xText += '\\' + xKey + '\\' + xValue;
}

std::string Snapshot_GetValue( const Variable& xVariable )
{
    if ( const int* const piValue = std::get_if<int>( &xVariable.m_xValue ) )
        return std::to_string( *piValue );
    // A null text still yields an empty value, so that keys and values keep alternating in the
    // report.
    const char* const szValue = std::get<const char*>( xVariable.m_xValue );
    return szValue ? szValue : "";
}
}

void Mireo_GameSpy_StatLogging::Connect()
{
    s_pxStatisticsLink = std::make_unique<Mireo_NetLink>();
    s_bStatisticsGame = false;
}

bool Mireo_GameSpy_StatLogging::NewGame()
{
    s_bStatisticsGame = true;
    Mireo_Network_StatLogging::SetString( "hostname", SNAPSHOT_HOST_NAME );
    return true;
}

void Mireo_GameSpy_StatLogging::SendSnapshot( bool /*bFinal*/ )
{
    if ( s_pxStatisticsLink && s_bStatisticsGame )
        s_pxStatisticsLink->Ask( Service_Protocol::SNAPSHOT, { { "text", BuildSnapshot() } } );
    else
        Mireo_DebugPrintf( "Snapshot send failed: No valid game (NewGame must've failed)\n" );
}

std::optional<bool> Mireo_GameSpy_StatLogging::TakeAnswer()
{
    if ( !s_pxStatisticsLink )
        return false;
    s_pxStatisticsLink->Think();
    const std::optional<Mireo_NetLink::Json> xAnswer = s_pxStatisticsLink->Receive();
    // While the link is busy there is no verdict yet. Idle with nothing received counts as a lost
    // connection, so asking when no report is under way gives false and a line in the log.
    if ( !xAnswer && s_pxStatisticsLink->IsBusy() )
        return std::nullopt;
    if ( !xAnswer )
        Mireo_DebugPrintf( "Snapshot send failed: No connection to server\n" );
    const int iCode =
        xAnswer ? Service_Json::GetNumber( *xAnswer, "code", Service_Protocol::REFUSED ) : Service_Protocol::REFUSED;
    if ( xAnswer && iCode != Service_Protocol::DONE )
        Mireo_DebugPrintf( "Snapshot send failed: Unknown error (%d)\n", iCode );
    return iCode == Service_Protocol::DONE;
}

void Mireo_GameSpy_StatLogging::EndGame()
{
    s_bStatisticsGame = false;
}

void Mireo_GameSpy_StatLogging::Shutdown()
{
    // The wait needs the link, so it comes before the reset. An idle link is closed at once.
    if ( s_pxStatisticsLink && s_pxStatisticsLink->IsBusy() )
        s_pxStatisticsLink->Wait( SNAPSHOT_WAIT_MS );
    s_pxStatisticsLink.reset();
    s_bStatisticsGame = false;
}

std::string Mireo_GameSpy_StatLogging::BuildSnapshot()
{
    std::string xText;
    // The flag is part of a player's identity here: the same player with m_bTeamNumbered on and
    // off takes two numbers.
    Snapshot_Numbers xPlayers, xTeams;
    for ( const Variable& xVariable : Mireo_Network_StatLogging::GetVariables() )
    {
        // With a prefix length of 2, b_kills becomes kills_0 for the first player met, kills_1 for
        // the next, and kills_t0 for the first team. A variable that has both a player and a team
        // is numbered by its player.
        std::string xKey = xVariable.m_xKey.substr( xVariable.m_uPrefixLength );
        if ( xVariable.m_uPlayer != MIREO_GUID_UNREGISTERED )
            xKey += '_' + std::to_string( xPlayers.Find( { xVariable.m_uPlayer, xVariable.m_bTeamNumbered } ) );
        else if ( xVariable.m_iTeam != Mireo_Network_StatLogging::NO_TEAM )
            xKey += "_t" + std::to_string( xTeams.Find( { xVariable.m_iTeam, true } ) );
        Snapshot_Append( xText, xKey, Snapshot_GetValue( xVariable ) );
    }
    // Comes after the variables, since only then is it known how many player numbers were given
    // out.
    for ( size_t u = 0; u < xPlayers.GetCount(); ++u )
        Snapshot_Append( xText, "pid_" + std::to_string( u ), std::to_string( Mireo_GameSpy_GP::GetCurrentProfileID() ) );
    for ( size_t u = 0; u < xPlayers.GetCount(); ++u )
        Snapshot_Append( xText, "auth_" + std::to_string( u ), Mireo_GameSpy_GP::GetToken() );
    return xText;
}
