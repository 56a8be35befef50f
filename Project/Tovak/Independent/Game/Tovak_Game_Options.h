#pragma once

// How a game is to be played and by whom, and what the menus remember on the way there. A plain value: every menu layer edits a
// copy of its own. The static functions work on the server options alone, so that they serve the running game's record too.

#include "Game/Tovak_Game_Mode_Data.h"
#include "Game/Tovak_ProfileData.h"

#include <optional>

enum Tovak_Save_Load_Purpose : int32_t
{
    TOVAK_PURPOSE_NONE = 0,
    TOVAK_PURPOSE_PROFILE_CHOSEN = 1,
    TOVAK_PURPOSE_LOADING = 5,
    TOVAK_PURPOSE_SAVING = 6
};

enum Tovak_Online_Request : int32_t
{
    TOVAK_ONLINE_REQUEST_NONE,
    TOVAK_ONLINE_REQUEST_LOG_IN,
    TOVAK_ONLINE_REQUEST_CREATE_ACCOUNT,
    TOVAK_ONLINE_REQUEST_SCORE_TABLE
};

struct Tovak_Game_Options
{
    // ---- Starting a game ----

    // Fills the record that a game is started with, and names its mission to the mission system without loading it.
    void SetGameModeOptions( Tovak_Game_Mode_Data& xGame ) const;
    void CopyFromGameModeData( const Tovak_Game_Mode_Data& xGame ); // the other way; names the mission too
    static int GetPlayerValue( const Tovak_Profile_Slots& aiSlots, int iPlayerNum );

    // Without bCopyAll a running game takes over what may change while it runs: not its mode, limits and dog tags.
    static void CopyServerOptions( Tovak_Game_Mode_Data& xTo, const Tovak_Game_Mode_Data& xFrom, bool bCopyAll );
    static Tovak_Settings_Changes CompareModeRecords( const Tovak_Game_Mode_Data& xCurrent,
                                                      const Tovak_Game_Mode_Data& xPrevious );

    // ---- The mode ----

    // A mode without a block of its own is reported and gets that of the local modes.
    static Tovak_Mode_Options& GetModeOptions( Tovak_Game_Mode_Data& xGame );
    static const Tovak_Mode_Options& GetModeOptionsConst( const Tovak_Game_Mode_Data& xGame );
    static std::optional<Tovak_Multiplayer_Type> FindMultiplayerType( Tovak_Game_Mode_Type eMode ); // reports nothing

    static bool IsGameModeNetworked( const Tovak_Game_Mode_Data& xGame );
    static bool IsGameModeCoop( const Tovak_Game_Mode_Data& xGame );
    static int GetWeaponPickupSetting( const Tovak_Game_Mode_Data& xGame, int iItemType );

    // As the host's settings count: deathmatch, team deathmatch, assassination, manhunt.
    static int GetGameTypeIndex( const Tovak_Game_Mode_Data& xGame );
    static void SetGameTypeIndex( Tovak_Game_Mode_Data& xGame, int iIndex );

    // ---- Name and password ----

    // The name of the host's profile stands in for one that is too short.
    static constexpr size_t MIN_GAME_NAME_LENGTH = 4;
    static void SetGameName( Tovak_Game_Mode_Data& xGame, const Mireo_UnicodeChar* wszName, int iHostProfile );
    static void GetGameName( const Tovak_Game_Mode_Data& xGame, std::span<Mireo_UnicodeChar> awcName, int iHostProfile );

    // Sets the transport's, too.
    static void SetPassword( Tovak_Game_Mode_Data& xGame, const Mireo_UnicodeChar* wszPassword, bool bNeeded );
    static void GetPassword( const Tovak_Game_Mode_Data& xGame, std::span<Mireo_UnicodeChar> awcPassword );

    // ---- Texts (Tovak_Game_Options_Texts.cpp). Each is valid until the next call of any of them. ----

    static const Mireo_UnicodeChar* GetGameModeTypeName( Tovak_Game_Mode_Type eMode ); // of a network mode
    static const Mireo_UnicodeChar* GetMissionText( const Tovak_Game_Mode_Data& xGame );
    static const Mireo_UnicodeChar* GetTimeLimitText( const Tovak_Game_Mode_Data& xGame );
    static const Mireo_UnicodeChar* GetFragLimitText( const Tovak_Game_Mode_Data& xGame );
    static const Mireo_UnicodeChar* GetTimeRemainingText();
    static const Mireo_UnicodeChar* GetPlayersText( const Tovak_Game_Mode_Data& xGame );
    static const Mireo_UnicodeChar* GetNoAddressText();

    // ---- Stored forms (Tovak_Game_Options_Chunks.cpp) ----
    // Both carry the block of the local modes only, and of that only a part. A record that is refused changes nothing.

    // For the game server's save.
    static int GetModeRecordChunkSize( const Tovak_Game_Mode_Data& xGame );
    static void WriteModeRecord( Mireo_RecordCursor& xRecord, const Tovak_Game_Mode_Data& xGame );
    static bool ReadModeRecord( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data& xGame );

    // For saved games: mode, difficulty and bullet camera.
    static void WriteCompactRecord( Mireo_RecordCursor& xRecord, const Tovak_Game_Mode_Data& xGame );
    static bool ReadCompactRecord( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data& xGame );

    // "Has the player changed anything?" The server's address and m_bChoosingPlayer2 don't count.
    bool operator==( const Tovak_Game_Options& xOther ) const;

    Tovak_Game_Mode_Data m_xServerOptions;
    bool m_bJoinRequested = false; // this machine joins a game, and doesn't start it
    char m_szServerAddress[32] = {};

    Tovak_Profile_Slots m_aiProfileIndex = {};
    bool m_bChoosingPlayer2 = false;
    bool m_bProfileChosen = false; // by the first player
    bool m_bChoosingToPlay = false;
    Tovak_ProfileData m_xProfile; // the one that is being made or edited
    int32_t m_iChosenPlayer = 0;  // who chose last: 0 or 1
    Tovak_Save_Load_Purpose m_iSaveLoadPurpose = TOVAK_PURPOSE_NONE;

    int32_t m_iGroupRoom = -1; // -1: none
    int32_t m_iCurrentServer = -1;
    Tovak_Online_Request m_iOnlineRequest = TOVAK_ONLINE_REQUEST_NONE;
    bool m_bViewingOnlineScores = false;
};
