/*
 * Checks how DDS, BMP and TGA files become texels, first in memory through Mireo_Image and then
 * through textures that the device draws. Image_MakeSamples() pairs small handmade files with the
 * texels expected of them, and the decoding, cutting and damage tests share them. The drawing
 * tests share a striped texture, whose contrast tells whether a draw read a sharp level or an
 * averaged one. Packed textures and anisotropy need a driver that passes for a graphics card, so
 * the tests that depend on this skip themselves where it doesn't suit them.
 */
#include "Device/Test_Device.h"
#include "Device/Test_ImageFiles.h"
#include "Rendering/Mireo_Image.h"

#include <random>

namespace
{
using Texels = std::vector<uint32_t>;

// The expected texels are those of level 0 after unpacking, as 0xAARRGGBB, row by row from the top
// left, whichever corner the file itself starts from.
struct Image_Sample
{
    const char* m_szName;
    Test_Bytes m_aucFile;
    Texels m_auTexels;
};

// clang-format off
std::vector<Image_Sample> Image_MakeSamples()
{
    // Both files that expect these start with the bottom row, so their bytes begin with blue and
    // white. The BMP also pads its rows from 6 bytes to 8, here with nines, and the TGA doesn't.
    const Texels auColours = { RED, GREEN, BLUE, WHITE };
    // In the first DXT1 block 0xF800 is larger than 0x001F, so two blends lie between them, and
    // 0xE4 reads from its low bits as indices 0, 1, 2, 3. The second block's colours rise, which
    // leaves one mean and a transparent index 3. DXT5 alpha works alike: from 210 down to 0, index
    // 2 gives 6 * 210 / 7 = 180 and index 7 gives 210 / 7 = 30. From 50 up to 100, index 2 gives (
    // 4 * 50 + 100 ) / 5 = 60, and indices 6 and 7 mean 0 and 255.
    return {
        { "DXT1", Test_MakePackedDds( "DXT1", 4, 1, 1, { 0x00, 0xF8, 0x1F, 0x00, 0xE4, 0, 0, 0 } ),
          { RED, BLUE, 0xFFAA0055, 0xFF5500AA } },
        { "DXT1 with a hole", Test_MakePackedDds( "DXT1", 1, 4, 1, { 0x1F, 0x00, 0xE0, 0x07, 0, 1, 2, 3 } ),
          { BLUE, GREEN, 0xFF007F7F, 0 } },
        { "DXT3", Test_MakePackedDds( "DXT3", 2, 2, 1, { 0xF0, 0, 0x48, 0, 0, 0, 0, 0,  0x1F, 0x00, 0x00, 0xF8, 0x04, 0x0C, 0, 0 } ),
          { 0x000000FF, RED, 0x880000FF, 0x44AA0055 } },
        { "DXT5", Test_MakePackedDds( "DXT5", 4, 1, 1, { 210, 0, 0x88, 0x0E, 0, 0, 0, 0,  0xFF, 0xFF, 0, 0, 0, 0, 0, 0 } ),
          { 0xD2FFFFFF, 0x00FFFFFF, 0xB4FFFFFF, 0x1EFFFFFF } },
        { "DXT5 with both ends", Test_MakePackedDds( "DXT5", 4, 1, 1, { 50, 100, 0xAA, 0x0F, 0, 0, 0, 0,  0, 0, 0, 0, 0, 0, 0, 0 } ),
          { 0x3C000000, 0x5A000000, 0, BLACK } },
        { "DDS 32", Test_MakePlainDds( 0x41, 32, { 0xFF0000, 0xFF00, 0xFF, 0xFF000000 }, 1, 1, { 1, 2, 3, 4 } ), { 0x04030201 } },
        { "DDS 32, red first, no alpha", Test_MakePlainDds( 0x40, 32, { 0xFF, 0xFF00, 0xFF0000, 0xFF000000 }, 1, 1, { 1, 2, 3, 4 } ),
          { 0xFF010203 } },
        { "DDS 24", Test_MakePlainDds( 0x40, 24, { 0xFF0000, 0xFF00, 0xFF, 0 }, 1, 2, { 1, 2, 3, 4, 5, 6 } ), { 0xFF030201, 0xFF060504 } },
        { "DDS 565", Test_MakePlainDds( 0x40, 16, { 0xF800, 0x7E0, 0x1F, 0 }, 2, 1, { 0xE0, 0x07, 0x10, 0xF8 } ), { GREEN, 0xFFFF0084 } },
        { "DDS 4444", Test_MakePlainDds( 0x41, 16, { 0xF00, 0xF0, 0xF, 0xF000 }, 1, 1, { 0x21, 0x43 } ), { 0x44332211 } },
        { "DDS grey and alpha", Test_MakePlainDds( 0x20001, 16, { 0xFF, 0, 0, 0xFF00 }, 1, 1, { 7, 9 } ), { 0x09070707 } },
        { "BMP 1", Test_MakeBmp( 1, 3, 1, { 0xFF, 0xFF0000 }, { 0xA0, 0, 0, 0 } ), { RED, BLUE, RED } },
        { "BMP 4", Test_MakeBmp( 4, 3, 1, { 0xFF, 0xFF0000, 0xFF00 }, { 0x21, 0, 0, 0 } ), { GREEN, RED, BLUE } },
        { "BMP 8, an index beyond the palette", Test_MakeBmp( 8, 2, 2, { 0xFF, 0xFF0000 }, { 0, 200, 0, 0,  1, 0, 0, 0 } ),
          { RED, BLUE, BLUE, BLACK } },
        { "BMP 24", Test_MakeBmp( 24, 2, 2, {}, { 255, 0, 0, 255, 255, 255, 9, 9,  0, 0, 255, 0, 255, 0, 9, 9 } ), auColours },
        { "BMP 32, top row first", Test_MakeBmp( 32, 1, -2, {}, { 0, 0, 255, 0,  0, 255, 0, 0 } ), { RED, GREEN } },
        { "BMP 16 with masks", Test_MakeBmp( 16, 1, 1, { 0xF800, 0x7E0, 0x1F }, { 0xE0, 0x07, 0, 0 } ), { GREEN } },
        { "BMP 32 with alpha", Test_MakeBmp( 32, 1, 1, { 0xFF0000, 0xFF00, 0xFF, 0xFF000000 }, { 1, 2, 3, 4 } ), { 0x04030201 } },
        { "TGA 24", Test_MakeTga( 2, 24, 0, 2, 2, { 255, 0, 0, 255, 255, 255,  0, 0, 255, 0, 255, 0 } ), auColours },
        { "TGA 32, from the top right", Test_MakeTga( 2, 32, 0x38, 2, 1, { 1, 2, 3, 4,  5, 6, 7, 8 } ), { 0x08070605, 0x04030201 } },
        { "TGA 16", Test_MakeTga( 2, 16, 1, 2, 1, { 0x00, 0xFC, 0x1F, 0x00 } ), { RED, 0x000000FF } },
        { "TGA grey", Test_MakeTga( 3, 8, 0, 1, 1, { 0x80 } ), { GREY } },
        { "TGA runs over the row's end", Test_MakeTga( 10, 24, 0x20, 2, 3, { 0x83, 0, 0, 255,  0x01, 0, 255, 0, 255, 0, 0 } ),
          { RED, RED, RED, RED, GREEN, BLUE } },
    };
}
// clang-format on

// A whole chain of levels for 16 x 8 texels.
Test_Bytes Image_MakeRandomDds( const char* szTag )
{
    // Blocks cover 4 x 4 texels, and a smaller level still takes a whole one: 16 x 8 needs 8, 8 x
    // 4 needs 2, and 4 x 2, 2 x 1 and 1 x 1 need one each. A block has 8 bytes in DXT1 and 16 in
    // the other packings.
    Test_Bytes aucBlocks( ( 8 + 2 + 1 + 1 + 1 ) * ( szTag[3] == '1' ? 8 : 16 ) );
    // The generator starts from its default seed, so the bytes are the same in each run and for
    // each call with the same tag. Two loads of one tag can therefore be compared.
    std::ranges::generate( aucBlocks, std::mt19937() );
    return Test_MakePackedDds( szTag, 16, 8, 5, aucBlocks );
}

// A sample has to end with the last byte its decoder needs, row padding included. With one spare
// byte at the end, the longest cut would still decode and the test would fail.
TEST( Image, EveryFormatGivesItsTexelsAndNoneSurvivesBeingCut )
{
    for ( const auto& [szName, aucFile, auTexels] : Image_MakeSamples() )
    {
        std::optional<Mireo_Image> oxImage = Mireo_Image::Decode( aucFile );
        ASSERT_TRUE( oxImage ) << szName;
        // Called for plain samples as well, so it has to leave texels that were never packed as
        // they are.
        oxImage->Unpack();
        EXPECT_EQ( oxImage->GetLevel( 0 ).m_auTexels, auTexels ) << szName;

        // The cuts run from the empty file to the one that lacks a single byte.
        for ( auto xEnd = aucFile.begin(); xEnd != aucFile.end(); ++xEnd )
            EXPECT_FALSE( Mireo_Image::Decode( Test_Bytes( aucFile.begin(), xEnd ) ) ) << szName << " " << xEnd - aucFile.begin();
    }
}

TEST( Image, LyingHeadersAreRefused )
{
    // Enough for the small pictures below, such as one DXT block of 16 bytes, so that those are
    // refused for what the header says and not for a lack of bytes.
    const Test_Bytes aucBody( 64 );
    // The size that wraps is 16384 * 16384 blocks of 16 bytes, or 2^32, which is 0 in 32 bits. The
    // four DXT3 levels need 4 + 1 + 1 + 1 blocks, 112 bytes where 64 are given. INT32_MIN can't be
    // negated in 32 bits. The run 0x84 stands for 5 texels in a picture of 4. A run takes 4 bytes
    // for at most 128 texels, so 64 bytes fill no more than 2048.
    const std::pair<const char*, Test_Bytes> axCases[] = {
        { "no width", Test_MakePackedDds( "DXT1", 0, 4, 1, aucBody ) },
        { "a size whose bytes wrap round", Test_MakePackedDds( "DXT5", 0x10000, 0x10000, 1, aucBody ) },
        { "larger than its bytes", Test_MakePackedDds( "DXT1", 8192, 8192, 1, aucBody ) },
        { "levels that aren't there", Test_MakePackedDds( "DXT3", 8, 8, 4, aucBody ) },
        { "an unknown packing", Test_MakePackedDds( "DX10", 4, 4, 1, aucBody ) },
        { "texels of no bits", Test_MakePlainDds( 0x40, 0, {}, 4, 4, aucBody ) },
        { "a negative width", Test_MakeBmp( 24, -1, 1, {}, aucBody ) },
        { "a height without a counterpart", Test_MakeBmp( 24, 1, INT32_MIN, {}, aucBody ) },
        { "a run beyond the picture", Test_MakeTga( 10, 24, 0, 2, 2, { 0x84, 1, 2, 3 } ) },
        { "more than any runs could fill", Test_MakeTga( 10, 24, 0, 8192, 8192, aucBody ) },
    };
    for ( const auto& [szCase, aucFile] : axCases )
        EXPECT_FALSE( Mireo_Image::Decode( aucFile ) ) << szCase;
}

TEST( Image, MissingLevelsAreMeansDownToOneTexel )
{
    // Halving rounds down, so 5 x 2 becomes 2 x 1 and then 1 x 1, and the fifth column, all green,
    // counts for nothing. Two reds over two blues give 0xFF800080, as 127.5 rounds up. Alpha is
    // averaged like the colours: ( 0xFF + 0x80 ) / 2 rounds up to 0xC0 in the last level.
    Mireo_Image xImage( Mireo_Image::Packing::None,
                        { { 5, 2, { RED, RED, 0, WHITE, GREEN, BLUE, BLUE, 0, WHITE, GREEN }, {} } } );
    xImage.CompleteLevels();
    ASSERT_EQ( xImage.GetLevelCount(), 3 );
    EXPECT_EQ( xImage.GetLevel( 1 ).m_auTexels, ( Texels{ 0xFF800080, 0x80808080 } ) );
    EXPECT_EQ( xImage.GetLevel( 2 ).m_auTexels, Texels{ 0xC0804080 } );
}

TEST( Image, LargeLevelsAreDroppedByTheirLongerSideButNeverTheLast )
{
    // The levels need no texels, as only their sizes decide. A limit of 4 drops the level that is
    // 8 high. A limit of 1 drops the one that is 4 high, but keeps the last, though its 2 are
    // still too many.
    Mireo_Image xImage( Mireo_Image::Packing::None, { { 2, 8, {}, {} }, { 1, 4, {}, {} }, { 1, 2, {}, {} } } );
    xImage.DropLevelsAbove( 4 );
    EXPECT_EQ( xImage.GetHeight(), 4 );
    xImage.DropLevelsAbove( 1 );
    EXPECT_EQ( xImage.GetHeight(), 2 );
}

TEST( Image, SurvivesDamage )
{
    // Damaged bytes may be refused or may decode to anything, but what decodes must be completed
    // down to one texel. Levels are completed before unpacking here, so CompleteLevels() also
    // meets images that are still packed.
    const auto Read = []( std::span<const uint8_t> aucFile ) {
        if ( std::optional<Mireo_Image> oxImage = Mireo_Image::Decode( aucFile ) )
        {
            oxImage->CompleteLevels();
            oxImage->Unpack();
            EXPECT_EQ( oxImage->GetLevel( oxImage->GetLevelCount() - 1 ).m_auTexels.size(), 1u );
        }
    };
    for ( const Image_Sample& xSample : Image_MakeSamples() )
        Test_Fuzz( xSample.m_aucFile, 500, Read );
    // The packed samples above have a single level. These bring a whole chain, so that damage also
    // meets the code for several levels.
    for ( const char* szTag : { "DXT1", "DXT5" } )
        Test_Fuzz( Image_MakeRandomDds( szTag ), 1000, Read );
}

// Upright, and two texels wide. Drawn at full width and an eighth of their height, they are grey in the level that fits that.
D3DTexturePtr Image_MakeStripes()
{
    Test_Bytes aucStripes( 32 * 32 );
    // The width is a multiple of 4, so testing the running index gives the same columns in each
    // row: two black, two white. Level 1 still alternates between them, and from level 2 on a
    // texel averages four columns and is grey.
    for ( size_t u = 0; u < aucStripes.size(); ++u )
        aucStripes[u] = u & 2 ? 0xFF : 0;
    return D3DXCreateTextureFromFileInMemory( *Mireo_Direct3D::D3DDevice, Test_MakeTga( 3, 8, 0, 32, 32, aucStripes ) );
}

using ImageInSoftware = Test_Device;

TEST_F( ImageInSoftware, AWallSeenAlongStaysSharp )
{
    if ( Mireo_Direct3D::GetMaxAnisotropy() > 0 )
        GTEST_SKIP() << "a graphics card does that by itself";
    const Test_Picture xPicture = DrawFrame( [] {
        Mireo_PlatformRender::SetupCamera();
        Mireo_RenderStates::SetAlphaTest( false );
        Device().SetTexture( 0, Image_MakeStripes() );
        DrawWall( -16, -2, 16, 2, WHITE );
    } );
    int iDarkest = 255, iBrightest = 0;
    // The stripes cross this row. Had the grey level been read, the brightest and the darkest
    // pixel would hardly differ.
    for ( int iX = 24; iX < 40; ++iX )
    {
        const int iLight = static_cast<int>( xPicture.At( iX, 24 ) & 0xFF );
        iDarkest = std::min( iDarkest, iLight );
        iBrightest = std::max( iBrightest, iLight );
    }
    EXPECT_GT( iBrightest - iDarkest, 64 );
}

// The device keeps packed textures and filters anisotropically only on a graphics card, so the driver is made to pass for one.
class Image_CardName
{
protected:
    Image_CardName() { setenv( "force_gl_renderer", "A graphics card", 1 ); }
    ~Image_CardName() { unsetenv( "force_gl_renderer" ); }
};

// Bases are constructed in the order written and destroyed in reverse. The name is thus set before
// Test_Device begins and removed after it has ended, so this order must stay.
class ImageOnACard : Image_CardName, public Test_Device
{
};

TEST_F( ImageOnACard, TheDriverUnpacksBlocksAsWeDo )
{
    if ( Mireo_Direct3D::GetMaxAnisotropy() == 0 )
        GTEST_SKIP() << "the driver keeps its name";

    for ( const char* szTag : { "DXT1", "DXT3", "DXT5" } )
    {
        // The same file is loaded twice, once into plain texels, which we unpack, and once into a
        // packed format, which leaves that to the driver. The level count shows that both loads
        // took the file's own chain.
        const auto Load = [&]( D3DFMT eFormat ) {
            const D3DTexturePtr pxTexture = D3DXCreateTextureFromFileInMemory( Device(), Image_MakeRandomDds( szTag ), eFormat );
            EXPECT_EQ( pxTexture->GetLevelCount(), 5 );
            return Device().ReadPixels( pxTexture->GetSurfaceLevel( 0 ) );
        };
        const Texels auOurs = Load( D3DFMT::A8R8G8B8 );
        const Texels auDrivers = Load( D3DFMT::DXT3 );
        ASSERT_EQ( auOurs.size(), 128u );
        for ( size_t u = 0; u < auOurs.size(); ++u )
            ASSERT_THAT( auOurs[u], Test_IsColour( auDrivers[u] ) ) << szTag << " texel " << u;
    }
}

TEST_F( ImageOnACard, AnisotropyKeepsASquashedTextureSharp )
{
    const uint32_t uMost = Mireo_Direct3D::GetMaxAnisotropy();
    if ( uMost == 0 )
        GTEST_SKIP() << "the driver keeps its name";

    const D3DTexturePtr pxStripes = Image_MakeStripes();
    const auto MeasureContrast = [&] {
        Device().SetTexture( 0, pxStripes );
        // 32 rows of texels fall on 4 rows of pixels, while the width stays 1 to 1. The half pixel
        // puts texel centres on pixel centres, so pixel 10 shows a white column ( 10 & 2 is 2 )
        // and pixel 12 a black one ( 12 & 2 is 0 ).
        const Test_Picture xPicture = DrawFrame( [] { DrawRectangle( -0.5f, -0.5f, 31.5f, 3.5f, WHITE ); } );
        return static_cast<int>( xPicture.At( 10, 1 ) & 0xFF ) - static_cast<int>( xPicture.At( 12, 1 ) & 0xFF );
    };
    // Has to be measured before anisotropy is turned on: it proves that the plain filter does blur
    // these stripes, without which the second check would show nothing.
    EXPECT_NEAR( MeasureContrast(), 0, 2 );
    Mireo_Direct3D::SetAnisotropy( uMost );
    EXPECT_GT( MeasureContrast(), 64 );
}
}
