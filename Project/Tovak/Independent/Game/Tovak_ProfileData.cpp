/*
 * Keeps a profile consistent while it is reset, renamed, played and saved. SetDefaults starts from
 * a fresh record and ends in ResetMissionProgress, which derives the name flags before it decides
 * which missions are open. The save slot methods share one array that holds two sets, and they
 * find their place in it by slot number and game mode. A slot's used flag says whether it holds a
 * game now, while its fresh flag outlives emptying and keeps the count of saves right. The
 * comparison at the end covers only chosen fields.
 */
#include "Game/Tovak_ProfileData.h"

#include "Animation/Tovak_Animation.h"
#include "ChunkSystem/Tovak_Platform_Chunk_Profile.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_String.h"
#include "Core/Tovak_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "LoadAndSave/Tovak_Platform_Save_Game.h"
#include "LoadAndSave/Tovak_Save_Game.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace
{
constexpr unsigned int PROFILE_LAST_SPOKEN_LANGUAGE = 1; // players of the later ones need subtitles

constexpr std::u16string_view PROFILE_ALL_MISSIONS_PREFIX = u"vey42"; // any code may follow it
constexpr struct
{
    std::u16string_view m_xName;
    Tovak_Name_Cheat m_eMode;
} s_axProfileCodes[] = {
    { u"kelvod", TOVAK_NAME_CHEAT_EXPLODING_SHOTS },
    { u"dornwik", TOVAK_NAME_CHEAT_SILENT_WEAPONS },
    { u"felquiz", TOVAK_NAME_CHEAT_EXPLODING_RATS },
};

// Only the name is turned to lower case, so the codes themselves must be written in lower case.
// Lengths must match too: a name shorter than the prefix yields a shorter piece and fails.
bool Profile_IsCode( std::u16string_view xName, std::u16string_view xCode )
{
    return std::ranges::equal( xName, xCode, {}, Mireo_String::ToLower<Mireo_UnicodeChar> );
}

// Local co-op uses the second half of the array and all other modes share the first. Slot 2 is
// thus element 2, or TOVAK_SAVE_SLOTS_PER_SET + 2 in local co-op.
int Profile_GetSlotIndex( int iSlot, Tovak_Game_Mode_Type eMode )
{
    return eMode == TOVAK_GAME_MODE_COOP_LOCAL ? TOVAK_SAVE_SLOTS_PER_SET + iSlot : iSlot;
}
}

void Tovak_ProfileData::SetDefaults()
{
    // Everything falls back to the member defaults, the signature and the save slots included;
    // only the two values below are carried over.
    const Tovak_ProfileData xBefore = std::exchange( *this, {} );
    m_iIndex = xBefore.m_iIndex;
    m_iSpareSoundSetting = xBefore.m_iSpareSoundSetting;

    WCopyToBfr( m_wszName, Tovak_Core::GetDefaultPlayerName(), MAX_NAME_LENGTH );
    m_iTeam2Skin = Tovak_Animation::GetFirstSkinOfTeam( TOVAK_TEAM_GERMAN );
    m_iTeam3Skin = Tovak_Animation::GetFirstSkinOfTeam( TOVAK_TEAM_RUSSIAN );
    m_bSubtitles = Mireo_LocalisedText::GetLanguage() > PROFILE_LAST_SPOKEN_LANGUAGE;
    m_xLastSaved = Mireo_Time_System::GetCurrentTimeAndDate();
    m_xGraphics.FitToDesktop();
    // Must follow the copying of the name, because the name decides which missions open.
    ResetMissionProgress();
}

void Tovak_ProfileData::InitialiseNew()
{
    SetDefaults();
    // SetDefaults carries the old index over, so it has to be cleared afterwards.
    m_iIndex = TOVAK_PROFILE_NONE;
}

void Tovak_ProfileData::CopyFromManager( int iIndex )
{
    const Tovak_ProfileData* pxStored = Tovak_Game_Profile_Manager::GetProfile( iIndex );
    // The copy takes the index and signature along, and later edits to it leave the stored profile
    // alone.
    if ( MIREO_VERIFY( pxStored, "Couldn't find specified profile in system" ) )
        *this = *pxStored;
    else
        InitialiseNew();
}

