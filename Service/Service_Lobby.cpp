/*
 * Runs the lobby: who is in it, which room he is in and which games he is shown. TakeUser opens a
 * stream of events and gives out a token; TakeCommand finds the user by it, and Do carries the
 * command out. A call is answered with a code, while what happens reaches users through their
 * streams. Rooms hold plain pointers to users in m_xUsers, so a user must leave his room before he
 * is erased. A staging room and its game are matched by a ticket, which the host is given and the
 * game reports.
 */
#include "Service/Service_Lobby.h"

#include "Service/Service_LobbyProtocol.h"
#include "Service/Service_Protocol.h"
#include "Service/Service_Secret.h"

#include <charconv>
#include <stdexcept>

using namespace Service_LobbyProtocol;

namespace
{
constexpr int ROOMS_INTERVAL_MS = 1000;
constexpr int MAX_USERS_OF_ADDRESS = 16;
constexpr size_t TOKEN_SIZE = 16;                                      // bytes
constexpr std::chrono::seconds LINE_INTERVAL{ 1 }, LINES_AT_ONCE{ 4 }; // in the long run one a second

// Reads the leading number, so 12x is 12. Text without one, or with one too large for an int,
// gives 0, which is no group room's ID as those count from 1.
int ToNumber( const std::string& xText )
{
    int iNumber = 0;
    std::from_chars( xText.data(), xText.data() + xText.size(), iNumber );
    return iNumber;
}

bool IsNickname( const std::string& xName )
{
    const auto fnIsPrintable = []( char c ) { return c >= ' ' && c <= '~'; };
    return !xName.empty() && xName.size() <= MAX_NICKNAME && std::ranges::all_of( xName, fnIsPrintable );
}
}

Service_Lobby::Service_Lobby( Service_Server& xServer, Service_Games& xGames ) : m_xServer( xServer ), m_xGames( xGames )
{
    if ( xServer.GetOptions().m_axRooms.size() > MAX_ROOMS )
        throw std::runtime_error( "more rooms than a player can be shown" );
    for ( const std::string& xName : xServer.GetOptions().m_axRooms )
        m_axGroupRooms.push_back(
            { .m_iID = int( m_axGroupRooms.size() ) + 1, .m_xName = xName, .m_xTicket = {}, .m_apxUsers = {} } );
    xServer.Serve( Service_Protocol::LOBBY, [this]( const auto& pxCall ) { TakeUser( *pxCall ); } );
    xServer.Serve( Service_Protocol::LOBBY_DO, [this]( const auto& pxCall ) { TakeCommand( *pxCall ); } );
    xServer.Every( ROOMS_INTERVAL_MS, [this] { TellOfRooms(); } );
    xGames.m_fnOnChanged = [this]( const Game& xGame ) { TellOfGame( xGame ); };
    xGames.m_fnOnGone = [this]( const Game& xGame ) { TellGameIsGone( xGame ); };
}

// ---- Coming and going ----

void Service_Lobby::TakeUser( Service_Call& xCall )
{
    const std::string xNickname = Service_Json::GetText( xCall.GetQuestion(), "nickname" );
    if ( !IsNickname( xNickname ) )
        return xCall.Refuse( Service_Call::MAKES_NO_SENSE );
    const auto iOfAddress =
        std::ranges::count( m_xUsers, xCall.GetCaller(), []( const auto& x ) { return x.second.m_uAddress; } );
    if ( m_xServer.GetOptions().m_bLimits && iOfAddress >= MAX_USERS_OF_ADDRESS )
        return xCall.Refuse( Service_Call::TOO_MUCH );

    const bool bUsed = std::ranges::any_of( m_xUsers, [&]( const auto& x ) { return x.second.m_xNickname == xNickname; } );
    const std::string xToken = Service_Secret::Make( TOKEN_SIZE );
    const uint32_t uAddress = xCall.GetCaller();
    // Opened even for a name in use, as that is told by an event. The callback holds the token
    // rather than a pointer to the user: for a refused name nobody is stored under it, and
    // RemoveUser finds nothing to do.
    const std::shared_ptr<Service_Stream> pxStream = xCall.AnswerEvents( [this, xToken] { RemoveUser( xToken ); } );
    if ( bUsed )
    {
        pxStream->Send( { { "event", NAME_USED } } );
        return pxStream->Close();
    }
    // Stored before the token goes out, so that it is valid by the time its owner can use it.
    m_xUsers[xToken] = { xNickname, uAddress, pxStream };
    pxStream->Send( { { "event", WELCOME }, { "token", xToken } } );
}

