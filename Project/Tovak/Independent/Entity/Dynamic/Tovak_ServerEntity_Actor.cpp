/*
 * Runs the server side of an actor from frame to frame and changes the tuning of his AI during a
 * level. Process measures his velocity from two positions, counts his time since death and then
 * hands over to the physical object. HandleMessage takes modifier messages from the local machine
 * alone and spreads them over tuning, sphere, health and items; other messages go to the base. A
 * shared list, kept by constructor and destructor, finds actors by guid. Weapon system and AI come
 * from virtual getters that may return null, so they are tested before use.
 */
#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"

#include "Ai/Tovak_AI_Memory.h"
#include "Ai/Tovak_AI_System.h"
#include "Ai/Tovak_AI_WeaponSelection.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Entity/Tovak_Message_Actor.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
constexpr float ACTOR_DEAD_TIME_EXTRA = 0.0001f; // seconds a frame: a dead time of 0 means that he has only just died
constexpr float ACTOR_SHORTEST_FRAME = 0.00001f; // seconds
constexpr float ACTOR_MAX_SPEED = 63.0f;         // metres a second; faster is a jump to another place

// Metres above the feet.
constexpr float ACTOR_TARGET_HEIGHT = 1.5f;
constexpr float ACTOR_HUMAN_HEAD_HEIGHT = 1.7f;
constexpr float ACTOR_OTHER_HEAD_HEIGHT = 1.6f;

constexpr float s_afMissedShotScale[TOVAK_NUM_MISSED_SHOT_RANGES] = { 0.4f, 0.33f, 0.9f, 1.1f };
constexpr int s_aiMissedShotMetres[TOVAK_NUM_MISSED_SHOT_RANGES] = { 5, 10, 20, 30 };
constexpr int s_aiRunSpeedPercentByDifficulty[] = { 80, 110, 120, 120 };

constexpr float ACTOR_MAX_SET_SPHERE_RADIUS = 1000.0f;
constexpr float ACTOR_MAX_DELAY_SCALE = 10.0f;
constexpr int ACTOR_MAX_SKILL = 100;
constexpr float ACTOR_TUNING_LIMIT = 1e6f; // of any sum, so that none overflows
constexpr int ACTOR_MAX_ITEM_CHANGE = UINT16_MAX;

constexpr Mireo_Vector_3 ACTOR_NO_VELOCITY = {};

// Drops the fraction of the change, adds it and limits the sum before the cast, since a float
// beyond the range of int can't be converted. 100 with 12.9 gives 112, and with -12.9 it gives 88.
int AddToTuning( int iValue, float fChange )
{
    return static_cast<int>(
        std::clamp( static_cast<float>( iValue ) + std::trunc( fChange ), -ACTOR_TUNING_LIMIT, ACTOR_TUNING_LIMIT ) );
}

void ApplyTuningSwitch( bool& bFlag, Tovak_Message_ModifyAI::Switch eSwitch )
{
    if ( eSwitch == Tovak_Message_ModifyAI::SWITCH_ON || eSwitch == Tovak_Message_ModifyAI::SWITCH_OFF )
        bFlag = eSwitch == Tovak_Message_ModifyAI::SWITCH_ON;
}
}

// ---- Life ----

void Tovak_VisionSettings::SetAngles( float fNarrowDegrees, float fWideDegrees )
{
    fNarrowAngle = fNarrowDegrees;
    fWideAngle = fWideDegrees;
    fCosNarrowAngle = std::cos( Mireo_Maths::DegToRad( fNarrowDegrees ) );
    fCosWideAngle = std::cos( Mireo_Maths::DegToRad( fWideDegrees ) );
}

Tovak_ServerEntity_Actor::Tovak_ServerEntity_Actor()
{
    s_xGameActorList.Add( this );
}

// Pure virtual in the header, yet the body is needed because the destructors of derived classes
// call it. Leaving the list here keeps FindByGuid from returning an actor that is gone.
Tovak_ServerEntity_Actor::~Tovak_ServerEntity_Actor()
{
    s_xGameActorList.Remove( this );
}

void Tovak_ServerEntity_Actor::ClearPatrolPoints()
{
    m_axPatrolPoints.clear();
    // The old index would point past the end of the emptied list.
    m_iCurrentPatrolPoint = 0;
}

void Tovak_ServerEntity_Actor::WidenSphereToPatrolPoints()
{
    constexpr float MARGIN = 1.0f; // metres
    for ( const Tovak_PatrolPoint& xPoint : m_axPatrolPoints )
    {
        if ( !IsInSphereOfInfluence( xPoint.xPosition ) )
            m_fSphereOfInfluenceRadius = ( xPoint.xPosition - m_xSphereOfInfluenceCentre ).Magnitude() + MARGIN;
    }
}

