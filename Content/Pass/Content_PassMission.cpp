#include "Pass/Content_PassMission.h"

#include "Core/Mireo_Platform_Maths.h"
#include "Effects/Content_EffectTemplates.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Event/Mireo_ServerEntity_TimeTrigger.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Angrifier.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Game.h"
#include "Entity/Object/Mireo_ServerEntity_Explosion.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Entity/Tovak_ServerEntity_VolumeTrigger.h"
#include "Levels/Content_Compass.h"
#include "Levels/Content_Mission.h"
#include "Levels/Content_Objects.h"
#include "Network/Mireo_MsgID.h"
#include "Pass/Content_PassAir.h"
#include "Pass/Content_PassBuildings.h"
#include "Pass/Content_PassColumn.h"
#include "Pass/Content_PassLand.h"
#include "Pass/Content_PassScenes.h"

namespace
{
using namespace Content_Compass;

constexpr Content_Rectangle HUT_YARD = { -124, -104, -30, -10 };
constexpr Content_Spot CHARGE = { -12.6f, -29.9f };
constexpr float ARCHES_APART = 4.5f;
constexpr Content_Spot BRIDGE = { 45, -34.3f }; // before it, where whoever comes along the gorge is past its parapets
constexpr Content_Spot HUT = { CONTENT_PASS_HUT.x, CONTENT_PASS_HUT.y };
constexpr Content_Spot ROAD_BEND = { CONTENT_PASS_BEND.x, CONTENT_PASS_BEND.z };

// To where the compass also leads. An objective has few places, so some serve several ways.
constexpr Content_Spot GALLERY_END = { 4, -22 }; // where the ways out of the gorge and up to the first post begin
constexpr Content_Spot OUT_OF_BED = { 35, 32 };
constexpr Content_Spot LEDGE_END = { -143, 53 }; // at the end of the goat path

struct Posts
{
    Event m_xFirstDown, m_xFurthestDown, m_xMiddleDown, m_xSecondDown, m_xAllDown, m_xMarksmanDown;
};

struct Charge
{
    std::vector<const Tovak_ServerEntity_VolumeTrigger*> m_apxPlaces;
    Event m_xTaken, m_xLaid, m_xGone, m_xNoneLeft;
};

// The marksman begins to look about him when the second post is silent.
Posts AddPosts( Content_Mission& x )
{
    constexpr float LEDGE_IN_SIGHT = 6400;
    constexpr Content_Spot MARKSMANS_POST = { 144, 31.3f, CONTENT_PASS_TOWER_TOP };
    auto& xMarksman = x.Soldier( "marksman", CONTENT_MARKSMAN, MARKSMANS_POST, 270 );
    constexpr struct
    {
        const char* m_szName;
        Content_Spot m_xSpot;
        float m_fHeading;
        Content_Pastime m_ePastime; // which also lowers the rifle from before his chest
    } axSIGNALLERS[] = { { "signal1", { 4, 32 }, 180, CONTENT_KEEPS_WARM },
                         { "signal2", { 78, 34.5f }, 200, CONTENT_SMOKES },
                         { "signal3", { 142.2f, 28.3f, CONTENT_PASS_TOWER_TOP }, 250, CONTENT_KEEPS_WARM } };
    std::vector<Event> axDown;
    for ( const auto& [szName, xSpot, fHeading, ePastime] : axSIGNALLERS )
    {
        auto& xMan = x.Soldier( szName, CONTENT_RIFLEMAN, xSpot, fHeading );
        x.Patrol( xMan, { { xSpot, 20, ePastime } } );
        xMan.m_abAIFlag[TOVAK_AIFLAG_NO_CHASE] = true;
        xMan.m_fSphereOfInfluenceRadius = 3;
        xMan.SetHealth( CONTENT_ONE_BULLET );
        axDown.push_back( x.Down( xMan ) );
    }
    const Event xSecondDown = x.Count( 2, axDown );
    for ( const Content_Spot& xPost : { axSIGNALLERS[2].m_xSpot, MARKSMANS_POST } )
        x.Firepoint( xPost, 270 ); // behind its parapet

    xMarksman.m_fSphereOfInfluenceRadius = 3; // he keeps to his platform
    xMarksman.m_abAIFlag[TOVAK_AIFLAG_NO_CHASE] = true;
    xMarksman.m_iViewRange = 1500;
    xMarksman.SetHealth( CONTENT_ONE_BULLET );
    xMarksman.m_iAITuneC = 20; // slow enough for who changes his place after each shot, as he is told to
    auto& xWakes = x.Add<Tovak_ServerEntity_Event_Angrifier>( "" );
    xWakes.m_xChange.m_fViewRange = LEDGE_IN_SIGHT;
    xWakes.m_auActorGuids = { xMarksman.GetGuid() };
    x.When( xSecondDown, { x.Trigger( xWakes ) } );
    return { x.Any( axDown ), axDown[2], axDown[1], xSecondDown, x.All( axDown ), x.Down( xMarksman ) };
}

// From then on the next place is shown, unless something else is to be done by then.
Event MoveOn( Content_Mission& x, Event xWhen, const Tovak_ServerEntity_Event_Game& xFrom,
              const Tovak_ServerEntity_Event_Game& xTo, Event xUnless )
{
    const Event xMovesOn = x.Before( xWhen, xUnless );
    x.When( xMovesOn, { x.Activate( xTo ), x.Deactivate( xFrom ) } );
    return xMovesOn;
}

// As `Lead`, also from beyond the gorge, where one sees the way over the bridge late, and from its bed, which has one way out.
void LeadOverGorge( Content_Mission& x, Places& apxPlaces, std::vector<Leg> axLegs, Event xBegins,
                    std::initializer_list<Event> axEnds )
{
    // clang-format off
    constexpr Leg axLEGS[] =
    {   // from                    bottom  top    to
        { {   18,   46, -60,   8 },  -5,    7.5f, OUT_OF_BED },      // its bed, and the way out of it
        { {   28,   46,  26,  44 },  -5,    7.5f, GALLERY_END },
        { {   14,   34,  -4,  40 },   7.5f, 12,   GALLERY_END },
        { {   36,  160, -30,  96 },   7.5f, 40,   BRIDGE },          // from beyond
        { {   36,  160, -96, -38 },   7.5f, 40,   BRIDGE },
        { {   58,  160, -38, -30 },   7.5f, 40,   BRIDGE },
    };
    // clang-format on
    axLegs.insert( axLegs.end(), std::begin( axLEGS ), std::end( axLEGS ) );
    Lead( x, apxPlaces, axLegs, xBegins, axEnds );
}

// Up to the post from which one sees the charge. The compass points along the path, never across its flanks: below them one ends
// at the foot of the rocks.
void LeadToAmbush( Content_Mission& x, const Tovak_ServerEntity_Event_Game& xObjective, Event xBegins, Event xEnds )
{
    constexpr Content_Spot PATH = { 2, 1 }, BEND = { 6.5f, 17 }, OVERLOOK = { 5, 26.4f };
    // clang-format off
    const std::vector<Leg> axLegs =
    {   // from                    bottom  top    to
        { {  -31,   10, -45,  -4 },  12,   40,    BEND },            // the gallery, and the foot of the path
        { {   10,   34, -30,  -4 },  12,   40,    BEND },
        { {   10,   34, -45, -38 },  12,   40,    BEND },
        { {  -10,   14,  -4,  10 },  16.7f, 22,   BEND },            // the path
        { {   -3, 10.5f, 10,  18 },  17.5f, 22,   OVERLOOK },
        { {   -2,   14,  18,  40 },  20.2f, 30,   OVERLOOK },        // the post
        { {  -31,  -10,  -4,  40 },   8,   16.3f, PATH },            // below the rocks, west of the path
        { {  -10,    6,  10,  40 },   8,   16.3f, PATH },
        { {    6,   28,  10,  40 },  13,   17.4f, PATH },            // and east of it
        { { -160,  -31, -96,  29 }, -10,   22,    GALLERY_END },     // from the hut
        { {   10,   49, -36.5f, -32 }, 12, 40,    GALLERY_END },     // from the bridge
        { { -160, -130,  30,  64 },  22,   40,    { -122,  57 } },   // from the ledge, by the goat path
        { { -126,   -4,  30,  64 },  22,   40,    OVERLOOK },
    };
    // clang-format on
    Places apxPlaces = { &AddPlace( x, xObjective, BEND, true ) };
    LeadOverGorge( x, apxPlaces, axLegs, xBegins, { xEnds } );
    ShowOnly( x, xEnds, apxPlaces, nullptr );
}

// To the hut, or to the gallery. A rope keeps whoever makes straight for the hut from the post on the goat path above it: he goes
// on to the ledge.
void LeadToRoad( Content_Mission& x, Places& apxPlaces, const Content_Spot& xGoal, Event xBegins,
                 std::initializer_list<Event> axEnds, const Content_Spot& xFromPost = LEDGE_END )
{
    // clang-format off
    const std::vector<Leg> axLegs =
    {   // from                    bottom  top    to
        { { -160,   14,  -4,  17 }, -10,   40,    xGoal },
        { { -160,   34, -96,  -4 },   7.5f, 40,   xGoal },
        { {   34,   49, -36.5f, -32 }, 7.5f, 40,  xGoal },           // the bridge
        { {   -8,   14,  18,  64 },  20.2f, 40,   xFromPost },
        { { -134,   -8,  18,  64 },  20.2f, 40,   LEDGE_END },
        { { -160, -136,  18,  64 },  20,   40,    xGoal },           // the ledge
    };
    // clang-format on
    LeadOverGorge( x, apxPlaces, axLegs, xBegins, axEnds );
}

// Any of the gallery's inner arches will do: whoever stands by it is led to the nearest, or a pillar might be in the way.
void LeadToArch( Content_Mission& x, Places& apxPlaces, Event xBegins, std::initializer_list<Event> axEnds )
{
    constexpr float BESIDE = 1.7f, BEYOND_LAST = 8;
    constexpr int FIRST = -1, LAST = 2; // from that of the charge; an objective has too few places for all
    std::vector<Leg> axLegs;
    for ( int iArch = FIRST; iArch <= LAST; ++iArch )
    {
        const float fEast = CHARGE.m_fEast + ARCHES_APART * float( iArch );
        const Content_Rectangle xBeside = { fEast - ( iArch == FIRST ? BEYOND_LAST : BESIDE ),
                                            fEast + ( iArch == LAST ? BEYOND_LAST : BESIDE ), -40, -22 };
        axLegs.push_back( { xBeside, CONTENT_PASS_GALLERY.y - 2, CONTENT_PASS_GALLERY.y + 4, { fEast, CHARGE.m_fNorth } } );
    }
    Lead( x, apxPlaces, axLegs, xBegins, axEnds );
}

// To the hut, and from there with a charge to the gallery. Gives all the places of that objective.
Places LeadToCharge( Content_Mission& x, Tovak_ServerEntity_Event_Game& xLay, Tovak_ServerEntity_Event_Game& xFetch,
                     const Charge& xCharge, Event xAttack )
{
    const Event xTaken = MoveOn( x, xCharge.m_xTaken, xFetch, xLay, xAttack );
    Places apxLay = { &xLay, &xFetch };
    LeadToRoad( x, apxLay, HUT, x.Start(), { xTaken, xCharge.m_xNoneLeft, xAttack } );
    const std::initializer_list<Event> axEnds = { xCharge.m_xLaid, xCharge.m_xNoneLeft, xAttack };
    LeadToArch( x, apxLay, xTaken, axEnds );
    LeadToRoad( x, apxLay, CHARGE, xTaken, axEnds );
    ShowOnly( x, xCharge.m_xLaid, apxLay, &xLay );
    x.When( xCharge.m_xLaid, { x.Trigger( xLay ) } );
    return apxLay;
}

// The furthest that isn't silent yet. Once the column attacks nobody has to be kept from warning it.
void AddSignals( Content_Mission& x, const Posts& xPosts, Event xAttack )
{
    auto& xNearest = x.Objective( "signals", TOVAK_GOAL_OBJECTIVE, { 4, 32 }, false );
    auto& xFurthest = AddPlace( x, xNearest, { 142.2f, 28.3f }, true );
    auto& xMiddle = AddPlace( x, xNearest, { 78, 34.5f }, false );
    const Event xToMiddle = MoveOn( x, xPosts.m_xFurthestDown, xFurthest, xMiddle, xAttack );
    MoveOn( x, x.All( { xToMiddle, xPosts.m_xMiddleDown } ), xMiddle, xNearest, xAttack );
    x.When( x.After( xPosts.m_xAllDown, 0.1f ), { x.Trigger( xNearest ) } );
    x.When( xAttack, { x.Untrigger( xFurthest ), x.Untrigger( xMiddle ), x.Untrigger( xNearest ) } );
}

Event AddGuards( Content_Mission& x )
{
    // Who is on the ledge has enough to do with the posts and the marksman.
    const auto fnAdd = [&]( const char* szName, Content_Rank eRank, const Content_Spot& xSpot, float fHeading ) -> auto&
    {
        auto& xMan = x.Soldier( szName, eRank, xSpot, fHeading );
        xMan.m_iViewRange = 60;
        return xMan;
    };
    auto& xRound1 = fnAdd( "guard3", CONTENT_GUNNER, { -20, -34 }, 90 );
    x.Patrol( xRound1, { { { 3, -32 }, 4 }, { { -22, -34 }, 6, CONTENT_KEEPS_WARM } } );
    auto& xRound2 = fnAdd( "guard4", CONTENT_RIFLEMAN, { -10, -20 }, 0 );
    x.Patrol( xRound2, { { { -3, 2 }, 6, CONTENT_KEEPS_WARM }, { { -11, -22 }, 5, CONTENT_SMOKES } } );
    const std::vector axDown = { x.Down( fnAdd( "guard1", CONTENT_RIFLEMAN, { -24, -33 }, 300 ) ),
                                 x.Down( fnAdd( "guard2", CONTENT_GUNNER, { 6, -35 }, 90 ) ), x.Down( xRound1 ),
                                 x.Down( xRound2 ) };
    return x.All( axDown );
}

// They wait for a charge between the gallery's pillars, and notice when it is no longer there. Elsewhere in the gallery a pillar
// would hide every fourth one from the nearest post, and so would the low walls of the outermost arches. Outwards nothing hides
// it, so whoever looks out there can lay it, too. As long as they wait for more than he carries, he is told so wherever he could
// waste one.
Charge AddCharge( Content_Mission& x, Event xCacheBlownUp )
{
    constexpr float FIRST_ARCH = -21.25f, LAST_ARCH = 1.25f;
    std::vector<Tovak_ServerEntity_VolumeTrigger*> apxPlaces;
    for ( float fArch = FIRST_ARCH; fArch <= LAST_ARCH; fArch += ARCHES_APART )
    {
        // One looks in aslant: further inside only the middle is in view. Whoever faces the road from there looks that far.
        for ( const Content_Rectangle& xArea : { Content_Rectangle{ fArch - 1.55f, fArch + 0.8f, -30.95f, -27.4f },
                                                 Content_Rectangle{ fArch - 1.55f, fArch + 0.05f, -31.4f, -30.95f } } )
        {
            auto& xPlace = x.Add<Tovak_ServerEntity_VolumeTrigger>( "", true );
            xPlace.m_xBox = x.Box( xArea, CONTENT_PASS_GALLERY.y - 2, CONTENT_PASS_GALLERY.y + 4 );
            xPlace.m_xSubject.m_eKind = TOVAK_TRIGGER_TNT;
            xPlace.m_bStaysActive = true;
            apxPlaces.push_back( &xPlace );
        }
    }
    x.Name( "charge_place", x.Footing( CHARGE ) );

    std::vector<Event> axLaid, axGone;
    for ( Tovak_ServerEntity_VolumeTrigger* const pxPlace : apxPlaces )
    {
        axLaid.push_back( x.Triggered( *pxPlace ) );
        axGone.push_back( x.Untriggered( *pxPlace ) );
        x.When( axGone.back(), { x.Deactivate( *pxPlace ) } );
        for ( const Tovak_ServerEntity_VolumeTrigger* const pxOther : apxPlaces )
        {
            if ( pxOther != pxPlace )
                x.When( axLaid.back(), { x.Deactivate( *pxOther ) } ); // he needn't keep his second one for it
        }
    }
    const Event xLaid = x.Any( axLaid );
    return { { apxPlaces.begin(), apxPlaces.end() },
             x.Triggered( x.Carrying( TOVAK_ITEM_TNT ) ),
             xLaid,
             x.Any( axGone ),
             x.Before( xCacheBlownUp, xLaid ) };
}

// Three blasts, one after the other, from the middle to its ends. They bring down slabs from the vault and the snow from the
// roof, and no truck gets through any more.
void Collapse( Content_Mission& x, Event xCollapsed )
{
    constexpr float EAVES = 5.2f, OUT = 5.6f, FALLS = 1.6f; // metres; seconds
    const auto [fEast, fFloor, fNorth] = CONTENT_PASS_GALLERY;
    for ( int iBlast = 0; const float fAlong : { 0.0f, -12.0f, 12.0f } )
        Content_AddPassBlast( x, x.Point( { fEast + fAlong, fNorth, fFloor } ), TOVAK_BLOCK_HEAVY_SHELL,
                              x.After( xCollapsed, 0.15f + 0.2f * float( iBlast++ ) ), TOVAK_ITEM_TNT );

    const Event xFallen = x.After( xCollapsed, FALLS );
    const auto fnAddSnow = [&]( float fAlong, float fOut, float fTurn ) {
        Content_AddPassRemains( x, CONTENT_SHAPE_SNOW_HEAPS,
                                x.Point( { fEast + fAlong, fNorth + fOut }, -CONTENT_SNOW_HEAPS_DEPTH ), fTurn, xFallen );
    };
    for ( const float fAlong : { -13.5f, -4.5f, 4.5f, 13.5f } )
    {
        auto& xSnow = x.Add<Mireo_ServerEntity_Explosion>( "" );
        xSnow.m_uTemplateID = CONTENT_EXPLOSION_SNOW_SLIDE;
        xSnow.m_xPosition = x.Point( { fEast + fAlong, fNorth + OUT, fFloor + EAVES } );
        xSnow.m_xOrientation = Mireo_Platform_Maths::MatrixFromDirection( x.Direction( 0 ) );
        x.When( x.After( xCollapsed, 0.5f + 0.02f * std::abs( fAlong ) ), { x.Trigger( xSnow ) } );

        Content_AddPassRemains( x, CONTENT_SHAPE_FALLEN_SLABS, x.Point( { fEast + 0.8f * fAlong, fNorth } ), 0, xFallen );
        fnAddSnow( fAlong, 0, 0 );
        fnAddSnow( fAlong, OUT, 180 );
    }
    for ( const float fMouth : { -21.5f, 21.5f } )
        fnAddSnow( fMouth, 0, 180 );
}

// Enough for somebody who comes with empty hands. Both doors show the charges, and no shot from one to the other meets them. The
// event tells when both have gone off where they lay: who has taken one keeps it for the gallery.
Event AddCache( Content_Mission& x )
{
    constexpr float FLOOR = 12.35f;
    constexpr struct
    {
        const char* m_szName;
        Tovak_Item_Type m_eItem;
        Mireo_Vector_2 m_xPlace; // from the hut's middle
        float m_fHeading;
    } axTHINGS[] = {
        { "tnt", TOVAK_ITEM_TNT, { -0.8f, 0.25f }, 10 },
        { "tnt2", TOVAK_ITEM_TNT, { 0.85f, 0.1f }, 75 },
        { "launcher", TOVAK_ITEM_ROCKET_LAUNCHER, { 2, 1.8f }, 80 },
        { "rocket1", TOVAK_ITEM_ROCKET, { 2.8f, 1.2f }, 30 },
        { "rocket2", TOVAK_ITEM_ROCKET, { 2.9f, 0.7f }, 40 },
        { "rocket3", TOVAK_ITEM_ROCKET, { 2.7f, 0.2f }, 25 },
        { "wire1", TOVAK_ITEM_TRIPWIRE_GRENADE, { -3, 0.4f }, 0 },
        { "wire2", TOVAK_ITEM_TRIPWIRE_GRENADE, { -3, 0 }, 20 },
        { "wire3", TOVAK_ITEM_TRIPWIRE_GRENADE, { -3, -0.4f }, 40 },
        { "machine_gun", TOVAK_ITEM_DP28, { 0.6f, 1.9f }, 90 },
        { "drums", TOVAK_ITEM_AMMO_DP28, { 0.2f, 1.2f }, 0 },
        { "rifle", TOVAK_ITEM_NAGAN, { -0.8f, 1.9f }, 95 },
        { "rounds", TOVAK_ITEM_AMMO_RIFLE, { -0.8f, 1.2f }, 15 },
        { "rounds2", TOVAK_ITEM_AMMO_RIFLE, { -1.2f, 1.2f }, 60 },
        { "medkit", TOVAK_ITEM_MEDKIT, { 2.6f, -1.4f }, 0 },
        { "bandage", TOVAK_ITEM_BANDAGE, { 2, -1.6f }, 30 },
    };
    std::vector<Event> axBlownUp;
    for ( const auto& [szName, eItem, xPlace, fHeading] : axTHINGS )
    {
        auto& xThing = x.Pickup( szName, eItem, { HUT.m_fEast + xPlace.x, HUT.m_fNorth + xPlace.y, FLOOR }, fHeading );
        if ( eItem == TOVAK_ITEM_TNT )
            axBlownUp.push_back( x.Dead( xThing ) );
    }

    // In the first post, for who is hit on the overlook.
    x.Pickup( "medkit2", TOVAK_ITEM_MEDKIT, { 5.8f, 31.5f }, 30 );
    x.Pickup( "bandage2", TOVAK_ITEM_BANDAGE, { 6.4f, 31.8f }, 75 );
    return x.All( axBlownUp );
}

// Once they stand about in its yard undisturbed, the hut is lost. One man alone can't hold it.
void LoseHut( Content_Mission& x, Event xAttack, Event xOneLeft, Tovak_ServerEntity_Event_Game& xHold )
{
    constexpr float LONG_ENOUGH = 100; // to run there from the furthest post, and to shoot as many as two trucks bring
    auto& xYard = x.Add<Tovak_ServerEntity_VolumeTrigger>( "", false );
    xYard.m_xBox = x.Box( HUT_YARD, 8, 20 );
    xYard.m_xSubject.m_eKind = TOVAK_TRIGGER_ANY_ENEMY;
    xYard.m_bStaysActive = true;
    constexpr float ON_THEIR_WAY = 30; // until then it could only be a guard who has strayed there
    x.When( x.After( xAttack, ON_THEIR_WAY ), { x.Activate( xYard ) } );

    // One is told each time that they come and go, but not of a man who only runs through; and again, before it is too late.
    constexpr struct
    {
        float m_fSeconds;
        const char* m_szText;
    } axWARNINGS[] = { { 5, "pass_yard" }, { LONG_ENOUGH - 60, "pass_yard_still" }, { LONG_ENOUGH - 30, "pass_yard_last" } };
    auto& xTimer = x.Add<Mireo_ServerEntity_TimeTrigger>( "", false, LONG_ENOUGH );
    const Content_Mission::Action xFree = x.Radio( "pass_yard_free" );
    x.When( x.Triggered( xYard ), { { MIREO_MSG_DEACTIVATE, xFree.m_uTo }, x.Activate( xTimer ) } );
    x.When( x.Untriggered( xYard ), { x.Deactivate( xTimer ) } );
    x.When( xOneLeft, { x.Destroy( xYard ), x.Destroy( xTimer ) } );
    for ( const auto& [fSeconds, szText] : axWARNINGS )
    {
        auto& xStays = x.Add<Mireo_ServerEntity_TimeTrigger>( "", false, fSeconds );
        const Content_Mission::Action xWarns = x.Radio( szText ), xTakeBack = x.TakeBack( szText );
        x.When( x.Triggered( xYard ), { x.Activate( xStays ) } );
        x.When( x.Triggered( xStays ), { x.TakeBack( "pass_yard_free" ), xWarns, { MIREO_MSG_ACTIVATE, xFree.m_uTo } } );
        x.When( x.Untriggered( xYard ), { x.Deactivate( xStays ), xTakeBack, { MIREO_MSG_ACTIVATE, xWarns.m_uTo } } );
        x.When( xOneLeft, { x.Destroy( xStays ), xTakeBack } );
    }
    x.When( x.Untriggered( xYard ), { xFree } );
    xHold.m_bFailureEndsMission = true;
    x.When( x.Triggered( xTimer ), { x.Radio( "pass_lost", true ), x.Activate( xHold ), x.Untrigger( xHold ) } );
}

// What is no longer true is not said.
void AddHints( Content_Mission& x, Event xOpeningOver, const Posts& xPosts, const Charge& xCharge, Event xNobodyWarns,
               const Content_PassColumn& xColumn )
{
    const Event xStart = x.After( xOpeningOver, 1 );
    x.Say( xStart, "pass_posts", { xPosts.m_xFirstDown, xColumn.m_xAttack } );
    x.Hint( xStart, "pass_orders" ); // nobody has seen them who comes from the mission before
    const Event xLeavesLedge = x.PlayerIn( x.Box( { -128, 160, -96, 96 } ) ); // the marks are those for the ledge
    x.Hint( x.After( xStart, 8 ), "pass_drop", { xPosts.m_xFurthestDown, xLeavesLedge } );
    x.Hint( x.After( xStart, 28 ), "pass_duck", { xPosts.m_xFirstDown, xLeavesLedge } );
    x.Say( x.After( xPosts.m_xFurthestDown, 2 ), "pass_nearer", { xPosts.m_xSecondDown, xLeavesLedge } );
    x.Say( x.After( xPosts.m_xFirstDown, 2 ), "pass_two_left",
           { xPosts.m_xFurthestDown, xPosts.m_xSecondDown, xColumn.m_xAttack } );
    x.Say( x.After( xPosts.m_xSecondDown, 1 ), "pass_marksman", { xPosts.m_xMarksmanDown } );
    x.Say( x.After( x.All( { xPosts.m_xSecondDown, xPosts.m_xMarksmanDown } ), 1 ), "pass_one_left",
           { xPosts.m_xAllDown, xColumn.m_xAttack } );
    const Event xSilent = x.After( xPosts.m_xAllDown, 2 );
    x.Say( x.Before( xSilent, xCharge.m_xTaken ), "pass_cache", { xCharge.m_xLaid, xCharge.m_xNoneLeft, xColumn.m_xAttack } );
    x.Say( x.All( { x.Before( xCharge.m_xTaken, xSilent ), xSilent } ), "pass_plant", { xCharge.m_xLaid, xColumn.m_xAttack } );
    constexpr Content_Rectangle GALLERY = { -25, 5, -37, -25 };
    constexpr float LOOKS_FOR_A_PLACE = 4; // longer than it takes to plant it
    const Event xBringsIt =
        x.PlayerIn( x.Box( GALLERY, CONTENT_PASS_GALLERY.y - 2, CONTENT_PASS_GALLERY.y + 4 ), x.PlayerHolds( TOVAK_ITEM_TNT ) );
    x.Say( x.After( xBringsIt, LOOKS_FOR_A_PLACE ), "pass_pillar", { xCharge.m_xLaid, xCharge.m_xNoneLeft, xColumn.m_xAttack } );
    x.Say( x.After( xCharge.m_xLaid, 2 ), "pass_early", { xPosts.m_xAllDown, xCharge.m_xGone, xColumn.m_xAttack } );
    x.Say( x.After( xNobodyWarns, 2 ), "pass_laid", { xCharge.m_xGone, xColumn.m_xAttack } );
    x.Say( x.All( { xColumn.m_xAtBridge, xCharge.m_xLaid } ), "pass_bridge", { xCharge.m_xGone, xColumn.m_xAttack } );
    x.Say( x.After( xCharge.m_xGone, 2 ), "pass_too_soon", { xPosts.m_xAllDown, xColumn.m_xAttack } );
    x.Say( x.After( xCharge.m_xNoneLeft, 2 ), "pass_none_left", { xPosts.m_xAllDown, xColumn.m_xAttack } );
    x.Say( xColumn.m_xOnFoot, "pass_warned", { xNobodyWarns } );
    x.Say( xColumn.m_xPastGallery, "pass_through", { xColumn.m_xOnFoot } );
    const Event xLauncherHeld = x.PlayerHolds( TOVAK_ITEM_ROCKET_LAUNCHER );
    x.Say( x.Triggered( x.Carrying( TOVAK_ITEM_ROCKET_LAUNCHER ) ), "launcher_key", { xLauncherHeld } );
    x.Say( xLauncherHeld, "launcher_aim" );
    x.SayHowToHeal();
}

void AddSideTasks( Content_Mission& x, const Posts& xPosts, const Content_PassColumn& xColumn )
{
    constexpr Content_Spot TOLL_TOWER = { 144, 30 };
    auto& xDuel = x.Objective( "duel", TOVAK_GOAL_OTHER_OBJECTIVE, TOLL_TOWER, true );
    auto& xBurnTank = x.Objective( "burn_tank", TOVAK_GOAL_OTHER_OBJECTIVE, ROAD_BEND, false );
    xBurnTank.m_uQuarryGuid = xColumn.m_pxTank->GetGuid(); // a wreck may hold it up before it is at the bend
    x.When( xColumn.m_xTankComes, { x.Activate( xBurnTank ) } );
    x.When( xColumn.m_xTankBurnt, { x.Activate( xBurnTank ), x.Trigger( xBurnTank ) } );
    x.When( xColumn.m_xTankShelled, { x.Deactivate( xBurnTank ) } ); // neither done nor failed

    // The compass shows the first side task that is open. While the tank is there it leads to that, though the marksman may live.
    auto& xNotNow = AddPlace( x, xDuel, TOLL_TOWER, false );
    xNotNow.m_bMarkerShown = false;
    const Places apxDuel = { &xDuel, &xNotNow };
    ShowOnly( x, x.Before( xColumn.m_xTankComes, xPosts.m_xMarksmanDown ), apxDuel, &xNotNow );
    for ( const Event xShown : { xColumn.m_xTankBurnt, xColumn.m_xTankShelled, xPosts.m_xMarksmanDown } )
        ShowOnly( x, xShown, apxDuel, &xDuel );
    x.When( xPosts.m_xMarksmanDown, { x.Trigger( xDuel ) } );
}

void HoldHut( Content_Mission& x, Tovak_ServerEntity_Event_Game& xHold, Event xToHut, const Content_PassColumn& xColumn )
{
    Places apxHold = { &xHold };
    const Event xFewLeft = xColumn.m_xFewLeft;
    const Event xPast = xColumn.m_xPastGallery; // until then who stands at the post already overlooks all of them
    const Event xMustHold = x.Before( xToHut, xFewLeft );
    LeadToRoad( x, apxHold, HUT, x.Before( xMustHold, xPast ), { xPast, xFewLeft }, BRIDGE );
    LeadToRoad( x, apxHold, HUT, x.Before( x.All( { xMustHold, xPast } ), xFewLeft ), { xFewLeft }, HUT );

    // The last men come for him, from wherever they are.
    constexpr float TOGETHER = 0.5f; // a blast may take them one after the other
    apxHold.push_back( &AddPlaceOf( x, xHold, *xColumn.m_pxMen ) );
    ShowOnly( x, x.Before( x.After( xFewLeft, TOGETHER ), xColumn.m_xNobodyLeft ), apxHold, apxHold.back() );

    // The tank is nobody's duty: he is led nowhere. But the hut is held only when nothing is left that could still kill him.
    auto& xNowhere = AddPlace( x, xHold, HUT, false );
    xNowhere.m_bMarkerShown = false;
    apxHold.push_back( &xNowhere );
    ShowOnly( x, xColumn.m_xOnlyTank, apxHold, &xNowhere );
    ShowOnly( x, xColumn.m_xBeaten, apxHold, &xHold );
    x.When( xColumn.m_xBeaten, { x.Trigger( xHold ) } );
    LoseHut( x, xColumn.m_xAttack, xColumn.m_xOneLeft, xHold );
}
}

