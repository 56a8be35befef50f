#pragma once

// The picture of a mission's level from above, and where it lies in the world. Corners are world x and z.

#include "Core/Mireo_Maths.h"

struct Tovak_Mission_Map
{
    static const Tovak_Mission_Map& Get( int eMission ); // any number: there is a map for those without one of their own

    static Mireo_Vector_2 GetMapCornerA( int eMission ) { return Get( eMission ).m_xCornerA; }
    static Mireo_Vector_2 GetMapCornerB( int eMission ) { return Get( eMission ).m_xCornerB; }
    static const char* GetMapBitmapName( int eMission ) { return Get( eMission ).m_szBitmap; }

    // Places on the picture run from 0 to 1, across and down.
    Mireo_Vector_2 ToPicture( const Mireo_Vector_3& xWorld ) const;
    Mireo_Vector_3 ToWorld( Mireo_Vector_2 xOnPicture ) const; // with a y of 0

    const char* m_szBitmap;
    Mireo_Vector_2 m_xCornerA; // top left: least x, greatest z
    Mireo_Vector_2 m_xCornerB;
};
