#pragma once

// The base of activatables that stand somewhere.

#include "Core/Mireo_Maths.h"
#include "Entity/Event/Mireo_ServerEntity_Activatable.h"

class Mireo_ServerEntity_ActivatableWithPosition : public Mireo_ServerEntity_Activatable
{
public:
    explicit Mireo_ServerEntity_ActivatableWithPosition( uint32_t uGuid, bool bActive = false )
        : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Activatable( bActive )
    {
    }

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Matrix_3x3 m_xOrientation = MIREO_IDENTITY_3X3;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
};
