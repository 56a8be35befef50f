#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Tank.h"

#include "Animation/Tovak_Animation_Vehicle.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Damage/Tovak_DamageBlock_Type.h"
#include "Damage/Tovak_Damage_Message.h"
#include "Director/Tovak_Director_Vehicle.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Dynamic/Tovak_ClientEntity_Actor.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_Message_Vehicle.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_Module_System.h"
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

namespace
{
using TankTracks = Tovak_Vehicle_Tracks;
using TankCatalogue = Tovak_Animation_Vehicle;

constexpr uint32_t TANK_RECORD_VERSION = 10;
constexpr uint32_t TANK_RECORD_WITHOUT_VIEWER = 9;
constexpr uint32_t TANK_RECORD_OF_VEHICLE_ONLY = 0;

// Metres, and metres a second.
constexpr float TANK_AXLE_REACH = 2.0f;
constexpr float TANK_HALF_TRACK = 1.15f;
constexpr float TANK_PATROL_SPEED = 5.0f;
constexpr float TANK_TRACK_SPEED = 3.0f;
constexpr float TANK_TRACK_PER_RADIAN = 5.0f;
constexpr float TANK_BLIND_DRIVE = 50.0f;
constexpr float TANK_BLAST_REACH = 1.8f; // to a face of its box, or to its drum

// Seconds.
constexpr float TANK_LONGEST_WAIT = 2.0f; // behind a vehicle, before it gives up its route
constexpr float TANK_MEAN_REST = 12.0f;
constexpr float TANK_DRIVER_WAITS = 5.0f;
constexpr float TANK_HATCH_OPENS_BEFORE = 1.0f;
constexpr float TANK_DRIVER_BURNS = 10.0f;

constexpr float TANK_COASTING_SHARE = 0.7f; // of its speed, kept in each frame outside the level
constexpr float TANK_LIGHT_HIT = 10.0f;     // damage
constexpr int TANK_HEAVY_HIT_COUNT = 3;
constexpr int TANK_VIEWER_HITS = 5;

int s_iLastTankSearchFrame = -1; // one search a frame, for all tanks

Mireo_Vector_3 Tank_GetRandomHeading()
{
    const Mireo_Vector_2 xHeading = Mireo_Maths::RandomUnitVector2();
    return { xHeading.x, 0.0f, xHeading.y };
}

void Tank_Count( uint16_t& usCount, int iMore )
{
    usCount = static_cast<uint16_t>( std::min( usCount + iMore, UINT16_MAX ) );
}
}

// ---- Life ----

Tovak_ServerEntity_Tank::Tovak_ServerEntity_Tank( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Vehicle( TOVAK_VEHICLE_CLASS_TANK )
{
    m_fCruisingSpeed = TANK_PATROL_SPEED;
    m_xWheels.SetDimensions( TANK_AXLE_REACH, TANK_AXLE_REACH, TANK_HALF_TRACK, TANK_HALF_TRACK );
    m_xGuns.CreateWeaponSystems();
}

void Tovak_ServerEntity_Tank::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( TANK_RECORD_VERSION );
    if ( uVersion >= TANK_RECORD_WITHOUT_VIEWER && uVersion <= TANK_RECORD_VERSION )
        OwnFields( xRecord, uVersion );
    else if ( !MIREO_VERIFY( uVersion == TANK_RECORD_OF_VEHICLE_ONLY, "Invalid version number" ) )
        return xRecord.Fail();
    Tovak_ServerEntity_Vehicle::Fields( xRecord );
}

