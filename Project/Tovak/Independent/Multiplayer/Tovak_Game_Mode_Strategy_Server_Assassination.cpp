/*
 * Runs the server's side of a mode in which assassins hunt targets that bodyguards protect. Each
 * frame of play, Update handles zones and escapes, then checks whether the targets are dead, then
 * moves the end countdown. Kills and dog tags come in through the callbacks between frames, which
 * score, send console lines and take lives. The two halves meet in the entity lists, the client
 * records and the tags left lying, from which IsDecided works out whether the round has a result.
 * Roles are told apart by HasSpecialRole, which is true of the assassins.
 */
#include "Multiplayer/Tovak_Game_Mode_Strategy_Server_Assassination.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_MultiplayerVolume.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_ServerEntity_AssassinationTarget.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_ConsoleMessage_System.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Multiplayer/Tovak_Game_Server_Network.h"
#include "Multiplayer/Tovak_Game_Server_State.h"
#include "Multiplayer/Tovak_Match_Console.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Scoring/Tovak_MP_Stats.h"
#include "Scoring/Tovak_Score_System.h"

namespace
{
using Assassination_Player = Tovak_ServerEntity_Player;
using Assassination_Target = Tovak_ServerEntity_AssassinationTarget;
using Assassination_Zone = Tovak_ServerEntity_MultiplayerVolume;

// A start value only. OnPlayerKilled takes no life from a bodyguard under the same option, so this
// number doesn't run down.
constexpr int ASSASSINATION_UNLIMITED_LIVES = 10000;

// Seconds.
constexpr float ASSASSINATION_EARLIEST_DECISION = 10.0f;
constexpr float ASSASSINATION_EARLIEST_END = 2.0f;      // of the countdown: until then the last dog tag may still fall
constexpr float ASSASSINATION_ZONE_CHANGE_DELAY = 0.5f; // until the first points after entering or leaving a zone

const Tovak_Assassination_Options& Assassination_GetOptions()
{
    return Tovak_Game_Mode::GetGameOptions().m_xAssassination;
}

bool Assassination_IsPlaying( const Assassination_Player& xPlayer )
{
    return xPlayer.GetMultiplayerState() == TovakPlayer_Playing && !xPlayer.IsDestroyed();
}

int Assassination_CountLivingTargets()
{
    // A level without targets is reported and then treated as if one lived. A count of 0 would
    // make UpdateTargetsDead or IsDecided take the targets for killed.
    if ( !MIREO_VERIFY( Assassination_Target::s_xTargetList.GetCount() > 0, "No assassination target present in the level." ) )
        return 1;

    int iCount = 0;
    // Each test yields 0 or 1, so a target adds one only if it is neither destroyed nor out.
    Assassination_Target::s_xTargetList.ForEach(
        [&]( const Assassination_Target& xTarget ) { iCount += !xTarget.IsDestroyed() && !xTarget.IsOut(); } );
    return iCount;
}

// A player without statistics is passed over silently, so callers can score whole lists without
// checking.
void Assassination_Score( const Assassination_Player& xPlayer, Tovak_MP_Event eEvent, int iPoints )
{
    if ( Tovak_MP_Stats* const pxStats = xPlayer.GetMPStats() )
        pxStats->AddHits( eEvent, iPoints );
}

// Team mates get their share whether or not they are playing at the moment; only the player
// himself is left out, as he is scored separately.
void Assassination_ScoreTeamMates( const Assassination_Player& xPlayer, Tovak_MP_Event eEvent, int iPoints )
{
    Assassination_Player::s_xPlayerList.ForEach( [&]( const Assassination_Player& xOther ) {
        if ( &xOther != &xPlayer && xOther.m_eTeam == xPlayer.m_eTeam )
            Assassination_Score( xOther, eEvent, iPoints );
    } );
}

void Assassination_Tell( const Assassination_Player& xPlayer, int eLine, uint32_t uValue )
{
    if ( eLine != TOVAK_CONSOLE_NONE )
        Tovak_ConsoleMessage_System::SendShortConsoleMessage( eLine, uValue, MIREO_DEST_PLAYERS_CLIENT, xPlayer.GetGuid() );
}

// The chooser is asked once for each player and can skip one by giving TOVAK_CONSOLE_NONE. The
// value is the same for all; where it differs from player to player, as in OnTargetKilled, the
// caller has to loop by itself.
template <class Choose> void Assassination_TellAll( Choose fnChooseLine, uint32_t uValue )
{
    Assassination_Player::s_xPlayerList.ForEach(
        [&]( const Assassination_Player& xPlayer ) { Assassination_Tell( xPlayer, fnChooseLine( xPlayer ), uValue ); } );
}

// Also of one that was just taken, and is about to go.
bool Assassination_IsTargetsTag( const Tovak_ServerEntity_PhysicalObject& xTag )
{
    // The tag itself doesn't say whose kind it is. Its owner's guid is looked up among the
    // targets, so a player's tag gives false, and so does an object that isn't a pickup.
    const auto* const pxPickup = Tovak_ServerEntity_PickupObject::s_xPickupList.FindObject( xTag.GetGuid(), false );
    return pxPickup && Assassination_Target::FindByGuid( pxPickup->GetOwnerGuid() );
}

// The shared search behind both questions about tags. One that can't be picked up doesn't count as
// lying, so nothing waits for it.
template <class Test> bool Assassination_IsTagLying( Test fnTest )
{
    return Tovak_ServerEntity_PickupObject::s_xPickupList.FindIf( [&]( const Tovak_ServerEntity_PickupObject& xPickup ) {
        return xPickup.GetItemType() == TOVAK_ITEM_DOGTAG && xPickup.CanBePickedUp() && fnTest( xPickup );
    } );
}
}

