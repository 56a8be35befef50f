/*
 * Runs the file, texture, material, tile and font systems for a test, and draws a sample menu with
 * them. Test_LoadSampleFont must come before the menu functions, since it loads the tiles and
 * installs the hooks that turn some characters into icons. The pictures and the text share the
 * button layout of Drawing_GetButton, in fractions of the screen, so they line up at any
 * resolution. Test_AddTexture and Test_DrawQuad serve tests that bring their own texels.
 */
#include "Support/Test_Drawing.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Os.h"
#include "FileAccess/Mireo_FileAccess.h"
#include "Rendering/Mireo_Font.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_Platform_Texture.h"
#include "Rendering/Mireo_TiledTextureManagement.h"
#include "Toolkit/Content_Dds.h"
#include "Toolkit/Content_Image.h"

namespace
{
// The position in this list decides the character: 0xEA01 is the first and 0xEA04 the last. The
// story text relies on this order.
constexpr const char* s_aszIconTiles[] = { "vantage_point.tga", "ammo_dump.tga", "Icon_Objective.tga", "tank_unit.tga" };

const Mireo_TextureTile* Drawing_FindTile( const char* szName )
{
    return Mireo_TiledTextureManagement::FindTileData( Mireo_CalculateHashID( szName ) );
}

const Mireo_TextureTile* Drawing_FindIcon( Mireo_UnicodeChar wcCharacter )
{
    // A character below the first icon wraps round to a huge unsigned number, so the one
    // comparison in the next line rejects both ends. 0xEA03 gives 2, the third tile, and 0xEA05
    // gives 4, which is past the end.
    const size_t uIcon = wcCharacter - TEST_FIRST_ICON;
    return uIcon < std::size( s_aszIconTiles ) ? Drawing_FindTile( s_aszIconTiles[uIcon] ) : nullptr;
}

void Drawing_DrawTile( const Mireo_TextureTile& xTile, float fX, float fY, float fWidth, float fHeight,
                       const Mireo_ScreenRectangle& xClip )
{
    Mireo_ScreenQuad xQuad;
    xQuad.m_iTextureID = xTile.m_iTextureID;
    // Takes a width and a height after the corner, hence the differences.
    xQuad.SetTextureCoordinates( xTile.m_fLeft, xTile.m_fTop, xTile.m_fRight - xTile.m_fLeft, xTile.m_fBottom - xTile.m_fTop );
    xQuad.SetClippedRectangle( fX, fY, fWidth, fHeight, xClip );
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
}

// The tile must be loaded already, as the result of the search is used unchecked. On a screen of
// 1000 by 500, a left edge of 0.04 becomes 40 and a height of 0.08 becomes 40 as well. The clip is
// the whole screen.
void Drawing_DrawTileOver( const char* szName, const Mireo_ScreenRectangle& xFractions )
{
    const float fWidth = static_cast<float>( Mireo_PlatformRender::GetScreenWidth() );
    const float fHeight = static_cast<float>( Mireo_PlatformRender::GetScreenHeight() );
    Drawing_DrawTile( *Drawing_FindTile( szName ), xFractions.m_fLeft * fWidth, xFractions.m_fTop * fHeight,
                      xFractions.GetWidth() * fWidth, xFractions.GetHeight() * fHeight, { 0, 0, fWidth, fHeight } );
}

constexpr Mireo_FontHooks s_xIconHooks = {
    .m_pfnGetGlyph = []( Mireo_UnicodeChar wcCharacter ) -> const Mireo_FontGlyph* {
        // Static, because the caller receives its address.
        static const Mireo_FontGlyph s_xSubstitute;
        // Written on each call, for icons and other characters alike, so that the flag of one icon
        // does not linger for the next letter.
        Mireo_Font_System::s_bSpecialCharacter = Drawing_FindIcon( wcCharacter );
        return Mireo_Font_System::s_bSpecialCharacter ? &s_xSubstitute : nullptr;
    },
    .m_pfnGetWidth =
        []( Mireo_UnicodeChar wcCharacter, float fScale ) {
            const Mireo_TextureTile* pxIcon = Drawing_FindIcon( wcCharacter );
            return pxIcon ? pxIcon->GetWidth() * fScale : 0.0f;
        },
    .m_pfnDraw =
        []( const Mireo_ScreenRectangle* pxClip, float fX, float fY, float fScale, uint32_t, Mireo_UnicodeChar wcCharacter ) {
            // Expects one of the icon characters, for which the glyph hook has returned a glyph.
            const Mireo_TextureTile& xIcon = *Drawing_FindIcon( wcCharacter );
            // Centres the icon on the line's height. With a font height of 36, an icon of 20 and a
            // scale of 0.5, it starts 4 below fY; an icon taller than the font starts above fY.
            const float fTop = fY + ( Mireo_Font_System::GetFontHeight() - xIcon.GetHeight() ) * fScale / 2;
            Drawing_DrawTile( xIcon, fX, fTop, xIcon.GetWidth() * fScale, xIcon.GetHeight() * fScale, *pxClip );
            return true;
        },
};

constexpr const Mireo_UnicodeChar* s_awszMenuButtons[] = { u"Continue", u"New campaign", u"Load a game", u"Multiplayer",
                                                           u"Options",  u"Statistics",   u"Quit" };

constexpr Mireo_ScreenRectangle s_xStoryPanel = { 0.36f, 0.17f, 0.95f, 0.89f };
// Mixes what a layout can stumble over: icons within a line, blank lines, one very long word,
// accented letters, brackets and descenders. Test_DrawMenuText expects the whole of it to fit the
// panel, so added text can make that check fail.
constexpr Mireo_UnicodeChar s_wszStory[] =
    u"The village lies two kilometres east of the river. Reach the bell tower \uEA01 before dawn, and keep off the well-lit "
    u"square: a patrol crosses it every few minutes, and Guard 1 never leaves the gate.\n\n"
    u"\uEA03 Find the ammunition \uEA02 in the mill's cellar.\n"
    u"\uEA03 Stop the tank \uEA04 before it reaches the bridge.\n\n"
    u"The miller's people call the place "
    u"Unterhinterwaldm\u00FChlenbachbr\u00FCckenw\u00E4rterh\u00E4uschengartenzaunpfostenspitze"
    u"nanstreicherwiese, and jog past it quickly. \u00C0 bient\u00F4t, se\u00F1or! \u00BFQu\u00E9? (0123456789) [gjpqy_] {|}\n\n"
    u"Wind from the left carries a bullet about a hand's breadth at three hundred metres. Hold your breath, wait for the heart "
    u"to slow, and fire between two beats. Then move: the second shot from one window is the one that they see.";

Mireo_ScreenRectangle Drawing_GetButton( size_t uButton )
{
    // Each button is 0.08 high with a gap of 0.025 below it. The seventh runs from 0.80 to 0.88,
    // just above the lower edge of the story panel.
    const float fTop = 0.17f + 0.105f * static_cast<float>( uButton );
    return { 0.04f, fTop, 0.32f, fTop + 0.08f };
}
}

