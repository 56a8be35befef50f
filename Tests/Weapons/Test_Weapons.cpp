/*
 * Runs the weapon, inventory and damage code without a real game around it, and checks shots,
 * counts, health and messages. Hands stands in for whoever holds a gun and Dummy for whatever is
 * hit, while the fixture builds a small level and sets up the global systems that both rely on.
 * Time moves when a test steps Test_Clock, and a weapon acts on it in the Update that follows.
 * Damage takes two steps: health falls as soon as a hit is applied, but the target's reaction
 * waits in Tovak_Damage_Cache until a flush. Tests that touch hooks, the game mode or pending
 * reports put them back, since these outlive a test.
 */
#include "Animation/Tovak_Animation_Table.h"
#include "Core/Mireo_BitPacker.h"
#include "Core/Mireo_Reports.h"
#include "Damage/Tovak_Damage_Cache.h"
#include "Damage/Tovak_Damage_System.h"
#include "Dynamics/Mireo_Dynamic_Extents.h"
#include "Entity/Dynamic/Tovak_ServerEntity_DroppedObject.h"
#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Entity/Mireo_Entity_System.h"
#include "Entity/Player/Tovak_ServerEntity_Player.h"
#include "Entity/Tovak_Extents.h"
#include "Game/Tovak_Game_Mode.h"
#include "Hud/Tovak_HUD_Sheets.h"
#include "Hud/Tovak_WeaponPickupCache.h"
#include "Network/Mireo_Network.h"
#include "Network/Tovak_MsgID.h"
#include "Support/Test_Bytes.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_Support.h"
#include "Support/Test_World.h"
#include "Weapons/Tovak_Attachment.h"
#include "Weapons/Tovak_MountedGun_Client.h"
#include "Weapons/Tovak_Weapon_Array_Tank.h"
#include "Weapons/Tovak_Weapon_System_ServerPlayer.h"

#include <set>

namespace
{
// Hands without a body, which count their shots.
class Hands : public Tovak_Weapon_System
{
public:
    // With bPlayer false the same hands act as a soldier, for whom damage and carry limits differ.
    // The empty hands count as an item of their own, so a new Hands already holds one of them; the
    // save test starts its model from that.
    explicit Hands( bool bPlayer = true ) : Tovak_Weapon_System( 1005 ), m_bPlayer( bPlayer )
    {
        AddItems( TOVAK_ITEM_EMPTYHANDS, 1 );
    }

    bool IsOnServer() const override { return false; }
    bool IsPlayer() const override { return m_bPlayer; }

    // Equips the item with iLoaded rounds and adds uReserve of whatever it fires. The expected
    // grenade counts fit a grenade that is its own ammunition: 1 + 2 taken and one thrown leaves
    // 2.
    void Take( Type eType, int iLoaded, uint32_t uReserve )
    {
        AddItems( eType, 1, TOVAK_PLACEMENT_EQUIP, iLoaded );
        AddItems( Tovak_Inventory::GetAmmoType( eType ), uReserve );
        // Gives the weapon 1.2 seconds to come up before a test pulls the trigger, so that this
        // wait doesn't eat into the time of held fire.
        Run( 1.2f );
    }

    // Plays fSeconds of game time at iRate frames a second. With bFire the trigger is requested
    // anew before each Update, which amounts to holding it down.
    void Run( float fSeconds, bool bFire = false, int iRate = 60 )
    {
        // Rounded, not cut off, since a product a hair under a whole number would lose a frame:
        // 0.8 s at 60 makes 48 frames.
        for ( long iFrames = std::lround( fSeconds * iRate ); iFrames > 0; --iFrames )
        {
            // The clock takes a frame rate and not a duration, so Step( 60 ) moves it on by a
            // sixtieth of a second.
            Test_Clock::Step( iRate );
            if ( bFire )
                RequestPrimaryFire();
            Update();
        }
    }

    // Counts bullets and launched projectiles alike, so one expectation serves pistols, rockets
    // and grenades.
    int m_iShots = 0;
    Type m_eDropped = TOVAK_ITEM_NULL;

private:
    // Counting takes the place of the shot itself: nothing is traced or launched into the level,
    // so these tests need no targets.
    void FireBullet( const Mireo_Vector_3&, const Mireo_Vector_3& ) override { ++m_iShots; }
    void LaunchProjectile( const Mireo_Vector_3&, const Mireo_Vector_3&, float, uint16_t ) override { ++m_iShots; }
    // Keeps the type that the base class has chosen to drop, where a test can compare it. It stays
    // TOVAK_ITEM_NULL if nothing was let go this way.
    void DropPendingItem() override { m_eDropped = m_eItemToDrop; }
    void DropItem( Type, int, const Mireo_Vector_3&, const Mireo_Matrix_3x3& ) override {}

    bool m_bPlayer;
};

// Anything with a body and health.
class Dummy : public Tovak_ServerEntity_Vehicle
{
public:
    // Mireo_ServerEntity is a virtual base, so the most derived class has to construct it, and the
    // vehicle class between them can't do so on its behalf.
    Dummy( int iResistance, float fHealth, const Mireo_Vector_3& xPosition = {}, bool bCar = false )
        : Mireo_ServerEntity( MIREO_GUID_UNREGISTERED ), m_xPosition( xPosition ), m_iResistance( iResistance ), m_bCar( bCar )
    {
        SetObjectFlag( OBJECT_SOLID, true );
        SetHealth( fHealth );
    }

    const Mireo_Vector_3& GetPosition() const override { return m_xPosition; }
    // The same point as GetPosition, so a blast measures one distance whichever of the two it asks
    // for.
    Mireo_Vector_3 GetTargetPosition() const override { return m_xPosition; }
    // The resistance a test chooses is handed out as the material ID, and by this the damage code
    // learns how tough the target is.
    int GetMaterialID() const override { return m_iResistance; }
    bool IsCar() const override { return m_bCar; }
    // The reaction to a hit, which comes after the health has been taken. It notes the health at
    // that moment, so a test can tell whether the target was already dead when told.
    void ApplyDamage( const Tovak_ImpactData& xImpact, uint32_t ) override
    {
        m_axReactions.push_back( xImpact );
        m_fHealthAtReaction = GetHealth();
        // Enters the flush again from inside a flush. The tests that count reactions would fail if
        // an entry still in the cache were then delivered twice.
        Tovak_Damage_Cache::Flush(); // as a reaction that fires a gun does
    }