// ---- The course of a match

void Tovak_Game_Mode_Strategy_Server_Assassination::OnWarmUp()
{
    Tovak_Game_Mode_Strategy_Server_Roles::OnWarmUp();
    // This object serves match after match, so the countdown and the flag of the last round have
    // to be put back before play begins.
    m_fEndCountdown = END_COUNTDOWN;
    m_bTargetsDead = false;
}

void Tovak_Game_Mode_Strategy_Server_Assassination::Update()
{
    // The order matters for the frame in which the last target goes: UpdateZones has already run
    // when the flag is set, so the exits work from the next frame on. The countdown comes last and
    // sees who escaped in this frame.
    UpdateZones();
    UpdateTargetsDead();
    UpdateEndCountdown();
}

void Tovak_Game_Mode_Strategy_Server_Assassination::UpdateZones()
{
    if ( Assassination_Zone::s_xVolumeList.GetCount() == 0 )
        Assassination_Zone::CreateDefaultGuardZone(); // none, in a level that isn't made for the mode: then all is patrol

    Assassination_Player::s_xPlayerList.ForEach( [this]( Assassination_Player& xPlayer ) {
        if ( !Assassination_IsPlaying( xPlayer ) )
            return;
        // Only bodyguards have patrol timers; for an assassin the zones mean nothing until the
        // targets are dead, and then only the escape zones count.
        if ( !HasSpecialRole( xPlayer ) )
            UpdatePatrol( xPlayer );
        else if ( m_bTargetsDead &&
                  Assassination_Zone::IsInsideZone( xPlayer.GetPosition(), Assassination_Zone::KIND_ESCAPE_ZONE ) )
            Escape( xPlayer );
    } );
}

