/*
 * Holds a constant table of projectile kinds and the lookup that turns an entity's class number
 * into its row. The rows are aggregates, so their columns must keep the order in which the struct
 * declares its fields. A caller gets a pointer into the table, which lasts as long as the program
 * and needs no release.
 */
#include "Entity/Dynamic/Tovak_Projectile_Info.h"

#include "Entity/Tovak_EntityClass.h"

#include <algorithm>

using enum Tovak_Projectile_Info::Kind;

// clang-format off
static constexpr Tovak_Projectile_Info s_axProjectileInfo[] =
{   //class                              kind     model                           box fuse    hostile item                          damage                      effect loop  trail
    { TovakEntityClass_StickGrenade,     GRENADE, TOVAK_ATTACHMENT_STICKGRENADE,  3,  15.0f,  true,   TOVAK_ITEM_STICK_GRENADE,     TOVAK_BLOCK_STICK_GRENADE,  1,     0,    0 },
    { TovakEntityClass_SmokeGrenade,     GRENADE, TOVAK_ATTACHMENT_SMOKEGRENADE,  8,  15.0f,  false,  TOVAK_ITEM_SMOKE_GRENADE,     TOVAK_BLOCK_SMOKE_GRENADE,  1,     0,    0 },
    { TovakEntityClass_PineappleGrenade, GRENADE, TOVAK_ATTACHMENT_PINEAPPLE,     7,  15.0f,  true,   TOVAK_ITEM_PINEAPPLE_GRENADE, TOVAK_BLOCK_PINEAPPLE,      2,     0,    0 },
    { TovakEntityClass_TBomb,            CHARGE,  TOVAK_ATTACHMENT_TBOMB,         14, 600.0f, false,  TOVAK_ITEM_BOMB,              TOVAK_BLOCK_BOMB,           3,     5307, 0 },
    { TovakEntityClass_TNT,              CHARGE,  TOVAK_ATTACHMENT_TNT,           22, 0.0f,   false,  TOVAK_ITEM_TNT,               TOVAK_BLOCK_TNT,            6,     0,    0 },
    { TovakEntityClass_Rock,             ROCK,    TOVAK_ATTACHMENT_ROCK,          6,  3.0f,   false,  TOVAK_ITEM_ROCK,              TOVAK_BLOCK_NONE,           0,     0,    0 },
    { TovakEntityClass_Rocket,           MISSILE, TOVAK_ATTACHMENT_FAUSTROCKET,   10, 3.0f,   true,   TOVAK_ITEM_ONESHOT_LAUNCHER,  TOVAK_BLOCK_ONESHOT_ROCKET, 4,     1308, 0 },
    { TovakEntityClass_ReloadableRocket, MISSILE, TOVAK_ATTACHMENT_SCHRECKROCKET, 27, 10.0f,  true,   TOVAK_ITEM_ROCKET_LAUNCHER,   TOVAK_BLOCK_ROCKET,         20,    1308, 21 },
    { TovakEntityClass_Shell,            MISSILE, TOVAK_ATTACHMENT_NULL,          9,  3.0f,   true,   TOVAK_ITEM_SHELL,             TOVAK_BLOCK_SHELL,          256,   1308, 0 },
};
// clang-format on

const Tovak_Projectile_Info* Tovak_Projectile_Info::Find( uint16_t usClassification )
{
    // Goes through the rows from the top, so the first match wins. For TovakEntityClass_Rock it
    // stops at the sixth row: kind ROCK, a fuse of 3 seconds, explosion kind 0.
    const Tovak_Projectile_Info* const pxRow =
        std::ranges::find( s_axProjectileInfo, usClassification, &Tovak_Projectile_Info::m_usClassification );
    // Without a match the search ends one past the last row, which must not be read; callers get
    // null instead.
    return pxRow != std::end( s_axProjectileInfo ) ? pxRow : nullptr;
}
