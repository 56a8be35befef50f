/*
 * Draws drifting smoke by lending a fixed pool of particles to whichever puffs a camera can see.
 * All state sits in one static struct: the settings, the volumes and the pool, which exists only
 * while smoke is enabled. AddParticles runs for a camera, marks the volumes in its view as seen
 * and fills the draw list. Update then stirs and turns just the marked volumes and clears the
 * marks, so smoke that no camera has drawn since the last update stands still. Reset has to come
 * before another level's volumes are loaded.
 */
#include "SpecialFX/Tovak_SFX_Env_Smoke.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Tovak_ClientEntity_Actor.h"
#include "Rendering/Mireo_Module_System.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator_Template.h"
#include "SpecialFX/Mireo_Extended_Particle_System.h"
#include "SpecialFX/Tovak_SmokeVolume.h"

namespace
{
constexpr float SMOKE_STIRRING_SPEED = 1.0f; // metres a second
constexpr float SMOKE_LIFT = 0.45f;          // of a puff's size, above its cell
constexpr float SMOKE_NEAREST = 0.2f, SMOKE_LEAST_AHEAD = 0.1f;

struct Tovak_SmokeState
{
    bool m_bEnabled = false;
    float m_fStrength = 0.2f;
    Mireo_Colour m_xColour;
    Tovak_SFX_Env_Smoke::Distances m_xDistances;
    std::vector<Tovak_SmokeVolume> m_axVolumes;
    std::vector<Mireo_Extended_Particle*> m_apxParticles;
    int m_iPuffsDrawn = 0;
};

Tovak_SmokeState s_xSmoke;

void Smoke_CreateParticles()
{
    using Particle = Mireo_Extended_Particle;
    const auto* const pxTemplate = Particle::GetGeneratorTemplateByID( Tovak_SFX_Env_Smoke::GENERATOR_TEMPLATE );
    // A pool that already exists is kept as it is, so enabling twice creates nothing more.
    if ( !s_xSmoke.m_apxParticles.empty() || !MIREO_VERIFY( pxTemplate, "Unexpected NULL pointer" ) )
        return;

    while ( s_xSmoke.m_apxParticles.size() < Tovak_SFX_Env_Smoke::MAX_PARTICLES )
    {
        Particle* const pxParticle = Particle::CreateParticle( pxTemplate );
        // The pool may end up smaller than the maximum. AddParticles therefore goes by its real
        // size.
        if ( !pxParticle )
            break;
        pxParticle->m_fInitialLife = pxParticle->m_fLifeLeft = Mireo_Maths::LargeFloat;
        pxParticle->m_fStartSize = pxTemplate->m_fStartSize;
        pxParticle->m_eFadePhase = Particle::STEADY;
        pxParticle->m_uFlags &= ~( Particle::FLAG_SIZE_OVER_LIFE | Particle::FLAG_UPRIGHT );
        pxParticle->m_uFlags |= Particle::FLAG_ROTATES;
        s_xSmoke.m_apxParticles.push_back( pxParticle );
    }
}

void Smoke_ReleaseParticles()
{
    for ( Mireo_Extended_Particle* pxParticle : s_xSmoke.m_apxParticles )
        Mireo_Extended_Particle_System::GetInstance().ReturnParticle( pxParticle );
    // The pointers must go once the particles are returned, or AddParticles would write to
    // particles that are no longer ours.
    s_xSmoke.m_apxParticles.clear();
}

// Works on the current camera, which AddParticles sets beforehand. The volume isn't const because
// the module search is given its hint to update.
bool Smoke_IsInView( Tovak_SmokeVolume& xVolume )
{
    const float fDraw = s_xSmoke.m_xDistances.m_fDraw;
    return xVolume.m_fStrength > 0.0f &&
           Mireo_Platform_Maths::DistanceSquaredToBox( xVolume.m_xBox, Mireo_Camera::GetCurrentCamera().m_xPosition ) <=
               fDraw * fDraw &&
           Mireo_Module_System::FindModuleOfBox( xVolume.m_xBox, &xVolume.m_iModuleHint ) &&
           Mireo_Module_System::IsSphereInCameraFrustum( xVolume.m_xCentre, xVolume.m_fRadius );
}

// The cone round the current camera's view.
struct Tovak_SmokeView
{
    bool Shows( const Mireo_Vector_3& xOffset, float fSize ) const
    {
        const float fDistance = xOffset.Magnitude(), fAhead = Mireo_Vector_3::DotProduct( xOffset, m_xAhead );
        // Divided through, this asks that the cosine of the puff's angle off the axis exceed
        // m_fCosine * d * m_fSine / ( d * m_fSine + fSize ), d being the distance. Size 0 leaves
        // the plain cone, and a larger puff widens it. With sine 0.6, cosine 0.8, distance 10 and
        // size 2 the limit is 0.8 * 6 / 8 = 0.6, about 53 degrees and not 37.
        return fDistance > SMOKE_NEAREST && fAhead > SMOKE_LEAST_AHEAD &&
               fDistance * fDistance * m_fSine * m_fCosine < fAhead * ( fDistance * m_fSine + fSize );
    }

