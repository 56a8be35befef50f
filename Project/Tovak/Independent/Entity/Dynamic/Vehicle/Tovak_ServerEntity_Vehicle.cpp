/*
 * Keeps what vehicles have in common: their saved state, their seats and flags, and their rides
 * along a curve through the patrol points. A goal only sets m_bFollowing, m_bStopRequested and
 * m_bHold; Process reads these each frame and lets Drive build the spline, advance it and set the
 * body on the ground where it has got to. UpdateVehiclesAhead marks who stands in whose way, and
 * Drive stands still for as long as its mark is set. Update then sends the clients the speed,
 * seats and flags that result.
 */
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"

#include "Ai/Tovak_AI_System.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_DamageBlock_Type.h"
#include "Director/Tovak_Director_Vehicle.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_Extents.h"
#include "Entity/Tovak_Message_Vehicle.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "VehicleTracks/Tovak_Vehicle_Track_Dynamics.h"
#include "VehicleTracks/Tovak_Vehicle_Tracks.h"

namespace
{
// The oldest record that is still read is version 7, which has no word of state flags and keeps
// only the escaping bit.
constexpr uint32_t VEHICLE_RECORD_VERSION = 8;
constexpr uint32_t VEHICLE_RECORD_WITHOUT_STATE = 7;

// Metres.
constexpr float VEHICLE_AHEAD_LENGTH = 10.0f;
constexpr float VEHICLE_AHEAD_HALF_WIDTH = 5.0f;
constexpr float VEHICLE_SAME_POINT = 0.3f;

// Types no longer in use are turned into the ones that stand for them; others pass through
// unchecked, so the range has to be tested by the caller, as Fields does.
int Vehicle_ReplaceUnusedType( int iType )
{
    switch ( iType )
    {
    case TOVAK_VEHICLE_UNUSED_8: return TOVAK_VEHICLE_TIGER;
    case TOVAK_VEHICLE_UNUSED_9: return TOVAK_VEHICLE_TIGER_DEAD;
    case TOVAK_VEHICLE_UNUSED_21:
    case TOVAK_VEHICLE_UNUSED_25: return TOVAK_VEHICLE_RHALFTRACK;
    default: return iType;
    }
}
}

// ---- Life ----

Tovak_ServerEntity_Vehicle::Tovak_ServerEntity_Vehicle( Tovak_Vehicle_Class eKind )
    : m_eKind( eKind ), m_pxAISystem( std::make_unique<Tovak_AI_System>( m_uGuid ) ),
      m_pxDirectorVehicle( std::make_unique<Tovak_Director_Vehicle>( m_uGuid ) )
{
    // Without a class there is no entry to look up, and the classification stays as it was.
    if ( eKind != TOVAK_VEHICLE_CLASS_NULL )
        m_usClassification = g_ausVehicleClassifications[eKind];
    // An unregistered guid marks an empty seat; FindSeatOfGuid and SetSeatOccupant rely on it.
    m_auSeats.fill( MIREO_GUID_UNREGISTERED );
    s_xVehicleList.Add( this );

    SetObjectFlag( OBJECT_SOLID, true );
    Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, MIREO_DYNAMIC_BLOCK_EXTERNAL );
    m_pxDynamicObject->SetOwnPolygons( true );
}

Tovak_ServerEntity_Vehicle::~Tovak_ServerEntity_Vehicle()
{
    // The list holds plain pointers, and the passes over all vehicles would otherwise follow this
    // one after its end.
    s_xVehicleList.Remove( this );
}

// Type, director and extents have to agree, so the type should be changed only through here.
void Tovak_ServerEntity_Vehicle::SetVehicleType( int iType )
{
    m_eVehicleType = Tovak_Vehicle_Type{ Vehicle_ReplaceUnusedType( iType ) };
    m_pxDirectorVehicle->SetVehicleType( m_eVehicleType );
    SetExtentsIndex( Tovak_Extents::GetVehicleBoxIndex( m_eVehicleType ) );
}

