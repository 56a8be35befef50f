/*
 * Keeps the chat lines and the user names in one optional state, which exists only between
 * Initialise and Shutdown. Changes asked for without it fail a check and do nothing, while the
 * counts simply read 0. Comings and goings are announced through AddMessage, so those lines are
 * filtered, shortened and counted like any other.
 */
#include "Multiplayer/Mireo_LobbyChat.h"

#include "Core/Mireo_Assert.h"
#include "Multiplayer/Mireo_Multiplayer_Comms_System.h"

#include <deque>
#include <optional>

namespace
{
struct LobbyChat_Lists
{
    std::deque<std::u16string> m_axLines; // the newest first
    std::vector<std::u16string> m_axUsers;
};

std::optional<LobbyChat_Lists> s_xLobbyChat;

bool LobbyChat_IsThere()
{
    return MIREO_VERIFY( s_xLobbyChat, "chat not intialised" );
}
}

void Mireo_LobbyChat::Initialise()
{
    if ( MIREO_VERIFY( !s_xLobbyChat, "already initialised" ) )
        s_xLobbyChat.emplace();
}

void Mireo_LobbyChat::Shutdown()
{
    s_xLobbyChat.reset();
}

void Mireo_LobbyChat::Clear()
{
    if ( LobbyChat_IsThere() )
        s_xLobbyChat.emplace();
}

void Mireo_LobbyChat::AddMessage( const std::u16string& xNickname, const std::u16string& xText, bool bPrivate )
{
    if ( !LobbyChat_IsThere() )
        return;

    // The filter writes in place, so it gets a copy, and the name isn't in it yet, so it stays
    // unmasked. The second cut makes room for the name: a private line from a name of 31
    // characters has 34 before the text, which leaves 221 for it.
    std::u16string xSaid = xText.substr( 0, MAX_LINE_LENGTH );
    Mireo_Multiplayer_Comms_System::FilterWords( xSaid.data() );
    std::u16string xLine = ( bPrivate ? u"+" : u"" ) + xNickname + u": " + xSaid;
    xLine.resize( std::min( xLine.size(), MAX_LINE_LENGTH ) );
    s_xLobbyChat->m_axLines.push_front( std::move( xLine ) );
    // The seventeenth line pushes the oldest off the back.
    if ( GetNumMessages() > uMIREO_CHAT_HISTORY_MAX_MESSAGES )
        s_xLobbyChat->m_axLines.pop_back();
}

int Mireo_LobbyChat::GetNumMessages()
{
    return s_xLobbyChat ? static_cast<int>( s_xLobbyChat->m_axLines.size() ) : 0;
}

const Mireo_UnicodeChar* Mireo_LobbyChat::GetMessage( int iMessage )
{
    // Without a chat the count is 0, so any index fails here before the empty state is touched.
    const bool bExists = MIREO_VERIFY( iMessage >= 0 && iMessage < GetNumMessages(), "invalid message number" );
    return bExists ? s_xLobbyChat->m_axLines[iMessage].c_str() : u"";
}

bool Mireo_LobbyChat::AddUser( const std::u16string& xName, bool bComes )
{
    if ( !LobbyChat_IsThere() )
        return false;
    std::vector<std::u16string>& axUsers = s_xLobbyChat->m_axUsers;
    // Cut before the comparison, so two names alike in their first 31 characters are one user.
    // RemoveUser must cut the same way, or it would never find a longer name.
    const std::u16string xShort = xName.substr( 0, MAX_NAME_LENGTH );
    if ( !MIREO_VERIFY( std::ranges::count( axUsers, xShort ) == 0, "user already exists - will not add" ) ||
         GetNumUsers() == MAX_USERS )
        return false;

    axUsers.push_back( xShort );
    if ( bComes && !s_xJoinedText.empty() )
        AddMessage( xShort, s_xJoinedText );
    return true;
}

bool Mireo_LobbyChat::RemoveUser( const std::u16string& xName )
{
    if ( !LobbyChat_IsThere() )
        return false;
    const std::u16string xShort = xName.substr( 0, MAX_NAME_LENGTH );
    if ( std::erase( s_xLobbyChat->m_axUsers, xShort ) == 0 )
        return false;
    if ( !s_xLeftText.empty() )
        AddMessage( xShort, s_xLeftText );
    return true;
}

int Mireo_LobbyChat::GetNumUsers()
{
    return s_xLobbyChat ? static_cast<int>( s_xLobbyChat->m_axUsers.size() ) : 0;
}

const Mireo_UnicodeChar* Mireo_LobbyChat::GetUser( int iUser )
{
    const bool bExists = MIREO_VERIFY( iUser >= 0 && iUser < GetNumUsers(), "invalid user number" );
    // The pointer holds only until the list changes: adding a user may move the strings.
    return bExists ? s_xLobbyChat->m_axUsers[iUser].c_str() : u"????";
}
