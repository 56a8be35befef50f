/*
 * Runs a soldier led by the AI on the server: his equipment, his saved record, his messages to the
 * client and the choice of what he does next. One alive state decides which update UpdateAIState
 * calls, and within the alerted state a second one says how he fights. A hit holds him in
 * ReactToHit until his client half has done flinching; then he limps to cover or changes state
 * according to what he was doing. Place and Respawn centre his sphere of influence where he
 * stands, so they do it once he is there. A shared list holds each soldier from constructor to
 * destructor, and the questions about neighbours search it.
 */
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"

#include "Ai/Tovak_AI_Memory.h"
#include "Ai/Tovak_AI_Movement.h"
#include "Ai/Tovak_AI_Speech.h"
#include "Ai/Tovak_AI_System.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Object/Mireo_ServerEntity_ProjectileObject.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_Message_BadGuy.h"
#include "LoadAndSave/Tovak_PackedFields.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Weapons/Tovak_Attachment_Server.h"
#include "Weapons/Tovak_Weapon_System_AI.h"

namespace
{
// Version 2 brought the third kept word and version 3 the tracked guids. A further field needs a
// higher number and a test of its own in Fields, or older records would be read out of step.
constexpr uint32_t BADGUY_RECORD_VERSION = 3;
constexpr uint32_t BADGUY_RECORD_VERSION_WITH_TRACKED_GUIDS = 3;
constexpr uint32_t BADGUY_RECORD_VERSION_WITH_LAST_WORD = 2;
constexpr uint8_t BADGUY_RECORD_LIMP_MASK = 0x1F;

// Metres.
constexpr float BADGUY_SPHERE_RADIUS = 1000.0f;
// With the radius of 1000 that CentreSphereOfInfluence sets, he counts as free up to 990 metres
// from the centre.
constexpr float BADGUY_FREE_ROOM = 10.0f; // to the edge of his sphere
constexpr float BADGUY_NEAR_RANGE = 30.0f;

constexpr float BADGUY_FIGHTING_TURN_RATE = Mireo_Maths::Deg180; // radians a second
constexpr float BADGUY_IDLE_TURN_SHARE = 0.8f;

constexpr const char* s_aszBadGuyStateNames[BADGUY_NUM_AI_ALIVE_STATES] = {
    "IDLE", "SUSPICIOUS", "ALERTED", "FOLLOWING GOAL", "UNDER TEAM ORDERS", "HOSTAGE OR BEING ESCORTED"
};

constexpr Tovak_Skin_Type s_aeResistanceSkins[] = { TOVAK_SKIN_RESISTANCE1,  TOVAK_SKIN_RESISTANCE2, TOVAK_SKIN_RESISTANCE3,
                                                    TOVAK_SKIN_RESISTANCE4,  TOVAK_SKIN_RESISTANCE5, TOVAK_SKIN_1ARESISTANCE4,
                                                    TOVAK_SKIN_1ARESISTANCE5 };

// What a hit makes of an alerted soldier. Several states share a reaction, and NotAState also
// serves CheckStatesAsRead as the test for a number that is no state.
enum class HitReaction
{
    NotAState,
    CarryOn,
    FaceUnknownEnemy,
    FightKnownEnemy,
    StopLookingAround,
    FindOtherCover,
    DuckBack
};

HitReaction GetHitReaction( Tovak_BadGuyAIAlertedState eState )
{
    // There is no default on purpose of the return below: a number without a case becomes
    // NotAState. A new alerted state must be entered here, or a record that holds it falls back to
    // DECIDE and a hit in it reports an error.
    switch ( eState )
    {
    case BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE:
    case BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY:
    case BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH: return HitReaction::FaceUnknownEnemy;

    case BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY:
    case BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_IN_THE_OPEN:
    case BADGUY_AI_ALIVE_ALERTED_STATE_CHASE:
    case BADGUY_AI_ALIVE_ALERTED_STATE_THROW_GRENADE: return HitReaction::FightKnownEnemy;

    case BADGUY_AI_ALIVE_ALERTED_STATE_LOOK_AROUND: return HitReaction::StopLookingAround;
    case BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER: return HitReaction::FindOtherCover;
    case BADGUY_AI_ALIVE_ALERTED_STATE_FIRE_FROM_COVER: return HitReaction::DuckBack;

    case BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER:
    case BADGUY_AI_ALIVE_ALERTED_STATE_AVOID_PROJECTILE:
    case BADGUY_AI_ALIVE_ALERTED_STATE_ADVANCED_MANOEUVRE_FLANK:
    case BADGUY_AI_ALIVE_ALERTED_STATE_LIMP_TO_COVER:
    case BADGUY_AI_ALIVE_ALERTED_STATE_COWER: return HitReaction::CarryOn;
    }
    return HitReaction::NotAState;
}

bool IsResistanceFighterAtWork( const Tovak_ServerEntity_BadGuy& xSoldier )
{
    // Goes by his skin and not by his team; a dying, inactive or suspended one does not count.
    return std::ranges::count( s_aeResistanceSkins, xSoldier.m_eCharacterType ) > 0 && !xSoldier.IsDying() &&
           !xSoldier.IsInactive() && xSoldier.CanUpdate();
}

bool IsProjectileOf( const Tovak_AI_MemoryRecord& xRecord, uint32_t uOwner, bool bHostileOnly )
{
    const Tovak_ServerEntity_PhysicalObject* const pxObject = Tovak_ServerEntity_PhysicalObject::FindByGuid( xRecord.m_uGuid );
    // An object that is gone or is no projectile gives null here, and the return tests that before
    // it asks the object anything.
    const auto* const pxProjectile = dynamic_cast<const Mireo_ServerEntity_ProjectileObject*>( pxObject );
    return xRecord.IsValid() && pxProjectile && pxProjectile->m_uOwnerGuid == uOwner &&
           ( !bHostileOnly || pxObject->IsAlwaysHostile() );
}

bool KnowsOfPlayer( const Tovak_AI_Memory& xMemory, uint32_t uPlayer )
{
    // A record of the player himself is enough, and so is the last projectile if he owns it,
    // hostile or not.
    if ( Tovak_AI_MemoryRecord xRecord;
         xMemory.GetActorRecord( uPlayer, xRecord ) || IsProjectileOf( xMemory.GetLastProjectile(), uPlayer, false ) )
        return true;

    const Tovak_AI_MemoryRecord& xCurrent = xMemory.GetCurrentRecord();
    switch ( xCurrent.m_eKind )
    {
    case TOVAK_AI_RECORD_ATTACKER:
    case TOVAK_AI_RECORD_HEARD_SHOT:
    case TOVAK_AI_RECORD_HEARD_MOVEMENT: return xCurrent.m_uGuid == uPlayer;
    // The guid in this record is the projectile's, so the player has to be found as its owner.
    // Here it must also be of a hostile kind.
    case TOVAK_AI_RECORD_PROJECTILE: return IsProjectileOf( xCurrent, uPlayer, true );
    default: return false;
    }
}
}

