// The sounds of blasts, and the crackling of fires.

#include "SpecialFX/Tovak_SpecialFX.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Game/Tovak_Mission_System.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_Explosion.h"
#include "SpecialFX/Mireo_Particle.h"

#include <algorithm>

namespace
{
// One kind of explosion: a sound for those who are near, and one that carries far. Ranges are metres; the id 0 is none.
struct Tovak_SoundEntry
{
    // A row's place in the table is the index that GetSoundEntryIndex gives, so rows can't be
    // moved without changing that too. Where the far sound is 0, PlaySoundEntry plays the near one
    // and stops there. A fire's loop uses only the near one.
    int m_iNearID, m_iFarID;
    // The inner range serves both sounds; the near range is also the radius given to the blast's
    // shake.
    float m_fInnerRange, m_fNearRange, m_fFarRange;
    float m_fNearVolume, m_fFarVolume, m_fLeastFarVolume;
    // The spread goes both ways: 1.05 with 0.05 draws from 1.0 to 1.1.
    float m_fPitch, m_fPitchSpread;
};

// An extra sound for one explosion of one mission, known by the GUID of its entity.
struct Tovak_MissionExplosionSound
{
    uint32_t m_uGuid;
    int m_iMission;
    int m_iSoundID;
};

// clang-format off
constexpr Tovak_SoundEntry s_axSoundEntries[] =
{   // near    far   inner   near    far  volume     far  least   pitch  spread
    {  1300,     0,   2.5f,    20,     0,   1.0f,      0,     0,   1.0f,  0.05f }, //  0
    {  6066,     0,   2.5f,    20,     0,   1.0f,      0,     0,   1.0f,  0.05f }, //  1
    {  1300,  1301,      5,    80,   200,  0.95f,  0.55f,  0.4f,  1.05f,  0.05f }, //  2
    {  1300,  1301,      5,    80,   200,  0.95f,  0.55f,  0.4f,   1.0f,  0.05f }, //  3
    {  1300,  1301,     15,    90,   250,  0.95f,  0.55f,  0.5f,   1.0f,  0.05f }, //  4
    {  1300,  1301,     25,   100,   250,  0.95f,   0.6f,  0.5f,   1.0f,  0.05f }, //  5
    {  1300,  1301,     35,   110,   300,  0.95f,  0.65f,  0.6f,   1.0f,  0.05f }, //  6
    {  6050,     0,      1,    15,     0,   0.2f,      0,     0,   1.2f,  0.05f }, //  7
    {  6051,     0,      1,    20,     0,  0.35f,      0,     0,   1.1f,  0.05f }, //  8
    {  6051,     0,      1,    35,     0,   0.6f,      0,     0,   1.0f,  0.05f }, //  9
    {  6052,     0,      1,    50,     0,   0.9f,      0,     0,   0.9f,  0.05f }, // 10
    {  1401,     0,      2,    16,     0,   1.0f,      0,     0,   1.0f,  0.05f }, // 11
    {  6003,  6004,     15,    90,   250,  0.95f,  0.55f,  0.5f,   1.0f,  0.05f }, // 12
    {  6060,  6061,     15,    90,   250,  0.95f,  0.55f,  0.5f,   1.0f,  0.05f }, // 13
    {  6053,  6054,     15,    90,   250,  0.95f,  0.55f,  0.5f,   1.0f,      0 }, // 14
    {  6005,  6006,      5,    80,   200,  0.95f,  0.55f,  0.4f,   1.0f,  0.05f }, // 15
    {  6007,  6008,      5,    80,   200,  0.95f,  0.55f,  0.4f,   1.0f,  0.05f }, // 16
    {  1300,  1301,     20,   160,   640,  0.95f,  0.55f,  0.4f,   1.0f,  0.05f }, // 17
    {  1300,     0,      4,    32,     0,  0.95f,      0,     0,   1.0f,  0.05f }, // 18
    {  1400,     0,     20,   500,     0,   0.5f,      0,  0.2f,   1.0f,  0.05f }, // 19
};

constexpr Tovak_MissionExplosionSound s_axMissionExplosionSounds[] =
{
    { 101234,  4, 8030 },
    { 100731, 18, 8032 },
    { 101223, 24, 8033 },
    { 101000, 32, 8035 },
};
// clang-format on

// These have other takes, at the ids that follow.
constexpr int SOUND_BLAST_NEAR = 1300, SOUND_BLAST_FAR = 1301, SOUND_BLAST_OTHER_TAKE = 2;
constexpr int SOUND_OF_THREE_TAKES = 1401;

// With two of a kind at most, five kinds can fill the list; a sixth within the time is then
// reported and refused.
constexpr int RECENT_SOUNDS = 10;
constexpr int RECENT_MOST_OF_A_KIND = 2;
constexpr float RECENT_SECONDS = 0.7f; // of real time

constexpr int iMAX_LOOPING_SOUNDS = 14;
constexpr float LOOPING_CHECK_SECONDS = 0.25f;
constexpr float LOOPING_PITCH_SPREAD = 0.05f;
constexpr float LOOPING_LEAST_PITCH = 0.1f;
constexpr float LOOPING_FADE_START = 3.0f, LOOPING_FADE_SECONDS = 5.0f; // for fires that burn down

constexpr float MISSION_SOUND_LEAST_VOLUME = 0.5f;

struct Tovak_RecentSound
{
    int m_iEntry = -1;
    float m_fSecondsLeft = 0.0f;
};

struct Tovak_LoopingSound
{
    uint32_t m_uExplosionID = MIREO_NO_EFFECT; // none: the record is free
    int m_iHandle = MIREO_INVALID_HANDLE;
    float m_fVolume = 0.0f;
    float m_fPitch = 1.0f; // without the shift
    float m_fElapsed = 0.0f;
    bool m_bFades = false;
};

// The last pair that an entry played while it held none, so that those can be stopped.
struct Tovak_HeldSounds
{
    std::array<int, 2> m_aiHandles = { MIREO_INVALID_HANDLE, MIREO_INVALID_HANDLE };
};

struct Sounds_State
{
    float m_fSinceCheck = 0.35f; // the first check comes at once
    std::array<Tovak_RecentSound, RECENT_SOUNDS> m_axRecent;
    std::array<Tovak_LoopingSound, iMAX_LOOPING_SOUNDS> m_axLooping;
    std::array<Tovak_HeldSounds, std::size( s_axSoundEntries )> m_axHeld;
    const Tovak_MissionExplosionSound* m_pxMissionSound = nullptr;
} s_xSounds;

float s_fLoopingPitchShift = 0.0f; // survives a reset: who has shifted it takes that back

float Sounds_GetPitch( const Tovak_LoopingSound& xLoop )
{
    // The shift is added only here and kept out of m_fPitch, so it can be taken back even where
    // the floor was reached: 1.0 shifted by -1.5 plays at 0.1, not at -0.5.
    return std::max( xLoop.m_fPitch + s_fLoopingPitchShift, LOOPING_LEAST_PITCH );
}

void Sounds_Destroy( int& iHandle )
{
    // Leaves the handle invalid, so a second call does nothing, and takes a reference so that
    // for_each can run it over a pair of handles.
    if ( iHandle != MIREO_INVALID_HANDLE )
        Mireo_Sound_System::DestroySound( iHandle );
    iHandle = MIREO_INVALID_HANDLE;
}

float Sounds_DrawPitch( float fPitch, float fSpread )
{
    return fPitch + Mireo_Maths::RandomFloatInRange( -fSpread, fSpread );
}

int Sounds_DrawTake( int iSoundID )
{
    // Gives an offset to add to the ID: 0 or 2 for the near blast, as 1301 in between is the far
    // sound.
    if ( iSoundID == SOUND_BLAST_NEAR )
        return Mireo_Maths::RandomIntInRange( 0, 1 ) * SOUND_BLAST_OTHER_TAKE;
    return iSoundID == SOUND_OF_THREE_TAKES ? Mireo_Maths::RandomIntInRange( 0, 2 ) : 0;
}

bool Sounds_Crackles( int iTemplateID )
{
    // Must stay in ascending order for the binary search. These crackle whatever their burning
    // damage type is.
    constexpr int s_aiHarmlessFires[] = { 4146, 4147, 4152, 4153 };
    return Tovak_SpecialFX::GetBurningDamageType( iTemplateID ) || std::ranges::binary_search( s_aiHarmlessFires, iTemplateID );
}

bool Sounds_BurnsDown( int iTemplateID )
{
    return iTemplateID == 297 || iTemplateID == 315 || iTemplateID == 316;
}

// One that doesn't start leaves its record free, and is tried again with the next check.
void Sounds_StartLoop( const Mireo_Explosion& xExplosion )
{
    const int iTemplateID = static_cast<int>( xExplosion.GetTemplateID() );
    const int iEntry = Tovak_SpecialFX::GetSoundEntryIndex( iTemplateID );
    // Serves twice: with an explosion's ID it tells whether that fire already has a loop, and with
    // MIREO_NO_EFFECT it finds a free record.
    const auto fnFind = []( uint32_t uID ) {
        const auto xAt = std::ranges::find( s_xSounds.m_axLooping, uID, &Tovak_LoopingSound::m_uExplosionID );
        return xAt != s_xSounds.m_axLooping.end() ? &*xAt : nullptr;
    };
    // Sounds_CheckLoops passes every explosion at each check, so those that don't crackle, and
    // fires that already have their loop, are sorted out here.
    if ( iEntry < 0 || !Sounds_Crackles( iTemplateID ) || fnFind( xExplosion.m_uId ) )
        return;
    Tovak_LoopingSound* const pxFree = fnFind( MIREO_NO_EFFECT );
    if ( !MIREO_VERIFY( pxFree, "Too many looping sounds- increase iMAX_LOOPING_SOUNDS" ) )
        return;

    const Tovak_SoundEntry& xEntry = s_axSoundEntries[iEntry];
    // Built apart from the array, so that a failed start leaves no trace there. The handle is
    // written into this copy and goes along when it is stored, so it must be set before the call
    // returns.
    Tovak_LoopingSound xLoop = { .m_uExplosionID = xExplosion.m_uId,
                                 .m_fVolume = xEntry.m_fNearVolume,
                                 .m_fPitch = Sounds_DrawPitch( xEntry.m_fPitch, LOOPING_PITCH_SPREAD ),
                                 .m_bFades = Sounds_BurnsDown( iTemplateID ) };
    if ( Tovak_Sound::PlaySoundAtPosition( xEntry.m_iNearID, xExplosion.GetPosition(),
                                           { .m_fVolume = xLoop.m_fVolume,
                                             .m_fPitch = Sounds_GetPitch( xLoop ),
                                             .m_fOuterRange = xEntry.m_fNearRange,
                                             .m_fInnerRange = xEntry.m_fInnerRange,
                                             .m_iRangeClass = TOVAK_SOUND_RANGE_BODIES,
                                             .m_piHandle = &xLoop.m_iHandle,
                                             .m_bLooping = true } ) )
        *pxFree = xLoop;
}

void Sounds_CheckLoops()
{
    // Records of fires that are gone are freed first, so that Sounds_StartLoop can use them in the
    // same check. A free record finds no explosion and is just cleared again.
    for ( Tovak_LoopingSound& xLoop : s_xSounds.m_axLooping )
    {
        if ( Tovak_SpecialFX::FindExplosion( xLoop.m_uExplosionID ) )
            continue;
        Sounds_Destroy( xLoop.m_iHandle );
        xLoop = {};
    }
    Mireo_Particle::ForEach<Mireo_Explosion>( Sounds_StartLoop );
}

void Sounds_FadeLoops()
{
    for ( Tovak_LoopingSound& xLoop : s_xSounds.m_axLooping )
    {
        xLoop.m_fElapsed += Mireo_Timers::GetGameFrameTime();
        // Full volume for 3 seconds, then down in a straight line: at 4 seconds fFaded is 0.2 and
        // the volume 0.8 of the full one. From 8 seconds on the volume is left as last set, until
        // Sounds_CheckLoops or a reset ends the loop.
        const float fFaded = ( xLoop.m_fElapsed - LOOPING_FADE_START ) / LOOPING_FADE_SECONDS;
        if ( xLoop.m_bFades && fFaded > 0.0f && fFaded < 1.0f )
            Mireo_Sound_System::SetSoundVolume( xLoop.m_iHandle, ( 1.0f - fFaded ) * xLoop.m_fVolume );
    }
}
}

