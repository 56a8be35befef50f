#pragma once

// What a button, a gadget or a key does to the flow of the menus, in one word: target << 24 | code << 16 | data.
// Tovak_Menu_System::DoOperation runs it. A page that is left "forwards" keeps its changes in the layer's options, one that is
// left "backwards" loses them.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Id.h"

#include <cstdint>

enum Tovak_Menu_Op : uint8_t
{
    TOVAK_MENU_OP_GOTO,            // forwards to the target
    TOVAK_MENU_OP_BACK,            // backwards to the page's back menu
    TOVAK_MENU_OP_NEXT,            // forwards to the page's next menu
    TOVAK_MENU_OP_DATA,            // the page's HandleDataElement
    TOVAK_MENU_OP_LEAVE_ALL,       // ends the menus: quits the front end, resumes a paused game
    TOVAK_MENU_OP_ACCEPT_ALL,      // ends the menus and commits every layer into the game's options: starts the game
    TOVAK_MENU_OP_GOTO_BACK,       // backwards to the target
    TOVAK_MENU_OP_CONDITIONAL,     // see Tovak_Menu_Operation::Conditional
    TOVAK_MENU_OP_DATA_GOTO,       // DATA, then GOTO
    TOVAK_MENU_OP_GAME_SETUP,      // forwards to the host settings of a network game, else to the difficulty
    TOVAK_MENU_OP_CANCEL_LAYER,    // closes the top layer and forgets its changes; asks first when there are any
    TOVAK_MENU_OP_ACCEPT_LAYER,    // closes the top layer and hands its options down
    TOVAK_MENU_OP_PUSH_LAYER,      // opens the target on a new layer; data: a Tovak_Menu_OnReturn
    TOVAK_MENU_OP_DATA_PUSH_LAYER, // DATA with the low byte, then PUSH_LAYER; data: element | Tovak_Menu_OnReturn
    TOVAK_MENU_OP_OPEN_DIALOG,
    TOVAK_MENU_OP_DIALOG_RETURN, // data: a Tovak_Menu_Answer
    TOVAK_MENU_OP_START_INTERRUPT,
    TOVAK_MENU_OP_END_INTERRUPT, // data: a Tovak_Menu_InterruptEnd
    TOVAK_MENU_OP_CLOSE_BACKGROUND_DIALOG,
    TOVAK_MENU_OP_SWITCH_BACKGROUND_DIALOG,
    TOVAK_MENU_OP_COUNT
};

// What the page below does when the layer that it opens is closed. The high byte of the data.
enum Tovak_Menu_OnReturn : int
{
    TOVAK_MENU_RETURN_STAY = 0x000,
    TOVAK_MENU_RETURN_BACK_IF_CANCELLED = 0x100,  // runs its back callback
    TOVAK_MENU_RETURN_FORWARD_IF_ACCEPTED = 0x200 // runs its forward callback
};

enum Tovak_Menu_Answer : int
{
    TOVAK_MENU_ANSWER_DECLINED,
    TOVAK_MENU_ANSWER_ACCEPTED,
    TOVAK_MENU_ANSWER_THIRD
};

enum Tovak_Menu_InterruptEnd : int
{
    TOVAK_MENU_INTERRUPT_ABANDON,
    TOVAK_MENU_INTERRUPT_RESOLVE_IF_POSSIBLE,
    TOVAK_MENU_INTERRUPT_RESOLVE
};

// Questions about the current layer's options.
enum Tovak_Menu_Condition : int
{
    TOVAK_MENU_CONDITION_NEVER,
    TOVAK_MENU_CONDITION_NETWORK_GAME,
    TOVAK_MENU_CONDITION_DEATHMATCH,
    TOVAK_MENU_CONDITION_ONLINE_PROFILE, // in single player
    TOVAK_MENU_CONDITION_ONLINE_SCORE,   // and a mission with an online score table was completed
    TOVAK_MENU_CONDITION_INTERNET_GAME   // to be asked of network games only
};

struct Tovak_Menu_Operation
{
    constexpr explicit Tovak_Menu_Operation( uint32_t uWord ) : m_uWord( uWord ) {}
    constexpr Tovak_Menu_Operation( Tovak_Menu_Op eCode, int iTarget = TOVAK_MENU_NONE, int iData = 0 )
        : m_uWord( uint32_t( iTarget ) << 24 | uint32_t( eCode ) << 16 | ( uint32_t( iData ) & 0xFFFF ) )
    {
    }

    static constexpr Tovak_Menu_Operation Data( int iElement ) { return { TOVAK_MENU_OP_DATA, TOVAK_MENU_NONE, iElement }; }

    // Forwards to one of two pages. TOVAK_MENU_NONE stays; with none on both sides it is GAME_SETUP.
    static constexpr Tovak_Menu_Operation Conditional( Tovak_Menu_Condition eCondition, Tovak_Menu_Id eThen, Tovak_Menu_Id eElse )
    {
        return { TOVAK_MENU_OP_CONDITIONAL, eCondition, eElse << 8 | eThen };
    }

    constexpr Tovak_Menu_Id GetTarget() const { return Tovak_Menu_Id( m_uWord >> 24 ); }
    constexpr Tovak_Menu_Op GetCode() const { return Tovak_Menu_Op( m_uWord >> 16 & 0xFF ); }
    constexpr int GetData() const { return int( m_uWord & 0xFFFF ); }
    constexpr int GetDataLowByte() const { return GetData() & 0xFF; }
    constexpr int GetDataHighByte() const { return GetData() >> 8; }

    bool operator==( const Tovak_Menu_Operation& ) const = default;

    uint32_t m_uWord;
};
