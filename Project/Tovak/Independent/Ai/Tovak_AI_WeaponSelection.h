#pragma once

// Which of his weapons a soldier takes in hand, and when he reloads. While all is calm he keeps what he holds.

#include "Ai/Tovak_AI_Part.h"
#include "Weapons/Tovak_Item_Type.h"

class Tovak_ServerEntity_Actor;

class Tovak_AI_WeaponSelection : public Tovak_AI_Part
{
public:
    using Tovak_AI_Part::Tovak_AI_Part;

    void Update();
    void ChooseWeapon(); // again, for his items have changed

    bool HasVantarRifle() const;  // he carries a rifle with a scope
    bool IsFiringAllowed() const; // he has a weapon, and ammunition for it
    float GetUsefulRange() const; // metres, of what he holds

    // TOVAK_ITEM_NULL without one that is ready for use.
    static Tovak_Item_Type FindLauncher( const Tovak_ServerEntity_Actor& xActor );
    Tovak_Item_Type FindGrenade() const;

private:
    Tovak_Item_Type FindGun() const; // the best for his present target
    Tovak_Item_Type FindWantedItem() const;
    void ReloadIfDue() const;
};
