// The stored form of a profile:
//
//     marker, version, header (160 bytes), best fame (288), open missions (72), their check value (16)
//     preferences: marker, version, name and counters (368), sound, graphics, controls, keys, the used save slots

#include "Game/Tovak_ProfileData.h"

#include "Core/Mireo_Assert.h"
#include "Game/Tovak_Record_Parts.h"

namespace
{
// Turns a profile into its record and back, mostly with one list of fields for both directions, so
// that the two can't drift apart. Header, progress, preferences, keys and save slots follow each
// other without an index, so each part has to begin exactly where the last one ended. Writing runs
// the lists on a copy, and measuring the size is a write to a metering cursor. A bad header,
// preferences, keys or slots make the profile invalid, whereas a wrong check value on the progress
// only resets the progress.
constexpr uint32_t PROFILE_MARKER = 0x706C53C3;
constexpr uint32_t PROFILE_VERSION = 9;
constexpr uint32_t PROFILE_VERSION_WITH_HIDDEN_MODES = 9;
constexpr uint32_t PROFILE_OLDEST_VERSION = 8;
constexpr size_t PROFILE_HEADER_PADDING = 3;
constexpr size_t PROFILE_NAME_CHARACTERS = 26;
constexpr int PROFILE_MAX_COUNTER = 1000000; // far from where counting on would overflow

constexpr uint32_t PREFERENCES_MARKER = 0x49AFB12E;
constexpr uint32_t PREFERENCES_OLDEST_VERSION = 7, PREFERENCES_VERSION = 7;

constexpr uint32_t SOUND_SETTINGS_MARKER = 0x5850FF5D;
constexpr uint32_t SOUND_SETTINGS_VERSION = 1;
constexpr uint32_t SOUND_SETTINGS_VERSION_WITH_SPARE = 1;

void Profile_FlagFields( Mireo_RecordCursor& xRecord, Tovak_ProfileData& xProfile, bool bLaterFlags )
{
    // Files of version 8 don't have these four flags. A null in their place means that the members
    // keep the values they had before reading.
    const auto Newer = [=]( bool& bFlag ) { return bLaterFlags ? &bFlag : nullptr; };
    // These two are stored inverted. The locals are set before the call for writing and turned
    // back after it for reading; when writing, the two turns cancel out.
    bool bNoFriendlyFire = !xProfile.m_bFriendlyFire;
    bool bNoBulletCamera = !xProfile.m_bBulletCamera;
    Tovak_FlagWord( xRecord, { &xProfile.m_bSignatureSet, &xProfile.m_bInUse, &xProfile.m_bPointsMessages, &bNoFriendlyFire,
                               &xProfile.m_bAimHelp, &bNoBulletCamera, &xProfile.m_bShowLatency, &xProfile.m_bShowNetStats,
                               &xProfile.m_bProfanityFilter, &xProfile.m_bSmallHud, &xProfile.m_bCameraTilt,
                               Newer( xProfile.m_bSubtitles ), Newer( xProfile.m_bCheatsInMission ),
                               Newer( xProfile.m_bSpareFlag ), Newer( xProfile.m_bScreenEffects ) } );
    xProfile.m_bFriendlyFire = !bNoFriendlyFire;
    xProfile.m_bBulletCamera = !bNoBulletCamera;
}

bool Profile_HeaderFields( Mireo_RecordCursor& xRecord, Tovak_ProfileData& xProfile )
{
    const uint32_t uVersion = Tovak_MarkedVersion( xRecord, PROFILE_MARKER, PROFILE_VERSION );
    const bool bHiddenModes = uVersion >= PROFILE_VERSION_WITH_HIDDEN_MODES;
    // Refused before any member is touched, so the profile still holds its former values.
    if ( !MIREO_VERIFY( uVersion >= PROFILE_OLDEST_VERSION && uVersion <= PROFILE_VERSION, "Unrecognised chunkbuffer version" ) )
        return false;

    xRecord.Field( xProfile.m_iIndex );
    if ( bHiddenModes )
        xRecord.Field( xProfile.m_uNameCheats );
    else
        xProfile.m_uNameCheats = 0;
    xRecord.FixedText( xProfile.m_szSignature );
    xRecord.Field( xProfile.m_xLastSaved );
    Profile_FlagFields( xRecord, xProfile, bHiddenModes );
    xRecord.Field( xProfile.m_eOnlineAccount );
    Tovak_BoundedField( xRecord, xProfile.m_iHintLevel, 0, Tovak_ProfileData::NUMBER_OF_HINT_LEVELS - 1 );
    xRecord.FixedText( xProfile.m_szNickname );
    xRecord.FixedText( xProfile.m_szEmail );

    // Older files hold the password in the clear. It moves to the keyring with the next save.
    if ( xRecord.IsReading() )
        xRecord.FixedText( xProfile.m_szPassword );
    else
        xRecord.Skip( sizeof( xProfile.m_szPassword ) );
    // The three texts above take 31 + 51 + 31 = 113 bytes, and 3 more make 116, a multiple of
    // four.
    xRecord.Skip( PROFILE_HEADER_PADDING );
    return !xRecord.HasFailed();
}

// False when the check value doesn't fit: somebody has edited the file.
bool Profile_ProgressFields( Mireo_RecordCursor& xRecord, Tovak_ProfileData& xProfile )
{
    // The flags travel as one byte each, which gives the digest below plain bytes to work on, the
    // same ones that are in the record.
    std::array<uint8_t, TOVAK_NUMBER_OF_MISSIONS> aucOpen;
    std::ranges::copy( xProfile.m_abMissionOpen, aucOpen.begin() );
    xRecord.Field( xProfile.m_aiBestFame, aucOpen );
    std::ranges::copy( aucOpen, xProfile.m_abMissionOpen.begin() );

    // The check value is the digest of the fame and the digest of the open missions, combined byte
    // by byte with exclusive or. It is computed after the fields have passed through the cursor,
    // so when reading it covers what the file says.
    Mireo_MD5Digest aucCheck = Mireo_MD5::Digest( xProfile.m_aiBestFame.data(), sizeof( xProfile.m_aiBestFame ) );
    std::ranges::transform( aucCheck, Mireo_MD5::Digest( aucOpen.data(), aucOpen.size() ), aucCheck.begin(), std::bit_xor() );
    // When writing, the computed value goes out and the comparison holds. When reading, the stored
    // value replaces this one and is compared with the computed one.
    Mireo_MD5Digest aucStored = aucCheck;
    xRecord.Field( aucStored );
    return aucStored == aucCheck;
}

bool Profile_SoundFields( Mireo_RecordCursor& xRecord, Tovak_ProfileData& xProfile )
{
    const uint32_t uVersion = Tovak_MarkedVersion( xRecord, SOUND_SETTINGS_MARKER, SOUND_SETTINGS_VERSION );
    if ( !MIREO_VERIFY( uVersion <= SOUND_SETTINGS_VERSION, "Unrecognised chunk version" ) )
        return false;

    Tovak_BoundedField( xRecord, xProfile.m_fSoundVolume, 0.0f, 1.0f );
    Tovak_BoundedField( xRecord, xProfile.m_fMusicVolume, 0.0f, 1.0f );
    // Version 0 ends after the two volumes, and the spare setting then keeps the value it had.
    if ( uVersion >= SOUND_SETTINGS_VERSION_WITH_SPARE )
        xRecord.Field( xProfile.m_iSpareSoundSetting );
    return !xRecord.HasFailed();
}

// All but the keys and the save slots' infos.
bool Profile_PreferenceFields( Mireo_RecordCursor& xRecord, Tovak_ProfileData& xProfile )
{
    const uint32_t uVersion = Tovak_MarkedVersion( xRecord, PREFERENCES_MARKER, PREFERENCES_VERSION );
    // Both limits are 7 at present, so only that version is accepted.
    if ( !MIREO_VERIFY( uVersion >= PREFERENCES_OLDEST_VERSION && uVersion <= PREFERENCES_VERSION,
                        "Unrecognised chunk version" ) )
        return false;

    // One character more than SetName takes: a text entry may have written it, and saving must not rename a profile.
    Tovak_WideTextField<PROFILE_NAME_CHARACTERS, Tovak_ProfileData::MAX_NAME_LENGTH + 1>( xRecord, xProfile.m_wszName );
    xRecord.Field( xProfile.m_iSkin, xProfile.m_iTeam2Skin, xProfile.m_iTeam3Skin );
    // The limits leave room on both sides for the counters to go on being raised or lowered after
    // loading.
    for ( int32_t* piCounter : { &xProfile.m_iSavesLeft, &xProfile.m_iSavesInMission, &xProfile.m_iNumberOfSaves } )
        Tovak_BoundedField( xRecord, *piCounter, -PROFILE_MAX_COUNTER, PROFILE_MAX_COUNTER );
    xRecord.Field( xProfile.m_iSpareSaveValue );

    // The first values of all slots come before all the second ones: slots A and B are stored as
    // A0, B0, A1, B1. Swapping the loops would change the layout.
    for ( const int iValue : { 0, 1 } )
    {
        for ( Tovak_Save_Slot& xSlot : xProfile.m_axSaveSlots )
            xRecord.Field( xSlot.m_aiValues[iValue] );
    }
    // Stored for every slot, used or not, so that one which was filled and then emptied isn't
    // counted as new after loading.
    for ( Tovak_Save_Slot& xSlot : xProfile.m_axSaveSlots )
        xRecord.ByteFlag( xSlot.m_bFresh );

    // The order is that of the record, and the first part to fail stops the rest, since the cursor
    // would no longer stand at the start of the next one.
    return Profile_SoundFields( xRecord, xProfile ) && xProfile.m_xGraphics.Fields( xRecord ) &&
           xProfile.m_xControls.Fields( xRecord );
}

void Profile_WriteSaveSlots( Mireo_RecordCursor& xRecord, const Tovak_ProfileData& xProfile )
{
    // Only used slots are written, each with its own index so that gaps survive. With slots 0 and
    // 3 in use, the record holds 2, then 0 and its info, then 3 and its info.
    xRecord.Count( std::ranges::count( xProfile.m_axSaveSlots, true, &Tovak_Save_Slot::m_bUsed ), 0 );
    for ( uint32_t uIndex = 0; uIndex < TOVAK_NUMBER_OF_SAVE_SLOTS; ++uIndex )
    {
        if ( !xProfile.m_axSaveSlots[uIndex].m_bUsed )
            continue;
        xRecord.Write( uIndex );
        xRecord.Write( xProfile.m_axSaveSlots[uIndex].m_xInfo );
    }
}

bool Profile_ReadSaveSlots( Mireo_RecordCursor& xRecord, Tovak_ProfileData& xProfile )
{
    // The record names only used slots, so flags left over from before have to be cleared first.
    for ( Tovak_Save_Slot& xSlot : xProfile.m_axSaveSlots )
        xSlot.m_bUsed = false;

    for ( uint32_t uLeft = xRecord.ReadCount( sizeof( uint32_t ) ); uLeft > 0; --uLeft )
    {
        const uint32_t uIndex = xRecord.Read<uint32_t>();
        Tovak_Save_Game_Info xInfo;
        // The info is read before the index is judged. An entry with a bad index is thereby passed
        // over whole, and the next one is still read from its start.
        if ( !xInfo.Fields( xRecord ) )
            return false;
        if ( MIREO_VERIFY( uIndex < TOVAK_NUMBER_OF_SAVE_SLOTS, "Out of range reference in chunk data" ) )
        {
            // Should an index occur twice, the later entry wins.
            xProfile.m_axSaveSlots[uIndex].m_xInfo = xInfo;
            xProfile.m_axSaveSlots[uIndex].m_bUsed = true;
        }
    }
    return !xRecord.HasFailed();
}
}

