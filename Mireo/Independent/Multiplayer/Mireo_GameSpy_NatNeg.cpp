#include "Multiplayer/Mireo_GameSpy_NatNeg.h"

#include "Core/Mireo_Assert.h"

bool Mireo_GameSpy_NatNeg::Begin( Mireo_NetSocket&, uint32_t, Side, Completion )
{
    return MIREO_PENDING( "start a NAT negotiation" );
}

void Mireo_GameSpy_NatNeg::Process( Mireo_NetAddress, std::span<const uint8_t> )
{
    MIREO_PENDING( "take a datagram of a NAT negotiation" );
}

void Mireo_GameSpy_NatNeg::Think()
{
    MIREO_PENDING( "run the NAT negotiations" );
}
