/*
 * Reads the player's profiles from disk at start, gives each its signature, and writes or removes
 * its files and its keyring password. The folder name is what ties a profile to its file, so it is
 * checked before it becomes a path or a signature. Saving copies the profile on the calling thread
 * and writes it on a background one. Each background task owns the future of the task before it
 * and waits for that first, so the last future stands for the whole chain. The set of password
 * owners is shared with those tasks without a lock, which is why FinishSaving must come before
 * loading or removing.
 */
#include "ChunkSystem/Tovak_Platform_Chunk_Profile.h"

#include "ChunkSystem/Tovak_Chunk_Profile.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_String.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"
#include "LoadAndSave/Mireo_SaveBlock.h"
#include "LoadAndSave/Tovak_Platform_Save_Game.h"

#include <atomic>
#include <future>
#include <set>

namespace
{
// The separators are part of these two constants, so a bare signature goes between them: "1A2B"
// gives "Prof\1A2B\prof.prf". TieToFile cuts off the first by its length.
constexpr std::string_view PROFILES_FOLDER = "Prof\\";
constexpr std::string_view PROFILES_FILE = "\\prof.prf";

// The signatures whose password was seen in the keyring in this run. For any other, an empty password may only mean that the
// keyring was locked, and must erase nothing.
std::set<std::string> s_axPasswordOwners;

std::future<bool> s_xSaving; // its answer stands for all that were started before it, too

// Atomic, because a background save sets it while IsPasswordLost may be reading it.
std::atomic<bool> s_bPasswordRefused = false; // by the keyring
bool s_bPasswordLossTold = false;

bool ProfileFiles_IsSignature( std::string_view xName )
{
    // The name must leave room for the terminator in m_szSignature. With hex digits alone, no dot
    // or separator can get into a path that is built from it.
    return !xName.empty() && xName.size() < TOVAK_SIGNATURE_SIZE &&
           xName.find_first_not_of( "0123456789ABCDEFabcdef" ) == xName.npos;
}

std::string ProfileFiles_GetFolder( std::string_view xSignature )
{
    return std::string( PROFILES_FOLDER ).append( xSignature );
}

std::string ProfileFiles_GetFile( std::string_view xSignature )
{
    return ProfileFiles_GetFolder( xSignature ).append( PROFILES_FILE );
}

// With three fresh random numbers, drawn in this order.
uint32_t ProfileFiles_Mix( uint32_t uFirst, uint32_t uSecond )
{
    // Unsigned arithmetic, so the sum wraps round on overflow. Each draw has its own statement
    // because the operands of one expression may be evaluated in either order.
    uint32_t uSum = ( Mireo_Random::GetValue() >> 1 ) * uFirst;
    uSum += ( Mireo_Random::GetValue() >> 1 ) * uSecond;
    return uSum + ( Mireo_Random::GetValue() >> 1 );
}

bool ProfileFiles_HasAccount( const Tovak_ProfileData& xProfile )
{
    return xProfile.m_eOnlineAccount == TOVAK_ONLINE_ACCOUNT_STORED || xProfile.m_szNickname[0] || xProfile.m_szEmail[0];
}

void ProfileFiles_LoadPassword( Tovak_ProfileData& xProfile )
{
    // A password that the profile already holds wins, and the keyring is not asked.
    if ( xProfile.m_szPassword[0] || !ProfileFiles_HasAccount( xProfile ) )
        return;
    if ( Mireo_String::Copy( xProfile.m_szPassword, Mireo_Os::LoadPassword( xProfile.m_szSignature ).c_str() ) > 0 )
        s_axPasswordOwners.insert( xProfile.m_szSignature );
}

// Without a keyring the player types it again next time; that fails no save, but he is told.
void ProfileFiles_SavePassword( const Tovak_ProfileData& xProfile )
{
    // The erase answers whether a password was known and forgets it in one step. When the player
    // has cleared his password, the next save therefore empties the keyring entry, and later saves
    // leave the keyring alone.
    const bool bWasKept = s_axPasswordOwners.erase( xProfile.m_szSignature );
    if ( xProfile.m_szPassword[0] )
        s_axPasswordOwners.insert( xProfile.m_szSignature );
    // An empty password is stored only over one that was known. If that fails, nobody is told, for
    // the player has lost nothing that he typed.
    if ( ( xProfile.m_szPassword[0] || bWasKept ) && !Mireo_Os::StorePassword( xProfile.m_szSignature, xProfile.m_szPassword ) &&
         xProfile.m_szPassword[0] )
        s_bPasswordRefused = true;
}

bool ProfileFiles_Write( const Tovak_ProfileData& xProfile, const Mireo_SaveBlock& xBlock )
{
    Mireo_Os::CreateFolder( ProfileFiles_GetFolder( xProfile.m_szSignature ).c_str() ); // a failure shows in the next line
    if ( !xBlock.SaveFile( ProfileFiles_GetFile( xProfile.m_szSignature ).c_str(), true ) )
        return false;
    // Comes after the file, so a profile that couldn't be written leaves the keyring as it was.
    ProfileFiles_SavePassword( xProfile );
    return true;
}
}

