/*
 * Fills the last page before a local game and starts that game. OnEnter copies the stored
 * difficulty into m_xValues, BuildRows binds the gadgets to fields of that copy, and OnAccept
 * writes the copy to the layer's options. Start arrives in HandleDataElement, which asks a
 * question first if the preset is the custom one; its answer comes back through
 * HandleDialogReturn. Both ways end in Start, which chooses between the tutorial and accepting
 * all.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_Difficulty.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Numbers.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Options.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Mireo_GameSpy_GP.h"

namespace
{
enum Difficulty_Element
{
    // Accepts everything directly, without the question about custom settings and without the
    // tutorial check in Start.
    ELEMENT_START_AT_ONCE,
    ELEMENT_START
};

constexpr int DIALOG_OWN_SETTINGS = 0;
constexpr int TEXT_OWN_SETTINGS_TITLE = 369;
constexpr int TEXT_OWN_SETTINGS_BODY = 371;
constexpr int TEXT_ENEMY_SKILL = 748;

// A level is the index of its text, so the asserts below stop the build if a level is added
// without one. Five preset texts fit only while TOVAK_DIFFICULTY_CUSTOM is 4, the last index, and
// four skill texts only while MAX_LEVEL is 3.
constexpr int s_aiPresetTexts[] = { 81, 82, 83, 84, 85 };
constexpr int s_aiSkillTexts[] = { 742, 743, 744, 745 };
static_assert( std::size( s_aiPresetTexts ) == TOVAK_DIFFICULTY_CUSTOM + 1 );
static_assert( std::size( s_aiSkillTexts ) == Tovak_Difficulty_Options::MAX_LEVEL + 1 );

constexpr Tovak_Menu_Gadget_Toggle::TextIDs DIFFICULTY_OFF_ON = { 376, 375 };
constexpr Tovak_Menu_Gadget_Toggle::TextIDs DIFFICULTY_SIMPLE_REALISTIC = { 377, 378 };
// The span is a whole number of steps, so stepping up from 10 lands exactly on the upper end: 10,
// 15, 20, 25.
constexpr Tovak_Menu_Gadget_Numerical::Range BREATH_SECONDS = { .m_iLower = 10, .m_iUpper = 25, .m_iStep = 5 };

struct Difficulty_Row
{
    int m_iRow; // of the compact grid
    int m_iText;
};

// clang-format off
constexpr Difficulty_Row ROW_PRESET        = {  2,  1 };
constexpr Difficulty_Row ROW_WEAPON_CHANGE = {  3, 16 }; // no preset decides it
constexpr Difficulty_Row ROW_SKILL         = {  4,  0 };
constexpr Difficulty_Row ROW_HEADING       = {  6, 10 };
constexpr Difficulty_Row ROW_BREATH        = { 11, 15 };

// One entry for each on/off field. The member pointer lets a single loop in BuildRows make all the
// switches, so a new flag needs only a line here and a free row. Row 6 is left out because the
// heading stands there.
constexpr struct
{
    Difficulty_Row m_xRow;
    bool Tovak_Difficulty_Options::*m_pbFlag;
    Tovak_Menu_Gadget_Toggle::TextIDs m_aiTexts;
} s_axSwitchRows[] =
{
    { {  5,  9 }, &Tovak_Difficulty_Options::m_bWideBlast,  DIFFICULTY_SIMPLE_REALISTIC },
    { {  7, 11 }, &Tovak_Difficulty_Options::m_bBulletDrop, DIFFICULTY_OFF_ON },
    { {  8, 12 }, &Tovak_Difficulty_Options::m_bWind,       DIFFICULTY_OFF_ON },
    { {  9, 13 }, &Tovak_Difficulty_Options::m_bScopeSway,  DIFFICULTY_OFF_ON },
    { { 10, 14 }, &Tovak_Difficulty_Options::m_bHeartRate,  DIFFICULTY_OFF_ON },
};

constexpr Tovak_Menu_Button s_axDifficultyButtons[] =
{   // place          which                  caption              operation                                    callbacks
    { PLACE_STANDARD, STANDARD_BUTTON_START, CAPTION_OF_ITS_TYPE, Tovak_Menu_Operation::Data( ELEMENT_START ), AS_FORWARD | AS_ACTION_1 },
    TOVAK_MENU_BACK_BUTTON,
};
// clang-format on

constexpr unsigned int DIFFICULTY_ROW_STYLE = STYLE_COMPACT | STYLE_TWO_COLUMNS | STYLE_FRAME;
constexpr float DIFFICULTY_HEADING_SIZE = 1.0f;
constexpr float DIFFICULTY_VALUE_WIDTH = 0.19f; // between the arrows
constexpr Mireo_Vector_2 DIFFICULTY_FRAME_POSITION = { 0.1f, 0.15f }, DIFFICULTY_FRAME_SIZE = { 0.8f, 0.65f };
}

void Tovak_Menu_DifficultyBase::OnEnter( bool bBack )
{
    // The values are filled before the base class enters the page, so whatever that does already
    // finds them in place.
    m_xValues =
        Tovak_Menu_Text_System::GetGameOptions().m_xServerOptions.m_axModes[TOVAK_MULTIPLAYER_TYPE_LOCAL].m_xDifficultyOptions;
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_DifficultyBase::OnAccept()
{
    // A reference, so the assignments below change the layer's options themselves.
    Tovak_Mode_Options& xMode = Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions.m_axModes[TOVAK_MULTIPLAYER_TYPE_LOCAL];
    xMode.m_xDifficultyOptions = m_xValues;
    // The mode keeps the preset in a field of its own as well; both must be written together or
    // they would disagree.
    xMode.m_iDifficulty = m_xValues.m_iPlayerLevel;
}

void Tovak_Menu_Difficulty::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    Tovak_Menu_Elements axRing = BuildRows();
    const Tovak_Menu_Elements axButtons = AddButtons( s_axDifficultyButtons );
    // Start is the first entry of the button table, so the page opens with the focus on it.
    SetFocusedGadget( axButtons.front() );
    // The ring runs through the nine gadget rows and then the two buttons. Only the rows go into
    // axRing; axButtons stays as it is for the left and right links.
    axRing.insert( axRing.end(), axButtons.begin(), axButtons.end() );
    LinkUpAndDown( axRing, RING );
    LinkLeftAndRight( axButtons, RING );

    m_pxMenu->Add<Tovak_Menu_Item_Frame>( DIFFICULTY_FRAME_POSITION, DIFFICULTY_FRAME_SIZE );
}

Tovak_Menu_Elements Tovak_Menu_Difficulty::BuildRows()
{
    Tovak_Menu_Elements axRows;
    const auto fnNewText = [this]() -> auto&
    {
        return *m_pxMenu->Add<Mireo_Menu_Item_Text>();
    };
    // Gives a gadget its label, row and arrows and adds it to the result. The calls must run from
    // top to bottom, because their order becomes the order of the focus ring. The gadget is
    // returned so that the call can be nested in AddLinkedGadget.
    const auto fnPlace = [&]( Tovak_Menu_Gadget * pxGadget, const Difficulty_Row& xRow, bool bDetail = true ) -> auto&
    {
        Tovak_Menu_System::SetUpListGadget( *pxGadget, *this, xRow.m_iText, xRow.m_iRow, DIFFICULTY_ROW_STYLE );
        Tovak_Menu_System::CreateGadgetArrows( *pxGadget, *this, DIFFICULTY_VALUE_WIDTH );
        if ( bDetail )
            static_cast<Mireo_Menu_Item_Text*>( pxGadget->m_pxValueItem )->SetTextSize( TOVAK_MENU_TEXT_SIZE_SMALL );
        axRows.push_back( pxGadget );
        return *pxGadget;
    };

    // The selector gets the whole m_xValues besides its own level. The rows that a preset decides
    // are linked to it below; weapon change is placed without a link.
    auto* const pxPreset =
        AddGadget<Tovak_Menu_Gadget_DifficultySelector>( fnNewText(), m_xValues.m_iPlayerLevel, s_aiPresetTexts, m_xValues );
    fnPlace( pxPreset, ROW_PRESET, false );
    fnPlace( AddGadget<Tovak_Menu_Gadget_Toggle>( fnNewText(), m_xValues.m_bQuickWeaponChange, DIFFICULTY_OFF_ON ),
             ROW_WEAPON_CHANGE );

    auto* const pxSkill = AddGadget<Tovak_Menu_Gadget_OptionSelector>( fnNewText(), m_xValues.m_iAILevel, s_aiSkillTexts );
    pxPreset->AddLinkedGadget( fnPlace( pxSkill, ROW_SKILL ) );
    // ROW_SKILL has 0 as its text number, so the label is set by hand here, after fnPlace has set
    // the gadget up.
    static_cast<Mireo_Menu_Item_Text*>( pxSkill->GetItem() )->SetText( Mireo_LocalisedText::GetText( TEXT_ENEMY_SKILL ) );

    for ( const auto& [xRow, pbFlag, aiTexts] : s_axSwitchRows )
    {
        // The member pointer picks the field inside m_xValues, not a copy of it. The first entry,
        // for example, gives m_bWideBlast, on row 5 with label text 9.
        auto* const pxSwitch = AddGadget<Tovak_Menu_Gadget_Toggle>( fnNewText(), m_xValues.*pbFlag, aiTexts );
        pxPreset->AddLinkedGadget( fnPlace( pxSwitch, xRow ) );
    }
    auto* const pxBreath = AddGadget<Tovak_Menu_Gadget_Numerical>( fnNewText(), m_xValues.m_iBreathSeconds, BREATH_SECONDS );
    pxPreset->AddLinkedGadget( fnPlace( pxBreath, ROW_BREATH ) );

    // The heading is plain text and not a gadget, so it stays out of axRows and the focus passes
    // over it.
    Tovak_Menu_System::AddText( *this, Tovak_Menu_Text_System::GetMenuText( m_eMenuId, ROW_HEADING.m_iText ),
                                { TOVAK_MENU_COLUMN_LABELS, Tovak_Menu_GetRowY( ROW_HEADING.m_iRow, true ) },
                                DIFFICULTY_HEADING_SIZE, TOVAK_MENU_FORMAT_LEFT )
        ->SetColours( TOVAK_MENU_COLOUR_HEADING, TOVAK_MENU_COLOUR_HEADING, TOVAK_MENU_COLOUR_HEADING );
    return axRows;
}

void Tovak_Menu_Difficulty::HandleDataElement( int iData )
{
    if ( iData == ELEMENT_START_AT_ONCE )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
    else if ( !MIREO_VERIFY( iData == ELEMENT_START, "Invalid data - update this switch/system" ) )
        return;
    else if ( m_xValues.m_iPlayerLevel == TOVAK_DIFFICULTY_CUSTOM )
        Tovak_Menu_System::StartDialogById( TEXT_OWN_SETTINGS_TITLE, TEXT_OWN_SETTINGS_BODY, DIALOG_OWN_SETTINGS,
                                            TOVAK_MENU_DIALOG_YES_NO );
    else
        Start();
}

void Tovak_Menu_Difficulty::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    // Only the question about custom settings belongs to this page; the base class deals with
    // other dialogs. If that question isn't accepted, nothing happens and the player stays here
    // with the values as they are.
    if ( iDialog != DIALOG_OWN_SETTINGS )
    {
        Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
    }
    else if ( eAnswer == TOVAK_MENU_ANSWER_ACCEPTED )
    {
        // Such a game has no place in the online scores.
        if ( Mireo_GameSpy_GP::s_bInitialised )
            Mireo_GameSpy_GP::Shutdown();
        // Cleared whether or not GP was running, and before Start, which goes on to the accept
        // operation.
        Tovak_Menu_System::GetOptionsForMenu().m_iOnlineRequest = TOVAK_ONLINE_REQUEST_NONE;
        Start();
    }
}

void Tovak_Menu_Difficulty::Start()
{
    const int iProfile = Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex[0];
    Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( iProfile );
    // The exchange reads and clears the flag in one step, so the next start of this profile goes
    // straight to the game. Without a profile the test stops at the null pointer and the game
    // starts with no tutorial.
    if ( pxProfile && std::exchange( pxProfile->m_bTutorialPending, false ) )
        Tovak_Menu_System::PlayTutorial( false );
    else
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
}
