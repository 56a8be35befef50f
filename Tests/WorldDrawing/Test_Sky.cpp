/*
 * Recognises the sky's faces by colour, since each of the eight names has a texture of its own.
 * LoadSky writes a chunk in the layout of a given version, Look turns the camera and draws nothing
 * but the sky, and LookAtCorner reduces the picture to one pixel. Names and flags stay in
 * Mireo_Skybox from one load to the next, which the cases on chunk versions count on. The sphere
 * mesh is checked apart from this, without the fixture.
 */
#include "WorldDrawing/Test_Stage.h"

#include "SpecialFX/Mireo_Skybox.h"
#include "SpecialFX/Mireo_SphereMesh.h"

#include <set>

namespace
{
constexpr const char* s_aszSkyNames[] = { "\\sky0", "\\sky1", "\\sky2", "\\sky3", "\\sky4", "\\sky5", "\\sky6", "\\sky7" };

class Sky : public Test_Stage
{
protected:
    // A face's number is in its red; green rises to the right of its picture, blue downwards.
    Sky()
    {
        for ( uint32_t uColour = TEST_BLACK; const char* szName : s_aszSkyNames )
        {
            LoadTexture( ( "\\graphics" + std::string( szName ) ).c_str(),
                         { uColour, uColour | 0xFF00, uColour | 0xFF, uColour | 0xFFFF }, 2 );
            uColour += 0x100000;
        }
        // Far from the origin, so that a sky that did not move with the camera would show.
        Mireo_Camera::SetPosition( { 5000, -300, 700 } );
    }

    void LoadSky( int iVersion, int iNames, std::vector<int> aiFlags, float fRotation = 0 ) const
    {
        Mireo_ChunkWriter xFile;
        xFile.Begin( "SKYB", iVersion, 0, { 255.0f, 255.0f, 255.0f } );
        // The rotation goes with the names: a chunk without any, as in version 1, has neither.
        if ( iNames > 0 )
            xFile.Float( fRotation );
        for ( const char* szName : std::span( s_aszSkyNames ).first( iNames ) )
            xFile.String( szName );
        LoadChunks( xFile.Array( aiFlags ).End().Finish() );
    }

    static Test_Picture Look( float fHeadingDegrees, float fPitchDegrees )
    {
        Mireo_Camera::SetOrientation(
            Mireo_Euler_3{ Mireo_Maths::DegToRad( fPitchDegrees ), Mireo_Maths::DegToRad( fHeadingDegrees ), 0 } );
        Mireo_PlatformRender::s_bClearColour = false;
        return DrawFrame( Mireo_Skybox::Render );
    }

    // The texel that the top left of the picture shows.
    static uint32_t LookAtCorner( float fHeadingDegrees, float fPitchDegrees = 0 )
    {
        return Look( fHeadingDegrees, fPitchDegrees ).At( 10, 5 );
    }
};
}

TEST_F( Sky, EachFaceLiesWhereItBelongsTheRightWayRound )
{
    EXPECT_EQ( LookAtCorner( 0 ), 0xFF282828 ); // without a chunk

    LoadSky( 7, 8, { 0, 0, 0 } );
    EXPECT_THAT( ( std::array{ LookAtCorner( 0, -90 ), LookAtCorner( 180 ), LookAtCorner( 90 ), LookAtCorner( 0 ),
                               LookAtCorner( -90 ), LookAtCorner( 0, 90 ) } ),
                 testing::ElementsAre( 0xFF00FFFF, 0xFF100000, 0xFF200000, 0xFF300000, 0xFF400000, 0xFF50FFFF ) );

    // The red values stay, so these flags do not move a face but change how its picture lies on
    // it: face 3 now shows its lower left texel in the corner, 0x3000FF, where it showed the upper
    // left before.
    LoadSky( 7, 8, { 0, 1, 0 } );
    EXPECT_THAT( ( std::array{ LookAtCorner( 0, -90 ), LookAtCorner( 90 ), LookAtCorner( 0 ), LookAtCorner( -90 ) } ),
                 testing::ElementsAre( 0xFF0000FF, 0xFF2000FF, 0xFF3000FF, 0xFF400000 ) );
    LoadSky( 7, 8, { 0, 1, 1 } );
    EXPECT_THAT( ( std::array{ LookAtCorner( 90 ), LookAtCorner( 0 ) } ), testing::ElementsAre( 0xFF20FF00, 0xFF300000 ) );
    // A turn of 90 degrees brings face 1, seen at 180 before, to -180 + 90 = -90.
    LoadSky( 7, 8, { 0, 0, 0 }, Mireo_Maths::Deg90 );
    EXPECT_EQ( LookAtCorner( -90 ), 0xFF100000 );
}

