#pragma once

// What the engine's materials mean to the game, and the game's part in the engine's decals, rain and particles.

#include <cstdint>

class Mireo_Extended_Particle;
struct Mireo_DecalTemplate;

// Stored in the material records of resource files. The values that have no name here differ only in their sounds and effects.
enum Tovak_Material_Type : uint8_t
{
    TOVAK_MATERIAL_DEFAULT = 0,
    TOVAK_MATERIAL_STONE = 1,
    TOVAK_MATERIAL_SOFT_COVER = 2,
    TOVAK_MATERIAL_EARTH = 3,
    TOVAK_MATERIAL_METAL = 4,
    TOVAK_MATERIAL_WATER = 5, // to bullets; feet find its bed
    TOVAK_MATERIAL_WOOD = 6,
    TOVAK_MATERIAL_GLASS = 7,
    TOVAK_MATERIAL_THIN_WOOD = 8,
    TOVAK_MATERIAL_BED = 13, // of a water
    TOVAK_NUM_MATERIAL_TYPES = 14
};

class Tovak_Material_System
{
public:
    static Tovak_Material_Type GetMaterialType( int iMaterialID ); // the default when there is no such material

    // Each call may choose another sound. What the surface doesn't have is 0.
    static void GetMaterialSound( Tovak_Material_Type eType, int& iSoundID, int& iSecondID ); // of an impact
    static void GetRicochetSound( Tovak_Material_Type eType, int& iSoundID, int& iSecondID );
    static void GetFootstepSound( Tovak_Material_Type eType, bool bAlternateGait, bool bWet, int& iSoundID,
                                  int& iEffectTemplate );

    // The engine's hooks.
    static void SetUpDecalTemplates();
    static const Mireo_DecalTemplate* GetDecalTemplate( int iType ); // null for an unknown one; blood is chosen anew each time
    static const char* GetDropletTextureName() { return "\\specialfx\\droplet1.tga"; }
    static int AddGameParticles( Mireo_Extended_Particle** ppxList, float* pfKeys, int iCount, int iCamera ); // the new count

    // A static object of such a material doesn't stop a bullet, and a wall of it is no cover.
    static bool LetsBulletsPass( Tovak_Material_Type eType )
    {
        return eType == TOVAK_MATERIAL_SOFT_COVER || eType == TOVAK_MATERIAL_THIN_WOOD;
    }
};
