#include "Weapons/Tovak_Weapon_Projectile.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Weapons/Tovak_Weapon_System.h"

// Loading that takes longer than this many seconds starts up to that share of the way in, so that tanks don't fire in step.
static constexpr float PROJECTILE_SLOW_LOADING = 2.0f;
static constexpr float PROJECTILE_HEAD_START = 0.2f;

static constexpr float PROJECTILE_FOLLOW_THROUGH = 0.15f; // seconds after a throw; his body hears of its end with the next update

std::span<const Tovak_Weapon_State> Tovak_Weapon_Projectile::GetStates() const
{
    static constexpr Tovak_Weapon_State s_aeStates[] = {
        TOVAK_WEAPON_READY, TOVAK_WEAPON_FIRING, TOVAK_WEAPON_SLINGING,   TOVAK_WEAPON_UNSLINGING,  TOVAK_WEAPON_SLUNG,
        TOVAK_WEAPON_EMPTY, TOVAK_WEAPON_SPENT,  TOVAK_WEAPON_WINDING_UP, TOVAK_WEAPON_PUTTING_DOWN
    };
    return s_aeStates;
}

void Tovak_Weapon_Projectile::Update()
{
    m_fTimer += Mireo_Timers::GetGameFrameTime();
    switch ( m_eState )
    {
    case TOVAK_WEAPON_READY: UpdateReady(); break;
    case TOVAK_WEAPON_WINDING_UP:
        if ( m_fTimer > GetWindUpTime() )
            Release();
        break;
    case TOVAK_WEAPON_FIRING:
        if ( m_fTimer > GetFireInterval() )
            SetState( IsSpentAfterFiring() ? TOVAK_WEAPON_SPENT : TOVAK_WEAPON_EMPTY );
        break;
    case TOVAK_WEAPON_SPENT: UpdatePuttingDown( IsSpentAfterFiring() ? TOVAK_ITEM_USED_LAUNCHER : TOVAK_ITEM_NULL ); break;
    case TOVAK_WEAPON_PUTTING_DOWN: UpdatePuttingDown( m_eType ); break;
    case TOVAK_WEAPON_SLUNG:
        if ( IsSecondaryFireWeapon() )
            Unsling();
        break;
    default: UpdateSlinging(); break;
    }
}

void Tovak_Weapon_Projectile::UpdateReady()
{
    if ( !IsHeld() )
        return SetState( TOVAK_WEAPON_EMPTY );
    if ( IsSecondaryFireWeapon() ? !m_xParent.IsSecondaryFireRequested() : !m_xParent.IsPrimaryFireRequested() )
        return;

    if ( GetWindUpTime() > 0.0f )
        SetState( TOVAK_WEAPON_WINDING_UP );
    else
        Release();
}

void Tovak_Weapon_Projectile::Release()
{
    if ( IsOnServerPlayer() ) // it only goes through the motion: the throw itself comes as a message
        SetState( TOVAK_WEAPON_FIRING );
    else
        Fire();
}

void Tovak_Weapon_Projectile::Fire()
{
    SetState( TOVAK_WEAPON_FIRING );
    m_xParent.Fire();
    if ( IsHeld() ) // the blast may have killed him, and emptied his hands
        m_xParent.RemoveItems( m_eType, 1, TOVAK_ITEM_ACTION_DROP );
}

void Tovak_Weapon_Projectile::StartWindUp()
{
    if ( ( IsReady() || m_eState == TOVAK_WEAPON_EMPTY ) && GetWindUpTime() > 0.0f )
        SetState( TOVAK_WEAPON_WINDING_UP );
}

void Tovak_Weapon_Projectile::Unsling()
{
    Tovak_Weapon::Unsling();
    if ( GetUnslingTime() > PROJECTILE_SLOW_LOADING )
        m_fTimer = Mireo_Maths::RandomFloatInRange( 0.0f, PROJECTILE_HEAD_START ) * GetUnslingTime();
}

bool Tovak_Weapon_Projectile::IsHeldInHand() const
{
    return m_eType == TOVAK_ITEM_SHELL || m_eType == TOVAK_ITEM_ROCK || IsReady() || IsSlinging() || IsUnslinging() ||
           IsWindingUp() || ( IsPuttingDownOnly() && IsHeld() ); // else it is a launcher that has fired its only rocket
}

// Who has thrown is free to run as soon as his arm has swung on, though it takes him longer to throw again.
bool Tovak_Weapon_Projectile::IsInFiringMotion() const
{
    const bool bThrown = m_eState == TOVAK_WEAPON_FIRING && Tovak_Inventory::IsThrownFromHand( m_eType );
    return IsFiring() && !( bThrown && m_fTimer > PROJECTILE_FOLLOW_THROUGH );
}

// Only what he does with it. That he is putting it away has been told to the server, whose half would go on with that.
void Tovak_Weapon_Projectile::Interrupt()
{
    if ( !IsSlinging() && !IsPuttingDown() )
        ResetState();
}

float Tovak_Weapon_Projectile::GetWindUpTime() const
{
    if ( !IsThrowable() && !Tovak_Inventory::IsPlantable( m_eType ) )
        return 0.0f;

    const Tovak_ClientEntity_Human* const pxBody = Tovak_ClientEntity_Human::FindByGuid( m_xParent.GetOwnerGuid() );
    const bool bProne = pxBody && pxBody->GetPosture() == TOVAK_HUMAN_POSTURE_PRONE;
    if ( m_eType == TOVAK_ITEM_ROCK )
        return bProne ? 0.35f : 0.5f;
    if ( bProne )
        return 0.3f;

    const int eMotion = pxBody ? pxBody->GetPrimaryAnim() : TOVAK_ANIM_NULL;
    return eMotion == TOVAK_ANIM_STAND_GRENADE_FIRE || eMotion == TOVAK_ANIM_CROUCH_GRENADE_FIRE ? 0.85f : 0.55f;
}
