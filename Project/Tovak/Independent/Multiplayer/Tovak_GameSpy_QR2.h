#pragma once

// What the game tells browsers and the matchmaking service about itself: who it is, and how the hosted match stands.

#include "Multiplayer/Mireo_GameSpy_Peer.h"
#include "Multiplayer/Mireo_GameSpy_QR2.h"

class Tovak_GameSpy_QR2
{
public:
    static void InstallHooks(); // before the engine starts

    // ---- Who it is ----

    static int GetGameVersionNumber() { return 3; } // only machines of one version play together
    static int GetBuildVersionNumber() { return 101; }
    static const char* GetVersionText() { return "1.0.1"; }
    static const char* GetGameName() { return "vantaroskel"; } // as the service knows the game
    static const char* GetSecretKey();                         // the setting "OnlineSecretKey", six characters; none by default
    static int GetPresenceProductId() { return 952; }
    static int GetLobbyProductId() { return 10579; }
    static void ParseDistributionOption( const char* szOption );
    static int GetDistributionId();

    // ---- The hosted match ----

    static Mireo_AdvertisedGame DescribeGame();
    static Mireo_AdvertisedPlayer DescribePlayer( uint32_t uPlayer );

    // What another machine says may be wrong, or of a newer game. Any match's map may be played in any of their modes.
    static bool IsKnownMatch( int iMode, int iMission );

    // ---- The staging room, while its menus are open ----

    // The room's host tells which map and mode he starts, so that his guests load the same.
    static constexpr const char* GAME_CHOSEN = "TVK";
    static void SendChosenGame();
    static void OnRoomMessage( const std::string& xCommand, const std::string& xParameters );
    static Mireo_StagedGame DescribeStagedGame();
};
