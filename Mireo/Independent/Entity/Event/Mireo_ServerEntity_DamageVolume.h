#pragma once

// A box that messages switch on and off, for a game to find in the list and hurt what is inside. The engine does nothing with it,
// and no record makes one.

#include "Core/Mireo_HashedList.h"
#include "Core/Mireo_Maths.h"
#include "Entity/Mireo_ServerEntity.h"

class Mireo_ServerEntity_DamageVolume : public virtual Mireo_ServerEntity
{
public:
    explicit Mireo_ServerEntity_DamageVolume( uint32_t uGuid );
    ~Mireo_ServerEntity_DamageVolume() override;

    void Update() override {} // it has no client half
    bool HandleMessage( const Mireo_Message* pxMessage ) override;

    bool IsActive() const;
    const Mireo_AABB& GetBox() const { return m_xBox; }

    static Mireo_HashedList<Mireo_ServerEntity_DamageVolume> s_xDamageVolumeList;

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    Mireo_AABB m_xBox = MIREO_EMPTY_AABB;
    uint32_t m_uFlags = 0;

    // Only kept and saved.
    uint32_t m_uSetting = 0;
    uint32_t m_auMoreSettings[2] = {};
};
