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
