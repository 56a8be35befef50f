// Plays a match between several copies of the real program, as a script says. All run at the same counted time, a step together,
// and every datagram of a client goes through a relay between the steps: so a match repeats exactly, also on a bad line.

#include "Match/Match_Player.h"
#include "Match/Match_Service.h"
#include "Support/Test_Folders.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <memory>
#include <sstream>
#include <thread>

#include <net/if.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <unistd.h>

namespace
{
constexpr int STEPS_PER_SECOND = Match_Player::STEPS_PER_SECOND;
// Three places read these words: RunLines takes `repeat` and its `end`, RunLine the lines with
// names and a colon, RunWord the rest. A new word needs its text here as well.
constexpr char HELP[] =
    "vantar-match [--out FOLDER] [--seed N] SCRIPT\n"
    "  Plays several drivers together, 30 steps a second. SCRIPT - is standard input. The words of a script:\n\n"
    "  NAMES: WORDS             gives a line to the named drivers, or to `all`, and runs the match until they have done it;\n"
    "                           vantar-driver --help lists the words. `@address NAME` stands for the way to him as the host.\n"
    "  start NAMES [-OPTIONS]   starts a driver for each, with a home of its own, a profile of that name, and the front end "
    "open;\n"
    "                           a second time he finds the profile that he had. The options are the program's; with them he\n"
    "                           has no profile\n"
    "  household NAMES          before they start: they play behind one router, so a host sees one address. All others have one "
    "each\n"
    "  serve [OPTIONS]          starts the online service, and tells all who are started afterwards where it is. A second time "
    "it\n"
    "                           finds the data that it had\n"
    "  kill NAMES               at once, as a crash would; `service` too\n"
    "  end NAMES                closes the program\n"
    "  freeze NAME SECONDS      he stands still, and the time goes on; `service` too\n"
    "  seconds N                runs the match\n"
    "  repeat N                 the lines up to a line `end`, so many times\n"
    "  line LOSS DELAY SEED     from now on the clients' lines lose so many of 100 datagrams and take so many ms, each way\n"
    "  agree [NAMES:] WORDS     fails unless the line makes all of them print the same; a number with a decimal point may be\n"
    "                           0.25 off\n";

struct Match_Failure : std::runtime_error
{
    using runtime_error::runtime_error;
};

// Tests send traffic to this machine only, and two matches at a time use the same ports. Where the system lets us, the match
// gets a network of its own, with nothing but the loopback address; without it the ports are those that are free.
void EnterOwnNetwork()
{
    // A network namespace alone needs privileges; together with a user namespace, an ordinary user
    // can often have one. If neither works, the match runs in the machine's own network.
    if ( unshare( CLONE_NEWNET ) != 0 && unshare( CLONE_NEWUSER | CLONE_NEWNET ) != 0 )
        return;
    // In a new network even the loopback interface is down, and nothing can be reached through it
    // until it is up. The socket below only carries the request.
    ifreq xLoopback = {};
    std::strcpy( xLoopback.ifr_name, "lo" );
    xLoopback.ifr_flags = IFF_UP | IFF_RUNNING;
    const int iSocket = socket( AF_INET, SOCK_DGRAM, 0 );
    ioctl( iSocket, SIOCSIFFLAGS, &xLoopback );
    close( iSocket );
}

// Whole numbers and words must be the same. What is measured, and so has a decimal point, is seen a little later elsewhere.
bool SayTheSame( const std::string& xA, const std::string& xB )
{
    constexpr double TOLERANCE = 0.25;
    std::istringstream xWordsA( xA ), xWordsB( xB );
    std::string xWordA, xWordB;
    while ( xWordsA >> xWordA )
    {
        if ( !( xWordsB >> xWordB ) )
            return false;
        // Both words need a point: 12.50 and 12.70 agree, while 3 and 3.1 do not, though they lie
        // closer.
        const bool bMeasured = xWordA.find( '.' ) != std::string::npos && xWordB.find( '.' ) != std::string::npos;
        if ( xWordA != xWordB &&
             !( bMeasured && std::abs( std::atof( xWordA.c_str() ) - std::atof( xWordB.c_str() ) ) <= TOLERANCE ) )
            return false;
    }
    return !( xWordsB >> xWordB );
}

// Runs the lines of a script on the players, their relays and the service. RunLine hands a line to
// Give or to RunWord. Players get their turns only in Step, which the other methods call until the
// players concerned are idle or gone. What goes wrong is thrown as Match_Failure, which Run turns
// into a message with the script's line.
class Match
{
public:
    Match( const std::filesystem::path& xOut, uint32_t uSeed ) : m_xOut( xOut ), m_uSeed( uSeed ) {}

