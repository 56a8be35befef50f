#pragma once

// The ragdoll of a human: it adds pushes that last a while, and a fade. The client human makes it, and keeps its key.

#include "Entity/Dynamic/Human/Tovak_Ragdoll.h"
#include "Entity/Mireo_ClientEntity_Ragdoll.h"

// A push that grows over its duration. Without one it acts in a single frame.
struct Tovak_RagdollForce
{
    bool Step( float fSeconds ); // false: it is spent

    Mireo_Vector_3 m_xForce = {};
    float m_fDuration = 0.0f; // seconds
    int m_iHitLocation = -1;

    Mireo_Vector_3 m_xCurrent = {}; // this frame's share
    float m_fElapsed = 0.0f;
    int m_iFrames = 0;
};

class Tovak_ClientEntity_Ragdoll : public Mireo_ClientEntity_Ragdoll
{
public:
    static constexpr int MAX_FORCES = 4;

    // From a copy of the body, which stands there; null when its skin is no human's. See Tovak_Ragdoll::Create.
    static Tovak_ClientEntity_Ragdoll* Create( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                               const Mireo_Vector_3& xVelocity, int iHitBone, const Mireo_Animation& xBody,
                                               uint32_t uOwner );
    static Tovak_ClientEntity_Ragdoll* FindByKey( int iKey );

    // A step of about a thirtieth at 60 frames a second.
    static float EaseAlpha( float fAlpha, float fTarget );

    void Process() override;
    void Render() override;

    void AddForce( const Tovak_RagdollForce& xForce ); // dropped when four act already
    bool HasUpwardForce() const;
    void ClearUpwardForces();

    void LeadTo( const Mireo_Vector_3& xPlace ); // it comes to lie there, however it falls

    void SetAnimationAlpha( float fAlpha );
    void SetTargetAlpha( float fAlpha ) { m_fTargetAlpha = fAlpha; } // the next Render goes a step towards it

private:
    Tovak_ClientEntity_Ragdoll( const Tovak_Ragdoll& xSkeleton, std::unique_ptr<Mireo_Ragdoll> pxRagdoll,
                                const Mireo_Animation& xBody, uint32_t uOwner );

    void PoseSkeleton() override;
    void OnImpact() override;
    void ApproachPlace();

    Tovak_Ragdoll m_xSkeleton;
    std::array<Tovak_RagdollForce, MAX_FORCES> m_axForces;
    int m_iNumForces = 0;
    Mireo_Vector_3 m_xPlace = {};
    float m_fApproachSeconds = 0.0f; // that are left
    std::optional<float> m_fTargetAlpha;
};
