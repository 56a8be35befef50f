#pragma once

// The server's half of a player.

#include "Entity/Dynamic/Tovak_ServerEntity_Human.h"

class Tovak_Stats;

class Tovak_ServerEntity_Player : public Tovak_ServerEntity_Human
{
public:
    static inline Mireo_HashedList<Tovak_ServerEntity_Player, 8> s_xPlayerList;
    static Tovak_ServerEntity_Player* FindByGuid( uint32_t uGuid ) { return s_xPlayerList.FindObject( uGuid ); }
    static bool IsAnyPlayerAlive();

    Tovak_Stats* GetStats() const; // null when he has none
    float GetTimeBombDelay() const { return m_fTimeBombDelay; }

    float m_fShadowAmount = 0.0f; // 1 in full shadow
    bool m_bHudIcon = false;

private:
    float m_fTimeBombDelay = 0.0f;
};
