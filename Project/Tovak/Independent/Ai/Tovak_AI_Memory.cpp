/*
 * Keeps what an actor knows of others, and ranks it. Sightings go to one list, sounds and hints to
 * the other, with at most one valid record for each GUID in a list. A stimulus that the mind wants
 * to answer also becomes the current record or the suspicion, and waits there to be taken. Update
 * does the ageing, so without it sightings would never turn into losses. GetActorRecord merges
 * both lists, and the choice and renewal of a target build on it. Apart from the lists, one record
 * and a count follow the place from which an enemy keeps shooting.
 */
#include "Ai/Tovak_AI_Memory.h"

#include "Ai/Tovak_AI_Mind.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"

namespace
{
namespace Tuning = Tovak_AI_Tuning;
using Record = Tovak_AI_MemoryRecord;

// What is kept when there is no room, and answered first. The newer of two equals wins.
std::pair<int, float> GetRecordWeight( const Record& xRecord )
{
    // clang-format off
    static constexpr int s_aiWeight[] =
    {//  none  attacker  shot  movement  projectile  corpse  noise  lost  hint  seen  line
            0,        7,    6,        2,          4,      3,     1,    8,    5,    9,    6
    };
    // clang-format on
    static_assert( std::size( s_aiWeight ) == TOVAK_AI_NUM_RECORD_KINDS );
    // Pairs compare by weight first, then by time: a sighting (9) at 10 s beats a shot (6) at 12
    // s. An empty entry has -1, below every kind, so it is filled first. The table is indexed by
    // kind and must follow the order of the enum; the assertion checks only its length.
    return { xRecord.IsValid() ? s_aiWeight[xRecord.m_eKind] : -1, xRecord.m_fTime };
}

void ForgetRecordAfter( Record& xRecord, float fSeconds )
{
    if ( xRecord.IsValid() && xRecord.GetAge() > fSeconds )
        xRecord.Reset();
}

void UpdateSightingRecord( Record& xRecord )
{
    // The time stays that of the last sighting, so a lost record goes on ageing from there. A
    // hidden enemy has a limit of his own.
    const bool bHidden = xRecord.m_uFlags & Record::FLAG_HIDDEN;
    if ( xRecord.IsEnemyInSight() && xRecord.GetAge() > ( bHidden ? Tuning::SIGHT_HOLD_SECONDS : Tuning::SIGHT_STALE_SECONDS ) )
        xRecord.m_eKind = TOVAK_AI_RECORD_ENEMY_LOST;
}

float GetTargetClassWeight( const Tovak_AI_TargetParams& xParams, const Tovak_ServerEntity_Actor& xActor )
{
    if ( !xActor.IsHuman() )
        return xActor.IsTank() ? xParams.m_fTankWeight : xParams.m_fVehicleWeight;

    if ( xActor.IsPlayer() )
    {
        const auto& xPlayer = static_cast<const Tovak_ServerEntity_Player&>( xActor );
        if ( xParams.m_bIgnorePlayers || ( xPlayer.GetStatusBit1() && xPlayer.GetStatusBit2() ) )
            return Tovak_AI_TargetParams::NEVER;
    }
    else if ( xParams.m_bIgnoreSoldiers )
    {
        return Tovak_AI_TargetParams::NEVER;
    }

    // The weights add up: with 10 for a player, 20 for on foot and 30 for a launcher, a player who
    // has one counts 60 on foot and 40 in a vehicle.
    const bool bOnFoot = !static_cast<const Tovak_ServerEntity_Human&>( xActor ).m_bInVehicle;
    const bool bHasLauncher = Tovak_AI_WeaponSelection::FindLauncher( xActor ) != TOVAK_ITEM_NULL;
    return ( xActor.IsPlayer() ? xParams.m_fPlayerWeight : 0.0f ) + ( bOnFoot ? xParams.m_fHumanWeight : 0.0f ) +
           ( bHasLauncher ? xParams.m_fLauncherWeight : 0.0f );
}
}

// ---- Life ----

void Tovak_AI_Memory::Clear()
{
    m_axSeen = m_axHeard = {};
    m_xCurrent = m_xSuspicion = m_xLastProjectile = m_xHide = {};
    m_iShotsFromHide = 0;
    m_xSystem.SetTargetRecord( {} );
}

