/*
 * Writes chunk files, loads them through the real loader and checks what reaches the skin,
 * animation and body part registries. WriteEverything builds a file with the chunk writers and
 * empties the registry, so that what is found later came from the file. Other cases spell out
 * chunks field by field, to cover older layouts and broken ones. Loaded data is then played or
 * queried, because a chunk may load and still pose wrongly. Reports matter as much as data: a
 * refused chunk must say why, once, and the chunks behind it must still load.
 */
#include "Animation/Mireo_Hierarchy_BodyPart_System.h"
#include "Animation/Test_AnimationFixture.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "ChunkSystem/Mireo_Chunk_Skins.h"
#include "Core/Mireo_NameTree.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "Support/Test_GameFolders.h"

using testing::ElementsAre;

namespace
{
using Registry = Mireo_Animation_System;
using BodyParts = Mireo_Hierarchy_BodyPart_System;
using Writer = Mireo_ChunkWriter;
using Words = std::array<uint32_t, 4>;
using Shorts = std::array<uint16_t, 4>;

constexpr uint32_t QUARTER_ABOUT_Z = 0xC0000000 | 724;
// Set in a chunk's flags, this makes the track table 16 bits per value, as in Shorts. Without it
// the table holds 32-bit values, as in Words.
constexpr uint32_t SHORT_TRACKS = 0x20;

// The triangle lies flat in the plane z = -1 and is double-sided, so a ray may meet it from either
// side.
std::unique_ptr<Mireo_CollisionMesh> MakeTriangle()
{
    auto pxMesh = std::make_unique<Mireo_CollisionMesh>();
    pxMesh->Create( { { { 0, -1, -1 }, { 0, 1, -1 }, { 2, 0, -1 } }, { { 0, 1, 2 } }, { MIREO_POLY_DOUBLE_SIDED }, {} } );
    return pxMesh;
}

class SkinChunks : public AnimationTest, public Test_GameFolders
{
protected:
    // Goes through a file on disk, so that opening and reading are covered as well. Each call
    // overwrites the file before it.
    void Load( std::span<const uint8_t> aucFile )
    {
        m_xData.Write( "people", aucFile );
        Mireo_Chunk_Loaders::LoadFile( "people" );
    }

