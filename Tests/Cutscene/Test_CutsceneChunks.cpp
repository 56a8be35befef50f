// Cutscenes in files: whole, of older versions, and damaged.

#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Cutscene.h"
#include "ChunkSystem/Mireo_Chunk_Skins.h"
#include "Core/Mireo_Timers.h"
#include "Cutscene/Mireo_Cutscene.h"
#include "Cutscene/Mireo_Cutscene_Actor_Hierarchy.h"
#include "Cutscene/Mireo_Cutscene_Attachment.h"
#include "Cutscene/Mireo_Cutscene_System.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Support/Test_Bodies.h"
#include "Support/Test_Engine.h"

namespace
{
using System = Mireo_Cutscene_System;

// Each point gets a hold time, so the list is as long as that of the points. Calling it again for
// the same actor gives him a further track.
void AddPath( Mireo_Cutscene_Actor& xActor, std::initializer_list<Mireo_Vector_3> axPoints, uint32_t uFlags = 0 )
{
    Mireo_Cutscene_Track& xTrack = xActor.m_axTracks.emplace_back();
    xTrack.SetPoints( axPoints );
    xTrack.m_uFlags = uFlags;
    xTrack.m_afHoldTimes.assign( axPoints.size(), 0.25f );
}

// Every kind of actor, event and attachment.
void AddEverything( Mireo_Cutscene& xCutscene )
{
    xCutscene.CutsceneDirectory = "somewhere";
    xCutscene.m_uFlags = MIREO_CUTSCENE_FLAG_LENGTH_FROM_TRACKS;
    xCutscene.m_usEndMessageBlock = 5;
    xCutscene.m_auSubtitleIDs = { 0, 77 };
    // The tables hand out indices, and the actor and events below store these instead of the
    // names.
    const int iSkin = xCutscene.m_xSkinNames.AddName( "chain" ), iBend = xCutscene.m_xAnimationNames.AddName( "bend" );

    AddPath( *xCutscene.AddActor( MIREO_CUTSCENE_ACTOR_CAMERA, "camera" ), { { 0, 0, -5 }, { 1, 0, -5 }, { 2, -1, -5 } },
             MIREO_CUTSCENE_TRACK_ROLL );
    AddPath( *xCutscene.AddActor( MIREO_CUTSCENE_ACTOR_TARGET, "target" ), { { 0, 0, 1 } } );
    AddPath( *xCutscene.AddActor( MIREO_CUTSCENE_ACTOR_SHAPE, "box" ), { { 0, 0, 1 } } );
    auto* const pxChain = xCutscene.AddActor( MIREO_CUTSCENE_ACTOR_HIERARCHY, "chain" )->AsHierarchyActor();
    AddPath( *pxChain, { { 0, 0, 0 }, { 1, 0, 0 } }, MIREO_CUTSCENE_TRACK_BLEND );
    AddPath( *pxChain, { { 5, 0, 0 } } );
    pxChain->m_iSkinIndex = iSkin;
    pxChain->m_iAnimationIndex = iBend;

    // Each ID is its type plus one, so the ID 3 that the deactivating event names at the end
    // belongs to the attachment of type 2. Walking the enum means that a kind added between the
    // two ends is covered without a change here.
    for ( int iType = MIREO_CUTSCENE_ATTACHMENT_ANIMATION; iType <= MIREO_CUTSCENE_ATTACHMENT_CORONA; ++iType )
    {
        Mireo_Cutscene_Attachment* const pxAttachment =
            pxChain->AddAttachment( static_cast<Mireo_Cutscene_AttachmentType>( iType ) );
        pxAttachment->m_xMarkerName = "tip";
        pxAttachment->m_iAttachmentID = iType + 1;
    }
    static_cast<Mireo_Cutscene_ActorAttachment*>( pxChain->m_apxAttachments[2].get() )->m_xAttachedActorName = "box";

    // Events are added in the order of their types and at rising times, so the lines below can use
    // a type as an index into m_apxEvents. An event added before this loop would shift them all
    // and make the casts wrong. The time scale belongs to no actor and gets an empty name.
    for ( int iType = MCET_Animation; iType <= MCET_Fade; ++iType )
        xCutscene.AddEvent( static_cast<Mireo_CutsceneEventType>( iType ), 0.1f * static_cast<float>( iType ),
                            iType == MCET_TimeScale ? "" : "chain" );
    for ( const int iType : { MCET_Animation, MCET_TimedAnimation } )
        static_cast<Mireo_Cutscene_AnimationEvent*>( xCutscene.m_apxEvents[iType].get() )->m_iAnimationIndex = iBend;
    static_cast<Mireo_Cutscene_AttachmentEvent*>( xCutscene.m_apxEvents[MCET_DeactivateAttachment].get() )->m_iAttachmentID = 3;
}

std::vector<uint8_t> Write( Mireo_Cutscene& xCutscene )
{
    Mireo_ChunkWriter xFile;
    Mireo_Chunk_Cutscene::Write( xCutscene, xFile );
    return xFile.Finish();
}

class CutsceneChunks : public testing::Test
{
protected:
    CutsceneChunks() { Test_AddBendAnim( "bend", Test_AddChainSkin( "chain", 3 ), 1, 1.0f ); }

