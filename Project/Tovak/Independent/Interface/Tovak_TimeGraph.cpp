/*
 * Stores named graphs and named functions in two separate lists and plots each function's points
 * in the graph whose name it carries. Points come in through AddPoint, which keeps them in order
 * of time. Rendering cuts off those that have left the graph's time window, turns the rest into
 * shares of the graph's place, and clips the lines to it. The legend row is drawn after that, so
 * its figures cover only the points still held.
 */
#include "Interface/Tovak_TimeGraph.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"

namespace
{
constexpr float GRAPH_LEGEND_GAP = 2.0f, GRAPH_LEGEND_HEIGHT = 20.0f, GRAPH_LEGEND_LEAST_WIDTH = 250.0f; // pixels
constexpr float GRAPH_LEGEND_SCALE = 0.4f;

// Serves both lists, as both element types have m_xName. The pointer leads into the vector, so it
// must not be kept across adding or removing.
template <class T> T* Graph_Find( std::vector<T>& axAll, std::string_view xName )
{
    const auto xFound = std::ranges::find( axAll, xName, &T::m_xName );
    return xFound == axAll.end() ? nullptr : &*xFound;
}

// Only queues the quad; the callers flush it before they draw lines or text over it.
void Graph_Fill( const Mireo_ScreenRectangle& xPlace, uint32_t uColour )
{
    Mireo_ScreenQuad xQuad;
    xQuad.SetRectangle( xPlace.m_fLeft, xPlace.m_fTop, xPlace.GetWidth(), xPlace.GetHeight() );
    xQuad.SetColour( uColour );
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
}

// Both ends are shares of the place, from its bottom left.
void Graph_DrawClipped( const Mireo_ScreenRectangle& xPlace, Mireo_Vector_2 xFrom, Mireo_Vector_2 xTo, uint32_t uColour )
{
    const Mireo_Vector_2 xWay = xTo - xFrom;
    // The part of the line to be drawn, as shares of the way from xFrom to xTo. Each axis can only
    // narrow it.
    float fEnter = 0.0f, fLeave = 1.0f;
    for ( const auto& [fStart, fStep] : { std::pair( xFrom.x, xWay.x ), std::pair( xFrom.y, xWay.y ) } )
    {
        // A line that runs along the other axis never crosses these two edges: it is either wholly
        // outside them or not limited by them, and dividing by its step must be avoided.
        if ( fStep == 0.0f && ( fStart < 0.0f || fStart > 1.0f ) )
            return;
        if ( fStep == 0.0f )
            continue;
        // Where the line meets the two edges, sorted because a falling line meets the upper one
        // first. From -0.5 to 0.5 the step is 1 and the edges are met at 0.5 and 1.5, so the
        // second half of the line is left.
        const auto [fFirst, fSecond] = std::minmax( { -fStart / fStep, ( 1.0f - fStart ) / fStep } );
        fEnter = std::max( fEnter, fFirst );
        fLeave = std::min( fLeave, fSecond );
    }

    // Shares grow upwards and pixels downwards, hence the subtraction from the bottom.
    const auto fnToPixels = [&]( float fShare ) {
        const Mireo_Vector_2 xPoint = xFrom + xWay * fShare;
        return Mireo_Vector_2{ xPlace.m_fLeft + xPoint.x * xPlace.GetWidth(), xPlace.m_fBottom - xPoint.y * xPlace.GetHeight() };
    };
    // If the line would enter after it has left, it passes by a corner and no part of it is
    // inside.
    if ( fEnter <= fLeave )
        Mireo_Direct3D::DrawLine2DPoints( fnToPixels( fEnter ), fnToPixels( fLeave ), uColour );
}
}

Tovak_TimeGraph& Tovak_TimeGraph::Get()
{
    static Tovak_TimeGraph s_xInstance;
    return s_xInstance;
}

