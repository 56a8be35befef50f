/*
 * Follows textures from picture files on disk to pixels on the screen. The tests write small files
 * under "graphics/", register them by name and load group, then draw a quad and check the colour
 * of one pixel. Texture ids come from the texture management, while the pictures behind them sit
 * in the platform's storage, and a drawn picture also stays bound to the device. Several tests
 * therefore check that the table, the storage and the binding still agree after a group is
 * removed, the detail changes or a load fails.
 */
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_Platform_Texture.h"
#include "Support/Test_Drawing.h"
#include "Support/Test_Render.h"

#include <cstring>

namespace
{
using Textures = Mireo_TextureManagement;

class TextureFiles : public Test_Render
{
protected:
    static std::vector<uint8_t> MakePlain( uint32_t uColour ) { return Test_MakePictureFile( 8, std::vector( 64, uColour ) ); }

    // Reads the pixel at (4, 4), the middle of the 8 by 8 quad. White leaves a texture's own
    // colour unchanged; another colour shows as it is when there is no texture.
    static uint32_t Show( int iTextureID, uint32_t uColour = 0xFFFFFFFF )
    {
        return DrawFrame( [=] { Test_DrawQuad( { 0, 0, 8, 8 }, uColour, iTextureID ); } ).At( 4, 4 );
    }

