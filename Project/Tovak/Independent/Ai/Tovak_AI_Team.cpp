/*
 * Runs a team in two modes, told apart by m_uRunningGuid. While it is unregistered, Think gathers
 * a squad, reads the situation and starts the first manoeuvre that suits; after that Lead prunes
 * the squad, reads the situation again and lets the manoeuvre go on until something ends it.
 * ReadSituation serves both, but picks an enemy only in the first mode. Whoever leaves the squad
 * must pass through ReleaseTeamMember, since nothing else here unlocks him.
 */
#include "Ai/Tovak_AI_Team.h"

#include "Ai/Tovak_AI_Mind.h"
#include "Entity/Tovak_EntityClass.h"

namespace
{
namespace Tuning = Tovak_AI_Tuning;

constexpr uint32_t TEAM_RECORD_VERSION = 0;

void ReleaseTeamMember( Tovak_ServerEntity_BadGuy& xMember )
{
    // Two separate checks, because one who has been let fight is no longer under orders and may
    // still be locked.
    if ( xMember.IsUnderTeamOrders() )
        xMember.ReleaseToAlerted();
    if ( xMember.m_bLocked )
        xMember.Unlock();
}

// Not one whom a goal, a grenade or a wound has taken out of its hands.
bool IsTeamMemberLed( const Tovak_ServerEntity_BadGuy& xMember )
{
    const Tovak_AI_Alerted& xAlerted = xMember.GetAISystem()->GetMind()->m_xAlerted;
    // The second half covers one whom LetFight has released from his orders but who still belongs
    // to the manoeuvre. Limping or dodging ends that for him.
    return xMember.IsUnderTeamOrders() ||
           ( xMember.m_eAIAliveState == BADGUY_AI_ALIVE_STATE_ALERTED && Tovak_AI_Team_Manoeuvre::HasLetFight( xMember ) &&
             !xMember.IsLimping() && !xAlerted.IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_AVOID_PROJECTILE ) );
}

// One who has only just seen the enemy, or who is getting out of harm's way, is left alone.
bool IsTeamMemberReady( const Tovak_ServerEntity_BadGuy& xMember )
{
    const Tovak_AI_Alerted& xAlerted = xMember.GetAISystem()->GetMind()->m_xAlerted;
    // The valid target record is needed further on: ReadSituation measures from its position to
    // find whose enemy is nearest.
    return xMember.m_eAIAliveState == BADGUY_AI_ALIVE_STATE_ALERTED && xMember.IsFreeInArea() && !xMember.IsLimping() &&
           !xMember.HasBeenHit() && xMember.GetAISystem()->GetTargetRecord().IsValid() &&
           !xAlerted.IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_KNOWN_ENEMY ) &&
           !xAlerted.IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_AVOID_PROJECTILE ) &&
           !xAlerted.IsIn( BADGUY_AI_ALIVE_ALERTED_STATE_THROW_GRENADE );
}
}

Tovak_AI_Team::Tovak_AI_Team( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = TovakEntityClass_Team;
    RemoveFromUpdateList();
}

Tovak_AI_Team::~Tovak_AI_Team()
{
    ReleaseAll();
}

void Tovak_AI_Team::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !MIREO_VERIFY( xRecord.Version( TEAM_RECORD_VERSION ) <= TEAM_RECORD_VERSION, "Unrecognised chunk version" ) )
        return xRecord.Fail();
    xRecord.CountedArray( m_auMemberGuids );
    xRecord.CountedArray( m_auManoeuvreGuids );
    xRecord.Flag( m_bHasRegrouped );
}

void Tovak_AI_Team::Process()
{
    if ( Tovak_AI_System::s_bStopAll || IsMarkedForDeletion() || !m_xNextThought.IsOver() )
        return;
    // Started before thinking, so that Lead can replace it with the longer rest when a manoeuvre
    // ends.
    m_xNextThought.Start( Tuning::TEAM_THINK_SECONDS );

    // The exchange clears the flag, so this sweep over all the members, not just a squad, happens
    // at the first thought alone.
    if ( std::exchange( m_bJustMade, false ) )
    {
        for ( const uint32_t uGuid : m_auMemberGuids )
        {
            if ( Tovak_ServerEntity_BadGuy* const pxMember = Tovak_ServerEntity_BadGuy::FindByGuid( uGuid ) )
                ReleaseTeamMember( *pxMember );
        }
    }
    m_uRunningGuid == MIREO_GUID_UNREGISTERED ? Think() : Lead();
}

