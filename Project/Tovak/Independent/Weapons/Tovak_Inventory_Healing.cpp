/*
 * Heals the owner through the object's damage call with a negative amount, and returns true only
 * after healing, so that a refused item doesn't count as used up.
 */
#include "Weapons/Tovak_Inventory_Healing.h"

#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Sound/Tovak_Sound.h"
#include "Weapons/Tovak_Weapon_System.h"

static constexpr float HEALING_FULL_HEALTH = 100.0f;
static constexpr float HEALING_BY_BANDAGE = 25.0f;
static constexpr int HEALING_SOUND = 5308;

bool Tovak_Inventory_Healing::Use()
{
    if ( !MIREO_VERIFY( m_xParent.IsOnServer(), "Server only!" ) )
        return false;

    Tovak_ServerEntity_PhysicalObject* const pxObject = Tovak_ServerEntity_PhysicalObject::FindByGuid( m_xParent.GetOwnerGuid() );
    if ( !MIREO_VERIFY( pxObject, "Couldn't find object" ) || pxObject->IsDestroyed() ||
         pxObject->GetHealth() >= HEALING_FULL_HEALTH )
        return false;

    const float fMissing = HEALING_FULL_HEALTH - pxObject->GetHealth();
    // At 40 health a bandage passes -25 and a kit -60; at 90 both pass -10, so neither asks for
    // more than is missing.
    pxObject->ApplyDamage( m_eType == TOVAK_ITEM_BANDAGE ? -std::min( fMissing, HEALING_BY_BANDAGE ) : -fMissing );
    pxObject->SendPlaySound( HEALING_SOUND, 1.0f, 3.0f, 10.0f, TOVAK_SOUND_RANGE_BODIES );
    return true;
}