    // These initialisers read the current camera, so a view must be made after that camera is set.
    Mireo_Vector_3 m_xEye = Mireo_Camera::GetCurrentCamera().m_xPosition;
    Mireo_Vector_3 m_xAhead = Mireo_Camera::GetCurrentCamera().m_xOrientation.GetColumn( 2 );
    float m_fSine = std::sin( Mireo_Extended_Particle_System::GetCornerHalfAngle() );
    float m_fCosine = std::cos( Mireo_Extended_Particle_System::GetCornerHalfAngle() );
};

// False when it can't be seen.
bool Smoke_PlacePuff( Mireo_Extended_Particle& xParticle, const Tovak_SmokeVolume& xVolume, uint32_t uCell,
                      const Tovak_SmokeView& xView )
{
    xParticle.m_xPosition = xVolume.GetPuffPosition( uCell );
    Mireo_Colour xColour = s_xSmoke.m_xColour;
    xColour.m_fAlpha = std::min( xVolume.m_fStrength, 1.0f ) *
                       s_xSmoke.m_xDistances.GetOpacity( ( xParticle.m_xPosition - xView.m_xEye ).Magnitude() );
    // Opacity is taken from the puff's own position, before this shift; the view test uses the
    // shifted one.
    xParticle.m_xPosition.y -= SMOKE_LIFT * xParticle.m_fStartSize;
    if ( xColour.m_fAlpha <= 0.0f || !xView.Shows( xParticle.m_xPosition - xView.m_xEye, xParticle.m_fStartSize ) )
        return false;

    xParticle.m_uMiddleColour = xColour.ToARGB();
    xParticle.m_ausAngles.fill( Mireo_Extended_Particle::ToAngleUnits( xVolume.m_axPuffs[uCell].m_fAngle ) );
    return true;
}
}

float Tovak_SFX_Env_Smoke::Distances::GetOpacity( float fDistance ) const
{
    // With the default distances, 3 m gives 1 / 3, 20 m gives 1 and 35 m gives 5 / 10. Where the
    // two fades overlap, the outer one decides. A width of 0 is never divided by, since the
    // distances left to both limits are above 0 here.
    if ( !( fDistance > m_fNear && fDistance < m_fDraw ) )
        return 0.0f;
    if ( m_fDraw - fDistance < m_fFadeOutWidth )
        return ( m_fDraw - fDistance ) / m_fFadeOutWidth;
    return fDistance - m_fNear < m_fFadeInWidth ? ( fDistance - m_fNear ) / m_fFadeInWidth : 1.0f;
}

void Tovak_SFX_Env_Smoke::Reset()
{
    // Must precede the assignment, which would drop the pointers without returning the particles.
    Smoke_ReleaseParticles();
    s_xSmoke = {};
}

void Tovak_SFX_Env_Smoke::Restart()
{
    Smoke_ReleaseParticles();
    SetEnabled( s_xSmoke.m_bEnabled );
    // Undoes what SetVolumeStrength changed, as that leaves the common strength alone.
    SetStrength( s_xSmoke.m_fStrength );
}

void Tovak_SFX_Env_Smoke::SetDistances( const Distances& xDistances )
{
    s_xSmoke.m_xDistances = xDistances;
}

void Tovak_SFX_Env_Smoke::SetEnabled( bool bEnabled )
{
    s_xSmoke.m_bEnabled = bEnabled;
    if ( bEnabled )
        Smoke_CreateParticles();
    else
        Smoke_ReleaseParticles();
}

void Tovak_SFX_Env_Smoke::SetProperties( float fStrength, float fRed, float fGreen, float fBlue )
{
    SetStrength( fStrength );
    SetColour( fRed, fGreen, fBlue );
}

void Tovak_SFX_Env_Smoke::LoadVolumes( Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( s_xSmoke.m_axVolumes.empty(), "Sanity check" );
    xBody.CountedArray( s_xSmoke.m_axVolumes );
    for ( Tovak_SmokeVolume& xVolume : s_xSmoke.m_axVolumes )
    {
        // One puff for each cell height, so that a cell's number indexes both arrays.
        xVolume.m_axPuffs.resize( xVolume.m_afHeights.size() );
        for ( Tovak_SmokeVolume::Puff& xPuff : xVolume.m_axPuffs )
            xPuff.m_fAngle = Mireo_Platform_Maths::RandomUnit() * Mireo_Maths::Pi;
    }
    // SetProperties came earlier in the chunk and had no volumes to reach, so its strength is
    // handed on here.
    SetStrength( s_xSmoke.m_fStrength );
}

