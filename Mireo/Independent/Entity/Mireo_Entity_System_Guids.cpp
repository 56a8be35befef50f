// The handing out of GUIDs.

#include "Entity/Mireo_Entity_System.h"

#include <utility>

namespace
{
constexpr uint32_t ENTITY_GUID_WARNING_MARGIN = 10;

// Each counter holds the next GUID to give out, not the last one given.
uint32_t s_uNextGameGuid = MIREO_GUID_GAMECREATEDENTITY_START;
uint32_t s_uNextToolsGuid_EntityFile = MIREO_GUID_TOOLSCREATEDENTITY_START;
uint32_t s_uNextToolsGuid_CutsceneFile = MIREO_GUID_TOOLS_CUTSCENEFILE_START;
uint32_t s_uPendingClientGuid = MIREO_GUID_UNREGISTERED;

// The last number of the range is still given out. For the entity file the assert starts at
// 149989, yet 149989 to 149999 are handed out; then uNext stays at 150000 and further calls draw
// run-time GUIDs, so the cutscene range isn't touched.
uint32_t TakeToolsGuid( uint32_t& uNext, uint32_t uLast )
{
    MIREO_ASSERT( uNext < uLast - ENTITY_GUID_WARNING_MARGIN, "Running out of guids. Don't create any more entities" );
    return uNext <= uLast ? uNext++ : s_uNextGameGuid++;
}

// Never moves a counter back, so records may come in any order: from 200000, GUID 200007 raises it
// to 200008, and 200003 then changes nothing.
void RaiseGuidCounter( uint32_t& uNext, uint32_t uGuid )
{
    uNext = std::max( uNext, uGuid + 1 );
}
}

void Mireo_Entity_System::ResetGameGuidCounter()
{
    s_uNextGameGuid = MIREO_GUID_GAMECREATEDENTITY_START;
    s_uPendingClientGuid = MIREO_GUID_UNREGISTERED;
}

void Mireo_Entity_System::ResetToolsGuidCounters()
{
    s_uNextToolsGuid_EntityFile = MIREO_GUID_TOOLSCREATEDENTITY_START;
    s_uNextToolsGuid_CutsceneFile = MIREO_GUID_TOOLS_CUTSCENEFILE_START;
}

void Mireo_Entity_System::AllocateGuid( Mireo_Entity& xEntity, bool bTools )
{
    MIREO_ASSERT( xEntity.m_uGuid == MIREO_GUID_UNREGISTERED, "Already Registered?" );
    xEntity.m_uGuid = bTools ? NextToolsGuid() : s_uNextGameGuid++;
}

uint32_t Mireo_Entity_System::NextToolsGuid()
{
    return TakeToolsGuid( s_uNextToolsGuid_EntityFile, MIREO_GUID_TOOLS_ENTITYFILE_END );
}

uint32_t Mireo_Entity_System::NextCutsceneGuid()
{
    return TakeToolsGuid( s_uNextToolsGuid_CutsceneFile, MIREO_GUID_TOOLS_CUTSCENEFILE_END );
}

void Mireo_Entity_System::RaiseGuidCounters( uint32_t uGuid )
{
    // A GUID below both ranges, such as a player's, moves no counter.
    if ( uGuid >= MIREO_GUID_GAMECREATEDENTITY_START )
        RaiseGameGuidCounter( uGuid );
    else if ( uGuid >= MIREO_GUID_TOOLSCREATEDENTITY_START )
        RaiseToolsGuidCounters( uGuid );
}

void Mireo_Entity_System::RaiseGameGuidCounter( uint32_t uGuid )
{
    MIREO_ASSERT( uGuid >= MIREO_GUID_GAMECREATEDENTITY_START, "guid>=MIREO_GUID_GAMECREATEDENTITY_START" );
    if ( uGuid <= MIREO_GUID_LAST ) // no entity is made with a higher one
        RaiseGuidCounter( s_uNextGameGuid, uGuid );
}

void Mireo_Entity_System::RaiseToolsGuidCounters( uint32_t uGuid )
{
    if ( !MIREO_VERIFY( uGuid >= MIREO_GUID_TOOLSCREATEDENTITY_START && uGuid <= MIREO_GUID_TOOLSCREATEDENTITY_END,
                        "guid>=MIREO_GUID_TOOLSCREATEDENTITY_START && guid<=MIREO_GUID_TOOLSCREATEDENTITY_END" ) )
        return;
    // GUID 120000 sets the entity file's counter to 120001, and 160000 the cutscene counter to
    // 160001. GUID 149999 gives 150000, which TakeToolsGuid sees as a range used up.
    RaiseGuidCounter( uGuid <= MIREO_GUID_TOOLS_ENTITYFILE_END ? s_uNextToolsGuid_EntityFile : s_uNextToolsGuid_CutsceneFile,
                      uGuid );
}

// Remembers what was pending so that the destructor can put it back. With 200001 pending, an inner
// one for 200002 hides it; when the inner one ends, 200001 is pending again, whether or not 200002
// was taken. They must therefore end in the reverse order of their making.
Mireo_Entity_System::PendingClientGuid::PendingClientGuid( uint32_t uGuid )
    : m_uOuterGuid( std::exchange( s_uPendingClientGuid, uGuid ) )
{
}

Mireo_Entity_System::PendingClientGuid::~PendingClientGuid()
{
    s_uPendingClientGuid = m_uOuterGuid;
}

uint32_t Mireo_Entity_System::PendingClientGuid::Take()
{
    // Taking clears it, so a second client half made in the same scope doesn't get the same GUID.
    return std::exchange( s_uPendingClientGuid, MIREO_GUID_UNREGISTERED );
}
