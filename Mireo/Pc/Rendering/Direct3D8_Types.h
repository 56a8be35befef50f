#pragma once

// The values and records that the graphics device (Direct3D8.h) is spoken to in. No number here reaches a file or a peer.

#include <cstdint>
#include <memory>

struct SDL_Window;

class Direct3D8;
class Direct3DDevice8;
class D3DBuffer;
class D3DSurface;
class D3DTexture;

// Dropping the last pointer releases the object. The device holds one to whatever is set on it.
using D3DBufferPtr = std::shared_ptr<D3DBuffer>;
using D3DSurfacePtr = std::shared_ptr<D3DSurface>;
using D3DTexturePtr = std::shared_ptr<D3DTexture>;

using D3DCOLOR = uint32_t; // 0xAARRGGBB

inline constexpr int D3D_SDK_VERSION = 220;
inline constexpr int D3D_TEXTURE_STAGES = 4;
inline constexpr int D3D_VERTEX_SHADER_CONSTANTS = 128; // 32 bones need 108
inline constexpr int D3D_PIXEL_SHADER_CONSTANTS = 8;

enum class D3DResult
{
    Ok,
    DeviceLost,     // and can't be reset yet
    DeviceNotReset, // lost, and waiting for Reset
    InvalidCall,
    InvalidData,
};

constexpr bool SUCCEEDED( D3DResult eResult )
{
    return eResult == D3DResult::Ok;
}

enum class D3DFMT
{
    Unknown,
    X8R8G8B8, // alpha always reads as 255
    A8R8G8B8,
    DXT1,
    DXT3,
    DXT5,
    D24S8,
};

enum class D3DPOOL
{
    Default, // must be released before a reset
    Managed, // survives it
};

enum class D3DPT
{
    LineList,
    TriangleList,
    TriangleStrip,
    TriangleFan,
};

enum class D3DTS
{
    View,
    Projection,
    World,
    Texture0,
    Texture1,
    Count
};

// Switches take 0 or 1. Those marked "kept" can be read back and change nothing in the picture.
enum class D3DRS
{
    ZENABLE,
    ZWRITEENABLE,
    ZFUNC,    // D3DCMP_
    ZBIAS,    // 0 to 16, towards the viewer
    FILLMODE, // D3DFILL_
    CULLMODE, // D3DCULL_
    ALPHABLENDENABLE,
    SRCBLEND, // D3DBLEND_
    DESTBLEND,
    STENCILENABLE, // the reference is 0, the masks are all ones
    STENCILFUNC,   // D3DCMP_
    STENCILFAIL,   // D3DSTENCILOP_
    STENCILZFAIL,
    STENCILPASS,
    ALPHATESTENABLE,
    ALPHAREF,      // 0 to 255
    ALPHAFUNC,     // D3DCMP_
    CLEARREACH,    // the bits of a float: metres, for D3DCMP_GREATER_ASIDE
    TEXTUREFACTOR, // a colour
    LIGHTING,
    AMBIENT,               // a colour
    DIFFUSEMATERIALSOURCE, // D3DMCS_
    AMBIENTMATERIALSOURCE,
    EMISSIVEMATERIALSOURCE,
    DITHERENABLE,             // kept
    CLIPPING,                 // kept
    FOGENABLE,                // kept
    FOGVERTEXMODE,            // kept
    SPECULARENABLE,           // kept
    SOFTWAREVERTEXPROCESSING, // kept
    Count
};

enum class D3DTSS
{
    COLOROP,   // D3DTOP_
    COLORARG1, // D3DTA_
    COLORARG2,
    ALPHAOP,
    ALPHAARG1,
    ALPHAARG2,
    TEXCOORDINDEX,         // a set of the vertex (0, 1), plus a D3DTSS_TCI_ value
    TEXTURETRANSFORMFLAGS, // D3DTTFF_; stages 0 and 1
    ADDRESSU,              // D3DTADDRESS_; the states of the sampler, from here on
    ADDRESSV,
    MAGFILTER, // D3DTEXF_
    MINFILTER,
    MIPFILTER,
    MAXANISOTROPY,
    Count
};

