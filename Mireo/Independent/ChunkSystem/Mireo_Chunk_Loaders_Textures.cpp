// Fonts, materials, textures and tiles. A file names textures and materials by their place in its own lists, the original index:
// its "TEXT" and "MTRL" chunks set up the conversion to ids that its later chunks use.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_RecordCursor.h"
#include "Rendering/Mireo_Font.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Rendering/Mireo_TiledTextureManagement.h"

namespace
{
constexpr int MIREO_CHUNK_MATERIAL_VERSION = 1;
constexpr int MIREO_CHUNK_TEXTURENAMES_VERSION = 3;
constexpr int MIREO_CHUNK_TEXTUREFLAGS_VERSION = 1;
constexpr int MIREO_CHUNK_TILEDTEXTURE_VERSION = 1;

// Older files have no materials of their own: each texture is one, and these bits of its flags are the material's.
constexpr int TEXTURENAMES_VERSION_WITH_MATERIALS = 3;
// LoadTextureFlagsChunk splits the words of a version 0 chunk by this mask: of 0x18F, 0x87 goes to
// the material and 0x108 stays with the texture.
constexpr uint32_t OLD_TEXTURE_FLAGS_OF_MATERIAL = 0xDE87;

enum Mireo_FontChunkVersion
{
    // One page of 255 glyphs without codes, its texture size stored as floats; one name serves
    // both the font and the texture.
    FONT_VERSION_SINGLE_PAGE = 1,
    // The character range of a page gives its number of glyphs, so neither a count nor codes are
    // stored.
    FONT_VERSION_DENSE_PAGES = 2,
    // A page stores its glyph count and each glyph its code, so the range may have gaps.
    FONT_VERSION_SPARSE_PAGES = 3,
};

constexpr char FONT_FOLDER[] = "\\fonts\\";
constexpr size_t FONT_NAME_SIZE = 100; // with the terminator, for fonts and their textures
constexpr size_t FONT_GLYPH_BYTES = 12;
// 100 for the texture's name, 8 that are skipped, and 12 for the character range and the texture's
// size.
constexpr size_t FONT_PAGE_BYTES = 120; // without the glyph count
constexpr size_t SINGLE_PAGE_NAME_SIZE = 256;
constexpr uint32_t SINGLE_PAGE_GLYPHS = 255;
constexpr float SINGLE_PAGE_EXTRA_SPACE = 0.4f; // of the width of an "A"
constexpr float MAX_FONT_TEXTURE_SIZE = 65536.0f;

// The count in a header's first extra word; 0, and a failed cursor, when the body can't hold so many.
int GetEntryCount( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody, size_t uLeastBytesEach )
{
    return xBody.CheckCount( xHeader.m_auExtra[0], uLeastBytesEach ) ? static_cast<int>( xHeader.m_auExtra[0] ) : 0;
}

std::string ReadPathInFontFolder( Mireo_RecordCursor& xBody, size_t uFieldSize )
{
    std::string xName;
    xBody.FixedText( xName, uFieldSize );
    // The folder takes 7 of the 99 characters, so a name keeps its first 92 at most.
    return ( FONT_FOLDER + xName ).substr( 0, FONT_NAME_SIZE - 1 );
}

// Without codes of their own, the glyphs are those of the page's characters from the first on.
void ReadGlyphs( Mireo_RecordCursor& xBody, Mireo_FontPage& xPage, uint32_t uCount, bool bWithCodes )
{
    // Must come before the resize, so that a damaged count can't ask for a huge allocation. The
    // failed cursor makes LoadFontChunk drop the font.
    if ( !xBody.CheckCount( uCount, FONT_GLYPH_BYTES ) )
        return;
    xPage.m_axGlyphs.resize( uCount );
    uint32_t uNextCharacter = xPage.m_wcFirst;
    for ( Mireo_FontGlyph& xGlyph : xPage.m_axGlyphs )
    {
        xBody.Field( xGlyph.m_fU, xGlyph.m_fV, xGlyph.m_fWidth );
        // With a first character of 32 and no codes, the third glyph gets 34. Nothing is read for
        // it then, which keeps the cursor on the next glyph.
        xGlyph.m_wcCharacter = static_cast<Mireo_UnicodeChar>( bWithCodes ? xBody.Read<uint32_t>() : uNextCharacter++ );
    }
}

// The clamp comes before the cast, because casting a float that is out of the integer's range is
// undefined. A size of -3 becomes 0, which IsSoundFontPage then refuses; 255.6 becomes 256.
uint32_t ReadTextureSizeAsFloat( Mireo_RecordCursor& xBody )
{
    return static_cast<uint32_t>( std::rint( std::clamp( xBody.Read<float>(), 0.0f, MAX_FONT_TEXTURE_SIZE ) ) );
}

void ReadSinglePageFont( Mireo_RecordCursor& xBody, Mireo_Font& xFont )
{
    Mireo_FontPage& xPage = xFont.m_axPages.emplace_back();
    xBody.FieldAs<uint32_t>( xFont.m_fHeight );
    xBody.Field( xPage.m_wcFirst );
    xBody.Skip( sizeof( uint16_t ) );
    xPage.m_wcLast = static_cast<Mireo_UnicodeChar>( xPage.m_wcFirst + SINGLE_PAGE_GLYPHS );
    xPage.m_uTextureWidth = ReadTextureSizeAsFloat( xBody );
    xPage.m_uTextureHeight = ReadTextureSizeAsFloat( xBody );
    xFont.m_xName = xPage.m_xTextureName = ReadPathInFontFolder( xBody, SINGLE_PAGE_NAME_SIZE );
    ReadGlyphs( xBody, xPage, SINGLE_PAGE_GLYPHS, false );
    xFont.m_bSinglePage = true;

    // With an "A" 10 wide and a space 3 wide, the space becomes 3 + 0.4 * 10 = 7. Without an "A"
    // it keeps its width. The pointer into the glyphs stays valid because the loop adds and
    // removes none.
    const Mireo_FontGlyph* pxLetter = xPage.FindGlyph( u'A' );
    for ( Mireo_FontGlyph& xGlyph : xPage.m_axGlyphs )
        if ( pxLetter && xGlyph.m_wcCharacter == u' ' )
            xGlyph.m_fWidth += SINGLE_PAGE_EXTRA_SPACE * pxLetter->m_fWidth;
}

void ReadPagedFont( Mireo_RecordCursor& xBody, Mireo_Font& xFont, bool bSparse )
{
    xFont.m_xName = ReadPathInFontFolder( xBody, FONT_NAME_SIZE );
    xBody.FieldAs<uint32_t>( xFont.m_fHeight );
    xFont.m_axPages.resize( xBody.ReadCount( FONT_PAGE_BYTES ) );
    for ( Mireo_FontPage& xPage : xFont.m_axPages )
    {
        // Taken as stored, while the single page's texture name gets the font folder in front.
        xBody.FixedText( xPage.m_xTextureName, FONT_NAME_SIZE );
        xBody.Skip( 2 * sizeof( uint32_t ) ); // the writer's texture id and pointer
        xBody.Field( xPage.m_wcFirst, xPage.m_wcLast, xPage.m_uTextureWidth, xPage.m_uTextureHeight );
        // A dense range of 32 to 126 gives 95 glyphs. With a first character of 40 and a last of
        // 30 the unsigned sum wraps to 4294967287, which the count check in ReadGlyphs refuses.
        ReadGlyphs( xBody, xPage, bSparse ? xBody.Read<uint32_t>() : xPage.m_wcLast - xPage.m_wcFirst + 1u, bSparse );
    }
}

// Drawing divides by the texture's size, and lookup searches the codes.
bool IsSoundFontPage( const Mireo_FontPage& xPage )
{
    // Sparse codes 32, 48, 65 pass; 32, 65, 48 don't. The order is tested just for pages that
    // aren't dense.
    return xPage.m_uTextureWidth != 0 && xPage.m_uTextureHeight != 0 &&
           ( xPage.IsDense() || std::ranges::is_sorted( xPage.m_axGlyphs, {}, &Mireo_FontGlyph::m_wcCharacter ) );
}
}

