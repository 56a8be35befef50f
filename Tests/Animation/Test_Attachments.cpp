#include "Animation/Mireo_AnimationAttachment_Animation.h"
#include "Animation/Test_AnimationFixture.h"

#include <algorithm>
#include <numeric>

namespace
{
using Attachments = AnimationTest;

std::vector<int> ListTypes( const Mireo_Animation& xParent )
{
    std::vector<int> aiTypes;
    for ( const Mireo_AnimationAttachment* pxEach = xParent.m_pxAttachments; pxEach; pxEach = pxEach->m_pxNextAttachment )
    {
        EXPECT_EQ( pxEach->m_pxParentAnimation, &xParent );
        EXPECT_EQ( pxEach->GetChildAnimation()->m_pxParent, &xParent );
        aiTypes.push_back( pxEach->m_iAttachmentType );
    }
    return aiTypes;
}

TEST_F( Attachments, EachKindFollowsItsBones )
{
    m_xChain.m_pxSections = { { { { 0, 0, 1 }, { 1, 0, 0 }, { 9, 9, 9 } }, { 0, 2, 1 }, { 0.5f, 0.5f, 0, 1 } } };
    Mireo_Animation xParent( "chain" ), xAtMarker( "chain" ), xInBone( "chain" ), xInModel( "chain" ), xOnSurface( "chain" );
    ASSERT_TRUE( xParent.AttachChildAtMarker( &xAtMarker, "tip", false ) );
    EXPECT_FALSE( xParent.m_pxAttachments->GetLocalTransform( nullptr, nullptr ) ) << "not posed yet";

    Hold( xParent, "bend", 0.5f );
    ASSERT_TRUE( xParent.AttachChildAtTransform( &xInBone, { 0.5f, 0, 1 }, MIREO_IDENTITY_QUAT, 1, false ) );
    ASSERT_TRUE( xParent.AttachChildAtModelTransform( &xInModel, { 2, 1, 0 }, MIREO_IDENTITY_QUAT, 2, false ) );
    ASSERT_TRUE( xParent.AttachChildAtModelBone( &xOnSurface, MIREO_IDENTITY_QUAT, 1, 0, false ) );

    Hold( xParent, "bend", 1 );
    EXPECT_THAT( xAtMarker.m_xLastPosition, IsAt( 1, 2, 0 ) );
    EXPECT_THAT( xInBone.m_xLastPosition, IsAt( 1, 0.5, 1 ) );
    EXPECT_THAT( xInModel.m_xLastPosition, IsAt( 1, 1.414, 0 ) );
    EXPECT_THAT( xOnSurface.m_xLastPosition, IsAt( 0.5, 1, 0.5 ) );
    EXPECT_NEAR( DegreesBetween( xAtMarker.m_xOrientationQuat, MIREO_IDENTITY_QUAT ), 90, 0.5f );
    EXPECT_NEAR( DegreesBetween( xInModel.m_xOrientationQuat, MIREO_IDENTITY_QUAT ), 45, 0.5f );
    EXPECT_NEAR( DegreesBetween( xOnSurface.m_xOrientationQuat, MIREO_IDENTITY_QUAT ), 45, 0.5f );
}

TEST_F( Attachments, AChildSharesTimeAlphaAndMarkers )
{
    Mireo_Hierarchy& xGunSkin = Test_AddChainSkin( "gun", 3 );
    xGunSkin.AddMarkerPoint( "muz", 2, { 1, 0, 0 } );
    Mireo_Animation xParent( "chain" ), xGun( "gun" ), xScope( "chain" );
    xParent.AttachChildAtMarker( &xGun, "tip", false );
    xGun.AttachChildAtMarker( &xScope, "base", false );
    xGun.PlayPrimaryByName( "bend", false, false );
    xParent.PlayPrimaryByName( "bend", false, false );

    xParent.SetAlpha( 0.5f );
    Step( xParent, 1 );
    EXPECT_EQ( xScope.m_fAlpha, 0.5f );
    EXPECT_THAT( Marker( xParent, "muz" ), IsAt( -1, 3, 0 ) );
    EXPECT_THAT( Marker( xParent, "tip" ), IsAt( 1, 2, 0 ) ) << "its own go first";
    EXPECT_FALSE( xParent.GetMarkerPointPosition( "eye", nullptr ) );
}

TEST_F( Attachments, AFailedAttachLeavesTheChildWhereItWas )
{
    Mireo_Animation xParent( "chain" ), xChild( "chain" ), xOther( "chain" );
    xParent.AttachChildAtMarker( &xChild, "tip", false, 1 );

    EXPECT_FALSE( xOther.AttachChildAtMarker( &xChild, "eye", true ) );
    EXPECT_FALSE( xOther.AttachChildAtTransform( &xChild, {}, MIREO_IDENTITY_QUAT, 3, true ) );
    EXPECT_REPORT( "Invalid bone ID" );
    EXPECT_FALSE( xOther.AttachChildAtBone( &xChild, MIREO_IDENTITY_QUAT, 0, 0, true ) );
    EXPECT_REPORT( "holds no section" );
    for ( Mireo_Animation* pxAbove : { &xChild, &xParent } )
    {
        EXPECT_FALSE( xChild.AttachChildAtMarker( pxAbove, "tip", true ) );
        EXPECT_REPORT( "below itself" );
    }
    EXPECT_FALSE( xParent.m_pxAttachments->AttachToMarkerByName( &xOther, "tip", true ) );
    EXPECT_REPORT( "already linked" );

    const Mireo_Animation xCopy( xParent );
    EXPECT_FALSE( xOther.AttachChildAtMarker( xCopy.m_pxAttachments->GetChildAnimation(), "tip", false ) );
    EXPECT_REPORT( "belongs to a copy" );

    EXPECT_THAT( ListTypes( xParent ), testing::ElementsAre( 1 ) );
    EXPECT_THAT( ListTypes( xOther ), testing::IsEmpty() );
}

TEST_F( Attachments, ASkinWithoutTheirPlaceLeavesThemUnplaced )
{
    Mireo_Hierarchy& xStub = Test_AddChainSkin( "stub", 1 );
    xStub.m_pxMarkerPoints.clear();
    Test_AddRestAnim( "stub_rest", xStub );

    Mireo_Animation xParent( "chain" ), xAtMarker( "chain" ), xInBone( "chain" );
    xParent.AttachChildAtMarker( &xAtMarker, "tip", false );
    xParent.AttachChildAtTransform( &xInBone, {}, MIREO_IDENTITY_QUAT, 2, false );
    Hold( xParent, "rest" );

    xParent.SetSkinByName( "stub" );
    Mireo_LOS_OutputData xOutput;
    EXPECT_FALSE( xParent.LOSTest( {}, MIREO_IDENTITY_3X3, { { 3, 0, -5 }, { 0, 0, 1 } }, xOutput ) );
    Hold( xParent, "stub_rest" );
    EXPECT_FALSE( xParent.m_pxAttachments->GetLocalTransform( nullptr, nullptr ) );
    EXPECT_EQ( Test_TakeReports().size(), 2u );
}

TEST_F( Attachments, ACopyHasThePoseAndChildrenOfItsOwn )
{
    auto pxOriginal = std::make_unique<Mireo_Animation>( "chain" );
    for ( const int iType : { 3, 2, 1 } )
        pxOriginal->AttachChildAtMarker( new Mireo_Animation( "chain" ), "tip", true, iType );
    pxOriginal->AddAnimationByName( "bend", 1, 1, 1, 0 );
    Hold( *pxOriginal, "rest" );

    Mireo_Animation xCopy( *pxOriginal );
    xCopy.CopyFrom( *pxOriginal, true, false, true );
    pxOriginal.reset();
    EXPECT_THAT( ListTypes( xCopy ), testing::ElementsAre( 1, 2, 3 ) );
    EXPECT_THAT( Marker( xCopy, "tip" ), IsAt( 1, 2, 0 ) );

    Step( xCopy );
    EXPECT_THAT( xCopy.m_pxAttachments->GetChildAnimation()->m_xLastPosition, IsAt( 3, 0, 0 ) ) << "but not the secondaries";
}

// Leaks, double deletes and dangling pointers are the sanitisers' to find.
TEST_F( Attachments, EverythingMayGoInAnyOrder )
{
    std::array<int, 6> aiOrder;
    std::iota( aiOrder.begin(), aiOrder.end(), 0 );
    do
    {
        auto pxParent = std::make_unique<Mireo_Animation>( "chain" );
        auto pxLent = std::make_unique<Mireo_Animation>( "chain" );
        Mireo_Animation xHeld( "chain" ), xOther( "chain" );
        auto pxAttachment = std::make_unique<Mireo_AnimationAttachment_Animation>( &xHeld, false );

        pxParent->AttachChildAtMarker( new Mireo_Animation( "chain" ), "base", true );
        pxParent->AttachChildAtMarker( pxLent.get(), "tip", false );
        pxLent->AttachChildAtTransform( new Mireo_Animation( "chain" ), {}, MIREO_IDENTITY_QUAT, 1, true );
        pxAttachment->AttachToMarkerByName( pxParent.get(), "tip", false );
        auto pxCopy = std::make_unique<Mireo_Animation>( *pxParent );

        const std::function<void()> afnEvents[] = {
            [&] { pxParent.reset(); },
            [&] { pxLent.reset(); },
            [&] { pxAttachment.reset(); },
            [&] { pxCopy.reset(); },
            [&] { EXPECT_TRUE( !pxLent || xOther.AttachChildAtMarker( pxLent.get(), "tip", false ) ); },
            [&] {
                if ( pxCopy )
                    pxCopy->DetachChildAnimation( pxCopy->m_pxAttachments->GetChildAnimation() );
            },
        };
        for ( const int iEvent : aiOrder )
        {
            afnEvents[iEvent]();
            for ( const Mireo_Animation* pxEach : { pxParent.get(), pxCopy.get(), &xOther } )
            {
                if ( pxEach )
                    ListTypes( *pxEach );
            }
            ASSERT_EQ( xHeld.m_pxParent, pxAttachment ? pxParent.get() : nullptr );
        }
        ASSERT_EQ( xOther.m_pxAttachments, nullptr );
    } while ( std::next_permutation( aiOrder.begin(), aiOrder.end() ) );
}
}
