#include "Interface/Tovak_Action_Manager.h"

#include "Core/Mireo_Assert.h"

void Tovak_Action_Manager::Update()
{
    MIREO_PENDING( "offer actions" );
}

bool Tovak_Action_Manager::HandleRequest( const Mireo_Message* )
{
    return MIREO_PENDING( "carry out an action" );
}
