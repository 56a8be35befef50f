#pragma once

// The entities of a level and their wiring. They are the program's own, alive until Write has saved them: make one with Add or
// one of the short cuts, set what else differs, and join what happens to it to what shall follow.
//
//     x.When( x.Dead( xLookout ), { x.Complete( xSilence ), x.Activate( xClear ), x.Radio( "tower_quiet" ) } );
//
// Places are the region's; headings are degrees, clockwise from the north. A place where nobody can stand fails the tool. The
// engine's lists are shared, so a second mission waits in its constructor until the first is gone.

#include "Animation/Tovak_AnimStates.h"
#include "Entity/Event/Tovak_GoalData.h"
#include "Entity/Event/Tovak_ServerEntity_PlayerStatusTrigger.h"
#include "Entity/Mireo_ServerEntity.h"
#include "Entity/Mireo_StaticMessage_System.h"
#include "Game/Tovak_Mission_Goal.h"
#include "Levels/Content_Land.h"
#include "Levels/Content_Navigation.h"
#include "Levels/Content_Weather.h"
#include "Sounds/Content_Soundscape.h"
#include "Weapons/Tovak_Item_Type.h"

#include <map>
#include <memory>
#include <mutex>
#include <set>

class Content_Output;
class Mireo_ChunkWriter;
class Mireo_Cutscene;
class Mireo_ServerEntity_PhysicalObject;
class Mireo_ServerEntity_Trigger;
class Tovak_ServerEntity_AIMiscData;
class Tovak_ServerEntity_BadGuy;
class Tovak_ServerEntity_Event_Game;
class Tovak_ServerEntity_Event_Goal;
class Tovak_ServerEntity_PickupObject;
class Tovak_ServerEntity_SpawnPoint;
class Tovak_ServerEntity_Vehicle;

// What an entity is as the level begins.
inline constexpr bool CONTENT_ASLEEP = false, CONTENT_AWAKE = true;

// The health of one whom a marksman's bullet is to kill even in the arm, where it does 39.6: a long shot that only wounded him
// would earn nothing. With any less he would be badly hurt from the start, and keep to his cover.
inline constexpr float CONTENT_ONE_BULLET = 39;

// On the ground; with a height, on the floor that is nearest to that.
struct Content_Spot
{
    float m_fEast, m_fNorth;
    std::optional<float> m_fHeight = {};

    Mireo_Vector_2 GetPlace() const { return { m_fEast, m_fNorth }; }
};

enum Content_Rank
{
    CONTENT_RIFLEMAN,
    CONTENT_GUNNER,
    CONTENT_OFFICER,
    CONTENT_MARKSMAN, // sees a lying man at 200 m, never sleeps, and misses twice
    CONTENT_CIVILIAN,
};

// The lines of English_Speech.txt that are for levels.
enum Content_Shout
{
    CONTENT_HALT,
    CONTENT_FIND_THE_MARKSMAN,
    CONTENT_KEEP_YOUR_EYES_OPEN,
    CONTENT_TO_THE_SQUARE,
};

// What a man does where he waits, with any gun in his right hand.
enum Content_Pastime
{
    CONTENT_NO_PASTIME = TOVAK_ANIM_NULL,
    CONTENT_KEEPS_WARM = TOVAK_ANIM_SPECIAL_STAND_MACH_POSE_1,
    CONTENT_SMOKES = TOVAK_ANIM_SPECIAL_STAND_MACH_POSE_2,
    CONTENT_STRETCHES = TOVAK_ANIM_SPECIAL_STAND_MACH_POSE_3,
    CONTENT_SCRATCHES = TOVAK_ANIM_SPECIAL_STAND_MACH_POSE_4,
};

// A point of a patrol.
struct Content_Stop
{
    Content_Spot m_xSpot;
    float m_fSeconds = 0; // 0: he walks on
    Content_Pastime m_ePastime = CONTENT_NO_PASTIME;
};

// What lies about for whoever finds it.
struct Content_Supply
{
    const char* m_szName;
    Tovak_Item_Type m_eItem;
    Content_Spot m_xSpot;
    float m_fHeading = 0;
};

class Content_Mission
{
public:
    struct Event
    {
        uint16_t m_usBlock;
    };
    using Action = Mireo_StaticMessage;

    Content_Mission( Content_Output& xOutput, const Content_Land& xLand, const Content_Navigation& xNavigation );
    ~Content_Mission();

    // ---- Places, in the world ----