// ---- Life ----

Tovak_ServerEntity_BadGuy::Tovak_ServerEntity_BadGuy( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_eCharacterType = TOVAK_SKIN_GERMAN_SOLDIER1;
    m_eTeam = TOVAK_TEAM_GERMAN;
    // The flag is set through the AI type before the pointer goes into the member. ResetEquipment
    // needs both the weapon system and the team, so it comes after them.
    auto pxWeaponSystem = std::make_unique<Tovak_Weapon_System_AI>( m_uGuid );
    pxWeaponSystem->m_bUnlimitedBullets = true;
    m_pxWeaponSystem = std::move( pxWeaponSystem );
    ResetEquipment();

    m_fElementRandomFactor = Mireo_Maths::RandomFloatInRange( 1.0f, 2.0f );
    m_iElementRandomCount = Mireo_Maths::RandomIntInRange( 3, 5 );
    CentreSphereOfInfluence();
    s_xBadGuyList.Add( this );
    EnterIdle();
}

Tovak_ServerEntity_BadGuy::~Tovak_ServerEntity_BadGuy()
{
    // Ends the hostage business while he is still whole, and then leaves the list, which would
    // otherwise keep a pointer to a dead object.
    EndHostage();
    s_xBadGuyList.Remove( this );
}

void Tovak_ServerEntity_BadGuy::Place( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection, int ePosture )
{
    if ( m_pxDynamicObject )
        m_pxDynamicObject->SetOrientationFromDirection( xDirection );
    MoveByHand( xPosition );
    // Set along with the position, so that the jump leaves no distance between the two.
    m_xLastPosition = xPosition;
    ForcePosture( ePosture );
    CentreSphereOfInfluence();
    StartTrackingWaypoint();
    EnterIdle(); // his post is here
}

