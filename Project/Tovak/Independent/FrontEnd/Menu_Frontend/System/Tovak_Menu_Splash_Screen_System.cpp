// The backgrounds of the pages and the previews of the missions.

#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Splash_Screen_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Scene.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Rendering/Mireo_TiledTextureManagement.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr const char* s_aszFrontEndTileFiles[] = { "graphics\\frontend\\servers1.mro", "graphics\\frontend\\servers2.mro" };

constexpr const char* s_aszPreviews[] = { "\\splash\\levels\\level00", "\\splash\\levels\\level01", "\\splash\\levels\\level02",
                                          "\\splash\\levels\\level03", "\\splash\\levels\\level04", "\\splash\\levels\\level05",
                                          "\\splash\\levels\\level06", "\\splash\\levels\\level07", "\\splash\\levels\\level08" };
constexpr const char* SECRET_PREVIEW = "\\splash\\levels\\secret";
constexpr const char* PHOTOGRAPH = "\\splash\\profover";

constexpr const char* BACKGROUND_OVER_SCENE = "\\splash\\Menu1";
constexpr const char* BACKGROUND_WITHOUT_SCENE = "\\splash\\oldmenu1";
constexpr const char* s_aszBackgrounds[] = { "\\splash\\frontscr",  "\\splash\\Menu25",      "\\splash\\profsel",
                                             "\\splash\\profedit",  "\\splash\\profskin",    "\\splash\\frontsc2",
                                             BACKGROUND_OVER_SCENE, BACKGROUND_WITHOUT_SCENE };

// A preview serves the missions from its first one to the next row's.
struct Tovak_PreviewRange
{
    // The rows must stay sorted by this, for GetLevelPreviewTexture does a binary search on it.
    int m_eFirstMission;
    // Index into s_aszPreviews.
    int m_iPreview;
};

// clang-format off
constexpr Tovak_PreviewRange s_axPreviewRanges[] =
{
    {  0, 0 }, {  2, 1 }, {  3, 2 }, {  8, 3 }, { 14, 4 }, { 17, 5 }, { 23, 6 }, { 28, 7 }, { 31, 8 }, // the campaign
    { 37, 0 }, { 39, 1 }, { 40, 2 }, { 45, 3 }, { 51, 4 }, { 54, 5 }, { 60, 6 }, { 65, 7 }, { 68, 8 }, // the multiplayer maps
};
// clang-format on

// The campaign comes back to its first level.
constexpr int MISSION_FIRST_VISIT = 2;
// By its number it would fall into the row that starts at 8 and get preview 3.
// GetLevelPreviewTexture looks it up as mission 2 instead, which gives preview 1.
constexpr int MISSION_SECOND_VISIT = 13;

constexpr Mireo_ScreenRectangle MAIN_MENU_BAND = { 0.0f, 0.7f, 1.0f, 0.76f };
constexpr uint32_t ALPHA_OVER_GAME = 0x7F;
constexpr uint32_t ALPHA_OPAQUE = 0xFF;

// Gives 0 to 255. A fade of 0.5 is 127.5, rounded to 128; one above 1 counts as 1. A negative fade
// stands for no fade at all, and then the alpha depends on whether a game runs.
uint32_t GetBackgroundAlpha( float fFade )
{
    if ( fFade < 0.0f )
        return Tovak_Game_Core::IsStarted() ? ALPHA_OVER_GAME : ALPHA_OPAQUE;
    return static_cast<uint32_t>( std::lround( std::min( fFade, 1.0f ) * ALPHA_OPAQUE ) );
}
}

// Gives the texture's id, or MIREO_TEXTURE_NONE when the file can't be loaded. A picture that
// isn't loaded yet is loaded before this returns, so its first use can hold up a frame;
// PreloadTextures takes that delay in advance.
int Tovak_Menu_Splash_Screen_System::LoadPicture( const char* szName, int iLoadGroup )
{
    char szFile[96];
    Mireo_String::Format( szFile, "%s.dds", szName );

    // Backgrounds ask in every frame.
    const int iKnown = Mireo_TextureManagement::FindTexture( szFile );
    // A loaded picture is returned whatever group it is in: iLoadGroup counts only when the
    // picture still has to be loaded.
    if ( Mireo_TextureManagement::IsTextureLoaded( iKnown ) )
        return iKnown;

    const int iTexture = Mireo_TextureManagement::FindOrAddTexture( szFile, iLoadGroup );
    Mireo_TextureManagement::LoadTextures();
    return Mireo_TextureManagement::IsTextureLoaded( iTexture ) ? iTexture : MIREO_TEXTURE_NONE; // a missing file has an id too
}

