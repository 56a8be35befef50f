#include "Entity/Mireo_Entity_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Entity_System::LineCheckAllEntities( const Mireo_LOS_InputData&, Mireo_LOS_OutputData& )
{
    MIREO_PENDING( "test a ray against every entity" );
}

void Mireo_Entity_System::RunScheduler( bool )
{
    MIREO_PENDING( "update the server entities that are due" );
}

bool Mireo_Entity_System::DeliverToServerEntity( const Mireo_Message* )
{
    return MIREO_PENDING( "hand a message to a server entity" );
}

bool Mireo_Entity_System::DeliverToClientEntity( const Mireo_Message* )
{
    return MIREO_PENDING( "hand a message to a client entity" );
}

bool Mireo_Entity_System::DeliverToNetworkedObject( const Mireo_Message* )
{
    return MIREO_PENDING( "hand a message to a networked object" );
}

bool Mireo_Entity_System::DeliverToAllNetworkedObjects( const Mireo_Message*, bool )
{
    return MIREO_PENDING( "hand a message to every networked object" );
}
