#include "Ai/Tovak_AI_FidgetSystem.h"

#include "Ai/Tovak_AI_Mind.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Entity/Dynamic/Human/Tovak_ClientEntity_Human.h"
#include "Weapons/Tovak_Inventory.h"

namespace
{
namespace Tuning = Tovak_AI_Tuning;

constexpr int FIDGET_ONE_TURN_IN = 2;

struct FidgetTimer
{
    float m_fSeconds = 0.0f;
    bool m_bDue = false; // for one frame
};
FidgetTimer s_axFidgetTimers[std::size( Tuning::FIDGET_PERIOD_SECONDS )];
}

void Tovak_AI_FidgetSystem::Update()
{
    for ( size_t uTimer = 0; uTimer < std::size( s_axFidgetTimers ); ++uTimer )
    {
        FidgetTimer& xTimer = s_axFidgetTimers[uTimer];
        xTimer.m_fSeconds += Mireo_Timers::GetGameFrameTime();
        xTimer.m_bDue = xTimer.m_fSeconds >= Tuning::FIDGET_PERIOD_SECONDS[uTimer];
        if ( xTimer.m_bDue )
            xTimer.m_fSeconds = 0.0f;
    }
}

void Tovak_AI_FidgetSystem::UpdateSoldier()
{
    Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    if ( m_eAnim != TOVAK_ANIM_NULL && m_eAnim == xSoldier.m_eRequestedAnim )
    {
        const Tovak_ClientEntity_Human* const pxBody = xSoldier.GetClientHuman();
        const bool bPlayed = pxBody && pxBody->GetPrimaryAnim() == m_eAnim && !Tovak_Animation_Table::IsAnimLooped( m_eAnim ) &&
                             pxBody->IsPrimaryAnimFinished();
        if ( bPlayed || m_xLimit.IsOver() )
            m_eAnim = xSoldier.m_eRequestedAnim = TOVAK_ANIM_NULL;
    }
    else if ( s_axFidgetTimers[xSoldier.GetGuid() % std::size( s_axFidgetTimers )].m_bDue && IsAtLeisure() &&
              Mireo_Maths::RandomIntInRange( 1, FIDGET_ONE_TURN_IN ) == 1 )
    {
        Play( ChooseFidget(), Tuning::FIDGET_LONGEST_SECONDS );
    }
    else if ( !GetMovement().IsMoving() && Tovak_Animation_Table::IsFidgetAnim( xSoldier.m_eRequestedAnim ) )
    {
        Play( xSoldier.m_eRequestedAnim, Tuning::FIDGET_LONGEST_SECONDS ); // from a saved game
    }
}

void Tovak_AI_FidgetSystem::Play( int eAnim, float fLongestSeconds )
{
    m_eAnim = GetSoldier().m_eRequestedAnim = eAnim;
    m_xLimit.Start( fLongestSeconds );
}

bool Tovak_AI_FidgetSystem::IsAtLeisure() const
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    return xSoldier.m_eAIAliveState == BADGUY_AI_ALIVE_STATE_IDLE && !GetMind().IsOnGuard() &&
           xSoldier.m_eRequestedAnim == TOVAK_ANIM_NULL && !xSoldier.IsLocked() &&
           xSoldier.GetPosture() != TOVAK_HUMAN_POSTURE_PRONE && xSoldier.m_xSavedVector == Mireo_Vector_3{} &&
           xSoldier.GetClientHuman() &&
           ( !GetMovement().IsMoving() || GetMovement().GetCountdown() > Tuning::FIDGET_LONGEST_SECONDS / 2 );
}

int Tovak_AI_FidgetSystem::ChooseFidget() const
{
    const Tovak_ServerEntity_BadGuy& xSoldier = GetSoldier();
    if ( xSoldier.m_abBehaviourFlag[TOVAK_BEHAVIOUR_SENTRY] && xSoldier.GetPosture() == TOVAK_HUMAN_POSTURE_STAND &&
         Tovak_Inventory::IsAutomaticGun( xSoldier.GetEquippedItemType() ) )
        return Mireo_Maths::RandomIntInRange( TOVAK_ANIM_STAND_MACH_SENTRYFIDGET_F1, TOVAK_ANIM_STAND_MACH_SENTRYFIDGET_F3 );

    const int eFidget = xSoldier.GetHumanAnim( TOVAK_ANIMTYPE_FIDGET, 0 );
    return eFidget == TOVAK_ANIM_NULL ? eFidget : Tovak_Animation_Table::GetRandomEquivalent( eFidget );
}
