#pragma once

// The pieces of something that has broken. Each machine makes its own; they have no GUID and no server half, no ray hits them,
// and they go by themselves.

#include "Entity/Mireo_Entity_Renderable.h"
#include "Shapes/Mireo_ShapeInstance.h"

// What the two kinds share.
class Mireo_ClientEntity_Debris : public Mireo_Entity_Renderable
{
public:
    ~Mireo_ClientEntity_Debris() override;

    void Render() override;

    float GetAlpha() const { return m_xShapeInstance.m_fAlpha; }

protected:
    Mireo_ClientEntity_Debris( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation );

    void FadeWith( float fSecondsLeft ); // through its last second; then it goes

    Mireo_ShapeInstance m_xShapeInstance;
};

// A whole thing that plays a prepared animation of its breaking, and fades when that is over.
class Mireo_ClientEntity_AnimatedFragments : public Mireo_ClientEntity_Debris
{
public:
    Mireo_ClientEntity_AnimatedFragments( uint32_t uSkinID, uint32_t uAnimID, const Mireo_Vector_3& xPosition,
                                          const Mireo_Matrix_3x3& xOrientation );

    void Process() override;

private:
    float m_fFadeTimer = 1.0f;
};

// One piece that flies, spins, bounces off the level and comes to rest on a floor.
class Mireo_ClientEntity_Fragment : public Mireo_ClientEntity_Debris
{
public:
    // The spin is in radians for each metre that it flies.
    Mireo_ClientEntity_Fragment( uint32_t uShapeID, const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                 const Mireo_Vector_3& xVelocity, float fSpinRange, float fLifetime );

    void Process() override;

    bool IsFlying() const { return m_bFlying; }

protected:
    virtual void OnBounce() {}
    virtual void OnImpact( const Mireo_Vector_3& xPush ); // what the contact has added to its velocity

private:
    void Fly( float fSeconds );

    Mireo_Vector_3 m_xSpin = {};
    Mireo_Euler_3 m_xAngles;
    Mireo_Vector_3 m_xVelocity;
    float m_fLifetime;
    bool m_bFlying = true;
};

class Mireo_ClientEntity_DefaultFragment : public Mireo_ClientEntity_Fragment
{
public:
    Mireo_ClientEntity_DefaultFragment( uint32_t uShapeID, const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                        const Mireo_Vector_3& xVelocity );
};
