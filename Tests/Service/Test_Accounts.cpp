// Accounts, as the game makes and uses them with the real service.

#include "Multiplayer/Mireo_GameSpy_GP.h"
#include "Service/Service_Protocol.h"
#include "Test_Database.h"
#include "Test_RunningService.h"

#include <fstream>

using Presence = Mireo_GameSpy_GP;

namespace
{
// Gives each test its own running service. The member is built before the constructor's body runs
// and destroyed after the destructor's, so the service is there for as long as the presence code
// is in use.
struct Accounts : testing::Test
{
    Accounts() { Presence::Initialise(); }
    ~Accounts() override { Presence::Shutdown(); }

    // The code of what was asked.
    static int Await()
    {
        // Update must run on every poll, since it moves the request along; the comma operator then
        // yields only whether the wait is over.
        EXPECT_TRUE( Test_Await( [] { return Presence::Update(), !Presence::IsPending(); } ) );
        return Presence::GetErrorCode();
    }

    // Restarts first, so that the code returned belongs to this attempt and not to an earlier one.
    static int Create( const char16_t* wszNickname, const char16_t* wszEmail, const char16_t* wszPassword )
    {
        Presence::Restart();
        Presence::CreateProfile( wszNickname, wszEmail, wszPassword );
        return Await();
    }

    static int Login( const char16_t* wszNickname, const char16_t* wszEmail, const char16_t* wszPassword )
    {
        Presence::Restart();
        Presence::Login( wszNickname, wszEmail, wszPassword );
        return Await();
    }

    Test_RunningService m_xService{ { "--no-limits" } };
};

// Joins the raw bytes of the files directly inside the folder; subfolders are not entered. The
// temporary stream lives until the end of the append statement, so its buffer stays valid while it
// is read.
std::string ReadAllFiles( const std::filesystem::path& xFolder )
{
    std::string xAll;
    for ( const auto& xEntry : std::filesystem::directory_iterator( xFolder ) )
        xAll.append( std::istreambuf_iterator<char>( std::ifstream( xEntry.path(), std::ios::binary ).rdbuf() ), {} );
    return xAll;
}
}

TEST_F( Accounts, OpenWithTheirPasswordOnlyAndOutliveBothPrograms )
{
    ASSERT_EQ( Create( u"Ann", u"ann@example.org", u"correct horse" ), MIREO_GSGP_OK );
    const int iProfile = Presence::GetCurrentProfileID();
    ASSERT_NE( iProfile, Presence::NO_PROFILE );
    EXPECT_TRUE( Presence::IsProfileCreated() );

    // After a restart the service can know the account only from what it stored.
    m_xService.Stop();
    m_xService.Start();
    ASSERT_EQ( Login( u"Ann", u"ann@example.org", u"correct horse" ), MIREO_GSGP_OK );
    EXPECT_EQ( Presence::GetCurrentProfileID(), iProfile );
    EXPECT_TRUE( Presence::HasUniqueNickname() );
    Presence::RegisterUniqueNick( u"Ann" ); // again, as one whose answer was lost
    Await();
    EXPECT_TRUE( Presence::HasUniqueNickname() );
    Presence::RequestProfileInfo( iProfile );
    Await();
    ASSERT_TRUE( Presence::GetProfileInfo() );
    EXPECT_EQ( Presence::GetProfileInfo()->m_xEmail, "ann@example.org" );

    // Each row spoils one part of the right log-in: a last letter, a missing password, another
    // nickname, another address. The last address would turn a query pasted together from text
    // into one that is true for every row, and must count as plain text.
    const char16_t* const aawszWrong[][3] = { { u"Ann", u"ann@example.org", u"correct horsf" },
                                              { u"Ann", u"ann@example.org", u"" },
                                              { u"Bob", u"ann@example.org", u"correct horse" },
                                              { u"Ann", u"bob@example.org", u"correct horse" },
                                              { u"Ann", u"' OR ''='", u"correct horse" } };
    for ( const auto& awszWrong : aawszWrong )
    {
        EXPECT_EQ( Login( awszWrong[0], awszWrong[1], awszWrong[2] ), MIREO_GSGP_LOGIN_FAILED );
        EXPECT_FALSE( Presence::IsLoggedIn() );
    }
    // Stopped before reading, so that the service is no longer writing to its files. The password
    // must not appear in them in readable form.
    m_xService.Stop();
    EXPECT_EQ( ReadAllFiles( m_xService.GetData() ).find( "correct horse" ), std::string::npos );
}

