#include "Camera/Mireo_Camera.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_PlatformRender.h"

constinit Mireo_CameraRecord Mireo_Camera::s_axCameras[MIREO_MAX_NO_OF_CAMERAS];

float Mireo_CameraRecord::GetStandardTangent() const
{
    return m_fTanHalfFieldOfView * ( Mireo_Camera::fASPECT_STANDARD / Mireo_Camera::GetAspectRatio() );
}

void Mireo_Camera::SetNumberOfCameras( int number )
{
    if ( MIREO_VERIFY( number > 0 && number <= MIREO_MAX_NO_OF_CAMERAS, "camera count out of range" ) )
        s_iNumberOfCameras = number;
}

void Mireo_Camera::SetDefaults()
{
    SetViewport( {} );
    SetFieldOfView( fDEFAULT_FIELD_OF_VIEW );
    SetViewingEntity( 0 );
    SetClearReach( 0.0f );
}

void Mireo_Camera::SetPosition( const Mireo_Vector_3& xPosition )
{
    GetCurrentCamera().m_xPosition = xPosition;
}

void Mireo_Camera::SetOrientation( const Mireo_Matrix_3x3& xOrientation )
{
    Mireo_CameraRecord& xCamera = GetCurrentCamera();
    xCamera.m_xOrientation = xOrientation;
    xCamera.m_xAngles = Mireo_Euler_3::FromMatrix( xOrientation );
}

void Mireo_Camera::SetOrientation( const Mireo_Euler_3& xAngles )
{
    Mireo_CameraRecord& xCamera = GetCurrentCamera();
    xCamera.m_xAngles = xAngles;
    xCamera.m_xOrientation = xAngles.ToMatrix();
}

void Mireo_Camera::SetViewport( const Mireo_Viewport& xViewport )
{
    GetCurrentCamera().m_xViewport = xViewport;
}

void Mireo_Camera::SetViewport( float fWidth, float fHeight, float fX, float fY )
{
    SetViewport( { fWidth, fHeight, fX, fY } );
}

void Mireo_Camera::SetViewingEntity( uint32_t uGuid )
{
    GetCurrentCamera().m_uViewingEntity = uGuid;
}

void Mireo_Camera::SetClearReach( float fMetres )
{
    GetCurrentCamera().m_fClearReach = fMetres;
}

void Mireo_Camera::SetActive( bool bActive )
{
    GetCurrentCamera().m_bActive = bActive;
}

void Mireo_Camera::SetFieldOfView( float fFieldOfView, float fViewportFactor )
{
    Mireo_CameraRecord& xCamera = GetCurrentCamera();
    xCamera.m_fHalfFieldOfView = fFieldOfView / 2.0f;
    xCamera.m_fAspect = s_fAspectRatio * fViewportFactor;
    xCamera.m_fInverseAspect = 1.0f / xCamera.m_fAspect;
    xCamera.m_fTanHalfFieldOfView = std::tan( xCamera.m_fHalfFieldOfView );
    xCamera.m_fProjectionScale = 1.0f / xCamera.m_fTanHalfFieldOfView;
    xCamera.m_fVerticalHalfAngle = std::atan2( xCamera.m_fTanHalfFieldOfView, xCamera.m_fAspect );
    xCamera.m_fSecVerticalHalfAngle = 1.0f / std::cos( xCamera.m_fVerticalHalfAngle );
    xCamera.m_fSecHalfFieldOfView = 1.0f / std::cos( xCamera.m_fHalfFieldOfView );
}

void Mireo_Camera::SetStandardFieldOfView( float fFieldOfView )
{
    SetFieldOfView( 2.0f * std::atan( std::tan( fFieldOfView / 2.0f ) * ( s_fAspectRatio / fASPECT_STANDARD ) ) );
}

void Mireo_Camera::AssertCameraActive()
{
    MIREO_ASSERT( Mireo_Camera::IsCameraActive(), "camera not active" );
}

float Mireo_Camera::GetViewportAspectRatio()
{
    const Mireo_Viewport& xViewport = GetCurrentCamera().m_xViewport;
    MIREO_ASSERT( xViewport.m_fHeight > 0.0001f, "Height of a viewport is 0.0f" );
    return xViewport.m_fWidth / xViewport.m_fHeight;
}

void Mireo_Camera::ProjectToScreen( Mireo_Vector_3& xPoint, bool bInPixels )
{
    const Mireo_CameraRecord& xCamera = GetCurrentCamera();
    const Mireo_Viewport& xViewport = xCamera.m_xViewport;

    xPoint = xCamera.ToCameraSpace( xPoint );
    const float fScale = xPoint.z == 0.0f ? 0.0f : 0.5f / xPoint.z * xCamera.m_fProjectionScale;
    xPoint.x = 0.5f + fScale * xPoint.x;
    xPoint.y = 0.5f + fScale * xPoint.y * xCamera.m_fAspect / xViewport.m_fHeight;

    if ( bInPixels )
    {
        xPoint.x =
            ( xViewport.m_fWidth * xPoint.x + xViewport.m_fX ) * static_cast<float>( Mireo_PlatformRender::GetScreenWidth() );
        xPoint.y =
            ( xViewport.m_fHeight * xPoint.y + xViewport.m_fY ) * static_cast<float>( Mireo_PlatformRender::GetScreenHeight() );
    }
}
