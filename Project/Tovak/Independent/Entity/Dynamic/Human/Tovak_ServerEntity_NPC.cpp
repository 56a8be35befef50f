/*
 * Runs a human who isn't a player: his record, his frame, the goals and hits that reach him, and
 * the questions others ask of him. Process is the frame: UpdateMind treats him as dead, wounded,
 * thinking or at rest, then the human's own frame runs, and last come the dropping of his weapon
 * and the placing of his feet. Messages and damage mostly leave marks, such as m_bHitThisFrame,
 * m_fAlarmLevel and m_xGenericGoalData, which IsAINeeded and UpdateAI act on when he is next
 * processed. The awake flag, raised only by UpdateAI, decides which soldiers hear of a comrade's
 * hit or death.
 */
#include "Entity/Dynamic/Human/Tovak_ServerEntity_NPC.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Movement.h"
#include "Ai/Tovak_AI_Speech.h"
#include "Ai/Tovak_AI_System.h"
#include "Ai/Tovak_AI_TargetSelection.h"
#include "Ai/Tovak_AI_WeaponSelection.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_System.h"
#include "Director/Tovak_Director_Corpse.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityClass.h"
#include "Game/Tovak_Game_Mode.h"
#include "LoadAndSave/Tovak_PackedFields.h"
#include "Network/Mireo_Message.h"
#include "Network/Tovak_MsgID.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Weapon_System.h"

#include <utility>

namespace
{
// Version 5 is still read; it has no limp body, which came with 6.
constexpr uint32_t NPC_RECORD_OLDEST_VERSION = 5, NPC_RECORD_VERSION_WITH_LIMP_BODY = 6, NPC_RECORD_VERSION = 6;
constexpr int NPC_LAST_EYE_COLOUR = 3;

// Metres.
constexpr float NPC_AWAKE_RANGE = 200.0f; // from a player; a shot is heard as far
constexpr float NPC_ALARM_RANGE = 30.0f;
constexpr float NPC_WITNESS_RANGE = 10.0f;
constexpr float NPC_WOUNDED_NEIGHBOUR_RANGE = 2.0f;
constexpr float NPC_LIMP_COLLAPSE_RANGE = 5.0f;
constexpr float NPC_HURT_SPHERE_RADIUS = 12.0f;
constexpr float NPC_HURT_SPHERE_RADIUS_PER_HEALTH = 20.0f;

constexpr float NPC_WITNESS_SECONDS = 1.0f; // after his death
constexpr float NPC_GLOAT_SECONDS = 10.0f;
constexpr float NPC_ALARM_FADING_RATE = 0.6f; // a second: the worst lasts four minutes
constexpr float NPC_CALLS_FOR_HELP_HEALTH = 5.0f;
constexpr float NPC_LEAST_WOUNDED_THRESHOLD = 2.0f; // of one who collapses: he is left 1 below it
constexpr int NPC_SID_HIT = 5001;
constexpr int NPC_HIT_LOUDNESS = 3;

// With both hands full he can't hold his wound.
constexpr Tovak_Item_Type s_aeItemsThatBarLimping[] = { TOVAK_ITEM_ONESHOT_LAUNCHER, TOVAK_ITEM_ROCKET_LAUNCHER,
                                                        TOVAK_ITEM_BUCKET, TOVAK_ITEM_FOODCRATE, TOVAK_ITEM_ROCKET };

// Compares squares and so needs no root; one who stands exactly at the range is within it.
bool IsNPCWithin( const Tovak_ServerEntity_Actor& xA, const Tovak_ServerEntity_Actor& xB, float fRange )
{
    return ( xA.GetPosition() - xB.GetPosition() ).MagnitudeSquared() <= fRange * fRange;
}

// Asks only for distance, so a dead player who is still on the list counts too.
bool IsAnyPlayerWithin( const Tovak_ServerEntity_Actor& xActor, float fRange )
{
    return Tovak_ServerEntity_Player::s_xPlayerList.FindIf(
        [&]( const Tovak_ServerEntity_Player& xPlayer ) { return IsNPCWithin( xPlayer, xActor, fRange ); } );
}

// Null when the guid is no player's, so callers use it as a test as well as a search.
const Tovak_ServerEntity_Human* FindAttackingPlayer( uint32_t uGuid )
{
    return Tovak_ServerEntity_Player::FindByGuid( uGuid );
}

// Those who are up and about near him, he himself among them.
template <class Visit> void ForEachAwakeSoldierNear( const Tovak_ServerEntity_Actor& xActor, float fRange, Visit&& fnVisit )
{
    Tovak_ServerEntity_BadGuy::s_xBadGuyList.ForEach( [&]( Tovak_ServerEntity_BadGuy& xSoldier ) {
        // The flag is the one left by each soldier's own last frame. The wounded don't raise it,
        // so they drop out once they have been processed.
        if ( xSoldier.m_abAIFlag[TOVAK_AIFLAG_AWAKE] && IsNPCWithin( xSoldier, xActor, fRange ) && !xSoldier.IsInactive() &&
             !xSoldier.IsDestroyed() )
            fnVisit( xSoldier );
    } );
}
}

