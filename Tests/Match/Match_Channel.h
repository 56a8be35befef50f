#pragma once

// What vantar-match and a driver that plays in its match say to each other, over a socket that keeps messages apart.
//
//     to the driver      Turn (steps of its clock)     Line (number and words of the script)     End (of the script)
//     to vantar-match    Idle (no line in hand)        Busy (with a line, or with a load)        Printed (a line)
//
// The driver says Idle or Busy when it is up, and again after each Turn and Line, when all has been printed. Then it stands
// still.

#include <sys/socket.h>

#include <optional>
#include <string>

class Match_Channel
{
public:
    enum Kind : char
    {
        Turn = 't',
        Line = 'l',
        End = 'e',
        Idle = 'i',
        Busy = 'b',
        Printed = 'p'
    };

    struct Message
    {
        Kind m_eKind;
        std::string m_xText;
    };

    explicit Match_Channel( int iSocket ) : m_iSocket( iSocket ) {}

    bool Send( Kind eKind, const std::string& xText = "" ) const
    {
        const std::string xBytes = char( eKind ) + xText;
        return send( m_iSocket, xBytes.data(), xBytes.size(), MSG_NOSIGNAL ) == ssize_t( xBytes.size() );
    }

    std::optional<Message> Receive() const // waits; nothing once the other side has gone
    {
        char acBytes[4096];
        const ssize_t iSize = recv( m_iSocket, acBytes, sizeof( acBytes ), 0 );
        return iSize > 0 ? std::optional( Message{ Kind( acBytes[0] ), std::string( acBytes + 1, iSize - 1 ) } ) : std::nullopt;
    }

private:
    int m_iSocket;
};
