/*
 * Builds a level's entities inside the running engine, wires them with messages and saves the
 * result. An event is the number of a message block, and an action is a message to one GUID; When
 * puts actions into the block of an event, and the engine's entities carry that number. Counters
 * and timers are entities themselves, so combined events are made from the same parts. The
 * constructor starts the engine's systems and the destructor ends them, so all making, wiring and
 * writing must happen between the two. Write saves the entities and their blocks, while the
 * cutscenes and theirs go into a file that the caller provides.
 */
#include "Levels/Content_Mission.h"

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Cutscene.h"
#include "ChunkSystem/Mireo_Chunk_Entity.h"
#include "Content_Output.h"
#include "Core/Mireo_Random.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Entity/Event/Mireo_ServerEntity_CountedTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_CutsceneController.h"
#include "Entity/Event/Mireo_ServerEntity_TimeTrigger.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Object/Mireo_ServerEntity_PhysicalObject.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Mission_Data.h"
#include "Network/Mireo_MsgID.h"
#include "Toolkit/Content_Shape.h"

#include <sstream>

namespace
{
std::mutex s_xMissionEngine;
}

// Members are built in the order of their declaration, so the weather comes before the lock is
// held and must not need the engine. The navigation is a copy, to which this mission adds footings
// and approaches of its own.
Content_Mission::Content_Mission( Content_Output& xOutput, const Content_Land& xLand, const Content_Navigation& xNavigation )
    : m_xWeather( xLand ), m_xEngineLock( s_xMissionEngine ), m_xOutput( xOutput ), m_xLand( xLand ),
      m_xNavigation( xNavigation ), m_uNextGuid( MIREO_GUID_TOOLSCREATEDENTITY_START )
{
    Mireo_Random::Initialise(); // whichever mission came before, the same bytes
    Mireo_Dynamic_Extents::SetHandler( Tovak_Extents::GetEntityExtents );
    Mireo_Dynamics_System::Initialise();
    Mireo_Entity_System::Initialise();
}

// The lock is a member and goes only after this body, so the next mission can't start the systems
// before these have ended. The entities go with their system; no pointer to one may be used
// afterwards.
Content_Mission::~Content_Mission()
{
    Mireo_Entity_System::Shutdown();
    Mireo_Dynamics_System::Shutdown();
}

// A height in the spot is counted from the region's zero and replaces that of the ground. With the
// ground at 3 m and fAbove 1.5 the result lies at 4.5 m; with a height of 6 it lies at 7.5 m.
Mireo_Vector_3 Content_Mission::Point( const Content_Spot& xSpot, float fAbove ) const
{
    const Mireo_Vector_2 xPlace = xSpot.GetPlace();
    return m_xLand.GetRegion().GetWorldPoint( xPlace, xSpot.m_fHeight.value_or( m_xLand.GetHeight( xPlace ) ) + fAbove );
}

Mireo_Vector_3 Content_Mission::Footing( const Content_Spot& xSpot )
{
    constexpr float SAME_FLOOR = 1;
    const std::optional<Mireo_Vector_3> xFooting =
        m_xNavigation.FindFooting( xSpot.GetPlace(), xSpot.m_fHeight.value_or( m_xLand.GetHeight( xSpot.GetPlace() ) ) );
    // A footing on another storey is no answer: if a floor at 3 m is asked for and the nearest
    // footing lies at 0, the spot fails. The plain point is still returned, so the caller has a
    // place to go on with.
    if ( !xFooting || std::abs( xFooting->y - Point( xSpot ).y ) > SAME_FLOOR )
    {
        m_xOutput.Fail( "nobody can get to " + std::to_string( xSpot.m_fEast ) + ", " + std::to_string( xSpot.m_fNorth ) );
        return Point( xSpot );
    }
    m_xNavigation.Include( *xFooting );
    return *xFooting;
}

void Content_Mission::Approach( std::span<const Content_Spot> axWay )
{
    std::vector<Mireo_Vector_3> axPoints;
    for ( const Content_Spot& xSpot : axWay )
        axPoints.push_back( Point( xSpot ) );
    // Only the last point must be one where a man can stand; those before it are taken as they
    // are. The way must not be empty.
    axPoints.back() = Footing( axWay.back() );
    m_xNavigation.AddApproach( axPoints );
}

