/*
 * Turns the entries of a cutscene's time line into actions on its actors, the camera, the time
 * scale, beams, fades, subtitles and the level's messages. Create makes an event, Fields fills it,
 * and Reset readies it for a run; Fire then acts, and Update and Stop carry on or end what lasts.
 * Animations, beams and changes of the field of view count from m_fTriggerTime, not from the frame
 * that happened to fire them. A loop-back steers the other events of its actor by clearing
 * m_bFired and moving m_fTriggerTime on, while m_fTime stays as it was loaded.
 */
#include "Cutscene/Mireo_Cutscene_Event.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Timers.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_Actor_Hierarchy.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_Colour.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"

std::unique_ptr<Mireo_Cutscene_Event> Mireo_Cutscene_Event::Create( Mireo_CutsceneEventType eType, Mireo_Cutscene& xCutscene )
{
    switch ( eType )
    {
    case MCET_Animation: return std::make_unique<Mireo_Cutscene_AnimationEvent>( eType, xCutscene );
    case MCET_TimeScale: return std::make_unique<Mireo_Cutscene_TimeScaleEvent>( eType, xCutscene );
    case MCET_FieldOfView: return std::make_unique<Mireo_Cutscene_FieldOfViewEvent>( eType, xCutscene );
    case MCET_TimedAnimation: return std::make_unique<Mireo_Cutscene_TimedAnimationEvent>( eType, xCutscene );
    case MCET_StaticMessage: return std::make_unique<Mireo_Cutscene_StaticMessageEvent>( eType, xCutscene );
    case MCET_LoopBack: return std::make_unique<Mireo_Cutscene_LoopBackEvent>( eType, xCutscene );
    // Both types share one class, which tells them apart by m_eType when it fires.
    case MCET_ActivateAttachment:
    case MCET_DeactivateAttachment: return std::make_unique<Mireo_Cutscene_AttachmentEvent>( eType, xCutscene );
    case MCET_NextSubtitle: return std::make_unique<Mireo_Cutscene_SubtitleEvent>( eType, xCutscene );
    case MCET_Beam: return std::make_unique<Mireo_Cutscene_BeamEvent>( eType, xCutscene );
    case MCET_Fade: return std::make_unique<Mireo_Cutscene_FadeEvent>( eType, xCutscene );
    }
    // Reached by a type that has no case above, so a new type needs its case there before a file
    // may use it.
    MIREO_FAIL( "Unknown event type" );
    return nullptr;
}

// Also drops what loop-backs have added: an event at 3 seconds that had been moved to 11 is due at
// 3 again.
void Mireo_Cutscene_Event::Reset()
{
    m_bFired = false;
    m_fTriggerTime = m_fTime;
}

// The name may be empty but not null. It is kept as text for the record, and the actor is looked
// up just this once, so the pointer has to be set anew if the actor goes.
void Mireo_Cutscene_Event::SetTarget( const char* szActorName )
{
    m_xTargetActorName = szActorName;
    m_pxTargetActor = m_xTargetActorName.empty() ? nullptr : m_xCutscene.FindActor( szActorName );
}

// One routine both reads and writes, so the order of the calls is the layout of the file. Derived
// events call this first, and their own fields follow. A field that the version lacks keeps the
// value it had.
void Mireo_Cutscene_Event::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    // The cursor works on a copy, so that a name that is read goes through SetTarget and the
    // actor's pointer changes with it.
    std::string xTargetName = m_xTargetActorName;
    xRecord.Text( xTargetName );
    if ( xRecord.IsReading() )
        SetTarget( xTargetName.c_str() );
    if ( iVersion >= 4 )
        xRecord.Field( m_iToolsValue );
}

// Having no target is allowed and gives null quietly; the assertion is for a target that is there
// but isn't a hierarchy actor.
Mireo_Cutscene_HierarchyActor* Mireo_Cutscene_Event::GetTargetCharacter() const
{
    Mireo_Cutscene_HierarchyActor* const pxCharacter = m_pxTargetActor ? m_pxTargetActor->AsHierarchyActor() : nullptr;
    MIREO_ASSERT( pxCharacter || !m_pxTargetActor, "m_pxTargetActor->IsHierarchyActor()" );
    return pxCharacter;
}