    Mireo_Vector_3 Point( const Content_Spot& xSpot, float fAbove = 0 ) const; // anywhere; its height is taken as it is
    Mireo_Vector_3 Footing( const Content_Spot& xSpot );                       // for a man; a waypoint will hold it
    void Approach( std::span<const Content_Spot> axWay ); // from beyond where one can walk to a footing: soldiers come by it
    void ShutOff( const Content_Rectangle& xArea ) { m_xNavigation.ShutOff( Box( xArea ) ); }
    Mireo_AABB Box( const Content_Rectangle& xArea, float fBottom = -10, float fTop = 40 ) const;
    static Mireo_Vector_3 Direction( float fHeading );
    const Content_Land& GetLand() const { return m_xLand; }

    // ---- Things ----

    // Any class: T( GUID, arguments... ). Scripts of the driver know it by its name, which may be empty.
    template <class T, class... Arguments> T& Add( std::string_view szName, Arguments&&... xArguments )
    {
        T* const pxEntity = new T( m_uNextGuid++, std::forward<Arguments>( xArguments )... );
        Keep( szName, *pxEntity );
        return *pxEntity;
    }

    void Place( Mireo_ServerEntity_PhysicalObject& xObject, const Mireo_Vector_3& xPoint, float fHeading = 0 );
    void Name( std::string_view szName, const Mireo_Vector_3& xPoint ); // a place for the driver's scripts, or that of a thing
    void Needs( std::string_view szFile );                              // a chunk file that the level loads before its entities

    // Short cuts (Content_Mission_Things.cpp). Spawn points and objectives are in the order in which they are made.
    Tovak_ServerEntity_SpawnPoint& Spawn( const Content_Spot& xSpot, float fHeading );
    Tovak_ServerEntity_Event_Game& Objective( std::string_view szName, Tovak_Goal_Kind eKind, const Content_Spot& xSpot,
                                              bool bShown );
    void CompleteWhenAllDone( float fDelay ); // all primary objectives that are shown
    void CompleteWhen( Event xEvent );
    Tovak_ServerEntity_PickupObject& Pickup( std::string_view szName, Tovak_Item_Type eItem, const Content_Spot& xSpot,
                                             float fHeading = 0 );
    void Pickups( std::span<const Content_Supply> axSupplies );
    Tovak_ServerEntity_BadGuy& Soldier( std::string_view szName, Content_Rank eRank, const Content_Spot& xSpot, float fHeading );
    void Particles( uint32_t uTemplate, const Mireo_Vector_3& xPoint ); // of Content_EffectTemplates.h, endless and upwards
    void Patrol( Tovak_ServerEntity_BadGuy& xSoldier, std::initializer_list<Content_Stop> axStops );
    Tovak_ServerEntity_Event_Goal& Order( TovakGoalKind eKind, const Mireo_ServerEntity& xWhom,
                                          uint32_t uTarget = MIREO_GUID_UNREGISTERED ); // given by Activate; he fights on the way
    void Firepoint( const Content_Spot& xSpot, float fHeading ); // soldiers near it fire that way from there
    Tovak_ServerEntity_PlayerStatusTrigger& Carrying( Tovak_Item_Type eItem, int iAtLeast = 1 ); // occupied while the player does
    void AddVolumesOfScene(); // its bushes, shade and rooms hide a man, and its rooms are buildings
    void Glaze( const std::string& xName, const Content_Rectangle& xArea ); // its open windows; they are NAME1, NAME2 ...
    void AddAmbience( const char* szOutdoors, float fThreshold );           // its rooms take over within so many metres

    Content_Soundscape m_xSoundscape;
    Content_Weather m_xWeather;
    std::vector<Mireo_AABB> m_axRooms; // of the scene

    // ---- Events ----

    Event On( uint16_t& usBlock ); // any block of an entity
    Event Triggered( Mireo_ServerEntity_Trigger& xTrigger );
    Event Untriggered( Mireo_ServerEntity_Trigger& xTrigger ); // of one that stays active: what it watches for has ended
    Event Dead( Mireo_ServerEntity_PhysicalObject& xObject );
    Event Wounded( Tovak_ServerEntity_BadGuy& xSoldier );           // he lies, bleeds and calls for help
    Event BledToDeath( Tovak_ServerEntity_BadGuy& xSoldier );       // just before he is dead
    Event Down( Tovak_ServerEntity_BadGuy& xSoldier );              // once: wounded or dead, he fights no more
    Event Hit( Tovak_ServerEntity_Vehicle& xVehicle );              // each time
    Event Count( int iNeeded, const std::vector<Event>& axEvents ); // once, when so many of them have happened
    Event All( const std::vector<Event>& axEvents ) { return Count( int( axEvents.size() ), axEvents ); }
    Event Any( const std::vector<Event>& axEvents ) { return Count( 1, axEvents ); }
    Event After( Event xEvent, float fSeconds );
    Event Before( Event xFirst, Event xSecond ); // the first event, if it comes before the second
    Event Start();                               // of the mission
    Event PlayerIn( const Mireo_AABB& xBox, std::optional<Event> xOnlyAfter = {} ); // once
    Event PlayerOut( const Mireo_AABB& xBox );                                      // each time that he leaves it
    Event PlayerIs( Tovak_ServerEntity_PlayerStatusTrigger::Test eTest, float fValue = 0, std::optional<Event> xOnlyAfter = {},
                    Tovak_Item_Type eItem = TOVAK_ITEM_NULL ); // once
    Event PlayerHolds( Tovak_Item_Type eItem );                // in his hands, once
    Event PlayerLives( Event xWhen );                          // then, or never

