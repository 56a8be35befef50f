/*
 * Holds a texture's pixels in OpenGL, and for a while in memory. A texture starts either as one
 * lockable level or with a picture that waits until Fill uploads it. Locked texels are gathered in
 * memory and reach the driver at UnlockRect. MakeTarget adds framebuffers; with multisampling,
 * drawing goes to a renderbuffer and BindForReading resolves that into the texture. The calls that
 * change a texture leave SPARE_UNIT active, so whoever binds to another unit has to select it
 * first, as BindToUnit does.
 */
#include "Rendering/OpenGL/Mireo_GL_Texture.h"

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>

#include <algorithm>

namespace
{
constexpr D3DCOLOR TEXTURE_OPAQUE = 0xFF000000;

// The size is left unsaid so that the driver stores the bytes in our order, which is the window's too: uploads and presents are
// then plain copies.
void Texture_SetLevel( int iLevel, int iWidth, int iHeight, const D3DCOLOR* puTexels )
{
    glTexImage2D( GL_TEXTURE_2D, iLevel, GL_RGBA, iWidth, iHeight, 0, GL_BGRA, GL_UNSIGNED_BYTE, puTexels );
}

GLenum Texture_GetPackedFormat( Mireo_Image::Packing ePacking )
{
    switch ( ePacking )
    {
    case Mireo_Image::Packing::DXT1: return GL_COMPRESSED_RGBA_S3TC_DXT1_EXT;
    case Mireo_Image::Packing::DXT3: return GL_COMPRESSED_RGBA_S3TC_DXT3_EXT;
    default: return GL_COMPRESSED_RGBA_S3TC_DXT5_EXT;
    }
}

void Texture_MakeStorage( const Mireo_GL_Object& xRenderbuffer, GLenum eFormat, int iWidth, int iHeight, int iSamples )
{
    glBindRenderbuffer( GL_RENDERBUFFER, xRenderbuffer.GetName() );
    glRenderbufferStorageMultisample( GL_RENDERBUFFER, iSamples, eFormat, iWidth, iHeight );
}
}

Mireo_GL_DepthSurface::Mireo_GL_DepthSurface( int iWidth, int iHeight, int iSamples ) : m_iWidth( iWidth ), m_iHeight( iHeight )
{
    Texture_MakeStorage( m_xObject, GL_DEPTH24_STENCIL8, iWidth, iHeight, iSamples );
}

Mireo_GL_Texture::Mireo_GL_Texture( int iWidth, int iHeight, D3DFMT eFormat, Mireo_GL_PoolTicket pxTicket )
    : m_pxTicket( std::move( pxTicket ) ), m_iWidth( iWidth ), m_iHeight( iHeight ), m_bHasAlpha( eFormat != D3DFMT::X8R8G8B8 ),
      m_bLockable( true )
{
    BindToUnit( SPARE_UNIT );
    // GL expects a full chain of levels by default, and a texture with a single one would be
    // incomplete under a filter that uses levels.
    glTexParameteri( GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0 );
    // Sampling then yields alpha 1, whatever the fourth byte holds.
    if ( !m_bHasAlpha )
        glTexParameteri( GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_ONE );
    // The vector's elements start as zero, which makes the level black with a stored alpha of 0.
    Texture_SetLevel( 0, iWidth, iHeight, std::vector<D3DCOLOR>( static_cast<size_t>( iWidth ) * iHeight ).data() );
}

// Members are initialised in the order of their declaration, so the size and the level count are
// read before the picture is moved away.
Mireo_GL_Texture::Mireo_GL_Texture( Mireo_Image xPicture, bool bMayStayPacked )
    : m_iWidth( xPicture.GetWidth() ), m_iHeight( xPicture.GetHeight() ),
      m_iLevels( Mireo_Image::CountAllLevels( m_iWidth, m_iHeight ) ), m_oxPicture( std::move( xPicture ) ),
      m_bMayStayPacked( bMayStayPacked )
{
}

