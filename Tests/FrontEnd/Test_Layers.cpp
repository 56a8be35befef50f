/*
 * Checks what the menu operations do to the stack of pages, to the options being edited and to the
 * input of the player. The tests work on small fake pages that write down what happens to them,
 * and compare that log along with the stack. A layer works on a copy of the options below it:
 * accepting hands the copy down, cancelling drops it, and the game's own options change when all
 * layers are accepted. Do carries an operation through, whereas DoOperation on the menu system may
 * leave a fade running.
 */
#include "FrontEnd/Test_FakePages.h"

#include "Core/Mireo_Keys.h"
#include "Input/Mireo_PC_Input.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"

using testing::ElementsAre;
using Operation = Tovak_Menu_Operation;

class Layers : public Test_FakePages
{
};

// Not an operation: the page on top changes a value of its options.
static constexpr Operation EDIT{ 0xFFFFFFFF };

static constexpr Operation PUSH_B = { TOVAK_MENU_OP_PUSH_LAYER, B };
static constexpr Operation CANCEL = TOVAK_MENU_OP_CANCEL_LAYER;
static constexpr Operation ACCEPT = TOVAK_MENU_OP_ACCEPT_LAYER;
// The answers of the question, sent as its dialog would return them.
static constexpr Operation NO = { TOVAK_MENU_OP_DIALOG_RETURN, 0, TOVAK_MENU_ANSWER_DECLINED };
static constexpr Operation YES = { TOVAK_MENU_OP_DIALOG_RETURN, 0, TOVAK_MENU_ANSWER_ACCEPTED };
static constexpr Tovak_Menu_Id QUESTION = TOVAK_MENU_DIALOG_YES_NO;

