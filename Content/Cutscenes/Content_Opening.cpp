// Up the brook to the tower; an officer on the bridge; a nervous sentry; the lookout; and the man whom they fear.

#include "Cutscenes/Content_Opening.h"

#include "Animation/Tovak_Animation.h"
#include "Content_Output.h"
#include "Core/Mireo_HashID.h"
#include "Cutscenes/Content_Interlude.h"
#include "Effects/Content_EffectTemplates.h"
#include "Entity/Event/Mireo_ServerEntity_CountedTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_SoundController.h"
#include "Entity/Object/Mireo_ServerEntity_Explosion.h"
#include "Entity/Static/Tovak_ServerEntity_AdvancedLight.h"
#include "Levels/Content_Buildings.h"
#include "Levels/Content_Ground.h"
#include "Levels/Content_Objects.h"
#include "Sounds/Content_Noises.h"
#include "Sounds/Content_SoundBank.h"
#include "Village/Content_VillageMission.h"
#include "Village/Content_VillagePlan.h"

namespace
{
// Seconds. The shots of the camera follow one another without a blend.
constexpr float FLIGHT = 0, BRIDGE = 5, SENTRY = 8, LOOKOUT = 10, MARKSMAN = 12.2f, END = 15.5f;
constexpr float OFFICER_STOPS = 7, SENTRY_FIRES = 8.4f;
constexpr float SLOW_FROM = SENTRY_FIRES, SLOW_TO = SLOW_FROM + 0.5f, SLOWNESS = 4;

// Each is said over what it speaks of; the last leads from the lookout to him who comes.
constexpr Content_Subtitle SUBTITLES[] = {
    { FLIGHT + 0.8f, "opening_1" },     { 3.8f, "opening_2" },           { SENTRY, nullptr },
    { SLOW_FROM + 0.15f, "opening_3" }, { LOOKOUT + 0.1f, "opening_4" }, { END - 0.4f, nullptr }
};

// Since the beginning, for what runs beside the film and isn't slowed down.
constexpr float GetRealTime( float fTime )
{
    return fTime + std::clamp( fTime - SLOW_FROM, 0.0f, SLOW_TO - SLOW_FROM ) * ( SLOWNESS - 1 );
}

constexpr uint32_t LOOKS_AT_TARGET = MIREO_CUTSCENE_TRACK_ROLL | MIREO_CUTSCENE_TRACK_PITCH;
constexpr Content_Spot OFFICER_FROM = { 0.2f, -29.2f }, OFFICER_TO = { 0.2f, -32.6f, 0.6f }, SENTRY_FROM = { 3.9f, -25.9f };

enum Lantern
{
    LANTERN_LIGHT = 1,
    LANTERN_GLOW,
    MUZZLE
};

std::string GetSkin( Tovak_Skin_Type eSkin )
{
    return Tovak_Animation::GetCharacterSkinName( eSkin );
}

void Switch( Mireo_Cutscene& xOpening, const char* szActor, float fTime, int iAttachment, bool bOn )
{
    Content_AddEvent<Mireo_Cutscene_AttachmentEvent>( xOpening, bOn ? MCET_ActivateAttachment : MCET_DeactivateAttachment, fTime,
                                                      szActor )
        .m_iAttachmentID = iAttachment;
}

void AddCamera( Content_Mission& x, Mireo_Cutscene& xOpening )
{
    Mireo_Cutscene_Actor& xTarget = *xOpening.AddActor( MIREO_CUTSCENE_ACTOR_TARGET, "target" );
    Mireo_Cutscene_Actor& xCamera = *xOpening.AddActor( MIREO_CUTSCENE_ACTOR_CAMERA, "camera" );

    Content_AddTrack( xCamera, LOOKS_AT_TARGET,
                      { { FLIGHT, x.Point( { 25, -38.2f, 0.1f } ) },
                        { 1.8f, x.Point( { 11, -36.5f, 0.7f } ) },
                        { 3, x.Point( { 4.6f, -30, 3.4f } ) },
                        { 4, x.Point( { 1.6f, -22, 6 } ) },
                        { BRIDGE, x.Point( { 1.6f, -13, 9.4f } ) } } );
    Content_AddTrack( xTarget, 0,
                      { { FLIGHT, x.Point( { 2, -36, 1 } ) },
                        { 1.8f, x.Point( { -1, -28, 2 } ) },
                        { 3, x.Point( { 1, -4, 7 } ) },
                        { BRIDGE, x.Point( { 2, 18, 15.8f } ) } } );

    Content_AddTrack( xCamera, LOOKS_AT_TARGET,
                      { { BRIDGE, x.Point( { 1.3f, -42.6f, 1.9f } ) }, { SENTRY, x.Point( { 0.9f, -41, 2 } ) } } );
    Content_AddTrack( xTarget, 0,
                      { { BRIDGE, x.Point( { 0.2f, -30, 1.9f } ) }, { SENTRY, x.Point( { 0.2f, -32.6f, 1.75f } ) } } );

    Content_AddTrack( xCamera, LOOKS_AT_TARGET, { { SENTRY, x.Point( { 2.1f, -24.9f, 1.65f } ) } } );
    Content_AddTrack( xTarget, 0, { { SENTRY, x.Point( { 5.9f, -28, 1.4f } ) } } );

    // Through the arch before which he stands.
    Content_AddTrack( xCamera, LOOKS_AT_TARGET,
                      { { LOOKOUT, x.Point( { 1, 8.6f, CONTENT_BELFRY_FLOOR + 1.2f } ) },
                        { MARKSMAN, x.Point( { 1.2f, 9.4f, CONTENT_BELFRY_FLOOR + 1.2f } ) } } );
    Content_AddTrack( xTarget, 0, { { LOOKOUT, x.Point( CONTENT_LOOKOUT_POST, 1.35f ) } } );

    const Content_Start& xStart = Content_GetVillageStarts().front();
    const Mireo_Vector_3 xMan = x.Footing( { xStart.m_xPlace.x, xStart.m_xPlace.y } ), xAhead = x.Direction( xStart.m_fHeading ),
                         xAside = x.Direction( xStart.m_fHeading - 90 ), xUp = { 0, -1, 0 };
    Content_AddTrack( xCamera, LOOKS_AT_TARGET,
                      { { MARKSMAN, xMan - xAhead * 2.6f + xAside * 1.1f + xUp * 0.9f },
                        { END, xMan - xAhead * 2 + xAside * 0.7f + xUp * 1.7f } } );
    Content_AddTrack( xTarget, 0, { { MARKSMAN, xMan + xAhead * 8 + xUp * 2.6f }, { END, xMan + xAhead * 8 + xUp * 2.2f } } );

    constexpr struct
    {
        float m_fTime, m_fSeconds, m_fDegrees;
    } axZOOMS[] = {
        { BRIDGE + 0.3f, 2, 40 }, { SENTRY, 0, 58 }, { SENTRY + 0.1f, 1.8f, 50 }, { LOOKOUT, 0, 36 }, { MARKSMAN, 0, 70 }
    };
    for ( const auto& [fTime, fSeconds, fDegrees] : axZOOMS )
    {
        auto& xZoom = Content_AddEvent<Mireo_Cutscene_FieldOfViewEvent>( xOpening, MCET_FieldOfView, fTime );
        xZoom.m_fDuration = fSeconds;
        xZoom.m_fFieldOfView = fDegrees;
    }
}

// To where the mission finds him: the last shot shows the bridge from where the player begins.
void SendHome( Content_Mission& x, Mireo_Cutscene_Actor& xMan, const Content_Spot& xPost )
{
    constexpr float HEADING = 80;
    Content_AddTrack( xMan, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { { LOOKOUT, x.Footing( xPost ), HEADING } } );
}

// He walks on to the bridge, listens, turns, and puts out his light.
void AddOfficer( Content_Mission& x, Mireo_Cutscene& xOpening )
{
    constexpr float SOUTH = 180, TOWARDS_THE_SHOT = 60, TURNS = 7.4f;
    auto& xLight = x.Add<Tovak_ServerEntity_AdvancedLight>( "lantern" );
    x.Place( xLight, x.Point( OFFICER_FROM, 1 ) );
    xLight.m_xLight = { .m_fRange = 5, .m_xColour = { 255, 190, 110 } };
    xLight.m_xAdvanced.SetFlag( Mireo_AdvancedLightSettings::ON, false ); // after the opening too

    Mireo_Cutscene_HierarchyActor& xOfficer =
        Content_AddCharacter( xOpening, "officer", GetSkin( TOVAK_SKIN_GERMAN_OFFICER2 ),
                              Content_NameAnimation( xOpening, TOVAK_ANIM_STAND_MACH_REST ) );
    Content_AddEyes( xOfficer, "eye_brown" );
    const Mireo_Vector_3 xFrom = x.Footing( OFFICER_FROM ), xTo = x.Footing( OFFICER_TO );
    Mireo_Cutscene_Track& xWalk =
        Content_AddTrack( xOfficer, MIREO_CUTSCENE_TRACK_BLEND, { { BRIDGE - 0.5f, xFrom }, { OFFICER_STOPS, xTo } } );
    xWalk.m_auPointFlags = { MIREO_CUTSCENE_POINT_LINEAR, 0 };
    xWalk.m_afHoldTimes = { 0, 0.2f };
    xWalk.UpdateLengths();
    Content_AddTrack( xOfficer, MIREO_CUTSCENE_TRACK_ROTATION_KEYS,
                      { { TURNS, xTo, SOUTH - TOWARDS_THE_SHOT / 2 }, { TURNS + 0.4f, xTo, SOUTH - TOWARDS_THE_SHOT } } );
    SendHome( x, xOfficer, CONTENT_OFFICER_POST );

    Content_AddAttachment<Mireo_Cutscene_ShapeAttachment>( xOfficer, MIREO_CUTSCENE_ATTACHMENT_SHAPE, "gun", "lantern" )
        .m_uShapeHashID = Mireo_CalculateHashID( CONTENT_SHAPE_HAND_LAMP );
    auto& xGlow =
        Content_AddAttachment<Mireo_Cutscene_CoronaAttachment>( xOfficer, MIREO_CUTSCENE_ATTACHMENT_CORONA, "gun", "glow" );
    xGlow.m_iAttachmentID = LANTERN_GLOW;
    xGlow.m_fRed = 1;
    xGlow.m_fGreen = 0.68f;
    xGlow.m_fBlue = 0.34f;
    xGlow.m_fRadius = 0.8f;
    xGlow.m_uSpriteFlags = 0;
    xGlow.m_iTextureIndex = Content_GetHaloTextureIndex( x.GetLand().GetRegion() );
    auto& xCarried =
        Content_AddAttachment<Mireo_Cutscene_EntityAttachment>( xOfficer, MIREO_CUTSCENE_ATTACHMENT_ENTITY, "gun", "light" );
    xCarried.m_iAttachmentID = LANTERN_LIGHT;
    xCarried.m_uFlags = 0;
    xCarried.m_uEntityGuid = xLight.GetGuid();
    Switch( xOpening, "officer", BRIDGE, LANTERN_LIGHT, true );
    Switch( xOpening, "officer", TURNS, LANTERN_GLOW, false );
    Switch( xOpening, "officer", TURNS, LANTERN_LIGHT, false );

    auto& xArm = Content_AddEvent<Mireo_Cutscene_TimedAnimationEvent>( xOpening, MCET_TimedAnimation, FLIGHT, "officer" );
    xArm.m_iAnimationIndex = Content_NameAnimation( xOpening, TOVAK_ANIM_2ND_STAND_BUCKET_REST );
    xArm.m_fDuration = SENTRY;
    Content_AddEvent<Mireo_Cutscene_AnimationEvent>( xOpening, MCET_Animation, BRIDGE - 0.5f, "officer" ).m_iAnimationIndex =
        Content_NameAnimation( xOpening, TOVAK_ANIM_STAND_MACH_WALK_F );
    auto& xListens = Content_AddEvent<Mireo_Cutscene_AnimationEvent>( xOpening, MCET_Animation, OFFICER_STOPS, "officer" );
    xListens.m_iAnimationIndex = Content_NameAnimation( xOpening, TOVAK_ANIM_STAND_MACH_FIDGET1 );
    xListens.m_uPlayFlags = Mireo_Cutscene_AnimationEvent::FLAG_RANGE | MireoAnimationFlag_Tween;
    xListens.m_fEnd = 0.3f;
}

// He fires into the mist, at nothing.
void AddSentry( Content_Mission& x, Mireo_Cutscene& xOpening )
{
    constexpr float HEADING = 150, CHEEK = 1.5f, BARREL = 1;
    const Mireo_Vector_3 xPost = x.Footing( SENTRY_FROM ), xAhead = x.Direction( HEADING );
    Mireo_Cutscene_HierarchyActor& xSentry =
        Content_AddCharacter( xOpening, "sentry", GetSkin( TOVAK_SKIN_GERMAN_SOLDIER1 ),
                              Content_NameAnimation( xOpening, TOVAK_ANIM_STAND_MACH_REST ) );
    Content_AddTrack( xSentry, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { { SENTRY, xPost, HEADING } } );
    SendHome( x, xSentry, CONTENT_SENTRY_POST );
    Content_AddHeldThing( xSentry, "gun", "mauser" );
    Content_AddHeldThing( xSentry, "hel", "ghelm" );
    Content_AddEyes( xSentry, "eye_blue" );

    auto& xSmoke = x.Add<Mireo_ServerEntity_Explosion>( "muzzle" );
    xSmoke.m_uTemplateID = CONTENT_EXPLOSION_RIFLE;
    xSmoke.m_xPosition = xPost;
    auto& xMuzzle =
        Content_AddAttachment<Mireo_Cutscene_EntityAttachment>( xSentry, MIREO_CUTSCENE_ATTACHMENT_ENTITY, "muz", "muzzle" );
    xMuzzle.m_iAttachmentID = MUZZLE;
    xMuzzle.m_uFlags = 0;
    xMuzzle.m_uEntityGuid = xSmoke.GetGuid();

    const auto fnPlay = [&]( int iState, float fFrom, float fSeconds ) {
        auto& xEvent = Content_AddEvent<Mireo_Cutscene_TimedAnimationEvent>( xOpening, MCET_TimedAnimation, fFrom, "sentry" );
        xEvent.m_iAnimationIndex = Content_NameAnimation( xOpening, iState );
        xEvent.m_uPlayFlags = MireoAnimationFlag_Tween;
        xEvent.m_fDuration = fSeconds;
    };
    fnPlay( TOVAK_ANIM_2ND_STAND_RIFLE_AIM, BRIDGE, LOOKOUT - BRIDGE );
    fnPlay( TOVAK_ANIM_2ND_STAND_RIFLE_FIRE, SENTRY_FIRES, 0 );
    Switch( xOpening, "sentry", SENTRY_FIRES, MUZZLE, true );

    // A streak of light that leaves the muzzle and is lost in the mist.
    constexpr float LENGTH = 7, SPEED = 55;
    auto& xBullet = Content_AddEvent<Mireo_Cutscene_BeamEvent>( xOpening, MCET_Beam, SENTRY_FIRES );
    xBullet.m_xStart = xPost + Mireo_Vector_3{ 0, -CHEEK, 0 } + xAhead * BARREL;
    xBullet.m_xEnd = xBullet.m_xStart + xAhead * LENGTH;
    xBullet.m_fDuration = SLOW_TO - SLOW_FROM;
    xBullet.m_xTemplate = { .m_fWidthAtFullLife = 0.05f,
                            .m_fWidthAtZeroLife = 0.03f,
                            .m_fStartSpeed = SPEED,
                            .m_fEndSpeed = SPEED,
                            .m_afStartColourAtFullLife = { 0.7f, 0.45f, 0.2f, 1 },
                            .m_afEndColourAtFullLife = { 1, 0.9f, 0.6f, 1 },
                            .m_afStartColourAtZeroLife = { 0, 0, 0, 1 },
                            .m_afEndColourAtZeroLife = { 0.3f, 0.25f, 0.15f, 1 } };

    for ( const auto& [fTime, fScale] : { std::pair( SLOW_FROM, 1 / SLOWNESS ), { SLOW_TO, 1.0f } } )
        Content_AddEvent<Mireo_Cutscene_TimeScaleEvent>( xOpening, MCET_TimeScale, fTime ).m_fTimeScale = fScale;
}

// He is the first whom the player has to find.
void AddLookout( Content_Mission& x, Mireo_Cutscene& xOpening )
{
    Mireo_Cutscene_HierarchyActor& xLookout =
        Content_AddCharacter( xOpening, "lookout", GetSkin( TOVAK_SKIN_GERMAN_SOLDIER1 ),
                              Content_NameAnimation( xOpening, TOVAK_ANIM_STAND_MACH_REST ) );
    Content_AddTrack( xLookout, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { { FLIGHT, x.Footing( CONTENT_LOOKOUT_POST ), 200 } } );
    Content_AddHeldThing( xLookout, "gun", "mauser" );
    Content_AddHeldThing( xLookout, "hel", "gcap" );
    Content_AddEyes( xLookout, "eye_brown" );
}

void AddMarksman( Content_Mission& x, Mireo_Cutscene& xOpening )
{
    const Content_Start& xStart = Content_GetVillageStarts().front();
    Content_AddTrack( Content_AddMarksman( xOpening, TOVAK_ANIM_STAND_MACH_REST, TOVAK_ANIM_2ND_STAND_EMPTY_REST, END ),
                      MIREO_CUTSCENE_TRACK_ROTATION_KEYS,
                      { { MARKSMAN, x.Footing( { xStart.m_xPlace.x, xStart.m_xPlace.y } ), xStart.m_fHeading } } );
}

// At the second shot that the village hears, a dog joins in for a while.
void AddAlarm( Content_Mission& x, Mireo_Cutscene& xOpening, Content_Mission::Event xSecondShot )
{
    auto& xShots = x.Add<Mireo_ServerEntity_CountedTrigger>( "shots", true, 2 );
    Content_AddEvent<Mireo_Cutscene_StaticMessageEvent>( xOpening, MCET_StaticMessage, 9 ).m_usBlock =
        x.Sends( { x.Trigger( xShots ) } );
    x.When( xSecondShot, { x.Trigger( xShots ) } );

    Mireo_PhononSettings& xDog = x.m_xSoundscape.AddPhonon( CONTENT_SOUND_DOG, x.Point( { -13, 31 }, 0.5f ), 8, 90 );
    xDog.m_bRepeat = false;
    xDog.m_fInitialDelay = 1e9f; // a saved game that is loaded has it switched on, but only a trigger makes it bark
    xDog.m_fMinVolume = 0.6f;
    xDog.m_fMinPitch = 0.85f;
    xDog.m_fMaxPitch = 1.15f;
    xDog.m_bStartEnabled = false;
    const auto& xBarking = x.Add<Mireo_ServerEntity_SoundController>( "dog", xDog.m_uGuid );
    for ( const float fSeconds : { 0.1f, 4.0f, 8.5f, 14.0f, 17.5f, 24.0f } )
        x.When( x.After( x.Triggered( xShots ), fSeconds ), { x.Trigger( xBarking ) } );
}
}

