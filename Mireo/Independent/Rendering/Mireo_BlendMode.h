#pragma once

#include <cstdint>

// How what is drawn (the source) joins what is there (the target). Effect templates store these numbers as 32 bits.
enum Mireo_BlendMode : int32_t
{
    MireoBlend_Opaque,
    MireoBlend_Alpha,
    MireoBlend_Darken, // target x ( 1 - source )
    MireoBlend_Multiply,
    MireoBlend_MultiplyTwice, // a middle grey changes nothing
    MireoBlend_Additive,      // target + source x its alpha
    MireoBlend_InverseTarget, // source x ( 1 - target )
    MireoBlend_KeepTarget,    // only depth and stencil are written
    MireoBlend_TargetAlpha,   // source x the target's alpha
    MireoBlend_Brighten,      // target + source x target
    MireoBlend_Count
};
