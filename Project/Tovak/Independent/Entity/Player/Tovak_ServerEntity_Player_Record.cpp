/*
 * Saves and restores a player's state, using the same functions for both directions so that order
 * and sizes stay alike. Fields checks the version and then passes the cursor through his own
 * fields, the scores, the corpse director and the base class; that order is the layout of the
 * record. ReadChunk runs the reading and afterwards rebuilds what depends on the values.
 */
#include "Entity/Player/Tovak_ServerEntity_Player.h"

#include "Director/Tovak_Director.h"
#include "Interface/Tovak_Auto_Targeting_System.h"
#include "Network/Tovak_Msg_Player_Commands.h"
#include "Scoring/Tovak_PointsOfFame.h"
#include "Scoring/Tovak_Stats.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

namespace
{
// The numbers are compared by order, so a new version must get a higher one than all before it.
enum ServerPlayer_Version : uint32_t
{
    SERVER_PLAYER_VERSION_FIRST,
    SERVER_PLAYER_VERSION_BEFORE_DIRECTOR,
    SERVER_PLAYER_VERSION
};

// Places in the word of flags.
enum ServerPlayer_SavedFlag
{
    SAVED_FIRST_PERSON,
    SAVED_READY,
    SAVED_PRIMARY_USE,
    SAVED_FIRST_UPDATE_DONE,
    SAVED_HUD_ICON,
    SAVED_FACING_PENDING,
    SAVED_LIMITED_TURN,
    SAVED_REVIVE_REQUESTED,
    SAVED_HUD_ICON_BLINKS,
    SAVED_LEAN_LEFT,
    SAVED_LEAN_RIGHT,
    SAVED_LEANING,
    // Place 6 held the blinking icon in the first version and holds the limited turn now.
    // FlagFields picks the meaning by version.
    SAVED_FIRST_VERSIONS_BLINK = SAVED_LIMITED_TURN
};

constexpr float SAVED_MOST_SPEED = 20.0f; // twice what he can reach
}

void Tovak_ServerEntity_Player::ReadChunk( Mireo_RecordCursor& xRecord )
{
    m_pxWeaponSystem->GetInventory().SetPointer( TOVAK_PTR_NEXT, TOVAK_ITEM_NULL );
    Tovak_ServerEntity_Human::ReadChunk( xRecord );
    if ( xRecord.HasFailed() )
        return;

    // Visibility is the reverse of concealment: 0.3 concealed continues from 0.7 visible. This
    // needs the value that OwnFields has already limited.
    if ( m_bFirstUpdateDone )
        m_xVisibility.ContinueFrom( 1.0f - m_fConcealment );
    SetHiddenModeFlags( m_uHiddenModes );
    m_pxWeaponSystem->RequestInventorySync();
    Begin();
}

void Tovak_ServerEntity_Player::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( SERVER_PLAYER_VERSION );
    // A record from a later version has a layout unknown here, so reading stops before any field
    // is touched.
    if ( !MIREO_VERIFY( uVersion <= SERVER_PLAYER_VERSION, "Invalid Chunk Version" ) )
        return xRecord.Fail();

    OwnFields( xRecord, uVersion );
    ScoreFields( xRecord );
    if ( uVersion > SERVER_PLAYER_VERSION_BEFORE_DIRECTOR )
        m_pxCorpseDirector->Fields( xRecord );
    Tovak_ServerEntity_Human::Fields( xRecord );
}

