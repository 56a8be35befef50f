/*
 * Offers going on, leaving or going back, linked in a ring. Build also looks at the mission just
 * played, and after certain ones sets an operation that leaves the menus on entry, so the choice
 * is skipped.
 */
#include "FrontEnd/Menu_Frontend/Pages/Mission/Tovak_Menu_PostMissionContinue.h"

#include "Core/Tovak_Core.h"
#include "FrontEnd/Menu_Frontend/System/Tovak_Menu_System.h"
#include "Game/Tovak_Mission_System.h"
#include "Menus/Mireo_Menu_Item_Button.h"

// clang-format off
static constexpr Tovak_Menu_Button s_axPostMissionButtons[] =
{   // place     row caption operation
    { PLACE_ROW, 4,  1,      TOVAK_MENU_OP_ACCEPT_ALL },
    { PLACE_ROW, 5,  2,      TOVAK_MENU_OP_LEAVE_ALL },
    TOVAK_MENU_BACK_BUTTON,
};
// clang-format on

void Tovak_Menu_PostMissionContinue::Build()
{
    Tovak_Menu_System::AddTitle( *this );
    LinkUpAndDown( AddButtons( s_axPostMissionButtons ), RING );

    const int eMission = Tovak_Core::s_eLastMission;
    // A failed mission keeps the choice, even if it was the last one.
    if ( !Tovak_Core::s_bLastMissionCompleted || eMission == TOVAK_MISSION_NULL )
        return;

    const bool bLast = eMission == Tovak_Mission_System::FindLastMission( TOVAK_MISSION_PLATFORM_PC );
    if ( bLast )
        Tovak_Menu_System::RequestOutro();
    // The last variant mission leaves the menus too, but without the outro.
    if ( bLast || eMission == Tovak_Mission_System::FindLastVariantMission( TOVAK_MISSION_PLATFORM_PC ) )
        m_xAutoOperationOnEnter = TOVAK_MENU_OP_LEAVE_ALL;
}
