#include "Entity/Dynamic/Tovak_ServerEntity_ProximityTNT.h"

#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityClass.h"
#include "Sound/Tovak_Sound.h"

// Seconds.
static constexpr float PROXIMITY_LIFE = 300.0f;
static constexpr float PROXIMITY_LONGEST_FLIGHT = 10.0f;
static constexpr float PROXIMITY_ARMING_TIME = 2.0f;
static constexpr float PROXIMITY_WARNING_TIME = 1.5f;

static constexpr float PROXIMITY_RANGE = 3.0f;       // metres
static constexpr float PROXIMITY_LEAST_SPEED = 3.5f; // metres a second
static constexpr int PROXIMITY_BEEP_SOUND = 4423;

Tovak_ServerEntity_ProximityTNT::Tovak_ServerEntity_ProximityTNT( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_ProjectileObject( uGuid, TovakEntityClass_TNT )
{
    m_fFuse = PROXIMITY_LIFE;
}

void Tovak_ServerEntity_ProximityTNT::Process()
{
    Tovak_ServerEntity_ProjectileObject::Process();
    if ( !IsMarkedForDeletion() )
        UpdateState();
}

void Tovak_ServerEntity_ProximityTNT::UpdateState()
{
    m_fStateTime += Mireo_Timers::GetGameFrameTime();
    if ( m_eState == STATE_THROWN && m_fStateTime > PROXIMITY_LONGEST_FLIGHT )
        SetState( STATE_ARMING );
    else if ( m_eState == STATE_ARMING && m_fStateTime > PROXIMITY_ARMING_TIME )
        SetState( STATE_ARMED );
    else if ( m_eState == STATE_ARMED && IsPlayerClose() )
        SetState( STATE_TRIGGERED );
    else if ( m_eState == STATE_TRIGGERED && m_fStateTime > PROXIMITY_WARNING_TIME )
        OnFuseExpired();
}

void Tovak_ServerEntity_ProximityTNT::SetState( State eState )
{
    m_eState = eState;
    m_fStateTime = 0.0f;
    if ( eState >= STATE_ARMED )
        SendPlaySound( PROXIMITY_BEEP_SOUND, 1.0f, 3.0f, 15.0f, TOVAK_SOUND_RANGE_WEAPONS );
}

void Tovak_ServerEntity_ProximityTNT::OnFuseExpired()
{
    if ( m_fFuse > 0.0f ) // shot, or set off
        Tovak_ServerEntity_ProjectileObject::OnFuseExpired();
    else
        Destroy();
}

void Tovak_ServerEntity_ProximityTNT::OnCollision()
{
    m_xAngularVelocity = {};
    if ( m_eState == STATE_THROWN )
        SetState( STATE_ARMING );
}

bool Tovak_ServerEntity_ProximityTNT::IsPlayerClose() const
{
    return Tovak_ServerEntity_Player::s_xPlayerList.FindIf( [this]( const Tovak_ServerEntity_Player& xPlayer ) {
        const Mireo_Dynamic_Object* const pxBody = xPlayer.GetDynamicObject();
        return pxBody && ( xPlayer.GetPosition() - GetPosition() ).Magnitude() <= PROXIMITY_RANGE &&
               pxBody->GetDriveVelocity().Horizontal().Magnitude() >= PROXIMITY_LEAST_SPEED;
    } );
}
