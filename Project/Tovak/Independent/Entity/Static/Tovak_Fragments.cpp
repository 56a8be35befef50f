/*
 * Makes a default fragment with the given place, orientation and velocity, once the shape system
 * knows the piece.
 */
#include "Entity/Static/Tovak_Fragments.h"

#include "Entity/Object/Mireo_ClientEntity_Fragment.h"
#include "Shapes/Mireo_Shape_System.h"

Mireo_ClientEntity_Fragment* Tovak_Fragments::CreateFragmentObject( uint32_t uPieceID, const Mireo_Vector_3& xPosition,
                                                                    const Mireo_Matrix_3x3& xOrientation,
                                                                    const Mireo_Vector_3& xVelocity )
{
    if ( !Mireo_Shape_System::GetShape( uPieceID ) )
        return nullptr;
    // Nothing here keeps the pointer; the caller gets the only one this function has.
    return new Mireo_ClientEntity_DefaultFragment( uPieceID, xPosition, xOrientation, xVelocity );
}
