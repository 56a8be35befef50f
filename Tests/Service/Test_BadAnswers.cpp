// A service that lies, or is no service at all: whatever it sends does no harm to the game, and a good answer still counts.

#include "Core/Mireo_Os.h"
#include "Multiplayer/Mireo_GameSpy_GP.h"
#include "Multiplayer/Mireo_GameSpy_Peer.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"
#include "Multiplayer/Mireo_LobbyChat.h"
#include "Network/Mireo_GameSpy_Available.h"
#include "Test_FalseService.h"
#include "Test_RunningService.h"

#include <random>

using Json = Service_Json::Json;
using Peer = Mireo_GameSpy_Peer;

namespace
{
std::span<const uint8_t> AsBytes( const std::string& xText )
{
    // The span only looks into the text and copies nothing, so the string must outlive it. A
    // temporary is good enough as an argument, since it lives until the whole call is over.
    return { reinterpret_cast<const uint8_t*>( xText.data() ), xText.size() };
}

// Some of its values have another type, or are extreme.
Json Mistype( const Json& xSound, std::mt19937& xRandom )
{
    // Built once and shared by all calls. The list mixes wrong types with values at the edges:
    // whole numbers that no int can hold, a very long text, a format sign with a line break, and
    // containers that are empty or hold mixed things.
    static const Json s_axOdd[] = { nullptr,
                                    true,
                                    -1,
                                    INT64_MIN,
                                    UINT64_MAX,
                                    1e300,
                                    "",
                                    std::string( 5000, 'x' ),
                                    "\xEF\x9F\xBF\n%s",
                                    Json::array(),
                                    Json::object(),
                                    { 1, "a", nullptr, { { "name", 7 } } } };
    // The draw is made for the value itself before its parts, so a whole answer may turn into a
    // number or null. With one chance in six at each value, an object of two plain fields has
    // three draws and stays sound in about 58 of 100 cases (5/6 three times over).
    if ( xRandom() % 6 == 0 )
        return s_axOdd[xRandom() % std::size( s_axOdd )];
    Json xChanged = xSound;
    if ( xChanged.is_structured() )
    {
        // Only values are exchanged, names of fields stay. An odd value put in above returns at
        // once and is not descended into.
        for ( Json& xValue : xChanged )
            xValue = Mistype( xValue, xRandom );
    }
    return xChanged;
}

// Half of the answers are damaged as texts, half are sound texts with wrong values.
void ForBadCopies( const Json& xSound, int iRounds, const std::function<void( const std::string& )>& fnUse )
{
    // The seed is fixed, and the generator's numbers are laid down by the standard, so a failure
    // comes again with the same answers in the next run.
    std::mt19937 xRandom( 1 );
    // The dumped text is a temporary that lives until Test_Fuzz returns, which is as long as its
    // bytes are looked at. For one damaged copy fnUse is called twice: with that copy, and with a
    // well-formed text made anew from the sound answer.
    Test_Fuzz( AsBytes( xSound.dump() ), iRounds, [&]( std::span<const uint8_t> aucDamaged ) {
        fnUse( { aucDamaged.begin(), aucDamaged.end() } );
        fnUse( Mistype( xSound, xRandom ).dump() );
    } );
}
}

