#include "ChunkSystem/Tovak_Chunk_Entity.h"

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Core/Mireo_Assert.h"
#include "Entity/Tovak_EntityClass.h"

// People
#include "Entity/Dynamic/Tovak_ServerEntity_BadGuy.h"

// Rats

// Players

// What flies, and what is dropped

// Teams

// Vehicles and guns

// The level's objects, events and goals

bool Tovak_Chunk_Entity::CreateEntity( uint32_t uGuid, uint16_t usClassification, Mireo_RecordCursor xRecord )
{
    using Chunk = Mireo_Chunk_Entity;

    // clang-format off
    switch ( usClassification )
    {
    // People
    case TovakEntityClass_NPC:                        Chunk::Create<Tovak_ServerEntity_BadGuy>( uGuid, xRecord ); break;

    // Rats
    case TovakEntityClass_Rat:                        MIREO_PENDING( "create a rat" ); break;

    // Players
    case TovakEntityClass_Player:                     MIREO_PENDING( "create a player" ); break;
    case TovakEntityClass_PlayerState:                MIREO_PENDING( "create a local player's state" ); break;

    // What flies, and what is dropped
    case TovakEntityClass_StickGrenade:               MIREO_PENDING( "create a stick grenade" ); break;
    case TovakEntityClass_Rock:                       MIREO_PENDING( "create a rock" ); break;
    case TovakEntityClass_SmokeGrenade:               MIREO_PENDING( "create a smoke grenade" ); break;
    case TovakEntityClass_PineappleGrenade:           MIREO_PENDING( "create a pineapple grenade" ); break;
    case TovakEntityClass_Rocket:                     MIREO_PENDING( "create a rocket" ); break;
    case TovakEntityClass_Shell:                      MIREO_PENDING( "create a shell" ); break;
    case TovakEntityClass_TBomb:                      MIREO_PENDING( "create a time bomb" ); break;
    case TovakEntityClass_TNT:                        MIREO_PENDING( "create a charge of TNT" ); break;
    case TovakEntityClass_ReloadableRocket:           MIREO_PENDING( "create a reloadable rocket" ); break;
    case TovakEntityClass_Dropped_Object:             MIREO_PENDING( "create a dropped object" ); break;

    // Teams
    case TovakEntityClass_Team:                       MIREO_PENDING( "create the entity: team" ); break;
    case TovakEntityClass_ManoeuvreAdvance:           MIREO_PENDING( "create the entity: manoeuvre advance" ); break;
    case TovakEntityClass_ManoeuvreRush:              MIREO_PENDING( "create the entity: manoeuvre rush" ); break;
    case TovakEntityClass_ManoeuvreRushFire:          MIREO_PENDING( "create the entity: manoeuvre rush fire" ); break;
    case TovakEntityClass_ManoeuvreFire:              MIREO_PENDING( "create the entity: manoeuvre fire" ); break;
    case TovakEntityClass_ManoeuvreRegroup:           MIREO_PENDING( "create the entity: manoeuvre regroup" ); break;

    // Vehicles and guns
    case TovakEntityClass_Tank:                       MIREO_PENDING( "create the entity: tank" ); break;
    case TovakEntityClass_Truck:                      MIREO_PENDING( "create the entity: truck" ); break;
    case TovakEntityClass_MachineGunNest:             MIREO_PENDING( "create the entity: machine gun nest" ); break;
    case TovakEntityClass_Train:                      MIREO_PENDING( "create the entity: train" ); break;
    case TovakEntityClass_Motorbike:                  MIREO_PENDING( "create the entity: motorbike" ); break;
    case TovakEntityClass_Car:                        MIREO_PENDING( "create the entity: car" ); break;
    case TovakEntityClass_Halftrack:                  MIREO_PENDING( "create the entity: halftrack" ); break;
    case TovakEntityClass_TaxiPlane:                  MIREO_PENDING( "create the entity: taxi plane" ); break;
    case TovakEntityClass_Launcher:                   MIREO_PENDING( "create the entity: launcher" ); break;
    case TovakEntityClass_ArmouredCar:                MIREO_PENDING( "create the entity: armoured car" ); break;
    case TovakEntityClass_Artillery:                  MIREO_PENDING( "create the entity: artillery" ); break;

    // The level's objects
    case MireoEntityClass_Glass:                      MIREO_PENDING( "create the entity: glass" ); break;
    case MireoEntityClass_StaticObject:               MIREO_PENDING( "create the entity: static object" ); break;
    case MireoEntityClass_PickupObject:               MIREO_PENDING( "create the entity: pickup object" ); break;
    case MireoEntityClass_DestructibleLight:          MIREO_PENDING( "create the entity: destructible light" ); break;
    case MireoEntityClass_AdvancedLight:              MIREO_PENDING( "create the entity: advanced light" ); break;
    case TovakEntityClass_Crater:                     MIREO_PENDING( "create the entity: crater" ); break;
    case TovakEntityClass_Building:                   MIREO_PENDING( "create the entity: building" ); break;
    case TovakEntityClass_Tripwire:                   MIREO_PENDING( "create the entity: tripwire" ); break;
    case TovakEntityClass_AirLockDoor:                MIREO_PENDING( "create the entity: air lock door" ); break;
    case TovakEntityClass_Planted_Object:             MIREO_PENDING( "create the entity: planted object" ); break;
    case TovakEntityClass_RuntimePickup:              MIREO_PENDING( "create the entity: runtime pickup" ); break;
    case TovakEntityClass_DirectorObject:             MIREO_PENDING( "create the entity: director object" ); break;
    case TovakEntityClass_AssassinationTarget:        MIREO_PENDING( "create the entity: assassination target" ); break;
    case TovakEntityClass_SmokeManager:               MIREO_PENDING( "create the entity: smoke manager" ); break;

    // The level's events
    case TovakEntityClass_Wind:                       MIREO_PENDING( "create the entity: wind" ); break;
    case TovakEntityClass_IntermittentSound:          MIREO_PENDING( "create the entity: intermittent sound" ); break;
    case TovakEntityClass_GameEvent:                  MIREO_PENDING( "create the entity: game event" ); break;
    case TovakEntityClass_Transport:                  MIREO_PENDING( "create the entity: transport" ); break;
    case TovakEntityClass_Explosion:                  MIREO_PENDING( "create the entity: explosion" ); break;
    case TovakEntityClass_Firepoint:                  MIREO_PENDING( "create the entity: firepoint" ); break;
    case TovakEntityClass_VolumeTrigger:              MIREO_PENDING( "create the entity: volume trigger" ); break;
    case TovakEntityClass_WindVolume:                 MIREO_PENDING( "create the entity: wind volume" ); break;
    case TovakEntityClass_CameraVolume:               MIREO_PENDING( "create the entity: camera volume" ); break;
    case TovakEntityClass_RandomTrigger:              MIREO_PENDING( "create the entity: random trigger" ); break;
    case TovakEntityClass_SecondRandomTrigger:        MIREO_PENDING( "create the entity: second random trigger" ); break;
    case TovakEntityClass_DamageSource:               MIREO_PENDING( "create the entity: damage source" ); break;
    case TovakEntityClass_PositionMarker:             MIREO_PENDING( "create the entity: position marker" ); break;
    case TovakEntityClass_PositionOrientationMarker:  MIREO_PENDING( "create the entity: position orientation marker" ); break;
    case TovakEntityClass_TransportPlayer:            MIREO_PENDING( "create the entity: transport player" ); break;
    case TovakEntityClass_CameraEffect:               MIREO_PENDING( "create the entity: camera effect" ); break;
    case TovakEntityClass_SpawnPoint:                 MIREO_PENDING( "create the entity: spawn point" ); break;
    case TovakEntityClass_Radio:                      MIREO_PENDING( "create the entity: radio" ); break;
    case TovakEntityClass_ShadowVolume:               MIREO_PENDING( "create the entity: shadow volume" ); break;
    case TovakEntityClass_AirLock:                    MIREO_PENDING( "create the entity: air lock" ); break;
    case TovakEntityClass_Angrifier:                  MIREO_PENDING( "create the entity: angrifier" ); break;
    case TovakEntityClass_TimeObject:                 MIREO_PENDING( "create the entity: time object" ); break;
    case TovakEntityClass_ProximityTrigger:           MIREO_PENDING( "create the entity: proximity trigger" ); break;
    case TovakEntityClass_PlayerStatusTrigger:        MIREO_PENDING( "create the entity: player status trigger" ); break;
    case TovakEntityClass_MaskingSound:               MIREO_PENDING( "create the entity: masking sound" ); break;
    case TovakEntityClass_BuildingVolume:             MIREO_PENDING( "create the entity: building volume" ); break;
    case TovakEntityClass_AISpeech:                   MIREO_PENDING( "create the entity: ai speech" ); break;
    case TovakEntityClass_AIMiscData:                 MIREO_PENDING( "create the entity: ai misc data" ); break;
    case TovakEntityClass_Volume:                     MIREO_PENDING( "create the entity: volume" ); break;
    case TovakEntityClass_SoundVolumeModifier:        MIREO_PENDING( "create the entity: sound volume modifier" ); break;

    // Goals
    case TovakEntityClass_GoalHold:                   MIREO_PENDING( "create the entity: goal hold" ); break;
    case TovakEntityClass_GoalPatrol:                 MIREO_PENDING( "create the entity: goal patrol" ); break;
    case TovakEntityClass_GoalHalt:                   MIREO_PENDING( "create the entity: goal halt" ); break;
    case TovakEntityClass_GoalGoTo:                   MIREO_PENDING( "create the entity: goal go to" ); break;
    case TovakEntityClass_GoalUse:                    MIREO_PENDING( "create the entity: goal use" ); break;
    case TovakEntityClass_GoalFollow:                 MIREO_PENDING( "create the entity: goal follow" ); break;
    case TovakEntityClass_GoalChangeTeam:             MIREO_PENDING( "create the entity: goal change team" ); break;
    case TovakEntityClass_GroupGoalHold:              MIREO_PENDING( "create the entity: group goal hold" ); break;
    case TovakEntityClass_GroupGoalPatrol:            MIREO_PENDING( "create the entity: group goal patrol" ); break;
    case TovakEntityClass_GroupGoalHalt:              MIREO_PENDING( "create the entity: group goal halt" ); break;
    case TovakEntityClass_GroupGoalGoTo:              MIREO_PENDING( "create the entity: group goal go to" ); break;
    case TovakEntityClass_GroupGoalUse:               MIREO_PENDING( "create the entity: group goal use" ); break;

    // Only old levels hold these.
    case MireoEntityClass_Door:                       MIREO_FAIL( "Doors no longer supported" ); break;
    case MireoEntityClass_Lift:                       MIREO_FAIL( "Lifts no longer supported" ); break;

    default: return false;
    }
    // clang-format on
    return true;
}

bool Tovak_Chunk_Entity::GetCreateFlags( uint16_t usClassification )
{
    return usClassification == MireoEntityClass_Glass || usClassification == TovakEntityClass_SpawnPoint ||
           usClassification == TovakEntityClass_BuildingVolume || usClassification == TovakEntityClass_Volume;
}
