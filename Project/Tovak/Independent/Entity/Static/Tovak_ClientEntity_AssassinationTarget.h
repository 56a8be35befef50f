#pragma once

// What is seen of the officer of an assassination game. The map and the HUD read the list.

#include "Entity/Static/Tovak_ClientEntity_StaticObject.h"

class Tovak_ClientEntity_AssassinationTarget : public Tovak_ClientEntity_StaticObject
{
public:
    Tovak_ClientEntity_AssassinationTarget();
    ~Tovak_ClientEntity_AssassinationTarget() override;
    static void Create( const Mireo_Message* pxMessage ) { ( new Tovak_ClientEntity_AssassinationTarget )->Start( pxMessage ); }

    static inline Mireo_HashedList<Tovak_ClientEntity_AssassinationTarget, 1> s_xTargetList;

    virtual void Reset(); // at the start of a game: he stands again, if he has fallen

    void Process() override;
    bool IsKeptWholeWhenKilled() const override { return true; }
    int GetExtentsIndex() const override { return TOVAK_BOX_STANDING; }

protected:
    void OnDestroyed() override { m_bFalling = true; }
    void OnHealthChanged( float /*fHealth*/ ) override { Reset(); }

private:
    bool m_bFalling = false;
    float m_fFallSeconds = 0.0f;
};
