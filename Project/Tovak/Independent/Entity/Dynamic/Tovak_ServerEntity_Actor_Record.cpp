// The actor's part of a record: his own fields, his patrol points, and then the parts of his weapons, his AI, his director's
// orders and his bases. Only the newest version is written.

#include "Entity/Dynamic/Tovak_ServerEntity_Actor.h"

#include "Ai/Tovak_AI_System.h"
#include "Director/Tovak_Director.h"
#include "LoadAndSave/Tovak_PackedFields.h"
#include "Weapons/Tovak_Weapon_System_MountedGun.h"

namespace
{
constexpr uint32_t ACTOR_RECORD_VERSION = 30;
// Marks where the packed layout starts, so it stays at 30 when the newest version goes up.
constexpr uint32_t ACTOR_RECORD_VERSION_PACKED = 30;
constexpr uint32_t ACTOR_RECORD_VERSION_WITH_DELAY_SCALE = 29;
constexpr uint32_t ACTOR_RECORD_OLDEST_VERSION = 27;
constexpr uint32_t ACTOR_RECORD_FIRST_VERSION_EVER = 20;
constexpr uint32_t ACTOR_RECORD_TRAILER = 76134521;
constexpr uint32_t ACTOR_RECORD_NO_WEAPONS = 0; // in place of the weapon system's version

constexpr double ACTOR_RECORD_MAX_COORDINATE = 2047; // metres, either way
constexpr int ACTOR_RECORD_FRAMES_PER_SECOND = 30;

constexpr uint16_t PATROL_POINT_TAG = 0xB9DF; // the first records had none
constexpr uint16_t PATROL_POINT_VERSION = 2;
constexpr uint16_t PATROL_POINT_VERSION_UNPACKED = 1;
constexpr size_t PATROL_POINT_SIZE = 20;
constexpr double PATROL_POINT_MAX_SECONDS = 63;
constexpr float PATROL_POINT_OLD_MAX_SECONDS = 60.0f;
constexpr int PATROL_POINT_LAST_MODE = 2;

// A byte for -240 to 1035, in steps of 5.
void PackedPercent( Mireo_RecordCursor& xRecord, int& iPercent )
{
    constexpr int MIDDLE = 400, STEP = 5;
    // The division drops the remainder towards 400: 100 gives -60 steps and comes back as 100, 103
    // gives -59 and comes back as 105.
    int iSteps = ( iPercent - MIDDLE ) / STEP;
    Tovak_PackedInt<int8_t>( xRecord, iSteps );
    if ( xRecord.IsReading() )
        iPercent = iSteps * STEP + MIDDLE;
}

int ReadOldPatrolGait( Mireo_RecordCursor& xRecord )
{
    const float fGait = xRecord.Read<float>();
    return fGait == 0.0f ? 0 : fGait == 1.0f ? 1 : PATROL_POINT_LAST_MODE;
}

void ReadOldPatrolPlaceAndTimes( Mireo_RecordCursor& xRecord, Tovak_PatrolPoint& xPoint )
{
    xRecord.Field( xPoint.xPosition, xPoint.fMinTime, xPoint.fMaxTime );
    // Limits each time by itself; 60 seconds also lie within the 63 that a packed point can hold,
    // so the point can be saved again.
    xPoint.fMinTime = std::clamp( xPoint.fMinTime, 0.0f, PATROL_POINT_OLD_MAX_SECONDS );
    xPoint.fMaxTime = std::clamp( xPoint.fMaxTime, 0.0f, PATROL_POINT_OLD_MAX_SECONDS );
}

// Follows the layout of points without a tag, where the animation is an index into the table and
// not a hash. An index outside the table counts as no animation.
void ReadUntaggedPatrolPoint( Mireo_RecordCursor& xRecord, Tovak_PatrolPoint& xPoint )
{
    ReadOldPatrolPlaceAndTimes( xRecord, xPoint );
    xRecord.Field( xPoint.eMoveModeA );
    xPoint.eMoveModeB = ReadOldPatrolGait( xRecord );
    Tovak_PackedFlags<uint32_t>( xRecord, { &xPoint.bPassThrough } );
    xRecord.Skip( sizeof( uint32_t ) );
    xRecord.Field( xPoint.eAnim );
    if ( xPoint.eAnim < 0 || xPoint.eAnim >= TOVAK_NUM_ANIMS )
        xPoint.eAnim = TOVAK_ANIM_NULL;
}

// A mode out of range on either side becomes 2, the last one, not 0.
void CheckPatrolMode( int& eMode )
{
    if ( eMode < 0 || eMode > PATROL_POINT_LAST_MODE )
        eMode = PATROL_POINT_LAST_MODE;
}
}

