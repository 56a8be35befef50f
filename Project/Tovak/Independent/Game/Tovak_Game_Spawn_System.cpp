/*
 * Picks where actors enter the level, puts them there, and decides when a player may return.
 * SpawnActor takes a point from ChooseSpawnPointForActor, which draws by lot in a network game and
 * otherwise takes the first in order, and may fall back on the level's start positions. The lot
 * weighs each usable point by its distance from active enemies and their view, with
 * AreSpawnEnemies deciding who counts. The respawn time and the current viewpoint live in s_xSpawn
 * between calls; Reset restores their defaults, so a respawn time has to be set after it.
 */
#include "Game/Tovak_Game_Spawn_System.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Random.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Game_Mode.h"
#include "Multiplayer/Tovak_Game_Server.h"
#include "Rendering/Mireo_Env_System.h"

namespace
{
constexpr float SPAWN_LEAST_RESPAWN_SECONDS = 2.0f;
constexpr float SPAWN_VIEWPOINT_SECONDS = 6.0f;
constexpr size_t SPAWN_MAX_VIEWPOINTS = 32;

constexpr float SPAWN_SAFE_METRES = 75.0f;     // beyond it distance doesn't matter
constexpr float SPAWN_VIEW_COSINE = 0.70711f;  // of 45 degrees: what an enemy sees
// Makes the factor fall from 1 at 45 degrees to 0.6 straight ahead: 1 - (1 - 0.70711) * 1.3657 =
// 0.6. It depends on SPAWN_VIEW_COSINE, so change the two together.
constexpr float SPAWN_VIEW_SLOPE = 1.3657004f; // how fast a point loses towards the middle of his view

// Clear of the ground, which would count as a collision; +y is down.
constexpr Mireo_Vector_3 SPAWN_POINT_LIFT = { 0.0f, -0.1f, 0.0f };
constexpr Mireo_Vector_3 SPAWN_START_LIFT = { 0.0f, -0.05f, 0.0f };

struct Spawn_State
{
    float m_fRespawnTime = SPAWN_LEAST_RESPAWN_SECONDS;
    uint32_t m_uViewpoint = MIREO_GUID_UNREGISTERED;
    float m_fViewpointChosen = 0.0f; // by the network clock
};
Spawn_State s_xSpawn;

// 1 out of his view, less towards its middle.
float Spawn_GetViewFactor( const Tovak_ServerEntity_Actor& xEnemy, const Mireo_Vector_3& xToPoint )
{
    const Tovak_ServerEntity_PhysicalObject* const pxTarget =
        Tovak_ServerEntity_PhysicalObject::FindByGuid( xEnemy.GetTargetGuid() );
    // An enemy with a target is taken to look towards it, whatever way his body is turned; without
    // one his own forward axis counts.
    Mireo_Vector_3 xFacing = pxTarget ? pxTarget->GetPosition() - xEnemy.GetPosition() : xEnemy.GetOrientation().GetColumn( 2 );
    xFacing.y = 0.0f;
    // A vector of no length has no direction and can't be normalised. A point exactly where the
    // enemy stands still gets no chance, because its distance makes the safety 0.
    if ( xFacing.MagnitudeSquared() == 0.0f || xToPoint.MagnitudeSquared() == 0.0f )
        return 1.0f;

    const float fCosine = Mireo_Vector_3::DotProduct( xFacing.Normalised(), xToPoint.Normalised() );
    // Outside the 45 degrees the formula exceeds 1, and the clamp brings it back. A point behind
    // him is thus no better than one just out of view.
    return std::clamp( 1.0f - ( fCosine - SPAWN_VIEW_COSINE ) * SPAWN_VIEW_SLOPE, 0.0f, 1.0f );
}

// Far from the nearest enemy, and out of the view of the two who see it best.
float Spawn_GetSafety( const Mireo_Vector_3& xPoint, const Tovak_ServerEntity_Actor& xActor )
{
    // Starting at 1 caps the distance share: 30 metres give 0.4, while 75 and 200 both give 1.
    // Without enemies all three factors stay 1, and so does the safety.
    float fNearest = 1.0f;
    std::array<float, 2> afViews = { 1.0f, 1.0f }; // the smaller one first
    Tovak_ServerEntity_Actor::s_xGameActorList.ForEach( [&]( const Tovak_ServerEntity_Actor& xOther ) {
        if ( xOther.IsDestroyed() || xOther.IsInactive() || xOther.IsOutOfAction() ||
             !Tovak_Game_Spawn_System::AreSpawnEnemies( &xOther, &xActor ) )
            return;

        const Mireo_Vector_3 xToPoint = xPoint - xOther.GetPosition();
        fNearest = std::min( fNearest, xToPoint.Magnitude() / SPAWN_SAFE_METRES );
        const float fView = Spawn_GetViewFactor( xOther, xToPoint );
        // Keeps the two smallest factors in order. From 0.7 and 0.9, a view of 0.8 leaves 0.7 and
        // 0.8, and one of 0.6 leaves 0.6 and 0.7. Both new values are worked out from the old pair
        // before it is replaced.
        afViews = { std::min( afViews[0], fView ), std::clamp( fView, afViews[0], afViews[1] ) };
    } );
    // With the nearest enemy at 30 metres and two looking straight at the point, this is 0.4 * 0.6
    // * 0.6 = 0.144.
    return fNearest * afViews[0] * afViews[1];
}

// How likely a point is to be drawn, against the others.
float Spawn_GetChance( const Tovak_ServerEntity_SpawnPoint& xPoint, const Tovak_ServerEntity_Actor& xActor )
{
    // For this team in this mode the enemies don't matter: each point gets a random weight
    // instead.
    if ( Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_ASSASSINATION && xActor.m_eTeam == TOVAK_TEAM_RUSSIAN )
        return Mireo_Maths::RandomFloatInRange( 0.0f, 1.0f );
    // The fifth power favours the better points strongly: a safety of 0.5 becomes about 0.031,
    // some 32 times less likely than a safety of 1.
    return std::pow( Spawn_GetSafety( xPoint.m_xPosition, xActor ), 5.0f );
}

// Each point takes the place of the one before with the share that it has in the chances so far. When none has any, it is the
// first.
Tovak_ServerEntity_SpawnPoint* Spawn_DrawPoint( const Tovak_ServerEntity_Actor& xActor )
{
    Tovak_ServerEntity_SpawnPoint* pxDrawn = nullptr;
    float fTotal = 0.0f;
    Tovak_ServerEntity_SpawnPoint::s_xSpawnPointList.ForEach( [&]( Tovak_ServerEntity_SpawnPoint& xPoint ) {
        if ( !xPoint.CanSpawnAt( xActor ) )
            return;
        const float fChance = Spawn_GetChance( xPoint, xActor );
        fTotal += fChance;
        // Draws in one pass, without knowing the total beforehand. With chances 0.2, 0.6 and 0.2,
        // the second replaces the first with 0.6 / 0.8 = 0.75, and the third replaces either with
        // 0.2 / 1.0. The second is therefore kept with 0.75 * 0.8 = 0.6, its own share.
        if ( !pxDrawn || Mireo_Maths::RandomFloatInRange( 0.0f, 1.0f ) * fTotal < fChance )
            pxDrawn = &xPoint;
    } );
    return pxDrawn;
}

Tovak_ServerEntity_SpawnPoint* Spawn_FindFirstPoint( const Tovak_ServerEntity_Actor& xActor )
{
    Tovak_ServerEntity_SpawnPoint* pxFirst = nullptr;
    Tovak_ServerEntity_SpawnPoint::s_xSpawnPointList.ForEach( [&]( Tovak_ServerEntity_SpawnPoint& xPoint ) {
        // The order number is compared first, so CanSpawnAt is asked only of points that would
        // win. Among equal numbers the earlier in the list stays.
        if ( ( !pxFirst || xPoint.m_iOrder < pxFirst->m_iOrder ) && xPoint.CanSpawnAt( xActor ) )
            pxFirst = &xPoint;
    } );
    return pxFirst;
}

bool Spawn_AtStartPosition( Tovak_ServerEntity_Actor& xActor )
{
    const Mireo_Env* const pxEnvironment = Mireo_Env_System::GetEnvironment();
    const Mireo_Dynamic_Object* const pxBody = xActor.GetDynamicObject();
    // The body's collision object is needed to test whether a start position is free, so an actor
    // without one can't be placed here.
    if ( !MIREO_VERIFY( pxEnvironment, "Could not spawn entity, environment not loaded" ) ||
         !MIREO_VERIFY( pxBody && pxBody->GetCollisionObject(), "NULL Collision Object" ) )
        return false;

    for ( int iStart = 0; iStart < pxEnvironment->GetNumberOfStartPositions(); ++iStart )
    {
        const Mireo_Vector_3 xPosition = pxEnvironment->GetStartPosition( iStart ) + SPAWN_START_LIFT;
        if ( !Mireo_Dynamics_System::CanPlaceDynamicObjectAt( *pxBody, xPosition, *pxBody->GetCollisionObject() ) )
            continue;

        const Mireo_Vector_3 xAhead = pxEnvironment->GetStartOrientation( iStart ).GetColumn( 2 );
        // The forward axis is flattened so that he stands level on a tilted start. The first free
        // position settles the result: if Respawn fails there, no later one is tried.
        return xActor.Respawn( xPosition, Mireo_Vector_3{ xAhead.x, 0.0f, xAhead.z }.Normalised(), TOVAK_HUMAN_POSTURE_STAND );
    }
    return false;
}
}

