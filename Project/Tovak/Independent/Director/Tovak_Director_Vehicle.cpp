/*
 * Seats a crew in a vehicle and gets it out again. Each seat is a small state machine:
 * approaching, getting in, seated, getting out, stepping clear, or dead. Process drives the seats
 * by time and by the state of the men, while OnPuppetInstructionsDone moves them on when their
 * tasks are finished; both go through SetStatus, BeginTransfer or Vacate. The seats here and the
 * occupants held by the vehicle must agree, so Unseat and UpdateInside write to both. Doors are
 * worked out from the seats once they have been updated.
 */
#include "Director/Tovak_Director_Vehicle.h"

#include "Animation/Tovak_Animation_Vehicle.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_System.h"
#include "Dynamics/Mireo_Collision_Object.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_Extents.h"

#include <utility>

namespace
{
using Catalogue = Tovak_Animation_Vehicle;

// Seconds.
constexpr float CREW_READY_AFTER = 1.0f;
constexpr float CREW_LEAVES_EARLIEST = 3.0f;
// StateFields also uses this as the largest value that it accepts for m_fCrewSeconds.
constexpr float CREW_LEAVES_LATEST = 5.0f;
constexpr float CREW_LONGEST_APPROACH = 20.0f;
constexpr float CREW_UNSEEN_CLIMB = 3.0f; // on a machine that shows nothing
constexpr float CREW_LONGEST_CLIMB = 8.0f;
constexpr float CREW_LONGEST_WAIT = 6.0f;           // for another to step away from his door
constexpr float CREW_LONGEST_STEPPING_CLEAR = 1.0f; // he needs 0.8, unless the next man stands in his way
constexpr float CREW_DOOR_TAKEN = 1.3f;             // by one who climbs in

constexpr float CREW_MOVING_SPEED = 0.5f; // metres a second, of the vehicle
constexpr int16_t CREW_DAMAGED_BONE = 3;
constexpr uint32_t CREW_WHOLE_BODY = TOVAK_PUPPET_EMPTY_HANDS | TOVAK_PUPPET_LATCHED; // nothing plays over his animation

// Metres.
constexpr float CREW_CLEAR_DISTANCE = 1.4f;  // so near that he needs no route
constexpr float CREW_DOOR_REACH = 1.8f;      // so near he has come to his door
constexpr float CREW_ELBOW_ROOM = 0.2f;      // between him and the vehicle as he passes
constexpr float CREW_CORNER_DISTANCE = 2.2f; // so wide that he looks round the corner before he counts as there
constexpr float CREW_UNMARKED_DOOR_SIDE = 2.0f;
constexpr float CREW_UNMARKED_DOOR_SPACING = 1.0f;

// Only a client half knows the markers, which lean with the vehicle: on a hill the ground behind it may be a metre and more
// above where it stands. Without one the crew lines up on both sides, the driver on the left.
Mireo_Vector_3 Crew_GetDoorPlace( const Tovak_ServerEntity_Vehicle& xVehicle, int iSeat )
{
    const Tovak_ClientEntity_Actor* const pxShown = Tovak_ClientEntity_Actor::FindByGuid( xVehicle.GetGuid() );
    if ( Mireo_Vector_3 xMarker;
         pxShown && pxShown->GetMarkerPosition( Mireo_CalculateHashID( g_axVehicleSeats[iSeat].m_szBoardingMarker ), xMarker ) )
        return xMarker;

    // Even seats go left and odd ones right, each pair 1 m further back: seat 0 stands at x -2, z
    // 0, and seat 3 at x 2, z -1.
    const Mireo_Vector_3 xOffset = { iSeat % 2 ? CREW_UNMARKED_DOOR_SIDE : -CREW_UNMARKED_DOOR_SIDE, 0.0f,
                                     -CREW_UNMARKED_DOOR_SPACING * static_cast<float>( iSeat / 2 ) };
    return xVehicle.GetPosition() + xVehicle.GetOrientation() * xOffset;
}

// On a slope the ground at the door is higher or lower than at the vehicle. One who is set down inside it can't take a step.
Mireo_Vector_3 Crew_FindGround( const Mireo_Vector_3& xDoor )
{
    constexpr float REACH = 1.0f;  // metres up and down
    constexpr float CLEAR = 0.15f; // his box is as wide as he is, and uphill it would be in the ground
    const Mireo_LOS_OutputData& xGround = Mireo_LOS::FindGround( xDoor, REACH, 2.0f * REACH );
    // The y axis points down. Ground found 0.4 m below the door lowers the place by 0.25 m, which
    // leaves the 0.15 m of clearance. Where nothing is hit, the door's own height is kept.
    return xGround.m_bHitWorld ? xDoor + Mireo_Vector_3{ 0.0f, xGround.m_fDistanceToIntersection - CLEAR, 0.0f } : xDoor;
}

Mireo_Vector_3 Crew_ToVehicleFrame( const Tovak_ServerEntity_Vehicle& xVehicle, const Mireo_Vector_3& xPoint )
{
    // In this frame the vehicle's box lies along the axes, so plain comparisons with its extents
    // hold however the vehicle is turned or tilted.
    return xVehicle.GetOrientation().InverseRotate( xPoint - xVehicle.GetPosition() );
}

// Neither a wall nor another vehicle is there.
bool Crew_HasRoomAt( const Mireo_Vector_3& xPlace, const Tovak_ServerEntity_Vehicle& xVehicle )
{
    constexpr float HALF_WIDTH = 0.25f;
    // Reaches from 0.7 m to 1.6 m above his feet, so that low things and the rise of a slope don't
    // count.
    const Mireo_Collision_Box xTrunk = { -HALF_WIDTH, HALF_WIDTH, -1.6f, -0.7f, -HALF_WIDTH, HALF_WIDTH };
    return Mireo_Dynamics_System::GetCollisionsAt( xPlace, xTrunk, true ) &&
           !Tovak_ServerEntity_Vehicle::s_xVehicleList.FindIf( [&]( const Tovak_ServerEntity_Vehicle& xOther ) {
               const Mireo_AABB& xBody = Tovak_Extents::GetBoxExtents( xOther.GetExtentsIndex() );
               Mireo_Vector_3 xInside = Crew_ToVehicleFrame( xOther, xPlace );
               xInside.y = std::clamp( xInside.y, xBody.MinY, xBody.MaxY ); // his feet are below it
               // His own vehicle is left out, since its doors lie close beside it.
               return &xOther != &xVehicle && !xOther.IsInactive() && xBody.Grown( HALF_WIDTH ).ContainsPoint( xInside );
           } );
}

// The seat whose door he leaves by. Where there is no room at his own it is another's: else he would be stuck for good.
int Crew_FindDoorOut( const Tovak_ServerEntity_Vehicle& xVehicle, int iSeat, int iNumSeats )
{
    const auto fnHasRoom = [&]( int iDoor ) {
        return Crew_HasRoomAt( Crew_FindGround( Crew_GetDoorPlace( xVehicle, iDoor ) ), xVehicle );
    };
    if ( fnHasRoom( iSeat ) )
        return iSeat;
    // Tried in the order of the seats, not by nearness.
    for ( int iOther = 0; iOther < iNumSeats; ++iOther )
    {
        if ( fnHasRoom( iOther ) )
            return iOther;
    }
    // With no room anywhere he leaves by his own door all the same, instead of staying inside for
    // good.
    return iSeat;
}

bool Crew_IsSomebodyAt( const Mireo_Vector_3& xPlace )
{
    constexpr float SHOULDERS = 0.5f;
    return Tovak_ServerEntity_Human::s_xHumanList.FindIf( [&]( const Tovak_ServerEntity_Human& xHuman ) {
        // Men in vehicles and the dying are passed over; otherwise a body beside the door would
        // hold the crew back.
        return !xHuman.IsInactive() && !xHuman.IsDying() && !xHuman.m_bInVehicle &&
               xHuman.GetPosition().IsWithinDistanceSquared( xPlace, SHOULDERS * SHOULDERS );
    } );
}

// For one who climbs in or out. ANY_SEAT while he is seen beside the vehicle, and for one who isn't shown.
template <class Function>
int Crew_FindNearestSeat( const Tovak_ServerEntity_Vehicle& xVehicle, const Tovak_ServerEntity_Human& xHuman, int iNumSeats,
                          Function fnIsFree )
{
    const Tovak_ClientEntity_Actor* const pxShown = Tovak_ClientEntity_Actor::FindByGuid( xVehicle.GetGuid() );
    const Tovak_ClientEntity_Human* const pxClimber = xHuman.GetClientHuman();
    Mireo_Vector_3 xChest;
    // What counts is where he is seen, so both the vehicle and the man need a client half, and his
    // chest marker must be found.
    if ( !pxShown || !pxClimber || !pxClimber->GetMarkerPosition( Mireo_CalculateHashID( "gore_u_chest" ), xChest ) )
        return Tovak_Director_Vehicle::ANY_SEAT;

    const Mireo_AABB& xBody = Tovak_Extents::GetBoxExtents( xVehicle.GetExtentsIndex() );
    Mireo_Vector_3 xInside = Crew_ToVehicleFrame( xVehicle, xChest );
    // Put at the middle height of the box, so only his place over the ground plan decides whether
    // he is inside.
    xInside.y = xBody.GetCentre().y;
    if ( !xBody.ContainsPoint( xInside ) )
        return Tovak_Director_Vehicle::ANY_SEAT;

    int iNearest = Tovak_Director_Vehicle::ANY_SEAT;
    float fNearest = Mireo_Maths::LargeFloat;
    for ( int iSeat = 0; iSeat < iNumSeats; ++iSeat )
    {
        Mireo_Vector_3 xSeat;
        // A seat whose marker can't be found is passed over, even if it is free.
        if ( !fnIsFree( iSeat ) ||
             !pxShown->GetMarkerPosition( Mireo_CalculateHashID( g_axVehicleSeats[iSeat].m_szMarker ), xSeat ) )
            continue;
        const float fAway = ( xSeat - xChest ).Horizontal().MagnitudeSquared();
        // Of two seats equally near, the one with the lower index wins.
        if ( fAway < fNearest )
        {
            fNearest = fAway;
            iNearest = iSeat;
        }
    }
    return iNearest;
}

// The waypoints know nothing of the vehicle: whoever has his door on its far side goes there by its corners.
Mireo_Vector_3 Crew_GetNextPlace( const Tovak_ServerEntity_Vehicle& xVehicle, int iSeat, const Mireo_Vector_3& xFrom )
{
    const Mireo_AABB& xBody = Tovak_Extents::GetBoxExtents( xVehicle.GetExtentsIndex() );
    const float fHeight = xBody.GetCentre().y;
    const auto fnIntoBox = [&]( const Mireo_Vector_3& xPlace ) {
        const Mireo_Vector_3 xInside = Crew_ToVehicleFrame( xVehicle, xPlace );
        // Everything is brought to one height in the vehicle's frame, which turns the search for a
        // way round it into a flat one.
        return Mireo_Vector_3{ xInside.x, fHeight, xInside.z };
    };
    const auto fnIsClear = [&]( const Mireo_Vector_3& xStart, const Mireo_Vector_3& xEnd ) {
        Mireo_Vector_3 xDirection = xEnd - xStart;
        const float fLength = xDirection.Normalise();
        float fDistance = fLength;
        // The length goes in as the limit and the distance of the hit comes out. A box that is
        // only met beyond the end of the stretch doesn't block it.
        return !Mireo_LOS::IntersectSegmentBox( xBody.Grown( CREW_ELBOW_ROOM ), xStart, xDirection, &fDistance ) ||
               fDistance > fLength;
    };

    const Mireo_Vector_3 xDoorPlace = Crew_GetDoorPlace( xVehicle, iSeat );
    const Mireo_Vector_3 xHere = fnIntoBox( xFrom ), xDoor = fnIntoBox( xDoorPlace );
    if ( fnIsClear( xHere, xDoor ) )
        return xDoorPlace;

    constexpr float ANOTHER_CORNER = 100.0f; // metres: rather one from which he sees his door
    const Mireo_AABB xRound = xBody.Grown( CREW_CORNER_DISTANCE );
    // Stands if no corner can be reached in a straight line, so he is then sent straight for the
    // door.
    Mireo_Vector_3 xNext = xDoor;
    float fShortest = Mireo_Maths::LargeFloat;
    for ( const float fX : { xRound.MinX, xRound.MaxX } )
    {
        for ( const float fZ : { xRound.MinZ, xRound.MaxZ } )
        {
            const Mireo_Vector_3 xCorner = { fX, fHeight, fZ };
            // A corner with a way of 9 m but no view of the door counts as 109, and loses to one
            // with 14 m that has it. If no corner that he can reach has the view, the shortest way
            // still wins, and the next is chosen from there.
            const float fWay = ( xCorner - xHere ).Magnitude() + ( xDoor - xCorner ).Magnitude() +
                               ( fnIsClear( xCorner, xDoor ) ? 0.0f : ANOTHER_CORNER );
            // Only a corner that he can walk to in a straight line is taken. The corners lie 2.2 m
            // out and the body is widened by just 0.2 m, so the way along one side from corner to
            // corner is clear.
            if ( fWay < fShortest && fnIsClear( xHere, xCorner ) )
            {
                fShortest = fWay;
                xNext = xCorner;
            }
        }
    }
    // Back in the world, but at the height of the vehicle's own place; the height of the box was
    // only for the test.
    const Mireo_Vector_3 xPlace = xVehicle.GetPosition() + xVehicle.GetOrientation() * xNext;
    return { xPlace.x, xVehicle.GetPosition().y, xPlace.z };
}

// The velocity is measured, and zero while the game stands: by that alone men would climb out in full drive. Who is blocked
// stands, whatever speed he wants to go on with.
bool Crew_IsMoving( const Tovak_ServerEntity_Vehicle& xVehicle )
{
    const float fDriven = xVehicle.IsBlockedAhead() ? 0.0f : xVehicle.GetCurrentSpeed();
    // With a measured speed of 0 and a driven speed of 6 it counts as moving. If it is blocked
    // ahead the 6 is dropped, and it counts as standing.
    return std::max( xVehicle.GetVelocity().Horizontal().Magnitude(), fDriven ) > CREW_MOVING_SPEED;
}

bool Crew_IsSeatedDeath( int eAnim )
{
    // A test of a range: an animation put between these two in the enum would count as a seated
    // death as well.
    return ( eAnim >= TOVAK_ANIM_SPECIAL_VEHICLE_DRIVER_DEATH && eAnim <= TOVAK_ANIM_SPECIAL_TANK_BURNING_DEATH ) ||
           eAnim == TOVAK_ANIM_SPECIAL_MOTORBIKE1_DRIVER_DEATH;
}
}

