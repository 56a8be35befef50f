/*
 * Turns events of the game into sounds: picks an id, works out volume, pitch and ranges, and
 * creates and starts a handle in the sound system. The calls for weapons, table sounds, pickups,
 * knives and the interface end in PlaySound, which gives the sound no place in the world, or in
 * PlaySoundAtPosition, which does. Both finish in StartSound, which settles who has to let go of
 * the handle. Ranges are worked out when a sound is created, from scales shared by its range
 * class, so SetRangeScales must come before the sounds it is meant for.
 */
#include "Sound/Tovak_Sound.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Random.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Mission_System.h"
#include "Sound/Mireo_Sound_System.h"
#include "Weapons/Tovak_Inventory.h"

namespace
{
// By language.
constexpr const char* s_aszSoundBanks[] = { "sounds\\gamesnds.mro", "sounds\\gamesnds.mro", "sounds\\gsnds_fr.mro",
                                            "sounds\\gsnds_ge.mro", "sounds\\gsnds_it.mro", "sounds\\gsnds_sp.mro",
                                            "sounds\\gamesnds.mro", "sounds\\gsnds_ru.mro", "sounds\\gsnds_ru.mro" };

// The first id, and how many there are to choose from.
constexpr std::pair<int, uint32_t> s_axTableSounds[] = { { 4403, 1 }, { 4404, 1 }, { 4405, 1 }, { 4406, 1 }, { 4407, 1 },
                                                         { 4408, 1 }, { 4422, 1 }, { 4423, 1 }, { 4424, 3 }, { 4427, 1 },
                                                         { 5303, 1 }, { 7144, 1 }, { 7145, 1 } };

// Indexed by the volume step of PlayWeaponHandlingSound; a step outside the table means full
// volume.
constexpr float s_afHandlingVolumes[] = { 1.0f, 0.8f, 0.6f };
constexpr int GAMESOUND_INTERFACE_MOVE = 2001, GAMESOUND_INTERFACE_CHOOSE = 2002;

// A cannon is heard everywhere.
constexpr int GAMESOUND_CANNON_FIRE = 4007;
constexpr float GAMESOUND_CANNON_INNER_RANGE = 10.0f, GAMESOUND_CANNON_OUTER_RANGE = 120.0f,
                GAMESOUND_CANNON_MINIMUM_VOLUME = 0.3f;

// The fighting in this mission is heard from far away.
constexpr int GAMESOUND_WIDE_MISSION = 6;
constexpr float GAMESOUND_WIDE_INNER_RANGE = 8.0f, GAMESOUND_WIDE_OUTER_RANGE = 350.0f;

// Factors, not distances: 1 leaves a range as it is, which holds for a class until SetRangeScales
// changes it.
struct GameSound_RangeScales
{
    float m_fInner = 1.0f, m_fOuter = 1.0f;
};
GameSound_RangeScales s_axRangeScales[TOVAK_NUM_SOUND_RANGE_CLASSES];

bool GameSound_IsRangeClass( int iRangeClass )
{
    return iRangeClass >= 0 && iRangeClass < TOVAK_NUM_SOUND_RANGE_CLASSES;
}

float GameSound_GetUnit()
{
    return Mireo_Random::ToUnit( Mireo_Random::GetValue() );
}

int GameSound_Choose( int iFirstID, uint32_t uCount )
{
    // The table entry { 4424, 3 } gives 4424, 4425 or 4426. A count of 1 or 0 gives the first id
    // and draws no random number.
    return uCount > 1 ? iFirstID + static_cast<int>( Mireo_Random::GetValue() / 2 % uCount ) : iFirstID;
}

void GameSound_Play( int iSoundID, const Mireo_Vector_3& xPosition, bool bPlain, const Tovak_SoundParams& xParams )
{
    // A plain sound takes just volume, pitch and the keeping of pitch from xParams; ranges,
    // minimum volume, looping and the handle are dropped.
    if ( bPlain )
        Tovak_Sound::PlaySound( iSoundID, xParams.m_fVolume, xParams.m_fPitch, xParams.m_bKeepsPitch );
    else
        Tovak_Sound::PlaySoundAtPosition( iSoundID, xPosition, xParams );
}

float GameSound_GetFireVolume( int iSoundID, Tovak_Item_Type eItemType, bool bLocalPlayer, bool bFirstPerson )
{
    constexpr float SPREAD = 0.05f;
    // Shells and the player's own scoped rifles return early and so have a fixed volume, without
    // the random spread of the others.
    if ( eItemType == TOVAK_ITEM_SHELL )
        return 1.0f;
    if ( bLocalPlayer && Tovak_Inventory::IsScopedRifle( eItemType ) )
        return bFirstPerson ? 1.0f : 0.9f;

    float fLoudest = bLocalPlayer ? 0.75f : 0.7f;
    if ( iSoundID == TOVAK_SID_PISTOL_SILENCED_FIRE )
        fLoudest = bLocalPlayer ? 0.5f : 0.4f;
    else if ( Tovak_Inventory::IsRocketLauncher( eItemType ) )
        fLoudest = bLocalPlayer ? 0.9f : 0.85f;
    // The spread is taken off the loudest value: the player's own silenced pistol lies between
    // 0.45 and 0.5, another's rocket launcher between 0.8 and 0.85.
    return fLoudest - GameSound_GetUnit() * SPREAD;
}
}

