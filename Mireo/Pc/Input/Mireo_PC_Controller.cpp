#include "Input/Mireo_PC_Controller.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Windows.h"

#include <SDL.h>

#include <cmath>

namespace
{
constexpr float CONTROLLER_AXIS_STEPS = 1000.0f; // from the centre to either end
constexpr float CONTROLLER_DEAD_STEPS = 200.0f;
constexpr int CONTROLLER_END_VALUE = 32000; // an axis that rests beyond this is a trigger or a throttle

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

bool s_bControllersStarted = false;
SDL_Joystick* s_pxController = nullptr;

void CloseController()
{
    if ( s_pxController )
        SDL_JoystickClose( std::exchange( s_pxController, nullptr ) );
}

void AcquireController()
{
    if ( s_pxController && !SDL_JoystickGetAttached( s_pxController ) )
        CloseController();
    if ( !s_pxController && SDL_NumJoysticks() > 0 )
        s_pxController = SDL_JoystickOpen( 0 );
}

float ReadControllerAxis( int iDeviceAxis )
{
    int iValue = SDL_JoystickGetAxis( s_pxController, iDeviceAxis );

    // Counted from where it rests, or an untouched trigger would be "any axis" for ever.
    Sint16 sRest = 0;
    if ( SDL_JoystickGetAxisInitialState( s_pxController, iDeviceAxis, &sRest ) && std::abs( sRest ) > CONTROLLER_END_VALUE )
        iValue = ( iValue - sRest ) / 2;

    const float fSteps = std::round( float( iValue ) * CONTROLLER_AXIS_STEPS / SDL_JOYSTICK_AXIS_MAX );
    return std::abs( fSteps ) < CONTROLLER_DEAD_STEPS ? 0.0f : fSteps / CONTROLLER_AXIS_STEPS;
}
}

void Mireo_PC_Controller::Initialise()
{
    if ( s_bControllersStarted )
        return;

    SDL_SetHint( SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1" ); // our own window says when it is active
    s_bControllersStarted = SDL_InitSubSystem( SDL_INIT_JOYSTICK ) == 0;
    if ( !s_bControllersStarted )
        return;
    SDL_JoystickEventState( SDL_IGNORE );
    AcquireController();
}

void Mireo_PC_Controller::Shutdown()
{
    CloseController();
    if ( std::exchange( s_bControllersStarted, false ) )
        SDL_QuitSubSystem( SDL_INIT_JOYSTICK );
}

void Mireo_PC_Controller::Poll( Mireo_InputFrame& xFrame )
{
    if ( !s_bControllersStarted )
        return;

    SDL_JoystickUpdate();
    AcquireController();
    if ( !s_pxController || !Mireo_Windows::IsActive() )
        return;

    const int iAxes = std::min<int>( SDL_JoystickNumAxes( s_pxController ), std::size( s_axControllerAxes ) );
    for ( int i = 0; i < iAxes; ++i )
        xFrame.m_afAxes[s_axControllerAxes[i].m_eAxis] = s_axControllerAxes[i].m_fSign * ReadControllerAxis( i );

    constexpr int MAX_BUTTONS = MireoKey_ControllerButton16 - MireoKey_ControllerButton1 + 1;
    const int iButtons = std::min( SDL_JoystickNumButtons( s_pxController ), MAX_BUTTONS );
    for ( int i = 0; i < iButtons; ++i )
        xFrame.m_abKeys[MireoKey_ControllerButton1 + i] = SDL_JoystickGetButton( s_pxController, i );
}

const char* Mireo_PC_Controller::GetName()
{
    const char* const szName = s_pxController ? SDL_JoystickName( s_pxController ) : nullptr;
    return szName ? szName : "";
}
