#pragma once

// The question and the answer of every ray test. A query starts from an answer cleared to its maximum length. A test takes a hit
// only when it is nearer than the one the answer holds, and writes only the fields it knows; so after any number of tests the
// answer holds the nearest hit of all.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

class Mireo_AnimationAttachment;

inline constexpr float MIREO_LOS_MAX_DISTANCE = Mireo_Maths::LargeFloat; // no limit

struct Mireo_LOS_InputData
{
    Mireo_Vector_3 m_xStart = {};
    Mireo_Vector_3 m_xDirection = {};                   // a unit vector: distances are counted in its length
    uint32_t m_uIgnoreEntity = MIREO_GUID_UNREGISTERED; // the ray passes through this one
    float m_fMaxLength = MIREO_LOS_MAX_DISTANCE;
    bool m_bBoundingBoxOnly = false; // objects answer with their box, not their polygons or bones
    bool m_bMeetsUnseen = false;     // the level's polygons that rays pass stop it too

    // Of no length, and without a direction, where the two are the same.
    static Mireo_LOS_InputData Between( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo,
                                        uint32_t uIgnoreEntity = MIREO_GUID_UNREGISTERED )
    {
        Mireo_LOS_InputData xRay = { xFrom, xTo - xFrom, uIgnoreEntity };
        xRay.m_fMaxLength = xRay.m_xDirection.Normalise();
        return xRay;
    }

    constexpr void Set( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xDirection, uint32_t uIgnoreEntity, float fMaxLength )
    {
        *this = { xStart, xDirection, uIgnoreEntity, fMaxLength };
    }

    constexpr Mireo_Vector_3 GetPointAt( float fDistance ) const { return m_xStart + m_xDirection * fDistance; }
};

// "{ fDistance }" is the cleared answer for that distance.
struct Mireo_LOS_OutputData
{
    float m_fDistanceToIntersection = MIREO_LOS_MAX_DISTANCE;
    bool m_bHitWorld = false;
    uint32_t m_uHitEntity = 0;                                    // 0: none
    int m_iHitBoneID = -1;                                        // -1: none
    const Mireo_AnimationAttachment* m_pxHitAttachment = nullptr; // not owned
    int16_t m_sMaterialID = MIREO_MATERIAL_NONE;
    uint16_t m_usPolyFlags = 0;
    Mireo_Vector_3 m_xHitNormal = {}; // in the world's axes
};
