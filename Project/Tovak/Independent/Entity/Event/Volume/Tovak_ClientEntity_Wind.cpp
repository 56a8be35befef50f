/*
 * Holds the level's wind for this machine in one instance, which the static getters read. Update
 * messages set the gust, and Process eases the wind towards it. GetLocalWind adds the wind volumes
 * and the engine's local wind at a place.
 */
#include "Entity/Event/Volume/Tovak_ClientEntity_Wind.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_WindVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Wind.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Tovak_EntityClass.h"
#include "Network/Mireo_Message.h"
#include "SpecialFX/Mireo_Wind.h"

namespace
{
constexpr float WIND_DRIFT_SECONDS = 1.5f; // for two thirds of the way to a new gust
}

Tovak_ClientEntity_Wind::Tovak_ClientEntity_Wind()
{
    m_usClassification = TovakEntityClass_Wind;
    Mireo_Entity_System::AddEntity( Mireo_Entity_System::s_xClientProcessList, this );
    s_pxInstance = this;
}

Tovak_ClientEntity_Wind::~Tovak_ClientEntity_Wind()
{
    Mireo_Entity_System::RemoveEntity( Mireo_Entity_System::s_xClientProcessList, this );
    // A newer instance may have taken over the pointer, and must not lose it when an older one
    // goes.
    if ( s_pxInstance == this )
        s_pxInstance = nullptr;
}

void Tovak_ClientEntity_Wind::Create( const Mireo_Message* pxMessage )
{
    auto* const pxWind = new Tovak_ClientEntity_Wind;
    pxWind->HandleMessage( pxMessage );
    // Starts at the gust itself; otherwise the wind would rise from zero over the first seconds.
    pxWind->m_xWind = pxWind->m_xGust.Get();
}

void Tovak_ClientEntity_Wind::Process()
{
    // The exponential makes the drift independent of the frame rate: after 1.5 seconds about 0.37
    // of the gap is left, whether that took 45 frames or 90.
    m_xWind = Mireo_Maths::Lerp( m_xGust.Get(), m_xWind, std::exp( -Mireo_Timers::GetGameFrameTime() / WIND_DRIFT_SECONDS ) );
}

Mireo_Vector_3 Tovak_ClientEntity_Wind::GetLocalWind( const Mireo_Vector_3& xPosition )
{
    return GetWindVector() + Tovak_ServerEntity_Event_WindVolume::GetWindAt( xPosition ) +
           Mireo_Wind::GetLocalWindStrength( xPosition );
}

bool Tovak_ClientEntity_Wind::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !pxMessage || pxMessage->GetMsgID() != MIREO_MSG_CLIENTUPDATE )
        return Mireo_ClientEntity::HandleMessage( pxMessage );

    Tovak_Message_Wind xUpdate;
    // A component that is not a number would stay in m_xWind through every later Lerp, so such an
    // update is dropped and the last gust holds.
    if ( MIREO_VERIFY( pxMessage->Read( xUpdate ) && xUpdate.m_xWind.IsFinite(), "Invalid wind update" ) )
        m_xGust.Set( xUpdate.m_xWind, pxMessage->m_fSentTime );
    return true;
}
