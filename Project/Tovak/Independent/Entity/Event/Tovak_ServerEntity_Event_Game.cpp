/*
 * Runs a mission's objectives and its end on the server. The kind decides what Fire does:
 * objectives go to Complete, ends to EndMission, and the HUD icon to every player.
 * IsOpenObjective, true while an objective is neither completed nor failed, guards announcing,
 * completing and failing alike. Activating, deactivating, completing, failing and resetting each
 * ask for one update, which Update packs for the clients. An automatic completion watches the
 * other goals through IsTriggered.
 */
#include "Entity/Event/Tovak_ServerEntity_Event_Game.h"

#include "Ai/Tovak_AI_Team.h"
#include "Core/Mireo_HashID.h"
#include "Entity/Event/Tovak_Message_EventGame.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Game/Tovak_Mission_Data.h"
#include "Game/Tovak_Mission_State.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Network/Mireo_Network.h"

namespace
{
Tovak_Console_TextReference GameEvent_TellOfNew( Tovak_Goal_Kind eKind )
{
    const bool bSideTask = eKind == TOVAK_GOAL_OTHER_OBJECTIVE;
    return { .m_uTextHash = bSideTask ? Mireo_CalculateHashID( "new_side_task" ) : TOVAK_CONSOLE_HASH_NEW_OBJECTIVE,
             .m_fDuration = 5.0f,
             .m_bFadeOut = true };
}

// Null unless the object exists and is neither destroyed, wounded nor inactive, so callers need no
// further test.
const Tovak_ServerEntity_PhysicalObject* FindFighting( uint32_t uGuid )
{
    const auto* const pxObject = Tovak_ServerEntity_PhysicalObject::FindByGuid( uGuid );
    return pxObject && !pxObject->IsDestroyed() && !pxObject->IsWounded() && !pxObject->IsInactive() ? pxObject : nullptr;
}

// The guid may name a team or a single object. If it isn't a team's, the cast gives null and the
// guid is looked up as an object. Of a team the first member in list order who still fights is
// taken, so the goal moves on to the next man when he falls.
const Tovak_ServerEntity_PhysicalObject* FindQuarry( uint32_t uGuid )
{
    const auto* const pxTeam = dynamic_cast<const Tovak_AI_Team*>( Mireo_Entity_System::FindEntity( uGuid ) );
    if ( !pxTeam )
        return FindFighting( uGuid );
    for ( const uint32_t uMember : pxTeam->m_auMemberGuids )
    {
        if ( const auto* const pxMember = FindFighting( uMember ) )
            return pxMember;
    }
    return nullptr;
}

// Hidden objectives and side tasks don't count. With two shown and one completed it is false, with
// both completed true. With none shown it is false as well, or a mission would be won before its
// first objective appears.
bool AreShownObjectivesCompleted()
{
    bool bAny = false;
    for ( const Tovak_Mission_Goal* pxGoal : Tovak_Mission_Goal::GetAll() )
    {
        if ( pxGoal->m_eKind != TOVAK_GOAL_OBJECTIVE || !pxGoal->IsVisible() )
            continue;
        if ( !pxGoal->m_bCompleted )
            return false;
        bAny = true;
    }
    return bAny;
}
}

Tovak_ServerEntity_Event_Game::Tovak_ServerEntity_Event_Game( uint32_t uGuid, bool bActive, Tovak_Goal_Kind eKind, int iOrder )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive ), Tovak_Mission_Goal( eKind, iOrder )
{
    m_usClassification = TovakEntityClass_GameEvent;
}

void Tovak_ServerEntity_Event_Game::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    Tovak_CheckedField( xRecord, m_eKind, TOVAK_GOAL_NONE, TOVAK_GOAL_OBJECTIVE_GROUP );
    xRecord.Field( m_iOrder );
    Tovak_FlagWord( xRecord, { &m_bCompleted, &m_bFailed, &m_bMarkerShown, &m_bFailureEndsMission, &m_bAutomatic } );
    xRecord.Field( m_fDelay, m_uQuarryGuid );
}

void Tovak_ServerEntity_Event_Game::Update()
{
    // RequestOneUpdate is called for every kind, so those the clients aren't told of are stopped
    // here.
    if ( !ShouldSendUpdate() )
        return;

    SendMessage(
        Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, Tovak_Message_EventGame::Pack( *this ), m_usClassification ),
        MIREO_DEST_CLIENT_ENTITY );
}

bool Tovak_ServerEntity_Event_Game::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( pxMessage && pxMessage->GetMsgID() == MIREO_MSG_RESET_TRIGGER )
    {
        // Both flags must go, as either one alone keeps the objective from being open again. The
        // message still goes on to the base class.
        m_bCompleted = m_bFailed = false;
        RequestOneUpdate();
    }
    return Tovak_ServerEntity_Event::HandleMessage( pxMessage );
}