TEST_F( Sky, TheDomeShowsWhereTheCubeIsClearAndDrifts )
{
    LoadTexture( "\\graphics\\clear", { 0 } );
    LoadSky( 7, 8, { 1, 0, 0 } );
    // This follows LoadSky, since the chunk sets the names as well. Only the face above becomes
    // clear, so straight ahead face 3 still hides the dome.
    Mireo_Skybox::SetTextureName( "\\clear", Mireo_Skybox::FACE_ABOVE );
    Mireo_PlatformRender::WarmUp();
    const uint64_t uPrograms = CountPrograms();

    const Test_Picture xBefore = Look( 0, 90 );
    const auto fnGetRed = []( uint32_t uPixel ) { return uPixel >> 16 & 0xFF; };
    EXPECT_THAT( xBefore.m_auPixels, testing::Each( testing::ResultOf( fnGetRed, 2 * 0x60u ) ) ); // its texture, twice
    RunFor( 5 );
    EXPECT_NE( Look( 0, 90 ).m_auPixels, xBefore.m_auPixels );
    EXPECT_EQ( LookAtCorner( 0 ), 0xFF300000 );
    EXPECT_EQ( CountPrograms(), uPrograms );
}

TEST_F( Sky, EachVersionOfTheChunkBringsItsNamesAndFlags )
{
    // The order of the rows matters. Version 3 brings no flag for the dome and keeps what was set
    // before: seven names while the dome is on, but six after the version 5 row has switched it
    // off.
    const struct
    {
        int m_iVersion, m_iNames;
        std::vector<int> m_aiFlags;
        int m_iNamesKept;
        bool m_bDome, m_bFirstOrientation;
    } axCases[] = {
        { 6, 8, { 1, 1 }, 8, true, true }, { 1, 0, {}, 0, true, true },   { 3, 7, {}, 7, true, false },
        { 5, 8, { 0 }, 6, false, false },  { 3, 7, {}, 6, false, false }, { 4, 7, { 1 }, 7, true, false },
        { 2, 6, {}, 6, true, false },
    };
    for ( const auto& xCase : axCases )
    {
        SCOPED_TRACE( xCase.m_iVersion );
        LoadSky( xCase.m_iVersion, xCase.m_iNames, xCase.m_aiFlags );
        for ( int iName = 0; iName < Mireo_Skybox::NUMBER_OF_TEXTURES; ++iName )
            EXPECT_EQ( Mireo_Skybox::GetTextureName( Mireo_Skybox::Texture( iName ) ),
                       iName < xCase.m_iNamesKept ? s_aszSkyNames[iName] : "" );
        EXPECT_EQ( Mireo_Skybox::s_bDomeLayer, xCase.m_bDome );
        EXPECT_EQ( Mireo_Skybox::s_bFirstFaceOrientation, xCase.m_bFirstOrientation );
    }
}

TEST( SphereMesh, IsClosedAndFacesOneWay )
{
    const Mireo_SphereMesh& xSphere = Mireo_SphereMesh::Get();
    std::set<std::pair<int, int>> axEdges;
    // Pairs a corner with the next one of the same triangle: from place 5 it goes back to 5 - 2 +
    // 0 = 3.
    for ( size_t uPlace = 0; uPlace < xSphere.m_ausIndices.size(); ++uPlace )
        axEdges.emplace( xSphere.m_ausIndices[uPlace], xSphere.m_ausIndices[uPlace - uPlace % 3 + ( uPlace + 1 ) % 3] );
    // A set drops repeats, so the full size means that no edge is used twice in one direction.
    // With each reverse present as well, neighbouring triangles share their edges and are wound
    // alike.
    EXPECT_EQ( axEdges.size(), Mireo_SphereMesh::NUMBER_OF_INDICES );
    for ( const auto& [iFrom, iTo] : axEdges )
        EXPECT_TRUE( axEdges.contains( { iTo, iFrom } ) );
}
