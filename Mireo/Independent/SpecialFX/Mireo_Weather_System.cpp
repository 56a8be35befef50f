/*
 * Draws rain for each active camera that is set to be in it, and works out how much of it reaches
 * a point. GetIntensity gives 1 in the open and falls to 0 inside a shelter; that number fades the
 * curtains at the open sides in and the lens drops out. Render goes camera by camera: curtains
 * first, then streaks over the viewport, then drops if the camera looks up. Update only ages the
 * drops, which all cameras share. Reset has to run before the drops hold sensible values.
 */
#include "SpecialFX/Mireo_Weather_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_RecordCursor.h"
#include "Core/Mireo_Timers.h"
#include "Rendering/Mireo_ScreenQuad.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_EffectPass.h"
#include "SpecialFX/Mireo_ProjectEffectHooks.h"

namespace
{
constexpr float WEATHER_DRY_DEPTH = 2.0f; // metres inside an open side

constexpr float CURTAIN_TEXTURE_SIZE = 4.0f; // metres
constexpr float CURTAIN_HEM = 1.0f;          // in which it fades out, at its foot
constexpr float CURTAIN_ALPHA = 64.0f;

constexpr float SCREENRAIN_SPEED = 10.0f; // textures a second
constexpr float SCREENRAIN_REPEATS = 1.5f; // down a screen, and across a 4:3 one
constexpr float SCREENRAIN_JITTER = 0.4f; // its cube, in textures

constexpr float LENSDROP_SIZE = 96.0f; // pixels of a picture of the following area
constexpr float LENSDROP_SCREEN_AREA = 1024.0f * 768.0f;
constexpr float LENSDROP_ALPHA_STRAIGHT_UP = 256.0f, LENSDROP_MAX_ALPHA = 128.0f;

struct Mireo_LensDrop
{
    Mireo_Vector_2 m_xPlace; // in fractions of the viewport
    // A factor on the full size that Weather_DrawLensDrops works out for the viewport.
    float m_fSize;
    // What is left of it, counted down by Update. It also scales the alpha, so a drop fades as it
    // runs out.
    float m_fLife;
};

// Both switches start on, so a camera gets rain and drops unless it is told otherwise.
struct Mireo_WeatherCamera
{
    bool m_bInRain = true;
    bool m_bLensDrops = true;
};

std::array<Mireo_LensDrop, 64> s_axLensDrops;
std::array<Mireo_WeatherCamera, MIREO_MAX_NO_OF_CAMERAS> s_axWeatherCameras;

Mireo_LensDrop Weather_MakeLensDrop()
{
    const auto fnRandom = Mireo_Platform_Maths::RandomUnit;
    // A random number of 0.5 gives a size of 0.75 and a life of 0.75.
    return { { fnRandom(), fnRandom() }, ( fnRandom() + 1 ) / 2, 1 - fnRandom() / 2 };
}

bool Weather_CheckCamera( int iCamera )
{
    return MIREO_VERIFY( iCamera >= 0 && iCamera < MIREO_MAX_NO_OF_CAMERAS, "Invalid camera index" );
}

uint32_t Weather_White( float fAlpha )
{
    // Clamped before the conversion, so that the alpha can't spill out of its byte. An alpha of 64
    // gives 0x40FFFFFF.
    return static_cast<uint32_t>( std::lrint( std::clamp( fAlpha, 0.0f, 255.0f ) ) ) << 24 | 0xFFFFFF;
}

// Between two points of a box's top.
void Weather_DrawCurtain( const Mireo_EffectPass& xPass, const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xTo, float fHeight,
                          uint32_t uColour )
{
    const auto fnRandom = Mireo_Platform_Maths::RandomUnit;
    // A new random place in the texture at every draw makes the rain flicker. While time stands
    // still the shift is zero, so the picture stands still too.
    const Mireo_Vector_2 xShift =
        Mireo_Timers::GetTimeScale() != 0.0f ? Mireo_Vector_2{ fnRandom(), fnRandom() } : Mireo_Vector_2{};
    // Repeats of the texture across the curtain: a side of 8 metres takes 2.
    const float fAcross = ( xTo - xFrom ).Magnitude() / CURTAIN_TEXTURE_SIZE;

    std::array<Mireo_EffectVertex, 6> axStrip;
    const auto fnSetRow = [&]( int iRow, float fDown, float fMetresOfTexture, uint32_t uRowColour ) {
        // The offset is added to y to go from the top to the foot, so y grows downwards here.
        const Mireo_Vector_3 xDown = { 0.0f, fDown, 0.0f };
        const float fV = fMetresOfTexture / CURTAIN_TEXTURE_SIZE;
        axStrip[2 * iRow] = Mireo_EffectPass::MakeVertex( xFrom + xDown, uRowColour, xShift + Mireo_Vector_2{ 0.0f, fV } );
        axStrip[2 * iRow + 1] = Mireo_EffectPass::MakeVertex( xTo + xDown, uRowColour, xShift + Mireo_Vector_2{ fAcross, fV } );
    };
    fnSetRow( 0, 0.0f, 0.0f, uColour );
    fnSetRow( 1, fHeight - CURTAIN_HEM, fHeight, uColour );
    // Alpha 0 at the foot lets the hem fade out. In a box 3 metres high the rows lie 0, 2 and 3
    // metres below its top, and the last metre fades.
    fnSetRow( 2, fHeight, fHeight + CURTAIN_HEM, Weather_White( 0.0f ) );
    xPass.Draw( D3DPT::TriangleStrip, axStrip );
}

void Weather_DrawCurtains( const Mireo_EffectPass& xPass, const Mireo_WeatherBox& xShelter, uint32_t uColour )
{
    // Each with two corners of the box's top.
    static constexpr std::tuple<uint32_t, int, int> axSIDES[] = { { Mireo_WeatherBox::OPEN_MIN_X, 0, 4 },
                                                                  { Mireo_WeatherBox::OPEN_MAX_X, 1, 5 },
                                                                  { Mireo_WeatherBox::OPEN_MIN_Z, 1, 0 },
                                                                  { Mireo_WeatherBox::OPEN_MAX_Z, 5, 4 } };
    const Mireo_AABB& xBox = xShelter.m_xBox;
    for ( const auto& [uSide, iFrom, iTo] : axSIDES )
    {
        if ( xShelter.m_uOpenSides & uSide )
            Weather_DrawCurtain( xPass, xBox.GetCorner( iFrom ), xBox.GetCorner( iTo ), xBox.GetSize().y, uColour );
    }
}

// Of every shelter that holds the point.
void Weather_DrawCurtainsAround( const Mireo_EffectPass& xPass, const Mireo_Vector_3& xPoint, float fIntensity )
{
    // Takes one shelter at a time off the front of the list. Groups 0, 0, 3, 3, 5 give shelters of
    // 1, 1, 2 and 1 boxes.
    for ( std::span axLeft( Mireo_Weather_System::GetBoxes() ); !axLeft.empty(); )
    {
        size_t uBoxes = 1;
        // Group 0 never joins its neighbour. Only boxes next to each other are compared, so the
        // order of the list matters.
        while ( uBoxes < axLeft.size() && axLeft[0].m_uGroup != 0 && axLeft[uBoxes].m_uGroup == axLeft[0].m_uGroup )
            ++uBoxes;
        const std::span axShelter = axLeft.first( uBoxes );
        axLeft = axLeft.subspan( uBoxes );

        // One box that holds the point is enough for the whole shelter, so from one room the
        // curtains of the next are drawn as well.
        if ( std::ranges::none_of( axShelter,
                                   [&]( const Mireo_WeatherBox& xOne ) { return xOne.m_xBox.ContainsPoint( xPoint ); } ) )
            continue;
        // The opposite of the streaks: alpha 64 where it is dry, down to 0 at an open side, where
        // the rain over the picture takes over.
        for ( const Mireo_WeatherBox& xBox : axShelter )
            Weather_DrawCurtains( xPass, xBox, Weather_White( CURTAIN_ALPHA * ( 1 - fIntensity ) ) );
    }
}

Mireo_ScreenRectangle Weather_GetViewport( const Mireo_CameraRecord& xCamera )
{
    const auto fWidth = static_cast<float>( Mireo_PlatformRender::GetScreenWidth() );
    const auto fHeight = static_cast<float>( Mireo_PlatformRender::GetScreenHeight() );
    const Mireo_Viewport& xView = xCamera.m_xViewport;
    // From fractions of the screen to pixels: on a screen 1024 wide, a viewport at 0.5 with a
    // width of 0.5 goes from 512 to 1024.
    return { fWidth * xView.m_fX, fHeight * xView.m_fY, fWidth * ( xView.m_fX + xView.m_fWidth ),
             fHeight * ( xView.m_fY + xView.m_fHeight ) };
}

// It fades as the camera looks up or down, along the streaks.
void Weather_DrawScreenRain( const Mireo_CameraRecord& xCamera, int iTextureID )
{
    // Wrapped after 2 whole textures, so the jump back doesn't show in a repeating texture and the
    // coordinate stays small. After 1.25 seconds 12.5 textures have passed, which leaves 0.5.
    const float fScrolled = std::fmod( SCREENRAIN_SPEED * Mireo_Timers::GetTotalGameTime(), 2.0f );
    // The cube makes the jitter die away quickly in slow motion: 0.064 textures at normal speed,
    // 0.008 at half speed and none when time stops.
    const float fJitter = std::pow( SCREENRAIN_JITTER * Mireo_Timers::GetTimeScale(), 3.0f );
    const float fU = Mireo_Platform_Maths::RandomUnit() * fJitter;
    const float fV = 2.0f - fScrolled + Mireo_Platform_Maths::RandomUnit() * fJitter;

    const Mireo_ScreenRectangle xView = Weather_GetViewport( xCamera );
    Mireo_ScreenQuad xQuad;
    xQuad.SetRectangle( xView.m_fLeft, xView.m_fTop, xView.GetWidth(), xView.GetHeight() );
    // A wider picture gets more repeats across rather than wider streaks.
    xQuad.SetTextureCoordinates( fU, fV, SCREENRAIN_REPEATS * Mireo_Camera::GetAspectRatio() / Mireo_Camera::fASPECT_STANDARD,
                                 SCREENRAIN_REPEATS );
    xQuad.SetColour( Weather_White( 255 * std::cos( xCamera.m_xAngles.x ) ) );
    xQuad.m_iTextureID = iTextureID;
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
    Mireo_PlatformRender::FlushScreenQuads();
}

void Weather_DrawLensDrops( const Mireo_CameraRecord& xCamera, float fIntensity )
{
    const Mireo_ScreenRectangle xView = Weather_GetViewport( xCamera );
    // The side grows with the root of the area, so drops cover the same share of any viewport. One
    // of 512 by 384 has a quarter of the area and gets drops of 48 pixels instead of 96.
    const float fFullSize = LENSDROP_SIZE * std::sqrt( xView.GetWidth() * xView.GetHeight() / LENSDROP_SCREEN_AREA );
    // Nothing when the camera is level, and more the further it looks up. In full rain the limit
    // of 128 is reached at 60 degrees, where the cosine is 0.5.
    const float fAlpha =
        std::min( LENSDROP_ALPHA_STRAIGHT_UP * ( 1 - std::cos( xCamera.m_xAngles.x ) ) * fIntensity, LENSDROP_MAX_ALPHA );

    Mireo_ScreenQuad xQuad;
    xQuad.SetTextureCoordinates( 0.0f, 0.0f, 1.0f, 1.0f );
    xQuad.m_iTextureID = Mireo_Weather_System::FindTexture( g_xProjectEffectHooks.m_pfnGetDropletTexture );
    for ( const auto& [xPlace, fSize, fLife] : s_axLensDrops )
    {
        xQuad.SetRectangle( xView.m_fLeft + xView.GetWidth() * xPlace.x, xView.m_fTop + xView.GetHeight() * xPlace.y,
                            fFullSize * fSize, fFullSize * fSize );
        xQuad.SetColour( Weather_White( fAlpha * fLife ) );
        Mireo_PlatformRender::DrawScreenQuad( xQuad );
    }
    Mireo_PlatformRender::FlushScreenQuads();
}

void Weather_DrawForCamera( int iCamera, int iRainTextureID )
{
    const Mireo_CameraRecord& xCamera = Mireo_Camera::GetCamera( iCamera );
    const float fIntensity = Mireo_Weather_System::GetIntensity( xCamera.m_xPosition );
    // The curtains hang in the world, so the camera must be set up before they are drawn. It stays
    // the current one afterwards.
    Mireo_Camera::SetCurrentCamera( iCamera );
    Mireo_PlatformRender::SetupCamera();

    const Mireo_EffectPass xPass( MireoBlend_Additive, iRainTextureID );
    // Drawn before the test for zero, because a camera deep in a shelter still sees the rain at
    // its open sides.
    Weather_DrawCurtainsAround( xPass, xCamera.m_xPosition, fIntensity );
    if ( fIntensity == 0.0f )
        return;

    Weather_DrawScreenRain( xCamera, iRainTextureID );
    // Only an upward pitch lets rain fall on the lens. The cosine in the alpha can't tell up from
    // down, so the sign is tested here.
    if ( Mireo_Weather_System::AreLensDropsShown( iCamera ) && xCamera.m_xAngles.x > 0.0f )
        Weather_DrawLensDrops( xCamera, fIntensity );
}
}

