/*
 * Holds the building blocks of the cutscenes between missions, for the picture as well as the
 * sound. A scene is first filled with shots, people, vehicles and cues, and then closed by
 * Content_FinishInterlude, which adds subtitles and fades and sorts the events, so events belong
 * before that call. Cues and the scene's end reach the mission through triggers. The soundtrack is
 * made apart from the scene, and the same list of subtitles can drive the voice and the text.
 */
#include "Cutscenes/Content_Interlude.h"

#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Content_Output.h"
#include "Core/Mireo_HashID.h"
#include "Entity/Event/Mireo_ServerEntity_CountedTrigger.h"
#include "Media/Content_MovieWriter.h"
#include "Sounds/Content_Noises.h"
#include "Sounds/Content_Voice.h"
#include "Texts/Content_Texts.h"

void Content_AddFade( Mireo_Cutscene& xScene, float fTime, float fSeconds, uint32_t uFlags )
{
    auto& xFade = Content_AddEvent<Mireo_Cutscene_FadeEvent>( xScene, MCET_Fade, fTime );
    xFade.m_fDuration = fSeconds;
    xFade.m_uFadeFlags = uFlags;
}

void Content_AddShots( Mireo_Cutscene& xScene, std::initializer_list<Content_Shot> axShots )
{
    constexpr uint32_t LOOKS_AT_TARGET = MIREO_CUTSCENE_TRACK_ROLL | MIREO_CUTSCENE_TRACK_PITCH;
    Mireo_Cutscene_Actor& xTarget = *xScene.AddActor( MIREO_CUTSCENE_ACTOR_TARGET, "target" );
    Mireo_Cutscene_Actor& xCamera = *xScene.AddActor( MIREO_CUTSCENE_ACTOR_CAMERA, "camera" );
    // Each shot adds one track to both actors, so the tracks with the same index belong together.
    for ( const Content_Shot& xShot : axShots )
    {
        Content_AddTrack( xCamera, LOOKS_AT_TARGET, xShot.m_axCamera );
        Content_AddTrack( xTarget, 0, xShot.m_axTarget );
    }
}

Mireo_Cutscene_HierarchyActor& Content_AddMan( Mireo_Cutscene& xScene, const char* szName, Tovak_Skin_Type eSkin, int iMotion )
{
    Mireo_Cutscene_HierarchyActor& xMan = Content_AddCharacter( xScene, szName, Tovak_Animation::GetCharacterSkinName( eSkin ),
                                                                Content_NameAnimation( xScene, iMotion ) );
    Content_AddEyes( xMan, "eye_brown" );
    return xMan;
}

void Content_MoveArms( Mireo_Cutscene& xScene, const char* szName, int iArms, float fLength )
{
    // Starts with the scene and lasts fLength seconds, beside the motion that the man was given
    // when he was added.
    auto& xArms = Content_AddEvent<Mireo_Cutscene_TimedAnimationEvent>( xScene, MCET_TimedAnimation, 0, szName );
    xArms.m_iAnimationIndex = Content_NameAnimation( xScene, iArms );
    xArms.m_fDuration = fLength;
}

// The rifle is an actor of its own.
Mireo_Cutscene_HierarchyActor& Content_AddMarksman( Mireo_Cutscene& xScene, int iMotion, int iArms, float fLength )
{
    Mireo_Cutscene_HierarchyActor& xMan = Content_AddMan( xScene, "marksman", TOVAK_SKIN_PLAYER, iMotion );
    Content_AddCharacter( xScene, "rifle", "springfield", Content_NameAnimation( xScene, "springfield_rest" ) );
    // The word "rifle" serves three times: as the marker on the man, as the attachment's name and,
    // below, as the name of the actor to attach. The last must match the name that the rifle was
    // added with.
    Content_AddAttachment<Mireo_Cutscene_ActorAttachment>( xMan, MIREO_CUTSCENE_ATTACHMENT_ACTOR, "rifle", "rifle" )
        .m_xAttachedActorName = "rifle";
    Content_MoveArms( xScene, "marksman", iArms, fLength );
    return xMan;
}

void Content_AddVehicle( Content_Mission& x, Mireo_Cutscene& xScene, const char* szName, Tovak_Vehicle_Type eType,
                         const Content_Spot& xSpot, float fHeading )
{
    using Catalogue = Tovak_Animation_Vehicle;
    // The model's name is also its skin, and its animation is that name with "_rest" added.
    const std::string xModel = Catalogue::GetVehicleName( eType );
    Mireo_Cutscene_HierarchyActor& xVehicle =
        Content_AddCharacter( xScene, szName, xModel, Content_NameAnimation( xScene, xModel + "_rest" ) );
    Content_AddTrack( xVehicle, MIREO_CUTSCENE_TRACK_ROTATION_KEYS, { { 0, x.Point( xSpot ), fHeading } } );
    // A part without an attachable name is passed over.
    for ( int iPart = 0; iPart < Catalogue::GetVehiclePartCount( Catalogue::GetVehicleAnimClass( eType ) ); ++iPart )
        if ( const char* const szPart =
                 Tovak_Animation::GetAttachableName( Catalogue::GetPartAttachment( eType, iPart, false ) ) )
            Content_AddHeldThing( xVehicle, Catalogue::GetPartMarkerName( eType, iPart ), szPart );
}

