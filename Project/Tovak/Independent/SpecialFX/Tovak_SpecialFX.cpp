/*
 * Turns events of the game into explosions, flashes and tracers, with the sounds and shakes that
 * go with them. The engine calls in through the pointers that InstallHooks sets, and Initialise
 * adds OnExplosionEntity to them. Explosions asked for directly are created here and then sounded;
 * those of a level's entities only get their sound and shake. An incoming shell or bomb takes two
 * steps: it is announced and noted in s_axDelayedExplosions, and Update sets off the real blast
 * when its time is up. ResetState clears that array and the sounds' state together.
 */
#include "SpecialFX/Tovak_SpecialFX.h"

#include "Camera/Mireo_Camera.h"
#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Platform_Core.h"
#include "Entity/Object/Mireo_ClientEntity_Effect.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Los/Tovak_LOS.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_Explosion.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator_Template.h"
#include "SpecialFX/Mireo_Extended_Particle_System.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"
#include "SpecialFX/Mireo_Particle.h"
#include "SpecialFX/Mireo_ProjectEffectHooks.h"
#include "SpecialFX/Mireo_Shard_System.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "SpecialFX/Tovak_SFX_Env_Smoke.h"

namespace
{
// A pair gives the first and the last ID, both counted: 65536, 65536 is a single template.
constexpr Mireo_EffectTemplateIDs s_axGeneratorTemplateIDs[] = {
    { 0, 7 },     { 32, 38 },   { 64, 75 },   { 128, 131 }, { 192, 194 }, { 256, 267 }, { 320, 321 },   { 384, 389 },
    { 400, 402 }, { 416, 421 }, { 448, 450 }, { 464, 469 }, { 512, 516 }, { 768, 777 }, { 4096, 4159 }, { 65536, 65536 },
};
// Each explosion template that is named below lies in one of these, such as the fountain's 4161 in
// 4096 to 4179.
constexpr Mireo_EffectTemplateIDs s_axExplosionTemplateIDs[] = {
    { 0, 31 }, { 256, 268 }, { 288, 318 }, { 512, 534 }, { 4096, 4179 }
};

// Explosion templates.
constexpr int s_aiImpactByMaterial[TOVAK_NUM_MATERIAL_TYPES] = { 19, 8, 24, 25, 9, 26, 7, 31, 27, 19, 19, 28, 29, 30 };
constexpr int EFFECT_BLOOD = 514;
constexpr int EFFECT_INCOMING_SHELL = 264, EFFECT_HEAVY_SHELL = 257; // the first is heard coming, and then the second falls
constexpr int EFFECT_INCOMING_BOMB = 533, EFFECT_BOMB = 522;
// In ascending order, since PlayExplosionSound looks it up by binary search.
constexpr int s_aiBlastsWithRubble[] = { EFFECT_HEAVY_SHELL, 4103, 4133 };
constexpr int EFFECT_FOUNTAIN = 4161;
constexpr float FOUNTAIN_DEEPEST = 2.0f; // metres; from a deeper blast nothing would reach the surface

// Generator templates.
constexpr uint32_t TRACER_FAINT = 512, TRACER_PLAIN = 513;
constexpr int TRACER_PLAIN_UP_TO_DIFFICULTY = 2;

constexpr int SOUND_RUBBLE = 8036;
constexpr int SOUND_FIRST_WHISTLE = 1304, SOUND_LAST_WHISTLE = 1307;
constexpr float WHISTLE_INNER_RANGE = 60.0f, WHISTLE_OUTER_RANGE = 120.0f;
constexpr float INCOMING_SECONDS = 0.6f;
constexpr int INCOMING_SHAKE_CLASS = 6;

constexpr float MUZZLE_SHAKE_RADIUS = 32.0f;

// Holds the entity's GUID and no pointer, because the entity may be gone before the time is up;
// SetOffDelayedExplosion looks it up again, and does nothing if it isn't found.
struct Tovak_DelayedExplosion
{
    uint32_t m_uGuid = MIREO_GUID_UNREGISTERED; // nobody's: the record is free
    float m_fSecondsLeft = 0.0f;
};
std::array<Tovak_DelayedExplosion, 10> s_axDelayedExplosions;

Mireo_Explosion* SpecialFX_Create( int iTemplateID, const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection,
                                   Tovak_SpecialFX::ParticleCallback pfnCallback = nullptr )
{
    return Mireo_Explosion::Create( Mireo_Explosion::GetTemplateByID( iTemplateID ), xPosition, xDirection, pfnCallback );
}

void SpecialFX_Shake( const Mireo_Vector_3& xPosition, float fRadius, int iShakeClass )
{
    for ( const auto& pxPlayer : Tovak_Game_Core::GetPlayers() )
        pxPlayer->ApplyExplosionShake( xPosition, fRadius, iShakeClass );
}

// Nobody sees his own flash from inside his head. 0: no camera shows it.
uint32_t SpecialFX_GetFlashCameras( uint32_t uShooter )
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::FindPlayerByGuid( uShooter );
    // A shooter who is no player, or whose viewed body is opaque, hides the flash from nobody.
    if ( !pxPlayer || pxPlayer->IsViewedBodyOpaque() )
        return MIREO_EFFECT_ALL_CAMERAS;
    // The only camera is taken to be the shooter's own.
    if ( Mireo_Camera::GetNumberOfCameras() == 1 )
        return 0;
    if ( !MIREO_VERIFY( pxPlayer->GetCameraSystem(), "I assumed this would never be NULL" ) )
        return MIREO_EFFECT_ALL_CAMERAS;
    // The shooter's bit is cleared: with camera index 1 that is the bit of value 2, and the other
    // cameras still show the flash.
    return MIREO_EFFECT_ALL_CAMERAS & ~( 1u << pxPlayer->GetCameraSystem()->GetCameraIndex() );
}

