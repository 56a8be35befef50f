/*
 * Answers the game's questions about keys and axes, and turns some keys into actions of their own.
 * The key and axis queries pass through IsInputAllowed, and the higher functions use those queries
 * instead of the input system, so quick save, video modes, inventory and tap timing fall silent
 * together while input is held back. UpdateTapOrHold keeps its state in the caller's timer, so
 * each key that is watched needs a timer of its own.
 */
#include "Core/Tovak_Platform_Core.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Timers.h"
#include "Game/Tovak_Game_Core.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_PlatformRender.h"

#include <algorithm>

namespace
{
constexpr float DEFAULT_HOLD_SECONDS = 0.5f;
constexpr float TAP_TIMER_START = 0.001f; // not 0, which means idle
constexpr int MAP_KEY_WITHOUT_PLAYER = 'm';

struct Tovak_VideoModeKey
{
    int m_iSlot;
    int m_iWidth, m_iHeight;
    bool m_bWithShift; // the key works with Shift too, and then asks for multisampling
};

constexpr Tovak_VideoModeKey s_axVideoModeKeys[] = {
    { '1', 640, 480, true },   { '2', 800, 600, true },    { '3', 1024, 768, true },
    { '4', 1280, 960, false }, { '5', 1600, 1200, false },
};

bool ChooseVideoMode( const Tovak_VideoModeKey& xKey, bool bMultiSample )
{
    // Read before the attempt, because a refused mode changes the screen size as well.
    const int iOldWidth = Mireo_PlatformRender::GetScreenWidth(), iOldHeight = Mireo_PlatformRender::GetScreenHeight();
    if ( Mireo_PlatformRender::SetVideoMode( xKey.m_iWidth, xKey.m_iHeight, bMultiSample ) )
        return true;

    Mireo_PlatformRender::SetVideoMode( iOldWidth, iOldHeight, bMultiSample ); // the device has gone to its smallest
    return false;
}
}

bool Tovak_Platform_Core::IsInputAllowed()
{
    return !Tovak_Game_Core::s_bInputHeld && !Mireo_Multiplayer_Comms_System::IsTyping();
}

bool Tovak_Platform_Core::IsAnyKeyDown()
{
    return IsInputAllowed() && Mireo_Input_System::IsAnyKeyDown();
}

bool Tovak_Platform_Core::IsAnyKeyNewlyPressed()
{
    return IsInputAllowed() && Mireo_Input_System::IsAnyKeyNewlyPressed();
}

bool Tovak_Platform_Core::IsKeyDown( int iSlot )
{
    return IsInputAllowed() && Mireo_Input_System::IsKeyDown( iSlot );
}

bool Tovak_Platform_Core::IsKeyPressed( int iSlot )
{
    return IsInputAllowed() && Mireo_Input_System::IsKeyPressed( iSlot );
}

bool Tovak_Platform_Core::IsKeyReleased( int iSlot )
{
    return IsInputAllowed() && Mireo_Input_System::IsKeyReleased( iSlot );
}

uint8_t Tovak_Platform_Core::GetKeyState( int iSlot )
{
    return IsInputAllowed() ? Mireo_Input_System::GetKeyState( iSlot ) : 0;
}

float Tovak_Platform_Core::GetAxis( int iAxis )
{
    return IsInputAllowed() ? Mireo_Input_System::GetAxis( iAxis ) : 0.0f;
}

