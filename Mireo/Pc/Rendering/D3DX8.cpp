#include "Rendering/D3DX8.h"

#include "Core/Mireo_Assert.h"

D3DTexturePtr D3DXCreateTextureFromFileInMemory( Direct3DDevice8&, std::span<const uint8_t>, D3DFMT )
{
    MIREO_PENDING( "decode the image" );
    return nullptr;
}

D3DResult D3DXLoadSurfaceFromSurface( const D3DSurfacePtr&, const D3DSurfacePtr& )
{
    MIREO_PENDING( "copy the texels" );
    return D3DResult::InvalidCall;
}
