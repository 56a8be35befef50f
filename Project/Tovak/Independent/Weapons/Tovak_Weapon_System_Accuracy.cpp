/*
 * Turns the exact direction of a shot into the one it takes, by a random spread and, for the
 * throws and rockets of those who aren't players, by a pitch that makes up for the fall.
 * ApplyAccuracy is the way in: it gets the spread from ModifyAccuracy, which the client's class
 * overrides, and hands such throws on to AimThrow. The direction is changed in place; a returned
 * speed is the launch speed worked out for a throw.
 */
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Tovak_Random.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Game/Tovak_Game_Mode.h"
#include "Weapons/Tovak_Throw.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
constexpr float AIM_GRAVITY = 9.81f;
constexpr float AIM_MISS_SPREAD = 0.05f;      // radians more, when a miss is asked for
constexpr float AIM_VERTICAL_SHARE = 0.66f;   // of the horizontal spread
constexpr float AIM_BLIND_THROW_PITCH = 0.2f; // radians, without a target
constexpr float AIM_MAX_LOB_SINE = 0.342f;    // of twice the lob: 10 degrees

struct ThrowSkill
{
    float m_fSpreadFactor;
    float m_fSpeedErrorFactor;
};
constexpr ThrowSkill s_axThrowSkillOfLevel[] = { { 3.0f, 1.2f }, { 2.5f, 1.0f }, { 1.75f, 0.85f }, { 1.0f, 0.75f } };
constexpr float AIM_THROW_SPREAD_FACTOR = 3.0f;

// Without options the level is -1, so the check fails before the table is read, and both factors
// are 1.
ThrowSkill GetThrowSkill()
{
    const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
    const int iLevel = pxOptions ? pxOptions->m_iAILevel : -1;
    if ( !MIREO_VERIFY( iLevel >= 0 && iLevel < std::ssize( s_axThrowSkillOfLevel ), "Unrecognised difficulty setting" ) )
        return { 1.0f, 1.0f };
    return s_axThrowSkillOfLevel[iLevel];
}

// A positive pitch raises it.
void Spread( Mireo_Vector_3& xDirection, float fRadius, float fPitch = 0.0f )
{
    if ( fRadius == 0.0f && fPitch == 0.0f )
        return;

    Mireo_Euler_3 xAngles = Mireo_Euler_3::FromMatrix( Mireo_Platform_Maths::MatrixFromDirection( xDirection ) );
    if ( fRadius != 0.0f )
    {
        const float fOffset = fRadius * Tovak_Random::GetFloat();
        const float fAround = Mireo_Maths::Deg360 * Tovak_Random::GetFloat();
        xAngles.y += fOffset * std::cos( fAround );
        xAngles.x += AIM_VERTICAL_SHARE * fOffset * std::sin( fAround );
    }
    xAngles.x += fPitch;
    xDirection = xAngles.ToMatrix().GetColumn( 2 );
}
}

float Tovak_Weapon_System::ModifyAccuracy( float fAccuracy ) const
{
    return m_bMissRequested ? fAccuracy + AIM_MISS_SPREAD : fAccuracy;
}

std::optional<float> Tovak_Weapon_System::ApplyAccuracy( Mireo_Vector_3& xDirection, const Tovak_Weapon& xWeapon ) const
{
    const float fAccuracy = ModifyAccuracy( xWeapon.GetAccuracy() );
    if ( !IsPlayer() && xWeapon.IsThrowable() )
        return AimThrow( xDirection, xWeapon, fAccuracy );

    // A rocket without a target gets no lob: GetRocketLob would report an error for it.
    const bool bLob =
        !IsPlayer() && Tovak_Inventory::IsRocketLauncher( xWeapon.GetType() ) && m_uTarget != MIREO_GUID_UNREGISTERED;
    Spread( xDirection, fAccuracy, bLob ? GetRocketLob( xWeapon ) : 0.0f );
    return std::nullopt;
}

std::optional<float> Tovak_Weapon_System::AimThrow( Mireo_Vector_3& xDirection, const Tovak_Weapon& xWeapon,
                                                    float fAccuracy ) const
{
    const ThrowSkill xSkill = GetThrowSkill();
    // At level 0 this is 3 * 3 = 9 times the accuracy, at level 3 only 3 times. A requested miss
    // is already in the accuracy, so at level 0 its 0.05 grows to 0.45 radians.
    const float fSpread = fAccuracy * xSkill.m_fSpreadFactor * AIM_THROW_SPREAD_FACTOR;
    const float fDraw = Mireo_Maths::RandomFloatInRange( -1.0f, 1.0f );
    // Throws err farther upwards than downwards: at level 0 a draw of -1 gives -0.12 and a draw of
    // 1 gives 0.24, so the speed lies between 0.88 and 1.24 times the right one.
    const float fSpeedError = ( fDraw < 0.0f ? 0.1f : 0.2f ) * fDraw * xSkill.m_fSpeedErrorFactor;

    const Tovak_ServerEntity_PhysicalObject* const pxTarget = Tovak_ServerEntity_PhysicalObject::FindByGuid( m_uTarget );
    if ( !m_xTargetPosition && !pxTarget )
    {
        Spread( xDirection, fSpread, AIM_BLIND_THROW_PITCH );
        return std::nullopt;
    }

    const Mireo_Vector_3 xWay = ( m_xTargetPosition ? *m_xTargetPosition : pxTarget->GetPosition() ) - m_xMuzzlePosition;
    const Tovak_Throw xThrow( xWay, xWeapon.GetLaunchSpeed() );
    Spread( xDirection, fSpread, xThrow.GetPitch() );
    return xThrow.GetSpeed() ? std::optional( ( 1.0f + fSpeedError ) * *xThrow.GetSpeed() ) : std::nullopt;
}

float Tovak_Weapon_System::GetRocketLob( const Tovak_Weapon& xWeapon ) const
{
    const Tovak_ServerEntity_PhysicalObject* const pxTarget = Tovak_ServerEntity_PhysicalObject::FindByGuid( m_uTarget );
    if ( !MIREO_VERIFY( pxTarget, "The rocket launcher has no target" ) )
        return 0.0f;

    const float fDistance = ( pxTarget->GetTargetPosition() - m_xMuzzlePosition ).Magnitude();
    const float fSpeed = xWeapon.GetLaunchSpeed();
    // On level ground a shot carries speed² * sin(2 * pitch) / gravity, solved here for the pitch.
    // At 30 metres and 30 metres a second the sine is 0.327 and the lob 9.5 degrees. The cap also
    // keeps the argument of asin within its domain.
    return std::asin( std::min( fDistance * AIM_GRAVITY / ( fSpeed * fSpeed ), AIM_MAX_LOB_SINE ) ) / 2.0f;
}
