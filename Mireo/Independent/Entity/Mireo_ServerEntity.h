#pragma once

// The half of an entity that owns its state. It lives on the server, is saved as a record, and tells its client half what to
// show from Update.
//
// Always a `public virtual` base, so that a class of several engine kinds is one entity. There is no default constructor: the
// class that is built must name the GUID, for a choice made by one of its bases would be ignored.
//
//     Tovak_ServerEntity_Lamp::Tovak_ServerEntity_Lamp( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
//     {
//         m_usClassification = TovakEntityClass_Lamp;
//     }

#include "Entity/Mireo_Entity.h"
#include "Entity/Mireo_UpdateScheduler.h"

class Mireo_RecordCursor;

class Mireo_ServerEntity : public Mireo_Entity
{
public:
    ~Mireo_ServerEntity() override;

    // All three follow from Fields. The size is a multiple of 4; an entity of size 0 is not saved.
    virtual uint32_t GetChunkSize();
    virtual void WriteChunk( Mireo_RecordCursor& xRecord ) { Fields( xRecord ); }
    virtual void ReadChunk( Mireo_RecordCursor& xRecord ) { Fields( xRecord ); }

    // Between the rounds of a network game: it becomes what the level made it. False for one that is not the level's.
    virtual bool ResetForMultiplayer();

    // About ten times a second while the entity is in the update list, as a new one is: so override this, or leave the list.
    virtual void Update();

    // For a machine that may have come later: whatever the client halves were told only once, and is still so. All hear it, so
    // they must leave alone what they do already.
    virtual void RepeatToClients() {}

    // Not every pass: one Update; in a network game five, and then one every five seconds.
    void AddToUpdateList( bool bEveryPass );
    // Starts such a countdown again. An entity that is not in the list, as after its one Update, enters it for every pass.
    void RequestUpdate();
    // The same, but such an entity enters it for a countdown only.
    void RequestOneUpdate();
    void RemoveFromUpdateList();

    bool HandleMessage( const Mireo_Message* pxMessage ) override; // a destruct takes the client half along

protected:
    explicit Mireo_ServerEntity( uint32_t uGuid ); // MIREO_GUID_UNREGISTERED: the next run-time GUID

    // The whole record, the parts of the bases included.
    virtual void Fields( Mireo_RecordCursor& /*xRecord*/ ) {}

private:
    Mireo_UpdateScheduler::Entry m_xSchedulerEntry{ *this };
};