// ---- Animations ----

void Mireo_Cutscene_AnimationEvent::ReleaseNames()
{
    m_xCutscene.RemoveAnimationName( m_iAnimationIndex );
}

void Mireo_Cutscene_AnimationEvent::LoadResources()
{
    Mireo_Cutscene_HierarchyActor* const pxActor = GetTargetCharacter();
    if ( pxActor && m_iAnimationIndex != MIREO_NO_NAME )
        pxActor->LoadAnimation( m_iAnimationIndex );
}

void Mireo_Cutscene_AnimationEvent::Reset()
{
    Mireo_Cutscene_Event::Reset();
    m_xCutscene.m_xAnimationNames.CheckIndex( m_iAnimationIndex );
}

void Mireo_Cutscene_AnimationEvent::Fire()
{
    Mireo_Cutscene_HierarchyActor* const pxActor = GetTargetCharacter();
    if ( !pxActor || m_iAnimationIndex == MIREO_NO_NAME )
        return;
    // The actor gets the time at which the event was due, not the frame's: due at 2.0 and fired at
    // 2.03, it is told 2.0. A range goes without the loop flag, and without FLAG_RANGE, which is
    // tested here and not passed on.
    if ( IsRange() )
        pxActor->PlayPrimaryRangeByIndex( m_iAnimationIndex, m_fTriggerTime, m_fStart, m_fEnd, GetRangeFlags(),
                                          m_fTweenDuration );
    else
        pxActor->PlayPrimaryByIndex( m_iAnimationIndex, m_fTriggerTime, m_uPlayFlags, m_fTweenDuration );
}

void Mireo_Cutscene_AnimationEvent::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Event::Fields( xRecord, iVersion );
    xRecord.Field( m_uPlayFlags );
    // From version 5 on the record holds an index into the cutscene's names, so those must match
    // the indices by the time the event is used. Older records hold the text, which ReadNames
    // turns into an index.
    if ( iVersion >= 5 )
        xRecord.Field( m_fTweenDuration, m_iAnimationIndex );
    else
        ReadNames( xRecord, iVersion );
    if ( iVersion >= 7 )
        xRecord.Field( m_fStart, m_fEnd );
}

// Older files say the animation in full.
void Mireo_Cutscene_AnimationEvent::ReadNames( Mireo_RecordCursor& xRecord, int iVersion )
{
    // The order is name, tween time, path. Version 1 has the name alone, version 2 adds the time
    // and version 3 the path, so each must be read in its turn even if the name then gets no
    // index.
    const std::string xName = xRecord.ReadText();
    if ( iVersion >= 2 )
        xRecord.Field( m_fTweenDuration );
    const std::string xPath = iVersion >= 3 ? xRecord.ReadText() : "";
    // Names and paths are two lists that share an index, so a path can be set only once its name
    // has one.
    m_iAnimationIndex = m_xCutscene.m_xAnimationNames.AddName( xName );
    if ( m_iAnimationIndex != MIREO_NO_NAME )
        m_xCutscene.m_xAnimationPaths.SetName( m_iAnimationIndex, xPath );
}

void Mireo_Cutscene_TimedAnimationEvent::Reset()
{
    Mireo_Cutscene_AnimationEvent::Reset();
    // This forgets the handle without removing the animation, so Stop has to come first if one
    // still plays.
    m_iHandle = MIREO_INVALID_HANDLE;
}