void SpecialFX_AnnounceIncoming( uint32_t uGuid, const Mireo_Vector_3& xPosition )
{
    // The whistle is left out in a cutscene, but the countdown below starts all the same, so the
    // blast is still seen.
    if ( !Tovak_Game_Core::IsCutscenePlaying() )
        Tovak_Sound::PlaySoundAtPosition( Mireo_Maths::RandomIntInRange( SOUND_FIRST_WHISTLE, SOUND_LAST_WHISTLE ), xPosition,
                                          { .m_fOuterRange = WHISTLE_OUTER_RANGE,
                                            .m_fInnerRange = WHISTLE_INNER_RANGE,
                                            .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES } );

    // With all ten records taken, no second explosion follows the announcement.
    const auto xFree = std::ranges::find( s_axDelayedExplosions, MIREO_GUID_UNREGISTERED, &Tovak_DelayedExplosion::m_uGuid );
    if ( xFree != s_axDelayedExplosions.end() )
        *xFree = { uGuid, INCOMING_SECONDS };
}
}

// ---- Life and frame ----

void Tovak_SpecialFX::InstallHooks()
{
    // The engine runs Initialise, Shutdown, Reset and Update through these; Restart isn't among
    // them.
    Mireo_ProjectEffectHooks& xHooks = g_xProjectEffectHooks;
    xHooks.m_axGeneratorTemplateIDs = s_axGeneratorTemplateIDs;
    xHooks.m_axExplosionTemplateIDs = s_axExplosionTemplateIDs;
    xHooks.m_pfnInitialise = Initialise;
    xHooks.m_pfnShutdown = Shutdown;
    xHooks.m_pfnReset = Reset;
    xHooks.m_pfnUpdate = Update;
    xHooks.m_pfnAddParticles = Tovak_Material_System::AddGameParticles;
    xHooks.m_pfnSetUpDecalTemplates = Tovak_Material_System::SetUpDecalTemplates;
    xHooks.m_pfnGetDecalTemplate = Tovak_Material_System::GetDecalTemplate;
    xHooks.m_pfnGetRainTexture = GetRainTextureName;
    xHooks.m_pfnGetRainParticleTexture = GetRainParticleTextureName;
    xHooks.m_pfnGetDropletTexture = Tovak_Material_System::GetDropletTextureName;
    xHooks.m_pfnAreScreenEffectsOn = Tovak_Platform_Core::AreScreenEffectsWanted;
}

