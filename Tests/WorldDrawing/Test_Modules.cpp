/*
 * Draws small levels made of flat walls and compares single pixels with colours worked out by
 * hand. A test sets up its modules, loads a file made by MakeWalls with one wall for each module
 * in order, and DrawLevel gives the picture, in which At finds the pixel of a point in the world.
 * Where programs are counted, WarmUp comes first and the count must not rise afterwards, so that
 * nothing has to be built in the middle of play. Lamps, cameras and materials can be changed
 * between two pictures without loading the level again.
 */
#include "WorldDrawing/Test_Stage.h"

#include "SpecialFX/Mireo_Weather_System.h"

namespace
{
// Alpha, red, green, blue. The three colours differ, so a swapped channel shows.
constexpr uint32_t BRICK = 0xFF804020;
using Modules = Test_Stage;

constexpr Mireo_Vector_3 ON_WALL = { 0, 0, 5 };
// Seen along z, this covers the middle of the wall at 5 but leaves its sides free, so one picture
// shows both.
constexpr Mireo_AABB NEARER = { -2, 2, -2, 2, 4, 4 };
}

TEST_F( Modules, EachKindOfMaterialGivesItsColour )
{
    // Grey 0x80 is neutral where a texture is multiplied and doubled, so 0x40 halves a colour and
    // 0xC0 makes it half as bright again. That tells these textures apart in the results.
    LoadTexture( "\\graphics\\graphicnovel\\detail.dds", { 0xFF404040 } );
    LoadTexture( "\\graphics\\graphicnovel\\rock.dds", { 0xFF404040 } );
    LoadTexture( "\\graphics\\specialfx\\splash.bmp", { 0xFFC0C0C0 } );
    LoadTexture( "  \\graphics\\specialfx\\spheremap1.bmp", { 0xFF00FF80 } );
    BuildModules( 2 );
    Mireo_Photon& xBlackLamp = AddLamp( {}, 0, {} ); // where it reaches, even plain strips go through all passes

    constexpr uint32_t DETAIL = MIREO_MATERIAL_FLAG_DETAIL, SPLASH = MIREO_MATERIAL_FLAG_RAIN_SPLASH;
    const struct
    {
        const char* m_szWhat;
        uint32_t m_uFlags, m_uTexel, m_uVertexColour;
        bool m_bRaining;
        uint32_t m_uExpected; // before a wall of 0x202020
    } axCases[] = {
        { "plain", 0, BRICK, 0xFF808080, false, BRICK },
        { "baked light", 0, BRICK, 0xFF40FF80, false, 0xFF408020 },
        { "fading vertices", 0, BRICK, 0x80E0E0E0, false, BRICK },
        { "clear vertices", 0, BRICK, 0x08808080, false, 0xFF202020 },
        { "detail", DETAIL | SPLASH, BRICK, 0xFF808080, false, 0xFF402010 },
        { "splashes", DETAIL | SPLASH, BRICK, 0xFF808080, true, 0xFFC06030 },
        { "rock", MIREO_MATERIAL_FLAG_ROUGH, 0x80804020, 0xFF808080, false, 0xFFA06040 },
        { "rain on what doesn't splash", 0, BRICK, 0xFF808080, true, BRICK },
        { "self-lit", MIREO_MATERIAL_FLAG_SELF_LIT, BRICK, 0xFF404040, false, 0xFFC06030 },
        { "sphere map", MIREO_MATERIAL_FLAG_SPHERE_MAP, BRICK, 0xFF808080, false, 0xFF004010 },
        { "translucent", MIREO_MATERIAL_FLAG_TRANSLUCENT, 0x80804020, 0xFFE0E0E0, false, BRICK },
        { "cut out", MIREO_MATERIAL_FLAG_TRANSLUCENT | MIREO_MATERIAL_FLAG_CUT_OUT, 0x80804020, 0xFF808080, false, BRICK },
        { "a hole", MIREO_MATERIAL_FLAG_TRANSLUCENT, 0x00804020, 0xFF808080, false, 0xFF202020 },
        { "water", MIREO_MATERIAL_FLAG_WATER, 0x800000E0, 0xFF000000, false, 0xFF101080 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_szWhat );
        const Wall xBehind = { .m_uColour = 0xFF202020 };
        const Wall xTested = { NEARER, AddMaterial( { xCase.m_uTexel }, xCase.m_uFlags ), xCase.m_uVertexColour };

        // Water shows what is behind it even when its module comes first.
        LoadChunks( xCase.m_uFlags == MIREO_MATERIAL_FLAG_WATER ? MakeWalls( { xTested, xBehind } )
                                                                : MakeWalls( { xBehind, xTested } ) );
        Mireo_PlatformRender::WarmUp();
        const uint64_t uPrograms = CountPrograms();

        // This is static; the last case leaves it false for the tests that follow.
        Mireo_Weather_System::s_bRaining = xCase.m_bRaining;
        // First the lamp reaches nothing, then both walls. As it is black, the colours have to be
        // the same either way.
        for ( const float fRange : { 0.0f, 10.0f } )
        {
            xBlackLamp.m_fRange = fRange;
            const Test_Picture xPicture = DrawLevel();
            EXPECT_THAT( At( xPicture, ON_WALL ), Test_IsColour( xCase.m_uExpected ) );
            EXPECT_THAT( At( xPicture, { 3.5f, 0, 5 } ), Test_IsColour( 0xFF202020 ) );
        }
        EXPECT_EQ( CountPrograms(), uPrograms );
    }
}