Mireo_AABB Content_Mission::Box( const Content_Rectangle& xArea, float fBottom, float fTop ) const
{
    // World y grows downwards, so the top has the smaller y and belongs to the minimum. Both
    // heights count from the region's zero, not from the ground.
    return Mireo_AABB::FromMinMax( Point( { xArea.m_fLeft, xArea.m_fBottom, fTop } ),
                                   Point( { xArea.m_fRight, xArea.m_fTop, fBottom } ) );
}

Mireo_Vector_3 Content_Mission::Direction( float fHeading )
{
    // World x is east and z is north, so the two parts change places: 0 degrees gives z = 1, and
    // 90 degrees gives x = 1.
    const Mireo_Vector_2 xAhead = Content_Polar( fHeading * Mireo_Maths::Deg360 / 360, 1 );
    return { xAhead.y, 0, xAhead.x };
}

void Content_Mission::Place( Mireo_ServerEntity_PhysicalObject& xObject, const Mireo_Vector_3& xPoint, float fHeading )
{
    xObject.GetDynamicObject()->SetPosition( xPoint );
    xObject.GetDynamicObject()->SetOrientationFromDirection( Direction( fHeading ) );
    // Keeps the position in the .names file in step with the object. A thing without a name has no
    // entry to change.
    for ( auto& [xName, xNamed] : m_xNames )
    {
        if ( xNamed.m_uGuid == xObject.GetGuid() )
            xNamed.m_xPoint = xPoint;
    }
}

void Content_Mission::Name( std::string_view szName, const Mireo_Vector_3& xPoint )
{
    // An unknown name becomes a mere place without a GUID, a known one only moves. For the place
    // of a thing, call this after Add, as Keep refuses a name that is already taken.
    if ( !szName.empty() )
        m_xNames[std::string( szName )].m_xPoint = xPoint;
}

void Content_Mission::Needs( std::string_view szFile )
{
    m_xNeededFiles.emplace( szFile );
}

Content_Mission::Event Content_Mission::On( uint16_t& usBlock )
{
    // The first request claims a block and writes its number into the entity's own field; later
    // ones find it there and share the block. The number is the index, so blocks must never be
    // removed or reordered.
    if ( usBlock == MIREO_STATICMESSAGE_EMPTYBLOCK )
    {
        usBlock = uint16_t( m_aaxBlocks.size() );
        m_aaxBlocks.emplace_back();
    }
    return { usBlock };
}

Content_Mission::Event Content_Mission::Triggered( Mireo_ServerEntity_Trigger& xTrigger )
{
    return On( xTrigger.m_xBlocks.m_usOnTriggered );
}

Content_Mission::Event Content_Mission::Untriggered( Mireo_ServerEntity_Trigger& xTrigger )
{
    return On( xTrigger.m_xBlocks.m_usOnUntriggered );
}

Content_Mission::Event Content_Mission::Dead( Mireo_ServerEntity_PhysicalObject& xObject )
{
    return Reaches( xObject, Mireo_ServerEntity_PhysicalObject::DAMAGE_STATE_DESTROYED );
}

Content_Mission::Event Content_Mission::Wounded( Tovak_ServerEntity_BadGuy& xSoldier )
{
    return Reaches( xSoldier, Tovak_ServerEntity_BadGuy::DAMAGE_STATE_WOUNDED );
}

Content_Mission::Event Content_Mission::BledToDeath( Tovak_ServerEntity_BadGuy& xSoldier )
{
    return Reaches( xSoldier, Tovak_ServerEntity_BadGuy::DAMAGE_STATE_BLED_TO_DEATH );
}

Content_Mission::Event Content_Mission::Down( Tovak_ServerEntity_BadGuy& xSoldier )
{
    // Each call makes new counters, so keep the event if it is needed twice.
    return Any( { Wounded( xSoldier ), Dead( xSoldier ) } );
}