// Beyond what the base class does, he loses his limp, his ragdoll, a hit still waiting for its
// reaction and the route from his former life. The result is true whatever the base class returns.
bool Tovak_ServerEntity_BadGuy::Respawn( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection, int ePosture )
{
    Tovak_ServerEntity_NPC::Respawn( xPosition, xDirection, ePosture );
    CentreSphereOfInfluence();
    m_iLimpBone = NO_LIMP;
    m_bRagdoll = m_bHitThisFrame = false;
    m_pxAISystem->GetMovement()->ClearRoute();
    return true;
}

void Tovak_ServerEntity_BadGuy::CentreSphereOfInfluence()
{
    m_xSphereOfInfluenceCentre = GetPosition();
    m_fSphereOfInfluenceRadius = BADGUY_SPHERE_RADIUS;
}

void Tovak_ServerEntity_BadGuy::ResetEquipment()
{
    // By team: the MP40 for a German, the MACHGUN for a Russian, empty hands for anybody else.
    Equip( m_eTeam == TOVAK_TEAM_GERMAN    ? TOVAK_ITEM_MP40
           : m_eTeam == TOVAK_TEAM_RUSSIAN ? TOVAK_ITEM_MACHGUN
                                           : TOVAK_ITEM_NULL );
}

void Tovak_ServerEntity_BadGuy::Equip( Tovak_Item_Type eGun )
{
    m_pxWeaponSystem->Reset();
    m_pxWeaponSystem->AddItems( TOVAK_ITEM_EMPTYHANDS, 1 );
    if ( eGun != TOVAK_ITEM_NULL )
    {
        const Tovak_Item_Type eAmmo = Tovak_Inventory::GetAmmoType( eGun );
        m_pxWeaponSystem->AddItems( eGun, 1, TOVAK_PLACEMENT_NONE, TOVAK_FULL_MAGAZINE );
        // The gun comes with a full magazine, and one more goes into his pockets. An item that is
        // its own ammunition has been added already and gets no second helping.
        if ( eAmmo != eGun )
            m_pxWeaponSystem->AddItems( eAmmo, static_cast<uint32_t>( Tovak_Inventory::GetAmmoMagazineSize( eAmmo ) ) );
    }

    // Ready in his hands: while his AI sleeps, nobody would take it there.
    m_pxWeaponSystem->SelectItem( eGun != TOVAK_ITEM_NULL ? eGun : TOVAK_ITEM_EMPTYHANDS, true );
    if ( Tovak_Weapon* const pxWeapon = m_pxWeaponSystem->GetEquippedWeapon() )
        pxWeapon->ResetState();
}

