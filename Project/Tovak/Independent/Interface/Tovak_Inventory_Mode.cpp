#include "Interface/Tovak_Inventory_Mode.h"

#include "Core/Mireo_Assert.h"

void Tovak_Inventory_Mode::SetState( bool, bool, float )
{
    MIREO_PENDING( "choose items" );
}

void Tovak_Inventory_Mode::Update()
{
    MIREO_PENDING( "choose items" );
}

void Tovak_Inventory_Mode::Close( bool )
{
    MIREO_PENDING( "choose items" );
}

void Tovak_Inventory_Mode::ReadyItem( Tovak_Item_Type )
{
    MIREO_PENDING( "choose items" );
}

void Tovak_Inventory_Mode::QueueEquip( Tovak_Item_Type )
{
    MIREO_PENDING( "choose items" );
}
