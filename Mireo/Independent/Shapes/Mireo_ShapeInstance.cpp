/*
 * Keeps one placed object, either a shape or an animated skin, and hands it to the renderer.
 * Setting one of the two clears the other, and Render, LOSTest and the material queries branch on
 * which is there. A new position updates the world box, from which the modules and the lighting
 * are worked out, so the box has to come first. A shape is tested against the cameras here and
 * drawn or queued, while a skin gets its alpha and flags and is updated by its animation.
 */
#include "Shapes/Mireo_ShapeInstance.h"

#include "Animation/Mireo_Animation.h"
#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Light/Mireo_Lighting_System.h"
#include "Rendering/Mireo_Material_System.h"
#include "Rendering/Mireo_Module_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_PlatformRenderObject.h"
#include "Rendering/Mireo_SortedRender.h"
#include "Shapes/Mireo_Shape_System.h"

namespace
{
constexpr uint32_t SHAPE_RGB_MASK = 0x00FFFFFF;
constexpr uint32_t SHAPE_POSE_HAS_COLOUR = 0x0C000000; // the pose flags' low 24 bits are a colour, which no renderer reads
}

Mireo_ShapeInstance::Mireo_ShapeInstance() = default;

Mireo_ShapeInstance::Mireo_ShapeInstance( uint32_t uShapeHashID )
{
    SetShape( uShapeHashID );
}

Mireo_ShapeInstance::~Mireo_ShapeInstance() = default;

// The animation goes even if the id is unchanged. The box is renewed before the modules because
// UpdateModule searches with it, and the modules only if some were recorded, so a moving instance
// stays without them.
void Mireo_ShapeInstance::SetShape( uint32_t uShapeHashID )
{
    m_pxAnimation.reset();
    if ( uShapeHashID == m_uShapeHashID )
        return;

    m_uShapeHashID = uShapeHashID;
    m_pxTheShape = Mireo_Shape_System::GetShape( uShapeHashID );
    if ( IsPlaced() )
        UpdateWorldBox();
    if ( m_pxTheShape && m_asModules[0] != NO_MODULE )
        UpdateModule();
}

// A skin that already plays this animation is left alone, and the flags and seconds are ignored.
// The same skin with another animation tweens into it; a new or changed skin starts without a
// tween. With 2.5 seconds played, the delay is -2.5.
void Mireo_ShapeInstance::SetSkinAndAnimation( uint32_t uSkinID, uint32_t uAnimID, uint32_t uFlags, float fSecondsPlayed )
{
    if ( !MIREO_VERIFY( uSkinID != MIREO_HASH_ID_UNSET, "" ) || !MIREO_VERIFY( uAnimID != MIREO_HASH_ID_UNSET, "" ) )
        return;

    // Has to be asked before the id is cleared, as GetShapeHashID can fall back on it.
    const bool bSameSkin = m_pxAnimation && GetShapeHashID() == uSkinID;
    // Clearing the id also lets a later SetShape with the former shape get past its early return.
    m_uShapeHashID = MIREO_HASH_ID_UNSET;
    m_pxTheShape = nullptr;
    if ( bSameSkin && m_pxAnimation->GetPrimaryAnimationHash() == uAnimID )
        return;

    if ( !m_pxAnimation )
        m_pxAnimation = std::make_unique<Mireo_Animation>( uSkinID );
    else if ( !bSameSkin )
        m_pxAnimation->SetSkin( uSkinID );

    // A negative delay is a head start.
    m_pxAnimation->PlayPrimary( uAnimID, bSameSkin ? uFlags | MireoAnimationFlag_Tween : uFlags,
                                bSameSkin ? MIREO_DEFAULT_TWEEN_DURATION : 0.0f, -fSecondsPlayed );
}

void Mireo_ShapeInstance::PlayAnimation( uint32_t uAnimID, uint32_t uFlags, float fTweenDuration )
{
    if ( MIREO_VERIFY( m_pxAnimation, "no skin/hierarchy" ) )
        m_pxAnimation->PlayPrimary( uAnimID, uFlags, fTweenDuration );
}

// The colour shows only once the scene's ambient is off, so this turns it off. UseSceneAmbient
// keeps the colour but hides it.
void Mireo_ShapeInstance::SetAmbientColour( uint32_t uColour )
{
    m_uColour = uColour;
    SetFlag( FLAG_SCENE_AMBIENT, false );
}

void Mireo_ShapeInstance::EnableLightingRecord( bool bEnable )
{
    if ( !bEnable )
        m_xLightingRecord.reset();
    else if ( !m_xLightingRecord )
        m_xLightingRecord.emplace().Init( true, false );
}

void Mireo_ShapeInstance::SetPositionAndOrientation( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    m_xPosition = xPosition;
    m_xOrientation = xOrientation;
    UpdateWorldBox();
}

