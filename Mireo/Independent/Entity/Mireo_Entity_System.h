#pragma once

// What is done to all entities at once.

#include "Core/Mireo_LOS_Data.h"

class Mireo_Message;

class Mireo_Entity_System
{
public:
    static void RunScheduler( bool bFull );

    // For the network's routing. False when nobody got the message.
    static bool DeliverToServerEntity( const Mireo_Message* pxMessage );    // the one whose GUID is To
    static bool DeliverToClientEntity( const Mireo_Message* pxMessage );    // the one whose GUID is From
    static bool DeliverToNetworkedObject( const Mireo_Message* pxMessage ); // the one whose GUID is To
    static bool DeliverToAllNetworkedObjects( const Mireo_Message* pxMessage, bool bExceptSender );

    // Every entity but the ray's own may improve the answer.
    static void LineCheckAllEntities( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput );
};
