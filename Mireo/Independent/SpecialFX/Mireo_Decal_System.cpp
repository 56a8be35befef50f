/*
 * Cuts flat marks out of the level's triangles and hands the pieces to the platform's decal
 * system, which keeps and draws them. AddDecal builds a box around the point of impact from the
 * game's template, gathers the triangles near it, and has each one that faces the mark clipped to
 * the box's six planes. What remains gets texture coordinates from its place in the box and goes
 * on as a triangle strip. The templates come through optional hooks of the project, and
 * ClipPolygonToPlane is public so that other code can clip with it too.
 */
#include "SpecialFX/Mireo_Decal_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "SpecialFX/Mireo_Platform_Decal_System.h"
#include "SpecialFX/Mireo_ProjectEffectHooks.h"

namespace
{
// About 88.9 degrees from the mark's normal; triangles turned farther than that, or facing away,
// get no mark.
constexpr float DECAL_LEAST_FACING = 0.02f; // cosine; a surface that is seen edge-on would show streaks
// Three corners and six planes make nine at most, so one place is spare.
constexpr size_t DECAL_MAX_CORNERS = 10;    // a triangle gains at most one at each of six planes

using Mireo_DecalPolygon = std::array<Mireo_Vector_3, DECAL_MAX_CORNERS>;

// The axes are those of the texture's u and v, and the normal.
struct Mireo_DecalBox
{
    Mireo_Vector_3 m_xCentre;
    Mireo_Matrix_3x3 m_xAxes;
    Mireo_Vector_3 m_xHalfSize;
};

// With distances of 3 inside and -1 outside the share is 3 / 4, so the crossing lies three
// quarters of the way out.
Mireo_Vector_3 Decal_FindCrossing( const Mireo_Vector_3& xInside, float fInsideDistance, const Mireo_Vector_3& xOutside,
                                   float fOutsideDistance )
{
    // The distances differ in sign, so the share always lies between 0 and 1.
    return xInside + ( xOutside - xInside ) * ( fInsideDistance / ( fInsideDistance - fOutsideDistance ) );
}

size_t Decal_ClipToBox( const Mireo_CollisionTriangle& xTriangle, const Mireo_DecalBox& xBox, Mireo_DecalPolygon& axCorners )
{
    std::ranges::copy( xTriangle.m_axVertex, axCorners.begin() );
    size_t uCorners = std::size( xTriangle.m_axVertex );
    for ( int iPlane = 0; iPlane < 6 && uCorners > 0; ++iPlane )
    {
        // Two planes for each axis, their normals pointing into the box from opposite sides. With
        // the centre at 5 on an axis and a half size of 2, the first has offset -3 and keeps what
        // lies from 3 up; the second has offset 7 and keeps what lies up to 7.
        const Mireo_Vector_3 xNormal = xBox.m_xAxes.GetColumn( iPlane / 2 ) * ( iPlane % 2 ? -1.0f : 1.0f );
        const float fOffset = xBox.m_xHalfSize[iPlane / 2] - Mireo_Vector_3::DotProduct( xNormal, xBox.m_xCentre );
        // Clipping reads its input while it writes its output, so it works from a copy; in place
        // it would overwrite corners it still has to read.
        const Mireo_DecalPolygon axBefore = axCorners;
        uCorners = Mireo_Decal_System::ClipPolygonToPlane( std::span( axBefore ).first( uCorners ), axCorners, xNormal, fOffset );
    }
    return uCorners;
}

void Decal_MarkTriangle( const Mireo_CollisionTriangle& xTriangle, const Mireo_DecalBox& xBox,
                         const Mireo_DecalTemplate& xTemplate )
{
    Mireo_DecalPolygon axCorners = {};
    const size_t uCorners = Decal_ClipToBox( xTriangle, xBox, axCorners );
    if ( uCorners == 0 )
        return;

    std::array<Mireo_DecalVertex, DECAL_MAX_CORNERS> axStrip;
    // Five corners come out as 0, 1, 4, 2, 3. The remainder matters for the first alone, where the
    // index would otherwise be one past the last corner.
    for ( size_t u = 0; u < uCorners; ++u )
    {
        // A strip takes them in the order first, second, last, third, last but one ...
        const Mireo_Vector_3& xCorner = axCorners[u % 2 ? ( u + 1 ) / 2 : ( uCorners - u / 2 ) % uCorners];
        // In the box's own axes each coordinate runs from minus to plus its half size, which maps
        // to 0 to 1: with a half size of 2, a local x of 1 gives 0.75. That share is then scaled
        // into the template's part of the texture.
        const Mireo_Vector_3 xLocal = xBox.m_xAxes.InverseRotate( xCorner - xBox.m_xCentre );
        const Mireo_Vector_2 xInPart = { xTemplate.m_xTextureSize.x * ( xLocal.x / xBox.m_xHalfSize.x + 1 ) / 2,
                                         xTemplate.m_xTextureSize.y * ( xLocal.y / xBox.m_xHalfSize.y + 1 ) / 2 };
        axStrip[u] = { xCorner, xTemplate.m_xTextureOffset + xInPart };
    }
    Mireo_Platform_Decal_System::AddPolygon( std::span( axStrip ).first( uCorners ), xTemplate );
}

const Mireo_DecalTemplate* Decal_GetTemplate( int iType )
{
    return g_xProjectEffectHooks.m_pfnGetDecalTemplate ? g_xProjectEffectHooks.m_pfnGetDecalTemplate( iType ) : nullptr;
}
}

