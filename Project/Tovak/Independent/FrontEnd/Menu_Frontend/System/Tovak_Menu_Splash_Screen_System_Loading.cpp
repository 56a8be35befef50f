// The loading screen and its bar.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Menus/Mireo_ProgressBar.h"
#include "Multiplayer/Mireo_GameSpy_QR2.h"
#include "Network/Mireo_GameSpy_GT2.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace
{
// One picture and the mission numbers that it serves. The two columns share no number, so
// GetLoadingScreenName can search both with a single number and needn't know which kind of game is
// played.
struct Tovak_LoadingPicture
{
    const char* m_szName;
    // Empty where the picture has no such mission. An empty optional is equal to no number, so it
    // never matches in the search.
    std::optional<int> m_eCampaignMission, m_eMultiplayerMap;
};

// clang-format off
constexpr Tovak_LoadingPicture s_axLoadingPictures[] =
{   // picture                         campaign  map
    { "\\splash\\loading\\level00",     1,       {} },
    { "\\splash\\loading\\level01a",    2,       39 },
    { "\\splash\\loading\\level01b",   13,       {} },
    { "\\splash\\loading\\level02a",    3,       40 },
    { "\\splash\\loading\\level02b",    4,       41 },
    { "\\splash\\loading\\level02d",    6,       43 },
    { "\\splash\\loading\\level02e",    7,       44 },
    { "\\splash\\loading\\level03a",    8,       45 },
    { "\\splash\\loading\\level03b",    9,       46 },
    { "\\splash\\loading\\level03c",   10,       47 },
    { "\\splash\\loading\\level03d",   11,       48 },
    { "\\splash\\loading\\level03e",   12,       49 },
    { "\\splash\\loading\\level04a",   14,       51 },
    { "\\splash\\loading\\level04b",   15,       52 },
    { "\\splash\\loading\\level04c",   16,       53 },
    { "\\splash\\loading\\level05a",   17,       54 },
    { "\\splash\\loading\\level05b",   18,       55 },
    { "\\splash\\loading\\level05c",   19,       56 },
    { "\\splash\\loading\\level05d",   20,       57 },
    { "\\splash\\loading\\level05e",   21,       58 },
    { "\\splash\\loading\\level05f",   22,       59 },
    { "\\splash\\loading\\level06a",   23,       60 },
    { "\\splash\\loading\\level06b",   24,       61 },
    { "\\splash\\loading\\level06c",   25,       62 },
    { "\\splash\\loading\\level06d",   26,       63 },
    { "\\splash\\loading\\level06e",   27,       64 },
    { "\\splash\\loading\\level08a",   31,       68 },
    { "\\splash\\loading\\level08b",   32,       69 },
    { "\\splash\\loading\\level08c",   34,       71 },
    { "\\splash\\loading\\levmp01b",   {},       50 },
};
// clang-format on
constexpr const char* PLAIN_LOADING_PICTURE = "\\splash\\backscr";
constexpr const char* LOAD_BAR_PICTURE = "\\splash\\Loadbar";

// The layout is drawn up in the pixels of a screen of 1024 by 768.
constexpr Mireo_Vector_2 ToFractions( float fX, float fY )
{
    // For example ( 400, 566 ) becomes about ( 0.39, 0.74 ), whatever the real size of the screen.
    return { fX / 1024.0f, fY / 768.0f };
}

constexpr Mireo_ScreenRectangle BAR_FRAME = Mireo_Menu_Screen::Box( ToFractions( 400, 566 ), ToFractions( 511, 168 ) );
// Only the top 0.328125 of the picture's height is drawn into the frame.
constexpr Mireo_ScreenRectangle BAR_FRAME_COORDINATES = { 0.0f, 0.0f, 1.0f, 0.328125f };
// Its full width. DrawLoadingProgress moves the right edge between 477 and 838 in layout pixels,
// which ends short of the percentage at 847.
constexpr Mireo_ScreenRectangle BAR_FILL = Mireo_Menu_Screen::Box( ToFractions( 477, 631 ), ToFractions( 361, 32 ) );
// Has the left edge of BAR_FILL and lies within its height, 641 to 653 in 631 to 663, so what the
// chunk loaders draw stays inside our own fill. Keep the two in step when the layout changes.
constexpr Mireo_ScreenRectangle ENGINE_BAR = Mireo_Menu_Screen::Box( ToFractions( 477, 641 ), ToFractions( 350, 12 ) );
constexpr Mireo_ScreenRectangle PERCENTAGE_BOX = Mireo_Menu_Screen::Box( ToFractions( 847, 634 ), ToFractions( 35, 24 ) );
constexpr Mireo_ScreenRectangle CAPTION_BOX = Mireo_Menu_Screen::Box( ToFractions( 429, 523 ), ToFractions( 495, 83 ) );
constexpr Mireo_Vector_2 CAPTION_SHADOW_OFFSET = ToFractions( 2, 2 );

constexpr uint32_t BAR_COLOUR = 0xFF798579;
constexpr uint32_t CAPTION_COLOUR = 0xCFFFFFFF;
constexpr uint32_t CAPTION_SHADOW_COLOUR = 0xCF000000;
constexpr float CAPTION_SIZE = 1.25f;
constexpr float PERCENTAGE_SIZE = 0.9f;
constexpr int LOADING_TEXT_FORMAT =
    MIREO_TEXTFORMAT_RELATIVEPOSITION | MIREO_TEXTFORMAT_RECTANGLE | MIREO_TEXTFORMAT_CENTRE | MIREO_TEXTFORMAT_VERTICALCENTRE;

constexpr int MAX_PERCENTAGE = 99; // the box holds two digits
// Above this SetLoadBarProgress presents three frames instead of one: 0.99 gives three, 0.5 gives
// one.
constexpr float NEARLY_LOADED = 0.98f;
// Every frame waits for the screen, so a bar that moved by the pixel would make the loading take seconds.
constexpr float BAR_STEPS = 10.0f;
constexpr int SWAP_CHAIN_BUFFERS = 3;

struct Tovak_LoadingScreen
{
    int m_iPicture = MIREO_TEXTURE_NONE;
    int m_iBarPicture = MIREO_TEXTURE_NONE;
    // Room for 256 characters and the terminator. The text is copied in, so the caller's buffer
    // needn't outlive the call.
    Mireo_UnicodeChar m_wszCaption[257] = {};
    bool m_bShowCaption = false; // and the bar
};

Tovak_LoadingScreen s_xLoading;
Mireo_ProgressBar s_xLoadBar;        // holds the fraction; the chunk loaders move it, and draw it within our own fill
// Also tells whether a loading screen is up: ShowLoadingScreen fills it and ReleaseLoadingScreen
// empties it.
std::optional<int> s_iSamplesInPlay; // while the device is switched for loading

// A reset takes time and wipes the picture, so there is none without need.
void SetDeviceSamples( int iSamples )
{
    // The exchange stores the new value and gives back the old one, so the device is reset only
    // when they differ. A player who has multisampling off gets no reset, neither here nor on
    // release.
    if ( std::exchange( Mireo_Direct3D::GetPresentParameters().MultiSampleType, iSamples ) != iSamples )
        Mireo_Direct3D::Reset( true );
}

// Brings pictures, caption and bar back to their starting state. It runs before each new screen as
// well as on release, because the pictures are in the permanent group and have to be removed by
// hand.
void ClearLoadingScreen()
{
    Mireo_TextureManagement::RemoveTexture( s_xLoading.m_iPicture );
    Mireo_TextureManagement::RemoveTexture( s_xLoading.m_iBarPicture );
    s_xLoading = {};

    s_xLoadBar = {};
    s_xLoadBar.SetPosition( ENGINE_BAR.m_fLeft, ENGINE_BAR.m_fTop );
    s_xLoadBar.SetSize( ENGINE_BAR.GetWidth(), ENGINE_BAR.GetHeight() );
    s_xLoadBar.SetFillColour( BAR_COLOUR );
    // The smallest step in pixels, a tenth of the bar: on a screen 1024 wide the bar has 350
    // pixels and moves by 35. It follows the current screen size, so it is worked out anew for
    // each loading screen.
    s_xLoadBar.SetMinimumChange( ENGINE_BAR.GetWidth() * Mireo_Menu_Screen::GetSize().x / BAR_STEPS );
}

// Each of these two lies over all that was drawn before.
void DrawLoadingQuad( const Mireo_ScreenRectangle& xPlace, uint32_t uColour, int iTexture = MIREO_TEXTURE_NONE,
                      const Mireo_ScreenRectangle& xCoordinates = Mireo_Menu_Screen::WHOLE_TEXTURE )
{
    Mireo_Menu_Screen::DrawRectangle( xPlace, uColour, iTexture, xCoordinates );
    // Without this the quad could wait in the batch and be drawn after something that is meant to
    // cover it.
    Mireo_PlatformRender::FlushScreenQuads();
}

void DrawLoadingText( const Mireo_UnicodeChar* wszText, const Mireo_ScreenRectangle& xBox, float fSize, uint32_t uColour )
{
    Mireo_Font_System::SelectFontByName( TOVAK_MENU_FONT );
    Mireo_Font_System::DrawTextInRectangle( wszText, &xBox, 0.0f, 0.0f, 1.0f, fSize * Mireo_Menu_Screen::GetTextScale(), uColour,
                                            LOADING_TEXT_FORMAT );
    Mireo_PlatformRender::FlushScreenQuads();
}

// Draws from back to front: the picture, the frame of the bar, the caption's shadow, the caption.
// The caller must have a frame open.
void DrawLoadingPicture()
{
    Mireo_PlatformRender::SetFullScreenViewport();
    DrawLoadingQuad( Mireo_Menu_Screen::WHOLE_SCREEN, TOVAK_MENU_COLOUR_WHITE, s_xLoading.m_iPicture );
    if ( !s_xLoading.m_bShowCaption )
        return;

    DrawLoadingQuad( BAR_FRAME, TOVAK_MENU_COLOUR_WHITE, s_xLoading.m_iBarPicture, BAR_FRAME_COORDINATES );
    // The same text, two layout pixels to the right and down; it has to come before the caption,
    // which covers most of it.
    DrawLoadingText( s_xLoading.m_wszCaption, Mireo_Menu_Screen::Moved( CAPTION_BOX, CAPTION_SHADOW_OFFSET ), CAPTION_SIZE,
                     CAPTION_SHADOW_COLOUR );
    DrawLoadingText( s_xLoading.m_wszCaption, CAPTION_BOX, CAPTION_SIZE, CAPTION_COLOUR );
}

// Inside a frame.
void DrawLoadingProgress( float fFraction )
{
    // No game frame runs, and the connections must not time out.
    Mireo_GameSpy_GT2::Think();
    Mireo_GameSpy_QR2::Think();

    // Everything is drawn again in each frame, so the old number and the old fill needn't be
    // erased.
    DrawLoadingPicture();

    Mireo_UnicodeChar wszPercentage[4];
    // 0.504 gives 50. From 0.995 on the rounding gives 100, which is held at 99.
    Mireo_String::Format( wszPercentage, u"%d", std::min<int>( std::lround( fFraction * 100.0f ), MAX_PERCENTAGE ) );
    DrawLoadingQuad( PERCENTAGE_BOX, TOVAK_MENU_COLOUR_BLACK );
    DrawLoadingText( wszPercentage, PERCENTAGE_BOX, PERCENTAGE_SIZE, TOVAK_MENU_COLOUR_WHITE );

    Mireo_ScreenRectangle xFill = BAR_FILL;
    // At 0.5 the fill runs from 477 to 657.5 in layout pixels.
    xFill.m_fRight = BAR_FILL.m_fLeft + fFraction * BAR_FILL.GetWidth();
    // At zero the rectangle would have no width, so nothing is drawn.
    if ( fFraction > 0.0f )
        DrawLoadingQuad( xFill, BAR_COLOUR );
}

void PresentLoadingPicture()
{
    Mireo_PlatformRender::BeginFrame();
    DrawLoadingPicture();
    Mireo_PlatformRender::EndFrame();
}
}

