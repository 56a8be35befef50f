#include "SpecialFX/Tovak_SpecialFX.h"

#include "Core/Mireo_Assert.h"
#include "Damage/Tovak_DamageBlock_Type.h"

void Tovak_SpecialFX::Initialise()
{
    MIREO_PENDING( "initialise" );
}

void Tovak_SpecialFX::Shutdown()
{
    MIREO_PENDING( "shutdown" );
}

void Tovak_SpecialFX::Reset()
{
    MIREO_PENDING( "reset" );
}

void Tovak_SpecialFX::Update()
{
    MIREO_PENDING( "update" );
}

void Tovak_SpecialFX::Render()
{
    MIREO_PENDING( "render" );
}

void Tovak_SpecialFX::SelectMissionExplosionSound()
{
    MIREO_PENDING( "select mission explosion sound" );
}

Mireo_Explosion* Tovak_SpecialFX::CreateExplosion( const Mireo_Vector_3&, int, const Mireo_Vector_3&, bool, ParticleCallback )
{
    return MIREO_PENDING( "create explosion" );
}

Mireo_Explosion* Tovak_SpecialFX::CreateImpactExplosion( const Mireo_Vector_3&, const Mireo_Vector_3&, int )
{
    return MIREO_PENDING( "create impact explosion" );
}

Mireo_Explosion* Tovak_SpecialFX::CreateBloodEffect( const Mireo_Vector_3&, const Mireo_Vector_3& )
{
    return MIREO_PENDING( "create blood effect" );
}

Mireo_Explosion* Tovak_SpecialFX::CreateArtilleryExplosion( const Mireo_Vector_3&, const Mireo_Vector_3&, int, bool )
{
    return MIREO_PENDING( "create artillery explosion" );
}

void Tovak_SpecialFX::CreateMuzzleFlash( const Mireo_Vector_3&, const Mireo_Vector_3&, uint32_t, const Mireo_Vector_3*,
                                         Tovak_Item_Type, bool )
{
    MIREO_PENDING( "create muzzle flash" );
}

Mireo_Extended_Particle_Generator* Tovak_SpecialFX::CreateTracer( const Mireo_Vector_3&, const Mireo_Vector_3& )
{
    return MIREO_PENDING( "create tracer" );
}

void Tovak_SpecialFX::OnExplosionEntity( uint32_t )
{
    MIREO_PENDING( "on explosion entity" );
}

void Tovak_SpecialFX::ShakeLocalPlayers( int, const Mireo_Vector_3&, float )
{
    MIREO_PENDING( "shake local players" );
}

void Tovak_SpecialFX::StopExplosionSounds( int )
{
    MIREO_PENDING( "stop explosion sounds" );
}

void Tovak_SpecialFX::StopArtillerySounds( int )
{
    MIREO_PENDING( "stop artillery sounds" );
}

void Tovak_SpecialFX::ShiftLoopingSoundPitch( float )
{
    MIREO_PENDING( "shift looping sound pitch" );
}

Mireo_Explosion* Tovak_SpecialFX::FindExplosion( uint32_t )
{
    return MIREO_PENDING( "find explosion" );
}

int Tovak_SpecialFX::GetSoundEntryIndex( int )
{
    return MIREO_PENDING( "get sound entry index" );
}

int Tovak_SpecialFX::GetShakeClass( int )
{
    return MIREO_PENDING( "get shake class" );
}

bool Tovak_SpecialFX::HasFollowUpSound( int )
{
    return MIREO_PENDING( "has follow up sound" );
}

int Tovak_SpecialFX::GetMuzzleFlashTemplate( Tovak_Item_Type, bool )
{
    return MIREO_PENDING( "get muzzle flash template" );
}

int Tovak_SpecialFX::GetArtilleryExplosionTemplate( int )
{
    return MIREO_PENDING( "get artillery explosion template" );
}

int Tovak_SpecialFX::GetExplosionDamageType( int iTemplateID )
{
    // clang-format off
    switch ( iTemplateID )
    {
    case 1:                                 return TOVAK_BLOCK_STICK_GRENADE;
    case 2:                                 return TOVAK_BLOCK_PINEAPPLE;
    case 3:                                 return TOVAK_BLOCK_BOMB;
    case 4:                                 return TOVAK_BLOCK_ONESHOT_ROCKET;
    case 6:                                 return TOVAK_BLOCK_TNT;
    case 20:                                return TOVAK_BLOCK_ROCKET;
    case 256:                               return TOVAK_BLOCK_SHELL;
    case 257: case 258: case 521:           return TOVAK_BLOCK_HEAVY_SHELL;
    case 289: case 518:                     return TOVAK_BLOCK_SMALL_VEHICLE_EXPLOSION;
    case 288: case 290: case 291: case 292: case 293:
    case 308: case 309: case 310: case 311: case 312: case 313: case 314:
    case 519: case 520: case 522:           return TOVAK_BLOCK_VEHICLE_EXPLOSION;
    default:                                return TOVAK_BLOCK_NONE;
    }
    // clang-format on
}

int Tovak_SpecialFX::GetBurningDamageType( int iTemplateID )
{
    // clang-format off
    switch ( iTemplateID )
    {
    case 294: case 295: case 296: case 297: case 298: case 299: case 301:
    case 315: case 316: case 317: case 318: case 524:             return TOVAK_BLOCK_SMALL_FIRE;
    case 525:                               return TOVAK_BLOCK_MEDIUM_FIRE;
    case 526:                               return TOVAK_BLOCK_LARGE_FIRE;
    case 527:                               return TOVAK_BLOCK_HUGE_FIRE;
    default:                                return TOVAK_BLOCK_NONE;
    }
    // clang-format on
}

const char* Tovak_SpecialFX::GetRainTextureName()
{
    return MIREO_PENDING( "get rain texture name" );
}

const char* Tovak_SpecialFX::GetRainParticleTextureName()
{
    return MIREO_PENDING( "get rain particle texture name" );
}