// Builds the font privately: its textures are registered and it is handed over only after the
// whole body has been read and its pages checked, so a refused chunk leaves neither behind.
bool Mireo_Chunk_Loaders::LoadFontChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    const int iVersion = xHeader.m_iVersion;
    if ( !MIREO_VERIFY( iVersion >= FONT_VERSION_SINGLE_PAGE && iVersion <= FONT_VERSION_SPARSE_PAGES,
                        "Unsupported version number" ) )
        return false;

    auto pxFont = std::make_unique<Mireo_Font>();
    if ( iVersion == FONT_VERSION_SINGLE_PAGE )
        ReadSinglePageFont( xBody, *pxFont );
    else
        ReadPagedFont( xBody, *pxFont, iVersion != FONT_VERSION_DENSE_PAGES );
    if ( xBody.HasFailed() || !MIREO_VERIFY( std::ranges::all_of( pxFont->m_axPages, IsSoundFontPage ),
                                             "Font %s has a damaged page", pxFont->m_xName.c_str() ) )
        return false;

    // "\fonts\small.tga" becomes "\fonts\small". The cut is at the first dot; a name without one
    // stays whole, as find then gives npos.
    pxFont->m_xName = pxFont->m_xName.substr( 0, pxFont->m_xName.find( '.' ) );
    for ( Mireo_FontPage& xPage : pxFont->m_axPages )
        xPage.m_iTextureID =
            Mireo_TextureManagement::FindOrAddTexture( xPage.m_xTextureName.c_str(), Mireo_TextureManagement::GetLoadGroup() );
    if ( !Mireo_Font_System::AddFont( std::move( pxFont ) ) )
        MIREO_FAIL( "ERROR - Could not process new font" );
    return true;
}

