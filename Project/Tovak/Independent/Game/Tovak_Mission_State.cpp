/*
 * Holds how the current mission is ending and tells the rest of the game when it is over. A
 * failure, completion or end by the server is announced with a delay, which Update counts down
 * while it sends the message to the players. Quitting, loading and a relayed end need no delay.
 * All of it is one static object, which Reset puts back to its defaults for the next level.
 */
#include "Game/Tovak_Mission_State.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Core.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Network/Mireo_Network.h"

namespace
{
constexpr uint32_t MISSION_STATE_VERSION = 0x12345678;
constexpr float MISSION_FAILURE_DELAY = 2.0f; // seconds
constexpr float MISSION_END_DELAY = 1.0f;

struct Mission_State
{
    bool m_bFailed = false;
    bool m_bCompleted = false;
    bool m_bEndedByServer = false;
    bool m_bQuitRequested = false;
    bool m_bRelayedEnd = false; // by the server's message about the next mission
    bool m_bLoadRequested = false;
    bool m_bIntermapShown = false;
    float m_fEndDelay = 0.0f;
    int32_t m_iEndMessage = Tovak_Mission_State::NO_MESSAGE;
    uint32_t m_uFailureText = 0;

    bool IsDecided() const { return m_bFailed || m_bCompleted; }
    bool IsAnnounced() const { return IsDecided() || m_bEndedByServer; }
    bool IsDelayOver() const { return m_fEndDelay <= 0.0f; }

    // A negative delay selects the usual one: -1 gives a failure 2 seconds, while 0.5 stays 0.5.
    // With 0 the delay is over at once, and Update returns before it would send the message.
    void Announce( int iMessage, float fDelay, float fUsualDelay )
    {
        m_fEndDelay = fDelay >= 0.0f ? fDelay : fUsualDelay;
        m_iEndMessage = iMessage;
    }

    bool Fields( Mireo_RecordCursor& xRecord )
    {
        if ( !MIREO_VERIFY( xRecord.Marker( MISSION_STATE_VERSION ), "Invalid chunk version in mission state" ) )
            return false;
        // Only these three values are recorded. Reading leaves the flags as they are, so a delay
        // read back doesn't by itself make the mission failed or completed.
        xRecord.Field( m_fEndDelay, m_iEndMessage, m_uFailureText );
        return !xRecord.HasFailed();
    }
};

Mission_State s_xMissionState;
}

void Tovak_Mission_State::Reset()
{
    s_xMissionState = {};
}

void Tovak_Mission_State::Update()
{
    if ( s_xMissionState.IsDelayOver() )
        return;

    // Held at 0, so a long frame can't make it negative.
    s_xMissionState.m_fEndDelay = std::max( s_xMissionState.m_fEndDelay - Mireo_Timers::GetGameFrameTime(), 0.0f );
    if ( s_xMissionState.m_iEndMessage != NO_MESSAGE )
        Tovak_ConsoleMessage_System::SendToAllPlayers( s_xMissionState.m_iEndMessage );
    // The message goes out on the first update after the announcement, not when the delay ends.
    // Clearing it keeps later updates from sending it again.
    s_xMissionState.m_iEndMessage = NO_MESSAGE;
}

bool Tovak_Mission_State::WriteChunk( Mireo_SaveBlock& xBlock )
{
    return xBlock.AddChunk( CHUNK_TAG, 0, []( Mireo_RecordCursor& xRecord ) { s_xMissionState.Fields( xRecord ); } );
}

bool Tovak_Mission_State::ReadChunk( Mireo_RecordCursor& xBody )
{
    return s_xMissionState.Fields( xBody );
}

void Tovak_Mission_State::SetMissionFailed( int iMessage, float fDelay )
{
    // The first decision stands until Reset: a completed mission can no longer fail, nor a failed
    // one be completed.
    if ( s_xMissionState.IsDecided() )
        return;
    s_xMissionState.m_bFailed = true;
    s_xMissionState.Announce( iMessage, fDelay, MISSION_FAILURE_DELAY );
}