// ---- Life ----

Tovak_ServerEntity_NPC::Tovak_ServerEntity_NPC()
    : m_pxAISystem( std::make_unique<Tovak_AI_System>( m_uGuid, Tovak_AI_System::ON_FOOT ) ),
      m_pxTargetSelection( std::make_unique<Tovak_AI_TargetSelection>( m_uGuid ) ),
      m_pxCorpseDirector( std::make_unique<Tovak_Director_Corpse>( m_uGuid ) )
{
    m_usClassification = TovakEntityClass_NPC;
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bSkipFlaggedPolys = m_pxDynamicObject->m_bWalker = true;
    SetEyeColour( Mireo_Maths::RandomIntInRange( 0, NPC_LAST_EYE_COLOUR ) );
}

// Defined here because the helpers from make_unique can be deleted only where their types are
// complete.
Tovak_ServerEntity_NPC::~Tovak_ServerEntity_NPC() = default;

void Tovak_ServerEntity_NPC::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( NPC_RECORD_VERSION );
    if ( xRecord.HasFailed() )
        return;

    MIREO_ASSERT( uVersion <= NPC_RECORD_VERSION, "Bad chunk version" );
    if ( !MIREO_VERIFY( uVersion >= NPC_RECORD_OLDEST_VERSION && uVersion <= NPC_RECORD_VERSION,
                        "Serious Error: Invalid version number" ) )
        return xRecord.Fail();

    Tovak_PackedFlags<uint32_t>( xRecord, { &m_bBulletCamAllowed, &m_bHitThisFrame, &m_bNewGoal, &m_bGoalCanInterrupt,
                                            &m_bNoRagdoll, &m_bRagdoll, &m_abSavedFlag[0], &m_abSavedFlag[1], &m_abSavedFlag[2],
                                            &m_abSavedFlag[3], &m_abSavedFlag[4], &m_bNeverGoProne } );
    xRecord.Field( m_fTimeSinceHit, m_xSavedVector, m_fAlarmLevel, m_iSavedWord );
    // The flag has just been read with the others above, and it tells whether a limp body follows.
    // It must therefore stay ahead of this test.
    if ( uVersion >= NPC_RECORD_VERSION_WITH_LIMP_BODY && m_bRagdoll )
        LimpBodyFields( xRecord );
    m_pxCorpseDirector->Fields( xRecord );
    Tovak_ServerEntity_Human::Fields( xRecord );
    if ( !xRecord.IsReading() || xRecord.HasFailed() )
        return;

    WidenSphereToPatrolPoints();
    if ( Tovak_AI_System::s_bShowNames )
        LogStrayPatrolPoints();
    // A number outside the postures means that none is fixed. This comes after the human's part,
    // which has already forced the recorded posture, so the fixed one wins.
    if ( m_iAITuneD >= 0 && m_iAITuneD < TOVAK_NUM_HUMAN_POSTURES )
    {
        MIREO_ASSERT( !m_bNeverGoProne || m_iAITuneD != TOVAK_HUMAN_POSTURE_PRONE,
                      "Set to never go prone and has prone as fixed posture?!" );
        ForcePosture( m_iAITuneD );
    }
}

void Tovak_ServerEntity_NPC::LogStrayPatrolPoints() const
{
    for ( int iPoint = 0; iPoint < std::ssize( m_axPatrolPoints ); ++iPoint )
    {
        if ( !Mireo_AI_Navigation_System::IsInsideWaypoint( m_axPatrolPoints[iPoint].xPosition ) )
            Mireo_DebugPrintf( "Not all patrol points are inside Waypoints. Please Move Waypoint: %d, for Guid: %d\n", iPoint,
                               m_uGuid );
    }
}

// ---- Frame ----

