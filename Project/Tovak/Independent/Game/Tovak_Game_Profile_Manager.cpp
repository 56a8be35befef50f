/*
 * Keeps the players' profiles in a fixed table and hands their loading, saving and removal to
 * Tovak_Platform_Chunk_Profile. Profiles enter or move within the table through Profiles_Put,
 * which gives them the index of their slot. A save begins in Profiles_StartSaving and is concluded
 * later by Update, or at once by the calls that clear, enumerate, delete or save and wait.
 * Failures of background saves become notices in the menu system, while SaveProfile returns its
 * own to the caller.
 */
#include "Game/Tovak_Game_Profile_Manager.h"

#include "ChunkSystem/Tovak_Platform_Chunk_Profile.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_ProfileData.h"
#include "LoadAndSave/Tovak_Platform_Save_Game.h"

#include <algorithm>

namespace
{
// GetProfile hands out pointers into this table. Adding a profile doesn't move the others, but
// after a deletion such a pointer may show another profile or an empty slot.
std::array<Tovak_ProfileData, Tovak_Game_Profile_Manager::MAX_PROFILES> s_axProfiles;
int s_iNumberOfProfiles = 0;

// Doesn't check the index; the callers have done so. The index is set after the copy because the
// copied one may be old, as when DeleteProfile moves the last profile.
Tovak_ProfileData& Profiles_Put( int iIndex, const Tovak_ProfileData& xProfile )
{
    Tovak_ProfileData& xSlot = s_axProfiles[iIndex];
    xSlot = xProfile;
    xSlot.m_iIndex = iIndex;
    xSlot.m_bInUse = true;
    return xSlot;
}

bool Profiles_StartSaving( int iIndex )
{
    Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( iIndex );
    if ( !pxProfile || !pxProfile->m_bValid )
        return false;

    // The folder goes by the signature, so one must exist before the save starts. A profile that
    // has one keeps it, and later saves go to the same folder.
    if ( !pxProfile->m_bSignatureSet )
        Tovak_Platform_Chunk_Profile::MakeSignature( *pxProfile );
    return Tovak_Platform_Chunk_Profile::StartSaving( iIndex );
}

constexpr int TEXT_NOT_SAVED = 601, TEXT_PROFILE_NOT_WRITTEN = 1690, TEXT_PASSWORD_NOT_KEPT = 1696,
              TEXT_QUICK_SAVE_NOT_WRITTEN = 1689;

void Profiles_TellNotSaved()
{
    Tovak_Menu_System::QueueNotice( TEXT_NOT_SAVED, TEXT_PROFILE_NOT_WRITTEN );
}

int Profiles_AddNew( const Tovak_ProfileData& xProfile )
{
    Tovak_ProfileData* pxAdded = Tovak_Game_Profile_Manager::AddLoadedProfile( xProfile );
    if ( !pxAdded )
        return TOVAK_PROFILE_NONE;
    pxAdded->m_bSignatureSet = false; // were it made from a copy, it must not share the other's folder
    pxAdded->ResetMissionProgress();
    return pxAdded->m_iIndex;
}

// Overwrites the whole entry, so changes made to the stored profile since the copy was taken are
// lost, apart from a signature the copy lacks. An index outside the table gives TOVAK_PROFILE_NONE
// and adds nothing.
int Profiles_Replace( Tovak_ProfileData xEdited )
{
    const Tovak_ProfileData* pxStored = Tovak_Game_Profile_Manager::GetProfile( xEdited.m_iIndex );
    if ( !pxStored )
        return TOVAK_PROFILE_NONE;

    // A copy from before the first save knows of no folder, and would get a second one.
    if ( !xEdited.m_bSignatureSet )
    {
        xEdited.m_bSignatureSet = pxStored->m_bSignatureSet;
        std::ranges::copy( pxStored->m_szSignature, xEdited.m_szSignature );
    }
    return Profiles_Put( xEdited.m_iIndex, xEdited ).m_iIndex;
}
}

void Tovak_Game_Profile_Manager::Initialise()
{
    ClearAll();
}

void Tovak_Game_Profile_Manager::Shutdown()
{
    ClearAll();
}

// Ends a running save before the entries go. Every slot is emptied, not just the count reset,
// because IsSignatureTaken looks through the whole table.
void Tovak_Game_Profile_Manager::ClearAll()
{
    FinishSaving();
    s_axProfiles.fill( {} );
    s_iNumberOfProfiles = 0;
}

void Tovak_Game_Profile_Manager::EnumerateProfiles()
{
    FinishSaving();
    Tovak_Platform_Chunk_Profile::LoadProfiles();
}

int Tovak_Game_Profile_Manager::GetNumberOfProfiles()
{
    return s_iNumberOfProfiles;
}

bool Tovak_Game_Profile_Manager::IsTableFull()
{
    return s_iNumberOfProfiles == MAX_PROFILES;
}

// The range check on which the other functions rely. With three profiles 0 to 2 are found, and
// both 3 and TOVAK_PROFILE_NONE give null.
Tovak_ProfileData* Tovak_Game_Profile_Manager::GetProfile( int iIndex )
{
    return iIndex >= 0 && iIndex < s_iNumberOfProfiles ? &s_axProfiles[iIndex] : nullptr;
}