TEST_F( Accounts, AreRefusedForAReasonThatThePlayerCanMend )
{
    ASSERT_EQ( Create( u"Ann", u"ann@example.org", u"secret" ), MIREO_GSGP_OK );
    const struct
    {
        const char16_t *m_wszNickname, *m_wszEmail, *m_wszPassword;
        int m_iCode;
    } axCases[] = {
        { u"ann", u"bob@example.org", u"secret", MIREO_GSGP_UNIQUE_NICKNAME_TAKEN },
        { u"A|b", u"bob@example.org", u"secret", MIREO_GSGP_UNIQUE_NICKNAME_INVALID },
        { u"Bob", u"bob@example.org", u"", MIREO_GSGP_PASSWORD_WRONG },
        { u"Bob", u"bob", u"secret", MIREO_GSGP_LOGIN_FAILED },
        { u"Bob", u"ann@example.org", u"other", MIREO_GSGP_PASSWORD_WRONG },
        { u"Ann", u"Ann@example.org", u"secret", MIREO_GSGP_PROFILE_EXISTS },
        { u"Bob", u"ann@example.org", u"secret", MIREO_GSGP_OK }, // a second profile of the same account
    };
    for ( const auto& xCase : axCases )
        EXPECT_EQ( Create( xCase.m_wszNickname, xCase.m_wszEmail, xCase.m_wszPassword ), xCase.m_iCode );

    // Asked twice without waiting: the second call must report the first as still pending, and
    // there is no list until the answer has arrived.
    Presence::SuggestUniqueNicks( u"Ann" );
    EXPECT_EQ( Presence::SuggestUniqueNicks( u"Ann" ), MIREO_GSGP_PENDING );
    EXPECT_FALSE( Presence::GetSuggestedNicks() );
    Await();
    ASSERT_TRUE( Presence::GetSuggestedNicks() );
    EXPECT_EQ( Presence::GetSuggestedNicks()->size(), Presence::MAX_SUGGESTIONS );
    EXPECT_THAT( *Presence::GetSuggestedNicks(), testing::Not( testing::Contains( u"Ann" ) ) );
}

// The answer of a log-in comes from the side, where no request's handler catches what goes wrong.
TEST_F( Accounts, ABrokenDatabaseFailsTheLogInAndNotTheService )
{
    // The account exists and the password is right, so the refusal below can come only from the
    // dropped table.
    ASSERT_EQ( Create( u"Ann", u"ann@example.org", u"secret" ), MIREO_GSGP_OK );
    Test_ChangeDatabase( m_xService.GetData(), "DROP TABLE profile" );
    EXPECT_EQ( Login( u"Ann", u"ann@example.org", u"secret" ), MIREO_GSGP_LOGIN_FAILED );
    // A link of its own asks for the status, which shows that the service still answers others
    // after the failed log-in.
    Mireo_NetLink xLink;
    EXPECT_TRUE( Test_Ask( xLink, Service_Protocol::STATUS, Service_Json::Json::object() )["open"] );
}

// Many are under way together, from a party behind one router or from one who guesses.
TEST( AccountLimits, OnlyWrongPasswordsAreCounted )
{
    constexpr int MOST = Service_Protocol::WRONG_PASSWORDS_PER_MINUTE;
    // Started without "--no-limits", unlike the service of the fixture above.
    const Test_RunningService xService;
    Mireo_NetLink xFirst;
    Service_Json::Json xQuestion = {
        { "email", "ann@example.org" }, { "nickname", "Ann" }, { "unique", "Ann" }, { "password", "secret" }
    };
    ASSERT_EQ( Test_Ask( xFirst, Service_Protocol::ACCOUNT_CREATE, xQuestion )["code"], Service_Protocol::DONE );

    // Sends one log-in on each of MOST + 1 links before any is answered, then drives them all
    // until none is busy. Returns how many were put off.
    const auto fnLogInTogether = [&]( const char* szPassword ) {
        xQuestion["password"] = szPassword;
        std::vector<Mireo_NetLink> axLinks( MOST + 1 );
        for ( Mireo_NetLink& xLink : axLinks )
            xLink.Ask( Service_Protocol::ACCOUNT_LOGIN, xQuestion );
        EXPECT_TRUE( Test_Await( [&] {
            std::ranges::for_each( axLinks, &Mireo_NetLink::Think );
            return std::ranges::none_of( axLinks, &Mireo_NetLink::IsBusy );
        } ) );
        return std::ranges::count_if( axLinks, &Mireo_NetLink::IsPutOff );
    };
    // One more than the limit, all at once, and none put off: a right password must not count, not
    // even while its answer is still awaited.
    EXPECT_EQ( fnLogInTogether( "secret" ), 0 );
    // Two rounds make 2 * MOST + 2 wrong passwords. If a new minute splits them, one of the two
    // minutes still gets at least MOST + 1, which is over the limit.
    EXPECT_GT( fnLogInTogether( "guess" ) + fnLogInTogether( "guess" ), 0 ) << "a new minute may begin meanwhile";

    Presence::Initialise();
    // The same limit as the game's own code sees it. The guesses above may already have used it
    // up, so the loop ends at the first refusal; if a new minute has begun, MOST + 1 tries are
    // enough to reach it.
    for ( int iTry = 0; iTry <= MOST && Presence::GetErrorCode() != MIREO_GSGP_PUT_OFF; ++iTry )
    {
        Presence::Login( u"Ann", u"ann@example.org", u"guess" );
        EXPECT_TRUE( Test_Await( [] { return Presence::Update(), !Presence::IsPending(); } ) );
    }
    EXPECT_EQ( Presence::GetErrorCode(), MIREO_GSGP_PUT_OFF );
    // This test has no fixture to do it.
    Presence::Shutdown();
}

TEST_F( Accounts, ASilentServiceIsAFailure )
{
    // With nobody to answer, the log-in must still come to an end as a failure instead of staying
    // pending.
    m_xService.Stop();
    EXPECT_EQ( Login( u"Ann", u"ann@example.org", u"secret" ), MIREO_GSGP_LOGIN_FAILED );
}
