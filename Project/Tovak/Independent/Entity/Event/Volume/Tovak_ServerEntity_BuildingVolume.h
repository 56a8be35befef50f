#pragma once

// The inside of a building. Every machine builds both halves from the level's record; they never talk.

#include "Core/Mireo_HashedList.h"
#include "Entity/Event/Volume/Tovak_OrientedVolume.h"
#include "Entity/Mireo_ServerEntity.h"

class Tovak_ServerEntity_BuildingVolume : public virtual Mireo_ServerEntity
{
public:
    explicit Tovak_ServerEntity_BuildingVolume( uint32_t uGuid );
    ~Tovak_ServerEntity_BuildingVolume() override;
    static void Create( uint32_t uGuid, Mireo_RecordCursor xRecord ); // both halves

    static bool IsPointInside( const Mireo_Vector_3& xPoint ); // any of them

    Tovak_OrientedVolume m_xVolume;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override { m_xVolume.Fields( xRecord ); }

private:
    static inline Mireo_HashedList<Tovak_ServerEntity_BuildingVolume, 1> s_xVolumeList;
};
