/*
 * Turns a record into an entity: CreateEntity switches on the classification stored with it, picks
 * the C++ type and hands the guid and the record on. The common route is Chunk::Create with the
 * type as template argument, at times with a second argument that fixes the variant; a few types
 * have a creating method of their own, and two retired classes only report. GetCreateFlags is a
 * separate list of four classes which CreateEntity doesn't consult, so a new class may need an
 * entry in both.
 */
#include "ChunkSystem/Tovak_Chunk_Entity.h"

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Core/Mireo_Assert.h"
#include "Entity/Tovak_EntityClass.h"

// People
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"

// Rats
#include "Entity/Dynamic/Tovak_ServerEntity_Rat.h"

// Players
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"

// What flies, and what is dropped
#include "Entity/Dynamic/Tovak_ServerEntity_DroppedObject.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"

// Teams
#include "Ai/Tovak_AI_Team.h"

// Vehicles and guns
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_ArmouredCar.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_MachineGunNest.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_SimpleVehicle.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Tank.h"

// The level's objects, events and goals
#include "Entity/Event/Tovak_ServerEntity_AIMiscData.h"
#include "Entity/Event/Tovak_ServerEntity_CameraEffect.h"
#include "Entity/Event/Tovak_ServerEntity_Event_AISpeech.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Angrifier.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Explosion.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Firepoint.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Game.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"
#include "Entity/Event/Tovak_ServerEntity_Event_IntermittentSound.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Transport.h"
#include "Entity/Event/Tovak_ServerEntity_PlayerStatusTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_PositionMarker.h"
#include "Entity/Event/Tovak_ServerEntity_ProximityTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_Radio.h"
#include "Entity/Event/Tovak_ServerEntity_RandomTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"
#include "Entity/Event/Tovak_ServerEntity_TimeObject.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_BuildingVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_DamageSource.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_AirLock.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_CameraVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_ShadowVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_WindVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_MultiplayerVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_SmokeManager.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_SoundVolume_Modifier.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Wind.h"
#include "Entity/Static/Tovak_ServerEntity_AdvancedLight.h"
#include "Entity/Static/Tovak_ServerEntity_AirLockDoor.h"
#include "Entity/Static/Tovak_ServerEntity_AssassinationTarget.h"
#include "Entity/Static/Tovak_ServerEntity_Building.h"
#include "Entity/Static/Tovak_ServerEntity_Crater.h"
#include "Entity/Static/Tovak_ServerEntity_DestructibleLight.h"
#include "Entity/Static/Tovak_ServerEntity_DirectorObject.h"
#include "Entity/Static/Tovak_ServerEntity_Glass.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Entity/Static/Tovak_ServerEntity_PlantedObject.h"
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"
#include "Entity/Static/Tovak_ServerEntity_Tripwire.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"