void Mireo_WeatherBox::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_xBox, m_uOpenSides, m_uID, m_uGroup );
}

float Mireo_WeatherBox::GetIntensity( const Mireo_Vector_3& xPoint ) const
{
    const Mireo_Vector_3 xFromMin = xPoint - m_xBox.GetMin(), xToMax = m_xBox.GetMax() - xPoint;
    // Starting at the full dry depth, the nearest open side within 2 metres decides. Half a metre
    // inside one gives 1 - 0.5 / 2 = 0.75, and a box with no open side gives 0. The point must be
    // inside: beyond an open side the result would exceed 1.
    float fDepth = WEATHER_DRY_DEPTH;
    for ( const auto& [eSide, fInside] : { std::pair{ OPEN_MIN_X, xFromMin.x },
                                           { OPEN_MAX_X, xToMax.x },
                                           { OPEN_MIN_Z, xFromMin.z },
                                           { OPEN_MAX_Z, xToMax.z } } )
    {
        if ( m_uOpenSides & eSide )
            fDepth = std::min( fDepth, fInside );
    }
    return 1 - fDepth / WEATHER_DRY_DEPTH;
}

void Mireo_Weather_System::Reset()
{
    SetBoxes( {} );
    s_bRaining = s_bLensDrops = false;
    s_xSettings = {};
    s_axWeatherCameras = {};
    // Calls the function for each drop, so they start with places and lives of their own and don't
    // all vanish together.
    std::ranges::generate( s_axLensDrops, Weather_MakeLensDrop );
}

