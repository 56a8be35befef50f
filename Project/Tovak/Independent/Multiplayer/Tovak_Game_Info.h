#pragma once

// What a machine knows of the players of a game: a table of client records, of which the game server owns the true one and every
// game client a copy. Also the records of the messages between the two, and the game layer's trace. Main thread only.

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_String.h"
#include "Game/Tovak_Game_Types.h"
#include "Weapons/Tovak_Item_Type.h"

#include <ranges>

class Mireo_Message;

// Why the game, and not the engine, has ended a connection; they go on from Mireo_TerminationReason. Sent to peers.
enum Tovak_Termination_Reason : uint32_t
{
    TOVAK_TERMINATED_MALFORMED_REQUEST = 5,
    TOVAK_TERMINATED_NONE = 100, // as the answer to a join request: accepted
    TOVAK_TERMINATED_GAME_ENDED = 101,
    TOVAK_TERMINATED_PLAYER_LEFT = 102,
    TOVAK_TERMINATED_HOST_ENDED = 103,
    TOVAK_TERMINATED_PLAYER_REMOVED = 104,
    TOVAK_TERMINATED_SERVER_NOT_READY = 105,
    TOVAK_TERMINATED_JOIN_TIMED_OUT = 106,
    TOVAK_TERMINATED_SERVER_TIMED_OUT = 107,
    TOVAK_TERMINATED_LEVEL_NOT_LOADED = 108,
    TOVAK_TERMINATED_WRONG_MISSION = 109,
    TOVAK_TERMINATED_SERVER_FULL = 110,
    TOVAK_TERMINATED_OUT_OF_RECORDS = 111,
    TOVAK_TERMINATED_WRONG_GAME_MODE = 112,
    TOVAK_TERMINATED_COOP_REFUSED = 113,
    TOVAK_TERMINATED_SERVER_CLIENT_NOT_IN_GAME = 114,
    TOVAK_TERMINATED_UNABLE_TO_CONNECT = 116
};

enum Tovak_Connection_Status : int32_t
{
    TOVAK_CONNECTION_IDLE,
    TOVAK_CONNECTION_CONNECTING,
    TOVAK_CONNECTION_VALID,
    TOVAK_CONNECTION_PROBLEMS,
    TOVAK_CONNECTION_TERMINATED
};

enum Tovak_Connecting_State : int32_t
{
    TOVAK_CONNECTING_NONE = 0,
    TOVAK_CONNECTING_INITIALISING = 1,
    TOVAK_CONNECTING_WAITING = 3,
    TOVAK_CONNECTING_REQUEST_JOINGAME = 4,
    TOVAK_CONNECTING_RUNNING = 5
};

// Of a network game; a local one stays in the first.
enum Tovak_Match_State : int32_t
{
    TOVAK_MATCH_NONE,
    TOVAK_MATCH_WAITING_FOR_PLAYERS,
    TOVAK_MATCH_WARM_UP,
    TOVAK_MATCH_PLAYING,
    TOVAK_MATCH_FINAL_KILL_CAMERA,
    TOVAK_MATCH_GAME_ENDED,
    TOVAK_MATCH_AWARDS,
    TOVAK_MATCH_NEXT_GAME,
    TOVAK_MATCH_SCOREBOARD,
    TOVAK_MATCH_NEXT_MAP,
    TOVAK_MATCH_RESTART
};

// What a player says of himself when he asks to join.
struct Tovak_Client_Identity
{
    static constexpr uint32_t VERSION = 1;

    void Fields( Mireo_RecordCursor& xRecord );

    Tovak_Game_Mode_Type m_eGameModeType = TOVAK_GAME_MODE_NONE;
    uint32_t m_uVersion = VERSION;
    Mireo_UnicodeChar m_wszName[20] = u"[UNKNOWN]";
    int32_t m_iSkin = 2;
    int32_t m_eMission = TOVAK_MISSION_NULL;
};

// TOVAK_MSG_REQUEST_JOINGAME
struct Tovak_Message_JoinRequest : Tovak_Client_Identity
{
    void Fields( Mireo_RecordCursor& xRecord );

    uint32_t m_uSecondPlayer = MIREO_GUID_UNREGISTERED; // at the same machine
};

// TOVAK_MSG_CLIENT_INFO. It outlives its player's leaving, as an inactive one.
struct Tovak_Client_Record : Tovak_Client_Identity
{
    static constexpr int32_t NO_ZONE = 3;

    void Fields( Mireo_RecordCursor& xRecord );
    void Clear(); // all but who he is
    void ResetForRound();
    bool LoseLife(); // true: it was his last, and he is out

    uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
    bool m_bActive = false;
    float m_fLastHeard = 0.0f;    // this and the next by the network clock
    float m_fLastAnswered = 0.0f; // his request to join

