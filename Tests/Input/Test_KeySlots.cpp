#include "Input/Mireo_KeySlots.h"

#include <SDL_keyboard.h>

// Profiles store these numbers, so they stand here as numbers.
TEST( KeySlots, EveryKindOfKeyHasItsNumber )
{
    // clang-format off
    const struct { SDL_Scancode m_eScancode; SDL_Keycode m_iSymbol; Uint16 m_usModifiers; Mireo_KeySlots m_xSlots; } axCases[] =
    {
        { SDL_SCANCODE_A,          'a',              KMOD_SHIFT, { 97 } },
        { SDL_SCANCODE_Q,          'a',              0,          { 97 } },  // French: the letter counts, not the place
        { SDL_SCANCODE_SEMICOLON,  0xF6,             0,          { 246 } }, // German
        { SDL_SCANCODE_W,          0x446,            0,          { 'w' } }, // Russian: the place counts
        { SDL_SCANCODE_SLASH,      0x430,            0,          { '/' } },
        { SDL_SCANCODE_CAPSLOCK,   SDLK_ESCAPE,      0,          { 27 } },  // swapped by the user
        { SDL_SCANCODE_DELETE,     SDLK_DELETE,      0,          { 302 } },
        { SDL_SCANCODE_KP_5,       SDLK_KP_5,        KMOD_NUM,   { 357 } },
        { SDL_SCANCODE_KP_0,       SDLK_KP_0,        KMOD_NUM,   { 352 } },
        { SDL_SCANCODE_KP_8,       SDLK_KP_8,        0,          { 294 } },
        { SDL_SCANCODE_KP_MINUS,   SDLK_KP_MINUS,    0,          { 365 } },
        { SDL_SCANCODE_KP_ENTER,   SDLK_KP_ENTER,    0,          { 13 } },
        { SDL_SCANCODE_LCTRL,      SDLK_LCTRL,       0,          { 273, 420 } },
        { SDL_SCANCODE_RCTRL,      SDLK_RCTRL,       0,          { 273, 421 } },
        { SDL_SCANCODE_RSHIFT,     SDLK_RSHIFT,      0,          { 272, 416 } },
        { SDL_SCANCODE_RALT,       SDLK_RALT,        0,          { 274, 419 } },
        { SDL_SCANCODE_F9,         SDLK_F9,          0,          { 376 } },
        { SDL_SCANCODE_F24,        SDLK_F24,         0,          { 391 } },
        { SDL_SCANCODE_VOLUMEUP,   SDLK_VOLUMEUP,    0,          {} },
    };
    // clang-format on
    for ( const auto& xCase : axCases )
    {
        const Mireo_KeySlots xSlots = Mireo_GetKeySlots( { xCase.m_eScancode, xCase.m_iSymbol, xCase.m_usModifiers, 0 } );
        EXPECT_EQ( xSlots, xCase.m_xSlots ) << SDL_GetScancodeName( xCase.m_eScancode ) << " gives " << xSlots.m_iSlot;
    }
}
