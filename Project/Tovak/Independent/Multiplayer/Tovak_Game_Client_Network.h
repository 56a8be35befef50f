#pragma once

// The game client's life in a network game. Times are seconds.

#include <cstdint>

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
};