    Mireo_Vector_3 m_xPosition;
    int m_iResistance;
    bool m_bCar;
    std::vector<Tovak_ImpactData> m_axReactions;
    // Minus one means that no reaction has come yet, which keeps it apart from the 0 of a dead
    // target.
    float m_fHealthAtReaction = -1.0f;
};

// Reads a thing back through its own Fields method. True needs both no failure and no bytes left
// over, since a remainder means that writer and reader disagree. After a false result xThing may
// be partly filled, and the fuzz test goes on to use it in that state.
template <class T> bool Load( T& xThing, std::span<const uint8_t> aucBytes )
{
    Mireo_RecordCursor xReader = Mireo_RecordCursor::Reader( aucBytes );
    xThing.Fields( xReader );
    return !xReader.HasFailed() && xReader.GetBytesLeft() == 0;
}

class Weapons : public testing::Test
{
protected:
    // Y points down, so heights are negative. The first box is a wall 3 high at x from -6 to -5,
    // reaching 5 to each side in z. The second is a thin bar between 1 and 1.25 above the floor,
    // open above and below. The blast tests take their distances from these numbers.
    Weapons()
    {
        m_xLevel.AddFloor( -100, 100, -100, 100 )
            .AddBox( { -6, -5, -3, 0, -5, 5 } )
            .AddBox( { 20, 20.1f, -1.25f, -1, -5, 5 } ) // a rail
            .Build();
        Mireo_Dynamic_Extents::SetHandler( Tovak_Extents::GetEntityExtents );
        Tovak_Animation_Table::BuildLookupTables();
        // Damage and carry limits depend on this global mode, so each test begins from single
        // player and changes it if need be.
        Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER );
        Tovak_Damage_System::Initialise();

        // Nothing has client halves here.
        Mireo_Entity_System::s_xProjectHooks.m_pfnCreateClientEntity = []( const Mireo_Message* pxMessage ) {
            return pxMessage->GetMsgID() == TOVAK_MSG_IMPACT;
        };
    }

    ~Weapons() override
    {
        // The level and the entity world are members, and are destroyed after this body has run.
        // The damage system therefore ends while the entities its hits refer to can still exist.
        Tovak_Damage_System::End();
        Mireo_Entity_System::Reset();
        Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_SINGLE_PLAYER );
        Mireo_Dynamic_Extents::SetHandler( nullptr );
    }

    // Applies one damage block along +z. The target is found by its GUID and not through the
    // reference, which is why a const Dummy can lose health here.
    static void Hit( const Dummy& xTarget, int iBlock, uint16_t usFlags )
    {
        Tovak_Damage_System::ApplyDamage( Tovak_DamageBlock_System::GetDamageBlock( iBlock ),
                                          { .m_xDirection = { 0, 0, 1 }, .m_usFlags = usFlags }, xTarget.GetGuid(), {}, false );
    }

    // Declared before the entity world, and so built first and destroyed last.
    Test_World m_xLevel;
    Test_EntityWorld m_xEntities;
};
}

TEST_F( Weapons, AGunKeepsItsRateAtAnyFrameRate )
{
    // 17 shots in 2 seconds put them about 0.12 s apart, which is no whole number of frames at 20
    // a second. If every shot were put off to the next frame and the delay then forgotten, the gap
    // would grow to 0.15 s and some 14 shots would be left.
    for ( const int iRate : { 20, 60, 144 } )
    {
        Hands xHands;
        // With no reserve the magazine has to last for the whole burst, so no reload can blur the
        // count.
        xHands.Take( TOVAK_ITEM_MP40, TOVAK_FULL_MAGAZINE, 0 );
        xHands.Run( 2.0f, true, iRate );
        EXPECT_EQ( xHands.m_iShots, 17 ) << iRate;
    }
}

TEST_F( Weapons, EachKindFiresReloadsAndRunsOut )
{
    // Rounds have to balance. The Springfield starts with 2 + 10, fires 2 and reloads 5 from the
    // reserve, leaving 5 and 5. The Luger fires its 3, reloads the last 2 and fires those as well,
    // ending at nothing.
    constexpr struct
    {
        Tovak_Item_Type m_eType;
        int m_iLoaded, m_iReserve;
        float m_fSeconds; // of held fire; four of rest follow
        int m_iShots, m_iLoadedAfter, m_iReserveAfter;
        // An empty gun stays in the hands, while the last grenade leaves them empty. The one-shot
        // launcher does so too, and turns up in m_eDropped as a used one.
        Tovak_Item_Type m_eInHands, m_eDropped;
    } axCases[] = {
        { TOVAK_ITEM_SPRINGFIELD, 2, 10, 0.8f, 2, 5, 5, TOVAK_ITEM_SPRINGFIELD, TOVAK_ITEM_NULL },
        { TOVAK_ITEM_LUGER, 3, 2, 6.0f, 5, 0, 0, TOVAK_ITEM_LUGER, TOVAK_ITEM_NULL },
        { TOVAK_ITEM_ROCKET_LAUNCHER, 1, 3, 1.0f, 1, 1, 2, TOVAK_ITEM_ROCKET_LAUNCHER, TOVAK_ITEM_NULL },
        { TOVAK_ITEM_STICK_GRENADE, 0, 2, 0.5f, 1, 1, 2, TOVAK_ITEM_STICK_GRENADE, TOVAK_ITEM_NULL },
        { TOVAK_ITEM_STICK_GRENADE, 0, 1, 9.0f, 2, 0, 0, TOVAK_ITEM_EMPTYHANDS, TOVAK_ITEM_NULL },
        { TOVAK_ITEM_ONESHOT_LAUNCHER, 0, 0, 0.1f, 1, 0, 0, TOVAK_ITEM_EMPTYHANDS, TOVAK_ITEM_USED_LAUNCHER },
    };
    for ( const auto& xCase : axCases )
    {
        // The index of the case, found from its address. This works because xCase is a reference
        // into the array; a copy would have an address of its own.
        SCOPED_TRACE( &xCase - axCases );
        Hands xHands;
        xHands.Take( xCase.m_eType, xCase.m_iLoaded, xCase.m_iReserve );
        xHands.Run( xCase.m_fSeconds, true );
        // Leaves time for the reload after the last shot. The expected rounds are those after it,
        // not those at the moment the trigger is let go.
        xHands.Run( 4.0f );
        EXPECT_EQ( xHands.m_iShots, xCase.m_iShots );
        EXPECT_EQ( xHands.GetLoadedRoundsOf( xCase.m_eType ), xCase.m_iLoadedAfter );
        EXPECT_EQ( xHands.GetNumber( Tovak_Inventory::GetAmmoType( xCase.m_eType ) ), xCase.m_iReserveAfter );
        EXPECT_EQ( xHands.GetEquippedType(), xCase.m_eInHands );
        EXPECT_EQ( xHands.m_eDropped, xCase.m_eDropped );
    }
}

