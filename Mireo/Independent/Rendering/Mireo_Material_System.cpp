/*
 * Hands out materials from a fixed table by id, finds them again by texture, and turns a resource
 * file's own material numbers into those ids. A handle list picks the free index and the load
 * groups show which indices are taken, so creating and destroying have to change both together.
 * Initialise or Reset comes first, since CreateMaterial gives MIREO_MATERIAL_NONE without a handle
 * list. For each resource file, SetConversionArraySize comes before
 * CreateMaterialForOriginalIndex, whose results ConvertMaterialIndex then looks up.
 */
#include "Rendering/Mireo_Material_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HandleList.h"
#include "Rendering/Mireo_TextureManagement.h"

#include <array>
#include <optional>
#include <vector>

namespace
{
// All by index, which is the id less MIREO_FIRST_MATERIAL_ID.
std::array<Mireo_Material, MIREO_MAX_NO_OF_MATERIALS> s_pxMaterials;
std::array<int, MIREO_MAX_NO_OF_MATERIALS> s_piLoadGroups; // MIREO_TEXTURE_NOT_LOADED marks a free index
// Empty before Reset and after Shutdown, which is how Initialise tells whether it has already run.
std::optional<Mireo_HandleList> s_pxHandleList;

std::vector<int> s_piConversionArray;

// -1, with a report, for an id that no material can have.
int GetMaterialIndex( int iMaterialID )
{
    // Subtracted in 64 bits, because an int near its lower limit would overflow. Id 1000 gives
    // index 0, 1499 gives 499, and 1500 is out of range.
    const int64_t iIndex = int64_t{ iMaterialID } - MIREO_FIRST_MATERIAL_ID;
    return MIREO_VERIFY( iIndex >= 0 && iIndex < MIREO_MAX_NO_OF_MATERIALS, "Invalid material index" )
               ? static_cast<int>( iIndex )
               : -1;
}

bool VerifyOriginalIndex( int iOriginalIndex )
{
    const int s_iConversionArraySize = static_cast<int>( s_piConversionArray.size() );
    return MIREO_VERIFY( iOriginalIndex >= 0 && iOriginalIndex < s_iConversionArraySize, "Invalid original index" );
}
}

void Mireo_Material_System::Initialise()
{
    if ( MIREO_VERIFY( !s_pxHandleList, "Already initialised" ) )
        Reset();
}

void Mireo_Material_System::Shutdown()
{
    s_pxHandleList.reset();
    // The materials keep their old values. With no load group GetMaterial no longer gives them
    // out, and CreateMaterial clears an entry when it is taken again.
    s_piLoadGroups.fill( MIREO_TEXTURE_NOT_LOADED );
    SetConversionArraySize( 0 );
}

void Mireo_Material_System::Reset()
{
    Shutdown();
    s_pxHandleList.emplace( MIREO_MAX_NO_OF_MATERIALS );
}

int Mireo_Material_System::CreateMaterial()
{
    int iIndex = MIREO_INVALID_HANDLE;
    if ( !MIREO_VERIFY( s_pxHandleList, "" ) ||
         !MIREO_VERIFY( s_pxHandleList->AllocateHandle( iIndex ), "Unable to create another material" ) )
        return MIREO_MATERIAL_NONE;

    MIREO_ASSERT( s_piLoadGroups[iIndex] == MIREO_TEXTURE_NOT_LOADED, "" );
    // DestroyMaterialGroup finds the material by this group later on.
    s_piLoadGroups[iIndex] = Mireo_TextureManagement::GetLoadGroup();
    s_pxMaterials[iIndex] = {};
    return MIREO_FIRST_MATERIAL_ID + iIndex;
}

