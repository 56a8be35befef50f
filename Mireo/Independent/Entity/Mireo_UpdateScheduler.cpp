/*
 * Keeps the listed entities in hash buckets and walks them with a cursor that survives from frame
 * to frame. Run works out how many to visit, TakeNextEntry moves the cursor and Visit decides
 * whether the entity's Update is due. An entry is visited until removed, or for a countdown, which
 * ends in removal or, in a network game, in a slow heartbeat. Since an Update may destroy its own
 * entity and entry, neither is touched afterwards unless m_pxEnding still vouches for it.
 */
#include "Entity/Mireo_UpdateScheduler.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Mireo_ServerEntity.h"
#include "Network/Mireo_Network.h"

#include <cmath>

namespace
{
constexpr float SCHEDULER_CYCLE_SECONDS = 0.1f;  // the network's tick
constexpr uint8_t SCHEDULER_NETWORK_REPEATS = 5; // updates travel unreliably: one of these will arrive
constexpr int SCHEDULER_HEARTBEAT_MSECS = 5000;
constexpr int SCHEDULER_EARLIEST_HEARTBEAT_MSECS = 100;

uint32_t GetSchedulerMSecs()
{
    return static_cast<uint32_t>( Mireo_Timers::GetMSecsSinceStart() );
}
}

void Mireo_UpdateScheduler::Add( Entry& xEntry, bool bEveryPass )
{
    if ( xEntry.m_eMode == Mode::Unlisted )
        Link( xEntry );
    xEntry.m_eMode = bEveryPass ? Mode::EveryPass : Mode::Countdown;
    // Also for an entry already listed, so a new request during a countdown starts it afresh.
    xEntry.m_ucVisitsLeft = Mireo_Network::IsExternalNetworkActive() ? SCHEDULER_NETWORK_REPEATS : 1;
}

void Mireo_UpdateScheduler::Request( Entry& xEntry )
{
    // A countdown or a heartbeat becomes a new countdown; an unlisted entry is put on every pass.
    Add( xEntry, xEntry.m_eMode == Mode::Unlisted || xEntry.m_eMode == Mode::EveryPass );
}

void Mireo_UpdateScheduler::Link( Entry& xEntry )
{
    // It goes in front, so an entry added to the bucket being walked waits for the next cycle.
    Entry*& pxHead = m_apxBuckets[xEntry.m_xEntity.GetGuid() % BUCKETS];
    xEntry.m_pxNext = pxHead;
    xEntry.m_ppxLink = &pxHead;
    if ( pxHead )
        pxHead->m_ppxLink = &xEntry.m_pxNext;
    pxHead = &xEntry;
    ++m_uCount;
}

void Mireo_UpdateScheduler::Remove( Entry& xEntry )
{
    if ( xEntry.m_eMode == Mode::Unlisted )
        return;

    // The cursor steps over the entry before its links are lost.
    if ( m_pxNext == &xEntry )
        m_pxNext = xEntry.m_pxNext;
    if ( m_pxEnding == &xEntry )
        m_pxEnding = nullptr;

    *xEntry.m_ppxLink = xEntry.m_pxNext;
    if ( xEntry.m_pxNext )
        xEntry.m_pxNext->m_ppxLink = xEntry.m_ppxLink;
    xEntry.m_eMode = Mode::Unlisted;
    --m_uCount;
}

void Mireo_UpdateScheduler::Clear()
{
    for ( Entry*& pxHead : m_apxBuckets )
    {
        while ( pxHead )
            Remove( *pxHead );
    }
    StartCycle();
}

void Mireo_UpdateScheduler::BeatSoon()
{
    for ( Entry* pxEntry : m_apxBuckets )
    {
        for ( ; pxEntry; pxEntry = pxEntry->m_pxNext )
            pxEntry->m_uDueMSecs = GetSchedulerMSecs();
    }
}

void Mireo_UpdateScheduler::Run( bool bFull )
{
    if ( bFull )
    {
        m_uBudget = m_uCount;
    }
    else if ( m_uBudget == 0 )
    {
        const float fFramesInCycle = Mireo_Timers::GetFrameRate() * SCHEDULER_CYCLE_SECONDS;
        // 100 entries at 60 frames a second give 100 / 6, so 17 a frame. A few entries may round
        // to 0; they then wait for the full run.
        m_uBudget = static_cast<uint32_t>( std::lrint( static_cast<float>( m_uCount ) / fFramesInCycle ) );
    }

    for ( uint32_t uLeft = m_uBudget; uLeft > 0; --uLeft )
    {
        Entry* const pxEntry = TakeNextEntry();
        if ( !pxEntry )
            break;
        Visit( *pxEntry );
    }

    if ( bFull )
        StartCycle();
}

void Mireo_UpdateScheduler::StartCycle()
{
    m_pxNext = nullptr;
    m_uNextBucket = 0;
    m_uBudget = 0;
}

// Null when the cycle is complete.
Mireo_UpdateScheduler::Entry* Mireo_UpdateScheduler::TakeNextEntry()
{
    while ( !m_pxNext && m_uNextBucket < BUCKETS )
        m_pxNext = m_apxBuckets[m_uNextBucket++];

    Entry* const pxEntry = m_pxNext;
    // Moved on before the Update runs, which may remove this entry.
    if ( pxEntry )
        m_pxNext = pxEntry->m_pxNext;
    return pxEntry;
}

void Mireo_UpdateScheduler::Visit( Entry& xEntry )
{
    // Its client half has been told to go, and an update would build a new one.
    if ( xEntry.m_xEntity.IsMarkedForDeletion() )
        return;

    if ( xEntry.m_eMode == Mode::Heartbeat )
    {
        // The signed difference survives the wrap of the clock: at 0xFFFFFFF0 a beat due at 0x10
        // is still 32 ms away.
        if ( static_cast<int32_t>( GetSchedulerMSecs() - xEntry.m_uDueMSecs ) < 0 )
            return;
        xEntry.m_uDueMSecs += SCHEDULER_HEARTBEAT_MSECS;
    }

    if ( xEntry.m_eMode == Mode::Countdown && --xEntry.m_ucVisitsLeft == 0 )
        EndCountdown( xEntry );
    else
        xEntry.m_xEntity.Update();
}

void Mireo_UpdateScheduler::EndCountdown( Entry& xEntry )
{
    if ( Mireo_Network::IsExternalNetworkActive() )
    {
        // At random, so that what came to rest together doesn't beat together.
        xEntry.m_eMode = Mode::Heartbeat;
        // Mode and time are set before the Update, so that a request made in it stands.
        xEntry.m_uDueMSecs =
            GetSchedulerMSecs() + Mireo_Maths::RandomIntInRange( SCHEDULER_EARLIEST_HEARTBEAT_MSECS, SCHEDULER_HEARTBEAT_MSECS );
        xEntry.m_xEntity.Update();
        return;
    }

    // It leaves afterwards, unless the Update has removed it already or has asked for more.
    m_pxEnding = &xEntry;
    xEntry.m_xEntity.Update();
    // Remove sets m_pxEnding to null, and Add makes the visits left more than 0; either way the
    // entry is left alone here.
    if ( m_pxEnding && m_pxEnding->m_ucVisitsLeft == 0 )
        Remove( *m_pxEnding );
    m_pxEnding = nullptr;
}
