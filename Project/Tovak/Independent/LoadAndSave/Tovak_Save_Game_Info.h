#pragma once

// What describes a saved game. It heads the file, and the profile keeps a copy in a save slot: a file is loaded only when the two
// agree (Tovak_Save_Game::Equals).

#include "Core/Mireo_MD5.h"
#include "Core/Mireo_Time_System.h"
#include "Game/Tovak_Game_Types.h"

inline constexpr int TOVAK_SAVE_SLOTS_PER_SET = 16; // one set for split-screen games, one for all others
inline constexpr int TOVAK_NUMBER_OF_SAVE_SLOTS = 2 * TOVAK_SAVE_SLOTS_PER_SET;
inline constexpr int TOVAK_QUICK_SAVE_SLOT = -1;   // where a slot is asked for: the quick save, which lies beside them
inline constexpr size_t TOVAK_SIGNATURE_SIZE = 16; // the name of a profile's folder, with its terminator

enum Tovak_Save_Kind : int32_t
{
    TOVAK_SAVE_RESTART, // the start of the mission; written with every in-game save
    TOVAK_SAVE_IN_GAME,
    TOVAK_SAVE_INTERMISSION,
    TOVAK_NUMBER_OF_SAVE_KINDS
};

struct Tovak_Save_Game_Info
{
    bool Fields( Mireo_RecordCursor& xRecord ); // with marker and version: 100 bytes

    Tovak_Save_Kind m_eKind = TOVAK_SAVE_RESTART;
    Mireo_TimeAndDate m_xDate = {};
    int32_t m_iSavesLeft = 0;      // always one less than a mission allows
    int32_t m_iSavesInMission = 0; // this save among them
    int32_t m_iSlot = 0;           // within its set
    int32_t m_iPointsOfFame = 0;
    int32_t m_iMission = 0; // of an intermission, the next one
    Tovak_Game_Mode_Type m_eGameModeType = TOVAK_GAME_MODE_NONE;
    int32_t m_iDifficulty = 0;
    char m_szSignature[TOVAK_SIGNATURE_SIZE] = {};
    char m_szFileName[16] = {};       // comes from a file: make paths with Tovak_Save_Game::GetFileName instead
    Mireo_MD5Digest m_aucDigest = {}; // of the saved data
    bool m_bCheatsInMission = false;
};
