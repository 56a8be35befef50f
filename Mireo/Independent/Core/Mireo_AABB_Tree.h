#pragma once

// A bounding-box hierarchy over objects that don't move, which it knows by their index. Queries keep no state and allocate
// nothing, so a callback may start another one. A tree that was never created finds nothing.

#include "Core/Mireo_LOS_Data.h"
#include "Core/Mireo_Maths.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

class Mireo_AABB_Tree
{
public:
    static constexpr size_t MAX_OBJECTS = 65535;

    // Objects are sorted by their centres: the middles of their boxes, unless one is given for each. Neither list is kept.
    // Creating the tree again reuses its memory.
    bool Create( std::span<const Mireo_AABB> axBoxes, std::span<const Mireo_Vector_3> axCentres = {} );
    void Destroy() { *this = {}; }
    bool IsEmpty() const { return m_ausObjects.empty(); }

    // Calls bool fnHit( uint16_t ) for every object whose box meets this one, until it returns false; so does TestBox then.
    // Boxes that only touch don't meet, except in a tree of one object.
    template <class Hit> bool TestBox( const Mireo_AABB& xBox, Hit&& fnHit ) const;

    // The same for a box that is to find what it touches, or is a single point.
    template <class Hit> bool TestTouchingBox( const Mireo_AABB& xBox, Hit&& fnHit ) const
    {
        return TestBox( xBox.Grown( TOUCH_MARGIN ), fnHit );
    }

    // Calls void fnHit( uint16_t ) for every object whose box the ray meets within fNearest, which fnHit may lower. Near boxes
    // come first, so that the far ones can be left out.
    template <class Hit> void TestRay( const Mireo_LOS_InputData& xRay, const float& fNearest, Hit&& fnHit ) const;

private:
    static constexpr int MAX_DEPTH = 64;
    static constexpr float TOUCH_MARGIN = 0.001f;
    static constexpr float RAY_MARGIN = 0.01f; // well above the rounding of a ray that runs along a box's face

    struct Branch
    {
        Mireo_AABB m_xBox;
        uint16_t m_usIndex; // of an object or of a node
        bool m_bIsObject;
    };

    struct Node
    {
        Branch m_axBranches[2]; // in the order in which a box query visits them
    };

    class RayClipper;
    class Builder;

    static bool Intersect( const Mireo_AABB& xA, const Mireo_AABB& xB )
    {
        return xA.MinX < xB.MaxX && xA.MaxX > xB.MinX && xA.MinZ < xB.MaxZ && xA.MaxZ > xB.MinZ && xA.MinY < xB.MaxY &&
               xA.MaxY > xB.MinY;
    }

    Branch m_xRoot = {};
    std::vector<Node> m_axNodes;
    std::vector<uint16_t> m_ausObjects; // in the order in which the build has sorted them
};

class Mireo_AABB_Tree::RayClipper
{
public:
    explicit RayClipper( const Mireo_LOS_InputData& xRay )
        : m_xX( xRay.m_xStart.x, xRay.m_xDirection.x ), m_xY( xRay.m_xStart.y, xRay.m_xDirection.y ),
          m_xZ( xRay.m_xStart.z, xRay.m_xDirection.z )
    {
    }

    bool Enters( const Mireo_AABB& xBox, float fWithin, float& fEntry ) const
    {
        fEntry = 0.0f;
        m_xX.Clip( xBox.MinX, xBox.MaxX, fEntry, fWithin );
        m_xY.Clip( xBox.MinY, xBox.MaxY, fEntry, fWithin );
        m_xZ.Clip( xBox.MinZ, xBox.MaxZ, fEntry, fWithin );
        return fEntry <= fWithin;
    }

private:
    struct Axis
    {
        // The inverse stays finite: infinity times a distance of zero would be no number.
        Axis( float fStart, float fDirection )
            : m_fStartForMin( fStart + RAY_MARGIN ), m_fStartForMax( fStart - RAY_MARGIN ),
              m_fInverse( std::abs( fDirection ) > 1e-30f ? 1.0f / fDirection : 1e30f )
        {
        }

        void Clip( float fMin, float fMax, float& fEntry, float& fExit ) const
        {
            const float fToMin = ( fMin - m_fStartForMin ) * m_fInverse;
            const float fToMax = ( fMax - m_fStartForMax ) * m_fInverse;
            fEntry = std::max( fEntry, std::min( fToMin, fToMax ) );
            fExit = std::min( fExit, std::max( fToMin, fToMax ) );
        }

        float m_fStartForMin, m_fStartForMax, m_fInverse;
    };

    Axis m_xX, m_xY, m_xZ;
};

template <class Hit> bool Mireo_AABB_Tree::TestBox( const Mireo_AABB& xBox, Hit&& fnHit ) const
{
    if ( IsEmpty() || !( m_xRoot.m_bIsObject ? xBox.Overlaps( m_xRoot.m_xBox ) : Intersect( xBox, m_xRoot.m_xBox ) ) )
        return true;

    const Branch* apxWaiting[MAX_DEPTH];
    int iWaiting = 0;
    apxWaiting[iWaiting++] = &m_xRoot;
    while ( iWaiting > 0 )
    {
        const Branch& xBranch = *apxWaiting[--iWaiting];
        if ( xBranch.m_bIsObject )
        {
            if ( !fnHit( xBranch.m_usIndex ) )
                return false;
            continue;
        }

        const auto& [xFirst, xSecond] = m_axNodes[xBranch.m_usIndex].m_axBranches;
        if ( Intersect( xBox, xSecond.m_xBox ) )
            apxWaiting[iWaiting++] = &xSecond;
        if ( Intersect( xBox, xFirst.m_xBox ) )
            apxWaiting[iWaiting++] = &xFirst;
    }
    return true;
}

template <class Hit> void Mireo_AABB_Tree::TestRay( const Mireo_LOS_InputData& xRay, const float& fNearest, Hit&& fnHit ) const
{
    struct Visit
    {
        const Branch* m_pxBranch;
        float m_fEntry;
    };

    const RayClipper xClipper( xRay );
    Visit axWaiting[MAX_DEPTH];
    int iWaiting = 0;
    Visit xAt = { &m_xRoot, 0.0f };
    bool bEntered = !IsEmpty() && xClipper.Enters( m_xRoot.m_xBox, fNearest, xAt.m_fEntry );
    while ( bEntered || iWaiting > 0 )
    {
        if ( !bEntered )
        {
            xAt = axWaiting[--iWaiting];
            if ( xAt.m_fEntry > fNearest )
                continue;
        }
        if ( xAt.m_pxBranch->m_bIsObject )
        {
            fnHit( xAt.m_pxBranch->m_usIndex );
            bEntered = false;
            continue;
        }

        // The nearer child is next, and doesn't go by the stack: that way takes as long as the tests.
        const auto& [xFirst, xSecond] = m_axNodes[xAt.m_pxBranch->m_usIndex].m_axBranches;
        Visit xNear = { &xFirst, 0.0f }, xFar = { &xSecond, 0.0f };
        const bool bFirst = xClipper.Enters( xFirst.m_xBox, fNearest, xNear.m_fEntry );
        const bool bSecond = xClipper.Enters( xSecond.m_xBox, fNearest, xFar.m_fEntry );
        if ( !bFirst || ( bSecond && xFar.m_fEntry <= xNear.m_fEntry ) )
            std::swap( xNear, xFar );
        if ( bFirst && bSecond )
            axWaiting[iWaiting++] = xFar;
        xAt = xNear;
        bEntered = bFirst || bSecond;
    }
}
