#include "SpecialFX/Mireo_Extended_Particle_System.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_Explosion.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator_Template.h"
#include "SpecialFX/Mireo_Extended_Particle_Rain_System.h"
#include "SpecialFX/Mireo_ProjectEffectHooks.h"

#include <algorithm>
#include <utility>

namespace
{
using Particle = Mireo_Extended_Particle;

// Metres from the camera.
constexpr float PARTICLES_NEAREST = 0.2f;
constexpr float PARTICLES_LEAST_DEPTH = 0.1f;
constexpr float PARTICLES_CULLING_DISTANCE = 400.0f;

constexpr float PARTICLES_LEAST_SINE = 0.0001f;

// Of the angle from the particle round to the camera, about the particle's axis; 0 where either lies on the axis.
float Particles_GetSineToCamera( const Particle& xParticle, const Mireo_Vector_3& xCamera )
{
    const auto fnAcross = [&]( const Mireo_Vector_3& xPoint ) {
        const Mireo_Vector_3 xOffset = xPoint - xParticle.m_xOrigin;
        return ( xOffset - xParticle.m_xAxis * Mireo_Vector_3::DotProduct( xOffset, xParticle.m_xAxis ) ).Normalised();
    };
    return Mireo_Vector_3::DotProduct( xParticle.m_xAxis,
                                       Mireo_Vector_3::CrossProduct( fnAcross( xParticle.m_xPosition ), fnAcross( xCamera ) ) );
}
}

// ---- Life ----

Mireo_Extended_Particle_System& Mireo_Extended_Particle_System::GetInstance()
{
    static Mireo_Extended_Particle_System s_xInstance;
    return s_xInstance;
}

Mireo_Extended_Particle_System::Mireo_Extended_Particle_System()
{
    for ( auto xAt = m_axPool.rbegin(); xAt != m_axPool.rend(); ++xAt )
        m_apxFree[m_iFree++] = &*xAt;
}

void Mireo_Extended_Particle_System::Initialise()
{
    GetInstance().m_iTextureID =
        Mireo_TextureManagement::FindOrAddTexture( "\\specialfx\\partclfx.tga", MIREO_TEXTURE_GROUP_PERMANENT );
    Mireo_TextureManagement::LoadTextures();
}

void Mireo_Extended_Particle_System::Reset()
{
    GetInstance().FreeAllParticles();
    Mireo_Extended_Particle::FinishAllGenerators();
    Mireo_Explosion::StopAllExplosions();
}

void Mireo_Extended_Particle_System::Shutdown()
{
    GetInstance().FreeAllParticles();
    GetInstance().m_iTextureID = 0;
}

// ---- The pool ----

Mireo_Extended_Particle* Mireo_Extended_Particle_System::TakeParticle()
{
    if ( m_iFree == 0 )
    {
        ++m_uRefusals;
        return nullptr;
    }
    Particle* const pxParticle = m_apxFree[--m_iFree];
    *pxParticle = {};
    return pxParticle;
}

void Mireo_Extended_Particle_System::ReturnParticle( Mireo_Extended_Particle* pxParticle )
{
    if ( !pxParticle || !MIREO_VERIFY( m_iFree < MAX_PARTICLES, "A particle was returned twice" ) )
        return;
    pxParticle->OnDeath();
    m_apxFree[m_iFree++] = pxParticle;
}

void Mireo_Extended_Particle_System::AddParticle( Mireo_Extended_Particle* pxParticle )
{
    if ( !pxParticle )
        return;
    if ( MIREO_VERIFY( m_iLive < MAX_PARTICLES, "Ran out of sorted particles" ) )
        m_apxLive[m_iLive++] = pxParticle;
    else
        ReturnParticle( pxParticle );
}

void Mireo_Extended_Particle_System::FreeAllParticles()
{
    while ( m_iLive > 0 )
        ReturnParticle( m_apxLive[--m_iLive] );
    m_iDrawn = 0;
}

// ---- A frame ----

void Mireo_Extended_Particle_System::Render()
{
    const float fSeconds = std::exchange( m_fFixedTimeStep, std::nullopt ).value_or( Mireo_Timers::GetGameFrameTime() );
    AdvanceParticles( fSeconds );

    for ( int iCamera = 0; iCamera < Mireo_Camera::GetNumberOfCameras(); ++iCamera )
    {
        Mireo_Camera::SetCurrentCamera( iCamera );
        if ( !Mireo_Camera::IsCameraActive() )
            continue;
        FillDrawList( iCamera );
        if ( m_iDrawn == 0 )
            continue;

        SortDrawList();
        TurnRotatingParticles( fSeconds );
        Mireo_PlatformRender::SetupCamera();
        BeginRender();
        DrawSortedParticles( GetDrawnParticles() );
        EndRender();
    }
}

