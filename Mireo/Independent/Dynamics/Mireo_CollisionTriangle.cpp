#include "Dynamics/Mireo_CollisionTriangle.h"

Mireo_Vector_3 Mireo_CollisionTriangle::CalculateNormal( const Mireo_Vector_3& xA, const Mireo_Vector_3& xB,
                                                         const Mireo_Vector_3& xC )
{
    return Mireo_Vector_3::CrossProduct( xB - xA, xC - xA ).Normalised();
}
