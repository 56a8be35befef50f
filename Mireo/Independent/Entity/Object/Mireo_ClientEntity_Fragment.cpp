#include "Entity/Object/Mireo_ClientEntity_Fragment.h"

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Mireo_Entity_System.h"

namespace
{
constexpr float FRAGMENT_DEFAULT_LIFETIME = 3.0f; // seconds
constexpr float FRAGMENT_BOUNCE = 0.45f;
constexpr float FRAGMENT_DRAG = 2.0f; // the share of its speed that it loses in a second
constexpr float FRAGMENT_IMPACT_PUSH_SQUARED = 0.3f;
constexpr float FRAGMENT_REST_RISE = 0.8f;        // metres a second: a weaker rebound is its last
constexpr float FRAGMENT_FLOOR_PUSH_SHARE = 0.7f; // so much of a push must be upwards, or it has met a wall
}

Mireo_ClientEntity_Debris::Mireo_ClientEntity_Debris( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    SetPositionAndOrientation( xPosition, xOrientation );
    m_xShapeInstance.SetFlag( Mireo_ShapeInstance::FLAG_FIND_GROUND, true ); // or its shadow would fly with it
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xClientProcessList, this );
}

Mireo_ClientEntity_Debris::~Mireo_ClientEntity_Debris()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xClientProcessList, this );
}

void Mireo_ClientEntity_Debris::Render()
{
    m_xShapeInstance.SetPositionAndOrientation( GetPosition(), GetOrientation() );
    m_xShapeInstance.Render();
}

void Mireo_ClientEntity_Debris::FadeWith( float fSecondsLeft )
{
    if ( fSecondsLeft > 0.0f )
        m_xShapeInstance.m_fAlpha = std::min( fSecondsLeft, 1.0f );
    else
        MarkForDeletion();
}

Mireo_ClientEntity_AnimatedFragments::Mireo_ClientEntity_AnimatedFragments( uint32_t uSkinID, uint32_t uAnimID,
                                                                            const Mireo_Vector_3& xPosition,
                                                                            const Mireo_Matrix_3x3& xOrientation )
    : Mireo_ClientEntity_Debris( xPosition, xOrientation )
{
    m_xShapeInstance.SetSkinAndAnimation( uSkinID, uAnimID, 0, 0.0f );
}

void Mireo_ClientEntity_AnimatedFragments::Process()
{
    const Mireo_Animation* const pxAnimation = m_xShapeInstance.GetAnimation();
    if ( !pxAnimation || pxAnimation->GetPrimaryAnimationHash() == 0 )
        m_fFadeTimer = 0.0f;
    else if ( pxAnimation->GetAnimationTime() == 1.0f )
        m_fFadeTimer -= Mireo_Timers::GetGameFrameTime();
    FadeWith( m_fFadeTimer );
}

Mireo_ClientEntity_Fragment::Mireo_ClientEntity_Fragment( uint32_t uShapeID, const Mireo_Vector_3& xPosition,
                                                          const Mireo_Matrix_3x3& xOrientation, const Mireo_Vector_3& xVelocity,
                                                          float fSpinRange, float fLifetime )
    : Mireo_ClientEntity_Debris( xPosition, xOrientation ), m_xAngles( Mireo_Euler_3::FromMatrix( xOrientation ) ),
      m_xVelocity( xVelocity ), m_fLifetime( fLifetime )
{
    for ( int iAxis = 2; iAxis >= 0; --iAxis )
        m_xSpin[iAxis] = ( Mireo_Platform_Maths::RandomUnit() - 0.5f ) * 2.0f * fSpinRange;
    m_xShapeInstance.SetShape( uShapeID );
}

void Mireo_ClientEntity_Fragment::Process()
{
    const float fSeconds = Mireo_Timers::GetGameFrameTime();
    if ( m_bFlying )
        Fly( fSeconds );
    m_fLifetime -= fSeconds;
    FadeWith( m_fLifetime );
}

void Mireo_ClientEntity_Fragment::Fly( float fSeconds )
{
    m_xVelocity.y += Mireo_Dynamics_System::s_fGravity * fSeconds;
    const Mireo_Vector_3 xVelocityBefore = m_xVelocity;
    Mireo_Vector_3 xPosition = GetLastReportedPosition();
    Mireo_Dynamics_System::MovePointThisFrame( xPosition, m_xVelocity, FRAGMENT_BOUNCE );

    const float fSpeed = m_xVelocity.Magnitude();
    if ( const Mireo_Vector_3 xPush = m_xVelocity - xVelocityBefore; xPush.MagnitudeSquared() >= FRAGMENT_IMPACT_PUSH_SQUARED )
        OnImpact( xPush );
    m_xVelocity -= m_xVelocity * ( FRAGMENT_DRAG * fSeconds );

    const Mireo_Vector_3 xTurn = m_xSpin * ( fSpeed * fSeconds );
    m_xAngles = { m_xAngles.x + xTurn.x, m_xAngles.y + xTurn.y, m_xAngles.z + xTurn.z };
    SetPositionAndOrientation( xPosition, m_xAngles.ToMatrix() );
}

void Mireo_ClientEntity_Fragment::OnImpact( const Mireo_Vector_3& xPush )
{
    OnBounce();
    if ( m_xVelocity.y <= -FRAGMENT_REST_RISE || xPush.y >= -FRAGMENT_FLOOR_PUSH_SHARE * xPush.Magnitude() )
        return;

    m_xSpin = m_xVelocity = {};
    m_bFlying = false;
}

Mireo_ClientEntity_DefaultFragment::Mireo_ClientEntity_DefaultFragment( uint32_t uShapeID, const Mireo_Vector_3& xPosition,
                                                                        const Mireo_Matrix_3x3& xOrientation,
                                                                        const Mireo_Vector_3& xVelocity )
    : Mireo_ClientEntity_Fragment( uShapeID, xPosition, xOrientation, xVelocity, Mireo_Maths::Deg360, FRAGMENT_DEFAULT_LIFETIME )
{
}
