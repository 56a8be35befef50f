/*
 * Counts what one player does and suffers in a game, keeps his mission clock, and turns it all
 * into a record for messages and saved games. RegisterHit and TakeHit look up the people involved
 * by GUID, raise the counters and pass the team's share on to Tovak_Score_Rules; they expect the
 * damage to be done already, for they ask whether the target or owner is destroyed. One routine,
 * ChunkFields, lays out the record for reading and writing alike. Reading works on a copy that
 * replaces the object only if the whole record was good.
 */
#include "Scoring/Tovak_Stats.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Client.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Scoring/Tovak_Score_Rules.h"
#include "Scoring/Tovak_Score_System.h"
#include "Weapons/Tovak_Inventory.h"

namespace
{
// The clock's word: two flags, and below them the start plus a bias while it runs, the seconds taken once it has stopped.
constexpr uint32_t TOVAK_STATS_TIME_MASK = 0x3FFFFFFF;
// A running clock has only this flag, a stopped one has both. With neither, it has never been
// started.
constexpr uint32_t STATS_CLOCK_STARTED = 0x40000000;
constexpr uint32_t STATS_CLOCK_STOPPED = 0x80000000;
// A mission loaded at second 10 with 500 seconds behind it began at -490. With the bias the start
// stays a positive number that fits under the mask.
constexpr uint32_t STATS_CLOCK_BIAS = 0x20000000;  // a loaded mission may have begun before this run's clock did
constexpr uint32_t STATS_LONGEST_MISSION = 720000; // seconds

constexpr uint32_t STATS_VERSION_WITH_TIME_TAKEN = 2; // in place of the start
constexpr uint32_t STATS_VERSION_WITH_MORE_ITEMS = 3; // than every record holds; written once there are such items
constexpr uint32_t STATS_VERSION =
    TOVAK_NUMBER_OF_ITEM_TYPES > TOVAK_ITEM_TYPES_IN_RECORDS ? STATS_VERSION_WITH_MORE_ITEMS : STATS_VERSION_WITH_TIME_TAKEN;
constexpr uint32_t STATS_TRAILER = 0x54415453;
// Four bytes of GUID and two counts of two bytes.
constexpr size_t STATS_PLAYER_ENTRY_SIZE = 8;

bool Stats_IsGun( Tovak_Item_Type eItem )
{
    // The range comes first, so that Tovak_Inventory is asked only about real items. Shots and gun
    // hits both use this test, which makes their ratio meaningful.
    return eItem >= 0 && eItem < TOVAK_NUMBER_OF_ITEM_TYPES && Tovak_Inventory::IsFirearm( eItem ) &&
           !Tovak_Inventory::IsRocketLauncher( eItem );
}

uint32_t Stats_GetNow()
{
    return static_cast<uint32_t>( std::lround( Mireo_Timers::GetTotalGameTime() ) ) + STATS_CLOCK_BIAS;
}

// From a start to the time since, and back again.
uint32_t Stats_TurnClock( uint32_t uClock )
{
    // Now minus a start is the time since, and now minus that time is the start again: at 100, a
    // start of 40 gives 60, and 60 gives 40. The flags stay in place, and what they add to the
    // subtraction falls away under the mask.
    return ( uClock & ~TOVAK_STATS_TIME_MASK ) | ( ( Stats_GetNow() - uClock ) & TOVAK_STATS_TIME_MASK );
}

void Stats_ShortFields( Mireo_RecordCursor& xRecord, std::span<int32_t> aiValues )
{
    for ( int32_t& iValue : aiValues )
        xRecord.FieldAs<int16_t>( iValue );
}

// Null for a player without a slot.
int32_t* Stats_FindEntry( std::span<int32_t> aiPerPlayer, const Tovak_ServerEntity_PhysicalObject& xOther, bool bActiveOnly )
{
    // Whoever isn't a player shares the one entry NOT_A_PLAYER. A player is found by his index in
    // the server's list, for one whose slot is gone there is no entry.
    const int iSlot = xOther.HasObjectFlag( Tovak_ServerEntity_PhysicalObject::OBJECT_PLAYER )
                          ? Tovak_Game_Server::GetClients().FindClientIndex( xOther.GetGuid(), bActiveOnly )
                          : Tovak_Stats::NOT_A_PLAYER;
    return MIREO_VERIFY( iSlot >= 0, "Run out of player score entries, need to remove players from list" ) ? &aiPerPlayer[iSlot]
                                                                                                           : nullptr;
}
}

