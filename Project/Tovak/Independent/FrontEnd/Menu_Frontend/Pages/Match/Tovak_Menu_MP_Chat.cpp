/*
 * Lets the player write a chat message and send it to everybody, to the team or to one chosen
 * player. Build() makes the gadgets that the other methods use, so it has to run first. Each
 * update then compares the list of players with the active clients, and the send button ends in
 * HandleDataElement(). m_auPlayers and m_apwszNames run in parallel, and m_iAddressee is an index
 * into both.
 */
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_MP_Chat.h"

#include "Core/Mireo_LocalisedText.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_OptionPage.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Tovak_Platform_Menu.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Multiplayer/Tovak_Game_Client.h"

namespace
{
constexpr int CHAT_ELEMENT_SEND = 1;

// Without teams the middle choice is missing, so index 1 means the team in one list and a single
// player in the other. GetMode() sorts this out and must be kept in step.
constexpr int s_aiTeamGameScopes[] = { 682, 683, 684 }, s_aiPlainScopes[] = { 682, 684 };
constexpr int TEXT_SEND_TO = 687, TEXT_TITLE = 688, TEXT_PLAYER = 690, TEXT_SEND = 695, TEXT_TYPE_HERE = 696;

enum Chat_Row
{
    CHAT_ROW_SCOPE = 1,
    CHAT_ROW_ADDRESSEE,
    CHAT_ROW_TEXT
};
constexpr float CHAT_VALUE_WIDTH = 0.3f;
constexpr Mireo_Vector_2 CHAT_FRAME_POSITION = { 0.1f, 0.15f }, CHAT_FRAME_SIZE = { 0.8f, 0.3f };

constexpr Tovak_Menu_Button s_xChatSend = { PLACE_STANDARD, STANDARD_BUTTON_ACCEPT, Tovak_Menu_Caption::Localised( TEXT_SEND ),
                                            Tovak_Menu_Operation::Data( CHAT_ELEMENT_SEND ), AS_FORWARD };
}

void Tovak_Menu_MP_Chat::Build()
{
    Tovak_Menu_System::AddTitle( *this )->SetText( Mireo_LocalisedText::GetText( TEXT_TITLE ) );
    // Returns the gadget so that it can be created and placed in one expression.
    const auto fnPlace = [&]( Tovak_Menu_Gadget* pxGadget, int iRow, int iLabelText ) {
        Tovak_Menu_System::SetUpButtonGadget( *pxGadget, *this, iRow, STYLE_TWO_COLUMNS | STYLE_FRAME );
        Tovak_Menu_System::CreateGadgetArrows( *pxGadget, *this, CHAT_VALUE_WIDTH );
        Tovak_Menu_OptionRows::SetLabel( *pxGadget, iLabelText );
        return pxGadget;
    };
    const bool bTeams = Tovak_Game_Mode::IsTeamGame();
    // The arrays differ in length and so in type; the explicit span gives both branches a common
    // one.
    Tovak_Menu_Gadget* const pxScope = fnPlace(
        AddGadget<Tovak_Menu_Gadget_OptionSelector>( *m_pxMenu->Add<Mireo_Menu_Item_Text>(), m_iScope,
                                                     bTeams ? std::span<const int>( s_aiTeamGameScopes ) : s_aiPlainScopes ),
        CHAT_ROW_SCOPE, TEXT_SEND_TO );
    // Kept as a member because Update() hides it and ListPlayers() gives it new names.
    m_pxAddressee =
        AddGadget<Tovak_Menu_Gadget_TextOptionSelector>( *m_pxMenu->Add<Mireo_Menu_Item_Text>(), m_iAddressee, m_apwszNames );
    fnPlace( m_pxAddressee, CHAT_ROW_ADDRESSEE, TEXT_PLAYER );

    // Made ahead of the text entry, which takes the send button as an argument.
    Mireo_Menu_Item_Button* const pxSend = AddButton( s_xChatSend );
    Mireo_Menu_Item_Button* const pxBack = AddButton( TOVAK_MENU_BACK_BUTTON );
    m_pxEntry = Tovak_Platform_Menu::CreateTextEntryGadget( *this, Tovak_Menu_Item_TextEntry::Create( *m_pxMenu ), CHAT_ROW_TEXT,
                                                            pxSend, m_awcText, true );
    Tovak_Menu_OptionRows::SetLabel( *m_pxEntry, TEXT_TYPE_HERE );
    LinkUpAndDown( { pxScope, m_pxAddressee, m_pxEntry, pxSend, pxBack }, RING );
    LinkLeftAndRight( { pxBack, pxSend }, RING );
    m_pxMenu->Add<Tovak_Menu_Item_Frame>( CHAT_FRAME_POSITION, CHAT_FRAME_SIZE );
}

