/*
 * Shares out the right to look among the AI's eyes and turns what they see into memories and
 * reactions. A pass counts down the tickets and marks a few actors; a marked actor's own Update
 * then takes the mark, sets eye and direction, looks, and draws a new ticket. A look tests range,
 * angle and leaves before it spends a ray from the actor's budget, and what comes of it goes to
 * his memory or his mind. The passes reach the eyes through one shared list, in which they enter
 * and remove themselves.
 */
#include "Ai/Tovak_AI_Vision.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_ShadowVolume.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Los/Tovak_LOS.h"

namespace
{
namespace Tuning = Tovak_AI_Tuning;

constexpr float VISION_LONGEST_STEP_SECONDS = 0.4f; // of the time between two looks, no more counts towards noticing
constexpr float VISION_CORPSE_HEIGHT = 0.3f;
constexpr float VISION_CORPSE_CLUTTER_RANGE = 1.0f; // his own gun lies there
constexpr float VISION_PROJECTILE_HEIGHT = 0.15f;
constexpr float VISION_LANDED_SPEED = 3.0f;        // metres a second: a projectile that is slower will stay about there
constexpr float VISION_TRACKING_SECONDS = 5.0f;    // after he was last seen
constexpr int VISION_PASSES_PER_CORPSE_SWEEP = 64; // the dead mark their waypoints again in every frame
constexpr int VISION_MOST_CANDIDATES = 8;

// Not owned. The constructor adds the pointer and the destructor takes it out, so the passes can
// follow each entry without a test.
std::vector<Tovak_AI_Vision*> s_apxVisions;

struct VisionPassState
{
    // May equal the number of eyes after the last of them was marked; UpdatePass folds it back
    // with the remainder.
    size_t m_uNextInTurn = 0;
    uint32_t m_uRuns = 0;
};
// Indexed by Pass, so its size has to match NUM_PASSES.
VisionPassState s_axVisionPasses[2];

bool IsFalling( const Tovak_ServerEntity_Actor& xActor )
{
    // The dead are judged by the time since death, the living by how fresh the threat to them is.
    // The living must therefore have an AI system.
    return ( xActor.IsDestroyed() ? xActor.m_fDeadTime : xActor.GetAISystem()->GetThreatAge() ) < Tuning::FALLING_SECONDS;
}
}

// ---- The passes ----

void Tovak_AI_Vision::UpdateFirstPass()
{
    UpdatePass( PASS_PLAYERS );
}

void Tovak_AI_Vision::UpdateSecondPass()
{
    UpdatePass( PASS_OTHERS );
    // UpdatePass has already counted this run, so the first sweep comes with the 64th run, not
    // with the first.
    if ( s_axVisionPasses[PASS_OTHERS].m_uRuns % VISION_PASSES_PER_CORPSE_SWEEP == 0 )
        Mireo_AI_Navigation_System::ClearCorpseMarks();
}

void Tovak_AI_Vision::ResetFirstPass()
{
    ResetPass( PASS_PLAYERS );
}

void Tovak_AI_Vision::ResetSecondPass()
{
    ResetPass( PASS_OTHERS );
}

// Goes once round the list from where the last marks ended. With five eyes, a start at 3 and two
// marks to give, it visits 3, 4, 0, 1, 2; if 3 and 4 are marked, the next pass begins at 0.
void Tovak_AI_Vision::UpdatePass( Pass ePass )
{
    VisionPassState& xPass = s_axVisionPasses[ePass];
    ++xPass.m_uRuns;

    // Copied, because the loop moves m_uNextInTurn; reading that in the loop would make it skip
    // some eyes and visit others twice.
    const size_t uFirst = xPass.m_uNextInTurn;
    int iMarksLeft = Tuning::LOOKERS_PER_PASS;
    for ( size_t uStep = 0; uStep < s_apxVisions.size(); ++uStep )
    {
        const size_t uVision = ( uFirst + uStep ) % s_apxVisions.size();
        Tovak_AI_Vision& xVision = *s_apxVisions[uVision];
        Turn& xTurn = xVision.m_axTurns[ePass];
        // This goes on for the rest after the marks have run out: their tickets must still count
        // down, and a mark that was not taken must be withdrawn. Whoever has reached 0 stays there
        // until there is room for him.
        xTurn.m_iTicket = std::max( xTurn.m_iTicket - 1, 0 );
        // An actor whose Update ran neither in this frame nor in the last would waste the mark.
        xTurn.m_bMarked =
            iMarksLeft > 0 && xTurn.m_iTicket == 0 && xVision.m_iLastFrameAwake >= Mireo_Timers::GetFrameCounter() - 1;
        if ( xTurn.m_bMarked )
        {
            --iMarksLeft;
            xPass.m_uNextInTurn = uVision + 1;
        }
    }
}

