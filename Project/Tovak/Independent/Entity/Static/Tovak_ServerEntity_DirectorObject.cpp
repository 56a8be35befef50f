/*
 * Gives a director an entity to live in, placed at a point in the world. Create makes the object
 * and its corpse search together; Process then marks the object for deletion once the target can't
 * be found and the director isn't busy. A loaded object has no director, as Fields doesn't restore
 * one, and is marked at once.
 */
#include "Entity/Static/Tovak_ServerEntity_DirectorObject.h"

#include "Director/Tovak_Director_CorpseSearch.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"

Tovak_ServerEntity_DirectorObject::Tovak_ServerEntity_DirectorObject( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = TovakEntityClass_DirectorObject;
    RemoveFromUpdateList();
    Mireo_Dynamics_System::CreateBlock( m_pxDynamicObject, MIREO_DYNAMIC_BLOCK_EXTERNAL );
    if ( m_pxDynamicObject )
        m_pxDynamicObject->m_bIgnore = true;
}

// Defaulted here because the unique_ptr needs the director's complete type to delete it, which the
// corpse search's header brings.
Tovak_ServerEntity_DirectorObject::~Tovak_ServerEntity_DirectorObject() = default;

Tovak_ServerEntity_DirectorObject* Tovak_ServerEntity_DirectorObject::Create( int iKind, uint32_t uTargetGuid,
                                                                              const Mireo_Vector_3& xPosition )
{
    if ( !MIREO_VERIFY( iKind == KIND_CORPSE_SEARCH, "Unknown kind of director object" ) )
        return nullptr;

    // The object comes first, since the director is built with its GUID. m_iKind keeps its
    // default, the one kind that passes the check above.
    auto* const pxObject = new Tovak_ServerEntity_DirectorObject( MIREO_GUID_UNREGISTERED );
    pxObject->m_uTargetGuid = uTargetGuid;
    pxObject->m_pxDirector = std::make_unique<Tovak_Director_CorpseSearch>( pxObject->GetGuid(), uTargetGuid );
    if ( pxObject->m_pxDynamicObject )
        pxObject->m_pxDynamicObject->SetPosition( xPosition );
    return pxObject;
}

void Tovak_ServerEntity_DirectorObject::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_iKind, m_uTargetGuid );
    Tovak_ServerEntity_PhysicalObject::Fields( xRecord );
}

void Tovak_ServerEntity_DirectorObject::ReadChunk( Mireo_RecordCursor& xRecord )
{
    // The record is still read to its end before the object is marked, so that the cursor moves
    // past its data.
    Tovak_ServerEntity_PhysicalObject::ReadChunk( xRecord );
    MarkForDeletion();
}

// A busy director notices that for himself, and lets his actor go first.
void Tovak_ServerEntity_DirectorObject::Process()
{
    if ( !FindByGuid( m_uTargetGuid ) && !IsDirectorBusy() )
        MarkForDeletion();
}
