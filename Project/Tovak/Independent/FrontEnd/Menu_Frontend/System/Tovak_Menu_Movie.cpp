/*
 * Plays one movie at a time into a texture and draws it in the largest 4:3 rectangle that the
 * screen holds, with black around it. Start keeps the texture and the movie's handle, and the
 * other methods go by that handle: an invalid one means that nothing plays. Render opens and
 * closes a frame of its own, so it must not be called inside another.
 */
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Movie.h"

#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Input_System.h"
#include "Core/Mireo_String.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Rendering/Mireo_MovieToTexture_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "Sound/Mireo_Sound_System.h"

#include <algorithm>

static constexpr uint32_t WHITE = 0xFFFFFFFF, BLACK = 0xFF000000;

// Of the picture, left out all round: textures wrap, so its outermost half texel would show the opposite edge.
static constexpr float EDGE = 1.0f / 256.0f;

// Movies are made for 4:3, whatever their number of pixels.
static Mireo_ScreenRectangle Menu_Movie_GetPlace()
{
    const Mireo_Vector_2 xScreen = Mireo_Menu_Screen::GetSize();
    // At 1920 by 1080 this is 1.78 / 1.33 = 1.33: the width becomes 0.75 and the height 1, which
    // leaves 0.125 black on either side. At 1280 by 1024 it is 0.94: full width, height 0.94.
    const float fScreenWidths = xScreen.x / xScreen.y / Mireo_Camera::fASPECT_STANDARD; // of a movie as high as the screen
    const float fWidth = std::min( 1.0f / fScreenWidths, 1.0f ), fHeight = std::min( fScreenWidths, 1.0f );
    return Mireo_Menu_Screen::Box( { ( 1.0f - fWidth ) / 2.0f, ( 1.0f - fHeight ) / 2.0f }, { fWidth, fHeight } );
}

bool Tovak_Menu_Movie::Start( const char* szName )
{
    // The handle is overwritten below, so a movie that still plays has to be stopped first.
    Finish();
    Mireo_Sound_System::StopAllStreamingSounds();

    char szPath[96];
    Mireo_String::Format( szPath, "Video\\%s.bik", szName );
    m_iTextureID = Mireo_TextureManagement::FindOrAddTexture( "video\\video.bmp", MIREO_TEXTURE_GROUP_DEFAULT );
    Mireo_TextureManagement::LoadTextures();
    m_iMovie = Mireo_MovieToTexture_System::PlayMovie( m_iTextureID, szPath, false, false );
    return m_iMovie != MIREO_INVALID_HANDLE;
}

void Tovak_Menu_Movie::Render() const
{
    if ( m_iMovie == MIREO_INVALID_HANDLE || Mireo_MovieToTexture_System::IsMovieFinished( m_iMovie ) )
        return;

    Mireo_MovieToTexture_System::UpdateAll();

    Mireo_PlatformRender::BeginFrame();
    Mireo_PlatformRender::SetFullScreenViewport();
    Mireo_Menu_Screen::DrawRectangle( Mireo_Menu_Screen::WHOLE_SCREEN, BLACK );
    Mireo_Menu_Screen::DrawRectangle( Menu_Movie_GetPlace(), WHITE, m_iTextureID, { EDGE, EDGE, 1.0f - EDGE, 1.0f - EDGE } );
    Mireo_PlatformRender::EndFrame();
}

bool Tovak_Menu_Movie::IsFinished() const
{
    // The handle is tested first, so that an invalid one never reaches IsMovieFinished. A key
    // press is not remembered: the caller has to act on the first true.
    return m_iMovie == MIREO_INVALID_HANDLE || Mireo_Input_System::IsAnyKeyNewlyPressed() ||
           Mireo_MovieToTexture_System::IsMovieFinished( m_iMovie );
}

void Tovak_Menu_Movie::Finish()
{
    if ( m_iMovie != MIREO_INVALID_HANDLE )
        Mireo_MovieToTexture_System::StopMovie( m_iMovie );
    m_iMovie = MIREO_INVALID_HANDLE;
}
