/*
 * Makes each human sound of the bank and returns them in one vector, with id, peak, range and
 * sample rate. Breaths and cries come from constants, the calls and orders from the table of
 * speech, and briefings, wireless and radio messages from the game's texts, which
 * Content_GetSpokenText looks up by number or name. Content_FindRadioSound gives the ids of the
 * radio messages to the bank as well as to its other callers, so both rely on the order of
 * s_aszRadioTexts.
 */
#include "Sounds/Content_SpokenSounds.h"

#include "Ai/Tovak_AI_SpeechTable.h"
#include "Content_Output.h"
#include "Game/Tovak_Mission_System.h"
#include "Sounds/Content_SoundBank.h"
#include "Sounds/Content_Voice.h"
#include "Texts/Content_Texts.h"

#include <algorithm>

namespace
{
// How far a voice is heard, by its loudness to the soldiers.
struct Spoken_Reach
{
    float m_fPeak, m_fRange;
};
// Indexed by m_iLoudness without a check, so that must lie between 0 and 3. A loudness of 2 gives
// a peak of 0.5 and a range of 45 metres.
constexpr Spoken_Reach s_axReaches[] = { { 0.3f, 10 }, { 0.4f, 20 }, { 0.5f, 45 }, { 0.6f, 85 } };

struct Spoken_Cry
{
    const char* m_szName;
    uint32_t m_uID;
    const char* m_szSound;
    // The pitch is the one wanted in the end, since Content_Speak makes up for the throat: 480
    // with a throat of 1.5 asks the model for 320, which is then played 1.5 times as fast.
    // Content_MakeCry bends the result, from 1.1 times the pitch towards m_fLastPitch.
    float m_fThroat, m_fPitch, m_fStretch, m_fLastPitch;
    bool m_bLastBreath = false; // follows
    float m_fPeak = 0.45f, m_fRange = 40;
};

// Enough for frequencies up to about 5500 Hz, and Content_SpeakByRadio filters its speech at 3400
// already.
constexpr int SPOKEN_RADIO_RATE = 11025; // a radio has no highs

// What a scout can see and report. Lessons and the names of keys are only shown.
constexpr std::string_view s_aszRadioTexts[] = {
    "village_bridge",   "village_truck",   "village_unloaded", "village_clear",      "village_stirred",

    "sawmill_marksman", "sawmill_cache",   "sawmill_watched",  "sawmill_tower",      "sawmill_freed",   "sawmill_alarm",
    "sawmill_car",      "sawmill_gates",   "sawmill_alone",    "sawmill_car_rocket",

    "pass_posts",       "pass_marksman",   "pass_cache",       "pass_early",         "pass_laid",       "pass_late",
    "pass_bridge",      "pass_through",    "pass_attack",      "pass_last",          "pass_yard",       "pass_too_soon",
    "pass_blocked",     "pass_tank",       "pass_only_tank",   "pass_unarmed",       "pass_none_left",  "pass_one_man",
    "pass_yard_still",  "pass_yard_last",
};

// The bullet camera slows those of death down. If they were longer, or sank further, they would be cows. The last one, an octave
// up, is also a rat's squeak.
// clang-format off
constexpr Spoken_Cry s_axCries[] =
{   // name                    says       throat  pitch  stretch  last pitch
    { "grunt",              5001, "Ugh!",        1.0f,    190,    0.9f,     0.77f },
    { "grunt",              5002, "Ow!",         1.0f,    205,    0.9f,     0.77f },
    { "grunt",              5003, "Argh!",       1.0f,    200,    0.9f,     0.77f },
    { "grunt",              5004, "Ugh!",        1.0f,    220,    0.9f,     0.77f },
    { "death_cry",          8000, "Ah!",         1.1f,    240,    2.2f,     0.75f, true },
    { "death_cry",          8001, "Hah!",        1.1f,    280,    1.6f,     0.75f, true },
    { "death_cry",          8002, "Aah!",        1.0f,    240,    2.2f,     0.75f, true },
    { "death_cry",          8003, "Uh!",         1.1f,    240,    1.6f,     0.75f, true },
    { "death_cry",          8004, "Gah!",        1.1f,    280,    1.6f,     0.75f, true },
    { "cry_of_pain",        8005, "Ow!",         1.0f,    200,    0.9f,     0.77f },
    { "cry_of_pain",        8006, "Ugh!",        1.0f,    190,    0.9f,     0.77f },
    { "cry_of_pain",        8007, "Aah!",        1.0f,    220,    0.9f,     0.77f },
    { "cry_of_pain",        8008, "Argh!",       1.0f,    210,    0.9f,     0.77f },
    { "cry_of_pain",        8009, "Ow!",         1.0f,    225,    0.9f,     0.77f },
    { "marksman_hurt",      8010, "Ugh!",        1.0f,    200,    0.9f,     0.77f },
    { "marksman_hurt",      8011, "Argh!",       1.0f,    190,    0.9f,     0.77f },
    { "high_cry_of_pain",   8012, "Ow!",         1.3f,    270,    0.9f,     0.77f },
    { "high_cry_of_pain",   8013, "Aah!",        1.3f,    280,    0.9f,     0.77f },
    { "high_death_cry",     8014, "Ah!",         1.5f,    480,    1.0f,     0.7f, false, 0.3f, 25 },
};
// clang-format on

void Spoken_AddLine( std::vector<Content_SpokenSound>& axSounds, Content_Output& xOutput, const Tovak_AI_SpeechLine& xLine )
{
    constexpr float LONGEST_ECHO = 0.3f; // seconds
    const auto [fPeak, fRange] = s_axReaches[xLine.m_iLoudness];
    // The sounds of a line are ordered by text and, within a text, by voice. With three voices,
    // sound 4 has the second text ( 4 / 3 = 1 ) and voice 1 ( 4 % 3 ). m_iVoices must be at least
    // 1 and no more than there are soldiers' voices.
    for ( int i = 0; i < xLine.CountSounds(); ++i )
    {
        const uint32_t uID = uint32_t( xLine.m_iFirstSound + i );
        // A line without a subtitle has no words to look up: it becomes a drawn-out "Oh." that
        // sinks, and skips the check of its length below.
        if ( xLine.m_iFirstSubtitle < 0 )
        {
            Content_Speaker xMan = CONTENT_SOLDIER_VOICES[i % xLine.m_iVoices];
            xMan.m_fStretch = 1.8f;
            axSounds.push_back( { "last_breath", uID, fPeak, fRange, Content_MakeCry( xMan, "Oh.", 0.6f ) } );
            continue;
        }
        const std::string xWords = Content_GetSpokenText( xOutput, "English_Speech.txt",
                                                          std::to_string( xLine.m_iFirstSubtitle + i / xLine.m_iVoices ) );
        // A line with a single voice belongs to the player, who speaks it; soldiers call theirs
        // out, with an echo.
        const bool bSoldier = xLine.m_iVoices > 1;
        axSounds.push_back( { bSoldier ? "call" : "order", uID, fPeak, fRange,
                              bSoldier ? Content_CallOut( CONTENT_SOLDIER_VOICES[i % xLine.m_iVoices], xWords )
                                       : Content_Speak( CONTENT_PLAYER_VOICE, xWords ) } );
        // The echo of a call may outlast the length in the table, the words should not. A line
        // with 1.2 seconds there may take 1.5 before it is reported.
        if ( axSounds.back().m_xWave.GetSeconds() > xLine.m_fLength + LONGEST_ECHO )
            xOutput.Fail( "\"" + xWords + "\" takes longer than the table of speech says: " +
                          std::to_string( axSounds.back().m_xWave.GetSeconds() ) );
    }
}

// Two soldiers take turns: texts 31 and 33 have voice 3, texts 32 and 34 voice 0. Each piece is
// added where the wave ends so far, which makes it longer. Faint noise follows every text, the
// last one too.
Content_Wave Spoken_MakeWireless( Content_Output& xOutput )
{
    constexpr int FIRST_TEXT = 31, LAST_TEXT = 34;
    constexpr float PAUSE = 1.6f; // seconds
    constexpr const Content_Speaker* apxSPEAKERS[] = { &CONTENT_SOLDIER_VOICES[3], &CONTENT_SOLDIER_VOICES[0] };
    Content_Wave xWireless;
    for ( int iText = FIRST_TEXT; iText <= LAST_TEXT; ++iText )
    {
        const std::string xWords = Content_GetSpokenText( xOutput, "English_Speech.txt", std::to_string( iText ) );
        xWireless.Add( Content_SpeakByRadio( *apxSPEAKERS[( iText - FIRST_TEXT ) % 2], xWords, uint32_t( iText ) ),
                       xWireless.GetSeconds() );
        xWireless.Add( Content_Wave::Noise( PAUSE, uint32_t( iText ) ).BandPass( 1300, 1 ), xWireless.GetSeconds(), 0.03f );
    }
    return xWireless;
}

void Spoken_AddBriefings( std::vector<Content_SpokenSound>& axSounds, Content_Output& xOutput )
{
    constexpr float SILENCE = 3;                     // seconds: it begins again when it has ended
    for ( const int eMission : { 2, 4, 7, 40, 71 } ) // those that have orders of their own
    {
        // The sound goes by the id of the mission's second text, but the words are those of its
        // description.
        const uint32_t uID = uint32_t( Tovak_Mission_System::GetSecondTextId( eMission ) );
        const std::string xWords = Content_GetSpokenText(
            xOutput, "English_Missions.txt", std::to_string( Tovak_Mission_System::GetDescriptionTextId( eMission ) ) );
        Content_Wave xStory = Content_Narrate( xWords );
        // Adding silence at the very end lengthens the wave: a story of 20 seconds becomes one of
        // 23.
        axSounds.push_back( { "briefing", uID, 0.6f, 10, xStory.Add( Content_Wave( SILENCE ), xStory.GetSeconds() ) } );
    }
}
}

