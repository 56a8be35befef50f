#include "Device/Test_Device.h"

#include <climits>

Test_Device::Test_Device() : Test_Render( WIDTH, HEIGHT )
{
    Mireo_Camera::SetCurrentCamera( 0 );
    Mireo_Camera::GetCurrentCamera() = {};
    Mireo_Camera::SetDefaults();
}

Test_Device::~Test_Device()
{
    Mireo_Camera::SetNumberOfCameras( 1 );
    Mireo_Camera::SetCurrentCamera( 0 );
    Mireo_Camera::GetCurrentCamera() = m_xEarlierCamera;
    Mireo_Direct3D::SetGamma( Mireo_Direct3D::NEUTRAL_GAMMA, true, false );
    Mireo_Direct3D::SetMultiSample( 0 );
    Mireo_Direct3D::SetAnisotropy( 0 );
    Mireo_Direct3D::SetTextureDetail( 3 );
}

D3DTexturePtr Test_Device::MakeTexture( int iWidth, const std::vector<D3DCOLOR>& auTexels )
{
    const int iHeight = static_cast<int>( auTexels.size() ) / iWidth;
    const D3DTexturePtr pxTexture = Device().CreateTexture( iWidth, iHeight, 0, D3DFMT::A8R8G8B8, D3DPOOL::Managed );
    D3DLOCKED_RECT xLocked;
    EXPECT_EQ( pxTexture->LockRect( 0, xLocked ), D3DResult::Ok );
    std::ranges::copy( auTexels, static_cast<D3DCOLOR*>( xLocked.pBits ) );
    pxTexture->UnlockRect( 0 );
    return pxTexture;
}

D3DBufferPtr Test_Device::MakeIndices( const std::vector<uint16_t>& ausIndices )
{
    const auto uBytes = static_cast<uint32_t>( ausIndices.size() * sizeof( uint16_t ) );
    return Fill( Device().CreateIndexBuffer( uBytes, D3DUSAGE_WRITEONLY, D3DPOOL::Managed ), ausIndices.data(), uBytes );
}

D3DBufferPtr Test_Device::Fill( D3DBufferPtr pxBuffer, const void* pData, uint32_t uBytes )
{
    std::memcpy( pxBuffer->Lock( 0, 0, 0 ), pData, uBytes );
    pxBuffer->Unlock();
    return pxBuffer;
}

void Test_Device::DrawRectangle( float fLeft, float fTop, float fRight, float fBottom, D3DCOLOR uColour, float fDepth )
{
    const Mireo_ScreenVertex axCorners[] = { { fLeft, fTop, fDepth, 1000, uColour, 0, 0 },
                                             { fRight, fTop, fDepth, 1000, uColour, 1, 0 },
                                             { fRight, fBottom, fDepth, 1000, uColour, 1, 1 },
                                             { fLeft, fBottom, fDepth, 1000, uColour, 0, 1 } };
    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_ScreenVertex::FORMAT );
    Device().DrawPrimitiveUP( D3DPT::TriangleFan, 2, axCorners, sizeof( Mireo_ScreenVertex ) );
}

// It faces the camera; its second set of coordinates is the first, mirrored.
void Test_Device::DrawWall( float fLeft, float fTop, float fRight, float fBottom, D3DCOLOR uColour, float fZ )
{
    const auto Corner = [&]( float fX, float fY, float fU, float fV ) {
        return Mireo_EffectVertex{ { fX, fY, fZ }, { 0, 0, -1 }, uColour, { { fU, fV }, { 1 - fU, fV } } };
    };
    const Mireo_EffectVertex axCorners[] = { Corner( fLeft, fTop, 0, 0 ), Corner( fRight, fTop, 1, 0 ),
                                             Corner( fRight, fBottom, 1, 1 ), Corner( fLeft, fBottom, 0, 1 ) };
    Mireo_Direct3D_Shaders::SetFixedFunctionFormat( Mireo_EffectVertex::FORMAT );
    Device().DrawPrimitiveUP( D3DPT::TriangleFan, 2, axCorners, sizeof( Mireo_EffectVertex ) );
}

Test_Device::Bounds Test_Device::FindDrawn( const Test_Picture& xPicture )
{
    Bounds aiBounds = { INT_MAX, INT_MAX, 0, 0 };
    const uint32_t* puPixel = xPicture.m_auPixels.data();
    for ( int iY = 0; iY < xPicture.m_iHeight; ++iY )
        for ( int iX = 0; iX < xPicture.m_iWidth; ++iX )
            if ( *puPixel++ != BLACK )
                aiBounds = { std::min( aiBounds[0], iX ), std::min( aiBounds[1], iY ), std::max( aiBounds[2], iX + 1 ), iY + 1 };
    return aiBounds[0] == INT_MAX ? Bounds{} : aiBounds;
}