// Reads or writes by the same calls, as the cursor decides, so their order is the layout of the
// record. A change of order or width needs a new version, with the present path kept for older
// saves.
void Tovak_ServerEntity_Actor::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( ACTOR_RECORD_VERSION );
    if ( xRecord.HasFailed() )
        return;

    // The two asserts tell a record that is too new from one older than version 20. The check
    // below them decides: versions 27 to 30 are read, and 20 to 26 fail like the rest.
    MIREO_ASSERT( uVersion <= ACTOR_RECORD_VERSION, "Incompatible version for tovak actor chunk" );
    MIREO_ASSERT( uVersion >= ACTOR_RECORD_FIRST_VERSION_EVER,
                  "Serious Error!! Unhandled version of Vantar_ServerEntity_Actor chunk data." );
    if ( !MIREO_VERIFY( uVersion >= ACTOR_RECORD_OLDEST_VERSION && uVersion <= ACTOR_RECORD_VERSION, "Unknown version number" ) )
        return xRecord.Fail();

    // The count is packed into 16 bits, so at most 32767 points are written, here and in
    // PatrolFields alike. When reading, the count from the record replaces it.
    int iPatrolPoints = std::min<int>( static_cast<int>( m_axPatrolPoints.size() ), INT16_MAX );
    if ( uVersion >= ACTOR_RECORD_VERSION_PACKED )
        PackedFields( xRecord, iPatrolPoints );
    else
        OldFields( xRecord, uVersion, iPatrolPoints );
    PatrolFields( xRecord, iPatrolPoints );
    // Comes after the points, since the current one is checked against their number, and before
    // the test for failure, so that the values checked there are in range after a damaged record
    // too.
    if ( xRecord.IsReading() )
        CheckTuningAsRead();
    if ( xRecord.HasFailed() )
        return;

    WeaponSystemFields( xRecord );
    AISystemFields( xRecord );
    Tovak_Director::ActorLinkFields( xRecord, m_xCurrentPuppetInstructions );
    Mireo_ServerEntity_Actor::Fields( xRecord );
    Tovak_ServerEntity_PhysicalObject::Fields( xRecord );

    // With another word there, the parts before it have not been read as they were written.
    if ( !xRecord.HasFailed() &&
         !MIREO_VERIFY( xRecord.Marker( ACTOR_RECORD_TRAILER ), "Chunkbuffer Error: Trailer check failed" ) )
        xRecord.Fail();
}

