#pragma once

// The one way by which the renderers change the device's states, in the engine's own terms, and the record of what was set last.
// A setter always writes. There is no need to compare first: the device itself drops a value that changes nothing. The record
// means something from the first Reset on, which the device's defaults end with.

#include "Core/Mireo_Types.h"
#include "Rendering/Mireo_BlendMode.h"

enum Mireo_DepthCompare : int
{
    MireoDepth_LessOrEqual,
    MireoDepth_Always,
    MireoDepth_Equal,
};

// Which faces are dropped, by their winding on the screen.
enum Mireo_CullMode : int
{
    MireoCull_None,
    MireoCull_Clockwise,
    MireoCull_CounterClockwise,
};

// How the textures of stages 0 and 1 (t0, t1) and the vertex colour (d) give a pixel's colour and alpha.
// clang-format off
enum Mireo_TextureCombineMode : int
{                                       //     colour                      alpha
    MireoCombine_Default,               //  0  t0 d                        t0 d
    MireoCombine_Doubled,               //  1  2 t0 d                      t0 d
    MireoCombine_Bump,                  //  2  1 - t0.t0 + d - 0.5         t1 d
    MireoCombine_TwoTextures,           //  3  t0 d t1                     t0 d
    MireoCombine_TwoTexturesFaded,      //  4  t0 d t1                     t0 d d
    MireoCombine_SelfLit,               //  5  2 t0 d + t0's alpha x t1    t1
    MireoCombine_TwoTexturesMasked,     //  6  t0 d t1                     t0 d
    MireoCombine_SecondTexture,         //  7  t1 d                        t0
    MireoCombine_TextureOnly,           //  8  t0                          t0
    MireoCombine_Light,                 //  9  t0 d t1                     t0
    MireoCombine_Detail,                // 10  2 t0 t1                     t0
    MireoCombine_FlatGreen,             // 11  0x50FF80                    d
    MireoCombine_Reflection,            // 12  white to t1 by t0's alpha   t0
    MireoCombine_VertexColour,          // 13  d                           t0
    MireoCombine_FlatWhite,             // 14  white                       d
    MireoCombine_DetailDoubled,         // 15  2 ( 2 t0 t1 ) d             t0
    MireoCombine_Rough,                 // 16  t0 + ( 1 - t0's alpha ) t1   t0
    MireoCombine_RoughDoubled,          // 17  twice that by d              t0
    MireoCombine_Count
};
// clang-format on

class Mireo_RenderStates
{
public:
    static constexpr int iTEXTURE_STAGES = 2;

    // No textures, solid, dithered, depth tested and written, opaque, the default combine mode, alpha tested, unlit, not culled.
    static void Reset();

    static void SetTexture( int iStage, int iTextureID ); // an id without a texture binds none, which draws as white
    static void SetWireframe( bool bOn );
    static void SetDither( bool bOn );
    static void SetDepthTest( bool bOn );
    static void SetDepthCompare( Mireo_DepthCompare eMode );
    static void SetDepthWrite( bool bOn );
    static void SetAlphaBlend( bool bOn );
    static void SetBlendMode( Mireo_BlendMode eMode ); // also switches blending: off for opaque, else on
    static void SetTextureCombineMode( Mireo_TextureCombineMode eMode );
    static void SetAlphaTest( bool bOn ); // drops pixels whose alpha is 10 of 255 or less
    static void SetLighting( bool bOn );
    static void SetCullMode( Mireo_CullMode eMode );

    static int GetTexture( int iStage ) { return s_aiTextures[iStage]; }
    static bool GetWireframe() { return s_bWireframe; }
    static bool GetDither() { return s_bDither; }
    static bool GetDepthTest() { return s_bDepthTest; }
    static Mireo_DepthCompare GetDepthCompare() { return s_eDepthCompare; }
    static bool GetDepthWrite() { return s_bDepthWrite; }
    static bool GetAlphaBlend() { return s_bAlphaBlend; }
    static Mireo_BlendMode GetBlendMode() { return s_eBlendMode; }
    static Mireo_TextureCombineMode GetTextureCombineMode() { return s_eCombineMode; }
    static bool GetAlphaTest() { return s_bAlphaTest; }
    static bool GetLighting() { return s_bLighting; }
    static Mireo_CullMode GetCullMode() { return s_eCullMode; }

private:
    static inline int s_aiTextures[iTEXTURE_STAGES] = { MIREO_TEXTURE_NONE, MIREO_TEXTURE_NONE };
    static inline bool s_bWireframe = false;
    static inline bool s_bDither = false;
    static inline bool s_bDepthTest = false;
    static inline Mireo_DepthCompare s_eDepthCompare = MireoDepth_LessOrEqual;
    static inline bool s_bDepthWrite = false;
    static inline bool s_bAlphaBlend = false;
    static inline Mireo_BlendMode s_eBlendMode = MireoBlend_Opaque;
    static inline Mireo_TextureCombineMode s_eCombineMode = MireoCombine_Default;
    static inline bool s_bAlphaTest = false;
    static inline bool s_bLighting = false;
    static inline Mireo_CullMode s_eCullMode = MireoCull_None;
};
