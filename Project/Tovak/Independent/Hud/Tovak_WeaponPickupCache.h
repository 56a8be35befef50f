#pragma once

// What a local player has just picked up, for the list on his HUD. Things of one kind that arrive together make one entry and one
// sound, and a gun is shown as the rounds that it brought. When it is full, the entry nearest to its end makes room.

#include "Weapons/Tovak_Item_Type.h"

#include <array>
#include <optional>

struct Tovak_WeaponPickupCache_Entry
{
    static constexpr float LIFE = 15.0f;        // seconds
    static constexpr float HIDDEN_TIME = 0.15f; // at first, while more of its kind may come

    float GetFraction() const { return m_fTimeLeft / LIFE; }
    bool IsHidden() const { return LIFE - m_fTimeLeft < HIDDEN_TIME; }
    bool IsExpired() const { return m_fTimeLeft <= 0.0f; }

    Tovak_Item_Type m_eType = TOVAK_ITEM_NULL;
    int m_iCount = 0;
    float m_fTimeLeft = LIFE;
};

class Tovak_WeaponPickupCache
{
public:
    using Slots = std::array<std::optional<Tovak_WeaponPickupCache_Entry>, 10>;

    void Clear() { *this = {}; }
    void Update();
    void Add( Tovak_Item_Type eType, int iCount, int iLoadedRounds ); // the rounds may be TOVAK_FULL_MAGAZINE

    const Slots& GetSlots() const { return m_axSlots; }

private:
    std::optional<Tovak_WeaponPickupCache_Entry>& ChooseSlot();

    Slots m_axSlots;
    float m_fSoundCooldown = 0.0f; // seconds left
};
