#include "Ai/Tovak_AI_Memory.h"

#include "Core/Mireo_Assert.h"

void Tovak_AI_Memory::Clear()
{
    MIREO_PENDING( "forget everything" );
}

void Tovak_AI_Memory::AddStimulus( uint32_t, const Mireo_Vector_3&, Tovak_AI_RecordKind )
{
    MIREO_PENDING( "remember a stimulus" );
}

bool Tovak_AI_Memory::ForgetActor( uint32_t )
{
    return MIREO_PENDING( "forget an actor" );
}

Tovak_AI_MemoryRecord Tovak_AI_Memory::TakeCurrentRecord()
{
    return MIREO_PENDING( "answer the current record" );
}

bool Tovak_AI_Memory::GetActorRecord( uint32_t, Tovak_AI_MemoryRecord& ) const
{
    return MIREO_PENDING( "recall an actor" );
}

bool Tovak_AI_Memory::HoldsActor( uint32_t ) const
{
    return MIREO_PENDING( "recall an actor" );
}

bool Tovak_AI_Memory::HasSeenOtherThan( uint32_t ) const
{
    return MIREO_PENDING( "recall other actors" );
}

bool Tovak_AI_Memory::ChooseBestTarget( const Tovak_AI_TargetParams&, bool&, Tovak_AI_MemoryRecord&, uint32_t )
{
    return MIREO_PENDING( "choose the best target" );
}
