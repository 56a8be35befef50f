/*
 * Maps texture names to ids and back, and decides when and in which load group a texture is
 * created. The name tree hands out the ids, which index the table of records; the hash tree is a
 * second way to the same ids. Adding only fills a record, LoadTextures passes the records to the
 * platform, and a change of the current group calls it first. The trees exist from Initialise to
 * Shutdown, and without them lookups find nothing.
 */
#include "Rendering/Mireo_TextureManagement.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_HashTree.h"
#include "Core/Mireo_NameTree.h"
#include "Rendering/Mireo_Platform_Texture.h"

#include <array>
#include <optional>
#include <string>
#include <vector>

namespace
{
struct Mireo_TextureRecord
{
    std::string m_xName; // empty while the id is free
    uint32_t m_uHashID = 0;
    int m_iLoadGroup = MIREO_TEXTURE_NOT_LOADED;
    uint32_t m_uFlags = 0;
};

std::array<Mireo_TextureRecord, MIREO_MAX_NO_OF_TEXTURES> s_axTextures;
std::optional<Mireo_NameTree> s_xTextureNameTree; // its handles are the ids
int s_iNumberOfTextures = 0;
int s_iTextureLoadGroup = MIREO_TEXTURE_GROUP_DEFAULT;
std::vector<int> s_aiTextureConversionList;

// Two names can share a hash, and then only the first is in this tree. So its handles can't be trusted to be the ids.
std::optional<Mireo_HashTree> s_xTextureHashTree;
std::array<int, MIREO_MAX_NO_OF_TEXTURES> s_aiTextureOfHashHandle;

Mireo_TextureRecord* FindTextureRecord( int iTextureID )
{
    const bool bInUse = iTextureID >= 0 && iTextureID < MIREO_MAX_NO_OF_TEXTURES && !s_axTextures[iTextureID].m_xName.empty();
    return bInUse ? &s_axTextures[iTextureID] : nullptr;
}

// The name must not be registered yet, which FindOrAddTexture checks; otherwise its record would
// be overwritten and counted twice.
int RegisterTexture( const char* szName )
{
    if ( !MIREO_VERIFY( s_xTextureNameTree, "Mireo_TextureManagement not initialised" ) ||
         !MIREO_VERIFY( s_iNumberOfTextures < MIREO_MAX_NO_OF_TEXTURES, "No more space!" ) )
        return MIREO_TEXTURE_NONE;

    int iID = MIREO_TEXTURE_NONE;
    s_xTextureNameTree->Find( szName, true, iID );
    s_axTextures[iID] = { szName, Mireo_CalculateHashIDNoExtension( szName ) };
    ++s_iNumberOfTextures;

    int iHashIndex = MIREO_INVALID_HANDLE;
    const bool bHashTaken = s_xTextureHashTree->Find( s_axTextures[iID].m_uHashID, true, iHashIndex );
    // With a shared hash the newcomer keeps its id and is found by name, while the hash goes on
    // leading to the first.
    if ( MIREO_VERIFY( !bHashTaken, "Texture hash tree and name tree out of snyc." ) )
        s_aiTextureOfHashHandle[iHashIndex] = iID;
    return iID;
}

// The test also sees free ids, which RemoveTexture ignores, and textures still waiting to be
// loaded, whose group is MIREO_TEXTURE_NOT_LOADED. Reset therefore leaves the waiting ones
// registered.
template <class Test> void RemoveTexturesByGroup( Test fnRemoveGroup )
{
    for ( int iID = 0; iID < MIREO_MAX_NO_OF_TEXTURES; ++iID )
        if ( fnRemoveGroup( s_axTextures[iID].m_iLoadGroup ) )
            Mireo_TextureManagement::RemoveTexture( iID );
}
}

void Mireo_TextureManagement::Initialise()
{
    // Makes a second call start from nothing. Before the first one no record is in use, so the
    // missing trees aren't touched.
    Shutdown();
    s_xTextureNameTree.emplace( MIREO_MAX_NO_OF_TEXTURES );
    s_xTextureHashTree.emplace( MIREO_MAX_NO_OF_TEXTURES );
    s_iTextureLoadGroup = MIREO_TEXTURE_GROUP_DEFAULT;
}

