#include "Multiplayer/Tovak_Spawn_Kit.h"

#include "Game/Tovak_Game_Mode.h"

#include <algorithm>
#include <utility>

namespace
{
using Kit_Item = std::pair<Tovak_Item_Type, int>;

// The hunted and the assassins have the special role.
struct Kit_Row
{
    Tovak_Game_Mode_Type m_eMode;
    Tovak_Team m_eTeam;
    bool m_bSpecialRole;
    Tovak_Item_Type m_eHeldItem;
    Tovak_Item_Type m_eGrenade; // as many as the options say
    std::array<Kit_Item, 5> m_axItems;
    std::array<Kit_Item, 2> m_axExtraItems; // with the option for them
};

constexpr Tovak_Item_Type PISTOL_AMMO = TOVAK_ITEM_AMMO_PISTOL;
constexpr Tovak_Item_Type RIFLE_AMMO = TOVAK_ITEM_AMMO_RIFLE;
constexpr Tovak_Item_Type STICK = TOVAK_ITEM_STICK_GRENADE;
constexpr Tovak_Item_Type PINEAPPLE = TOVAK_ITEM_PINEAPPLE_GRENADE;

// clang-format off
constexpr Kit_Row s_axKitRows[] =
{   // mode                          team                special  held item                grenade    others
    { TOVAK_GAME_MODE_DEATHMATCH,      TOVAK_TEAM_NEUTRAL, false, TOVAK_ITEM_NAGAN_SCOPE,  PINEAPPLE, { { { PISTOL_AMMO,  56 }, { RIFLE_AMMO, 100 },           { TOVAK_ITEM_MEDKIT, 1 }, { TOVAK_ITEM_TNT, 1 }, { TOVAK_ITEM_LUGER, 1 } } }, {} },
    { TOVAK_GAME_MODE_TEAM_DEATHMATCH, TOVAK_TEAM_GERMAN,  false, TOVAK_ITEM_MAUSER_SCOPE, STICK,     { { { PISTOL_AMMO,  56 }, { RIFLE_AMMO, 100 },           { TOVAK_ITEM_MEDKIT, 1 }, { TOVAK_ITEM_TNT, 1 }, { TOVAK_ITEM_LUGER, 1 } } }, {} },
    { TOVAK_GAME_MODE_TEAM_DEATHMATCH, TOVAK_TEAM_RUSSIAN, false, TOVAK_ITEM_NAGAN_SCOPE,  PINEAPPLE, { { { PISTOL_AMMO,  56 }, { RIFLE_AMMO, 100 },           { TOVAK_ITEM_MEDKIT, 1 }, { TOVAK_ITEM_TNT, 1 }, { TOVAK_ITEM_LUGER, 1 } } }, {} },
    { TOVAK_GAME_MODE_MANHUNT,         TOVAK_TEAM_GERMAN,  true,  TOVAK_ITEM_MAUSER_SCOPE, STICK,     { { { PISTOL_AMMO, 200 }, { RIFLE_AMMO, 500 },           { TOVAK_ITEM_TNT, 5 },    { TOVAK_ITEM_P38, 1 } } }, {} },
    { TOVAK_GAME_MODE_MANHUNT,         TOVAK_TEAM_GERMAN,  false, TOVAK_ITEM_MP40,         STICK,     { { { PISTOL_AMMO, 200 }, { TOVAK_ITEM_AMMO_MP40, 500 }, { TOVAK_ITEM_LUGER, 1 } } }, {} },
    { TOVAK_GAME_MODE_MANHUNT,         TOVAK_TEAM_RUSSIAN, true,  TOVAK_ITEM_NAGAN_SCOPE,  PINEAPPLE, { { { PISTOL_AMMO, 200 }, { RIFLE_AMMO, 500 },           { TOVAK_ITEM_TNT, 5 },    { TOVAK_ITEM_P38, 1 } } }, {} },
    { TOVAK_GAME_MODE_MANHUNT,         TOVAK_TEAM_RUSSIAN, false, TOVAK_ITEM_MACHGUN,      PINEAPPLE, { { { PISTOL_AMMO, 200 }, { TOVAK_ITEM_AMMO_DRUM, 500 }, { TOVAK_ITEM_LUGER, 1 } } }, {} },
    { TOVAK_GAME_MODE_ASSASSINATION,   TOVAK_TEAM_GERMAN,  true,  TOVAK_ITEM_MAUSER_SCOPE, STICK,     { { { PISTOL_AMMO,  80 }, { RIFLE_AMMO, 150 },           { TOVAK_ITEM_TNT, 5 },    { TOVAK_ITEM_P38, 1 } } }, { { { TOVAK_ITEM_MP40, 1 },    { TOVAK_ITEM_AMMO_MP40, 320 } } } },
    { TOVAK_GAME_MODE_ASSASSINATION,   TOVAK_TEAM_GERMAN,  false, TOVAK_ITEM_MP40,         STICK,     { { { PISTOL_AMMO,  56 }, { TOVAK_ITEM_AMMO_MP40, 320 }, { TOVAK_ITEM_LUGER, 1 } } }, {} },
    { TOVAK_GAME_MODE_ASSASSINATION,   TOVAK_TEAM_RUSSIAN, true,  TOVAK_ITEM_NAGAN_SCOPE,  STICK,     { { { PISTOL_AMMO,  80 }, { RIFLE_AMMO, 150 },           { TOVAK_ITEM_TNT, 5 },    { TOVAK_ITEM_P38, 1 } } }, { { { TOVAK_ITEM_MACHGUN, 1 }, { TOVAK_ITEM_AMMO_DRUM, 355 } } } },
    { TOVAK_GAME_MODE_ASSASSINATION,   TOVAK_TEAM_RUSSIAN, false, TOVAK_ITEM_MACHGUN,      PINEAPPLE, { { { PISTOL_AMMO,  56 }, { TOVAK_ITEM_AMMO_DRUM, 355 }, { TOVAK_ITEM_LUGER, 1 } } }, {} },
};
// clang-format on

int Kit_GetGrenades( const Kit_Row& xRow )
{
    return xRow.m_eMode == TOVAK_GAME_MODE_ASSASSINATION && xRow.m_bSpecialRole
               ? Tovak_Game_Mode::GetGameOptions().m_xAssassination.m_iAssassinGrenades
               : Tovak_Game_Mode::GetModeOptions().m_iGrenades;
}
}

