/*
 * Keeps the level's lights in one vector and copies those that make photons into the static photon
 * store. Loading fills LightStorage first and builds the photons last; as they are copies, a light
 * changed afterwards shows only after another BuildStaticPhotons. Starting, resetting and ending
 * each forget the level first and then pass the call on to Mireo_Photon.
 */
#include "Light/Mireo_Lighting_System.h"

#include "Light/Mireo_Photon.h"

namespace
{
// Objects are drawn with their light doubled, so a white light of intensity 1 gives 0.5.
constexpr float LIGHT_TO_PHOTON_COLOUR = 0.5f / 255.0f;

// Red 255 at intensity 1 becomes 255 * 0.5 / 255 = 0.5; at intensity 2 it becomes 1.
Mireo_Photon Lighting_MakePhoton( const Mireo_Light& xLight )
{
    Mireo_Photon xPhoton = { .m_xPosition = xLight.m_xPosition,
                             .m_fRange = xLight.m_fRange,
                             .m_xColour = Mireo_Vector_3{ xLight.m_fRed, xLight.m_fGreen, xLight.m_fBlue } *
                                          ( xLight.m_fIntensity * LIGHT_TO_PHOTON_COLOUR ),
                             .m_uFlags = Mireo_Photon::FLAG_ACTIVE | Mireo_Photon::FLAG_STATIC };
    // Darkness replaces the colour in all three channels, so neither the light's colour nor its
    // intensity counts for a dark photon.
    if ( xLight.m_uFlags & Mireo_Light::FLAG_DARK )
    {
        xPhoton.m_xColour = { xLight.m_fDarkness, xLight.m_fDarkness, xLight.m_fDarkness };
        xPhoton.m_uFlags |= Mireo_Photon::FLAG_DARK;
    }
    if ( xLight.m_uFlags & Mireo_Light::FLAG_HAS_BOX )
    {
        xPhoton.SetBox( xLight.m_xBox );
        xPhoton.m_uFlags |= Mireo_Photon::FLAG_HAS_BOX;
    }
    return xPhoton;
}
}

void Mireo_Lighting_System::Initialise()
{
    ForgetLevel();
    Mireo_Photon::Initialise();
}

void Mireo_Lighting_System::Reset()
{
    ForgetLevel();
    // LightStorage is empty by now, so this hands over an empty list and drops the old static
    // photons. It must come before Mireo_Photon::Reset, which asserts that none are left.
    BuildStaticPhotons();
    Mireo_Photon::Reset();
}

void Mireo_Lighting_System::Shutdown()
{
    ForgetLevel();
    Mireo_Photon::Shutdown();
}

void Mireo_Lighting_System::ForgetLevel()
{
    // A new vector and not clear(), which would keep the capacity: AllocateLights takes any
    // capacity for an earlier allocation.
    LightStorage = std::vector<Mireo_Light>();
    s_xBakingSettings = {};
    SetAmbientColour( {} );
}

void Mireo_Lighting_System::AllocateLights( size_t uCount )
{
    MIREO_ASSERT( LightStorage.capacity() == 0, "lights already allocated, more than one light chunk?" );
    // At least 1, so that even a count of 0 leaves a capacity by which a second call is noticed. A
    // count of 3000 reserves 2048.
    LightStorage.reserve( std::clamp<size_t>( LightStorage.size() + uCount, 1, MIREO_MAX_NO_OF_PRELIGHTS ) );
}

Mireo_Light* Mireo_Lighting_System::AddLight()
{
    if ( !MIREO_VERIFY( LightStorage.size() < MIREO_MAX_NO_OF_PRELIGHTS, "Maximum number of prelights reached" ) )
        return nullptr;
    return &LightStorage.emplace_back();
}

// The pointer must lead into LightStorage. Afterwards it names the light that was last, and a
// pointer to that last place is void.
void Mireo_Lighting_System::RemoveLight( Mireo_Light* lightPtr )
{
    if ( !MIREO_VERIFY( lightPtr, "NULL light ptr" ) )
        return;
    *lightPtr = LightStorage.back();
    LightStorage.pop_back();
}

void Mireo_Lighting_System::BuildStaticPhotons()
{
    std::vector<Mireo_Photon> axPhotons;
    for ( const Mireo_Light& xLight : LightStorage )
    {
        if ( xLight.MakesPhoton() )
            axPhotons.push_back( Lighting_MakePhoton( xLight ) );
    }
    Mireo_Photon::SetStaticPhotons( std::move( axPhotons ) );
}

void Mireo_Lighting_System::SetAmbientColour( const Mireo_Colour& xColour )
{
    // Beyond 1 a channel would spill into its neighbour in the packed form.
    const auto fnLimit = []( float fChannel ) { return std::clamp( fChannel, 0.0f, 1.0f ); };
    s_xAmbient = { fnLimit( xColour.m_fRed ), fnLimit( xColour.m_fGreen ), fnLimit( xColour.m_fBlue ), 0.0f };
    s_uEntityAmbientRGB = s_xAmbient.ToARGB();
}