void Tovak_ServerEntity_Event_Game::Activate()
{
    RequestOneUpdate();
    // An objective that has been completed or has failed isn't announced as new, nor is one whose
    // end is already on show through another goal.
    if ( IsOpenObjective() && IsListed() && !IsShownOtherwise() )
        Tovak_ConsoleMessage_System::SendHashedRecordToAllPlayers( GameEvent_TellOfNew( m_eKind ) );
    Tovak_ServerEntity_Event::Activate();
}

// Looked up afresh at each call, so the position follows a moving quarry and falls back to the
// event's own place when nobody is left.
Mireo_Vector_3 Tovak_ServerEntity_Event_Game::GetGoalPosition() const
{
    const Tovak_ServerEntity_PhysicalObject* const pxQuarry = FindQuarry( m_uQuarryGuid );
    return pxQuarry ? pxQuarry->GetPosition() : m_xPosition;
}

// Compares pointers, so it is this very event that must be in the mission's list. One that isn't
// there is told to the players neither when shown nor when completed.
bool Tovak_ServerEntity_Event_Game::IsListed() const
{
    for ( int iIndex = 0; iIndex < Tovak_Mission_Data::GetNumberOfObjectives(); ++iIndex )
    {
        if ( Tovak_Mission_Data::GetObjective( iIndex )->m_pxGoal == this )
            return true;
    }
    return false;
}

bool Tovak_ServerEntity_Event_Game::IsShownOtherwise() const
{
    return std::ranges::any_of( Tovak_Mission_Goal::GetAll(), [this]( const Tovak_Mission_Goal* pxGoal ) {
        // The event must leave itself out, or an active one would count as shown by another.
        return pxGoal != this && IsSameObjective( *pxGoal ) && pxGoal->IsVisible();
    } );
}

void Tovak_ServerEntity_Event_Game::Deactivate()
{
    RequestOneUpdate();
    Tovak_ServerEntity_Event::Deactivate();
}

// Asked in Process, and not when an objective is completed: the block that completes one usually goes on to show the next.
bool Tovak_ServerEntity_Event_Game::IsTriggered()
{
    // Once the mission is ending this stays false, whichever way it ends, so a completion can't
    // fire on top of a failure.
    return m_bAutomatic && m_eKind == TOVAK_GOAL_MISSION_COMPLETED && !Tovak_Mission_State::IsMissionEnding() &&
           AreShownObjectivesCompleted();
}

bool Tovak_ServerEntity_Event_Game::Fire()
{
    switch ( m_eKind )
    {
    case TOVAK_GOAL_MISSION_COMPLETED:
    case TOVAK_GOAL_MISSION_FAILED: return EndMission();
    case TOVAK_GOAL_OBJECTIVE:
    case TOVAK_GOAL_OTHER_OBJECTIVE: return Complete();
    case TOVAK_GOAL_HUD_ICON:
        // The icon is given out once; a further trigger reports that nothing fired.
        if ( HasFired() )
            return false;
        Tovak_ServerEntity_Player::s_xPlayerList.ForEach(
            []( Tovak_ServerEntity_Player& xPlayer ) { xPlayer.m_bHudIcon = true; } );
        return true;
    default: return true;
    }
}

bool Tovak_ServerEntity_Event_Game::Complete()
{
    // A second trigger, or one after a failure, returns false and tells nobody anything.
    if ( !IsOpenObjective() )
        return false;

    m_bCompleted = true;
    m_bOneShot = false; // it stays in the list, crossed off
    if ( IsListed() )
        Tovak_ConsoleMessage_System::SendToAllPlayers( TOVAK_CONSOLE_OBJECTIVE_COMPLETE,
                                                       Tovak_Mission_Data::FindObjectiveByOrder( m_iOrder ) );
    RequestOneUpdate();
    return true;
}

// It asks the mission and not itself whether it has fired: a save doesn't keep how the mission was about to end.
bool Tovak_ServerEntity_Event_Game::EndMission() const
{
    // The first end wins: a failure that comes while a completion is waiting out its delay changes
    // nothing, and the other way round.
    if ( Tovak_Mission_State::IsMissionEnding() )
        return false;

    if ( m_eKind == TOVAK_GOAL_MISSION_COMPLETED )
        Tovak_Mission_State::SetMissionCompleted( TOVAK_CONSOLE_MISSION_COMPLETE, m_fDelay );
    else
        Tovak_Mission_State::SetMissionFailed( TOVAK_CONSOLE_MISSION_FAILED, m_fDelay );
    return true;
}

void Tovak_ServerEntity_Event_Game::OnUntriggered()
{
    // A completed objective can't fail afterwards, and one that has failed doesn't end the mission
    // twice. In both cases the base class isn't called either.
    if ( !IsOpenObjective() )
        return;

    m_bFailed = true;
    RequestOneUpdate();
    // The mission fails with this objective's own delay; without the flag only the objective is
    // lost.
    if ( m_bFailureEndsMission )
        Tovak_Mission_State::SetMissionFailed( TOVAK_CONSOLE_MISSION_FAILED, m_fDelay );
    Tovak_ServerEntity_Event::OnUntriggered();
}