void Tovak_ServerEntity_Player::OwnFields( Mireo_RecordCursor& xRecord, uint32_t uVersion )
{
    xRecord.Field( m_fProneStillTime, m_fAimPitch, m_fFacingSentTime, m_fTimeBombDelay, m_iNextObstacleProbe, m_fShadowAmount );
    if ( uVersion == SERVER_PLAYER_VERSION_FIRST )
        xRecord.Skip( sizeof( uint32_t ) );
    xRecord.Field( m_fConcealment, m_xMove.m_xWalking, m_xLastVelocity, m_uHiddenModes );
    FlagFields( xRecord, uVersion );

    // The bitset travels as one byte: filled here for writing, and copied back below after
    // reading.
    uint8_t ucObstacles = static_cast<uint8_t>( m_xObstacles.to_ulong() );
    xRecord.Field( m_xMove.m_eWallHug, ucObstacles );
    xRecord.Skip( sizeof( uint16_t ) );
    if ( !xRecord.IsReading() )
        return;

    m_xObstacles = ucObstacles;
    // From here on only reading is concerned: values from a record are brought into range before
    // anything uses them.
    m_iNextObstacleProbe = std::clamp( m_iNextObstacleProbe, 0, NUM_OCTANTS - 1 );
    m_fAimPitch = std::clamp( m_fAimPitch, -Tovak_Msg_Player_Commands::MAX_PITCH, Tovak_Msg_Player_Commands::MAX_PITCH );
    m_fShadowAmount = std::clamp( m_fShadowAmount, 0.0f, 1.0f );
    m_fConcealment = std::clamp( m_fConcealment, 0.0f, 1.0f );
    if ( m_xMove.m_eWallHug >= TovakWallHug_Count )
        m_xMove.m_eWallHug = TovakWallHug_None;
    // The test is turned round so that a speed that is not a number fails it too and is set to
    // zero, just like one of 25.
    if ( !( m_xMove.m_xWalking.Magnitude() < SAVED_MOST_SPEED ) )
        m_xMove.m_xWalking = {};
}

// A facing that was pending is not read back: its time is of a clock that has started again.
void Tovak_ServerEntity_Player::FlagFields( Mireo_RecordCursor& xRecord, uint32_t uVersion )
{
    // The pairs hold references to the members, so one table serves for writing and reading; being
    // const does not stop the flags from being set through it.
    const std::pair<int, bool&> axPlainFlags[] = {
        { SAVED_FIRST_PERSON, m_bFirstPerson },
        { SAVED_READY, m_bReady },
        { SAVED_PRIMARY_USE, m_bPrimaryUse },
        { SAVED_FIRST_UPDATE_DONE, m_bFirstUpdateDone },
        { SAVED_HUD_ICON, m_bHudIcon },
        { SAVED_REVIVE_REQUESTED, m_bReviveRequested },
        { uVersion == SERVER_PLAYER_VERSION_FIRST ? SAVED_FIRST_VERSIONS_BLINK : SAVED_HUD_ICON_BLINKS, m_bHudIconBlinks }
    };

    std::bitset<32> xFlags;
    if ( !xRecord.IsReading() )
    {
        for ( const auto& [iPlace, bFlag] : axPlainFlags )
            xFlags[iPlace] = bFlag;
        xFlags[SAVED_FACING_PENDING] = m_bFacingPending;
        xFlags[SAVED_LIMITED_TURN] = m_fLimitedTurnSeconds > 0.0f;
        xFlags[SAVED_LEAN_LEFT] = m_xLean.IsLeft();
        xFlags[SAVED_LEAN_RIGHT] = m_xLean.IsRight();
        xFlags[SAVED_LEANING] = m_xLean.IsLeaning();
        return xRecord.Write( static_cast<uint32_t>( xFlags.to_ulong() ) );
    }

    xFlags = xRecord.Read<uint32_t>();
    for ( const auto& [iPlace, bFlag] : axPlainFlags )
        bFlag = xFlags[iPlace];
    // Only whether the turn was limited is saved, so a player with a moment left gets the full
    // time again. Older records leave the turn time and the lean untouched.
    if ( uVersion > SERVER_PLAYER_VERSION_BEFORE_DIRECTOR )
    {
        m_fLimitedTurnSeconds = xFlags[SAVED_LIMITED_TURN] ? LIMITED_TURN_SECONDS : 0.0f;
        m_xLean.SetFromFlags( xFlags[SAVED_LEANING], xFlags[SAVED_LEAN_LEFT], xFlags[SAVED_LEAN_RIGHT] );
    }
}

void Tovak_ServerEntity_Player::ScoreFields( Mireo_RecordCursor& xRecord )
{
    Tovak_PointsOfFame* const pxFame = GetPointsOfFame();
    Tovak_Stats* const pxStats = GetStats();
    bool bPresent = pxFame && pxStats;
    // When reading, this replaces the value with what the record holds. Scores that are in the
    // record but have nowhere to go make it fail below, since the fields after them would be read
    // from the wrong place.
    xRecord.Flag( bPresent );
    if ( !bPresent )
        return;

    if ( MIREO_VERIFY( pxFame && pxStats, "Chunk not correctly loaded" ) )
        xRecord.Field( *pxFame, *pxStats, *m_pxAimHelp );
    else
        xRecord.Fail();
}
