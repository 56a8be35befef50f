/*
 * Keeps a player's fame as a fixed array of events, each holding points already multiplied by the
 * difficulty. A hit enters through ScoreKill, which counts the scoped shot, checks that the target
 * is a dead enemy, and lets ScoreSoldier and ScoreScopedKill append awards or rewrite a bonus. The
 * health and accuracy bonuses are worked out again from running counts of shots, kills and damage,
 * so the chunk carries those counts as well. Update has to run once a frame: it closes the group
 * of targets that pass for one shot, runs down the streak and sends the distance messages that
 * kills have left behind.
 */
#include "Scoring/Tovak_PointsOfFame.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_LocalisedText.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"
#include "Game/Tovak_ProfileData.h"
#include "Game/Tovak_Record_Parts.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Network/Mireo_MsgID.h"
#include "Scoring/Tovak_Score_Rules.h"

namespace
{
// Marks a row without a fixed price. ApplySavePenalty compares with it to pass over the bonuses,
// and such rows must go through SetBonus, since Award would multiply the -1.
constexpr int FAME_WORKED_OUT = -1;

// clang-format off
constexpr struct
{
    // Before the difficulty factor: 125 at a factor of 4 is entered as 500.
    int m_iBasePoints;
    Tovak_Console_Type m_eMessage;
} s_axFameEvents[] =
{
    { 125,             TOVAK_CONSOLE_FAME_TWO_WITH_ONE_SHOT },
    { 250,             TOVAK_CONSOLE_FAME_THREE_WITH_ONE_SHOT },
    { 500,             TOVAK_CONSOLE_FAME_FOUR_WITH_ONE_SHOT },
    { 100,             TOVAK_CONSOLE_FAME_SILENT_KILL },
    { 125,             TOVAK_CONSOLE_FAME_LONG_SHOT },
    { 250,             TOVAK_CONSOLE_FAME_SECOND_LONG_SHOT },
    { 500,             TOVAK_CONSOLE_FAME_LONG_SHOTS_IN_A_ROW },
    { 100,             TOVAK_CONSOLE_NONE }, // remarkable shot: announced later, with its distance
    { 100,             TOVAK_CONSOLE_FAME_MOVING_TARGET },
    { FAME_WORKED_OUT, TOVAK_CONSOLE_NONE }, // health
    { FAME_WORKED_OUT, TOVAK_CONSOLE_NONE }, // accuracy
    { FAME_WORKED_OUT, TOVAK_CONSOLE_NONE }, // longest shot
    { 150,             TOVAK_CONSOLE_FAME_TRAP },
};
// Only the number of rows is checked here. Two rows in the wrong order would still compile and pay
// each other's points.
static_assert( std::size( s_axFameEvents ) == TOVAK_NUMBER_OF_FAME_EVENTS, "one row per event, in enum order" );

// By the difficulty; a custom one earns nothing.
constexpr int s_aiFactorsWithQuickChange[] = { 2, 4, 6,  8, 0 };
// Used when the difficulty's options rule out the quick weapon change. It pays 1 more than the
// other row at the first two levels and 2 more at the next two, so 100 base points at the lowest
// give 300 instead of 200.
constexpr int s_aiFactorsWithSlowChange[]  = { 3, 5, 8, 10, 0 };
// clang-format on

constexpr int TEXT_FIRST_FAME_EVENT = 49;

// Metres.
constexpr float FAME_NEAR = 30.0f;
// An unnoticed kill of a soldier between FAME_NEAR and this is neither silent nor long, and earns
// no stealth award.
constexpr float FAME_FAR = 60.0f;
constexpr float FAME_FARTHEST = 1000.0f;

// Each long shot starts this time afresh.
constexpr float FAME_STREAK_SECONDS = 30.0f;
constexpr float FAME_MOVING_SPEED = 2.0f; // metres a second
constexpr int FAME_FULL_HEALTH_POINTS = 500;
constexpr int FAME_ACCURACY_POINTS = 50; // a kill, when every scoped hit has killed
constexpr float FAME_FARTHEST_POINTS = 1000.0f;

// What a save costs beyond the free ones.
constexpr float FAME_PENALTY_DAMAGE = 10.0f;
constexpr int FAME_PENALTY_SHOTS = 10;
constexpr float FAME_PENALTY_SHARE_KEPT = 0.9f;

// Version 0 holds the owner and the events alone; version 1 adds the streak, the shot and kill
// counts and the damage.
constexpr uint32_t FAME_VERSION = 1;
constexpr uint32_t FAME_TRAILER = 0x454D4146;
constexpr int32_t FAME_MOST_SHOTS = 1'000'000; // that a chunk is believed

bool Fame_IsEvent( int eEvent )
{
    return eEvent >= 0 && eEvent < TOVAK_NUMBER_OF_FAME_EVENTS;
}

bool Fame_IsTrap( Tovak_Item_Type eItem )
{
    return eItem == TOVAK_ITEM_TNT || eItem == TOVAK_ITEM_BOMB || eItem == TOVAK_ITEM_TRIPWIRE_GRENADE;
}

// Slow at first, steepest at about 250 m, and level at the farthest.
int Fame_GetLongestShotPoints( float fDistance )
{
    if ( fDistance <= FAME_NEAR )
        return 0;

    // Past the farthest distance the polynomial would fall again, so x stops at 1. At 500 m x is
    // 0.5, the share 0.84375 and the result 844; from 1000 m on it stays at 1000.
    const float x = std::min( fDistance / FAME_FARTHEST, 1.0f );
    const float fShare = x * x * ( ( ( ( 2.0f * x - 12.0f ) * x + 27.0f ) * x - 28.0f ) * x + 12.0f );
    return static_cast<int>( std::lround( FAME_FARTHEST_POINTS * fShare ) );
}

bool Fame_EventFields( Mireo_RecordCursor& xRecord, Tovak_PointOfFameEvent& xEvent )
{
    if ( !MIREO_VERIFY( xRecord.Version( 0 ) == 0, "Unhandled Chunk Version" ) )
        return false;

    // Points are stored in 16 bits. An accuracy bonus of 33,000 (66 kills without a miss at a
    // factor of 10) goes out as 32,767.
    xEvent.m_iPoints = std::min<int32_t>( xEvent.m_iPoints, INT16_MAX );
    xRecord.FieldAs<int16_t>( xEvent.m_iPoints );
    xRecord.FieldAs<uint8_t>( xEvent.m_eType );
    xRecord.FieldAs<uint8_t>( xEvent.m_iMessage );
    // The type later serves as an index into the event table and into Tovak_Score's arrays, so an
    // unknown one refuses the whole chunk.
    return MIREO_VERIFY( Fame_IsEvent( xEvent.m_eType ), "Unhandled POF type, UPDATE THIS SWITCH!!!" );
}
}

