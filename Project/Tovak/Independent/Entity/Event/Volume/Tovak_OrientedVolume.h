#pragma once

// A box that may be turned, with a kind: the whole record of a building volume or of a zone.

#include "Core/Mireo_Maths.h"

class Mireo_RecordCursor;

struct Tovak_OrientedVolume
{
    void Fields( Mireo_RecordCursor& xRecord );
    bool ContainsPoint( const Mireo_Vector_3& xPoint ) const; // its faces belong to it

    int32_t m_iKind = 0;
    Mireo_Vector_3 m_xCentre = {};
    Mireo_Vector_3 m_xHalfSize = {};
    Mireo_Quat m_xOrientation = MIREO_IDENTITY_QUAT;
};
