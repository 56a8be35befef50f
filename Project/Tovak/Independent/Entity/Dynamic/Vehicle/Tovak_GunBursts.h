#pragma once

// When the machine gun of a vehicle fires: in bursts of up to a second, with short pauses.

#include "Core/Mireo_Timers.h"
#include "Weapons/Tovak_Weapon_System_MountedGun.h"

struct Tovak_GunBursts
{
    static constexpr float SHORTEST_BURST = 0.5f; // seconds; the longest of both are twice as long
    static constexpr float SHORTEST_PAUSE = 1.0f / 3.0f;
    static constexpr float WAIT_FOR_NEW_TARGET = 1.5f;

    // In each frame in which it points at its target: may it fire? A friend in the way holds the burst up.
    bool Advance( const Tovak_Weapon_System_MountedGun& xGun, const Tovak_AI_System* pxAI )
    {
        m_fTimer -= Mireo_Timers::GetGameFrameTime();
        const bool bFires = m_bInBurst;
        if ( bFires && xGun.IsFriendInLineOfFire( pxAI ) )
            return false;
        if ( m_fTimer <= 0.0f )
        {
            m_bInBurst = !m_bInBurst;
            m_fTimer = ( m_bInBurst ? SHORTEST_BURST : SHORTEST_PAUSE ) * Mireo_Maths::RandomFloatInRange( 1.0f, 2.0f );
        }
        return bFires;
    }

    void Wait() { *this = { false, WAIT_FOR_NEW_TARGET }; }

    bool m_bInBurst = false;
    float m_fTimer = 0.0f;
};
