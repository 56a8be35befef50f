#pragma once

// The client half of a human whom the AI leads. His head turns to the point that the server half names; and once he has been
// hit he twitches with pain every few seconds, for as long as he lives.

#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"

class Tovak_ClientEntity_NPC : public Tovak_ClientEntity_Human
{
public:
    void SetLookTarget( const Mireo_Vector_3& xTarget, float fTime ); // the origin: none
    void OnDamage( const Tovak_ImpactData& xImpact ) override;

    bool IsLookingAt( float fTolerance ) const; // the squared distance between the two unit directions

protected:
    Tovak_ClientEntity_NPC();

    void UpdateHeadLook( bool bRelax ) override;
    void UpdateFlinch() override;

private:
    void StartFlinch( int iBone );
    void RestartFlinchTimer();
    Mireo_Vector_3 GetHeadDirection() const;
    Mireo_Vector_3 GetLookDirection() const;

    Mireo_Vector_3 m_xLookTarget = {};
    Mireo_Vector_3 m_xLookPoint = {}; // follows the target, and the head follows it
    float m_fLookTargetTime = 0.0f;
    bool m_bLookTargetActive = false;

    int m_iFlinchBone = TOVAK_BONE_NONE;
    float m_fFlinchTimer = 0.0f;
    float m_fFlinchDelay = 0.0f;
};
