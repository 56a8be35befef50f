/*
 * Turns a profile's chunk into an entry of Tovak_Game_Profile_Manager, and an entry back into a
 * chunk. Both ways share one layout of size, data and trailer, so a change to one needs the same
 * change to the other.
 */
#include "ChunkSystem/Tovak_Chunk_Profile.h"

#include "ChunkSystem/Tovak_Platform_Chunk_Profile.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"
#include "LoadAndSave/Mireo_SaveBlock.h"

namespace
{
constexpr int PROFILE_CHUNK_VERSION = 8;
constexpr uint32_t PROFILE_CHUNK_TRAILER = 0x464F5250;
}

bool Tovak_Chunk_Profile::ReadProfileChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= PROFILE_CHUNK_VERSION, "Unrecognised chunk version" ) )
        return false;
    // Version 9 has been refused above. Version 7 gets here: its whole body is skipped and the
    // chunk counts as handled, but no profile is added.
    if ( !MIREO_VERIFY( xHeader.m_iVersion == PROFILE_CHUNK_VERSION,
                        "Old version of profiles: please delete your prof directory!" ) )
    {
        xBody.Skip( xBody.GetBytesLeft() );
        return true;
    }

    Tovak_ProfileData xProfile;
    xProfile.InitialiseNew();
    Mireo_RecordCursor xData = xBody.SubCursor( xBody.Read<uint32_t>() );
    xProfile.ReadFromChunkBuffer( xData );
    MIREO_ASSERT( !xData.HasFailed() && xData.GetBytesLeft() == 0, "Incorrect size read" );

    // A profile that can't be tied to its file is dropped quietly; the trailer is still read and
    // the result is still true.
    if ( Tovak_Platform_Chunk_Profile::TieToFile( xProfile, Mireo_Chunk_Loaders::GetCurrentFileName() ) )
        Tovak_Game_Profile_Manager::AddLoadedProfile( xProfile );

    const bool bTrailerSound = xBody.Marker( PROFILE_CHUNK_TRAILER );
    MIREO_ASSERT( bTrailerSound, "Trailer check failed" );
    return true;
}

bool Tovak_Chunk_Profile::WriteProfileChunk( Mireo_SaveBlock& xBlock, int iProfile )
{
    Tovak_ProfileData* pxProfile = Tovak_Game_Profile_Manager::GetProfile( iProfile );
    if ( !MIREO_VERIFY( iProfile >= 0, "Trying to save profile with negative number!" ) || !pxProfile )
        return false;

    pxProfile->m_xLastSaved = Mireo_Time_System::GetCurrentTimeAndDate();
    // The lambda copies the pointer, not the profile, so the profile has to exist when the lambda
    // runs.
    return xBlock.AddChunk( TAG, PROFILE_CHUNK_VERSION, [=]( Mireo_RecordCursor& xRecord ) {
        xRecord.Write( pxProfile->GetChunkBufferSize() );
        pxProfile->WriteToChunkBuffer( xRecord );
        xRecord.Write( PROFILE_CHUNK_TRAILER );
    } );
}
