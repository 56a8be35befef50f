#pragma once

// Runs the real program without a screen, at a fixed step (1/60 second unless told), and does what a script says, a command a
// line. `vantar-driver --help` lists the words. A new word is a DRIVER_WORD in any file of this folder:
//
//     DRIVER_WORD( "print mood", "GUID", "the mood of a soldier" )
//     {
//         Driver::Print( "mood %d", GetMood( xArguments.Int() ) );
//     }

#include "Core/Mireo_Maths.h"

#include <filesystem>
#include <functional>
#include <span>
#include <sstream>
#include <stdexcept>
#include <string>
#include <vector>

struct Test_Picture;

// Thrown by a word that can't do its work; ends the script, and the driver with status 1.
struct Driver_Failure : std::runtime_error
{
    using runtime_error::runtime_error;
};

// The rest of a command's line. What is missing or no number is a failure, and so is anything left over.
class Driver_Arguments
{
public:
    explicit Driver_Arguments( const std::string& xText ) : m_xText( xText ) {}

    bool HasMore();
    std::string Word();
    std::string Rest();
    int Int(); // @NAME is the GUID of that thing of the level
    float Float();
    Mireo_Vector_3 Vector(); // @NAME is where that thing or place of the level is

private:
    std::istringstream m_xText;
};

struct Driver_Word
{
    // Enters the word into the driver's table. A name is one word or two.
    Driver_Word( const char* szName, const char* szArguments, const char* szHelp, void ( *pfnRun )( Driver_Arguments& ) );

    const char* m_szArguments;
    const char* m_szHelp;
    void ( *m_pfnRun )( Driver_Arguments& );
};

#define DRIVER_WORD( szName, szArguments, szHelp ) DRIVER_WORD_AT( __COUNTER__, szName, szArguments, szHelp )
#define DRIVER_WORD_AT( iNumber, ... ) DRIVER_WORD_NAMED( iNumber, __VA_ARGS__ )
#define DRIVER_WORD_NAMED( iNumber, ... )                                                                                        \
    static void RunWord##iNumber( Driver_Arguments& xArguments );                                                                \
    static const Driver_Word s_xWord##iNumber( __VA_ARGS__, RunWord##iNumber );                                                  \
    static void RunWord##iNumber( [[maybe_unused]] Driver_Arguments& xArguments )

// Something to look at in place of the game: a level without a game, a row of bodies.
class Driver_Scene
{
public:
    virtual ~Driver_Scene() = default;
    virtual void Update() = 0; // clock and input are this frame's already
    virtual void Render() = 0; // between the beginning and the end of the frame
};

class Driver
{
public:
    struct Line
    {
        int m_iNumber;
        std::string m_xText;
    };
    using Block = std::vector<Line>;

    // Life. Between Start and Stop the program is up.
    static void Start( const std::filesystem::path& xOutFolder, int iFramesPerSecond, uint32_t uSeed );
    static bool RunScript( std::istream& xScript ); // false at the first command that fails
    static bool RunMatch();                         // the same for the lines and the turns that vantar-match gives it
    static void Stop();
    static void PrintHelp();

    // For words
    static void Frame(); // a failure when the program has ended
    static bool HasEnded();
    static long long GetFrameCount();
    static void Run( const std::string& xCommand ); // another word's work
    static Block ReadBlock();                       // takes the script's next lines, up to the `end` that belongs to the word
    static void RunBlock( const Block& axLines );
    static void RunUntil( int iFrames, const std::function<bool()>& fnMet );        // a failure when it isn't met in time
    [[gnu::format( printf, 1, 2 )]] static void Print( const char* szFormat, ... ); // one line, which `expect` can test
    static std::string ToText( const Mireo_Vector_3& xVector, int iDecimals = 2 );  // never with a "-0"
    static const std::filesystem::path& GetOutFolder();
    static int GetFramesPerSecond();
    static uint32_t GetSeed();
    static Test_Picture TakePicture(); // after `draw 0` it runs one frame that is drawn

    // While there is a scene the game stands still. It is destroyed before the program shuts down.
    static void SetScene( std::unique_ptr<Driver_Scene> pxScene );
    static Driver_Scene* GetScene();

    // Is handed all that sounds, as the mixer makes it.
    static inline void ( *s_pfnSoundObserver )( std::span<const int16_t> asFrames ) = nullptr;

    // Real time that the last frame spent between the beginning of its drawing and its finished picture.
    static double GetDrawingMilliseconds();

    // Called around every frame, with false before it and true after. Null ends that.
    static void SetFrameObserver( std::function<void( bool bAfter )> fnObserver );

    // `bench` prints the mean of each counter. It is read after every frame, and gives that frame's count.
    static bool AddCounter( const char* szName, std::function<double()> fnRead );
};
