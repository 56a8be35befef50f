#pragma once

// Rain as the cameras see it, and the shelters in which they don't: streaks over the picture, drops on a lens, and curtains at a
// shelter's open sides. The level's weather chunk sets it up; the rain system and the players switch it every frame.

#include "Core/Mireo_Maths.h"

#include <array>
#include <vector>

class Mireo_RecordCursor;

struct Mireo_WeatherBox
{
    // Curtains of rain hang there.
    enum OpenSides : uint32_t
    {
        OPEN_MAX_X = 0x1,
        OPEN_MAX_Z = 0x2,
        OPEN_MIN_X = 0x4,
        OPEN_MIN_Z = 0x8,
    };

    void Fields( Mireo_RecordCursor& xRecord );
    float GetIntensity( const Mireo_Vector_3& xPoint ) const; // inside it: from 1 at an open side to 0 further in

    Mireo_AABB m_xBox = {};
    uint32_t m_uOpenSides = 0;
    uint32_t m_uID = 0;
    uint32_t m_uGroup = 0; // boxes that follow each other with the same group, other than 0, are one shelter
};

// What else the chunk holds. The engine only keeps it.
struct Mireo_WeatherSettings
{
    static constexpr size_t TRAILING_WORDS = 19;

    bool m_bFlag = false;
    float m_fFirstValue = 0.0f;
    float m_fSecondValue = 1.0f;
    std::array<uint32_t, TRAILING_WORDS> m_auTrailingWords = {};
};

class Mireo_Weather_System
{
public:
    static void Initialise() { Reset(); }
    static void Reset();
    static void Shutdown() { SetBoxes( {} ); }

    static void SetBoxes( std::vector<Mireo_WeatherBox> axBoxes );
    static const std::vector<Mireo_WeatherBox>& GetBoxes() { return s_axBoxes; }
    static uint32_t GetNextBoxID() { return s_uNextBoxID; }

    // A camera that doesn't exist is reported.
    static void SetCameraInRain( bool bOn, int iCamera );
    static void SetCameraLensDrops( bool bOn, int iCamera );
    static bool AreLensDropsShown( int iCamera );

    static void Update();
    static void Render();
    static void WarmUp();

    static float GetIntensity( const Mireo_Vector_3& xPoint ); // how much of the rain is seen from there, 0 to 1
    static int FindTexture( const char* ( *pfnGetName )() );   // that a hook of the game names; loaded, until the level ends

    static inline bool s_bRaining = false;
    static inline bool s_bLensDrops = false;
    static inline Mireo_WeatherSettings s_xSettings;

private:
    static inline std::vector<Mireo_WeatherBox> s_axBoxes;
    static inline uint32_t s_uNextBoxID = 0;
};
