#pragma once

// One particle, and the templates that particle generators are made from.

#include "Core/Mireo_Maths.h"

class Mireo_Extended_Particle_Generator_Template;

// Lets particles move along with whoever gave them off.
struct Mireo_OwnerMotionRecord
{
    Mireo_Vector_3 m_xMotion = {}; // in this frame; effects point at it
    Mireo_Vector_3 m_xLastPosition = {};
};

class Mireo_Extended_Particle
{
public:
    using Callback = void ( * )( Mireo_Extended_Particle* pxParticle ); // when it dies, or hits the level and dies of that

    static constexpr uint32_t FLAG_COLLIDES = 0x20;
    static constexpr uint32_t FLAG_DIES_AT_FIRST_HIT = 0x40000;

    static void Initialise();
    static void Shutdown();

    static Mireo_Extended_Particle_Generator_Template* GetGeneratorTemplateByID( uint32_t uID ); // null for an unknown id

    static Mireo_OwnerMotionRecord* TakeOwnerMotionRecord();                  // zeroed; null when all are taken
    static void ReturnOwnerMotionRecord( Mireo_OwnerMotionRecord* pxRecord ); // null is ignored

    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xVelocity = {};
    uint32_t m_uFlags = 0;
};
