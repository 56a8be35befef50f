/*
 * Chooses, limits and plays spoken lines, in two halves. On the server, Say and SayScripted end in
 * SpeakLine, which takes a speaker slot, sends the sound to the clients, lets the AI hear it and
 * sends subtitles; Update must run each frame to free the slots. On the playing machine, PlayLine
 * and Silence manage a small ring of sound handles. Reset and End clear both halves but leave the
 * counters, which have a reset of their own.
 */
#include "Ai/Tovak_AI_Speech.h"

#include "Ai/Tovak_AI_Clock.h"
#include "Ai/Tovak_AI_SpeechTable.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_Message_PhysicalObject.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Tovak_Sound.h"

namespace
{
constexpr size_t SPEECH_MOST_LINES = 4; // at a time

// Metres from a player.
constexpr float SPEECH_RANGE = 80.0f; // farther off no line is spent on him
constexpr float SPEECH_SUBTITLE_RANGE = 30.0f;

constexpr float SPEECH_LONGEST_FIRST_WAIT_SECONDS = 1.0f;
constexpr float SPEECH_REPEAT_SPREAD = 0.4f; // of the pause: who calls again and again keeps no time
constexpr float SPEECH_PITCH_SPREAD = 0.08f; // between the deepest of those who share a voice and the highest
// Voices go by the GUID modulo 4 and pitches by the GUID modulo 7. As these share no factor, two
// soldiers sound alike only if their GUIDs differ by a multiple of 28.
constexpr uint32_t SPEECH_PITCHES = 7;

// A slot with MIREO_GUID_UNREGISTERED and no seconds left is free. The timers in m_axRepeat belong
// to the calls, whoever makes them, while m_axRecent holds one speaker's own pauses.
struct SpeechState
{
    struct Speaker
    {
        uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
        float m_fSecondsLeft = 0.0f;
    };

    struct Recent
    {
        uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
        int m_iEntry = 0;
        Tovak_AI_Timer m_xRepeat;
    };

    Speaker m_axSpeakers[SPEECH_MOST_LINES];
    Recent m_axRecent[16];
    Tovak_AI_Timer m_axRepeat[Tovak_AI_SpeechTable::NUM_CALLS];
};
SpeechState s_xSpeech;

// Kept apart from SpeechState so that End doesn't make the wordings begin again. m_uCalls only
// picks the next place in m_axRecent, so it may run on from any value.
struct SpeechCounters
{
    size_t m_uCalls = 0;
    uint32_t m_auTimesSaid[Tovak_AI_SpeechTable::NUM_CALLS] = {}; // the wordings take turns
};
SpeechCounters s_xSpeechCounters;

// What this machine plays, in turn.
struct SpeechSound
{
    int m_iHandle = MIREO_INVALID_HANDLE;
    uint32_t m_uSpeakerGuid = MIREO_GUID_UNREGISTERED;
};
SpeechSound s_axSpeechSounds[SPEECH_MOST_LINES];
size_t s_uSpeechSoundsPlayed = 0;

void StopSpeechSound( SpeechSound& xSound )
{
    Mireo_Sound_System::DestroySound( xSound.m_iHandle );
    xSound.m_uSpeakerGuid = MIREO_GUID_UNREGISTERED;
}

void StopSpeechSoundOf( uint32_t uSpeakerGuid )
{
    for ( SpeechSound& xSound : s_axSpeechSounds )
    {
        if ( xSound.m_uSpeakerGuid == uSpeakerGuid )
            StopSpeechSound( xSound );
    }
}

bool IsSpeakerNear( const Tovak_ServerEntity_Actor& xSpeaker, const Tovak_ServerEntity_Player& xPlayer, float fRange )
{
    return xPlayer.GetPosition().IsWithinDistanceSquared( xSpeaker.GetPosition(), fRange * fRange );
}

// His own, else that of the line which ends first.
SpeechState::Speaker& FindSpeakerSlot( uint32_t uGuid )
{
    // Free slots have 0 seconds left, so they are chosen before any that is in use. If the slot
    // returned still has time left, either he is speaking himself or all four are taken, and Say
    // relies on this.
    SpeechState::Speaker* const pxOwn = std::ranges::find( s_xSpeech.m_axSpeakers, uGuid, &SpeechState::Speaker::m_uGuid );
    return pxOwn != std::end( s_xSpeech.m_axSpeakers )
               ? *pxOwn
               : *std::ranges::min_element( s_xSpeech.m_axSpeakers, {}, &SpeechState::Speaker::m_fSecondsLeft );
}

void SpeakLine( const Tovak_AI_SpeechLine& xLine, uint32_t uTimesSaid, const Tovak_ServerEntity_Actor& xSpeaker )
{
    const int iWording = static_cast<int>( uTimesSaid % xLine.m_iWordings );
    const int iVoice = static_cast<int>( xSpeaker.GetGuid() % xLine.m_iVoices );
    FindSpeakerSlot( xSpeaker.GetGuid() ) = { xSpeaker.GetGuid(), xLine.m_fLength };

    // Sounds are stored voice by voice within each wording. For TOVAK_SPEECH_ENEMY_SEEN, said 3
    // times before by GUID 10, the wording is 3 % 2 = 1 and the voice 10 % 4 = 2, which gives 8110
    // + 1 * 4 + 2 = 8116.
    const Tovak_Message_Speech xSpeech = { xLine.m_iFirstSound + iWording * xLine.m_iVoices + iVoice, 1.0f };
    xSpeaker.SendMessage( Mireo_Network::CreateMessage( TOVAK_MSG_SPEECH, xSpeech ), MIREO_DEST_CLIENT_ENTITY );
    Tovak_Sound::ReportAudibleSound( { .m_iLoudness = xLine.m_iLoudness,
                                       .m_uSourceGUID = xSpeaker.GetGuid(),
                                       .m_xPosition = xSpeaker.GetPosition(),
                                       .m_eSoundID = xSpeech.m_iSoundID } );

    // Each player's own machine knows whether he wants to read it.
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        if ( xLine.m_iFirstSubtitle >= 0 && IsSpeakerNear( xSpeaker, xPlayer, SPEECH_SUBTITLE_RANGE ) )
            Tovak_ConsoleMessage_System::SendShortConsoleMessage( TOVAK_CONSOLE_SPOKEN_LINE, xLine.m_iFirstSubtitle + iWording,
                                                                  MIREO_DEST_PLAYERS_CLIENT, xPlayer.GetGuid() );
    } );
}
}