TEST_F( Modules, LeavesMakeWayForACamerasView )
{
    constexpr uint32_t BEHIND = 0xFF202020;
    // On the nearer wall, but just outside the radius that is cleared around the line of sight.
    constexpr Mireo_Vector_3 BESIDE_VIEW = { D3D_CLEAR_RADIUS + 0.2f, 0, 4 };
    BuildModules( 2 );
    // The plus turns the first flag into a number, so that both entries have the same type.
    for ( const uint32_t uFlags :
          { +MIREO_MATERIAL_FLAG_TRANSLUCENT, MIREO_MATERIAL_FLAG_TRANSLUCENT | MIREO_MATERIAL_FLAG_CUT_OUT } )
    {
        const bool bLeaves = uFlags & MIREO_MATERIAL_FLAG_CUT_OUT;
        LoadChunks( MakeWalls( { { .m_uColour = BEHIND }, { NEARER, AddMaterial( { BRICK }, uFlags ) } } ) );
        Mireo_PlatformRender::WarmUp();
        const uint64_t uPrograms = CountPrograms();
        for ( const float fReach : { 0.0f, 2.0f, 4.5f } )
        {
            SCOPED_TRACE( fReach );
            Mireo_Camera::SetClearReach( fReach );
            const Test_Picture xPicture = DrawLevel();
            // The wall is 4 away, so a reach of 2 ends before it and 4.5 goes beyond. Without the
            // cut-out flag it stays whatever the reach.
            EXPECT_THAT( At( xPicture, ON_WALL ), Test_IsColour( bLeaves && fReach > 4 ? BEHIND : BRICK ) );
            EXPECT_THAT( At( xPicture, BESIDE_VIEW ), Test_IsColour( BRICK ) );
        }
        EXPECT_EQ( CountPrograms(), uPrograms );
    }
}

TEST_F( Modules, TheDetailTextureRepeats32Times )
{
    // Half the texture is black and half is neutral grey, so the brick is either gone or
    // unchanged.
    LoadTexture( "\\graphics\\graphicnovel\\detail.dds", { 0xFF000000, 0xFF000000, 0xFF808080, 0xFF808080 }, 4 );
    BuildModules( 1 );
    constexpr float REPEAT = 2; // metres
    // The wall is 64 metres wide, and 32 repeats make 2 metres each.
    LoadChunks( MakeWalls( { { { 0, 32 * REPEAT, -3, 3, 5, 5 }, AddMaterial( { BRICK }, MIREO_MATERIAL_FLAG_DETAIL ) } } ) );
    const Test_Picture xPicture = DrawLevel();
    for ( const float fStart : { 0.0f, REPEAT } )
    {
        // The points are in the middle of each half, 0.5 and 1.5 metres into a repeat, away from
        // the blurred edge between them. The second round shows that the pattern comes again.
        EXPECT_THAT( At( xPicture, { fStart + 0.25f * REPEAT, 0, 5 } ), Test_IsColour( 0xFF000000 ) );
        EXPECT_THAT( At( xPicture, { fStart + 0.75f * REPEAT, 0, 5 } ), Test_IsColour( BRICK ) );
    }
}

