/*
 * Plays music through two slots, one for the current piece and one for the piece that fades out. A
 * request first goes through Stop, which moves the current piece to the other slot, and then waits
 * in m_xPending until its delay has run out and Update starts it in the free slot. Queries look at
 * the current slot or the pending piece, so a piece that fades out no longer counts as playing.
 */
#include "Sound/Mireo_Music.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Timers.h"
#include "Core/Mireo_Types.h"
#include "Sound/Mireo_Sound_System.h"

#include <optional>
#include <string>
#include <utility>

namespace
{
constexpr const char* s_apszMusicTracks[] = {
#include "Sound/Mireo_Music_Tracks.inl"
};

constexpr float MUSIC_GAP_SECONDS = 0.5f;
constexpr float MUSIC_PAUSE_FADE_SECONDS = 0.5f;
constexpr float MUSIC_SCRAP_SECONDS = 5.0f;

struct Music_Piece
{
    uint32_t m_uTrack = 0;
    std::string m_xFile; // of one without a track
    float m_fVolume = 1.0f;
    bool m_bLooping = false;
    float m_fFadeTime = 0.0f;
    float m_fPosition = 0.0f; // where it begins
};

struct Mireo_MusicSlot
{
    enum State
    {
        IDLE,
        PLAYING,
        FADING_IN,
        FADING_TO_STOP,
        FADING_TO_PAUSE,
        PAUSED
    };

    // StopNow has set the share to 0, so the stream fades in from silence; its volume is first set
    // by the slot's next Update.
    void Start( const Music_Piece& xPiece )
    {
        const std::string xFile =
            xPiece.m_uTrack ? std::string( "sounds\\music\\" ) + s_apszMusicTracks[xPiece.m_uTrack] : xPiece.m_xFile;
        StopNow();
        m_iStream = Mireo_Sound_System::CreateStreamingSound( xFile.c_str(), MIREO_SOUND_CATEGORY_MUSIC );
        if ( xPiece.m_fPosition > 0.0f )
            Mireo_Sound_System::PlatformSetStreamPosition( m_iStream, xPiece.m_fPosition );
        Mireo_Sound_System::PlayStreamingSound( m_iStream, xPiece.m_bLooping );
        m_uTrack = xPiece.m_uTrack;
        m_uFileHash = Mireo_CalculateHashID( xFile );
        m_fVolume = xPiece.m_fVolume;
        m_bLooping = xPiece.m_bLooping;
        Fade( FADING_IN, xPiece.m_fFadeTime );
    }

    void StopNow()
    {
        Mireo_Sound_System::DestroyStreamingSound( m_iStream );
        *this = {};
    }

    void PauseNow()
    {
        Mireo_Sound_System::PlatformPauseStream( m_iStream );
        m_eState = PAUSED;
    }

    void Fade( State eState, float fSeconds )
    {
        m_eState = eState;
        m_fFadeLeft = m_fFadeTotal = fSeconds;
        m_fFadeFrom = m_fShare;
    }

    void SetShare( float fShare )
    {
        m_fShare = fShare;
        Mireo_Sound_System::PlatformSetStreamVolume( m_iStream, fShare * m_fVolume );
    }

    void Update()
    {
        if ( m_eState == IDLE || m_eState == PAUSED )
            return;
        if ( Mireo_Sound_System::PlatformHasStreamFinished( m_iStream ) )
            return StopNow();
        if ( m_eState == PLAYING )
            return;

        m_fFadeLeft -= Mireo_Timers::GetFrameTime();
        // A fade of 0 seconds never reaches the division and ends at the first update. A fade out
        // scales the share it began with: from 0.4, with 1 of 2 seconds left, the share is 0.5 *
        // 0.4 = 0.2.
        const float fLeft = m_fFadeLeft > 0.0f ? m_fFadeLeft / m_fFadeTotal : 0.0f;
        SetShare( m_eState == FADING_IN ? 1.0f - fLeft : fLeft * m_fFadeFrom );
        if ( fLeft > 0.0f )
            return;

        if ( m_eState == FADING_IN )
            m_eState = PLAYING;
        else if ( m_eState == FADING_TO_PAUSE )
            PauseNow();
        else
            StopNow();
    }

    State m_eState = IDLE;
    uint32_t m_uTrack = 0, m_uFileHash = 0;
    int m_iStream = MIREO_INVALID_HANDLE;
    bool m_bLooping = false;
    float m_fVolume = 1.0f;
    float m_fShare = 0.0f;    // of that volume, now
    float m_fFadeFrom = 0.0f; // the share at which a fade out began: one that is still fading in doesn't jump up first
    float m_fFadeLeft = 0.0f, m_fFadeTotal = 0.0f;
};

struct Music_State
{
    Mireo_MusicSlot m_xCurrent, m_xOther;
    std::optional<Music_Piece> m_xPending;
    float m_fPendingDelay = 0.0f;
};
Music_State s_xMusic;

// Stop must come first, since it clears the pending piece. A fade of 2 seconds makes the new piece
// wait 2.5. Without a track or a file nothing is left pending, so the request is only a stop.
void Music_Request( Music_Piece xPiece )
{
    Mireo_Music::Stop( xPiece.m_fFadeTime );
    s_xMusic.m_fPendingDelay = xPiece.m_fFadeTime + MUSIC_GAP_SECONDS;
    if ( xPiece.m_uTrack != 0 || !xPiece.m_xFile.empty() )
        s_xMusic.m_xPending = std::move( xPiece );
}

// Emptied before the start, so the piece is no longer pending once its stream is open.
void Music_StartPending()
{
    if ( const std::optional<Music_Piece> xPiece = std::exchange( s_xMusic.m_xPending, std::nullopt ) )
        s_xMusic.m_xCurrent.Start( *xPiece );
}
}

