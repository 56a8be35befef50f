#pragma once

// What hits have done but the world doesn't show yet: the targets' reactions, blood on walls and wounds on bodies. The damage
// system flushes it each frame; a bullet camera holds it back, and flushes each target as its bullet arrives. What finds no room
// is delivered at once.

#include "Damage/Tovak_Damage_Message.h"

class Tovak_Damage_Cache
{
public:
    static constexpr uint32_t NO_TARGET = 0; // a hit on the level

    static void Clear();

    static void AddImpact( uint32_t uTarget, const Tovak_ImpactData& xImpact, bool bDeliver );
    static void AddDecal( uint32_t uTarget, const Tovak_Message_Decal& xDecal );
    static void AddGorePoint( uint32_t uHuman, int iGorePoint );

    static void Flush( uint32_t uTarget = MIREO_GUID_UNREGISTERED ); // that stands for everything

    static const Tovak_ImpactData* FindWaitingImpact( uint32_t uTarget ); // null for none
};
