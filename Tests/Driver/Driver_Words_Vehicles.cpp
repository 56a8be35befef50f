// The vehicles and gun nests of the running level, by their names.

#include "Driver/Driver.h"
#include "Driver/Driver_Things.h"

#include "Animation/Tovak_Animation_Vehicle.h"
#include "Damage/Tovak_Damage_System.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_Human.h"
#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Tank.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"
#include "Support/Test_Allocations.h"

#include <ctime>

namespace
{
using Vehicle = Tovak_ServerEntity_Vehicle;

Tovak_ServerEntity_Actor& FindActor( const std::string& xName )
{
    if ( auto* const pxActor = Tovak_ServerEntity_Actor::FindByGuid( Driver_Thing::Find( xName ).m_uGuid ) )
        return *pxActor;
    throw Driver_Failure( xName + " is no actor" );
}

Vehicle& FindVehicle( const std::string& xName )
{
    if ( Vehicle* const pxVehicle = Vehicle::FindByGuid( Driver_Thing::Find( xName ).m_uGuid ) )
        return *pxVehicle;
    throw Driver_Failure( xName + " is no vehicle" );
}

const Tovak_Weapon_System_MountedGun* GetOnlyGun( const Tovak_ServerEntity_Actor& xActor )
{
    return dynamic_cast<const Tovak_Weapon_System_MountedGun*>( xActor.GetWeaponSystem() );
}

std::string DescribeVehicle( const Vehicle& xVehicle )
{
    const Tovak_ClientEntity_Vehicle* const pxShown = Tovak_ClientEntity_Vehicle::FindByGuid( xVehicle.GetGuid() );
    std::ostringstream xText;
    xText << Tovak_Animation_Vehicle::GetVehicleName( xVehicle.GetVehicleType() ) << " shown "
          << ( pxShown ? Tovak_Animation_Vehicle::GetVehicleName( pxShown->GetVehicleType() ) : "not" ) << ", "
          << ( xVehicle.IsBlockedAhead() ? "blocked"
               : xVehicle.IsDriving()    ? "drives"
                                         : "stands" )
          << " speed " << std::lround( xVehicle.GetCurrentSpeed() ) << ( xVehicle.IsWounded() ? " disabled" : "" ) << ", seats ";
    for ( int iSeat = 0; iSeat < TOVAK_MAX_SEATS; ++iSeat )
        xText << ( xVehicle.GetSeatOccupant( iSeat ) == MIREO_GUID_UNREGISTERED ? '-'
                   : pxShown && pxShown->GetLinkedPassenger( iSeat )            ? 'S'
                                                                                : 'h' );
    xText << ", broken ";
    for ( int iPart = 0; iPart < Tovak_Animation_Vehicle::GetVehiclePartCount( xVehicle.GetVehicleKind() ); ++iPart )
        xText << ( xVehicle.IsPartBroken( iPart ) ? 'x' : '-' );
    xText << ", flags " << std::hex << xVehicle.GetStateFlags();
    return xText.str();
}
}

DRIVER_WORD( "wake", "NAME [GUID...]",
             "that vehicle or nest enters the world; new soldiers with those GUIDs sit in it, the driver first" )
{
    const std::string xName = xArguments.Word();
    FindActor( xName ).SetInactive( false );
    for ( int iSeat = 0; xArguments.HasMore(); ++iSeat )
    {
        const int iGuid = xArguments.Int();
        Vehicle& xVehicle = FindVehicle( xName );
        Driver::Run( "soldier " + std::to_string( iGuid ) + ' ' + Driver::ToText( xVehicle.GetPosition() ) );
        xVehicle.SetSeatOccupant( iGuid, iSeat );
    }
    Driver::Frame(); // its director takes them over
}

DRIVER_WORD( "goal", "NAME KIND [MODE]", "gives that vehicle a goal: 0 stop at the next point, 1 patrol, 2 halt" )
{
    const uint32_t uVehicle = FindVehicle( xArguments.Word() ).GetGuid();
    const int iKind = xArguments.Int();
    if ( iKind < 0 || iKind >= TovakGoalKind_Count )
        throw Driver_Failure( "there is no such kind of goal" );

    auto& xGoal = *new Tovak_ServerEntity_Event_Goal( MIREO_GUID_UNREGISTERED, TovakGoalKind{ iKind }, true );
    xGoal.m_uOwnerGuid = uVehicle;
    if ( xArguments.HasMore() )
        xGoal.m_eMode = TovakGoalMode{ xArguments.Int() };
    xGoal.Update();
}

DRIVER_WORD( "board", "GUID NAME", "that soldier gets into the vehicle, wherever a seat is free" )
{
    auto* const pxSoldier = Tovak_ServerEntity_Human::FindByGuid( xArguments.Int() );
    if ( !pxSoldier || !pxSoldier->RequestAttachToDirector( FindVehicle( xArguments.Word() ).GetGuid(), -1 ) )
        throw Driver_Failure( "he can't" );
}