// A bodyguard loses points near the target, and earns some on patrol while one lives.
void Tovak_Game_Mode_Strategy_Server_Assassination::UpdatePatrol( const Tovak_ServerEntity_Player& xBodyguard )
{
    Tovak_Client_Record* const pxClient = FindClient( xBodyguard );
    if ( !pxClient )
        return;

    const Tovak_Assassination_Options& xOptions = Assassination_GetOptions();
    const bool bTooClose = Assassination_Zone::IsInsideZone( xBodyguard.GetPosition(), Assassination_Zone::KIND_GUARD_ZONE );
    const float fInterval = bTooClose ? xOptions.m_fInsideZoneInterval : xOptions.m_fOutsideZoneInterval;
    const float fOtherInterval = bTooClose ? xOptions.m_fOutsideZoneInterval : xOptions.m_fInsideZoneInterval;

    // Index 0 is the timer outside the zone, 1 the one inside. The timer of the side he isn't on
    // is held half a second short of its interval. With 5 seconds inside, it waits at 4.5 while he
    // is outside, so his first points come 0.5 seconds after he enters and the next ones after a
    // full 5.
    pxClient->m_afZoneTimers[!bTooClose] = fOtherInterval - ASSASSINATION_ZONE_CHANGE_DELAY;
    float& fTimer = pxClient->m_afZoneTimers[bTooClose];
    fTimer += Mireo_Timers::GetGameFrameTime();
    if ( fTimer < fInterval )
        return;
    fTimer = 0.0f;

    // The options give tenths of a point per second. A value of -20 with an interval of 5 seconds
    // is -2 per second and -10 points at a time. The cast cuts off the fraction: 15 with 3 seconds
    // is 4.5 and gives 4. The points are added in both cases, so a loss needs a negative option.
    const float fPerSecond =
        0.1f * static_cast<float>( bTooClose ? xOptions.m_iInsideZonePoints : xOptions.m_iOutsideZonePoints );
    const int iPoints = static_cast<int>( fPerSecond * fInterval );
    if ( bTooClose )
    {
        Assassination_Score( xBodyguard, TOVAK_MP_EVENT_CLOSE_GUARD, iPoints );
        // This line carries the rate per second, while the one for patrol carries the points just
        // given.
        Assassination_Tell( xBodyguard, TOVAK_CONSOLE_TOO_CLOSE_TO_TARGET,
                            Tovak_PackNameAndPoints( 0, static_cast<int>( fPerSecond ) ) );
    }
    else if ( Assassination_CountLivingTargets() > 0 )
    {
        Assassination_Score( xBodyguard, TOVAK_MP_EVENT_ON_PATROL, iPoints );
        Assassination_Tell( xBodyguard, TOVAK_CONSOLE_ON_PATROL, Tovak_PackNameAndPoints( 0, iPoints ) );
    }
}

// He watches the rest of the round.
void Tovak_Game_Mode_Strategy_Server_Assassination::Escape( Tovak_ServerEntity_Player& xAssassin )
{
    Tovak_Client_Record* const pxClient = FindClient( xAssassin );
    if ( !pxClient )
        return;
    // Marked in the client record as well as in the player's state, because the record is what
    // lives are kept in and the state is only what he does now.
    pxClient->m_bOut = true;

    const int iPoints = Assassination_GetOptions().m_iEscapePoints;
    Assassination_Score( xAssassin, TOVAK_MP_EVENT_ESCAPE, iPoints );
    Assassination_TellAll(
        [&]( const Assassination_Player& xPlayer ) {
            return &xPlayer == &xAssassin ? TOVAK_CONSOLE_YOU_ESCAPED : TOVAK_CONSOLE_ASSASSIN_ESCAPED;
        },
        Tovak_PackNameAndPoints( xAssassin.GetGuid(), iPoints ) );
    // Ends his playing state, which UpdateZones asks for. Without it he would escape, and score,
    // again in the next frame while he stands in the zone.
    xAssassin.SetMultiplayerState( TovakPlayer_Spectate );
}

void Tovak_Game_Mode_Strategy_Server_Assassination::UpdateTargetsDead()
{
    // Happens once a round, and only where the assassins have to escape after the kill. A target's
    // tag that is still lying holds it back if it is worth points, so that they can fetch it
    // first; a tag worth 0 is not waited for.
    if ( m_bTargetsDead || !Tovak_Game_Mode::GetModeOptions().m_bEscapeAfterKill || Assassination_CountLivingTargets() > 0 ||
         ( Assassination_GetOptions().m_iTargetTagPoints != 0 && IsTargetsTagLying() ) )
        return;

    // Has to be set before the loop: BriefLateJoiner sends nothing while the flag is false. The
    // message it sends is the one that turns the clients' markers to the exits.
    m_bTargetsDead = true;
    Assassination_Player::s_xPlayerList.ForEach(
        [this]( const Assassination_Player& xPlayer ) { BriefLateJoiner( xPlayer.GetGuid() ); } );
    Assassination_TellAll(
        [this]( const Assassination_Player& xPlayer ) {
            return HasSpecialRole( xPlayer ) ? TOVAK_CONSOLE_TARGETS_DEAD_ESCAPE : TOVAK_CONSOLE_TARGETS_DEAD_STOP_THEM;
        },
        0 );
}