void Tovak_AI_Speech::ResetCounters()
{
    s_xSpeechCounters = {};
}

void Tovak_AI_Speech::Reset()
{
    End();
    // The random first waits keep the calls from all becoming free in the same frame after a
    // reset.
    for ( Tovak_AI_Timer& xRepeat : s_xSpeech.m_axRepeat )
        xRepeat.Start( Mireo_Platform_Maths::RandomUnit() * SPEECH_LONGEST_FIRST_WAIT_SECONDS );
}

void Tovak_AI_Speech::End()
{
    s_xSpeech = {};
    std::ranges::for_each( s_axSpeechSounds, StopSpeechSound );
}

void Tovak_AI_Speech::Update()
{
    for ( SpeechState::Speaker& xSpeaker : s_xSpeech.m_axSpeakers )
    {
        xSpeaker.m_fSecondsLeft -= Mireo_Timers::GetGameFrameTime();
        // The whole slot is cleared, not just its time, because IsSpeaking looks only at the GUID.
        if ( xSpeaker.m_fSecondsLeft <= 0.0f )
            xSpeaker = {};
    }
}

void Tovak_AI_Speech::Say( Tovak_AI_SpeechEntry eEntry, uint32_t uSpeakerGuid )
{
    const auto axCalls = Tovak_AI_SpeechTable::GetCalls();
    // Timers and counters go by the place in the table, not by the entry's number:
    // TOVAK_SPEECH_DYING is 35 but has place 10. An unknown entry yields the size of the table,
    // which the check below catches before it is used as an index.
    const size_t uCall = std::ranges::find( axCalls, eEntry, &Tovak_AI_SpeechLine::m_iNumber ) - axCalls.begin();
    if ( !MIREO_VERIFY( uCall < axCalls.size(), "Unknown speech entry %d", eEntry ) || !s_xSpeech.m_axRepeat[uCall].IsOver() )
        return;

    // Death cuts short whatever he was saying.
    const bool bLastBreath = eEntry == TOVAK_SPEECH_DYING;
    const Tovak_ServerEntity_Actor* const pxSpeaker = Tovak_ServerEntity_Actor::FindByGuid( uSpeakerGuid );
    const auto fnHears = [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        return IsSpeakerNear( *pxSpeaker, xPlayer, SPEECH_RANGE );
    };
    // The null test must come first, since fnHears and the tests after it dereference pxSpeaker. A
    // dying call passes over the last two tests and so may take the slot of another's line.
    if ( !pxSpeaker || !Tovak_ServerEntity_Player::s_xPlayerList.FindIf( fnHears ) ||
         ( !bLastBreath && ( pxSpeaker->IsDestroyed() || FindSpeakerSlot( uSpeakerGuid ).m_fSecondsLeft > 0.0f ) ) )
        return;

    const auto fnIsRecent = [&]( const SpeechState::Recent& xRecent ) {
        return xRecent.m_uGuid == uSpeakerGuid && xRecent.m_iEntry == eEntry && !xRecent.m_xRepeat.IsOver();
    };
    if ( std::ranges::any_of( s_xSpeech.m_axRecent, fnIsRecent ) )
        return;

    // A line that he keeps to himself counts as said, for callers ask again in every frame.
    const Tovak_AI_SpeechLine& xLine = axCalls[uCall];
    // The ring has 16 places, so a seventeenth entry pushes out the oldest, even if its pause is
    // still running.
    SpeechState::Recent& xRecent = s_xSpeech.m_axRecent[s_xSpeechCounters.m_uCalls++ % std::size( s_xSpeech.m_axRecent )];
    xRecent = { uSpeakerGuid, eEntry, {} };
    xRecent.m_xRepeat.Start( xLine.m_fOwnRepeat );
    // A failed roll returns before the shared timer is started, so another soldier may still make
    // this call at once, while this one waits out his own repeat time.
    if ( Mireo_Platform_Maths::RandomUnit() >= xLine.m_fChance )
        return;

    // A repeat time of 5 seconds becomes one of 5 to 7.
    s_xSpeech.m_axRepeat[uCall].Start( xLine.m_fRepeat * ( 1.0f + SPEECH_REPEAT_SPREAD * Mireo_Platform_Maths::RandomUnit() ) );
    SpeakLine( xLine, s_xSpeechCounters.m_auTimesSaid[uCall]++, *pxSpeaker );
}