void Tovak_Menu_Splash_Screen_System::PreloadFrontEndTextures()
{
    if ( Tovak_Game_Core::IsStarted() )
        return;

    for ( const char* szFile : s_aszFrontEndTileFiles )
        Mireo_TextureManagement::LoadFileInGroup( szFile, TOVAK_TEXTURE_GROUP_FRONT_END );
    Mireo_TiledTextureManagement::ResolveTextures();
}

void Tovak_Menu_Splash_Screen_System::PreloadTextures()
{
    // The loading itself stands inside the check, so MIREO_VERIFY has to evaluate its argument in
    // every build.
    const auto fnPreload = []( const char* szName ) {
        MIREO_VERIFY( LoadPicture( szName, TOVAK_TEXTURE_GROUP_FRONT_END ) != MIREO_TEXTURE_NONE,
                      "Texture in preload list not found!!!" );
    };
    std::ranges::for_each( s_aszPreviews, fnPreload );
    fnPreload( SECRET_PREVIEW );
    fnPreload( PHOTOGRAPH );
    std::ranges::for_each( s_aszBackgrounds, fnPreload );
}

// Finds the first row that starts after the mission and takes the one before it. For mission 10
// that is the row of 14, so the row of 8 applies and gives preview 3. Numbers from 68 on all get
// the last row.
int Tovak_Menu_Splash_Screen_System::GetLevelPreviewTexture( int eMission )
{
    const int eLookedUp = eMission == MISSION_SECOND_VISIT ? MISSION_FIRST_VISIT : eMission;
    const auto pxNext = std::ranges::upper_bound( s_axPreviewRanges, eLookedUp, {}, &Tovak_PreviewRange::m_eFirstMission );
    // The first row starts at 0, so this is reached by negative numbers only.
    if ( pxNext == std::begin( s_axPreviewRanges ) )
        return MIREO_TEXTURE_NONE;
    return LoadPicture( s_aszPreviews[std::prev( pxNext )->m_iPreview], TOVAK_TEXTURE_GROUP_FRONT_END );
}

int Tovak_Menu_Splash_Screen_System::GetSecretPreviewTexture()
{
    return LoadPicture( SECRET_PREVIEW, TOVAK_TEXTURE_GROUP_FRONT_END );
}

int Tovak_Menu_Splash_Screen_System::GetPhotographTexture()
{
    return LoadPicture( PHOTOGRAPH, TOVAK_TEXTURE_GROUP_FRONT_END );
}

// A picture in the page's catalogue entry comes first. A page without an entry, or without a
// picture in it, gets one of two common backgrounds, depending on whether there is a scene to be
// seen behind it.
const char* Tovak_Menu_Splash_Screen_System::GetBackgroundName( Tovak_Menu_Id eMenu )
{
    if ( const Tovak_Menu_Info* pxInfo = Tovak_Menu_Catalogue::Find( eMenu ); pxInfo && pxInfo->m_szPicture )
        return pxInfo->m_szPicture;

    // A loaded scene counts before it runs, so the background doesn't change between the two
    // stages. One that is merely requested does not count, since its loading may still fail.
    const bool bSceneLoaded = Tovak_Menu_Scene::IsWaitingToStart() || Tovak_Menu_Scene::IsRunning();
    return bSceneLoaded && Tovak_Menu_System::GetOpenSet() != TOVAK_MENU_SET_REENTRY ? BACKGROUND_OVER_SCENE
                                                                                     : BACKGROUND_WITHOUT_SCENE;
}

void Tovak_Menu_Splash_Screen_System::DrawBackground( Tovak_Menu_Id eMenu, float fFade, bool bNoPicture )
{
    // The alpha is the top byte and the other three stay zero, which is black: 0x7F becomes
    // 0x7F000000.
    const uint32_t uBlack = GetBackgroundAlpha( fFade ) << 24;
    // During a game no picture is looked up or loaded; the black rectangle alone covers the game,
    // half transparent when the fade is negative.
    if ( bNoPicture || Tovak_Game_Core::IsStarted() )
    {
        Mireo_Menu_Screen::DrawRectangle( Mireo_Menu_Screen::WHOLE_SCREEN, uBlack );
        return;
    }

    const int iPicture = LoadPicture( GetBackgroundName( eMenu ), TOVAK_TEXTURE_GROUP_FRONT_END );
    if ( eMenu == TOVAK_MENU_MAIN )
    {
        // It darkens the scene where the picture lets that through.
        Mireo_Menu_Screen::DrawRectangle( MAIN_MENU_BAND, TOVAK_MENU_COLOUR_PANEL );
        // Draws the band now, so that the picture below is laid over it.
        Mireo_PlatformRender::FlushScreenQuads();
    }
    // Fills the colour bytes to make white with the same alpha, so the fade acts on the picture's
    // transparency and does not tint it.
    Mireo_Menu_Screen::DrawRectangle( Mireo_Menu_Screen::WHOLE_SCREEN, uBlack | 0xFFFFFF, iPicture );
}
