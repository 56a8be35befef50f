// The pages from the main menu to the start of a mission, worked with the keys. Tests/Driver/Scripts/NewPlayer walks the usual
// road in the whole program; here are the profiles and the turns that it doesn't meet.

#include "Core/Mireo_Keys.h"
#include "Core/Tovak_Interrupt.h"
#include "Entity/Player/Tovak_PlayerKeyConfig.h"
#include "FrontEnd/Menu_Frontend/Gadgets/Tovak_Menu_Gadget_MissionSelector.h"
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_PostMissionPass.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Menus/Mireo_Menu.h"
#include "Menus/Mireo_Menu_Item_Button.h"
#include "Menus/Mireo_Menu_Item_TextBox.h"
#include "Menus/Mireo_Menu_ListBox.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Support/Test_MenuTexts.h"
#include "Support/Test_Menus.h"

#include <deque>
#include <set>

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace
{
using Profiles = Tovak_Game_Profile_Manager;

class FrontPages : public Test_Menus
{
protected:
    FrontPages() { Tovak_Interrupt::Initialise(); }
    ~FrontPages() override { Tovak_Interrupt::Shutdown(); }

    // The year matters where there are several profiles: the tests below count on the one saved
    // last being highlighted when a list opens. The reference is to the manager's own entry, so a
    // test can go on changing it.
    static Tovak_ProfileData& AddProfile( const Mireo_UnicodeChar* wszName, int iYearSaved = 2000 )
    {
        Tovak_ProfileData& xProfile = *Profiles::GetProfile( Profiles::CreateProfile() );
        xProfile.SetName( wszName );
        xProfile.m_xLastSaved.m_usYear = uint16_t( iYearSaved );
        xProfile.m_xGraphics.ReadFromDevice();
        xProfile.m_bTutorialPending = false;
        return xProfile;
    }

    static void Open( Tovak_Menu_Id eMenu = TOVAK_MENU_MAIN )
    {
        Tovak_Menu_System::OpenSet( TOVAK_MENU_SET_FRONT_END );
        Tovak_Menu_System::EnterMenu( eMenu, false );
        Settle();
    }

    // As if each of these had its class in the catalogue.
    static void OpenWith( std::initializer_list<Tovak_Menu_Id> aeMenus )
    {
        Tovak_Menu_System::OpenSet( TOVAK_MENU_SET_FRONT_END );
        for ( const Tovak_Menu_Id eMenu : aeMenus )
        {
            // A page that the set already has is kept; a plain one is added where there is none.
            // This has to be done before the main menu is entered, which shows its buttons
            // according to the pages it finds.
            if ( !Tovak_Menu_System::FindMenu( eMenu ) )
                Tovak_Menu_System::AddMenu( eMenu, std::make_unique<Tovak_Menu>() );
        }
        Tovak_Menu_System::EnterMenu( TOVAK_MENU_MAIN, false );
        Settle();
    }

    static Tovak_Game_Options& Options() { return Tovak_Menu_System::GetOptionsForMenu(); }
    static Tovak_Game_Mode_Data& StartedGame() { return Tovak_Menu_Text_System::GetGameOptions().m_xServerOptions; }
};
}

TEST_F( FrontPages, TheMainMenuClosesItsGaps )
{
    const auto fnColumn = [] {
        OpenWith( { TOVAK_MENU_MP_ENTRY, TOVAK_MENU_RECORDS_CHOICE, TOVAK_MENU_CREDITS } );
        std::vector<int> aiRows;
        for ( const char* szText : { "Single player", "Co-operative", "Local network", "Profile and options", "Records",
                                     "Change profile", "Credits" } )
        {
            // Turns a height on the screen back into a row number: rows begin at 0.145 and are
            // 0.072 apart, so 0.361 gives 0.216 / 0.072 = 3. Rounding absorbs the float error, and
            // -1 stands for a text that isn't shown.
            const std::optional<Mireo_Vector_2> xPlace = Test_FindMenuText( szText );
            aiRows.push_back( xPlace ? int( std::lround( ( xPlace->y - 0.145f ) / 0.072f ) ) : -1 );
        }
        return aiRows;
    };
    // Without a profile there are no Records and Credits is in row 4. The first profile brings
    // Records into that row and pushes Credits to 5; a chosen one adds Change profile at 5 and
    // Credits moves on to 6.
    EXPECT_THAT( fnColumn(), ElementsAre( 0, -1, 1, 3, -1, -1, 4 ) );
    AddProfile( u"Ann" );
    EXPECT_THAT( fnColumn(), ElementsAre( 0, -1, 1, 3, 4, -1, 5 ) );
    Tovak_Menu_Text_System::GetGameOptions().m_bProfileChosen = true;
    EXPECT_THAT( fnColumn(), ElementsAre( 0, -1, 1, 3, 4, 5, 6 ) );
}