void Tovak_AI_Memory::Fields( Mireo_RecordCursor& xRecord )
{
    // Most entries of most soldiers are empty.
    const auto fnRecord = [&]( Record& xEntry ) {
        // The flag comes first and tells the reader whether an entry follows. The order of these
        // calls is the layout of the stored data, so changing it makes older records unreadable.
        bool bValid = xEntry.IsValid();
        xRecord.Flag( bValid );
        bValid ? xEntry.Fields( xRecord ) : xEntry.Reset();
    };
    std::ranges::for_each( m_axSeen, fnRecord );
    std::ranges::for_each( m_axHeard, fnRecord );
    fnRecord( m_xCurrent );
    fnRecord( m_xHide );

    xRecord.Field( m_iShotsFromHide );
    // CountShotsFromOnePlace gives 0 without a valid hide, so the count needn't be cleared along
    // with it.
    if ( m_xHide.m_eKind != TOVAK_AI_RECORD_HEARD_SHOT )
        m_xHide.Reset();
    m_iShotsFromHide = std::clamp( m_iShotsFromHide, 0, Tuning::SHOTS_TO_GIVE_AWAY_A_HIDE );
}

// ---- Frame ----

void Tovak_AI_Memory::Update()
{
    for ( Record& xRecord : m_axSeen )
    {
        UpdateSightingRecord( xRecord );
        ForgetRecordAfter( xRecord, Tuning::MEMORY_SECONDS );
    }
    for ( Record& xRecord : m_axHeard )
        ForgetRecordAfter( xRecord, Tuning::MEMORY_SECONDS );

    for ( Record* const pxRecord : { &m_xCurrent, &m_xSuspicion, &m_xLastProjectile } )
        ForgetRecordAfter( *pxRecord, Tuning::STIMULUS_SECONDS );
    ForgetRecordAfter( m_xHide, Tuning::HIDE_SHOT_SECONDS );

    // The target is a copy and must be renewed from the lists. When they no longer hold him the
    // old copy stays, and so needs the same ageing itself. Once out of sight he is given up after
    // m_fAITuneN, as the emptied record then clears the target.
    if ( Record xTarget = m_xSystem.GetTargetRecord(); xTarget.IsValid() )
    {
        if ( Record xNewest; GetActorRecord( xTarget.m_uGuid, xNewest ) )
            xTarget = xNewest;
        UpdateSightingRecord( xTarget );
        if ( !xTarget.IsEnemyInSight() )
            ForgetRecordAfter( xTarget, m_xSystem.GetOwner().m_fAITuneN );
        m_xSystem.SetTargetRecord( xTarget );
    }
}

// ---- Events ----

void Tovak_AI_Memory::AddStimulus( uint32_t uGuid, const Mireo_Vector_3& xPosition, Tovak_AI_RecordKind eKind )
{
    const Record xRecord = Record::Now( uGuid, xPosition, eKind );
    Store( m_axHeard, xRecord );
    if ( eKind == TOVAK_AI_RECORD_HEARD_MOVEMENT && m_xHide.m_uGuid == uGuid && !IsInHide( uGuid, xPosition ) )
        m_xHide.Reset(); // he has left it

    const Tovak_AI_Mind* const pxMind = m_xSystem.GetMind();
    if ( pxMind && IsAlarming( xRecord ) )
        pxMind->BeOnGuard();
    // A shot of no known source beyond HUNTING_RANGE is remembered and puts him on guard, but does
    // not draw him there.
    const bool bFarBlast = eKind == TOVAK_AI_RECORD_HEARD_SHOT && uGuid == MIREO_GUID_UNREGISTERED &&
                           !xPosition.IsWithinDistanceSquared( m_xSystem.GetOwner().GetPosition(),
                                                               Tuning::HUNTING_RANGE * Tuning::HUNTING_RANGE );
    // Below, an empty current record weighs -1 and gives way to anything. Against a corpse (3) a
    // hint (5) takes over, and a noise (1) does not.
    if ( !pxMind || bFarBlast || !pxMind->WantsToAnswer( xRecord ) )
        return;

    // One who is searching already goes to look at anything.
    if ( !IsAlarming( xRecord ) && pxMind->IsCalm() )
        m_xSuspicion = xRecord;
    else if ( GetRecordWeight( xRecord ) >= GetRecordWeight( m_xCurrent ) )
        m_xCurrent = xRecord;
}

