/*
 * Lets players pick one of two teams and evens these out when they drift apart. Everybody starts
 * neutral, on joining and at each warm-up, and changes side by asking for a skin of that side.
 * Update watches the two counts: a difference of more than one starts a countdown, which is
 * dropped if the teams become even again in time. When it runs out, Balance_EvenOut builds a
 * sorted list of each team and moves players from the end of the larger to the smaller.
 */
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_TeamDeathmatch.h"

#include "Animation/Tovak_Animation.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Match_Console.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
constexpr int BALANCE_SECONDS = 30;
constexpr float BALANCE_WARNING_SECONDS = 2.0f;
constexpr float BALANCE_SAME_TIME_SECONDS = 60.0f; // who came within it of each other take the risk by lot

int Balance_Count( int eTeam )
{
    return Tovak_Score_System::CountServerPlayersOfTeam( eTeam );
}

bool Balance_IsEven( int iA, int iB )
{
    // One apart counts as even, for an odd number of players can't be split better.
    return std::abs( iA - iB ) <= 1;
}

// A team's players, those who came last at the end.
class Balance_Team
{
public:
    // Taken once from the player list, without those about to be deleted. Later changes show up
    // only through MoveLastTo, which keeps both lists in step with the real teams.
    explicit Balance_Team( Tovak_Team eTeam ) : m_eTeam( eTeam )
    {
        Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [this]( Tovak_ServerEntity_Player& xPlayer ) {
            if ( xPlayer.m_eTeam == m_eTeam && !xPlayer.IsMarkedForDeletion() )
                Insert( xPlayer );
        } );
    }

    void MoveLastTo( Balance_Team& xOther )
    {
        // Needs a team that isn't empty. Balance_EvenOut takes from the larger of two uneven
        // teams, which has at least two players.
        Tovak_ServerEntity_Player& xPlayer = *m_apxPlayers[--m_iCount];
        Tovak_Game_Server::SetPlayerTeam( xPlayer, xOther.m_eTeam );
        Tovak_ConsoleMessage_System::SendShortConsoleMessage(
            xOther.m_eTeam == TOVAK_TEAM_GERMAN ? TOVAK_CONSOLE_YOU_ARE_GERMAN : TOVAK_CONSOLE_YOU_ARE_RUSSIAN, 0,
            MIREO_DEST_PLAYERS_CLIENT, xPlayer.GetGuid() );
        xOther.Insert( xPlayer );
    }

    int GetCount() const { return m_iCount; }

private:
    void Insert( Tovak_ServerEntity_Player& xPlayer )
    {
        if ( !MIREO_VERIFY( m_iCount < TOVAK_MAX_CLIENTS, "More players than a game takes" ) )
            return;

        const auto pxEnd = m_apxPlayers.begin() + m_iCount;
        // Finds the first player to stand behind the new one. For one created at 100, a player of
        // 20 is passed over, one of 90 is within 60 seconds and stops the search by lot, and one
        // of 200 stops it for certain.
        const auto pxPlace = std::find_if( m_apxPlayers.begin(), pxEnd, [&]( const Tovak_ServerEntity_Player* pxOther ) {
            const float fLater = pxOther->GetCreationTime() - xPlayer.GetCreationTime();
            return fLater > BALANCE_SAME_TIME_SECONDS ||
                   ( fLater >= -BALANCE_SAME_TIME_SECONDS && Mireo_Random::GetValue() % 2 == 0 );
        } );
        // Shifts the rest by one, from the back so that no pointer is overwritten before it was
        // moved. The check above guarantees the free place at the end.
        std::move_backward( pxPlace, pxEnd, pxEnd + 1 );
        *pxPlace = &xPlayer;
        ++m_iCount;
    }

    Tovak_Team m_eTeam;
    std::array<Tovak_ServerEntity_Player*, TOVAK_MAX_CLIENTS> m_apxPlayers = {};
    int m_iCount = 0;
};

void Balance_EvenOut()
{
    Balance_Team xGermans( TOVAK_TEAM_GERMAN );
    Balance_Team xRussians( TOVAK_TEAM_RUSSIAN );
    // Each move narrows the gap by two, so it can't overshoot: 7 against 4 becomes 6 against 5 and
    // the loop ends.
    while ( !Balance_IsEven( xGermans.GetCount(), xRussians.GetCount() ) )
        xGermans.GetCount() > xRussians.GetCount() ? xGermans.MoveLastTo( xRussians ) : xRussians.MoveLastTo( xGermans );
}
}

// ---- Changes of team

bool Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::IsChangeAllowed( int eFrom, int eTo, int iGermans, int iRussians )
{
    const int iLead = eTo == TOVAK_TEAM_GERMAN ? iGermans - iRussians : iRussians - iGermans;
    // The sum of both teams less the one he wants is the opposing one, so this is false for a
    // neutral player.
    const bool bFromOther = eFrom == TOVAK_TEAM_GERMAN + TOVAK_TEAM_RUSSIAN - eTo;
    return iLead <= ( bFromOther ? 0 : 1 );
}