TEST_F( Layers, EachOperationLeavesTheRightPagesAndOptions )
{
    // A row opens the pages afresh, does its steps and states what must be left. The stack is
    // listed from the bottom up. Both values start at 1: m_iValue belongs to the options being
    // edited, m_iGameValue to the game. In the log "Aok" means that A was accepted, "B>" that B
    // was entered forwards and "A<" that A was entered on the way back. Without m_szReport there
    // must be no report.
    struct Case
    {
        const char* m_szName;
        std::vector<Operation> m_axSteps;
        std::vector<int> m_aiStack;
        int m_iValue, m_iGameValue;
        const char* m_szLog;
        const char* m_szReport = nullptr;
    };
    // The flag travels with the layer and decides what the page below does once the layer has
    // closed.
    constexpr Operation BACK_IF_CANCELLED = { TOVAK_MENU_OP_PUSH_LAYER, B, TOVAK_MENU_RETURN_BACK_IF_CANCELLED };
    // Data and flag share one field. The page below is handed the bare 7, as "Adata7" in the log
    // shows, before the layer opens.
    constexpr Operation FORWARD_IF_ACCEPTED = { TOVAK_MENU_OP_DATA_PUSH_LAYER, B, 7 | TOVAK_MENU_RETURN_FORWARD_IF_ACCEPTED };
    // Takes a condition, the page for when it holds and the page for when it doesn't. An empty
    // page stays put if the other one is given; with both empty, the operation goes on to the next
    // page.
    const auto fnIf = Operation::Conditional;

    // clang-format off
    const Case axCases[] =
    {
        { "forwards keeps",     { EDIT, { TOVAK_MENU_OP_GOTO, C } },                    { C }, 2, 1, "Aok C>" },
        { "next",               { TOVAK_MENU_OP_NEXT, TOVAK_MENU_OP_NEXT },             { C }, 1, 1, "Aok B> Bok C>" },
        { "back loses",         { EDIT, TOVAK_MENU_OP_NEXT, EDIT, TOVAK_MENU_OP_BACK }, { A }, 2, 1, "Aok B> A<" },
        { "back to a target",   { EDIT, { TOVAK_MENU_OP_GOTO_BACK, C } },               { C }, 1, 1, "C<" },
        { "data",               { Operation::Data( 300 ) },                             { A }, 1, 1, "Adata300" },
        { "data and on",        { { TOVAK_MENU_OP_DATA_GOTO, B, 3 } },                  { B }, 1, 1, "Adata3 Aok B>" },
        { "leave all",          { EDIT, PUSH_B, EDIT, TOVAK_MENU_OP_LEAVE_ALL, PUSH_B }, { A }, 2, 1, "B>" },
        { "accept all",         { EDIT, PUSH_B, EDIT, TOVAK_MENU_OP_ACCEPT_ALL },       { A }, 3, 3, "B> Bok Aok" },
        { "condition fails",    { fnIf( TOVAK_MENU_CONDITION_NETWORK_GAME, B, D ) },    { D }, 1, 1, "Aok D>" },
        { "no page for that",   { fnIf( TOVAK_MENU_CONDITION_NEVER, B, {} ) },          { A }, 1, 1, "" },
        { "no page at all",     { fnIf( TOVAK_MENU_CONDITION_NEVER, {}, {} ) },         { C }, 1, 1, "Aok C>" },
        { "not networked",      { fnIf( TOVAK_MENU_CONDITION_INTERNET_GAME, B, D ) },   { D }, 1, 1, "Aok D>", "Not a networked game" },
        { "game set-up",        { TOVAK_MENU_OP_GAME_SETUP },                           { C }, 1, 1, "Aok C>" },

        { "a layer's copy",     { EDIT, PUSH_B, EDIT },                 { A, B },           3, 1, "B>" },
        { "accepted",           { PUSH_B, EDIT, ACCEPT },               { A },              2, 1, "B> Bok Aaccepted" },
        { "cancelled as it is", { EDIT, PUSH_B, CANCEL },               { A },              2, 1, "B> Acancelled" },
        { "changes ask",        { PUSH_B, EDIT, CANCEL },               { A, B, QUESTION }, 2, 1, "B>" },
        { "no stays",           { PUSH_B, EDIT, CANCEL, NO },           { A, B },           2, 1, "B>" },
        { "and asks again",     { PUSH_B, EDIT, CANCEL, NO, CANCEL },   { A, B, QUESTION }, 2, 1, "B>" },
        { "yes discards",       { PUSH_B, EDIT, CANCEL, YES },          { A },              1, 1, "B> Acancelled" },
        { "back if cancelled",  { BACK_IF_CANCELLED, CANCEL },          { D },              1, 1, "B> Acancelled D<" },
        { "but not else",       { BACK_IF_CANCELLED, ACCEPT },          { A },              1, 1, "B> Bok Aaccepted" },
        { "on if accepted",     { FORWARD_IF_ACCEPTED, EDIT, ACCEPT },  { C },              2, 1, "Adata7 B> Bok Aaccepted Aok C>" },
        { "but not else",       { FORWARD_IF_ACCEPTED, CANCEL },        { A },              1, 1, "Adata7 B> Acancelled" },

        { "a missing page",     { EDIT, { TOVAK_MENU_OP_GOTO, MISSING } },       { A }, 2, 1, "", "NULL MENU" },
        { "on a layer",         { { TOVAK_MENU_OP_DATA_PUSH_LAYER, MISSING } },  { A }, 1, 1, "", "NULL MENU" },
        { "behind a transit",   { { TOVAK_MENU_OP_GOTO, TRANSIT } },             { A }, 1, 1, "", "NULL MENU" },
        { "no back menu",       { TOVAK_MENU_OP_BACK },                          { A }, 1, 1, "", "NULL MENU" },
        { "no id",              { { TOVAK_MENU_OP_GOTO, 255 } },                 { A }, 1, 1, "", "NULL MENU" },
        { "cancel the bottom",  { CANCEL },                                      { A }, 1, 1, "", "Cannot Down Layer From Bottom" },
        { "accept the bottom",  { ACCEPT },                                      { A }, 1, 1, "", "Cannot down layer from bottom" },
        { "no such dialog",     { TOVAK_MENU_OP_CLOSE_BACKGROUND_DIALOG },       { A }, 1, 1, "", "no background dialog open" },
        { "unknown code",       { Operation( 25 << 16 ) },                       { A }, 1, 1, "", "Unhandled Operation" },
    };
    // clang-format on

    for ( const Case& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_szName );
        // Gives the row its own start on page A, so the rows don't depend on their order.
        Open();
        for ( const Operation xStep : xCase.m_axSteps )
        {
            // Changes the options of the page on top directly, as a row on it would. It must be
            // caught here, since it is no code that the menu system knows.
            if ( xStep == EDIT )
                ++Value();
            else
                Do( xStep );
        }
        EXPECT_EQ( GetStack(), xCase.m_aiStack );
        EXPECT_EQ( Value(), xCase.m_iValue );
        EXPECT_EQ( GameValue(), xCase.m_iGameValue );
        EXPECT_EQ( TakeLog(), xCase.m_szLog );
        if ( xCase.m_szReport )
        {
            EXPECT_REPORT( xCase.m_szReport );
        }
        // Comes after the expected report has been dealt with, so that it catches any further one.
        EXPECT_NO_REPORTS();
    }
}