// ---- Life ----

void Tovak_Director_Vehicle::StateFields( Mireo_RecordCursor& xRecord )
{
    Tovak_CheckedField( xRecord, m_iVehicleType, TOVAK_VEHICLE_NULL, TOVAK_NUM_VEHICLE_TYPES - 1 );
    Tovak_NonNegativeField( xRecord, m_fReadySeconds );
    Tovak_CheckedField( xRecord, m_fCrewSeconds, 0.0f, CREW_LEAVES_LATEST );
    xRecord.Flag( m_bDisabled );
    for ( Seat& xSeat : m_axSeats )
    {
        xRecord.Field( xSeat.m_uGuid );
        Tovak_CheckedField( xRecord, xSeat.m_eStatus, TOVAK_SEAT_EMPTY, TOVAK_SEAT_DEAD );
        Tovak_NonNegativeField( xRecord, xSeat.m_fSeconds );
        xRecord.ByteFlag( xSeat.m_bWantsOut );
        xRecord.ByteFlag( xSeat.m_bWaiting );
        // Kept when writing and cleared when reading, so that each man's instructions are built
        // anew after a load.
        xSeat.m_bInstructed &= !xRecord.IsReading();
    }
}

// ---- Frame ----

void Tovak_Director_Vehicle::Process()
{
    Vehicle* const pxVehicle = FindVehicle();
    if ( !pxVehicle || !pxVehicle->CanUpdate() )
        return;

    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    m_fCrewSeconds = std::max( m_fCrewSeconds - fSeconds, 0.0f );
    for ( int iSeat = 0; iSeat < TOVAK_MAX_SEATS; ++iSeat )
    {
        Seat& xSeat = m_axSeats[iSeat];
        // Takes over somebody whom the vehicle already has in a seat that is still empty here.
        if ( xSeat.m_eStatus == TOVAK_SEAT_EMPTY && pxVehicle->GetSeatOccupant( iSeat ) != MIREO_GUID_UNREGISTERED )
            SetSeatOccupant( iSeat, pxVehicle->GetSeatOccupant( iSeat ) );
        if ( xSeat.m_eStatus == TOVAK_SEAT_EMPTY )
            continue;

        xSeat.m_fSeconds += fSeconds;
        UpdateSeat( *pxVehicle, iSeat );
    }
    UpdateDoors( *pxVehicle );
    // The crew must be ready for a full second without a break: one frame in which it isn't puts
    // this back to zero.
    m_fReadySeconds = IsCrewReady() ? std::min( m_fReadySeconds + fSeconds, CREW_READY_AFTER ) : 0.0f;
}

