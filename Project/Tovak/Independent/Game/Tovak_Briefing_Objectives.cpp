/*
 * Builds the list of objectives as a menu of buttons, and keeps track of which one is chosen. The
 * constructor gathers the lines, settles the choice and then makes the buttons, in that order,
 * since the chosen line becomes the menu's default item. From then on NoteFocus copies the menu's
 * focus into the caller's Choice, by guid, so that a list built later can find the same objective
 * again.
 */
#include "Game/Tovak_Briefing_Objectives.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Briefing_Screen.h"
#include "Game/Tovak_Mission_Data.h"
#include "Game/Tovak_Mission_Goal.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_System.h"

namespace
{
constexpr int BRIEFING_TEXT_PRIMARY_OBJECTIVE = 5, BRIEFING_TEXT_SECONDARY_OBJECTIVE = 6;
constexpr int BRIEFING_TEXT_FAILED = 47;
constexpr int BRIEFING_TEXT_BACK_DESCRIPTION = 1470, BRIEFING_TEXT_BACK = 1471;

constexpr Mireo_Vector_2 OBJECTIVES_POSITION = { 0.65f, 0.16f };
constexpr float OBJECTIVES_LINE_STEP = 0.04f;

uint32_t Objectives_GetGuid( const Tovak_Briefing_Objectives::Line& xLine )
{
    return xLine.m_pxObjective->m_pxGoal->GetGoalGuid();
}
}

Tovak_Briefing_Objectives::Tovak_Briefing_Objectives( Choice& xChoice ) : m_xChoice( xChoice )
{
    ListObjectives();
    // Choose needs at least one line. An empty list leaves the menu without items, so it has no
    // button to leave by either.
    if ( !m_axLines.empty() )
    {
        Choose();
        AddItems();
    }
    Mireo_Menu_System::SetMenu( &m_xMenu );
}

void Tovak_Briefing_Objectives::ListObjectives()
{
    // Only listed objectives use up a number or letter: if the second of three primary ones is
    // hidden, the others are 1 and 2.
    int iNextNumber = 1;
    char cNextLetter = 'A';
    for ( int i = 0; i < Tovak_Mission_Data::GetNumberOfObjectives(); ++i )
    {
        const Tovak_Mission_Objective* const pxObjective = Tovak_Mission_Data::GetObjective( i );
        const Tovak_Goal_Kind eKind = pxObjective->m_pxGoal->m_eKind;
        if ( !pxObjective->m_pxGoal->IsVisible() || eKind == TOVAK_GOAL_OBJECTIVE_GROUP )
            continue;

        Line& xLine = m_axLines.emplace_back( Line{ pxObjective } );
        if ( pxObjective->m_pxGoal->m_bFailed )
            Mireo_String::Format( xLine.m_wszFailed, u"%s: %s", Mireo_LocalisedText::GetText( BRIEFING_TEXT_FAILED ),
                                  pxObjective->m_pwszTitle );
        if ( eKind == TOVAK_GOAL_OBJECTIVE )
            Mireo_String::Format( xLine.m_wszLabel, u"%s %d", Mireo_LocalisedText::GetText( BRIEFING_TEXT_PRIMARY_OBJECTIVE ),
                                  iNextNumber++ );
        else if ( eKind == TOVAK_GOAL_OTHER_OBJECTIVE )
            Mireo_String::Format( xLine.m_wszLabel, u"%s %c", Mireo_LocalisedText::GetText( BRIEFING_TEXT_SECONDARY_OBJECTIVE ),
                                  cNextLetter++ );
    }
    // The way out stands at row 8, so a ninth line would fall on it.
    MIREO_ASSERT( m_axLines.size() <= TOVAK_MAX_VISIBLE_OBJECTIVES, "Error: Too many objectives to display" );
}

void Tovak_Briefing_Objectives::Choose()
{
    const auto xOpen = std::ranges::find_if( m_axLines, []( const Line& x ) { return x.m_pxObjective->m_pxGoal->IsOpen(); } );
    const int iDefault = xOpen == m_axLines.end() ? 0 : static_cast<int>( xOpen - m_axLines.begin() );
    if ( !GetSelected() || iDefault != m_xChoice.m_iFirstOpenLine )
        m_xChoice = { Objectives_GetGuid( m_axLines[iDefault] ), iDefault };
}

