#pragma once

// Where messages for this machine's client end. The engine's own are handled here, all others go on to the game's handler. What
// the server sends also keeps the network clock in step.

class Mireo_Message;

class Mireo_Client
{
public:
    static void Reset(); // for a new session
    static void HandleMessage( const Mireo_Message* pxMessage );
};
