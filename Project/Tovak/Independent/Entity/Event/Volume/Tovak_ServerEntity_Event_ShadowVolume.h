#pragma once

// A dark place, in which a player is harder to see. Where several overlap they add up.

#include "Entity/Event/Volume/Tovak_ServerEntity_Event_Volume.h"

class Tovak_ServerEntity_Event_ShadowVolume : public Tovak_ServerEntity_Event_Volume
{
public:
    explicit Tovak_ServerEntity_Event_ShadowVolume( uint32_t uGuid, bool bActive = true );
    ~Tovak_ServerEntity_Event_ShadowVolume() override;

    static void UpdateAll(); // every frame, before the entities: gives each server player his shadow amount
    static float GetAmountAt( const Mireo_Vector_3& xPoint );
    static bool AreLeavesBetween( const Mireo_Vector_3& xEye, const Mireo_Vector_3& xPoint ); // not those he looks out of

    float m_fAmount = 1.0f; // 0 to 1
    bool m_bLeaves = false; // a bush or a crown: it hides whoever is behind it, too

protected:
    void VolumeFields( Mireo_RecordCursor& xRecord, uint32_t uVersion ) override;

private:
    static inline Mireo_HashedList<Tovak_ServerEntity_Event_ShadowVolume, 1> s_xVolumeList;
};
