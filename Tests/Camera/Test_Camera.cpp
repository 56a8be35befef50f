#include "Camera/Mireo_Camera.h"
#include "Support/Test_Support.h"

namespace
{
class Camera : public testing::Test
{
protected:
    ~Camera() override
    {
        for ( int iCamera = MIREO_MAX_NO_OF_CAMERAS - 1; iCamera >= 0; --iCamera )
        {
            Mireo_Camera::SetCurrentCamera( iCamera );
            Mireo_Camera::GetCurrentCamera() = {};
        }
        Mireo_Camera::SetNumberOfCameras( 1 );
        Mireo_Camera::SetAspectRatio( Mireo_Camera::fASPECT_STANDARD );
    }
};

TEST_F( Camera, SettersTouchOnlyTheCurrentRecord )
{
    Mireo_Camera::SetCurrentCamera( 2 );
    Mireo_Camera::SetOrientation( Mireo_Euler_3{ 0.3f, -1.0f, 0.2f }.ToMatrix() );
    Mireo_Camera::SetActive( false );

    EXPECT_EQ( Mireo_Camera::GetCurrentCameraBit(), 4 );
    EXPECT_NEAR( Mireo_Camera::GetCamera( 2 ).m_xAngles.y, -1.0f, 1e-5f );
    EXPECT_EQ( Mireo_Camera::GetCamera( 0 ).m_xOrientation, MIREO_IDENTITY_3X3 );
    EXPECT_TRUE( Mireo_Camera::GetCamera( 0 ).m_bActive );
    Mireo_Camera::AssertCameraActive();
    EXPECT_REPORT( "camera not active" );
}

TEST_F( Camera, ABadCountChangesNothing )
{
    Mireo_Camera::SetNumberOfCameras( 2 );
    for ( const int iCount : { 0, 5 } )
    {
        Mireo_Camera::SetNumberOfCameras( iCount );
        EXPECT_REPORT( "camera count out of range" );
        EXPECT_EQ( Mireo_Camera::GetNumberOfCameras(), 2 );
    }
}

TEST_F( Camera, TheFieldOfViewGivesBothHalfAngles )
{
    Mireo_Camera::SetDefaults();
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    EXPECT_FLOAT_EQ( xCamera.m_fProjectionScale, 1.0f );
    EXPECT_FLOAT_EQ( xCamera.m_fVerticalHalfAngle, std::atan( 0.75f ) );
    EXPECT_FLOAT_EQ( xCamera.m_fSecVerticalHalfAngle, 1.25f );
    EXPECT_FLOAT_EQ( xCamera.m_fSecHalfFieldOfView, std::sqrt( 2.0f ) );

    Mireo_Camera::SetFieldOfView( Mireo_Maths::Deg90, 2.0f );
    EXPECT_FLOAT_EQ( xCamera.m_fInverseAspect, 0.375f );
}

TEST_F( Camera, AWideScreenShowsMoreAtItsSidesAndNoLessAbove )
{
    Mireo_Camera::SetAspectRatio( Mireo_Camera::fASPECT_WIDE );
    Mireo_Camera::SetStandardFieldOfView( Mireo_Maths::Deg90 );
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    EXPECT_FLOAT_EQ( xCamera.m_fVerticalHalfAngle, std::atan( 0.75f ) );
    EXPECT_FLOAT_EQ( xCamera.m_fTanHalfFieldOfView, 4.0f / 3.0f );
    EXPECT_FLOAT_EQ( xCamera.GetStandardTangent(), 1.0f );
}

TEST_F( Camera, ProjectsThroughItsPlaceAndViewport )
{
    // At x = 10 and turned to look along +x, so that its right is -z; in the lower half of a screen of 1024 x 768.
    Mireo_Camera::SetDefaults();
    Mireo_Camera::SetPosition( { 10, 0, 0 } );
    Mireo_Camera::SetOrientation( Mireo_Euler_3{ 0, Mireo_Maths::Deg90, 0 } );
    Mireo_Camera::SetViewport( 1, 0.5f, 0, 0.5f );

    const struct
    {
        Mireo_Vector_3 m_xWorld;
        bool m_bInPixels;
        Mireo_Vector_3 m_xExpected;
    } axCases[] = {
        { { 14, 0, 0 }, false, { 0.5f, 0.5f, 4 } },   { { 10, 0, 0 }, false, { 0.5f, 0.5f, 0 } },
        { { 14, 0, -2 }, false, { 0.75f, 0.5f, 4 } }, { { 14, 1.5f, 0 }, false, { 0.5f, 1, 4 } },
        { { 14, -1.5f, 4 }, true, { 0, 384, 4 } },
    };
    for ( auto [xPoint, bInPixels, xExpected] : axCases )
    {
        Mireo_Camera::ProjectToScreen( xPoint, bInPixels );
        EXPECT_LT( ( xPoint - xExpected ).Magnitude(), 1e-3f ) << xPoint.x << " " << xPoint.y << " " << xPoint.z;
    }
}
}
