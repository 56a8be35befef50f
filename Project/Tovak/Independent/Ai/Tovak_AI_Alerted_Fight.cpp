// The sub-states in which he fights, and his choice among them.

#include "Ai/Tovak_AI_Alerted.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Mind.h"
#include "Ai/Tovak_AI_Navigation.h"
#include "Ai/Tovak_AI_Vision.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_ShadowVolume.h"
#include "Game/Tovak_Difficulty_Options.h"
#include "Game/Tovak_Game_Mode.h"
#include "Los/Tovak_LOS.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
namespace Ground = Tovak_AI_Ground;
namespace Tuning = Tovak_AI_Tuning;
using Navigation = Mireo_AI_Navigation_System;
using Firing = Tovak_AI_Firing;

// Metres.
constexpr float FIGHT_MUZZLE_HEIGHT[TOVAK_NUM_HUMAN_POSTURES] = { 1.4f, 0.8f, 0.2f };
// Added to the position of a target, a hide or a grenade, so that lines are drawn to a point above
// the ground and not to the ground itself.
constexpr float FIGHT_TARGET_HEIGHT = 0.9f;
// Its lower end also serves in FindPlaceToThrowFrom: a place nearer than 1.5 m isn't worth the
// walk.
constexpr Tovak_AI_Range FIGHT_SIDE_STEP = { 1.5f, 3.0f };
constexpr float FIGHT_SHORT_SIDE_STEP = 1.0f; // where there is little room
constexpr float FIGHT_ELBOW_ROOM = 4.0f;
constexpr float FIGHT_FLANK_WAYPOINT_RANGE = 6.0f;
constexpr float FIGHT_LIMP_RANGE = 8.0f;
// With room for 512 waypoints and a step of 3, one search looks at no more than 171 of them (0, 3,
// 6 and so on up to 510).
constexpr int FIGHT_THROWING_WAYPOINTS = 512, FIGHT_THROWING_STEP = 3; // they lie close together, and each look is dear

constexpr float FIGHT_CLOSING_SHARE = 0.7f; // of his gun's range: there he stops closing in
constexpr float FIGHT_GRENADE_CHANCE = 0.4f;
constexpr float FIGHT_RUSH_CHANCE = 0.4f; // from cover, when his gun doesn't reach
constexpr float FIGHT_SIDE_STEP_CHANCE = 0.5f;
constexpr float FIGHT_AVERAGE_SKILL = 50.0f;
constexpr float FIGHT_HURT_WAIT_FACTOR = 2.0f; // in cover
constexpr float FIGHT_COVERING_CHANCE = 0.6f;  // he fires from afar, while others close in

// Seconds.
constexpr float FIGHT_LONGEST_EXCHANGE = 12.0f;
constexpr float FIGHT_DUCKING = 1.0f;            // an enemy whom he still sees then sees him too: it is no cover
constexpr float FIGHT_RAISING_GUN = 0.4f;        // before that nobody knows where his muzzle will be
constexpr float FIGHT_BEFORE_STANDING_UP = 0.2f; // he may have to reload first
constexpr float FIGHT_LONGEST_THROW = 6.0f;
constexpr float FIGHT_FOLLOW_THROUGH = 0.6f;
// ChooseTactic keeps him from flanking or chasing for this long. It doesn't keep him from cover.
constexpr float FIGHT_GRENADE_FUSE = 2.0f; // from the follow-through on
constexpr float FIGHT_FLANK_REPEAT = 20.0f;
constexpr float FIGHT_FLANK_RETRY = 1.0f;

// Of an exchange of fire in the open.
enum FightStep
{
    // Starts at 1 because TakeFirstStep leaves m_iStep at 1, so the first Update already finds him
    // in this step.
    FIGHT_STEP_AS_HE_IS = 1, // he has not yet taken a posture for it
    FIGHT_STEP_SETTLED,
    FIGHT_STEP_RELOADING
};

// A floor or a wall between shields him.
bool Fight_IsInBlast( const Mireo_Vector_3& xHead, const Mireo_Vector_3& xGrenade )
{
    // There may be no options at all; then the narrower reach holds.
    const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
    const float fReach = pxOptions && pxOptions->m_bWideBlast ? Tuning::GRENADE_WIDE_BLAST_RANGE : Tuning::GRENADE_SAFE_RANGE;
    return xHead.IsWithinDistanceSquared( xGrenade, fReach * fReach ) &&
           Tovak_AI_Vision::IsLineClear( xHead, xGrenade + Ground::UP * FIGHT_TARGET_HEIGHT );
}

bool HappensWithChance( float fChance )
{
    return Mireo_Platform_Maths::RandomUnit() < fChance;
}
}

// ---- The choice ----

void Tovak_AI_Alerted::UpdateKnownEnemy()
{
    // The order of these conditions counts. The flag is set only once an enemy is in sight, and
    // before the hide is asked about, so a first sight of one whose hide he knew uses up the
    // surprise without a delay. Until the flag is cleared again he can't be surprised a second
    // time.
    if ( GetTarget().IsEnemyInSight() && !std::exchange( m_bHasSeenEnemy, true ) &&
         !GetMemory().KnowsHideOf( GetTarget().m_uGuid, GetTarget().m_xPosition ) )
        m_xSurprise.Start( Tuning::SURPRISE_SECONDS * GetSoldier().m_fDelayScale );

    // While the surprise lasts he stays in this sub-state and only turns to the threat. The choice
    // is made in the first Update after it.
    if ( m_xSurprise.IsOver() )
        return EnterSubState( ChooseTactic() );

    GetMind().LookAt( GetThreatPosition() );
    GetMovement().Face( GetThreatPosition() );
}

