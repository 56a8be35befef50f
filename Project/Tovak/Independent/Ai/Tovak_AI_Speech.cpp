#include "Ai/Tovak_AI_Speech.h"

#include "Core/Mireo_Assert.h"

void Tovak_AI_Speech::ResetCounters()
{
    MIREO_PENDING( "reset the speech counters" );
}

void Tovak_AI_Speech::Reset()
{
    MIREO_PENDING( "reset the speech" );
}

void Tovak_AI_Speech::End()
{
    MIREO_PENDING( "end the speech" );
}

void Tovak_AI_Speech::Update()
{
    MIREO_PENDING( "advance the speech timers" );
}

void Tovak_AI_Speech::Say( Tovak_AI_SpeechEntry, int, uint32_t, bool )
{
    MIREO_PENDING( "say a line" );
}

void Tovak_AI_Speech::SayScripted( int, uint32_t )
{
    MIREO_PENDING( "say a scripted line" );
}

bool Tovak_AI_Speech::IsSpeaking( uint32_t )
{
    return MIREO_PENDING( "tell who speaks" );
}
