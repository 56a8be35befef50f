#pragma once

// A place where no rain falls: a box that is turned about its own centre.

#include "Core/Mireo_Maths.h"

class Mireo_RecordCursor;

struct Mireo_RainShelter
{
    void Fields( Mireo_RecordCursor& xRecord ); // an unknown version is reported, and fails the cursor

    bool ContainsPoint( const Mireo_Vector_3& xPoint ) const { return m_xBox.ContainsPoint( ToBoxFrame( xPoint ) ); }
    float GetDistanceSquared( const Mireo_Vector_3& xPoint ) const; // 0 inside
    bool IsCrossedBy( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xEnd ) const;

    Mireo_Vector_3 ToBoxFrame( const Mireo_Vector_3& xPoint ) const
    {
        return m_xBox.GetCentre() + m_xOrientation.InverseRotate( xPoint - m_xBox.GetCentre() );
    }

    Mireo_AABB m_xBox = Mireo_AABB{}.Grown( 1.0f );
    Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3;
};
