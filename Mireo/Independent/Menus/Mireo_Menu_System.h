#pragma once

// Runs the current menu: turns keys and axes into actions, with auto-repeat, moves the selection, activates items and follows the
// pointer. No press acts on a menu that came while it was held; and where a press can lose something, none that follows an
// earlier one in haste. Whoever opens menus calls Reset, SetKeys, sets the sounds and asks for a first menu; then, once a frame,
// UpdatePointer, Update and RenderCurrentMenu. The menus belong to who made them. Main thread only.

#include "Core/Mireo_Maths.h"

#include <cstdint>
#include <span>

class Mireo_Menu;

// A key repeats when it gives just one of these, and that is neither select, back nor start.
enum Mireo_Menu_Input : uint32_t
{
    MIREO_MENU_INPUT_UP = 0x001,
    MIREO_MENU_INPUT_DOWN = 0x002,
    MIREO_MENU_INPUT_LEFT = 0x004,
    MIREO_MENU_INPUT_RIGHT = 0x008,
    MIREO_MENU_INPUT_SELECT = 0x010,
    MIREO_MENU_INPUT_BACK = 0x020,
    MIREO_MENU_INPUT_SCROLL_DOWN = 0x040,
    MIREO_MENU_INPUT_SCROLL_UP = 0x080,
    MIREO_MENU_INPUT_CLICK = 0x100,
    MIREO_MENU_INPUT_START = 0x800
};

struct Mireo_Menu_Key
{
    int m_iKey; // a Mireo_KeySlot
    uint32_t m_uActions;
};

struct Mireo_Menu_Axis
{
    int m_iAxis; // a Mireo_InputAxis
    uint32_t m_uPositiveActions;
    uint32_t m_uNegativeActions;
};

class Mireo_Menu_System
{
public:
    static constexpr float MOVE_SOUND_VOLUME = 0.8f;

    static void Reset();    // forgets all, the sounds and the pointer's switch too, but for the menu that was last asked for
    static void Shutdown(); // and that one as well

    static void SetKeys( std::span<const Mireo_Menu_Key> axKeys ); // both are copied
    static void SetAxes( std::span<const Mireo_Menu_Axis> axAxes );
    static void SetMenu( Mireo_Menu* pxMenu );          // it becomes current in the next Update
    static void ForgetMenu( const Mireo_Menu* pxMenu ); // by a menu that is being destroyed

    static void UpdatePointer( float fPixelX, float fPixelY, bool bUserMoved );
    static void Update( bool bAcceptInput ); // without input the actions are still worked out, and the items updated
    static void RenderCurrentMenu();
    static void RenderCurrentMenuOverlay();

    static void PlayMoveSound( float fVolume = MOVE_SOUND_VOLUME );
    static void PlaySelectSound();

    static Mireo_Menu* GetCurrentMenu();
    static uint32_t GetActions();               // of the last Update
    static uint32_t GetPressedActions();        // by keys, without the repeats
    static uint32_t GetHeldActions();           // by keys, in every frame
    static bool IsPointerMode();                // the pointer was used last, and not the keys
    static Mireo_Vector_2 GetPointerPosition(); // fractions of the screen

    static inline bool s_bPointerEnabled = false;
    static inline int s_iSelectSound = 0; // 0: none
    static inline int s_iMoveSound = 0;
};
