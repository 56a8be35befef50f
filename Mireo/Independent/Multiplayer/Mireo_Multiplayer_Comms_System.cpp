#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"

#include "Core/Mireo_Assert.h"

#include <unordered_set>

static std::unordered_set<uint32_t> s_xFilteredWords;

void Mireo_Multiplayer_Comms_System::ResetNameTree()
{
    s_xFilteredWords.clear();
}

void Mireo_Multiplayer_Comms_System::AddFilteredWord( uint32_t uHashID )
{
    s_xFilteredWords.insert( uHashID );
}

bool Mireo_Multiplayer_Comms_System::IsFilteredWord( uint32_t uHashID )
{
    return s_xFilteredWords.contains( uHashID );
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
