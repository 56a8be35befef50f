/*
 * Runs the line a player types, from opening to sending, and masks listed words in any text handed
 * to it. While the line is open, Update feeds the frame's input to the editor, which reports keys
 * to OnKey; Enter sends the text and closes the line, Escape just closes it. All sending goes
 * through SendText, which picks the message for the mode and restarts the delay. The word list is
 * separate from the typing state and outlives a game.
 */
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_Keys.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Timers.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_Network.h"

#include <unordered_set>

namespace
{
using Chat = Mireo_Multiplayer_Comms_System;

constexpr float CHAT_SECONDS_BETWEEN_LINES = 5.0f;
constexpr float CHAT_HALF_BLINK_SECONDS = 0.5f;

struct Chat_State
{
    std::array<Mireo_UnicodeChar, Chat::MAX_LINE_SIZE> m_awcText = {};
    int m_iCursor = 0;
    bool m_bOpen = false;
    Mireo_ChatMode m_eMode = MIREO_CHAT_EVERYBODY;
    uint32_t m_uSender = MIREO_GUID_UNREGISTERED;
    // Starts full, so the first line after Initialise has to wait five seconds too.
    float m_fSendDelay = CHAT_SECONDS_BETWEEN_LINES;
    float m_fBlinkTimer = 0.0f; // the cursor is shown while this is not above 0

    void Empty()
    {
        m_awcText = {};
        m_iCursor = 0;
    }
};
Chat_State s_xChat;
std::unordered_set<uint32_t> s_xFilteredWords;

template <class Record> bool Chat_Send( uint16_t usMsgID, uint32_t uSender, const Record& xRecord )
{
    Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( usMsgID, xRecord );
    // Nothing was sent, so the delay isn't restarted.
    if ( !pxMessage )
        return false;
    Mireo_Network::SendReliably( pxMessage, MIREO_DEST_SERVER, uSender );
    s_xChat.m_fSendDelay = CHAT_SECONDS_BETWEEN_LINES;
    return true;
}

// ---- The filter ----

constexpr std::u16string_view CHAT_BEFORE_WORDS = u" !\"'-.:;?", CHAT_AFTER_WORDS = u" -", CHAT_MASKS = u"!$&*@#?";

// Digits and signs that stand for letters.
char Chat_GetLetter( char c )
{
    // Paired by position, so both strings must stay equally long: '$' is read as 's', '0' as 'o'.
    constexpr std::string_view SIGNS = "!13$04@", LETTERS = "iiisoaa";
    const size_t uSign = SIGNS.find( c );
    return uSign == SIGNS.npos ? c : LETTERS[uSign];
}

bool Chat_IsListed( const std::string& xWord )
{
    return Chat::IsFilteredWord( Mireo_CalculateHashID( xWord.c_str() ) );
}

bool Chat_IsListedInAnyForm( std::u16string_view xWord )
{
    // Three readings catch different disguises. If "spot" is listed, "s.p.o.t" is found by its
    // letters only, and "$p0t" by reading signs as letters; the word as typed is tried too, for
    // entries that hold signs themselves.
    std::string xNarrow, xLettersOnly, xRead;
    for ( const Mireo_UnicodeChar wc : xWord )
    {
        const char c = static_cast<char>( wc );
        xNarrow += c;
        xRead += Chat_GetLetter( c );
        if ( ( c >= 'a' && c <= 'z' ) || ( c >= 'A' && c <= 'Z' ) )
            xLettersOnly += c;
    }
    return Chat_IsListed( xNarrow ) || Chat_IsListed( xLettersOnly ) || Chat_IsListed( xRead );
}
}

void Mireo_Multiplayer_Comms_System::LoadWordList()
{
    // Emptied first, so that words of an earlier load don't linger.
    s_xFilteredWords.clear();
    Mireo_Chunk_Loaders::LoadFile( "text\\bndwrds.mro" );
}

void Mireo_Multiplayer_Comms_System::Shutdown()
{
    s_xFilteredWords.clear();
}

void Mireo_Multiplayer_Comms_System::Initialise()
{
    s_xChat = {};
    s_bTyping = false;
}

