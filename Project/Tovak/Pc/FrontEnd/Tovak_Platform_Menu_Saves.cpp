#include "FrontEnd/Tovak_Platform_Menu.h"

#include "Core/Mireo_Assert.h"
#include "Entity/Player/Tovak_PlayerEntity.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Game_Profile_Manager.h"
#include "Game/Tovak_Mission_System.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "LoadAndSave/Tovak_Platform_Save_Game.h"
#include "LoadAndSave/Tovak_Save_Game.h"
#include "Scoring/Tovak_PointsOfFame.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
constexpr int TEXT_SAVED_TITLE = 599;
constexpr int TEXT_SAVED_BODY = 600;
constexpr int TEXT_SAVE_FAILED_TITLE = 601;
constexpr int TEXT_SAVE_FAILED_BODY = 602;
constexpr int TEXT_LOAD_FAILED_TITLE = 610;
constexpr int TEXT_LOAD_FAILED_BODY = 611;

int GetProfileIndex()
{
    return Tovak_Menu_System::GetOptionsForMenu().m_aiProfileIndex[0];
}

int GetFirstPlayersPointsOfFame()
{
    const Tovak_PlayerEntity* const pxPlayer = Tovak_Game_Core::GetPlayer( 0 );
    const Tovak_PointsOfFame* const pxFame = pxPlayer ? Tovak_Score_System::GetPointsOfFame( pxPlayer->GetGuid() ) : nullptr;
    return pxFame ? pxFame->GetTotal() : 0;
}

bool WriteSave( int iSlot, bool bMissionOver )
{
    const int iProfile = GetProfileIndex();
    if ( !MIREO_VERIFY( Tovak_Game_Profile_Manager::GetProfile( iProfile ), "Profile doesn't exist" ) ||
         !MIREO_VERIFY( Tovak_ProfileData::IsSaveSlotIndexValid( iSlot ), "Invalid save slot" ) )
        return false;

    const int iFame = GetFirstPlayersPointsOfFame();
    if ( bMissionOver )
    {
        return Tovak_Core_Save_Data::StoreContinuityInContinuityBlock() &&
               Tovak_Save_Game::SaveIntermission( Tovak_Core_Save_Data::GetContinuityBlock(),
                                                  Tovak_Mission_System::GetDirectNextMission(), iProfile, iSlot, iFame );
    }
    return Tovak_Core_Save_Data::QuickSave() &&
           Tovak_Save_Game::SaveInGame( Tovak_Core_Save_Data::GetRestartBlock(), Tovak_Core_Save_Data::GetQuickSaveBlock(),
                                        Tovak_Mission_System::GetCurrentMission(), iProfile, iSlot, iFame );
}

// Brings the slot's file into the save blocks. Null for an empty slot too.
const Tovak_Save_Game_Info* ReadSave( int iSlot, Tovak_Game_Mode_Type eMode )
{
    const Tovak_ProfileData* const pxProfile = Tovak_Game_Profile_Manager::GetProfile( GetProfileIndex() );
    const bool bRead = pxProfile && Tovak_ProfileData::IsSaveSlotIndexValid( iSlot ) &&
                       pxProfile->IsSaveSlotUsed( iSlot, eMode ) &&
                       Tovak_Platform_Save_Game::LoadGame( GetProfileIndex(), iSlot, eMode );
    return bRead ? pxProfile->GetSaveSlotInfo( iSlot, eMode ) : nullptr;
}

void TellLoadFailed()
{
    Tovak_Menu_System::StartDialogById( TEXT_LOAD_FAILED_TITLE, TEXT_LOAD_FAILED_BODY, Tovak_Platform_Menu::DIALOG_LOAD_FAILED,
                                        TOVAK_MENU_DIALOG_OK );
}
}

void Tovak_Platform_Menu::SaveToSlot( int iSlot, bool bMissionOver )
{
    if ( WriteSave( iSlot, bMissionOver ) )
        Tovak_Menu_System::StartDialogById( TEXT_SAVED_TITLE, TEXT_SAVED_BODY, DIALOG_SAVED, TOVAK_MENU_DIALOG_OK );
    else
        Tovak_Menu_System::StartDialogById( TEXT_SAVE_FAILED_TITLE, TEXT_SAVE_FAILED_BODY, DIALOG_SAVE_FAILED,
                                            TOVAK_MENU_DIALOG_OK );
}

void Tovak_Platform_Menu::LoadFromSlot( int iSlot )
{
    const Tovak_Save_Game_Info* const pxInfo = ReadSave( iSlot, Tovak_Game_Mode::GetGameModeType() );
    if ( !pxInfo || !Tovak_Core_Save_Data::SetLoadRequest( pxInfo ) )
    {
        TellLoadFailed();
        return;
    }
    Tovak_ProfileData& xProfile = *Tovak_Game_Profile_Manager::GetProfile( GetProfileIndex() );
    xProfile.m_iSavesInMission = pxInfo->m_iSavesInMission;
    xProfile.m_bCheatsInMission = pxInfo->m_bCheatsInMission || Tovak_Game_Mode::AreCheatsActive();
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_LEAVE_ALL );
}

void Tovak_Platform_Menu::LoadFromSlotFrontEnd( int iSlot )
{
    Tovak_Game_Mode_Data& xGame = Tovak_Menu_System::GetOptionsForMenu().m_xServerOptions;
    const Tovak_Save_Game_Info* const pxInfo = ReadSave( iSlot, xGame.GetGameModeType() );
    if ( !pxInfo || !Tovak_Core_Save_Data::SetLoadRequest( pxInfo ) )
    {
        TellLoadFailed();
        return;
    }
    xGame.m_iMission = Tovak_Mission_System::GetCurrentMission();
    Tovak_Menu_System::DoOperation( TOVAK_MENU_OP_ACCEPT_ALL );
}
