// Glass, lamps, fragments, wind, switches and templates.

#include "Entity/Dynamic/Tovak_ServerEntity_ProjectileObject.h"
#include "Entity/Event/Mireo_ServerEntity_Switch.h"
#include "Entity/Event/Tovak_ServerEntity_BulletCam.h"
#include "Entity/Mireo_ServerEntity_Template.h"
#include "Entity/Object/Mireo_ClientEntity_Fragment.h"
#include "Entity/Object/Mireo_ClientEntity_WindSource.h"
#include "Entity/Object/Mireo_ServerEntity_WindSource.h"
#include "Entity/Static/Tovak_ClientEntity_Light.h"
#include "Entity/Static/Tovak_Fragments.h"
#include "Entity/Static/Tovak_ServerEntity_AdvancedLight.h"
#include "Entity/Static/Tovak_ServerEntity_DestructibleLight.h"
#include "Entity/Static/Tovak_ServerEntity_Glass.h"
#include "Entity/Tovak_EntityClass.h"
#include "LevelObjects/Test_ProvingLevel.h"
#include "Levels/Content_Objects.h"
#include "Light/Mireo_Photon.h"

using EngineObjects = Test_ProvingLevel;

// Adds a new switch for each case, sends it a list of messages and compares the probes that ran,
// in order, with a string such as "1 2 1". Probe 1 is the first block, probe 2 the second.
TEST_F( EngineObjects, ASwitchSendsItsBlocksInTurn )
{
    using Switch = Mireo_ServerEntity_Switch;
    // Without two states each trigger sends the first block again; with them the blocks alternate.
    // A message asking for the state the switch is already in sends nothing, so off, on, on, off
    // gives just "1 2". A switch that is not enabled ignores on and trigger until it has been
    // activated.
    const struct
    {
        uint32_t m_uFlags;
        std::initializer_list<uint16_t> m_ausMessages;
        const char* m_szProbes;
    } axCases[] = {
        { Switch::SWITCH_ENABLED, { MIREO_MSG_TRIGGERED, MIREO_MSG_TRIGGERED, MIREO_MSG_SWITCH_ON }, "1 1" },
        { Switch::SWITCH_ENABLED | Switch::SWITCH_TWO_STATE,
          { MIREO_MSG_TRIGGERED, MIREO_MSG_TRIGGERED, MIREO_MSG_TRIGGERED },
          "1 2 1" },
        { Switch::SWITCH_ENABLED | Switch::SWITCH_TWO_STATE,
          { MIREO_MSG_SWITCH_OFF, MIREO_MSG_SWITCH_ON, MIREO_MSG_SWITCH_ON, MIREO_MSG_SWITCH_OFF },
          "1 2" },
        { Switch::SWITCH_TWO_STATE, { MIREO_MSG_SWITCH_ON, MIREO_MSG_TRIGGERED, MIREO_MSG_ACTIVATE, MIREO_MSG_TRIGGERED }, "1" },
        { Switch::SWITCH_ENABLED, { MIREO_MSG_DEACTIVATE, MIREO_MSG_TRIGGERED, MIREO_MSG_DESTRUCT }, "" }
    };
    for ( const auto& xCase : axCases )
    {
        Switch& xSwitch = Add<Switch>();
        xSwitch.m_uSwitchFlags = xCase.m_uFlags;
        xSwitch.m_usFirstBlock = ProbeBlock( 1 );
        xSwitch.m_usSecondBlock = ProbeBlock( 2 );
        EXPECT_EQ( Send( xSwitch.GetGuid(), xCase.m_ausMessages ), xCase.m_szProbes );
        EXPECT_FALSE( xSwitch.IsMarkedForDeletion() );
    }

    // A refused use is told once.
    Switch& xLocked = Add<Switch>();
    xLocked.m_uSwitchFlags = 0;
    xLocked.Use();
    // The update after the refused use carries 2 in the byte at offset 56, the next one 0. The log
    // is emptied on each pass, so at( 0 ) is a message of that very update, and it throws if none
    // was sent.
    for ( const uint8_t ucFlags : { 2, 0 } )
    {
        xLocked.Update();
        EXPECT_EQ( std::exchange( s_axLog, {} ).at( 0 ).m_aucData.at( 56 ), ucFlags );
    }
    EXPECT_REPORT( "Message not handled" ); // no factory makes a switch's client half
    EXPECT_EQ( xLocked.GetChunkSize(), 24u );
}

