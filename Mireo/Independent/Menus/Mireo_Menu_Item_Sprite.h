#pragma once

// A picture, or with MIREO_TEXTURE_NONE a plain rectangle. Its position is its top left corner.

#include "Menus/Mireo_Menu_Flash.h"
#include "Menus/Mireo_Menu_Item.h"

class Mireo_Menu_Item_Sprite : public Mireo_Menu_Item
{
public:
    explicit Mireo_Menu_Item_Sprite( int iTextureID = MIREO_TEXTURE_NONE, int iHighlightedTextureID = MIREO_TEXTURE_NONE );

    void SetTextures( int iTextureID, int iHighlightedTextureID );
    void SetTextureCoordinates( const Mireo_ScreenRectangle& xCoordinates ) { m_xTextureCoordinates = xCoordinates; }
    void SetRectangle( const Mireo_Vector_2& xPosition, const Mireo_Vector_2& xSize );
    void SetColours( uint32_t uNormal, uint32_t uHighlighted, uint32_t uFlash )
    {
        m_xColours = { uNormal, uHighlighted, uFlash };
    }
    void SetFlashing( bool bFlashing, bool bSmooth, float fPeriod ) { m_xFlash.Set( bFlashing, bSmooth, fPeriod ); }

    void Render() override;

    int GetTexture() const { return m_bHighlighted ? m_iHighlightedTextureID : m_iTextureID; }
    const Mireo_Vector_2& GetSize() const { return m_xSize; }
    float GetWidth() const override { return m_xSize.x; }
    float GetHeight() const override { return m_xSize.y; }
    uint32_t GetColour() const override { return m_xColours.Get( m_bHighlighted, m_xFlash ); }

private:
    int m_iTextureID;
    int m_iHighlightedTextureID;
    Mireo_ScreenRectangle m_xTextureCoordinates = Mireo_Menu_Screen::WHOLE_TEXTURE;
    Mireo_Vector_2 m_xSize{};
    Mireo_Menu_Colours m_xColours;
    Mireo_Menu_Flash m_xFlash;
};
