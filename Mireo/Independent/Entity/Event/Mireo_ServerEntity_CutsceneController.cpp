/*
 * Turns messages into cutscene starts and stops for the clients, while m_uFlags and m_fSavedTime
 * keep what a save needs. FLAG_PLAYING means that a start was sent or is due, and FLAG_RESUME
 * beside it that it is still due after a load. UpdatePlaying brings both fields in line with the
 * cutscene itself, so it has to run before they are used to save, repeat, start or stop. Process
 * makes the first check and does the resume.
 */
#include "Entity/Event/Mireo_ServerEntity_CutsceneController.h"

#include "Core/Mireo_RecordCursor.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Entity/Event/Mireo_ClientEntity_CutsceneController.h"
#include "Network/Mireo_Network.h"

namespace
{
constexpr uint32_t CUTSCENECONTROLLER_VERSION = 4;
constexpr uint32_t CUTSCENECONTROLLER_VERSION_FLAGS = 1;
constexpr uint32_t CUTSCENECONTROLLER_VERSION_MORE_FLAGS = 2;
constexpr uint32_t CUTSCENECONTROLLER_VERSION_FREE_FLAG = 3; // before, one was used for something else
constexpr uint32_t CUTSCENECONTROLLER_VERSION_TIME = 4;
constexpr uint32_t CUTSCENECONTROLLER_FREED_FLAG = 0x4;
}

Mireo_ServerEntity_CutsceneController::Mireo_ServerEntity_CutsceneController( uint32_t uGuid, const char* szCutsceneName,
                                                                              uint32_t uFlags )
    : Mireo_ServerEntity( uGuid ), m_xCutsceneName( szCutsceneName ), m_uFlags( uFlags )
{
    m_usClassification = MireoEntityClass_CutsceneController;
    RemoveFromUpdateList();
}

void Mireo_ServerEntity_CutsceneController::Fields( Mireo_RecordCursor& xRecord )
{
    const uint32_t uVersion = xRecord.Version( CUTSCENECONTROLLER_VERSION );
    MIREO_ASSERT( uVersion <= CUTSCENECONTROLLER_VERSION, "Chunk version is too new; your code is out of date wrt this data." );
    xRecord.Text( m_xCutsceneName );
    MIREO_ASSERT( !m_xCutsceneName.empty(), "!(CutsceneName).IsNull()" );
    if ( uVersion >= CUTSCENECONTROLLER_VERSION_FLAGS )
        xRecord.Field( m_uFlags );
    // Version 0 has no flags in its record, and of version 1 only the start check counts, so its
    // 0x9 becomes 0x1.
    if ( uVersion < CUTSCENECONTROLLER_VERSION_MORE_FLAGS )
        m_uFlags &= FLAG_START_CHECK;
    if ( uVersion < CUTSCENECONTROLLER_VERSION_FREE_FLAG )
        m_uFlags &= ~CUTSCENECONTROLLER_FREED_FLAG;
    if ( uVersion >= CUTSCENECONTROLLER_VERSION_TIME )
        xRecord.Field( m_fSavedTime );

    if ( xRecord.IsReading() )
    {
        // The two flags are made to agree: 0x8 becomes 0x18, so the next Process goes on from the
        // saved time, and a lone 0x10 is dropped.
        m_uFlags = m_uFlags & FLAG_PLAYING ? m_uFlags | FLAG_RESUME : m_uFlags & ~FLAG_RESUME;
        m_fSavedTime = std::max( m_fSavedTime, 0.0f );
    }
}

void Mireo_ServerEntity_CutsceneController::WriteChunk( Mireo_RecordCursor& xRecord )
{
    UpdatePlaying();
    Mireo_ServerEntity::WriteChunk( xRecord );
}

bool Mireo_ServerEntity_CutsceneController::ResetForMultiplayer()
{
    Deactivate();
    return Mireo_ServerEntity::ResetForMultiplayer();
}

void Mireo_ServerEntity_CutsceneController::Process()
{
    if ( m_uFlags & FLAG_START_CHECK )
    {
        // Cleared first, so the check is made once even when the cutscene isn't found or doesn't
        // ask to start.
        m_uFlags &= ~FLAG_START_CHECK;
        const Mireo_Cutscene* const pxCutscene = FindCutscene();
        if ( pxCutscene && pxCutscene->HasFlag( MIREO_CUTSCENE_FLAG_AUTOSTART ) )
            Start( true, 0.0f );
    }
    // An autostart clears FLAG_RESUME in Start, so the two can't both send a start in one frame.
    if ( m_uFlags & FLAG_RESUME )
        Start( false, m_fSavedTime );
}

