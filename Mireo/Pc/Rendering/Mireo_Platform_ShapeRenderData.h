#pragma once

// The PC draws a shape from its object strip (Mireo_PlatformRenderObject), and steps over the render data in the shape's record.

#include "Core/Mireo_RecordCursor.h"
#include "Shapes/Mireo_ShapeRenderData.h"

class Mireo_Platform_ShapeRenderData final : public Mireo_ShapeRenderData
{
public:
    static constexpr size_t DATA_SIZE = 260;

    explicit Mireo_Platform_ShapeRenderData( uint32_t uValue = 0 ) : m_uValue( uValue ) {}
    explicit Mireo_Platform_ShapeRenderData( Mireo_RecordCursor& xRecord ) { xRecord.Skip( DATA_SIZE ); }

    size_t GetDataSize() const override { return DATA_SIZE; }

    uint32_t m_uValue = 0;
};
