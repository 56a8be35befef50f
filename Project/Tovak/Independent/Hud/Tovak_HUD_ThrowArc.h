#pragma once

// The path that a throw will take, while it is wound up: a row of particles that stream along it. It keeps them for all its life,
// fewer if the pool is short, and the particle system asks for them when it draws. There is at most one for each local player.

#include "Hud/Tovak_HUD_Item.h"

class Mireo_Extended_Particle;
class Tovak_Weapon;

class Tovak_HUD_ThrowArc final : public Tovak_HUD_Item
{
public:
    explicit Tovak_HUD_ThrowArc( int iCamera );
    ~Tovak_HUD_ThrowArc() override;

    void Update() override;
    bool IsVisible() const override { return m_bVisible; }

    // Those that the camera sees, with their distances; gives how many.
    static int GetArcParticles( int iCamera, Mireo_Extended_Particle** ppxParticles, float* pfKeys, int iCapacity );

private:
    static constexpr int POINTS = 25;

    const Tovak_Weapon* FindThrownItem() const; // null unless a throw is wound up
    void AdvanceTimes( float fSeconds );
    void PlaceParticles( const Tovak_Weapon& xItem );

    const int m_iCamera;
    std::vector<Mireo_Extended_Particle*> m_apxParticles;
    std::array<float, POINTS> m_afTimes = {}; // seconds of flight
    int m_iHead = 0;                          // the point nearest to the hand
    float m_fSecondsSinceHead = 0.0f;
    bool m_bVisible = false;
};