void Tovak_AI_Vision::ResetPass( Pass ePass )
{
    // With tickets back at 0, whoever is awake may be marked in the very next pass.
    s_axVisionPasses[ePass] = {};
    for ( Tovak_AI_Vision* const pxVision : s_apxVisions )
        pxVision->m_axTurns[ePass] = {};
}

bool Tovak_AI_Vision::IsLineClear( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, uint32_t uFromGuid, uint32_t uToGuid,
                                   float fClutterRange )
{
    Mireo_Vector_3 xDirection = xTo - xFrom;
    const float fDistance = xDirection.Normalise();
    // Two equal points give no direction for a ray.
    if ( fDistance == 0.0f )
        return true;

    ++s_uRaysCast;
    const Mireo_LOS_OutputData& xHit =
        Tovak_LOS::TestWorldAndEntities( { xFrom, xDirection, uFromGuid, fDistance }, uToGuid, true );
    // With 20 metres to go and a clutter range of 1, an object met at 19.5 is passed over and one
    // at 18 blocks. The world blocks even within the clutter range, unless the ray has hit the
    // wanted entity.
    return xHit.m_uHitEntity == uToGuid || ( !xHit.m_bHitWorld && xHit.m_fDistanceToIntersection > fDistance - fClutterRange );
}

// ---- One pair of eyes ----

Tovak_AI_Vision::Tovak_AI_Vision( Tovak_AI_System& xSystem )
    : m_fRange( Tuning::SIGHT_RANGE ), m_xSystem( xSystem ), m_xRays( Tuning::RAYS_PER_LOOKER )
{
    s_apxVisions.push_back( this );
}

Tovak_AI_Vision::~Tovak_AI_Vision()
{
    std::erase( s_apxVisions, this );
}

void Tovak_AI_Vision::Update()
{
    // Set even when it isn't his turn: UpdatePass marks only those who keep this up to date.
    m_iLastFrameAwake = Mireo_Timers::GetFrameCounter();
    const bool bPlayers = TakeTurn( PASS_PLAYERS );
    // Both turns are taken before either is tested, so that a mark for the second pass isn't left
    // lying when the first has one too.
    const bool bOthers = TakeTurn( PASS_OTHERS );
    if ( !bPlayers && !bOthers )
        return;

    const Tovak_ServerEntity_Actor& xOwner = m_xSystem.GetOwner();
    // A view range of 100 gives the full SIGHT_RANGE, 25 gives half of it, and 0 or less gives 0,
    // which the code below takes for sleep. For others the range stays as it was set from outside.
    if ( xOwner.IsHuman() )
        m_fRange = Tuning::SIGHT_RANGE * std::sqrt( std::max( xOwner.m_iViewRange, 0 ) * 0.01f );
    // Eye and direction must be set before the looks and before GetNewTicket, which all measure
    // from them.
    m_xEye = xOwner.GetHeadPosition();
    m_xForward = xOwner.GetAimOrientation().GetColumn( 2 );

    if ( bPlayers )
        LookForPlayers();
    if ( bOthers )
        LookForOthers();

    // Drawn after the looks, so that someone just noticed brings the ticket down to 0 at once.
    const int iTicket = GetNewTicket();
    for ( Turn& xTurn : m_axTurns )
    {
        if ( xTurn.m_iFrameTaken == m_iLastFrameAwake )
            xTurn.m_iTicket = iTicket;
    }
}

