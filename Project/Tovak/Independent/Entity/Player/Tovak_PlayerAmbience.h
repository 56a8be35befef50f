#pragma once

// What a local player hears around himself all the time: the rain on him, the rustle of his own movement, and how loud the
// level's background is for him. Its loops last as long as it does.

#include <array>

class Tovak_PlayerAmbience
{
public:
    struct Circumstances
    {
        float m_fSpeed = 0.0f; // metres a second
        bool m_bSheltered = false;
        bool m_bInsideBuilding = false;
        bool m_bFirstPerson = false;
    };

    void Update( const Circumstances& xNow ); // once a frame, paused or not

private:
    // All play, or none.
    template <size_t uCOUNT> class Loops
    {
    public:
        Loops() = default;
        Loops( const Loops& ) = delete;
        ~Loops() { Stop(); }

        // Starts them, if they don't play yet.
        void Play( const std::array<int, uCOUNT>& aiSoundIDs, const std::array<float, uCOUNT>& afVolumes );
        void Stop();

    private:
        std::array<int, uCOUNT> m_aiHandles = {};
        bool m_bPlaying = false;
    };

    void UpdateRain( const Circumstances& xNow );
    void UpdateRustle( float fSpeed );
    float UpdateDeafness();

    Loops<2> m_xRain;
    Loops<3> m_xRustle;
    bool m_bSheltered = false;
    float m_fRainFadeSeconds = 0.0f; // left
    float m_fDeafness = 0.0f;        // seconds until the background is fully back after a loud noise
};
