/*
 * Supplies the menu pages with their texts, with the widths that those texts need, and with the
 * one set of game options that the menus work on. Texts are found in two steps: a page, mission or
 * button type is turned into a text id by a table or the catalogue, and the localised text system
 * turns that id into a string. Widths are fractions of the screen's width, so a page can lay
 * itself out from them directly. Initialise gives the shared options their starting choices, and
 * does so only at startup and in the front end.
 */
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Tovak_Core.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Catalogue.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu_Screen.h"

#include <algorithm>

namespace
{
constexpr int MENU_FIRST_MISSION = 8;
constexpr int MENU_FIRST_DIFFICULTY = 3;

constexpr int s_aiStandardButtonTexts[] = { 92, 88, 90, 89, 91, 93, 152, 94, 792, 793 };
static_assert( std::size( s_aiStandardButtonTexts ) == STANDARD_BUTTON_COUNT, "one text id per type, in enum order" );

// By mission. The first of an operation has the operation's title, and a map of network games the name of its place.
constexpr int s_aiMissionNames[] = {
    911, 912, 944, 953, 947, 948, 917, 918, 948, 920, 921, 922, 923, 945, 949, 925, 926, 950, // to 17
    928, 929, 930, 931, 932, 951, 934, 935, 936, 937, 919, 919, 919, 952, 939, 919, 940, 953, // to 35
    954, 911, 919, 913, 915, 916, 919, 917, 918, 919, 920, 921, 922, 923, 914, 924, 925, 926, // to 53
    927, 928, 929, 930, 931, 932, 933, 934, 935, 936, 937, 919, 919, 919, 938, 939, 919, 940, // to 71
};
static_assert( std::size( s_aiMissionNames ) == TOVAK_NUMBER_OF_MISSIONS );

// On a screen of 4:3, where a text takes the largest share: the screen may get that shape while the page is there.
float GetMenuTextWidth( const Mireo_UnicodeChar* wszText, float fSize )
{
    constexpr float WIDTH = 1024.0f, TEXT_SCALE = 0.5f; // one such screen's
    // Has to come before the measuring, which uses the selected font. That font stays selected
    // afterwards.
    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    // A string that measures 256 at half of fSize gives 256 / 1024 = 0.25, a quarter of the
    // screen.
    return Mireo_Font_System::GetWidthOfString( wszText, fSize * TEXT_SCALE ) / WIDTH;
}
}

void Tovak_Menu_Text_System::Initialise()
{
    // The menus over a paused game and between missions go on with the choices that the game was started with.
    if ( Tovak_Core::GetState() != TOVAK_CORE_STATE_STARTUP && Tovak_Core::GetState() != TOVAK_CORE_STATE_FRONT_END )
        return;

    GetGameOptions().m_bJoinRequested = false;

    Tovak_Game_Mode_Data& xGame = GetGameOptions().m_xServerOptions;
    xGame.m_iMission = MENU_FIRST_MISSION;
    xGame.m_bReserved = false;
    xGame.m_eGameModeType = TOVAK_GAME_MODE_SINGLE_PLAYER;

    // Only the local set of mode options is given values here; the sets for other multiplayer
    // types keep what they hold.
    Tovak_Mode_Options& xLocalModes = xGame.m_axModes[TOVAK_MULTIPLAYER_TYPE_LOCAL];
    xLocalModes.m_iDifficulty = MENU_FIRST_DIFFICULTY;
    xLocalModes.m_xRules.Initialise( TOVAK_SIDES_TEAM_MATES );
}

// One object, built on the first call and shared by all callers. A change made through the
// reference is seen everywhere, so code that needs the old values must copy them first.
Tovak_Game_Options& Tovak_Menu_Text_System::GetGameOptions()
{
    static Tovak_Game_Options s_xOptions;
    return s_xOptions;
}

const Mireo_UnicodeChar* Tovak_Menu_Text_System::GetMenuText( Tovak_Menu_Id eMenu, int iText )
{
    const Tovak_Menu_Info* pxInfo = Tovak_Menu_Catalogue::Find( eMenu );
    if ( !MIREO_VERIFY( pxInfo && pxInfo->m_iTexts != Tovak_Menu_Info::NO_TEXTS, "Menu Enum not found in Enum Table" ) )
        return nullptr;
    // Each page has a block of texts, and iText counts from its start: a block at 400 with iText 3
    // gives text 403. The offset is not checked here, so the caller has to stay within the page's
    // block.
    return Mireo_LocalisedText::GetText( pxInfo->m_iTexts + iText );
}

const Mireo_UnicodeChar* Tovak_Menu_Text_System::GetMissionName( int eMission )
{
    if ( !MIREO_VERIFY( Tovak_Mission_System::IsMission( eMission ), "Mission Enum not found in Enum Table" ) )
        return nullptr;
    // The mission number is the index into the table, so the order of its entries must follow the
    // mission enum. Mission 8 gives text 948, looked up on the page that the mission system names.
    return Mireo_LocalisedText::GetPageText( Tovak_Mission_System::FindTextPage(), s_aiMissionNames[eMission] );
}

const Mireo_UnicodeChar* Tovak_Menu_Text_System::GetStandardButtonText( Tovak_Menu_StandardButton eType )
{
    const bool bKnown = MIREO_VERIFY( eType >= 0 && eType < STANDARD_BUTTON_COUNT, "Unknown standard type" );
    // An unknown type falls back to text 0 instead of reading outside the table; type 2 gives text
    // 90.
    return Mireo_LocalisedText::GetText( bKnown ? s_aiStandardButtonTexts[eType] : 0 );
}

float Tovak_Menu_Text_System::GetWidestText( std::span<const int> aiTextIDs, float fSize )
{
    // An empty list gives a width of 0. The same holds in GetWidestString, which takes finished
    // strings in place of ids.
    float fWidest = 0.0f;
    for ( const int iTextID : aiTextIDs )
        fWidest = std::max( fWidest, GetMenuTextWidth( Mireo_LocalisedText::GetText( iTextID ), fSize ) );
    return fWidest;
}

float Tovak_Menu_Text_System::GetWidestString( std::span<const Mireo_UnicodeChar* const> awszTexts, float fSize )
{
    float fWidest = 0.0f;
    for ( const Mireo_UnicodeChar* wszText : awszTexts )
        fWidest = std::max( fWidest, GetMenuTextWidth( wszText, fSize ) );
    return fWidest;
}

bool Tovak_Menu_Text_System::NameCharacterFilter( Mireo_UnicodeChar wcCharacter, bool bAllowSpecials )
{
    constexpr std::u16string_view SPECIALS = u"#+:@";
    // The range starts at the double quote, so the space and the exclamation mark are refused
    // along with control characters, and everything above the tilde, accented letters included.
    // The backslash is refused even when specials are allowed.
    if ( wcCharacter < u'"' || wcCharacter > u'~' || wcCharacter == u'\\' )
        return false;
    // Without specials, '@' is refused while 'A' passes; with them, both pass.
    return bAllowSpecials || SPECIALS.find( wcCharacter ) == SPECIALS.npos;
}

Tovak_ClientEntity_PhysicalObject* Tovak_Menu_Text_System::LookupClientEntity( uint32_t uGuid )
{
    return Tovak_ClientEntity_PhysicalObject::FindByGuid( uGuid );
}