bool Tovak_AI_Vision::TakeTurn( Pass ePass )
{
    Turn& xTurn = m_axTurns[ePass];
    // The mark is used up by the first call, but the frame is kept, so further calls of Update in
    // the same frame may look again.
    if ( std::exchange( xTurn.m_bMarked, false ) )
        xTurn.m_iFrameTaken = Mireo_Timers::GetFrameCounter();
    return xTurn.m_iFrameTaken == Mireo_Timers::GetFrameCounter();
}

int Tovak_AI_Vision::GetNewTicket() const
{
    // With a target, or with somebody half noticed, he doesn't wait: he may look again as soon as
    // a pass has room for him.
    if ( m_xSystem.GetTargetRecord().IsValid() || m_fNoticeShare > 0.0f )
        return 0;

    // The start value is worth LONGEST_TICKET by itself, so without players near the wait is the
    // longest.
    float fNearest = Tuning::LONGEST_TICKET * Tuning::METRES_PER_TICKET;
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        fNearest = std::min( fNearest, ( xPlayer.GetPosition() - m_xEye ).Magnitude() );
    } );

    const Tovak_AI_Mind* const pxMind = m_xSystem.GetMind();
    const bool bCalm = !pxMind || ( pxMind->IsCalm() && !pxMind->IsOnGuard() );
    return std::min( ( bCalm ? Tuning::IDLE_TICKET : Tuning::ALERTED_TICKET ) +
                         static_cast<int>( fNearest / Tuning::METRES_PER_TICKET ),
                     Tuning::LONGEST_TICKET );
}

void Tovak_AI_Vision::LookForPlayers()
{
    // True for the first look of a frame only. A second look must not measure the time again, as
    // the stopwatch has just been restarted.
    if ( const int iFrame = Mireo_Timers::GetFrameCounter(); std::exchange( m_iFrameOfPlayerLook, iFrame ) != iFrame )
    {
        // After 3 seconds without a look just 0.4 count, or a single glance after a long wait
        // could be enough to notice a player.
        m_fUncountedSeconds = std::min( m_xSinceLookForPlayers.GetSeconds(), VISION_LONGEST_STEP_SECONDS );
        m_fCountedShare = m_fNoticeShare;
        m_xSinceLookForPlayers.Restart();
    }
    // Takes back what an earlier look in this frame forgot. If the share was 0.5 and the first
    // look saw nobody and left 0.45, the second starts from 0.5 again; if it sees nobody either,
    // the result is 0.45, not 0.4.
    m_fNoticeShare = m_fCountedShare;

    Tovak_AI_Memory& xMemory = *m_xSystem.GetMemory();
    bool bAnybodyInView = false;
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        const bool bCanBeSeen = m_xSystem.IsEnemy( xPlayer ) && !xPlayer.GetStatusBit2();
        const Sight eSight = bCanBeSeen ? LookAt( xPlayer, GetSightRange( xPlayer ), CanHideInLeaves( xPlayer ) ) : Sight::HIDDEN;
        // A look for which no ray was left proves nothing, so it neither hides the player in
        // memory nor adds to the share.
        if ( eSight == Sight::HIDDEN )
            xMemory.NoteHidden( xPlayer.GetGuid() );
        if ( eSight == Sight::HIDDEN || eSight == Sight::NOT_LOOKED )
            return;

        bAnybodyInView = true;
        // One share serves for all players, so two in view fill it faster than one. With 0.4
        // seconds to count and 2 needed, a look adds 0.2.
        m_fNoticeShare = std::min( m_fNoticeShare + m_fUncountedSeconds / GetSecondsToNotice( xPlayer ), 1.0f );
        // A player whom memory still holds in sight is noted again even if the share has sunk
        // below 1. Short of that, a glimpse leaves a stimulus at his place without telling who it
        // was.
        if ( m_fNoticeShare >= 1.0f || xMemory.IsInSight( xPlayer.GetGuid() ) )
            NoteSighting( xPlayer, eSight, IsFaint( xPlayer ) );
        else if ( m_fNoticeShare >= Tuning::GLIMPSE_SHARE )
            xMemory.AddStimulus( MIREO_GUID_UNREGISTERED, xPlayer.GetPosition(), TOVAK_AI_RECORD_NOISE );
    } );

    if ( bAnybodyInView )
    {
        // The time is spent now: a later look in this frame can neither add it again nor forget by
        // it.
        m_fCountedShare = m_fNoticeShare;
        m_fUncountedSeconds = 0.0f;
    }
    else
    {
        m_fNoticeShare = std::max( m_fNoticeShare - m_fUncountedSeconds * Tuning::NOTICE_DECAY_RATE, 0.0f );
    }
}