void Mireo_Extended_Particle_System::AdvanceParticles( float fSeconds )
{
    for ( int iParticle = 0; iParticle < m_iLive; )
    {
        m_apxLive[iParticle]->Advance( fSeconds );
        if ( m_apxLive[iParticle]->IsDead() )
            ReturnParticle( std::exchange( m_apxLive[iParticle], m_apxLive[--m_iLive] ) );
        else
            ++iParticle;
    }
}

void Mireo_Extended_Particle_System::FillDrawList( int iCamera )
{
    m_iDrawn = Mireo_Extended_Particle_Rain_System::CollectDrops( m_apxDrawn.data(), m_afKeys.data(), MAX_DRAWN, iCamera );
    CollectVisible( GetLiveParticles(), m_apxDrawn.data(), m_afKeys.data(), m_iDrawn );
    if ( const auto pfnAddParticles = g_xProjectEffectHooks.m_pfnAddParticles )
        m_iDrawn = pfnAddParticles( m_apxDrawn.data(), m_afKeys.data(), m_iDrawn, iCamera );
}

float Mireo_Extended_Particle_System::GetCornerHalfAngle()
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    return std::atan( std::hypot( xCamera.m_fTanHalfFieldOfView, std::tan( xCamera.m_fVerticalHalfAngle ) ) );
}

void Mireo_Extended_Particle_System::CollectVisible( std::span<Mireo_Extended_Particle* const> apxParticles,
                                                     Mireo_Extended_Particle** ppxList, float* pfKeys, int& iCount,
                                                     int iCapacity )
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCurrentCamera();
    const Mireo_Vector_3 xForward = xCamera.m_xOrientation.GetColumn( 2 );
    const uint32_t uCameraFlag = Mireo_Camera::GetCurrentCameraBit() << Particle::CAMERA_MASK_SHIFT;
    const float fCornerAngle = GetCornerHalfAngle(), fSine = std::sin( fCornerAngle ), fCosine = std::cos( fCornerAngle );

    for ( Particle* const pxParticle : apxParticles )
    {
        if ( iCount >= iCapacity )
            return;
        const Mireo_Vector_3 xOffset = pxParticle->m_xPosition - xCamera.m_xPosition;
        const float fDepth = Mireo_Vector_3::DotProduct( xOffset, xForward );
        if ( !( pxParticle->m_uFlags & uCameraFlag ) || fDepth <= PARTICLES_LEAST_DEPTH )
            continue;

        const float fDistance = xOffset.Magnitude();
        const bool bTooFar = pxParticle->HasFlag( Particle::FLAG_DISTANCE_CULLED ) && fDistance >= PARTICLES_CULLING_DISTANCE;
        const bool bInView = fDistance * fDistance * fSine * fCosine < ( fDistance * fSine + pxParticle->GetSize() ) * fDepth;
        if ( fDistance > PARTICLES_NEAREST && !bTooFar && bInView )
        {
            ppxList[iCount] = pxParticle;
            pfKeys[iCount++] = fDistance;
        }
    }
}

// A Shell sort with Sedgewick's gaps, the largest key first.
void Mireo_Extended_Particle_System::SortDrawList()
{
    for ( const int iGap : { 929, 505, 209, 109, 41, 19, 5, 1 } )
    {
        for ( int iNext = iGap; iNext < m_iDrawn; ++iNext )
        {
            Particle* const pxParticle = m_apxDrawn[iNext];
            const float fKey = m_afKeys[iNext];
            int iPlace = iNext;
            for ( ; iPlace >= iGap && m_afKeys[iPlace - iGap] < fKey; iPlace -= iGap )
            {
                m_apxDrawn[iPlace] = m_apxDrawn[iPlace - iGap];
                m_afKeys[iPlace] = m_afKeys[iPlace - iGap];
            }
            m_apxDrawn[iPlace] = pxParticle;
            m_afKeys[iPlace] = fKey;
        }
    }
}

// Those on either side of their axis turn opposite ways, so that a column of smoke seems to roll outwards from every side.
void Mireo_Extended_Particle_System::TurnRotatingParticles( float fSeconds )
{
    const Mireo_Vector_3& xCamera = Mireo_Camera::GetCurrentCamera().m_xPosition;
    for ( Particle* const pxParticle : GetDrawnParticles() )
    {
        if ( !pxParticle->HasFlag( Particle::FLAG_ROTATES ) || pxParticle->HasFlag( Particle::FLAG_STRETCHED ) )
            continue;
        const float fSine = Particles_GetSineToCamera( *pxParticle, xCamera );
        if ( !( std::abs( fSine ) > PARTICLES_LEAST_SINE ) )
            continue;

        float fRate = pxParticle->m_pxTemplate->m_fSpin * fSine;
        if ( pxParticle->HasFlag( Particle::FLAG_SPIN_BY_SPEED ) )
            fRate *= pxParticle->m_xVelocity.Magnitude();
        pxParticle->m_ausAngles[Mireo_Camera::GetCurrentCameraIndex()] += Particle::ToAngleUnits( fRate * fSeconds );
    }
}
