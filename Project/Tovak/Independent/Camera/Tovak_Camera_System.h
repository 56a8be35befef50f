#pragma once

// The camera of one local player. He writes the view and chooses the mode; Update, once a frame, places one of the engine's
// camera records: at his eyes, behind him, behind somebody else, or at the bullet camera, and never in a wall. Where something
// that a placement needs is missing, the record stays as it was. Remember that +y is down.

#include "Camera/Tovak_Camera_BodyLean.h"
#include "Camera/Tovak_LocalCamera_System.h"
#include "Core/Mireo_Types.h"
#include "Entity/Player/Tovak_Player_Types.h"

class Tovak_ClientEntity_Player;
class Tovak_PlayerEntity;
struct Mireo_CameraRecord;

struct Tovak_ZoomLimits
{
    float m_fMaximum;
    float m_fMinimum;
    float m_fRate; // growth in one step of Mireo_Approach
};

class Tovak_Camera_System
{
public:
    // ---- Life ----

    Tovak_Camera_System( const Tovak_PlayerEntity& xOwner, int iCameraIndex );

    void Reset();
    void Fields( Mireo_RecordCursor& xRecord ); // what can't be read fails the cursor, and leaves a fresh camera

    // ---- Frame ----

    void Update();
    bool UpdateZoom( float fInput, float fSeconds ); // above 0 zooms in; true when the zoom has changed

    // ---- Events ----

    void SetMode( TovakCameraMode eMode );
    void SetThirdPersonMode( TovakCameraMode eMode ); // the one that RestoreThirdPerson returns to
    void RestoreThirdPerson() { SetMode( m_eThirdPersonMode ); }
    void Follow( uint32_t uGuid ); // as a spectator
    void LookAt( uint32_t uGuid );
    void SetFollowedEntity( uint32_t uGuid ) { m_uFollowedEntity = uGuid; }
    void ForgetPlacement(); // the next frame doesn't glide over from the last

    void SetZoomFactor( float fZoom ); // of the current mode, if it has one
    void SetDistance( float fMetres ); // behind the player; kept within its limits

    // ---- Questions ----

    static bool IsFirstPersonModeValue( TovakCameraMode eMode )
    {
        return eMode == TovakCamera_Scope || eMode == TovakCamera_Binoculars;
    }
    static bool IsWaitingForMatch(); // then there is nobody to look at yet

    TovakCameraMode GetMode() const { return m_eMode; }
    bool IsFirstPerson() const { return IsFirstPersonModeValue( m_eMode ); }
    float GetZoomFactor() const;
    Tovak_ZoomLimits GetZoomLimits() const { return GetZoomLimits( m_eMode ); }
    float GetDistance() const { return m_fDistance; }
    uint32_t GetFollowedEntity() const { return m_uFollowedEntity; }

    int GetCameraIndex() const { return m_iCameraIndex; }
    const Mireo_CameraRecord& GetCameraRecord() const;
    const Mireo_Vector_3& GetPosition() const;
    const Mireo_Matrix_3x3& GetOrientation() const;
    Tovak_CameraPose GetNextPose() const; // behind him, once it has followed his hand: what he fires now is seen from there

    Tovak_View m_xView;
    TovakCameraMode m_eStoredMode; // to return to after the bullet camera

private:
    // What the next frame smooths from.
    struct LastFrame
    {
        bool m_bPlaced = false;
        bool m_bRelativeValid = false;
        bool m_bRagdoll = false; // its place was a ragdoll's
        Mireo_Vector_3 m_xPosition = {};
        Mireo_Vector_3 m_xRelativeOffset = {}; // from the body
        Mireo_Euler_3 m_xAngles = {};
        float m_fDistance = 10.0f; // to the point that it looks at
    };

    struct LookAtState
    {
        uint32_t m_uTarget = MIREO_GUID_UNREGISTERED;
        bool m_bStarting = false;
        Mireo_Vector_3 m_xPoint = {};
        Mireo_Quat m_xStartOrientation = MIREO_IDENTITY_QUAT;
        float m_fTurnBlend = 0.0f;
        float m_fZoomBlend = 0.0f;
        float m_fZoom = 1.0f;
    };

    static float GetEyeHeight( int iPosture );
    static float GetFollowHeight( int iPosture, bool bMoving );
    static Mireo_Vector_3 Sweep( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xEnd, uint32_t uIgnoredEntity );

    void CheckAsRead();
    Tovak_ZoomLimits GetZoomLimits( TovakCameraMode eMode ) const;
    const Tovak_ClientEntity_Player* GetFollowedBody() const;
    void UpdateHeights();
    void SetFieldOfView() const;

    // Tovak_Camera_System_Place.cpp. Each places the current camera.
    void PlaceFirstPerson( const Tovak_ClientEntity_Player& xBody );
    void PlaceThirdPerson( const Tovak_ClientEntity_Player& xBody );
    void PlaceSpectator( const Tovak_ClientEntity_Player& xOwnBody );
    void PlaceLookAt( const Tovak_ClientEntity_Player& xBody );
    void PlaceExternal();

    bool IsTiltWanted() const;
    Mireo_Matrix_3x3 TurnTowards( const Mireo_Vector_3& xEye, const Mireo_Vector_3& xTarget );
    void ZoomTowardsLookPoint( float fDistance );
    Mireo_Euler_3 SmoothAngles( const Mireo_Euler_3& xAngles ) const;
    void Commit( const Mireo_Vector_3& xPosition, const Mireo_Euler_3& xAngles );
    void AdjustForProne( const Tovak_ClientEntity_Player& xBody );
    void HideWhatIsInTheWay( const Mireo_Vector_3& xTarget, uint32_t uBody );

    const Tovak_PlayerEntity& m_xOwner;
    const int m_iCameraIndex;
    TovakCameraMode m_eMode;
    TovakCameraMode m_eThirdPersonMode;
    Tovak_LocalCamera_System m_xLocalCamera;

    float m_fEyeHeight; // both are smoothed offsets in y from the feet
    float m_fFollowHeight;
    float m_fBinocularZoom;
    float m_fScopeZoom;
    float m_fDistance;
    uint32_t m_uFollowedEntity;

    LastFrame m_xLast;
    LookAtState m_xLookAt;
    Tovak_Camera_BodyLean m_xBodyLean;
};