void Mireo_TextureManagement::Shutdown()
{
    // Has to come before the trees go, because RemoveTexture uses both.
    RemoveAllTextures();
    s_xTextureNameTree.reset();
    s_xTextureHashTree.reset();
    SetConversionListSize( 0 );
}

void Mireo_TextureManagement::Reset()
{
    RemoveTexturesByGroup( []( int iGroup ) { return iGroup > MIREO_TEXTURE_GROUP_PERMANENT; } );
    SetConversionListSize( 0 );
}

int Mireo_TextureManagement::FindOrAddTexture( const char* szName, int iLoadGroup, bool* pbIsNew )
{
    if ( pbIsNew )
        *pbIsNew = false;
    if ( !szName || !*szName )
        return MIREO_TEXTURE_NONE;

    const int iPreviousGroup = s_iTextureLoadGroup;
    SetLoadGroup( iLoadGroup );
    int iID = FindTexture( szName );
    if ( iID == MIREO_TEXTURE_NONE )
    {
        iID = RegisterTexture( szName );
        if ( pbIsNew )
            *pbIsNew = iID != MIREO_TEXTURE_NONE;
    }
    // Creates a new texture in the group asked for. With 2 current and 5 asked for, the first
    // switch loads what was waiting in 2, the name is registered, and this switch loads it in 5
    // before going back to 2. When both groups are the same, neither switch does anything and the
    // texture waits.
    SetLoadGroup( iPreviousGroup );
    return iID;
}

void Mireo_TextureManagement::LoadTextures()
{
    for ( int iID = 0; iID < MIREO_MAX_NO_OF_TEXTURES; ++iID )
        if ( const char* szName = GetTextureName( iID ) )
            Mireo_Platform_Texture::Load( szName, iID );
}

void Mireo_TextureManagement::SetLoadGroup( int iLoadGroup )
{
    if ( iLoadGroup == s_iTextureLoadGroup )
        return;
    // The old group must still be current while the waiting textures are created.
    LoadTextures();
    s_iTextureLoadGroup = iLoadGroup;
}

int Mireo_TextureManagement::GetLoadGroup()
{
    return s_iTextureLoadGroup;
}

bool Mireo_TextureManagement::LoadFileInGroup( const char* szPath, int iLoadGroup )
{
    const int iPreviousGroup = s_iTextureLoadGroup;
    SetLoadGroup( iLoadGroup );
    const bool bRead = Mireo_Chunk_Loaders::LoadFileWithFlag( szPath, 0 );
    // Runs even if the file could not be read, and while the file's group is still current. The
    // old group is then set directly, as SetLoadGroup would go through all the textures again.
    LoadTextures();
    s_iTextureLoadGroup = iPreviousGroup;
    return bRead;
}

void Mireo_TextureManagement::RemoveTexture( int iTextureID )
{
    Mireo_TextureRecord* pxTexture = FindTextureRecord( iTextureID );
    if ( !pxTexture )
        return;

    Mireo_Platform_Texture::Release( iTextureID );
    s_xTextureNameTree->RemoveAndFreeHandle( pxTexture->m_xName.c_str() );
    const int iHashIndex = s_xTextureHashTree->Find( pxTexture->m_uHashID );
    // Of two textures with one hash, only the one that the entry leads to may remove it. If 3 came
    // first and 7 shares its hash, removing 7 finds 3 here and leaves the entry.
    if ( iHashIndex != MIREO_INVALID_HANDLE && s_aiTextureOfHashHandle[iHashIndex] == iTextureID )
        s_xTextureHashTree->RemoveAndFreeHandle( pxTexture->m_uHashID );
    *pxTexture = {};
    --s_iNumberOfTextures;
}

void Mireo_TextureManagement::RemoveTextureGroup( int iLoadGroup )
{
    RemoveTexturesByGroup( [=]( int iGroup ) { return iGroup == iLoadGroup; } );
    // The list could still hold ids that are now free and may go to other textures.
    SetConversionListSize( 0 );
}

