/*
 * Runs a switch from messages: Use sends one of two message blocks and, for a two-state switch,
 * flips SWITCH_ON. SwitchTo asks for a given state and calls Use only if that changes something.
 * Process counts the time since the last use, and Update sends it to the client half with the
 * flags. The create message carries the same record as the updates, which RegisterUpdateMessage
 * describes field by field.
 */
#include "Entity/Event/Mireo_ServerEntity_Switch.h"

#include "Core/Mireo_Timers.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_Network.h"

namespace
{
constexpr uint32_t SWITCH_VERSION = 0;
constexpr float SWITCH_TIME_THRESHOLD = 0.1f;
}

Mireo_ServerEntity_Switch::Mireo_ServerEntity_Switch( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = MireoEntityClass_SwitchObject;
}

void Mireo_ServerEntity_Switch::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( SWITCH_VERSION );
    MIREO_ASSERT( uVersion <= SWITCH_VERSION, "iVersion <= ChunkData::CURRENT_VERSION" );
    xRecord.Field( m_fTimeSinceUse, m_iUseSoundID, m_iLockedSoundID, m_uSwitchFlags, m_usFirstBlock, m_usSecondBlock );
}

void Mireo_ServerEntity_Switch::SendCreateMessage()
{
    const Mireo_Message_Switch_Create xCreate = { FillSwitchUpdate(), m_iUseSoundID, m_iLockedSoundID };
    Mireo_Message* const pxMessage = Mireo_Network::CreateMessage( MIREO_MSG_SWITCH_CLIENTCREATE, xCreate );
    MIREO_ASSERT( pxMessage, "Couldn't create CreationMessage" );
    SendMessage( pxMessage, MIREO_DEST_CLIENT_ENTITY );
}

void Mireo_ServerEntity_Switch::RegisterUpdateMessage( uint16_t usMsgID, uint16_t usEntityClassification )
{
    using Record = Mireo_Message_Switch_Update;
    MIREO_ASSERT( usMsgID == MIREO_MSG_CLIENTUPDATE, "wrong msg ID" );
    MIREO_ASSERT( usEntityClassification == MireoEntityClass_SwitchObject, "wrong entity classification" );
    MIREO_ASSERT( !Mireo_NetMsg::FindNetMsgObject( usMsgID, usEntityClassification ), "already exists" );

    // The 2 is for the two fields registered below after the base class's, and has to grow with
    // them.
    Mireo_NetMsg* const pxType = new Mireo_NetMsg( usMsgID, usEntityClassification,
                                                   Mireo_Message_PhysicalObject_Update::NUM_FIELDS + 2, sizeof( Record ) );
    RegisterUpdateFields( *pxType );
    pxType->Register( &Record::m_fTimeSinceUse, Mireo_Threshold_Magnitude, SWITCH_TIME_THRESHOLD );
    pxType->Register( &Record::m_uSwitchFlags, Mireo_Threshold_AnyChange );
    pxType->EndRegistration();
}

void Mireo_ServerEntity_Switch::Process()
{
    // Capped, so the time of a switch left alone stops changing.
    m_fTimeSinceUse = std::min( m_fTimeSinceUse + Mireo_Timers::GetGameFrameTime(), LONG_AGO_SECONDS );
}

void Mireo_ServerEntity_Switch::Update()
{
    Mireo_Message* const pxMessage =
        Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, FillSwitchUpdate(), m_usClassification );
    if ( !pxMessage )
        return;

    // Dropped only when there is a message to carry it, so a use while disabled is reported once,
    // and isn't lost if no message could be made.
    m_uSwitchFlags &= ~SWITCH_USED_WHILE_DISABLED;
    SendMessage( pxMessage, MIREO_DEST_CLIENT_ENTITY );
}

bool Mireo_ServerEntity_Switch::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage, "No message?" ) )
        return false;

    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_ACTIVATE: m_uSwitchFlags |= SWITCH_ENABLED; return true;
    case MIREO_MSG_DEACTIVATE: m_uSwitchFlags &= ~SWITCH_ENABLED; return true;
    case MIREO_MSG_TRIGGERED: Use(); return true;
    case MIREO_MSG_SWITCH_ON: SwitchTo( true ); return true;
    case MIREO_MSG_SWITCH_OFF: SwitchTo( false ); return true;
    case MIREO_MSG_REQUEST_CLIENTCREATE: SendCreateMessage(); return true;
    // Other messages are refused here and don't reach a base class's handler.
    default: return false;
    }
}

void Mireo_ServerEntity_Switch::SwitchTo( bool bOn )
{
    // A switch already on ignores MIREO_MSG_SWITCH_ON, as Use would turn it off. A disabled one
    // ignores it too, and unlike in Use this isn't noted in the flags.
    if ( IsEnabled() && ( m_uSwitchFlags & SWITCH_TWO_STATE ) && bOn != static_cast<bool>( m_uSwitchFlags & SWITCH_ON ) )
        Use();
}

void Mireo_ServerEntity_Switch::Use()
{
    if ( !IsEnabled() )
    {
        m_uSwitchFlags |= SWITCH_USED_WHILE_DISABLED;
        return;
    }

    m_fTimeSinceUse = 0.0f;
    const bool bTwoState = m_uSwitchFlags & SWITCH_TWO_STATE;
    // Picked by the state before the flip: off sends the first block and turns on, on sends the
    // second and turns off. Without two states it is the first each time.
    const uint16_t usBlockID = bTwoState && ( m_uSwitchFlags & SWITCH_ON ) ? m_usSecondBlock : m_usFirstBlock;
    if ( bTwoState )
        m_uSwitchFlags ^= SWITCH_ON;
    // Sent last, so a block that leads back to this switch finds the new state and time.
    if ( usBlockID != MIREO_STATICMESSAGE_EMPTYBLOCK )
        Mireo_StaticMessage_System::SendBlock( usBlockID, m_uGuid );
}