// Used in both directions: iPatrolPoints goes in as the number to write and comes out as the
// number to read. The cosines and the scaled missed-shot values aren't stored; CheckTuningAsRead
// works them out again.
void Tovak_ServerEntity_Actor::PackedFields( Mireo_RecordCursor& xRecord, int& iPatrolPoints )
{
    for ( int* const peAnim : { &m_eRequestedAnim, &m_eDeathAnimToPlay, &m_ePuppetAnim } )
        AnimField( xRecord, *peAnim );
    xRecord.Field( m_xLastPosition, m_iAITuneF );
    for ( uint32_t* const puGuid : { &m_uAssociateGuidA, &m_uAssociateGuidB, &m_uLockingGuid } )
        Tovak_PackedGuid( xRecord, *puGuid );
    for ( int* const piValue : { &iPatrolPoints, &m_iCurrentPatrolPoint, &m_iAITuneFrames, &m_iViewRange } )
        Tovak_PackedInt<int16_t>( xRecord, *piValue );

    Tovak_PackedFloat<uint16_t>( xRecord, m_fDeadTime, 0, 4095 );
    // Process sets any speed above 63 to zero, so each component fits this range.
    Tovak_PackedVector( xRecord, m_xVelocity, -63, 63 );
    Tovak_PackedVector( xRecord, m_xSphereOfInfluenceCentre, -ACTOR_RECORD_MAX_COORDINATE, ACTOR_RECORD_MAX_COORDINATE );
    for ( float* const pfValue : { &m_fSphereOfInfluenceRadius, &m_fAITuneN, &m_fAITuneK } )
        Tovak_PackedFloat<uint16_t>( xRecord, *pfValue, 0, 4095 );
    FlagFields<uint16_t>( xRecord, 14 );

    xRecord.FieldAs<int8_t>( m_iAITuneA );
    xRecord.FieldAs<int8_t>( m_eAccuracyType );
    Tovak_PackedInt<int8_t>( xRecord, m_iAITuneB );
    for ( int& iPercent : m_aiMissedShotPercent )
        Tovak_PackedInt<int8_t>( xRecord, iPercent );
    PackedPercent( xRecord, m_iRunSpeed );
    PackedPercent( xRecord, m_iHearingRange );
    for ( int* const piValue : { &m_iAITuneC, &m_iAggression, &m_iAITuneD, &m_iAITuneL, &m_iAITuneM } )
        Tovak_PackedInt<int8_t>( xRecord, *piValue );

    Tovak_PackedFloat<uint8_t>( xRecord, m_fAITuneG, 0, 1 );
    Tovak_PackedFloat<uint8_t>( xRecord, m_fAITuneH, 0, 100 );
    Tovak_PackedFloat<uint8_t>( xRecord, m_fAITuneI, 0, 63 );
    Tovak_PackedFloat<uint8_t>( xRecord, m_fAITuneJ, 0, 1020 );
    Tovak_PackedFloat<uint8_t>( xRecord, m_fAITuneO, 0, 100 );
    for ( float& fParam : m_xVision.afVisionParam )
        Tovak_PackedFloat<uint8_t>( xRecord, fParam, 0, 16 );
    Tovak_PackedFloat<uint8_t>( xRecord, m_xVision.fNarrowAngle, 0, 360 );
    Tovak_PackedFloat<uint8_t>( xRecord, m_xVision.fWideAngle, 0, 360 );
    Tovak_PackedFloat<uint8_t>( xRecord, m_fDelayScale, 0, 16 );
}

// Reads versions 27 to 29; writing takes the packed path. The order of the values differs from
// that in PackedFields, so the two lists can't be merged.
void Tovak_ServerEntity_Actor::OldFields( Mireo_RecordCursor& xRecord, uint32_t uVersion, int& iPatrolPoints )
{
    const bool bOldest = uVersion == ACTOR_RECORD_OLDEST_VERSION;
    xRecord.Field( m_iAITuneA );
    for ( int* const peAnim : { &m_eRequestedAnim, &m_eDeathAnimToPlay, &m_ePuppetAnim } )
        AnimField( xRecord, *peAnim );
    xRecord.Field( m_fDeadTime, m_xLastPosition, m_xVelocity );
    // Version 27 alone has a guid here; without this read the fields after it would be shifted.
    if ( bOldest )
        xRecord.Field( m_uThirdGuid );

    xRecord.Field( m_uAssociateGuidA, m_uAssociateGuidB, iPatrolPoints, m_iCurrentPatrolPoint, m_xSphereOfInfluenceCentre,
                   m_fSphereOfInfluenceRadius, m_iAITuneB, m_aiMissedShotPercent, m_eAccuracyType, m_iRunSpeed, m_iViewRange,
                   m_iHearingRange, m_iAITuneC, m_iAggression, m_iAITuneD, m_uLockingGuid, m_iAITuneF, m_fAITuneG, m_fAITuneH,
                   m_fAITuneI, m_fAITuneJ, m_fAITuneK, m_iAITuneL, m_iAITuneM, m_iAITuneFrames, m_fAITuneN, m_fAITuneO,
                   m_xVision.afVisionParam, m_xVision.fNarrowAngle, m_xVision.fWideAngle );

    // Versions 27 and 28 have no delay scale, so the actor keeps the one he has.
    if ( uVersion == ACTOR_RECORD_VERSION_WITH_DELAY_SCALE )
        xRecord.Field( m_fDelayScale );
    // Bytes without a use here, 16 in version 29 and 4 in the two before it; the flags come after
    // them.
    xRecord.Skip( uVersion == ACTOR_RECORD_VERSION_WITH_DELAY_SCALE ? 16 : 4 );
    FlagFields<uint32_t>( xRecord, bOldest ? 10 : 12 );
}