void Tovak_SpecialFX::Initialise()
{
    Mireo_ClientEntity_Explosion::s_pfnStartedHook = OnExplosionEntity;
    Tovak_SFX_Env_Smoke::Initialise();
    ResetState();
}

void Tovak_SpecialFX::Shutdown()
{
    Tovak_SFX_Env_Smoke::Shutdown();
    ResetState();
    Mireo_ClientEntity_Explosion::s_pfnStartedHook = nullptr;
}

void Tovak_SpecialFX::Reset()
{
    Tovak_SFX_Env_Smoke::Reset();
    ResetState();
}

void Tovak_SpecialFX::Restart()
{
    // Also drops shells that are still on their way, which would otherwise fall after the restart.
    ResetState();
    Mireo_Extended_Particle_System::GetInstance().FreeAllParticles();
    Tovak_SFX_Env_Smoke::Restart();
    Mireo_Shard_System::Reset();
    Mireo_FullScreenSFX_System::Reset();
}

void Tovak_SpecialFX::ResetState()
{
    ResetSounds();
    s_axDelayedExplosions = {};
}

void Tovak_SpecialFX::Update()
{
    UpdateSounds();
    Tovak_SFX_Env_Smoke::Update();
    UpdateDelayedExplosions();
}

void Tovak_SpecialFX::UpdateDelayedExplosions()
{
    for ( Tovak_DelayedExplosion& xDelayed : s_axDelayedExplosions )
    {
        // Only a taken record counts down, in game time: 0.6 seconds at 0.25 a frame leave 0.35,
        // 0.1 and -0.15, so it goes off in the third frame. std::exchange frees the record before
        // the blast is created.
        if ( xDelayed.m_uGuid != MIREO_GUID_UNREGISTERED &&
             ( xDelayed.m_fSecondsLeft -= Mireo_Timers::GetGameFrameTime() ) <= 0.0f )
            SetOffDelayedExplosion( std::exchange( xDelayed, {} ).m_uGuid );
    }
}

void Tovak_SpecialFX::SetOffDelayedExplosion( uint32_t uGuid )
{
    const Mireo_ClientEntity_Explosion* const pxEntity = Mireo_ClientEntity_Explosion::FindByGuid( uGuid );
    if ( !pxEntity )
        return;

    const Mireo_Vector_3& xPosition = pxEntity->m_xEffect.m_xPosition;
    // Only the two incoming templates are ever delayed, so whatever isn't the shell is the bomb.
    const int iTemplateID = pxEntity->m_xEffect.m_uTemplateID == EFFECT_INCOMING_SHELL ? EFFECT_HEAVY_SHELL : EFFECT_BOMB;
    SpecialFX_Create( iTemplateID, xPosition, MIREO_EFFECT_UPWARDS );
    if ( Tovak_Game_Core::IsCutscenePlaying() )
        return;

    // The index isn't checked, so both blasts must have a sound entry. This path skips the count
    // of recent sounds, and its shake has a fixed class instead of the template's.
    const int iEntry = GetSoundEntryIndex( iTemplateID );
    PlaySoundEntry( iEntry, xPosition );
    if ( iTemplateID == EFFECT_HEAVY_SHELL )
        Tovak_Sound::PlaySoundAtPosition( SOUND_RUBBLE, xPosition );
    SpecialFX_Shake( xPosition, GetSoundRange( iEntry ), INCOMING_SHAKE_CLASS );
}

// ---- Creating ----