int Mireo_Material_System::FindMaterialByTexture( int iTextureID, bool bCreate )
{
    if ( iTextureID == MIREO_TEXTURE_NONE )
        return MIREO_MATERIAL_NONE;
    // The lowest matching index wins. Only the texture is compared, so the material found may have
    // flags set by another user of it. A free index can still hold the texture of a destroyed
    // material, hence the load group test.
    for ( int iIndex = 0; iIndex < MIREO_MAX_NO_OF_MATERIALS; ++iIndex )
        if ( s_piLoadGroups[iIndex] != MIREO_TEXTURE_NOT_LOADED && s_pxMaterials[iIndex].m_iTextureID == iTextureID )
            return MIREO_FIRST_MATERIAL_ID + iIndex;

    const int iMaterialID = bCreate ? CreateMaterial() : MIREO_MATERIAL_NONE;
    if ( Mireo_Material* pxMaterial = GetMaterial( iMaterialID ) )
        pxMaterial->m_iTextureID = iTextureID;
    return iMaterialID;
}

void Mireo_Material_System::DestroyMaterial( int iMaterialID )
{
    const int iIndex = GetMaterialIndex( iMaterialID );
    // Without this test a second call would release the same handle again.
    if ( iIndex < 0 || !MIREO_VERIFY( s_piLoadGroups[iIndex] != MIREO_TEXTURE_NOT_LOADED, "Material destroyed twice?" ) )
        return;
    s_pxHandleList->ReleaseHandle( iIndex );
    s_piLoadGroups[iIndex] = MIREO_TEXTURE_NOT_LOADED;
}

void Mireo_Material_System::DestroyMaterialGroup( int iLoadGroup )
{
    // Free indices hold this very value, so each of them would go to DestroyMaterial and be
    // reported.
    if ( iLoadGroup == MIREO_TEXTURE_NOT_LOADED )
        return;
    for ( int iIndex = 0; iIndex < MIREO_MAX_NO_OF_MATERIALS; ++iIndex )
        if ( s_piLoadGroups[iIndex] == iLoadGroup )
            DestroyMaterial( MIREO_FIRST_MATERIAL_ID + iIndex );
}

Mireo_Material* Mireo_Material_System::GetMaterial( int iMaterialID )
{
    if ( iMaterialID == MIREO_MATERIAL_NONE )
        return nullptr;
    const int iIndex = GetMaterialIndex( iMaterialID );
    // The pointer leads into the fixed table. Once the material is destroyed, the same address may
    // come to hold another one.
    return iIndex >= 0 && s_piLoadGroups[iIndex] != MIREO_TEXTURE_NOT_LOADED ? &s_pxMaterials[iIndex] : nullptr;
}

int Mireo_Material_System::GetTextureID( int iMaterialID )
{
    const Mireo_Material* pxMaterial = GetMaterial( iMaterialID );
    return pxMaterial ? pxMaterial->m_iTextureID : MIREO_TEXTURE_NONE;
}

uint32_t Mireo_Material_System::GetFlags( int iMaterialID )
{
    const Mireo_Material* pxMaterial = GetMaterial( iMaterialID );
    return pxMaterial ? pxMaterial->m_uFlags : 0;
}

void Mireo_Material_System::SetConversionArraySize( int iSize )
{
    // A new vector instead of a resize, so no id from the previous file's list is left. A negative
    // size counts as 0.
    s_piConversionArray = std::vector<int>( std::max( iSize, 0 ), MIREO_MATERIAL_NONE );
}

int Mireo_Material_System::CreateMaterialForOriginalIndex( int iOriginalIndex )
{
    if ( !VerifyOriginalIndex( iOriginalIndex ) )
        return MIREO_MATERIAL_NONE;
    // A failed creation is stored as well, so ConvertMaterialIndex gives MIREO_MATERIAL_NONE for
    // it.
    return s_piConversionArray[iOriginalIndex] = CreateMaterial();
}

int Mireo_Material_System::ConvertMaterialIndex( int iOriginalIndex )
{
    if ( iOriginalIndex == -1 || !VerifyOriginalIndex( iOriginalIndex ) )
        return MIREO_MATERIAL_NONE;
    return s_piConversionArray[iOriginalIndex];
}