void Mireo_GL_Texture::Fill()
{
    // Without a live GL object the picture is kept, not used up.
    if ( !m_oxPicture || !m_xObject.IsAlive() )
        return;
    // Emptying the member makes later calls return early, and the picture's memory is freed when
    // this function ends.
    Mireo_Image xImage = *std::exchange( m_oxPicture, std::nullopt );
    if ( !m_bMayStayPacked )
        xImage.Unpack();
    // The loop below uploads m_iLevels levels, a number that comes from the size and not from what
    // the picture brought along.
    xImage.CompleteLevels();

    BindToUnit( SPARE_UNIT );
    glTexParameteri( GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, m_iLevels - 1 );
    for ( int iLevel = 0; iLevel < m_iLevels; ++iLevel )
    {
        const Mireo_Image::Level& xLevel = xImage.GetLevel( iLevel );
        if ( xImage.GetPacking() == Mireo_Image::Packing::None )
            Texture_SetLevel( iLevel, xLevel.m_iWidth, xLevel.m_iHeight, xLevel.m_auTexels.data() );
        else
            glCompressedTexImage2D( GL_TEXTURE_2D, iLevel, Texture_GetPackedFormat( xImage.GetPacking() ), xLevel.m_iWidth,
                                    xLevel.m_iHeight, 0, static_cast<GLsizei>( xLevel.m_aucBlocks.size() ),
                                    xLevel.m_aucBlocks.data() );
    }
}

D3DSurfacePtr Mireo_GL_Texture::GetSurfaceLevel( int iLevel )
{
    // The surface is the texture itself, so holding it keeps the texture alive. The texture must
    // already be owned by a shared_ptr.
    return iLevel == 0 ? shared_from_this() : nullptr;
}

D3DResult Mireo_GL_Texture::LockRect( int iLevel, D3DLOCKED_RECT& xRect )
{
    if ( iLevel != 0 || !m_bLockable )
        return D3DResult::InvalidCall;

    // Nothing is read back from GL: the first lock shows zeros, a later one what was last written
    // here. The pitch has no padding, so a width of 256 gives 1024 bytes.
    m_auLockedTexels.resize( static_cast<size_t>( m_iWidth ) * m_iHeight );
    xRect = { m_iWidth * static_cast<int>( sizeof( D3DCOLOR ) ), m_auLockedTexels.data() };
    return D3DResult::Ok;
}

void Mireo_GL_Texture::UnlockRect( int iLevel )
{
    // An empty buffer means that the texture was never locked, so there is nothing to upload.
    if ( iLevel != 0 || m_auLockedTexels.empty() || !m_xObject.IsAlive() )
        return;

    BindToUnit( SPARE_UNIT );
    glTexSubImage2D( GL_TEXTURE_2D, 0, 0, 0, m_iWidth, m_iHeight, GL_BGRA, GL_UNSIGNED_BYTE, m_auLockedTexels.data() );
}

void Mireo_GL_Texture::SetLOD( int iLevel )
{
    // With 9 levels, a request for 12 becomes 8. The level is remembered even when the GL object
    // is gone, but GL is told only of a change.
    iLevel = std::clamp( iLevel, 0, m_iLevels - 1 );
    if ( std::exchange( m_iLargestShownLevel, iLevel ) == iLevel || !m_xObject.IsAlive() )
        return;

    BindToUnit( SPARE_UNIT );
    glTexParameteri( GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, iLevel );
}

