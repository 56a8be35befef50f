// What moves a player's camera and needs no level: shake, sway, camera volumes, and the bullet camera's path.

#include "Camera/Mireo_Camera.h"
#include "Camera/Tovak_CameraEffects.h"
#include "Camera/Tovak_LocalCamera_System.h"
#include "Camera/Tovak_ShakeProfile.h"
#include "Camera/Tovak_Tracking_Camera_Path.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_RecordCursor.h"
#include "Entity/Player/Tovak_Player_Types.h"
#include "Game/Tovak_Game_Mode.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Support.h"
#include "Support/Test_Vectors.h"

namespace
{
class CameraEffects : public testing::Test
{
protected:
    CameraEffects()
    {
        Mireo_Random::Initialise();
        Tovak_Game_Mode::Initialise();
        Tovak_Game_Mode::SetGameModeData( {} );
        Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER );
        GetDifficulty() = {};
    }
    ~CameraEffects() override
    {
        Tovak_Game_Mode::Shutdown();
        Mireo_Camera::GetCurrentCamera() = {};
    }

    static Tovak_Difficulty_Options& GetDifficulty()
    {
        return const_cast<Tovak_Difficulty_Options&>( *Tovak_Game_Mode::GetDifficultyOptions() );
    }
    static Mireo_Vector_3 GetView() { return Mireo_Camera::GetCurrentCamera().m_xOrientation.GetColumn( 2 ); }

    Mireo_Vector_3 Sway( const Tovak_SwayInput& xInput, float fSeconds )
    {
        Mireo_Camera::SetOrientation( MIREO_IDENTITY_3X3 );
        m_xEffects.UpdateScopeSway( xInput, fSeconds );
        return GetView();
    }

    // The root of the mean square.
    float MeasureSwayDegrees( const Tovak_SwayInput& xInput, int iFramesPerSecond )
    {
        const int iFrames = 600 * iFramesPerSecond;
        m_xEffects.Reset();
        double dSum = 0.0;
        for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
        {
            const Mireo_Vector_3 xView = Sway( xInput, 1.0f / iFramesPerSecond );
            dSum += xView.x * xView.x + xView.y * xView.y;
        }
        return Mireo_Maths::RadToDeg( std::sqrt( dSum / iFrames ) );
    }

    Tovak_CameraEffects m_xEffects;
};

TEST_F( CameraEffects, TheSwayFollowsPostureHeartAndBreathButNotTheFrameRate )
{
    const struct
    {
        Tovak_SwayInput m_xInput;
        int m_iFramesPerSecond;
        float m_fDegrees;
    } axCases[] = { { { 60, TovakPosture_Standing, false, 0, false }, 30, 0.10f },
                    { { 60, TovakPosture_Standing, false, 0, false }, 240, 0.10f },
                    { { 60, TovakPosture_Crouched, false, 0, false }, 60, 0.05f },
                    { { 60, TovakPosture_Prone, false, 0, false }, 60, 0.035f },
                    { { 120, TovakPosture_Standing, false, 0, false }, 60, 0.37f },
                    { { 60, TovakPosture_Standing, true, 7.6f, false }, 60, 0.0f },
                    { { 60, TovakPosture_Standing, true, 17, false }, 60, 0.175f } };
    for ( const auto& xCase : axCases )
        EXPECT_NEAR( MeasureSwayDegrees( xCase.m_xInput, xCase.m_iFramesPerSecond ), xCase.m_fDegrees, xCase.m_fDegrees * 0.1f )
            << &xCase - axCases;

    GetDifficulty().m_bHeartRate = GetDifficulty().m_bScopeSway = false;
    EXPECT_NEAR( MeasureSwayDegrees( { 120, TovakPosture_Standing, false, 0, false }, 60 ), 0.035f, 0.004f );
}