void Tovak_ServerEntity_Tank::OwnFields( Mireo_RecordCursor& xRecord, uint32_t uVersion )
{
    const bool bOld = uVersion == TANK_RECORD_WITHOUT_VIEWER;
    if ( bOld )
        xRecord.Field( m_iTrackNode );
    Tovak_FlagWord( xRecord, { &m_bDrivesOnNetwork, &m_bShellsPlayers, &m_bShellsSoldiers, &m_bBetweenNodes } );
    if ( bOld )
        xRecord.FieldAs<uint32_t>( m_usPlayerHits );
    else
        xRecord.Field( m_iTrackNode );
    xRecord.Flag( m_xBursts.m_bInBurst );
    xRecord.Field( m_xBursts.m_fTimer );
    if ( !bOld )
        xRecord.Field( m_usPlayerHits, m_usViewerHits );

    if ( xRecord.IsReading() && xRecord.Peek<uint32_t>() == 0 )
        xRecord.Skip( sizeof( uint32_t ) ); // it was saved without guns
    else
        m_xGuns.Fields( xRecord );
}

void Tovak_ServerEntity_Tank::ReadChunk( Mireo_RecordCursor& xRecord )
{
    m_iTrackNode = TOVAK_TRACK_NO_NODE;
    m_bShellsPlayers = m_bShellsSoldiers = false;
    m_fLastShotTime = 0.0f;
    Tovak_ServerEntity_Vehicle::ReadChunk( xRecord );
    if ( xRecord.HasFailed() )
        return;

    m_bHold = m_bDrivesOnNetwork && !IsDestroyed();
    if ( m_bHold && !IsInactive() )
        TakeUpTrack();
    m_xGuns.CreateWeaponSystems();
    m_fBurningDriverTimer = HasStateFlag( TOVAK_VEHICLE_ESCAPING ) ? TANK_DRIVER_BURNS : TANK_DRIVER_WAITS;
}

void Tovak_ServerEntity_Tank::TakeUpTrack()
{
    const bool bKnown = m_iTrackNode >= 0 && m_iTrackNode < TankTracks::GetNodeCount();
    const TankTracks::Node* const pxNode =
        bKnown ? TankTracks::GetNode( m_iTrackNode ) : TankTracks::FindNearestNode( GetPosition(), m_uGuid );
    m_iTrackNode = pxNode ? pxNode->m_iIndex : TOVAK_TRACK_NO_NODE;
    if ( pxNode && !m_bFollowing && !m_bBetweenNodes )
        m_pxDynamicObject->SetPosition( pxNode->m_xPosition );
}

// ---- Frame ----

void Tovak_ServerEntity_Tank::Process()
{
    m_pxDynamicObject->m_bIgnore = !CanUpdate() || IsInactive();
    if ( m_pxDynamicObject->m_bIgnore || IsHeldStill() )
        return;

    UpdateBurningDriver();
    const float fOldSpeed = m_fCurrentSpeed;
    if ( m_bHold && !Mireo_Module_System::IsBoxInsideModules( m_pxDynamicObject->GetWorldBox() ) )
    {
        m_fCurrentSpeed *= TANK_COASTING_SHARE;
        return;
    }

    Tovak_ServerEntity_Vehicle::Process();
    UpdateAI( UpdateTurret() );

    // What the engine sounds like follows slowly.
    const bool bDrives = IsDriving() && !m_bBlockedAhead && !IsDestroyed();
    const float fWanted = bDrives ? m_pxSpline->GetTrackSpeed( TANK_TRACK_PER_RADIAN, TANK_TRACK_PER_RADIAN ) : 0.0f;
    const float fShare = std::clamp( 2.0f * Mireo_Timers::GetFrameTime(), 0.05f, 0.9999f );
    m_fCurrentSpeed = std::max( Mireo_Maths::Lerp( fOldSpeed, fWanted, fShare ), 0.0f );
}

void Tovak_ServerEntity_Tank::Update()
{
    Tovak_Message_Tank xUpdate = { PackUpdate() };
    for ( int iGun = 0; iGun < TOVAK_TANK_MAX_NUM_WEAPONS; ++iGun )
    {
        xUpdate.m_afRotations[iGun] = GetWeaponRotation( iGun );
        xUpdate.m_afElevations[iGun] = GetWeaponElevation( iGun );
    }
    SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xUpdate, m_usClassification ) );
}

