#pragma once

// The base of triggers that watch a condition. Such a one fires once and switches itself off; or it stays active, fires each time
// that the condition begins to hold, and sends its untriggered block each time that it ends. A reset makes it as good as new, and
// active.

#include "Entity/Event/Mireo_ServerEntity_Trigger.h"

class Tovak_ServerEntity_WatchingTrigger : public Mireo_ServerEntity_Trigger
{
public:
    ~Tovak_ServerEntity_WatchingTrigger() override = 0; // abstract, so that it need not name a GUID

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void Deactivate() override;
    void OnTriggered() override;

    bool m_bStaysActive = false;

protected:
    explicit Tovak_ServerEntity_WatchingTrigger( bool bActive ) : Mireo_ServerEntity_Trigger( bActive ) {}

    void FlagFields( Mireo_RecordCursor& xRecord ); // the last word of the record

    bool IsWatching() const { return m_bActive && !IsMarkedForDeletion(); }
    bool IsOccupied() const { return m_bOccupied; }
    void Watch( bool bConditionHolds );

private:
    bool IsTriggered() final { return false; }

    bool m_bOccupied = false;
};