// The earlier folders are read in the initialiser list, before SetFolders replaces them. The new
// folders are in place before the file system starts.
Test_DrawingSystems::Test_DrawingSystems()
    : m_xEarlierDataFolder( Mireo_Os::GetDataFolder() ), m_xEarlierUserFolder( Mireo_Os::GetUserFolder() )
{
    Mireo_Os::SetFolders( Test_GetSampleGame(), m_xUserFolder.GetPath() );
    Mireo_FileAccess::Initialise();
    Mireo_TextureManagement::Initialise();
    Mireo_Material_System::Initialise();
    Mireo_TiledTextureManagement::Initialise();
    Mireo_Font_System::Initialise();
}

Test_DrawingSystems::~Test_DrawingSystems()
{
    // The hooks and the spacing are static and would otherwise carry over into the next test.
    Mireo_Font_System::SetHooks( {} );
    Mireo_Font_System::s_fExtraCharacterSpacing = 0.0f;
    Mireo_Font_System::Shutdown();
    Mireo_TiledTextureManagement::Shutdown();
    Mireo_Material_System::Shutdown();
    Mireo_TextureManagement::Shutdown();
    Mireo_FileAccess::Shutdown();
    // Comes after the shutdowns, so that the systems keep their folders until they have stopped.
    // The temporary folder is a member and is destroyed only after this body.
    Mireo_Os::SetFolders( m_xEarlierDataFolder, m_xEarlierUserFolder );
}

void Test_DrawingSystems::LoadChunks( std::span<const uint8_t> aucFile ) const
{
    WriteFile( "chunks.mro", aucFile );
    Mireo_Chunk_Loaders::LoadFile( "chunks.mro" );
}

std::vector<uint8_t> Test_MakePictureFile( int iWidth, const std::vector<uint32_t>& auTexels )
{
    // The height follows from the number of texels, which should be a multiple of the width; the
    // width must not be zero.
    Content_Image xImage( iWidth, static_cast<int>( auTexels.size() ) / iWidth );
    for ( int i = 0; const uint32_t uTexel : auTexels )
    {
        // Texel 6 of a picture 4 wide lands at column 2, row 1. Alpha is the top byte as a
        // fraction: 0x80 becomes about 0.502.
        xImage.At( i % iWidth, i / iWidth ) = Content_Rgb( uTexel, static_cast<float>( uTexel >> 24 ) / 255 );
        ++i;
    }
    return Content_EncodeDds( xImage, CONTENT_TEXTURE_ARGB, CONTENT_MIPS_NONE );
}

