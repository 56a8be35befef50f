/*
 * Checks which lights reach a place, how strongly, and in what order they are held. Lights come
 * from a chunk built by MakeChunk or are added while running by AddLamp; Query then computes the
 * solution and lists the held photons by their x. The solution is static and shared: each
 * computation replaces what the last one held, so results must be read before the next query.
 * Further tests cover cached solutions, full storage, older records, fog and damaged data.
 */
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Light/Mireo_LightingSolution.h"
#include "Light/Mireo_Lighting_System.h"
#include "Light/Mireo_Photon.h"
#include "Rendering/Mireo_Fog.h"
#include "Support/Test_Drawing.h"
#include "Support/Test_Vectors.h"

namespace
{
using Solution = Mireo_LightingSolution;
using testing::ElementsAre;
using testing::IsEmpty;

// The place that is lit in nearly all queries. Its centre is the origin and lights sit on the x
// axis, so a light's distance is simply its x without the sign.
constexpr Mireo_AABB AT_ORIGIN = { -0.5f, 0.5f, -0.5f, 0.5f, -0.5f, 0.5f };
constexpr uint32_t LIT = Mireo_Light::FLAG_MAKES_PHOTON;

class Lights : public testing::Test, public Test_DrawingSystems
{
protected:
    Lights() { Mireo_Lighting_System::Initialise(); }
    ~Lights() override { Mireo_Lighting_System::Shutdown(); }

    static std::vector<uint8_t> MakeChunk( const std::vector<Mireo_LightSettings>& axLights )
    {
        Mireo_ChunkWriter xFile;
        // The first header value is the number of lights and must match the records that follow.
        // The block after it holds the ambient colour and then 4, 5 and 6 as the second baking
        // values.
        xFile.Begin( "LITE", 5, 0, { axLights.size(), 1.0f, 2.0f, 3.0f } ).Field( 0.2f, 0.4f, 1.0f, 4.0f, 5.0f, 6.0f, 1 );
        for ( const Mireo_LightSettings& xSettings : axLights )
            xFile.Field( Mireo_Light{ xSettings } );
        return xFile.End().Finish();
    }

    // With a range of 10 a lamp's weight falls off as 1 - distance / 10: a lamp at x 5 has 0.5,
    // and one at 11 is out of reach.
    static Mireo_Photon* AddLamp( float fX, float fRange = 10 )
    {
        Mireo_Photon* pxLamp = Mireo_Photon::Create();
        pxLamp->m_xPosition = { fX, 0, 0 };
        pxLamp->m_fRange = fRange;
        pxLamp->m_xColour = { 0.5f, 0.5f, 0.5f };
        return pxLamp;
    }

    // Photons are told apart by their x.
    static std::vector<float> GetHeld()
    {
        std::vector<float> afPlaces;
        for ( const Mireo_WeightedPhoton& xHeld : Solution::GetPhotons() )
            afPlaces.push_back( xHeld.m_pxPhoton->m_xPosition.x );
        return afPlaces;
    }

    static std::vector<float> Query( uint32_t uMax = MIREO_MAX_CURRENT_PHOTONS )
    {
        // The two flags ask for static photons and for those added while running, in that order.
        Solution::Compute( AT_ORIGIN, {}, true, true, uMax );
        return GetHeld();
    }
};
}

