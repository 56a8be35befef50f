/*
 * Plays a film or a lone sound by comparing the ticks its sound feed has played with the tick at
 * which the current frame is due. The position is a round and a frame within it, and due times go
 * on rising from round to round. DoFrame catches up if it is late, fills the sound and decodes the
 * picture; NextFrame then moves the position on. Each change of position or looping also gives the
 * feed a new end.
 */
#include "Rendering/Mireo_Movie.h"

#include "Core/Mireo_Os.h"
#include "Rendering/Mireo_MoviePictures.h"
#include "Rendering/Mireo_MovieSound.h"

#include <algorithm>

// Time is counted in ticks, the frames of the mixer: from the film's start on, and through all rounds of a loop.

namespace
{
constexpr AVRational MOVIE_TICK = { 1, Mireo_Mixer::SAMPLE_RATE };
constexpr AVRational SOUND_ONLY_SECONDS_PER_FRAME = { 1, 30 };
constexpr int64_t MOVIE_MIN_TICKS = Mireo_Mixer::SAMPLE_RATE / 100; // every round opens the file again
constexpr int64_t MOVIE_MAX_TICKS = int64_t( Mireo_Mixer::SAMPLE_RATE ) * 24 * 60 * 60;
// A decoder may fall a block short of the stated length.
constexpr int64_t MOVIE_MOST_MISSING_TICKS = Mireo_Mixer::SAMPLE_RATE / 10;
constexpr const char* s_aszMovieExtensions[] = { ".bik", ".avi", ".ogg", ".wav" };

// SetVolume hands its value to the feed unscaled, so both must mean the same by it.
static_assert( Mireo_Movie::NORMAL_VOLUME == Mireo_SoundFeed::NORMAL_VOLUME );
}

struct Mireo_Movie::State
{
    // Frames count from 0 here.
    int64_t GetStartOfFrame( int64_t llFrame ) const
    {
        // Rounded up here and down in GetFrameAt, so that a frame's first tick leads back to that
        // frame. At 44100 ticks and 24 frames a second, frame 1 starts at 1837.5, thus 1838; tick
        // 1837 would still give frame 0.
        return av_rescale_q_rnd( llFrame, m_xSecondsPerFrame, MOVIE_TICK, AV_ROUND_UP );
    }
    int GetFrameAt( int64_t llTicks ) const
    {
        return int( av_rescale_q_rnd( llTicks, MOVIE_TICK, m_xSecondsPerFrame, AV_ROUND_DOWN ) );
    }

    int64_t GetDueTime() const { return m_llRound * m_llRoundTicks + GetStartOfFrame( m_iFrame ); }
    int64_t GetEndTime() const { return m_bLooping ? Mireo_SoundFeed::NO_END : ( m_llRound + 1 ) * m_llRoundTicks; }

    void GoTo( int64_t llRound, int iFrame )
    {
        m_llRound = llRound;
        m_iFrame = iFrame;
        m_bFrameDone = false;
        // Without looping the end depends on the round, so the feed has to hear of it.
        m_xSound.GetFeed().SetEnd( GetEndTime() );
    }

    bool Open( const std::string& xPath )
    {
        // A film may lack sound, so this result counts only if there are no pictures. With
        // neither, the round stays at 0 ticks and is turned down below.
        const bool bHasSound = m_xSound.GetTrack().Open( xPath, AVMEDIA_TYPE_AUDIO );
        if ( m_xPictures.GetTrack().Open( xPath, AVMEDIA_TYPE_VIDEO ) )
        {
            if ( !m_xPictures.Prepare() )
                return false;
            m_xSecondsPerFrame = m_xPictures.GetSecondsPerPicture();
            const int64_t llStated = m_xPictures.GetTrack().GetStream().nb_frames;
            m_llRoundTicks = GetStartOfFrame( llStated > 0 ? llStated : m_xPictures.GetTrack().GetLength( m_xSecondsPerFrame ) );
        }
        else if ( bHasSound )
        {
            m_llRoundTicks = m_xSound.GetTrack().GetLength( MOVIE_TICK );
        }
        if ( m_llRoundTicks < MOVIE_MIN_TICKS || m_llRoundTicks > MOVIE_MAX_TICKS )
            return false;

        // The frame at the round's last tick, counted from 1. A sound of 4000 ticks at 44100 a
        // second has frames of 1470, so tick 3999 lies in frame 2 and there are 3; the last is
        // shorter.
        m_iNumFrames = GetFrameAt( m_llRoundTicks - 1 ) + 1;
        GoTo( 0, 0 );
        return true;
    }

    Mireo_MoviePictures m_xPictures;
    Mireo_MovieSound m_xSound;
    AVRational m_xSecondsPerFrame = SOUND_ONLY_SECONDS_PER_FRAME;
    int64_t m_llRoundTicks = 0;
    int m_iNumFrames = 0;

    int64_t m_llRound = 0;
    int m_iFrame = 0;
    bool m_bFrameDone = false;
    bool m_bLooping = false, m_bPaused = false;
};

