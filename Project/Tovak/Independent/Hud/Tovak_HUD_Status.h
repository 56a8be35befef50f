#pragma once

// Small signs of the player's state, each shown only while it has something to say.

#include "Hud/Tovak_HUD_TextItem.h"

// His posture, while he can't see his body; or that he hugs a wall. It pales as he is better hidden.
class Tovak_HUD_StanceIcon final : public Tovak_HUD_Item
{
public:
    bool IsVisible() const override;

protected:
    bool Draw() override;
};

// How well he is hidden.
class Tovak_HUD_LevelMeter final : public Tovak_HUD_Item
{
public:
    bool IsVisible() const override;

protected:
    bool Draw() override;

private:
    Tovak_HUD_TextItem m_xPercentage;
};

// He is setting the camera's distance.
class Tovak_HUD_ActionIcon final : public Tovak_HUD_Item
{
public:
    bool IsVisible() const override;
};

// The order that he can give to a friend or a hostage.
class Tovak_HUD_StateIcon final : public Tovak_HUD_Item
{
public:
    bool IsVisible() const override;

protected:
    bool Draw() override;
};

// The icon that the level's events switch on.
class Tovak_HUD_BlinkIcon final : public Tovak_HUD_Item
{
public:
    void Update() override;
    bool IsVisible() const override;

private:
    float m_fTimer = 0.0f; // seconds
};