bool Tovak_Sound::LoadSoundBank( unsigned int uLanguage )
{
    // The bound is tested first, so a language beyond the table reads nothing and fails like a
    // file that does not load.
    const bool bIsLoaded =
        uLanguage < std::size( s_aszSoundBanks ) && Mireo_Chunk_Loaders::LoadFile( s_aszSoundBanks[uLanguage] );
    return MIREO_VERIFY( bIsLoaded, "Sound file not loaded" );
}

// ---- Playing ----

bool Tovak_Sound::StartSound( int iHandle, float fVolume, float fPitch, float fMinimumVolume, bool bGiveUp, bool bLooping )
{
    // Values that would change nothing are not passed on. A volume above 1 is not passed on
    // either, so it cannot make a sound louder than its own setting.
    if ( fVolume < 1.0f )
        Mireo_Sound_System::SetSoundVolume( iHandle, fVolume );
    if ( fPitch != 1.0f )
        Mireo_Sound_System::SetSoundPitch( iHandle, fPitch );
    if ( fMinimumVolume > 0.0f )
        Mireo_Sound_System::SetSoundMinimumVolume( iHandle, fMinimumVolume );

    // From here the handle has one of three fates: destroyed if the sound does not start, given up
    // to the sound system with bGiveUp, or left to the caller, who must then release it.
    const bool bPlaying = Mireo_Sound_System::PlaySound( iHandle, bLooping );
    if ( !bPlaying )
        Mireo_Sound_System::DestroySound( iHandle );
    else if ( bGiveUp )
        Mireo_Sound_System::FinishedWithSound( iHandle );
    return bPlaying;
}

bool Tovak_Sound::PlaySound( int iSoundID, float fVolume, float fPitch, bool bKeepsPitch )
{
    const int iHandle = Mireo_Sound_System::CreateSound( iSoundID );
    if ( iHandle == MIREO_INVALID_HANDLE )
        return false;
    if ( bKeepsPitch )
        Mireo_Sound_System::KeepSoundPitch( iHandle );
    return StartSound( iHandle, fVolume, fPitch, 0.0f, true, false );
}

bool Tovak_Sound::PlaySoundAtPosition( int iSoundID, const Mireo_Vector_3& xPosition, const Tovak_SoundParams& xParams )
{
    float fInner, fOuter;
    GetSoundRanges( iSoundID, xParams.m_iRangeClass, xParams.m_fInnerRange, xParams.m_fOuterRange, fInner, fOuter );
    // Create3DSound takes the outer range before the inner one, the reverse of GetSoundRanges;
    // both are floats, so a swap would compile.
    const int iHandle = Mireo_Sound_System::Create3DSound( iSoundID, xPosition, fOuter, fInner, false );
    if ( iHandle != MIREO_INVALID_HANDLE && xParams.m_bKeepsPitch )
        Mireo_Sound_System::KeepSoundPitch( iHandle );
    // A caller who passes m_piHandle wants to keep the sound, so it is given up just when there is
    // no such pointer.
    if ( iHandle == MIREO_INVALID_HANDLE || !StartSound( iHandle, xParams.m_fVolume, xParams.m_fPitch, xParams.m_fMinimumVolume,
                                                         !xParams.m_piHandle, xParams.m_bLooping ) )
        return false;

    // Written on success alone: after a failure the caller's variable still holds its old value,
    // so the result must be checked.
    if ( xParams.m_piHandle )
        *xParams.m_piHandle = iHandle;
    return true;
}