const Mireo_UnicodeChar* Tovak_PointsOfFame::GetEventName( int eEvent )
{
    // The names follow enum order from the first text on, so event 3 is text 52.
    return Fame_IsEvent( eEvent ) ? Mireo_LocalisedText::GetText( TEXT_FIRST_FAME_EVENT + eEvent ) : nullptr;
}

int Tovak_PointsOfFame::GetBasePoints( int eEvent )
{
    return MIREO_VERIFY( Fame_IsEvent( eEvent ), "Unhandled POF type, UPDATE THIS SWITCH!!!" )
               ? s_axFameEvents[eEvent].m_iBasePoints
               : 0;
}

int Tovak_PointsOfFame::GetDifficultyPoints()
{
    const int iDifficulty = Tovak_Game_Mode::GetGameOptions().GetDifficultyLevel();
    // With a factor of 0 awards are still listed and announced, but they add nothing to the total.
    if ( !MIREO_VERIFY( iDifficulty >= 0 && iDifficulty <= TOVAK_DIFFICULTY_CUSTOM, "Invalid difficulty setting" ) ||
         Tovak_Game_Mode::IsDifficultyBonusBlocked() )
        return 0;

    const Tovak_Difficulty_Options* const pxOptions = Tovak_Game_Mode::GetDifficultyOptions();
    // Without options the quick row applies.
    return ( !pxOptions || pxOptions->m_bQuickWeaponChange ? s_aiFactorsWithQuickChange
                                                           : s_aiFactorsWithSlowChange )[iDifficulty];
}

int Tovak_PointsOfFame::GetDifficultyPoints( int iDifficulty )
{
    // Not checked: iDifficulty must be from 0 to 4.
    return s_aiFactorsWithQuickChange[iDifficulty];
}