void Mireo_Cutscene_TimedAnimationEvent::Fire()
{
    Stop(); // a loop-back may fire it again before its time is over
    Mireo_Cutscene_HierarchyActor* const pxActor = GetTargetCharacter();
    if ( !pxActor || m_iAnimationIndex == MIREO_NO_NAME )
        return;

    // Without a duration the animation is to remove itself at its end. Its handle isn't kept, as
    // it may be out of date by the time Stop would use it.
    const bool bAutoRemove = m_fDuration <= 0.0f;
    const int iHandle = IsRange() ? pxActor->AddAnimationRangeByIndex( m_iAnimationIndex, m_fTriggerTime, m_fStart, m_fEnd,
                                                                       GetRangeFlags(), m_fWeight, m_fTweenDuration, bAutoRemove )
                                  : pxActor->AddAnimationByIndex( m_iAnimationIndex, m_fTriggerTime, m_uPlayFlags, m_fWeight,
                                                                  m_fTweenDuration, bAutoRemove );
    m_iHandle = bAutoRemove ? MIREO_INVALID_HANDLE : iHandle;
}

void Mireo_Cutscene_TimedAnimationEvent::Update()
{
    // Without a duration this is true from the start, but then there is no handle and Stop does
    // nothing.
    if ( m_fTriggerTime + m_fDuration <= m_xCutscene.Timer )
        Stop();
}

void Mireo_Cutscene_TimedAnimationEvent::Stop()
{
    // A handle is kept only after Fire has found a character, so the target needs no test here,
    // provided that it isn't changed while the animation plays. Clearing the handle makes a second
    // Stop harmless.
    if ( m_iHandle != MIREO_INVALID_HANDLE )
        GetTargetCharacter()->RemoveAnimation( std::exchange( m_iHandle, MIREO_INVALID_HANDLE ) );
}

void Mireo_Cutscene_TimedAnimationEvent::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_AnimationEvent::Fields( xRecord, iVersion );
    xRecord.Field( m_fWeight, m_fDuration );
}

// ---- The picture ----

void Mireo_Cutscene_TimeScaleEvent::Fire()
{
    if ( !Mireo_Network::IsExternalNetworkActive() )
        Mireo_Timers::SetTimeScale( GetScale() );
}

// 0 would stop the cutscene itself, for good. Machines that play together keep one time.
float Mireo_Cutscene_TimeScaleEvent::GetScale() const
{
    constexpr float SLOWEST = 0.05f, FASTEST = 5.0f;
    return Mireo_Network::IsExternalNetworkActive() ? 1.0f : std::clamp( m_fTimeScale, SLOWEST, FASTEST );
}

void Mireo_Cutscene_TimeScaleEvent::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Event::Fields( xRecord, iVersion );
    xRecord.Field( m_fTimeScale );
}

void Mireo_Cutscene_FieldOfViewEvent::Fire()
{
    // The change starts from whatever the field of view is now, in degrees like the target, while
    // the cutscene itself works in radians. The update at once gives the first frame its value,
    // and makes a change without a duration a cut.
    m_bDone = false;
    m_fStartFieldOfView = Mireo_Maths::RadToDeg( m_xCutscene.GetFieldOfView() );
    Update();
}

void Mireo_Cutscene_FieldOfViewEvent::Update()
{
    if ( m_bDone )
        return;
    const float fElapsed = m_xCutscene.Timer - m_fTriggerTime;
    // This is settled before the division below, so a duration of 0 goes straight to the target.
    // From 60 to 40 degrees over 2 seconds, half a second in gives 60 - 20 * 0.25 = 55. Once done,
    // the event stops writing, and leaves the field of view to others.
    m_bDone = fElapsed >= m_fDuration;
    const float fDegrees =
        m_bDone ? m_fFieldOfView : Mireo_Maths::Lerp( m_fStartFieldOfView, m_fFieldOfView, fElapsed / m_fDuration );
    m_xCutscene.SetFieldOfView( Mireo_Maths::DegToRad( fDegrees ) );
}

void Mireo_Cutscene_FieldOfViewEvent::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Event::Fields( xRecord, iVersion );
    xRecord.Field( m_fDuration, m_fFieldOfView );
}

void Mireo_Cutscene_SubtitleEvent::Fire()
{
    m_xCutscene.ShowNextSubtitle();
}

