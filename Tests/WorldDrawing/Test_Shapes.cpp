/*
 * Loads boards from chunks and checks how they are drawn, lit, shadowed, hidden, swapped for
 * simpler ones and hit by rays. A board comes in two parts under one hash ID: WriteShape gives the
 * solid shape and WriteStrip the visible strip, and AddBoard loads both and places an instance.
 * The tests draw it over the level and read single pixels, or count draw calls where only being
 * drawn matters. Shapes, strips and lights sit in static tables, so IDs chosen by hand must differ
 * from those of AddBoard, which start at 1.
 */
#include "WorldDrawing/Test_Stage.h"

#include "Core/Mireo_HashID.h"
#include "Entity/Object/Mireo_ClientEntity_Fragment.h"
#include "Rendering/Mireo_PlatformRenderObject.h"
#include "Rendering/Mireo_Platform_ShapeRenderData.h"
#include "Rendering/Mireo_RenderStates.h"
#include "Rendering/Mireo_SortedRender.h"
#include "Shapes/Mireo_ShapeInstance.h"
#include "Support/Test_Bodies.h"

#include <deque>

namespace
{
constexpr Mireo_Vector_3 PLACE = { 0, 0, 4 };
constexpr Mireo_AABB BOARD = { -1, 1, -1, 1, -1, 1 }; // it leans back, so that it has a shadow
constexpr uint32_t BROWN = 0xFF804020;
constexpr int16_t OWN_MATERIAL = 1234;

class Shapes : public Test_Stage
{
protected:
    Shapes()
    {
        // With ambient light of one half a texel keeps its own colour, as light counts double:
        // 0x80 * 2 * 0.5 = 0x80. The colours expected below rest on this.
        Mireo_Lighting_System::SetAmbientColour( { 0.5f, 0.5f, 0.5f } );
        Mireo_Direct3D::SetObjectShadows( 1 );
    }
    ~Shapes() override { Mireo_Direct3D::SetObjectShadows( m_iEarlierShadows ); }

    static void WriteShape( Mireo_ChunkWriter& xFile, uint32_t uHashID, float fSize = 1 )
    {
        std::vector<Mireo_Vector_3> axCorners = { { -1, -1, 1 }, { -1, 1, -1 }, { 1, 1, -1 }, { 1, -1, 1 } };
        for ( Mireo_Vector_3& xCorner : axCorners )
            xCorner *= fSize;
        Mireo_CollisionMesh xMesh;
        xMesh.Create( { axCorners, { { 0, 1, 2, 3 } }, {}, { OWN_MATERIAL } } );
        xFile.Begin( "SHAP" ).Field( uHashID, 0xF );
        xMesh.Write( xFile.GetCursor() );
        xFile.Zeros( Mireo_Platform_ShapeRenderData::DATA_SIZE ).U32( uHashID + 1000 );
        xMesh.Write( xFile.GetCursor() );
        xFile.End();
    }

    static void WriteStrip( Mireo_ChunkWriter& xFile, uint32_t uHashID, int iMaterial, int iSwitchDistance = 0,
                            uint32_t uLower = 0 )
    {
        // One slice gives two edges of two vertices, hence 4 vertices, 4 indices and 2 triangles.
        // A uLower of 0 names no simpler strip; another value must belong to a strip that is
        // loaded already.
        BeginGeometry( xFile, MireoPlatformResource_Object ).Field( uHashID, 2, 4, 4, iMaterial );
        WriteSheet( BOARD, 1, [&]( const Mireo_Vector_3& xPosition, const Mireo_Vector_2& xUV ) {
            xFile.Field( xPosition, Mireo_Vector_3{ 0, 0, -1 }, xUV );
        } );
        xFile.U16( 0 ).U16( 1 ).U16( 2 ).U16( 3 ).Field( iSwitchDistance, uLower ).End();
    }

    // A new shape each time, at PLACE.
    Mireo_ShapeInstance& AddBoard( uint32_t uTexel, uint32_t uMaterialFlags = 0 )
    {
        const auto uHashID = static_cast<uint32_t>( m_axBoards.size() + 1 );
        Mireo_ChunkWriter xFile;
        WriteShape( xFile, uHashID );
        WriteStrip( xFile, uHashID, AddMaterial( { uTexel }, uMaterialFlags ) );
        LoadChunks( xFile.Finish() );
        m_axBoards.emplace_back( uHashID ).SetPositionAndOrientation( PLACE, MIREO_IDENTITY_3X3 );
        return m_axBoards.back();
    }

