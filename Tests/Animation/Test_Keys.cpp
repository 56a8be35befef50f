#include "Animation/Test_AnimationFixture.h"

namespace
{
using System = Mireo_Hierarchy_System;
using Keys = AnimationTest;

// Files hold these words.
TEST( KeyWords, KnownRotations )
{
    const struct
    {
        Mireo_Quat m_xRotation;
        uint32_t m_uKey;
    } axCases[] = {
        { MIREO_IDENTITY_QUAT, 0xE0000000 | 1024 },
        { { 0.70711f, 0, 0, 0.70711f }, 0x60000000 | 256 << 20 | 724 },
        { { -0.70711f, 0, 0, -0.70711f }, 0x60000000 | 256 << 20 | 724 },
        { { 0, -0.70711f, 0, 0.70711f }, 0xE0000000 | 256 << 11 | 724 },
        { { 0, 0, 1, 0 }, 0xE0000000 },
        { { 0.5f, 0.5f, 0.5f, 0.5f }, 128 << 20 | 100 << 11 | 512 },
    };
    for ( const auto& [xRotation, uKey] : axCases )
    {
        EXPECT_EQ( System::PackKeyFrame( xRotation ), uKey );
        EXPECT_LT( DegreesBetween( System::UnpackKeyFrame( uKey ), xRotation ), 0.3f ) << std::hex << uKey;
    }
    EXPECT_EQ( System::UnpackKeyFrame( 0x12345FFF ), MIREO_IDENTITY_QUAT );
    EXPECT_EQ( System::UnpackKeyFrame( 511 << 11 | 724 ), System::UnpackKeyFrame( 257 << 11 | 724 ) )
        << "angles end at a quarter turn";
}

TEST( KeyWords, TurnsOfEveryAxisAndSizeSurvive )
{
    for ( int iRound = 0; iRound < 2000; ++iRound )
    {
        const float fAngle = Mireo_Maths::DegToRad( Mireo_Maths::RandomFloatInRange( 10, 350 ) );
        const Mireo_Quat xRotation = Mireo_Quat::FromAxisAngle( fAngle, Mireo_Maths::RandomUnitVector3() );
        ASSERT_LT( DegreesBetween( System::UnpackKeyFrame( System::PackKeyFrame( xRotation ) ), xRotation ), 1.0f );
    }
}

// A root track whose z is 0, 1, 3 and 7 at those times.
Mireo_HierarchyAnim MakeRootMotion( const std::array<float, 4>& afTimes )
{
    Mireo_HierarchyAnim xAnim;
    xAnim.m_bHasRootOffsetBone = true;
    xAnim.BoneAnims.resize( 2 );
    xAnim.BoneAnims[1].Positions = { { 0, 0, 0 }, { 0, 0, 1 }, { 0, 0, 3 }, { 0, 0, 7 } };
    for ( const float fTime : afTimes )
        xAnim.BoneAnims[1].KeyFrames.push_back( { .m_fTime = fTime } );
    EXPECT_TRUE( xAnim.MakeCompressedKeyFrames() );
    return xAnim;
}

TEST( RootMotion, FollowsTheKeysAroundATime )
{
    const struct
    {
        std::array<float, 4> m_afTimes;
        float m_fTime, m_fOffset, m_fSpeed; // over two seconds
    } axCases[] = {
        { { 0.2f, 0.4f, 0.6f, 0.8f }, 0.0f, 0, 2.5f },
        { { 0.2f, 0.4f, 0.6f, 0.8f }, 0.3f, 0.5f, 2.5f },
        { { 0.2f, 0.4f, 0.6f, 0.8f }, 0.55f, 2.5f, 5 },
        { { 0.2f, 0.4f, 0.6f, 0.8f }, 1.0f, 7, 10 },
        { { 0, 0.5f, 1, 1 }, 1.0f, 7, 0 },
        { { 0.5f, 0.5f, 0.6f, 1 }, 0.1f, 0, 0 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_fTime );
        const Mireo_HierarchyAnim xAnim = MakeRootMotion( xCase.m_afTimes );
        Mireo_Vector_3 xOffset, xVelocity;
        ASSERT_TRUE( System::GetRootOffset( xAnim, xCase.m_fTime, xOffset ) );
        ASSERT_TRUE( System::GetRootVelocity( xAnim, xCase.m_fTime, 2, xVelocity ) );
        EXPECT_THAT( xOffset, IsAt( 0, 0, xCase.m_fOffset ) );
        EXPECT_THAT( xVelocity, IsAt( 0, 0, xCase.m_fSpeed ) );
    }

    Mireo_Vector_3 xVelocity = { 9, 9, 9 };
    EXPECT_FALSE( System::GetRootVelocity( MakeRootMotion( { 0, 0.1f, 0.2f, 1 } ), 0, 0, xVelocity ) );
    EXPECT_REPORT( "without a duration" );
    EXPECT_THAT( xVelocity, IsAt( 9, 9, 9 ) );
}

TEST_F( Keys, CompressingStoresOnlyWhatDiffers )
{
    const Mireo_HierarchyAnim xAnim = MakeRootMotion( { 0, 0.5f, 0.75f, 1 } );
    EXPECT_THAT( xAnim.m_puKeyTimes, testing::ElementsAre( 0, 32767, 49151, 65535 ) );
    EXPECT_EQ( xAnim.m_pxCompressedBoneAnims[0].m_uNumberOfKeyFrames, 0 );

    EXPECT_EQ( m_xBend.m_puKeyFrames.size(), 2u );
    EXPECT_EQ( m_xBend.m_pxBoneOffsets.size(), 1u );
}

TEST_F( Keys, ARecordOfOneKeyTurnsExactlyAndIsRemadeInPlace )
{
    Mireo_Animation xObject( "chain" );
    m_xRest.BoneAnims[0].KeyFrames[0].m_xRotation = Mireo_Quat::FromAxisAngle( Mireo_Maths::DegToRad( 2 ), { 0, 0, 1 } );
    const uint64_t uAllocations = Test_CountAllocations();
    const bool bRemade = m_xRest.RemakeCompressedKeyFrames();
    EXPECT_EQ( Test_CountAllocations(), uAllocations );
    EXPECT_TRUE( bRemade );

    Hold( xObject, "rest" );
    EXPECT_THAT( Marker( xObject, "tip" ), IsAt( 2.998, 0.105, 0 ) );

    const std::vector<uint32_t> auBefore = m_xRest.m_puKeyFrames;
    m_xRest.BoneAnims[0].KeyFrames.push_back( { { 1, 0, 0, 0 }, 1 } );
    EXPECT_FALSE( m_xRest.RemakeCompressedKeyFrames() );
    EXPECT_REPORT( "number of key frames hasn't changed" );
    EXPECT_EQ( m_xRest.m_puKeyFrames, auBefore );
}

TEST_F( Keys, WhatSixteenBitsCannotIndexIsRefused )
{
    Mireo_HierarchyAnim xAnim;
    xAnim.NumberOfBones = 3;
    xAnim.BoneAnims.resize( 3 );
    for ( Mireo_BoneAnim& xBone : xAnim.BoneAnims )
        xBone.Allocate( 40000, true );
    EXPECT_FALSE( xAnim.MakeCompressedKeyFrames() );
    EXPECT_REPORT( "too many anim frames" );
    EXPECT_FALSE( xAnim.HasCompressedKeyFrames() );
}
}