// Reads or writes the record with the same calls, so their order is the layout of the saved data.
// When writing, the locals carry the present values out; when reading, they receive the stored
// ones.
void Tovak_ServerEntity_Vehicle::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( VEHICLE_RECORD_VERSION );
    int32_t iType = m_eVehicleType;
    xRecord.Field( iType );
    // Both are tested before the type is used to look anything up. A failed record returns here
    // with the vehicle's own type unchanged.
    if ( !MIREO_VERIFY( uVersion >= VEHICLE_RECORD_WITHOUT_STATE && uVersion <= VEHICLE_RECORD_VERSION,
                        "Unrecognised Chunk Version" ) ||
         !MIREO_VERIFY( iType >= 0 && iType < TOVAK_NUM_VEHICLE_TYPES, "Invalid vehicle type" ) )
        return xRecord.Fail();

    // The type comes first, for the actor's animations; and last, for the parts in between hold their own copies of it.
    if ( xRecord.IsReading() )
        SetVehicleType( iType );

    // When writing, this tells the record whether a spline follows. When reading, StateFields
    // overwrites it, and the spline is then made or dropped to match before its own fields are
    // read.
    bool bHasSpline = m_pxSpline != nullptr;
    StateFields( xRecord, uVersion, bHasSpline );
    m_pxDirectorVehicle->Fields( xRecord );
    if ( xRecord.IsReading() )
        m_pxSpline = bHasSpline ? std::make_unique<Tovak_Vehicle_Track_Spline>() : nullptr;
    if ( m_pxSpline )
        m_pxSpline->Fields( xRecord );
    Tovak_ServerEntity_Actor::Fields( xRecord );

    if ( xRecord.IsReading() )
    {
        SetVehicleType( iType );
        // Marks from before the load mean nothing now; UpdateVehiclesAhead sets them afresh.
        ResetBlocking();
        m_fUnblockedTime = m_fBlockingTime = Mireo_Timers::GetTotalGameTime(); // one that waits keeps its ride
    }
}

void Tovak_ServerEntity_Vehicle::StateFields( Mireo_RecordCursor& xRecord, uint32_t uVersion, bool& bHasSpline )
{
    xRecord.Field( m_fCruisingSpeed, m_fCurrentSpeed );
    bool bOldEscaping = false;
    // Each flag's place in this list is its place in the saved word, so the order must stay. The
    // last one is still given its place, though only version 7 has its value carried over into the
    // state flags.
    Tovak_FlagWord( xRecord, { &m_bHold, &m_bStopRequested, &bHasSpline, &m_bFollowing, &m_bDrumsFitted, &bOldEscaping } );
    if ( uVersion == VEHICLE_RECORD_WITHOUT_STATE )
        SetStateFlag( TOVAK_VEHICLE_ESCAPING, bOldEscaping );
    else
        xRecord.Field( m_xVehicleStateFlags );
    xRecord.Field( m_uBrokenParts, m_auSeats );
}

// ---- Frame ----

void Tovak_ServerEntity_Vehicle::CallAllVehicles()
{
    s_xVehicleList.ForEach( []( Tovak_ServerEntity_Vehicle& xVehicle ) { xVehicle.UpdateCollisionExtents(); } );
}

void Tovak_ServerEntity_Vehicle::UpdateVehiclesAhead()
{
    // All marks are cleared in a pass of their own, because the second pass also marks other
    // vehicles: clearing each one as its turn came would wipe out what an earlier one had just set
    // on it.
    s_xVehicleList.ForEach( []( Tovak_ServerEntity_Vehicle& xVehicle ) { xVehicle.ResetBlocking(); } );
    s_xVehicleList.ForEach( []( Tovak_ServerEntity_Vehicle& xVehicle ) {
        // This is the first vehicle in the list that lies close ahead, not necessarily the
        // nearest. One that is out of action or can't update looks for nobody, and so counts as
        // unblocked.
        Tovak_ServerEntity_Vehicle* const pxAhead =
            xVehicle.IsInAction() && xVehicle.CanUpdate()
                ? s_xVehicleList.FindIf( [&]( const auto& xOther ) { return xVehicle.IsCloseAhead( xOther ); } )
                : nullptr;
        // Only tanks wait for what is ahead, and only tanks are told that they stand in somebody's
        // way; the one behind may be of any kind.
        xVehicle.SetBlockedAhead( pxAhead && xVehicle.IsTank() );
        if ( pxAhead && pxAhead->IsTank() )
            pxAhead->SetBlockingBehind( true );
    } );
}