// One false service plays the counterpart of three clients in turn. What they make of a bad answer
// is left open; they must come to an end with it. Only the sound answer at the end has a result
// that is compared.
TEST( BadAnswers, NoQuestionIsHarmedByItsAnswer )
{
    Test_FalseService xService;
    ForBadCopies( { { "code", 0 }, { "open", true } }, 10, [&]( const std::string& xAnswer ) {
        xService.SetAnswer( xAnswer );
        Mireo_GameSpy_Available::Start( "vantaroskel" );
        // Any verdict will do here, but there must be one: a client that stayed at unknown after a
        // damaged answer would wait forever.
        EXPECT_TRUE( Test_Await( [] { return Mireo_GameSpy_Available::Poll() != MIREO_AVAILABILITY_UNKNOWN; } ) );
    } );
    // The false service gives the same text to whatever is asked, so this one answer carries the
    // fields for the login, the suggested names and the profile together.
    const Json xAccount = { { "code", 0 },
                            { "profile", 7 },
                            { "token", "abc" },
                            { "unique", "Ann" },
                            { "nickname", "A" },
                            { "email", "a@b.c" },
                            { "names", { "Ann1", "Ann2" } } };
    Mireo_GameSpy_GP::Initialise();
    ForBadCopies( xAccount, 15, [&]( const std::string& xAnswer ) {
        xService.SetAnswer( xAnswer );
        Mireo_GameSpy_GP::Restart();
        Mireo_GameSpy_GP::Login( u"Ann", u"ann@example.org", u"secret" );
        // The comma runs Update first and then looks whether something is pending, so the waiting
        // itself drives the client.
        const auto fnIsDone = [] { return Mireo_GameSpy_GP::Update(), !Mireo_GameSpy_GP::IsPending(); };
        EXPECT_TRUE( Test_Await( fnIsDone ) );
        // Two questions are put before anything is awaited, so the second may still be waiting
        // when the first gets its bad answer.
        Mireo_GameSpy_GP::SuggestUniqueNicks( u"Ann" );
        Mireo_GameSpy_GP::RequestProfileInfo( 7 );
        EXPECT_TRUE( Test_Await( fnIsDone ) );
    } );
    Mireo_GameSpy_GP::Shutdown();

    const Json xServers = {
        { "servers", { { { "id", 1 }, { "address", "127.0.0.1:9" }, { "nat", false }, { "keys", { { "gamever", "3" } } } } } }
    };
    ForBadCopies( xServers, 15, [&]( const std::string& xAnswer ) {
        xService.SetAnswer( xAnswer );
        Mireo_GameSpy_ServerBrowsingSDK::Initialise( false, 10, 8 );
        Mireo_GameSpy_ServerBrowsingSDK::Refresh();
        // Ten turns of about a millisecond let the list come in and be worked on. Nothing is
        // expected of the list, as a damaged one may hold any number of servers, or none.
        for ( int i = 0; i < 10; ++i, Mireo_Os::Sleep( 1 ) )
            Mireo_GameSpy_ServerBrowsingSDK::Think();
        Mireo_GameSpy_ServerBrowsingSDK::Shutdown();
    } );

    xService.SetAnswer( R"({"open":true})" );
    Mireo_GameSpy_Available::Start( "vantaroskel" );
    Mireo_Availability eAnswer = MIREO_AVAILABILITY_UNKNOWN;
    // The verdict is kept within the condition, so the value compared below is the very one that
    // ended the waiting.
    EXPECT_TRUE( Test_Await( [&] { return ( eAnswer = Mireo_GameSpy_Available::Poll() ) != MIREO_AVAILABILITY_UNKNOWN; } ) );
    EXPECT_EQ( eAnswer, MIREO_AVAILABILITY_AVAILABLE );
}

