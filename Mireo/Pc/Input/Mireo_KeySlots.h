#pragma once

struct SDL_Keysym;

struct Mireo_KeySlots
{
    int m_iSlot = 0;     // 0: the key has none (media keys and the like)
    int m_iSideSlot = 0; // Shift, Control and Alt set a second slot, which tells left from right except for Shift

    bool operator==( const Mireo_KeySlots& ) const = default;
};

// The slots of Core/Mireo_Keys.h that a key sets, under the layout and the Num Lock state that its event carries.
Mireo_KeySlots Mireo_GetKeySlots( const SDL_Keysym& xKey );

// The slot of the key that stands, under the present layout, where a US keyboard has the one of this slot.
int Mireo_GetSlotInPlaceOf( int iUSSlot );
