// A vehicle's dust, exhaust and fire.

#include "Entity/Dynamic/Vehicle/Tovak_ClientEntity_Vehicle.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "Core/Mireo_Timers.h"
#include "SpecialFX/Mireo_Explosion.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator.h"
#include "SpecialFX/Mireo_Particle.h"
#include "SpecialFX/Tovak_SpecialFX.h"
#include "Weapons/Tovak_Attachment.h"

namespace
{
constexpr float VEHICLE_DUSTY_SPEED = 1.0f; // metres a second

constexpr int VEHICLE_BODY_FLAME = 4179;
constexpr float VEHICLE_SHORTEST_FLAME_PAUSE = 0.5f, VEHICLE_LONGEST_FLAME_PAUSE = 0.7f; // seconds

// The id is cleared before the lookup, so a second call finds nothing to kill, and an effect that
// has already ended does no harm.
void Vehicle_KillEffect( uint32_t& uEffect )
{
    if ( Mireo_ParticleEffect* const pxEffect = Mireo_Particle::FindEffect( std::exchange( uEffect, MIREO_NO_EFFECT ) ) )
        pxEffect->Kill();
}
}

void Tovak_ClientEntity_Vehicle::UpdateGenerators()
{
    // This runs with each drawn frame, so a vehicle that is shown again gets new generators by
    // itself.
    if ( IsDead() || IsHidden() )
        return KillGenerators();

    // Below 1 metre a second, and so for any negative speed too, the dust is switched off but its
    // generator is kept. The exhausts run even when standing.
    UpdateGenerator( m_auGenerators[0], m_xPresentation.m_uTrail, "trail1", m_fSpeed >= VEHICLE_DUSTY_SPEED );
    UpdateGenerator( m_auGenerators[1], m_xPresentation.m_uTrail, "trail2", m_fSpeed >= VEHICLE_DUSTY_SPEED );
    UpdateGenerator( m_auGenerators[2], m_xPresentation.m_uExhaust, "exhaust1", true );
    UpdateGenerator( m_auGenerators[3], m_xPresentation.m_uExhaust, "exhaust2", true );
}

// Makes the effect if there is none, then moves it to its marker. A template of 0 or a missing
// marker leaves everything as it was.
void Tovak_ClientEntity_Vehicle::UpdateGenerator( uint32_t& uEffect, uint32_t uTemplate, const char* szMarker, bool bOn ) const
{
    Mireo_Vector_3 xPosition;
    Mireo_Matrix_3x3 xOrientation;
    if ( uTemplate == 0 || !FindMarker( szMarker, xPosition, &xOrientation ) )
        return;

    // Looked up by id each time, as the effect may have ended since the last frame.
    Mireo_ParticleEffect* pxEffect = Mireo_Particle::FindEffect( uEffect );
    if ( !pxEffect )
    {
        auto* const pxNew = Mireo_Extended_Particle_Generator::Create(
            Mireo_Extended_Particle::GetGeneratorTemplateByID( uTemplate ), xPosition, xOrientation.GetColumn( 2 ) );
        if ( !pxNew )
            return;
        // It must outlive its pauses, so that SetActive can switch the same effect on again.
        pxNew->m_bDiesWhenFinished = false;
        pxEffect = pxNew;
        uEffect = pxNew->m_uId;
    }
    pxEffect->SetPosition( xPosition );
    pxEffect->SetDirection( xOrientation.GetColumn( 2 ) );
    // Opposite to the way it drives: at 5 metres a second, the effect gets 5 backwards.
    pxEffect->SetVelocity( GetOrientation().GetColumn( 2 ) * -m_fSpeed );
    pxEffect->SetActive( bOn );
}

void Tovak_ClientEntity_Vehicle::KillGenerators()
{
    std::ranges::for_each( m_auGenerators, Vehicle_KillEffect );
}