void Tovak_ServerEntity_NPC::Process()
{
    // Both early returns come before the awake flag is lowered, so it keeps its last value
    // meanwhile.
    if ( Tovak_AI_System::s_bStopAll || !CanUpdate() )
        return;
    if ( IsHeldStill() )
        return StopBody();

    m_bPuppetFlagLatched = false;
    OnTakenHostage();
    // Lowered in every frame that gets this far and raised again only if UpdateAI runs.
    // MoveWithCoverAnim reads the result below.
    m_abAIFlag[TOVAK_AIFLAG_AWAKE] = false;

    // His AI turns him without asking whether a director minds.
    const Mireo_Matrix_3x3 xOrientation = GetOrientation();
    if ( !IsInactive() )
        UpdateMind();
    // Puts back the orientation copied before UpdateMind, unless his instructions allow him to
    // turn. It has to happen before the human's frame, which would otherwise work with the AI's
    // turn.
    if ( m_pxDynamicObject && !m_xCurrentPuppetInstructions.HasFlag( TOVAK_PUPPET_ALLOW_ORIENTATION_CONTROL ) )
        m_pxDynamicObject->SetOrientation( xOrientation );

    Tovak_ServerEntity_Human::Process();
    LetGoOfWeapon();
    MoveWithCoverAnim();
}

// The weapons before the AI: what it asks of them waits for the next frame.
void Tovak_ServerEntity_NPC::UpdateMind()
{
    // Mood and weapons are updated even for the dead. The order of the tests below matters: death
    // goes before a wound, and a wound before any thinking.
    m_pxAISystem->UpdateMood();
    if ( !IsDying() )
        m_pxAISystem->BeforeWeaponUpdate();
    m_pxWeaponSystem->Update();
    if ( IsDestroyed() )
        return UpdateDeadBody();

    CheckPlayerNoticed();
    if ( IsWounded() )
        UpdateWoundedBody();
    else if ( IsAINeeded() )
        UpdateAI();
    else
        StopBody();
}

void Tovak_ServerEntity_NPC::UpdateDeadBody()
{
    // For the first second after his death, and only if a player is linked to him, soldiers nearby
    // learn who did it.
    const Tovak_ServerEntity_Human* const pxKiller =
        m_fDeadTime < NPC_WITNESS_SECONDS ? FindAttackingPlayer( m_uLinkedGuid ) : nullptr;
    // Killer and witness are each measured from the body, so with 10 metres for both they may
    // stand up to 20 metres apart.
    if ( pxKiller && IsNPCWithin( *pxKiller, *this, NPC_WITNESS_RANGE ) )
    {
        ForEachAwakeSoldierNear( *this, NPC_WITNESS_RANGE, [&]( Tovak_ServerEntity_BadGuy& xWitness ) {
            // A soldier whose view range is 0 counts as asleep and sees nothing.
            const bool bAsleep = xWitness.m_iViewRange == 0;
            if ( !bAsleep && !xWitness.IsWounded() && !xWitness.IsHostileToTeam( m_eTeam ) )
                xWitness.GetAISystem()->GetMemory()->AddStimulus( pxKiller->GetGuid(), pxKiller->GetPosition(),
                                                                  TOVAK_AI_RECORD_ATTACKER );
        } );
    }
    // Done in every frame of his death, whoever killed him, so a body that has been moved marks
    // the node where it lies now.
    Mireo_AI_Navigation_System::SetCorpseMark( GetNavigationNode(), true );
}

void Tovak_ServerEntity_NPC::UpdateWoundedBody()
{
    m_pxAISystem->SetDebugName( "WOUNDED" );
    // He is silent while carried, and at a health of 5 or less.
    if ( !IsCarried() && GetHealth() > NPC_CALLS_FOR_HELP_HEALTH )
        Tovak_AI_Speech::Say( TOVAK_SPEECH_WOUNDED, m_uGuid );
    StopBody();
    // His gun goes to his back only when he lies, for all see him fall. A grenade is put away at once: he could still throw it.
    const Tovak_Item_Type eEquipped = GetEquippedItemType();
    // No death animation at all counts as still falling, so an ordinary gun stays in his hands
    // until one that is no fall is set.
    const bool bFalls = m_eDeathAnimToPlay == TOVAK_ANIM_NULL || Tovak_Animation_Table::IsWoundedFallAnim( m_eDeathAnimToPlay );
    if ( Tovak_Inventory::IsPutAwayWhenWounded( eEquipped ) && ( !bFalls || Tovak_Inventory::IsThrownFromHand( eEquipped ) ) )
        m_pxWeaponSystem->SelectItem( TOVAK_ITEM_EMPTYHANDS, true );

    // Two would writhe through each other: the weaker dies.
    if ( Tovak_ServerEntity_BadGuy::s_xBadGuyList.FindIf( [this]( const Tovak_ServerEntity_BadGuy& xOther ) {
             // The comparison is strict, so he never finds himself, and two of equal health both
             // live. With 3 against 4, the one with 3 bleeds by 4, one more than he has.
             return xOther.GetHealth() > GetHealth() && xOther.IsWounded() &&
                    IsNPCWithin( xOther, *this, NPC_WOUNDED_NEIGHBOUR_RANGE );
         } ) )
        Bleed( GetHealth() + 1.0f );
}

