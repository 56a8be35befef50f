/*
 * Ends the game with a message when something it can't start without is missing, loads the font
 * and pictures that stay for the whole run, and passes the player's wishes on to the window, the
 * screen effects and the menus. The four failure handlers only build their text; EndWithMessage
 * shows it and doesn't return, so callers need no path for going on. Texture loading depends on a
 * load group that is kept in the texture manager, which whoever changes it must put back.
 */
#include "Core/Tovak_Platform_Core.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Windows.h"
#include "Core/Tovak_Core.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Look.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_Text_System.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_ProfileData.h"
#include "Menus/Mireo_Menu_System.h"
#include "Multiplayer/Mireo_GameSpy_Peer.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_MovieToTexture_System.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"

#include <cstdlib>

namespace
{
constexpr int MAX_MOVIES_AT_ONCE = 1;

// clang-format off
constexpr Mireo_Menu_Key s_axMenuKeys[] =
{
    { MireoKey_Up,            MIREO_MENU_INPUT_UP },
    { MireoKey_Down,          MIREO_MENU_INPUT_DOWN },
    { MireoKey_Left,          MIREO_MENU_INPUT_LEFT },
    { MireoKey_Right,         MIREO_MENU_INPUT_RIGHT },
    { MireoKey_Enter,         MIREO_MENU_INPUT_SELECT },
    { MireoKey_Escape,        MIREO_MENU_INPUT_BACK },
    { MireoKey_WheelForward,  MIREO_MENU_INPUT_SCROLL_UP },
    { MireoKey_WheelBackward, MIREO_MENU_INPUT_SCROLL_DOWN },
    { MireoKey_MouseLeft,     MIREO_MENU_INPUT_CLICK },
};
// clang-format on
constexpr size_t MAP_MENU_KEYS = 6; // the first ones: the map has its own use for the mouse
constexpr int MAX_FILE_NAME_SIZE = 260;

// For lighting; they stay for the whole run.
constexpr const char* s_aszSharedTextures[] = { "\\graphicnovel\\specularshader.bmp", "\\graphicnovel\\shader.bmp",
                                                "\\graphicnovel\\shadow.bmp", "\\graphicnovel\\expattenuation.dds" };

// OnAlreadyRunning gets here from main before Tovak_Windows::Initialise, so there may be no window
// yet to destroy.
[[noreturn]] void EndWithMessage( const char* szMessage )
{
    // The window goes first: it holds the mouse, and may cover the screen.
    Mireo_Windows::DestroyMainWindow();
    // ShowBox takes an array of captions and its size; the address of this one pointer serves as
    // an array of one.
    const char* const szButton = "OK";
    Mireo_Os::ShowBox( "Error", szMessage, &szButton, 1 );
    std::_Exit( EXIT_FAILURE ); // no destructors: the engine is half started
}
}

void Platform_LoadFonts()
{
    // The group holds for whatever is loaded until it is set again. Without the reset at the end,
    // later textures would become permanent too. The failure path can skip the reset because it
    // never returns.
    Mireo_TextureManagement::SetLoadGroup( MIREO_TEXTURE_GROUP_PERMANENT );
    char szFile[MAX_FILE_NAME_SIZE];
    Mireo_String::Format( szFile, "%s.mro", TOVAK_MENU_FONT + 1 ); // without the leading backslash
    const bool bFontLoadSucceeded = Mireo_Chunk_Loaders::LoadFile( szFile );
    // Two tests, because a load that reports success may still have met a damaged file.
    if ( !MIREO_VERIFY( bFontLoadSucceeded && Mireo_Chunk_Loaders::GetDamagedFile().empty(),
                        "Platform_LoadFonts: FONT LOAD Failed" ) )
        Tovak_Platform_Core::OnGameFileMissing( szFile );
    // The handle is looked up by the full name, backslash included, and only after the load that
    // brings the font in.
    Mireo_Font_System::SetFontScale( Mireo_Font_System::GetFontHandle( TOVAK_MENU_FONT ), 1.0f );
    Mireo_TextureManagement::SetLoadGroup( MIREO_TEXTURE_GROUP_DEFAULT );
}

void Tovak_Platform_Core::OnDirect3DFailed()
{
    const std::string xText = "Unable to launch Direct3D - a compatible graphics card or driver was not detected.\n\n";
    // The failure text is fetched while the argument is built, thus before EndWithMessage destroys
    // the window.
    EndWithMessage( ( xText + Mireo_Windows::GetFailure() ).c_str() );
}

void Tovak_Platform_Core::OnGameFileMissing( const char* szFile )
{
    const std::string xText = std::string( "The game's file \"" ) + szFile + "\" is missing or damaged in\n" +
                              Mireo_Os::GetDataFolder() +
                              "\n\nStart the game in its own folder, or set VANTAR_DATA to that folder.";
    EndWithMessage( xText.c_str() );
}

