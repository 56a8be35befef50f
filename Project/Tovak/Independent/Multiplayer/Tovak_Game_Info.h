#pragma once

// What the game server and the game client share: the records of their messages, and the game layer's trace.

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_String.h"
#include "Game/Tovak_Game_Types.h"

// Why the game, and not the engine, has ended a connection; they go on from Mireo_TerminationReason. Sent to peers.
enum Tovak_Termination_Reason : uint32_t
{
    TOVAK_TERMINATED_NONE = 100, // as the answer to a join request: accepted
    TOVAK_TERMINATED_SERVER_NOT_READY = 105,
    TOVAK_TERMINATED_JOIN_TIMED_OUT = 106,
    TOVAK_TERMINATED_WRONG_MISSION = 109,
    TOVAK_TERMINATED_UNABLE_TO_CONNECT = 116
};

struct Tovak_Message_JoinRequest
{
    Tovak_Game_Mode_Type m_eGameModeType = TOVAK_GAME_MODE_NONE;
    uint32_t m_uVersion = 1;
    Mireo_UnicodeChar m_wszName[20] = u"[UNKNOWN]";
    int32_t m_iSkin = 2;
    int32_t m_eMission = TOVAK_MISSION_NULL;
    uint32_t m_uSecondPlayer = MIREO_GUID_UNREGISTERED; // at the same machine

    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_eGameModeType, m_uVersion );
        xRecord.FixedText( m_wszName );
        xRecord.Skip( 4 );
        xRecord.Field( m_iSkin, m_eMission, m_uSecondPlayer );
    }
};

struct Tovak_Message_ClientError
{
    uint32_t m_uReason = TOVAK_TERMINATED_NONE;
    int32_t m_iValue = 0; // what the server has in place of what was asked for

    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_uReason, m_iValue ); }
};

class Tovak_Game_Info
{
public:
    template <class... Args> static void Log( const char* szFormat, Args&&... axArguments )
    {
        LogArguments( szFormat, { axArguments... } );
    }

    static inline void ( *s_pfnObserveLog )( const char* szLine ) = nullptr; // the lines go nowhere else

private:
    static void LogArguments( const char* szFormat, Mireo_FormatArguments axArguments );
};
