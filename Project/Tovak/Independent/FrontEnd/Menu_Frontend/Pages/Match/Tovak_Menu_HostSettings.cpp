/*
 * Lets a host edit the settings of a network game, from the menus before it or while it runs. On
 * entry the settings are read into m_axValues and the two text buffers, which the rows edit
 * directly; accepting writes back what has changed. Before a game the target is the menus' own
 * options, in a game a copy that replaces the match's settings only on accepting. Each frame
 * checks for a change of mode and shows the rows that suit the current page and values. Questions
 * put to the player come back through HandleDialogReturn, which finishes the job.
 */
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_HostSettings.h"

#include "Core/Mireo_Assert.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_OptionsList.h"
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_HostSettings_Table.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_System.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"

namespace
{
enum HostSettings_Element
{
    ELEMENT_ACCEPT,
    ELEMENT_PROMPT // for the password, or else for the name
};

// The prompts have the numbers of their rows.
enum HostSettings_Dialog
{
    // These numbers share the switch in HandleDialogReturn with the keys of the name and password
    // rows, so they must differ from both.
    DIALOG_NAME_TOO_SHORT = 39,
    DIALOG_RESTART_GAME = 254,
    DIALOG_RESTART_MAP = 255 // while no game is on
};

constexpr int TEXT_NAME_TOO_SHORT = 209; // these two: a title; the body is the next text
constexpr int TEXT_RESTART = 500;
constexpr int TEXT_NAME_PROMPT = 1530, TEXT_NAME_PROMPT_BODY = 1531;
constexpr int TEXT_PASSWORD_PROMPT = 503, TEXT_PASSWORD_PROMPT_BODY = 181;
// Indexed by the page number that the selector keeps in m_iPage, so the order has to follow the
// pages and not the text numbers.
constexpr int s_aiPageTexts[TOVAK_NUMBER_OF_HOST_PAGES] = { 171, 173, 172, 175, 174 };

constexpr Mireo_ScreenRectangle LIST_BOX = { 0.1f, 0.35f, 0.9f, 0.75f };
constexpr float LABEL_SHARE = 0.55f;
constexpr Mireo_Vector_2 SELECTOR_POSITION = { TOVAK_MENU_COLUMN_CENTRE, 0.25f };
constexpr float SELECTOR_MARGIN = 0.03f;
constexpr Mireo_Vector_2 FRAME_POSITION = { 0.025f, 0.15f }, FRAME_SIZE = { 0.95f, 0.65f };

// ---- The buttons of the four pages

constexpr Tovak_Menu_Button HostSettings_Cancel( Tovak_Menu_Op eOperation )
{
    return { PLACE_STANDARD, STANDARD_BUTTON_CANCEL, CAPTION_OF_ITS_TYPE, eOperation, AS_BACK };
}

constexpr Tovak_Menu_Button HostSettings_Accept( Tovak_Menu_StandardButton eType, Tovak_Menu_Operation xOperation )
{
    return { PLACE_STANDARD, eType, CAPTION_OF_ITS_TYPE, xOperation, AS_FORWARD | AS_ACTION_1 };
}

// Buttons with ELEMENT_ACCEPT lead through HandleDataElement to Accept; the staging page's button
// starts its layer operation directly.
constexpr struct
{
    Tovak_Menu_Id m_eMenu;
    Tovak_Menu_Button m_axButtons[2];
} s_axHostPages[] = {
    { TOVAK_MENU_HOST_SETTINGS,
      { HostSettings_Cancel( TOVAK_MENU_OP_BACK ),
        HostSettings_Accept( STANDARD_BUTTON_ACCEPT, Tovak_Menu_Operation::Data( ELEMENT_ACCEPT ) ) } },
    { TOVAK_MENU_INTERNET_HOST_SETTINGS,
      { HostSettings_Cancel( TOVAK_MENU_OP_BACK ),
        HostSettings_Accept( STANDARD_BUTTON_NEXT, Tovak_Menu_Operation::Data( ELEMENT_ACCEPT ) ) } },
    { TOVAK_MENU_STAGING_SETTINGS,
      { HostSettings_Cancel( TOVAK_MENU_OP_CANCEL_LAYER ),
        HostSettings_Accept( STANDARD_BUTTON_ACCEPT, TOVAK_MENU_OP_ACCEPT_LAYER ) } },
    { TOVAK_MENU_INGAME_HOST_SETTINGS,
      { HostSettings_Cancel( TOVAK_MENU_OP_CANCEL_LAYER ),
        HostSettings_Accept( STANDARD_BUTTON_ACCEPT, Tovak_Menu_Operation::Data( ELEMENT_ACCEPT ) ) } },
};

std::span<const Tovak_Menu_Button> HostSettings_GetButtons( Tovak_Menu_Id eMenu )
{
    // The result is used without a check, so every menu that is built with this class needs an
    // entry in the table.
    return std::ranges::find( s_axHostPages, eMenu, []( const auto& xPage ) { return xPage.m_eMenu; } )->m_axButtons;
}

// Options that a mode has no use for, and that would yet change it. A manhunt was not set up here, and keeps its own.
void HostSettings_ClearUnused( Tovak_Game_Mode_Data& xGame )
{
    const int iMode = Tovak_Game_Options::GetGameTypeIndex( xGame );
    Tovak_Mode_Options& xMode = Tovak_Game_Options::GetModeOptions( xGame );
    // Done before the mode is looked at, so it holds for a manhunt too.
    xMode.m_iDifficulty = xMode.m_xDifficultyOptions.m_iPlayerLevel;
    if ( iMode == TOVAK_HOST_MODE_MANHUNT )
        return;

    // What is cleared from here on belongs to rows that IsRowWanted hides in the same mode;
    // otherwise a value the host can't see would still count. A new rule for one of them usually
    // needs its counterpart in the other.
    if ( iMode == TOVAK_HOST_MODE_ASSASSINATION )
    {
        xMode.m_xLimits.m_uFragLimit = 0;
        xMode.m_xLimits.m_bSuddenDeath = false;
        return;
    }
    xMode.m_xLimits.m_uRoleTurns = xMode.m_xLimits.m_uLives = 0;
    xMode.m_fRoleShare = 0.0f;
    if ( iMode == TOVAK_HOST_MODE_DEATHMATCH )
        xMode.m_fFriendlyFireScale = xMode.m_fRespawnTime = 0.0f;
}

// As they are when a host comes from the menus before this page.
void HostSettings_Prepare( Tovak_Game_Mode_Data& xGame, int iHostProfile )
{
    // The modes numbered below deathmatch and the manhunt can't be chosen on this page before a
    // game, so deathmatch takes their place.
    if ( xGame.m_eGameModeType < TOVAK_GAME_MODE_DEATHMATCH || xGame.m_eGameModeType == TOVAK_GAME_MODE_MANHUNT )
        xGame.m_eGameModeType = TOVAK_GAME_MODE_DEATHMATCH;
    Tovak_Game_Options::SetGameName( xGame, xGame.m_wszGameName, iHostProfile );
    HostSettings_ClearUnused( xGame );
}
}

