#pragma once

// Adds up all that sounds, at 44,100 Hz in 16-bit stereo. Sound buffers and feeds join the mix when they are made and leave it
// when they are destroyed, whether or not a device is open. Render runs on the device's thread; all else belongs to the main
// thread.
//
// A jump in the wave is heard as a click. So whatever stops or changes its gain while it sounds takes up to 5 ms for it, and so
// does a loop that starts.

#include <algorithm>
#include <cstdint>
#include <mutex>
#include <span>

class Mireo_Mixer
{
public:
    static constexpr int SAMPLE_RATE = 44100;
    static constexpr int CHANNELS = 2; // a frame is one sample of each, left first
    static constexpr int FADE_FRAMES = SAMPLE_RATE / 200;

    // Manual: Initialise opens no device, and time passes for sounds and movies only when the caller calls Render.
    static void SetManual( bool bManual );

    static bool Initialise(); // false: there is no sound device
    static void Shutdown();
    static void Update();                  // finds another device for one that is gone; until then all runs on, unheard
    static void SetMuted( bool bMuted );   // silent, but everything runs on
    static void SetPaused( bool bPaused ); // everything stands still

    static void Render( int16_t* psOut, int iFrames );
};

// What the mixer adds up. The final class calls Join when it is complete, and Leave first thing in its destructor.
class Mireo_MixerSource
{
public:
    Mireo_MixerSource( const Mireo_MixerSource& ) = delete;
    Mireo_MixerSource& operator=( const Mireo_MixerSource& ) = delete;

protected:
    Mireo_MixerSource() = default;
    ~Mireo_MixerSource() = default;

    void Join();
    void Leave();
    [[nodiscard]] static std::unique_lock<std::mutex> Lock(); // keeps Render away

    // Before a source falls silent: leaves its next frames with the mixer, where they fade out. With the lock held.
    void FadeOut();

    // The gain of the next frame, on its way to another.
    static float Glide( float fGain, float fTo )
    {
        constexpr float STEP = 1.0f / Mireo_Mixer::FADE_FRAMES;
        return std::clamp( fTo, fGain - STEP, fGain + STEP );
    }

private:
    friend class Mireo_Mixer;

    // Adds its next frames, on the scale of 16-bit samples. Called with the lock held.
    virtual void AddTo( std::span<float> afMix ) = 0;
};
