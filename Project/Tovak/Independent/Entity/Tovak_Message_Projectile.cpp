/*
 * Fills and registers the update records of projectiles and dropped objects. Pack turns a server
 * projectile into a record, building on the physical object's own Pack. The RegisterFields methods
 * tell the message type which members it carries and how much each must change to be worth
 * sending.
 */
#include "Entity/Tovak_Message_Projectile.h"

#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Game/Tovak_Game_Mode.h"
#include "Network/Mireo_NetMsg.h"

// The least changes that are sent.
static constexpr float PROJECTILE_VELOCITY_THRESHOLD = 0.01f;
static constexpr float DROPPED_TURN_THRESHOLD = 0.01f;
static constexpr float DROPPED_MOVE_THRESHOLD = 0.02f;

Tovak_Message_Projectile Tovak_Message_Projectile::Pack( const Tovak_ServerEntity_ProjectileObject& xProjectile )
{
    // Unsigned, so a Guid below MIREO_GUID_UNREGISTERED wraps to a huge number and fails the test
    // below too. An offset of 254 fits; 255 does not and goes out as 0, just as the unregistered
    // Guid itself does.
    const uint32_t uOwner = xProjectile.m_uOwnerGuid - MIREO_GUID_UNREGISTERED;
    const bool bFits = uOwner < UINT8_MAX;
    MIREO_ASSERT( bFits || !Tovak_Game_Mode::IsGameNetworked() || Tovak_Game_Mode::IsGameCoop(), "Can't pack player Guid" );
    return { .m_xObject = Tovak_Message_PhysicalObject::Pack( xProjectile ),
             .m_xVelocity = xProjectile.GetVelocity(),
             .m_ucOwner = static_cast<uint8_t>( bFits ? uOwner : 0 ) };
}

void Tovak_Message_Projectile::RegisterFields( Mireo_NetMsg& xType )
{
    Tovak_Message_PhysicalObject::RegisterFields( xType );
    xType.Register( &Tovak_Message_Projectile::m_xVelocity, Mireo_Threshold_Magnitude, PROJECTILE_VELOCITY_THRESHOLD );
    xType.Register( &Tovak_Message_Projectile::m_ucOwner, Mireo_Threshold_AnyChange );
}

void Tovak_Message_DroppedObject::RegisterFields( Mireo_NetMsg& xType )
{
    using Record = Tovak_Message_DroppedObject;
    xType.Register( &Record::m_xOrientation, Mireo_Threshold_Magnitude, DROPPED_TURN_THRESHOLD );
    // Registered by hand, because the compressed type has to be named; the threshold is for the
    // position as a whole.
    xType.RegisterField( Mireo_FieldType_CompressedPosition, offsetof( Record, m_xPosition ),
                         sizeof( m_xPosition ) * uMIREO_NETMSG_BITS_PER_BYTE, 1, Mireo_Threshold_Magnitude,
                         DROPPED_MOVE_THRESHOLD );
    xType.RegisterBitField( Mireo_FieldType_uint_bits, offsetof( Record, m_ucInactive ), uMIREO_NETMSG_BITS_PER_BYTE, 1, 1,
                            Mireo_Threshold_AnyChange );
}
