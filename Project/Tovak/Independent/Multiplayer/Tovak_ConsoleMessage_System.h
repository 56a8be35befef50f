#pragma once

// A console: a list of short-lived lines in one area of a player's screen. Its owner calls Update and Render once a frame; when
// it is full the oldest line makes room, and nothing is allocated. The static half knows the numbered messages that the server
// shows on the consoles, and sends them. Main thread only.

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Types.h"

#include <array>
#include <concepts>

class Mireo_Message;
class Tovak_PlayerEntity;

// The numbered messages that code names; the match's own rules have theirs in Tovak_Match_Console. They reach files and peers.
enum Tovak_Console_Type : int32_t
{
    TOVAK_CONSOLE_NONE = 0, // also: a line of plain text
    TOVAK_CONSOLE_FAME_TWO_WITH_ONE_SHOT = 1,
    TOVAK_CONSOLE_FAME_THREE_WITH_ONE_SHOT = 2,
    TOVAK_CONSOLE_FAME_FOUR_WITH_ONE_SHOT = 3,
    TOVAK_CONSOLE_FAME_SILENT_KILL = 4,
    TOVAK_CONSOLE_FAME_REMARKABLE_SHOT = 6, // the value is the distance
    TOVAK_CONSOLE_FAME_MOVING_TARGET = 7,
    TOVAK_CONSOLE_FAME_LONGEST_SHOT = 8, // the value is the distance
    TOVAK_CONSOLE_FAME_LONG_SHOT = 9,
    TOVAK_CONSOLE_FAME_SECOND_LONG_SHOT = 10,
    TOVAK_CONSOLE_FAME_LONG_SHOTS_IN_A_ROW = 11,
    TOVAK_CONSOLE_FAME_TRAP = 12,
    TOVAK_CONSOLE_OUT_OF_BREATH = 13,
    TOVAK_CONSOLE_MISSION_COMPLETE = 14,
    TOVAK_CONSOLE_MISSION_FAILED = 15,
    TOVAK_CONSOLE_STAGE_COMPLETE = 16,
    TOVAK_CONSOLE_OBJECTIVE_COMPLETE = 17, // the value is the objective's index
    TOVAK_CONSOLE_ALL_FALLEN = 18,
    TOVAK_CONSOLE_DOGTAG_TAKEN = 19,
    TOVAK_CONSOLE_DOGTAG_TAKEN_BY_OTHER = 20, // the value is he
    TOVAK_CONSOLE_DOGTAG_TAKEN_BY_SOMEBODY = 21,
    TOVAK_CONSOLE_PLAYER_LEFT = 76,
    TOVAK_CONSOLE_PLAYER_JOINED = 77,
    TOVAK_CONSOLE_HASHED_TEXT = 134, // the value is the text's hash id
    TOVAK_CONSOLE_SPOKEN_LINE = 135,
    TOVAK_NUMBER_OF_CONSOLE_TYPES = 137
};

// The hash id of the text that tells of a new objective. It comes with music, not with the usual sound.
inline constexpr uint32_t TOVAK_CONSOLE_HASH_NEW_OBJECTIVE = 0x2707B0E9;

enum Tovak_Console_Style : uint32_t
{
    TOVAK_CONSOLE_STYLE_BLINK = 0x01,
    TOVAK_CONSOLE_STYLE_FADE_IN = 0x02,
    TOVAK_CONSOLE_STYLE_FADE_OUT = 0x04,

    // In a hashed message these bits say where its text goes in place of a console.
    TOVAK_CONSOLE_HASHED_FAILURE_REASON = 0x08,
    TOVAK_CONSOLE_HASHED_HINT_SCREEN = 0x10
};

// TOVAK_MSG_CONSOLE
struct Tovak_Message_Console
{
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_iType, m_uValue ); }

    int32_t m_iType = TOVAK_CONSOLE_NONE;
    uint32_t m_uValue = 0;
};

// A hashed text and how it is shown, as a level's events store it: 44 bytes.
struct Tovak_Console_TextReference
{
    void Fields( Mireo_RecordCursor& xRecord );

    uint32_t m_uTextHash = 0;
    std::array<uint32_t, 3> m_auSpare = {}; // carried along, without effect
    float m_fDuration = 0.0f;               // seconds
    bool m_bBlink = false;
    bool m_bFadeIn = false;
    bool m_bFadeOut = false;
    bool m_bFailureReason = false;
    bool m_bHintScreen = false;
};

// TOVAK_MSG_CONSOLE_HASHED
struct Tovak_Message_ConsoleHashed
{
    void Fields( Mireo_RecordCursor& xRecord );

    uint16_t m_usType = TOVAK_CONSOLE_HASHED_TEXT;
    uint32_t m_uTextHash = 0;
    std::array<uint32_t, 3> m_auSpare = {};
    float m_fDuration = 0.0f;
    uint32_t m_uStyle = 0; // of Tovak_Console_Style
};

