/*
 * Settles whom a soldier fights, and writes the result into his AI system as the target record. A
 * team's order overrides his own judgement; otherwise a fresh target in sight is held for a while,
 * and after that the memory weighs the candidates by the parameters built here. The stopwatch runs
 * from the last change of target and is what keeps him from wavering.
 */
#include "Ai/Tovak_AI_TargetSelection.h"

#include "Ai/Tovak_AI_Mind.h"

namespace
{
constexpr float SELECTION_PLAYER_WEIGHT = 20.0f;
constexpr float SELECTION_LAST_ATTACKER_WEIGHT = 50.0f;
constexpr float SELECTION_CURRENT_TARGET_WEIGHT = 30.0f;
constexpr float SELECTION_IN_FRONT_WEIGHT = 20.0f;
}

void Tovak_AI_TargetSelection::Update()
{
    const Tovak_ServerEntity_BadGuy* const pxSoldier = Tovak_ServerEntity_BadGuy::FindByGuid( m_uOwnerGuid );
    if ( !pxSoldier )
        return;

    Tovak_AI_System& xSystem = *pxSoldier->GetAISystem();
    Tovak_AI_Memory& xMemory = *xSystem.GetMemory();
    Tovak_AI_MemoryRecord xChosen;
    if ( pxSoldier->IsUnderTeamOrders() )
    {
        // GetTargetGuid gives the ordered target here, so the record is what he himself remembers
        // of that enemy. The stopwatch is not touched.
        xMemory.GetActorRecord( xSystem.GetTargetGuid(), xChosen );
        return xSystem.SetTargetRecord( xChosen );
    }

    const Tovak_AI_MemoryRecord& xTarget = xSystem.GetTargetRecord();
    // Within the hold time a better candidate is not even looked for, unless this one has stopped
    // being an enemy, by dying for instance.
    if ( xTarget.IsEnemyInSight() && m_xSinceChange.GetSeconds() < Tovak_AI_Tuning::TARGET_HOLD_SECONDS )
    {
        const Tovak_ServerEntity_Actor* const pxTarget = Tovak_ServerEntity_Actor::FindByGuid( xTarget.m_uGuid );
        if ( pxTarget && xSystem.IsEnemy( *pxTarget ) )
            return;
    }

    Tovak_AI_TargetParams xParams = GetSoldierParams();
    // One who is not alerted yet does not go after an enemy he merely remembers.
    xParams.m_bAllowRemembered = pxSoldier->m_eAIAliveState == BADGUY_AI_ALIVE_STATE_ALERTED;
    xParams.m_uCurrentTarget = xTarget.m_uGuid;
    xParams.m_fCurrentTargetWeight = SELECTION_CURRENT_TARGET_WEIGHT;
    xParams.m_fInFrontWeight = SELECTION_IN_FRONT_WEIGHT;

    bool bVisible = false;
    // An unseen enemy is given up once the record is older than m_fAITuneN; one in sight is kept
    // whatever its age.
    if ( xMemory.ChooseBestTarget( xParams, bVisible, xChosen ) && !bVisible && xChosen.GetAge() > pxSoldier->m_fAITuneN )
        xChosen.Reset();

    // xTarget refers to the system's own record, so this comparison has to come before
    // SetTargetRecord, or the two guids would be equal at every call.
    if ( xChosen.m_uGuid != xTarget.m_uGuid )
        m_xSinceChange.Restart();
    xSystem.SetTargetRecord( xChosen );
}

Tovak_AI_TargetParams Tovak_AI_TargetSelection::GetSoldierParams() const
{
    const Tovak_ServerEntity_Actor* const pxOwner = Tovak_ServerEntity_Actor::FindByGuid( m_uOwnerGuid );
    const bool bHasLauncher = pxOwner && Tovak_AI_WeaponSelection::FindLauncher( *pxOwner ) != TOVAK_ITEM_NULL;
    // Zero leaves tanks open to choice without favouring them. If the owner is not found he counts
    // as having no launcher. Update adds the weights for the current target and for what is in
    // front.
    return { .m_fTankWeight = bHasLauncher ? 0.0f : Tovak_AI_TargetParams::NEVER,
             .m_fPlayerWeight = SELECTION_PLAYER_WEIGHT,
             .m_fLastAttackerWeight = SELECTION_LAST_ATTACKER_WEIGHT };
}
