/*
 * Shows a camera effect on all clients for a set time or until it is stopped. Fire starts the
 * countdown, Process runs it down in game time, and every way to stop goes through End. The
 * seconds left are the only state: above 0 the effect is showing, and Update sends either the
 * effect or an empty message that clears it.
 */
#include "Entity/Event/Tovak_ServerEntity_CameraEffect.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"

Tovak_ServerEntity_CameraEffect::Tovak_ServerEntity_CameraEffect( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_CameraEffect;
}

void Tovak_ServerEntity_CameraEffect::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    Tovak_CheckedField( xRecord, m_eOverlay, TOVAK_OVERLAY_NONE, TOVAK_OVERLAY_OLD_FILM );
    Tovak_CheckedField( xRecord, m_eOperation, TOVAK_CAMERA_OPERATION_NONE, TOVAK_CAMERA_OPERATION_FADE_TO_BLACK );
    Tovak_NonNegativeField( xRecord, m_fDuration );
    // Kept in the record too, so an effect that was running goes on with the time it had left.
    Tovak_NonNegativeField( xRecord, m_fSecondsLeft );
}

bool Tovak_ServerEntity_CameraEffect::ResetForMultiplayer()
{
    End();
    return Tovak_ServerEntity_Event::ResetForMultiplayer();
}

void Tovak_ServerEntity_CameraEffect::Process()
{
    // A remainder no longer than this frame ends the effect, so the count never falls below 0.
    if ( m_fSecondsLeft > Mireo_Timers::GetGameFrameTime() )
        m_fSecondsLeft -= Mireo_Timers::GetGameFrameTime();
    else
        End();
}

void Tovak_ServerEntity_CameraEffect::Update()
{
    const auto xEffect = IsShowing() ? Tovak_Msg_CameraEffect{ m_eOverlay, m_eOperation, true } : Tovak_Msg_CameraEffect{};
    SendReliably( Mireo_Network::CreateMessage( TOVAK_MSG_CAMERA_EFFECT, xEffect ), MIREO_DEST_ALL_CLIENTS );
}

bool Tovak_ServerEntity_CameraEffect::Fire()
{
    // A duration of 0 becomes a huge count, since 0 seconds left would mean not showing.
    m_fSecondsLeft = m_fDuration > 0.0f ? m_fDuration : Mireo_Maths::LargeFloat;
    Update();
    return true;
}

void Tovak_ServerEntity_CameraEffect::Deactivate()
{
    End();
    Tovak_ServerEntity_Event::Deactivate();
}

void Tovak_ServerEntity_CameraEffect::OnDestruct()
{
    End();
    Tovak_ServerEntity_Event::OnDestruct();
}

void Tovak_ServerEntity_CameraEffect::End()
{
    // Several paths lead here, one after another at times; only the first sends the clearing
    // message.
    if ( !IsShowing() )
        return;

    // Must come before Update, which looks at the seconds left to choose between effect and
    // clearing message.
    m_fSecondsLeft = 0.0f;
    Update();
}
