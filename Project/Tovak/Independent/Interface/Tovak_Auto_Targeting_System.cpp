/*
 * Finds one target for a player and keeps the choice from flickering. Once a frame Update drops
 * candidates who no longer qualify, adds new ones, and then gives a turn either to the current
 * target or to one rival. Rays only settle whether a candidate is seen; the choice reads those
 * results and takes the seen one closest to the axis. Cycling works on the same list, marks those
 * it has been to, and locks its choice until StopCycling.
 */
#include "Interface/Tovak_Auto_Targeting_System.h"

#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"

namespace
{
constexpr uint32_t TARGETING_VERSION = 1;
constexpr size_t TARGETING_OLD_RECORD_BYTES = 24;

constexpr float TARGETING_RECHECK_SECONDS = 0.5f;
constexpr float TARGETING_MOST_FIRST_AGE = 2.0f; // at random, so that those found together aren't checked together
constexpr float TARGETING_BODY_SIZE = 5.0f;      // no point to aim at lies farther from an actor's feet

// Where it looks, one after the other, before it takes somebody for hidden.
enum Targeting_Stage
{
    // CheckVisibility tries the stages in this order and gives up after the head, which must
    // therefore stay last. A hidden actor costs three rays, one on each of three turns, and so is
    // spread over five frames.
    TARGETING_CHEST,
    TARGETING_FEET,
    TARGETING_HEAD
};

Mireo_Vector_3 Targeting_GetPoint( const Tovak_ServerEntity_Actor& xActor, int iStage )
{
    constexpr Mireo_Vector_3 OFF_THE_GROUND = { 0.0f, -0.01f, 0.0f };
    return iStage == TARGETING_CHEST  ? xActor.GetTargetPosition()
           : iStage == TARGETING_FEET ? xActor.GetPosition() + OFF_THE_GROUND
                                      : xActor.GetHeadPosition();
}
}

Tovak_Auto_Targeting_System::Tovak_Auto_Targeting_System( const Tovak_ServerEntity_Actor& xPlayer, float fHoldTime, float fCone,
                                                          float fRange, bool bHostileOnly )
    : m_fHoldTime( fHoldTime ), m_fCone( fCone ), m_fRange( fRange ), m_xPlayer( xPlayer ), m_bHostileOnly( bHostileOnly )
{
}

void Tovak_Auto_Targeting_System::Fields( Mireo_RecordCursor& xRecord )
{
    // In version 1 nothing follows the number. Version 0 has 24 bytes more, which must be passed
    // over, or the next read would start inside them.
    const uint32_t uVersion = xRecord.Version( TARGETING_VERSION );
    if ( uVersion == 0 )
        xRecord.Skip( TARGETING_OLD_RECORD_BYTES );
    else if ( !MIREO_VERIFY( uVersion <= TARGETING_VERSION, "Unrecognised chunk version" ) )
        xRecord.Fail();
}

// ---- Frame ----

void Tovak_Auto_Targeting_System::Update( const Mireo_Vector_3& xAxis, bool bSuspended )
{
    if ( bSuspended || !m_bOn )
    {
        // Only the choice is dropped. The candidates stay with their ages standing still, and the
        // next Refresh throws out those who no longer fit.
        m_uCurrent = MIREO_GUID_UNREGISTERED;
        return;
    }

    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    const Mireo_Vector_3 xEye = m_xPlayer.GetHeadPosition();
    m_xAxis = xAxis;
    m_fHoldTimer -= fSeconds;
    // Refresh goes first because it frees places for Gather. Both measure against the axis stored
    // above, so the choice below compares angles of the same frame.
    Refresh( xEye, fSeconds );
    Gather( xEye );
    if ( m_uCount == 0 )
        return;

    m_bCurrentsTurn = !m_bCurrentsTurn;
    if ( m_bCurrentsTurn )
        UpdateCurrent();
    else
        UpdateSecond();
}