// Names are checked before the number, so a repeated name is reported as such even when the list
// is full. In either case nothing is added.
void Tovak_TimeGraph::AddGraph( std::string_view xName, uint32_t uBackgroundColour, float fX, float fY, float fWidth,
                                float fHeight, float fTimeSpan )
{
    if ( MIREO_VERIFY( !Graph_Find( m_axGraphs, xName ), "Graph already exists." ) &&
         MIREO_VERIFY( m_axGraphs.size() < MAX_GRAPHS, "Too many graphs." ) )
        m_axGraphs.push_back( { std::string( xName ), uBackgroundColour, { fX, fY, fX + fWidth, fY + fHeight }, fTimeSpan } );
}

// The graph's name is stored without looking for the graph, so a function may be added first and
// is drawn once a graph of that name exists.
void Tovak_TimeGraph::AddFunction( std::string_view xName, std::string_view xGraph, uint32_t uColour, std::string_view xLabel,
                                   float fLowest, float fHighest, bool bBars )
{
    if ( MIREO_VERIFY( !Graph_Find( m_axFunctions, xName ), "Function already exists." ) &&
         MIREO_VERIFY( m_axFunctions.size() < MAX_FUNCTIONS, "Too many Functions." ) )
        m_axFunctions.push_back(
            { std::string( xName ), std::string( xGraph ), std::string( xLabel ), uColour, fLowest, fHighest, bBars } );
}

// Functions of this graph stay in their list and keep their points; they are drawn again if a
// graph of the same name is added.
void Tovak_TimeGraph::RemoveGraph( std::string_view xName )
{
    MIREO_VERIFY( std::erase_if( m_axGraphs, [=]( const Graph& x ) { return x.m_xName == xName; } ) > 0, "Can't find Graph." );
}

void Tovak_TimeGraph::RemoveFunction( std::string_view xName )
{
    MIREO_VERIFY( std::erase_if( m_axFunctions, [=]( const Function& x ) { return x.m_xName == xName; } ) > 0,
                  "Function already destroyed." );
}

void Tovak_TimeGraph::SetGraphVisible( std::string_view xName, bool bVisible )
{
    if ( Graph* const pxGraph = Graph_Find( m_axGraphs, xName ); MIREO_VERIFY( pxGraph, "Can't find Graph." ) )
        pxGraph->m_bVisible = bVisible;
}

void Tovak_TimeGraph::SetFunctionVisible( std::string_view xName, bool bVisible )
{
    if ( Function* const pxFunction = Graph_Find( m_axFunctions, xName ); MIREO_VERIFY( pxFunction, "Can't find Function." ) )
        pxFunction->m_bVisible = bVisible;
}

// A hidden function records nothing, so its curve has a gap for that time when it is shown again.
void Tovak_TimeGraph::AddPoint( std::string_view xFunction, float fTime, float fValue )
{
    Function* const pxFunction = Graph_Find( m_axFunctions, xFunction );
    if ( !MIREO_VERIFY( pxFunction, "Can't find Function." ) || !pxFunction->m_bVisible )
        return;

    std::deque<Mireo_Vector_2>& axPoints = pxFunction->m_axPoints;
    // At 300 points the one with the earliest time goes. With 60 points a second that leaves 5
    // seconds of curve, even if the graph's time span is longer.
    if ( !MIREO_VERIFY( axPoints.size() < MAX_POINTS, "Overflow in point array." ) )
        axPoints.pop_front();
    // A point that comes late is put in its place by time, and one of equal time goes after those
    // already there. RenderFunction searches by halves and relies on this order.
    axPoints.insert( std::ranges::upper_bound( axPoints, fTime, {}, &Mireo_Vector_2::x ), { fTime, fValue } );
}

void Tovak_TimeGraph::Render()
{
    for ( const Graph& xGraph : m_axGraphs )
    {
        if ( xGraph.m_bVisible )
            RenderGraph( xGraph );
    }
}

