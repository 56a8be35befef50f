#include "Core/Mireo_Windows.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_String.h"
#include "Debugging/Mireo_AssertBox.h"
#include "Input/Mireo_KeySlots.h"
#include "Input/Mireo_PC_Input.h"
#include "Interface/Mireo_Cursor.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Sound/Mireo_Mixer.h"

#include <SDL.h>

#include <cmath>
#include <thread>

#include <csignal>

namespace
{
constexpr char WINDOW_TITLE[] = "Vantar Oskel";
constexpr int INACTIVE_SLEEP_MILLISECONDS = 5;
constexpr Uint32 ACTIVATING_CLICK_MILLISECONDS = 150;
constexpr long long DOUBLE_CLICK_COUNTS = Mireo_Os::COUNTER_FREQUENCY / 2;

struct Mireo_WindowState
{
    SDL_Window* m_pxWindow = nullptr;
    Mireo_Windows::Rectangle m_xRectangle;
    bool m_bFullScreen = false;
    bool m_bActive = true;
    bool m_bWaitWhileInactive = true;
    bool m_bMouseFree = false;
    std::optional<long long> m_oCloseRequested; // when; by the system's counter
    bool m_bCloseUrgent = false;
    Uint32 m_uNoClicksBefore = 0; // ms

    // What each key has set: Num Lock or the layout may change before it comes up again.
    std::array<Mireo_KeySlots, SDL_NUM_SCANCODES> m_axSlotsSetByKey{};

