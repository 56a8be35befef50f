/*
 * Keeps each pickup in the shared list from construction to destruction and applies its messages.
 * The create message brings item, place, visibility, owner and team together, while a plain update
 * only hides or shows it. The two engine pickup messages go to the engine's class, and the rest to
 * the physical object.
 */
#include "Entity/Static/Tovak_ClientEntity_PickupObject.h"

#include "Entity/Static/Tovak_Message_PickupObject.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Entity/Tovak_EntityClass.h"
#include "Network/Tovak_MsgID.h"

Tovak_ClientEntity_PickupObject::Tovak_ClientEntity_PickupObject()
{
    s_xPickupList.Add( this );
}

Tovak_ClientEntity_PickupObject::~Tovak_ClientEntity_PickupObject()
{
    s_xPickupList.Remove( this );
}

bool Tovak_ClientEntity_PickupObject::HandleMessage( const Mireo_Message* pxMessage )
{
    // A null message counts as MIREO_MSG_NONE and ends in the default case, so the cases above it
    // may dereference the pointer.
    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    case TOVAK_MSG_CLIENTCREATE:
        if ( Tovak_Message_PickupObject_Create xCreate; ReadUpdate( *pxMessage, xCreate ) )
            xCreate.Apply( *this, pxMessage->m_fSentTime );
        return true;
    case MIREO_MSG_CLIENTUPDATE:
        if ( Tovak_Message_PickupObject xUpdate; ReadUpdate( *pxMessage, xUpdate ) )
            SetHidden( xUpdate.m_ucInactive, pxMessage->m_fSentTime );
        return true;
    case MIREO_MSG_PICKUP_CLIENTUPDATE:
        Mireo_ClientEntity_PickupObject::HandleMessage( pxMessage );
        // After the engine's handler, so that the dynamics are made from what the message has
        // brought.
        Refresh();
        return true;
    case MIREO_MSG_PICKUP_COLLECTED: return Mireo_ClientEntity_PickupObject::HandleMessage( pxMessage );
    default: return Tovak_ClientEntity_PhysicalObject::HandleMessage( pxMessage );
    }
}

// A gun's box is far larger than the gun: it would save the man who lies behind it.
bool Tovak_ClientEntity_PickupObject::LineCheck( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    return Tovak_ServerEntity_PickupObject::IsExplosive( GetItemType() ) &&
           Mireo_ClientEntity_PickupObject::LineCheck( xInput, xOutput );
}

void Tovak_ClientEntity_PickupObject::Refresh()
{
    CreateDynamics();
    // There may be no block even after CreateDynamics.
    if ( Mireo_Dynamic_Object* const pxBlock = GetDynamicObject() )
        pxBlock->m_bNoDynamicCollision = true;
    GetCollisionObject();
}

Tovak_Item_Type Tovak_ClientEntity_PickupObject::GetItemType() const
{
    // Checked before the cast: a number at or past the count becomes TOVAK_ITEM_NULL, not an enum
    // value outside the list.
    return GetItem() < TOVAK_NUMBER_OF_ITEM_TYPES ? static_cast<Tovak_Item_Type>( GetItem() ) : TOVAK_ITEM_NULL;
}

Tovak_ClientEntity_RuntimePickup::Tovak_ClientEntity_RuntimePickup()
{
    m_usClassification = TovakEntityClass_RuntimePickup;
}

Tovak_ClientEntity_PlantedObject::Tovak_ClientEntity_PlantedObject()
{
    m_usClassification = TovakEntityClass_Planted_Object;
}
