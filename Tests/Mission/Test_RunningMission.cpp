// Scores, consoles and the local server, in the whole program: the village's mission, played without a screen.

#include "Core/Mireo_Keys.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Core.h"
#include "Core/Tovak_Windows.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Test_Records.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_State.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Font_System.h"
#include "Scoring/Tovak_PointsOfFame.h"
#include "Scoring/Tovak_Stats.h"
#include "Sound/Mireo_Mixer.h"
#include "Support/Test_GameFolders.h"
#include "Support/Test_MenuTexts.h"
#include "Weapons/Tovak_Weapon_System_Client.h"

using testing::ElementsAre;

namespace
{
constexpr uint32_t PLAYER = MIREO_GUID_PLAYER_START;
constexpr int VILLAGE = 2;
constexpr int FRAMES_A_SECOND = 20;

// The tests share one program, which SetUp takes from the front end to the briefing and TearDown
// back again, so a test has to leave it running. What outlasts a mission, such as the table of
// keys, a test sets back itself. Time goes by s_llCounter, not by the machine's clock.
class RunningMission : public testing::Test
{
protected:
    // The program starts once in a process.
    static void SetUpTestSuite()
    {
        s_xFolders.emplace();
        // Libraries that keep to the desktop's conventions look here for their settings instead of
        // in the home of whoever runs the tests, and with the address below they find no session
        // bus. Both have to stand before Initialise.
        setenv( "XDG_CONFIG_HOME", s_xFolders->m_xUser.GetPath().c_str(), 1 );
        setenv( "DBUS_SESSION_BUS_ADDRESS", "disabled:", 1 );
        Mireo_Os::SetFolders( Test_GetSampleGame(), s_xFolders->m_xUser.GetPath() );
        // Put in before Initialise, so that the program doesn't start on the real clock and then
        // jump. A reading moves the counter on by one, so two readings differ even within a frame.
        s_pfnRealCounter = std::exchange( Mireo_Os::s_pfnGetCounter, [] { return ++s_llCounter; } );
        Mireo_Mixer::SetManual( true );
        Tovak_Windows::s_bWindowed = true;
        Tovak_Windows::Initialise();

        // The splash is stopped once it is running, and its end is waited for before the front end
        // is used. A wait gives up after 100 frames, five seconds of this clock.
        ASSERT_TRUE( RunUntil( Tovak_Menu_System::IsMoviePlaying ) );
        Tovak_Menu_Splash_Screen_System::StopSplash();
        ASSERT_TRUE( RunUntil( [] { return !Tovak_Menu_System::IsMoviePlaying(); } ) );
        Tovak_Game_Profile_Manager::CreateProfile();
    }

    static void TearDownTestSuite()
    {
        Tovak_Core::SetState( TOVAK_CORE_STATE_QUIT );
        EXPECT_TRUE( RunUntil( [] { return s_bEnded; } ) );
        // Shut down first, so that the counter and the folders are there for as long as the
        // program is.
        Tovak_Windows::Shutdown();
        Mireo_Os::s_pfnGetCounter = s_pfnRealCounter;
        s_xFolders.reset();
    }

    // Up to the briefing: the world stands, and the player is in it.
    void SetUp() override
    {
        RunSeconds( 1 );
        Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
        xOptions.m_aiProfileIndex[0] = 0;
        xOptions.m_xServerOptions.m_iMission = VILLAGE;
        xOptions.m_xServerOptions.m_eGameModeType = TOVAK_GAME_MODE_SINGLE_PLAYER;
        Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
        ASSERT_TRUE( RunUntil( [] { return Tovak_Core::GetState() == TOVAK_CORE_STATE_BRIEFING; } ) );
    }