    std::array<Mireo_UnicodeChar, Mireo_Windows::MAX_TYPED_CHARACTERS> m_awcTyped{};
    int m_iTypedCount = 0;
};

Mireo_WindowState s_xWindow;
std::thread::id s_xMainThread = std::this_thread::get_id();

// Keys

void AddTypedCharacter( Mireo_UnicodeChar wcCharacter )
{
    if ( s_xWindow.m_iTypedCount == Mireo_Windows::MAX_TYPED_CHARACTERS )
    {
        MIREO_ASSERT( false, "out of buffer space" );
        return;
    }
    s_xWindow.m_awcTyped[s_xWindow.m_iTypedCount++] = wcCharacter;
    Mireo_PC_Input::NoteTyping();
}

void OnText( const SDL_TextInputEvent& xEvent )
{
    // Sequences of four bytes (emoji) have no 16-bit character, and the decoder would make two wrong ones of each.
    char szText[SDL_TEXTINPUTEVENT_TEXT_SIZE] = {};
    char* pcEnd = szText;
    bool bTooWide = false;
    for ( const uint8_t ucByte : std::string_view( xEvent.text ) )
    {
        const bool bContinues = ( ucByte & 0xC0 ) == 0x80;
        bTooWide = bContinues ? bTooWide : ucByte >= 0xF0;
        if ( !bTooWide )
            *pcEnd++ = static_cast<char>( ucByte );
    }

    Mireo_UnicodeChar wszText[SDL_TEXTINPUTEVENT_TEXT_SIZE];
    const int iLength = Mireo_String::DecodeUTF8( szText, wszText, std::size( wszText ) );
    std::for_each_n( wszText, iLength, AddTypedCharacter );
}

void ReleaseSlots( const Mireo_KeySlots& xSlots )
{
    Mireo_PC_Input::KeyUp( xSlots.m_iSlot );
    Mireo_PC_Input::KeyUp( xSlots.m_iSideSlot );
}

void OnKey( const SDL_KeyboardEvent& xEvent )
{
    const Mireo_KeySlots xSlots = Mireo_GetKeySlots( xEvent.keysym );
    Mireo_KeySlots& xRemembered = s_xWindow.m_axSlotsSetByKey[size_t( xEvent.keysym.scancode ) % SDL_NUM_SCANCODES];
    const bool bDown = xEvent.type == SDL_KEYDOWN;
    ReleaseSlots( std::exchange( xRemembered, bDown ? xSlots : Mireo_KeySlots() ) );
    if ( !bDown )
        return;

    Mireo_PC_Input::KeyDown( xSlots.m_iSlot );
    Mireo_PC_Input::KeyDown( xSlots.m_iSideSlot );

    // Backspace, Tab, Enter and Escape type a character, but come with no text event.
    if ( xSlots.m_iSlot > MireoKey_None && xSlots.m_iSlot < MireoKey_Space )
        AddTypedCharacter( Mireo_UnicodeChar( xSlots.m_iSlot ) );
}

// Mouse

// In the window, in its own units.
Mireo_Windows::Rectangle GetPicturePlace()
{
    return Mireo_Windows::FitPicture( Mireo_PlatformRender::GetScreenWidth(), Mireo_PlatformRender::GetScreenHeight(),
                                      s_xWindow.m_xRectangle.m_iWidth, s_xWindow.m_xRectangle.m_iHeight );
}

// Of the game's pointer, there too.
SDL_Point GetPointerPlace()
{
    const Mireo_Windows::Rectangle xPicture = GetPicturePlace();
    const Mireo_Vector_2 xPointer = Mireo_Cursor::GetPosition();
    return { xPicture.m_iLeft + int( xPointer.x * float( xPicture.m_iWidth - 1 ) ),
             xPicture.m_iTop + int( xPointer.y * float( xPicture.m_iHeight - 1 ) ) };
}

int GetMouseButtonSlot( int iButton )
{
    switch ( iButton )
    {
    case SDL_BUTTON_LEFT: return MireoKey_MouseLeft;
    case SDL_BUTTON_RIGHT: return MireoKey_MouseRight;
    case SDL_BUTTON_MIDDLE: return MireoKey_MouseMiddle;
    case SDL_BUTTON_X1: return MireoKey_MouseSide;
    case SDL_BUTTON_X2: return MireoKey_MouseSide + 1;
    default: return MireoKey_None;
    }
}

// The click that brings the window back is no shot.
bool IsActivatingClick( const SDL_MouseButtonEvent& xEvent )
{
    return xEvent.timestamp < s_xWindow.m_uNoClicksBefore;
}

// Hidden, kept in the window, and counted without end. Else it may leave the window, and points at what is below it.
bool IsMouseCaptured()
{
    return s_xWindow.m_bActive && ( s_xWindow.m_bFullScreen || !s_xWindow.m_bMouseFree );
}

void OnMouse( const SDL_Event& xEvent )
{
    if ( !s_xWindow.m_bActive || ( xEvent.type == SDL_MOUSEBUTTONDOWN && IsActivatingClick( xEvent.button ) ) )
        return;

    if ( xEvent.type == SDL_MOUSEMOTION )
    {
        Mireo_PC_Input::MoveMouse( xEvent.motion.xrel, xEvent.motion.yrel );
        if ( !IsMouseCaptured() )
        {
            // It is put there when a page opens. That is no movement, which would select what happens to lie below it.
            const SDL_Point xPointer = GetPointerPlace();
            if ( xEvent.motion.x == xPointer.x && xEvent.motion.y == xPointer.y )
                return Mireo_PC_Input::PointAt( Mireo_Cursor::GetPosition() );
            const Mireo_Windows::Rectangle xPicture = GetPicturePlace();
            Mireo_PC_Input::PointAt( { float( xEvent.motion.x - xPicture.m_iLeft ) / float( xPicture.m_iWidth ),
                                       float( xEvent.motion.y - xPicture.m_iTop ) / float( xPicture.m_iHeight ) } );
        }
    }
    else if ( xEvent.type == SDL_MOUSEBUTTONDOWN )
        Mireo_PC_Input::KeyDown( GetMouseButtonSlot( xEvent.button.button ) );
    else if ( xEvent.type == SDL_MOUSEBUTTONUP )
        Mireo_PC_Input::KeyUp( GetMouseButtonSlot( xEvent.button.button ) );
    else
        Mireo_PC_Input::TurnWheel( xEvent.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -xEvent.wheel.y : xEvent.wheel.y );
}

void TakeMouse()
{
    SDL_SetRelativeMouseMode( IsMouseCaptured() ? SDL_TRUE : SDL_FALSE );
    SDL_ShowCursor( s_xWindow.m_bActive ? SDL_DISABLE : SDL_ENABLE ); // the game draws its own
}

void GiveMouseBack()
{
    SDL_SetRelativeMouseMode( SDL_FALSE );
    SDL_ShowCursor( SDL_ENABLE );
}

// The window

// On a machine without a desktop SDL falls back on drawing to memory, where the game would run on unseen.
bool StartVideo()
{
    if ( SDL_InitSubSystem( SDL_INIT_VIDEO ) != 0 )
        return false;
    if ( SDL_GetHint( SDL_HINT_VIDEODRIVER ) || SDL_strcmp( SDL_GetCurrentVideoDriver(), "offscreen" ) != 0 )
        return true;

    SDL_QuitSubSystem( SDL_INIT_VIDEO );
    SDL_SetError( "no desktop was found (SDL_VIDEODRIVER=offscreen runs without one)" );
    return false;
}

// Then the game ends in order, too. (SDL makes a quit of SIGTERM, but not of this.)
void QuitWhenTerminalCloses()
{
    if ( std::signal( SIGHUP, []( int ) { std::raise( SIGTERM ); } ) == SIG_IGN )
        std::signal( SIGHUP, SIG_IGN ); // started to outlive its terminal
}

// The device draws into buffers of its own, so the window needs no depth.
void AskForOpenGL()
{
    SDL_GL_SetAttribute( SDL_GL_CONTEXT_MAJOR_VERSION, 3 );
    SDL_GL_SetAttribute( SDL_GL_CONTEXT_MINOR_VERSION, 3 );
    SDL_GL_SetAttribute( SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE );
    SDL_GL_SetAttribute( SDL_GL_RED_SIZE, 8 );
    SDL_GL_SetAttribute( SDL_GL_GREEN_SIZE, 8 );
    SDL_GL_SetAttribute( SDL_GL_BLUE_SIZE, 8 );
    SDL_GL_SetAttribute( SDL_GL_DEPTH_SIZE, 0 );
}

// A reticle on a dark disc.
void SetIcon()
{
    constexpr int SIDE = 64; // all lengths in pixels
    constexpr float DISC_RADIUS = 31.0f, RING_RADIUS = 19.0f, LINE_HALF_WIDTH = 2.5f, HAIR_START = 8.0f, HAIR_END = 28.0f;
    constexpr Uint32 CLEAR = 0, NIGHT = 0xFF141C28, BRASS = 0xFFE0B468;

    Uint32 auPixels[SIDE * SIDE];
    for ( int i = 0; i < SIDE * SIDE; ++i )
    {
        const float fX = std::abs( float( i % SIDE - SIDE / 2 ) + 0.5f ), fY = std::abs( float( i / SIDE - SIDE / 2 ) + 0.5f );
        const float fRadius = std::hypot( fX, fY );
        const bool bRing = std::abs( fRadius - RING_RADIUS ) < LINE_HALF_WIDTH;
        const bool bHair = std::min( fX, fY ) < LINE_HALF_WIDTH && fRadius > HAIR_START && fRadius < HAIR_END;
        auPixels[i] = fRadius > DISC_RADIUS ? CLEAR : bRing || bHair ? BRASS : NIGHT;
    }
    SDL_Surface* const pxIcon =
        SDL_CreateRGBSurfaceWithFormatFrom( auPixels, SIDE, SIDE, 32, SIDE * sizeof( Uint32 ), SDL_PIXELFORMAT_ARGB8888 );
    SDL_SetWindowIcon( s_xWindow.m_pxWindow, pxIcon );
    SDL_FreeSurface( pxIcon );
}

void SetActive( bool bActive )
{
    if ( std::exchange( s_xWindow.m_bActive, bActive ) == bActive )
        return;

    if ( Mireo_Direct3D::IsInitialised() )
    {
        if ( bActive )
            Mireo_Direct3D::Reset( false );
        Mireo_Direct3D::SetGamma( bActive ? Mireo_Direct3D::GetGamma() : Mireo_Direct3D::NEUTRAL_GAMMA, bActive, true );
    }
    Mireo_Input_System::Clear(); // on leaving too: a network game runs on, and must not go on firing
    s_xWindow.m_uNoClicksBefore = SDL_GetTicks() + ACTIVATING_CLICK_MILLISECONDS;
    TakeMouse();
    Mireo_Mixer::SetMuted( !bActive );
}

void ReadRectangle()
{
    Mireo_Windows::Rectangle& xRectangle = s_xWindow.m_xRectangle;
    SDL_GetWindowPosition( s_xWindow.m_pxWindow, &xRectangle.m_iLeft, &xRectangle.m_iTop );
    SDL_GetWindowSize( s_xWindow.m_pxWindow, &xRectangle.m_iWidth, &xRectangle.m_iHeight );
}

void OnCloseBox()
{
    const long long llNow = Mireo_Os::s_pfnGetCounter();
    if ( !s_xWindow.m_oCloseRequested )
        s_xWindow.m_oCloseRequested = llNow;
    else if ( llNow - *s_xWindow.m_oCloseRequested > DOUBLE_CLICK_COUNTS )
        s_xWindow.m_bCloseUrgent = true;
}

void OnWindowEvent( const SDL_WindowEvent& xEvent )
{
    switch ( xEvent.event )
    {
    case SDL_WINDOWEVENT_FOCUS_GAINED: SetActive( true ); break;
    case SDL_WINDOWEVENT_FOCUS_LOST: SetActive( false ); break;
    case SDL_WINDOWEVENT_MOVED:
    case SDL_WINDOWEVENT_SIZE_CHANGED: ReadRectangle(); break;
    case SDL_WINDOWEVENT_CLOSE: OnCloseBox(); break;
    }
}

void OnEvent( const SDL_Event& xEvent )
{
    switch ( xEvent.type )
    {
    case SDL_KEYDOWN:
    case SDL_KEYUP: OnKey( xEvent.key ); break;
    case SDL_TEXTINPUT: OnText( xEvent.text ); break;
    case SDL_MOUSEMOTION:
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
    case SDL_MOUSEWHEEL: OnMouse( xEvent ); break;
    case SDL_WINDOWEVENT: OnWindowEvent( xEvent.window ); break;
    case SDL_QUIT: s_xWindow.m_bCloseUrgent = true; break;
    }
}

// Along one axis: the start nearest to the present one at which the window ends on the screen, if it fits at all.
int KeepOnScreen( int iStart, int iSize, int iScreenStart, int iScreenSize )
{
    return iStart + iSize > iScreenStart + iScreenSize ? iScreenStart + std::max( iScreenSize - iSize, 0 ) : iStart;
}

// A box must be seen and clicked: the game gives up the open scene, the screen and the mouse while it is shown.
void ShowBoxOverGame( const std::function<void()>& fnShowBox )
{
    if ( !Mireo_Windows::IsMainThread() )
        return;

    const bool bDevice = Mireo_Direct3D::IsInitialised();
    if ( bDevice )
        Mireo_Direct3D::EndSceneIfOpen();
    if ( bDevice && s_xWindow.m_bFullScreen )
        Mireo_Direct3D::SetWindowed( true );
    GiveMouseBack();

    fnShowBox();

    TakeMouse();
    if ( bDevice && s_xWindow.m_bFullScreen )
        Mireo_Direct3D::SetWindowed( false );
    if ( bDevice )
        Mireo_Direct3D::BeginSceneIfOpen();
    Mireo_Input_System::Clear();
}
}