// An entry is a texture index, flags and, from version 1, a game material: 8 or 12 bytes. The list
// made by LoadTextureNamesChunk must be in place by now, since texture indices are converted to
// ids here.
bool Mireo_Chunk_Loaders::LoadMaterialChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    const int Version = xHeader.m_iVersion;
    MIREO_ASSERT( Version <= MIREO_CHUNK_MATERIAL_VERSION, "Unknown chunk version" );

    const bool bWithGameMaterial = Version >= 1;
    const int iCount = GetEntryCount( xHeader, xBody, ( bWithGameMaterial ? 3 : 2 ) * sizeof( uint32_t ) );
    Mireo_Material_System::SetConversionArraySize( iCount );
    for ( int iOriginalIndex = 0; iOriginalIndex < iCount; ++iOriginalIndex )
    {
        Mireo_Material* pxMaterial =
            Mireo_Material_System::GetMaterial( Mireo_Material_System::CreateMaterialForOriginalIndex( iOriginalIndex ) );
        if ( !pxMaterial )
            return false;

        // -1 stands for no texture; the material then keeps the texture id it was created with.
        if ( const int iTextureIndex = xBody.Read<int32_t>(); iTextureIndex != -1 )
            pxMaterial->m_iTextureID = Mireo_TextureManagement::ConvertTextureIndex( iTextureIndex );
        xBody.Field( pxMaterial->m_uFlags );
        if ( bWithGameMaterial )
            xBody.Field( pxMaterial->m_uGameMaterial );
    }
    return true;
}

