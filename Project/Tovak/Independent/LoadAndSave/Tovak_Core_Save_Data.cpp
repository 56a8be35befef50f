#include "LoadAndSave/Tovak_Core_Save_Data.h"

#include "Core/Mireo_Assert.h"

Mireo_SaveBlock* Tovak_Core_Save_Data::GetQuickSaveBlock()
{
    return MIREO_PENDING( "give the quick-save block" );
}

Mireo_SaveBlock* Tovak_Core_Save_Data::GetRestartBlock()
{
    return MIREO_PENDING( "give the restart block" );
}

Mireo_SaveBlock* Tovak_Core_Save_Data::GetContinuityBlock()
{
    return MIREO_PENDING( "give the continuity block" );
}

bool Tovak_Core_Save_Data::QuickSave()
{
    return MIREO_PENDING( "write the running game into the quick-save block" );
}

bool Tovak_Core_Save_Data::StoreContinuityInContinuityBlock()
{
    return MIREO_PENDING( "write what carries over to the next mission" );
}

bool Tovak_Core_Save_Data::SetLoadRequest( const Tovak_Save_Game_Info* )
{
    return MIREO_PENDING( "ask for the game in the blocks to be restored" );
}

void Tovak_Core_Save_Data::Initialise()
{
    MIREO_PENDING( "create the three blocks" );
}

void Tovak_Core_Save_Data::Shutdown()
{
    MIREO_PENDING( "delete the three blocks" );
}

void Tovak_Core_Save_Data::ResetQuickSaveBlock()
{
    MIREO_PENDING( "empty the quick-save block" );
}

void Tovak_Core_Save_Data::ResetRestartBlock()
{
    MIREO_PENDING( "empty the restart block" );
}

void Tovak_Core_Save_Data::ResetContinuityBlock()
{
    MIREO_PENDING( "empty the continuity block" );
}

bool Tovak_Core_Save_Data::StoreContinuityInRestartBlock()
{
    return MIREO_PENDING( "write what the players have at the start of the mission" );
}

void Tovak_Core_Save_Data::ClearContinuity()
{
    MIREO_PENDING( "forget what carries over" );
}

bool Tovak_Core_Save_Data::ReloadWorld()
{
    return MIREO_PENDING( "clear the world, and start the mission's entities again" );
}

bool Tovak_Core_Save_Data::StoreRestartData()
{
    return MIREO_PENDING( "restart the players, and store what they have" );
}

bool Tovak_Core_Save_Data::LoadRestartBlock()
{
    return MIREO_PENDING( "read the restart block" );
}

bool Tovak_Core_Save_Data::LoadQuickSave()
{
    return MIREO_PENDING( "clear the world, and read the quick-save block into it" );
}

void Tovak_Core_Save_Data::ClearLoadRequest()
{
    s_eLoadState = TOVAK_LOAD_NONE;
    s_eLoadMission = TOVAK_MISSION_NULL;
}

void Tovak_Core_Save_Data::CaptureContinuity()
{
    MIREO_PENDING( "capture continuity" );
}
