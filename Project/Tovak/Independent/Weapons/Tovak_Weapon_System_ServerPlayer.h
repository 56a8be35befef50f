#pragma once

// The weapon system of a player's body on the server. It owns what he carries and tells his machine of every gain; his machine
// tells it of every shot, use and drop. All that it is told is checked: what can't be true is reported, and changes nothing.

#include "Network/Tovak_Peer_Judge.h"
#include "Weapons/Tovak_Weapon_System_Server.h"

class Mireo_Message;

class Tovak_Weapon_System_ServerPlayer : public Tovak_Weapon_System_Server
{
public:
    explicit Tovak_Weapon_System_ServerPlayer( uint32_t uOwner ) : Tovak_Weapon_System_Server( uOwner ), m_xJudge( uOwner ) {}

    void Reset() override;
    void Update() override;

    // The next Update sends his machine the whole inventory, as the first does; until then additions are not sent.
    void RequestInventorySync() { m_bInventorySyncPending = true; }

    void AddItems( Type eType, uint32_t uNumber, Tovak_Item_Placement ePlacement = TOVAK_PLACEMENT_NONE,
                   int iLoadedRounds = 0 ) override;
    void SendDogtagPickup() const; // only for his HUD
    void Reserve( Type eType );    // for half a second one of them is not shown on his body

    void HandleFireMessage( const Mireo_Message* pxMessage );       // TOVAK_MSG_FIRE
    void HandleDropMessage( const Mireo_Message* pxMessage );       // TOVAK_MSG_DROP_ITEM
    void HandleItemActionMessage( const Mireo_Message* pxMessage ); // TOVAK_MSG_ITEM_ACTION

    void Fire() override { MarkAutomaticFire(); } // his shots come as messages

    bool IsPlayer() const override { return true; }
    bool IsTriggerHeld() const override;
    bool IsKeptLowered() const override { return m_bKeepLowered; }
    bool CanReload() const override;
    bool IsReserved( Type eType ) const override;
    const Tovak_Peer_Judge& GetJudge() const { return m_xJudge; }

    bool m_bKeepLowered = false; // what he is putting down stays in his hands

protected:
    void OnBurstEnded() override;
    bool CanSwapSlung() const override;
    void UpdateSwapTimer( bool bReset ) override;

private:
    static constexpr float WORLD_LIMIT = 100000.0f; // metres: what a peer puts beyond is refused before it is computed with

    static bool CheckMessage( const Mireo_Message* pxMessage, uint16_t usMsgID );
    static bool IsPlaceInWorld( const Mireo_Vector_3& xPosition ) { return xPosition.Magnitude() < WORLD_LIMIT; }

    void SendInventory() const;
    bool TakeDropPermit( Type eType );
    int TakeRoundsForDrop( Type eType, int iClaimed );

    // Tovak_Weapon_System_ServerPlayer_Shot.cpp
    static bool CheckShot( Tovak_Weapon_Message& xShot );
    Tovak_Weapon* TakeWeaponForShot( Type eType );
    bool CountShotForClients( Type eType );
    void ReplayBullet( const Tovak_Weapon_Message& xShot, const Tovak_Weapon& xWeapon );
    void SendNearMissNotice( const Tovak_Weapon_Message& xShot ) const;

    Tovak_Peer_Judge m_xJudge;
    bool m_bInventorySyncPending = true;
    Type m_eReservedType = TOVAK_ITEM_NULL;
    float m_fReserveTimer = 0.0f; // seconds left
    float m_fSwapTimer = 0.0f;    // seconds for which a slung weapon has waited to be taken out again
    int m_iShotCounter = 0;       // within a burst

    // A drop comes first, and then the item action that pays for it.
    std::array<uint16_t, TOVAK_NUMBER_OF_ITEM_TYPES> m_ausUnpaidDrops = {};
    int m_iSpentLaunchers = 0; // fired, and not yet thrown away
};
