#pragma once

// The cutscene before the second mission: the gun, the shepherd, and the man on the ridge.

#include "Levels/Content_Mission.h"

struct Content_SawmillOpening
{
    Content_Mission::Event m_xGunFires, m_xLightning, m_xOver; // the last comes too when it is skipped
};

Content_SawmillOpening Content_AddSawmillOpening( Content_Mission& x );
void Content_WriteSawmillSoundtrack( Content_Output& xOutput );
