#pragma once

// An activatable that tests a condition in every frame while it is active, and sends one of the level's message blocks for each
// thing that happens to it.

#include "Entity/Event/Mireo_ServerEntity_Activatable.h"
#include "Entity/Mireo_StaticMessage_System.h"

class Mireo_ServerEntity_Trigger : public Mireo_ServerEntity_Activatable
{
public:
    struct Blocks
    {
        uint16_t m_usOnActivate = MIREO_STATICMESSAGE_EMPTYBLOCK;
        uint16_t m_usOnDeactivate = MIREO_STATICMESSAGE_EMPTYBLOCK;
        uint16_t m_usOnTriggered = MIREO_STATICMESSAGE_EMPTYBLOCK;
        uint16_t m_usOnDestruct = MIREO_STATICMESSAGE_EMPTYBLOCK;
        uint16_t m_usOnUntriggered = MIREO_STATICMESSAGE_EMPTYBLOCK;
    };

    void Process() override;

    void Activate() override;
    void Deactivate() override;
    void OnTriggered() override { SendBlock( m_xBlocks.m_usOnTriggered ); }
    void OnUntriggered() override { SendBlock( m_xBlocks.m_usOnUntriggered ); }
    void OnDestruct() override;

    Blocks m_xBlocks;

protected:
    explicit Mireo_ServerEntity_Trigger( bool bActive = false ) : Mireo_ServerEntity_Activatable( bActive ) {}

    void Fields( Mireo_RecordCursor& xRecord ) override;

    // Asking may change the trigger: most switch themselves off when they say yes.
    virtual bool IsTriggered() = 0;
    virtual bool IsUntriggered() { return false; }

    virtual void OnActivated() {} // after the block of the activation

private:
    bool m_bDestructing = false;
};
