#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_SaveSlots.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Value.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "LoadAndSave/Tovak_Save_Game.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Scoring/Tovak_PointsOfFame.h"

namespace
{
constexpr int SLOTS_TEXT_MISSION_HEADING = 589, SLOTS_TEXT_SAVED_HEADING = 590;
constexpr int SLOTS_TEXT_MISSION = 603, SLOTS_TEXT_SAVES_LEFT = 591, SLOTS_TEXT_DIFFICULTY = 593, SLOTS_TEXT_FAME = 594,
              SLOTS_TEXT_EMPTY_NOTICE = 595;
constexpr int SLOTS_TEXT_FIRST_DIFFICULTY = 81;
constexpr int PAGE_TEXT_SAVE = 4, PAGE_TEXT_LOAD = 1;

// Titles; each body is the next text.
constexpr int SLOTS_TEXT_NO_SAVES = 137, SLOTS_TEXT_OVERWRITE_QUESTION = 597, SLOTS_TEXT_MANY_SAVES = 604,
              SLOTS_TEXT_LOAD_QUESTION = 608;

constexpr int SLOTS_DIALOG_CONFIRM = 0, SLOTS_DIALOG_MANY_SAVES = 3, SLOTS_DIALOG_NO_SAVES = 8;

constexpr Mireo_Vector_2 SLOTS_LIST_POSITION = { 0.1f, 0.24f }, SLOTS_LIST_SIZE = { 0.8f, 0.2f };
constexpr Mireo_Vector_2 SLOTS_LIST_FRAME_POSITION = { 0.05f, 0.12f }, SLOTS_LIST_FRAME_SIZE = { 0.9f, 0.4f };
constexpr Mireo_Vector_2 SLOTS_DETAILS_FRAME_POSITION = { 0.05f, 0.55f }, SLOTS_DETAILS_FRAME_SIZE = { 0.9f, 0.3f };
constexpr float SLOTS_FIRST_COLUMN = 0.108f, SLOTS_SECOND_COLUMN = 0.5f, SLOTS_HEADING_INSET = 0.01f;
constexpr float SLOTS_HEADINGS_Y = 0.17f, SLOTS_SAVE_HEADINGS_Y = 0.18f;
constexpr float SLOTS_ROW_TEXT_SIZE = 1.0f;

enum Slots_DetailRow // of the compact grid
{
    SLOTS_ROW_MISSION = 9,
    SLOTS_ROW_SAVES_LEFT,
    SLOTS_ROW_DIFFICULTY,
    SLOTS_ROW_FAME
};

void Slots_StartDialog( int iTitle, int iDialog, Tovak_Menu_Id eDialogMenu )
{
    Tovak_Menu_System::StartDialogById( iTitle, iTitle + 1, iDialog, eDialogMenu );
}

Tovak_Game_Mode_Type Slots_GetMode()
{
    return Tovak_Menu_System::AreInGameMenusActive() ? Tovak_Game_Mode::GetGameModeType()
                                                     : Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions.m_eGameModeType;
}
}

// ---- The list ----