// ---- Layout

void Tovak_Menu_HostSettings::Build()
{
    // The selector and the list have to exist before the ring below is put together from them.
    AddPageSelector();
    AddRows();
    const Tovak_Menu_Elements axButtons = AddButtons( HostSettings_GetButtons( m_eMenuId ) );
    Tovak_Menu_System::AddTitle( *this );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( FRAME_POSITION, FRAME_SIZE );

    // Going down leads from the page selector through the rows to the buttons, from the last
    // button to the first, and round to the selector again. Left and right go round the buttons
    // alone.
    Tovak_Menu_Elements axRing = m_pxList->GetRows();
    axRing.insert( axRing.begin(), m_pxPageSelector );
    axRing.insert( axRing.end(), axButtons.rbegin(), axButtons.rend() );
    LinkUpAndDown( axRing, RING );
    LinkLeftAndRight( axButtons, RING );
}

void Tovak_Menu_HostSettings::AddPageSelector()
{
    auto* const pxText = m_pxMenu->Add<Mireo_Menu_Item_Text>();
    m_pxPageSelector = AddGadget<Tovak_Menu_Gadget_OptionSelector>( *pxText, m_iPage, s_aiPageTexts );
    Tovak_Menu_System::SetUpButtonGadget( *m_pxPageSelector, *this, 1, STYLE_PLAIN );
    pxText->SetTextFormat( TOVAK_MENU_FORMAT_TOP_CENTRE );
    pxText->m_xPosition = SELECTOR_POSITION;
    // The arrows are placed for the widest title, so they stay where they are when the page is
    // turned.
    const float fWidest = Tovak_Menu_Text_System::GetWidestText( s_aiPageTexts, TOVAK_MENU_TEXT_SIZE_BUTTON );
    Tovak_Menu_System::CreateGadgetArrows( *m_pxPageSelector, *this, fWidest + SELECTOR_MARGIN, true );
}

