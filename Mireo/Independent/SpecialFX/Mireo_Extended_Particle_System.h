#pragma once

// The pool of all particles. Render moves those that were added, and draws them for each camera from back to front, together
// with the rain's and the game's own; so they move only while they are drawn. While the pool is empty no new one appears, and
// what doesn't fit into a camera's draw list is not seen in that frame. Nothing is allocated. Main thread only.

#include "SpecialFX/Mireo_Extended_Particle.h"

#include <optional>
#include <span>

class Mireo_Extended_Particle_System
{
public:
    static constexpr int MAX_PARTICLES = 2048;
    static constexpr int MAX_DRAWN = 1024; // for one camera

    static Mireo_Extended_Particle_System& GetInstance();

    static void Initialise(); // loads the texture
    static void Reset();      // particles that others keep stay theirs
    static void Shutdown();
    static void WarmUp();

    Mireo_Extended_Particle* TakeParticle();                    // with all defaults; null when the pool is empty
    void ReturnParticle( Mireo_Extended_Particle* pxParticle ); // one that was not added; null is ignored
    void AddParticle( Mireo_Extended_Particle* pxParticle );    // it is the system's from now on; null is ignored
    void FreeAllParticles();                                    // all that were added

    void SetFixedTimeStep( float fSeconds ) { m_fFixedTimeStep = fSeconds; } // for the next Render, whatever the clock says
    void Render();

    // Appends those that the current camera sees to a draw list, with their distances as keys, until it holds iCapacity.
    static void CollectVisible( std::span<Mireo_Extended_Particle* const> apxParticles, Mireo_Extended_Particle** ppxList,
                                float* pfKeys, int& iCount, int iCapacity = MAX_DRAWN );
    static float GetCornerHalfAngle(); // of the current camera's view

    int GetTextureID() const { return m_iTextureID; }
    std::span<Mireo_Extended_Particle* const> GetLiveParticles() const { return std::span( m_apxLive ).first( m_iLive ); }
    std::span<Mireo_Extended_Particle* const> GetDrawnParticles() const // by the last camera, the farthest first
    {
        return std::span( m_apxDrawn ).first( m_iDrawn );
    }
    int GetNumberOfFreeParticles() const { return m_iFree; }
    uint32_t GetNumberOfRefusals() const { return m_uRefusals; } // by an empty pool, since the start

private:
    Mireo_Extended_Particle_System();

    void AdvanceParticles( float fSeconds );
    void FillDrawList( int iCamera );
    void SortDrawList();
    void TurnRotatingParticles( float fSeconds );

    // The machine's side (Mireo_Platform_Extended_Particle_System.cpp)
    static void BeginRender();
    static void DrawSortedParticles( std::span<Mireo_Extended_Particle* const> apxParticles );
    static void EndRender();

    std::array<Mireo_Extended_Particle, MAX_PARTICLES> m_axPool;
    std::array<Mireo_Extended_Particle*, MAX_PARTICLES> m_apxFree = {}, m_apxLive = {};
    std::array<Mireo_Extended_Particle*, MAX_DRAWN> m_apxDrawn = {};
    std::array<float, MAX_DRAWN> m_afKeys = {};
    int m_iFree = 0, m_iLive = 0, m_iDrawn = 0;
    uint32_t m_uRefusals = 0;

    std::optional<float> m_fFixedTimeStep;
    int m_iTextureID = 0;
};
