/*
 * Plays one of up to four sounds again and again with random pauses between them. Process counts a
 * single timer down, which belongs to the sound while m_bRunning is set and to the pause while
 * m_bPausing is. When a pause is over it triggers the event; Fire then marks the sound as running,
 * and Update sets the timer and tells the clients. All events of both classes share one list,
 * which the static questions search.
 */
#include "Entity/Event/Tovak_ServerEntity_Event_IntermittentSound.h"

#include "Core/Mireo_Timers.h"
#include "Core/Tovak_Random.h"
#include "Entity/Event/Tovak_Message_IntermittentSound.h"
#include "Entity/Tovak_EntityClass.h"
#include "Entity/Tovak_EntityRecord.h"
#include "Network/Mireo_Network.h"

#include <cmath>
#include <utility>

Tovak_ServerEntity_Event_IntermittentSound::Tovak_ServerEntity_Event_IntermittentSound( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event( bActive )
{
    m_usClassification = TovakEntityClass_IntermittentSound;
    s_xSoundList.Add( this );
}

Tovak_ServerEntity_Event_IntermittentSound::~Tovak_ServerEntity_Event_IntermittentSound()
{
    s_xSoundList.Remove( this );
}

void Tovak_ServerEntity_Event_IntermittentSound::Fields( Mireo_RecordCursor& xRecord )
{
    Tovak_ServerEntity_Event::Fields( xRecord );
    if ( !Tovak_OpenRecordPart( xRecord ) )
        return;

    for ( int32_t& iSoundID : m_aiSoundIDs )
        Tovak_CheckedField( xRecord, iSoundID, 0, Tovak_Message_IntermittentSound::NUMBER_OF_SOUND_IDS - 1 );
    Tovak_NonNegativeField( xRecord, m_fMinPause );
    // The shortest pause must have been read before, as it is the lower limit here.
    Tovak_CheckedField( xRecord, m_fMaxPause, m_fMinPause, Mireo_Maths::LargeFloat );
    Tovak_CheckedField( xRecord, m_fLength, 0.0f, Tovak_Message_IntermittentSound::LONGEST_SECONDS );
    Tovak_NonNegativeField( xRecord, m_fRange );
    xRecord.Field( m_fSecondsLeft );
    Tovak_FlagWord( xRecord, { &m_bLoud, &m_bRunning, &m_bPausing } );
}

bool Tovak_ServerEntity_Event_IntermittentSound::IsActive()
{
    return s_xSoundList.FindIf( []( const auto& xSound ) { return xSound.IsRunning(); } );
}

// A sound that has begun runs to its end, active or not.
void Tovak_ServerEntity_Event_IntermittentSound::Process()
{
    // An event that is switched off during a pause keeps the time left and goes on with it when it
    // is active again.
    if ( IsMarkedForDeletion() || ( !m_bActive && !m_bRunning ) )
        return;

    // The pause is drawn once, on its first frame. From 10 to 30 seconds, a draw of 0.5 gives 20.
    if ( !m_bRunning && !std::exchange( m_bPausing, true ) )
        m_fSecondsLeft = std::lerp( m_fMinPause, m_fMaxPause, Tovak_Random::GetFloat() );
    m_fSecondsLeft -= Mireo_Timers::GetGameFrameTime();
    // If a sound was running, this only ends it, and the next frame draws a new pause. If a pause
    // was, the next sound is triggered.
    if ( m_fSecondsLeft <= 0.0f && !std::exchange( m_bRunning, false ) )
        OnTriggered();
}

void Tovak_ServerEntity_Event_IntermittentSound::Update()
{
    // The full length is set each time, so a sound sent again after a load also runs from its
    // start.
    m_fSecondsLeft = m_fLength;

    // Reliable, so that it travels whole: as a mere change of fields, the same sound twice would be no news.
    const auto xUpdate = Tovak_Message_IntermittentSound::Pack( *this, ChooseSound() );
    SendReliably( Mireo_Network::CreateMessage( MIREO_MSG_CLIENTUPDATE, xUpdate, m_usClassification ) );
}

bool Tovak_ServerEntity_Event_IntermittentSound::Fire()
{
    m_bPausing = false;
    m_bRunning = true;
    Update();
    return true;
}

int Tovak_ServerEntity_Event_IntermittentSound::ChooseSound() const
{
    auto aiChoices = m_aiSoundIDs;
    // Moves the sounds that are set to the front of the copy: 5, 0, 7, 0 begins with 5, 7 and
    // gives a count of 2. With none set, 0 is returned.
    const int iChoices = static_cast<int>( std::ranges::remove( aiChoices, 0 ).begin() - aiChoices.begin() );
    return iChoices > 0 ? aiChoices[Tovak_Random::GetInt( 0, iChoices )] : 0;
}

Tovak_ServerEntity_Event_MaskingSound::Tovak_ServerEntity_Event_MaskingSound( uint32_t uGuid, bool bActive )
    : Mireo_ServerEntity( uGuid ), Tovak_ServerEntity_Event_IntermittentSound( uGuid, bActive )
{
    // Update sends this class to the clients, and IsMasked tells masking sounds from the others in
    // the shared list by it.
    m_usClassification = TovakEntityClass_MaskingSound;
}

bool Tovak_ServerEntity_Event_MaskingSound::IsMasked( const Mireo_Vector_3& xPosition )
{
    return s_xSoundList.FindIf( [&]( const auto& xSound ) {
        // Distances are compared squared: a range of 50 metres is tested as 2500.
        return xSound.IsRunning() && xSound.GetClassification() == TovakEntityClass_MaskingSound &&
               xSound.m_xPosition.IsWithinDistanceSquared( xPosition, xSound.m_fRange * xSound.m_fRange );
    } );
}
