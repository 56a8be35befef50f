// The human's part of a record: his own fields, then what he wears, then the actor's part. Only the newest version is written.

#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Ai/Tovak_AI_Tuning.h"
#include "Animation/Tovak_Animation_Table.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "LoadAndSave/Tovak_PackedFields.h"
#include "Weapons/Tovak_Attachment_Server.h"
#include "Weapons/Tovak_Weapon_System.h"

#include <utility>

namespace
{
// The layout of each version is fixed once records exist. A change to it needs a new number here,
// one more entry in s_aiHumanFlagBitsByVersion, and a branch that still reads the layouts from 9
// on.
constexpr uint32_t HUMAN_RECORD_VERSION = 12;
constexpr uint32_t HUMAN_RECORD_VERSION_PACKED = 12;
constexpr uint32_t HUMAN_RECORD_VERSION_WITH_FADE = 11;
constexpr uint32_t HUMAN_RECORD_VERSION_WITH_WAYPOINT = 10;
constexpr uint32_t HUMAN_RECORD_OLDEST_VERSION = 9;

// Indexed by version minus 9: version 9 has 19 flags, 10 has 23, 11 has 24 and 12 has 25. Counted
// in the order of FlagFields, the 19th is m_bFallDamagePending, the 24th m_bFadingOut and the 25th
// m_bBleedRequested.
constexpr int s_aiHumanFlagBitsByVersion[] = { 19, 23, 24, 25 }; // from the oldest on
static_assert( std::size( s_aiHumanFlagBitsByVersion ) == HUMAN_RECORD_VERSION - HUMAN_RECORD_OLDEST_VERSION + 1 );
}

// What has to be checked, or put in force, once the rest is known.
struct Tovak_ServerEntity_Human::Looks
{
    // Plain ints, so that a number out of range can be held and checked before it becomes an enum.
    int m_iSkin;
    int m_iVariant;
    int m_iPosture;
};

void Tovak_ServerEntity_Human::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( HUMAN_RECORD_VERSION );
    if ( xRecord.HasFailed() )
        return;

    MIREO_ASSERT( uVersion <= HUMAN_RECORD_VERSION, "Bad chunk version" );
    // This also keeps the table index further down in bounds: for version 8 the unsigned 8 - 9
    // would wrap round.
    if ( !MIREO_VERIFY( uVersion >= HUMAN_RECORD_OLDEST_VERSION && uVersion <= HUMAN_RECORD_VERSION, "Unknown version number" ) )
        return xRecord.Fail();

    // Filled from the man as he is, so that writing has something to put out. In reading the
    // values are replaced, and reach him only through TakeLooks.
    Looks xLooks = { m_eCharacterType, m_iCharacterVariant, m_ePosture };
    if ( uVersion >= HUMAN_RECORD_VERSION_PACKED )
        PackedFields( xRecord, xLooks );
    else
        OldFields( xRecord, uVersion, xLooks );
    FlagFields( xRecord, s_aiHumanFlagBitsByVersion[uVersion - HUMAN_RECORD_OLDEST_VERSION] );
    m_pxAttachment->Fields( xRecord );
    Tovak_ServerEntity_Actor::Fields( xRecord );
    // Writing ends here. So does a failed read, before its looks are put in force, though other
    // fields may already stand in his members.
    if ( !xRecord.IsReading() || xRecord.HasFailed() )
        return;

    TakeLooks( xLooks );
    CompleteAsRead();
    // Version 9 holds neither m_iCurrentWaypoint nor m_bTrackingWaypoint, which is the 20th flag.
    if ( uVersion >= HUMAN_RECORD_VERSION_WITH_WAYPOINT )
        FindWaypointAsRead();
}

// The order of the calls, their types and their limits are the layout itself, so none may change
// without a new version.
void Tovak_ServerEntity_Human::PackedFields( Mireo_RecordCursor& xRecord, Looks& xLooks )
{
    for ( uint32_t* const puGuid : { &m_uHostageGuid, &m_uSecondHostageGuid, &m_uCarriedCorpseGuid, &m_uCarriedByGuid } )
        Tovak_PackedGuid( xRecord, *puGuid );
    Tovak_PackedVector( xRecord, m_xPuppetVelocity, -64, 63 );
    Tovak_PackedInt<int16_t>( xRecord, m_iCurrentWaypoint );
    Tovak_PackedInt<int16_t>( xRecord, xLooks.m_iSkin );
    Tovak_PackedInt<int8_t>( xRecord, xLooks.m_iVariant );
    xRecord.FieldAs<uint8_t>( xLooks.m_iPosture );
    // One byte has 256 values: spread evenly over 0 to 7 they lie about 0.027 apart, over 0 to 127
    // about 0.5. A field that outgrows its limits needs wider ones.
    Tovak_PackedFloat<uint8_t>( xRecord, m_fRouteRequestTimer, 0, 7 );
    Tovak_PackedFloat<uint8_t>( xRecord, m_xFall.m_fFallDamage, 0, 127 );
    Tovak_PackedFloat<uint8_t>( xRecord, m_xFall.m_fFallSpeedReference, 0, 127 );
    Tovak_PackedFloat<uint8_t>( xRecord, m_fFadeOutTime, -32, 31 );
}

