#pragma once

// Everything that people do but for getting about. Each action looks at as much of its cue as matters to it.

#include "People/Content_Gaits.h"

#include <string_view>

namespace Content_People
{
// What the words of an animation's name ask for.
struct Cue
{
    explicit Cue( std::string_view xName );

    bool Says( std::string_view xWords ) const; // whole words, as they stand between underscores

    std::string_view m_xName;
    Posture m_ePosture = STANDING;
    Held m_eHeld = HELD_NOTHING;
    Pace m_ePace = WALK;
    float m_fHeading = 0; // degrees to the right
    int m_iVariant = 0;   // the digit at its end
};

using Action = Motion( const Cue& xCue );

Action Rest, Go, Limp, Pivot, Hug, LookAbout, Search, ChangePosture, Land;
Action KeepWarm, Smoke, StretchBack, ScratchNeck;
Action TakeAim, Fire, Reload, PutAway, TakeOut, Discard, LeanOut;
Action Flinch, Die, FallWounded, LieWounded, DieWounded, BurnToDeath;
Action Surrender, Cower, Beckon, Work, PickUp, SitStill, SitDying, Sleep, GetUp, BeCarried, Lift;
Action Blink, MakeFace;

// The motion for any name of the game's table of human animations. What has none of its own gets the nearest one.
Motion ChooseMotion( std::string_view xName );
}