std::optional<Tovak_Spawn_Kit> Tovak_Spawn_Kit::Get( Tovak_Game_Mode_Type eMode, int eTeam, bool bSpecialRole )
{
    const auto pxRow = std::ranges::find_if( s_axKitRows, [=]( const Kit_Row& xRow ) {
        return xRow.m_eMode == eMode && ( xRow.m_eTeam == TOVAK_TEAM_NEUTRAL || xRow.m_eTeam == eTeam ) &&
               xRow.m_bSpecialRole == bSpecialRole;
    } );
    if ( pxRow == std::end( s_axKitRows ) )
        return std::nullopt;

    Tovak_Spawn_Kit xKit = { .m_eHeldItem = pxRow->m_eHeldItem };
    xKit.m_aiCounts[pxRow->m_eHeldItem] = 1;
    xKit.m_aiCounts[pxRow->m_eGrenade] = Kit_GetGrenades( *pxRow );
    for ( const auto& [eItem, iCount] : pxRow->m_axItems )
        xKit.m_aiCounts[eItem] += iCount;
    if ( Tovak_Game_Mode::GetModeOptions().m_bExtraKit )
    {
        for ( const auto& [eItem, iCount] : pxRow->m_axExtraItems )
            xKit.m_aiCounts[eItem] += iCount;
    }
    return xKit;
}
