#pragma once

// A point light. Static photons are made from the level's lights and light what moves. Dynamic ones (muzzle flashes, carried
// lamps) light the level too: their owner creates one, writes its fields whenever he likes, and releases it before the engine's
// reset. Which of them light a place: Mireo_LightingSolution. Main thread only.

#include "Core/Mireo_AABB_Tree.h"
#include "Core/Mireo_Mempool.h"
#include "Core/Mireo_Types.h"

class Mireo_Photon
{
public:
    enum Flags : uint32_t
    {
        FLAG_ACTIVE = 0x1,
        FLAG_HAS_BOX = 0x8,
        FLAG_DARK = 0x10,   // a static photon that dims, by its red value
        FLAG_STATIC = 0x20, // is dimmed by dark ones
    };

    // Life of the system, through Mireo_Lighting_System
    static void Initialise();
    static void Reset(); // the static photons must be gone
    static void Shutdown();
    static void SetStaticPhotons( std::vector<Mireo_Photon> axPhotons );

    static Mireo_Photon* Create(); // active, and without a range; null when memory has run out
    static void Release( Mireo_Photon* pxPhoton );

    void SetBox( const Mireo_AABB& xBox ) { m_xBox = xBox; } // it counts with FLAG_HAS_BOX

    float GetFalloff( const Mireo_Vector_3& xPoint ) const; // from 1 at its centre to 0 at its range
    Mireo_AABB GetCube( float fHalfWidth ) const
    {
        return Mireo_AABB::FromCentre( m_xPosition, { fHalfWidth, fHalfWidth, fHalfWidth } );
    }

    static inline bool s_bStaticPhotonsLight = true; // off while something is drawn that doesn't stand in the level

    static uint32_t GetNumberOfStaticPhotons() { return static_cast<uint32_t>( s_pxStaticPhotonStorage.size() ); }

    Mireo_Vector_3 m_xPosition = {};
    float m_fRange = 0.0f;
    Mireo_Vector_3 m_xColour = {}; // red, green, blue; 0.5 shows a texture at its own brightness
    int m_iHandle = MIREO_INVALID_HANDLE;
    Mireo_AABB m_xBox = {};
    uint32_t m_uFlags = 0;

private:
    friend class Mireo_LightingSolution;

    Mireo_AABB GetTreeBox() const;

    static Mireo_Mempool<Mireo_Photon> s_xDynamicPhotons;
    static std::vector<Mireo_Photon> s_pxStaticPhotonStorage;
    static inline Mireo_AABB_Tree s_pxStaticPhotonTree;
    static inline uint32_t s_uStaticGeneration = 1; // changes with the static photons: older pointers to them are void
};
