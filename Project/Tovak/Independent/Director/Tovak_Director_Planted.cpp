#include "Director/Tovak_Director_Planted.h"

#include "Core/Mireo_Assert.h"

void Tovak_Director_Planted::GetPuppetInstructions( Tovak_ServerEntity_Human&, PuppetStruct& )
{
    MIREO_PENDING( "give the instructions for planting a charge" );
}

void Tovak_Director_Planted::OnPuppetInstructionsDone( uint32_t )
{
    MIREO_PENDING( "go on to the next step of planting a charge" );
}

bool Tovak_Director_Planted::RequestAttach( uint32_t, int )
{
    return MIREO_PENDING( "begin planting a charge" );
}

bool Tovak_Director_Planted::RequestDetach( uint32_t, int )
{
    return MIREO_PENDING( "end planting a charge" );
}

void Tovak_Director_Planted::OnActorHurt( uint32_t )
{
    MIREO_PENDING( "answer a hit during planting a charge" );
}

void Tovak_Director_Planted::OnActorKilled( uint32_t )
{
    MIREO_PENDING( "break off planting a charge" );
}

Tovak_Action_Type Tovak_Director_Planted::GetAction( bool ) const
{
    return MIREO_PENDING( "offer planting a charge" );
}
