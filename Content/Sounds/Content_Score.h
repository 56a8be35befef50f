#pragma once

// A piece of music for strings, zither, flute and drum. Notes are written D4, Bb3 or C#5, with blanks between them.

#include <cstdint>
#include <vector>

struct Content_Score
{
    float m_fBeatsPerMinute;
    const char* m_szChords;       // held by the strings, a bar of four beats each: "D2,A2,F3 Bb1,F2,D3"
    const char* m_szZither;       // a sign for every half beat, over and over: which note of the chord, from 0, or a dot for none
    const char* m_szDrum;         // likewise: X loud, x soft
    const char* m_szFlute;        // a beat each unless it says otherwise, and a dash for a rest: "A4:2 -:0.5 D5"
    const char* m_szForm = "zdf"; // a word for each time it is played through: the initials of those who join the strings

    std::vector<int16_t> Play() const; // as Content_MovieWriter takes it, until the last echo has died away
};
