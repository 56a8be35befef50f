/*
 * Plays one cutscene: it owns the actors and the timed events, moves the timer, and keeps a
 * streamed soundtrack in step with the picture. Start enters it with Mireo_Cutscene_System, starts
 * the actors, resets the events and holds the soundtrack ready; each Update then moves the timer,
 * the actors and the events, in that order, until Stop takes it all down. Seek, Resume and Skip
 * use the same Update with a larger step. Events may stop or restart the cutscene from inside an
 * update, so code that goes on afterwards compares m_uStartsAndStops with the value it saw before.
 * Fields reads and writes the stored record by its chunk version.
 */
#include "Cutscene/Mireo_Cutscene.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashedLocalisedText.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Sound/Mireo_Sound_System.h"

#include <map>

namespace
{
// Less shows nothing, and more than half a turn doesn't fit a flat picture.
constexpr float CUTSCENE_NARROWEST_VIEW = Mireo_Maths::DegToRad( 1.0f );
constexpr float CUTSCENE_WIDEST_VIEW = Mireo_Maths::DegToRad( 179.0f );

// No angle in radians that anybody wants is as small as this one, which is a right angle's radians taken for degrees.
constexpr float CUTSCENE_DOUBTFUL_VIEW = Mireo_Maths::DegToRad( Mireo_Maths::Pi / 2.0f );

// AdvanceTimer cuts the timer back to the length, so events at the very end still come due.
constexpr float CUTSCENE_BEYOND_END = 1.0f; // seconds that a skip seeks past the end

// Soundtracks that are spoken lie in a folder for each language. Files name the English one.
constexpr char CUTSCENE_ENGLISH_FOLDER[] = "cutscene";
struct Cutscene_LanguageFolder
{
    unsigned int m_uLanguage;
    const char* m_szFolder;
};
// A language that isn't listed plays the soundtrack from the English folder.
constexpr Cutscene_LanguageFolder CUTSCENE_LANGUAGE_FOLDERS[] = {
    { 2, "cuts_fr" }, { 3, "cuts_ge" }, { 4, "cuts_it" }, { 5, "cuts_sp" }, { 8, "cuts_ru" }
};

// Chunk versions that brought a field.
constexpr int CUTSCENE_VERSION_DIRECTORY = 2;
constexpr int CUTSCENE_VERSION_SOUNDTRACK = 3;
constexpr int CUTSCENE_VERSION_LENGTH = 4;
constexpr int CUTSCENE_VERSION_NAMES = 7;
constexpr int CUTSCENE_VERSION_FLAGS = 9; // and the end message
constexpr int CUTSCENE_VERSION_FIELD_OF_VIEW = 10;
constexpr int CUTSCENE_VERSION_SUBTITLES = 11;
constexpr int CUTSCENE_VERSION_TOOLS_FLAG = 12; // older ones all have it

// Only the first find is replaced, and a text without one stays as it is.
void Cutscene_ReplaceFirst( std::string& xText, const char* szOld, const char* szNew )
{
    if ( const size_t uFound = xText.find( szOld ); uFound != std::string::npos )
        xText.replace( uFound, std::strlen( szOld ), szNew );
}
}

void Mireo_CutsceneProfile::AddFrame()
{
    const uint32_t uPrimitives = Mireo_PlatformRender::GetNumberOfTrianglesDrawn();
    const float fFrameRate = Mireo_Timers::GetFrameRate();
    // Rates and primitives are kept as sums; an average needs a division by m_uFrames.
    m_uPrimitives += uPrimitives;
    m_uMostPrimitives = std::max( m_uMostPrimitives, uPrimitives );
    m_fLowestFrameRate = std::min( m_fLowestFrameRate, fFrameRate );
    m_fFrameRates += fFrameRate;
    ++m_uFrames;
}

Mireo_Cutscene::Mireo_Cutscene( const char* szName ) : CutsceneName( szName ) {}

Mireo_Cutscene::~Mireo_Cutscene()
{
    // Stopping takes the cutscene out of Mireo_Cutscene_System before its memory goes. The
    // qualified name calls this class's Stop, as anything derived is already destroyed here.
    if ( m_bPlaying )
        Mireo_Cutscene::Stop();
}