TEST_F( Lights, OnlyMarkedLightsThatReachAPlaceLightItStrongestFirst )
{
    // A static light here reaches 5 units, with the weight ( 1 - distance / 5 ) times its
    // intensity. That gives 0.2 at x 4, 0.8 at x 1, and 4 * 0.4 = 1.6 at x 3, which puts the
    // farther but brighter light first. The boxed lights are left out because their boxes don't
    // touch the place, however near their positions are.
    LoadChunks( MakeChunk( {
        { .m_xPosition = { 4, 0, 0 }, .m_uFlags = LIT },
        { .m_xPosition = { 1, 0, 0 }, .m_uFlags = LIT },
        { .m_xPosition = { 3, 0, 0 }, .m_fIntensity = 4, .m_uFlags = LIT },
        { .m_xPosition = { 0.1f, 0, 0 } }, // baked only
        { .m_xPosition = { 0.2f, 0, 0 }, .m_fRange = 0, .m_uFlags = LIT },
        { .m_xPosition = { 6, 0, 0 }, .m_uFlags = LIT }, // too far
        { .m_xPosition = { 2, 0, 0 }, .m_xBox = { 1, 3, -1, 1, -1, 1 }, .m_uFlags = LIT | Mireo_Light::FLAG_HAS_BOX },
        { .m_xPosition = { 0.3f, 0, 0 }, .m_xBox = { 9, 10, -1, 1, -1, 1 }, .m_uFlags = LIT | Mireo_Light::FLAG_HAS_BOX },
    } ) );
    // Of the eight lights, the one that is baked only and the one without range make no photon,
    // which leaves six. Being out of reach matters only in a query.
    EXPECT_EQ( Mireo_Photon::GetNumberOfStaticPhotons(), 6u );
    // The ambient colour 0.2, 0.4, 1.0 becomes the bytes 51, 102 and 255.
    EXPECT_EQ( Mireo_Lighting_System::s_uEntityAmbientRGB, 0x3366FFu );
    EXPECT_THAT( Mireo_Lighting_System::s_xBakingSettings.m_afSecondValues, ElementsAre( 4, 5, 6 ) );
    EXPECT_EQ( Mireo_Lighting_System::LightStorage[0].m_xPreviousPosition.x, 4 );

    AddLamp( 5 );
    AddLamp( 0.4f )->m_uFlags = 0; // switched off
    AddLamp( 11 );
    EXPECT_THAT( Query(), ElementsAre( 3, 1, 5, 4 ) );
    // A weight is multiplied by the sum of the three colour parts, here 3 * 0.5 = 1.5.
    EXPECT_FLOAT_EQ( Solution::GetTotalWeight(), 1.5f * ( 4 * 0.4f + 0.8f + 0.5f + 0.2f ) );

    Mireo_LightAtPoint xLight;
    Solution::GetLightAtPoint( { -3, 0, 0 }, xLight ); // within reach of the second and third only
    // The light at x 1 is 4 away and gives 0.2 * 0.5 = 0.1; the lamp at x 5 is 8 away and gives
    // the same, 0.2 * 0.5. The total is thus 0.2 and the strongest single light 0.1.
    EXPECT_THAT( xLight.m_xTotal, Test_IsNear( { 0.2f, 0.2f, 0.2f }, 1e-5f ) );
    EXPECT_THAT( xLight.m_xStrongest, Test_IsNear( { 0.1f, 0.1f, 0.1f }, 1e-5f ) );

    // A query for neither kind is reported and leaves nothing held, not even the photons of the
    // query before.
    Solution::Compute( AT_ORIGIN, {}, false, false, 3 );
    EXPECT_REPORT( "must request at least one type of photon" );
    EXPECT_THAT( GetHeld(), IsEmpty() );
}

TEST_F( Lights, OfTooManyPhotonsTheStrongestAreHeld )
{
    // 17 and 41 have no common factor, so i * 17 % 41 gives each place from 0 to 40 once, but out
    // of order: 0, 17, 34, 10 and so on. All are within the range of 50. Nearer is stronger, so
    // places 0 to 31 must be held even though weaker lamps were added before some of them.
    for ( int i = 0; i < 41; ++i )
        AddLamp( static_cast<float>( i * 17 % 41 ), 50 );
    const std::vector<float> afHeld = Query();
    ASSERT_EQ( afHeld.size(), MIREO_MAX_CURRENT_PHOTONS );
    EXPECT_EQ( afHeld.back(), 31 );
    EXPECT_THAT( Query( 3 ), ElementsAre( 0, 1, 2 ) );
}