// clang-format off
enum D3DCMPFUNC : uint32_t { D3DCMP_ALWAYS, D3DCMP_EQUAL, D3DCMP_LESSEQUAL, D3DCMP_GREATER, D3DCMP_GREATER_ASIDE };
enum D3DFILLMODE : uint32_t { D3DFILL_SOLID, D3DFILL_WIREFRAME };
enum D3DCULL : uint32_t { D3DCULL_NONE, D3DCULL_CW, D3DCULL_CCW }; // which winding on the screen is not drawn
enum D3DSTENCILOP : uint32_t { D3DSTENCILOP_KEEP, D3DSTENCILOP_INVERT };
enum D3DMATERIALCOLORSOURCE : uint32_t { D3DMCS_MATERIAL, D3DMCS_COLOR1 };
enum D3DFOGMODE : uint32_t { D3DFOG_NONE };
enum D3DTEXTURETRANSFORMFLAGS : uint32_t { D3DTTFF_DISABLE, D3DTTFF_COUNT2 };
enum D3DTEXTUREADDRESS : uint32_t { D3DTADDRESS_WRAP, D3DTADDRESS_CLAMP };
enum D3DTEXTUREFILTERTYPE : uint32_t { D3DTEXF_NONE, D3DTEXF_POINT, D3DTEXF_LINEAR, D3DTEXF_ANISOTROPIC };
// clang-format on

// D3DCMP_GREATER_ASIDE also leaves out what is in the camera's way: so near to its line of sight, as far as D3DRS::CLEARREACH.
// From the rim inwards more and more goes. Not for vertex shaders.
inline constexpr float D3D_CLEAR_RADIUS = 1.1f; // metres

enum D3DBLEND : uint32_t
{
    D3DBLEND_ZERO,
    D3DBLEND_ONE,
    D3DBLEND_SRCCOLOR,
    D3DBLEND_INVSRCCOLOR,
    D3DBLEND_SRCALPHA,
    D3DBLEND_INVSRCALPHA,
    D3DBLEND_DESTALPHA,
    D3DBLEND_DESTCOLOR,
    D3DBLEND_INVDESTCOLOR,
};

// What a stage makes of its arguments a and b; every result is clamped to 0..1.
enum D3DTEXTUREOP : uint32_t
{
    D3DTOP_DISABLE,                   // as colour operation: this stage and all later ones do nothing
    D3DTOP_SELECTARG1,                // a
    D3DTOP_SELECTARG2,                // b
    D3DTOP_MODULATE,                  // a b
    D3DTOP_MODULATE2X,                // 2 a b
    D3DTOP_ADD,                       // a + b
    D3DTOP_ADDSIGNED,                 // a + b - 0.5
    D3DTOP_DOTPRODUCT3,               // 4 (a - 0.5) . (b - 0.5), in all four channels
    D3DTOP_MODULATEALPHA_ADDCOLOR,    // a + a.alpha b
    D3DTOP_MODULATEINVALPHA_ADDCOLOR, // a + ( 1 - a.alpha ) b
    D3DTOP_BLENDCURRENTALPHA,         // from b to a by the alpha of the stage before
};

inline constexpr uint32_t D3DTA_DIFFUSE = 0;
inline constexpr uint32_t D3DTA_CURRENT = 1; // the result of the stage before; the diffuse colour in stage 0
inline constexpr uint32_t D3DTA_TEXTURE = 2; // opaque white without a texture
inline constexpr uint32_t D3DTA_TFACTOR = 3;
inline constexpr uint32_t D3DTA_COMPLEMENT = 4; // added to one of them: 1 - x

inline constexpr uint32_t D3DTSS_TCI_CAMERASPACENORMAL = 0x10;
inline constexpr uint32_t D3DTSS_TCI_CAMERASPACEPOSITION = 0x20;

