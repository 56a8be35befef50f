/*
 * Checks how the gadgets of the front-end menus turn input into values and texts: selectors for
 * options, numbers, percentages and skins, key bindings, and the keyboard on the screen. The
 * simple gadgets are bound to a local variable and to the fixture's text item, and Walk steps them
 * and reads back what the item shows. Key bindings and the keyboard need a page in the running
 * menu system, so Show opens one and the tests then send it keys. Values are bound by reference,
 * so a test finds the results in its own variables.
 */
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Keys.h"
#include "Entity/Player/Tovak_PlayerKeyConfig.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_KeyBinding.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Keyboard.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Numbers.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_Options.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_SkinSelector.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_HumanModel.h"
#include "Input/Mireo_PC_Input.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Text.h"
#include "Menus/Mireo_Menu_System.h"
#include "Support/Test_Menus.h"

namespace
{
class Gadgets : public Test_Menus
{
protected:
    // The text after each of the keys '<' and '>', with a '!' when the step is to be heard.
    std::u16string Walk( Tovak_Menu_Gadget& xGadget, std::string_view xKeys ) const
    {
        // The walk begins with the text from before the first key, so a result has one entry more
        // than there are keys.
        std::u16string xSeen = m_xText.GetText();
        for ( const char cKey : xKeys )
        {
            xGadget.HandleInput( cKey == '<' ? MIREO_MENU_INPUT_LEFT : MIREO_MENU_INPUT_RIGHT );
            // The flag is cleared as it is read; otherwise one audible step would put a '!' after
            // all the later ones too.
            xSeen = xSeen + u" " + m_xText.GetText() + ( std::exchange( xGadget.m_bChanged, false ) ? u"!" : u"" );
        }
        return xSeen;
    }

    template <class T> static T& Show( std::unique_ptr<T> pxPage )
    {
        // The reference is taken before the pointer is moved away, since pxPage is empty
        // afterwards. The page itself belongs to the menu system from then on.
        T& xPage = *pxPage;
        Tovak_Menu_System::OpenSet( TOVAK_MENU_SET_REENTRY );
        Tovak_Menu_System::AddMenu( TOVAK_MENU_MAIN, std::move( pxPage ) )->Build();
        Tovak_Menu_System::EnterMenu( TOVAK_MENU_MAIN, false );
        Settle();
        return xPage;
    }

    // Shared by the gadgets that a test makes one after another. A new gadget writes its own text
    // here, which is what the next Walk starts with.
    Mireo_Menu_Item_Text m_xText;
};

struct TwoKeysPage : Tovak_Menu_KeyPage
{
    void Build() override
    {
        // The gadgets get references to the elements of m_aiKeys, so a new binding shows up in the
        // array itself.
        for ( int& iKey : m_aiKeys )
            m_axRows.push_back( AddGadget<Tovak_Menu_Gadget_KeyBinding>( *m_pxMenu->Add<Mireo_Menu_Item_Text>(), *this, iKey ) );
        LinkUpAndDown( m_axRows, RING );
    }
    // Puts iReplacement wherever iKey was bound. With { 'w', Down }, binding Down to the first row
    // hands 'w' to the second, so no key ends up on two rows.
    void SwapKey( int iKey, int iReplacement ) override { std::ranges::replace( m_aiKeys, iKey, iReplacement ); }
    std::u16string GetFirstText() const { return static_cast<Mireo_Menu_Item_Text*>( m_axRows[0].GetItem() )->GetText(); }

    std::array<int, 2> m_aiKeys = { 'w', MireoKey_Down };
    Tovak_Menu_Elements m_axRows;
};

struct KeyboardPage : Tovak_Menu
{
    void Build() override
    {
        const Mireo_Menu_Callback xDone = { []( int ) { ++s_iTimesDone; } };
        m_pxKeyboard =
            AddGadget<Tovak_Menu_Gadget_Keyboard>( *this, Mireo_ScreenRectangle{ 0.1f, 0.3f, 0.7f, 0.54f }, m_wszText, xDone );
    }

