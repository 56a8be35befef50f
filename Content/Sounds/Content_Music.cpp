#include "Sounds/Content_Music.h"

#include "Content_Output.h"
#include "Media/Content_MovieWriter.h"
#include "Sounds/Content_Score.h"

#include <sstream>

namespace
{
struct Content_Piece
{
    Content_Score m_xScore;
    const char* m_szNames; // with blanks between them
};

// All are in or near D minor, like the menus' sounds, so that one can fade into the other. What levels and menus play over and
// over is a minute long, and those who play change from verse to verse. What the game calls up by itself is short, for nothing
// else is heard before it ends; but a battle ends with the fight.
// clang-format off
constexpr Content_Piece s_axPieces[] =
{
    // The song of the valley
    { { 66, "D2,A2,D3,F3 Bb1,Bb2,D3,F3 F2,A2,C3,F3 C2,G2,C3,E3 D2,A2,D3,F3 G2,Bb2,D3,G3 A1,A2,C#3,E3 D2,A2,D3,F3", "0123.2.1", ".",
        "A4:2 D5 E5 F5:3 D5 C5:2 A4 C5 G4:4 A4:2 D5 F5 G5:1.5 F5:0.5 D5 Bb4 E5:2 C#5 A4 D5:4", "zf z" },
      "menu1 menu2 menu3 cs1 suspens4" },

    // The watch
    { { 58, "D2,A2,F3,A3 D2,Bb2,F3,Bb3 D2,G2,E3,C4 D2,A2,F3,A3", "1.2.3...1.3.2...", ".", "-:6 F4 G4 E4:3 G4 A4:4", "zf z f z" },
      "suspens1 suspens3 ger_conv streams/m03_01 streams/m03_02 streams/m03_03 streams/m03_04 streams/m03_05" },

    // Mist
    { { 62, "G2,D3,Bb3 F2,D3,A3 Bb1,F3,D4 A1,E3,C#4", "0..12...0..21...", ".",
        "-:2 D5 Bb4 A4:4 - F4 Bb4 D5 E5:2 A4:2", "zf z f" },
      "suspens2 suspens5 tension4" },

    // A quiet hour
    { { 60, "D2,A2,E3 D2,A2,F3", "..2.1.....2.....", ".", "- A4 D5 E5 F5:1.5 E5:0.5 D5:2" },
      "phr_s1_1 phr_s1_2 phr_s1_3 phr_s2_1 phr_s2_2 phr_s2_3 phr_s3_1 phr_s3_2 phr_s3_3 phr_s4_1 phr_s4_2 phr_s4_3 phr_s5_1 "
      "phr_s5_2 phr_s5_3 ts_01_g ts_02_th ts_03_th ts_04_g ts_05_g phr_th_1 phr_th_2 phr_th_3 phr_th_4 phr_th_5 phr_th_6" },

    // On tiptoe
    { { 84, "D2,A2,Bb2 D2,G#2,A2", "0...1.2.0..21...", "x.......", "" },
      "sneak_01 sneak_02 sneak_03 sneak_04 sneak_05 sneak_06 sneak_07 sneak_08 sneak_09 sneak_10 sneak_11 sneak_12 sneak_13 "
      "sneak_14" },

    // On tiptoe, all the way
    { { 84, "D2,A2,Bb2 D2,G#2,A2 D2,A2,C3 C#2,G2,A2 Bb1,F2,D3 G2,Bb2,C#3 A1,E2,Bb2 D2,G#2,A2", "0...1.2.0..21...", "x.......",
        "-:6 D4 Eb4 D4:3 - -:4 A4:1.5 G#4:0.5 A4:2 -:4 Bb4 A4 G4 E4 D4:4", "z zd f zdf" },
      "tension7 tension8" },

    // They have heard something
    { { 96, "D2,A2,D3 D2,Bb2,Eb3 D2,A2,F3 C#2,A2,E3", "0.0.1.02", "Xx......", "" },
      "phr_t1_1 phr_t1_2 phr_t1_3 phr_t2_1 phr_t2_2 phr_t3_1 phr_t3_2 phr_t4_1 phr_t4_2 phr_t4_3 phr_t4_4 phr_t5_1 phr_t5_2 "
      "phr_t6_1 phr_t6_2 phr_t6_3 phr_t6_4 phr_t7_1 phr_t7_2 phr_t7_3 phr_t8_1 phr_t8_2 phr_t8_3" },

    // They are looking for him
    { { 96, "D2,A2,D3 D2,Bb2,Eb3 D2,A2,F3 C#2,A2,E3 G2,Bb2,D3 D2,A2,Eb3 A1,G2,Bb2 A1,A2,C#3", "0.0.1.02", "Xx......",
        "-:8 A4:3 Bb4 A4:4 -:4 Eb5:3 D5 Bb4:4 A4:4", "zd z zdf" },
      "tension1 tension2 tension3 tension5 tension6" },

    // Battle
    { { 138, "D2,A2,F3 D2,A2,F3 Bb1,Bb2,F3 C2,G2,E3 D2,A2,F3 G2,Bb2,D3 A1,A2,E3 D2,A2,D3", "00100201", "X..xX.x.",
        "-:4 A4:2 D5 E5 F5:3 D5 E5:4 F5:2 E5 D5 G5:3 D5 E5:2 C#5:2 D5:4", "zdf zd df zdf" },
      "bat_t1_1 bat_t2_1 bat_t3_1 bat_t4_1 bat_t5_1 bat_t6_1 bat_t7_1 bat_t8_1" },

    // The last stand
    { { 132, "D2,A2,D3 C2,G2,E3 Bb1,F2,D3 A1,A2,C#3 G2,Bb2,D3 D2,A2,F3 Bb1,F2,D3 A1,E2,C#3", "0.10.120", "X.x.X.xx",
        "D5:1.5 E5:0.5 F5:2 E5:1.5 D5:0.5 C5:2 Bb4:1.5 C5:0.5 D5:2 C#5:3 - Bb4:1.5 D5:0.5 G5:2 F5:1.5 E5:0.5 D5:2 F5:2 D5 Bb4 "
        "A4:4",
        "zd zdf df zd" },
      "bat_t1_2 bat_t2_2 bat_t3_2 bat_t4_2 bat_t5_2 bat_t6_2 bat_t7_2 bat_t8_2" },

    // Won
    { { 100, "Bb1,F3,Bb3,D4 C2,G3,C4,E4 D2,A3,D4,F#4", "0.1.2.3.0.1.2.3.0123....", "X.......", "D5:3 F5 E5:3 G5 F#5:4" },
      "success1 success2 success3 success4" },

    // Lost
    { { 72, "G2,D3,Bb3 D2,A2,F3", "2.1.0...0.......", "X.......", "D5 Bb4 G4 E4 D4:4" },
      "fail1 fail2 fail4" }, // the last two also end rounds of a match

    // Afterwards
    { { 66, "D2,A2,F3 Bb1,F2,D3 G2,Bb2,D3 A1,E2,C#3 D2,A2,D3", "0.1.2...0.2.1...", ".", "A4:3 G4 F4:4 D4:2 E4 F4 E4:4 D4:4" },
      "fail3 fail5" },

    // Calls in network games: news, and a warning
    { { 170, "D2,A2,D3,A3", "123.....", "X.......", "" }, "mp_06 mp_07 mp_08 mp_09 mp_10 mp_14" },
    { { 170, "D2,A2,Bb2", "2.1.2.1.", "X.x.X...", "" }, "mp_01 mp_02 mp_03 mp_04 mp_05 mp_11 mp_12 mp_13" },
};
// clang-format on
}

void Content_WriteMusic( Content_Output& xOutput )
{
    for ( const Content_Piece& xPiece : s_axPieces )
    {
        std::istringstream xNames( xPiece.m_szNames );
        std::string xName;
        const auto fnGetFile = [&] { return "sounds/music/" + xName + ".wav"; };
        xNames >> xName;
        xOutput.Write( fnGetFile(), Content_MovieWriter::EncodeWav( xPiece.m_xScore.Play() ) );
        while ( xNames >> xName )
        {
            xOutput.Repeat( fnGetFile() );
        }
    }
}
