#pragma once

// For tests of what has textures, materials or text.

#include "Rendering/Mireo_ScreenQuad.h"
#include "Support/Test_Support.h"

// Files, textures, materials, tiles and fonts, running and empty while the object lives. Files are those of the sample game, and
// those that the test writes. Where there is a device, this must go before it does.
class Test_DrawingSystems
{
public:
    Test_DrawingSystems();
    ~Test_DrawingSystems();

    void WriteFile( const char* szName, std::span<const uint8_t> aucBytes ) const { m_xUserFolder.Write( szName, aucBytes ); }
    void LoadChunks( std::span<const uint8_t> aucFile ) const;

private:
    Test_TemporaryFolder m_xUserFolder;
    std::string m_xEarlierDataFolder;
    std::string m_xEarlierUserFolder;
};

// The bytes of a picture file. Its texels are ARGB, row by row from the top.
std::vector<uint8_t> Test_MakePictureFile( int iWidth, const std::vector<uint32_t>& auTexels );

// A loaded texture of such texels, under a name of its own.
int Test_AddTexture( int iWidth, const std::vector<uint32_t>& auTexels );

// Queues a quad that shows the whole texture, texel centres on pixel centres.
void Test_DrawQuad( const Mireo_ScreenRectangle& xPlace, uint32_t uColour, int iTextureID = MIREO_TEXTURE_NONE,
                    Mireo_BlendMode eBlendMode = MireoBlend_Alpha );

// The sample game's font and menu tiles, with some of the tiles as icons in text: the characters from TEST_FIRST_ICON on.
inline constexpr Mireo_UnicodeChar TEST_FIRST_ICON = 0xEA01;
void Test_LoadSampleFont();

// A menu's worth of pictures and text in that font, laid out in fractions of the screen.
void Test_DrawMenuPictures();
void Test_DrawMenuText();
