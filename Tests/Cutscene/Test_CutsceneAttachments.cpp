// What hangs on a character, and who may hold it.

#include "Animation/Mireo_Animation.h"
#include "Core/Mireo_HashID.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_Actor_Hierarchy.h"
#include "Cutscene/Mireo_Cutscene_Attachment.h"
#include "Entity/Event/Mireo_ClientEntity_SoundController.h"
#include "Entity/Event/Mireo_ServerEntity_SoundController.h"
#include "Sound/Mireo_Phonon.h"
#include "SpecialFX/Mireo_GlowSprite_System.h"
#include "Support/Test_Bodies.h"
#include "Support/Test_EntityWorld.h"
#include "Support/Test_Support.h"
#include "Support/Test_Vectors.h"

namespace
{
// A chain of three bones along x stands at (5, 0, 0). Its marker "tip" is at its end, 3 m on.
class CutsceneAttachments : public testing::Test
{
protected:
    // The skin has to exist before the animations, which are made for its bones. "bend" turns bone
    // 1 by 90 degrees, so the first metre stays along x and the other two swing round.
    CutsceneAttachments()
    {
        const Mireo_Hierarchy& xChain = Test_AddChainSkin( "chain", 3 );
        Test_AddRestAnim( "rest", xChain );
        Test_AddBendAnim( "bend", xChain, 1, Mireo_Maths::Deg90 );
    }

    // The cutscene owns the actor, so the reference holds until m_apxActors is cleared. Skin and
    // animation are indices into the cutscene's own name tables. The single point of the track
    // keeps the carrier at x = 5, which puts "tip" at x = 8.
    Mireo_Cutscene_HierarchyActor& AddCarrier( const char* szName )
    {
        Mireo_Cutscene_HierarchyActor& xActor =
            *m_xCutscene.AddActor( MIREO_CUTSCENE_ACTOR_HIERARCHY, szName )->AsHierarchyActor();
        xActor.m_iSkinIndex = m_xCutscene.m_xSkinNames.AddName( "chain" );
        xActor.m_iAnimationIndex = m_xCutscene.m_xAnimationNames.AddName( "rest" );
        xActor.m_uStartFlags = MireoAnimationFlag_Loop;
        xActor.m_axTracks.emplace_back().SetPoints( std::array{ Mireo_Vector_3{ 5, 0, 0 } } );
        return xActor;
    }

    // The cast is unchecked, so T has to be the class that AddAttachment makes for eType.
    template <class T>
    static T& Add( Mireo_Cutscene_HierarchyActor& xActor, Mireo_Cutscene_AttachmentType eType, const char* szMarker )
    {
        T& xAttachment = static_cast<T&>( *xActor.AddAttachment( eType ) );
        xAttachment.m_xMarkerName = szMarker;
        return xAttachment;
    }

    static Mireo_Cutscene_ActorAttachment& Hold( Mireo_Cutscene_HierarchyActor& xActor, const char* szHeld )
    {
        auto& xHold = Add<Mireo_Cutscene_ActorAttachment>( xActor, MIREO_CUTSCENE_ATTACHMENT_ACTOR, "tip" );
        xHold.m_xAttachedActorName = szHeld;
        return xHold;
    }

    // Step( 60 ) moves the clock by a sixtieth of a second. Render has to run before a position is
    // checked, because a held actor takes his place from the pose as it is then.
    void RunFrame()
    {
        Test_Clock::Step( 60 );
        m_xCutscene.Update();
        m_xCutscene.Render();
    }

    // Members are destroyed from the last to the first, so the cutscene goes while the world and
    // the bodies still stand.
    Test_Bodies m_xBodies;
    Test_EntityWorld m_xWorld;
    Mireo_Cutscene m_xCutscene{ "scene" };
};
}

