#pragma once

// The coarse unit sphere from which the sky takes its dome: rings every 30 degrees from the pole at +z to that at -z.

#include "Core/Mireo_Maths.h"

#include <array>

struct Mireo_SphereMesh
{
    static constexpr size_t NUMBER_OF_VERTICES = 38;
    static constexpr size_t NUMBER_OF_INDICES = 216; // a list of triangles; its first half is the half around +z
    static constexpr float TEXTURE_REPEATS = 16.0f;  // once around

    struct Vertex
    {
        Mireo_Vector_3 m_xPosition;
        uint32_t m_uColour;
        Mireo_Vector_2 m_xTextureCoordinates;
    };

    static const Mireo_SphereMesh& Get();

    std::array<Vertex, NUMBER_OF_VERTICES> m_axVertices;
    std::array<uint16_t, NUMBER_OF_INDICES> m_ausIndices;
};