// After the players, who must still find their keys up in the frame in which the line closes.
void Mireo_Multiplayer_Comms_System::Update()
{
    // Counts down whether or not a line is open, and stops at 0.
    s_xChat.m_fSendDelay = std::max( s_xChat.m_fSendDelay - Mireo_Timers::GetFrameTime(), 0.0f );
    if ( s_xHooks.m_pfnUpdateDisplay )
        s_xHooks.m_pfnUpdateDisplay();
    if ( !s_xChat.m_bOpen )
    {
        // Can only keep the flag or drop it, never raise it: once both keys are found up, it stays
        // false until StartTyping.
        s_bTyping =
            s_bTyping && ( Mireo_Input_System::IsKeyDown( MireoKey_Enter ) || Mireo_Input_System::IsKeyDown( MireoKey_Escape ) );
        return;
    }

    Mireo_Input_System::EditTextLine( s_xChat.m_awcText.data(), MAX_LINE_SIZE, s_xChat.m_iCursor, OnKey,
                                      Mireo_Input_System::GetTypedCharacters(), Mireo_Input_System::GetTypedCharacterCount() );
    s_xChat.m_fBlinkTimer -= Mireo_Timers::GetFrameTime();
    // The timer falls from 0.5 to -0.5 and starts over, so the cursor is hidden for half a second
    // and shown for the next half. OnKey puts it to 0, which shows the cursor at once after a key.
    if ( s_xChat.m_fBlinkTimer < -CHAT_HALF_BLINK_SECONDS )
        s_xChat.m_fBlinkTimer = CHAT_HALF_BLINK_SECONDS;
}

void Mireo_Multiplayer_Comms_System::Draw()
{
    if ( s_xHooks.m_pfnDrawDisplay )
        s_xHooks.m_pfnDrawDisplay();
}

void Mireo_Multiplayer_Comms_System::StartTyping( uint32_t uPlayer, Mireo_ChatMode eMode )
{
    if ( s_xChat.m_bOpen )
        return;

    Mireo_Input_System::Update(); // the key that opens the line isn't typed into it
    if ( s_xChat.m_eMode != eMode )
        s_xChat.Empty();
    s_xChat.m_eMode = eMode;
    s_xChat.m_uSender = uPlayer;
    // Raised together but dropped apart: Close ends m_bOpen at once, Update ends s_bTyping when
    // the closing key is up.
    s_xChat.m_bOpen = s_bTyping = true;
}

bool Mireo_Multiplayer_Comms_System::OnKey( int iKey )
{
    s_xChat.m_fBlinkTimer = 0.0f;
    if ( iKey == MireoKey_Enter && s_xChat.m_bOpen )
    {
        // Must come before Close, which empties the text. An Enter on an empty line, or before the
        // delay is over, closes the line unsent.
        if ( s_xChat.m_fSendDelay <= 0.0f && s_xChat.m_awcText[0] )
            MIREO_VERIFY( SendTypedLine(), "Send message failed." );
        Close();
    }
    else if ( iKey == MireoKey_Escape )
    {
        Close();
    }
    return !s_xChat.m_bOpen; // what else was typed in this frame is lost with the line
}

void Mireo_Multiplayer_Comms_System::Close()
{
    s_xChat.m_bOpen = false;
    s_xChat.Empty();
}

// One to a single player begins with his name. It stands in quotes, or ends at the first blank; '_' is a blank in it.
bool Mireo_Multiplayer_Comms_System::SendTypedLine()
{
    if ( s_xChat.m_eMode != MIREO_CHAT_ONE_PLAYER )
        return SendText( s_xChat.m_uSender, s_xChat.m_eMode, GetText() );

    // The line must not be empty, as its first character is read at once; OnKey sees to that.
    const std::u16string_view xLine = GetText();
    const bool bQuoted = xLine[0] == u'"' || xLine[0] == u'\'';
    const size_t uStart = bQuoted ? 1 : 0;
    // For "Red Fox" in double quotes, then a blank and hello, uStart is 1 and uEnd 8, the closing
    // quote; the text is sought from 9 and found at 10. For Red_Fox hello they are 0 and 7, and
    // the text begins at 8. Without a closing quote the whole rest is taken as the name, which
    // leaves no text.
    const size_t uEnd = std::min( xLine.find( bQuoted ? xLine[0] : u' ', uStart ), xLine.size() );
    std::u16string xName( xLine.substr( uStart, uEnd - uStart ) );
    // Trims before '_' is replaced, so an underscore at the end still counts as a blank of the
    // name. A name of blanks only becomes empty, since npos + 1 is 0.
    xName.resize( xName.find_last_not_of( u' ' ) + 1 );
    std::ranges::replace( xName, u'_', u' ' );

    const uint32_t uRecipient = Mireo_Network::FindPlayerByName( xName.c_str() );
    const size_t uText = xLine.find_first_not_of( u' ', std::min( uEnd + uStart, xLine.size() ) );
    if ( uRecipient == MIREO_GUID_UNREGISTERED || uText == xLine.npos )
        return true; // nobody is called so, or there is nothing to say to him: the line is dropped, and that's no fault
    return SendText( s_xChat.m_uSender, s_xChat.m_eMode, GetText() + uText, uRecipient );
}

