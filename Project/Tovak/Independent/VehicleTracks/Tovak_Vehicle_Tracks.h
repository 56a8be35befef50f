#pragma once

// The level's network of roads.

#include "Core/Mireo_Maths.h"

class Tovak_Vehicle_Tracks
{
public:
    // From a level's chunk, in this order. A connection may name a later node, which a damaged chunk never delivers.
    static bool AllocateTrackData( int iNodes ); // false, with a report, when it has some already
    static int AddNode( const Mireo_Vector_3& xPosition, uint32_t uValue1, uint32_t uValue2 );
    static void AddNodeConnection( int iNode, int iTarget ); // one way
    static void CreateNetworks();                            // numbers the connected groups

    static void FreeTrackData();
};