// The bonuses come last.
Tovak_Fame_Event Tovak_PointsOfFame::GetEventInDisplayOrder( int iPosition )
{
    if ( !MIREO_VERIFY( Fame_IsEvent( iPosition ), "Invalid POF event index" ) )
        return TOVAK_FAME_TWO_WITH_ONE_SHOT;
    // The trap is last in the enum but is shown before the bonuses: positions 0 to 8 stand for
    // themselves, 9 gives the trap, and 10 to 12 give events 9 to 11.
    if ( iPosition == TOVAK_FAME_HEALTH_BONUS )
        return TOVAK_FAME_TRAP;
    return Tovak_Fame_Event{ iPosition < TOVAK_FAME_HEALTH_BONUS ? iPosition : iPosition - 1 };
}

// ---- Life

Tovak_PointsOfFame::Tovak_PointsOfFame( bool bServer ) : m_bServer( bServer )
{
    // SetBonus only changes entries that exist, so all three must be in the list before anything
    // is scored.
    for ( const Tovak_Fame_Event eBonus : { TOVAK_FAME_LONGEST_SHOT, TOVAK_FAME_ACCURACY_BONUS, TOVAK_FAME_HEALTH_BONUS } )
        AddEvent( eBonus, TOVAK_CONSOLE_NONE, 0 );
    // No damage, but the call fills in the full health bonus: 1000 points at a factor of 2.
    TakeDamage( 0.0f );
}

void Tovak_PointsOfFame::Reset()
{
    // The assignment below replaces every field, the owner included.
    const uint32_t uOwner = m_uOwner;
    *this = Tovak_PointsOfFame( m_bServer );
    m_uOwner = uOwner;
}

int Tovak_PointsOfFame::GetChunkSize() const
{
    // Measuring with the real writer keeps the size in step with the format.
    Mireo_RecordCursor xMeter = Mireo_RecordCursor::Meter();
    WriteChunk( xMeter );
    return static_cast<int>( xMeter.GetPosition() );
}

void Tovak_PointsOfFame::WriteChunk( Mireo_RecordCursor& xRecord ) const
{
    // ChunkFields serves both directions and so is not const; it also caps points as it writes.
    // The copy keeps this list's own points whole.
    Tovak_PointsOfFame( *this ).ChunkFields( xRecord );
}

bool Tovak_PointsOfFame::ReadChunk( Mireo_RecordCursor& xRecord )
{
    // Reading goes into a copy, so a chunk that fails half way leaves the list as it was. The copy
    // also supplies the counts that a version 0 chunk lacks.
    Tovak_PointsOfFame xRead = *this;
    // A version 0 chunk has no streak time. From 0, the next Update that takes time off ends the
    // old streak.
    xRead.m_fStreakTime = 0.0f;
    if ( xRead.ChunkFields( xRecord ) )
        *this = xRead;
    else
        xRecord.Fail();
    return !xRecord.HasFailed();
}

void Tovak_PointsOfFame::Fields( Mireo_RecordCursor& xRecord )
{
    if ( xRecord.IsReading() )
        ReadChunk( xRecord );
    else
        WriteChunk( xRecord );
}

bool Tovak_PointsOfFame::ChunkFields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( FAME_VERSION );
    if ( !MIREO_VERIFY( uVersion <= FAME_VERSION, "Unhandled chunkbuffer version" ) )
        return false;

    xRecord.Field( m_iNumberOfEvents, m_uOwner );
    if ( uVersion > 0 )
    {
        xRecord.Field( m_fStreakTime );
        for ( int32_t* piCount : { &m_iStreak, &m_iShots, &m_iKills } )
            Tovak_BoundedField( xRecord, *piCount, 0, FAME_MOST_SHOTS );
        xRecord.Field( m_fDamageTaken );
    }
    // This must come before the events, because the count sets the length of the span over the
    // fixed array.
    if ( !MIREO_VERIFY( m_iNumberOfEvents >= 0 && m_iNumberOfEvents <= MAX_EVENTS, "Tried to load too many POF events." ) )
        return false;

    // Stops at the first event that is refused, and then does not look for the trailer. The
    // trailer shows that reading ended where writing did.
    return std::ranges::all_of( std::span( m_axEvents ).first( m_iNumberOfEvents ),
                                [&]( Tovak_PointOfFameEvent& xEvent ) { return Fame_EventFields( xRecord, xEvent ); } ) &&
           MIREO_VERIFY( xRecord.Marker( FAME_TRAILER ), "Trailer Check failed" );
}

