#include "Driver/Driver.h"

#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"
#include "Rendering/Mireo_Direct3D.h"
#include "Rendering/OpenGL/Mireo_GL_Device.h"
#include "Sound/Mireo_Sound_System.h"

DRIVER_WORD( "print options", "stored|live",
             "volumes, picture and some keys: of the first profile with its switches, or in force" )
{
    const bool bLive = xArguments.Word() == "live";
    const Tovak_ProfileData* const pxStored = Tovak_Game_Profile_Manager::GetProfile( 0 );
    if ( !pxStored )
        throw Driver_Failure( "there is no profile" );

    Tovak_ProfileData x = *pxStored;
    if ( bLive )
    {
        x.m_fSoundVolume = Mireo_Sound_System::GetCategoryVolume( MIREO_SOUND_CATEGORY_MASTER );
        x.m_fMusicVolume = Mireo_Sound_System::GetCategoryVolume( MIREO_SOUND_CATEGORY_MUSIC );
        x.m_xGraphics.ReadFromDevice();
        x.m_xKeys.m_aiKeys = Tovak_PlayerKeyConfig::GetPlayerKeyTable();
    }
    const auto& aiKeys = x.m_xKeys.m_aiKeys;
    Driver::Print( "sound %.2f, music %.2f", x.m_fSoundVolume, x.m_fMusicVolume );
    Driver::Print( "picture %d x %d, brightness %d, shadows %d", x.m_xGraphics.m_iWidth, x.m_xGraphics.m_iHeight,
                   x.m_xGraphics.m_iBrightness, x.m_xGraphics.m_bShadows );
    Driver::Print( "forward %d, back %d, walk %d", aiKeys[TOVAK_ACTION_FORWARD], aiKeys[TOVAK_ACTION_BACK],
                   aiKeys[TOVAK_ACTION_WALK] );
    if ( !bLive )
        Driver::Print( "invert %d, sensitivity %.2f, subtitles %d, small HUD %d, filter %d, account %d",
                       x.m_xControls.m_bInvertLook, x.m_xControls.m_fLookSensitivity, x.m_bSubtitles, x.m_bSmallHud,
                       x.m_bProfanityFilter, x.m_eOnlineAccount );
}

DRIVER_WORD( "limit modes", "W", "from now on the device refuses sizes that are wider" )
{
    static_cast<Mireo_GL_Device&>( *Mireo_Direct3D::D3DDevice )
        .SetModeFilter( [iWidest = xArguments.Int()]( const D3DPRESENT_PARAMETERS& xMode ) {
            return int( xMode.BackBufferWidth ) <= iWidest;
        } );
}