void Tovak_AI_Memory::NoteSighting( uint32_t uGuid, const Mireo_Vector_3& xPosition, uint32_t uFlags )
{
    Record xRecord = Record::Now( uGuid, xPosition, TOVAK_AI_RECORD_ENEMY_SEEN );
    xRecord.m_uFlags |= uFlags;
    // Must be read before Store overwrites the entry. An enemy made out at 100 s and seen faintly
    // at 103 s gets a time of 103, but keeps 100 as the time made out; a faint first sighting
    // leaves the default.
    const Record* const pxKnown = Find( m_axSeen, uGuid );
    if ( !( uFlags & Record::FLAG_FAINT ) )
        xRecord.m_fTimeMadeOut = xRecord.m_fTime;
    else if ( pxKnown )
        xRecord.m_fTimeMadeOut = pxKnown->m_fTimeMadeOut;
    Store( m_axSeen, xRecord );
    // With an enemy seen, whatever still waited for an answer is void.
    m_xCurrent = m_xSuspicion = {};
    if ( m_xSystem.GetMind() )
        m_xSystem.GetMind()->BeOnGuard();
}

void Tovak_AI_Memory::NoteHidden( uint32_t uGuid )
{
    for ( Record& xRecord : m_axSeen )
    {
        // He still counts as in sight, though not in view, until UpdateSightingRecord makes him
        // lost.
        if ( xRecord.IsValid() && xRecord.m_uGuid == uGuid )
            xRecord.m_uFlags |= Record::FLAG_HIDDEN;
    }
}

void Tovak_AI_Memory::NoteShot( uint32_t uGuid, const Mireo_Vector_3& xPosition )
{
    LearnOfShot( Record::Now( uGuid, xPosition, TOVAK_AI_RECORD_HEARD_SHOT ) );
}

void Tovak_AI_Memory::NoteUnheardShot( uint32_t uGuid, const Mireo_Vector_3& xPosition )
{
    // Ignored unless the last shot that he noticed was this enemy's as well.
    if ( CountShotsFromOnePlace( uGuid ) > 0 )
        NoteShot( uGuid, xPosition );
}

// The same one may reach him by its bullet, by its sound, and by a comrade's word.
void Tovak_AI_Memory::LearnOfShot( const Record& xShot )
{
    // A report within SAME_SHOT_SECONDS of the last counts as the same shot, and one with an older
    // time is dropped too.
    if ( !xShot.IsValid() || ( m_xHide.IsValid() && xShot.m_fTime < m_xHide.m_fTime + Tuning::SAME_SHOT_SECONDS ) )
        return;

    const bool bSameHide = IsInHide( xShot.m_uGuid, xShot.m_xPosition );
    const Record xBefore = std::exchange( m_xHide, xShot );
    m_iShotsFromHide = bSameHide ? std::min( m_iShotsFromHide + 1, Tuning::SHOTS_TO_GIVE_AWAY_A_HIDE ) : 1;
    // The first place stays the measure, so one who shifts a little each time does leave it in the
    // end. With a range of 5 m, shots at 0, 4 and 8 m count 1, 2 and 1.
    if ( bSameHide )
        m_xHide.m_xPosition = xBefore.m_xPosition;
}

void Tovak_AI_Memory::NoteProjectile( uint32_t uGuid, const Mireo_Vector_3& xPosition )
{
    m_xLastProjectile = Record::Now( uGuid, xPosition, TOVAK_AI_RECORD_PROJECTILE );
}

void Tovak_AI_Memory::ShareRecord( const Record& xRecord )
{
    // The record keeps the team-mate's time, and is a hint even if he has seen the enemy himself.
    // It goes straight into the list: nobody is put on guard, and the current record stays.
    if ( Record xOwn; !GetActorRecord( xRecord.m_uGuid, xOwn ) || xOwn.m_fTime < xRecord.m_fTime )
        Store( m_axHeard, { xRecord.m_uGuid, xRecord.m_fTime, TOVAK_AI_RECORD_HINT, Record::FLAG_VALID, xRecord.m_xPosition } );
}

