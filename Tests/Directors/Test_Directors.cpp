// Directors on a server that shows nothing. What players do with them is in the driver's scripts Carrying and Planting.

#include "Ai/Tovak_AI_Memory.h"
#include "Ai/Tovak_AI_System.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Core/Mireo_Timers.h"
#include "Director/Tovak_Director_Vehicle.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_ArmouredCar.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_Extents.h"
#include "Entity/Tovak_Message_Vehicle.h"
#include "Interface/Tovak_Action.h"
#include "Soldiers/Test_Yard.h"
#include "Support/Test_Bytes.h"

namespace
{
// It has seats and a place, and goes where it is put.
class Wagon final : public Tovak_ServerEntity_Vehicle
{
public:
    explicit Wagon( Tovak_Vehicle_Type eType ) : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED )
    {
        RemoveFromUpdateList();
        Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, MIREO_DYNAMIC_BLOCK_EXTERNAL );
        m_pxDynamicObject->m_bIgnore = true;
        m_pxDynamicObject->SetPosition( { 14, 0, 0 } );
        SetHealth( 100 );
        m_eVehicleType = eType;
        SetExtentsIndex( Tovak_Extents::GetVehicleBoxIndex( eType ) );
        GetCrew().SetVehicleType( eType );
    }

    Tovak_Director_Vehicle& GetCrew() const { return *m_pxDirectorVehicle; }
    bool IsDoorOpen( int eDoor ) const { return Tovak_Message_Vehicle::GetDoorAnimBit( m_xVehicleStateFlags, eDoor ); }
    bool IsMainGunCentred() const override { return m_bGunCentred; }

    float m_fSpeed = 0;
    bool m_bGunCentred = true;

private:
    void Process() override
    {
        m_xVelocity = { 0, 0, m_fSpeed };
        m_pxDynamicObject->SetPosition( GetPosition() + m_xVelocity * Mireo_Timers::GetGameFrameTime() );
    }
};

class Directors : public Test_Yard
{
protected:
    static Soldier& AddUnarmed( const Mireo_Vector_3& xFeet = {} )
    {
        Soldier& xSoldier = AddSoldier( xFeet );
        xSoldier.Equip( TOVAK_ITEM_NULL );
        return xSoldier;
    }

    static Soldier& Seat( Wagon& xWagon, int iSeat )
    {
        Soldier& xSoldier = AddUnarmed( { 2.0f * static_cast<float>( iSeat ), 0, 0 } );
        xWagon.SetSeatOccupant( xSoldier.GetGuid(), iSeat );
        return xSoldier;
    }

    static bool RunUntil( float fSeconds, auto fnIsSo )
    {
        for ( int iFrames = static_cast<int>( fSeconds * 60 ); iFrames > 0 && !fnIsSo(); --iFrames )
        {
            Tovak_Director::UpdateAll();
            Run( 1.0f / 60 );
        }
        return fnIsSo();
    }

    static void Play( float fSeconds )
    {
        RunUntil( fSeconds, [] { return false; } );
    }
};
}

TEST_F( Directors, ACrewBoardsRidesAndGetsOutOnceTheDisabledTruckHasStopped )
{
    Wagon& xTruck = *new Wagon( TOVAK_VEHICLE_OPEL );
    Tovak_Director_Vehicle& xCrew = xTruck.GetCrew();
    Soldier &xDriver = AddUnarmed( { 4, 0, 0 } ), &xMate = AddUnarmed( { 20, 0, 0 } );
    ASSERT_TRUE( xDriver.RequestAttachToDirector( xTruck.GetGuid(), xCrew.ANY_SEAT ) );
    ASSERT_TRUE( xMate.RequestAttachToDirector( xTruck.GetGuid(), 0 ) );

    ASSERT_TRUE( RunUntil( 10, [&] { return xCrew.GetSeatStatus( 0 ) == TOVAK_SEAT_GETTING_IN; } ) );
    EXPECT_NEAR( xDriver.GetPosition().x, 12, 1.6f );
    EXPECT_TRUE( xTruck.IsDoorOpen( TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_ENTER ) );
    EXPECT_FALSE( xCrew.Update() );
    ASSERT_TRUE( RunUntil( 10, [&] { return xDriver.m_bInVehicle && xMate.m_bInVehicle; } ) );
    EXPECT_EQ( xTruck.FindSeatOfGuid( xMate.GetGuid() ), 1 );
    EXPECT_FALSE( xTruck.IsDoorOpen( TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_ENTER ) );
    Play( 0.8f );
    EXPECT_FALSE( xCrew.Update() );
    Play( 0.3f );
    EXPECT_TRUE( xCrew.Update() );

    xTruck.m_fSpeed = 2;
    xCrew.OnVehicleDisabled();
    Play( 2.9f );
    EXPECT_TRUE( xCrew.Update() );
    EXPECT_EQ( xDriver.m_ePuppetAnim, TOVAK_ANIM_SPECIAL_OPEL_DRIVER_MOVE );
    Play( 3 );
    EXPECT_FALSE( xCrew.Update() );
    EXPECT_TRUE( xDriver.m_bInVehicle );
    EXPECT_NEAR( xDriver.GetPosition().z, xTruck.GetPosition().z, 0.1f );

    xTruck.m_fSpeed = 0;
    ASSERT_TRUE( RunUntil( 4, [&] { return !xDriver.IsLocked() && !xMate.IsLocked(); } ) );
    EXPECT_FALSE( xDriver.IsCarried() || xDriver.m_bInVehicle );
    EXPECT_LT( xDriver.GetPosition().x, 11 );
    EXPECT_GT( xMate.GetPosition().x, 17 );
    EXPECT_EQ( xMate.m_eAIAliveState, BADGUY_AI_ALIVE_STATE_ALERTED );
    EXPECT_EQ( xTruck.GetSeatOccupant( 0 ), MIREO_GUID_UNREGISTERED );
    EXPECT_FALSE( xDriver.RequestAttachToDirector( xTruck.GetGuid(), 0 ) );
}