bool Tovak_Sound::PlayRandomSoundAtPosition( int iFirstID, int iLastID, const Mireo_Vector_3& xPosition, float fPitchVariation )
{
    constexpr float LOUDEST = 0.9f, VOLUME_SPREAD = 0.25f;
    // The volume lies between 0.65 and 0.9. A pitch variation of 0.2 gives a pitch from 0.9 to
    // 1.1, as it is spread evenly about 1.
    const Tovak_SoundParams xParams = { .m_fVolume = LOUDEST - GameSound_GetUnit() * VOLUME_SPREAD,
                                        .m_fPitch = 1.0f + ( GameSound_GetUnit() - 0.5f ) * fPitchVariation,
                                        .m_iRangeClass = TOVAK_SOUND_RANGE_WEAPONS };
    // The last id is included: 10 to 12 makes three. A last id below the first counts as one
    // sound, the first.
    return PlaySoundAtPosition( GameSound_Choose( iFirstID, std::max( iLastID - iFirstID + 1, 1 ) ), xPosition, xParams );
}

void Tovak_Sound::PlaySoundFromTable( int iIndex, const Mireo_Vector_3& xPosition, bool bPlain )
{
    if ( MIREO_VERIFY( iIndex >= 0 && iIndex < std::ssize( s_axTableSounds ), "There is no table sound %d", iIndex ) )
        GameSound_Play( GameSound_Choose( s_axTableSounds[iIndex].first, s_axTableSounds[iIndex].second ), xPosition, bPlain,
                        { .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES } );
}

void Tovak_Sound::PlayWeaponHandlingSound( int iAction, Tovak_Item_Type eItemType, const Mireo_Vector_3& xPosition,
                                           int iVolumeStep, bool bPlain )
{
    const std::array<int, 3>& aiSounds = Tovak_Inventory::GetInfo( eItemType ).m_aiHandlingSoundIDs;
    const float fVolume =
        iVolumeStep >= 0 && iVolumeStep < std::ssize( s_afHandlingVolumes ) ? s_afHandlingVolumes[iVolumeStep] : 1.0f;
    // An action outside the three sounds of the item is passed over silently, where a bad table
    // index above is reported.
    if ( iAction >= 0 && iAction < std::ssize( aiSounds ) )
        GameSound_Play( aiSounds[iAction], xPosition, bPlain,
                        { .m_fVolume = fVolume, .m_iRangeClass = TOVAK_SOUND_RANGE_WEAPONS } );
}

void Tovak_Sound::PlayWeaponFireSound( int iSoundID, Tovak_Item_Type eItemType, const Mireo_Vector_3& xPosition,
                                       bool bLocalPlayer, bool bFirstPerson )
{
    if ( iSoundID == MIREO_SID_NO_SOUND )
        return;

    // The bullet camera may start in this very frame, and would make a hum of the shot that it is about.
    Tovak_SoundParams xParams = { .m_iRangeClass = TOVAK_SOUND_RANGE_WEAPONS, .m_bKeepsPitch = bLocalPlayer };
    GetFireSoundVolumeAndPitch( iSoundID, eItemType, bLocalPlayer, bFirstPerson, xParams.m_fVolume, xParams.m_fPitch );
    const bool bCannon = iSoundID == GAMESOUND_CANNON_FIRE;
    // The cannon is asked about first in each choice below, so it keeps its 10 and 120 and its
    // minimum volume in the wide mission too.
    if ( bCannon || Tovak_Mission_System::GetCurrentMission() == GAMESOUND_WIDE_MISSION )
    {
        xParams.m_fInnerRange = bCannon ? GAMESOUND_CANNON_INNER_RANGE : GAMESOUND_WIDE_INNER_RANGE;
        xParams.m_fOuterRange = bCannon ? GAMESOUND_CANNON_OUTER_RANGE : GAMESOUND_WIDE_OUTER_RANGE;
        xParams.m_fMinimumVolume = bCannon ? GAMESOUND_CANNON_MINIMUM_VOLUME : 0.0f;
    }
    // The player's own gun in first person is played without a place, so the ranges set above do
    // not touch it. The cannon is placed even then.
    GameSound_Play( iSoundID, xPosition, bLocalPlayer && bFirstPerson && !bCannon, xParams );
}