// Vertex formats; the members lie in memory in this order, without gaps.
inline constexpr uint32_t D3DFVF_XYZ = 0x01;
inline constexpr uint32_t D3DFVF_XYZRHW = 0x02; // pixels (centres at whole numbers), depth 0..1, 1 / w
inline constexpr uint32_t D3DFVF_NORMAL = 0x04;
inline constexpr uint32_t D3DFVF_DIFFUSE = 0x08;  // white without
inline constexpr uint32_t D3DFVF_SPECULAR = 0x10; // skipped
inline constexpr uint32_t D3DFVF_TEX1 = 0x20;     // one set of u, v
inline constexpr uint32_t D3DFVF_TEX2 = 0x40;     // two sets

inline constexpr uint32_t D3DUSAGE_RENDERTARGET = 0x01;
inline constexpr uint32_t D3DUSAGE_WRITEONLY = 0x02;
inline constexpr uint32_t D3DUSAGE_DYNAMIC = 0x04;
inline constexpr uint32_t D3DUSAGE_SOFTWAREPROCESSING = 0x08;

inline constexpr uint32_t D3DLOCK_DISCARD = 0x01;

inline constexpr uint32_t D3DCLEAR_TARGET = 0x01;
inline constexpr uint32_t D3DCLEAR_ZBUFFER = 0x02;
inline constexpr uint32_t D3DCLEAR_STENCIL = 0x04;

// For row vectors: v' = v * m, the translation in row 3.
struct D3DMATRIX
{
    float m[4][4];
};

inline constexpr D3DMATRIX D3DMATRIX_IDENTITY = { { { 1, 0, 0, 0 }, { 0, 1, 0, 0 }, { 0, 0, 1, 0 }, { 0, 0, 0, 1 } } };

struct D3DVIEWPORT
{
    int X, Y, Width, Height; // pixels from the top left
    float MinZ, MaxZ;

    bool operator==( const D3DVIEWPORT& ) const = default;
};

struct D3DLOCKED_RECT
{
    int Pitch;   // bytes from row to row
    void* pBits; // D3DCOLOR values, top row first
};

struct D3DDISPLAYMODE
{
    int Width, Height, RefreshRate;
    D3DFMT Format;
};

struct D3DMATERIAL
{
    float Diffuse[4], Ambient[4], Specular[4], Emissive[4]; // red, green, blue, alpha
    float Power;
};

// A point light. At distance d within its range it has the strength 1 / (Attenuation . (1, d, d d)).
struct D3DLIGHT
{
    float Diffuse[4];
    float Position[3]; // in the world
    float Range;
    float Attenuation[3];
};

enum class D3DSWAPEFFECT // the back buffer keeps its contents under both
{
    Discard,
    Flip,
};

enum class D3DPRESENT_INTERVAL
{
    Default, // as One
    One,     // wait for the vertical retrace
    Immediate,
};

inline constexpr int D3DMULTISAMPLE_NONE = 0;

struct D3DPRESENT_PARAMETERS
{
    int BackBufferWidth, BackBufferHeight;
    D3DFMT BackBufferFormat;
    int BackBufferCount;
    int MultiSampleType; // samples a pixel
    D3DSWAPEFFECT SwapEffect;
    SDL_Window* hDeviceWindow; // made with SDL_WINDOW_OPENGL
    bool Windowed;
    bool EnableAutoDepthStencil;
    D3DFMT AutoDepthStencilFormat;
    int FullScreen_RefreshRateInHz;
    D3DPRESENT_INTERVAL FullScreen_PresentationInterval;
};

constexpr int D3DShaderVersion( int iMajor, int iMinor )
{
    return iMajor << 8 | iMinor;
}

struct D3DCAPS
{
    bool HWTransformAndLight, FullScreenGamma, CanCalibrateGamma;
    int VertexShaderVersion, PixelShaderVersion; // D3DShaderVersion
    int MaxAnisotropy, MaxVertexShaderConst;
};

struct D3DGAMMARAMP
{
    uint16_t red[256], green[256], blue[256];
};

enum class D3DVSDT
{
    Float2,
    Float3,
    Float4,
    Colour,
};

// What the device has been asked to do since it was made. Take the difference of two readings.
struct D3DStatistics
{
    uint64_t m_uDrawCalls;
    uint64_t m_uTriangles;
    uint64_t m_uProgramsBuilt; // each stalls the frame that first needs it
    uint64_t m_uPresents;
};
