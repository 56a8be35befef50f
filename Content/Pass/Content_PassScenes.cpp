#include "Pass/Content_PassScenes.h"

#include "Cutscenes/Content_Interlude.h"
#include "Pass/Content_PassLand.h"
#include "Pass/Content_PassPlan.h"
#include "Sounds/Content_Noises.h"

namespace
{
// The subtitles of these two are always shown.
constexpr const char* OPENING_SOUNDTRACK = "sounds\\cutscene\\m2e03.wav";
constexpr const char* CLOSING_SOUNDTRACK = "sounds\\cutscene\\m8a02.wav";

// Seconds.
constexpr float OPENING_YARD = 3.5f, OPENING_POST = 7.4f, OPENING_LEDGE = 9.6f, OPENING_LENGTH = 15.7f;
constexpr float CLOSING_MARCH = 4.6f, CLOSING_LENGTH = 10.6f;

constexpr Content_Subtitle OPENING_SUBTITLES[] = { { 0.8f, "pass_opening_1" },
                                                   { OPENING_YARD, "pass_opening_2" },
                                                   { OPENING_POST, "pass_opening_3" },
                                                   { OPENING_LEDGE, "pass_opening_4" },
                                                   { OPENING_LENGTH - 0.4f, nullptr } };
constexpr Content_Subtitle CLOSING_SUBTITLES[] = { { 0.8f, "pass_closing_1" },
                                                   { CLOSING_MARCH, "pass_closing_2" },
                                                   { CLOSING_LENGTH - 0.4f, nullptr } };
}

// Over the bends down to the bridge; the column in its yard; a signaller beneath his pennant; and the man on the ledge.
Content_Mission::Event Content_AddPassOpening( Content_Mission& x )
{
    constexpr float FLIGHT = 0, YARD = OPENING_YARD, POST = OPENING_POST, LEDGE = OPENING_LEDGE, END = OPENING_LENGTH;
    Mireo_Cutscene& xScene = x.Cutscene( "opening" );
    xScene.m_uFlags = MIREO_CUTSCENE_FLAG_AUTOSTART;
    xScene.SoundTrackName = OPENING_SOUNDTRACK;

    // As they wait when the mission begins.
    Content_AddVehicle( x, xScene, "truck1", TOVAK_VEHICLE_OPEL, { 142.8f, 20.4f }, 180 );
    Content_AddVehicle( x, xScene, "truck2", TOVAK_VEHICLE_OPEL, { 146.4f, 20.4f }, 180 );
    Content_AddVehicle( x, xScene, "tank", TOVAK_VEHICLE_TIGER, { 150.6f, 20.2f }, 180 );

    auto& xSignaller = Content_AddMan( xScene, "signaller", TOVAK_SKIN_GERMAN_SOLDIER1, TOVAK_ANIM_STAND_MACH_REST );
    Content_AddHeldThing( xSignaller, "gun", "mauser" );
    Content_AddHeldThing( xSignaller, "hel", "ghelm" );
    const Mireo_Vector_3 xPost = x.Footing( { 4, 32 } );
    Content_AddTrack( xSignaller, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { { FLIGHT, xPost, 230 } } );

    const Content_Start& xStart = Content_GetPassStarts().front();
    const Mireo_Vector_3 xHere = x.Footing( { xStart.m_xPlace.x, xStart.m_xPlace.y } );
    auto& xMarksman = Content_AddMarksman( xScene, TOVAK_ANIM_STAND_MACH_REST, TOVAK_ANIM_2ND_STAND_EMPTY_REST, END );
    Content_AddTrack( xMarksman, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { { FLIGHT, xHere, xStart.m_fHeading } } );

    Content_AddShots( xScene, { { { { FLIGHT, x.Point( { 128, 34, 44 } ) },
                                    { 1.9f, x.Point( { 84, 10, 36 } ), 0, -3 },
                                    { YARD, x.Point( { 50, -8, 27 } ) } },
                                  { { FLIGHT, x.Point( { 96, 4, 26 } ) },
                                    { 1.9f, x.Point( { 40, -26, 18 } ) },
                                    { YARD, x.Point( { 12, -34, 15 } ) } } },
                                { { { YARD, x.Point( { 159, 7, 34.5f } ) }, { POST, x.Point( { 157, 6, 33.5f } ) } },
                                  { { YARD, x.Point( { 147, 22, 31.5f } ) }, { POST, x.Point( { 147, 22, 32 } ) } } },
                                { { { POST, xPost + Mireo_Vector_3{ -3.5f, -1, -8.3f } },
                                    { LEDGE, xPost + Mireo_Vector_3{ -3.2f, -1.1f, -7.7f } } },
                                  { { POST, xPost + Mireo_Vector_3{ 0.3f, -2.7f, 0.8f } } } },
                                { { { LEDGE, x.Point( { -148.5f, 50, 35.2f } ) }, { END, x.Point( { -146.2f, 48.4f, 35.9f } ) } },
                                  { { LEDGE, x.Point( { -120, 46, 35.5f } ) }, { END, x.Point( { -120, 45, 34.6f } ) } } } } );
    return Content_FinishInterlude( x, xScene, "opening_over", END, OPENING_SUBTITLES );
}

