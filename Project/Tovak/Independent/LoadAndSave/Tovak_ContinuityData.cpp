/*
 * Carries the players' state from one mission into the next, on the server only. Capture copies
 * health, posture and the recorded bytes of weapons, stats and fame out of the living player
 * objects; Apply puts them into the players of the next mission. In between, the data can go
 * through a save with WriteChunk and ReadChunk, together with the game's options. One Fields
 * function serves for both reading and writing, so the order of its calls is the layout of the
 * record.
 */
#include "LoadAndSave/Tovak_ContinuityData.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_System.h"
#include "Game/Tovak_Record_Parts.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "Network/Mireo_Network.h"
#include "Scoring/Tovak_PointsOfFame.h"
#include "Scoring/Tovak_Stats.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
constexpr uint32_t CONTINUITY_VERSION = 0;
constexpr uint32_t CONTINUITY_OPTIONS_MARKER = 0x6F88F583;
constexpr uint32_t CONTINUITY_TRAILER = 0x544E4F43;
constexpr uint32_t CONTINUITY_PLAYER_TRAILER = 0x52594C50;

// Capture drops a buffer above its limit and loading skips one, so a limit must grow along with
// the record that it bounds.
constexpr size_t MAX_INVENTORY_BYTES = 576;
constexpr size_t MAX_STATS_BYTES = 228;
constexpr size_t MAX_FAME_BYTES = 964;

// Without an object the result is empty, which Continuity_Restore takes as nothing to restore.
template <class T> std::vector<uint8_t> Continuity_Store( T* pxObject )
{
    std::vector<uint8_t> aucBytes;
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucBytes );
    if ( pxObject )
        pxObject->Fields( xWriter );
    return aucBytes;
}

// Empty bytes leave the object as it is. They come from an object that was not there or from a
// buffer that was too big.
template <class T> void Continuity_Restore( T& xObject, const std::vector<uint8_t>& aucBytes )
{
    if ( aucBytes.empty() )
        return;

    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
    xObject.Fields( xReader );
    MIREO_ASSERT( !xReader.HasFailed(), "What a player has brought along is damaged" );
}

// Under the GUID that he has now.
template <class T> void Continuity_RestoreScores( T* pxScores, const std::vector<uint8_t>& aucBytes, uint32_t uPlayer )
{
    if ( !MIREO_VERIFY( pxScores, "Score system not intialised" ) )
        return;

    Continuity_Restore( *pxScores, aucBytes );
    // Comes after the restoring, so that an owner read from the bytes cannot remain, and also when
    // there was nothing to restore.
    pxScores->SetOwner( uPlayer );
}

// The size has been read already. When it is too big the bytes are still passed over, so that the
// next field is read from its right place; the buffer stays as it was and the rest of the player
// is kept.
void Continuity_BufferField( Mireo_RecordCursor& xRecord, std::vector<uint8_t>& aucBytes, uint32_t uSize, size_t uMostBytes )
{
    if ( MIREO_VERIFY( uSize <= uMostBytes, "Stored buffer is too big to load" ) )
        xRecord.Array( aucBytes, uSize );
    else
        xRecord.Skip( uSize );
}
}

void Tovak_ContinuityData::Player::Capture( const Tovak_ServerEntity_Player& xPlayer )
{
    m_uGuid = xPlayer.GetGuid();
    m_fHealth = xPlayer.GetHealth();
    m_iPosture = xPlayer.GetPosture();
    m_aucInventory = Continuity_Store( xPlayer.GetWeaponSystem() );
    m_aucStats = Continuity_Store( xPlayer.GetStats() );
    m_aucFame = Continuity_Store( xPlayer.GetPointsOfFame() );

    // A buffer that is too big is given up as a whole, since part of a record could not be read
    // back. An inventory of 577 bytes is cleared, one of 576 is kept, and the player's other
    // values are not affected.
    if ( !MIREO_VERIFY( m_aucInventory.size() <= MAX_INVENTORY_BYTES,
                        "Inventory buffer has grown too big - update the define here." ) )
        m_aucInventory.clear();
    if ( !MIREO_VERIFY( m_aucStats.size() <= MAX_STATS_BYTES, "Stats buffer has grown too big - update the define here." ) )
        m_aucStats.clear();
    if ( !MIREO_VERIFY( m_aucFame.size() <= MAX_FAME_BYTES, "POF buffer has grown too big - update the define here." ) )
        m_aucFame.clear();
}