int Tovak_Game_Profile_Manager::CreateProfile()
{
    Tovak_ProfileData xProfile;
    xProfile.InitialiseNew();
    return StoreProfile( xProfile );
}

int Tovak_Game_Profile_Manager::StoreProfile( const Tovak_ProfileData& xProfile )
{
    return xProfile.m_iIndex == TOVAK_PROFILE_NONE ? Profiles_AddNew( xProfile ) : Profiles_Replace( xProfile );
}

Tovak_ProfileData* Tovak_Game_Profile_Manager::AddLoadedProfile( const Tovak_ProfileData& xProfile )
{
    // The new index is the count before the increment: with five held, the profile goes into slot
    // 5 and the count becomes 6. A full table never reaches the increment.
    return IsTableFull() ? nullptr : &Profiles_Put( s_iNumberOfProfiles++, xProfile );
}

bool Tovak_Game_Profile_Manager::DeleteProfile( int iIndex )
{
    FinishSaving();
    // The files go first; if that fails the table is still unchanged. An empty table returns
    // before the index check, and so without its message.
    if ( s_iNumberOfProfiles == 0 || !MIREO_VERIFY( GetProfile( iIndex ), "Profile with specified index didn't exist" ) ||
         !Tovak_Platform_Chunk_Profile::RemoveProfile( s_axProfiles[iIndex] ) )
        return false;

    // The last profile fills the gap. Of five, deleting index 1 brings the count to 4, moves entry
    // 4 to slot 1 and empties slot 4. Deleting the last one copies it onto itself and then empties
    // it.
    Tovak_ProfileData& xLast = s_axProfiles[--s_iNumberOfProfiles];
    Profiles_Put( iIndex, xLast );
    xLast = {};
    return true;
}

bool Tovak_Game_Profile_Manager::SaveProfile( int iIndex )
{
    FinishSaving(); // so that the answer is about this one alone
    // Asks the platform layer directly and not this class's FinishSaving, so a failure reaches the
    // caller as false and isn't queued as a notice too.
    return Profiles_StartSaving( iIndex ) && Tovak_Platform_Chunk_Profile::FinishSaving();
}

void Tovak_Game_Profile_Manager::SaveProfileOrTell( int iIndex )
{
    const Tovak_ProfileData* const pxProfile = GetProfile( iIndex );
    // Profiles_StartSaving also gives false for a missing or invalid profile. Testing for these
    // first keeps them from raising a notice.
    if ( pxProfile && pxProfile->m_bValid && !Profiles_StartSaving( iIndex ) )
        Profiles_TellNotSaved();
}

void Tovak_Game_Profile_Manager::Update()
{
    // FinishSaving waits for the disk, so it is called only once no profile save is running. It is
    // also called when none was started, which lets the notice of a failed quick save come out.
    if ( !Tovak_Platform_Chunk_Profile::IsSaving() )
        FinishSaving();
}

// The three failures are tested separately, so one call can queue several notices.
void Tovak_Game_Profile_Manager::FinishSaving()
{
    if ( !Tovak_Platform_Chunk_Profile::FinishSaving() )
        Profiles_TellNotSaved();
    if ( Tovak_Platform_Chunk_Profile::IsPasswordLost() )
        Tovak_Menu_System::QueueNotice( TEXT_NOT_SAVED, TEXT_PASSWORD_NOT_KEPT );
    if ( Tovak_Platform_Save_Game::TakeQuickSaveFailure() )
        Tovak_Menu_System::QueueNotice( TEXT_NOT_SAVED, TEXT_QUICK_SAVE_NOT_WRITTEN );
}

bool Tovak_Game_Profile_Manager::SaveAllProfiles()
{
    bool bAllSaved = true;
    for ( int iIndex = 0; iIndex < s_iNumberOfProfiles; ++iIndex )
    {
        // A failure is remembered but doesn't end the loop, so the remaining profiles are still
        // saved.
        if ( s_axProfiles[iIndex].m_bValid && !SaveProfile( iIndex ) )
            bAllSaved = false;
    }
    return bAllSaved;
}

std::string Tovak_Game_Profile_Manager::GetFolderPath( int iIndex )
{
    const Tovak_ProfileData* pxProfile = GetProfile( iIndex );
    return pxProfile ? Tovak_Platform_Chunk_Profile::GetFolderPath( *pxProfile ) : std::string();
}

std::string Tovak_Game_Profile_Manager::GetProfileFilePath( int iIndex )
{
    const Tovak_ProfileData* pxProfile = GetProfile( iIndex );
    return pxProfile ? Tovak_Platform_Chunk_Profile::GetFilePath( *pxProfile ) : std::string();
}

bool Tovak_Game_Profile_Manager::IsSignatureTaken( const char* szSignature )
{
    // Case is ignored because signatures name folders, and two that differ in case alone would
    // meet in one folder where the file system ignores case.
    return std::ranges::any_of( s_axProfiles, [=]( const Tovak_ProfileData& xProfile ) {
        return xProfile.m_bSignatureSet && Mireo_String::EqualsIgnoreCase( xProfile.m_szSignature, szSignature );
    } );
}
