/*
 * Pins a number to each class by hand, so that adding or removing an entry never shifts another.
 * The entity system switches on these numbers to choose which client half a message builds and
 * which record replicates its updates. The enum is unscoped, so its values convert by themselves
 * and can stand beside the engine's classes in one switch or one array of 16-bit numbers. Goals
 * and group goals draw on the same range, so a number that is missing from the enum is not thereby
 * free.
 */
#pragma once

// The game's kinds of entity, above the engine's. The numbers stand in level files and saves, and travel as sub ids.

#include "Entity/Mireo_EntityClass.h"

// clang-format off
enum TovakEntityClass : uint16_t
{
    // The assertion at the end compares this entry with the engine's own limit: should the engine
    // move it, the build stops instead of letting the two ranges drift apart.
    TovakEntityClass_StickGrenade              = 0x8000,
    TovakEntityClass_NPC                       = 0x8001,
    // On a remote machine, the one sub id whose client half may be built before the match is being
    // played.
    TovakEntityClass_Player                    = 0x8002,
    TovakEntityClass_Tank                      = 0x8003,
    TovakEntityClass_Wind                      = 0x8004,
    TovakEntityClass_IntermittentSound         = 0x8005,
    TovakEntityClass_Truck                     = 0x8006,
    TovakEntityClass_Rock                      = 0x8007,
    TovakEntityClass_SmokeGrenade              = 0x8008,
    TovakEntityClass_PineappleGrenade          = 0x8009,
    TovakEntityClass_Rocket                    = 0x800A,
    TovakEntityClass_Shell                     = 0x800B,
    TovakEntityClass_GameEvent                 = 0x800C,
    TovakEntityClass_Transport                 = 0x800D,
    TovakEntityClass_Explosion                 = 0x800E,
    TovakEntityClass_Firepoint                 = 0x800F,
    TovakEntityClass_VolumeTrigger             = 0x8010,
    TovakEntityClass_WindVolume                = 0x8011,
    TovakEntityClass_CameraVolume              = 0x8012,
    // The step from 0x8012 to 0x8016 passes over three numbers that the goals hold.
    TovakEntityClass_TBomb                     = 0x8016,
    TovakEntityClass_Crater                    = 0x8017,
    TovakEntityClass_Building                  = 0x8018,
    TovakEntityClass_MachineGunNest            = 0x8019,
    TovakEntityClass_RandomTrigger             = 0x801A,
    TovakEntityClass_Train                     = 0x801B,
    TovakEntityClass_Motorbike                 = 0x801C,
    TovakEntityClass_Car                       = 0x801D,
    TovakEntityClass_TNT                       = 0x801F,
    TovakEntityClass_Halftrack                 = 0x8020,
    TovakEntityClass_PlayerState               = 0x8021,
    TovakEntityClass_BulletVisual              = 0x8024, // a bullet or a casing that only a client shows
    TovakEntityClass_DamageSource              = 0x8025,
    TovakEntityClass_Tripwire                  = 0x8026,
    TovakEntityClass_PositionMarker            = 0x8027,
    TovakEntityClass_TransportPlayer           = 0x8028,
    // Comes after a gap of six: 0x8029 is a goal's, and 0x802A to 0x802E are the group goals'.
    TovakEntityClass_PositionOrientationMarker = 0x802F,
    TovakEntityClass_Team                      = 0x8030,
    TovakEntityClass_ManoeuvreAdvance          = 0x8031,
    TovakEntityClass_TaxiPlane                 = 0x8032,
    TovakEntityClass_ManoeuvreRush             = 0x8033,
    TovakEntityClass_ManoeuvreRushFire         = 0x8034,
    TovakEntityClass_ReloadableRocket          = 0x8035,
    TovakEntityClass_ManoeuvreFire             = 0x8036,
    TovakEntityClass_BulletCam                 = 0x8038,
    TovakEntityClass_CameraEffect              = 0x8039,
    TovakEntityClass_SpawnPoint                = 0x803A,
    TovakEntityClass_Radio                     = 0x803B,
    TovakEntityClass_ShadowVolume              = 0x803C,
    TovakEntityClass_Dropped_Object            = 0x803D,
    TovakEntityClass_ManoeuvreRegroup          = 0x803E,
    TovakEntityClass_AirLock                   = 0x803F,
    TovakEntityClass_AirLockDoor               = 0x8040,
    TovakEntityClass_Launcher                  = 0x8041,
    TovakEntityClass_Angrifier                 = 0x8042,
    TovakEntityClass_TimeObject                = 0x8043,
    TovakEntityClass_ProximityTrigger          = 0x8044,
    TovakEntityClass_Planted_Object            = 0x8045,
    // Its client half is built as a vehicle, like the tank's and the truck's, but the game
    // registers no record for its updates.
    TovakEntityClass_ArmouredCar               = 0x8046,
    TovakEntityClass_RuntimePickup             = 0x8047,
    TovakEntityClass_Artillery                 = 0x8048,
    TovakEntityClass_SmokeManager              = 0x8049,
    TovakEntityClass_DirectorObject            = 0x804A,
    TovakEntityClass_PlayerStatusTrigger       = 0x804B,
    TovakEntityClass_MaskingSound              = 0x804C,
    TovakEntityClass_BuildingVolume            = 0x804D,
    TovakEntityClass_Rat                       = 0x804E,
    TovakEntityClass_AssassinationTarget       = 0x804F,
    TovakEntityClass_AISpeech                  = 0x8050,
    TovakEntityClass_AIMiscData                = 0x8051,
    TovakEntityClass_Volume                    = 0x8052,
    TovakEntityClass_SecondRandomTrigger       = 0x8053,
    // The highest number here, and above all those in the note that follows: as far as these two
    // lists go, the next new class can take 0x8055.
    TovakEntityClass_SoundVolumeModifier       = 0x8054

    // Taken as well: 0x8013 to 0x8015, 0x8022, 0x8023, 0x8029 and 0x8037 by the goals, 0x802A to 0x802E by the group goals.
};
// clang-format on

static_assert( uint16_t{ TovakEntityClass_StickGrenade } == MireoEntityClass_FirstOfProject );
