// What the host's settings pages have set.

#include "Driver/Driver.h"

#include "FrontEnd/Menu_Frontend/Pages/Match/Tovak_Menu_HostSettings_Table.h"
#include "Game/Tovak_Game_Mode.h"

DRIVER_WORD( "print settings", "",
             "the running game's options as the rows of the host's settings show them, by the numbers of the rows" )
{
    Driver::Print( "settings:" );
    for ( const Tovak_HostSetting& xSetting : Tovak_HostSetting::GetAll() )
    {
        if ( xSetting.m_eKind != Tovak_HostSetting::TEXT )
            Driver::Print( "  row %d: %d", xSetting.m_eKey, xSetting.m_xOption.m_pfnGet( Tovak_Game_Mode::GetGameOptions() ) );
    }
}
