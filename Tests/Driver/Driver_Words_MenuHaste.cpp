// Somebody in a hurry: he presses everything twice or more, or holds it down, but never means a "Yes" or the way out of the
// program. So he can lose nothing.

#include "Core/Tovak_Core.h"
#include "Driver/Driver.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_Button.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"
#include "LoadAndSave/Tovak_Save_Game.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_System.h"

#include <map>
#include <random>
#include <set>

namespace
{
// To which he finds no way of his own, or too seldom.
constexpr int s_aiHastyPages[] = { TOVAK_MENU_MP_ENTRY, TOVAK_MENU_JOIN_GAME, TOVAK_MENU_HOST_SETTINGS,
                                   TOVAK_MENU_PROFILE_SELECT_MANAGE };

// Each gesture runs the same round: note the page, press something, let time pass, then compare
// the profiles and saves with those of the round before. The last presses are kept as text, so
// that a failure can say what came before it.
class HastyHand
{
public:
    void Play( int iGestures )
    {
        for ( int iGesture = 0; iGesture < iGestures; ++iGesture )
        {
            // Gestures 7, 15, 23 and so on, counted from 0, so he has seven tries before he is
            // taken elsewhere.
            if ( iGesture % 8 == 7 )
                OpenAnotherPage();
            // Read before the gesture, which may well change the page: a failure has to name the
            // page where it was made.
            const int iPage = Tovak_Menu_System::AreMenusActive() ? Tovak_Menu_System::GetCurrentMenuId() : TOVAK_MENU_NONE;
            m_xPagesSeen.insert( iPage );
            DoSomething();
            Driver::Run( "seconds 0.8" );
            CheckThatNothingIsLost( iPage );
        }
        std::string xList;
        for ( const int iPage : m_xPagesSeen )
            xList += " " + std::to_string( iPage );
        Driver::Print( "pages tried:%s", xList.c_str() );
    }

private:
    void OpenAnotherPage()
    {
        // Only when he began in the front end. If the word was said during a game, he stays in
        // that game.
        if ( Tovak_Game_Core::IsStarted() && m_bInFrontEnd )
            Driver::Run( "end mission quit" );
        // The game may still be running just after the request to quit, and a page of a higher
        // layer or a movie is left alone. He then goes on where he is and tries again eight
        // gestures later.
        if ( Tovak_Game_Core::IsStarted() || !Tovak_Menu_System::AreMenusActive() || Tovak_Menu_System::GetCurrentLayer() > 0 ||
             Tovak_Menu_System::IsMoviePlaying() )
            return;
        Driver::Run( "goto menu " + std::to_string( s_aiHastyPages[Pick( int( std::size( s_aiHastyPages ) ) )] ) );
        Driver::Run( "seconds 1" );
    }

    // Gives 0 to iChoices - 1. iChoices must be at least 1, as a remainder by zero is undefined;
    // PointAtSomething() therefore looks for an empty list first.
    int Pick( int iChoices ) { return int( m_xRandom() % unsigned( iChoices ) ); }

    void DoSomething()
    {
        if ( !Tovak_Menu_System::AreMenusActive() )
            return Press( Tovak_Core::GetState() == TOVAK_CORE_STATE_BRIEFING ? "Return" : "Escape", 1 );
        // One in six is Return and one in six Escape; the other four go to the mouse.
        switch ( Pick( 6 ) )
        {
        case 0:
            if ( const Mireo_Menu* const pxMenu = Mireo_Menu_System::GetCurrentMenu() )
            {
                const Mireo_Menu_Item* const pxSelected = pxMenu->GetSelectedItem();
                // The step aside has to come before Hurry(), which may press Return several times
                // over.
                if ( pxSelected && IsFinal( *pxSelected ) )
                    Press( "Left", 1 ); // to "No"
            }
            return Hurry( "Return" );
        case 1: return Hurry( "Escape" );
        default:
            // Without a target there is no click either, since the pointer could still be over
            // something final.
            if ( PointAtSomething() )
                Hurry( "mouse1" );
        }
    }

    // One time in four the key is held for 1.5 seconds; otherwise it is pressed two to five times.
    void Hurry( const std::string& xKey )
    {
        if ( Pick( 4 ) == 0 )
            Press( xKey, 1, 1.5f );
        else
            Press( xKey, 2 + Pick( 4 ) );
    }

    // Two to eight times a second, however many pictures that has.
    void Press( const std::string& xKey, int iTimes, float fSecondsDown = 0.05f )
    {
        // The pause is 4/60 to 27/60 of a second. With 0.05 s down, a press comes every 0.12 to
        // 0.5 s. It is given in seconds, so the frame rate doesn't change it.
        const std::string xDown = std::to_string( fSecondsDown ), xBetween = std::to_string( float( 4 + Pick( 24 ) ) / 60.0f );
        // Overwritten by each call: after "Left" and then "Return", only the Return is reported.
        m_xLastWords = xKey + " x " + std::to_string( iTimes ) + " for " + xDown + " s, then " + xBetween + " s";
        for ( int i = 0; i < iTimes; ++i )
        {
            Driver::Run( "down " + xKey );
            Driver::Run( "seconds " + xDown );
            Driver::Run( "up " + xKey );
            Driver::Run( "seconds " + xBetween );
        }
    }

