#pragma once

// What the player carries: the menu of items, the fuse of a bomb that he has armed, and what he has just picked up.

#include "Hud/Tovak_HUD_RotatedItem.h"
#include "Hud/Tovak_HUD_TextItem.h"

// The chosen item with its number, or one of its neighbours in the open menu.
class Tovak_HUD_InventoryIcon final : public Tovak_HUD_Item
{
public:
    enum Position
    {
        PREVIOUS,
        CURRENT,
        NEXT
    };

    explicit Tovak_HUD_InventoryIcon( Position ePosition ) : m_ePosition( ePosition ) {}

    bool IsVisible() const override;

protected:
    bool Draw() override;

private:
    Tovak_Item_Type GetNeighbour() const;
    void DrawCount( Tovak_Item_Type eType );

    const Position m_ePosition;
    Tovak_HUD_TextItem m_xCount{ Tovak_HUD_TextItem::ALIGN_CENTRE, 0.4772727f };
};

class Tovak_HUD_ItemNameText final : public Tovak_HUD_TextItem
{
public:
    void Update() override;
};

class Tovak_HUD_BombTimer final : public Tovak_HUD_RotatedItem
{
public:
    static constexpr Mireo_Vector_2 PIVOT = { 0.5625f, 0.4670659f };

    Tovak_HUD_BombTimer() : Tovak_HUD_RotatedItem( PIVOT ) { m_fAngle = -Mireo_Maths::Deg90; }

    void Update() override;
    bool IsVisible() const override;

    // Its children.
    Tovak_HUD_RotatedItem* m_pxHand = nullptr;
    Tovak_HUD_TextItem* m_pxMinutes = nullptr;
};

// Its rectangle is the first row; the others stand above it.
class Tovak_HUD_PickupList final : public Tovak_HUD_Item
{
protected:
    bool Draw() override;

private:
    Tovak_HUD_Item m_xIcon;
    Tovak_HUD_TextItem m_xCount{ Tovak_HUD_TextItem::ALIGN_LEFT, 0.4090909f };
};
