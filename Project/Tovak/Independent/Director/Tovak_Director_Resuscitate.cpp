#include "Director/Tovak_Director_Resuscitate.h"

#include "Core/Mireo_Assert.h"

void Tovak_Director_Resuscitate::GetPuppetInstructions( Tovak_ServerEntity_Human&, PuppetStruct& )
{
    MIREO_PENDING( "give the instructions for reviving a team-mate" );
}

void Tovak_Director_Resuscitate::OnPuppetInstructionsDone( uint32_t )
{
    MIREO_PENDING( "go on to the next step of reviving a team-mate" );
}

bool Tovak_Director_Resuscitate::RequestAttach( uint32_t, int )
{
    return MIREO_PENDING( "begin reviving a team-mate" );
}

bool Tovak_Director_Resuscitate::RequestDetach( uint32_t, int )
{
    return MIREO_PENDING( "end reviving a team-mate" );
}

void Tovak_Director_Resuscitate::OnActorHurt( uint32_t )
{
    MIREO_PENDING( "answer a hit during reviving a team-mate" );
}

void Tovak_Director_Resuscitate::OnActorKilled( uint32_t )
{
    MIREO_PENDING( "break off reviving a team-mate" );
}

Tovak_Action_Type Tovak_Director_Resuscitate::GetAction( bool ) const
{
    return MIREO_PENDING( "offer reviving a team-mate" );
}
