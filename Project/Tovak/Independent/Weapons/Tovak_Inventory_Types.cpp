/*
 * Answers questions about item types from their table rows and, where it matters, from the kind of
 * game being played. Names, lists and fire intervals can differ in a networked game. Pickup times
 * start from a base in seconds, are shortened for further players and then scaled by the pickup
 * setting for the type. Nothing is remembered between calls, so an answer holds only as long as
 * the mode and its options stay the same.
 */
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_Game_Options.h"
#include "Weapons/Tovak_Inventory.h"

#include <algorithm>

static constexpr int ITEM_TEXT_UNKNOWN = 908;
static constexpr int ITEM_TEXT_PROXIMITY_TNT = 910;

// With each further player, pickups go and come back sooner by this share.
static constexpr float PICKUP_HASTE_PER_PLAYER = 0.03f;
static constexpr float RESPAWN_NEVER = -1.0f;

// How fast guns fire in a networked game: Tovak_Custom_Rules::m_iFireRule.
enum InventoryFireRule : int32_t
{
    FIRE_RULE_FAST,
    FIRE_RULE_OWN_PACE,
    FIRE_RULE_MEDIUM
};

static int GetItemNameTextID( Tovak_Item_Type eType )
{
    return eType == TOVAK_ITEM_TNT && Tovak_Game_Mode::IsGameNetworked() ? ITEM_TEXT_PROXIMITY_TNT
                                                                         : Tovak_Inventory::GetInfo( eType ).m_iNameText;
}

static float GetBasePickupLife( Tovak_Item_Type eType )
{
    switch ( eType )
    {
    case TOVAK_ITEM_USED_LAUNCHER: return 0.5f;
    case TOVAK_ITEM_LUGER:
    case TOVAK_ITEM_P38: return 3.0f;
    case TOVAK_ITEM_ONESHOT_LAUNCHER:
    case TOVAK_ITEM_ROCKET_LAUNCHER: return 20.0f;
    case TOVAK_ITEM_MG42:
    case TOVAK_ITEM_DP28: return 30.0f;
    case TOVAK_ITEM_MACHGUN:
    case TOVAK_ITEM_MP40: return 40.0f;
    case TOVAK_ITEM_DOGTAG: return 180.0f;
    // The tripwire grenade has no THROWN flag, so it gets 60 seconds like the rifles, not 30 like
    // the other grenades.
    default: return Tovak_Inventory::IsThrownFromHand( eType ) ? 30.0f : 60.0f;
    }
}

static float GetBaseRespawnTime( Tovak_Item_Type eType )
{
    switch ( eType )
    {
    case TOVAK_ITEM_AMMO_RIFLE: return 40.0f;
    case TOVAK_ITEM_AMMO_BELT:
    case TOVAK_ITEM_AMMO_DP28: return 90.0f;
    case TOVAK_ITEM_LUGER:
    case TOVAK_ITEM_P38: return 100.0f;
    case TOVAK_ITEM_MACHGUN:
    case TOVAK_ITEM_MP40: return 120.0f;
    case TOVAK_ITEM_MG42:
    case TOVAK_ITEM_DP28: return 160.0f;
    case TOVAK_ITEM_ONESHOT_LAUNCHER:
    case TOVAK_ITEM_ROCKET_LAUNCHER: return 180.0f;
    default: return Tovak_Inventory::IsThrownFromHand( eType ) || Tovak_Inventory::IsRifle( eType ) ? 90.0f : 60.0f;
    }
}

static int GetPickupSetting( Tovak_Item_Type eType )
{
    return Tovak_Game_Options::GetWeaponPickupSetting( Tovak_Game_Mode::GetGameOptions(), eType );
}

static float HastenPickup( float fSeconds, int iPlayers, int iMostPlayers )
{
    // The shares are added up, not compounded: with 4 players, 100 seconds lose 3 times 3 and
    // become 91. The clamp counts 0 players as one, and stops the cut at iMostPlayers, which for 9
    // is 24 per cent.
    return fSeconds - fSeconds * PICKUP_HASTE_PER_PLAYER * static_cast<float>( std::clamp( iPlayers, 1, iMostPlayers ) - 1 );
}

Tovak_Item_List Tovak_Inventory::GetList( Type eType )
{
    // Between players the charge is a weapon: it goes off when somebody runs past.
    return eType == TOVAK_ITEM_TNT && Tovak_Game_Mode::IsGameNetworked() ? TOVAK_LIST_WEAPONS : GetInfo( eType ).m_eList;
}

