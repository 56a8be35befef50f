// The briefing's map, the message list and the time graphs.

#include "Core/Mireo_Timers.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Game/Tovak_Briefing_Map.h"
#include "Interface/Tovak_Message_List.h"
#include "Interface/Tovak_TimeGraph.h"
#include "Support/Test_Menus.h"
#include "Support/Test_Support.h"

#include <ranges>

namespace
{
using Overlays = Test_Menus;

// From 0 to 1 across the map's window, and down it.
Mireo_Vector_2 InWindow( const Tovak_Briefing_Map& xMap, float fX, float fZ )
{
    constexpr Mireo_ScreenRectangle PLACE = Tovak_Briefing_Map::PLACE;
    // ToScreen gives a place on the picture, so the window's corner is taken off and the rest
    // divided by its size: (0, 0) is the top left of the window and (1, 1) its bottom right.
    const Mireo_Vector_2 xOnScreen = xMap.ToScreen( { fX, 0, fZ } );
    return { ( xOnScreen.x - PLACE.m_fLeft ) / PLACE.GetWidth(), ( xOnScreen.y - PLACE.m_fTop ) / PLACE.GetHeight() };
}
}

TEST( BriefingMap, ItsWindowIsASquareOfTheWorldThatStaysOnThePicture )
{
    // This map is 170.2 m wide and 88.1 m high: x from -88.1 to 82.1, z from 59 down to -29.1.
    constexpr int WIDE_MAP = 36;
    // The window is centred where asked and then pushed back inside the picture. Unzoomed and
    // centred on x = -3, its left edge is -3 - 87.7 / 2 = -46.85; for x = 500 it stops at 82.1 -
    // 87.7 = -5.6. Zooming by 9 gives the same side as zooming by 2, so the zoom has an upper
    // limit.
    const struct
    {
        float m_fZoomBy;
        Mireo_Vector_3 m_xCentreOn;
        float m_fLeft, m_fTop, m_fSide; // of the window, in the world
    } axCases[] = {
        { 0, { -3, 0, 14.95f }, -46.8f, 58.8f, 87.7f }, { 0, { 500, 0, 500 }, -5.6f, 59, 87.7f },
        { 2, { 0, 0, 10 }, -28.4f, 38.4f, 56.7f },      { 9, { 0, 0, 10 }, -28.4f, 38.4f, 56.7f },
        { 2, { -500, 0, -500 }, -88.1f, 27.6f, 56.7f },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        Tovak_Briefing_Map xMap( WIDE_MAP );
        xMap.Zoom( xCase.m_fZoomBy );
        xMap.CentreOn( xCase.m_xCentreOn );
        EXPECT_LT( InWindow( xMap, xCase.m_fLeft, xCase.m_fTop ).Magnitude(), 0.005f );
        // z falls towards the bottom of the picture, so the opposite corner has the side added to
        // x but taken from z.
        EXPECT_LT( ( InWindow( xMap, xCase.m_fLeft + xCase.m_fSide, xCase.m_fTop - xCase.m_fSide ) - Mireo_Vector_2{ 1, 1 } )
                       .Magnitude(),
                   0.005f );
    }

    // Zooming in keeps the middle of what is seen, though he asked for a place near the picture's edge.
    Tovak_Briefing_Map xMap( WIDE_MAP );
    // A window 87.7 m high can't be centred on z = 55, so its middle is held near 59 - 43.85 =
    // 15.15. The zoom has to start from there: with 55 kept, the smaller window would be centred
    // near 59 - 28.35 = 30.65.
    xMap.CentreOn( { -3, 0, 55 } );
    xMap.Zoom( 2 );
    EXPECT_LT( ( InWindow( xMap, -3, 14.95f ) - Mireo_Vector_2{ 0.5f, 0.5f } ).Magnitude(), 0.005f );
}