void Tovak_Game_Mode_Strategy_Server_Assassination::UpdateEndCountdown()
{
    if ( !IsDecided() ) // any more, perhaps: a late comer may have taken the role
    {
        m_fEndCountdown = END_COUNTDOWN;
        return;
    }

    // Stops at zero instead of going below it, however long the frame was.
    m_fEndCountdown = std::max( m_fEndCountdown - Mireo_Timers::GetGameFrameTime(), 0.0f );
    // True once more than the first two seconds of the countdown have passed and no assassin's tag
    // is lying. From a countdown of 10, that would be below 8.
    const bool bNothingToFall = m_fEndCountdown < END_COUNTDOWN - ASSASSINATION_EARLIEST_END && !IsAssassinsTagLying();
    // The rest of the countdown is there for taking a last tag. It is cut short when there are no
    // tags in this game, when no bodyguard is left to take one, or when none is lying.
    if ( Tovak_Game_Mode::GetDogTagMode() == TOVAK_DOG_TAGS_OFF || CountPlayersLeft( GetTeams().m_eCommon ) == 0 ||
         bNothingToFall )
        m_fEndCountdown = 0.0f;
}

void Tovak_Game_Mode_Strategy_Server_Assassination::OnPlayEnd()
{
    Assassination_Player::s_xPlayerList.ForEach( [this]( const Assassination_Player& xPlayer ) {
        // Scores one event for each surviving target instead of one sum, so two survivors give
        // every bodyguard two events. Assassins start at 0 and the loop doesn't run for them.
        for ( int iTarget = HasSpecialRole( xPlayer ) ? 0 : Assassination_CountLivingTargets(); iTarget > 0; --iTarget )
            Assassination_Score( xPlayer, TOVAK_MP_EVENT_TARGET_SURVIVED, Assassination_GetOptions().m_iSurvivingTargetPoints );
    } );
}

void Tovak_Game_Mode_Strategy_Server_Assassination::SendGameAwards()
{
    // Gives no points; it only tells everyone whether an assassin was still in the round at its
    // end.
    Tovak_ConsoleMessage_System::SendToAllPlayers(
        CountPlayersLeft( GetTeams().m_eSpecial ) > 0 ? TOVAK_CONSOLE_ASSASSIN_AT_LARGE : TOVAK_CONSOLE_NO_ASSASSIN_LEFT );
}

// ---- Players

void Tovak_Game_Mode_Strategy_Server_Assassination::BriefLateJoiner( uint32_t uPlayer ) const
{
    // Serves two callers' needs: UpdateTargetsDead uses it to tell each player at the moment
    // itself, and one who joins later gets the same message. Outside play it stays silent, as the
    // flag may still be that of the round before.
    if ( m_bTargetsDead && g_xServerState.m_eMatchState == TOVAK_MATCH_PLAYING )
        Tovak_Game_Info::SendToClients( Mireo_Network::AllocateMessage( TOVAK_MSG_ALL_TARGETS_DEAD ), uPlayer, true );
}

// Nobody is brought back for the last seconds. Who hasn't played yet has nothing to wait for: he gets in at any time, or a round
// that is no longer than the wait would be played by nobody.
bool Tovak_Game_Mode_Strategy_Server_Assassination::CanRespawn( uint32_t uPlayer ) const
{
    // With a respawn time of 10 seconds and 8 remaining, one who has died stays out while one who
    // awaits his first spawn gets in. An assassin isn't brought back at all once the round is
    // decided, or his return could undo the result.
    const Tovak_ServerEntity_Player* const pxPlayer = Assassination_Player::FindByGuid( uPlayer );
    return pxPlayer && Tovak_Game_Mode_Strategy_Server_Roles::CanRespawn( uPlayer ) &&
           !( HasSpecialRole( *pxPlayer ) && IsDecided() ) &&
           ( pxPlayer->IsAwaitingFirstSpawn() ||
             Tovak_Game_Server_Network::GetTimeRemaining() >= Tovak_Game_Mode::GetRespawnTime() );
}

int Tovak_Game_Mode_Strategy_Server_Assassination::GetCommonLives() const
{
    // Without the option a bodyguard has a single life, which OnPlayerKilled takes at his first
    // death.
    return Tovak_Game_Mode::GetModeOptions().m_bUnlimitedLives ? ASSASSINATION_UNLIMITED_LIVES : 1;
}