// The tactics are tried in order of urgency, and the first that fits is taken. Chance plays a
// part, so two calls in the same situation may differ. Nor is it a mere question: PlanFlank, which
// it may call, starts a timer and stores a waypoint. Call it only when the answer will be acted
// on.
Tovak_AI_Alerted::SubState Tovak_AI_Alerted::ChooseTactic()
{
    if ( !GetTarget().IsValid() )
        return BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE;
    if ( !GetTarget().IsEnemyInSight() )
        return ChooseTacticUnseeing();

    const float fDistance = GetDistanceTo( GetTarget().m_xPosition );
    // A chaser sets off only beyond twice the range at which GetChaseEndRange lets him stop. Were
    // both ranges the same, an enemy who moved back a little would make him switch between running
    // and firing all the time.
    if ( IsChasing() )
        return fDistance > 2 * Tuning::CHASE_END_RANGE ? BADGUY_AI_ALIVE_ALERTED_STATE_CHASE
                                                       : BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN;
    // Stands before the draws, so that at this distance he never turns to a grenade, a flank or
    // cover.
    if ( fDistance < Tuning::POINT_BLANK_RANGE )
        return BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN;

    const bool bJustHit = IsThreatFresh();
    const bool bStays = bJustHit || m_xSinceThrow.GetSeconds() < FIGHT_GRENADE_FUSE; // nobody runs after his own grenade
    // MayThrowGrenade comes last because it is dear: it asks after each comrade and looks for a
    // point to throw at. The draw spares most of that work.
    if ( !bJustHit && DaresWithChance( FIGHT_GRENADE_CHANCE ) && MayThrowGrenade() )
        return BADGUY_AI_ALIVE_ALERTED_STATE_THROW_GRENADE;
    // An enemy who has kept to his hide makes the attempt certain; otherwise it takes a draw.
    // PlanFlank must stay last, for it starts the retry timer, and would block later attempts if
    // it were called when nobody meant to flank.
    if ( !bStays && ( HasEnemyKeptToHisHide() || DaresWithChance( Tuning::FLANK_CHANCE ) ) && PlanFlank() )
        return BADGUY_AI_ALIVE_ALERTED_STATE_ADVANCED_MANOEUVRE_FLANK;
    // Nearer than that the draw isn't made, and he never holds back for the sake of others.
    const bool bCoversOthers = fDistance > Tuning::FLANK_RANGE.m_fMost && HappensWithChance( FIGHT_COVERING_CHANCE );
    if ( !bStays && !bCoversOthers && MayCloseIn( fDistance ) )
        return BADGUY_AI_ALIVE_ALERTED_STATE_CHASE;

    // A marksman has chosen his place, and leaves it only under fire.
    const bool bWantsCover = m_xNoCover.IsOver() && ( bJustHit || !GetSoldier().HasVantarRifle() );
    // UpdateHeadForCover starts m_xNoCover when it fails. That sends him to fire in the open next
    // time, and keeps him from going back and forth between the search for cover and this choice.
    return bWantsCover ? BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER : BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN;
}

Tovak_AI_Alerted::SubState Tovak_AI_Alerted::ChooseTacticUnseeing()
{
    // Knowing the hide isn't enough: FiresAtHide may turn it down by chance, and then he goes on
    // to the choice below like one who can't fire there.
    if ( FiresAtHide() )
        return m_xNoCover.IsOver() ? BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER
                                   : BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN;
    return IsThreatFresh() ? BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY : BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH;
}

// Some do, while others go there; whoever has to keep to his place always does.
bool Tovak_AI_Alerted::FiresAtHide() const
{
    // The draw is made anew at each call, so the answer may change from one call to the next. Keep
    // it in a variable where it is needed twice.
    return GetMind().m_xFiring.CanFireAtHide() &&
           ( GetSoldier().m_abAIFlag[TOVAK_AIFLAG_NO_CHASE] || !GetMind().MayGoTo( GetThreatPosition() ) ||
             HappensWithChance( FIGHT_COVERING_CHANCE ) );
}

bool Tovak_AI_Alerted::DaresWithChance( float fChance ) const
{
    // The chance grows in step with his skill. A chance of 0.4 stays 0.4 at a skill of 50, falls
    // to 0.2 at 25 and rises to 0.8 at 100; from 125 on it reaches 1.
    return !IsBadlyHurt() && HappensWithChance( fChance * GetSoldier().m_iAITuneC / FIGHT_AVERAGE_SKILL );
}

bool Tovak_AI_Alerted::IsBadlyHurt() const
{
    return GetSoldier().GetHealth() < Tuning::BADLY_HURT_HEALTH;
}

bool Tovak_AI_Alerted::IsGunEmpty() const
{
    const Tovak_Weapon* const pxGun = GetSoldier().GetWeaponSystem()->GetEquippedWeapon();
    // One with no gun in his hands doesn't count as having an empty one, so he isn't sent to cover
    // to reload.
    return pxGun && pxGun->GetLoadedRounds() == 0;
}

// ---- In the open ----

void Tovak_AI_Alerted::UpdateFireInTheOpen()
{
    const bool bFaceToFace = IsFaceToFace();
    if ( TakeFirstStep() )
    {
        // Face to face a single burst ends the exchange, so that he soon steps aside or chooses
        // again.
        bFaceToFace ? StartBursts( 1, 1 ) : StartBursts( 2, 4 );
        // From here on the timer tells how long he has had nothing to shoot at. It is started
        // afresh below whenever there is something, and StandsUpToSee relies on this very length.
        m_xStepTimer.Start( Tuning::LOST_SECONDS );
    }

    // Nobody reloads before his enemy's eyes if he can help it.
    if ( IsGunEmpty() && m_xNoCover.IsOver() && !bFaceToFace && !GetSoldier().HasVantarRifle() )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER );

    // At one who has given himself away he fires first as he stands, for getting down takes him seconds.
    const Firing::Result eResult = GetMind().m_xFiring.Update();
    // Without a known hide he may get down at once; with one, only after a first shot.
    const bool bMayGetDown = eResult == Firing::Result::FIRED || !GetMemory().GetKnownHide();
    // Only one who stands is made to crouch, so a man who lies stays down. The step is noted
    // because it keeps StandsUpToSee from raising him in the middle of reloading, and because he
    // must choose a posture again afterwards.
    if ( GetSoldier().GetWeaponSystem()->IsEquippedWeaponReloading() && !bFaceToFace )
    {
        m_iStep = FIGHT_STEP_RELOADING;
        if ( GetSoldier().GetPosture() == TOVAK_HUMAN_POSTURE_STAND )
            GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_CROUCH );
    }
    else if ( m_iStep == FIGHT_STEP_RELOADING || ( m_iStep == FIGHT_STEP_AS_HE_IS && bMayGetDown ) )
    {
        // Once settled he keeps his posture until he reloads. Choosing it in each Update would
        // have him bob up and down as the enemy moves.
        m_iStep = FIGHT_STEP_SETTLED;
        ChoosePostureToFire();
    }
    // A blocked shot counts as something to shoot at too: he hasn't lost the enemy, he only lacks
    // room.
    if ( eResult != Firing::Result::NOTHING_TO_SHOOT )
        m_xStepTimer.Start( Tuning::LOST_SECONDS );
    else if ( !StandsUpToSee() )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY );

    const bool bDone = AreBurstsDone() || GetSoldier().m_fTimeInState > FIGHT_LONGEST_EXCHANGE;
    // There is no return here on purpose: the step aside below is ordered after the change of
    // sub-state. If the shot was blocked, FindRoomToFire may go on at once to yet another
    // sub-state.
    if ( bDone )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY );
    if ( eResult == Firing::Result::BLOCKED )
        FindRoomToFire();
    else if ( bDone && GetSoldier().GetPosture() == TOVAK_HUMAN_POSTURE_STAND && !GetSoldier().HasVantarRifle() &&
              ( bFaceToFace || HappensWithChance( FIGHT_SIDE_STEP_CHANCE ) ) )
        StepAside( true ); // face to face, while he works his bolt
}

