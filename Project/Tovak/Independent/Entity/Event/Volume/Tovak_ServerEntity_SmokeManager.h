#pragma once

// Thickens some of the level's smoke volumes while it is active, and thins them out while it is not. Both halves move the alpha
// to its target by themselves, so only a change of the target is sent.

#include "Entity/Tovak_ServerEntity_Event.h"

struct Tovak_Message_SmokeManager;

class Tovak_ServerEntity_SmokeManager : public Tovak_ServerEntity_Event
{
public:
    static constexpr size_t MAX_VOLUMES = 100; // its create message must fit a datagram

    explicit Tovak_ServerEntity_SmokeManager( uint32_t uGuid, bool bActive = false );

    void Process() override;
    void Update() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void Deactivate() override;
    void OnDestruct() override;

    // All three from 0 to 1.
    float m_fCurrentAlpha;
    float m_fTargetAlpha;
    float m_fChangeSpeed = 0.2f; // in a second
    std::vector<uint32_t> m_auVolumes;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;
    void OnActivated() override;
    bool WantsUpdate() const override { return true; }
    bool Fire() override { return true; }

private:
    Tovak_Message_SmokeManager PackUpdate() const;
    void SendCreateMessage() const;
};