// One reason is enough to let him think; with none he merely stands, which spares the work for
// those far from any player. The players are asked last because that walks their list. A route
// counts only once its countdown has run out, and a man with patrol points counts even when idle.
bool Tovak_ServerEntity_NPC::IsAINeeded() const
{
    const Tovak_AI_Movement& xMovement = *m_pxAISystem->GetMovement();
    const TovakGoalKind eGoal = m_xGenericGoalData.m_eKind;
    // To hold a place or to follow isn't enough by itself to keep him awake. ShouldFollowGoal and
    // the other tests may still do so.
    const bool bGoalKeepsAwake = m_xGenericGoalData.m_bValid && eGoal != TovakGoalKind_Hold && eGoal != TovakGoalKind_Follow;

    // Who wonders at a noise comes to an end with it, for a marksman may watch him from farther than he hears.
    const bool bIsBusy = IsIdle() ? !m_axPatrolPoints.empty() : !IsFollowingGoal();

    // One who rides in a vehicle is carried, whatever his goal.
    return m_bHitThisFrame || m_fAlarmLevel > 0.0f || IsLocked() || IsCarried() || m_iAggression > 0 ||
           m_abAIFlag2[TOVAK_AIFLAG2_ALWAYS_AWAKE] || bGoalKeepsAwake || ShouldFollowGoal() || IsUnderTeamOrders() ||
           IsInManoeuvre() || bIsBusy || ( xMovement.IsMoving() && xMovement.GetCountdown() <= 0.0f ) ||
           m_pxAISystem->GetMemory()->GetCurrentRecord().IsValid() || IsAnyPlayerWithin( *this, NPC_AWAKE_RANGE );
}

// Alarm, posture, senses of place and weapon choice are brought up to date first, then he does
// just one thing: react to a hit, gloat, take up his goal, or go on moving or thinking.
void Tovak_ServerEntity_NPC::UpdateAI()
{
    m_abAIFlag[TOVAK_AIFLAG_AWAKE] = true;
    m_fAlarmLevel = std::max( m_fAlarmLevel - NPC_ALARM_FADING_RATE * Mireo_Timers::GetGameFrameTime(), 0.0f );
    // The rest of this frame still runs after the collapse; the wounded branch of UpdateMind takes
    // over in the next.
    if ( IsLimping() && m_pxAISystem->IsMoving() && IsAnyPlayerWithin( *this, NPC_LIMP_COLLAPSE_RANGE ) )
        Collapse();
    if ( !m_pxAISystem->GetTargetRecord().IsEnemyInSight() || m_pxWeaponSystem->IsEquippedWeaponReloading() )
        m_abBehaviourFlag[TOVAK_BEHAVIOUR_AIMING_HIGH] = false;
    // If he stands outside his sphere, it grows until he is on its edge: 15 metres from the centre
    // with a radius of 12 makes it 15. While he moves it is left alone.
    if ( !m_pxAISystem->IsMoving() && !IsInSphereOfInfluence( GetPosition() ) )
        m_fSphereOfInfluenceRadius = ( GetPosition() - m_xSphereOfInfluenceCentre ).Magnitude();

    // Investigate has effects of its own and is called only if the tests before it pass. Its yes
    // holds back gloating and goals, but never the reaction to a hit.
    const bool bInvestigates = !IsCarried() && !IsLocked() && !IsLimping() && m_pxAISystem->Investigate();
    m_pxAISystem->UpdateWeaponSelection();
    m_pxAISystem->UpdateFidget();
    m_pxAISystem->Update();
    // Counts only the frames in which he thinks, so it stands still while he is at rest.
    m_fTimeSinceHit += Mireo_Timers::GetGameFrameTime();

    if ( m_bHitThisFrame )
    {
        ReactToHit();
    }
    else if ( !bInvestigates && HasJustKilledLastPlayer() )
    {
        SetFace( TOVAK_BEHAVIOUR_FACE_GLOATING );
        StopBody();
    }
    else if ( !bInvestigates && ShouldFollowGoal() )
    {
        m_pxAISystem->SetDebugName( "ENTER FOLLOW GOAL" );
        StopBody();
        EnterFollowingGoal();
    }
    else
    {
        MoveOrThink();
    }
}

