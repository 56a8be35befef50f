/*
 * Filters what arrives from one other machine before a handler sees it. Admit takes the client's
 * or the server's set of rules, depending on which of the two this machine is. Both look at the
 * addresses first and then at the message ID, and chat is also rewritten in place. Each machine
 * record holds its own check, so the announced players and the time of the last chat line are
 * those of a single sender.
 */
#include "Network/Mireo_PeerCheck.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Network/Mireo_Network.h"

#include <cmath>

namespace
{
constexpr uint32_t PEERCHECK_CHAT_INTERVAL_MS = 1000; // an honest client waits 5 seconds

// Both ends of a range belong to it. A line break (0x000A) counts as a control and goes too, while
// the space (0x0020) stays.
bool IsUnprintable( Mireo_UnicodeChar wc )
{
    constexpr std::pair<Mireo_UnicodeChar, Mireo_UnicodeChar> axRanges[] = {
        { 0x0000, 0x001F }, { 0x007F, 0x009F }, // controls
        { 0x00AD, 0x00AD }, { 0x061C, 0x061C }, { 0x180E, 0x180E }, { 0x200B, 0x200F },
        { 0x2028, 0x202E }, { 0x2060, 0x206F }, { 0xFEFF, 0xFEFF }, { 0xFFF9, 0xFFFB }, // formats: direction, joins, empty marks
        { 0xE000, 0xF8FF },                                                             // icons and key names
    };
    return std::ranges::any_of( axRanges, [=]( const auto& xRange ) { return wc >= xRange.first && wc <= xRange.second; } );
}

bool IsSendersPlayer( const Mireo_Message& xMessage, uint32_t uGuid )
{
    return Mireo_Network::FindMachineOfPlayer( uGuid ) == xMessage.m_iSourceMachine;
}

// Any entity but the player of another machine.
bool IsOpenToSender( const Mireo_Message& xMessage, uint32_t uGuid )
{
    // The lower bound keeps out every number below the player GUIDs. A GUID that belongs to no
    // known player passes, as it may be some other entity's.
    return uGuid >= MIREO_GUID_PLAYER_START && ( !Mireo_Network::IsPlayerKnown( uGuid ) || IsSendersPlayer( xMessage, uGuid ) );
}

bool HasClientAddresses( const Mireo_Message& xMessage )
{
    const uint32_t uTo = xMessage.m_uTo;
    const uint32_t uFrom = xMessage.m_uFrom;
    if ( xMessage.GetMsgID() == MIREO_MSG_REQUEST_CLIENTCREATE ) // anybody may ask what anything looks like
        return uTo >= MIREO_GUID_PLAYER_START && ( uFrom == MIREO_GUID_UNREGISTERED || uFrom == uTo );
    // A message for a player must come from a player on the sending machine; the looser rules for
    // the sender below do not apply to it.
    if ( uTo == MIREO_DEST_PLAYER )
        return IsSendersPlayer( xMessage, uFrom );
    return ( uTo == MIREO_DEST_SERVER || IsOpenToSender( xMessage, uTo ) ) &&
           ( uFrom == MIREO_GUID_UNREGISTERED || uFrom == MIREO_FROM_CLIENT || IsOpenToSender( xMessage, uFrom ) );
}

// Whatever else a server sent would be routed straight back to it.
bool IsDestinationOnClient( uint32_t uTo )
{
    return uTo == MIREO_DEST_LOCAL_CLIENT || uTo == MIREO_DEST_CLIENT_ENTITY || uTo == MIREO_DEST_LOCAL_PLAYER ||
           uTo == MIREO_DEST_ALL_PLAYERS || uTo == MIREO_DEST_OTHER_PLAYERS;
}

// False when the data is no chat record. The sender is left alone if none is given.
bool CleanChat( Mireo_Message& xMessage, uint32_t uSender = MIREO_GUID_UNREGISTERED )
{
    // A private line is wrapped in a record with its recipient, while the other two kinds of chat
    // are the bare line, so the ID decides which record is read.
    Mireo_Message_PrivateChat xChat;
    if ( !( xMessage.GetMsgID() == MIREO_MSG_CHAT_PRIVATE ? xMessage.Read( xChat ) : xMessage.Read( xChat.m_xLine ) ) )
        return false;

    // The name inside the data is the client's own claim. AdmitChat passes the player from the
    // address, which it has already matched to the machine, and that one replaces it.
    if ( uSender != MIREO_GUID_UNREGISTERED )
        xChat.m_xLine.m_uSender = uSender;
    Mireo_PeerCheck::CleanText( xChat.m_xLine.m_wszText );
    xMessage.Write( xChat.m_xLine );
    return true;
}
}