void Tovak_AI_Vision::LookForOthers()
{
    // Projectiles come first because they draw on the same rays as the people below.
    LookForProjectiles();

    // There may be more than he has rays for: the nearest, and each time from another one on.
    using Candidate = std::pair<float, Tovak_ServerEntity_Actor*>;
    Candidate axCandidates[VISION_MOST_CANDIDATES];
    uint32_t uCandidates = 0;

    const uint32_t uTargetGuid = m_xSystem.GetTargetRecord().m_uGuid;
    Tovak_ServerEntity_Actor::s_xGameActorList.ForEach( [&]( Tovak_ServerEntity_Actor& xActor ) {
        // Without a mind there is nobody to react to a body, so the fallen count only for those
        // who have one. LookAtFallen relies on this when it uses the mind untested.
        const bool bFallen = m_xSystem.GetMind() && xActor.IsBadGuy() && ( xActor.IsDestroyed() || xActor.IsWounded() );
        if ( xActor.IsPlayer() ||
             !( bFallen ? m_xSystem.IsComrade( xActor ) && !Tovak_AI_Mind::IsBodyFound( xActor ) : m_xSystem.IsEnemy( xActor ) ) )
            return;
        // The target is looked at during the walk through the list, ahead of the candidates, so
        // they can't use up his ray or push him out of the eight.
        if ( xActor.GetGuid() == uTargetGuid )
            return LookAtEnemy( xActor );

        // Pairs compare by the squared distance first. Once the array is full, a nearer actor
        // takes the place of the farthest one in it.
        const Candidate xCandidate = { ( xActor.GetPosition() - m_xEye ).MagnitudeSquared(), &xActor };
        if ( GetRangeShare( xActor.GetPosition() ) == 0.0f && !( bFallen && HearsFall( xActor ) ) )
            m_xSystem.GetMemory()->NoteHidden( xActor.GetGuid() );
        else if ( uCandidates < VISION_MOST_CANDIDATES )
            axCandidates[uCandidates++] = xCandidate;
        else if ( Candidate& xFarthest = *std::ranges::max_element( axCandidates ); xCandidate < xFarthest )
            xFarthest = xCandidate;
    } );

    ++m_uLooksForOthers;
    for ( uint32_t uStep = 0; uStep < uCandidates; ++uStep )
    {
        // With three candidates and a count of 7 the order is 1, 2, 0, and the next look begins
        // with 2. So if the rays run out, it isn't the same ones who miss out each time.
        Tovak_ServerEntity_Actor& xActor = *axCandidates[( m_uLooksForOthers + uStep ) % uCandidates].second;
        m_xSystem.IsEnemy( xActor ) ? LookAtEnemy( xActor ) : LookAtFallen( xActor );
    }
}

