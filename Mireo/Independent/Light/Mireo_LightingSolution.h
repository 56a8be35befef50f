#pragma once

// Which photons light a box, strongest first. There is one current solution, which every query overwrites: read it at once.
// An object of this class is a cached solution, kept by an animation or a shape instance. It holds static photons only, and
// drops them by itself when the level's lights change; dynamic ones come and go, and are gathered at every use.
// Allocates nothing. Main thread only.

#include "Core/Mireo_Maths.h"

#include <span>

class Mireo_Photon;

inline constexpr uint32_t MIREO_LIGHTING_SOLUTION_MAX_PHOTON = 3;
inline constexpr uint32_t MIREO_MAX_CURRENT_PHOTONS = 32;

struct Mireo_WeightedPhoton
{
    const Mireo_Photon* m_pxPhoton;
    float m_fWeight; // its brightness at the centre of the query
};

// Red, green, blue.
struct Mireo_LightAtPoint
{
    Mireo_Vector_3 m_xTotal;
    Mireo_Vector_3 m_xStrongest;
};

class Mireo_LightingSolution
{
public:
    // ---- The current solution

    // Without bRestart the photons join those that it holds.
    static void Compute( const Mireo_AABB& xBox, const Mireo_Vector_3& xCentre, bool bIncludeStaticPhotons,
                         bool bIncludeDynamicPhotons, uint32_t uMaxNumberOfPhotons, bool bRestart = true );
    static void ClearCurrent();

    static std::span<const Mireo_WeightedPhoton> GetPhotons();
    static float GetTotalWeight();
    static float GetLightScale(); // 1, or less within a dark photon

    // These come with the light scale in them, where it applies.
    static Mireo_Vector_3 GetColour( const Mireo_Photon& xPhoton );
    static float GetAmbientRed();
    static float GetAmbientGreen();
    static float GetAmbientBlue();

    static void GetLightAtPoint( const Mireo_Vector_3& xPoint, Mireo_LightAtPoint& xLight );

    // It tests the cube around the sphere; touching counts.
    static bool SphereTouchesBox( const Mireo_AABB& xBox, const Mireo_Photon& xPhoton, float fRadius );

    // ---- A cached one

    void Init( bool bWantsStatic, bool bWantsDynamic ); // which kinds of photon it answers for without another Update
    void Invalidate();                                  // its owner has moved

    // Both make it the current solution; Apply for the box of the last Update.
    void Apply() const;
    void Update( const Mireo_AABB& xBox, const Mireo_Vector_3& xCentre, bool bStatic, bool bDynamic,
                 uint32_t uMaxNumberOfPhotons );

    bool IsComplete() const { return HasStaticPart() && m_bDynamicValid; } // Apply gives both kinds

private:
    bool HasStaticPart() const;
    void KeepStaticPart();

    Mireo_WeightedPhoton m_axStaticPhotons[MIREO_LIGHTING_SOLUTION_MAX_PHOTON] = {};
    uint32_t m_uNumberOfStaticPhotons = 0;
    float m_fLightScale = 1.0f;
    uint32_t m_uStaticGeneration = 0; // of the photons that it points to; 0 for none

    Mireo_AABB m_xBox = {};
    Mireo_Vector_3 m_xCentre = {};
    uint32_t m_uMaxNumberOfPhotons = MIREO_LIGHTING_SOLUTION_MAX_PHOTON;

    bool m_bWantsStatic = false;
    bool m_bWantsDynamic = false;
    bool m_bDynamicValid = false;
};
