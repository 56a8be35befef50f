#pragma once

// The client half of a soldier, of any side: what the factory makes for TovakEntityClass_NPC.

#include "Entity/Dynamic/Human/Tovak_ClientEntity_NPC.h"

class Tovak_ClientEntity_BadGuy : public Tovak_ClientEntity_NPC
{
public:
    static Tovak_ClientEntity_BadGuy* Create( const Mireo_Message* pxMessage ); // from TOVAK_MSG_CLIENTCREATE

    void Render() override;
    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    bool m_bServerFlag = false; // his AI has a target

private:
    Tovak_ClientEntity_BadGuy() = default;
};
