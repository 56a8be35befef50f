#pragma once

// Moves its alpha to the target that the server has set, and hands it to its smoke volumes. Its create message makes it.

#include "Entity/Mireo_ClientEntity.h"
#include "Entity/Tovak_TimeStamped.h"

#include <vector>

struct Tovak_Message_SmokeManager;

class Tovak_ClientEntity_SmokeManager : public Mireo_ClientEntity
{
public:
    Tovak_ClientEntity_SmokeManager();
    ~Tovak_ClientEntity_SmokeManager() override;
    static void Create( const Mireo_Message* pxMessage ) { ( new Tovak_ClientEntity_SmokeManager )->HandleMessage( pxMessage ); }

    void Process() override;

    bool HandleMessage( const Mireo_Message* pxMessage ) override;
    void SetTargetAlpha( float fTarget, float fSpeed, float fTime ) { m_xChange.Set( { fTarget, fSpeed }, fTime ); }
    void SetCurrentAlpha( float fAlpha );
    void SetVolumes( std::vector<uint32_t> auVolumes ) { m_auVolumes = std::move( auVolumes ); }

    float GetCurrentAlpha() const { return m_fCurrentAlpha; }

private:
    struct Change
    {
        float m_fTarget, m_fSpeed;
    };

    void ApplyUpdate( const Tovak_Message_SmokeManager& xUpdate, float fTime );

    Tovak_TimeStamped<Change> m_xChange;
    float m_fCurrentAlpha = 0.0f;
    std::vector<uint32_t> m_auVolumes;
};
