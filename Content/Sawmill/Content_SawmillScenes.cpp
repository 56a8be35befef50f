/*
 * Stages the opening cutscene in four shots (yard, gun, shed, ridge) and makes the soundtrack that
 * belongs to it. Content_AddSawmillOpening places the actors and the camera in the mission and
 * returns events for the shot, the lightning and the end. Content_WriteSawmillSoundtrack mixes
 * rain, gun, thunder and narration into the file the scene names. The two share nothing but the
 * times and subtitles at the top, and these keep picture and sound together: after changing them
 * the soundtrack must be written anew.
 */
#include "Sawmill/Content_SawmillScenes.h"

#include "Cutscenes/Content_Interlude.h"
#include "Sawmill/Content_SawmillMission.h"
#include "Sawmill/Content_SawmillPlan.h"
#include "Sounds/Content_Noises.h"

namespace
{
constexpr const char* SAWMILL_SOUNDTRACK = "sounds\\cutscene\\m4a01.wav"; // its subtitles are always shown

// Seconds.
constexpr float AT_YARD = 0, AT_GUN = 3.5f, FIRES = 4, AT_SHED = 7.4f, AT_RIDGE = 12.5f, FLASH = 13.7f, END = 16.7f;
// The thunder starts at 15.1 s, which leaves it 1.6 s until the end.
constexpr float THUNDER_AFTER = 1.4f;

// An entry without text ends the line before it; otherwise a line stands until the next begins.
// The first shows from 0.6 to 3.5 s, the second from 4.6 to 7.4 s. The narration is made from the
// same table.
constexpr Content_Subtitle SAWMILL_SUBTITLES[] = { { AT_YARD + 0.6f, "sawmill_opening_1" }, { AT_GUN, nullptr },
                                                   { FIRES + 0.6f, "sawmill_opening_2" },   { AT_SHED, "sawmill_opening_3" },
                                                   { AT_RIDGE, "sawmill_opening_4" },       { END - 0.4f, nullptr } };
}

