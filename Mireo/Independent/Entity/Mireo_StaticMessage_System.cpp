/*
 * Keeps the level's message blocks in one vector for each set and turns a block into real network
 * messages when it is sent. A 16-bit id gives both the set and the index in it, so blocks are
 * emptied but never erased one by one: erasing would shift the ids that entities hold. Edits find
 * their block through GetBlock or FindBlock, and new blocks go through StoreBlock. Sending can run
 * receivers that edit these same vectors, so no pointer into them may be kept across a send.
 */
#include "Entity/Mireo_StaticMessage_System.h"

#include "Core/Mireo_Assert.h"
#include "Network/Mireo_Network.h"

namespace
{
// Of all blocks that one block sets off. The router limits how deep such a chain goes; this limits how wide, for a block that
// triggers itself twice would double the work at every step.
constexpr int STATICMESSAGE_MAX_IN_CHAIN = 10000;

// The position in the inner vector is the id less the set's first id. An empty block is a free
// place that StoreBlock may hand out again.
std::vector<Mireo_StaticMessageBlock> s_aaxBlocks[MIREO_STATICMESSAGE_NUMSETS];
// How many SendBlock calls are nested at the moment. The message count below belongs to the whole
// nest and starts again only with the outermost call.
int s_iBlocksBeingSent = 0;
int s_iMessagesInChain = 0;

// MIREO_STATICMESSAGE_NUMSETS or more for an id outside the sets.
Mireo_StaticMessageSet GetSetOfBlock( uint16_t usBlockID )
{
    // Id 30005 gives set 1, and 60000 or more gives 2, which is no set.
    // MIREO_STATICMESSAGE_EMPTYBLOCK, 65535, therefore falls outside too.
    return Mireo_StaticMessageSet{ usBlockID / MIREO_STATICMESSAGE_MAX_BLOCKS };
}

Mireo_StaticMessageBlock* FindBlock( uint16_t usBlockID )
{
    const Mireo_StaticMessageSet eSet = GetSetOfBlock( usBlockID );
    const size_t uIndex = usBlockID % MIREO_STATICMESSAGE_MAX_BLOCKS;
    // The set is tested first, since it indexes the array of vectors.
    return eSet < MIREO_STATICMESSAGE_NUMSETS && uIndex < s_aaxBlocks[eSet].size() ? &s_aaxBlocks[eSet][uIndex] : nullptr;
}

// The same, but an id beyond the blocks of its set is reported.
Mireo_StaticMessageBlock* GetBlock( uint16_t usBlockID )
{
    Mireo_StaticMessageBlock* const paxBlock = FindBlock( usBlockID );
    // An id outside both sets, such as MIREO_STATICMESSAGE_EMPTYBLOCK, gives null without a
    // report, so callers may pass "no block" here.
    MIREO_ASSERT( paxBlock || GetSetOfBlock( usBlockID ) >= MIREO_STATICMESSAGE_NUMSETS,
                  "Invalid message block number. (Entity file may be out of sync with other files)" );
    return paxBlock;
}

// Into the set's first block without messages, or a new one. Gives its id.
uint16_t StoreBlock( Mireo_StaticMessageSet eSet, Mireo_StaticMessageBlock axMessages )
{
    std::vector<Mireo_StaticMessageBlock>& aaxBlocks = s_aaxBlocks[eSet];
    // With no empty block this equals the size, which means "append". A set of three blocks whose
    // second is empty gives 1, and a set of three filled ones gives 3.
    const size_t uIndex = std::ranges::find_if( aaxBlocks, &Mireo_StaticMessageBlock::empty ) - aaxBlocks.begin();
    if ( axMessages.empty() || !MIREO_VERIFY( uIndex < MIREO_STATICMESSAGE_MAX_BLOCKS, "Too many static message blocks" ) )
        return MIREO_STATICMESSAGE_EMPTYBLOCK;

    if ( uIndex == aaxBlocks.size() )
        aaxBlocks.emplace_back();
    aaxBlocks[uIndex] = std::move( axMessages );
    return static_cast<uint16_t>( g_ausFirstBlockID[eSet] + uIndex );
}

// The record is not touched any more once a receiver runs.
void SendStaticMessage( const Mireo_StaticMessage& xRecord, uint32_t uSender )
{
    // All that is needed of the record is copied into the message before SendMessage, because a
    // receiver may edit the block and so destroy the record.
    const uint32_t uDataSize = static_cast<uint32_t>( xRecord.m_aucData.size() );
    Mireo_Message* const pxMessage = Mireo_Network::AllocateMessage( xRecord.m_usMsgID, uDataSize );
    if ( !pxMessage )
        return;

    pxMessage->m_uTo = xRecord.m_uTo;
    pxMessage->m_uFrom = uSender;
    pxMessage->CopyData( xRecord.m_aucData );
    Mireo_Network::SendMessage( pxMessage );
}
}

