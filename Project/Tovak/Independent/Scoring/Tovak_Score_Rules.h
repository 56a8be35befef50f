#pragma once

// What the statistics of local games and those of network games judge alike. Server only.

#include "Weapons/Tovak_Item_Type.h"

class Tovak_ServerEntity_PhysicalObject;

struct Tovak_Kill_Verdict
{
    bool m_bCounts; // as one of the killer's kills
    int m_iSign;    // of its points: -1 for a team mate or himself, 0 where kills earn none
};

class Tovak_Score_Rules
{
public:
    using Object = Tovak_ServerEntity_PhysicalObject;

    static bool IsSilentWeapon( Tovak_Item_Type eItem ) { return eItem == TOVAK_ITEM_KNIFE || eItem == TOVAK_ITEM_P38; }
    static Tovak_Kill_Verdict JudgeKill( const Object& xKiller, const Object& xVictim );

    // Where his team keeps a score.
    static void AddTeamFrags( const Object& xPlayer, int iFrags );
    static void AddTeamDeath( const Object& xPlayer );

    // Where dog tags earn points: credits his team, and names him and each of his team mates with their points.
    static void ShareDogtagPoints( uint32_t uTaker, const Object& xDogtag,
                                   void ( *pfnCredit )( uint32_t uPlayer, bool bTaker, int iPoints ) );
};
