#include "Entity/Event/Tovak_ClientEntity_BulletCam.h"

#include "Camera/Tovak_Camera_Curves.h"
#include "Camera/Tovak_Tracking_Camera_Path.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Event/Tovak_BulletCamera.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Tovak_EntityClass.h"
#include "Network/Mireo_Message.h"
#include "Shapes/Mireo_Shape_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"

namespace
{
using Path = Tovak_Tracking_Camera_Path;

constexpr float BULLET_CAM_PITCH_DROP = 0.7f;
constexpr float BULLET_CAM_LEAST_LOOK_DISTANCE = 0.05f; // metres; nearer than that it looks along the shot
constexpr float BULLET_CAM_SPIN = 25.0f;                // radians a real second
constexpr float BULLET_CAM_RETREAT_SECONDS = 1.2f;

// In metres; the look drops to a standing man's middle, or to the ground on which one lies behind a parapet.
constexpr float BULLET_CAM_RETREAT = 2.0f; // back along the shot
constexpr float BULLET_CAM_RETREAT_LOOK_DROP = 0.6f;
constexpr float BULLET_CAM_LYING_HEIGHT = 0.3f;
constexpr float BULLET_CAM_DEEPEST_FALL = 2.5f;
constexpr float BULLET_CAM_LOWEST = 0.6f; // above the ground: nearer to it the picture would be cut open below
constexpr float BULLET_CAM_RISES[] = { 0.0f, 0.5f, 1.0f, 1.5f };

bool IsWayFree( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    return !Mireo_LOS::TestStaticLOS( Mireo_LOS_InputData::Between( xFrom, xTo ) ).m_bHitWorld;
}

bool IsSoundFlight( const Tovak_Message_BulletCam& xFlight )
{
    return std::isfinite( xFlight.GetDistance() ) && xFlight.GetDistance() > Tovak_BulletCamera::MINIMUM_DISTANCE / 2 &&
           xFlight.m_iPathType >= 0 && xFlight.m_iPathType < Path::NUMBER_OF_TYPES;
}
}

Tovak_ClientEntity_BulletCam::Tovak_ClientEntity_BulletCam()
{
    m_usClassification = TovakEntityClass_BulletCam;
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xClientProcessList, this );
    SetRenderableFlag( RENDERABLE_NEVER_FROZEN, true );
    if ( const uint32_t uShapeID = Mireo_CalculateHashID( BULLET_SHAPE_NAME ); Mireo_Shape_System::GetShape( uShapeID ) )
        m_xBullet.SetShape( uShapeID );
    m_xBullet.SetFlag( Mireo_ShapeInstance::FLAG_NO_SHADOW, true );

    s_pxBulletCamInstance = this;
    s_bWorldStandsStill = true;
    Tovak_SpecialFX::ShiftLoopingSoundPitch( -BULLET_CAM_PITCH_DROP );
}

Tovak_ClientEntity_BulletCam::~Tovak_ClientEntity_BulletCam()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xClientProcessList, this );
    Tovak_SpecialFX::ShiftLoopingSoundPitch( BULLET_CAM_PITCH_DROP );
    if ( s_pxBulletCamInstance != this )
        return;

    s_pxBulletCamInstance = nullptr;
    s_bWorldStandsStill = false;
}

void Tovak_ClientEntity_BulletCam::Create( const Mireo_Message* pxMessage )
{
    Tovak_Message_BulletCam xFlight;
    if ( MIREO_VERIFY( pxMessage->Read( xFlight ) && IsSoundFlight( xFlight ), "Invalid bullet camera update" ) )
        ( new Tovak_ClientEntity_BulletCam )->ApplyUpdate( xFlight );
}

void Tovak_ClientEntity_BulletCam::Process()
{
    m_fElapsed += Mireo_Timers::GetFrameTime();
    FollowPath();

    // Should its server half never say so, it must not hold the world for good.
    if ( m_fElapsed > m_xFlight.GetDuration() )
        MarkForDeletion();
}

void Tovak_ClientEntity_BulletCam::FollowPath()
{
    const Mireo_Vector_3 xBullet = Path::GetPosition( m_fElapsed, false );
    const float fRetreat =
        Tovak_SmoothStep( std::clamp( ( m_fElapsed - m_xFlight.GetFlightTime() ) / BULLET_CAM_RETREAT_SECONDS, 0.0f, 1.0f ) );
    m_xCameraPosition = Path::GetPosition( m_fElapsed, true ) + m_xRetreat * fRetreat;
    m_fFieldOfView = Path::GetFieldOfView( m_fElapsed );
    m_xCameraDirection = xBullet + Mireo_Vector_3{ 0.0f, fRetreat * m_fRetreatLookDrop, 0.0f } - m_xCameraPosition;
    if ( m_xCameraDirection.Normalise() < BULLET_CAM_LEAST_LOOK_DISTANCE )
        m_xCameraDirection = m_xFlight.GetDirection();
    SetPositionAndOrientation( m_xCameraPosition, Mireo_Platform_Maths::MatrixFromDirection( m_xCameraDirection ) );

    const Mireo_Matrix_3x3 xSpin = Mireo_Euler_3{ 0.0f, 0.0f, m_fElapsed * BULLET_CAM_SPIN }.ToMatrix();
    m_xBullet.SetPositionAndOrientation( xBullet, Mireo_Platform_Maths::MatrixFromDirection( m_xFlight.GetDirection() ) * xSpin );
}

void Tovak_ClientEntity_BulletCam::Render()
{
    if ( m_xBullet.HasShape() && m_fElapsed < m_xFlight.GetFlightTime() )
        m_xBullet.Render();
}

bool Tovak_ClientEntity_BulletCam::HandleMessage( const Mireo_Message* pxMessage )
{
    // A flight never changes.
    return ( pxMessage && pxMessage->GetMsgID() == MIREO_MSG_CLIENTUPDATE ) ||
           Mireo_Entity_Renderable::HandleMessage( pxMessage );
}

void Tovak_ClientEntity_BulletCam::ApplyUpdate( const Tovak_Message_BulletCam& xFlight )
{
    m_xFlight = xFlight;
    m_xFlight.CreatePath();
    ChooseRetreat();
    FollowPath();
}

// So high that it sees him lie, whatever stands before him. Where it can't, it stays.
void Tovak_ClientEntity_BulletCam::ChooseRetreat()
{
    const Mireo_Vector_3 xDown = { 0.0f, 1.0f, 0.0f };
    const float fFall = Mireo_LOS::FindGround( m_xFlight.m_xEnd, 0.0f, BULLET_CAM_DEEPEST_FALL ).m_fDistanceToIntersection;
    const float fDrop = std::max( fFall - BULLET_CAM_LYING_HEIGHT, 0.0f );
    const Mireo_Vector_3 xCamera = Path::GetPosition( m_xFlight.GetFlightTime(), true );
    for ( const float fRise : BULLET_CAM_RISES )
    {
        const Mireo_Vector_3 xRetreat = m_xFlight.GetDirection() * -BULLET_CAM_RETREAT - xDown * fRise;
        const Mireo_Vector_3 xPlace = xCamera + xRetreat;
        if ( !IsWayFree( xCamera, xPlace ) || !IsWayFree( xPlace, xPlace + xDown * BULLET_CAM_LOWEST ) ||
             !IsWayFree( xPlace, m_xFlight.m_xEnd + xDown * fDrop ) )
            continue;
        m_xRetreat = xRetreat;
        m_fRetreatLookDrop = fRise > 0.0f ? fDrop : BULLET_CAM_RETREAT_LOOK_DROP;
        return;
    }
}
