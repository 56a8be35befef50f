#pragma once

// The heart monitor: a panel on which a pen writes the last two seconds of the player's heart.

#include "Hud/Tovak_HUD_RotatedItem.h"

class Tovak_HUD_HeartRatePanel final : public Tovak_HUD_Item
{
public:
    void Update() override;

protected:
    bool Draw() override;

private:
    bool IsOnRiflePicture() const;
};

// Covers the panel in a team game, outside the scope.
class Tovak_HUD_TeamBadge final : public Tovak_HUD_Item
{
public:
    void Update() override;
};

// The swings of a damped spring that each beat kicks.
class Tovak_HUD_HeartTrace
{
public:
    struct Sample
    {
        int m_iValue = 0;
        float m_fSeconds = 100.0f; // one that was never written lies beyond all that is shown
    };

    static constexpr int CAPACITY = 1000;

    void Advance( float fSeconds, bool bBeat, float fRate );
    const Sample& GetSample( int iAge ) const
    {
        return m_axSamples[( m_iNext + CAPACITY - 1 - iAge ) % CAPACITY];
    } // 0: the newest

private:
    float m_fPosition = 0.0f, m_fVelocity = 0.0f, m_fAcceleration = 0.0f;
    std::array<Sample, CAPACITY> m_axSamples;
    int m_iNext = 0;
};

class Tovak_HUD_HeartRateGraph final : public Tovak_HUD_Item
{
public:
    void Update() override;
    float GetOffset( int iAge ) const; // of a sample, in pixels above the base line

protected:
    bool Draw() override;

private:
    void DrawStroke( Mireo_Vector_2 xFrom, Mireo_Vector_2 xTo ) const;

    Tovak_HUD_HeartTrace m_xTrace;
};

class Tovak_HUD_HeartRatePen final : public Tovak_HUD_RotatedItem
{
public:
    explicit Tovak_HUD_HeartRatePen( const Tovak_HUD_HeartRateGraph& xGraph )
        : Tovak_HUD_RotatedItem( { 0.0f, 0.5f } ), m_xGraph( xGraph )
    {
    }

    void Update() override;

private:
    const Tovak_HUD_HeartRateGraph& m_xGraph;
};

// Is only heard: the breath drawn, running out, and let go at the last moment.
class Tovak_HUD_BreathIndicator final : public Tovak_HUD_Item
{
protected:
    bool Draw() override;

private:
    bool m_bStartPlayed = false;
    bool m_bWarningPlayed = false;
};
