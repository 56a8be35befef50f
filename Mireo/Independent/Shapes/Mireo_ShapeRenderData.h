#pragma once

// What a shape's record holds for the renderer of one kind of machine. A shape without it is never drawn.

#include <cstddef>

class Mireo_ShapeRenderData
{
public:
    virtual ~Mireo_ShapeRenderData() = default;
    virtual size_t GetDataSize() const { return 0; } // in the record
};
