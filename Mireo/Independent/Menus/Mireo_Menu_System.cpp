#include "Menus/Mireo_Menu_System.h"

#include "Core/Mireo_Assert.h"

void Mireo_Menu_System::SetLayerTable( Mireo_Menu*, int )
{
    MIREO_PENDING( "make the menu the owner of a new layer table" );
}
