/*
 * Looks up the type that describes a message and, if there is none yet, has the entity system
 * register it and looks again.
 */
#include "Network/Mireo_NetMsg_Package.h"

#include "Entity/Mireo_Entity_System.h"
#include "Network/Mireo_NetMsg.h"

// Field indices run up to uMAX_FIELDID - 1, so they stay below the marks 30 and 31.
static_assert( Mireo_NetMsg::uMAX_FIELDID <= Mireo_NetMsg_Package::END_OF_FIELDS, "field index too big for range" );

Mireo_NetMsg* Mireo_NetMsg_Package::FindOrRegisterType( uint16_t usMsgID, uint16_t usSubID )
{
    Mireo_NetMsg* pxType = Mireo_NetMsg::FindNetMsgObject( usMsgID, usSubID );
    if ( pxType || !Mireo_Entity_System::RegisterUpdateMessage( usMsgID, usSubID ) )
        return pxType;

    pxType = Mireo_NetMsg::FindNetMsgObject( usMsgID, usSubID );
    MIREO_ASSERT( pxType, "Mireo_Entity_System::RegisterUpdateMessage returned true but didn't create object" );
    return pxType;
}