bool Mireo_GL_Texture::MakeTarget( int iSamples, const Mireo_GL_DepthSurface* pxDepth )
{
    // From here on LockRect refuses, for the copy in memory would know nothing of what is drawn.
    m_bLockable = false;
    m_iSamples = iSamples;

    BindToUnit( SPARE_UNIT );
    glBindFramebuffer( GL_FRAMEBUFFER, m_oxFramebuffer.emplace( Mireo_GL_Object::Kind::Framebuffer ).GetName() );
    glFramebufferTexture2D( GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_xObject.GetName(), 0 );
    if ( iSamples > 0 )
    {
        Texture_MakeStorage( m_oxSamples.emplace( Mireo_GL_Object::Kind::Renderbuffer ), GL_RGBA8, m_iWidth, m_iHeight,
                             iSamples );
        // A multisample resolve needs the same format on both sides, so the level is made anew as
        // GL_RGBA8. Its earlier content is lost.
        glTexImage2D( GL_TEXTURE_2D, 0, GL_RGBA8, m_iWidth, m_iHeight, 0, GL_BGRA, GL_UNSIGNED_BYTE, nullptr ); // as the samples
        glBindFramebuffer( GL_FRAMEBUFFER, m_oxSampleFramebuffer.emplace( Mireo_GL_Object::Kind::Framebuffer ).GetName() );
        glFramebufferRenderbuffer( GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_oxSamples->GetName() );
    }
    // Depth goes to the framebuffer bound last, which is the one that BindForDrawing picks: that
    // of the samples if there is one. Its sample count must equal iSamples, or the framebuffer is
    // incomplete.
    if ( pxDepth )
        glFramebufferRenderbuffer( GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, pxDepth->GetObject().GetName() );
    if ( glCheckFramebufferStatus( GL_FRAMEBUFFER ) != GL_FRAMEBUFFER_COMPLETE )
        return false;

    constexpr GLfloat afBlack[4] = {};
    glClearBufferfv( GL_COLOR, 0, afBlack );
    return true;
}

void Mireo_GL_Texture::BindForDrawing() const
{
    glBindFramebuffer( GL_DRAW_FRAMEBUFFER, ( m_oxSampleFramebuffer ? m_oxSampleFramebuffer : m_oxFramebuffer )->GetName() );
}

void Mireo_GL_Texture::BindForReading() const
{
    // The blit averages the samples into the texture. It leaves the plain framebuffer bound for
    // drawing too, so BindForDrawing must come again before more is drawn into the samples.
    if ( m_oxSampleFramebuffer )
    {
        glBindFramebuffer( GL_READ_FRAMEBUFFER, m_oxSampleFramebuffer->GetName() );
        glBindFramebuffer( GL_DRAW_FRAMEBUFFER, m_oxFramebuffer->GetName() );
        glBlitFramebuffer( 0, 0, m_iWidth, m_iHeight, 0, 0, m_iWidth, m_iHeight, GL_COLOR_BUFFER_BIT, GL_NEAREST );
    }
    glBindFramebuffer( GL_READ_FRAMEBUFFER, m_oxFramebuffer->GetName() );
}

std::vector<D3DCOLOR> Mireo_GL_Texture::ReadPixels()
{
    // A picture that still waits must be uploaded first, or there would be nothing to read.
    Fill();
    std::vector<D3DCOLOR> auPixels( static_cast<size_t>( m_iWidth ) * m_iHeight );
    if ( !m_xObject.IsAlive() )
        return auPixels;

    // Called for its resolve: glGetTexImage reads the texture, not the framebuffer.
    if ( IsTarget() )
        BindForReading();
    BindToUnit( SPARE_UNIT );
    glGetTexImage( GL_TEXTURE_2D, 0, GL_BGRA, GL_UNSIGNED_BYTE, auPixels.data() );
    // The swizzle affects sampling only, and glGetTexImage returns the bytes as stored. So
    // 0x00112233 becomes 0xFF112233 here.
    if ( !m_bHasAlpha )
        for ( D3DCOLOR& uPixel : auPixels )
            uPixel |= TEXTURE_OPAQUE;
    return auPixels;
}

void Mireo_GL_Texture::BindToUnit( int iUnit ) const
{
    glActiveTexture( GL_TEXTURE0 + iUnit );
    glBindTexture( GL_TEXTURE_2D, m_xObject.GetName() );
}
