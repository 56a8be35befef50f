/*
 * Packs a physical object's update with a byte of state, and applies both on the client. The byte
 * holds three flags and, above them, the team. The flags and team are set on the client object
 * before the update itself is applied.
 */
#include "Entity/Tovak_Message_PhysicalObject.h"

#include "Entity/Tovak_ClientEntity_PhysicalObject.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Network/Mireo_NetMsg.h"

#include <cstddef>

namespace
{
constexpr unsigned OBJECT_STATE_INACTIVE = 0x1;
constexpr unsigned OBJECT_STATE_DIRECTOR_BUSY = 0x2;
constexpr unsigned OBJECT_STATE_WOUNDED = 0x4;
constexpr unsigned OBJECT_STATE_TEAM_SHIFT = 3;
constexpr unsigned OBJECT_STATE_BITS = 5;
// Three of the five bits are flags, which leaves two for the team: exactly 1 << 2 = 4 teams.
// Another team needs another bit.
static_assert( TOVAK_NUMBER_OF_TEAMS == 1 << ( OBJECT_STATE_BITS - OBJECT_STATE_TEAM_SHIFT ) );
}

Tovak_Message_PhysicalObject Tovak_Message_PhysicalObject::Pack( const Tovak_ServerEntity_PhysicalObject& xObject )
{
    // A wounded object of team 2 gives 4 | 2 << 3 = 20.
    const unsigned uState = ( xObject.IsInactive() ? OBJECT_STATE_INACTIVE : 0 ) |
                            ( xObject.IsDirectorBusy() ? OBJECT_STATE_DIRECTOR_BUSY : 0 ) |
                            ( xObject.IsWounded() ? OBJECT_STATE_WOUNDED : 0 ) | xObject.m_eTeam << OBJECT_STATE_TEAM_SHIFT;
    return { .m_xObject = xObject.FillClientUpdate(), .m_ucState = static_cast<uint8_t>( uState ) };
}

void Tovak_Message_PhysicalObject::Apply( Tovak_ClientEntity_PhysicalObject& xObject, float fTime ) const
{
    xObject.SetHidden( m_ucState & OBJECT_STATE_INACTIVE, fTime );
    xObject.SetDirectorBusy( m_ucState & OBJECT_STATE_DIRECTOR_BUSY, fTime );
    xObject.SetWounded( m_ucState & OBJECT_STATE_WOUNDED, fTime );
    // 20 >> 3 gives team 2 again. The remainder keeps stray upper bits out: 255 >> 3 is 31, which
    // becomes 3.
    xObject.SetTeam( Tovak_Team{ ( m_ucState >> OBJECT_STATE_TEAM_SHIFT ) % TOVAK_NUMBER_OF_TEAMS }, fTime );
    xObject.ApplyClientUpdate( m_xObject, fTime );
    xObject.GetCollisionObject();
}

void Tovak_Message_PhysicalObject::RegisterFields( Mireo_NetMsg& xType )
{
    Mireo_ServerEntity_PhysicalObject::RegisterUpdateFields( xType );
    // Declares only the five used bits of the byte, as one field.
    xType.RegisterBitField( Mireo_FieldType_uint_bits, offsetof( Tovak_Message_PhysicalObject, m_ucState ),
                            sizeof( m_ucState ) * uMIREO_NETMSG_BITS_PER_BYTE, OBJECT_STATE_BITS, 1, Mireo_Threshold_AnyChange );
}
