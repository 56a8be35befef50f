#include "Rendering/D3DX8.h"

#include "Rendering/Mireo_Image.h"
#include "Rendering/OpenGL/Mireo_GL_Device.h"
#include "Rendering/OpenGL/Mireo_ShaderTranslator.h"

#include <algorithm>

D3DResult D3DXAssembleShader( std::string_view xText, uint32_t uFlags, std::string& xFunction, std::string& xErrors )
{
    const bool bTranslated = Mireo_ShaderTranslator::Translate( xText, uFlags & D3DXASM_TRUSTED_INDICES, xFunction, xErrors );
    return bTranslated ? D3DResult::Ok : D3DResult::InvalidData;
}

D3DTexturePtr D3DXCreateTextureFromFileInMemory( Direct3DDevice8& xDevice, std::span<const uint8_t> aucFile, D3DFMT eFormat,
                                                 int iSharpestTexels )
{
    std::optional<Mireo_Image> oxImage = Mireo_Image::Decode( aucFile );
    if ( !oxImage )
        return nullptr;
    if ( std::max( oxImage->GetWidth(), oxImage->GetHeight() ) > iSharpestTexels )
    {
        oxImage->CompleteLevels();
        oxImage->DropLevelsAbove( iSharpestTexels );
    }
    return static_cast<Mireo_GL_Device&>( xDevice ).CreateTextureFromImage( std::move( *oxImage ), eFormat != D3DFMT::A8R8G8B8 );
}

D3DResult D3DXLoadSurfaceFromSurface( const D3DSurfacePtr& pxTo, const D3DSurfacePtr& pxFrom )
{
    auto* const pxCopy = dynamic_cast<Mireo_GL_Texture*>( pxTo.get() );
    auto* const pxSource = dynamic_cast<Mireo_GL_Texture*>( pxFrom.get() );
    D3DLOCKED_RECT xLocked;
    if ( !pxCopy || !pxSource || pxSource->GetSamples() > 0 || pxCopy->LockRect( 0, xLocked ) != D3DResult::Ok )
        return D3DResult::InvalidCall;

    const std::vector<D3DCOLOR> auSource = pxSource->ReadPixels();
    D3DCOLOR* puTexel = static_cast<D3DCOLOR*>( xLocked.pBits );
    for ( int iY = 0; iY < pxCopy->GetHeight(); ++iY )
        for ( int iX = 0; iX < pxCopy->GetWidth(); ++iX )
            *puTexel++ = iX < pxSource->GetWidth() && iY < pxSource->GetHeight() ? auSource[iY * pxSource->GetWidth() + iX] : 0;
    pxCopy->UnlockRect( 0 );
    return D3DResult::Ok;
}
