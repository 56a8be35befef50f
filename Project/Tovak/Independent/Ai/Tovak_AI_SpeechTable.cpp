/*
 * Holds the fixed tables of soldiers' calls and scripted lines, and finds rows in them by number.
 * The two are searched separately because their numbers overlap: 5 is both TOVAK_SPEECH_RELOADING
 * and TOVAK_LINE_FIRST_OF_LEVELS. The rows are constant and static, so spans and pointers to them
 * stay valid.
 */
#include "Ai/Tovak_AI_SpeechTable.h"

#include <algorithm>

namespace
{
// clang-format off
constexpr int SPEECH_MEN = 4; // a soldier keeps his voice

// A row takes voices times wordings sound numbers from its first: TOVAK_SPEECH_WOUNDED has 4 * 2 =
// 8, from 8101 to 8108. A new wording must not run into the next row's sounds or subtitles. The
// order of the rows is free, but it sets the index by which the speech code keeps its timers and
// counters.
constexpr Tovak_AI_SpeechLine s_axSpeechCalls[] =
{   //                                  sounds  voices   subtitle  wordings  loudness  length  own repeat  repeat  chance
    { TOVAK_SPEECH_WOUNDED,                8101, SPEECH_MEN,        0,        2,       3,     1.5f,    12.0f,   5.0f,   1.0f },
    { TOVAK_SPEECH_ENEMY_SEEN,             8110, SPEECH_MEN,        2,        2,       3,     1.0f,    20.0f,   2.0f,   1.0f },
    { TOVAK_SPEECH_NOISE_HEARD,            8120, SPEECH_MEN,        4,        2,       2,     1.0f,     8.0f,   2.0f,   1.0f },
    { TOVAK_SPEECH_LOST_HIM,               8130, SPEECH_MEN,        6,        2,       3,     1.3f,    20.0f,   8.0f,   0.8f },
    { TOVAK_SPEECH_TAKING_COVER,           8140, SPEECH_MEN,        8,        2,       3,     0.9f,    15.0f,   6.0f,   0.6f },
    { TOVAK_SPEECH_RELOADING,              8150, SPEECH_MEN,       10,        2,       3,     1.5f,    15.0f,   6.0f,   0.6f },
    { TOVAK_SPEECH_GRENADE,                8160, SPEECH_MEN,       12,        2,       3,     1.5f,     5.0f,   1.5f,   1.0f },
    { TOVAK_SPEECH_CORPSE_FOUND,           8170, SPEECH_MEN,       14,        2,       3,     1.8f,    10.0f,   3.0f,   1.0f },
    { TOVAK_SPEECH_ALL_CLEAR,              8180, SPEECH_MEN,       16,        2,       2,     1.9f,    15.0f,   5.0f,   1.0f },
    { TOVAK_SPEECH_HIT_BY_FRIEND,          8200, SPEECH_MEN,       18,        2,       3,     1.5f,    20.0f,   5.0f,   1.0f },
    { TOVAK_SPEECH_DYING,                  8210, SPEECH_MEN,       -1,        1,       2,     0.8f,     5.0f,   0.2f,   1.0f },
    { TOVAK_SPEECH_KILLED_ENEMY,           8220, SPEECH_MEN,       20,        2,       3,     1.0f,    10.0f,   4.0f,   0.7f },
};

// The last three columns have no effect on these lines, since SayScripted reads neither the repeat
// times nor the chance. Rows with SPEECH_MEN take four sounds each, so 8506 to 8509 belong to the
// first line of the levels and the next begins at 8510.
constexpr Tovak_AI_SpeechLine s_axScriptedLines[] =
{
    { TOVAK_LINE_ORDER_NOBODY_NEAR,        8501, 1,                22,        1,       2,     0.9f,     0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_ORDER_GIVEN,              8502, 1,                23,        1,       1,     0.9f,     0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_SECOND_ORDER_NOBODY_NEAR, 8503, 1,                24,        1,       2,     0.9f,     0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_SECOND_ORDER_GIVEN,       8504, 1,                25,        1,       1,     0.9f,     0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_TAKEN_ALONG,              8505, 1,                26,        1,       1,     1.8f,     0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_FIRST_OF_LEVELS,          8506, SPEECH_MEN,       27,        1,       3,     1.8f,     0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_FIRST_OF_LEVELS + 1,      8510, SPEECH_MEN,       28,        1,       3,     1.8f,     0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_FIRST_OF_LEVELS + 2,      8514, SPEECH_MEN,       29,        1,       2,     2.0f,     0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_FIRST_OF_LEVELS + 3,      8518, SPEECH_MEN,       30,        1,       3,     2.2f,     0.0f,   0.0f,   1.0f },
};
// clang-format on
}

std::span<const Tovak_AI_SpeechLine, Tovak_AI_SpeechTable::NUM_CALLS> Tovak_AI_SpeechTable::GetCalls()
{
    // The span has a fixed extent, so this compiles only while the table has exactly NUM_CALLS
    // rows. A new call must change both.
    return s_axSpeechCalls;
}

std::span<const Tovak_AI_SpeechLine> Tovak_AI_SpeechTable::GetScriptedLines()
{
    return s_axScriptedLines;
}

const Tovak_AI_SpeechLine* Tovak_AI_SpeechTable::FindScriptedLine( int iLine )
{
    const Tovak_AI_SpeechLine* const pxLine = std::ranges::find( s_axScriptedLines, iLine, &Tovak_AI_SpeechLine::m_iNumber );
    return pxLine != std::end( s_axScriptedLines ) ? pxLine : nullptr;
}

bool Tovak_AI_SpeechTable::IsSoundOf( Tovak_AI_SpeechEntry eEntry, int iSoundID )
{
    // The end of the range is excluded: TOVAK_SPEECH_DYING has 4 * 1 sounds from 8210, so 8213
    // belongs to it and 8214 doesn't. Scripted lines aren't searched.
    return std::ranges::any_of( s_axSpeechCalls, [&]( const Tovak_AI_SpeechLine& xLine ) {
        return xLine.m_iNumber == eEntry && iSoundID >= xLine.m_iFirstSound &&
               iSoundID < xLine.m_iFirstSound + xLine.CountSounds();
    } );
}
