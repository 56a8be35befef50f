/*
 * Edits the page's buffer in place and keeps a caret in it. While the gadget is being typed into,
 * Update lets the input system edit the text, then lets the entry filter it; Refresh then
 * terminates the text, pulls the caret back into it and shows both. Changes from outside end in a
 * Refresh as well, through MoveCaretToEnd.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_TextEntry.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_DialogTextEntry.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Menus/Mireo_Menu_System.h"

#include <algorithm>

static constexpr Mireo_Vector_2 CARET_SIZE = { 4.0f / 1024.0f, 30.0f / 768.0f }; // at text size 1

// Given to the line editor to mark the keys that move between items.
static bool IsKeyOfTheMenu( int iKey )
{
    return iKey == MireoKey_Up || iKey == MireoKey_Down;
}

Tovak_Menu_Gadget_TextEntry::Tovak_Menu_Gadget_TextEntry( Mireo_Menu_Item_Text& xText, Tovak_Menu_Entry& xEntry )
    : Tovak_Menu_Gadget( &xText ), m_xText( xText ), m_xEntry( xEntry )
{
    // The entry points back to this gadget, so the gadget must stay at its address.
    m_xEntry.m_pxGadget = this;
}

void Tovak_Menu_Gadget_TextEntry::SetBuffer( std::span<Mireo_UnicodeChar> awcBuffer )
{
    // Only a view of the page's memory, which has to outlast its use here.
    m_awcBuffer = awcBuffer;
    MoveCaretToEnd();
}

void Tovak_Menu_Gadget_TextEntry::SetText( const Mireo_UnicodeChar* wszText )
{
    // Without a buffer the text is dropped, and the refresh below reports it.
    if ( !m_awcBuffer.empty() )
        Mireo_String::Copy( m_awcBuffer, wszText ? wszText : u"" );
    MoveCaretToEnd();
}

void Tovak_Menu_Gadget_TextEntry::OpenPrompt() const
{
    // The dialog's text is static and shared, so it is filled before the dialog starts and
    // proposes it.
    Mireo_String::Copy( Tovak_Menu_DialogTextEntry::s_wszText, m_awcBuffer.data() );
    Tovak_Menu_System::StartDialogById( m_xPrompt.m_iTitleTextID, m_xPrompt.m_iBodyTextID, m_xPrompt.m_iDialog,
                                        TOVAK_MENU_DIALOG_TEXT_ENTRY );
}

void Tovak_Menu_Gadget_TextEntry::TakePromptedText( int iAnswer )
{
    // Any other answer leaves the buffer as it was.
    if ( iAnswer == TOVAK_MENU_ANSWER_ACCEPTED )
        SetText( Tovak_Menu_DialogTextEntry::s_wszText.data() );
    Tovak_Menu_DialogTextEntry::s_wszText = {}; // or the next dialog would propose it, though it may be a password
}

void Tovak_Menu_Gadget_TextEntry::Refresh()
{
    if ( !MIREO_VERIFY( !m_awcBuffer.empty(), "Warning! Buffer is NULL. Text Entry Gadget requires a buffer." ) )
        return;

    // The page may have filled the buffer to its last place. This comes before the length is
    // taken, so that 16 places give at most 15 characters.
    m_awcBuffer.back() = 0;
    // The page may have shortened the text: a caret at 8 goes to 5 when 5 characters are left.
    m_iCaret = std::min( m_iCaret, GetLength() );
    m_xText.SetText( m_awcBuffer.data() );

    // The caret grows with the text: at size 0.5 it is 2/1024 wide and 15/768 high.
    const float fSize = m_xText.GetTextSize();
    m_xEntry.PlaceCaret( m_iCaret, CARET_SIZE.x * fSize, CARET_SIZE.y * fSize, IsTyping() );
}

void Tovak_Menu_Gadget_TextEntry::OnMenuEnter()
{
    m_iCaret = GetLength();
    Tovak_Menu_Gadget::OnMenuEnter();
}

void Tovak_Menu_Gadget_TextEntry::Update()
{
    if ( IsTyping() && !m_awcBuffer.empty() )
    {
        Mireo_Input_System::EditTextLine( m_awcBuffer.data(), int( m_awcBuffer.size() ), m_iCaret, IsKeyOfTheMenu,
                                          Mireo_Input_System::GetTypedCharacters(),
                                          Mireo_Input_System::GetTypedCharacterCount() );
        // Filters after the edit and before the refresh, so that the text shown is the filtered
        // one.
        m_xEntry.FilterText( m_awcBuffer.data(), m_iCaret );
    }
    // Runs without typing too, so that what the page writes into the buffer appears.
    Refresh();
    Tovak_Menu_Gadget::Update();
}

void Tovak_Menu_Gadget_TextEntry::HandleInput( uint32_t uAction )
{
    if ( uAction == MIREO_MENU_INPUT_SELECT && m_pxForwardItem && !m_pxForwardItem->m_bHidden )
        m_pxForwardItem->Activate();
}

void Tovak_Menu_Gadget_TextEntry::MoveCaretToEnd()
{
    m_iCaret = GetLength();
    Refresh();
}

// A page that works on the text hides it meanwhile, and the gadget stays the selected one.
bool Tovak_Menu_Gadget_TextEntry::IsTyping() const
{
    return IsSelected() && !m_bReadOnly && !m_xText.m_bHidden;
}

int Tovak_Menu_Gadget_TextEntry::GetLength() const
{
    // Without a terminator this is the whole size of the buffer, and 0 for no buffer.
    return int( std::ranges::find( m_awcBuffer, 0 ) - m_awcBuffer.begin() );
}
