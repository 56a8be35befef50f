/*
 * Runs two pages of a network game: one calls a vote or casts one, the other lets the host change
 * the map at once. Both fill a shared list whose rows carry a value, a player's GUID or a mission
 * index, which GetChosen reads back when the button sends its data element. The vote page asks the
 * voting system at each Update, reduces the answer to a small View and touches its items only when
 * that View differs from the shown one. Build must run first, since the other methods use the
 * items it creates without a check.
 */
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Vote.h"

#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Options.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Value.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_System.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"

namespace
{
constexpr int TEXT_VOTE = 699, TEXT_VOTE_TO = 700, TEXT_WHICH_PLAYER = 701, TEXT_WHICH_MAP = 711;
constexpr int TEXT_CALL_VOTE = 702, TEXT_VOTE_YES = 703, TEXT_CALLED_BY = 705;
constexpr int TEXT_CHANGE_MAP = 697, TEXT_PLAY_MAP = 1684, TEXT_HINT = 1656;

// By kind.
constexpr std::array<int, TOVAK_VOTING_NUM_VOTE_TYPES> VOTE_KIND_TEXTS = { 698, TEXT_CHANGE_MAP };
// m_eVoteKind indexes these tables directly, so their entries must keep the order of the vote
// types.
constexpr std::array<int, TOVAK_VOTING_NUM_VOTE_TYPES> VOTE_RUNNING_TEXTS = { 704, 707 };
constexpr std::array<int, TOVAK_VOTING_NUM_VOTE_TYPES> VOTE_SUBJECT_TEXTS = { 706, 708 };

// Each page has just this one data element, so their handlers ignore the number they are given.
constexpr int VOTE_ELEMENT_CHOSEN = 0;

constexpr float VOTE_KIND_WIDTH = 0.25f;
constexpr float VOTE_HEADING_Y = 0.325f, VOTE_STARTER_Y = 0.4f, VOTE_SUBJECT_Y = 0.5f, VOTE_HINT_Y = 0.8f;
constexpr Mireo_Vector_2 VOTE_LIST_POSITION = { 0.25f, 0.4f }, VOTE_LIST_SIZE = { 0.5f, 0.3f };
constexpr Mireo_Vector_2 VOTE_PANEL_POSITION = { 0.175f, 0.325f }, VOTE_PANEL_SIZE = { 0.65f, 0.45f };

// The lists offer the maps of other modes too; which a game can be played on is the server's to judge.
constexpr uint32_t VOTE_MAP_MODES = TOVAK_GAME_MODES_NETWORKED & ~TOVAK_GAME_MODES_COOP;

Mireo_Menu_Item_Text* Vote_AddLine( Tovak_Menu& xMenu, int iTextID, float fY )
{
    return Tovak_Menu_System::AddText( xMenu, Mireo_LocalisedText::GetText( iTextID ), { TOVAK_MENU_COLUMN_CENTRE, fY },
                                       TOVAK_MENU_TEXT_SIZE_SMALL, TOVAK_MENU_FORMAT_CENTRE );
}

Tovak_Menu_Item_Value* Vote_AddValue( Tovak_Menu& xMenu, float fY )
{
    return xMenu.m_pxMenu->Add<Tovak_Menu_Item_Value>( Mireo_Vector_2{ TOVAK_MENU_COLUMN_CENTRE, fY }, TOVAK_MENU_TEXT_SIZE_SMALL,
                                                       TOVAK_MENU_FORMAT_CENTRE );
}

// Without a player entity this gives the unregistered GUID, so callers can compare and pass it on
// without a null test.
uint32_t Vote_GetLocalPlayer()
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    return pxPlayer ? pxPlayer->GetGuid() : MIREO_GUID_UNREGISTERED;
}

// An unknown player yields an empty text and never null. ShowRunningVote prints the result and
// also takes the empty text as the sign to hide the starter's line.
const Mireo_UnicodeChar* Vote_GetName( uint32_t uPlayer )
{
    const Tovak_Client_Record* const pxClient = Tovak_Game_Client::GetClients().FindClientInfo( uPlayer, true );
    return pxClient ? pxClient->m_wszName : u"";
}