void Tovak_AI_Team::Think()
{
    m_xSquad = {};
    for ( const uint32_t uGuid : m_auMemberGuids )
    {
        const Tovak_ServerEntity_BadGuy* const pxMember = Tovak_ServerEntity_BadGuy::FindByGuid( uGuid );
        if ( pxMember && pxMember->CanUpdate() && IsTeamMemberReady( *pxMember ) )
            m_xSquad.Add( uGuid );
    }
    // Once the team has regrouped it never counts as battered again, however many more it loses.
    m_xSquad.m_bBattered = !m_bHasRegrouped && AreHalfOutOfAction();

    if ( ReadSituation() )
    {
        for ( const uint32_t uGuid : m_auManoeuvreGuids )
        {
            Tovak_AI_Team_Manoeuvre* const pxManoeuvre = Tovak_AI_Team_Manoeuvre::FindByGuid( uGuid );
            if ( !pxManoeuvre || !pxManoeuvre->Suits( m_xSquad ) )
                continue;

            // Set before Start: from here on Process calls Lead, and ReadSituation keeps to the
            // enemy already chosen.
            m_uRunningGuid = uGuid;
            m_bHasRegrouped |= pxManoeuvre->GetClassification() == TovakEntityClass_ManoeuvreRegroup;
            m_xTimeLimit.Start( Tuning::MANOEUVRE_SECONDS );
            return pxManoeuvre->Start( m_xSquad );
        }
    }
    // Nobody has been locked, so the squad is emptied; otherwise a later ReleaseAll would release
    // men whom this team does not lead.
    m_xSquad = {};
}

void Tovak_AI_Team::Lead()
{
    DropUnfitElements();
    Tovak_AI_Team_Manoeuvre* const pxManoeuvre = Tovak_AI_Team_Manoeuvre::FindByGuid( m_uRunningGuid );
    // The order matters. ReadSituation has to refresh the squad before Continue uses it, and it
    // also fails on an empty squad, so a manoeuvre that has lost all its men ends here.
    if ( pxManoeuvre && !m_xTimeLimit.IsOver() && ReadSituation() && pxManoeuvre->Continue( m_xSquad ) )
        return;

    ReleaseAll();
    m_xNextThought.Start( Tuning::TEAM_REST_SECONDS );
}

// Also one whom the enemy is upon: he fights for himself.
void Tovak_AI_Team::DropUnfitElements()
{
    // Backwards, because Remove puts the last element into the gap. Removing 1 of 4 moves element
    // 3 there, which has been looked at already, and the loop goes on with 0. Those who no longer
    // exist are removed too, which lets the code after this use Find without a check.
    for ( int iElement = m_xSquad.GetSize() - 1; iElement >= 0; --iElement )
    {
        Tovak_ServerEntity_BadGuy* const pxElement = m_xSquad.Find( iElement );
        if ( pxElement )
        {
            const Tovak_AI_MemoryRecord& xTarget = pxElement->GetAISystem()->GetTargetRecord();
            const bool bEngaged = xTarget.IsEnemyInSight() &&
                                  ( xTarget.m_xPosition - pxElement->GetPosition() ).Magnitude() < Tuning::POINT_BLANK_RANGE;
            if ( IsTeamMemberLed( *pxElement ) && !pxElement->IsIncapacitated() && !pxElement->IsUnavailable() && !bEngaged )
                continue;
            // He must be released now: once out of the squad, ReleaseAll can't reach him.
            ReleaseTeamMember( *pxElement );
        }
        m_xSquad.Remove( iElement );
    }
}

