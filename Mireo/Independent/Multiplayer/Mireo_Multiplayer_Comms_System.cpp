#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Multiplayer_Comms_System::ResetNameTree()
{
    MIREO_PENDING( "empty the tree of words that the chat hides" );
}

void Mireo_Multiplayer_Comms_System::StartTyping( uint32_t, Mireo_ChatMode )
{
    MIREO_PENDING( "open the chat line" );
}

float Mireo_Multiplayer_Comms_System::GetSendDelay()
{
    return MIREO_PENDING( "the time until the next chat line" );
}

bool Mireo_Multiplayer_Comms_System::FilterWords( Mireo_UnicodeChar* )
{
    return MIREO_PENDING( "mask the listed words" );
}

void Mireo_Multiplayer_Comms_System::Initialise()
{
    MIREO_PENDING( "close and empty the chat line" );
}

void Mireo_Multiplayer_Comms_System::Update()
{
    MIREO_PENDING( "edit and send the chat line" );
}

void Mireo_Multiplayer_Comms_System::Draw()
{
    MIREO_PENDING( "draw the chat line" );
}