void Tovak_AI_Vision::LookAtEnemy( const Tovak_ServerEntity_Actor& xEnemy )
{
    // The range grows with the standing factor, from LOW_SOLDIER_SHARE of it at 0 to the whole at
    // 1.
    const Sight eSight =
        LookAt( xEnemy, m_fRange * Mireo_Maths::Lerp( Tuning::LOW_SOLDIER_SHARE, 1.0f, xEnemy.GetStandingFactor() ) );
    if ( eSight == Sight::HIDDEN )
        m_xSystem.GetMemory()->NoteHidden( xEnemy.GetGuid() );
    else if ( eSight != Sight::NOT_LOOKED )
        NoteSighting( xEnemy, eSight );
}

void Tovak_AI_Vision::LookAtFallen( Tovak_ServerEntity_Actor& xComrade )
{
    const bool bFalling = IsFalling( xComrade );
    const Mireo_Vector_3 xPoint =
        bFalling ? xComrade.GetTargetPosition() : xComrade.GetPosition() + Tovak_AI_Ground::UP * VISION_CORPSE_HEIGHT;
    const float fRange =
        std::min( bFalling ? Tuning::FALLING_SIGHT_RANGE : Tuning::CORPSE_SIGHT_RANGE, m_fRange * GetRangeShare( xPoint ) );
    const bool bInView = xPoint.IsWithinDistanceSquared( m_xEye, fRange * fRange );

    // The ray is taken after the tests that cost none. A fall that is only heard needs a clear
    // line as well.
    if ( !( bInView || HearsFall( xComrade ) ) || !m_xSystem.IsComrade( xComrade ) ||
         m_xSystem.GetMind()->HasFoundBody( xComrade.GetGuid() ) || !m_xRays.Take() ||
         !IsLineClear( m_xEye, xPoint, m_xSystem.GetOwner().GetGuid(), xComrade.GetGuid(), VISION_CORPSE_CLUTTER_RANGE ) )
        return;

    // The way he falls tells where the bullet came from.
    if ( bInView && bFalling && xComrade.GetAISystem()->GetThreatAge() < Tuning::FALLING_SECONDS )
        m_xSystem.NoteFireOn( *xComrade.GetAISystem() );
    // Reached for a fall behind his back too, but the direction of the fire is noted only if he
    // had it in view.
    m_xSystem.GetMind()->OnBodySeen( xComrade );
}

// Behind his back, too, but not in his sleep.
bool Tovak_AI_Vision::HearsFall( const Tovak_ServerEntity_Actor& xComrade ) const
{
    return m_fRange > 0.0f && IsFalling( xComrade ) &&
           xComrade.GetPosition().IsWithinDistanceSquared( m_xSystem.GetOwner().GetPosition(),
                                                           Tuning::FALL_HEARING_RANGE * Tuning::FALL_HEARING_RANGE );
}

void Tovak_AI_Vision::LookForProjectiles()
{
    if ( m_fRange == 0.0f )
        return; // he sleeps

    const Tovak_ServerEntity_Actor& xOwner = m_xSystem.GetOwner();
    Tovak_ServerEntity_ProjectileObject::s_xProjectileList.ForEach( [&](
                                                                        const Tovak_ServerEntity_ProjectileObject& xProjectile ) {
        const Mireo_Vector_3 xPoint = xProjectile.GetPosition() + Tovak_AI_Ground::UP * VISION_PROJECTILE_HEIGHT;
        if ( xProjectile.IsInactive() || xProjectile.IsMarkedForDeletion() || !xProjectile.GetDynamicObject() ||
             !xPoint.IsWithinDistanceSquared( m_xEye, Tuning::PROJECTILE_SIGHT_RANGE * Tuning::PROJECTILE_SIGHT_RANGE ) )
            return;

        // What rolls at his feet he notices behind him too.
        const bool bLanded = xProjectile.GetDynamicObject()->GetVelocity().Magnitude() < VISION_LANDED_SPEED;
        // Something hostile still in flight is not dangerous yet: it is remembered if he sees it,
        // but raises no alarm.
        const bool bDangerous = xProjectile.IsAlwaysHostile() && bLanded;
        const bool bClose = xPoint.IsWithinDistanceSquared( m_xEye, Tuning::ALARMING_STEP_RANGE * Tuning::ALARMING_STEP_RANGE );
        if ( !( GetRangeShare( xPoint ) > 0.0f || ( bDangerous && bClose ) ) || !m_xRays.Take() ||
             !IsLineClear( m_xEye, xPoint, xOwner.GetGuid(), xProjectile.GetGuid() ) )
            return;

        // Must come before the alarm, which is handed the last projectile from memory.
        m_xSystem.GetMemory()->NoteProjectile( xProjectile.GetGuid(), xProjectile.GetPosition() );
        if ( bDangerous && m_xSystem.GetMind() )
            m_xSystem.GetMind()->m_xAlerted.OnGrenadeSeen( m_xSystem.GetMemory()->GetLastProjectile() );
    } );
}