// ---- Frame and events

void Tovak_PointsOfFame::Update()
{
    // Targets killed between two updates count as hit by one shot.
    m_iTargetsThisFrame = 0;
    m_fStreakTime -= Mireo_Timers::GetGameFrameTime();
    if ( m_fStreakTime < 0.0f )
    {
        m_fStreakTime = 0.0f;
        m_iStreak = 0;
    }

    // The exchange empties the value, so a distance is announced once. Several kills in a frame
    // overwrite it, and only the last one is sent.
    if ( const std::optional<float> fDistance = std::exchange( m_fLongestShotToAnnounce, std::nullopt ) )
        Announce( TOVAK_CONSOLE_FAME_LONGEST_SHOT, static_cast<uint32_t>( std::lround( *fDistance ) ) );
    if ( const std::optional<float> fDistance = std::exchange( m_fRemarkableShotToAnnounce, std::nullopt ) )
        Announce( TOVAK_CONSOLE_FAME_REMARKABLE_SHOT, static_cast<uint32_t>( std::lround( *fDistance ) ) );
}

bool Tovak_PointsOfFame::ScoreKill( const Tovak_Fame_Hit& xHit )
{
    if ( !MIREO_VERIFY( m_bServer, "Cannot add POF events on client" ) )
        return false;

    // Hits that do not kill count too, and this comes before the checks on the target: they are
    // what lowers the accuracy.
    m_iShots += xHit.m_bScoped;
    const Tovak_ServerEntity_Player* const pxOwner = Tovak_ServerEntity_Player::FindByGuid( m_uOwner );
    const Tovak_ServerEntity_PhysicalObject* const pxTarget = Tovak_ServerEntity_PhysicalObject::FindByGuid( xHit.m_uTarget );
    bool bWorthWatching = false;
    if ( MIREO_VERIFY( pxOwner, "Player not found" ) && pxTarget && xHit.m_uTarget != m_uOwner &&
         pxTarget->IsHostileToTeam( pxOwner->m_eTeam ) && pxTarget->IsDestroyed() )
    {
        const float fDistance = ( pxTarget->GetPosition() - pxOwner->GetPosition() ).Magnitude();
        // Must come before ScoreScopedKill, which reads the number of targets including this one.
        NoteTarget( xHit.m_uTarget );
        if ( const Tovak_ServerEntity_BadGuy* const pxSoldier = Tovak_ServerEntity_BadGuy::FindByGuid( xHit.m_uTarget ) )
            bWorthWatching = ScoreSoldier( xHit, *pxSoldier, fDistance );
        if ( xHit.m_bScoped )
            bWorthWatching |= ScoreScopedKill( xHit, *pxTarget, fDistance );
        // Whatever it has earned, a kill nearer than 30 m is not worth watching.
        bWorthWatching &= fDistance >= FAME_NEAR;
    }
    // Also needed when nobody died, since the shot count may have grown.
    RefreshAccuracyBonus();
    return bWorthWatching;
}

void Tovak_PointsOfFame::NoteTarget( uint32_t uTarget )
{
    // A target hit twice in a frame is noted once. Beyond the sixteenth they are dropped, which
    // costs nothing, as the awards end at four.
    if ( m_iTargetsThisFrame < MAX_TARGETS_A_FRAME &&
         std::ranges::count( std::span( m_auTargetsThisFrame ).first( m_iTargetsThisFrame ), uTarget ) == 0 )
        m_auTargetsThisFrame[m_iTargetsThisFrame++] = uTarget;
}

