#pragma once

// The game's handler for the messages that the network delivers to the client; it hands each to the system that it is for.

class Mireo_Message;

class Tovak_Client
{
public:
    static void HandleClientMessage( const Mireo_Message* pxMessage );
};
