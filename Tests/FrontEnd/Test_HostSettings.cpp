// The pages on which a host sets his game up, worked with the keys.

#include "Core/Mireo_Keys.h"
#include "Core/Mireo_RecordCursor.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_OptionsList.h"
#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_HostSettings_Table.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Menus/Mireo_Menu.h"
#include "Multiplayer/Tovak_Message_ServerSettings.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_MenuTexts.h"
#include "Support/Test_Menus.h"

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

namespace
{
// Opens the host's pages with a known mode and name, and gives the tests access to the settings
// behind them and to the copy that a client would receive.
class HostSettings : public Test_Menus
{
protected:
    static void Open( const Mireo_UnicodeChar* wszName = u"Harbour" )
    {
        // The mode and the name go into the game's options before the menus open, so that the
        // pages start from them.
        Tovak_Game_Mode_Data& xGame = Tovak_Menu_Text_System::GetGameOptions().m_xServerOptions;
        xGame.m_eGameModeType = TOVAK_GAME_MODE_DEATHMATCH;
        Tovak_Game_Options::SetGameName( xGame, wszName, TOVAK_PROFILE_NONE );
        Tovak_Menu_System::OpenSet( TOVAK_MENU_SET_FRONT_END );
        Tovak_Menu_System::EnterMenu( TOVAK_MENU_HOST_SETTINGS, false );
        Settle();
    }

    // What a machine that has joined makes of the host's settings.
    static Tovak_Game_Mode_Data SendToClient( const Tovak_Game_Mode_Data& xGame )
    {
        // Packs the settings into the real message and reads them back with the same kind of
        // cursor, so a field left out of the message shows up as a difference.
        const Test_Bytes aucBytes = Test_Pack( Tovak_Message_ServerSettings{ {}, xGame } );
        Tovak_Message_ServerSettings xReceived;
        Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
        xReader.Field( xReceived );
        EXPECT_FALSE( xReader.HasFailed() );
        return xReceived.m_xMode;
    }

    // Stores what the rows of the current page show but stays on it, unlike pressing "Accept",
    // which also moves on.
    static void Accept() { Tovak_Menu_System::GetMenu( Tovak_Menu_System::GetCurrentMenuId() )->OnAccept(); }
    // The settings that the pages work on. Open fills in the game's options instead, before there
    // is a page.
    static Tovak_Game_Mode_Data& Settings() { return Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions; }
};

// Ten numbers in a box for six.
struct LongPage : Tovak_Menu
{
    void Build() override
    {
        auto pxOptions =
            std::make_unique<Tovak_Menu_OptionsList>( *this, Mireo_ScreenRectangle{ 0.1f, 0.2f, 0.9f, 0.42f }, 0.5f );
        // Kept as a plain pointer because the menu takes over the list below. It is valid for as
        // long as the menu keeps the item.
        m_pxOptions = pxOptions.get();
        for ( int i = 0; i < 10; ++i )
            m_pxOptions->AddNumerical( 9 + i, m_aiValues[i], { 0, 9, 1 } );
        m_pxMenu->AddItem( std::move( pxOptions ) );
        // A chain ends at its first and last row, where a ring would go round.
        LinkUpAndDown( m_pxOptions->GetRows(), CHAIN );
        SetFocusedGadget( m_pxOptions->GetRows().front() );
    }

    // The rows are bound to these elements, so a test can see which row a key has changed.
    std::array<int, 10> m_aiValues{};
    Tovak_Menu_OptionsList* m_pxOptions = nullptr;
};
}