// No strict order: of two of whom one has had fewer turns and the other an earlier one, each is before the other.
bool Tovak_Game_Mode_Strategy_Server_Assassination::IsNextInTurn( const Tovak_Client_Record& xClient,
                                                                  const Tovak_Client_Record& xOther ) const
{
    // If one has had 1 turn, the last in game 5, and the other 2 turns, the last in game 3, this
    // is true both ways round. It therefore can't serve as the comparison of std::sort, which
    // requires a strict order.
    return xClient.m_iRoleTurns < xOther.m_iRoleTurns || xClient.m_iLastRoleGame < xOther.m_iLastRoleGame ||
           GetScore( xClient ) < GetScore( xOther );
}

// ---- Kills

void Tovak_Game_Mode_Strategy_Server_Assassination::OnPlayerKilled( uint32_t uKiller, uint32_t uVictim )
{
    const Tovak_ServerEntity_Player* const pxKiller = Assassination_Player::FindByGuid( uKiller );
    const Tovak_ServerEntity_Player* const pxVictim = Assassination_Player::FindByGuid( uVictim );
    // Both guids have to be those of players; otherwise nothing is scored and no life is taken.
    if ( !pxKiller || !pxVictim )
        return;

    Tovak_Client_Record* const pxClient = FindClient( *pxVictim );
    if ( !MIREO_VERIFY( pxClient, "Invalid client info." ) )
        return;
    // The victim's role decides first. Below this line he is a bodyguard, so only an assassin
    // earns points for the kill; a bodyguard who kills another earns none, but the life is still
    // lost.
    if ( HasSpecialRole( *pxVictim ) )
        return OnAssassinKilled( *pxKiller, *pxVictim, *pxClient );

    if ( HasSpecialRole( *pxKiller ) )
        Assassination_Score( *pxKiller, TOVAK_MP_EVENT_BODYGUARD_KILLED, Assassination_GetOptions().m_iBodyguardKilledPoints );
    if ( !Tovak_Game_Mode::GetModeOptions().m_bUnlimitedLives )
        pxClient->LoseLife();
}

void Tovak_Game_Mode_Strategy_Server_Assassination::OnAssassinKilled( const Tovak_ServerEntity_Player& xKiller,
                                                                      const Tovak_ServerEntity_Player& xVictim,
                                                                      Tovak_Client_Record& xClient )
{
    const Tovak_Assassination_Options& xOptions = Assassination_GetOptions();
    // False if an assassin was killed by his own side or by himself; then nobody scores, though
    // the life can still go.
    const bool bStopped = !HasSpecialRole( xKiller );
    if ( bStopped )
    {
        Assassination_Score( xKiller, TOVAK_MP_EVENT_ASSASSIN_KILLED, xOptions.m_iAssassinKilledPoints );
        Assassination_ScoreTeamMates( xKiller, TOVAK_MP_EVENT_TEAM_KILLED_ASSASSIN, xOptions.m_iAssassinKilledShare );
    }

    // A limit of 0 means that assassins' lives aren't counted, and the test comes first so that
    // LoseLife isn't called at all then. The lines below are sent only for the death that puts him
    // out, not for earlier ones.
    if ( Tovak_Game_Mode::GetModeOptions().m_xLimits.m_uLives == 0 || !xClient.LoseLife() )
        return;
    Assassination_TellAll(
        [&]( const Assassination_Player& xPlayer ) {
            // The victim is tested before the killer, so one who killed himself is told that he is
            // out.
            return &xPlayer == &xVictim               ? TOVAK_CONSOLE_ASSASSIN_YOU_ARE_OUT
                   : &xPlayer == &xKiller && bStopped ? TOVAK_CONSOLE_YOU_STOPPED_ASSASSIN
                                                      : TOVAK_CONSOLE_ASSASSIN_STOPPED;
        },
        Tovak_PackNameAndPoints( xVictim.GetGuid(), xOptions.m_iAssassinKilledPoints ) );
}

