#pragma once

// A client half that is drawn in the world, and that rays can hit.

#include "Core/Mireo_LOS_Data.h"
#include "Entity/Mireo_ClientEntity.h"

class Mireo_Entity_Renderable : public Mireo_ClientEntity
{
public:
    ~Mireo_Entity_Renderable() override;

    virtual void Render() = 0; // inside a batch of the sorted queue

    // True for a hit nearer than the one that the output holds.
    virtual bool LineCheck( const Mireo_LOS_InputData& /*xInput*/, Mireo_LOS_OutputData& /*xOutput*/ ) { return false; }

    // A state that the server half had at that network time.
    void SetNewPositionAndOrientation( const Mireo_Vector_3& xPosition, const Mireo_Quat& xOrientation, float fTime );

protected:
    Mireo_Entity_Renderable();
};