void Tovak_Director_Vehicle::UpdateSeat( Vehicle& xVehicle, int iSeat )
{
    const Seat& xSeat = m_axSeats[iSeat];
    Human* const pxHuman = Human::FindByGuid( xSeat.m_uGuid );
    // Must come before the test below, which would vacate the seat of anyone whom this vehicle
    // hasn't locked.
    if ( pxHuman && xSeat.IsInside() )
        pxHuman->SetLockingGuid( m_uOwnerGuid ); // a level's crew has never asked
    // A man outside who has been locked by another or made inactive loses his seat. Those inside
    // keep theirs even while inactive.
    if ( !pxHuman || pxHuman->m_uLockingGuid != m_uOwnerGuid || ( pxHuman->IsInactive() && !xSeat.IsInside() ) )
        return Vacate( iSeat );
    if ( xSeat.IsInside() )
        return UpdateInside( xVehicle, iSeat, *pxHuman );

    // One who dies on his way to the door or stepping clear just falls where he is; only a climber
    // has to be put somewhere first.
    if ( pxHuman->IsDying() )
        return xSeat.IsClimbing() ? DropClimber( xVehicle, iSeat, *pxHuman ) : Vacate( iSeat );

    switch ( xSeat.m_eStatus )
    {
    case TOVAK_SEAT_APPROACHING:
        if ( xVehicle.IsDestroyed() || m_bDisabled || xSeat.m_fSeconds > CREW_LONGEST_APPROACH )
            Vacate( iSeat );
        break;
    case TOVAK_SEAT_GETTING_IN:
        if ( xVehicle.IsDestroyed() )
            return Vacate( iSeat );
        if ( !HasClimbedIn( iSeat, *pxHuman ) )
            break;
        SetStatus( iSeat, TOVAK_SEAT_SEATED );
        // The status has to be set first, for SitDown builds the instructions from it.
        return SitDown( xVehicle, iSeat, *pxHuman );
    case TOVAK_SEAT_GETTING_OUT:
        // Catches one whose animation is never reported as done; normally OnPuppetInstructionsDone
        // makes this change.
        if ( xSeat.m_fSeconds > CREW_LONGEST_CLIMB )
            SetStatus( iSeat, TOVAK_SEAT_STEPPING_CLEAR );
        break;
    default:
        if ( xSeat.m_fSeconds > CREW_LONGEST_STEPPING_CLEAR )
            Vacate( iSeat );
    }
}