// Behind one who fires from a doorway there may be no room to step aside. Then he looks for another place. On a stair, where his
// eyes are above the floor's edge and his gun isn't, a step or two up will do.
void Tovak_AI_Alerted::FindRoomToFire()
{
    // From the least trouble to the most: a step to where he can fire, a flank, a step up towards
    // the enemy, a step to anywhere, then cover, and at last merely getting down. StepAside and
    // PlanFlank act when they succeed, so neither may be called just to ask.
    if ( StepAside( true ) )
        return;
    if ( PlanFlank() )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_ADVANCED_MANOEUVRE_FLANK );
    else if ( GetTarget().IsEnemyInSight() && MustStepUpToFire() && MayGoNearer() && !GetSoldier().HasVantarRifle() )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_CHASE );
    else if ( !StepAside( false ) )
        m_xNoCover.IsOver() ? EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER )
                            : GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_CROUCH );
}

// From afar a step changes nothing, and past a comrade there is no way through.
bool Tovak_AI_Alerted::MustStepUpToFire() const
{
    const Firing& xFiring = GetMind().m_xFiring;
    const bool bGunIsUp = GetSoldier().m_fTimeInState > FIGHT_RAISING_GUN;
    // Until his gun is up, neither a clear shot nor a comrade in the way is taken into account,
    // and within CROUCH_RANGE the answer is yes. After that either of them makes it no.
    return GetDistanceTo( GetTarget().m_xPosition ) < Tuning::CROUCH_RANGE &&
           !( bGunIsUp && ( xFiring.HasClearShotFrom( GetPosition() ) || xFiring.IsFriendInTheWayFrom( GetPosition() ) ) );
}

// For it may be the soldier's own posture that hides the enemy.
bool Tovak_AI_Alerted::StandsUpToSee() const
{
    GetMovement().Face( GetThreatPosition() );
    // Works only for a timer that was started with LOST_SECONDS. Were that 5 seconds and 4.7 were
    // left, he would have lost sight for 0.3 seconds, which is more than 0.2, and so he would
    // stand up.
    const float fSecondsLost = Tuning::LOST_SECONDS - m_xStepTimer.GetSecondsLeft();
    if ( m_iStep != FIGHT_STEP_RELOADING && fSecondsLost > FIGHT_BEFORE_STANDING_UP )
        GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_STAND );
    // The timer alone decides whether he himself has lost the enemy; the target must also still be
    // valid, and he must be able to fight.
    const bool bLost = m_xStepTimer.IsOver(); // by this soldier: comrades may go on to tell where the enemy is
    return GetTarget().IsValid() && !bLost && CanFight();
}

// The lowest that suits the distance, and from which he can still hit; but not behind a bush of his own side, for then his enemy
// would be fired at by mere leaves.
void Tovak_AI_Alerted::ChoosePostureToFire() const
{
    const float fDistance = GetDistanceTo( GetThreatPosition() );
    const Mireo_Vector_3 xTarget = GetThreatPosition() + Ground::UP * FIGHT_TARGET_HEIGHT;
    const auto fnSuits = [&]( int ePosture ) {
        const Mireo_Vector_3 xMuzzle = GetPosition() + Ground::UP * FIGHT_MUZZLE_HEIGHT[ePosture];
        // Leaves are looked for only as far as the middle of the line, so a bush near the enemy
        // doesn't make him rise. Solid things are looked for along the whole of it.
        return !Tovak_ServerEntity_Event_ShadowVolume::AreLeavesBetween( xMuzzle, ( xMuzzle + xTarget ) * 0.5f ) &&
               Tovak_AI_Vision::IsLineClear( xMuzzle, xTarget, GetSoldier().GetGuid(), GetTarget().m_uGuid );
    };

    // The distance gives the lowest posture to try; the loop below only ever raises him from it.
    int ePosture = LiesDownBefore( GetThreatPosition() ) ? TOVAK_HUMAN_POSTURE_PRONE
                   : fDistance > Tuning::CROUCH_RANGE    ? TOVAK_HUMAN_POSTURE_CROUCH
                                                         : TOVAK_HUMAN_POSTURE_STAND;
    // Counting down goes from prone over crouching to standing. If a low wall hides the enemy from
    // a muzzle at 0.2 m but not from one at 0.8 m, he crouches. Standing isn't tested: it is what
    // remains when nothing lower will do.
    while ( ePosture != TOVAK_HUMAN_POSTURE_STAND && !fnSuits( ePosture ) )
        --ePosture;
    GetMovement().WantPosture( static_cast<Tovak_Human_Posture>( ePosture ) );
}

// But not in water, which would close over him.
bool Tovak_AI_Alerted::LiesDownBefore( const Mireo_Vector_3& xThreat ) const
{
    // The water test looks from one metre above his feet down to them, and takes getting the very
    // same end point back as a sign that there is none. The comparison is exact, so both places
    // must use the same position.
    return GetDistanceTo( xThreat ) > Tuning::PRONE_RANGE && !GetSoldier().m_bNeverGoProne &&
           Tovak_Inventory::IsLongGun( GetSoldier().GetEquippedItemType() ) &&
           Tovak_LOS::FindWaterSurface( GetPosition() + Ground::UP, GetPosition() ) == GetPosition();
}

