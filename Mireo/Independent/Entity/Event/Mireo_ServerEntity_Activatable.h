#pragma once

// The base of everything that messages switch on and off. While it is active it can be triggered. It starts in no update list.
//
// One that is made at run time takes its GUID from Mireo_Entity_System::NextToolsGuid.

#include "Entity/Mireo_ServerEntity.h"

class Mireo_ServerEntity_Activatable : public virtual Mireo_ServerEntity
{
public:
    ~Mireo_ServerEntity_Activatable() override = 0; // abstract, so that it need not name a GUID

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    // Messages call these two only for a change. The state has changed by then, so that what they set off may change it back.
    virtual void Activate() { m_bActive = true; }
    virtual void Deactivate() { m_bActive = false; }

    // Messages call these two only while it is active.
    virtual void OnTriggered() {}
    virtual void OnUntriggered() {}

    virtual void OnDestruct();

    bool IsActive() const { return m_bActive; }

protected:
    explicit Mireo_ServerEntity_Activatable( bool bActive = false );

    void Fields( Mireo_RecordCursor& xRecord ) override; // comes first in the record of a derived class

    void SendBlock( uint16_t usBlockID ) const; // in this entity's name; MIREO_STATICMESSAGE_EMPTYBLOCK is no mistake

    bool m_bActive;
};
