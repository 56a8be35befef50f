#pragma once

// A lamp that can be shot out. Deactivating switches it off; its body is still seen.

#include "Entity/Object/Mireo_ServerEntity_DestructibleLight.h"
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"

class Tovak_ServerEntity_DestructibleLight : public virtual Mireo_ServerEntity_DestructibleLight,
                                             public Tovak_ServerEntity_StaticObject
{
public:
    explicit Tovak_ServerEntity_DestructibleLight( uint32_t uGuid );

    void Update() override;
    void SendCreateMessage() override { Update(); }

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
};