// The empty text stands in for a missing name, because AddMaps and ShowRunningVote pass the result
// to a %s.
const Mireo_UnicodeChar* Vote_GetMapName( int eMission )
{
    const Mireo_UnicodeChar* const wszName = Tovak_Mission_System::GetMissionNameText( eMission );
    return wszName ? wszName : u"";
}
}

// ---- The list

void Tovak_Menu_MP_ListPage::BuildList()
{
    // Build of the derived page has to call this before it links anything, as the links need
    // m_pxList.
    m_pxList = m_pxMenu->Add<Tovak_Menu_ListBox>( VOTE_LIST_POSITION, VOTE_LIST_SIZE, TOVAK_MENU_TEXT_SIZE_SMALL );
    m_pxList->SetColours( TOVAK_MENU_COLOUR_WHITE, TOVAK_MENU_COLOUR_NORMAL, TOVAK_MENU_COLOUR_WHITE,
                          TOVAK_MENU_COLOUR_UNSELECTABLE_ROW );
    m_pxList->SetFlashing( true, true, TOVAK_MENU_FLASH_SECONDS );
    m_pxList->m_bAlwaysShowSelection = true; // the button acts on it
}

void Tovak_Menu_MP_ListPage::LinkList( Mireo_Menu_Item* pxBack, Mireo_Menu_Item* pxAction )
{
    AddList( *m_pxList, nullptr );
    LinkLeftAndRight( { pxBack, pxAction }, RING );
    // These links go one way: left or right leaves the list for a button, while the ring above
    // leads from one button only to the other.
    m_pxList->m_pxLeft = pxBack;
    m_pxList->m_pxRight = pxAction;
}

// Up leads into it from below, and so to its last row.
void Tovak_Menu_MP_ListPage::Update()
{
    // The exchange stores the new state and returns the old one, so an entry into the list is
    // noticed in one update only.
    const bool bWasInList = std::exchange( m_bInList, m_pxMenu->GetSelectedItem() == m_pxList );
    // Coming in with Down selects row 0, and with Up the last one, row 4 of 5. If neither key is
    // pressed, as when the pointer moves the focus, the selection stays as it was.
    if ( m_bInList && !bWasInList && Tovak_Menu_System::IsActionPressed( MIREO_MENU_INPUT_UP | MIREO_MENU_INPUT_DOWN ) )
        m_pxList->SetSelectedIndex( Tovak_Menu_System::IsActionPressed( MIREO_MENU_INPUT_UP ) ? m_pxList->GetNumberOfItems() - 1
                                                                                              : 0 );
    Tovak_Menu::Update();
}

void Tovak_Menu_MP_ListPage::AddRow( const Mireo_UnicodeChar* wszText, int iValue )
{
    auto* const pxRow = m_pxList->AddRow<Tovak_Menu_ListRow_Text>( wszText );
    pxRow->m_bShadow = true;
    // GetChosen returns this value, so a row that held -1 would count as nothing chosen.
    pxRow->m_iValue = iValue;
}

// Goes through the missions twice, first for the maps of the running mode and then for the others,
// so a map lands in exactly one pass. If maps 0 to 3 can all be offered and 1 and 3 suit the
// running mode, the rows are 1, 3, 0, 2, the first two with a star.
void Tovak_Menu_MP_ListPage::AddMaps( int eExcept )
{
    for ( const bool bOfThisMode : { true, false } )
    {
        for ( int eMission = 0; eMission < TOVAK_NUMBER_OF_MISSIONS; ++eMission )
        {
            if ( eMission == eExcept || !Tovak_Mission_System::IsMissionAvailableInMode( eMission, VOTE_MAP_MODES ) ||
                 Tovak_Mission_System::IsMissionAvailableInMode( eMission, Tovak_Game_Mode::GetGameModeType() ) != bOfThisMode )
                continue;

            Mireo_UnicodeChar wszName[80];
            Mireo_String::Format( wszName, bOfThisMode ? u"%s (*)" : u"%s", Vote_GetMapName( eMission ) );
            AddRow( wszName, eMission );
        }
    }
}