void Mireo_StaticMessage_System::Reset()
{
    for ( std::vector<Mireo_StaticMessageBlock>& aaxBlocks : s_aaxBlocks )
        aaxBlocks.clear();
}

void Mireo_StaticMessage_System::SetBlocks( Mireo_StaticMessageSet eSet, std::vector<Mireo_StaticMessageBlock> aaxBlocks )
{
    // A list that is too long is refused whole and the set keeps its old blocks. Longer ones would
    // run into the ids of the next set.
    if ( MIREO_VERIFY( aaxBlocks.size() <= MIREO_STATICMESSAGE_MAX_BLOCKS, "Too many static message blocks" ) )
        s_aaxBlocks[eSet] = std::move( aaxBlocks );
}

void Mireo_StaticMessage_System::SendBlock( uint16_t usBlockID, uint32_t uSender )
{
    MIREO_ASSERT( usBlockID != MIREO_STATICMESSAGE_EMPTYBLOCK, "MIREO_STATICMESSAGE_EMPTYBLOCK!=iBlockID" );
    // Only to report a bad id once. The pointer is not kept, as the first receiver could make it
    // stale.
    if ( !GetBlock( usBlockID ) )
        return;

    if ( s_iBlocksBeingSent++ == 0 )
        s_iMessagesInChain = 0;
    // Size and message are looked up again by id at each step. If a receiver clears the block or
    // calls Reset, the count becomes 0 and the loop ends.
    for ( int iMessage = 0; iMessage < GetNumberOfMessages( usBlockID ); ++iMessage )
    {
        // The count isn't reset until the outermost call has returned, so once the limit is passed
        // every enclosing loop also stops at its next message.
        if ( !MIREO_VERIFY( ++s_iMessagesInChain <= STATICMESSAGE_MAX_IN_CHAIN, "Message block %d keeps setting itself off",
                            usBlockID ) )
            break;
        SendStaticMessage( *GetMessage( usBlockID, iMessage ), uSender );
    }
    --s_iBlocksBeingSent;
}

int Mireo_StaticMessage_System::GetNumberOfBlocks( Mireo_StaticMessageSet eSet )
{
    return static_cast<int>( s_aaxBlocks[eSet].size() );
}

int Mireo_StaticMessage_System::GetNumberOfMessages( uint16_t usBlockID )
{
    const Mireo_StaticMessageBlock* const paxBlock = FindBlock( usBlockID );
    return paxBlock ? static_cast<int>( paxBlock->size() ) : 0;
}

const Mireo_StaticMessage* Mireo_StaticMessage_System::GetMessage( uint16_t usBlockID, int iMessageIndex )
{
    const Mireo_StaticMessageBlock* const paxBlock = GetBlock( usBlockID );
    if ( !paxBlock || !MIREO_VERIFY( iMessageIndex >= 0 && iMessageIndex < std::ssize( *paxBlock ), "Invalid message index" ) )
        return nullptr;
    return &( *paxBlock )[iMessageIndex];
}

