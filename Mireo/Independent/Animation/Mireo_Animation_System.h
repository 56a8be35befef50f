#pragma once

// The skins and animation records of a level, found by name or its hash id. They live until the next Reset. When a table is full
// that is reported and nothing is added.

#include <cstdint>
#include <memory>

class Mireo_Hierarchy;
class Mireo_HierarchyAnim;

inline constexpr int MIREO_MAX_NO_OF_HIERARCHY_ANIMS = 1024;
inline constexpr int MIREO_MAX_NO_OF_HIERARCHY_SKINS = 256;

class Mireo_Animation_System
{
public:
    static void Initialise();
    static void Shutdown();

    // A Mireo_Animation that still has a skin is reported, and left without skin, slots and pose.
    static void Reset( bool bFreeTweenStorage = true );

    // True with a new, empty record of that name; false with the one that has the name already, or with null when full.
    static bool CreateAnimation( const char* szSearchName, Mireo_HierarchyAnim** ppxAnimation );
    static bool CreateSkin( const char* szSearchName, Mireo_Hierarchy** ppxSkin );

    // For a finished record, under its own name. Null, and the record is dropped, when the name is taken or the table full.
    static Mireo_HierarchyAnim* AddAnimation( std::unique_ptr<Mireo_HierarchyAnim> pxAnimation );
    static Mireo_Hierarchy* AddSkin( std::unique_ptr<Mireo_Hierarchy> pxSkin );

    // For the loaders: a skin of that name was in a file, but has been reported and left out. Remembered until the next Reset.
    static void NoteRefusedSkin( uint32_t uNameHash );
    static bool IsSkinRefused( uint32_t uNameHash ); // false once there is a skin of that name

    // Null when there is none.
    static Mireo_HierarchyAnim* FindAnimation( uint32_t uNameHash );
    static Mireo_HierarchyAnim* FindAnimationByName( const char* pszAnimName );
    static Mireo_Hierarchy* FindSkin( const char* szSkinName );
    static Mireo_Hierarchy* FindSkinByHash( uint32_t uNameHash );

    // In the order in which they came.
    static int GetNumberOfAnimations();
    static int GetNumberOfSkins();
    static Mireo_HierarchyAnim* GetAnimation( int iIndex );
    static Mireo_Hierarchy* GetSkin( int iIndex );
};
