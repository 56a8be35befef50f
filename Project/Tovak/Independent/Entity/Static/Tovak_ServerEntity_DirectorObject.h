#pragma once

// An unseen point that owns a director on behalf of somebody else, such as a body that is being searched. It has no client half.
// It goes when its target is gone, when its director marks it, and when it is loaded: a search is not saved.

#include "Entity/Tovak_ServerEntity_PhysicalObject.h"

#include <memory>

class Tovak_ServerEntity_DirectorObject : public Tovak_ServerEntity_PhysicalObject
{
public:
    static constexpr int KIND_CORPSE_SEARCH = 1;

    explicit Tovak_ServerEntity_DirectorObject( uint32_t uGuid );
    ~Tovak_ServerEntity_DirectorObject() override;

    // Null, with a report, for an unknown kind.
    static Tovak_ServerEntity_DirectorObject* Create( int iKind, uint32_t uTargetGuid, const Mireo_Vector_3& xPosition );

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;
    void Process() override;
    void Update() override {} // there is nobody to tell

    uint32_t GetTargetGuid() const { return m_uTargetGuid; }
    Tovak_Director* GetDirector() const override { return m_pxDirector.get(); }
    Tovak_Director* GetSecondaryDirector() const override { return GetDirector(); }
    bool IsNonSolid() const override { return true; }

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    int32_t m_iKind = KIND_CORPSE_SEARCH;
    uint32_t m_uTargetGuid = MIREO_GUID_UNREGISTERED;
    std::unique_ptr<Tovak_Director> m_pxDirector;
};
