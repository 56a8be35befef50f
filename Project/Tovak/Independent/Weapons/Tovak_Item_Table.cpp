/*
 * Holds the constants in which the item types differ, one row for each, and hands them out through
 * Tovak_Inventory::GetInfo. The row number is the type's own value, so a lookup is a plain array
 * index, and a check at compile time refuses a table that is out of step with the enum. Row 0,
 * that of TOVAK_ITEM_NULL, is also the answer for a type that isn't valid. Tovak_Inventory's
 * questions and Tovak_Inventory_Item::Create build on these rows, some adding the kind of game or
 * its options. Nothing here changes at run time.
 */
#include "Animation/Tovak_AnimFlags.h"
#include "Weapons/Tovak_Inventory.h"

using enum Tovak_Item_Info::Class;
using enum Tovak_Item_Info::Flag;

namespace
{
using Sounds = std::array<int, 3>;
// The three places are the three moments of m_aiHandlingSoundIDs, so a set with fewer sounds keeps
// the others at 0: the knife has only the third, the launcher only the second. A row that ends in
// {} gets three zeros. The MG42 has the belt set to itself, while the DP28 shares the automatic
// set with the two machine pistols, so a change to a set reaches each gun that names it. In the
// rows, the numbers under "best" run from 1 for the Springfield to 12 for the knife without a
// repeat, which leaves no ties when a weapon is chosen.
constexpr Sounds KNIFE_SOUNDS = { 0, 0, 4428 }, RIFLE_SOUNDS = { 4412, 4416, 4421 }, PISTOL_SOUNDS = { 4409, 4413, 4418 },
                 AUTOMATIC_SOUNDS = { 4410, 4414, 4419 }, BELT_SOUNDS = { 4411, 4415, 4420 }, LAUNCHER_SOUNDS = { 0, 4417, 0 };
}

