// Which modules the cameras see.

#include "Rendering/Mireo_Module_System.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_PlatformRender.h"

namespace
{
// The value is 128, so the assertion leaves bits 0 to 6 to at most seven cameras. With an eighth,
// that camera and the network players would share a bit.
constexpr uint8_t MODULE_NETWORK_VISIBLE_BIT = 1 << 7; // among the potentially-visible bits, above the cameras'
static_assert( MODULE_NETWORK_VISIBLE_BIT >= 1 << MIREO_MAX_NO_OF_CAMERAS );

void Module_SetBit( uint8_t& ucBits, uint8_t ucBit, bool bSet )
{
    ucBits = bSet ? ucBits | ucBit : ucBits & ~ucBit;
}
}

// Doesn't visit iModule on account of the missing links, so callers handle the module itself
// separately. In a level that has links, a module with an empty list visits nothing.
template <class Visit> void Mireo_Module_System::ForEachLink( int iModule, Visit&& fnVisit )
{
    for ( const uint16_t usLink : GetModule( iModule ).m_ausLinks )
        fnVisit( usLink );
    if ( s_xLevel.m_bHasLinks )
        return;

    for ( int iOther = 0; iOther < GetNumberOfModules(); ++iOther )
    {
        if ( iOther != iModule )
            fnVisit( iOther );
    }
}

void Mireo_Module_System::UpdateVisibleModules( const Mireo_Vector_3* pxPosition, const int* piModuleIndex )
{
    // Only this camera's bit is changed below; the other cameras keep their results in the same
    // bytes.
    const uint8_t ucCamera = Mireo_Camera::GetCurrentCameraBit();
    if ( s_bUseModuleLinksForVisibility )
    {
        for ( Mireo_Module& xModule : s_xLevel.m_axModules )
        {
            xModule.m_ucVisible &= ~ucCamera;
            xModule.m_ucPotentiallyVisible &= ~ucCamera;
        }
        if ( piModuleIndex )
            ShowFromModule( *piModuleIndex, ucCamera );
        else
            ShowFromPoint( pxPosition ? *pxPosition : Mireo_Camera::GetCurrentCamera().m_xPosition, ucCamera );
    }
    else
    {
        for ( Mireo_Module& xModule : s_xLevel.m_axModules )
            xModule.m_ucVisible |= ucCamera;
    }

    // Has to come before the culling. Afterwards the stored view would lack whatever was behind
    // the camera, and it would be missing when the camera turns round outside the level.
    KeepOrRestoreLastGoodView( ucCamera );

    for ( int iModule = 0; iModule < GetNumberOfModules(); ++iModule )
    {
        if ( IsModuleVisible( iModule, ucCamera ) && !IsModuleInCameraFrustum( iModule ) )
            GetModule( iModule ).m_ucVisible &= ~ucCamera;
    }
}

void Mireo_Module_System::ShowFromModule( int iModule, uint8_t ucCamera )
{
    // A bad index leaves no module visible, which KeepOrRestoreLastGoodView then treats like a
    // camera outside the level.
    if ( !CheckModuleIndex( iModule ) )
        return;

    GetModule( iModule ).m_ucVisible |= ucCamera;
    ForEachLink( iModule, [&]( int iLink ) { GetModule( iLink ).m_ucVisible |= ucCamera; } );
}

void Mireo_Module_System::ShowFromPoint( const Mireo_Vector_3& xPoint, uint8_t ucCamera )
{
    Mireo_Env* pxEnvironment = Mireo_Env_System::GetEnvironment();
    const auto fnShow = [&]( int iModule ) {
        GetModule( iModule ).m_ucVisible |= ucCamera;
        GetModule( iModule ).m_ucPotentiallyVisible |= ucCamera;
    };
    ForEachModuleAt( xPoint, [&]( int iModule ) {
        fnShow( iModule );
        if ( pxEnvironment )
            pxEnvironment->m_uRequiredRegionsSeen |= pxEnvironment->GetRequiredRegions( iModule );

        ForEachLink( iModule, [&]( int iLink ) {
            // The test must come before fnShow, which sets the very bit it reads. A module linked
            // to two modules that both hold the point is thus marked only once per update.
            if ( pxEnvironment && !IsModuleVisible( iLink, ucCamera ) )
                pxEnvironment->MarkRegionSeen( iLink );
            fnShow( iLink );
        } );
    } );
}

