#pragma once

// Bends the third-person camera of a player who lies in a camera volume, so that it fits under whatever he has crawled beneath:
// it goes to the volume's height, at the same distance from him, and looks up or down as the volume says. Entering and leaving
// take a second each, and a blend that has begun runs to its end.

#include "Core/Mireo_Maths.h"

class Mireo_RecordCursor;

struct Tovak_CameraVolumeData
{
    Mireo_Vector_3 m_xViewVector = {}; // only its y counts
    float m_fHeight = 0.0f;            // a y of the world
};

struct Tovak_CameraPose
{
    Mireo_Vector_3 m_xPosition = {};
    Mireo_Vector_3 m_xDirection = { 0.0f, 0.0f, 1.0f };
};

class Tovak_LocalCamera_System
{
public:
    // On the server: the first volume that holds the point.
    static bool FindCameraVolume( const Mireo_Vector_3& xPoint, Mireo_Vector_3& xViewVector, float& fHeight );

    void Reset() { *this = {}; }
    void Fields( Mireo_RecordCursor& xRecord );

    // The volume is null when the player is in none.
    Tovak_CameraPose Place( const Tovak_CameraPose& xCamera, const Mireo_Vector_3& xPlayer,
                            const Tovak_CameraVolumeData* pxVolume, float fSeconds );

    bool IsIdle() const { return m_eState == State::Idle; } // Place gives back what it is given

private:
    enum class State : uint8_t
    {
        Idle,
        BlendingIn,
        Active,
        BlendingOut
    };

    void SetState( State eState );

    State m_eState = State::Idle;
    float m_fBlendTime = 0.0f;
    Mireo_Vector_3 m_xSourceDirection = {};
    Tovak_CameraPose m_xAdjusted;
};