TEST_F( CutsceneAttachments, AnActorIsHeldByOneAtATimeAndNotByHimself )
{
    Mireo_Cutscene_HierarchyActor &xFirst = AddCarrier( "first" ), &xSecond = AddCarrier( "second" );
    Mireo_Cutscene_HierarchyActor& xHeld = AddCarrier( "held" );
    // Without a track of his own, his position can come from the hold alone.
    xHeld.m_axTracks.clear();
    // "HELD" means the same actor as "held", since case doesn't count in names; hence the 2
    // attachments in the report.
    Mireo_Cutscene_ActorAttachment &xHold = Hold( xFirst, "held" ), &xOtherHold = Hold( xSecond, "HELD" );
    Hold( xSecond, "second" );
    m_xCutscene.Start();
    EXPECT_THAT( Test_TakeReports(), testing::ElementsAre( testing::HasSubstr( "used by 2 attachments at once" ),
                                                           testing::HasSubstr( "attached to itself" ) ) );

    RunFrame();
    EXPECT_TRUE( xHeld.m_bAttached ) << "the first still has him";
    EXPECT_FALSE( xSecond.m_bAttached );
    EXPECT_NEAR( xHeld.m_xPosition.x, 8, 0.01f );

    // No frame runs between these steps, so letting go and taking hold must both happen within
    // SetActive. The second hold was refused at Start and can have him once the first is off.
    xHold.SetActive( false );
    EXPECT_FALSE( xHeld.m_bAttached );
    xOtherHold.SetActive( true );
    EXPECT_TRUE( xHeld.m_bAttached );
    m_xCutscene.Stop();
    EXPECT_FALSE( xHeld.m_bAttached );
}

// Half a second ago his carrier was to begin to bend, for a second.
TEST_F( CutsceneAttachments, WhoIsHeldFollowsAMotionThatIsAskedForLateAndByItsHash )
{
    Mireo_Cutscene_HierarchyActor &xCarrier = AddCarrier( "carrier" ), &xHeld = AddCarrier( "held" );
    xHeld.m_axTracks.clear();
    Hold( xCarrier, "held" );
    m_xCutscene.Start();
    RunFrame();
    Test_Clock::Step( 1 );
    m_xCutscene.Update( 1.0f );
    // This comes after Update and before Render, so the held actor is right only if Render places
    // him by the new pose.
    xCarrier.PlayPrimaryByHash( Mireo_CalculateHashID( "bend" ), m_xCutscene.Timer - 0.5f, 0, 0.0f );
    m_xCutscene.Render();
    // Half way through, the bend is at 45 degrees. The first bone ends at 5 + 1 = 6, and the other
    // 2 m add 2 * cos 45 = 1.414 to x and as much to y, up or down.
    EXPECT_NEAR( xHeld.m_xPosition.x, 6 + std::numbers::sqrt2, 0.01 );
    EXPECT_NEAR( std::abs( xHeld.m_xPosition.y ), std::numbers::sqrt2, 0.01 );
    m_xCutscene.Stop();
}

TEST_F( CutsceneAttachments, ASoundOfTheLevelGoesAlongUntilTheEnd )
{
    constexpr uint32_t CONTROLLER = 100000, PHONON = 7;
    Mireo_Phonon::AllocatePhonons( 1 );
    Mireo_PhononSettings xSettings;
    xSettings.m_uGuid = PHONON;
    Mireo_PhononData& xSound = *Mireo_Phonon::CreatePhonon( xSettings );
    new Mireo_ServerEntity_SoundController( CONTROLLER, PHONON );
    new Mireo_ClientEntity_SoundController( CONTROLLER, PHONON, false );

    auto& xCarried = Add<Mireo_Cutscene_EntityAttachment>( AddCarrier( "carrier" ), MIREO_CUTSCENE_ATTACHMENT_ENTITY, "tip" );
    xCarried.m_uEntityGuid = CONTROLLER;
    m_xCutscene.Start();
    EXPECT_TRUE( xSound.m_bEnabled );
    RunFrame();
    EXPECT_NEAR( xSound.m_xPosition.x, 8, 0.01f );
    m_xCutscene.Stop();
    EXPECT_FALSE( xSound.m_bEnabled );
    // The phonons are static and would otherwise outlive this test.
    Mireo_Phonon::Reset();
}

TEST_F( CutsceneAttachments, AGlowIsPlacedOrNotSeenAndNeverLeftBehind )
{
    for ( const auto& [szMarker, iShown] : { std::pair( "tip", 1 ), { "no such marker", 0 } } )
    {
        auto& xGlow = Add<Mireo_Cutscene_CoronaAttachment>( AddCarrier( szMarker ), MIREO_CUTSCENE_ATTACHMENT_CORONA, szMarker );
        xGlow.m_iTextureID = 0;
        m_xCutscene.Start();
        RunFrame();
        EXPECT_EQ( Mireo_GlowSprite_System::GetNumberShown(), iShown ) << szMarker;
        m_xCutscene.Stop();
        EXPECT_EQ( Mireo_GlowSprite_System::GetNumberShown(), 0 ) << szMarker;
        // The actors go before the next round; a first carrier left here would show his glow again
        // and make its count 1 instead of 0.
        m_xCutscene.m_apxActors.clear();
    }
}
