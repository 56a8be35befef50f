#pragma once

// One end of a connection: messages in, datagrams out, and the other way round. A reliable message arrives once and in order,
// an unreliable one at most once. It knows no socket and no clock; times are the caller's milliseconds, and like all its numbers
// they wrap and are compared by their difference.
//
//     datagram   u16 its number, u16 the next reliable id wanted, u64 which of the 64 ids from there on are held, entries
//     entry      u16 kind << 12 | length, u16 id if it is reliable, the bytes
//
// Only the first 64 messages of the queue are ever under way. So a receiver that can't take a message yet just keeps wanting it,
// and the sender waits.

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

class Mireo_RecordCursor;

class Mireo_NetChannel
{
public:
    static constexpr uint32_t MAX_MESSAGE_SIZE = 2048;
    static constexpr uint32_t MAX_DATAGRAM_SIZE = MAX_MESSAGE_SIZE + 16;
    static constexpr uint32_t MAX_UNACKNOWLEDGED = 256 * 1024; // bytes: some 100 seconds of play

    class Receiver
    {
    public:
        virtual bool OnMessage( std::span<const uint8_t> aucMessage, bool bReliable ) = 0; // false: a reliable one comes again
        virtual void OnPing( uint32_t uMilliseconds ) = 0;

    protected:
        ~Receiver() = default;
    };

    Mireo_NetChannel( uint32_t uNow, uint32_t uRoundTrip );

    bool Send( std::span<const uint8_t> aucMessage, bool bReliable ); // false: empty, too long, or no room
    void Ping() { m_bPingDue = true; }

    // Writes the next datagram that is due; false when there is none.
    bool WriteDatagram( Mireo_RecordCursor& xDatagram, uint32_t uNow );

    void ReadDatagram( Mireo_RecordCursor xDatagram, uint32_t uNow, Receiver& xReceiver );
    void DeliverHeld( Receiver& xReceiver ); // offers again what was not taken

    bool HasOverflowed() const { return m_bOverflowed; } // a reliable message found no room: the connection is of no more use
    bool IsDrained() const { return m_axReliable.empty(); }
    uint32_t GetSilence( uint32_t uNow ) const { return uNow - m_uLastHeard; }

private:
    static constexpr uint32_t WINDOW = 64;

    struct Outgoing
    {
        uint16_t m_usSize;
        uint8_t m_ucSends = 0; // stops at 2
        bool m_bArrived = false;
        uint32_t m_uLastSent = 0;
    };

    struct Held
    {
        uint16_t m_usSize;
        uint8_t m_aucData[MAX_MESSAGE_SIZE];
    };

    void WritePings( Mireo_RecordCursor& xEntries, uint32_t uNow );
    void WriteReliable( Mireo_RecordCursor& xEntries, uint32_t uNow );
    void WriteUnreliable( Mireo_RecordCursor& xEntries );
    bool TakeNumber( uint16_t usNumber );
    void TakeAcknowledgement( uint16_t usWanted, uint64_t uHeld, uint32_t uNow );
    void TakeRoundTrip( uint32_t uMilliseconds );
    void Hold( uint16_t usID, std::span<const uint8_t> aucMessage );

    // Sending. The queues keep their capacity.
    std::vector<Outgoing> m_axReliable;   // oldest first, from m_usOldestID on
    std::vector<uint8_t> m_aucReliable;   // their bytes in a row
    std::vector<uint8_t> m_aucUnreliable; // whole entries
    uint16_t m_usOldestID = 0;
    uint16_t m_usLastNumberSent = 0;
    uint32_t m_uLastSent;
    uint32_t m_uRoundTrip;
    std::optional<uint32_t> m_xPongDue;
    bool m_bPingDue = false;
    bool m_bAcknowledgementDue = false;
    bool m_bOverflowed = false;

    // Receiving
    uint32_t m_uLastHeard;
    uint16_t m_usNewestNumber = 0;
    uint64_t m_uNumbersSeen = 1; // bit n: the newest less n
    uint16_t m_usWantedID = 0;
    uint64_t m_uHeld = 0; // bit n: the wanted id plus n
    Held m_axHeld[WINDOW];
};
