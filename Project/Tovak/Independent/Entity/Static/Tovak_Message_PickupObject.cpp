/*
 * Packs a server pickup into its create record and applies that record to a client pickup. The
 * update has a single field, the inactive flag, sent as one bit.
 */
#include "Entity/Static/Tovak_Message_PickupObject.h"

#include "Entity/Static/Tovak_ClientEntity_PickupObject.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Network/Mireo_NetMsg.h"

void Tovak_Message_PickupObject::RegisterFields( Mireo_NetMsg& xType )
{
    xType.RegisterBitField( Mireo_FieldType_uint_bits, 0, uMIREO_NETMSG_BITS_PER_BYTE, 1, 1, Mireo_Threshold_AnyChange );
}

Tovak_Message_PickupObject_Create Tovak_Message_PickupObject_Create::Pack( const Tovak_ServerEntity_PickupObject& xPickup )
{
    return { .m_xObject = xPickup.FillClientUpdate(),
             .m_uItem = static_cast<uint32_t>( xPickup.GetItemType() ),
             .m_ucInactive = xPickup.IsHiddenFromClients(),
             .m_ucTeam = static_cast<uint8_t>( xPickup.m_eTeam ),
             .m_uOwnerGuid = xPickup.GetOwnerGuid() };
}

void Tovak_Message_PickupObject_Create::Apply( Tovak_ClientEntity_PickupObject& xPickup, float fTime ) const
{
    xPickup.SetItem( m_uItem, fTime );
    xPickup.ApplyUpdate( m_xObject, fTime );
    xPickup.SetHidden( m_ucInactive, fTime );
    xPickup.SetOwnerGuid( m_uOwnerGuid );
    // The remainder keeps the team in range: a byte equal to the number of teams becomes 0.
    xPickup.SetTeam( Tovak_Team{ m_ucTeam % TOVAK_NUMBER_OF_TEAMS }, fTime );
    // Last, because Refresh makes the dynamics and needs the item and place set above.
    xPickup.Refresh();
}
