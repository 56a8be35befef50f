#include "Rendering/Mireo_Platform_Texture.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Os.h"
#include "Rendering/D3DX8.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_RenderStates.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <cstring>

namespace
{
constexpr char TEXTURE_FOLDER[] = "graphics";
constexpr size_t MAX_TEXTURE_PATH_LENGTH = 260;

// Every load pass meets an unloaded texture again, and a pass can run in play: a picture that failed is not tried twice.
std::bitset<MIREO_MAX_NO_OF_TEXTURES> s_abTextureFailed;

// With which limit each texture was made of its file. 0: there is none, for it came from inside a resource file.
std::array<int, MIREO_MAX_NO_OF_TEXTURES> s_aiTextureFileLimits{};

bool ReadTextureFile( const char* szName, std::vector<unsigned char>& aucFile )
{
    const std::string xPath = ( TEXTURE_FOLDER + std::string( szName ) ).substr( 0, MAX_TEXTURE_PATH_LENGTH );
    const size_t uDot = xPath.rfind( '.' );
    if ( uDot != std::string::npos && Mireo_Os::ReadFile( ( xPath.substr( 0, uDot ) + ".dds" ).c_str(), aucFile ) )
        return true;
    return Mireo_Os::ReadFile( xPath.c_str(), aucFile );
}

// A movie's texture has an id and needs no file. Its name says so by lying outside the texture folder, or else its flags do.
bool NeedsTextureFile( const char* szName, int iTextureID )
{
    const bool bInFolder = szName[0] == '\\' || szName[0] == '/';
    return bInFolder && !( Mireo_TextureManagement::GetTextureFlags( iTextureID ) & MIREO_TEXTURE_FLAG_MOVIE );
}

void ReportTexture( int iTextureID, const char* szFault )
{
    const char* szName = Mireo_TextureManagement::GetTextureName( iTextureID );
    Mireo_DebugPrintf( "Texture \"%s\" is %s.\n", szName, szFault ); // of every one; the check speaks only of the first
    MIREO_FAIL( "Texture \"%s\" is %s.", szName, szFault );
}

D3DTexturePtr ReadTexture( const char* szName, std::span<const uint8_t> aucFile )
{
    // Falloff curves would show the bands of a compressed format.
    const bool bExact = std::strstr( szName, "\\exp" );
    return D3DXCreateTextureFromFileInMemory( *Mireo_Direct3D::D3DDevice, aucFile, bExact ? D3DFMT::A8R8G8B8 : D3DFMT::DXT3,
                                              Mireo_Direct3D::GetSharpestTexels( szName ) );
}

void StoreTexture( D3DTexturePtr pxTexture, int iTextureID )
{
    s_abTextureFailed[iTextureID] = !pxTexture;
    Mireo_TextureManagement::SetTextureLoadGroup( iTextureID, pxTexture ? Mireo_TextureManagement::GetLoadGroup()
                                                                        : MIREO_TEXTURE_NOT_LOADED );
    if ( pxTexture )
        Mireo_Platform_Texture::TextureStorage[iTextureID] = std::move( pxTexture );
    else
        ReportTexture( iTextureID, "damaged" );
}

// Tools and tests read resource files without a device: the textures then only get their ids.
bool CanCreateTexture( int iTextureID )
{
    return Mireo_Direct3D::D3DDevice && Mireo_TextureManagement::GetTextureName( iTextureID );
}
}

void Mireo_Platform_Texture::Load( const char* szName, int iTextureID )
{
    if ( !CanCreateTexture( iTextureID ) || Mireo_TextureManagement::IsTextureLoaded( iTextureID ) ||
         s_abTextureFailed[iTextureID] )
        return;

    std::vector<unsigned char> aucFile;
    if ( ReadTextureFile( szName, aucFile ) )
    {
        s_aiTextureFileLimits[iTextureID] = Mireo_Direct3D::GetSharpestTexels( szName );
        return StoreTexture( ReadTexture( szName, aucFile ), iTextureID );
    }

    s_abTextureFailed[iTextureID] = true;
    if ( NeedsTextureFile( szName, iTextureID ) )
        ReportTexture( iTextureID, "missing" );
}

void Mireo_Platform_Texture::LoadFromMemory( std::span<const uint8_t> aucFile, int iTextureID )
{
    if ( !CanCreateTexture( iTextureID ) )
        return;
    s_aiTextureFileLimits[iTextureID] = 0;
    StoreTexture( D3DXCreateTextureFromFileInMemory( *Mireo_Direct3D::D3DDevice, aucFile ), iTextureID );
    if ( Get( iTextureID ) )
        FollowDetail( iTextureID );
}

void Mireo_Platform_Texture::FollowDetail( int iTextureID )
{
    const char* const szName = Mireo_TextureManagement::GetTextureName( iTextureID );
    const int iLimit = Mireo_Direct3D::GetSharpestTexels( szName );
    D3DTexturePtr& pxTexture = TextureStorage[iTextureID];
    if ( !MIREO_VERIFY( pxTexture, "TextureStorage[u] is NULL" ) || s_aiTextureFileLimits[iTextureID] == iLimit )
        return;

    if ( s_aiTextureFileLimits[iTextureID] == 0 )
    {
        int iLevel = 0;
        while ( std::max( pxTexture->GetWidth(), pxTexture->GetHeight() ) >> iLevel > iLimit )
            ++iLevel;
        return pxTexture->SetLOD( iLevel );
    }

    std::vector<unsigned char> aucFile;
    D3DTexturePtr pxAnew = ReadTextureFile( szName, aucFile ) ? ReadTexture( szName, aucFile ) : nullptr;
    if ( !pxAnew )
        return; // the file has gone: the old one will do
    pxTexture = std::move( pxAnew );
    s_aiTextureFileLimits[iTextureID] = iLimit;
    for ( int iStage = 0; iStage < Mireo_RenderStates::iTEXTURE_STAGES; ++iStage )
        if ( Mireo_RenderStates::GetTexture( iStage ) == iTextureID )
            Mireo_RenderStates::SetTexture( iStage, iTextureID );
}

void Mireo_Platform_Texture::Release( int iTextureID )
{
    if ( iTextureID < 0 || iTextureID >= MIREO_MAX_NO_OF_TEXTURES )
        return;

    // Else the device would keep it alive, and go on drawing with it.
    for ( int iStage = 0; iStage < Mireo_RenderStates::iTEXTURE_STAGES; ++iStage )
        if ( Mireo_RenderStates::GetTexture( iStage ) == iTextureID )
            Mireo_RenderStates::SetTexture( iStage, MIREO_TEXTURE_NONE );
    TextureStorage[iTextureID].reset();
    s_abTextureFailed[iTextureID] = false;
}
