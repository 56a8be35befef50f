#pragma once

// The base of a player's object on the machine where he plays. It takes this machine's next player GUID, tells the server of
// itself, and receives the messages for players. Whoever makes it owns it. A client must have heard from the server first, or the
// object has no GUID.

#include "Entity/Mireo_Entity.h"

class Mireo_NetworkedObject : public Mireo_Entity
{
public:
    Mireo_NetworkedObject();
    ~Mireo_NetworkedObject() override;

    virtual void Render() = 0; // his HUD, over his camera's view
    virtual void UpdateCamera() = 0;
    virtual void SendCommands() = 0;
};
