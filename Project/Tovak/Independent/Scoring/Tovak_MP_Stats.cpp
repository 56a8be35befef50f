/*
 * Keeps the score of one owner: points, kills, deaths, dogtags, streak, and totals and counts for
 * each kind of event. Kills come in through ScoreHit and RegisterKill, deaths through TakeHit, and
 * dogtags through DogtagTaken, which may give points to other players' stats by AddHits. These
 * change something only where m_bServer is set. Kill points go into the score but not into the
 * event totals, so the two can differ.
 */
#include "Scoring/Tovak_MP_Stats.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Scoring/Tovak_Score_Rules.h"
#include "Scoring/Tovak_Score_System.h"

#include <numeric>

// The names lie one after another in the order of the events, so event 3 reads text 564. Moving an
// event means moving its text.
static constexpr int TEXT_FIRST_MP_EVENT = 561;

static bool IsMPEvent( int eEvent )
{
    return eEvent >= 0 && eEvent < TOVAK_NUMBER_OF_MP_EVENTS;
}

const Mireo_UnicodeChar* Tovak_MP_Stats::GetEventName( int eEvent )
{
    return MIREO_VERIFY( IsMPEvent( eEvent ), "Unrecognised event type, update this switch!" )
               ? Mireo_LocalisedText::GetText( TEXT_FIRST_MP_EVENT + eEvent )
               : nullptr;
}

bool Tovak_MP_Stats::IsAssassinEvent( int eEvent )
{
    // A range test: whatever is put between these two events in the enum becomes an assassin's
    // event.
    return MIREO_VERIFY( IsMPEvent( eEvent ), "Unrecognised event. Update this switch" ) &&
           eEvent >= TOVAK_MP_EVENT_BODYGUARD_KILLED && eEvent <= TOVAK_MP_EVENT_ESCAPE;
}

bool Tovak_MP_Stats::IsBodyguardEvent( int eEvent )
{
    // The dogtag events count here wherever they stand in the enum. An unknown number is reported
    // by IsAssassinEvent and then fails IsMPEvent.
    return eEvent == TOVAK_MP_EVENT_DOGTAG || eEvent == TOVAK_MP_EVENT_TEAM_TOOK_DOGTAG ||
           ( !IsAssassinEvent( eEvent ) && IsMPEvent( eEvent ) );
}

// ---- Life

void Tovak_MP_Stats::Reset()
{
    // The assignment below replaces every field, so the owner is set aside first.
    const uint32_t uOwner = m_uOwner;
    *this = Tovak_MP_Stats( m_bServer );
    m_uOwner = uOwner;
}

void Tovak_MP_Stats::Add( const Tovak_MP_Stats& xOther )
{
    // The streak and the owner are not added; they stay as they are here.
    m_iScore += xOther.m_iScore;
    m_iKills += xOther.m_iKills;
    m_iDeaths += xOther.m_iDeaths;
    m_iDogtags += xOther.m_iDogtags;
    std::ranges::transform( m_aiEventTotals, xOther.m_aiEventTotals, m_aiEventTotals.begin(), std::plus() );
    std::ranges::transform( m_aiEventCounts, xOther.m_aiEventCounts, m_aiEventCounts.begin(), std::plus() );
}

void Tovak_MP_Stats::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Version( 0 ) == 0, "Unrecognised version" ) )
        return xRecord.Fail();
    xRecord.Field( m_iScore, m_iKills, m_iDeaths, m_iDogtags, m_iStreak, m_uOwner, m_aiEventTotals, m_aiEventCounts );
}

// ---- Events

void Tovak_MP_Stats::AddHits( int eEvent, int iPoints )
{
    if ( !MIREO_VERIFY( m_bServer, "Server only function" ) )
        return;

    // An unknown event still brings its points, but it has no place in the arrays and is left out
    // of them.
    m_iScore += iPoints;
    if ( IsMPEvent( eEvent ) )
    {
        m_aiEventTotals[eEvent] += iPoints;
        ++m_aiEventCounts[eEvent];
    }
}

