/*
 * Reads and writes a shot with the hits along its line, and gives access to them by index. The
 * order of the fields is the format, so both ends must agree on it.
 */
#include "Weapons/Tovak_Weapon_Message.h"

#include "Core/Mireo_Assert.h"

static void BulletHitFields( Mireo_RecordCursor& xRecord, Tovak_LOS_BulletHit& xHit )
{
    xRecord.Field( xHit.m_xNormal, xHit.m_fDistance, xHit.m_uEntity, xHit.m_sMaterialID, xHit.m_usPolyFlags, xHit.m_ucBone,
                   xHit.m_ucAttachmentType );
    xRecord.Skip( 2 );
}

void Tovak_Weapon_Message::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xOrigin, m_xDirection, m_usFlags );
    xRecord.FieldAs<uint8_t>( m_eWeaponType );
    xRecord.Field( m_ucNumHits );
    // The number comes from the record and must be checked before it is used as a bound. It is set
    // to zero so that GetHits can't reach past the array after a failure.
    if ( m_ucNumHits > m_axHits.size() )
    {
        m_ucNumHits = 0;
        return xRecord.Fail();
    }
    for ( int iHit = 0; iHit < m_ucNumHits; ++iHit )
        BulletHitFields( xRecord, m_axHits[iHit] );
}

const Tovak_LOS_BulletHit& Tovak_Weapon_Message::GetHit( int iHit ) const
{
    // Index 0 exists even without hits, since the array has a fixed size.
    return m_axHits[MIREO_VERIFY( iHit >= 0 && iHit < m_ucNumHits, "Bad index" ) ? iHit : 0];
}

Mireo_Vector_3 Tovak_Weapon_Message::GetHitPosition( int iHit ) const
{
    if ( !MIREO_VERIFY( iHit >= 0 && iHit < m_ucNumHits && m_axHits[iHit].IsValid(), "Bad index" ) )
        return {};
    return m_xOrigin + m_xDirection * m_axHits[iHit].GetDistance();
}

void Tovak_Weapon_Message::AddHit( const Tovak_LOS_BulletHit& xHit )
{
    if ( MIREO_VERIFY( m_ucNumHits < m_axHits.size(), "Invalid number of LOS hits" ) )
        m_axHits[m_ucNumHits++] = xHit;
}
