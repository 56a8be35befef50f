#include "Multiplayer/Mireo_GameSpy_QR2.h"

#include "Core/Mireo_Assert.h"

bool Mireo_GameSpy_QR2::Initialise( bool, Mireo_NetSocket& )
{
    return MIREO_PENDING( "start advertising the server" );
}

void Mireo_GameSpy_QR2::Shutdown()
{
    MIREO_PENDING( "stop advertising the server" );
}

void Mireo_GameSpy_QR2::Think()
{
    MIREO_PENDING( "keep the server advertised" );
}

bool Mireo_GameSpy_QR2::IsActive()
{
    return MIREO_PENDING( "say whether the server is advertised" );
}

void Mireo_GameSpy_QR2::ProcessQuery( Mireo_NetAddress, std::span<const uint8_t> )
{
    MIREO_PENDING( "answer a browser's question" );
}

void Mireo_GameSpy_QR2::SendStateChanged()
{
    MIREO_PENDING( "tell the service that the game's values have changed" );
}
