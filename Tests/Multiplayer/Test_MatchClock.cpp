#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Client_Network.h"
#include "Network/Mireo_Message.h"
#include "Network/Tovak_MsgID.h"
#include "Support/Test_Bytes.h"

// A client that is a little off is led to the server's time; one that has just entered a running game is set to it.
TEST( MatchClock, FollowsTheServers )
{
    Tovak_Game_Mode::SetGameModeData( Tovak_Game_Mode_Data( TOVAK_GAME_MODE_DEATHMATCH ) );
    const auto fnHear = []( float fServersTime ) {
        const Test_Bytes aucBytes = Test_Pack( Tovak_Message_GameState{ fServersTime, TOVAK_MATCH_PLAYING, 0 } );
        const Mireo_Message xMessage( TOVAK_MSG_GAME_STATE, 0, aucBytes );
        EXPECT_TRUE( Tovak_Game_Client::HandleMessage( &xMessage ) );
        Tovak_Game_Client_Network::UpdatePlaying();
        return Tovak_Game_Client::GetTimeRemaining(); // without a server to count down for: the time played
    };

    EXPECT_NEAR( fnHear( 300.0f ), 300.0f, 0.01f );
    EXPECT_NEAR( fnHear( 302.0f ), 300.4f, 0.01f );
    EXPECT_NEAR( fnHear( 307.0f ), 307.0f, 0.01f );
}