// clang-format off
static constexpr Tovak_Item_Info s_axItemInfo[] =
{   //type                          class             list                group                       mag ammunition                    carry AI    seconds AI      best flags
    //  name worn at                     model                              held like                      pick-up setting              fired taken handled
    { TOVAK_ITEM_NULL,               CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_NULL,              1,    1,    0.1f,   0.1f,   0,  0,
      830, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             TOVAK_ANIMFLAG_EMPTY_HANDS,    TOVAK_PICKUP_NONE,           0,    0,    {} },
    { TOVAK_ITEM_AMMO_PISTOL,        CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           8,  TOVAK_ITEM_NULL,              240,  240,  0.1f,   0.1f,   0,  COUNTED,
      832, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_PISTOL_AMMO,    0,    5201, {} },
    { TOVAK_ITEM_AMMO_RIFLE,         CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           5,  TOVAK_ITEM_NULL,              150,  150,  0.1f,   0.1f,   0,  COUNTED,
      834, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_RIFLE_AMMO,     0,    5201, {} },
    { TOVAK_ITEM_AMMO_DRUM,          CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           71, TOVAK_ITEM_NULL,              2130, 2130, 0.1f,   0.1f,   0,  COUNTED,
      836, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_AUTOMATIC_AMMO, 0,    5201, {} },
    { TOVAK_ITEM_AMMO_MP40,          CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           32, TOVAK_ITEM_NULL,              960,  960,  0.1f,   0.1f,   0,  COUNTED,
      838, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_AUTOMATIC_AMMO, 0,    5201, {} },
    { TOVAK_ITEM_AMMO_BELT,          CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           50, TOVAK_ITEM_NULL,              1500, 1500, 0.1f,   0.1f,   0,  COUNTED,
      840, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_AUTOMATIC_AMMO, 0,    5201, {} },
    { TOVAK_ITEM_AMMO_DP28,          CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           47, TOVAK_ITEM_NULL,              1410, 1410, 0.1f,   0.1f,   0,  COUNTED,
      842, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_AUTOMATIC_AMMO, 0,    5201, {} },
    { TOVAK_ITEM_SHELL,              CLASS_PROJECTILE, TOVAK_LIST_WEAPONS, TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_SHELL,             0,    0,    0.5f,   0.5f,   0,  0,
      844, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_NONE,           4007, 5201, {} },
    { TOVAK_ITEM_ONESHOT_LAUNCHER,   CLASS_PROJECTILE, TOVAK_LIST_WEAPONS, TOVAK_GROUP_LAUNCHERS,      1,  TOVAK_ITEM_ONESHOT_LAUNCHER,  1,    5,    1.0f,   1.0f,   0,  TWO_HANDED | PUT_AWAY,
      846, TOVAK_POINT_LAUNCHER,       TOVAK_ATTACHMENT_ONESHOT_LAUNCHER, TOVAK_ANIMFLAG_PAN,            TOVAK_PICKUP_LAUNCHERS,      4008, 5204, {} },
    { TOVAK_ITEM_STICK_GRENADE,      CLASS_PROJECTILE, TOVAK_LIST_WEAPONS, TOVAK_GROUP_STICK_GRENADES, 1,  TOVAK_ITEM_STICK_GRENADE,     7,    7,    1.0f,   1.0f,   0,  COUNTED | CONSUMABLE | NO_FLASH | THROWN | TWO_HANDED | PUT_AWAY | HELD_FIRE,
      848, TOVAK_POINT_STICK_GRENADES, TOVAK_ATTACHMENT_STICKGRENADE,     TOVAK_ANIMFLAG_GRENADE,        TOVAK_PICKUP_GRENADES,       4010, 5203, {} },
    { TOVAK_ITEM_PINEAPPLE_GRENADE,  CLASS_PROJECTILE, TOVAK_LIST_WEAPONS, TOVAK_GROUP_PINEAPPLES,     1,  TOVAK_ITEM_PINEAPPLE_GRENADE, 7,    7,    1.0f,   1.0f,   0,  COUNTED | CONSUMABLE | NO_FLASH | THROWN | TWO_HANDED | PUT_AWAY | HELD_FIRE,
      850, TOVAK_POINT_PINEAPPLES,     TOVAK_ATTACHMENT_PINEAPPLE,        TOVAK_ANIMFLAG_GRENADE,        TOVAK_PICKUP_GRENADES,       4010, 5203, {} },
    { TOVAK_ITEM_SMOKE_GRENADE,      CLASS_PROJECTILE, TOVAK_LIST_WEAPONS, TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_SMOKE_GRENADE,     7,    7,    1.0f,   1.0f,   0,  COUNTED | CONSUMABLE | NO_FLASH | THROWN | TWO_HANDED | PUT_AWAY | HELD_FIRE,
      852, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_SMOKEGRENADE,     TOVAK_ANIMFLAG_GRENADE,        TOVAK_PICKUP_GRENADES,       4010, 5203, {} },
    { TOVAK_ITEM_KNIFE,              CLASS_KNIFE,      TOVAK_LIST_WEAPONS, TOVAK_GROUP_KNIFE,          1,  TOVAK_ITEM_KNIFE,             1,    1,    0.2f,   0.2f,   12, NO_FLASH | HELD_FIRE,
      854, TOVAK_POINT_KNIFE,          TOVAK_ATTACHMENT_KNIFE,            TOVAK_ANIMFLAG_KNIFE,          TOVAK_PICKUP_NONE,           0,    0,    KNIFE_SOUNDS },
    { TOVAK_ITEM_MEDKIT,             CLASS_HEALING,    TOVAK_LIST_ITEMS,   TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_NULL,              5,    5,    0.1f,   0.1f,   0,  COUNTED | CONSUMABLE,
      856, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_HEALING,        0,    5205, {} },
    { TOVAK_ITEM_BANDAGE,            CLASS_HEALING,    TOVAK_LIST_ITEMS,   TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_NULL,              5,    5,    0.1f,   0.1f,   0,  COUNTED | CONSUMABLE,
      858, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_HEALING,        0,    5205, {} },
    { TOVAK_ITEM_TNT,                CLASS_PROJECTILE, TOVAK_LIST_ITEMS,   TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_TNT,               5,    5,    1.0f,   1.0f,   0,  COUNTED | CONSUMABLE | NO_FLASH | THROWN | PLANTABLE | TWO_HANDED | HELD_FIRE,
      860, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_TNT,              TOVAK_ANIMFLAG_GRENADE,        TOVAK_PICKUP_EXPLOSIVES,     4010, 5203, {} },
    { TOVAK_ITEM_HELMET,             CLASS_PLAIN,      TOVAK_LIST_ITEMS,   TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_NULL,              0,    0,    0.1f,   0.1f,   0,  NO_COUNT,
      862, TOVAK_POINT_HEAD,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_NONE,           0,    0,    {} },
    { TOVAK_ITEM_BINOCULARS,         CLASS_SLINGABLE,  TOVAK_LIST_HANDS,   TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_BINOCULARS,        1,    1,    0.1f,   0.1f,   0,  NO_COUNT,
      864, TOVAK_POINT_BINOCULARS,     TOVAK_ATTACHMENT_BINOCULARS,       TOVAK_ANIMFLAG_BINOCULARS,     TOVAK_PICKUP_NONE,           0,    0,    {} },
    { TOVAK_ITEM_ROCK,               CLASS_PROJECTILE, TOVAK_LIST_ITEMS,   TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_ROCK,              1000, 0,    1.5f,   1.5f,   0,  NO_FLASH,
      866, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             TOVAK_ANIMFLAG_ROCK,           TOVAK_PICKUP_NONE,           4010, 0,    {} },
    { TOVAK_ITEM_SPRINGFIELD,        CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_RIFLES,         5,  TOVAK_ITEM_AMMO_RIFLE,        1,    1,    0.5f,   1.5f,   1,  SCOPED | TWO_HANDED | PUT_AWAY,
      868, TOVAK_POINT_RIFLE,          TOVAK_ATTACHMENT_SPRINGFIELD,      TOVAK_ANIMFLAG_RIFLE,          TOVAK_PICKUP_RIFLES,         4001, 5200, RIFLE_SOUNDS },
    { TOVAK_ITEM_NAGAN_SCOPE,        CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_RIFLES,         5,  TOVAK_ITEM_AMMO_RIFLE,        1,    1,    0.5f,   1.5f,   2,  SCOPED | TWO_HANDED | PUT_AWAY,
      870, TOVAK_POINT_RIFLE,          TOVAK_ATTACHMENT_NAGAN_SCOPE,      TOVAK_ANIMFLAG_RIFLE,          TOVAK_PICKUP_RIFLES,         4002, 5200, RIFLE_SOUNDS },
    { TOVAK_ITEM_MAUSER_SCOPE,       CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_RIFLES,         5,  TOVAK_ITEM_AMMO_RIFLE,        1,    1,    0.5f,   1.5f,   3,  SCOPED | TWO_HANDED | PUT_AWAY,
      872, TOVAK_POINT_RIFLE,          TOVAK_ATTACHMENT_MAUSER_SCOPE,     TOVAK_ANIMFLAG_RIFLE,          TOVAK_PICKUP_RIFLES,         4003, 5200, RIFLE_SOUNDS },
    { TOVAK_ITEM_LUGER,              CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_PISTOLS,        8,  TOVAK_ITEM_AMMO_PISTOL,       1,    1,    0.2f,   0.2f,   11, PUT_AWAY,
      874, TOVAK_POINT_PISTOL,         TOVAK_ATTACHMENT_LUGER,            TOVAK_ANIMFLAG_PISTOL,         TOVAK_PICKUP_PISTOLS,        4005, 5200, PISTOL_SOUNDS },
    { TOVAK_ITEM_P38,                CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_PISTOLS,        8,  TOVAK_ITEM_AMMO_PISTOL,       1,    1,    0.2f,   0.2f,   10, 0,
      876, TOVAK_POINT_PISTOL,         TOVAK_ATTACHMENT_P38,              TOVAK_ANIMFLAG_PISTOL,         TOVAK_PICKUP_PISTOLS,        4006, 5200, PISTOL_SOUNDS },
    { TOVAK_ITEM_MACHGUN,            CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_AUTOMATIC_GUNS, 71, TOVAK_ITEM_AMMO_DRUM,         1,    1,    0.08f,  0.08f,  4,  TWO_HANDED | PUT_AWAY | HELD_FIRE,
      878, TOVAK_POINT_MACHINE_PISTOL, TOVAK_ATTACHMENT_MACHGUN,          TOVAK_ANIMFLAG_MACHINE_PISTOL, TOVAK_PICKUP_AUTOMATIC_GUNS, 4070, 5200, AUTOMATIC_SOUNDS },
    { TOVAK_ITEM_MP40,               CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_AUTOMATIC_GUNS, 32, TOVAK_ITEM_AMMO_MP40,         1,    1,    0.12f,  0.12f,  5,  TWO_HANDED | PUT_AWAY | HELD_FIRE,
      880, TOVAK_POINT_MACHINE_PISTOL, TOVAK_ATTACHMENT_MP40,             TOVAK_ANIMFLAG_MACHINE_PISTOL, TOVAK_PICKUP_AUTOMATIC_GUNS, 4050, 5200, AUTOMATIC_SOUNDS },
    { TOVAK_ITEM_MG42,               CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_AUTOMATIC_GUNS, 50, TOVAK_ITEM_AMMO_BELT,         1,    1,    0.065f, 0.065f, 6,  TWO_HANDED | PUT_AWAY | HELD_FIRE,
      882, TOVAK_POINT_MACHINE_GUN,    TOVAK_ATTACHMENT_MG42,             TOVAK_ANIMFLAG_MG42,           TOVAK_PICKUP_AUTOMATIC_GUNS, 4060, 5204, BELT_SOUNDS },
    { TOVAK_ITEM_DP28,               CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_AUTOMATIC_GUNS, 47, TOVAK_ITEM_AMMO_DP28,         1,    1,    0.12f,  0.12f,  7,  TWO_HANDED | PUT_AWAY | HELD_FIRE,
      884, TOVAK_POINT_MACHINE_GUN,    TOVAK_ATTACHMENT_DP28,             TOVAK_ANIMFLAG_MG42,           TOVAK_PICKUP_AUTOMATIC_GUNS, 4080, 5200, AUTOMATIC_SOUNDS },
    { TOVAK_ITEM_BOMB,               CLASS_PROJECTILE, TOVAK_LIST_ITEMS,   TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_BOMB,              5,    5,    1.0f,   1.0f,   0,  COUNTED | CONSUMABLE | NO_FLASH | THROWN | PLANTABLE | TWO_HANDED | HELD_FIRE,
      886, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_TBOMB,            TOVAK_ANIMFLAG_GRENADE,        TOVAK_PICKUP_EXPLOSIVES,     4010, 5203, {} },
    { TOVAK_ITEM_ROCKET_LAUNCHER,    CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_LAUNCHERS,      1,  TOVAK_ITEM_ROCKET,            1,    1,    1.5f,   1.5f,   0,  TWO_HANDED | PUT_AWAY,
      888, TOVAK_POINT_LAUNCHER,       TOVAK_ATTACHMENT_ROCKET_LAUNCHER,  TOVAK_ANIMFLAG_PAN,            TOVAK_PICKUP_LAUNCHERS,      4011, 5204, LAUNCHER_SOUNDS },
    { TOVAK_ITEM_TRIPWIRE_GRENADE,   CLASS_PROJECTILE, TOVAK_LIST_ITEMS,   TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_TRIPWIRE_GRENADE,  7,    7,    0.1f,   0.1f,   0,  COUNTED | CONSUMABLE | NO_FLASH | PLANTABLE | TWO_HANDED | HELD_FIRE,
      890, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_TRIPBOMB,         TOVAK_ANIMFLAG_GRENADE,        TOVAK_PICKUP_EXPLOSIVES,     4010, 5203, {} },
    { TOVAK_ITEM_NAGAN,              CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_RIFLES,         5,  TOVAK_ITEM_AMMO_RIFLE,        0,    1,    0.5f,   1.5f,   8,  TWO_HANDED | PUT_AWAY,
      892, TOVAK_POINT_RIFLE,          TOVAK_ATTACHMENT_NAGAN,            TOVAK_ANIMFLAG_RIFLE,          TOVAK_PICKUP_RIFLES,         4002, 5200, {} },
    { TOVAK_ITEM_MAUSER,             CLASS_GUN,        TOVAK_LIST_WEAPONS, TOVAK_GROUP_RIFLES,         5,  TOVAK_ITEM_AMMO_RIFLE,        0,    1,    0.5f,   1.5f,   9,  TWO_HANDED | PUT_AWAY,
      894, TOVAK_POINT_RIFLE,          TOVAK_ATTACHMENT_MAUSER,           TOVAK_ANIMFLAG_RIFLE,          TOVAK_PICKUP_RIFLES,         4003, 5200, {} },
    { TOVAK_ITEM_BUCKET,             CLASS_SLINGABLE,  TOVAK_LIST_WEAPONS, TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_BUCKET,            0,    1,    0.1f,   0.1f,   0,  TWO_HANDED | PUT_AWAY | NO_COUNT,
      896, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_BUCKET,           TOVAK_ANIMFLAG_EMPTY_HANDS,    TOVAK_PICKUP_NONE,           0,    0,    {} },
    { TOVAK_ITEM_USED_LAUNCHER,      CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_NULL,              0,    0,    0.1f,   0.1f,   0,  0,
      898, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_ONESHOT_LAUNCHER, 0,                             TOVAK_PICKUP_NONE,           0,    0,    {} },
    { TOVAK_ITEM_EMPTYHANDS,         CLASS_EMPTY,      TOVAK_LIST_HANDS,   TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_EMPTYHANDS,        1,    1,    0.1f,   0.1f,   0,  0,
      828, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             TOVAK_ANIMFLAG_EMPTY_HANDS,    TOVAK_PICKUP_NONE,           0,    0,    {} },
    { TOVAK_ITEM_FOODCRATE,          CLASS_SLINGABLE,  TOVAK_LIST_WEAPONS, TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_FOODCRATE,         0,    1,    0.1f,   0.1f,   0,  TWO_HANDED | PUT_AWAY | NO_COUNT,
      900, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_FOODCRATE,        TOVAK_ANIMFLAG_EMPTY_HANDS,    TOVAK_PICKUP_NONE,           0,    0,    {} },
    { TOVAK_ITEM_STAKE,              CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_NULL,              0,    0,    0.1f,   0.1f,   0,  NO_FLASH,
      902, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_TRIPBOMB_STAKE,   TOVAK_ANIMFLAG_GRENADE,        TOVAK_PICKUP_NONE,           0,    0,    {} },
    { TOVAK_ITEM_ROCKET,             CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_NULL,              5,    99,   0.1f,   0.1f,   0,  COUNTED,
      904, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_NULL,             0,                             TOVAK_PICKUP_ROCKETS,        0,    5201, {} },
    { TOVAK_ITEM_DOGTAG,             CLASS_NONE,       TOVAK_LIST_NULL,    TOVAK_GROUP_NONE,           1,  TOVAK_ITEM_NULL,              1,    1,    0.1f,   0.1f,   0,  COUNTED | CONSUMABLE,
      906, TOVAK_POINT_NONE,           TOVAK_ATTACHMENT_DOGTAG,           0,                             TOVAK_PICKUP_NONE,           0,    5200, {} },
};
// clang-format on

