#pragma once

// The one place where the server turns a hit into lost health. The health falls at once; the target's reaction and the message to
// the clients wait in Tovak_Damage_Cache until the shot is done, the frame ends, or a bullet camera arrives. A hit may set off
// an explosive, so all of this can be entered again from within. Main thread only.

#include "Damage/Tovak_DamageBlock_System.h"
#include "Damage/Tovak_Damage_Message.h"

class Tovak_ServerEntity_PhysicalObject;

class Tovak_Damage_System
{
public:
    using Object = Tovak_ServerEntity_PhysicalObject;

    static constexpr Mireo_Vector_3 UP = { 0.0f, -1.0f, 0.0f }; // the direction and normal of a hit that has none
    static constexpr uint8_t MATERIAL_OF_BODIES = 7;

    // ---- Life and frame ----

    static void Initialise(); // for each game
    static void End();        // drops what waits
    static void Update();     // on the server, after the entities

    // ---- Hits ----

    // The impact's direction is a unit vector, and its damage 0. xSource: the muzzle, or the centre of the blast. Without
    // bDeliver the clients are told only of a hit that kills.
    static void ApplyDamage( const Tovak_DamageBlock& xBlock, const Tovak_ImpactData& xImpact, uint32_t uTarget,
                             const Mireo_Vector_3& xSource, bool bDeliver = true );
    static void ApplyFallingDamage( float fAmount, uint32_t uHuman );

    // No target is the level.
    static void QueueImpact( const Object* pxTarget, const Tovak_ImpactData& xImpact, bool bDeliver = true );
    static void DeliverImpact( Object* pxTarget, const Tovak_ImpactData& xImpact, bool bSend = true );

    static void FlushUnlessHeldBack(); // by a bullet camera

    static bool IsExplosiveAttachment( Tovak_Attachment_Type eType, bool bCountSmoke );
    static void NotifyDirectorOfWound( const Object& xTarget );

    // A hit has earned a bullet camera. Whoever wants to know clears it before a shot's hits.
    static inline bool s_bBulletCameraRequested = false;

    // ---- Blasts, fires and wheels (Tovak_Damage_System_Area.cpp) ----

    // Effect, damage, scorch mark and noise. iExplosionKind is the effect's template. uIgnore gives no cover; uDirectHit is
    // killed.
    static void Detonate( const Mireo_Vector_3& xPosition, int iBlockType, int iExplosionKind, Tovak_Item_Type eWeaponType,
                          uint32_t uAttacker, uint32_t uIgnore = MIREO_GUID_UNREGISTERED,
                          uint32_t uDirectHit = MIREO_GUID_UNREGISTERED );
    static void ApplyExplosion( const Mireo_Vector_3& xPosition, int iBlockType, Tovak_Item_Type eWeaponType, uint32_t uAttacker,
                                uint32_t uIgnore, uint32_t uDirectHit, bool bIncludeNPCs ); // the damage alone
    static void OnEffectExplosion( uint32_t uExplosionEntity );                             // one of the level's has gone off
    static void ApplyFireDamage( const Mireo_Vector_3& xPosition, int iBlockType, uint32_t uAttacker ); // a quarter second's
    static void AddVehicleCrush( uint32_t uHuman ); // in every frame in which a vehicle pushes him

    // Metres. Within the inner radius a blast does its full damage.
    static float GetBlastOuterRadius( int iBlockType );
    static float GetBlastInnerRadius( int iBlockType );

    // ---- To the clients, and there (Tovak_Damage_System_Messages.cpp) ----

    static void SendImpactMessage( const Tovak_ImpactData& xImpact, uint32_t uTarget ); // MIREO_GUID_UNREGISTERED: the level
    static void SendDecalMessage( const Tovak_Message_Decal& xDecal );
    static void SendExplosionMessage( const Mireo_Vector_3& xPosition, float fRadius, int iExplosionKind );
    static void SendKilledMessage( uint32_t uKilledPlayer, uint32_t uKiller );
    static void SendItemLossMessage( Tovak_Item_Type eType, int iBone, uint32_t uPlayer );

    static void HandleImpactMessage( const Mireo_Message* pxMessage ); // one without a target
    static void HandleExplosionMessage( const Mireo_Message* pxMessage );
    static void HandleDecalMessage( const Mireo_Message* pxMessage );

private:
    static void TellOfDamage( Object& xTarget, const Tovak_ImpactData& xHit, bool bWasWounded );

    static void ResetAreaDamage();
    static void UpdateFires();
    static void UpdateVehicleCrush();

    // Tovak_Damage_System_Score.cpp
    static void ScoreHit( const Object& xTarget, const Tovak_ImpactData& xImpact, float fHealthLost );
    static void ScoreExplosiveAttachmentHit( const Object& xTarget, const Tovak_ImpactData& xImpact );
};