void Tovak_ClientEntity_Vehicle::StartBurning()
{
    Mireo_Vector_3 xSmoke;
    // Nothing is drawn while it burns or is hidden, so UpdateFire may ask every frame.
    const int iTemplate = m_bBurning || IsHidden() ? 0 : GetBurningExplosionId();
    if ( iTemplate == 0 || !FindMarker( "smoke", xSmoke ) )
        return;

    // Set even if no explosion comes back; it isn't tried again until StopBurning clears this.
    m_bBurning = true;
    if ( const Mireo_Explosion* const pxFire = Tovak_SpecialFX::CreateExplosion( xSmoke, iTemplate, MIREO_EFFECT_UPWARDS, true ) )
        m_uBurningEffect = pxFire->m_uId;
}

// It starts with the blast, and the wreck settles only then. Until the model has been posed it has no markers, and a cutscene puts
// the fire out: so a wreck asks for it again.
void Tovak_ClientEntity_Vehicle::UpdateFire()
{
    // The second test holds only once the type is its own death model, that is, when the wreck's
    // type has arrived.
    if ( IsDead() && Tovak_Animation_Vehicle::GetDeathModel( m_iVehicleType, TOVAK_VEHICLE_DEATH_FRONT ) == m_iVehicleType )
        StartBurning();

    Mireo_ParticleEffect* const pxFire =
        m_uBurningEffect != MIREO_NO_EFFECT ? Mireo_Particle::FindEffect( m_uBurningEffect ) : nullptr;
    if ( Mireo_Vector_3 xSmoke; pxFire && FindMarker( "smoke", xSmoke ) )
        pxFire->SetPosition( xSmoke );
}

// An explosion takes its generators along. Whoever is shown again burns again.
void Tovak_ClientEntity_Vehicle::StopBurning()
{
    m_bBurning = false;
    Vehicle_KillEffect( m_uBurningEffect );
}

void Tovak_ClientEntity_Vehicle::UpdateEscapeFire()
{
    // Both bits are masked but only escaping may be left: a driver who has burnt out gives no more
    // flames.
    const bool bBurns = ( m_xVehicleStateFlags & ( TOVAK_VEHICLE_ESCAPING | TOVAK_VEHICLE_BURNT_OUT ) ) == TOVAK_VEHICLE_ESCAPING;
    const Mireo_Animation* const pxDriver = bBurns && !IsHidden() ? GetLinkedPassenger( TOVAK_DRIVERS_SEAT ) : nullptr;
    if ( !pxDriver )
        return;
    // The timer runs only while his body is there. It starts at 0, so the first frame that takes
    // any time lights him at once.
    m_fEscapeFireTimer -= Mireo_Timers::GetGameFrameTime();
    if ( m_fEscapeFireTimer >= 0.0f )
        return;
    // Set before the marker is sought, so a model without one is asked again only after the pause.
    m_fEscapeFireTimer = Mireo_Maths::RandomFloatInRange( VEHICLE_SHORTEST_FLAME_PAUSE, VEHICLE_LONGEST_FLAME_PAUSE );

    Mireo_Vector_3 xHatch;
    Mireo_Matrix_3x3 xOrientation;
    if ( !FindMarker( "escape", xHatch, &xOrientation ) )
        return;
    for ( int iPoint = 0; iPoint < TOVAK_NUM_GORE_POINTS; ++iPoint )
    {
        // The points are relative to his body, so the hatch turns and moves them: with an unturned
        // hatch at (10, 2, 5), a point at (0, 1, 0) burns at (10, 3, 5). Points that he lacks are
        // passed over.
        if ( Mireo_Vector_3 xOnBody; pxDriver->GetMarkerPointPosition( Tovak_Attachment::GetGorePointName( iPoint ), &xOnBody ) )
            Mireo_Explosion::Create( Mireo_Explosion::GetTemplateByID( VEHICLE_BODY_FLAME ), xHatch + xOrientation * xOnBody,
                                     MIREO_EFFECT_UPWARDS );
    }
}
