/*
 * Builds a whole house into the scene from a short description: walls with their openings, a
 * pitched or a flat roof and, if there is an interior, floors, stairs, lamps and furniture. One
 * builder lives for one call; it holds references to the site and the description, and the sizes
 * that it derives from them are shared by its steps. A side first turns its facade string into
 * openings, and then its surfaces are made from that list. Slopes, hips, gables and ridge get
 * their heights from one function, so that they meet. Heights start at the site's ground, and the
 * front looks towards negative z.
 */
#include "Levels/Content_Buildings.h"

#include "Levels/Content_Facade.h"
#include "Levels/Content_Props.h"

namespace
{
constexpr float HOUSE_WALL = 0.35f, HOUSE_CEILING = 0.2f; // thicknesses
// The footing and the plinth are measured from the site, the sill from a storey's floor. On the
// ground floor the sill is therefore at 0.3 + 0.9 = 1.2, clear of the plinth's 0.75.
constexpr float HOUSE_FOOTING = -0.1f, HOUSE_PLINTH = 0.75f, HOUSE_SILL = 0.9f;
// A house 8 deep has its ridge 4 * 0.9 = 3.6 above the walls. Hips are steeper and reach the same
// height over a shorter run; GetRidgeEnd and AddGable both convert between the two pitches.
constexpr float ROOF_PITCH = 0.9f, ROOF_HIP_PITCH = 1.25f; // rise for each metre
constexpr float ROOF_OVERHANG = 0.45f, ROOF_THICKNESS = 0.16f;
constexpr float STAIR_WIDTH = 1.2f, STAIR_LENGTH = 4, STAIR_RAIL_FOOT = 0.3f;

constexpr Content_Finish HOUSE_LIMEWASH = { CONTENT_SURFACE_PLASTER, { 1.15f, 1.12f, 1.05f, 1 } };
constexpr Content_Finish HOUSE_TRIM = CONTENT_TIMBER.Passable();

// What a letter of a facade puts into its bay. AddBays searches the table below for it, and a
// letter without an entry, such as '.', leaves the wall blank.
struct Bay
{
    char m_cLetter;
    float m_fWidth, m_fSill, m_fHead; // above the storey's floor
    // Used only in a house without an interior; in an open one AddBays passes null instead.
    const Content_Picture* m_pxFilling;
    bool m_bArched, m_bShutters;
};

// clang-format off
constexpr Bay s_axBays[] =
{   //    width  sill        head  when closed                  arched shutters
    { 'w', 0.95f, HOUSE_SILL, 2.2f, &CONTENT_PICTURE_WINDOW,     false, true  },
    { 'f', 0.95f, HOUSE_SILL, 2.2f, &CONTENT_PICTURE_WINDOW,     false, true  },
    { 'l', 0.95f, HOUSE_SILL, 2.2f, &CONTENT_PICTURE_LIT_WINDOW, false, true  },
    { 'd', 1.20f, 0,          2.2f, &CONTENT_PICTURE_DOOR,       false, false },
    { 'g', 3.20f, 0,          3.2f, &CONTENT_PICTURE_DOOR,       false, false },
    { 'a', 1.20f, 1.7f,       4.5f, &CONTENT_PICTURE_LEADED,     true,  false },
    { 'p', 1.70f, 0,          3.0f, &CONTENT_PICTURE_DOOR,       true,  false },
};
// clang-format on

class HouseBuilder
{
public:
    HouseBuilder( const Content_Site& xSite, const Content_House& xHouse ) : m_xSite( xSite ), m_xHouse( xHouse ) {}

    void Build() const
    {
        for ( int iSide = 0; iSide < 4; ++iSide )
            AddSide( iSide );
        if ( m_xHouse.m_eRoof == CONTENT_ROOF_FLAT )
        {
            AddFlatRoof();
        }
        else
        {
            AddRoofHalf( m_xSite );
            // The same half again: turned by 180 degrees, the front slope becomes the back one and
            // the right hip the left one.
            AddRoofHalf( m_xSite.Turned( 180 ) );
            AddRidge();
        }
        if ( IsOpen() )
        {
            AddRooms();
            Furnish( m_xSite.At( { 0, GetFloor( 0 ), 0 } ) );
        }
    }

private:
    bool IsOpen() const { return m_xHouse.m_eInterior != CONTENT_INTERIOR_NONE; }
    bool IsWooden() const { return m_xHouse.m_xWalls.m_eSurface == CONTENT_SURFACE_WOOD; }
    // It serves for ceilings and wall tops too, as a storey ends where the next begins. With
    // storeys of 3 the floors lie at 0.3 and 3.3, and the walls of a house with two storeys end at
    // 6.3.
    float GetFloor( int iStorey ) const { return CONTENT_FLOOR_HEIGHT + float( iStorey ) * m_xHouse.m_fStoreyHeight; }
    Content_Finish GetUpperWalls() const { return m_xHouse.m_bHalfTimbered ? HOUSE_LIMEWASH : m_xHouse.m_xWalls; }

