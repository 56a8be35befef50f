/*
 * Lays out a few messages field by field. Mireo_Message reads, writes and measures such a record
 * through its Fields, so the order there is the order of the bytes, and a change to it must reach
 * both sender and receiver. Read refuses data with bytes left over, so the skipped ones count too.
 */
#pragma once

// The data of the messages that the network's own handlers read.

#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Types.h"

struct Mireo_Message_PlayerLeft
{
    uint32_t m_uPlayer = MIREO_GUID_UNREGISTERED;
    uint32_t m_uReason = 0; // a Mireo_TerminationReason, or one of the game's

    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_uPlayer, m_uReason ); }
};

struct Mireo_Message_Music
{
    float m_fFadeTime = 0.0f; // seconds
    uint8_t m_ucTrack = 0;    // 0 stops the music
    bool m_bLoop = false;

    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_fFadeTime, m_ucTrack );
        xRecord.ByteFlag( m_bLoop );
        // Fills the record up to 8 bytes: 4 + 1 + 1 + 2.
        xRecord.Skip( 2 );
    }
};

struct Mireo_Message_MetaMusic
{
    uint32_t m_uTrackHash = 0; // 0 stops the meta-music
    bool m_bAtOnce = false;

    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_uTrackHash );
        xRecord.ByteFlag( m_bAtOnce );
        xRecord.Skip( 3 );
    }
};

struct Mireo_Message_Chat
{
    uint32_t m_uSender = MIREO_GUID_UNREGISTERED;
    Mireo_UnicodeChar m_wszText[256] = {};

    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_uSender );
        xRecord.FixedText( m_wszText );
    }
};

struct Mireo_Message_PrivateChat
{
    Mireo_Message_Chat m_xLine;
    uint32_t m_uRecipient = MIREO_GUID_UNREGISTERED;

    // The whole chat line comes first, through its own Fields, then the recipient.
    void Fields( Mireo_RecordCursor& xRecord ) { xRecord.Field( m_xLine, m_uRecipient ); }
};