TEST_F( EngineObjects, ATemplateSendsTheFirstBlockOfAKey )
{
    std::vector<uint8_t> aucRecord;
    Mireo_RecordCursor xWriter = Mireo_RecordCursor::Writer( aucRecord );
    // Two pairs share key 0, with probes 1 and 2, and one pair has key 9 with probe 3. Probe 2
    // must stay silent, because the first pair of a key wins.
    xWriter.WriteArray(
        std::vector<uint32_t>{ 2, 1, 2, 0, ProbeBlock( 1 ), 0, ProbeBlock( 2 ), 1, 9, ProbeBlock( 3 ), 8, 0, 0 } );
    Mireo_ServerEntity* const pxTemplate = Create( 100000, MireoEntityClass_Template, aucRecord );
    ASSERT_TRUE( pxTemplate );
    // Eight bytes for each of the three pairs, and 20 for the rest.
    EXPECT_EQ( pxTemplate->GetChunkSize(), 3 * 8 + 20u );

    // Six sends in all, of which two are answered. The probes are taken once after the loop, so a
    // second answer to either key would show up in the string.
    for ( const uint16_t usMsgID : { MIREO_MSG_TEMPLATE_INPUT, MIREO_MSG_TEMPLATE_OUTPUT } )
    {
        Test_EntityWorld::SendWord( usMsgID, 100000, 0 );
        Test_EntityWorld::SendWord( usMsgID, 100000, 9 );
        Test_EntityWorld::Send( usMsgID, 100000 ); // without a key, which is not key 0
    }
    EXPECT_EQ( TakeProbes(), "1 3" );
}

TEST_F( EngineObjects, APaneStopsRaysAndBodiesUntilItBreaks )
{
    Load();
    auto& xMade = Add<Tovak_ServerEntity_Glass>();
    const Mireo_Matrix_3x3 xFacingEast = Mireo_Matrix_3x3::FromColumns( { 0, 0, -1 }, { 0, 1, 0 }, { 1, 0, 0 } );
    // The pane is 4 wide and 2 high, measured from its corner at { 30, -2, 4 }. Its width runs
    // along the first column, so it covers z from 4 down to 0 in the plane x = 30. Y points down,
    // so it stands on the ground at y = 0.
    xMade.m_xPane.m_xRectangle = { 4, 2, xFacingEast, { 30, -2, 4 } };
    xMade.m_xPane.m_xTextureName = CONTENT_PANE_TEXTURE;
    Tovak_ServerEntity_Glass& xPane = SaveAndLoad( xMade );
    const uint32_t uGuid = xPane.GetGuid();
    Run( 7 );

    const auto fnTrace = [&]( float fZ ) {
        Mireo_LOS_OutputData xOutput;
        Mireo_Entity_System::LineCheckAllEntities( { { 20, -1, fZ }, { 1, 0, 0 } }, xOutput );
        return xOutput;
    };
    // Asks whether a body's box fits where the pane stands. This goes through the dynamics system,
    // while fnTrace goes through the entities, so both must agree that the pane is there and later
    // that it is gone.
    const auto fnHasRoom = [] {
        return Mireo_Dynamics_System::CanPlaceCollisionObjectAt( { 30, -0.1f, 1 }, *Tovak_Extents::GetBox( 0 ) );
    };
    EXPECT_EQ( fnTrace( 1 ).m_uHitEntity, uGuid );
    EXPECT_EQ( fnTrace( 1 ).m_xHitNormal.x, -1 );
    EXPECT_EQ( fnTrace( 5 ).m_uHitEntity, 0u );
    EXPECT_FALSE( fnHasRoom() );
    // Across: ( 4 - 1 ) / 4 = 0.75. Down: ( 5 + 2 ) / 2 = 3.5, which is held to 1. The distance
    // from the plane, here 1, does not matter.
    EXPECT_EQ( xPane.m_xPane.GetPaneCoordinates( { 31, 5, 1 } ), ( Mireo_Vector_2{ 0.75f, 1 } ) );

    xPane.ApplyDamage( 5 ); // of a bullet from afar
    // A single frame must be enough to remove both the client half and the obstacle.
    Run( 1 );
    EXPECT_FALSE( Mireo_Entity_System::FindClientEntity( uGuid ) );
    EXPECT_TRUE( fnHasRoom() );
}