    static Test_Picture Draw( Mireo_ShapeInstance& xInstance )
    {
        return DrawLevel( [&] { xInstance.Render(); } );
    }

private:
    // A deque, because AddBoard hands out references, and these stay valid when another board is
    // added at the end.
    std::deque<Mireo_ShapeInstance> m_axBoards;
    // Member initialisers run before the constructor's body, so this catches the setting before it
    // is changed there.
    int m_iEarlierShadows = Mireo_Direct3D::GetObjectShadows();
};
}

TEST_F( Shapes, EachKindOfMaterialGivesItsColour )
{
    BuildModules( 1 );
    LoadChunks( MakeWalls( { { { -9, 9, -9, 9, 9, 9 }, MIREO_MATERIAL_NONE, 0xFF202020 } } ) );
    // The wall behind is 0x202020. An alpha of 0.5 gives 0x80 / 2 + 0x20 / 2 = 0x50 in red, even
    // for an additive material, while the additive row gives 0x80 + 0x20 = 0xA0. A self-lit texel
    // adds its own colour by its alpha, 0x80 * 1.5 = 0xC0. Cut-out texels are drawn whole or not
    // at all, and a plain material ignores the texel's alpha.
    const struct
    {
        const char* m_szWhat;
        uint32_t m_uFlags, m_uTextureFlags, m_uTexel;
        float m_fAlpha;
        uint32_t m_uExpected;
    } axCases[] = {
        { "plain", 0, 0, 0x00804020, 1, BROWN },
        { "fading", MIREO_MATERIAL_FLAG_ADDITIVE, 0, BROWN, 0.5f, 0xFF503020 },
        { "self-lit", MIREO_MATERIAL_FLAG_SELF_LIT, 0, 0x80804020, 1, 0xFFC06030 },
        { "cut out", MIREO_MATERIAL_FLAG_TRANSLUCENT, 0, 0x80804020, 1, BROWN },
        { "a hole", MIREO_MATERIAL_FLAG_TRANSLUCENT, 0, 0x08804020, 1, 0xFF202020 },
        { "blended", MIREO_MATERIAL_FLAG_TRANSLUCENT, MIREO_TEXTURE_FLAG_ALPHA_BLENDED, 0x80804020, 1, 0xFF503020 },
        { "additive", MIREO_MATERIAL_FLAG_ADDITIVE, 0, BROWN, 1, 0xFFA06040 },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_szWhat );
        Mireo_ShapeInstance& xBoard = AddBoard( xCase.m_uTexel, xCase.m_uFlags );
        Mireo_TextureManagement::SetTextureFlags( xBoard.GetTextureID(), xCase.m_uTextureFlags );
        Mireo_PlatformRender::WarmUp();
        // Counted after warming up and before drawing, so that a program built only when a board
        // is first drawn shows as a difference.
        const uint64_t uPrograms = CountPrograms();

        xBoard.m_fAlpha = xCase.m_fAlpha;
        // The board leans back, so at y = -0.3 its surface is at z = 4 + 0.3.
        EXPECT_THAT( At( Draw( xBoard ), { 0, -0.3f, 4.3f } ), Test_IsColour( xCase.m_uExpected ) );
        EXPECT_TRUE( Mireo_RenderStates::GetDepthWrite() );
        EXPECT_EQ( CountPrograms(), uPrograms );
    }
}