    // ---- Walls ----

    void AddSide( int iSide ) const
    {
        // The right and left sides are the ends: they are as wide as the house is deep, and lie
        // half its width from the middle.
        const bool bEnd = iSide % 2;
        // Turned first and then moved out to the wall. In this site x runs along the wall, z is 0
        // on its outer face, and what stands out from it has a negative z.
        const Content_Site xSite = m_xSite.Turned( -90 * float( iSide ) ).At( { 0, 0, bEnd ? -m_fHalfWidth : -m_fHalfDepth } );
        Content_Facade xFacade{ bEnd ? m_fHalfDepth : m_fHalfWidth, HOUSE_WALL, m_xHouse.m_xPaint };
        std::string_view xBays = m_xHouse.m_axFacades[iSide];
        // The openings of all storeys must be in the facade before the next loop makes any
        // surface, since it works from this one list.
        for ( int iStorey = 0; iStorey < m_iStoreys; ++iStorey )
        {
            const std::string_view xRow = xBays.substr( 0, xBays.find( '/' ) );
            // Of "dw/ww" the first turn takes "dw" and drops three characters. The last row has no
            // '/' after it, so its size + 1 would be one too many; the minimum prevents that and
            // leaves an empty string.
            xBays.remove_prefix( std::min( xRow.size() + 1, xBays.size() ) );
            AddBays( xSite.At( { 0, GetFloor( iStorey ), 0 } ), xFacade, xRow, GetFloor( iStorey ) );
            if ( m_xHouse.m_bHalfTimbered && iStorey > 0 )
                AddTimbers( xSite.At( { 0, GetFloor( iStorey ), 0 } ), xFacade.m_fHalfWidth, xRow );
        }

        // A storey at a time: then the lines that one needs don't cut up the other.
        for ( int iStorey = 0; iStorey < m_iStoreys; ++iStorey )
        {
            // Only the ground floor reaches down to the footing, and only it keeps the house's own
            // finish when the storeys above are half-timbered.
            xFacade.AddOutside( xSite, iStorey ? GetUpperWalls() : m_xHouse.m_xWalls,
                                iStorey ? GetFloor( iStorey ) : HOUSE_FOOTING, GetFloor( iStorey + 1 ) );
            if ( IsOpen() )
                AddLining( xSite, xFacade, iStorey );
        }
        xFacade.AddOpenings( xSite, IsWooden() ? CONTENT_TIMBER : HOUSE_LIMEWASH );
        xFacade.AddPlinth( xSite, HOUSE_PLINTH );
        if ( bEnd && m_xHouse.m_eRoof != CONTENT_ROOF_FLAT )
            AddGable( xSite );
    }

    // Boards up to the window sills, and limewash above them; in a wooden house boards up to the ceiling.
    void AddLining( const Content_Site& xSite, const Content_Facade& xFacade, int iStorey ) const
    {
        // The lining runs on to the next storey's floor, 0.2 past the underside of the ceiling, so
        // the two overlap and leave no slit.
        const float fFloor = GetFloor( iStorey ), fCeiling = GetFloor( iStorey + 1 );
        if ( IsWooden() )
            return xFacade.AddInside( xSite, CONTENT_PLANKS, fFloor, fCeiling );
        xFacade.AddInside( xSite, CONTENT_PLANKS.Coarse(), fFloor, fFloor + HOUSE_SILL );
        xFacade.AddInside( xSite, HOUSE_LIMEWASH, fFloor + HOUSE_SILL, fCeiling );
    }

    // Openings are given in the heights of the whole side, hence the added floor; trimmings are
    // placed from the storey's site, whose zero already is that floor.
    void AddBays( const Content_Site& xStorey, Content_Facade& xFacade, std::string_view xRow, float fFloor ) const
    {
        for ( size_t u = 0; u < xRow.size(); ++u )
        {
            const Bay* const pxBay = std::ranges::find( s_axBays, xRow[u], &Bay::m_cLetter );
            if ( pxBay == std::end( s_axBays ) )
                continue;
            // The middle of the bay, as all bays of a row share the wall equally. With a half
            // width of 5 and four letters they are at -3.75, -1.25, 1.25 and 3.75. Letters that
            // draw nothing still take their share.
            const float fX = xFacade.m_fHalfWidth * ( float( 2 * u + 1 ) / float( xRow.size() ) - 1 ),
                        fHalf = pxBay->m_fWidth / 2;
            xFacade.m_axOpenings.push_back( { { fX - fHalf, fX + fHalf, fFloor + pxBay->m_fSill, fFloor + pxBay->m_fHead },
                                              IsOpen() ? nullptr : pxBay->m_pxFilling,
                                              pxBay->m_bArched } );
            // Arched openings get neither trimmings nor a frame, because both are made of straight
            // pieces for a rectangular hole.
            if ( pxBay->m_bShutters )
                AddWindowTrim( xStorey.At( { fX, 0, 0 } ), *pxBay );
            else if ( !pxBay->m_bArched )
                AddDoorFrame( xStorey.At( { fX, 0, 0 } ), *pxBay );
        }
    }

