#pragma once

// What the player has in his hands, or is changing to: its picture, name and rounds, at the bottom right.

#include "Hud/Tovak_HUD_TextItem.h"

struct Tovak_ZoomLimits;

// Keeps its right edge and its middle height, whatever the weapon.
class Tovak_HUD_WeaponIcon final : public Tovak_HUD_Item
{
public:
    void Update() override;

private:
    bool m_bEdgeRestored = false; // after the tree's one rescale
};

class Tovak_HUD_AmmoText final : public Tovak_HUD_TextItem
{
public:
    Tovak_HUD_AmmoText() : Tovak_HUD_TextItem( ALIGN_RIGHT ) {}
    void Update() override;
};

// The weapon's name; in the scope with its magnification.
class Tovak_HUD_ZoomText final : public Tovak_HUD_TextItem
{
public:
    Tovak_HUD_ZoomText() : Tovak_HUD_TextItem( ALIGN_RIGHT ) {}
    void Update() override;

    static int GetMagnification( Tovak_Item_Type eRifle, float fZoom, const Tovak_ZoomLimits& xLimits );
};

// Holds the next two, and is there for rifles only.
class Tovak_HUD_RifleAmmoPanel final : public Tovak_HUD_Item
{
public:
    void Update() override;
    bool IsVisible() const override;
};

class Tovak_HUD_RifleMagazine final : public Tovak_HUD_Item
{
};

class Tovak_HUD_RifleRounds final : public Tovak_HUD_Item
{
public:
    void Update() override;
};
