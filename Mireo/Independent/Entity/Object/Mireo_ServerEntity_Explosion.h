#pragma once

// The server half of an explosion or a fire that the level's logic starts and stops. An explosion stops by itself when its
// template is over; a fire burns until it is untriggered or deactivated.

#include "Core/Mireo_HashedList.h"
#include "Entity/Object/Mireo_ServerEntity_Effect.h"

class Mireo_ServerEntity_Explosion : public Mireo_ServerEntity_Effect
{
public:
    static inline Mireo_HashedList<Mireo_ServerEntity_Explosion> s_xExplosionList;

    // The game's; they may be null.
    static inline void ( *s_pfnStartedHook )( uint32_t uGuid ) = nullptr;
    static inline void ( *s_pfnStoppedHook )( uint32_t uGuid ) = nullptr;

    explicit Mireo_ServerEntity_Explosion( uint32_t uGuid, bool bActive = true, bool bPlaying = false );
    ~Mireo_ServerEntity_Explosion() override;

    void Process() override;
    void RepeatToClients() override;

    void OnTriggered() override;
    void OnUntriggered() override;
    void Deactivate() override;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    void Send( Command eCommand );

    float m_fTimeLeft = -1.0f; // seconds; negative: without end
    bool m_bClientsTold = false;
};
