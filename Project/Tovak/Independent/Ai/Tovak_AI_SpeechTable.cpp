#include "Ai/Tovak_AI_SpeechTable.h"

#include <algorithm>

namespace
{
// clang-format off
constexpr Tovak_AI_SpeechLine s_axSpeechCalls[] =
{   //                                    sounds  subtitle  loudness  length  own repeat  repeat  chance
    { TOVAK_SPEECH_WOUNDED,              8101, 3,        0,        3,   1.2f,       7.0f,   3.0f,   1.0f },
    { TOVAK_SPEECH_ENEMY_SEEN,           8110, 3,        1,        3,   0.9f,      20.0f,   2.0f,   1.0f },
    { TOVAK_SPEECH_NOISE_HEARD,          8120, 3,        2,        2,   0.8f,       8.0f,   2.0f,   1.0f },
    { TOVAK_SPEECH_LOST_HIM,             8130, 2,        3,        3,   1.0f,      20.0f,   8.0f,   0.8f },
    { TOVAK_SPEECH_TAKING_COVER,         8140, 2,        4,        3,   0.7f,      15.0f,   6.0f,   0.6f },
    { TOVAK_SPEECH_RELOADING,            8150, 2,        5,        3,   0.7f,      15.0f,   6.0f,   0.6f },
    { TOVAK_SPEECH_GRENADE,              8160, 2,        6,        3,   0.7f,       5.0f,   1.5f,   1.0f },
    { TOVAK_SPEECH_CORPSE_FOUND,         8170, 2,        7,        3,   1.2f,      10.0f,   3.0f,   1.0f },
    { TOVAK_SPEECH_ALL_CLEAR,            8180, 2,        8,        2,   1.0f,      15.0f,   5.0f,   1.0f },
    { TOVAK_SPEECH_HIT_BY_FRIEND,        8200, 2,        9,        3,   1.0f,      20.0f,   5.0f,   1.0f },
    { TOVAK_SPEECH_DYING,                8210, 3,       -1,        2,   0.8f,       5.0f,   0.2f,   1.0f },
    { TOVAK_SPEECH_KILLED_ENEMY,         8220, 2,       10,        3,   0.7f,      10.0f,   4.0f,   0.7f },
};

constexpr Tovak_AI_SpeechLine s_axScriptedLines[] =
{
    { TOVAK_LINE_ORDER_NOBODY_NEAR,        8501, 1,     11,        2,   0.9f,       0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_ORDER_GIVEN,              8502, 1,     12,        1,   0.9f,       0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_SECOND_ORDER_NOBODY_NEAR, 8503, 1,     13,        2,   0.9f,       0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_SECOND_ORDER_GIVEN,       8504, 1,     14,        1,   0.9f,       0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_TAKEN_ALONG,              8505, 1,     15,        1,   0.9f,       0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_FIRST_OF_LEVELS,          8506, 1,     16,        3,   1.2f,       0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_FIRST_OF_LEVELS + 1,      8507, 1,     17,        3,   1.2f,       0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_FIRST_OF_LEVELS + 2,      8508, 1,     18,        2,   1.2f,       0.0f,   0.0f,   1.0f },
    { TOVAK_LINE_FIRST_OF_LEVELS + 3,      8509, 1,     19,        3,   1.2f,       0.0f,   0.0f,   1.0f },
};
// clang-format on
}

std::span<const Tovak_AI_SpeechLine, Tovak_AI_SpeechTable::NUM_CALLS> Tovak_AI_SpeechTable::GetCalls()
{
    return s_axSpeechCalls;
}

const Tovak_AI_SpeechLine* Tovak_AI_SpeechTable::FindScriptedLine( int iLine )
{
    const Tovak_AI_SpeechLine* const pxLine = std::ranges::find( s_axScriptedLines, iLine, &Tovak_AI_SpeechLine::m_iNumber );
    return pxLine != std::end( s_axScriptedLines ) ? pxLine : nullptr;
}

bool Tovak_AI_SpeechTable::IsSoundOf( Tovak_AI_SpeechEntry eEntry, int iSoundID )
{
    return std::ranges::any_of( s_axSpeechCalls, [&]( const Tovak_AI_SpeechLine& xLine ) {
        return xLine.m_iNumber == eEntry && iSoundID >= xLine.m_iFirstSound && iSoundID < xLine.m_iFirstSound + xLine.m_iVariants;
    } );
}
