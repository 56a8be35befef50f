#pragma once

// Where messages for the server end. Chat to all and private chat are passed on to the players here; everything else goes to the
// game's handler.

class Mireo_Message;

class Mireo_Server
{
public:
    static void HandleMessage( const Mireo_Message* pxMessage );
};
