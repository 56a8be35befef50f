#pragma once

// Makes the flying pieces that the engine's fragment system asks for.

#include "Core/Mireo_Maths.h"

class Mireo_ClientEntity_Fragment;

class Tovak_Fragments
{
public:
    // Null for a piece whose shape isn't loaded.
    static Mireo_ClientEntity_Fragment* CreateFragmentObject( uint32_t uPieceID, const Mireo_Vector_3& xPosition,
                                                              const Mireo_Matrix_3x3& xOrientation,
                                                              const Mireo_Vector_3& xVelocity );
};