    // Has every kind of chunk, with every optional part.
    std::vector<uint8_t> WriteEverything()
    {
        m_xChain.m_pxBoneCollisionMeshes.resize( 3 );
        m_xChain.m_pxBoneCollisionMeshes[1] = MakeTriangle();
        m_xChain.SetCollisionMesh( MakeTriangle() );
        m_xChain.AddLOD( "chain_far", 20 ).m_pxSections.resize( 2 );
        Mireo_Hierarchy& xMan = Test_AddHumanSkin( "man" );
        xMan.SetCollisionBox( { -1, 1, -2, 0, -1, 1 } );

        // The root offset has no bone of its own and travels as one more track behind those of the
        // bones. It runs from 0 to 4 along z, which gives 2 at half time.
        m_xBend.m_bHasRootOffsetBone = true;
        m_xBend.BoneAnims.push_back( { { { .m_fTime = 0 }, { .m_fTime = 1 } }, { { 0, 0, 0 }, { 0, 0, 4 } } } );
        m_xBend.m_puKeyFrames.clear();
        // The compressed keys have to be built after the extra track is added, or they would not
        // contain it.
        m_xBend.MakeCompressedKeyFrames();
        m_xBend.m_pxBoneLengths = { 0, 1, 1 };
        // The marker's flags, 8, hold from 0.25 to 0.5 of the animation. The load test reads them
        // at exactly 0.5, so the end counts as inside.
        m_xBend.m_pxMarkers = { { 8, 0.25f, 0.5f } };
        m_xBend.m_pxSoundEvents = { { 0.5f, 99 } };
        m_xBend.m_fMovementSpeed = 1.4f;
        m_xBend.m_fLoopStart = 0.25f;
        m_xBend.SetBoundingBox( &m_xChain.m_xBoundingBox );
        m_xRest.m_bAdditive = true;

        Writer xFile;
        Mireo_Chunk_Skins::WriteSkin( xFile, m_xChain );
        Mireo_Chunk_Skins::WriteSkin( xFile, xMan );
        // Key 2 comes before key 1 here, and the lookup by key must still work after loading.
        Mireo_Chunk_Skins::WriteSkinSounds( xFile, "chain", { { { 2, "scrape" }, { 1, "clink" } } } );
        Mireo_Chunk_Skins::WriteAnimation( xFile, m_xBend );
        Mireo_Chunk_Skins::WriteAnimation( xFile, m_xRest );
        Mireo_Chunk_Skins::WriteBodyParts(
            xFile, { { { { xMan.m_uNameHash }, { { 4, { Mireo_CalculateHashID( "arm" ) }, { { 1, { 7 } } } } } } } } );
        Mireo_NameTree xNames;
        int iHandle;
        xNames.Find( "deaths", true, iHandle );
        Mireo_Chunk_Skins::WriteDeathAnimFileNames( xFile, xNames );

        // The originals have to go before the file is loaded, since names already registered would
        // be refused. The fixture's references to these skins and animations must not be used
        // after this.
        Registry::Reset();
        return xFile.Finish();
    }
};

TEST_F( SkinChunks, WhatIsWrittenLoads )
{
    Load( WriteEverything() );

    const Mireo_Hierarchy* pxChain = Registry::FindSkin( "chain" );
    const Mireo_Hierarchy* pxMan = Registry::FindSkin( "man" );
    const Mireo_HierarchyAnim* pxBend = Registry::FindAnimationByName( "bend" );
    ASSERT_TRUE( pxChain && pxMan && pxBend );
    EXPECT_NE( pxChain->GetCollisionObject(), nullptr );
    EXPECT_EQ( pxChain->FindSound( 1 )->m_uSoundHash, Mireo_CalculateHashID( "clink" ) );
    EXPECT_STREQ( pxChain->SelectLOD( 100 )->GetName(), "chain_far" );
    EXPECT_EQ( pxChain->m_pxNextLOD->m_iNumberOfSections, 2 );
    // A level of detail hangs on its root skin only and takes no place in the registry.
    EXPECT_EQ( Registry::FindSkin( "chain_far" ), nullptr );
    EXPECT_TRUE( pxMan->IsSkinned() );
    // The man was given a collision box and no mesh, so he must come back with the box alone.
    EXPECT_EQ( pxMan->GetCollisionObject(), nullptr );
    EXPECT_EQ( pxMan->GetCollisionBox().MinY, -2 );
    // The collision box reaches up to -2, but the bounding box is kept apart from it and still
    // ends at the man's own height.
    EXPECT_NEAR( pxMan->m_xBoundingBox.MinY, -1.8f, 0.001f );

    EXPECT_TRUE( Registry::FindAnimationByName( "rest" )->m_bAdditive );
    EXPECT_EQ( pxBend->m_fMovementSpeed, 1.4f );
    EXPECT_EQ( pxBend->m_fLoopStart, 0.25f );
    EXPECT_EQ( pxBend->m_fRadius, pxChain->m_fRadius );
    EXPECT_EQ( pxBend->m_pxSoundEvents.at( 0 ).m_iKey, 99 );
    // The list holds the single value 7, so the random choice has one outcome.
    EXPECT_EQ( BodyParts::GetRandomValueForSkin( pxMan, "arm", 1 ), 7 );
    EXPECT_EQ( BodyParts::GetAnimationTree()->Find( "deaths" ), 0 );

    Mireo_Animation xObject( "chain" );
    Hold( xObject, "bend", 0.5f );
    EXPECT_THAT( Marker( xObject, "tip" ), IsAt( 2.414, 1.414, 0 ) );
    EXPECT_EQ( xObject.GetMarkerFlags(), 8u );
    Mireo_Vector_3 xRoot;
    ASSERT_TRUE( Mireo_Animation::GetRootOffset( xObject.m_xPrimary, &xRoot ) );
    EXPECT_THAT( xRoot, IsAt( 0, 0, 2 ) );

    // The middle bone's mesh lies well in front of its box.
    Mireo_LOS_OutputData xOutput;
    // Seen from bone 1, which is at (1, 0, 0) and turned 45 degrees, the ray passes at about
    // (0.42, 0), inside the triangle. It starts at z = -5 and meets the plane z = -1 after 4
    // units; a box reaching 0.1 forward would be met only after 4.9.
    EXPECT_TRUE( xObject.LOSTest( {}, MIREO_IDENTITY_3X3, { { 1.3f, 0.3f, -5 }, { 0, 0, 1 } }, xOutput ) );
    EXPECT_EQ( xOutput.m_iHitBoneID, 1 );
    EXPECT_NEAR( xOutput.m_fDistanceToIntersection, 4, 0.001f );
}

// Word for word, without the writers.
TEST_F( SkinChunks, OlderFormsLoad )
{
    // The skin has two bones, with the root at (0, -1, 0) and the arm one unit along x from it.
    // Position and rotation alternate per bone.
    Writer xFile;
    xFile.Begin( "HSKN", 2, 7, { 1, 2 } ).String( "old" ).Zeros( 160 ).I32( 0 ).I32( 0 );
    xFile.Field( Mireo_Vector_3{ 0, -1, 0 }, MIREO_IDENTITY_QUAT, Mireo_Vector_3{ 1, 0, 0 }, MIREO_IDENTITY_QUAT );
    xFile.String( "root" ).String( "arm" ).End();
    xFile.Begin( "HSBB" ).String( "old" ).U32( 2 ).Field( Mireo_AABB{}, 0, Mireo_AABB{ 0, 1, 0, 1, 0, 1 }, 1 ).End();
    xFile.Begin( "HMPT", 0, 0, { 1 } )
        .String( "old" )
        .Field( Mireo_Vector_3{ 1, 0, 0 }, MIREO_IDENTITY_3X3, 1 )
        .String( "tip" )
        .End();
    // A track is a rotation key count and first key, then an offset count and first offset. Bone 0
    // has no rotation keys, so its other values, which point past the data, must not matter and it
    // keeps the skin's pose.
    xFile.Begin( "HCAN", 2, 0, { 2, 3.0f, 0.0f, 0, 1, 1, 0 } ).String( "wave" ).Field( Words{ 0, 5, 5, 5 }, Words{ 1, 0, 1, 0 } );
    xFile.U32( QUARTER_ABOUT_Z ).U16( 0 ).Field( Mireo_Vector_3{ 2, 0, 0 } ).Float( 1.5f ).End();
    Load( xFile.Finish() );

    Mireo_Animation xObject( "old" );
    Hold( xObject, "wave" );
    // The animation moves the arm's offset from 1 to 2, which puts it at (2, -1, 0). The quarter
    // turn about z points the tip along +y, up to y = 0.
    EXPECT_THAT( Marker( xObject, "tip" ), IsAt( 2, 0, 0 ) );
    EXPECT_EQ( xObject.m_xPrimary.m_fDuration, 3 );
    // The 1.5 at the end of the chunk lies past the end of the animation and is held to 1.
    EXPECT_EQ( xObject.m_xPrimary.m_pxAnimation->m_fLoopStart, 1 );
}

// Leaves the chunk open after the name, so that the caller can add a body that is whole, short or
// wrong before calling End. A whole body has 4 bytes of parent and 28 of pose per bone.
Writer& BeginSkin( Writer& xFile, int iBones, int iVersion = 6, int iSections = 0 )
{
    return xFile.Begin( "HSKN", iVersion, 0, { iSections, iBones } ).String( "bad" );
}

// Describes one bone, iKeys rotation keys and one offset. The body that has to follow is 8 bytes
// of track, 6 for each key and 12 for the offset, so 20 bytes are complete when there are no keys.
Writer& BeginAnim( Writer& xFile, const char* szName, int iKeys, int iVersion = 0 )
{
    return xFile.Begin( "HCAN", iVersion, SHORT_TRACKS, { 1, 1.0f, 0.0f, 0, iKeys, 1, 0 } ).String( szName );
}

TEST_F( SkinChunks, ABrokenChunkIsReportedAndLeavesNothingBehind )
{
    // A skin with one bone and nothing else, as a target for chunks that add to a skin. What a
    // refused chunk left on it would show in the checks at the end.
    Mireo_Hierarchy& xBare = *Registry::AddSkin( std::make_unique<Mireo_Hierarchy>( "bare" ) );
    xBare.AddBone( MIREO_BONE_NONE, {} );

    // clang-format off
    const std::pair<const char*, void ( * )( Writer& )> axCases[] =
    {
        { "Unknown chunk version",        []( Writer& x ) { BeginSkin( x, 1, 7 ).I32( -1 ).Field( Mireo_BonePose{} ); } },
        { "has no bones",                 []( Writer& x ) { BeginSkin( x, 0 ); } },
        { "Fix this model",               []( Writer& x ) { BeginSkin( x, 33 ).Zeros( 33 * 32 ); } },
        { "bad parent",                   []( Writer& x ) { BeginSkin( x, 2 ).I32( -1 ).I32( 1 ).Zeros( 56 ); } },
        { "Damaged skin",                 []( Writer& x ) { BeginSkin( x, 2 ).I32( -1 ).I32( 0 ).Zeros( 55 ); } },
        { "Damaged skin",                 []( Writer& x ) { BeginSkin( x, 1 ).I32( -1 ).U32( 0x7FC00000 ).Zeros( 24 ); } },
        { "Damaged skin",                 []( Writer& x ) { BeginSkin( x, 1, 6, -1 ).Zeros( 32 ); } },
        { "Damaged name",                 []( Writer& x ) { x.Begin( "HSKN", 6, 0, { 0, 1 } ).U32( 0x61616161 ); } },
        { "pxRootSkin",                   []( Writer& x ) { x.Begin( "HSKL" ).String( "none" ).String( "far" ).Zeros( 8 ); } },
        { "Damaged level of detail",      []( Writer& x ) { x.Begin( "HSKL" ).String( "bare" ).String( "far" ).I32( -1 ); } },
        { "Unknown chunk version",        []( Writer& x ) { BeginAnim( x, "bad", 0, 5 ); } },
        { "Damaged anim",                 []( Writer& x ) { BeginAnim( x, "bad", 0x7FFFFFFF ).Zeros( 40 ); } },
        { "\"bend\" already loaded",      []( Writer& x ) { BeginAnim( x, "bend", 0 ).Zeros( 20 ); } },
        { "no longer supported",          []( Writer& x ) { x.Begin( "HANM" ).Zeros( 12 ); } },
        { "Couldn't find skin",           []( Writer& x ) { x.Begin( "HSBB" ).String( "none" ).U32( 1 ).Zeros( 28 ); } },
        { "already loaded or generated",  []( Writer& x ) { x.Begin( "HSBB" ).String( "chain" ).U32( 3 ).Zeros( 84 ); } },
        { "doesn't match bone count",     []( Writer& x ) { x.Begin( "HSBB" ).String( "bare" ).U32( 2 ).Zeros( 56 ); } },
        { "Damaged section boxes",        []( Writer& x ) { x.Begin( "HSBB" ).String( "bare" ).U32( 1 ).Zeros( 27 ); } },
        { "find skin for sounds",         []( Writer& x ) { x.Begin( "HSND", 0, 0, { 0 } ).String( "none" ); } },
        { "Damaged sounds",               []( Writer& x ) { x.Begin( "HSND", 0, 0, { -1 } ).String( "bare" ).Zeros( 8 ); } },
        { "already been allocated",       []( Writer& x ) { x.Begin( "HMPT", 0, 0, { 0 } ).String( "chain" ); } },
        { "on no bone",                   []( Writer& x ) { x.Begin( "HMPT", 0, 0, { 1 } ).String( "bare" ).Zeros( 48 ).I32( 1 ).String( "eye" ); } },
        { "== iSize",                     []( Writer& x ) { x.Begin( "HBPT" ).U32( 1 ).Zeros( 12 ); } },
        { "Damaged chunk \"DAFN\"",       []( Writer& x ) { x.Begin( "DAFN", 0, 0, { 2 } ).String( "one" ); } },
    };
    // clang-format on

    int iSkins = Registry::GetNumberOfSkins();
    // Each chunk has one fault, with the rest filled in where the loader would otherwise stumble
    // sooner. Two bones need 56 bytes of poses, so 55 is one short. A bone that names itself as
    // parent is refused because parents must come first. The huge key count would overflow 32 bits
    // when multiplied by the key size.
    for ( const auto& [szReport, pfnWrite] : axCases )
    {
        SCOPED_TRACE( szReport );
        Writer xFile;
        pfnWrite( xFile );
        // A good skin follows in the same file, to show that the loader finds the next chunk after
        // refusing one. The count serves as its name, which is new in each round because the count
        // grows.
        xFile.End().Begin( "HSKN", 6, 0, { 0, 1 } ).String( std::to_string( iSkins ) ).I32( -1 ).Field( Mireo_BonePose{} ).End();
        Load( xFile.Finish() );

        // Exactly one report may be raised, so a refused chunk must not set off further ones.
        EXPECT_THAT( Test_TakeReports(), ElementsAre( testing::HasSubstr( szReport ) ) );
        EXPECT_EQ( Registry::GetNumberOfSkins(), ++iSkins ) << "the skin behind it, and no other";
    }
    // Only the fixture's own two animations remain, so none of the refused ones was registered.
    EXPECT_EQ( Registry::GetNumberOfAnimations(), 2 );
    EXPECT_FALSE( xBare.HasSectionBoxes() || xBare.m_pxNextLOD || xBare.HasMarkerPoint( 0 ) || xBare.FindSound( 0 ) );
    EXPECT_TRUE( BodyParts::GetBodyPartSets().empty() );
    EXPECT_EQ( BodyParts::GetAnimationTree()->GetCount(), 0 );
}

TEST_F( SkinChunks, WhatBelongsToARefusedSkinIsSkippedInSilenceUntilTheReset )
{
    // The skin and its sounds are in separate files, so the refusal has to be remembered from one
    // load to the next.
    Writer xSkin, xSounds;
    BeginSkin( xSkin, 1, 7 ).End();
    Mireo_Chunk_Skins::WriteSkinSounds( xSounds, "bad", {} );
    const std::vector<uint8_t> aucSounds = xSounds.Finish();

    Load( xSkin.Finish() );
    Load( aucSounds );
    EXPECT_THAT( Test_TakeReports(), ElementsAre( testing::HasSubstr( "Unknown chunk version" ) ) );

    // The reset also forgets the refused names. The same sounds now belong to a skin nobody has
    // heard of, and that is reported.
    Registry::Reset();
    Load( aucSounds );
    EXPECT_REPORT( "find skin for sounds" );

    // A sound skin of the same name, from a later file, gets what is meant for it.
    Writer xBoth;
    // The first skin is refused for having no bones and the second, under the same name, is good.
    // Once that one is registered, the earlier refusal must no longer swallow its sounds.
    BeginSkin( xBoth, 0 ).End();
    BeginSkin( xBoth, 1 ).I32( -1 ).Field( Mireo_BonePose{} ).End();
    Mireo_Chunk_Skins::WriteSkinSounds( xBoth, "bad", { { { 1, "clink" } } } );
    Load( xBoth.Finish() );
    EXPECT_REPORT( "has no bones" );
    EXPECT_NE( Registry::FindSkin( "bad" )->FindSound( 1 ), nullptr );
}

TEST_F( SkinChunks, ATrackThatLeavesItsKeysDrivesNothing )
{
    int iRound = 0;
    // There are two rotation keys and one offset. The tracks fail in turn because keys 1 and 2 run
    // past the last key, offset 1 is past the only one, two offsets are claimed where one exists,
    // and no offset is given for two keys.
    for ( const Shorts& ausTrack : { Shorts{ 2, 1, 1, 0 }, Shorts{ 2, 0, 1, 1 }, Shorts{ 2, 0, 2, 0 }, Shorts{ 2, 0, 0, 0 } } )
    {
        // A new name for each round, as the registry would refuse a repeated one. The animation
        // itself still loads, with the track emptied.
        const std::string xName = std::to_string( ++iRound );
        Writer xFile;
        BeginAnim( xFile, xName.c_str(), 2 ).Field( ausTrack ).Zeros( 2 * 6 + 12 ).End();
        Load( xFile.Finish() );
        EXPECT_REPORT( "doesn't fit its keys" );
        EXPECT_EQ( Registry::FindAnimationByName( xName.c_str() )->m_pxCompressedBoneAnims.at( 0 ).m_uNumberOfKeyFrames, 0 );
    }
}

TEST_F( SkinChunks, BodyPartsAnswerByTheFirstMatch )
{
    const uint32_t uChain = m_xChain.m_uNameHash, uArm = Mireo_CalculateHashID( "arm" ), uLeg = Mireo_CalculateHashID( "leg" );
    Writer xFile;
    xFile.Begin( "HBPT" ).U32( 2 );
    xFile.Field( 1, 2, uChain ); // a set of two parts
    // Part 4 has one name and two lists. The list for key 1 holds 70 twice, so the random choice
    // is certain, and the list for key 2 is empty and must answer 0.
    xFile.Field( 4, 1, 2, uArm, /* lists */ 1, 2, 70, 70, 2, 0 );
    xFile.Field( 5, 2, 0, uArm, uLeg );
    xFile.Field( 1, 1, uChain, /* its part */ 6, 1, 0, uLeg ).End(); // another for the same skin
    xFile.Begin( "DAFN", 0, 0, { 1 } ).String( "deaths" ).End();
    Load( xFile.Finish() );

    // Part 5 is called "arm" as well, but part 4 comes first. In the same way "leg" gives 5 from
    // the first set and not 6 from the second.
    EXPECT_EQ( BodyParts::GetBodyPartId( uChain, "ARM" ), 4 );
    EXPECT_EQ( BodyParts::GetBodyPartIdForSkin( &m_xChain, "leg" ), 5 );
    EXPECT_EQ( BodyParts::GetBodyPartId( uChain + 1, "arm" ), -1 );
    EXPECT_EQ( BodyParts::GetRandomValue( uChain, "arm", 1 ), 70 );
    EXPECT_EQ( BodyParts::GetRandomValue( uChain, "arm", 2 ), 0 );
    EXPECT_EQ( BodyParts::GetRandomValue( uChain, "head", 1 ), 0 );

    // Its table replaces the first, and empties the names while they are being loaded.
    Writer xDeaths;
    // A table without sets still replaces the old one, which is why the arm is no longer found at
    // the end.
    xDeaths.Begin( "HBPT" ).U32( 0 ).End();
    m_xBend.SetName( "fall" );
    Mireo_Chunk_Skins::WriteAnimation( xDeaths, m_xBend );
    m_xData.Write( "deaths", xDeaths.Finish() );
    // Loading "deaths" clears the list of names that this call is working through, so the call
    // must not lean on the list while a file loads.
    BodyParts::LoadAnimationFiles();
    EXPECT_REPORT( "body part data already exists" );
    EXPECT_NE( Registry::FindAnimationByName( "fall" ), nullptr );
    EXPECT_EQ( BodyParts::GetBodyPartId( uChain, "arm" ), -1 );
}

TEST_F( SkinChunks, WhateverLoadsFromADamagedFileCanBePlayed )
{
    // Nothing is compared here: whatever survives loading only has to get through playing,
    // blending, stepping and ray tests. Both registries are emptied first, so that one damaged
    // file cannot affect the next.
    Test_Fuzz( WriteEverything(), 1000, [&]( std::span<const uint8_t> aucFile ) {
        Registry::Reset();
        BodyParts::Reset();
        Load( aucFile );

        for ( int iSkin = 0; iSkin < Registry::GetNumberOfSkins(); ++iSkin )
        {
            // The child is a copy with the same skin. It is attached at a marker that a damaged
            // file may not have delivered.
            Mireo_Animation xObject( Registry::GetSkin( iSkin )->m_uNameHash ), xChild( xObject );
            xObject.AttachChildAtMarker( &xChild, "tip", false );
            for ( int iAnim = 0; iAnim < Registry::GetNumberOfAnimations(); ++iAnim )
            {
                const uint32_t uAnim = Registry::GetAnimation( iAnim )->m_uNameHash;
                xObject.PlayPrimaryFromTime( uAnim, 0, 1, MireoAnimationFlag_Loop | MireoAnimationFlag_Tween, 0.5f );
                xObject.AddAnimationWithWeight( uAnim, 0.5f, MireoAnimationFlag_Backwards );
                for ( int iFrame = 0; iFrame < 2; ++iFrame )
                    Step( xObject, 0.4f );

                Mireo_Vector_3 xVelocity;
                Mireo_Animation::GetVelocity( xObject.m_xPrimary, &xVelocity );
            }
            Mireo_LOS_OutputData xOutput;
            xObject.LOSTest( {}, MIREO_IDENTITY_3X3, { { 1.3f, 0, -5 }, { 0, 0, 1 } }, xOutput );
        }
    } );
}
}