// Every button of every page that buttons lead to, each from a fresh start.
TEST_F( FrontPages, NoRoadFromTheMainMenuEndsInSilenceOrAReport )
{
    using Road = std::vector<std::string>;
    // Walks a road from a clean state and returns the menu stack as it was before the last button,
    // for the caller to compare with the stack afterwards. An empty road returns an empty stack,
    // which differs from that of the main menu, so the start passes too.
    const auto fnWalk = []( const Road& axRoad, bool bChosen ) {
        Profiles::ClearAll();
        AddProfile( u"Ann" );
        Tovak_Menu_Text_System::GetGameOptions().m_bProfileChosen = bChosen;
        Open();
        Tovak_Menu_System::s_bTransitionsEnabled = false;
        std::vector<int> aiBefore;
        for ( const std::string& xButton : axRoad )
        {
            aiBefore = GetStack();
            Press( xButton );
            RunFrames( 2 ); // a page may have to think before it goes on
        }
        return aiBefore;
    };

    // clang-format off
    const std::set<std::string> xOfTheirPage = { // they lead nowhere
        "Defaults", "Apply changes", "Previous character", "Next character", "Closer", "Further", "Team North", "Game", "Ping",
        "Players", "Map", "Mode", "Refresh", "Details", "Join", "Add", "Remove" };
    // clang-format on
    std::set<int> xSeen;
    for ( const bool bChosen : { false, true } )
    {
        // The pages seen in the first round stay in the set and aren't opened up again. The main
        // menu has to be, or the button that comes with a chosen profile would not be tried.
        xSeen.erase( TOVAK_MENU_MAIN ); // it has another button then
        // A breadth-first search that starts from a single empty road. The front is removed in the
        // loop's step, so each continue drops it too, and it stays valid in the body because
        // adding at the end of a deque leaves references to its elements intact.
        for ( std::deque<Road> axRoads( 1 ); !axRoads.empty(); axRoads.pop_front() )
        {
            SCOPED_TRACE( testing::PrintToString( axRoads.front() ) );
            const std::vector<int> aiBefore = fnWalk( axRoads.front(), bChosen );
            EXPECT_NO_REPORTS();
            // Here the road has left the menus, which is a proper end, and there is no page to go
            // on from.
            if ( Tovak_Menu_System::IsQuitRequested() || Tovak_Menu_System::IsGameStartRequested() ||
                 Tovak_Menu_System::IsMoviePlaying() )
                continue;

            if ( !axRoads.front().empty() && xOfTheirPage.contains( axRoads.front().back() ) )
                continue;

            EXPECT_NE( GetStack(), aiBefore ) << "the last button did nothing";
            // Pages are known by the top of the stack. One that is reached by several roads has
            // its buttons queued once, which keeps the search finite.
            if ( !xSeen.insert( GetStack().back() ).second )
                continue;
            for ( const auto& pxItem : Tovak_Menu_System::GetEngineMenu( Tovak_Menu_System::GetCurrentMenuId() )->GetItems() )
            {
                const auto* const pxButton = dynamic_cast<const Mireo_Menu_Item_Button*>( pxItem.get() );
                // Each button makes a new road: a copy of the present one with the caption added,
                // by which Press will find it.
                if ( pxButton && pxButton->IsEligible() )
                    axRoads.emplace_back( axRoads.front() ).push_back( Test_Narrow( pxButton->GetText() ) );
            }
        }
    }
    // Guards the search itself. If it stopped early, the checks above would pass for want of
    // anything to check.
    EXPECT_THAT( xSeen, testing::IsSupersetOf( { TOVAK_MENU_DIFFICULTY, TOVAK_MENU_PROFILE_RENAME } ) );
}

