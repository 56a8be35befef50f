// The delivery of messages, the client halves that they bring to life, and what the replication asks about them.

#include "Entity/Mireo_Entity_System.h"

#include "Entity/Event/Mireo_ClientEntity_CutsceneController.h"
#include "Entity/Event/Mireo_ServerEntity_Switch.h"
#include "Entity/Object/Mireo_ClientEntity_Effect.h"
#include "Entity/Object/Mireo_ClientEntity_WindSource.h"
#include "Entity/Object/Mireo_ServerEntity_AdvancedLight.h"
#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"
#include "Entity/Object/Mireo_ServerEntity_PickupObject.h"
#include "Network/Mireo_Network.h"

namespace
{
constexpr float ENTITY_DEFAULT_HEARTBEAT_SECONDS = 5.0f;

// The result tells only whether there was an entity to hand the message to. What HandleMessage
// answered is dropped, so an entity that ignores the message still counts as reached.
bool DeliverToEntity( Mireo_Entity* pxEntity, const Mireo_Message* pxMessage )
{
    if ( pxEntity )
        pxEntity->HandleMessage( pxMessage );
    return pxEntity != nullptr;
}

// True while FindEntity no longer gives the server half out but the list, asked with false, still
// holds it. DeliverToClientEntity uses this to build no client half for an entity that is on its
// way out.
bool IsServerHalfMarked( uint32_t uGuid )
{
    return !Mireo_Entity_System::FindEntity( uGuid ) && Mireo_Entity_System::s_xServerEntities.FindObject( uGuid, false );
}

bool CreateEngineClientFromUpdate( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetSubID() )
    {
    case MireoEntityClass_DirectionalWindSource:
    case MireoEntityClass_PointWindSource:
    case MireoEntityClass_DirectionalWindVolume: Mireo_ClientEntity_WindSource::Create( pxMessage ); return true;
    case MireoEntityClass_ExtendedParticleGenerator:
        return ( new Mireo_ClientEntity_Extended_Particle_Generator )->HandleMessage( pxMessage );
    case MireoEntityClass_Explosion: return ( new Mireo_ClientEntity_Explosion )->HandleMessage( pxMessage );
    default: return false;
    }
}

// Runs for a message whose GUID has no client half here. False means that nobody knows the
// message, which the caller reports; so messages that need no client half must answer true.
bool CreateEngineClient( const Mireo_Message* pxMessage )
{
    switch ( pxMessage->GetMsgID() )
    {
    // There is nothing to destroy, but the GUID is noted, so that in a network game an update that
    // arrives after its destruct does not bring the entity to life again.
    case MIREO_MSG_DESTRUCT: Mireo_Entity_System::NoteDestroyedGuid( pxMessage->m_uFrom ); return true;
    case MIREO_MSG_CLIENTUPDATE: return CreateEngineClientFromUpdate( pxMessage );
    // Either start makes a controller and counts as handled whatever the controller answers,
    // unlike the updates above, which pass the answer on.
    case MIREO_MSG_CUTSCENE_START_PROFILING:
    case MIREO_MSG_CUTSCENE_START: ( new Mireo_ClientEntity_CutsceneController )->HandleMessage( pxMessage ); return true;
    case MIREO_MSG_DEACTIVATE: return true; // what was never switched on is off
    case MIREO_MSG_PICKUP_COLLECTED: return true;
    default: return false;
    }
}

bool RegisterEngineClientUpdate( uint16_t usClassification )
{
    switch ( usClassification )
    {
    case MireoEntityClass_StaticObject:
        Mireo_ServerEntity_PhysicalObject::RegisterUpdateMessage( MIREO_MSG_CLIENTUPDATE, usClassification );
        return true;
    case MireoEntityClass_AdvancedLight:
        Mireo_ServerEntity_AdvancedLight::RegisterUpdateMessage( MIREO_MSG_CLIENTUPDATE, usClassification );
        return true;
    case MireoEntityClass_SwitchObject:
        Mireo_ServerEntity_Switch::RegisterUpdateMessage( MIREO_MSG_CLIENTUPDATE, usClassification );
        return true;
    case MireoEntityClass_Door: MIREO_FAIL( "No longer supporting doors... skipping" ); return true;
    default: return false;
    }
}
}

// On a machine that is not the server the && stops before the lookup, so the message reaches
// nobody and the result is false.
bool Mireo_Entity_System::DeliverToServerEntity( const Mireo_Message* pxMessage )
{
    return MIREO_VERIFY( Mireo_Network::IsServer(), "hey, we're not server" ) &&
           DeliverToEntity( FindEntity( pxMessage->m_uTo ), pxMessage );
}

