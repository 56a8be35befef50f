#include "People/Content_Boarding.h"

#include "Animation/Tovak_Animation_Table.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "People/Content_Stances.h"
#include "Toolkit/Content_Colour.h"
#include "Vehicles/Content_VehicleShapes.h"

namespace Content_People
{
namespace
{
using Catalogue = Tovak_Animation_Vehicle;
using Content_Vehicles::Model;

// Seconds.
constexpr float RISING = 0.45f, STEP = 0.26f, CROUCHING = 0.25f, FALLING = 0.32f, LANDING = 0.2f, STRAIGHTENING = 0.45f;
constexpr float BETWEEN_TWO_MEN = 0.45f;

constexpr float STRIDE = 0.5f;      // metres, stooped
constexpr float SILL = 0.62f;       // metres from the door's place on the ground to the edge that he climbs over
constexpr float TANKS_DECK = 1.75f; // metres; there he climbs over the top

struct Transfer
{
    Mireo_BonePose m_xSeat, m_xSill; // as seen by one who stands at the door
    bool m_bEnters;
    float m_fWait; // seconds: those who share a door use it one after the other
};

float GetHeading( const Mireo_Vector_3& x )
{
    return Mireo_Maths::RadToDeg( std::atan2( x.x, x.z ) );
}

// All who get on to a lorry's bed share one: it leads to its middle, and the game leads each from there to his seat.
Transfer Plan( const Model& xVehicle, std::span<const int> aiSeats, bool bEnters )
{
    const int iSeat = aiSeats.front();
    Mireo_BonePose xSeat = xVehicle.GetSeat( iSeat );
    Mireo_Vector_3 xDoor = xVehicle.GetDoor( iSeat );
    for ( const int iOther : aiSeats.subspan( 1 ) )
    {
        xSeat.m_xPosition += xVehicle.GetSeat( iOther ).m_xPosition;
        xDoor += xVehicle.GetDoor( iOther );
    }
    xSeat.m_xPosition /= float( aiSeats.size() );
    xDoor /= float( aiSeats.size() );
    const Mireo_BonePose xThere = Mireo_BonePose{ xDoor, Turn( GetHeading( xDoor ) + ( bEnters ? 180 : 0 ) ) }.Inverse();

    const Mireo_Vector_3 xInwards = ( xSeat.m_xPosition - xDoor ).Horizontal();
    const bool bTank = Catalogue::GetVehicleAnimClass( xVehicle.GetType() ) == TOVAK_VEHICLE_CLASS_TANK;
    Mireo_Vector_3 xSill = xDoor + xInwards * std::min( SILL / xInwards.Magnitude(), 0.9f );
    xSill.y = bTank ? -TANKS_DECK : xSeat.m_xPosition.y;

    // Who sits nearest to it goes first.
    float fWait = 0;
    const int eDoor = Catalogue::GetSeatDoorAnim( xVehicle.GetType(), iSeat, bEnters );
    for ( int iOther = 0; !bEnters && eDoor != TOVAK_ANIM_NULL && iOther < Catalogue::GetSeatCount( xVehicle.GetType() );
          ++iOther )
    {
        const float fNearer = xInwards.Magnitude() - ( xVehicle.GetSeat( iOther ).m_xPosition - xDoor ).Horizontal().Magnitude();
        if ( iOther != iSeat && Catalogue::GetSeatDoorAnim( xVehicle.GetType(), iOther, false ) == eDoor &&
             ( fNearer > 0.3f || ( fNearer > -0.3f && iOther < iSeat ) ) )
            fWait += BETWEEN_TWO_MEN;
    }
    return { xThere * xSeat, xThere * Mireo_BonePose{ xSill, Turn( GetHeading( bEnters ? xInwards : -xInwards ) ) }, bEnters,
             fWait };
}

Pose Placed( const Pose& xPose, const Mireo_BonePose& xPlace )
{
    Pose xPlaced = Pose( xPose ).Move( xPlace );
    xPlaced.m_xFacing = xPlace.m_xRotation;
    return xPlaced;
}

// Under a canvas or through a hatch.
Pose Stooped()
{
    Pose xPose = Stance( STANDING ).Bend( Turn( 0, 42 ) );
    xPose.m_xHips += At( 0, -0.22f, -0.08f );
    xPose.m_xHead = Turn( 0, 15 );
    return xPose;
}

Pose Striding( Side eAhead )
{
    Pose xPose = Stooped();
    xPose.m_axLegs[eAhead] = OnSide( eAhead, Plant( At( 0.12f, 0, STRIDE / 2 ), 6 ) );
    const Side eBehind = eAhead == LEFT ? RIGHT : LEFT;
    xPose.m_axLegs[eBehind] = OnSide( eBehind, Plant( At( 0.12f, 0, -STRIDE / 2 ), 6, 25 ) );
    return xPose;
}

Pose Squatting( float fDepth )
{
    Pose xPose = Stance( STANDING ).Bend( Turn( 0, 34 ) );
    xPose.m_xHips += At( 0, -fDepth, -0.14f );
    xPose.m_xHead = Turn( 0, 12 );
    return xPose;
}

Pose InTheAir()
{
    Pose xPose = Stance( STANDING ).Bend( Turn( 0, 14 ) );
    for ( const Side eSide : BOTH_SIDES )
    {
        xPose.m_axLegs[eSide].m_xEnd.m_xPosition += At( 0, 0.14f, eSide == LEFT ? 0.12f : -0.06f );
        xPose.Reach( eSide, OnSide( eSide, Limb{ { At( 0.46f, -0.12f, 0.18f ), Turn( 25, 20, -20 ) }, ELBOW_OUT } ) );
    }
    return xPose;
}

class Timeline
{
public:
    explicit Timeline( const Pose& xFirst ) : m_axKeys{ { 0, xFirst } } {}