    bool PointAtSomething()
    {
        const Mireo_Menu* const pxMenu = Mireo_Menu_System::GetCurrentMenu();
        if ( !pxMenu )
            return false;
        std::vector<const Mireo_Menu_Item*> apxTargets;
        for ( const auto& pxItem : pxMenu->GetItems() )
        {
            // Final items are left out before the choice, because a click, unlike a selection by
            // key, can't be moved to "No" afterwards.
            if ( pxItem->IsEligible() && !IsFinal( *pxItem ) )
                apxTargets.push_back( pxItem.get() );
        }
        if ( apxTargets.empty() )
            return false;
        const Mireo_ScreenRectangle xPlace = apxTargets[Pick( int( apxTargets.size() ) )]->GetExtents();
        // Goes 1 to 99 hundredths of the way, so it keeps off the very edge: from 0.2 to 0.4, a
        // pick of 49 gives 0.3. The clamp keeps the point on the screen when an item reaches
        // beyond it.
        const auto fnWithin = [this]( float fFrom, float fTo ) {
            return std::to_string( std::clamp( std::lerp( fFrom, fTo, float( 1 + Pick( 99 ) ) / 100.0f ), 0.0f, 1.0f ) );
        };
        Driver::Run( "point " + fnWithin( xPlace.m_fLeft, xPlace.m_fRight ) + " " + fnWithin( xPlace.m_fTop, xPlace.m_fBottom ) );
        return true;
    }

    // The page counts as well as the operation: the same answer on a page other than the yes/no
    // dialog is not final. Items that are no buttons, or buttons without an operation, never are.
    static bool IsFinal( const Mireo_Menu_Item& xItem )
    {
        const auto* const pxButton = dynamic_cast<const Tovak_Menu_Item_Button*>( &xItem );
        const auto xOperation = pxButton ? pxButton->GetOperation() : std::nullopt;
        if ( !xOperation )
            return false;
        const Tovak_Menu_Id eMenu = Tovak_Menu_System::GetCurrentMenuId();
        const bool bYes =
            xOperation->GetCode() == TOVAK_MENU_OP_DIALOG_RETURN && xOperation->GetData() == TOVAK_MENU_ANSWER_ACCEPTED;
        return ( bYes && eMenu == TOVAK_MENU_DIALOG_YES_NO ) ||
               ( xOperation->GetCode() == TOVAK_MENU_OP_LEAVE_ALL && eMenu == TOVAK_MENU_MAIN );
    }

    // What he has: each profile that is on the disk, and each of its saved games.
    void CheckThatNothingIsLost( int iPage )
    {
        // Comes first, so that no profiles are read once the program has ended; Fail() doesn't
        // return.
        if ( Driver::HasEnded() )
            Fail( iPage, "the program" );
        std::map<std::string, Mireo_MD5Digest> xNow;
        for ( int i = 0; i < Tovak_Game_Profile_Manager::GetNumberOfProfiles(); ++i )
        {
            const Tovak_ProfileData& xProfile = *Tovak_Game_Profile_Manager::GetProfile( i );
            if ( !xProfile.m_bSignatureSet )
                continue;
            const std::string xName = std::string( "profile " ) + xProfile.m_szSignature;
            // The profile itself gets an empty digest, so only its presence is compared. A used
            // slot gets the digest of its save, so there a change counts as a loss too.
            xNow[xName] = {};
            for ( int iSlot = 0; iSlot < TOVAK_NUMBER_OF_SAVE_SLOTS; ++iSlot )
            {
                if ( xProfile.m_axSaveSlots[iSlot].m_bUsed )
                    xNow[xName + ", slot " + std::to_string( iSlot )] = xProfile.m_axSaveSlots[iSlot].m_xInfo.m_aucDigest;
            }
        }
        // Goes through the old list only: new profiles and saves are welcome. At the first check
        // that list is empty, and nothing is compared.
        for ( const auto& [xWhat, aucDigest] : m_xBelongings )
        {
            if ( !xNow.contains( xWhat ) || xNow[xWhat] != aucDigest )
                Fail( iPage, xWhat );
        }
        // What has been added since is guarded from the next gesture on.
        m_xBelongings = std::move( xNow );
    }

    [[noreturn]] void Fail( int iPage, const std::string& xWhat )
    {
        throw Driver_Failure( xWhat + " is gone, after " + m_xLastWords + " on page " + std::to_string( iPage ) );
    }

    const bool m_bInFrontEnd = !Tovak_Game_Core::IsStarted(); // at first; from there he also gets into games
    std::string m_xLastWords;
    std::map<std::string, Mireo_MD5Digest> m_xBelongings;
    std::set<int> m_xPagesSeen;
    // The same seed at the same frame repeats the same gestures, while a later use of the word in
    // one run gets others.
    std::mt19937 m_xRandom{ Driver::GetSeed() + uint32_t( Driver::GetFrameCount() ) };
};
}

DRIVER_WORD( "hasty-hand", "GESTURES",
             "double clicks, held buttons and quick presses anywhere but on \"Yes\" and \"Quit\"; fails when a profile, a save "
             "or the program is gone" )
{
    HastyHand().Play( xArguments.Int() );
}