void Tovak_Menu_SaveSlots::BuildPage( Tovak_Menu_Caption xAction, bool bSaves )
{
    m_bSaves = bSaves;
    Tovak_Menu_System::AddTitle( *this );
    for ( const auto& [iText, fX] :
          { std::pair( SLOTS_TEXT_MISSION_HEADING, SLOTS_FIRST_COLUMN ), { SLOTS_TEXT_SAVED_HEADING, SLOTS_SECOND_COLUMN } } )
    {
        Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( iText ),
                                    { fX + SLOTS_HEADING_INSET, bSaves ? SLOTS_SAVE_HEADINGS_Y : SLOTS_HEADINGS_Y },
                                    TOVAK_MENU_TEXT_SIZE_BUTTON, TOVAK_MENU_FORMAT_TOP_LEFT );
    }
    m_pxSlotList = m_pxMenu->Add<Tovak_Menu_ListBox_Ruled>( SLOTS_LIST_POSITION, SLOTS_LIST_SIZE, SLOTS_ROW_TEXT_SIZE );
    m_pxSlotList->SetColours( TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_WHITE,
                              TOVAK_MENU_COLOUR_UNSELECTABLE_ROW );
    m_pxSlotList->SetFlashing( Tovak_Menu_System::AreInGameMenusActive(), true, TOVAK_MENU_FLASH_SECONDS );
    m_pxSlotList->m_bAlwaysShowSelection = true; // the button acts on it
    Tovak_Menu_System::AddListScrollBar( *this, *m_pxSlotList );

    m_pxMission = AddDetail( SLOTS_TEXT_MISSION, SLOTS_ROW_MISSION );
    m_pxSavesLeft = bSaves ? AddDetail( SLOTS_TEXT_SAVES_LEFT, SLOTS_ROW_SAVES_LEFT ) : nullptr;
    m_pxDifficulty = AddDetail( SLOTS_TEXT_DIFFICULTY, SLOTS_ROW_DIFFICULTY );
    m_pxFame = AddDetail( SLOTS_TEXT_FAME, SLOTS_ROW_FAME );
    m_pxEmptyNotice = Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( SLOTS_TEXT_EMPTY_NOTICE ),
                                                  { TOVAK_MENU_COLUMN_CENTRE, Tovak_Menu_GetRowY( SLOTS_ROW_SAVES_LEFT, true ) },
                                                  TOVAK_MENU_TEXT_SIZE_COMPACT, TOVAK_MENU_FORMAT_TOP_CENTRE );

    Mireo_Menu_Item* const pxBack = AddButton( TOVAK_MENU_BACK_BUTTON );
    Mireo_Menu_Item* const pxAction =
        AddButton( { PLACE_POSITION, BUTTON_POSITION_RIGHT, xAction, Tovak_Menu_Operation::Data( ELEMENT_CHOSEN ), AS_FORWARD } );
    LinkLeftAndRight( { pxBack, pxAction }, RING );
    m_pxSlotList->SetLinks( nullptr, nullptr, pxBack, pxAction ); // the pointer may have left the focus there
    AddList( *m_pxSlotList, nullptr );                            // a row only chooses
    SetFocusedGadget( pxAction );

    m_pxMenu->Add<Tovak_Menu_Item_Frame>( SLOTS_LIST_FRAME_POSITION, SLOTS_LIST_FRAME_SIZE );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( SLOTS_DETAILS_FRAME_POSITION, SLOTS_DETAILS_FRAME_SIZE );
}

Tovak_Menu_Item_Value* Tovak_Menu_SaveSlots::AddDetail( int iLabelText, int iRow )
{
    const float fY = Tovak_Menu_GetRowY( iRow, true );
    auto* const pxValue = m_pxMenu->Add<Tovak_Menu_Item_Value>( Mireo_Vector_2{ SLOTS_SECOND_COLUMN, fY },
                                                                TOVAK_MENU_TEXT_SIZE_COMPACT, TOVAK_MENU_FORMAT_TOP_LEFT );
    m_apxDetails.push_back( pxValue );
    m_apxDetails.push_back( Tovak_Menu_System::AddText( *this, Mireo_LocalisedText::GetText( iLabelText ),
                                                        { SLOTS_FIRST_COLUMN, fY }, TOVAK_MENU_TEXT_SIZE_COMPACT,
                                                        TOVAK_MENU_FORMAT_TOP_LEFT ) );
    return pxValue;
}

void Tovak_Menu_SaveSlots::RefreshItems()
{
    m_pxSlotList->Clear();
    if ( !GetProfile() )
        return;

    GetProfile()->ValidateSaveSlots();
    m_xQuickSave = m_bSaves ? std::nullopt : Tovak_Save_Game::FindQuickSave( GetProfile()->m_iIndex, Slots_GetMode() );
    if ( m_xQuickSave )
        AddSlot( TOVAK_QUICK_SAVE_SLOT );
    for ( int iSlot = 0; iSlot < TOVAK_SAVE_SLOTS_PER_SET; ++iSlot )
        AddSlot( iSlot );
    m_pxSlotList->SetSelectedIndex( 0 );
}