int Tovak_Menu_MP_ListPage::GetChosen() const
{
    // The cast holds because AddRow makes only rows of this type; another kind of row in this list
    // would break it.
    const auto* const pxRow = static_cast<const Tovak_Menu_ListRow_Text*>( m_pxList->GetSelectedItem() );
    return pxRow ? pxRow->m_iValue : NOTHING_CHOSEN;
}

// ---- Votes

void Tovak_Menu_MP_Vote::Build()
{
    Tovak_Menu_System::AddTitle( *this )->SetText( Mireo_LocalisedText::GetText( TEXT_VOTE ) );

    m_pxKind =
        AddGadget<Tovak_Menu_Gadget_OptionSelector>( *m_pxMenu->Add<Mireo_Menu_Item_Text>(), m_eVoteKind, VOTE_KIND_TEXTS );
    Tovak_Menu_System::SetUpButtonGadget( *m_pxKind, *this, 2, STYLE_COMPACT | STYLE_TWO_COLUMNS );
    static_cast<Mireo_Menu_Item_Text*>( m_pxKind->GetItem() )->SetText( Mireo_LocalisedText::GetText( TEXT_VOTE_TO ) );
    Tovak_Menu_System::CreateGadgetArrows( *m_pxKind, *this, VOTE_KIND_WIDTH );

    m_pxHeading = Vote_AddLine( *this, TEXT_WHICH_PLAYER, VOTE_HEADING_Y );
    // This line and the next lie at heights that the list also covers, so ShowView shows them only
    // while a vote runs.
    m_pxStarter = Vote_AddValue( *this, VOTE_STARTER_Y );
    m_pxSubject = Vote_AddValue( *this, VOTE_SUBJECT_Y );
    m_pxHint = Vote_AddLine( *this, TEXT_HINT, VOTE_HINT_Y );
    BuildList();

    // One button both calls a vote and casts one: ShowView changes its caption, and
    // HandleDataElement picks the action.
    m_pxVote = AddButton( { PLACE_STANDARD,
                            STANDARD_BUTTON_START,
                            Tovak_Menu_Caption::Localised( TEXT_CALL_VOTE ),
                            { TOVAK_MENU_OP_DATA_GOTO, TOVAK_MENU_INGAME, VOTE_ELEMENT_CHOSEN } } );
    m_pxBack = AddButton( TOVAK_MENU_BACK_BUTTON );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( VOTE_PANEL_POSITION, VOTE_PANEL_SIZE );

    m_eBackMenu = TOVAK_MENU_INGAME;
    LinkUpAndDown( { m_pxKind, m_pxList, m_pxVote }, RING );
    LinkList( m_pxBack, m_pxVote );
    // Back is not part of the vertical ring, so it needs its own ways up and down.
    m_pxBack->m_pxUp = m_pxList;
    m_pxBack->m_pxDown = m_pxKind->GetItem();
    SetFocusedGadget( m_pxKind );
}

void Tovak_Menu_MP_Vote::RefreshItems()
{
    // This has to come first, as it renews m_xShown, from which the focus is chosen. The focus
    // goes to Back when he may not vote, because the vote button is then unavailable.
    ShowView();
    SetFocusedGadget( !m_xShown.m_bRunning ? Tovak_Menu_Element( m_pxKind ) : m_xShown.m_bMayVote ? m_pxVote : m_pxBack );
}