// The id is 6700 plus the place in s_aszRadioTexts: "village_bridge" has 6700, "sawmill_marksman"
// 6705. A text put in between moves all later ids, so the bank and whatever stores these ids must
// be made anew together. No sound can have the 0 by mistake.
int Content_FindRadioSound( std::string_view szText )
{
    const auto pFound = std::ranges::find( s_aszRadioTexts, szText );
    return pFound != std::end( s_aszRadioTexts ) ? CONTENT_SOUND_FIRST_BY_RADIO + int( pFound - s_aszRadioTexts ) : 0;
}

std::vector<Content_SpokenSound> Content_MakeSpokenSounds( Content_Output& xOutput )
{
    std::vector<Content_SpokenSound> axSounds;

    // The player's own.
    axSounds.push_back( { "breath_in", 3004, 0.25f, 10, Content_MakeBreath( 3004, 0.6f, 600, 0.35f, 0.2f ) } );
    // The id is the seed, so the three differ. Breathing in swells for 0.35 seconds and dies in
    // 0.2; breathing out swells for 0.1 and dies in 0.55.
    for ( const uint32_t uID : { 3005, 3006, 3007 } )
        axSounds.push_back( { "breath_out", uID, 0.25f, 10, Content_MakeBreath( uID, 0.7f, 550, 0.1f, 0.55f ) } );

    for ( const Spoken_Cry& xCry : s_axCries )
    {
        // Mind the order: Content_Speaker has the stretch before the pitch, Spoken_Cry the other
        // way round.
        const Content_Speaker xMan = { Content_Speaker::SCOT, xCry.m_fThroat, xCry.m_fStretch, xCry.m_fPitch, 40 };
        Content_Wave xWave = Content_MakeCry( xMan, xCry.m_szSound, xCry.m_fLastPitch );
        // The breath sets in at three quarters of the cry and may outlast it: after a cry of one
        // second it goes from 0.75 to 1.25. It is normalised first, so that 0.12 is its true share
        // of the cry's peak.
        if ( xCry.m_bLastBreath )
            xWave.Add( Content_MakeBreath( xCry.m_uID, 0.5f, 500, 0.12f, 0.35f ).Normalise( 1 ), 0.75f * xWave.GetSeconds(),
                       0.12f * xWave.GetPeak() );
        axSounds.push_back( { xCry.m_szName, xCry.m_uID, xCry.m_fPeak, xCry.m_fRange, std::move( xWave ) } );
    }

    for ( const Tovak_AI_SpeechLine& xLine : Tovak_AI_SpeechTable::GetCalls() )
        Spoken_AddLine( axSounds, xOutput, xLine );
    for ( const Tovak_AI_SpeechLine& xLine : Tovak_AI_SpeechTable::GetScriptedLines() )
        Spoken_AddLine( axSounds, xOutput, xLine );
    Spoken_AddBriefings( axSounds, xOutput );
    axSounds.push_back( { "wireless", CONTENT_SOUND_WIRELESS, 0.25f, 14, Spoken_MakeWireless( xOutput ), SPOKEN_RADIO_RATE } );
    constexpr float CHIME = 0.4f; // seconds: the line is shown with one
    for ( const std::string_view szText : s_aszRadioTexts )
    {
        const uint32_t uID = uint32_t( Content_FindRadioSound( szText ) );
        const std::string xWords = Content_GetSpokenText( xOutput, "English_Hashed.txt", std::string( szText ) );
        // The message starts after the silence: its noise at 0.4 seconds, the click of the key at
        // 0.42 and the first word at 0.55.
        axSounds.push_back( { "radio", uID, 0.5f, 10,
                              Content_Wave( CHIME ).Add( Content_SpeakByRadio( CONTENT_SCOUT_VOICE, xWords, uID ), CHIME ),
                              SPOKEN_RADIO_RATE } );
    }
    return axSounds;
}