void Mireo_Weather_System::SetBoxes( std::vector<Mireo_WeatherBox> axBoxes )
{
    s_axBoxes = std::move( axBoxes );
    // One more than the highest in use: after IDs 3 and 7 comes 8. An empty list is handled apart,
    // since it has no maximum.
    s_uNextBoxID = s_axBoxes.empty() ? 0 : std::ranges::max( s_axBoxes, {}, &Mireo_WeatherBox::m_uID ).m_uID + 1;
}

void Mireo_Weather_System::SetCameraInRain( bool bOn, int iCamera )
{
    if ( Weather_CheckCamera( iCamera ) )
        s_axWeatherCameras[iCamera].m_bInRain = bOn;
}

void Mireo_Weather_System::SetCameraLensDrops( bool bOn, int iCamera )
{
    if ( Weather_CheckCamera( iCamera ) )
        s_axWeatherCameras[iCamera].m_bLensDrops = bOn;
}

bool Mireo_Weather_System::AreLensDropsShown( int iCamera )
{
    // The camera is checked first, so a bad index is reported and answers false before the array
    // is read.
    return Weather_CheckCamera( iCamera ) && s_bRaining && s_bLensDrops && s_axWeatherCameras[iCamera].m_bLensDrops;
}

float Mireo_Weather_System::GetIntensity( const Mireo_Vector_3& xPoint )
{
    // Stays empty until a box holds the point, which tells the open air, 1, from a dry shelter, 0.
    // Where boxes overlap the wettest counts: 0 and 0.75 give 0.75.
    std::optional<float> fIntensity;
    for ( const Mireo_WeatherBox& xBox : s_axBoxes )
    {
        if ( xBox.m_xBox.ContainsPoint( xPoint ) )
            fIntensity = std::max( fIntensity.value_or( 0.0f ), xBox.GetIntensity( xPoint ) );
    }
    return fIntensity.value_or( 1.0f );
}