void Tovak_ServerEntity_NPC::MoveOrThink()
{
    // Taken before the senses are updated. If they set him moving, he still thinks in this frame
    // and follows the route from the next.
    const bool bMoving = m_pxAISystem->IsMoving();
    m_pxAISystem->UpdateSenses();
    if ( !bMoving )
    {
        UpdateAIState();
        m_pxAISystem->GetMovement()->Step();
    }
    else if ( Mireo_AI_Navigation_System::GetNumWaypoints() > 0 )
    {
        // On a level without waypoints there is no route to follow, so this is skipped.
        m_pxAISystem->GetMovement()->Update();
    }
}

// A limping man can't get away from a player who is upon him.
void Tovak_ServerEntity_NPC::Collapse()
{
    // One who may not be wounded limps on.
    if ( !m_abAIFlag[TOVAK_AIFLAG_MAY_BE_WOUNDED] )
        return;

    // The threshold is raised to at least 2 so that he is left alive just below it: 0.5 becomes 2
    // and his health 1, while 4 stays and his health becomes 3.
    m_fAITuneH = std::max( m_fAITuneH, NPC_LEAST_WOUNDED_THRESHOLD );
    SetHealth( m_fAITuneH - 1.0f );
    SendDamageStateMessages( DAMAGE_STATE_WOUNDED );
    if ( IsLocked() )
        Tovak_Damage_System::NotifyDirectorOfWound( *this );
}

bool Tovak_ServerEntity_NPC::HasJustKilledLastPlayer() const
{
    // A dead player's linked guid names his killer. It must be this man, within the last ten
    // seconds, and no player may be left alive.
    return Tovak_ServerEntity_Player::s_xPlayerList.FindIf( [this]( const Tovak_ServerEntity_Player& xPlayer ) {
        return xPlayer.GetLinkedGuid() == m_uGuid && xPlayer.m_fDeadTime < NPC_GLOAT_SECONDS;
    } ) && !Tovak_ServerEntity_Player::IsAnyPlayerAlive();
}

// Leaning out of cover and back moves his feet, and he must end exactly where he began: so he is placed, not driven.
void Tovak_ServerEntity_NPC::MoveWithCoverAnim()
{
    Tovak_ClientEntity_Human* const pxClient = m_abAIFlag[TOVAK_AIFLAG_AWAKE] ? GetClientHuman() : nullptr;
    if ( !pxClient || !pxClient->IsHoldingAnim() || IsDying() || !IsMovedByDynamics() )
    {
        // Forgetting the animation makes the next one held count as new, so it gets an origin of
        // its own.
        m_ePlacingAnim = TOVAK_ANIM_NULL;
        return;
    }

    Mireo_Vector_3 xOffset;
    // An animation without a root offset moves him by root motion instead of being placed.
    if ( !pxClient->GetAnimRootOffset( xOffset ) )
        return ApplyRootMotion( *pxClient );

    // Turned from his own axes into the world's, and without height.
    xOffset = ( GetOrientation() * xOffset ).Horizontal();
    if ( std::exchange( m_ePlacingAnim, pxClient->GetPrimaryAnim() ) != pxClient->GetPrimaryAnim() )
    {
        // The origin is chosen so that origin plus offset is where he stands now. At x = 10 with
        // an offset of 0.25 it is 9.75; an offset of 0.75 then puts him at 10.5, and a return to
        // 0.25 puts him at exactly 10, with no drift from adding up steps.
        m_xPlacementOrigin = GetPosition() - xOffset;
        m_bPlacing = true;
    }

    // Only x and z come from the animation; the height stays as the human's frame left it.
    const Mireo_Vector_3 xPosition = { m_xPlacementOrigin.x + xOffset.x, GetPosition().y, m_xPlacementOrigin.z + xOffset.z };
    if ( !m_bPlacing || xPosition == GetPosition() )
        return;

    // Once something is in the way, placing is over for the rest of this animation, so he doesn't
    // jump when the way clears. Only a new animation raises the flag again.
    m_bPlacing = Mireo_Dynamics_System::CanPlaceCollisionObjectAt( xPosition, *Tovak_Extents::GetBox( GetExtentsIndex() ),
                                                                   m_pxDynamicObject->GetId() );
    if ( m_bPlacing )
    {
        m_pxDynamicObject->SetPosition( xPosition );
        // The client half is moved along with the body, so that the two don't part.
        pxClient->SetPositionAndOrientation( xPosition, GetOrientation() );
    }
}

