/*
 * Keeps a box with an active bit that two messages set and clear, and has each instance in
 * s_xDamageVolumeList for as long as it lives. The constructor adds it and the destructor removes
 * it, so the list holds no pointer to a dead volume.
 */
#include "Entity/Event/Mireo_ServerEntity_DamageVolume.h"

#include "Network/Mireo_Message.h"

namespace
{
constexpr uint32_t DAMAGEVOLUME_VERSION = 2; // the older ones can't be read any more

constexpr uint32_t DAMAGEVOLUME_ACTIVE = 0x2;
constexpr uint32_t DAMAGEVOLUME_ALL_FLAGS = 0x3;
}

Mireo_HashedList<Mireo_ServerEntity_DamageVolume> Mireo_ServerEntity_DamageVolume::s_xDamageVolumeList;

Mireo_ServerEntity_DamageVolume::Mireo_ServerEntity_DamageVolume( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = MireoEntityClass_DamageVolume;
    s_xDamageVolumeList.Add( this );
}

Mireo_ServerEntity_DamageVolume::~Mireo_ServerEntity_DamageVolume()
{
    s_xDamageVolumeList.Remove( this );
}

void Mireo_ServerEntity_DamageVolume::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( DAMAGEVOLUME_VERSION );
    MIREO_ASSERT( uVersion <= DAMAGEVOLUME_VERSION, "Mireo_ServerEntity_DamageVolume - wrong chunk version" );
    // Any other version leaves the fields as they were, which for a new volume is an empty box
    // that isn't active.
    if ( !MIREO_VERIFY( uVersion == DAMAGEVOLUME_VERSION, "Unknown version number" ) )
        return;

    xRecord.Field( m_xBox, m_uSetting, m_uFlags, m_auMoreSettings );
    // Drops bits that aren't known: 0x7 is kept as 0x3.
    m_uFlags &= DAMAGEVOLUME_ALL_FLAGS;
}

bool Mireo_ServerEntity_DamageVolume::HandleMessage( const Mireo_Message* pxMessage )
{
    // A null message counts as MIREO_MSG_NONE and so goes to the base class.
    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    case MIREO_MSG_ACTIVATE: m_uFlags |= DAMAGEVOLUME_ACTIVE; return true;
    case MIREO_MSG_DEACTIVATE: m_uFlags &= ~DAMAGEVOLUME_ACTIVE; return true;
    default: return Mireo_ServerEntity::HandleMessage( pxMessage );
    }
}

bool Mireo_ServerEntity_DamageVolume::IsActive() const
{
    return ( m_uFlags & DAMAGEVOLUME_ACTIVE ) != 0;
}