TEST_F( FrontPages, TheFrontEndForgetsTheLastGamesModeAndJoin )
{
    // What the last game left behind goes into the game's options before the set is opened; the
    // menu's options are then expected to begin with single player and mission 8, not with 45.
    StartedGame().m_eGameModeType = TOVAK_GAME_MODE_MANHUNT;
    StartedGame().m_iMission = 45;
    Tovak_Menu_Text_System::GetGameOptions().m_bJoinRequested = true;
    Open();
    EXPECT_EQ( Options().m_xServerOptions.m_eGameModeType, TOVAK_GAME_MODE_SINGLE_PLAYER );
    EXPECT_EQ( Options().m_xServerOptions.m_iMission, 8 );
    EXPECT_FALSE( Options().m_bJoinRequested );
}

TEST_F( FrontPages, TheMainMenuSetsTheKindOfGame )
{
    // The mode before matters for the local network: team deathmatch is kept, as it can be played
    // there, while local co-op gives way to deathmatch. The flags for the two kinds of network
    // must not both be set.
    const struct
    {
        const char* m_szButton;
        Tovak_Game_Mode_Type m_eBefore, m_eAfter;
        bool m_bLAN, m_bInternet;
    } axCases[] = {
        { "Single player", TOVAK_GAME_MODE_MANHUNT, TOVAK_GAME_MODE_SINGLE_PLAYER, false, false },
        { "Local network", TOVAK_GAME_MODE_TEAM_DEATHMATCH, TOVAK_GAME_MODE_TEAM_DEATHMATCH, true, false },
        { "Local network", TOVAK_GAME_MODE_COOP_LOCAL, TOVAK_GAME_MODE_DEATHMATCH, true, false },
        { "Internet", TOVAK_GAME_MODE_SINGLE_PLAYER, TOVAK_GAME_MODE_DEATHMATCH, false, true },
    };
    AddProfile( u"Ann" );
    for ( const auto& [szButton, eBefore, eAfter, bLAN, bInternet] : axCases )
    {
        OpenWith( { TOVAK_MENU_MP_ENTRY, TOVAK_MENU_GROUP_ROOM_SELECT } );
        Tovak_Game_Mode_Data& xGame = Options().m_xServerOptions;
        // Set after the front end is opened, because opening puts the mode back to single player.
        xGame.m_eGameModeType = eBefore;
        Press( szButton );
        EXPECT_EQ( std::tie( xGame.m_eGameModeType, xGame.m_bLANGame, xGame.m_bInternetGame ),
                   std::tie( eAfter, bLAN, bInternet ) )
            << szButton;
    }
}

TEST_F( FrontPages, ProfilesAreListedByNameAndTheChoiceBringsItsKeys )
{
    // Created in the order carl, bob, Alice, so their indices are 0, 1 and 2, while the list is
    // expected by name. Bob has the latest year and is therefore the highlighted row at first.
    AddProfile( u"carl", 2001 ).m_xKeys.m_aiKeys[TOVAK_ACTION_USE] = 'k';
    AddProfile( u"bob", 2003 );
    Tovak_ProfileData& xAlice = AddProfile( u"Alice", 2002 );
    // Two missions with fame show that the page adds them up: 700 + 77 = 777. Mission 34 is open
    // so that its name appears as the furthest one.
    xAlice.m_aiBestFame[2] = 700;
    xAlice.m_aiBestFame[34] = 77;
    xAlice.m_abMissionOpen[34] = true;

    Open();
    Press( "Single player" );
    EXPECT_THAT( Test_ReadMenu(), Contains( "> Alice | [bob] | carl" ) );
    Tap( MireoKey_Up );
    const std::string xLastMission = Test_Narrow( Tovak_Menu_Text_System::GetMissionName( 34 ) );
    EXPECT_THAT( Test_ReadMenu(), Contains( testing::AllOf( HasSubstr( "Name | Alice" ), HasSubstr( "Fame | 777" ),
                                                            HasSubstr( "2002" ), HasSubstr( xLastMission ) ) ) );

    // Down twice goes from Alice over bob to carl. Enter on the row marks him but must not leave
    // the page; that takes the button to the right of the list.
    for ( const int iKey : { MireoKey_Down, MireoKey_Down, MireoKey_Enter } )
        Tap( iKey );
    EXPECT_THAT( GetStack(), ElementsAre( TOVAK_MENU_PROFILE_SELECT_SINGLE ) ) << "a row only chooses";
    for ( const int iKey : { MireoKey_Right, MireoKey_Right, MireoKey_Enter } )
        Tap( iKey );
    EXPECT_THAT( GetStack(), ElementsAre( TOVAK_MENU_MISSION_SELECT ) );
    // Carl is the last row but was created first, so the index stored has to be 0. A row number
    // stored by mistake would be 2.
    EXPECT_EQ( Options().m_aiProfileIndex[0], 0 );
    // Reads the key that came with carl and puts the default table back in the same step. The
    // table is shared by the whole program, and later tests would otherwise play with his keys.
    EXPECT_EQ( std::exchange( Tovak_PlayerKeyConfig::GetPlayerKeyTable(),
                              Tovak_PlayerKeyConfig::GetDefaultKeyTable() )[TOVAK_ACTION_USE],
               'k' );

    Tap( MireoKey_Escape ); // past the list, now that somebody is chosen
    EXPECT_THAT( GetStack(), ElementsAre( TOVAK_MENU_MAIN ) );
}

