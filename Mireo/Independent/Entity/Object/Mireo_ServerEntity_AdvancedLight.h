#pragma once

// The server half of a lamp that flickers, changes its colour and range, or follows another object. Its client halves do all of
// that by themselves; it tells them how, and whether it is on. Like the other kinds it does only its own share, and the plain
// lamp's.

#include "Entity/Object/Mireo_LightRecords.h"
#include "Entity/Object/Mireo_ServerEntity_DestructibleLight.h"

class Mireo_ServerEntity_AdvancedLight : public virtual Mireo_ServerEntity_DestructibleLight
{
public:
    void SendCreateMessage();
    static void RegisterUpdateMessage( uint16_t usMsgID, uint16_t usEntityClassification );

    void Process() override;
    void Update() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override; // on, off, and the request for its create message
    void UpdateCollisionExtents() override;                        // it is in nobody's way

    Mireo_AdvancedLightSettings m_xAdvanced;

protected:
    Mireo_ServerEntity_AdvancedLight();

    void Fields( Mireo_RecordCursor& xRecord ) override;
};