TEST_F( CameraEffects, AShotKicksUpwardsAndAPauseHoldsThePicture )
{
    Tovak_SwayInput xSteady = { 60, TovakPosture_Standing, true, 1, true };
    float fHighest = 0.0f;
    for ( int iFrame = 0; iFrame < 20; ++iFrame, xSteady.m_bFiredThisFrame = false )
        fHighest = std::max( fHighest, -Sway( xSteady, 1.0f / 60 ).y );
    EXPECT_NEAR( Mireo_Maths::RadToDeg( fHighest ), 0.94f, 0.02f );

    const Mireo_Vector_3 xView = GetView();
    EXPECT_EQ( Sway( { 180, TovakPosture_Standing, false, 0, false }, 0.0f ), xView );
}

TEST_F( CameraEffects, ShakesAddUpAndEndWhenTheyCantBeSeen )
{
    const Tovak_ShakeProfile& xProfile = Tovak_ShakeProfile::Get( 1 );
    for ( int iShot = 0; iShot < 200; ++iShot ) // their times come to more than five minutes
        m_xEffects.AddShake( { xProfile.m_fAmplitude / 20, 0, 0 }, xProfile.m_fFrequency, xProfile.m_fFrequency,
                             xProfile.m_fDamping );

    float fWidest = 0.0f;
    int iFrames = 0;
    for ( ; m_xEffects.IsShaking(); ++iFrames )
    {
        Mireo_Camera::SetOrientation( MIREO_IDENTITY_3X3 );
        m_xEffects.ApplyShake( 1.0f / 60 );
        fWidest = std::max( fWidest, std::abs( GetView().x ) );
    }
    EXPECT_NEAR( fWidest, 0.035f, 0.006f );
    EXPECT_LT( iFrames, 3 * 60 );
    EXPECT_EQ( Tovak_ShakeProfile::Get( 7 ).m_fAmplitude, 0.0f );
}

TEST_F( CameraEffects, TheSavedBlockAlwaysTakesItsBytes )
{
    Sway( { 60, TovakPosture_Standing, false, 0, true }, 0.1f );
    m_xEffects.AddShake( { 0.1f, 0.2f, 0 }, 3, 4, 2 );
    std::vector<uint8_t> aucSaved = Test_Pack( m_xEffects );
    ASSERT_EQ( aucSaved.size(), 44u );

    Tovak_CameraEffects xLoaded;
    Mireo_RecordCursor::Reader( aucSaved ).Field( xLoaded );
    EXPECT_EQ( Test_Pack( xLoaded ), aucSaved );

    Test_Fuzz( aucSaved, 300, [&]( std::span<const uint8_t> aucBytes ) {
        Mireo_RecordCursor::Reader( aucBytes ).Field( m_xEffects );
        Sway( { 60, TovakPosture_Standing, false, 0, false }, 0.1f );
        m_xEffects.ApplyShake( 0.1f );
        EXPECT_TRUE( GetView().IsFinite() );
    } );

    aucSaved[0] = 1;
    Tovak_CameraEffects xUntouched;
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucSaved );
    xReader.Field( xUntouched );
    EXPECT_REPORT( "Invalid chunk version in camera effects" );
    EXPECT_EQ( xReader.GetPosition(), 44u );
    EXPECT_FALSE( xUntouched.IsShaking() );
}

