// It has the whole picture to fill in a fraction of a frame, so there is little of it, and nothing that is cut out is large.

#include "Cutscenes/Content_FrontEndScene.h"

#include "Animation/Tovak_Animation_Table.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Cutscene.h"
#include "ChunkSystem/Mireo_Chunk_Skins.h"
#include "Content_Output.h"
#include "Core/Mireo_HashID.h"
#include "Cutscenes/Content_Cutscene.h"
#include "Levels/Content_Ground.h"
#include "Levels/Content_Level.h"
#include "Levels/Content_Objects.h"
#include "Levels/Content_Plants.h"
#include "Levels/Content_Props.h"
#include "Levels/Content_Rock.h"
#include "Levels/Content_Sky.h"
#include "Levels/Content_Weather.h"
#include "Levels/Content_Woods.h"
#include "People/Content_Actions.h"
#include "Toolkit/Content_Noise.h"
#include "Toolkit/Content_Shape.h"
#include "Village/Content_Village.h"

namespace
{
// The road and the brook cross at { 0, 0 }, where the bridge belongs; whoever moves one course has
// to keep that crossing.
constexpr Mireo_Vector_2 s_axRoad[] = { { 0, -60 }, { 0, 60 } };
constexpr Content_Course s_axRoads[] = { { s_axRoad, 1.9f } };
constexpr Mireo_Vector_2 s_axBrook[] = { { -70, 12 }, { -34, 4 }, { -14, 1 }, { 0, 0 }, { 14, 1 }, { 34, -6 }, { 70, -4 } };
constexpr Content_Course s_axWaters[] = { { s_axBrook, 2.6f } };

// The sun's fields hold the moon. Its direction has length 1 and y points down: x is sin 52 * cos
// 20 = 0.7405, y is -sin 20 = -0.3420 and z is cos 52 * cos 20 = 0.5785, so a new place in the sky
// changes all three together. The region and the sky writer both take this one constant, which
// keeps the light on the ground in step with the sky.
constexpr Content_Air NIGHT = {
    .m_szSkyFolder = "bridge",
    .m_xTowardsSun = { 0.7405f, -0.3420f, 0.5785f }, // the moon: 52 degrees east of north, 20 degrees up
    .m_xSunlight = { 0.26f, 0.37f, 0.56f },
    .m_xSkylight = { 0.04f, 0.065f, 0.12f },
    .m_xGroundGlow = { 0.01f, 0.012f, 0.02f },
    .m_xLeastLight = { 0.014f, 0.02f, 0.036f },
    .m_xSunColour = Content_Rgb( 0x8CA8D8 ),
    .m_fSunIntensity = 0.9f,
    .m_xAmbient = { 0.15f, 0.18f, 0.25f },
    .m_xMist = Content_Rgb( 0x1C2838 ),
    .m_xZenith = Content_Rgb( 0x060A14 ),
    .m_xMidSky = Content_Rgb( 0x0E1828 ),
    .m_xWarmHorizon = Content_Rgb( 0x4A5C74 ),
    .m_xCoolHorizon = Content_Rgb( 0x1E2C40 ),
    .m_xSunDisc = Content_Rgb( 0xE4ECF4 ),
    .m_xHillShade = Content_Rgb( 0x0C141E ),
    .m_xCloudTint = { 0.14f, 0.2f, 0.3f, 1 },
    .m_fGlare = 0.4f,
    .m_fPlains = 0.24f,
};

// Two layers of noise with different seeds: low bumps of scale 0.5 all over, and broad hills of
// scale 26 that are kept away from the bridge. The hills' share is 0 up to a distance of 24 and
// full from 190 on; halfway, at 107, it is 0.5, so their scale there is 13.
float GetBankHeight( Mireo_Vector_2 xPlace )
{
    return 0.5f * Content_Noise{ 601 }.Fractal( 40 + xPlace.x / 9, 40 + xPlace.y / 9, 2 ) +
           26 * Content_SmoothStep( 24, 190, xPlace.Magnitude() ) *
               Content_Noise{ 602 }.Fractal( 40 + xPlace.x / 80, 40 + xPlace.y / 80, 2 );
}

// Build asks this region for the distance to road and water, so a change to either course also
// changes where reeds and groves stand.
constexpr Content_Region BRIDGE_REGION = {
    .m_szFolder = "bridge",
    .m_xOrigin = {},
    .m_xGround = Content_Rectangle{}.Grown( 20 ),
    .m_fSquareSize = 40,
    .m_iMapSize = 512,
    .m_fShadowDetail = 0.07f,
    .m_pfnGetHeight = GetBankHeight,
    .m_axRoads = s_axRoads,
    .m_axWaters = s_axWaters,
    .m_xColours = CONTENT_AUTUMN,
    .m_xAir = NIGHT,
    .m_axChanges = CONTENT_BY_NIGHT,
};

// Shared by the man and the camera's target, so that the picture stays composed around him if he
// is moved.
constexpr Mireo_Vector_2 WATCHMAN = { 1.1f, 0.6f };
constexpr float DECK = 0.93f; // the crown of the bridge

void Build( const Content_Land& xLand )
{
    Content_AddBridge( xLand.GetMiddle() );
    Content_AddStreetLamp( xLand.GetSite( { 2.9f, -6.4f } ) );
    Content_AddCrates( xLand.GetSite( { 4.2f, -7.9f }, 20 ) );
    Content_AddHighSandbags( xLand.GetSite( { -3.2f, 7.6f }, 5 ) );
    Content_AddBoulder( xLand.GetSite( { 9, 5.5f }, 40 ) );
    // Outside the camera's round, which would meet them.
    for ( const Mireo_Vector_2 xPlace : { Mireo_Vector_2{ 13.5f, 9 }, { -14, 8 }, { -15, -6.5f }, { 13, -6 } } )
        Content_AddTree( xLand.GetSite( xPlace ), CONTENT_SPECIES_BUSH, 1.5f );

    // Reeds and groves draw from this one sequence. A reed's size is drawn only where its place is
    // accepted, so a change to the loop below, or to the brook, shifts the groves as well.
    Content_Random xRandom( 603 );
    for ( int i = 0; i < 220; ++i )
    {
        // The braces fix the order of the two draws, x before y; in the parentheses of a call the
        // compiler could choose it, and the scene would differ.
        const Mireo_Vector_2 xPlace{ xRandom.Between( -16, 16 ), xRandom.Between( -6, 6 ) };
        // Accepts distances from -0.1 to 0.7, a narrow strip along the water's edge, and keeps
        // clear of the road. The 220 are tries, so far fewer reeds grow.
        if ( std::abs( BRIDGE_REGION.GetDistanceToWater( xPlace ) - 0.3f ) < 0.4f &&
             BRIDGE_REGION.GetDistanceToRoad( xPlace ) > 1 )
            Content_AddReeds( xLand, xPlace, 1.2f, xRandom.Between( 0.5f, 1.1f ) );
    }

    // Small groves, near and far by turns, so that no row of trees ends in the open.
    constexpr int GROVES = 34;
    for ( int i = 0; i < GROVES; ++i )
    {
        constexpr float STEP = Mireo_Maths::Deg360 / GROVES;
        // One step is 360 / 34 = 10.6 degrees. Each grove strays by at most 0.3 of it, so
        // neighbours stay at least 0.4 steps apart and keep their order. Odd ones are near and
        // even ones far; as 34 is even, this also holds where the ring closes.
        const float fAngle = ( float( i ) + xRandom.Between( -0.3f, 0.3f ) ) * STEP,
                    fOut = i % 2 ? xRandom.Between( 33, 42 ) : xRandom.Between( 50, 66 );
        // The grove runs across the line of sight, turned by up to half a radian. Its half length
        // grows with the distance, 6.8 at 40, so near and far ones look equally wide: about 19
        // degrees when square on, more than a step, which lets neighbours overlap.
        const Mireo_Vector_2 xPlace = Content_Polar( fAngle, fOut ),
                             xRight = Content_Polar( fAngle - Mireo_Maths::Deg90 + xRandom.Between( -0.5f, 0.5f ), 0.17f * fOut );
        // A grove too near the road or the brook is dropped, not moved, though its random numbers
        // have been drawn by then.
        if ( BRIDGE_REGION.GetDistanceToRoad( xPlace ) > 6 && BRIDGE_REGION.GetDistanceToWater( xPlace ) > 6 )
            Content_AddGrove( xLand.GetMiddle(), xLand.GetPoint( xPlace - xRight ), xLand.GetPoint( xPlace + xRight ), 0 );
    }
    Content_TintGroves( xLand.GetMiddle().GetScene(), { 0.1f, 0.15f, 0.24f, 1 } );
}

// ---- A minute, after which everything is where it was ----

constexpr float MINUTE = 60;

// Its way leads smoothly back to its first point.
void AddRound( Mireo_Cutscene_Actor& xActor, uint32_t uFlags, std::vector<Mireo_Vector_3> axPoints, float fSeconds )
{
    // Counted before the first point is added again, so this is the number of legs. The list must
    // not be empty, for it is read at its front and the count is divided by.
    const size_t uPoints = axPoints.size();
    axPoints.push_back( axPoints.front() );
    Mireo_Cutscene_Track& xRound = xActor.m_axTracks.emplace_back();
    xRound.m_uFlags = MIREO_CUTSCENE_TRACK_CLOSED | uFlags;
    xRound.SetPoints( axPoints );
    // The added point gets a key too, hence the <=. The camera's 7 points in 60 seconds make legs
    // of 8.57 seconds, and key 7, at 60, is back at the first point.
    for ( size_t u = 0; u <= uPoints; ++u )
        xRound.m_afKeyTimes[u] = fSeconds * float( u ) / float( uPoints );
    xRound.UpdateLengths();
}

void AddCamera( const Content_Region& xRegion, Mireo_Cutscene& xWatch )
{
    constexpr struct
    {
        Mireo_Vector_2 m_xPlace;
        float m_fHeight;
    } axROUND[] = { { { -7, -9.5f }, 2.6f }, { { -11.5f, -2 }, 1.2f }, { { -9, 7.5f }, 2.4f }, { { 0.5f, 11.5f }, 3.2f },
                    { { 9.5f, 8.5f }, 4 },   { { 12, -1 }, 2.6f },     { { 6.5f, -9.5f }, 3 } };

    // He stands below the panels of most pages, and left of their buttons.
    constexpr float ABOVE_HIM = 4.9f, BESIDE_HIM = 0.3f;
    std::vector<Mireo_Vector_3> axCamera, axTarget;
    for ( const auto& [xPlace, fHeight] : axROUND )
    {
        // From the camera to the man, and the same turned a quarter to the right: from { 12, -1 }
        // these are { -10.9, 1.6 } and { 1.6, 10.9 }. Neither is scaled to length 1, so BESIDE_HIM
        // is a share of the distance and he stands equally far left of the middle, about 17
        // degrees, from each point of the round.
        const Mireo_Vector_2 xAhead = WATCHMAN - xPlace, xRight = { xAhead.y, -xAhead.x };
        axCamera.push_back( xRegion.GetWorldPoint( xPlace, fHeight ) );
        axTarget.push_back( xRegion.GetWorldPoint( WATCHMAN + xRight * BESIDE_HIM, ABOVE_HIM ) );
    }
    // The target has as many points as the camera and takes as long, so their keys fall at the
    // same times and each aim belongs to its place.
    AddRound( *xWatch.AddActor( MIREO_CUTSCENE_ACTOR_TARGET, "target" ), 0, axTarget, MINUTE );
    AddRound( *xWatch.AddActor( MIREO_CUTSCENE_ACTOR_CAMERA, "camera" ), MIREO_CUTSCENE_TRACK_PITCH, axCamera, MINUTE );
}

// He breathes every four seconds, looks about now and then, and so stands as at first when the minute is over.
void AddWatchman( const Content_Region& xRegion, Mireo_Cutscene& xWatch )
{
    const int iRest = Content_NameAnimation( xWatch, TOVAK_ANIM_STAND_MACH_REST_FRONTEND );
    Mireo_Cutscene_HierarchyActor& xMan = Content_AddCharacter( xWatch, "player", "player", iRest );
    // A single step: he stays where he is and keeps his heading.
    Content_AddTrack( xMan, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { { 0, xRegion.GetWorldPoint( WATCHMAN, DECK ), 70 } } );
    Content_AddHeldThing( xMan, "gun", "springfield" );
    Content_AddEyes( xMan, "eye_blue" );

    // The events find him by the name "player", which must be the one he was added with. The half
    // second of blending hides the change between the two animations.
    const auto fnPlay = [&]( float fTime, int iAnimation, uint32_t uFlags ) {
        auto& xEvent = Content_AddEvent<Mireo_Cutscene_AnimationEvent>( xWatch, MCET_Animation, fTime, "player" );
        xEvent.m_iAnimationIndex = iAnimation;
        xEvent.m_uPlayFlags = uFlags | MireoAnimationFlag_Tween;
        xEvent.m_fTweenDuration = 0.5f;
    };
    // He glances at 8, rests again at 16, and at 28 goes back by 20 seconds, to 8. The glances
    // thus start at 8, 28 and 48 and the last rest at 56. The minute ends 4 seconds later, after
    // one whole breath, in the pose it began with. New times must keep to this count.
    fnPlay( 8, Content_NameAnimation( xWatch, TOVAK_ANIM_STAND_RIFLE_FIDGET ), 0 );
    fnPlay( 16, iRest, MireoAnimationFlag_Loop );
    Content_AddEvent<Mireo_Cutscene_LoopBackEvent>( xWatch, MCET_LoopBack, 28, "player" ).m_fLoopLength = 20;
}

// It goes round and round in the eddy below the bridge.
void AddBarrel( const Content_Region& xRegion, Mireo_Cutscene& xWatch )
{
    // Three rounds of 20 seconds fill the minute exactly, so the barrel doesn't jump when the
    // scene starts over; another time has to divide 60 as well. The way is an oval around { 5.5,
    // 0.5 }, 1.7 to either side one way and 0.9 the other.
    constexpr float AFLOAT = Content_Region::WATER_LEVEL - 0.55f, ROUND = 20;
    constexpr int POINTS = 6;
    std::vector<Mireo_Vector_3> axPoints;
    for ( int i = 0; i < POINTS; ++i )
    {
        const Mireo_Vector_2 xOut = Content_Polar( Mireo_Maths::Deg360 * float( i ) / POINTS, 1 );
        axPoints.push_back( xRegion.GetWorldPoint( { 5.5f + 1.7f * xOut.x, 0.5f + 0.9f * xOut.y }, AFLOAT ) );
    }
    auto& xBarrel = static_cast<Mireo_Cutscene_ShapeActor&>( *xWatch.AddActor( MIREO_CUTSCENE_ACTOR_SHAPE, "barrel" ) );
    xBarrel.m_uShapeHashID = Mireo_CalculateHashID( CONTENT_SHAPE_BARREL );
    xBarrel.m_uShapeFlags = Mireo_Cutscene_ShapeActor::FLAG_NO_SHADOW;
    // This round is shorter than the scene, so its track has to loop, which the camera's needn't.
    AddRound( xBarrel, MIREO_CUTSCENE_TRACK_LOOP, axPoints, ROUND );
}

void WriteWatch( Mireo_ChunkWriter& xFile )
{
    Mireo_Cutscene xWatch( "frontend" );
    // The scene loops after exactly the time of the camera's round, whose ends meet; a length
    // other than MINUTE would show a cut.
    xWatch.m_uFlags = MIREO_CUTSCENE_FLAG_LOOP;
    xWatch.m_fLength = MINUTE;
    AddCamera( BRIDGE_REGION, xWatch );
    AddWatchman( BRIDGE_REGION, xWatch );
    AddBarrel( BRIDGE_REGION, xWatch );
    Mireo_Chunk_Cutscene::Write( xWatch, xFile );
}
}

