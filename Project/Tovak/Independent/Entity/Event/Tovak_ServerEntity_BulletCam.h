#pragma once

// The running bullet camera; see Tovak_BulletCamera. It keeps the game slow for as long as it lives, and counts real time itself.
// However it goes, the game runs at its usual speed afterwards. It is not saved.

#include "Entity/Event/Tovak_Message_BulletCam.h"
#include "Entity/Mireo_ServerEntity.h"

#include <array>

class Tovak_ServerEntity_BulletCam : public virtual Mireo_ServerEntity
{
public:
    static constexpr size_t MAX_HITS = 5;

    struct Hit
    {
        uint32_t m_uGuid = MIREO_GUID_UNREGISTERED; // none, or its reaction is released
        float m_fDistance = 0.0f;
    };
    using Hits = std::array<Hit, MAX_HITS>;

    Tovak_ServerEntity_BulletCam( const Tovak_Message_BulletCam& xFlight, const Hits& axHits, uint32_t uShooterGuid );
    ~Tovak_ServerEntity_BulletCam() override;

    static inline Tovak_ServerEntity_BulletCam* s_pxBulletCamInstance = nullptr;

    void Process() override;
    void Update() override;

private:
    void ReleaseReactions( float fFlownDistance );
    void End();
    void GiveBackTime();

    Tovak_Message_BulletCam m_xFlight;
    Hits m_axHits;
    uint32_t m_uShooterGuid;
    float m_fElapsed = 0.0f; // real seconds
};
