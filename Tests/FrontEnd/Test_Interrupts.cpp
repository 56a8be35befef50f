/*
 * Checks how interrupts are queued, shown over the open page and taken away again. The chat notice
 * is raised by a call, whereas the message box follows a flag that is looked at while frames run.
 * The fixture opens page A and starts a single-player game, and the tests then read the stack of
 * pages, bottom first, once the fades are over. Interrupts, game mode and the started flag are
 * static state, so the fixture sets them up and takes them down around each test.
 */
#include "FrontEnd/Test_FakePages.h"

#include "Core/Mireo_Keys.h"
#include "Core/Tovak_Interrupt.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Support/Test_MenuTexts.h"

using testing::ElementsAre;

// With the real menus, which update the interrupts in every frame and show their notices.
class Interrupts : public Test_FakePages
{
protected:
    static constexpr Tovak_Interrupt_Id CHAT = TOVAK_INTERRUPT_CHAT_LOST, BOX = TOVAK_INTERRUPT_MESSAGE_BOX;

    Interrupts()
    {
        // The page comes first, as the notices are laid over it. The single-player mode matters
        // too: in a network game the message box isn't shown.
        Open();
        Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER );
        Tovak_Game_Core::s_bStarted = true;
        Tovak_Interrupt::s_pwszMessageBoxText = u"Hold your breath.";
        Tovak_Interrupt::Initialise();
        Tovak_Interrupt::EnableMenuInterrupts();
    }

    // All of this is static and would otherwise leak into the next test. A box still asked for,
    // for example, would appear there unbidden.
    ~Interrupts() override
    {
        Tovak_Interrupt::Shutdown();
        Tovak_Interrupt::s_bMessageBoxRequested = false;
        Tovak_Game_Core::s_bStarted = false;
        Tovak_Game_Mode::Shutdown();
    }

    static std::vector<int> GetSettledStack()
    {
        Settle();
        Settle(); // the next notice fades in after the last has gone
        return GetStack();
    }
};

TEST_F( Interrupts, AreShownOneAtATimeInTheOrderOfTheirArrival )
{
    Tovak_Interrupt::s_bMessageBoxRequested = true;
    // Lets the menus see the flag, so that the box is in the queue before the chat notice is
    // raised.
    RunFrames();
    Tovak_Interrupt::Raise( CHAT );
    Tovak_Interrupt::Raise( CHAT );
    EXPECT_THAT( GetSettledStack(), ElementsAre( A, TOVAK_MENU_DIALOG_SIZED ) );

    Tap( MireoKey_Enter ); // a box can be closed although it is still asked for
    EXPECT_FALSE( Tovak_Interrupt::s_bMessageBoxRequested );
    EXPECT_THAT( GetSettledStack(), ElementsAre( A, TOVAK_MENU_NOTICE_A ) );

    // Raising the kind that is on the screen adds nothing to the queue, so clearing it leaves page
    // A alone.
    Tovak_Interrupt::Raise( CHAT );
    Tovak_Interrupt::ClearCurrent();
    EXPECT_THAT( GetSettledStack(), ElementsAre( A ) ) << "neither of the further raises counts";
    EXPECT_FALSE( Tovak_Interrupt::IsInterruptActive() );
}

TEST_F( Interrupts, AQuestionBelowANoticeKeepsItsWords )
{
    Tovak_Menu_System::StartDialog( u"Save", u"Overwrite it?", 1, TOVAK_MENU_DIALOG_YES_NO );
    Settle();
    Tovak_Interrupt::Raise( CHAT );
    // Called for the waiting alone; the stack is looked at after the next key.
    GetSettledStack();
    Tap( MireoKey_Enter );
    // The notice asks a question of its own with the same dialog page, which is now on the stack
    // twice. The two must not share their words.
    EXPECT_THAT( GetStack(), ElementsAre( A, TOVAK_MENU_DIALOG_YES_NO, TOVAK_MENU_NOTICE_A, TOVAK_MENU_DIALOG_YES_NO ) );

    Tovak_Interrupt::ClearCurrent();
    // Clearing the notice takes its question away as well and uncovers the first one.
    EXPECT_THAT( GetSettledStack(), ElementsAre( A, TOVAK_MENU_DIALOG_YES_NO ) );
    EXPECT_THAT( Test_ReadMenu(), testing::Contains( "  Overwrite it?" ) );
}

