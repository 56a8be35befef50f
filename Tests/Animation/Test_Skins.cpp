/*
 * Checks skins and the registry that owns them: bounding boxes, levels of detail, sounds by key,
 * unique names and the limit on skins. The later cases deal with lifetime, since an animated
 * object refers to a skin and animations it does not own and may outlive them or never find them.
 */
#include "Animation/Test_AnimationFixture.h"
#include "Camera/Mireo_Camera.h"

#include <set>

namespace
{
using Skins = AnimationTest;
using Registry = Mireo_Animation_System;

TEST_F( Skins, TheBoxHoldsTheRestPose )
{
    // The middle bone points down.
    m_xChain.BoneRestPose[1].m_xRotation = Mireo_Quat::FromAxisAngle( QUARTER_TURN, { 0, 0, 1 } );
    // The rest pose has to be rebuilt before the box, which is made from the bones' boxes as
    // placed by that pose.
    m_xChain.BuildRestPose();
    m_xChain.SetupBB();
    EXPECT_THAT( m_xChain.BoneRestPosition[2], IsAt( 1, 1, 0 ) );
    // The rows hold the bone's axes here: its x axis points along +y.
    EXPECT_THAT( m_xChain.BoneRestOrientation[2].GetRow( 0 ), IsAt( 0, 1, 0 ) );
    EXPECT_THAT( m_xChain.m_xBoundingBox.GetMin(), IsAt( 0, -0.1, -0.1 ) );
    EXPECT_THAT( m_xChain.m_xBoundingBox.GetMax(), IsAt( 1.1, 2, 0.1 ) );
    // Half the diagonal of a box measuring 1.1 by 2.1 by 0.2.
    EXPECT_NEAR( m_xChain.m_fRadius, 1.19f, 0.01f );

    m_xChain.m_iNumberOfSections = 1;
    m_xChain.SetupBB();
    EXPECT_THAT( m_xChain.m_xBoundingBox.GetMin(), IsAt( 0.9, 0, -0.1 ) ) << "a skinned model has nothing on its root";

    m_xChain.m_pxSectionBoundingBoxData.assign( 3, {} );
    m_xChain.SetupBB();
    EXPECT_EQ( m_xChain.m_fRadius, 0 );
}

TEST_F( Skins, ANarrowViewShowsFinerLevels )
{
    m_xChain.AddLOD( "middle", 8.8f );
    m_xChain.AddLOD( "far", 23.6f );

    Mireo_Camera::SetFieldOfView( Mireo_Maths::DegToRad( 75 ) );
    // The limit of 8.8 takes effect between 14.5 and 15.5 at this field of view, so it is not
    // compared with the plain distance.
    EXPECT_STREQ( m_xChain.SelectLOD( 14.5f )->GetName(), "chain" );
    EXPECT_STREQ( m_xChain.SelectLOD( 15.5f )->GetName(), "middle" );
    EXPECT_STREQ( m_xChain.SelectLOD( 60 )->GetName(), "far" );
    Mireo_Camera::SetFieldOfView( Mireo_Maths::DegToRad( 10 ) );
    EXPECT_STREQ( m_xChain.SelectLOD( 60 )->GetName(), "chain" );
}

TEST_F( Skins, SoundsOfOneKeyTakeTurnsByChance )
{
    m_xChain.m_pxSounds = { { 1, 10 }, { 2, 20 }, { 2, 21 }, { 2, 22 }, { 5, 50 } };
    std::set<uint32_t> auHeard;
    // With an even choice, the chance that one of the three is missed in 50 rounds is about 5 in a
    // billion.
    for ( int iRound = 0; iRound < 50; ++iRound )
        auHeard.insert( m_xChain.FindSound( 2 )->m_uSoundHash );
    EXPECT_THAT( auHeard, testing::ElementsAre( 20, 21, 22 ) );
    EXPECT_EQ( m_xChain.FindSound( 5 )->m_uSoundHash, 50u );
    EXPECT_EQ( m_xChain.FindSound( 3 ), nullptr );
}

TEST_F( Skins, TheRegistryAddsANameOnceAndStopsWhenFull )
{
    Mireo_HierarchyAnim* pxAnim;
    // A name already taken gives false and the existing record, whereas a full registry gives
    // false and null.
    EXPECT_FALSE( Registry::CreateAnimation( "BEND", &pxAnim ) );
    EXPECT_EQ( pxAnim, &m_xBend );
    EXPECT_EQ( Registry::GetAnimation( 1 ), &m_xBend );
    EXPECT_EQ( Registry::GetNumberOfAnimations(), 2 );

    Mireo_Hierarchy* pxSkin;
    // Starts at 1 because the chain already takes one place.
    for ( int iSkin = 1; iSkin < MIREO_MAX_NO_OF_HIERARCHY_SKINS; ++iSkin )
        ASSERT_TRUE( Registry::CreateSkin( std::to_string( iSkin ).c_str(), &pxSkin ) );
    EXPECT_FALSE( Registry::CreateSkin( "more", &pxSkin ) );
    EXPECT_REPORT( "max number of skins reached" );
    EXPECT_EQ( pxSkin, nullptr );
    EXPECT_EQ( Registry::FindSkin( "more" ), nullptr );
}

TEST_F( Skins, AnObjectThatOutlivesAResetHarmsNoOther )
{
    auto pxOld = std::make_unique<Mireo_Animation>( "chain" );
    pxOld->AddAnimationRecord( &m_xBend, 1, 0 );
    Hold( *pxOld, "rest" );
    Registry::Reset();
    EXPECT_REPORT( "1 animated objects outlive their skins" );
    EXPECT_EQ( Registry::FindSkin( "chain" ), nullptr );
    // The skin and both records are gone by now, so the step must not reach for them.
    Step( *pxOld, 0.1f );

    Test_AddRestAnim( "rest", Test_AddChainSkin( "chain", 2 ) );
    Mireo_Animation xNew( "chain" );
    Hold( xNew, "rest" );

    pxOld->SetSkinByName( "chain" );
    Hold( *pxOld, "rest" );
    EXPECT_THAT( Marker( *pxOld, "tip" ), IsAt( 2, 0, 0 ) );

    // The handle must be the object's own new one. A handle kept from before the reset could free
    // the storage that xNew now uses.
    const int iOldHandle = pxOld->TweenHandle;
    pxOld.reset();
    EXPECT_EQ( Mireo_Hierarchy_System::GetTweenStorage( iOldHandle ), nullptr );
    EXPECT_THAT( Marker( xNew, "tip" ), IsAt( 2, 0, 0 ) );
}

TEST_F( Skins, AnObjectWithAnUnknownSkinDoesNothing )
{
    Mireo_Animation xObject( "ghost" );
    EXPECT_REPORT( "Skin 'ghost' not found" );

    // The missing skin is reported once, on construction; playing and queries after that must
    // simply have no effect.
    Hold( xObject, "rest" );
    Mireo_LOS_OutputData xOutput;
    EXPECT_FALSE( xObject.LOSTest( {}, MIREO_IDENTITY_3X3, { {}, { 0, 0, 1 } }, xOutput ) );
    EXPECT_FALSE( xObject.GetMarkerPointPosition( "tip", nullptr ) );
}
}