// The order of the list belongs to the record, so a new flag may go only at its end. Version 27
// has the first 10, up to m_abAIFlag2[0], versions 28 and 29 have 12, and the packed one has all
// 14.
template <class Stored> void Tovak_ServerEntity_Actor::FlagFields( Mireo_RecordCursor& xRecord, int iBitsPresent )
{
    Tovak_PackedFlags<Stored>( xRecord,
                               { &m_abAIFlag[0], &m_abAIFlag[1], &m_abAIFlag[2], &m_abAIFlag[3], &m_abAIFlag[4], &m_abAIFlag[5],
                                 &m_bAITuneE, &m_abAIFlag[6], &m_abAIFlag[7], &m_abAIFlag2[0], &m_abAIFlag[8], &m_abAIFlag2[1],
                                 &m_abAIFlag2[2], &m_abAIFlag2[3] },
                               iBitsPresent );
}

// By its name, so that a save outlives a change of the table.
void Tovak_ServerEntity_Actor::AnimField( Mireo_RecordCursor& xRecord, int& eAnim ) const
{
    if ( xRecord.IsReading() )
        eAnim = ConvertHashToAnim( xRecord.Read<uint32_t>() );
    else
        xRecord.Write( ConvertAnimToHash( eAnim ) );
}

void Tovak_ServerEntity_Actor::PatrolFields( Mireo_RecordCursor& xRecord, int iPatrolPoints )
{
    // A negative count would turn into a huge one as size_t.
    const size_t uPoints = static_cast<size_t>( std::max( iPatrolPoints, 0 ) );
    // A count that the check refuses leaves the list empty. The loop still runs to uPoints, so it
    // depends on HasFailed to stop it before the first index.
    if ( xRecord.IsReading() )
        m_axPatrolPoints.assign( xRecord.CheckCount( uPoints, PATROL_POINT_SIZE ) ? uPoints : 0, {} );

    for ( size_t uPoint = 0; uPoint < uPoints && !xRecord.HasFailed(); ++uPoint )
        PatrolPointFields( xRecord, m_axPatrolPoints[uPoint] );
}

void Tovak_ServerEntity_Actor::PatrolPointFields( Mireo_RecordCursor& xRecord, Tovak_PatrolPoint& xPoint ) const
{
    // Peek leaves the two bytes in place: without the tag they already belong to the position of
    // an untagged point.
    if ( xRecord.IsReading() && xRecord.Peek<uint16_t>() != PATROL_POINT_TAG )
        return ReadUntaggedPatrolPoint( xRecord, xPoint );

    uint16_t usTag = PATROL_POINT_TAG, usVersion = PATROL_POINT_VERSION;
    xRecord.Field( usTag, usVersion );
    if ( usVersion > PATROL_POINT_VERSION_UNPACKED && usVersion <= PATROL_POINT_VERSION )
    {
        AnimField( xRecord, xPoint.eAnim );
        Tovak_PackedVector( xRecord, xPoint.xPosition, -ACTOR_RECORD_MAX_COORDINATE, ACTOR_RECORD_MAX_COORDINATE );
        Tovak_PackedFloat<uint8_t>( xRecord, xPoint.fMinTime, 0, PATROL_POINT_MAX_SECONDS );
        Tovak_PackedFloat<uint8_t>( xRecord, xPoint.fMaxTime, 0, PATROL_POINT_MAX_SECONDS );
        Tovak_PackedInt<int8_t>( xRecord, xPoint.eMoveModeB );
        Tovak_PackedInt<int8_t>( xRecord, xPoint.eMoveModeA );
        xRecord.ByteFlag( xPoint.bPassThrough );
        xRecord.Skip( 1 );
    }
    else if ( MIREO_VERIFY( usVersion == PATROL_POINT_VERSION_UNPACKED, "Unrecognised version" ) )
    {
        // Like an untagged point it has a float gait, but its animation is a hash, and mode A
        // follows that in 16 bits.
        ReadOldPatrolPlaceAndTimes( xRecord, xPoint );
        xPoint.eMoveModeB = ReadOldPatrolGait( xRecord );
        xRecord.Skip( sizeof( uint32_t ) );
        AnimField( xRecord, xPoint.eAnim );
        xRecord.FieldAs<int16_t>( xPoint.eMoveModeA );
        Tovak_PackedFlags<uint16_t>( xRecord, { &xPoint.bPassThrough } );
    }
    else
    {
        xRecord.Fail(); // its size is unknown
    }
}