void Tovak_Menu_HostSettings::AddRows()
{
    const std::span<const Tovak_HostSetting> axSettings = Tovak_HostSetting::GetAll();
    // The rows are tied to the elements of this vector, so it gets its full size before the first
    // row is added and must not be resized while they exist.
    m_axValues.resize( axSettings.size() );

    auto pxList = std::make_unique<Tovak_Menu_OptionsList>( *this, LIST_BOX, LABEL_SHARE );
    // The plain pointer stays good after the list has been moved into the menu, since only the
    // ownership changes hands.
    m_pxList = pxList.get();
    for ( size_t u = 0; u < axSettings.size(); ++u )
        AddRow( axSettings[u], m_axValues[u] );
    m_pxMenu->AddItem( std::move( pxList ) );

    // Both pointers are set by AddRow, so the settings have to include a text row for the name and
    // one for the password.
    m_pxName->SetPrompt( TOVAK_HOST_GAME_NAME, TEXT_NAME_PROMPT, TEXT_NAME_PROMPT_BODY );
    m_pxPassword->SetPrompt( TOVAK_HOST_PASSWORD, TEXT_PASSWORD_PROMPT, TEXT_PASSWORD_PROMPT_BODY );
}

void Tovak_Menu_HostSettings::AddRow( const Tovak_HostSetting& xSetting, Value& xValue )
{
    std::span<const int> aiTextIDs = xSetting.m_aiTextIDs;
    switch ( xSetting.m_eKind )
    {
    case Tovak_HostSetting::NUMBER: m_pxList->AddNumerical( xSetting.m_eKey, xValue.m_iNumber, xSetting.m_xRange ); break;
    case Tovak_HostSetting::SWITCH: m_pxList->AddToggle( xSetting.m_eKey, xValue.m_bFlag, { aiTextIDs[0], aiTextIDs[1] } ); break;
    case Tovak_HostSetting::CHOICE:
        // The texts are in the order of the modes, and the cut leaves those before manhunt.
        // Manhunt is offered only during a running manhunt, whose own mode the row could not show
        // otherwise.
        if ( xSetting.m_eKey == TOVAK_HOST_MODE &&
             !( IsInGame() && Tovak_Game_Mode::GetGameOptions().m_eGameModeType == TOVAK_GAME_MODE_MANHUNT ) )
            aiTextIDs = aiTextIDs.first( TOVAK_HOST_MODE_MANHUNT );
        m_pxList->AddOptionSelector( xSetting.m_eKey, xValue.m_iNumber, aiTextIDs );
        break;
    case Tovak_HostSetting::TEXT:
        // A text setting with any key but the name's is taken for the password; a third one would
        // need a buffer of its own.
        if ( xSetting.m_eKey == TOVAK_HOST_GAME_NAME )
            m_pxName = m_pxList->AddTextEntry( xSetting.m_eKey, m_wszName );
        else
            m_pxPassword = m_pxList->AddTextEntry( xSetting.m_eKey, m_wszPassword );
        break;
    }
}

// ---- The settings

