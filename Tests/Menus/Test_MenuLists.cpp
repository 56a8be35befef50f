/*
 * Checks which row two kinds of list pick and which rows they show. A string describes a list, one
 * character a row, and AddList turns it into Rows, which count their activations. The tables pair
 * such a string with a string of steps, and the list is updated before the first step and after
 * each one. The list box counts whole rows as in view, the scroll list also one that is cut off.
 */
#include "Core/Mireo_Keys.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_ListBox.h"
#include "Menus/Mireo_Menu_ScrollList.h"
#include "Support/Test_MenuPlayer.h"
#include "Support/Test_Support.h"

namespace
{
// Made from a character: a digit is so many lines high, '-' can't be selected, 'h' is hidden. Letters sort without their case.
struct Row : Mireo_Menu_ListRow
{
    explicit Row( char cKind ) : m_cKind( cKind ) { SetSelectable( cKind != '-' ); }

    void Draw( const Mireo_ScreenRectangle&, bool, uint32_t ) override {}
    void Activate() override { ++m_iActivations; }
    int GetLineCount( const Mireo_ScreenRectangle& ) const override { return std::isdigit( m_cKind ) ? m_cKind - '0' : 1; }
    bool IsHidden() const override { return m_cKind == 'h'; }
    int Compare( const Mireo_Menu_ListRow& xOther, int ) const override
    {
        // Letters that differ in case alone count as equal. The cast holds because the lists here
        // are given nothing but Rows.
        return std::clamp( std::tolower( m_cKind ) - std::tolower( static_cast<const Row&>( xOther ).m_cKind ), -1, 1 );
    }

