/*
 * Blows in gusts: Process counts the current gust down, ChooseGust draws the next one from the
 * settings and requests an update, and Update sends it to the client halves. The settings come
 * from a record or from SetWind, and a record wins. The constructor enters the entity in
 * s_pxInstance, which Create and SetWind go by.
 */
#include "Entity/Event/Volume/Tovak_ServerEntity_Wind.h"

#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Random.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_NetMsg.h"
#include "Network/Mireo_Network.h"

#include <cmath>

namespace
{
constexpr float WIND_SHORTEST_GUST_SECONDS = 3.0f;
constexpr float WIND_LONGEST_GUST_SECONDS = 8.0f;
constexpr float WIND_MOST_VEER = Mireo_Maths::DegToRad( 20.0f );
constexpr float WIND_CHANGE_THRESHOLD = 0.5f;
}

void Tovak_Message_Wind::RegisterFields( Mireo_NetMsg& xType )
{
    xType.Register( &Tovak_Message_Wind::m_xWind, Mireo_Threshold_Magnitude, WIND_CHANGE_THRESHOLD );
}

Tovak_ServerEntity_Wind::Tovak_ServerEntity_Wind( uint32_t uGuid ) : Mireo_ServerEntity( uGuid )
{
    m_usClassification = TovakEntityClass_Wind;
    RemoveFromUpdateList();
    s_pxInstance = this;
}

Tovak_ServerEntity_Wind::~Tovak_ServerEntity_Wind()
{
    // SetWind may have made a successor while this one was waiting for deletion; the pointer is
    // then the successor's and must stay.
    if ( s_pxInstance == this )
        s_pxInstance = nullptr;
}

void Tovak_ServerEntity_Wind::Create( uint32_t uGuid, Mireo_RecordCursor xRecord )
{
    if ( MIREO_VERIFY( !s_pxInstance, "Error: created twice" ) )
        Mireo_Chunk_Entity::Create<Tovak_ServerEntity_Wind>( uGuid, xRecord );
}

void Tovak_ServerEntity_Wind::SetWind( float fMinimum, float fMean, float fMaximum, const Mireo_Vector_3& xDirection )
{
    if ( !s_pxInstance || s_pxInstance->IsMarkedForDeletion() )
        new Tovak_ServerEntity_Wind( MIREO_GUID_UNREGISTERED );
    if ( s_pxInstance->m_bFromRecord )
        return;

    s_pxInstance->m_xSettings = { fMinimum, fMean, fMaximum, xDirection };
    // With no time left, the next Process draws a gust from the new settings instead of finishing
    // the old one.
    s_pxInstance->m_fGustSecondsLeft = 0.0f;
}

void Tovak_ServerEntity_Wind::Fields( Mireo_RecordCursor& xRecord )
{
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    Tovak_CheckedField( xRecord, m_xSettings.m_fMinimum, 0.0f, MAX_STRENGTH );
    // Each value is the lower bound of the next, so the minimum, mean and maximum stay in order.
    // ChooseGust relies on that.
    Tovak_CheckedField( xRecord, m_xSettings.m_fMean, m_xSettings.m_fMinimum, MAX_STRENGTH );
    Tovak_CheckedField( xRecord, m_xSettings.m_fMaximum, m_xSettings.m_fMean, MAX_STRENGTH );
    xRecord.Field( m_xSettings.m_xDirection );
    m_bFromRecord |= xRecord.IsReading();
}

void Tovak_ServerEntity_Wind::Process()
{
    m_fGustSecondsLeft -= Mireo_Timers::GetGameFrameTime();
    if ( m_fGustSecondsLeft <= 0.0f && !IsMarkedForDeletion() )
        ChooseGust();
}

void Tovak_ServerEntity_Wind::ChooseGust()
{
    // The square keeps most gusts near the mean.
    const float fSwing = std::lerp( -1.0f, 1.0f, Tovak_Random::GetFloat() );
    const float fLimit = fSwing < 0.0f ? m_xSettings.m_fMinimum : m_xSettings.m_fMaximum;
    // With 2, 5 and 11 as minimum, mean and maximum, a swing of -0.5 goes a quarter of the way
    // down, to 4.25, and one of 0.5 a quarter of the way up, to 6.5.
    const float fStrength = Mireo_Maths::Lerp( m_xSettings.m_fMean, fLimit, fSwing * fSwing );
    const Mireo_Euler_3 xVeer = { 0.0f, std::lerp( -WIND_MOST_VEER, WIND_MOST_VEER, Tovak_Random::GetFloat() ), 0.0f };

    // The direction gives the heading alone; its height and length do not count. The veer starts
    // from the set direction and not from the last gust, so the wind cannot wander off over time.
    m_xGust = xVeer.ToMatrix() * m_xSettings.m_xDirection.Horizontal().Normalised() * fStrength;
    m_fGustSecondsLeft = std::lerp( WIND_SHORTEST_GUST_SECONDS, WIND_LONGEST_GUST_SECONDS, Tovak_Random::GetFloat() );
    RequestOneUpdate();
}

void Tovak_ServerEntity_Wind::Update()
{
    SendMessage( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, Tovak_Message_Wind{ m_xGust }, m_usClassification ),
                 MIREO_DEST_CLIENT_ENTITY );
}