void Tovak_Menu_HostSettings::OnEnter( bool bBack )
{
    // The page works on a copy, so leaving without accepting doesn't touch the settings of the
    // match.
    if ( IsInGame() )
        m_xNextSettings = Tovak_Game_Mode::GetPreviousSettings();
    else
        HostSettings_Prepare( GetSettings(), GetHostProfile() );

    // Loaded after the settings have been prepared, so the rows start with the corrected mode and
    // the cleared options.
    LoadTexts();
    LoadValues();
    m_iPage = 0;
    ShowRows();
    SetFocusedGadget( m_pxPageSelector );
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_HostSettings::LoadTexts()
{
    Tovak_Game_Options::GetGameName( GetSettings(), m_wszName, GetHostProfile() );
    Tovak_Game_Options::GetPassword( GetSettings(), m_wszPassword );
    // Kept for StoreTexts, which recognises an edit by comparing with them.
    m_wszLoadedName = m_wszName;
    m_wszLoadedPassword = m_wszPassword;
}

// A row may bring its value within its range, which is no edit of the player's.
void Tovak_Menu_HostSettings::LoadValues()
{
    const std::span<const Tovak_HostSetting> axSettings = Tovak_HostSetting::GetAll();
    for ( size_t u = 0; u < axSettings.size(); ++u )
    {
        // Text settings have no number to fetch; theirs stays as it is, and LoadTexts fills the
        // buffers.
        if ( axSettings[u].m_eKind != Tovak_HostSetting::TEXT )
            m_axValues[u].m_iNumber = axSettings[u].m_xOption.m_pfnGet( GetSettings() );
        // Both forms are set because a switch row edits the flag and the other rows edit the
        // number; GetValue picks the right one.
        m_axValues[u].m_bFlag = m_axValues[u].m_iNumber != 0;
    }
    // Must come between reading the values and remembering them. If a stored 12 is brought down to
    // 10 by its row, 10 is remembered as loaded, and StoreValues leaves the 12 alone unless the
    // player changes the row.
    m_pxList->RefreshRows();
    for ( size_t u = 0; u < axSettings.size(); ++u )
        m_axValues[u].m_iLoaded = GetValue( axSettings[u].m_eKey );
}

// A password that was set for the transport alone stays, unless the player changes it.
void Tovak_Menu_HostSettings::StoreTexts()
{
    if ( m_wszName != m_wszLoadedName )
        Tovak_Game_Options::SetGameName( GetSettings(), m_wszName.data(), GetHostProfile() );

    // The switch alone is not enough: with an empty password none is asked for.
    const bool bNeeded = GetValue( TOVAK_HOST_PASSWORD_NEEDED ) && m_wszPassword[0];
    // Before a game the password is always written. In a game it is written only if the text was
    // edited or the need for it differs from the match's settings.
    if ( !IsInGame() || m_wszPassword != m_wszLoadedPassword ||
         bNeeded != Tovak_Game_Mode::GetPreviousSettings().m_bPasswordNeeded )
        Tovak_Game_Options::SetPassword( GetSettings(), m_wszPassword.data(), bNeeded );
}

void Tovak_Menu_HostSettings::StoreValues()
{
    for ( size_t u = 0; u < m_axValues.size(); ++u )
    {
        // Value and setting belong together by their index, so GetAll has to keep its order and
        // number while the page exists.
        const Tovak_HostSetting& xSetting = Tovak_HostSetting::GetAll()[u];
        if ( const int iValue = GetValue( xSetting.m_eKey ); iValue != m_axValues[u].m_iLoaded )
            xSetting.m_xOption.m_pfnSet( GetSettings(), iValue );
    }
}

// The order matters: storing puts the new mode and the other edits into the settings, clearing
// goes by the mode it finds there, and loading shows the result and makes it the new starting
// point. Cleared options don't come back: a frag limit of 20 becomes 0 on the way to assassination
// and stays so after returning to deathmatch.
void Tovak_Menu_HostSettings::SwitchMode()
{
    StoreValues();
    HostSettings_ClearUnused( GetSettings() );
    LoadValues();
}

// ---- A frame

void Tovak_Menu_HostSettings::Update()
{
    // The settings still hold the old mode when the row has been changed. Storing makes the two
    // agree, so the switch is made once per change, and before the rows are chosen for display.
    if ( GetValue( TOVAK_HOST_MODE ) != Tovak_Game_Options::GetGameTypeIndex( GetSettings() ) )
        SwitchMode();
    ShowRows();
    Tovak_Menu::Update();
}

void Tovak_Menu_HostSettings::ShowRows()
{
    for ( const Tovak_HostSetting& xSetting : Tovak_HostSetting::GetAll() )
        m_pxList->ShowRow( xSetting.m_eKey, xSetting.m_ePage == m_iPage && IsRowWanted( xSetting.m_eKey ) );
    // Only a turned page sends the list back to its top; on the other frames the player's
    // scrolling is kept.
    if ( std::exchange( m_iShownPage, m_iPage ) != m_iPage )
    {
        m_pxPageSelector->Refresh(); // it isn't always the player who turns the page
        m_pxList->SetFirstVisible( 0 );
    }
    m_pxList->Update(); // rows that have just been shown have no place yet
}

void Tovak_Menu_HostSettings::HandleInput( uint32_t uAction )
{
    if ( uAction == MIREO_MENU_INPUT_SCROLL_UP )
        m_pxList->ScrollUp();
    else if ( uAction == MIREO_MENU_INPUT_SCROLL_DOWN )
        m_pxList->ScrollDown();
    else
        Tovak_Menu::HandleInput( uAction );
}

// ---- Accepting

void Tovak_Menu_HostSettings::OnAccept()
{
    StoreValues();
    StoreTexts();
    if ( IsInGame() )
    {
        // The match may have gone on to another map since the page was opened; that is not the page's to change.
        Tovak_Game_Mode_Data& xNext = Tovak_Game_Mode::GetPreviousSettings();
        // These two are fetched from the match before the whole copy overwrites it; the other way
        // round, the page's older values would win.
        m_xNextSettings.m_xRotation = xNext.m_xRotation;
        m_xNextSettings.m_iMission = xNext.m_iMission;
        xNext = m_xNextSettings;
    }
    else
        Tovak_Menu_System::GetOptionsForMenu().m_bJoinRequested = false;
}

void Tovak_Menu_HostSettings::HandleDataElement( int iData )
{
    // For a prompt, the hidden state set by ShowRows decides: the password's opens only if its row
    // is on the current page and a password is needed, else the name's does.
    if ( iData == ELEMENT_ACCEPT )
        Accept();
    else if ( MIREO_VERIFY( iData == ELEMENT_PROMPT, "Unhandled data element" ) )
        ( m_pxPassword->m_pxItem->m_bHidden ? m_pxName : m_pxPassword )->OpenPrompt();
}

void Tovak_Menu_HostSettings::Accept()
{
    if ( std::u16string_view( m_wszName.data() ).size() < Tovak_Game_Options::MIN_GAME_NAME_LENGTH )
        return Tovak_Menu_System::StartDialogById( TEXT_NAME_TOO_SHORT, TEXT_NAME_TOO_SHORT + 1, DIALOG_NAME_TOO_SHORT,
                                                   TOVAK_MENU_DIALOG_OK );
    // Nothing is stored here before a game; the operation takes the host onwards.
    if ( !IsInGame() )
        return Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_NEXT );

    // The settings have to be in place before the next line asks whether anything has changed.
    // Only a change brings up the question of a restart; otherwise the page just closes.
    OnAccept();
    if ( Tovak_Game_Mode::GetSettingsChanges().m_bAnyChanged )
        Tovak_Menu_System::StartDialogById(
            TEXT_RESTART, TEXT_RESTART + 1,
            Tovak_Game_Server_Network::IsGameInProgress() ? DIALOG_RESTART_GAME : DIALOG_RESTART_MAP, TOVAK_MENU_DIALOG_YES_NO );
    else
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_LAYER );
}