void Mireo_TextureManagement::RemoveAllTextures()
{
    RemoveTexturesByGroup( []( int ) { return true; } );
}

int Mireo_TextureManagement::FindTexture( const char* szName )
{
    return s_xTextureNameTree ? s_xTextureNameTree->Find( szName ) : MIREO_TEXTURE_NONE;
}

int Mireo_TextureManagement::FindTextureByHash( uint32_t uHashID )
{
    const int iHashIndex = s_xTextureHashTree && uHashID != 0 ? s_xTextureHashTree->Find( uHashID ) : MIREO_INVALID_HANDLE;
    return iHashIndex != MIREO_INVALID_HANDLE ? s_aiTextureOfHashHandle[iHashIndex] : MIREO_TEXTURE_NONE;
}

int Mireo_TextureManagement::GetNumberOfTextures()
{
    return s_iNumberOfTextures;
}

const Mireo_NameTree* Mireo_TextureManagement::GetNameTree()
{
    return s_xTextureNameTree ? &*s_xTextureNameTree : nullptr;
}

// The pointer leads into the record and is good only until the texture is removed.
const char* Mireo_TextureManagement::GetTextureName( int iTextureID )
{
    const Mireo_TextureRecord* pxTexture = FindTextureRecord( iTextureID );
    return pxTexture ? pxTexture->m_xName.c_str() : nullptr;
}

uint32_t Mireo_TextureManagement::GetTextureHash( int iTextureID )
{
    const Mireo_TextureRecord* pxTexture = FindTextureRecord( iTextureID );
    return pxTexture ? pxTexture->m_uHashID : 0;
}

int Mireo_TextureManagement::GetTextureLoadGroup( int iTextureID )
{
    const Mireo_TextureRecord* pxTexture = FindTextureRecord( iTextureID );
    return pxTexture ? pxTexture->m_iLoadGroup : MIREO_TEXTURE_NOT_LOADED;
}

void Mireo_TextureManagement::SetTextureLoadGroup( int iTextureID, int iLoadGroup )
{
    if ( Mireo_TextureRecord* pxTexture = FindTextureRecord( iTextureID ) )
        pxTexture->m_iLoadGroup = iLoadGroup;
}

uint32_t Mireo_TextureManagement::GetTextureFlags( int iTextureID )
{
    const Mireo_TextureRecord* pxTexture = FindTextureRecord( iTextureID );
    return pxTexture ? pxTexture->m_uFlags : 0;
}

void Mireo_TextureManagement::SetTextureFlags( int iTextureID, uint32_t uFlags )
{
    if ( Mireo_TextureRecord* pxTexture = FindTextureRecord( iTextureID ) )
        pxTexture->m_uFlags = uFlags;
}

void Mireo_TextureManagement::SetConversionListSize( int iSize )
{
    // Every place starts anew as MIREO_TEXTURE_NONE, even when the size stays the same, and a
    // negative size gives an empty list.
    s_aiTextureConversionList = std::vector<int>( std::max( iSize, 0 ), MIREO_TEXTURE_NONE );
}

int Mireo_TextureManagement::GetConversionListSize()
{
    return static_cast<int>( s_aiTextureConversionList.size() );
}

int Mireo_TextureManagement::StoreTexture( const char* szName, int originalIndex )
{
    // Comes before the check of the index, so with a wrong one the texture is still registered and
    // only the list is left alone.
    const int iID = FindOrAddTexture( szName, s_iTextureLoadGroup );
    const int ConversionListSize = GetConversionListSize();
    if ( MIREO_VERIFY( 0 <= originalIndex && originalIndex < ConversionListSize, "Invalid original index." ) )
        s_aiTextureConversionList[originalIndex] = iID;
    return iID;
}

int Mireo_TextureManagement::ConvertTextureIndex( int index )
{
    const int ConversionListSize = GetConversionListSize();
    if ( !MIREO_VERIFY( 0 <= index && index < ConversionListSize, "Invalid texture index passed for conversion." ) )
        return 0;
    // A place that StoreTexture hasn't filled gives MIREO_TEXTURE_NONE.
    return s_aiTextureConversionList[index];
}
