/*
 * Runs a level's phonons, sound sources that loop, repeat at intervals or play once.
 * AllocatePhonons must come before CreatePhonon, which fills only the reserved room. Update then
 * gives each enabled phonon near a listener a sound, and destroys the sound of one that is
 * disabled or out of range. When a sound is next played hangs on the phonon's timer, which counts
 * down only while the phonon is in range and silent.
 */
#include "Sound/Mireo_Phonon.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Timers.h"
#include "Sound/Mireo_Sound_System.h"

namespace
{
constexpr int PHONON_VERSION_WITH_BOXES = 5, PHONON_VERSION_WITH_GUID = 6, PHONON_VERSION_WITH_LISTENER_BOX = 7,
              PHONON_VERSION_WITH_ORIENTATION = 8, PHONON_VERSION_WITH_RESTART = 9;

// From bit 0 on, each with the version that brought it.
constexpr std::pair<bool Mireo_PhononSettings::*, int> s_axPhononFlags[] = {
    { &Mireo_PhononSettings::m_bRepeat, MIREO_PHONON_CHUNK_MIN_VERSION },
    { &Mireo_PhononSettings::m_bPanning, MIREO_PHONON_CHUNK_MIN_VERSION },
    { &Mireo_PhononSettings::m_bUseBoxRanges, PHONON_VERSION_WITH_BOXES },
    { &Mireo_PhononSettings::m_bOcclusion, PHONON_VERSION_WITH_BOXES },
    { &Mireo_PhononSettings::m_bStartEnabled, PHONON_VERSION_WITH_GUID },
    { &Mireo_PhononSettings::m_bUseListenerBox, PHONON_VERSION_WITH_LISTENER_BOX },
    { &Mireo_PhononSettings::m_bUseOrientation, PHONON_VERSION_WITH_ORIENTATION },
    { &Mireo_PhononSettings::m_bRestartInRange, PHONON_VERSION_WITH_RESTART },
};

struct Phonon_Level
{
    // Never grows beyond the reserved capacity, so adding a phonon doesn't move the others and the
    // pointers from CreatePhonon stay good.
    std::vector<Mireo_PhononData> m_axPhonons;
    size_t m_uCapacity = 0;
    uint32_t m_uNextGuid = 100000;
};
Phonon_Level s_xPhonons;
// Kept outside Phonon_Level, so Reset leaves it as it is.
float s_fPhononVolumeScale = 1.0f;

// The flags are packed before the field call and unpacked after it, so this holds whichever way
// the record goes. A value of 5 has bits 0 and 2 set: m_bRepeat and m_bUseBoxRanges. A flag newer
// than the record's version keeps the value it had. The place in the table is the bit, so the
// order must not change.
void Phonon_FlagFields( Mireo_PhononSettings& xSettings, Mireo_RecordCursor& xRecord, int iVersion )
{
    uint32_t uFlags = 0;
    for ( size_t uBit = 0; uBit < std::size( s_axPhononFlags ); ++uBit )
        uFlags |= uint32_t{ xSettings.*s_axPhononFlags[uBit].first } << uBit;
    xRecord.Field( uFlags );
    for ( size_t uBit = 0; uBit < std::size( s_axPhononFlags ); ++uBit )
    {
        if ( iVersion >= s_axPhononFlags[uBit].second )
            xSettings.*s_axPhononFlags[uBit].first = uFlags >> uBit & 1;
    }
}

// A range that is empty or reversed gives its minimum, so a maximum left at 0 means a fixed value.
float Phonon_Pick( float fMin, float fMax )
{
    return fMin < fMax ? Mireo_Maths::RandomFloatInRange( fMin, fMax ) : fMin;
}

void Phonon_ApplyVolume( const Mireo_PhononData& xPhonon )
{
    if ( xPhonon.m_iSoundHandle != MIREO_INVALID_HANDLE )
        Mireo_Sound_System::SetSoundVolume( xPhonon.m_iSoundHandle, s_fPhononVolumeScale * xPhonon.m_fVolume );
}

void Phonon_PickVolumeAndPitch( Mireo_PhononData& xPhonon )
{
    xPhonon.m_fVolume = Phonon_Pick( xPhonon.m_fMinVolume, xPhonon.m_fMaxVolume );
    Phonon_ApplyVolume( xPhonon );
    Mireo_Sound_System::SetSoundPitch( xPhonon.m_iSoundHandle, Phonon_Pick( xPhonon.m_fMinPitch, xPhonon.m_fMaxPitch ) );
}

bool Phonon_CreateSound( Mireo_PhononData& xPhonon )
{
    using Sound = Mireo_Sound_System;
    // Stored in the phonon at once, because Phonon_PickVolumeAndPitch takes the handle from there.
    // After a failure it is invalid, and the next update in range tries again.
    const int iHandle = xPhonon.m_iSoundHandle = Sound::CreateSound( xPhonon.m_eSoundID );
    if ( !MIREO_VERIFY( iHandle != MIREO_INVALID_HANDLE, "Failed to create sound for phonon %d.\nUsing sound ID %d",
                        static_cast<int>( &xPhonon - s_xPhonons.m_axPhonons.data() ), xPhonon.m_eSoundID ) )
        return false;

    Phonon_PickVolumeAndPitch( xPhonon );
    Sound::SetSoundPosition( iHandle, xPhonon.m_xPosition );
    if ( xPhonon.m_bUseBoxRanges )
        Sound::SetSoundBoxRanges( iHandle, xPhonon.m_xInnerExtents, xPhonon.m_xOuterExtents );
    else
        Sound::SetSoundRanges( iHandle, xPhonon.m_fInnerRange, xPhonon.m_fOuterRange );
    Sound::SetSoundUseBoxRanges( iHandle, xPhonon.m_bUseBoxRanges );
    Sound::SetSoundPanning( iHandle, xPhonon.m_bPanning );
    Sound::SetSoundOcclusion( iHandle, xPhonon.m_bOcclusion );
    Sound::SetSoundUseListenerBox( iHandle, xPhonon.m_bUseListenerBox );
    Sound::SetSoundListenerBox( iHandle, xPhonon.m_xListenerBox );
    Sound::SetSoundUseOrientation( iHandle, xPhonon.m_bUseOrientation );
    Sound::SetSoundOrientation( iHandle, xPhonon.m_xOrientation );
    return true;
}

// Called only while the sound is silent, so an interval runs from the end of one play to the start
// of the next: with 4 to 8 seconds, the pause is that long whatever the length of the sound.
// Repeating with a maximum interval of 0 means a loop, which ignores the timer. A phonon that
// doesn't repeat gets a timer too large to run out, and so plays once.
void Phonon_UpdateSilent( Mireo_PhononData& xPhonon )
{
    if ( xPhonon.m_bRepeat && xPhonon.m_fMaxInterval == 0.0f )
    {
        Mireo_Sound_System::PlaySound( xPhonon.m_iSoundHandle, true );
    }
    else if ( ( xPhonon.m_fTimer -= Mireo_Timers::GetGameFrameTime() ) <= 0.0f )
    {
        Phonon_PickVolumeAndPitch( xPhonon );
        Mireo_Sound_System::PlaySound( xPhonon.m_iSoundHandle, false );
        xPhonon.m_fTimer =
            xPhonon.m_bRepeat ? Phonon_Pick( xPhonon.m_fMinInterval, xPhonon.m_fMaxInterval ) : Mireo_Maths::LargeFloat;
    }
}

void Phonon_Update( Mireo_PhononData& xPhonon )
{
    const bool bHasSound = xPhonon.m_iSoundHandle != MIREO_INVALID_HANDLE;
    if ( !xPhonon.m_bEnabled )
        return Mireo_Sound_System::DestroySound( xPhonon.m_iSoundHandle );

    if ( Mireo_Sound_System::GetNearestListenerFactor( xPhonon.m_xPosition, xPhonon.m_fAudibleRange ) <= 0.0f )
    {
        // Makes a single play due again on return. One that has had no sound yet keeps its initial
        // delay.
        if ( bHasSound && xPhonon.m_bRestartInRange && !xPhonon.m_bRepeat )
            xPhonon.m_fTimer = 0.0f;
        return Mireo_Sound_System::DestroySound( xPhonon.m_iSoundHandle );
    }

    if ( ( bHasSound || Phonon_CreateSound( xPhonon ) ) && !Mireo_Phonon::IsPlaying( xPhonon ) )
        Phonon_UpdateSilent( xPhonon );
}
}

