#pragma once

// The tiled plate behind a text item. It follows the text wherever that is moved, hides with it, and is its click area; itself it
// is never selectable. Add it after the text. Its position is its centre, its width a multiple of UNIT.

#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Tiles.h"
#include "Menus/Mireo_Menu_Item.h"

#include <memory>

class Mireo_Menu_Item_Text;

class Tovak_Menu_Item_ButtonBar : public Mireo_Menu_Item
{
public:
    static constexpr float UNIT = 1.0f / 60.0f;

    Tovak_Menu_Item_ButtonBar( Mireo_Menu_Item_Text& xText, Tovak_Menu_BarKind eKind );

    void ShareWidthWith( const Tovak_Menu_Item_ButtonBar& xOther ) { m_piRecordedUnits = xOther.m_piRecordedUnits; }
    void SetSize( float fWidth, float fHeight ); // 0 is ignored
    void BuildEdges();                           // a new pattern

    void Update() override { FollowText(); }
    void Render() override;

    Tovak_Menu_BarKind GetKind() const { return m_eKind; }
    float GetWidth() const override { return static_cast<float>( m_iUnits ) * UNIT; }
    float GetHeight() const override { return m_fHeight; }
    Mireo_ScreenRectangle GetExtents() const override;

private:
    static int GetUnits( float fWidth ) { return static_cast<int>( std::lrint( fWidth / UNIT ) ); }
    void FollowText();
    Mireo_Vector_2 GetCentre() const;

    const Mireo_Menu_Item_Text& m_xText;
    Tovak_Menu_BarKind m_eKind;
    std::shared_ptr<int> m_piRecordedUnits = std::make_shared<int>( 0 ); // of the widest text that it, or its column, has had
    int m_iUnits = 0;
    float m_fHeight = 0.0f;
    Tovak_Menu_Edge m_xTop, m_xBottom;
};
