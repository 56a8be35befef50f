#include "SpecialFX/Mireo_SFX_GlassSmash.h"

#include "Core/Mireo_Assert.h"

void Mireo_SFX_GlassSmash::SmashAtPoint( const Mireo_GlassPane&, int, float, const Mireo_Vector_2&, const Mireo_Vector_3& )
{
    MIREO_PENDING( "throw the shards of a pane from where it was hit" );
}

void Mireo_SFX_GlassSmash::SmashFromCentre( const Mireo_GlassPane&, int, float, bool )
{
    MIREO_PENDING( "throw the shards of a pane from its middle" );
}