// Who is shot as he climbs in or out falls from where he is seen: on to the nearest free seat that has his door, or outside to
// the ground.
void Tovak_Director_Vehicle::DropClimber( Vehicle& xVehicle, int iSeat, Human& xHuman )
{
    // On his way in he is shown at the door, and still stands where he came from.
    if ( Tovak_ClientEntity_Human* const pxShown = xHuman.GetClientHuman() )
    {
        const Mireo_Vector_3 xPlace = pxShown->GetBoardingPosition();
        // The man himself is put on the ground below the place, while his client half stays where
        // it was seen. That is what the search for the nearest seat goes by.
        xHuman.MoveByHand( Crew_FindGround( xPlace ) );
        pxShown->SetPositionAndOrientation( xPlace, xHuman.GetOrientation() );
    }

    const auto fnGetDoor = [&]( int iOf ) { return Catalogue::GetSeatDoorAnim( m_iVehicleType, iOf, false ); };
    // His own seat always qualifies. Others must be empty and share its door for leaving, so he
    // doesn't fall through to the far side.
    const int iNearest = Crew_FindNearestSeat( xVehicle, xHuman, GetNumSeats(), [&]( int iOther ) {
        return iOther == iSeat ||
               ( m_axSeats[iOther].m_eStatus == TOVAK_SEAT_EMPTY && fnGetDoor( iOther ) == fnGetDoor( iSeat ) );
    } );
    if ( iNearest == ANY_SEAT )
        return Vacate( iSeat );

    // The old seat is emptied before the new one is filled. In that order it also works when both
    // are the same seat.
    const uint32_t uGuid = std::exchange( m_axSeats[iSeat], {} ).m_uGuid;
    m_axSeats[iNearest] = { uGuid, TOVAK_SEAT_SEATED };
    SitDown( xVehicle, iNearest, xHuman );
}

// All who show him hear at once that he sits there. Else he is seen on his way to the vehicle's middle first.
void Tovak_Director_Vehicle::SitDown( Vehicle& xVehicle, int iSeat, Human& xHuman )
{
    // Comes first because it may turn the status to dead, and the animation chosen on the next
    // line follows the status.
    UpdateInside( xVehicle, iSeat, xHuman );
    xHuman.m_ePuppetAnim = GetInstructions( xVehicle, iSeat, xHuman ).m_eAnim;
    xHuman.Update();
    xVehicle.Update();
}