void Tovak_Platform_Core::OnAlreadyRunning()
{
    // Names the user folder, because that is what the two copies compete for: main comes here when
    // TakeUserFolder fails.
    const std::string xText = "The game is running already. Two at a time would overwrite each other's saved games in\n" +
                              Mireo_Os::GetUserFolder() +
                              "\n\nTo play two on this machine, set VANTAR_HOME to another folder for the second.";
    EndWithMessage( xText.c_str() );
}

void Tovak_Platform_Core::OnDirectSoundFailed()
{
    EndWithMessage( "Unable to launch DirectSound - a compatible sound card or driver was not detected." );
}

void Tovak_Platform_Core::LoadFrontEndGraphics()
{
    // The group is given with the call, so unlike in Platform_LoadFonts there is no load group to
    // put back.
    Mireo_TextureManagement::LoadFileInGroup( "graphics\\frontend\\menugfx.mro", MIREO_TEXTURE_GROUP_PERMANENT );
}

void Tovak_Platform_Core::InitialiseGameResources()
{
    // The results are not kept; the permanent group is what holds these textures for later lookups
    // by name.
    for ( const char* szTexture : s_aszSharedTextures )
        Mireo_TextureManagement::FindOrAddTexture( szTexture, MIREO_TEXTURE_GROUP_PERMANENT );
    // The clock counts whole seconds here, so two starts within the same second get the same seed.
    Mireo_Random::SeedSecondary( static_cast<uint32_t>( Mireo_Os::GetWallClockSeconds() ) );
    Mireo_MovieToTexture_System::Initialise( MAX_MOVIES_AT_ONCE, false );
}

void Tovak_Platform_Core::ShutdownGameResources()
{
    // Undoes only the movie part of InitialiseGameResources; the shared textures are left alone.
    Mireo_MovieToTexture_System::Shutdown();
}

const char* Tovak_Platform_Core::GetEnvironmentFileName( const char* szLevel )
{
    // One buffer serves all calls, so a caller that needs two names must copy the first. The level
    // "canyon" gives "environments\canyon.pc".
    static char s_szFileName[MAX_FILE_NAME_SIZE];
    Mireo_String::Format( s_szFileName, "environments\\%s.pc", szLevel );
    return s_szFileName;
}

const Mireo_UnicodeChar* Tovak_Platform_Core::GetPcText( int iText )
{
    // The page is looked up anew at each call, so no pointer to it is kept here that a change of
    // texts could outdate.
    return Mireo_LocalisedText::GetPageText( Mireo_LocalisedText::FindPage( Mireo_CalculateHashID( "PC" ) ), iText );
}

void Tovak_Platform_Core::RequestUpdateQuit()
{
    // Only raises a flag and returns; the caller's code after it still runs.
    Tovak_Core::s_bQuitForUpdate = true;
}

void Tovak_Platform_Core::AnswerCloseRequest( bool bClose )
{
    // A yes takes the same way out as any other quit. A no must withdraw the request.
    if ( bClose )
        RequestUpdateQuit();
    else
        Mireo_Windows::WithdrawCloseRequest();
}

bool Tovak_Platform_Core::SetWaitWhileInactive()
{
    // Whoever joins a game leaves the lobby before he is connected. Open menus have a copy of the options, which knows it first.
    const bool bJoins =
        Tovak_Menu_System::GetOptionsForMenu().m_bJoinRequested || Tovak_Menu_Text_System::GetGameOptions().m_bJoinRequested;
    // Waiting needs all three to be false. A player who has asked to join but has no connection
    // yet is covered by bJoins alone, and his window goes on running.
    return Mireo_Windows::SetWaitWhileInactive( !Mireo_Network::IsExternalNetworkActive() &&
                                                !Mireo_GameSpy_Peer::IsInitialised() && !bJoins );
}

bool Tovak_Platform_Core::AreScreenEffectsWanted()
{
    const Tovak_ProfileData* pxProfile = Tovak_Game_Mode::GetPlayerProfile( 0 );
    // Without a profile the effects are on. With one, both settings must be on; either of them
    // turns the effects off.
    return !pxProfile || ( pxProfile->m_bScreenEffects && pxProfile->m_xGraphics.m_bExtra );
}

void Tovak_Platform_Core::SetScreenEffectFlags( bool bTrail, int iTrailAmount )
{
    const bool bWanted = AreScreenEffectsWanted();
    Mireo_FullScreenSFX_System::SetTrailEnabled( bWanted && bTrail );
    // The amount is forced to 0 along with the switch. When effects are wanted but bTrail is
    // false, the amount is still passed on as given.
    Mireo_FullScreenSFX_System::SetTrailAmount( bWanted ? iTrailAmount : 0 );
}

std::span<const Mireo_Menu_Key> Tovak_Platform_Core::GetMenuKeys()
{
    // The span points at a constant array that lives for the whole run, so it may be kept.
    return s_axMenuKeys;
}

void Tovak_Platform_Core::OpenMapMenu()
{
    // The count goes by position: up, down, left, right, Enter and Escape pass, while the wheel
    // and the left button stay out. A new entry among the first six of s_axMenuKeys would push
    // Escape out.
    Mireo_Menu_System::SetKeys( GetMenuKeys().first( MAP_MENU_KEYS ) );
}
