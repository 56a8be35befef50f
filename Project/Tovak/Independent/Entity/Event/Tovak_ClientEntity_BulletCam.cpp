/*
 * Shows a bullet's flight on a client from a single update. Create checks that update before it
 * makes the entity, and ApplyUpdate builds the shared tracking path from it. After that Process
 * adds up frame time, and FollowPath samples the path at that time for the bullet, the camera and
 * the field of view. While the entity lives, a static pointer and a flag tell other code that the
 * view is taken and the world stands still, and looping sounds are pitched down; the destructor
 * takes all of this back.
 */
#include "Entity/Event/Tovak_ClientEntity_BulletCam.h"

#include "Camera/Tovak_Camera_Curves.h"
#include "Camera/Tovak_Tracking_Camera_Path.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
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
constexpr float BULLET_CAM_LOOK_DOWN_SECONDS = 1.2f;    // once the bullet is there

bool IsSoundFlight( const Tovak_Message_BulletCam& xFlight )
{
    // A flight without length has no direction to normalise, and a NaN or infinite end point shows
    // up here as a distance that isn't finite.
    return std::isfinite( xFlight.GetDistance() ) && xFlight.GetDistance() > Tovak_BulletCamera::MINIMUM_DISTANCE / 2 &&
           xFlight.m_iPathType >= 0 && xFlight.m_iPathType < Path::NUMBER_OF_TYPES;
}
}

Tovak_ClientEntity_BulletCam::Tovak_ClientEntity_BulletCam()
{
    m_usClassification = TovakEntityClass_BulletCam;
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xClientProcessList, this );
    SetRenderableFlag( RENDERABLE_NEVER_FROZEN, true );
    // Without the shape the flight still runs; Render asks HasShape and then draws nothing.
    if ( const uint32_t uShapeID = Mireo_CalculateHashID( BULLET_SHAPE_NAME ); Mireo_Shape_System::GetShape( uShapeID ) )
        m_xBullet.SetShape( uShapeID );
    m_xBullet.SetFlag( Mireo_ShapeInstance::FLAG_NO_SHADOW, true );

    s_pxBulletCamInstance = this;
    s_bWorldStandsStill = true;
    // The shift is relative, so the destructor must add back exactly the amount taken here.
    Tovak_SpecialFX::ShiftLoopingSoundPitch( -BULLET_CAM_PITCH_DROP );
}

Tovak_ClientEntity_BulletCam::~Tovak_ClientEntity_BulletCam()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xClientProcessList, this );
    Tovak_SpecialFX::ShiftLoopingSoundPitch( BULLET_CAM_PITCH_DROP );
    // A newer camera may have taken over the pointer and the flag, and then they are its to clear.
    // The pitch is given back before this test because each instance shifted it once for itself.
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
    m_xCameraPosition = Path::GetPosition( m_fElapsed, true );
    m_fFieldOfView = Path::GetFieldOfView( m_fElapsed );
    m_xCameraDirection = GetLookPoint( xBullet ) - m_xCameraPosition;
    // Normalise hands back the length from before, so the distance to the look point is tested and
    // the vector made a unit one in a single call.
    if ( m_xCameraDirection.Normalise() < BULLET_CAM_LEAST_LOOK_DISTANCE )
        m_xCameraDirection = m_xFlight.GetDirection();
    SetPositionAndOrientation( m_xCameraPosition, Mireo_Platform_Maths::MatrixFromDirection( m_xCameraDirection ) );

    const Mireo_Matrix_3x3 xSpin = Mireo_Euler_3{ 0.0f, 0.0f, m_fElapsed * BULLET_CAM_SPIN }.ToMatrix();
    // The roll is about z, the axis the shape points along: after 0.1 seconds it is 2.5 radians.
    m_xBullet.SetPositionAndOrientation( xBullet, Mireo_Platform_Maths::MatrixFromDirection( m_xFlight.GetDirection() ) * xSpin );
}

// It follows the bullet, and then looks down to him as he falls.
Mireo_Vector_3 Tovak_ClientEntity_BulletCam::GetLookPoint( const Mireo_Vector_3& xBullet ) const
{
    const Tovak_ClientEntity_Human* const pxVictim = Tovak_ClientEntity_Human::FindByGuid( m_xFlight.m_iVictimGuid );
    // Runs from 0 at arrival to 1 when the look has reached the victim. With a flight of 1.5
    // seconds and 2.1 elapsed it is 0.6 / 1.2 = 0.5. Before arrival it is negative, and the bullet
    // itself is the look point.
    const float fSince = ( m_fElapsed - m_xFlight.GetFlightTime() ) / BULLET_CAM_LOOK_DOWN_SECONDS;
    return pxVictim && fSince > 0.0f
               ? xBullet + ( pxVictim->GetTargetPoint() - xBullet ) * Tovak_SmoothStep( std::min( fSince, 1.0f ) )
               : xBullet;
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
    // The order matters: CreatePath needs the flight, and FollowPath samples the path just made.
    // Following it at once gives the cameras a proper view before the first Process.
    m_xFlight = xFlight;
    m_xFlight.CreatePath();
    FollowPath();
}
