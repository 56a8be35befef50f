// Questions about the picture, in words that a script can expect.

#include "Driver/Driver_Level.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_LOS.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_Platform_Texture.h"
#include "Support/Test_Picture.h"

namespace
{
Test_Picture s_xRemembered;

int GetBrightness( uint32_t uPixel )
{
    return static_cast<int>( ( uPixel >> 16 & 0xFF ) + ( uPixel >> 8 & 0xFF ) + ( uPixel & 0xFF ) );
}

uint32_t GetPixel( const Test_Picture& xPicture, const Mireo_Vector_3& xWorldPoint )
{
    Mireo_Vector_3 xOnScreen = xWorldPoint;
    Mireo_Camera::ProjectToScreen( xOnScreen, true );
    if ( xOnScreen.z <= 0 || xOnScreen.x < 0 || xOnScreen.y < 0 || xOnScreen.x >= xPicture.m_iWidth ||
         xOnScreen.y >= xPicture.m_iHeight )
        throw Driver_Failure( "the point is not in the picture" );
    return xPicture.At( static_cast<int>( xOnScreen.x ), static_cast<int>( xOnScreen.y ) );
}

// Across and down from -1 to 1.
bool IsLevelSeenAt( float fAcross, float fDown )
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    const float fTan = xCamera.m_fTanHalfFieldOfView;
    const Mireo_Vector_3 xInView = { fAcross * fTan, fDown * fTan * xCamera.m_fInverseAspect, 1.0f };
    return Mireo_LOS::TestStaticLOS( { xCamera.m_xPosition, xCamera.m_xOrientation * xInView.Normalised() } )
               .m_fDistanceToIntersection < MIREO_LOS_MAX_DISTANCE;
}

uint64_t TakeProgramsBuilt()
{
    static uint64_t s_uTaken = 0;
    const uint64_t uBuilt = Mireo_Direct3D::D3DDevice->GetStatistics().m_uProgramsBuilt;
    return uBuilt - std::exchange( s_uTaken, uBuilt );
}

const bool s_bProgramsCounted = Driver::AddCounter( "programs built", TakeProgramsBuilt );
}

DRIVER_WORD( "remember", "", "runs a frame, and keeps its picture for `print change`" )
{
    Driver::Frame();
    s_xRemembered = Test_Picture::FromScreen();
}

DRIVER_WORD( "print change", "X Y Z", "whether that point of the world is now brighter, darker or the same as it was remembered" )
{
    constexpr int iROUNDING = 3, iNOTICEABLE = 12; // of the three channels together
    const Mireo_Vector_3 xPoint = xArguments.Vector();
    const int iChange =
        GetBrightness( GetPixel( Test_Picture::FromScreen(), xPoint ) ) - GetBrightness( GetPixel( s_xRemembered, xPoint ) );
    Driver::Print( "change: %s (%+d)",
                   iChange >= iNOTICEABLE             ? "brighter"
                   : iChange <= -iNOTICEABLE          ? "darker"
                   : std::abs( iChange ) <= iROUNDING ? "the same"
                                                      : "slight",
                   iChange );
}

DRIVER_WORD( "print holes", "",
             "runs a frame without the sky, and counts the places where rays meet the level but nothing is drawn" )
{
    Driver_Level::Get();
    Mireo_PlatformRender::s_bClearColour = true;
    Driver::Frame();
    Mireo_PlatformRender::s_bClearColour = false;

    // A place is a cell of a grid, solid when all its corners are: at an outline rays and pixels may disagree.
    constexpr int iCELLS = 48;
    const Test_Picture xPicture = Test_Picture::FromScreen();
    const auto fnIsSolid = []( int iX, int iY ) { return IsLevelSeenAt( 2.0f * iX / iCELLS - 1, 2.0f * iY / iCELLS - 1 ); };
    int iSolid = 0, iHoles = 0;
    for ( int iY = 0; iY < iCELLS; ++iY )
    {
        for ( int iX = 0; iX < iCELLS; ++iX )
        {
            if ( !fnIsSolid( iX, iY ) || !fnIsSolid( iX + 1, iY ) || !fnIsSolid( iX, iY + 1 ) || !fnIsSolid( iX + 1, iY + 1 ) ||
                 !IsLevelSeenAt( ( 2.0f * iX + 1 ) / iCELLS - 1, ( 2.0f * iY + 1 ) / iCELLS - 1 ) )
                continue;
            ++iSolid;
            iHoles += GetBrightness( xPicture.At( ( 2 * iX + 1 ) * xPicture.m_iWidth / ( 2 * iCELLS ),
                                                  ( 2 * iY + 1 ) * xPicture.m_iHeight / ( 2 * iCELLS ) ) ) == 0;
        }
    }
    if ( iSolid == 0 )
        throw Driver_Failure( "rays meet nothing of the level" );
    Driver::Print( "holes: %d in %d places", iHoles, iSolid );
}

DRIVER_WORD( "print programs", "", "how many shader programs were built since the last time of asking, or the last bench" )
{
    Driver::Print( "programs: %llu", static_cast<unsigned long long>( TakeProgramsBuilt() ) );
}

DRIVER_WORD( "print textures", "", "those that are loaded from a megabyte on, and what all take while they are not packed" )
{
    double dSum = 0;
    for ( int iTexture = 0; iTexture < MIREO_MAX_NO_OF_TEXTURES; ++iTexture )
    {
        const D3DTexturePtr& pxTexture = Mireo_Platform_Texture::TextureStorage[iTexture];
        if ( !pxTexture )
            continue;
        double dMegabytes = 0;
        for ( int iLevel = 0; iLevel < pxTexture->GetLevelCount(); ++iLevel )
            dMegabytes += 4.0 * std::max( pxTexture->GetWidth() >> iLevel, 1 ) * std::max( pxTexture->GetHeight() >> iLevel, 1 ) /
                          ( 1 << 20 );
        dSum += dMegabytes;
        const char* const szName = Mireo_TextureManagement::GetTextureName( iTexture );
        if ( dMegabytes >= 1 )
            Driver::Print( "  %s: %d x %d, %.1f MB", szName ? szName : "?", pxTexture->GetWidth(), pxTexture->GetHeight(),
                           dMegabytes );
    }
    Driver::Print( "textures: %.1f MB", dSum );
}