Mireo_Explosion* Tovak_SpecialFX::CreateExplosion( const Mireo_Vector_3& xPosition, int iTemplateID,
                                                   const Mireo_Vector_3& xDirection, bool bWithSound,
                                                   ParticleCallback pfnCallback )
{
    // 0 stands for no explosion, as it does in GetArtilleryExplosionTemplate, and makes no sound
    // either.
    if ( iTemplateID == 0 )
        return nullptr;

    Mireo_Explosion* const pxExplosion = SpecialFX_Create( iTemplateID, xPosition, xDirection, pfnCallback );
    // The sound doesn't depend on the effect: it is played even where pxExplosion is null.
    if ( bWithSound )
        PlayExplosionSound( xPosition, iTemplateID );
    return pxExplosion;
}

void Tovak_SpecialFX::PlayExplosionSound( const Mireo_Vector_3& xPosition, int iTemplateID )
{
    const int iEntry = GetSoundEntryIndex( iTemplateID );
    // The order matters: a silent template has no entry to count, and counting already takes up a
    // record. A blast that is refused here, such as the third of its kind in a short time, doesn't
    // shake either.
    if ( iEntry < 0 || !AddRecentlyPlayedSound( iEntry ) || Tovak_Game_Core::IsCutscenePlaying() )
        return;

    PlaySoundEntry( iEntry, xPosition );
    if ( std::ranges::binary_search( s_aiBlastsWithRubble, iTemplateID ) )
        Tovak_Sound::PlaySoundAtPosition( SOUND_RUBBLE, xPosition );
    ShakeLocalPlayers( iTemplateID, xPosition, GetSoundRange( iEntry ) );
}

void Tovak_SpecialFX::CreateBlast( const Mireo_Vector_3& xPosition, int iTemplateID )
{
    // Looks from 2 metres above the blast down to it; getting xPosition itself back means that no
    // surface was found. Then, or if the fountain can't be created, the ordinary explosion is
    // shown. Either way the sound is that of iTemplateID, but with a fountain it comes from the
    // surface.
    const Mireo_Vector_3 xSurface = Tovak_LOS::FindWaterSurface( xPosition + MIREO_EFFECT_UPWARDS * FOUNTAIN_DEEPEST, xPosition );
    if ( xSurface == xPosition || !SpecialFX_Create( EFFECT_FOUNTAIN, xSurface, MIREO_EFFECT_UPWARDS ) )
        CreateExplosion( xPosition, iTemplateID, MIREO_EFFECT_UPWARDS, true );
    else
        PlayExplosionSound( xSurface, iTemplateID );
}

Mireo_Explosion* Tovak_SpecialFX::CreateImpactExplosion( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection,
                                                         int iMaterialType )
{
    // An unknown material must not index the table, so it gets the default one's impact.
    const bool bKnown = iMaterialType >= 0 && iMaterialType < TOVAK_NUM_MATERIAL_TYPES;
    return SpecialFX_Create( s_aiImpactByMaterial[bKnown ? iMaterialType : TOVAK_MATERIAL_DEFAULT], xPosition, xDirection );
}

Mireo_Explosion* Tovak_SpecialFX::CreateBloodEffect( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection )
{
    return SpecialFX_Create( EFFECT_BLOOD, xPosition, xDirection );
}

Mireo_Explosion* Tovak_SpecialFX::CreateArtilleryExplosion( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection,
                                                            int iArtilleryType, bool bWithSound )
{
    return CreateExplosion( xPosition, GetArtilleryExplosionTemplate( iArtilleryType ), xDirection, bWithSound );
}

void Tovak_SpecialFX::CreateMuzzleFlash( const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xDirection, uint32_t uShooter,
                                         const Mireo_Vector_3* pxOwnerMotion, Tovak_Item_Type eWeaponType, bool bSecondMuzzle )
{
    const int iTemplateID = GetMuzzleFlashTemplate( eWeaponType, bSecondMuzzle );
    const uint32_t uCameras = SpecialFX_GetFlashCameras( uShooter );
    // Without a camera to show it no flash is created. The shake below lies outside this test, so
    // it comes even when the flash is hidden.
    if ( Mireo_Explosion* const pxFlash = uCameras ? SpecialFX_Create( iTemplateID, xPosition, xDirection ) : nullptr )
    {
        pxFlash->SetCameraMask( uCameras );
        pxFlash->m_pxOwnerMotion = pxOwnerMotion;
    }
    ShakeLocalPlayers( iTemplateID, xPosition, MUZZLE_SHAKE_RADIUS );
}