void Tovak_Menu_MP_Vote::ShowView()
{
    m_xShown = GetView();
    // A running vote overrides the kind chosen on the page. ShowRunningVote depends on this when
    // it indexes its texts and the starters.
    m_eVoteKind = m_xShown.m_eKind;

    m_pxKind->SetHidden( m_xShown.m_bRunning );
    m_pxKind->SetEnabled( !m_xShown.m_bRunning );
    m_pxList->SetAvailable( !m_xShown.m_bRunning );
    m_pxHint->m_bHidden = m_xShown.m_bRunning || m_xShown.m_eKind != TOVAK_VOTING_TYPE_PLAYER;
    m_pxStarter->m_bHidden = m_pxSubject->m_bHidden = !m_xShown.m_bRunning;
    m_pxVote->SetAvailable( m_xShown.m_bMayVote );
    m_pxVote->SetText( Mireo_LocalisedText::GetText( m_xShown.m_bRunning ? TEXT_VOTE_YES : TEXT_CALL_VOTE ) );
    // Must stay last: ShowRunningVote may hide the starter's line, which was made visible just
    // above.
    m_xShown.m_bRunning ? ShowRunningVote() : ShowChoice();
}

void Tovak_Menu_MP_Vote::ShowChoice()
{
    const bool bPlayers = m_eVoteKind == TOVAK_VOTING_TYPE_PLAYER;
    m_pxKind->Refresh();
    m_pxHeading->SetText( Mireo_LocalisedText::GetText( bPlayers ? TEXT_WHICH_PLAYER : TEXT_WHICH_MAP ) );
    // GUIDs and mission indices share the same row value, so rows of the former kind must go
    // before new ones are added.
    m_pxList->Clear();
    bPlayers ? AddPlayers() : AddMaps( TOVAK_MISSION_NULL );
}

// Leaves out the local player and the host, so neither can be picked for a kick. The GUID is
// stored as an int and cast back in HandleDataElement, which keeps its bits.
void Tovak_Menu_MP_Vote::AddPlayers()
{
    for ( const Tovak_Client_Record& xClient : Tovak_Game_Client::GetClients().GetActiveClients() )
    {
        if ( xClient.m_uGuid != Vote_GetLocalPlayer() &&
             xClient.m_uGuid != Tovak_Multiplayer_Voting_System::GetState().m_uHostPlayer )
            AddRow( xClient.m_wszName, static_cast<int>( xClient.m_uGuid ) );
    }
}

void Tovak_Menu_MP_Vote::ShowRunningVote()
{
    const Tovak_Voting_State& xState = Tovak_Multiplayer_Voting_System::GetState();
    m_pxHeading->SetText( Mireo_LocalisedText::GetText( VOTE_RUNNING_TEXTS[m_eVoteKind] ) );
    const Mireo_UnicodeChar* const wszStarter = Vote_GetName( xState.m_auStarter[m_eVoteKind] );
    m_pxStarter->m_bHidden = *wszStarter == 0; // he has left
    m_pxStarter->Print( u"%s %s", Mireo_LocalisedText::GetText( TEXT_CALLED_BY ), wszStarter );
    m_pxSubject->Print( u"%s %s", Mireo_LocalisedText::GetText( VOTE_SUBJECT_TEXTS[m_eVoteKind] ),
                        m_eVoteKind == TOVAK_VOTING_TYPE_PLAYER ? Vote_GetName( xState.m_uKickTarget )
                                                                : Vote_GetMapName( xState.m_eMission ) );
}

// Two may run at a time. The one in which he may still vote goes first; if that is both, the one that he is reading.
Tovak_Menu_MP_Vote::View Tovak_Menu_MP_Vote::GetView() const
{
    using Votes = Tovak_Multiplayer_Voting_System;
    const uint32_t uPlayer = Vote_GetLocalPlayer();
    // This is the result if no vote runs: the kind chosen on the page, with the button available.
    View xView = { m_eVoteKind };
    for ( const Tovak_Vote_Type eVote : { TOVAK_VOTING_TYPE_PLAYER, TOVAK_VOTING_TYPE_MAP } )
    {
        if ( !Votes::IsVoteActive( eVote ) )
            continue;

        // The player whom a kick vote is about has no say in it.
        const bool bAboutHim = eVote == TOVAK_VOTING_TYPE_PLAYER && Votes::GetState().m_uKickTarget == uPlayer;
        const bool bMayVote = !bAboutHim && !Votes::HasVoted( eVote, uPlayer );
        const bool bReading = m_xShown.m_bRunning && m_xShown.m_eKind == eVote;
        // The first running vote is taken as it comes; the second replaces it only if he may vote
        // in it and either reads it now or may not vote in the first. If both are open to him and
        // he reads the map vote, the map vote wins. If he has voted in both, the player vote
        // stays.
        if ( !xView.m_bRunning || ( bMayVote && ( bReading || !xView.m_bMayVote ) ) )
            xView = { eVote, true, bMayVote };
    }
    return xView;
}

