#pragma once

// A page's buttons as a table at the top of its file, which Tovak_Menu::AddButtons reads:
//
//     static constexpr Tovak_Menu_Button s_axButtons[] =
//     {   //  place           which                  caption               operation                                  callbacks
//         { PLACE_ROW,      1,                     1,                    { TOVAK_MENU_OP_GOTO, TOVAK_MENU_AUDIO }, 0 },
//         { PLACE_POSITION, BUTTON_POSITION_RIGHT, 2,                    Tovak_Menu_Operation::Data( 0 ),          AS_FORWARD },
//         { PLACE_STANDARD, STANDARD_BUTTON_BACK,  CAPTION_OF_ITS_TYPE,  { TOVAK_MENU_OP_BACK },                   AS_BACK },
//     };

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Operation.h"

// Each has its own caption, corner and operation.
enum Tovak_Menu_StandardButton : int
{
    STANDARD_BUTTON_QUIT,
    STANDARD_BUTTON_CANCEL,
    STANDARD_BUTTON_BACK,
    STANDARD_BUTTON_ACCEPT,
    STANDARD_BUTTON_NEXT,
    STANDARD_BUTTON_START,
    STANDARD_BUTTON_JOIN,
    STANDARD_BUTTON_OK,
    STANDARD_BUTTON_YES,
    STANDARD_BUTTON_NO,
    STANDARD_BUTTON_COUNT
};

// Places in the bottom line.
enum Tovak_Menu_ButtonPosition : int
{
    BUTTON_POSITION_LEFT,
    BUTTON_POSITION_RIGHT,
    BUTTON_POSITION_CENTRE,
    BUTTON_POSITION_CENTRE_LEFT,
    BUTTON_POSITION_CENTRE_RIGHT,
    BUTTON_POSITION_COUNT
};

enum Tovak_Menu_Place
{
    PLACE_ROW,      // of the centred column, from 1
    PLACE_STANDARD, // the corner of a Tovak_Menu_StandardButton
    PLACE_POSITION  // a Tovak_Menu_ButtonPosition
};

// The operations that keys and the page's own code can run without a button being pressed.
enum Tovak_Menu_Callback : int
{
    TOVAK_MENU_CALLBACK_BACK,
    TOVAK_MENU_CALLBACK_FORWARD,
    TOVAK_MENU_CALLBACK_ACTION_1,
    TOVAK_MENU_CALLBACK_ACTION_2,
    TOVAK_MENU_CALLBACK_ACTION_3,
    TOVAK_MENU_CALLBACK_COUNT
};

inline constexpr unsigned int AS_BACK = 1 << TOVAK_MENU_CALLBACK_BACK;
inline constexpr unsigned int AS_FORWARD = 1 << TOVAK_MENU_CALLBACK_FORWARD;
inline constexpr unsigned int AS_ACTION_1 = 1 << TOVAK_MENU_CALLBACK_ACTION_1;
inline constexpr unsigned int AS_ACTION_2 = 1 << TOVAK_MENU_CALLBACK_ACTION_2;
inline constexpr unsigned int AS_ACTION_3 = 1 << TOVAK_MENU_CALLBACK_ACTION_3;

// A plain number is one of the page's own texts; a standard button's name is that button's caption.
struct Tovak_Menu_Caption
{
    enum Source
    {
        PAGE,
        STANDARD,
        LOCALISED,
        ITS_TYPE // of a button at PLACE_STANDARD
    };

    constexpr Tovak_Menu_Caption( int iText, Source eSource = PAGE ) : m_eSource( eSource ), m_iText( iText ) {}
    constexpr Tovak_Menu_Caption( Tovak_Menu_StandardButton eType ) : m_eSource( STANDARD ), m_iText( eType ) {}
    static constexpr Tovak_Menu_Caption Localised( int iTextID ) { return { iTextID, LOCALISED }; }

    Source m_eSource;
    int m_iText;
};

inline constexpr Tovak_Menu_Caption CAPTION_OF_ITS_TYPE{ 0, Tovak_Menu_Caption::ITS_TYPE };

struct Tovak_Menu_Button
{
    Tovak_Menu_Place m_ePlace;
    int m_iPlace;
    Tovak_Menu_Caption m_xCaption;
    Tovak_Menu_Operation m_xOperation;
    unsigned int m_uCallbacks = 0; // the standard callbacks that run its operation too: AS_BACK ...

    // Where the target is only a step on the way: the page that the road is for. The button is a dead end without it.
    Tovak_Menu_Id m_eGoal = TOVAK_MENU_NONE;
};

inline constexpr Tovak_Menu_Button TOVAK_MENU_BACK_BUTTON = { PLACE_STANDARD, STANDARD_BUTTON_BACK, CAPTION_OF_ITS_TYPE,
                                                              TOVAK_MENU_OP_BACK, AS_BACK };