static constexpr bool IsItemTableInOrder()
{
    // Counts the rows and is at the same time the enum value that the next row must have. It
    // starts at 0 because TOVAK_ITEM_NULL has to be the first row; IsValidType leans on the same
    // order when it takes only what lies above that type.
    int iRow = 0;
    // The array is declared without a size, so its length is the number of rows really written:
    // one left out makes it shorter and one too many makes it longer, and no row of zeros is added
    // to fill a gap. The loop therefore sees just what was typed in. It is run by the compiler for
    // the assertion below and costs nothing in the game.
    for ( const Tovak_Item_Info& xInfo : s_axItemInfo )
    {
        // The type is compared with the row number before that is raised, so the first row is held
        // against 0. If the Luger and the P38 changed places, row 22 would hold 23 and the check
        // would fail there. A row entered twice in succession fails at its second copy. One left
        // out in the middle fails at the row that moves up into its place: without the pistol
        // ammunition, row 1 would hold TOVAK_ITEM_AMMO_RIFLE, which is 2.
        if ( xInfo.m_eType != iRow++ )
            return false;
    }
    // By now each row has matched its number and iRow is the number of rows. This finds what the
    // loop can't, a row missing at the end: without the dog tag, rows 0 to 38 would all match, but
    // iRow would be 39 and not 40. The same happens when a type is added at the end of the enum
    // before its row is written. IsValidType would accept that type, and GetInfo would then read
    // past the end of the array.
    return iRow == TOVAK_NUMBER_OF_ITEM_TYPES;
}
// Only the types are checked; the other columns have to be kept in step by hand. A gun and the
// ammunition it names give the same magazine size, as 8 for the pistols and
// TOVAK_ITEM_AMMO_PISTOL. What can be carried of bullets is thirty magazines, for players and AI
// alike: 30 times 8 is 240, 30 times 47 is 1410. Name texts are two apart, because
// GetItemDescription takes the number after the name; a row that used the next number would show
// its name as the description of the one before.
static_assert( IsItemTableInOrder(), "one row per type, in enum order" );

// The reference is to a row that lives as long as the program, so a caller may keep it. The table
// is constexpr, so it is ready before the constructors of global objects run, and threads may read
// it together without a lock. Many questions in Tovak_Inventory look at a single column: IsFirearm
// at the class, IsRifle at the group, IsScopedRifle at one flag. A new type thus gets much of its
// conduct from its row, but code that names types, as IsBulletGunOrKnife and the pickup times do,
// has to be looked through as well.
const Tovak_Item_Info& Tovak_Inventory::GetInfo( Type eType )
{
    // Valid are 1 to 39; any other value, negative or too large, goes to row 0 and not outside the
    // array. The caller then sees CLASS_NONE, for which Create makes no object, TOVAK_LIST_NULL,
    // no flags, a magazine and a carry of 1 and a fire interval of 0.1 seconds. Nothing is
    // reported here, so a caller that must tell a bad type from a real one has to ask IsValidType
    // itself, as GetItemName does. Whoever edits row 0 changes these answers too.
    return s_axItemInfo[IsValidType( eType ) ? eType : TOVAK_ITEM_NULL];
}