void Tovak_Director_Vehicle::UpdateInside( Vehicle& xVehicle, int iSeat, Human& xHuman )
{
    Seat& xSeat = m_axSeats[iSeat];
    // Repeated in every frame, so the vehicle and the man stay in step with the seat.
    xVehicle.SetSeatOccupant( xSeat.m_uGuid, iSeat );
    xHuman.m_uCarriedByGuid = m_uOwnerGuid;
    xHuman.m_bInVehicle = true;

    if ( xHuman.IsDestroyed() )
    {
        // A death chosen for a man on his feet is replaced by one that fits the seat; one that is
        // already a seated death is kept.
        if ( !Crew_IsSeatedDeath( xHuman.m_eDeathAnimToPlay ) )
            xHuman.m_eDeathAnimToPlay = Catalogue::GetPassengerDeathAnim( m_iVehicleType, iSeat != TOVAK_DRIVERS_SEAT );
        return SetStatus( iSeat, TOVAK_SEAT_DEAD );
    }

    // The wounded stay where they are.
    const bool bLeaves = ( xSeat.m_bWantsOut || IsCrewLeaving() ) && !xHuman.IsWounded() && !xHuman.IsInactive();
    SetStatus( iSeat, bLeaves ? TOVAK_SEAT_GETTING_OUT : TOVAK_SEAT_SEATED );
    // Marks one who is to leave but still sits inside; UpdateDoors keeps his door shut as long as
    // it is set.
    xSeat.m_bWaiting = bLeaves;
    // A turret that is turned away holds the crew back, except in a wreck, where the gun no longer
    // matters.
    if ( !bLeaves || Crew_IsMoving( xVehicle ) || !( xVehicle.IsDestroyed() || xVehicle.IsMainGunCentred() ) )
    {
        // The clock is held at zero while he can't leave, so the 6 s of waiting for a clear door
        // are counted only from when the vehicle stands and its gun is centred.
        xSeat.m_fSeconds = 0.0f;
        return;
    }

    const int iDoor = Crew_FindDoorOut( xVehicle, iSeat, GetNumSeats() );
    const Mireo_Vector_3 xPlace = Crew_FindGround( Crew_GetDoorPlace( xVehicle, iDoor ) );
    // Once the 6 s are over he climbs out even if somebody is still standing there.
    if ( xSeat.m_fSeconds < CREW_LONGEST_WAIT && Crew_IsSomebodyAt( xPlace ) )
        return;

    Unseat( iSeat );
    xHuman.SetPositionAndDirection( xPlace, ( xPlace - xVehicle.GetPosition() ).Horizontal().Normalised() );
    // BeginTransfer takes the door over into the fresh seat and chooses the animation by it, so it
    // must be set before that call.
    xSeat.m_iDoor = iDoor;
    BeginTransfer( xVehicle, iSeat, false );
}

// Several seats may share one.
void Tovak_Director_Vehicle::UpdateDoors( Vehicle& xVehicle ) const
{
    // All closing comes before all opening. If seats 1 and 2 share a door and only seat 1 is using
    // it, seat 2 closes it in the first round and seat 1 opens it in the second; in one mixed
    // round the later seat would win.
    for ( const bool bOpen : { false, true } )
    {
        for ( int iSeat = 0; iSeat < GetNumSeats(); ++iSeat )
        {
            // Getting in and getting out may use different doors, so each seat is looked at for
            // both.
            for ( const bool bEntering : { true, false } )
            {
                const Seat& xSeat = m_axSeats[iSeat];
                const bool bInUse =
                    xSeat.m_eStatus == ( bEntering ? TOVAK_SEAT_GETTING_IN : TOVAK_SEAT_GETTING_OUT ) && !xSeat.m_bWaiting;
                if ( const int eDoor = Catalogue::GetSeatDoorAnim( m_iVehicleType, GetDoor( iSeat ), bEntering );
                     eDoor != TOVAK_ANIM_NULL && bInUse == bOpen )
                    xVehicle.SetDoorOpen( eDoor, bOpen );
            }
        }
    }
}

void Tovak_Director_Vehicle::GetPuppetInstructions( Human& xHuman, PuppetStruct& xInstructions )
{
    const Vehicle* const pxVehicle = FindVehicle();
    const int iSeat = FindSeat( xHuman.GetGuid() );
    if ( !pxVehicle || iSeat == ANY_SEAT )
    {
        xInstructions = { .m_uFlags = TOVAK_PUPPET_RELEASE };
        return;
    }

    // Those inside have no tasks, and the door may have moved.
    Seat& xSeat = m_axSeats[iSeat];
    // A man outside gets his instructions once for each status, or again when m_bInstructed is
    // cleared. On the approach just the place is renewed in each frame, since the vehicle may move
    // and the next corner changes as he walks.
    if ( !std::exchange( xSeat.m_bInstructed, true ) || xSeat.IsInside() )
        xInstructions = GetInstructions( *pxVehicle, iSeat, xHuman );
    else if ( xSeat.m_eStatus == TOVAK_SEAT_APPROACHING )
        xInstructions.m_xPosition = Crew_GetNextPlace( *pxVehicle, iSeat, xHuman.GetPosition() );
    SteerApproach( xHuman, xInstructions );
}

