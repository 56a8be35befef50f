/*
 * Tests the menu's items on a page of their own: buttons, frames, arrows, lists, scroll bars, text
 * entries and text lookup. Most tests build their items, let frames run or use the simulated
 * player to point, click and tap, and then compare positions, colours or selections with
 * worked-out values. Where a call is meant to fail, the test also expects its report. The helpers
 * of the fixture make entries and turn carets and texts into screen measures, so that expectations
 * follow the font instead of fixed numbers.
 */
#include "Core/Mireo_Keys.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Arrow.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Button.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_ButtonBar.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Frame.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_TextEntry.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListBox.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_ListRows.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Types.h"
#include "Menus/Mireo_Menu_ScrollList.h"
#include "Support/Test_MenuTexts.h"
#include "Test_MenuPage.h"

namespace
{
using System = Tovak_Menu_System;

class MenuItems : public testing::Test, protected Test_MenuPage
{
protected:
    template <class Entry> Entry& AddEntry( const Mireo_UnicodeChar* wszText, int iFormat )
    {
        Entry& xEntry = *Entry::Create( *m_xPage.m_pxMenu );
        System::StyleText( xEntry, 1.0f, iFormat );
        xEntry.SetText( wszText );
        return xEntry;
    }

    // Places the caret before a character index and gives the middle of the item that shows it.
    // This is how the tests see scrolling and wrapping from outside.
    static Mireo_Vector_2 FindCaret( Tovak_Menu_Entry& xEntry, int iCaret )
    {
        xEntry.PlaceCaret( iCaret, 0.004f, 0.03f, true );
        return Test_GetMiddle( *xEntry.GetCaretItem() );
    }