void Tovak_Menu_HostSettings::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    switch ( iDialog )
    {
    case TOVAK_HOST_GAME_NAME: return m_pxName->TakePromptedText( eAnswer );
    case TOVAK_HOST_PASSWORD: return m_pxPassword->TakePromptedText( eAnswer );

    case DIALOG_NAME_TOO_SHORT:
        // The player may have accepted from another page, so the one with the name is turned to
        // and its row shown before it gets the focus.
        m_iPage = TOVAK_HOST_PAGE_SERVER;
        ShowRows();
        return SetFocusedGadget( m_pxName );

    case DIALOG_RESTART_GAME:
    case DIALOG_RESTART_MAP:
        // Declining the restart doesn't undo anything: Accept stored the settings before it asked,
        // and only the page closes.
        if ( eAnswer != TOVAK_MENU_ANSWER_ACCEPTED )
            return Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_LAYER );
        // The game may have ended meanwhile, and then only the map can be started again.
        if ( iDialog == DIALOG_RESTART_MAP || !Tovak_Game_Server_Network::RestartGame() )
            Tovak_Game_Server_Network::RestartMap();
        return Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );

    default: Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
    }
}

// ---- Questions

Tovak_Game_Mode_Data& Tovak_Menu_HostSettings::GetSettings()
{
    // Both the loading and the storing methods go through here, so they work on the same settings
    // as long as IsInGame doesn't change between them.
    return IsInGame() ? m_xNextSettings : Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions;
}