bool Mireo_Entity_System::DeliverToNetworkedObject( const Mireo_Message* pxMessage )
{
    return MIREO_VERIFY( DeliverToEntity( s_xNetworkedObjects.FindObject( pxMessage->m_uTo ), pxMessage ),
                         "No player with that ID" );
}

// The sender is known by comparing GUIDs with m_uFrom. The result is true even if nobody was there
// to hear.
bool Mireo_Entity_System::DeliverToAllNetworkedObjects( const Mireo_Message* pxMessage, bool bExceptSender )
{
    s_xNetworkedObjects.ForEach( [&]( Mireo_Entity& xObject ) {
        if ( !xObject.IsMarkedForDeletion() && !( bExceptSender && xObject.GetGuid() == pxMessage->m_uFrom ) )
            xObject.HandleMessage( pxMessage );
    } );
    return true;
}

// A client half is found by m_uFrom, as it shares the GUID of the entity that sends. The order
// matters: messages from destroyed GUIDs are dropped first, then an existing half gets the
// message, and only then may a new one be built. A destruct passes the check for a marked server
// half, because CreateEngineClient still has to note its GUID.
bool Mireo_Entity_System::DeliverToClientEntity( const Mireo_Message* pxMessage )
{
    const uint32_t uGuid = pxMessage->m_uFrom;
    if ( Mireo_Network::IsExternalNetworkActive() && s_xDestroyedGuids.Contains( uGuid ) )
        return false;
    if ( DeliverToEntity( FindClientEntity( uGuid ), pxMessage ) )
        return true;

    // Nobody would ever remove a client half that was made now.
    if ( s_bDeletingAll || ( pxMessage->GetMsgID() != MIREO_MSG_DESTRUCT && IsServerHalfMarked( uGuid ) ) )
        return false;

    // Lives until the function returns, and so spans the whole creation. The client halves built
    // with new below are given no GUID as an argument.
    const PendingClientGuid xPending( uGuid );
    return CreateClientEntityFromMessage( pxMessage );
}

bool Mireo_Entity_System::CreateClientEntityFromMessage( const Mireo_Message* pxMessage )
{
    // The project is asked first and can so take over even a class that the engine knows. When it
    // answers false, the engine tries.
    if ( s_xProjectHooks.m_pfnCreateClientEntity && s_xProjectHooks.m_pfnCreateClientEntity( pxMessage ) )
    {
        // A project that claimed a destruct would keep it from CreateEngineClient, and the GUID
        // would not be noted there.
        MIREO_ASSERT( pxMessage->GetMsgID() != MIREO_MSG_DESTRUCT,
                      "Mireo destruct message shouldn't be handled by project code" );
        return true;
    }
    return MIREO_VERIFY( CreateEngineClient( pxMessage ), "Message not handled" );
}

// The unregistered GUID is left out, since noting it would make DeliverToClientEntity drop
// whatever carries that value in m_uFrom.
void Mireo_Entity_System::NoteDestroyedGuid( uint32_t uGuid )
{
    if ( Mireo_Network::IsExternalNetworkActive() && uGuid != MIREO_GUID_UNREGISTERED )
        s_xDestroyedGuids.Add( uGuid );
}

bool Mireo_Entity_System::RegisterUpdateMessage( uint16_t usMsgID, uint16_t usClassification )
{
    // As with creation, the project goes first, and its true ends the search. A final false means
    // that neither side knows this pair of message and classification.
    if ( s_xProjectHooks.m_pfnRegisterUpdateMessage && s_xProjectHooks.m_pfnRegisterUpdateMessage( usMsgID, usClassification ) )
        return true;

    switch ( usMsgID )
    {
    case MIREO_MSG_CLIENTUPDATE: return RegisterEngineClientUpdate( usClassification );
    case MIREO_MSG_PICKUP_CLIENTUPDATE:
        Mireo_ServerEntity_PickupObject::RegisterUpdateMessage( usMsgID, usClassification );
        return true;
    default: return false;
    }
}

float Mireo_Entity_System::GetHeartbeat( uint16_t usMsgID, uint16_t usClassification )
{
    // An override of 0 means that the project has no opinion, just like a missing hook: 0 gives 5
    // seconds, 0.5 gives 0.5. A heartbeat of 0 can therefore not be asked for.
    const auto pfnGetOverride = s_xProjectHooks.m_pfnGetHeartbeatOverride;
    const float fOverride = pfnGetOverride ? pfnGetOverride( usMsgID, usClassification ) : 0.0f;
    return fOverride != 0.0f ? fOverride : ENTITY_DEFAULT_HEARTBEAT_SECONDS;
}
