#pragma once

// What the level's file says of its entities. Network games keep it as long as the level, for a match puts the level back between
// its rounds: the server's entities read their records again (Mireo_ServerEntity::ResetForMultiplayer), and what has gone since
// is built anew, on each machine what it had built. Single player reads the level's file again instead.

#include "Core/Mireo_RecordCursor.h"

#include <optional>

class Mireo_LevelRecords
{
public:
    // From the loader of entity chunks. What has no GUID yet is as if made at run time: no round brings it back.
    static void Keep( uint32_t uGuid, uint16_t usClassification, Mireo_RecordCursor xRecord );
    static void Clear();

    static std::optional<Mireo_RecordCursor> Find( uint32_t uGuid );

    static void BuildLost();
    static void TellOfLost( int iMachine ); // it has just loaded the level, and so has built them all
};
