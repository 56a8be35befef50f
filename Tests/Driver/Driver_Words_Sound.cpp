// What is heard.

#include "Driver/Driver.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_String.h"
#include "Sound/Mireo_Mixer.h"
#include "Sound/Mireo_Music.h"
#include "Sound/Mireo_Sound_State.h"
#include "Sound/Tovak_Music_System.h"
#include "Sound/Tovak_Sound.h"

#include <fstream>

namespace
{
// Listens to the mixed sound and judges it. Hear gets each block of interleaved samples through
// the driver's sound observer and updates s_xEars: the last second, the clicks, the clipped
// samples and the silences. While a recording is open it also lists new sounds and streams and
// appends the block to the file. The words only read these totals or the sound state, apart from
// those that start a recording or a sound. The totals run from the start of the program and are
// never reset here.
constexpr size_t SAMPLES_PER_SECOND = Mireo_Mixer::SAMPLE_RATE * Mireo_Mixer::CHANNELS;

// Finds a jump in the wave that bends it far more than anything in the 15 ms before and after. A shot goes on for longer, and a
// voice does it again.
class ClickEar
{
public:
    // Works on bends, the second difference of the wave. A step 0, 0, 1000, 1000 gives the bends
    // 1000 and -1000, so a click shows as two large bends of opposite sign. The ring holds the
    // suspected jump in its middle, with 15 ms on either side, which is why the answer comes late.
    // At the beginning the ring is full of zeros, as after silence.
    bool Hear( int iSample ) // true: there was one, 15 ms ago
    {
        // The exchange hands out the sample before the last and moves the last one into its place,
        // so it has to come before m_iLast is overwritten.
        m_adBends[m_uHeard++ % m_adBends.size()] = iSample - 2 * m_iLast + std::exchange( m_iBeforeLast, m_iLast );
        m_iLast = iSample;

        // There and back. A corner, as where a drum is struck, bends it once only.
        constexpr double LEAST = 100, TIMES_MORE = 3;
        // Turned so that a bend against the first one is positive. The later one is for a step in
        // two halves: 0, 500, 1000, 1000 bends by 500, 0 and -500.
        const double dThere = GetBend( CONTEXT ), dBack = -std::copysign( 1.0, dThere ) * GetBend( CONTEXT + 1 ),
                     dLaterBack = -std::copysign( 1.0, dThere ) * GetBend( CONTEXT + 2 );
        // The geometric mean of both bends. If nothing bends back, the 0.0 wins and there is no
        // jump.
        const double dJump = std::sqrt( std::abs( dThere ) * std::max( { dBack, dLaterBack, 0.0 } ) );
        if ( dJump < LEAST )
            return false;
        // Goes through the time before and after together. A jump of 900 is refused as soon as one
        // bend there is over 300.
        for ( size_t u = 0; u < CONTEXT; ++u )
        {
            if ( TIMES_MORE * std::max( std::abs( GetBend( u ) ), std::abs( GetBend( u + CONTEXT + JUMP ) ) ) > dJump )
                return false;
        }
        return true;
    }

private:
    static constexpr size_t CONTEXT = Mireo_Mixer::SAMPLE_RATE * 15 / 1000, JUMP = 3; // sounds of half the rate take two steps

    // m_uHeard has already moved on when this is used, so it points at the oldest entry, the next
    // to be overwritten.
    double GetBend( size_t u ) const { return m_adBends[( m_uHeard + u ) % m_adBends.size()]; } // 0 is the oldest