    // Sends the bytes through a real file and the chunk loaders. The Reset comes first so that
    // index 0 is the cutscene of this file; it also ends the life of the one returned before. The
    // result is null if the file gave no cutscene, as a damaged one may.
    Mireo_Cutscene* Load( std::span<const uint8_t> aucFile )
    {
        System::Reset();
        m_xEngine.m_xFolders.m_xUser.Write( "cutscene.mro", aucFile );
        Mireo_Chunk_Loaders::LoadFile( "cutscene.mro" );
        return System::GetCutscenes().empty() ? nullptr : System::GetCutscene( 0 );
    }

    // The steps bring the cutscene to 0, 0.45, 1.05 and 6.05 s: its first moment, two in the
    // middle and one far past the end of those written here.
    static void Play( Mireo_Cutscene& xCutscene )
    {
        xCutscene.Start();
        for ( const float fStep : { 0.0f, 0.45f, 0.6f, 5.0f } )
        {
            Mireo_Timers::Update();
            // The cutscene may have ended in an earlier step. It is still rendered after that, so
            // drawing one that has stopped is tried too.
            if ( xCutscene.IsPlaying() )
                xCutscene.Update( fStep );
            Mireo_PlatformRender::BeginFrame();
            xCutscene.Render();
            Mireo_PlatformRender::EndFrame();
        }
        xCutscene.Stop();
        // A time scale event may have changed the speed, which is static and would go on into the
        // next test.
        Mireo_Timers::SetTimeScale( 1.0f );
    }

    Test_Engine m_xEngine;
};
}

TEST_F( CutsceneChunks, WhatIsWrittenIsReadAndWrittenAgain )
{
    Mireo_Cutscene xWritten( "everything" );
    AddEverything( xWritten );
    const std::vector<uint8_t> aucFile = Write( xWritten );

    Mireo_Cutscene* const pxRead = Load( aucFile );
    ASSERT_TRUE( pxRead );
    // Comparing the bytes covers every field that is written, without naming any. It is done
    // before Play, so that nothing that playing changes can get into the second file.
    EXPECT_EQ( Write( *pxRead ), aucFile );
    // The event was written with the name "chain"; after loading it must point to the actor
    // himself.
    EXPECT_EQ( pxRead->m_apxEvents[MCET_Animation]->m_pxTargetActor, pxRead->FindActor( "CHAIN" ) );
    Play( *pxRead );
    // The length comes from the tracks because of the flag set in AddEverything, and is checked
    // once it has been played.
    EXPECT_NEAR( pxRead->m_fLength, 2.25f, 1e-4f );
    EXPECT_NO_REPORTS();
}