TEST_F( Shapes, LampsAmbientLightAndDarknessAllShow )
{
    Mireo_ShapeInstance& xBoard = AddBoard( GREY );
    xBoard.SetFlag( Mireo_ShapeInstance::FLAG_NO_SHADOW, true );
    xBoard.EnableLightingRecord( true );
    xBoard.SetAmbientColour( 0x000040 );
    // At a distance of 2 and a range of 4 the red lamp has half its strength, 0x80 * 2 * 0.5 =
    // 0x80. The blue ambient light of 0x40 is a quarter and gives 0x80 * 2 * 0.25 = 0x40.
    AddLamp( { 0, 0, 2 }, 4, { 1, 0, 0 } );
    AddLamp( { 0, 0, 6 }, 4, { 0, 1, 0 } ); // behind it
    EXPECT_THAT( At( Draw( xBoard ), PLACE ), Test_IsColour( 0xFF800040 ) );

    // Turned by 60 degrees the board gets cos 60 = 0.5 of the lamp, so red falls from 0x80 to
    // 0x40, while the ambient blue stays.
    const Mireo_Matrix_3x3 xHalfAway = Mireo_Euler_3{ 0, Mireo_Maths::DegToRad( 60 ), 0 }.ToMatrix();
    xBoard.SetPositionAndOrientation( PLACE, xHalfAway );
    EXPECT_THAT( At( Draw( xBoard ), PLACE ), Test_IsColour( 0xFF400040 ) );

    Mireo_Lighting_System::AddLight()->Store(
        { .m_xPosition = PLACE, .m_fDarkness = 0.75f, .m_uFlags = Mireo_Light::FLAG_MAKES_PHOTON | Mireo_Light::FLAG_DARK } );
    Mireo_Lighting_System::BuildStaticPhotons();
    xBoard.UseSceneAmbient();
    // A darkness of 0.75 leaves a quarter of the scene's ambient light, 0x80 / 4 = 0x20. The lamp
    // is not dimmed, so its 0x40 comes on top and makes red 0x60.
    EXPECT_THAT( At( Draw( xBoard ), PLACE ), Test_IsColour( 0xFF602020 ) );

    // The green lamp is now in front of the board, but its reach ends at z = 6 + 4 = 10. PLACE
    // still names the right pixel, as it lies on the same line of sight.
    xBoard.SetPositionAndOrientation( { 0, 0, 12 }, MIREO_IDENTITY_3X3 );
    EXPECT_THAT( At( Draw( xBoard ), PLACE ), Test_IsColour( GREY ) );
}

TEST_F( Shapes, AShadowLiesOnTheGroundAndDarkensItOnce )
{
    AddFloor( -10, 2, -10, 10, 3 ).Build();
    LoadChunks( MakeWalls( { { { -10, 10, 3, 3, 1, 10 } } } ) ); // what is drawn reaches further than what is solid
    Mireo_ShapeInstance& xBoard = AddBoard( BROWN );
    const auto fnGetGround = [&]( float fX ) {
        xBoard.SetPositionAndOrientation( { fX, 0, 6 }, MIREO_IDENTITY_3X3 );
        const Test_Picture xPicture = DrawLevel( [&] {
            // Rendered twice, because a shadow that darkened the ground a second time would take
            // it below 0x80 * 0.75 = 0x60.
            xBoard.Render();
            xBoard.Render();
        } );
        EXPECT_EQ( At( xPicture, { fX - 1.3f, 3, 6 } ), GREY );
        return At( xPicture, { fX, 3, 6 } );
    };
    EXPECT_EQ( fnGetGround( 0 ), GREY ); // it lies at the board's own height

    xBoard.SetFlag( Mireo_ShapeInstance::FLAG_FIND_GROUND, true );
    EXPECT_THAT( fnGetGround( -1 ), Test_IsColour( 0xFF606060 ) );
    const uint32_t uDrawCalls = Mireo_PlatformRender::GetNumberOfDrawCalls();
    // The solid floor ends at x = 2, though the drawn one goes on. No ground is found at 3, so
    // each of the two renders saves the draw call of its shadow.
    EXPECT_EQ( fnGetGround( 3 ), GREY );
    EXPECT_EQ( Mireo_PlatformRender::GetNumberOfDrawCalls(), uDrawCalls - 2 );

    Mireo_ClientEntity_DefaultFragment xFlyingPiece( 1, { -1, 0, 6 }, MIREO_IDENTITY_3X3, {} );
    const Test_Picture xPicture = DrawLevel( [&] { xFlyingPiece.Render(); } );
    EXPECT_THAT( At( xPicture, { -1, 3, 6 } ), Test_IsColour( 0xFF606060 ) );

    Mireo_Direct3D::SetObjectShadows( 0 );
    EXPECT_EQ( fnGetGround( -1 ), GREY );
    Mireo_Direct3D::SetObjectShadows( 1 );
    xBoard.SetFlag( Mireo_ShapeInstance::FLAG_NO_SHADOW, true );
    EXPECT_EQ( fnGetGround( -1 ), GREY );
}

