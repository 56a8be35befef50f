#pragma once

// The game servers that players may join, staging rooms among them: each tells of itself by datagram, and is forgotten when it
// falls silent.

#include "Network/Mireo_NetReport.h"
#include "Service/Service_Server.h"

#include <chrono>
#include <map>

class Service_Games
{
public:
    using Json = Service_Json::Json;

    struct Game
    {
        Mireo_NetAddress m_xAddress; // as the service sees it
        int m_iID = 0;
        uint32_t m_uToken = 0;
        Mireo_NetAddress m_xOwnAddress; // as it sees itself
        bool m_bDirect = false;         // takes datagrams of strangers
        std::map<std::string, std::string> m_xKeys;
        std::chrono::steady_clock::time_point m_xHeard;

        std::string GetKey( const std::string& xKey ) const;
    };

    explicit Service_Games( Service_Server& xServer );

    const std::vector<Game>& GetAll() const { return m_axGames; }
    const Game* Find( int iID ) const;
    const Game* Find( Mireo_NetAddress xAddress ) const;

    // The way there for a caller from that address, and what the server tells of itself.
    static Json Describe( const Game& xGame, uint32_t uCaller );

    // Known only to whoever is heard from that address.
    uint32_t GetToken( Mireo_NetAddress xAddress, char cPurpose = 0 ) const;
    void Call( const Game& xGame, uint32_t uCookie ); // asks it to negotiate a way

    // At most one of each.
    std::function<void( const Game& )> m_fnOnChanged, m_fnOnGone;

private:
    void TakeReport( Mireo_NetAddress xFrom, Service_Server::Bytes aucDatagram );
    bool HasRoomFor( Mireo_NetAddress xAddress ) const;
    void List( Mireo_NetAddress xFrom, const Mireo_NetReport& xReport );
    void Remove( size_t uGame );
    void RemoveSilent();
    void AnswerServers( Service_Call& xCall );

    Service_Server& m_xServer;
    Mireo_UdpSocket m_xSecondSocket;
    std::array<uint8_t, 32> m_aucSecret;
    std::vector<Game> m_axGames;
    int m_iLastID = 0;
};