PuppetStruct Tovak_Director_Vehicle::GetInstructions( const Vehicle& xVehicle, int iSeat, const Human& xHuman ) const
{
    const Seat& xSeat = m_axSeats[iSeat];
    if ( xSeat.IsInside() )
    {
        // The dead keep their death animation whether the vehicle moves or not; the others change
        // between riding and resting.
        const int eAnim = xSeat.m_eStatus == TOVAK_SEAT_DEAD ? xHuman.m_eDeathAnimToPlay
                          : Crew_IsMoving( xVehicle ) ? Catalogue::GetSeatMoveAnim( m_iVehicleType, iSeat != TOVAK_DRIVERS_SEAT )
                                                      : Catalogue::GetSeatRestAnim( m_iVehicleType, iSeat );
        return { .m_eAnim = eAnim, .m_uFlags = CREW_WHOLE_BODY };
    }

    const Mireo_Vector_3 xDoor = Crew_GetDoorPlace( xVehicle, GetDoor( iSeat ) );
    const Mireo_Vector_3 xOutwards = ( xDoor - xVehicle.GetPosition() ).Horizontal().Normalised();
    switch ( xSeat.m_eStatus )
    {
    case TOVAK_SEAT_APPROACHING:
        // He is turned against the outward direction, so that he arrives facing the vehicle.
        return MakeApproach( Crew_GetNextPlace( xVehicle, iSeat, xHuman.GetPosition() ), -xOutwards,
                             TOVAK_PUPPET_WAIT_FOR_ARRIVAL | TOVAK_PUPPET_END_ROUTE );
    // Has no task to wait for: UpdateSeat finds the end of the climb by HasClimbedIn, not by a
    // report from him.
    case TOVAK_SEAT_GETTING_IN: return { .m_eAnim = GetTransferAnim( iSeat, true ), .m_uFlags = CREW_WHOLE_BODY };
    case TOVAK_SEAT_GETTING_OUT:
        return { .m_eAnim = GetTransferAnim( GetDoor( iSeat ), false ),
                 .m_uFlags = TOVAK_PUPPET_WAIT_FOR_ANIM | CREW_WHOLE_BODY };
    // Measured from where he stands when the step begins. Because the instructions are built once,
    // the goal doesn't move away from him as he walks.
    default: return MakeApproach( xHuman.GetPosition() + xOutwards * CREW_CLEAR_DISTANCE, xOutwards, TOVAK_PUPPET_SLOW_APPROACH );
    }
}

void Tovak_Director_Vehicle::OnPuppetInstructionsDone( uint32_t uGuid )
{
    Vehicle* const pxVehicle = FindVehicle();
    const int iSeat = FindSeat( uGuid );
    // Reports from men inside, or about a step whose instructions were never fetched, are ignored;
    // they would push the seat on too early.
    if ( !pxVehicle || iSeat == ANY_SEAT || !m_axSeats[iSeat].m_bInstructed || m_axSeats[iSeat].IsInside() )
        return;

    const Human* const pxHuman = Human::FindByGuid( uGuid );
    switch ( m_axSeats[iSeat].m_eStatus )
    {
    case TOVAK_SEAT_APPROACHING:
        if ( pxHuman &&
             ( Crew_GetDoorPlace( *pxVehicle, iSeat ) - pxHuman->GetPosition() ).Horizontal().Magnitude() > CREW_DOOR_REACH )
            m_axSeats[iSeat].m_bInstructed = false; // that was a corner
        else if ( IsDoorTaken( iSeat ) )
            m_axSeats[iSeat].m_bInstructed = false; // he waits there, and asks again
        else
            BeginTransfer( *pxVehicle, iSeat, true );
        return;
    case TOVAK_SEAT_GETTING_OUT: return SetStatus( iSeat, TOVAK_SEAT_STEPPING_CLEAR );
    // The ordinary end of a man's stay; the time limit in UpdateSeat does the same if he is held
    // up.
    case TOVAK_SEAT_STEPPING_CLEAR: return Vacate( iSeat );
    default: return;
    }
}

// Those who share a door would climb through each other.
bool Tovak_Director_Vehicle::IsDoorTaken( int iSeat ) const
{
    const int eDoor = Catalogue::GetSeatDoorAnim( m_iVehicleType, iSeat, true );
    for ( int iOther = 0; iOther < GetNumSeats(); ++iOther )
    {
        // The door counts as taken for the first 1.3 s of another's climb, after which the next
        // may follow. Seats without a door animation never block each other.
        if ( m_axSeats[iOther].m_eStatus == TOVAK_SEAT_GETTING_IN && m_axSeats[iOther].m_fSeconds < CREW_DOOR_TAKEN &&
             eDoor != TOVAK_ANIM_NULL && Catalogue::GetSeatDoorAnim( m_iVehicleType, iOther, true ) == eDoor )
            return true;
    }
    return false;
}

// ---- Events ----

bool Tovak_Director_Vehicle::RequestAttach( uint32_t uGuid, int iWantedSeat )
{
    const Vehicle* const pxVehicle = FindVehicle();
    const Human* const pxHuman = Human::FindByGuid( uGuid );
    if ( !pxVehicle || pxVehicle->IsDestroyed() || pxVehicle->IsInactive() || m_bDisabled || !pxHuman || pxHuman->IsDying() ||
         FindSeat( uGuid ) != ANY_SEAT )
        return false;

    const auto fnIsFree = [&]( int iSeat ) {
        // Both records must show the seat as empty, for the vehicle may hold an occupant whom
        // Process hasn't taken over yet.
        return iSeat >= 0 && iSeat < GetNumSeats() && m_axSeats[iSeat].m_eStatus == TOVAK_SEAT_EMPTY &&
               pxVehicle->GetSeatOccupant( iSeat ) == MIREO_GUID_UNREGISTERED;
    };
    // A wanted seat that is taken or out of range isn't refused: the first free one from 0 upwards
    // is given instead, and the request fails only when there is none.
    int iSeat = fnIsFree( iWantedSeat ) ? iWantedSeat : 0;
    while ( !fnIsFree( iSeat ) )
    {
        if ( ++iSeat >= GetNumSeats() )
            return false;
    }
    // The seat is his from now on, though he is still on his way, so no two men walk to the same
    // one.
    m_axSeats[iSeat] = { uGuid, TOVAK_SEAT_APPROACHING };
    return true;
}

