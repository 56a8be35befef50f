#pragma once

// Lays an overlay or a fade over every machine's picture, until it is deactivated or its time is over.

#include "Camera/Tovak_Camera_Effects_System.h"
#include "Entity/Tovak_ServerEntity_Event.h"

class Tovak_ServerEntity_CameraEffect : public Tovak_ServerEntity_Event
{
public:
    explicit Tovak_ServerEntity_CameraEffect( uint32_t uGuid, bool bActive = true );

    bool ResetForMultiplayer() override;

    void Process() override;
    void Update() override; // the clients save nothing of it, so after a load it tells them again

    void Deactivate() override;
    void OnDestruct() override;

    Tovak_Camera_Overlay m_eOverlay = TOVAK_OVERLAY_NONE;
    Tovak_Camera_Operation m_eOperation = TOVAK_CAMERA_OPERATION_NONE;
    float m_fDuration = 0.0f; // seconds; 0: no end of its own

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    bool WantsUpdate() const override { return IsShowing(); }
    bool Fire() override;

private:
    bool IsShowing() const { return m_fSecondsLeft > 0.0f; }
    void End();

    float m_fSecondsLeft = 0.0f;
};
