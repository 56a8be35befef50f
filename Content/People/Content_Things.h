#pragma once

// What people hold and wear: weapons, hats, packs, eyes. Each is a rigid skin, and all share one texture.
//
// What is held has its origin in the right fist and its muzzle along z; a hat has its origin at the "hel" marker; a pack stands
// out from the body along z.

#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Mesh.h"

#include <optional>

namespace Content_People
{
inline constexpr float LEVEL_DISTANCE_PER_METRE = 0.59f; // of a skin's levels, in the player's usual view
inline constexpr char THINGS_TEXTURE[] = "\\characters\\things.dds";

struct Thing
{
    int CountBones() const { return m_fHeadHeight ? 2 : 1; }

    Content_Mesh m_xMesh;
    std::optional<Mireo_Vector_3> m_xMuzzle; // of a gun
    std::optional<float> m_fHeadHeight;      // metres: what lies above it is a second bone, for bullets to tell from the first
};

struct ThingMaker
{
    const char* m_szNames; // of the skins that look like this, with a blank between them
    Thing ( *m_pfnMake )();
};

// What stands in for some things from a distance on. The engine has room for few meshes, so those that look alike share one.
struct FarThingMaker
{
    const char* m_szName;
    const char* m_szNames;  // of the things
    float m_fMetres;        // in the usual view
    Thing ( *m_pfnMake )(); // null: they are too small to be seen
};

std::span<const ThingMaker> GetThings();
std::span<const FarThingMaker> GetFarThings();
Content_Image PaintThings();
}