void Tovak_ServerEntity_BadGuy::Fields( Mireo_RecordCursor& xRecord )
{
    // The same calls read and write, so their order is the format. A record of version 0 or above
    // 3 is refused before any field is touched.
    const uint32_t uVersion = xRecord.Version( BADGUY_RECORD_VERSION );
    if ( xRecord.HasFailed() ||
         !MIREO_VERIFY( uVersion <= BADGUY_RECORD_VERSION, "Incompatible version for tovak actor chunk" ) ||
         !MIREO_VERIFY( uVersion > 0, "Unknown version number" ) )
        return xRecord.Fail();

    xRecord.Field( m_fElementRandomFactor, m_iElementStep, m_iElementRandomCount, m_iElementBurstsDone, m_uLastAttackerGuid,
                   m_fOrderTolerance, m_uCaptorGuid );
    // These two lie in the midst of the record and not at its end: one of version 1 or 2 goes
    // straight from the captor to the states, and the guids keep the values they had.
    if ( uVersion >= BADGUY_RECORD_VERSION_WITH_TRACKED_GUIDS )
        xRecord.Field( m_uTrackedGuidA, m_uTrackedGuidB );
    xRecord.Field( m_eAIAliveState, m_eAIAliveAlertedState, m_eAIAliveSuspiciousState, m_iLookAroundCounter, m_aiKeptWord[0],
                   m_aiKeptWord[1] );
    if ( uVersion >= BADGUY_RECORD_VERSION_WITH_LAST_WORD )
        xRecord.Field( m_aiKeptWord[2] );
    FlagFields( xRecord );

    // Orders are in the record only for a soldier under them. When reading, the answer depends on
    // the alive state read above, so that field has to come first.
    if ( IsUnderTeamOrders() )
        xRecord.Field( m_xTeamOrders );
    if ( xRecord.IsReading() )
        CheckStatesAsRead();
    Tovak_ServerEntity_NPC::Fields( xRecord );
}

void Tovak_ServerEntity_BadGuy::FlagFields( Mireo_RecordCursor& xRecord )
{
    // Eight flags fill the byte, and each one's place in the list is its bit. To reorder them, or
    // drop a kept one, would change the meaning of saved records.
    Tovak_PackedFlags<uint8_t>( xRecord, { &m_bOrderReached, &m_bOrderTargetBlocked, &m_bOrderFollowTarget, &m_abKeptFlag[0],
                                           &m_bLocked, &m_abKeptFlag[1], &m_bPlayerNoticed, &m_abKeptFlag[2] } );

    MIREO_ASSERT( m_iLimpBone >= 0 && m_iLimpBone <= BADGUY_RECORD_LIMP_MASK, "Unexpected Bone ID" );
    xRecord.FieldAs<uint8_t>( m_iLimpBone );
    // Only the low five bits count, and a value above NO_LIMP becomes NO_LIMP. A byte of 0x25, for
    // example, is first cut down to 5.
    m_iLimpBone = std::min( m_iLimpBone & BADGUY_RECORD_LIMP_MASK, NO_LIMP );
    xRecord.Skip( 2 );
}

void Tovak_ServerEntity_BadGuy::CheckStatesAsRead()
{
    // The alive state serves as an index into the names and picks the update, so a number out of
    // range becomes IDLE here. An unknown alerted state becomes DECIDE.
    if ( !MIREO_VERIFY( m_eAIAliveState >= 0 && m_eAIAliveState < BADGUY_NUM_AI_ALIVE_STATES, "Invalid BadGuy AI State" ) )
        m_eAIAliveState = BADGUY_AI_ALIVE_STATE_IDLE;
    if ( GetHitReaction( m_eAIAliveAlertedState ) == HitReaction::NotAState )
        m_eAIAliveAlertedState = BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE;
}

void Tovak_ServerEntity_BadGuy::SendCreateMessage()
{
    SendMessage( Mireo_Network::CreateMessage( TOVAK_MSG_CLIENTCREATE, Tovak_Message_BadGuy::Pack( *this ), m_usClassification ),
                 MIREO_DEST_CLIENT_ENTITY );
    m_pxAttachment->MarkChanged(); // what was sent before found nobody
}

// ---- Frame ----

void Tovak_ServerEntity_BadGuy::Process()
{
    if ( !CanUpdate() )
        return;

    Tovak_ServerEntity_NPC::Process();
    if ( IsHeldStill() )
        return;

    // While he is inactive, his weapon keeps the target it had.
    if ( !IsInactive() )
        SetWeaponTarget( m_pxAISystem->GetTargetGuid() );
    // The time stands still while he is held, and stops growing once it has reached LargeFloat.
    if ( m_fTimeInState < Mireo_Maths::LargeFloat )
        m_fTimeInState += Mireo_Timers::GetGameFrameTime();
}