// ---- Life

void Tovak_Stats::Reset()
{
    // The fresh object would have no owner, and RegisterHit and TakeHit do nothing without one.
    // The clock and the streak do start anew.
    const uint32_t uOwner = m_uOwner;
    *this = Tovak_Stats( m_bServer );
    m_uOwner = uOwner;
}

int Tovak_Stats::GetChunkSize() const
{
    // Runs the real writing code against a cursor that only measures, so the size follows the
    // layout whenever that changes.
    Mireo_RecordCursor xMeter = Mireo_RecordCursor::Meter();
    WriteChunk( xMeter );
    return static_cast<int>( xMeter.GetPosition() );
}

void Tovak_Stats::WriteChunk( Mireo_RecordCursor& xRecord ) const
{
    // ChunkFields can't be const, as it also reads. Writing goes through a copy, which takes up
    // any change.
    Tovak_Stats( *this ).ChunkFields( xRecord );
}

bool Tovak_Stats::ReadChunk( Mireo_RecordCursor& xRecord )
{
    // Begins as a copy of this object, so that whatever the record doesn't carry keeps its value,
    // among it the side that PlayerFields needs to know. On failure the object stays as it was,
    // and the cursor is marked so that the caller notices.
    Tovak_Stats xRead = *this;
    if ( xRead.ChunkFields( xRecord ) )
        *this = xRead;
    else
        xRecord.Fail();
    return !xRecord.HasFailed();
}

void Tovak_Stats::Fields( Mireo_RecordCursor& xRecord )
{
    if ( xRecord.IsReading() )
        ReadChunk( xRecord );
    else
        WriteChunk( xRecord );
}

bool Tovak_Stats::ChunkFields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( STATS_VERSION );
    // Version 3 is accepted even by a build that itself writes version 2; ItemFields then skips
    // the items that it doesn't know.
    if ( !MIREO_VERIFY( uVersion <= STATS_VERSION_WITH_MORE_ITEMS, "Unrecognised chunk version" ) )
        return false;

    xRecord.Field( m_aiCounters[SHOTS], m_uOwner );
    // A running clock is stored as the time since its start, because the reader's game time may
    // stand elsewhere. Started at 40 and saved at 100, it stores 60; loaded at 5, it gets a start
    // of -55 plus the bias.
    uint32_t uClock = Stats_TurnClock( m_uClock );
    if ( uVersion > 0 )
        xRecord.Field( uClock );
    // Records before version 2 hold no time taken. Their clock is set running as if it had started
    // at game time 0, and a start that version 1 stored is read only to get past it.
    m_uClock = uVersion >= STATS_VERSION_WITH_TIME_TAKEN ? Stats_TurnClock( uClock ) : STATS_CLOCK_STARTED | STATS_CLOCK_BIAS;

    // The shots have been written ahead of the owner; the rest follow in the order of the enum,
    // from HITS to the end. That order is therefore part of the format, and a counter put in
    // between would shift all behind it.
    Stats_ShortFields( xRecord, std::span( m_aiCounters ).subspan( HITS ) );
    ItemFields( xRecord, uVersion );
    PlayerFields( xRecord );
    return MIREO_VERIFY( xRecord.Marker( STATS_TRAILER ), "Trailer Check failed" );
}