TEST( LocalCamera, AVolumeBringsItDownAtTheSameDistanceAndEachBlendRunsToItsEnd )
{
    const Mireo_Vector_3 xPlayer = { 10, 2, 5 };
    const Tovak_CameraPose xFree = { xPlayer + Mireo_Vector_3{ 0, -1.5f, -2 }, { 0, 0.6f, 0.8f } };
    const Tovak_CameraVolumeData xVolume = { { 1, 0, 0 }, xPlayer.y - 0.7f };

    Tovak_LocalCamera_System xCamera;
    const auto fnRun = [&]( int iEighths, const Tovak_CameraVolumeData* pxVolume ) {
        Tovak_CameraPose xPose;
        for ( int iStep = 0; iStep < iEighths; ++iStep )
        {
            xPose = xCamera.Place( xFree, xPlayer, pxVolume, 0.125f );
            EXPECT_NEAR( ( xPose.m_xPosition - xPlayer ).Magnitude(), 2.5f, 1e-3f );
        }
        return xPose;
    };

    EXPECT_EQ( fnRun( 1, nullptr ).m_xPosition, xFree.m_xPosition );
    EXPECT_THAT( fnRun( 4, &xVolume ).m_xPosition.y - xPlayer.y, testing::AllOf( testing::Gt( -1.1f ), testing::Lt( -0.8f ) ) );

    const std::vector<uint8_t> aucSaved = Test_Pack( xCamera );
    EXPECT_EQ( aucSaved.size(), 48u );
    xCamera.Reset();
    Mireo_RecordCursor::Reader( aucSaved ).Field( xCamera );

    const Tovak_CameraPose xLow = fnRun( 4, nullptr );
    EXPECT_THAT( xLow.m_xPosition - xPlayer, Test_IsNear( { 0, -0.7f, -2.4f }, 1e-3f ) );
    EXPECT_THAT( xLow.m_xDirection, Test_IsNear( { 0, 0, 1 }, 1e-3f ) );
    EXPECT_THAT( fnRun( 8, nullptr ).m_xPosition, Test_IsNear( xFree.m_xPosition, 1e-3f ) );
    EXPECT_TRUE( xCamera.IsIdle() );

    const Tovak_CameraVolumeData xOutOfReach = { { 0, 7, 0 }, xPlayer.y - 9 };
    EXPECT_THAT( fnRun( 9, &xOutOfReach ).m_xPosition - xPlayer, Test_IsNear( { 0, -2.5f, 0 } ) );
    EXPECT_TRUE( xCamera.Place( { xPlayer, { 0, 1, 0 } }, xPlayer, nullptr, 0.1f ).m_xDirection.IsFinite() );
}

TEST( TrackingPath, TheCameraKeepsCloseToTheBulletAndRestsBeforeItsEnd )
{
    using Path = Tovak_Tracking_Camera_Path;
    const Mireo_Vector_3 xOrigin = { 3, -2, 1 };
    const Mireo_Vector_3 xDirection = { 0.6f, 0, 0.8f };
    for ( int iType = 0; iType < Path::NUMBER_OF_TYPES; ++iType )
    {
        for ( const float fDistance : { 40.0f, 180.0f, 900.0f } )
        {
            SCOPED_TRACE( testing::Message() << iType << ", " << fDistance );
            const float fSpeed = std::max( 60.0f, fDistance / 3 );
            const float fFlight = fDistance / fSpeed;
            Path::Create( iType, xOrigin, xDirection, fDistance, fSpeed );

            float fWidest = 0.0f;
            for ( float fTime = 0.0f; fTime < fFlight + 0.3f; fTime += 0.0005f )
            {
                const Mireo_Vector_3 xFromBullet = Path::GetPosition( fTime, true ) - Path::GetPosition( fTime, false );
                ASSERT_LT( xFromBullet.Magnitude(), 1.5f ) << fTime;
                ASSERT_THAT( Path::GetFieldOfView( fTime ), testing::AllOf( testing::Gt( 0.14f ), testing::Lt( 1.26f ) ) );
                fWidest = std::max( fWidest, -xFromBullet.y );
            }
            EXPECT_THAT( Path::GetPosition( fFlight + 1, true ),
                         Test_IsNear( xOrigin + xDirection * ( fDistance - 0.5f ), 0.01f ) );
            EXPECT_NEAR( Path::GetChannelMaximum( Path::CHANNEL_ACROSS, 0, fFlight ), fWidest, 0.001f );
            EXPECT_EQ( Path::GetChannelMaximum( Path::CHANNEL_FIELD_OF_VIEW, fFlight, fFlight + 1 ), 0.0f );
        }
    }

    Path::Create( Path::TYPE_CHASE, xOrigin, xDirection, 1.0f, 60 );
    EXPECT_REPORT( "Invalid phases" );
    Path::Create( Path::TYPE_CHASE, xOrigin, xDirection, 50, 0 );
    EXPECT_REPORT( "Velocity too small" );
    EXPECT_EQ( Path::GetPosition( 1, false ), xOrigin );
}
}
