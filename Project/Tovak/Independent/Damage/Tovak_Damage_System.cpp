#include "Damage/Tovak_Damage_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_Damage_System::Initialise()
{
    MIREO_PENDING( "initialise" );
}

void Tovak_Damage_System::End()
{
    MIREO_PENDING( "end" );
}

void Tovak_Damage_System::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_Damage_System::ApplyDamage( const Tovak_DamageBlock&, const Tovak_ImpactData&, uint32_t, const Mireo_Vector_3&, bool )
{
    MIREO_PENDING( "apply damage" );
}

void Tovak_Damage_System::ApplyFallingDamage( float, uint32_t )
{
    MIREO_PENDING( "apply falling damage" );
}

void Tovak_Damage_System::QueueImpact( const Object*, const Tovak_ImpactData&, bool )
{
    MIREO_PENDING( "queue impact" );
}

void Tovak_Damage_System::DeliverImpact( Object*, const Tovak_ImpactData&, bool )
{
    MIREO_PENDING( "deliver impact" );
}

bool Tovak_Damage_System::IsExplosiveAttachment( Tovak_Attachment_Type, bool )
{
    return MIREO_PENDING( "is explosive attachment" );
}

void Tovak_Damage_System::NotifyDirectorOfWound( const Object& )
{
    MIREO_PENDING( "notify director of wound" );
}

void Tovak_Damage_System::Detonate( const Mireo_Vector_3&, int, int, Tovak_Item_Type, uint32_t, uint32_t, uint32_t )
{
    MIREO_PENDING( "detonate" );
}

void Tovak_Damage_System::ApplyExplosion( const Mireo_Vector_3&, int, Tovak_Item_Type, uint32_t, uint32_t, uint32_t, bool )
{
    MIREO_PENDING( "apply explosion" );
}

void Tovak_Damage_System::OnEffectExplosion( uint32_t )
{
    MIREO_PENDING( "on effect explosion" );
}

void Tovak_Damage_System::ApplyFireDamage( const Mireo_Vector_3&, int, uint32_t )
{
    MIREO_PENDING( "apply fire damage" );
}

void Tovak_Damage_System::AddVehicleCrush( uint32_t )
{
    MIREO_PENDING( "add vehicle crush" );
}

float Tovak_Damage_System::GetBlastOuterRadius( int )
{
    return MIREO_PENDING( "get blast outer radius" );
}

float Tovak_Damage_System::GetBlastInnerRadius( int )
{
    return MIREO_PENDING( "get blast inner radius" );
}

void Tovak_Damage_System::SendImpactMessage( const Tovak_ImpactData&, uint32_t )
{
    MIREO_PENDING( "send impact message" );
}

void Tovak_Damage_System::SendDecalMessage( const Tovak_Message_Decal& )
{
    MIREO_PENDING( "send decal message" );
}

void Tovak_Damage_System::SendExplosionMessage( const Mireo_Vector_3&, float, int )
{
    MIREO_PENDING( "send explosion message" );
}

void Tovak_Damage_System::SendKilledMessage( uint32_t, uint32_t )
{
    MIREO_PENDING( "send killed message" );
}

void Tovak_Damage_System::SendItemLossMessage( Tovak_Item_Type, int, uint32_t )
{
    MIREO_PENDING( "send item loss message" );
}

void Tovak_Damage_System::HandleImpactMessage( const Mireo_Message* )
{
    MIREO_PENDING( "handle impact message" );
}

void Tovak_Damage_System::HandleExplosionMessage( const Mireo_Message* )
{
    MIREO_PENDING( "handle explosion message" );
}

void Tovak_Damage_System::HandleDecalMessage( const Mireo_Message* )
{
    MIREO_PENDING( "handle decal message" );
}

void Tovak_Damage_System::ResetAreaDamage()
{
    MIREO_PENDING( "reset area damage" );
}

void Tovak_Damage_System::UpdateFires()
{
    MIREO_PENDING( "update fires" );
}

void Tovak_Damage_System::UpdateVehicleCrush()
{
    MIREO_PENDING( "update vehicle crush" );
}

void Tovak_Damage_System::ScoreHit( Object&, const Tovak_ImpactData&, const Mireo_Vector_3&, float )
{
    MIREO_PENDING( "score hit" );
}

void Tovak_Damage_System::ScoreExplosiveAttachmentHit( const Object&, const Tovak_ImpactData& )
{
    MIREO_PENDING( "score explosive attachment hit" );
}