void Tovak_TimeGraph::RenderGraph( const Graph& xGraph )
{
    const Mireo_ScreenRectangle& xPlace = xGraph.m_xPlace;
    Graph_Fill( xPlace, xGraph.m_uColour );
    Mireo_PlatformRender::FlushScreenQuads();

    // The legend starts below the graph and may be wider than it, so that the text has room beside
    // a narrow graph.
    Mireo_ScreenRectangle xRow =
        Mireo_Menu_Screen::Box( { xPlace.m_fLeft, xPlace.m_fBottom + GRAPH_LEGEND_GAP },
                                { std::max( xPlace.GetWidth(), GRAPH_LEGEND_LEAST_WIDTH ), GRAPH_LEGEND_HEIGHT } );
    size_t uShown = 0;
    for ( Function& xFunction : m_axFunctions )
    {
        // The counter comes last in the condition, so only visible functions of this graph use up
        // the 8 places; a ninth gets neither curve nor legend.
        if ( !xFunction.m_bVisible || xFunction.m_xGraph != xGraph.m_xName || ++uShown > MAX_FUNCTIONS_IN_GRAPH )
            continue;
        Graph_Fill( xRow, xGraph.m_uColour );
        Mireo_PlatformRender::FlushScreenQuads();
        RenderFunction( xGraph, xFunction );
        RenderLegend( xFunction, xRow );
        xRow = Mireo_Menu_Screen::Moved( xRow, { 0.0f, GRAPH_LEGEND_HEIGHT + GRAPH_LEGEND_GAP } );
    }
    Mireo_PlatformRender::FlushScreenQuads();
}

void Tovak_TimeGraph::RenderFunction( const Graph& xGraph, Function& xFunction )
{
    const float fStart = Mireo_Timers::GetTotalRealTime() - xGraph.m_fTimeSpan,
                fRange = xFunction.m_fHighest - xFunction.m_fLowest;
    std::deque<Mireo_Vector_2>& axPoints = xFunction.m_axPoints;
    // Done before the checks below, so old points go even when nothing can be plotted.
    axPoints.erase( axPoints.begin(), std::ranges::lower_bound( axPoints, fStart, {}, &Mireo_Vector_2::x ) );
    // Both values are divisors in fnToShares.
    if ( xGraph.m_fTimeSpan <= 0.0f || fRange == 0.0f )
        return;

    // With a span of 10 and a start of 90, time 95 becomes 0.5; with limits of -1 and 1, a value
    // of 0.5 becomes 0.75. Values beyond the limits fall outside 0 to 1 and are clipped.
    const auto fnToShares = [&]( Mireo_Vector_2 xPoint ) {
        return Mireo_Vector_2{ ( xPoint.x - fStart ) / xGraph.m_fTimeSpan, ( xPoint.y - xFunction.m_fLowest ) / fRange };
    };
    for ( size_t u = 0; u < axPoints.size(); ++u )
    {
        const Mireo_Vector_2 xTo = fnToShares( axPoints[u] );
        // A bar rises from the bottom edge, which stands for m_fLowest and not for zero. Curves
        // join neighbouring points, except two of the same time.
        if ( xFunction.m_bBars )
            Graph_DrawClipped( xGraph.m_xPlace, { xTo.x, 0.0f }, xTo, xFunction.m_uColour );
        else if ( u > 0 && axPoints[u - 1].x != axPoints[u].x )
            Graph_DrawClipped( xGraph.m_xPlace, fnToShares( axPoints[u - 1] ), xTo, xFunction.m_uColour );
    }
}

void Tovak_TimeGraph::RenderLegend( const Function& xFunction, const Mireo_ScreenRectangle& xRow )
{
    // minmax must not be given an empty range, and no points may be left in the window. The
    // extremes are those of the values themselves, even where the curve is clipped.
    const auto [xLowest, xHighest] = xFunction.m_axPoints.empty()
                                         ? std::ranges::minmax_result<Mireo_Vector_2>{}
                                         : std::ranges::minmax( xFunction.m_axPoints, {}, &Mireo_Vector_2::y );
    const int iEarlierFont = Mireo_Font_System::GetCurrentFont();
    Mireo_Font_System::SelectFont( 0 );
    Mireo_Font_System::Print( xRow.m_fLeft, xRow.m_fTop + xRow.GetHeight() / 2, GRAPH_LEGEND_SCALE, xFunction.m_uColour,
                              MIREO_TEXTFORMAT_FORMATSTRING | MIREO_TEXTFORMAT_VERTICALCENTRE, "%s [%.3f, %.3f]",
                              xFunction.m_xName, xLowest.y, xHighest.y );
    Mireo_Font_System::SelectFont( iEarlierFont );
}
