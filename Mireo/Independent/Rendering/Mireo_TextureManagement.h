#pragma once

// Gives every texture a small id, found by its file name without regard to case and extension, and remembers the load group that
// it was created in, so that a level's or the front end's textures can be dropped together. Adding a texture only registers its
// name: it is created by the next LoadTextures, or when the current group changes. When all 250 ids are taken, a new name is
// reported and gets MIREO_TEXTURE_NONE.

#include "Core/Mireo_Types.h"

class Mireo_NameTree;

inline constexpr int MIREO_MAX_NO_OF_TEXTURES = 250;

// Load groups. The game has more of its own, above these.
inline constexpr int MIREO_TEXTURE_NOT_LOADED = 0;
inline constexpr int MIREO_TEXTURE_GROUP_PERMANENT = 1; // the only one that outlasts Reset
inline constexpr int MIREO_TEXTURE_GROUP_DEFAULT = 2;

// As resource files store them.
enum Mireo_TextureFlags : uint32_t
{
    MIREO_TEXTURE_FLAG_ALPHA_BLENDED = 0x8, // else its alpha is only tested
    MIREO_TEXTURE_FLAG_MOVIE = 0x100,
};

class Mireo_TextureManagement
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset();

    // A name begins with a backslash and lies below the texture folder. In another group than the current one the texture is
    // created at once. A null or empty name gives MIREO_TEXTURE_NONE.
    static int FindOrAddTexture( const char* szName, int iLoadGroup, bool* pbIsNew = nullptr );
    static void LoadTextures(); // creates all that are not loaded, in the current group

    static void SetLoadGroup( int iLoadGroup ); // what is waiting is first loaded in the old group
    static int GetLoadGroup();
    static bool LoadFileInGroup( const char* szPath, int iLoadGroup ); // a resource file, and the textures that it names

    static void RemoveTexture( int iTextureID );
    static void RemoveTextureGroup( int iLoadGroup );
    static void RemoveAllTextures();

    // MIREO_TEXTURE_NONE when there is none. The hash is Mireo_CalculateHashIDNoExtension of the name.
    static int FindTexture( const char* szName );
    static int FindTextureByHash( uint32_t uHashID );
    static int GetNumberOfTextures();
    static const Mireo_NameTree* GetNameTree();

    // An id that is not in use has a null name and 0 for all else, and setting does nothing.
    static const char* GetTextureName( int iTextureID );
    static uint32_t GetTextureHash( int iTextureID );
    static int GetTextureLoadGroup( int iTextureID );
    static void SetTextureLoadGroup( int iTextureID, int iLoadGroup ); // for whoever creates the texture
    static bool IsTextureLoaded( int iTextureID ) { return GetTextureLoadGroup( iTextureID ) != MIREO_TEXTURE_NOT_LOADED; }
    static uint32_t GetTextureFlags( int iTextureID );
    static void SetTextureFlags( int iTextureID, uint32_t uFlags );

    // A resource file names textures by their place in its own list, the original index. The list holds until the next file's.
    static void SetConversionListSize( int iSize );
    static int GetConversionListSize();
    static int StoreTexture( const char* szName, int originalIndex ); // adds it in the current group; gives its id
    static int ConvertTextureIndex( int index );                      // reported and 0 outside the list
};