void Tovak_Game_Mode_Strategy_Server_Assassination::OnTargetKilled( uint32_t uTarget, uint32_t uKiller )
{
    const Assassination_Target* const pxTarget = Assassination_Target::FindByGuid( uTarget );
    const Tovak_ServerEntity_Player* const pxKiller = Assassination_Player::FindByGuid( uKiller );
    // The order of the checks matters: the killer's role can be asked only after he is known to
    // exist.
    if ( !MIREO_VERIFY( pxTarget, "Assassination mode : Invalid assassination target." ) ||
         !MIREO_VERIFY( pxKiller, "Assassination mode : Invalid assassin." ) ||
         !MIREO_VERIFY( HasSpecialRole( *pxKiller ),
                        "Assassination mode : a bodyguard killed a target. that should not happen :)_." ) )
        return;

    const int iPoints = Assassination_GetOptions().m_iTargetKilledPoints;
    const int iShare = Assassination_GetOptions().m_iTargetKilledShare;
    // If both values are 0, no event is recorded, not even one without points.
    if ( iPoints != 0 || iShare != 0 )
    {
        Assassination_Score( *pxKiller, TOVAK_MP_EVENT_TARGET_KILLED, iPoints );
        Assassination_ScoreTeamMates( *pxKiller, TOVAK_MP_EVENT_TEAM_KILLED_TARGET, iShare );
    }
    Assassination_Player::s_xPlayerList.ForEach( [&]( const Assassination_Player& xPlayer ) {
        const bool bKiller = &xPlayer == pxKiller;
        // With 50 points and a share of 0, the killer is told of his 50, while his team mates get
        // the same plain line as the bodyguards, with 0.
        const int iEarned = !HasSpecialRole( xPlayer ) ? 0 : bKiller ? iPoints : iShare;
        Assassination_Tell( xPlayer,
                            iEarned == 0 ? TOVAK_CONSOLE_TARGET_KILLED
                            : bKiller    ? TOVAK_CONSOLE_YOU_KILLED_TARGET
                                         : TOVAK_CONSOLE_TEAM_KILLED_TARGET,
                            Tovak_PackNameAndPoints( uKiller, iEarned ) );
    } );

    // The tag must not vanish by itself: UpdateTargetsDead and IsDecided can both wait for it to
    // be taken.
    if ( Tovak_Game_Mode::GetDogTagMode() != TOVAK_DOG_TAGS_OFF )
        Tovak_ServerEntity_RuntimePickup::Spawn( TOVAK_ITEM_DOGTAG, pxTarget->GetPosition(), pxTarget->GetOrientation(),
                                                 pxTarget->m_eTeam, pxTarget, uKiller,
                                                 Tovak_ServerEntity_RuntimePickup::ENDLESS_LIFE );
}

// ---- Dog tags

int Tovak_Game_Mode_Strategy_Server_Assassination::GetPickupPoints( uint32_t uPlayer,
                                                                    const Tovak_ServerEntity_PhysicalObject& xTag ) const
{
    const Tovak_Assassination_Options& xOptions = Assassination_GetOptions();
    // An assassin's tag is worth the same whoever takes it, so it is settled before the taker is
    // looked at. Any other tag, a target's or a bodyguard's, pays only an assassin.
    if ( HasSpecialRole( xTag ) )
        return xOptions.m_iAssassinTagPoints;

    const Tovak_ServerEntity_Player* const pxTaker = Assassination_Player::FindByGuid( uPlayer );
    if ( !pxTaker || !HasSpecialRole( *pxTaker ) )
        return 0;
    return Assassination_IsTargetsTag( xTag ) ? xOptions.m_iTargetTagPoints : xOptions.m_iBodyguardTagPoints;
}

int Tovak_Game_Mode_Strategy_Server_Assassination::GetPickupTeamPoints( uint32_t uPlayer,
                                                                        const Tovak_ServerEntity_PhysicalObject& xTag ) const
{
    const Tovak_Assassination_Options& xOptions = Assassination_GetOptions();
    if ( HasSpecialRole( xTag ) )
        return xOptions.m_iAssassinTagShare;

    const Tovak_ServerEntity_Player* const pxTaker = Assassination_Player::FindByGuid( uPlayer );
    // A bodyguard's tag gives the team nothing; only a target's tag taken by an assassin is shared
    // here.
    return pxTaker && HasSpecialRole( *pxTaker ) && Assassination_IsTargetsTag( xTag ) ? xOptions.m_iTargetTagShare : 0;
}

