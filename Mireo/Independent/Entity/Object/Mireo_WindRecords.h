#pragma once

// MIREO_MSG_CLIENTUPDATE of the three kinds of wind source. Both halves answer for the wind from these.

#include "Core/Mireo_RecordCursor.h"

// It blows everywhere.
struct Mireo_Message_DirectionalWind
{
    void Fields( Mireo_RecordCursor& xRecord );
    Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const;

    float m_fStrength = 0.0f;
    bool m_bActive = false;
    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xDirection = {};
};

struct Mireo_Message_WindVolume
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_xWind, m_xBox ); }
    Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const;

    Mireo_Message_DirectionalWind m_xWind;
    Mireo_AABB m_xBox = {};
};

// It pushes away from its centre, and has died down at its radius.
struct Mireo_Message_PointWind
{
    void Fields( Mireo_RecordCursor& xRecord );
    Mireo_Vector_3 GetWind( const Mireo_Vector_3& xPoint ) const;

    float m_fStrength = 0.0f;
    bool m_bActive = false;
    Mireo_Vector_3 m_xCentre = {};
    float m_fRadius = 0.0f;
};
