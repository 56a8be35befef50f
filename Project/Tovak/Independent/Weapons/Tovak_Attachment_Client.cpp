#include "Weapons/Tovak_Attachment_Client.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_Assert.h"

Tovak_Attachment_Client::Tovak_Attachment_Client( uint32_t uOwner ) : Tovak_Attachment( uOwner ) {}

Tovak_Attachment_Client::~Tovak_Attachment_Client() = default;

bool Tovak_Attachment_Client::HandleMessage( const Mireo_Message*, Mireo_Animation* )
{
    return MIREO_PENDING( "handle message" );
}

void Tovak_Attachment_Client::AttachAll( Mireo_Animation* )
{
    MIREO_PENDING( "attach all" );
}

void Tovak_Attachment_Client::AttachModel( Mireo_Animation*, Tovak_Attach_Point, uint32_t )
{
    MIREO_PENDING( "attach model" );
}

void Tovak_Attachment_Client::SetHeldItem( Mireo_Animation*, Tovak_Item_Type )
{
    MIREO_PENDING( "set held item" );
}

void Tovak_Attachment_Client::UpdateRiflePose( bool, bool )
{
    MIREO_PENDING( "update rifle pose" );
}

void Tovak_Attachment_Client::SetChildAlpha( float )
{
    MIREO_PENDING( "set child alpha" );
}

void Tovak_Attachment_Client::SetChildOwnerId( uint32_t )
{
    MIREO_PENDING( "set child owner id" );
}

Mireo_Animation* Tovak_Attachment_Client::GetChildAnimation( int ) const
{
    return MIREO_PENDING( "get child animation" );
}

bool Tovak_Attachment_Client::LineCheckExplosives( const Mireo_Animation*, const Mireo_LOS_InputData&,
                                                   Tovak_LOS_BulletHit& ) const
{
    return MIREO_PENDING( "line check explosives" );
}

void Tovak_Attachment_Client::SetModels( Mireo_Animation*, const Models& )
{
    MIREO_PENDING( "set models" );
}

void Tovak_Attachment_Client::ReleaseHeldPoint( Mireo_Animation* )
{
    MIREO_PENDING( "release held point" );
}
