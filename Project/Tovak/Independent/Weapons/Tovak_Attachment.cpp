#include "Weapons/Tovak_Attachment.h"

#include "Core/Mireo_Assert.h"

const char* Tovak_Attachment::GetAttachPointName( int )
{
    return MIREO_PENDING( "get attach point name" );
}

const char* Tovak_Attachment::GetGorePointName( int )
{
    return MIREO_PENDING( "get gore point name" );
}

Tovak_Attach_Point Tovak_Attachment::GetItemAttachPoint( Tovak_Item_Type )
{
    return MIREO_PENDING( "get item attach point" );
}

Tovak_Attachment_Type Tovak_Attachment::GetItemAttachmentType( Tovak_Item_Type )
{
    return MIREO_PENDING( "get item attachment type" );
}

uint32_t Tovak_Attachment::GetItemAttachModel( Tovak_Item_Type )
{
    return MIREO_PENDING( "get item attach model" );
}

bool Tovak_Attachment::IsCompatibleModel( uint32_t, uint32_t )
{
    return MIREO_PENDING( "is compatible model" );
}

uint32_t Tovak_Attachment::GetPoint( int ) const
{
    return MIREO_PENDING( "get point" );
}
