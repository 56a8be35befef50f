#pragma once

// The officer of an assassination game; in any other mode he is out, and unseen. His death is told to the mode's rules, once.

#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"

class Tovak_ServerEntity_AssassinationTarget : public Tovak_ServerEntity_StaticObject
{
public:
    explicit Tovak_ServerEntity_AssassinationTarget( uint32_t uGuid );
    ~Tovak_ServerEntity_AssassinationTarget() override;

    static inline Mireo_HashedList<Tovak_ServerEntity_AssassinationTarget, 1> s_xTargetList;
    static Tovak_ServerEntity_AssassinationTarget* FindByGuid( uint32_t uGuid ) { return s_xTargetList.FindObject( uGuid ); }

    void ReadChunk( Mireo_RecordCursor& xRecord ) override;
    void Kill() override;

    bool IsOut() const { return IsInactive(); }
    bool IsNonSolid() const override { return IsInactive() || IsDestroyed(); }
    bool IsAssassinationTarget() const override { return true; }

protected:
    void Fields( Mireo_RecordCursor& xRecord ) override;

private:
    bool m_bDeathTold = false;
};
