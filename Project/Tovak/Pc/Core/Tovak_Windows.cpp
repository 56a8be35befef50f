#include "Core/Tovak_Windows.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Core.h"
#include "Core/Mireo_HashedLocalisedText.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Os.h"
#include "Core/Mireo_String.h"
#include "Core/Mireo_Windows.h"
#include "Core/Tovak_Core.h"
#include "Core/Tovak_Core_Network.h"
#include "Core/Tovak_Platform_Core.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Graphics_Options.h"
#include "Multiplayer/Tovak_GameSpy_QR2.h"
#include "Network/Mireo_GameSpy.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_Font_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TiledTextureManagement.h"
#include "Sound/Mireo_Sound_System.h"
#include "Sound/Tovak_Sound.h"
#include "SpecialFX/Mireo_FullScreenSFX_System.h"
#include "SpecialFX/Tovak_SpecialFX.h"

#include <algorithm>

namespace
{
constexpr int iDEFAULT_SCREEN_WIDTH = 1024;
constexpr int iDEFAULT_SCREEN_HEIGHT = 768;

// In much shorter frames a crawling man's step falls below what the dynamics resolve, and he sticks to walls.
constexpr int iMAX_FRAMES_PER_SECOND = 170;

struct Tovak_LanguageFiles
{
    const char* m_szMain;
    const char* m_szSM;
    const char* m_szSSpk;
    const char* m_szRadio;
    const char* m_szPC; // null: the language has none
};

// clang-format off
constexpr Tovak_LanguageFiles s_axLanguageFiles[] =
{
    { "Text\\English.mro",  "Text\\SM_Eng.mro",    "Text\\SSpk_Eng.mro",    "Text\\RadioEng.mro",    "Text\\PC_Text_Eng.mro" },
    { "Text\\USEng.mro",    "Text\\SM_US.mro",     "Text\\SSpk_US.mro",     "Text\\RadioUS.mro",     "Text\\PC_Text_US.mro" },
    { "Text\\French.mro",   "Text\\SM_Fre.mro",    "Text\\SSpk_Fre.mro",    "Text\\RadioFre.mro",    "Text\\PC_Text_Fre.mro" },
    { "Text\\German.mro",   "Text\\SM_Ger.mro",    "Text\\SSpk_Ger.mro",    "Text\\RadioGer.mro",    "Text\\PC_Text_Ger.mro" },
    { "Text\\Italian.mro",  "Text\\SM_Ita.mro",    "Text\\SSpk_Ita.mro",    "Text\\RadioIta.mro",    "Text\\PC_Text_Ita.mro" },
    { "Text\\Spanish.mro",  "Text\\SM_Spa.mro",    "Text\\SSpk_Spa.mro",    "Text\\RadioSpa.mro",    "Text\\PC_Text_Spa.mro" },
    { "Text\\Japanese.mro", "Text\\SM_Jap.mro",    "Text\\SSpk_Jap.mro",    "Text\\RadioJap.mro",    nullptr },
    { "Text\\RusEng.mro",   "Text\\SM_RusEng.mro", "Text\\SSpk_RusEng.mro", "Text\\RadioRusEng.mro", "Text\\PC_Text_RusEng.mro" },
    { "Text\\Russian.mro",  "Text\\SM_Rus.mro",    "Text\\SSpk_Rus.mro",    "Text\\RadioRus.mro",    "Text\\PC_Text_Rus.mro" },
};
// clang-format on
static_assert( std::size( s_axLanguageFiles ) == MIREO_LT_L_NUM_LANGUAGES, "one row per language" );

// On a faster screen each picture lasts for a whole number of its own, or some would stay twice as long as others. In menus none
// is drawn that the screen wouldn't show: where the driver doesn't wait for it, they would keep all processors busy.
long long GetShortestFrame()
{
    const int iScreensPerSecond = Mireo_Windows::GetRefreshRate(); // 0: unknown
    const int iScreens = ( iScreensPerSecond + iMAX_FRAMES_PER_SECOND - 1 ) / iMAX_FRAMES_PER_SECOND;
    return iScreens > 1 || ( iScreens == 1 && Tovak_Menu_System::AreMenusActive() )
               ? Mireo_Os::COUNTER_FREQUENCY * iScreens / iScreensPerSecond
               : Mireo_Os::COUNTER_FREQUENCY / iMAX_FRAMES_PER_SECOND;
}

// Until a profile with its own size is chosen, the films and the first pages have the screen's shape.
void FillScreen()
{
    Tovak_Graphics_Options xOptions;
    xOptions.FitToDesktop();
    if ( !Mireo_PlatformRender::SetVideoMode( xOptions.m_iWidth, xOptions.m_iHeight, false ) )
        Mireo_DebugPrintf( "The screen refuses %d x %d.\n", xOptions.m_iWidth, xOptions.m_iHeight );
}

// Menus and missions have their own way out, which leaves everything saved and closed; the other states have nothing to lose.
bool CanLeaveStateInOrder()
{
    return Tovak_Core::GetState() == TOVAK_CORE_STATE_FRONT_END || Tovak_Core::GetState() == TOVAK_CORE_STATE_MISSION;
}

bool MustClose()
{
    if ( !Mireo_Windows::IsCloseRequested() || Mireo_Windows::IsCloseUrgent() )
        return Mireo_Windows::IsCloseUrgent();
    return Tovak_Core::GetState() != TOVAK_CORE_STATE_MISSION || !Tovak_Game_Core::AskBeforeClosing();
}
}