bool Tovak_AI_Memory::ForgetActor( uint32_t uGuid )
{
    // Asked first, since afterwards nothing is left to find.
    const bool bKnown = HoldsActor( uGuid );
    const auto fnForget = [uGuid]( Record& xRecord ) {
        if ( xRecord.m_uGuid == uGuid )
            xRecord.Reset();
    };
    std::ranges::for_each( m_axSeen, fnForget );
    std::ranges::for_each( m_axHeard, fnForget );
    fnForget( m_xCurrent );
    if ( m_xSystem.GetTargetRecord().m_uGuid == uGuid )
        m_xSystem.SetTargetRecord( {} );
    return bKnown;
}

Tovak_AI_MemoryRecord Tovak_AI_Memory::TakeCurrentRecord()
{
    return std::exchange( m_xCurrent, {} );
}

Tovak_AI_MemoryRecord Tovak_AI_Memory::TakeSuspicion()
{
    return std::exchange( m_xSuspicion, {} );
}

void Tovak_AI_Memory::Store( List& axList, const Record& xRecord )
{
    // A record replaces the one of the same GUID whatever their weights. Those of
    // MIREO_GUID_UNREGISTERED thus share one entry.
    if ( const Record* const pxKnown = Find( axList, xRecord.m_uGuid ) )
    {
        axList[pxKnown - axList.data()] = xRecord;
        return;
    }

    // Otherwise the weakest entry gives way, unless it is weightier: a full list whose weakest is
    // a corpse (3) takes a hint (5) and drops a noise (1).
    Record& xWeakest = *std::ranges::min_element( axList, {}, GetRecordWeight );
    if ( GetRecordWeight( xWeakest ) <= GetRecordWeight( xRecord ) )
        xWeakest = xRecord;
}

// ---- Questions ----

const Tovak_AI_MemoryRecord* Tovak_AI_Memory::Find( const List& axList, uint32_t uGuid )
{
    const auto xFound = std::ranges::find_if(
        axList, [uGuid]( const Record& xRecord ) { return xRecord.IsValid() && xRecord.m_uGuid == uGuid; } );
    return xFound != axList.end() ? &*xFound : nullptr;
}

bool Tovak_AI_Memory::GetActorRecord( uint32_t uGuid, Record& xRecord ) const
{
    xRecord.Reset();
    if ( uGuid == MIREO_GUID_UNREGISTERED )
        return false;

    if ( const Record* const pxSeen = Find( m_axSeen, uGuid ) )
        xRecord = *pxSeen;

    // While he is in sight, even a newer sound is left aside. Otherwise the later record counts,
    // so a shot heard at 55 s replaces a loss at 50 s.
    const Record* const pxHeard = xRecord.IsEnemyInSight() ? nullptr : Find( m_axHeard, uGuid );
    if ( pxHeard && ( !xRecord.IsValid() || pxHeard->m_fTime > xRecord.m_fTime ) )
        xRecord = *pxHeard;
    return xRecord.IsValid();
}

bool Tovak_AI_Memory::HoldsActor( uint32_t uGuid ) const
{
    Record xRecord;
    return GetActorRecord( uGuid, xRecord );
}

bool Tovak_AI_Memory::HasSeenOtherThan( uint32_t uGuid ) const
{
    // Those lost from sight count too, as they stay in this list.
    return std::ranges::any_of( m_axSeen,
                                [uGuid]( const Record& xRecord ) { return xRecord.IsValid() && xRecord.m_uGuid != uGuid; } );
}

bool Tovak_AI_Memory::IsInSight( uint32_t uGuid ) const
{
    const Record* const pxSeen = Find( m_axSeen, uGuid );
    return pxSeen && pxSeen->IsEnemyInSight();
}

int Tovak_AI_Memory::CountShotsFromOnePlace( uint32_t uGuid ) const
{
    return m_xHide.IsValid() && m_xHide.m_uGuid == uGuid ? m_iShotsFromHide : 0;
}

const Tovak_AI_MemoryRecord* Tovak_AI_Memory::GetKnownHide() const
{
    // The pointer leads to the member itself, which the next shot overwrites.
    return CountShotsFromOnePlace( m_xHide.m_uGuid ) >= Tovak_AI_System::ByDifficulty( Tuning::SHOTS_TO_BE_SEEN ) ? &m_xHide
                                                                                                                 : nullptr;
}

bool Tovak_AI_Memory::KnowsHideOf( uint32_t uGuid, const Mireo_Vector_3& xPosition ) const
{
    return GetKnownHide() && IsInHide( uGuid, xPosition );
}