Content_Mission::Event Content_AddOpening( Content_Mission& x, Content_Mission::Event xSecondShot )
{
    Mireo_Cutscene& xOpening = x.Cutscene( "opening" );
    xOpening.m_uFlags = MIREO_CUTSCENE_FLAG_AUTOSTART | MIREO_CUTSCENE_FLAG_LETTERBOX;
    xOpening.m_fLength = END;
    xOpening.SoundTrackName = CONTENT_OPENING_SOUNDTRACK;

    AddCamera( x, xOpening );
    AddOfficer( x, xOpening );
    AddLookout( x, xOpening );
    AddSentry( x, xOpening );
    AddMarksman( x, xOpening );
    AddAlarm( x, xOpening, xSecondShot );
    Content_AddSubtitles( xOpening, SUBTITLES );
    Content_AddFade( xOpening, FLIGHT, 1.5f, 0 );
    Content_AddFade( xOpening, END - 0.8f, 0.8f,
                     Mireo_Cutscene_FadeEvent::FLAG_TO_COLOUR | Mireo_Cutscene_FadeEvent::FLAG_ENDS_WITH_CUTSCENE );

    auto& xOver = x.Add<Mireo_ServerEntity_CountedTrigger>( "opening_over", true, 1 );
    xOpening.m_usEndMessageBlock = x.Sends( { x.Trigger( xOver ) } );

    // Those of one frame fire in the order in which they are written.
    std::ranges::stable_sort( xOpening.m_apxEvents, {}, []( const auto& pxEvent ) { return pxEvent->m_fTime; } );
    return x.Triggered( xOver );
}

