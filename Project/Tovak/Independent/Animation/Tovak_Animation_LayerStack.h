#pragma once

// Shares a human's arms out among all that is played over his primary animation. Every layer fades by a weight of its own. From
// the top down each gets as much as that of what those above have left over, and the primary animation gets the rest. So the
// shares always add up to one, in whatever slots the layers are: while one way of holding a weapon takes over from another, the
// arms never sink in between; and a jolt on top is seen whole.

#include "Animation/Mireo_Animation.h"

#include <array>

class Tovak_Animation_LayerStack
{
public:
    void AddBelow( int iSlot, float fWeight ); // MIREO_INVALID_HANDLE for a layer that plays nothing
    void Apply( Mireo_Animation& xBody ) const;

    float GetShare( int iSlot ) const { return m_afShares[iSlot]; }
    float GetPrimaryShare() const { return m_fLeft; }

private:
    std::array<float, MIREO_MAX_SECONDARY_ANIMS> m_afShares = {};
    uint32_t m_uSlots = 0; // bits of those that are in it
    float m_fLeft = 1.0f;
};