void Tovak_Platform_Chunk_Profile::LoadProfiles()
{
    for ( const std::string& xName : Mireo_Os::ListFolders( std::string( PROFILES_FOLDER ).c_str() ) )
    {
        if ( !ProfileFiles_IsSignature( xName ) )
            continue;
        // Both tidying steps run before the profile file is looked for, so they also reach a
        // folder that has saved games but no profile.
        Mireo_Os::RemoveUnfinishedFiles( ProfileFiles_GetFolder( xName ).c_str() );
        Tovak_Platform_Save_Game::SortQuickSaves( ProfileFiles_GetFolder( xName ) );

        const std::string xFile = ProfileFiles_GetFile( xName );
        std::string xFound;
        if ( !Mireo_Os::FindFile( xFile.c_str(), xFound ) )
            continue;
        Mireo_Chunk_Loaders::LoadFile( xFile.c_str() );

        // The result of the load is not looked at. If it has added a profile with this signature,
        // TieToFile finds the signature taken and this entry is dropped; otherwise the entry is
        // listed, with the folder's signature.
        Tovak_ProfileData xUnreadable;
        xUnreadable.InitialiseNew();
        xUnreadable.m_bValid = false;
        if ( TieToFile( xUnreadable, xFile.c_str() ) )
            Tovak_Game_Profile_Manager::AddLoadedProfile( xUnreadable );
    }
}

bool Tovak_Platform_Chunk_Profile::TieToFile( Tovak_ProfileData& xProfile, const char* szPath )
{
    std::string_view xFolder = szPath;
    // Removing more than the view holds would be undefined, hence the minimum for a short path.
    xFolder.remove_prefix( std::min( PROFILES_FOLDER.size(), xFolder.size() ) );
    const std::string xSignature( xFolder.substr( 0, xFolder.find( '\\' ) ) );
    // The prefix was cut off unread, so the path is built again and compared. "Save\1A2B\prof.prf"
    // also yields "1A2B", but fails here. On false the profile is unchanged.
    if ( !ProfileFiles_IsSignature( xSignature ) || ProfileFiles_GetFile( xSignature ) != szPath ||
         Tovak_Game_Profile_Manager::IsSignatureTaken( xSignature.c_str() ) )
        return false;

    Mireo_String::Copy( xProfile.m_szSignature, xSignature.c_str() );
    xProfile.m_bSignatureSet = true;
    // Needs the signature set above, under which the keyring holds the password.
    ProfileFiles_LoadPassword( xProfile );
    return true;
}

void Tovak_Platform_Chunk_Profile::MakeSignature( Tovak_ProfileData& xProfile )
{
    xProfile.m_bSignatureSet = false;
    std::string xFound;
    do
    {
        const auto uTime = static_cast<uint32_t>( Mireo_Os::GetWallClockSeconds() );
        uint32_t uName = Mireo_Random::GetValue() >> 1;
        for ( const Mireo_UnicodeChar wc : std::u16string_view( xProfile.m_wszName ) )
            uName = ProfileFiles_Mix( uName, wc );
        const uint32_t uHigh = ProfileFiles_Mix( uTime, uName );
        const uint32_t uLow = ProfileFiles_Mix( uTime, uName );
        // The halves aren't padded: 0x1A with 0x2B and 0x1 with 0xA2B both give "1A2B". Only the
        // loop's two tests keep signatures apart, among the profiles held and the files on disk.
        Mireo_String::Format( xProfile.m_szSignature, "%X%X", uHigh, uLow );
    } while ( Tovak_Game_Profile_Manager::IsSignatureTaken( xProfile.m_szSignature ) ||
              Mireo_Os::FindFile( ProfileFiles_GetFile( xProfile.m_szSignature ).c_str(), xFound ) );
    xProfile.m_bSignatureSet = true;
}

