#pragma once

// Switches a phonon of this machine as its server half says. The level's record makes it, not a message.

#include "Entity/Mireo_ClientEntity.h"

class Mireo_RecordCursor;
struct Mireo_Vector_3;

class Mireo_ClientEntity_SoundController : public Mireo_ClientEntity
{
public:
    static void CreateFromRecord( uint32_t uGuid, Mireo_RecordCursor xRecord ); // one that is cut short makes nothing
    Mireo_ClientEntity_SoundController( uint32_t uGuid, uint32_t uPhononID, bool bOn );

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    void SetOn( bool bOn );
    void SetParameters( const Mireo_Vector_3& xPosition );

private:
    uint32_t m_uPhononID;
};
