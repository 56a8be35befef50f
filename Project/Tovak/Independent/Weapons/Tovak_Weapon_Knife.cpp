/*
 * Times a knife's blows and moves it between ready, firing, slung and empty. When a blow is over,
 * Update passes through ready and can strike again in the same call.
 */
#include "Weapons/Tovak_Weapon_Knife.h"

#include "Core/Mireo_Timers.h"
#include "Weapons/Tovak_Weapon_System.h"

std::span<const Tovak_Weapon_State> Tovak_Weapon_Knife::GetStates() const
{
    static constexpr Tovak_Weapon_State s_aeStates[] = { TOVAK_WEAPON_READY,      TOVAK_WEAPON_FIRING, TOVAK_WEAPON_SLINGING,
                                                         TOVAK_WEAPON_UNSLINGING, TOVAK_WEAPON_SLUNG,  TOVAK_WEAPON_EMPTY };
    return s_aeStates;
}

void Tovak_Weapon_Knife::Update()
{
    m_fTimer += Mireo_Timers::GetGameFrameTime();
    // While the trigger is held and the knife is still there, it stays in the firing state even
    // after the interval.
    if ( IsFiring() && m_fTimer > GetFireInterval() && !( m_xParent.IsTriggerHeld() && IsHeld() ) )
        SetState( TOVAK_WEAPON_READY );

    if ( !IsReady() )
        UpdateSlinging();
    else if ( !IsHeld() )
        SetState( TOVAK_WEAPON_EMPTY );
    else if ( m_xParent.IsPrimaryFireRequested() )
        Fire();
    else
        m_fTimer = 0.0f;
}

void Tovak_Weapon_Knife::Fire()
{
    SetState( TOVAK_WEAPON_FIRING );
    m_xParent.Fire();
}
