/*
 * Prints the text twice, shadow first, and puts back the font and spacing it borrowed, which are
 * shared by all users of the font system.
 */
#include "Hud/Tovak_HUD_TextItem.h"

#include "Rendering/Mireo_PlatformRender.h"

#include <utility>

namespace
{
constexpr char TEXT_ITEM_FONT[] = "\\fonts\\vantar2_36_Bold";
constexpr float TEXT_ITEM_SPACING = 2.0f;          // pixels
constexpr float TEXT_ITEM_SHADOW_OFFSET = 0.0025f; // of the screen
}

bool Tovak_HUD_TextItem::Draw()
{
    // Leaves before the shared font state is touched, so nothing needs restoring.
    if ( m_awcText[0] == 0 )
        return false;

    const int iEarlierFont = Mireo_Font_System::GetCurrentFont();
    const float fEarlierSpacing = std::exchange( Mireo_Font_System::s_fExtraCharacterSpacing, TEXT_ITEM_SPACING );
    Mireo_Font_System::SelectFontByName( TEXT_ITEM_FONT );

    const float fSize = m_fScale * GetContext().m_fScreenScaleX * GetContext().m_fScale;
    // Printing takes fractions of the screen, so the pixels are divided by its size.
    const float fX = m_xPixels.x / static_cast<float>( Mireo_PlatformRender::GetScreenWidth() );
    const float fY = m_xPixels.y / static_cast<float>( Mireo_PlatformRender::GetScreenHeight() );
    // The mask keeps the alpha and blackens the colour, so the shadow fades with the text.
    Mireo_Font_System::PrintWide( fX + TEXT_ITEM_SHADOW_OFFSET, fY + TEXT_ITEM_SHADOW_OFFSET, fSize, m_uColour & 0xFF000000,
                                  m_iFormat, GetText() );
    Mireo_Font_System::PrintWide( fX, fY, fSize, m_uColour, m_iFormat, GetText() );

    Mireo_Font_System::SelectFont( iEarlierFont );
    Mireo_Font_System::s_fExtraCharacterSpacing = fEarlierSpacing;
    return true;
}