// ---- Life and frame ----

void Tovak_SpecialFX::ResetSounds()
{
    // The handles must be destroyed before the state is cleared, or the loops would play on with
    // no handle left to stop them by.
    for ( Tovak_LoopingSound& xLoop : s_xSounds.m_axLooping )
        Sounds_Destroy( xLoop.m_iHandle );
    for ( Tovak_HeldSounds& xHeld : s_xSounds.m_axHeld )
        std::ranges::for_each( xHeld.m_aiHandles, Sounds_Destroy );
    // This forgets the mission's sound too, so SelectMissionExplosionSound has to come after a
    // reset.
    s_xSounds = {};
}

void Tovak_SpecialFX::SelectMissionExplosionSound()
{
    const auto* const pxRow = std::ranges::find( s_axMissionExplosionSounds, Tovak_Mission_System::GetCurrentMission(),
                                                 &Tovak_MissionExplosionSound::m_iMission );
    const auto* const pxFormer =
        std::exchange( s_xSounds.m_pxMissionSound, pxRow != std::end( s_axMissionExplosionSounds ) ? pxRow : nullptr );
    // Nothing to load: the mission has no such sound, or its row is the one already chosen.
    if ( !s_xSounds.m_pxMissionSound || pxFormer == pxRow )
        return;

    // Where that fails, the explosion only lacks this one of its sounds.
    if ( pxFormer )
        Mireo_Sound_System::RemapSound( pxFormer->m_iSoundID, pxRow->m_iSoundID );
    else
        Mireo_Sound_System::LoadSoundData( pxRow->m_iSoundID );
}