// The cutscene owns the actor, and the pointer is only lent. It is null when Create makes nothing
// of the type.
Mireo_Cutscene_Actor* Mireo_Cutscene::AddActor( Mireo_Cutscene_ActorType eType, const char* szName )
{
    auto pxActor = Mireo_Cutscene_Actor::Create( eType, *this );
    if ( !pxActor )
        return nullptr;
    pxActor->ActorName = szName;
    return m_apxActors.emplace_back( std::move( pxActor ) ).get();
}

// Events are kept in the order they are added, not by time; UpdateEvents looks at every one of
// them.
Mireo_Cutscene_Event* Mireo_Cutscene::AddEvent( Mireo_CutsceneEventType eType, float fTime, const char* szTargetActor )
{
    auto pxEvent = Mireo_Cutscene_Event::Create( eType, *this );
    if ( !pxEvent )
        return nullptr;
    pxEvent->m_fTime = fTime;
    pxEvent->SetTarget( szTargetActor );
    return m_apxEvents.emplace_back( std::move( pxEvent ) ).get();
}

void Mireo_Cutscene::ReleaseNames()
{
    for ( const auto& pxActor : m_apxActors )
        pxActor->ReleaseNames();
    ForEachEvent( []( Mireo_Cutscene_Event& xEvent ) { xEvent.ReleaseNames(); } );
}

void Mireo_Cutscene::RemoveSkinName( int& iIndex )
{
    RemoveNames( iIndex, m_xSkinNames, m_xSkinPaths );
}

void Mireo_Cutscene::RemoveAnimationName( int& iIndex )
{
    RemoveNames( iIndex, m_xAnimationNames, m_xAnimationPaths );
}

// A name and its path share an index, but the path may be empty and is then left alone. The
// caller's index is cleared at the end, so a second call with it does nothing.
void Mireo_Cutscene::RemoveNames( int& iIndex, Mireo_NameList& xNames, Mireo_NameList& xPaths )
{
    if ( iIndex == MIREO_NO_NAME )
        return;
    xNames.RemoveName( iIndex );
    if ( !xPaths.GetName( iIndex ).empty() )
        xPaths.RemoveName( iIndex );
    iIndex = MIREO_NO_NAME;
}

// Turning it on starts a new profile and drops the old numbers. Turning it off, as Stop does,
// keeps them for reading.
void Mireo_Cutscene::SetProfiling( bool bOn )
{
    if ( !bOn )
    {
        if ( m_xProfile )
            m_xProfile->m_bOn = false;
    }
    else if ( MIREO_VERIFY( Mireo_Network::HasLocalPlayers(),
                            "Shouldn't be activating cutscene profiling on server-only machines." ) )
    {
        m_xProfile.emplace();
    }
}

void Mireo_Cutscene::RestartActorEvents( const Mireo_Cutscene_Actor& xActor )
{
    ForEachEvent( [&]( Mireo_Cutscene_Event& xEvent ) {
        if ( xEvent.m_pxTargetActor != &xActor )
            return;
        xEvent.Stop();
        xEvent.Reset();
        // Trigger times count from the start of the cutscene, so the present time is added: an
        // event that Reset puts at 2 seconds comes due at 12 when the timer is at 10.
        xEvent.m_fTriggerTime += Timer;
    } );
}

// ---- Start and stop

void Mireo_Cutscene::Start()
{
    if ( m_bPlaying )
        Stop();
    MIREO_ASSERT( !HasSoundTrack() || !Mireo_Cutscene_System::IsPlayingSoundTrack(),
                  "Cutscene already playing that uses a soundtrack?" );
    // The system can refuse, and then nothing has been started and m_bPlaying stays false.
    if ( !Mireo_Cutscene_System::AddCurrentCutscene( *this ) )
        return;

    // Counted here and in Stop, so a restart from within an update shows as well as a stop does.
    ++m_uStartsAndStops;
    m_bPlaying = true;
    m_bUpdatedSinceStart = false;
    m_iCurrentSubtitle = -1;
    Timer = 0.0f;

    for ( const auto& pxActor : m_apxActors )
        pxActor->Start();
    // A second pass, so that an attachment finds every actor started, even one further down the
    // list.
    for ( const auto& pxActor : m_apxActors )
        pxActor->StartAttachments();
    if ( HasFlag( MIREO_CUTSCENE_FLAG_LENGTH_FROM_TRACKS ) )
        TakeLengthFromTracks();
    ForEachEvent( []( Mireo_Cutscene_Event& xEvent ) { xEvent.Reset(); } );

    // 0 means that the cutscene has no view of its own to set, and without a camera actor the view
    // isn't touched.
    if ( HoldsCamera() && m_fInitialFOV != 0.0f )
    {
        MIREO_ASSERT( m_fInitialFOV > CUTSCENE_DOUBTFUL_VIEW, "invalid FOV: deg/rad confusion?" );
        MIREO_ASSERT( m_fInitialFOV < Mireo_Maths::Deg180, "invalid FOV" );
        SetFieldOfView( m_fInitialFOV );
    }
    if ( HasSoundTrack() )
        StartSoundTrack();
}