void Tovak_Auto_Targeting_System::Refresh( const Mireo_Vector_3& xEye, float fSeconds )
{
    for ( size_t uAt = 0; uAt < m_uCount; )
    {
        Candidate& xCandidate = m_axCandidates[uAt];
        xCandidate.m_fAge += fSeconds;
        if ( Measure( xCandidate, Tovak_ServerEntity_Actor::FindByGuid( xCandidate.m_uGuid ), xEye ) )
        {
            ++uAt;
            continue;
        }
        // The rival may have been picked for beating the current one, so his turn is void once
        // that one is gone.
        if ( xCandidate.m_uGuid == m_uCurrent )
            m_uCurrent = m_uSecond = MIREO_GUID_UNREGISTERED;
        // The last one fills the gap, and uAt stays so that he is measured next. With 5
        // candidates, when the one at 1 goes, the one at 4 moves there.
        xCandidate = m_axCandidates[--m_uCount];
    }
}

void Tovak_Auto_Targeting_System::Gather( const Mireo_Vector_3& xEye )
{
    Tovak_ServerEntity_Actor::s_xGameActorList.ForEach( [&]( const Tovak_ServerEntity_Actor& xActor ) {
        Candidate xCandidate = { xActor.GetGuid() };
        // A full list takes nobody else, however near the axis, until Refresh has freed a place.
        // Find keeps an actor from being listed twice.
        if ( m_uCount == m_axCandidates.size() || Find( xActor.GetGuid() ) || !Measure( xCandidate, &xActor, xEye ) )
            return;
        // He counts as unseen until a ray settles it. With a first age of 1.2 he can be checked at
        // once; with 0.1 he waits another 0.4 seconds.
        xCandidate.m_fAge = Mireo_Maths::RandomFloatInRange( 0.0f, TARGETING_MOST_FIRST_AGE );
        m_axCandidates[m_uCount++] = xCandidate;
    } );
}

void Tovak_Auto_Targeting_System::UpdateCurrent()
{
    // Held by time or by the lock, he stays as long as his last settled check saw him. Once a
    // check finds him hidden, his next turn chooses anew and casts no ray.
    Candidate* const pxCurrent = m_fHoldTimer > 0.0f || m_bLocked ? Find( m_uCurrent ) : nullptr;
    if ( pxCurrent && pxCurrent->m_bSeen )
    {
        CheckVisibility( *pxCurrent, m_iCurrentStage );
        return;
    }

    const Candidate* const pxBest = FindBestSeen( false );
    const uint32_t uChoice = pxBest ? pxBest->m_uGuid : MIREO_GUID_UNREGISTERED;
    if ( std::exchange( m_uCurrent, uChoice ) != uChoice )
        m_iCurrentStage = TARGETING_CHEST;
    if ( pxBest )
        m_fHoldTimer = m_fHoldTime;
}

// Only those who might take the current one's place are worth a ray; while he cycles, that is all of them.
void Tovak_Auto_Targeting_System::UpdateSecond()
{
    // A rival whose check isn't settled goes on with his next stage; the oldest is looked for only
    // when there is no such rival.
    Candidate* pxSecond = Find( m_uSecond );
    if ( !pxSecond )
    {
        const Candidate* const pxCurrent = Find( m_uCurrent );
        float fOldest = TARGETING_RECHECK_SECONDS;
        for ( Candidate& xCandidate : GetCandidates() )
        {
            if ( &xCandidate == pxCurrent || xCandidate.m_fAge <= fOldest ||
                 ( pxCurrent && !m_bLocked && xCandidate.m_fCosine < pxCurrent->m_fCosine ) )
                continue;
            pxSecond = &xCandidate;
            fOldest = xCandidate.m_fAge;
        }
        m_iSecondStage = TARGETING_CHEST;
    }
    m_uSecond = pxSecond && !CheckVisibility( *pxSecond, m_iSecondStage ) ? pxSecond->m_uGuid : MIREO_GUID_UNREGISTERED;
}

// One ray. True when that has settled it; the stage is then the first again.
bool Tovak_Auto_Targeting_System::CheckVisibility( Candidate& xCandidate, int& iStage ) const
{
    // Update calls this after Refresh, which has dropped those whose GUID finds no actor, so the
    // result of the lookup is used directly.
    const Mireo_LOS_InputData xRay = Mireo_LOS_InputData::Between(
        m_xPlayer.GetHeadPosition(), Targeting_GetPoint( *Tovak_ServerEntity_Actor::FindByGuid( xCandidate.m_uGuid ), iStage ),
        m_xPlayer.GetGuid() );
    const bool bSeen = xRay.m_fMaxLength > 0.0f && Mireo_LOS::TestLOS( xRay ).m_uHitEntity == xCandidate.m_uGuid;
    if ( !bSeen && iStage < TARGETING_HEAD )
    {
        ++iStage;
        return false;
    }

    xCandidate.m_bSeen = bSeen;
    xCandidate.m_fAge = 0.0f;
    iStage = TARGETING_CHEST;
    return true;
}