    char m_cKind;
    int m_iActivations = 0;
};

// Three and a half lines high, from the top left of the screen.
template <class List> List& AddList( Mireo_Menu& xMenu, std::string_view xRows )
{
    List& xList = *xMenu.Add<List>();
    xList.SetSize( 0.5f, 0.35f );
    xList.SetLineSpacing( 0.1f );
    for ( const char cKind : xRows )
        xList.template AddRow<Row>( cKind );
    return xList;
}

Row& GetRow( const Mireo_Menu_List& xList, int iIndex )
{
    return *static_cast<Row*>( xList.GetItem( iIndex ) );
}

void FillAnew( Mireo_Menu_ListBox& xList, std::string_view xRows )
{
    // Clear loses both, so they are read before it. The view is set last: for "5ppf" the selection
    // alone would bring row 3 into view from the top and start at 1, as "nnn" does, and not at 3.
    const int iSelected = xList.GetSelectedIndex(), iFirstInView = xList.GetStartingItem();
    xList.Clear();
    for ( const char cKind : xRows )
        xList.AddRow<Row>( cKind );
    xList.SetSelectedIndex( iSelected );
    xList.ScrollTo( iFirstInView );
}

TEST( MenuListBox, KeepsItsSelectionInView )
{
    // Three whole lines fit. In "1112221" row 6 and the row above it take 1 + 2 lines, and one row
    // more would make 5, so the view starts at 5. At the last selectable row of "111--" the view
    // still moves on to show the end. An index without a row, such as 6 of six rows, changes
    // nothing.
    const struct
    {
        const char *m_szRows, *m_szSteps; // next, previous, centre, fill anew, or the index to set
        int m_iSelected, m_iStart;
    } axCases[] = {
        { "", "np0", -1, 0 },         { "--", "n", -1, 0 },         { "-1-1", "", 1, 0 },       { "111111", "nn", 2, 0 },
        { "111111", "nnn", 3, 1 },    { "1111", "nnnnn", 3, 1 },    { "111111", "5ppp", 2, 2 }, { "111111", "6", 0, 0 },
        { "111--", "nnn", 2, 2 },     { "-11111", "5ppppp", 1, 0 }, { "11-", "2", 1, 0 },       { "1121", "nn", 2, 1 },
        { "141", "n", 1, 1 },         { "1112221", "6", 6, 5 },     { "11111111", "4c", 4, 3 }, { "11111111", "7c", 7, 5 },
        { "11111111", "5ppf", 3, 3 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( std::string( xCase.m_szRows ) + " " + xCase.m_szSteps );
        Mireo_Menu xMenu;
        auto& xList = AddList<Mireo_Menu_ListBox>( xMenu, xCase.m_szRows );
        xList.Update();
        for ( const char cStep : std::string_view( xCase.m_szSteps ) )
        {
            switch ( cStep )
            {
            case 'n': xList.SelectNext(); break;
            case 'p': xList.SelectPrevious(); break;
            case 'c': xList.CentreSelection(); break;
            case 'f': FillAnew( xList, xCase.m_szRows ); break;
            default: xList.SetSelectedIndex( cStep - '0' );
            }
            xList.Update();
        }
        EXPECT_EQ( xList.GetSelectedIndex(), xCase.m_iSelected );
        EXPECT_EQ( xList.GetStartingItem(), xCase.m_iStart );
    }
}

TEST( MenuListBox, AClickPicksTheRowUnderThePointerAndReturnTheSelectedOne )
{
    Mireo_Menu xMenu;
    auto& xList = AddList<Mireo_Menu_ListBox>( xMenu, "211" );
    const Test_MenuPlayer xPlayer( xMenu );
    // Row 0 is two lines high, so 0.25 falls on row 1 and 0.33 on row 2, which would end at 0.4,
    // beyond the list's 0.35.
    xPlayer.Click( { 0.2f, 0.25f } );
    xPlayer.Click( { 0.2f, 0.33f } ); // the third row doesn't fit
    EXPECT_EQ( GetRow( xList, 1 ).m_iActivations, 1 );

    // Away from the list, so that Enter goes by the selection and not by the pointer.
    xPlayer.Point( { 0.9f, 0.05f } );
    xPlayer.Tap( MireoKey_Enter );
    EXPECT_EQ( GetRow( xList, 1 ).m_iActivations, 2 );
}

TEST( MenuList, Sorts )
{
    // Rows that compare as equal have a fixed order too: "aaA" becomes "aAa" and "abcB" becomes
    // "aBbc", where a stable sort would give "aaA" and "abBc".
    for ( const auto& [szRows, bDescending, szSorted] : { std::tuple{ "cadb", false, "abcd" },
                                                          { "cadb", true, "dcba" },
                                                          { "aaA", false, "aAa" },
                                                          { "abcB", false, "aBbc" },
                                                          { "", true, "" } } )
    {
        Mireo_Menu xMenu;
        auto& xList = AddList<Mireo_Menu_ListBox>( xMenu, szRows );
        xList.Sort( 0, bDescending );
        std::string xSorted;
        for ( int i = 0; i < xList.GetNumberOfItems(); ++i )
            xSorted += GetRow( xList, i ).m_cKind;
        EXPECT_EQ( xSorted, szSorted );
    }
}

TEST( MenuScrollList, MovesFocusAndView )
{
    // Four rows of one line count as in view, the last one cut off. The focus runs round the ends:
    // in "-111111" the step after row 6 passes row 0, which can't be selected, and stops at 1.
    // Scrolling leaves the focus alone, as in "0dd"; a page up moves it by four, from 8 to 4.
    const struct
    {
        const char *m_szRows, *m_szSteps; // next, previous, scroll down and up, page Down and Up, or the index to focus
        int m_iFocus, m_iFirst, m_iLast;
    } axCases[] = {
        { "", "npduDU0", -1, -1, -1 },  { "hh", "npduDU0", -1, -1, -1 }, { "1111111", "", -1, 0, 3 },
        { "1111111", "n", 1, 0, 3 },    { "1111111", "4", 4, 1, 4 },     { "-111111", "6n", 1, 1, 4 },
        { "111111h", "0p", 5, 2, 5 },   { "1-h1", "1", 3, 0, 3 },        { "h1h1111", "", -1, 1, 5 },
        { "1111111", "0dd", 0, 2, 5 },  { "1111111", "ddu", -1, 1, 4 },  { "1111-11", "D", 5, 5, 6 },
        { "111111111", "8U", 4, 1, 4 }, { "2221", "", -1, 0, 1 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( std::string( xCase.m_szRows ) + " " + xCase.m_szSteps );
        Mireo_Menu xMenu;
        auto& xList = AddList<Mireo_Menu_ScrollList>( xMenu, xCase.m_szRows );
        xList.Update();
        for ( const char cStep : std::string_view( xCase.m_szSteps ) )
        {
            switch ( cStep )
            {
            case 'n': xList.FocusNext(); break;
            case 'p': xList.FocusPrevious(); break;
            case 'd': xList.ScrollDown(); break;
            case 'u': xList.ScrollUp(); break;
            case 'D': xList.PageDown(); break;
            case 'U': xList.PageUp(); break;
            default: xList.SetFocus( cStep - '0', true );
            }
            xList.Update();
        }
        EXPECT_EQ( std::tuple( xList.GetFocusIndex(), xList.GetFirstVisible(), xList.GetLastVisible() ),
                   std::tuple( xCase.m_iFocus, xCase.m_iFirst, xCase.m_iLast ) );
    }
}

TEST( MenuScrollList, HiddenRowsTakeNeitherRoomNorFocus )
{
    Mireo_Menu xMenu;
    auto& xList = AddList<Mireo_Menu_ScrollList>( xMenu, "11hhh111111" );
    const Test_MenuPlayer xPlayer( xMenu );
    // Rows 2 to 4 are hidden and take no room, so the third line, from 0.2 to 0.3, is row 5.
    xPlayer.Click( { 0.2f, 0.25f } );
    EXPECT_EQ( GetRow( xList, 5 ).m_iActivations, 1 );

    xList.ScrollDown();
    // Eight of the eleven rows aren't hidden. After the scroll one of them is above the view and
    // four are in it.
    EXPECT_FLOAT_EQ( xList.GetThumb().m_fPosition, 1.0f / 8 );
    EXPECT_FLOAT_EQ( xList.GetThumb().m_fSize, 4.0f / 8 );

    // The row that has the focus from the click goes away, and within a frame the focus moves on
    // to the next one.
    GetRow( xList, 5 ).m_cKind = 'h';
    xPlayer.RunFrames();
    EXPECT_EQ( xList.GetFocusIndex(), 6 );
}
}
