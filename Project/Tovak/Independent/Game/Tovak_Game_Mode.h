#pragma once

// The mode and options of the game that is played on this machine, and every rule that depends on them. The game server sets
// them when it starts a game, a joining client from the server's messages. Questions are cheap. One that comes before any setter
// is reported, and answered from the record as it is: at first that of a single-player game. Main thread only.

#include "Game/Tovak_Game_Mode_Data.h"

struct Tovak_ProfileData;

enum Tovak_Map_Area_Type : int
{
    TOVAK_MAP_AREA_PLAIN,
    TOVAK_MAP_AREA_NO_BODYGUARDS, // they lose points inside
    TOVAK_MAP_AREA_UNMARKED,
    TOVAK_MAP_AREA_MARKED // for everybody
};

class Tovak_Game_Mode
{
public:
    // ---- Life ----

    static void Initialise();
    static void Shutdown();
    static void Reset(); // for each new game; the records stay, but count as not set

    static void SetGameModeType( Tovak_Game_Mode_Type eMode );
    static void SetGameModeData( const Tovak_Game_Mode_Data& xData );     // the previous settings too
    static void ReplaceGameModeData( const Tovak_Game_Mode_Data& xData ); // the current ones only
    static void ApplyServerSettings( const Tovak_Game_Mode_Data& xSent ); // its header, and the options of its own mode
    static bool IsGameModeSet();

    // The settings last accepted. The host edits the next ones there, and the game server moves their rotation on.
    static void StorePreviousSettings();
    static Tovak_Game_Mode_Data& GetPreviousSettings();
    static Tovak_Settings_Changes GetSettingsChanges();

    // ---- The mode and its options ----

    static Tovak_Game_Mode_Data& GetGameOptions();
    static const Tovak_Mode_Options& GetModeOptions(); // the block of the running mode

    static Tovak_Game_Mode_Type GetGameModeType();
    static Tovak_Multiplayer_Type GetMultiplayerTypeIndex( Tovak_Game_Mode_Type eMode );
    static bool IsGameNetworked();
    static bool IsGameCoop();
    static bool IsTeamDeathmatch();
    static bool IsObjectiveMode(); // the players take turns in a role
    static int GetMaxPlayers();
    static int GetNumberOfLocalPlayers() { return GetGameModeType() == TOVAK_GAME_MODE_COOP_LOCAL ? 2 : 1; }
    static int GetScoreboardMenuId();

    static const Tovak_Difficulty_Options* GetDifficultyOptions(); // null while no mode is set
    static int GetRoundTimeLimit();                                // seconds; 0 is none
    static int GetFragLimit();
    static uint32_t GetHudOption();   // Tovak_Hud_Flag
    static float GetHudOptionFloat(); // seconds of protection after a spawn
    static Tovak_Dog_Tag_Mode GetDogTagMode();
    static float GetRespawnTime();

    // ---- Teams ----

    static int GetNumberOfTeams();
    static bool IsTeamGame() { return GetNumberOfTeams() > 1; }
    static bool IsTeamAllowed( int iTeam );
    static int GetEffectiveTeam( int iTeam );           // the one it counts as in this mode
    static bool AreOpponents( int iTeamA, int iTeamB ); // in a deathmatch even a player and he himself
    static bool AreTeamMates( int iTeamA, int iTeamB ) { return !AreOpponents( iTeamA, iTeamB ); }
    static bool IsInteractionAllowed( int iTeam, int iItemType, int iOwnersTeam ); // may he pick it up?
    static float GetDamageScale();                                                 // of a hit on a team mate

    // ---- The local players' profiles. Cheats and help are for local games only. ----

    static Tovak_ProfileData* GetPlayerProfile( int iLocalPlayer ); // null outside a game, and without one
    static bool IsCheatFlag1Active();                               // shots through the scope explode
    static bool IsCheatFlag2Active();                               // the player's rifles are silenced
    static bool IsCheatFlag4Active();                               // rats explode when hit
    static bool IsCheatFlag8Active();                               // the pause menu offers the page of toggles
    static bool AreCheatsActive();
    static bool IsDifficultyBonusBlocked();
    static bool IsAutoTargetingAllowed( uint32_t uPlayerGuid );

    // ---- For the HUD (Tovak_Game_Mode_Hud.cpp). A colour of 0 means "not shown". ----

    static uint32_t GetPlayerMarkerColour( int iTeam, bool bOpponent, bool bDead, bool bHidden, bool bSelf );
    static uint32_t GetPickupMarkerColour( int iOwnersTeam, int iItemType, bool bMayPickUp, bool bOpponent, bool bHidden,
                                           bool bOwn ); // a placed charge has no item type
    static uint32_t GetTeamColour( int iTeam, bool bOpponent );
    static uint32_t GetScoreRowColour( int iTeam, bool bDimmed );
    static uint32_t GetMapAreaColour( int iTeam, int iAreaType );
    static bool IsAssassinationAreaShown() { return false; }

    static uint32_t GetConsoleColour() { return 0xFFFFFFFF; }
    static uint32_t GetTeamConsoleColour( int /*iTeam*/ ) { return GetConsoleColour(); }
    static uint32_t GetHighlightConsoleColour() { return 0xFFDDDD00; }

    // For the score table; both share a buffer. MIREO_GUID_UNREGISTERED is the first local player.
    static const Mireo_UnicodeChar* GetRoleTurnsText( uint32_t uPlayerGuid );
    static const Mireo_UnicodeChar* GetLivesText( uint32_t uPlayerGuid );
};