    // ---- Actions ----

    static Action Activate( const Mireo_ServerEntity& xEntity ); // an objective is shown, a sleeper enters the world
    static Action Deactivate( const Mireo_ServerEntity& xEntity );
    static Action Trigger( const Mireo_ServerEntity& xEntity );   // an objective is completed
    static Action Untrigger( const Mireo_ServerEntity& xEntity ); // it has failed
    static Action Destroy( const Mireo_ServerEntity& xEntity );

    // A line of English_Hashed.txt, by its name; it is said once. Or the page that tells of the failure gives it as the reason.
    Action Radio( const char* szText, bool bFailureReason = false );

    Action Shout( const Tovak_ServerEntity_BadGuy& xSpeaker, Content_Shout eWhat ); // nothing if he is dead by then
    Action TakeAlong(); // the player says so to whom he leads from now on

    void Say( Event xWhen, const char* szText, std::initializer_list<Event> axEnds = {} );  // each of these ends it
    void Hint( Event xWhen, const char* szText, std::initializer_list<Event> axEnds = {} ); // the same, but never under fire
    Action TakeBack( const char* szText );                                                  // a line that is shown
    void SayHowToHeal(); // when he is hurt for the first time and has what he needs, and until he does

    void When( Event xEvent, std::initializer_list<Action> axActions );
    void SendTo( const Content_Spot& xSpot, Event xWhen, Tovak_ServerEntity_Event_Goal& xOrder ); // and there he stays
    Event GetOut( const std::vector<uint32_t>& auMen, Event xWhen );              // of a vehicle; gives when they can be sent on
    void Hunt( std::span<Tovak_ServerEntity_BadGuy* const> apxMen, Event xWhen ); // the player, until they are dead

    // ---- Cutscenes. They belong to the level, which a restart doesn't read again; only their controllers are entities ----

    Mireo_Cutscene& Cutscene( const char* szName ); // the controller has the same name
    Action Play( const char* szName ) const;        // one that has been made
    Action Stop( const char* szName ) const;
    uint16_t Sends( std::initializer_list<Action> axActions ); // a block for their events and ends

    // ---- For Content_Level ----

    void Write( const std::string& xLevelPath ); // the .ent file, and the .names of the driver
    void WriteCutscenes( Mireo_ChunkWriter& xFile ) const;
    const Content_Navigation& GetNavigation() const { return m_xNavigation; }
    const std::set<std::string>& GetNeededFiles() const { return m_xNeededFiles; }

private:
    struct Named
    {
        uint32_t m_uGuid = MIREO_GUID_UNREGISTERED;
        Mireo_Vector_3 m_xPoint = {};
    };

    struct RadioVoice
    {
        Event m_xBegins;
        const Mireo_ServerEntity* m_pxSwitch;
    };

    void Keep( std::string_view szName, Mireo_ServerEntity& xEntity );
    Event Reaches( Mireo_ServerEntity_PhysicalObject& xObject, uint16_t usDamageState );
    Action Speak( uint32_t uSpeaker, int iLine );
    void AddRadioVoice( int iSoundID, Event xWhen, float fSeconds );

    std::scoped_lock<std::mutex> m_xEngineLock;
    Content_Output& m_xOutput;
    const Content_Land& m_xLand;
    Content_Navigation m_xNavigation;

    uint32_t m_uNextGuid;
    std::vector<Mireo_ServerEntity*> m_apxEntities; // the engine's lists own them
    std::vector<Mireo_StaticMessageBlock> m_aaxBlocks;
    std::vector<std::unique_ptr<Mireo_Cutscene>> m_apxCutscenes;
    std::vector<Mireo_StaticMessageBlock> m_aaxCutsceneBlocks;
    std::map<std::pair<uint32_t, uint16_t>, uint16_t> m_xStateBlocks; // by GUID and damage state
    std::map<std::string, Named> m_xNames;
    std::set<std::string> m_xNeededFiles;
    Tovak_ServerEntity_AIMiscData* m_pxStarter = nullptr;
    Tovak_ServerEntity_PlayerStatusTrigger* m_pxUnderFire = nullptr; // occupied while he is
    int m_iSpawnPoints = 0;
    std::vector<uint32_t> m_auObjectives;
    std::vector<RadioVoice> m_axRadioVoices;
};