// As for a new profile: the check accepts at once, the page below opens the name page, and must not then run on beneath it.
TEST_F( Layers, APageThatHasMovedOnIsLeftAlone )
{
    Open();
    Page( B ).m_xOnEnter = ACCEPT;
    Page( B ).m_xAutoOperationOnEnter = { TOVAK_MENU_OP_GOTO, C };
    Page( A ).m_xOnLayerClosed = { TOVAK_MENU_OP_PUSH_LAYER, D, TOVAK_MENU_RETURN_FORWARD_IF_ACCEPTED };
    // B accepts as it is entered, and A answers by opening D. B's own move to C and A's step
    // forward are both due by then, but either would pull the pages away from under D.
    Do( { TOVAK_MENU_OP_PUSH_LAYER, B, TOVAK_MENU_RETURN_FORWARD_IF_ACCEPTED } );
    EXPECT_THAT( GetStack(), ElementsAre( A, D ) );

    // D carries its own flag, so accepting it now lets A go forward to C.
    Do( ACCEPT );
    EXPECT_THAT( GetStack(), ElementsAre( C ) );

    Do( { TOVAK_MENU_OP_GOTO, B } );
    EXPECT_THAT( GetStack(), ElementsAre( C ) ) << "this time its automatic operation runs";
}

TEST_F( Layers, TheNinthTakesThePlaceOfTheEighth )
{
    Open();
    // Seven layers on top of A fill all eight places. The next one is reported and replaces the
    // topmost, which leaves A, six times B, and C.
    for ( int i = 1; i < Tovak_Menu_System::MAX_LAYERS; ++i )
        Do( PUSH_B );
    Do( { TOVAK_MENU_OP_PUSH_LAYER, C } );
    EXPECT_REPORT( "Out of menu layers" );
    EXPECT_THAT( GetStack(), ElementsAre( A, B, B, B, B, B, B, C ) );
}

TEST_F( Layers, NothingActsUntilBlackAndThenThePagesItemsDo )
{
    Open();
    // Gives B an item that answers Enter with data, so the log can tell the item's input from the
    // page's.
    Page( B ).SetFocusedGadget( Page( B ).AddButton( { PLACE_ROW, 1, 1, Operation::Data( 5 ) } ) );
    // Lets few frames pass for a key and doesn't wait for the fade to end, so keys can be placed
    // within it.
    const auto fnHit = []( std::initializer_list<int> aiKeys ) {
        for ( const int iKey : aiKeys )
        {
            Mireo_PC_Input::KeyDown( iKey );
            Mireo_PC_Input::KeyUp( iKey );
            RunFrames();
        }
    };
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_NEXT );
    fnHit( { MireoKey_Down, MireoKey_Enter, MireoKey_Escape } );
    // The keys have used up some frames already, hence the few taken off. This stops just short of
    // a fifth of a second, when the screen is black and the pages change.
    RunFrames( FRAMES_PER_SECOND / 5 - 4 );
    EXPECT_EQ( TakeLog(), "" );

    RunFrames( 2 );
    // The change has happened, and the same keys now reach B while it fades in. Enter works its
    // button, but Escape must not leave the page yet.
    fnHit( { MireoKey_Down, MireoKey_Enter, MireoKey_Escape } );
    EXPECT_TRUE( Tovak_Menu_System::IsFading() );
    EXPECT_EQ( TakeLog(), "Aok B> Bdata5" ) << "what the page does with its keys comes later";
    Settle();
    EXPECT_THAT( GetStack(), ElementsAre( B ) );

    Tovak_Menu_System::s_bTransitionsEnabled = false;
    // Without transitions the change is complete when the call returns; no frame has to run.
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_NEXT );
    EXPECT_THAT( GetStack(), ElementsAre( C ) );
}