bool Tovak_Director_Vehicle::RequestDetach( uint32_t uGuid, int )
{
    const int iSeat = FindSeat( uGuid );
    if ( iSeat == ANY_SEAT )
        return true;
    if ( m_axSeats[iSeat].m_eStatus == TOVAK_SEAT_DEAD )
        return false;

    // For one inside or still climbing in this is only a wish. SetStatus keeps it when he sits
    // down, and UpdateInside then lets him out when the vehicle allows it. The answer is yes long
    // before he is gone.
    m_axSeats[iSeat].m_bWantsOut = true;
    if ( m_axSeats[iSeat].m_eStatus == TOVAK_SEAT_APPROACHING )
        Vacate( iSeat );
    return true;
}

void Tovak_Director_Vehicle::SetSeatOccupant( int iSeat, uint32_t uGuid )
{
    if ( !MIREO_VERIFY( Tovak_IsSeat( iSeat ), "Bad seat index" ) )
        return;

    // Puts out whoever had the seat before, in the vehicle's own record too. With an unregistered
    // guid that is all that happens.
    Vacate( iSeat );
    if ( uGuid == MIREO_GUID_UNREGISTERED )
        return;

    m_axSeats[iSeat] = { uGuid, TOVAK_SEAT_SEATED };
    m_fReadySeconds = CREW_READY_AFTER; // a crew that the level has seated drives off at once
    if ( Vehicle* const pxVehicle = FindVehicle() )
        pxVehicle->SetSeatOccupant( uGuid, iSeat );
}

void Tovak_Director_Vehicle::ApplyDamageToPassengers( const Tovak_ImpactData& xImpact )
{
    Tovak_ImpactData xHit = xImpact;
    // Works on a copy: the bone and material that were hit belong to the vehicle and mean nothing
    // on a man, so they are replaced before the lethal block is applied to each.
    xHit.m_fDamage = 0.0f;
    xHit.m_usFlags &= ~TOVAK_IMPACT_KILLING;
    xHit.m_sBone = CREW_DAMAGED_BONE;
    xHit.m_eAttachment = TOVAK_ATTACHMENT_NULL;
    xHit.m_ucMaterial = Tovak_Damage_System::MATERIAL_OF_BODIES;

    for ( const Seat& xSeat : m_axSeats )
    {
        const Human* const pxHuman = Human::FindByGuid( xSeat.m_uGuid );
        // Those still walking up to the vehicle are spared, but one who is climbing in is hit with
        // the crew.
        if ( pxHuman && !pxHuman->IsDestroyed() && ( xSeat.IsInside() || xSeat.m_eStatus == TOVAK_SEAT_GETTING_IN ) )
            Tovak_Damage_System::ApplyDamage( Tovak_DamageBlock_System::GetDamageBlock( TOVAK_BLOCK_LETHAL ), xHit, xSeat.m_uGuid,
                                              xHit.m_xPosition );
    }
}

void Tovak_Director_Vehicle::OnVehicleDisabled()
{
    // The delay of 3 to 5 s is drawn only at the first call; a later one neither restarts nor
    // shortens it. A tank is left as it is.
    if ( !IsTank() && !std::exchange( m_bDisabled, true ) )
        m_fCrewSeconds = Mireo_Maths::RandomFloatInRange( CREW_LEAVES_EARLIEST, CREW_LEAVES_LATEST );
}

void Tovak_Director_Vehicle::SetStatus( int iSeat, Tovak_Seat_Status eStatus )
{
    // A call with the present status changes nothing. UpdateInside counts on that, as it sets one
    // in every frame and would otherwise keep the clock at zero. A real change resets the clock,
    // the waiting mark and the instructions, but keeps the man, his wish to leave and his door.
    if ( Seat& xSeat = m_axSeats[iSeat]; xSeat.m_eStatus != eStatus )
        xSeat = { .m_uGuid = xSeat.m_uGuid, .m_eStatus = eStatus, .m_bWantsOut = xSeat.m_bWantsOut, .m_iDoor = xSeat.m_iDoor };
}

// Where the vehicle has no animation for it, he is in or out at once.
void Tovak_Director_Vehicle::BeginTransfer( Vehicle& xVehicle, int iSeat, bool bEntering )
{
    Seat& xSeat = m_axSeats[iSeat];
    // Unlike SetStatus this drops the wish to leave, and it clears the waiting mark, so
    // UpdateDoors now opens his door.
    xSeat = { .m_uGuid = xSeat.m_uGuid,
              .m_eStatus = bEntering ? TOVAK_SEAT_GETTING_IN : TOVAK_SEAT_GETTING_OUT,
              .m_iDoor = xSeat.m_iDoor };
    // He may have arrived crouching or lying, and the climb starts from standing.
    if ( Human* const pxHuman = Human::FindByGuid( xSeat.m_uGuid ) )
        pxHuman->SetPosture( TOVAK_HUMAN_POSTURE_STAND, false );

    const int eAnim = GetTransferAnim( GetDoor( iSeat ), bEntering );
    if ( eAnim == TOVAK_ANIM_NULL )
        return SetStatus( iSeat, bEntering ? TOVAK_SEAT_SEATED : TOVAK_SEAT_STEPPING_CLEAR );

    UpdateDoors( xVehicle ); // the message has them in it
    xVehicle.SetPassenger( xSeat.m_uGuid, GetDoor( iSeat ), eAnim );
}

