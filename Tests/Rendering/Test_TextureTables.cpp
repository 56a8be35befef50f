// Texture ids, tiles and materials, and the chunks that fill them. No device is needed.

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Core/Mireo_HashID.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Rendering/Mireo_TiledTextureManagement.h"
#include "Support/Test_Drawing.h"

#include <climits>

namespace
{
using Textures = Mireo_TextureManagement;
using Tiles = Mireo_TiledTextureManagement;
using Materials = Mireo_Material_System;

class TextureTables : public testing::Test
{
protected:
    // Files the texture under the current load group, so that adding it does not load it at once.
    static int Add( const std::string& xName, bool* pbIsNew = nullptr )
    {
        return Textures::FindOrAddTexture( xName.c_str(), Textures::GetLoadGroup(), pbIsNew );
    }

    // Two textures, two materials, a flag word for each texture, and two tiles on one page. The
    // first material names texture 1 of the file, "leaves", and the second has none (-1). The
    // tiles' page is called "wall.tga" but is the texture "wall.dds", since extensions do not
    // count.
    static std::vector<uint8_t> WriteLevel()
    {
        Mireo_ChunkWriter xFile;
        xFile.Begin( "TEXT", 3, 0, { 2 } ).String( "\\wall.dds" ).String( "\\leaves.dds" ).End();
        xFile.Begin( "MTRL", 1, 0, { 2 } ).I32( 1 ).U32( 2 ).U32( 6 ).I32( -1 ).U32( 0x200 ).U32( 5 ).End();
        xFile.Begin( "TXFL", 1, 0, { 2 } ).U32( 0 ).U32( 9 ).End();
        xFile.Begin( "TTXT", 1, 0, { 2 } ).String( "\\wall.tga" );
        xFile.Float( 0 ).Float( 0 ).Float( 0.5f ).Float( 1 ).U32( 64 ).U32( 32 ).String( "left.tga" );
        xFile.Float( 0.5f ).Float( 0.25f ).Float( 1 ).Float( 1 ).U32( 64 ).U32( 32 ).String( "right.tga" ).End();
        return xFile.Finish();
    }

