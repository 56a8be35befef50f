#include "Weapons/Tovak_Attachment_Server.h"

#include "Core/Mireo_Assert.h"

void Tovak_Attachment_Server::Fields( Mireo_RecordCursor& )
{
    MIREO_PENDING( "fields" );
}

void Tovak_Attachment_Server::RandomiseAttachments( bool )
{
    MIREO_PENDING( "randomise attachments" );
}

void Tovak_Attachment_Server::UpdateWeaponAttachments( Tovak_ServerEntity_Human&, bool, bool )
{
    MIREO_PENDING( "update weapon attachments" );
}

void Tovak_Attachment_Server::SetPoint( int, uint32_t )
{
    MIREO_PENDING( "set point" );
}

void Tovak_Attachment_Server::SetEyeColour( int, int )
{
    MIREO_PENDING( "set eye colour" );
}

void Tovak_Attachment_Server::SetGorePoint( int )
{
    MIREO_PENDING( "set gore point" );
}

void Tovak_Attachment_Server::ClearGorePoints()
{
    MIREO_PENDING( "clear gore points" );
}

void Tovak_Attachment_Server::UnpackBits( uint32_t, uint16_t )
{
    MIREO_PENDING( "unpack bits" );
}

uint32_t Tovak_Attachment_Server::PackBits() const
{
    return MIREO_PENDING( "pack bits" );
}

void Tovak_Attachment_Server::ShowWeapons( const Tovak_Weapon_System& )
{
    MIREO_PENDING( "show weapons" );
}

void Tovak_Attachment_Server::ShowHelmet( const Tovak_Weapon_System& )
{
    MIREO_PENDING( "show helmet" );
}