TEST_F( EngineObjects, WhatIsThrownAtAWindowGoesIn )
{
    Load();
    auto& xPane = Add<Tovak_ServerEntity_Glass>();
    const Mireo_Matrix_3x3 xFacingEast = Mireo_Matrix_3x3::FromColumns( { 0, 0, -1 }, { 0, 1, 0 }, { 1, 0, 0 } );
    // As in the test above, but half a unit higher, so the pane covers y from -2.5 to -0.5 and the
    // throw at y = -1.5 meets its middle.
    xPane.m_xPane.m_xRectangle = { 4, 2, xFacingEast, { 30, -2.5f, 4 } };
    xPane.m_xPane.m_xTextureName = CONTENT_PANE_TEXTURE;
    Run( 7 );

    // The third column of the orientation is the direction of the throw, here east. At 12 units a
    // second the pane, 4 units away, is reached after about 20 frames, and 30 frames lead to about
    // x = 32. A grenade stopped by the glass would stay short of 31.
    const uint32_t uGrenade = Tovak_ServerEntity_ProjectileObject::Spawn( TovakEntityClass_StickGrenade, { 26, -1.5f, 2 },
                                                                          xFacingEast, 12, MIREO_GUID_UNREGISTERED );
    Run( 30 );
    const auto* const pxGrenade = Tovak_ServerEntity_ProjectileObject::FindByGuid( uGrenade );
    ASSERT_TRUE( pxGrenade );
    EXPECT_GT( pxGrenade->GetPosition().x, 31 );
}

TEST_F( EngineObjects, AGrenadeLiesWhereItComesDown )
{
    Load();
    Run( 7 );
    // Two heights give two different turns at the moment of landing, so a grenade that merely kept
    // its last orientation would not pass both.
    for ( const float fHeight : { 0.5f, 1.5f } ) // it turns as it falls
    {
        const uint32_t uGrenade = Tovak_ServerEntity_ProjectileObject::Spawn( TovakEntityClass_StickGrenade, { 26, -fHeight, 2 },
                                                                              MIREO_IDENTITY_3X3, 2, MIREO_GUID_UNREGISTERED );
        const auto* const pxGrenade = Tovak_ServerEntity_ProjectileObject::FindByGuid( uGrenade );
        ASSERT_TRUE( pxGrenade );
        for ( int i = 0; i < 60 && !pxGrenade->HasLanded(); ++i )
            Run( 1 );
        // The grenade's own y axis must be level, which means that it lies on its side.
        EXPECT_NEAR( pxGrenade->GetOrientation().GetColumn( 1 ).y, 0, 0.01f ) << fHeight;
    }
}

TEST_F( EngineObjects, AGrenadeInTheAirWaitsForTheBulletCamera )
{
    Load();
    // The camera needs the GUID of a shooter, and a lamp serves here as well as a person.
    const uint32_t uShooter = AddAt<Tovak_ServerEntity_DestructibleLight>( { 30, -2, 0 }, CONTENT_SHAPE_LAMP ).GetGuid();
    Run( 7 );
    const uint32_t uGrenade = Tovak_ServerEntity_ProjectileObject::Spawn( TovakEntityClass_StickGrenade, { 26, -1.5f, 2 },
                                                                          MIREO_IDENTITY_3X3, 9, MIREO_GUID_UNREGISTERED );
    Run( 5 );
    const auto* const pxGrenade = Tovak_ServerEntity_ProjectileObject::FindByGuid( uGrenade );
    ASSERT_TRUE( pxGrenade );

    auto* const pxCamera = new Tovak_ServerEntity_BulletCam( { {}, { 0, 0, 60 } }, {}, uShooter );
    // Read after the camera is made and before another frame runs, so the exact comparison below
    // allows no movement at all.
    const Mireo_Vector_3 xHeld = pxGrenade->GetPosition();
    Run( 30 );
    EXPECT_EQ( pxGrenade->GetPosition(), xHeld );

    pxCamera->Destroy();
    Run( 10 );
    // The throw goes on with its speed kept: 10 frames at 9 units a second are 1.5 units, more
    // than the 1 asked for.
    EXPECT_GT( pxGrenade->GetPosition().z, xHeld.z + 1 );
}