TEST_F( FrontPages, AnUnreadableProfileCanOnlyBeDeleted )
{
    AddProfile( u"Ann", 2001 ).m_bValid = false;
    AddProfile( u"Bob" ).m_bValid = false;
    Open( TOVAK_MENU_PROFILE_SELECT_MANAGE );
    EXPECT_THAT( Test_ReadMenu(), Contains( HasSubstr( "can't be read" ) ) );

    Open();
    Press( "Single player" );
    // Without a Select button a damaged profile can't be taken into a game; Delete is what
    // remains.
    EXPECT_FALSE( Test_FindMenuText( "Select" ) );
    Press( "Delete" );
    Press( "Yes" );
    // One damaged profile is left, so the list stays open with that row highlighted. When the
    // second goes too, the list has nothing to show and the player is back at the main menu.
    EXPECT_THAT( Test_ReadMenu(), Contains( "> [Damaged profile]" ) );
    Press( "Delete" );
    Press( "Yes" );
    EXPECT_THAT( GetStack(), ElementsAre( TOVAK_MENU_MAIN ) );
    EXPECT_EQ( Profiles::GetNumberOfProfiles(), 0 );
}

TEST_F( FrontPages, DeletingAProfileLeavesTheOthersAlone )
{
    AddProfile( u"Ann", 2001 );
    AddProfile( u"Bob", 2000 );
    Open();
    Press( "Profile and options" );
    // Ann was saved last and is the highlighted one, so it is she who goes. Bob then moves down
    // from index 1 to index 0, which was hers.
    Press( "Delete" );
    Press( "Yes" );
    EXPECT_THAT( GetStack(), ElementsAre( TOVAK_MENU_MAIN ) );
    EXPECT_FALSE( Options().m_bProfileChosen );
    // A stale choice of index 0 would now mean Bob, and saving to it would give him a new date.
    // His year still being 2000 shows that nothing was written to him.
    EXPECT_EQ( Profiles::GetProfile( 0 )->m_xLastSaved.m_usYear, 2000 ) << "Bob, in Ann's place, was taken for the choice";
}

TEST_F( FrontPages, TheSecondPlayerCannotTakeTheFirstOnesProfile )
{
    AddProfile( u"Ann", 2001 );
    AddProfile( u"Bob" );
    Open( TOVAK_MENU_PROFILE_SELECT_COOP1 );
    // Ann has the later year, so this takes her, at index 0, for the first player.
    Press( "Select" );
    // Up would normally highlight Ann. Her row is already taken, so the brackets have to stay on
    // Bob.
    Tap( MireoKey_Up );
    EXPECT_THAT( GetStack(), ElementsAre( TOVAK_MENU_PROFILE_SELECT_COOP2 ) );
    EXPECT_THAT( Test_ReadMenu(), Contains( "> Ann | [Bob]" ) );
    Press( "Select" );
    EXPECT_THAT( Options().m_aiProfileIndex, ElementsAre( 0, 1 ) );
    // Taking keys for a second player sets off this report, which is expected here and so has to
    // be named.
    EXPECT_REPORT( "Trying to assign keys for multiple players" );
}