void Tovak_ServerEntity_Actor::SetAccuracyType( int eType )
{
    m_eAccuracyType = MIREO_VERIFY( eType >= 0 && eType < TOVAK_NUM_ACCURACY_TYPES, "Invalid accuracy type" ) ? eType : 0;
}

void Tovak_ServerEntity_Actor::SetMissedShotPercent( Tovak_MissedShotRange eRange, int iPercent )
{
    // Percent and value must agree, so both are set here: 50 percent at 20 metres gives 50 * 0.9 =
    // 45.
    m_aiMissedShotPercent[eRange] = iPercent;
    m_afMissedShotValue[eRange] = static_cast<float>( iPercent ) * s_afMissedShotScale[eRange];
}

// ---- Frame ----

// While the player follows his bullet he could do nothing about them. Whom it has hit falls.
bool Tovak_ServerEntity_Actor::IsHeldStill() const
{
    return !CanUpdate() || ( Tovak_BulletCamera::IsRunning() && !IsPlayer() && !IsDestroyed() && !IsWounded() );
}

void Tovak_ServerEntity_Actor::Process()
{
    if ( !CanUpdate() )
        return;

    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    if ( !IsInactive() )
    {
        UpdateDeadTime( fSeconds );
        // Divided by the length of the frame in which he moved, not of the present one: 0.1 metres
        // in 0.02 seconds are 5 metres a second. A frame of almost no length gives no velocity
        // instead of a huge quotient.
        m_xVelocity =
            m_fMovedSeconds > ACTOR_SHORTEST_FRAME ? ( GetPosition() - m_xLastPosition ) / m_fMovedSeconds : ACTOR_NO_VELOCITY;
        if ( m_xVelocity.MagnitudeSquared() > ACTOR_MAX_SPEED * ACTOR_MAX_SPEED )
            m_xVelocity = ACTOR_NO_VELOCITY;
    }
    else if ( IsDestroyed() && Mireo_Network::IsExternalNetworkActive() )
    {
        m_fDeadTime += fSeconds;
    }

    // Stored for inactive actors too, so that the first active frame doesn't measure the whole way
    // since he was last active.
    m_xLastPosition = GetPosition();
    m_fMovedSeconds = fSeconds; // the dynamics move him after this
    Tovak_ServerEntity_PhysicalObject::Process();
}

void Tovak_ServerEntity_Actor::UpdateDeadTime( float fSeconds )
{
    // True just in the first frame after his death: the next line makes the dead time positive
    // even if the frame had no length. While he lives it is set back to 0, so a later death clears
    // the memory again.
    if ( IsDestroyed() && m_fDeadTime == 0.0f && GetAISystem() )
        GetAISystem()->GetMemory()->Clear();
    m_fDeadTime = IsDestroyed() ? m_fDeadTime + fSeconds + ACTOR_DEAD_TIME_EXTRA : 0.0f;
}

// ---- Events ----

bool Tovak_ServerEntity_Actor::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != TOVAK_MSG_MODIFY_AI )
        return Tovak_ServerEntity_PhysicalObject::HandleMessage( pxMessage );

    Tovak_Message_ModifyAI xChange;
    // The sender is checked before the record is read. A refused or damaged order changes nothing
    // and still counts as handled, so the base never sees it.
    if ( IsOrderOfLevel( *pxMessage ) && MIREO_VERIFY( pxMessage->Read( xChange ), "Damaged AI modifier record" ) )
        ApplyAIModifiers( xChange );
    return true;
}

bool Tovak_ServerEntity_Actor::IsOrderOfLevel( const Mireo_Message& xMessage )
{
    return MIREO_VERIFY( xMessage.m_iSourceMachine == MIREO_LOCAL_MACHINE, "A client may not give orders to an actor" );
}

