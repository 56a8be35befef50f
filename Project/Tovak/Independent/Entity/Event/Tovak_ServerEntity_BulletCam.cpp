/*
 * Runs the server's half of a flight: slows the game, counts the time, and releases each victim's
 * held reaction when the bullet gets to him. Process drives this until the time is over, the
 * shooter is gone or destroyed, or a quit or load is requested. Then End releases what is left and
 * gives back the usual speed.
 */
#include "Entity/Event/Tovak_ServerEntity_BulletCam.h"

#include "Core/Mireo_Timers.h"
#include "Damage/Tovak_Damage_Cache.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"
#include "Game/Tovak_Mission_State.h"
#include "Network/Mireo_Network.h"

#include <utility>

namespace
{
constexpr float BULLET_CAM_FLIGHT_TIME_SCALE = 0.05f; // below 0.1, where the particles take it for a bullet camera
constexpr float BULLET_CAM_AFTERMATH_TIME_SCALE = 0.6f;
}

Tovak_ServerEntity_BulletCam::Tovak_ServerEntity_BulletCam( const Tovak_Message_BulletCam& xFlight, const Hits& axHits,
                                                            uint32_t uShooterGuid )
    : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED ), m_xFlight( xFlight ), m_axHits( axHits ), m_uShooterGuid( uShooterGuid )
{
    m_usClassification = TovakEntityClass_BulletCam;
    RemoveFromUpdateList(); // one update says all
    s_pxBulletCamInstance = this;
    Mireo_Timers::SetTimeScale( BULLET_CAM_FLIGHT_TIME_SCALE );
}

Tovak_ServerEntity_BulletCam::~Tovak_ServerEntity_BulletCam()
{
    GiveBackTime();
    // The client half would otherwise go on until its own time runs out.
    if ( Mireo_ClientEntity* const pxClientHalf = Mireo_Entity_System::FindClientEntity( m_uGuid ) )
        pxClientHalf->MarkForDeletion();
}

void Tovak_ServerEntity_BulletCam::Process()
{
    // End has already given back the usual speed; going on here would slow the game again.
    if ( IsMarkedForDeletion() )
        return;

    m_fElapsed += Mireo_Timers::GetFrameTime();
    const auto* const pxShooter = Tovak_ServerEntity_PhysicalObject::FindByGuid( m_uShooterGuid );
    if ( m_fElapsed >= m_xFlight.GetDuration() || !pxShooter || pxShooter->IsDestroyed() ||
         Tovak_Mission_State::IsQuitRequested() || Tovak_Mission_State::IsLoadRequested() )
        return End();

    // In every frame: closing the pause screen sets the usual speed.
    const bool bFlying = m_fElapsed < m_xFlight.GetFlightTime();
    Mireo_Timers::SetTimeScale( bFlying ? BULLET_CAM_FLIGHT_TIME_SCALE : BULLET_CAM_AFTERMATH_TIME_SCALE );
    // Distance flown is time by speed: after 0.5 seconds at 60 metres a second, hits up to 30
    // metres away are released.
    ReleaseReactions( m_fElapsed * m_xFlight.GetSpeed() );
}

void Tovak_ServerEntity_BulletCam::ReleaseReactions( float fFlownDistance )
{
    for ( Hit& xHit : m_axHits )
    {
        // The exchange empties the slot as it hands over the guid, so each hit is released once,
        // though this runs every frame.
        if ( xHit.m_uGuid != MIREO_GUID_UNREGISTERED && xHit.m_fDistance <= fFlownDistance )
            Tovak_Damage_Cache::Flush( std::exchange( xHit.m_uGuid, MIREO_GUID_UNREGISTERED ) );
    }
}

void Tovak_ServerEntity_BulletCam::Update()
{
    if ( m_fElapsed < m_xFlight.GetDuration() )
        SendMessage( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, m_xFlight, m_usClassification ),
                     MIREO_DEST_CLIENT_ENTITY );
}

void Tovak_ServerEntity_BulletCam::End()
{
    // An early end can come before the bullet has reached every hit.
    Tovak_Damage_Cache::Flush();
    GiveBackTime();
    Destroy();
}

void Tovak_ServerEntity_BulletCam::GiveBackTime()
{
    // Called from End and again from the destructor; the second call stops here. It also keeps an
    // old camera from resetting the speed under a newer one.
    if ( s_pxBulletCamInstance != this )
        return;

    s_pxBulletCamInstance = nullptr;
    Mireo_Timers::SetTimeScale( 1.0f );
}