void Tovak_Menu_MP_Chat::OnEnter( bool bBack )
{
    // Comes before the base class's work, so that the page opens with current names.
    ListPlayers();
    m_pxEntry->SetText( u"" );
    Tovak_Menu::OnEnter( bBack );
}

void Tovak_Menu_MP_Chat::Update()
{
    ListPlayers();
    // The choice of a player matters only when the message is for one.
    m_pxAddressee->SetHidden( GetMode() != MIREO_CHAT_ONE_PLAYER );
    Tovak_Menu::Update();
}

void Tovak_Menu_MP_Chat::HandleDataElement( int iData )
{
    using Chat = Mireo_Multiplayer_Comms_System;
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    // A press that can't be served is ignored and leaves the text alone, so the player can try
    // again once the delay is over.
    if ( iData != CHAT_ELEMENT_SEND || !pxPlayer || Chat::GetSendDelay() > 0.0f || !m_awcText[0] )
        return;
    // As size_t a negative index becomes huge, so this one test covers both ends and an empty
    // list.
    const bool bListed = size_t( m_iAddressee ) < m_auPlayers.size();
    // The entry is emptied only if the message was accepted.
    if ( Chat::SendText( pxPlayer->GetGuid(), GetMode(), m_awcText.data(),
                         bListed ? m_auPlayers[m_iAddressee] : MIREO_GUID_UNREGISTERED ) )
        m_pxEntry->SetText( u"" );
}

// The names are those of their records, which stay where they are until another player takes one. What was meant for somebody who
// has left must go to nobody else.
void Tovak_Menu_MP_Chat::ListPlayers()
{
    auto xClients = Tovak_Game_Client::GetClients().GetActiveClients();
    // Runs on every update, so it stops early while the same players stand in the same order.
    if ( std::ranges::equal( xClients, m_auPlayers, {}, &Tovak_Client_Record::m_uGuid ) )
        return;

    // Remembers the player rather than the index, which may shift: if A leaves A, B, C while B is
    // chosen, B moves from 1 to 0.
    const uint32_t uChosen = size_t( m_iAddressee ) < m_auPlayers.size() ? m_auPlayers[m_iAddressee] : MIREO_GUID_UNREGISTERED;
    m_auPlayers.clear();
    m_apwszNames.clear();
    // Falls back to the first player if the chosen one is gone.
    m_iAddressee = 0;
    for ( const Tovak_Client_Record& xClient : xClients )
    {
        // The size before the push is the index that this client is about to get.
        if ( xClient.m_uGuid == uChosen )
            m_iAddressee = static_cast<int>( m_auPlayers.size() );
        m_auPlayers.push_back( xClient.m_uGuid );
        m_apwszNames.push_back( xClient.m_wszName );
    }
    m_pxAddressee->SetTexts( m_apwszNames );
    // The selector now points at somebody else, so the text is dropped. Messages to everybody or
    // to the team are kept.
    if ( GetMode() == MIREO_CHAT_ONE_PLAYER && uChosen != MIREO_GUID_UNREGISTERED && !std::ranges::count( m_auPlayers, uChosen ) )
        m_pxEntry->SetText( u"" );
}

// Index 2, and index 1 in a game without teams, both mean one player.
Mireo_ChatMode Tovak_Menu_MP_Chat::GetMode() const
{
    if ( m_iScope == 0 )
        return MIREO_CHAT_EVERYBODY;
    return m_iScope == 1 && Tovak_Game_Mode::IsTeamGame() ? MIREO_CHAT_TEAM : MIREO_CHAT_ONE_PLAYER;
}