TEST_F( Weapons, CancellingAThrowDoesntBringAGrenadeBackThatIsBeingPutAway )
{
    Hands xHands;
    xHands.Take( TOVAK_ITEM_STICK_GRENADE, 0, 1 );
    // Six frames, which is long enough to begin the throw and too short to let go of the grenade.
    xHands.Run( 0.1f, true );
    Tovak_Weapon& xGrenade = *xHands.GetEquippedWeapon();
    ASSERT_TRUE( xGrenade.IsWindingUp() );
    // During the wind-up an interruption gives up the throw and makes the grenade ready at once,
    // with no Update between.
    xGrenade.Interrupt();
    EXPECT_TRUE( xGrenade.IsReady() );

    xGrenade.Sling( false );
    // The same call while the grenade is on its way down must leave that alone. If it made the
    // weapon ready here too, a grenade being put away would come back into use.
    xGrenade.Interrupt();
    EXPECT_TRUE( xGrenade.IsSlinging() );
}

TEST_F( Weapons, DamageGoesByOwnerRangeAndGame )
{
    // Read these in pairs that differ in one thing. A lone player's Luger does 500 at 9 but 35 at
    // 12, and 35 at 9 as well once the game is networked. A scoped Springfield does 60 where an
    // unscoped one does 131.
    constexpr struct
    {
        Tovak_Item_Type m_eType;
        bool m_bPlayer, m_bNetworked;
        float m_fRange;
        uint16_t m_usFlags;
        float m_fTotal;
    } axCases[] = {
        { TOVAK_ITEM_LUGER, true, false, 9, 0, 500 },       { TOVAK_ITEM_LUGER, true, false, 12, 0, 35 },
        { TOVAK_ITEM_LUGER, true, true, 9, 0, 35 },         { TOVAK_ITEM_P38, true, false, 16, 0, 21 },
        { TOVAK_ITEM_P38, false, false, 1, 0, 8 },          { TOVAK_ITEM_MP40, true, false, 15, 0, 100 },
        { TOVAK_ITEM_MP40, true, true, 15, 0, 32 },         { TOVAK_ITEM_MG42, true, false, 16, 0, 24 },
        { TOVAK_ITEM_SPRINGFIELD, true, false, 5, 0, 131 }, { TOVAK_ITEM_SPRINGFIELD, true, false, 5, TOVAK_IMPACT_SCOPED, 60 }
    };
    for ( const auto& xCase : axCases )
    {
        // Set before the damage is asked for, since the same gun, owner and range give another
        // figure in a networked game.
        Tovak_Game_Mode::SetGameModeType( xCase.m_bNetworked ? TOVAK_GAME_MODE_DEATHMATCH : TOVAK_GAME_MODE_SINGLE_PLAYER );
        Hands xHands( xCase.m_bPlayer );
        // Adding is enough, with no need to equip: FindWeapon looks among what is carried.
        xHands.AddItems( xCase.m_eType, 1 );
        EXPECT_EQ( xHands.FindWeapon( xCase.m_eType )->GetDamageBlock( xCase.m_fRange, xCase.m_usFlags ).GetTotal(),
                   xCase.m_fTotal )
            << &xCase - axCases;
    }
}

TEST_F( Weapons, CarryLimitsAreThePlayersAlone )
{
    // Co-operative play has limits that bind the player. He ends up without the Mauser and with
    // 150 of 152 rounds, while the soldier given the same things keeps his rifle.
    Tovak_Game_Mode::SetGameModeType( TOVAK_GAME_MODE_COOP_NETWORK );
    Hands xPlayer, xSoldier( false );
    for ( Hands* const pxHands : { &xPlayer, &xSoldier } )
    {
        pxHands->AddItems( TOVAK_ITEM_MAUSER, 1 );
        pxHands->AddItems( TOVAK_ITEM_AMMO_RIFLE, 152 );
    }
    EXPECT_EQ( xPlayer.GetNumber( TOVAK_ITEM_MAUSER ), 0 );
    EXPECT_EQ( xPlayer.GetNumber( TOVAK_ITEM_AMMO_RIFLE ), 150 );
    EXPECT_EQ( xSoldier.GetNumber( TOVAK_ITEM_MAUSER ), 1 );

    xPlayer.AddItems( TOVAK_ITEM_LUGER, 1 );
    xPlayer.AddItems( TOVAK_ITEM_AMMO_PISTOL, 230 );
    EXPECT_EQ( xPlayer.GetPickupAmount( TOVAK_ITEM_P38, 1 ), 0 );
    // Holding 230 rounds, he takes 10 of the 20 offered.
    EXPECT_EQ( xPlayer.GetPickupAmount( TOVAK_ITEM_AMMO_PISTOL, 20 ), 10 );
    xPlayer.AddItems( TOVAK_ITEM_AMMO_PISTOL, 5 );
    // With 235 the same offer gives him nothing, although 5 more would still make 240. The amount
    // is thus not simply the room left below a cap.
    EXPECT_EQ( xPlayer.GetPickupAmount( TOVAK_ITEM_AMMO_PISTOL, 20 ), 0 );
}