// Tries up to four places: a longer step to the preferred side and to the other, then a short one
// to each. He sets off for the first that will do, and true means that he is already on his way.
bool Tovak_AI_Alerted::StepAside( bool bToFire )
{
    // Away from the nearest comrade, so that they don't end in a heap.
    const Mireo_Vector_3 xRight = Ground::GetRight( Ground::GetDirection( GetPosition(), GetThreatPosition() ) );
    // Comrades beyond 4 m don't matter, since the search for the nearest starts from there. With
    // nobody so close the side is left to chance.
    float fNearest = FIGHT_ELBOW_ROOM, fSide = HappensWithChance( 0.5f ) ? 1.0f : -1.0f;
    GetMind().ForEachComrade( [&]( const Tovak_ServerEntity_BadGuy& xComrade ) {
        if ( const float fDistance = GetDistanceTo( xComrade.GetPosition() ); fDistance < fNearest )
        {
            fNearest = fDistance;
            // The vector points from the comrade to him. With a comrade 2 m to his left the
            // product is +2, so he steps to the right.
            fSide = Mireo_Vector_3::DotProduct( xRight, GetPosition() - xComrade.GetPosition() ) < 0.0f ? -1.0f : 1.0f;
        }
    } );
    const Firing& xFiring = GetMind().m_xFiring;
    const Mireo_Vector_3 xKnee = Ground::UP * FIGHT_MUZZLE_HEIGHT[TOVAK_HUMAN_POSTURE_CROUCH];
    // The length is drawn once for both sides. With a draw of 2.2 m and the right side preferred,
    // he tries 2.2 m right, 2.2 m left, 1 m right and 1 m left.
    for ( const float fStep : { FIGHT_SIDE_STEP.Draw(), FIGHT_SHORT_SIDE_STEP } )
    {
        for ( const Mireo_Vector_3& xStep : { xRight * ( fSide * fStep ), xRight * ( -fSide * fStep ) } )
        {
            const Mireo_Vector_3 xPlace = GetPosition() + xStep;
            // The place must lie within the waypoints, and nothing may stand in the way at the
            // height of a crouching man's gun. Only when he wants to fire must he also have a
            // clear shot from there, with no comrade in it.
            if ( !Navigation::IsInsideWaypoint( xPlace ) ||
                 !Tovak_AI_Vision::IsLineClear( GetPosition() + xKnee, xPlace + xKnee ) ||
                 ( bToFire && ( !xFiring.HasClearShotFrom( xPlace ) || xFiring.IsFriendInTheWayFrom( xPlace ) ) ) )
                continue;
            Move( xPlace, TOVAK_GAIT_WALK, TOVAK_UPDATE_FIGHT );
            return true;
        }
    }
    return false;
}

void Tovak_AI_Alerted::StartBursts( int iLeast, int iMost )
{
    // The number of bursts fired is a running count that isn't reset here, so the end is set
    // relative to it. With 7 fired and a draw of 3, the exchange is done when the count reaches
    // 10.
    m_iLastBurst = GetMind().m_xFiring.GetBurstsFired() + Mireo_Maths::RandomIntInRange( iLeast, iMost );
}

bool Tovak_AI_Alerted::AreBurstsDone() const
{
    return GetMind().m_xFiring.GetBurstsFired() >= m_iLastBurst;
}

// ---- Closing in ----

void Tovak_AI_Alerted::UpdateChase()
{
    // The first Update sends him off. The next one comes when he stands again, and then it is time
    // to see what the run has brought.
    if ( TakeFirstStep() )
    {
        m_xInterest = GetTarget();
        // SetOffForNextCover starts the move itself when it finds a spot, so the run straight at
        // the enemy is only for a chaser, or for when there is none.
        if ( IsChasing() || !SetOffForNextCover() )
            Move( GetThreatPosition(), TOVAK_GAIT_RUN, TOVAK_UPDATE_FIGHT );
        return;
    }
    // A held spot means that he ran to cover and not at the enemy. UpdateHeadForCover then tries
    // to settle him there, and gives the spot up if that fails.
    if ( GetMind().m_xCover.IsHeld() )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER );
    EnterSubState( GetTarget().IsEnemyInSight() ? BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN
                                                : BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH );
}

bool Tovak_AI_Alerted::MayCloseIn( float fDistance ) const
{
    return fDistance < Tuning::HUNTING_RANGE && fDistance > GetMind().m_xWeaponSelection.GetUsefulRange() && MayGoNearer();
}

bool Tovak_AI_Alerted::MayGoNearer() const
{
    // He needs more room within his bounds than the distance at which a chase ends; with less he
    // would come to a stop before the run had gained him anything.
    return !GetSoldier().m_abAIFlag[TOVAK_AIFLAG_NO_CHASE] && GetMovement().CanMove() && !IsBadlyHurt() &&
           GetSoldier().GetRoomInSphereOfInfluence() > Tuning::CHASE_END_RANGE && !IsDeathTrap( GetTarget().m_xPosition );
}

bool Tovak_AI_Alerted::IsChasing() const
{
    return GetSoldier().m_iAggression > 0 && !GetSoldier().m_abAIFlag[TOVAK_AIFLAG_NO_CHASE];
}

bool Tovak_AI_Alerted::SetOffForNextCover()
{
    Tovak_AI_CoverSpot xSpot;
    // Only spots that bring him nearer by at least RUSH_LEAST_GAIN will do, or he might dash
    // sideways from one cover to the next.
    if ( !GetMind().m_xCover.Find( GetThreatPosition(), true, Tuning::RUSH_RANGE, xSpot, Tuning::RUSH_LEAST_GAIN ) )
        return false;
    MoveToCover( xSpot, TOVAK_GAIT_RUN, TOVAK_UPDATE_FIGHT );
    return true;
}

bool Tovak_AI_Alerted::IsRushOver() const
{
    // One who chases, or who is bound for a held cover, is never stopped by this; nor is anyone
    // within PRONE_RANGE.
    return GetSoldier().m_fTimeInState > Tuning::RUSH_SECONDS && !IsChasing() && !GetMind().m_xCover.IsHeld() &&
           GetDistanceTo( GetTarget().m_xPosition ) > Tuning::PRONE_RANGE;
}

// Not over the comrade who has just stopped there.
bool Tovak_AI_Alerted::MayStopToFire() const
{
    return GetTarget().IsEnemyInSight() && !GetMind().HasComradeFallenAt( GetPosition() );
}

float Tovak_AI_Alerted::GetChaseEndRange() const
{
    // With a useful range of 40 m he would stop at 28 m. MayCloseIn sends him off only beyond 40
    // m, so the enemy has to move back by more than 12 m before he runs again.
    return IsChasing() ? Tuning::CHASE_END_RANGE : GetMind().m_xWeaponSelection.GetUsefulRange() * FIGHT_CLOSING_SHARE;
}

