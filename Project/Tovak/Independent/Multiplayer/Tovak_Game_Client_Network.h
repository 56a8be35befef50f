#pragma once

// The game client's life in a network game. Times are seconds.

#include <cstdint>

class Tovak_ClientEntity_Player;
struct Mireo_Vector_3;
struct Tovak_Game_Options;

class Tovak_Game_Client_Network
{
public:
    static void Initialise( const Tovak_Game_Options& xOptions, float fTimeOut, float fProblemThreshold );
    static void Connect();
    static void UpdateConnecting();
    static void Shutdown();
    static bool IsInitialised();

    static bool IsGamePlaying(); // the match is, as far as this machine knows; never in a local game
    static bool CanSpectate( uint32_t uPlayer );
    static bool IsFriendlyPlayer( uint32_t uPlayer ); // to the first local player

    // Where the mode wants the two pointers of his compass to point; gives how many of them, 0 to 2.
    static int GetMarkerPositions( const Tovak_ClientEntity_Player& xPlayer, Mireo_Vector_3& xFirst, Mireo_Vector_3& xSecond );
};
