// A profile's graphics settings and the render device.

#include "Game/Tovak_Graphics_Options.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Direct3D_Caps.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int GRAPHICS_LOWEST_DEVICE_DETAIL = 1; // the device has one more below, which players aren't offered

bool Graphics_IsTextureDetail( int iDetail )
{
    return iDetail >= 0 && iDetail <= Tovak_Graphics_Options::MAX_TEXTURE_DETAIL;
}
}

// A device that draws in software reports no pixel shaders.
void Tovak_Graphics_Options::FitToDesktop()
{
    const D3DDISPLAYMODE xLargest = Mireo_Direct3D::GetLargestMode();
    FitToScreen( xLargest.Width, xLargest.Height, Mireo_Direct3D_Caps::s_bPixelShaders );
}

// The result speaks for the video mode only. The other settings are made first and stay in force
// when the mode is refused, so a caller has to apply older options to undo them.
bool Tovak_Graphics_Options::ApplyToDevice()
{
    Mireo_FullScreenSFX_System::SetGlowEnabled( m_bGlow );
    // Limited for the device only; the member keeps its value, unlike the antialiasing below.
    Mireo_Direct3D::SetAnisotropy( std::min( static_cast<uint32_t>( m_iAnisotropy ), Mireo_Direct3D::GetMaxAnisotropy() ) );

    // Lowers the member itself, so the options then hold what is really used. With 4 wanted and 2
    // the next supported level, it ends at 2; 0 means none and needs no support.
    while ( m_iAntialiasing > 0 && !Mireo_Direct3D::IsMultiSampleTypeSupported( m_iAntialiasing ) )
        --m_iAntialiasing;
    Mireo_Direct3D::SetMultiSample( m_iAntialiasing );

    Mireo_Direct3D::SetSkinShadows( m_bShadows );
    Mireo_Direct3D::SetHierarchyShadows( m_bShadows );
    Mireo_Direct3D::SetObjectShadows( m_bShadows );

    if ( MIREO_VERIFY( Graphics_IsTextureDetail( m_iTextureDetail ), "Invalid texture detail setting" ) )
    {
        // Detail 0 becomes 1 on the device, and ReadFromDevice subtracts the same offset.
        Mireo_Direct3D::SetTextureDetail( GRAPHICS_LOWEST_DEVICE_DETAIL + m_iTextureDetail );
        Mireo_Direct3D::ApplyTextureDetail();
    }

    Mireo_Direct3D::SetGamma( static_cast<float>( m_iBrightness ) / MAX_BRIGHTNESS, true, true );

    // If one side is too small both are replaced, so that width and height still belong together.
    const bool bLargeEnough = m_iWidth >= MIN_WIDTH && m_iHeight >= MIN_HEIGHT;
    return Mireo_PlatformRender::SetVideoMode( bLargeEnough ? m_iWidth : MIN_WIDTH, bLargeEnough ? m_iHeight : MIN_HEIGHT,
                                               m_iAntialiasing > 0 );
}

void Tovak_Graphics_Options::ApplyToDeviceOrTell()
{
    constexpr int TEXT_REFUSED = 329, TEXT_SMALLEST_USED = 1694;
    if ( !ApplyToDevice() )
        Tovak_Menu_System::QueueNotice( TEXT_REFUSED, TEXT_SMALLEST_USED );
}

// The reverse of ApplyToDevice. Members without a counterpart on the device, such as the preset,
// keep their values.
void Tovak_Graphics_Options::ReadFromDevice()
{
    m_iAnisotropy = static_cast<int32_t>( Mireo_Direct3D::GetAnisotropy() );
    m_iAntialiasing = Mireo_Direct3D::GetMultiSample();
    // ApplyToDevice sets all three alike; if they differ, two of the three decide.
    m_bShadows =
        Mireo_Direct3D::GetSkinShadows() + Mireo_Direct3D::GetHierarchyShadows() + Mireo_Direct3D::GetObjectShadows() >= 2;
    // Rounded, because brightness / maximum * maximum may come out just below the whole number,
    // and cutting it off would lose a step.
    m_iBrightness =
        std::clamp( static_cast<int>( std::lround( Mireo_Direct3D::GetGamma() * MAX_BRIGHTNESS ) ), 0, MAX_BRIGHTNESS );

    // The device's lowest detail gives -1 here, which fails the test and is replaced by the
    // highest.
    m_iTextureDetail = Mireo_Direct3D::GetTextureDetail() - GRAPHICS_LOWEST_DEVICE_DETAIL;
    if ( !MIREO_VERIFY( Graphics_IsTextureDetail( m_iTextureDetail ), "Unhandled texture detail setting" ) )
        m_iTextureDetail = MAX_TEXTURE_DETAIL;

    m_iWidth = Mireo_PlatformRender::GetScreenWidth();
    m_iHeight = Mireo_PlatformRender::GetScreenHeight();
    m_bGlow = Mireo_FullScreenSFX_System::IsGlowEnabled();
}