void Tovak_Windows::Initialise()
{
    InitialiseSystems();
    Mireo_FullScreenSFX_System::SetGlowEnabled( true );
    Mireo_Core::Reset();
    Mireo_Font_System::Reset();
    Platform_LoadFonts();
}

void Tovak_Windows::InitialiseSystems()
{
    Mireo_PlatformRender::SetDeviceFailedHandler( Tovak_Platform_Core::OnDirect3DFailed );
    Tovak_Core_Network::InstallTextIcons();
    Mireo_TiledTextureManagement::SetInitialiseHook( Tovak_Platform_Core::LoadFrontEndGraphics );
    Mireo_Sound_System::SetDeviceFailedHandler( Tovak_Platform_Core::OnDirectSoundFailed );
    Mireo_Sound_System::s_xProjectHooks.m_pfnLoadSoundBank = [] { return Tovak_Sound::LoadSoundBank( s_uLanguage ); };
    Mireo_PlatformRender::SetScreenSize( iDEFAULT_SCREEN_WIDTH, iDEFAULT_SCREEN_HEIGHT );
    Mireo_Windows::CreateMainWindow( !s_bWindowed, iDEFAULT_SCREEN_WIDTH, iDEFAULT_SCREEN_HEIGHT );
    ReadRegistry();
    Mireo_GameSpy::SetGameVersion( Tovak_GameSpy_QR2::GetGameVersionNumber() );
    Tovak_GameSpy_QR2::InstallHooks();
    Tovak_SpecialFX::InstallHooks();
    Mireo_Core::Initialise();
    if ( !s_bWindowed )
        FillScreen();
    Tovak_Core::Initialise();
    LoadLanguageText();
}

void Tovak_Windows::ReadRegistry()
{
    const std::string xName = Mireo_Os::GetSetting( "Name" );
    if ( !xName.empty() )
    {
        Mireo_UnicodeChar wszName[128];
        Mireo_String::DecodeUTF8( xName.c_str(), wszName, std::size( wszName ) );
        Tovak_Core::SetDefaultPlayerName( wszName );
    }
    s_uLanguage = 0;
}

void Tovak_Windows::LoadLanguageText()
{
    const Tovak_LanguageFiles& xFiles = s_axLanguageFiles[s_uLanguage];
    if ( !Mireo_LocalisedText::Initialise( xFiles.m_szMain, s_uLanguage ) )
        Tovak_Platform_Core::OnGameFileMissing( xFiles.m_szMain );
    Mireo_LocalisedText::SetPageResetGroup( PAGERESETGROUP_PERMANENT );
    Mireo_Chunk_Loaders::LoadFile( xFiles.m_szSM );
    Mireo_Chunk_Loaders::LoadFile( xFiles.m_szSSpk );
    Mireo_HashedLocalisedText::Reset();
    Mireo_Chunk_Loaders::LoadFile( xFiles.m_szRadio );
    if ( xFiles.m_szPC )
        Mireo_Chunk_Loaders::LoadFile( xFiles.m_szPC );
}

void Tovak_Windows::MainLoop()
{
    constexpr long long llMILLISECOND = Mireo_Os::COUNTER_FREQUENCY / 1000;

    for ( long long llStart = Mireo_Os::s_pfnGetCounter(); RunFrame(); llStart = Mireo_Os::s_pfnGetCounter() )
    {
        // Rounded down, so that a screen of this very rate loses no frame.
        const long long llLeft = llStart + GetShortestFrame() - Mireo_Os::s_pfnGetCounter();
        if ( llLeft >= llMILLISECOND )
            Mireo_Os::Sleep( static_cast<int>( llLeft / llMILLISECOND ) );
    }
}

bool Tovak_Windows::RunFrame()
{
    Tovak_Platform_Core::SetWaitWhileInactive();
    Mireo_Windows::SetMouseFree( Tovak_Menu_System::AreMenusActive() );
    Mireo_Windows::PumpMessages();

    const bool bClosing = MustClose();
    if ( bClosing && CanLeaveStateInOrder() )
        Tovak_Platform_Core::RequestUpdateQuit();

    if ( !Tovak_Core::Frame() )
        return false;

    // After the frame, because the last request of a frame wins.
    if ( bClosing && !CanLeaveStateInOrder() )
        Tovak_Core::SetState( TOVAK_CORE_STATE_QUIT );
    return true;
}

void Tovak_Windows::Shutdown()
{
    Mireo_Windows::HideMainWindow(); // first: a sound device or a network that hangs must not keep the screen
    if ( Mireo_Network::IsInitialised() )
        Mireo_Network::Shutdown();
    Tovak_Core::Shutdown();
    Mireo_Core::Shutdown();
    Mireo_Windows::DestroyMainWindow();
}
