/*
 * Reads the first game controller into the input frame. Initialise starts SDL's subsystem, each
 * Poll refreshes the device, replaces one that was unplugged and copies its axes and buttons, and
 * Shutdown closes both. The device is kept in file-wide handles: a joystick, and also a pad if SDL
 * knows the make, which is then the one that is read. Unless Initialise has succeeded, Poll leaves
 * the frame alone.
 */
#include "Input/Mireo_PC_Controller.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Windows.h"

#include <SDL.h>

#include <cmath>

namespace
{
constexpr float CONTROLLER_AXIS_STEPS = 1000.0f; // from the centre to either end
// A fifth of the way; anything less counts as centred.
constexpr float CONTROLLER_DEAD_STEPS = 200.0f;
constexpr int CONTROLLER_END_VALUE = 32000; // an axis that rests beyond this is a trigger or a throttle

constexpr int CONTROLLER_BUTTONS = MireoKey_ControllerButton16 - MireoKey_ControllerButton1 + 1;

struct Mireo_ControllerAxis
{
    Mireo_InputAxis m_eAxis;
    float m_fSign;
};

// In the order of the device's axes.
constexpr Mireo_ControllerAxis s_axControllerAxes[] = {
    { MireoAxis_ControllerX, 1.0f },         { MireoAxis_ControllerY, -1.0f },        { MireoAxis_ControllerZ, 1.0f },
    { MireoAxis_ControllerRotationX, 1.0f }, { MireoAxis_ControllerRotationY, 1.0f }, { MireoAxis_ControllerRotationZ, 1.0f },
    { MireoAxis_ControllerSlider1, 1.0f },   { MireoAxis_ControllerSlider2, -1.0f },
};

// Each make of pad has an order of its own. Those that SDL knows are read in this one, which the most common has.
constexpr SDL_GameControllerAxis s_aePadAxes[] = {
    SDL_CONTROLLER_AXIS_LEFTX,  SDL_CONTROLLER_AXIS_LEFTY,  SDL_CONTROLLER_AXIS_TRIGGERLEFT,
    SDL_CONTROLLER_AXIS_RIGHTX, SDL_CONTROLLER_AXIS_RIGHTY, SDL_CONTROLLER_AXIS_TRIGGERRIGHT,
};
// The position in this list picks the slot: A sets MireoKey_ControllerButton1, and the last entry,
// left on the cross, MireoKey_ControllerButton15.
constexpr SDL_GameControllerButton s_aePadButtons[] = {
    SDL_CONTROLLER_BUTTON_A,
    SDL_CONTROLLER_BUTTON_B,
    SDL_CONTROLLER_BUTTON_X,
    SDL_CONTROLLER_BUTTON_Y,
    SDL_CONTROLLER_BUTTON_LEFTSHOULDER,
    SDL_CONTROLLER_BUTTON_RIGHTSHOULDER,
    SDL_CONTROLLER_BUTTON_BACK,
    SDL_CONTROLLER_BUTTON_START,
    SDL_CONTROLLER_BUTTON_LEFTSTICK,
    SDL_CONTROLLER_BUTTON_RIGHTSTICK,
    SDL_CONTROLLER_BUTTON_GUIDE,
    SDL_CONTROLLER_BUTTON_DPAD_UP,
    SDL_CONTROLLER_BUTTON_DPAD_RIGHT,
    SDL_CONTROLLER_BUTTON_DPAD_DOWN,
    SDL_CONTROLLER_BUTTON_DPAD_LEFT,
};
// Poll runs through the whole pad tables without a further check, so they must fit the axis table
// and the button slots.
static_assert( std::size( s_aePadAxes ) <= std::size( s_axControllerAxes ) && std::size( s_aePadButtons ) <= CONTROLLER_BUTTONS );

bool s_bControllersStarted = false;
SDL_Joystick* s_pxController = nullptr;
SDL_GameController* s_pxPad = nullptr; // the same device, if SDL knows its make

// The handles are cleared as they are closed, so a second call does nothing.
void CloseController()
{
    if ( s_pxPad )
        SDL_GameControllerClose( std::exchange( s_pxPad, nullptr ) );
    if ( s_pxController )
        SDL_JoystickClose( std::exchange( s_pxController, nullptr ) );
}

// Closes a device that is gone and opens the first one present, in the same call if there is
// another. If opening fails the handle stays null, and the next Poll tries again.
void AcquireController()
{
    if ( s_pxController && !SDL_JoystickGetAttached( s_pxController ) )
        CloseController();
    if ( s_pxController || SDL_NumJoysticks() == 0 )
        return;
    s_pxController = SDL_JoystickOpen( 0 );
    s_pxPad = SDL_GameControllerOpen( 0 );
}

// Counted from where it rests, or an untouched trigger would be "any axis" for ever.
int ReadRawAxis( int iDeviceAxis )
{
    const int iValue = SDL_JoystickGetAxis( s_pxController, iDeviceAxis );
    Sint16 sRest = 0;
    const bool bTrigger = SDL_JoystickGetAxisInitialState( s_pxController, iDeviceAxis, &sRest ) &&
                          std::abs( sRest ) > CONTROLLER_END_VALUE;
    // A trigger that rests at -32768 travels 65535 steps, twice the way of a stick to one side,
    // hence the half: at rest it gives 0, fully pressed 65535 / 2 = 32767.
    return bTrigger ? ( iValue - sRest ) / 2 : iValue;
}

float ScaleAxis( int iValue )
{
    // Rounds to whole steps: 16384 gives 500 and so 0.5, while 6000 gives 183, which is below the
    // dead limit, and so 0. Rounding also brings -32768 to exactly -1. Past the dead zone the
    // value isn't stretched, so it starts at 0.2.
    const float fSteps = std::round( float( iValue ) * CONTROLLER_AXIS_STEPS / SDL_JOYSTICK_AXIS_MAX );
    return std::abs( fSteps ) < CONTROLLER_DEAD_STEPS ? 0.0f : fSteps / CONTROLLER_AXIS_STEPS;
}
}

