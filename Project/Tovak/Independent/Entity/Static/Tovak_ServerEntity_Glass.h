#pragma once

// A pane that the damage system can find. Every machine builds both halves from the level's record, which is the engine's.

#include "Entity/Object/Mireo_ServerEntity_Glass.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"

class Tovak_ServerEntity_Glass : public Mireo_ServerEntity_Glass, public Tovak_ServerEntity_PhysicalObject
{
public:
    static constexpr float HEALTH = 1.0f; // any bullet breaks it, also one from afar

    explicit Tovak_ServerEntity_Glass( uint32_t uGuid ) : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_Glass( uGuid )
    {
        SetHealth( HEALTH );
    }
    static void Create( uint32_t uGuid, Mireo_RecordCursor xRecord ); // both halves

    void Process() override { Mireo_ServerEntity_Glass::Process(); }

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void Kill() override { Mireo_ServerEntity_Glass::Kill(); }

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override { Mireo_ServerEntity_Glass::Fields( xRecord ); }
};
