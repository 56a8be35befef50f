#include "Driver/Driver.h"

#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_Timers.h"
#include "Core/Mireo_Windows.h"
#include "Core/Tovak_Windows.h"
#include "Driver/Driver_Things.h"
#include "Match/Match_Channel.h"
#include "Network/Mireo_NetSearch.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Sound/Mireo_Mixer.h"
#include "Support/Test_Picture.h"

#include <chrono>
#include <cstdarg>
#include <map>
#include <optional>
#include <set>

#include <unistd.h>

namespace
{
struct Driver_State
{
    std::filesystem::path m_xOutFolder;
    std::unique_ptr<Driver_Scene> m_pxScene;
    std::string m_xPrinted;       // by the last command that printed
    bool m_bPrintedBefore = true; // m_xPrinted is an earlier command's
    bool m_bEnded = false;
    bool m_bQuit = false;
    bool m_bDropDraws = false;
    bool m_bFair = false;
    std::function<std::optional<Driver::Line>()> m_fnReadLine; // of the script, or of the block that runs
    Driver::Line m_xLine;                                      // the one that runs
    std::function<void( bool )> m_fnFrameObserver;
    std::string m_xFilmName;
    int m_iFramesPerFilmPicture = 0;
    int m_iFramesPerSecond = 0;
    uint32_t m_uSeed = 0;
    long long m_llSteps = 0;
    std::optional<Match_Channel> m_xMatch; // while vantar-match says when a frame may run
    int m_iTurnInHand = 0;                 // steps; 0: the next frame waits for its turn
    int m_iPictures = 0;                   // of the running frame
    std::chrono::steady_clock::time_point m_xDrawingStart;
    double m_dDrawingMilliseconds = 0;
};
Driver_State s_xDriver;

std::map<std::string, const Driver_Word*>& GetWords()
{
    static std::map<std::string, const Driver_Word*> s_xWords;
    return s_xWords;
}

// The clock and the sound go on together, so that films keep their pace.
void StepClock()
{
    const auto fnSoundFrames = [] { return s_xDriver.m_llSteps * Mireo_Mixer::SAMPLE_RATE / s_xDriver.m_iFramesPerSecond; };
    const long long llBefore = fnSoundFrames();
    ++s_xDriver.m_llSteps;
    static int16_t s_asSound[Mireo_Mixer::SAMPLE_RATE * Mireo_Mixer::CHANNELS];
    const int iFrames = static_cast<int>( fnSoundFrames() - llBefore );
    Mireo_Mixer::Render( s_asSound, iFrames );
    if ( Driver::s_pfnSoundObserver )
        Driver::s_pfnSoundObserver( std::span( s_asSound ).first( iFrames * Mireo_Mixer::CHANNELS ) );
}

Match_Channel::Message AskMatch( Match_Channel::Kind eState )
{
    s_xDriver.m_xMatch->Send( eState );
    const std::optional<Match_Channel::Message> xAnswer = s_xDriver.m_xMatch->Receive();
    if ( !xAnswer )
        _exit( 1 ); // the match has been broken off
    return *xAnswer;
}

// In a match the other programs' clocks go on by as much. After a freeze that is more than one step.
void StepTime()
{
    if ( !s_xDriver.m_xMatch )
        return StepClock();
    if ( s_xDriver.m_iTurnInHand == 0 )
        s_xDriver.m_iTurnInHand = std::stoi( AskMatch( Match_Channel::Busy ).m_xText );
    for ( ; s_xDriver.m_iTurnInHand > 0; --s_xDriver.m_iTurnInHand )
        StepClock();
}

void OnDrawing( bool bBegins )
{
    const auto xNow = std::chrono::steady_clock::now();
    if ( bBegins )
    {
        s_xDriver.m_xDrawingStart = xNow;
        return;
    }
    s_xDriver.m_dDrawingMilliseconds += std::chrono::duration<double, std::milli>( xNow - s_xDriver.m_xDrawingStart ).count();

    // A loading screen shows many pictures in one pass of the main loop, and may be waiting for the clock.
    if ( ++s_xDriver.m_iPictures > 1 )
        StepTime();
}

void RunSceneFrame()
{
    Mireo_Windows::PumpMessages();
    Mireo_Timers::Update();
    Mireo_Input_System::Update();
    s_xDriver.m_pxScene->Update();
    Mireo_PlatformRender::BeginFrame();
    s_xDriver.m_pxScene->Render();
    Mireo_PlatformRender::EndFrame();
}

// What a player could do too, or only looks.
bool IsFair( const std::string& xName )
{
    static const std::set<std::string> s_xFair = { "advance-to", "aim-at",  "attempt", "button",  "check", "click", "close",
                                                   "down",       "draw",    "each",    "expect",  "fight", "film",  "frames",
                                                   "get",        "hunt",    "key",     "measure", "move",  "point", "print",
                                                   "refuse",     "seconds", "select",  "shoot",   "shot",  "skip",  "type",
                                                   "until",      "up",      "use",     "walk-to", "wheel" };
    return xName != "print times" && s_xFair.contains( xName.substr( 0, xName.find( ' ' ) ) );
}

void RunCommand( const std::string& xLine )
{
    Driver_Arguments xArguments( xLine );
    if ( !xArguments.HasMore() )
        return;
    std::string xName = xArguments.Word();
    if ( xName.starts_with( '#' ) )
        return;

    // A name of two words goes first: `damage slot` is not `damage`.
    Driver_Arguments xAhead( xLine );
    xAhead.Word();
    if ( xAhead.HasMore() && GetWords().contains( xName + " " + xAhead.Word() ) )
        xName += " " + xArguments.Word();
    if ( !GetWords().contains( xName ) )
        throw Driver_Failure( "unknown word; --help lists them" );

    if ( s_xDriver.m_bFair && !IsFair( xName ) )
        throw Driver_Failure( "that is not fair" );

    s_xDriver.m_bPrintedBefore = true;
    GetWords()[xName]->m_pfnRun( xArguments );
    if ( xArguments.HasMore() )
        throw Driver_Failure( "too many arguments" );
}

void RunLines( std::function<std::optional<Driver::Line>()> fnReadLine )
{
    struct Restorer
    {
        ~Restorer() { s_xDriver.m_fnReadLine = std::move( m_fnOuter ); }
        decltype( fnReadLine ) m_fnOuter;
    } xRestorer{ std::exchange( s_xDriver.m_fnReadLine, std::move( fnReadLine ) ) };

    while ( !s_xDriver.m_bQuit )
    {
        const std::optional<Driver::Line> xLine = s_xDriver.m_fnReadLine();
        if ( !xLine )
            return;
        s_xDriver.m_xLine = *xLine;
        RunCommand( xLine->m_xText );
    }
}

// How he fared, where the last rounds went, and what he saw.
void ShowFailedPlay()
{
    for ( const char* const szCommand : { "print player", "print hits", "print lines", "print minds", "shot failure" } )
    {
        try
        {
            RunCommand( szCommand );
        }
        catch ( const Driver_Failure& ) // nobody plays
        {
            return;
        }
    }
}

std::optional<Driver::Line> ReadMatchLine()
{
    while ( true )
    {
        const Match_Channel::Message xMessage = AskMatch( Match_Channel::Idle );
        if ( xMessage.m_eKind == Match_Channel::End )
            return std::nullopt;
        if ( xMessage.m_eKind == Match_Channel::Line )
        {
            Driver_Arguments xLine( xMessage.m_xText );
            const int iNumber = xLine.Int();
            return Driver::Line{ iNumber, xLine.Rest() };
        }
        s_xDriver.m_iTurnInHand = std::stoi( xMessage.m_xText );
        Driver::Frame();
    }
}

bool RunScriptLines( std::function<std::optional<Driver::Line>()> fnReadLine )
{
    try
    {
        RunLines( std::move( fnReadLine ) );
        s_xDriver.m_fnFrameObserver = nullptr; // the program may run on, to its end
        return true;
    }
    catch ( const Driver_Failure& xFailure )
    {
        std::fprintf( stderr, "line %d, \"%s\": %s\n", s_xDriver.m_xLine.m_iNumber, s_xDriver.m_xLine.m_xText.c_str(),
                      xFailure.what() );
        s_xDriver.m_fnFrameObserver = nullptr;
        ShowFailedPlay();
        return false;
    }
}

template <class T> T ReadNumber( const std::string& xWord )
{
    std::istringstream xText( xWord );
    T xValue{};
    if ( !( xText >> xValue ) || !xText.eof() )
        throw Driver_Failure( "\"" + xWord + "\" is not a fitting number" );
    return xValue;
}
}