bool Mireo_ServerEntity_CutsceneController::HandleMessage( const Mireo_Message* pxMessage )
{
    if ( !MIREO_VERIFY( pxMessage, "pxMessage" ) )
        return false;

    switch ( pxMessage->GetMsgID() )
    {
    case MIREO_MSG_ACTIVATE: Activate(); return true;
    case MIREO_MSG_DEACTIVATE: Deactivate(); return true;
    case MIREO_MSG_CUTSCENE_PROFILE:
        // Profiling sends its own message in place of a start, and counts as handled even when
        // there is no such cutscene.
        if ( FindCutscene() )
        {
            m_uFlags |= FLAG_PLAYING;
            SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_CUTSCENE_START_PROFILING, GetCutsceneIndex() ) );
        }
        return true;
    default: return Mireo_ServerEntity::HandleMessage( pxMessage );
    }
}

void Mireo_ServerEntity_CutsceneController::Activate()
{
    // A cutscene that has ended by itself loses FLAG_PLAYING here and can be started again; one
    // still playing, or waiting to resume, is left alone.
    UpdatePlaying();
    if ( !( m_uFlags & FLAG_PLAYING ) )
        Start( false, 0.0f );
}

void Mireo_ServerEntity_CutsceneController::Deactivate()
{
    if ( m_uFlags & FLAG_DISABLED )
        return;
    UpdatePlaying();
    // One that still waits to resume hasn't been started on the clients since the load, so
    // dropping the flags is enough to cancel it.
    if ( ( m_uFlags & FLAG_PLAYING ) && !( m_uFlags & FLAG_RESUME ) )
        SendReliably( Mireo_Network::AllocateMessage( MIREO_MSG_DEACTIVATE ) );
    m_uFlags &= ~( FLAG_PLAYING | FLAG_RESUME );
}

void Mireo_ServerEntity_CutsceneController::Start( bool bWithLevel, float fTime )
{
    // Cleared before the ways out below, or Process would try the resume again each frame when it
    // is disabled or not found.
    m_uFlags &= ~FLAG_RESUME;
    Mireo_Cutscene* const pxCutscene = m_uFlags & FLAG_DISABLED ? nullptr : FindCutscene();
    if ( !pxCutscene )
        return;
    if ( m_uFlags & FLAG_SKIP_INSTEAD )
        return pxCutscene->FireStaticMessagesAndEnd();

    m_uFlags |= FLAG_PLAYING;
    SendStart( bWithLevel, fTime );
}

void Mireo_ServerEntity_CutsceneController::SendStart( bool bWithLevel, float fTime ) const
{
    const Mireo_Message_CutsceneStart xStart = { .m_usCutscene = GetCutsceneIndex(),
                                                 .m_usWithLevel = bWithLevel,
                                                 .m_fTime = fTime };
    SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_CUTSCENE_START, xStart ) );
}

void Mireo_ServerEntity_CutsceneController::RepeatToClients()
{
    UpdatePlaying();
    // UpdatePlaying has just put the present time in m_fSavedTime, so the repeated start carries
    // that and not 0.
    if ( ( m_uFlags & FLAG_PLAYING ) && !( m_uFlags & FLAG_RESUME ) )
        SendStart( false, m_fSavedTime );
}

// This machine plays it too, and knows best how far it is. After a load it hasn't begun yet.
void Mireo_ServerEntity_CutsceneController::UpdatePlaying()
{
    // A pending resume must be passed over: going on would find nothing playing, set the loaded
    // time to 0 and clear FLAG_PLAYING.
    if ( !( m_uFlags & FLAG_PLAYING ) || ( m_uFlags & FLAG_RESUME ) )
        return;

    const Mireo_Cutscene* const pxCutscene = FindCutscene();
    const bool bPlaying = pxCutscene && pxCutscene->IsPlaying();
    m_fSavedTime = bPlaying ? pxCutscene->Timer : 0.0f;
    if ( !bPlaying )
        m_uFlags &= ~FLAG_PLAYING;
}

Mireo_Cutscene* Mireo_ServerEntity_CutsceneController::FindCutscene() const
{
    Mireo_Cutscene* const pxCutscene = Mireo_Cutscene_System::Find( m_xCutsceneName.c_str() );
    MIREO_ASSERT( pxCutscene, "Failed to find cutscene" );
    return pxCutscene;
}

uint16_t Mireo_ServerEntity_CutsceneController::GetCutsceneIndex() const
{
    return static_cast<uint16_t>( Mireo_Cutscene_System::FindIndex( m_xCutsceneName.c_str() ) );
}