int Tovak_ProfileData::GetChunkBufferSize() const
{
    // Runs the real writing code, so the size follows the used slots and any change to the fields
    // by itself.
    Mireo_RecordCursor xMeter = Mireo_RecordCursor::Meter();
    WriteToChunkBuffer( xMeter );
    return static_cast<int>( xMeter.GetPosition() );
}

void Tovak_ProfileData::WriteToChunkBuffer( Mireo_RecordCursor& xRecord ) const
{
    // The field functions need a profile that they may change, which this const method isn't.
    Tovak_ProfileData xCopy = *this; // the lists of fields go both ways
    Profile_HeaderFields( xRecord, xCopy );
    Profile_ProgressFields( xRecord, xCopy );
    Profile_PreferenceFields( xRecord, xCopy );
    m_xKeys.WriteChunk( xRecord );
    Profile_WriteSaveSlots( xRecord, *this );
}

bool Tovak_ProfileData::ReadFromChunkBuffer( Mireo_RecordCursor& xRecord )
{
    m_bTutorialPending = false;
    m_bValid = Profile_HeaderFields( xRecord, *this );
    if ( !m_bValid )
        return false;

    // A mismatch is only remembered here, because the name that the reset needs comes later, in
    // the preferences.
    const bool bProgressSound = Profile_ProgressFields( xRecord, *this );
    m_bValid =
        Profile_PreferenceFields( xRecord, *this ) && m_xKeys.ReadChunk( xRecord ) && Profile_ReadSaveSlots( xRecord, *this );

    // Last, for it goes by the name.
    if ( !bProgressSound )
        ResetMissionProgress();
    return m_bValid;
}
