#include "Core/Mireo_AABB_Tree.h"

#include "Core/Mireo_Assert.h"

#include <bit>
#include <numeric>
#include <optional>

class Mireo_AABB_Tree::Builder
{
public:
    Builder( std::vector<Node>& axNodes, std::span<const Mireo_AABB> axBoxes, std::span<const Mireo_Vector_3> axCentres )
        : m_axNodes( axNodes ), m_axBoxes( axBoxes ), m_axCentres( axCentres )
    {
    }

    Branch Build( std::span<uint16_t> ausObjects, int iDepth )
    {
        Mireo_AABB xBox = MIREO_EMPTY_AABB;
        for ( const uint16_t usObject : ausObjects )
            xBox.Extend( m_axBoxes[usObject] );
        if ( ausObjects.size() == 1 )
            return { xBox, ausObjects[0], true };

        const auto usNode = static_cast<uint16_t>( m_axNodes.size() );
        m_axNodes.emplace_back();
        const size_t uNumLeft = iDepth < DEEPEST_UNEVEN_SPLIT ? Partition( ausObjects, xBox ) : ausObjects.size() / 2;
        const Branch xLeft = Build( ausObjects.first( uNumLeft ), iDepth + 1 );
        const Branch xRight = Build( ausObjects.subspan( uNumLeft ), iDepth + 1 );

        // The order of the hits decides ties in collisions, and which of two modules holds a point.
        m_axNodes[usNode] = xLeft.m_bIsObject ? Node{ xRight, xLeft } : Node{ xLeft, xRight };
        return { xBox, usNode, false };
    }

private:
    // Further down ranges are halved, so that no arrangement of boxes outgrows the queries' stacks.
    static constexpr int DEEPEST_UNEVEN_SPLIT = MAX_DEPTH - 2 - std::bit_width( MAX_OBJECTS );

    struct Side
    {
        // Half the surface of its box, for each object: in proportion to the work that queries will have with it.
        float GetCost() const
        {
            const Mireo_Vector_3 xSize = m_xBox.GetSize();
            return static_cast<float>( m_iCount ) * ( xSize.x * xSize.y + xSize.y * xSize.z + xSize.z * xSize.x );
        }

        Mireo_AABB m_xBox = MIREO_EMPTY_AABB;
        int m_iCount = 0;
    };

    Mireo_Vector_3 GetCentre( uint16_t usObject ) const
    {
        return m_axCentres.empty() ? m_axBoxes[usObject].GetCentre() : m_axCentres[usObject];
    }

    bool GoesRight( uint16_t usObject, const Mireo_Vector_3& xSplit, int iAxis ) const
    {
        return GetCentre( usObject )[iAxis] > xSplit[iAxis];
    }

    Mireo_Vector_3 GetMeanCentre( std::span<const uint16_t> ausObjects ) const
    {
        Mireo_Vector_3 xSum = {};
        for ( const uint16_t usObject : ausObjects )
            xSum += GetCentre( usObject );
        return xSum / static_cast<float>( ausObjects.size() );
    }

    // Of the axes on which the point has objects on both sides; the later of equal ones.
    std::optional<int> FindCheapestAxis( std::span<const uint16_t> ausObjects, const Mireo_Vector_3& xSplit ) const
    {
        std::optional<int> iCheapest;
        float fLowestCost = 0.0f;
        for ( int iAxis = 0; iAxis < 3; ++iAxis )
        {
            Side xLeft, xRight;
            for ( const uint16_t usObject : ausObjects )
            {
                Side& xSide = GoesRight( usObject, xSplit, iAxis ) ? xRight : xLeft;
                xSide.m_xBox.Extend( m_axBoxes[usObject] );
                ++xSide.m_iCount;
            }
            if ( xLeft.m_iCount == 0 || xRight.m_iCount == 0 )
                continue;

            const float fCost = xLeft.GetCost() + xRight.GetCost();
            if ( !iCheapest || fCost <= fLowestCost )
            {
                iCheapest = iAxis;
                fLowestCost = fCost;
            }
        }
        return iCheapest;
    }

    // Moves the objects of the left side to the front and returns their number, which is neither none nor all.
    size_t Partition( std::span<uint16_t> ausObjects, const Mireo_AABB& xBox ) const
    {
        Mireo_Vector_3 xSplit = xBox.GetCentre();
        std::optional<int> iAxis = FindCheapestAxis( ausObjects, xSplit );
        if ( !iAxis )
        {
            xSplit = GetMeanCentre( ausObjects );
            iAxis = FindCheapestAxis( ausObjects, xSplit );
        }
        if ( !iAxis )
            return ausObjects.size() / 2; // they all have the same centre

        const auto fnGoesLeft = [&]( uint16_t usObject ) { return !GoesRight( usObject, xSplit, *iAxis ); };
        return std::partition( ausObjects.begin(), ausObjects.end(), fnGoesLeft ) - ausObjects.begin();
    }

    std::vector<Node>& m_axNodes;
    std::span<const Mireo_AABB> m_axBoxes;
    std::span<const Mireo_Vector_3> m_axCentres;
};

bool Mireo_AABB_Tree::Create( std::span<const Mireo_AABB> axBoxes, std::span<const Mireo_Vector_3> axCentres )
{
    m_axNodes.clear();
    m_ausObjects.clear();
    const size_t uNumObjs = axBoxes.size();
    if ( !MIREO_VERIFY( uNumObjs > 0 && uNumObjs <= MAX_OBJECTS && ( axCentres.empty() || axCentres.size() == uNumObjs ),
                        "invalid number of objects" ) )
        return false;

    m_ausObjects.resize( uNumObjs );
    std::iota( m_ausObjects.begin(), m_ausObjects.end(), uint16_t{ 0 } );
    m_axNodes.reserve( uNumObjs - 1 );
    m_xRoot = Builder( m_axNodes, axBoxes, axCentres ).Build( m_ausObjects, 0 );
    return true;
}