void Mireo_Cutscene_BeamEvent::Fire()
{
    // A loop-back may fire this while its last beam is still there, and m_uBeamID can hold only
    // one.
    Stop();
    if ( m_fDuration <= 0.0f )
        return;
    // The decay rate follows from the duration, 0.25 for 4 seconds, and isn't in the record. It
    // goes into a copy, which leaves the event's own template as it was loaded.
    Mireo_BeamTemplate xTemplate = m_xTemplate;
    xTemplate.m_fDecayRate = 1 / m_fDuration;
    if ( const Mireo_Beam* const pxBeam = Mireo_Beam_System::CreateBeam( m_xStart, m_xEnd, xTemplate ) )
        m_uBeamID = pxBeam->m_uBeamID;
    // Starting from the due time, the update that follows makes up for the part of the frame that
    // has already gone by.
    m_fLastUpdate = m_fTriggerTime;
    Update();
}

// It goes by the cutscene's time, which may stand still or leap.
void Mireo_Cutscene_BeamEvent::Update()
{
    // The last step may pass the end; after it the beam is left alone until Stop. If no beam could
    // be made, m_uBeamID is still MIREO_NO_BEAM from the Stop in Fire.
    if ( m_uBeamID == MIREO_NO_BEAM || m_fLastUpdate >= m_fTriggerTime + m_fDuration )
        return;
    Mireo_Beam_System::AdvanceBeam( m_uBeamID, m_xCutscene.Timer - m_fLastUpdate );
    m_fLastUpdate = m_xCutscene.Timer;
}

void Mireo_Cutscene_BeamEvent::Stop()
{
    if ( m_uBeamID != MIREO_NO_BEAM )
        Mireo_Beam_System::DestroyBeam( std::exchange( m_uBeamID, MIREO_NO_BEAM ) );
}

void Mireo_Cutscene_BeamEvent::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Event::Fields( xRecord, iVersion );
    xRecord.Field( m_xStart, m_xEnd, m_xTemplate.m_iTextureQuadrant );
    xRecord.Field( m_xTemplate.m_fWidthAtFullLife, m_xTemplate.m_fWidthAtZeroLife, m_xTemplate.m_fStartSpeed,
                   m_xTemplate.m_fEndSpeed, m_fDuration );
    xRecord.Field( m_xTemplate.m_afStartColourAtFullLife, m_xTemplate.m_afEndColourAtFullLife,
                   m_xTemplate.m_afStartColourAtZeroLife, m_xTemplate.m_afEndColourAtZeroLife );
}

void Mireo_Cutscene_FadeEvent::Fire()
{
    // A seek may come in the middle of it.
    const float fElapsed = m_xCutscene.IsSeeking() ? m_xCutscene.Timer - m_fTriggerTime : 0.0f;
    const auto fnChannel = []( float f ) { return std::clamp( f, 0.0f, 1.0f ); };
    Mireo_FullScreenSFX_System::CancelFade();
    Mireo_FullScreenSFX_System::StartFade(
        m_uFadeFlags & FLAG_TO_COLOUR ? Mireo_FullScreenSFX_System::FADE_TO_COLOUR : Mireo_FullScreenSFX_System::FADE_FROM_COLOUR,
        std::max( m_fDuration - fElapsed, 0.0f ),
        Mireo_Colour{ fnChannel( m_fRed ), fnChannel( m_fGreen ), fnChannel( m_fBlue ), 1.0f }.ToARGB() );
}

void Mireo_Cutscene_FadeEvent::Stop()
{
    if ( m_uFadeFlags & FLAG_ENDS_WITH_CUTSCENE )
        Mireo_FullScreenSFX_System::CancelFade();
}

void Mireo_Cutscene_FadeEvent::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Event::Fields( xRecord, iVersion );
    xRecord.Field( m_fRed, m_fGreen, m_fBlue, m_fDuration, m_uFadeFlags );
}

// ---- The level, and the time line itself ----

