/*
 * Translates SDL's keys into the engine's key slots. An event's key is sought on the keypad, then
 * among the characters, then among the named keys and last among the function keys, and the first
 * match wins. The way from a US slot to the present layout uses the same character step, so both
 * ways agree on the slot of a key.
 */
#include "Input/Mireo_KeySlots.h"

#include "Core/Mireo_Keys.h"

#include <SDL_keyboard.h>

#include <string_view>

namespace
{
// A keypad key whose slot may depend on Num Lock. Keys that do the same in both states have the
// same slot in both columns.
struct Mireo_KeypadKey
{
    SDL_Scancode m_eScancode;
    int m_iWithNumLock, m_iWithout;
};

// A key found by its place alone. Where the table gives one slot, the side slot stays 0.
struct Mireo_NamedKey
{
    SDL_Scancode m_eScancode;
    Mireo_KeySlots m_xSlots;
};

// clang-format off
constexpr Mireo_KeypadKey s_axKeypadKeys[] =
{   //                           with Num Lock            without
    { SDL_SCANCODE_KP_0,         MireoKey_Keypad0,        MireoKey_Insert         },
    { SDL_SCANCODE_KP_1,         MireoKey_Keypad0 + 1,    MireoKey_End            },
    { SDL_SCANCODE_KP_2,         MireoKey_Keypad0 + 2,    MireoKey_Down           },
    { SDL_SCANCODE_KP_3,         MireoKey_Keypad0 + 3,    MireoKey_PageDown       },
    { SDL_SCANCODE_KP_4,         MireoKey_Keypad0 + 4,    MireoKey_Left           },
    { SDL_SCANCODE_KP_5,         MireoKey_Keypad0 + 5,    MireoKey_Clear          },
    { SDL_SCANCODE_KP_6,         MireoKey_Keypad0 + 6,    MireoKey_Right          },
    { SDL_SCANCODE_KP_7,         MireoKey_Keypad0 + 7,    MireoKey_Home           },
    { SDL_SCANCODE_KP_8,         MireoKey_Keypad0 + 8,    MireoKey_Up             },
    { SDL_SCANCODE_KP_9,         MireoKey_Keypad9,        MireoKey_PageUp         },
    { SDL_SCANCODE_KP_PERIOD,    MireoKey_KeypadPoint,    MireoKey_Delete         },
    { SDL_SCANCODE_KP_MULTIPLY,  MireoKey_KeypadMultiply, MireoKey_KeypadMultiply },
    { SDL_SCANCODE_KP_PLUS,      MireoKey_KeypadPlus,     MireoKey_KeypadPlus     },
    { SDL_SCANCODE_KP_MINUS,     MireoKey_KeypadMinus,    MireoKey_KeypadMinus    },
    { SDL_SCANCODE_KP_DIVIDE,    MireoKey_KeypadDivide,   MireoKey_KeypadDivide   },
    { SDL_SCANCODE_KP_ENTER,     MireoKey_Enter,          MireoKey_Enter          },
};

// Searched only for keys that got no character slot. Delete has a character code too, and gets
// here because GetCharacterSlot leaves it out.
constexpr Mireo_NamedKey s_axNamedKeys[] =
{
    { SDL_SCANCODE_LSHIFT,       { MireoKey_Shift,   MireoKey_LeftShift    } },
    { SDL_SCANCODE_RSHIFT,       { MireoKey_Shift,   MireoKey_LeftShift    } }, // whatever is bound to Shift works on both sides
    { SDL_SCANCODE_LCTRL,        { MireoKey_Control, MireoKey_LeftControl  } },
    { SDL_SCANCODE_RCTRL,        { MireoKey_Control, MireoKey_RightControl } },
    { SDL_SCANCODE_LALT,         { MireoKey_Alt,     MireoKey_LeftAlt      } },
    { SDL_SCANCODE_RALT,         { MireoKey_Alt,     MireoKey_RightAlt     } },
    { SDL_SCANCODE_PAUSE,        { MireoKey_Pause       } },
    { SDL_SCANCODE_CAPSLOCK,     { MireoKey_CapsLock    } },
    { SDL_SCANCODE_PAGEUP,       { MireoKey_PageUp      } },
    { SDL_SCANCODE_PAGEDOWN,     { MireoKey_PageDown    } },
    { SDL_SCANCODE_END,          { MireoKey_End         } },
    { SDL_SCANCODE_HOME,         { MireoKey_Home        } },
    { SDL_SCANCODE_LEFT,         { MireoKey_Left        } },
    { SDL_SCANCODE_UP,           { MireoKey_Up          } },
    { SDL_SCANCODE_RIGHT,        { MireoKey_Right       } },
    { SDL_SCANCODE_DOWN,         { MireoKey_Down        } },
    { SDL_SCANCODE_PRINTSCREEN,  { MireoKey_Print       } },
    { SDL_SCANCODE_INSERT,       { MireoKey_Insert      } },
    { SDL_SCANCODE_DELETE,       { MireoKey_Delete      } },
    { SDL_SCANCODE_LGUI,         { MireoKey_LeftSystem  } },
    { SDL_SCANCODE_RGUI,         { MireoKey_RightSystem } },
    { SDL_SCANCODE_APPLICATION,  { MireoKey_Menu        } },
    { SDL_SCANCODE_NUMLOCKCLEAR, { MireoKey_NumLock     } },
    { SDL_SCANCODE_SCROLLLOCK,   { MireoKey_ScrollLock  } },
};
// clang-format on

// What a US keyboard has on the keys from SDL_SCANCODE_A to SDL_SCANCODE_SLASH.
constexpr std::string_view US_KEY_CHARACTERS = "abcdefghijklmnopqrstuvwxyz1234567890\r\x1b\b\t -=[]\\#;'`,./";
// The string is indexed by scancode, from A = 4 to slash = 56, which makes 53 characters. One too
// few or too many would shift the keys after it.
static_assert( US_KEY_CHARACTERS.size() == SDL_SCANCODE_SLASH - SDL_SCANCODE_A + 1 );

// A character within the range is its own slot. On a German layout the key in the place of the US
// Y carries 'z' and gives 'z'. Without such a character the place decides: the key at
// SDL_SCANCODE_A has index 0 and gives 'a'.
int GetCharacterSlot( const SDL_Keysym& xKey )
{
    if ( xKey.sym > 0 && xKey.sym <= MireoKey_LastCharacter && xKey.sym != SDLK_DELETE )
        return xKey.sym;

    // Other alphabets and dead keys go by their place, so that the default keys work under every layout.
    if ( xKey.scancode >= SDL_SCANCODE_A && xKey.scancode <= SDL_SCANCODE_SLASH )
        return US_KEY_CHARACTERS[xKey.scancode - SDL_SCANCODE_A];
    return MireoKey_None;
}

// Two ranges, because SDL's scancodes for F13 to F24 don't follow on from F12. F5 lies 4 after F1
// and gives MireoKey_F1 + 4.
int GetFunctionKeySlot( SDL_Scancode eScancode )
{
    if ( eScancode >= SDL_SCANCODE_F1 && eScancode <= SDL_SCANCODE_F12 )
        return MireoKey_F1 + ( eScancode - SDL_SCANCODE_F1 );
    if ( eScancode >= SDL_SCANCODE_F13 && eScancode <= SDL_SCANCODE_F24 )
        return MireoKey_F13 + ( eScancode - SDL_SCANCODE_F13 );
    return MireoKey_None;
}
}