// Expects the bits from before culling: no visible module at all means that the camera is outside.
// If it last saw modules 3 and 4 from inside, those two get its bit again; if it was never inside,
// every module does. The caller still culls the result.
void Mireo_Module_System::KeepOrRestoreLastGoodView( uint8_t ucCamera )
{
    const auto fnAnyHasBit = [&]( uint8_t Mireo_Module::*pucBits ) {
        return std::ranges::any_of( s_xLevel.m_axModules,
                                    [&]( const Mireo_Module& xModule ) { return xModule.*pucBits & ucCamera; } );
    };
    const bool bInsideLevel = fnAnyHasBit( &Mireo_Module::m_ucVisible );
    const bool bEverInside = fnAnyHasBit( &Mireo_Module::m_ucLastGoodVisible );

    for ( Mireo_Module& xModule : s_xLevel.m_axModules )
    {
        if ( bInsideLevel )
            Module_SetBit( xModule.m_ucLastGoodVisible, ucCamera, xModule.m_ucVisible & ucCamera );
        else
            Module_SetBit( xModule.m_ucVisible, ucCamera, !bEverInside || ( xModule.m_ucLastGoodVisible & ucCamera ) );
    }
}

void Mireo_Module_System::UpdateNetworkVisibleModules( std::span<const Mireo_Vector_3> axPlayerPositions )
{
    // From here on IsModuleVisibleToAnyCamera goes by the network bit alone. An empty span
    // therefore leaves no module visible to it.
    s_xLevel.m_bHostsNetworkGame = true;
    for ( Mireo_Module& xModule : s_xLevel.m_axModules )
        xModule.m_ucPotentiallyVisible &= ~MODULE_NETWORK_VISIBLE_BIT;
    for ( const Mireo_Vector_3& xPosition : axPlayerPositions )
        ForEachModuleAt( xPosition, MarkModuleNetworkVisible );
}

void Mireo_Module_System::MarkModuleNetworkVisible( int iModule )
{
    if ( !CheckModuleIndex( iModule ) )
        return;

    const auto fnMark = []( int iMarked ) {
        // Links are checked for exclusion one by one, since ForEachLink doesn't do it.
        if ( !IsModuleExcluded( iMarked ) )
            GetModule( iMarked ).m_ucPotentiallyVisible |= MODULE_NETWORK_VISIBLE_BIT;
    };
    fnMark( iModule );
    ForEachLink( iModule, fnMark );
}

void Mireo_Module_System::RenderModules()
{
    Mireo_PlatformRender::RenderModules();
}

bool Mireo_Module_System::IsModuleInCurrentView( int iModule )
{
    return GetModule( iModule ).m_ucPotentiallyVisible & Mireo_Camera::GetCurrentCameraBit();
}

bool Mireo_Module_System::IsModuleVisibleToAnyCamera( int iModule )
{
    const uint8_t ucSeenBy = GetModule( iModule ).m_ucPotentiallyVisible;
    if ( s_xLevel.m_bHostsNetworkGame )
        return ucSeenBy & MODULE_NETWORK_VISIBLE_BIT;

    for ( int iCamera = 0; iCamera < Mireo_Camera::GetNumberOfCameras(); ++iCamera )
    {
        // A camera that is switched off keeps the bits of its last update, so they count only
        // while it is active.
        if ( ( ucSeenBy & 1 << iCamera ) && Mireo_Camera::GetCamera( iCamera ).m_bActive )
            return true;
    }
    return false;
}

// There is no far plane.
bool Mireo_Module_System::IsSphereInCameraFrustum( const Mireo_Vector_3& xCentre, float fRadius )
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    const Mireo_Vector_3 xInView = xCamera.ToCameraSpace( xCentre );
    // The frustum's half size at the centre's depth. It is negative behind the camera, which makes
    // the side tests stricter there.
    const float fHalfWidth = xInView.z * xCamera.m_fTanHalfFieldOfView;
    const float fHalfHeight = fHalfWidth * xCamera.m_fInverseAspect;
    // A sphere reaches past a slanted side by its radius divided by the cosine of the half angle,
    // hence the secants. At 45 degrees, with depth 10 and radius 2, the allowance is 2.83: a
    // centre at x = 12 passes (12 - 10 = 2) and one at 13 doesn't. Each side is tested on its own,
    // so a sphere just outside a corner may still pass.
    return xInView.z + fRadius >= 0.0f && std::abs( xInView.x ) - fHalfWidth <= fRadius * xCamera.m_fSecHalfFieldOfView &&
           std::abs( xInView.y ) - fHalfHeight <= fRadius * xCamera.m_fSecVerticalHalfAngle;
}

bool Mireo_Module_System::IsModuleInCameraFrustum( int iModule )
{
    return IsSphereInCameraFrustum( GetModuleCentre( iModule ), GetModuleRadius( iModule ) );
}