TEST_F( Directors, WhoHasAnotherVehicleAtHisDoorGetsOutByTheNext )
{
    Wagon &xTruck = *new Wagon( TOVAK_VEHICLE_OPEL ), &xOther = *new Wagon( TOVAK_VEHICLE_OPEL );
    xOther.GetDynamicObject()->SetPosition( { 11, 0, 0 } );
    Soldier& xDriver = Seat( xTruck, 0 );
    Play( 0.1f );
    ASSERT_TRUE( xTruck.GetCrew().RequestDetach( xDriver.GetGuid(), 0 ) );
    ASSERT_TRUE( RunUntil( 1, [&] { return !xDriver.m_bInVehicle; } ) );
    EXPECT_GT( xDriver.GetPosition().x, 15 );
}

TEST_F( Directors, NobodyGetsOutIntoOneWhoStandsAtHisDoor )
{
    Wagon& xTruck = *new Wagon( TOVAK_VEHICLE_OPEL );
    Soldier &xDriver = Seat( xTruck, 0 ), &xOther = AddUnarmed( { 12, 0, 0 } );
    Play( 0.1f );
    ASSERT_TRUE( xTruck.GetCrew().RequestDetach( xDriver.GetGuid(), 0 ) );
    Play( 1 );
    EXPECT_TRUE( xDriver.m_bInVehicle );
    xOther.SetPosition( { 12, 0, 5 } );
    EXPECT_TRUE( RunUntil( 0.1f, [&] { return !xDriver.m_bInVehicle; } ) );
}

TEST_F( Directors, ALevelsCrewIsReadyAtOnceAndOnlyATankDrivesWithoutItsDriver )
{
    for ( const Tovak_Vehicle_Type eType : { TOVAK_VEHICLE_OPEL, TOVAK_VEHICLE_T34 } )
    {
        Wagon& xWagon = *new Wagon( eType );
        Soldier &xDriver = Seat( xWagon, 0 ), &xMate = Seat( xWagon, 1 );
        Tovak_Director::UpdateAll();
        EXPECT_TRUE( xWagon.GetCrew().Update() );

        Hit( xDriver, { .m_xDirection = { 1, 0, 0 }, .m_fDamage = 200 } );
        Play( 2 );
        EXPECT_EQ( xWagon.GetCrew().GetSeatStatus( 0 ), TOVAK_SEAT_DEAD );
        EXPECT_EQ( xDriver.m_ePuppetAnim, Tovak_Animation_Vehicle::GetPassengerDeathAnim( eType, false ) );
        EXPECT_EQ( xWagon.GetCrew().Update(), eType == TOVAK_VEHICLE_T34 );

        xWagon.GetCrew().ApplyDamageToPassengers( { .m_xPosition = xWagon.GetPosition(), .m_xDirection = { 1, 0, 0 } } );
        Play( 0.1f );
        EXPECT_TRUE( xMate.IsDestroyed() && xMate.m_bInVehicle );
        EXPECT_FALSE( xWagon.GetCrew().Update() );
    }
}

TEST_F( Directors, AnArmouredCarHasNoTargetOnceItsCrewHasGotOut )
{
    auto& xCar = *new Tovak_ServerEntity_ArmouredCar( MIREO_GUID_UNREGISTERED );
    xCar.SetVehicleType( TOVAK_VEHICLE_GERMAN_ARMOUREDCAR );
    xCar.SetHealth( 100 );
    xCar.m_eTeam = TOVAK_TEAM_GERMAN;
    xCar.GetDynamicObject()->SetPosition( { 14, 0, 0 } );
    Soldier &xDriver = AddUnarmed(), &xEnemy = AddUnarmed( { 14, 0, 20 } );
    xEnemy.m_eTeam = TOVAK_TEAM_RUSSIAN;

    const auto fnChooseTarget = [&] {
        xCar.GetAISystem()->GetMemory()->NoteSighting( xEnemy.GetGuid(), xEnemy.GetPosition() );
        Play( 0.1f );
        return xCar.GetTargetGuid();
    };

    xCar.SetSeatOccupant( xDriver.GetGuid(), 0 );
    EXPECT_EQ( fnChooseTarget(), xEnemy.GetGuid() );
    ASSERT_TRUE( xDriver.RequestDetachFromDirector( xCar.GetGuid(), 0 ) );
    ASSERT_TRUE( RunUntil( 5, [&] { return !xDriver.IsLocked(); } ) );
    EXPECT_EQ( fnChooseTarget(), MIREO_GUID_UNREGISTERED );
}

