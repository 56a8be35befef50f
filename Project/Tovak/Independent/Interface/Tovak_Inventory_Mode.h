#pragma once

// Turns a local player's item and weapon keys into choices of his weapon system, which tells the server: the menu of items,
// arming and using one, a bomb's fuse, and changing weapons. The menu is never open while an item is armed.

#include "Weapons/Tovak_Item_Type.h"

class Tovak_PlayerEntity;
class Tovak_Weapon_System_Client;
enum Tovak_Inventory_Ptr : int;

class Tovak_Inventory_Mode
{
public:
    static constexpr float DEFAULT_FUSE_SECONDS = 600.0f;

    explicit Tovak_Inventory_Mode( Tovak_PlayerEntity& xOwner ) : m_pxOwner( &xOwner ) {}

    void Reset() { *this = Tovak_Inventory_Mode( *m_pxOwner ); }
    void SetState( bool bMenuOpen, bool bArmed, float fFuseSeconds ); // from a saved game; checks them

    void Update(); // once a frame

    void OpenMenu();
    void Arm();
    void Close( bool bRearm = false ); // and back to a weapon; or, with bRearm, an item that he has in his hands stays armed
    void TakeAtOnce( Tovak_Item_Type eType ); // if he carries it: no time is spent on putting away and taking out
    void ReadyItem( Tovak_Item_Type eType );
    void QueueEquip( Tovak_Item_Type eType ); // to be taken out as soon as his hands are empty
    void PutAway();                           // when he dies
    void RestoreHeld();                       // when he lives again

    static bool IsArmable( Tovak_Item_Type eType );

    bool IsOpen() const { return m_bMenuOpen || m_bArmed; }
    bool IsMenuOpen() const { return m_bMenuOpen; }
    bool IsArmed() const { return m_bArmed; }
    bool IsSwitchDelayActive() const { return m_fSwitchDelay != 0.0f; }
    bool IsReadying() const { return m_eReadyingType != TOVAK_ITEM_NULL; }
    float GetFuseTime() const { return m_fFuseTime; }

private:
    void UpdateReadying();
    void NoteChangedItems();
    Tovak_Item_Type HandleQuickKeys(); // the weapon that he asks for by its own key
    void HandleItemKeys( bool bUseKey );
    void UpdateHands( Tovak_Item_Type eQuickSelect, Tovak_Item_Type eHeldBefore );
    void ToggleMenu();
    void ChooseFromMenu();
    bool UseChosenItem(); // false when it is nothing to use
    void HandleFuseKeys();
    void HandleMenuKeys();
    void HandleWeaponKeys( Tovak_Item_Type eQuickSelect );
    void FillEmptyHands( Tovak_Item_Type eHeldBefore );

    void ShowMenu();
    void HideMenu();
    void SelectWeapon( Tovak_Item_Type eType );

    Tovak_Weapon_System_Client* GetWeapons() const; // null between two games
    Tovak_Item_Type GetChosen( Tovak_Inventory_Ptr ePointer ) const;

    Tovak_PlayerEntity* m_pxOwner;
    bool m_bMenuOpen = false;
    bool m_bArmed = false;
    float m_fSwitchDelay = 0.0f;
    float m_fFuseTime = DEFAULT_FUSE_SECONDS;
    float m_fRepeatTime = 0.0f;
    float m_fUseKeyTimer = 0.0f;

    // As last seen.
    Tovak_Item_Type m_eArmedType = TOVAK_ITEM_NULL;
    Tovak_Item_Type m_eHeldType = TOVAK_ITEM_NULL;

    Tovak_Item_Type m_ePendingType = TOVAK_ITEM_NULL;
    float m_fPendingTime = 0.0f;
    Tovak_Item_Type m_eReadyingType = TOVAK_ITEM_NULL;
    float m_fReadyingTime = 0.0f;
};
