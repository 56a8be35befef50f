#include "Multiplayer/Tovak_ConsoleMessage_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_ConsoleMessage_System::SendToAllPlayers( int /*iType*/, int /*iValue*/ )
{
    MIREO_PENDING( "send a console message to every player" );
}

void Tovak_ConsoleMessage_System::AddLine( const Mireo_UnicodeChar* /*wszText*/, float /*fDuration*/, uint32_t /*uColour*/,
                                           uint32_t /*uStyle*/, float /*fDelay*/, int /*iType*/ )
{
    MIREO_PENDING( "expand the text's key codes and append it as a line" );
}