    void AddWindowTrim( const Content_Site& xSite, const Bay& xBay ) const
    {
        const float fHalf = xBay.m_fWidth / 2, fSill = xBay.m_fSill;
        // Each shutter is half as wide as the window and stands open beside it. At a width of 0.95
        // they cover -0.95 to -0.475 and 0.475 to 0.95, so a bay needs 1.9 to hold them.
        for ( const float fLeft : { -2 * fHalf, fHalf } )
            AddShutter( xSite, { fLeft, fLeft + fHalf, fSill, xBay.m_fHead } );
        if ( xBay.m_cLetter != 'f' )
        {
            return xSite.AddBox( CONTENT_CUT_STONE.Coarse().Passable(),
                                 { -fHalf - 0.08f, fHalf + 0.08f, fSill - 0.09f, fSill, -0.09f, 0 }, CONTENT_ON_WALL );
        }

        // The box stands out by 0.2 and the flowers by 0.22, so that the two don't lie in one
        // plane. The flowers begin 0.1 below the sill, behind which the box still is.
        constexpr Content_Finish FLOWERS = { CONTENT_SURFACE_SPRIGS, Content_Grey( 1.1f ), CONTENT_SHADING_COARSE, false };
        xSite.AddBox( HOUSE_TRIM, { -fHalf, fHalf, fSill - 0.2f, fSill, -0.2f, 0 }, CONTENT_ON_WALL );
        xSite.AddPicture( FLOWERS,
                          Content_Site::GetCorners( { -fHalf - 0.1f, fHalf + 0.1f, fSill - 0.1f, fSill + 0.34f }, -0.22f ),
                          CONTENT_PICTURE_FLOWERS );
    }

    // Its edges stop bullets, too, or one could shoot through its back.
    void AddShutter( const Content_Site& xSite, const Content_Rectangle& xArea ) const
    {
        constexpr float THICKNESS = 0.05f;
        const auto fnPaint = [&]( Content_Surface eSurface ) {
            return Content_Finish{ eSurface, m_xHouse.m_xPaint, CONTENT_SHADING_COARSE }.Passable();
        };
        xSite.AddPicture( fnPaint( CONTENT_SURFACE_JOINERY ), Content_Site::GetCorners( xArea, -THICKNESS ),
                          CONTENT_PICTURE_SHUTTER );
        // The picture already is the front. The box leaves that side out, for it would lie in the
        // same plane and flicker through.
        xSite.AddBox( fnPaint( CONTENT_SURFACE_WOOD ),
                      { xArea.m_fLeft, xArea.m_fRight, xArea.m_fBottom, xArea.m_fTop, -THICKNESS, 0 },
                      CONTENT_ON_WALL & ~CONTENT_FRONT );
    }

    static void AddDoorFrame( const Content_Site& xSite, const Bay& xBay )
    {
        constexpr float FRAME = 0.14f, PROUD = -0.08f;
        const float fHalf = xBay.m_fWidth / 2;
        for ( const float fLeft : { -fHalf - FRAME, fHalf } )
            xSite.AddBox( HOUSE_TRIM, { fLeft, fLeft + FRAME, -0.2f, xBay.m_fHead, PROUD, 0 },
                          CONTENT_FRONT | CONTENT_LEFT | CONTENT_RIGHT );
        // The lintel lies on the posts, which therefore have no tops, and goes past them by
        // another FRAME. For a door 1.2 wide the posts end at 0.74 from its middle and the lintel
        // at 0.88.
        xSite.AddBox( HOUSE_TRIM, { -fHalf - 2 * FRAME, fHalf + 2 * FRAME, xBay.m_fHead, xBay.m_fHead + 0.2f, PROUD, 0 },
                      CONTENT_ON_WALL );
    }

    // A flat strip just before the wall. Those that cross lie in different layers.
    static void AddTimber( const Content_Site& xSite, Mireo_Vector_2 xFrom, Mireo_Vector_2 xTo, int iLayer )
    {
        // The outermost layer in use, 3, stands out by 0.036. That is still behind the gable's
        // picture at 0.045, the shutters at 0.05 and the door frames at 0.08; a fourth layer would
        // come through the picture.
        constexpr float HALF_WIDTH = 0.09f, LAYER = -0.012f;
        // The ends must differ, or there is no direction to normalise.
        const Mireo_Vector_2 xAlong = ( xTo - xFrom ).Normalised() * HALF_WIDTH;
        // A quarter turn clockwise from the strip's direction: for a post that goes up, it points
        // right. The corners below then go round in the same sense whichever way a strip leans.
        const Mireo_Vector_3 xRight = { xAlong.y, -xAlong.x, 0 };
        const Mireo_Vector_3 xA = { xFrom.x, xFrom.y, LAYER * float( iLayer ) }, xB = { xTo.x, xTo.y, xA.z };
        xSite.AddFace( HOUSE_TRIM, { xA - xRight, xA + xRight, xB + xRight, xB - xRight } );
    }