// The delay scale is replaced by each message, and so is the sphere if the message asks for it;
// the other numbers are added, so the same message sent twice counts twice.
void Tovak_ServerEntity_Actor::ApplyAIModifiers( const Tovak_Message_ModifyAI& xChange )
{
    m_iAggression = AddToTuning( m_iAggression, xChange.m_fAggression );
    ChangeSphereOfInfluence( xChange );
    SetAccuracyType( AddToTuning( m_eAccuracyType, static_cast<float>( xChange.m_iAccuracyType ) ) );

    m_iRunSpeed = AddToTuning( m_iRunSpeed, xChange.m_fRunSpeed );
    if ( !MIREO_VERIFY( m_iRunSpeed >= 0, "Invalid run speed" ) )
        m_iRunSpeed = 0;
    m_iViewRange = AddToTuning( m_iViewRange, xChange.m_fViewRange );
    if ( !MIREO_VERIFY( m_iViewRange >= 0, "Invalid view range multiplier" ) )
        m_iViewRange = 0;
    m_iHearingRange = AddToTuning( m_iHearingRange, xChange.m_fHearingRange );
    if ( !MIREO_VERIFY( m_iHearingRange >= 0, "Invalid hearing range multiplier" ) )
        m_iHearingRange = 0;

    for ( int iRange = 0; iRange < TOVAK_NUM_MISSED_SHOT_RANGES; ++iRange )
    {
        const int iPercent = AddToTuning( m_aiMissedShotPercent[iRange], xChange.m_afMissedShotPercent[iRange] );
        MIREO_ASSERT( iPercent >= 0, "Invalid percentage of missed shots at %dm", s_aiMissedShotMetres[iRange] );
        // Goes through the setter so that the scaled value follows; 40 with a change of -60 counts
        // as 0.
        SetMissedShotPercent( static_cast<Tovak_MissedShotRange>( iRange ), std::max( iPercent, 0 ) );
    }

    ApplyTuningSwitch( m_abAIFlag[TOVAK_AIFLAG_NO_CHASE], xChange.m_eNoChase );
    ApplyTuningSwitch( m_abAIFlag[TOVAK_AIFLAG_EVENT_SWITCH], xChange.m_eEventSwitch );
    m_iAITuneC = std::clamp( AddToTuning( m_iAITuneC, xChange.m_fSkill ), 0, ACTOR_MAX_SKILL );
    if ( !IsDestroyed() )
        ApplyDamage( -std::min( xChange.m_fHealth, ACTOR_TUNING_LIMIT ) );
    m_fDelayScale = std::clamp( xChange.m_fDelayScale, 0.0f, ACTOR_MAX_DELAY_SCALE );
    ChangeItems( xChange );
}

void Tovak_ServerEntity_Actor::ChangeSphereOfInfluence( const Tovak_Message_ModifyAI& xChange )
{
    // With the flag the message gives a whole new sphere. Without it the centre stays and the
    // radius is a change: 100 with -150 ends at 0, not at -50.
    if ( xChange.m_bSetSphere )
    {
        m_fSphereOfInfluenceRadius = std::clamp( xChange.m_fSphereRadius, 0.0f, ACTOR_MAX_SET_SPHERE_RADIUS );
        m_xSphereOfInfluenceCentre = xChange.m_xSphereCentre;
        return;
    }

    const float fRadius = m_fSphereOfInfluenceRadius + xChange.m_fSphereRadius;
    MIREO_ASSERT( fRadius >= 0.0f, "Sphere Of Influence reduced below zero" );
    m_fSphereOfInfluenceRadius = std::clamp( fRadius, 0.0f, ACTOR_TUNING_LIMIT );
}

void Tovak_ServerEntity_Actor::ChangeItems( const Tovak_Message_ModifyAI& xChange )
{
    Tovak_Weapon_System* const pxWeapons = GetWeaponSystem();
    Tovak_AI_WeaponSelection* const pxSelection = GetAISystem() ? GetAISystem()->GetWeaponSelection() : nullptr;
    for ( int iType = TOVAK_ITEM_NULL + 1; pxWeapons && iType < std::ssize( xChange.m_aiItems ); ++iType )
    {
        const Tovak_Item_Type eType{ iType };
        // He can't lose more than he has: with 3 of a type, a change of -5 becomes -3. For a type
        // that he lacks, a loss becomes 0 and is passed over.
        const int iChange = std::clamp( xChange.m_aiItems[iType], -pxWeapons->GetNumber( eType ), ACTOR_MAX_ITEM_CHANGE );
        if ( iChange > 0 )
            pxWeapons->AddItems( eType, static_cast<uint32_t>( iChange ) );
        else if ( iChange < 0 )
            pxWeapons->RemoveItems( eType, static_cast<uint32_t>( -iChange ), TOVAK_ITEM_ACTION_REMOVE );

        if ( iChange != 0 && pxSelection )
            pxSelection->ChooseWeapon();
    }
}

void Tovak_ServerEntity_Actor::SendActorUpdate() const
{
    SendMessage( Mireo_Network::AllocateMessage( TOVAK_MSG_STOP_FIRING ),
                 IsPlayer() ? MIREO_DEST_OTHER_CLIENTS : MIREO_DEST_CLIENT_ENTITY );
}

