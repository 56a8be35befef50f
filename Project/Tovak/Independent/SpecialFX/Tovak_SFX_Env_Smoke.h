#pragma once

// The smoke or mist that hangs in the level's smoke volumes, from its chunk until Reset. While it is enabled it keeps up to 400
// particles, which it deals out anew for each camera to the puffs in view, in the order of the list. Whoever moves through it at
// more than a crawl stirs it.

#include "Core/Mireo_Maths.h"

#include <span>

class Mireo_Extended_Particle;
class Mireo_RecordCursor;
struct Tovak_SmokeVolume;

class Tovak_SFX_Env_Smoke
{
public:
    static constexpr size_t MAX_PARTICLES = 400;
    static constexpr uint32_t GENERATOR_TEMPLATE = 776;

    // Metres from the camera.
    struct Distances
    {
        float GetOpacity( float fDistance ) const; // 0 to 1

        float m_fDraw = 40.0f;
        float m_fFadeOutWidth = 10.0f;
        float m_fNear = 2.0f;
        float m_fFadeInWidth = 3.0f;
    };

    static void Initialise() { Reset(); }
    static void Shutdown() { Reset(); }
    static void Reset();
    static void Restart(); // the same level anew: the volumes stay, at their first strength

    // From a level's chunk, in this order.
    static void SetDistances( const Distances& xDistances );
    static void SetEnabled( bool bEnabled );
    static void SetProperties( float fStrength, float fRed, float fGreen, float fBlue ); // all from 0 to 1
    static void LoadVolumes( Mireo_RecordCursor& xBody );                                // a damaged list leaves none

    static void SetStrength( float fStrength ); // of all
    static void SetColour( float fRed, float fGreen, float fBlue );
    static void SetVolumeStrength( uint32_t uVolumeID, float fStrength ); // of the first with that id, from 0 to 1

    static void Update();
    static void Stir( const Mireo_Vector_3& xPoint );

    // Writes that camera's puffs and their distances to a draw list, and gives their number.
    static int AddParticles( Mireo_Extended_Particle** ppxList, float* pfDistances, int iRoom, int iCamera );

    static std::span<const Tovak_SmokeVolume> GetVolumes();
    static int GetNumberOfPuffsDrawn(); // for the last camera
};
