#pragma once

// One placed use of a shape, or of an animated skin.

#include "Core/Mireo_LOS_Data.h"
#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"

class Mireo_ShapeInstance
{
public:
    Mireo_ShapeInstance() = default;
    explicit Mireo_ShapeInstance( uint32_t uShapeHashID ) { SetShape( uShapeHashID ); }
    virtual ~Mireo_ShapeInstance() = default;

    void SetShape( uint32_t uShapeHashID );
    void SetPositionAndOrientation( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation );

    uint32_t GetShapeHashID() const;
    bool LOSTest( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation, const Mireo_LOS_InputData& xInput,
                  Mireo_LOS_OutputData& xOutput ) const;

    void Render( uint32_t uCameraMask = 0 ); // 0: for the cameras that see it. Queued while the sorted queue collects
    int GetMaterialID() const;               // of its shape

    Mireo_Vector_3 m_xPosition = { Mireo_Maths::LargeFloat, 0.0f, 0.0f }; // until it is placed
    Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3;
    float m_fAlpha = 1.0f;
};
