// What the mission's music knows of the soldiers, the vehicles and the players.

#include "Sound/Tovak_Music_System.h"

#include "Ai/Tovak_AI_Memory.h"
#include "Ai/Tovak_AI_System.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Game/Tovak_Game_Mode.h"

namespace
{
constexpr uint32_t s_auMusicPlayerGuids[] = { MIREO_GUID_PLAYER_START, MIREO_GUID_PLAYER_START + 1 };

constexpr float DANGER_OF_FIGHTER = 0.55f, DANGER_OF_SEARCHER = 0.1f, DANGER_MOST = 10.0f;
// Above zero, so that he still rules out sneaking music and phrases, but far too little to bring
// tension by himself.
constexpr float DANGER_OF_MARKSMAN = 0.01f; // music would give him away
constexpr float DANGER_RECORD_SECONDS = 30.0f;
constexpr float SNEAK_FORGOTTEN_SECONDS = 45.0f, SNEAK_RANGE = 12.0f;
constexpr float LULL_SECONDS_WITHOUT_FIRING = 30.0f, LULL_SECONDS_STILL = 3.0f;

bool MusicSenses_IsPlayer( uint32_t uGuid )
{
    return std::ranges::count( s_auMusicPlayerGuids, uGuid ) > 0;
}

bool MusicSenses_AnyPlayer( auto fnTest )
{
    return std::ranges::any_of( s_auMusicPlayerGuids, [&]( uint32_t uGuid ) {
        const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( uGuid );
        // A guid without a player fails the test, so fnTest can rely on its reference.
        return pxPlayer && fnTest( *pxPlayer );
    } );
}

bool MusicSenses_IsAtLarge( const Tovak_ServerEntity_Actor& xActor )
{
    // The last test is what lets the functions below use GetAISystem without checking it; they
    // must ask this first.
    return xActor.CanUpdate() && !xActor.IsInactive() && !xActor.IsDestroyed() && xActor.GetAISystem();
}

bool MusicSenses_IsEnemy( const Tovak_ServerEntity_BadGuy& xSoldier )
{
    // Being hostile to one of the players is enough.
    return MusicSenses_IsAtLarge( xSoldier ) && !xSoldier.IsWounded() &&
           MusicSenses_AnyPlayer(
               [&]( const Tovak_ServerEntity_Player& xPlayer ) { return xSoldier.IsHostileTo( xPlayer.GetGuid() ); } );
}

bool MusicSenses_IsAfterPlayer( const Tovak_AI_MemoryRecord& xTarget )
{
    return xTarget.IsValid() && MusicSenses_IsPlayer( xTarget.m_uGuid ) && xTarget.GetAge() < DANGER_RECORD_SECONDS;
}

float MusicSenses_GetDanger( const Tovak_ServerEntity_BadGuy& xSoldier )
{
    // Must come before the look at the target record, as it also makes sure that there is an AI
    // system.
    if ( !MusicSenses_IsEnemy( xSoldier ) ||
         !( xSoldier.m_eAIAliveState == BADGUY_AI_ALIVE_STATE_ALERTED || xSoldier.IsUnderTeamOrders() ) )
        return 0.0f;

    const Tovak_AI_MemoryRecord& xTarget = xSoldier.GetAISystem()->GetTargetRecord();
    // He fights if a player is his target now; a record of a player seen or lost, without that,
    // makes him a searcher. Either way the record must be of a player and younger than 30 seconds.
    const bool bFights = MusicSenses_IsPlayer( xSoldier.GetAISystem()->GetTargetGuid() );
    const bool bSearches = xTarget.m_eKind == TOVAK_AI_RECORD_ENEMY_SEEN || xTarget.m_eKind == TOVAK_AI_RECORD_ENEMY_LOST;
    if ( !MusicSenses_IsAfterPlayer( xTarget ) || !( bFights || bSearches ) )
        return 0.0f;
    return xSoldier.HasVantarRifle() ? DANGER_OF_MARKSMAN : bFights ? DANGER_OF_FIGHTER : DANGER_OF_SEARCHER;
}

float MusicSenses_GetDanger( const Tovak_ServerEntity_Vehicle& xVehicle )
{
    if ( !( xVehicle.IsTank() || xVehicle.IsArmouredCar() ) || !MusicSenses_IsAtLarge( xVehicle ) )
        return 0.0f;

    const Tovak_AI_MemoryRecord& xTarget = xVehicle.GetAISystem()->GetTargetRecord();
    if ( !MusicSenses_IsAfterPlayer( xTarget ) )
        return 0.0f;
    // Unlike a soldier, a vehicle counts as a fighter as soon as its record says that a player is
    // seen, even if its present target is another.
    if ( xTarget.m_eKind == TOVAK_AI_RECORD_ENEMY_SEEN || MusicSenses_IsPlayer( xVehicle.GetAISystem()->GetTargetGuid() ) )
        return DANGER_OF_FIGHTER;
    return xTarget.m_eKind == TOVAK_AI_RECORD_ENEMY_LOST ? DANGER_OF_SEARCHER : 0.0f;
}

bool MusicSenses_IsBeingStalked( const Tovak_ServerEntity_BadGuy& xSoldier )
{
    const auto fnRemembers = [&]( uint32_t uGuid ) {
        Tovak_AI_MemoryRecord xRecord;
        return xSoldier.GetAISystem()->GetMemory()->GetActorRecord( uGuid, xRecord ) &&
               xRecord.GetAge() <= SNEAK_FORGOTTEN_SECONDS;
    };
    const auto fnIsCloseBehind = [&]( const Tovak_ServerEntity_Player& xPlayer ) {
        const Mireo_Vector_3 xOffset = xSoldier.GetPosition() - xPlayer.GetPosition();
        // The offset runs from the player to the soldier, so the product is positive when the
        // player is on the side away from column 2. With the soldier at z = 10, the player at z =
        // 4 and column 2 along z, it is 6, and 36 is below 144: close behind. The whole half space
        // counts, not a narrow cone.
        return Mireo_Vector_3::DotProduct( xOffset, xSoldier.GetOrientation().GetColumn( 2 ) ) > 0.0f &&
               xOffset.MagnitudeSquared() < SNEAK_RANGE * SNEAK_RANGE;
    };
    // IsEnemy goes first because fnRemembers uses the AI system. A soldier who remembers either
    // player within 45 seconds is left out, even if the other one is behind him.
    return MusicSenses_IsEnemy( xSoldier ) && std::ranges::none_of( s_auMusicPlayerGuids, fnRemembers ) &&
           MusicSenses_AnyPlayer( fnIsCloseBehind );
}
}