bool Mireo_Movie::Find( const char* szName, std::string& xPath )
{
    std::string xStem = szName;
    const size_t uLastMark = xStem.find_last_of( "./\\" );
    // A dot before the last slash belongs to a folder: "a.b/film" stays whole, while "film.avi"
    // becomes "film".
    if ( uLastMark != std::string::npos && xStem[uLastMark] == '.' )
        xStem.resize( uLastMark );

    return std::ranges::any_of( s_aszMovieExtensions, [&]( const char* szExtension ) {
        return Mireo_Os::FindFile( ( xStem + szExtension ).c_str(), xPath );
    } );
}

std::unique_ptr<Mireo_Movie> Mireo_Movie::Open( const char* szName )
{
    std::string xPath;
    if ( !Find( szName, xPath ) )
        return nullptr;

    auto pxState = std::make_unique<State>();
    if ( !pxState->Open( xPath ) )
        return nullptr;
    // The constructor is private, out of reach of std::make_unique.
    return std::unique_ptr<Mireo_Movie>( new Mireo_Movie( std::move( pxState ) ) );
}

Mireo_Movie::Mireo_Movie( std::unique_ptr<State> pxState ) : m_pxState( std::move( pxState ) ) {}

// Defined here because State is incomplete in the header, and std::unique_ptr needs the whole type
// to delete it.
Mireo_Movie::~Mireo_Movie() = default;

void Mireo_Movie::SetLooping( bool bLooping )
{
    m_pxState->m_bLooping = bLooping;
    m_pxState->m_xSound.GetFeed().SetEnd( m_pxState->GetEndTime() );
}

void Mireo_Movie::Pause( bool bPaused )
{
    m_pxState->m_bPaused = bPaused;
    m_pxState->m_xSound.GetFeed().SetPaused( bPaused );
}

void Mireo_Movie::GoTo( float fSeconds )
{
    State& xState = *m_pxState;
    // Clamped while still a float, as converting one too large for the integer is undefined.
    const float fTicks = std::clamp( fSeconds * Mireo_Mixer::SAMPLE_RATE, 0.0f, float( MOVIE_MAX_TICKS ) );
    // The last tick is the furthest it goes, so the frame found stays below m_iNumFrames.
    const int64_t llTicks = std::min( int64_t( fTicks ), xState.m_llRoundTicks - 1 );
    xState.m_xSound.GoTo( llTicks );
    xState.GoTo( 0, xState.GetFrameAt( llTicks ) );
}

void Mireo_Movie::SetVolume( int iVolume )
{
    m_pxState->m_xSound.GetFeed().SetVolume( iVolume );
}

bool Mireo_Movie::IsFrameDue() const
{
    State& xState = *m_pxState;
    return !xState.m_bPaused && !xState.m_bFrameDone && xState.m_xSound.GetFeed().GetPlayed() >= xState.GetDueTime();
}

void Mireo_Movie::DoFrame()
{
    State& xState = *m_pxState;
    // Keeps a late film that doesn't loop within its current round, at worst on the last frame.
    const int64_t llNow = std::min( xState.m_xSound.GetFeed().GetPlayed(), xState.GetEndTime() - 1 );
    // Frames in between are dropped. With rounds of 18375 ticks and 24 frames a second at 44100,
    // tick 20500 is 2125 into round 1, which is frame 1.
    if ( llNow > xState.GetDueTime() )
        xState.GoTo( llNow / xState.m_llRoundTicks, xState.GetFrameAt( llNow % xState.m_llRoundTicks ) );

    xState.m_xSound.Fill( xState.m_llRoundTicks, xState.GetEndTime() );
    xState.m_xPictures.MoveTo( xState.m_iFrame );
    // Holds IsFrameDue back until the position changes.
    xState.m_bFrameDone = true;
}

void Mireo_Movie::CopyToBuffer( void* pBits, int iPitch )
{
    m_pxState->m_xPictures.CopyTo( static_cast<uint8_t*>( pBits ), iPitch );
}

void Mireo_Movie::NextFrame()
{
    State& xState = *m_pxState;
    if ( xState.m_iFrame + 1 < xState.m_iNumFrames )
        xState.GoTo( xState.m_llRound, xState.m_iFrame + 1 );
    else
        xState.GoTo( xState.m_llRound + 1, 0 );

    // Also when the frame was skipped: the next is never due unless there is sound up to it.
    xState.m_xSound.Fill( xState.m_llRoundTicks, xState.GetEndTime() );
}

// The sound of a film may well end before its pictures.
bool Mireo_Movie::IsSoundCutShort() const
{
    return GetWidth() == 0 && m_pxState->m_xSound.GetFramesMissing() > MOVIE_MOST_MISSING_TICKS;
}

int Mireo_Movie::GetWidth() const
{
    return m_pxState->m_xPictures.GetWidth();
}

int Mireo_Movie::GetHeight() const
{
    return m_pxState->m_xPictures.GetHeight();
}

int Mireo_Movie::GetNumFrames() const
{
    return m_pxState->m_iNumFrames;
}

int Mireo_Movie::GetCurrentFrame() const
{
    return m_pxState->m_iFrame + 1;
}

float Mireo_Movie::GetSecondsPerFrame() const
{
    // Rounded only for the caller; due times come from the exact fraction, so no error builds up
    // over a long film.
    return float( av_q2d( m_pxState->m_xSecondsPerFrame ) );
}
