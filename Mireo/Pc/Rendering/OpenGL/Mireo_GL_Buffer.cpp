#include "Rendering/OpenGL/Mireo_GL_Buffer.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

#include <algorithm>
#include <cstring>

namespace
{
constexpr GLenum BUFFER_FILL_BINDING = GL_COPY_WRITE_BUFFER;
}

Mireo_GL_Buffer::Mireo_GL_Buffer( uint32_t uSize, uint32_t uUsage, Mireo_GL_PoolTicket pxTicket )
    : m_pxTicket( std::move( pxTicket ) ), m_uSize( uSize )
{
    glBindBuffer( BUFFER_FILL_BINDING, m_xObject.GetName() );
    glBufferData( BUFFER_FILL_BINDING, uSize, nullptr, uUsage & D3DUSAGE_DYNAMIC ? GL_STREAM_DRAW : GL_STATIC_DRAW );
}

void* Mireo_GL_Buffer::Lock( uint32_t uOffset, uint32_t uSize, uint32_t uFlags )
{
    if ( !IsReadyToDraw() || uOffset >= m_uSize || uSize > m_uSize - uOffset )
        return nullptr;

    glBindBuffer( BUFFER_FILL_BINDING, m_xObject.GetName() );
    void* const pMemory = BeginWriting( uOffset, uSize ? uSize : m_uSize - uOffset, uFlags & D3DLOCK_DISCARD );
    m_bLocked = pMemory != nullptr;
    return pMemory;
}

void Mireo_GL_Buffer::Unlock()
{
    if ( !std::exchange( m_bLocked, false ) || !m_xObject.IsAlive() )
        return;

    glBindBuffer( BUFFER_FILL_BINDING, m_xObject.GetName() );
    EndWriting();
}

Mireo_GL_VertexBuffer::Mireo_GL_VertexBuffer( uint32_t uSize, uint32_t uUsage, Mireo_GL_PoolTicket pxTicket )
    : Mireo_GL_Buffer( uSize, uUsage, std::move( pxTicket ) )
{
}

void* Mireo_GL_VertexBuffer::BeginWriting( uint32_t uOffset, uint32_t uSize, bool bDiscard )
{
    return glMapBufferRange( BUFFER_FILL_BINDING, uOffset, uSize,
                             GL_MAP_WRITE_BIT | ( bDiscard ? GL_MAP_INVALIDATE_BUFFER_BIT : 0 ) );
}

void Mireo_GL_VertexBuffer::EndWriting()
{
    glUnmapBuffer( BUFFER_FILL_BINDING );
}

Mireo_GL_IndexBuffer::Mireo_GL_IndexBuffer( uint32_t uSize, uint32_t uUsage, Mireo_GL_PoolTicket pxTicket )
    : Mireo_GL_Buffer( uSize, uUsage, std::move( pxTicket ) ), m_ausIndices( uSize / sizeof( uint16_t ) )
{
    EndWriting(); // the driver's indices must equal the copy from the start
}

void* Mireo_GL_IndexBuffer::BeginWriting( uint32_t uOffset, uint32_t, bool )
{
    return reinterpret_cast<uint8_t*>( m_ausIndices.data() ) + uOffset;
}

void Mireo_GL_IndexBuffer::EndWriting()
{
    glBufferSubData( BUFFER_FILL_BINDING, 0, GetSize(), m_ausIndices.data() );
    m_usLargest = std::ranges::max( m_ausIndices );
}

bool Mireo_GL_IndexBuffer::AreAllBelow( int64_t iFirst, int64_t iCount, int64_t iLimit ) const
{
    if ( iFirst < 0 || iFirst + iCount > std::ssize( m_ausIndices ) )
        return false;
    return m_usLargest < iLimit || std::ranges::max( std::span( m_ausIndices ).subspan( iFirst, iCount ) ) < iLimit;
}

// It starts as full, so the first Append makes its storage.
Mireo_GL_StreamBuffer::Mireo_GL_StreamBuffer( size_t uCapacity ) : m_uCapacity( uCapacity ), m_uUsed( uCapacity ) {}

int Mireo_GL_StreamBuffer::Append( const void* pElements, size_t uCount, size_t uElementSize )
{
    const size_t uSize = uCount * uElementSize;
    size_t uFirst = ( m_uUsed + uElementSize - 1 ) / uElementSize;

    glBindBuffer( BUFFER_FILL_BINDING, m_xObject.GetName() );
    if ( uFirst * uElementSize + uSize > m_uCapacity )
    {
        m_uCapacity = std::max( m_uCapacity, uSize );
        glBufferData( BUFFER_FILL_BINDING, m_uCapacity, nullptr, GL_STREAM_DRAW );
        uFirst = 0;
    }

    constexpr GLbitfield uAccess = GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_RANGE_BIT | GL_MAP_UNSYNCHRONIZED_BIT;
    if ( void* const pMemory = glMapBufferRange( BUFFER_FILL_BINDING, uFirst * uElementSize, uSize, uAccess ) )
    {
        std::memcpy( pMemory, pElements, uSize );
        glUnmapBuffer( BUFFER_FILL_BINDING );
    }
    m_uUsed = uFirst * uElementSize + uSize;
    return static_cast<int>( uFirst );
}
