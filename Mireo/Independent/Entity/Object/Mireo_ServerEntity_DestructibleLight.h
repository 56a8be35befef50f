#pragma once

// The server half of a lamp that can be shot out. A `public virtual` base. Its client half makes the light and the glow.

#include "Entity/Object/Mireo_ServerEntity_StaticObject.h"

class Mireo_ServerEntity_DestructibleLight : public virtual Mireo_ServerEntity_StaticObject
{
public:
    ~Mireo_ServerEntity_DestructibleLight() override;

    static inline Mireo_HashedList<Mireo_ServerEntity_DestructibleLight, 1> s_xLightList;

    void Update() override;
    Mireo_Message_DestructibleLight_Update FillLightUpdate() const { return { FillClientUpdate(), m_xLight }; }
    static void RegisterUpdateFields( Mireo_NetMsg& xType ); // the physical object's, then its own

    Mireo_LampSettings m_xLight;

protected:
    Mireo_ServerEntity_DestructibleLight();

    // Without the static object's part. Reading takes a lamp that shows nothing so far out of everybody's way.
    void Fields( Mireo_RecordCursor& xRecord ) override;
};
