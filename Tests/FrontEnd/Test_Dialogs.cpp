/*
 * Checks how dialogs, background dialogs and interrupts are laid over a page and how their answers
 * get back to it. The fake page A opens them and logs what it is told: "Adialog5=1" is answer 1 to
 * the dialog opened with number 5. Keys are tapped as a player would, and the stack of pages and
 * the log are compared afterwards. Opening and closing take time, so the helpers call Settle
 * before anything is checked.
 */
#include "FrontEnd/Test_FakePages.h"

#include "Core/Mireo_Keys.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_DialogTextEntry.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"

using testing::ElementsAre;

class Dialogs : public Test_FakePages
{
protected:
    Dialogs() { Open(); }
    // Some tests set this static flag, and the next one must not start with it.
    ~Dialogs() override { Tovak_Game_Core::s_bStarted = false; }

    static void Start( Tovak_Menu_Id eDialog, const std::u16string& xBody = u"Is this what you want?" )
    {
        Tovak_Menu_System::StartDialog( u"A question", xBody.c_str(), 5, eDialog );
        Settle();
    }

    static void Interrupt( Tovak_Menu_Id eNotice )
    {
        Tovak_Menu_System::StartInterruptDialog( u"Message", u"The connection was lost.", eNotice );
        Settle();
    }

    static void KeepPicture( const std::string& xName )
    {
        const Tovak_Menu& xPage = *Tovak_Menu_System::GetMenu( Tovak_Menu_System::GetCurrentMenuId() );
        Test_KeepPicture( DrawFrame( [&] { xPage.m_pxMenu->Render(); } ), xName );
    }
};

TEST_F( Dialogs, TheKeysGiveEachAnswerToTheOpener )
{
    // Two keys, but at most one answer. Enter alone picks 1; Left moves to 0 with two choices and
    // to 2 with three. The waiting dialog takes neither key and stays open, so it has to come
    // last: each case expects nothing but A below its dialog.
    const std::tuple<Tovak_Menu_Id, std::vector<int>, const char*> axCases[] = {
        { TOVAK_MENU_DIALOG_OK, { MireoKey_Escape, MireoKey_Enter }, "Adialog5=1" },
        { TOVAK_MENU_DIALOG_YES_NO, { MireoKey_Escape, MireoKey_Enter }, "Adialog5=1" },
        { TOVAK_MENU_DIALOG_YES_NO, { MireoKey_Left, MireoKey_Enter }, "Adialog5=0" },
        { TOVAK_MENU_DIALOG_THREE_CHOICE, { MireoKey_Left, MireoKey_Enter }, "Adialog5=2" },
        { TOVAK_MENU_DIALOG_WAIT, { MireoKey_Escape, MireoKey_Enter }, "" },
    };
    for ( const auto& [eDialog, aiKeys, szLog] : axCases )
    {
        Start( eDialog );
        EXPECT_THAT( GetStack(), ElementsAre( A, eDialog ) );
        KeepPicture( "dialog" + std::to_string( eDialog ) );
        for ( const int iKey : aiKeys )
            Tap( iKey );
        EXPECT_EQ( TakeLog(), szLog ) << eDialog;
    }
}

TEST_F( Dialogs, APageThatIsNoDialogIsRefused )
{
    Start( B );
    EXPECT_REPORT( "Invalid dialog type" );
    EXPECT_THAT( GetStack(), ElementsAre( A ) );
}

TEST_F( Dialogs, ALongTextScrollsAndStartsAtItsTopAgain )
{
    std::u16string xBody;
    for ( int i = 0; i < 60; ++i )
        xBody += u"A long story. ";
    const Mireo_Menu_Item_TextBox* pxBody = nullptr;
    for ( const auto& pxItem : Tovak_Menu_System::GetEngineMenu( TOVAK_MENU_DIALOG_OK )->GetItems() )
        pxBody = pxBody ? pxBody : dynamic_cast<const Mireo_Menu_Item_TextBox*>( pxItem.get() );

    Start( TOVAK_MENU_DIALOG_OK, xBody );
    for ( const int iKey : { MireoKey_Down, MireoKey_Down, MireoKey_Up } )
        Tap( iKey );
    EXPECT_FLOAT_EQ( pxBody->GetScroll(), 1.0f );
    KeepPicture( "dialog_long" );

    Tap( MireoKey_Enter );
    Start( TOVAK_MENU_DIALOG_OK, xBody );
    // The second opening reuses the page that was left scrolled, so the position must be set back
    // on opening.
    EXPECT_EQ( pxBody->GetScroll(), 0.0f );
}