// Fills the list from original index to texture id and, for versions below 3, makes a material for
// each texture under the same index. LoadTextureFlagsChunk relies on that pairing when it passes
// old flags to materials.
bool Mireo_Chunk_Loaders::LoadTextureNamesChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    const int Version = xHeader.m_iVersion;
    MIREO_ASSERT( Version <= MIREO_CHUNK_TEXTURENAMES_VERSION, "Unknown chunk version" );

    const bool bMakesMaterials = Version < TEXTURENAMES_VERSION_WITH_MATERIALS;
    const int iCount = GetEntryCount( xHeader, xBody, sizeof( uint32_t ) );
    Mireo_TextureManagement::SetConversionListSize( iCount );
    if ( bMakesMaterials )
        Mireo_Material_System::SetConversionArraySize( iCount );

    // Names vary in length, so four bytes each was just a lower bound for the count check; the
    // loop must also stop once a read has failed.
    for ( int iOriginalIndex = 0; iOriginalIndex < iCount && !xBody.HasFailed(); ++iOriginalIndex )
    {
        const int iTextureID = Mireo_TextureManagement::StoreTexture( xBody.ReadText(), iOriginalIndex );
        if ( !bMakesMaterials )
            continue;
        Mireo_Material* pxMaterial =
            Mireo_Material_System::GetMaterial( Mireo_Material_System::CreateMaterialForOriginalIndex( iOriginalIndex ) );
        if ( MIREO_VERIFY( pxMaterial, "" ) )
            pxMaterial->m_iTextureID = iTextureID;
    }
    return true;
}

bool Mireo_Chunk_Loaders::LoadTextureFlagsChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    const int Version = xHeader.m_iVersion;
    MIREO_ASSERT( Version <= MIREO_CHUNK_TEXTUREFLAGS_VERSION, "Unknown chunk version" );

    const int iCount = GetEntryCount( xHeader, xBody, sizeof( uint32_t ) );
    for ( int iOriginalIndex = 0; iOriginalIndex < iCount; ++iOriginalIndex )
    {
        uint32_t uFlags = xBody.Read<uint32_t>();
        if ( uFlags == 0 )
            continue;
        if ( Version == 0 )
        {
            if ( Mireo_Material* pxMaterial =
                     Mireo_Material_System::GetMaterial( Mireo_Material_System::ConvertMaterialIndex( iOriginalIndex ) ) )
                pxMaterial->m_uFlags |= uFlags & OLD_TEXTURE_FLAGS_OF_MATERIAL;
            uFlags &= ~OLD_TEXTURE_FLAGS_OF_MATERIAL;
        }

        // An index beyond the list is reported and gives texture 0, whose flags these are not.
        const int iTextureID = Mireo_TextureManagement::ConvertTextureIndex( iOriginalIndex );
        if ( iOriginalIndex < Mireo_TextureManagement::GetConversionListSize() )
            Mireo_TextureManagement::SetTextureFlags( iTextureID, uFlags );
    }
    return true;
}

// One texture name stands before the tiles, so xTile is reused: it keeps the name while each tile
// overwrites the other fields.
bool Mireo_Chunk_Loaders::LoadTiledTextureChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    const int Version = xHeader.m_iVersion;
    MIREO_ASSERT( Version == MIREO_CHUNK_TILEDTEXTURE_VERSION, "Tiled Texture - Unsupported Chunk version!" );

    Mireo_TextureTile xTile;
    xBody.Text( xTile.m_xTextureName );
    for ( uint32_t uTile = 0; uTile < xHeader.m_auExtra[0]; ++uTile )
    {
        xBody.Field( xTile.m_fLeft, xTile.m_fTop, xTile.m_fRight, xTile.m_fBottom, xTile.m_uTextureWidth,
                     xTile.m_uTextureHeight );
        const uint32_t uKey = Mireo_CalculateHashID( xBody.ReadText() );
        // Tested before AddTile, so that a half-read tile isn't added; the tiles before it stay.
        // This also ends the loop when the count is larger than the body.
        if ( xBody.HasFailed() )
            return false;
        Mireo_TiledTextureManagement::AddTile( uKey, xTile );
    }
    return true;
}
