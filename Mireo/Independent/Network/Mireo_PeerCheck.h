#pragma once

// Decides whether a message from one other machine may reach any handler, and remembers what that takes. It knows the addresses
// of all messages, and the data of the network's own; the data of the others is for their receivers to check.

#include "Core/Mireo_Types.h"

#include <optional>
#include <vector>

class Mireo_Message;

class Mireo_PeerCheck
{
public:
    // A refusal is reported. A line of chat is made harmless in place, so the message must own its data.
    bool Admit( Mireo_Message& xMessage );

    // Takes out what is drawn as an icon or a key name, and what is not drawn: it would turn the writing round, or make two names
    // look the same.
    static void CleanText( Mireo_UnicodeChar* wszText );

private:
    bool AdmitFromServer( Mireo_Message& xMessage );
    bool AdmitFromClient( Mireo_Message& xMessage );
    bool AdmitPlayerCreated( const Mireo_Message& xMessage );
    bool AdmitPlayerLeft( const Mireo_Message& xMessage );
    bool AdmitChat( Mireo_Message& xMessage );

    std::vector<uint32_t> m_auAnnouncedPlayers;
    std::optional<uint32_t> m_xLastChatTime; // milliseconds
};
