#pragma once

// The poses and small motions of which actions are put together. Angles are degrees, places metres from the shoulders.

#include "People/Content_Actions.h"

namespace Content_People
{
float Swing( float fCycles ); // -1 to 1
Held GetHeldOrGun( const Cue& xCue );

Pose AtEase( const Cue& xCue );
Pose Armed( const Cue& xCue, Posture ePosture );
Pose Aiming( const Cue& xCue );
Pose Sinking( const Cue& xCue );

Pose Leaning( Pose xPose, Side eOn );
Pose Looking( Pose xPose, float fYaw, float fPitch = 0 );
Pose WithBothArms( Pose xPose, const Limb& xRight );
Pose AtBelt( Pose xPose, Side eSide, float fOut, float fForward );

Motion Breathe( const Pose& xPose );
Motion BackAndForth( float fSeconds, const Pose& xOne, const Pose& xOther, float fTurnAt = 0.5f );
}