Content_Mission::Event Content_Mission::Hit( Tovak_ServerEntity_Vehicle& xVehicle )
{
    return Reaches( xVehicle, Tovak_ServerEntity_Vehicle::DAMAGE_STATE_HIT );
}

Content_Mission::Event Content_Mission::Reaches( Mireo_ServerEntity_PhysicalObject& xObject, uint16_t usDamageState )
{
    // One block for each object and state, however often it is asked for. A second state message
    // with the same block would send all its actions twice.
    const auto [xEntry, bNew] =
        m_xStateBlocks.try_emplace( { xObject.GetGuid(), usDamageState }, MIREO_STATICMESSAGE_EMPTYBLOCK );
    const Event xReached = On( xEntry->second );
    if ( bNew )
        xObject.AddStateMessage( { .m_usState = usDamageState, .m_usBlockID = xReached.m_usBlock } );
    return xReached;
}

// A thing may announce its death more than once, so each event passes a gate that counts to one.
Content_Mission::Event Content_Mission::Count( int iNeeded, const std::vector<Event>& axEvents )
{
    auto& xCounter = Add<Mireo_ServerEntity_CountedTrigger>( "", true, iNeeded );
    // With several events, each gets a counter of its own in between: 2 out of {a, b} makes three
    // counters, and a alone can't count twice. The call with a single event links it directly,
    // which ends the recursion.
    for ( const Event xEvent : axEvents )
        When( axEvents.size() == 1 ? xEvent : Any( { xEvent } ), { Trigger( xCounter ) } );
    return Triggered( xCounter );
}

Content_Mission::Event Content_Mission::After( Event xEvent, float fSeconds )
{
    // The timer is made asleep, so its seconds run from the event and not from the start of the
    // level.
    auto& xTimer = Add<Mireo_ServerEntity_TimeTrigger>( "", false, fSeconds );
    When( xEvent, { Activate( xTimer ) } );
    return Triggered( xTimer );
}

Content_Mission::Event Content_Mission::Before( Event xFirst, Event xSecond )
{
    // The counter is awake from the start and needs one message. If xSecond comes first, it puts
    // the counter to sleep before xFirst can reach it.
    auto& xBefore = Add<Mireo_ServerEntity_CountedTrigger>( "", true, 1 );
    When( xFirst, { Trigger( xBefore ) } );
    When( xSecond, { Deactivate( xBefore ) } );
    return Triggered( xBefore );
}

Content_Mission::Action Content_Mission::Activate( const Mireo_ServerEntity& xEntity )
{
    return { MIREO_MSG_ACTIVATE, xEntity.GetGuid() };
}

Content_Mission::Action Content_Mission::Deactivate( const Mireo_ServerEntity& xEntity )
{
    return { MIREO_MSG_DEACTIVATE, xEntity.GetGuid() };
}

Content_Mission::Action Content_Mission::Trigger( const Mireo_ServerEntity& xEntity )
{
    return { MIREO_MSG_TRIGGERED, xEntity.GetGuid() };
}

Content_Mission::Action Content_Mission::Untrigger( const Mireo_ServerEntity& xEntity )
{
    return { MIREO_MSG_UNTRIGGERED, xEntity.GetGuid() };
}

Content_Mission::Action Content_Mission::Destroy( const Mireo_ServerEntity& xEntity )
{
    return { MIREO_MSG_DESTRUCT, xEntity.GetGuid() };
}

void Content_Mission::When( Event xEvent, std::initializer_list<Action> axActions )
{
    // Actions are appended, so several calls for one event add up in their order. An event holds
    // an index because the vector may move its blocks as it grows.
    Mireo_StaticMessageBlock& axBlock = m_aaxBlocks[xEvent.m_usBlock];
    axBlock.insert( axBlock.end(), axActions );
}

Mireo_Cutscene& Content_Mission::Cutscene( const char* szName )
{
    Add<Mireo_ServerEntity_CutsceneController>( szName, szName );
    // Held by pointer, so the reference stays good when more cutscenes are added.
    return *m_apxCutscenes.emplace_back( std::make_unique<Mireo_Cutscene>( szName ) );
}

