/*
 * Turns a score written as short texts into stereo samples. Play walks the form word by word; each
 * word is one pass through all the chords and names the players who join the bowed strings. Flute
 * and bars are added to one shared wave at times counted from the start of the piece, so sounds
 * may overlap from bar to bar. That wave and the bar count are carried from pass to pass. Last,
 * the hall gives each ear its own echo.
 */
#include "Sounds/Content_Score.h"

#include "Media/Content_MovieWriter.h"
#include "Sounds/Content_Noises.h"
#include "Toolkit/Content_Colour.h"

#include <sstream>

static constexpr int SCORE_BEATS_PER_BAR = 4, SCORE_STEPS_PER_BAR = 2 * SCORE_BEATS_PER_BAR;

static std::vector<std::string> Content_Score_Split( const std::string& xText, char cBetween )
{
    // Empty text gives no parts, which is how a resting flute plays nothing. Two separators in a
    // row give an empty part, so words and notes must be parted by just one.
    std::vector<std::string> axParts;
    std::istringstream xStream( xText );
    for ( std::string xPart; std::getline( xStream, xPart, cBetween ); )
    {
        axParts.push_back( xPart );
    }
    return axParts;
}

static float Content_Score_GetPitch( const std::string& xNote )
{
    constexpr int aiSemitonesAboveA[] = { 0, 2, -9, -7, -5, -4, -2 }; // of A to G, in an octave that begins with C
    const int iAccidental = ( xNote[1] == '#' ) - ( xNote[1] == 'b' );
    // A4 is 0 and gives 440; C#4 is -9 + 1, or -8, and gives 277. The octave is the last
    // character, a single digit.
    const int iSemitones = aiSemitonesAboveA[xNote[0] - 'A'] + iAccidental + 12 * ( xNote.back() - '4' );
    return 440 * std::exp2( float( iSemitones ) / 12 );
}

// Two players, never quite in tune.
static Content_Wave Content_Score_Bow( float fPitch, float fSeconds )
{
    constexpr float afHarmonics[] = { 1, 0.6f, 0.38f, 0.2f, 0.13f, 0.07f, 0.04f }, OVERLAP = 0.9f;
    // The added time lies beyond the bar, so a chord fades out while the next fades in.
    return Content_Wave::Harmonics( fSeconds + OVERLAP, fPitch * 0.998f, afHarmonics )
        .Add( Content_Wave::Harmonics( fSeconds + OVERLAP, fPitch * 1.002f, afHarmonics ), 0, 0.6f )
        .Fade( OVERLAP, OVERLAP );
}

static Content_Wave Content_Score_Pluck( float fPitch )
{
    constexpr float afBody[] = { 1, 0.35f, 0.1f }, afEdge[] = { 0, 0.3f, 0.4f, 0.3f, 0.15f, 0.1f };
    return Content_Wave::Harmonics( 1.6f, fPitch, afBody )
        .Decay( 0.004f, 0.26f )
        .Add( Content_Wave::Harmonics( 0.5f, fPitch, afEdge ).Decay( 0.002f, 0.06f ) );
}

static Content_Wave Content_Score_Blow( float fPitch, float fSeconds )
{
    constexpr float afHarmonics[] = { 1, 0.22f, 0.1f, 0.03f };
    return Content_Wave::Harmonics( fSeconds + 0.12f, fPitch, afHarmonics )
        .Change( []( float fTime, float fSample ) {
            return fSample * ( 1 + 0.14f * Content_Saturate( fTime ) * std::sin( fTime * 31 ) );
        } )
        .Fade( 0.09f, std::max( 0.2f, fSeconds * 0.4f ) );
}