void Service_Lobby::RemoveUser( const std::string& xToken )
{
    const auto xFound = m_xUsers.find( xToken );
    if ( xFound == m_xUsers.end() )
        return;
    LeaveRoom( xFound->second );
    m_xUsers.erase( xFound );
}

// The user must be in no room by now, and the callers see to a free place. He hears of his own
// entry first, then who is there, himself among them; the others get his name.
void Service_Lobby::EnterRoom( User& xUser, Room& xRoom, int iNumber )
{
    xRoom.m_apxUsers.push_back( &xUser );
    xUser.m_pxRoom = &xRoom;
    xUser.m_bWatchesRooms = false;

    Json xNames = Json::array();
    for ( const User* const pxUser : xRoom.m_apxUsers )
        xNames.push_back( pxUser->m_xNickname );
    // The first in a staging room is its host. In a group room the first counts here too, but the
    // ticket there is empty.
    const bool bHost = xRoom.m_apxUsers.front() == &xUser;
    const std::string xHost = xRoom.IsStaging() ? xRoom.m_apxUsers.front()->m_xNickname : "";
    xUser.m_pxStream->Send( { { "event", JOINED }, { "number", iNumber }, { "ticket", bHost ? xRoom.m_xTicket : "" } } );
    xUser.m_pxStream->Send( { { "event", USERS }, { "users", std::move( xNames ) }, { "host", xHost } } );
    Tell( xRoom, { { "event", CAME }, { "name", xUser.m_xNickname } }, &xUser );

    // Those in the group room and the staging room hear the new number of players. Whoever enters
    // a group room is sent the games on offer there instead.
    if ( const Game* const pxGame = xRoom.IsStaging() ? FindGame( xRoom ) : nullptr )
        return TellOfGame( *pxGame ); // one player more
    for ( const Game& xGame : m_xGames.GetAll() )
    {
        if ( FindGroupRoom( ToNumber( xGame.GetKey( KEY_ROOM ) ) ) == &xRoom && IsOffered( xGame ) )
            xUser.m_pxStream->Send( DescribeGame( xGame, xUser ) );
    }
}

void Service_Lobby::LeaveRoom( User& xUser )
{
    Room* const pxRoom = std::exchange( xUser.m_pxRoom, nullptr );
    if ( !pxRoom )
        return;
    // Asked before the erase, after which the front is somebody else.
    const bool bEnds = pxRoom->IsStaging() && pxRoom->m_apxUsers.front() == &xUser;
    std::erase( pxRoom->m_apxUsers, &xUser );
    Tell( *pxRoom, { { "event", LEFT }, { "name", xUser.m_xNickname } } );
    const Game* const pxGame = pxRoom->IsStaging() ? FindGame( *pxRoom ) : nullptr;
    if ( !bEnds )
        return pxGame ? TellOfGame( *pxGame ) : void();

    // The host takes the room with him: its game goes from the group room, the others are left in
    // no room, and the room itself is removed last, since all of this still uses it.
    if ( pxGame )
        TellGameIsGone( *pxGame );
    for ( User* const pxUser : pxRoom->m_apxUsers )
        pxUser->m_pxRoom = nullptr;
    m_axStagingRooms.remove_if( [=]( const Room& x ) { return &x == pxRoom; } );
}

// ---- Commands ----

void Service_Lobby::TakeCommand( Service_Call& xCall )
{
    const Json& xQuestion = xCall.GetQuestion();
    const auto xFound = m_xUsers.find( Service_Json::GetText( xQuestion, "token" ) );
    if ( xFound == m_xUsers.end() )
        return xCall.Refuse( Service_Call::FALSE_TOKEN );
    const bool bDone = Do( xFound->second, Service_Json::GetText( xQuestion, "command" ), xQuestion,
                           Service_Json::GetNumber( xQuestion, "number" ) );
    // The code REFUSED is for commands that are unknown, not allowed now or sent too fast. A join
    // that fails still counts as done here; an event with the caller's number refuses it.
    xCall.AnswerCode( bDone ? Service_Protocol::DONE : Service_Protocol::REFUSED );
}

