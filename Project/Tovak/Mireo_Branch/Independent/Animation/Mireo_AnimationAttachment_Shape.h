#pragma once

// Carries a shape instance of its own at a marker point, and draws it whenever it is placed.

#include "Animation/Mireo_AnimationAttachment.h"

class Mireo_ShapeInstance;

class Mireo_AnimationAttachment_Shape final : public Mireo_AnimationAttachment
{
public:
    explicit Mireo_AnimationAttachment_Shape( uint32_t uShapeHashID );
    ~Mireo_AnimationAttachment_Shape() override;

    void SetShape( uint32_t uShapeHashID );

    void Place( const Mireo_Vector_3& xWorldPosition, const Mireo_Matrix_3x3& xWorldOrientation, uint32_t uPoseFlags ) override;

    bool HasLOSVolume() const override { return true; }
    bool LOSTest( const Mireo_Vector_3& xWorldPosition, const Mireo_Matrix_3x3& xWorldOrientation,
                  const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) override;

private:
    Mireo_AnimationAttachment_Shape( const Mireo_AnimationAttachment_Shape& xOther );
    Mireo_AnimationAttachment* Clone() const override;

    std::unique_ptr<Mireo_ShapeInstance> m_pxShapeInstance;
};