void Tovak_ProfileData::SetName( const Mireo_UnicodeChar* wszName )
{
    WCopyToBfr( m_wszName, wszName, MAX_NAME_LENGTH + 1 );
}

void Tovak_ProfileData::CheckNameFlags()
{
    // Starting from zero drops the flags of an earlier name. The prefix followed by the first code
    // gives 8 | 1 = 9; without the prefix, the whole name must equal a code.
    m_uNameCheats = 0;
    std::u16string_view xName = m_wszName;
    if ( Profile_IsCode( xName.substr( 0, PROFILE_ALL_MISSIONS_PREFIX.size() ), PROFILE_ALL_MISSIONS_PREFIX ) )
    {
        m_uNameCheats |= TOVAK_NAME_CHEAT_ALL_MISSIONS;
        xName.remove_prefix( PROFILE_ALL_MISSIONS_PREFIX.size() );
    }
    for ( const auto& [xCode, eMode] : s_axProfileCodes )
    {
        if ( Profile_IsCode( xName, xCode ) )
            m_uNameCheats |= eMode;
    }
}

void Tovak_ProfileData::ResetMissionProgress()
{
    CheckNameFlags();
    m_aiBestFame = {};

    const int eFirst = Tovak_Mission_System::GetFirstSelectableMission( TOVAK_GAME_MODE_SINGLE_PLAYER );
    for ( int eMission = 0; eMission < TOVAK_NUMBER_OF_MISSIONS; ++eMission )
    {
        // Every entry is written, so missions opened by play are closed again unless the name
        // opens them.
        m_abMissionOpen[eMission] =
            m_uNameCheats & TOVAK_NAME_CHEAT_ALL_MISSIONS
                ? Tovak_Mission_System::IsMissionAvailableInMode( eMission, TOVAK_GAME_MODE_SINGLE_PLAYER )
                : eMission == eFirst;
    }
}

void Tovak_ProfileData::ResetSaveCounters()
{
    m_iSavesLeft = SAVES_PER_MISSION;
    m_iSavesInMission = 0;
}

void Tovak_ProfileData::BookCompletedMission( int eMission, int iFame )
{
    // A worse result doesn't count: 300 after 500 leaves 500.
    m_aiBestFame[eMission] = std::max( m_aiBestFame[eMission], iFame );
    if ( const int eNext = Tovak_Mission_System::GetNextSelectableMission( eMission, TOVAK_GAME_MODE_SINGLE_PLAYER );
         eNext != TOVAK_MISSION_NULL )
        m_abMissionOpen[eNext] = true;
    // The secret mission is opened explicitly here, in addition to whatever the search for the
    // next mission finds.
    if ( eMission == Tovak_Mission_System::LAST_CAMPAIGN_ROW )
        m_abMissionOpen[Tovak_Mission_System::SECRET_MISSION] = true;
}

bool Tovak_ProfileData::IsSaveSlotUsed( int iSlot, Tovak_Game_Mode_Type eMode ) const
{
    // The index check comes first and stops the expression, so the array is never read with a slot
    // number out of range.
    return MIREO_VERIFY( IsSaveSlotIndexValid( iSlot ), "Save slot doesn't exist" ) &&
           m_axSaveSlots[Profile_GetSlotIndex( iSlot, eMode )].m_bUsed;
}

const Tovak_Save_Game_Info* Tovak_ProfileData::GetSaveSlotInfo( int iSlot, Tovak_Game_Mode_Type eMode ) const
{
    if ( !MIREO_VERIFY( IsSaveSlotIndexValid( iSlot ), "Cannot get info for a non-existant slot" ) ||
         !MIREO_VERIFY( IsSaveSlotUsed( iSlot, eMode ), "Slot is empty" ) )
        return nullptr;
    // The pointer leads into this profile's own array: it lasts no longer than the profile, and
    // filling the slot again changes what it shows.
    return &m_axSaveSlots[Profile_GetSlotIndex( iSlot, eMode )].m_xInfo;
}