TEST_F( Modules, AWireIsSeenHoweverThinItIs )
{
    BuildModules( 2 );
    constexpr uint32_t BEHIND = 0xFF202020;
    constexpr float HEIGHT = 0.013f; // metres: on its 2 mm lies no pixel's centre
    // The same strip is drawn twice: as an ordinary surface it falls between the pixels and is
    // lost, and with the flag it must be there along its whole length.
    for ( const uint32_t uFlags : { 0u, +MIREO_MATERIAL_FLAG_WIRE } )
    {
        const Wall xThin = { { -2, 2, HEIGHT, HEIGHT + 0.002f, 4, 4 }, AddMaterial( { BRICK }, uFlags ) };
        LoadChunks( MakeWalls( { { .m_uColour = BEHIND }, xThin } ) );
        const Test_Picture xPicture = DrawLevel();
        for ( const float fX : { -1.7f, -0.6f, 0.5f, 1.6f } )
            EXPECT_THAT( At( xPicture, { fX, HEIGHT, 4 } ), Test_IsColour( uFlags ? BRICK : BEHIND ) );
    }
}

TEST_F( Modules, WaterMoves )
{
    BuildModules( 1 );
    LoadChunks( MakeWalls( { { .m_iMaterial = AddMaterial( { RED, RED, GREEN, GREEN }, MIREO_MATERIAL_FLAG_WATER ) } } ) );
    // Time moves on in Step, so one goes before each picture.
    Step();
    const Test_Picture xBefore = DrawLevel();
    for ( int iFrame = 0; iFrame < 10; ++iFrame )
        Step(), DrawLevel();
    EXPECT_NE( DrawLevel().m_auPixels, xBefore.m_auPixels );
}

