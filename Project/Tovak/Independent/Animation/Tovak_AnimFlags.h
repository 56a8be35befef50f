#pragma once

// The words in which a human animation is described, and asked for.

#include <cstdint>

enum Tovak_Human_Posture : int32_t
{
    TOVAK_HUMAN_POSTURE_NONE = -1,
    TOVAK_HUMAN_POSTURE_STAND,
    TOVAK_HUMAN_POSTURE_CROUCH,
    TOVAK_HUMAN_POSTURE_PRONE,
    TOVAK_NUM_HUMAN_POSTURES
};

enum Tovak_AnimType : int32_t
{
    TOVAK_ANIMTYPE_REST,
    TOVAK_ANIMTYPE_FIDGET,
    TOVAK_ANIMTYPE_WALK,
    TOVAK_ANIMTYPE_JOG,
    TOVAK_ANIMTYPE_RUN,
    TOVAK_ANIMTYPE_PIVOT,
    TOVAK_ANIMTYPE_HUG_LEFT,
    TOVAK_ANIMTYPE_HUG_RIGHT,
    TOVAK_ANIMTYPE_HUG_OUT,
    TOVAK_ANIMTYPE_RELOAD,
    TOVAK_ANIMTYPE_AIM,
    TOVAK_ANIMTYPE_HIP_AIM,
    TOVAK_ANIMTYPE_FIRE,
    TOVAK_ANIMTYPE_HIP_FIRE,
    TOVAK_ANIMTYPE_COVER_TO_FIRE,
    TOVAK_ANIMTYPE_DEATH,
    TOVAK_ANIMTYPE_FLINCH,
    TOVAK_ANIMTYPE_LAND,
    TOVAK_ANIMTYPE_SLING,
    TOVAK_ANIMTYPE_UNSLING,
    TOVAK_ANIMTYPE_DISCARD,
    TOVAK_ANIMTYPE_MOVE_WEAPON,
    TOVAK_ANIMTYPE_SPECIAL // never looked up: played by its state
};

// clang-format off
enum Tovak_AnimFlag : uint32_t
{
    TOVAK_ANIMFLAG_SECONDARY       = 0x1, // played over the primary animation: upper body or face

    TOVAK_ANIMFLAG_STAND           = 0x2,
    TOVAK_ANIMFLAG_CROUCH          = 0x4,
    TOVAK_ANIMFLAG_PRONE           = 0x8,
    TOVAK_ANIMFLAG_EVERY_POSTURE   = 0xE,

    TOVAK_ANIMFLAG_LEFT            = 0x10,
    TOVAK_ANIMFLAG_RIGHT           = 0x20,
    TOVAK_ANIMFLAG_FORWARD         = 0x40,
    TOVAK_ANIMFLAG_BACK            = 0x80,
    TOVAK_ANIMFLAG_EVERY_DIRECTION = 0xF0,

    TOVAK_ANIMFLAG_MACHINE_PISTOL  = 0x100,
    TOVAK_ANIMFLAG_RIFLE           = 0x200,
    TOVAK_ANIMFLAG_PISTOL          = 0x400,
    TOVAK_ANIMFLAG_KNIFE           = 0x800,
    TOVAK_ANIMFLAG_GRENADE         = 0x1000, // all that is thrown or planted
    TOVAK_ANIMFLAG_PAN             = 0x2000, // the rocket launchers
    TOVAK_ANIMFLAG_SPARE_WEAPON    = 0x4000, // no item is of this kind
    TOVAK_ANIMFLAG_BINOCULARS      = 0x8000,
    TOVAK_ANIMFLAG_EMPTY_HANDS     = 0x10000,
    TOVAK_ANIMFLAG_MG42            = 0x20000,
    TOVAK_ANIMFLAG_ROCK            = 0x40000,
    TOVAK_ANIMFLAG_EVERY_WEAPON    = 0x7FF00,

    TOVAK_ANIMFLAG_PLAYER          = 0x80000,

    // Of flinches: where he was hit.
    TOVAK_ANIMFLAG_CHEST           = 0x100000,
    TOVAK_ANIMFLAG_LEFT_ARM        = 0x200000,
    TOVAK_ANIMFLAG_RIGHT_ARM       = 0x400000,
    TOVAK_ANIMFLAG_LEFT_LEG        = 0x800000,
    TOVAK_ANIMFLAG_RIGHT_LEG       = 0x1000000,
    TOVAK_ANIMFLAG_EVERY_REGION    = 0x1F00000,

    TOVAK_ANIMFLAG_HEAD_SHOT       = 0x100000, // of deaths

    // Into and out of cover or a vehicle.
    TOVAK_ANIMFLAG_IN              = 0x1000000,
    TOVAK_ANIMFLAG_OUT             = 0x2000000,

    TOVAK_ANIMFLAG_HELD_AT_END     = 0x20000000,
    TOVAK_ANIMFLAG_LOOPED          = 0x40000000
};
// clang-format on
