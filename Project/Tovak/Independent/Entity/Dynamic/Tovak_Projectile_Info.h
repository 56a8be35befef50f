#pragma once

// All that the nine kinds of projectile differ in, for both their halves.

#include "Animation/Tovak_Attachment_Type.h"
#include "Damage/Tovak_DamageBlock_Type.h"
#include "Weapons/Tovak_Item_Type.h"

struct Tovak_Projectile_Info
{
    enum Kind : uint8_t
    {
        GRENADE, // its fuse shortens when it lands
        CHARGE,  // can be picked up again
        ROCK,
        MISSILE // goes off at the first touch
    };

    static const Tovak_Projectile_Info* Find( uint16_t usClassification ); // null for what is no projectile

    uint16_t m_usClassification;
    Kind m_eKind;
    Tovak_Attachment_Type m_eModel; // none: the shell's shape
    int m_iExtentsIndex;
    float m_fFuse; // seconds; 0: none
    bool m_bAlwaysHostile;
    Tovak_Item_Type m_eItem;
    Tovak_DamageBlock_Type m_eBlock;
    int m_iExplosionKind; // the effect's template; 0: it doesn't explode
    int m_iLoopingSoundID;
    int m_iTrailTemplate;
};