void Tovak_AI_Alerted::UpdateFlank()
{
    // He has arrived or been stopped, and chooses his tactic afresh from where he stands.
    if ( !TakeFirstStep() )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY );

    // Replaces the short wait that PlanFlank began: now that he really goes, the next flank must
    // wait for 20 seconds.
    m_xNoFlank.Start( FIGHT_FLANK_REPEAT );
    m_xInterest = GetTarget();
    Tovak_AI_MovementRequest xRequest( GetThreatPosition() );
    xRequest.m_eGait = TOVAK_GAIT_RUN;
    xRequest.m_bRoughPlace = true;
    // The route is this one waypoint, given by its address, which is why it is kept in a member
    // and not in a local variable. PlanFlank must have returned true before this sub-state is
    // entered, or the waypoint is an old one or none.
    xRequest.m_asRoute = { &m_sFlankWaypoint, 1 };
    GetMovement().StartMove( xRequest );
}

bool Tovak_AI_Alerted::HasEnemyKeptToHisHide() const
{
    return GetMemory().CountShotsFromOnePlace( GetTarget().m_uGuid ) >= Tuning::SHOTS_TO_GIVE_AWAY_A_HIDE;
}

bool Tovak_AI_Alerted::PlanFlank()
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    // These refusals cost little and leave the timer alone, so he can try again as soon as the
    // reason is gone.
    if ( !m_xNoFlank.IsOver() || !GetTarget().IsValid() ||
         !Tuning::FLANK_RANGE.Holds( GetDistanceTo( GetTarget().m_xPosition ) ) || xSoldier.m_abAIFlag[TOVAK_AIFLAG_NO_CHASE] ||
         !GetMind().MayGoTo( GetTarget().m_xPosition ) || xSoldier.HasVantarRifle() || !GetMovement().CanMove() || !CanFight() ||
         IsBadlyHurt() )
        return false;

    // Started before the dearer part, so that it runs at most once a second whether it succeeds or
    // not. It also means that a second call within that second returns false, even after a first
    // that returned true.
    m_xNoFlank.Start( FIGHT_FLANK_RETRY );
    int iFlankers = 0;
    GetMind().ForEachComrade( [&]( const Tovak_ServerEntity_BadGuy& xComrade ) {
        // Each comrade adds 1 if he is flanking this same enemy, and 0 otherwise. Those who flank
        // somebody else don't count.
        iFlankers +=
            xComrade.GetAISystem()->GetMind()->m_xAlerted.IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_ADVANCED_MANOEUVRE_FLANK ) &&
            xComrade.GetAISystem()->GetTargetRecord().m_uGuid == GetTarget().m_uGuid;
    } );
    const bool bIndoors = Tovak_AI_Navigation::IsIndoors( GetTarget().m_xPosition );
    if ( iFlankers >= Tuning::MOST_FLANKERS || ( bIndoors && IsDeathTrap( GetTarget().m_xPosition ) ) )
        return false;

    // When nothing is found the member holds MIREO_AI_NO_WAYPOINT, and an earlier choice is lost.
    m_sFlankWaypoint = static_cast<int16_t>( FindFlankWaypoint( GetThreatPosition() ) );
    return m_sFlankWaypoint != MIREO_AI_NO_WAYPOINT;
}

int Tovak_AI_Alerted::FindFlankWaypoint( const Mireo_Vector_3& xEnemy ) const
{
    // From the enemy towards the soldier, so that the angle below is measured from the soldier's
    // own side.
    const Mireo_Vector_3 xToHim = Ground::GetDirection( xEnemy, GetPosition() );
    const float fFirstSide = HappensWithChance( 0.5f ) ? 1.0f : -1.0f;

    for ( const float fSide : { fFirstSide, -fFirstSide } )
    {
        // An angle of 90 degrees and a radius of 10 m would give a place 10 m from the enemy,
        // square to the line between the two. Angle and radius are drawn anew for the other side.
        Mireo_Vector_3 xPlace = xEnemy + Ground::Turn( xToHim, fSide * Mireo_Maths::DegToRad( Tuning::FLANK_DEGREES.Draw() ) ) *
                                             Tuning::FLANK_RADIUS.Draw();
        // The turned place has no floor of its own yet. The enemy's height is tried first, then
        // the soldier's, in case they are on different floors.
        for ( const float fHeight : { xEnemy.y, GetPosition().y } )
        {
            xPlace.y = fHeight;
            const int iWaypoint = Navigation::FindNearestWaypoint( xPlace, FIGHT_FLANK_WAYPOINT_RANGE );
            if ( iWaypoint == MIREO_AI_NO_WAYPOINT || !GetMind().MayGoTo( xPlace ) )
                continue;
            const Mireo_Vector_3& xGoal = Navigation::GetWaypoint( iWaypoint )->m_xPosition;
            // The waypoint may be up to 6 m from the place that was drawn, so these dangers are
            // checked where he will really go.
            if ( !IsDeathTrap( xGoal ) && !GetMind().HasComradeFallenAt( xGoal ) )
                return iWaypoint;
        }
    }
    return MIREO_AI_NO_WAYPOINT;
}

// ---- Grenades ----

bool Tovak_AI_Alerted::IsGrenadeCalledFor() const
{
    const Mireo_Vector_3& xTarget = GetTarget().m_xPosition;
    // What concerns only himself comes first, for it is cheap; the comrades are asked only when he
    // could throw.
    if ( GetSoldier().m_fAITuneO <= Tuning::GRENADE_LEAST_TUNING || !GetTarget().IsValid() ||
         m_xSinceThrow.GetSeconds() < Tuning::GRENADE_REPEAT_SECONDS ||
         GetMind().m_xWeaponSelection.FindGrenade() == TOVAK_ITEM_NULL )
        return false;

    bool bAllowed = true;
    GetMind().ForEachComrade( [&]( const Tovak_ServerEntity_BadGuy& xComrade ) {
        const Tovak_AI_Alerted& xTheirs = xComrade.GetAISystem()->GetMind()->m_xAlerted;
        // One objection is enough, and after it the look for the blast is skipped for the rest.
        // IsAboutToThrow also covers a comrade who has chosen to throw but whose first Update,
        // which restarts his stopwatch, is still to come. Without it two could throw at once.
        bAllowed = bAllowed && xTheirs.m_xSinceThrow.GetSeconds() >= Tuning::GRENADE_REPEAT_SECONDS &&
                   !xTheirs.IsAboutToThrow() && !Fight_IsInBlast( xComrade.GetHeadPosition(), xTarget );
    } );
    return bAllowed;
}

