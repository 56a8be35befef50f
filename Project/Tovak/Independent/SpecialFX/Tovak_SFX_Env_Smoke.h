#pragma once

// The smoke that hangs in the level's smoke volumes.

#include <cstdint>

class Mireo_RecordCursor;

class Tovak_SFX_Env_Smoke
{
public:
    // Metres from the camera.
    struct Distances
    {
        float m_fDraw = 0.0f;
        float m_fFadeOutWidth = 10.0f;
        float m_fNear = 2.0f;
        float m_fFadeInWidth = 3.0f;
    };

    // From a level's chunk, in this order.
    static void SetDistances( const Distances& xDistances );
    static void SetEnabled( bool bEnabled );
    static void SetProperties( float fStrength, float fRed, float fGreen, float fBlue ); // all from 0 to 1
    static void LoadVolumes( Mireo_RecordCursor& xBody );

    static void SetVolumeStrength( uint32_t uVolumeID, float fStrength ); // of the first with that id, from 0 to 1
};
