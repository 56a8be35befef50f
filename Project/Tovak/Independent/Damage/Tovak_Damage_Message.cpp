#include "Damage/Tovak_Damage_Message.h"

#include "Core/Mireo_Assert.h"
#include "Network/Mireo_Network.h"

void Tovak_ImpactData::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_xDirection, m_xNormal, m_fDamage, m_uAttacker, m_usFlags, m_sBone );
    xRecord.FieldAs<int16_t>( m_eAttachment );
    xRecord.Field( m_ucMaterial );
    xRecord.FieldAs<uint8_t>( m_eWeaponType );
}

void Tovak_Damage_Message::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xImpact, m_uExceptForPlayer );
}

bool Tovak_Damage_Message::ReadImpact( const Mireo_Message& xMessage, Tovak_ImpactData& xImpact )
{
    if ( Mireo_Network::IsExternalNetworkActive() )
    {
        return MIREO_PENDING( "unpack the impact" );
    }

    Tovak_Damage_Message xRecord;
    if ( !xMessage.Read( xRecord ) )
        return false;
    xImpact = xRecord.m_xImpact;
    return true;
}

void Tovak_Damage_Message::ShowImpact( const Tovak_ImpactData& )
{
    MIREO_PENDING( "show the impact's effects" );
}

void Tovak_Damage_Message::ShowRemoteShot( const Tovak_ImpactData& )
{
    MIREO_PENDING( "show the shot" );
}

void Tovak_Message_Decal::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_xNormal, m_eKind );
}

void Tovak_Message_Explosion::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xPosition, m_fRadius, m_iKind );
}

void Tovak_Message_ItemLoss::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_eType, m_iBone );
}
