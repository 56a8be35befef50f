#include "Multiplayer/Tovak_ConsoleMessage_System.h"

#include "Core/Mireo_Assert.h"

void Tovak_ConsoleMessage_System::SendToAllPlayers( int /*iType*/, uint32_t /*uValue*/ )
{
    MIREO_PENDING( "send a console message to every player" );
}

void Tovak_ConsoleMessage_System::AddLine( const Mireo_UnicodeChar* /*wszText*/, float /*fDuration*/, uint32_t /*uColour*/,
                                           uint32_t /*uStyle*/, float /*fDelay*/, int /*iType*/ )
{
    MIREO_PENDING( "expand the text's key codes and append it as a line" );
}

void Tovak_Console_TextReference::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_uTextHash );
    xRecord.Skip( 16 );
    xRecord.Field( m_auSpare, m_fDuration );
    xRecord.ByteFlag( m_bBlink );
    xRecord.ByteFlag( m_bFadeIn );
    xRecord.ByteFlag( m_bFadeOut );
    xRecord.Skip( 1 );
    xRecord.ByteFlag( m_bFailureReason );
    xRecord.ByteFlag( m_bHintScreen );
    xRecord.Skip( 2 );
}

void Tovak_Message_ConsoleHashed::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_usType );
    xRecord.Skip( 2 );
    xRecord.Field( m_uTextHash, m_auSpare, m_fDuration );
    xRecord.Skip( 4 );
    xRecord.Field( m_uStyle );
}

const Mireo_UnicodeChar* Tovak_ConsoleMessage_System::GetConsoleMessageText( int )
{
    return MIREO_PENDING( "get console message text" );
}

const Mireo_UnicodeChar* Tovak_ConsoleMessage_System::GetConsoleMessageTextOfMessage( const Mireo_Message* )
{
    return MIREO_PENDING( "get console message text of message" );
}

uint32_t Tovak_ConsoleMessage_System::GetMusicCue( int )
{
    return MIREO_PENDING( "get music cue" );
}

int Tovak_ConsoleMessage_System::GetSound( int )
{
    return MIREO_PENDING( "get sound" );
}

void Tovak_ConsoleMessage_System::PlayConsoleMessageCue( int )
{
    MIREO_PENDING( "play console message cue" );
}

void Tovak_ConsoleMessage_System::SendShortConsoleMessage( int, uint32_t, uint32_t, uint32_t )
{
    MIREO_PENDING( "send short console message" );
}

void Tovak_ConsoleMessage_System::SendHashedRecord( const Tovak_Console_TextReference&, uint32_t, uint32_t )
{
    MIREO_PENDING( "send hashed record" );
}

void Tovak_ConsoleMessage_System::SendHashedRecordToAllPlayers( const Tovak_Console_TextReference& )
{
    MIREO_PENDING( "send hashed record to all players" );
}

void Tovak_ConsoleMessage_System::ResetAllConsoles()
{
    MIREO_PENDING( "reset all consoles" );
}

const Mireo_UnicodeChar* Tovak_ConsoleMessage_System::ExpandKeyCodes( const Mireo_UnicodeChar*, const Tovak_PlayerEntity* )
{
    return MIREO_PENDING( "expand key codes" );
}

void Tovak_ConsoleMessage_System::AddConsoleMessage( int, float, uint32_t, uint32_t, float )
{
    MIREO_PENDING( "add console message" );
}

void Tovak_ConsoleMessage_System::AddTextLine( int, float, uint32_t, uint32_t, float )
{
    MIREO_PENDING( "add text line" );
}

void Tovak_ConsoleMessage_System::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_ConsoleMessage_System::Render( float )
{
    MIREO_PENDING( "render" );
}