    Test_DrawingSystems m_xSystems;
};

TEST_F( TextureTables, ANameIsOneTextureInAnyCaseAndWithAnyExtension )
{
    bool bIsNew = false;
    const int iWall = Add( "\\level\\Wall.dds", &bIsNew );
    EXPECT_TRUE( bIsNew );
    EXPECT_EQ( Add( "\\LEVEL\\wall.tga", &bIsNew ), iWall );
    EXPECT_FALSE( bIsNew );
    EXPECT_EQ( Add( "" ), MIREO_TEXTURE_NONE );
    // The hash leaves out the extension, and neither case nor the direction of the slashes matters
    // to it.
    EXPECT_EQ( Textures::FindTextureByHash( Mireo_CalculateHashID( "/level/wall" ) ), iWall );

    Textures::RemoveTexture( iWall );
    EXPECT_EQ( Textures::FindTexture( "\\level\\Wall.dds" ), MIREO_TEXTURE_NONE );
    EXPECT_EQ( Textures::FindTextureByHash( Mireo_CalculateHashID( "/level/wall" ) ), MIREO_TEXTURE_NONE );
}

TEST_F( TextureTables, TwoNamesWithOneHashDisturbNoOtherTexture )
{
    // The hash stops at the first dot, so both names hash as "\\sign" although they are different
    // textures.
    const int iFirst = Add( "\\sign.1.dds" );
    const int iSecond = Add( "\\sign.2.dds" );
    EXPECT_REPORT( "out of snyc" );
    EXPECT_NE( iFirst, iSecond );

    // A texture added after the clash must still be found at its own id; the clash must not shift
    // the hashes against the ids.
    const int iLater = Add( "\\door.dds" );
    EXPECT_EQ( Textures::FindTextureByHash( Mireo_CalculateHashID( "\\door" ) ), iLater );
    // Removing the second must leave the shared hash with the first.
    Textures::RemoveTexture( iSecond );
    EXPECT_EQ( Textures::FindTextureByHash( Mireo_CalculateHashID( "\\sign" ) ), iFirst );
}

TEST_F( TextureTables, FullTablesRefuseAndRecover )
{
    for ( int i = 0; i < MIREO_MAX_NO_OF_TEXTURES; ++i )
        ASSERT_EQ( Add( "\\t" + std::to_string( i ) ), i );
    EXPECT_EQ( Add( "\\late" ), MIREO_TEXTURE_NONE );
    EXPECT_REPORT( "No more space!" );
    // Ids are slots: the only free one is 7, so the next texture must get it.
    Textures::RemoveTexture( 7 );
    EXPECT_EQ( Add( "\\late" ), 7 );

    for ( int i = 0; i < MIREO_MAX_NO_OF_TEXTURE_TILES; ++i )
        ASSERT_EQ( Tiles::AddTile( i, {} ), i );
    EXPECT_EQ( Tiles::AddTile( 999, {} ), MIREO_INVALID_HANDLE );
    EXPECT_REPORT( "No free tile slots" );

    for ( int i = 0; i < MIREO_MAX_NO_OF_MATERIALS; ++i )
        ASSERT_EQ( Materials::CreateMaterial(), 1000 + i );
    EXPECT_EQ( Materials::CreateMaterial(), MIREO_MATERIAL_NONE );
    EXPECT_REPORT( "Unable to create another material" );
    Materials::DestroyMaterial( 1400 );
    // With true, a missing material is created, here in the only free slot, 1400. With false, the
    // same call then merely finds it.
    EXPECT_EQ( Materials::FindMaterialByTexture( 7, true ), 1400 );
    EXPECT_EQ( Materials::FindMaterialByTexture( 7, false ), 1400 );
    Materials::Reset();
    EXPECT_EQ( Materials::CreateMaterial(), 1000 );
}

TEST_F( TextureTables, BadMaterialIdsGiveNothing )
{
    const int iKept = Materials::CreateMaterial();
    // Materials take the load group that is current when they are created, so only the second
    // belongs to group 5.
    Textures::SetLoadGroup( 5 );
    const int iGone = Materials::CreateMaterial();
    Materials::DestroyMaterialGroup( 5 );
    EXPECT_TRUE( Materials::GetMaterial( iKept ) );
    // Asking for a destroyed material is allowed and quiet, whereas destroying it again is
    // reported.
    EXPECT_FALSE( Materials::GetMaterial( iGone ) );
    EXPECT_FALSE( Materials::GetMaterial( MIREO_MATERIAL_NONE ) );
    EXPECT_NO_REPORTS();

    Materials::DestroyMaterial( iGone );
    EXPECT_REPORT( "Material destroyed twice?" );
    // Material ids start at 1000, so 999 lies just below them. INT_MIN is there because
    // subtracting 1000 from it would overflow an int.
    for ( const int iID : { 999, 1500, INT_MIN } )
    {
        EXPECT_FALSE( Materials::GetMaterial( iID ) );
        EXPECT_REPORT( "Invalid material index" );
    }
    EXPECT_EQ( Materials::ConvertMaterialIndex( 0 ), MIREO_MATERIAL_NONE );
    EXPECT_REPORT( "Invalid original index" );
}

TEST_F( TextureTables, AFileNamesThingsByItsOwnIndices )
{
    // Takes id 0 beforehand, so that the file's own indices differ from the ids its textures get.
    // Without it, a forgotten conversion would go unnoticed.
    Add( "\\earlier.dds" );
    m_xSystems.LoadChunks( WriteLevel() );

    const int iLeaves = Textures::FindTexture( "\\leaves.dds" );
    EXPECT_THAT( *Materials::GetMaterial( Materials::ConvertMaterialIndex( 0 ) ), testing::FieldsAre( iLeaves, 2, 6 ) );
    EXPECT_THAT( *Materials::GetMaterial( Materials::ConvertMaterialIndex( 1 ) ),
                 testing::FieldsAre( MIREO_TEXTURE_NONE, 0x200, 5 ) );
    EXPECT_EQ( Textures::GetTextureFlags( iLeaves ), 9u );

    // The tiles' texture ids are read only after this step, which ties the tiles to their page.
    Tiles::ResolveTextures();
    const Mireo_TextureTile& xTile = Tiles::GetTile( Tiles::FindTile( Mireo_CalculateHashID( "right.tga" ) ) );
    EXPECT_EQ( xTile.m_iTextureID, Textures::ConvertTextureIndex( 0 ) );
    // The tile spans 0.5 to 1 across a page 64 wide, and 0.25 to 1 down a height of 32: 0.5 * 64 =
    // 32 and 0.75 * 32 = 24.
    EXPECT_EQ( xTile.GetWidth(), 32 );
    EXPECT_EQ( xTile.GetHeight(), 24 );
}

TEST_F( TextureTables, InAnOldFileEachTextureIsAMaterial )
{
    Mireo_ChunkWriter xFile;
    xFile.Begin( "TEXT", 2, 0, { 2 } ).String( "\\a.dds" ).String( "\\b.dds" ).End();
    // There is no material chunk, so each flag word serves both sides: of 0x00010001 the low half,
    // 1, goes to the material and the high half, 0x00010000, stays with the texture.
    xFile.Begin( "TXFL", 0, 0, { 3 } ).U32( 0 ).U32( 0x00010001 ).U32( 8 ).End();
    m_xSystems.LoadChunks( xFile.Finish() );

    const int iB = Textures::FindTexture( "\\b.dds" );
    EXPECT_THAT( *Materials::GetMaterial( Materials::ConvertMaterialIndex( 1 ) ), testing::FieldsAre( iB, 1, 0 ) );
    EXPECT_EQ( Textures::GetTextureFlags( iB ), 0x00010000u );

    EXPECT_REPORT( "Invalid texture index" ); // the third word has no texture, and must not land on another
    EXPECT_EQ( Textures::GetTextureFlags( 0 ), 0u );
}

TEST_F( TextureTables, TheLastTileTakesItsTextureAndNoOther )
{
    m_xSystems.LoadChunks( WriteLevel() );
    Tiles::ResolveTextures();
    // "right.tga" still uses the page, so the texture must outlive this tile and go only with the
    // last one.
    EXPECT_TRUE( Tiles::RemoveTileByKey( Mireo_CalculateHashID( "left.tga" ) ) );
    EXPECT_NE( Textures::FindTexture( "\\wall.dds" ), MIREO_TEXTURE_NONE );
    Tiles::Reset();
    EXPECT_EQ( Textures::FindTexture( "\\wall.dds" ), MIREO_TEXTURE_NONE );

    m_xSystems.LoadChunks( WriteLevel() );
    Tiles::ResolveTextures();
    Tiles::SetTileLoadGroup( 0, MIREO_TEXTURE_GROUP_PERMANENT );
    // Takes the texture away while the permanent tile still holds its id. "heir" then gets that
    // same id, which the rest of the test depends on, hence the assertion.
    Textures::RemoveTexture( Tiles::GetTile( 0 ).m_iTextureID );
    ASSERT_EQ( Add( "\\heir.dds" ), Tiles::GetTile( 0 ).m_iTextureID );
    // The permanent tile survives a reset but not the shutdown. When it goes, it must not take
    // "heir" along, which merely sits at the id the tile remembers.
    Tiles::Reset();
    EXPECT_TRUE( Tiles::FindTileData( Mireo_CalculateHashID( "left.tga" ) ) );
    Tiles::Shutdown();
    EXPECT_NE( Textures::FindTexture( "\\heir.dds" ), MIREO_TEXTURE_NONE );
}

TEST_F( TextureTables, DamagedChunksDoNoHarm )
{
    // Each round empties tiles, textures and materials, so that no damaged file meets the remains
    // of the one before. Tiles go first, because they may still remove textures of their own.
    Test_Fuzz( WriteLevel(), 500, [&]( std::span<const uint8_t> aucFile ) {
        m_xSystems.LoadChunks( aucFile );
        Tiles::ResolveTextures();
        Tiles::Shutdown();
        Textures::RemoveAllTextures();
        Materials::Reset();
    } );
    EXPECT_EQ( Textures::GetNumberOfTextures(), 0 );
}
}
