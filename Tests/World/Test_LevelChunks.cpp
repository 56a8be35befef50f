/*
 * Builds level files chunk by chunk, loads them and checks the modules, links, start positions and
 * collision that result. The fixture's writer collects chunks until Load finishes the file, hands
 * it to the chunk loaders and begins a new one. What is loaded lives in static systems, so it
 * outlasts a Load until Unload clears it, and several tests use this to load a second file on top
 * of the first. Solidity is judged by a ray that starts in module 0, which makes the links of that
 * module visible in the result.
 */
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_LOS.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_Module_System.h"
#include "Support/Test_GameFolders.h"
#include "Support/Test_World.h"

using testing::ElementsAre;
using Modules = Mireo_Module_System;

namespace
{
// The helpers append chunks in the order of the calls, and that order matters to the loaders: a
// start position placed before its environment is not kept.
class LevelChunks : public testing::Test, public Test_GameFolders
{
protected:
    void TearDown() override { Unload(); }

    // Tests that load afresh in a loop call this themselves and TearDown calls it again, so it has
    // to work with nothing loaded.
    static void Unload()
    {
        Mireo_Env_System::Reset();
        Modules::Shutdown();
    }

    void Load( std::span<const uint8_t> aucFile )
    {
        m_xData.Write( "level", aucFile );
        Mireo_Chunk_Loaders::LoadFile( "level" );
    }
    void Load()
    {
        Load( m_xFile->Finish() );
        // A new writer lets the same test build another file; without it the finished one would be
        // carried on.
        m_xFile.emplace();
    }

    // A row of floors along x, each 10 long, with a box that reaches 5 above it.
    void AddEnvironment( int iNumModules, const char* szName = "Town" )
    {
        Mireo_CollisionMesh xMesh;
        // The fifth vertex belongs to no polygon. It only stretches the box to y = -5, and up is
        // towards negative y.
        xMesh.Create( { { { 0, 0, 0 }, { 10, 0, 0 }, { 10, 0, 10 }, { 0, 0, 10 }, { 0, -5, 0 } }, { { 0, 1, 2, 3 } }, {}, {} } );
        m_xFile->Begin( "EMOD", 6, 0, { iNumModules } ).String( szName );
        for ( int iModule = 0; iModule < iNumModules; ++iModule )
        {
            // After the position come the region, the required regions and the flags of the
            // module, then the mesh with its size in front.
            m_xFile->String( "module" ).Field( Mireo_Vector_3{ 10.0f * iModule, 0, 0 } ).U32( 0 ).U32( 1 ).U32( 0 );
            xMesh.Write( m_xFile->BeginSized().GetCursor() );
            m_xFile->EndSized();
        }
        m_xFile->End();
    }

    void AddLinks( const std::vector<std::vector<uint32_t>>& aauLinks, int iVersion = 1 )
    {
        m_xFile->Begin( "MLIN", iVersion, 0, { aauLinks.size() } );
        for ( std::vector<uint32_t> auLinks : aauLinks )
            m_xFile->GetCursor().CountedArray( auLinks );
        m_xFile->End();
    }

    // Writes an orientation row by row, then the position. The index exists from version 2 and the
    // value 77 from version 3, so uIndex has no effect in version 1.
    void AddStart( int iVersion, uint32_t uIndex, float fX )
    {
        m_xFile->Begin( "STPS", iVersion, 0, { 0, 0, 1.0f, 0, 1.0f, 0, -1.0f, 0, 0, fX, 2.0f, 3.0f } );
        if ( iVersion >= 2 )
            m_xFile->U32( uIndex );
        if ( iVersion >= 3 )
            m_xFile->U32( 77 );
        m_xFile->End();
    }

    // The ray starts 4 above the floor of module 0 and comes down at x = fX. For 15 it crosses
    // into module 1 at x = 10, still 2 above the floor. A floor in a module that is not linked to
    // module 0 is not seen.
    static bool SeesFloorAt( float fX )
    {
        return Mireo_LOS::TestStaticLOS( { { 5, -4, 5 }, Mireo_Vector_3{ fX - 5, 4, 0 }.Normalised() } ).m_bHitWorld;
    }

    std::optional<Mireo_ChunkWriter> m_xFile{ std::in_place };
};
}

