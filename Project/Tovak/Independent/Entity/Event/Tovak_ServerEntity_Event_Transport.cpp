/*
 * Moves objects or players to a position marker when fired. The first event places its objects
 * itself, after testing each for room at the marker. The second leaves the move to the receiver
 * and only sends each chosen player a teleport message. Both look the marker up at the moment of
 * firing and report false, with nothing moved, when it can't be found.
 */
#include "Entity/Event/Tovak_ServerEntity_Event_Transport.h"

#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Event/Tovak_ServerEntity_PositionMarker.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_Message_PhysicalObject.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

namespace
{
constexpr Mireo_Vector_3 TRANSPORT_CLEARANCE = { 0.0f, -0.1f, 0.0f }; // a marker lies on the ground, and to touch is to collide

// Static blocks and objects without a block can't be moved. A block without a collision shape has
// nothing to collide with and may go anywhere; the others need room at the place, tested a little
// above the marker so that the ground itself doesn't count as an obstacle.
bool CanBeTransported( const Mireo_Dynamic_Object* pxBlock, const Mireo_Vector_3& xPlace )
{
    if ( !pxBlock || pxBlock->GetType() == MIREO_DYNAMIC_BLOCK_STATIC )
        return false;

    const Mireo_Collision_Object* const pxShape = pxBlock->GetCollisionObject();
    return !pxShape ||
           Mireo_Dynamics_System::CanPlaceCollisionObjectAt( xPlace + TRANSPORT_CLEARANCE, *pxShape, pxBlock->GetId() );
}
}

Tovak_ServerEntity_Event_Transport::Tovak_ServerEntity_Event_Transport( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_Transport;
}

void Tovak_ServerEntity_Event_Transport::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_uMarkerGuid );
    xRecord.CountedArray( m_auObjectGuids );
}

bool Tovak_ServerEntity_Event_Transport::Fire()
{
    const auto* const pxMarker = Tovak_ServerEntity_PositionMarker::FindByGuid( m_uMarkerGuid );
    if ( !pxMarker )
        return false;

    for ( const uint32_t uGuid : m_auObjectGuids )
    {
        auto* const pxObject = Tovak_ServerEntity_PhysicalObject::FindByGuid( uGuid );
        // An object that is gone or has no room stays out of it, and the rest are still moved. The
        // event counts as fired even if none was.
        if ( !pxObject || !CanBeTransported( pxObject->GetDynamicObject(), pxMarker->GetPosition() ) )
            continue;

        // Only a dynamic block is set down with the clearance, since it drops the rest of the way.
        // Others would stay hanging there: with the marker at y 5, a dynamic one is put at 4.9 and
        // any other at 5.
        const bool bFalls = pxObject->GetDynamicObject()->GetType() == MIREO_DYNAMIC_BLOCK_DYNAMIC;
        pxObject->SetPositionAndDirection( pxMarker->GetPosition() + ( bFalls ? TRANSPORT_CLEARANCE : Mireo_Vector_3{} ),
                                           pxMarker->GetDirection() );
    }
    return true;
}

Tovak_ServerEntity_Event_TransportPlayer::Tovak_ServerEntity_Event_TransportPlayer( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_TransportPlayer;
}

void Tovak_ServerEntity_Event_TransportPlayer::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    // The marker comes before the player in the record, and both keep their defaults if this part
    // can't be opened.
    if ( Tovak_OpenRecordPart( xRecord ) )
        xRecord.Field( m_uMarkerGuid, m_uPlayerGuid );
}

bool Tovak_ServerEntity_Event_TransportPlayer::Fire()
{
    const auto* const pxMarker = Tovak_ServerEntity_PositionMarker::FindByGuid( m_uMarkerGuid );
    if ( !pxMarker )
        return false;

    const Tovak_Message_Teleport xTeleport = { pxMarker->GetPosition(), pxMarker->GetDirection() };
    Tovak_ServerEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        // The unregistered guid stands for all players; any other picks the one who has it. If
        // nobody does, no message goes out, and the event still counts as fired.
        if ( m_uPlayerGuid == MIREO_GUID_UNREGISTERED || m_uPlayerGuid == xPlayer.GetGuid() )
            SendMessage( Mireo_Network::CreateMessage( TOVAK_MSG_TELEPORT, xTeleport ), xPlayer.GetGuid() );
    } );
    return true;
}
