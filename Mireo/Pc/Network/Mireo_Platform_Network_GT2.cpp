#include "Network/Mireo_Platform_Network_GT2.h"

#include "Core/Mireo_Assert.h"

void Mireo_Platform_Network_GT2::Initialise()
{
    MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::Shutdown()
{
    MIREO_PENDING( "reach the transport" );
}

bool Mireo_Platform_Network_GT2::StartServer()
{
    return MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::StopServer()
{
    MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::Join( const char* )
{
    MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::Leave()
{
    MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::CloseMachine( int )
{
    MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::Think()
{
    MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::Transmit()
{
    MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::SendToServer( const Mireo_Message& )
{
    MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::SendToMachine( const Mireo_Message&, int )
{
    MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::SetServerFlag( uint8_t )
{
    MIREO_PENDING( "reach the transport" );
}

void Mireo_Platform_Network_GT2::SetSessionData( std::span<const uint8_t> )
{
    MIREO_PENDING( "reach the transport" );
}

float Mireo_Platform_Network_GT2::GetServerPing()
{
    return MIREO_PENDING( "reach the transport" );
}

uint32_t Mireo_Platform_Network_GT2::GetPlayerPing( uint32_t )
{
    return MIREO_PENDING( "reach the transport" );
}

Mireo_Bandwidth Mireo_Platform_Network_GT2::GetBandwidth()
{
    return MIREO_PENDING( "reach the transport" );
}

Mireo_Bandwidth Mireo_Platform_Network_GT2::GetMaxBandwidth()
{
    return MIREO_PENDING( "reach the transport" );
}
