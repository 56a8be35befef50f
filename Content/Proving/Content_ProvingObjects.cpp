/*
 * Puts one of each kind of game object on the test field, each under a name by which a test can
 * find it. Small templates add a body, a point event or a box and hand back a reference, through
 * which the caller sets the rest. Scripts made with When then tie one thing's trigger to another's
 * action. Things that refer to each other do so by guid or block number, so the one referred to
 * has to exist first.
 */
#include "Proving/Content_ProvingObjects.h"

#include "Ai/Tovak_AI_Team.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "Effects/Content_EffectTemplates.h"
#include "Entity/Event/Mireo_ServerEntity_FMVTrigger.h"
#include "Entity/Event/Mireo_ServerEntity_SplitterBlock.h"
#include "Entity/Event/Mireo_ServerEntity_VolumeTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_CameraEffect.h"
#include "Entity/Event/Tovak_ServerEntity_Event_AISpeech.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Angrifier.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Explosion.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Firepoint.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Game.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Goal.h"
#include "Entity/Event/Tovak_ServerEntity_Event_IntermittentSound.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Transport.h"
#include "Entity/Event/Tovak_ServerEntity_PlayerStatusTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_PositionMarker.h"
#include "Entity/Event/Tovak_ServerEntity_ProximityTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_Radio.h"
#include "Entity/Event/Tovak_ServerEntity_RandomTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_TimeObject.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_BuildingVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_DamageSource.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_AirLock.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_CameraVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_ShadowVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Event_WindVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_MultiplayerVolume.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_SmokeManager.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_SoundVolume_Modifier.h"
#include "Entity/Event/Volume/Tovak_ServerEntity_Wind.h"
#include "Entity/Mireo_ServerEntity_Template.h"
#include "Entity/Object/Mireo_ServerEntity_Explosion.h"
#include "Entity/Object/Mireo_ServerEntity_WindSource.h"
#include "Entity/Static/Tovak_ServerEntity_AdvancedLight.h"
#include "Entity/Static/Tovak_ServerEntity_AirLockDoor.h"
#include "Entity/Static/Tovak_ServerEntity_AssassinationTarget.h"
#include "Entity/Static/Tovak_ServerEntity_Building.h"
#include "Entity/Static/Tovak_ServerEntity_Crater.h"
#include "Entity/Static/Tovak_ServerEntity_DestructibleLight.h"
#include "Entity/Static/Tovak_ServerEntity_DirectorObject.h"
#include "Entity/Static/Tovak_ServerEntity_Glass.h"
#include "Entity/Static/Tovak_ServerEntity_PlantedObject.h"
#include "Entity/Static/Tovak_ServerEntity_Tripwire.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Levels/Content_Mission.h"
#include "Levels/Content_Objects.h"

