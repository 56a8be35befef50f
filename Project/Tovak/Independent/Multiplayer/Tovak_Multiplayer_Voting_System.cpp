#include "Multiplayer/Tovak_Multiplayer_Voting_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_Multiplayer_Voting_System::Reset()
{
    MIREO_PENDING( "forget all votes and their settings" );
}

void Tovak_Multiplayer_Voting_System::RemoveAllVotes()
{
    MIREO_PENDING( "end the running votes" );
}