bool Tovak_PointsOfFame::ScoreSoldier( const Tovak_Fame_Hit& xHit, const Tovak_ServerEntity_BadGuy& xSoldier, float fDistance )
{
    // Both are for stealth.
    const bool bSilent =
        !xSoldier.HasPlayerNoticed() && Tovak_Score_Rules::IsSilentWeapon( xHit.m_eWeapon ) && fDistance < FAME_NEAR;
    const bool bLong = !xSoldier.HasPlayerNoticed() && fDistance > FAME_FAR;
    if ( bSilent )
        Award( TOVAK_FAME_SILENT_KILL );
    if ( bLong )
    {
        m_fStreakTime = FAME_STREAK_SECONDS;
        // The streak picks the award: the first long shot is worth 125, the second 250, and the
        // third and later ones 500 each, before the difficulty.
        Award( Tovak_Fame_Event{ std::min<int32_t>( TOVAK_FAME_LONG_SHOT + m_iStreak++, TOVAK_FAME_LONG_SHOTS_IN_A_ROW ) } );
    }

    const bool bTrap = Fame_IsTrap( xHit.m_eWeapon ) && fDistance > FAME_NEAR;
    if ( bTrap )
        Award( TOVAK_FAME_TRAP );
    // A stealthy kill is worth watching only through the scope, and not when a trap did it.
    return ( bSilent || bLong ) && xHit.m_bScoped && !bTrap;
}

bool Tovak_PointsOfFame::ScoreScopedKill( const Tovak_Fame_Hit& xHit, const Tovak_ServerEntity_PhysicalObject& xTarget,
                                          float fDistance )
{
    ++m_iKills;
    bool bAwarded = false;
    const auto fnAwardIf = [&]( bool bEarned, Tovak_Fame_Event eType ) {
        if ( bEarned )
            Award( eType );
        bAwarded |= bEarned;
    };
    // Kills arrive one at a time, so the awards add up: three scoped kills in a frame earn 125 at
    // the second and 250 at the third, 375 base points in all.
    fnAwardIf( m_iTargetsThisFrame == 2, TOVAK_FAME_TWO_WITH_ONE_SHOT );
    fnAwardIf( m_iTargetsThisFrame == 3, TOVAK_FAME_THREE_WITH_ONE_SHOT );
    fnAwardIf( m_iTargetsThisFrame == 4, TOVAK_FAME_FOUR_WITH_ONE_SHOT );
    if ( fDistance <= FAME_NEAR )
        return bAwarded;

    const Tovak_ServerEntity_Actor* const pxActor = Tovak_ServerEntity_Actor::FindByGuid( xTarget.GetGuid() );
    fnAwardIf( xHit.m_bHeadShot, TOVAK_FAME_REMARKABLE_SHOT );
    fnAwardIf( pxActor && pxActor->GetAimVector().Magnitude() > FAME_MOVING_SPEED, TOVAK_FAME_MOVING_TARGET );
    fnAwardIf( xHit.m_bExplosiveHit, TOVAK_FAME_TRAP );
    // The award itself has no message in the table; Update sends one with this distance.
    if ( xHit.m_bHeadShot )
        m_fRemarkableShotToAnnounce = fDistance;

    const int iLongest = Fame_GetLongestShotPoints( fDistance ) * GetDifficultyPoints();
    // The best shot so far is kept, and an equal one does not replace it. With a factor of 0 both
    // sides are 0, so nothing is announced.
    if ( iLongest <= GetTotalForEvent( TOVAK_FAME_LONGEST_SHOT ) )
        return bAwarded;
    SetBonus( TOVAK_FAME_LONGEST_SHOT, iLongest );
    m_fLongestShotToAnnounce = fDistance;
    return true;
}

void Tovak_PointsOfFame::TakeDamage( float fAmount )
{
    // The damage adds up over the mission and is never taken back here, so healing does not
    // restore the bonus.
    m_fDamageTaken += fAmount;
    const auto iPercentLeft = static_cast<int>( std::lround( std::clamp( 100.0f - m_fDamageTaken, 0.0f, 100.0f ) ) );
    // Multiplies before dividing, to keep the whole percents: 25 damage at a factor of 4 gives 75
    // * 4 * 500 / 100 = 1500.
    SetBonus( TOVAK_FAME_HEALTH_BONUS, iPercentLeft * GetDifficultyPoints() * FAME_FULL_HEALTH_POINTS / 100 );
}

void Tovak_PointsOfFame::RefreshAccuracyBonus()
{
    // Nothing to divide by until a scoped shot has hit.
    if ( m_iShots == 0 )
        return;

    // A chunk limits the two counts separately, so kills read from one may exceed the shots. 64
    // bits are needed because a million of each at a factor of 10 makes a product of 5e14.
    const int64_t iKills = std::min( m_iKills, m_iShots );
    // Points for the kills times the share of shots that killed: 6 kills in 8 shots at a factor of
    // 4 give 36 * 4 * 50 / 8 = 900.
    SetBonus( TOVAK_FAME_ACCURACY_BONUS,
              static_cast<int>( iKills * iKills * GetDifficultyPoints() * FAME_ACCURACY_POINTS / m_iShots ) );
}