namespace
{
// Adds a thing that stands in the world. The shape is set before the body is placed; without
// szShape the type keeps whatever shape it has by itself.
template <class T> T& AddBody( Content_Mission& x, const char* szName, const Content_Spot& xSpot, const char* szShape = nullptr )
{
    T& xBody = x.Add<T>( szName );
    if ( szShape )
        xBody.SetShape( Mireo_CalculateHashID( szShape ) );
    x.Place( xBody, x.Point( xSpot ) );
    return xBody;
}

// For things that have a position but no body. Arguments after the spot go on to the mission's
// Add, which is how the sounds below are created asleep.
template <class T, class... Arguments>
T& AddEvent( Content_Mission& x, const char* szName, const Content_Spot& xSpot, Arguments... xArguments )
{
    T& xEvent = x.Add<T>( szName, xArguments... );
    xEvent.m_xPosition = x.Point( xSpot );
    x.Name( szName, xEvent.m_xPosition );
    return xEvent;
}

// The name is put at the middle of the area: { 20, 24, 52, 56 } is named at (22, 54).
template <class T> T& AddBox( Content_Mission& x, const char* szName, const Content_Rectangle& xArea, bool bActive )
{
    T& xVolume = x.Add<T>( szName, bActive );
    xVolume.m_xBox = x.Box( xArea );
    x.Name( szName, x.Point( { xArea.GetCentre().x, xArea.GetCentre().y } ) );
    return xVolume;
}

// z = 24
void AddBreakables( Content_Mission& x )
{
    AddBody<Tovak_ServerEntity_StaticObject>( x, "barrel", { 22, 24 }, CONTENT_SHAPE_BARREL );

    Mireo_GlassPane& xPane = x.Add<Tovak_ServerEntity_Glass>( "pane" ).m_xPane;
    xPane.m_xRectangle = { 1.6f, 2, MIREO_IDENTITY_3X3, x.Point( { 23.7f, 24 }, 2 ) };
    xPane.m_xTextureName = CONTENT_PANE_TEXTURE;
    // The name goes to the middle of the glass, not to the point from which its rectangle is set
    // out, so aiming at the name hits the pane.
    x.Name( "pane", xPane.GetPoint( 0.5f, 0.5f ) );

    const uint32_t uHalo = Mireo_CalculateHashIDNoExtension( CONTENT_HALO_TEXTURE );
    auto& xLamp = AddBody<Tovak_ServerEntity_DestructibleLight>( x, "lamp", { 27, 24, 1.2f }, CONTENT_SHAPE_LAMP );
    xLamp.m_xLight = {
        .m_fRange = 3, .m_xColour = { 255, 190, 110 }, .m_uGlowTexture = uHalo, .m_ucFlags = MIREO_LIGHT_HAS_GLOW
    };

    auto& xBeacon = AddBody<Tovak_ServerEntity_AdvancedLight>( x, "beacon", { 30, 24, 1.2f }, CONTENT_SHAPE_LAMP );
    xBeacon.m_xLight = {
        .m_fRange = 3, .m_xColour = { 255, 60, 30 }, .m_uGlowTexture = uHalo, .m_ucFlags = MIREO_LIGHT_HAS_GLOW
    };
    xBeacon.m_xAdvanced.m_xFirstColour = { 40, 90, 255 };
    // Copies the colour set just above, so m_xLight has to be filled first. The beacon then
    // changes between blue and its own orange.
    xBeacon.m_xAdvanced.m_xSecondColour = xBeacon.m_xLight.m_xColour;
    xBeacon.m_xAdvanced.m_xColourTimes.SetHoldTimes( 1, 1, 1, 1 );

    auto& xCrater = AddBody<Tovak_ServerEntity_Crater>( x, "crater", { 42, 24 }, CONTENT_SHAPE_CRATER );
    auto& xMine = AddEvent<Tovak_ServerEntity_Event_Explosion>( x, "mine", { 42, 24, 0.3f } );
    xMine.m_eBlock = TOVAK_BLOCK_STICK_GRENADE;
    // The crater does nothing by itself. The mine lies at the same spot, 0.3 up, and its going off
    // triggers the crater.
    x.When( x.Triggered( xMine ), { x.Trigger( xCrater ) } );

    AddBody<Tovak_ServerEntity_Building>( x, "building", { 54, 60 } );
    // No script ties the shell to the building. It has only its place to reach it by, 3 m west and
    // 3 m south of the building's spot and 5 m up, so the two must be moved together.
    AddEvent<Tovak_ServerEntity_Event_Explosion>( x, "shell", { 51, 57, 5 } ).m_eBlock = TOVAK_BLOCK_SHELL;
}

// z = 32, and the explosives well apart
void AddItems( Content_Mission& x )
{
    // T appears only in the return type and cannot be deduced, so the calls have to spell out
    // operator() with the type. The reference returned lets the charge be armed in the same
    // statement, after its item type is set.
    const auto fnAdd = [&]<class T>( const char* szName, const Content_Spot& xSpot, Tovak_Item_Type eItem ) -> T& {
        T& xPickup = AddBody<T>( x, szName, xSpot );
        xPickup.SetItemType( eItem );
        return xPickup;
    };
    fnAdd.operator()<Tovak_ServerEntity_PickupObject>( "medkit", { 20, 32, 0.05f }, TOVAK_ITEM_MEDKIT );
    fnAdd.operator()<Tovak_ServerEntity_PickupObject>( "rounds", { 23, 32, 0.05f }, TOVAK_ITEM_AMMO_RIFLE );
    fnAdd.operator()<Tovak_ServerEntity_RuntimePickup>( "dogtag", { 26, 32, 0.05f }, TOVAK_ITEM_DOGTAG );
    fnAdd.operator()<Tovak_ServerEntity_PickupObject>( "tnt", { 58, 24, 0.1f }, TOVAK_ITEM_TNT );
    fnAdd.operator()<Tovak_ServerEntity_PlantedObject>( "charge", { 58, 100, 0.1f }, TOVAK_ITEM_BOMB ).Arm();

    auto& xWire = x.Add<Tovak_ServerEntity_Tripwire>( "tripwire" );
    xWire.SetFirstPost( x.Point( { 40, 44 } ) );
    // The first post is given by its foot on the ground, the other end by the wire itself, hence
    // the added height. The wire is armed only once both ends and its team are known, and is named
    // at its middle, x = 42.
    xWire.SetWireEnd( x.Point( { 44, 44 }, Tovak_ServerEntity_Tripwire::WIRE_HEIGHT ) );
    xWire.m_eTeam = TOVAK_TEAM_GERMAN;
    xWire.Arm();
    x.Name( "tripwire", x.Point( { 42, 44 } ) );

    // These two are only read: the one is out in this mode, the other goes at once.
    AddBody<Tovak_ServerEntity_AssassinationTarget>( x, "officer", { 30, 32 } )
        .SetSkinAndAnimation( Mireo_CalculateHashID( Tovak_Animation::GetCharacterSkinName( TOVAK_SKIN_GERMAN_OFFICER2 ) ),
                              Tovak_Animation_Table::GetAnimHash( TOVAK_ANIM_STAND_MACH_REST ) );
    AddBody<Tovak_ServerEntity_DirectorObject>( x, "search", { 32, 32 } );
}

// z = 40 and 44
void AddAirLock( Content_Mission& x )
{
    // The lock is made before the doors, because each door keeps the lock's guid and the lock
    // keeps both doors'. Both directions must be set for them to know of each other.
    auto& xLock = x.Add<Tovak_ServerEntity_Event_AirLock>( "airlock" );
    xLock.m_fHoldSeconds = 0.5f;
    for ( const int iDoor : { 0, 1 } )
    {
        const Content_Spot xSpot = { 22, iDoor == 0 ? 40.0f : 44.0f };
        auto& xDoor = AddBody<Tovak_ServerEntity_AirLockDoor>( x, iDoor == 0 ? "gate1" : "gate2", xSpot, CONTENT_SHAPE_GATE );
        // Each gate's offset is 2 m along x, across the way that leads north through z = 40 and
        // 44.
        xDoor.m_xOffset = { 2, 0, 0 };
        xDoor.m_uAirLockGuid = xLock.GetGuid();
        xLock.m_auDoorGuids[iDoor] = xDoor.GetGuid();
    }
}

// Break both crates, then walk into the box. Triggering "mission" starts it.
void AddMission( Content_Mission& x )
{
    auto& xCrate = AddBody<Tovak_ServerEntity_StaticObject>( x, "crate", { 20, 24 }, CONTENT_SHAPE_CRATE );
    auto& xFarCrate = AddBody<Tovak_ServerEntity_StaticObject>( x, "crate2", { 20, 28 }, CONTENT_SHAPE_CRATE );
    auto& xBreak = x.Objective( "objective1", TOVAK_GOAL_OBJECTIVE, { 20, 24 }, CONTENT_ASLEEP );
    auto& xLeave = x.Objective( "objective2", TOVAK_GOAL_OBJECTIVE, { 22, 54 }, CONTENT_ASLEEP );
    // The box sleeps until the crates are broken, so that walking through it earlier does not
    // count as leaving. Its middle is where the second objective stands.
    auto& xWayOut = AddBox<Tovak_ServerEntity_VolumeTrigger>( x, "wayout", { 20, 24, 52, 56 }, CONTENT_ASLEEP );
    x.CompleteWhenAllDone( 3 );

    auto& xRadio = x.Add<Tovak_ServerEntity_Radio>( "mission" );
    xRadio.m_xText = { .m_uTextHash = Mireo_CalculateHashID( "valve_open" ), .m_fDuration = 4 };
    x.When( x.Triggered( xRadio ), { x.Activate( xBreak ) } );
    // The radio is among the conditions, so breaking both crates before the mission has started
    // does not complete the first objective. Once all three hold, that objective is done and the
    // second wakes together with its box.
    x.When( x.All( { x.Triggered( xRadio ), x.Dead( xCrate ), x.Dead( xFarCrate ) } ),
            { x.Trigger( xBreak ), x.Activate( xLeave ), x.Activate( xWayOut ) } );
    x.When( x.Triggered( xWayOut ), { x.Trigger( xLeave ) } );

    // This box looks for TNT instead of its usual subject. It starts asleep and no script here
    // wakes it, so a test must do so.
    AddBox<Tovak_ServerEntity_VolumeTrigger>( x, "demolition", { 28, 34, 52, 58 }, CONTENT_ASLEEP ).m_xSubject.m_eKind =
        TOVAK_TRIGGER_TNT;
}

void AddTriggers( Content_Mission& x )
{
    auto& xNear = x.Add<Tovak_ServerEntity_ProximityTrigger>( "near" );
    xNear.m_xCentre = x.Point( { 36, 40 } );
    xNear.m_fRadius = 2;
    x.Name( "near", xNear.m_xCentre );

    auto& xProne = x.Add<Tovak_ServerEntity_PlayerStatusTrigger>( "prone" );
    xProne.m_eTest = Tovak_ServerEntity_PlayerStatusTrigger::POSTURE_IS;
    xProne.m_fValue = 2;

    for ( const bool bRepeats : { false, true } )
    {
        // The flag picks both the name and the behaviour, giving one trigger that fires a single
        // time and one that goes on, each after 1 to 2 seconds.
        auto& xRandom = x.Add<Tovak_ServerEntity_RandomTrigger>( bRepeats ? "again" : "once", bRepeats );
        xRandom.m_fMinSeconds = 1;
        xRandom.m_fMaxSeconds = 2;
    }

    auto& xFade = x.Add<Tovak_ServerEntity_CameraEffect>( "fade" );
    xFade.m_eOperation = TOVAK_CAMERA_OPERATION_FADE_TO_BLACK;
    xFade.m_fDuration = 2;
    auto& xTimeLine = x.Add<Tovak_ServerEntity_TimeObject>( "timeline" );
    // The steps must be in place before x.On is given their block numbers; assigning the list
    // later would replace them.
    xTimeLine.m_axSteps = { { .m_fTime = 0.5f }, { .m_fTime = 1.5f } };
    x.When( x.On( xTimeLine.m_axSteps[0].m_usBlockID ), { x.Trigger( xFade ) } );
    // The fade starts at 0.5 and lasts 2 seconds, so this step at 1.5 comes when it is half done.
    // It is switched off and on again in that order, which leaves it active.
    x.When( x.On( xTimeLine.m_axSteps[1].m_usBlockID ), { x.Deactivate( xFade ), x.Activate( xFade ) } );
}

// They have no owners: a script gives them one.
void AddOrders( Content_Mission& x )
{
    // One marker serves as the destination of all the goals and of the transport, so it is made
    // first and only its guid is kept.
    const uint32_t uMarker = AddEvent<Tovak_ServerEntity_PositionMarker>( x, "marker", { 36, 48 } ).GetGuid();
    for ( int iKind = 0; iKind < TovakGoalKind_Count; ++iKind )
    {
        const std::string xNumber = std::to_string( iKind );
        x.Add<Tovak_ServerEntity_Event_Goal>( "goal" + xNumber, TovakGoalKind{ iKind } ).m_uMarkerGuid = uMarker;
        // Only the leading kinds exist for groups, so the group goals stop earlier. The names
        // carry the kind's number: a change in the order of the enumeration changes what "goal3"
        // means.
        if ( iKind < TOVAK_NUMBER_OF_GROUP_GOAL_KINDS )
            x.Add<Tovak_ServerEntity_Event_GroupGoal>( "groupgoal" + xNumber, TovakGoalKind{ iKind } ).m_uMarkerGuid = uMarker;
    }
    x.Add<Tovak_ServerEntity_Event_Angrifier>( "angrifier" ).m_xChange.m_fAggression = 1;
    x.Add<Tovak_ServerEntity_Event_AISpeech>( "speech" );
    x.Add<Tovak_ServerEntity_Event_Transport>( "transport" ).m_uMarkerGuid = uMarker;

    auto& xViewpoint = AddEvent<Tovak_ServerEntity_PositionOrientationMarker>( x, "viewpoint", { 25, 18 } );
    // Triggering this takes the player to the viewpoint, which holds a direction as well as a
    // position.
    x.Add<Tovak_ServerEntity_Event_TransportPlayer>( "visit" ).m_uMarkerGuid = xViewpoint.GetGuid();
    AddEvent<Tovak_ServerEntity_Event_Firepoint>( x, "firepoint", { 36, 60 } ).m_xDirection = x.Direction( 180 );
    x.Start();
}

void AddPlaces( Content_Mission& x )
{
    // Fits the store built at (-24, 12), which is 8 by 7: half sizes of 4 and 3.5. Upwards it runs
    // from 1.2 - 1.6 = -0.4 to 2.8, so feet on the floor are inside too. If the store moves or
    // grows, this must follow.
    x.Add<Tovak_ServerEntity_BuildingVolume>( "indoors" ).m_xVolume = { .m_xCentre = x.Point( { -24, 12 }, 1.2f ),
                                                                        .m_xHalfSize = { 4, 1.6f, 3.5f } };
    x.Add<Tovak_ServerEntity_MultiplayerVolume>( "zone" ).m_xVolume = { Tovak_ServerEntity_MultiplayerVolume::KIND_GUARD_ZONE,
                                                                        x.Point( { 30, 32 } ),
                                                                        { 5, 5, 5 } };

    // The box lies round the table at (-22, -2).
    AddBox<Tovak_ServerEntity_Event_CameraVolume>( x, "low", { -23, -21, -3, -1 }, CONTENT_AWAKE ).m_fHeight = -0.4f;
    AddBox<Tovak_ServerEntity_Event_ShadowVolume>( x, "shadow", { 20, 24, 60, 64 }, CONTENT_AWAKE ).m_fAmount = 0.75f;
    AddBox<Tovak_ServerEntity_Event_WindVolume>( x, "draught", { 26, 30, 60, 64 }, CONTENT_AWAKE ).m_fStrength = 2;
    // Unlike the three volumes above, this one starts asleep, so that nobody is hurt by walking
    // there before a test wakes it.
    AddBox<Tovak_ServerEntity_DamageSource>( x, "embers", { 32, 34, 62, 64 }, CONTENT_ASLEEP );
}

void AddAir( Content_Mission& x )
{
    x.Add<Tovak_ServerEntity_Wind>( "wind" ).m_xSettings = { 0, 0.4f, 1, { 1, 0, 1 } };
    // The 1 is the number under which the next line adds the mist, so the two must stay the same.
    // The mist's test accepts every place, which fills the whole rectangle.
    x.Add<Tovak_ServerEntity_SmokeManager>( "smoke" ).m_auVolumes = { 1 };
    x.m_xWeather.AddMist( 1, { 20, 32, 70, 82 }, []( Mireo_Vector_2 ) { return true; } );
    x.m_xWeather.AddHalos();
    // The rectangle takes in the whole store with at least 2 m to spare on each side.
    x.Glaze( "store_pane", { -30, -18, 6, 18 } );
    x.Add<Tovak_ServerEntity_SoundVolume_Modifier>( "echo", CONTENT_ASLEEP ).m_axScales[TOVAK_SOUND_RANGE_WEAPONS] = { 2, 2 };

    // Takes the intermittent kind by reference. The masking sound is passed to it as well, so both
    // get the same sounds, pauses and range and differ only in their type.
    const auto fnSetGuns = []( Tovak_ServerEntity_Event_IntermittentSound& xGuns ) {
        xGuns.m_aiSoundIDs = { 1301, 1303, 1400 };
        xGuns.m_fMinPause = 4;
        xGuns.m_fMaxPause = 8;
        xGuns.m_fLength = 2;
        xGuns.m_fRange = 400;
    };
    fnSetGuns( AddEvent<Tovak_ServerEntity_Event_IntermittentSound>( x, "thunder", { 60, 200 }, CONTENT_ASLEEP ) );
    fnSetGuns( AddEvent<Tovak_ServerEntity_Event_MaskingSound>( x, "guns", { 60, 200 }, CONTENT_ASLEEP ) );
}

// Who is made a member fights by its manoeuvres.
void AddTeam( Content_Mission& x )
{
    auto& xTeam = x.Add<Tovak_AI_Team>( "team" );
    // The manoeuvres are things of their own, and the team holds only their guids. A braced list
    // is evaluated from left to right, so they are created in the order in which they stand here.
    xTeam.m_auManoeuvreGuids = { x.Add<Tovak_AI_Team_Manoeuvre_Regroup>( "" ).GetGuid(),
                                 x.Add<Tovak_AI_Team_Manoeuvre_Rush_Fire>( "" ).GetGuid(),
                                 x.Add<Tovak_AI_Team_Manoeuvre_Rush>( "" ).GetGuid(),
                                 x.Add<Tovak_AI_Team_Manoeuvre_Advance>( "" ).GetGuid(),
                                 x.Add<Tovak_AI_Team_Manoeuvre_Fire>( "" ).GetGuid() };
}

// The engine's own kinds that no mission needs. Looking into the corner beyond the gates sends a film's name to the splitter, and
// that makes a draught there.
void AddEngineThings( Content_Mission& x )
{
    const Content_Rectangle xCorner = { 44, 52, 40, 48 };
    auto& xLook = x.Add<Mireo_ServerEntity_VolumeTrigger>( "look", CONTENT_AWAKE, x.Box( xCorner ) );
    auto& xFilm = x.Add<Mireo_ServerEntity_FMVTrigger>( "film", CONTENT_AWAKE, "intro" );
    auto& xGust = x.Add<Mireo_ServerEntity_DirectionalWindVolume>( "gust", CONTENT_ASLEEP, 4.0f );
    // The draught fills the same box that is watched by the trigger, so whoever sets it off can
    // also be caught in it.
    xGust.m_xBox = x.Box( xCorner );

    uint16_t usGust = MIREO_STATICMESSAGE_EMPTYBLOCK, usKeyed = MIREO_STATICMESSAGE_EMPTYBLOCK;
    // x.On has to come before the splitter is made. The splitter takes a copy of usGust, and until
    // x.On has dealt with the number it is still the empty block, which would lead nowhere.
    x.When( x.On( usGust ), { x.Activate( xGust ) } );
    auto& xSplitter = x.Add<Mireo_ServerEntity_SplitterBlock>(
        "splitter", CONTENT_AWAKE, 0u, std::vector<Mireo_ServerEntity_SplitterBlock::Output>{ { .m_usBlockID = usGust } } );
    // The chain runs from the look to the film, from the film to the splitter, and from the
    // splitter's one output through usGust to the draught.
    x.When( x.Triggered( xLook ), { x.Trigger( xFilm ) } );
    x.When( x.Triggered( xFilm ), { x.Trigger( xSplitter ) } );

    x.When( x.On( usKeyed ), { x.Deactivate( xGust ) } );
    // The template's input with key 1 leads to the script that stops the draught. As with usGust,
    // the number is copied here, so its x.On must come first.
    x.Add<Mireo_ServerEntity_Template>( "template" ).m_axInputs = { { .m_uKey = 1, .m_uBlockID = usKeyed } };
}

// Each waits to be triggered.
void AddExplosions( Content_Mission& x )
{
    // Sets the position itself and names the same point, so a test can trigger the explosion by
    // name and look for its effect there.
    const auto fnAdd = [&]( const char* szName, Content_Explosion eTemplate, const Content_Spot& xSpot ) {
        auto& xExplosion = x.Add<Mireo_ServerEntity_Explosion>( szName );
        xExplosion.m_uTemplateID = eTemplate;
        xExplosion.m_xPosition = x.Point( xSpot );
        x.Name( szName, xExplosion.m_xPosition );
    };
    fnAdd( "bonfire", CONTENT_EXPLOSION_MEDIUM_FIRE, { 6, 12 } );
    fnAdd( "incoming", CONTENT_EXPLOSION_INCOMING_SHELL, { -8, 30 } );
}
}

// The groups share nothing but the mission: none uses a reference or guid from another, so a new
// group needs only its own call here.
void Content_AddProvingObjects( Content_Mission& x )
{
    AddBreakables( x );
    AddItems( x );
    AddAirLock( x );
    AddMission( x );
    AddTriggers( x );
    AddOrders( x );
    AddPlaces( x );
    AddAir( x );
    AddExplosions( x );
    AddTeam( x );
    AddEngineThings( x );
}