void Tovak_ContinuityData::Player::Apply( Tovak_ServerEntity_Player& xPlayer ) const
{
    if ( MIREO_VERIFY( xPlayer.GetWeaponSystem(), "No weapon system" ) )
        Continuity_Restore( *xPlayer.GetWeaponSystem(), m_aucInventory );

    // One of two who has fallen starts afresh: he could never play the mission, nor any restart of it.
    if ( m_fHealth > 0.0f )
        xPlayer.SetHealth( m_fHealth );

    // The posture is set on two objects, the server's player and the local one with the same GUID.
    // If the local one is not found, that is reported and the scores are still restored.
    if ( m_iPosture != TovakPosture_Standing )
    {
        xPlayer.SetPosture( m_iPosture, false );
        if ( Tovak_PlayerEntity* const pxLocal = Tovak_Game_Core::FindPlayerByGuid( xPlayer.GetGuid() );
             MIREO_VERIFY( pxLocal, "Player not found!" ) )
            pxLocal->SetPosture( static_cast<TovakPosture>( m_iPosture ) );
    }
    Continuity_RestoreScores( xPlayer.GetStats(), m_aucStats, xPlayer.GetGuid() );
    Continuity_RestoreScores( xPlayer.GetPointsOfFame(), m_aucFame, xPlayer.GetGuid() );
}

// The three sizes stand together before health and posture, and the buffers follow later in the
// same order. Moving a call changes the layout for saves that already exist.
void Tovak_ContinuityData::Player::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Version( CONTINUITY_VERSION ) <= CONTINUITY_VERSION, "Unrecognised chunk version" ) )
        return xRecord.Fail();

    xRecord.Field( m_uGuid );
    const uint32_t uInventorySize = xRecord.Count( m_aucInventory.size(), 1 );
    const uint32_t uStatsSize = xRecord.Count( m_aucStats.size(), 1 );
    const uint32_t uFameSize = xRecord.Count( m_aucFame.size(), 1 );
    xRecord.Field( m_fHealth );
    // Kept within the enum's values, because Apply casts it to TovakPosture.
    Tovak_BoundedField( xRecord, m_iPosture, 0, TovakPosture_Count - 1 );
    Continuity_BufferField( xRecord, m_aucInventory, uInventorySize, MAX_INVENTORY_BYTES );
    Continuity_BufferField( xRecord, m_aucStats, uStatsSize, MAX_STATS_BYTES );
    Continuity_BufferField( xRecord, m_aucFame, uFameSize, MAX_FAME_BYTES );
    // A wrong trailer shows that the fields before it were not read with the layout they were
    // written in, so the whole record is failed.
    if ( !MIREO_VERIFY( xRecord.Marker( CONTINUITY_PLAYER_TRAILER ), "Trailer check failed" ) )
        xRecord.Fail();
}

void Tovak_ContinuityData::Capture()
{
    if ( !Mireo_Network::IsServer() )
        return;

    *this = {};
    // Without a direct next mission no players are stored, and Apply then has nothing to do.
    m_eNextMission = Tovak_Mission_System::GetDirectNextMission();
    const int iPlayers = Tovak_ServerEntity_Player::s_xPlayerList.GetCount();
    // The mission is tested first, so that its absence ends the work without a report about
    // players.
    if ( m_eNextMission == TOVAK_MISSION_NULL || !MIREO_VERIFY( iPlayers > 0, "No players found" ) ||
         !MIREO_VERIFY( iPlayers <= TOVAK_MAX_CLIENTS, "More players than client histories" ) )
        return;

    Tovak_ServerEntity_Player::s_xPlayerList.ForEach(
        [this]( const Tovak_ServerEntity_Player& xPlayer ) { m_axPlayers.emplace_back().Capture( xPlayer ); } );
}