void Tovak_AI_Team::ReleaseAll()
{
    for ( int iElement = 0; iElement < m_xSquad.GetSize(); ++iElement )
    {
        if ( Tovak_ServerEntity_BadGuy* const pxElement = m_xSquad.Find( iElement ) )
            ReleaseTeamMember( *pxElement );
    }
    m_xSquad = {};
    m_uRunningGuid = MIREO_GUID_UNREGISTERED;
}

bool Tovak_AI_Team::ReadSituation()
{
    // The enemy is the choice of the one who is nearest to his own.
    float fNearest = Mireo_Maths::LargeFloat;
    // Skipped altogether while a manoeuvre runs, so its enemy does not change halfway. With
    // distances of 40, 25 and 30 the second man's choice replaces the first's, and the third's is
    // not asked for.
    for ( int iElement = 0; iElement < m_xSquad.GetSize() && m_uRunningGuid == MIREO_GUID_UNREGISTERED; ++iElement )
    {
        Tovak_ServerEntity_BadGuy& xElement = *m_xSquad.Find( iElement );
        const float fDistance = ( xElement.GetAISystem()->GetTargetRecord().m_xPosition - xElement.GetPosition() ).Magnitude();
        if ( fDistance < fNearest )
        {
            fNearest = fDistance;
            m_xSquad.m_xTarget.m_uGuid = xElement.ChooseTarget( MIREO_GUID_UNREGISTERED );
        }
    }

    const Tovak_ServerEntity_Actor* const pxTarget = Tovak_ServerEntity_Actor::FindByGuid( m_xSquad.m_xTarget.m_uGuid );
    // The first element answers for the whole squad; its size is checked before he is looked up.
    // An enemy who has died makes this false, which ends a running manoeuvre.
    if ( !pxTarget || m_xSquad.GetSize() == 0 || !m_xSquad.Find( 0 )->GetAISystem()->IsEnemy( *pxTarget ) )
        return false;

    // They tell each other the latest that any of them knows.
    Tovak_AI_MemoryRecord xLatest;
    m_xSquad.m_bTargetInSight = false;
    for ( int iElement = 0; iElement < m_xSquad.GetSize(); ++iElement )
    {
        Tovak_AI_MemoryRecord xRecord;
        m_xSquad.Find( iElement )->GetAISystem()->GetMemory()->GetActorRecord( pxTarget->GetGuid(), xRecord );
        m_xSquad.m_bTargetInSight |= xRecord.IsEnemyInSight();
        // Only the newest record counts, whoever holds it, and it may be one of an enemy now out
        // of sight.
        if ( xRecord.IsValid() && ( !xLatest.IsValid() || xRecord.m_fTime > xLatest.m_fTime ) )
            xLatest = xRecord;
    }
    if ( !xLatest.IsValid() )
        return false;

    m_xSquad.m_xTarget = xLatest;
    m_xSquad.m_fRange = Mireo_Maths::LargeFloat;
    for ( int iElement = 0; iElement < m_xSquad.GetSize(); ++iElement )
    {
        const Tovak_ServerEntity_BadGuy& xElement = *m_xSquad.Find( iElement );
        xElement.GetAISystem()->GetMemory()->ShareRecord( xLatest );
        // The range is that of the man nearest to the enemy, not of the squad's middle.
        m_xSquad.m_fRange = std::min( m_xSquad.m_fRange, ( xLatest.m_xPosition - xElement.GetPosition() ).Magnitude() );
    }
    return true;
}

bool Tovak_AI_Team::AreHalfOutOfAction() const
{
    const size_t uOut = std::ranges::count_if( m_auMemberGuids, []( uint32_t uGuid ) {
        const Tovak_ServerEntity_BadGuy* const pxMember = Tovak_ServerEntity_BadGuy::FindByGuid( uGuid );
        return !pxMember || pxMember->IsIncapacitated();
    } );
    // A member who can't be found counts as out. Of 5 it takes 3, as 2 * 2 is less than 5; of 4 it
    // takes 2. The test for more than none keeps an empty team from counting as beaten.
    return uOut > 0 && 2 * uOut >= m_auMemberGuids.size();
}
