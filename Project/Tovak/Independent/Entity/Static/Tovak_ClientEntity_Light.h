#pragma once

// The lamps as the game's rays and impacts find them. The first update makes a plain one, its create message an advanced one.

#include "Entity/Object/Mireo_ClientEntity_AdvancedLight.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"

// The engine's lamp has the first say in all things.
template <class EngineLight> class Tovak_ClientEntity_Light final : public EngineLight, public Tovak_ClientEntity_PhysicalObject
{
public:
    static void Create( const Mireo_Message* pxMessage )
    {
        auto* const pxLight = new Tovak_ClientEntity_Light;
        pxLight->HandleMessage( pxMessage );
        pxLight->CreateDynamics();
        if ( Mireo_Dynamic_Object* const pxBlock = pxLight->GetDynamicObject() )
            pxBlock->m_bNoDynamicCollision = true;
    }

    void Process() override
    {
        EngineLight::Process();
        Tovak_ClientEntity_PhysicalObject::Process();
    }

    bool HandleMessage( const Mireo_Message* pxMessage ) override
    {
        return EngineLight::HandleMessage( pxMessage ) || Tovak_ClientEntity_PhysicalObject::HandleMessage( pxMessage );
    }
};

using Tovak_ClientEntity_DestructibleLight = Tovak_ClientEntity_Light<Mireo_ClientEntity_DestructibleLight>;
using Tovak_ClientEntity_AdvancedLight = Tovak_ClientEntity_Light<Mireo_ClientEntity_AdvancedLight>;