const Tovak_Save_Game_Info* Tovak_ProfileData::GetSaveSlotInfo( int iSlot ) const
{
    return GetSaveSlotInfo( iSlot, Tovak_Game_Mode::GetGameModeType() );
}

void Tovak_ProfileData::FillSaveSlot( int iSlot, const Tovak_Save_Game_Info& xInfo, std::array<int32_t, 2> aiValues )
{
    if ( !MIREO_VERIFY( IsSaveSlotIndexValid( iSlot ), "Cannot save to a non-existant slot" ) )
        return;

    // The set follows the mode recorded in the info, not the mode that is running.
    Tovak_Save_Slot& xSlot = m_axSaveSlots[Profile_GetSlotIndex( iSlot, xInfo.m_eGameModeType )];
    // Each slot counts once. Filling slot 0 twice and then slot 1 of the same set adds 2 in all.
    if ( xSlot.m_bFresh )
        ++m_iNumberOfSaves;
    xSlot = { .m_xInfo = xInfo, .m_aiValues = aiValues, .m_bUsed = true, .m_bFresh = false };
}

void Tovak_ProfileData::EmptySaveSlot( int iSlot, Tovak_Game_Mode_Type eMode )
{
    // Clears only the used flag. The fresh flag stays false, so filling the slot again isn't
    // counted as a new one. An empty or invalid slot is reported by the lookup and left alone.
    if ( GetSaveSlotInfo( iSlot, eMode ) )
        m_axSaveSlots[Profile_GetSlotIndex( iSlot, eMode )].m_bUsed = false;
}

void Tovak_ProfileData::ValidateSaveSlots()
{
    // Without a signature there is no folder name to look under, so the slots stay as they are.
    if ( !m_bSignatureSet )
        return;

    const std::string xFolder = Tovak_Platform_Chunk_Profile::GetFolderPath( *this );
    for ( Tovak_Save_Slot& xSlot : m_axSaveSlots )
        xSlot.m_bUsed = xSlot.m_bUsed && Tovak_Platform_Save_Game::IsSaveOnDisk( xFolder, xSlot.m_xInfo );
}

bool Tovak_ProfileData::operator==( const Tovak_ProfileData& xOther ) const
{
    const auto Compared = []( const Tovak_ProfileData& x ) {
        // The tuple holds references, so nothing is copied; both profiles outlive the comparison.
        return std::tie( x.m_iSkin, x.m_iIndex, x.m_bInUse, x.m_bSignatureSet, x.m_fSoundVolume, x.m_fMusicVolume,
                         x.m_iSpareSoundSetting, x.m_xGraphics, x.m_xControls, x.m_xKeys, x.m_bPointsMessages, x.m_bCameraTilt,
                         x.m_bSubtitles, x.m_bFriendlyFire, x.m_iHintLevel, x.m_bAimHelp, x.m_bSmallHud, x.m_bScreenEffects,
                         x.m_bShowLatency, x.m_bShowNetStats, x.m_bProfanityFilter, x.m_iSavesLeft, x.m_iSavesInMission,
                         x.m_iNumberOfSaves, x.m_eOnlineAccount );
    };
    // Infos are compared even where both slots are unused. The extra values and the fresh flag
    // don't count.
    const auto SameSlot = []( const Tovak_Save_Slot& xA, const Tovak_Save_Slot& xB ) {
        return xA.m_bUsed == xB.m_bUsed && Tovak_Save_Game::Equals( xA.m_xInfo, xB.m_xInfo );
    };
    // As string views, the names are compared only up to their terminators, so leftovers further
    // on in the buffers make no difference.
    return std::u16string_view( m_wszName ) == xOther.m_wszName && Compared( *this ) == Compared( xOther ) &&
           m_xLastSaved.GetMoment() == xOther.m_xLastSaved.GetMoment() &&
           std::ranges::equal( m_axSaveSlots, xOther.m_axSaveSlots, SameSlot );
}
