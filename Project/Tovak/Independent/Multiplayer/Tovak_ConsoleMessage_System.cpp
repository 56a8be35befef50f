#include "Multiplayer/Tovak_ConsoleMessage_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_ConsoleMessage_System::SendToAllPlayers( int /*iType*/, int /*iValue*/ )
{
    MIREO_PENDING( "send a console message to every player" );
}