void Tovak_ServerEntity_BadGuy::Update()
{
    SendClientUpdate(
        Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, Tovak_Message_BadGuy::Pack( *this ), m_usClassification ) );
    m_pxAttachment->UpdateWeaponAttachments( *this, false, true );
}

void Tovak_ServerEntity_BadGuy::CheckPlayerNoticed()
{
    // Sticks: this method sets the flag and does not take it back. Any aggression above 0 counts
    // as having noticed, without a look at his memory.
    m_bPlayerNoticed |= m_iAggression > 0;
    const Tovak_AI_Memory& xMemory = *m_pxAISystem->GetMemory();
    const uint32_t uCurrent = xMemory.GetCurrentRecord().m_uGuid; // nobody's, once he has answered it
    // A record about the target he already has needs no search. The first test matters when
    // neither record names anybody, for the two empty guids would pass as a match.
    if ( m_bPlayerNoticed || ( uCurrent != MIREO_GUID_UNREGISTERED && uCurrent == m_pxAISystem->GetTargetRecord().m_uGuid ) )
        return;

    m_bPlayerNoticed = Tovak_ServerEntity_Player::s_xPlayerList.FindIf(
        [&]( const Tovak_ServerEntity_Player& xPlayer ) { return KnowsOfPlayer( xMemory, xPlayer.GetGuid() ); } );
}

void Tovak_ServerEntity_BadGuy::UpdateAIState()
{
    // Comes first because the number is used as an index into the names just below.
    if ( !MIREO_VERIFY( m_eAIAliveState >= 0 && m_eAIAliveState < BADGUY_NUM_AI_ALIVE_STATES, "Invalid BadGuy AI State" ) )
        return;
    if ( Tovak_AI_System::s_bShowNames )
        m_pxAISystem->SetDebugName( s_aszBadGuyStateNames[m_eAIAliveState] );

    switch ( m_eAIAliveState )
    {
    case BADGUY_AI_ALIVE_STATE_SUSPICIOUS: return UpdateSuspicious();
    case BADGUY_AI_ALIVE_STATE_ALERTED: return UpdateAlerted();
    case BADGUY_AI_ALIVE_STATE_FOLLOWING_GOAL: return UpdateFollowingGoal();
    case BADGUY_AI_ALIVE_STATE_UNDER_TEAM_ORDERS: return UpdateTeamOrders();
    case BADGUY_AI_ALIVE_STATE_HOSTAGE: return UpdateHostage();
    // IDLE ends up here, having no case of its own.
    default: return m_pxAISystem->UpdateIdle();
    }
}

// ---- Events ----

// In every frame from the hit until he has done flinching.
void Tovak_ServerEntity_BadGuy::ReactToHit()
{
    m_pxAISystem->SetDebugName( "INJURED" );
    StopBody();
    // Cleared anew in each frame of the flinch, like the cover flags, so that nothing asked for in
    // between moves him.
    m_eRequestedAnim = TOVAK_ANIM_NULL;
    m_abBehaviourFlag[TOVAK_BEHAVIOUR_COVER_LEFT] = m_abBehaviourFlag[TOVAK_BEHAVIOUR_COVER_RIGHT] = false;

    const Tovak_ServerEntity_Human* const pxAttacker = Tovak_ServerEntity_Human::FindByGuid( m_uLastAttackerGuid );
    // He complains only of another human whose team he isn't hostile to, and not about an old
    // wound.
    if ( pxAttacker && pxAttacker != this && !IsHostileToTeam( pxAttacker->m_eTeam ) && !m_bOldWound )
        Tovak_AI_Speech::Say( TOVAK_SPEECH_HIT_BY_FRIEND, m_uGuid );
    // In the frame of the hit itself he waits, even if the client half shows no flinch yet.
    if ( m_fTimeSinceHit <= 0.0f )
        return;

    const Tovak_ClientEntity_Human* const pxClient = GetClientHuman(); // null in the first frames after a load
    // Without a client human there is nothing to wait for, and the reaction follows at once.
    if ( pxClient && pxClient->IsFlinching() )
        return;

    // In spite of its name the flag stays up through the whole flinch; this is where the hit is
    // over.
    m_bHitThisFrame = false;
    // An old wound makes him flinch but leaves his state as it was.
    if ( std::exchange( m_bOldWound, false ) )
        return;
    if ( IsLimping() )
        StartLimping();
    else
        ChangeStateForHit();
}