TEST_F( Layers, KeysReachThePageAndEscapeDoesWhatTheCatalogueSays )
{
    Open();
    Tap( MireoKey_Left );
    Tap( MireoKey_WheelBackward );
    Tap( MireoKey_Escape );
    EXPECT_EQ( TakeLog(), "Akey4 Akey64" ) << "Escape does nothing on the main menu";

    Do( TOVAK_MENU_OP_NEXT );
    // A page that takes no input also holds back Escape, so B stays open.
    Page( B ).m_bAcceptInput = false;
    Tap( MireoKey_Escape );
    EXPECT_THAT( GetStack(), ElementsAre( B ) );

    Page( B ).m_bAcceptInput = true;
    Tap( MireoKey_Escape );
    // Escape follows the page's entry in the catalogue and not the way the player came: B was
    // reached from A but leads to D.
    EXPECT_THAT( GetStack(), ElementsAre( D ) );
}

TEST_F( Layers, AButtonIsADeadEndUntilItsPageExists )
{
    // The first leads to a page that exists. The second has none, the third gets no further than
    // the page it passes through, the fourth names a missing page besides its target, and the
    // fifth finds none on either side of its condition. The last has one side that works, which is
    // enough here.
    constexpr Tovak_Menu_Button axButtons[] = {
        { PLACE_ROW, 1, 1, { TOVAK_MENU_OP_GOTO, B } },
        { PLACE_ROW, 2, 2, { TOVAK_MENU_OP_PUSH_LAYER, MISSING } },
        { PLACE_ROW, 3, 3, { TOVAK_MENU_OP_GOTO, TRANSIT } },
        { PLACE_ROW, 4, 4, { TOVAK_MENU_OP_DATA_GOTO, B }, 0, MISSING },
        { PLACE_ROW, 5, 5, Tovak_Menu_Operation::Conditional( TOVAK_MENU_CONDITION_NEVER, TRANSIT, MISSING ) },
        { PLACE_ROW, 6, 6, Tovak_Menu_Operation::Conditional( TOVAK_MENU_CONDITION_NEVER, MISSING, B ) },
    };
    Open();
    const std::vector<Mireo_Menu_Item_Button*> apxButtons = Page( A ).AddButtons( axButtons );
    Tovak_Menu::LinkUpAndDown( apxButtons, Tovak_Menu::RING );
    Page( A ).SetFocusedGadget( apxButtons[0] );
    Mireo_Menu& xMenu = *Page( A ).m_pxMenu;

    // Entering the page anew is what works out which buttons lead somewhere.
    Do( { TOVAK_MENU_OP_GOTO, A } );
    Tap( MireoKey_Down );
    // One step down passes over the four dead buttons. The pointer can't select them either, and
    // they are drawn darker.
    EXPECT_EQ( xMenu.GetSelectedItem(), apxButtons[5] );
    EXPECT_FALSE( xMenu.SelectItemAt( apxButtons[1]->m_xPosition ) );
    EXPECT_LT( apxButtons[1]->GetColour(), apxButtons[0]->GetColour() );
    // Even a dead button that is switched on by hand does nothing when it is used, and entering
    // the page again switches it off.
    apxButtons[1]->SetAvailable( true );
    apxButtons[1]->Activate();
    EXPECT_NO_REPORTS();
    Do( { TOVAK_MENU_OP_GOTO, A } );
    EXPECT_FALSE( apxButtons[1]->m_bEnabled );

    // With the page in place, the operations that lead to it directly or by way of another page
    // all work after the next entry.
    Tovak_Menu_System::AddMenu( MISSING, std::make_unique<Tovak_Menu>() );
    Do( { TOVAK_MENU_OP_GOTO, A } );
    EXPECT_TRUE( std::ranges::all_of( apxButtons, &Mireo_Menu_Item::IsEligible ) );
}
