#pragma once

// What both halves know of a pane of glass, and what they say about it.

#include "Core/Mireo_RecordCursor.h"
#include "Rendering/Mireo_Primitives.h"

#include <optional>

// The whole record of a pane. One without a texture's name, or of a size that can't be, fails the cursor.
struct Mireo_GlassPane
{
    static constexpr float MAX_SIZE = 100.0f; // metres

    void Fields( Mireo_RecordCursor& xRecord );

    // From 0 to 1 along its width and its height.
    Mireo_Vector_3 GetPoint( float fU, float fV ) const;
    Mireo_Vector_2 GetPaneCoordinates( const Mireo_Vector_3& xPoint ) const; // of the nearest point on it
    std::optional<Mireo_Vector_3> FindCrossing( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo ) const;

    Mireo_Rectangle3D m_xRectangle = { 1.0f, 1.0f, MIREO_IDENTITY_3X3, {} };
    uint32_t m_uColour = 0x70AFAFFF;
    float m_afU[4] = { 0.0f, 1.0f, 0.0f, 1.0f };
    float m_afV[4] = { 0.0f, 0.0f, 1.0f, 1.0f };
    uint32_t m_uValue = 1; // only kept
    std::string m_xTextureName;
};

// MIREO_MSG_GLASS_BREAK, to either half: it bursts from its middle.
struct Mireo_Message_Glass_Break
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_fStrength, m_fSide ); }

    float m_fStrength = 0.0f;
    float m_fSide = 0.0f; // above 0: along its normal
};

// MIREO_MSG_GLASS_SMASH. MIREO_MSG_GLASS_CRACK holds the coordinates alone.
struct Mireo_Message_Glass_Smash
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_xCoordinates, m_fSpeed, m_xDirection ); }

    Mireo_Vector_2 m_xCoordinates = {};
    float m_fSpeed = 0.0f;
    Mireo_Vector_3 m_xDirection = {};
};