bool Tovak_AI_Memory::IsInHide( uint32_t uGuid, const Mireo_Vector_3& xPosition ) const
{
    return m_xHide.IsValid() && m_xHide.m_uGuid == uGuid &&
           m_xHide.m_xPosition.IsWithinDistanceSquared( xPosition, Tuning::SAME_PLACE_RANGE * Tuning::SAME_PLACE_RANGE );
}

bool Tovak_AI_Memory::IsAlarming( const Record& xRecord ) const
{
    // A step alarms only from close by, a mere noise never, and all else at any distance.
    if ( xRecord.m_eKind == TOVAK_AI_RECORD_HEARD_MOVEMENT )
        return xRecord.m_xPosition.IsWithinDistanceSquared( m_xSystem.GetOwner().GetPosition(),
                                                            Tuning::ALARMING_STEP_RANGE * Tuning::ALARMING_STEP_RANGE );
    return xRecord.m_eKind != TOVAK_AI_RECORD_NOISE;
}

bool Tovak_AI_Memory::ChooseBestTarget( const Tovak_AI_TargetParams& xParams, bool& bVisible, Record& xResult,
                                        uint32_t uLeaveOut )
{
    xResult.Reset();
    std::pair<bool, float> xBest = { false, Tovak_AI_TargetParams::NEVER };

    const auto fnConsider = [&]( const Record& xEntry ) {
        // Both lists may hold the same enemy. Each time it is his merged record that is judged, so
        // the second pass changes nothing.
        Record xRecord;
        if ( !xEntry.IsValid() || xEntry.m_uGuid == uLeaveOut || !GetActorRecord( xEntry.m_uGuid, xRecord ) ||
             !( xRecord.IsEnemyInSight() || xParams.m_bAllowRemembered ) )
            return;

        // The pair puts sight first: (true, 20) beats (false, 150). NEVER is so far below zero
        // that ordinary weights added to it stay under NEVER / 10, which shuts such actors out.
        const std::pair<bool, float> xRank = { xRecord.IsEnemyInSight(), ScoreTarget( xParams, xRecord ) };
        if ( xRank.second > Tovak_AI_TargetParams::NEVER / 10 && xRank > xBest )
        {
            xBest = xRank;
            xResult = xRecord;
        }
    };
    std::ranges::for_each( m_axSeen, fnConsider );
    std::ranges::for_each( m_axHeard, fnConsider );

    // A vehicle has no target selection, and the music asks for its target record too.
    if ( xResult.IsValid() && !m_xSystem.GetMind() )
        m_xSystem.SetTargetRecord( xResult );

    bVisible = xBest.first;
    return xResult.IsValid();
}

float Tovak_AI_Memory::ScoreTarget( const Tovak_AI_TargetParams& xParams, const Record& xRecord ) const
{
    const Tovak_ServerEntity_Actor* const pxActor = Tovak_ServerEntity_Actor::FindByGuid( xRecord.m_uGuid );
    if ( !pxActor || !m_xSystem.IsEnemy( *pxActor ) )
        return Tovak_AI_TargetParams::NEVER;

    const Tovak_ServerEntity_Actor& xOwner = m_xSystem.GetOwner();
    // Measured to the place in the record, not to where the actor is now.
    Mireo_Vector_3 xDirection = xRecord.m_xPosition - xOwner.GetPosition();
    const float fDistance = xDirection.Normalise();
    // At 25 m of 100 m this gives 0.75, and so 75 with the default weight. With a range of 0 the
    // test fails, and nothing is divided by it.
    const float fNearness = fDistance < xParams.m_fNearnessRange ? 1.0f - fDistance / xParams.m_fNearnessRange : 0.0f;
    const float fInFront = std::max( Mireo_Vector_3::DotProduct( xDirection, xOwner.GetAimOrientation().GetColumn( 2 ) ), 0.0f );

    return xParams.m_fNearnessWeight * fNearness + xParams.m_fInFrontWeight * fInFront +
           GetTargetClassWeight( xParams, *pxActor ) +
           ( xRecord.m_uGuid == xParams.m_uCurrentTarget ? xParams.m_fCurrentTargetWeight : 0.0f ) +
           ( xRecord.m_uGuid == xOwner.GetLinkedGuid() ? xParams.m_fLastAttackerWeight : 0.0f );
}
