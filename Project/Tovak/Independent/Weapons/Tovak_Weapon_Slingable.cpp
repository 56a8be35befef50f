/*
 * Steps an item that is held but never fired: each update adds the frame's time to the timer, then
 * deals with one state.
 */
#include "Weapons/Tovak_Weapon_Slingable.h"

#include "Core/Mireo_Timers.h"
#include "Weapons/Tovak_Weapon_System.h"

std::span<const Tovak_Weapon_State> Tovak_Weapon_Slingable::GetStates() const
{
    static constexpr Tovak_Weapon_State s_aeStates[] = { TOVAK_WEAPON_READY, TOVAK_WEAPON_SLINGING, TOVAK_WEAPON_UNSLINGING,
                                                         TOVAK_WEAPON_SLUNG, TOVAK_WEAPON_EMPTY,    TOVAK_WEAPON_PUTTING_DOWN };
    return s_aeStates;
}

void Tovak_Weapon_Slingable::Update()
{
    m_fTimer += Mireo_Timers::GetGameFrameTime();
    // Resetting while ready lets it turn empty once it is no longer held.
    if ( IsReady() )
        ResetState();
    else if ( IsPuttingDown() )
        UpdatePuttingDown( m_eType );
    else
        UpdateSlinging();
}
