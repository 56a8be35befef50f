#include "Village/Content_VillageClosing.h"

#include "Cutscenes/Content_Interlude.h"
#include "Sounds/Content_Noises.h"
#include "Village/Content_VillageBell.h"

namespace
{
constexpr const char* VILLAGE_CLOSING_SOUNDTRACK = "sounds\\cutscene\\m6a01.wav"; // its subtitles are always shown

// Seconds.
constexpr float AT_TOWER = 0, ON_ROAD = 5.1f, END = 10.6f;

constexpr Content_Subtitle VILLAGE_CLOSING_SUBTITLES[] = { { AT_TOWER + 0.8f, "village_closing_1" },
                                                           { ON_ROAD, "village_closing_2" },
                                                           { END - 0.4f, nullptr } };
}

Content_Mission::Event Content_AddVillageClosing( Content_Mission& x, Content_Mission::Event xStart )
{
    constexpr float PACE = 1.45f;
    constexpr Content_Spot FROM = { 34, -0.4f }, TO = { 34 + PACE * ( END - ON_ROAD ), -1 };
    Mireo_Cutscene& xScene = x.Cutscene( "closing" );
    xScene.SoundTrackName = VILLAGE_CLOSING_SOUNDTRACK;
    auto& xMan = Content_AddMarksman( xScene, TOVAK_ANIM_STAND_MACH_WALK_F, TOVAK_ANIM_2ND_STAND_EMPTY_MOVE, END );
    Mireo_Cutscene_Track& xWalk =
        Content_AddTrack( xMan, MIREO_CUTSCENE_TRACK_BLEND, { { ON_ROAD, x.Point( FROM ) }, { END, x.Point( TO ) } } );
    xWalk.m_auPointFlags = { MIREO_CUTSCENE_POINT_LINEAR, 0 };
    xWalk.UpdateLengths();
    Content_AddSwingingBell( x, xScene );
    Content_AddShots( xScene, { { { { AT_TOWER, x.Point( { -1, -7, 4 } ) }, { ON_ROAD, x.Point( { 0, -6, 5.5f } ) } },
                                  { { AT_TOWER, x.Point( { 2, 17, 13 } ) }, { ON_ROAD, x.Point( { 2, 17, 11 } ) } } },
                                { { { ON_ROAD, x.Point( { 29, -1.6f, 1.5f } ) }, { END, x.Point( { 30, -1.8f, 2.6f } ) } },
                                  { { ON_ROAD, x.Point( { 44, -0.6f, 1.9f } ) }, { END, x.Point( { 48, -0.6f, 2.4f } ) } } } } );
    const Content_Mission::Event xOver = Content_FinishInterlude( x, xScene, "closing_over", END, VILLAGE_CLOSING_SUBTITLES );
    x.When( xStart, { x.Stop( "bell_swings" ), x.Play( "closing" ) } );
    return xOver;
}

void Content_WriteVillageClosingSoundtrack( Content_Output& xOutput )
{
    constexpr float STEP = 0.52f;
    Content_Wave xLeft = Content_MakeWind( END, 31 ), xRight = Content_MakeWind( END, 32 );
    const auto fnAdd = [&]( const Content_Wave& xSound, float fStart, float fLevel ) {
        xLeft.Add( xSound, fStart, fLevel );
        xRight.Add( xSound, fStart + 0.01f, fLevel );
    };
    fnAdd( Content_MakeBell( 33 ).Normalise( 1 ), AT_TOWER, 0.3f );
    for ( uint32_t uStep = 0; STEP * float( uStep ) < END - ON_ROAD - 0.8f; ++uStep )
        fnAdd( Content_MakeStep( uStep, CONTENT_FOOTING_EARTH ).Normalise( 1 ), ON_ROAD + STEP * float( uStep ), 0.16f );
    Content_AddNarration( xOutput, xLeft, xRight, VILLAGE_CLOSING_SUBTITLES );
    Content_WriteSoundtrack( xOutput, VILLAGE_CLOSING_SOUNDTRACK, xLeft, xRight );
}