    void TearDown() override
    {
        // A test may end in the briefing or in the mission. The state is set to the mission either
        // way, so that the request to quit is met from both.
        Tovak_Mission_State::RequestQuitMission();
        Tovak_Core::SetState( TOVAK_CORE_STATE_MISSION );
        EXPECT_TRUE( RunUntil( [] { return Tovak_Core::GetState() == TOVAK_CORE_STATE_FRONT_END; } ) );
    }

    static void RunFrame()
    {
        // A frame is a twentieth of a second of the program's clock, however long it really takes.
        // Draws are dropped through the device pointer of the moment, so a device made anew
        // between two frames is covered too.
        s_llCounter += Mireo_Os::COUNTER_FREQUENCY / FRAMES_A_SECOND;
        Mireo_Direct3D::D3DDevice->SetDropDraws( true );
        s_bEnded = !Tovak_Windows::RunFrame();
    }

    static void RunSeconds( int iSeconds )
    {
        for ( int iFrame = 0; iFrame < iSeconds * FRAMES_A_SECOND; ++iFrame )
            RunFrame();
    }

    static bool RunUntil( const std::function<bool()>& fnMet )
    {
        // The condition is asked before a frame is run, so one that holds already costs none. It
        // is asked once more for the result and so must change nothing itself.
        for ( int iFrame = 0; iFrame < 100 && !s_bEnded && !fnMet(); ++iFrame )
            RunFrame();
        return fnMet();
    }

    // The game's clock alone.
    static void PassSeconds(
        int iSeconds, const std::function<void()>& fnEachFrame = [] {} )
    {
        // With 0 seconds no frame runs and fnEachFrame isn't called; tests use this to look at
        // things as they stand.
        for ( int iFrame = 0; iFrame < iSeconds * FRAMES_A_SECOND; ++iFrame )
        {
            s_llCounter += Mireo_Os::COUNTER_FREQUENCY / FRAMES_A_SECOND;
            Mireo_Timers::Update();
            fnEachFrame();
        }
    }

    static Tovak_ServerEntity_Player& GetBody() { return *Tovak_ServerEntity_Player::FindByGuid( PLAYER ); }

    Tovak_ServerEntity_BadGuy& AddVictim( float fDistance, bool bNoticed = false )
    {
        Tovak_ServerEntity_BadGuy& xSoldier = *new Tovak_ServerEntity_BadGuy( m_uNextGuid++ );
        xSoldier.Place( GetBody().GetPosition() + Mireo_Vector_3{ 0.0f, 0.0f, fDistance }, { 0.0f, 0.0f, 1.0f } );
        xSoldier.SendCreateMessage();
        Tovak_ImpactData xGraze;
        xGraze.m_uAttacker = PLAYER;
        xGraze.m_fDamage = 1.0f;
        // A graze of 1 from the player lets the soldier notice him before he falls. The blow after
        // it takes just the health that is left and names no attacker; the tests then call
        // ScoreKill themselves.
        if ( bNoticed )
            xSoldier.ApplyDamage( xGraze, MIREO_GUID_UNREGISTERED );
        xSoldier.ApplyDamage( xSoldier.GetHealth() );
        return xSoldier;
    }

private:
    static inline long long s_llCounter = 0;
    static inline long long ( *s_pfnRealCounter )() = nullptr;
    static inline std::optional<Test_GameFolders> s_xFolders;
    static inline bool s_bEnded = false;
    uint32_t m_uNextGuid = 107000;
};

// Without the bonuses, which every list has.
std::vector<int> GetAwards( const Tovak_PointsOfFame& xFame )
{
    std::vector<int> aeAwards;
    for ( const Tovak_PointOfFameEvent& xEvent : xFame.GetEvents().subspan( 3 ) )
        aeAwards.push_back( xEvent.m_eType );
    return aeAwards;
}

template <class Record> bool ReadChunk( std::span<const uint8_t> aucChunk, Record& xRecord )
{
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucChunk );
    return xRecord.ReadChunk( xReader );
}

