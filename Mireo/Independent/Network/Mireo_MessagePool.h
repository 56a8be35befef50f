#pragma once

// The records behind Mireo_Network::AllocateMessage. Each has room for all the data that can cross the network, so only a larger,
// local message touches the heap. The storage is never given up: a message may still be freed after the network has shut down.
// Any thread may allocate and free.

#include <cstdint>

class Mireo_Message;

class Mireo_MessagePool
{
public:
    static constexpr uint32_t SIZE = 1000;

    static void Reset(); // takes every record back

    // Without a block to borrow, the message owns zeroed bytes. Null when no record, or no memory, is left.
    static Mireo_Message* Allocate( uint16_t usMsgID, uint32_t uDataSize, uint16_t usSubID, const void* pBorrowed );
    static void Free( Mireo_Message* pxMessage ); // one that is not in use is reported

    static uint32_t GetNumFree();
};