    Test_DrawingSystems m_xSystems;
};

TEST_F( TextureFiles, ADdsFileIsPreferredToTheNamedOne )
{
    // The two files differ in colour, so the drawn pixel tells which one was read.
    m_xSystems.WriteFile( "graphics/both.bmp", MakePlain( RED ) );
    m_xSystems.WriteFile( "graphics/both.dds", MakePlain( GREEN ) );
    m_xSystems.WriteFile( "graphics/only.bmp", MakePlain( RED ) );
    EXPECT_THAT( Show( Textures::FindOrAddTexture( "\\Both.BMP", 5 ) ), Test_IsColour( GREEN ) );
    EXPECT_THAT( Show( Textures::FindOrAddTexture( "\\only.bmp", 5 ) ), Test_IsColour( RED ) );
}

TEST_F( TextureFiles, TexturesComeAndGoWithTheirGroups )
{
    for ( const char* szFile : { "graphics/level.dds", "graphics/menu.dds", "graphics/always.dds" } )
        m_xSystems.WriteFile( szFile, MakePlain( GREEN ) );
    Textures::SetLoadGroup( 3 );
    const int iLevel = Textures::FindOrAddTexture( "\\level.dds", 3 );
    // Being added to the current load group does not load a texture at once.
    EXPECT_FALSE( Textures::IsTextureLoaded( iLevel ) );
    const int iMenu = Textures::FindOrAddTexture( "\\menu.dds", 5 );
    const int iAlways = Textures::FindOrAddTexture( "\\always.dds", MIREO_TEXTURE_GROUP_PERMANENT );
    EXPECT_EQ( Textures::GetLoadGroup(), 3 );
    EXPECT_EQ( Textures::GetTextureLoadGroup( iLevel ), 3 );
    EXPECT_EQ( Textures::GetTextureLoadGroup( iMenu ), 5 );

    // A weak pointer, because a shared one would itself keep the picture alive and spoil the last
    // check.
    const std::weak_ptr pxMenu = Mireo_Platform_Texture::Get( iMenu );
    // Drawing binds the picture, so removing its group must also clear texture stage 0.
    Show( iMenu );
    Textures::RemoveTextureGroup( 5 );
    EXPECT_FALSE( Device().GetTexture( 0 ) );
    EXPECT_TRUE( Textures::IsTextureLoaded( iLevel ) );

    Textures::Reset();
    EXPECT_EQ( Textures::GetNumberOfTextures(), 1 );
    Mireo_Direct3D::Reset( true );
    EXPECT_THAT( Show( iAlways ), Test_IsColour( GREEN ) );
    EXPECT_TRUE( pxMenu.expired() );
}

TEST_F( TextureFiles, TakeOnlyTheRoomThatThePlayersDetailAsksFor )
{
    m_xSystems.WriteFile( "graphics/objects/a.dds", Test_MakePictureFile( 256, std::vector( 256 * 2, GREEN ) ) );
    Mireo_Direct3D::SetTextureDetail( 0 );
    const int iTexture = Textures::FindOrAddTexture( "\\objects\\a.dds", 5 );
    EXPECT_THAT( Show( iTexture ), Test_IsColour( GREEN ) );
    // The first round repeats the detail already set and must change nothing; the next two go up
    // to the full width of 256 and back to half. Nothing is drawn in between, so the device must
    // be handed each new picture in place of the bound one.
    for ( const auto& [iDetail, iWidth] : { std::pair( 0, 128 ), { 3, 256 }, { 0, 128 } } )
    {
        Mireo_Direct3D::SetTextureDetail( iDetail );
        Mireo_Direct3D::ApplyTextureDetail();
        EXPECT_EQ( Mireo_Platform_Texture::Get( iTexture )->GetWidth(), iWidth );
        EXPECT_EQ( Device().GetTexture( 0 ), Mireo_Platform_Texture::Get( iTexture ) );
    }
    EXPECT_EQ( Textures::GetTextureLoadGroup( iTexture ), 5 );
    Mireo_Direct3D::SetTextureDetail( 3 );
}

TEST_F( TextureFiles, ABadFileGivesOneReportAndAPictureWithoutIt )
{
    // The magic word, header size, flags and height come first, four bytes each: 4 * 4 = 16.
    constexpr size_t uDDS_WIDTH_OFFSET = 16;
    const auto LieAboutWidth = []( uint32_t uWidth ) {
        std::vector<uint8_t> aucFile = MakePlain( RED );
        std::memcpy( &aucFile[uDDS_WIDTH_OFFSET], &uWidth, sizeof( uWidth ) );
        return aucFile;
    };
    const std::vector<uint8_t> aucWhole = MakePlain( RED );
    // One byte short leaves the header whole and cuts the pixels; 20 bytes end just after the
    // width field, inside the header. The false widths claim far more pixels than follow, and
    // 0x80000000 times four bytes wraps to 0 in 32 bits.
    m_xSystems.WriteFile( "graphics/short.dds", std::span( aucWhole ).first( aucWhole.size() - 1 ) );
    m_xSystems.WriteFile( "graphics/stump.dds", std::span( aucWhole ).first( 20 ) );
    m_xSystems.WriteFile( "graphics/wide.dds", LieAboutWidth( 1024 ) );
    m_xSystems.WriteFile( "graphics/huge.dds", LieAboutWidth( 0x80000000 ) );
    const int iSound = Test_AddTexture( 1, { GREEN } );

    for ( const char* szName : { "\\missing.dds", "\\short.dds", "\\stump.dds", "\\wide.dds", "\\huge.dds" } )
    {
        SCOPED_TRACE( szName );
        const int iBad = Textures::FindOrAddTexture( szName, 5 );
        EXPECT_THAT( Test_TakeReports(), testing::ElementsAre( testing::HasSubstr( szName ) ) );
        EXPECT_FALSE( Textures::IsTextureLoaded( iBad ) );

        // A second load must not repeat the report. The sound texture is drawn first so that a
        // binding left over from it would show green instead of grey.
        Textures::LoadTextures();
        EXPECT_THAT( Show( iSound ), Test_IsColour( GREEN ) );
        EXPECT_THAT( Show( iBad, GREY ), Test_IsColour( GREY ) );
        EXPECT_NO_REPORTS();
    }
}

TEST_F( TextureFiles, AMoviesTextureNeedsNoFile )
{
    Textures::SetTextureFlags( Textures::FindOrAddTexture( "\\fmv\\screen.bmp", Textures::GetLoadGroup() ),
                               MIREO_TEXTURE_FLAG_MOVIE );
    const int iMovie = Textures::FindOrAddTexture( "video\\video.bmp", Textures::GetLoadGroup() );
    // No file is written for either name. This picture is put straight into the storage, and
    // loading must leave it there.
    Mireo_Platform_Texture::TextureStorage[iMovie] = Mireo_Platform_Texture::Get( Test_AddTexture( 1, { RED } ) );
    Textures::LoadTextures();
    EXPECT_THAT( Show( iMovie ), Test_IsColour( RED ) );
}
}
