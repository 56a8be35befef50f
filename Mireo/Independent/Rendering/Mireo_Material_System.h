#pragma once

// The materials of the loaded level and its objects: a texture, how it is drawn, and what it is made of. Resource files create
// them in the textures' current load group. When all 500 are taken, a new one is reported and gets MIREO_MATERIAL_NONE.

#include "Core/Mireo_Types.h"

inline constexpr int MIREO_MAX_NO_OF_MATERIALS = 500;
inline constexpr int MIREO_FIRST_MATERIAL_ID = 1000;

// As resource files store them.
enum Mireo_MaterialFlags : uint32_t
{
    MIREO_MATERIAL_FLAG_SELF_LIT = 0x1,
    MIREO_MATERIAL_FLAG_TRANSLUCENT = 0x2,
    MIREO_MATERIAL_FLAG_DETAIL = 0x4,
    MIREO_MATERIAL_FLAG_SPHERE_MAP = 0x80,
    MIREO_MATERIAL_FLAG_WATER = 0x200,
    MIREO_MATERIAL_FLAG_SCROLLING = 0x400,
    MIREO_MATERIAL_FLAG_ADDITIVE = 0x1000,
    MIREO_MATERIAL_FLAG_RAIN_SPLASH = 0x4000,
    MIREO_MATERIAL_FLAG_ROUGH = 0x10000, // the less opaque its texture, the more of the texture of rock is added

    // Of a translucent one in a level: leaves are there or not. If their edges were blended, the texture pass, which comes after
    // that, would draw what shines through them in the colours of leaves.
    MIREO_MATERIAL_FLAG_CUT_OUT = 0x20000,

    // Only the edges of its triangles are drawn, a pixel wide from however far. Inside of what is thin it keeps that from
    // breaking up into dots. Of a level, and without a texture pass of its own.
    MIREO_MATERIAL_FLAG_WIRE = 0x40000,
};

struct Mireo_Material
{
    int m_iTextureID = MIREO_TEXTURE_NONE;
    uint32_t m_uFlags = 0;
    uint32_t m_uGameMaterial = 0; // stone, wood and so on: the game's business
};

class Mireo_Material_System
{
public:
    static void Initialise();
    static void Shutdown();
    static void Reset(); // no material outlasts it

    static int CreateMaterial();
    static int FindMaterialByTexture( int iTextureID, bool bCreate );
    static void DestroyMaterial( int iMaterialID );
    static void DestroyMaterialGroup( int iLoadGroup );

    // Null, no texture and no flags for MIREO_MATERIAL_NONE and for an id that is free. An id out of range is reported as well.
    static Mireo_Material* GetMaterial( int iMaterialID );
    static int GetTextureID( int iMaterialID );
    static uint32_t GetFlags( int iMaterialID );

    // A resource file names materials by their place in its own list, the original index. The list holds until the next file's.
    static void SetConversionArraySize( int iSize );
    static int CreateMaterialForOriginalIndex( int iOriginalIndex );
    static int ConvertMaterialIndex( int iOriginalIndex ); // -1 gives none; so does an index outside the list, with a report
};
