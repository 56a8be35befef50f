#pragma once

// The program's shaders, selected by index. A device reset releases them, and the next selection creates them again. Their texts,
// and which constant means what, are in Mireo_Direct3D_ShaderTable.cpp.

#include <cstdint>

enum Mireo_VertexShader
{
    MireoVertexShader_StaticSpecular,
    MireoVertexShader_StaticLit,
    MireoVertexShader_StaticFlat,
    MireoVertexShader_StaticShadow,
    // The three skinned ones trust their bone indices: whoever loads such vertices checks all four of each.
    MireoVertexShader_SkinnedSpecular,
    MireoVertexShader_SkinnedLit,
    MireoVertexShader_SkinnedShadow,
    MireoVertexShader_Flat,
    MireoVertexShader_PulledToPoint,
    MireoVertexShader_Water,
    MireoVertexShader_ScreenCopy,
    MireoVertexShader_ScreenFourTaps,
    MireoVertexShader_ScreenFromPositions,
    MireoVertexShader_Count
};

enum Mireo_PixelShader
{
    MireoPixelShader_Specular,
    MireoPixelShader_BrightPass,
    MireoPixelShader_FourTapBlur,
    MireoPixelShader_MaskedBlend,
    MireoPixelShader_Count
};

class Mireo_Direct3D_Shaders
{
public:
    static void Initialise();
    static void Shutdown();
    static void CreateShaders(); // unless they exist
    static void ReleaseShaders();

    static void SetVertexShader( Mireo_VertexShader eShader );
    static void SetFixedFunctionFormat( uint32_t uFormat );  // D3DFVF_ bits
    static void SetPixelShader( Mireo_PixelShader eShader ); // afterwards the caller selects handle 0 on the device
};