void Tovak_Menu_SaveSlots::AddSlot( int iSlot )
{
    auto* const pxRow = m_pxSlotList->AddRow<Tovak_Menu_ListRow_Mission>();
    if ( const Tovak_Save_Game_Info* const pxInfo = FindInfo( iSlot ) )
        pxRow->Set( pxInfo->m_iMission, pxInfo->m_xDate, iSlot == TOVAK_QUICK_SAVE_SLOT );
    else
        pxRow->SetEmpty();
}

void Tovak_Menu_SaveSlots::Update()
{
    ShowSlot();
    Tovak_Menu::Update();
}

void Tovak_Menu_SaveSlots::ShowSlot()
{
    const Tovak_Save_Game_Info* const pxInfo = FindInfo( GetSelectedSlot() );
    m_pxEmptyNotice->m_bHidden = pxInfo != nullptr;
    for ( Mireo_Menu_Item* const pxItem : m_apxDetails )
        pxItem->SetAvailable( pxInfo != nullptr );
    if ( !pxInfo )
        return;

    m_pxMission->SetText( Tovak_Menu_System::AreInGameMenusActive()
                              ? Tovak_Mission_System::GetMissionNameText( pxInfo->m_iMission )
                              : Tovak_Mission_System::GetMissionText( pxInfo->m_iMission ) );
    m_pxDifficulty->SetText( Mireo_LocalisedText::GetText( SLOTS_TEXT_FIRST_DIFFICULTY + pxInfo->m_iDifficulty ) );
    m_pxFame->Print( u"%d", pxInfo->m_iPointsOfFame );
    if ( m_pxSavesLeft )
        m_pxSavesLeft->Print( u"%d", Tovak_PointsOfFame::FREE_SAVES -
                                         std::clamp( pxInfo->m_iSavesInMission, 0, Tovak_PointsOfFame::FREE_SAVES ) );
}

Tovak_ProfileData* Tovak_Menu_SaveSlots::GetProfile()
{
    return Tovak_Game_Profile_Manager::GetProfile( Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex[0] );
}

int Tovak_Menu_SaveSlots::GetSelectedSlot() const
{
    return m_pxSlotList->GetSelectedIndex() - ( m_xQuickSave ? 1 : 0 );
}

bool Tovak_Menu_SaveSlots::RefuseWithoutSaves( int iDialog )
{
    const bool bNone = GetProfile() && GetProfile()->m_iNumberOfSaves == 0 &&
                       !Tovak_Save_Game::FindQuickSave( GetProfile()->m_iIndex, Slots_GetMode() );
    if ( bNone )
        Slots_StartDialog( SLOTS_TEXT_NO_SAVES, iDialog, TOVAK_MENU_DIALOG_OK );
    return bNone;
}

const Tovak_Save_Game_Info* Tovak_Menu_SaveSlots::FindInfo( int iSlot ) const
{
    if ( iSlot == TOVAK_QUICK_SAVE_SLOT && m_xQuickSave )
        return &*m_xQuickSave;
    const Tovak_ProfileData* const pxProfile = GetProfile();
    const bool bUsed =
        pxProfile && Tovak_ProfileData::IsSaveSlotIndexValid( iSlot ) && pxProfile->IsSaveSlotUsed( iSlot, Slots_GetMode() );
    return bUsed ? pxProfile->GetSaveSlotInfo( iSlot, Slots_GetMode() ) : nullptr;
}

// ---- Saving ----

void Tovak_Menu_SaveGame::Build()
{
    BuildPage( PAGE_TEXT_SAVE, true );
}

void Tovak_Menu_SaveGame::OnEnter( bool bBack )
{
    Tovak_Menu::OnEnter( bBack );
    if ( MIREO_VERIFY( GetProfile(), "No profile." ) && GetProfile()->m_iSavesInMission >= Tovak_PointsOfFame::FREE_SAVES )
        Slots_StartDialog( SLOTS_TEXT_MANY_SAVES, SLOTS_DIALOG_MANY_SAVES, TOVAK_MENU_DIALOG_OK );
}

void Tovak_Menu_SaveGame::HandleDataElement( int iData )
{
    if ( !MIREO_VERIFY( iData == ELEMENT_CHOSEN, "Invalid data element" ) )
        return;
    if ( const Tovak_Save_Game_Info* const pxInfo = FindSelectedInfo() )
        AskToOverwrite( *pxInfo );
    else
        Tovak_Platform_Menu::SaveToSlot( GetSelectedSlot(), m_bEndOfMission );
}