void Content_PopulatePassMission( Content_Mission& x )
{
    const Posts xPosts = AddPosts( x );
    const Event xGuardsDead = AddGuards( x );
    const Charge xCharge = AddCharge( x, AddCache( x ) );
    Collapse( x, xCharge.m_xGone );

    // A column that is warned stays where it is. One that waits too long for the charge doesn't, nor one that can't be given any.
    constexpr float PATIENCE = 240;
    const Event xNobodyWarns = x.All( { xPosts.m_xAllDown, xCharge.m_xLaid } );
    const Event xUnarmed = x.All( { xPosts.m_xAllDown, xCharge.m_xNoneLeft } );
    const Event xLate = x.After( x.All( { xPosts.m_xAllDown, xGuardsDead } ), PATIENCE );
    const Event xComing = x.Any( { x.After( xNobodyWarns, 4 ), x.After( xUnarmed, 4 ), xLate } );
    const Content_PassColumn xColumn = Content_AddPassColumn( x, xComing, xCharge.m_xGone );
    x.Say( xLate, "pass_late", { xCharge.m_xLaid, xCharge.m_xNoneLeft, xColumn.m_xAttack } );

    AddSignals( x, xPosts, xColumn.m_xAttack );
    auto& xLay = x.Objective( "lay", TOVAK_GOAL_OBJECTIVE, CHARGE, false );
    auto& xFetch = AddPlace( x, xLay, HUT, true );
    auto& xStop = x.Objective( "stop", TOVAK_GOAL_OBJECTIVE, HUT, false );
    xStop.m_bMarkerShown = false; // once it is shown itself, the compass leads to the hut
    auto& xHold = x.Objective( "hold", TOVAK_GOAL_OBJECTIVE, HUT, false );
    AddSideTasks( x, xPosts, xColumn );

    const Places apxLay = LeadToCharge( x, xLay, xFetch, xCharge, xColumn.m_xAttack );

    // Whatever began the attack, from now on only the hut matters; and so it does once the charge was shot too soon. Until the
    // posts are silent, too, nobody has to hold it yet.
    const Event xBlocked = x.All( { xPosts.m_xAllDown, xCharge.m_xGone } );
    const Event xNoAmbush = x.Any( { xCharge.m_xGone, xCharge.m_xNoneLeft, xColumn.m_xAttack } );
    x.When( xNoAmbush, { x.Activate( xStop ) } );
    LeadToAmbush( x, xStop, x.Before( xCharge.m_xLaid, xNoAmbush ), xNoAmbush );
    const Event xToHut = x.Any( { xBlocked, xUnarmed, xColumn.m_xAttack } );
    x.When( xToHut, { x.Activate( xHold ) } );

    // One that never set off was warned, and not stopped.
    const Event xSetsOff = x.Before( xComing, xColumn.m_xAttack ), xSpoilt = x.Before( xColumn.m_xAttack, xComing );
    x.When( x.After( xSpoilt, 0.1f ), { x.Untrigger( xStop ) } );
    const Event xStopped = x.Any( { xColumn.m_xOnFoot, xColumn.m_xStopped } );
    x.When( x.Before( x.All( { xSetsOff, xStopped } ), xColumn.m_xThrough ), { x.Trigger( xStop ) } );
    const Event xTooLateToStop = x.Before( xColumn.m_xThrough, xStopped );
    x.When( xTooLateToStop, { x.Untrigger( xStop ) } );
    x.Say( xTooLateToStop, "pass_not_stopped", { xColumn.m_xOneLeft } );
    x.Say( x.After( xBlocked, 2 ), "pass_blocked", { xColumn.m_xPastGallery, xColumn.m_xAttack } );
    x.Say( x.After( xUnarmed, 2 ), "pass_unarmed", { xColumn.m_xPastGallery, xColumn.m_xAttack } );
    for ( const Event xTooLate : { xCharge.m_xNoneLeft, xColumn.m_xAttack } )
    {
        ShowOnly( x, xTooLate, apxLay, &xLay );
        x.When( xTooLate, { x.Untrigger( xLay ) } );
    }
    const Event xTooLateToLay = x.Before( xColumn.m_xAttack, xCharge.m_xLaid );
    for ( const Tovak_ServerEntity_VolumeTrigger* const pxPlace : xCharge.m_apxPlaces )
        x.When( xTooLateToLay, { x.Deactivate( *pxPlace ) } ); // he may put it elsewhere
    HoldHut( x, xHold, xToHut, xColumn );

    constexpr float READING = 3;                                               // how the last of them fell
    const Event xWon = x.PlayerLives( x.After( xColumn.m_xBeaten, READING ) ); // or his defeat would follow on the film
    x.CompleteWhen( Content_AddPassClosing( x, xWon ) );

    Content_AddPennants( x );
    x.When( xWon, { x.Stop( "pennants" ) } ); // nobody is left to fly them
    Content_AddPassScenery( x );
    AddHints( x, Content_AddPassOpening( x ), xPosts, xCharge, xNobodyWarns, xColumn );
}

void Content_AddPassScenery( Content_Mission& x )
{
    Content_AddPassAir( x );
    x.Name( "ledge", x.Footing( { -138.7f, 50 } ) );
    x.Name( "hide2", x.Footing( { -138.7f, 43 } ) );
    x.Name( "yard", x.Footing( { -116, -13 } ) );
    x.Name( "inside", x.Footing( { HUT.m_fEast, HUT.m_fNorth, 12.3f } ) );
    x.Name( "overlook", x.Footing( { 5, 27.6f } ) );
    x.Name( "gallery", x.Footing( { -10, -34 } ) );
    x.Name( "bridge", x.Footing( { 28, -34, CONTENT_PASS_BRIDGE.y } ) );
    x.Name( "gorge", x.Footing( { 35, 10 } ) );
    x.Name( "post1", x.Footing( { 5, 31.5f } ) );
    x.Name( "post2", x.Footing( { 78, 34.5f } ) );
    x.Name( "toll", x.Footing( { 143, 31, CONTENT_PASS_TOWER_TOP } ) );
}