void Tovak_Menu_MP_Vote::Update()
{
    Tovak_Menu_MP_ListPage::Update();
    const View xView = GetView();
    // These two changes hide or disable items that may have the focus, so the focus is set anew. A
    // change of kind alone redraws the page and leaves the focus where it is.
    if ( xView.m_bRunning != m_xShown.m_bRunning || xView.m_bMayVote != m_xShown.m_bMayVote )
        RefreshItems();
    else if ( xView != m_xShown )
        ShowView();
}

void Tovak_Menu_MP_Vote::HandleDataElement( int /*iData*/ )
{
    using Votes = Tovak_Multiplayer_Voting_System;
    const uint32_t uPlayer = Vote_GetLocalPlayer();
    // Goes by the view last shown, from which the button's caption was also set. With no vote
    // running and no row selected, nothing is sent.
    if ( m_xShown.m_bRunning )
        Votes::CastVote( Tovak_Vote_Type{ m_eVoteKind }, uPlayer );
    else if ( GetChosen() != NOTHING_CHOSEN )
        m_eVoteKind == TOVAK_VOTING_TYPE_PLAYER ? Votes::StartKickVote( uPlayer, static_cast<uint32_t>( GetChosen() ) )
                                                : Votes::StartMapVote( uPlayer, GetChosen() );
}

// ---- The host's choice

void Tovak_Menu_MP_HostMissions::Build()
{
    Tovak_Menu_System::AddTitle( *this )->SetText( Mireo_LocalisedText::GetText( TEXT_CHANGE_MAP ) );
    Vote_AddLine( *this, TEXT_WHICH_MAP, VOTE_HEADING_Y );
    Vote_AddLine( *this, TEXT_HINT, VOTE_HINT_Y );
    BuildList();

    Mireo_Menu_Item* const pxPlay =
        AddButton( { PLACE_STANDARD, STANDARD_BUTTON_START, Tovak_Menu_Caption::Localised( TEXT_PLAY_MAP ),
                     Tovak_Menu_Operation::Data( VOTE_ELEMENT_CHOSEN ) } );
    Mireo_Menu_Item* const pxBack = AddButton( TOVAK_MENU_BACK_BUTTON );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( VOTE_PANEL_POSITION, VOTE_PANEL_SIZE );

    m_eBackMenu = TOVAK_MENU_INGAME;
    LinkUpAndDown( { m_pxList, pxPlay }, RING );
    LinkList( pxBack, pxPlay );
    // Back stands outside the ring of list and play button, so both directions lead from it to the
    // list.
    pxBack->m_pxUp = pxBack->m_pxDown = m_pxList;
    SetFocusedGadget( m_pxList );
}

void Tovak_Menu_MP_HostMissions::RefreshItems()
{
    m_pxList->Clear();
    // The map being played is left out, so the host can only change to another one.
    AddMaps( Tovak_Mission_System::GetCurrentMission() );
}

void Tovak_Menu_MP_HostMissions::HandleDataElement( int /*iData*/ )
{
    // Without a selected row the page stays open, since the menus are left only after a map has
    // been handed over.
    if ( GetChosen() == NOTHING_CHOSEN )
        return;

    Tovak_Game_Server_Network::SetVotedMap( GetChosen() );
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
}