int Tovak_Menu_HostSettings::GetHostProfile() const
{
    if ( !IsInGame() )
        return Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex[0];
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    // In a game the first player may have no profile, and then there is no index to give.
    return pxProfile ? pxProfile->m_iIndex : TOVAK_PROFILE_NONE;
}

int Tovak_Menu_HostSettings::GetValue( int iKey ) const
{
    const std::span<const Tovak_HostSetting> axSettings = Tovak_HostSetting::GetAll();
    // The key has to be one of the settings, since the result is used without a check. A switch
    // gives 0 or 1, a text row its unused number.
    const auto xFound = std::ranges::find( axSettings, iKey, &Tovak_HostSetting::m_eKey );
    const Value& xValue = m_axValues[xFound - axSettings.begin()];
    return xFound->m_eKind == Tovak_HostSetting::SWITCH ? xValue.m_bFlag : xValue.m_iNumber;
}

bool Tovak_Menu_HostSettings::IsRowWanted( int iKey ) const
{
    // Asks the rows and not the stored settings, so an edit shows or hides the rows that depend on
    // it before anything is accepted.
    const int iMode = GetValue( TOVAK_HOST_MODE );
    const bool bAssassination = iMode == TOVAK_HOST_MODE_ASSASSINATION;
    switch ( iKey )
    {
    case TOVAK_HOST_PASSWORD: return GetValue( TOVAK_HOST_PASSWORD_NEEDED );
    case TOVAK_HOST_MAX_PLAYERS: return !IsInGame();

    case TOVAK_HOST_MAP_PICKUPS:
    case TOVAK_HOST_MAP_DOG_TAGS:
    case TOVAK_HOST_MAP_PLAYERS:
    case TOVAK_HOST_MAP_CHARGES:
    case TOVAK_HOST_MAP_SIZE: return GetValue( TOVAK_HOST_MAP_SHOWN );

    case TOVAK_HOST_FIRE_RULE:
    case TOVAK_HOST_RIFLE_DAMAGE:
    case TOVAK_HOST_AUTOMATIC_DAMAGE:
    case TOVAK_HOST_PISTOL_DAMAGE:
    case TOVAK_HOST_MARKER_UPGRADE:
    case TOVAK_HOST_HIT_REACTIONS: return GetValue( TOVAK_HOST_CUSTOM_RULES );

    // If dog tags are neither off nor the only thing that counts, this row and the next both show;
    // in assassination neither does.
    case TOVAK_HOST_KILL_POINTS: return GetValue( TOVAK_HOST_DOG_TAG_MODE ) != TOVAK_DOG_TAGS_ONLY && !bAssassination;
    case TOVAK_HOST_DOG_TAG_POINTS: return GetValue( TOVAK_HOST_DOG_TAG_MODE ) != TOVAK_DOG_TAGS_OFF && !bAssassination;
    case TOVAK_HOST_FRAG_LIMIT:
    case TOVAK_HOST_SUDDEN_DEATH: return !bAssassination;
    case TOVAK_HOST_FRIENDLY_FIRE: return iMode != TOVAK_HOST_MODE_DEATHMATCH;
    // Two conditions: the mode must not be deathmatch, and lives must be unlimited.
    case TOVAK_HOST_RESPAWN_TIME: return iMode != TOVAK_HOST_MODE_DEATHMATCH && GetValue( TOVAK_HOST_UNLIMITED_LIVES );

    case TOVAK_HOST_EXTRA_KIT:
    case TOVAK_HOST_ESCAPE_AFTER_KILL:
    case TOVAK_HOST_UNLIMITED_LIVES:
    case TOVAK_HOST_ROLE_SHARE:
    case TOVAK_HOST_ROLE_TURNS: return bAssassination;

    // The keys of the pickups are taken as one unbroken range, both ends included, and show only
    // with custom weapons. A new setting outside it that has no case above shows at all times on
    // its page.
    default: return iKey < TOVAK_HOST_FIRST_PICKUP || iKey > TOVAK_HOST_LAST_PICKUP || GetValue( TOVAK_HOST_CUSTOM_WEAPONS );
    }
}
