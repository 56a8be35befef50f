/*
 * Damages what is in a box at intervals. Process runs a countdown while the source is active and
 * then calls Fire, which goes through the game objects and applies the chosen block to those that
 * qualify. Fire leaves the countdown alone, so an extra call does not put off the next regular
 * one.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_DamageSource.h"

#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_System.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Game/Tovak_Game_Mode.h"

namespace
{
constexpr float DAMAGE_SOURCE_SHORTEST_NETWORK_PERIOD = 1.0f; // seconds; there damage is cut to whole numbers
}

Tovak_ServerEntity_DamageSource::Tovak_ServerEntity_DamageSource( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event_Volume( bActive )
{
    m_usClassification = TovakEntityClass_DamageSource;
}

void Tovak_ServerEntity_DamageSource::VolumeFields( Mireo_RecordCursor& xRecord, uint32_t /*uVersion*/ )
{
    Tovak_CheckedField( xRecord, m_eBlock, TOVAK_BLOCK_NONE, TOVAK_BLOCK_CRUSH );
    Tovak_NonNegativeField( xRecord, m_fPeriod );
    xRecord.Field( m_fSecondsLeft );
}

void Tovak_ServerEntity_DamageSource::Process()
{
    // The order of the tests matters: an inactive source returns before the subtraction, so its
    // countdown stands still and later goes on from there.
    if ( !m_bActive || IsMarkedForDeletion() || ( m_fSecondsLeft -= Mireo_Timers::GetGameFrameTime() ) > 0.0f )
        return;

    // The countdown is set afresh, so an overrun is not carried over and a frame sees at most one
    // regular round. A period of 0.25 stays so in a local game but becomes 1 in a network game; 0
    // means every frame locally.
    m_fSecondsLeft = std::max( m_fPeriod, Tovak_Game_Mode::IsGameNetworked() ? DAMAGE_SOURCE_SHORTEST_NETWORK_PERIOD : 0.0f );
    Fire();
}

bool Tovak_ServerEntity_DamageSource::Fire()
{
    Tovak_ServerEntity_PhysicalObject::s_xGameObjectList.ForEach( [&]( const Tovak_ServerEntity_PhysicalObject& xObject ) {
        if ( !m_xBox.ContainsPoint( xObject.GetPosition() ) || !xObject.IsSolid() || xObject.IsInactive() )
            return;

        // Y grows downwards, so this direction points up.
        const Tovak_ImpactData xImpact = { .m_xPosition = xObject.GetTargetPosition(),
                                           .m_xDirection = { 0.0f, -1.0f, 0.0f },
                                           .m_usFlags = TOVAK_IMPACT_FIRE | TOVAK_IMPACT_QUIET | TOVAK_IMPACT_NO_DECAL };
        Tovak_Damage_System::ApplyDamage( Tovak_DamageBlock_System::GetDamageBlock( m_eBlock ), xImpact, xObject.GetGuid(),
                                          xObject.GetPosition() );
    } );
    return true;
}
