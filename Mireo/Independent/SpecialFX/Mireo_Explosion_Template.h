#pragma once

// What an explosion is made of: generators that start at their times, and a flash of light.

#include "SpecialFX/Mireo_Extended_Particle_Generator_Template.h"

#include <span>

struct Mireo_Explosion_Phase
{
    static constexpr uint32_t GENERATOR_ID = 65536; // that of every phase's generator template
    static constexpr size_t NAME_SIZE = 40;

    void Fields( Mireo_RecordCursor& xRecord, int iVersion );

    float GetEndTime() const { return m_fStartTime + m_xGenerator.GetEmittingTime(); }

    Mireo_Extended_Particle_Generator_Template m_xGenerator = { .m_uID = GENERATOR_ID };
    float m_fOffset = 0.0f; // metres along the explosion's direction
    float m_fStartTime = 0.0f;
    char m_szName[NAME_SIZE] = {};
};

class Mireo_Explosion_Template
{
public:
    static constexpr int MAX_PHASES = 8;
    static constexpr uint32_t FLAG_ALWAYS_UPWARDS = 0x1;

    Mireo_Explosion_Template() { SetPhaseCount( 1 ); }

    void Fields( Mireo_RecordCursor& xRecord, int iVersion ); // all but the id; phases beyond the limit are dropped

    void SetPhaseCount( int iCount ); // new phases have their defaults
    void SetPhaseName( const char* szName, int iPhase );

    std::span<Mireo_Explosion_Phase> GetPhases() { return std::span( m_axPhases ).first( m_iPhases ); }
    std::span<const Mireo_Explosion_Phase> GetPhases() const { return std::span( m_axPhases ).first( m_iPhases ); }
    float GetLastEndTime() const; // of emitting; -1 without phases
    bool IsEndless() const;

    uint32_t m_uID = 0;
    uint32_t m_uFlags = 0;

    float m_fLightIntensity = 0.0f; // 0: there is no flash
    float m_fLightRange = 0.0f;
    float m_fLightRiseTime = 0.0f, m_fLightFallTime = 0.0f;
    Mireo_Colour m_xLightColour = Mireo_Extended_Particle_Generator_Template::WHITE;

private:
    std::array<Mireo_Explosion_Phase, MAX_PHASES> m_axPhases; // in place: particles point at their templates
    int m_iPhases = 0;
};