    void AddTimbers( const Content_Site& xStorey, float fHalfWidth, std::string_view xRow ) const
    {
        constexpr float RAIL = 0.72f, CORNER = 0.09f;
        // Bays are measured between the middles of the corner posts here, so they are a little
        // narrower than in AddBays: with a half width of 5 and four of them 2.455, not 2.5. The
        // upper rail is lowered by its half width to end with the storey.
        const float fTop = m_xHouse.m_fStoreyHeight - CORNER, fBay = 2 * ( fHalfWidth - CORNER ) / float( xRow.size() );
        // The upper edge of the middle rail, 0.72 + 0.09 = 0.81, is just where the ledge under a
        // sill of 0.9 begins.
        for ( const float fY : { 0.0f, RAIL, fTop } )
            AddTimber( xStorey, { -fHalfWidth, fY }, { fHalfWidth, fY }, 3 );
        // There is one post more than there are bays, so the last turn only sets the post that
        // closes the row.
        for ( size_t u = 0; u <= xRow.size(); ++u )
        {
            const float fX = CORNER - fHalfWidth + fBay * float( u );
            AddTimber( xStorey, { fX, 0 }, { fX, fTop }, 2 );
            if ( u == xRow.size() )
                break;
            // Two braces lean from the feet of the posts to the middle of the bay. In a blank bay
            // they go up to the top; under an opening they must end at the rail, or they would
            // cross it.
            const float fBraceTop = xRow[u] == '.' ? fTop : RAIL;
            AddTimber( xStorey, { fX + CORNER, 0 }, { fX + fBay / 2, fBraceTop }, 1 );
            AddTimber( xStorey, { fX + fBay - CORNER, 0 }, { fX + fBay / 2, fBraceTop }, 1 );
        }
    }

    // ---- Roof; its heights are those of its underside ----

    float GetRoofHeight( float fFromRidge ) const { return m_fWallTop + ( m_fHalfDepth - fFromRidge ) * ROOF_PITCH; }

    // From the ridge to where the hip begins.
    float GetHipDepth() const
    {
        // The order must follow Content_Roof. A flat roof has no entry, so nothing that leads here
        // may be called for one; Build and AddSide see to that.
        constexpr float SHARES[] = { 0, 0.42f, 1 }; // by Content_Roof
        return SHARES[m_xHouse.m_eRoof] * ( m_fHalfDepth + ROOF_OVERHANG );
    }

    // From the hip's foot to the ridge the roof rises by the hip depth * 0.9, for which the hip
    // needs only 0.9 / 1.25 = 0.72 of that depth. A fully hipped house 8 deep has a hip depth of
    // 4.45, so its ridge ends 3.2 short of the roof's end.
    float GetRidgeEnd() const { return m_fHalfWidth + ROOF_OVERHANG - GetHipDepth() * ROOF_PITCH / ROOF_HIP_PITCH; }

    void AddGable( const Content_Site& xSite ) const
    {
        // The wall stands ROOF_OVERHANG inside the roof's end, where the hip has already risen by
        // 0.45 * 1.25 = 0.5625. The slopes rise as much over 0.625, so the gable's top is narrower
        // than the hip's foot by that on either side. With a plain gable the result is 0, and the
        // two upper corners meet in a point.
        const float fHalfTop = std::max( GetHipDepth() - ROOF_OVERHANG * ROOF_HIP_PITCH / ROOF_PITCH, 0.0f ),
                    fTop = GetRoofHeight( fHalfTop );
        xSite.AddFace( GetUpperWalls(), { { { -m_fHalfDepth, m_fWallTop, 0 },
                                            { m_fHalfDepth, m_fWallTop, 0 },
                                            { fHalfTop, fTop, 0 },
                                            { -fHalfTop, fTop, 0 } } } );
        // Under a full hip the gable is a strip only some 0.16 high, with no room for a window or
        // timbers.
        if ( m_xHouse.m_eRoof == CONTENT_ROOF_HIPPED )
            return;
        xSite.AddPicture( CONTENT_JOINERY.Passable(),
                          Content_Site::GetCorners( { -0.32f, 0.32f, m_fWallTop + 0.5f, m_fWallTop + 1.35f }, -0.045f ),
                          IsWooden() ? CONTENT_PICTURE_SHUTTER : CONTENT_PICTURE_WINDOW );
        if ( m_xHouse.m_bHalfTimbered )
        {
            constexpr float COLLAR = 1.5f;
            // Half the gable's width at the height of the collar: with a half depth of 4 it is 4 -
            // 1.5 / 0.9 = 2.33, so the beam ends at the slopes.
            const float fHalfCollar = m_fHalfDepth - COLLAR / ROOF_PITCH;
            AddTimber( xSite, { -fHalfCollar, m_fWallTop + COLLAR }, { fHalfCollar, m_fWallTop + COLLAR }, 3 );
            for ( const float fX : { -fHalfCollar, -0.42f, 0.42f, fHalfCollar } )
                AddTimber( xSite, { fX, m_fWallTop }, { fX, m_fWallTop + COLLAR }, 2 );
        }
    }