Content_Mission::Action Content_Mission::Play( const char* szName ) const
{
    // The name must belong to a cutscene made earlier; at() throws for an unknown one.
    return { MIREO_MSG_ACTIVATE, m_xNames.at( szName ).m_uGuid };
}

Content_Mission::Action Content_Mission::Stop( const char* szName ) const
{
    return { MIREO_MSG_DEACTIVATE, m_xNames.at( szName ).m_uGuid };
}

uint16_t Content_Mission::Sends( std::initializer_list<Action> axActions )
{
    m_aaxCutsceneBlocks.emplace_back( axActions );
    // These blocks form a set of their own, numbered from its first ID: the first call returns
    // that ID, the third that ID plus 2.
    return uint16_t( g_ausFirstBlockID[MIREO_STATICMESSAGE_SET_1] + m_aaxCutsceneBlocks.size() - 1 );
}

void Content_Mission::WriteCutscenes( Mireo_ChunkWriter& xFile ) const
{
    if ( !m_aaxCutsceneBlocks.empty() )
        Mireo_Chunk_Entity::WriteStaticMessages( MIREO_STATICMESSAGE_SET_1, m_aaxCutsceneBlocks, xFile );
    for ( const auto& pxCutscene : m_apxCutscenes )
        Mireo_Chunk_Cutscene::Write( *pxCutscene, xFile );
}

void Content_Mission::Write( const std::string& xLevelPath )
{
    if ( std::ranges::count_if( Tovak_Mission_Goal::GetAll(), &Tovak_Mission_Goal::IsSingleObjective ) >
         Tovak_Mission_Data::MAX_OBJECTIVES )
        m_xOutput.Fail( "the game lists no more than " + std::to_string( Tovak_Mission_Data::MAX_OBJECTIVES ) +
                        " objectives and places of them" );
    for ( const uint32_t uObjective : m_auObjectives )
    {
        // Only the entities' blocks are searched, not those of the cutscenes. It proves that some
        // block holds the message, not that its event will ever come.
        const auto fnCompletes = [&]( const Mireo_StaticMessageBlock& axBlock ) {
            return std::ranges::count( axBlock, Action{ MIREO_MSG_TRIGGERED, uObjective } ) > 0;
        };
        if ( std::ranges::none_of( m_aaxBlocks, fnCompletes ) )
            m_xOutput.Fail( "nothing completes the objective " + std::to_string( uObjective ) );
    }

    Mireo_ChunkWriter xFile;
    if ( !m_aaxBlocks.empty() )
        Mireo_Chunk_Entity::WriteStaticMessages( MIREO_STATICMESSAGE_SET_0, m_aaxBlocks, xFile );
    // Entities are saved as they stand now, in the order in which they were made; what is set
    // later is lost.
    for ( Mireo_ServerEntity* pxEntity : m_apxEntities )
        Mireo_Chunk_Entity::Write( *pxEntity, xFile ); // it reports what goes wrong
    m_xOutput.Write( xLevelPath + ".ent", xFile.Finish() );

    std::ostringstream xNames;
    xNames << "# name, GUID, x, y, z\n";
    for ( const auto& [xName, xNamed] : m_xNames )
    {
        const auto [fX, fY, fZ] = xNamed.m_xPoint;
        // Spaces part the columns, so a name must not contain one.
        xNames << xName << ' ' << xNamed.m_uGuid << ' ' << fX << ' ' << fY << ' ' << fZ << '\n';
    }
    m_xOutput.Write( xLevelPath + ".names",
                     std::span( reinterpret_cast<const uint8_t*>( xNames.view().data() ), xNames.view().size() ) );
}

void Content_Mission::Keep( std::string_view szName, Mireo_ServerEntity& xEntity )
{
    // The entity is kept and saved even if its name is taken; the name then stays with the first
    // holder.
    m_apxEntities.push_back( &xEntity );
    if ( !szName.empty() && !m_xNames.emplace( szName, Named{ xEntity.GetGuid() } ).second )
        m_xOutput.Fail( "two things are called " + std::string( szName ) );
}
