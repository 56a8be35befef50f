#pragma once

// What the 40 item types differ in, and what one owner carries of them: a count for each type, an object for each held type that
// has behaviour, and four pointers that say which of those are chosen. Each weapon system owns one. Others change the counts
// through the weapon system, which tells the other machines.
//
// The objects live as long as the inventory: one that is removed only leaves the list. So a gun may be dropped in the middle of
// its own shot, and picking something up allocates nothing.

#include "Core/Mireo_Types.h"
#include "Weapons/Tovak_Inventory_Item.h"
#include "Weapons/Tovak_Item_Info.h"

#include <array>
#include <memory>
#include <span>

class Mireo_RecordCursor;

enum Tovak_Inventory_Ptr : int
{
    TOVAK_PTR_WEAPON,   // the chosen one of TOVAK_LIST_WEAPONS
    TOVAK_PTR_ITEM,     // the chosen one of TOVAK_LIST_ITEMS
    TOVAK_PTR_EQUIPPED, // in the hands
    TOVAK_PTR_NEXT,     // what the hands change to; else the equipped one
    TOVAK_NUM_INVENTORY_PTRS
};

class Tovak_Inventory
{
public:
    using Type = Tovak_Item_Type;
    using Info = Tovak_Item_Info;

    // ---- The types (Tovak_Inventory_Types.cpp) ----

    static constexpr bool IsValidType( int64_t iType ) { return iType > TOVAK_ITEM_NULL && iType < TOVAK_NUMBER_OF_ITEM_TYPES; }
    static const Info& GetInfo( Type eType ); // that of TOVAK_ITEM_NULL for one that isn't valid

    static Tovak_Item_List GetList( Type eType );
    static Tovak_Item_Group GetSlotGroup( Type eType ) { return GetInfo( eType ).m_eGroup; }
    static Type GetAmmoType( Type eType ) { return GetInfo( eType ).m_eAmmoType; } // what is thrown or held is its own
    static int GetMagazineSize( Type eType );                                      // of a gun; 1 for all else
    static int GetAmmoMagazineSize( Type eType );                                  // of ammunition; 1 for all else
    static int GetMaxCarry( Type eType );                                          // of a player
    static int GetAICarry( Type eType ) { return GetInfo( eType ).m_iAICarry; }
    static int GetFireSoundId( Type eType ) { return GetInfo( eType ).m_iFireSoundID; }
    static const Mireo_UnicodeChar* GetItemName( Type eType );
    static const Mireo_UnicodeChar* GetItemDescription( Type eType );

    // Seconds.
    static float GetFireInterval( Type eType, bool bPlayer );
    static float GetFireHoldTime( Type eType );                    // until a held fire key starts its action
    static float GetRuntimePickupLife( Type eType, int iPlayers ); // 0: there is to be no such pickup
    static float GetPickupRespawnTime( Type eType, int iPlayers ); // -1: never

    static bool IsCountedItem( Type eType ) { return Has( eType, Info::COUNTED ); }
    static bool IsAmmunition( Type eType ) { return GetInfo( eType ).m_ePickupClass >= TOVAK_PICKUP_PISTOL_AMMO; }
    static bool IsConsumableItem( Type eType ) { return Has( eType, Info::CONSUMABLE ); }
    static bool IsFirearm( Type eType ) { return GetInfo( eType ).m_eClass == Info::CLASS_GUN; } // the reloadable launcher too
    static bool IsBulletGun( Type eType ) { return IsRifle( eType ) || IsSidearmOrAutomatic( eType ); }
    static bool IsRifle( Type eType ) { return GetSlotGroup( eType ) == TOVAK_GROUP_RIFLES; }
    static bool IsAutomaticGun( Type eType ) { return GetSlotGroup( eType ) == TOVAK_GROUP_AUTOMATIC_GUNS; }
    static bool IsPistol( Type eType ) { return GetSlotGroup( eType ) == TOVAK_GROUP_PISTOLS; }
    static bool IsRocketLauncher( Type eType ) { return GetSlotGroup( eType ) == TOVAK_GROUP_LAUNCHERS; }
    static bool IsLongGun( Type eType ) { return IsRifle( eType ) || IsAutomaticGun( eType ); }
    static bool IsSingleShotGun( Type eType ) { return IsRifle( eType ) || IsPistol( eType ); }
    static bool IsSidearmOrAutomatic( Type eType ) { return IsPistol( eType ) || IsAutomaticGun( eType ); }
    static bool IsBulletGunOrKnife( Type eType ) { return IsBulletGun( eType ) || eType == TOVAK_ITEM_KNIFE; }
    static bool IsScopedRifle( Type eType ) { return Has( eType, Info::SCOPED ); }
    static bool HasMuzzleFlash( Type eType ) { return !Has( eType, Info::NO_FLASH ); }
    static bool IsThrownFromHand( Type eType ) { return Has( eType, Info::THROWN ); } // not the rock
    static bool IsPlantable( Type eType ) { return Has( eType, Info::PLANTABLE ); }
    static bool IsTwoHandedItem( Type eType ) { return Has( eType, Info::TWO_HANDED ); }
    static bool IsPutAwayWhenWounded( Type eType ) { return Has( eType, Info::PUT_AWAY ); }
    static bool IsThrowableOrAutomatic( Type eType ) { return Has( eType, Info::HELD_FIRE ); }
    static bool ShowsCountOnHud( Type eType ) { return !Has( eType, Info::NO_COUNT ); }

