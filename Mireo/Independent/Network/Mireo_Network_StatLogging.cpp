/*
 * Gathers the figures of a game in one list and passes the stages of the game on to
 * Mireo_GameSpy_StatLogging. The setters all end in Stats_Add, which builds the key and refuses
 * repeats. Start and NewGame empty the list, so figures belong between NewGame and EndGame.
 * EndGame leaves them in place, and GetVariables still gives them until the next NewGame or Start.
 */
#include "Network/Mireo_Network_StatLogging.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Mireo_GameSpy_StatLogging.h"

#include <algorithm>

namespace
{
std::vector<Mireo_Network_StatLogging::Variable> s_axStatVariables;

// A player goes before a team in the key: "score" of player 7 in team 1 becomes "p7_score" with a
// prefix length of 3, and the team is kept only in the record.
bool Stats_Add( const char* szName, std::variant<int, const char*> xValue, uint32_t uPlayer, int iTeam, bool bTeamNumbered )
{
    std::string xPrefix;
    if ( uPlayer != MIREO_GUID_UNREGISTERED )
        xPrefix = 'p' + std::to_string( uPlayer ) + '_';
    else if ( iTeam != Mireo_Network_StatLogging::NO_TEAM )
        xPrefix = 't' + std::to_string( iTeam ) + '_';

    std::string xKey = xPrefix + szName;
    // The cut comes before the search below, so two long names that agree up to the limit count as
    // one. The prefix has at most 13 characters and is never cut.
    if ( !MIREO_VERIFY( xKey.size() <= Mireo_Network_StatLogging::MAX_KEY_LENGTH, "Warning - variable key truncated!" ) )
        xKey.resize( Mireo_Network_StatLogging::MAX_KEY_LENGTH );
    if ( s_axStatVariables.size() == Mireo_Network_StatLogging::MAX_VARIABLES ||
         std::ranges::find( s_axStatVariables, xKey, &Mireo_Network_StatLogging::Variable::m_xKey ) != s_axStatVariables.end() )
        return false;
    s_axStatVariables.push_back( { std::move( xKey ), xPrefix.size(), xValue, uPlayer, iTeam, bTeamNumbered } );
    return true;
}
}

void Mireo_Network_StatLogging::Start()
{
    s_axStatVariables.clear();
    Mireo_GameSpy_StatLogging::Connect();
}

void Mireo_Network_StatLogging::NewGame()
{
    s_axStatVariables.clear();
    Mireo_GameSpy_StatLogging::NewGame();
}

bool Mireo_Network_StatLogging::SetInt( const char* szName, int iValue, uint32_t uPlayer, int iTeam )
{
    return Stats_Add( szName, iValue, uPlayer, iTeam, true );
}

// Only the pointer is stored, so the text must stay alive and unchanged until the report has been
// built.
bool Mireo_Network_StatLogging::SetString( const char* szName, const char* szText, uint32_t uPlayer, int iTeam )
{
    return Stats_Add( szName, szText, uPlayer, iTeam, true );
}

bool Mireo_Network_StatLogging::SetPlayerInt( const char* szName, int iValue, uint32_t uPlayer )
{
    return Stats_Add( szName, iValue, uPlayer, NO_TEAM, false );
}

void Mireo_Network_StatLogging::EndGame()
{
    Mireo_GameSpy_StatLogging::SendSnapshot( true );
    Mireo_GameSpy_StatLogging::EndGame();
}

std::optional<bool> Mireo_Network_StatLogging::TakeAnswer()
{
    return Mireo_GameSpy_StatLogging::TakeAnswer();
}

void Mireo_Network_StatLogging::Shutdown()
{
    Mireo_GameSpy_StatLogging::Shutdown();
}

const std::vector<Mireo_Network_StatLogging::Variable>& Mireo_Network_StatLogging::GetVariables()
{
    return s_axStatVariables;
}