Content_SawmillOpening Content_AddSawmillOpening( Content_Mission& x )
{
    Mireo_Cutscene& xScene = x.Cutscene( "opening" );
    xScene.m_uFlags = MIREO_CUTSCENE_FLAG_AUTOSTART;
    xScene.SoundTrackName = SAWMILL_SOUNDTRACK;

    // A single key holds place and heading for the whole scene, so whoever is placed this way
    // stands still.
    const auto fnPlace = [&]( Mireo_Cutscene_HierarchyActor& xMan, const Content_Spot& xSpot, float fHeading ) {
        Content_AddTrack( xMan, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { { AT_YARD, x.Footing( xSpot ), fHeading } } );
    };
    // To either side of the gun, which would hide them from the camera.
    auto &xLoader = Content_AddMan( xScene, "loader", TOVAK_SKIN_GERMAN_SOLDIER1, TOVAK_ANIM_STAND_MACH_REST ),
         &xSpotter = Content_AddMan( xScene, "spotter", TOVAK_SKIN_GERMAN_SOLDIER3, TOVAK_ANIM_STAND_MACH_REST );
    fnPlace( xLoader, { CONTENT_GUN_PIT.x + 0.2f, CONTENT_GUN_PIT.y + 2.2f }, 215 );
    fnPlace( xSpotter, { CONTENT_GUN_PIT.x - 2.5f, CONTENT_GUN_PIT.y - 2.4f }, 265 );
    auto& xGuard = Content_AddMan( xScene, "guard", TOVAK_SKIN_GERMAN_SOLDIER3, TOVAK_ANIM_STAND_MACH_REST );
    // About 3.4 m beyond the shepherd as the camera sees them, so that he shows behind him.
    fnPlace( xGuard, { CONTENT_DRYING_SHED.x + 5.6f, CONTENT_DRYING_SHED.y + 0.6f }, 250 );
    // The shepherd is added after this loop and so gets neither helmet nor rifle.
    for ( auto* const pxMan : { &xLoader, &xSpotter, &xGuard } )
    {
        Content_AddHeldThing( *pxMan, "hel", "ghelm" );
        Content_AddHeldThing( *pxMan, "gun", "mauser" );
    }
    fnPlace( Content_AddMan( xScene, "shepherd", TOVAK_SKIN_RESISTANCE1, TOVAK_ANIM_STAND_MACH_REST ),
             { CONTENT_DRYING_SHED.x + 2.2f, CONTENT_DRYING_SHED.y }, 240 );
    // Finds him by name, so he must be in the scene already and the name must match the one above.
    Content_MoveArms( xScene, "shepherd", TOVAK_ANIM_2ND_STAND_EMPTY_REST, END );

    // The level's own vehicles don't show in a cutscene.
    constexpr float GUN_HEADING = 250;
    Content_AddTrack( Content_AddCharacter( xScene, "gun", "aagun", Content_NameAnimation( xScene, "aagun_rest" ) ),
                      MIREO_CUTSCENE_TRACK_ROTATION_KEYS,
                      { { AT_YARD, x.Point( { CONTENT_GUN_PIT.x, CONTENT_GUN_PIT.y } ), GUN_HEADING } } );

    // Headings have 270 for west, whereas the plan's turns have 90 for it.
    Content_AddVehicle( x, xScene, "car", TOVAK_VEHICLE_GERMAN_ARMOUREDCAR, { CONTENT_CAR.x, CONTENT_CAR.y }, 270 );

    // The last shot is built round the mission's first start, so there must be at least one.
    // Moving that start takes man and camera along.
    const Content_Start& xStart = Content_GetSawmillStarts().front();
    const Content_Spot xRidge = { xStart.m_xPlace.x, xStart.m_xPlace.y };
    fnPlace( Content_AddMarksman( xScene, TOVAK_ANIM_STAND_MACH_REST, TOVAK_ANIM_2ND_STAND_EMPTY_REST, END ), xRidge,
             xStart.m_fHeading );

    const auto [fGunEast, fGunNorth] = CONTENT_GUN_PIT;
    const auto [fShedEast, fShedNorth] = CONTENT_DRYING_SHED;
    // Up is negative in the engine's coordinates, hence the -1.
    const Mireo_Vector_3 xMan = x.Footing( xRidge ), xAhead = x.Direction( xStart.m_fHeading ),
                         xAside = x.Direction( xStart.m_fHeading - 90 ), xUp = { 0, -1, 0 };
    // Each shot has the camera's own path first and then the path of the point it looks at. A shot
    // ends at the very time the next begins, which makes a hard cut. In the last one the camera
    // closes in from 3 m to 2 m behind the man and rises while its aim sinks, so that it comes to
    // look over him and down.
    Content_AddShots( xScene, { { { { AT_YARD, x.Point( { 62, 26, 13 } ) }, { AT_GUN, x.Point( { 36, 10, 8 } ) } },
                                  { { AT_YARD, x.Point( { 20, 0, 1 } ) }, { AT_GUN, x.Point( { 4, -6, 1 } ) } } },
                                { { { AT_GUN, x.Point( { fGunEast + 5, fGunNorth - 2.5f, 9.2f } ) },
                                    { AT_SHED, x.Point( { fGunEast + 4, fGunNorth - 3.4f, 9.8f } ) } },
                                  { { AT_GUN, x.Point( { fGunEast - 3, fGunNorth, 9.6f } ) },
                                    { AT_SHED, x.Point( { fGunEast - 3, fGunNorth - 0.6f, 9.5f } ) } } },
                                { { { AT_SHED, x.Point( { fShedEast - 1.6f, fShedNorth - 1.9f, 1.5f } ) },
                                    { AT_RIDGE, x.Point( { fShedEast - 0.9f, fShedNorth - 1.7f, 1.6f } ) } },
                                  { { AT_SHED, x.Point( { fShedEast + 3, fShedNorth + 0.2f, 1.5f } ) },
                                    { AT_RIDGE, x.Point( { fShedEast + 3, fShedNorth + 0.2f, 1.55f } ) } } },
                                { { { AT_RIDGE, xMan - xAhead * 3 + xAside * 1.2f + xUp * 1.2f },
                                    { END, xMan - xAhead * 2 + xAside * 0.7f + xUp * 1.7f } },
                                  { { AT_RIDGE, xMan + xAhead * 8 + xUp * 1.9f }, { END, xMan + xAhead * 8 + xUp * 1.3f } } } } );
    // Braces are evaluated from left to right, so both cues are in the scene before it is
    // finished. The order must match the members of Content_SawmillOpening.
    return { Content_AddCue( x, xScene, FIRES ), Content_AddCue( x, xScene, FLASH ),
             Content_FinishInterlude( x, xScene, "opening_over", END, SAWMILL_SUBTITLES ) };
}

void Content_WriteSawmillSoundtrack( Content_Output& xOutput )
{
    // Another seed for either ear makes the rain wide; the same one would put it in the middle of
    // the head.
    const auto fnMakeRain = []( uint32_t uSeed ) { return Content_MakeRain( uSeed, END ).Fade( 1, 1 ).Normalise( 0.12f ); };
    Content_Wave xLeft = fnMakeRain( 21 ), xRight = fnMakeRain( 22 );
    const auto fnAdd = [&]( const Content_Wave& xSound, float fStart, float fLevel ) {
        xLeft.Add( xSound, fStart, fLevel );
        // A hundredth of a second later on the right, so these sounds seem to come from the left.
        xRight.Add( xSound, fStart + 0.01f, fLevel );
    };
    fnAdd( Content_MakeExplosion( 23, 900 ).Normalise( 1 ), FIRES, 0.5f );
    // It comes at 7.1 s, just before the cut to the shed at 7.4 s.
    fnAdd( Content_MakeExplosion( 24, 180 ).Normalise( 1 ), FIRES + 3.1f, 0.25f ); // where it strikes
    constexpr float THUNDERS = FLASH + THUNDER_AFTER;
    // Cut to the 1.6 s that are left, and only then faded over the last second: the other way
    // round the cut would take the fade away and the thunder would break off.
    fnAdd( Content_MakeThunder( 25 ).Normalise( 1 ).Cut( END - THUNDERS ).Fade( 0, 1 ), THUNDERS, 0.45f );
    Content_AddNarration( xOutput, xLeft, xRight, SAWMILL_SUBTITLES );
    Content_WriteSoundtrack( xOutput, SAWMILL_SOUNDTRACK, xLeft, xRight );
}
