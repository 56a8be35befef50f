#include "Animation/Tovak_Animation_Posable.h"

#include "Core/Mireo_Assert.h"

void Tovak_Animation_Posable::ClearCachedHierarchy()
{
    MIREO_PENDING( "forget the hierarchy that was looked up by name" );
}
