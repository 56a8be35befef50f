#include "Entity/Dynamic/Tovak_ClientEntity_Tank.h"

void Tovak_ClientEntity_Tank::SetGunAngles( int, float, float )
{
    MIREO_PENDING( "turn the tank's gun" );
}