void Content_AddVane( Content_Mission& x )
{
    constexpr float WIND = 260; // it points to where that comes from
    const Mireo_Vector_3 xPlace = x.Point( { 2, 18, CONTENT_TOWER_TIP - 0.1f } );
    Mireo_Cutscene& xTurning = x.Cutscene( "vane" );
    xTurning.m_uFlags = MIREO_CUTSCENE_FLAG_AUTOSTART | MIREO_CUTSCENE_FLAG_LOOP | MIREO_CUTSCENE_FLAG_LENGTH_FROM_TRACKS;
    Mireo_Cutscene_HierarchyActor& xVane =
        Content_AddCharacter( xTurning, "vane", "vane", Content_NameAnimation( xTurning, "vane_rest" ) );
    Content_AddTrack( xVane, MIREO_CUTSCENE_TRACK_ROTATION_KEYS,
                      { { 0, xPlace, WIND },
                        { 2.5f, xPlace, WIND + 14 },
                        { 4, xPlace, WIND + 5 },
                        { 7.5f, xPlace, WIND - 24 },
                        { 10, xPlace, WIND - 17 },
                        { 13, xPlace, WIND - 30 },
                        { 17, xPlace, WIND + 9 },
                        { 20, xPlace, WIND } } );

    Mireo_PhononSettings& xCreak = x.m_xSoundscape.AddPhonon( CONTENT_SOUND_VANE, xPlace, 6, 60 );
    xCreak.m_fMinInterval = 5;
    xCreak.m_fMaxInterval = 20;
    xCreak.m_fMinPitch = 0.85f;
    xCreak.m_fMaxPitch = 1.15f;
    Content_AddAttachment<Mireo_Cutscene_EntityAttachment>( xVane, MIREO_CUTSCENE_ATTACHMENT_ENTITY, "muz", "creak" )
        .m_uEntityGuid = x.Add<Mireo_ServerEntity_SoundController>( "creak", xCreak.m_uGuid ).GetGuid();
}