TEST_F( Lights, ADarkLightDimsStaticAndAmbientLightButNoLamp )
{
    LoadChunks( MakeChunk( { { .m_uFlags = LIT },
                             { .m_xPosition = { 1, 0, 0 }, .m_fDarkness = 0.5f, .m_uFlags = LIT | Mireo_Light::FLAG_DARK },
                             { .m_xPosition = { 4, 0, 0 }, .m_fDarkness = 1, .m_uFlags = LIT | Mireo_Light::FLAG_DARK } } ) );
    const Mireo_Photon* pxLamp = AddLamp( 2 );
    // Dark lights are never held as photons; they only scale the others.
    ASSERT_THAT( Query(), ElementsAre( 0, 2 ) );
    // The dark light at x 1 takes away 0.8 * 0.5 = 0.4 and the one at x 4 takes 0.2 * 1 = 0.2.
    // Only the stronger counts, which leaves a scale of 0.6 and not 0.4. It turns the ambient blue
    // of 1 into 0.6 and the static colour of 0.5 into 0.3, while the lamp keeps its 0.5.
    EXPECT_FLOAT_EQ( Solution::GetAmbientBlue(), 0.6f );
    EXPECT_FLOAT_EQ( Solution::GetColour( *Solution::GetPhotons()[0].m_pxPhoton ).x, 0.3f );
    EXPECT_FLOAT_EQ( Solution::GetColour( *pxLamp ).x, 0.5f );

    Solution::Compute( { 20, 21, 0, 1, 0, 1 }, { 20, 0, 0 }, false, true, 3 );
    // Far from the dark lights, and with lamps alone asked for, the scale is back at 1 instead of
    // staying at 0.6.
    EXPECT_EQ( Solution::GetLightScale(), 1 );
}

TEST_F( Lights, ACachedSolutionEqualsAFreshOneWhateverComesAndGoes )
{
    // The two bits of the number are the two wishes given to Init. Only with both set does the
    // solution become complete, so 3 goes through Apply and the others through Update.
    for ( const int iWishes : { 0, 1, 2, 3 } )
    {
        SCOPED_TRACE( iWishes );
        Solution xCached;
        xCached.Init( iWishes & 1, iWishes & 2 );
        const auto fnExpectFresh = [&]( std::vector<float> afExpected ) {
            if ( xCached.IsComplete() )
                xCached.Apply();
            else
                xCached.Update( AT_ORIGIN, {}, true, true, 3 );
            // What is held must be read before Query, which computes anew and overwrites it.
            EXPECT_EQ( GetHeld(), afExpected );
            EXPECT_EQ( Query( 3 ), afExpected );
        };

        // All four rounds share one fixture, so the lights of the last round have to go first.
        Mireo_Lighting_System::Reset();
        LoadChunks( MakeChunk( { { .m_xPosition = { 2, 0, 0 }, .m_uFlags = LIT },
                                 { .m_xPosition = { 3, 0, 0 }, .m_uFlags = LIT },
                                 { .m_xPosition = { 4, 0, 0 }, .m_uFlags = LIT } } ) );
        Mireo_Photon* pxFlash = AddLamp( 1 );
        fnExpectFresh( { 1, 2, 3 } );
        EXPECT_EQ( xCached.IsComplete(), iWishes == 3 );
        Mireo_Photon::Release( pxFlash );
        fnExpectFresh( { 2, 3, 4 } );
        AddLamp( 5 );
        // The weights are 0.6 for the light at x 2, 0.5 for the lamp at 5 and 0.4 for the light at
        // 3, so the new lamp moves in between and pushes out the one at 4.
        fnExpectFresh( { 2, 5, 3 } );

        // An update for lamps alone must not spoil the solution for the full query that follows.
        xCached.Update( AT_ORIGIN, {}, false, true, 3 );
        EXPECT_THAT( GetHeld(), ElementsAre( 5 ) );
        fnExpectFresh( { 2, 5, 3 } );

        // The cached solution outlives the reset and must then give the newly loaded light, not
        // the photons it knew before.
        Mireo_Lighting_System::Reset();
        EXPECT_THAT( GetHeld(), IsEmpty() );
        LoadChunks( MakeChunk( { { .m_xPosition = { -1, 0, 0 }, .m_uFlags = LIT } } ) );
        fnExpectFresh( { -1 } );
    }
}

TEST_F( Lights, ASecondChunkAddsItsLightsAsFarAsThereIsRoom )
{
    LoadChunks( MakeChunk( { { .m_xPosition = { 1, 0, 0 }, .m_uFlags = LIT } } ) );
    // One light is already there, so one of this full set finds no room. The first chunk's light
    // is kept, and storage ends up exactly full.
    LoadChunks( MakeChunk(
        std::vector( MIREO_MAX_NO_OF_PRELIGHTS, Mireo_LightSettings{ .m_xPosition = { 2, 0, 0 }, .m_uFlags = LIT } ) ) );
    EXPECT_THAT( Test_TakeReports(), ElementsAre( testing::HasSubstr( "more than one light chunk" ),
                                                  testing::HasSubstr( "Maximum number of prelights" ),
                                                  testing::HasSubstr( "failed to allocate Mireo_Light" ) ) );
    EXPECT_EQ( Mireo_Photon::GetNumberOfStaticPhotons(), MIREO_MAX_NO_OF_PRELIGHTS );
    EXPECT_THAT( Query( 2 ), ElementsAre( 1, 2 ) );
}

