#include "Cutscene/Mireo_Cutscene_Track.h"

#include "Core/Mireo_Assert.h"

void Mireo_Cutscene_Track::SetPoints( std::span<const Mireo_Vector_3> )
{
    MIREO_PENDING( "set points" );
}

void Mireo_Cutscene_Track::UpdateLengths()
{
    MIREO_PENDING( "update lengths" );
}

Mireo_Vector_3 Mireo_Cutscene_Track::GetPositionBlended( float, const Mireo_Cutscene_Track* ) const
{
    return MIREO_PENDING( "get position blended" );
}

Mireo_Matrix_3x3 Mireo_Cutscene_Track::GetOrientationBlended( float, const Mireo_Cutscene_Track* ) const
{
    return MIREO_PENDING( "get orientation blended" );
}

Mireo_Matrix_3x3 Mireo_Cutscene_Track::GetOrientation( float ) const
{
    return MIREO_PENDING( "get orientation" );
}

float Mireo_Cutscene_Track::GetSpeed( float ) const
{
    return MIREO_PENDING( "get speed" );
}

std::span<const Mireo_Vector_3> Mireo_Cutscene_Track::GetPoints() const
{
    MIREO_PENDING( "get points" );
    return {};
}

float Mireo_Cutscene_Track::GetEndTime() const
{
    return MIREO_PENDING( "get end time" );
}

void Mireo_Cutscene_Track::Fields( Mireo_RecordCursor&, int, uint32_t, bool )
{
    MIREO_PENDING( "fields" );
}
