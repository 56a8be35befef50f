#include "Entity/Dynamic/Tovak_ClientEntity_NPC.h"
#include "Entity/Tovak_EntityClass.h"

Tovak_ClientEntity_NPC::Tovak_ClientEntity_NPC()
{
    m_usClassification = TovakEntityClass_NPC;
}

void Tovak_ClientEntity_NPC::SetLookTarget( const Mireo_Vector_3&, float )
{
    MIREO_PENDING( "set look target" );
}

void Tovak_ClientEntity_NPC::OnDamage( const Tovak_ImpactData& )
{
    MIREO_PENDING( "on damage" );
}

bool Tovak_ClientEntity_NPC::IsLookingAt( float ) const
{
    return MIREO_PENDING( "is looking at" );
}

void Tovak_ClientEntity_NPC::UpdateHeadLook( bool )
{
    MIREO_PENDING( "update head look" );
}

void Tovak_ClientEntity_NPC::UpdateFlinch()
{
    MIREO_PENDING( "update flinch" );
}