TEST_F( Directors, ATanksHatchWaitsForItsGunAlsoAfterALoad )
{
    Wagon& xTank = *new Wagon( TOVAK_VEHICLE_T34 );
    Soldier& xGunner = Seat( xTank, 1 );
    xTank.m_bGunCentred = false;
    Play( 0.1f );
    ASSERT_TRUE( xGunner.RequestDetachFromDirector( xTank.GetGuid(), 0 ) );
    Play( 1 );

    const Test_Bytes aucRecord = Test_Pack( xTank.GetCrew() );
    xTank.GetCrew().SetSeatOccupant( 1, MIREO_GUID_UNREGISTERED );
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucRecord );
    xTank.GetCrew().Fields( xReader );

    Play( 10 );
    EXPECT_TRUE( xGunner.m_bInVehicle && xTank.GetCrew().IsAnybodyGettingOut() );
    xTank.m_bGunCentred = true;
    EXPECT_TRUE( RunUntil( 3, [&] { return !xGunner.IsLocked(); } ) );
}

TEST_F( Directors, NeitherSeatNorManWaitsForOneWhoHasVanished )
{
    Wagon& xBike = *new Wagon( TOVAK_VEHICLE_MOTORBIKE1 );
    Soldier &xDriver = Seat( xBike, 0 ), &xMate = Seat( xBike, 1 ), &xThird = AddUnarmed( { 8, 0, 0 } );
    Play( 0.1f );
    EXPECT_FALSE( xThird.RequestAttachToDirector( xBike.GetGuid(), 0 ) );
    delete &xDriver;
    Play( 0.1f );
    EXPECT_TRUE( xThird.RequestAttachToDirector( xBike.GetGuid(), 0 ) );

    delete &xBike;
    Play( 0.1f );
    EXPECT_FALSE( xMate.IsLocked() || xMate.m_bInVehicle || xThird.IsLocked() );
}

TEST_F( Directors, ASoldierFetchesAWoundedManAndLetsHimFallWhenHeIsShot )
{
    Soldier &xBearer = AddUnarmed(), &xWounded = AddUnarmed( { 12, 0, 0 } ), &xOther = AddUnarmed( { 16, 0, 0 } );
    Hit( xWounded, { .m_xDirection = { 1, 0, 0 }, .m_fDamage = 101 - xWounded.m_fAITuneH } );
    Play( 0.5f );
    ASSERT_TRUE( xBearer.RequestAttachToDirector( xWounded.GetGuid(), 0 ) );
    EXPECT_FALSE( xOther.RequestAttachToDirector( xWounded.GetGuid(), 0 ) );
    ASSERT_TRUE( RunUntil( 12, [&] { return xWounded.IsCarried(); } ) );
    EXPECT_NEAR( xBearer.GetPosition().x, 11.4f, 0.2f );

    Hit( xBearer, { .m_xDirection = { 1, 0, 0 }, .m_fDamage = 200 } );
    Play( 0.1f );
    EXPECT_FALSE( xWounded.IsCarried() || xWounded.IsLocked() || xBearer.IsLocked() );
    EXPECT_TRUE( xOther.RequestAttachToDirector( xWounded.GetGuid(), 0 ) );
}

TEST_F( Directors, ATeamMateIsRevivedOnlyByOneWhoStaysToTheEndAndThenMakesRoom )
{
    Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_COOP_LOCAL );
    auto &xHelper = *new Tovak_ServerEntity_Player( 1000 ), &xPatient = *new Tovak_ServerEntity_Player( 1001 );
    xHelper.MoveByHand( { 3.4f, -0.01f, -0.6f } );
    xPatient.MoveByHand( { 4, -0.01f, 0 } );
    xPatient.Kill();
    Play( 0.5f );
    EXPECT_EQ( xPatient.GetDirector()->GetAction( true ), TovakAction_Resuscitate );

    ASSERT_TRUE( xHelper.RequestAttachToDirector( xPatient.GetGuid(), 0 ) );
    ASSERT_TRUE( RunUntil( 3, [&] { return xHelper.m_ePuppetAnim == TOVAK_ANIM_SPECIAL_MORPHINE_INJECT; } ) );
    xHelper.SetInactive( true );
    xHelper.SetInactive( false );
    Play( 3 );
    EXPECT_TRUE( xPatient.IsDestroyed() && !xHelper.IsLocked() );

    ASSERT_TRUE( xHelper.RequestAttachToDirector( xPatient.GetGuid(), 0 ) );
    EXPECT_TRUE( RunUntil( 5, [&] { return !xPatient.IsDestroyed() && !xHelper.IsLocked(); } ) );
}
