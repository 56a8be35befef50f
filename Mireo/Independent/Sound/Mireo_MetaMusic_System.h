#pragma once

#include <cstdint>

// Music that is put together from pieces, and follows what happens in the level.
class Mireo_MetaMusic_System
{
public:
    static void PlayTrackByHash( uint32_t uTrackHash, bool bAtOnce );
    static void Stop( bool bAtOnce );
    static void ChangeState( uint8_t ucDestinationState );
};