void Tovak_ServerEntity_Vehicle::SetBlockedAhead( bool bBlocked )
{
    m_bBlockedAhead = bBlocked;
    // The time stands still while the vehicle is blocked, so the distance from it to now is how
    // long it has been waiting.
    if ( !bBlocked )
        m_fUnblockedTime = Mireo_Timers::GetTotalGameTime();
}

void Tovak_ServerEntity_Vehicle::SetBlockingBehind( bool bBlocking )
{
    if ( !std::exchange( m_bBlockingBehind, bBlocking ) && bBlocking )
        m_fBlockingTime = Mireo_Timers::GetTotalGameTime();
}

// The two times are left alone, so clearing the marks before each pass doesn't restart the wait of
// a vehicle that is still blocked.
void Tovak_ServerEntity_Vehicle::ResetBlocking()
{
    m_bBlockedAhead = m_bBlockingBehind = false;
}

// Tests a level box in front of the hull, 10 metres long and 5 to either side, measured between
// the two positions. Another that is 6 metres ahead and 4 to the side is inside; 6 ahead and 6 to
// the side is not.
bool Tovak_ServerEntity_Vehicle::IsCloseAhead( const Tovak_ServerEntity_Vehicle& xOther ) const
{
    const Mireo_Vector_3 xForward = GetOrientation().GetColumn( 2 ).Horizontal().Normalised();
    const Mireo_Vector_3 xWay = ( xOther.GetPosition() - GetPosition() ).Horizontal();
    const float fAhead = Mireo_Vector_3::DotProduct( xWay, xForward );
    return &xOther != this && !xOther.IsInactive() && fAhead >= 0.0f && fAhead <= VEHICLE_AHEAD_LENGTH &&
           ( xWay - xForward * fAhead ).Magnitude() <= VEHICLE_AHEAD_HALF_WIDTH;
}

void Tovak_ServerEntity_Vehicle::Process()
{
    // One held still skips the actor's processing as well, not just the drive.
    if ( IsHeldStill() )
        return;

    if ( IsInAction() )
    {
        if ( m_bFollowing && !m_bHold )
            Drive();
        RunOverActors();
    }
    // Taken after Drive, which may have begun or ended the ride in this frame. A wreck or a
    // vehicle at rest reports 0.
    m_fCurrentSpeed = IsInAction() && IsDriving() ? m_pxSpline->GetCurrentSpeed() : 0.0f;
    m_fMovedSeconds = Mireo_Timers::GetGameFrameTime(); // it has just driven
    Tovak_ServerEntity_Actor::Process();
}

// Takes one frame's step along the ride, making the spline first if there is none. Being blocked
// or not ready is judged again each frame and passes by itself, whereas a stop that was ordered
// lasts until a patrol goal clears it.
void Tovak_ServerEntity_Vehicle::Drive()
{
    if ( !m_pxSpline && m_pxDirectorVehicle->Update() ) // a tank that aims sets off, too, and stops at its next point
        StartOnSpline();
    if ( !m_pxSpline )
        return;

    if ( m_bBlockedAhead || !IsReadyToDrive() )
        StopAtNextPoint();
    else if ( !m_bStopRequested )
        m_pxSpline->Continue();
    // A blocked vehicle doesn't even roll on to its next point. The step is capped, so a long
    // frame can't throw it far along the curve.
    if ( !m_bBlockedAhead )
        m_pxSpline->UpdatePosition( std::min( Mireo_Timers::GetGameFrameTime(), LONGEST_STEP ) );

    if ( m_pxSpline->IsStopped() )
    {
        // A stop that was neither ordered nor the end of the route leaves m_bFollowing on, so
        // Drive is called again and can continue once the way is free.
        m_bFollowing = !m_bStopRequested && !m_pxSpline->IsAtEnd();
        return;
    }

    Tovak_Vehicle_Track_Dynamics xWheels( 4 );
    xWheels.SetDimensions( AXLE_REACH, AXLE_REACH, HALF_TRACK, HALF_TRACK );
    PlaceOnGround( xWheels );
}

