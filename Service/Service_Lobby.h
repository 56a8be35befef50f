#pragma once

// Who is in the lobby, in which room, and what is said there. Group rooms stay; a staging room lasts as long as its host is in
// it. The games of a group room are those in the list of games that name it; a staging room's game also has its ticket.

#include "Service/Service_Games.h"

#include <list>

class Service_Lobby
{
public:
    Service_Lobby( Service_Server& xServer, Service_Games& xGames );

private:
    using Json = Service_Json::Json;
    using Game = Service_Games::Game;
    struct Room;

    struct User
    {
        std::string m_xNickname;
        uint32_t m_uAddress = 0;
        std::shared_ptr<Service_Stream> m_pxStream;
        Room* m_pxRoom = nullptr;
        bool m_bWatchesRooms = false;
        std::chrono::steady_clock::time_point m_xNextLine = {}; // by the pace that he must keep
    };

    struct Room
    {
        int m_iID = 0; // of a group room
        std::string m_xName;
        std::string m_xTicket; // of a staging room
        bool m_bStarted = false;
        std::vector<User*> m_apxUsers; // the first is the host

        bool IsStaging() const { return !m_xTicket.empty(); }
    };

    // ---- Coming and going ----

    void TakeUser( Service_Call& xCall );
    void RemoveUser( const std::string& xToken );
    void EnterRoom( User& xUser, Room& xRoom, int iNumber );
    void LeaveRoom( User& xUser );

    // ---- Commands; false: they make no sense ----

    void TakeCommand( Service_Call& xCall );
    bool Do( User& xUser, const std::string& xCommand, const Json& xQuestion, int iNumber );
    void Stage( User& xUser, int iNumber );
    void Enter( User& xUser, int iGame, int iNumber );
    void Start( Room& xRoom );

    // ---- Events ----

    static void Tell( const Room& xRoom, const Json& xEvent, const User* pxBut = nullptr );
    void TellOfGame( const Game& xGame );
    void TellGameIsGone( const Game& xGame );
    void TellOfRooms();

    // ---- Questions ----

    Room* FindGroupRoom( int iID );
    Room* FindStagingRoom( const Game& xGame );
    const Game* FindGame( const Room& xStagingRoom ) const;
    bool IsOffered( const Game& xGame );
    Json DescribeGame( const Game& xGame, const User& xUser );
    Json DescribeRooms();
    bool MaySpeak( User& xUser ) const; // counts it

    Service_Server& m_xServer;
    Service_Games& m_xGames;
    std::map<std::string, User> m_xUsers; // by their tokens
    std::list<Room> m_axGroupRooms, m_axStagingRooms;
    std::string m_xLastRooms; // as they were told
};