    // Static because the callback captures nothing and so can't reach the page. The count outlives
    // the page and has to be reset by whoever reads it.
    static inline int s_iTimesDone = 0;
    // Room for six characters and the terminator, one of them taken by the "x" from the start.
    Mireo_UnicodeChar m_wszText[7] = u"x";
    Tovak_Menu_Gadget_Keyboard* m_pxKeyboard = nullptr;
};
}

TEST_F( Gadgets, OptionsStopAtTheirEndsAndAToggleTurnsOver )
{
    static constexpr int s_aiTexts[] = { 372, 373, 374 };
    // Beyond the last of the three texts: the selector starts at the nearest valid one, "High", so
    // the first step to the right changes nothing and isn't heard.
    int iIndex = 7;
    Tovak_Menu_Gadget_OptionSelector xOptions( m_xText, iIndex, s_aiTexts );
    EXPECT_EQ( Walk( xOptions, "><<<" ), u"High High Medium! Low! Low" );
    EXPECT_FALSE( xOptions.IsArrowLive( TOVAK_MENU_DIRECTION_LEFT ) );
    EXPECT_TRUE( xOptions.IsArrowLive( TOVAK_MENU_DIRECTION_RIGHT ) );
    // A selector takes only steps as data and reports other values, while the toggle further down
    // turns over even for 9.
    EXPECT_FALSE( xOptions.HandleData( 2 ) );
    EXPECT_REPORT( "unhandled data sent to text gadget" );

    static constexpr const Mireo_UnicodeChar* s_awszTexts[] = { u"50%s", u"b" };
    // Starts at the first text because the walk above has left iIndex at 0. The "%s" has to come
    // out as it stands, so literal texts must not be used as formats.
    Tovak_Menu_Gadget_TextOptionSelector xLiterals( m_xText, iIndex, s_awszTexts );
    EXPECT_EQ( Walk( xLiterals, ">>" ), u"50%s b! b" );

    bool bFlag = false;
    Tovak_Menu_Gadget_Toggle xToggle( m_xText, bFlag, { 376, 375 } );
    EXPECT_EQ( Walk( xToggle, "<<>" ), u"Off On! Off! On!" );
    EXPECT_TRUE( xToggle.HandleData( 9 ) );
    EXPECT_FALSE( bFlag );
}

TEST_F( Gadgets, NumbersKeepToTheirBoundsAndPagesGoRound )
{
    int iValue = 17;
    // Lower bound, upper bound and step. A step that would pass a bound ends on it: 22 + 5 gives
    // 25, not 27, and the way back counts from there, 20, 15, 10.
    Tovak_Menu_Gadget_Numerical xNumber( m_xText, iValue, { 10, 25, 5 } );
    EXPECT_EQ( Walk( xNumber, ">><<<<" ), u"17 22! 25 20! 15! 10! 10" );

    struct : Tovak_Menu_Paged
    {
        void SetPage( int iPage ) override { m_aiPages.push_back( iPage ); }
        std::vector<int> m_aiPages;
    } xBook;
    Tovak_Menu_Gadget_Pager xPager( m_xText, xBook, 3 );
    EXPECT_EQ( Walk( xPager, "<>>" ), u"1 3! 1! 2!" );
    // The text counts pages from 1 but SetPage gets them from 0. Creating the pager sets no page;
    // the three entries come from the three steps.
    EXPECT_THAT( xBook.m_aiPages, testing::ElementsAre( 2, 0, 1 ) );
}

