#pragma once

// The three kinds of buffer. All are filled through a binding point that no draw reads, so filling one disturbs nothing.

#include "Rendering/Direct3D8.h"
#include "Rendering/OpenGL/Mireo_GL_Context.h"

class Mireo_GL_Buffer : public D3DBuffer
{
public:
    void* Lock( uint32_t uOffset, uint32_t uSize, uint32_t uFlags ) final;
    void Unlock() final;

    const Mireo_GL_Object& GetObject() const { return m_xObject; }
    uint32_t GetSize() const { return m_uSize; }
    bool IsReadyToDraw() const { return !m_bLocked && m_xObject.IsAlive(); }

protected:
    Mireo_GL_Buffer( uint32_t uSize, uint32_t uUsage, Mireo_GL_PoolTicket pxTicket );

    virtual void* BeginWriting( uint32_t uOffset, uint32_t uSize, bool bDiscard ) = 0;
    virtual void EndWriting() = 0;

private:
    Mireo_GL_Object m_xObject{ Mireo_GL_Object::Kind::Buffer };
    Mireo_GL_PoolTicket m_pxTicket;
    uint32_t m_uSize;
    bool m_bLocked = false;
};

// The caller writes straight into the driver's memory.
class Mireo_GL_VertexBuffer final : public Mireo_GL_Buffer
{
public:
    Mireo_GL_VertexBuffer( uint32_t uSize, uint32_t uUsage, Mireo_GL_PoolTicket pxTicket );

private:
    void* BeginWriting( uint32_t uOffset, uint32_t uSize, bool bDiscard ) override;
    void EndWriting() override;
};

// Keeps a copy of its indices, so that a draw can be checked against its vertices.
class Mireo_GL_IndexBuffer final : public Mireo_GL_Buffer
{
public:
    Mireo_GL_IndexBuffer( uint32_t uSize, uint32_t uUsage, Mireo_GL_PoolTicket pxTicket );

    // Whether so many indices exist from the first on, and all are below the limit.
    bool AreAllBelow( int64_t iFirst, int64_t iCount, int64_t iLimit ) const;

private:
    void* BeginWriting( uint32_t uOffset, uint32_t uSize, bool bDiscard ) override;
    void EndWriting() override;

    std::vector<uint16_t> m_ausIndices;
    uint16_t m_usLargest = 0;
};

// Takes what is drawn from the caller's memory. When it is full it starts again on fresh storage, so no draw waits for another.
class Mireo_GL_StreamBuffer
{
public:
    explicit Mireo_GL_StreamBuffer( size_t uCapacity );

    // Gives the place of the first element, counted in elements.
    int Append( const void* pElements, size_t uCount, size_t uElementSize );

    const Mireo_GL_Object& GetObject() const { return m_xObject; }

private:
    Mireo_GL_Object m_xObject{ Mireo_GL_Object::Kind::Buffer };
    size_t m_uCapacity;
    size_t m_uUsed;
};
