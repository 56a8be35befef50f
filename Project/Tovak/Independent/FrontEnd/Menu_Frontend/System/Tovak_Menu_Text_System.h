#pragma once

// Finds the texts of pages, missions and standard buttons, and keeps the choices that outlast the menus. A text that can't be
// found is reported and given as null, which items show as nothing.

#include "Core/Mireo_Types.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Button.h"

#include <span>

class Tovak_ClientEntity_PhysicalObject;
struct Tovak_Game_Options;

class Tovak_Menu_Text_System
{
public:
    static void Initialise(); // puts the choices back to those of a new single-player game; only while no game is under way

    // What the menus start from, and what leaving them with TOVAK_MENU_OP_ACCEPT_ALL commits.
    static Tovak_Game_Options& GetGameOptions();

    static const Mireo_UnicodeChar* GetMenuText( Tovak_Menu_Id eMenu, int iText ); // text 0 is the title
    static const Mireo_UnicodeChar* GetMissionName( int eMission );                // as the menus call it
    static const Mireo_UnicodeChar* GetStandardButtonText( Tovak_Menu_StandardButton eType );

    // In the menu font, as a fraction of the screen. The size is a multiple of the text scale.
    static float GetWidestText( std::span<const int> aiTextIDs, float fSize );
    static float GetWidestString( std::span<const Mireo_UnicodeChar* const> awszTexts, float fSize );

    static bool NameCharacterFilter( Mireo_UnicodeChar wcCharacter, bool bAllowSpecials );

    static Tovak_ClientEntity_PhysicalObject* LookupClientEntity( uint32_t uGuid ); // null when there is none
};
