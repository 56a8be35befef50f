#pragma once

// A lamp that flickers, cycles or follows, and can be shot out. Activating and deactivating switch it.

#include "Entity/Object/Mireo_ServerEntity_AdvancedLight.h"
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"

class Tovak_ServerEntity_AdvancedLight : public Mireo_ServerEntity_AdvancedLight, public Tovak_ServerEntity_StaticObject
{
public:
    explicit Tovak_ServerEntity_AdvancedLight( uint32_t uGuid );

    void SendCreateMessage() override { Mireo_ServerEntity_AdvancedLight::SendCreateMessage(); }

    void Process() override;
    void Update() override { Mireo_ServerEntity_AdvancedLight::Update(); }

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
};
