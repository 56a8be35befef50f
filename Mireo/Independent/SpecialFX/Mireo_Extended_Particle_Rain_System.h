#pragma once

// Drops of rain in layers around one camera, and the level's shelters, in which none fall. Each player owns one, but none does in
// a network game; all must be gone before Reset. The drops are particles of the common pool, which it moves itself and hands in
// when its camera is drawn.

#include "SpecialFX/Mireo_RainShelter.h"

#include <array>
#include <span>
#include <vector>

class Mireo_Extended_Particle;

// The rain takes a copy.
struct Mireo_RainTemplate
{
    static constexpr int MAX_LAYERS = 8;

    int m_iDropsPerLayer = 0;
    int m_iLayers = 0;
    float m_fNearestLayer = 0.0f; // metres; each further layer is twice as far
    float m_fFallSpeed = 0.0f;
    float m_fWindFactor = 0.0f;
    float m_fConeAngle = 0.0f;
    float m_fTilt = 0.0f; // up to this angle above and below the camera the drops are fully seen
    std::array<float, MAX_LAYERS> m_afSizeFactors = {};
    uint32_t m_uFirstGeneratorTemplate = 0; // of the nearest layer; the others follow
};

// What a level says about its rain.
struct Mireo_RainSettings
{
    static constexpr uint32_t TRAILER = 0x7A11E4A1; // after it, in its chunk

    void Fields( Mireo_RecordCursor& xRecord ); // an unknown type is reported, and fails the cursor

    bool m_bFalls = false;
    bool m_bTellsWeather = false; // which then draws its own rain over the picture
    std::vector<Mireo_RainShelter> m_axShelters;
};

class Mireo_Extended_Particle_Rain_System
{
public:
    static constexpr size_t MAX_NEARBY_SHELTERS = 128; // further ones let the rain in

    // ---- The level ----

    static void Initialise() { Shutdown(); }
    static void Reset() { Shutdown(); }
    static void Shutdown(); // reported and refused while there is an instance
    static void WarmUp();

    static bool ReadChunk( Mireo_RecordCursor& xRecord ); // one that can't be read changes nothing
    static void SetFalling( bool bFalls, bool bTellsWeather );
    static bool IsFalling() { return s_xSettings.m_bFalls; }

    // A shelter's address holds until the next one comes or goes.
    static Mireo_RainShelter& AddShelter() { return s_xSettings.m_axShelters.emplace_back(); }
    static Mireo_RainShelter* GetShelter( int iIndex ); // null, and reported, when there is no such one
    static void DeleteShelter( Mireo_RainShelter*& pxShelter );

    // Writes that camera's visible drops to a draw list, and gives their number. Their keys put them before all other particles.
    static int CollectDrops( Mireo_Extended_Particle** ppxList, float* pfKeys, int iCapacity, int iCamera );
    static int GetNumberOfDrops(); // of all cameras

    // ---- One camera's rain ----

    explicit Mireo_Extended_Particle_Rain_System( const Mireo_RainTemplate* pxTemplate ); // without one no drop falls
    Mireo_Extended_Particle_Rain_System( const Mireo_Extended_Particle_Rain_System& ) = delete;
    ~Mireo_Extended_Particle_Rain_System();

    void Update(); // once a frame, with its camera current

    // By the shelters that were near at the last update.
    bool IsCameraSheltered() const;
    bool IsPointSheltered( const Mireo_Vector_3& xPoint ) const;

    int m_iCameraIndex = 0;
    Mireo_Vector_3 m_xReferencePosition = {}; // the owner's, every frame

private:
    void CompleteTemplate();
    float GetLayerRadius( int iLayer ) const { return m_xTemplate.m_fNearestLayer * static_cast<float>( 1 << iLayer ); }
    float GetFallTime( float fRadius ) const { return 2 * m_fStartSlope * fRadius / m_xTemplate.m_fFallSpeed; }

    void FindNearbyShelters();
    void TellWeather() const;
    void MoveDrops( float fSeconds );
    void BringDropsToTheFront();
    void AddDrops( float fSeconds );
    bool AddDrop( int iLayer );
    bool HeadsForShelter( const Mireo_Extended_Particle& xDrop ) const;

    static inline Mireo_RainSettings s_xSettings;

    Mireo_RainTemplate m_xTemplate;
    float m_fStartSlope = 0.0f; // a drop starts so much higher than it is far
    float m_fFadeTimePerMetre = 0.0f;

    size_t m_uMaxDrops = 0;
    std::vector<Mireo_Extended_Particle*> m_apxDrops;
    std::vector<Mireo_RainShelter> m_axNearbyShelters;
    bool m_bCameraSheltered = false;
};
