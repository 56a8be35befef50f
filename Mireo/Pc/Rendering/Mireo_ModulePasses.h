#pragma once

// Draws the level's modules for the camera that is set up when the object is made. Each is built up in the back buffer, pass by
// pass: its baked light, then every dynamic photon near it added, then its textures multiplied over that. The later passes meet
// exactly the pixels of the first. Water comes last of all.
//
// Most strips are solid and far from any photon. They get the same colours in one pass, before all the others.

#include "Rendering/Direct3D8_Types.h"
#include "Rendering/Mireo_ModuleRenderData.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_RenderStates.h"

class Mireo_Photon;
struct Mireo_Material;
struct Mireo_ModuleLook;
struct Mireo_ModuleTextures;

// How far its moving surfaces have got.
struct Mireo_ModuleMotion
{
    float m_fWaterScroll, m_fSurfaceScroll; // 0 to 1
    float m_fFirstWavePhase, m_fSecondWavePhase;
};

// The four planes through the camera that bound its picture. Without a matrix it sees everything.
class Mireo_ViewPlanes
{
public:
    Mireo_ViewPlanes() = default;
    explicit Mireo_ViewPlanes( const D3DMATRIX& xViewProjection )
    {
        // A point is in the picture while its x and y lie between -w and w.
        const auto& m = xViewProjection.m;
        for ( int iPlane = 0; iPlane < std::ssize( m_axPlanes ); ++iPlane )
        {
            const auto fnGet = [&]( int iRow ) { return m[iRow][3] + ( iPlane % 2 ? -1 : 1 ) * m[iRow][iPlane / 2]; };
            m_axPlanes[iPlane] = { { fnGet( 0 ), fnGet( 1 ), fnGet( 2 ) }, fnGet( 3 ) };
        }
    }

    // False when all of it lies beyond one of them.
    bool operator()( const Mireo_AABB& xBox ) const
    {
        return !xBox.IsEmpty() && std::ranges::none_of( m_axPlanes, [&]( const Plane& xPlane ) {
            const auto& [fX, fY, fZ] = xPlane.m_xInwards;
            const Mireo_Vector_3 xInnermost = xBox.GetCorner( ( fX > 0 ) | ( fY > 0 ) << 1 | ( fZ > 0 ) << 2 );
            return Mireo_Vector_3::DotProduct( xPlane.m_xInwards, xInnermost ) + xPlane.m_fOffset < 0.0f;
        } );
    }

private:
    struct Plane
    {
        Mireo_Vector_3 m_xInwards;
        float m_fOffset;
    };
    Plane m_axPlanes[4] = {};
};

class Mireo_ModulePasses
{
public:
    using Module = Mireo_ModuleRenderData::Module;

    Mireo_ModulePasses( const Mireo_ViewPlanes& fnIsInView, const Mireo_ModuleMotion& xMotion, bool bRaining,
                        const Mireo_Vector_2& xSplashOffset );
    static void ClearLevel();

    // Between them they draw all but its water, lit by the current lighting solution. False when there was nothing to draw.
    bool DrawInOnePass( const Module& xModule ) const;
    bool DrawInPasses( const Module& xModule ) const;

    static void BeginWater( const Mireo_ModuleMotion& xMotion );
    static void DrawWater( const Module& xModule );

    static inline Mireo_ModuleStatistics s_xStatistics; // whoever begins a frame resets it

private:
    bool ChooseStrips( const Module& xModule, bool bForOnePass ) const;
    void DrawBakedLight() const;
    void DrawLeavesAside( const Mireo_ModuleStrip& xStrip ) const;
    void DrawPhotons() const;
    void SetPhoton( const Mireo_Photon& xPhoton ) const;
    void DrawTexture( const Mireo_ModuleStrip& xStrip ) const;
    Mireo_ModuleLook SetTextures( const Mireo_Material& xMaterial ) const;

    const Mireo_ModuleTextures& m_xTextures;
    const Mireo_ViewPlanes m_fnIsInView;
    const D3DMATRIX m_xInverseView, m_xScroll, m_xSplash;
    D3DMATRIX m_xSphereMap;
    bool m_bRaining;
};