void Tovak_ServerEntity_BadGuy::StartLimping()
{
    // If he is in cover after all, he has to give it up properly before he limps away.
    if ( !MIREO_VERIFY( m_eAIAliveAlertedState != BADGUY_AI_ALIVE_ALERTED_STATE_IN_COVER,
                        "Shouldn't start limping from cover stance" ) )
        SetInCover( false );

    // Limping doesn't ask what he was doing: orders and goals that ChangeStateForHit would respect
    // give way too. He must be alerted first, since LIMP_TO_COVER is one of the alerted states.
    StopAndBecomeAlerted();
    if ( MIREO_VERIFY( m_eAIAliveState == BADGUY_AI_ALIVE_STATE_ALERTED, "Incorrect state" ) )
    {
        EnterAlertedState( BADGUY_AI_ALIVE_ALERTED_STATE_LIMP_TO_COVER );
        m_bPuppetFlagLatched = true;
    }
}

void Tovak_ServerEntity_BadGuy::ChangeStateForHit()
{
    switch ( m_eAIAliveState )
    {
    case BADGUY_AI_ALIVE_STATE_IDLE:
        // A forced move goes on in spite of the hit; anything else ends here.
        if ( !m_pxAISystem->IsMoving() || m_pxAISystem->GetMovement()->GetMode() != TOVAK_MOVE_FORCED )
            StopAndBecomeAlerted();
        return;
    case BADGUY_AI_ALIVE_STATE_SUSPICIOUS: return StopAndBecomeAlerted();
    case BADGUY_AI_ALIVE_STATE_ALERTED: return ChangeAlertedStateForHit();
    case BADGUY_AI_ALIVE_STATE_FOLLOWING_GOAL:
        // A goal meant for idle times gives way to the fight, unless he has hurt himself. Other
        // goals go on.
        if ( m_xGenericGoalData.m_eMode == TovakGoalMode_WhenIdle && m_uLastAttackerGuid != m_uGuid )
            StopAndBecomeAlerted();
        return;
    case BADGUY_AI_ALIVE_STATE_UNDER_TEAM_ORDERS: return;
    case BADGUY_AI_ALIVE_STATE_HOSTAGE:
        // Only a blow from his captor sets him free, and not while he is being escorted.
        if ( m_abAIFlag[TOVAK_AIFLAG_ESCORT] || m_uLastAttackerGuid != m_uCaptorGuid )
            return;
        EndHostage();
        EnterAlerted();
        // The default variant stays with what EnterAlerted chose; others run for cover at once.
        if ( !IsDefaultVariant() )
            EnterAlertedState( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER );
        return;
    default: MIREO_FAIL( "AI ERROR: Been Damaged in an unknown alive state?!" );
    }
}

void Tovak_ServerEntity_BadGuy::ChangeAlertedStateForHit()
{
    // The old route is cleared where he turns to face an enemy, or he would walk on along it.
    switch ( GetHitReaction( m_eAIAliveAlertedState ) )
    {
    case HitReaction::CarryOn: return;
    case HitReaction::FaceUnknownEnemy:
        m_pxAISystem->GetMovement()->ClearRoute();
        return EnterAlertedState( BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY );
    case HitReaction::FightKnownEnemy:
        m_pxAISystem->GetMovement()->ClearRoute();
        return EnterAlertedState( BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY );
    case HitReaction::StopLookingAround:
        m_iLookAroundCounter = 0;
        return EnterAlertedState( BADGUY_AI_ALIVE_ALERTED_STATE_UNKNOWN_ENEMY );
    case HitReaction::FindOtherCover:
        // IN_COVER is the one reaction that takes back the cover stance before he looks for
        // another place.
        SetInCover( false );
        return EnterAlertedState( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER );
    case HitReaction::DuckBack: return EnterAlertedState( BADGUY_AI_ALIVE_ALERTED_STATE_HEAD_FOR_COVER );
    case HitReaction::NotAState: MIREO_FAIL( "AI ERROR: Been Damaged in an unknown alerted alive state?!" );
    }
}