TEST_F( Dialogs, TypedTextIsKeptOnlyWhenItIsAccepted )
{
    // Static, so the text outlasts the dialog. What it holds on opening is where typing goes on:
    // "ab" and then "cd" give "abcd". It is cleared at the end for the tests that follow.
    auto& wszText = Tovak_Menu_DialogTextEntry::s_wszText;
    const auto fnType = []( const std::string& xText ) {
        Start( TOVAK_MENU_DIALOG_TEXT_ENTRY, u"Password" );
        Type( xText );
    };

    wszText = { u"ab" };
    fnType( "cd" );
    KeepPicture( "dialog_entry" );
    Tap( MireoKey_Enter );
    EXPECT_EQ( std::u16string( wszText.data() ), u"abcd" );

    fnType( "ef" );
    // These keys give answer 0, and the "ef" typed before is dropped.
    for ( const int iKey : { MireoKey_Down, MireoKey_Left, MireoKey_Enter } )
        Tap( iKey );
    EXPECT_EQ( std::u16string( wszText.data() ), u"abcd" );

    fnType( std::string( 90, 'x' ) );
    Tap( MireoKey_Enter );
    // There is room for 80 characters: the four already there and 76 of the 90 typed.
    EXPECT_EQ( std::u16string( wszText.data() ), u"abcd" + std::u16string( 76, u'x' ) );
    wszText = {};
    fnType( "gh" );
    // Escape accepts here just as Enter does: the text is kept and the last answer in the log is
    // 1.
    Tap( MireoKey_Escape );
    EXPECT_EQ( std::u16string( wszText.data() ), u"gh" );
    EXPECT_EQ( TakeLog(), "Adialog5=1 Adialog5=0 Adialog5=1 Adialog5=1" );
    wszText = {};
}

TEST_F( Dialogs, OneInTheBackgroundStaysUntilItsOpenerClosesIt )
{
    Tovak_Menu_System::StartBackgroundDialog( u"", u"", 3, TOVAK_MENU_DIALOG_OK );
    Settle();
    // The answer reaches the page as "Aopen3=1", but the dialog stays. That is why the ordinary
    // dialog below is refused.
    Tap( MireoKey_Enter );
    Start( TOVAK_MENU_DIALOG_YES_NO );
    EXPECT_REPORT( "Background dialog is active" );

    // A second background dialog takes the place of the first instead of lying on top of it. The
    // page is told of both ends, hence "Aclosed" twice.
    Tovak_Menu_System::StartBackgroundDialog( u"", u"", 4, TOVAK_MENU_DIALOG_WAIT );
    Settle();
    EXPECT_THAT( GetStack(), ElementsAre( A, TOVAK_MENU_DIALOG_WAIT ) );
    Tovak_Menu_System::CloseBackgroundDialog();
    Settle();
    EXPECT_THAT( GetStack(), ElementsAre( A ) );
    EXPECT_EQ( TakeLog(), "Aopen3=1 Aclosed Aclosed" );
}

TEST_F( Dialogs, AnInterruptThatEndsTakesOnlyItsOwnLayersAway )
{
    Tovak_Game_Core::s_bStarted = true;
    // No Settle here, on purpose: the dialog must still arrive in the stack below the notice.
    Tovak_Menu_System::StartDialog( u"", u"", 5, TOVAK_MENU_DIALOG_OK ); // still fading when the interrupt comes
    Interrupt( TOVAK_MENU_NOTICE_B );
    KeepPicture( "notice" );
    Tap( MireoKey_Enter );
    EXPECT_THAT( GetStack(), ElementsAre( A, TOVAK_MENU_DIALOG_OK, TOVAK_MENU_NOTICE_B, TOVAK_MENU_DIALOG_YES_NO ) );

    // Takes away the notice and the question that Enter opened on top of it, and leaves the dialog
    // that was there before.
    Tovak_Menu_System::EndInterrupt();
    Settle();
    EXPECT_THAT( GetStack(), ElementsAre( A, TOVAK_MENU_DIALOG_OK ) );
    // The notice's question was a dialog too. The number 5 must have outlived it, or this answer
    // would reach the page under the wrong one.
    Tap( MireoKey_Enter );
    EXPECT_EQ( TakeLog(), "Adialog5=1" ) << "not the number of the notice's question";

    Tovak_Menu_System::EndInterrupt();
    EXPECT_REPORT( "no interrupt is active" );
}

TEST_F( Dialogs, AnInterruptInPlayWaitsForTheMenusAndEndsThem )
{
    Tovak_Menu_System::Exit();
    Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER );
    Tovak_Game_Core::s_bStarted = true;
    // With the menus closed there is nowhere to show it, so it is kept as pending. Ending it now
    // must clear that, or it would come up with the next menu.
    Interrupt( TOVAK_MENU_NOTICE_A );
    Tovak_Menu_System::EndInterrupt();
    EXPECT_FALSE( Tovak_Menu_System::IsInterruptPending() );

    Interrupt( TOVAK_MENU_DIALOG_SIZED );
    Tovak_Menu_System::OpenSet( TOVAK_MENU_SET_IN_GAME );
    // Comes after OpenSet, as the notice needs an open set to be shown in. No page was entered, so
    // TOVAK_MENU_NONE lies beneath it.
    Tovak_Menu_System::ShowPendingInterrupt();
    Settle();
    EXPECT_THAT( GetStack(), ElementsAre( TOVAK_MENU_NONE, TOVAK_MENU_DIALOG_SIZED ) );
    KeepPicture( "notice_sized" );

    // Nothing lies below to go back to, so resolving the interrupt asks for the menus to quit as
    // well.
    Do( { TOVAK_MENU_OP_END_INTERRUPT, 0, TOVAK_MENU_INTERRUPT_RESOLVE } );
    EXPECT_TRUE( Tovak_Menu_System::IsQuitRequested() );
    EXPECT_FALSE( Tovak_Menu_System::IsInterruptPending() );
}