TEST_F( LevelChunks, ALoadedLevelIsSolidAndKeepsItsValidLinks )
{
    AddEnvironment( 3 );
    // With three modules, link 3 is out of range. 0x10002 would turn into a valid 2 if it were cut
    // to 16 bits before the check, so it must be dropped at full width.
    AddLinks( { { 1, 3, 0x10002 }, {}, { 1, 0 } } );
    Load();
    EXPECT_TRUE( Modules::AreLinksLoaded() );
    EXPECT_THAT( Modules::GetModule( 0 ).m_ausLinks, ElementsAre( 1 ) );
    EXPECT_THAT( Modules::GetModule( 2 ).m_ausLinks, ElementsAre( 1, 0 ) );
    EXPECT_EQ( Modules::GetModuleCentre( 2 ), ( Mireo_Vector_3{ 25, -2.5f, 5 } ) );
    EXPECT_TRUE( SeesFloorAt( 15 ) );
    // The floor of module 2 is there, but module 0 links only to module 1.
    EXPECT_FALSE( SeesFloorAt( 25 ) );
}

TEST_F( LevelChunks, WithoutUsableLinksAllModulesCountAsLinked )
{
    const std::tuple<size_t, int, const char*> axCases[] = { { 2, 1, "Number of modules changed" },
                                                             { 3, 0, "Module linking format is out of date" },
                                                             { 3, 2, "Unknown version number" } };
    for ( const auto& [uLists, iVersion, szReport] : axCases )
    {
        AddEnvironment( 3 );
        // Each list holds just module 1. Had these links been kept, the floor at 25 would stay
        // unseen from module 0.
        AddLinks( std::vector( uLists, std::vector{ 1u } ), iVersion );
        Load();
        EXPECT_THAT( Test_TakeReports(), ElementsAre( testing::HasSubstr( szReport ) ) );
        EXPECT_TRUE( SeesFloorAt( 25 ) );
        Modules::UpdateNetworkVisibleModules( std::array{ Mireo_Vector_3{ 5, -1, 5 } } );
        EXPECT_TRUE( Modules::IsModuleVisibleToAnyCamera( 2 ) );
        Unload();
    }
}

TEST_F( LevelChunks, LinksMayComeFromAFileOfTheirOwn )
{
    AddEnvironment( 3 );
    Load();
    // An environment without links does not set up the modules, so not even the floor of module 0
    // is solid yet. CreateModules has to run before a file of links can be taken in.
    EXPECT_FALSE( SeesFloorAt( 6 ) );
    AddLinks( { { 1 }, {}, {} } );
    m_xData.Write( "links", m_xFile->Finish() );
    Modules::LoadModuleFile( "links" );
    EXPECT_REPORT( "Module system not initialised" );

    Modules::CreateModules();
    Modules::LoadModuleFile( "links" );
    EXPECT_TRUE( SeesFloorAt( 15 ) );
    EXPECT_FALSE( SeesFloorAt( 25 ) );
}

TEST_F( LevelChunks, OlderEnvironmentsHaveFewerFieldsAndNoMeshes )
{
    const struct
    {
        int m_iVersion;
        std::vector<uint32_t> m_auWords;
        // Versions 2 and 3 begin with nine words that are passed over. Where no required regions
        // are stored, the region gives a bit: region 35 gives bit 35 - 32 = 3, which is 8, and
        // region 0 gives 1. The last 0 of version 6 is the size of an absent mesh.
        uint32_t m_uRegion, m_uRequired, m_uFlags;
    } axCases[] = {
        { 2, { 9, 9, 9, 9, 9, 9, 9, 9, 9 }, 0, 1, 0 },
        { 3, { 9, 9, 9, 9, 9, 9, 9, 9, 9, 35 }, 35, 8, 0 },
        { 4, { 2, 6 }, 2, 6, 0 },
        { 5, { 0, 0, 2 }, 0, 1, 2 },
        { 6, { 1, 3, 0, 0 }, 1, 3, 0 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_iVersion );
        m_xFile->Begin( "EMOD", xCase.m_iVersion, 0, { 1 } ).String( "" ).String( "hall" ).Field( Mireo_Vector_3{ 1, 2, 3 } );
        m_xFile->Array( xCase.m_auWords ).End();
        Load();
        EXPECT_THAT( Test_TakeReports(),
                     ElementsAre( testing::HasSubstr( "No collision mesh for module. Re-export the level." ) ) );

        const Mireo_EnvModule& xRecord = Mireo_Env_System::GetEnvironment()->GetModuleRecord( 0 );
        EXPECT_EQ( std::tie( xRecord.m_uRegion, xRecord.m_uRequiredRegions, xRecord.m_uModuleFlags ),
                   std::tie( xCase.m_uRegion, xCase.m_uRequired, xCase.m_uFlags ) );
        EXPECT_EQ( Modules::GetModulePosition( 0 ), ( Mireo_Vector_3{ 1, 2, 3 } ) );
        Unload();
    }
}

