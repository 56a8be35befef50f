/*
 * Copies what the device reports into static fields, which then answer without a device; it must
 * run after the device is made, and until then the defaults stand.
 */
#include "Rendering/Mireo_Direct3D_Caps.h"

#include "Core/Mireo_Assert.h"
#include "Rendering/Direct3D8.h"
#include "Rendering/Mireo_Direct3D.h"

void Mireo_Direct3D_Caps::ReadCaps()
{
    if ( !MIREO_VERIFY( Mireo_Direct3D::D3DDevice, "Direct3D not initialised?" ) )
        return;

    const D3DCAPS xCaps = Mireo_Direct3D::D3DDevice->GetDeviceCaps();
    s_bHardwareTransformAndLighting = xCaps.HWTransformAndLight;
    s_bHardwareVertexShaders = xCaps.VertexShaderVersion >= D3DShaderVersion( 1, 0 );
    s_bPixelShaders = s_bSlowPixelShadersCount || xCaps.PixelShaderVersion >= D3DShaderVersion( 1, 1 );
    // A limit of 1 is no anisotropy at all, so it counts as 0.
    s_uMaxAnisotropy = xCaps.MaxAnisotropy >= 2 ? xCaps.MaxAnisotropy : 0;
    s_uMaxVertexShaderConstants = xCaps.MaxVertexShaderConst;
}