float Tovak_Music_System::GetDangerLevel()
{
    float fDanger = 0.0f;
    // The overloads of MusicSenses_GetDanger let one lambda serve both lists.
    const auto fnAdd = [&]( const auto& xActor ) { fDanger += MusicSenses_GetDanger( xActor ); };
    Tovak_ServerEntity_BadGuy::s_xBadGuyList.ForEach( fnAdd );
    Tovak_ServerEntity_Vehicle::s_xVehicleList.ForEach( fnAdd );
    return std::min( fDanger, DANGER_MOST );
}

bool Tovak_Music_System::GetSneakOpportunity()
{
    // The exact comparison holds because actors without danger add exactly 0. One searcher
    // anywhere, at 0.1, is enough to rule out sneaking music.
    return !Tovak_Game_Mode::IsGameNetworked() && GetDangerLevel() == 0.0f &&
           Tovak_ServerEntity_BadGuy::s_xBadGuyList.FindIf( MusicSenses_IsBeingStalked );
}

Tovak_Music_Lull Tovak_Music_System::GetLull()
{
    using Player = Tovak_ServerEntity_Player;
    // A shot by either player within the last 30 seconds spoils the lull for both.
    if ( !Tovak_ServerEntity_BadGuy::s_xBadGuyList.FindIf( MusicSenses_IsEnemy ) ||
         MusicSenses_AnyPlayer( []( const Player& xPlayer ) { return xPlayer.GetIdleTime() < LULL_SECONDS_WITHOUT_FIRING; } ) )
        return TOVAK_LULL_NONE;
    // One living player who stands still is enough. The destroyed are left out, since they would
    // pass for resting.
    return MusicSenses_AnyPlayer(
               []( const Player& xPlayer ) { return !xPlayer.IsDestroyed() && xPlayer.GetStillTime() > LULL_SECONDS_STILL; } )
               ? TOVAK_LULL_AT_REST
               : TOVAK_LULL_ON_THE_MOVE;
}