void Tovak_Game_Mode_Strategy_Server_Assassination::AnnouncePickupPoints( uint32_t uPlayer, int iPoints, int iTeamPoints )
{
    const Tovak_ServerEntity_Player* const pxTaker = Assassination_Player::FindByGuid( uPlayer );
    if ( !pxTaker )
        return;

    const int eTeamLine =
        HasSpecialRole( *pxTaker ) ? TOVAK_CONSOLE_ASSASSINS_DOGTAG_POINTS : TOVAK_CONSOLE_BODYGUARDS_DOGTAG_POINTS;
    Assassination_Player::s_xPlayerList.ForEach( [&]( const Assassination_Player& xPlayer ) {
        const bool bTaker = &xPlayer == pxTaker;
        // The other side hears nothing, and neither does a team mate whose share is 0, since a
        // line is sent only for points earned.
        const int iEarned = xPlayer.m_eTeam != pxTaker->m_eTeam ? 0 : bTaker ? iPoints : iTeamPoints;
        if ( iEarned != 0 )
            Assassination_Tell( xPlayer, bTaker ? int{ TOVAK_CONSOLE_YOUR_DOGTAG_POINTS } : eTeamLine,
                                Tovak_PackNameAndPoints( uPlayer, iEarned ) );
    } );
}

bool Tovak_Game_Mode_Strategy_Server_Assassination::HandlePickup( uint32_t uPlayer,
                                                                  const Tovak_ServerEntity_PhysicalObject& xTag )
{
    const Tovak_ServerEntity_Player* const pxTaker = Assassination_Player::FindByGuid( uPlayer );
    // Asked before the taker is checked, which works because both methods look him up themselves
    // and cope with not finding him.
    const int iPoints = GetPickupPoints( uPlayer, xTag );
    const int iTeamPoints = GetPickupTeamPoints( uPlayer, xTag );
    // True even when nothing was scored: the pickup counts as dealt with, and the answer doesn't
    // tell whether points were given. A tag worth 0 to the taker ends here too, so his team gets
    // no share of it.
    if ( !pxTaker || Tovak_Game_Mode::GetDogTagMode() == TOVAK_DOG_TAGS_OFF || iPoints == 0 )
        return true;

    Assassination_Score( *pxTaker, TOVAK_MP_EVENT_DOGTAG, iPoints );
    Assassination_ScoreTeamMates( *pxTaker, TOVAK_MP_EVENT_TEAM_TOOK_DOGTAG, iTeamPoints );
    AnnouncePickupPoints( uPlayer, iPoints, iTeamPoints );
    return true;
}

// ---- Questions

Tovak_Game_Mode_Strategy_Server_Roles::Teams Tovak_Game_Mode_Strategy_Server_Assassination::GetTeams() const
{
    // The options' first role is the bodyguards' and the second the assassins', the same reading
    // as on the clients.
    return { Assassination_GetOptions().m_iFirstRoleTeam, Assassination_GetOptions().m_iSecondRoleTeam };
}

bool Tovak_Game_Mode_Strategy_Server_Assassination::IsDecided() const
{
    // At exactly 10 seconds this still says no. Without the wait, a round that begins before any
    // assassin counts as present would be over at once.
    if ( Tovak_Game_Server::GetElapsedTime() <= ASSASSINATION_EARLIEST_DECISION )
        return false;

    // Any target's tag that can be taken holds the decision back, whatever it is worth, unlike in
    // UpdateTargetsDead, which ignores a tag worth 0.
    const bool bTagToTake = Tovak_Game_Mode::GetDogTagMode() != TOVAK_DOG_TAGS_OFF && IsTargetsTagLying();
    // No assassin left decides the round in either variant. Dead targets decide it only where no
    // escape is asked for; otherwise the round goes on until the assassins are gone, by escaping
    // or by being stopped.
    return CountPlayersLeft( GetTeams().m_eSpecial ) == 0 ||
           ( !Tovak_Game_Mode::GetModeOptions().m_bEscapeAfterKill && Assassination_CountLivingTargets() == 0 && !bTagToTake );
}

bool Tovak_Game_Mode_Strategy_Server_Assassination::IsAssassinsTagLying() const
{
    // Needs a lambda because the role is asked of this object; the test for a target's tag is a
    // free function and is passed as it is.
    return Assassination_IsTagLying( [this]( const auto& xTag ) { return HasSpecialRole( xTag ); } );
}

bool Tovak_Game_Mode_Strategy_Server_Assassination::IsTargetsTagLying() const
{
    return Assassination_IsTagLying( Assassination_IsTargetsTag );
}
