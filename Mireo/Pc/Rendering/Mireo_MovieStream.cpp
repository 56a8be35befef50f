#include "Rendering/Mireo_MovieStream.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Movie.h"
#include "Rendering/Mireo_Platform_Texture.h"

std::unique_ptr<Mireo_MovieStream> Mireo_MovieStream::Open( int iTextureID, const char* szPath, bool bLoop, bool bHoldLastFrame )
{
    if ( !MIREO_VERIFY( iTextureID >= 0 && iTextureID < MIREO_MAX_NO_OF_TEXTURES, "no texture to play %s into", szPath ) )
        return nullptr;

    std::unique_ptr<Mireo_Movie> pxMovie = Mireo_Movie::Open( szPath );
    D3DTexturePtr pxTexture;
    if ( pxMovie && pxMovie->GetWidth() > 0 && Mireo_Direct3D::D3DDevice )
        pxTexture = Mireo_Direct3D::D3DDevice->CreateTexture( pxMovie->GetWidth(), pxMovie->GetHeight(), 0, D3DFMT::X8R8G8B8,
                                                              D3DPOOL::Managed );
    if ( !MIREO_VERIFY( pxTexture, "failed to open bink file %s\n", szPath ) )
        return nullptr;

    Mireo_Platform_Texture::Release( iTextureID );
    Mireo_Platform_Texture::TextureStorage[iTextureID] = pxTexture;
    pxMovie->SetLooping( bLoop );

    std::unique_ptr<Mireo_MovieStream> pxStream( new Mireo_MovieStream );
    pxStream->m_pxMovie = std::move( pxMovie );
    pxStream->m_pxTexture = std::move( pxTexture );
    pxStream->m_iTextureID = iTextureID;
    pxStream->m_bLoop = bLoop;
    pxStream->m_bHoldLastFrame = bHoldLastFrame;
    return pxStream;
}

Mireo_MovieStream::~Mireo_MovieStream()
{
    if ( Mireo_Platform_Texture::Get( m_iTextureID ) == m_pxTexture )
        Mireo_Platform_Texture::Release( m_iTextureID );
}

void Mireo_MovieStream::Update()
{
    if ( !m_pxMovie->IsFrameDue() )
        return;

    m_pxMovie->DoFrame();
    CopyFrame();
    if ( m_bLoop || m_pxMovie->GetCurrentFrame() < m_pxMovie->GetNumFrames() )
        m_pxMovie->NextFrame();
    else
        m_bFinished = !m_bHoldLastFrame;
}

void Mireo_MovieStream::CopyFrame()
{
    D3DLOCKED_RECT xLock;
    if ( !MIREO_VERIFY( m_pxTexture->LockRect( 0, xLock ) == D3DResult::Ok, "Lock failed" ) )
        return;
    m_pxMovie->CopyToBuffer( xLock.pBits, xLock.Pitch );
    m_pxTexture->UnlockRect( 0 );
}
