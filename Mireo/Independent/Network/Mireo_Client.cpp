/*
 * Takes each message that reaches the client and hands it to the system it concerns. Before that,
 * the message may set the network clock, so handlers already run with the new time. Session, music
 * and effect messages are dealt with by id; the rest is offered to the platform layer and then to
 * the game's own handler. A record that can't be read fails a check, and its contents are not
 * used.
 */
#include "Network/Mireo_Client.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Network/Mireo_MessageRecords.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Network/Mireo_Network.h"
#include "Network/Mireo_Platform_Network_GT2.h"
#include "Sound/Mireo_MetaMusic_System.h"
#include "Sound/Mireo_Music.h"
#include "SpecialFX/Mireo_Beam_System.h"
#include "SpecialFX/Mireo_Explosion.h"

#include <optional>

namespace
{
std::optional<int> s_xLastSynchronisedFrame;

// A reliable message may have been held up for long, so its time says nothing.
void FollowServerClock( const Mireo_Message& xMessage )
{
    // The first message in a frame that passes sets the clock, and later ones in that frame leave
    // it alone. A machine that is itself the server keeps its own time.
    if ( xMessage.m_uFrom != MIREO_FROM_SERVER || xMessage.m_bReliable || Mireo_Network::IsServer() ||
         s_xLastSynchronisedFrame == Mireo_Timers::GetFrameCounter() )
        return;
    Mireo_Timers::SetNetworkTime( xMessage.m_fSentTime );
    s_xLastSynchronisedFrame = Mireo_Timers::GetFrameCounter();
}

template <class Record> bool ReadClientRecord( const Mireo_Message& xMessage, Record& xRecord )
{
    return MIREO_VERIFY( xMessage.Read( xRecord ), "bad data in message %d", xMessage.GetMsgID() );
}

void OnPlayerGuid( const Mireo_Message& xMessage )
{
    uint32_t uPlayer = 0;
    // The number is looked at only after a good read. If either check fails, neither the guid nor
    // the clock is touched.
    if ( !ReadClientRecord( xMessage, uPlayer ) || !MIREO_VERIFY( uPlayer >= MIREO_GUID_PLAYER_START, "invalid player guid" ) )
        return;
    Mireo_Network::SetFirstPlayerGuid( uPlayer );
    // Done without the conditions of FollowServerClock: this message sets the time however it was
    // sent.
    Mireo_Timers::SetNetworkTime( xMessage.m_fSentTime, true );
}

void OnPlayerLeft( const Mireo_Message& xMessage )
{
    Mireo_Message_PlayerLeft xLeft;
    // A message without data is allowed and just gives no reason, so the size is checked first to
    // keep the read from failing. The connection is marked as ended in any case, even when the
    // reason is unreadable.
    if ( xMessage.GetDataSize() > 0 && ReadClientRecord( xMessage, xLeft ) )
        Mireo_Network::SetTerminationReason( xLeft.m_uReason );
    Mireo_Network::SetConnected( false );
}

void OnMusic( const Mireo_Message& xMessage )
{
    Mireo_Message_Music xMusic;
    // A track that is already current is left alone, so a repeated message doesn't start it again;
    // its loop flag and fade time are ignored too.
    if ( !ReadClientRecord( xMessage, xMusic ) || xMusic.m_ucTrack == Mireo_Music::GetCurrentTrack() )
        return;
    if ( xMusic.m_ucTrack == 0 )
        Mireo_Music::Stop( xMusic.m_fFadeTime );
    else
        Mireo_Music::Play( xMusic.m_ucTrack, xMusic.m_bLoop, xMusic.m_fFadeTime );
}

void OnMetaMusic( const Mireo_Message& xMessage )
{
    Mireo_Message_MetaMusic xMusic;
    if ( !ReadClientRecord( xMessage, xMusic ) )
        return;
    // Hash 0 means stop. Unlike in OnMusic, nothing is compared with what is playing, so a
    // repeated request is passed on.
    if ( xMusic.m_uTrackHash == 0 )
        Mireo_MetaMusic_System::Stop( xMusic.m_bAtOnce );
    else
        Mireo_MetaMusic_System::PlayTrackByHash( xMusic.m_uTrackHash, xMusic.m_bAtOnce );
}

void OnMetaMusicState( const Mireo_Message& xMessage )
{
    uint8_t ucState = 0;
    if ( ReadClientRecord( xMessage, ucState ) )
        Mireo_MetaMusic_System::ChangeState( ucState );
}

void PassToProject( const Mireo_Message& xMessage )
{
    // True means the message has been dealt with, and the game's handler doesn't see it.
    if ( Mireo_Platform_Network_GT2::HandleClientMessage( xMessage ) )
        return;
    const Mireo_MessageHandler pfnHandler = Mireo_Network::GetClientMessageHandler();
    if ( MIREO_VERIFY( pfnHandler, "Unhandled message" ) )
        pfnHandler( &xMessage );
}
}

void Mireo_Client::Reset()
{
    // Without a remembered frame the comparison can't match, so the next suitable message sets the
    // clock even within the same frame.
    s_xLastSynchronisedFrame.reset();
}

void Mireo_Client::HandleMessage( const Mireo_Message* pxMessage )
{
    // The message must not be null. Handlers get it by reference or pointer and none of the code
    // here frees it.
    const Mireo_Message& xMessage = *pxMessage;
    FollowServerClock( xMessage );
    switch ( xMessage.GetMsgID() )
    {
    case MIREO_MSG_UPDATE_PACKAGE: Mireo_NetMsg_System::ProcessPacketOnClient( xMessage.GetBytes(), xMessage.m_fSentTime ); break;
    case MIREO_MSG_PLAYER_GUID: OnPlayerGuid( xMessage ); break;
    // Listed so that it doesn't fall to the default, where the game would be asked to handle it.
    // It can still have set the clock above.
    case MIREO_MSG_IGNORED: break;
    case MIREO_MSG_SESSION_DATA: Mireo_Platform_Network_GT2::HandleSessionDataMessage( xMessage.GetBytes() ); break;
    case MIREO_MSG_PLAYER_LEFT: OnPlayerLeft( xMessage ); break;
    case MIREO_MSG_CREATE_BEAM: Mireo_Beam_System::HandleCreateMessage( pxMessage ); break;
    case MIREO_MSG_MUSIC: OnMusic( xMessage ); break;
    case MIREO_MSG_METAMUSIC: OnMetaMusic( xMessage ); break;
    case MIREO_MSG_METAMUSIC_STATE: OnMetaMusicState( xMessage ); break;
    case MIREO_MSG_CREATE_EXPLOSION: Mireo_Explosion::HandleCreateMessage( pxMessage ); break;
    default: PassToProject( xMessage ); break;
    }
}
