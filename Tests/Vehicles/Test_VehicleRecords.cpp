#include "Damage/Tovak_DamageBlock_Type.h"
#include "Director/Tovak_Director_Vehicle.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Entity/Event/Tovak_GoalData.h"
#include "Entity/Tovak_EntityClass.h"
#include "LevelObjects/Test_ProvingLevel.h"
#include "Support/Test_Bytes.h"
#include "Weapons/Tovak_Weapon_System_MountedGun.h"

namespace
{
struct VehicleRecords : Test_ProvingLevel
{
    static Tovak_ServerEntity_Actor* FindTank()
    {
        return Tovak_ServerEntity_Actor::s_xGameActorList.FindIf(
            []( const Tovak_ServerEntity_Actor& xActor ) { return xActor.IsTank(); } );
    }
};

TEST_F( VehicleRecords, EveryKindComesBackAsItWasSavedAndDamagedOnesDoNoHarm )
{
    Load( true );
    std::vector<Tovak_ServerEntity_Actor*> apxMachines;
    Tovak_ServerEntity_Actor::s_xGameActorList.ForEach( [&]( Tovak_ServerEntity_Actor& xActor ) {
        if ( xActor.IsVehicle() || xActor.IsMachineGunNest() )
            apxMachines.push_back( &xActor );
    } );
    ASSERT_EQ( apxMachines.size(), TOVAK_NUM_VEHICLE_CLASSES + 2u );

    for ( Tovak_ServerEntity_Actor* const pxActor : apxMachines )
    {
        const uint32_t uGuid = pxActor->GetGuid();
        const uint16_t usClassification = pxActor->GetClassification();
        SCOPED_TRACE( usClassification );
        pxActor->SetInactive( false );
        if ( auto* const pxVehicle = Tovak_ServerEntity_Vehicle::FindByGuid( uGuid ) )
            pxVehicle->SetBurning();

        const std::vector<uint8_t> aucRecord = Test_Save( *pxActor );
        Tovak_ServerEntity_Actor& xLoaded = SaveAndLoad( *pxActor );
        EXPECT_EQ( Test_Save( xLoaded ).size(), aucRecord.size() );
        EXPECT_EQ( xLoaded.IsWounded(), xLoaded.IsVehicle() );
        EXPECT_FALSE( xLoaded.IsInactive() );
        EXPECT_NO_REPORTS();
        delete &xLoaded;

        Test_Fuzz( aucRecord, 150, [&]( std::span<const uint8_t> aucBytes ) {
            const std::unique_ptr<Mireo_ServerEntity> pxDamaged( Create( uGuid, usClassification, aucBytes ) );
            if ( pxDamaged )
                pxDamaged->Process();
        } );
    }
}

TEST_F( VehicleRecords, ATankWithstandsBlastsWithin45DegreesOfItsBow )
{
    Load( true );
    const Tovak_ServerEntity_Actor* const pxTank = FindTank();
    ASSERT_TRUE( pxTank );
    const std::pair<Mireo_Vector_3, int> axHits[] = { { { 1.9f, -1, 2 }, TOVAK_RESISTANCE_TANK_FRONT },
                                                      { { 2.1f, -1, 2 }, TOVAK_RESISTANCE_TANK },
                                                      { { -2.1f, -1, 2 }, TOVAK_RESISTANCE_TANK },
                                                      { { 0.5f, -1, -4 }, TOVAK_RESISTANCE_TANK },
                                                      { { 0, -3, 0 }, TOVAK_RESISTANCE_TANK } };
    for ( const auto& [xPlace, iResistance] : axHits )
        EXPECT_EQ( pxTank->GetMaterialIDForDirection( xPlace ), iResistance ) << xPlace.x << ", " << xPlace.z;
}

TEST_F( VehicleRecords, ATankThatWasBlockedForAMomentStopsAtItsNextPointAndGoesOn )
{
    constexpr int FRAMES_OF_A_MINUTE = 3600;
    Load( true );
    auto* const pxTank = Tovak_ServerEntity_Vehicle::s_xVehicleList.FindIf(
        []( const Tovak_ServerEntity_Vehicle& xVehicle ) { return xVehicle.IsTank() && !xVehicle.m_axPatrolPoints.empty(); } );
    ASSERT_TRUE( pxTank );
    pxTank->SetInactive( false );
    static_cast<Tovak_Director_Vehicle*>( pxTank->GetDirector() )
        ->SetSeatOccupant( 0, Add<Tovak_ServerEntity_BadGuy>().GetGuid() );
    pxTank->UpdateGoal( { .m_eKind = TovakGoalKind_Patrol } );
    Run( 90 );
    EXPECT_TRUE( pxTank->IsDriving() );

    pxTank->SetBlockedAhead( true );
    Run( 1 );
    pxTank->SetBlockedAhead( false );
    int iFrames = 0;
    while ( pxTank->IsDriving() && ++iFrames < FRAMES_OF_A_MINUTE )
        Run( 1 );
    const Mireo_Vector_3 xPoint = pxTank->m_axPatrolPoints[0].xPosition;
    EXPECT_LT( ( pxTank->GetPosition() - xPoint ).Horizontal().Magnitude(), 0.2f );
    Run( 90 );
    EXPECT_GT( ( pxTank->GetPosition() - xPoint ).Horizontal().Magnitude(), 1 );
}

TEST_F( VehicleRecords, ATanksShellsScatterAllRoundButSeldomIntoTheGround )
{
    struct Gun : Tovak_Weapon_System_MountedGun
    {
        using Tovak_Weapon_System_MountedGun::LaunchProjectile;
        using Tovak_Weapon_System_MountedGun::Tovak_Weapon_System_MountedGun;
    };
    constexpr int SHELLS = 400;
    constexpr float SPREAD = 0.1744f; // of the second worst crew
    Load( true );
    Tovak_ServerEntity_Actor* const pxTank = FindTank();
    ASSERT_TRUE( pxTank );
    pxTank->SetAccuracyType( 1 );
    Gun xGun( pxTank->GetGuid() );
    xGun.AddItems( TOVAK_ITEM_SHELL, SHELLS, TOVAK_PLACEMENT_EQUIP );
    int iHigh = 0, iLow = 0;
    for ( int i = 0; i < SHELLS; ++i )
    {
        xGun.LaunchProjectile( { 0, -30, 0 }, { 0, 0, 1 }, 40, TovakEntityClass_Shell );
        const std::unique_ptr<const Tovak_ServerEntity_ProjectileObject> pxShell(
            Tovak_ServerEntity_ProjectileObject::s_xProjectileList.FindIf( []( const auto& ) { return true; } ) );
        ASSERT_TRUE( pxShell );
        const Mireo_Vector_3 xFlight = pxShell->GetDynamicObject()->GetOrientation().GetColumn( 2 );
        const float fAside = std::acos( xFlight.z );
        ASSERT_TRUE( fAside > 0.499f * SPREAD && fAside < 1.001f * SPREAD ) << fAside;
        iHigh += -xFlight.y > std::abs( xFlight.x );
        iLow += xFlight.y > 0;
    }
    EXPECT_NEAR( iHigh, SHELLS * 7 / 16, SHELLS / 8 );
    EXPECT_NEAR( iLow, SHELLS / 8, SHELLS / 16 );
    EXPECT_REPORT( "Muzzleflash" ); // nothing shows the tank here
}
}
