/*
 * The constructor and destructor do nothing of their own; the other methods hand MIREO_PENDING a
 * label for the call, and Holds and HandleMessage return its result without looking at their
 * argument.
 */
#include "Entity/Mireo_ClientEntity_CutsceneController.h"

#include "Core/Mireo_Assert.h"

Mireo_ClientEntity_CutsceneController::Mireo_ClientEntity_CutsceneController() {}

Mireo_ClientEntity_CutsceneController::~Mireo_ClientEntity_CutsceneController() {}

bool Mireo_ClientEntity_CutsceneController::Holds( const Mireo_Cutscene& )
{
    return MIREO_PENDING( "holds" );
}

void Mireo_ClientEntity_CutsceneController::Process()
{
    MIREO_PENDING( "process" );
}

void Mireo_ClientEntity_CutsceneController::Render()
{
    MIREO_PENDING( "render" );
}

bool Mireo_ClientEntity_CutsceneController::HandleMessage( const Mireo_Message* )
{
    return MIREO_PENDING( "handle message" );
}
