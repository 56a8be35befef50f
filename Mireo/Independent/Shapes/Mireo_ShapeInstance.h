#pragma once

// One placed use of a shape, or of an animated skin in its stead. Its owner places it, and calls Render once a frame. An owner
// that has come to rest calls UpdateModule and EnableLightingRecord, which spare every frame the search for its modules and its
// lights; when he moves on, ClearModule.

#include "Core/Mireo_LOS_Data.h"
#include "Core/Mireo_Maths.h"
#include "Core/Mireo_Types.h"
#include "Light/Mireo_LightingSolution.h"

#include <memory>
#include <optional>

class Mireo_Animation;
class Mireo_Shape;

class Mireo_ShapeInstance
{
public:
    enum Flags : uint8_t
    {
        FLAG_USE_COLOUR = 0x1, // for a skin; a shape always has one
        FLAG_NO_SHADOW = 0x2,
        FLAG_FIND_GROUND = 0x4, // by a ray, for the shadow; else it lies at m_fHeightAboveGround
        FLAG_OWNERS = 0x10,     // kept for the owner
        FLAG_SCENE_AMBIENT = 0x20,
        FLAG_ALWAYS_POSE = 0x40, // a skin, even when no camera sees it
    };

    // ---- Life

    Mireo_ShapeInstance();
    explicit Mireo_ShapeInstance( uint32_t uShapeHashID );
    virtual ~Mireo_ShapeInstance();

    void SetShape( uint32_t uShapeHashID );
    // A new animation starts so many seconds in; one that plays already plays on.
    void SetSkinAndAnimation( uint32_t uSkinID, uint32_t uAnimID, uint32_t uFlags, float fSecondsPlayed );
    void PlayAnimation( uint32_t uAnimID, uint32_t uFlags, float fTweenDuration );

    void SetFlag( Flags eFlag, bool bOn ) { m_ucFlags = static_cast<uint8_t>( bOn ? m_ucFlags | eFlag : m_ucFlags & ~eFlag ); }
    void SetAmbientColour( uint32_t uColour );
    void UseSceneAmbient() { SetFlag( FLAG_SCENE_AMBIENT, true ); }
    void EnableLightingRecord( bool bEnable );

    // ---- Frame

    void SetPositionAndOrientation( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation );
    void UpdateModule();
    void ClearModule() { m_asModules[0] = NO_MODULE; }

    void Render( uint32_t uCameraMask = 0 ); // 0: for the cameras that see it. Queued while the sorted queue collects
    void UpdateLighting();                   // makes its photons the current lighting solution

    // ---- Questions

    bool HasShape() const;
    bool HasFlag( Flags eFlag ) const { return m_ucFlags & eFlag; }
    const Mireo_Shape* GetShape() const { return m_pxTheShape; }
    Mireo_Animation* GetAnimation() const { return m_pxAnimation.get(); }
    uint32_t GetShapeHashID() const;                                        // or that of its skin; 0 for neither
    const Mireo_AABB& GetWorldBox() const { return m_xRotatedDisplacedBB; } // of a shape; empty until it is placed
    int GetMaterialID() const;
    int GetTextureID() const;

    bool LOSTest( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation, const Mireo_LOS_InputData& xInput,
                  Mireo_LOS_OutputData& xOutput ) const;

    // In the world. False without a skin that has such a marker.
    bool GetMarkerTransform( uint32_t uMarkerHash, Mireo_Vector_3* pxPosition, Mireo_Matrix_3x3* pxOrientation = nullptr ) const;

    // Change these two through SetPositionAndOrientation.
    Mireo_Vector_3 m_xPosition = { Mireo_Maths::LargeFloat, 0.0f, 0.0f }; // until it is placed
    Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3;

    float m_fHeightAboveGround = 0.0f; // of its position: one that has fallen over stands on another side
    float m_fAlpha = 1.0f;
    uint32_t m_uOwnerGuid = MIREO_GUID_UNREGISTERED;  // a camera that looks through this entity doesn't draw it
    uint32_t m_uCameraGuid = MIREO_GUID_UNREGISTERED; // if there is one, only a camera that looks through this entity does

private:
    static constexpr int MAX_MODULES = 4;
    static constexpr int16_t NO_MODULE = -1;

    bool IsPlaced() const { return m_xPosition.x != Mireo_Maths::LargeFloat; }
    void UpdateWorldBox();

    void RenderShape( uint32_t uCameraMask );
    void RenderAnimation();
    bool IsSeenByCurrentCamera();
    bool IsInVisibleModule();
    uint32_t GetAmbientRGB() const;

    uint32_t m_uShapeHashID = 0;
    const Mireo_Shape* m_pxTheShape = nullptr;
    std::unique_ptr<Mireo_Animation> m_pxAnimation;

    int m_iLastKnownModule = 0;                       // where the search for them starts
    int16_t m_asModules[MAX_MODULES] = { NO_MODULE }; // up to the first NO_MODULE; none: unknown
    Mireo_AABB m_xRotatedDisplacedBB = MIREO_EMPTY_AABB;

    uint32_t m_uColour = 0;
    uint8_t m_ucFlags = FLAG_SCENE_AMBIENT;
    std::optional<Mireo_LightingSolution> m_xLightingRecord;
};