    // Its edges are numbered from the first corner on; those that meet no other slab get a board.
    void AddSlab( const Content_Site& xSite, const Content_Corners& axUnder, std::initializer_list<int> aiFreeEdges ) const
    {
        constexpr Mireo_Vector_3 UP = { 0, ROOF_THICKNESS, 0 };
        xSite.AddFace( m_xHouse.m_xRoofing, { axUnder[0] + UP, axUnder[1] + UP, axUnder[2] + UP, axUnder[3] + UP } );
        // The same corners in the opposite sense, so that this face looks down into the house.
        xSite.AddFace( CONTENT_PLANKS.Coarse().Lit( 0.8f ), { axUnder[1], axUnder[0], axUnder[3], axUnder[2] } );
        for ( const int iEdge : aiFreeEdges )
        {
            const Mireo_Vector_3 &xFrom = axUnder[iEdge], &xTo = axUnder[( iEdge + 1 ) % 4];
            xSite.AddFace( CONTENT_TIMBER, { xFrom + UP, xFrom, xTo, xTo + UP } );
        }
    }

    // The front slope and the right hip.
    void AddRoofHalf( const Content_Site& xSite ) const
    {
        const float fEnd = m_fHalfWidth + ROOF_OVERHANG, fEaves = m_fHalfDepth + ROOF_OVERHANG, fHip = GetHipDepth();
        const auto fnPoint = [&]( float fX, float fZ ) { return Mireo_Vector_3{ fX, GetRoofHeight( std::abs( fZ ) ), fZ }; };
        const Mireo_Vector_3 xRidgeEnd = fnPoint( GetRidgeEnd(), 0 );
        // The slope below the hips, as wide as the roof. Edge 2 is left out of the list because it
        // meets the ridge or the slab above. With a full hip there is no such part, as the hip
        // starts at the eaves.
        if ( fHip < fEaves )
            AddSlab( xSite,
                     { fnPoint( -fEnd, -fEaves ), fnPoint( fEnd, -fEaves ), fnPoint( fEnd, -fHip ), fnPoint( -fEnd, -fHip ) },
                     { 0, 1, 3 } );
        if ( fHip > 0 )
        {
            AddSlab( xSite, { fnPoint( -fEnd, -fHip ), fnPoint( fEnd, -fHip ), xRidgeEnd, fnPoint( -xRidgeEnd.x, 0 ) }, { 0 } );
            // The hip is a triangle; its tip is given twice because a slab takes four corners.
            AddSlab( xSite, { fnPoint( fEnd, -fHip ), fnPoint( fEnd, fHip ), xRidgeEnd, xRidgeEnd }, { 0 } );
        }
    }

    void AddRidge() const
    {
        const float fRidge = GetRoofHeight( 0 ) + ROOF_THICKNESS, fEnd = GetRidgeEnd();
        Content_AddBank( m_xSite, m_xHouse.m_xRoofing.Coarse().Lit( 0.85f ), { -fEnd - 0.02f, fRidge - 0.2f, 0 },
                         { fEnd + 0.02f, fRidge - 0.2f, 0 }, 0.26f, 0.42f, 0.12f );
        if ( m_xHouse.m_eInterior == CONTENT_INTERIOR_BARN || m_xHouse.m_eInterior == CONTENT_INTERIOR_NAVE )
            return;
        // The roof's height is that of its underside, so fRidge had the thickness added. The
        // shaft's far side is 0.9 behind the ridge, where the tiles lie 0.81 lower; it starts 1
        // below the ridge and so leaves no gap.
        const Content_Site xChimney = m_xSite.At( { -0.6f * fEnd, fRidge, 0.6f } );
        xChimney.AddBox( CONTENT_STONE.Coarse(), { -0.4f, 0.4f, -1, 0.7f, -0.3f, 0.3f }, CONTENT_AROUND );
        xChimney.AddBox( CONTENT_CUT_STONE.Coarse().Lit( 0.7f ), { -0.48f, 0.48f, 0.7f, 0.84f, -0.38f, 0.38f },
                         CONTENT_ALL_SIDES );
        xChimney.GetScene().m_axChimneys.push_back( xChimney.ToWorld( { 0, 0.9f, 0 } ) );
    }

