#pragma once

// Events that move somebody to a marker at once. Without that marker they do nothing, and send no block.

#include "Entity/Tovak_ServerEntity_Event.h"

// Objects. One that doesn't fit there stays where it is, as does a static one.
class Tovak_ServerEntity_Event_Transport : public Tovak_ServerEntity_Event
{
public:
    explicit Tovak_ServerEntity_Event_Transport( uint32_t uGuid, bool bActive = true );

    uint32_t m_uMarkerGuid = MIREO_GUID_UNREGISTERED;
    std::vector<uint32_t> m_auObjectGuids;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool Fire() override;
};

// One player, or all. Each finds a free place near the marker for himself.
class Tovak_ServerEntity_Event_TransportPlayer : public Tovak_ServerEntity_Event
{
public:
    explicit Tovak_ServerEntity_Event_TransportPlayer( uint32_t uGuid, bool bActive = true );

    uint32_t m_uMarkerGuid = MIREO_GUID_UNREGISTERED;
    uint32_t m_uPlayerGuid = MIREO_GUID_UNREGISTERED; // that stands for all

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool Fire() override;
};
