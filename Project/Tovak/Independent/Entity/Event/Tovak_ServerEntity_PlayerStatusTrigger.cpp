/*
 * Asks at each Process, while the trigger watches, whether at least one player meets the chosen
 * test, and hands the answer to Watch, which fires only when it changes. A second player who meets
 * the test while the first still does therefore brings no new firing. The test decides whether the
 * item, the value or neither counts.
 */
#include "Entity/Event/Tovak_ServerEntity_PlayerStatusTrigger.h"

#include "Entity/Player/Tovak_PlayerEntity.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Game/Tovak_Game_Core.h"
#include "Game/Tovak_Game_Mode.h"
#include "LoadAndSave/Tovak_Core_Save_Data.h"
#include "Weapons/Tovak_Weapon_System.h"

Tovak_ServerEntity_PlayerStatusTrigger::Tovak_ServerEntity_PlayerStatusTrigger( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_WatchingTrigger( bActive )
{
    m_usClassification = TovakEntityClass_PlayerStatusTrigger;
}

void Tovak_ServerEntity_PlayerStatusTrigger::Fields( Mireo_RecordCursor& xRecord )
{
    Mireo_ServerEntity_Trigger::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    // The limits are the first and last tests, so one added at the end needs the upper limit
    // moved.
    Tovak_CheckedField( xRecord, m_eTest, HEALTH_BELOW, IS_UNDER_FIRE );
    Tovak_CheckedField( xRecord, m_eItem, TOVAK_ITEM_NULL, TOVAK_ITEM_DOGTAG );
    xRecord.Field( m_fValue );
    FlagFields( xRecord );
}

void Tovak_ServerEntity_PlayerStatusTrigger::Process()
{
    if ( IsWatching() )
        Watch( Tovak_ServerEntity_Player::s_xPlayerList.FindIf( [&]( auto& xPlayer ) { return IsMetBy( xPlayer ); } ) );
}

bool Tovak_ServerEntity_PlayerStatusTrigger::IsMetBy( Tovak_ServerEntity_Player& xPlayer ) const
{
    // An inactive player meets no test, not even HAS_SAVED, which asks nothing else of him.
    if ( xPlayer.IsInactive() )
        return false;

    const Tovak_Weapon_System* const pxWeapons = xPlayer.GetWeaponSystem();
    switch ( m_eTest )
    {
    // Strict, as is HEALTH_ABOVE: with a value of 50, a health of exactly 50 meets neither.
    case HEALTH_BELOW: return xPlayer.GetHealth() < m_fValue;
    // Equality is enough here: a value of 3 is met by 3 pieces. Without a weapon system the answer
    // is no, even for a value of 0.
    case CARRIES_AT_LEAST: return pxWeapons && static_cast<float>( pxWeapons->GetInventory().GetNumber( m_eItem ) ) >= m_fValue;
    // The value holds the number of a posture, so a fraction such as 1.5 matches none.
    case POSTURE_IS: return static_cast<float>( xPlayer.GetPosture() ) == m_fValue;
    case HOLDS_ITEM: return pxWeapons && pxWeapons->GetHeldItemType() == m_eItem;
    case SCOPE_SWAYS: {
        const Tovak_Difficulty_Options* const pxDifficulty = Tovak_Game_Mode::GetDifficultyOptions();
        const bool bScope = xPlayer.IsFirstPerson() && !xPlayer.m_abBehaviourFlag[TOVAK_BEHAVIOUR_BINOCULARS];
        return bScope && pxDifficulty && ( pxDifficulty->m_bScopeSway || pxDifficulty->m_bHeartRate );
    }
    case IS_FASTER_THAN: return xPlayer.GetVelocity().Horizontal().Magnitude() > m_fValue;
    case HEALTH_ABOVE: return xPlayer.GetHealth() > m_fValue;
    case HAS_SAVED: return Tovak_Core_Save_Data::HasQuickSave();
    case HOLDS_BREATH:
    case IS_UNDER_FIRE: {
        // Breath and bullets are known to the player entity with the same GUID, not to the
        // server's; while there is none, the test fails.
        const Tovak_PlayerEntity* const pxLocal = Tovak_Game_Core::FindPlayerByGuid( xPlayer.GetGuid() );
        return pxLocal && ( m_eTest == HOLDS_BREATH ? pxLocal->IsHoldingBreath() : pxLocal->IsUnderFire() );
    }
    }
    return false;
}