// The pass lies open, and our men march over the bridge. Of the dead films show who went limp, and all their guns and blood: so
// one sees the tower's top, and from over the gorge the parapet hides what lies on the bridge.
Content_Mission::Event Content_AddPassClosing( Content_Mission& x, Content_Mission::Event xStart )
{
    constexpr float PASS = 0, MARCH = CLOSING_MARCH, END = CLOSING_LENGTH, PACE = 1.45f, SPACING = 2.3f;
    constexpr int MEN = 6;
    Mireo_Cutscene& xScene = x.Cutscene( "closing" );
    xScene.SoundTrackName = CLOSING_SOUNDTRACK;
    for ( int i = 0; i < MEN; ++i )
    {
        const std::string xName = "man" + std::to_string( i + 1 );
        auto& xMan = Content_AddMan( xScene, xName.c_str(), TOVAK_SKIN_RUSSIAN_SOLDIER9, TOVAK_ANIM_STAND_MACH_WALK_F );
        Content_AddHeldThing( xMan, "gun", "nagan" );
        Content_AddHeldThing( xMan, "hel", "rhelm1" );
        const float fFrom = 18 - SPACING * float( i / 2 ), fNorth = i % 2 ? -33.1f : -35;
        Mireo_Cutscene_Track& xWalk =
            Content_AddTrack( xMan, MIREO_CUTSCENE_TRACK_BLEND,
                              { { MARCH, x.Point( { fFrom, fNorth, CONTENT_PASS_BRIDGE.y } ) },
                                { END, x.Point( { fFrom + PACE * ( END - MARCH ), fNorth, CONTENT_PASS_BRIDGE.y } ) } } );
        xWalk.m_auPointFlags = { MIREO_CUTSCENE_POINT_LINEAR, 0 };
        xWalk.UpdateLengths();
    }
    Content_AddShots( xScene, { { { { PASS, x.Point( { 124, 25, 33 } ) }, { MARCH, x.Point( { 127, 26, 38 } ) } },
                                  { { PASS, x.Point( { 143, 30, 39 } ) }, { MARCH, x.Point( { 143, 30, 46 } ) } } },
                                { { { MARCH, x.Point( { 29, -40.4f, 16.3f } ) }, { END, x.Point( { 31.5f, -40.4f, 16.3f } ) } },
                                  { { MARCH, x.Point( { 18, -34, 17.6f } ) }, { END, x.Point( { 25.5f, -34, 17.2f } ) } } } } );
    const Content_Mission::Event xOver = Content_FinishInterlude( x, xScene, "closing_over", END, CLOSING_SUBTITLES );
    x.When( xStart, { x.Play( "closing" ) } );
    return xOver;
}

void Content_WritePassSoundtracks( Content_Output& xOutput )
{
    Content_Wave xLeft = Content_MakeWind( OPENING_LENGTH, 11 ), xRight = Content_MakeWind( OPENING_LENGTH, 12 );
    Content_AddNarration( xOutput, xLeft, xRight, OPENING_SUBTITLES );
    Content_WriteSoundtrack( xOutput, OPENING_SOUNDTRACK, xLeft, xRight );

    constexpr float STEP = 0.52f;
    xLeft = Content_MakeWind( CLOSING_LENGTH, 13 );
    xRight = Content_MakeWind( CLOSING_LENGTH, 14 );
    for ( uint32_t uStep = 0; STEP * float( uStep ) < CLOSING_LENGTH - CLOSING_MARCH - 0.8f; ++uStep )
    {
        const Content_Wave xFoot = Content_MakeStep( uStep, CONTENT_FOOTING_SNOW ).Normalise( 1 );
        for ( const float fLate : { 0.0f, 0.03f, 0.07f } ) // no two men quite keep step
        {
            xLeft.Add( xFoot, CLOSING_MARCH + STEP * float( uStep ) + fLate, 0.14f );
            xRight.Add( xFoot, CLOSING_MARCH + STEP * float( uStep ) + 0.05f - fLate / 2, 0.14f );
        }
    }
    Content_AddNarration( xOutput, xLeft, xRight, CLOSING_SUBTITLES );
    Content_WriteSoundtrack( xOutput, CLOSING_SOUNDTRACK, xLeft, xRight );
}