TEST_F( HostSettings, EveryRowSetsItsOwnOptionOnAllMachinesAndNoOther )
{
    // One number for each setting, in the order of GetAll, so that a position here is also an
    // index into that list. Texts count as 0 to keep the positions in step.
    const auto fnGetAll = []( const Tovak_Game_Mode_Data& xGame ) {
        std::vector<int> aiValues;
        for ( const Tovak_HostSetting& xSetting : Tovak_HostSetting::GetAll() )
            aiValues.push_back( xSetting.m_eKind == Tovak_HostSetting::TEXT ? 0 : xSetting.m_xOption.m_pfnGet( xGame ) );
        return aiValues;
    };

    const Tovak_Game_Mode_Data xBefore( TOVAK_GAME_MODE_TEAM_DEATHMATCH );
    for ( size_t u = 0; u < Tovak_HostSetting::GetAll().size(); ++u )
    {
        const Tovak_HostSetting& xSetting = Tovak_HostSetting::GetAll()[u];
        // Texts have no number to set. The mode is left out because the other rows read the
        // options of the current mode, and changing it would change their values as well.
        if ( xSetting.m_eKind == Tovak_HostSetting::TEXT || xSetting.m_eKey == TOVAK_HOST_MODE )
            continue;

        SCOPED_TRACE( "row " + std::to_string( xSetting.m_eKey ) );
        std::vector<int> aiExpected = fnGetAll( xBefore );
        // A number ends at its upper bound, a choice at its last text: three texts have the
        // indices 0 to 2.
        const int iHighest =
            xSetting.m_eKind == Tovak_HostSetting::NUMBER ? xSetting.m_xRange.m_iUpper : int( xSetting.m_aiTextIDs.size() ) - 1;
        // Picks a value that is allowed but differs from the present one. With a highest value of
        // 2, a 2 becomes 1 and anything else becomes 2, so a setter that does nothing is noticed.
        aiExpected[u] = aiExpected[u] == iHighest ? iHighest - 1 : iHighest;

        Tovak_Game_Mode_Data xGame = xBefore;
        xSetting.m_xOption.m_pfnSet( xGame, aiExpected[u] );
        // The whole list is compared, so a setter that also touches another row's option fails
        // too. The next line asks the same of the settings after their way through the message.
        EXPECT_EQ( fnGetAll( xGame ), aiExpected );
        EXPECT_EQ( fnGetAll( SendToClient( xGame ) ), aiExpected );
    }
}

TEST_F( HostSettings, WhatIsNotTouchedStaysAndEachModeKeepsItsOwn )
{
    Open();
    const Tovak_Game_Mode_Data xBefore = Settings();
    const int iFragLimit = Tovak_Game_Options::GetModeOptions( Settings() ).m_xLimits.m_uFragLimit;

    // Two steps to the right lead from deathmatch to assassination, and the two steps to the left
    // further down lead back.
    Press( "Mode", MireoKey_Right );
    Tap( MireoKey_Right );
    EXPECT_EQ( Settings().m_eGameModeType, TOVAK_GAME_MODE_ASSASSINATION );
    // The value must not be read back from the text of a row that was merely shown: a third would
    // return as a rounded percentage.
    EXPECT_EQ( Tovak_Game_Options::GetModeOptions( Settings() ).m_fRoleShare, 1.0f / 3 ) << "which the row can only show rounded";
    Tap( MireoKey_Left );
    Tap( MireoKey_Left );
    Accept();
    EXPECT_EQ( Settings().m_axModes[TOVAK_MULTIPLAYER_TYPE_DEATHMATCH], xBefore.m_axModes[TOVAK_MULTIPLAYER_TYPE_DEATHMATCH] );
    EXPECT_EQ( Tovak_Game_Options::GetModeOptions( Settings() ).m_xLimits.m_uFragLimit, iFragLimit );
    // Compares the part that all modes share. The cast picks the base class, whose comparison
    // leaves the options of the single modes out.
    EXPECT_EQ( static_cast<const Tovak_Game_Mode_Header&>( Settings() ), xBefore );

    Press( "Server", MireoKey_Right );
    Press( "Time limit, in minutes", MireoKey_Right );
    Accept();
    // The row counts minutes and the option seconds, so 16 minutes are kept as 960.
    EXPECT_EQ( Tovak_Game_Options::GetModeOptions( Settings() ).m_xLimits.m_uTimeLimit, 16 * 60 );
}

