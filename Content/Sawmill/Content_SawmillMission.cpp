#include "Sawmill/Content_SawmillMission.h"

#include "Levels/Content_Mission.h"
#include "Sawmill/Content_SawmillPlan.h"

namespace
{
constexpr Content_Start s_axSawmillStarts[] = { { { -106, 30 }, 95 }, { { -108, 26 }, 95 } };
}

std::span<const Content_Start> Content_GetSawmillStarts()
{
    return s_axSawmillStarts;
}

void Content_PopulateSawmillMission( Content_Mission& x )
{
    x.m_xWeather.AddHalos();
    x.Name( "start", x.Footing( { -106, 30 } ) );
    x.Name( "yard", x.Footing( { 0, -4 } ) );
    x.Name( "tower", x.Footing( { CONTENT_WATER_TOWER.x - 2.2f, CONTENT_WATER_TOWER.y - 2.2f, 6.6f } ) );
    x.Name( "shed", x.Footing( { CONTENT_DRYING_SHED.x + 2, CONTENT_DRYING_SHED.y } ) );
    x.Name( "gun", x.Footing( { 88, 36 } ) );
    x.Name( "lock", x.Footing( { CONTENT_LOCK.x, CONTENT_LOCK.y } ) );
    x.Name( "exit", x.Footing( { 112, -31 } ) );
}
