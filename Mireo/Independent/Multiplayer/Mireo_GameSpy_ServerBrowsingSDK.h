#pragma once

// The list of games that can be joined: found on the local network or by the matchmaking service, or given by the lobby. Games of
// another version, or with too high a ping, never enter it. An index holds until GetRevision changes. Main thread only.
//
//     Initialise( true, 10, 256 ); Refresh(); then Think every frame, and look at the list when its revision has changed

#include "Core/Mireo_Types.h"
#include "Network/Mireo_NetAddress.h"

#include <span>
#include <string>

struct Mireo_NetServer;

class Mireo_GameSpy_ServerBrowsingSDK
{
public:
    enum KeyType
    {
        KeyType_GameVer,
        KeyType_HostName,
        KeyType_GameType,
        KeyType_MapName,
        KeyType_GameTypeId,
        KeyType_MapId,
        KeyType_NumPlayers,
        KeyType_MaxPlayers,
        KeyType_Ping,
        KeyType_Count
    };

    enum Comparison
    {
        COMPARE_EQUAL,
        COMPARE_NOT_EQUAL,
        COMPARE_LESS,
        COMPARE_LESS_OR_EQUAL,
        COMPARE_GREATER,
        COMPARE_GREATER_OR_EQUAL
    };

    // ---- Life ----

    static bool Initialise( bool bLan, int iQueries, size_t uCapacity );
    static void Shutdown();
    static bool IsInitialised();
    static void InitialiseList( size_t uCapacity ); // without a search of its own
    static void ShutdownList();
    static void Think();
    static void Refresh(); // forgets all games and looks for them anew

    // ---- The list ----

    static void AddServer( const Mireo_NetServer& xServer );
    static void RemoveServer( const Mireo_NetServer& xServer );
    static void ClearList();
    static void SortServers( KeyType eKey, bool bAscending );
    static void SetServerHidden( int iServer, bool bHidden );
    static bool IsServerHidden( int iServer );
    static int GetNumberOfServers();
    static int GetNumberOfVisibleServers();
    static uint32_t GetRevision(); // changes with the list, and with what any of its games has told

    // ---- A game ----

    static const Mireo_NetServer* GetServer( int iServer );
    static bool HasServerBasicInfo( int iServer );
    static bool RequestServerDetails( int iServer ); // true: they are there

    static const char* GetServerName( int iServer ) { return GetText( iServer, "hostname", UNKNOWN ); }
    static void GetServerNameW( int iServer, std::span<Mireo_UnicodeChar> awcName );
    static void GetServerGameTypeW( int iServer, std::span<Mireo_UnicodeChar> awcMode ); // as the server calls it
    static void GetServerMapNameW( int iServer, std::span<Mireo_UnicodeChar> awcMap );
    static const char* GetServerGameMode( int iServer ) { return GetText( iServer, "gamemode", "" ); }
    static const char* GetServerGameType( int iServer ) { return GetText( iServer, "gametype", UNKNOWN ); }
    static int GetServerGameTypeId( int iServer ) { return GetNumber( iServer, "gametypeid" ); }
    static const char* GetServerMapName( int iServer ) { return GetText( iServer, "mapname", UNKNOWN ); }
    static int GetServerMapId( int iServer ) { return GetNumber( iServer, "mapid" ); }
    static int GetServerNumPlayers( int iServer ) { return GetNumber( iServer, "numplayers" ); }
    static int GetServerMaxPlayers( int iServer ) { return GetNumber( iServer, "maxplayers" ); }
    static int GetServerPing( int iServer );
    static int GetServerTimeLimit( int iServer ) { return GetNumber( iServer, "timelimit" ); }
    static int GetServerTimeElapsed( int iServer ) { return GetNumber( iServer, "timeelapsed" ); }
    static int GetServerFragLimit( int iServer ) { return GetNumber( iServer, "fraglimit" ); }
    static bool IsServerPassworded( int iServer ) { return GetNumber( iServer, "password" ) != 0; }

    static void GetServerPlayerName( int iServer, int iPlayer, std::span<Mireo_UnicodeChar> awcName );
    static int GetServerPlayerTeam( int iServer, int iPlayer ) { return GetPlayerNumber( iServer, "team_", iPlayer, 0 ); }
    static int GetServerPlayerFrags( int iServer, int iPlayer ) { return GetPlayerNumber( iServer, "score_", iPlayer, 0 ); }
    static int GetServerPlayerDeaths( int iServer, int iPlayer ) { return GetPlayerNumber( iServer, "deaths_", iPlayer, 0 ); }
    static int GetServerPlayerPing( int iServer, int iPlayer ) { return GetPlayerNumber( iServer, "ping_", iPlayer, -1 ); }

    // ---- The way to it ----

    static std::string GetServerAddressText( int iServer ); // without the port
    static Mireo_NetAddress GetServerAddress( int iServer );
    static uint16_t GetServerPort( int iServer ) { return GetServerAddress( iServer ).m_usPort; }
    static bool NeedsNatNegotiation( int iServer );

    // ---- The filter, for the matchmaking service. A clause that would make it too long is refused. ----

    static void ResetFilter();                       // to this version of the game, whatever its ping
    static void SetMaximumPing( int iMilliseconds ); // 0: none
    static bool AddStringFilter( KeyType eKey, const Mireo_UnicodeChar* wszText, bool bContains );
    static bool AddIntFilter( KeyType eKey, Comparison eComparison, int iValue );
    static bool AddKeyCompareFilter( KeyType eLeft, Comparison eComparison, KeyType eRight );
    static bool AddMinPlayersFilter( int iPlayers )
    {
        return AddIntFilter( KeyType_NumPlayers, COMPARE_GREATER_OR_EQUAL, iPlayers );
    }
    static bool AddNotFullFilter() { return AddKeyCompareFilter( KeyType_NumPlayers, COMPARE_LESS, KeyType_MaxPlayers ); }
    static const std::string& GetFilter();

private:
    static constexpr const char* UNKNOWN = "????????";

    static const char* GetText( int iServer, const std::string& xKey, const char* szDefault );
    static int GetNumber( int iServer, const std::string& xKey, int iDefault = 0 );
    static int GetPlayerNumber( int iServer, const char* szKey, int iPlayer, int iDefault )
    {
        return GetNumber( iServer, szKey + std::to_string( iPlayer ), iDefault );
    }
};
