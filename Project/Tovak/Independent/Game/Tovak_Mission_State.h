#pragma once

// How the running mission ends. The level's logic or the server announces an end with a message and a delay, during which play
// goes on; the first announcement wins. Quitting and loading end it at once. Reset with every level, Update once a frame of play.

#include "ChunkSystem/Mireo_ChunkHeader.h"

class Mireo_SaveBlock;

class Tovak_Mission_State
{
public:
    static constexpr uint32_t CHUNK_TAG = Mireo_ChunkTag( "smis" );
    static constexpr int NO_MESSAGE = 0;
    static constexpr int MESSAGE_PLAYER_DEAD = 15;
    static constexpr float USUAL_DELAY = -1.0f; // 2 seconds for a failure, else 1

    static void Reset();
    static void Update();

    // Delay and message are saved; how it ends is not.
    [[nodiscard]] static bool WriteChunk( Mireo_SaveBlock& xBlock );
    static bool ReadChunk( Mireo_RecordCursor& xBody ); // behind the header

    static void SetMissionFailed( int iMessage, float fDelay );
    static void SetMissionCompleted( int iMessage, float fDelay ); // a failure, when no player has lived to see it
    static void SetEndedByServer( int iMessage, float fDelay );
    static void RequestQuitMission();
    static void RequestLoad(); // on the server only
    static void SetRelayedEnd();
    static void SetIntermapShown();

    // Why it has failed: the hash id of a text, which the menus show once. 0 is none.
    static void SetFailureText( uint32_t uTextHash );
    static uint32_t TakeFailureText();

    static bool IsMissionFailed(); // these two once the delay is over
    static bool IsMissionCompleted();
    static bool IsQuitRequested();
    static bool IsLoadRequested();
    static bool IsRelayedEnd();
    static bool IsIntermapShown();
    static bool IsMissionEnding(); // these two also while the delay runs
    static bool IsMissionWon();
    static bool HasMissionEnded();
    static float GetEndDelay(); // seconds left
};
