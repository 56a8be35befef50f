#pragma once

// All damage is four amounts, one of each kind; what is hit resists each kind by a factor of its own.

#include <array>

enum Tovak_Damage_Type : int
{
    TOVAK_DAMAGE_IMPACT, // bullets, falls and wheels
    TOVAK_DAMAGE_BLAST,  // only this smashes glass
    TOVAK_DAMAGE_FIRE,   // and blades
    TOVAK_DAMAGE_ANTI_ARMOUR,
    TOVAK_NUM_DAMAGE_TYPES
};

using Tovak_ResistanceBlock = std::array<float, TOVAK_NUM_DAMAGE_TYPES>;

struct Tovak_DamageBlock
{
    [[nodiscard]] Tovak_DamageBlock ApplyResistance( int iResistanceType ) const; // nothing in it is negative
    [[nodiscard]] Tovak_DamageBlock operator*( float fScale ) const;

    // To put a weapon's damage together from others'. Below zero an amount harms nobody, but counts in further sums.
    [[nodiscard]] Tovak_DamageBlock operator+( const Tovak_DamageBlock& xOther ) const;
    [[nodiscard]] Tovak_DamageBlock operator-( const Tovak_DamageBlock& xOther ) const { return *this + xOther * -1.0f; }
    [[nodiscard]] Tovak_DamageBlock operator+( float fOfEachKind ) const;
    [[nodiscard]] Tovak_DamageBlock operator-( float fOfEachKind ) const { return *this + -fOfEachKind; }

    float GetTotal() const { return m_afDamage[0] + m_afDamage[1] + m_afDamage[2] + m_afDamage[3]; }

    std::array<float, TOVAK_NUM_DAMAGE_TYPES> m_afDamage = {};
};
