#include "Menus/Mireo_Menu_Item_Sprite.h"

#include "Rendering/Mireo_PlatformRender.h"

Mireo_Menu_Item_Sprite::Mireo_Menu_Item_Sprite( int iTextureID, int iHighlightedTextureID )
    : m_iTextureID( iTextureID ), m_iHighlightedTextureID( iHighlightedTextureID )
{
}

void Mireo_Menu_Item_Sprite::SetTextures( int iTextureID, int iHighlightedTextureID )
{
    m_iTextureID = iTextureID;
    m_iHighlightedTextureID = iHighlightedTextureID;
}

void Mireo_Menu_Item_Sprite::SetRectangle( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize )
{
    m_xPosition = xPosition;
    m_xSize = xSize;
}

void Mireo_Menu_Item_Sprite::Render()
{
    Mireo_Menu_Screen::DrawRectangle( Mireo_Menu_Screen::Box( m_xPosition, m_xSize ), GetColour(), GetTexture(),
                                      m_xTextureCoordinates );
    Mireo_PlatformRender::FlushScreenQuads();
}
