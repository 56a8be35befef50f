#include "Cutscene/Mireo_Cutscene_System.h"

#include "Core/Mireo_Assert.h"
#include "Cutscene/Mireo_Cutscene.h"

#include <memory>
#include <vector>

static std::vector<std::unique_ptr<Mireo_Cutscene>> s_apxStoredCutscenes;

void Mireo_Cutscene_System::Initialise()
{
    MIREO_PENDING( "set up the cutscene tables" );
}

void Mireo_Cutscene_System::Shutdown()
{
    MIREO_PENDING( "free the cutscenes" );
}

void Mireo_Cutscene_System::Reset()
{
    MIREO_PENDING( "drop the level's cutscenes" );
}

Mireo_Cutscene* Mireo_Cutscene_System::GetCutscene( int iIndex )
{
    if ( !MIREO_VERIFY( iIndex >= 0 && iIndex < std::ssize( s_apxStoredCutscenes ), "Invalid cutscene index." ) )
        return nullptr;
    return s_apxStoredCutscenes[iIndex].get();
}

std::span<Mireo_Cutscene* const> Mireo_Cutscene_System::GetCurrentCutscenes()
{
    MIREO_PENDING( "list the cutscenes that play" );
    return {};
}

bool Mireo_Cutscene_System::IsPlayingSoundTrack()
{
    return MIREO_PENDING( "tell whether a cutscene plays its sound track" );
}