bool Mireo_PeerCheck::Admit( Mireo_Message& xMessage )
{
    // The time is tested first, so a message with an infinite or NaN time is refused before the
    // checks behind it can note a player or a chat time.
    const bool bAdmitted = std::isfinite( xMessage.m_fSentTime ) &&
                           ( Mireo_Network::IsServer() ? AdmitFromClient( xMessage ) : AdmitFromServer( xMessage ) );
    return MIREO_VERIFY( bAdmitted, "message from machine %d refused (To: %d From: %d ID:%d)", xMessage.m_iSourceMachine,
                         xMessage.m_uTo, xMessage.m_uFrom, xMessage.GetMsgID() );
}

// The kept characters move up and the end is set anew, so the text never grows: 'A', 0x200B, 'B'
// becomes "AB" with its zero at index 2 instead of 3. The text must be terminated.
void Mireo_PeerCheck::CleanText( Mireo_UnicodeChar* wszText )
{
    *std::remove_if( wszText, wszText + std::u16string_view( wszText ).size(), IsUnprintable ) = 0;
}

bool Mireo_PeerCheck::AdmitFromServer( Mireo_Message& xMessage )
{
    if ( !IsDestinationOnClient( xMessage.m_uTo ) )
        return false;

    switch ( xMessage.GetMsgID() )
    {
    case MIREO_MSG_UPDATE_PACKAGE: return xMessage.GetDataSize() <= uMIREO_NETMSG_UPDATE_PACKAGE_MAX_SIZE;
    case MIREO_MSG_CHAT_ALL:
    case MIREO_MSG_CHAT_TEAM:
    // The sender in the line is kept here, because the server passes on lines of players who are
    // on other machines.
    case MIREO_MSG_CHAT_PRIVATE: return CleanChat( xMessage );
    default: return true;
    }
}

bool Mireo_PeerCheck::AdmitFromClient( Mireo_Message& xMessage )
{
    if ( !HasClientAddresses( xMessage ) )
        return false;

    // A project without the hook allows everything that gets this far.
    const auto fnGameAllows = [&] {
        const auto pfnMaySend = Mireo_Network::s_xProjectHooks.m_pfnMayClientSend;
        return !pfnMaySend || pfnMaySend( xMessage );
    };
    switch ( xMessage.GetMsgID() )
    {
    case MIREO_MSG_REQUEST_CLIENTCREATE: return true;
    case MIREO_MSG_PLAYER_CREATED: return AdmitPlayerCreated( xMessage );
    case MIREO_MSG_PLAYER_LEFT: return AdmitPlayerLeft( xMessage );
    case MIREO_MSG_CHAT_ALL:
    case MIREO_MSG_CHAT_TEAM:
    // The game is asked first, so a line it refuses does not start the chat interval.
    case MIREO_MSG_CHAT_PRIVATE: return fnGameAllows() && AdmitChat( xMessage );
    default: return xMessage.GetMsgID() >= MIREO_MSG_PROJECT_START && fnGameAllows(); // the engine's others are the server's
    }
}

// The game counts these against the players who leave, so each player has one until he has left.
bool Mireo_PeerCheck::AdmitPlayerCreated( const Mireo_Message& xMessage )
{
    uint32_t uPlayer = 0;
    // The data must hold a GUID, the player must be on the sending machine, and he must not be in
    // the list yet.
    if ( !xMessage.Read( uPlayer ) || !IsSendersPlayer( xMessage, uPlayer ) ||
         std::ranges::count( m_auAnnouncedPlayers, uPlayer ) > 0 )
        return false;
    m_auAnnouncedPlayers.push_back( uPlayer );
    return true;
}

bool Mireo_PeerCheck::AdmitPlayerLeft( const Mireo_Message& xMessage )
{
    // Only a player in the list can leave, and erasing him makes a second message fail. His
    // machine was checked when he was entered, so it is not checked again.
    return std::erase( m_auAnnouncedPlayers, xMessage.GetReader().Read<uint32_t>() ) > 0;
}

bool Mireo_PeerCheck::AdmitChat( Mireo_Message& xMessage )
{
    const auto uNow = static_cast<uint32_t>( Mireo_Timers::GetMSecsSinceStart() );
    // The first line passes, as no time is stored yet. The unsigned difference stays right when
    // the 32 bits wrap: from 0xFFFFFF00 to 0x00000200 it is 0x300, or 768 ms, which is too soon.
    if ( m_xLastChatTime && uNow - *m_xLastChatTime < PEERCHECK_CHAT_INTERVAL_MS )
        return false;
    if ( xMessage.m_uTo != MIREO_DEST_SERVER || !IsSendersPlayer( xMessage, xMessage.m_uFrom ) ||
         !CleanChat( xMessage, xMessage.m_uFrom ) )
        return false;
    // Set only for an admitted line, so refused attempts do not lengthen the wait.
    m_xLastChatTime = uNow;
    return true;
}
