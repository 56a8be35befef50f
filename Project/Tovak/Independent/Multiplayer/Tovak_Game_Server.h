#pragma once

// The game's server, on the machine that hosts a game and on the only machine of a local one. It sets the game up, loads its
// level, admits the players and keeps the clients informed. Initialise is for local games; Tovak_Game_Server_Network starts the
// others. Main thread only.

#include "ChunkSystem/Mireo_ChunkHeader.h"
#include "Multiplayer/Tovak_Game_Info.h"

class Mireo_Message;
class Mireo_SaveBlock;
class Tovak_Game_Mode_Strategy_Server;
class Tovak_ServerEntity_Player;
struct Tovak_Game_Mode_Data;

class Tovak_Game_Server
{
public:
    static constexpr uint32_t CHUNK_TAG = Mireo_ChunkTag( "scgs" );

    // ---- Life ----

    // Loads the level behind the loading screen. When that fails the server runs, but admits nobody.
    static void Initialise( const Tovak_Game_Mode_Data& xOptions );
    static void Shutdown();
    static bool IsInitialised(); // in a network game too

    // Both give the players new bodies. False when the level or its entities can't be loaded.
    static bool AdvanceMission(); // into a reset engine: the one that the load request names, or else the next
    static bool RestartMission(); // into a cleared world: the entities of the current one

    [[nodiscard]] static bool WriteChunk( Mireo_SaveBlock& xBlock );
    static bool ReadChunk( Mireo_RecordCursor& xBody ); // behind the header

    // ---- Frame ----

    static void Update();

    // ---- Messages (Tovak_Game_Server_Messages.cpp). A destination is MIREO_DEST_ALL_CLIENTS or a player's GUID. ----

    static bool HandleMessage( const Mireo_Message* pxMessage ); // false for one that isn't the server's

    static void SendServerMessage( uint32_t uDestination, uint16_t usMsgID, bool bReliable ); // game info, state or settings
    static void SendScores( uint32_t uDestination );
    static void SendTeamScores( uint32_t uDestination, bool bReliable );
    static void SendClientInfo( uint32_t uPlayer );    // his record, to the other machines
    static void SendAllClientInfo( uint32_t uPlayer ); // all records, to his
    static void SendClientError( uint32_t uPlayer, uint32_t uReason, int iValue = 0 );
    static void SendNextMission( int eChosen = TOVAK_MISSION_NULL ); // to all clients: the mission is over, and what follows

    // ---- Players ----

    static void SetPlayerTeam( Tovak_ServerEntity_Player& xPlayer, int iTeam ); // he leaves his vehicle first

    // ---- Questions ----

    static Tovak_Game_Info& GetClients();
    static Tovak_Game_Mode_Strategy_Server& GetStrategy();
    static void SelectStrategy(); // that of the running mode, anew
    static bool IsRespawnAllowed( uint32_t uPlayer );
    static float GetElapsedTime(); // seconds

private:
    friend class Tovak_Game_Server_Network;

    static void StartNetwork();
    static void SetMissionFromOptions();
    static void PublishServerInfo();
    static bool LoadMission();
    static void StartMission();

    static void SendRegularMessages(); // the scores and the time, every few seconds
    static void SendStatsUpdate();

    static void CheckClientTimeouts();
    static void UpdateLeavers( float fSeconds );
    static void UpdateOutsiders( float fSeconds );
    static bool MarkPlayerPresent( uint32_t uPlayer );

    static bool HandleMatchRequest( const Mireo_Message& xMessage );
    static void ProcessJoinRequest( const Mireo_Message& xMessage );
    static void AdmitPlayer( const Tovak_Client_Identity& xIdentity, uint32_t uPlayer, int iNumberAtMachine );
    static void SendJoinAnswers( uint32_t uPlayer );
    static void ProcessShutdownRequest( uint32_t uPlayer );
    static void ProcessLeave( uint32_t uPlayer );
    static void ProcessKeepAlive( uint32_t uPlayer );
    static void ProcessSuicide( uint32_t uPlayer );
    static void ProcessChangeSkin( int iSkin, uint32_t uPlayer );
};
