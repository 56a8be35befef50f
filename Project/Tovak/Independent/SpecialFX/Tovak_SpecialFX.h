#pragma once

// Ties the game's events to the engine's effects: it chooses the templates for impacts, blasts, muzzles and tracers, plays their
// sounds, keeps fires crackling, and shakes the local players' views. It only shows and sounds, on every machine, and changes
// nothing in the game. What is created may be null: there is no such template, or no room. Main thread only.

#include "Core/Mireo_Maths.h"
#include "Weapons/Tovak_Item_Type.h"

class Mireo_Explosion;
class Mireo_Extended_Particle_Generator;
class Mireo_Extended_Particle;

class Tovak_SpecialFX
{
public:
    using ParticleCallback = void ( * )( Mireo_Extended_Particle* pxParticle );

    // ---- Life and frame, from the effects manager ----

    static void InstallHooks(); // before the engine starts
    static void Initialise();
    static void Shutdown();
    static void Reset();
    static void Restart(); // of the same level, or a saved game of it: what only the level's file brings stays
    static void Update();

    static void SelectMissionExplosionSound(); // when a mission's play starts

    // ---- Creating ----

    static Mireo_Explosion* CreateExplosion( const Mireo_Vector_3& xPosition, int iTemplateID, const Mireo_Vector_3& xDirection,
                                             bool bWithSound, ParticleCallback pfnCallback = nullptr );
    static void CreateBlast( const Mireo_Vector_3& xPosition, int iTemplateID ); // sounds; under water one sees only a fountain
    static Mireo_Explosion* CreateImpactExplosion( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection,
                                                   int iMaterialType ); // the direction is the bullet's
    static Mireo_Explosion* CreateBloodEffect( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection );
    static Mireo_Explosion* CreateArtilleryExplosion( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection,
                                                      int iArtilleryType, bool bWithSound );

    // The particles move on by *pxOwnerMotion each step, if it is given: it must outlive them. The second muzzle is a launcher's
    // back.
    static void CreateMuzzleFlash( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection, uint32_t uShooter,
                                   const Mireo_Vector_3* pxOwnerMotion, Tovak_Item_Type eWeaponType, bool bSecondMuzzle );
    static Mireo_Extended_Particle_Generator* CreateTracer( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo );

    static void OnExplosionEntity( uint32_t uGuid ); // the client half of one of the level's explosions has gone off

    // ---- Sounds and shakes ----

    static void ShakeLocalPlayers( int iTemplateID, const Mireo_Vector_3& xPosition, float fRadius );
    static void StopExplosionSounds( int iTemplateID );
    static void StopArtillerySounds( int iArtilleryType );
    static void ShiftLoopingSoundPitch( float fDelta );

    // ---- Questions ----

    static Mireo_Explosion* FindExplosion( uint32_t uEffectID );

    static int GetSoundEntryIndex( int iTemplateID ); // -1: it is silent
    static int GetShakeClass( int iTemplateID );      // 0: none
    static bool HasFollowUpSound( int iTemplateID );
    static int GetMuzzleFlashTemplate( Tovak_Item_Type eWeaponType, bool bSecondMuzzle );
    static int GetArtilleryExplosionTemplate( int iArtilleryType ); // 0: none

    // The Tovak_DamageBlock_Type of its blast, and of a second in its flames.
    static int GetExplosionDamageType( int iTemplateID );
    static int GetBurningDamageType( int iTemplateID );

    // Of the current mission; one without rain has a texture too.
    static const char* GetRainTextureName();
    static const char* GetRainParticleTextureName();

private:
    // Tovak_SpecialFX_Sounds.cpp
    static void ResetSounds();
    static void UpdateSounds();
    static void PlayExplosionSound( const Mireo_Vector_3& xPosition, int iTemplateID ); // if it has one; and its shake
    static bool AddRecentlyPlayedSound( int iEntry ); // false when that kind has sounded often enough
    static void PlaySoundEntry( int iEntry, const Mireo_Vector_3& xPosition );
    static bool PlayMissionExplosionSound( uint32_t uGuid, const Mireo_Vector_3& xPosition ); // false when it has none
    static float GetSoundRange( int iEntry );

    static void ResetState();
    static void UpdateDelayedExplosions();
    static void SetOffDelayedExplosion( uint32_t uGuid );
};
