#pragma once

// A draught: a steady wind that is added to the level's for a player on the host who stands in it.

#include "Entity/Event/Volume/Tovak_ServerEntity_Event_Volume.h"

class Tovak_ServerEntity_Event_WindVolume : public Tovak_ServerEntity_Event_Volume
{
public:
    explicit Tovak_ServerEntity_Event_WindVolume( uint32_t uGuid, bool bActive = true );
    ~Tovak_ServerEntity_Event_WindVolume() override;

    static Mireo_Vector_3 GetWindAt( const Mireo_Vector_3& xPoint ); // the sum of all

    Mireo_Vector_3 m_xDirection = { 1.0f, 0.0f, 0.0f };
    float m_fStrength = 0.0f; // at 1 a bullet drifts as far as it drops

protected:
    void VolumeFields( Mireo_RecordCursor& xRecord, uint32_t uVersion ) override;

private:
    static inline Mireo_HashedList<Tovak_ServerEntity_Event_WindVolume, 1> s_xVolumeList;
};
