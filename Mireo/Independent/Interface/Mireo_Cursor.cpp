#include "Interface/Mireo_Cursor.h"

#include "Core/Mireo_Assert.h"

void Mireo_Cursor::MoveBy( float, float )
{
    MIREO_PENDING( "move the pointer" );
}
