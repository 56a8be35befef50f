#pragma once

// The flight plan of the bullet camera: for any time since the shot, where the bullet is, where the camera is, and how wide it
// looks. The camera runs along the bullet's line, swings out beside it, and comes to rest half a metre before its end. There is
// one path; Create replaces it.

#include "Core/Mireo_Maths.h"

inline constexpr float TOVAK_BULLET_CAM_VEL_TOLERANCE = 0.001f;
inline constexpr float TOVAK_BULLET_CAM_DISP_TOLERANCE = 0.001f;
inline constexpr float TOVAK_BULLET_CAM_TIME_TOLERANCE = 0.001f;

class Tovak_Tracking_Camera_Path
{
public:
    // Sent to clients. The last two need a shot of well over 30 metres.
    enum Type : int32_t
    {
        TYPE_CHASE,
        TYPE_LEAD,
        TYPE_SWING,
        NUMBER_OF_TYPES
    };

    enum Channel
    {
        CHANNEL_SIDEWAYS, // metres
        CHANNEL_ACROSS,
        CHANNEL_FIELD_OF_VIEW, // radians
        NUMBER_OF_CHANNELS
    };

    // The direction is a unit vector. What can't be flown is reported.
    static void Create( int iType, const Mireo_Vector_3& xOrigin, const Mireo_Vector_3& xDirection, float fDistance,
                        float fVelocity );

    // Outside the plan's times the camera and its field of view stay as they were last asked.
    static Mireo_Vector_3 GetPosition( float fTime, bool bCamera ); // else the bullet's
    static float GetFieldOfView( float fTime );

    // A phase of the channel that lies outside the span counts as 0.
    static float GetChannelMaximum( Channel eChannel, float fFrom, float fTo );
    static float GetChannelMinimum( Channel eChannel, float fFrom, float fTo );
};