TEST_F( Gadgets, APercentageNoticesEveryStepAndComesBackToTheSameValue )
{
    float fShare = 1.2f;
    Tovak_Menu_Gadget_Percentage xGadget( m_xText, fShare, 0.05f, true );
    // 120% is cut to 100% at the start. No step has a '!' here, because this gadget notes its
    // steps in m_bStepped and leaves m_bChanged alone.
    EXPECT_EQ( Walk( xGadget, "><>" ), u"100% 100% 95% 100%" );

    for ( int iPercent = 95; iPercent >= 0; iPercent -= 5 )
    {
        xGadget.m_bStepped = false;
        EXPECT_TRUE( xGadget.HandleData( Tovak_Menu_Gadget::DATA_PREVIOUS ) && xGadget.m_bStepped ) << iPercent;
        // Compared exactly on purpose: taking 0.05 away twenty times in floating point would
        // drift, so each step must land on the float nearest to its whole percentage.
        EXPECT_EQ( fShare, float( iPercent ) / 100 );
    }
    EXPECT_FALSE( xGadget.HandleData( Tovak_Menu_Gadget::DATA_PREVIOUS ) );

    Tovak_Menu_Gadget_Percentage xFine( m_xText, fShare, 0.125f, false );
    xFine.SetLimits( 0.0f, 0.2f );
    // Limits that leave no range are reported and ignored. The earlier ones still hold, so the
    // second step of 12.5% stops at 20% instead of 25%.
    xFine.SetLimits( 0.5f, 0.5f );
    EXPECT_REPORT( "Invalid limits set!" );
    EXPECT_EQ( Walk( xFine, ">>" ), u"0.00% 12.50% 20.00%" );
}

TEST_F( Gadgets, SkinsKeepToTheirTeam )
{
    // The neutral team lets all skins through, the others only their own. A skin that doesn't fit
    // is replaced: 36 becomes 28 for the Germans, although 43 is nearer, 2 becomes 36 for the
    // Russians, who have none below it, and 500 becomes their last, 98.
    const struct
    {
        Tovak_Team m_eTeam;
        bool m_bWrap;
        int m_iAsked;
        std::vector<int> m_aiShown; // at first, and after each step to the right
    } axCases[] = {
        { TOVAK_TEAM_NEUTRAL, true, 61, { 61, 98, 2, 28, 36 } },
        { TOVAK_TEAM_GERMAN, true, 36, { 28, 43, 53, 2 } },
        { TOVAK_TEAM_RUSSIAN, false, 61, { 61, 98, 98 } },
        { TOVAK_TEAM_RUSSIAN, false, 2, { 36, 59 } },
        { TOVAK_TEAM_RUSSIAN, false, 500, { 98 } },
    };
    for ( const auto& [eTeam, bWrap, iAsked, aiShown] : axCases )
    {
        Tovak_Menu_Item_HumanModel xModel;
        Tovak_Menu_Gadget_SkinSelector xGadget( xModel );
        // The filter has to be in place before SetSkin, which uses it to pick a skin that is
        // allowed.
        xGadget.m_eTeamFilter = eTeam;
        xGadget.m_bWrap = bWrap;
        xGadget.SetSkin( iAsked );
        for ( const int iShown : aiShown )
        {
            EXPECT_EQ( xModel.GetCharacter(), iShown ) << "asked for " << iAsked;
            xGadget.HandleInput( MIREO_MENU_INPUT_RIGHT );
        }
    }
}

TEST_F( Gadgets, ZoomIsBoundedAndOnlyWhereItIsEnabled )
{
    Tovak_Menu_Item_HumanModel xModel;
    Tovak_Menu_Gadget_SkinSelector xGadget( xModel );
    EXPECT_FALSE( xGadget.HandleData( xGadget.DATA_ZOOM_IN ) );
    xGadget.m_bZoomEnabled = true;
    // Zooming is enabled by now, but the model starts at its smallest zoom, so a step out is still
    // refused.
    EXPECT_FALSE( xGadget.HandleData( xGadget.DATA_ZOOM_OUT ) );
    // More steps than are needed, to show that the zoom stops at 3 and doesn't run past it.
    for ( int i = 0; i < 10; ++i )
        xGadget.HandleInput( MIREO_MENU_INPUT_UP );
    EXPECT_EQ( xModel.m_fZoom, 3.0f );
}