Content_Mission::Event Content_AddCue( Content_Mission& x, Mireo_Cutscene& xScene, float fTime )
{
    // A cutscene event can send a message block, while the mission waits for events of its own
    // entities. The trigger links the two: the block sets it off, and its event is what the caller
    // gets.
    auto& xCue = x.Add<Mireo_ServerEntity_CountedTrigger>( "", true, 1 );
    Content_AddEvent<Mireo_Cutscene_StaticMessageEvent>( xScene, MCET_StaticMessage, fTime ).m_usBlock =
        x.Sends( { x.Trigger( xCue ) } );
    return x.Triggered( xCue );
}

void Content_AddSubtitles( Mireo_Cutscene& xScene, std::span<const Content_Subtitle> axSubtitles )
{
    for ( const auto& [fTime, szText] : axSubtitles )
    {
        // The event carries no text: each one moves on to the next ID, so the two lists must grow
        // together. The IDs are never sorted although the events are, so the subtitles have to
        // come in order of time. A null text gives the ID 0, which takes the place of a line
        // without words.
        xScene.m_auSubtitleIDs.push_back( szText ? Mireo_CalculateHashID( szText ) : 0 );
        xScene.AddEvent( MCET_NextSubtitle, fTime );
    }
}

Content_Mission::Event Content_FinishInterlude( Content_Mission& x, Mireo_Cutscene& xScene, const char* szEnd, float fLength,
                                                std::span<const Content_Subtitle> axSubtitles )
{
    constexpr float FADE = 0.8f;
    xScene.m_uFlags |= MIREO_CUTSCENE_FLAG_LETTERBOX;
    xScene.m_fLength = fLength;
    Content_AddSubtitles( xScene, axSubtitles );
    Content_AddFade( xScene, 0, FADE, 0 );
    // Begins so that it ends with the scene: at 29.2 for a length of 30. A scene shorter than 1.6
    // seconds would have its two fades overlap.
    Content_AddFade( xScene, fLength - FADE, FADE,
                     Mireo_Cutscene_FadeEvent::FLAG_TO_COLOUR | Mireo_Cutscene_FadeEvent::FLAG_ENDS_WITH_CUTSCENE );

    // Those of one frame fire in the order in which they are written.
    std::ranges::stable_sort( xScene.m_apxEvents, {}, []( const auto& pxEvent ) { return pxEvent->m_fTime; } );

    // Works like a cue, but is set off by the scene's end message and carries the name that the
    // caller chose.
    auto& xOver = x.Add<Mireo_ServerEntity_CountedTrigger>( szEnd, true, 1 );
    xScene.m_usEndMessageBlock = x.Sends( { x.Trigger( xOver ) } );
    return x.Triggered( xOver );
}

void Content_AddNarration( Content_Output& xOutput, Content_Wave& xLeft, Content_Wave& xRight,
                           std::span<const Content_Subtitle> axSubtitles )
{
    constexpr float LEVEL = 0.5f;
    float fSilentFrom = 0;
    for ( const auto& [fTime, szText] : axSubtitles )
    {
        // Checked before null texts are passed over, as taking a subtitle away too early is wrong
        // as well. A voice that starts at 2 and lasts 3.5 seconds ends at 5.5, so a subtitle at 5
        // is reported. The voices are still mixed; the failure shows at the end of the run.
        if ( fTime < fSilentFrom )
            xOutput.Fail( "the subtitle at " + std::to_string( fTime ) + " s interrupts the voice, which ends at " +
                          std::to_string( fSilentFrom ) + " s" );
        if ( !szText )
            continue;
        // The text is a key: the words to be spoken are looked up here, while Content_AddSubtitles
        // hashes the same key.
        const Content_Wave xVoice = Content_Narrate( Content_GetSpokenText( xOutput, "English_Hashed.txt", szText ) );
        // Equal on both sides, so the voice comes from the middle.
        xLeft.Add( xVoice, fTime, LEVEL );
        xRight.Add( xVoice, fTime, LEVEL );
        fSilentFrom = fTime + xVoice.GetSeconds();
    }
}

void Content_WriteSoundtrack( Content_Output& xOutput, const char* szFile, const Content_Wave& xLeft, const Content_Wave& xRight )
{
    constexpr float LEVEL = 0.65f; // the game that follows is as loud
    // Each side is mixed into a new, empty wave, which lowers the level and leaves the caller's
    // waves as they were.
    const std::vector<int16_t> asLeft = Content_Wave().Add( xLeft, 0, LEVEL ).GetSamples(),
                               asRight = Content_Wave().Add( xRight, 0, LEVEL ).GetSamples();
    xOutput.Write( szFile, Content_MovieWriter::EncodeWav( Content_Wave::ToStereoAtDoubleRate( asLeft, asRight ) ) );
}

Content_Wave Content_MakeWind( float fSeconds, uint32_t uSeed )
{
    // Normalised last, so that the level of 0.14 holds for the wind as faded.
    return Content_MakeGusts( uSeed, 1, fSeconds, 200 ).Fade( 1.2f, 1 ).Normalise( 0.14f );
}
