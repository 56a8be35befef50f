// The player's graphics settings. They last for the whole run.

#include "Rendering/Mireo_Direct3D.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D_Caps.h"
#include "Rendering/Mireo_Platform_Texture.h"

#include <algorithm>
#include <limits>
#include <string_view>

namespace
{
struct Direct3D_Options
{
    float m_fGamma = Mireo_Direct3D::NEUTRAL_GAMMA;
    // One past the end of the table of sizes, which means no limit.
    int m_iTextureDetail = 3;
    int m_iMultiSample = 0;
    uint32_t m_uAnisotropy = 0;
    int m_iSkinShadows = 1;
    int m_iHierarchyShadows = 1;
    int m_iObjectShadows = 1;
};

Direct3D_Options s_xDirect3DOptions;

// The position in the table is the setting, so a new entry belongs at the end, or the meaning of
// the settings already stored changes.
constexpr int s_aiOptionsSampleCounts[] = { D3DMULTISAMPLE_NONE, 2, 4, 6, 8 }; // by setting
constexpr int s_aiOptionsSharpestTexels[] = { 128, 256, 512 };                 // by texture detail

// Any index outside the table, negative ones included, gives iOtherwise. That lets the setters for
// texture detail and multisampling store whatever they are given: detail 1 finds 256, detail 3
// finds nothing.
int Options_LookUp( std::span<const int> aiValues, int iIndex, int iOtherwise )
{
    return iIndex >= 0 && iIndex < std::ssize( aiValues ) ? aiValues[iIndex] : iOtherwise;
}

// The curve 2 g b (1 - b) + b b from black to white. Dividing last keeps the neutral ramp exact.
D3DGAMMARAMP Options_MakeRamp( float fGamma )
{
    constexpr int iWhite = 255;
    constexpr double dFullEntry = 65535.0;

    D3DGAMMARAMP xRamp;
    for ( int i = 0; i <= iWhite; ++i )
    {
        // At 0.5 the bracket shrinks to 255 i, so the entry is exactly 257 i: 32896 for i = 128.
        // At gamma 1 the same entry is 49279, at gamma 0 it is 16512. Black and white stay at 0
        // and 65535 for every gamma.
        const double dEntry = ( 2.0 * fGamma * i * ( iWhite - i ) + i * i ) * dFullEntry / ( iWhite * iWhite );
        // From 0 to 1 the curve stays in range by itself. The limits are for other values: gamma 2
        // would give about 82046 at i = 128, too much for 16 bits. A NaN ends up as 0.
        xRamp.red[i] = xRamp.green[i] = xRamp.blue[i] =
            static_cast<uint16_t>( dEntry > 0.0 ? std::min( dEntry, dFullEntry ) : 0.0 );
    }
    return xRamp;
}

// The sky test outranks the others, so a name with both "environment" and "sky" keeps its full
// size. Apart from the two spellings of sky, the search is case-sensitive.
bool Options_FollowsTextureDetail( std::string_view xName )
{
    const auto Contains = [&]( std::string_view xWord ) { return xName.find( xWord ) != xName.npos; };
    return !Contains( "sky" ) && !Contains( "Sky" ) &&
           ( Contains( "environment" ) || Contains( "characters" ) || Contains( "objects" ) );
}

bool Options_IsSwitch( int iSetting )
{
    return iSetting == 0 || iSetting == 1;
}
}

// Remembering and applying are independent: a value can be tried on the screen without replacing
// the stored one, or stored before there is a device.
void Mireo_Direct3D::SetGamma( float fGamma, bool bRemember, bool bApply )
{
    if ( bRemember )
        s_xDirect3DOptions.m_fGamma = fGamma;
    if ( !bApply || !D3DDevice )
        return;

    const D3DCAPS xCaps = D3DDevice->GetDeviceCaps();
    if ( !xCaps.FullScreenGamma )
        MIREO_ASSERT( false, "Mireo_Direct3D::D3DDevice does not support fullscreen gamma settings." );
    // Calibration is asked for only where the device reports it.
    D3DDevice->SetGammaRamp( xCaps.CanCalibrateGamma, Options_MakeRamp( fGamma ) );
}

float Mireo_Direct3D::GetGamma()
{
    return s_xDirect3DOptions.m_fGamma;
}

// Changes nothing on the screen by itself: textures already loaded follow when ApplyTextureDetail
// is called.
void Mireo_Direct3D::SetTextureDetail( int iLevel )
{
    s_xDirect3DOptions.m_iTextureDetail = iLevel;
}

int Mireo_Direct3D::GetTextureDetail()
{
    return s_xDirect3DOptions.m_iTextureDetail;
}

