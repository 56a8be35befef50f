#include "Network/Mireo_GameSpy_Patch.h"

#include "Network/Mireo_NetLink.h"
#include "Service/Service_Protocol.h"

namespace
{
std::optional<Mireo_NetLink> s_xPatchLink; // while there is a question
}

bool Mireo_GameSpy_Patch::Start( const char* szGameName, int iVersion )
{
    if ( !Mireo_NetLink::IsServiceSet() )
        return false;
    s_xPatchLink.emplace();
    s_xPatchLink->Get( Mireo_NetLink::AddGame( Service_Protocol::PATCH, szGameName, iVersion ) );
    return true;
}

// A service that doesn't answer gives none either: whoever asks has a limit of his own.
std::optional<Mireo_GameSpy_Patch::Answer> Mireo_GameSpy_Patch::Poll()
{
    if ( !s_xPatchLink )
        return std::nullopt;
    s_xPatchLink->Think();
    const std::optional<Mireo_NetLink::Json> xAnswer = s_xPatchLink->Receive();
    if ( !s_xPatchLink->IsBusy() )
        s_xPatchLink.reset();
    if ( !xAnswer )
        return std::nullopt;
    return Answer{ Service_Json::GetFlag( *xAnswer, "available" ), Service_Json::GetText( *xAnswer, "version" ),
                   Service_Json::GetText( *xAnswer, "url" ) };
}