void Mireo_Music::Reset()
{
    Stop( 0.0f );
}

void Mireo_Music::Update()
{
    if ( s_xMusic.m_xPending && ( s_xMusic.m_fPendingDelay -= Mireo_Timers::GetGameFrameTime() ) <= 0.0f )
        Music_StartPending();
    // Runs after the pending piece has started, so that piece gets its first volume in the same
    // update.
    s_xMusic.m_xCurrent.Update();
    s_xMusic.m_xOther.Update();
}

void Mireo_Music::Play( uint32_t uTrack, bool bLooping, float fFadeTime )
{
    Play( { uTrack, bLooping }, fFadeTime );
}

void Mireo_Music::Play( const Mireo_MusicCue& xCue, float fFadeTime )
{
    // The track number indexes the table of names when the piece starts, so it is checked here,
    // before the current music is touched.
    if ( MIREO_VERIFY( xCue.m_uTrack < std::size( s_apszMusicTracks ), "There is no music track %u", xCue.m_uTrack ) )
        Music_Request( { xCue.m_uTrack, {}, 1.0f, xCue.m_bLooping, fFadeTime, xCue.m_fPosition } );
}

void Mireo_Music::PlayNow( uint32_t uTrack )
{
    Play( uTrack, false, 0.0f );
    Music_StartPending();
}

void Mireo_Music::PlayFile( const char* szFile, float fVolume, bool bLooping, float fFadeTime )
{
    Music_Request( { 0, szFile ? szFile : "", fVolume, bLooping, fFadeTime } );
}

// The other slot is cut off before the swap. That leaves the current slot empty for the next
// piece, and a piece that was still fading out from an earlier stop ends at once.
void Mireo_Music::Stop( float fFadeTime )
{
    if ( fFadeTime > 0.0f )
        s_xMusic.m_xCurrent.Fade( Mireo_MusicSlot::FADING_TO_STOP, fFadeTime );
    else
        s_xMusic.m_xCurrent.StopNow();
    s_xMusic.m_xPending.reset();
    s_xMusic.m_xOther.StopNow();
    std::swap( s_xMusic.m_xCurrent, s_xMusic.m_xOther );
}

// A second call during the fade doesn't start it afresh, but one at once cuts it short. A piece
// that fades out in the other slot is not paused.
void Mireo_Music::Pause( bool bAtOnce )
{
    Mireo_MusicSlot& xSlot = s_xMusic.m_xCurrent;
    if ( bAtOnce )
        xSlot.PauseNow();
    else if ( xSlot.m_eState != Mireo_MusicSlot::PAUSED && xSlot.m_eState != Mireo_MusicSlot::FADING_TO_PAUSE )
        xSlot.Fade( Mireo_MusicSlot::FADING_TO_PAUSE, MUSIC_PAUSE_FADE_SECONDS );
}

void Mireo_Music::Resume( bool bAtOnce )
{
    Mireo_MusicSlot& xSlot = s_xMusic.m_xCurrent;
    if ( xSlot.m_eState == Mireo_MusicSlot::PLAYING || ( !bAtOnce && xSlot.m_eState == Mireo_MusicSlot::FADING_IN ) )
        return;

    // The volume is set before the stream runs again, so a fade in begins in silence. At once, the
    // state is PLAYING and the fade time has no effect.
    xSlot.SetShare( bAtOnce ? 1.0f : 0.0f );
    xSlot.Fade( bAtOnce ? Mireo_MusicSlot::PLAYING : Mireo_MusicSlot::FADING_IN, MUSIC_PAUSE_FADE_SECONDS );
    Mireo_Sound_System::PlatformResumeStream( xSlot.m_iStream );
}

uint32_t Mireo_Music::GetCurrentTrack()
{
    return s_xMusic.m_xPending ? s_xMusic.m_xPending->m_uTrack : s_xMusic.m_xCurrent.m_uTrack;
}

void Mireo_Music::GetCurrentTrackAndLooping( uint32_t& uTrack, bool& bLooping )
{
    uTrack = s_xMusic.m_xCurrent.m_uTrack;
    bLooping = s_xMusic.m_xCurrent.m_bLooping;
}

Mireo_MusicCue Mireo_Music::GetCue()
{
    if ( const std::optional<Music_Piece>& xPending = s_xMusic.m_xPending )
        return { xPending->m_uTrack, xPending->m_bLooping, xPending->m_fPosition };
    const Mireo_MusicSlot& xSlot = s_xMusic.m_xCurrent;
    // A piece of 180 seconds at 176 has 4 left and gives no cue. With nothing open, 0 - 0 is below
    // the limit too.
    if ( !xSlot.m_bLooping && GetLength() - GetPosition() < MUSIC_SCRAP_SECONDS )
        return {};
    return { xSlot.m_uTrack, xSlot.m_bLooping, GetPosition() };
}

bool Mireo_Music::IsPlayPending()
{
    return s_xMusic.m_xPending.has_value();
}

uint32_t Mireo_Music::GetCurrentFileHash()
{
    // While a piece is pending the current slot is empty, so this gives 0 and not the hash of the
    // piece that fades out.
    return s_xMusic.m_xCurrent.m_iStream != MIREO_INVALID_HANDLE ? s_xMusic.m_xCurrent.m_uFileHash : 0;
}

float Mireo_Music::GetPosition()
{
    return Mireo_Sound_System::PlatformGetStreamPosition( s_xMusic.m_xCurrent.m_iStream );
}

float Mireo_Music::GetLength()
{
    return Mireo_Sound_System::PlatformGetStreamLength( s_xMusic.m_xCurrent.m_iStream );
}