TEST_F( Shapes, FarThingsAreSimplerUntilTheCameraZoomsIn )
{
    Mireo_ChunkWriter xFile;
    WriteShape( xFile, 1 );
    // A strip can only name a simpler one that is loaded already, hence the order 3, 2, 1. The
    // distance belongs to the strip that takes over: with the green one's 10 brown gives way just
    // past 13, and brown's own 99 plays no part.
    WriteStrip( xFile, 3, AddMaterial( { RED } ), 20 );
    WriteStrip( xFile, 2, AddMaterial( { GREEN } ), 10, 3 );
    WriteStrip( xFile, 1, AddMaterial( { BROWN } ), 99, 2 );
    LoadChunks( xFile.Finish() );

    Mireo_ShapeInstance xBoard( 1 );
    // At 30 degrees a board 27 away looks as large as one at 27 * tan 15 / tan 45 = 7.2 does at 90
    // degrees, so it is drawn in full again.
    for ( const auto& [fDistance, fDegrees, uExpected] :
          { std::tuple{ 13.0f, 90.0f, BROWN }, { 13.1f, 90.0f, GREEN }, { 27.0f, 90.0f, RED }, { 27.0f, 30.0f, BROWN } } )
    {
        Mireo_Camera::SetFieldOfView( Mireo_Maths::DegToRad( fDegrees ) );
        xBoard.SetPositionAndOrientation( { 0, 0, fDistance }, MIREO_IDENTITY_3X3 );
        EXPECT_THAT( At( Draw( xBoard ), { 0, -0.3f, fDistance } ), Test_IsColour( uExpected ) ) << fDistance;
    }

    for ( const auto& [uHashID, uLower] : { std::pair{ 4u, 4u }, { 5u, 6u } } ) // itself, and one that is still to come
    {
        Mireo_ChunkWriter xBad;
        WriteStrip( xBad, uHashID, 0, 0, uLower );
        LoadChunks( xBad.Finish() );
        EXPECT_REPORT( "Failed to find LOD shape" );
        // The strip itself stays and only its link is dropped, so a strip that names itself cannot
        // make an endless chain.
        EXPECT_EQ( Mireo_PlatformRenderObject::FindStrip( uHashID )->m_pxNextLowerStrip, nullptr );
    }
}

TEST_F( Shapes, OwnersAndCamerasDecideWhoSeesAnInstance )
{
    constexpr uint32_t NOBODY = MIREO_GUID_UNREGISTERED;
    // An instance is not shown to the camera that looks through its owner, and m_uOnlyFor limits
    // it to the camera of one viewer. In the last row a camera without a viewer does not see an
    // owned instance either.
    const struct
    {
        uint32_t m_uOwner, m_uOnlyFor, m_uFirstViewer;
        bool m_bInFirst, m_bInSecond; // the second looks through 2000
    } axCases[] = { { NOBODY, NOBODY, 1000, true, true },
                    { 1000, NOBODY, 1000, false, true },
                    { NOBODY, 1000, 1000, true, false },
                    { 5, NOBODY, NOBODY, false, true } };

    UseCameras( 2 );
    Mireo_Camera::SetCurrentCamera( 1 );
    Mireo_Camera::SetViewingEntity( 2000 );
    Mireo_ShapeInstance& xBoard = AddBoard( BROWN );
    for ( const auto& xCase : axCases )
    {
        // The viewing entity is set on the current camera, and At left the second one current in
        // the case before.
        Mireo_Camera::SetCurrentCamera( 0 );
        Mireo_Camera::SetViewingEntity( xCase.m_uFirstViewer );
        xBoard.m_uOwnerGuid = xCase.m_uOwner;
        xBoard.m_uCameraGuid = xCase.m_uOnlyFor;
        const Test_Picture xPicture = DrawLevel( [&] {
            Mireo_SortedRender::Begin();
            xBoard.Render();
            // Between Begin and Flush rendering only puts things in a queue, so nothing has been
            // drawn yet.
            EXPECT_EQ( Mireo_PlatformRender::GetNumberOfDrawCalls(), 0u );
            Mireo_SortedRender::Flush();
        } );
        EXPECT_EQ( At( xPicture, PLACE, 0 ) != TEST_BLACK, xCase.m_bInFirst );
        EXPECT_EQ( At( xPicture, PLACE, 1 ) != TEST_BLACK, xCase.m_bInSecond );
    }
}

