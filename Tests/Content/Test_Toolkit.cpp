#include "Levels/Content_Sheet.h"
#include "Rendering/Mireo_Image.h"
#include "Support/Test_Render.h"
#include "Toolkit/Content_Dds.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Noise.h"
#include "Toolkit/Content_Wave.h"

#include <numeric>

TEST( ContentShapes, CoverTheirArea )
{
    const struct
    {
        const char* m_szCase;
        Content_Shape m_xShape;
        float m_fArea;
    } axCases[] = {
        { "between texels", Content_Shape().Rectangle( 1.25f, 2.5f, 4, 3.25f ), 2.75f * 0.75f },
        { "clockwise", Content_Shape().Polygon( { { 1, 1 }, { 19, 3 }, { 1, 9 } } ), 72 },
        { "anticlockwise", Content_Shape().Polygon( { { 1, 9 }, { 19, 3 }, { 1, 1 } } ), 72 },
        { "mirrored", Content_Shape().Rectangle( -8, 0, -2, 5 ).Scale( -1, 1 ), 30 },
        { "overlapping", Content_Shape().Rectangle( 0, 0, 6, 6 ).Rectangle( 3, 3, 9, 9 ), 63 },
        { "with a hole", Content_Shape().Rectangle( 0, 0, 6, 6 ).Cut( Content_Shape().Rectangle( 1, 1, 3, 3 ) ), 32 },
        { "over every border", Content_Shape().Polygon( { { 10, -5 }, { 25, 10 }, { 10, 25 }, { -5, 10 } } ), 350 },
        { "outside", Content_Shape().Circle( { -30, 10 }, 5 ), 0 },
        { "nothing", Content_Shape(), 0 },
    };
    for ( const auto& [szCase, xShape, fArea] : axCases )
    {
        const Content_Coverage xCoverage = xShape.Cover( 20, 20 );
        EXPECT_NEAR( std::reduce( xCoverage.m_afShares.begin(), xCoverage.m_afShares.end() ), fArea, 0.01f ) << szCase;
    }
}

TEST( ContentImages, ClearTexelsDoNotDarkenTheirNeighbours )
{
    Content_Image xImage( 8, 8 );
    xImage.Fill( Content_Shape().Rectangle( 0, 0, 3, 8 ), Content_Rgb( 0xFF8000 ) );
    EXPECT_THAT( Content_ToArgb( xImage.Halved().At( 1, 1 ) ), Test_IsColour( 0x80FF8000 ) );

    xImage.Blur( 1 );
    EXPECT_THAT( Content_ToArgb( xImage.At( 3, 4 ) ), Test_IsColour( 0x55FF8000 ) );
}

TEST( ContentNoise, RepeatsAfterItsPeriod )
{
    const Content_Noise xNoise{ 1, 4, 3 };
    for ( float f = -0.9f; f < 4; f += 0.53f )
    {
        EXPECT_NEAR( xNoise.Fractal( f, f, 4 ), xNoise.Fractal( f + 4, f - 3, 4 ), 1e-4f );
        EXPECT_NEAR( xNoise.Cells( f, f ).m_fBorder, xNoise.Cells( f + 4, f - 3 ).m_fBorder, 1e-4f );
        EXPECT_NE( xNoise.Fractal( f, f, 4 ), xNoise.Fractal( f + 3, f, 4 ) );
    }
}

