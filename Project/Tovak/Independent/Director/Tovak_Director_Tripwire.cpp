#include "Director/Tovak_Director_Tripwire.h"

#include "Core/Mireo_Assert.h"

void Tovak_Director_Tripwire::GetPuppetInstructions( Tovak_ServerEntity_Human&, PuppetStruct& )
{
    MIREO_PENDING( "give the instructions for laying a wire" );
}

void Tovak_Director_Tripwire::OnPuppetInstructionsDone( uint32_t )
{
    MIREO_PENDING( "go on to the next step of laying a wire" );
}

bool Tovak_Director_Tripwire::RequestAttach( uint32_t, int )
{
    return MIREO_PENDING( "begin laying a wire" );
}

bool Tovak_Director_Tripwire::RequestDetach( uint32_t, int )
{
    return MIREO_PENDING( "end laying a wire" );
}

void Tovak_Director_Tripwire::OnActorHurt( uint32_t )
{
    MIREO_PENDING( "answer a hit during laying a wire" );
}

void Tovak_Director_Tripwire::OnActorKilled( uint32_t )
{
    MIREO_PENDING( "break off laying a wire" );
}

Tovak_Action_Type Tovak_Director_Tripwire::GetAction( bool ) const
{
    return MIREO_PENDING( "offer laying a wire" );
}

void Tovak_Director_Tripwire::ActionStep( uint32_t, int )
{
    MIREO_PENDING( "stake the wire" );
}

void Tovak_Director_Tripwire::Cancel()
{
    MIREO_PENDING( "give up the wire" );
}