// The spline supplies place and heading, the wheels fit them to the ground, and the body takes the
// result. The caller must have given the wheels their dimensions, and the spline must exist.
void Tovak_ServerEntity_Vehicle::PlaceOnGround( Tovak_Vehicle_Track_Dynamics& xWheels )
{
    constexpr float LEAST_LENGTH_SQUARED = 0.01f;
    const Mireo_Vector_3 xForward = m_pxSpline->GetOrientation().GetColumn( 2 );
    // A heading whose level part is shorter than 0.1 gives no usable direction, so the vehicle
    // keeps the one it has.
    const bool bHasHeading =
        MIREO_VERIFY( xForward.Horizontal().MagnitudeSquared() >= LEAST_LENGTH_SQUARED, "Zero fixed up returned" );
    xWheels.SetHeading( bHasHeading ? xForward : GetOrientation().GetColumn( 2 ) );
    xWheels.SetPosition( m_pxSpline->GetPosition() );
    xWheels.Update();
    m_pxDynamicObject->SetPosition( xWheels.GetPosition() );
    m_pxDynamicObject->SetOrientation( xWheels.GetOrientation() );
}

void Tovak_ServerEntity_Vehicle::Update()
{
    SendClientUpdate( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, PackUpdate(), m_usClassification ) );
}

Tovak_Message_Vehicle Tovak_ServerEntity_Vehicle::PackUpdate() const
{
    Tovak_Message_Vehicle xUpdate = { .m_xActor = Tovak_Message_Actor::Pack( *this ),
                                      .m_iVehicleType = m_eVehicleType,
                                      .m_fSpeed = m_fCurrentSpeed,
                                      .m_uBrokenParts = m_uBrokenParts,
                                      .m_uStateFlags = m_xVehicleStateFlags };
    std::ranges::copy( m_auSeats, xUpdate.m_auPassengers );
    return xUpdate;
}

// ---- Events ----

bool Tovak_ServerEntity_Vehicle::HandleMessage( const Mireo_Message* pxMessage )
{
    using Goal = Tovak_ServerEntity_Event_Goal;
    if ( !pxMessage || pxMessage->GetMsgID() != TOVAK_MSG_GOALUPDATE )
        return Tovak_ServerEntity_Actor::HandleMessage( pxMessage );

    if ( GenericGoalData xGoal;
         IsOrderOfLevel( *pxMessage ) && Goal::CopyGoalData( Goal::GetKindOfMessage( *pxMessage ), *pxMessage, xGoal ) )
        UpdateGoal( xGoal );
    // A goal message ends here even if it was refused or couldn't be copied; the actor's handler
    // doesn't get to see it.
    return true;
}

void Tovak_ServerEntity_Vehicle::UpdateGoal( const GenericGoalData& xGoal )
{
    switch ( xGoal.m_eKind )
    {
    case TovakGoalKind_Halt:
        // Tanks disregard this goal altogether. Others stop on the spot and then go on into the
        // case below, which records the stop.
        if ( IsTank() )
            return;
        m_bFollowing = false;
        if ( m_pxSpline )
            m_pxSpline->Halt();
        [[fallthrough]];
    case TovakGoalKind_Hold:
        // While the vehicle is on hold the order isn't recorded, though the ride is still told to
        // stop.
        m_bStopRequested |= !m_bHold;
        // With a ride under way it goes on following until Drive has brought it to the next point;
        // without one there is nothing to finish.
        m_bFollowing &= m_pxSpline != nullptr;
        return StopAtNextPoint();
    case TovakGoalKind_Patrol:
        if ( m_bHold )
            return;
        m_bFollowing = true;
        m_bStopRequested = false;
        return;
    case TovakGoalKind_ChangeTeam:
        if ( MIREO_VERIFY( xGoal.m_iValue >= 0 && xGoal.m_iValue < TOVAK_NUMBER_OF_TEAMS, "Invalid team" ) )
            m_eTeam = static_cast<Tovak_Team>( xGoal.m_iValue );
        return;
    default: MIREO_FAIL( "Error, goal not understood" );
    }
}

