#pragma once

// Spreads the Update calls of the server entities over the frames. A cycle lasts one tick of the network and visits every entry
// once: a share of them on each frame, and what is left on the frame of the tick.
//
// Each entity carries its own entry, so nothing is allocated. An Update may add and remove any entry, and delete any entity.

#include <cstdint>

class Mireo_ServerEntity;

class Mireo_UpdateScheduler
{
    enum class Mode : uint8_t
    {
        Unlisted,
        EveryPass,
        Countdown,
        Heartbeat // only in network games: keeps an entity at rest known to machines that missed its last updates
    };

public:
    class Entry
    {
    public:
        explicit Entry( Mireo_ServerEntity& xEntity ) : m_xEntity( xEntity ) {}

        bool IsListed() const { return m_eMode != Mode::Unlisted; }

    private:
        friend class Mireo_UpdateScheduler;

        Mireo_ServerEntity& m_xEntity;
        Entry* m_pxNext = nullptr;
        Entry** m_ppxLink = nullptr; // the pointer that leads here
        Mode m_eMode = Mode::Unlisted;
        uint8_t m_ucVisitsLeft = 0; // of a countdown
        uint32_t m_uDueMSecs = 0;   // of the next heartbeat
    };

    void Add( Entry& xEntry, bool bEveryPass );
    void Request( Entry& xEntry );
    void RequestOnce( Entry& xEntry ) { Add( xEntry, xEntry.m_eMode == Mode::EveryPass ); }
    void Remove( Entry& xEntry );
    void Clear();
    void BeatSoon(); // all that rest, in the next cycle

    void Run( bool bFull ); // once a frame; full: complete the cycle

    uint32_t GetCount() const { return m_uCount; }

private:
    static constexpr uint32_t BUCKETS = 32;

    void Link( Entry& xEntry );
    void StartCycle();
    Entry* TakeNextEntry();
    void Visit( Entry& xEntry );
    void EndCountdown( Entry& xEntry );

    Entry* m_apxBuckets[BUCKETS] = {}; // by GUID, newest first
    uint32_t m_uCount = 0;

    // Where the cycle stands. Remove keeps both pointers alive.
    Entry* m_pxNext = nullptr;   // null: go on with the next bucket
    Entry* m_pxEnding = nullptr; // is in its last Update
    uint32_t m_uNextBucket = 0;
    uint32_t m_uBudget = 0; // entries a frame; 0: not worked out yet
};