// What was stored is kept after use, so that it can be applied again when the same mission is
// restarted. It is thrown away when another mission is current.
void Tovak_ContinuityData::Apply()
{
    if ( !Mireo_Network::IsServer() || m_axPlayers.empty() )
        return;
    if ( m_eNextMission != Tovak_Mission_System::GetCurrentMission() )
    {
        *this = {};
        return;
    }

    // Another session may have given out other GUIDs, but in the same order.
    uint32_t uFirstNow = UINT32_MAX;
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach(
        [&]( const Tovak_ServerEntity_Player& xPlayer ) { uFirstNow = std::min( uFirstNow, xPlayer.GetGuid() ); } );
    // Still at its starting value when there are no players in the list.
    if ( !MIREO_VERIFY( uFirstNow != UINT32_MAX, "No player guid" ) )
        return;

    // The lowest GUIDs of both sessions are matched and the others follow at the same distance:
    // stored 5 and 6 with 9 as the lowest now give an offset of 4, so 9 and 10. If the new ones
    // are lower, the unsigned difference wraps and the addition below wraps back: from 9 to 5
    // works as well.
    const uint32_t uOffset = uFirstNow - std::ranges::min_element( m_axPlayers, {}, &Player::m_uGuid )->m_uGuid;
    for ( const Player& xStored : m_axPlayers )
    {
        Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( xStored.m_uGuid + uOffset );
        // A player who is not found is reported and passed over; the others still get their state.
        if ( MIREO_VERIFY( pxPlayer, "Couldn't find player" ) )
            xStored.Apply( *pxPlayer );
    }
}

bool Tovak_ContinuityData::WriteChunk( Mireo_SaveBlock& xBlock, const Tovak_Game_Mode_Data& xGame )
{
    // Fields needs a game that it may change, since it also reads, so a constant one is copied
    // first.
    Tovak_Game_Mode_Data xCopy = xGame;
    return xBlock.AddChunk( CHUNK_TAG, 0, [&]( Mireo_RecordCursor& xRecord ) { Fields( xRecord, xCopy ); } );
}

bool Tovak_ContinuityData::ReadChunk( Mireo_RecordCursor& xBody, Tovak_Game_Mode_Data& xGame )
{
    // Everything is read into temporaries and taken over only at the end, so a failed read changes
    // neither this object nor xGame. The copy of the game starts with the present options, which
    // stay if the record has none.
    Tovak_ContinuityData xRead;
    Tovak_Game_Mode_Data xReadGame = xGame;
    if ( !xRead.Fields( xBody, xReadGame ) ||
         !MIREO_VERIFY( xReadGame.GetGameModeType() == xGame.GetGameModeType(), "The save is of another game mode" ) )
        return false;

    *this = std::move( xRead );
    xGame = xReadGame;
    return true;
}

bool Tovak_ContinuityData::Fields( Mireo_RecordCursor& xRecord, Tovak_Game_Mode_Data& xGame )
{
    if ( !MIREO_VERIFY( xRecord.Version( CONTINUITY_VERSION ) <= CONTINUITY_VERSION, "Unrecognised chunk version" ) )
        return false;

    auto iPlayers = static_cast<int32_t>( m_axPlayers.size() );
    // When writing, the flag tells whether players follow. When reading, it is replaced by the
    // stored one, and without it the count is not used.
    bool bValid = iPlayers > 0;
    xRecord.Field( iPlayers, m_eNextMission );
    xRecord.ByteFlag( bValid );
    // Fills the one-byte flag up to four bytes.
    xRecord.Skip( 3 );
    if ( bValid )
    {
        // The count may come from a save, so it is checked before it decides how many players are
        // read.
        if ( !MIREO_VERIFY( iPlayers > 0 && iPlayers <= TOVAK_MAX_CLIENTS, "More players than client histories" ) )
            return false;
        xRecord.Array( m_axPlayers, iPlayers );
    }

    // Options are always written, but a record without them can be read too: if the next value is
    // not their marker, nothing is consumed and the trailer is expected there.
    if ( !xRecord.IsReading() )
    {
        xRecord.Write( CONTINUITY_OPTIONS_MARKER );
        Tovak_Game_Options::WriteCompactRecord( xRecord, xGame );
    }
    else if ( xRecord.Peek<uint32_t>() == CONTINUITY_OPTIONS_MARKER )
    {
        // Peek has not moved the cursor, so the marker must be passed over before the options are
        // read.
        xRecord.Skip( sizeof( CONTINUITY_OPTIONS_MARKER ) );
        if ( !Tovak_Game_Options::ReadCompactRecord( xRecord, xGame ) )
            return false;
    }
    return MIREO_VERIFY( xRecord.Marker( CONTINUITY_TRAILER ), "Trailer check failed" );
}