void Mireo_Cutscene::Stop()
{
    if ( !m_bPlaying )
        return;

    ++m_uStartsAndStops;
    // Cleared before events and actors are told, so that a Stop that comes back from one of them
    // returns at once.
    m_bPlaying = false;
    ForEachEvent( []( Mireo_Cutscene_Event& xEvent ) { xEvent.Stop(); } );
    for ( const auto& pxActor : m_apxActors )
        pxActor->Stop();
    StopSoundTrack();
    Mireo_Cutscene_System::RemoveCurrentCutscene( *this );
    SetProfiling( false );
}

void Mireo_Cutscene::TakeLengthFromTracks()
{
    // The stored length is dropped, and the actor whose track ends last decides.
    m_fLength = 0.0f;
    for ( const auto& pxActor : m_apxActors )
        m_fLength = std::max( m_fLength, pxActor->GetEndTime() );
}

void Mireo_Cutscene::SetFieldOfView( float fRadians ) const
{
    const float fFieldOfView = std::clamp( fRadians, CUTSCENE_NARROWEST_VIEW, CUTSCENE_WIDEST_VIEW );
    // Camera 0 stays the current one afterwards.
    Mireo_Camera::SetCurrentCamera( 0 );
    if ( HasFlag( MIREO_CUTSCENE_FLAG_LETTERBOX ) )
        Mireo_Camera::SetFieldOfView( fFieldOfView );
    else
        Mireo_Camera::SetStandardFieldOfView( fFieldOfView );
}

// Undoes SetFieldOfView: the camera keeps the tangent of half the angle, so a tangent of 1 gives
// 90 degrees. The letterbox flag has to pick the same measure in both.
float Mireo_Cutscene::GetFieldOfView() const
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCamera( 0 );
    return 2.0f *
           std::atan( HasFlag( MIREO_CUTSCENE_FLAG_LETTERBOX ) ? xCamera.m_fTanHalfFieldOfView : xCamera.GetStandardTangent() );
}

// ---- The soundtrack, which has the streams to itself. It starts with the first picture after a start or a seek.

void Mireo_Cutscene::StartSoundTrack()
{
    Mireo_Sound_System::StopAllStreamingSounds();
    m_iSoundTrack = Mireo_Sound_System::CreateStreamingSound( SoundTrackName.c_str(), MIREO_SOUND_CATEGORY_MASTER );
    // Without a stream the cutscene plays on in silence, and Update doesn't wait for one.
    if ( m_iSoundTrack == MIREO_INVALID_HANDLE )
        return;

    // Played and paused at once; Update resumes it when the first picture is done and the stream
    // is ready.
    Mireo_Sound_System::PlayStreamingSound( m_iSoundTrack, false );
    HoldSoundTrack();
}

void Mireo_Cutscene::HoldSoundTrack()
{
    // Waiting without a stream would stop the timer for good, as nothing would ever become ready.
    m_bWaitingForSoundTrack = m_iSoundTrack != MIREO_INVALID_HANDLE;
    Mireo_Sound_System::PlatformPauseStream( m_iSoundTrack );
    Mireo_Sound_System::PlatformSetStreamPosition( m_iSoundTrack, GetSoundTrackTime() );
}