TEST( BadAnswers, TheLobbyOutlivesWhateverItIsTold )
{
    Test_FalseService xService;
    // The hooks belong to the class and not to this test, so they are set before the first Connect
    // and emptied again after the last Shutdown.
    Peer::s_xHooks = { .m_pfnDescribeStagedGame = [] { return Mireo_StagedGame(); },
                       .m_pfnOnRoomMessage = []( const std::string&, const std::string& ) {},
                       .m_pfnOnDisconnected = [] {} };
    // As it would go: he asks for the rooms with his first command, and enters one with his second.
    const Json axStory[] = {
        { { "event", "welcome" }, { "token", "abc" } },
        { { "event", "rooms" },
          { "rooms",
            { { { "id", 1 }, { "name", "Main" }, { "waiting", 1 }, { "capacity", 64 }, { "games", 1 }, { "playing", 2 } } } } },
        { { "event", "joined" }, { "number", 2 } },
        { { "event", "users" }, { "users", { "Ann", "Bob" } }, { "host", "Bob" } },
        { { "event", "game" },
          { "id", 3 },
          { "address", "127.0.0.1:9" },
          { "nat", true },
          { "keys", { { "gamever", "3" }, { "mapid", "39" } } } },
        { { "event", "came" }, { "name", "Cid" } },
        { { "event", "said" }, { "name", "Cid" }, { "text", "Hello" } },
        { { "event", "told" }, { "what", "TVK" }, { "parameters", "32 5" } },
        { { "event", "gone" }, { "id", 3 } },
        { { "event", "left" }, { "name", "Cid" } },
        { { "event", "started" } },
    };
    // Plays the user as well as the game's loop: once the list of rooms is there, it enters the
    // first. With an empty or spoilt list it keeps waiting, since room 0 would not exist.
    const auto fnThink = [] {
        Peer::Think();
        if ( Peer::GetConnectionState() == Peer::PCN_WaitingToJoinGroupRoom && Peer::GetNumGroupRooms() > 0 )
            Peer::JoinGroupRoom( 0 );
    };
    // Returns when the false service has taken the lobby's request. Before that Say would have no
    // stream and would drop its bytes.
    const auto fnEnter = [&] {
        Peer::Connect( u"Ann" );
        EXPECT_TRUE( Test_Await( [&] { return fnThink(), xService.HasStream(); } ) );
    };

    std::mt19937 xRandom( 1 );
    // The damaged bytes are ignored; Test_Fuzz serves here only to repeat the story, so that a
    // longer run lengthens this test too.
    Test_Fuzz( AsBytes( "story" ), 40, [&]( std::span<const uint8_t> ) {
        fnEnter();
        for ( const Json& xEvent : axStory )
        {
            // About one event in three goes through Mistype, which may still leave it as it was.
            // The others stay sound, so that the lobby gets far enough into the story for later
            // events to matter.
            const bool bBad = xRandom() % 3 == 0;
            xService.Say( ( bBad ? Mistype( xEvent, xRandom ) : xEvent ).dump() + '\n' );
            for ( int i = 0; i < 3; ++i, Mireo_Os::Sleep( 1 ) )
                fnThink();
        }
        // The stream breaks in the middle of a line, so a beginning without its end is left with
        // the reader. EndStream also forgets the stream, and the next fnEnter has to wait for a
        // new one.
        xService.Say( "{\"event\":" );
        xService.EndStream();
        Peer::Shutdown();
    } );

    fnEnter();
    // The state that must be reached before the event of the same place is sent. After "rooms",
    // for example, fnThink asks for room 0 by itself, and so PCN_JoiningGroupRoom is awaited
    // before "joined" is said.
    const Peer::ConnectionState aeAwaited[] = { Peer::PCN_Connecting,       Peer::PCN_GettingListOfGroupRooms,
                                                Peer::PCN_JoiningGroupRoom, Peer::PCN_GettingGroupRoomUsers,
                                                Peer::PCN_InGroupRoom,      Peer::PCN_InGroupRoom,
                                                Peer::PCN_InGroupRoom }; // by each event of the story
    // Seven of the eleven events are told, up to and with "said", so the message awaited below is
    // the one from Cid.
    for ( size_t u = 0; u < std::size( aeAwaited ); ++u )
    {
        EXPECT_TRUE( Test_Await( [&] { return fnThink(), Peer::GetConnectionState() == aeAwaited[u]; } ) );
        xService.Say( axStory[u].dump() + '\n' );
    }
    EXPECT_TRUE( Test_Await( [&] { return fnThink(), Mireo_LobbyChat::GetNumMessages() > 0; } ) );
    Peer::Shutdown();
    Peer::s_xHooks = {};
    Mireo_Reports::Clear();
}