void Tovak_Briefing_Objectives::AddItems()
{
    Mireo_Menu_Item* pxAbove = nullptr;
    const auto fnLink = [&]( Mireo_Menu_Item* pxItem ) {
        // Links each button with the one before it. The first gets null above it, and the last is
        // given nothing below.
        if ( ( pxItem->m_pxUp = std::exchange( pxAbove, pxItem ) ) )
            pxItem->m_pxUp->m_pxDown = pxItem;
    };
    // No lines are added from here on, so the addresses of the labels passed to the buttons stay
    // good.
    for ( int iLine = 0; Line & xLine : m_axLines )
    {
        fnLink( xLine.m_pxItem = AddItem( xLine.m_wszLabel, iLine++ ) );
        if ( xLine.m_pxObjective == GetSelected() )
            m_xMenu.SetDefaultItem( xLine.m_pxItem );
    }

    Mireo_Menu_Item_Button* const pxBack =
        AddItem( Mireo_LocalisedText::GetText( BRIEFING_TEXT_BACK ), TOVAK_MAX_VISIBLE_OBJECTIVES );
    // Finish only marks the screen as finished, so the menu isn't destroyed while its own button
    // is being handled.
    pxBack->m_xCallback = { []( int ) { Tovak_Briefing_Screen::Finish(); } };
    fnLink( pxBack );
}

Mireo_Menu_Item_Button* Tovak_Briefing_Objectives::AddItem( const Mireo_UnicodeChar* wszText, int iLine )
{
    auto* const pxItem = m_xMenu.Add<Mireo_Menu_Item_Button>();
    pxItem->SetText( wszText );
    pxItem->SetFont( TOVAK_MENU_FONT );
    pxItem->SetColours( TOVAK_BRIEFING_INK, TOVAK_MENU_COLOUR_BLACK, TOVAK_MENU_COLOUR_WHITE );
    pxItem->SetTextSize( TOVAK_BRIEFING_TEXT_SIZE );
    pxItem->SetTextFormat( TOVAK_MENU_FORMAT_TOP_LEFT );
    pxItem->m_xPosition = { OBJECTIVES_POSITION.x, GetLineY( iLine ) };
    return pxItem;
}

void Tovak_Briefing_Objectives::NoteFocus()
{
    // While the way out has the focus no line matches, and the choice stays with the last
    // objective.
    for ( const Line& xLine : m_axLines )
    {
        if ( IsFocused( xLine ) )
            m_xChoice.m_uSelectedGuid = Objectives_GetGuid( xLine );
    }
}

// Until the menu system has taken the menu up, the default stands for the focus.
bool Tovak_Briefing_Objectives::IsFocused( const Line& xLine ) const
{
    return xLine.m_pxItem == ( m_xMenu.GetSelectedItem() ? m_xMenu.GetSelectedItem() : m_xMenu.GetDefaultItem() );
}

const Tovak_Mission_Objective* Tovak_Briefing_Objectives::GetSelected() const
{
    // An empty choice equals no guid, so nothing is found before the first Choose.
    const auto xLine = std::ranges::find_if(
        m_axLines, [this]( const Line& x ) { return Objectives_GetGuid( x ) == m_xChoice.m_uSelectedGuid; } );
    return xLine == m_axLines.end() ? nullptr : xLine->m_pxObjective;
}

const Mireo_UnicodeChar* Tovak_Briefing_Objectives::GetFocusedText() const
{
    const auto xLine = std::ranges::find_if( m_axLines, [this]( const Line& x ) { return IsFocused( x ); } );
    if ( xLine == m_axLines.end() )
        return Mireo_LocalisedText::GetText( BRIEFING_TEXT_BACK_DESCRIPTION );
    return xLine->m_wszFailed[0] ? xLine->m_wszFailed : xLine->m_pxObjective->m_pwszDescription;
}

float Tovak_Briefing_Objectives::GetLineY( int iLine )
{
    // Row 3 is at 0.16 + 3 * 0.04 = 0.28, and the way out, row 8, at 0.48.
    return OBJECTIVES_POSITION.y + OBJECTIVES_LINE_STEP * static_cast<float>( iLine );
}