void Tovak_ServerEntity_Tank::UpdateBurningDriver()
{
    if ( !IsDestroyed() )
    {
        m_xVehicleStateFlags &= ~( TOVAK_VEHICLE_BURNING_STARTS | TOVAK_VEHICLE_ESCAPING | TOVAK_VEHICLE_BURNT_OUT );
        return;
    }

    m_fBurningDriverTimer = std::max( m_fBurningDriverTimer - Mireo_Timers::GetGameFrameTime(), 0.0f );
    if ( HasStateFlag( TOVAK_VEHICLE_BURNING_STARTS ) && m_fBurningDriverTimer == 0.0f )
    {
        SetStateFlag( TOVAK_VEHICLE_BURNING_STARTS, false );
        SetStateFlag( TOVAK_VEHICLE_ESCAPING, true );
        m_fBurningDriverTimer = TANK_DRIVER_BURNS;
    }
    if ( HasStateFlag( TOVAK_VEHICLE_ESCAPING ) && m_fBurningDriverTimer == 0.0f )
        SetStateFlag( TOVAK_VEHICLE_BURNT_OUT, true );

    // In every frame, for the director closes what none of his people goes through.
    if ( HasStateFlag( TOVAK_VEHICLE_ESCAPING ) ||
         ( HasStateFlag( TOVAK_VEHICLE_BURNING_STARTS ) && m_fBurningDriverTimer < TANK_HATCH_OPENS_BEFORE ) )
        SetDoorOpen( TOVAK_ANIM_TANK_SECONDARY_HATCH_OPEN, true );
}

void Tovak_ServerEntity_Tank::UpdateAI( bool bTurning )
{
    if ( IsDestroyed() || !IsManned() )
        return m_xGuns.ClearTargets();

    if ( m_bHold )
        m_eEngageMode = TovakGoalMode_WhenIdle;
    const bool bMayDrive = MayDrive();
    const Quarry xQuarry = ChooseTargets();
    m_bStopsToAim = xQuarry.m_bVisible && bTurning && IsEngaging();
    if ( bMayDrive && m_bHold )
        DriveOnNetwork( xQuarry, bTurning );
}

bool Tovak_ServerEntity_Tank::IsReadyToDrive() const
{
    return Tovak_ServerEntity_Vehicle::IsReadyToDrive() && !m_bStopsToAim;
}

bool Tovak_ServerEntity_Tank::MayDrive()
{
    if ( !m_bBlockedAhead )
        return true;

    // A patrol is kept: there would be no other.
    if ( m_bHold && m_pxSpline && Mireo_Timers::GetTotalGameTime() - m_fUnblockedTime > TANK_LONGEST_WAIT )
    {
        m_bBetweenNodes = true;
        EndRide();
    }
    return false;
}

void Tovak_ServerEntity_Tank::DriveOnNetwork( const Quarry& xQuarry, bool bTurning )
{
    if ( !m_pxSpline && IsReadyToDrive() )
        ChooseRoute( xQuarry, bTurning );
    if ( !m_pxSpline )
        return;
    if ( !IsReadyToDrive() )
        StopAtNextPoint();

    m_pxSpline->UpdatePosition( std::min( Mireo_Timers::GetGameFrameTime(), LONGEST_STEP ) );
    NoteTrackNode();
    if ( !m_pxSpline->IsStopped() )
        return PlaceOnGround( m_xWheels );

    m_bBetweenNodes = m_pxSpline->GetCurrentNode() == TOVAK_TRACK_NO_NODE;
    EndRide();
}

void Tovak_ServerEntity_Tank::NoteTrackNode()
{
    if ( const int iNode = m_pxSpline->GetCurrentNode(); iNode != TOVAK_TRACK_NO_NODE )
        m_iTrackNode = iNode;
}

void Tovak_ServerEntity_Tank::EndRide()
{
    m_pxSpline.reset();
    m_bFollowing = false;
}