// Where and how a console draws. Places are fractions of the player's viewport.
struct Tovak_Console_Layout
{
    float m_fLeft = 0.0f, m_fTop = 0.0f, m_fRight = 1.0f, m_fBottom = 1.0f;
    float m_fSizeFactor = 1.0f; // of the font
    int m_iTextFlags = 0;       // of Mireo_TextFormat
    int m_iMaxLinesDrawn = 1;
    bool m_bBackground = false;
    // Above 0 no line is delayed, and the oldest has no more seconds than this while another waits for its place.
    float m_fFastTime = 0.0f;
};

class Tovak_ConsoleMessage_System
{
public:
    static constexpr int MAX_LINES = 10;
    static constexpr size_t MAX_TEXT_LENGTH = 511;

    // ---- The numbered messages (Tovak_ConsoleMessage_System_Messages.cpp). An unknown type is reported, and has nothing. ----

    static const Mireo_UnicodeChar* GetConsoleMessageText( int iType );
    static const Mireo_UnicodeChar* GetConsoleMessageTextOfMessage( const Mireo_Message* pxMessage ); // null for the empty type
    static uint32_t GetMusicCue( int iType );                                                         // a track; 0 for none
    static int GetSound( int iType );
    static void PlayConsoleMessageCue( int iType ); // in network games

    static void SendShortConsoleMessage( int iType, uint32_t uValue, uint32_t uTo, uint32_t uFrom );
    static void SendHashedRecord( const Tovak_Console_TextReference& xText, uint32_t uTo, uint32_t uFrom );

    // On the server only.
    static void SendToAllPlayers( int iType, uint32_t uValue = 0 );
    static void SendHashedRecordToAllPlayers( const Tovak_Console_TextReference& xText );
    static void ResetAllConsoles();

    // Puts the names of the bound keys in place of the codes of actions; without a player the text stays as it is. The answer is
    // cut to MAX_TEXT_LENGTH, and valid until the next call.
    static const Mireo_UnicodeChar* ExpandKeyCodes( const Mireo_UnicodeChar* wszText, const Tovak_PlayerEntity* pxPlayer );

    // ---- A console ----

    Tovak_ConsoleMessage_System( const Tovak_PlayerEntity* pxPlayer, const Tovak_Console_Layout& xLayout )
        : m_xLayout( xLayout ), m_pxPlayer( pxPlayer )
    {
    }
    void Clear() { m_iNumberOfLines = 0; }
    void Fields( Mireo_RecordCursor& xRecord ); // a line that is read stays for its whole time again

    // Nothing for a null text or the empty type. Times are seconds; the colour's alpha is not used.
    void AddLine( const Mireo_UnicodeChar* wszText, float fDuration, uint32_t uColour, uint32_t uStyle, float fDelay = 0.0f,
                  int iType = TOVAK_CONSOLE_NONE );
    void AddConsoleMessage( int iType, float fDuration, uint32_t uColour, uint32_t uStyle );
    void AddTextLine( int iTextID, float fDuration, uint32_t uColour, uint32_t uStyle, float fDelay = 0.0f );
    void RemoveLine( const Mireo_UnicodeChar* wszText ); // shown or still delayed

    void Update();
    void Render( float fStartY = 0.0f ); // no higher than its own top

    int GetNumberOfLines() const { return m_iNumberOfLines; }
    bool IsEmpty() const { return m_iNumberOfLines == 0; }
    const Mireo_UnicodeChar* GetLineText( int iLine ) const // as it is shown; like ExpandKeyCodes
    {
        return ExpandKeyCodes( m_axLines[iLine].m_wszText, m_pxPlayer );
    }
    float GetLastY() const { return m_fLastY; } // where Render ended

    Tovak_Console_Layout m_xLayout;

private:
    struct Line
    {
        float GetAlpha() const; // 0 to 1; 0 too in the dark half of a blink

        Mireo_UnicodeChar m_wszText[MAX_TEXT_LENGTH + 1] = {}; // with codes of actions, for their keys may change meanwhile
        int m_iType = TOVAK_CONSOLE_NONE;
        float m_fDuration = 0.0f;
        float m_fTimeLeft = 0.0f; // runs once the delay is over
        float m_fDelay = 0.0f;
        uint32_t m_uColour = 0;
        uint32_t m_uStyle = 0;
        bool m_bDrawn = false;
    };

    void RemoveLinesIf( std::predicate<const Line&> auto fnMatches );
    bool IsFast() const { return m_xLayout.m_fFastTime > 0.0f; }
    float RenderLine( const Line& xLine, float fY ) const; // gives its height

    const Tovak_PlayerEntity* m_pxPlayer;
    std::array<Line, MAX_LINES> m_axLines;
    int m_iNumberOfLines = 0;
    float m_fLastY = 0.0f;
};
