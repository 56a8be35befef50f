#pragma once

// A static object that is hidden until something blows up there: the block of that explosion activates or triggers it.

#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"

class Tovak_ServerEntity_Crater : public Tovak_ServerEntity_StaticObject
{
public:
    explicit Tovak_ServerEntity_Crater( uint32_t uGuid );

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void SendCreateMessage() override { Update(); }

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
};
