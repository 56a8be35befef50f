// Decals, glass, fragments, beams, halos, fades, shelters and smoke, without a device.

#include "Core/Mireo_RecordCursor.h"
#include "Entity/Object/Mireo_GlassRecords.h"
#include "SpecialFX/Mireo_Beam_System.h"
#include "SpecialFX/Mireo_Decal_System.h"
#include "SpecialFX/Mireo_Extended_Particle_Rain_System.h"
#include "SpecialFX/Mireo_Fragment_System.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"
#include "SpecialFX/Mireo_GlowSprite_System.h"
#include "SpecialFX/Mireo_Platform_Decal_System.h"
#include "SpecialFX/Mireo_ProjectEffectHooks.h"
#include "SpecialFX/Mireo_SFX_GlassSmash.h"
#include "SpecialFX/Mireo_Shard_System.h"
#include "SpecialFX/Mireo_Weather_System.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "SpecialFX/Tovak_SFX_Env_Smoke.h"
#include "SpecialFX/Tovak_SmokeVolume.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_Support.h"
#include "Support/Test_World.h"

namespace
{
// Y points down in this world, so up is negative and the lowest point of a thing has the greatest
// y.
constexpr Mireo_Vector_3 UP = { 0, -1, 0 };
// Takes the part of the texture that starts at ( 0.5, 0 ) and measures 0.5 by 0.25. The half sizes
// 0.1 and 0.2 make a mark of 0.2 by 0.4, which is the area of 0.08 expected below, and it reaches
// 0.05 from its surface.
constexpr Mireo_DecalTemplate MARK = { { 0.5f, 0 }, { 0.5f, 0.25f }, 0.1f, 0.2f, 0.05f };

// A floor, and a wall at x = 5.
class Weather : public testing::Test
{
protected:
    Weather()
    {
        m_xWorld.AddFloor( -50, 50, -50, 50 ).AddWall( 5, -10, 10, 3 ).Build();
        // Type 0 alone has a template. Any other gives null, which the test of a missing template
        // relies on.
        g_xProjectEffectHooks.m_pfnGetDecalTemplate = []( int iType ) { return iType == 0 ? &MARK : nullptr; };
        // These systems are static and would still hold what an earlier test left in them, while
        // several tests count what is there.
        Mireo_Decal_System::RemoveAllDecals();
        Mireo_Shard_System::Reset();
        Mireo_Beam_System::Reset();
    }
    ~Weather() override { g_xProjectEffectHooks = {}; }

    // Of the triangles as they are drawn.
    static float GetMarkedArea()
    {
        // Every corner from the third on makes a triangle with the two before it, worth half the
        // length of the cross product. Triangles with a repeated corner, such as those that join
        // two marks, add nothing, and a strip of fewer than three corners gives 0.
        const std::span axStrip = Mireo_Platform_Decal_System::GetStrip( MARK );
        float fArea = 0;
        for ( size_t u = 2; u < axStrip.size(); ++u )
        {
            const Mireo_Vector_3& xCorner = axStrip[u].m_xPosition;
            fArea += Mireo_Vector_3::CrossProduct( axStrip[u - 1].m_xPosition - xCorner, axStrip[u - 2].m_xPosition - xCorner )
                         .Magnitude() /
                     2;
        }
        return fArea;
    }

    // Starts from the empty box, so the first corner sets all its sides. Starting from zeros would
    // draw the origin into it.
    static Mireo_AABB GetBoxOfShards()
    {
        Mireo_AABB xBox = MIREO_EMPTY_AABB;
        Mireo_Shard_System::GetEffects().ForEach( [&]( const Mireo_Shard_Effect& xEffect ) {
            for ( const Mireo_Shard& xShard : xEffect.GetShards() )
                for ( const Mireo_Shard::Corner& xCorner : xShard.m_axCorners )
                    xBox.AddPoint( xCorner.m_xPosition );
        } );
        return xBox;
    }