TEST_F( FrontPages, ANameIsTrimmedAndTypingEditsTheProposal )
{
    // The proposal is "Player". Six backspaces clear it, and two leave "Play", which "ful" makes
    // into "Playful". Spaces at both ends go but the one inside stays, and of 26 letters the first
    // 19 are kept.
    const struct
    {
        int m_iBackspaces;
        const char* m_szTyped;
        std::u16string m_xName;
    } axCases[] = {
        { 0, "", u"Player" },
        { 6, "  Ann Lee ", u"Ann Lee" },
        { 2, "ful", u"Playful" },
        { 6, "abcdefghijklmnopqrstuvwxyz", u"abcdefghijklmnopqrs" },
    };
    // No profile is added here, so Single player leads on to the typing of a name in each round.
    for ( const auto& [iBackspaces, szTyped, xName] : axCases )
    {
        Open();
        Press( "Single player" );
        Type( std::string( iBackspaces, '\b' ) + szTyped );
        Tap( MireoKey_Enter );
        EXPECT_THAT( GetStack(), ElementsAre( TOVAK_MENU_PROFILE_SELECT_SINGLE, TOVAK_MENU_PROFILE_SUMMARY ) );
        EXPECT_EQ( Options().m_xProfile.m_wszName, xName );
    }
}

TEST_F( FrontPages, ANameCanBeTypedBeforeItsPageIsSeen )
{
    Open();
    // Sent without settling, unlike the other steps, so that the letters arrive while the page is
    // still fading in.
    Tovak_Menu_System::DoOperation( { TOVAK_MENU_OP_GOTO, TOVAK_MENU_PROFILE_NAME } );
    Type( "Ann of the vale" ); // a character a frame, through the whole fade
    // Makes sure that the test tests something: the fade must outlast all 15 characters, or the
    // last of them would have been typed on a finished page.
    EXPECT_TRUE( Tovak_Menu_System::IsFading() );
    Settle();
    Tap( MireoKey_Enter );
    EXPECT_STREQ( Test_Narrow( Options().m_xProfile.m_wszName ).c_str(), "Ann of the vale" );
}

TEST_F( FrontPages, ThereIsNoRoomForAThirtyThirdProfile )
{
    // Fills the manager to its limit with names that differ in letter and length: "Z", "YY", "XXX"
    // and so on, up to 19 letters. The letters fall as the years do, so the profile saved last,
    // "Z", is also the last by name.
    for ( int i = 0; i < Profiles::MAX_PROFILES; ++i )
        AddProfile( std::u16string( 1 + i % 19, char16_t( u'Z' - i ) ).c_str(), 2100 - i );
    Open();
    Press( "Profile and options" );
    // A cast to a reference throws if the selected item isn't a list box, so the test fails here
    // and doesn't go on with a wrong item.
    const auto& xList = dynamic_cast<const Mireo_Menu_ListBox&>(
        *Tovak_Menu_System::GetEngineMenu( TOVAK_MENU_PROFILE_SELECT_MANAGE )->GetSelectedItem() );
    // The newest profile is at the very end of the list, so the list must have scrolled to it when
    // it opened.
    EXPECT_EQ( xList.GetSelectedIndex(), Profiles::MAX_PROFILES - 1 );
    EXPECT_TRUE( Test_FindMenuText( "Z" ) ) << "the highlighted row is out of view";

    // Instead of the page for a name there comes a message, and closing it leaves the player on
    // the list.
    Press( "New" );
    EXPECT_THAT( Test_ReadMenu(), Contains( HasSubstr( "no room" ) ) );
    Tap( MireoKey_Enter );
    EXPECT_THAT( GetStack(), ElementsAre( TOVAK_MENU_PROFILE_SELECT_MANAGE ) );
}

TEST_F( FrontPages, TheWarRecordHasARowForEachOperation )
{
    Tovak_ProfileData& xProfile = AddProfile( u"Ann" );
    // The position is the mission. The first row shows the 20 of mission 2, and the second adds
    // missions 4 to 7: 400 + 0 + 50 + 6 = 456. The 30 of mission 3 is expected at the very end,
    // apart from its neighbours, and the 9999 of mission 1 must not get into those sums.
    xProfile.m_aiBestFame = { 0, 9999, 20, 30, 400, 0, 50, 6 };
    Open( TOVAK_MENU_WAR_RECORD );

    const auto& apxItems = Tovak_Menu_System::GetEngineMenu( TOVAK_MENU_WAR_RECORD )->GetItems();
    const auto xList =
        std::ranges::find_if( apxItems, []( const auto& px ) { return dynamic_cast<Mireo_Menu_ListBox*>( px.get() ); } );
    EXPECT_EQ( static_cast<Mireo_Menu_ListBox&>( **xList ).GetNumberOfItems(), 9 );
    // MatchesRegex wants the whole text to match, so the 30 has to close the last row. The
    // optional bracket allows for the first row being highlighted.
    EXPECT_THAT( Test_ReadMenu(), Contains( testing::MatchesRegex( "[^|]*, 20]? \\|[^|]*, 456 \\|.*, 30" ) ) );
}