    // Measures at size 1.0, the same that AddEntry styles its entries with, so the widths can be
    // compared with caret positions.
    static float GetWidth( const Mireo_UnicodeChar* wszText )
    {
        return Tovak_Menu_Text_System::GetWidestString( { &wszText, 1 }, 1.0f );
    }
};

TEST_F( MenuItems, BarsOfAColumnAreAlikeAndFollowTheirTexts )
{
    auto &xShort = Add<Mireo_Menu_Item_Button>(), &xLong = Add<Mireo_Menu_Item_Button>();
    System::StyleButtonText( xShort, m_xPage, 1, STYLE_FRAME );
    System::StyleButtonText( xLong, m_xPage, 3, STYLE_FRAME );
    const Mireo_Menu_Item& xBack = *System::CreateStandardButton( m_xPage, STANDARD_BUTTON_BACK );
    xLong.SetText( u"A rather long caption" );
    RunFrames( 2 );
    EXPECT_FLOAT_EQ( Test_GetMiddle( xLong ).y, 0.361f );
    // The short button has no caption of its own, yet its bar is as wide as the long one's text,
    // to within half a unit. The back button below stands outside the column and keeps a bar that
    // fits its own caption.
    EXPECT_NEAR( xShort.GetExtents().GetWidth(), xLong.GetWidth(), Tovak_Menu_Item_ButtonBar::UNIT / 2 );
    EXPECT_LT( xBack.GetExtents().GetWidth(), xBack.GetWidth() + 2 * Tovak_Menu_Item_ButtonBar::UNIT );

    xLong.m_xPosition = { 0.3f, 0.7f };
    xLong.SetText( u"I" );
    // The point lies 0.001 short of half a bar's width to the right of the button's position, far
    // beyond the single letter. The highlight shows that the bar takes the pointer, not just the
    // text.
    m_xPlayer.Point( { 0.3f + xShort.GetExtents().GetWidth() / 2 - 0.001f, 0.7f } );
    EXPECT_TRUE( xLong.m_bHighlighted );
}

TEST_F( MenuItems, StandardButtonsLieInTheirCornersAndRunTheirOperations )
{
    for ( const auto& [eType, fX, eOperation] : { std::tuple{ STANDARD_BUTTON_QUIT, 0.1f, TOVAK_MENU_OP_LEAVE_ALL },
                                                  { STANDARD_BUTTON_NO, 0.1f, TOVAK_MENU_OP_BACK },
                                                  { STANDARD_BUTTON_JOIN, 0.9f, TOVAK_MENU_OP_ACCEPT_ALL },
                                                  { STANDARD_BUTTON_OK, 0.9f, TOVAK_MENU_OP_NEXT } } )
    {
        const Mireo_Menu_Item_Button& xButton = *System::CreateStandardButton( m_xPage, eType );
        // Buttons on the left are held by their left edge and those on the right by their right
        // edge, so the captions' lengths don't matter: QUIT begins at 0.1, OK ends at 0.9.
        EXPECT_FLOAT_EQ( fX < 0.5f ? xButton.GetExtents().m_fLeft : xButton.GetExtents().m_fRight, fX );
        EXPECT_EQ( xButton.m_xCallback.m_iArgument, System::MakeOperation( eOperation ).m_iArgument );
    }
    // The count is one past the last position, so no button may come of it.
    EXPECT_EQ( System::CreatePositionedButton( m_xPage, BUTTON_POSITION_COUNT, TOVAK_MENU_OP_BACK, u"" ), nullptr );
    EXPECT_REPORT( "Unhandled position identifier" );
}

TEST_F( MenuItems, FramesAndEdgesAreMadeOfWholeUnits )
{
    // A width of 0.52 is no whole number of 0.05 units; the frame is cut to ten of them, 0.5, and
    // reports it.
    EXPECT_FLOAT_EQ( Tovak_Menu_Item_Frame( {}, { 0.52f, 0.3f } ).GetWidth(), 0.5f );
    EXPECT_REPORT( "Frame width not a multiple of 0.05" );

    const Tovak_Menu_Edge::Piece axKinds[] = { { TOVAK_MENU_TILE_EDGE_1, 1 }, { TOVAK_MENU_TILE_EDGE_3, 3 } };
    Tovak_Menu_Edge xEdge;
    // Which pieces are chosen is left open: 7 units may be 3 + 3 + 1 or seven single ones. Only
    // the sum is fixed, from the empty edge up to as many units as there is room for pieces.
    for ( int iUnits = 0; iUnits <= Tovak_Menu_Edge::MAX_PIECES; ++iUnits )
    {
        xEdge.Build( iUnits, axKinds );
        int iSum = 0;
        for ( const Tovak_Menu_Edge::Piece& xPiece : xEdge.GetPieces() )
            iSum += xPiece.m_iUnits;
        EXPECT_EQ( iSum, iUnits );
    }
    // More units than the edge has space for must be reported.
    xEdge.Build( 61, axKinds );
    EXPECT_REPORT( "Out of space for frame edge" );
}

TEST_F( MenuItems, ArrowsStepTheirGadgetAndShowWhetherItTookTheStep )
{
    auto& xGadget = *m_xPage.AddGadget<Test_Counter>( Add<Mireo_Menu_Item_Text>() );
    System::SetUpButtonGadget( xGadget, m_xPage, 2, STYLE_TWO_COLUMNS | STYLE_FRAME );
    auto& xLeft = *System::CreateGadgetArrow( xGadget, m_xPage, TOVAK_MENU_DIRECTION_LEFT, xGadget.DATA_PREVIOUS, 0.1f );
    auto& xRight = *System::CreateGadgetArrow( xGadget, m_xPage, TOVAK_MENU_DIRECTION_RIGHT, xGadget.DATA_NEXT, 0.1f );
    m_xPlayer.WaitForMenu();

    // The gadget refuses this step, so the arrow is highlighted by the pointer but neither looks
    // pressed nor changes its colour. The click to the right is taken, and that arrow stays
    // pressed for a few frames only.
    m_xPlayer.Click( Test_GetMiddle( xLeft ) ); // it lies within the label's click area
    EXPECT_TRUE( xLeft.m_bHighlighted );
    EXPECT_FALSE( xLeft.IsPressed() );
    EXPECT_EQ( xLeft.GetColour(), TOVAK_MENU_COLOUR_NORMAL );

    m_xPlayer.Click( Test_GetMiddle( xRight ) );
    EXPECT_EQ( xGadget.m_iValue, 1 );
    EXPECT_TRUE( xRight.IsPressed() );
    RunFrames( 10 );
    EXPECT_FALSE( xRight.IsPressed() );

    m_xPlayer.Point( { 0.55f, Tovak_Menu_GetRowY( 2 ) } );
    for ( int iFrame = 0; iFrame < 120; ++iFrame ) // a whole pulse of the value
    {
        RunFrames();
        // The top byte of the colour must stay full in each frame, so the arrow doesn't pulse
        // along with the value. The assertion ends the test at the first bad frame instead of
        // failing up to 120 times.
        ASSERT_EQ( xLeft.GetColour() >> 24, 0xFFu );
    }
}

TEST_F( MenuItems, AListsScrollBarShowsOnlyWhenItIsNeededAndMovesTheSelection )
{
    auto& xList = Add<Tovak_Menu_ListBox>( Mireo_Vector_2{ 0.1f, 0.2f }, Mireo_Vector_2{ 0.3f, 0.15f } );
    const Tovak_Menu_Gadget& xGadget = *System::AddListScrollBar( m_xPage, xList );
    const Mireo_Menu_Item& xBar = *xGadget.m_pxItem;
    for ( int iRows = 1; iRows <= 10; ++iRows )
    {
        xList.AddRow<Tovak_Menu_ListRow_Text>( u"Row" );
        RunFrames();
        // The bar is hidden exactly as long as all rows are in view. The frame before lets the
        // list and its bar take in the new row.
        EXPECT_EQ( xBar.m_bHidden, xList.GetNumberOfItemsInView() == iRows ) << iRows;
    }
    m_xPlayer.WaitForMenu();

    // The bar's position is its top, so this is three quarters of the way down. Of ten rows,
    // counted from 0, that selects number 7, and the up arrow then goes back by one.
    m_xPlayer.Click( { Test_GetMiddle( xBar ).x, xBar.m_xPosition.y + 0.75f * xBar.GetHeight() } );
    EXPECT_EQ( xList.GetSelectedIndex(), 7 );
    m_xPlayer.Click( Test_GetMiddle( *xGadget.m_apxArrows[TOVAK_MENU_DIRECTION_UP] ) );
    EXPECT_EQ( xList.GetSelectedIndex(), 6 );
}

TEST_F( MenuItems, AScrollListsBarMovesTheFocus )
{
    auto& xList = Add<Mireo_Menu_ScrollList>();
    xList.SetSize( 0.5f, 0.35f );
    xList.SetLineSpacing( 0.1f );
    for ( int i = 0; i < 10; ++i )
        xList.AddRow<Tovak_Menu_ListRow_Text>( u"Row" );
    const Mireo_Menu_Item& xBar = *System::AddListScrollBar( m_xPage, xList )->m_pxItem;
    m_xPlayer.WaitForMenu();

    // The same click as on a list box, but this kind of list answers with its focus instead of a
    // selection.
    m_xPlayer.Click( { Test_GetMiddle( xBar ).x, xBar.m_xPosition.y + 0.75f * xBar.GetHeight() } );
    EXPECT_EQ( xList.GetFocusIndex(), 7 );
}

TEST_F( MenuItems, ATextBoxScrollsByLinesToItsEnd )
{
    auto& xBox = Add<Mireo_Menu_Item_TextBox>();
    System::StyleTextBox( xBox );
    // Four of the sixteen lines fit, so the scroll ends at 16 - 4 = 12, and three quarters of the
    // bar give 9.
    xBox.SetBoxSize( 0.5f, 4 * Tovak_Menu_Cell::GetLineHeight( xBox.GetTextSize() ) );
    xBox.SetText( u"1\n2\n3\n4\n5\n6\n7\n8\n9\n10\n11\n12\n13\n14\n15\n16" );
    Tovak_Menu_Gadget& xGadget = *System::AddTextAreaScrollBar( m_xPage, xBox );
    const Mireo_Menu_Item& xBar = *xGadget.m_pxItem;
    m_xPlayer.WaitForMenu();

    m_xPlayer.Click( { Test_GetMiddle( xBar ).x, xBar.m_xPosition.y + 0.75f * xBar.GetHeight() } );
    EXPECT_NEAR( xBox.GetScroll(), 9.0f, 0.01f );
    // Three steps lead from 9 to 12 and the fourth must not go beyond. The step after that is
    // refused, which tells the caller that the end is reached.
    for ( int i = 0; i < 4; ++i )
        xGadget.HandleData( xGadget.DATA_NEXT );
    EXPECT_NEAR( xBox.GetScroll(), 12.0f, 0.01f );
    EXPECT_FALSE( xGadget.HandleData( xGadget.DATA_NEXT ) );

    // A text that fits must not keep the old scroll, or it would lie out of view.
    xBox.SetText( u"Short" );
    EXPECT_EQ( xBox.GetScroll(), 0.0f );
}

TEST_F( MenuItems, ADoubleClickIsTwoOnOneRowInTime )
{
    auto& xList = Add<Tovak_Menu_ListBox_Divided>( Mireo_Vector_2{}, Mireo_Vector_2{ 0.5f, 0.5f } );
    xList.SetLineSpacing( 0.1f );
    for ( int i = 0; i < 2; ++i )
        xList.AddRow<Tovak_Menu_ListRow_Server>();

    // With rows 0.1 high, 0.05 is the middle of the first and 0.15 that of the second. Clicks 17
    // frames apart still count as double, 30 are too many, and two different rows never make a
    // pair.
    for ( const auto& [iFramesBetween, fSecondY, bActivated] :
          { std::tuple{ 17, 0.05f, true }, { 30, 0.05f, false }, { 17, 0.15f, false } } )
    {
        // Longer than the 30 frames that are too many for a double click, so the last click of one
        // case can't pair with the first of the next.
        RunFrames( 40 );
        m_xPlayer.Click( { 0.2f, 0.05f } );
        RunFrames( iFramesBetween );
        m_xPlayer.Click( { 0.2f, fSecondY } );
        EXPECT_EQ( std::exchange( xList.m_bActivated, false ), bActivated ) << iFramesBetween << " " << fSecondY;
    }
    // The last case ended with a click on the second row; a click that doesn't activate still
    // selects.
    EXPECT_EQ( xList.GetSelectedIndex(), 1 );
    // The order matters, as the flag isn't cleared in between: first Enter must leave it false,
    // then set it. The other way round it would still be true from the first pass.
    for ( const bool bByClicks : { true, false } )
    {
        xList.m_bActivatedByClicks = bByClicks;
        m_xPlayer.Tap( MireoKey_Enter );
        EXPECT_EQ( xList.m_bActivated, !bByClicks );
    }
}

TEST_F( MenuItems, RowsPrintTheirValuesAndWrap )
{
    Tovak_Menu_ListRow_Time xTime;
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds. With 125 the hours are left out, and
    // without the clock the bare number is printed.
    for ( const auto& [iSeconds, bAsClock, wszText] :
          { std::tuple{ 3725, true, u"01 : 02 : 05" }, { 125, true, u"02 : 05" }, { 125, false, u"125" } } )
    {
        xTime.SetTime( iSeconds, bAsClock );
        EXPECT_EQ( std::u16string( xTime.GetText( 1 ) ), wszText );
    }

    Tovak_Menu_ListRow_Pair xPair;
    // The percent sign must come out as it went in: a name is never used as a format.
    xPair.Set( u"100%s of a name that needs two lines", 3 );
    xPair.SetOperation( 999, "4" );
    EXPECT_EQ( std::u16string( xPair.GetText( 0 ) ), u"100%s of a name that needs two lines" );
    EXPECT_EQ( xPair.GetLineCount( { 0.0f, 0.0f, 1.0f, 0.5f } ), 1 );
    // The row is a tenth wider than the name and yet needs two lines, so the name gets only a part
    // of the row's width.
    EXPECT_EQ( xPair.GetLineCount( { 0.0f, 0.0f, 1.1f * GetWidth( xPair.GetText( 0 ) ), 0.5f } ), 2 );
}

TEST_F( MenuItems, AnEntrysFilterKeepsTheCaretBetweenItsCharacters )
{
    auto& xEntry = AddEntry<Tovak_Menu_Item_TextEntry>( nullptr, TOVAK_MENU_FORMAT_LEFT );
    xEntry.m_pfnFilter = []( Mireo_UnicodeChar wcNext, int iIndex ) {
        return Tovak_Menu_Text_System::NameCharacterFilter( wcNext, iIndex > 0 );
    };
    // The caret at 7 stands behind the b. Of the characters before it a, # and b are kept, so it
    // moves to 3. The first # goes because a name can't begin with it, while the later one may
    // stay. The array is filtered in place and must be writable.
    Mireo_UnicodeChar wszText[] = u"#@a !#b\\\u00E9c";
    int iCaret = 7;
    xEntry.FilterText( wszText, iCaret );
    EXPECT_EQ( std::u16string( wszText ), u"a#bc" );
    EXPECT_EQ( iCaret, 3 );
}

TEST_F( MenuItems, TheCaretOfALongEntryStaysInItsBox )
{
    const std::u16string xText( 40, u'W' );
    for ( const int iFormat : { TOVAK_MENU_FORMAT_LEFT, TOVAK_MENU_FORMAT_CENTRE, TOVAK_MENU_FORMAT_RIGHT } )
    {
        auto& xEntry = AddEntry<Tovak_Menu_Item_TextEntry>( xText.c_str(), iFormat );
        xEntry.SetExtents( { 0.3f, 0.4f, 0.5f, 0.45f } );
        // Without the focus the entry still shows its beginning.
        FindCaret( xEntry, 10 );
        EXPECT_EQ( xEntry.GetScroll(), 0.0f );

        m_xPage.SetFocusedGadget( &xEntry );
        RunFrames();
        for ( const int iCaret : { 0, 20, 40 } )
            EXPECT_TRUE( Mireo_Menu_Screen::Contains( { 0.299f, 0.424f, 0.501f, 0.426f }, FindCaret( xEntry, iCaret ) ) )
                << iCaret;
    }
}

TEST_F( MenuItems, TheCaretGoesByAsterisksAndByWrappedLines )
{
    auto& xPassword = AddEntry<Tovak_Menu_Item_PasswordEntry>( u"WWWWW", TOVAK_MENU_FORMAT_LEFT );
    // The W is only typed; the caret has to follow the asterisks that are shown. An index of 9
    // lies past the five characters and is taken as their end.
    EXPECT_NEAR( FindCaret( xPassword, 3 ).x, GetWidth( u"***" ), 0.001f );
    EXPECT_NEAR( FindCaret( xPassword, 9 ).x, GetWidth( u"*****" ), 0.001f );

    auto& xNote = AddEntry<Tovak_Menu_Item_MultiLineEntry>( u"mmmm mmmm mmmm mmmm", TOVAK_MENU_FORMAT_TOP_LEFT );
    const float fLine = Tovak_Menu_Cell::GetLineHeight( 1.0f );
    xNote.SetLineSpacing( 1.0f );
    // Six letters fit in a line, so each word of four gets its own, and two of the four lines are
    // in view.
    xNote.SetBoxSize( GetWidth( u"mmmmmm" ), 2 * fLine );
    // The second word begins at index 5, so 7 is behind two of its letters, in the middle of the
    // second line.
    EXPECT_NEAR( FindCaret( xNote, 7 ).x, GetWidth( u"mm" ), 0.001f );
    EXPECT_NEAR( FindCaret( xNote, 7 ).y, 1.5f * fLine, 0.001f );
    // Index 19 is the end of the text, on the fourth line. Scrolled by two lines, its middle moves
    // from 3.5 to 1.5 lines.
    EXPECT_NEAR( FindCaret( xNote, 19 ).y, 1.5f * fLine, 0.001f );
    EXPECT_NEAR( xNote.GetScroll(), 2.0f, 0.01f );
}

TEST_F( MenuItems, TextsAreFoundByTheirPage )
{
    EXPECT_EQ( Tovak_Menu_Text_System::GetMenuText( TOVAK_MENU_MAIN, 3 ), Mireo_LocalisedText::GetText( 99 ) );
    // A page without an entry in the table gives null and a report, and so does the mission number
    // one past the last.
    EXPECT_EQ( Tovak_Menu_Text_System::GetMenuText( TOVAK_MENU_UNUSED_93, 0 ), nullptr );
    EXPECT_REPORT( "Menu Enum not found in Enum Table" );
    EXPECT_EQ( Tovak_Menu_Text_System::GetMissionName( TOVAK_NUMBER_OF_MISSIONS ), nullptr );
    EXPECT_REPORT( "Mission Enum not found in Enum Table" );
}
}
