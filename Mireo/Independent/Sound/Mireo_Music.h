#pragma once

// The music player: one piece fades out before the next begins. A piece starts half a second after the old one is gone, on the
// game's clock, and fades in as that faded out. Fade times are seconds. The sound system updates and resets it.

#include <cstdint>

// What plays, or is about to: enough to go on with it.
struct Mireo_MusicCue
{
    uint32_t m_uTrack = 0; // 0 for none, and for a piece that was named by its file
    bool m_bLooping = false;
    float m_fPosition = 0.0f; // seconds
};

class Mireo_Music
{
public:
    static void Reset();
    static void Update();

    static void Play( uint32_t uTrack, bool bLooping, float fFadeTime ); // an unknown track is reported, and changes nothing
    static void Play( const Mireo_MusicCue& xCue, float fFadeTime );
    static void PlayNow( uint32_t uTrack ); // once, without the gap: for a paused game, whose clock would never end it
    static void PlayFile( const char* szFile, float fVolume, bool bLooping, float fFadeTime );
    static void Stop( float fFadeTime );
    static void Pause( bool bAtOnce );
    static void Resume( bool bAtOnce );

    static uint32_t GetCurrentTrack(); // also one that is about to start; 0 for none, and for a piece that was named by its file
    static void GetCurrentTrackAndLooping( uint32_t& uTrack, bool& bLooping ); // of what is heard now, for whoever shows it
    static Mireo_MusicCue GetCue(); // none when only seconds are left of what plays: they would be a scrap
    static bool IsPlayPending();

    // All 0 while nothing is open.
    static uint32_t GetCurrentFileHash();
    static float GetPosition();
    static float GetLength();
};
