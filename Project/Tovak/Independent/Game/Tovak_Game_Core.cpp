#include "Game/Tovak_Game_Core.h"

#include "Core/Mireo_Assert.h"

bool Tovak_Game_Core::IsMapScreenOpen()
{
    return MIREO_PENDING( "tell whether the map holds the pause" );
}

void Tovak_Game_Core::RequestResume()
{
    MIREO_PENDING( "leave the pause with the next update" );
}
