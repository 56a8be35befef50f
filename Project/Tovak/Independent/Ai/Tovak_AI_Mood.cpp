/*
 * Picks a face for the soldier from a ladder of tests, of which the first that holds decides:
 * death, pain, fear, an enemy in sight, lingering distrust.
 */
#include "Ai/Tovak_AI_Mood.h"

#include "Ai/Tovak_AI_Mind.h"

namespace
{
constexpr float MOOD_PAIN_SECONDS = 1.0f;
constexpr float MOOD_SURPRISE_SECONDS = 1.0f;
}

void Tovak_AI_Mood::Update()
{
    // Put back as long as he has no target, so it tells below how long he has had one: 0.4 s after
    // getting it he looks surprised, after 1.5 s angry.
    if ( !GetTarget().IsValid() )
        m_xSinceNoEnemy.Restart();

    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    const bool bScared =
        xSoldier.m_fTimeSinceHit < Tovak_AI_Tuning::SCARED_SECONDS || xSoldier.GetHealth() < Tovak_AI_Tuning::SCARED_HEALTH ||
        xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_HANDS_UP] || GetMind().m_xAlerted.IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_COWER );

    // The order settles conflicts: a wounded man with his hands up shows pain, not fear.
    if ( xSoldier.IsDestroyed() )
        xSoldier.SetFace( TOVAK_BEHAVIOUR_NO_FACE );
    else if ( xSoldier.IsWounded() || xSoldier.IsLimping() || xSoldier.m_fTimeSinceHit < MOOD_PAIN_SECONDS )
        xSoldier.SetFace( TOVAK_BEHAVIOUR_FACE_PAIN );
    else if ( bScared )
        xSoldier.SetFace( TOVAK_BEHAVIOUR_FACE_SCARED );
    else if ( GetTarget().IsEnemyInSight() )
        xSoldier.SetFace( m_xSinceNoEnemy.GetSeconds() < MOOD_SURPRISE_SECONDS ? TOVAK_BEHAVIOUR_FACE_SURPRISED
                                                                               : TOVAK_BEHAVIOUR_FACE_ANGRY );
    else if ( !GetMind().IsCalm() || xSoldier.m_eAIAliveState == BADGUY_AI_ALIVE_STATE_SUSPICIOUS )
        xSoldier.SetFace( TOVAK_BEHAVIOUR_FACE_SUSPICIOUS );
    else
        xSoldier.SetFace( TOVAK_BEHAVIOUR_NO_FACE );
}
