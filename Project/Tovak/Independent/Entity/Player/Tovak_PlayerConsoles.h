#pragma once

// The consoles of one local player, and the rules for which of the server's lines goes to which of them, for how long, and with
// what music. Texts come from the language's files, so their placeholders are filled by kind, in whatever order they stand.

#include "Multiplayer/Tovak_ConsoleMessage_System.h"

#include <optional>

class Tovak_PlayerConsoles
{
public:
    using Console = Tovak_ConsoleMessage_System;

    explicit Tovak_PlayerConsoles( const Tovak_PlayerEntity& xOwner );
    void Clear();
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_xObjectives, m_xEvents ); } // what the mission has said

    void Update( bool bReloadingInScope );
    void Render( float fTop ); // what shares the top left corner is stacked from there

    // False for a message that brings no line: those of the console, kills, chat and votes do.
    bool HandleMessage( const Mireo_Message& xMessage );
    void ShowLine( int iType, uint32_t uValue = 0 ); // as if the server had sent it

    Console m_xMessages;
    std::optional<Console> m_xKills; // in network games; chat goes there too
    Console m_xObjectives;
    Console m_xAnnouncements;
    Console m_xEvents;
    Console m_xSpeech;
    Console m_xScopeHints; // while it has a line it stands in for the messages

private:
    // One of either kind of console message.
    struct Notice
    {
        int m_iType;
        uint32_t m_uValue;
        float m_fSeconds;
        uint32_t m_uStyle;
    };

    Console& GetChatConsole() { return m_xKills ? *m_xKills : m_xMessages; }

    void ShowConsoleMessage( const Notice& xNotice );
    void ShowObjective( const Notice& xNotice );
    void ShowAnnouncement( int iType );
    void ShowDistance( const Notice& xNotice );
    void ShowHashedText( const Notice& xNotice );
    void ShowDogtagLoss( const Notice& xNotice );
    void ShowMatchLine( const Notice& xNotice );
    void ShowKillMessage( const Mireo_Message& xMessage );
    void ShowChatLine( const Mireo_Message& xMessage );
    void ShowVoteText( const Mireo_Message& xMessage );

    const Tovak_PlayerEntity& m_xOwner;
    Mireo_UnicodeChar m_wszHint[Console::MAX_TEXT_LENGTH + 1] = {}; // the hint screen only borrows it
};
