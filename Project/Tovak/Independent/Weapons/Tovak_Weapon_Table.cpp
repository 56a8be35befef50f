/*
 * Holds one constant row of figures per item type: round, noise, spread, handling times, damage
 * blocks, scope and projectile. Get finds a row by its type and hands out a reference into the
 * table, so a lookup copies nothing. Values are filled in by position, so a new column must go to
 * the same place in the struct, the rows and the heading. The round tells which columns carry
 * data: melee and bullet rows name damage blocks and leave projectile and speed at zero, while
 * projectile rows have no damage blocks but do have a speed.
 */
#include "Entity/Tovak_EntityClass.h"
#include "Weapons/Tovak_Weapon.h"

#include <algorithm>

// clang-format off
static constexpr Tovak_Weapon_Info s_axWeaponInfo[] =
{   //type                          round                   noise spread  AI     sling unsling reload loop  end   damage                    AI                           scope projectile                         m/s
    { TOVAK_ITEM_EMPTYHANDS,        TOVAK_ROUND_NONE,       0,    0.0f,   0.0f,  0.2f, 0.2f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_BINOCULARS,        TOVAK_ROUND_NONE,       0,    0.0f,   0.0f,  0.2f, 0.2f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_BUCKET,            TOVAK_ROUND_NONE,       0,    0.0f,   0.0f,  0.2f, 0.2f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_FOODCRATE,         TOVAK_ROUND_NONE,       0,    0.0f,   0.0f,  0.2f, 0.2f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_KNIFE,             TOVAK_ROUND_MELEE,      4,    0.0f,   0.0f,  0.5f, 0.5f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_KNIFE,        TOVAK_BLOCK_AI_KNIFE,        0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_SPRINGFIELD,       TOVAK_ROUND_BULLET,     4,    0.0f,   0.02f, 0.3f, 0.3f,   1.5f,  0.3f, 0.2f, TOVAK_BLOCK_SCOPED_RIFLE, TOVAK_BLOCK_AI_SCOPED_RIFLE, 2.0f, 0,                                 0.0f },
    { TOVAK_ITEM_NAGAN_SCOPE,       TOVAK_ROUND_BULLET,     4,    0.0f,   0.02f, 0.3f, 0.3f,   1.5f,  0.3f, 0.2f, TOVAK_BLOCK_SCOPED_RIFLE, TOVAK_BLOCK_AI_SCOPED_RIFLE, 4.0f, 0,                                 0.0f },
    { TOVAK_ITEM_MAUSER_SCOPE,      TOVAK_ROUND_BULLET,     4,    0.0f,   0.02f, 0.3f, 0.3f,   1.5f,  0.3f, 0.2f, TOVAK_BLOCK_SCOPED_RIFLE, TOVAK_BLOCK_AI_SCOPED_RIFLE, 6.0f, 0,                                 0.0f },
    { TOVAK_ITEM_NAGAN,             TOVAK_ROUND_BULLET,     4,    0.04f,  0.04f, 0.3f, 0.3f,   1.5f,  0.3f, 0.2f, TOVAK_BLOCK_NAGAN,        TOVAK_BLOCK_AI_NAGAN,        0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_MAUSER,            TOVAK_ROUND_BULLET,     4,    0.04f,  0.04f, 0.3f, 0.3f,   1.5f,  0.3f, 0.2f, TOVAK_BLOCK_MAUSER,       TOVAK_BLOCK_AI_MAUSER,       0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_MACHGUN,           TOVAK_ROUND_BULLET,     4,    0.054f, 0.03f, 0.3f, 0.3f,   1.1f,  0.1f, 1.2f, TOVAK_BLOCK_MACHGUN,      TOVAK_BLOCK_AI_MACHGUN,      0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_MP40,              TOVAK_ROUND_BULLET,     4,    0.054f, 0.03f, 0.3f, 0.3f,   1.1f,  0.1f, 1.2f, TOVAK_BLOCK_MP40,         TOVAK_BLOCK_AI_MP40,         0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_MG42,              TOVAK_ROUND_BULLET,     4,    0.054f, 0.03f, 0.3f, 0.3f,   1.1f,  0.1f, 1.2f, TOVAK_BLOCK_MG42,         TOVAK_BLOCK_AI_MG42,         0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_DP28,              TOVAK_ROUND_BULLET,     4,    0.054f, 0.03f, 0.3f, 0.3f,   1.1f,  0.1f, 1.2f, TOVAK_BLOCK_DP28,         TOVAK_BLOCK_AI_DP28,         0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_LUGER,             TOVAK_ROUND_BULLET,     4,    0.02f,  0.04f, 0.3f, 0.3f,   1.1f,  0.1f, 1.2f, TOVAK_BLOCK_PISTOL,       TOVAK_BLOCK_AI_PISTOL,       0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_P38,               TOVAK_ROUND_BULLET,     2,    0.02f,  0.04f, 0.3f, 0.3f,   1.1f,  0.1f, 1.2f, TOVAK_BLOCK_PISTOL,       TOVAK_BLOCK_AI_PISTOL,       0.0f, 0,                                 0.0f },
    { TOVAK_ITEM_ROCKET_LAUNCHER,   TOVAK_ROUND_PROJECTILE, 4,    0.02f,  0.02f, 1.0f, 1.0f,   1.1f,  0.3f, 1.2f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, TovakEntityClass_ReloadableRocket, 70.0f },
    { TOVAK_ITEM_ONESHOT_LAUNCHER,  TOVAK_ROUND_PROJECTILE, 4,    0.02f,  0.02f, 1.0f, 1.0f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, TovakEntityClass_Rocket,           40.0f },
    { TOVAK_ITEM_SHELL,             TOVAK_ROUND_PROJECTILE, 4,    0.05f,  0.05f, 0.2f, 10.0f,  0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, TovakEntityClass_Shell,            40.0f },
    { TOVAK_ITEM_STICK_GRENADE,     TOVAK_ROUND_PROJECTILE, 2,    0.0f,   0.0f,  0.2f, 0.2f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, TovakEntityClass_StickGrenade,     14.1422f },
    { TOVAK_ITEM_PINEAPPLE_GRENADE, TOVAK_ROUND_PROJECTILE, 2,    0.0f,   0.0f,  0.2f, 0.2f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, TovakEntityClass_PineappleGrenade, 14.1422f },
    { TOVAK_ITEM_SMOKE_GRENADE,     TOVAK_ROUND_PROJECTILE, 2,    0.0f,   0.0f,  0.2f, 0.2f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, TovakEntityClass_SmokeGrenade,     14.1422f },
    { TOVAK_ITEM_TNT,               TOVAK_ROUND_PROJECTILE, 2,    0.0f,   0.0f,  0.2f, 0.2f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, TovakEntityClass_TNT,              14.1422f },
    { TOVAK_ITEM_BOMB,              TOVAK_ROUND_PROJECTILE, 2,    0.0f,   0.0f,  0.2f, 0.2f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, TovakEntityClass_TBomb,            14.1422f },
    { TOVAK_ITEM_TRIPWIRE_GRENADE,  TOVAK_ROUND_PROJECTILE, 2,    0.0f,   0.0f,  0.2f, 0.2f,   0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, 0,                                 14.1422f },
    { TOVAK_ITEM_ROCK,              TOVAK_ROUND_PROJECTILE, 2,    0.05f,  0.05f, 0.2f, 0.01f,  0.5f,  0.1f, 0.5f, TOVAK_BLOCK_NONE,         TOVAK_BLOCK_NONE,            0.0f, TovakEntityClass_Rock,             14.1422f },
};
// clang-format on

const Tovak_Weapon_Info& Tovak_Weapon_Info::Get( Tovak_Item_Type eType )
{
    // Compares the type stored in each row, not the row's position, so the enum's numbers need not
    // follow the order of the table and rows can be moved, all but the first. The search runs from
    // the top and stops at the first match: TOVAK_ITEM_KNIFE is compared with four other types and
    // found at index 4. Were a type listed twice, the later row would never be reached. The table
    // is a plain array, so the result is a pointer, and with 26 rows a walk from the top stays
    // short.
    const Tovak_Weapon_Info* const pxRow = std::ranges::find( s_axWeaponInfo, eType, &Tovak_Weapon_Info::m_eType );
    // For a type without a row the search gives the end of the array, which must not be
    // dereferenced, so the first row stands in: TOVAK_ITEM_EMPTYHANDS, with no round, no damage
    // blocks and no projectile. That row therefore has to stay at index 0; with the knife there,
    // every unknown item would become a melee weapon. The caller gets a valid reference in either
    // case, and it lasts as long as the program because the table is static. Whoever must tell a
    // missing row from real empty hands can compare m_eType in the result with the type asked for.
    return pxRow != std::end( s_axWeaponInfo ) ? *pxRow : s_axWeaponInfo[0];
}