// A chunk that is refused leaves the record as it was.
template <class Record> void ExpectSafeReading( const Record& xRecord )
{
    const Test_Bytes aucSound = Test_Save( xRecord );
    Test_Fuzz( aucSound, 300, [&]( std::span<const uint8_t> aucDamaged ) {
        // Starts as a copy, so that after a refusal its saved bytes can be compared with the sound
        // ones. A damaged chunk may also be accepted, and then what it holds isn't looked at.
        Record xRead = xRecord;
        EXPECT_TRUE( ReadChunk( aucDamaged, xRead ) || Test_Save( xRead ) == aucSound );
    } );
}
}

TEST_F( RunningMission, KillsEarnTheirAwards )
{
    constexpr Tovak_Item_Type RIFLE = TOVAK_ITEM_SPRINGFIELD;
    // Some cases lie on both sides of a limit: 29 and 31 for a silent kill, 59 and 61 for a long
    // shot. The 0 in a hit is the target, which the loop replaces with the guid of a fresh victim.
    const struct
    {
        const char* m_szName;
        Tovak_Fame_Hit m_xHit;
        float m_fDistance;
        std::vector<int> m_aeAwards;
        bool m_bWorthWatching = false;
        bool m_bNoticed = false;
    } axCases[] = {
        { "near, loud", { RIFLE, 0, true, true }, 29.0f, {} },
        { "near, silent", { TOVAK_ITEM_KNIFE }, 29.0f, { TOVAK_FAME_SILENT_KILL } },
        { "near, silent, but seen", { TOVAK_ITEM_KNIFE }, 29.0f, {}, false, true },
        { "too far to be silent", { TOVAK_ITEM_KNIFE }, 31.0f, {} },
        { "a first longest shot", { RIFLE, 0, true }, 59.0f, {}, true },
        { "head", { RIFLE, 0, true, true }, 31.0f, { TOVAK_FAME_REMARKABLE_SHOT }, true },
        { "head, from the hip", { RIFLE, 0, false, true }, 31.0f, {} },
        { "long", { RIFLE, 0, true }, 61.0f, { TOVAK_FAME_LONG_SHOT }, true },
        { "long, from the hip", { RIFLE }, 61.0f, { TOVAK_FAME_LONG_SHOT } },
        { "long, but seen", { RIFLE }, 61.0f, {}, false, true },
        { "his own grenade", { RIFLE, 0, true, false, true }, 31.0f, { TOVAK_FAME_TRAP }, true },
        { "a trap, seen or not", { TOVAK_ITEM_TNT }, 31.0f, { TOVAK_FAME_TRAP }, false, true },
    };
    Tovak_PointsOfFame& xFame = *GetBody().GetPointsOfFame();
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_szName );
        // Without this a case could go on with the streak or the longest shot of the one before.
        xFame.Reset();
        Tovak_Fame_Hit xHit = xCase.m_xHit;
        xHit.m_uTarget = AddVictim( xCase.m_fDistance, xCase.m_bNoticed ).GetGuid();
        EXPECT_EQ( xFame.ScoreKill( xHit ), xCase.m_bWorthWatching );
        EXPECT_EQ( GetAwards( xFame ), xCase.m_aeAwards );
    }

    // Two fall in one frame, the streak goes on after 29 seconds, and is over after 31.
    xFame.Reset();
    for ( const int iSecondsBefore : { 0, 0, 29, 31 } )
    {
        PassSeconds( iSecondsBefore, [&] { xFame.Update(); } );
        xFame.ScoreKill( { RIFLE, AddVictim( 500.0f ).GetGuid(), true } );
    }
    EXPECT_THAT( GetAwards( xFame ), ElementsAre( TOVAK_FAME_LONG_SHOT, TOVAK_FAME_SECOND_LONG_SHOT, TOVAK_FAME_TWO_WITH_ONE_SHOT,
                                                  TOVAK_FAME_LONG_SHOTS_IN_A_ROW, TOVAK_FAME_LONG_SHOT ) );

    // Awards, health, accuracy and the longest shot; then after a save beyond the free ones.
    const int iFactor = Tovak_PointsOfFame::GetDifficultyPoints();
    // With a factor of 0 both totals would be 0 and prove nothing.
    ASSERT_GT( iFactor, 0 );
    EXPECT_EQ( xFame.GetTotal(), iFactor * ( 1125 + 500 + 200 + 844 ) );
    xFame.ApplySavePenalty();
    // A tenth goes from awards and health: 1125 becomes 1012.5 and 500 becomes 450. Accuracy falls
    // to 4 / 14 of its 200, about 57, and the longest shot keeps its 844. That is about 2364
    // before the factor.
    EXPECT_NEAR( xFame.GetTotal(), iFactor * ( 0.9 * 1125 + 450 + 200 * 4 / 14.0 + 844 ), 3 );
}