void Tovak_Director_Vehicle::Unseat( int iSeat )
{
    if ( Vehicle* const pxVehicle = FindVehicle() )
        pxVehicle->SetSeatOccupant( MIREO_GUID_UNREGISTERED, iSeat );
    if ( Human* const pxHuman = Human::FindByGuid( m_axSeats[iSeat].m_uGuid );
         pxHuman && pxHuman->m_uCarriedByGuid == m_uOwnerGuid )
    {
        pxHuman->m_uCarriedByGuid = MIREO_GUID_UNREGISTERED;
        pxHuman->m_bInVehicle = false;
    }
}

// He learns of it when he next asks for instructions.
void Tovak_Director_Vehicle::Vacate( int iSeat )
{
    // Must come before the seat is emptied, since it finds the man by the guid in it.
    Unseat( iSeat );
    const uint32_t uGuid = std::exchange( m_axSeats[iSeat], {} ).m_uGuid;
    if ( auto* const pxSoldier = Tovak_ServerEntity_BadGuy::FindByGuid( uGuid );
         pxSoldier && m_bDisabled && !pxSoldier->IsDying() )
        pxSoldier->EnterAlerted();
}

// ---- Questions ----

bool Tovak_Director_Vehicle::Update() const
{
    const Vehicle* const pxVehicle = FindVehicle();
    // The time alone isn't enough: m_fReadySeconds is only renewed in Process, and a man may have
    // left or died since.
    return pxVehicle && !pxVehicle->IsWounded() && !pxVehicle->IsArtillery() && m_fReadySeconds >= CREW_READY_AFTER &&
           IsCrewReady();
}

bool Tovak_Director_Vehicle::IsCrewReady() const
{
    bool bDriven = false;
    for ( int iSeat = 0; iSeat < TOVAK_MAX_SEATS; ++iSeat )
    {
        const Seat& xSeat = m_axSeats[iSeat];
        if ( xSeat.m_eStatus == TOVAK_SEAT_EMPTY || xSeat.m_eStatus == TOVAK_SEAT_DEAD )
            continue;
        // Anyone still approaching, climbing or getting out holds the vehicle back, so it doesn't
        // drive off without him.
        if ( xSeat.m_eStatus != TOVAK_SEAT_SEATED )
            return false;

        const Human* const pxHuman = Human::FindByGuid( xSeat.m_uGuid );
        // In a tank any living man in a seat will do, while elsewhere it must be the one in the
        // driver's seat. The dead neither drive nor delay.
        bDriven |= pxHuman && !pxHuman->IsDying() && ( iSeat == TOVAK_DRIVERS_SEAT || IsTank() );
    }
    return bDriven;
}

Tovak_Seat_Status Tovak_Director_Vehicle::GetSeatStatus( int iSeat ) const
{
    return MIREO_VERIFY( Tovak_IsSeat( iSeat ), "Bad seat index" ) ? m_axSeats[iSeat].m_eStatus : TOVAK_SEAT_EMPTY;
}

int Tovak_Director_Vehicle::GetNumSeats() const
{
    // With no vehicle type there are no seats, so RequestAttach refuses everybody.
    return m_iVehicleType == TOVAK_VEHICLE_NULL ? 0 : Catalogue::GetSeatCount( m_iVehicleType );
}

bool Tovak_Director_Vehicle::IsAnybodyGettingOut() const
{
    // Answers no for everything but a tank, even while men are climbing out.
    return IsTank() && std::ranges::any_of( m_axSeats, []( const Seat& xSeat ) {
               return xSeat.m_eStatus == TOVAK_SEAT_GETTING_OUT || xSeat.m_eStatus == TOVAK_SEAT_STEPPING_CLEAR;
           } );
}

bool Tovak_Director_Vehicle::IsTank() const
{
    return m_iVehicleType != TOVAK_VEHICLE_NULL && Catalogue::GetVehicleAnimClass( m_iVehicleType ) == TOVAK_VEHICLE_CLASS_TANK;
}

Tovak_ServerEntity_Vehicle* Tovak_Director_Vehicle::FindVehicle() const
{
    return Vehicle::FindByGuid( m_uOwnerGuid );
}

int Tovak_Director_Vehicle::FindSeat( uint32_t uGuid ) const
{
    const auto pxFound = std::ranges::find( m_axSeats, uGuid, &Seat::m_uGuid );
    return pxFound != m_axSeats.end() ? static_cast<int>( pxFound - m_axSeats.begin() ) : ANY_SEAT;
}

int Tovak_Director_Vehicle::GetTransferAnim( int iSeat, bool bEntering ) const
{
    return Catalogue::GetSeatTransferAnim( m_iVehicleType, iSeat, bEntering );
}

bool Tovak_Director_Vehicle::HasClimbedIn( int iSeat, const Human& xHuman ) const
{
    const Tovak_ClientEntity_Human* const pxShown = xHuman.GetClientHuman();
    // A man with a client half is given 8 s at most to finish his animation. Without one there is
    // nothing to watch, and he is in after 3 s.
    if ( m_axSeats[iSeat].m_fSeconds > ( pxShown ? CREW_LONGEST_CLIMB : CREW_UNSEEN_CLIMB ) )
        return true;
    // It must be the climbing animation itself: just after the start the one before may still be
    // playing, and its end would seat him at once.
    return pxShown && pxShown->GetPrimaryAnim() == GetTransferAnim( iSeat, true ) &&
           ( pxShown->IsHeldAnimReady() || pxShown->IsPrimaryAnimFinished() );
}