// Serves versions 9 to 11, whose looks come first and whose later additions come last. A field
// that the version lacks keeps the value it had.
void Tovak_ServerEntity_Human::OldFields( Mireo_RecordCursor& xRecord, uint32_t uVersion, Looks& xLooks )
{
    xRecord.Field( xLooks.m_iSkin, xLooks.m_iVariant, xLooks.m_iPosture, m_uHostageGuid, m_uSecondHostageGuid,
                   m_fRouteRequestTimer, m_uCarriedCorpseGuid, m_uCarriedByGuid, m_xPuppetVelocity, m_xFall.m_fFallDamage,
                   m_xFall.m_fFallSpeedReference );
    if ( uVersion >= HUMAN_RECORD_VERSION_WITH_WAYPOINT )
        xRecord.Field( m_iCurrentWaypoint );
    if ( uVersion >= HUMAN_RECORD_VERSION_WITH_FADE )
        xRecord.Field( m_fFadeOutTime );
}

// A flag is known only by its place in the list, so new ones go at the end. The nullptr holds the
// sixth place, and those behind it keep theirs.
void Tovak_ServerEntity_Human::FlagFields( Mireo_RecordCursor& xRecord, int iBitsPresent )
{
    const auto fnShows = [this]( Tovak_BehaviourFlag eFlag ) { return &m_abBehaviourFlag[eFlag]; };
    // clang-format off
    Tovak_PackedFlags<uint32_t>( xRecord, {
        fnShows( TOVAK_BEHAVIOUR_COVER_LEFT ), fnShows( TOVAK_BEHAVIOUR_COVER_RIGHT ), fnShows( TOVAK_BEHAVIOUR_WEAPON_RAISED ),
        fnShows( TOVAK_BEHAVIOUR_HANDS_UP ), &m_bHostageSlotSwap, nullptr, &m_bInVehicle, &m_bRouteNotEnded,
        fnShows( TOVAK_BEHAVIOUR_BINOCULARS ), fnShows( TOVAK_BEHAVIOUR_SENTRY ), fnShows( TOVAK_BEHAVIOUR_FACE_ANGRY ),
        fnShows( TOVAK_BEHAVIOUR_FACE_SCARED ), fnShows( TOVAK_BEHAVIOUR_FACE_SURPRISED ), fnShows( TOVAK_BEHAVIOUR_FACE_GLOATING ),
        fnShows( TOVAK_BEHAVIOUR_FACE_SUSPICIOUS ), fnShows( TOVAK_BEHAVIOUR_FACE_PAIN ),
        &m_xFall.m_bInAir, &m_xFall.m_bFallingFar, &m_xFall.m_bFallDamagePending, &m_bTrackingWaypoint,
        fnShows( TOVAK_BEHAVIOUR_AIMING_HIGH ), fnShows( TOVAK_BEHAVIOUR_LEANING ), &m_bPlayingLandAnim, &m_bFadingOut,
        &m_bBleedRequested }, iBitsPresent );
    // clang-format on
}

void Tovak_ServerEntity_Human::TakeLooks( const Looks& xLooks )
{
    // A bad skin or variant is reported and dropped, and he keeps the one he had. NO_VARIANT
    // passes as a variant, but TOVAK_SKIN_NULL doesn't pass as a skin.
    if ( MIREO_VERIFY( xLooks.m_iSkin > TOVAK_SKIN_NULL && xLooks.m_iSkin < TOVAK_NUM_SKIN_TYPES, "Invalid Skin type." ) )
        m_eCharacterType = Tovak_Skin_Type{ xLooks.m_iSkin };
    if ( MIREO_VERIFY( xLooks.m_iVariant >= NO_VARIANT && xLooks.m_iVariant < NUM_VARIANTS, "Invalid character variant" ) )
        m_iCharacterVariant = xLooks.m_iVariant;

    // Only now: the parts that follow his own hold the prone lock, and a box that may be another posture's.
    ForcePosture( xLooks.m_iPosture );
    m_pxAttachment->RandomiseAttachments( !Tovak_Core_Save_Data::IsRestoringSavedGame() );
}

void Tovak_ServerEntity_Human::CompleteAsRead()
{
    // Only a player keeps the leaning flag that was read.
    m_abBehaviourFlag[TOVAK_BEHAVIOUR_LEANING] &= IsPlayer();
    // The flag is lowered first, so StartFadeOut finds no fade under way and begins one with the
    // time that was read.
    if ( std::exchange( m_bFadingOut, false ) )
        StartFadeOut( m_fFadeOutTime );

    // Other code selects empty hands outright, as when a wounded man puts his gun away, so he must
    // own them.
    if ( Tovak_Weapon_System* const pxWeapons = GetWeaponSystem();
         pxWeapons && pxWeapons->GetNumber( TOVAK_ITEM_EMPTYHANDS ) == 0 )
        pxWeapons->AddItems( TOVAK_ITEM_EMPTYHANDS, 1 );
    // While this is null a dead NPC keeps hold of his weapon, for LetGoOfWeapon waits for it.
    if ( IsDestroyed() && m_eDeathAnimToPlay == TOVAK_ANIM_NULL )
        m_eDeathAnimToPlay = Tovak_Animation_Table::GetRandomDeathAnim();
}

// Waypoints leave gaps, and a player stands wherever he likes. But where no route begins a soldier is stuck.
void Tovak_ServerEntity_Human::FindWaypointAsRead()
{
    using Navigation = Mireo_AI_Navigation_System;
    StartTrackingWaypoint();
    // This only reports him and doesn't move him. The search for a waypoint stands last, so it
    // runs only for a living soldier on foot who tracks none.
    if ( !m_bTrackingWaypoint && !IsPlayer() && !IsDestroyed() && !m_bInVehicle && Navigation::GetNumWaypoints() > 0 &&
         Navigation::FindNearestWaypoint( GetPosition(), Tovak_AI_Tuning::OFF_WAYPOINT_RANGE ) == NO_WAYPOINT )
        Mireo_DebugPrintf( "Human %d is not inside a waypoint\n", m_uGuid );
}
