#pragma once

// TOVAK_MSG_SERVER_SETTINGS: what a client must know of the running game. Of the settings it carries the header, without the
// password, and the options of their own mode. A record is refused whole when the client couldn't use it: it may come from any
// host.

#include "Game/Tovak_Game_Mode_Data.h"
#include "Multiplayer/Tovak_Game_Info.h"

struct Tovak_Message_ServerSettings
{
    void Fields( Mireo_RecordCursor& xRecord );

    Tovak_Message_GameState m_xState;
    Tovak_Game_Mode_Data m_xMode;
};