Tovak_AI_Vision::Sight Tovak_AI_Vision::LookAt( const Tovak_ServerEntity_Actor& xActor, float fRange, bool bLeavesHideHim )
{
    const Tovak_AI_MemoryRecord& xTarget = m_xSystem.GetTargetRecord();
    // For a faint record the time runs from when he was last made out, so faint sightings alone
    // don't keep up the longer range.
    const float fAge = xTarget.m_uFlags & Tovak_AI_MemoryRecord::FLAG_FAINT ? xTarget.GetSecondsSinceMadeOut() : xTarget.GetAge();
    if ( xTarget.IsValid() && xTarget.m_uGuid == xActor.GetGuid() && fAge < VISION_TRACKING_SECONDS )
        fRange *= Tuning::TRACKED_SIGHT_FACTOR;
    if ( Tovak_AI_Ground::GetDistance( m_xEye, xActor.GetPosition() ) > fRange )
        return Sight::HIDDEN;

    const auto fnLookAtPoint = [&]( const Mireo_Vector_3& xPoint, float fShare, Sight eIfSeen ) {
        // The shares multiply: 100 metres of range, half for the head and half for the side would
        // leave 25. Outside the field of view the reach is 0.
        const float fReach = fRange * fShare * GetRangeShare( xPoint );
        if ( !xPoint.IsWithinDistanceSquared( m_xEye, fReach * fReach ) ||
             ( bLeavesHideHim && !xPoint.IsWithinDistanceSquared( m_xEye, Tuning::BUSH_SIGHT_RANGE * Tuning::BUSH_SIGHT_RANGE ) &&
               Tovak_ServerEntity_Event_ShadowVolume::AreLeavesBetween( m_xEye, xPoint ) ) )
            return Sight::HIDDEN;
        if ( !m_xRays.Take() )
            return Sight::NOT_LOOKED;
        return IsLineClear( m_xEye, xPoint, m_xSystem.GetOwner().GetGuid(), xActor.GetGuid() ) ? eIfSeen : Sight::HIDDEN;
    };

    const Sight eSight = fnLookAtPoint( xActor.GetTargetPosition(), 1.0f, Sight::BODY );
    // The head is tried only when the body is hidden, so a human may cost two rays. If none is
    // left for the head, the answer is NOT_LOOKED and memory doesn't count him as hidden.
    return eSight == Sight::HIDDEN && xActor.IsHuman()
               ? fnLookAtPoint( xActor.GetHeadPosition(), Tuning::HEAD_ONLY_SHARE, Sight::HEAD )
               : eSight;
}

// Who fires again from the same place shows the soldier where to look.
float Tovak_AI_Vision::GetSightRange( const Tovak_ServerEntity_Player& xPlayer ) const
{
    const float fRange = m_fRange * xPlayer.GetVisibilityFrom( m_xSystem.GetOwner().GetPosition() );
    // A known hide sets a lower limit and never shortens the range.
    return m_xSystem.GetMemory()->KnowsHideOf( xPlayer.GetGuid(), xPlayer.GetPosition() )
               ? std::max( fRange, m_fRange * Tuning::KNOWN_HIDE_SIGHT_FACTOR )
               : fRange;
}