void Tovak_SFX_Env_Smoke::SetStrength( float fStrength )
{
    s_xSmoke.m_fStrength = fStrength;
    for ( Tovak_SmokeVolume& xVolume : s_xSmoke.m_axVolumes )
        xVolume.m_fStrength = fStrength;
}

void Tovak_SFX_Env_Smoke::SetColour( float fRed, float fGreen, float fBlue )
{
    s_xSmoke.m_xColour = { std::clamp( fRed, 0.0f, 1.0f ), std::clamp( fGreen, 0.0f, 1.0f ), std::clamp( fBlue, 0.0f, 1.0f ) };
}

void Tovak_SFX_Env_Smoke::SetVolumeStrength( uint32_t uVolumeID, float fStrength )
{
    const auto xVolume = std::ranges::find( s_xSmoke.m_axVolumes, uVolumeID, &Tovak_SmokeVolume::m_uID );
    if ( xVolume != s_xSmoke.m_axVolumes.end() )
        xVolume->m_fStrength = fStrength;
}

void Tovak_SFX_Env_Smoke::Update()
{
    if ( !s_xSmoke.m_bEnabled )
        return;

    // Must come before the loop below: Stir skips volumes that aren't marked as seen, and the loop
    // clears the marks.
    Tovak_ClientEntity_Actor::s_xActorList.ForEach( []( const Tovak_ClientEntity_Actor& xActor ) {
        if ( xActor.GetVelocityPerSecond().Magnitude() > SMOKE_STIRRING_SPEED )
            Stir( xActor.GetPosition() );
    } );
    for ( Tovak_SmokeVolume& xVolume : s_xSmoke.m_axVolumes )
    {
        if ( std::exchange( xVolume.m_bSeen, false ) )
            xVolume.Turn( Mireo_Timers::GetGameFrameTime() );
    }
}

void Tovak_SFX_Env_Smoke::Stir( const Mireo_Vector_3& xPoint )
{
    for ( Tovak_SmokeVolume& xVolume : s_xSmoke.m_axVolumes )
    {
        if ( xVolume.m_bSeen )
            xVolume.Stir( xPoint );
    }
}

int Tovak_SFX_Env_Smoke::AddParticles( Mireo_Extended_Particle** ppxList, float* pfDistances, int iRoom, int iCamera )
{
    // A reference to the stored count, so it is reset even when the method returns early, and it
    // follows each puff placed.
    int& iPlaced = s_xSmoke.m_iPuffsDrawn = 0;
    // Every call starts again at the pool's first particle and overwrites it, so one camera's list
    // must be used before the next call.
    iRoom = std::min( iRoom, static_cast<int>( s_xSmoke.m_apxParticles.size() ) );
    if ( iRoom <= 0 )
        return 0;

    Mireo_Camera::SetCurrentCamera( iCamera );
    const Tovak_SmokeView xView;
    for ( Tovak_SmokeVolume& xVolume : s_xSmoke.m_axVolumes )
    {
        // Once the room is used up, the remaining volumes aren't marked as seen either.
        if ( iPlaced == iRoom || !Smoke_IsInView( xVolume ) )
            continue;

        xVolume.m_bSeen = true;
        xVolume.ForEachPuffNear( xView.m_xEye, s_xSmoke.m_xDistances.m_fDraw, [&]( uint32_t uCell ) {
            // The walk goes on after the room is gone, so this test keeps the index within the
            // pool and the list. A puff that can't be seen doesn't advance the count, and the next
            // one reuses its particle.
            if ( iPlaced == iRoom || !Smoke_PlacePuff( *s_xSmoke.m_apxParticles[iPlaced], xVolume, uCell, xView ) )
                return;
            ppxList[iPlaced] = s_xSmoke.m_apxParticles[iPlaced];
            pfDistances[iPlaced] = ( ppxList[iPlaced]->m_xPosition - xView.m_xEye ).Magnitude();
            ++iPlaced;
        } );
    }
    return iPlaced;
}

std::span<const Tovak_SmokeVolume> Tovak_SFX_Env_Smoke::GetVolumes()
{
    return s_xSmoke.m_axVolumes;
}

int Tovak_SFX_Env_Smoke::GetNumberOfPuffsDrawn()
{
    return s_xSmoke.m_iPuffsDrawn;
}
