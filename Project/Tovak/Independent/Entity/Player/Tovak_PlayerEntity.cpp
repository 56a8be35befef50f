#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Core/Mireo_Assert.h"

Mireo_Vector_3 Tovak_PlayerEntity::GetPosition() const
{
    return MIREO_PENDING( "give the position of the player's body" );
}
