#pragma once

// Helpers beside the graphics device: shaders from text, textures from image files, matrices.

#include "Rendering/Direct3D8_Types.h"

#include <limits>
#include <span>
#include <string>
#include <string_view>

// Reads of c[a0.x + n] are kept inside the constants, which costs time in every skinned vertex. This flag leaves that out:
// only for shaders whose every vertex was checked when it was loaded.
inline constexpr uint32_t D3DXASM_TRUSTED_INDICES = 0x01;

// "vs.1.1" or "ps.1.1", then an instruction a line. InvalidData comes with the line's number and its fault in xErrors.
D3DResult D3DXAssembleShader( std::string_view xText, uint32_t uFlags, std::string& xFunction, std::string& xErrors );

// A managed texture with all its smaller levels, from the bytes of a DDS, BMP or TGA file; null for a damaged one, without a
// report. A8R8G8B8 has a compressed file unpacked; any other format leaves the choice to the device. Nothing is ever packed.
// Levels with more texels across than the sharpest are left out.
D3DTexturePtr D3DXCreateTextureFromFileInMemory( Direct3DDevice8& xDevice, std::span<const uint8_t> aucFile,
                                                 D3DFMT eFormat = D3DFMT::Unknown,
                                                 int iSharpestTexels = std::numeric_limits<int>::max() );

// Into a surface from CreateImageSurface, texel for texel from the top left; what the source doesn't cover is transparent.
D3DResult D3DXLoadSurfaceFromSurface( const D3DSurfacePtr& pxTo, const D3DSurfacePtr& pxFrom );

D3DMATRIX D3DXMatrixTranslation( float fX, float fY, float fZ );
D3DMATRIX D3DXMatrixMultiply( const D3DMATRIX& xFirst, const D3DMATRIX& xThen );
D3DMATRIX D3DXMatrixTranspose( const D3DMATRIX& xMatrix );
D3DMATRIX D3DXMatrixInverse( const D3DMATRIX& xMatrix ); // the identity for a matrix that has none