    std::array<double, 2 * CONTEXT + JUMP> m_adBends = {}; // a ring
    size_t m_uHeard = 0;
    int m_iLast = 0, m_iBeforeLast = 0;
};

// All that is remembered between blocks. The counts are in samples of all channels together, so
// they are divided by SAMPLES_PER_SECOND to get seconds.
struct Ears
{
    std::array<int16_t, SAMPLES_PER_SECOND> m_asLastSecond = {}; // a ring
    size_t m_uHeard = 0, m_uClipped = 0;
    std::array<ClickEar, Mireo_Mixer::CHANNELS> m_axClickEars;
    std::vector<double> m_adClicks; // seconds from the start
    size_t m_uSilent = 0, m_uLongestSilence = 0;
    std::ofstream m_xRecording, m_xList;
    std::array<int, MIREO_MAX_NUMBER_OF_ACTIVE_SOUNDS> m_aiListed = {};              // the sound of each handle that had a voice
    std::array<std::string, MIREO_PC_MAX_CONCURRENT_SOUNDSTREAMS> m_axListedStreams; // the file of each that was heard
};
// Defined above s_bListening, so it is constructed before Hear is registered.
Ears s_xEars;

// Again after every block, so that the file is whole whenever the script ends.
void WriteWaveHeader( std::ofstream& xFile )
{
    constexpr uint32_t HEADER_SIZE = 44;
    // In a new file the position is 0, and the header itself is the least size. Without this, the
    // subtraction below would wrap around.
    const uint32_t uSize = std::max( static_cast<uint32_t>( xFile.tellp() ), HEADER_SIZE );
    char acHeader[HEADER_SIZE];
    Mireo_RecordCursor xHeader = Mireo_RecordCursor::Writer( acHeader, HEADER_SIZE );
    xHeader.WriteArray( std::string_view( "RIFF" ) );
    xHeader.Write( uSize - 8 );
    xHeader.WriteArray( std::string_view( "WAVEfmt " ) );
    // Two fields of 16 bits share a word, the first in the lower half: format 1, plain samples,
    // with the channels, and at the end 4 bytes for each frame with 16 bits for each sample. The 4
    // fits two channels only.
    xHeader.Write( std::array<uint32_t, 5>{ 16, 1 | Mireo_Mixer::CHANNELS << 16, Mireo_Mixer::SAMPLE_RATE, 2 * SAMPLES_PER_SECOND,
                                            4 | 16 << 16 } );
    xHeader.WriteArray( std::string_view( "data" ) );
    xHeader.Write( uSize - HEADER_SIZE );
    xFile.seekp( 0 ).write( acHeader, HEADER_SIZE ).seekp( 0, std::ios::end );
}

// From the bytes in the file, at 2 for each sample. It is the time within the recording, not since
// the start of the program.
double GetSecondsRecorded()
{
    return double( s_xEars.m_xRecording.tellp() ) / ( 2 * SAMPLES_PER_SECOND );
}

// A line for each sound that has begun, so that whoever hears something odd finds out what it was.
void ListNewSounds()
{
    for ( int iHandle = 0; iHandle < MIREO_MAX_NUMBER_OF_ACTIVE_SOUNDS; ++iHandle )
    {
        const Mireo_ActiveSound& xSound = g_xSoundState.m_axActive[iHandle];
        const int iSoundID = xSound.IsPlaying() ? xSound.m_eSoundID : MIREO_SID_NO_SOUND;
        // Remembers what the handle plays now and goes on only if that has changed to a sound. A
        // sound that ends is remembered as none, so its next start on this handle is listed again.
        if ( std::exchange( s_xEars.m_aiListed[iHandle], iSoundID ) == iSoundID || iSoundID == MIREO_SID_NO_SOUND )
            continue;
        char acLine[120];
        Mireo_String::Format( acLine, "%.2f s: sound %d%s, volume %.2f, pan %.2f, pitch %.2f", GetSecondsRecorded(), iSoundID,
                              xSound.m_bLooping ? " loops" : "", xSound.m_xMix.m_fVolume, xSound.m_xMix.m_fPan, xSound.m_fPitch );
        s_xEars.m_xList << acLine;
        if ( xSound.m_bUse3dVol )
            s_xEars.m_xList << ", from " << int( ( xSound.m_xPosition - g_xSoundState.m_axListeners[0].m_xPosition ).Magnitude() )
                            << " m";
        // std::endl also flushes, so the list is up to date whenever the script ends.
        s_xEars.m_xList << std::endl;
    }
}

// Music and background.
void ListStreams()
{
    for ( int iStream = 0; iStream < MIREO_PC_MAX_CONCURRENT_SOUNDSTREAMS; ++iStream )
    {
        // Stays empty for a stream that is closed, paused or at volume 0; all three are listed as
        // silent.
        std::string xFile;
        if ( g_xSoundState.m_xStreams.IsValidHandle( iStream ) )
        {
            const Mireo_PlatformSound::StreamStatus& xStream = Mireo_PlatformSound::GetStreamStatus( iStream );
            if ( !xStream.m_bPaused && xStream.m_fVolume > 0.0f )
                xFile = xStream.m_xFile;
        }
        // Unlike for sounds, the change to silence gets a line too.
        if ( std::exchange( s_xEars.m_axListedStreams[iStream], xFile ) != xFile )
            s_xEars.m_xList << GetSecondsRecorded() << " s: stream " << iStream << ' ' << ( xFile.empty() ? "is silent" : xFile )
                            << std::endl;
    }
}

// Samples of the channels alternate, and m_uHeard % CHANNELS tells whose turn it is, so blocks
// must consist of whole frames. Everything that needs the number of the present sample comes
// before the increment.
void Hear( std::span<const int16_t> asFrames )
{
    constexpr int AUDIBLE = 33; // -60 decibels
    constexpr auto IS_AT_THE_LIMIT = []( int16_t sSample ) { return sSample == INT16_MAX || sSample == INT16_MIN; };
    for ( const int16_t sSample : asFrames )
    {
        // Each channel has its own ear, as bends make sense only within one wave.
        if ( s_xEars.m_axClickEars[s_xEars.m_uHeard % Mireo_Mixer::CHANNELS].Hear( sSample ) )
            s_xEars.m_adClicks.push_back( double( s_xEars.m_uHeard ) / SAMPLES_PER_SECOND );
        // One alone is a peak, as loud as the mixer lets it be. What is cut off is flat.
        const size_t uBefore = s_xEars.m_uHeard + SAMPLES_PER_SECOND - Mireo_Mixer::CHANNELS;
        // In a run of 5 samples at the limit, 4 are counted.
        s_xEars.m_uClipped +=
            IS_AT_THE_LIMIT( sSample ) && IS_AT_THE_LIMIT( s_xEars.m_asLastSecond[uBefore % SAMPLES_PER_SECOND] );
        s_xEars.m_asLastSecond[s_xEars.m_uHeard++ % SAMPLES_PER_SECOND] = sSample;
        // One audible sample on either side ends the silence.
        s_xEars.m_uSilent = std::abs( sSample ) < AUDIBLE ? s_xEars.m_uSilent + 1 : 0;
        s_xEars.m_uLongestSilence = std::max( s_xEars.m_uLongestSilence, s_xEars.m_uSilent );
    }
    if ( s_xEars.m_xRecording.is_open() )
    {
        // The lists come before the block is written, so their times are those of its beginning.
        ListNewSounds();
        ListStreams();
        s_xEars.m_xRecording.write( reinterpret_cast<const char*>( asFrames.data() ), asFrames.size_bytes() );
        WriteWaveHeader( s_xEars.m_xRecording );
    }
}

// Of the last second, in decibels below the most; -99 for silence.
double GetLevel( size_t uChannel )
{
    double dSum = 0;
    for ( size_t u = uChannel; u < SAMPLES_PER_SECOND; u += Mireo_Mixer::CHANNELS )
        dSum += std::pow( s_xEars.m_asLastSecond[u] / 32768.0, 2 );
    // One channel has SAMPLE_RATE samples in a second. The logarithm of 0 is minus infinity, which
    // the limit turns into -99.
    return std::max( 10 * std::log10( dSum / Mireo_Mixer::SAMPLE_RATE ), -99.0 );
}

// Its initialiser registers the observers and counters before any word runs; the value itself
// merely gives it a place to do so.
const bool s_bListening = [] {
    Driver::s_pfnSoundObserver = Hear;
    Mireo_Sound_System::s_pfnUnknownSoundObserver = []( int iSoundID ) {
        MIREO_FAIL( "The sample game has no sound %d: add it in Content/Sounds/Content_SoundBank.cpp", iSoundID );
    };
    return Driver::AddCounter( "voices", [] { return g_xSoundState.m_xVoices.GetNumActive(); } ) &&
           Driver::AddCounter( "sound handles", [] { return g_xSoundState.m_xHandles.GetNumActive(); } ) &&
           Driver::AddCounter( "streams", [] { return g_xSoundState.m_xStreams.GetNumActive(); } );
}();
}