bool Service_Lobby::Do( User& xUser, const std::string& xCommand, const Json& xQuestion, int iNumber )
{
    // Not to be used after LeaveRoom: when a host leaves, his staging room is destroyed.
    Room* const pxRoom = xUser.m_pxRoom;
    const bool bHosts = pxRoom && pxRoom->IsStaging() && pxRoom->m_apxUsers.front() == &xUser;
    if ( xCommand == ROOMS )
    {
        xUser.m_bWatchesRooms = true;
        xUser.m_pxStream->Send( DescribeRooms() );
    }
    else if ( xCommand == JOIN )
    {
        // First, so that his own place is free again when he rejoins a full room. If he is
        // refused, he is then in no room.
        LeaveRoom( xUser );
        Room* const pxGroupRoom = FindGroupRoom( Service_Json::GetNumber( xQuestion, "room" ) );
        if ( pxGroupRoom && pxGroupRoom->m_apxUsers.size() < Service_Protocol::MAX_USERS_IN_ROOM )
            EnterRoom( xUser, *pxGroupRoom, iNumber );
        else
            xUser.m_pxStream->Send( { { "event", REFUSED }, { "number", iNumber } } );
    }
    else if ( xCommand == STAGE )
        Stage( xUser, iNumber );
    else if ( xCommand == ENTER )
        Enter( xUser, Service_Json::GetNumber( xQuestion, "game" ), iNumber );
    else if ( ( xCommand == SAY || xCommand == TELL ) && !MaySpeak( xUser ) )
        return false;
    else if ( xCommand == SAY && pxRoom )
    {
        // Cut by bytes; a character split by this is replaced when the line is written. The
        // speaker hears his own text too, unlike what a host tells.
        const std::string xText = Service_Json::GetText( xQuestion, "text" ).substr( 0, MAX_SAID );
        Tell( *pxRoom, { { "event", SAID }, { "name", xUser.m_xNickname }, { "text", xText } } );
    }
    else if ( xCommand == TELL && bHosts )
        Tell( *pxRoom,
              { { "event", TOLD },
                { "what", Service_Json::GetText( xQuestion, "what" ) },
                { "parameters", Service_Json::GetText( xQuestion, "parameters" ) } },
              &xUser );
    else if ( xCommand == START && bHosts )
        Start( *pxRoom );
    else
        return false;
    return true;
}

void Service_Lobby::Stage( User& xUser, int iNumber )
{
    LeaveRoom( xUser );
    Room xRoom{ .m_xName = {}, .m_xTicket = Service_Secret::Make( TOKEN_SIZE ), .m_apxUsers = {} };
    // Entered where it lies in m_axStagingRooms, not as the local one, as users keep a pointer to
    // their room. Being first makes him the host.
    EnterRoom( xUser, m_axStagingRooms.emplace_back( std::move( xRoom ) ), iNumber );
}

void Service_Lobby::Enter( User& xUser, int iGame, int iNumber )
{
    // Before the search: if he hosts the very room he asks for, leaving destroys it, and
    // FindStagingRoom then finds none instead of one about to go.
    LeaveRoom( xUser );
    const Game* const pxGame = m_xGames.Find( iGame );
    Room* const pxRoom = pxGame ? FindStagingRoom( *pxGame ) : nullptr;
    // With a maximum of 4 the fourth gets in and the fifth doesn't; a game that reports no maximum
    // reads as 0 and takes nobody.
    if ( pxRoom && !pxRoom->m_bStarted && int( pxRoom->m_apxUsers.size() ) < ToNumber( pxGame->GetKey( KEY_MAX_PLAYERS ) ) )
        EnterRoom( xUser, *pxRoom, iNumber );
    else
        xUser.m_pxStream->Send( { { "event", REFUSED }, { "number", iNumber } } );
}

void Service_Lobby::Start( Room& xRoom )
{
    // From here on IsOffered rests on the state that the game reports, and Enter lets nobody in.
    xRoom.m_bStarted = true;
    Tell( xRoom, { { "event", STARTED } }, xRoom.m_apxUsers.front() );
    if ( const Game* const pxGame = FindGame( xRoom ) )
        TellGameIsGone( *pxGame ); // until the server itself reports
}

// ---- Events ----

void Service_Lobby::Tell( const Room& xRoom, const Json& xEvent, const User* pxBut )
{
    const std::string xLine = Service_Json::Write( xEvent );
    for ( const User* const pxUser : xRoom.m_apxUsers )
    {
        if ( pxUser != pxBut )
            pxUser->m_pxStream->SendLine( xLine );
    }
}

void Service_Lobby::TellOfGame( const Game& xGame )
{
    if ( !IsOffered( xGame ) )
        return TellGameIsGone( xGame ); // it may have been until now
    // Either may be null. Each user gets a description of his own, since the address in it depends
    // on where he is.
    for ( const Room* const pxRoom : { FindGroupRoom( ToNumber( xGame.GetKey( KEY_ROOM ) ) ), FindStagingRoom( xGame ) } )
    {
        for ( const User* const pxUser : pxRoom ? pxRoom->m_apxUsers : std::vector<User*>() )
            pxUser->m_pxStream->Send( DescribeGame( xGame, *pxUser ) );
    }
}