int Tovak_Inventory::GetMagazineSize( Type eType )
{
    // Guns and ammunition share one column, so this and GetAmmoMagazineSize each mask the other's
    // half: the Luger gives 8 here and 1 there, its ammunition the reverse.
    return IsFirearm( eType ) ? GetInfo( eType ).m_iMagazineSize : 1;
}

int Tovak_Inventory::GetAmmoMagazineSize( Type eType )
{
    return IsFirearm( eType ) ? 1 : GetInfo( eType ).m_iMagazineSize;
}

int Tovak_Inventory::GetMaxCarry( Type eType )
{
    MIREO_ASSERT( IsValidType( eType ), "Unknown weapon" );
    return GetInfo( eType ).m_iMaxCarry;
}

const Mireo_UnicodeChar* Tovak_Inventory::GetItemName( Type eType )
{
    // TOVAK_ITEM_NULL isn't valid, but its row has a text of its own.
    const bool bKnown = eType == TOVAK_ITEM_NULL || IsValidType( eType );
    return Mireo_LocalisedText::GetText( bKnown ? GetItemNameTextID( eType ) : ITEM_TEXT_UNKNOWN );
}

const Mireo_UnicodeChar* Tovak_Inventory::GetItemDescription( Type eType )
{
    const bool bKnown = eType == TOVAK_ITEM_NULL || IsValidType( eType );
    return Mireo_LocalisedText::GetText( bKnown ? GetItemNameTextID( eType ) + 1 : ITEM_TEXT_UNKNOWN );
}

float Tovak_Inventory::GetFireInterval( Type eType, bool bPlayer )
{
    if ( IsLongGun( eType ) && Tovak_Game_Mode::IsGameNetworked() )
    {
        const int32_t iRule = Tovak_Game_Mode::GetModeOptions().GetRulesInForce().m_iFireRule;
        // Players and AI get the same here, and a rule that is neither fast nor medium means 1.5
        // seconds.
        if ( IsRifle( eType ) && iRule != FIRE_RULE_OWN_PACE )
            return iRule == FIRE_RULE_FAST ? 0.5f : iRule == FIRE_RULE_MEDIUM ? 1.0f : 1.5f;
        // Only automatic guns get this far under the fast rule. All then fire every 0.08 seconds,
        // which quickens the MP40 from 0.12 but slows the MG42 from 0.065.
        if ( iRule == FIRE_RULE_FAST )
            return GetInfo( TOVAK_ITEM_MACHGUN ).m_fFireInterval;
    }
    return bPlayer ? GetInfo( eType ).m_fFireInterval : GetInfo( eType ).m_fAIFireInterval;
}

float Tovak_Inventory::GetFireHoldTime( Type eType )
{
    return eType == TOVAK_ITEM_ROCKET_LAUNCHER ? 0.8f : 0.5f;
}

float Tovak_Inventory::GetRuntimePickupLife( Type eType, int iPlayers )
{
    constexpr float afFactorOfSetting[TOVAK_PICKUP_SETTING_LAST + 1] = { 1.0f, 2.0f, 1.0f, 0.3f, 0.0f };

    const int iSetting = GetPickupSetting( eType );
    if ( iSetting < 0 || iSetting > TOVAK_PICKUP_SETTING_LAST )
        return RESPAWN_NEVER;
    // An MP40 among 3 players under setting 1: 40 - 2.4 = 37.6, doubled to 75.2 seconds.
    return HastenPickup( GetBasePickupLife( eType ), iPlayers, 9 ) * afFactorOfSetting[iSetting];
}

float Tovak_Inventory::GetPickupRespawnTime( Type eType, int iPlayers )
{
    constexpr float afFactorOfSetting[TOVAK_PICKUP_SETTING_LAST] = { 0.0f, 0.3f, 0.6f, 1.0f };

    const int iSetting = GetPickupSetting( eType );
    // The factors end one short of the last setting, which therefore means never; the test also
    // keeps the index inside the array.
    if ( iSetting < 0 || iSetting >= TOVAK_PICKUP_SETTING_LAST ||
         !MIREO_VERIFY( eType != TOVAK_ITEM_USED_LAUNCHER, "Used launchers are never pickups" ) )
        return RESPAWN_NEVER;
    // An MP40 with 5 players under setting 2: 120 - 14.4 = 105.6, times 0.6 is about 63 seconds.
    return HastenPickup( GetBaseRespawnTime( eType ), iPlayers, 8 ) * afFactorOfSetting[iSetting];
}