TEST_F( EngineObjects, ALampShinesUntilItIsShot )
{
    Load();
    auto& xLamp = AddAt<Tovak_ServerEntity_DestructibleLight>( { 30, -2, 0 }, CONTENT_SHAPE_LAMP );
    xLamp.m_xLight.m_xColour = { 255, 51, 0 };
    Run( 7 );
    const auto& xShown = *Mireo_ClientEntity_DestructibleLight::Find( xLamp.GetGuid() );
    ASSERT_TRUE( xShown.GetPhoton() );
    // 51 / 255 is 0.2, and the photon gets half of that.
    EXPECT_NEAR( xShown.GetPhoton()->m_xColour.y, 0.1f, 1e-5f );
    EXPECT_EQ( xShown.GetPhoton()->m_xPosition.x, 30 );

    // Off comes first, so the lamp is lit again when it is shot. A lamp that is switched off keeps
    // its photon with a range of 0; a broken one has none, as the last line checks.
    for ( const uint16_t usMsgID : { MIREO_MSG_DEACTIVATE, MIREO_MSG_ACTIVATE } )
    {
        Send( xLamp.GetGuid(), { usMsgID } );
        Run( 7 );
        EXPECT_EQ( xShown.GetPhoton()->m_fRange, usMsgID == MIREO_MSG_ACTIVATE ? 8 : 0 );
    }
    xLamp.ApplyDamage( 100 );
    Run( 8 );
    EXPECT_FALSE( xShown.GetPhoton() );
}

TEST_F( EngineObjects, AnAdvancedLightFlickersCyclesAndFollows )
{
    Load();
    using Settings = Mireo_AdvancedLightSettings;
    // With flicker times of 1 and 0.5 the light is on for a second and dark for half a second, so
    // the sample at 1.25 s is a dot and the one at 1.75 s is lit again. In a cycle the range holds
    // 8 until 1 s, slides to 4 by 2 s, holds until 2.5 s and is back at 8 by 3.5 s: 7 at 1.25 s, 5
    // at 1.75 s.
    const struct
    {
        const char* m_szWhat;
        void ( *m_pfnSet )( Settings& );
        const char* m_szLit; // every half second, from a quarter on: its range, or a dot in the dark
    } axCases[] = { { "steady", []( Settings& ) {}, "8888888888" },
                    { "off from the start", []( Settings& x ) { x.SetFlag( Settings::ON, false ); }, ".........." },
                    { "flicker", []( Settings& x ) { x.SetFlickerTimes( 1, 1, 0.5f, 0.5f ); }, "88.88.88.8" },
                    { "cycle", []( Settings& x ) { x.m_xRangeTimes.SetHoldTimes( 1, 1, 0.5f, 0.5f ); }, "8875457887" },
                    { "one cycle",
                      []( Settings& x ) {
                          x.m_xRangeTimes.SetHoldTimes( 1, 1, 0.5f, 0.5f );
                          // Without the repeat the light stays at its second range, 4, and does
                          // not return to 8.
                          x.SetFlag( Settings::REPEAT_RANGE, false );
                      },
                      "8875444444" } };
    for ( const auto& xCase : axCases )
    {
        auto& xLamp = AddAt<Tovak_ServerEntity_AdvancedLight>( { 30, -2, 0 } );
        xLamp.m_xAdvanced.m_fFirstRange = 8;
        xLamp.m_xAdvanced.m_fSecondRange = 4;
        xCase.m_pfnSet( xLamp.m_xAdvanced );
        xLamp.Update();

        std::string xLit;
        for ( int iSample = 0; iSample < 10; ++iSample )
        {
            // 60 frames are a second. Starting after 15 keeps the samples a quarter of a second
            // away from the changes, where rounding could tip the result.
            Run( iSample == 0 ? 15 : 30 );
            const Mireo_Photon& xPhoton = *Mireo_ClientEntity_AdvancedLight::Find( xLamp.GetGuid() )->GetPhoton();
            xLit += xPhoton.m_uFlags & Mireo_Photon::FLAG_ACTIVE ? char( '0' + std::lround( xPhoton.m_fRange ) ) : '.';
        }
        EXPECT_EQ( xLit, xCase.m_szLit ) << xCase.m_szWhat;
    }

    Clear();
    auto& xCrate = AddAt<Tovak_ServerEntity_StaticObject>( { 40, 0, 0 }, CONTENT_SHAPE_CRATE );
    // The crate looks east, so the offset of 2 along its own z becomes 2 along the world's x: 50 +
    // 2 = 52.
    xCrate.GetDynamicObject()->SetOrientationFromDirection( { 1, 0, 0 } );
    auto& xCarried = Add<Tovak_ServerEntity_AdvancedLight>();
    xCarried.m_xAdvanced.m_uFollowedGuid = xCrate.GetGuid();
    xCarried.m_xAdvanced.m_xOffset = { 0, 0, 2 };
    Run( 7 );
    xCrate.SetPosition( { 50, 0, 0 } );
    Run( 2 );
    EXPECT_NEAR( xCarried.GetPosition().x, 52, 0.01f );
    EXPECT_NEAR( Mireo_ClientEntity_AdvancedLight::Find( xCarried.GetGuid() )->GetPhoton()->m_xPosition.x, 52, 0.01f );
}

