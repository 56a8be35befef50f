#pragma once

// Looks around a player on the server for what he could do or take. It changes nothing.

#include "Interface/Tovak_Action.h"

class Tovak_ServerEntity_Actor;
class Tovak_ServerEntity_PhysicalObject;
class Tovak_ServerEntity_PickupObject;
class Tovak_ServerEntity_Player;
class Tovak_ServerEntity_ProjectileObject;
class Tovak_Weapon_System;

class Tovak_Action_Search
{
public:
    static constexpr float REACH = 2.0f; // metres; only a scoped rifle comes from farther, to who has none

    // Height counts less, so that he reaches what lies on a table or below a ledge.
    static float GetReachDistance( const Tovak_ServerEntity_PhysicalObject& xFrom, const Tovak_ServerEntity_PhysicalObject& xTo );
    // For bodies it counts in full.
    static float GetBodyDistance( const Tovak_ServerEntity_Player& xPlayer, const Tovak_ServerEntity_Actor& xBody );
    static bool IsPresent( const Tovak_ServerEntity_PhysicalObject& xObject );          // whole, active, and not about to go
    static bool IsLyingExplosive( const Tovak_ServerEntity_ProjectileObject& xObject ); // at rest, and not placed
    static int GetCountOnBody( const Tovak_Weapon_System& xBody, Tovak_Item_Type eType );
    static int GetRoundsIn( const Tovak_ServerEntity_PickupObject& xPickup );

    explicit Tovak_Action_Search( const Tovak_ServerEntity_Player& xPlayer );

    Tovak_Action_Offer FindOffer();

    bool CanAct() const;
    bool CanTakeItems() const;
    bool CanTake( const Tovak_ServerEntity_PickupObject& xPickup ) const;

private:
    void FindAction();
    void AskDirector( uint32_t uOwner, bool bFree );
    uint32_t FindDirectorOwner( float fReach, bool bPlayersOnly ) const;
    bool FindHostageOrder();

    void SearchBodies();
    bool OfferFromBody( const Tovak_Weapon_System& xBody, uint32_t uBody );
    void SearchPickups();
    void SearchExplosives();
    void SearchDogtags();

    // Of what no wall is before; then its distance is the one to beat.
    bool IsNearest( float fDistance, const Tovak_ServerEntity_PhysicalObject& xThing );
    void OfferItem( Tovak_Action_Type eAction, uint32_t uTarget, Tovak_Item_Type eItem, Tovak_Item_Type eOther, int iRounds );
    void OfferPickup( uint32_t uTarget, Tovak_Item_Type eItem, int iRounds );

    bool CanTakeAmmo( const Tovak_ServerEntity_PickupObject& xPickup ) const;
    bool IsAllowed( const Tovak_ServerEntity_PickupObject& xPickup, Tovak_Item_Type eType ) const;
    bool IsBetterLoaded( Tovak_Item_Type eType, int iRounds ) const;
    int GetRoomFor( Tovak_Item_Type eType ) const;

    const Tovak_ServerEntity_Player& m_xPlayer;
    const Tovak_Weapon_System& m_xWeapons;
    Tovak_Action_Offer m_xOffer;
    float m_fNearest = REACH;
};
