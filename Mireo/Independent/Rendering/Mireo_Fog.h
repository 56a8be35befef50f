#pragma once

// The level's distance fog, set by its fog chunk. The shader of rigid objects computes it, but nothing is drawn with it.

#include "Rendering/Mireo_Colour.h"

class Mireo_Fog
{
public:
    static void SetEnabled( bool bEnabled ) { s_bEnabled = bEnabled; }
    static void SetColour( float fRed, float fGreen, float fBlue ); // 0 to 1; another value is reported, and stored all the same
    static void SetColour( const Mireo_Colour& xColour );           // its alpha is not used
    static void SetNear( float fDistance );                         // where the fog begins
    static void SetFar( float fDistance );                          // where it is complete
    static void SetMode( uint32_t uMode ) { s_uMode = uMode; }
    static void SetBlendFactor( float fFactor ); // 0 to 1; another value is reported and clamped

    static bool IsEnabled() { return s_bEnabled; }
    static const Mireo_Colour& GetColour() { return s_xColour; } // its alpha is always 0
    static uint32_t GetColourARGB() { return s_uColourARGB; }
    static float GetFar() { return s_fFar; }
    static float GetInverseRange() { return s_fInverseRange; } // 1 / ( far - near ), or 1 when they are the same
    static uint32_t GetMode() { return s_uMode; }
    static float GetBlendFactor() { return s_fBlendFactor; }

private:
    static void UpdateInverseRange();

    static inline bool s_bEnabled = false;
    static inline Mireo_Colour s_xColour;
    static inline uint32_t s_uColourARGB = 0;
    static inline float s_fNear = 0.0f;
    static inline float s_fFar = 0.0f;
    static inline float s_fInverseRange = 1.0f;
    static inline uint32_t s_uMode = 0;
    static inline float s_fBlendFactor = 0.0f;
};
