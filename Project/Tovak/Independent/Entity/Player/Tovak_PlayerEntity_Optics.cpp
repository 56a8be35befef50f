#include "Entity/Player/Tovak_PlayerEntity.h"

#include "Core/Mireo_Assert.h"

void Tovak_PlayerEntity::UpdateFirstPersonMode()
{
    MIREO_PENDING( "enter and leave scope and binoculars" );
}

void Tovak_PlayerEntity::UpdateCameraDistance()
{
    MIREO_PENDING( "adjust the distance of the camera" );
}

void Tovak_PlayerEntity::UpdateScopeBlur()
{
    MIREO_PENDING( "let the blur of the scope fade" );
}