// ---- Cycling ----

void Tovak_Auto_Targeting_System::StartCycling()
{
    if ( !m_bOn || m_bLocked )
        return;

    for ( Candidate& xCandidate : GetCandidates() )
        xCandidate.m_bVisited = false;
    CycleNext();
}

void Tovak_Auto_Targeting_System::CycleNext()
{
    if ( !m_bOn )
        return;

    Candidate* pxNext = FindBestSeen( true );
    if ( !pxNext )
    {
        // Either nobody is seen or all the seen ones have had their turn. A new round then begins,
        // in which a single seen one is chosen again.
        for ( Candidate& xCandidate : GetCandidates() )
            xCandidate.m_bVisited = false;
        pxNext = FindBestSeen( true );
    }

    m_bLocked = pxNext != nullptr;
    if ( pxNext )
    {
        pxNext->m_bVisited = true;
        m_uCurrent = pxNext->m_uGuid;
    }
}

// ---- Questions ----

Tovak_Auto_Targeting_System::Candidate* Tovak_Auto_Targeting_System::Find( uint32_t uGuid )
{
    const std::span<Candidate> axCandidates = GetCandidates();
    const auto xFound = std::ranges::find( axCandidates, uGuid, &Candidate::m_uGuid );
    return xFound == axCandidates.end() ? nullptr : &*xFound;
}

// The one nearest to the axis.
Tovak_Auto_Targeting_System::Candidate* Tovak_Auto_Targeting_System::FindBestSeen( bool bUnvisitedOnly )
{
    Candidate* pxBest = nullptr;
    // A greater cosine means a smaller angle. For a cone of 0.5 the search starts at about 0.878,
    // and a candidate at 0.95 beats one at 0.90.
    float fBestCosine = std::cos( m_fCone );
    for ( Candidate& xCandidate : GetCandidates() )
    {
        if ( xCandidate.m_bSeen && xCandidate.m_fCosine > fBestCosine && !( bUnvisitedOnly && xCandidate.m_bVisited ) )
        {
            pxBest = &xCandidate;
            fBestCosine = xCandidate.m_fCosine;
        }
    }
    return pxBest;
}

bool Tovak_Auto_Targeting_System::IsValidTarget( const Tovak_ServerEntity_Actor* pxActor ) const
{
    if ( pxActor == &m_xPlayer || pxActor->IsMarkedForDeletion() || pxActor->IsDestroyed() || pxActor->IsWounded() ||
         pxActor->IsInactive() || !pxActor->CanUpdate() )
    {
        return false;
    }
    if ( pxActor->IsHuman() && static_cast<const Tovak_ServerEntity_Human*>( pxActor )->m_bInVehicle )
        return false;
    return !m_bHostileOnly || pxActor->IsHostileToTeam( m_xPlayer.m_eTeam );
}

// False for one who is no candidate. The cheap questions come first: it is asked of every actor in every frame.
bool Tovak_Auto_Targeting_System::Measure( Candidate& xCandidate, const Tovak_ServerEntity_Actor* pxActor,
                                           const Mireo_Vector_3& xEye ) const
{
    // The rough test goes from the eye to his feet, so it must be wider than the range, or it
    // would lose one whose target point is still within it. For a range of 50 it compares with 55
    // squared, 3025.
    const float fReach = m_fRange + TARGETING_BODY_SIZE;
    if ( !pxActor || !pxActor->GetPosition().IsWithinDistanceSquared( xEye, fReach * fReach ) || !IsValidTarget( pxActor ) )
        return false;

    Mireo_Vector_3 xDirection = pxActor->GetTargetPosition() - xEye;
    const float fDistance = xDirection.Normalise();
    xCandidate.m_fCosine = Mireo_Vector_3::DotProduct( m_xAxis, xDirection );
    return fDistance <= m_fRange && xCandidate.m_fCosine >= std::cos( m_fCone );
}