TEST_F( FrontPages, ACharacterIsChosenForEachKindOfGame )
{
    // Cancel comes first and shows the skins that the profile starts with. Accept then makes the
    // same steps and has to move each of the three by one character: 2 to 28 twice, and 36 to 59.
    const struct
    {
        const char* m_szButton;
        std::array<int, 3> m_aiSkins;
    } axCases[] = { { "Cancel", { 2, 2, 36 } }, { "Accept", { 28, 28, 59 } } };
    AddProfile( u"Ann" );
    for ( const auto& [szButton, aiSkins] : axCases )
    {
        Open( TOVAK_MENU_PROFILE_SELECT_MANAGE );
        for ( const char* const szStep : { "Edit", "Character", "Next character", "Team North", "Next character", "Team South",
                                           "Next character", "Lone marksman" } )
            Press( szStep );
        // After three turns the choice has come full circle, and Team North is on offer again as
        // it was at the start.
        EXPECT_TRUE( Test_FindMenuText( "Team North" ) );
        Press( szButton );
        const Tovak_ProfileData& xProfile = Options().m_xProfile;
        EXPECT_EQ( ( std::array{ xProfile.m_iSkin, xProfile.m_iTeam2Skin, xProfile.m_iTeam3Skin } ), aiSkins ) << szButton;
    }
}

TEST_F( FrontPages, TheCreditsRunByThemselvesAndCanBePushedBack )
{
    Open( TOVAK_MENU_CREDITS );
    const auto& apxItems = Tovak_Menu_System::GetEngineMenu( TOVAK_MENU_CREDITS )->GetItems();
    const auto xText =
        std::ranges::find_if( apxItems, []( const auto& px ) { return dynamic_cast<Mireo_Menu_Item_TextBox*>( px.get() ); } );
    const auto fnScroll = [&] { return static_cast<Mireo_Menu_Item_TextBox&>( **xText ).GetScroll(); };

    // The scroll is measured from where it is found and not from zero, since some frames have gone
    // by while the page settled.
    const float fStart = fnScroll();
    RunFrames( FRAMES_PER_SECOND );
    EXPECT_NEAR( fnScroll(), fStart + 2.0f, 0.1f );

    // So near the beginning, a push back goes over the top and comes out at the end of the text,
    // hence a scroll above 100. A second later it has run over the end and is back below 2.
    Tap( MireoKey_Up );
    RunFrames( FRAMES_PER_SECOND );
    EXPECT_GT( fnScroll(), 100.0f ) << "before the first line comes the last";
    RunFrames( FRAMES_PER_SECOND );
    EXPECT_LT( fnScroll(), 2.0f ) << "and after the last the first, once they run by themselves again";
}

TEST_F( FrontPages, MissionsAreOfferedFromWhereThePlayerHasGotToAndVariantsLast )
{
    // Missions 2, 4, 8 and 13 offer the furthest, 13. In the last case 3 is a variant and stands
    // behind 34 in spite of its number, and the offer is 2 again.
    const struct
    {
        std::vector<int> m_aeOpen;
        int m_eOffered;
        std::vector<int> m_aeInOrder;
    } axCases[] = {
        { { 2 }, 2, { 2 } },
        { { 2, 4, 8, 13 }, 13, { 2, 4, 8, 13 } },
        { { 2, 3, 4, 31, 34 }, 2, { 2, 4, 31, 34, 3 } },
    };
    Tovak_ProfileData& xProfile = AddProfile( u"Ann" );
    for ( const auto& [aeOpen, eOffered, aeInOrder] : axCases )
    {
        // The profile is shared by all the cases, so the missions of the one before have to be
        // closed first.
        xProfile.m_abMissionOpen = {};
        for ( const int eMission : aeOpen )
            xProfile.m_abMissionOpen[eMission] = true;
        Open( TOVAK_MENU_MISSION_SELECT );
        auto& xSelector = dynamic_cast<Tovak_Menu_Gadget_MissionSelector&>(
            *Tovak_Menu_System::GetMenu( TOVAK_MENU_MISSION_SELECT )->GetFocusedGadget() );
        EXPECT_EQ( xSelector.GetMission(), eOffered );

        // As many steps as there are missions reach the end from any starting place. The surplus
        // ones must stop there and not go round to the beginning.
        for ( size_t u = 0; u < aeOpen.size(); ++u )
            Tap( MireoKey_Right );
        std::vector<int> aeSeen = { xSelector.GetMission() };
        // DATA_PREVIOUS returns false at the first mission, which ends the loop. Each mission is
        // put in front of those seen, so the list comes out in the order of the selector.
        while ( xSelector.HandleData( Tovak_Menu_Gadget::DATA_PREVIOUS ) )
            aeSeen.insert( aeSeen.begin(), xSelector.GetMission() );
        EXPECT_EQ( aeSeen, aeInOrder );
    }
}