void Tovak_Game_Spawn_System::Reset()
{
    s_xSpawn = {};
}

void Tovak_Game_Spawn_System::SetRespawnTime( float fSeconds )
{
    // Shorter times are raised to the least one: 0.5 becomes 2.
    s_xSpawn.m_fRespawnTime = std::max( fSeconds, SPAWN_LEAST_RESPAWN_SECONDS );
}

float Tovak_Game_Spawn_System::GetRespawnTime()
{
    return s_xSpawn.m_fRespawnTime;
}

bool Tovak_Game_Spawn_System::CanRespawn( const Tovak_ServerEntity_Actor& xActor )
{
    const Tovak_ServerEntity_Player* const pxPlayer = Tovak_ServerEntity_Player::FindByGuid( xActor.GetGuid() );
    if ( !pxPlayer || !Tovak_Game_Mode::IsGameNetworked() )
        return false;

    // A spectator counts as having waited at once; a dead player must have been dead for longer
    // than the respawn time.
    const bool bWaited = pxPlayer->GetMultiplayerState() == TovakPlayer_Spectate ||
                         ( pxPlayer->IsDestroyed() && pxPlayer->m_fDeadTime > GetRespawnTime() );
    // A first spawn needs neither the wait nor CanRequestRespawn, but the server's permission is
    // needed in both cases.
    return ( ( bWaited && pxPlayer->CanRequestRespawn() ) || pxPlayer->IsAwaitingFirstSpawn() ) &&
           Tovak_Game_Server::IsRespawnAllowed( pxPlayer->GetGuid() );
}

