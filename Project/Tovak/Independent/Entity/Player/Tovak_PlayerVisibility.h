#pragma once

// How easily the soldiers see a player, in two numbers from 0 to 1 that follow his movement, posture and light slowly. His server
// half owns both classes here, and updates them every frame.

#include "Core/Mireo_Maths.h"
#include "Entity/Player/Tovak_Player_Types.h"

#include <optional>

class Tovak_PlayerVisibility
{
public:
    struct Circumstances
    {
        float m_fSpeed = 0.0f;
        TovakPosture m_ePosture = TovakPosture_Standing;
        float m_fShadow = 0.0f; // 1 in full shadow
        bool m_bHuggingWall = false;
        bool m_bLightingMission = false; // see TOVAK_MISSION_LIGHTING
    };

    static float GetMovementFactor( float fSpeed ); // 0.6 at rest, 1 at a run

    void Update( const Circumstances& xNow, float fSeconds );             // the first takes its values at once
    void ContinueFrom( float fExposure ) { m_xKeptExposure = fExposure; } // after a load; a saved game keeps nothing else of it

    // The cover is that which he leans out of, towards the one who looks: 0 for none.
    float GetVisibilityTowards( float fCover ) const;
    float GetExposureTowards( float fCover ) const; // 0.4, 0.6, 0.8 or 1

    float GetVisibility() const { return m_fVisibility; }

private:
    float m_fMovementFactor = 0.6f;
    float m_fPostureFactor = 1.0f;
    float m_fLightFactor = 0.5f;
    float m_fVisibility = 0.6f;
    float m_fExposure = 0.0f;
    std::optional<float> m_xKeptExposure;
    bool m_bStarted = false;
};

// A point that trails him by some seconds. The player updates carry it, as their form wants; nobody reads it, soldiers included.
class Tovak_PerceivedPosition
{
public:
    void Update( const Mireo_Vector_3& xTruePosition, float fSeconds );
    const Mireo_Vector_3& GetPosition() const { return m_xPosition; }

private:
    Mireo_Vector_3 m_xPosition = {};
    bool m_bStarted = false;
};
