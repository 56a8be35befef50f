#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ServerChoice.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/Pages/Tovak_Menu_ServerDetails.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Game/Tovak_Mission_System.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"
#include "Network/Mireo_GameSpy_GT2.h"

using Browser = Mireo_GameSpy_ServerBrowsingSDK;

// A host may play any match's map, also one that was made for another mode than his.
bool Tovak_Menu_ServerChoice::IsKnownGame( int iServer )
{
    constexpr uint32_t MAP_MODES = TOVAK_GAME_MODES_NETWORKED & ~TOVAK_GAME_MODES_COOP;
    const int iMission = Browser::GetServerMapId( iServer );
    return Tovak_Menu_ServerDetails::FindModeText( Browser::GetServerGameTypeId( iServer ) ) != 0 &&
           Tovak_Mission_System::IsMission( iMission ) && Tovak_Mission_System::IsMissionAvailableInMode( iMission, MAP_MODES );
}

void Tovak_Menu_ServerChoice::Choose( int iServer )
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    xOptions.m_bJoinRequested = true;
    xOptions.m_iCurrentServer = iServer;
    Mireo_String::Copy( xOptions.m_szServerAddress, Browser::GetServerAddressText( iServer ).c_str() );
    if ( IsKnownGame( iServer ) ) // a staged game may have changed since it was listed
    {
        xOptions.m_xServerOptions.m_eGameModeType = Tovak_Game_Mode_Type( Browser::GetServerGameTypeId( iServer ) );
        xOptions.m_xServerOptions.m_iMission = Browser::GetServerMapId( iServer );
    }
    xOptions.m_xServerOptions.m_bPasswordNeeded = Browser::IsServerPassworded( iServer );

    const bool bNatNegotiation = Browser::NeedsNatNegotiation( iServer );
    Mireo_GameSpy_GT2::SetServerPort( Browser::GetServerPort( iServer ) );
    Mireo_GameSpy_GT2::SetNatNegotiation( bNatNegotiation );
    Mireo_DebugPrintf( "joining %s.\nnatneg = %d.\n", xOptions.m_szServerAddress, bNatNegotiation );
}

void Tovak_Menu_ServerChoice::Forget()
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    xOptions.m_bJoinRequested = false;
    xOptions.m_szServerAddress[0] = 0;
    xOptions.m_iCurrentServer = -1;
    xOptions.m_xServerOptions.m_bPasswordNeeded = false;
}
