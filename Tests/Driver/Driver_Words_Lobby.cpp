// The online service's lobby.

#include "Driver/Driver.h"

#include "Multiplayer/Mireo_GameSpy_Peer.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"
#include "Multiplayer/Mireo_LobbyChat.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Network/Mireo_NetQuery.h"

DRIVER_WORD( "print lobby", "",
             "the state of the connection, then the users, the games and the chat of the room, the newest line last" )
{
    using Browser = Mireo_GameSpy_ServerBrowsingSDK;
    Driver::Print( "lobby state %d", Mireo_GameSpy_Peer::GetConnectionState() );
    for ( int iUser = 0; iUser < Mireo_LobbyChat::GetNumUsers(); ++iUser )
        Driver::Print( "user %s", Mireo_NetQuery::EncodeText( Mireo_LobbyChat::GetUser( iUser ) ).c_str() );
    for ( int iServer = 0; Mireo_GameSpy_Peer::IsInitialised() && iServer < Browser::GetNumberOfServers(); ++iServer )
        Driver::Print( "game %s, %s, %d/%d, map %d, mode %d", Browser::GetServerName( iServer ),
                       Browser::GetServerGameMode( iServer ), Browser::GetServerNumPlayers( iServer ),
                       Browser::GetServerMaxPlayers( iServer ), Browser::GetServerMapId( iServer ),
                       Browser::GetServerGameTypeId( iServer ) );
    for ( int iLine = Mireo_LobbyChat::GetNumMessages() - 1; iLine >= 0; --iLine )
        Driver::Print( "chat %s", Mireo_NetQuery::EncodeText( Mireo_LobbyChat::GetMessage( iLine ) ).c_str() );
}

DRIVER_WORD( "until lobby", "STATE FRAMES", "as the page sees it: 7 in a group room, 11 hosting, 12 waiting for another's game" )
{
    const int iState = xArguments.Int();
    Driver::RunUntil( xArguments.Int(), [=] { return Mireo_GameSpy_Peer::GetConnectionState() == iState; } );
}

DRIVER_WORD( "set nat", "0|1", "whether the way to the next server is negotiated; the page that chooses a server sets it, too" )
{
    Mireo_GameSpy_GT2::SetNatNegotiation( xArguments.Int() != 0 );
}
