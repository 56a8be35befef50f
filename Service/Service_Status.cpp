#include "Service/Service_Status.h"

#include "Service/Service_Protocol.h"

Service_Status::Service_Status( Service_Server& xServer )
{
    xServer.Serve( Service_Protocol::STATUS, []( const Service_Server::Call& pxCall ) {
        pxCall->Answer( { { "code", Service_Protocol::DONE }, { "open", true }, { "address", pxCall->GetCallerText() } } );
    } );
}