bool Driver_Arguments::HasMore()
{
    return ( m_xText >> std::ws ).peek() != EOF;
}

std::string Driver_Arguments::Word()
{
    std::string xWord;
    if ( !( m_xText >> xWord ) )
        throw Driver_Failure( "an argument is missing" );
    return xWord;
}

std::string Driver_Arguments::Rest()
{
    std::string xRest;
    if ( !std::getline( m_xText >> std::ws, xRest ) )
        throw Driver_Failure( "a text is missing" );
    return xRest;
}

int Driver_Arguments::Int()
{
    const std::string xWord = Word();
    return xWord.starts_with( '@' ) ? int( Driver_Thing::Find( xWord.substr( 1 ) ).m_uGuid ) : ReadNumber<int>( xWord );
}

float Driver_Arguments::Float()
{
    return ReadNumber<float>( Word() );
}

Mireo_Vector_3 Driver_Arguments::Vector()
{
    if ( HasMore() && m_xText.peek() == '@' )
        return Driver_Thing::Find( Word().substr( 1 ) ).m_xPoint;
    return { Float(), Float(), Float() };
}

Driver_Word::Driver_Word( const char* szName, const char* szArguments, const char* szHelp, void ( *pfnRun )( Driver_Arguments& ) )
    : m_szArguments( szArguments ), m_szHelp( szHelp ), m_pfnRun( pfnRun )
{
    if ( !GetWords().emplace( szName, this ).second )
        throw std::logic_error( std::string( "two words are called " ) + szName );
}

