#pragma once

// What kind of thing an entity is. The numbers stand in level files and saves, and travel as the sub id of client updates. The
// game's own begin at MireoEntityClass_FirstOfProject, so a classification is passed around as a plain 16-bit number.

#include <cstdint>

// clang-format off
enum MireoEntityClass : uint16_t
{
    MireoEntityClass_NotSet                    = 0,
    MireoEntityClass_TimeTrigger               = 1,
    MireoEntityClass_VolumeTrigger             = 2,
    MireoEntityClass_CutsceneController        = 3,
    MireoEntityClass_Glass                     = 6,
    MireoEntityClass_StaticObject              = 7,
    MireoEntityClass_PickupObject              = 8,
    MireoEntityClass_DestructibleLight         = 9,
    MireoEntityClass_OldParticleGenerator      = 10, // no longer supported
    MireoEntityClass_SplitterBlock             = 11,
    MireoEntityClass_CountedTrigger            = 13,
    MireoEntityClass_SoundController           = 14,
    MireoEntityClass_DirectionalWindSource     = 15,
    MireoEntityClass_PointWindSource           = 16,
    MireoEntityClass_AdvancedLight             = 17,
    MireoEntityClass_Door                      = 19, // no longer supported
    MireoEntityClass_AdvancedVolumeTrigger     = 20,
    MireoEntityClass_Lift                      = 21, // no longer supported
    MireoEntityClass_DamageVolume              = 22,
    MireoEntityClass_SwitchObject              = 23,
    MireoEntityClass_MusicTrigger              = 24,
    MireoEntityClass_ExtendedParticleGenerator = 25,
    MireoEntityClass_Explosion                 = 26,
    MireoEntityClass_DirectionalWindVolume     = 27,
    MireoEntityClass_FMVTrigger                = 28,
    MireoEntityClass_MetaMusicTrigger          = 31,
    MireoEntityClass_Template                  = 34,

    MireoEntityClass_FirstOfProject            = 0x8000
};
// clang-format on
