#pragma once

// The base of a level's scripted events. One acts when it is triggered while active, and then sends its on-triggered block, so
// that the level's data can chain it to the next entity. A reset message makes it as good as new, and active.

#include "Core/Mireo_HashedList.h"
#include "Core/Mireo_Maths.h"
#include "Entity/Event/Mireo_ServerEntity_Trigger.h"

class Tovak_ServerEntity_Event : public Mireo_ServerEntity_Trigger
{
public:
    ~Tovak_ServerEntity_Event() override;

    static void UpdateAll(); // those that ask for it; after a level or a saved game has been loaded, and after a restart

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void OnTriggered() override;

    static Tovak_ServerEntity_Event* FindByGuid( uint32_t uGuid ) { return s_xEventList.FindObject( uGuid ); }
    bool HasFired() const { return m_bHasFired; }

    Mireo_Vector_3 m_xPosition = {};
    bool m_bOneShot = false; // it switches itself off when it has fired

protected:
    explicit Tovak_ServerEntity_Event( bool bActive = false );

    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool IsTriggered() override { return false; }

    // What the event does. False when it could not: then no block is sent, and it waits for the next trigger.
    virtual bool Fire() = 0;

    // Who says yes overrides Update too, with one that may be repeated without harm.
    virtual bool WantsUpdate() const { return false; }

private:
    static inline Mireo_HashedList<Tovak_ServerEntity_Event> s_xEventList;

    bool m_bHasFired = false;
};
