/*
 * Puts one status question to the online service and turns the reply into an availability. The
 * link exists just while a question is open: Start makes it, Poll drives it, and Poll or Cancel
 * drops it.
 */
#include "Network/Mireo_GameSpy_Available.h"

#include "Core/Mireo_Os.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_NetLink.h"
#include "Service/Service_Protocol.h"

namespace
{
std::optional<Mireo_NetLink> s_xAvailableLink; // while there is a question
}

bool Mireo_GameSpy_Available::IsServiceConfigured()
{
    return Mireo_NetLink::IsServiceSet();
}

bool Mireo_GameSpy_Available::IsServiceWithinReach()
{
    return IsServiceConfigured() && ( Mireo_Os::IsConnected() || Mireo_NetLink::IsServiceOnThisMachine() );
}

void Mireo_GameSpy_Available::Start( const char* szGameName )
{
    // Replaces a question that is still open.
    s_xAvailableLink.emplace();
    s_xAvailableLink->Get( Mireo_NetLink::AddGame( Service_Protocol::STATUS, szGameName, Mireo_GameSpy::GetGameVersion() ) );
}

Mireo_Availability Mireo_GameSpy_Available::Poll()
{
    if ( !s_xAvailableLink )
        return MIREO_AVAILABILITY_UNKNOWN;
    s_xAvailableLink->Think();
    if ( s_xAvailableLink->IsBusy() )
        return MIREO_AVAILABILITY_UNKNOWN;

    const std::optional<Mireo_NetLink::Json> xAnswer = s_xAvailableLink->Receive();
    // The answer is given once; later polls return unknown until the next Start.
    Cancel();
    if ( !xAnswer )
        return MIREO_AVAILABILITY_UNAVAILABLE;
    // A reply without the open flag means closed for now; no reply at all counted as unavailable
    // above.
    return Service_Json::GetFlag( *xAnswer, "open" ) ? MIREO_AVAILABILITY_AVAILABLE : MIREO_AVAILABILITY_UNAVAILABLE_FOR_NOW;
}

void Mireo_GameSpy_Available::Cancel()
{
    s_xAvailableLink.reset();
}