void Mireo_StaticMessage_System::AddMessage( Mireo_StaticMessageSet eSet, Mireo_StaticMessage xMessage, uint16_t& usBlockID )
{
    if ( usBlockID == MIREO_STATICMESSAGE_EMPTYBLOCK )
    {
        // If the set is full, StoreBlock gives MIREO_STATICMESSAGE_EMPTYBLOCK and the caller's id
        // stays what it was.
        usBlockID = StoreBlock( eSet, { std::move( xMessage ) } );
        return;
    }

    // Keeps a caller from changing a block of the other set: id 30000 is refused for set 0, whose
    // last id is 29999.
    if ( !MIREO_VERIFY( usBlockID >= g_ausFirstBlockID[eSet] && usBlockID <= g_ausLastBlockID[eSet],
                        "The message block belongs to another set" ) )
        return;
    Mireo_StaticMessageBlock* const paxBlock = GetBlock( usBlockID );
    if ( paxBlock && MIREO_VERIFY( paxBlock->size() < MIREO_STATICMESSAGE_MAX_MESSAGES, "Too many messages in one block" ) )
        paxBlock->push_back( std::move( xMessage ) );
}

void Mireo_StaticMessage_System::AddMessage( Mireo_StaticMessage xMessage, uint16_t& usBlockID )
{
    MIREO_FAIL( "Name the set that a static message is added to" );
    AddMessage( MIREO_STATICMESSAGE_SET_0, std::move( xMessage ), usBlockID );
}

void Mireo_StaticMessage_System::RemoveMessage( uint16_t& usBlockID, int iMessageIndex )
{
    // GetMessage checks both id and index and reports what is wrong, so the block below is known
    // to exist.
    if ( !GetMessage( usBlockID, iMessageIndex ) )
        return;

    Mireo_StaticMessageBlock& axBlock = *FindBlock( usBlockID );
    axBlock.erase( axBlock.begin() + iMessageIndex );
    // The emptied block stays in its place for StoreBlock to use again, and the caller lets go of
    // the id.
    if ( axBlock.empty() )
        usBlockID = MIREO_STATICMESSAGE_EMPTYBLOCK;
}

void Mireo_StaticMessage_System::ClearBlock( uint16_t usBlockID )
{
    // The id is passed by value, so the caller still holds it afterwards, unlike with
    // RemoveMessage.
    if ( Mireo_StaticMessageBlock* paxBlock = FindBlock( usBlockID ) )
        paxBlock->clear();
}

uint16_t Mireo_StaticMessage_System::CopyBlock( uint16_t usBlockID, uint32_t uOldGuid, uint32_t uNewGuid )
{
    const Mireo_StaticMessageBlock* const paxSource = GetBlock( usBlockID );
    if ( !paxSource )
        return MIREO_STATICMESSAGE_EMPTYBLOCK;

    // A copy of its own, since the source must keep its receivers and StoreBlock may grow the very
    // vector that paxSource points into.
    Mireo_StaticMessageBlock axCopy = *paxSource;
    const bool bReplace = uOldGuid != MIREO_GUID_UNREGISTERED && uNewGuid != MIREO_GUID_UNREGISTERED;
    for ( Mireo_StaticMessage& xMessage : axCopy )
    {
        if ( bReplace && xMessage.m_uTo == uOldGuid )
            xMessage.m_uTo = uNewGuid;
    }
    return StoreBlock( GetSetOfBlock( usBlockID ), std::move( axCopy ) );
}

uint16_t Mireo_StaticMessage_System::MoveBlock( uint16_t usBlockID, Mireo_StaticMessageSet eSet )
{
    if ( GetSetOfBlock( usBlockID ) == eSet )
        return usBlockID;

    const Mireo_StaticMessageBlock* const paxSource = GetBlock( usBlockID );
    const uint16_t usNewID = paxSource ? StoreBlock( eSet, *paxSource ) : MIREO_STATICMESSAGE_EMPTYBLOCK;
    // The source is cleared only once the messages have a new place. If the other set is full,
    // they stay where they were.
    if ( usNewID != MIREO_STATICMESSAGE_EMPTYBLOCK )
        ClearBlock( usBlockID );
    return usNewID;
}
