/*
 * Paints the vehicles' textures, writes these and the models to the game's files, and puts
 * vehicles, gun nests and their crews into missions. Writing and placing both get a model's file
 * name from GetModelFile, so a mission asks for the very file that was written. A vehicle has to
 * be placed before it is manned, because its crew take their position and their inactive state
 * from it. Content_MakeTrackRing stands apart from this and turns a closed row of points into the
 * bytes of a track file.
 */
#include "Vehicles/Content_Vehicles.h"

#include "Animation/Tovak_Animation_Vehicle.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "Content_Output.h"
#include "Dynamics/Mireo_Dynamic_Object.h"
#include "Entity/Dynamic/Human/Tovak_ServerEntity_BadGuy.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_MachineGunNest.h"
#include "Entity/Dynamic/Vehicle/Tovak_ServerEntity_Vehicle.h"
#include "Toolkit/Content_Noise.h"
#include "Vehicles/Content_VehicleShapes.h"

namespace
{
constexpr float VEHICLES_HEALTH = 100;

// The null type stands for the gun nest here, which has no vehicle name of its own. Models and
// missions both use that type for it.
std::string GetModelFile( Tovak_Vehicle_Type eType )
{
    return std::string( "vehicles\\" ) +
           ( eType == TOVAK_VEHICLE_NULL ? "nest" : Tovak_Animation_Vehicle::GetVehicleName( eType ) ) + ".mro";
}

// The things' sheet, finer: whatever is made of plates has grimy edges and scratches.
Content_Image PaintPlates()
{
    // The sheet has panels of 64 by 128 texels, in the same 8 by 4 order as the source.
    constexpr int SIZE = 512, COLUMNS = 8, ROWS = 4;
    constexpr float WIDTH = float( SIZE ) / COLUMNS, HEIGHT = float( SIZE ) / ROWS, SOURCE_MARGIN = 1.5f; // texels
    constexpr Content_Colour RUBBER_AND_IRON = Content_Rgb( 0x2A2724 ); // a small gun's blued steel looks navy on so much of it
    const Content_Image xThings = Content_People::PaintThings();
    // Used for both directions, so the source has to be square like this sheet.
    const float fScale = float( xThings.GetWidth() ) / SIZE;

    Content_Image xImage( SIZE, SIZE );
    xImage.Change( [&]( float fX, float fY, const Content_Colour& ) {
        // Finds the source texel but keeps it 1.5 away from the panel's edges, or sampling would
        // mix in the neighbour's colour. If the source were 256 wide, the panel from 64 to 128
        // would be read from 33.5 to 62.5.
        const auto fnInside = [&]( float fAt, float fPanel ) {
            const float fStart = std::floor( fAt / fPanel ) * fPanel;
            return std::clamp( fAt * fScale, fStart * fScale + SOURCE_MARGIN, ( fStart + fPanel ) * fScale - SOURCE_MARGIN );
        };
        // Distance to the nearer edge of the panel: 70 is 6 into the second column, so 6.
        const auto fnToEdge = []( float fAt, float fPanel ) {
            const float fIn = std::fmod( fAt, fPanel );
            return std::min( fIn, fPanel - fIn );
        };
        const float fCloud = Content_Noise{ 3 }.Fractal( fX / 9, fY / 9, 3 );
        const float fToEdge = std::min( fnToEdge( fX, WIDTH ), fnToEdge( fY, HEIGHT ) );
        // Full at the very edge and gone after 3 texels or more, depending on the cloud: with 0.5
        // it ends at 7.5, so the border is uneven.
        const float fGrime = 1 - Content_SmoothStep( 1, 3 + 9 * fCloud, fToEdge );
        // Noise stretched twelve times as far along the height as across, of which only the peaks
        // are kept, gives thin upright streaks.
        const float fScratch = Content_SmoothStep( 0.7f, 0.76f, Content_Noise{ 4 }.Fractal( fX / 2, fY / 24, 2 ) );
        // Panels are numbered along the rows: column 3 of row 1 is 3 + 8 = 11. The number is the
        // material's own value.
        const bool bIron = int( fX / WIDTH ) + COLUMNS * int( fY / HEIGHT ) == Content_People::BLUED;
        // With a cloud of 0.5 a clean plate is lit by 1.04, a grimy edge by 0.70, and a scratch
        // adds 0.14.
        return ( bIron ? RUBBER_AND_IRON : xThings.Sample( fnInside( fX, WIDTH ), fnInside( fY, HEIGHT ) ) )
            .Lit( 1.04f - 0.34f * fGrime + 0.3f * ( fCloud - 0.5f ) + 0.14f * fScratch );
    } );
    return xImage;
}

// Soot, with patches where it has burnt down to rust, and some ash.
Content_Image PaintBurntMetal()
{
    constexpr int SIZE = 256;
    Content_Image xImage( SIZE, SIZE );
    xImage.Change( []( float fX, float fY, Content_Colour ) {
        // Different seeds, so that ash and rust don't fall on the same spots.
        const float fRust = Content_Noise{ 5 }.Fractal( fX / 18, fY / 24, 4 ),
                    fAsh = Content_Noise{ 6 }.Fractal( fX / 9, fY / 9, 4 );
        const Content_Colour xBare =
            Content_Mix( Content_Rgb( 0x2C2926 ), Content_Rgb( 0x40301F ), Content_SmoothStep( 0.52f, 0.68f, fRust ) );
        // Ash covers at most 70 percent, so the metal below still shows.
        return Content_Mix( xBare, Content_Rgb( 0x4C4946 ), 0.7f * Content_SmoothStep( 0.58f, 0.7f, fAsh ) )
            .Lit( 0.7f + 0.6f * fAsh );
    } );
    return xImage;
}

// A metre of track.
Content_Image PaintTrackLinks()
{
    // SIZE has to be a multiple of LINK for the picture to repeat without a seam. Four links fit,
    // each 12 wide: the first starts at 2 and the last ends at 62, which leaves the usual gap of 4
    // across the join.
    constexpr int SIZE = 64, LINK = 16;
    Content_Image xImage( SIZE, SIZE, Content_Rgb( 0x23201D ) );
    for ( float fAt = 0; fAt < SIZE; fAt += LINK )
    {
        xImage.Fill( Content_Shape().Rectangle( fAt + 2, 1, fAt + LINK - 2, SIZE - 1, 2 ), Content_Rgb( 0x453E37 ) );
        xImage.Fill( Content_Shape().Rectangle( fAt + 6, 4, fAt + 9, SIZE - 4 ), Content_Rgb( 0x6B665F ) );
    }
    return xImage;
}

// As the game sets it on its wheels while it drives: else it would stand in the hillside, and jump as it sets off.
void PlaceOnWheels( Content_Mission& xMission, Tovak_ServerEntity_Vehicle& xVehicle, const Content_Spot& xSpot, float fHeading )
{
    using Vector = Mireo_Vector_3;
    const Vector xAhead = Content_Mission::Direction( fHeading );
    // The point for a wheel. Right is the heading turned by a quarter: when ahead is +z, right is
    // +x.
    const auto fnWheel = [&]( float fRight, float fForward ) {
        return xMission.Point( { xSpot.m_fEast + xAhead.x * fForward + xAhead.z * fRight,
                                 xSpot.m_fNorth + xAhead.z * fForward - xAhead.x * fRight, xSpot.m_fHeight } );
    };
    constexpr float AXLE = Tovak_ServerEntity_Vehicle::AXLE_REACH, SIDE = Tovak_ServerEntity_Vehicle::HALF_TRACK;
    const Vector xRearLeft = fnWheel( -SIDE, -AXLE ), xRearRight = fnWheel( SIDE, -AXLE ), xFrontLeft = fnWheel( -SIDE, AXLE ),
                 xFrontRight = fnWheel( SIDE, AXLE );

    // From the middle of the rear wheels to that of the front ones, so it has the slope of the
    // ground in it.
    const Vector xForward = ( xFrontLeft + xFrontRight - xRearLeft - xRearRight ).Normalised();
    // The world's y points down, unlike the height that the shapes are given in.
    const Vector xDown = Vector::CrossProduct( xForward, xRearRight + xFrontRight - xRearLeft - xFrontLeft ).Normalised();
    Vector xPoint = ( xRearLeft + xRearRight + xFrontLeft + xFrontRight ) / 4;
    // The mean less this is the mean of the higher diagonal pair. With two opposite wheels at -40
    // and the others at 0, the mean is -20 and the twist 80, so y becomes -40. On an even slope
    // the twist is 0 and nothing changes.
    xPoint.y -= std::abs( xRearLeft.y - xRearRight.y - xFrontLeft.y + xFrontRight.y ) / 4; // on uneven ground on two of them
    xMission.Place( xVehicle, xPoint, fHeading );
    // After Place, which is given the heading alone and knows nothing of the slope. The columns
    // are right, down and ahead; the last two are at right angles and of length 1, so their
    // product needs no normalising.
    xVehicle.GetDynamicObject()->SetOrientation(
        Mireo_Matrix_3x3::FromColumns( Vector::CrossProduct( xDown, xForward ), xDown, xForward ) );
}
}

