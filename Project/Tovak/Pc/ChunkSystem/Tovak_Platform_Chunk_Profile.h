#pragma once

// Profiles on the PC's disk, for the profile manager. Each has a folder, named by its signature, that holds its saved games too:
//
//     Prof\<signature>\prof.prf
//
// The online password is kept in the user's keyring under the signature. The keyring may ask the user to unlock it, so it is
// touched only for profiles that have an account.

#include <functional>
#include <string>

struct Tovak_ProfileData;

class Tovak_Platform_Chunk_Profile
{
public:
    static void LoadProfiles(); // a file that gives no profile is listed as an unreadable one

    // Gives a profile that was just read the signature of the folder it was found in, whatever the file said, and its password.
    // False when that is no profile's file, or its profile is held already.
    static bool TieToFile( Tovak_ProfileData& xProfile, const char* szPath );

    static void MakeSignature( Tovak_ProfileData& xProfile );
    static bool RemoveProfile( const Tovak_ProfileData& xProfile ); // false: nothing was removed

    // A busy disk may take half a second, so files are written in the background, one after the other. Until FinishSaving has
    // been called, no function may be but these four and MakeSignature.
    static bool StartSaving( int iIndex );                 // as the profile is now. False: there is nothing to be written
    static void RunInTurn( std::function<void()> fnWork ); // other writing in a profile's folder
    static bool IsSaving();
    static bool FinishSaving(); // waits. False: of those started since the last call, one wasn't written

    // True once, after the keyring has refused a password: each later save would meet the same.
    static bool IsPasswordLost();

    // Empty without a signature.
    static std::string GetFolderPath( const Tovak_ProfileData& xProfile );
    static std::string GetFilePath( const Tovak_ProfileData& xProfile );
};
