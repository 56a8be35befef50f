#include "Game/Tovak_Briefing_Screen.h"

#include "Core/Mireo_Assert.h"

void Tovak_Briefing_Screen::Finish()
{
    MIREO_PENDING( "turn to the finished page, so that the owner closes the screen" );
}
