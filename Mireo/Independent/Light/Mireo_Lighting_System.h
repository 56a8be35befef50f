#pragma once

// The level's lights and its ambient colour, from the light chunk until Reset; it also starts, resets and ends the photons.
// Loading: AllocateLights, AddLight for each, BuildStaticPhotons. Lights beyond the limit are reported and left out.

#include "Light/Mireo_Light.h"
#include "Rendering/Mireo_Colour.h"

#include <array>
#include <vector>

inline constexpr size_t MIREO_MAX_NO_OF_PRELIGHTS = 2048;

// How the level's light was baked. The engine only keeps it.
struct Mireo_BakingSettings
{
    std::array<float, 3> m_afValues = {};
    std::array<float, 3> m_afSecondValues = {};
    bool m_bFlag = false;
};

class Mireo_Lighting_System
{
public:
    static void Initialise();
    static void Reset();
    static void Shutdown();

    static void AllocateLights( size_t uCount );      // a second call is reported, and its lights join the others
    static Mireo_Light* AddLight();                   // null when full; valid until the next light is added or removed
    static void RemoveLight( Mireo_Light* lightPtr ); // the last takes its place
    static void BuildStaticPhotons();

    static void SetAmbientColour( const Mireo_Colour& xColour ); // its alpha is not used
    static const Mireo_Colour& GetAmbientColour() { return s_xAmbient; }

    static inline std::vector<Mireo_Light> LightStorage;
    static inline uint32_t s_uEntityAmbientRGB = 0; // the ambient colour as 0x00RRGGBB
    static inline Mireo_BakingSettings s_xBakingSettings;

private:
    static void ForgetLevel();

    static inline Mireo_Colour s_xAmbient;
};
