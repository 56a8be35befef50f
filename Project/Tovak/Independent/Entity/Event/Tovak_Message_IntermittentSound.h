#pragma once

// MIREO_MSG_CLIENTUPDATE of an intermittent or masking sound: play this now.

#include "Core/Mireo_Maths.h"

class Mireo_NetMsg;
class Tovak_ServerEntity_Event_IntermittentSound;

struct Tovak_Message_IntermittentSound
{
    static constexpr int32_t NUMBER_OF_SOUND_IDS = 8687;
    static constexpr float LONGEST_SECONDS = 4095.0f;

    static Tovak_Message_IntermittentSound Pack( const Tovak_ServerEntity_Event_IntermittentSound& xEvent, int iSoundID );

    static constexpr uint32_t GetNumFields() { return 3; }
    static void RegisterFields( Mireo_NetMsg& xType );

    int GetSoundID() const; // 0 for one that can't be
    float GetSeconds() const;
    bool IsLoud() const;

    Mireo_Vector_3 m_xPosition = {};
    float m_fVolume = 1.0f;
    uint32_t m_uSound = 0; // 16 bits of id, 15 of eighths of a second, and "loud"
};
static_assert( sizeof( Tovak_Message_IntermittentSound ) == 20 );