// Behind those that every record holds it says how many more there are. Older ones have two bytes there that mean nothing.
void Tovak_Stats::ItemFields( Mireo_RecordCursor& xRecord, uint32_t uVersion )
{
    const std::span<int32_t> aiMore = std::span( m_aiKillsByItem ).subspan( TOVAK_ITEM_TYPES_IN_RECORDS );
    Stats_ShortFields( xRecord, std::span( m_aiKillsByItem ).first( TOVAK_ITEM_TYPES_IN_RECORDS ) );
    uint16_t usMore = static_cast<uint16_t>( aiMore.size() );
    xRecord.Field( usMore );
    if ( uVersion < STATS_VERSION_WITH_MORE_ITEMS )
        usMore = 0;
    // The record may have more items than this build, or fewer. With 5 in the record and 3 known
    // here, three are read and (5 + 1 - 3) * 2 = 6 bytes are skipped: two unknown items and the
    // one that makes the number even.
    const size_t uKnown = std::min<size_t>( usMore, aiMore.size() );
    Stats_ShortFields( xRecord, aiMore.first( uKnown ) );
    xRecord.Skip( ( usMore + usMore % 2 - uKnown ) * sizeof( int16_t ) );
}

// Players are stored by GUID, for each machine has them in slots of its own.
void Tovak_Stats::PlayerFields( Mireo_RecordCursor& xRecord )
{
    // The same GUID can have different indices on the two sides, so the object must look in the
    // list of the side it belongs to.
    const Tovak_Game_Info& xClients = m_bServer ? Tovak_Game_Server::GetClients() : Tovak_Game_Client::GetClients();
    const auto fnEntry = [&]( int iSlot ) {
        xRecord.FieldAs<int16_t>( m_aiKillsOf[iSlot] );
        xRecord.FieldAs<int16_t>( m_aiDeathsBy[iSlot] );
    };

    // When writing, this number must match the entries that the loop below writes, one for each
    // slot with a registered GUID.
    const uint32_t uEntries = xRecord.Count( xClients.GetNumberOfClients(), STATS_PLAYER_ENTRY_SIZE );
    if ( xRecord.IsReading() )
    {
        for ( uint32_t uEntry = 0; uEntry < uEntries; ++uEntry )
        {
            const int iSlot = xClients.FindClientIndex( xRecord.Read<uint32_t>(), true );
            // An unknown player's two counts still have to be passed over, or the next GUID would
            // be read from the wrong place.
            if ( MIREO_VERIFY( iSlot >= 0, "Guid in saved situation doesn't exist on loading" ) )
                fnEntry( iSlot );
            else
                xRecord.Skip( 2 * sizeof( int16_t ) );
        }
    }
    else
    {
        for ( int iSlot = 0; iSlot < TOVAK_MAX_CLIENTS; ++iSlot )
        {
            if ( xClients.GetClientGuid( iSlot ) == MIREO_GUID_UNREGISTERED )
                continue;
            xRecord.Write( xClients.GetClientGuid( iSlot ) );
            fnEntry( iSlot );
        }
    }
    // The entry for all who aren't players has no GUID and isn't in the count, so it stands behind
    // the list in both directions.
    fnEntry( NOT_A_PLAYER );
}

// ---- The clock

void Tovak_Stats::StartMissionTimer()
{
    const uint32_t uTime = Stats_GetNow();
    MIREO_ASSERT( ( uTime & TOVAK_STATS_TIME_MASK ) == uTime, "Time out of range" );
    // Also restarts a clock that has been stopped, because the old flags are not kept.
    m_uClock = ( uTime & TOVAK_STATS_TIME_MASK ) | STATS_CLOCK_STARTED;
}

