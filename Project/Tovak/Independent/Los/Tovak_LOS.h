#pragma once

// Every ray of the game: what sees what, and what a bullet hits. The level is tested first, then the client objects that are
// nearer than its hit, as Tovak_Space_Partitioning_ObjectMap had them at its last Update.
//
// The answers are shared: read or copy them before the next query. An object's LineCheck must not start a query of its own here;
// for its nested tests there is GetClearedOutput. Nothing is allocated. Main thread only.

#include "Los/Tovak_LOS_BulletHit.h"

class Tovak_ClientEntity_PhysicalObject;

inline constexpr int TOVAK_LOS_MAX_BULLET_HITS = 5;

class Tovak_LOS
{
public:
    // ---- Sight ----

    // Blockers only: people are looked through, and with a limited length any wall in reach is the answer.
    //
    //                        m_bHitWorld  m_uHitEntity
    //     an object          false        its GUID
    //     nothing            false        uTarget
    //     a wall             true         0
    //     a wall, unlimited  false        uTarget; only the distance tells
    //
    // So to learn whether the way to a target is free, limit the length to his distance. No target is MIREO_GUID_UNREGISTERED.
    static const Mireo_LOS_OutputData& TestWorldAndEntities( const Mireo_LOS_InputData& xInput, uint32_t uTarget,
                                                             bool bBlockersOnly );

    // Its second half, on an answer of the caller's.
    static void TestEntities( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput, uint32_t uTarget,
                              bool bBlockersOnly );

    // One object and nothing else; the answer is in s_xData.
    static bool TestEntity( const Mireo_LOS_InputData& xInput, uint32_t uGuid );

    // ---- Bullets ----

    // Fills s_axBulletHit. A bullet passes through glass, rats and static objects of some materials, and through people when told
    // to. With bBulletTest the dead are hit too. uIgnoreEntity is left out as well as the input's own.
    static void BulletLOSTest( const Mireo_LOS_InputData& xInput, bool bHumansPass, bool bBulletTest, uint32_t uIgnoreEntity );

    // Where a bullet leaves an object: tests backwards, from fOffset + fLength along the direction to fOffset, and the answer's
    // distance counts from that far end. Without a hit the answer is null.
    static bool TestEntityFromPoint( const Mireo_Vector_3& xPoint, const Mireo_Vector_3& xDirection, float fOffset, float fLength,
                                     uint32_t uGuid, const Mireo_LOS_OutputData*& pxOutput );

    // ---- Water ----

    // Where that way enters a water, or its end if it doesn't. Bodies and all other rays pass the surface, down to the bed.
    static Mireo_Vector_3 FindWaterSurface( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo );

    // ---- Answers ----

    static inline Mireo_LOS_OutputData s_xData;

    // [0] is where the bullet ended, and is always valid. The others are the nearest four that it passed through, in no order and
    // with gaps: ask each whether it IsValid.
    static inline Tovak_LOS_BulletHit s_axBulletHit[TOVAK_LOS_MAX_BULLET_HITS];
    static inline int s_iNumBulletHits = 0;

    static void ResetOutput( float fMaxDistance ); // s_xData

    // ---- For the objects ----

    static Mireo_LOS_OutputData& GetClearedOutput( float fMaxDistance ); // not s_xData, which holds the nearest hit so far

    static inline bool s_bBulletTest = false; // during a query: the dead can be hit

    // ---- For the object map ----

    static bool CanHit( const Mireo_LOS_InputData& xInput, const Tovak_ClientEntity_PhysicalObject& xObject );

    // One object within BulletLOSTest. True when it stops the bullet, whose range then ends there.
    static bool LOSTest( const Mireo_LOS_InputData& xInput, Tovak_ClientEntity_PhysicalObject& xObject, float& fMaxRange );

    static inline bool s_bUsePartition = true; // else every query tries every object

private:
    static bool LineCheckEntity( const Mireo_LOS_InputData& xInput, uint32_t uGuid );

    static bool PassesThrough( const Tovak_ClientEntity_PhysicalObject& xObject );
    static int FindBulletHitSlot( float fDistance ); // TOVAK_LOS_MAX_BULLET_HITS: no room
    static void RefineHitsOnHumans( const Mireo_LOS_InputData& xInput );

    static inline Mireo_LOS_OutputData s_xNestedData;
    static inline bool s_bHumansPassBullets = false;
    static inline uint32_t s_uBulletIgnoreEntity = MIREO_GUID_UNREGISTERED;
};