TEST_F( Gadgets, ABoundKeyIsSwappedAndDoesNothingElseUntilItIsLetGo )
{
    TwoKeysPage& xPage = Show( std::make_unique<TwoKeysPage>() );
    Tap( MireoKey_Enter );
    EXPECT_EQ( xPage.GetFirstText(), u"Press a key…" );
    Tap( MireoKey_F1 ); // can't be bound
    EXPECT_EQ( xPage.GetFirstText(), u"Press a key…" );
    Tap( MireoKey_Escape );
    EXPECT_EQ( xPage.GetFirstText(), u"w" );

    Tap( MireoKey_Enter );
    Mireo_PC_Input::KeyDown( MireoKey_Down );
    // Down is both the new binding and the key that moves the selection. Held for a whole second,
    // it must not move on from the first row.
    RunFrames( FRAMES_PER_SECOND );
    EXPECT_THAT( xPage.m_aiKeys, testing::ElementsAre( MireoKey_Down, 'w' ) );
    EXPECT_EQ( xPage.GetFirstText(), u"Down" );
    EXPECT_TRUE( xPage.m_axRows[0].m_pxGadget->IsSelected() );

    Mireo_PC_Input::KeyUp( MireoKey_Down );
    RunFrames();
    Tap( MireoKey_Down );
    EXPECT_TRUE( xPage.m_axRows[1].m_pxGadget->IsSelected() );

    // Away with Alt and Tab, and back.
    Tap( MireoKey_Enter );
    Mireo_PC_Input::KeyDown( MireoKey_LeftAlt );
    RunFrames();
    // Forgets the held key without a release. Alt is bound when it is let go, not when it is
    // pressed, so the row still waits and keeps its 'w'.
    Mireo_Input_System::Clear();
    RunFrames();
    EXPECT_EQ( xPage.m_aiKeys[1], 'w' );
    Tap( MireoKey_LeftAlt );
    EXPECT_EQ( xPage.m_aiKeys[1], MireoKey_LeftAlt );

    // The pointer selects another row meanwhile.
    Tap( MireoKey_Enter );
    // The row that asked for a key keeps listening even when the focus is elsewhere, so 'q' goes
    // to the second row. The page must take input again afterwards.
    xPage.SetFocusedGadget( xPage.m_axRows[0] );
    Tap( 'q' );
    EXPECT_EQ( xPage.m_aiKeys[1], 'q' );
    EXPECT_TRUE( xPage.m_bAcceptInput );
}

TEST_F( Gadgets, TheKeyboardOnTheScreenTypes )
{
    KeyboardPage& xPage = Show( std::make_unique<KeyboardPage>() );
    Test_KeepPicture( DrawFrame( [&] { xPage.m_pxMenu->Render(); } ), "keyboard" );
    // Presses a key of the keyboard itself, past the page's selection. Left moves the caret in the
    // text this way, whereas a tapped Left moves the selection between the keys.
    const auto fnPress = [&]( int iKey ) { xPage.m_pxKeyboard->PressKey( iKey ); };

    Tap( MireoKey_Down ); // to the first letter
    // Shift holds for one letter: the two taps of Enter on the same key type "A" and then "a".
    fnPress( MireoKey_Shift );
    Tap( MireoKey_Enter );
    Tap( MireoKey_Enter );
    fnPress( MireoKey_CapsLock );
    fnPress( MireoKey_Tab );
    Tap( MireoKey_Enter );
    // The caret goes back before the "À" just typed, so the next characters are inserted there:
    // "xAaÀ" becomes "xAa[À" and then "xAa[[À". With six characters the text is full and the third
    // "[" is dropped.
    fnPress( MireoKey_Left );
    fnPress( MireoKey_Tab );
    for ( int i = 0; i < 3; ++i ) // one more than there is room for
        Tap( MireoKey_Enter );
    EXPECT_EQ( std::u16string( xPage.m_wszText ), u"xAa[[À" );

    for ( const int iKey : { MireoKey_Left, MireoKey_Down, MireoKey_Down, MireoKey_Enter } ) // round the row's end
        Tap( iKey );
    // Reset while it is read, so that a repeated run of the test counts from zero again.
    EXPECT_EQ( std::exchange( KeyboardPage::s_iTimesDone, 0 ), 1 );
}