    void Then( float fSeconds, const Pose& xPose, Ease eEase = EASE_BOTH )
    {
        m_fSeconds += fSeconds;
        m_axKeys.push_back( { m_fSeconds, xPose, eEase } );
    }

    Motion Make()
    {
        for ( KeyPose& xKey : m_axKeys )
            xKey.m_fTime /= m_fSeconds;
        return Motion( m_fSeconds, m_axKeys );
    }

private:
    std::vector<KeyPose> m_axKeys;
    float m_fSeconds = 0;
};

// Stooped, between two places of one height.
void Walk( Timeline& xTimeline, const Mireo_BonePose& xFrom, const Mireo_BonePose& xTo )
{
    const Mireo_Vector_3 xWay = xTo.m_xPosition - xFrom.m_xPosition;
    const int iSteps = int( std::lround( xWay.Horizontal().Magnitude() / STRIDE ) );
    const Mireo_Quat xAhead = Turn( GetHeading( xWay ) );
    for ( int i = 1; i < iSteps; ++i )
        xTimeline.Then(
            STEP,
            Placed( Striding( i % 2 ? LEFT : RIGHT ), { xFrom.m_xPosition + xWay * ( float( i ) / float( iSteps ) ), xAhead } ),
            EASE_NONE );
}

Motion ClimbOut( const Transfer& x )
{
    const Pose xSitting = Placed( Sit(), x.m_xSeat );
    const Mireo_BonePose xRisen = { x.m_xSeat.m_xPosition,
                                    Mireo_Quat::Slerp( x.m_xSeat.m_xRotation, x.m_xSill.m_xRotation, 0.6f ) };
    const float fHeight = -x.m_xSill.m_xPosition.y;
    Timeline xTimeline( xSitting );
    if ( x.m_fWait > 0 )
        xTimeline.Then( x.m_fWait, xSitting );
    xTimeline.Then( RISING, Placed( Stooped(), xRisen ) );
    Walk( xTimeline, x.m_xSeat, x.m_xSill );
    xTimeline.Then( STEP, Placed( Stooped(), x.m_xSill ) );
    if ( fHeight > 0.5f )
    {
        xTimeline.Then( CROUCHING, Placed( Squatting( 0.42f ), x.m_xSill ) );
        xTimeline.Then( FALLING * 0.6f, Placed( InTheAir(), { x.m_xSill.m_xPosition * 0.45f, x.m_xSill.m_xRotation } ),
                        EASE_OUT );
        xTimeline.Then( FALLING * 0.4f, Placed( Squatting( 0.12f ), {} ), EASE_IN );
        xTimeline.Then( LANDING, Squatting( 0.42f ), EASE_OUT );
    }
    xTimeline.Then( STRAIGHTENING, Stance( STANDING ) );
    return xTimeline.Make();
}

// One knee and both hands on the edge, then he pulls himself up.
Motion ClimbIn( const Transfer& x, bool bToOneSeat )
{
    const float fHeight = -x.m_xSill.m_xPosition.y;
    Timeline xTimeline( Stance( STANDING ) );
    if ( fHeight > 0.5f )
    {
        Pose xPulling = Stance( STANDING ).Bend( Turn( 0, 26 ) );
        xPulling.m_axLegs[LEFT] = { { At( -0.14f, std::min( fHeight, 0.62f ) + ANKLE_HEIGHT, 0.34f ) }, At( -0.3f, 1, 0.6f ) };
        for ( const Side eSide : BOTH_SIDES )
            xPulling.ReachTo( eSide,
                              OnSide( eSide, Limb{ { At( 0.3f, std::min( fHeight, 1.25f ) + 0.12f, 0.48f ), Turn( 0, -10, -80 ) },
                                                   ELBOW_OUT } ) );
        xTimeline.Then( 0.4f, xPulling );
        xTimeline.Then( 0.45f, Placed( Squatting( 0.5f ), x.m_xSill ) );
    }
    xTimeline.Then( 0.3f, Placed( Stooped(), x.m_xSill ) );
    Walk( xTimeline, x.m_xSill, x.m_xSeat );
    if ( !bToOneSeat )
    {
        xTimeline.Then( STEP, Placed( Stooped(), { x.m_xSeat.m_xPosition, x.m_xSill.m_xRotation } ) );
        return xTimeline.Make();
    }
    xTimeline.Then(
        RISING, Placed( Pose::Blend( Sit(), Stooped(), 0.5f ),
                        { x.m_xSeat.m_xPosition, Mireo_Quat::Slerp( x.m_xSill.m_xRotation, x.m_xSeat.m_xRotation, 0.6f ) } ) );
    xTimeline.Then( RISING, Placed( Sit(), x.m_xSeat ) );
    return xTimeline.Make();
}
}

std::optional<Motion> ClimbInOrOut( std::string_view xName )
{
    static const std::vector<Model> s_axVehicles = Content_Vehicles::MakeModels();
    for ( const Model& xVehicle : s_axVehicles )
    {
        if ( xVehicle.GetType() == TOVAK_VEHICLE_NULL )
            continue;
        for ( const bool bEnters : { true, false } )
        {
            std::vector<int> aiSeats;
            for ( int iSeat = 0; iSeat < Catalogue::GetSeatCount( xVehicle.GetType() ); ++iSeat )
            {
                const int eState = Catalogue::GetSeatTransferAnim( xVehicle.GetType(), iSeat, bEnters );
                if ( eState != TOVAK_ANIM_NULL && Tovak_Animation_Table::GetAnimName( eState ) == xName )
                    aiSeats.push_back( iSeat );
            }
            if ( aiSeats.empty() )
                continue;

            const Transfer xTransfer = Plan( xVehicle, aiSeats, bEnters );
            return bEnters ? ClimbIn( xTransfer, aiSeats.size() == 1 ) : ClimbOut( xTransfer );
        }
    }
    return std::nullopt;
}
}
