/*
 * Shows and changes the keys of the actions in s_axControlRows, spread over several pages. OnEnter
 * copies the profile's keys to m_xEdited, the gadgets, SwapKey and the defaults button change that
 * copy, and only OnAccept writes it back. Each binding has the same index in m_apxBindings as its
 * action in the table, which SetPage and SwapKey rely on. Two more rows on the last page show the
 * keys for throwing and can't be changed.
 */
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_Controls.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Tovak_Platform_Core.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_ProfileData.h"
#include "Menus/Mireo_Menu_Item_Text.h"

namespace
{
constexpr int CONTROLS_ELEMENT_DEFAULTS = 129;
constexpr int CONTROLS_TEXT_PAGE = 1244, CONTROLS_TEXT_DEFAULTS = 1544;
constexpr int CONTROLS_PC_TEXT_THROW = 2, CONTROLS_PC_TEXT_POWER_THROW = 3;
// The table has 34 actions, so the last page holds two of them, in rows 3 and 4, and the throw
// rows take 5 and 6. With more actions in the table, CONTROLS_THROW_ROW must move down or the rows
// will overlap.
constexpr int CONTROLS_FIRST_ROW = 3, CONTROLS_THROW_ROW = 5, CONTROLS_ROWS_PER_PAGE = 8;
constexpr float CONTROLS_MARGIN = 0.115f;
constexpr float CONTROLS_PAGE_NUMBER_WIDTH = 0.02f;

// clang-format off
constexpr struct
{
    Tovak_Action m_eAction;
    int m_iTextID;
} s_axControlRows[] =
{
    { TOVAK_ACTION_FORWARD,                  1245 },
    { TOVAK_ACTION_BACK,                     1246 },
    { TOVAK_ACTION_STEP_LEFT,                1247 },
    { TOVAK_ACTION_STEP_RIGHT,               1248 },
    { TOVAK_ACTION_WALK,                     1249 },
    { TOVAK_ACTION_FASTER,                   1250 },
    { TOVAK_ACTION_SLOWER,                   1251 },
    { TOVAK_ACTION_TAKE_ITEM,                1252 },

    { TOVAK_ACTION_MAP_OR_SCORES,            1255 },
    { TOVAK_ACTION_CHAT,                     1256 },
    { TOVAK_ACTION_TEAM_CHAT,                1257 },
    { TOVAK_ACTION_THIRD_CHAT,               1258 },
    { TOVAK_ACTION_USE,                      1259 },
    { TOVAK_ACTION_INVENTORY,                1260 },
    { TOVAK_ACTION_POSTURE,                  1221 },
    { TOVAK_ACTION_USE_ITEM,                 1222 },

    { TOVAK_ACTION_INVENTORY_NEXT,           1261 },
    { TOVAK_ACTION_INVENTORY_PREVIOUS,       1262 },
    { TOVAK_ACTION_AIM_HELP,                 1227 },
    { TOVAK_ACTION_SCOPE,                    1226 },
    { TOVAK_ACTION_BINOCULARS,               1223 },
    { TOVAK_ACTION_LOWER_WEAPON,             1219 },
    { TOVAK_ACTION_ZOOM_IN,                  1265 },
    { TOVAK_ACTION_ZOOM_OUT,                 1266 },

    { TOVAK_ACTION_FIRE,                     1224 },
    { TOVAK_ACTION_RELOAD,                   1228 },
    { TOVAK_ACTION_HOLD_BREATH,              1267 },
    { TOVAK_ACTION_CAMERA_DISTANCE,          1263 },
    { TOVAK_ACTION_SELECT_PISTOL,            1270 },
    { TOVAK_ACTION_SELECT_RIFLE,             1271 },
    { TOVAK_ACTION_SELECT_AUTOMATIC_GUN,     1272 },
    { TOVAK_ACTION_SELECT_LAUNCHER,          1273 },

    { TOVAK_ACTION_SELECT_STICK_GRENADE,     1274 },
    { TOVAK_ACTION_SELECT_PINEAPPLE_GRENADE, 1275 },
};

constexpr Tovak_Menu_Button s_axControlsButtons[] =
{
    Tovak_Menu_OptionRows::ACCEPT,
    { PLACE_POSITION, BUTTON_POSITION_CENTRE, Tovak_Menu_Caption::Localised( CONTROLS_TEXT_DEFAULTS ),
      Tovak_Menu_Operation::Data( CONTROLS_ELEMENT_DEFAULTS ), AS_ACTION_3 },
    Tovak_Menu_OptionRows::CANCEL,
};
// clang-format on

constexpr int CONTROLS_PAGES = ( std::ssize( s_axControlRows ) + CONTROLS_ROWS_PER_PAGE - 1 ) / CONTROLS_ROWS_PER_PAGE;
}

void Tovak_Menu_Controls::Build()
{
    Tovak_Menu_OptionRows xRows( *this, CONTROLS_MARGIN, 0.0f );
    // The page count is rounded up: ( 34 + 7 ) / 8 gives 5.
    auto* const pxPager = xRows.Add<Tovak_Menu_Gadget_Pager>( 1, 0, *this, CONTROLS_PAGES );
    xRows.SetLabel( *pxPager, CONTROLS_TEXT_PAGE );
    Tovak_Menu_System::CreateGadgetArrows( *pxPager, *this, CONTROLS_PAGE_NUMBER_WIDTH );

    // Every page is built at once, its rows on top of those of the others; SetPage later hides all
    // but one page.
    for ( const auto& [eAction, iTextID] : s_axControlRows )
    {
        // The size before the new binding is added is its index. The ninth has index 8 and gets 3
        // + 8 % 8 = 3, the first row again; the last has 33 and gets 4.
        const int iRow = CONTROLS_FIRST_ROW + int( m_apxBindings.size() ) % CONTROLS_ROWS_PER_PAGE;
        // The gadget works on the key inside m_xEdited, so that object must stay in place; it may
        // be assigned to, as OnEnter does, but the gadgets must then be refreshed to show it.
        m_apxBindings.push_back( xRows.Add<Tovak_Menu_Gadget_KeyBinding>( iRow, 0, *this, m_xEdited.m_aiKeys[eAction] ) );
        xRows.SetLabel( *m_apxBindings.back(), iTextID );
    }
    AddThrowRows();
    xRows.Finish( s_axControlsButtons, 0.13f, 0.6f );
    // Needs all bindings and throw texts to exist, since it hides the ones that aren't on the
    // first page.
    SetPage( 0 );
}