void Mireo_Windows::CreateMainWindow( bool bFullScreen, int iWidth, int iHeight )
{
    DestroyMainWindow();
    s_xWindow.m_bFullScreen = bFullScreen;
    s_xMainThread = std::this_thread::get_id();

    SDL_SetHint( SDL_HINT_APP_NAME, WINDOW_TITLE );
    SDL_SetHint( SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0" ); // else the close box would be as urgent as a signal
    if ( !StartVideo() )
        return NoteFailure( "No display" );

    QuitWhenTerminalCloses();
    AskForOpenGL();

    // On a scaled desktop sizes and places are in its units, but pictures in true pixels.
    const Uint32 uFlags =
        SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | ( bFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0 );
    SDL_Rect xPlace = { SDL_WINDOWPOS_UNDEFINED, SDL_WINDOWPOS_UNDEFINED, iWidth, iHeight };
    if ( bFullScreen )
        SDL_GetDisplayBounds( 0, &xPlace ); // without a window manager nobody else would make it cover the screen
    s_xWindow.m_pxWindow = SDL_CreateWindow( WINDOW_TITLE, xPlace.x, xPlace.y, xPlace.w, xPlace.h, uFlags );
    if ( !s_xWindow.m_pxWindow )
    {
        NoteFailure( "No window" );
        return SDL_QuitSubSystem( SDL_INIT_VIDEO );
    }

    SetIcon();
    ReadRectangle();
    if ( GetPixelsPerUnit() > 1.0f )
        SetWindowSize( iWidth, iHeight );
    TakeMouse();
    Mireo_AssertBox::SetHook( ShowBoxOverGame );
}

static char s_szWindowFailure[256];

void Mireo_Windows::NoteFailure( const char* szWhat )
{
    std::snprintf( s_szWindowFailure, sizeof( s_szWindowFailure ), "%s: %s", szWhat, SDL_GetError() );
    Mireo_DebugPrintf( "%s\n", s_szWindowFailure );
}

const char* Mireo_Windows::GetFailure()
{
    return s_szWindowFailure;
}

int Mireo_Windows::GetRefreshRate()
{
    SDL_DisplayMode xMode;
    const int iScreen = s_xWindow.m_pxWindow ? SDL_GetWindowDisplayIndex( s_xWindow.m_pxWindow ) : -1;
    return iScreen >= 0 && SDL_GetCurrentDisplayMode( iScreen, &xMode ) == 0 ? xMode.refresh_rate : 0;
}

float Mireo_Windows::GetPixelsPerUnit()
{
    int iUnits = 0, iPixels = 0;
    if ( s_xWindow.m_pxWindow )
    {
        SDL_GetWindowSize( s_xWindow.m_pxWindow, &iUnits, nullptr );
        SDL_GL_GetDrawableSize( s_xWindow.m_pxWindow, &iPixels, nullptr );
    }
    return iUnits > 0 && iPixels > 0 ? float( iPixels ) / float( iUnits ) : 1.0f;
}

void Mireo_Windows::HideMainWindow()
{
    GiveMouseBack();
    if ( s_xWindow.m_pxWindow )
        SDL_HideWindow( s_xWindow.m_pxWindow );
}

void Mireo_Windows::DestroyMainWindow()
{
    if ( s_xWindow.m_pxWindow )
    {
        Mireo_AssertBox::SetHook( nullptr );
        Mireo_Mixer::SetMuted( false );
        GiveMouseBack();
        if ( Mireo_Direct3D::D3DDevice ) // after a failure; a driver that still draws into the window could wait for ever
            Mireo_Direct3D::D3DDevice->Finish();
        SDL_DestroyWindow( s_xWindow.m_pxWindow );
        SDL_QuitSubSystem( SDL_INIT_VIDEO );
    }
    s_xWindow = {};
}

bool Mireo_Windows::PumpMessages()
{
    s_xWindow.m_iTypedCount = 0;
    for ( ;; )
    {
        for ( SDL_Event xEvent; SDL_PollEvent( &xEvent ); )
            OnEvent( xEvent );

        const bool bWaits = s_xWindow.m_bWaitWhileInactive && !IsCloseRequested() && !s_xWindow.m_bActive;
        Mireo_Mixer::SetPaused( bWaits ); // the picture stands still, and films and cutscenes need their sound with it
        if ( !bWaits )
            return s_xWindow.m_bWaitWhileInactive && !IsCloseRequested();
        SDL_Delay( INACTIVE_SLEEP_MILLISECONDS );
    }
}

bool Mireo_Windows::SetWaitWhileInactive( bool bWait )
{
    return std::exchange( s_xWindow.m_bWaitWhileInactive, bWait );
}

void Mireo_Windows::SetMouseFree( bool bFree )
{
    if ( std::exchange( s_xWindow.m_bMouseFree, bFree ) == bFree )
        return;

    TakeMouse();
    if ( s_xWindow.m_pxWindow && s_xWindow.m_bActive && !IsMouseCaptured() )
    {
        const SDL_Point xPointer = GetPointerPlace();
        SDL_WarpMouseInWindow( s_xWindow.m_pxWindow, xPointer.x, xPointer.y );
    }
}

void Mireo_Windows::SetWindowSize( int iWidth, int iHeight )
{
    if ( !s_xWindow.m_pxWindow || s_xWindow.m_bFullScreen )
        return;

    // A pixel of the picture takes one of the desktop's units, so that a window looks as large as others do. Where that is larger
    // than the screen, a scaled desktop has room to shrink it.
    SDL_Rect xScreen;
    const bool bScreenKnown = SDL_GetDisplayUsableBounds( SDL_GetWindowDisplayIndex( s_xWindow.m_pxWindow ), &xScreen ) == 0;
    if ( bScreenKnown )
    {
        const float fFitting = std::min( float( xScreen.w ) / float( iWidth ), float( xScreen.h ) / float( iHeight ) );
        const float fSize = std::min( std::max( fFitting, 1.0f / GetPixelsPerUnit() ), 1.0f );
        iWidth = int( float( iWidth ) * fSize );
        iHeight = int( float( iHeight ) * fSize );
    }

    Rectangle& xRectangle = s_xWindow.m_xRectangle;
    xRectangle.m_iWidth = iWidth;
    xRectangle.m_iHeight = iHeight;
    SDL_SetWindowSize( s_xWindow.m_pxWindow, iWidth, iHeight );
    if ( !bScreenKnown )
        return;
    const int iLeft = KeepOnScreen( xRectangle.m_iLeft, iWidth, xScreen.x, xScreen.w );
    const int iTop = KeepOnScreen( xRectangle.m_iTop, iHeight, xScreen.y, xScreen.h );
    if ( iLeft != xRectangle.m_iLeft || iTop != xRectangle.m_iTop )
        SDL_SetWindowPosition( s_xWindow.m_pxWindow, iLeft, iTop );
    xRectangle = { iLeft, iTop, iWidth, iHeight };
}

SDL_Window* Mireo_Windows::GetWindow()
{
    return s_xWindow.m_pxWindow;
}

Mireo_Windows::Rectangle Mireo_Windows::FitPicture( int iPictureWidth, int iPictureHeight, int iWidth, int iHeight )
{
    const int iFitWidth = std::min( iWidth, iHeight * iPictureWidth / iPictureHeight );
    const int iFitHeight = std::min( iHeight, iWidth * iPictureHeight / iPictureWidth );
    return { ( iWidth - iFitWidth ) / 2, ( iHeight - iFitHeight ) / 2, iFitWidth, iFitHeight };
}

Mireo_Windows::Rectangle Mireo_Windows::GetRectangle()
{
    return s_xWindow.m_xRectangle;
}

bool Mireo_Windows::IsFullScreen()
{
    return s_xWindow.m_bFullScreen;
}

bool Mireo_Windows::IsActive()
{
    return s_xWindow.m_bActive;
}

bool Mireo_Windows::IsCloseRequested()
{
    return s_xWindow.m_oCloseRequested || s_xWindow.m_bCloseUrgent;
}

bool Mireo_Windows::IsCloseUrgent()
{
    return s_xWindow.m_bCloseUrgent;
}

void Mireo_Windows::WithdrawCloseRequest()
{
    s_xWindow.m_oCloseRequested.reset();
}

bool Mireo_Windows::IsMainThread()
{
    return std::this_thread::get_id() == s_xMainThread;
}

const Mireo_UnicodeChar* Mireo_Windows::GetTypedCharacters()
{
    return s_xWindow.m_awcTyped.data();
}

int Mireo_Windows::GetTypedCharacterCount()
{
    return s_xWindow.m_iTypedCount;
}
