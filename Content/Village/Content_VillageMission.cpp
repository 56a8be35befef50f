#include "Village/Content_VillageMission.h"

#include "Levels/Content_Mission.h"

void Content_PopulateVillageMission( Content_Mission& x )
{
    x.Name( "belfry", x.Footing( { 2, 16.5f, 13.5f } ) );
    x.Name( "roof", x.Footing( { 10, -13, 3.2f } ) );
    x.Name( "upstairs", x.Footing( { -19, 8, 3.2f } ) );
}

void Content_PopulateVillageArena( Content_Mission& x )
{
    x.Name( "square", x.Footing( { 0, 0 } ) );
}