bool Mireo_Multiplayer_Comms_System::SendText( uint32_t uSender, Mireo_ChatMode eMode, const Mireo_UnicodeChar* wszText,
                                               uint32_t uRecipient )
{
    // Each mode sends to the server; the message's id tells the modes apart, and only the private
    // record carries a recipient. The delay isn't checked here, so callers other than OnKey must
    // look at GetSendDelay themselves.
    Mireo_Message_Chat xLine{ uSender };
    Mireo_String::Copy( xLine.m_wszText, wszText );
    switch ( eMode )
    {
    case MIREO_CHAT_EVERYBODY: return Chat_Send( MIREO_MSG_CHAT_ALL, uSender, xLine );
    case MIREO_CHAT_TEAM: return Chat_Send( MIREO_MSG_CHAT_TEAM, uSender, xLine );
    case MIREO_CHAT_ONE_PLAYER:
        return uRecipient != MIREO_GUID_UNREGISTERED &&
               Chat_Send( MIREO_MSG_CHAT_PRIVATE, uSender, Mireo_Message_PrivateChat{ xLine, uRecipient } );
    }
    MIREO_FAIL( "Unrecognised comms mode (%d)", eMode );
    return false;
}

float Mireo_Multiplayer_Comms_System::GetSendDelay()
{
    return s_xChat.m_fSendDelay;
}

bool Mireo_Multiplayer_Comms_System::IsLineOpen()
{
    return s_xChat.m_bOpen;
}

Mireo_ChatMode Mireo_Multiplayer_Comms_System::GetMode()
{
    return s_xChat.m_eMode;
}

const Mireo_UnicodeChar* Mireo_Multiplayer_Comms_System::GetText()
{
    return s_xChat.m_awcText.data();
}

int Mireo_Multiplayer_Comms_System::GetCursor()
{
    return s_xChat.m_iCursor;
}

bool Mireo_Multiplayer_Comms_System::IsCursorShown()
{
    return s_xChat.m_fBlinkTimer <= 0.0f;
}

bool Mireo_Multiplayer_Comms_System::FilterWords( Mireo_UnicodeChar* wszText )
{
    // Without a hook the filter counts as off, and the text is left as it is.
    if ( !wszText || !s_xHooks.m_pfnIsFilterOn || !s_xHooks.m_pfnIsFilterOn() )
        return false;

    // The view looks at the very text that is being masked. That works because the search only
    // moves forward, and no mask is a blank or a hyphen that would split a word.
    const std::u16string_view xText = wszText;
    bool bMasked = false;
    for ( size_t uWord = 0; ( uWord = xText.find_first_not_of( CHAT_BEFORE_WORDS, uWord ) ) != xText.npos; )
    {
        // Fewer characters end a word than may stand before one, so in "spot." the full stop
        // belongs to the word and is masked along with it.
        const size_t uEnd = std::min( xText.find_first_of( CHAT_AFTER_WORDS, uWord ), xText.size() );
        bMasked = Chat_IsListedInAnyForm( xText.substr( uWord, uEnd - uWord ) );
        // Walks over unlisted words as well, since this is what moves the search on to the next
        // one.
        for ( ; uWord < uEnd; ++uWord )
        {
            if ( bMasked )
                wszText[uWord] = CHAT_MASKS[Mireo_Random::GetValue() % CHAT_MASKS.size()];
        }
    }
    return bMasked;
}

void Mireo_Multiplayer_Comms_System::AddFilteredWord( uint32_t uHashID )
{
    s_xFilteredWords.insert( uHashID );
}

bool Mireo_Multiplayer_Comms_System::IsFilteredWord( uint32_t uHashID )
{
    return s_xFilteredWords.contains( uHashID );
}
