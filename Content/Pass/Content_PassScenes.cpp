#include "Pass/Content_PassScenes.h"

#include "Animation/Tovak_Animation.h"
#include "Content_Output.h"
#include "Core/Mireo_HashID.h"
#include "Cutscenes/Content_Cutscene.h"
#include "Entity/Event/Mireo_ServerEntity_CountedTrigger.h"
#include "Media/Content_MovieWriter.h"
#include "Pass/Content_PassLand.h"
#include "Pass/Content_PassPlan.h"
#include "Sounds/Content_Noises.h"

namespace
{
constexpr uint32_t LOOKS_AT_TARGET = MIREO_CUTSCENE_TRACK_ROLL | MIREO_CUTSCENE_TRACK_PITCH;
constexpr float FADE = 0.8f;

// The subtitles of these two are always shown.
constexpr const char* OPENING_SOUNDTRACK = "sounds\\cutscene\\m2e03.wav";
constexpr const char* CLOSING_SOUNDTRACK = "sounds\\cutscene\\m8a02.wav";
constexpr float OPENING_LENGTH = 12, CLOSING_LENGTH = 11; // seconds

// One shot of the camera: its way, and that of the point at which it looks.
struct Shot
{
    std::initializer_list<Content_Step> m_axCamera, m_axTarget;
};

struct Subtitle
{
    float m_fTime;
    const char* m_szText; // none: it ends the one before
};

void Film( Mireo_Cutscene& xScene, std::initializer_list<Shot> axShots )
{
    Mireo_Cutscene_Actor& xTarget = *xScene.AddActor( MIREO_CUTSCENE_ACTOR_TARGET, "target" );
    Mireo_Cutscene_Actor& xCamera = *xScene.AddActor( MIREO_CUTSCENE_ACTOR_CAMERA, "camera" );
    for ( const Shot& xShot : axShots )
    {
        Content_AddTrack( xCamera, LOOKS_AT_TARGET, xShot.m_axCamera );
        Content_AddTrack( xTarget, 0, xShot.m_axTarget );
    }
}

void Fade( Mireo_Cutscene& xScene, float fTime, uint32_t uFlags )
{
    auto& xFade = Content_AddEvent<Mireo_Cutscene_FadeEvent>( xScene, MCET_Fade, fTime );
    xFade.m_fDuration = FADE;
    xFade.m_uFadeFlags = uFlags;
}

// Adds what both have, and gives the end, which comes too when the scene is skipped.
Content_Mission::Event Finish( Content_Mission& x, Mireo_Cutscene& xScene, const char* szEnd, float fLength,
                               std::initializer_list<Subtitle> axSubtitles )
{
    xScene.m_uFlags |= MIREO_CUTSCENE_FLAG_LETTERBOX;
    xScene.m_fLength = fLength;
    for ( const auto& [fTime, szText] : axSubtitles )
    {
        xScene.m_auSubtitleIDs.push_back( szText ? Mireo_CalculateHashID( szText ) : 0 );
        xScene.AddEvent( MCET_NextSubtitle, fTime );
    }
    Fade( xScene, 0, 0 );
    Fade( xScene, fLength - FADE, Mireo_Cutscene_FadeEvent::FLAG_TO_COLOUR | Mireo_Cutscene_FadeEvent::FLAG_ENDS_WITH_CUTSCENE );
    std::ranges::stable_sort( xScene.m_apxEvents, {}, []( const auto& pxEvent ) { return pxEvent->m_fTime; } );

    auto& xOver = x.Add<Mireo_ServerEntity_CountedTrigger>( szEnd, true, 1 );
    xScene.m_usEndMessageBlock = x.Sends( { x.Trigger( xOver ) } );
    return x.Triggered( xOver );
}

Mireo_Cutscene_HierarchyActor& AddMan( Mireo_Cutscene& xScene, const char* szName, Tovak_Skin_Type eSkin, int iMotion )
{
    Mireo_Cutscene_HierarchyActor& xMan = Content_AddCharacter( xScene, szName, Tovak_Animation::GetCharacterSkinName( eSkin ),
                                                                Content_NameAnimation( xScene, iMotion ) );
    Content_AddEyes( xMan, "eye_brown" );
    return xMan;
}
}

