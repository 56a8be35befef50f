/*
 * Damage arithmetic on whole blocks, one kind at a time. Each method leaves its operands alone and
 * returns a new block; subtraction is built in the header from the scaling and the sum here.
 */
#include "Damage/Tovak_DamageBlock.h"

#include "Damage/Tovak_DamageBlock_System.h"

#include <algorithm>
#include <functional>

Tovak_DamageBlock Tovak_DamageBlock::ApplyResistance( int iResistanceType ) const
{
    const Tovak_ResistanceBlock& afResistance = Tovak_DamageBlock_System::GetResistanceBlock( iResistanceType );
    Tovak_DamageBlock xResisted;
    // Negative amounts become zero before the factor, so they can't offset another kind in the
    // total. A shell of 60, 35, 0, 60 against a tank's 0, 0.16, 0, 1 leaves 0, 5.6, 0, 60.
    for ( int iType = 0; iType < TOVAK_NUM_DAMAGE_TYPES; ++iType )
        xResisted.m_afDamage[iType] = std::max( m_afDamage[iType], 0.0f ) * afResistance[iType];
    return xResisted;
}

Tovak_DamageBlock Tovak_DamageBlock::operator*( float fScale ) const
{
    Tovak_DamageBlock xScaled = *this;
    for ( float& fAmount : xScaled.m_afDamage )
        fAmount *= fScale;
    return xScaled;
}

Tovak_DamageBlock Tovak_DamageBlock::operator+( const Tovak_DamageBlock& xOther ) const
{
    Tovak_DamageBlock xSum;
    std::ranges::transform( m_afDamage, xOther.m_afDamage, xSum.m_afDamage.begin(), std::plus() );
    return xSum;
}

Tovak_DamageBlock Tovak_DamageBlock::operator+( float fOfEachKind ) const
{
    Tovak_DamageBlock xRaised = *this;
    for ( float& fAmount : xRaised.m_afDamage )
        fAmount += fOfEachKind;
    return xRaised;
}