void Service_Lobby::TellGameIsGone( const Game& xGame )
{
    if ( const Room* const pxRoom = FindGroupRoom( ToNumber( xGame.GetKey( KEY_ROOM ) ) ) )
        Tell( *pxRoom, { { "event", GONE }, { "id", xGame.m_iID } } );
}

void Service_Lobby::TellOfRooms()
{
    const Json xRooms = DescribeRooms();
    std::string xNow = Service_Json::Write( xRooms );
    // Whoever starts to watch is sent the list by Do, so an unchanged one needn't be repeated.
    if ( std::exchange( m_xLastRooms, xNow ) == xNow )
        return;
    for ( const auto& [xToken, xUser] : m_xUsers )
    {
        if ( xUser.m_bWatchesRooms )
            xUser.m_pxStream->Send( xRooms );
    }
}

// ---- Questions ----

Service_Lobby::Room* Service_Lobby::FindGroupRoom( int iID )
{
    const auto xFound = std::ranges::find( m_axGroupRooms, iID, &Room::m_iID );
    return xFound != m_axGroupRooms.end() ? &*xFound : nullptr;
}

Service_Lobby::Room* Service_Lobby::FindStagingRoom( const Game& xGame )
{
    const auto xFound = std::ranges::find( m_axStagingRooms, xGame.GetKey( KEY_TICKET ), &Room::m_xTicket );
    return xFound != m_axStagingRooms.end() ? &*xFound : nullptr;
}

const Service_Games::Game* Service_Lobby::FindGame( const Room& xStagingRoom ) const
{
    const std::vector<Game>& axGames = m_xGames.GetAll();
    const auto xFound =
        std::ranges::find( axGames, xStagingRoom.m_xTicket, []( const Game& xGame ) { return xGame.GetKey( KEY_TICKET ); } );
    return xFound != axGames.end() ? &*xFound : nullptr;
}

bool Service_Lobby::IsOffered( const Game& xGame )
{
    const Room* const pxStaging = FindStagingRoom( xGame );
    return xGame.GetKey( KEY_STATE ) == STATE_PLAYING || ( pxStaging && !pxStaging->m_bStarted );
}

Service_Lobby::Json Service_Lobby::DescribeGame( const Game& xGame, const User& xUser )
{
    Json xEvent = Service_Games::Describe( xGame, xUser.m_uAddress );
    xEvent["event"] = GAME;
    // The ticket stays with the host: a game that reports it is taken for the room's own.
    xEvent["keys"].erase( KEY_TICKET );
    if ( const Room* const pxStaging = FindStagingRoom( xGame ) )
        xEvent["keys"][KEY_PLAYERS] = std::to_string( pxStaging->m_apxUsers.size() );
    return xEvent;
}

bool Service_Lobby::MaySpeak( User& xUser ) const
{
    const auto xNow = std::chrono::steady_clock::now();
    // Each line moves m_xNextLine on by a second. After a silence, five at one moment bring it 5 s
    // ahead; the sixth finds 5 > 4 and is refused, and a second later one more may pass. A refused
    // line doesn't move it.
    if ( xUser.m_xNextLine > xNow + LINES_AT_ONCE && m_xServer.GetOptions().m_bLimits )
        return false;
    xUser.m_xNextLine = std::max( xUser.m_xNextLine, xNow ) + LINE_INTERVAL;
    return true;
}

Service_Lobby::Json Service_Lobby::DescribeRooms()
{
    Json xRooms = Json::array();
    for ( const Room& xRoom : m_axGroupRooms )
    {
        int iGames = 0, iPlaying = 0;
        for ( const Game& xGame : m_xGames.GetAll() )
        {
            if ( ToNumber( xGame.GetKey( KEY_ROOM ) ) != xRoom.m_iID || !IsOffered( xGame ) )
                continue;
            ++iGames;
            // The number comes from the game itself, so it is held between 0 and a full room.
            // Games still staging count as games, but their players aren't added.
            if ( xGame.GetKey( KEY_STATE ) == STATE_PLAYING )
                iPlaying += std::clamp( ToNumber( xGame.GetKey( KEY_PLAYERS ) ), 0, Service_Protocol::MAX_USERS_IN_ROOM );
        }
        xRooms.push_back( { { "id", xRoom.m_iID },
                            { "name", xRoom.m_xName },
                            { "waiting", xRoom.m_apxUsers.size() },
                            { "capacity", Service_Protocol::MAX_USERS_IN_ROOM },
                            { "games", iGames },
                            { "playing", iPlaying } } );
    }
    return { { "event", ROOMS }, { "rooms", std::move( xRooms ) } };
}
