#include "Driver/Driver.h"

#include "Animation/Mireo_Animation.h"
#include "Animation/Mireo_AnimationAttachment.h"
#include "FrontEnd/Menu_Frontend/Items/Tovak_Menu_Item_HumanModel.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_ProfileData.h"
#include "Menus/Mireo_Menu.h"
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
    {
        Driver::Print( "characters %d, %d, %d", x.m_iSkin, x.m_iTeam2Skin, x.m_iTeam3Skin );
        Driver::Print( "invert %d, sensitivity %.2f, subtitles %d, small HUD %d, filter %d, account %d",
                       x.m_xControls.m_bInvertLook, x.m_xControls.m_fLookSensitivity, x.m_bSubtitles, x.m_bSmallHud,
                       x.m_bProfanityFilter, x.m_eOnlineAccount );
    }
}

DRIVER_WORD( "print model", "", "the character that the page shows, how near, and what hangs on him" )
{
    const Tovak_Menu* const pxPage = Tovak_Menu_System::FindMenu( Tovak_Menu_System::GetCurrentMenuId() );
    for ( size_t u = 0; pxPage && u < pxPage->m_pxMenu->GetItems().size(); ++u )
    {
        const auto* const pxItem = dynamic_cast<Tovak_Menu_Item_HumanModel*>( pxPage->m_pxMenu->GetItems()[u].get() );
        if ( !pxItem )
            continue;

        const Mireo_Animation* const pxModel = pxItem->GetModel();
        std::string xParts;
        for ( const Mireo_AnimationAttachment* px = pxModel ? pxModel->m_pxAttachments : nullptr; px;
              px = px->m_pxNextAttachment )
            xParts += std::string( " " ) + px->GetChildAnimation()->Skin->GetName();
        Driver::Print( "character %d, zoom %.2f, %s%s", pxItem->GetCharacter(), pxItem->m_fZoom,
                       pxModel ? pxModel->Skin->GetName() : "no model", xParts.c_str() );
    }
}

DRIVER_WORD( "limit modes", "W", "from now on the device refuses sizes that are wider" )
{
    static_cast<Mireo_GL_Device&>( *Mireo_Direct3D::D3DDevice )
        .SetModeFilter( [iWidest = xArguments.Int()]( const D3DPRESENT_PARAMETERS& xMode ) {
            return int( xMode.BackBufferWidth ) <= iWidest;
        } );
}