void Mireo_Decal_System::Initialise()
{
    RemoveAllDecals();
    if ( g_xProjectEffectHooks.m_pfnSetUpDecalTemplates )
        g_xProjectEffectHooks.m_pfnSetUpDecalTemplates();
}

void Mireo_Decal_System::AddDecal( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xNormal, int iType, float fScale,
                                   float fAngle )
{
    const Mireo_DecalTemplate* const pxTemplate = Decal_GetTemplate( iType );
    // Written as a negation so that a scale that is not a number is refused as well. The half
    // sizes must not become 0, since the texture coordinates are divided by them.
    if ( !MIREO_VERIFY( pxTemplate, "null decal template" ) || !( fScale > 0.0f ) )
        return;

    if ( pxTemplate->m_uFlags & Mireo_DecalTemplate::FLAG_RANDOM_ANGLE )
        fAngle = Mireo_Platform_Maths::RandomUnit() * Mireo_Maths::Deg360;
    // The box is first aligned with the normal and then turned about it, so the angle spins the
    // mark without tilting it. The scale applies to the depth too, so a larger mark also reaches
    // farther before and behind the surface.
    const Mireo_DecalBox xBox = { xPosition,
                                  Mireo_Quat::FromAxisAngle( fAngle, xNormal.Normalised() ).ToMatrix() *
                                      Mireo_Platform_Maths::MatrixFromDirection( xNormal ),
                                  Mireo_Vector_3{ pxTemplate->m_fHalfSizeU, pxTemplate->m_fHalfSizeV, pxTemplate->m_fHalfDepth } *
                                      fScale };

    // The upright box around the turned one is larger than it, so some gathered triangles may miss
    // the mark; they clip down to no corners and are dropped. The result is read from the dynamics
    // system straight afterwards, so no other gathering may come between.
    Mireo_Dynamics_System::GetLevelTrianglesForDecal(
        Mireo_AABB::FromCentre( {}, xBox.m_xHalfSize ).Transformed( xBox.m_xAxes, xPosition ) );
    for ( const Mireo_CollisionTriangle& xTriangle : Mireo_Dynamics_System::GetGatheredTriangles() )
    {
        if ( Mireo_Vector_3::DotProduct( xTriangle.m_xNormal, xNormal ) > DECAL_LEAST_FACING )
            Decal_MarkTriangle( xTriangle, xBox, *pxTemplate );
    }
}

void Mireo_Decal_System::RemoveAllDecals()
{
    Mireo_Platform_Decal_System::RemoveAll();
}

void Mireo_Decal_System::Render()
{
    Mireo_Platform_Decal_System::Render();
}

void Mireo_Decal_System::WarmUp()
{
    // Types are expected to count up from 0 without a gap: the first one without a template ends
    // the loop.
    for ( int iType = 0; const Mireo_DecalTemplate* pxTemplate = Decal_GetTemplate( iType ); ++iType )
        Mireo_Platform_Decal_System::WarmUp( pxTemplate->m_iTextureID );
}

size_t Mireo_Decal_System::ClipPolygonToPlane( std::span<const Mireo_Vector_3> axCorners, std::span<Mireo_Vector_3> axClipped,
                                               const Mireo_Vector_3& xNormal, float fOffset )
{
    size_t uKept = 0;
    const auto fnKeep = [&]( const Mireo_Vector_3& xCorner ) {
        // Corners beyond the room given are dropped, so the count returned always fits the output.
        if ( uKept < axClipped.size() )
            axClipped[uKept++] = xCorner;
    };

    // Each step takes the edge that ends at corner u, the first being the one from the last corner
    // back to corner 0. A crossing is stored before the corner it leads to, which keeps the
    // winding. An empty polygon never enters the loop, so there is no remainder by zero.
    for ( size_t u = 0; u < axCorners.size(); ++u )
    {
        const Mireo_Vector_3& xFrom = axCorners[( u + axCorners.size() - 1 ) % axCorners.size()];
        const Mireo_Vector_3& xTo = axCorners[u];
        const float fFrom = Mireo_Vector_3::DotProduct( xNormal, xFrom ) + fOffset;
        const float fTo = Mireo_Vector_3::DotProduct( xNormal, xTo ) + fOffset;
        if ( fFrom >= 0.0f && fTo < 0.0f )
            fnKeep( Decal_FindCrossing( xFrom, fFrom, xTo, fTo ) );
        // The inside corner goes first here as well, so two triangles that walk a shared edge in
        // opposite directions work out the same crossing and leave no crack.
        if ( fFrom < 0.0f && fTo >= 0.0f )
            fnKeep( Decal_FindCrossing( xTo, fTo, xFrom, fFrom ) );
        if ( fTo >= 0.0f )
            fnKeep( xTo );
    }
    return uKept;
}
