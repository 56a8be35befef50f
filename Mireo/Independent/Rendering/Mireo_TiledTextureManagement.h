#pragma once

// Named rectangles of textures, which menus and the HUD draw. A tile is found by the hash id of its name, extension included.
// It knows its texture by name, and has the id after ResolveTextures. The last tile of a texture takes the texture with it.

#include "Core/Mireo_Types.h"

#include <string>

inline constexpr int MIREO_MAX_NO_OF_TEXTURE_TILES = 256;

struct Mireo_TextureTile
{
    // The tile's own size, in texels.
    float GetWidth() const { return ( m_fRight - m_fLeft ) * static_cast<float>( m_uTextureWidth ); }
    float GetHeight() const { return ( m_fBottom - m_fTop ) * static_cast<float>( m_uTextureHeight ); }

    std::string m_xTextureName;
    int m_iTextureID = MIREO_TEXTURE_NONE;
    float m_fLeft = 0.0f; // texture coordinates
    float m_fTop = 0.0f;
    float m_fRight = 0.0f;
    float m_fBottom = 0.0f;
    uint32_t m_uTextureWidth = 0; // of the whole texture, in texels
    uint32_t m_uTextureHeight = 0;
    uint32_t m_uKey = 0;
    int m_iLoadGroup = 0;
    bool m_bInUse = false;
};

class Mireo_TiledTextureManagement
{
public:
    static void SetInitialiseHook( void ( *pfnLoadTiles )() ); // the game loads its own tiles at the end of Initialise
    static void Initialise();
    static void Shutdown();
    static void Reset(); // keeps the permanent group

    // In the textures' current load group. Gives the handle; reported and -1 when all slots are taken.
    static int AddTile( uint32_t uKey, const Mireo_TextureTile& xTemplate );
    static void ResolveTextures();
    static void SetTileLoadGroup( int iHandle, int iLoadGroup );

    static int FindTile( uint32_t uKey ); // -1 when there is none
    static const Mireo_TextureTile* FindTileData( uint32_t uKey );
    static const Mireo_TextureTile& GetTile( int iHandle ); // reported and an empty tile for a bad handle
    static bool IsTextureUsed( int iTextureID );

    static void RemoveTile( int iIdx );
    static bool RemoveTileByKey( uint32_t uKey );
    static void RemoveTileGroup( int iLoadGroup );
};
