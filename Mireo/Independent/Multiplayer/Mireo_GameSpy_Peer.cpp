#include "Multiplayer/Mireo_GameSpy_Peer.h"

#include "Core/Mireo_Assert.h"

void Mireo_GameSpy_Peer::ParseQuery( Mireo_NetAddress, std::span<const uint8_t> )
{
    MIREO_PENDING( "answer a question about the staging room" );
}