// Mission 39 finds the row of level01a through its second column. Mission 5 is in neither column
// and gets the plain picture.
const char* Tovak_Menu_Splash_Screen_System::GetLoadingScreenName( int eMission )
{
    const auto pxRow = std::ranges::find_if( s_axLoadingPictures, [eMission]( const Tovak_LoadingPicture& xRow ) {
        return xRow.m_eCampaignMission == eMission || xRow.m_eMultiplayerMap == eMission;
    } );
    return pxRow != std::end( s_axLoadingPictures ) ? pxRow->m_szName : PLAIN_LOADING_PICTURE;
}

// The order matters: the device is switched first, because a reset would wipe the picture; then
// the old screen is cleared, which also forgets both texture ids; then the new pictures are loaded
// and one frame is presented. It may be called again without a release in between.
void Tovak_Menu_Splash_Screen_System::ShowLoadingScreen( const char* szPicture, const Mireo_UnicodeChar* wszText )
{
    // Only the first of several screens in a row sees the player's setting.
    if ( !s_iSamplesInPlay )
    {
        s_iSamplesInPlay = Mireo_Direct3D::GetPresentParameters().MultiSampleType;
        SetDeviceSamples( D3DMULTISAMPLE_NONE );
    }

    ClearLoadingScreen();
    s_xLoading.m_iPicture = LoadPicture( szPicture, MIREO_TEXTURE_GROUP_PERMANENT ); // a level is reset behind them
    s_xLoading.m_iBarPicture = LoadPicture( LOAD_BAR_PICTURE, MIREO_TEXTURE_GROUP_PERMANENT );
    s_xLoading.m_bShowCaption = wszText != nullptr;
    if ( wszText )
        Mireo_String::Copy( s_xLoading.m_wszCaption, wszText );
    PresentLoadingPicture();
}