TEST_F( Interrupts, FollowTheirCondition )
{
    Tovak_Interrupt::s_bMessageBoxRequested = true;
    Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_DEATHMATCH );
    EXPECT_THAT( GetSettledStack(), ElementsAre( A ) ) << "a network game can't stop for a box";

    // The flag has stayed set throughout, so the box appears as soon as the mode allows it.
    Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER );
    EXPECT_THAT( GetSettledStack(), ElementsAre( A, TOVAK_MENU_DIALOG_SIZED ) );
    Tovak_Interrupt::ReactivateCurrent();
    EXPECT_THAT( GetSettledStack(), ElementsAre( A, TOVAK_MENU_DIALOG_SIZED ) );

    // Withdrawing the request closes the box without a key.
    Tovak_Interrupt::s_bMessageBoxRequested = false;
    EXPECT_THAT( GetSettledStack(), ElementsAre( A ) );
}

TEST_F( Interrupts, DisablingEmptiesTheQueueButLeavesTheCurrentOne )
{
    Tovak_Interrupt::Raise( CHAT );
    // Clearing doesn't take back a notice that still waits its turn; disabling it does, and a
    // disabled kind ignores further raises.
    Tovak_Interrupt::Clear( CHAT );
    EXPECT_TRUE( Tovak_Interrupt::IsQueued( CHAT ) );
    Tovak_Interrupt::Enable( CHAT, false );
    Tovak_Interrupt::Raise( CHAT );
    EXPECT_THAT( GetSettledStack(), ElementsAre( A ) );

    Tovak_Interrupt::Enable( CHAT, true );
    Tovak_Interrupt::Raise( CHAT );
    Settle();
    // The notice is on the screen by now, so disabling it is refused with a report and it stays.
    Tovak_Interrupt::Enable( CHAT, false );
    EXPECT_REPORT( "Cannot disable current interrupt" );

    // Dismissing closes the notice and disables its kind in one step, so the raise that follows
    // has no effect. With nothing left to dismiss, the answer is TOVAK_INTERRUPT_NONE.
    EXPECT_EQ( Tovak_Interrupt::DismissCurrent(), CHAT );
    Tovak_Interrupt::Raise( CHAT );
    EXPECT_THAT( GetSettledStack(), ElementsAre( A ) ) << "dismissed is disabled";
    EXPECT_EQ( Tovak_Interrupt::DismissCurrent(), TOVAK_INTERRUPT_NONE );
}

TEST_F( Interrupts, OneThatIsShownWhenAllAreDisabledCanStillBeAnswered )
{
    Tovak_Interrupt::s_bMessageBoxRequested = true;
    EXPECT_THAT( GetSettledStack(), ElementsAre( A, TOVAK_MENU_DIALOG_SIZED ) );
    // The box stays open, and Enter must still close it, or the player would be stuck behind it.
    Tovak_Interrupt::DisableAll();
    Tap( MireoKey_Enter );
    EXPECT_FALSE( Tovak_Interrupt::IsInterruptActive() );
}

TEST_F( Interrupts, KindsThatDoNotExistAreReported )
{
    // -1 and 9 lie outside the range of kinds, while 5 and 6 lie within it but have no interrupt
    // behind them.
    const std::pair<int, const char*> axCases[] = {
        { -1, "Invalid interrupt value" }, { 9, "Invalid interrupt value" }, { 5, "NULL Interrupt" }, { 6, "NULL Interrupt" }
    };
    for ( const auto& [iKind, szReport] : axCases )
    {
        Tovak_Interrupt::Enable( Tovak_Interrupt_Id( iKind ), true );
        Tovak_Interrupt::Raise( Tovak_Interrupt_Id( iKind ) );
        EXPECT_REPORT( szReport );
    }
    EXPECT_THAT( GetSettledStack(), ElementsAre( A ) );
}
