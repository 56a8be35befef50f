#include "Damage/Tovak_DamageBlock_Type.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "LevelObjects/Test_ProvingLevel.h"
#include "Support/Test_Bytes.h"

namespace
{
using VehicleRecords = Test_ProvingLevel;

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
    const Tovak_ServerEntity_Actor* const pxTank = Tovak_ServerEntity_Actor::s_xGameActorList.FindIf(
        []( const Tovak_ServerEntity_Actor& xActor ) { return xActor.IsTank(); } );
    ASSERT_TRUE( pxTank );
    const std::pair<Mireo_Vector_3, int> axHits[] = { { { 1.9f, -1, 2 }, TOVAK_RESISTANCE_TANK_FRONT },
                                                      { { 2.1f, -1, 2 }, TOVAK_RESISTANCE_TANK },
                                                      { { -2.1f, -1, 2 }, TOVAK_RESISTANCE_TANK },
                                                      { { 0.5f, -1, -4 }, TOVAK_RESISTANCE_TANK },
                                                      { { 0, -3, 0 }, TOVAK_RESISTANCE_TANK } };
    for ( const auto& [xPlace, iResistance] : axHits )
        EXPECT_EQ( pxTank->GetMaterialIDForDirection( xPlace ), iResistance ) << xPlace.x << ", " << xPlace.z;
}
}
