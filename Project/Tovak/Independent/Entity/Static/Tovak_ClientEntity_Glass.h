#pragma once

// A pane that the game's rays can hit. On a joined machine it takes its server half along when it goes: nobody else would, and an
// unseen pane would stay in the way.

#include "Entity/Object/Mireo_ClientEntity_Glass.h"
#include "Entity/Tovak_ClientEntity_PhysicalObject.h"

class Tovak_ClientEntity_Glass : public Mireo_ClientEntity_Glass, public Tovak_ClientEntity_PhysicalObject
{
public:
    static void Create( const Mireo_Message* pxMessage ) { ( new Tovak_ClientEntity_Glass )->HandleMessage( pxMessage ); }

    void ReadChunk( Mireo_RecordCursor& xRecord ) override { Mireo_ClientEntity_Glass::ReadChunk( xRecord ); }
    void MarkForDeletion() override;

    void Render() override { Mireo_ClientEntity_Glass::Render(); }

    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    bool BlocksSight() const override { return false; }
    bool IsKeptWholeWhenKilled() const override { return true; } // its shards are no fragments
};