void Tovak_Menu_Controls::AddThrowRows()
{
    // Adds a label and an empty text for the key, and returns the second. Both go into
    // m_apxThrowTexts, so that SetPage can hide them together.
    const auto fnAddRow = [this]( int iRow, int iPcText ) {
        const float fY = Tovak_Menu_GetRowY( iRow, true );
        m_apxThrowTexts.push_back( Tovak_Menu_System::AddText( *this, Tovak_Platform_Core::GetPcText( iPcText ),
                                                               { TOVAK_MENU_COLUMN_LABELS - CONTROLS_MARGIN, fY },
                                                               TOVAK_MENU_TEXT_SIZE_COMPACT, TOVAK_MENU_FORMAT_LEFT ) );
        m_apxThrowTexts.push_back( Tovak_Menu_System::AddText( *this, u"", { TOVAK_MENU_COLUMN_VALUES + CONTROLS_MARGIN, fY },
                                                               TOVAK_MENU_TEXT_SIZE_COMPACT, TOVAK_MENU_FORMAT_RIGHT ) );
        return m_apxThrowTexts.back();
    };
    m_pxThrowKey = fnAddRow( CONTROLS_THROW_ROW, CONTROLS_PC_TEXT_THROW );
    m_pxPowerThrowKey = fnAddRow( CONTROLS_THROW_ROW + 1, CONTROLS_PC_TEXT_POWER_THROW );
}

void Tovak_Menu_Controls::OnEnter( bool bBack )
{
    // Throws away whatever an earlier visit changed without accepting it.
    m_xEdited = m_xProfile.Get().m_xKeys;
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_Controls::Update()
{
    // Read in every frame, so the throw rows follow as soon as a key is changed, swapped or reset.
    const Tovak_PlayerKeyConfig::Table aiKeys = m_xEdited.GetKeysInPlay();
    const int iFireKey = aiKeys[TOVAK_ACTION_FIRE];
    // Throwing is shown with the key for firing. Without such a key the text stays empty.
    m_pxThrowKey->SetText( iFireKey == MireoKey_None ? u"" : Tovak_PlayerKeyConfig::GetKeyName( iFireKey, false ) );
    m_pxPowerThrowKey->SetText( Tovak_PlayerKeyConfig::GetKeyName( aiKeys[TOVAK_ACTION_POWER_THROW], false ) );
    Tovak_Menu::Update();
}

void Tovak_Menu_Controls::OnAccept()
{
    Tovak_PlayerKeyConfig::Table& aiKeys = m_xEdited.m_aiKeys;
    // Leaning has no rows of its own, so its keys are derived here, before the copy is saved and
    // handed to the game. A key chosen for the next item thus also leans to the right.
    aiKeys[TOVAK_ACTION_LEAN_RIGHT] = aiKeys[TOVAK_ACTION_INVENTORY_NEXT];
    aiKeys[TOVAK_ACTION_LEAN_LEFT] = aiKeys[TOVAK_ACTION_INVENTORY_PREVIOUS];

    m_xProfile.Get().m_xKeys = m_xEdited;
    m_xProfile.Save();
    // A running game has its own configuration and wouldn't notice the change in the profile; from
    // the main menu there is no player to tell.
    if ( m_xProfile.IsInGame() )
        Tovak_Game_Core::SetPlayerKeyConfig( 0, m_xEdited );
}

void Tovak_Menu_Controls::HandleDataElement( int iData )
{
    if ( iData != CONTROLS_ELEMENT_DEFAULTS )
        return;

    // Resets the actions without a row as well, but only in the edited copy: cancelling still
    // keeps the profile's keys.
    m_xEdited = {};
    for ( Tovak_Menu_Gadget* const pxBinding : m_apxBindings )
        pxBinding->Refresh();
}

void Tovak_Menu_Controls::SetPage( int iPage )
{
    // Bindings 0 to 7 belong to page 0, 8 to 15 to page 1, and so on; 32 and 33 are on page 4,
    // with the throw texts.
    for ( int i = 0; i < std::ssize( m_apxBindings ); ++i )
        m_apxBindings[i]->SetHidden( i / CONTROLS_ROWS_PER_PAGE != iPage );
    for ( Mireo_Menu_Item_Text* const pxText : m_apxThrowTexts )
        pxText->m_bHidden = iPage != CONTROLS_PAGES - 1;
}

// Gives iReplacement to every listed action that has iKey, and shows it. Actions without a row
// aren't looked at, so they may share a key with a listed one.
void Tovak_Menu_Controls::SwapKey( int iKey, int iReplacement )
{
    for ( size_t u = 0; u < m_apxBindings.size(); ++u )
    {
        if ( int& iBound = m_xEdited.m_aiKeys[s_axControlRows[u].m_eAction]; iBound == iKey )
        {
            iBound = iReplacement;
            m_apxBindings[u]->Refresh();
        }
    }
}
