#pragma once

// MIREO_MSG_CLIENTUPDATE of the level's explosions and particle generators. Each goes reliably when something changes; the start
// of one that plays without end goes again when somebody joins.

#include "Core/Mireo_RecordCursor.h"
#include "SpecialFX/Mireo_Extended_Particle_Generator.h"

struct Mireo_Message_Effect
{
    Mireo_EffectRecord m_xEffect;
    uint32_t m_uGuid = 0;
    float m_fTimeLeft = -1.0f; // of an explosion; negative: all of it
    bool m_bStop = false;
    bool m_bCreateOnly = false; // the client half is to know the effect, but not to start it

protected:
    void CommandFields( Mireo_RecordCursor& xRecord )
    {
        xRecord.ByteFlag( m_bStop );
        xRecord.ByteFlag( m_bCreateOnly );
        xRecord.Skip( 2 );
    }
};

struct Mireo_Message_Explosion : Mireo_Message_Effect
{
    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_xEffect, m_uGuid, m_fTimeLeft );
        CommandFields( xRecord );
    }
};

struct Mireo_Message_ParticleGenerator : Mireo_Message_Effect
{
    void Fields( Mireo_RecordCursor& xRecord )
    {
        xRecord.Field( m_xEffect, m_uGuid );
        CommandFields( xRecord );
    }
};