// Returns whether there was a death to register, even if the verdict doesn't count it. It keeps no
// note of the target, so it must be called once for each death.
bool Tovak_MP_Stats::RegisterKill( uint32_t uTarget, bool bScoring )
{
    const Tovak_ServerEntity_Player* const pxOwner = Tovak_ServerEntity_Player::FindByGuid( m_uOwner );
    const Tovak_ServerEntity_Player* const pxTarget = Tovak_ServerEntity_Player::FindByGuid( uTarget );
    if ( !MIREO_VERIFY( m_bServer, "Cannot add events on client stats" ) || !pxOwner || !pxTarget || !pxTarget->IsDestroyed() )
        return false;

    const Tovak_Kill_Verdict xVerdict = Tovak_Score_Rules::JudgeKill( *pxOwner, *pxTarget );
    m_iKills += xVerdict.m_bCounts;
    if ( bScoring )
    {
        // With 5 points for a kill, a sign of -1 takes 5 from both the owner and his team. The
        // streak doesn't grow then, but only TakeHit or Reset ends it.
        const int iPoints = xVerdict.m_iSign * Tovak_Game_Mode::GetModeOptions().m_iKillPoints;
        m_iScore += iPoints;
        m_iStreak += xVerdict.m_iSign > 0;
        Tovak_Score_Rules::AddTeamFrags( *pxOwner, iPoints );
    }
    return true;
}

void Tovak_MP_Stats::ScoreHit( const Tovak_ImpactData& xImpact, uint32_t uTarget )
{
    if ( !MIREO_VERIFY( m_bServer, "Server only function" ) || !Tovak_Game_Server_Network::IsGameInProgress() )
        return;

    // A hit that leaves the target alive ends here. In assassination the kill is counted, but it
    // brings no points and no streak.
    if ( RegisterKill( uTarget, Tovak_Game_Mode::GetGameModeType() != TOVAK_GAME_MODE_ASSASSINATION ) )
        Tovak_Game_Server_Network::OnPlayerKilled( xImpact, *this, uTarget );
}

void Tovak_MP_Stats::TakeHit()
{
    const Tovak_ServerEntity_Player* const pxOwner = Tovak_ServerEntity_Player::FindByGuid( m_uOwner );
    // The owner must already be dead when this is called, or the death is not counted.
    if ( !MIREO_VERIFY( m_bServer, "Cannot add hits on client" ) || !pxOwner || !pxOwner->IsDestroyed() )
        return;

    Tovak_Score_Rules::AddTeamDeath( *pxOwner );
    ++m_iDeaths;
    m_iStreak = 0;
}

void Tovak_MP_Stats::DogtagTaken( const Tovak_ServerEntity_PhysicalObject& xObject )
{
    if ( !MIREO_VERIFY( m_bServer, "Server only function" ) || !Tovak_Game_Server_Network::IsGameInProgress() )
        return;

    ++m_iDogtags;
    // If the game mode's strategy handles the pickup, no points are shared here; the dogtag itself
    // is counted either way.
    if ( !Tovak_Game_Server::GetStrategy().HandlePickup( m_uOwner, xObject ) )
    {
        Tovak_Score_Rules::ShareDogtagPoints( m_uOwner, xObject, []( uint32_t uPlayer, bool bTaker, int iPoints ) {
            if ( Tovak_MP_Stats* const pxStats = Tovak_Score_System::GetMPStats( uPlayer ) )
                pxStats->AddHits( bTaker ? TOVAK_MP_EVENT_DOGTAG : TOVAK_MP_EVENT_TEAM_TOOK_DOGTAG, iPoints );
        } );
    }
    // Comes last, so that the score passed on already holds the new points.
    Tovak_Game_Server_Network::OnScoreEvent( *this );
}

// ---- Questions

int Tovak_MP_Stats::GetAssassinationScore() const
{
    // Summed in 64 bits, because a partial sum may leave the range of int though the result fits:
    // 2,000,000,000 + 1,000,000,000 - 1,500,000,000.
    return static_cast<int>( std::accumulate( m_aiEventTotals.begin(), m_aiEventTotals.end(), int64_t{ 0 } ) );
}