TEST_F( FrontPages, TheGameStartsWithTheMissionAndTheDifficultyThatWereChosen )
{
    AddProfile( u"Ann" ).m_abMissionOpen[4] = true;
    Open( TOVAK_MENU_MISSION_SELECT );
    Tap( MireoKey_Enter );
    Press( "Quick weapon change", MireoKey_Right );
    Press( "Level", MireoKey_Right );
    Press( "Level", MireoKey_Right );
    Press( "Start" );
    ASSERT_TRUE( Tovak_Menu_System::IsGameStartRequested() );

    // The fields that aren't named keep their defaults, and the whole struct is compared, so an
    // option that changed unasked fails the test too.
    Tovak_Difficulty_Options xExpected = { .m_iPlayerLevel = 2, .m_iAILevel = 2, .m_bQuickWeaponChange = false };
    EXPECT_EQ( StartedGame().m_iMission, 4 );
    EXPECT_EQ( StartedGame().GetDifficultyLevel(), 2 );
    EXPECT_EQ( StartedGame().GetDifficultyOptions(), xExpected );

    // The next visit begins with that, and own settings with the preset before them.
    Open( TOVAK_MENU_DIFFICULTY );
    Press( "Level", MireoKey_Right );
    // The first step is from level 2 to another preset, where the single options are hidden. Wind
    // can be pressed after the second step, which reaches the player's own settings.
    EXPECT_FALSE( Test_FindMenuText( "Wind" ) );
    Press( "Level", MireoKey_Right );
    Press( "Wind", MireoKey_Left );
    Press( "Enemy skill", MireoKey_Left );
    Press( "Breath held, in seconds", MireoKey_Right );
    Press( "Start" );
    // A start with own settings is asked about first, unlike the one with a preset above.
    Press( "Yes" );
    xExpected = { .m_iPlayerLevel = TOVAK_DIFFICULTY_CUSTOM,
                  .m_iAILevel = 2,
                  .m_bWind = false,
                  .m_bQuickWeaponChange = false,
                  .m_iBreathSeconds = 15 };
    EXPECT_EQ( StartedGame().GetDifficultyLevel(), TOVAK_DIFFICULTY_CUSTOM );
    EXPECT_EQ( StartedGame().GetDifficultyOptions(), xExpected );
}

TEST_F( FrontPages, TheWayOutAfterAMissionSavesTheProfile )
{
    AddProfile( u"Ann" );
    Tovak_Game_Client::s_aiProfileSlots = Tovak_Profile_Slots{};
    Tovak_Game_Mode::SetGameModeData( Tovak_Game_Mode_Data( TOVAK_GAME_MODE_SINGLE_PLAYER ) );

    Tovak_Menu_System::OpenSet( TOVAK_MENU_SET_POST_MISSION );
    // Set before the page is entered, because the page acts on it while entering: the quit is
    // expected below without a frame having run.
    static_cast<Tovak_Menu_PostMissionPass*>( Tovak_Menu_System::GetMenu( TOVAK_MENU_POST_MISSION_PASS ) )->m_bLeaveToFrontEnd =
        true;
    Tovak_Menu_System::EnterMenu( TOVAK_MENU_POST_MISSION_PASS, false );
    EXPECT_TRUE( Tovak_Menu_System::IsQuitRequested() );
    // The profile was made in memory, so a file path for it shows that it has been saved.
    EXPECT_NE( Profiles::GetProfileFilePath( 0 ), "" );

    // The slots and the mode are static and would outlive this test, so both are put back by hand.
    Tovak_Game_Client::s_aiProfileSlots.reset();
    Tovak_Game_Mode::Shutdown();
}