void Tovak_Platform_Core::UpdateTapOrHold( float& fTimer, int iSlot, bool& bEnded, bool& bHeld, float fThreshold )
{
    bEnded = bHeld = false;
    // An exact comparison is enough, because the timer is set to 0 outright and not worked out.
    // The frame of the press only starts it and adds no time.
    if ( fTimer == 0.0f )
    {
        if ( IsKeyPressed( iSlot ) )
            fTimer = TAP_TIMER_START;
        return;
    }

    fTimer += Mireo_Timers::GetGameFrameTime();
    // With frames of 0.1 seconds and the default threshold, the timer runs 0.001, 0.101 and so on,
    // and passes 0.5 on the fifth frame after the press. Let go before that, the key ends as a
    // tap.
    bHeld = fTimer > ( fThreshold > 0.0f ? fThreshold : DEFAULT_HOLD_SECONDS );
    // IsKeyDown is also false while input is held back, so opening the chat line ends a running
    // press. After the reset, a key that stays down needs a new press to start again.
    bEnded = bHeld || !IsKeyDown( iSlot );
    if ( bEnded )
        fTimer = 0.0f;
}

bool Tovak_Platform_Core::IsQuickLoadPressed()
{
    return !Mireo_Network::IsExternalNetworkActive() && IsKeyPressed( MireoKey_F9 );
}

bool Tovak_Platform_Core::IsQuickSavePressed()
{
    return !Mireo_Network::IsExternalNetworkActive() && IsKeyPressed( MireoKey_F5 );
}

bool Tovak_Platform_Core::HandleVideoModeKeys()
{
    // True, since false is kept for a size that was refused.
    if ( !IsKeyDown( MireoKey_Control ) )
        return true;

    bool bAccepted = true;
    const bool bShift = IsKeyDown( MireoKey_Shift );
    for ( const Tovak_VideoModeKey& xKey : s_axVideoModeKeys )
    {
        // With Control and Shift, 2 asks for 800 by 600 with multisampling, while 4 does nothing.
        // The call stands before bAccepted, so an earlier refusal doesn't stop it from being
        // tried.
        if ( IsKeyPressed( xKey.m_iSlot ) && ( xKey.m_bWithShift || !bShift ) )
            bAccepted = ChooseVideoMode( xKey, bShift ) && bAccepted;
    }
    return bAccepted;
}

bool Tovak_Platform_Core::IsInventoryKeyPressed( const Tovak_InventoryKeys& xKeys, bool bTripwireWaiting )
{
    return IsKeyPressed( xKeys.m_iInventory ) ||
           ( bTripwireWaiting && ( IsKeyPressed( xKeys.m_iUse ) || IsKeyPressed( xKeys.m_iFire ) ) );
}

void Tovak_Platform_Core::SetMapScreenKeys( Tovak_MapScreenKeys& xKeys, std::optional<int> iPlayersMapKey )
{
    if ( !iPlayersMapKey )
    {
        // The assignment replaces the whole struct: members not named here go back to their
        // defaults, so nothing remains of an earlier player's keys.
        xKeys = { .m_aiLeaveInPlay = { MireoKey_None, MAP_KEY_WITHOUT_PLAYER } };
        return;
    }

    // The initialisers must keep the order of the declaration. The zoom and scroll axes aren't
    // named and so become MireoAxis_None, leaving both to keys and the wheel. Where one key is
    // enough it fills both places of its pair.
    xKeys = { .m_aiNextPage = { MireoKey_Right, MireoKey_Right },
              .m_aiPreviousPage = { MireoKey_Left, MireoKey_Left },
              .m_aiLeaveInPlay = { MireoKey_Enter, *iPlayersMapKey },
              .m_aiLeaveInFrontEnd = { MireoKey_Enter, MireoKey_Enter },
              .m_aiZoomOut = { MireoKey_KeypadMinus, MireoKey_WheelBackward },
              .m_aiZoomIn = { MireoKey_KeypadPlus, MireoKey_WheelForward },
              .m_aiScrollUp = { MireoKey_PageUp, MireoKey_Up },
              .m_aiScrollDown = { MireoKey_PageDown, MireoKey_Down },
              .m_iPanAxisX = MireoAxis_MouseX,
              .m_iPanAxisZ = MireoAxis_MouseY,
              .m_iCentreOnObjective = 'j',
              .m_iCentreOnPlayer = 'k' };
}