void Content_WriteVehicles( Content_Output& xOutput )
{
    // DXT1 packs blocks of 4 by 4 texels, so the sides of all three pictures have to be multiples
    // of 4.
    xOutput.WriteTexture( Content_Vehicles::PLATES_TEXTURE, PaintPlates(), CONTENT_TEXTURE_DXT1 );
    xOutput.WriteTexture( Content_Vehicles::BURNT_TEXTURE, PaintBurntMetal(), CONTENT_TEXTURE_DXT1 );
    xOutput.WriteTexture( Content_Vehicles::TRACK_TEXTURE, PaintTrackLinks(), CONTENT_TEXTURE_DXT1 );
    for ( const Content_Vehicles::Model& xModel : Content_Vehicles::MakeModels() )
        xOutput.Write( GetModelFile( xModel.GetType() ), xModel.MakeFile() );
}

void Content_PlaceVehicle( Content_Mission& xMission, Tovak_ServerEntity_Vehicle& xVehicle, Tovak_Vehicle_Type eType,
                           const Content_Spot& xSpot, float fHeading, std::initializer_list<Content_Spot> axRoute )
{
    xMission.Needs( GetModelFile( eType ) );
    PlaceOnWheels( xMission, xVehicle, xSpot, fHeading );
    xVehicle.SetVehicleType( eType );
    xVehicle.SetHealth( VEHICLES_HEALTH );
    xVehicle.m_eTeam = TOVAK_TEAM_GERMAN;
    // An empty route adds no points, and the vehicle has no patrol.
    for ( const Content_Spot& xPoint : axRoute )
        xVehicle.AddPatrolPoint( { .xPosition = xMission.Point( xPoint ) } );
}

