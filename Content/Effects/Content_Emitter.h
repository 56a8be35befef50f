#pragma once

// Describes generator and explosion templates in a few words. Metres, seconds and degrees.
//
//     Content_Emitter( CONTENT_PARTICLE_SMOKE ).Burst( 3 ).Speed( 2, 40 ).Life( 1 ).Size( 0.1f, 0.4f ).Colour( 0xB0A890, 0.6f )

#include "Effects/Content_EffectTextures.h"
#include "SpecialFX/Mireo_Explosion_Template.h"

#include <initializer_list>

class Content_Emitter
{
public:
    using Template = Mireo_Extended_Particle_Generator_Template;

    // Smoke takes any of its pictures; a flame runs through its own. Both, and dust, lie at any angle.
    explicit Content_Emitter( Content_Particle ePicture );

    // How many leave when; one of these three.
    Content_Emitter& Burst( int iCount );
    Content_Emitter& Stream( float fPerSecond, float fSeconds ); // ever thinner towards its end
    Content_Emitter& Endless( float fPerSecond );

    Content_Emitter& Speed( float fSpeed, float fCone, float fSpread = 0.5f ); // within the cone about its direction
    Content_Emitter& Ring( float fConeMin );                                   // but no nearer to that than this
    Content_Emitter& Backwards();                                              // the cone opens the other way
    Content_Emitter& Scatter( float fRadius );

    Content_Emitter& Life( float fSeconds, float fSpread = 0.25f );
    Content_Emitter& Size( float fStart, float fEnd, float fSpread = 0.25f ); // half the edge

    // It comes in and goes out over those shares of its life.
    Content_Emitter& Colour( uint32_t uRgb, float fAlpha, float fFadeIn = 0.0f, float fFadeOut = 0.8f );
    Content_Emitter& From( uint32_t uRgb, float fAlpha ); // after Colour: what it comes in from, in place of nothing
    Content_Emitter& To( uint32_t uRgb );                 // and what it turns to as it goes
    Content_Emitter& Glowing();
    Content_Emitter& Lit();                    // dark by night
    Content_Emitter& Streak( float fStretch ); // it grows by so many lengths for each metre a second

    Content_Emitter& Falls( float fGravity = 9.81f );
    Content_Emitter& Brakes( float fRate );
    Content_Emitter& Drifts( float fRate, float fRisingSpeed ); // with the wind
    Content_Emitter& Rolls( float fRadiansPerSecond );
    Content_Emitter& EndsAtHit( float fChance ); // on the level
    Content_Emitter& Flat();                     // on the ground
    Content_Emitter& WholePicture();             // for a texture that is set later

    // As a phase of an explosion.
    Content_Emitter& At( float fOffset );
    Content_Emitter& After( float fSeconds );

    Mireo_Explosion_Phase ToPhase() const;
    Template ToTemplate( uint32_t uID ) const;

private:
    Content_Emitter& Set( uint32_t uFlags );
    void SetPictures( int iFirst, int iCount );

    Content_Particle m_ePicture;
    Template m_x;
    float m_fFadeInShare = 0.0f, m_fFadeOutShare = 0.0f;
    float m_fOffset = 0.0f, m_fStartTime = 0.0f;
};

class Content_Blast
{
public:
    Content_Blast( std::initializer_list<Content_Emitter> axPhases );

    Content_Blast& And( const Content_Emitter& xPhase );
    Content_Blast& Upwards(); // whatever direction it is given
    Content_Blast& Flash( float fRange, float fIntensity, float fSeconds );

    Mireo_Explosion_Template ToTemplate( uint32_t uID ) const;

private:
    Mireo_Explosion_Template m_x;
};
