#pragma once

// The device's textures, by the ids of Mireo_TextureManagement. They outlast a reset of the device. A texture whose picture is
// missing or damaged is reported once and stays unloaded, and what uses it is drawn without it.

#include "Rendering/Direct3D8_Types.h"
#include "Rendering/Mireo_TextureManagement.h"

#include <span>

class Mireo_Platform_Texture
{
public:
    // From the folder "graphics", as a ".dds" file if there is one. Does nothing for a texture that is loaded.
    static void Load( const char* szName, int iTextureID );

    // From the bytes of a picture file inside a resource file. The texture's load group becomes the current one.
    static void LoadFromMemory( std::span<const uint8_t> aucFile, int iTextureID );

    // After a change of the player's texture detail. What came from a file is read anew, so that larger levels take no memory
    // when they aren't shown.
    static void FollowDetail( int iTextureID );

    static void Release( int iTextureID );

    // Null for any id without a texture.
    static const D3DTexturePtr& Get( int iTextureID )
    {
        return iTextureID >= 0 && iTextureID < MIREO_MAX_NO_OF_TEXTURES ? TextureStorage[iTextureID] : s_pxNone;
    }

    static inline D3DTexturePtr TextureStorage[MIREO_MAX_NO_OF_TEXTURES]; // null where none was created

private:
    static inline const D3DTexturePtr s_pxNone;
};
