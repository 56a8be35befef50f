// Explosions and particle generators.

#include "Driver/Driver.h"

#include "Camera/Mireo_Camera.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Object/Mireo_ClientEntity_Effect.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "SpecialFX/Mireo_Explosion.h"
#include "SpecialFX/Mireo_Extended_Particle.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator.h"
#include "SpecialFX/Mireo_Extended_Particle_System.h"
#include "SpecialFX/Mireo_Particle.h"
#include "SpecialFX/Tovak_SpecialFX.h"

namespace
{
Mireo_Extended_Particle_System& GetParticles()
{
    return Mireo_Extended_Particle_System::GetInstance();
}

int CountFlashes()
{
    int iFlashes = 0;
    Mireo_Particle::ForEach<Mireo_Explosion>( [&]( const Mireo_Explosion& x ) { iFlashes += x.GetLight() != nullptr; } );
    return iFlashes;
}

// An estimate: as if none were stretched, hidden, or partly outside the picture.
double CountBlendedScreens()
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCamera( 0 );
    double fScreens = 0.0;
    for ( const Mireo_Extended_Particle* const pxParticle : GetParticles().GetDrawnParticles() )
    {
        const float fWidth =
            pxParticle->GetSize() * xCamera.m_fProjectionScale / xCamera.ToCameraSpace( pxParticle->m_xPosition ).z;
        fScreens += std::min( fWidth * fWidth * Mireo_PlatformRender::GetScreenAspect(), 1.0f );
    }
    return fScreens;
}

const bool s_bCounted = Driver::AddCounter( "effects", [] { return Mireo_Particle::GetNumberOfEffects(); } ) &&
                        Driver::AddCounter( "particles", [] { return GetParticles().GetLiveParticles().size(); } ) &&
                        Driver::AddCounter( "particles drawn", [] { return GetParticles().GetDrawnParticles().size(); } ) &&
                        Driver::AddCounter( "particle screens", CountBlendedScreens ) &&
                        Driver::AddCounter( "flashes", CountFlashes );

Mireo_EffectRecord TakeEffect( Driver_Arguments& xArguments )
{
    return { static_cast<uint32_t>( xArguments.Int() ), xArguments.Vector(),
             xArguments.HasMore() ? xArguments.Vector().Normalised() : MIREO_EFFECT_UPWARDS };
}
}

DRIVER_WORD( "effect", "ID X Y Z [DX DY DZ]", "an explosion of that template, with its sound; it only shows" )
{
    const auto [uID, xPosition, xDirection] = TakeEffect( xArguments );
    if ( !Tovak_SpecialFX::CreateExplosion( xPosition, static_cast<int>( uID ), xDirection, true ) )
        throw Driver_Failure( "there is no such template, or no room" );
}

DRIVER_WORD( "particles", "ID X Y Z [DX DY DZ]", "a particle generator of that template" )
{
    if ( !Mireo_Extended_Particle_Generator::CreateFromRecord( TakeEffect( xArguments ) ) )
        throw Driver_Failure( "there is no such template, or no room" );
}

DRIVER_WORD( "every effect", "X Y Z", "each template of an explosion and of a generator plays there for a moment" )
{
    constexpr uint32_t BEYOND_ALL_TEMPLATES = 0x2000;
    const Mireo_Vector_3 xPlace = xArguments.Vector();
    int iPlayed = 0;
    for ( uint32_t uID = 1; uID < BEYOND_ALL_TEMPLATES; ++uID ) // 0 asks for none
    {
        const bool bExplosion = Mireo_Explosion::GetTemplateByID( uID );
        const bool bGenerator = Mireo_Extended_Particle::GetGeneratorTemplateByID( uID );
        if ( ( bExplosion && !Tovak_SpecialFX::CreateExplosion( xPlace, int( uID ), MIREO_EFFECT_UPWARDS, true ) ) ||
             ( bGenerator && !Mireo_Extended_Particle_Generator::CreateFromRecord( { uID, xPlace, MIREO_EFFECT_UPWARDS } ) ) )
            throw Driver_Failure( "no room for " + std::to_string( uID ) );
        if ( bExplosion || bGenerator )
        {
            ++iPlayed;
            Driver::Run( "frames 8" );
            Mireo_Extended_Particle_System::Reset();
        }
    }
    Driver::Print( "effects played %d", iPlayed );
}

DRIVER_WORD( "clear effects", "", "ends all explosions and generators, and removes their particles" )
{
    Mireo_Extended_Particle_System::Reset();
}

DRIVER_WORD( "print scenery", "", "how many of the level's own fires and smokes burn here, and how many cutscenes play" )
{
    int iBurning = 0;
    Mireo_Entity_System::s_xClientEntities.ForEach( [&]( Mireo_ClientEntity& xEntity ) {
        const auto* const pxEffect = dynamic_cast<const Mireo_ClientEntity_Effect*>( &xEntity );
        iBurning += pxEffect && pxEffect->IsRunning();
    } );
    Driver::Print( "burning %d, cutscenes %zu", iBurning, Mireo_Cutscene_System::GetCurrentCutscenes().size() );
}

DRIVER_WORD( "print effects", "", "running effects and their lights; particles that live, are drawn, are free, were refused" )
{
    Driver::Print( "effects %u, flashes %d, particles %zu, drawn %zu, free %d, refused %u, screens %.2f",
                   Mireo_Particle::GetNumberOfEffects(), CountFlashes(), GetParticles().GetLiveParticles().size(),
                   GetParticles().GetDrawnParticles().size(), GetParticles().GetNumberOfFreeParticles(),
                   GetParticles().GetNumberOfRefusals(), CountBlendedScreens() );
}
