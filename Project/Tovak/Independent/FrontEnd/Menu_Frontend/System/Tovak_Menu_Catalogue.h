#pragma once

// What is fixed about each menu id, in one table. Opening a set of menus creates the pages of its rows and then builds them.
// A new page needs nothing but its class in its row. Until it has one, the buttons that lead there are dead ends
// (Tovak_Menu_Item_Button.h), and any other operation that leads there reports and stays.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Id.h"

#include <memory>
#include <span>

class Tovak_Menu;

// The pages that exist together; a bit each.
enum Tovak_Menu_Set : unsigned int
{
    TOVAK_MENU_SET_NONE = 0,
    TOVAK_MENU_SET_FRONT_END = 1 << 0,
    TOVAK_MENU_SET_IN_GAME = 1 << 1,  // over a paused game
    TOVAK_MENU_SET_INTERMAP = 1 << 2, // over a mission that has just ended
    TOVAK_MENU_SET_POST_MISSION = 1 << 3,
    TOVAK_MENU_SET_REENTRY = 1 << 4 // after a network game
};

// What Escape does on a page.
enum Tovak_Menu_BackKey
{
    TOVAK_MENU_BACK_KEY_NOTHING,
    TOVAK_MENU_BACK_KEY_FORWARD, // runs the forward callback: the page keeps its changes
    TOVAK_MENU_BACK_KEY_BACK     // runs the back callback
};

struct Tovak_Menu_Info
{
    static constexpr int NO_TEXTS = -1;

    Tovak_Menu_Id m_eId;
    std::unique_ptr<Tovak_Menu> ( *m_pfnCreate )(); // null: the id has no page
    int m_iTexts;                                   // localised text id of the page's text 0, its title
    Tovak_Menu_BackKey m_eBackKey;
    unsigned int m_uSets;
    Tovak_Menu_Id m_eBack, m_eNext; // what a new page starts with; other pages may redirect it
    const char* m_szPicture;        // behind the page, without extension; null: the common one
};

class Tovak_Menu_Catalogue
{
public:
    static const Tovak_Menu_Info* Find( int iMenuId ); // null for a number that is no id
    static std::span<const Tovak_Menu_Info> GetAll();  // in the order of the ids
};
