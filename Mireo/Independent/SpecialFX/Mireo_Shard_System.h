#pragma once

// The broken panes whose shards are still to be seen. There is room for sixteen from the start, and it grows when more break at
// once.

#include "Core/Mireo_Mempool.h"
#include "SpecialFX/Mireo_Shard_Effect.h"

class Mireo_Shard_System
{
public:
    static void Initialise() { Reset(); }
    static void Reset();
    static void Shutdown() { s_xEffects.Clear(); }

    static Mireo_Shard_Effect* CreateEffect(); // for the caller to initialise; null when memory has run out

    static void Update(); // an effect goes with its last shard
    static void Render();

    static int GetNumActiveShards();
    static const Mireo_Mempool<Mireo_Shard_Effect>& GetEffects() { return s_xEffects; }

private:
    static inline Mireo_Mempool<Mireo_Shard_Effect> s_xEffects{ 16 };
};
