/*
 * Keeps a fixed set of message records and hands them out by index. The same index names a
 * record's message, its fixed data block, its heap block and its in-use flag, so Free finds them
 * all from the message's place in the array. The free list and the flags change together under the
 * critical section; Allocate fills the record in outside it, as the record then belongs to that
 * caller alone.
 */
#include "Network/Mireo_MessagePool.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_CriticalSection.h"
#include "Core/Mireo_HandleList.h"
#include "Network/Mireo_Message.h"
#include "Network/Mireo_MessageHeader.h"

#include <functional>
#include <memory>
#include <new>

namespace
{
struct MessagePool_State
{
    Mireo_HandleList m_xFreeList{ Mireo_MessagePool::SIZE };
    bool m_abInUse[Mireo_MessagePool::SIZE] = {};
    Mireo_Message m_axMessages[Mireo_MessagePool::SIZE];
    std::unique_ptr<uint8_t[]> m_apucLargeData[Mireo_MessagePool::SIZE];
};

MessagePool_State s_xMessagePool;

// The record freed last is used next, so few of these pages are ever touched.
alignas( 16 ) uint8_t s_aaucMessageData[Mireo_MessagePool::SIZE][Mireo_MessageHeader::MAX_DATA_SIZE + 1];

int TakeRecord()
{
    const Mireo_CriticalSection::Lock xLock;
    int iRecord;
    if ( s_xMessagePool.m_xFreeList.AllocateHandle( iRecord ) )
        s_xMessagePool.m_abInUse[iRecord] = true;
    return iRecord;
}

uint8_t* GetZeroedData( int iRecord, uint32_t uSize )
{
    // A fixed block has 2048 bytes, one more than can travel; from 2049 on the data comes from the
    // heap, the only case that can give null.
    if ( uSize <= sizeof( s_aaucMessageData[iRecord] ) )
        return static_cast<uint8_t*>( std::memset( s_aaucMessageData[iRecord], 0, uSize ) );
    s_xMessagePool.m_apucLargeData[iRecord].reset( new ( std::nothrow ) uint8_t[uSize]() );
    return s_xMessagePool.m_apucLargeData[iRecord].get();
}
}

// A message that is still out loses its heap block here, and counts as freed twice until its
// record is taken again.
void Mireo_MessagePool::Reset()
{
    const Mireo_CriticalSection::Lock xLock;
    s_xMessagePool.m_xFreeList.Reset();
    std::ranges::fill( s_xMessagePool.m_abInUse, false );
    std::ranges::fill( s_xMessagePool.m_apucLargeData, nullptr );
}

Mireo_Message* Mireo_MessagePool::Allocate( uint16_t usMsgID, uint32_t uDataSize, uint16_t usSubID, const void* pBorrowed )
{
    const int iRecord = TakeRecord();
    if ( !MIREO_VERIFY( iRecord != MIREO_INVALID_HANDLE, "failed to allocate network message" ) )
        return nullptr;

    Mireo_Message& xMessage = s_xMessagePool.m_axMessages[iRecord];
    xMessage = Mireo_Message( usMsgID, usSubID );
    if ( uDataSize == 0 )
        return &xMessage;

    // A borrowed block is not copied, so it must outlive the message.
    const uint8_t* const pucData = pBorrowed ? static_cast<const uint8_t*>( pBorrowed ) : GetZeroedData( iRecord, uDataSize );
    if ( !pucData )
    {
        Free( &xMessage );
        return nullptr;
    }
    xMessage.m_aucData = { pucData, uDataSize };
    xMessage.m_bAllocatedOwnData = !pBorrowed;
    return &xMessage;
}

void Mireo_MessagePool::Free( Mireo_Message* pxMessage )
{
    Mireo_Message* const pxFirst = s_xMessagePool.m_axMessages;
    // std::less orders any two pointers, where < promises nothing for one outside the array.
    if ( !MIREO_VERIFY( !std::less()( pxMessage, pxFirst ) && std::less()( pxMessage, pxFirst + SIZE ),
                        "freeing a message that is not from the pool" ) )
        return;

    const int iRecord = static_cast<int>( pxMessage - pxFirst );
    // Done before the record is listed as free, since another thread may then take it and put its
    // own block here.
    s_xMessagePool.m_apucLargeData[iRecord].reset();

    const Mireo_CriticalSection::Lock xLock;
    if ( MIREO_VERIFY( s_xMessagePool.m_abInUse[iRecord], "message freed twice" ) )
    {
        s_xMessagePool.m_abInUse[iRecord] = false;
        s_xMessagePool.m_xFreeList.ReleaseHandle( iRecord );
    }
}

uint32_t Mireo_MessagePool::GetNumFree()
{
    const Mireo_CriticalSection::Lock xLock;
    return SIZE - s_xMessagePool.m_xFreeList.GetNumActive();
}
