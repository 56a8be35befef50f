/*
 * Slides a door between its closed place and that place plus m_xOffset. A trigger, Open or Close
 * only changes the state; Process then calls Slide each frame while the door moves, until it
 * arrives and the state becomes open or closed. The closed place isn't stored in the record but
 * worked out at the first slide from the position and the open fraction as read.
 */
#include "Entity/Static/Tovak_ServerEntity_AirLockDoor.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

namespace
{
// Slide divides by the travel time, so zero must not pass the check in Fields.
constexpr float DOOR_SHORTEST_TRAVEL_SECONDS = 0.01f;
constexpr float DOOR_ARRIVAL_DISTANCE = 0.002f; // metres
}

Tovak_ServerEntity_AirLockDoor::Tovak_ServerEntity_AirLockDoor( uint32_t uGuid )
    : Mireo_ServerEntity( uGuid ), Mireo_ServerEntity_StaticObject( false ),
      Tovak_ServerEntity_StaticObject( uGuid, MIREO_DYNAMIC_BLOCK_MOVER )
{
    m_usClassification = TovakEntityClass_AirLockDoor;
    SetObjectFlag( OBJECT_SOLID, false ); // it takes no damage
}

Tovak_ServerEntity_AirLockDoor* Tovak_ServerEntity_AirLockDoor::FindByGuid( uint32_t uGuid )
{
    Tovak_ServerEntity_PhysicalObject* const pxObject = Tovak_ServerEntity_PhysicalObject::FindByGuid( uGuid );
    // The class is checked before the downcast: a guid of some other object gives null, just as an
    // unknown one does.
    const bool bDoor = pxObject && pxObject->GetClassification() == TovakEntityClass_AirLockDoor;
    return bDoor ? static_cast<Tovak_ServerEntity_AirLockDoor*>( pxObject ) : nullptr;
}

void Tovak_ServerEntity_AirLockDoor::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    // Taken before the field is handled, so that writing stores how far the door is open now;
    // reading replaces it.
    float fFraction = GetOpenFraction();
    xRecord.Field( m_xOffset );
    Tovak_CheckedField( xRecord, m_fTravelSeconds, DOOR_SHORTEST_TRAVEL_SECONDS, Mireo_Maths::LargeFloat );
    Tovak_CheckedField( xRecord, fFraction, 0.0f, 1.0f );
    xRecord.Field( m_uAirLockGuid );
    Tovak_CheckedField( xRecord, m_eState, STATE_CLOSED, STATE_CLOSING );
    m_fFractionAsRead = fFraction;
    Tovak_ServerEntity_StaticObject::Fields( xRecord );
}

void Tovak_ServerEntity_AirLockDoor::ReadChunk( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_StaticObject::ReadChunk( xRecord );
    // Without a closed place the door hasn't slid yet, and there is nothing to undo.
    if ( !m_xClosedPosition || !m_pxDynamicObject )
        return;

    // Read again between two rounds, after it has moved.
    m_xClosedPosition.reset();
    // Stops the drive left over from the last slide; the next one works out the closed place from
    // the new record.
    m_pxDynamicObject->SetDriveVelocity( {} );
    SetPosition( GetPosition() );
}

void Tovak_ServerEntity_AirLockDoor::SendCreateMessage()
{
    SendState( TOVAK_MSG_CLIENTCREATE, MireoEntityClass_StaticObject );
}

void Tovak_ServerEntity_AirLockDoor::Update()
{
    SendState( MIREO_MSG_CLIENTUPDATE, MireoEntityClass_StaticObject );
}

void Tovak_ServerEntity_AirLockDoor::Process()
{
    Tovak_ServerEntity_StaticObject::Process();
    if ( IsMoving() && m_pxDynamicObject )
        Slide();
}

// The dynamics make the move, or refuse it: so how far it is open is read from where it stands.
void Tovak_ServerEntity_AirLockDoor::Slide()
{
    // With an offset of 2 m along x, a fraction of 0.25 and the door at x = 10.5, the closed place
    // is x = 10.
    if ( !m_xClosedPosition )
        m_xClosedPosition = GetPosition() - m_xOffset * m_fFractionAsRead;

    // Chosen anew each frame, so a door whose state is reversed halfway turns back from where it
    // stands.
    const Mireo_Vector_3 xGoal = m_eState == STATE_OPENING ? *m_xClosedPosition + m_xOffset : *m_xClosedPosition;
    Mireo_Vector_3 xWay = xGoal - GetPosition();
    const float fLeft = xWay.Normalise();
    // The full offset takes m_fTravelSeconds: 2 m in 4 s at a frame of 0.05 s gives a step of
    // 0.025 m.
    const float fStep = m_xOffset.Magnitude() * Mireo_Timers::GetGameFrameTime() / m_fTravelSeconds;
    const bool bArrived = fLeft < DOOR_ARRIVAL_DISTANCE;
    if ( bArrived )
        m_eState = m_eState == STATE_OPENING ? STATE_OPEN : STATE_CLOSED;

    // The smaller of the two keeps the last step from going past the goal. On arrival the drive is
    // set to zero, or the door would be pushed on.
    m_pxDynamicObject->SetDriveVelocity( bArrived ? Mireo_Vector_3{} : xWay * std::min( fLeft, fStep ) );
    SetPosition( bArrived ? xGoal : Mireo_Vector_3{ GetPosition() } ); // a static client half follows no update
}

float Tovak_ServerEntity_AirLockDoor::GetOpenFraction() const
{
    // Before the first slide only the fraction as read is known. An offset of zero would make the
    // division below fail.
    if ( !m_xClosedPosition || m_xOffset.MagnitudeSquared() == 0.0f )
        return m_fFractionAsRead;
    // Held at 1, for the door may stand slightly beyond its full offset.
    return std::min( ( GetPosition() - *m_xClosedPosition ).Magnitude() / m_xOffset.Magnitude(), 1.0f );
}

bool Tovak_ServerEntity_AirLockDoor::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_TRIGGERED )
        return Tovak_ServerEntity_StaticObject::HandleMessage( pxMessage );

    // A door that belongs to an air lock passes the trigger on and leaves its own state alone.
    if ( m_uAirLockGuid != MIREO_GUID_UNREGISTERED )
        SendMessage( Mireo_Network::AllocateMessage( MIREO_MSG_TRIGGERED ), m_uAirLockGuid );
    else if ( m_eState == STATE_CLOSED || m_eState == STATE_CLOSING )
        Open();
    else
        Close();
    return true;
}

void Tovak_ServerEntity_AirLockDoor::Open()
{
    // A door that is already open keeps its state; otherwise Slide would be started for nothing.
    if ( !IsOpen() )
        m_eState = STATE_OPENING;
}

void Tovak_ServerEntity_AirLockDoor::Close()
{
    if ( !IsShut() )
        m_eState = STATE_CLOSING;
}