void Tovak_PointsOfFame::ApplySavePenalty()
{
    for ( Tovak_PointOfFameEvent& xEvent : std::span( m_axEvents ).first( m_iNumberOfEvents ) )
    {
        // Awards shrink by a tenth, 400 to 360, and again with each penalty. Health and accuracy
        // pay through the counts below instead, and the longest shot keeps its points.
        if ( GetBasePoints( xEvent.m_eType ) != FAME_WORKED_OUT )
            xEvent.m_iPoints =
                std::max<int32_t>( std::lround( FAME_PENALTY_SHARE_KEPT * static_cast<float>( xEvent.m_iPoints ) ), 0 );
    }
    TakeDamage( FAME_PENALTY_DAMAGE );
    // These count as shots that did not kill: 6 kills in 8 become 6 in 18, and a bonus of 900
    // drops to 400.
    m_iShots += FAME_PENALTY_SHOTS;
    RefreshAccuracyBonus();
}

void Tovak_PointsOfFame::AddEvent( Tovak_Fame_Event eType, int iMessage, int iPoints )
{
    // The bonuses take three of the places, which leaves 97 for awards. An event that finds no
    // room is not announced either.
    if ( !MIREO_VERIFY( m_iNumberOfEvents < MAX_EVENTS, "Run out of POF Events!" ) )
        return;

    m_axEvents[m_iNumberOfEvents++] = { eType, iMessage, iPoints };
    if ( iMessage != TOVAK_CONSOLE_NONE )
        Announce( iMessage );
}

void Tovak_PointsOfFame::Award( Tovak_Fame_Event eType )
{
    // The factor is applied now and the product stored, so a later change of difficulty does not
    // touch awards already made.
    AddEvent( eType, s_axFameEvents[eType].m_eMessage, GetBasePoints( eType ) * GetDifficultyPoints() );
}

void Tovak_PointsOfFame::SetBonus( Tovak_Fame_Event eType, int iPoints )
{
    const std::span<Tovak_PointOfFameEvent> axEvents = std::span( m_axEvents ).first( m_iNumberOfEvents );
    // Replaces the points instead of adding to them. Without an entry of that type nothing
    // happens.
    if ( const auto pxBonus = std::ranges::find( axEvents, eType, &Tovak_PointOfFameEvent::m_eType ); pxBonus != axEvents.end() )
        pxBonus->m_iPoints = iPoints;
}

void Tovak_PointsOfFame::Announce( int iMessage, uint32_t uValue ) const
{
    // The profile's setting can silence messages in a local game only. In a network game, or
    // without a profile, they are sent.
    const Tovak_ProfileData* const pxProfile =
        Tovak_Game_Mode::IsGameNetworked() ? nullptr : Tovak_Game_Mode::GetPlayerProfile( 0 );
    if ( !pxProfile || pxProfile->m_bPointsMessages )
        Tovak_ConsoleMessage_System::SendShortConsoleMessage( iMessage, uValue, MIREO_DEST_PLAYERS_CLIENT, m_uOwner );
}

// ---- Questions

int Tovak_PointsOfFame::GetEventCount( int eEvent ) const
{
    // The bonuses are entries like the others, so each counts as one from the start, even at 0
    // points.
    return static_cast<int>( std::ranges::count( GetEvents(), eEvent, &Tovak_PointOfFameEvent::m_eType ) );
}

int Tovak_PointsOfFame::GetTotalForEvent( int eEvent ) const
{
    int iTotal = 0;
    for ( const Tovak_PointOfFameEvent& xEvent : GetEvents() )
        iTotal += xEvent.m_eType == eEvent ? xEvent.m_iPoints : 0;
    return iTotal;
}

int Tovak_PointsOfFame::GetTotal() const
{
    int iTotal = 0;
    for ( const Tovak_PointOfFameEvent& xEvent : GetEvents() )
        iTotal += xEvent.m_iPoints;
    return iTotal;
}
