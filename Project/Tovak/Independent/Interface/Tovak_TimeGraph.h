#pragma once

// A developer's tool: graphs on the screen that plot functions of time over a sliding window, with a legend. Graphs and functions
// are known by their names; an unknown name, a second of a name and one too many are reported. Times are those of
// Mireo_Timers::GetTotalRealTime. Nothing in the game calls it. Main thread only.

#include "Core/Mireo_Maths.h"
#include "Rendering/Mireo_ScreenQuad.h"

#include <deque>

class Tovak_TimeGraph
{
public:
    static constexpr size_t MAX_GRAPHS = 3, MAX_FUNCTIONS = 10, MAX_FUNCTIONS_IN_GRAPH = 8, MAX_POINTS = 300;

    static Tovak_TimeGraph& Get();

    void Clear() { *this = {}; }

    // The place is in pixels.
    void AddGraph( std::string_view xName, uint32_t uBackgroundColour, float fX, float fY, float fWidth, float fHeight,
                   float fTimeSpan );
    void AddFunction( std::string_view xName, std::string_view xGraph, uint32_t uColour, std::string_view xLabel, float fLowest,
                      float fHighest, bool bBars );
    void RemoveGraph( std::string_view xName );
    void RemoveFunction( std::string_view xName );
    void SetGraphVisible( std::string_view xName, bool bVisible );
    void SetFunctionVisible( std::string_view xName, bool bVisible );

    void AddPoint( std::string_view xFunction, float fTime, float fValue ); // not to a hidden one; a full one loses its oldest

    void Render();

    bool m_bEnabled = true; // for its users

private:
    struct Graph
    {
        std::string m_xName;
        uint32_t m_uColour;
        Mireo_ScreenRectangle m_xPlace;
        float m_fTimeSpan;
        bool m_bVisible = true;
    };

    struct Function
    {
        std::string m_xName, m_xGraph, m_xLabel;
        uint32_t m_uColour;
        float m_fLowest, m_fHighest;
        bool m_bBars;
        bool m_bVisible = true;
        std::deque<Mireo_Vector_2> m_axPoints = {}; // time and value, in the order of time
    };

    void RenderGraph( const Graph& xGraph );
    static void RenderFunction( const Graph& xGraph, Function& xFunction );
    static void RenderLegend( const Function& xFunction, const Mireo_ScreenRectangle& xRow );

    std::vector<Graph> m_axGraphs;
    std::vector<Function> m_axFunctions;
};
