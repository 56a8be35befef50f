#pragma once

// Recipes for the sounds of the game. The same seed gives the same sound, another one a variation of it.

#include "Toolkit/Content_Wave.h"

// The parts that the others are made of. They last as long as they can be heard.
Content_Wave Content_MakeThump( float fFromPitch, float fToPitch, float fHalfLife );
Content_Wave Content_MakeHiss( uint32_t uSeed, float fPitch, float fSharpness, float fHalfLife, float fAttack = 0.001f );
Content_Wave Content_MakeRing( float fPitch, float fHalfLife ); // struck metal
Content_Wave Content_MakeBell( uint32_t uSeed );                // four strokes

Content_Wave Content_MakeKnock( uint32_t uSeed, float fPitch ); // on wood; menus answer with it
Content_Wave Content_MakeChime( float fFirstPitch, float fSecondPitch );
Content_Wave Content_MakeShot( uint32_t uSeed, float fWeight );          // 1 is a rifle
Content_Wave Content_MakeExplosion( uint32_t uSeed, float fBrightness ); // hertz: less is further away
Content_Wave Content_MakeRicochet( uint32_t uSeed );
Content_Wave Content_MakeImpact( uint32_t uSeed, float fPitch, float fSharpness ); // of a bullet
Content_Wave Content_MakeShatter( uint32_t uSeed );
Content_Wave Content_MakeSplash( uint32_t uSeed );
Content_Wave Content_MakeStep( uint32_t uSeed, float fPitch, float fSharpness );
Content_Wave Content_MakeRustle( uint32_t uSeed, float fSeconds );
Content_Wave Content_MakeMechanism( uint32_t uSeed, int iClicks, float fPitch );
Content_Wave Content_MakeVoice( uint32_t uSeed, float fSeconds, float fPitch );  // a throat without words
Content_Wave Content_MakeRush( uint32_t uSeed, float fPitch, float fSharpness ); // a loop: rain, wind, a rocket
Content_Wave Content_MakeTicking();                                              // a loop
Content_Wave Content_MakeWhiz( uint32_t uSeed );                                 // a bullet that passes
Content_Wave Content_MakeDebris( uint32_t uSeed, float fSeconds );
Content_Wave Content_MakeEngine( uint32_t uSeed, int iStrokesPerSecond, float fBrightness ); // a loop
Content_Wave Content_MakeStream( uint32_t uSeed );                                           // a loop
Content_Wave Content_MakeClothInMotion( uint32_t uSeed );                                    // a loop
Content_Wave Content_MakeCrow( uint32_t uSeed );
Content_Wave Content_MakeBark( uint32_t uSeed );
Content_Wave Content_MakeCreak( uint32_t uSeed ); // of rusty iron
Content_Wave Content_MakeThunder( uint32_t uSeed );
Content_Wave Content_MakeSaw( uint32_t uSeed ); // a loop: it is fed now and then