    void RunLine( int iNumber, const std::string& xLine );
    void End();
    void ShowLogs() const;
    int GetLine() const { return m_iLine; } // the one that runs or has run last

private:
    using Players = std::vector<Match_Player*>;

    Match_Player& Find( const std::string& xName );
    Players FindAll( const std::string& xNames );
    Players GetRunning();

    void RunWord( const std::string& xWord, std::istringstream& xArguments );
    void Start( const std::vector<std::string>& axNames, const std::string& xProgramOptions );
    void Freeze( const std::string& xName, int iSteps );
    void Leave( const Players& apxPlayers );
    void SetLine( const Match_LineQuality& xQuality, uint32_t uSeed );
    void Agree( const std::string& xText );

    void Give( const Players& apxPlayers, std::string xWords );
    std::string FillInAddresses( const Players& apxPlayers, std::string xWords );
    void Step();

    std::filesystem::path m_xOut;
    uint32_t m_uSeed;
    // Declared before the players and the service, so it is destroyed after them.
    Test_TemporaryFolder m_xHomes;
    // Sorted by name, which fixes the order of turns and seeds. One who has ended stays here until
    // he is started again, so his log can still be shown.
    std::map<std::string, std::unique_ptr<Match_Player>> m_xPlayers;
    std::map<std::string, uint32_t> m_xAddresses; // of the players, by name
    // Raised before each use, so the first player or household gets the address after loopback.
    uint32_t m_uLastAddress = Mireo_NetAddress::LOOPBACK;
    Match_Service m_xService;
    int m_iFrozenServiceSteps = 0;
    Match_LineQuality m_xQuality;
    uint32_t m_uLineSeed = 0;
    long long m_llSteps = 0;
    int m_iLine = 0;
};

// One who has ended counts as not there, though the map still holds him.
Match_Player& Match::Find( const std::string& xName )
{
    const auto xFound = m_xPlayers.find( xName );
    if ( xFound == m_xPlayers.end() || !xFound->second->IsRunning() )
        throw Match_Failure( "nobody called \"" + xName + "\" is running" );
    return *xFound->second;
}

Match::Players Match::GetRunning()
{
    Players apxRunning;
    for ( const auto& [xName, pxPlayer] : m_xPlayers )
    {
        if ( pxPlayer->IsRunning() )
            apxRunning.push_back( pxPlayer.get() );
    }
    return apxRunning;
}

Match::Players Match::FindAll( const std::string& xNames )
{
    Players apxPlayers;
    std::istringstream xWords( xNames );
    for ( std::string xName; xWords >> xName; )
    {
        if ( xName == "all" )
            return GetRunning();
        apxPlayers.push_back( &Find( xName ) );
    }
    return apxPlayers;
}

void Match::RunLine( int iNumber, const std::string& xLine )
{
    // Set first, so that a failure below is reported with the right line.
    m_iLine = iNumber;
    std::istringstream xArguments( xLine );
    std::string xWord;
    if ( !( xArguments >> xWord ) || xWord.starts_with( '#' ) )
        return;

    // The first colon parts names from words in any line but `agree`, which leaves its colon for
    // Agree to split. So the arguments of the other words can't contain one.
    const size_t uColon = xLine.find( ':' );
    if ( uColon != std::string::npos && xWord != "agree" )
        return Give( FindAll( xLine.substr( 0, uColon ) ), xLine.substr( uColon + 1 ) );
    RunWord( xWord, xArguments );
}

void Match::RunWord( const std::string& xWord, std::istringstream& xArguments )
{
    const auto fnForEach = [&]( const auto& fnDo ) {
        for ( std::string xName; xArguments >> xName; )
            fnDo( xName );
    };
    // The value passed in sets the type to read: 0.0 reads a double, 0u an unsigned number.
    const auto fnRead = [&]<class T>( T xValue ) {
        if ( !( xArguments >> xValue ) )
            throw Match_Failure( "an argument is missing, or is no number" );
        return xValue;
    };

    if ( xWord == "start" )
    {
        std::string xNames, xOptions;
        // Splits at the first '-' and drops it: `start a b -x 1` gives the names a and b and the
        // options `x 1`. Names therefore can't contain one. Without it the options stay empty.
        std::getline( xArguments, xNames, '-' );
        std::getline( xArguments, xOptions );
        std::istringstream xWords( xNames );
        Start( { std::istream_iterator<std::string>( xWords ), {} }, xOptions );
    }
    else if ( xWord == "household" )
    {
        ++m_uLastAddress;
        // All get the one new address. Start keeps an address that it finds, so this has to come
        // first.
        fnForEach( [&]( const std::string& xName ) { m_xAddresses[xName] = m_uLastAddress; } );
    }
    else if ( xWord == "serve" )
    {
        std::string xOptions;
        std::getline( xArguments, xOptions );
        m_xService.Start( xOptions );
    }
    else if ( xWord == "kill" )
        fnForEach( [&]( const std::string& xName ) { xName == "service" ? m_xService.Kill() : Find( xName ).Kill(); } );
    else if ( xWord == "end" )
        fnForEach( [&]( const std::string& xName ) { Leave( { &Find( xName ) } ); } );
    else if ( xWord == "freeze" )
    {
        const std::string xName = fnRead( std::string() );
        Freeze( xName, int( fnRead( 0.0 ) * STEPS_PER_SECOND ) );
    }
    else if ( xWord == "seconds" )
    {
        for ( int iStep = int( fnRead( 0.0 ) * STEPS_PER_SECOND ); iStep > 0; --iStep )
            Step();
    }
    else if ( xWord == "line" )
    {
        const int iLoss = fnRead( 0 ), iMilliseconds = fnRead( 0 );
        // Milliseconds become whole steps, rounded down: at 30 steps a second, 100 ms are 3 steps
        // and 33 ms none.
        SetLine( { iLoss, iMilliseconds * STEPS_PER_SECOND / 1000 }, fnRead( 0u ) );
    }
    else if ( xWord == "agree" )
    {
        std::string xRest;
        std::getline( xArguments, xRest );
        Agree( xRest );
    }
    else
        throw Match_Failure( "unknown word; --help lists them" );
}

// All at once: that is the longest work of many a match.
void Match::Start( const std::vector<std::string>& axNames, const std::string& xProgramOptions )
{
    Players apxStarted;
    for ( const std::string& xName : axNames )
    {
        std::unique_ptr<Match_Player>& pxPlayer = m_xPlayers[xName];
        if ( pxPlayer && pxPlayer->IsRunning() )
            throw Match_Failure( xName + " is running" );

        // Kept over a second start, and already set for a member of a household.
        if ( !m_xAddresses.contains( xName ) )
            m_xAddresses[xName] = ++m_uLastAddress;
        pxPlayer = std::make_unique<Match_Player>( xName, m_xAddresses[xName] );
        const std::filesystem::path xHome = m_xHomes.GetPath() / xName;
        std::filesystem::create_directories( xHome );
        m_xService.TellPlayer( xHome );
        // Needs the player's relay, so he is made before. A host named by `@address` has to be
        // running already, as Find throws otherwise.
        std::istringstream xOptions( FillInAddresses( { pxPlayer.get() }, xProgramOptions ) );
        pxPlayer->Start( { xHome, m_xOut, m_uSeed, { std::istream_iterator<std::string>( xOptions ), {} } } );
        apxStarted.push_back( pxPlayer.get() );
    }
    // Gives the new relays the present line. The others are set anew as well, and their seeds may
    // shift, as these go by the order of names.
    SetLine( m_xQuality, m_uLineSeed );
    for ( Match_Player* const pxPlayer : apxStarted )
        pxPlayer->Wait();

    for ( const char* const szLine : { "draw 0", "skip splash", "until menu 1 10" } )
        Give( apxStarted, szLine );
    // With options the list is empty, so nobody gets a profile. Otherwise each Give finishes with
    // one player before the next begins.
    for ( Match_Player* const pxPlayer : xProgramOptions.empty() ? apxStarted : Players() )
        Give( { pxPlayer }, "profile " + pxPlayer->GetName() );
}

void Match::Leave( const Players& apxPlayers )
{
    const auto fnStepWhileAny = [&]( const auto& fnIsSo ) {
        while ( std::ranges::any_of( apxPlayers, fnIsSo ) )
            Step();
    };
    fnStepWhileAny( []( const Match_Player* x ) { return x->IsRunning() && !x->IsIdle(); } ); // one may be loading
    for ( Match_Player* const pxPlayer : apxPlayers )
        pxPlayer->GiveEnd();
    for ( Match_Player* const pxPlayer : apxPlayers )
        pxPlayer->Wait();
    // A driver may need further turns to close, so the clock runs until all have ended; then
    // HasPassed is asked.
    fnStepWhileAny( []( const Match_Player* x ) { return x->IsRunning(); } );
    for ( const Match_Player* const pxPlayer : apxPlayers )
    {
        if ( !pxPlayer->HasPassed() )
            throw Match_Failure( pxPlayer->GetName() + " has failed" );
    }
}

void Match::Freeze( const std::string& xName, int iSteps )
{
    // A player is handed the number of steps; those of the service are counted in Step, which
    // wakes it.
    if ( xName != "service" )
        return Find( xName ).Freeze( iSteps );
    m_xService.Freeze( true );
    m_iFrozenServiceSteps = iSteps;
}

void Match::SetLine( const Match_LineQuality& xQuality, uint32_t uSeed )
{
    m_xQuality = xQuality;
    m_uLineSeed = uSeed;
    // Each relay gets the next seed, in the order of names, so the same script gives the same
    // seeds in every run and the players' lines don't share one.
    for ( const auto& [xName, pxPlayer] : m_xPlayers )
        pxPlayer->m_xRelay.SetQuality( xQuality, uSeed++ );
}

void Match::Agree( const std::string& xText )
{
    const size_t uColon = xText.find( ':' );
    const bool bNamed = uColon != std::string::npos;
    const Players apxPlayers = bNamed ? FindAll( xText.substr( 0, uColon ) ) : GetRunning();
    Give( apxPlayers, bNamed ? xText.substr( uColon + 1 ) : xText );
    // All are held against the first: the same number of lines, each alike. Two others may lie 0.5
    // apart, as with 1.0 for the first and 0.75 and 1.25 for them.
    if ( !std::ranges::all_of( apxPlayers, [&]( const Match_Player* pxPlayer ) {
             return std::ranges::equal( pxPlayer->m_axPrinted, apxPlayers.front()->m_axPrinted, SayTheSame );
         } ) )
        throw Match_Failure( "they don't agree" );
}

// The way to a host leads through each client's own relay.
std::string Match::FillInAddresses( const Players& apxPlayers, std::string xWords )
{
    static constexpr std::string_view xMARK = "@address ";
    const size_t uMark = xWords.find( xMARK );
    if ( uMark == std::string::npos )
        return xWords;

    // find gives npos when the name ends the text, and min turns that into the text's length. In
    // `join @address anna 5`, the mark and the name give way to the relay's address and port, and
    // ` 5` stays.
    const size_t uName = uMark + xMARK.size(), uEnd = std::min( xWords.find( ' ', uName ), xWords.size() );
    // Only the first player's relay is set, so callers pass one player at a time.
    Match_Relay& xRelay = apxPlayers.front()->m_xRelay;
    xRelay.SetHost( Find( xWords.substr( uName, uEnd - uName ) ).GetGamePort() );
    return xWords.replace( uMark, uEnd - uMark, "127.0.0.1:" + std::to_string( xRelay.GetPort() ) );
}

void Match::Give( const Players& apxPlayers, std::string xWords )
{
    // One who has ended is not busy, or the loop would never stop waiting for him.
    const auto fnIsBusy = []( const Match_Player* pxPlayer ) { return pxPlayer->IsRunning() && !pxPlayer->IsIdle(); };
    const auto fnRunUntilIdle = [&] {
        while ( std::ranges::any_of( apxPlayers, fnIsBusy ) )
            Step();
    };

    fnRunUntilIdle(); // one may be loading
    // All have the line before any is waited for, so they do it in the same steps. Each gets his
    // own text, as an address in it leads through his own relay.
    for ( Match_Player* const pxPlayer : apxPlayers )
        pxPlayer->GiveLine( m_iLine, FillInAddresses( { pxPlayer }, xWords ) );
    for ( Match_Player* const pxPlayer : apxPlayers )
        pxPlayer->Wait();
    fnRunUntilIdle();
    for ( const Match_Player* const pxPlayer : apxPlayers )
    {
        if ( !pxPlayer->IsRunning() && !pxPlayer->HasPassed() )
            throw Match_Failure( pxPlayer->GetName() + " has failed" );
    }
}

void Match::Step()
{
    const Players apxRunning = GetRunning();
    for ( Match_Player* const pxPlayer : apxRunning )
        pxPlayer->GiveTurn();
    // The programs work at the same time, but the relays pass datagrams on only when all have been
    // waited for. So it does not matter who was done first, and a match can repeat exactly.
    for ( Match_Player* const pxPlayer : apxRunning )
        pxPlayer->Wait();
    ++m_llSteps;
    for ( const auto& [xName, pxPlayer] : m_xPlayers )
        pxPlayer->m_xRelay.Pass( m_llSteps );

    // The service gets no turns; it is waited for instead, so that its work for this step is done
    // before the next one.
    if ( m_iFrozenServiceSteps == 0 )
        return m_xService.WaitUntilIdle();
    std::this_thread::sleep_for( std::chrono::microseconds( 1000000 / STEPS_PER_SECOND ) ); // a silent service is given real time
    if ( --m_iFrozenServiceSteps == 0 )
        m_xService.Freeze( false );
}

void Match::End()
{
    Leave( GetRunning() );
}

void Match::ShowLogs() const
{
    for ( const auto& [xName, pxPlayer] : m_xPlayers )
        pxPlayer->ShowLog();
}

using Script = std::vector<std::string>;

// Of the lines from one on, up to the last or to the `end` of a block. Gives the number of the line behind them.
size_t RunLines( Match& xMatch, const Script& axLines, size_t uLine )
{
    // `repeat` and `end` have to begin their lines, and this `end` must stand alone; `end anna`
    // goes to RunLine.
    for ( ; uLine < axLines.size() && axLines[uLine] != "end"; ++uLine )
    {
        int iTimes = 0;
        if ( std::sscanf( axLines[uLine].c_str(), "repeat %d", &iTimes ) != 1 )
        {
            xMatch.RunLine( int( uLine ) + 1, axLines[uLine] );
            continue;
        }
        // Blocks within blocks work through the call to itself. With `repeat 3` at index 2 and its
        // `end` at index 5, each round gives back 5, and the loop goes on at 6.
        size_t uEnd = uLine;
        for ( ; iTimes > 0; --iTimes )
            uEnd = RunLines( xMatch, axLines, uLine + 1 );
        uLine = uEnd;
    }
    return uLine;
}

bool Run( Match& xMatch, std::istream& xScript )
{
    // Read whole, as `repeat` goes back to earlier lines and a failure quotes its line.
    Script axLines;
    for ( std::string xLine; std::getline( xScript, xLine ); )
        axLines.push_back( xLine );
    try
    {
        RunLines( xMatch, axLines, 0 );
        // Still part of the match: a program that fails on closing fails it.
        xMatch.End();
        return true;
    }
    catch ( const Match_Failure& xFailure )
    {
        xMatch.ShowLogs();
        // Counted from 1; 0 means that no line has run and there is none to quote.
        const size_t uLine = xMatch.GetLine();
        std::fprintf( stderr, "match, line %zu, \"%s\": %s\n", uLine, uLine > 0 ? axLines[uLine - 1].c_str() : "",
                      xFailure.what() );
        return false;
    }
}
}