// True means that the classification has a case here, not that an entity came of it: what the
// creating calls give back isn't looked at, and the retired classes at the end also lead to true.
// The cursor comes by value, so the caller's own cursor object isn't the one handed on. The
// classifications come from stored levels and saves, so taking a case out turns existing records
// into unknown ones.
bool Tovak_Chunk_Entity::CreateEntity( uint32_t uGuid, uint16_t usClassification, Mireo_RecordCursor xRecord )
{
    using Chunk = Mireo_Chunk_Entity;
    using Goal = Tovak_ServerEntity_Event_Goal;
    using GroupGoal = Tovak_ServerEntity_Event_GroupGoal;
    using Projectile = Tovak_ServerEntity_ProjectileObject;

    // clang-format off
    switch ( usClassification )
    {
    // People
    case TovakEntityClass_NPC:                        Chunk::Create<Tovak_ServerEntity_BadGuy>( uGuid, xRecord ); break;

    // Rats
    case TovakEntityClass_Rat:                        Chunk::Create<Tovak_ServerEntity_Rat>( uGuid, xRecord ); break;

    // Players
    case TovakEntityClass_Player:                     Chunk::Create<Tovak_ServerEntity_Player>( uGuid, xRecord ); break;
    // The one class read through LoadFromChunk, and by Tovak_PlayerEntity rather than a server
    // entity. It has its own classification, so it arrives apart from the Player record above.
    case TovakEntityClass_PlayerState:                Tovak_PlayerEntity::LoadFromChunk( uGuid, xRecord ); break;

    // What flies, and what is dropped
    case TovakEntityClass_StickGrenade:               Chunk::Create<Projectile, TovakEntityClass_StickGrenade>( uGuid, xRecord ); break;
    // Nine classes share the one projectile type, so each case names its class again as a template
    // argument. That argument must be a constant, so usClassification, known only at run time,
    // can't serve for all nine in one case. Nothing compares it with the label: a rock's case with
    // the shell's argument would compile and build rocks as shells.
    case TovakEntityClass_Rock:                       Chunk::Create<Projectile, TovakEntityClass_Rock>( uGuid, xRecord ); break;
    case TovakEntityClass_SmokeGrenade:               Chunk::Create<Projectile, TovakEntityClass_SmokeGrenade>( uGuid, xRecord ); break;
    case TovakEntityClass_PineappleGrenade:           Chunk::Create<Projectile, TovakEntityClass_PineappleGrenade>( uGuid, xRecord ); break;
    case TovakEntityClass_Rocket:                     Chunk::Create<Projectile, TovakEntityClass_Rocket>( uGuid, xRecord ); break;
    case TovakEntityClass_Shell:                      Chunk::Create<Projectile, TovakEntityClass_Shell>( uGuid, xRecord ); break;
    case TovakEntityClass_TBomb:                      Chunk::Create<Projectile, TovakEntityClass_TBomb>( uGuid, xRecord ); break;
    case TovakEntityClass_TNT:                        Chunk::Create<Projectile, TovakEntityClass_TNT>( uGuid, xRecord ); break;
    case TovakEntityClass_ReloadableRocket:           Chunk::Create<Projectile, TovakEntityClass_ReloadableRocket>( uGuid, xRecord ); break;
    // Unlike the projectiles, dropped objects have a single classification here, so their type
    // gets no class argument.
    case TovakEntityClass_Dropped_Object:             Chunk::Create<Tovak_ServerEntity_DroppedObject>( uGuid, xRecord ); break;

    // Teams
    case TovakEntityClass_Team:                       Chunk::Create<Tovak_AI_Team>( uGuid, xRecord ); break;
    // Each manoeuvre is a C++ type of its own, while the goals further down share a type and
    // differ by an argument. A new manoeuvre therefore needs a new type as well as a new case.
    case TovakEntityClass_ManoeuvreAdvance:           Chunk::Create<Tovak_AI_Team_Manoeuvre_Advance>( uGuid, xRecord ); break;
    case TovakEntityClass_ManoeuvreRush:              Chunk::Create<Tovak_AI_Team_Manoeuvre_Rush>( uGuid, xRecord ); break;
    case TovakEntityClass_ManoeuvreRushFire:          Chunk::Create<Tovak_AI_Team_Manoeuvre_Rush_Fire>( uGuid, xRecord ); break;
    case TovakEntityClass_ManoeuvreFire:              Chunk::Create<Tovak_AI_Team_Manoeuvre_Fire>( uGuid, xRecord ); break;
    case TovakEntityClass_ManoeuvreRegroup:           Chunk::Create<Tovak_AI_Team_Manoeuvre_Regroup>( uGuid, xRecord ); break;

    // Vehicles and guns
    case TovakEntityClass_Tank:                       Chunk::Create<Tovak_ServerEntity_Tank>( uGuid, xRecord ); break;
    // The vehicles and guns have one type for each classification, with no argument to tell them
    // apart. Four headers are included above for these eleven types, so a type's header need not
    // bear its name.
    case TovakEntityClass_Truck:                      Chunk::Create<Tovak_ServerEntity_Truck>( uGuid, xRecord ); break;
    case TovakEntityClass_MachineGunNest:             Chunk::Create<Tovak_ServerEntity_MachineGunNest>( uGuid, xRecord ); break;
    case TovakEntityClass_Train:                      Chunk::Create<Tovak_ServerEntity_Train>( uGuid, xRecord ); break;
    case TovakEntityClass_Motorbike:                  Chunk::Create<Tovak_ServerEntity_Motorbike>( uGuid, xRecord ); break;
    case TovakEntityClass_Car:                        Chunk::Create<Tovak_ServerEntity_Car>( uGuid, xRecord ); break;
    case TovakEntityClass_Halftrack:                  Chunk::Create<Tovak_ServerEntity_Halftrack>( uGuid, xRecord ); break;
    case TovakEntityClass_TaxiPlane:                  Chunk::Create<Tovak_ServerEntity_TaxiPlane>( uGuid, xRecord ); break;
    case TovakEntityClass_Launcher:                   Chunk::Create<Tovak_ServerEntity_Launcher>( uGuid, xRecord ); break;
    case TovakEntityClass_ArmouredCar:                Chunk::Create<Tovak_ServerEntity_ArmouredCar>( uGuid, xRecord ); break;
    case TovakEntityClass_Artillery:                  Chunk::Create<Tovak_ServerEntity_Artillery>( uGuid, xRecord ); break;

    // The level's objects
    case MireoEntityClass_Glass:                      Tovak_ServerEntity_Glass::Create( uGuid, xRecord ); break;
    // Glass, StaticObject, PickupObject and the two lights carry a classification with the Mireo
    // prefix, yet are built as Tovak types. The switch thus mixes two sets of constants, and those
    // it uses must not overlap: two labels with the same value don't compile.
    case MireoEntityClass_StaticObject:               Chunk::Create<Tovak_ServerEntity_StaticObject>( uGuid, xRecord ); break;
    case MireoEntityClass_PickupObject:               Chunk::Create<Tovak_ServerEntity_PickupObject>( uGuid, xRecord ); break;
    case MireoEntityClass_DestructibleLight:          Chunk::Create<Tovak_ServerEntity_DestructibleLight>( uGuid, xRecord ); break;
    case MireoEntityClass_AdvancedLight:              Chunk::Create<Tovak_ServerEntity_AdvancedLight>( uGuid, xRecord ); break;
    case TovakEntityClass_Crater:                     Chunk::Create<Tovak_ServerEntity_Crater>( uGuid, xRecord ); break;
    case TovakEntityClass_Building:                   Chunk::Create<Tovak_ServerEntity_Building>( uGuid, xRecord ); break;
    case TovakEntityClass_Tripwire:                   Chunk::Create<Tovak_ServerEntity_Tripwire>( uGuid, xRecord ); break;
    case TovakEntityClass_AirLockDoor:                Chunk::Create<Tovak_ServerEntity_AirLockDoor>( uGuid, xRecord ); break;
    case TovakEntityClass_Planted_Object:             Chunk::Create<Tovak_ServerEntity_PlantedObject>( uGuid, xRecord ); break;
    case TovakEntityClass_RuntimePickup:              Chunk::Create<Tovak_ServerEntity_RuntimePickup>( uGuid, xRecord ); break;
    case TovakEntityClass_DirectorObject:             Chunk::Create<Tovak_ServerEntity_DirectorObject>( uGuid, xRecord ); break;
    case TovakEntityClass_AssassinationTarget:        Chunk::Create<Tovak_ServerEntity_AssassinationTarget>( uGuid, xRecord ); break;
    // SmokeManager stands here among the objects though its header is included with the volumes;
    // the grouping of the cases has no effect on what is built.
    case TovakEntityClass_SmokeManager:               Chunk::Create<Tovak_ServerEntity_SmokeManager>( uGuid, xRecord ); break;

    // The level's events
    case TovakEntityClass_Wind:                       Tovak_ServerEntity_Wind::Create( uGuid, xRecord ); break;
    // Wind, just above, goes through its own Create, as do glass, building volumes and AIMiscData.
    // A change made in Chunk::Create for the sake of all entities isn't sure to reach these four,
    // nor the player state, so look at their own methods as well.
    case TovakEntityClass_IntermittentSound:          Chunk::Create<Tovak_ServerEntity_Event_IntermittentSound>( uGuid, xRecord ); break;
    case TovakEntityClass_GameEvent:                  Chunk::Create<Tovak_ServerEntity_Event_Game>( uGuid, xRecord ); break;
    case TovakEntityClass_Transport:                  Chunk::Create<Tovak_ServerEntity_Event_Transport>( uGuid, xRecord ); break;
    case TovakEntityClass_Explosion:                  Chunk::Create<Tovak_ServerEntity_Event_Explosion>( uGuid, xRecord ); break;
    case TovakEntityClass_Firepoint:                  Chunk::Create<Tovak_ServerEntity_Event_Firepoint>( uGuid, xRecord ); break;
    // Not to be mixed up with TovakEntityClass_Volume further down, which builds
    // Tovak_ServerEntity_MultiplayerVolume. GetCreateFlags lists that one and not this.
    case TovakEntityClass_VolumeTrigger:              Chunk::Create<Tovak_ServerEntity_VolumeTrigger>( uGuid, xRecord ); break;
    case TovakEntityClass_WindVolume:                 Chunk::Create<Tovak_ServerEntity_Event_WindVolume>( uGuid, xRecord ); break;
    case TovakEntityClass_CameraVolume:               Chunk::Create<Tovak_ServerEntity_Event_CameraVolume>( uGuid, xRecord ); break;
    // Two classifications share this type, and the second argument is all that tells them apart
    // here: false for RandomTrigger, true for SecondRandomTrigger. Swapped values would still
    // compile.
    case TovakEntityClass_RandomTrigger:              Chunk::Create<Tovak_ServerEntity_RandomTrigger, false>( uGuid, xRecord ); break;
    case TovakEntityClass_SecondRandomTrigger:        Chunk::Create<Tovak_ServerEntity_RandomTrigger, true>( uGuid, xRecord ); break;
    case TovakEntityClass_DamageSource:               Chunk::Create<Tovak_ServerEntity_DamageSource>( uGuid, xRecord ); break;
    case TovakEntityClass_PositionMarker:             Chunk::Create<Tovak_ServerEntity_PositionMarker>( uGuid, xRecord ); break;
    case TovakEntityClass_PositionOrientationMarker:  Chunk::Create<Tovak_ServerEntity_PositionOrientationMarker>( uGuid, xRecord ); break;
    case TovakEntityClass_TransportPlayer:            Chunk::Create<Tovak_ServerEntity_Event_TransportPlayer>( uGuid, xRecord ); break;
    case TovakEntityClass_CameraEffect:               Chunk::Create<Tovak_ServerEntity_CameraEffect>( uGuid, xRecord ); break;
    case TovakEntityClass_SpawnPoint:                 Chunk::Create<Tovak_ServerEntity_SpawnPoint>( uGuid, xRecord ); break;
    case TovakEntityClass_Radio:                      Chunk::Create<Tovak_ServerEntity_Radio>( uGuid, xRecord ); break;
    case TovakEntityClass_ShadowVolume:               Chunk::Create<Tovak_ServerEntity_Event_ShadowVolume>( uGuid, xRecord ); break;
    case TovakEntityClass_AirLock:                    Chunk::Create<Tovak_ServerEntity_Event_AirLock>( uGuid, xRecord ); break;
    case TovakEntityClass_Angrifier:                  Chunk::Create<Tovak_ServerEntity_Event_Angrifier>( uGuid, xRecord ); break;
    case TovakEntityClass_TimeObject:                 Chunk::Create<Tovak_ServerEntity_TimeObject>( uGuid, xRecord ); break;
    case TovakEntityClass_ProximityTrigger:           Chunk::Create<Tovak_ServerEntity_ProximityTrigger>( uGuid, xRecord ); break;
    case TovakEntityClass_PlayerStatusTrigger:        Chunk::Create<Tovak_ServerEntity_PlayerStatusTrigger>( uGuid, xRecord ); break;
    case TovakEntityClass_MaskingSound:               Chunk::Create<Tovak_ServerEntity_Event_MaskingSound>( uGuid, xRecord ); break;
    // Also listed in GetCreateFlags, so this Create has to work on a machine that isn't the
    // server.
    case TovakEntityClass_BuildingVolume:             Tovak_ServerEntity_BuildingVolume::Create( uGuid, xRecord ); break;
    case TovakEntityClass_AISpeech:                   Chunk::Create<Tovak_ServerEntity_Event_AISpeech>( uGuid, xRecord ); break;
    // This has its own Create too but isn't in GetCreateFlags: the two matters are independent.
    case TovakEntityClass_AIMiscData:                 Tovak_ServerEntity_AIMiscData::Create( uGuid, xRecord ); break;
    case TovakEntityClass_Volume:                     Chunk::Create<Tovak_ServerEntity_MultiplayerVolume>( uGuid, xRecord ); break;
    case TovakEntityClass_SoundVolumeModifier:        Chunk::Create<Tovak_ServerEntity_SoundVolume_Modifier>( uGuid, xRecord ); break;

    // Goals
    case TovakEntityClass_GoalHold:                   Chunk::Create<Goal, TovakGoalKind_Hold>( uGuid, xRecord ); break;
    // Seven goals share one type, and the kind is the template argument. The kinds are separate
    // constants from the classifications, so each case translates one into the other by hand, and
    // a wrong pair would compile.
    case TovakEntityClass_GoalPatrol:                 Chunk::Create<Goal, TovakGoalKind_Patrol>( uGuid, xRecord ); break;
    case TovakEntityClass_GoalHalt:                   Chunk::Create<Goal, TovakGoalKind_Halt>( uGuid, xRecord ); break;
    case TovakEntityClass_GoalGoTo:                   Chunk::Create<Goal, TovakGoalKind_GoTo>( uGuid, xRecord ); break;
    case TovakEntityClass_GoalUse:                    Chunk::Create<Goal, TovakGoalKind_Use>( uGuid, xRecord ); break;
    case TovakEntityClass_GoalFollow:                 Chunk::Create<Goal, TovakGoalKind_Follow>( uGuid, xRecord ); break;
    case TovakEntityClass_GoalChangeTeam:             Chunk::Create<Goal, TovakGoalKind_ChangeTeam>( uGuid, xRecord ); break;
    // The group goals pass the same kinds to another type, so GoalHold and GroupGoalHold both use
    // TovakGoalKind_Hold. Only five of the seven kinds occur here: Follow and ChangeTeam have no
    // group class in this switch. A new kind needs a decision for each of the two lists.
    case TovakEntityClass_GroupGoalHold:              Chunk::Create<GroupGoal, TovakGoalKind_Hold>( uGuid, xRecord ); break;
    case TovakEntityClass_GroupGoalPatrol:            Chunk::Create<GroupGoal, TovakGoalKind_Patrol>( uGuid, xRecord ); break;
    case TovakEntityClass_GroupGoalHalt:              Chunk::Create<GroupGoal, TovakGoalKind_Halt>( uGuid, xRecord ); break;
    case TovakEntityClass_GroupGoalGoTo:              Chunk::Create<GroupGoal, TovakGoalKind_GoTo>( uGuid, xRecord ); break;
    case TovakEntityClass_GroupGoalUse:               Chunk::Create<GroupGoal, TovakGoalKind_Use>( uGuid, xRecord ); break;

    // Only old levels hold these.
    case MireoEntityClass_Door:                       MIREO_FAIL( "Doors no longer supported" ); break;
    // As with doors, this reports and builds nothing, but break leads to the true at the end, so
    // the caller isn't told that the class is unknown. Without these two cases a door or a lift
    // would fall to the default and give false.
    case MireoEntityClass_Lift:                       MIREO_FAIL( "Lifts no longer supported" ); break;

    // Nothing is reported here; the caller learns of an unknown class only from the false and has
    // to deal with it.
    default: return false;
    }
    // clang-format on
    return true;
}

// Despite the name, the answer is a single yes or no and not a set of flags.
bool Tovak_Chunk_Entity::GetCreateFlags( uint16_t usClassification )
{
    // An unknown class gives false just like a known one that isn't listed, so this can't tell
    // whether a class exists. Glass and building volumes have their own Create, while spawn points
    // and multiplayer volumes go through Chunk::Create, so the way of building doesn't show which
    // classes belong here.
    return usClassification == MireoEntityClass_Glass || usClassification == TovakEntityClass_SpawnPoint ||
           usClassification == TovakEntityClass_BuildingVolume || usClassification == TovakEntityClass_Volume;
}