void Tovak_Stats::StopMissionTimer()
{
    // A clock that was never started is left at 0. Otherwise the start is replaced by the time
    // taken: started at 40 and stopped at 100, it holds 60 from then on, and later calls of
    // GetMissionTime no longer depend on the present time.
    if ( !( m_uClock & STATS_CLOCK_STARTED ) )
        m_uClock = 0;
    else if ( MIREO_VERIFY( IsMissionTimerRunning(), "Level has already ended - cannot log time taken twice" ) )
        m_uClock = Stats_TurnClock( m_uClock ) | STATS_CLOCK_STOPPED;
}

bool Tovak_Stats::IsMissionTimerRunning() const
{
    return ( m_uClock & ~TOVAK_STATS_TIME_MASK ) == STATS_CLOCK_STARTED;
}

uint32_t Tovak_Stats::GetMissionTime() const
{
    if ( !( m_uClock & STATS_CLOCK_STARTED ) )
        return 0;

    // A running clock gives the time so far, a stopped one the time it has stored; the mask takes
    // off the flags.
    const uint32_t uTime = ( IsMissionTimerRunning() ? Stats_TurnClock( m_uClock ) : m_uClock ) & TOVAK_STATS_TIME_MASK;
    MIREO_ASSERT( uTime < STATS_LONGEST_MISSION, "Time is incorrect" );
    return uTime;
}

// ---- Events

void Tovak_Stats::CountShot( Tovak_Item_Type eItem )
{
    if ( Stats_IsGun( eItem ) )
        ++m_aiCounters[SHOTS];
}

// Returns true only if the target is dead after this hit. A hit that merely wounds counts for guns
// alone, while a kill counts for every weapon.
bool Tovak_Stats::RegisterHit( Tovak_Item_Type eItem, uint32_t uTarget, Tovak_Body_Region eRegion, bool bScoring )
{
    if ( !MIREO_VERIFY( m_bServer, "Cannot add events on client stats" ) )
        return false;

    const Tovak_ServerEntity_Player* const pxOwner = Tovak_ServerEntity_Player::FindByGuid( m_uOwner );
    const Tovak_ServerEntity_Human* const pxTarget = Tovak_ServerEntity_Human::FindByGuid( uTarget );
    if ( !pxOwner || !pxTarget )
        return false;

    if ( Stats_IsGun( eItem ) )
        CountGunHit( eRegion );
    if ( !pxTarget->IsDestroyed() )
        return false;

    ++m_aiCounters[KILLS];
    // A kill without an item still counts as a kill, but is entered under no weapon and raises no
    // complaint.
    if ( eItem != TOVAK_ITEM_NULL && MIREO_VERIFY( eItem > 0 && eItem < TOVAK_NUMBER_OF_ITEM_TYPES, "Bad index" ) )
        ++m_aiKillsByItem[eItem];
    if ( Tovak_Score_Rules::IsSilentWeapon( eItem ) )
        ++m_aiCounters[SILENT_KILLS];
    if ( int32_t* const piKills = Stats_FindEntry( m_aiKillsOf, *pxTarget, true ) )
        ++*piKills;

    if ( bScoring )
    {
        // The sign comes from the rules and goes to the player's score and to his team alike. Only
        // a positive one lengthens the streak; a negative one doesn't end it, as only his own
        // death does that.
        const int iSign = Tovak_Score_Rules::JudgeKill( *pxOwner, *pxTarget ).m_iSign;
        AddScore( iSign );
        m_iStreak += iSign > 0;
        Tovak_Score_Rules::AddTeamFrags( *pxOwner, iSign );
    }
    return true;
}