void Mireo_ShapeInstance::UpdateWorldBox()
{
    // The record belongs to the old place, so it must be worked out again, whether there is a
    // shape or not.
    if ( m_xLightingRecord )
        m_xLightingRecord->Invalidate();
    // The box is that of the ray mesh, turned and moved. A shape without that mesh is reported and
    // keeps its former box.
    if ( m_pxTheShape && MIREO_VERIFY( m_pxTheShape->GetLOSCollisionData(), "" ) )
        m_xRotatedDisplacedBB = m_pxTheShape->GetLOSCollisionData()->m_xAABB.Transformed( m_xOrientation, m_xPosition );
}

void Mireo_ShapeInstance::UpdateModule()
{
    // The module system fills the array by its own length and end mark, so both must match those
    // of this class.
    static_assert( MAX_MODULES == Mireo_Module_System::FIXED_LENGTH_CLIPPING_COUNT && NO_MODULE == MIREO_NO_MODULE );
    if ( !MIREO_VERIFY( m_pxTheShape, "This function should only be called on instances with valid shape data" ) ||
         !MIREO_VERIFY( m_xRotatedDisplacedBB.MinX != Mireo_Maths::LargeFloat, "bounding box is not initialised" ) )
        return;

    // The query only gathers; the modules are fetched from the module system by the next call, so
    // nothing may query in between.
    Mireo_Module_System::QueryModuleTree( m_xRotatedDisplacedBB, Mireo_Module_System::GatherModules );
    Mireo_Module_System::GetGatheredModules( m_asModules );
}

void Mireo_ShapeInstance::Render( uint32_t uCameraMask )
{
    if ( m_pxTheShape )
        RenderShape( uCameraMask );
    else if ( m_pxAnimation )
        RenderAnimation();
}

void Mireo_ShapeInstance::RenderShape( uint32_t uCameraMask )
{
    if ( !m_pxTheShape->GetRenderData() || !MIREO_VERIFY( IsPlaced(), "A shape is drawn before it has a position" ) )
        return;
    // The test names no camera, as it asks about the current one. A mask from the caller skips it,
    // and with it the frustum, module and owner checks.
    if ( uCameraMask == 0 )
        uCameraMask = Mireo_Camera::FindMask( [&] { return IsSeenByCurrentCamera(); } );
    if ( uCameraMask == 0 )
        return;
    // The queue gets the instance itself and not its colour, so the instance has to outlive the
    // queue's use of it.
    if ( Mireo_SortedRender::IsActive() )
        return Mireo_SortedRender::AddShape( this, uCameraMask );

    // GetAmbientRGB leaves the top byte clear, so the two can be joined by an or. The clamp keeps
    // an alpha such as 1.2 from overflowing its byte.
    const uint32_t uAlpha = Mireo_Colour{ .m_fAlpha = std::clamp( m_fAlpha, 0.0f, 1.0f ) }.ToARGB();
    Mireo_PlatformRender::DrawShapeInstance( *m_pxTheShape, *this, uAlpha | GetAmbientRGB(), uCameraMask );
}

void Mireo_ShapeInstance::RenderAnimation()
{
    // An own colour of 0x80FF8040 loses its top byte and becomes 0x0CFF8040. Without the flag no
    // colour bits are set.
    uint32_t uPoseFlags = HasFlag( FLAG_USE_COLOUR ) ? GetAmbientRGB() | SHAPE_POSE_HAS_COLOUR : 0;
    if ( HasFlag( FLAG_NO_SHADOW ) )
        uPoseFlags |= MIREO_POSE_TILTED_PARENT;
    if ( HasFlag( FLAG_FIND_GROUND ) )
        uPoseFlags |= MIREO_POSE_GROUND_TEST;
    if ( HasFlag( FLAG_ALWAYS_POSE ) )
        uPoseFlags |= MIREO_POSE_ALWAYS;

    m_pxAnimation->SetAlpha( m_fAlpha );
    m_pxAnimation->Update( m_xPosition, m_xOrientation, MIREO_ANIM_STEP_FRAME_TIME, uPoseFlags );
}

// The cheap tests on the camera come first, then the sphere, and the modules last. A shape without
// a ray mesh has no bounds to test and is never seen.
bool Mireo_ShapeInstance::IsSeenByCurrentCamera()
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    const Mireo_CollisionMesh* pxMesh = m_pxTheShape->GetLOSCollisionData();
    if ( !pxMesh || !xCamera.m_bActive || xCamera.m_uViewingEntity == m_uOwnerGuid ||
         ( m_uCameraGuid != MIREO_GUID_UNREGISTERED && m_uCameraGuid != xCamera.m_uViewingEntity ) )
        return false;

    // The sphere sits round the centre of the mesh's box, so turning the shape moves the centre
    // but leaves the radius as it is.
    const Mireo_Vector_3 xCentre = m_xOrientation * pxMesh->m_xAABB.GetCentre() + m_xPosition;
    return Mireo_Module_System::IsSphereInCameraFrustum( xCentre, pxMesh->m_fBoundingRadius ) && IsInVisibleModule();
}