bool Tovak_AI_Alerted::CanThrowFrom( const Mireo_Vector_3& xPlace ) const
{
    const Mireo_Vector_3& xTarget = GetTarget().m_xPosition;
    // The distance is tested first, then whether he would be caught in his own blast, measured at
    // the eyes of one who stands there, and last whether there is a way to throw it.
    return Tuning::GRENADE_RANGE.Holds( ( xTarget - xPlace ).Magnitude() ) &&
           !Fight_IsInBlast( xPlace + Ground::TO_EYES, xTarget ) && GetMind().m_xFiring.FindPointToThrowAt( xPlace, xTarget );
}

std::optional<Mireo_Vector_3> Tovak_AI_Alerted::FindPlaceToThrowFrom() const
{
    if ( !IsGrenadeCalledFor() )
        return std::nullopt;

    int16_t asRoom[FIGHT_THROWING_WAYPOINTS];
    const auto asNear = FindWaypointsInReach( Tuning::GRENADE_RANGE.m_fMost, asRoom, Tuning::OFF_WAYPOINT_RANGE );
    // The first place that fits is taken, so it is near only as far as the list runs from near to
    // far. Sorting or filling the list differently would change where he goes.
    for ( size_t i = 0; i < asNear.size(); i += FIGHT_THROWING_STEP )
    {
        const Mireo_Vector_3& xPlace = Navigation::GetWaypoint( asNear[i] )->m_xPosition;
        if ( GetDistanceTo( xPlace ) > FIGHT_SIDE_STEP.m_fLeast && GetMind().MayGoTo( xPlace ) && CanThrowFrom( xPlace ) )
            return xPlace;
    }
    return std::nullopt;
}

void Tovak_AI_Alerted::UpdateThrowGrenade()
{
    // Restarted in each Update, so the time counts from the end of the sub-state and not from its
    // start. An attempt that he gives up therefore also holds back the next grenade, his own and
    // his comrades'.
    m_xSinceThrow.Restart();
    GetMind().Say( TOVAK_SPEECH_GRENADE );
    GetMovement().WantPosture( TOVAK_HUMAN_POSTURE_STAND );
    const bool bNow = GetSoldier().m_fTimeInState > Tuning::GRENADE_SHOUT_SECONDS;
    // Until the shout is over UpdateThrow is called without leave to let go. Once it reports the
    // throw the step moves on, so it isn't called again and IsAboutToThrow no longer holds.
    if ( m_iStep == 0 && GetMind().m_xFiring.UpdateThrow( GetTarget().m_xPosition, bNow ) )
    {
        ++m_iStep;
        m_xStepTimer.Start( FIGHT_FOLLOW_THROUGH );
    }

    // Whom he sees run from there while he shouts he fires at instead.
    const bool bInVain =
        !bNow && GetTarget().IsEnemyInView() &&
        Ground::GetDistance( GetTarget().m_xPosition, GetMind().m_xFiring.GetAimPoint() ) > Tuning::GRENADE_SAFE_RANGE;
    // There are two time limits: up to 6 seconds to get the grenade away, and after that 0.6
    // seconds for the follow-through.
    if ( bInVain || ( m_iStep == 0 ? GetSoldier().m_fTimeInState > FIGHT_LONGEST_THROW : m_xStepTimer.IsOver() ) )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY );
}

// ---- Cover ----

void Tovak_AI_Alerted::UpdateHeadForCover()
{
    Tovak_AI_Cover& xCover = GetMind().m_xCover;
    // This is a request, and the next line asks whether it was met. It is made before anything
    // else because this function runs again when he arrives.
    xCover.SetInCover( true );
    if ( xCover.IsInCover() )
        return EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER );
    // The search is dear, so it is shared out by turns. Without a turn the step stays at 0, and he
    // asks again in the next Update.
    if ( m_iStep == 0 && !Tovak_AI_Cover::TakeSearchTurn() )
        return;
    // When he has set off, nothing more is done until he stands again. If he isn't in cover then,
    // the step is already taken, so he falls through to the end below. This is also how a run to a
    // refuge or to a view of the hide ends, since neither holds a spot.
    if ( TakeFirstStep() && SetOffForCover() )
        return;

    xCover.Abandon();
    m_xNoCover.Start( Tuning::COVER_RETRY_SECONDS );
    EnterSubState( GetTarget().IsEnemyInSight() || GetMind().m_xFiring.CanFireAtHide()
                       ? BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN
                       : BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY );
}

// The best looks along the line of fire. Without it he goes by turns to where he can fire at the hide, and to where he is safe.
bool Tovak_AI_Alerted::SetOffForCover()
{
    const Tovak_AI_Cover& xCover = GetMind().m_xCover;
    const Mireo_Vector_3 xThreat = GetPlaceToWatch();
    if ( Tovak_AI_CoverSpot xSpot; xCover.Find( xThreat, true, Tuning::COVER_RANGE, xSpot ) )
    {
        RunToCover( xSpot );
        return true;
    }

    // With the enemy in sight there is no need to look for a view of him.
    const bool bInSight = GetTarget().IsEnemyInSight();
    if ( !bInSight && SetOffForView() )
        return true;
    // UpdateFireFromCover waits for this timer before it gives up a spot with no view. Without it
    // he would run from one such spot to the next.
    m_xNoView.Start( Tuning::COVER_LOST_SECONDS );

    const bool bMustReload = bInSight && IsGunEmpty();
    // A spot that he can't fire from is no use to a fit man with a loaded gun who sees his enemy,
    // so he would rather fight in the open.
    if ( Tovak_AI_CoverSpot xSpot;
         ( !bInSight || IsBadlyHurt() || bMustReload ) && xCover.Find( xThreat, false, Tuning::COVER_RANGE, xSpot ) )
    {
        RunToCover( xSpot );
        return true;
    }

    const bool bInHisSights = IsExposedToHide();
    Mireo_Vector_3 xRefuge;
    // A refuge is the last resort, for one who must reload or who can be hit from the hide. The
    // others return false, and UpdateHeadForCover has them stand and fight.
    if ( !( bMustReload || bInHisSights ) || !xCover.FindRefuge( xThreat, Tuning::COVER_RANGE, bInHisSights, xRefuge ) )
        return false;
    Move( xRefuge, TOVAK_GAIT_RUN, TOVAK_CALLBACK_NONE );
    return true;
}