bool Tovak_Platform_Chunk_Profile::StartSaving( int iIndex )
{
    const Tovak_ProfileData* pxData = Tovak_Game_Profile_Manager::GetProfile( iIndex );
    if ( !MIREO_VERIFY( pxData, "Specified profile doesn't exist" ) ||
         !MIREO_VERIFY( pxData->m_bSignatureSet, "Signature not set!" ) )
        return false;

    // Filled here and not in the task, so changes made to the profile after this call don't reach
    // the file.
    Mireo_SaveBlock xBlock;
    if ( !MIREO_VERIFY( Tovak_Chunk_Profile::WriteProfileChunk( xBlock, iIndex ), "Could not save Tovak Profile Data" ) ||
         !MIREO_VERIFY( xBlock.AddEndMark(), "Failed to add terminator to Tovak Profile data file" ) )
        return false;

    // Moving the old future into the task leaves s_xSaving empty before it is assigned.
    // Overwriting a running std::async future would block the caller until that task ended.
    s_xSaving = std::async( std::launch::async,
                            [xBefore = std::move( s_xSaving ), xProfile = *pxData, xBlock = std::move( xBlock )]() mutable {
                                const bool bOthersWritten = !xBefore.valid() || xBefore.get();
                                // The write stands on the left of &&, so an earlier failure
                                // doesn't keep this profile from being written.
                                return ProfileFiles_Write( xProfile, xBlock ) && bOthersWritten;
                            } );
    return true;
}

void Tovak_Platform_Chunk_Profile::RunInTurn( std::function<void()> fnWork )
{
    s_xSaving = std::async( std::launch::async, [xBefore = std::move( s_xSaving ), fnWork = std::move( fnWork )]() mutable {
        // The work itself reports nothing; the answer of the earlier saves is passed on, or true
        // when there were none.
        const bool bOthersWritten = !xBefore.valid() || xBefore.get();
        fnWork();
        return bOthersWritten;
    } );
}

bool Tovak_Platform_Chunk_Profile::IsSaving()
{
    // A wait of zero seconds only polls, and leaves the answer for FinishSaving to fetch.
    return s_xSaving.valid() && s_xSaving.wait_for( std::chrono::seconds( 0 ) ) != std::future_status::ready;
}

bool Tovak_Platform_Chunk_Profile::FinishSaving()
{
    // get() empties the future, so a failure is reported once and a second call gives true.
    return !s_xSaving.valid() ||
           MIREO_VERIFY( s_xSaving.get(), "Error on Mireo_SaveBlock::SaveFile command - could not save Tovak Profile Data" );
}

bool Tovak_Platform_Chunk_Profile::IsPasswordLost()
{
    // The refusal is never reset, so the second flag is what limits the answer to one true. It is
    // set only once there is a refusal to tell.
    return s_bPasswordRefused && !std::exchange( s_bPasswordLossTold, true );
}

bool Tovak_Platform_Chunk_Profile::RemoveProfile( const Tovak_ProfileData& xProfile )
{
    if ( !xProfile.m_bSignatureSet )
        return true;

    const std::string xFile = GetFilePath( xProfile );
    // Success is judged by whether the file can still be found, so one that was already gone
    // counts as removed. The saved games go only after that, and survive a failure here.
    Mireo_Os::DeleteFile( xFile.c_str() );
    std::string xFound;
    if ( !MIREO_VERIFY( !Mireo_Os::FindFile( xFile.c_str(), xFound ), "Couldn't remove profile file" ) )
        return false;

    const std::string xFolder = GetFolderPath( xProfile );
    Tovak_Platform_Save_Game::DeleteAllSaves( xFolder );
    Mireo_Os::RemoveFolder( xFolder.c_str() ); // it stays when the player has put files of his own there
    // An account counts even when no password was seen in this run, since the keyring may have
    // been locked then.
    if ( s_axPasswordOwners.erase( xProfile.m_szSignature ) || ProfileFiles_HasAccount( xProfile ) )
        Mireo_Os::StorePassword( xProfile.m_szSignature, "" );
    return true;
}

std::string Tovak_Platform_Chunk_Profile::GetFolderPath( const Tovak_ProfileData& xProfile )
{
    // The flag decides, not the text: while MakeSignature is still searching, m_szSignature may
    // hold a candidate that was turned down.
    return xProfile.m_bSignatureSet ? ProfileFiles_GetFolder( xProfile.m_szSignature ) : std::string();
}

std::string Tovak_Platform_Chunk_Profile::GetFilePath( const Tovak_ProfileData& xProfile )
{
    return xProfile.m_bSignatureSet ? ProfileFiles_GetFile( xProfile.m_szSignature ) : std::string();
}
