#pragma once

// Puts things together from a few kinds of part. Everything is in centimetres, and heights count upwards.

#include "People/Content_Headwear.h"
#include "People/Content_Things.h"

namespace Content_People
{
// The panels of the things' texture.
// clang-format off
enum Stuff
{
    WALNUT, BEECH, BLUED, STEEL, BRASS, BAKELITE, OLIVE_PAINT, CAST_IRON,
    SAND_PAINT, LEATHER, CANVAS, LINEN, GLASS, STONE, TURF, BLOOD,
    GREEN_IRIS, BLUE_IRIS, BROWN_IRIS, OLIVE_IRIS,
    GREY_CAP, GREY_PEAKED_CAP, GREY_HELMET, EARTH_CAP, EARTH_PEAKED_CAP, EARTH_HELMET, FUR, WOOL,
    NUMBER_OF_STUFFS
};
// clang-format on

class Workbench
{
public:
    // Across something that runs forward.
    struct Slice
    {
        float m_fForward, m_fUp, m_fHalfWidth, m_fHalfHeight;
    };

    // Of something that is turned on a lathe: how far along its axis, and how thick there.
    struct Turning
    {
        float m_fAlong, m_fRadius;
    };

    Workbench& Carve( Stuff eStuff, std::initializer_list<Slice> axSlices, float fSquareness = 0.55f );
    Workbench& Lathe( Stuff eStuff, const Mireo_Vector_3& xStart, const Mireo_Vector_3& xAxis,
                      std::initializer_list<Turning> axProfile, int iSides = 8 );
    Workbench& Rod( Stuff eStuff, const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fRadius, int iSides = 6 );
    Workbench& Box( Stuff eStuff, const Mireo_Vector_3& xCentre, const Mireo_Vector_3& xSize, float fPitch = 0 );
    Workbench& Hat( Stuff eStuff, Headwear eHeadwear, Detail eDetail = NEAR );
    Workbench& Muzzle( float fUp, float fForward );
    Workbench& Move( const Mireo_Vector_3& xBy, const Mireo_Quat& xTurn = MIREO_IDENTITY_QUAT ); // all so far: turned, then moved

    operator Thing() const { return m_xThing; }

private:
    Thing m_xThing;
};
}
