#pragma once

// Sends a block when the level starts: the place for a mission's first messages. There is at most one.

#include "Entity/Event/Mireo_ServerEntity_Activatable.h"
#include "Entity/Mireo_StaticMessage_System.h"

class Tovak_ServerEntity_AIMiscData : public Mireo_ServerEntity_Activatable
{
public:
    explicit Tovak_ServerEntity_AIMiscData( uint32_t uGuid, bool bActive = true );
    ~Tovak_ServerEntity_AIMiscData() override;
    static void Create( uint32_t uGuid, Mireo_RecordCursor xRecord ); // a second is reported, and not read

    static void StartLevel(); // on the server; only the first call does anything, also across a save, or in a match's round

    uint16_t m_usStartBlock = MIREO_STATICMESSAGE_EMPTYBLOCK;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    static inline Tovak_ServerEntity_AIMiscData* s_pxInstance = nullptr;

    bool m_bSent = false;
};