void Tovak_SpecialFX::UpdateSounds()
{
    for ( Tovak_RecentSound& xRecent : s_xSounds.m_axRecent )
    {
        // Runs in real time, unlike the loops. A record is freed in the frame after its time has
        // run out; clearing a free one again changes nothing.
        if ( xRecent.m_fSecondsLeft > 0.0f )
            xRecent.m_fSecondsLeft -= Mireo_Timers::GetFrameTime();
        else
            xRecent = {};
    }
    for ( Tovak_HeldSounds& xHeld : s_xSounds.m_axHeld )
    {
        for ( int& iHandle : xHeld.m_aiHandles )
        {
            // PlaySoundEntry takes hold of a new pair only when both handles are invalid, so those
            // of ended sounds must be given up here.
            if ( iHandle != MIREO_INVALID_HANDLE && !Mireo_Sound_System::IsSoundPlaying( iHandle ) )
                Sounds_Destroy( iHandle );
        }
    }

    // Comes before the check, so that a loop begun in this frame doesn't age by it.
    Sounds_FadeLoops();
    s_xSounds.m_fSinceCheck += Mireo_Timers::GetGameFrameTime();
    if ( s_xSounds.m_fSinceCheck > LOOPING_CHECK_SECONDS )
    {
        // Subtracted and not set to 0, to keep the pace of the checks. A frame brings one check at
        // most, so after a frame of 1 second the next ones catch up.
        s_xSounds.m_fSinceCheck -= LOOPING_CHECK_SECONDS;
        Sounds_CheckLoops();
    }
}