    void AddFlatRoof() const
    {
        constexpr float PARAPET = 0.8f, LANDING = 1.5f;
        const float fX = m_fHalfWidth, fZ = m_fHalfDepth, fInX = fX - HOUSE_WALL, fInZ = fZ - HOUSE_WALL,
                    fTop = m_fWallTop + PARAPET, fOut = fX + STAIR_WIDTH;
        // On the right the floor goes on to the wall's outer face, as the parapet there has a gap
        // through which one comes from the landing.
        m_xSite.AddBox( CONTENT_CUT_STONE, { -fInX, fX, 0, m_fWallTop, -fInZ, fInZ }, CONTENT_TOP );
        // Front, back and left, then the right one, which stops LANDING short of the back to leave
        // the gap. The last two enclose the landing outside the house, at its back and at its
        // outer side, and go down to the footing.
        for ( const Mireo_AABB& xParapet : { Mireo_AABB{ -fX, fX, m_fWallTop, fTop, -fZ, -fInZ },
                                             { -fX, fX, m_fWallTop, fTop, fInZ, fZ },
                                             { -fX, -fInX, m_fWallTop, fTop, -fInZ, fInZ },
                                             { fInX, fX, m_fWallTop, fTop, -fInZ, fZ - LANDING },
                                             { fX, fOut, HOUSE_FOOTING, fTop, fInZ, fZ },
                                             { fOut, fOut + HOUSE_WALL, HOUSE_FOOTING, fTop, fZ - LANDING, fZ } } )
            m_xSite.AddBox( m_xHouse.m_xWalls, xParapet );
        constexpr float FLARE = 0.8f;
        constexpr float RAIL_END = STAIR_LENGTH - 0.4f; // no higher than the parapet, over which one looks out
        // The stairs climb towards the back along the right wall and end where the landing begins,
        // at fZ - 1.5; their foot is therefore 5.5 before the back of the house.
        AddStairs( m_xSite.At( { fX + STAIR_WIDTH / 2, 0, fZ - LANDING - STAIR_LENGTH } ), CONTENT_STONE, m_fWallTop, FLARE,
                   { STAIR_RAIL_FOOT, CONTENT_FLARE_LENGTH, RAIL_END } );
        m_xSite.AddBox( CONTENT_STONE, { fX, fOut, HOUSE_FOOTING, m_fWallTop, fZ - LANDING, fInZ }, CONTENT_TOP );
    }

    // Along a wall, which is on the left, with a rail on the right: whoever ran up a little askew slipped off there.
    static void AddStairs( const Content_Site& xStairs, const Content_Finish& xFinish, float fHeight, float fFlare,
                           std::initializer_list<float> afPosts )
    {
        Content_AddStairs( xStairs, xFinish, STAIR_WIDTH, fHeight, STAIR_LENGTH, fFlare, true );
        std::vector<Mireo_Vector_3> axPosts;
        for ( const float fAlong : afPosts )
        {
            // The rail follows the flare of the steps: at the foot it would stand out by the whole
            // flare, half way along the flare by half of it, and from its end on by just 0.05. The
            // maximum keeps it from going in further.
            const float fOut = 0.05f + fFlare * std::max( 1 - fAlong / CONTENT_FLARE_LENGTH, 0.0f );
            axPosts.push_back( { STAIR_WIDTH / 2 + fOut, fHeight * fAlong / STAIR_LENGTH, fAlong } );
        }
        Content_AddRailing( xStairs, CONTENT_TIMBER, axPosts, 2 );
    }

    // ---- Inside ----

    void AddRooms() const
    {
        const float fX = m_fHalfWidth - HOUSE_WALL, fZ = m_fHalfDepth - HOUSE_WALL;
        const bool bStoneFloor = m_xHouse.m_eInterior == CONTENT_INTERIOR_NAVE || m_xHouse.m_eInterior == CONTENT_INTERIOR_STORE;
        m_xSite.AddBox( bStoneFloor ? CONTENT_STONE : CONTENT_PLANKS, { -fX, fX, 0, GetFloor( 0 ), -fZ, fZ }, CONTENT_TOP );
        // This closes the uppermost storey. The storeys below get their ceilings from the boards
        // that AddStairwell lays.
        m_xSite.AddBox( CONTENT_PLANKS, { -fX, fX, m_fWallTop - HOUSE_CEILING, m_fWallTop, -fZ, fZ }, CONTENT_BOTTOM );
        for ( int iStorey = 0; iStorey < m_iStoreys; ++iStorey )
        {
            const bool bUnderStairwell = iStorey + 1 < m_iStoreys;
            // Joists under an upper floor end before the strip along the back wall that is open
            // for the stairs; otherwise they would cross it.
            const float fCeiling = GetFloor( iStorey + 1 ) - HOUSE_CEILING, fJoistEnd = bUnderStairwell ? fZ - STAIR_WIDTH : fZ;
            for ( const float fShare : { -0.66f, -0.22f, 0.22f, 0.66f } )
            {
                m_xSite.AddBeam( HOUSE_TRIM, { fShare * fX, fCeiling, -fZ }, { fShare * fX, fCeiling, fJoistEnd }, 0.18f, 0.18f,
                                 CONTENT_STANDING );
            }
            // The room is passed on up to the middle of its ceiling, from which AddCeilingLamp
            // takes half the thickness off again to find the underside.
            AddCeilingLamp( { -fX, fX, GetFloor( iStorey ), fCeiling + HOUSE_CEILING / 2, -fZ, fZ } );
            if ( bUnderStairwell )
                AddStairwell( m_xSite.At( { 0, GetFloor( iStorey + 1 ), 0 } ), fX, fZ );
        }
    }