void Mireo_PhononSettings::Fields( Mireo_RecordCursor& xRecord, int iVersion )
{
    xRecord.Field( m_eSoundID, m_xPosition, m_fInnerRange, m_fOuterRange, m_fMinInterval, m_fMaxInterval, m_fInitialDelay );
    xRecord.Field( m_fMinVolume, m_fMaxVolume, m_fMinPitch, m_fMaxPitch );
    Phonon_FlagFields( *this, xRecord, iVersion );
    if ( iVersion >= PHONON_VERSION_WITH_BOXES )
        xRecord.Field( m_xInnerExtents, m_xOuterExtents );
    if ( iVersion >= PHONON_VERSION_WITH_GUID )
        xRecord.Field( m_uGuid );
    if ( iVersion >= PHONON_VERSION_WITH_LISTENER_BOX )
        xRecord.Field( m_xListenerBox );
    if ( iVersion >= PHONON_VERSION_WITH_ORIENTATION )
        xRecord.Field( m_xOrientation );
}

void Mireo_Phonon::Reset()
{
    DestroySounds();
    s_xPhonons = {};
}

void Mireo_Phonon::Update()
{
    // Phonon_Update is skipped meanwhile, so the timers stand still and go on from there
    // afterwards.
    if ( Mireo_Sound_System::s_bAmbientSoundsSuppressed )
        DestroySounds();
    else
        std::ranges::for_each( s_xPhonons.m_axPhonons, Phonon_Update );
}