TEST( ContentTextures, AreReadBackByTheProgram )
{
    constexpr int WIDTH = 30, HEIGHT = 10; // no whole blocks
    Content_Image xImage( WIDTH, HEIGHT );
    xImage.Change( []( float fX, float fY, Content_Colour ) {
        const Content_Colour xColour = Content_Mix( Content_Rgb( 0x2040E0 ), Content_Rgb( 0xF0A010 ), fX / WIDTH );
        return xColour.WithAlpha( 1 - fY / 2 / HEIGHT );
    } );
    for ( const auto& [eFormat, iTolerance] :
          { std::pair{ CONTENT_TEXTURE_ARGB, 0 }, { CONTENT_TEXTURE_DXT1, 12 }, { CONTENT_TEXTURE_DXT5, 12 } } )
    {
        SCOPED_TRACE( eFormat );
        std::optional<Mireo_Image> xRead = Mireo_Image::Decode( Content_EncodeDds( xImage, eFormat ) );
        ASSERT_TRUE( xRead );
        EXPECT_EQ( xRead->GetLevelCount(), Mireo_Image::CountAllLevels( WIDTH, HEIGHT ) );
        xRead->Unpack();
        for ( int i = 0; i < WIDTH * HEIGHT; ++i )
        {
            const uint32_t uOpaque = eFormat == CONTENT_TEXTURE_DXT1 ? 0xFF000000 : 0;
            ASSERT_THAT( xRead->GetLevel( 0 ).m_auTexels.at( i ),
                         Test_IsColour( Content_ToArgb( xImage.At( i % WIDTH, i / WIDTH ) ) | uOpaque, iTolerance ) );
        }
    }
}

// A snowfield or a sky whose channels were rounded one by one had patches of pink and green.
TEST( ContentTextures, KeepTheHueOfEvenColours )
{
    constexpr int SIZE = 4;
    for ( int i = 0; i < 40; ++i )
    {
        const Content_Colour xColour = { Content_CellValue( i, 0, 1 ), Content_CellValue( i, 1, 1 ), Content_CellValue( i, 2, 1 ),
                                         1 };
        std::optional<Mireo_Image> xRead =
            Mireo_Image::Decode( Content_EncodeDds( Content_Image( SIZE, SIZE, xColour ), CONTENT_TEXTURE_DXT1 ) );
        ASSERT_TRUE( xRead );
        xRead->Unpack();
        EXPECT_THAT( xRead->GetLevel( 0 ).m_auTexels.front(), Test_IsColour( Content_ToArgb( xColour ), 2 ) );
    }
}

// Ten metres of level ground, a cliff of ten metres, and level ground again: each has a third of the map.
TEST( ContentSheets, GiveSteepGroundItsShareOfTheMap )
{
    constexpr int COLUMNS = 4, ROWS = 3, SIZE = 64;
    std::vector<Content_Sheet::Point> axPoints;
    for ( int i = 0; i < COLUMNS * ROWS; ++i )
        axPoints.push_back( { { std::array{ 0.0f, 10.0f, 10.1f, 20.1f }[i % COLUMNS], 10 * float( i / COLUMNS ) },
                              i % COLUMNS < 2 ? 0.0f : 10.0f } );
    const Content_Sheet xSheet( axPoints, COLUMNS );
    const std::vector<Mireo_Vector_2> axPlaces = xSheet.FindPlaces( SIZE, SIZE );
    for ( int i = 0; i < COLUMNS * ROWS; ++i )
    {
        const Mireo_Vector_2 xUV = xSheet.GetUV( i );
        EXPECT_NEAR( xUV.x - xSheet.GetUV( 0 ).x, float( i % COLUMNS ) / 3 * ( xSheet.GetUV( 3 ).x - xSheet.GetUV( 0 ).x ),
                     0.01f );
        const Mireo_Vector_2 xPlace = axPlaces[size_t( xUV.y * SIZE ) * SIZE + size_t( xUV.x * SIZE )];
        EXPECT_NEAR( xPlace.x, axPoints[i].m_xPlace.x, 0.6f );
        EXPECT_NEAR( xPlace.y, axPoints[i].m_xPlace.y, 0.6f );
    }
}

TEST( ContentWaves, FiltersKeepTheirBand )
{
    for ( const float fPitch : { 100.0f, 1000.0f, 7000.0f } )
    {
        const Content_Wave xTone = Content_Wave::Tone( 0.3f, fPitch ).Fade( 0.1f, 0.1f );
        EXPECT_EQ( Content_Wave( xTone ).LowPass( 350 ).GetPeak() > 0.9f, fPitch == 100 );
        EXPECT_EQ( Content_Wave( xTone ).BandPass( 1000, 4 ).GetPeak() > 0.9f, fPitch == 1000 );
        EXPECT_EQ( Content_Wave( xTone ).HighPass( 3000 ).GetPeak() > 0.9f, fPitch == 7000 );
    }
}
