#pragma once

// While it is active, sounds of each class carry farther or less far on the server's machine.

#include "Entity/Tovak_ServerEntity_Event.h"
#include "Sound/Tovak_Sound.h"

#include <array>

class Tovak_ServerEntity_SoundVolume_Modifier : public Tovak_ServerEntity_Event
{
public:
    struct Scales
    {
        float m_fInner = 1.0f;
        float m_fOuter = 1.0f;
    };
    using ScalesByClass = std::array<Scales, TOVAK_NUM_SOUND_RANGE_CLASSES>;

    explicit Tovak_ServerEntity_SoundVolume_Modifier( uint32_t uGuid, bool bActive = true );
    ~Tovak_ServerEntity_SoundVolume_Modifier() override;

    bool ResetForMultiplayer() override;

    void Update() override;
    void Deactivate() override;

    ScalesByClass m_axScales;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    void OnActivated() override { Update(); }
    bool WantsUpdate() const override { return m_bActive; }
    bool Fire() override { return true; }

private:
    void Restore() const; // unless another has taken over

    static inline const Tovak_ServerEntity_SoundVolume_Modifier* s_pxInForce = nullptr;
};