void Tovak_Menu_SaveGame::AskToOverwrite( const Tovak_Save_Game_Info& xInfo )
{
    const Mireo_UnicodeChar* const wszMission = Tovak_Mission_System::GetMissionNameText( xInfo.m_iMission );
    Mireo_UnicodeChar wszBody[200];
    Mireo_String::Format( wszBody, Mireo_LocalisedText::GetText( SLOTS_TEXT_OVERWRITE_QUESTION + 1 ),
                          wszMission ? wszMission : u"", Mireo_Time_System::GetTimeString( xInfo.m_xDate ),
                          Mireo_Time_System::GetDateString( xInfo.m_xDate, MIREO_DATE_STYLE_NUMBERS ) );
    Tovak_Menu_System::StartDialog( Mireo_LocalisedText::GetText( SLOTS_TEXT_OVERWRITE_QUESTION ), wszBody, SLOTS_DIALOG_CONFIRM,
                                    TOVAK_MENU_DIALOG_YES_NO );
}

void Tovak_Menu_SaveGame::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    if ( iDialog == SLOTS_DIALOG_CONFIRM && eAnswer != TOVAK_MENU_ANSWER_DECLINED )
        Tovak_Platform_Menu::SaveToSlot( GetSelectedSlot(), m_bEndOfMission );
    else if ( iDialog == Tovak_Platform_Menu::DIALOG_SAVED || iDialog == Tovak_Platform_Menu::DIALOG_SAVE_FAILED )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_NEXT );
}

// ---- Loading over a game ----

void Tovak_Menu_LoadGame::Build()
{
    if ( Tovak_Menu_System::GetOpenSet() == TOVAK_MENU_SET_INTERMAP )
        m_eBackMenu = TOVAK_MENU_INTERMAP;
    BuildPage( PAGE_TEXT_LOAD, false );
}

void Tovak_Menu_LoadGame::OnEnter( bool bBack )
{
    if ( !RefuseWithoutSaves( SLOTS_DIALOG_NO_SAVES ) )
        Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_LoadGame::HandleDataElement( int iData )
{
    if ( iData == ELEMENT_CHOSEN && FindSelectedInfo() )
        Slots_StartDialog( SLOTS_TEXT_LOAD_QUESTION, SLOTS_DIALOG_CONFIRM, TOVAK_MENU_DIALOG_YES_NO );
}

void Tovak_Menu_LoadGame::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    if ( iDialog == Tovak_Platform_Menu::DIALOG_LOAD_FAILED || iDialog == SLOTS_DIALOG_NO_SAVES )
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_BACK );
    else if ( MIREO_VERIFY( iDialog == SLOTS_DIALOG_CONFIRM, "Unrecognised response from dialog" ) &&
              eAnswer != TOVAK_MENU_ANSWER_DECLINED )
        Tovak_Platform_Menu::LoadFromSlot( GetSelectedSlot() );
}

// ---- Loading in the front end ----

void Tovak_Menu_FrontendLoadGame::Build()
{
    BuildPage( PAGE_TEXT_LOAD, false );
}

void Tovak_Menu_FrontendLoadGame::OnEnter( bool bBack )
{
    if ( !RefuseWithoutSaves( Tovak_Platform_Menu::DIALOG_LOAD_FAILED ) )
        Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_FrontendLoadGame::HandleDataElement( int iData )
{
    if ( iData == ELEMENT_CHOSEN && FindSelectedInfo() )
        Tovak_Platform_Menu::LoadFromSlotFrontEnd( GetSelectedSlot() );
}

void Tovak_Menu_FrontendLoadGame::HandleDialogReturn( int iDialog, Tovak_Menu_Answer eAnswer )
{
    if ( iDialog == Tovak_Platform_Menu::DIALOG_LOAD_FAILED )
        RunStandardCallback( TOVAK_MENU_CALLBACK_BACK );
    else
        Tovak_Menu::HandleDialogReturn( iDialog, eAnswer );
}