void Tovak_AI_Speech::SayScripted( int iLine, uint32_t uSpeakerGuid )
{
    // Chance, repeat times and distance aren't asked here, and a line still running doesn't hold
    // this one back: it takes the speaker's own slot, or the one that ends first. The count of 0
    // always picks the first wording.
    const Tovak_AI_SpeechLine* const pxLine = Tovak_AI_SpeechTable::FindScriptedLine( iLine );
    const Tovak_ServerEntity_Actor* const pxSpeaker = Tovak_ServerEntity_Actor::FindByGuid( uSpeakerGuid );
    if ( MIREO_VERIFY( pxLine, "Unknown scripted line %d", iLine ) && pxSpeaker && !pxSpeaker->IsDestroyed() )
        SpeakLine( *pxLine, 0, *pxSpeaker );
}

bool Tovak_AI_Speech::IsSpeaking( uint32_t uGuid )
{
    // Free slots carry MIREO_GUID_UNREGISTERED, so without this test that GUID would seem to be
    // speaking.
    return uGuid != MIREO_GUID_UNREGISTERED &&
           std::ranges::count( s_xSpeech.m_axSpeakers, uGuid, &SpeechState::Speaker::m_uGuid ) > 0;
}

void Tovak_AI_Speech::PlayLine( const Tovak_Message_Speech& xSpeech, uint32_t uSpeakerGuid, const Mireo_Vector_3& xPosition )
{
    StopSpeechSoundOf( uSpeakerGuid );
    // The place may still hold the oldest sound, which has to be destroyed before its handle is
    // overwritten. The array is static, so the pointer to the handle that is passed below stays
    // valid after the return.
    SpeechSound& xSound = s_axSpeechSounds[s_uSpeechSoundsPlayed++ % std::size( s_axSpeechSounds )];
    StopSpeechSound( xSound );
    xSound.m_uSpeakerGuid = uSpeakerGuid;

    // Runs from -0.5 to 0.5, which makes a pitch of 0.96 to 1.04. GUID 10 has the remainder 3, so
    // 3 / 6 - 0.5 = 0 and its pitch is exactly 1.
    const float fPitch = static_cast<float>( uSpeakerGuid % SPEECH_PITCHES ) / ( SPEECH_PITCHES - 1 ) - 0.5f;
    Tovak_Sound::PlaySoundAtPosition( xSpeech.m_iSoundID, xPosition,
                                      { .m_fVolume = std::clamp( xSpeech.m_fVolume, 0.0f, 1.0f ),
                                        .m_fPitch = 1.0f + fPitch * SPEECH_PITCH_SPREAD,
                                        .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES,
                                        .m_piHandle = &xSound.m_iHandle } );
}

void Tovak_AI_Speech::Silence( uint32_t uSpeakerGuid )
{
    StopSpeechSoundOf( uSpeakerGuid );
    // The slot is freed at once, so he no longer counts as speaking. His own pauses and the shared
    // timers run on.
    std::ranges::replace( s_xSpeech.m_axSpeakers, uSpeakerGuid, SpeechState::Speaker(), &SpeechState::Speaker::m_uGuid );
}
