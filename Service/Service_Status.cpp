/*
 * Answers two requests: one tells the caller that the service is open and which address he comes
 * from, the other whether a newer version than his exists. The patch file is read anew for each
 * question, so a change to it needs no restart.
 */
#include "Service/Service_Status.h"

#include "Service/Service_Protocol.h"

#include <fstream>

namespace
{
// The operator's file "patch": the newest version and the address where the updater gets it, "4 https://example.org/patch-4".
Service_Json::Json DescribePatch( const std::filesystem::path& xData, int iVersion )
{
    int iNewest = 0;
    std::string xAddress;
    // A missing or unreadable file fails the extraction and means no patch. With 4 in the file,
    // version 3 is offered it and version 4 isn't.
    const bool bAvailable = std::ifstream( xData / "patch" ) >> iNewest >> xAddress && iNewest > iVersion;
    if ( !bAvailable )
        return { { "code", Service_Protocol::DONE }, { "available", false } };
    return {
        { "code", Service_Protocol::DONE }, { "available", true }, { "version", std::to_string( iNewest ) }, { "url", xAddress }
    };
}
}

Service_Status::Service_Status( Service_Server& xServer )
{
    xServer.Serve( Service_Protocol::STATUS, []( const Service_Server::Call& pxCall ) {
        pxCall->Answer( { { "code", Service_Protocol::DONE }, { "open", true }, { "address", pxCall->GetCallerText() } } );
    } );
    xServer.Serve( Service_Protocol::PATCH, [&xServer]( const Service_Server::Call& pxCall ) {
        const std::string xVersion = Service_Json::GetText( pxCall->GetQuestion(), "version" );
        // Text that doesn't start with a number counts as version 0.
        pxCall->Answer( DescribePatch( xServer.GetOptions().m_xData, std::atoi( xVersion.c_str() ) ) );
    } );
}
