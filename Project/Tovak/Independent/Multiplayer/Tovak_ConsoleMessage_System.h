#pragma once

// The numbered messages that the server shows on the players' consoles.

class Tovak_ConsoleMessage_System
{
public:
    static void SendToAllPlayers( int iType, int iValue = 0 );
};