void Driver::Start( const std::filesystem::path& xOutFolder, int iFramesPerSecond, uint32_t uSeed )
{
    s_xDriver.m_xOutFolder = xOutFolder;
    s_xDriver.m_iFramesPerSecond = iFramesPerSecond;
    s_xDriver.m_uSeed = uSeed;
    Mireo_Os::s_pfnGetCounter = [] { return s_xDriver.m_llSteps * Mireo_Os::COUNTER_FREQUENCY / s_xDriver.m_iFramesPerSecond; };
    Mireo_Mixer::SetManual( true );
    Mireo_NetSearch::s_bThisMachineOnly = true;
    Mireo_PlatformRender::s_pfnDrawingObserver = OnDrawing;
    Tovak_Windows::Initialise();
    Mireo_Random::Initialise( uSeed );
}

bool Driver::RunScript( std::istream& xScript )
{
    return RunScriptLines( [&xScript, xLine = Line{}]() mutable {
        ++xLine.m_iNumber;
        return std::getline( xScript, xLine.m_xText ) ? std::optional( xLine ) : std::nullopt;
    } );
}

bool Driver::RunMatch()
{
    s_xDriver.m_xMatch.emplace( STDIN_FILENO );
    return RunScriptLines( ReadMatchLine );
}

void Driver::Run( const std::string& xCommand )
{
    RunCommand( xCommand );
}

Driver::Block Driver::ReadBlock()
{
    Block axLines;
    int iOpen = 1;
    while ( const std::optional<Line> xLine = s_xDriver.m_fnReadLine() )
    {
        Driver_Arguments xWords( xLine->m_xText );
        const std::string xFirst = xWords.HasMore() ? xWords.Word() : "";
        iOpen += xFirst == "attempt" || xFirst == "measure" || xFirst == "each" || xFirst == "try" || xFirst == "unless";
        if ( xFirst == "end" && !xWords.HasMore() && --iOpen == 0 )
            return axLines;
        axLines.push_back( *xLine );
    }
    throw Driver_Failure( "its `end` is missing" );
}

void Driver::RunBlock( const Block& axLines )
{
    RunLines( [&axLines, uNext = size_t{ 0 }]() mutable {
        return uNext < axLines.size() ? std::optional( axLines[uNext++] ) : std::nullopt;
    } );
}

void Driver::Stop()
{
    s_xDriver.m_pxScene.reset();

    // In order, so that every state is left as it would be for a player.
    constexpr int iFRAMES_TO_CLOSE = 100;
    std::istringstream xClose( "interrupt\nuntil end " + std::to_string( iFRAMES_TO_CLOSE ) );
    s_xDriver.m_bQuit = s_xDriver.m_bFair = false;
    RunScript( xClose );
    Tovak_Windows::Shutdown();
}

void Driver::PrintHelp()
{
    for ( const auto& [xName, pxWord] : GetWords() )
        std::printf( "  %-40s %s\n", ( xName + " " + pxWord->m_szArguments ).c_str(), pxWord->m_szHelp );
}

void Driver::Frame()
{
    if ( s_xDriver.m_bEnded )
        throw Driver_Failure( "the program has ended" );

    StepTime();
    s_xDriver.m_iPictures = 0;
    s_xDriver.m_dDrawingMilliseconds = 0;
    const int iFilmPeriod = s_xDriver.m_iFramesPerFilmPicture;
    const bool bFilmed = iFilmPeriod > 0 && s_xDriver.m_llSteps % iFilmPeriod == 0;
    Mireo_Direct3D::D3DDevice->SetDropDraws( s_xDriver.m_bDropDraws && !bFilmed );

    if ( s_xDriver.m_fnFrameObserver )
        s_xDriver.m_fnFrameObserver( false );
    if ( s_xDriver.m_pxScene )
        RunSceneFrame();
    else
        s_xDriver.m_bEnded = !Tovak_Windows::RunFrame();
    if ( s_xDriver.m_fnFrameObserver )
        s_xDriver.m_fnFrameObserver( true );

    if ( bFilmed && !s_xDriver.m_bEnded )
    {
        const std::string xName =
            s_xDriver.m_xFilmName + "_" + std::to_string( 1000 + s_xDriver.m_llSteps / iFilmPeriod ).substr( 1 );
        if ( !Test_Picture::FromScreen().SavePng( GetOutFolder() / ( xName + ".png" ) ) )
            throw Driver_Failure( "can't write the picture " + xName );
    }
}