TEST_F( HostSettings, AGameNeedsANameAndAPasswordThatIsNotEmpty )
{
    Open( u"Har" ); // as a player of that name finds it
    Press( "Password", MireoKey_Right );
    EXPECT_THAT( Test_ReadMenu(), Contains( HasSubstr( "Enter the password" ) ) );
    // The row for a password is switched on but still empty, so the game is stored as one that
    // needs none.
    Accept();
    EXPECT_FALSE( Settings().m_bPasswordNeeded );

    Press( "Enter the password", MireoKey_End );
    Type( "0123456789abcdefgh" );
    Accept();
    EXPECT_TRUE( Settings().m_bPasswordNeeded );
    // Eighteen characters were typed and the first fourteen are kept.
    EXPECT_STREQ( Test_Narrow( Settings().m_wszPassword ).c_str(), "0123456789abcd" );

    // Turns away from the page with the name, so that the refusal has to lead back to it.
    Press( "Server", MireoKey_Right );
    Press( "Accept" );
    EXPECT_EQ( GetStack(), ( std::vector<int>{ TOVAK_MENU_HOST_SETTINGS, TOVAK_MENU_DIALOG_OK } ) );
    Tap( MireoKey_Enter );
    EXPECT_THAT( Test_ReadMenu(), Contains( HasSubstr( "Server" ) ) ) << "the heading of the page that he is led to";
    // The focus is in the name with the caret at its end, so the letters join the "Har" that is
    // there already and make "Harbour".
    Type( "bour" );
    Press( "Accept" );
    // The rotation takes the place of the settings page and isn't laid over it, so the stack holds
    // a single page.
    EXPECT_EQ( GetStack(), std::vector<int>{ TOVAK_MENU_MISSION_ROTATION } );
    EXPECT_EQ( Test_Narrow( Settings().m_wszGameName ), "Harbour" );
}

TEST_F( HostSettings, AListScrollsToTheRowThatTheKeysReach )
{
    Tovak_Menu_System::OpenSet( TOVAK_MENU_SET_FRONT_END );
    auto pxOwned = std::make_unique<LongPage>();
    // Taken before the page is handed to the menu system, which owns it from then on.
    LongPage* const pxPage = pxOwned.get();
    Tovak_Menu_System::AddMenu( TOVAK_MENU_UNUSED_22, std::move( pxOwned ) );
    pxPage->Build();
    Tovak_Menu_System::EnterMenu( TOVAK_MENU_UNUSED_22, false );
    Settle();
    EXPECT_FALSE( pxPage->m_pxOptions->IsRowInView( 8 ) );

    // Rows are known by their id, here 9 plus the index, so this hides the row with index 4. Seven
    // steps down then pass 1, 2, 3, 5, 6 and 7 and end on 8.
    pxPage->m_pxOptions->ShowRow( 9 + 4, false ); // the keys pass over it
    for ( int i = 0; i < 7; ++i )
        Tap( MireoKey_Down );
    Tap( MireoKey_Right );
    EXPECT_EQ( pxPage->m_aiValues, ( std::array<int, 10>{ 0, 0, 0, 0, 0, 0, 0, 0, 1, 0 } ) );
    EXPECT_TRUE( pxPage->m_pxOptions->IsRowInView( 8 ) );
    EXPECT_FALSE( pxPage->m_pxOptions->IsRowInView( 0 ) );
}

TEST_F( HostSettings, NoGameStartsWithoutAMap )
{
    Open();
    Press( "Accept" );
    EXPECT_THAT( Test_ReadMenu(), Contains( HasSubstr( "Start" ) ) );
    // The button disappears with the last mission. The bound keeps the test from running forever
    // if it doesn't.
    for ( int i = 0; i < Tovak_Mission_Rotation::MAX_MISSIONS && Test_FindMenuText( "Remove" ); ++i )
        Press( "Remove" );
    EXPECT_THAT( Test_ReadMenu(), Not( Contains( HasSubstr( "Start" ) ) ) );
    // There is no button left to press, so the callback is run directly: the page has to refuse by
    // itself, not just hide the way on.
    Tovak_Menu_System::GetMenu( TOVAK_MENU_MISSION_ROTATION )->RunStandardCallback( TOVAK_MENU_CALLBACK_FORWARD );
    EXPECT_FALSE( Tovak_Menu_System::IsGameStartRequested() );

    Press( "Add" );
    Press( "Add" );
    Accept();
    EXPECT_EQ( Settings().m_xRotation.m_iCount, 2 );
    EXPECT_EQ( Settings().m_xRotation.m_iCurrent, 0 );
    // The mission to be played follows the rotation, which starts at its first entry.
    EXPECT_EQ( Settings().m_iMission, Settings().m_xRotation.m_aiMissions[0] );
}