// Lays a curve from where the vehicle stands through its patrol points. If there are no points or
// no route is found, m_pxSpline stays empty, and Drive tries again as long as the vehicle is
// following.
void Tovak_ServerEntity_Vehicle::StartOnSpline()
{
    if ( !MIREO_VERIFY( !m_axPatrolPoints.empty(), "Trying to follow spline when no patrol points exist" ) )
        return;

    // Between two points at one place the curve would run backwards.
    std::vector<Mireo_Vector_3> axPoints = { GetPosition() };
    for ( const Tovak_PatrolPoint& xPoint : m_axPatrolPoints )
    {
        // Each point is measured against the last one kept, beginning with the vehicle's own
        // place. With points 0.2 and 0.4 metres away in a line, the first is dropped and the
        // second kept.
        if ( ( xPoint.xPosition - axPoints.back() ).Horizontal().Magnitude() > VEHICLE_SAME_POINT )
            axPoints.push_back( xPoint.xPosition );
    }

    Tovak_VehicleTurn xStartTurn, xEndTurn;
    if ( !Tovak_Vehicle_Tracks::RouteToControlPoints( axPoints, GetOrientation().GetColumn( 2 ).Horizontal(), {}, xStartTurn,
                                                      xEndTurn ) )
        return;
    MIREO_ASSERT( xStartTurn.m_fAngle == 0.0f, "fTheta exists - would benefit from being able to turn on the spot." );

    m_pxSpline = std::make_unique<Tovak_Vehicle_Track_Spline>();
    m_pxSpline->SetControlPoints( axPoints );
    m_pxSpline->SetStartTurn( { xStartTurn.m_xDirection } );
    // The ride begins at the speed the vehicle already has, so that it doesn't jerk when it joins
    // the curve.
    m_pxSpline->m_fStartSpeed = GetForwardSpeed();
    m_pxSpline->m_fCruisingSpeed = m_fCruisingSpeed;
    m_pxSpline->m_fMaxTurnRate = GetMaxTurnRate();
}

void Tovak_ServerEntity_Vehicle::StopAtNextPoint()
{
    if ( m_pxSpline )
        m_pxSpline->m_bStopAtNextPoint = true;
}

void Tovak_ServerEntity_Vehicle::SetStateFlag( Tovak_VehicleStateFlag eFlag, bool bOn )
{
    m_xVehicleStateFlags = bOn ? m_xVehicleStateFlags | eFlag : m_xVehicleStateFlags & ~eFlag;
}

void Tovak_ServerEntity_Vehicle::SetSeatOccupant( uint32_t uGuid, int iSeat )
{
    if ( !MIREO_VERIFY( Tovak_IsSeat( iSeat ), "Seat number failed sanity check." ) )
        return;
    m_auSeats[iSeat] = uGuid;
    // Emptying a seat doesn't take this flag away again: it says that somebody has been aboard,
    // not that somebody is.
    if ( uGuid != MIREO_GUID_UNREGISTERED )
        SetStateFlag( TOVAK_VEHICLE_CREWED, true );
}