TEST_F( RunningMission, AFullListOfFameComesThroughItsChunk )
{
    Tovak_PointsOfFame xFame( true ), xRead( false );
    while ( xFame.GetEvents().size() < Tovak_PointsOfFame::MAX_EVENTS - 1 )
        xFame.AddEvent( TOVAK_FAME_TRAP, TOVAK_CONSOLE_NONE, 7 );
    // One place is left when the total is taken. The 40'000 fills it and is held down to 32767,
    // the most an int16_t holds, instead of wrapping to -25536. The award after it finds no room,
    // so its 7 is missing from the total.
    const int iTotal = xFame.GetTotal();
    xFame.AddEvent( TOVAK_FAME_LONG_SHOT, TOVAK_CONSOLE_NONE, 40'000 );
    xFame.AddEvent( TOVAK_FAME_TRAP, TOVAK_CONSOLE_NONE, 7 );
    EXPECT_REPORT( "Run out of POF Events" );

    ASSERT_TRUE( ReadChunk( Test_Save( xFame ), xRead ) );
    EXPECT_EQ( xRead.GetTotal(), iTotal + INT16_MAX );
    ExpectSafeReading( xFame );
}

TEST_F( RunningMission, ItsClockGoesOnFromASave )
{
    Tovak_Stats xStats( true ), xRead( true );
    PassSeconds( 5 );
    EXPECT_EQ( xStats.GetMissionTime(), 0u );
    xStats.StartMissionTimer();
    PassSeconds( 125 );
    const Test_Bytes aucSave = Test_Save( xStats );
    xStats.StopMissionTimer();
    PassSeconds( 10 );
    EXPECT_EQ( xStats.GetMissionTime(), 125u );

    // In a run that is younger than the mission.
    Mireo_Timers::Reset();
    // A start reckoned back by the saved 125 seconds falls before zero on this clock, and the
    // mission's time has to come out right all the same.
    ASSERT_LT( Mireo_Timers::GetTotalGameTime(), 100.0f );
    ASSERT_TRUE( ReadChunk( aucSave, xRead ) );
    PassSeconds( 3 );
    // The save was made while the timer ran, so it runs on after the load: 125 + 3.
    EXPECT_EQ( xRead.GetMissionTime(), 128u );
    ExpectSafeReading( xRead );

    // From a program that knows three more types of item. Their number stands behind the forty that there were at first, where
    // records without any may hold whatever they like.
    constexpr ptrdiff_t MORE = 16 + ( Tovak_Stats::NUMBER_OF_COUNTERS - Tovak_Stats::HITS + 40 ) * sizeof( int16_t );
    Test_Bytes aucNewer = aucSave;
    // The version is still the old one, so the 3 has to be passed over and the chunk read as it
    // was. With the version raised below, the number counts, and more values stand between it and
    // the rest.
    aucNewer[MORE] = 3;
    EXPECT_TRUE( ReadChunk( aucNewer, xRead ) );
    aucNewer[0] = 3; // the version
    aucNewer.insert( aucNewer.begin() + MORE + sizeof( int16_t ), 4 * sizeof( int16_t ), 7 );
    EXPECT_TRUE( ReadChunk( aucNewer, xRead ) );
}

// His own machine's half changes it some frames before the server's.
TEST_F( RunningMission, AChangeOfWeaponGoesOnFromASave )
{
    Tovak_Core::SetState( TOVAK_CORE_STATE_MISSION );
    RunSeconds( 1 );
    Mireo_Cutscene_System::StopAllCutscenes();
    RunSeconds( 5 );

    // Both are looked up anew at each call, as QuickLoad lies between the calls and may replace
    // what they find.
    const auto fnGetOwn = [] { return Tovak_Game_Core::FindPlayerByGuid( PLAYER )->GetWeaponSystem(); };
    const auto fnGetServers = [] { return GetBody().GetWeaponSystem(); };
    fnGetOwn()->SelectItem( TOVAK_ITEM_P38, false );
    // The wait ends in the very frame in which his own half has changed. The check after it makes
    // sure that the server's half hasn't yet, or the save wouldn't catch the change halfway.
    ASSERT_TRUE( RunUntil( [&] { return fnGetOwn()->GetEquippedType() == TOVAK_ITEM_P38; } ) );
    ASSERT_EQ( fnGetServers()->GetEquippedType(), TOVAK_ITEM_SPRINGFIELD );

    ASSERT_TRUE( Tovak_Game_Core::QuickSave() && Tovak_Game_Core::QuickLoad() );
    RunSeconds( 5 );
    EXPECT_EQ( fnGetOwn()->GetEquippedType(), TOVAK_ITEM_P38 );
    EXPECT_EQ( fnGetServers()->GetEquippedType(), TOVAK_ITEM_P38 );
}

TEST_F( RunningMission, AConsoleKeepsItsNewestLinesForTheirTime )
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::FindPlayerByGuid( PLAYER );
    Tovak_ConsoleMessage_System xConsole( pxPlayer, {} );
    const auto fnLinesAfter = [&]( int iSeconds ) {
        PassSeconds( iSeconds, [&] { xConsole.Update(); } );
        std::string xLines;
        for ( int iLine = 0; iLine < xConsole.GetNumberOfLines(); ++iLine )
            xLines += Test_Narrow( xConsole.GetLineText( iLine ) );
        return xLines;
    };
    // The buffer changes after each call, so the console has to keep the text itself. Of eleven
    // lines ten are kept, and "a" falls out. "e" lasts 3.5 seconds and the others 1.5, but "g" has
    // 4 more, which makes 5.5: it is there after 5 seconds and gone after 6.
    for ( Mireo_UnicodeChar wszLine[] = u"a"; wszLine[0] <= u'k'; ++wszLine[0] )
        xConsole.AddLine( wszLine, wszLine[0] == u'e' ? 3.5f : 1.5f, 0, 0, wszLine[0] == u'g' ? 4.0f : 0.0f );
    EXPECT_EQ( fnLinesAfter( 1 ), "bcdefghijk" );
    EXPECT_EQ( fnLinesAfter( 1 ), "eg" );
    EXPECT_EQ( fnLinesAfter( 3 ), "g" );
    EXPECT_EQ( fnLinesAfter( 1 ), "" );

    for ( const char16_t* const wszLine : { u"x", u"y", u"x" } )
        xConsole.AddLine( wszLine, 1.5f, 0, 0, 1.0f );
    // Takes away both lines with this text, and at once, as the 0 seconds below run no update.
    xConsole.RemoveLine( u"x" );
    EXPECT_EQ( fnLinesAfter( 0 ), "y" );

    // The player may bind the key that a line speaks of to another while it stands there.
    constexpr Mireo_UnicodeChar wszUse[] = { TOVAK_GLYPH_BARE << 8 | 0x09, 0 };
    xConsole.Clear();
    xConsole.AddLine( wszUse, 1.5f, 0, 0 );
    // A reference into the table of keys, which outlasts the test, so the usual key goes back into
    // it below. The line is removed by the text it was added with, not by the name of the key it
    // shows.
    int& iUseKey = Tovak_PlayerKeyConfig::GetPlayerKeyTable()[TOVAK_ACTION_USE];
    const int iUsualKey = std::exchange( iUseKey, MireoKey_F7 );
    EXPECT_EQ( fnLinesAfter( 0 ), "F7" );
    xConsole.RemoveLine( wszUse );
    EXPECT_EQ( fnLinesAfter( 0 ), "" );
    iUseKey = iUsualKey;

    // The names of keys make a text longer; it is cut, wherever in a name the room ends.
    const Mireo_UnicodeChar wcCode = TOVAK_GLYPH_HOLD << 8 | 0x09;
    for ( size_t uLetters = 0; uLetters < 4; ++uLetters )
    {
        // The codes more than fill the room, so the text comes out at exactly its longest. An x in
        // front moves the place of the cut by one letter, through four places in all.
        const std::u16string xText = std::u16string( uLetters, u'x' ) + std::u16string( 400, wcCode );
        const std::u16string xExpanded = Tovak_ConsoleMessage_System::ExpandKeyCodes( xText.c_str(), pxPlayer );
        EXPECT_EQ( xExpanded.size(), Tovak_ConsoleMessage_System::MAX_TEXT_LENGTH );
        EXPECT_EQ( xExpanded.find( wcCode ), xExpanded.npos );
    }
}