DRIVER_WORD( "record", "NAME", "writes all that is heard from here on as NAME.wav, and when which sound began as NAME.txt" )
{
    const std::filesystem::path xName = Driver::GetOutFolder() / xArguments.Word();
    // Assigning a new stream closes the file of an earlier recording. Binary mode keeps bytes that
    // look like line ends as they are.
    s_xEars.m_xRecording = std::ofstream( xName.string() + ".wav", std::ios::binary );
    s_xEars.m_xList = std::ofstream( xName.string() + ".txt" );
    if ( !s_xEars.m_xRecording )
        throw Driver_Failure( "the file can't be written" );
    // The header goes first, so that the first block starts behind it.
    WriteWaveHeader( s_xEars.m_xRecording );
}

DRIVER_WORD( "sound", "ID [X Y Z]", "plays a sound once, at a place or everywhere" )
{
    const int iSoundID = xArguments.Int();
    const bool bPlaying = xArguments.HasMore() ? Tovak_Sound::PlaySoundAtPosition( iSoundID, xArguments.Vector() )
                                               : Tovak_Sound::PlaySound( iSoundID );
    Driver::Print( "sound %d %s", iSoundID, bPlaying ? "plays" : "is not heard" );
}

DRIVER_WORD( "print levels", "", "decibels of the last second on either side, and the samples clipped so far" )
{
    Driver::Print( "left %.1f right %.1f clipped %zu", GetLevel( 0 ), GetLevel( 1 ), s_xEars.m_uClipped );
}

