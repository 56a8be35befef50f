#pragma once

// A region, built and lit, from which levels are written: a mission and an arena share all but their entities.

#include "Game/Tovak_Game_Types.h"
#include "Levels/Content_Daylight.h"
#include "Levels/Content_Land.h"
#include "Levels/Content_Modules.h"
#include "Levels/Content_Navigation.h"

class Content_Mission;
class Content_Output;
class Mireo_ChunkWriter;

// The heading is in degrees, clockwise from the north. Only that team enters there, which in a deathmatch is TOVAK_TEAM_PLAYER;
// neutral: everybody.
struct Content_Start
{
    Mireo_Vector_2 m_xPlace;
    float m_fHeading;
    Tovak_Team m_eTeam = TOVAK_TEAM_NEUTRAL;
};

class Content_Level
{
public:
    struct Use
    {
        const char* m_szName;                      // of the level's files
        std::span<const Content_Start> m_axStarts; // each gets a spawn point for all modes
        const char* m_szPeople;                    // their file; none for a match, as the game has loaded them already
        void ( *m_pfnPopulate )( Content_Mission& xMission );
    };

    // Also writes the ground's maps. Waypoints lie wherever a man can walk to from the origin.
    Content_Level( Content_Output& xOutput, const Content_Region& xRegion, void ( *pfnBuild )( const Content_Land& xLand ) );

    void Write( const Use& xUse ) const;
    static void WriteAir( Mireo_ChunkWriter& xFile, const Content_Region& xRegion, const Content_Scene& xScene ); // and lights
    const Content_Land& GetLand() const { return m_xLand; }

private:
    Content_Output& m_xOutput;
    Content_Scene m_xScene;
    Content_Land m_xLand;
    Content_Daylight m_xDaylight;
    Content_Modules m_xModules;
    Content_Navigation m_xNavigation;
};
