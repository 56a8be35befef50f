#pragma once

// A crate, a chair, a statue: something that stands where the level puts it, and can be shot, broken and burnt. Activating and
// deactivating show and hide it. It tells its client halves of each change, and is silent in between.

#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Object/Mireo_ServerEntity_StaticObject.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"

class Tovak_ServerEntity_StaticObject : public virtual Mireo_ServerEntity_StaticObject, public Tovak_ServerEntity_PhysicalObject
{
public:
    // One with a static block can be made only while the level loads.
    explicit Tovak_ServerEntity_StaticObject( uint32_t uGuid, MIREO_DYNAMIC_BLOCK_TYPE eBlock = MIREO_DYNAMIC_BLOCK_STATIC );

    void SetCarriesWheels( bool bCarries ); // vehicles drive over it, if it has a collision object
    void ReadChunk( Mireo_RecordCursor& xRecord ) override;

    void Process() override { Tovak_ServerEntity_PhysicalObject::Process(); }
    void Update() override;
    void SendCreateMessage() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void Kill() override;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

    void SendState( uint16_t usMsgID, uint16_t usSubID ); // the static object's record, as an update or a create message

private:
    static constexpr uint32_t FLAG_CARRIES_WHEELS = 0x4; // among the game flags
};