int Mireo_Direct3D::GetSharpestTexels( std::string_view xTexture )
{
    constexpr int ALL = std::numeric_limits<int>::max();
    // With detail 1, a name containing "characters" gives 256. No limit is the largest int, so a
    // caller can compare sizes with the result without a special case.
    return Options_FollowsTextureDetail( xTexture ) ? Options_LookUp( s_aiOptionsSharpestTexels, GetTextureDetail(), ALL ) : ALL;
}

void Mireo_Direct3D::ApplyTextureDetail()
{
    // Goes by the same name test as GetSharpestTexels, so textures that no level limits are left
    // alone.
    for ( int iTextureID = 0; iTextureID < MIREO_MAX_NO_OF_TEXTURES; ++iTextureID )
        if ( Mireo_TextureManagement::IsTextureLoaded( iTextureID ) &&
             Options_FollowsTextureDetail( Mireo_TextureManagement::GetTextureName( iTextureID ) ) )
            Mireo_Platform_Texture::FollowDetail( iTextureID );
    // Comes after the loop, so that memory let go while the textures change can be returned as
    // well.
    Mireo_Os::ReturnFreeMemory();
}

void Mireo_Direct3D::SetMultiSample( int iSetting )
{
    s_xDirect3DOptions.m_iMultiSample = iSetting;
}

int Mireo_Direct3D::GetMultiSample()
{
    return s_xDirect3DOptions.m_iMultiSample;
}

// An unknown setting counts as no multisampling.
int Mireo_Direct3D::GetSampleCount( int iSetting )
{
    return Options_LookUp( s_aiOptionsSampleCounts, iSetting, D3DMULTISAMPLE_NONE );
}

bool Mireo_Direct3D::IsMultiSampleTypeSupported( int iSetting )
{
    const int iSamples = GetSampleCount( iSetting );
    // No samples can mean setting 0 or a setting outside the table, and only the first is
    // supported: 7 gives false here.
    if ( iSamples == D3DMULTISAMPLE_NONE )
        return iSetting == 0;
    // Colour and depth buffer must have the same number of samples, so both formats have to allow
    // it. The false asks about full-screen modes.
    return D3DObject && D3DObject->CheckDeviceMultiSampleType( D3DFMT::X8R8G8B8, false, iSamples ) &&
           D3DObject->CheckDeviceMultiSampleType( D3DFMT::D24S8, false, iSamples );
}

void Mireo_Direct3D::SetAnisotropy( uint32_t uLevel )
{
    // The maximum is 0 until the capabilities have been read, so a stored level above 0 can only
    // be set after that. A refused level leaves the old one in place.
    if ( uLevel > GetMaxAnisotropy() )
    {
        MIREO_ASSERT( false, "Trying to set Anisotropic filtering to an unsupported level" );
        return;
    }
    s_xDirect3DOptions.m_uAnisotropy = uLevel;
    // Comes after the new level is stored, so that GetAnisotropy already returns it while the
    // states are set.
    if ( D3DDevice )
        SetDefaultRenderStates();
}

uint32_t Mireo_Direct3D::GetAnisotropy()
{
    return s_xDirect3DOptions.m_uAnisotropy;
}

uint32_t Mireo_Direct3D::GetMaxAnisotropy()
{
    return Mireo_Direct3D_Caps::s_uMaxAnisotropy;
}

void Mireo_Direct3D::SetSkinShadows( int iSetting )
{
    // A setting other than 0 or 1 is reported and the old one kept; the two setters below do the
    // same.
    if ( MIREO_VERIFY( Options_IsSwitch( iSetting ), "Invalid shadow setting (%d) for smooth skins", iSetting ) )
        s_xDirect3DOptions.m_iSkinShadows = iSetting;
}

int Mireo_Direct3D::GetSkinShadows()
{
    return s_xDirect3DOptions.m_iSkinShadows;
}

void Mireo_Direct3D::SetHierarchyShadows( int iSetting )
{
    if ( MIREO_VERIFY( Options_IsSwitch( iSetting ), "Invalid shadow setting (%d) for object hierarchies", iSetting ) )
        s_xDirect3DOptions.m_iHierarchyShadows = iSetting;
}

int Mireo_Direct3D::GetHierarchyShadows()
{
    return s_xDirect3DOptions.m_iHierarchyShadows;
}

void Mireo_Direct3D::SetObjectShadows( int iSetting )
{
    if ( MIREO_VERIFY( Options_IsSwitch( iSetting ), "Invalid shadow setting (%d) for objects", iSetting ) )
        s_xDirect3DOptions.m_iObjectShadows = iSetting;
}

int Mireo_Direct3D::GetObjectShadows()
{
    return s_xDirect3DOptions.m_iObjectShadows;
}