// Gives 2 for a wrong call, where a failed match gives 1.
static int PrintUsage()
{
    std::fputs( HELP, stdout );
    return 2;
}

int main( int iArguments, char** pszArguments )
{
    std::filesystem::path xOut = ".";
    std::string xScript;
    uint32_t uSeed = 0;
    for ( int i = 1; i < iArguments; ++i )
    {
        const std::string_view xArgument = pszArguments[i];
        // With nothing behind them, `--out` and `--seed` fall through to the usage below, as do
        // `--help` and a second script.
        if ( xArgument == "--out" && i + 1 < iArguments )
            xOut = pszArguments[++i];
        else if ( xArgument == "--seed" && i + 1 < iArguments )
            uSeed = uint32_t( std::strtoul( pszArguments[++i], nullptr, 10 ) );
        else if ( xArgument.starts_with( "--" ) || !xScript.empty() )
            return PrintUsage();
        else
            xScript = xArgument;
    }
    std::ifstream xFile( xScript );
    if ( xScript != "-" && !xFile )
        return PrintUsage();

    // Writes each line when it is complete, also into a pipe. setvbuf has to come before the first
    // output to stdout.
    setvbuf( stdout, nullptr, _IOLBF, 0 );
    // Comes before the match is made, as only sockets and child processes made afterwards belong
    // to the new network.
    EnterOwnNetwork();
    Match xMatch( xOut, uSeed );
    return Run( xMatch, xScript == "-" ? std::cin : xFile ) ? 0 : 1;
}