void Content_WriteFrontEndScene( Content_Output& xOutput )
{
    Content_Scene xScene;
    const Content_Land xLand( BRIDGE_REGION, xScene );
    Build( xLand );
    // Takes the scene with everything that Build put into it, and so comes after it. The ground
    // maps and the modules then share this one light.
    const Content_Daylight xMoonlight( BRIDGE_REGION, xScene );
    Content_WriteGroundMaps( xOutput, xLand, xMoonlight );
    Content_WriteSky( xOutput, NIGHT );

    Mireo_ChunkWriter xFile;
    Content_WriteMaterials( xFile.FileInfo(), Content_GetLevelMaterials( BRIDGE_REGION ) );
    Content_Modules( BRIDGE_REGION, xScene, xMoonlight ).Write( xFile, "frontend" );
    Content_Level::WriteAir( xFile, BRIDGE_REGION, xScene );
    Content_Weather xWeather( xLand );
    xWeather.AddHalos();
    xWeather.Write( xFile, {}, Content_GetHaloTextureIndex( BRIDGE_REGION ) );
    Content_WriteObjectShapes( xFile );

    // The menus have loaded his skin and the other animation.
    const char* const szGlance = Tovak_Animation_Table::GetAnimName( TOVAK_ANIM_STAND_RIFLE_FIDGET );
    // The glance that AddWatchman names, recorded under the same table name so that the cutscene
    // finds it.
    Mireo_Chunk_Skins::WriteAnimation( xFile, Content_People::Record( szGlance, Content_People::ChooseMotion( szGlance ) ) );
    WriteWatch( xFile );
    xOutput.Write( "frontend.mro", xFile.Finish() );
}
