#pragma once

// The geometry of resource files: triangle strips in a pair of vertex and index buffers. All is checked when it is read, so the
// renderers trust it. Without a device, as in tools, it is read and checked, and no buffer is made.
//
// A strip's pieces are joined by triangles without an area, often more than there are others, and a device spends time on each.
// So the buffers hold lists of the others.

#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"
#include "Rendering/Direct3D8_Types.h"

#include <cstring>
#include <span>
#include <vector>

class Mireo_RecordCursor;

// Of one material.
struct Mireo_PartStrip
{
    static constexpr size_t RECORD_SIZE = 20;

    static Mireo_PartStrip Read( Mireo_RecordCursor& xRecord ); // turns the file's material index into an id
    void Draw() const;                                          // from the buffers that are bound

    uint32_t m_uNumberOfTriangles = 0;
    uint32_t m_uStartVertexIndex = 0; // its first place among the indices
    int m_iMaterialID = MIREO_MATERIAL_NONE;
    uint32_t m_uLowestVertexUsed = 0;
    uint32_t m_uNumberOfVertices = 0; // from the lowest on
};

// The vertices and indices while they still lie in their chunk.
class Mireo_StripData
{
public:
    // The cursor fails when they aren't there. With an index that names no vertex they are reported, and count as none.
    Mireo_StripData( Mireo_RecordCursor& xRecord, uint32_t uVertices, uint32_t uVertexSize, uint32_t uIndices );

    // Makes the file's strip, whose n triangles take n + 2 indices, a stretch of the list, where each takes three. One that
    // reaches outside is reported and loses its triangles. Gives how many it had in the file. The buffers are made afterwards.
    uint32_t AddToList( Mireo_PartStrip& xStrip );

    uint32_t GetNumberOfVertices() const { return static_cast<uint32_t>( m_aucVertices.size() / m_uVertexSize ); }
    uint32_t GetNumberOfIndices() const { return static_cast<uint32_t>( m_aucIndices.size() / sizeof( uint16_t ) ); }
    std::span<const uint16_t> GetList() const { return m_ausList; }

    // The start of a vertex, or the whole of it.
    template <class Vertex> Vertex GetVertex( uint32_t uVertex ) const
    {
        return CopyOut<Vertex>( &m_aucVertices[size_t{ uVertex } * m_uVertexSize] );
    }

private:
    friend class Mireo_StripBuffers;

    uint16_t GetIndex( uint32_t uPlace ) const { return CopyOut<uint16_t>( &m_aucIndices[uPlace * sizeof( uint16_t )] ); }
    bool Holds( const Mireo_PartStrip& xStrip ) const;

    // A file's bytes may lie at any address.
    template <class T> static T CopyOut( const uint8_t* pucBytes )
    {
        T xValue;
        std::memcpy( &xValue, pucBytes, sizeof( T ) );
        return xValue;
    }

    std::span<const uint8_t> m_aucVertices;
    std::span<const uint8_t> m_aucIndices;
    uint32_t m_uVertexSize;
    std::vector<uint16_t> m_ausList;
};

class Mireo_StripBuffers
{
public:
    enum Use
    {
        FOR_FIXED_FUNCTION,
        FOR_VERTEX_SHADERS
    };

    Mireo_StripBuffers() = default;
    Mireo_StripBuffers( const Mireo_StripData& xData, Use eUse );

    bool IsDrawable() const { return m_pxVertexBuffer && m_pxIndexBuffer; }
    void Bind() const;
    static void Unbind(); // the device keeps alive what is bound

private:
    D3DBufferPtr m_pxVertexBuffer;
    D3DBufferPtr m_pxIndexBuffer;
    int m_iVertexSize = 0;
};
