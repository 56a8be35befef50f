#pragma once

// What only a network game shows, but for the name tags and the map.

#include "Core/Mireo_Maths.h"
#include "Hud/Tovak_HUD_TextItem.h"

class Tovak_HUD_MultiplayerGroup final : public Tovak_HUD_Item
{
public:
    bool UsesScreenLayout() const override { return true; }
};

// Pulses while the server is silent.
class Tovak_HUD_ConnectionWarning final : public Tovak_HUD_Item
{
public:
    void Update() override;
    bool IsVisible() const override;

private:
    float m_fTimer = 0.0f; // seconds
};

// Blinks for a while after each change. While the player is dead it waits, so that he sees the change when he is back.
class Tovak_HUD_LivesCount final : public Tovak_HUD_TextItem
{
public:
    Tovak_HUD_LivesCount() : Tovak_HUD_TextItem( ALIGN_LEFT ) {}

    void Update() override;
    bool IsVisible() const override { return m_iLives >= 0; }

private:
    int m_iLives = -1;
    float m_fBlinkSeconds = 0.0f;
};

class Tovak_HUD_LivesIcon final : public Tovak_HUD_Item
{
public:
    explicit Tovak_HUD_LivesIcon( const Tovak_HUD_LivesCount& xCount ) : m_xCount( xCount ) {}

    void Update() override { SetAlpha( m_xCount.GetAlpha() ); }
    bool IsVisible() const override { return m_xCount.IsVisible(); }

private:
    const Tovak_HUD_LivesCount& m_xCount;
};

// His own score, or his team's, and the best. It flickers for a while when either changes.
class Tovak_HUD_ScoreText final : public Tovak_HUD_TextItem
{
public:
    Tovak_HUD_ScoreText() : Tovak_HUD_TextItem( ALIGN_LEFT ) {}

    void Update() override;

private:
    std::pair<int, int> m_xScores = {};
    float m_fChangeTime = -Mireo_Maths::LargeFloat; // of the game clock
};
