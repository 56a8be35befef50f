/*
 * Packs sound id, length and loudness into one word and takes them out again. The masks and shifts
 * above the methods are shared by both directions.
 */
#include "Entity/Event/Tovak_Message_IntermittentSound.h"

#include "Entity/Event/Tovak_ServerEntity_Event_IntermittentSound.h"
#include "Network/Mireo_NetMsg.h"

namespace
{
constexpr uint32_t SOUND_WORD_ID_MASK = 0xFFFF;
constexpr uint32_t SOUND_WORD_TIME_SHIFT = 16;
constexpr uint32_t SOUND_WORD_TIME_MASK = 0x7FFF;
constexpr uint32_t SOUND_WORD_LOUD = 1u << 31;
constexpr float SOUND_WORD_STEPS_PER_SECOND = 8.0f;
constexpr float SOUND_MOVE_THRESHOLD = 0.01f;
}

Tovak_Message_IntermittentSound Tovak_Message_IntermittentSound::Pack( const Tovak_ServerEntity_Event_IntermittentSound& xEvent,
                                                                       int iSoundID )
{
    // Rounded to eighths of a second: 2.5 seconds are 20 steps. With id 300 and loud, the word is
    // 0x8014012C. The length must stay below 4096 seconds, where the 15 bits would wrap to 0.
    // Volume isn't set here and goes out as its default, 1.
    const uint32_t uSteps = std::lround( xEvent.m_fLength * SOUND_WORD_STEPS_PER_SECOND ) & SOUND_WORD_TIME_MASK;
    return { .m_xPosition = xEvent.m_xPosition,
             .m_uSound =
                 ( iSoundID & SOUND_WORD_ID_MASK ) | uSteps << SOUND_WORD_TIME_SHIFT | ( xEvent.m_bLoud ? SOUND_WORD_LOUD : 0 ) };
}

void Tovak_Message_IntermittentSound::RegisterFields( Mireo_NetMsg& xType )
{
    xType.Register( &Tovak_Message_IntermittentSound::m_xPosition, Mireo_Threshold_Magnitude, SOUND_MOVE_THRESHOLD );
    xType.Register( &Tovak_Message_IntermittentSound::m_fVolume, Mireo_Threshold_AnyChange );
    xType.Register( &Tovak_Message_IntermittentSound::m_uSound, Mireo_Threshold_AnyChange );
}

int Tovak_Message_IntermittentSound::GetSoundID() const
{
    const int iSoundID = m_uSound & SOUND_WORD_ID_MASK;
    // Sixteen bits can hold more ids than there are; 8687 and above become 0, which the client
    // doesn't play.
    return iSoundID < NUMBER_OF_SOUND_IDS ? iSoundID : 0;
}

float Tovak_Message_IntermittentSound::GetSeconds() const
{
    // The mask after the shift drops the loud bit, which would otherwise add 4096 seconds.
    return static_cast<float>( m_uSound >> SOUND_WORD_TIME_SHIFT & SOUND_WORD_TIME_MASK ) / SOUND_WORD_STEPS_PER_SECOND;
}

bool Tovak_Message_IntermittentSound::IsLoud() const
{
    return m_uSound & SOUND_WORD_LOUD;
}