    void AddCeilingLamp( const Mireo_AABB& xRoom ) const
    {
        // Between the joists: whoever stands at a window has his camera in the middle of the room.
        constexpr float DEPTH = 0.16f;
        const float fHeight = xRoom.MaxY - HOUSE_CEILING / 2 - DEPTH;
        m_xSite.At( { 0, fHeight, 0 } )
            .AddFaceted( CONTENT_LAMPLIT, { { 0, 0 }, { 0.14f, 0 }, { 0.18f, DEPTH } }, 4, &CONTENT_PICTURE_LANTERN );

        // Half way into the walls, for the sides of the windows.
        Mireo_AABB xLit = xRoom.Grown( HOUSE_WALL / 2 );
        // Growing moved these two as well, so they are set again. Each box starts and ends in the
        // middle of a floor: with storeys of 3 the lower one ends at 3.2 and the upper one begins
        // there, so that they neither overlap nor leave a gap.
        xLit.MinY = xRoom.MinY - HOUSE_CEILING / 2;
        xLit.MaxY = xRoom.MaxY;
        m_xSite.AddLamp( { 0, fHeight, 0 }, 0.85f * m_xHouse.m_fWidth, xLit );
    }

    // An upper floor, and the stairs along the back wall that lead to it.
    void AddStairwell( const Content_Site& xFloor, float fX, float fZ ) const
    {
        constexpr float END = STAIR_LENGTH / 2;
        const float fEdge = fZ - STAIR_WIDTH;
        // Three pieces leave a hole 4 long and STAIR_WIDTH deep at the middle of the back wall.
        // Each has an edge face only where it borders on that hole. The house must be wider inside
        // than 4 for the pieces on the left and right.
        xFloor.AddBox( CONTENT_PLANKS, { -fX, fX, -HOUSE_CEILING, 0, -fZ, fEdge }, CONTENT_TOP | CONTENT_BOTTOM | CONTENT_BACK );
        xFloor.AddBox( CONTENT_PLANKS, { -fX, -END, -HOUSE_CEILING, 0, fEdge, fZ },
                       CONTENT_TOP | CONTENT_BOTTOM | CONTENT_RIGHT );
        xFloor.AddBox( CONTENT_PLANKS, { END, fX, -HOUSE_CEILING, 0, fEdge, fZ }, CONTENT_TOP | CONTENT_BOTTOM | CONTENT_LEFT );
        constexpr float FLARE = 0.35f;   // the ceiling held whoever came up a wider one
        constexpr float RAIL_END = 2.2f; // below the ceiling
        // The stairs start a storey lower at the left end of the hole; the turn by 90 degrees
        // makes them climb to the right, with the back wall on their left.
        AddStairs( xFloor.At( { -END, -m_xHouse.m_fStoreyHeight, fZ - STAIR_WIDTH / 2 }, 90 ), CONTENT_PLANKS,
                   m_xHouse.m_fStoreyHeight, FLARE, { STAIR_RAIL_FOOT, RAIL_END } );
        // The rail guards the hole's left end and its front. The right end stays open, for there
        // the stairs come up.
        const Mireo_Vector_3 axPosts[] = { { -END - 0.06f, 0, fZ - 0.06f },
                                           { -END - 0.06f, 0, fEdge - 0.06f },
                                           { 0, 0, fEdge - 0.06f },
                                           { END, 0, fEdge - 0.06f } };
        constexpr float KEPT_HEIGHT = 1.5f; // from a bed beside it one would get over the rail itself
        Content_AddRailing( xFloor, CONTENT_TIMBER, axPosts, KEPT_HEIGHT );
    }

    static void AddRug( const Content_Site& xSite )
    {
        // Just above the floor, with which it would flicker at the same height.
        constexpr float Y = 0.015f;
        xSite.AddPicture( CONTENT_JOINERY.Intangible(),
                          { { { -1.2f, Y, -0.8f }, { 1.2f, Y, -0.8f }, { 1.2f, Y, 0.8f }, { -1.2f, Y, 0.8f } } },
                          CONTENT_PICTURE_RUG );
    }

