#pragma once

// The short scenes before and after a mission: bars, subtitles, and a fade at either end.

#include "Animation/Tovak_Skin_Type.h"
#include "Animation/Tovak_Vehicle_Type.h"
#include "Cutscenes/Content_Cutscene.h"
#include "Levels/Content_Mission.h"

#include <span>

class Content_Output;
class Content_Wave;

// One shot of the camera: its way, and that of the point at which it looks. The next follows without a blend.
struct Content_Shot
{
    std::initializer_list<Content_Step> m_axCamera, m_axTarget;
};

struct Content_Subtitle
{
    float m_fTime;
    const char* m_szText; // none: it ends the one before
};

void Content_AddFade( Mireo_Cutscene& xScene, float fTime, float fSeconds, uint32_t uFlags );
void Content_AddShots( Mireo_Cutscene& xScene, std::initializer_list<Content_Shot> axShots );

// One of the game's people, who looks about.
Mireo_Cutscene_HierarchyActor& Content_AddMan( Mireo_Cutscene& xScene, const char* szName, Tovak_Skin_Type eSkin, int iMotion );

// From the start of the scene on. The motion is one of the second layer's; without one he holds his arms as if he had a gun.
void Content_MoveArms( Mireo_Cutscene& xScene, const char* szName, int iArms, float fLength );

// The player's own man, with empty hands and his rifle on his back.
Mireo_Cutscene_HierarchyActor& Content_AddMarksman( Mireo_Cutscene& xScene, int iMotion, int iArms, float fLength );

// With wheels or tracks, tanks and caps. The level's own vehicles don't show in a cutscene.
void Content_AddVehicle( Content_Mission& x, Mireo_Cutscene& xScene, const char* szName, Tovak_Vehicle_Type eType,
                         const Content_Spot& xSpot, float fHeading );

// At that time of the scene; not when it is skipped before.
Content_Mission::Event Content_AddCue( Content_Mission& x, Mireo_Cutscene& xScene, float fTime );

void Content_AddSubtitles( Mireo_Cutscene& xScene, std::span<const Content_Subtitle> axSubtitles );

// Adds what all of them have. Gives the end, which comes too when the scene is skipped.
Content_Mission::Event Content_FinishInterlude( Content_Mission& x, Mireo_Cutscene& xScene, const char* szEnd, float fLength,
                                                std::span<const Content_Subtitle> axSubtitles );

// A voice reads each subtitle when it is shown; it must be done before the next.
void Content_AddNarration( Content_Output& xOutput, Content_Wave& xLeft, Content_Wave& xRight,
                           std::span<const Content_Subtitle> axSubtitles );
void Content_WriteSoundtrack( Content_Output& xOutput, const char* szFile, const Content_Wave& xLeft,
                              const Content_Wave& xRight );
Content_Wave Content_MakeWind( float fSeconds, uint32_t uSeed );
