#pragma once

// Builds the game's entities from the records of a level or a save.

#include "Core/Mireo_RecordCursor.h"

class Tovak_Chunk_Entity
{
public:
    static bool CreateEntity( uint32_t uGuid, uint16_t usClassification, Mireo_RecordCursor xRecord ); // false: unknown class
    static bool GetCreateFlags( uint16_t usClassification ); // true: every machine builds it, server or not
};