void Tovak_Mission_State::SetMissionCompleted( int iMessage, float fDelay )
{
    if ( s_xMissionState.IsDecided() )
        return;
    // On the server a mission can't be completed when no player is alive. It fails instead, and
    // the caller's message and delay are dropped.
    if ( Mireo_Network::IsServer() && !Tovak_ServerEntity_Player::IsAnyPlayerAlive() )
    {
        SetMissionFailed( MESSAGE_PLAYER_DEAD, USUAL_DELAY );
        return;
    }
    s_xMissionState.m_bCompleted = true;
    s_xMissionState.Announce( iMessage, fDelay, MISSION_END_DELAY );
    // Booked at once, not after the delay. The test for a decided mission above keeps it to one
    // booking until Reset.
    Tovak_Core::BookCompletedMission();
}

void Tovak_Mission_State::SetEndedByServer( int iMessage, float fDelay )
{
    // Looks only at its own flag, so it also takes effect after the mission is decided, and then
    // replaces the message and starts the delay anew.
    if ( s_xMissionState.m_bEndedByServer )
        return;
    s_xMissionState.m_bEndedByServer = true;
    s_xMissionState.Announce( iMessage, fDelay, MISSION_END_DELAY );
}

void Tovak_Mission_State::RequestQuitMission()
{
    s_xMissionState.m_bQuitRequested = true;
}

void Tovak_Mission_State::RequestLoad()
{
    if ( MIREO_VERIFY( Mireo_Network::IsServer(), "Server only function!" ) )
        s_xMissionState.m_bLoadRequested = true;
}

void Tovak_Mission_State::SetRelayedEnd()
{
    s_xMissionState.m_bRelayedEnd = true;
}

void Tovak_Mission_State::SetIntermapShown()
{
    s_xMissionState.m_bIntermapShown = true;
}

void Tovak_Mission_State::SetFailureText( uint32_t uTextHash )
{
    s_xMissionState.m_uFailureText = uTextHash;
}

uint32_t Tovak_Mission_State::TakeFailureText()
{
    // Hands the text out once: the next call gets 0 unless another text has been set.
    return std::exchange( s_xMissionState.m_uFailureText, 0 );
}

bool Tovak_Mission_State::IsMissionFailed()
{
    // Turns true only when the delay has run out, whereas IsMissionWon is true from the moment of
    // completion.
    return s_xMissionState.m_bFailed && s_xMissionState.IsDelayOver();
}

bool Tovak_Mission_State::IsMissionCompleted()
{
    return s_xMissionState.m_bCompleted && s_xMissionState.IsDelayOver();
}

bool Tovak_Mission_State::IsQuitRequested()
{
    return s_xMissionState.m_bQuitRequested;
}

bool Tovak_Mission_State::IsLoadRequested()
{
    return s_xMissionState.m_bLoadRequested;
}

bool Tovak_Mission_State::IsRelayedEnd()
{
    return s_xMissionState.m_bRelayedEnd;
}

bool Tovak_Mission_State::IsIntermapShown()
{
    return s_xMissionState.m_bIntermapShown;
}

bool Tovak_Mission_State::IsMissionEnding()
{
    // True from the announcement on. The second part adds the ends that are never announced, such
    // as a request to quit.
    return s_xMissionState.IsAnnounced() || HasMissionEnded();
}

bool Tovak_Mission_State::IsMissionWon()
{
    return s_xMissionState.m_bCompleted;
}

bool Tovak_Mission_State::HasMissionEnded()
{
    // The delay holds back announced ends only. A quit, a relayed end or a load counts at once,
    // even while a delay is running.
    return ( s_xMissionState.IsAnnounced() && s_xMissionState.IsDelayOver() ) || IsQuitRequested() || IsRelayedEnd() ||
           IsLoadRequested();
}

float Tovak_Mission_State::GetEndDelay()
{
    return s_xMissionState.m_fEndDelay;
}
