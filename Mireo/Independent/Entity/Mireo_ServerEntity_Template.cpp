/*
 * Answers a keyed message by sending the block that a table assigns to its key. HandleMessage
 * picks the table by message id, and SendBlockOfKey looks up the key and passes the block's id to
 * Mireo_StaticMessage_System, with this entity as the sender. It acts on messages alone, so the
 * constructor takes it off the update list.
 */
#include "Entity/Mireo_ServerEntity_Template.h"

#include "Entity/Mireo_StaticMessage_System.h"
#include "Network/Mireo_Message.h"

namespace
{
constexpr uint32_t MIREO_SERVERENTITY_TEMPLATE_VERSION_NUMBER = 2;
}

void Mireo_ServerEntity_Template::Entry::Fields( Mireo_RecordCursor& xRecord )
{
    xRecord.Field( m_uKey, m_uBlockID );
}

Mireo_ServerEntity_Template::Mireo_ServerEntity_Template( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = MireoEntityClass_Template;
    RemoveFromUpdateList();
    s_xTemplateList.Add( this );
}

Mireo_ServerEntity_Template::~Mireo_ServerEntity_Template()
{
    s_xTemplateList.Remove( this );
}

void Mireo_ServerEntity_Template::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( MIREO_SERVERENTITY_TEMPLATE_VERSION_NUMBER );
    MIREO_ASSERT( uVersion <= MIREO_SERVERENTITY_TEMPLATE_VERSION_NUMBER, "Unknown chunk version for template" );
    xRecord.Flag( m_bFlag );
    xRecord.CountedArray( m_axInputs );
    xRecord.CountedArray( m_axOutputs );
    xRecord.Skip( xRecord.Count( 0, 1 ) ); // what only the tools need
}

bool Mireo_ServerEntity_Template::HandleMessage( const Mireo_Message* pxMessage )
{
    // Taken without effect, so that an entity about to go sets off no more blocks.
    if ( IsMarkedForDeletion() )
        return true;

    switch ( pxMessage ? pxMessage->GetMsgID() : uint16_t{ MIREO_MSG_NONE } )
    {
    case MIREO_MSG_TEMPLATE_INPUT: SendBlockOfKey( m_axInputs, *pxMessage ); return true;
    case MIREO_MSG_TEMPLATE_OUTPUT: SendBlockOfKey( m_axOutputs, *pxMessage ); return true;
    default: return false;
    }
}

void Mireo_ServerEntity_Template::SendBlockOfKey( const std::vector<Entry>& axTable, const Mireo_Message& xMessage ) const
{
    Mireo_RecordCursor xData = xMessage.GetReader();
    const auto xEntry = std::ranges::find( axTable, xData.Read<uint32_t>(), &Entry::m_uKey );
    // Ids are stored in 32 bits but sent in 16. Without the upper bound 70000 would be cut to 4464
    // and set off a stranger's block.
    if ( !xData.HasFailed() && xEntry != axTable.end() && xEntry->m_uBlockID < MIREO_STATICMESSAGE_EMPTYBLOCK )
        Mireo_StaticMessage_System::SendBlock( static_cast<uint16_t>( xEntry->m_uBlockID ), m_uGuid );
}
