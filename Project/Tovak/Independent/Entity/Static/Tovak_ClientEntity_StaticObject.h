#pragma once

// What is seen of a static object, or of a door. Its create message makes it.

#include "Entity/Tovak_ClientEntity_PhysicalObject.h"

class Tovak_ClientEntity_StaticObject : public Tovak_ClientEntity_PhysicalObject
{
public:
    Tovak_ClientEntity_StaticObject() { m_usClassification = MireoEntityClass_StaticObject; }
    static void Create( const Mireo_Message* pxMessage ) { ( new Tovak_ClientEntity_StaticObject )->Start( pxMessage ); }

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

protected:
    void Start( const Mireo_Message* pxMessage );                 // with the message that has made it
    virtual void OnStateMessage( const Mireo_Message& xMessage ); // an update or a create message
};