// ---- Events ----

bool Tovak_ServerEntity_NPC::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage, "pxMessage" ) )
        return false;
    // A goal message that IsOrderOfLevel turns down is reported as handled and goes no further.
    if ( pxMessage->GetMsgID() == TOVAK_MSG_GOALUPDATE || pxMessage->GetMsgID() == TOVAK_MSG_GROUPGOALUPDATE )
        return !IsOrderOfLevel( *pxMessage ) || HandleGoalMessage( *pxMessage );
    return Tovak_ServerEntity_Human::HandleMessage( pxMessage );
}

bool Tovak_ServerEntity_NPC::HandleGoalMessage( const Mireo_Message& xMessage )
{
    using Goal = Tovak_ServerEntity_Event_Goal;
    GenericGoalData& xGoal = m_xGenericGoalData;
    const bool bOfGroup = xMessage.GetMsgID() == TOVAK_MSG_GROUPGOALUPDATE;
    // Must be asked before xGoal is overwritten below, for xGoal is the member itself and its guid
    // is replaced by the sender's.
    const bool bKnown = xMessage.m_uFrom == xGoal.m_uGoalGuid;
    // A goal he already has changes nothing when it is sent again. A group's update is copied
    // again even so, since its contents may differ.
    if ( bKnown && !bOfGroup )
        return true;

    // One that he doesn't understand makes him hold his place.
    xGoal = { .m_uGoalGuid = xMessage.m_uFrom, .m_bValid = true };
    Goal::CopyGoalData( Goal::GetKindOfMessage( xMessage ), xMessage, xGoal );
    // A new goal that hasn't been taken up stays new through a group's later updates, but a known
    // one doesn't become new by them. A change of team is never a goal to set out for.
    m_bNewGoal = ( m_bNewGoal || !bKnown ) && xGoal.m_eKind != TovakGoalKind_ChangeTeam;
    m_bGoalCanInterrupt = xGoal.m_eMode != TovakGoalMode_WhenIdle;

    // The number is checked before it becomes a team; a bad one leaves him in the team he had.
    if ( xGoal.ChangesTeam() && MIREO_VERIFY( xGoal.m_iValue >= 0 && xGoal.m_iValue < TOVAK_NUMBER_OF_TEAMS, "Invalid team" ) )
        m_eTeam = Tovak_Team{ xGoal.m_iValue };
    // Drops the route to the old goal, which he would otherwise walk to its end first.
    if ( bOfGroup && m_bNewGoal && m_pxAISystem->IsMoving() )
        m_pxAISystem->GetMovement()->ClearRoute();
    return true;
}

// The human's part comes last, so every question asked here, such as his health or whether he is
// destroyed, is answered as things stood when the call came.
void Tovak_ServerEntity_NPC::ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer )
{
    const bool bHurt = xImpact.m_fDamage > 0.0f;
    // A hit on something he wears counts even without damage, unless the impact is marked as
    // missed.
    if ( bHurt || ( !xImpact.HasFlag( TOVAK_IMPACT_MISSED ) && xImpact.m_eAttachment != TOVAK_ATTACHMENT_NULL ) )
        NoteHit( xImpact );

    // Whoever sees him fall asks for these.
    m_pxAISystem->SetThreatDirection( -xImpact.m_xDirection.Normalised() );
    const Tovak_ServerEntity_Actor* const pxShooter = Tovak_ServerEntity_Actor::FindByGuid( xImpact.m_uAttacker );
    // Only a bullet from an enemy tells his memory where the shooter stands.
    if ( pxShooter && xImpact.HasFlag( TOVAK_IMPACT_BULLET ) && m_pxAISystem->IsEnemy( *pxShooter ) )
        m_pxAISystem->GetMemory()->NoteShot( pxShooter->GetGuid(), pxShooter->GetPosition() );
    if ( !IsDestroyed() )
    {
        Tovak_Sound::ReportAudibleSound( { .m_iLoudness = NPC_HIT_LOUDNESS,
                                           .m_uSourceGUID = m_uGuid,
                                           .m_xPosition = GetPosition(),
                                           .m_eSoundID = NPC_SID_HIT } );
    }

    const Tovak_ServerEntity_Human* const pxPlayer = FindAttackingPlayer( xImpact.m_uAttacker );
    if ( bHurt && xImpact.HasFlag( TOVAK_IMPACT_SCOPED ) && xImpact.HasFlag( TOVAK_IMPACT_BULLET ) && pxPlayer &&
         IsHostileToTeam( pxPlayer->m_eTeam ) )
    {
        ShrinkSphereOfInfluence();
        // The root counts as a reactive bone, so the maximum lifts an index below the pelvis up to
        // it.
        if ( !IsDying() && IsReactiveBone( xImpact.m_sBone ) && CanReactToHit() )
            m_iLimpBone = std::max<int>( xImpact.m_sBone, TOVAK_BONE_PELVIS );
    }

    // Here the killer is another soldier, not a player, and he speaks only if he has company.
    const Tovak_ServerEntity_BadGuy* const pxKiller =
        IsDestroyed() ? Tovak_ServerEntity_BadGuy::FindByGuid( xImpact.m_uAttacker ) : nullptr;
    if ( pxKiller && pxKiller->IsHostileToTeam( m_eTeam ) && pxKiller->IsOtherBadGuyNear() )
        Tovak_AI_Speech::Say( TOVAK_SPEECH_KILLED_ENEMY, pxKiller->GetGuid() );

    Tovak_ServerEntity_Human::ApplyDamage( xImpact, uExceptForPlayer );
}