bool Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::MayJoin( const Tovak_ServerEntity_Player& xPlayer, int eTeam )
{
    return IsChangeAllowed( xPlayer.m_eTeam, eTeam, Balance_Count( TOVAK_TEAM_GERMAN ), Balance_Count( TOVAK_TEAM_RUSSIAN ) );
}

Tovak_Team Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::ChooseSmallerTeam()
{
    const int iGermans = Balance_Count( TOVAK_TEAM_GERMAN );
    const int iRussians = Balance_Count( TOVAK_TEAM_RUSSIAN );
    if ( iGermans == iRussians )
        return Mireo_Random::GetValue() % 2 == 0 ? TOVAK_TEAM_GERMAN : TOVAK_TEAM_RUSSIAN;
    return iGermans < iRussians ? TOVAK_TEAM_GERMAN : TOVAK_TEAM_RUSSIAN;
}

// ---- The course of a match

void Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::OnWarmUp()
{
    // Once all are neutral both teams are empty, and a countdown from the last round would have no
    // meaning.
    m_fBalanceCountdown.reset();
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach(
        []( Tovak_ServerEntity_Player& xPlayer ) { Tovak_Game_Server::SetPlayerTeam( xPlayer, TOVAK_TEAM_NEUTRAL ); } );
}

void Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::Update()
{
    // An empty countdown means that the teams were even at the last look, so the next unevenness
    // starts again with the full time and its own messages.
    if ( Balance_IsEven( Balance_Count( TOVAK_TEAM_GERMAN ), Balance_Count( TOVAK_TEAM_RUSSIAN ) ) )
        return m_fBalanceCountdown.reset();

    if ( !m_fBalanceCountdown )
    {
        m_fBalanceCountdown = BALANCE_SECONDS;
        m_bBalanceWarned = false;
        Tovak_ConsoleMessage_System::SendToAllPlayers( TOVAK_CONSOLE_TEAMS_UNEVEN, BALANCE_SECONDS );
    }

    *m_fBalanceCountdown -= Mireo_Timers::GetGameFrameTime();
    // The exchange is reached only in the last two seconds and sets the flag, so the warning goes
    // out once per countdown and not in each frame.
    if ( *m_fBalanceCountdown < BALANCE_WARNING_SECONDS && !std::exchange( m_bBalanceWarned, true ) )
        Tovak_ConsoleMessage_System::SendToAllPlayers( TOVAK_CONSOLE_TEAMS_EVENED_OUT );
    // The countdown isn't reset here but by the next Update that finds the teams even; until then
    // it stays below zero.
    if ( *m_fBalanceCountdown < 0.0f )
        Balance_EvenOut();
}

// ---- Players

void Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::OnPlayerJoined( Tovak_ServerEntity_Player& xPlayer )
{
    xPlayer.m_eTeam = TOVAK_TEAM_NEUTRAL;
}

void Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::AdjustEntry( Tovak_MultiplayerPlayerState& eState, Tovak_Team& eTeam ) const
{
    if ( Tovak_Game_Mode::IsTeamAllowed( eTeam ) && eState != TovakPlayer_Limbo )
        return;

    eState = TovakPlayer_Spectate;
    // Unlike the state, an allowed team is left alone, so who asks from limbo spectates with the
    // team he named.
    if ( !Tovak_Game_Mode::IsTeamAllowed( eTeam ) )
        eTeam = TOVAK_TEAM_NEUTRAL;
}

// The uniform of the other side is a request to change to it.
void Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::OnSkinChanged( int eSkin, Tovak_ServerEntity_Player& xPlayer )
{
    if ( !MIREO_VERIFY( Tovak_Animation::IsSkinValidForMultiplayer( eSkin ), "Invalid skin requested" ) )
        return;

    const int eTeam = Tovak_Animation::GetTeamOfSkin( eSkin );
    // A skin of his own side needs no permission. A refused change returns before the skin is
    // stored, so team and uniform stay matched.
    if ( eTeam != xPlayer.m_eTeam && !MayJoin( xPlayer, eTeam ) )
        return;
    Tovak_Game_Server::SetPlayerTeam( xPlayer, eTeam );
    xPlayer.m_eCharacterType = Tovak_Skin_Type{ eSkin };
}

std::optional<Tovak_Spawn_Kit> Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::GetSpawnKit(
    const Tovak_ServerEntity_Player& xPlayer ) const
{
    return Tovak_Spawn_Kit::Get( TOVAK_GAME_MODE_TEAM_DEATHMATCH, xPlayer.m_eTeam, false );
}

int Tovak_Game_Mode_Strategy_Server_TeamDeathmatch::GetPickupPoints( uint32_t /*uPlayer*/,
                                                                     const Tovak_ServerEntity_PhysicalObject& /*xTag*/ ) const
{
    return Tovak_Game_Mode::GetModeOptions().m_iDogTagPoints;
}
