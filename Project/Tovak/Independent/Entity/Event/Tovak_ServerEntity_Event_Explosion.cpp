/*
 * Sets off a blast at the event's own position through the damage system, with block, effect and
 * weapon taken from the record.
 */
#include "Entity/Event/Tovak_ServerEntity_Event_Explosion.h"

#include "Damage/Tovak_Damage_System.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_MsgID.h"

#include <utility>

Tovak_ServerEntity_Event_Explosion::Tovak_ServerEntity_Event_Explosion( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_Explosion;
}

void Tovak_ServerEntity_Event_Explosion::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    Tovak_CheckedField( xRecord, m_eBlock, TOVAK_BLOCK_NONE, TOVAK_BLOCK_CRUSH );
    xRecord.Field( m_iExplosionKind );
    Tovak_CheckedField( xRecord, m_eWeaponType, TOVAK_ITEM_NULL, TOVAK_ITEM_DOGTAG );
}

bool Tovak_ServerEntity_Event_Explosion::Fire()
{
    // What it destroys may be wired to it.
    if ( std::exchange( m_bExploding, true ) )
        return false;

    // With a weapon the blast is put down to the first player's guid, without one to the
    // unregistered guid.
    Tovak_Damage_System::Detonate( m_xPosition, m_eBlock, m_iExplosionKind, m_eWeaponType,
                                   m_eWeaponType == TOVAK_ITEM_NULL ? MIREO_GUID_UNREGISTERED : MIREO_GUID_PLAYER_START );
    // Cleared only once Detonate has returned: a trigger that comes back during the blast gets
    // false, while a later one passes the guard again.
    m_bExploding = false;
    return true;
}
