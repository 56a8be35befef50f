#pragma once

// A character, alive, in a rectangle of the page, with a caption at its foot. Its position is its top left corner.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Cell.h"
#include "Menus/Mireo_Menu_Item.h"

class Tovak_Menu_Item_HumanModel : public Mireo_Menu_Item
{
public:
    explicit Tovak_Menu_Item_HumanModel( const Mireo_Vector_2& xPosition = {}, const Mireo_Vector_2& xSize = { 0.5f, 0.5f } );

    void SetCharacter( int iCharacterType ) { m_iCharacterType = iCharacterType; }
    void SetCaption( const Mireo_UnicodeChar* wszCaption ) { m_xCaption.Set( wszCaption ); }

    void Render() override {} // all of it lies over the other items
    void RenderOverlay() override;

    int GetCharacter() const { return m_iCharacterType; }
    float GetWidth() const override { return m_xSize.x; }
    float GetHeight() const override { return m_xSize.y; }

    float m_fZoom = 1.0f;

private:
    void DrawCaption() const;

    Mireo_Vector_2 m_xSize;
    int m_iCharacterType = 2;
    Tovak_Menu_Cell m_xCaption;
};