void Tovak_ServerEntity_NPC::NoteHit( const Tovak_ImpactData& xImpact )
{
    m_bHitThisFrame = true;
    m_bOldWound = false;
    m_fTimeSinceHit = 0.0f;
    if ( xImpact.m_uAttacker != m_uGuid ) // he has not just fallen
        m_fAlarmLevel = MOST_ALARMED;
    SetLastAttacker( xImpact.m_uAttacker );
    // From here on only a player's hit matters: comrades aren't alarmed by one from anyone else.
    if ( !FindAttackingPlayer( xImpact.m_uAttacker ) )
        return;

    // Twice the damage, but at least 1, so a hit on his helmet that does no damage still alarms.
    // Damage of 5 adds 10, which fades in about 17 seconds at 0.6 a second.
    const float fAlarm = std::max( 2.0f * xImpact.m_fDamage, 1.0f );
    // If he is visited himself, the cap leaves him as alarmed as he already is.
    ForEachAwakeSoldierNear( *this, NPC_ALARM_RANGE, [&]( Tovak_ServerEntity_BadGuy& xComrade ) {
        if ( xComrade.m_eTeam == m_eTeam )
            xComrade.m_fAlarmLevel = std::min( xComrade.m_fAlarmLevel + fAlarm, MOST_ALARMED );
    } );
    if ( !IsDestroyed() && !xImpact.HasFlag( TOVAK_IMPACT_KILLING ) && !xImpact.HasFlag( TOVAK_IMPACT_QUIET ) )
        NotePlayerHit();
}

// The worse he is hurt, the nearer he stays.
void Tovak_ServerEntity_NPC::ShrinkSphereOfInfluence()
{
    // A health of 5 gives 12 + 20 * 5 = 112 metres, a health of 0.5 gives 22.
    const float fRadius = NPC_HURT_SPHERE_RADIUS + NPC_HURT_SPHERE_RADIUS_PER_HEALTH * GetHealth();
    // The sphere only ever shrinks here, so hits in a row can't widen it.
    if ( m_fSphereOfInfluenceRadius <= fRadius )
        return;

    Mireo_Vector_3 xToCentre = m_xSphereOfInfluenceCentre - GetPosition();
    const float fDistance = xToCentre.Normalise();
    // The centre is drawn towards him to at most half the new radius, so he is well inside. With a
    // radius of 22 and a centre 100 metres away, it ends 11 metres from him.
    m_xSphereOfInfluenceCentre = GetPosition() + xToCentre * std::min( fDistance, fRadius / 2 );
    m_fSphereOfInfluenceRadius = fRadius;
}

// Not when he is killed but when he falls: in the bullet's film it would lie there before the bullet has come.
void Tovak_ServerEntity_NPC::LetGoOfWeapon()
{
    // Without a death animation he hasn't begun to fall, so the weapon waits.
    if ( !IsDestroyed() || m_eDeathAnimToPlay == TOVAK_ANIM_NULL )
        return;

    // From a closed vehicle it would fall through the floor.
    const Tovak_ServerEntity_Actor* const pxVehicle = m_bInVehicle ? GetVehicle() : nullptr;
    if ( pxVehicle && ( pxVehicle->IsTank() || pxVehicle->IsTruck() || pxVehicle->IsTrain() || pxVehicle->IsCar() ||
                        pxVehicle->IsHalftrack() || pxVehicle->IsTaxiPlane() || pxVehicle->IsArmouredCar() ) )
        return;
    m_pxWeaponSystem->DropEquippedWeapon();
}

