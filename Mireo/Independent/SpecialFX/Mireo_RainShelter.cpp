/*
 * Answers for one turned box how near a point is and whether a segment passes through it. Points
 * go through ToBoxFrame first, so that the tests can treat the box as upright.
 */
#include "SpecialFX/Mireo_RainShelter.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_RecordCursor.h"

void Mireo_RainShelter::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Version( 0 ) == 0, "Unrecognised Chunk Version" ) )
        return xRecord.Fail();
    xRecord.Field( m_xBox, m_xOrientation );
}

float Mireo_RainShelter::GetDistanceSquared( const Mireo_Vector_3& xPoint ) const
{
    return Mireo_Platform_Maths::DistanceSquaredToBox( m_xBox, ToBoxFrame( xPoint ) );
}

bool Mireo_RainShelter::IsCrossedBy( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xEnd ) const
{
    constexpr float fLEAST_MOVE = 0.000001f;
    if ( m_xBox.IsEmpty() || m_xBox.GetSize() == Mireo_Vector_3{} )
        return false;

    const Mireo_Vector_3 xFrom = ToBoxFrame( xStart ), xMove = m_xOrientation.InverseRotate( xEnd - xStart );
    // Fractions of the way from start to end, narrowed by each axis in turn. For a box from -1 to
    // 1, a run from -3 to 1 enters at 2 / 4 = 0.5 and leaves at 4 / 4 = 1. Merely touching a
    // corner makes them equal, which does not count.
    float fEnters = 0.0f, fLeaves = 1.0f;
    for ( int iAxis = 0; iAxis < 3; ++iAxis )
    {
        const float fToMin = m_xBox.GetMin()[iAxis] - xFrom[iAxis], fToMax = m_xBox.GetMax()[iAxis] - xFrom[iAxis];
        if ( std::abs( xMove[iAxis] ) > fLEAST_MOVE )
        {
            fEnters = std::max( fEnters, std::min( fToMin / xMove[iAxis], fToMax / xMove[iAxis] ) );
            fLeaves = std::min( fLeaves, std::max( fToMin / xMove[iAxis], fToMax / xMove[iAxis] ) );
        }
        else if ( fToMin > 0.0f || fToMax < 0.0f )
        {
            return false; // it runs past, alongside
        }
    }
    return fEnters < fLeaves;
}