void Tovak_ServerEntity_BadGuy::StopAndBecomeAlerted()
{
    m_pxAISystem->GetMovement()->ClearRoute();
    EnterAlerted();
}

// ---- Questions ----

float Tovak_ServerEntity_BadGuy::GetMaxTurnRate() const
{
    // Half a turn a second for one who is busy and not prone. The alerted state is looked at
    // whatever the alive state is.
    if ( m_eAIAliveAlertedState != BADGUY_AI_ALIVE_ALERTED_STATE_DECIDE &&
         m_eAIAliveAlertedState != BADGUY_AI_ALIVE_ALERTED_STATE_SEARCH && m_ePosture != TOVAK_HUMAN_POSTURE_PRONE )
        return BADGUY_FIGHTING_TURN_RATE;
    // At ease and standing he turns at 0.8 of the usual rate: 80 degrees where another would do
    // 100.
    const bool bAtEase = IsIdle() && m_ePosture == TOVAK_HUMAN_POSTURE_STAND;
    return Tovak_ServerEntity_NPC::GetMaxTurnRate() * ( bAtEase ? BADGUY_IDLE_TURN_SHARE : 1.0f );
}

bool Tovak_ServerEntity_BadGuy::ShouldFollowGoal() const
{
    if ( !m_xGenericGoalData.m_bValid )
        return false;

    // The more he has to do, the more a goal must bring: any will do for an idle man, one in a
    // fight leaves it only for a goal that isn't kept for idle times, one who has a goal or orders
    // wants a new goal, and a hostage follows none.
    switch ( m_eAIAliveState )
    {
    case BADGUY_AI_ALIVE_STATE_IDLE: return true;
    case BADGUY_AI_ALIVE_STATE_SUSPICIOUS:
    case BADGUY_AI_ALIVE_STATE_ALERTED: return m_xGenericGoalData.m_eMode != TovakGoalMode_WhenIdle;
    case BADGUY_AI_ALIVE_STATE_FOLLOWING_GOAL:
    case BADGUY_AI_ALIVE_STATE_UNDER_TEAM_ORDERS: return m_bNewGoal;
    case BADGUY_AI_ALIVE_STATE_HOSTAGE: return false;
    default: MIREO_FAIL( "Unrecognised AI state" ); return false;
    }
}

bool Tovak_ServerEntity_BadGuy::IsInManoeuvre() const
{
    // Either he is flanking, or he is on his way to investigate; the mode of his movement counts
    // only while he moves.
    return m_eAIAliveAlertedState == BADGUY_AI_ALIVE_ALERTED_STATE_ADVANCED_MANOEUVRE_FLANK ||
           ( m_pxAISystem->IsMoving() && m_pxAISystem->GetMovement()->GetMode() == TOVAK_MOVE_INVESTIGATE );
}

bool Tovak_ServerEntity_BadGuy::IsFreeInArea() const
{
    // Everything that ties him down rules him out, and so does standing less than 10 metres from
    // the edge of his sphere.
    return !IsDying() && !m_bLocked && m_iAITuneA != 0 && !IsInManoeuvre() && !IsUnavailable() &&
           GetRoomInSphereOfInfluence() >= BADGUY_FREE_ROOM;
}

bool Tovak_ServerEntity_BadGuy::IsOtherBadGuyNear() const
{
    // He has to be such a fighter himself, or the list isn't searched at all. He is in that list
    // too, at distance 0, hence the test against this. The distance is compared as a square: 30
    // metres make 900.
    return IsResistanceFighterAtWork( *this ) && s_xBadGuyList.FindIf( [this]( const Tovak_ServerEntity_BadGuy& xOther ) {
        return &xOther != this &&
               xOther.GetPosition().IsWithinDistanceSquared( GetPosition(), BADGUY_NEAR_RANGE * BADGUY_NEAR_RANGE ) &&
               IsResistanceFighterAtWork( xOther );
    } );
}