void Content_ManVehicle( Content_Mission& xMission, Tovak_ServerEntity_Vehicle& xVehicle,
                         const std::vector<Tovak_ServerEntity_BadGuy*>& apxCrew )
{
    // Fills the seats from 0 in the order of the list, so the driver comes first. Null pointers
    // aren't skipped and the number of seats isn't checked: the caller must pass no more men than
    // the model has seats, which is 8 for the truck.
    for ( int iSeat = 0; Tovak_ServerEntity_BadGuy* const pxMan : apxCrew )
    {
        xMission.Place( *pxMan, xVehicle.GetPosition() );
        pxMan->m_bInVehicle = true;
        // Copied once, so the vehicle's own state has to be set before this.
        pxMan->SetInactive( xVehicle.IsInactive() );
        xVehicle.SetSeatOccupant( pxMan->GetGuid(), iSeat++ );
    }
}

void Content_PlaceNest( Content_Mission& xMission, Tovak_ServerEntity_MachineGunNest& xNest, const Content_Spot& xSpot,
                        float fHeading )
{
    xMission.Needs( GetModelFile( TOVAK_VEHICLE_NULL ) );
    // By heading alone: unlike a vehicle, the nest is not tilted to the slope.
    xMission.Place( xNest, xMission.Point( xSpot ), fHeading );
    xNest.SetHealth( VEHICLES_HEALTH );
    xNest.m_eTeam = TOVAK_TEAM_GERMAN;
}

std::vector<uint8_t> Content_MakeTrackRing( std::span<const Mireo_Vector_3> axPoints )
{
    // Each point has two neighbours, the next and the previous one, and their numbers follow it in
    // the file.
    constexpr uint16_t NEIGHBOURS = 2;
    const size_t uCount = axPoints.size();
    Mireo_ChunkWriter xFile;
    xFile.FileInfo().Begin( "svt1", 1 ).U32( uint32_t( uCount ) );
    for ( size_t u = 0; u < uCount; ++u )
    {
        xFile.Field( axPoints[u], -1.0f, 0.0f ).U16( NEIGHBOURS ).U16( 0 );
        // The ring closes by the remainder: of three points, 0 has 1 and 2, and 2 has 0 and 1.
        // Adding uCount before taking 1 away keeps the unsigned number from wrapping below zero at
        // the first point. Numbers have 16 bits, so 65536 points are the limit; with none the loop
        // never gets to the division.
        xFile.U16( uint16_t( ( u + 1 ) % uCount ) ).U16( uint16_t( ( u + uCount - 1 ) % uCount ) );
    }
    return xFile.End().Finish();
}