void Mireo_Cutscene_StaticMessageEvent::ReleaseNames()
{
    if ( m_usBlock != MIREO_STATICMESSAGE_EMPTYBLOCK )
        Mireo_StaticMessage_System::ClearBlock( std::exchange( m_usBlock, MIREO_STATICMESSAGE_EMPTYBLOCK ) );
}

// Every machine plays the cutscene, and only one runs the level.
void Mireo_Cutscene_StaticMessageEvent::Fire()
{
    // A cutscene that is resuming sends nothing, so the level doesn't get the message from it
    // again.
    if ( Mireo_Network::IsServer() && !m_xCutscene.IsResuming() )
        Mireo_StaticMessage_System::SendBlock( m_usBlock, MIREO_GUID_UNREGISTERED );
}

void Mireo_Cutscene_StaticMessageEvent::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Event::Fields( xRecord, iVersion );
    // The block is 16 bits in memory but 32 in the file.
    xRecord.FieldAs<uint32_t>( m_usBlock );
}

void Mireo_Cutscene_LoopBackEvent::Reset()
{
    Mireo_Cutscene_Event::Reset();
    // Slots may be empty, so the index alone isn't enough. A bad target is dropped here, and the
    // loop then goes by m_fLoopLength; Fire relies on this check and indexes without one.
    const bool bExists =
        m_iTargetEvent >= 0 && m_iTargetEvent < std::ssize( m_xCutscene.m_apxEvents ) && m_xCutscene.m_apxEvents[m_iTargetEvent];
    if ( m_iTargetEvent != NO_TARGET_EVENT && !MIREO_VERIFY( bExists, "A cutscene loops back to an event that doesn't exist" ) )
        m_iTargetEvent = NO_TARGET_EVENT;
}

void Mireo_Cutscene_LoopBackEvent::Fire()
{
    // Both ends are times as loaded, so the length is the same each round. At 10 seconds with a
    // length of 4 the loop starts at 6: an event at 7 fires again at 11 and 15, and this one at 14
    // and 18.
    const float fLoopStart =
        m_iTargetEvent == NO_TARGET_EVENT ? m_fTime - m_fLoopLength : m_xCutscene.m_apxEvents[m_iTargetEvent]->m_fTime;
    const float fLoopLength = m_fTime - fLoopStart;
    if ( fLoopLength <= 0.0f )
        return; // there is nothing to go back to

    for ( const auto& pxEvent : m_xCutscene.m_apxEvents )
    {
        // Actors are compared by pointer, so a loop-back without a target repeats the events that
        // have none.
        if ( !pxEvent || pxEvent->m_pxTargetActor != m_pxTargetActor )
            continue;
        MIREO_ASSERT( pxEvent.get() == this || pxEvent->m_eType != MCET_LoopBack, "only allowed one loop back event per actor" );
        // The test uses m_fTime, as trigger times move on each round. This event passes it too and
        // so arms itself again, which means that m_bFired must be set before Fire is called, not
        // after.
        if ( pxEvent->m_fTime >= fLoopStart )
        {
            pxEvent->m_bFired = false;
            pxEvent->m_fTriggerTime += fLoopLength;
        }
    }
}

void Mireo_Cutscene_LoopBackEvent::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Event::Fields( xRecord, iVersion );
    xRecord.Field( m_fLoopLength );
    if ( iVersion >= 6 )
        xRecord.Field( m_iTargetEvent );
}

void Mireo_Cutscene_AttachmentEvent::Fire()
{
    // Unlike GetTargetCharacter, this passes over another kind of actor without a report.
    Mireo_Cutscene_HierarchyActor* const pxActor = m_pxTargetActor ? m_pxTargetActor->AsHierarchyActor() : nullptr;
    if ( pxActor && m_iAttachmentID != 0 )
        pxActor->SetAttachmentActive( m_iAttachmentID, m_eType == MCET_ActivateAttachment );
}

void Mireo_Cutscene_AttachmentEvent::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    Mireo_Cutscene_Event::Fields( xRecord, iVersion );
    xRecord.Field( m_iAttachmentID );
}
