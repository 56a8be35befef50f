#pragma once

// Keys and mouse for words that play. An action's key is the one in the player's own table. Only Tap runs frames.

#include "Entity/Player/Tovak_PlayerKeyConfig.h"

class Driver_Hands
{
public:
    static void Hold( Tovak_Action eAction, bool bDown = true );
    static void Tap( Tovak_Action eAction );
    static void LetGo(); // of all that Hold has put down
    static void MoveMouse( int iRight, int iDown );
};