bool Mireo_ShapeInstance::IsInVisibleModule()
{
    if ( !Mireo_Module_System::IsInitialised() ) // as in a menu
        return true;
    // Without recorded modules the box is searched for each time, from the last known module on. A
    // box that touches no module at all counts as visible.
    if ( m_asModules[0] == NO_MODULE )
    {
        bool bTouchesAny = false;
        return Mireo_Module_System::FindModuleOfBox( m_xRotatedDisplacedBB, &m_iLastKnownModule, &bTouchesAny ) || !bTouchesAny;
    }

    // Only the entries before the first NO_MODULE count: 3, 7, -1 tests modules 3 and 7, and four
    // filled entries are all tested. One visible module is enough.
    return std::any_of( m_asModules, std::ranges::find( m_asModules, NO_MODULE ), []( int16_t sModule ) {
        return Mireo_Module_System::IsModuleVisible( sModule, Mireo_Camera::GetCurrentCameraBit() );
    } );
}

uint32_t Mireo_ShapeInstance::GetAmbientRGB() const
{
    if ( !HasFlag( FLAG_SCENE_AMBIENT ) )
        return m_uColour & SHAPE_RGB_MASK;

    const uint32_t uAmbient = Mireo_Lighting_System::s_uEntityAmbientRGB;
    MIREO_ASSERT( uAmbient <= SHAPE_RGB_MASK, "Alpha componenet of s_uEntityAmbientRGB should always be zero" );
    return uAmbient & SHAPE_RGB_MASK;
}

void Mireo_ShapeInstance::UpdateLighting()
{
    const Mireo_AABB& xBox = m_xRotatedDisplacedBB;
    // A record can keep its result between calls until UpdateWorldBox invalidates it; without one
    // the lighting is computed anew each time.
    if ( m_xLightingRecord )
        m_xLightingRecord->Update( xBox, xBox.GetCentre(), true, true, MIREO_LIGHTING_SOLUTION_MAX_PHOTON );
    else
        Mireo_LightingSolution::Compute( xBox, xBox.GetCentre(), true, true, MIREO_LIGHTING_SOLUTION_MAX_PHOTON );
}

bool Mireo_ShapeInstance::HasShape() const
{
    MIREO_ASSERT( !( m_pxTheShape && m_pxAnimation ), "Sanity check" );
    return m_pxTheShape;
}

// The skin's hash goes first, since m_uShapeHashID is unset while a skin is used.
uint32_t Mireo_ShapeInstance::GetShapeHashID() const
{
    return m_pxAnimation && m_pxAnimation->Skin ? m_pxAnimation->Skin->m_uNameHash : m_uShapeHashID;
}

int Mireo_ShapeInstance::GetMaterialID() const
{
    if ( m_pxTheShape )
        return Mireo_PlatformRenderObject::GetMaterial( *m_pxTheShape );
    return m_pxAnimation && m_pxAnimation->Skin ? Mireo_PlatformRender::GetSkinMaterial( *m_pxAnimation->Skin )
                                                : MIREO_MATERIAL_NONE;
}

int Mireo_ShapeInstance::GetTextureID() const
{
    return Mireo_Material_System::GetTextureID( GetMaterialID() );
}

// The test uses the place it is given and not the instance's own, so a caller can try another one.
bool Mireo_ShapeInstance::LOSTest( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation,
                                   const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput ) const
{
    if ( !m_pxTheShape )
        return m_pxAnimation && m_pxAnimation->LOSTest( xPosition, xOrientation, xInput, xOutput );

    const Mireo_CollisionMesh* pxMesh = m_pxTheShape->GetLOSCollisionData();
    return pxMesh && pxMesh->LOSTest( xPosition, xOrientation, xInput, xOutput );
}

bool Mireo_ShapeInstance::GetMarkerTransform( uint32_t uMarkerHash, Mireo_Vector_3* pxPosition,
                                              Mireo_Matrix_3x3* pxOrientation ) const
{
    Mireo_Vector_3 xInModel;
    Mireo_Matrix_3x3 xTurnInModel;
    if ( !m_pxAnimation || !m_pxAnimation->GetMarkerPointTransformByHash( uMarkerHash, &xInModel, &xTurnInModel ) )
        return false;

    // The marker is turned with the instance, then moved: one at 1, 0, 0 on an unturned instance
    // at 10, 0, 5 is at 11, 0, 5. Both results are left untouched when the marker isn't found.
    if ( pxPosition )
        *pxPosition = m_xPosition + m_xOrientation * xInModel;
    if ( pxOrientation )
        *pxOrientation = m_xOrientation * xTurnInModel;
    return true;
}