DRIVER_WORD( "print vehicle", "NAME",
             "a vehicle or nest: place, health, type, ride, seats (S shown, h hidden), parts; its gun and its nose in degrees" )
{
    const std::string xName = xArguments.Word();
    const Tovak_ServerEntity_Actor& xActor = FindActor( xName );
    std::string xText = xActor.IsVehicle() ? DescribeVehicle( FindVehicle( xName ) ) : "nest";

    const auto* const pxTank = dynamic_cast<const Tovak_ServerEntity_Tank*>( &xActor );
    if ( const auto* const pxGun = GetOnlyGun( xActor ); pxGun || pxTank )
        xText += ", gun " + std::to_string( std::lround( Mireo_Maths::RadToDeg(
                                pxGun ? pxGun->m_fRotation : pxTank->GetWeaponRotation( TOVAK_TANK_MAIN_GUN ) ) ) );
    const float fNose = Mireo_Maths::RadToDeg( std::asin( -xActor.GetOrientation().GetColumn( 2 ).y ) );
    Driver::Print( "%s (%u) at %s health %.0f: %s, nose %.0f", xName.c_str(), xActor.GetGuid(),
                   Driver::ToText( xActor.GetPosition(), 0 ).c_str(), xActor.GetHealth(), xText.c_str(), fNose );
}

DRIVER_WORD( "bench vehicles", "FRAMES",
             "processor time of all vehicles' server halves, and of their client halves without drawing" )
{
    const auto fnGetMilliseconds = [] {
        timespec xTime;
        clock_gettime( CLOCK_THREAD_CPUTIME_ID, &xTime );
        return static_cast<double>( xTime.tv_sec ) * 1e3 + static_cast<double>( xTime.tv_nsec ) / 1e6;
    };
    const auto fnMeasure = [&]( const char* szWhat, int iFrames, auto fnStep ) {
        std::vector<double> adMilliseconds;
        adMilliseconds.reserve( iFrames );
        uint64_t uAllocations = 0;
        while ( std::ssize( adMilliseconds ) < iFrames )
        {
            Driver::Frame();
            const uint64_t uBefore = Test_CountAllocations();
            const double dStart = fnGetMilliseconds();
            fnStep();
            adMilliseconds.push_back( fnGetMilliseconds() - dStart );
            uAllocations += Test_CountAllocations() - uBefore;
        }
        std::ranges::sort( adMilliseconds );
        Driver::Print( "%s: median %.3f ms, 95 of 100 under %.3f, longest %.3f; allocations %d", szWhat,
                       adMilliseconds[iFrames / 2], adMilliseconds[iFrames * 95 / 100], adMilliseconds.back(),
                       static_cast<int>( uAllocations ) );
    };

    // Once more after each frame: everything moves twice as fast.
    const int iFrames = std::max( xArguments.Int(), 1 );
    fnMeasure( "server halves", iFrames, [] { Vehicle::s_xVehicleList.ForEach( []( Vehicle& x ) { x.Process(); } ); } );
    fnMeasure( "client halves", iFrames, [] {
        Tovak_ClientEntity_Vehicle::s_xVehicleList.ForEach( []( Tovak_ClientEntity_Vehicle& x ) {
            x.Update();
            x.Render();
        } );
    } );
}

DRIVER_WORD( "until vehicle", "NAME drives|stands|blocked SECONDS", "waits until it does" )
{
    const std::string xName = xArguments.Word(), xState = ", " + xArguments.Word();
    const int iFrames = xArguments.Int() * Driver::GetFramesPerSecond();
    try
    {
        Driver::RunUntil( iFrames, [&] { return DescribeVehicle( FindVehicle( xName ) ).find( xState ) != std::string::npos; } );
    }
    catch ( const Driver_Failure& )
    {
        Driver::Run( "print vehicle " + xName );
        throw;
    }
}

DRIVER_WORD( "blast", "NAME X Y Z", "a demolition charge that is sure to kill it goes off at that place in its own axes" )
{
    const Tovak_ServerEntity_Actor& xActor = FindActor( xArguments.Word() );
    Tovak_Damage_System::ApplyExplosion( xActor.GetPosition() + xActor.GetOrientation() * xArguments.Vector(),
                                         TOVAK_BLOCK_DEMOLITION, TOVAK_ITEM_TNT, MIREO_GUID_UNREGISTERED, MIREO_GUID_UNREGISTERED,
                                         xActor.GetGuid(), true );
}

DRIVER_WORD( "riddle", "NAME", "as `damage`, with more than any vehicle can take" )
{
    Driver::Run( "damage " + std::to_string( FindActor( xArguments.Word() ).GetGuid() ) + " 1000" );
}