// The sound keeps its pace where the picture is slow, and so gets ahead of the timer.
float Mireo_Cutscene::GetSoundTrackTime()
{
    // The map sorts the time scale events and marks where each scale begins; the entry at Timer
    // only closes the last stretch. With a scale of 0.5 from second 4 and the timer at 10, the
    // sound is at 4 / 1 + 6 / 0.5 = 16 seconds. At 0 there is a single entry, and the sum stays 0.
    std::map<float, float> xScales = { { 0.0f, 1.0f }, { Timer, 1.0f } }; // from that time on
    ForEachEvent( [&]( const Mireo_Cutscene_Event& xEvent ) {
        // An event at 0 or earlier replaces the scale of 1 that the cutscene would begin with.
        if ( xEvent.m_eType == MCET_TimeScale && xEvent.m_fTime < Timer )
            xScales[std::max( xEvent.m_fTime, 0.0f )] = static_cast<const Mireo_Cutscene_TimeScaleEvent&>( xEvent ).GetScale();
    } );
    float fSeconds = 0.0f;
    for ( auto xFrom = xScales.begin(), xTo = std::next( xFrom ); xTo != xScales.end(); ++xFrom, ++xTo )
        fSeconds += ( xTo->first - xFrom->first ) / xFrom->second;
    return fSeconds;
}

void Mireo_Cutscene::StopSoundTrack()
{
    m_bWaitingForSoundTrack = false;
    if ( m_iSoundTrack == MIREO_INVALID_HANDLE )
        return;

    Mireo_Sound_System::StopStreamingSound( m_iSoundTrack );
    Mireo_Sound_System::DestroyStreamingSound( m_iSoundTrack );
    m_iSoundTrack = MIREO_INVALID_HANDLE;
}

// While the soundtrack is held it is paused already, and only Update may resume it; otherwise it
// would run before the picture.
void Mireo_Cutscene::PauseSoundTrack( bool bPause )
{
    if ( m_bWaitingForSoundTrack )
        return;
    if ( bPause )
        Mireo_Sound_System::PlatformPauseStream( m_iSoundTrack );
    else
        Mireo_Sound_System::PlatformResumeStream( m_iSoundTrack );
}

// ---- Frame

void Mireo_Cutscene::Update( float fStep )
{
    if ( !MIREO_VERIFY( m_bPlaying, "Playing" ) )
        return;

    if ( m_bWaitingForSoundTrack )
    {
        // Time stands still during the wait, but actors and events are still updated. The stream
        // is resumed only after one such update, and the timer moves from the next one on.
        fStep = 0.0f;
        if ( m_bUpdatedSinceStart && Mireo_Sound_System::PlatformIsStreamReady( m_iSoundTrack ) )
        {
            Mireo_Sound_System::PlatformResumeStream( m_iSoundTrack );
            m_bWaitingForSoundTrack = false;
        }
    }
    if ( HasEnd() && Timer >= m_fLength )
        return End(); // one update later, so that its last picture is seen

    AdvanceTimer( fStep < 0.0f ? Mireo_Timers::GetGameFrameTime() : fStep );
    UpdateActors();
    // Set before the events run: one of them may restart the cutscene, and setting it afterwards
    // would hide that the new run has had no update.
    m_bUpdatedSinceStart = true;
    UpdateEvents();
    if ( m_xProfile && m_xProfile->m_bOn )
        m_xProfile->AddFrame();
}

void Mireo_Cutscene::End()
{
    // Stopped first, so that whatever the message sets off finds the cutscene over and may start
    // it again.
    Stop();
    SendEndMessage();
}

// With an end the timer halts at the length. Without one it goes round: at a length of 10, a step
// of 0.3 from 9.9 restarts the cutscene at 0.2. A length of 0 lets it run on without bound.
void Mireo_Cutscene::AdvanceTimer( float fStep )
{
    Timer += fStep;
    if ( HasEnd() )
    {
        Timer = std::min( Timer, m_fLength );
    }
    else if ( m_fLength > 0.0f && Timer >= m_fLength )
    {
        const float fBeyond = std::fmod( Timer, m_fLength );
        // Tells whatever Start calls that this is a new round, not a first start.
        m_bWrapping = true;
        Start();
        m_bWrapping = false;
        // Only now, since Start has set the timer to 0.
        Timer = fBeyond;
    }
}

// The camera looks at where its target is now, whichever of them was loaded first.
void Mireo_Cutscene::UpdateActors()
{
    for ( const bool bTargets : { true, false } )
    {
        for ( const auto& pxActor : m_apxActors )
        {
            if ( ( pxActor->m_eType == MIREO_CUTSCENE_ACTOR_TARGET ) == bTargets )
                pxActor->Update();
        }
    }
}

