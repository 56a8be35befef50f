#pragma once

// The client half of something that a player can collect.

#include "Entity/Object/Mireo_ClientEntity_PhysicalObject.h"

class Mireo_ClientEntity_PickupObject : public virtual Mireo_ClientEntity_PhysicalObject
{
public:
    Mireo_ClientEntity_PickupObject() { m_usClassification = MireoEntityClass_PickupObject; }

    bool HandleMessage( const Mireo_Message* pxMessage ) override; // only the pickup's own two

    void SetItem( uint32_t uItem, float fTime ); // unless a later one is known
    uint32_t GetItem() const { return m_uItem; }

private:
    uint32_t m_uItem = 0; // the game gives it its meaning
    float m_fItemTime = 0.0f;
};
