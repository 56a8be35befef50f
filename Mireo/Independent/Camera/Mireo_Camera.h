#pragma once

// The view cameras: four records, how many of them are in use, and which one is current. A pass that depends on a view loops over
// the cameras in use, makes each current and reads its record; every setter acts on the current record. Nothing is reset between
// levels: the game sets the number, the viewports and the fields of view before it draws a frame.

#include "Core/Mireo_Maths.h"

inline constexpr int MIREO_MAX_NO_OF_CAMERAS = 4;

// Fractions of the screen; x and y are the top-left corner.
struct Mireo_Viewport
{
    float m_fWidth = 1.0f;
    float m_fHeight = 1.0f;
    float m_fX = 0.0f;
    float m_fY = 0.0f;
};

struct Mireo_CameraRecord
{
    Mireo_Vector_3 m_xPosition{};
    Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3; // its columns are the camera's axes; the third is the view
    Mireo_Euler_3 m_xAngles{};                            // always the same turn as the orientation
    Mireo_Viewport m_xViewport;

    // All zero until the field of view is first set. Angles are in radians, and horizontal unless they say otherwise.
    float m_fHalfFieldOfView = 0.0f;
    float m_fVerticalHalfAngle = 0.0f;
    float m_fProjectionScale = 0.0f; // 1 / tan( half field of view )
    float m_fAspect = 0.0f;
    float m_fInverseAspect = 0.0f;
    float m_fSecVerticalHalfAngle = 0.0f; // sec is 1 / cos
    float m_fSecHalfFieldOfView = 0.0f;
    float m_fTanHalfFieldOfView = 0.0f;

    uint32_t m_uViewingEntity = 0; // GUID of who looks through it, and is left out of its picture; 0 for nobody
    float m_fClearReach = 0.0f;    // metres ahead of it, up to which leaves make way for its view; 0: they don't
    bool m_bActive = true;

    // To the right, downwards and ahead, as the camera sees it.
    Mireo_Vector_3 ToCameraSpace( const Mireo_Vector_3& xWorldPoint ) const
    {
        return m_xOrientation.InverseRotate( xWorldPoint - m_xPosition );
    }

    // Of half the angle that a 4:3 screen shows across in a picture as high as this one: things look as small on any screen.
    float GetStandardTangent() const;
};

class Mireo_Camera
{
public:
    static constexpr float fDEFAULT_FIELD_OF_VIEW = Mireo_Maths::Deg90;
    static constexpr float fASPECT_STANDARD = 4.0f / 3.0f;
    static constexpr float fASPECT_WIDE = 16.0f / 9.0f;

    static void SetNumberOfCameras( int number ); // 1 to 4; another number is reported and changes nothing
    static int GetNumberOfCameras() { return s_iNumberOfCameras; }

    static void SetCurrentCamera( int iIndex ) { s_iCurrentIndex = iIndex; } // 0 to 3, not checked
    static int GetCurrentCameraIndex() { return s_iCurrentIndex; }
    static uint8_t GetCurrentCameraBit() { return static_cast<uint8_t>( 1 << s_iCurrentIndex ); } // for visibility masks
    static Mireo_CameraRecord& GetCurrentCamera() { return s_axCameras[s_iCurrentIndex]; }
    static const Mireo_CameraRecord& GetCamera( int iIndex ) { return s_axCameras[iIndex]; }

    // The bits of the cameras for which fnTest() holds while they are the current one. The first is current afterwards.
    template <class Test> static uint32_t FindMask( Test&& fnTest )
    {
        uint32_t uMask = 0;
        for ( int iCamera = GetNumberOfCameras() - 1; iCamera >= 0; --iCamera )
        {
            SetCurrentCamera( iCamera );
            if ( fnTest() )
                uMask |= GetCurrentCameraBit();
        }
        return uMask;
    }

    static void SetDefaults(); // the whole screen, the default field of view, nobody viewing
    static void SetPosition( const Mireo_Vector_3& xPosition );
    static void SetOrientation( const Mireo_Matrix_3x3& xOrientation );
    static void SetOrientation( const Mireo_Euler_3& xAngles );
    static void SetViewport( const Mireo_Viewport& xViewport );
    static void SetViewport( float fWidth, float fHeight, float fX, float fY );
    static void SetViewingEntity( uint32_t uGuid );
    static void SetClearReach( float fMetres );
    static void SetActive( bool bActive );

    // Horizontal, in radians. The factor corrects the aspect for a viewport that is not of the screen's shape.
    static void SetFieldOfView( float fFieldOfView, float fViewportFactor = 1.0f );

    // The angle is what a 4:3 screen shows across. A wide one shows as much above and below, and more at the sides.
    static void SetStandardFieldOfView( float fFieldOfView );

    static bool IsCameraActive() { return GetCurrentCamera().m_bActive; }
    static void AssertCameraActive();      // for code that must only run for an active camera
    static float GetViewportAspectRatio(); // of the fractions, so 1 for the whole screen

    // Replaces x and y of a world point by its place in the current camera's picture, 0 to 1 across or in pixels of the screen,
    // and z by its depth, which is negative behind the camera.
    static void ProjectToScreen( Mireo_Vector_3& xPoint, bool bInPixels );

    // The shape of the screen. A camera takes it up with its next SetFieldOfView.
    static void SetAspectRatio( float fRatio ) { s_fAspectRatio = fRatio; }
    static float GetAspectRatio() { return s_fAspectRatio; }

private:
    static Mireo_CameraRecord s_axCameras[MIREO_MAX_NO_OF_CAMERAS];
    static inline int s_iNumberOfCameras = 1;
    static inline int s_iCurrentIndex = 0;
    static inline float s_fAspectRatio = fASPECT_STANDARD;
};