// ---- Events ----

bool Tovak_SpecialFX::AddRecentlyPlayedSound( int iEntry )
{
    auto& axRecent = s_xSounds.m_axRecent;
    // A third sound of the same entry is refused until one of the first two has run out, some 0.7
    // seconds after it began.
    if ( std::ranges::count( axRecent, iEntry, &Tovak_RecentSound::m_iEntry ) >= RECENT_MOST_OF_A_KIND )
        return false;
    const auto xFree = std::ranges::find( axRecent, -1, &Tovak_RecentSound::m_iEntry );
    if ( !MIREO_VERIFY( xFree != axRecent.end(), "Recently played sounds list is full" ) )
        return false;
    *xFree = { iEntry, RECENT_SECONDS };
    return true;
}

void Tovak_SpecialFX::PlaySoundEntry( int iEntry, const Mireo_Vector_3& xPosition )
{
    // The index isn't checked here: a caller must sort out -1 beforehand.
    const Tovak_SoundEntry& xEntry = s_axSoundEntries[iEntry];
    auto& aiHandles = s_xSounds.m_axHeld[iEntry].m_aiHandles;
    // The new pair is held only if nothing of a former one is. Otherwise its handles aren't asked
    // for, and it plays out of reach of StopExplosionSounds.
    const bool bHold = aiHandles == Tovak_HeldSounds().m_aiHandles;
    const int iTake = Sounds_DrawTake( xEntry.m_iNearID );

    Tovak_Sound::PlaySoundAtPosition( xEntry.m_iNearID + iTake, xPosition,
                                      { .m_fVolume = xEntry.m_fNearVolume,
                                        .m_fPitch = Sounds_DrawPitch( xEntry.m_fPitch, xEntry.m_fPitchSpread ),
                                        .m_fOuterRange = xEntry.m_fNearRange,
                                        .m_fInnerRange = xEntry.m_fInnerRange,
                                        .m_piHandle = bHold ? &aiHandles[0] : nullptr } );
    if ( !xEntry.m_iFarID )
        return;

    // The two never come from the same take.
    const int iFarTake = xEntry.m_iFarID == SOUND_BLAST_FAR && iTake == 0 ? SOUND_BLAST_OTHER_TAKE : 0;
    // So 1300 goes with 1303, and 1302 with 1301; other far sounds have a single take. The pitch
    // is drawn anew, so it may differ from the near sound's.
    Tovak_Sound::PlaySoundAtPosition( xEntry.m_iFarID + iFarTake, xPosition,
                                      { .m_fVolume = xEntry.m_fFarVolume,
                                        .m_fPitch = Sounds_DrawPitch( xEntry.m_fPitch, xEntry.m_fPitchSpread ),
                                        .m_fMinimumVolume = xEntry.m_fLeastFarVolume,
                                        .m_fOuterRange = xEntry.m_fFarRange,
                                        .m_fInnerRange = xEntry.m_fInnerRange,
                                        .m_piHandle = bHold ? &aiHandles[1] : nullptr } );
}