void Mireo_PC_Controller::Initialise()
{
    if ( s_bControllersStarted )
        return;

    SDL_SetHint( SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1" ); // our own window says when it is active
    s_bControllersStarted = SDL_InitSubSystem( SDL_INIT_GAMECONTROLLER ) == 0;
    if ( !s_bControllersStarted )
        return;
    // No events are wanted, as Poll asks for the state itself; that is why it has to call
    // SDL_JoystickUpdate.
    SDL_JoystickEventState( SDL_IGNORE );
    SDL_GameControllerEventState( SDL_IGNORE );
    AcquireController();
}

void Mireo_PC_Controller::Shutdown()
{
    // The device goes first, while the subsystem it belongs to is still up.
    CloseController();
    if ( std::exchange( s_bControllersStarted, false ) )
        SDL_QuitSubSystem( SDL_INIT_GAMECONTROLLER );
}

void Mireo_PC_Controller::Poll( Mireo_InputFrame& xFrame )
{
    if ( !s_bControllersStarted )
        return;

    // Done even while the window is inactive, so that plugging and unplugging are noticed; only
    // the frame is then left as it was.
    SDL_JoystickUpdate();
    AcquireController();
    if ( !s_pxController || !Mireo_Windows::IsActive() )
        return;

    const int iAxes = s_pxPad ? int( std::size( s_aePadAxes ) )
                              : std::min<int>( SDL_JoystickNumAxes( s_pxController ), std::size( s_axControllerAxes ) );
    for ( int i = 0; i < iAxes; ++i )
    {
        // SDL gives a pad's triggers as 0 to 32767, so only the raw axes need the correction for
        // their rest position.
        const int iValue = s_pxPad ? SDL_GameControllerGetAxis( s_pxPad, s_aePadAxes[i] ) : ReadRawAxis( i );
        xFrame.m_afAxes[s_axControllerAxes[i].m_eAxis] = s_axControllerAxes[i].m_fSign * ScaleAxis( iValue );
    }

    const int iButtons =
        s_pxPad ? int( std::size( s_aePadButtons ) ) : std::min( SDL_JoystickNumButtons( s_pxController ), CONTROLLER_BUTTONS );
    for ( int i = 0; i < iButtons; ++i )
        xFrame.m_abKeys[MireoKey_ControllerButton1 + i] = s_pxPad ? SDL_GameControllerGetButton( s_pxPad, s_aePadButtons[i] )
                                                                  : SDL_JoystickGetButton( s_pxController, i );
}

const char* Mireo_PC_Controller::GetName()
{
    // Null from SDL means a device without a name; the caller gets an empty text for that as for
    // no device.
    const char* const szName = s_pxController ? SDL_JoystickName( s_pxController ) : nullptr;
    return szName ? szName : "";
}