TEST_F( RunningMission, AnIconInATextStaysLegible )
{
    constexpr Mireo_UnicodeChar OBJECTIVE = 0xEA0A, NO_ICON = 0xEA13;
    // Twice the size, halved, gives the width at size 1. It has to be above 20, or the next check
    // couldn't tell the smallest width from the full one: at a size of 0.01 the icon still keeps
    // its 20.
    const float fFullWidth = Mireo_Font_System::GetCharacterWidth( OBJECTIVE, 2.0f ) / 2.0f;
    ASSERT_GT( fFullWidth, 20.0f );
    EXPECT_NEAR( Mireo_Font_System::GetCharacterWidth( OBJECTIVE, 0.01f ), 20.0f, 0.01f );
    EXPECT_EQ( Mireo_Font_System::GetCharacterWidth( NO_ICON, 1.0f ), 0.0f );
}

TEST_F( RunningMission, TheServerAnswersEveryRequestToJoin )
{
    // Static, as the observer is a plain function and can't capture anything.
    static std::vector<uint32_t> s_auAnswers;
    Mireo_Network::s_pfnObserveMessage = []( const Mireo_Message* pxMessage ) {
        if ( Tovak_Message_ClientError xError; pxMessage->GetMsgID() == TOVAK_MSG_CLIENT_ERROR && pxMessage->Read( xError ) )
            s_auAnswers.push_back( xError.m_uReason );
        if ( pxMessage->GetMsgID() == TOVAK_MSG_JOINGAME_ACCEPTED )
            s_auAnswers.push_back( TOVAK_TERMINATED_NONE );
    };
    const auto fnAsk = []( void ( *pfnChange )( Tovak_Message_JoinRequest& ) ) {
        Tovak_Message_JoinRequest xRequest;
        xRequest.m_eGameModeType = TOVAK_GAME_MODE_SINGLE_PLAYER;
        xRequest.m_eMission = VILLAGE;
        pfnChange( xRequest );
        Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( TOVAK_MSG_REQUEST_JOINGAME, xRequest );
        pxMessage->m_uTo = MIREO_DEST_SERVER;
        pxMessage->m_uFrom = PLAYER;
        Mireo_Network::SendMessage( pxMessage );
        // The answers have arrived when this returns, so they can be handed over; the exchange
        // leaves the list empty for the next request.
        Mireo_Network::DispatchReceivedMessages();
        return std::exchange( s_auAnswers, {} );
    };
    // Puts the last answer back in time, so that the repeated request is answered again. The one
    // after it comes too soon and gets nothing.
    Tovak_Game_Server::GetClients().FindClientInfo( PLAYER, true )->m_fLastAnswered = -2.0f;
    EXPECT_THAT( fnAsk( []( auto& ) {} ), ElementsAre( TOVAK_TERMINATED_NONE ) ) << "he is in it already: an answer was lost";
    EXPECT_TRUE( fnAsk( []( auto& ) {} ).empty() ) << "he has just been answered";

    Tovak_Game_Server::GetClients().RemoveClient( PLAYER );
    EXPECT_THAT( fnAsk( []( auto& x ) { x.m_uSecondPlayer = PLAYER; } ),
                 ElementsAre( TOVAK_TERMINATED_SERVER_CLIENT_NOT_IN_GAME ) );
    EXPECT_THAT( fnAsk( []( auto& x ) { x.m_uSecondPlayer = PLAYER + 1; } ),
                 ElementsAre( TOVAK_TERMINATED_SERVER_CLIENT_NOT_IN_GAME ) );
    EXPECT_THAT( fnAsk( []( auto& x ) { x.m_eMission = VILLAGE + 1; } ), ElementsAre( TOVAK_TERMINATED_WRONG_MISSION ) );
    EXPECT_EQ( Tovak_Game_Server::GetClients().GetNumberOfClients(), 0 );

    Tovak_Client_Record xOther;
    xOther.m_bActive = true;
    // Fills every place, from the highest guid down to PLAYER + 1. The player's own is left out,
    // or he would count as being in the game already and the server wouldn't call itself full.
    for ( xOther.m_uGuid = PLAYER + Tovak_Game_Mode::GetMaxPlayers(); xOther.m_uGuid > PLAYER; --xOther.m_uGuid )
        Tovak_Game_Server::GetClients().AddClient( xOther );
    EXPECT_THAT( fnAsk( []( auto& ) {} ), ElementsAre( TOVAK_TERMINATED_SERVER_FULL ) );
    Tovak_Game_Server::GetClients().ResetAll();
    // A wrong game mode is reported, and the player is still let in: two answers to one request.
    EXPECT_THAT( fnAsk( []( auto& x ) { x.m_eGameModeType = TOVAK_GAME_MODE_ASSASSINATION; } ),
                 ElementsAre( TOVAK_TERMINATED_WRONG_GAME_MODE, TOVAK_TERMINATED_NONE ) );
    Mireo_Network::s_pfnObserveMessage = nullptr;
}

TEST( Clients, NoTwoHaveOneName )
{
    Tovak_Game_Info xClients;
    std::vector<std::string> axNames;
    for ( const Mireo_UnicodeChar* wszName :
          { u"Ilka", u"Ilka", u"", u"Nineteen characters", u"Nineteen characters", u"ILKA  " } )
    {
        Tovak_Client_Record xClient;
        // The guid and the number in a name both come from how many clients there were before: the
        // third, with no name, becomes [2]. Case and spaces at the end don't make a name a
        // different one, as "ILKA  " shows. With its number in front a name is cut to 19
        // characters, so the fifth loses three at its end.
        xClient.m_uGuid = PLAYER + xClients.GetNumberOfClients();
        xClient.m_bActive = true;
        Mireo_String::Copy( xClient.m_wszName, wszName );
        xClients.AddClient( xClient );
        axNames.push_back( Test_Narrow( xClients.FindClientInfo( xClient.m_uGuid, true )->m_wszName ) );
    }
    EXPECT_THAT( axNames, ElementsAre( "Ilka", "[1]Ilka", "[2]", "Nineteen characters", "[4]Nineteen charact", "[5]ILKA  " ) );
}
