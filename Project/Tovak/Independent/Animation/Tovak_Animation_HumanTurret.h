#pragma once

// Turns a man's hips: an additive animation of one key, which swings his root about the vertical axis on top of whatever he
// plays. When the turret goes, the animation is taken out of every slot that plays it. Angles are radians.

#include "Animation/Mireo_HierarchyAnim.h"

class Mireo_Animation;

class Tovak_Animation_HumanTurret
{
public:
    Tovak_Animation_HumanTurret();
    ~Tovak_Animation_HumanTurret();
    Tovak_Animation_HumanTurret( const Tovak_Animation_HumanTurret& ) = delete;
    Tovak_Animation_HumanTurret& operator=( const Tovak_Animation_HumanTurret& ) = delete;

    int Play( Mireo_Animation* pxAnimation ); // the handle of its slot

    void Start( float fTargetAngle ); // he jumps there the first time, and later turns there
    void Stop();
    void Update(); // once a frame

    void ApplyToYaw( Mireo_Vector_3& xSpineAngles ) const; // takes off what his root has turned already

    bool IsActive() const { return m_bActive; }
    float GetAngle() const { return m_fAngle; }

private:
    void SetAngle( float fAngle );

    Mireo_HierarchyAnim m_xDeltaAnim;
    float m_fAngle = 0;
    float m_fTargetAngle = 0;
    bool m_bActive = false;
};