TEST_F( EngineObjects, FragmentsComeToRestOnTheGroundAndNotOnWalls )
{
    Load();
    std::vector<Mireo_ClientEntity_Fragment*> apxPieces;
    // The upward speeds run from 2 up to 1.8 down, so the pieces meet the wall at different
    // heights, and none may come to rest there.
    for ( int i = 0; i < 20; ++i ) // against the wall at z = 4
        apxPieces.push_back( Tovak_Fragments::CreateFragmentObject( Mireo_CalculateHashID( CONTENT_SHAPE_CRATE ),
                                                                    { -12, -2, 3.5f }, MIREO_IDENTITY_3X3,
                                                                    { 0, 0.2f * float( i ) - 2, 5 } ) );
    // After 2.5 s the pieces are half faded, and after about 3 s they are gone. The pointers in
    // apxPieces must not be used once the next frames have run.
    Run( 150 );
    for ( const Mireo_ClientEntity_Fragment* pxPiece : apxPieces )
    {
        EXPECT_FALSE( pxPiece->IsFlying() );
        EXPECT_NEAR( pxPiece->GetPosition().y, 0, 0.15f );
        EXPECT_NEAR( pxPiece->GetAlpha(), 0.5f, 0.02f );
    }
    Run( 32 );
    EXPECT_EQ( Mireo_Entity_System::s_xClientEntities.GetCount(), 0 );
}

TEST_F( EngineObjects, BothHalvesSumTheSameWind )
{
    auto& xGusts = SaveAndLoad( Add<Mireo_ServerEntity_DirectionalWindSource>( true, 10.0f ) );
    auto& xDraught = Add<Mireo_ServerEntity_DirectionalWindVolume>( true, 3.0f );
    xDraught.m_xDirection = { 0, 1, 0 };
    xDraught.m_xBox = { -1, 1, -1, 1, 0, 1.5f };
    SaveAndLoad( xDraught );
    Add<Mireo_ServerEntity_PointWindSource>( true, 8.0f ).m_fRadius = 2;

    // The gusts swing around 10 by up to a half. The least is taken from the client half and the
    // most from the server half, so both must follow the swing.
    float fLeast = 10, fMost = 10;
    for ( int iSample = 0; iSample < 200; ++iSample )
    {
        Test_EntityWorld::RunFrames( 5, 5 );
        fLeast = std::min( fLeast, Mireo_ClientEntity_DirectionalWindSource::GetDirectionalWind().x );
        fMost = std::max( fMost, Mireo_ServerEntity_DirectionalWindSource::GetDirectionalWind().x );
    }
    EXPECT_TRUE( fLeast >= 5 && fLeast < 9 && fMost > 11 && fMost <= 15 ) << fLeast << " " << fMost;

    // The gusts change with time, so they are switched off before sums are compared exactly.
    Send( xGusts.GetGuid(), { MIREO_MSG_DEACTIVATE } );
    Play( 7 );
    // The point source gives 8 * ( 1 - ( 1 / 2 )^2 ) = 6 at a distance of 1, directed away from
    // it, and nothing beyond its radius of 2 or at its very centre. The volume adds 3 along y from
    // z = 0 to 1.5, its edge included, so the origin still gets { 0, 3, 0 }.
    const std::pair<Mireo_Vector_3, Mireo_Vector_3> axCases[] = {
        { { 0, 0, 1 }, { 0, 3, 6 } }, { { 0, 0, -1 }, { 0, 0, -6 } }, { { 0, 0, 2.1f }, {} }, { {}, { 0, 3, 0 } }
    };
    for ( const auto& [xPoint, xWind] : axCases )
    {
        EXPECT_EQ( Mireo_ServerEntity_WindSource::GetTotalWind( xPoint ), xWind );
        EXPECT_EQ( Mireo_ClientEntity_WindSource::GetTotalWind( xPoint ), xWind );
    }
}
