#include "Entity/Player/Tovak_ClientEntity_Player.h"

#include "Core/Mireo_Assert.h"

float Tovak_ClientEntity_Player::GetRenderShade() const
{
    return MIREO_PENDING( "the shade that follows his exposure" );
}
