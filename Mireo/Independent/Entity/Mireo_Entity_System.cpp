// The system's life, the passes of a frame, and deletion.

#include "Entity/Mireo_Entity_System.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Mireo_Entity_Renderable.h"
#include "Entity/Mireo_LevelRecords.h"
#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"
#include "Network/Mireo_NetMsg_System.h"
#include "Network/Mireo_Network.h"
#include "Rendering/Mireo_SortedRender.h"

namespace
{
constexpr size_t ENTITY_DELETIONS_RESERVE = 1024; // more than one frame of play marks

// In the order of marking. Whatever deletes an entity leaves null in its place.
std::vector<Mireo_Entity*> s_apxDeletions;

// Each destructor takes its entity out of the list that is being walked, so ForEach has to bear
// removals.
template <class T> void DeleteEntities( Mireo_HashedList<T>& xList )
{
    xList.ForEach( []( T& xEntity ) { delete &xEntity; } );
}
}

void Mireo_Entity_System::Initialise()
{
    s_apxDeletions.reserve( ENTITY_DELETIONS_RESERVE );
    s_xDestroyedGuids.Reset();
    s_xScheduler.Clear();
    ResetGameGuidCounter();
    ResetToolsGuidCounters();
}

void Mireo_Entity_System::Shutdown()
{
    DeleteAll();
}

void Mireo_Entity_System::Reset()
{
    DeleteAll();
    ResetGameGuidCounter();
}

void Mireo_Entity_System::DeleteAll()
{
    // Destructors may send messages, which must build no client halves now; and they may mark, delete or make other entities.
    s_bDeletingAll = true;
    // Goes round until the queue and both lists are empty together. If the last server entity's
    // destructor makes another entity, the next round deletes it; a destructor that did so without
    // end would keep this loop going.
    do
    {
        FlushDeletions();
        DeleteEntities( s_xClientEntities );
        DeleteEntities( s_xServerEntities );
    } while ( !s_apxDeletions.empty() || s_xClientEntities.GetCount() > 0 || s_xServerEntities.GetCount() > 0 );
    s_bDeletingAll = false;

    // Must follow the loop, since the destructors of client halves note their GUIDs. Reset starts
    // the run-time GUIDs anew, and a number still blocked would cost its new owner messages.
    s_xDestroyedGuids.Reset();
    s_xScheduler.Clear();
    Mireo_LevelRecords::Clear();
}

void Mireo_Entity_System::Update()
{
    if ( Mireo_Network::GetServerMessageHandler() )
        s_xServerEntities.ForEach( []( Mireo_ServerEntity& xEntity ) { xEntity.Process(); } );
    s_xClientProcessList.ForEach( []( Mireo_ClientEntity& xEntity ) { xEntity.Process(); } );

    // Comes after both walks, so an entity that was only marked in them keeps a valid address
    // until they are over.
    FlushDeletions();

    if ( Mireo_Network::IsExternalNetworkActive() )
        s_xDestroyedGuids.Update( Mireo_Timers::GetFrameTime() );
}

void Mireo_Entity_System::RunScheduler( bool bFull )
{
    s_xScheduler.Run( bFull );
}

void Mireo_Entity_System::TellClientsAll()
{
    s_xScheduler.BeatSoon();
    Mireo_NetMsg_System::OweFullUpdates();
    s_xServerEntities.ForEach( []( Mireo_ServerEntity& xEntity ) {
        if ( !xEntity.IsMarkedForDeletion() )
            xEntity.RepeatToClients();
    } );
}

void Mireo_Entity_System::QueueDeletion( Mireo_Entity& xEntity )
{
    // The slot is the index that the push is about to fill: with three waiting, it is 3. Setting
    // it is also what makes the entity count as marked.
    xEntity.m_iDeletionSlot = static_cast<int>( s_apxDeletions.size() );
    s_apxDeletions.push_back( &xEntity );
}

void Mireo_Entity_System::CancelDeletion( const Mireo_Entity& xEntity )
{
    // Blanked, not erased: erasing would shift the later entities away from the slots they
    // remember.
    s_apxDeletions[xEntity.m_iDeletionSlot] = nullptr;
}

// Deleting null does nothing, so blanked slots are passed over. If five wait and a destructor
// marks a sixth, it lands in slot 5 and is deleted in the same loop.
void Mireo_Entity_System::FlushDeletions()
{
    // By index: the list grows when a destructor marks others.
    for ( size_t uSlot = 0; uSlot < s_apxDeletions.size(); ++uSlot )
        delete s_apxDeletions[uSlot];
    s_apxDeletions.clear();
}

void Mireo_Entity_System::RenderAll()
{
    Mireo_SortedRender::Begin();
    s_xRenderableEntities.ForEach( []( Mireo_Entity_Renderable& xEntity ) {
        if ( !xEntity.IsMarkedForDeletion() )
            xEntity.Render();
    } );
    Mireo_SortedRender::Flush();
}

void Mireo_Entity_System::LineCheckAllEntities( const Mireo_LOS_InputData& xInput, Mireo_LOS_OutputData& xOutput )
{
    const auto fnTest = [&]( auto& xEntity ) {
        // Without the first test, a ray that ignores nobody would pass over entities that have no
        // GUID.
        const bool bIsOwn = xInput.m_uIgnoreEntity != MIREO_GUID_UNREGISTERED && xEntity.GetGuid() == xInput.m_uIgnoreEntity;
        // The result can be dropped because the output keeps the nearest hit: after hits at 8 and
        // 5, one at 7 changes nothing, whatever the order of the list.
        if ( !bIsOwn && !xEntity.IsMarkedForDeletion() )
            xEntity.LineCheck( xInput, xOutput );
    };

    // Only one list is tested: what is shown where there is a client handler, the physical server
    // objects elsewhere.
    if ( Mireo_Network::GetClientMessageHandler() )
        s_xRenderableEntities.ForEach( fnTest );
    else
        Mireo_ServerEntity_PhysicalObject::s_xPhysicalObjectList.ForEach( fnTest );
}