void Tovak_ServerEntity_Actor::SetWeaponTarget( uint32_t uGuid )
{
    Tovak_Weapon_System* const pxSystem = GetWeaponSystem();
    if ( MIREO_VERIFY( pxSystem, "No weapon system, can't set target" ) )
        pxSystem->SetTarget( uGuid );
}

void Tovak_ServerEntity_Actor::ApplyToDynamicObject( const Mireo_Vector_3& xVelocity )
{
    if ( MIREO_VERIFY( m_pxDynamicObject, "No m_pxDynamicObject" ) )
        m_pxDynamicObject->SetDriveVelocity( xVelocity );
}

bool Tovak_ServerEntity_Actor::SetLockingGuid( uint32_t uGuid )
{
    // Once he is locked even the present holder gets false; he must be freed before another guid
    // can be set.
    if ( uGuid != MIREO_GUID_UNREGISTERED && IsLocked() )
        return false;
    m_uLockingGuid = uGuid;
    return true;
}

// ---- Questions ----

uint32_t Tovak_ServerEntity_Actor::GetTargetGuid() const
{
    return GetWeaponSystem() ? GetWeaponSystem()->GetTarget() : MIREO_GUID_UNREGISTERED;
}

const Mireo_Vector_3& Tovak_ServerEntity_Actor::GetDynamicVelocity() const
{
    // The result is a reference, so the fallback must be a constant that outlives the call and not
    // a temporary.
    return m_pxDynamicObject ? m_pxDynamicObject->GetVelocity() : ACTOR_NO_VELOCITY;
}

const Mireo_Vector_3& Tovak_ServerEntity_Actor::GetDynamicsVelocity() const
{
    return m_pxDynamicObject ? m_pxDynamicObject->GetDriveVelocity() : ACTOR_NO_VELOCITY;
}

Mireo_Vector_3 Tovak_ServerEntity_Actor::GetTargetPosition() const
{
    // Height is subtracted from y, which points down: with his feet at y = 10 the point lies at
    // 8.5.
    return GetPointAbove( ACTOR_TARGET_HEIGHT );
}

Mireo_Vector_3 Tovak_ServerEntity_Actor::GetHeadPosition() const
{
    // Only that of a human knows a head.
    const Tovak_ClientEntity_PhysicalObject* const pxClient = Tovak_ClientEntity_PhysicalObject::FindByGuid( m_uGuid );
    if ( pxClient && pxClient->IsHuman() )
        return pxClient->GetHeadPoint();
    return GetPointAbove( IsHuman() ? ACTOR_HUMAN_HEAD_HEIGHT : ACTOR_OTHER_HEAD_HEIGHT );
}

bool Tovak_ServerEntity_Actor::GetMuzzlePointFromClient( Mireo_Vector_3& xPosition ) const
{
    const Tovak_ClientEntity_PhysicalObject* const pxClient = Tovak_ClientEntity_PhysicalObject::FindByGuid( m_uGuid );
    // Without a client half on this machine the result is false and xPosition stays untouched.
    return pxClient && pxClient->GetMuzzlePoint( xPosition, nullptr, 0 );
}

int Tovak_ServerEntity_Actor::GetNavigationNode() const
{
    MIREO_FAIL( "Not expecting Actors to call this function" );
    return -1;
}

int Tovak_ServerEntity_Actor::GetRunSpeedForDifficulty() const
{
    const int iDifficulty = Tovak_AI_System::GetDifficulty();
    const bool bKnown = iDifficulty >= 0 && iDifficulty < std::ssize( s_aiRunSpeedPercentByDifficulty );
    // Multiplies before it divides, as whole numbers would lose the percentage otherwise: 95 at
    // difficulty 1 gives 95 * 110 / 100 = 104. A difficulty outside the table leaves the speed as
    // it is.
    return bKnown ? m_iRunSpeed * s_aiRunSpeedPercentByDifficulty[iDifficulty] / 100 : m_iRunSpeed;
}

bool Tovak_ServerEntity_Actor::IsInSphereOfInfluence( const Mireo_Vector_3& xPoint ) const
{
    return xPoint.IsWithinDistanceSquared( m_xSphereOfInfluenceCentre, m_fSphereOfInfluenceRadius * m_fSphereOfInfluenceRadius );
}

float Tovak_ServerEntity_Actor::GetRoomInSphereOfInfluence() const
{
    return m_fSphereOfInfluenceRadius - ( GetPosition() - m_xSphereOfInfluenceCentre ).Magnitude();
}
