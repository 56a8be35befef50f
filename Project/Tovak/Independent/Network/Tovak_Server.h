#pragma once

// The game's handler for the messages that the network delivers to the server; it hands each to the system that it is for.

class Mireo_Message;

class Tovak_Server
{
public:
    static void HandleServerMessage( const Mireo_Message* pxMessage );

    // Whether a joined machine may send such a message, for one of its own players. Its receiver checks what it asks for.
    static bool MayClientSend( const Mireo_Message& xMessage );
};
