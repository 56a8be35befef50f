// Spawn points, triggers and pickups, with the server halves of real people.

#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Event/Tovak_ServerEntity_Event_Transport.h"
#include "Entity/Event/Tovak_ServerEntity_PositionMarker.h"
#include "Entity/Event/Tovak_ServerEntity_SpawnPoint.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Static/Tovak_ClientEntity_PickupObject.h"
#include "Entity/Static/Tovak_ServerEntity_PickupObject.h"
#include "Entity/Static/Tovak_ServerEntity_StaticObject.h"
#include "LevelObjects/Test_ProvingLevel.h"
#include "Levels/Content_Objects.h"
#include "Weapons/Tovak_Weapon_System.h"

namespace
{
class PeopleAndObjects : public Test_ProvingLevel
{
protected:
    // The team is set after Place and defaults to German. These tests run against the player's
    // side, so a German counts as an enemy and a neutral man does not.
    static Tovak_ServerEntity_BadGuy& AddSoldier( const Mireo_Vector_3& xPosition, Tovak_Team eTeam = TOVAK_TEAM_GERMAN )
    {
        auto& xSoldier = Add<Tovak_ServerEntity_BadGuy>();
        xSoldier.Place( xPosition, { 0, 0, 1 }, TOVAK_HUMAN_POSTURE_STAND );
        xSoldier.m_eTeam = eTeam;
        return xSoldier;
    }
};
}

TEST_F( PeopleAndObjects, ASpawnPointTakesItsTeamsInItsModesWhenThereIsRoom )
{
    using Point = Tovak_ServerEntity_SpawnPoint;
    Load();
    // The crate at x 30 and the man at x 10 are the two things that can fill a spawn point. The
    // cases below move a point onto each of them, while x 20 stays free.
    AddAt<Tovak_ServerEntity_StaticObject>( { 30, 0, 0 }, CONTENT_SHAPE_CRATE );
    Tovak_ServerEntity_BadGuy& xMan = AddSoldier( { 10, 0, 0 } );
    Mireo_Dynamics_System::Update();

    const struct
    {
        const char* m_szWhat;
        void ( *m_pfnSet )( Point& );
        // Each case changes one thing on a point that is otherwise usable, which the empty first
        // case proves. Masks hold one bit per team, so ~( 1u << team ) admits all teams but his.
        // The last case puts the point at x 10, where the man himself stands: he must not count as
        // an obstacle to his own spawn.
        bool m_bUsable;
    } axCases[] = { { "for all", []( Point& ) {}, true },
                    { "his team", []( Point& x ) { x.m_uTeamMask = 1 << TOVAK_TEAM_GERMAN; }, true },
                    { "other teams", []( Point& x ) { x.m_uTeamMask = ~( 1u << TOVAK_TEAM_GERMAN ); }, false },
                    { "other modes", []( Point& x ) { x.m_uModeMask = TOVAK_GAME_MODES_NETWORKED; }, false },
                    { "inactive", []( Point& x ) { x.Deactivate(); }, false },
                    { "in a crate", []( Point& x ) { x.m_xPosition.x = 30; }, false },
                    { "where he stands", []( Point& x ) { x.m_xPosition.x = 10; }, true } };
    for ( const auto& xCase : axCases )
    {
        // A new point for each case keeps one case's masks or deactivation out of the next.
        Point& xPoint = Add<Point>();
        xPoint.m_xPosition = { 20, 0, 0 };
        xCase.m_pfnSet( xPoint );
        EXPECT_EQ( xPoint.CanSpawnAt( xMan ), xCase.m_bUsable ) << xCase.m_szWhat;
    }

    Point& xPoint = Add<Point>();
    xPoint.m_xPosition = { 20, 0, 0 };
    ASSERT_TRUE( xPoint.SpawnAt( xMan ) );
    // He ends up 0.1 below the point's own height, so the y of -0.1 is expected and not drift.
    EXPECT_EQ( xMan.GetPosition(), ( Mireo_Vector_3{ 20, -0.1f, 0 } ) );
    // A used point stays closed for a while. 49 steps of 10 bring the clock to 490, where it still
    // refuses, and 9 more bring it to 499, where it is open again. The man standing there can't be
    // the reason, since a man doesn't block himself.
    for ( int iTenth = 0; iTenth < 49; ++iTenth )
        Test_Clock::Step( 10 );
    EXPECT_FALSE( xPoint.CanSpawnAt( xMan ) );
    Test_Clock::Step( 9 );
    EXPECT_TRUE( xPoint.CanSpawnAt( xMan ) );
}