    // ---- Life ----

    explicit Tovak_Inventory( Tovak_Weapon_System& xWeaponSystem );
    ~Tovak_Inventory();

    void Reset();
    void Fields( Mireo_RecordCursor& xRecord ); // a helmet is not read back: it comes with the attachments

    // ---- Counts. A type that isn't valid is reported. ----

    void AddItems( Type eType, uint32_t uNumber, int iLoadedRounds ); // the rounds are for the first; or TOVAK_FULL_MAGAZINE
    void RemoveItems( Type eType, uint32_t uNumber, bool bNoNotify ); // unless bNoNotify, an unlimited supply gives them back
    void DiscardEmptyItem( Type eType );                              // takes out an object that has outlived its count

    int GetNumber( Type eType ) const;
    int GetGroupCount( Tovak_Item_Group eGroup ) const; // 0 for the groups of which one may hold many
    Type GetHeldItemOfGroup( Type eType ) const;        // what he would have to give up for it
    int GetPickupAmount( Type eType, int iOffered ) const;

    // ---- Objects and pointers ----

    Tovak_Inventory_Item* FindItem( Type eType ) const; // null for none
    Tovak_Inventory_Item* GetPointer( Tovak_Inventory_Ptr ePtr ) const { return FindItem( GetPointerItemType( ePtr ) ); }
    Type GetPointerItemType( Tovak_Inventory_Ptr ePtr ) const;
    void SetPointer( Tovak_Inventory_Ptr ePtr, Type eType ); // to what is held only; just TOVAK_PTR_NEXT can be emptied

    // Through the held items of TOVAK_LIST_WEAPONS or TOVAK_LIST_ITEMS, round and round.
    void CycleList( Tovak_Item_List eList, bool bForward );
    void StepPointer( Tovak_Inventory_Ptr ePtr, Tovak_Item_List eList, bool bForward );
    Tovak_Inventory_Item* PeekNextItem( bool bForward ) const; // where CycleList would take TOVAK_PTR_ITEM

    // The types that have an object now: a player's in a ring of falling groups, anybody else's as they came.
    std::span<const Type> GetListedTypes() const { return std::span( m_aeOrder ).first( m_uNumListed ); }

private:
    static bool Has( Type eType, Info::Flag eFlag ) { return GetInfo( eType ).m_uFlags & eFlag; }

    void AddToList( Type eType );
    void RemoveFromList( Type eType, bool bForce );
    size_t FindInsertPosition( Type eType ) const;
    Type FindFirstHeld( Tovak_Item_List eList ) const;
    Type FindNeighbour( Type eType, Tovak_Item_List eList, bool bForward ) const;

    void WriteData( Mireo_RecordCursor& xRecord ) const;
    void ReadData( Mireo_RecordCursor& xRecord );
    void RestoreItem( const Tovak_ItemRecord& xItem );

    Tovak_Weapon_System& m_xWeaponSystem;
    std::array<uint16_t, TOVAK_NUMBER_OF_ITEM_TYPES> m_ausNumbers = {};
    std::array<std::unique_ptr<Tovak_Inventory_Item>, TOVAK_NUMBER_OF_ITEM_TYPES> m_apxItems;
    std::array<bool, TOVAK_NUMBER_OF_ITEM_TYPES> m_abListed = {};
    std::array<Type, TOVAK_NUMBER_OF_ITEM_TYPES> m_aeOrder = {};
    size_t m_uNumListed = 0;
    std::array<Type, TOVAK_NUM_INVENTORY_PTRS> m_aePointers = {};
};