void Tovak_ServerEntity_Actor::WeaponSystemFields( Mireo_RecordCursor& xRecord )
{
    Tovak_Weapon_System* const pxWeapons = GetWeaponSystem();
    // Reading goes by the record, writing by the actor. A 0 in place of the version means that no
    // weapons were saved; an actor who has some then keeps them as they are. Peek leaves a real
    // version for the weapon system to read.
    if ( xRecord.IsReading() ? xRecord.Peek<uint32_t>() == ACTOR_RECORD_NO_WEAPONS : !pxWeapons )
        return xRecord.Skip( sizeof( ACTOR_RECORD_NO_WEAPONS ) );
    if ( pxWeapons )
        return pxWeapons->Fields( xRecord );

    // He has no use for the part, but only its reader knows where it ends.
    MIREO_ASSERT( !IsMachineGunNest(), "Null nest weapon system, skipping inventory chunk." );
    // Only reading gets this far, as a writer without weapons has returned above. A temporary
    // weapon system of the fitting type reads the part and is thrown away, which brings the cursor
    // to the AI part.
    if ( IsTank() || IsMachineGunNest() )
        return Tovak_Weapon_System_MountedGun( m_uGuid ).Fields( xRecord );

    MIREO_FAIL( "Null weapon system, skipping inventory chunk." );
    Tovak_Weapon_System_Server( MIREO_GUID_UNREGISTERED ).Fields( xRecord );
}

void Tovak_ServerEntity_Actor::AISystemFields( Mireo_RecordCursor& xRecord )
{
    // No mark in the record tells whether an AI part follows, so he must have an AI on reading
    // just when he had one on writing; otherwise the parts after it are read from the wrong place.
    if ( Tovak_AI_System* const pxAI = GetAISystem() )
        pxAI->Fields( xRecord );
    else
        MIREO_ASSERT( IsMachineGunNest() || IsPlayer(), "What Actor is this without an Ai system??" );
}

// Brings what was read back into range and works out what isn't stored; both layouts need it.
// Frame counts from 1 to 29 are taken as seconds: 3 becomes 90, while 30 stays 30.
void Tovak_ServerEntity_Actor::CheckTuningAsRead()
{
    // Levels once gave it in seconds.
    if ( m_iAITuneFrames > 0 && m_iAITuneFrames < ACTOR_RECORD_FRAMES_PER_SECOND )
        m_iAITuneFrames *= ACTOR_RECORD_FRAMES_PER_SECOND;

    m_xVision.SetAngles( m_xVision.fNarrowAngle, m_xVision.fWideAngle );
    SetAccuracyType( m_eAccuracyType );
    // A packed percentage can come back as low as -240, so the lower limit is needed as well.
    for ( int* const piPercent : { &m_iRunSpeed, &m_iViewRange, &m_iHearingRange } )
        *piPercent = std::clamp<int>( *piPercent, 0, INT16_MAX );
    // Sets each percentage to itself in order to get its scaled value.
    for ( int iRange = 0; iRange < TOVAK_NUM_MISSED_SHOT_RANGES; ++iRange )
        SetMissedShotPercent( static_cast<Tovak_MissedShotRange>( iRange ), m_aiMissedShotPercent[iRange] );
    m_iAITuneP = m_iAITuneQ = -1;

    // With an empty list the index is 0 too, so the size must be looked at before it is used.
    if ( m_iCurrentPatrolPoint < 0 || m_iCurrentPatrolPoint >= std::ssize( m_axPatrolPoints ) )
        m_iCurrentPatrolPoint = 0;
    for ( Tovak_PatrolPoint& xPoint : m_axPatrolPoints )
    {
        CheckPatrolMode( xPoint.eMoveModeA );
        CheckPatrolMode( xPoint.eMoveModeB );
    }
}