long long Driver::GetFrameCount()
{
    return s_xDriver.m_llSteps;
}

void Driver::SetFrameObserver( std::function<void( bool bAfter )> fnObserver )
{
    s_xDriver.m_fnFrameObserver = std::move( fnObserver );
}

bool Driver::HasEnded()
{
    return s_xDriver.m_bEnded;
}

void Driver::RunUntil( int iFrames, const std::function<bool()>& fnMet )
{
    for ( int iFrame = 0; !fnMet(); ++iFrame )
    {
        if ( iFrame >= iFrames )
            throw Driver_Failure( "not met in time" );
        Frame();
    }
}

void Driver::Print( const char* szFormat, ... )
{
    char szLine[4000]; // what Match_Channel takes
    va_list xValues;
    va_start( xValues, szFormat );
    std::vsnprintf( szLine, sizeof( szLine ), szFormat, xValues );
    va_end( xValues );
    if ( s_xDriver.m_xMatch )
        s_xDriver.m_xMatch->Send( Match_Channel::Printed, szLine );
    else
        std::puts( szLine );
    std::fflush( stdout );

    if ( std::exchange( s_xDriver.m_bPrintedBefore, false ) )
        s_xDriver.m_xPrinted.clear();
    s_xDriver.m_xPrinted.append( szLine ).push_back( '\n' );
}

std::string Driver::ToText( const Mireo_Vector_3& xVector, int iDecimals )
{
    const auto fnRound = [dSteps = std::pow( 10.0, iDecimals )]( float fValue ) {
        return std::round( fValue * dSteps ) / dSteps + 0.0;
    };
    std::ostringstream xText;
    xText.precision( iDecimals );
    xText << std::fixed << fnRound( xVector.x ) << ' ' << fnRound( xVector.y ) << ' ' << fnRound( xVector.z );
    return xText.str();
}

const std::filesystem::path& Driver::GetOutFolder()
{
    return s_xDriver.m_xOutFolder;
}

int Driver::GetFramesPerSecond()
{
    return s_xDriver.m_iFramesPerSecond;
}

uint32_t Driver::GetSeed()
{
    return s_xDriver.m_uSeed;
}

Test_Picture Driver::TakePicture()
{
    if ( std::exchange( s_xDriver.m_bDropDraws, false ) )
    {
        Frame();
        s_xDriver.m_bDropDraws = true;
    }
    return Test_Picture::FromScreen();
}

void Driver::SetScene( std::unique_ptr<Driver_Scene> pxScene )
{
    s_xDriver.m_pxScene = std::move( pxScene );
}

Driver_Scene* Driver::GetScene()
{
    return s_xDriver.m_pxScene.get();
}

double Driver::GetDrawingMilliseconds()
{
    return s_xDriver.m_dDrawingMilliseconds;
}

static bool WasPrinted( std::string xText )
{
    if ( xText.ends_with( '$' ) )
        xText.back() = '\n';
    return s_xDriver.m_xPrinted.find( xText ) != std::string::npos;
}

DRIVER_WORD( "expect", "TEXT", "fails unless the last command that printed has printed this; a last $ is the end of a line" )
{
    if ( !WasPrinted( xArguments.Rest() ) )
        throw Driver_Failure( "it was not printed" );
}

DRIVER_WORD( "refuse", "TEXT", "the opposite of expect" )
{
    if ( WasPrinted( xArguments.Rest() ) )
        throw Driver_Failure( "it was printed" );
}

DRIVER_WORD( "draw", "0|1", "with 0 the game renders as ever, but the device drops its draws; `shot` then runs one drawn frame" )
{
    s_xDriver.m_bDropDraws = xArguments.Int() == 0;
}

DRIVER_WORD( "film", "NAME SECONDS", "from now on writes a numbered picture every so many seconds; 0 ends that" )
{
    s_xDriver.m_xFilmName = xArguments.Word();
    s_xDriver.m_iFramesPerFilmPicture = int( xArguments.Float() * float( s_xDriver.m_iFramesPerSecond ) );
}

DRIVER_WORD( "fair", "", "from now on only those words are allowed that look, or do what a player could" )
{
    s_xDriver.m_bFair = true;
}

DRIVER_WORD( "quit", "", "ends the script" )
{
    s_xDriver.m_bQuit = true;
}
