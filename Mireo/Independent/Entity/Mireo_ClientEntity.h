#pragma once

// The half of an entity that shows it, on every machine that shows the game. Most are made by the first message that their
// server half sends, and take its GUID from Mireo_Entity_System::PendingClientGuid.
//
// In a network game the GUID of one that has gone is blocked for some seconds, so that late messages can't bring it back.

#include "Entity/Mireo_Entity.h"

class Mireo_ClientEntity : public Mireo_Entity
{
public:
    ~Mireo_ClientEntity() override;

    void MarkForDeletion() override;

protected:
    Mireo_ClientEntity(); // with no GUID pending it has none, and no message reaches it
    explicit Mireo_ClientEntity( uint32_t uGuid );
};
