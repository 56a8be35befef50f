#pragma once

// The textures of people and things are sheets of panels. A panel covers one half of a tube, from its front to its back; the
// other half shows the same, mirrored. Panels are painted in the measures of the body, so that paint and mesh can name the same
// places.

#include "Toolkit/Content_Image.h"

namespace Content_People
{
struct Panel
{
    static constexpr int MARGIN = 4; // texels that keep the neighbours out when the texture is filtered

    int m_iSheetSize;
    int m_iLeft, m_iTop, m_iWidth, m_iHeight;          // texels
    float m_fRound = 1, m_fAtTop = 0, m_fAtBottom = 1; // the measure from front to back, and those along the tube

    Mireo_Vector_2 GetScale() const; // texels for each measure
    Mireo_Vector_2 GetUV( float fShareRound, float fAlong ) const;
};

class Canvas
{
public:
    Canvas( const Panel& xPanel, const Content_Colour& xColour );

    void Fill( Content_Shape xShape, const Content_Colour& xColour );
    void Band( float fFrom, float fTo, const Content_Colour& xColour );                                  // all the way round
    void Blush( Mireo_Vector_2 xCentre, float fRadiusX, float fRadiusY, const Content_Colour& xColour ); // fades towards its rim

    // Lays fnPaint( fRound, fAlong ) over everything.
    void Wash( Content_Paint auto fnPaint )
    {
        m_xImage.Fill( [&]( float fX, float fY ) {
            const Mireo_Vector_2 xPlace = ToMeasures( fX, fY );
            return fnPaint( xPlace.x, xPlace.y );
        } );
    }

    void PasteInto( Content_Image& xSheet ) const { xSheet.Paste( m_xImage, m_xPanel.m_iLeft, m_xPanel.m_iTop ); }

private:
    Content_Shape& ToTexels( Content_Shape& xShape ) const;
    Mireo_Vector_2 ToMeasures( float fX, float fY ) const
    {
        return { ( fX - Panel::MARGIN ) / m_xScale.x, ( fY - Panel::MARGIN ) / m_xScale.y + m_xPanel.m_fAtTop };
    }

    Panel m_xPanel;
    Mireo_Vector_2 m_xScale;
    Content_Image m_xImage;
};
}