void Mireo_Weather_System::Update()
{
    if ( !s_bLensDrops )
        return;

    for ( Mireo_LensDrop& xDrop : s_axLensDrops )
    {
        xDrop.m_fLife -= Mireo_Timers::GetGameFrameTime();
        // A spent drop is replaced at a new place, so their number stays the same.
        if ( xDrop.m_fLife <= 0.0f )
            xDrop = Weather_MakeLensDrop();
    }
}

void Mireo_Weather_System::Render()
{
    // Without its texture the rain would be a white sheet over the whole picture.
    const int iTextureID = s_bRaining ? FindTexture( g_xProjectEffectHooks.m_pfnGetRainTexture ) : MIREO_TEXTURE_NONE;
    if ( !Mireo_TextureManagement::IsTextureLoaded( iTextureID ) )
        return;

    for ( int iCamera = 0; iCamera < Mireo_Camera::GetNumberOfCameras(); ++iCamera )
    {
        if ( s_axWeatherCameras[iCamera].m_bInRain && Mireo_Camera::GetCamera( iCamera ).m_bActive )
            Weather_DrawForCamera( iCamera, iTextureID );
    }
}

void Mireo_Weather_System::WarmUp()
{
    if ( !s_bRaining )
        return;

    const int iTextureID = FindTexture( g_xProjectEffectHooks.m_pfnGetRainTexture );
    const Mireo_EffectPass xPass( MireoBlend_Additive, iTextureID );
    xPass.WarmUp();
    // Draws the streaks and the drops whatever the camera's pitch or switches, so that both have
    // been drawn once before they are needed.
    Weather_DrawScreenRain( Mireo_Camera::GetCurrentCamera(), iTextureID );
    Weather_DrawLensDrops( Mireo_Camera::GetCurrentCamera(), 1.0f );
}

int Mireo_Weather_System::FindTexture( const char* ( *pfnGetName )() )
{
    bool bIsNew = false;
    const int iTextureID =
        Mireo_TextureManagement::FindOrAddTexture( pfnGetName ? pfnGetName() : nullptr, MIREO_TEXTURE_GROUP_DEFAULT, &bIsNew );
    // Loading happens only when the name was new, so the calls from Render in every frame don't
    // load again.
    if ( bIsNew )
        Mireo_TextureManagement::LoadTextures();
    return iTextureID;
}