void Tovak_ServerEntity_Tank::ChooseRoute( const Quarry& xQuarry, bool bTurning )
{
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    if ( xQuarry.m_bExists ? xQuarry.m_bVisible || bTurning
                           : Mireo_Platform_Maths::RandomUnit() >= fSeconds / ( fSeconds + TANK_MEAN_REST ) )
        return;
    if ( std::exchange( s_iLastTankSearchFrame, Mireo_Timers::GetFrameCounter() ) == Mireo_Timers::GetFrameCounter() )
        return;
    if ( xQuarry.m_bExists )
        return FollowTrack( xQuarry.m_xPosition, ( xQuarry.m_xPosition - GetPosition() ).Horizontal().Normalised(),
                            TANK_TRACK_SPEED );

    const int iGroup = GetTrackGroup();
    const TankTracks::Node* const pxGoal =
        TankTracks::PickRandomNode( iGroup != TOVAK_TRACK_ANY_GROUP ? TankTracks::GetNode( m_iTrackNode ) : nullptr, iGroup );
    const Mireo_Vector_3 xAhead =
        ( Tank_GetRandomHeading() + GetOrientation().GetColumn( 2 ).Horizontal().Normalised() ).Normalised();
    FollowTrack( pxGoal ? pxGoal->m_xPosition : GetPosition() + xAhead * TANK_BLIND_DRIVE, Tank_GetRandomHeading(),
                 TANK_TRACK_SPEED );
}

// ---- Events ----

void Tovak_ServerEntity_Tank::FollowTrack( const Mireo_Vector_3& xDestination, const Mireo_Vector_3& xEndDirection,
                                           float fCruisingSpeed )
{
    if ( !MIREO_VERIFY( !m_pxSpline, "Already have a spline" ) )
        return;

    m_pxSpline = TankTracks::FindRoute( { GetPosition(), xDestination, GetOrientation().GetColumn( 2 ), xEndDirection,
                                          GetForwardSpeed(), m_uGuid, GetMaxTurnRate(), fCruisingSpeed, GetTrackGroup() } );
    m_bFollowing = m_pxSpline != nullptr;
    if ( m_pxSpline )
        m_pxSpline->SetGuid( m_uGuid );
}

void Tovak_ServerEntity_Tank::UpdateGoal( const GenericGoalData& xGoal )
{
    Tovak_ServerEntity_Vehicle::UpdateGoal( xGoal );
    m_eEngageMode = xGoal.m_eMode;
}

void Tovak_ServerEntity_Tank::ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t uExceptForPlayer )
{
    if ( !IsDestroyed() && Tovak_ServerEntity_Player::FindByGuid( xImpact.m_uAttacker ) )
        Tank_Count( m_usPlayerHits, xImpact.m_fDamage <= TANK_LIGHT_HIT ? 1 : TANK_HEAVY_HIT_COUNT );

    if ( xImpact.HasFlag( TOVAK_IMPACT_KILLING ) && xImpact.HasFlag( TOVAK_IMPACT_AREA ) )
    {
        SetVehicleType( TankCatalogue::GetDeathModel( TankCatalogue::GetLiveVehicleType( m_eVehicleType ),
                                                      ChooseWreck( xImpact.m_xPosition ) ) );
        StartBurningDriver();
    }
    Tovak_ServerEntity_Vehicle::ApplyDamage( xImpact, uExceptForPlayer );
    IgniteDrum( xImpact );
}

int Tovak_ServerEntity_Tank::ChooseWreck( const Mireo_Vector_3& xBlast ) const
{
    const Mireo_AABB& xBox = Tovak_Extents::GetBoxExtents( GetExtentsIndex() );
    const Mireo_Vector_3 xAt = GetOrientation().InverseRotate( xBlast - GetPosition() ), xMiddle = xBox.GetCentre();
    const float fLeft = ( xAt - Mireo_Vector_3{ xBox.MinX, xMiddle.y, xMiddle.z } ).Magnitude();
    const float fRight = ( xAt - Mireo_Vector_3{ xBox.MaxX, xMiddle.y, xMiddle.z } ).Magnitude();
    const float fBack = ( xAt - Mireo_Vector_3{ xMiddle.x, xMiddle.y, xBox.MinZ } ).Magnitude();

    const float fNearest = std::min( { fLeft, fRight, fBack } );
    return fNearest >= TANK_BLAST_REACH ? TOVAK_VEHICLE_DEATH_FRONT
           : fNearest == fLeft          ? TOVAK_VEHICLE_DEATH_LEFT
           : fNearest == fBack          ? TOVAK_VEHICLE_DEATH_BACK
                                        : TOVAK_VEHICLE_DEATH_RIGHT;
}

