#pragma once

// One particle: a small textured square that lives and moves as its template says. All lie in the pool of
// Mireo_Extended_Particle_System. Hand a new one to that system's AddParticle; or keep it, place it yourself, have it drawn
// through the game's hook, and give it back with ReturnParticle.
//
// The class also holds the generator templates, from start-up to shutdown. Main thread only.

#include "Core/Mireo_Maths.h"
#include "Rendering/Mireo_BlendMode.h"

#include <array>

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

    static constexpr int CAMERA_MASK_SHIFT = 14;
    static constexpr float ANGLE_UNITS_PER_RADIAN = 65536 / Mireo_Maths::Deg360;

    enum Flags : uint32_t
    {
        FLAG_SPARE = 1 << 0,
        FLAG_GRAVITY = 1 << 1,
        FLAG_THREE_COLOURS = 1 << 2,
        FLAG_SIZE_OVER_LIFE = 1 << 3,
        FLAG_STRETCHED = 1 << 4,
        FLAG_COLLIDES = 1 << 5,
        FLAG_FOLLOWS_AIR = 1 << 6,
        FLAG_GLOBAL_WIND = 1 << 7,
        FLAG_LOCAL_WIND = 1 << 8,
        FLAG_ROTATES = 1 << 9,
        FLAG_SWIRLS = 1 << 10,
        FLAG_SPIN_BY_SPEED = 1 << 11,
        FLAG_UPRIGHT = 1 << 12, // without this or the next it faces the camera
        FLAG_FLAT = 1 << 13,
        FLAG_ALL_CAMERAS = 0xF << CAMERA_MASK_SHIFT,
        FLAG_DIES_AT_FIRST_HIT = 1 << 18,
        FLAG_DISTANCE_CULLED = 1 << 19,
    };

    enum FadePhase : uint8_t
    {
        FADING_IN,
        STEADY,
        FADING_OUT
    };

    // ---- Templates and motion records ----

    static void Initialise();
    static void Shutdown();
    static void FinishAllGenerators();

    static Mireo_Extended_Particle_Generator_Template* GetGeneratorTemplateByID( uint32_t uID ); // null for an unknown id
    static Mireo_Extended_Particle_Generator_Template* GetGeneratorTemplate( int iSlot );        // null beyond the last

    static Mireo_OwnerMotionRecord* TakeOwnerMotionRecord();                  // zeroed; null when all are taken
    static void ReturnOwnerMotionRecord( Mireo_OwnerMotionRecord* pxRecord ); // null is ignored

    // ---- A particle ----

    // With the template's flags, colours and looks, but without place, life or size. Null when the pool is empty.
    static Mireo_Extended_Particle* CreateParticle( const Mireo_Extended_Particle_Generator_Template* pxTemplate );

    void Advance( float fSeconds, float fLifeRate = 1.0f );
    void OnDeath();

    void SetCameraMask( uint32_t uMask ); // a bit for each camera that shows it
    static void SetColourAlpha( uint32_t& uColour, float fAlpha );
    static uint16_t ToAngleUnits( float fRadians );

    bool HasFlag( Flags eFlag ) const { return m_uFlags & eFlag; }
    bool IsDead() const { return m_fLifeLeft <= 0.0f; }
    uint32_t GetColour() const;
    float GetSize() const
    {
        return HasFlag( FLAG_SIZE_OVER_LIFE ) ? Mireo_Maths::Lerp( m_fEndSize, m_fStartSize, m_fLifeFraction ) : m_fStartSize;
    }

    Mireo_Vector_3 m_xPosition = {};
    float m_fStartSize = 0.0f; // half the edge; its only size without FLAG_SIZE_OVER_LIFE
    Mireo_Vector_3 m_xVelocity = {};
    float m_fEndSize = 0.0f;
    uint32_t m_uFlags = FLAG_ALL_CAMERAS;

    float m_fInitialLife = 0.0f, m_fLifeLeft = 0.0f;
    float m_fLifeFraction = 1.0f; // from 1 at birth to 0

    // Position and direction of its generator as it left.
    Mireo_Vector_3 m_xOrigin = {};
    Mireo_Vector_3 m_xAxis = { 0.0f, -1.0f, 0.0f };

    uint32_t m_uStartColour = 0xFFFFFFFF, m_uMiddleColour = 0xFFFFFFFF, m_uEndColour = 0xFFFFFFFF; // ARGB
    float m_fFadeIn = 0.0f, m_fFadeOut = 0.0f;
    FadePhase m_eFadePhase = STEADY;
    int m_iFadeWeight = 256; // of the earlier of the two colours, from 256 to 1

    Mireo_BlendMode m_eBlendMode = MireoBlend_Additive;
    int m_iTextureIndex = 0;
    std::array<uint16_t, 4> m_ausAngles = {}; // for each camera
    int m_iFrame = 0;
    int m_iFrameHold = 0;
    float m_fFrameTimer = 0.0f;

    const Mireo_Extended_Particle_Generator_Template* m_pxTemplate = nullptr; // needed to advance and to draw it
    const Mireo_Vector_3* m_pxOwnerMotion = nullptr; // added to its position in every step, unless it collides
    Callback m_pfnCallback = nullptr;

private:
    void AdvanceFrames( float fSeconds );
    void AdvanceFade();
    void Accelerate( float fSeconds );
    void Move( float fSeconds );
};
