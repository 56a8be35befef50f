/*
 * Turns a step into a new index or flag in the page's variable, and that variable back into text.
 * The base's HandleData calls Step and then Refresh; a selector's Refresh first brings the index
 * into range, then asks the derived class for the text through GetOptionText. The concrete gadgets
 * refresh once while they are constructed, so they show a text from the start.
 */
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Options.h"

#include "Core/Mireo_LocalisedText.h"
#include "Game/Tovak_Difficulty_Options.h"

// ---- Selectors ----

Tovak_Menu_Gadget_Selector::Tovak_Menu_Gadget_Selector( Mireo_Menu_Item_Text& xText, int& iIndex, size_t uCount )
    : Tovak_Menu_Gadget_Stepper( xText, "unhandled data sent to text gadget" ), m_iIndex( iIndex ), m_iCount( int( uCount ) )
{
}

void Tovak_Menu_Gadget_Selector::Refresh()
{
    // With no options the correction below would write -1 into the page's variable, so index and
    // text stay as they are.
    if ( m_iCount == 0 )
        return;
    // Of 4 options, -1 and 4 both become 3. The page sees the corrected index too.
    if ( m_iIndex < 0 || m_iIndex >= m_iCount )
        m_iIndex = m_iCount - 1;
    Show( GetOptionText( m_iIndex ) );
}

bool Tovak_Menu_Gadget_Selector::Step( int iWay )
{
    if ( !CanStep( iWay ) )
        return false;
    m_iIndex += iWay;
    return true;
}

Tovak_Menu_Gadget_OptionSelector::Tovak_Menu_Gadget_OptionSelector( Mireo_Menu_Item_Text& xText, int& iIndex,
                                                                    std::span<const int> aiTextIDs )
    : Tovak_Menu_Gadget_Selector( xText, iIndex, aiTextIDs.size() ), m_aiTextIDs( aiTextIDs )
{
    // This can't be done in the base constructor: GetOptionText is still pure there, and the list
    // isn't set yet.
    Tovak_Menu_Gadget_Selector::Refresh();
}

const Mireo_UnicodeChar* Tovak_Menu_Gadget_OptionSelector::GetOptionText( int iIndex ) const
{
    return Mireo_LocalisedText::GetText( m_aiTextIDs[iIndex] );
}

Tovak_Menu_Gadget_TextOptionSelector::Tovak_Menu_Gadget_TextOptionSelector( Mireo_Menu_Item_Text& xText, int& iIndex,
                                                                            std::span<const Mireo_UnicodeChar* const> awszTexts )
    : Tovak_Menu_Gadget_Selector( xText, iIndex, awszTexts.size() ), m_awszTexts( awszTexts )
{
    Tovak_Menu_Gadget_Selector::Refresh();
}

void Tovak_Menu_Gadget_TextOptionSelector::SetTexts( std::span<const Mireo_UnicodeChar* const> awszTexts )
{
    m_awszTexts = awszTexts;
    // The count must change before Refresh, which checks the index against it: going from 5 texts
    // to 3, index 4 becomes 2.
    m_iCount = int( awszTexts.size() );
    Refresh();
}

// ---- Difficulty ----

Tovak_Menu_Gadget_DifficultySelector::Tovak_Menu_Gadget_DifficultySelector( Mireo_Menu_Item_Text& xText, int& iIndex,
                                                                            std::span<const int> aiTextIDs,
                                                                            Tovak_Difficulty_Options& xOptions )
    : Tovak_Menu_Gadget_OptionSelector( xText, iIndex, aiTextIDs ), m_xOptions( xOptions )
{
    // Applies the preset, which the refresh in the base constructor doesn't reach. Gadgets linked
    // later are first locked or freed by the next refresh.
    Refresh();
}

void Tovak_Menu_Gadget_DifficultySelector::Refresh()
{
    // Comes first because it may correct the index that the lines below use.
    Tovak_Menu_Gadget_OptionSelector::Refresh();
    m_xOptions.ApplyPreset( m_iIndex );

    const bool bCustom = m_iIndex == TOVAK_DIFFICULTY_CUSTOM;
    for ( Tovak_Menu_Gadget* const pxGadget : m_apxLinkedGadgets )
    {
        pxGadget->SetSelectable( bCustom );
        pxGadget->SetEnabled( bCustom );
        // Only now has the preset written the values that these gadgets show.
        pxGadget->Refresh();
    }
}

// ---- Toggle ----

Tovak_Menu_Gadget_Toggle::Tovak_Menu_Gadget_Toggle( Mireo_Menu_Item_Text& xText, bool& bFlag, const TextIDs& aiTextIDs )
    : Tovak_Menu_Gadget_Stepper( xText, nullptr ), m_bFlag( bFlag ), m_aiTextIDs( aiTextIDs )
{
    Refresh();
}

void Tovak_Menu_Gadget_Toggle::Refresh()
{
    // The flag is the index: false takes the first text, true the second.
    Show( Mireo_LocalisedText::GetText( m_aiTextIDs[m_bFlag] ) );
}

bool Tovak_Menu_Gadget_Toggle::Step( int /*iWay*/ )
{
    m_bFlag = !m_bFlag;
    return true;
}
