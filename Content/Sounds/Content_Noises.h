#pragma once

// Recipes for the sounds of the game. The same seed gives the same sound, another one a variation of it.

#include "Toolkit/Content_Wave.h"

// ---- The parts that the others are made of ----

// These last as long as they can be heard.
Content_Wave Content_MakeThump( float fFromPitch, float fToPitch, float fHalfLife );
Content_Wave Content_MakeHiss( uint32_t uSeed, float fPitch, float fSharpness, float fHalfLife, float fAttack = 0.001f );
Content_Wave Content_MakeRing( float fPitch, float fHalfLife ); // struck metal

struct Content_Grit
{
    float m_fPerSecond, m_fPitch, m_fSharpness, m_fHalfLife, m_fSeconds;
};
Content_Wave Content_MakeGrains( uint32_t uSeed, const Content_Grit& xGrit ); // under a sole, or of what is splintered

// White noise to a high power keeps only its rare peaks: 61 is a rain of single drops, 15 a dense one.
Content_Wave Content_MakeDrops( uint32_t uSeed, float fSeconds, int iPower );

// A band of a loop, as loud as any other. It goes round: the ends still meet.
Content_Wave Content_FilterLoop( const Content_Wave& xLoop, float fPitch, float fSharpness );

// ---- Things in hand ----

Content_Wave Content_MakeKnock( uint32_t uSeed, float fPitch ); // on wood; menus answer with it
Content_Wave Content_MakeChime( float fFirstPitch, float fSecondPitch );
Content_Wave Content_MakeShatter( uint32_t uSeed );
Content_Wave Content_MakeRustle( uint32_t uSeed, float fSeconds );
Content_Wave Content_MakeClothInMotion( uint32_t uSeed ); // a loop
Content_Wave Content_MakeMechanism( uint32_t uSeed, int iClicks, float fPitch );
Content_Wave Content_MakeBoltAction( uint32_t uSeed ); // of a rifle: up, back, forward, down
Content_Wave Content_MakeFallingGun( uint32_t uSeed );
Content_Wave Content_MakeShellCase( uint32_t uSeed );
Content_Wave Content_MakeDoor( uint32_t uSeed );
Content_Wave Content_MakeTicking(); // a loop

// ---- Steps ----

enum Content_Footing // in the order of their sounds' ids
{
    CONTENT_FOOTING_STONE,
    CONTENT_FOOTING_EARTH,
    CONTENT_FOOTING_SNOW,
    CONTENT_FOOTING_METAL,
    CONTENT_FOOTING_WOOD,
    CONTENT_FOOTING_GRAVEL,
    CONTENT_FOOTING_COUNT
};
Content_Wave Content_MakeStep( uint32_t uSeed, Content_Footing eFooting );
Content_Wave Content_MakeCrawl( uint32_t uSeed, Content_Footing eFooting );
Content_Wave Content_MakeFall( uint32_t uSeed ); // of a body
Content_Wave Content_MakeSplash( uint32_t uSeed );

// ---- Outdoors ----

Content_Wave Content_MakeRain( uint32_t uSeed, float fSeconds );                                         // a loop
Content_Wave Content_MakeRainOnRoof( uint32_t uSeed, float fSeconds );                                   // a loop
Content_Wave Content_MakeWater( uint32_t uSeed, float fSeconds, float fBubblesPerSecond, float fPitch ); // a loop
Content_Wave Content_MakeStream( uint32_t uSeed );                                                       // a loop
Content_Wave Content_MakeBell( uint32_t uSeed );                                                         // four strokes
Content_Wave Content_MakeFire( uint32_t uSeed );                                                         // a loop
Content_Wave Content_MakeGusts( uint32_t uSeed, uint32_t uGusts, float fSeconds, float fPitch );         // a loop
Content_Wave Content_MakeCrow( uint32_t uSeed );
Content_Wave Content_MakeBark( uint32_t uSeed );
Content_Wave Content_MakeSqueak( uint32_t uSeed ); // of rusty iron
Content_Wave Content_MakeThunder( uint32_t uSeed );

// ---- Machines that run: loops ----

enum Content_Engine
{
    CONTENT_ENGINE_LORRY_IDLES,
    CONTENT_ENGINE_LORRY_DRIVES,
    CONTENT_ENGINE_CAR_DRIVES,
    CONTENT_ENGINE_HALF_TRACK_DRIVES,
    CONTENT_ENGINE_ARMOURED_CAR_IDLES,
    CONTENT_ENGINE_ARMOURED_CAR_DRIVES,
    CONTENT_ENGINE_MOTORCYCLE_IDLES,
    CONTENT_ENGINE_MOTORCYCLE_DRIVES,
    CONTENT_ENGINE_TANK_IDLES,
    CONTENT_ENGINE_TANK_DRIVES,
    CONTENT_ENGINE_AEROPLANE,
    CONTENT_ENGINE_COUNT
};
Content_Wave Content_MakeEngine( uint32_t uSeed, Content_Engine eEngine );
Content_Wave Content_MakeArmouredCar( uint32_t uSeed ); // that drives
Content_Wave Content_MakeTracks( uint32_t uSeed );
Content_Wave Content_MakeTurret( uint32_t uSeed );
Content_Wave Content_MakeTrain( uint32_t uSeed );
Content_Wave Content_MakeSteam( uint32_t uSeed ); // of a train that stands
Content_Wave Content_MakeSaw( uint32_t uSeed );

// ---- Shots, blasts, and what they strike ----

Content_Wave Content_MakeShot( uint32_t uSeed, float fWeight ); // 1 is a rifle
Content_Wave Content_MakeShotOfBurst( uint32_t uSeed, float fWeight );
Content_Wave Content_MakeBlast( uint32_t uSeed );                        // close by
Content_Wave Content_MakeExplosion( uint32_t uSeed, float fBrightness ); // hertz: less is further away
Content_Wave Content_MakeHitOnMetal( uint32_t uSeed );
Content_Wave Content_MakeHitOnStone( uint32_t uSeed );
Content_Wave Content_MakeHitOnEarth( uint32_t uSeed );
Content_Wave Content_MakeImpact( uint32_t uSeed, float fPitch, float fSharpness ); // of a bullet, on anything else
Content_Wave Content_MakeRicochet( uint32_t uSeed );
Content_Wave Content_MakeKnifeOnStone( uint32_t uSeed );
Content_Wave Content_MakeWhiz( uint32_t uSeed );          // a bullet that passes
Content_Wave Content_MakeIncomingShell( uint32_t uSeed ); // up to where it strikes
Content_Wave Content_MakeBurstTyre( uint32_t uSeed );
Content_Wave Content_MakeDebris( uint32_t uSeed, float fSeconds );
