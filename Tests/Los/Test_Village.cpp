// Shots in the sample village, at the sample game's people.

#include "Animation/Tovak_AnimStates.h"
#include "Animation/Tovak_Animation.h"
#include "Los/Test_Range.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "Support/Test_PeopledVillage.h"

using testing::ElementsAre;

TEST( VillageShots, ThroughAWindowOfTheInnIntoASoldier )
{
    const Test_PeopledVillage xVillage;
    // The pane spans y from -2.5 to -1.2, so the shots at -1.6 go through it, 7.3 metres on. The
    // soldier is placed 8.5 metres on.
    const uint32_t uPane =
        Test_Target::Add( MireoEntityClass_Glass, { 22.2f, -1.2f, -126.7f }, { -0.5f, 0.5f, -1.3f, 0, 0, 0.02f } ).GetGuid();
    const uint32_t uSoldier =
        xVillage.AddSoldier( { 22.2f, -0.3f, -125.5f }, Mireo_Maths::Deg180, TOVAK_ANIM_STAND_MACH_REST ).GetGuid();
    Test_Map::Update();

    // Nothing moves after the update above, so these shots need none of their own.
    const auto Shoot = []( float fX, bool bScoped ) {
        Tovak_LOS::BulletLOSTest( { { fX, -1.6f, -134 }, { 0, 0, 1 } }, bScoped, bScoped, MIREO_GUID_UNREGISTERED );
        return Test_GetBulletHits();
    };
    EXPECT_THAT( Shoot( 22.2f, false ), ElementsAre( uPane, uSoldier ) );
    EXPECT_NEAR( Tovak_LOS::s_axBulletHit[0].GetDistance(), 8.3f, 0.3f );
    EXPECT_GE( Tovak_LOS::s_axBulletHit[0].GetHitBoneID(), 0 );

    EXPECT_THAT( Shoot( 22.2f, true ), ElementsAre( uPane, uSoldier, MIREO_GUID_UNREGISTERED ) );

    // The pane ends at 22.7; this shot passes 0.6 beside it and ends in stone.
    EXPECT_THAT( Shoot( 23.3f, false ), ElementsAre( MIREO_GUID_UNREGISTERED ) ) << "beside the window";
    EXPECT_EQ( Tovak_Material_System::GetMaterialType( Tovak_LOS::s_axBulletHit[0].m_sMaterialID ), TOVAK_MATERIAL_STONE );
}

TEST( VillageShots, EveryPartOfAProneManIsFoundWhicheverWayHeLies )
{
    const Test_PeopledVillage xVillage;
    for ( int iHeading = 0; iHeading < 360; iHeading += 45 )
    {
        SCOPED_TRACE( iHeading );
        // Each heading also shifts him, by up to 0.875, so that he lies differently in the cells
        // every time.
        const Mireo_Vector_3 xPlace = { 30.0f + iHeading / 360.0f, 0, -132.0f + iHeading / 360.0f };
        const std::unique_ptr<Test_Target> pxMan(
            &xVillage.AddSoldier( xPlace, Mireo_Maths::DegToRad( iHeading ), TOVAK_ANIM_PRONE_MACH_REST, TOVAK_BOX_PRONE ) );
        Test_Map::Update();

        // From above, so that each shot has one cell to go by.
        float fFarthestLeg = 0;
        // A grid of 40 by 40 shots, 0.1 apart, from -2 to 1.9 round his place. Each starts 2 above
        // it and is 1.95 long, so it ends 0.05 short of that height.
        for ( int iShot = 0; iShot < 40 * 40; ++iShot )
        {
            const Mireo_Vector_3 xOffset = { iShot % 40 * 0.1f - 2, -2, iShot / 40 * 0.1f - 2 };
            const Mireo_LOS_InputData xRay = { xPlace + xOffset, { 0, 1, 0 }, MIREO_GUID_UNREGISTERED, 1.95f };
            // Tests the man alone, by his GUID. Where that hits, the bullet below has to find him
            // through the map.
            if ( !Tovak_LOS::TestEntity( xRay, pxMan->GetGuid() ) )
                continue;

            Tovak_LOS::BulletLOSTest( xRay, false, false, MIREO_GUID_UNREGISTERED );
            ASSERT_THAT( Test_GetBulletHits(), ElementsAre( pxMan->GetGuid() ) );
            if ( Tovak_Animation::GetBoneBodyRegion( Tovak_LOS::s_axBulletHit[0].GetHitBoneID() ) >= TOVAK_BODY_REGION_LEFT_LEG )
                fFarthestLeg = std::max( fFarthestLeg, xOffset.Horizontal().Magnitude() );
        }
        // Shows that the shots did reach his legs; without it the loop could pass on hits near his
        // middle alone.
        EXPECT_GT( fFarthestLeg, 0.7f ) << "his legs lie far outside his collision box";
    }
}