void Tovak_AI_Alerted::RunToCover( const Tovak_AI_CoverSpot& xSpot )
{
    GetMind().Say( TOVAK_SPEECH_TAKING_COVER );
    // With other guns he runs without firing, and gets there sooner for it.
    const bool bFiresOnTheWay = Tovak_Inventory::IsSidearmOrAutomatic( GetSoldier().GetEquippedItemType() );
    MoveToCover( xSpot, TOVAK_GAIT_RUN, bFiresOnTheWay ? TOVAK_UPDATE_FIGHT : TOVAK_CALLBACK_NONE );
}

bool Tovak_AI_Alerted::SetOffForView()
{
    Firing& xFiring = GetMind().m_xFiring;
    const std::optional<Mireo_Vector_3> xHide = xFiring.GetHideToFireAt();
    Mireo_Vector_3 xPlace;
    // If he can already fire at the hide from where he is, there is nothing to gain by moving. The
    // search for a view comes last, since it is the dear part.
    if ( !xHide || IsBadlyHurt() || xFiring.CanFireAtHide() ||
         !GetMind().m_xCover.FindView( *xHide, Tuning::COVER_RANGE, xPlace ) )
        return false;
    Move( xPlace, TOVAK_GAIT_RUN, TOVAK_UPDATE_TAKE_AIM );
    return true;
}

void Tovak_AI_Alerted::MoveToCover( const Tovak_AI_CoverSpot& xSpot, Tovak_AI_Gait eGait, Tovak_AI_MoveCallback eOnTheWay )
{
    // The spot is held before he sets off, because UpdateChase and IsRushOver tell a run to cover
    // from a run at the enemy by whether one is held.
    GetMind().m_xCover.Hold( xSpot );
    Move( xSpot.m_xPosition, eGait, eOnTheWay, TOVAK_MOVE_TO_COVER );
}

// To one whom he can't see, though he knows by now where the shots come from.
bool Tovak_AI_Alerted::IsExposedToHide() const
{
    const Tovak_AI_MemoryRecord* const pxHide = GetMemory().GetKnownHide();
    // In the dark he doesn't count as exposed. The line is measured from crouching height, so
    // cover that hides only a man who lies down doesn't help here.
    return pxHide && !GetTarget().IsEnemyInSight() && !Tovak_AI_Cover::IsDark( GetPosition() ) &&
           Tovak_AI_Cover::IsHideInReach( GetPosition() + Ground::UP * FIGHT_MUZZLE_HEIGHT[TOVAK_HUMAN_POSTURE_CROUCH],
                                          pxHide->m_xPosition + Ground::UP * FIGHT_TARGET_HEIGHT, GetSoldier().GetGuid() );
}

void Tovak_AI_Alerted::UpdateInCover()
{
    Tovak_AI_Cover& xCover = GetMind().m_xCover;
    const bool bJustBegun = TakeFirstStep();
    // He may come back from firing, which exposed him, so he has to be put into cover again.
    if ( bJustBegun )
        xCover.SetInCover( true );

    // He waits from when he is hidden, and no longer shot at.
    const bool bAnswers = GetMemory().GetKnownHide() && !GetTarget().IsEnemyInSight();
    // Each restart draws a new wait. A draw of 3 seconds with a delay scale of 1 makes 3 seconds,
    // or 6 when he is badly hurt. When he knows the hide, fresh shots don't restart it, or steady
    // fire would keep him down for good.
    if ( bJustBegun || GetMovement().IsShuffling() || ( IsThreatFresh() && !bAnswers ) )
        m_xStepTimer.Start( ( bAnswers ? Tuning::COVER_ANSWER_SECONDS : Tuning::COVER_WAIT_SECONDS ).Draw() *
                            GetSoldier().m_fDelayScale * ( IsBadlyHurt() ? FIGHT_HURT_WAIT_FACTOR : 1.0f ) );

    const Mireo_Vector_3 xThreat = GetPlaceToWatch();
    if ( MustStand() )
        GetMind().m_xFiring.Watch( xThreat );
    else
        GetMovement().Face( xThreat );
    // The threat may have moved round him, or the spot may no longer hold him. The timer is
    // started before he decides again, so that he isn't sent straight back into cover.
    if ( !xCover.IsInCover() || xCover.IsFlanked( xThreat ) )
    {
        xCover.Abandon();
        m_xNoCover.Start( Tuning::COVER_RETRY_SECONDS );
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE );
    }
    else if ( !StaysDown() )
    {
        ActFromCover( xThreat );
    }
}

bool Tovak_AI_Alerted::StaysDown() const
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    const float fDucking = MustStand() ? 0.0f : FIGHT_DUCKING;
    // In the first second he may still be getting down, so a look at the enemy proves nothing
    // about the cover. One who must stand doesn't duck, and for him it counts at once.
    const bool bSeesOverIt = GetTarget().IsEnemyInView() && xSoldier.m_fTimeInState > fDucking;
    // Either the end of the wait or a view of the enemy gets him up, but neither does while he
    // reloads.
    return !( m_xStepTimer.IsOver() || bSeesOverIt ) || xSoldier.GetWeaponSystem()->IsEquippedWeaponReloading();
}

void Tovak_AI_Alerted::ActFromCover( const Mireo_Vector_3& xThreat )
{
    // The patience is chosen by distance first: beyond HUNTING_RANGE only that counts. Nearer by,
    // it depends on whether he has seen the enemy or may not go there.
    const float fPatience = GetDistanceTo( xThreat ) > Tuning::HUNTING_RANGE   ? Tuning::COVER_FAR_SECONDS
                            : m_bHasSeenEnemy || !GetMind().MayGoTo( xThreat ) ? Tuning::COVER_LOST_SECONDS
                                                                               : Tuning::COVER_UNSEEN_SECONDS;
    // The first that fits is taken. To leave for a search, both his last use of the cover and the
    // last fire must be longer ago than his patience: had he used it 30 seconds ago but been fired
    // at 4 seconds ago, 4 would count. Towards a death trap no time is enough; there he leaves
    // only if he finds a place to throw from. When nothing else fits he enters cover anew, which
    // starts a new wait.
    if ( HasEnemyKeptToHisHide() && PlanFlank() )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_ADVANCED_MANOEUVRE_FLANK );
    else if ( GetTarget().GetAge() < Tuning::COVER_LOST_SECONDS && DaresWithChance( FIGHT_GRENADE_CHANCE ) && MayThrowGrenade() )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_THROW_GRENADE );
    else if ( m_bHasSeenEnemy && !GetTarget().IsValid() )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE );
    else if ( IsDeathTrap( xThreat ) ? FindPlaceToThrowFrom().has_value()
                                     : std::min( m_xSinceUseOfCover.GetSeconds(), GetSecondsSinceFire() ) > fPatience )
        LeaveCoverToSearch();
    else if ( GetTarget().IsEnemyInSight() && DaresWithChance( FIGHT_RUSH_CHANCE ) && MayCloseIn( GetDistanceTo( xThreat ) ) )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_CHASE );
    else if ( GetMind().m_xCover.GetSpot().CanBeFiredFrom() )
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_FROM_COVER );
    else
        EnterSubState( GetTarget().IsEnemyInSight() ? BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN
                                                    : BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER );
}

