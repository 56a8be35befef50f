#pragma once

// One player's list of the events that have earned him points of fame.

#include "Core/Mireo_Types.h"

class Tovak_PointsOfFame
{
public:
    static const Mireo_UnicodeChar* GetEventName( int eEvent );
    static int GetBasePoints( int eEvent ); // negative for an event whose points are worked out each time
    static int GetDifficultyPoints();       // what base points are multiplied by in the running game

    int GetEventCount( int eEvent ) const;
    int GetTotalForEvent( int eEvent ) const;
    int GetTotal() const;
};
