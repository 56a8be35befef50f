/*
 * Copies what the browser knows of a listed game into the menu's options, and its port and NAT
 * setting into the network layer, so that a join can follow. Choose() fills these in and Forget()
 * withdraws the request. The index is the browser's own and is kept in m_iCurrentServer.
 */
#include "FrontEnd/Menu_Frontend/Pages/Online/Tovak_Menu_ServerChoice.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_String.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Game_Options.h"
#include "Multiplayer/Mireo_GameSpy_ServerBrowsingSDK.h"
#include "Multiplayer/Tovak_GameSpy_QR2.h"
#include "Network/Mireo_GameSpy_GT2.h"

using Browser = Mireo_GameSpy_ServerBrowsingSDK;

// Type and map are judged as a pair.
bool Tovak_Menu_ServerChoice::IsKnownGame( int iServer )
{
    return Tovak_GameSpy_QR2::IsKnownMatch( Browser::GetServerGameTypeId( iServer ), Browser::GetServerMapId( iServer ) );
}

void Tovak_Menu_ServerChoice::Choose( int iServer )
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    xOptions.m_bJoinRequested = true;
    xOptions.m_iCurrentServer = iServer;
    Mireo_String::Copy( xOptions.m_szServerAddress, Browser::GetServerAddressText( iServer ).c_str() );
    if ( IsKnownGame( iServer ) ) // a staged game may have changed since it was listed
    {
        // For an unknown game, both keep their earlier values; the address and the password flag
        // are taken in either case.
        xOptions.m_xServerOptions.m_eGameModeType = Tovak_Game_Mode_Type( Browser::GetServerGameTypeId( iServer ) );
        xOptions.m_xServerOptions.m_iMission = Browser::GetServerMapId( iServer );
    }
    xOptions.m_xServerOptions.m_bPasswordNeeded = Browser::IsServerPassworded( iServer );

    const bool bNatNegotiation = Browser::NeedsNatNegotiation( iServer );
    // Port and NAT setting lie outside the options. Forget() leaves them alone, and the next
    // Choose() overwrites both.
    Mireo_GameSpy_GT2::SetServerPort( Browser::GetServerPort( iServer ) );
    Mireo_GameSpy_GT2::SetNatNegotiation( bNatNegotiation );
    Mireo_DebugPrintf( "joining %s.\nnatneg = %d.\n", xOptions.m_szServerAddress, bNatNegotiation );
}

void Tovak_Menu_ServerChoice::Forget()
{
    Tovak_Game_Options& xOptions = Tovak_Menu_System::GetOptionsForMenu();
    xOptions.m_bJoinRequested = false;
    xOptions.m_szServerAddress[0] = 0;
    // No server, as 0 is an index like the others.
    xOptions.m_iCurrentServer = -1;
    xOptions.m_xServerOptions.m_bPasswordNeeded = false;
}