// It runs in real time, and so is longer than the opening.
void Content_WriteOpeningSoundtrack( Content_Output& xOutput )
{
    constexpr float SECONDS = GetRealTime( END ), STEP = 0.52f;
    const auto fnMakeWind = []( uint32_t uSeed ) {
        return Content_MakeGusts( uSeed, 1, SECONDS, 240 ).Fade( 1.5f, 1 ).Normalise( 0.1f );
    };
    Content_Wave xLeft = fnMakeWind( 1 ), xRight = fnMakeWind( 2 );
    const auto fnAdd = [&]( const Content_Wave& xSound, float fStart, float fLevel, float fPan ) {
        xLeft.Add( xSound, fStart, fLevel * ( 1 - fPan ) );
        xRight.Add( xSound, fStart, fLevel * fPan );
    };
    for ( uint32_t uStep = 0; BRIDGE + STEP * float( uStep ) < OFFICER_STOPS; ++uStep )
        fnAdd( Content_MakeStep( uStep, CONTENT_FOOTING_STONE ).Normalise( 1 ), BRIDGE + STEP * float( uStep ), 0.25f, 0.5f );
    fnAdd( Content_MakeShot( 7, 1.6f ).Normalise( 1 ), SENTRY_FIRES, 0.9f, 0.55f );
    fnAdd( Content_MakeExplosion( 8, 260 ).Normalise( 1 ), SENTRY_FIRES + 0.1f, 0.5f, 0.45f ); // time drags
    for ( const float fStart : { 1.4f, 15.2f } )
        fnAdd( Content_MakeCrow( uint32_t( fStart * 10 ) ).Normalise( 1 ), fStart, 0.12f, 0.3f );

    auto axSubtitles = std::to_array( SUBTITLES );
    for ( Content_Subtitle& xSubtitle : axSubtitles )
        xSubtitle.m_fTime = GetRealTime( xSubtitle.m_fTime );
    Content_AddNarration( xOutput, xLeft, xRight, axSubtitles );
    Content_WriteSoundtrack( xOutput, CONTENT_OPENING_SOUNDTRACK, xLeft, xRight );
}
