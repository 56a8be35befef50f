#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Multiplayer_Comms_System::ResetNameTree()
{
    MIREO_PENDING( "empty the tree of words that the chat hides" );
}