static void Content_Score_AddBar( Content_Wave& xMusic, const Content_Score& xScore, int iBar, const std::string& xChord )
{
    // A step is half a beat: at 60 beats a minute it lasts 0.5 seconds, and a bar 4.
    const float fStep = 30 / xScore.m_fBeatsPerMinute;
    const std::vector<std::string> axNotes = Content_Score_Split( xChord, ',' );
    for ( const std::string& xNote : axNotes )
    {
        xMusic.Add( Content_Score_Bow( Content_Score_GetPitch( xNote ), SCORE_STEPS_PER_BAR * fStep ),
                    float( iBar * SCORE_STEPS_PER_BAR ) * fStep, 0.1f );
    }
    for ( int iStep = iBar * SCORE_STEPS_PER_BAR; iStep < ( iBar + 1 ) * SCORE_STEPS_PER_BAR; ++iStep )
    {
        // The step is counted from the start of the piece, so a pattern need not fill a bar. It
        // must hold at least one sign, or the remainder would be by zero.
        const auto fnSign = [=]( std::string_view szPattern ) { return szPattern[iStep % szPattern.size()]; };
        if ( const char cNote = fnSign( xScore.m_szZither ); cNote != '.' )
        {
            // The digit picks a note of the chord, counted from 0, and sounds it an octave higher.
            // A digit beyond the chord makes at() throw.
            const float fPitch = 2 * Content_Score_GetPitch( axNotes.at( cNote - '0' ) );
            xMusic.Add( Content_Score_Pluck( fPitch ), float( iStep ) * fStep, iStep % 2 == 0 ? 0.3f : 0.22f );
        }
        if ( const char cBeat = fnSign( xScore.m_szDrum ); cBeat != '.' )
        {
            const Content_Wave xDrum =
                Content_MakeThump( 95, 45, 0.08f ).Add( Content_MakeHiss( iStep, 400, 0.8f, 0.025f ), 0, 0.35f );
            xMusic.Add( xDrum, float( iStep ) * fStep, cBeat == 'X' ? 0.8f : 0.35f );
        }
    }
}

static void Content_Score_AddFlute( Content_Wave& xMusic, const Content_Score& xScore, int iFirstBar )
{
    float fTime = float( iFirstBar * SCORE_BEATS_PER_BAR ) * 60 / xScore.m_fBeatsPerMinute;
    for ( const std::string& xWord : Content_Score_Split( xScore.m_szFlute, ' ' ) )
    {
        const std::vector<std::string> axParts = Content_Score_Split( xWord, ':' );
        // E5:2 lasts two beats, E5 one, and -:3 rests for three.
        const float fSeconds = ( axParts.size() > 1 ? std::stof( axParts[1] ) : 1 ) * 60 / xScore.m_fBeatsPerMinute;
        if ( axParts[0] != "-" )
        {
            xMusic.Add( Content_Score_Blow( Content_Score_GetPitch( axParts[0] ), fSeconds ), fTime, 0.24f );
        }
        fTime += fSeconds;
    }
}

// The right ear hears the hall a little later than the left.
static std::vector<int16_t> Content_Score_PlayInHall( const Content_Wave& xMusic )
{
    constexpr float ECHO_SECONDS = 2.6f, RIGHT_DELAY = 0.017f, PEAK = 0.13f;
    // Taking the dry music away leaves the echo alone. Only that is delayed for the right ear; the
    // players themselves reach both at once.
    Content_Wave xHall = Content_Wave( xMusic ).Reverberate( ECHO_SECONDS, 0.7f ).Add( xMusic, 0, -1 );
    const std::vector<int16_t> asLeft = Content_Wave( xMusic ).Add( xHall ).Normalise( PEAK ).GetSamples();
    const std::vector<int16_t> asRight = Content_Wave( xMusic ).Add( xHall, RIGHT_DELAY ).Normalise( PEAK ).GetSamples();

    static_assert( Content_MovieWriter::SAMPLE_RATE == 2 * Content_Wave::RATE );
    return Content_Wave::ToStereoAtDoubleRate( asLeft, asRight );
}

std::vector<int16_t> Content_Score::Play() const
{
    const std::vector<std::string> axChords = Content_Score_Split( m_szChords, ' ' );
    Content_Wave xMusic;
    int iBar = 0;
    for ( const std::string& xPlayers : Content_Score_Split( m_szForm, ' ' ) )
    {
        const auto fnGetPart = [&]( char cPlayer, const char* szPart, const char* szRest ) {
            return xPlayers.find( cPlayer ) != std::string::npos ? szPart : szRest;
        };
        Content_Score xVerse = *this;
        // A resting zither or drum gets a pattern of one silent step, since an empty one has no
        // step to pick. The flute's text is split into words and may be empty.
        xVerse.m_szZither = fnGetPart( 'z', m_szZither, "." );
        xVerse.m_szDrum = fnGetPart( 'd', m_szDrum, "." );
        xVerse.m_szFlute = fnGetPart( 'f', m_szFlute, "" );
        // Must come before the bars, which move iBar on to the next pass.
        Content_Score_AddFlute( xMusic, xVerse, iBar );
        for ( const std::string& xChord : axChords )
        {
            Content_Score_AddBar( xMusic, xVerse, iBar++, xChord );
        }
    }
    return Content_Score_PlayInHall( xMusic );
}
