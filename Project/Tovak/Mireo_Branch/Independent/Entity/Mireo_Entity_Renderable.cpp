/*
 * Keeps the place of a drawable entity and hands it out through a cache that is refreshed at most
 * once a frame. With an interpolator, new samples go into it and the getters fetch from it on
 * demand; without one, the cache itself is the truth. Position and velocity share one frame stamp
 * and orientation has its own, and a stamp equal to the current frame means that the cached value
 * stands. The getters are const but still write to the cache.
 */
#include "Entity/Mireo_Entity_Renderable.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Mireo_Entity_System.h"

Mireo_Entity_Renderable::Mireo_Entity_Renderable()
{
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xRenderableEntities, this );
}

Mireo_Entity_Renderable::~Mireo_Entity_Renderable()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xRenderableEntities, this );
}

void Mireo_Entity_Renderable::SetPositionAndOrientation( const Mireo_Vector_3& xPosition, const Mireo_Matrix_3x3& xOrientation )
{
    // The interpolator is reset too, or the next frame's refresh would bring the old path back.
    if ( m_xPosAndOriInterpolator )
        m_xPosAndOriInterpolator->Reset( xPosition, xOrientation );

    // Stamping both makes the new place hold for the rest of this frame, and lets a standstill of
    // the world keep it.
    m_iPositionFrame = m_iOrientationFrame = Mireo_Timers::GetFrameCounter();
    m_xCachedPosition = xPosition;
    m_xCachedOrientation = xOrientation;
    m_xCachedVelocity = {};
}

void Mireo_Entity_Renderable::SetNewPositionAndOrientation( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation,
                                                            float fTime )
{
    // Without an interpolator the time has no use: the place applies at once.
    if ( !m_xPosAndOriInterpolator )
    {
        m_xCachedPosition = xPosition;
        m_xCachedOrientation = xOrientation.ToMatrix();
        SetRenderableFlag( RENDERABLE_MOVING, false );
        return;
    }

    // The cache is not touched, so a getter that has already refreshed in this frame goes on
    // giving the old place until the next.
    m_xPosAndOriInterpolator->AddSample( xPosition, xOrientation, fTime );
    const bool bMoving = HasRenderableFlag( RENDERABLE_ALWAYS_MOVING ) || m_xPosAndOriInterpolator->IsMoving();
    // Called only when the answer changes, not for each sample.
    if ( bMoving != HasRenderableFlag( RENDERABLE_MOVING ) )
        SetEntityCurrentlyMoving( bMoving );
}

void Mireo_Entity_Renderable::AddInterpolationSample( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation,
                                                      const Mireo_Vector_3& xVelocity, float fTime )
{
    if ( MIREO_VERIFY( m_xPosAndOriInterpolator, "no interpolator - object can't move" ) )
        m_xPosAndOriInterpolator->ResetMoving( xPosition, xOrientation, xVelocity, fTime );
}

void Mireo_Entity_Renderable::SetOrientationForThisFrame( const Mireo_Matrix_3x3& xOrientation )
{
    // The stamp keeps GetOrientation from asking the interpolator in this frame. In the next it
    // asks again, unless the world stands still; without an interpolator the orientation stays.
    m_iOrientationFrame = Mireo_Timers::GetFrameCounter();
    m_xCachedOrientation = xOrientation;
}

void Mireo_Entity_Renderable::SetTimeLagType( Mireo_TimeLagType eType )
{
    if ( MIREO_VERIFY( m_xPosAndOriInterpolator, "m_pxPosAndOriInterpolator" ) )
        m_xPosAndOriInterpolator->SetTimeLagType( eType );
}

void Mireo_Entity_Renderable::SetRenderableFlag( RenderableFlags eFlag, bool bOn )
{
    // The other flags are kept: from 5, setting 2 gives 7, and clearing 4 gives 1.
    m_ucRenderableFlags = static_cast<uint8_t>( bOn ? m_ucRenderableFlags | eFlag : m_ucRenderableFlags & ~eFlag );
}

// True when the caller is to ask the interpolator now.
bool Mireo_Entity_Renderable::BeginRefresh( int& iRefreshedInFrame, bool bFreezes ) const
{
    const int iFrame = Mireo_Timers::GetFrameCounter();
    // A standstill keeps a value that was fetched before, but one never fetched is still let
    // through once. If the last refresh was in frame 100 and the world stops until 130, the stamp
    // stays at 100, and the first call in 130 refreshes.
    const bool bFrozen = s_bWorldStandsStill && bFreezes && iRefreshedInFrame != NEVER_REFRESHED;
    if ( !m_xPosAndOriInterpolator || iRefreshedInFrame == iFrame || bFrozen )
        return false;

    // The stamp is set before the value is fetched, so a caller that gets true must fetch it, or
    // the old value passes for new all frame.
    iRefreshedInFrame = iFrame;
    return true;
}

void Mireo_Entity_Renderable::RefreshPosition( bool bFreezes ) const
{
    if ( BeginRefresh( m_iPositionFrame, bFreezes ) )
        m_xPosAndOriInterpolator->GetPositionAndVelocity( m_xCachedPosition, m_xCachedVelocity );
}

const Mireo_Vector_3& Mireo_Entity_Renderable::GetPosition() const
{
    // The result refers to the cache, so a later refresh changes it under the caller; copy it to
    // keep it.
    RefreshPosition( !HasRenderableFlag( RENDERABLE_NEVER_FROZEN ) );
    return m_xCachedPosition;
}

const Mireo_Matrix_3x3& Mireo_Entity_Renderable::GetOrientation() const
{
    if ( BeginRefresh( m_iOrientationFrame, true ) )
        m_xPosAndOriInterpolator->GetOrientation( m_xCachedOrientation );
    return m_xCachedOrientation;
}

Mireo_Vector_3 Mireo_Entity_Renderable::GetVelocity() const
{
    // Velocity freezes even for an entity whose position never does.
    RefreshPosition( true );
    return m_xPosAndOriInterpolator ? m_xCachedVelocity : Mireo_Vector_3{};
}

Mireo_Vector_3 Mireo_Entity_Renderable::GetAngularVelocity() const
{
    // Asked afresh at each call: neither the frame stamp nor a standstill applies.
    return m_xPosAndOriInterpolator ? m_xPosAndOriInterpolator->GetAngularVelocity() : Mireo_Vector_3{};
}

Mireo_Vector_3 Mireo_Entity_Renderable::GetLastReportedPosition() const
{
    // The newest sample, not the interpolated place that GetPosition gives; the cache is left
    // alone.
    return m_xPosAndOriInterpolator ? m_xPosAndOriInterpolator->GetLatestPosition() : m_xCachedPosition;
}

Mireo_Quat Mireo_Entity_Renderable::GetLastReportedOrientationQuat() const
{
    // The cache holds only a matrix, so without an interpolator the result is the identity and not
    // the real orientation. The matrix version below serves both cases.
    if ( !MIREO_VERIFY(
             m_xPosAndOriInterpolator,
             "can't return last reported orient quat for non-moving objects. Use GetLastReportedOrientationMatrix()" ) )
        return MIREO_IDENTITY_QUAT;
    return m_xPosAndOriInterpolator->GetLatestOrientation();
}

Mireo_Matrix_3x3 Mireo_Entity_Renderable::GetLastReportedOrientationMatrix() const
{
    return m_xPosAndOriInterpolator ? m_xPosAndOriInterpolator->GetLatestOrientation().ToMatrix() : m_xCachedOrientation;
}
