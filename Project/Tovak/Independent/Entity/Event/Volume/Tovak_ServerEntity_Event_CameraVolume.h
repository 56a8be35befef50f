#pragma once

// A low place, such as under a lorry, in which the camera of a prone player is brought down.

#include "Entity/Event/Volume/Tovak_ServerEntity_Event_Volume.h"

class Tovak_ServerEntity_Event_CameraVolume : public Tovak_ServerEntity_Event_Volume
{
public:
    explicit Tovak_ServerEntity_Event_CameraVolume( uint32_t uGuid, bool bActive = true );
    ~Tovak_ServerEntity_Event_CameraVolume() override;

    static const Tovak_ServerEntity_Event_CameraVolume* FindAt( const Mireo_Vector_3& xPoint ); // the first; null for none

    Mireo_Vector_3 m_xViewVector = { 0.0f, 0.0f, 1.0f };
    float m_fHeight = 0.0f;

protected:
    void VolumeFields( Mireo_RecordCursor& xRecord, uint32_t uVersion ) override;

private:
    static inline Mireo_HashedList<Tovak_ServerEntity_Event_CameraVolume, 1> s_xVolumeList;
};