    Test_World m_xWorld;
};

TEST_F( Weather, ADecalCoversWhatFacesItWithinItsBox )
{
    // The last case can be worked out: the mark reaches from -2.85 to -3.05 and the wall ends at
    // -3, so 0.15 of its 0.2 is on the wall, and 0.15 * 0.4 is 0.06.
    const struct
    {
        Mireo_Vector_3 m_xPosition, m_xNormal;
        float m_fArea;
    } axCases[] = {
        { { -20, 0, 3 }, UP, 0.08f },
        { { 1, 0, 1 }, UP, 0.08f },                // across the floor's seam
        { { 1, -0.06f, 1 }, UP, 0 },               // too far above it
        { { 1, 0, 1 }, -UP, 0 },                   // from behind
        { { 5, 0, 1 }, UP, 0.08f },                // at the foot of the wall, which it sees edge-on
        { { 5, -2.95f, 1 }, { -1, 0, 0 }, 0.06f }, // over the wall's top
    };
    for ( const auto& [xPosition, xNormal, fArea] : axCases )
    {
        // The area is summed over the whole strip, so marks from earlier cases would be counted
        // again.
        Mireo_Decal_System::RemoveAllDecals();
        Mireo_Decal_System::AddDecal( xPosition, xNormal, 0, 1 );
        EXPECT_NEAR( GetMarkedArea(), fArea, 1e-3f ) << xPosition.x << " " << xPosition.y;
    }

    Mireo_Decal_System::AddDecal( {}, UP, 1, 1 );
    EXPECT_REPORT( "null decal template" );
}

TEST_F( Weather, ADecalShowsItsPartOfTheTextureUpright )
{
    Mireo_Decal_System::AddDecal( { 5, -1, 2 }, { -1, 0, 0 }, 0, 2 );
    // Without this an empty strip would pass, as the loop below would have nothing to check.
    ASSERT_FALSE( Mireo_Platform_Decal_System::GetStrip( MARK ).empty() );
    for ( const auto& [xPosition, xCoordinates] : Mireo_Platform_Decal_System::GetStrip( MARK ) )
    {
        // At scale 2 the mark reaches 0.4 to each side in z, which takes the coordinate from 0.5
        // to 1. In height it reaches 0.2, from 0 to 0.25. Both are the ends of the template's part
        // of the texture, and a smaller y on the wall means a smaller y in the texture, so the
        // picture stands upright.
        EXPECT_NEAR( xCoordinates.x, 0.75f + ( xPosition.z - 2 ) / 0.4f * 0.25f, 1e-3f );
        EXPECT_NEAR( xCoordinates.y, 0.125f + ( xPosition.y + 1 ) / 0.2f * 0.125f, 1e-3f );
    }
}

TEST_F( Weather, AFullRingLosesItsOldestAndJoinsNoTwo )
{
    for ( int i = 0; i < 700; ++i )
    {
        // Neighbours in the sequence are at least 1 apart, so a triangle that stretched from one
        // mark to the next would show up by its size.
        const float fPlace = static_cast<float>( i % 41 ) - 40; // every third is cut by the seam, and has more corners
        Mireo_Decal_System::AddDecal( { fPlace, 0, i % 3 ? 20 : fPlace + 0.05f }, UP, 0, 1, static_cast<float>( i ) );

        const std::span axStrip = Mireo_Platform_Decal_System::GetStrip( MARK );
        for ( size_t u = 2; u < axStrip.size(); ++u )
        {
            const Mireo_Vector_3 &xA = axStrip[u - 2].m_xPosition, &xB = axStrip[u - 1].m_xPosition, &xC = axStrip[u].m_xPosition;
            // A triangle either has a repeated corner and draws nothing, or lies within one mark.
            // The diagonal of 0.2 by 0.4 is 0.447, so two sides of such a triangle come to less
            // than 0.9.
            ASSERT_TRUE( xA == xB || xB == xC || xA == xC || ( xA - xB ).Magnitude() + ( xB - xC ).Magnitude() < 0.9f ) << i;
        }
    }
    // Losing the oldest mustn't empty the ring: more than a hundred whole marks' worth has to
    // remain.
    EXPECT_GT( GetMarkedArea(), 100 * 0.08f );
}

TEST_F( Weather, PanesBurstToTheirSideWhicheverWayTheyFace )
{
    // Four quarter turns, each smashed both ways: iCase / 2 gives the turn and iCase % 2 the side.
    for ( int iCase = 0; iCase < 8; ++iCase )
    {
        const bool bAlongNormal = iCase % 2;
        Mireo_GlassPane xPane;
        xPane.m_xRectangle = {
            1, 1, Mireo_Euler_3{ 0, Mireo_Maths::Deg90 * static_cast<float>( iCase / 2 ), 0 }.ToMatrix(), { -20, -2, 0 }
        };
        Mireo_SFX_GlassSmash::SmashFromCentre( xPane, MIREO_TEXTURE_NONE, 0.3f, bAlongNormal );
        EXPECT_EQ( Mireo_Shard_System::GetNumActiveShards(), 18 );

        m_xWorld.RunFor( 0.4f, Mireo_Shard_System::Update );
        const Mireo_Vector_3 xWay = GetBoxOfShards().GetCentre() - xPane.GetPoint( 0.5f, 0.5f );
        // Turned back into the pane's own frame, where z is its normal, so one check serves all
        // four directions. The sign makes the distance positive when the shards went to the side
        // asked for.
        EXPECT_GT( xPane.m_xRectangle.m_xOrientation.InverseRotate( xWay ).z * ( bAlongNormal ? 1.0f : -1.0f ), 0.4f ) << iCase;
        Mireo_Shard_System::Reset();
    }
}

TEST_F( Weather, ShardsFallLieAndGo )
{
    // An ordinary pane and a strip of 30 by 0.1 must both give 48 shards, so the number doesn't
    // follow from the shape.
    for ( const auto& [fWidth, fHeight, iShards] : { std::tuple{ 4.0f, 3.0f, 48 }, { 30.0f, 0.1f, 48 } } )
    {
        Mireo_GlassPane xPane;
        xPane.m_xRectangle = { fWidth, fHeight, MIREO_IDENTITY_3X3, { -40, -3.5f, 0 } };
        Mireo_SFX_GlassSmash::SmashAtPoint( xPane, MIREO_TEXTURE_NONE, 0.05f, { 0.2f, 1 }, { 0, 0, 1 } );
        EXPECT_EQ( Mireo_Shard_System::GetNumActiveShards(), iShards );

        m_xWorld.RunFor( 4.5f, Mireo_Shard_System::Update );
        // Greatest y is the lowest point, so this says that nothing has sunk through the floor at
        // 0. The next check says that nothing is still up where the pane was.
        EXPECT_LE( GetBoxOfShards().MaxY, 0.01f );
        EXPECT_GT( GetBoxOfShards().MinY, -1.5f ); // a large one may stand on an edge
        m_xWorld.RunFor( 0.6f, Mireo_Shard_System::Update );
        // 5.1 seconds after the smash every shard has to be gone.
        EXPECT_EQ( Mireo_Shard_System::GetNumActiveShards(), 0 );
    }
}

TEST_F( Weather, NoShardHangsOnAWall )
{
    for ( int i = 0; i < 8; ++i )
    {
        Mireo_GlassPane xPane;
        // The pane stands a tenth in front of the wall and is struck towards it, so its shards
        // meet the wall at once.
        xPane.m_xRectangle = { 1, 1, Mireo_Euler_3{ 0, Mireo_Maths::Deg90, 0 }.ToMatrix(), { 4.9f, -2.8f, 0 } };
        Mireo_SFX_GlassSmash::SmashAtPoint( xPane, MIREO_TEXTURE_NONE, 0.05f, { 0.5f, 0.5f }, { 1, 0, 0 } );
    }
    m_xWorld.RunFor( 4, Mireo_Shard_System::Update );
    Mireo_Shard_System::GetEffects().ForEach( []( const Mireo_Shard_Effect& xEffect ) {
        // Takes the lowest corner of each shard, which must be within 0.1 of the floor. A shard
        // that had come to rest against the wall would fail here.
        for ( const Mireo_Shard& xShard : xEffect.GetShards() )
            EXPECT_GT( std::ranges::max( xShard.m_axCorners, {}, []( const auto& x ) { return x.m_xPosition.y; } ).m_xPosition.y,
                       -0.1f );
    } );
}

TEST( Fragments, PiecesLeaveFromTheTurnedThingAndTheRemainsStay )
{
    // Static, because the callback is a plain function pointer and can't capture. It is cleared
    // first, as it would keep its contents if the test ran twice in one process.
    static std::vector<std::tuple<uint32_t, Mireo_Vector_3, Mireo_Vector_3>> s_axThrown;
    s_axThrown.clear();
    const auto pfnBefore = std::exchange( Mireo_Fragment_System::s_pfnCreateFragmentObject,
                                          []( uint32_t uID, const Mireo_Vector_3& xAt, const Mireo_Matrix_3x3&,
                                              const Mireo_Vector_3& xVelocity ) -> Mireo_ClientEntity_Fragment* {
                                              s_axThrown.emplace_back( uID, xAt, xVelocity );
                                              // No entity is made. All 64 calls arrive
                                              // nevertheless, so a null here doesn't stop the
                                              // spawning.
                                              return nullptr;
                                          } );
    // Piece 7 is what remains, and must not be thrown. Piece 8 asks for INT32_MAX copies and gets
    // 64.
    const Mireo_FragmentType xType = {
        1, { { 7, {}, Mireo_FragmentPiece::FLAG_REMAINS }, { 8, { 0, 0, 2 }, Mireo_FragmentPiece::FLAG_FIXED_OFFSET, INT32_MAX } }
    };
    Mireo_Fragment_System::SpawnFragments( xType, { 10, 0, 0 }, Mireo_Euler_3{ 0, Mireo_Maths::Deg90, 0 }.ToMatrix(), nullptr,
                                           nullptr, 3 );
    Mireo_Fragment_System::s_pfnCreateFragmentObject = pfnBefore;

    EXPECT_EQ( s_axThrown.size(), 64u );
    for ( const auto& [uID, xAt, xVelocity] : s_axThrown )
    {
        EXPECT_EQ( uID, 8u );
        // The quarter turn carries the offset of 2 from z to x, so the pieces start at 10 + 2.
        // Without the turn they would start at 10.
        EXPECT_NEAR( xAt.x, 12, 1e-4f );
        EXPECT_NEAR( xVelocity.x, 6, 1.81f );
    }
}

TEST_F( Weather, BeamsDecayOrLastAndTheirPoolRecovers )
{
    // With default settings the wire doesn't decay. The tracer loses 0.5 a second, and the beams
    // that fill the rest of the pool lose 4, so they last a quarter of a second.
    const Mireo_Beam* const pxWire = Mireo_Beam_System::CreateBeam( {}, UP, {} );
    const Mireo_Beam* const pxTracer = Mireo_Beam_System::CreateBeam( {}, UP, { .m_fStartSpeed = 2, .m_fDecayRate = 0.5f } );
    // Creation gives null once the pool is full, which ends the loop. The wire and the tracer are
    // among the 64.
    while ( Mireo_Beam_System::CreateBeam( {}, UP, { .m_fDecayRate = 4 } ) )
        continue;
    EXPECT_EQ( Mireo_Beam_System::GetNumberOfBeams(), 64 );

    // Two advances add up to one second. The life falls from 1 to 0.5, and the start moves 2 along
    // the beam, which is up and so -2.
    Mireo_Beam_System::AdvanceBeam( pxTracer->m_uBeamID, 0.25f );
    Mireo_Beam_System::AdvanceBeam( pxTracer->m_uBeamID, 0.75f );
    Mireo_Beam_System::Update();
    EXPECT_FLOAT_EQ( pxTracer->m_fLife, 0.5f );
    EXPECT_FLOAT_EQ( pxTracer->m_xStart.y, -2 );

    m_xWorld.RunFor( 1.1f, Mireo_Beam_System::Update );
    // The tracer had 0.5 left and needed one more second, so after 1.1 the wire alone remains.
    EXPECT_EQ( Mireo_Beam_System::GetNumberOfBeams(), 1 );
    Mireo_Beam_System::DestroyBeam( pxWire->m_uBeamID );
    // The slot is used again but the number isn't: after 64 beams the next is 65, so an old ID
    // can't come to mean a new beam.
    EXPECT_EQ( Mireo_Beam_System::CreateBeam( {}, UP, {} )->m_uBeamID, 65u );
    EXPECT_EQ( Mireo_Beam_System::GetNumberOfBeams(), 1 );
}

TEST( Halos, DimWithDistanceAndFromTheSide )
{
    using Sprite = Mireo_GlowSprite;
    // A directional halo has 64 from behind and gains up to 191 more by the cosine of the angle to
    // its front. From ( 4, 0, 3 ) the cosine is 3 / 5, which makes 64 + 0.6 * 191 = 178.6. The
    // plain one is down to a third at 70 and gone at 80, unless its flag lifts the limit.
    const std::tuple<uint32_t, Mireo_Vector_3, float> axCases[] = {
        { 0, { 0, 0, 70 }, 85 },
        { 0, { 0, 0, 80 }, 0 },
        { Sprite::FLAG_NO_DISTANCE_LIMIT, { 0, 0, 80 }, 255 },
        { Sprite::FLAG_DIRECTIONAL, { 0, 0, 5 }, 255 },
        { Sprite::FLAG_DIRECTIONAL, { 4, 0, 3 }, 178.6f },
        { Sprite::FLAG_DIRECTIONAL, { 0, 0, -5 }, 64 },
    };
    for ( const auto& [uFlags, xViewer, fBrightness] : axCases )
        EXPECT_NEAR( ( Sprite{ {}, { 0, 0, 1 }, uFlags }.GetBrightnessSeenFrom( xViewer ) ) * 255, fBrightness, 0.1f );
}

TEST_F( Weather, AFadeHoldsItsColourAndComesBack )
{
    using Screen = Mireo_FullScreenSFX_System;
    Screen::StartFade( Screen::FADE_TO_COLOUR, 2, 0xC8102030 );
    m_xWorld.RunFor( 0.5f, Screen::Update );
    // The top byte is the opacity. 0xC8 is 200, and a quarter of the two seconds makes 50, give or
    // take a frame or so.
    EXPECT_NEAR( Screen::GetFadeColour() >> 24, 50, 4 );
    m_xWorld.RunFor( 3, Screen::Update );
    // Well past its end the fade must still give its exact colour, neither running on nor
    // switching off.
    EXPECT_EQ( Screen::GetFadeColour(), 0xC8102030 );

    // A fade of no length has to be over at the first Update, without the zero duration getting
    // into a division.
    Screen::StartFade( Screen::FADE_FROM_COLOUR, 0, 0xC8102030 );
    Screen::Update();
    EXPECT_EQ( Screen::GetFadeColour(), 0u );

    EXPECT_EQ( Screen::GetTrailOpacity( 48, 30 ), 96u );
    EXPECT_EQ( Screen::GetTrailOpacity( 48, 60 ), 139u );
}

TEST( Rain, ATurnedShelterStopsWhatFallsOnIt )
{
    // 10 m long, and turned from along x to along z.
    const Mireo_RainShelter xShelter = { { 15, 25, -3, 0, -1, 1 }, Mireo_Euler_3{ 0, Mireo_Maths::Deg90, 0 }.ToMatrix() };
    const std::tuple<Mireo_Vector_3, Mireo_Vector_3, bool> axCases[] = {
        { { 20, -9, 4 }, { 20, 9, 4 }, true },   { { 24, -9, 0 }, { 24, 9, 0 }, false }, // straight down, beside it
        { { 28, -9, 0 }, { 10, 9, 0 }, true },                                           // driven in by the wind
        { { 20, -9, 0 }, { 20, -4, 0 }, false },                                         // not there yet
        { { 20, 1, 0 }, { 20, 9, 0 }, false },                                           // past it
    };
    for ( const auto& [xFrom, xTo, bCrosses] : axCases )
        EXPECT_EQ( xShelter.IsCrossedBy( xFrom, xTo ), bCrosses ) << xFrom.x << " " << xTo.y;
}

TEST( Rain, ReachesTwoMetresInFromAnOpenSide )
{
    // Open on the side of greatest x alone. At 9.5 the point is 0.5 in from there, which leaves 1
    // - 0.5 / 2 = 0.75, and at 7 it is beyond the 2 that rain reaches. Close to the closed side,
    // at 0.1, it stays dry.
    Mireo_Weather_System::SetBoxes( { { { 0, 10, -3, 0, 0, 10 }, Mireo_WeatherBox::OPEN_MAX_X } } );
    for ( const auto& [fX, fIntensity] : { std::pair{ 11.0f, 1.0f }, { 9.5f, 0.75f }, { 7.0f, 0.0f }, { 0.1f, 0.0f } } )
        EXPECT_FLOAT_EQ( Mireo_Weather_System::GetIntensity( { fX, -1, 5 } ), fIntensity );
    Mireo_Weather_System::Reset();
}

TEST( Rain, ItsRecordIsReadWholeOrNotAtAll )
{
    using Rain = Mireo_Extended_Particle_Rain_System;
    Test_Bytes aucRecord = Test_Pack( Mireo_RainSettings{ true, true, { {}, {} } } );
    ASSERT_EQ( aucRecord.size(), 12u + 2 * 64 );
    // Makes a new reader each time, so the corrected record is read again from its beginning.
    const auto fnRead = [&] {
        auto xReader = Mireo_RecordCursor::Reader( aucRecord );
        return Rain::ReadChunk( xReader );
    };

    // Byte 12 comes right after the head of the record, where the first of the two 64-byte
    // shelters begins with its version.
    aucRecord[12] = 1;
    // The head had already said that it rains when the bad shelter was reached. Nothing of it may
    // have been put to use, so the second half of the condition is asked after the failed read.
    EXPECT_FALSE( fnRead() || Rain::IsFalling() );
    EXPECT_REPORT( "Unrecognised Chunk Version" );
    aucRecord[12] = 0;
    // Reading also sets the flag of the weather system, which is why both systems are reset
    // afterwards.
    EXPECT_TRUE( fnRead() && Rain::IsFalling() && Rain::GetShelter( 1 ) && Mireo_Weather_System::s_bRaining );
    Rain::Reset();
    Mireo_Weather_System::Reset();
}

TEST( Smoke, OnlyPuffsNearAManAreStirredWhateverTheFileSays )
{
    Tovak_SmokeVolume xVolume;
    xVolume.m_xBox = { 0, 40, -2, 0, 0, 20 };
    xVolume.m_usWidth = 20;
    xVolume.m_usDepth = 10;
    // One height for each of the 20 by 10 cells. The box measures 40 by 20, so a cell is 2 wide
    // each way.
    xVolume.m_afHeights.assign( 200, 0 );
    const Test_Bytes aucList = Test_Pack( 1u, xVolume );

    constexpr Mireo_Vector_3 MAN = { 13, 0, 17.5f };
    xVolume.m_axPuffs.resize( 200 );
    xVolume.Stir( MAN );
    // Goes through every puff, so one stirred too far off counts as much as one missed nearby. The
    // distance is given squared: 16 stands for 4.
    for ( uint32_t uCell = 0; uCell < 200; ++uCell )
        EXPECT_EQ( xVolume.m_axPuffs[uCell].m_fStir > 0, xVolume.GetPuffPosition( uCell ).IsWithinDistanceSquared( MAN, 16 ) )
            << uCell;

    Test_Fuzz( aucList, 500, [&]( std::span<const uint8_t> aucDamaged ) {
        auto xReader = Mireo_RecordCursor::Reader( aucDamaged );
        Tovak_SFX_Env_Smoke::LoadVolumes( xReader );
        // Works on copies, so stirring and turning don't change the loaded list while it is being
        // walked.
        for ( Tovak_SmokeVolume xRead : Tovak_SFX_Env_Smoke::GetVolumes() )
        {
            // A damaged volume that gets through loading is still put to use, so a size that
            // doesn't match its contents would come to light here.
            xRead.Stir( MAN );
            xRead.Turn( 1 );
        }
        Tovak_SFX_Env_Smoke::Reset();
    } );
}

TEST( Materials, StepsSoundAndSplashByGroundGaitAndWeather )
{
    const std::tuple<uint8_t, bool, bool, int, int> axCases[] = {
        // type, other gait, wet: first sound, effect
        { 13, false, false, 6201, 531 }, { 13, true, true, 6225, 0 },  { 10, false, false, 6205, 0 },
        { 10, false, true, 6205, 532 },  { 12, true, false, 6245, 0 }, { 200, false, false, 0, 0 },
    };
    for ( const auto& [ucType, bOtherGait, bWet, iFirstSound, iWantedEffect] : axCases )
    {
        int iSound = 0, iEffect = 0;
        Tovak_Material_System::GetFootstepSound( Tovak_Material_Type{ ucType }, bOtherGait, bWet, iSound, iEffect );
        // A step has four sounds, any of which may be picked, so the test asks for one of the four
        // from iFirstSound on. For type 200, which has none, both numbers are expected to be 0.
        EXPECT_THAT( iSound - iFirstSound, testing::AllOf( testing::Ge( 0 ), testing::Lt( 4 ) ) );
        EXPECT_EQ( iEffect, iWantedEffect );
    }
    EXPECT_REPORT( "Probably should not be walking on these" );
}
}