void Mireo_Phonon::DestroySounds()
{
    for ( Mireo_PhononData& xPhonon : s_xPhonons.m_axPhonons )
        Mireo_Sound_System::DestroySound( xPhonon.m_iSoundHandle );
}

void Mireo_Phonon::AllocatePhonons( size_t uCount )
{
    if ( MIREO_VERIFY( s_xPhonons.m_axPhonons.empty(), "Shouldn't be allocating phonon storage when phonons already exist" ) )
        s_xPhonons.m_axPhonons.reserve( s_xPhonons.m_uCapacity = uCount );
}

Mireo_PhononData* Mireo_Phonon::CreatePhonon( const Mireo_PhononSettings& xSettings )
{
    if ( s_xPhonons.m_axPhonons.size() >= s_xPhonons.m_uCapacity ||
         !MIREO_VERIFY( !FindPhonon( xSettings.m_uGuid ), "phonon guid already in use" ) )
        return nullptr;

    Mireo_PhononData xPhonon = { xSettings };
    // No stored phonon has the unregistered value, which is why any number of settings with it
    // pass the check above. Each gets the next free number here.
    while ( xPhonon.m_uGuid == MIREO_GUID_UNREGISTERED || FindPhonon( xPhonon.m_uGuid ) )
        xPhonon.m_uGuid = s_xPhonons.m_uNextGuid++;
    // Keeps the counter ahead of numbers that came with the settings: after 100005, the next one
    // given out is 100006.
    s_xPhonons.m_uNextGuid = std::max( s_xPhonons.m_uNextGuid, xPhonon.m_uGuid + 1 );

    // The listener test takes a single radius, so a box is measured by the length of its outer
    // extents: 3, 4 and 12 give 13.
    xPhonon.m_fAudibleRange = xPhonon.m_bUseBoxRanges ? xPhonon.m_xOuterExtents.Magnitude() : xPhonon.m_fOuterRange;
    // The minimum interval counts before the first play too: a delay of 2 and a minimum of 3 make
    // it wait 5 seconds.
    xPhonon.m_fTimer = xPhonon.m_fInitialDelay + xPhonon.m_fMinInterval;
    xPhonon.m_bEnabled = xPhonon.m_bStartEnabled;
    return &s_xPhonons.m_axPhonons.emplace_back( xPhonon );
}

void Mireo_Phonon::DestroyPhonon( Mireo_PhononData& xPhonon )
{
    Mireo_Sound_System::DestroySound( xPhonon.m_iSoundHandle );
    // The last phonon moves into the gap, so pointers to it, and its index, no longer hold after
    // this call.
    xPhonon = s_xPhonons.m_axPhonons.back();
    s_xPhonons.m_axPhonons.pop_back();
}

Mireo_PhononData* Mireo_Phonon::FindPhonon( uint32_t uGuid )
{
    const auto xFound = std::ranges::find( s_xPhonons.m_axPhonons, uGuid, &Mireo_PhononData::m_uGuid );
    return xFound != s_xPhonons.m_axPhonons.end() ? &*xFound : nullptr;
}

int Mireo_Phonon::GetNumberOfPhonons()
{
    return static_cast<int>( s_xPhonons.m_axPhonons.size() );
}

// Without its old sound, which would have to end first.
void Mireo_Phonon::Restart( Mireo_PhononData& xPhonon )
{
    Stop( xPhonon );
    Enable( xPhonon );
}

// Leaves m_bEnabled as it is. A phonon that is still enabled gets a new sound at the next update
// in range, and with the timer at 0 it plays at once.
void Mireo_Phonon::Stop( Mireo_PhononData& xPhonon )
{
    xPhonon.m_fTimer = 0.0f;
    Mireo_Sound_System::DestroySound( xPhonon.m_iSoundHandle );
}

void Mireo_Phonon::SetPosition( Mireo_PhononData& xPhonon, const Mireo_Vector_3& xPosition )
{
    xPhonon.m_xPosition = xPosition;
    if ( xPhonon.m_iSoundHandle != MIREO_INVALID_HANDLE )
        Mireo_Sound_System::SetSoundPosition( xPhonon.m_iSoundHandle, xPosition );
}

bool Mireo_Phonon::IsPlaying( const Mireo_PhononData& xPhonon )
{
    return Mireo_Sound_System::IsSoundPlaying( xPhonon.m_iSoundHandle );
}

void Mireo_Phonon::SetVolumeScale( float fScale )
{
    MIREO_ASSERT( fScale >= 0.0f && fScale <= 1.0f, "Volume scale should be between 0 and 1" );
    if ( std::exchange( s_fPhononVolumeScale, fScale ) != fScale )
        std::ranges::for_each( s_xPhonons.m_axPhonons, Phonon_ApplyVolume );
}
