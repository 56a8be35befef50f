#pragma once

// The two tables that are the game's balance. A row that doesn't exist is reported, and gives the first.

#include "Damage/Tovak_DamageBlock.h"
#include "Damage/Tovak_DamageBlock_Type.h"

class Tovak_DamageBlock_System
{
public:
    static const Tovak_DamageBlock& GetDamageBlock( int iBlockType );
    static const Tovak_ResistanceBlock& GetResistanceBlock( int iResistanceType );

    static bool IsBoneExactExplosion( int iBlockType ); // it breaks the nearest part of a building
};