DRIVER_WORD( "check level", "MIN MAX",
             "fails unless the louder side has had so many decibels in the last second; silence is -99" )
{
    // The declarators are evaluated from left to right, so MIN is read before MAX.
    const double dLevel = std::max( GetLevel( 0 ), GetLevel( 1 ) ), dMin = xArguments.Float(), dMax = xArguments.Float();
    if ( dLevel < dMin || dLevel > dMax )
        throw Driver_Failure( "it is " + std::to_string( dLevel ) );
}

DRIVER_WORD( "check hearing", "SECONDS",
             "fails when, since the start, anything has clicked or been clipped, or it was silent for so long" )
{
    const double dSilence = double( s_xEars.m_uLongestSilence ) / SAMPLES_PER_SECOND;
    // The clicks are printed before the verdict, so a failure shows when they were. The times are
    // those of discovery, about 15 ms after the click.
    for ( const double dClick : s_xEars.m_adClicks )
        Driver::Print( "click at %.3f s", dClick );
    Driver::Print( "clicks %zu, clipped %zu, silent for %.1f s at most", s_xEars.m_adClicks.size(), s_xEars.m_uClipped,
                   dSilence );
    if ( !s_xEars.m_adClicks.empty() || s_xEars.m_uClipped > 0 || dSilence > xArguments.Float() )
        throw Driver_Failure( "that is not how it is to sound" );
}

DRIVER_WORD( "print sounds", "",
             "the sounds with their volume, pan, pitch and place; the streams; the music and the danger that it follows" )
{
    const Mireo_Sound_State& xState = g_xSoundState;
    Driver::Print( "handles %d voices %d refused %d pitch %.2f", xState.m_xHandles.GetNumActive(),
                   xState.m_xVoices.GetNumActive(), xState.m_iRefusedPlays, xState.m_fGlobalPitch );
    xState.m_xHandles.ForEachActive( [&]( int iHandle ) {
        const Mireo_ActiveSound& xSound = xState.m_axActive[iHandle];
        // Paused is asked first. A handle that is neither paused nor playing still holds its place
        // and is printed as silent. The text made for the place lives until the call returns.
        Driver::Print( "sound %d %s volume %.2f pan %.2f pitch %.2f%s", xSound.m_eSoundID,
                       xSound.m_bPaused     ? "paused"
                       : xSound.IsPlaying() ? "playing"
                                            : "silent",
                       xSound.m_xMix.m_fVolume, xSound.m_xMix.m_fPan, xSound.m_fPitch,
                       xSound.m_bUse3dVol ? ( " at " + Driver::ToText( xSound.m_xPosition, 1 ) ).c_str() : "" );
    } );
    xState.m_xStreams.ForEachActive( []( int iStream ) {
        const Mireo_PlatformSound::StreamStatus& xStream = Mireo_PlatformSound::GetStreamStatus( iStream );
        Driver::Print( "stream %s %s volume %.2f at %.1f s", xStream.m_xFile.c_str(), xStream.m_bPaused ? "paused" : "playing",
                       xStream.m_fVolume, Mireo_Sound_System::PlatformGetStreamPosition( iStream ) );
    } );
    Driver::Print( "track %u danger %.2f", Mireo_Music::GetCurrentTrack(), Tovak_Music_System::GetDangerLevel() );
}
