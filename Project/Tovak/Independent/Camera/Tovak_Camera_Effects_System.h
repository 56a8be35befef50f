#pragma once

// What this machine lays over its finished picture: an overlay, letterbox bars, or a fade from or to black. The level's camera
// effect entities ask for them by message, and a cutscene brings its bars and the fade after it by itself. Nothing is saved.
//
// Also the fade pass, which hides all but the nearest few of the men who have been dead for a while.

#include <cstdint>

class Mireo_Message;
class Mireo_RecordCursor;

// Both are stored in levels and sent to peers.
enum Tovak_Camera_Overlay : int32_t
{
    TOVAK_OVERLAY_NONE = -1,
    TOVAK_OVERLAY_SCOPE,
    TOVAK_OVERLAY_BINOCULARS,
    TOVAK_OVERLAY_CINEMA_BARS,
    TOVAK_OVERLAY_WIDE_BARS,
    TOVAK_OVERLAY_GOLDEN_BARS,
    TOVAK_OVERLAY_BLACK,
    TOVAK_OVERLAY_OLD_FILM,
    TOVAK_NUMBER_OF_OVERLAYS
};

enum Tovak_Camera_Operation : int32_t
{
    TOVAK_CAMERA_OPERATION_NONE = -1,
    TOVAK_CAMERA_OPERATION_SHOW_OVERLAY, // lasts only while a cutscene runs
    TOVAK_CAMERA_OPERATION_FADE_FROM_BLACK,
    TOVAK_CAMERA_OPERATION_FADE_TO_BLACK,
    TOVAK_NUMBER_OF_CAMERA_OPERATIONS
};

// The record of TOVAK_MSG_CAMERA_EFFECT. As it is made, it ends the running effect.
struct Tovak_Msg_CameraEffect
{
    void Fields( Mireo_RecordCursor& xRecord );

    Tovak_Camera_Overlay m_eOverlay = TOVAK_OVERLAY_NONE;
    Tovak_Camera_Operation m_eOperation = TOVAK_CAMERA_OPERATION_NONE;
    bool m_bActive = false; // the sender
};

class Tovak_Camera_Effects_System
{
public:
    static void Reset(); // when a game starts, for its clock starts again, and when it ends

    static void HandleMessage( const Mireo_Message* pxMessage ); // the latest one sent counts

    static void FadePass();       // once a frame, after the cameras are placed
    static void Update();         // once a frame, after the HUD; it draws
    static void OnCutsceneOver(); // before the level is heard again, which fades in, too
    static bool IsDark();         // still, or hardly less, after a cutscene: the player sees nothing yet

    // Of the screen's height, for each bar of a cutscene: the wider the screen, the less.
    static float GetCinemaBarShare();
};