TEST_F( LevelChunks, ASecondEnvironmentLeavesTheFirstAsItIs )
{
    AddEnvironment( 2 );
    AddLinks( { { 1 }, { 0 } } );
    Load();
    // Another name is refused outright, and the same name with another count is refused too.
    // "TOWN" matches "Town" because case is ignored, so it gets as far as the meshes, which are
    // already there.
    const std::tuple<int, const char*, const char*> axCases[] = { { 2, "Docks", "Mireo does not support multiple environments" },
                                                                  { 3, "Town", "Module count changed." },
                                                                  { 2, "TOWN", "Duplicate collision mesh for module 0." } };
    for ( const auto& [iNumModules, szName, szReport] : axCases )
    {
        AddEnvironment( iNumModules, szName );
        Load();
        EXPECT_REPORT( szReport );
        EXPECT_EQ( Modules::GetNumberOfModules(), 2 );
        // Nothing is unloaded between the cases, so this shows that the first links and meshes
        // still work.
        EXPECT_TRUE( SeesFloorAt( 15 ) );
    }
}

TEST_F( LevelChunks, StartPositionsComeInAnyOrder )
{
    AddStart( 3, 0, 1 );
    AddEnvironment( 1 );
    Load();
    EXPECT_REPORT( "Start position without an environment" );
    const Mireo_Env& xEnvironment = *Mireo_Env_System::GetEnvironment();
    // The start that came too early is gone, and an environment without any answers with this
    // default.
    EXPECT_EQ( xEnvironment.GetStartPosition( 0 ), ( Mireo_Vector_3{ 0, -0.2f, 0 } ) );

    AddStart( 1, 0, 10 );
    AddStart( 3, 3, 13 );
    // This index is refused; adding 1 to it for a count would wrap round to 0 in 32 bits.
    AddStart( 2, 0xFFFFFFFF, 99 );
    AddStart( 2, 1, 11 );
    Load();
    EXPECT_REPORT( "Too many start positions" );
    // The highest index kept is 3, hence four starts. Nothing filled number 2, which therefore has
    // the identity as its orientation.
    ASSERT_EQ( xEnvironment.GetNumberOfStartPositions(), 4 );
    EXPECT_EQ( xEnvironment.GetStartPosition( 0 ), ( Mireo_Vector_3{ 10, 2, 3 } ) );
    EXPECT_EQ( xEnvironment.GetStartPosition( 1 ).x, 11 );
    EXPECT_EQ( xEnvironment.GetStartOrientation( 2 ), MIREO_IDENTITY_3X3 );
    // The rows written were (0, 0, 1), (0, 1, 0) and (-1, 0, 0), so a swap of rows and columns
    // would give -1 here.
    EXPECT_EQ( xEnvironment.GetStartOrientation( 3 ).GetColumn( 2 ), ( Mireo_Vector_3{ 1, 0, 0 } ) );
    EXPECT_EQ( xEnvironment.GetStart( 3 ).m_uValue, 77u );
}

TEST_F( LevelChunks, ADamagedLevelCanBePlayedIn )
{
    AddEnvironment( 2 );
    AddLinks( { { 1 }, { 0 } } );
    AddStart( 3, 1, 5 );
    Test_Fuzz( m_xFile->Finish(), 200, [&]( std::span<const uint8_t> aucFile ) {
        Test_World xWorld;
        Load( aucFile );
        // Damage may have cost the file its links, in which case loading alone would not have set
        // up the modules.
        Modules::CreateModules();
        SeesFloorAt( 15 );
        const Mireo_Vector_3 xEye = { 5, -1, 5 };
        Modules::UpdateVisibleModules( &xEye );
        // He starts at 9.9 and walks towards the border at x = 10, where the floor of one module
        // gives way to the next.
        Mireo_Dynamic_Object& xMan = xWorld.AddSoldier( { 9.9f, 0, 5 } );
        xWorld.Walk( xMan, { 3, 0, 0 }, 0.05f );
        EXPECT_TRUE( xMan.GetPosition().IsFinite() );
    } );
}