// Goes from the US character to its place, and from there to what the present layout has on it.
// For 'y' the index is 24, the scancode SDL_SCANCODE_Y, and a German layout answers 'z'. Slots
// outside the character range, and characters that the US table lacks, such as capitals, come back
// unchanged.
int Mireo_GetSlotInPlaceOf( int iUSSlot )
{
    const size_t uKey = iUSSlot > MireoKey_Space && iUSSlot < MireoKey_LastCharacter ? US_KEY_CHARACTERS.find( char( iUSSlot ) )
                                                                                     : US_KEY_CHARACTERS.npos;
    if ( uKey == US_KEY_CHARACTERS.npos )
        return iUSSlot;
    const auto eScancode = static_cast<SDL_Scancode>( SDL_SCANCODE_A + uKey );
    return GetCharacterSlot( { eScancode, SDL_GetKeyFromScancode( eScancode ), 0, 0 } );
}

Mireo_KeySlots Mireo_GetKeySlots( const SDL_Keysym& xKey )
{
    for ( const Mireo_KeypadKey& xKeypad : s_axKeypadKeys )
    {
        // The Num Lock state comes from the event, not from the keyboard as it is now. Keypad 7
        // gives MireoKey_Keypad0 + 7 with it and MireoKey_Home without.
        if ( xKeypad.m_eScancode == xKey.scancode )
            return { xKey.mod & KMOD_NUM ? xKeypad.m_iWithNumLock : xKeypad.m_iWithout };
    }
    // Slot 0 means none, so the search goes on.
    if ( const int iSlot = GetCharacterSlot( xKey ) )
        return { iSlot };
    for ( const Mireo_NamedKey& xNamed : s_axNamedKeys )
    {
        if ( xNamed.m_eScancode == xKey.scancode )
            return xNamed.m_xSlots;
    }
    // The last resort: a key unknown here too gets MireoKey_None.
    return { GetFunctionKeySlot( xKey.scancode ) };
}