Tovak_ServerEntity_SpawnPoint* Tovak_Game_Spawn_System::ChooseSpawnPointForActor( const Tovak_ServerEntity_Actor& xActor )
{
    return Tovak_Game_Mode::IsGameNetworked() ? Spawn_DrawPoint( xActor ) : Spawn_FindFirstPoint( xActor );
}

bool Tovak_Game_Spawn_System::SpawnActor( Tovak_ServerEntity_Actor& xActor, bool bAllowStartPositions )
{
    // The dog tag goes before a place is sought, so it is gone even when the spawn then fails.
    xActor.RemoveDogtag();
    Tovak_ServerEntity_SpawnPoint* const pxPoint = ChooseSpawnPointForActor( xActor );
    // SpawnAt can still refuse the chosen point. No second point is tried in this call.
    if ( pxPoint && pxPoint->SpawnAt( xActor ) )
        return true;

    if ( !bAllowStartPositions ) // he waits until a point is free
        return false;

    // A level may do without spawn points; one whose points are all of no use has a fault.
    MIREO_ASSERT( Tovak_ServerEntity_SpawnPoint::s_xSpawnPointList.GetCount() == 0,
                  "Spawn from spawn point failed, using start positions" );
    return Spawn_AtStartPosition( xActor );
}

Tovak_ServerEntity_SpawnPoint* Tovak_Game_Spawn_System::ChooseSpawnPoint()
{
    std::array<Tovak_ServerEntity_SpawnPoint*, SPAWN_MAX_VIEWPOINTS> apxFree;
    size_t uCount = 0;
    Tovak_ServerEntity_SpawnPoint::s_xSpawnPointList.ForEach( [&]( Tovak_ServerEntity_SpawnPoint& xPoint ) {
        // There is no actor to test with yet, so a standing box is used. Viewpoints beyond the
        // first 32 free ones are left out.
        if ( uCount < apxFree.size() && xPoint.IsViewpoint() &&
             Mireo_Dynamics_System::CanPlaceCollisionObjectAt( xPoint.m_xPosition + SPAWN_POINT_LIFT,
                                                               *Tovak_Extents::GetBox( TOVAK_BOX_STANDING ) ) )
            apxFree[uCount++] = &xPoint;
    } );
    if ( uCount == 0 )
        return nullptr;

    const float fNow = Mireo_Timers::GetNetworkTime();
    size_t uChosen = 0;
    // The last viewpoint is looked up by GUID because the array is rebuilt on each call, and its
    // place there shifts as points become blocked or free.
    while ( uChosen < uCount && apxFree[uChosen]->GetGuid() != s_xSpawn.m_uViewpoint )
        ++uChosen;
    // The same viewpoint is returned for six seconds, as long as it is still free.
    if ( uChosen < uCount && fNow - s_xSpawn.m_fViewpointChosen < SPAWN_VIEWPOINT_SECONDS )
        return apxFree[uChosen];

    // Goes on to the next free point. With four, index 1 leads to 2, while index 3 runs off the
    // end and gives a random one, perhaps the same again. If the old viewpoint wasn't found, the
    // index is past the end already and the choice is random too.
    if ( ++uChosen >= uCount )
        uChosen = Mireo_Random::GetValue() % uCount;
    s_xSpawn.m_uViewpoint = apxFree[uChosen]->GetGuid();
    s_xSpawn.m_fViewpointChosen = fNow;
    return apxFree[uChosen];
}

bool Tovak_Game_Spawn_System::AreSpawnEnemies( const Tovak_ServerEntity_Actor* pxA, const Tovak_ServerEntity_Actor* pxB )
{
    if ( !pxA || !pxB || pxA == pxB )
        return false;

    // Players share one team in deathmatch, so the team test alone wouldn't set them against each
    // other. One player in the pair is enough here; two actors who aren't players are still judged
    // by team.
    const bool bEachForHimself = Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_DEATHMATCH;
    return ( bEachForHimself && ( pxA->IsPlayer() || pxB->IsPlayer() ) ) || pxA->IsHostileToTeam( pxB->m_eTeam );
}