TEST_F( PeopleAndObjects, TriggersTellEnemiesFromOthersAndThoseWhoStandFromThoseWhoLie )
{
    Load();
    // The bounds go in pairs: x from 20 to 30, y and z from -5 to 5. A man at x 10 is therefore
    // outside, and those at 28 and 22 are inside.
    const Tovak_Trigger_Area xYard = { { 20, 30, -5, 5, -5, 5 } };
    // Gives the numbers of the kinds that hold, in the order of the list. In the results below 3
    // is any enemy, 4 any human and 6 no enemy, so "46" reads as a human being there who is not an
    // enemy.
    const auto fnKindsMet = [&] {
        std::string xKinds;
        for ( const auto eKind : { TOVAK_TRIGGER_ANY_PLAYER, TOVAK_TRIGGER_ALL_PLAYERS, TOVAK_TRIGGER_ANY_ENEMY,
                                   TOVAK_TRIGGER_ANY_HUMAN, TOVAK_TRIGGER_ANY_VEHICLE, TOVAK_TRIGGER_NO_ENEMY } )
            xKinds += Tovak_Trigger_Subject{ eKind }.Find( xYard, false ) ? std::to_string( eKind ) : "";
        return xKinds;
    };
    Tovak_ServerEntity_BadGuy& xEnemy = AddSoldier( { 10, 0, 0 } );
    EXPECT_EQ( fnKindsMet(), "6" );
    AddSoldier( { 28, 0, 0 }, TOVAK_TEAM_NEUTRAL );
    EXPECT_EQ( fnKindsMet(), "46" );

    // He is brought in; a crate that is to come along can't.
    auto& xMarker = Add<Tovak_ServerEntity_PositionMarker>();
    xMarker.m_xPosition = { 22, 0, 0 };
    auto& xCrate = AddAt<Tovak_ServerEntity_StaticObject>( { 5, 0, 5 }, CONTENT_SHAPE_CRATE );
    auto& xTransport = Add<Tovak_ServerEntity_Event_Transport>();
    xTransport.m_uMarkerGuid = xMarker.GetGuid();
    // The crate comes first in the list, so its failure to move must not stop the soldier after it
    // from being moved.
    xTransport.m_auObjectGuids = { xCrate.GetGuid(), xEnemy.GetGuid() };
    Send( xTransport.GetGuid(), { MIREO_MSG_TRIGGERED } );
    EXPECT_EQ( fnKindsMet(), "34" );
    EXPECT_EQ( xCrate.GetPosition().x, 5 );

    // With the flag set and the threshold at 30, a health of 29 is enough to put him down, and 0
    // kills him. Neither counts as an enemy in the yard any more. The 4 remains in both cases
    // through the neutral man at x 28.
    xEnemy.m_abAIFlag[TOVAK_AIFLAG_MAY_BE_WOUNDED] = true;
    xEnemy.m_fAITuneH = 30;
    for ( const float fHealth : { 29.0f, 0.0f } )
    {
        xEnemy.SetHealth( fHealth );
        EXPECT_EQ( fnKindsMet(), "46" ) << fHealth;
    }
}

TEST_F( PeopleAndObjects, APickupOfANetworkGameComesBackAndADogTagGoes )
{
    m_xWorld.emplace( Test_EntityWorld::HOST );
    Load();
    // This has to follow Load, which sets the mode to single player.
    Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_DEATHMATCH );
    auto& xRounds = AddAt<Tovak_ServerEntity_PickupObject>( { 20, 0, 0 } );
    xRounds.SetItemType( TOVAK_ITEM_AMMO_RIFLE );
    // Gives the GUID and not the entity, because a tag may be deleted while the frames run. A GUID
    // can still be looked up then.
    const auto fnSpawnTag = []( float fLife ) {
        return Tovak_ServerEntity_RuntimePickup::Spawn( TOVAK_ITEM_DOGTAG, {}, MIREO_IDENTITY_3X3, TOVAK_TEAM_PLAYER, nullptr,
                                                        MIREO_GUID_UNREGISTERED, fLife )
            ->GetGuid();
    };
    auto& xLauncher = AddAt<Tovak_ServerEntity_PickupObject>( { 60, 0, 0 } );
    xLauncher.SetItemType( TOVAK_ITEM_ONESHOT_LAUNCHER );
    const uint32_t uTag = fnSpawnTag( 1 ), uTargetsTag = fnSpawnTag( 1e30f );
    Run( 7 );
    const auto& xShown = *Tovak_ClientEntity_PickupObject::s_xPickupList.FindObject( xRounds.GetGuid() );

    {
        // The player lives in this block only and is gone before the long runs of frames below.
        Tovak_ServerEntity_Player xPlayer( MIREO_GUID_PLAYER_START );
        const Tovak_Inventory& xHeld = xPlayer.GetWeaponSystem()->GetInventory();
        const int iBefore = xHeld.GetNumber( TOVAK_ITEM_AMMO_RIFLE );
        EXPECT_TRUE( xRounds.CollectBy( xPlayer ) );
        // Collecting twice in a row must pay once: the second try is refused, and the count has
        // risen by 5 and not by 10.
        EXPECT_FALSE( xRounds.CollectBy( xPlayer ) );
        EXPECT_EQ( xHeld.GetNumber( TOVAK_ITEM_AMMO_RIFLE ), iBefore + 5 );
    }

    // 40 seconds, at the usual setting's six tenths.
    Test_EntityWorld::RunFrames( 23 * 5, 5 );
    EXPECT_TRUE( xShown.IsHidden() && !xRounds.CanBePickedUp() );
    Test_EntityWorld::RunFrames( 2 * 5, 5 );
    EXPECT_TRUE( !xShown.IsHidden() && xRounds.CanBePickedUp() );

    // It has blown up, and then somebody joins.
    xLauncher.SetHealth( 0.0f );
    xLauncher.Kill();
    xLauncher.SendCreateMessage();

    // The tag with a life of 1 is still shown after 25 seconds and gone after another 160, so that
    // number is not a life in seconds. The tag with 1e30 outlasts both.
    EXPECT_TRUE( Mireo_Entity_System::FindClientEntity( uTag ) );
    Test_EntityWorld::RunFrames( 160 * 5, 5 );
    const auto& xShownLauncher = *Tovak_ClientEntity_PickupObject::s_xPickupList.FindObject( xLauncher.GetGuid() );
    EXPECT_TRUE( !xShownLauncher.IsHidden() && xShownLauncher.GetHealth() > 0 );
    EXPECT_FALSE( Mireo_Entity_System::FindClientEntity( uTag ) );
    EXPECT_TRUE( Mireo_Entity_System::FindClientEntity( uTargetsTag ) );
}