void Mireo_Cutscene::UpdateEvents()
{
    const uint32_t uThisRun = m_uStartsAndStops;
    // After a large step all events that are due fire in this one pass, in list order and not by
    // time. The loop ends as soon as one of them stops or restarts the cutscene, and it reads the
    // size anew each time, so events may be added meanwhile.
    for ( size_t uEvent = 0; uEvent < m_apxEvents.size() && uThisRun == m_uStartsAndStops; ++uEvent )
    {
        Mireo_Cutscene_Event* const pxEvent = m_apxEvents[uEvent].get();
        if ( !pxEvent )
            continue;
        if ( pxEvent->m_bFired )
        {
            pxEvent->Update();
        }
        else if ( pxEvent->m_fTriggerTime <= Timer )
        {
            // Marked before Fire, so that a restart from within it doesn't have its own setting of
            // the flag overwritten.
            pxEvent->m_bFired = true;
            pxEvent->Fire();
        }
    }
}

void Mireo_Cutscene::Render()
{
    // A cutscene that was started after this frame's update would otherwise be drawn with actors
    // that have never been placed.
    if ( m_bPlaying && !m_bUpdatedSinceStart )
        Update( 0.0f );
    // Asked again, since that update may have stopped it.
    if ( !m_bPlaying )
        return;
    for ( const auto& pxActor : m_apxActors )
        pxActor->Render();
}

// ---- Other times

void Mireo_Cutscene::Seek( float fTime )
{
    SeekAs( SEEK_FIRE, fTime );
}

void Mireo_Cutscene::Resume( float fTime )
{
    SeekAs( SEEK_RESUME, fTime );
}

// Time only runs forwards, so an earlier time is reached by starting again: from 12 to 5 the timer
// goes to 0 and then takes a step of 5. From 12 to 20 it is one step of 8. m_eSeek is set only
// while that update runs, and is all that sets Seek and Resume apart.
void Mireo_Cutscene::SeekAs( Seeking eSeek, float fTime )
{
    if ( !MIREO_VERIFY( m_bPlaying, "Playing" ) || !MIREO_VERIFY( fTime >= 0.0f, "time>=0" ) )
        return;
    if ( fTime < Timer )
        Start();

    m_bWaitingForSoundTrack = false; // or no time would pass
    m_eSeek = eSeek;
    Update( fTime - Timer );
    m_eSeek = SEEK_NONE;
    // The stream moves to the new time and waits there for the next picture.
    HoldSoundTrack();
}

void Mireo_Cutscene::Skip()
{
    if ( !m_bPlaying )
        return;
    // One that goes round has no end to jump to; it just stops, without the end message.
    if ( !HasEnd() )
        return Stop();

    // With the stream gone, the seek has nothing to hold and wait for.
    StopSoundTrack();
    const uint32_t uThisRun = m_uStartsAndStops;
    Seek( m_fLength + CUTSCENE_BEYOND_END );
    // If the timer was already at the end, the update has called End itself, and this keeps the
    // message from going out twice.
    if ( uThisRun == m_uStartsAndStops ) // none of its messages has stopped it, or started it anew
        End();
}

// Gives the lasting effects without playing: static messages go out in list order, whatever their
// times, and neither timer nor actors are touched.
void Mireo_Cutscene::FireStaticMessagesAndEnd()
{
    ForEachEvent( []( Mireo_Cutscene_Event& xEvent ) {
        if ( xEvent.m_eType == MCET_StaticMessage )
            xEvent.Fire();
    } );
    SendEndMessage();
}

// The host's copy speaks for all machines.
void Mireo_Cutscene::SendEndMessage() const
{
    if ( m_usEndMessageBlock != MIREO_STATICMESSAGE_EMPTYBLOCK && Mireo_Network::IsServer() )
        Mireo_StaticMessage_System::SendBlock( m_usEndMessageBlock, MIREO_GUID_UNREGISTERED );
}

// ---- Subtitles

void Mireo_Cutscene::ShowCurrentSubtitle()
{
    // -1 means that no subtitle is on, and an ID of 0 is an empty place in the list.
    if ( m_iCurrentSubtitle < 0 || m_iCurrentSubtitle >= std::ssize( m_auSubtitleIDs ) ||
         m_auSubtitleIDs[m_iCurrentSubtitle] == 0 )
        return;
    if ( const Mireo_UnicodeChar* const wszText = Mireo_HashedLocalisedText::GetText( m_auSubtitleIDs[m_iCurrentSubtitle] ) )
        ShowSubtitle( wszText );
}

