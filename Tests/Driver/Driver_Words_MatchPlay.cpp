// What decides a match, on the host and without the skill of a marksman.

#include "Driver/Driver.h"

#include "Damage/Tovak_Damage_System.h"
#include "Driver/Driver_Things.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"

// The shooter is only named as the attacker: he needs no weapon, aim or line of sight.
DRIVER_WORD( "strike", "SHOOTER NAME", "on the host: a bullet of that player's that is sure to kill" )
{
    constexpr float SURELY_DEADLY = 1000.0f;
    // The two statements take their words in turn, so the shooter has to be named before the
    // target.
    const uint32_t uShooter = Driver_Thing::Find( xArguments.Word() ).m_uGuid;
    const uint32_t uTarget = Driver_Thing::Find( xArguments.Word() ).m_uGuid;
    const auto* const pxTarget = Tovak_ServerEntity_PhysicalObject::FindByGuid( uTarget );
    if ( !pxTarget )
        throw Driver_Failure( "it is not on this machine" );

    // Normal and direction are opposite, as when a bullet meets a surface head on, whatever way
    // the target faces.
    const Tovak_ImpactData xImpact = { .m_xPosition = pxTarget->GetTargetPosition(),
                                       .m_xDirection = { 0.0f, 0.0f, 1.0f },
                                       .m_xNormal = { 0.0f, 0.0f, -1.0f },
                                       .m_uAttacker = uShooter,
                                       .m_usFlags = TOVAK_IMPACT_BULLET,
                                       .m_sBone = TOVAK_BONE_MIDDLE_SPINE,
                                       .m_eWeaponType = TOVAK_ITEM_MAUSER };
    // The last argument is a point one unit back along the path: for a target at z = 10 it has z =
    // 9.
    Tovak_Damage_System::ApplyDamage( { SURELY_DEADLY }, xImpact, uTarget, xImpact.m_xPosition - xImpact.m_xDirection );
}