bool Tovak_SpecialFX::PlayMissionExplosionSound( uint32_t uGuid, const Mireo_Vector_3& xPosition )
{
    const Tovak_MissionExplosionSound* const pxRow = s_xSounds.m_pxMissionSound;
    if ( !pxRow || pxRow->m_uGuid != uGuid )
        return false;
    Tovak_Sound::PlaySoundAtPosition( pxRow->m_iSoundID, xPosition, { .m_fMinimumVolume = MISSION_SOUND_LEAST_VOLUME } );
    return true;
}

void Tovak_SpecialFX::StopExplosionSounds( int iTemplateID )
{
    // Sounds are held by entry, so this also stops a pair that another template with the same
    // entry has started. The loops of fires aren't held here and go on.
    if ( const int iEntry = GetSoundEntryIndex( iTemplateID ); iEntry >= 0 )
        std::ranges::for_each( s_xSounds.m_axHeld[iEntry].m_aiHandles, Sounds_Destroy );
}

void Tovak_SpecialFX::StopArtillerySounds( int iArtilleryType )
{
    StopExplosionSounds( GetArtilleryExplosionTemplate( iArtilleryType ) );
}

void Tovak_SpecialFX::ShiftLoopingSoundPitch( float fDelta )
{
    s_fLoopingPitchShift += fDelta;
    // Loops that play now are changed at once; those started later get the shift through
    // Sounds_GetPitch.
    for ( const Tovak_LoopingSound& xLoop : s_xSounds.m_axLooping )
    {
        if ( xLoop.m_iHandle != MIREO_INVALID_HANDLE )
            Mireo_Sound_System::SetSoundPitch( xLoop.m_iHandle, Sounds_GetPitch( xLoop ) );
    }
}

// ---- Questions ----

float Tovak_SpecialFX::GetSoundRange( int iEntry )
{
    // The far range has no part in this: entry 17 gives 160 metres, though its far sound has 640.
    return s_axSoundEntries[iEntry].m_fNearRange;
}