TEST_F( Shapes, NothingIsDrawnOutOfViewOrInAHiddenModule )
{
    constexpr uint32_t LARGE = 99;
    // Module 0 sees only itself, which hides module 1 beyond z = 10. A board at 10.5 still reaches
    // back to 9.5 and is drawn, one at 15 is not, and at 30 there is no module to hide it.
    AddFloor( -10, 10, -10, 10, 3 ).LinkTo( { 0 } ).BeginModule().AddFloor( -10, 10, 10, 20, 3 ).Build();
    Mireo_ShapeInstance& xBoard = AddBoard( BROWN );
    for ( const auto& [fZ, bDrawn] :
          { std::pair{ 4.0f, true }, { -4.0f, false }, { 10.5f, true }, { 15.0f, false }, { 30.0f, true } } )
    {
        xBoard.SetPositionAndOrientation( { 0, 0, fZ }, MIREO_IDENTITY_3X3 );
        xBoard.ClearModule();
        Draw( xBoard );
        EXPECT_EQ( Mireo_PlatformRender::GetNumberOfDrawCalls() > 0, bDrawn ) << fZ;
        xBoard.UpdateModule();
        Draw( xBoard );
        EXPECT_EQ( Mireo_PlatformRender::GetNumberOfDrawCalls() > 0, bDrawn ) << fZ << ", at rest";
    }

    xBoard.SetPositionAndOrientation( { 0, 0, 15 }, MIREO_IDENTITY_3X3 );
    xBoard.UpdateModule();
    Mireo_ChunkWriter xFile;
    // At eight times the size the shape reaches from z = 7 to 23, thus into the visible module.
    // The strip keeps the size of BOARD, so it is the shape's extent that decides.
    WriteShape( xFile, LARGE, 8 );
    WriteStrip( xFile, LARGE, MIREO_MATERIAL_NONE );
    LoadChunks( xFile.Finish() );
    xBoard.SetShape( LARGE );
    Draw( xBoard );
    EXPECT_GT( Mireo_PlatformRender::GetNumberOfDrawCalls(), 0u ) << "reaches out of the hidden module";
}

TEST_F( Shapes, RaysGetTheMaterialThatAShapeIsDrawnWith )
{
    Mireo_ShapeInstance& xDrawn = AddBoard( BROWN );
    Mireo_ChunkWriter xFile;
    WriteShape( xFile, 77 );
    // SHPD changes a shape that is loaded already: the flags go from 0xF to 3, while the fragment
    // key 77 + 1000 stays. The second chunk names a shape that was not loaded.
    LoadChunks( xFile.Begin( "SHPD" ).Field( 77, 3, BOARD.Grown( 1 ) ).End().Begin( "SHPD" ).Field( 78, 0 ).End().Finish() );
    Mireo_Shape_System::RefreshShapes();

    Mireo_ShapeInstance xOnlySolid( 77 );
    for ( const auto& [pxInstance, iMaterial] : { std::pair{ &xDrawn, xDrawn.GetMaterialID() }, { &xOnlySolid, OWN_MATERIAL } } )
    {
        Mireo_LOS_OutputData xHit;
        EXPECT_TRUE( pxInstance->LOSTest( PLACE, MIREO_IDENTITY_3X3, { {}, { 0, 0, 1 } }, xHit ) );
        EXPECT_FLOAT_EQ( xHit.m_fDistanceToIntersection, PLACE.z );
        EXPECT_EQ( xHit.m_sMaterialID, iMaterial );
    }

    const Mireo_Shape& xShape = *xOnlySolid.GetShape();
    EXPECT_EQ( std::pair( xShape.GetFlags(), xShape.GetFragmentKey() ), std::pair( 3u, 1077u ) );
    EXPECT_EQ( xShape.GetCustomBoundingBox()->m_xAABB, BOARD.Grown( 1 ) );
    EXPECT_EQ( xShape.GetSecondCollisionMesh()->GetNumberOfPolys(), 1u );
}