// They name skins and animations in full, and turn an actor only once.
TEST_F( CutsceneChunks, OldVersionsAreRead )
{
    constexpr uint32_t WITH_HOLD_TIMES = 1; // which these tracks don't have yet
    // The old format stores a turn as a matrix and the track keeps quaternions. A turn of 0.5
    // about z has z = sin( 0.5 / 2 ) = sin( 0.25 ), which is checked below.
    const Mireo_Matrix_3x3 xTurned = Mireo_Quat::FromAxisAngle( 0.5f, { 0, 0, 1 } ).ToMatrix();
    Mireo_ChunkWriter xFile;
    // The first two counts announce two actors and one event, and the chunks that follow must
    // agree with them. Each actor's track comes right after him.
    xFile.Begin( "CUTS", 4, 0, { 2, 1, 0, 0, 0 } ).String( "old" ).String( "folder" ).String( "" ).Field( 3.0f ).End();
    xFile.Begin( "CTAC", 2, 0, { +MIREO_CUTSCENE_ACTOR_HIERARCHY, 1 } ).String( "chain" );
    xFile.String( "chain" ).String( "bend" ).String( "chain.mro" ).String( "bend.mro" ).End();
    xFile.Begin( "CTTR", 3, WITH_HOLD_TIMES, { 2 } ).String( "path" ).Field( Mireo_Vector_3{}, Mireo_Vector_3{ 5, 0, 0 } );
    xFile.Field( 1.0f, 2.0f, xTurned ).End();
    xFile.Begin( "CTAC", 4, 0, { +MIREO_CUTSCENE_ACTOR_CAMERA, 1 } ).String( "camera" ).End();
    xFile.Begin( "CTTR", 1, 0, { 1 } ).String( "post" ).Field( Mireo_Vector_3{} ).End();
    xFile.Begin( "CTEV", 3, 0, { +MCET_Animation, 0.5f } ).String( "Chain" );
    xFile.U32( MireoAnimationFlag_Loop ).String( "bend" ).Field( 0.1f ).String( "" ).End();

    Mireo_Cutscene* const pxOld = Load( xFile.Finish() );
    ASSERT_TRUE( pxOld );
    EXPECT_EQ( pxOld->m_fLength, 3.0f );
    // The flags in the file are 0, so the bars come from its version: old cutscenes had them
    // without asking.
    EXPECT_TRUE( pxOld->HasFlag( MIREO_CUTSCENE_FLAG_LETTERBOX ) );
    auto* const pxChain = pxOld->FindActor( "chain" )->AsHierarchyActor();
    EXPECT_EQ( pxChain->GetSkinName(), "chain" );
    EXPECT_EQ( pxOld->m_xAnimationPaths.GetName( pxChain->m_iAnimationIndex ), "bend.mro" );
    EXPECT_EQ( pxChain->m_axTracks[0].m_afKeyTimes, ( std::vector{ 1.0f, 2.0f } ) );
    EXPECT_NEAR( pxChain->m_axTracks[0].m_axRotationKeys[0].z, std::sin( 0.25f ), 1e-4f );
    // This track has no flags in the file either; a camera track of version 1 is given the pitch
    // on reading.
    EXPECT_EQ( pxOld->FindActor( "camera" )->m_axTracks[0].m_uFlags, MIREO_CUTSCENE_TRACK_PITCH );
    Play( *pxOld );
    EXPECT_NO_REPORTS();
}

TEST_F( CutsceneChunks, ToolsLoadWhatAnActorNeedsAndGiveItsNamesBack )
{
    Mireo_ChunkWriter xSkinFile;
    Mireo_Chunk_Skins::WriteSkin( xSkinFile, Test_AddChainSkin( "prop", 1 ) );
    m_xEngine.m_xFolders.m_xUser.Write( "Cutscenes/folder/Props/prop.mro", xSkinFile.Finish() );
    // Making the skin for the file also registered it. It must be forgotten here, or FindSkin
    // would succeed below without anything having been loaded.
    Mireo_Animation_System::Reset( true );

    Mireo_Cutscene xCutscene( "tools" );
    xCutscene.CutsceneDirectory = "folder";
    auto* const pxProp = xCutscene.AddActor( MIREO_CUTSCENE_ACTOR_HIERARCHY, "prop" )->AsHierarchyActor();
    const int iSkin = pxProp->m_iSkinIndex = xCutscene.m_xSkinNames.AddName( "prop" );
    pxProp->LoadResources();
    EXPECT_TRUE( Mireo_Animation_System::FindSkin( "prop" ) );
    // The path is kept with backslashes, although the file was written with slashes.
    EXPECT_EQ( xCutscene.m_xSkinPaths.GetName( iSkin ), "Cutscenes\\folder\\Props\\prop.mro" );

    xCutscene.ReleaseNames();
    EXPECT_EQ( pxProp->m_iSkinIndex, MIREO_NO_NAME );
    // The released slot is handed out again, so an index kept from before ReleaseNames would now
    // mean another skin.
    EXPECT_EQ( xCutscene.m_xSkinNames.AddName( "another" ), iSkin );
}

TEST_F( CutsceneChunks, SurviveDamage )
{
    Mireo_Cutscene xWritten( "everything" );
    AddEverything( xWritten );
    // A damaged file may give no cutscene or a strange one, and either will do. What does load is
    // played as well, since a bad index or count may show only then. Reports are not checked, as
    // damage may well cause some.
    Test_Fuzz( Write( xWritten ), 100, [&]( std::span<const uint8_t> aucFile ) {
        if ( Mireo_Cutscene* const pxRead = Load( aucFile ) )
            Play( *pxRead );
    } );
}