// Its life is scaled so that it ends where the bullet does.
Mireo_Extended_Particle_Generator* Tovak_SpecialFX::CreateTracer( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo )
{
    // Whether a mode is set is asked first, before its options are read. The plain tracer is left
    // to games that aren't networked, at difficulty 2 or less.
    const bool bFaint = !Tovak_Game_Mode::IsGameModeSet() || Tovak_Game_Mode::IsGameNetworked() ||
                        Tovak_Game_Mode::GetModeOptions().m_iDifficulty > TRACER_PLAIN_UP_TO_DIFFICULTY;
    const auto* const pxTemplate = Mireo_Extended_Particle::GetGeneratorTemplateByID( bFaint ? TRACER_FAINT : TRACER_PLAIN );
    if ( !pxTemplate )
        return nullptr;

    Mireo_Vector_3 xDirection = xTo - xFrom;
    // Normalise makes xDirection a unit vector and returns its former length. A template that
    // flies 100 metres in its life gets a scale of 0.25 for a shot of 25 metres; with a reach of 0
    // the scale is 1, and nothing is divided by 0.
    const float fLength = xDirection.Normalise(), fReach = pxTemplate->m_fSpeed * pxTemplate->m_fLife;
    return Mireo_Extended_Particle_Generator::Create( pxTemplate, xFrom, xDirection, fReach > 0.0f ? fLength / fReach : 1.0f );
}

void Tovak_SpecialFX::OnExplosionEntity( uint32_t uGuid )
{
    const Mireo_ClientEntity_Explosion* const pxEntity = Mireo_ClientEntity_Explosion::FindByGuid( uGuid );
    if ( !pxEntity )
        return;

    const Mireo_Vector_3& xPosition = pxEntity->m_xEffect.m_xPosition;
    const int iTemplateID = static_cast<int>( pxEntity->m_xEffect.m_uTemplateID );
    // These sounds aren't counted among the recent ones, so they are never refused for coming too
    // often.
    if ( const int iEntry = GetSoundEntryIndex( iTemplateID ); iEntry >= 0 && !Tovak_Game_Core::IsCutscenePlaying() )
    {
        PlaySoundEntry( iEntry, xPosition );
        ShakeLocalPlayers( iTemplateID, xPosition, GetSoundRange( iEntry ) );
        // The mission's own sound takes the place of the rubble; the call both asks for it and
        // plays it.
        if ( !PlayMissionExplosionSound( uGuid, xPosition ) && HasFollowUpSound( iTemplateID ) )
            Tovak_Sound::PlaySoundAtPosition( SOUND_RUBBLE, xPosition );
    }
    // Outside the test above, because the real blast has to follow in a cutscene too.
    if ( iTemplateID == EFFECT_INCOMING_SHELL || iTemplateID == EFFECT_INCOMING_BOMB )
        SpecialFX_AnnounceIncoming( uGuid, xPosition );
}

void Tovak_SpecialFX::ShakeLocalPlayers( int iTemplateID, const Mireo_Vector_3& xPosition, float fRadius )
{
    if ( const int iShakeClass = GetShakeClass( iTemplateID ) )
        SpecialFX_Shake( xPosition, fRadius, iShakeClass );
}

// ---- Questions ----

Mireo_Explosion* Tovak_SpecialFX::FindExplosion( uint32_t uEffectID )
{
    // Null too if the ID belongs to another kind of effect. Sounds_CheckLoops learns from this
    // that a fire is gone.
    return dynamic_cast<Mireo_Explosion*>( Mireo_Particle::FindEffect( uEffectID ) );
}