TEST_F( Lights, OldRecordsAreConverted )
{
    const struct
    {
        int m_iVersion;
        float m_fCone;
        uint32_t m_uFlags, m_uOption, m_uExpectedFlags;
        // Version 1 scales the intensity by the share of a sphere that its cone covers: for 90
        // degrees, ( 1 - cos 45° ) / 2 = 0.1464. Version 2 leaves it at 2, whatever the cone.
        float m_fExpectedIntensity;
    } axCases[] = {
        { 1, 90, 0x14, 0, 0x08, 2 * 0.14644661f },
        { 2, 90, 0x04, 1, 0x14, 2 },
        { 2, 90, 0x02, 2, 0x02, 2 },
        { 2, 360, 0x00, 0, 0x00, 2 },
    };
    for ( const auto& xCase : axCases )
    {
        Mireo_Lighting_System::Reset();
        Mireo_ChunkWriter xFile;
        // The fields after the first zeros are intensity, range, cone and darkness. Flags and
        // option follow after more zeros.
        xFile.Begin( "LITE", xCase.m_iVersion, 0, { 1, 1.0f, 2.0f, 3.0f } ).Zeros( 36 ).Field( 2.0f, 7.0f, xCase.m_fCone, 0.25f );
        LoadChunks( xFile.Zeros( 12 ).Field( xCase.m_uFlags, xCase.m_uOption ).Zeros( 24 ).End().Finish() );

        const Mireo_Light& xLight = Mireo_Lighting_System::LightStorage.at( 0 );
        EXPECT_EQ( xLight.m_uFlags, xCase.m_uExpectedFlags );
        EXPECT_NEAR( xLight.m_fIntensity, xCase.m_fExpectedIntensity, 1e-5f );
        EXPECT_EQ( std::pair( xLight.m_fRange, xLight.m_fDarkness ), std::pair( 7.0f, 0.25f ) );
        // These versions have no second baking values of their own, so the header's 1, 2 and 3 are
        // used for them.
        EXPECT_THAT( Mireo_Lighting_System::s_xBakingSettings.m_afSecondValues, ElementsAre( 1, 2, 3 ) );
    }
}

TEST_F( Lights, TheFogChunkSetsTheFog )
{
    const auto fnLoad = [&]( bool bOn, float fFar ) {
        LoadChunks(
            Mireo_ChunkWriter().Begin( "FOG ", 0, bOn ).Field( 1.0f, 0.0f, 0.2f, 9.0f, 10.0f, fFar, 3, 0.5f ).End().Finish() );
    };
    fnLoad( true, 110 );
    EXPECT_TRUE( Mireo_Fog::IsEnabled() );
    EXPECT_EQ( Mireo_Fog::GetColourARGB(), 0xFF0033u );
    // The range runs from 10 to 110, and 1 / 100 is 0.01.
    EXPECT_FLOAT_EQ( Mireo_Fog::GetInverseRange(), 0.01f );
    EXPECT_EQ( std::pair( Mireo_Fog::GetMode(), Mireo_Fog::GetBlendFactor() ), std::pair( 3u, 0.5f ) );
    fnLoad( false, 20 );
    EXPECT_FALSE( Mireo_Fog::IsEnabled() );
}

TEST_F( Lights, DamagedChunksDoNoHarm )
{
    const Mireo_LightSettings xBoxed = { .m_xBox = AT_ORIGIN, .m_uFlags = LIT | Mireo_Light::FLAG_HAS_BOX };
    Test_Fuzz( MakeChunk( { { .m_uFlags = LIT }, xBoxed, { .m_uFlags = LIT | Mireo_Light::FLAG_DARK } } ), 300,
               [&]( auto aucFile ) {
                   // Without a reset the lights of earlier damaged copies would pile up. The query
                   // afterwards puts whatever was loaded through the computation too, with a
                   // plain, a boxed and a dark light in the original data.
                   Mireo_Lighting_System::Reset();
                   LoadChunks( aucFile );
                   Query();
               } );
}
