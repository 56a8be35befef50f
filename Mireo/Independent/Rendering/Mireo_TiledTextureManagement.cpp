/*
 * Keeps a fixed table of tiles, in which the slot number is the handle and m_bInUse tells whether
 * a slot is taken. AddTile copies a template and stamps it with the current load group;
 * ResolveTextures turns the texture names into ids and has to run again when those ids change.
 * Removal by key, by group or at shutdown goes through RemoveTile, which also drops the texture
 * once no other tile uses it.
 */
#include "Rendering/Mireo_TiledTextureManagement.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Mireo_TextureManagement.h"

#include <array>
#include <climits>
#include <utility>

namespace
{
std::array<Mireo_TextureTile, MIREO_MAX_NO_OF_TEXTURE_TILES> g_axTiles;
void ( *s_pfnLoadGameTiles )() = nullptr;

// Gives the lowest slot that matches. Free slots are tested too, so a test meant for tiles must
// look at m_bInUse itself.
template <class Test> int FindTileSlot( Test fnMatches )
{
    for ( int iSlot = 0; iSlot < MIREO_MAX_NO_OF_TEXTURE_TILES; ++iSlot )
        if ( fnMatches( g_axTiles[iSlot] ) )
            return iSlot;
    return MIREO_INVALID_HANDLE;
}

bool VerifyTileHandle( int iHandle )
{
    return MIREO_VERIFY( 0 <= iHandle && iHandle < MIREO_MAX_NO_OF_TEXTURE_TILES && g_axTiles[iHandle].m_bInUse, "" );
}

void RemoveTilesOfGroups( unsigned int uLowest, unsigned int uHighest )
{
    for ( int iSlot = 0; iSlot < MIREO_MAX_NO_OF_TEXTURE_TILES; ++iSlot )
        if ( const unsigned int uGroup = g_axTiles[iSlot].m_iLoadGroup; uLowest <= uGroup && uGroup <= uHighest )
            Mireo_TiledTextureManagement::RemoveTile( iSlot );
}
}

void Mireo_TiledTextureManagement::SetInitialiseHook( void ( *pfnLoadTiles )() )
{
    s_pfnLoadGameTiles = pfnLoadTiles;
}

void Mireo_TiledTextureManagement::Initialise()
{
    // Cleared before the hook runs, or what it adds would be lost. No textures are dropped here,
    // unlike in Shutdown.
    g_axTiles.fill( {} );
    if ( s_pfnLoadGameTiles )
        s_pfnLoadGameTiles();
}

void Mireo_TiledTextureManagement::Shutdown()
{
    RemoveTilesOfGroups( 0, UINT_MAX );
}

void Mireo_TiledTextureManagement::Reset()
{
    RemoveTilesOfGroups( MIREO_TEXTURE_GROUP_PERMANENT + 1, UINT_MAX );
}

// The key isn't checked against the table: a second tile with the same key gets its own slot, and
// FindTile gives the lower of the two.
int Mireo_TiledTextureManagement::AddTile( uint32_t uKey, const Mireo_TextureTile& xTemplate )
{
    const int iFree = FindTileSlot( []( const Mireo_TextureTile& xTile ) { return !xTile.m_bInUse; } );
    if ( !MIREO_VERIFY( MIREO_INVALID_HANDLE != iFree, "No free tile slots. Increase MIREO_MAX_NO_OF_TEXTURE_TILES." ) )
        return MIREO_INVALID_HANDLE;

    Mireo_TextureTile& xTile = g_axTiles[iFree];
    // The template is copied first, since it would overwrite the key, the group and the mark set
    // below. Its texture id stands until ResolveTextures.
    xTile = xTemplate;
    xTile.m_uKey = uKey;
    xTile.m_iLoadGroup = Mireo_TextureManagement::GetLoadGroup();
    xTile.m_bInUse = true;
    return iFree;
}

void Mireo_TiledTextureManagement::ResolveTextures()
{
    for ( Mireo_TextureTile& xTile : g_axTiles )
        if ( xTile.m_bInUse )
            xTile.m_iTextureID = Mireo_TextureManagement::FindTexture( xTile.m_xTextureName.c_str() );
}

void Mireo_TiledTextureManagement::SetTileLoadGroup( int iHandle, int iLoadGroup )
{
    if ( VerifyTileHandle( iHandle ) )
        g_axTiles[iHandle].m_iLoadGroup = iLoadGroup;
}

int Mireo_TiledTextureManagement::FindTile( uint32_t uKey )
{
    return FindTileSlot( [=]( const Mireo_TextureTile& xTile ) { return xTile.m_bInUse && xTile.m_uKey == uKey; } );
}

const Mireo_TextureTile* Mireo_TiledTextureManagement::FindTileData( uint32_t uKey )
{
    const int iHandle = FindTile( uKey );
    return iHandle == MIREO_INVALID_HANDLE ? nullptr : &g_axTiles[iHandle];
}

const Mireo_TextureTile& Mireo_TiledTextureManagement::GetTile( int iHandle )
{
    // Returned for a bad handle, so that the reference is valid in either case.
    static const Mireo_TextureTile s_xNoTile;
    return VerifyTileHandle( iHandle ) ? g_axTiles[iHandle] : s_xNoTile;
}

bool Mireo_TiledTextureManagement::IsTextureUsed( int iTextureID )
{
    const auto UsesIt = [=]( const Mireo_TextureTile& xTile ) { return xTile.m_bInUse && xTile.m_iTextureID == iTextureID; };
    return FindTileSlot( UsesIt ) != MIREO_INVALID_HANDLE;
}

void Mireo_TiledTextureManagement::RemoveTile( int iIdx )
{
    if ( !MIREO_VERIFY( 0 <= iIdx && iIdx < MIREO_MAX_NO_OF_TEXTURE_TILES, "" ) || !g_axTiles[iIdx].m_bInUse )
        return;

    // The texture may have gone with its group, and its id to another.
    const Mireo_TextureTile xTile = std::exchange( g_axTiles[iIdx], {} );
    // The slot is already empty, so only other tiles count. If tiles 4 and 9 both use texture 12,
    // removing 4 keeps it and removing 9 then drops it. When the name no longer leads to 12, the
    // texture is left alone.
    if ( !IsTextureUsed( xTile.m_iTextureID ) &&
         Mireo_TextureManagement::FindTexture( xTile.m_xTextureName.c_str() ) == xTile.m_iTextureID )
        Mireo_TextureManagement::RemoveTexture( xTile.m_iTextureID );
}

// Takes out one tile; another with the same key stays.
bool Mireo_TiledTextureManagement::RemoveTileByKey( uint32_t uKey )
{
    const int iHandle = FindTile( uKey );
    if ( iHandle == MIREO_INVALID_HANDLE )
        return false;
    RemoveTile( iHandle );
    return true;
}

void Mireo_TiledTextureManagement::RemoveTileGroup( int iLoadGroup )
{
    RemoveTilesOfGroups( iLoadGroup, iLoadGroup );
}
