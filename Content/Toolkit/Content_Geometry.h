#pragma once

// Puts meshes into a chunk file in the forms that the renderers take. The materials come first, once a file; every iMaterial is a
// place in that list.

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>

class Content_Mesh;
class Mireo_ChunkWriter;
class Mireo_CollisionMesh;

struct Content_Material
{
    std::string m_xTexture;       // "\village\wall.dds"
    uint32_t m_uFlags = 0;        // Mireo_MaterialFlags
    uint32_t m_uGameMaterial = 0; // what it sounds like, and whether it can be walked on
    uint32_t m_uTextureFlags = 0;
};

void Content_WriteMaterials( Mireo_ChunkWriter& xFile, std::span<const Content_Material> axMaterials );

// Of the skin or level of detail of that name. No vertex may follow bone 0.
void Content_WriteSkinnedMesh( Mireo_ChunkWriter& xFile, const char* szSkin, const Content_Mesh& xMesh, int iMaterial );

// Of the skin of that name. All of it belongs to the first bone.
void Content_WriteRigidMesh( Mireo_ChunkWriter& xFile, const char* szSkin, const Content_Mesh& xMesh, int iMaterial,
                             uint32_t uBones = 1 );

// What is drawn in place of a shape that is far away.
struct Content_LowerDetail
{
    const Content_Mesh& m_xMesh;
    uint32_t m_uFromMetres;
};

// A shape, "Objects/crate/crate.mro": what rays hit of it, and what is drawn.
void Content_WriteShape( Mireo_ChunkWriter& xFile, const char* szShape, const Mireo_CollisionMesh& xSolid,
                         const Content_Mesh& xMesh, int iMaterial, const std::optional<Content_LowerDetail>& xLower = {},
                         uint32_t uFragmentKey = 0 );

// What is drawn of a level's modules, in their order. Each has a mesh for each material that it uses, drawn in that order.
void Content_WriteModuleMeshes( Mireo_ChunkWriter& xFile, std::span<const std::map<int, Content_Mesh>> axModules );

// Has another chunk file read at this place. That one can name no further files.
void Content_WriteNestedFile( Mireo_ChunkWriter& xFile, std::string_view szName );