TEST_F( Modules, ALampLightsWhatIsNearAndNothingBeyondItsRange )
{
    BuildModules( 1 );
    // Neutral grey under vertices of 0x20 gives 0x202020 without a lamp.
    LoadChunks( MakeWalls( { { .m_iMaterial = AddMaterial( { 0xFF808080 } ), .m_uColour = 0xFF202020 } } ) );
    Mireo_PlatformRender::WarmUp();
    const uint64_t uPrograms = CountPrograms();
    DrawLevel();
    // Taken before there is a lamp, as the measure for the lit pictures below.
    const uint32_t uUnlitTriangles = Mireo_PlatformRender::GetNumberOfTrianglesDrawn();

    // From anywhere along the wall, and seen from anywhere, it lights the same patch.
    Mireo_Camera::SetPosition( { 0.5f, -0.5f, -1 } );
    Mireo_Camera::SetOrientation( Mireo_Euler_3{ 0.1f, -0.1f, 0 } );
    Mireo_Photon& xLamp = AddLamp( {}, 1.2f, { 1, 0, 0 } );
    for ( const float fX : { -2.5f, -1.44f, 0.0f, 1.12f, 2.5f } )
    {
        // The lamp is 0.2 in front of the wall. A change to it shows in the next picture.
        xLamp.m_xPosition = { fX, 1, 4.8f };
        const Test_Picture xPicture = DrawLevel();
        // Alpha is full in both, so the comparison of whole numbers is decided by red first.
        EXPECT_GT( At( xPicture, { fX, 1, 5 } ), 0xFF882020 );
        for ( const Mireo_Vector_3& xAside : { Mireo_Vector_3{ 1, 0, 0 }, { -1, 0, 0 }, { 0, 1, 0 }, { 0, -1, 0 } } )
        {
            EXPECT_GT( At( xPicture, Mireo_Vector_3{ fX, 1, 5 } + xAside * 0.4f ), 0xFF382020 );
            // 1.3 is beyond the range of 1.2, so the colour must be exactly the unlit one; the
            // tolerance is 0.
            EXPECT_THAT( At( xPicture, Mireo_Vector_3{ fX, 1, 5 } + xAside * 1.3f ), Test_IsColour( 0xFF202020, 0 ) );
        }
        // The light takes only part of the wall.
        EXPECT_LT( Mireo_PlatformRender::GetNumberOfTrianglesDrawn(), 3 * uUnlitTriangles );
    }
    EXPECT_EQ( CountPrograms(), uPrograms );

    // Half its light reaches even what faces away.
    xLamp.m_xColour = { 0.5f, 0, 0 };
    // Against such a range the distance hardly weakens the light, so the results can be worked
    // out: from the front half a red adds 0x80 to the 0x20, from behind 0x40.
    xLamp.m_fRange = 5000;
    xLamp.m_xPosition = { 0, 0, 50 };
    EXPECT_THAT( At( DrawLevel(), ON_WALL ), Test_IsColour( 0xFF602020, 4 ) );
    xLamp.m_xPosition.z = -40;
    EXPECT_THAT( At( DrawLevel(), ON_WALL ), Test_IsColour( 0xFFA02020, 4 ) );

    // The wall is now 45 from the lamp, far out of range, and must not cost a pass.
    xLamp.m_fRange = 10;
    DrawLevel();
    EXPECT_EQ( Mireo_PlatformRender::GetModuleStatistics().m_uPhotonPasses, 0u );
}

TEST_F( Modules, OnlyWhatACameraSeesIsDrawnForIt )
{
    // Module 1 is linked but far to the side; module 2 is straight ahead but not linked. Its green
    // wall is the nearest, so red in the middle proves that it was left out.
    AddFloor( -10, 10, -10, 10, 3 ).LinkTo( { 1 } );
    BeginModule().AddFloor( 20, 30, -10, 10, 3 ).BeginModule().AddFloor( -5, 5, 11, 20, 3 ).Build();
    LoadChunks( MakeWalls( { { .m_uColour = RED }, { { 20, 30, -3, 3, 5, 5 } }, { NEARER, MIREO_MATERIAL_NONE, GREEN } } ) );
    EXPECT_EQ( At( DrawLevel(), ON_WALL ), RED );
    EXPECT_EQ( Mireo_PlatformRender::GetModuleStatistics().m_uModules, 1u ); // one is out of view, one not linked

    UseCameras( 2 );
    Test_Picture xPicture = DrawLevel();
    EXPECT_EQ( std::pair( At( xPicture, ON_WALL, 0 ), At( xPicture, ON_WALL, 1 ) ), std::pair( RED, RED ) );
    Mireo_Camera::SetCurrentCamera( 1 );
    Mireo_Camera::SetActive( false );
    xPicture = DrawLevel();
    // The part of the screen that belongs to the inactive camera stays black.
    EXPECT_EQ( std::pair( At( xPicture, ON_WALL, 0 ), At( xPicture, ON_WALL, 1 ) ), std::pair( RED, TEST_BLACK ) );
}

TEST_F( Modules, ASurfaceScrollsOnceAFrameHoweverManyCamerasThereAre )
{
    BuildModules( 1 );
    LoadChunks( MakeWalls( { { .m_iMaterial = AddMaterial( { RED, RED, GREEN, GREEN }, MIREO_MATERIAL_FLAG_SCROLLING ) } } ) );
    UseCameras( 2 );
    m_iFramesPerSecond = 6; // ten frames move it by half a texture
    Step();
    Step();
    const Test_Picture xBefore = DrawLevel();
    // Nine pictures here and one after the loop make the ten frames.
    for ( int iFrame = 1; iFrame < 10; ++iFrame )
        DrawLevel();
    const Test_Picture xAfter = DrawLevel();
    // Half a texture is 4 metres on this wall. If both cameras moved it, it would have gone round
    // once and look as before.
    for ( const float fX : { -3.0f, -2.0f, -1.0f } )
        EXPECT_THAT( At( xAfter, { fX, 0, 5 } ), Test_IsColour( At( xBefore, { fX + 4, 0, 5 } ), 8 ) );
    EXPECT_NE( xAfter.m_auPixels, xBefore.m_auPixels );
}