TEST_F( Shapes, FullTablesRefuseMoreAndKeepWhatTheyHave )
{
    Mireo_ChunkWriter xFile;
    for ( uint32_t uHashID = 1; uHashID <= MIREO_MAX_SHAPES + 1; ++uHashID )
    {
        WriteShape( xFile, uHashID );
        // IDs 1 and 2 both write strip 2, which makes the duplicate. As that takes up no place,
        // the table is full with strips 2 to MAX_STRIPS + 1.
        WriteStrip( xFile, std::max( uHashID, 2u ), MIREO_MATERIAL_NONE );
    }
    LoadChunks( xFile.Finish() );
    EXPECT_THAT( Test_TakeReports(), testing::IsSupersetOf( { testing::HasSubstr( "already been loaded" ),
                                                              testing::HasSubstr( "Maximum number of Object strips" ),
                                                              testing::HasSubstr( "Too many shapes" ) } ) );
    EXPECT_NE( Mireo_PlatformRenderObject::FindStrip( Mireo_PlatformRenderObject::MAX_STRIPS + 1 ), nullptr );
    EXPECT_EQ( Mireo_Shape_System::GetShape( MIREO_MAX_SHAPES + 1 ), nullptr );

    Mireo_Shape_System::RemoveShape( Mireo_Shape_System::GetShape( 2 ) );
    EXPECT_EQ( Mireo_Shape_System::GetShape( 2 ), nullptr );
    // The last shape moves into the freed place, so an index into the list does not survive a
    // removal.
    EXPECT_EQ( Mireo_Shape_System::GetShapes()[1]->GetHashID(), MIREO_MAX_SHAPES );
}

TEST_F( Shapes, AnInstanceCanPlayASkinInPlaceOfItsShape )
{
    Test_Bodies xBodies;
    const Mireo_Hierarchy& xSkin = Test_AddChainSkin( "chain", 3 );
    Test_AddRestAnim( "rest", xSkin );
    Test_AddBendAnim( "bend", xSkin, 1, Mireo_Maths::Deg90 );
    constexpr uint32_t uCHAIN = Mireo_CalculateHashID( "chain" ), uREST = Mireo_CalculateHashID( "rest" );

    Mireo_ShapeInstance& xInstance = AddBoard( BROWN );
    xInstance.SetSkinAndAnimation( uCHAIN, uREST, true, true );
    EXPECT_FALSE( xInstance.HasShape() );
    EXPECT_EQ( xInstance.GetShapeHashID(), uCHAIN );

    // With this flag the pose is worked out even behind the camera. The half turn brings the tip,
    // 3 along x, to -3.
    xInstance.SetFlag( Mireo_ShapeInstance::FLAG_ALWAYS_POSE, true );
    xInstance.SetPositionAndOrientation( { 0, 0, -50 }, Mireo_Euler_3{ 0, Mireo_Maths::Deg180, 0 }.ToMatrix() ); // out of view
    xInstance.Render();
    Mireo_Vector_3 xTip = {};
    EXPECT_TRUE( xInstance.GetMarkerTransform( Mireo_CalculateHashID( "tip" ), &xTip ) );
    EXPECT_THAT( xTip, Test_IsNear( { -3, 0, -50 }, 0.01f ) );

    xInstance.GetAnimation()->SetAnimationTime( 0.5f );
    xInstance.SetSkinAndAnimation( uCHAIN, uREST, true, true );
    EXPECT_EQ( xInstance.GetAnimation()->GetAnimationTime(), 0.5f );
    xInstance.SetSkinAndAnimation( uCHAIN, Mireo_CalculateHashID( "bend" ), false, true );
    EXPECT_EQ( xInstance.GetAnimation()->GetPrimaryAnimationHash(), Mireo_CalculateHashID( "bend" ) );

    xInstance.SetShape( 1 );
    EXPECT_TRUE( xInstance.HasShape() );
    EXPECT_THAT( xInstance.GetWorldBox().GetCentre(), Test_IsNear( { 0, 0, -50 }, 0.01f ) );
}

TEST_F( Shapes, DamagedChunksDoNoHarm )
{
    Mireo_ChunkWriter xFile;
    WriteShape( xFile, 1 );
    WriteStrip( xFile, 2, AddMaterial( { RED } ), 1 );
    WriteStrip( xFile, 1, 0, 0, 2 );
    Test_Fuzz( xFile.Begin( "SHPD" ).Field( 1, 1, BOARD ).End().Finish(), 200, [&]( auto aucFile ) {
        // Both tables refuse an ID that they already hold, so without emptying them only the first
        // file would be taken in.
        Mireo_PlatformRender::Reset();
        Mireo_Shape_System::Reset();
        LoadChunks( aucFile );
        Mireo_Shape_System::RefreshShapes();
        Mireo_ShapeInstance xBoard( 1 );
        xBoard.SetPositionAndOrientation( PLACE, MIREO_IDENTITY_3X3 );
        Draw( xBoard );
    } );
}