    // Sent along, without effect.
    Tovak_Connection_Status m_eStatus = TOVAK_CONNECTION_IDLE;
    uint32_t m_uTerminationReason = TOVAK_TERMINATED_NONE;
    Tovak_Connecting_State m_eConnectingState = TOVAK_CONNECTING_NONE;
    Tovak_Match_State m_eGameState = TOVAK_MATCH_NONE;

    // For the server of a match, and its mode.
    int32_t m_iServerUse = 0;
    int32_t m_iRoleTurns = 0;
    int32_t m_iLives = 0;
    int32_t m_iLastRoleGame = 0;
    std::array<float, 2> m_afZoneTimers = {};
    bool m_bOut = false; // he may not come back before the next warm-up
    int32_t m_iZoneMarker = NO_ZONE;
};

// TOVAK_MSG_CLIENT_ERROR
struct Tovak_Message_ClientError
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_uReason, m_iValue ); }

    uint32_t m_uReason = TOVAK_TERMINATED_NONE;
    int32_t m_iValue = 0; // what the server has in place of what was asked for
};

// TOVAK_MSG_NEXT_MISSION
struct Tovak_Message_NextMission
{
    enum Flags : uint32_t
    {
        QUIT = 0x01,
        FAILED = 0x02,
        COMPLETED = 0x04,
        RELAYED_END = 0x08,
        FROM_ROTATION = 0x40, // the server has chosen the mission
        LOAD = 0x80
    };

    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_uFlags, m_eMission ); }

    uint32_t m_uFlags = 0;
    int32_t m_eMission = TOVAK_MISSION_NULL;
};

// TOVAK_MSG_GAME_STATE; its first field alone is TOVAK_MSG_GAME_INFO, and Tovak_Message_ServerSettings begins with it.
struct Tovak_Message_GameState
{
    void Fields( Mireo_RecordCursor& xRecord );

    float m_fElapsedTime = 0.0f; // seconds
    Tovak_Match_State m_eMatchState = TOVAK_MATCH_NONE;
    int m_iGamesPlayed = 0; // on this map
};

// TOVAK_MSG_TEAM_REPLY
struct Tovak_Message_TeamReply
{
    void Fields( Mireo_RecordCursor& xRecord );

    int32_t m_iTeam = TOVAK_TEAM_NEUTRAL; // the one that he has got; when it was refused, the one that he asked for
    bool m_bAccepted = false;
};

// TOVAK_MSG_KILL
struct Tovak_Message_Kill
{
    void Fields( Mireo_RecordCursor& xRecord );

    uint32_t m_uAttacker = MIREO_GUID_UNREGISTERED;
    uint32_t m_uVictim = MIREO_GUID_UNREGISTERED;
    uint16_t m_usFlags = 0; // of Tovak_ImpactFlag
    Tovak_Item_Type m_eWeaponType = TOVAK_ITEM_NULL;
    int16_t m_sBone = -1;
};

class Tovak_Game_Info
{
public:
    // ---- The table ----

    void ResetAll() { m_axClients = {}; }
    void AddClient( const Tovak_Client_Record& xClient ); // under another name when his own is too short or taken
    void RemoveClient( uint32_t uPlayer );

    int GetNumberOfClients() const;                                  // the active ones
    int FindClientIndex( uint32_t uPlayer, bool bActiveOnly ) const; // -1 for none
    Tovak_Client_Record* FindClientInfo( uint32_t uPlayer, bool bActiveOnly );
    Tovak_Client_Record* GetClientInfo( int iIndex, bool bActiveOnly );
    uint32_t GetClientGuid( int iIndex ) const; // MIREO_GUID_UNREGISTERED unless he is active
    auto GetActiveClients() { return m_axClients | std::views::filter( &Tovak_Client_Record::m_bActive ); }

    // ---- Messages ----

    // To MIREO_DEST_ALL_CLIENTS, or to the machine of the player with that GUID. Takes null, for the pool may have been empty.
    static void SendToClients( Mireo_Message* pxMessage, uint32_t uDestination, bool bReliable );

    // Addressed but not sent. Null when the pool is empty.
    static Mireo_Message* CreateKeepAliveMessage( uint32_t uPlayer );
    static Mireo_Message* CreateKillMessage( const Tovak_Message_Kill& xKill ); // null too without both GUIDs and a flag

    // ---- The trace ----

    template <class... Args> static void Log( const char* szFormat, Args&&... axArguments )
    {
        if ( s_pfnObserveLog )
            LogArguments( szFormat, { axArguments... } );
    }

    static inline void ( *s_pfnObserveLog )( const char* szLine ) = nullptr; // the lines go nowhere else

private:
    static void LogArguments( const char* szFormat, Mireo_FormatArguments axArguments );

    bool IsNameTaken( const Mireo_UnicodeChar* wszName ) const;

    std::array<Tovak_Client_Record, TOVAK_MAX_CLIENTS> m_axClients;
};
