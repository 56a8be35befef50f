#pragma once

// Tells a local player that he is indoors. It is made together with its server half.

#include "Core/Mireo_HashedList.h"
#include "Entity/Event/Volume/Tovak_OrientedVolume.h"
#include "Entity/Mireo_ClientEntity.h"

class Tovak_ClientEntity_BuildingVolume : public Mireo_ClientEntity
{
public:
    Tovak_ClientEntity_BuildingVolume( uint32_t uGuid, const Tovak_OrientedVolume& xVolume );
    ~Tovak_ClientEntity_BuildingVolume() override;

    static bool IsPointInside( const Mireo_Vector_3& xPoint ); // any of them

private:
    static inline Mireo_HashedList<Tovak_ClientEntity_BuildingVolume, 1> s_xVolumeList;

    Tovak_OrientedVolume m_xVolume;
};
