#include "Ai/Tovak_AI_Movement.h"

#include "Core/Mireo_Assert.h"

void Tovak_AI_Movement::Update()
{
    MIREO_PENDING( "follow the route" );
}

void Tovak_AI_Movement::Step()
{
    MIREO_PENDING( "stand and turn" );
}

void Tovak_AI_Movement::StartMove( const Tovak_AI_MovementRequest& )
{
    MIREO_PENDING( "start a move" );
}

void Tovak_AI_Movement::ClearRoute()
{
    MIREO_PENDING( "end the move" );
}

bool Tovak_AI_Movement::FindCoverPoint( const Mireo_Vector_3&, Tovak_ServerEntity_Actor&, bool, float, Tovak_AI_CoverSpot& )
{
    return MIREO_PENDING( "search for cover" );
}

float Tovak_AI_Movement::GetCountdown() const
{
    return MIREO_PENDING( "tell the wait" );
}
