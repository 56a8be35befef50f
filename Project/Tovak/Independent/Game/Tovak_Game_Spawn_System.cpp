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

bool Spawn_AtStartPosition( Tovak_ServerEntity_Actor& xActor )
{
    const Mireo_Env* const pxEnvironment = Mireo_Env_System::GetEnvironment();
    const Mireo_Dynamic_Object* const pxBody = xActor.GetDynamicObject();
    if ( !MIREO_VERIFY( pxEnvironment, "Could not spawn entity, environment not loaded" ) ||
         !MIREO_VERIFY( pxBody && pxBody->GetCollisionObject(), "NULL Collision Object" ) )
        return false;

    for ( int iStart = 0; iStart < pxEnvironment->GetNumberOfStartPositions(); ++iStart )
    {
        const Mireo_Vector_3 xPosition = pxEnvironment->GetStartPosition( iStart ) + SPAWN_START_LIFT;
        if ( !Mireo_Dynamics_System::CanPlaceDynamicObjectAt( *pxBody, xPosition, *pxBody->GetCollisionObject() ) )
            continue;

        const Mireo_Vector_3 xAhead = pxEnvironment->GetStartOrientation( iStart ).GetColumn( 2 );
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

    const bool bWaited = pxPlayer->GetMultiplayerState() == TovakPlayer_Spectate ||
                         ( pxPlayer->IsDestroyed() && pxPlayer->m_fDeadTime > GetRespawnTime() );
    return ( ( bWaited && pxPlayer->CanRequestRespawn() ) || pxPlayer->IsAwaitingFirstSpawn() ) &&
           Tovak_Game_Server::IsRespawnAllowed( pxPlayer->GetGuid() );
}

Tovak_ServerEntity_SpawnPoint* Tovak_Game_Spawn_System::ChooseSpawnPointForActor( const Tovak_ServerEntity_Actor& xActor )
{
    if ( Tovak_Game_Mode::IsGameNetworked() )
        return MIREO_PENDING( "draw a spawn point by lot, weighted by how far it is from the enemies and their view" );

    Tovak_ServerEntity_SpawnPoint* pxChosen = nullptr;
    Tovak_ServerEntity_SpawnPoint::s_xSpawnPointList.ForEach( [&]( Tovak_ServerEntity_SpawnPoint& xPoint ) {
        if ( ( !pxChosen || xPoint.m_iOrder < pxChosen->m_iOrder ) && xPoint.CanSpawnAt( xActor ) )
            pxChosen = &xPoint;
    } );
    return pxChosen;
}

bool Tovak_Game_Spawn_System::SpawnActor( Tovak_ServerEntity_Actor& xActor, bool bAllowStartPositions )
{
    xActor.RemoveDogtag();
    Tovak_ServerEntity_SpawnPoint* const pxPoint = ChooseSpawnPointForActor( xActor );
    if ( pxPoint && pxPoint->SpawnAt( xActor ) )
        return true;

    // A level may do without spawn points; one whose points are all of no use has a fault.
    MIREO_ASSERT( Tovak_ServerEntity_SpawnPoint::s_xSpawnPointList.GetCount() == 0,
                  "Spawn from spawn point failed, using start positions" );
    return bAllowStartPositions && Spawn_AtStartPosition( xActor );
}

Tovak_ServerEntity_SpawnPoint* Tovak_Game_Spawn_System::ChooseSpawnPoint()
{
    std::array<Tovak_ServerEntity_SpawnPoint*, SPAWN_MAX_VIEWPOINTS> apxFree;
    size_t uCount = 0;
    Tovak_ServerEntity_SpawnPoint::s_xSpawnPointList.ForEach( [&]( Tovak_ServerEntity_SpawnPoint& xPoint ) {
        if ( uCount < apxFree.size() && xPoint.IsViewpoint() &&
             Mireo_Dynamics_System::CanPlaceCollisionObjectAt( xPoint.m_xPosition + SPAWN_POINT_LIFT,
                                                               *Tovak_Extents::GetBox( TOVAK_BOX_STANDING ) ) )
            apxFree[uCount++] = &xPoint;
    } );
    if ( uCount == 0 )
        return nullptr;

    const float fNow = Mireo_Timers::GetNetworkTime();
    size_t uChosen = 0;
    while ( uChosen < uCount && apxFree[uChosen]->GetGuid() != s_xSpawn.m_uViewpoint )
        ++uChosen;
    if ( uChosen < uCount && fNow - s_xSpawn.m_fViewpointChosen < SPAWN_VIEWPOINT_SECONDS )
        return apxFree[uChosen];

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

    const bool bEachForHimself = Tovak_Game_Mode::GetGameModeType() == TOVAK_GAME_MODE_DEATHMATCH;
    return ( bEachForHimself && ( pxA->IsPlayer() || pxB->IsPlayer() ) ) || pxA->IsHostileToTeam( pxB->m_eTeam );
}
