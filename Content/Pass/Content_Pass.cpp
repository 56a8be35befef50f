#include "Pass/Content_Pass.h"

#include "Levels/Content_Level.h"
#include "Levels/Content_Map.h"
#include "Pass/Content_PassArena.h"
#include "Pass/Content_PassLand.h"
#include "Pass/Content_PassMission.h"
#include "Pass/Content_PassPlan.h"
#include "Pass/Content_PassScenes.h"
#include "People/Content_People.h"

namespace
{
constexpr int PASS_MISSION = 7, PASS_ARENA = 71;

}

void Content_WritePass( Content_Output& xOutput )
{
    Content_WritePassSoundtracks( xOutput );
    const Content_Level xLevel( xOutput, g_xContentPass, Content_BuildPass );
    for ( const int eMission : { PASS_MISSION, PASS_ARENA } )
        Content_WriteMap( xOutput, xLevel.GetLand(), eMission );
    xLevel.Write( { "level02e", Content_GetPassStarts(), CONTENT_WINTER_PEOPLE_FILE, Content_PopulatePassMission } );
    xLevel.Write( { "mp_08d", Content_GetPassMatchStarts(), nullptr, Content_PopulatePassArena } );
}
