/*
 * Hands orders to soldiers and vehicles as messages and waits until one of them has been carried
 * out. Update calls Give while the goal is active, with the owner as the only receiver or, for a
 * group, with all members. Give builds the order once and sends it to each receiver that exists.
 * On the other side GetKindOfMessage and CopyGoalData turn such a message back into goal data.
 * Fire ends the waiting.
 */
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"

#include "Entity/Event/Tovak_ServerEntity_PositionMarker.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

namespace
{
// Indexed by TovakGoalKind, so the entries must stand in the order of that enum.
constexpr uint16_t s_ausGoalClasses[TovakGoalKind_Count] = { TovakEntityClass_GoalHold,      TovakEntityClass_GoalPatrol,
                                                             TovakEntityClass_GoalHalt,      TovakEntityClass_GoalGoTo,
                                                             TovakEntityClass_GoalUse,       TovakEntityClass_GoalFollow,
                                                             TovakEntityClass_GoalChangeTeam };
}

Tovak_ServerEntity_Event_Goal::Tovak_ServerEntity_Event_Goal( uint32_t uGuid, TovakGoalKind eKind, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive ), m_eKind( eKind )
{
    m_usClassification = s_ausGoalClasses[eKind];
    // Only a default: OrderFields reads the flag from the record and may change it.
    m_bValueIsTeam = eKind == TovakGoalKind_ChangeTeam;
}

void Tovak_ServerEntity_Event_Goal::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_uOwnerGuid );
    OrderFields( xRecord );
}

// Shared by the single and the group goal, whose records differ only in how the receivers are
// stored around this part.
void Tovak_ServerEntity_Event_Goal::OrderFields( Mireo_RecordCursor& xRecord )
{
    Tovak_CheckedField( xRecord, m_eMode, TovakGoalMode_IgnoreEnemy, TovakGoalMode_WhenIdle );
    xRecord.Field( m_uTargetGuid, m_uMarkerGuid );
    Tovak_FlagWord( xRecord, { &m_bValueIsTeam } );
    xRecord.Field( m_iValue );
    Tovak_NonNegativeField( xRecord, m_fSeconds );
    // The value is held to the range of teams only when it names one: -1 is refused with the flag
    // set and accepted without it.
    Tovak_RequireOfRecord( xRecord, !m_bValueIsTeam || ( m_iValue >= 0 && m_iValue < TOVAK_NUMBER_OF_TEAMS ) );
}

void Tovak_ServerEntity_Event_Goal::Update()
{
    if ( m_bActive )
        Give( TOVAK_MSG_GOALUPDATE, { &m_uOwnerGuid, 1 } );
}

// Sends the order to those receivers that can be found. The goal's guid isn't filled in here;
// CopyGoalData takes it from the sender of the message.
void Tovak_ServerEntity_Event_Goal::Give( uint16_t usMsgID, std::span<const uint32_t> auReceivers )
{
    const auto* const pxMarker = Tovak_ServerEntity_PositionMarker::FindByGuid( m_uMarkerGuid );
    const GenericGoalData xOrder = { .m_eKind = m_eKind,
                                     .m_eMode = m_eMode,
                                     .m_uTargetGuid = m_uTargetGuid,
                                     .m_xPosition = pxMarker ? pxMarker->GetPosition() : m_xPosition,
                                     .m_uFlags = m_bValueIsTeam ? GenericGoalData::FLAG_VALUE_IS_TEAM : 0,
                                     .m_iValue = m_iValue,
                                     .m_fSeconds = m_fSeconds };

    bool bAwaitsReport = false;
    for ( const uint32_t uReceiver : auReceivers )
    {
        const auto* const pxReceiver = Tovak_ServerEntity_PhysicalObject::FindByGuid( uReceiver );
        if ( !pxReceiver )
            continue;

        // One receiver that isn't a vehicle is enough to keep the goal waiting: two vehicles and a
        // soldier leave it active, two vehicles alone don't.
        bAwaitsReport |= !pxReceiver->IsVehicle();
        SendMessage( Mireo_Network::CreateMessage( usMsgID, xOrder ), uReceiver );
    }
    // This also covers a goal for which no receiver was found, so it isn't sent again at later
    // updates.
    if ( !bAwaitsReport )
        m_bActive = false;
}

bool Tovak_ServerEntity_Event_Goal::Fire()
{
    m_bActive = false;
    return true;
}

int Tovak_ServerEntity_Event_Goal::GetKindOfMessage( const Mireo_Message& xMessage )
{
    // The kind is taken from the first bytes of the data, so it must stay the first thing that
    // GenericGoalData writes.
    return xMessage.GetDataSize() >= sizeof( int32_t ) ? xMessage.GetReader().Peek<int32_t>() : -1;
}

bool Tovak_ServerEntity_Event_Goal::CopyGoalData( int iKind, const Mireo_Message& xMessage, GenericGoalData& xData )
{
    const int iKinds = xMessage.GetMsgID() == TOVAK_MSG_GROUPGOALUPDATE ? TOVAK_NUMBER_OF_GROUP_GOAL_KINDS : TovakGoalKind_Count;
    // Read into a local, so that the caller's goal stays as it was when the message is refused.
    GenericGoalData xOrder = { .m_uGoalGuid = xMessage.m_uFrom, .m_bValid = true };
    if ( !MIREO_VERIFY( iKind < iKinds && xMessage.Read( xOrder ) && xOrder.m_eKind == iKind, "Error, goal not understood" ) )
        return false;

    xData = xOrder;
    return true;
}

Tovak_ServerEntity_Event_GroupGoal::Tovak_ServerEntity_Event_GroupGoal( uint32_t uGuid, TovakGoalKind eKind, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event_Goal( uGuid, eKind, bActive )
{
    MIREO_ASSERT( eKind < TOVAK_NUMBER_OF_GROUP_GOAL_KINDS, "No group goal is of kind %d", eKind );
    // This replaces the class set by the base constructor. The group classes must follow one
    // another in the order of the kinds: kind 2 gives the second class after GroupGoalHold.
    m_usClassification = static_cast<uint16_t>( TovakEntityClass_GroupGoalHold + static_cast<int>( eKind ) );
}

void Tovak_ServerEntity_Event_GroupGoal::Fields( Mireo_RecordCursor& xRecord )
{
    // Goes past the single goal's Fields on purpose, as that would read an owner, which a group's
    // record doesn't have.
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    // The number of members stands before the order and the members after it.
    const uint32_t uMembers = xRecord.Count( m_auMembers.size(), sizeof( uint32_t ) );
    OrderFields( xRecord );
    xRecord.Array( m_auMembers, uMembers );
}

void Tovak_ServerEntity_Event_GroupGoal::Update()
{
    if ( m_bActive )
        Give( TOVAK_MSG_GROUPGOALUPDATE, m_auMembers );
}