// Once he has found the enemy again he fires, and does not run straight back.
void Tovak_AI_Alerted::LeaveCoverToSearch()
{
    GetMind().m_xCover.Abandon();
    m_xNoCover.Start( Tuning::COVER_LOST_SECONDS );
    EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH );
}

void Tovak_AI_Alerted::UpdateFireFromCover()
{
    Tovak_AI_Cover& xCover = GetMind().m_xCover;
    if ( TakeFirstStep() )
    {
        // Badly hurt, he shows himself for one burst only.
        StartBursts( 1, IsBadlyHurt() ? 1 : 3 );
        xCover.Expose( GetPlaceToWatch() );
        m_xStepTimer.Start( Tuning::COVER_PEEK_SECONDS );
        // Adds 1 when the enemy is in view and close, which takes the step to 2. The test for
        // being shot at below asks for step 1, so such a man stays out and fires on.
        m_iStep += GetTarget().IsEnemyInView() && GetDistanceTo( GetTarget().m_xPosition ) < Tuning::CROUCH_RANGE;
    }

    // Since he has come out. Against one close by, whom he saw from his cover, it is of no use to duck.
    const bool bShotAt = m_iStep == 1 && m_xSystem.GetThreatAge() < GetSoldier().m_fTimeInState;
    // Called once in each Update, and before the tests of the timer, because it does the firing
    // and may also lengthen the timer.
    if ( FireLeaningOut() == Firing::Result::BLOCKED )
    {
        // By a comrade, who may be the enemy's shield, or by the cover itself.
        xCover.Abandon();
        EnterSubState( PlanFlank() ? BADGUY_AI_ALIVE_ALERTED_STATE_ADVANCED_MANOEUVRE_FLANK
                                   : BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY );
    }
    else if ( m_xStepTimer.IsOver() && m_xNoView.IsOver() && !GetTarget().IsEnemyInSight() &&
              GetMind().m_xFiring.GetHideToFireAt() && !GetMind().m_xFiring.CanFireAtHide() )
    {
        // Given up first, for UpdateHeadForCover would otherwise find him in cover already and
        // send him back to the same spot.
        xCover.Abandon(); // for another that looks there
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER );
    }
    else if ( AreBurstsDone() || m_xStepTimer.IsOver() || bShotAt ||
              GetSoldier().GetWeaponSystem()->IsEquippedWeaponReloading() ||
              GetSoldier().m_fTimeInState > FIGHT_LONGEST_EXCHANGE )
    {
        EnterSubState( BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER );
    }
}

Tovak_AI_Firing::Result Tovak_AI_Alerted::FireLeaningOut()
{
    GetMind().m_xCover.LeanOut();
    // While he is still shuffling into place he doesn't fire, and counts as having nothing to
    // shoot at. So the timer isn't lengthened either.
    const Firing::Result eResult = GetMovement().IsShuffling() ? Firing::Result::NOTHING_TO_SHOOT : GetMind().m_xFiring.Update();
    if ( eResult == Firing::Result::NOTHING_TO_SHOOT )
    {
        GetMind().m_xFiring.Watch( GetPlaceToWatch() );
        return eResult;
    }

    m_bHasSeenEnemy |= GetTarget().IsEnemyInSight();
    // Gives him at least a third of a peek more, and never takes time away. Were a peek 3 seconds,
    // 0.5 left would become 1, while 2 left would stay 2.
    m_xStepTimer.Start( std::max( m_xStepTimer.GetSecondsLeft(), Tuning::COVER_PEEK_SECONDS / 3 ) );
    // A blocked shot isn't a use of the cover. Otherwise ActFromCover would never find his
    // patience at an end behind a cover that is of no use.
    if ( eResult == Firing::Result::FIRED )
        m_xSinceUseOfCover.Restart();
    return eResult;
}

void Tovak_AI_Alerted::UpdateLimpToCover()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    Tovak_AI_Cover& xCover = GetMind().m_xCover;
    xSoldier.m_bPuppetFlagLatched = true;
    if ( m_iStep == 0 && !Tovak_AI_Cover::TakeSearchTurn() )
        return;

    if ( TakeFirstStep() )
    {
        // With nobody in sight he makes do with a guess: a shot heard from a fixed distance along
        // the direction of the threat, at his own height and from nobody in particular. It is
        // noted before the search for cover below.
        if ( !GetTarget().IsEnemyInSight() )
            m_xInterest = Tovak_AI_MemoryRecord::Now(
                MIREO_GUID_UNREGISTERED, GetPosition() + m_xSystem.GetThreatDirection().Horizontal() * Tuning::THREAT_GUESS_RANGE,
                TOVAK_AI_RECORD_HEARD_SHOT );

        Tovak_AI_CoverSpot xSpot;
        // He limps, so any spot will do, even one that he can't fire from. If there is none, he
        // goes 8 m straight away from the threat.
        if ( !xCover.Find( GetThreatPosition(), false, Tuning::COVER_RANGE, xSpot ) )
            return Move( GetPosition() + Ground::GetDirection( GetThreatPosition(), GetPosition() ) * FIGHT_LIMP_RANGE,
                         TOVAK_GAIT_WALK, TOVAK_UPDATE_LIMP );
        return MoveToCover( xSpot, TOVAK_GAIT_WALK, TOVAK_UPDATE_LIMP );
    }

    // Reached only when he stands again after the move, whether or not he got to his cover. The
    // limp ends here in both cases.
    xSoldier.m_iLimpBone = Tovak_ServerEntity_BadGuy::NO_LIMP;
    xCover.SetInCover( true );
    EnterSubState( xCover.IsInCover() ? BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER : BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY );
}
