/*
 * Keeps a list of places to fire from and lends each to one user at a time. A user looks for one
 * with FindFree and then claims it with Reserve, since finding alone holds nothing. UpdateAll
 * counts the reservations down and releases those that have run out, so a holder must renew in
 * time.
 */
#include "Entity/Event/Tovak_ServerEntity_Event_Firepoint.h"

#include "Ai/Mireo_AI_Navigation_System.h"
#include "Core/Mireo_Timers.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"

#include <utility>

namespace
{
constexpr float FIREPOINT_COS_HALF_ARC = 0.5f; // it covers 60 degrees to either side
constexpr float FIREPOINT_NODE_REACH = 10.0f;  // metres
}

Tovak_ServerEntity_Event_Firepoint::Tovak_ServerEntity_Event_Firepoint( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_Firepoint;
    // UpdateAll and FindFree reach points only through this list, and the destructor must take the
    // point out again.
    s_xFirepointList.Add( this );
}

Tovak_ServerEntity_Event_Firepoint::~Tovak_ServerEntity_Event_Firepoint()
{
    s_xFirepointList.Remove( this );
}

void Tovak_ServerEntity_Event_Firepoint::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    xRecord.Field( m_xDirection, m_fSecondsLeft, m_uUserGuid );
    // Four bytes of the record have no field here, but must be stepped over so that reading goes
    // on at the right place.
    xRecord.Skip( sizeof( uint32_t ) );
}

void Tovak_ServerEntity_Event_Firepoint::UpdateAll()
{
    bool bMaySeek = true;
    s_xFirepointList.ForEach( [&]( Tovak_ServerEntity_Event_Firepoint& xPoint ) {
        // Free points count down too. Release gets the point's own user and so always goes
        // through, which puts the time back to 0 each frame.
        xPoint.m_fSecondsLeft -= Mireo_Timers::GetGameFrameTime();
        if ( xPoint.m_fSecondsLeft <= 0.0f )
            xPoint.Release( xPoint.m_uUserGuid );

        // The order of the two tests matters: a point that has already sought must not use up the
        // frame's single search.
        if ( !xPoint.m_bNodeSought && std::exchange( bMaySeek, false ) )
        {
            xPoint.m_iNode = Mireo_AI_Navigation_System::FindNearestWaypoint( xPoint.m_xPosition, FIREPOINT_NODE_REACH );
            xPoint.m_bNodeSought = true;
        }
    } );
}

Tovak_ServerEntity_Event_Firepoint* Tovak_ServerEntity_Event_Firepoint::FindFree( const Mireo_Vector_3& xNear,
                                                                                  const Mireo_Vector_3& xFacing, float fReach )
{
    Tovak_ServerEntity_Event_Firepoint* pxBest = nullptr;
    // This starts as the limit and shrinks to the best distance so far. A reach of 15 gives 225,
    // and a point at exactly 15 metres is not taken.
    float fBestSquared = fReach * fReach;
    s_xFirepointList.ForEach( [&]( Tovak_ServerEntity_Event_Firepoint& xPoint ) {
        const float fSquared = ( xPoint.m_xPosition - xNear ).MagnitudeSquared();
        if ( fSquared < fBestSquared && xPoint.m_bActive && xPoint.IsFree() && xPoint.LooksTowards( xFacing ) )
        {
            pxBest = &xPoint;
            fBestSquared = fSquared;
        }
    } );
    return pxBest;
}

bool Tovak_ServerEntity_Event_Firepoint::LooksTowards( const Mireo_Vector_3& xPoint ) const
{
    // Height is left out. For a point that faces +z, a target 10 ahead and 10 aside gives 0.71 and
    // passes; 10 ahead and 20 aside gives 0.45 and fails.
    return Mireo_Vector_3::DotProduct( m_xDirection.Horizontal().Normalised(),
                                       ( xPoint - m_xPosition ).Horizontal().Normalised() ) >= FIREPOINT_COS_HALF_ARC;
}

bool Tovak_ServerEntity_Event_Firepoint::Reserve( uint32_t uUser, float fSeconds )
{
    if ( !IsFree() && m_uUserGuid != uUser )
        return false;

    m_uUserGuid = uUser;
    // Renewing replaces the time left and doesn't add to it: with 2 seconds left, a renewal for 5
    // gives 5.
    m_fSecondsLeft = fSeconds;
    return true;
}

void Tovak_ServerEntity_Event_Firepoint::Release( uint32_t uUser )
{
    if ( m_uUserGuid != uUser )
        return;

    m_uUserGuid = MIREO_GUID_UNREGISTERED;
    m_fSecondsLeft = 0.0f;
}