// Down from the saddle over the bends to the bridge; a signaller beneath his pennant; and the man on the ledge.
Content_Mission::Event Content_AddPassOpening( Content_Mission& x )
{
    constexpr float FLIGHT = 0, POST = 5.5f, LEDGE = 8.5f, END = OPENING_LENGTH;
    Mireo_Cutscene& xScene = x.Cutscene( "opening" );
    xScene.m_uFlags = MIREO_CUTSCENE_FLAG_AUTOSTART;
    xScene.SoundTrackName = OPENING_SOUNDTRACK;

    auto& xSignaller = AddMan( xScene, "signaller", TOVAK_SKIN_GERMAN_SOLDIER1, TOVAK_ANIM_STAND_MACH_REST );
    Content_AddHeldThing( xSignaller, "gun", "mauser" );
    Content_AddHeldThing( xSignaller, "hel", "ghelm" );
    Content_AddTrack( xSignaller, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { { FLIGHT, x.Footing( { 4, 32 } ), 230 } } );

    const Content_Start& xStart = Content_GetPassStarts().front();
    const Mireo_Vector_3 xHere = x.Footing( { xStart.m_xPlace.x, xStart.m_xPlace.y } );
    auto& xMarksman = AddMan( xScene, "marksman", TOVAK_SKIN_PLAYER, TOVAK_ANIM_STAND_MACH_REST );
    Content_AddTrack( xMarksman, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { { FLIGHT, xHere, xStart.m_fHeading } } );

    Film( xScene, { { { { FLIGHT, x.Point( { 150, 40, 50 } ) },
                        { 1.8f, x.Point( { 128, 34, 44 } ), 0, 4 },
                        { 3.8f, x.Point( { 84, 10, 36 } ), 0, -3 },
                        { POST, x.Point( { 50, -8, 27 } ) } },
                      { { FLIGHT, x.Point( { 138, 28, 42 } ) },
                        { 1.8f, x.Point( { 96, 4, 26 } ) },
                        { 3.8f, x.Point( { 40, -26, 18 } ) },
                        { POST, x.Point( { 12, -34, 15 } ) } } },
                    { { { POST, x.Point( { 8.6f, 28.6f, 25.3f } ) }, { LEDGE, x.Point( { 9.6f, 30, 25.8f } ) } },
                      { { POST, x.Point( { 3, 33, 26 } ) }, { LEDGE, x.Point( { 3, 33, 27.4f } ) } } },
                    { { { LEDGE, x.Point( { -148.5f, 50, 35.2f } ) }, { END, x.Point( { -146.2f, 48.4f, 35.9f } ) } },
                      { { LEDGE, x.Point( { -120, 46, 35.5f } ) }, { END, x.Point( { -120, 45, 34.6f } ) } } } } );
    return Finish( x, xScene, "opening_over", END,
                   { { FLIGHT + 0.8f, "pass_opening_1" },
                     { POST, "pass_opening_2" },
                     { LEDGE, "pass_opening_3" },
                     { END - 0.4f, nullptr } } );
}

// Our men march over the bridge, and the pass lies before them.
Content_Mission::Event Content_AddPassClosing( Content_Mission& x, Content_Mission::Event xStart )
{
    constexpr float MARCH = 0, PASS = 6, END = CLOSING_LENGTH, PACE = 1.45f, SPACING = 2.3f;
    constexpr int MEN = 6;
    Mireo_Cutscene& xScene = x.Cutscene( "closing" );
    xScene.SoundTrackName = CLOSING_SOUNDTRACK;
    for ( int i = 0; i < MEN; ++i )
    {
        const std::string xName = "man" + std::to_string( i + 1 );
        auto& xMan = AddMan( xScene, xName.c_str(), TOVAK_SKIN_RUSSIAN_SOLDIER9, TOVAK_ANIM_STAND_MACH_WALK_F );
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
    Film( xScene, { { { { MARCH, x.Point( { 30, -37.2f, 16.7f } ) }, { PASS, x.Point( { 33, -37.4f, 17.2f } ) } },
                      { { MARCH, x.Point( { 17, -34, 16.6f } ) }, { PASS, x.Point( { 25, -34, 16.5f } ) } } },
                    { { { PASS, x.Point( { 4, -22, 24 } ) }, { END, x.Point( { -14, -14, 40 } ) } },
                      { { PASS, x.Point( { 60, -30, 18 } ) }, { END, x.Point( { 100, -6, 26 } ) } } } } );
    const Content_Mission::Event xOver =
        Finish( x, xScene, "closing_over", END,
                { { MARCH + 0.8f, "pass_closing_1" }, { PASS, "pass_closing_2" }, { END - 0.4f, nullptr } } );
    x.When( xStart, { x.Play( "closing" ) } );
    return xOver;
}

void Content_WritePassSoundtracks( Content_Output& xOutput )
{
    const auto fnMakeWind = []( float fSeconds, uint32_t uSeed ) {
        return Content_Wave::Noise( fSeconds, uSeed )
            .BandPass( 280, 0.6f )
            .Change( []( float fTime, float fSample ) { return fSample * ( 0.65f + 0.35f * std::sin( 0.8f * fTime + 1 ) ); } )
            .Fade( 1.2f, 1 )
            .Normalise( 0.14f );
    };
    const auto fnWrite = [&]( const char* szFile, const Content_Wave& xLeft, const Content_Wave& xRight ) {
        xOutput.Write( szFile, Content_MovieWriter::EncodeWav(
                                   Content_Wave::ToStereoAtDoubleRate( xLeft.GetSamples(), xRight.GetSamples() ) ) );
    };
    fnWrite( OPENING_SOUNDTRACK, fnMakeWind( OPENING_LENGTH, 11 ), fnMakeWind( OPENING_LENGTH, 12 ) );

    constexpr float STEP = 0.52f;
    Content_Wave xLeft = fnMakeWind( CLOSING_LENGTH, 13 ), xRight = fnMakeWind( CLOSING_LENGTH, 14 );
    for ( uint32_t uStep = 0; STEP * float( uStep ) < CLOSING_LENGTH - 2; ++uStep )
    {
        const Content_Wave xFoot = Content_MakeStep( uStep, 900, 1.2f ).Normalise( 1 );
        for ( const float fLate : { 0.0f, 0.03f, 0.07f } ) // no two men quite keep step
        {
            xLeft.Add( xFoot, STEP * float( uStep ) + fLate, 0.14f );
            xRight.Add( xFoot, STEP * float( uStep ) + 0.05f - fLate / 2, 0.14f );
        }
    }
    fnWrite( CLOSING_SOUNDTRACK, xLeft, xRight );
}
