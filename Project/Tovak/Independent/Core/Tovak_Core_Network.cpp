// The states of a network game.

#include "Core/Tovak_Core.h"

#include "Core/Mireo_Assert.h"

bool Tovak_Core::UpdateNetworkMenus()
{
    return MIREO_PENDING( "let the player give up while the connection is made" );
}

void Tovak_Core::UpdateStateNetworkStart()
{
    MIREO_PENDING( "load the level on the server and the client" );
}

void Tovak_Core::EnterStateNetworkJoin()
{
    MIREO_PENDING( "ask to join the game" );
}

void Tovak_Core::UpdateStateNetworkJoin()
{
    MIREO_PENDING( "wait for the server's answer" );
}

void Tovak_Core::ExitStateNetworkJoin( Tovak_Core_State /*eNext*/ )
{
    MIREO_PENDING( "leave the menus" );
}

void Tovak_Core::EnterStateNetworkGame()
{
    MIREO_PENDING( "start to play on the server and the client" );
}

void Tovak_Core::UpdateStateNetworkGame()
{
    MIREO_PENDING( "run a frame of the network game, and decide what follows its end" );
}

void Tovak_Core::ExitStateNetworkGame( Tovak_Core_State /*eNext*/ )
{
    MIREO_PENDING( "stop playing, and reset the level" );
}
