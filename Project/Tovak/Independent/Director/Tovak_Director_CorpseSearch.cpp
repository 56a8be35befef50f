#include "Director/Tovak_Director_CorpseSearch.h"

#include "Core/Mireo_Assert.h"

void Tovak_Director_CorpseSearch::GetPuppetInstructions( Tovak_ServerEntity_Human&, PuppetStruct& )
{
    MIREO_PENDING( "give the instructions for searching a body" );
}

void Tovak_Director_CorpseSearch::OnPuppetInstructionsDone( uint32_t )
{
    MIREO_PENDING( "go on to the next step of searching a body" );
}

bool Tovak_Director_CorpseSearch::RequestAttach( uint32_t, int )
{
    return MIREO_PENDING( "begin searching a body" );
}

bool Tovak_Director_CorpseSearch::RequestDetach( uint32_t, int )
{
    return MIREO_PENDING( "end searching a body" );
}

void Tovak_Director_CorpseSearch::OnActorHurt( uint32_t )
{
    MIREO_PENDING( "answer a hit during searching a body" );
}

void Tovak_Director_CorpseSearch::OnActorKilled( uint32_t )
{
    MIREO_PENDING( "break off searching a body" );
}

Tovak_Action_Type Tovak_Director_CorpseSearch::GetAction( bool ) const
{
    return MIREO_PENDING( "offer searching a body" );
}
