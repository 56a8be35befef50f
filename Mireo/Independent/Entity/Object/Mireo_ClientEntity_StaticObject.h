#pragma once

// The client half of a placed object that rarely changes.

#include "Entity/Object/Mireo_ClientEntity_PhysicalObject.h"

class Mireo_ClientEntity_StaticObject : public virtual Mireo_ClientEntity_PhysicalObject
{
public:
    Mireo_ClientEntity_StaticObject() { m_usClassification = MireoEntityClass_StaticObject; }

    // Each does only this class's share: a derived class goes on to the physical object's.
    void ReadChunk( Mireo_RecordCursor& xRecord ) override;
    bool HandleMessage( const Mireo_Message* pxMessage ) override;
};