void Tovak_ServerEntity_Tank::StartBurningDriver()
{
    if ( HasStateFlag( TOVAK_VEHICLE_BURNING_STARTS ) || HasStateFlag( TOVAK_VEHICLE_ESCAPING ) ||
         m_auSeats[TOVAK_DRIVERS_SEAT] == MIREO_GUID_UNREGISTERED )
        return;
    MIREO_ASSERT( !HasStateFlag( TOVAK_VEHICLE_BURNT_OUT ), "This flag shouldn't be set yet." );
    SetStateFlag( TOVAK_VEHICLE_BURNING_STARTS, true );
    m_fBurningDriverTimer = TANK_DRIVER_WAITS;
}

void Tovak_ServerEntity_Tank::IgniteDrum( const Tovak_ImpactData& xImpact )
{
    if ( !m_bDrumsFitted || !xImpact.HasFlag( TOVAK_IMPACT_AREA ) || xImpact.m_fDamage < TANK_LIGHT_HIT )
        return;

    const int iDrum = TankCatalogue::GetPartOfHitId( m_eVehicleType, TOVAK_HIT_DRUM );
    const Tovak_ClientEntity_Actor* const pxShown = Tovak_ClientEntity_Actor::FindByGuid( m_uGuid );
    Mireo_Vector_3 xDrum;
    if ( iDrum == TOVAK_VEHICLE_PART_NONE || IsPartBroken( iDrum ) || !pxShown ||
         !pxShown->GetMarkerPosition( Mireo_CalculateHashID( TankCatalogue::GetPartMarkerName( m_eVehicleType, iDrum ) ),
                                      xDrum ) ||
         ( xDrum - xImpact.m_xPosition ).Magnitude() >= TANK_BLAST_REACH )
        return;

    SetPartBroken( iDrum, true );
    SetPartBroken( TankCatalogue::GetPartOfHitId( m_eVehicleType, TOVAK_HIT_DRUM_CAP ), true );
    BlowUp( xDrum, xImpact );
}

bool Tovak_ServerEntity_Tank::CanLoseViewer()
{
    Tank_Count( m_usViewerHits, 1 );
    return m_usViewerHits >= TANK_VIEWER_HITS;
}

// ---- Questions ----

bool Tovak_ServerEntity_Tank::IsManned() const
{
    for ( int iSeat = 0; iSeat < m_pxDirectorVehicle->GetNumSeats(); ++iSeat )
    {
        if ( m_pxDirectorVehicle->GetSeatStatus( iSeat ) == TOVAK_SEAT_SEATED )
            return true;
    }
    return false;
}

int Tovak_ServerEntity_Tank::GetTrackGroup() const
{
    const bool bKnown = m_iTrackNode >= 0 && m_iTrackNode < TankTracks::GetNodeCount();
    return bKnown ? TankTracks::GetNode( m_iTrackNode )->m_iNodeGroupID : TOVAK_TRACK_ANY_GROUP;
}

int Tovak_ServerEntity_Tank::GetMaterialIDForDirection( const Mireo_Vector_3& xLocalPosition ) const
{
    constexpr float FRONT_COSINE = 0.707107f;
    return xLocalPosition.Horizontal().Normalised().z > FRONT_COSINE ? TOVAK_RESISTANCE_TANK_FRONT : TOVAK_RESISTANCE_TANK;
}
