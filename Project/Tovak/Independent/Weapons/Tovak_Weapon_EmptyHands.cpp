/*
 * Limits empty hands to two states, ready and slung, with no timed ones.
 */
#include "Weapons/Tovak_Weapon_EmptyHands.h"

std::span<const Tovak_Weapon_State> Tovak_Weapon_EmptyHands::GetStates() const
{
    static constexpr Tovak_Weapon_State s_aeStates[] = { TOVAK_WEAPON_READY, TOVAK_WEAPON_SLUNG };
    return s_aeStates;
}