bool Tovak_AI_Vision::CanHideInLeaves( const Tovak_ServerEntity_Player& xPlayer ) const
{
    const Tovak_AI_MemoryRecord xShot = m_xSystem.GetMemory()->GetLastShot();
    const bool bHasJustFired =
        xShot.IsValid() && xShot.m_uGuid == xPlayer.GetGuid() && xShot.GetAge() < Tuning::BUSH_HIDES_NO_SHOT_SECONDS;
    return !bHasJustFired && xPlayer.GetVelocity().Horizontal().Magnitude() < Tuning::BUSH_HIDES_UP_TO_SPEED;
}

float Tovak_AI_Vision::GetRangeShare( const Mireo_Vector_3& xPoint ) const
{
    const Tovak_VisionSettings& xSettings = m_xSystem.GetOwner().m_xVision;
    const float fCosine = Mireo_Vector_3::DotProduct( ( xPoint - m_xEye ).Normalised(), m_xForward );
    // A greater cosine means a smaller angle: 1 is straight ahead, 0 is square to the side, -1 is
    // behind.
    return fCosine >= xSettings.fCosNarrowAngle ? 1.0f : fCosine >= xSettings.fCosWideAngle ? Tuning::SIDE_SIGHT_SHARE : 0.0f;
}

float Tovak_AI_Vision::GetSecondsToNotice( const Tovak_ServerEntity_Player& xPlayer ) const
{
    // A marksman's eyes bring things nearer. Where a shot has come from, he need not search.
    const bool bKnowsWhere = m_xSystem.GetMemory()->KnowsHideOf( xPlayer.GetGuid(), xPlayer.GetPosition() );
    // With twice the usual range, 80 metres count as 40. The limit of 1 keeps a short range from
    // making them count as more.
    const float fDistance =
        bKnowsWhere ? 0.0f : ( xPlayer.GetPosition() - m_xEye ).Magnitude() * std::min( Tuning::SIGHT_RANGE / m_fRange, 1.0f );
    const Tovak_AI_Mind* const pxMind = m_xSystem.GetMind();
    const bool bCalm = pxMind ? pxMind->IsCalm() && !pxMind->IsOnGuard() : !m_xSystem.GetTargetRecord().IsValid();
    return ( Tuning::NOTICE_SECONDS + fDistance * Tuning::NOTICE_SECONDS_PER_METRE ) *
           Tovak_AI_System::ByDifficulty( Tuning::NOTICE_FACTOR ) * ( bCalm ? 1.0f : Tuning::ALERTED_NOTICE_FACTOR );
}

bool Tovak_AI_Vision::IsFaint( const Tovak_ServerEntity_Player& xPlayer ) const
{
    const float fMadeOutRange = m_fRange * xPlayer.GetVisibilityFrom( m_xEye ) * Tuning::MADE_OUT_SHARE;
    // It takes both: far off in the light, or near in the dark, he is made out well enough.
    return Tovak_AI_Ground::GetDistance( m_xEye, xPlayer.GetPosition() ) > fMadeOutRange &&
           Tovak_AI_Cover::IsDark( xPlayer.GetPosition() );
}

void Tovak_AI_Vision::NoteSighting( const Tovak_ServerEntity_Actor& xEnemy, Sight eSight, bool bFaint )
{
    using Record = Tovak_AI_MemoryRecord;
    m_xSystem.GetOwner().m_xVision.afLastSightTime[xEnemy.IsPlayer() ? PASS_PLAYERS : PASS_OTHERS] =
        Mireo_Timers::GetTotalGameTime();
    m_xSystem.m_fKeepTargetTimer = 1.0f;
    m_xSystem.GetMemory()->NoteSighting( xEnemy.GetGuid(), xEnemy.GetPosition(),
                                         ( eSight == Sight::HEAD ? Record::FLAG_HEAD_ONLY : 0 ) |
                                             ( bFaint ? Record::FLAG_FAINT : 0 ) );
}
