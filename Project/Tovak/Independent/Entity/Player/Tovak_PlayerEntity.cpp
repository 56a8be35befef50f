#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Core/Mireo_Assert.h"

Mireo_Vector_3 Tovak_PlayerEntity::GetPosition() const
{
    return MIREO_PENDING( "give the position of the player's body" );
}

Tovak_ClientEntity_Player* Tovak_PlayerEntity::GetClientEntity() const
{
    return MIREO_PENDING( "find the client player with this player's GUID" );
}

int Tovak_PlayerEntity::GetCameraIndex() const
{
    return MIREO_PENDING( "the engine camera that this player's camera system drives" );
}
