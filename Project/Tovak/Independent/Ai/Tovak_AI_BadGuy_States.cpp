// The soldier's states of mind are parts of his Tovak_AI_Mind.

#include "Ai/Tovak_AI_Mind.h"

void Tovak_ServerEntity_BadGuy::EnterIdle()
{
    GetAISystem()->GetMind()->m_xIdle.Enter();
}

void Tovak_ServerEntity_BadGuy::EnterSuspicious()
{
    GetAISystem()->GetMind()->m_xSuspicious.Enter();
}

void Tovak_ServerEntity_BadGuy::EnterAlerted()
{
    GetAISystem()->GetMind()->m_xAlerted.Enter();
}

void Tovak_ServerEntity_BadGuy::EnterAlertedState( Tovak_BadGuyAIAlertedState eState )
{
    // A sub-state has meaning only within the alerted state, so the request is dropped when
    // m_eAIAliveState is any other; EnterAlerted() has to come first.
    if ( MIREO_VERIFY( m_eAIAliveState == BADGUY_AI_ALIVE_STATE_ALERTED, "Incorrect state" ) )
        GetAISystem()->GetMind()->m_xAlerted.EnterSubState( eState );
}

void Tovak_ServerEntity_BadGuy::EnterFollowingGoal()
{
    GetAISystem()->GetMind()->m_xGoal.Enter();
}

void Tovak_ServerEntity_BadGuy::EnterTakenHostage( uint32_t uCaptorGuid )
{
    GetAISystem()->GetMind()->m_xHostage.Enter( uCaptorGuid );
}

void Tovak_ServerEntity_BadGuy::EndHostage()
{
    GetAISystem()->GetMind()->m_xHostage.End();
}

void Tovak_ServerEntity_BadGuy::UpdateSuspicious()
{
    GetAISystem()->GetMind()->m_xSuspicious.Update();
}

void Tovak_ServerEntity_BadGuy::UpdateAlerted()
{
    GetAISystem()->GetMind()->m_xAlerted.Update();
}

void Tovak_ServerEntity_BadGuy::UpdateFollowingGoal()
{
    GetAISystem()->GetMind()->m_xGoal.Update();
}

void Tovak_ServerEntity_BadGuy::UpdateHostage()
{
    GetAISystem()->GetMind()->m_xHostage.Update();
}

void Tovak_ServerEntity_BadGuy::OnTakenHostage()
{
    GetAISystem()->GetMind()->m_xHostage.WatchCaptor();
}

// Asking with true is not enough: the cover part grants it only while he holds a spot and stands
// within 2 m of it. Otherwise he counts as out of cover and stops leaning.
void Tovak_ServerEntity_BadGuy::SetInCover( bool bInCover )
{
    GetAISystem()->GetCover()->SetInCover( bInCover );
}

// Gives up the spot itself and any claim on its fire point, so that others may be sent there.
// SetInCover( false ) merely ends his being in it, and the spot stays his.
void Tovak_ServerEntity_BadGuy::LeaveCover()
{
    GetAISystem()->GetCover()->Release();
}