int Test_AddTexture( int iWidth, const std::vector<uint32_t>& auTexels )
{
    // Counts on across tests, so that FindOrAddTexture is never handed a name from an earlier call
    // and cannot find that texture instead.
    static int s_iMade = 0;
    const std::string xName = "\\made" + std::to_string( s_iMade++ ) + ".dds";
    const int iTextureID = Mireo_TextureManagement::FindOrAddTexture( xName.c_str(), Mireo_TextureManagement::GetLoadGroup() );
    Mireo_Platform_Texture::LoadFromMemory( Test_MakePictureFile( iWidth, auTexels ), iTextureID );
    return iTextureID;
}

void Test_DrawQuad( const Mireo_ScreenRectangle& xPlace, uint32_t uColour, int iTextureID, Mireo_BlendMode eBlendMode )
{
    Mireo_ScreenQuad xQuad;
    // Direct3D 8 puts pixel centres at whole coordinates, so the half pixel makes the quad's edges
    // fall between them. A place from 10 to 14 is drawn from 9.5 to 13.5 and covers pixels 10 to
    // 13.
    xQuad.SetRectangle( xPlace.m_fLeft - 0.5f, xPlace.m_fTop - 0.5f, xPlace.GetWidth(), xPlace.GetHeight() );
    xQuad.SetTextureCoordinates( 0, 0, 1, 1 );
    xQuad.SetColour( uColour );
    xQuad.m_iTextureID = iTextureID;
    xQuad.m_eBlendMode = eBlendMode;
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
}

void Test_LoadSampleFont()
{
    for ( const char* szFile : { "fonts\\vantar2_36_bold.mro", "graphics\\frontend\\menugfx.mro" } )
        EXPECT_TRUE( Mireo_TextureManagement::LoadFileInGroup( szFile, MIREO_TEXTURE_GROUP_PERMANENT ) ) << szFile;
    // Follows both loads, so that the textures of either file can be found.
    Mireo_TiledTextureManagement::ResolveTextures();
    Mireo_Font_System::SetHooks( s_xIconHooks );
}

void Test_DrawMenuPictures()
{
    // The backdrop is queued first and the buttons after it, over the same area.
    Drawing_DrawTileOver( "camobuttonlong.tga", { 0, 0, 1, 1 } );
    for ( size_t uButton = 0; uButton < std::size( s_awszMenuButtons ); ++uButton )
        Drawing_DrawTileOver( "camobuttonlong.tga", Drawing_GetButton( uButton ) );
    Mireo_PlatformRender::FlushScreenQuads();
}

void Test_DrawMenuText()
{
    constexpr uint32_t uPaper = 0xFFF0E8D0, uGold = 0xFFFFD060;
    constexpr int iFractions = MIREO_TEXTFORMAT_RELATIVEPOSITION;
    // Text is at its full size on a screen 768 high and at twice that on one of 1536, so it grows
    // with the fractional layout.
    const float fScale = static_cast<float>( Mireo_PlatformRender::GetScreenHeight() ) / 768;

    Mireo_Font_System::PrintWide( 0.5f, 0.06f, fScale, uGold, iFractions | MIREO_TEXTFORMAT_CENTRE | MIREO_TEXTFORMAT_UPPERCASE,
                                  u"\uE0001.5\uE000Before the mission" );
    for ( size_t uButton = 0; uButton < std::size( s_awszMenuButtons ); ++uButton )
    {
        const Mireo_ScreenRectangle xButton = Drawing_GetButton( uButton );
        Mireo_Font_System::PrintWideInRectangle( &xButton, 0, 0, 1, fScale, uPaper,
                                                 iFractions | MIREO_TEXTFORMAT_CENTRE | MIREO_TEXTFORMAT_VERTICALCENTRE,
                                                 s_awszMenuButtons[uButton] );
    }
    Mireo_Font_System::DrawTextInRectangle( s_wszStory, &s_xStoryPanel, 0, 0, 0.8f, 0.7f * fScale, uPaper,
                                            iFractions | MIREO_TEXTFORMAT_RECTANGLE | MIREO_TEXTFORMAT_WORDWRAP );
    // Checked straight after the story, before the next print can change the value. Both sides are
    // fractions of the screen.
    EXPECT_LT( Mireo_Font_System::s_fTextEndY, s_xStoryPanel.m_fBottom ) << "the story is cut";
    Mireo_Font_System::Print( 0.95f, 0.97f, 0.5f * fScale, uGold,
                              iFractions | MIREO_TEXTFORMAT_RIGHT | MIREO_TEXTFORMAT_BOTTOM | MIREO_TEXTFORMAT_FORMATSTRING,
                              "%d x %d pixels", Mireo_PlatformRender::GetScreenWidth(), Mireo_PlatformRender::GetScreenHeight() );
}
