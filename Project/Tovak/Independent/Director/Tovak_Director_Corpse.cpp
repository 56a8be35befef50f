#include "Director/Tovak_Director_Corpse.h"

#include "Core/Mireo_Assert.h"

void Tovak_Director_Corpse::GetPuppetInstructions( Tovak_ServerEntity_Human&, PuppetStruct& )
{
    MIREO_PENDING( "give the instructions for carrying a body" );
}

void Tovak_Director_Corpse::OnPuppetInstructionsDone( uint32_t )
{
    MIREO_PENDING( "go on to the next step of carrying a body" );
}

bool Tovak_Director_Corpse::RequestAttach( uint32_t, int )
{
    return MIREO_PENDING( "begin carrying a body" );
}

bool Tovak_Director_Corpse::RequestDetach( uint32_t, int )
{
    return MIREO_PENDING( "end carrying a body" );
}

void Tovak_Director_Corpse::OnActorHurt( uint32_t )
{
    MIREO_PENDING( "answer a hit during carrying a body" );
}

void Tovak_Director_Corpse::OnActorKilled( uint32_t )
{
    MIREO_PENDING( "break off carrying a body" );
}

Tovak_Action_Type Tovak_Director_Corpse::GetAction( bool ) const
{
    return MIREO_PENDING( "offer carrying a body" );
}
