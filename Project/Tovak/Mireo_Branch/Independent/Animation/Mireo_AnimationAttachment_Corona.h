#pragma once

// Carries a glow sprite at a marker point, shining along the marker's z axis. A clone moves the same sprite, but never owns it.

#include "Animation/Mireo_AnimationAttachment.h"

class Mireo_AnimationAttachment_Corona final : public Mireo_AnimationAttachment
{
public:
    Mireo_AnimationAttachment_Corona( int iCoronaHandle, bool bOwns );

    void Place( const Mireo_Vector_3& xWorldPosition, const Mireo_Matrix_3x3& xWorldOrientation, uint32_t uPoseFlags ) override;
    void ReleaseContent() override;

private:
    Mireo_AnimationAttachment* Clone() const override;

    int m_iCoronaHandle;
};