// ---- Questions ----

bool Tovak_ServerEntity_NPC::HandleImpactWhileDead( const Tovak_ImpactData& xImpact, const Mireo_Vector_3& xPoint ) const
{
    // Every condition must hold, and a distance of exactly MINIMUM_DISTANCE is still too near.
    return m_bBulletCamAllowed && IsDestroyed() && xImpact.HasFlag( TOVAK_IMPACT_KILLING ) &&
           xImpact.HasFlag( TOVAK_IMPACT_HEAD_SHOT ) && xImpact.HasFlag( TOVAK_IMPACT_SCOPED ) &&
           FindAttackingPlayer( xImpact.m_uAttacker ) &&
           ( xImpact.m_xPosition - xPoint ).Magnitude() > Tovak_BulletCamera::MINIMUM_DISTANCE;
}

Tovak_Director* Tovak_ServerEntity_NPC::GetDirector() const
{
    // A living man has a director only while wounded. A dead one has it once he lies, or while it
    // is already at work on him.
    if ( !IsDestroyed() )
        return IsWounded() ? m_pxCorpseDirector.get() : nullptr;

    // Who has begun to lift him keeps him, whatever his client half shows meanwhile, or if a load has yet to make it.
    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman();
    // Without a client half he doesn't count as lying, and only a busy director is returned.
    const bool bLies = pxClient && ( pxClient->IsPrimaryAnimFinished() || pxClient->IsRagdoll() ||
                                     Tovak_Animation_Table::IsCorpseAnim( pxClient->GetPrimaryAnim() ) );
    return bLies || m_pxCorpseDirector->IsBusy() ? m_pxCorpseDirector.get() : nullptr;
}

bool Tovak_ServerEntity_NPC::IsDirectorBusy() const
{
    // In a vehicle he is never reported busy, whatever the human's part would say.
    return !m_bInVehicle && !GetVehicle() && Tovak_ServerEntity_Human::IsDirectorBusy();
}

bool Tovak_ServerEntity_NPC::IsReactiveBone( int iBone )
{
    // Root up to just below the chest, and whatever comes after the last face bone. Chest to face
    // is left out, and so is a number that is no bone, such as -1.
    return iBone >= TOVAK_BONE_ROOT && iBone < TOVAK_NUM_HUMAN_BONES && ( iBone < TOVAK_BONE_CHEST || iBone > TOVAK_BONE_FACE_4 );
}

bool Tovak_ServerEntity_NPC::CanReactToHit() const
{
    // Whatever already governs his body, or leaves him no room to stagger, rules out a reaction.
    if ( IsLocked() || m_bInVehicle || IsCarried() || m_uCarriedCorpseGuid != MIREO_GUID_UNREGISTERED || IsWounded() ||
         m_ePosture == TOVAK_HUMAN_POSTURE_PRONE || IsDefaultVariant() )
        return false;
    // A goal that doesn't wait for idleness goes before the reaction.
    if ( ( IsFollowingGoal() && m_xGenericGoalData.m_eMode != TovakGoalMode_WhenIdle ) || m_pxAISystem->WantsNoHitReaction() )
        return false;
    return !HasVantarRifle() && !IsWeaponBusy() && std::ranges::count( s_aeItemsThatBarLimping, GetEquippedItemType() ) == 0;
}

bool Tovak_ServerEntity_NPC::HasVantarRifle() const
{
    return m_pxAISystem->GetWeaponSelection()->HasVantarRifle();
}

bool Tovak_ServerEntity_NPC::IsWeaponBusy() const
{
    const Tovak_Weapon* const pxWeapon = m_pxWeaponSystem->GetEquippedWeapon();
    // A real weapon that is loaded, has ammunition in the inventory or is being reloaded never
    // counts as busy: 0 rounds loaded and 12 carried gives false. Otherwise the answer is whether
    // firing is forbidden.
    if ( pxWeapon && pxWeapon->GetType() != TOVAK_ITEM_EMPTYHANDS &&
         ( pxWeapon->GetLoadedRounds() > 0 || pxWeapon->GetAmmoInInventory() > 0 || pxWeapon->IsReloading() ) )
        return false;
    return !m_pxAISystem->GetWeaponSelection()->IsFiringAllowed();
}
