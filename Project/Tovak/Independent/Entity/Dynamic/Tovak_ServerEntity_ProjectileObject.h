#pragma once

// The server half of whatever is thrown or launched.

#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Weapons/Tovak_Item_Type.h"

class Tovak_ServerEntity_ProjectileObject : public Tovak_ServerEntity_PhysicalObject
{
public:
    static inline Mireo_HashedList<Tovak_ServerEntity_ProjectileObject, 8> s_xProjectileList;
    static Tovak_ServerEntity_ProjectileObject* FindByGuid( uint32_t uGuid ) { return s_xProjectileList.FindObject( uGuid ); }

    // Of an explosive that is carried, or lies as a pickup.
    static void DetonateStickGrenade( const Mireo_Vector_3& xPosition, uint32_t uOwnerGuid );
    static void DetonateSmokeGrenade( const Mireo_Vector_3& xPosition, uint32_t uOwnerGuid );
    static void DetonatePineapple( const Mireo_Vector_3& xPosition, uint32_t uOwnerGuid );
    static void DetonateTBomb( const Mireo_Vector_3& xPosition, uint32_t uOwnerGuid );
    static void DetonateTNT( const Mireo_Vector_3& xPosition, uint32_t uOwnerGuid );
    static void DetonateLauncherRocket( const Mireo_Vector_3& xPosition, uint32_t uOwnerGuid );
    static void DetonateLauncherRocketReloadable( const Mireo_Vector_3& xPosition, uint32_t uOwnerGuid );

    void SetPlaced() { m_bPlaced = true; } // a trigger has claimed it: nobody can pick it up
    bool IsPlaced() const { return m_bPlaced; }
    Tovak_Item_Type GetPickupItemType() const; // of a charge that can still be picked up

private:
    bool m_bPlaced = false;
};