TEST_F( Modules, GeometryThatReachesOutsideItsTablesIsLeftOutAndTheRestDrawn )
{
    BuildModules( 2 );
    const std::vector<uint8_t> aucSound = MakeWalls( { { .m_uColour = RED }, { NEARER, MIREO_MATERIAL_NONE, GREEN } } );
    // A module's entry has three words and a strip has five, as the last test writes them. So the
    // second entry is 12 bytes into the tables, and the second strip comes after both entries and
    // one strip of 20.
    constexpr size_t uTABLES = 8 + 28 + 12 + 12, uENTRY = uTABLES + 12, uSTRIP = uTABLES + 24 + 20; // of the second module
    const struct
    {
        size_t m_uOffset;
        uint32_t m_uWord;
        const char* m_szReport;
    } axCases[] = {
        { uENTRY, 2, "not in the file" },
        { uENTRY + 4, 0xFFFFFFFF, "not in the file" },
        { uENTRY + 8, 2, "not in the file" },
        { uSTRIP, 0xFFFFFFFF, "indices out" },
        { uSTRIP + 4, 1, "indices out" },
        { uSTRIP + 12, 0xFFFFFFFF, "vertices out" },
        { aucSound.size() - 8, 202, "names no vertex" },
    };
    for ( const auto& xCase : axCases )
    {
        std::vector<uint8_t> aucFile = aucSound;
        // One word of a sound file is overwritten. It is copied bytewise, as the offset needn't be
        // aligned for a whole word.
        std::memcpy( &aucFile[xCase.m_uOffset], &xCase.m_uWord, sizeof( xCase.m_uWord ) );
        LoadChunks( aucFile );
        EXPECT_REPORT( xCase.m_szReport );
        // The first module isn't touched, so its wall must still appear.
        EXPECT_EQ( At( DrawLevel(), ON_WALL ), RED ) << xCase.m_szReport;
        // The fault is reported when the file is loaded; drawing afterwards must be quiet.
        EXPECT_NO_REPORTS();
    }

    // This file has one module where the level has two. The number that is missing is reported,
    // and the other wall is drawn.
    LoadChunks( MakeWalls( { { .m_uColour = RED } } ) );
    EXPECT_EQ( At( DrawLevel(), ON_WALL ), RED );
    EXPECT_REPORT( "Module number is out of bounds" );

    // With a lamp on the wall, the altered files go through the passes for light as well.
    AddLamp( ON_WALL, 2, { 1, 1, 1 } );
    // There is no colour to compare here: the files pass if loading and drawing get through them.
    Test_Fuzz( aucSound, 150, [&]( auto aucFile ) {
        LoadChunks( aucFile );
        DrawLevel();
    } );
}

TEST_F( Modules, ASmallFileCannotAskForEndlessWork )
{
    constexpr int iCOUNT = 2000;
    Mireo_ChunkWriter xFile;
    BeginGeometry( xFile, MireoPlatformResource_Modules ).Field( iCOUNT, iCOUNT, 1 );
    for ( int iModule = 0; iModule < iCOUNT; ++iModule )
        xFile.Field( iCOUNT, 0, 0 );
    for ( int iStrip = 0; iStrip < iCOUNT; ++iStrip )
        xFile.Field( iCOUNT - 2, 0, MIREO_MATERIAL_NONE, 0, 1 );
    LoadChunks( xFile.Field( 1, iCOUNT ).Zeros( 36 + 2 * iCOUNT ).End().Finish() );
    EXPECT_REPORT( "more geometry than the file holds" );
}
