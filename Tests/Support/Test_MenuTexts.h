#pragma once

// The page that is shown, as a player reads it. Characters beyond ASCII become '?'.

#include "Core/Mireo_Maths.h"

#include <optional>
#include <string>
#include <vector>

class Mireo_Menu_Item;

std::string Test_Narrow( const char16_t* wszText );

// "menu 58 layer 1", then a line per text: "> " before the selected one, "- " before a disabled one, else two spaces.
// A list is one line: "Ann | [Bob] | Carl", with the selected row in brackets.
std::vector<std::string> Test_ReadMenu();

Mireo_Vector_2 Test_GetMiddle( const Mireo_Menu_Item& xItem );

// The middle of the item or the list's row that shows exactly this text and can be selected, in fractions of the screen.
std::optional<Mireo_Vector_2> Test_FindMenuText( const std::string& xText );
