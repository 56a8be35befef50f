/*
 * Reads and writes the record of a pane and converts between world space and the pane's own. In
 * pane space the origin is one corner, x runs along the width, y along the height and z along the
 * normal. GetPoint goes from shares to the world, GetPaneCoordinates goes back, and FindCrossing
 * tests a line against the rectangle.
 */
#include "Entity/Object/Mireo_GlassRecords.h"

#include "Core/Mireo_Assert.h"

namespace
{
constexpr uint32_t GLASS_VERSION = 4;
constexpr uint32_t GLASS_VERSION_WITH_VALUE = 4;

float GetPaneShare( float fOffset, float fSize )
{
    // An offset of 1.5 on a size of 2 gives 0.75, and one of 3 is held at 1. A size of zero gives
    // the middle instead of a division by zero.
    return fSize != 0.0f ? std::clamp( fOffset / fSize, 0.0f, 1.0f ) : 0.5f;
}

bool IsPaneSize( float fSize )
{
    // A NaN fails both comparisons and so is refused as well.
    return fSize > 0.0f && fSize <= Mireo_GlassPane::MAX_SIZE;
}
}

void Mireo_GlassPane::Fields( Mireo_RecordCursor& xRecord )
{
    MIREO_ASSERT( xRecord.IsReading() || !m_xTextureName.empty(), "!m_xTextureName.IsNull()" );

    const uint32_t uVersion = xRecord.Version( GLASS_VERSION );
    xRecord.Field( m_xRectangle.m_fWidth, m_xRectangle.m_fHeight, m_xRectangle.m_xOrientation, m_xRectangle.m_xOrigin, m_uColour,
                   m_afU, m_afV );
    // A record before version 4 lacks this word; the value then becomes 0, not the member's
    // default of 1.
    if ( uVersion >= GLASS_VERSION_WITH_VALUE )
        xRecord.Field( m_uValue );
    else
        m_uValue = 0;
    xRecord.Text( m_xTextureName );

    if ( xRecord.IsReading() && ( uVersion > GLASS_VERSION || !IsPaneSize( m_xRectangle.m_fWidth ) ||
                                  !IsPaneSize( m_xRectangle.m_fHeight ) || m_xTextureName.empty() ) )
        xRecord.Fail();
}

Mireo_Vector_3 Mireo_GlassPane::GetPoint( float fU, float fV ) const
{
    return m_xRectangle.m_xOrigin +
           m_xRectangle.m_xOrientation * Mireo_Vector_3{ fU * m_xRectangle.m_fWidth, fV * m_xRectangle.m_fHeight, 0.0f };
}

Mireo_Vector_2 Mireo_GlassPane::GetPaneCoordinates( const Mireo_Vector_3& xPoint ) const
{
    const Mireo_Vector_3 xLocal = m_xRectangle.m_xOrientation.InverseRotate( xPoint - m_xRectangle.m_xOrigin );
    return { GetPaneShare( xLocal.x, m_xRectangle.m_fWidth ), GetPaneShare( xLocal.y, m_xRectangle.m_fHeight ) };
}

std::optional<Mireo_Vector_3> Mireo_GlassPane::FindCrossing( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo ) const
{
    const Mireo_Vector_3 xA = m_xRectangle.m_xOrientation.InverseRotate( xFrom - m_xRectangle.m_xOrigin );
    const Mireo_Vector_3 xB = m_xRectangle.m_xOrientation.InverseRotate( xTo - m_xRectangle.m_xOrigin );
    // Ends on the same side can't cross. This also keeps the divisor below from being zero, since
    // the two z values now differ.
    if ( ( xA.z < 0.0f ) == ( xB.z < 0.0f ) )
        return std::nullopt;

    // From z = 3 to z = -1 the share is 3 / 4, so the crossing lies 0.75 of the way along.
    const Mireo_Vector_3 xLocal = Mireo_Maths::Lerp( xA, xB, xA.z / ( xA.z - xB.z ) );
    const bool bOnPane =
        xLocal.x >= 0.0f && xLocal.x <= m_xRectangle.m_fWidth && xLocal.y >= 0.0f && xLocal.y <= m_xRectangle.m_fHeight;
    return bOnPane ? std::optional( m_xRectangle.m_xOrigin + m_xRectangle.m_xOrientation * xLocal ) : std::nullopt;
}
