#pragma once

// One player's profile: name, settings, keys, save slots and progress. A plain value. Tovak_Game_Profile_Manager holds the stored
// ones; the menus edit a copy and store it back whole. A fresh record holds constants only, so that it may be a global: the name,
// the open missions and whatever else depends on other systems come with SetDefaults.

#include "Entity/Player/Tovak_PlayerKeyConfig.h"
#include "Game/Tovak_Control_Settings.h"
#include "Game/Tovak_Graphics_Options.h"
#include "LoadAndSave/Tovak_Save_Game_Info.h"

// Cheats, which a player gets by the name of his profile.
enum Tovak_Name_Cheat : uint32_t
{
    TOVAK_NAME_CHEAT_EXPLODING_SHOTS = 1,
    TOVAK_NAME_CHEAT_SILENT_WEAPONS = 2,
    TOVAK_NAME_CHEAT_EXPLODING_RATS = 4,
    TOVAK_NAME_CHEAT_ALL_MISSIONS = 8 // and the menu of toggles
};

enum Tovak_Online_Account : int32_t
{
    TOVAK_ONLINE_ACCOUNT_NOT_ASKED,
    TOVAK_ONLINE_ACCOUNT_STORED,
    TOVAK_ONLINE_ACCOUNT_DECLINED
};

struct Tovak_Save_Slot
{
    Tovak_Save_Game_Info m_xInfo;
    std::array<int32_t, 2> m_aiValues = {}; // given with the info and stored, without effect
    bool m_bUsed = false;
    bool m_bFresh = true; // never filled
};

struct Tovak_ProfileData
{
    static constexpr size_t MAX_NAME_LENGTH = 19;
    static constexpr int SAVES_PER_MISSION = 7;
    static constexpr int DEFAULT_SKIN = 2;
    static constexpr int NUMBER_OF_HINT_LEVELS = 3;

    // ---- Life ----

    void SetDefaults();                 // keeps m_iIndex
    void InitialiseNew();               // one that isn't stored yet
    void CopyFromManager( int iIndex ); // a new one, and a report, when there is none

    void SetName( const Mireo_UnicodeChar* wszName );
    void CheckNameFlags();       // the hidden modes follow the name only when this is called
    void ResetMissionProgress(); // the first mission is open, or all if the name says so; checks the name flags too
    void ResetSaveCounters();    // when a mission starts or restarts
    void BookCompletedMission( int eMission, int iFame ); // his best there, and the missions that it opens

    // ---- Save slots. A slot's number counts within the set of its mode. ----

    static bool IsSaveSlotIndexValid( int iSlot ) { return iSlot >= 0 && iSlot < TOVAK_SAVE_SLOTS_PER_SET; }
    bool IsSaveSlotUsed( int iSlot, Tovak_Game_Mode_Type eMode ) const;
    const Tovak_Save_Game_Info* GetSaveSlotInfo( int iSlot, Tovak_Game_Mode_Type eMode ) const; // empty: null and a report
    const Tovak_Save_Game_Info* GetSaveSlotInfo( int iSlot ) const;                             // in the running mode
    void FillSaveSlot( int iSlot, const Tovak_Save_Game_Info& xInfo, std::array<int32_t, 2> aiValues = {} );
    void EmptySaveSlot( int iSlot, Tovak_Game_Mode_Type eMode );
    void ValidateSaveSlots(); // empties those whose files are gone

    // ---- Stored form (Tovak_ProfileData_Chunk.cpp). The online password is no part of it. ----

    int GetChunkBufferSize() const;
    void WriteToChunkBuffer( Mireo_RecordCursor& xRecord ) const;
    bool ReadFromChunkBuffer( Mireo_RecordCursor& xRecord ); // the answer is m_bValid

    // "Has the player changed anything?" Progress, team skins and the account's texts are among what doesn't count.
    bool operator==( const Tovak_ProfileData& xOther ) const;

    // Who he is
    Mireo_UnicodeChar m_wszName[22] = {};
    int32_t m_iSkin = DEFAULT_SKIN; // character types; this one for games without teams
    int32_t m_iTeam2Skin = 0;
    int32_t m_iTeam3Skin = 0;
    uint32_t m_uNameCheats = 0;     // of Tovak_Name_Cheat
    bool m_bTutorialPending = true; // the profile was made in this run

    // Where it is kept
    int32_t m_iIndex = TOVAK_PROFILE_NONE; // in the manager
    bool m_bInUse = false;
    bool m_bValid = true; // false: its file couldn't be read; it can only be deleted
    bool m_bSignatureSet = false;
    char m_szSignature[TOVAK_SIGNATURE_SIZE] = {}; // the name of its folder, made when it is first saved
    Mireo_TimeAndDate m_xLastSaved = {};

    // Sound, graphics and controls
    float m_fSoundVolume = 1.0f; // sound category 0, which scales all; 0 to 1
    float m_fMusicVolume = 1.0f; // category 1
    int32_t m_iSpareSoundSetting = 1;
    Tovak_Graphics_Options m_xGraphics;
    Tovak_Control_Settings m_xControls;
    Tovak_PlayerKeyConfig m_xKeys;

    // Game settings
    bool m_bPointsMessages = true; // points of fame announce themselves in local games
    bool m_bCameraTilt = true;
    bool m_bSubtitles = false;
    bool m_bFriendlyFire = false; // in local games
    int32_t m_iHintLevel = 0;
    bool m_bAimHelp = true; // and the hints that come with objectives
    bool m_bSmallHud = false;
    bool m_bBulletCamera = true;
    bool m_bScreenEffects = true; // the scope's blur and the trail
    bool m_bShowLatency = false;
    bool m_bShowNetStats = false;
    bool m_bProfanityFilter = true;
    bool m_bSpareFlag = false; // like all that is spare: stored, without effect

    // Progress
    std::array<int32_t, TOVAK_NUMBER_OF_MISSIONS> m_aiBestFame = {};
    std::array<bool, TOVAK_NUMBER_OF_MISSIONS> m_abMissionOpen = {};
    int32_t m_iSavesLeft = SAVES_PER_MISSION;
    int32_t m_iSavesInMission = 0;
    bool m_bCheatsInMission = false; // no points of fame are given then

    // Saved games
    int32_t m_iNumberOfSaves = 0; // slots that were ever filled
    int32_t m_iSpareSaveValue = 0;
    std::array<Tovak_Save_Slot, TOVAK_NUMBER_OF_SAVE_SLOTS> m_axSaveSlots;

    // The online account
    Tovak_Online_Account m_eOnlineAccount = TOVAK_ONLINE_ACCOUNT_NOT_ASKED;
    char m_szNickname[31] = {};
    char m_szEmail[51] = {};
    char m_szPassword[31] = {}; // kept in the user's keyring
};