bool Tovak_Sound::PlayPickupSound( Tovak_Item_Type eItemType )
{
    return PlaySound( Tovak_Inventory::GetInfo( eItemType ).m_iPickupSoundID );
}

bool Tovak_Sound::PlayKnifeSound( int iFirstID, int iLastID, const Mireo_Vector_3& xPosition, uint32_t uPlayerGuid,
                                  float fPitchVariation )
{
    Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::FindPlayerByGuid( uPlayerGuid ); // none for one on another machine
    // The exchange clears the flag before the sound is tried, so one pending stab gives at most
    // one sound: a second call finds false and stops, even if the first sound failed to start. The
    // null test must stay in front of it.
    return pxPlayer && std::exchange( pxPlayer->m_bKnifeSoundPending, false ) &&
           PlayRandomSoundAtPosition( iFirstID, iLastID, xPosition, fPitchVariation );
}

bool Tovak_Sound::PlayInterfaceSound2001()
{
    return PlaySound( GAMESOUND_INTERFACE_MOVE );
}

bool Tovak_Sound::PlayInterfaceSound2002()
{
    return PlaySound( GAMESOUND_INTERFACE_CHOOSE );
}

// ---- Ranges, volumes and pitches ----

void Tovak_Sound::SetRangeScales( int iRangeClass, float fInnerScale, float fOuterScale )
{
    // An unknown class is ignored here and gets factors of 1 in GetSoundRanges, so neither reaches
    // outside the array.
    if ( GameSound_IsRangeClass( iRangeClass ) )
        s_axRangeScales[iRangeClass] = { fInnerScale, fOuterScale };
}

void Tovak_Sound::GetSoundRanges( int iSoundID, int iRangeClass, float fInnerOverride, float fOuterOverride, float& fInner,
                                  float& fOuter )
{
    const Mireo_LoadedSoundInfo* const pxLoaded = Mireo_Sound_System::GetLoadedSoundById( iSoundID );
    // For a sound that is not loaded, the ranges of a default-made info stand in, so both results
    // are set in any case.
    const Mireo_LoadedSoundInfo xOwn = pxLoaded ? *pxLoaded : Mireo_LoadedSoundInfo{};
    const GameSound_RangeScales xScales =
        GameSound_IsRangeClass( iRangeClass ) ? s_axRangeScales[iRangeClass] : GameSound_RangeScales{};
    // An override replaces the sound's own range but is scaled all the same: 10 with a factor of
    // 1.5 gives 15. Inner and outer are decided separately, so one may be overridden alone.
    fInner = xScales.m_fInner * ( fInnerOverride != MIREO_SOUND_OWN_RANGE ? fInnerOverride : xOwn.m_fDefaultInnerRange );
    fOuter = xScales.m_fOuter * ( fOuterOverride != MIREO_SOUND_OWN_RANGE ? fOuterOverride : xOwn.m_fDefaultOuterRange );
}

// A player's own gun is a little deeper than those of the others.
void Tovak_Sound::GetFireSoundVolumeAndPitch( int iSoundID, Tovak_Item_Type eItemType, bool bLocalPlayer, bool bFirstPerson,
                                              float& fVolume, float& fPitch )
{
    constexpr float PISTOL_SPREAD = 0.03f, SPREAD = 0.05f, SHIFT = 0.05f;
    const bool bPistol = Tovak_Inventory::IsPistol( eItemType );
    fVolume = GameSound_GetFireVolume( iSoundID, eItemType, bLocalPlayer, bFirstPerson );
    // The player's own gun lies between 0.90 and 0.95 and another's between 1.00 and 1.05, so the
    // two never overlap. For pistols it is 0.92 to 0.95 and 1.02 to 1.05.
    fPitch = 1.0f - GameSound_GetUnit() * ( bPistol ? PISTOL_SPREAD : SPREAD ) + ( bLocalPlayer ? -SHIFT : SHIFT );
}