// Whoever adds a weapon learns here what its row, or its picture, still lacks.
TEST_F( Weapons, WhateverAPlayerCanWieldIsWhole )
{
    std::set<int> xNames;
    // Names are checked for every type from 1 upwards, weapon or not. The insertion fails on a
    // name already in the set, so two items that share a text are caught at the second.
    for ( int iType = 1; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
    {
        const Tovak_Item_Type eType{ iType };
        const Tovak_Item_Info& xInfo = Tovak_Inventory::GetInfo( eType );
        EXPECT_TRUE( xNames.insert( xInfo.m_iNameText ).second ) << iType;
        // The remaining checks concern what a player can hold. Items of other lists, and weapons
        // with a carry limit of zero, need no grip, model or picture.
        if ( xInfo.m_eList != TOVAK_LIST_WEAPONS || xInfo.m_iMaxCarry == 0 )
            continue;
        EXPECT_NE( xInfo.m_uGrip, 0u ) << iType;
        // Two truths that must differ: the knife has no pickup class, and whatever else gets this
        // far has one.
        EXPECT_NE( xInfo.m_ePickupClass == TOVAK_PICKUP_NONE, eType != TOVAK_ITEM_KNIFE ) << iType;
        EXPECT_NE( Tovak_Attachment::GetItemAttachModel( eType ), 0u ) << iType;
        EXPECT_GT( Tovak_HUD_Sheets::GetWeapon( eType ).m_fWidth, 0.0f ) << iType;
        EXPECT_GT( Tovak_HUD_Sheets::GetPickup( eType ).m_fWidth, 0.0f ) << iType;
        // A weapon with a choice number must count as a bullet gun and one without must not, the
        // knife being the exception.
        EXPECT_EQ( Tovak_Inventory::IsBulletGun( eType ), xInfo.m_iChoice != 0 && eType != TOVAK_ITEM_KNIFE ) << iType;
    }
}

TEST_F( Weapons, APlayerCyclesThroughHisWeaponsByGroup )
{
    // The medkit is there to be passed over: it is carried like the others, but it isn't in the
    // list that is cycled.
    Hands xHands;
    for ( const auto eType :
          { TOVAK_ITEM_SPRINGFIELD, TOVAK_ITEM_STICK_GRENADE, TOVAK_ITEM_LUGER, TOVAK_ITEM_MEDKIT, TOVAK_ITEM_MP40 } )
        xHands.AddItems( eType, 1 );
    for ( const auto eType : { TOVAK_ITEM_MP40, TOVAK_ITEM_LUGER, TOVAK_ITEM_STICK_GRENADE, TOVAK_ITEM_SPRINGFIELD } )
    {
        xHands.CycleSlungWeapon( TOVAK_LIST_WEAPONS, true );
        // Asked straight after the cycling, with no frame run, so the held type has to name the
        // new weapon at once and not after the old one is put away.
        EXPECT_EQ( xHands.GetHeldItemType(), eType );
    }
}

// Plays random additions and removals against a plain array of counts, and after every step saves
// the hands and loads them into fresh ones. Comparing the loaded copy checks the inventory and its
// record together.
TEST_F( Weapons, AnInventoryKeepsItsCountsThroughAnyUseAndASave )
{
    Hands xHands;
    std::array<int, TOVAK_NUMBER_OF_ITEM_TYPES> aiModel = {};
    aiModel[TOVAK_ITEM_EMPTYHANDS] = 1;
    for ( int iStep = 0; iStep < 2000; ++iStep )
    {
        const Tovak_Item_Type eType{ Mireo_Maths::RandomIntInRange( 1, TOVAK_NUMBER_OF_ITEM_TYPES - 1 ) };
        // Changes run from -4 to 2, so removals outweigh additions and the counts keep falling to
        // nothing, where mistakes are likeliest. The helmet gets a change of 0, so its count never
        // moves in the model.
        const int iChange = eType == TOVAK_ITEM_HELMET ? 0 : Mireo_Maths::RandomIntInRange( -4, 2 );
        if ( iChange > 0 )
            xHands.AddItems( eType, iChange, TOVAK_PLACEMENT_EQUIP, TOVAK_FULL_MAGAZINE );
        else
            xHands.RemoveItems( eType, -iChange, TOVAK_ITEM_ACTION_DROP );
        // Removing more than there is leaves none: one held and a change of -4 gives 0, not -3.
        aiModel[eType] = std::max( aiModel[eType] + iChange, 0 );
        // Between them, the remainders by 2 and by 3 go through both lists in both directions
        // every six steps.
        xHands.CycleSlungWeapon( Tovak_Item_List{ iStep % 2 }, iStep % 3 );

        // Fresh hands hold one pair of empty hands already. Loading must replace that and not add
        // to it, or the count would come out as 2.
        Hands xLoaded;
        ASSERT_TRUE( Load( xLoaded, Test_Pack( xHands ) ) );
        for ( int iType = 1; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
            ASSERT_EQ( xLoaded.GetNumber( Tovak_Item_Type{ iType } ), aiModel[iType] ) << "step " << iStep << ", type " << iType;
        // Loaded rounds are compared while at least one of the type is left, as a weapon that is
        // gone has none to speak of.
        if ( aiModel[eType] > 0 )
        {
            ASSERT_EQ( xLoaded.GetLoadedRoundsOf( eType ), xHands.GetLoadedRoundsOf( eType ) );
        }
    }

    // The result of Load is ignored on purpose. Whatever a damaged record leaves in the hands must
    // still get through six frames with the trigger held.
    Test_Fuzz( Test_Pack( xHands ), 300, []( std::span<const uint8_t> aucBytes ) {
        Hands xLoaded;
        Load( xLoaded, aucBytes );
        xLoaded.Run( 0.1f, true );
    } );
}

TEST_F( Weapons, PickupsThatComeTogetherAreShownAsOne )
{
    Tovak_WeaponPickupCache xCache;
    xCache.Add( TOVAK_ITEM_SPRINGFIELD, 1, TOVAK_FULL_MAGAZINE );
    xCache.Add( TOVAK_ITEM_AMMO_RIFLE, 10, 0 );
    // The rifle's full magazine of 5 and the 10 loose rounds arrive together, and so make one
    // entry of 15.
    EXPECT_EQ( xCache.GetSlots()[0]->m_iCount, 15 );

    for ( int iCount = 1; iCount <= 10; ++iCount )
    {
        // A fifth of a second between pickups keeps them from being joined, although all are of
        // one type. Counts 1 to 9 fill slots 1 to 9, and the tenth takes slot 0, where the 15 was.
        Test_Clock::Step( 5 );
        xCache.Update();
        xCache.Add( TOVAK_ITEM_AMMO_RIFLE, iCount, 0 );
    }
    EXPECT_EQ( xCache.GetSlots()[0]->m_iCount, 10 ); // in place of the oldest
    EXPECT_EQ( xCache.GetSlots()[9]->m_iCount, 9 );
    Mireo_Reports::Clear(); // there are no sounds here
}

TEST( DamageBlocks, AddUpKindByKind )
{
    constexpr Tovak_DamageBlock BULLET = { { 50, 0, 5, 0 } }, BLAST = { { 10, 70, 0, 25 } };
    // A plain number is applied to each kind, even to those at zero, so 50, 0, 5, 0 plus 10 gives
    // 60, 10, 15, 10. Subtraction doesn't stop at zero: 0 less 70 is -70.
    const std::pair<Tovak_DamageBlock, Tovak_DamageBlock> axCases[] = { { BULLET + BLAST, { { 60, 70, 5, 25 } } },
                                                                        { BULLET - BLAST, { { 40, -70, 5, -25 } } },
                                                                        { BULLET + 10, { { 60, 10, 15, 10 } } },
                                                                        { BULLET - 10, { { 40, -10, -5, -10 } } } };
    for ( const auto& [xActual, xExpected] : axCases )
        EXPECT_EQ( xActual.m_afDamage, xExpected.m_afDamage );
}

TEST_F( Weapons, HitsAreResistedAndCappedAsTheTargetSays )
{
    // The pistol's 35 shrinks to 7 on a truck and to nothing on a tank. A hit that kills outright
    // is raised to 50 against a health of 40. A bullet leaves a car at 8 where its 35 would have
    // finished it, but an area hit of the same strength does finish it.
    constexpr struct
    {
        int m_iBlock, m_iResistance;
        uint16_t m_usFlags;
        bool m_bCar;
        // m_fDamage is what the reaction is told, and may be more than the health lost: the car
        // hit by a bullet hears of 35 and loses 12.
        float m_fHealth, m_fDamage, m_fLeft;
        bool m_bKilling;
    } axCases[] = {
        { TOVAK_BLOCK_PISTOL, TOVAK_RESISTANCE_TRUCK, TOVAK_IMPACT_BULLET, false, 100, 7, 93, false },
        { TOVAK_BLOCK_PISTOL, TOVAK_RESISTANCE_TANK, TOVAK_IMPACT_BULLET, false, 100, 0, 100, false },
        { TOVAK_BLOCK_STICK_GRENADE, TOVAK_RESISTANCE_TANK, TOVAK_IMPACT_AREA, false, 100, 20.8f, 79.2f, false },
        { TOVAK_BLOCK_PISTOL, TOVAK_RESISTANCE_NONE, TOVAK_IMPACT_KILL_OUTRIGHT, false, 40, 50, 0, true },
        { TOVAK_BLOCK_PISTOL, TOVAK_RESISTANCE_NONE, TOVAK_IMPACT_BULLET, true, 20, 35, 8, false },
        { TOVAK_BLOCK_PISTOL, TOVAK_RESISTANCE_NONE, TOVAK_IMPACT_AREA, true, 20, 35, 0, true },
    };
    // Static, because the observer is a plain function pointer. A lambda that captured a local
    // couldn't be turned into one.
    static int s_iTold;
    Mireo_Network::s_pfnObserveMessage = []( const Mireo_Message* pxMessage ) {
        s_iTold += pxMessage->GetMsgID() == TOVAK_MSG_IMPACT;
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        s_iTold = 0;
        Dummy xTarget( xCase.m_iResistance, xCase.m_fHealth, {}, xCase.m_bCar );
        Hit( xTarget, xCase.m_iBlock, xCase.m_usFlags );
        EXPECT_NEAR( xTarget.GetHealth(), xCase.m_fLeft, 0.01f );
        // Health has already fallen, yet the target has heard nothing. That waits for the flush
        // below.
        EXPECT_TRUE( xTarget.m_axReactions.empty() );

        Tovak_Damage_Cache::Flush();
        ASSERT_EQ( xTarget.m_axReactions.size(), 1u );
        EXPECT_NEAR( xTarget.m_axReactions[0].m_fDamage, xCase.m_fDamage, 0.01f );
        EXPECT_EQ( xTarget.m_axReactions[0].HasFlag( TOVAK_IMPACT_KILLING ), xCase.m_bKilling );
        EXPECT_EQ( s_iTold, xCase.m_bKilling ) << "of hits that needn't be shown the clients learn only the one that kills";
    }
    // The pointer is global, and would go on counting messages for the tests that follow.
    Mireo_Network::s_pfnObserveMessage = nullptr;
}

TEST_F( Weapons, AHitThatFindsTheCacheFullMeetsADeadTarget )
{
    Dummy xSturdy( TOVAK_RESISTANCE_NONE, 10000 ), xFrail( TOVAK_RESISTANCE_NONE, 10 );
    // These 25 hits fill the cache. At 35 each they take 875 of the 10000, so the sturdy target
    // outlives them.
    for ( int iHit = 0; iHit < 25; ++iHit )
        Hit( xSturdy, TOVAK_BLOCK_PISTOL, TOVAK_IMPACT_BULLET );
    Hit( xFrail, TOVAK_BLOCK_PISTOL, TOVAK_IMPACT_BULLET );
    // No flush is called here, so it is the full cache that has this hit delivered. The target
    // must have lost its health before being told: 0 is expected, not 10.
    EXPECT_EQ( xFrail.m_fHealthAtReaction, 0.0f );
    EXPECT_EQ( xSturdy.m_axReactions.size(), 25u );
}

TEST_F( Weapons, ABlastFadesWithDistanceAndBehindWalls )
{
    // The blast falls off evenly to nothing at 20.5, so half that distance gives half of 180. At
    // the same distance behind the wall a quarter of those 90 is left, which is 22.5.
    const std::pair<float, float> axCases[] = { { 0.4f, 180 }, { 10.25f, 90 }, { 20.5f, 0 }, { -10.25f, 22.5f } }; // x, damage
    for ( const auto& [fX, fDamage] : axCases )
    {
        Dummy xTarget( TOVAK_RESISTANCE_NONE, 1000, { fX, -0.5f, 0 } );
        Tovak_Damage_System::ApplyExplosion( {}, TOVAK_BLOCK_STICK_GRENADE, TOVAK_ITEM_STICK_GRENADE, MIREO_GUID_UNREGISTERED,
                                             MIREO_GUID_UNREGISTERED, MIREO_GUID_UNREGISTERED, true );
        EXPECT_NEAR( 1000 - xTarget.GetHealth(), fDamage, 0.1f ) << fX;
        // Drops the reactions still waiting, since their target is destroyed at the end of this
        // pass.
        Tovak_Damage_Cache::Clear();
    }
}

TEST_F( Weapons, AVehicleIsOnlyBehindAWallThatHidesAllOfIt )
{
    // Lies between the 22.5 that the wall lets through at this distance and the 90 in the open.
    constexpr float MOST_BEHIND_WALL = 25.0f;
    const Mireo_Collision_Box xHull( -1, 1, -2, 0, -4, 4 );
    // Seen from the blast, the wall hides z up to about 10.25 at the truck's distance. At 8 the
    // truck's middle is still hidden, but its hull reaches to 12 and sticks out, so testing the
    // middle alone would give the wrong answer.
    for ( const auto& [fZ, bHidden] : { std::pair{ 0.0f, true }, { 8.0f, false }, { -8.0f, false } } )
    {
        Dummy xTruck( TOVAK_RESISTANCE_NONE, 1000, { -10.25f, -0.5f, fZ } );
        // The hull is declared outside the loop, and so outlives every truck that is given its
        // address.
        xTruck.GetDynamicObject()->SetCollisionObject( &xHull );
        Tovak_Damage_System::ApplyExplosion( {}, TOVAK_BLOCK_STICK_GRENADE, TOVAK_ITEM_STICK_GRENADE, MIREO_GUID_UNREGISTERED,
                                             MIREO_GUID_UNREGISTERED, MIREO_GUID_UNREGISTERED, true );
        EXPECT_EQ( 1000 - xTruck.GetHealth() < MOST_BEHIND_WALL, bHidden ) << fZ;
        Tovak_Damage_Cache::Clear();
    }
}

TEST_F( Weapons, AWallSavesAPlayerFromABlastButARailDoesnt )
{
    auto* const pxPlayer = new Tovak_ServerEntity_Player( 1007 );
    // Both blasts go off within about 3 of the player. The wall at -6 to -5 stands between the
    // first pair, the rail at 20 between the second, and a blast passes over and under a rail.
    for ( const auto& [fBlastX, fPlayerX, bHurt] : { std::tuple{ -4.0f, -7.0f, false }, { 18.6f, 20.7f, true } } )
    {
        // Respawning moves the same player and heals him, so the second case doesn't start from
        // the first one's wounds.
        pxPlayer->Respawn( { fPlayerX, -0.01f, 0 }, { 0, 0, 1 }, 0 );
        Tovak_Damage_System::ApplyExplosion( { fBlastX, 0, 0 }, TOVAK_BLOCK_STICK_GRENADE, TOVAK_ITEM_STICK_GRENADE,
                                             MIREO_GUID_UNREGISTERED, MIREO_GUID_UNREGISTERED, MIREO_GUID_UNREGISTERED, true );
        EXPECT_EQ( pxPlayer->GetHealth() < pxPlayer->FULL_HEALTH, bHurt ) << fBlastX;
    }
    Mireo_Reports::Clear(); // of the skins and spawn points that this world lacks
}

TEST_F( Weapons, APackedImpactKeepsEveryWeaponAndStaysInItsRange )
{
    for ( int iType = 0; iType < TOVAK_NUMBER_OF_ITEM_TYPES; ++iType )
    {
        // Even types carry values that fit the message and must come back exactly, down to 100 +
        // 1/128. Odd ones carry a height, a depth and a damage beyond its range.
        const bool bOdd = iType % 2;
        const Tovak_ImpactData xSent = { { -3.5f, bOdd ? -40.0f : 12.25f, bOdd ? 600.0f : 100.0078125f },
                                         { 0, 0, -1 },
                                         { 0, bOdd ? -1.0f : 0.0f, bOdd ? 0.0f : -1.0f },
                                         bOdd ? 500.0f : 0.0f,
                                         bOdd ? 1005u : 200001u,
                                         0xA421,
                                         static_cast<int16_t>( bOdd ? 26 : -1 ),
                                         bOdd ? TOVAK_ATTACHMENT_YIELDS_TO_BODY : TOVAK_ATTACHMENT_NULL,
                                         13,
                                         Tovak_Item_Type{ iType } };
        Mireo_BitPacker xPacker( 52 );
        Tovak_Damage_Message::Encode( xSent, xPacker );
        Mireo_BitUnpacker xUnpacker( xPacker.GetData() );
        Tovak_ImpactData xGot = Tovak_Damage_Message::Decode( xUnpacker );

        Tovak_ImpactData xExpected = xSent;
        if ( bOdd )
        {
            // What doesn't fit stops at the end of its range and doesn't wrap round: -40 becomes a
            // step of 1/128 above -32, 600 a step below 512, and a damage of 500 becomes 127. The
            // x of -3.5 fits, and is kept.
            xExpected.m_xPosition = { -3.5f, -32 + 1 / 128.0f, 512 - 1 / 128.0f };
            xExpected.m_fDamage = 127;
        }
        // Comparing the packed bytes covers all the packed fields at once, including the weapon
        // type that changes with every pass.
        EXPECT_EQ( Test_Pack( xGot ), Test_Pack( xExpected ) ) << iType;
    }
}

TEST_F( Weapons, APeerGainsNothingByFalseMessages )
{
    auto* const pxPlayer = new Tovak_ServerEntity_Player( 1007 );
    pxPlayer->Respawn( { 0, -0.01f, 0 }, { 0, 0, 1 }, 0 );
    Tovak_Weapon_System_ServerPlayer& xWeapons = pxPlayer->GetPlayerWeaponSystem();
    // Clears what the respawn handed out, so that what he owns is just what is added below.
    xWeapons.Reset();
    xWeapons.AddItems( TOVAK_ITEM_MP40, 1, TOVAK_PLACEMENT_EQUIP, 3 );
    xWeapons.AddItems( TOVAK_ITEM_STICK_GRENADE, 1 );
    xWeapons.AddItems( TOVAK_ITEM_MEDKIT, 1 );
    Mireo_Reports::Clear(); // of the skins and spawn points that this world lacks

    // Packs a record as a peer would and gives it to the player's own message handler, so the
    // checks there are tested as well. The bytes sit in a local that lasts until the message has
    // been handled.
    const auto Send = [&]( uint16_t usMsgID, auto xRecord ) {
        const std::vector<uint8_t> aucBytes = Test_Pack( xRecord );
        const Mireo_Message xMessage( usMsgID, 0, aucBytes );
        pxPlayer->HandleMessage( &xMessage );
    };
    auto& xDropped = Tovak_ServerEntity_DroppedObject::s_xDroppedList;
    auto& xFlying = Tovak_ServerEntity_ProjectileObject::s_xProjectileList;

    // Asks to use five medkits while he has one. The whole request is refused, and the one isn't
    // used up.
    Send( TOVAK_MSG_ITEM_ACTION, Tovak_Message_ItemAction{ TOVAK_ITEM_MEDKIT, TOVAK_ITEM_ACTION_USE, 5 } );
    EXPECT_REPORT( "Too few items!" );
    EXPECT_EQ( xWeapons.GetNumber( TOVAK_ITEM_MEDKIT ), 1 );

    // The first MP40 is his to drop. By the second message it is gone, and the other two types he
    // never had, so a single object may appear.
    for ( const auto eType : { TOVAK_ITEM_MP40, TOVAK_ITEM_MP40, TOVAK_ITEM_LUGER, TOVAK_ITEM_USED_LAUNCHER } )
        Send( TOVAK_MSG_DROP_ITEM, Tovak_Message_DropItem{ .m_eType = eType, .m_iLoadedRounds = 32 } );
    EXPECT_REPORT( "drop an item he doesn't have" );
    EXPECT_EQ( xDropped.GetCount(), 1 );
    // The message claimed 32 rounds, but the gun lies there with the 3 that the server knew of.
    xDropped.ForEach( []( const auto& xGun ) { EXPECT_EQ( xGun.GetLoadedRounds(), 3 ); } );

    // A throw at 0 or at 22 is refused, and 21 is let through. The last message is a proper one
    // too, but his single grenade is already in the air, so the count stays at 1.
    for ( const auto& [fSpeed, iFlying] : { std::pair{ 0.0f, 0 }, { 22.0f, 0 }, { 21.0f, 1 }, { 21.0f, 1 } } )
    {
        Send( TOVAK_MSG_FIRE, Tovak_Weapon_Message{ { 0, -1.5f, 0 }, { 0, 0, fSpeed }, 0, TOVAK_ITEM_STICK_GRENADE } );
        EXPECT_EQ( xFlying.GetCount(), iFlying ) << fSpeed;
    }

    Tovak_Weapon_Message xShot = { { 0, -1.5f, 0 }, { 0, 0, 1 }, Tovak_Weapon_Message::FLAG_SCOPED, TOVAK_ITEM_MP40 };
    // The hit names the shooter himself, 1007, so that messages which survive the damage have an
    // entity in this world to find.
    xShot.AddHit( { .m_fDistance = 5.0f, .m_uEntity = 1007 } );
    Test_Fuzz( Test_Pack( xShot ), 500, [&]( std::span<const uint8_t> aucBytes ) {
        // Health and a loaded round are renewed for each message. Otherwise an early one could
        // kill him or empty the gun, and the rest would test little.
        pxPlayer->SetHealth( 1000.0f );
        xWeapons.FindWeapon( TOVAK_ITEM_MP40 )->SetLoadedRounds( 1 );
        const Mireo_Message xMessage( TOVAK_MSG_FIRE, 0, aucBytes );
        xWeapons.HandleFireMessage( &xMessage );
    } );
}

TEST_F( Weapons, OnlyAScopedBulletInTheHeadKillsWhateverItsDamage )
{
    // The last two rows are the same shot but for the scope: unscoped it leaves 58 and scoped it
    // leaves 0. The first two differ in the bone, the head costing 24 more than the chest.
    constexpr struct
    {
        Tovak_Item_Type m_eGun;
        uint8_t m_ucFlags;
        uint8_t m_ucBone;
        float m_fHealthLeft;
    } axCases[] = { { TOVAK_ITEM_MP40, 0, TOVAK_BONE_CHEST, 76 },
                    { TOVAK_ITEM_MP40, 0, TOVAK_BONE_HEAD, 52 },
                    { TOVAK_ITEM_P38, 0, TOVAK_BONE_HEAD, 58 },
                    { TOVAK_ITEM_P38, Tovak_Weapon_Message::FLAG_SCOPED, TOVAK_BONE_HEAD, 0 } };
    auto* const pxShooter = new Tovak_ServerEntity_Player( 1007 );
    pxShooter->Respawn( { 0, -0.01f, 0 }, { 0, 0, 1 }, 0 );
    Tovak_Weapon_System_ServerPlayer& xWeapons = pxShooter->GetPlayerWeaponSystem();
    xWeapons.Reset();
    for ( const auto& [eGun, ucFlags, ucBone, fHealthLeft] : axCases )
    {
        xWeapons.AddItems( eGun, 1, TOVAK_PLACEMENT_EQUIP, 3 );
        // A new target for each shot, under the same ID. The one before has to be deleted first,
        // as it is at the end of the loop.
        auto* const pxTarget = new Tovak_ServerEntity_Player( 1008 );
        pxTarget->Respawn( { 0, -0.01f, 40 }, { 0, 0, 1 }, 0 );
        Tovak_Weapon_Message xShot = { { 0, -1.5f, 0 }, { 0, 0, 1 }, ucFlags, eGun };
        // The claimed 40 agrees with where the two players stand, 40 apart along z, which is the
        // way the shot is aimed.
        xShot.AddHit( { .m_fDistance = 40.0f, .m_uEntity = 1008, .m_ucBone = ucBone } );
        const std::vector<uint8_t> aucBytes = Test_Pack( xShot );
        const Mireo_Message xMessage( TOVAK_MSG_FIRE, 0, aucBytes );
        pxShooter->HandleMessage( &xMessage );
        EXPECT_FLOAT_EQ( pxTarget->GetHealth(), fHealthLeft ) << eGun;
        EXPECT_EQ( xWeapons.GetLastHitEntity(), pxTarget->GetGuid() );
        delete pxTarget;
    }
    Mireo_Reports::Clear(); // of the skins and spawn points that this world lacks
}

TEST_F( Weapons, AMountedGunTurnsToItsTargetWithinItsLimits )
{
    // The first target lies an eighth of a turn to the left, given as 1.75 pi and not as a
    // negative angle. The second is at about 0.79 and beyond the limit, so the gun stops at 0.5
    // and isn't aimed, though it still rises to atan( 35.36 / 70.71 ) = 0.4636. The third is
    // straight above the pivot, where any rotation would do and the gun should keep its 0.
    constexpr struct
    {
        float m_fMin, m_fMax;
        Mireo_Vector_3 m_xTarget;
        float m_fRotation, m_fElevation;
        bool m_bAimed;
    } axCases[] = { { 0, Mireo_Maths::Deg360, { -50, 0, 50 }, 1.75f * Mireo_Maths::Pi, 0, true },
                    { -0.5f, 0.5f, { 50, -35.36f, 50 }, 0.5f, 0.4636f, false },
                    { -0.5f, 0.5f, { 0, -50, -0.4f }, 0, Mireo_Maths::Deg90, true } };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( &xCase - axCases );
        Tovak_Weapon_System_MountedGun xGun( 1005 );
        xGun.SetRotationLimits( xCase.m_fMin, xCase.m_fMax );
        xGun.SetTargetPosition( xCase.m_xTarget );
        for ( int iFrame = 0; iFrame < 100; ++iFrame )
        {
            Test_Clock::Step( 10 );
            // The test poses the muzzle itself, from the angles the last Update reached, and marks
            // it before the next Update. The gun thus aims from where it now points, over ten
            // seconds in steps of a tenth.
            const Mireo_Matrix_3x3 xBarrel = Mireo_Euler_3{ xGun.m_fElevation, xGun.m_fRotation, 0 }.ToMatrix();
            xGun.SetMuzzleOrientation( xBarrel );
            // The pivot is 0.4 behind the origin and the muzzle 0.4 ahead of the pivot, so a gun
            // at rest has its muzzle at the origin and swings it as it turns.
            xGun.SetMuzzlePosition( Mireo_Vector_3{ 0, 0, -0.4f } + xBarrel.GetColumn( 2 ) * 0.4f );
            xGun.MarkMuzzleUpdated();
            xGun.Update();
        }
        EXPECT_NEAR( xGun.m_fRotation, xCase.m_fRotation, 0.025f );
        EXPECT_NEAR( xGun.m_fElevation, xCase.m_fElevation, 0.055f );
        EXPECT_EQ( xGun.IsAimedAtTarget(), xCase.m_bAimed );
    }
}

TEST_F( Weapons, ATurretThatPassesNorthGoesOnTheShortWay )
{
    Tovak_MountedGun_Client xGun;
    Test_Clock::Step( 10 );
    xGun.SetAngles( Mireo_Maths::Deg360 - 0.1f, 0, 1.0f );
    // From 0.1 short of a full turn to 0.1 past it is 0.2 in 0.2 s, or 1 a second. Taken the long
    // way, it would be about -6.1 and the gun would spin backwards.
    xGun.SetAngles( 0.1f, 0, 1.2f );
    xGun.SetAngles( 3.0f, 0, 1.1f ); // late
    Test_Clock::Step( 10 );
    // A tenth of a second after the last good report, 0.1 + 1 * 0.1 gives 0.2. The late report of
    // 3.0 must change neither the angle nor the speed.
    EXPECT_NEAR( xGun.GetRotation(), 0.2f, 0.001f );
}

TEST_F( Weapons, ATanksGunsAreSavedAndAThirdIsPassedOver )
{
    Dummy xTank( TOVAK_RESISTANCE_TANK, 100 );
    // Weapon systems are created for xGuns alone, so loading has to provide those of xLoaded.
    Tovak_Weapon_Array_Tank xGuns( xTank ), xLoaded( xTank );
    xGuns.CreateWeaponSystems();
    xGuns.SetRotation( TOVAK_TANK_MAIN_GUN, 2.0f );

    std::vector<uint8_t> aucBytes = Test_Pack( xGuns );
    std::ranges::copy( Test_Pack( *xGuns.GetGun( TOVAK_TANK_MACHINE_GUN ) ), std::back_inserter( aucBytes ) );
    // A third gun's record now follows the two, and the slot count in byte 4 is made to match it.
    aucBytes[4] = 3;
    // Success means that no bytes were left over, so the gun too many has to be read through and
    // thrown away, not just left where it is.
    EXPECT_TRUE( Load( xLoaded, aucBytes ) );
    EXPECT_REPORT( "Too many weapon slots" );
    EXPECT_EQ( xLoaded.GetRotation( TOVAK_TANK_MAIN_GUN ), 2.0f );
    EXPECT_EQ( xLoaded.GetEquippedUnslingTime( TOVAK_TANK_MAIN_GUN ), 10.0f );
    EXPECT_TRUE( xLoaded.CanFire( TOVAK_TANK_MACHINE_GUN ) );
}