// Only tells the clients which animation the passenger plays at which seat. The seat itself
// changes hands through SetSeatOccupant.
void Tovak_ServerEntity_Vehicle::SetPassenger( uint32_t uGuid, int iSeat, int eAnim )
{
    if ( !MIREO_VERIFY( Tovak_IsSeat( iSeat ), "Bad seat number" ) ||
         !MIREO_VERIFY( uGuid != MIREO_GUID_UNREGISTERED, "Unregistered passenger guid" ) ||
         !MIREO_VERIFY( eAnim != TOVAK_ANIM_NULL, "Null vehicle enter/exit anim" ) )
        return;

    const Tovak_Message_VehiclePassenger xPassenger = { m_xVehicleStateFlags, uGuid, iSeat, static_cast<uint16_t>( eAnim ) };
    SendMessage( Mireo_Network::CreateMessage( TOVAK_MSG_VEHICLE_PASSENGER, xPassenger ), MIREO_DEST_CLIENT_ENTITY );
}

void Tovak_ServerEntity_Vehicle::SetDoorOpen( int eDoorAnim, bool bOpen )
{
    Tovak_Message_Vehicle::SetDoorAnimBit( m_xVehicleStateFlags, eDoorAnim, bOpen );
}

// ---- Questions ----

bool Tovak_ServerEntity_Vehicle::IsDriving() const
{
    return m_bFollowing && m_pxSpline && !m_pxSpline->IsStopped();
}

// On a ride the point lies along the curve, round its bends; otherwise it is straight out from the
// nose.
Mireo_Vector_3 Tovak_ServerEntity_Vehicle::GetPositionAhead( float fMetres ) const
{
    return IsDriving() ? m_pxSpline->GetPositionAhead( fMetres ) : GetPosition() + GetOrientation().GetColumn( 2 ) * fMetres;
}

bool Tovak_ServerEntity_Vehicle::IsReadyToDrive() const
{
    return m_pxDirectorVehicle->Update();
}

uint32_t Tovak_ServerEntity_Vehicle::GetSeatOccupant( int iSeat ) const
{
    return MIREO_VERIFY( Tovak_IsSeat( iSeat ), "Bad seat number" ) ? m_auSeats[iSeat] : MIREO_GUID_UNREGISTERED;
}

int Tovak_ServerEntity_Vehicle::FindSeatOfGuid( uint32_t uGuid ) const
{
    const auto puFound = std::ranges::find( m_auSeats, uGuid );
    // Without the test for an unregistered guid, a search for nobody would find the first empty
    // seat.
    return uGuid != MIREO_GUID_UNREGISTERED && puFound != m_auSeats.end() ? static_cast<int>( puFound - m_auSeats.begin() )
                                                                          : NO_SEAT;
}

Tovak_Director* Tovak_ServerEntity_Vehicle::GetDirector() const
{
    return m_pxDirectorVehicle.get();
}

// Rolling backwards counts as 0, so StartOnSpline never gives the curve a negative speed.
float Tovak_ServerEntity_Vehicle::GetForwardSpeed() const
{
    return std::max( Mireo_Vector_3::DotProduct( GetVelocity(), GetOrientation().GetColumn( 2 ) ), 0.0f );
}

uint32_t Tovak_ServerEntity_Vehicle::ConvertAnimToHash( int iAnim ) const
{
    return Tovak_Animation_Vehicle::GetVehicleAnim( m_eVehicleType, iAnim );
}

int Tovak_ServerEntity_Vehicle::ConvertHashToAnim( uint32_t uHash ) const
{
    return Tovak_Animation_Vehicle::GetVehicleAnimFromHash( m_eVehicleType, uHash );
}

int Tovak_ServerEntity_Vehicle::GetMaterialID() const
{
    // The sum below works only while the resistances run in the order of the vehicle classes, so
    // that a towed gun, for example, comes out as artillery. The assertion compares the distance
    // between two entries; a swap among those in between would pass unnoticed.
    static_assert( TOVAK_RESISTANCE_ARTILLERY - TOVAK_RESISTANCE_TANK == TOVAK_VEHICLE_CLASS_TOWED_GUN, "in the same order" );
    return TOVAK_RESISTANCE_TANK + static_cast<int>( m_eKind );
}