TEST_F( Overlays, AMessageListBreaksItsLinesAndForgetsTheOldest )
{
    Tovak_Message_List xList( { .m_xPlace = { 0, 0, 0.25f, 0.5f },
                                .m_szFont = TOVAK_MENU_FONT,
                                .m_uBackgroundColour = 0,
                                .m_uTextColour = 0xFFFFFFFF,
                                .m_iFormat = 0,
                                .m_iVisibleLines = 3,
                                .m_iRingSize = 4,
                                .m_fLifetime = 6,
                                .m_uChannels = 1 } );
    const std::string xLong( 60, 'm' );
    xList.AddText( "%s", xLong.c_str() );
    EXPECT_EQ( xList.GetNumberOfShownLines(), 3 );
    EXPECT_LT( xList.GetLine( 1 ).m_xText.size(), xLong.size() / 2 );

    xList.UpdateTimers( 2 );
    xList.AddText( "shot %d", 7 );
    xList.UpdateTimers( 3 );
    EXPECT_EQ( xList.GetLine( 0 ).m_xText, u"shot 7" );
    EXPECT_EQ( xList.GetLine( 0 ).GetFadedColour(), 0xFFFFFFFF );
    // The long text is now 5 of its 6 seconds old and down to half its alpha, while the shot, 3
    // seconds old, is still at full strength.
    EXPECT_EQ( xList.GetLine( 1 ).GetFadedColour(), 0x7FFFFFFFu );

    const Test_Picture xEmpty = DrawFrame( [] {} );
    // The ages become 7 and 5, so only the shot is left. After the next step it is 7 seconds old
    // too, and drawing the list must leave the frame as empty as the one above.
    xList.UpdateTimers( 2 );
    EXPECT_EQ( xList.GetNumberOfShownLines(), 1 );
    EXPECT_NE( DrawFrame( [&] { xList.Render(); } ).m_auPixels, xEmpty.m_auPixels );
    xList.UpdateTimers( 2 );
    EXPECT_EQ( DrawFrame( [&] { xList.Render(); } ).m_auPixels, xEmpty.m_auPixels );
}

TEST_F( Overlays, ATimeGraphPlotsWithinItsBox )
{
    Tovak_TimeGraph xGraphs;
    xGraphs.AddGraph( "frames", BLUE, 10, 20, 40, 20, 4 );
    xGraphs.AddFunction( "time", "frames", RED, "ms", 0, 10, true );
    // The box starts at x = 10 and gives its 40 pixels to 4 seconds, 10 to each. The point 3
    // seconds old therefore lies at 10 + 10 = 20 and the one a second old at 10 + 30 = 40.
    const float fNow = Mireo_Timers::GetTotalRealTime();
    xGraphs.AddPoint( "time", fNow - 5, 5 );  // too old
    xGraphs.AddPoint( "time", fNow - 3, 5 );  // half as high as the box
    xGraphs.AddPoint( "time", fNow - 1, 50 ); // cut off at its top

    const Test_Picture xPicture = DrawFrame( [&] { xGraphs.Render(); } );
    // Counts the rows with red anywhere from iLeft up to, but not including, iRight, which is a
    // bar's height whatever its width. Row 40 is the foot of the box, 20 + 20.
    const auto fnCountRed = [&]( int iLeft, int iRight ) {
        int iRows = 0;
        for ( int iY = 0; iY < 40; ++iY )
            iRows +=
                std::ranges::any_of( std::views::iota( iLeft, iRight ), [&]( int iX ) { return xPicture.At( iX, iY ) == RED; } );
        return iRows;
    };
    EXPECT_EQ( fnCountRed( 0, 17 ), 0 );
    // The value 5 on a scale from 0 to 10 fills half of the 20 rows. The band is some columns wide
    // because the clock may run on before the graph is drawn.
    EXPECT_NEAR( fnCountRed( 18, 23 ), 10, 1 );
    EXPECT_NEAR( fnCountRed( 38, 43 ), 20, 1 );

    // No function was added under this name, so the point is reported.
    xGraphs.AddPoint( "speed", fNow, 1 );
    EXPECT_EQ( Test_TakeReports().size(), 1u );
}