void Mireo_Cutscene::ShowSubtitle( const Mireo_UnicodeChar* wszText )
{
    const float fBottom = 0.925f;
    // The box is as high as the letterbox bar and ends at fBottom: a bar of 0.125 puts its top at
    // 0.8.
    const Mireo_ScreenRectangle xRectangle = { 0.075f, fBottom - Mireo_Cutscene_System::GetLetterboxBarFraction(), 0.924f,
                                               fBottom };
    Mireo_Font_System::SelectFont( 0 );
    Mireo_Font_System::DrawTextInRectangle( wszText, &xRectangle, 0.0f, 0.0f, 0.75f, 0.9f, 0xFFFFFFFF, SUBTITLE_FORMAT );
}

// ---- Questions

bool Mireo_Cutscene::HoldsCamera() const
{
    return std::ranges::any_of( m_apxActors,
                                []( const auto& pxActor ) { return pxActor->m_eType == MIREO_CUTSCENE_ACTOR_CAMERA; } );
}

// Case doesn't matter, the first of several equal names wins, and null means there is none.
Mireo_Cutscene_Actor* Mireo_Cutscene::FindActor( const char* szName ) const
{
    const auto itFound = std::ranges::find_if(
        m_apxActors, [=]( const auto& pxActor ) { return Mireo_String::EqualsIgnoreCase( pxActor->ActorName, szName ); } );
    return itFound == m_apxActors.end() ? nullptr : itFound->get();
}

// ---- Record

void Mireo_Cutscene::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    if ( iVersion >= CUTSCENE_VERSION_DIRECTORY )
        xRecord.Text( CutsceneDirectory );
    if ( iVersion >= CUTSCENE_VERSION_SOUNDTRACK )
        SoundTrackField( xRecord );
    if ( iVersion >= CUTSCENE_VERSION_LENGTH )
        xRecord.Field( m_fLength );
    if ( iVersion >= CUTSCENE_VERSION_NAMES )
        xRecord.Field( m_xSkinNames, m_xSkinPaths, m_xAnimationNames, m_xAnimationPaths );
    if ( iVersion >= CUTSCENE_VERSION_FLAGS )
    {
        xRecord.Field( m_uFlags );
        xRecord.FieldAs<uint32_t>( m_usEndMessageBlock );
    }
    // Has to follow the flags, or reading them in versions 9 to 11 would wipe the bit out again.
    if ( iVersion < CUTSCENE_VERSION_TOOLS_FLAG )
        m_uFlags |= MIREO_CUTSCENE_FLAG_TOOLS;
    if ( iVersion >= CUTSCENE_VERSION_FIELD_OF_VIEW )
        xRecord.Field( m_fInitialFOV );
    if ( iVersion >= CUTSCENE_VERSION_SUBTITLES )
        xRecord.CountedArray( m_auSubtitleIDs );
    if ( m_fLength < 0.0f )
        xRecord.Fail();
}

void Mireo_Cutscene::SoundTrackField( Mireo_RecordCursor& xRecord )
{
    if ( !xRecord.IsReading() )
    {
        // A copy, so that the name in use keeps its folder. Every language's folder is turned
        // back, which keeps files free of the language they were saved in.
        std::string xEnglish = SoundTrackName;
        for ( const Cutscene_LanguageFolder& xFolder : CUTSCENE_LANGUAGE_FOLDERS )
            Cutscene_ReplaceFirst( xEnglish, xFolder.m_szFolder, CUTSCENE_ENGLISH_FOLDER );
        return xRecord.WriteText( xEnglish );
    }

    xRecord.Text( SoundTrackName );
    for ( const Cutscene_LanguageFolder& xFolder : CUTSCENE_LANGUAGE_FOLDERS )
    {
        // In language 3, "cutscene/intro" becomes "cuts_ge/intro", and saving turns it back.
        if ( xFolder.m_uLanguage == Mireo_LocalisedText::GetLanguage() )
            Cutscene_ReplaceFirst( SoundTrackName, CUTSCENE_ENGLISH_FOLDER, xFolder.m_szFolder );
    }
}
