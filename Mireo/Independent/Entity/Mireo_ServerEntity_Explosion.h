#pragma once

// The server half of an explosion or a fire that the level's logic starts and stops.

#include "Core/Mireo_HashedList.h"
#include "Core/Mireo_Maths.h"
#include "Entity/Mireo_ServerEntity_Activatable.h"

class Mireo_ServerEntity_Explosion : public Mireo_ServerEntity_Activatable
{
public:
    static inline Mireo_HashedList<Mireo_ServerEntity_Explosion> s_xExplosionList;
    static inline void ( *s_pfnStartedHook )( uint32_t uGuid ) = nullptr; // the game's; may be null

    bool IsPlaying() const { return m_bPlaying; }

    uint32_t m_uTemplateID = 0;
    Mireo_Vector_3 m_xPosition = {};

private:
    bool m_bPlaying = false;
};
