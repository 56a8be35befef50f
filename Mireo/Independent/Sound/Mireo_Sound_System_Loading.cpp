// The table of loaded sounds.

#include "Sound/Mireo_Sound_State.h"

#include "Core/Mireo_Assert.h"

// Turns an ID into its index in the table, or MIREO_INVALID_HANDLE if it is not registered. It
// raises no complaint itself; callers that need the sound verify the result.
static int Sound_FindLoadedIndex( int iSoundID )
{
    const auto xFound = g_xSoundState.m_xLoadedIndexOfID.find( iSoundID );
    return xFound != g_xSoundState.m_xLoadedIndexOfID.end() ? xFound->second : MIREO_INVALID_HANDLE;
}

int Mireo_Sound_System::RegisterSound( int iSoundID )
{
    int iLoaded;
    // The ID is tested first, so a duplicate does not use up an index.
    if ( !MIREO_VERIFY( !IsSoundLoaded( iSoundID ), "sound already loaded" ) ||
         !MIREO_VERIFY( g_xSoundState.m_xLoadedIndices.AllocateHandle( iLoaded ), "No more space!" ) )
        return MIREO_INVALID_HANDLE;

    g_xSoundState.m_xLoadedIndexOfID[iSoundID] = iLoaded;
    // An index may have been used before. Clearing the entry removes the old data owner and name
    // hash, which would otherwise tie the new sound to them.
    g_xSoundState.m_axLoaded[iLoaded] = {};
    g_xSoundState.m_axLoaded[iLoaded].m_bOfLevel = g_xSoundState.m_bRecordLevelSounds;
    return iLoaded;
}

bool Mireo_Sound_System::LoadSound( std::span<const uint8_t> aucWaveFile, int iSoundID, uint32_t uNameHash )
{
    // An ID that is already loaded is refused here, before RegisterSound would complain about it.
    const int iLoaded = IsSoundLoaded( iSoundID ) ? MIREO_INVALID_HANDLE : RegisterSound( iSoundID );
    if ( iLoaded == MIREO_INVALID_HANDLE )
        return false;
    if ( !Mireo_DirectSound::LoadSound( aucWaveFile, iLoaded ) )
    {
        // Undoes the registration, so the ID can be tried again and the index is free.
        UnloadSound( iSoundID );
        return false;
    }

    // If two sounds share a hash, it stays with the first. The second does not record it, so
    // unloading the second does not erase the entry of the first. Zero means no hash.
    if ( uNameHash != 0 && g_xSoundState.m_xIDOfNameHash.emplace( uNameHash, iSoundID ).second )
        g_xSoundState.m_axLoaded[iLoaded].m_uNameHash = uNameHash;
    return true;
}

void Mireo_Sound_System::MapSound( int iNewID, int iExistingID )
{
    const int iExisting = Sound_FindLoadedIndex( iExistingID );
    if ( !MIREO_VERIFY( iExisting != MIREO_INVALID_HANDLE, "Existingination sound for mapping hasn't been loaded yet" ) )
        return;

    // Owners never form a chain: if B uses the data of A and C is mapped to B, C gets A as its
    // owner. LoadSoundData and UnloadSound rely on this, as they follow a single step.
    const int iOwner = g_xSoundState.m_axLoaded[iExisting].m_iDataOwner;
    if ( const int iLoaded = RegisterSound( iNewID ); iLoaded != MIREO_INVALID_HANDLE )
        g_xSoundState.m_axLoaded[iLoaded].m_iDataOwner = iOwner != MIREO_INVALID_HANDLE ? iOwner : iExisting;
}

bool Mireo_Sound_System::LoadSoundData( int iSoundID )
{
    const int iLoaded = Sound_FindLoadedIndex( iSoundID );
    if ( !MIREO_VERIFY( iLoaded != MIREO_INVALID_HANDLE, "sound not loaded" ) )
        return false;

    const int iOwner = g_xSoundState.m_axLoaded[iLoaded].m_iDataOwner;
    // A mapped ID has no wave of its own, so the data is loaded into the entry of its owner.
    return Mireo_DirectSound::LoadReplaceableSound( iOwner != MIREO_INVALID_HANDLE ? iOwner : iLoaded );
}

bool Mireo_Sound_System::RemapSound( int iExistingID, int iNewID )
{
    const int iExisting = Sound_FindLoadedIndex( iExistingID ), iNew = Sound_FindLoadedIndex( iNewID );
    // Both must be loaded. Mapping a sound to itself succeeds without a call to the platform.
    return MIREO_VERIFY( iExisting != MIREO_INVALID_HANDLE, "existing sound not loaded" ) &&
           MIREO_VERIFY( iNew != MIREO_INVALID_HANDLE, "new sound not loaded" ) &&
           ( iExisting == iNew || Mireo_DirectSound::ReplaceSound( iExisting, iNew ) );
}

bool Mireo_Sound_System::UnloadSound( int iSoundID )
{
    const int iLoaded = Sound_FindLoadedIndex( iSoundID );
    if ( !MIREO_VERIFY( iLoaded != MIREO_INVALID_HANDLE, "failed to unload sound: sound not found" ) )
        return false;

    // Ids that share its wave fall silent, or they would play whatever is loaded next in its place.
    for ( Mireo_LoadedSound& xOther : g_xSoundState.m_axLoaded )
    {
        if ( xOther.m_iDataOwner == iLoaded )
            xOther.m_iDataOwner = MIREO_INVALID_HANDLE;
    }
    // The entry is still needed for its name hash, so the index is released last. The entry itself
    // is not cleared; RegisterSound does that when the index is used again.
    Mireo_DirectSound::FreeSoundData( iLoaded );
    g_xSoundState.m_xIDOfNameHash.erase( g_xSoundState.m_axLoaded[iLoaded].m_uNameHash );
    g_xSoundState.m_xLoadedIndexOfID.erase( iSoundID );
    g_xSoundState.m_xLoadedIndices.ReleaseHandle( iLoaded );
    return true;
}

bool Mireo_Sound_System::IsSoundLoaded( int iSoundID )
{
    return g_xSoundState.m_xLoadedIndexOfID.contains( iSoundID );
}

Mireo_LoadedSoundInfo* Mireo_Sound_System::GetLoadedSoundById( int iSoundID )
{
    // An unknown ID gives null without complaint, because GetLoadedSound lets the invalid handle
    // pass quietly.
    return GetLoadedSound( Sound_FindLoadedIndex( iSoundID ) );
}

Mireo_LoadedSoundInfo* Mireo_Sound_System::GetLoadedSound( int iLoadedIndex )
{
    // The invalid handle is an expected answer to a failed search and just gives null. Any other
    // index outside the table is reported as a mistake.
    const bool bInTable =
        iLoadedIndex != MIREO_INVALID_HANDLE &&
        MIREO_VERIFY( iLoadedIndex >= 0 && iLoadedIndex < std::ssize( g_xSoundState.m_axLoaded ), "Invalid loaded sound index" );
    return bInTable ? &g_xSoundState.m_axLoaded[iLoadedIndex] : nullptr;
}

int Mireo_Sound_System::GetSoundIdFromHash( uint32_t uNameHash )
{
    const auto xFound = g_xSoundState.m_xIDOfNameHash.find( uNameHash );
    // A hash nobody registered gives MIREO_SID_NO_SOUND, not an invalid handle, as the result is
    // an ID.
    return xFound != g_xSoundState.m_xIDOfNameHash.end() ? xFound->second : MIREO_SID_NO_SOUND;
}