    void Furnish( const Content_Site& xFloor ) const
    {
        // Most places are counted from the inner faces of the walls, so that furniture stays at
        // its wall in a house of another size.
        const float fX = m_fHalfWidth - HOUSE_WALL, fZ = m_fHalfDepth - HOUSE_WALL;
        const Content_Site xUpstairs = xFloor.At( { 0, m_xHouse.m_fStoreyHeight, 0 } );
        switch ( m_xHouse.m_eInterior )
        {
        case CONTENT_INTERIOR_NONE: break;
        case CONTENT_INTERIOR_HOME:
            AddRug( xFloor );
            Content_AddBed( xFloor.At( { fX - 0.6f, 0, fZ - 1.1f } ) );
            Content_AddTable( xFloor.At( { 1.2f - fX, 0, fZ - 0.6f } ) );
            Content_AddStove( xFloor.At( { fX - 0.45f, 0, 0.6f - fZ }, 90 ) );
            Content_AddBarrel( xFloor.At( { 0.5f - fX, 0, 0.5f - fZ } ), CONTENT_DETAIL_PLAIN );
            break;
        case CONTENT_INTERIOR_INN:
            Content_AddTable( xFloor.At( { 1.7f - fX, 0, 1.5f - fZ } ) );
            Content_AddTable( xFloor.At( { 0.95f - fX, 0, 0.9f }, 8 ) );
            // The counter is a body without a top, and a board of 0.07 that covers it and juts out
            // by 0.1 all round.
            xFloor.AddBox( CONTENT_PLANKS.Coarse().Lit( 0.8f ), { fX - 2.3f, fX - 1.8f, 0, 1, 1.2f - fZ, 1 }, CONTENT_AROUND );
            xFloor.AddBox( CONTENT_PLANKS.Coarse(), { fX - 2.4f, fX - 1.7f, 1, 1.07f, 1.1f - fZ, 1.1f }, CONTENT_ALL_SIDES );
            Content_AddBarrels( xFloor.At( { fX - 1, 0, fZ - 0.6f } ) );
            Content_AddShelves( xFloor.At( { fX - 0.15f, 0, 0 }, 90 ) );
            Content_AddStove( xFloor.At( { 2.9f, 0, fZ - 0.4f } ) );
            AddRug( xFloor );
            AddRug( xUpstairs );
            Content_AddBed( xUpstairs.At( { 1.1f - fX, 0, fZ - 0.8f }, -90 ) );
            Content_AddBed( xUpstairs.At( { 1.1f - fX, 0, 1.8f - fZ }, -90 ) );
            Content_AddCrate( xUpstairs.At( { fX - 0.6f, 0, 0.6f - fZ }, 10 ), CONTENT_DETAIL_PLAIN );
            break;
        case CONTENT_INTERIOR_STORE:
            Content_AddCrates( xFloor.At( { fX - 1.3f, 0, fZ - 0.8f } ) );
            Content_AddCrates( xFloor.At( { 0.8f - fX, 0, fZ - 1.3f }, 90 ) );
            Content_AddBarrels( xFloor.At( { fX - 0.6f, 0, 1.2f - fZ }, 90 ) );
            break;
        case CONTENT_INTERIOR_BARN:
            Content_AddBales( xFloor.At( { fX - 1.8f, 0, fZ - 0.7f } ) );
            Content_AddBales( xFloor.At( { fX - 0.8f, 0, -1 }, 90 ) );
            Content_AddHaystack( xFloor.At( { 1.9f - fX, 0, fZ - 1.9f } ) );
            Content_AddCrates( xFloor.At( { 1.5f - fX, 0, 0.8f - fZ } ) );
            break;
        case CONTENT_INTERIOR_NAVE:
            // Rows at -2, -0.5, 1 and 2.5, with a bench on either side of the aisle. They don't
            // move with the walls, whereas the block at the right end does, so a shorter nave
            // would bring the two together.
            for ( float fRow = -2; fRow < 3; fRow += 1.5f )
            {
                Content_AddBench( xFloor.At( { fRow, 0, 2 }, 90 ) );
                Content_AddBench( xFloor.At( { fRow, 0, -2 }, 90 ) );
            }
            xFloor.AddBox( CONTENT_CUT_STONE.Coarse(), { fX - 1.9f, fX - 1, 0, 1, -1, 1 } );
            Content_AddLantern( xFloor.At( { fX - 1.45f, 1, 0 } ), CONTENT_DETAIL_PLAIN );
            AddRug( xFloor.At( { fX - 3.2f, 0, 0 } ) );
            break;
        }
    }

    const Content_Site& m_xSite;
    const Content_House& m_xHouse;
    // Members are initialised in the order in which they are declared: these need m_xHouse, and
    // m_fWallTop needs m_iStoreys, so the order must stay.
    const float m_fHalfWidth = m_xHouse.m_fWidth / 2, m_fHalfDepth = m_xHouse.m_fDepth / 2;
    // The front's slashes decide for the whole house: "dw/ww" makes two storeys, and the other
    // sides are read for as many rows.
    const int m_iStoreys = 1 + int( std::ranges::count( m_xHouse.m_axFacades[0], '/' ) );
    const float m_fWallTop = GetFloor( m_iStoreys );
};
}

void Content_AddHouse( const Content_Site& xSite, const Content_House& xHouse )
{
    HouseBuilder( xSite, xHouse ).Build();
}