void Tovak_Stats::CountGunHit( Tovak_Body_Region eRegion )
{
    // Counted before the region is looked at, so a hit that belongs to no region still adds to the
    // total. Left and right limbs share one counter.
    ++m_aiCounters[HITS];
    switch ( eRegion )
    {
    case TOVAK_BODY_REGION_HEAD: ++m_aiCounters[HEAD_HITS]; break;
    case TOVAK_BODY_REGION_TORSO: ++m_aiCounters[TORSO_HITS]; break;
    case TOVAK_BODY_REGION_LEFT_ARM:
    case TOVAK_BODY_REGION_RIGHT_ARM: ++m_aiCounters[ARM_HITS]; break;
    case TOVAK_BODY_REGION_LEFT_LEG:
    case TOVAK_BODY_REGION_RIGHT_LEG: ++m_aiCounters[LEG_HITS]; break;
    case TOVAK_NUM_BODY_REGIONS: break;
    default: MIREO_FAIL( "Unknown body part, please update this switch" );
    }
}

void Tovak_Stats::ScoreHit( const Tovak_ImpactData& xImpact, uint32_t uTarget, Tovak_Body_Region eRegion )
{
    // The statistics of a networked server are turned away here, since those matches keep their
    // score in Tovak_MP_Stats.
    if ( MIREO_VERIFY( !m_bServer || !Tovak_Game_Mode::IsGameNetworked(), "This shouldn't happen" ) )
        RegisterHit( xImpact.m_eWeaponType, uTarget, eRegion, true );
}

void Tovak_Stats::TakeHit( uint32_t uAttacker )
{
    const Tovak_ServerEntity_Player* const pxOwner = Tovak_ServerEntity_Player::FindByGuid( m_uOwner );
    if ( !MIREO_VERIFY( m_bServer, "Cannot add hits on client" ) || !pxOwner )
        return;

    ++m_aiCounters[TIMES_HIT];
    if ( !pxOwner->IsDestroyed() )
        return;

    Tovak_Score_Rules::AddTeamDeath( *pxOwner );
    ++m_aiCounters[DEATHS];
    m_iStreak = 0;
    // The death has been counted by now, even if the attacker can't be found; then just the entry
    // that says who caused it is left out.
    const Tovak_ServerEntity_PhysicalObject* const pxAttacker = Tovak_ServerEntity_PhysicalObject::FindByGuid( uAttacker );
    if ( int32_t* const piDeaths = pxAttacker ? Stats_FindEntry( m_aiDeathsBy, *pxAttacker, false ) : nullptr )
        ++*piDeaths;
}

void Tovak_Stats::DogtagTaken( const Tovak_ServerEntity_PhysicalObject& xObject )
{
    if ( !m_bServer || !MIREO_VERIFY( !Tovak_Game_Mode::IsGameNetworked(), "This shouldn't happen" ) )
        return;

    ++m_aiCounters[DOGTAGS];
    // The tag counts for this player alone, but its points may go to several. Each gets them
    // through his own statistics, and one without a slot is passed over.
    Tovak_Score_Rules::ShareDogtagPoints( m_uOwner, xObject, []( uint32_t uPlayer, bool /*bTaker*/, int iPoints ) {
        if ( Tovak_Stats* const pxStats = Tovak_Score_System::GetStats( uPlayer ) )
            pxStats->AddScore( iPoints );
    } );
}

void Tovak_Stats::AddAssassinationScore( int iPoints )
{
    MIREO_ASSERT( Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_ASSASSINATION, "Not in assassination game mode." );
    AddScore( iPoints );
}

// ---- Questions

Tovak_Item_Type Tovak_Stats::GetItemWithMostKills() const
{
    // Among equals the lowest item number wins, and without any kills the answer is item 0.
    return static_cast<Tovak_Item_Type>( std::ranges::max_element( m_aiKillsByItem ) - m_aiKillsByItem.begin() );
}

float Tovak_Stats::GetShareOfShots( Counter eCounter ) const
{
    const auto fShots = static_cast<float>( Get( SHOTS ) );
    // With 20 shots and 5 head hits the share is 0.25. Without shots it is 0, which avoids a
    // division by zero, and more hits than shots still give no more than 1.
    return fShots > 0.0f ? std::clamp( static_cast<float>( Get( eCounter ) ) / fShots, 0.0f, 1.0f ) : 0.0f;
}
