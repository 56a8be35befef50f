#pragma once

// A thrown charge in a network game. Soon after it has landed it is armed; then any player who runs past sets it off, its owner
// too. If nobody does, it goes after five minutes without a bang.

#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"

class Tovak_ServerEntity_ProximityTNT final : public Tovak_ServerEntity_ProjectileObject
{
public:
    explicit Tovak_ServerEntity_ProximityTNT( uint32_t uGuid );

    void Process() override;

    bool IsAlwaysHostile() const override { return m_eState == STATE_TRIGGERED; }

private:
    enum State
    {
        STATE_THROWN,
        STATE_ARMING,
        STATE_ARMED,
        STATE_TRIGGERED
    };

    void OnFuseExpired() override;
    void OnCollision() override;

    void UpdateState();
    void SetState( State eState );
    bool IsPlayerClose() const;

    State m_eState = STATE_THROWN;
    float m_fStateTime = 0.0f; // seconds
};