void Tovak_Menu_Splash_Screen_System::StartLoadingScreen( const Mireo_UnicodeChar* wszText )
{
    // The picture follows the current mission, so that has to be set before this is called.
    ShowLoadingScreen( GetLoadingScreenName( Tovak_Mission_System::GetCurrentMission() ), wszText );
}

void Tovak_Menu_Splash_Screen_System::RenderLoadingScreen()
{
    ShowLoadingScreen( PLAIN_LOADING_PICTURE, nullptr );
    PresentLoadingPicture();
}

void Tovak_Menu_Splash_Screen_System::SetLoadBarProgress( float fFraction )
{
    // Tested before the clamp, which would turn KEEP_PROGRESS, -1, into 0 and empty the bar.
    if ( fFraction != KEEP_PROGRESS )
        s_xLoadBar.SetPercentage( std::clamp( fFraction, 0.0f, 1.0f ) );

    // Whichever buffer is left on the screen is to show the full bar.
    const int iFrames = s_xLoadBar.GetPercentage() > NEARLY_LOADED ? SWAP_CHAIN_BUFFERS : 1;
    for ( int iFrame = 0; iFrame < iFrames; ++iFrame )
    {
        Mireo_PlatformRender::BeginFrame();
        // Read back from the bar and not from the argument: with KEEP_PROGRESS the value is the
        // one that the chunk loaders have reached.
        DrawLoadingProgress( s_xLoadBar.GetPercentage() );
        Mireo_PlatformRender::EndFrame();
    }
}

void Tovak_Menu_Splash_Screen_System::AttachLoadingBar( float fEndValue )
{
    // Hands over the bar itself, so the loaders and SetLoadBarProgress move the same fraction.
    // DrawLoadingProgress goes along as the callback that draws the rest of the screen; it opens
    // no frame of its own.
    Mireo_Chunk_Loaders::SetLoadingBar( &s_xLoadBar, fEndValue, DrawLoadingProgress );
}

void Tovak_Menu_Splash_Screen_System::ReleaseLoadingScreen()
{
    // The exchange empties the setting in the same step, so a second call finds nothing and leaves
    // the device alone.
    if ( const std::optional<int> iSamples = std::exchange( s_iSamplesInPlay, std::nullopt ) )
    {
        ClearLoadingScreen();
        SetDeviceSamples( *iSamples );
    }
}
