/*
 * Update spreads the wheels round the set position, drops them on to the level's triangles, lifts
 * them on to large objects, and fits a plane that rests on the highest of them. GetPosition and
 * GetOrientation then read that plane, so they follow Update. The wheels are worked out anew each
 * time, but the normal is carried over and eased towards the new one. If a wheel finds no ground,
 * the fit is skipped and the getters fall back on the position and heading.
 */
#include "VehicleTracks/Tovak_Vehicle_Track_Dynamics.h"

#include "Core/Mireo_LOS.h"
#include "Core/Mireo_Platform_Maths.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Entity/Tovak_ServerEntity_PhysicalObject.h"

namespace
{
using Vector = Mireo_Vector_3;

// Metres.
constexpr float WHEELS_QUERY_REACH = 5.0f; // up and down
// Rays start this far above the position, so rising ground is found too: ground 1 m higher is met
// after a drop of 2 m.
constexpr float WHEELS_DROP_HEIGHT = 3.0f;
constexpr float WHEELS_CARRYING_OBJECT_DISTANCE = 20.0f; // only so large an object carries: a bridge, not a crate
constexpr float WHEELS_PLANE_TOLERANCE = 0.001f;         // on an even slope rounding would refuse every plane

constexpr float WHEELS_TILT_RATE = 7.0f; // a second
constexpr float WHEELS_LEAST_FLATNESS = 0.00001f;
// Y grows downwards, so a smaller y is higher, and the top of a box is its MinY.
constexpr Vector WHEELS_DOWN = { 0.0f, 1.0f, 0.0f };

// Looks from above, so height plays no part. One edge is open and the other closed, so a wheel on
// the border of two adjoining boxes counts for one of them.
bool Wheels_IsOver( const Vector& xWheel, const Mireo_AABB& xBox )
{
    return xWheel.x > xBox.MinX && xWheel.x <= xBox.MaxX && xWheel.z > xBox.MinZ && xWheel.z <= xBox.MaxZ;
}
}

Tovak_Vehicle_Track_Dynamics::Tovak_Vehicle_Track_Dynamics( int iWheels )
    : m_iWheels( MIREO_VERIFY( iWheels == 4 || iWheels == MAX_WHEELS, "You must have either four or six wheels" ) ? iWheels : 4 )
{
}

// Update negates the rear and left distances itself, so they are passed in as positive numbers.
void Tovak_Vehicle_Track_Dynamics::SetDimensions( float fFront, float fRear, float fLeft, float fRight )
{
    m_fFront = fFront;
    m_fRear = fRear;
    m_fLeft = fLeft;
    m_fRight = fRight;
}

void Tovak_Vehicle_Track_Dynamics::Update()
{
    // Flattened, so that the wheels start level with the position and the distances between them
    // aren't shortened by a slope.
    m_xHeading = m_xHeading.Horizontal().Normalised();
    const Vector xSide = { m_xHeading.z, 0.0f, -m_xHeading.x };
    // Indexed by half the wheel number, while odd wheels are on the right: wheel 3 gives 3 / 2 =
    // 1, the front right.
    const float afAxles[] = { -m_fRear, m_fFront, 0.0f };
    for ( int iWheel = 0; iWheel < m_iWheels; ++iWheel )
        m_axWheels[iWheel] = m_xPosition + m_xHeading * afAxles[iWheel / 2] + xSide * ( iWheel % 2 ? m_fRight : -m_fLeft );

    m_bNoGround = !DropWheels();
    if ( m_bNoGround )
        return;
    // Has to follow the drop, as it compares each object's top with the ground height found there.
    LiftWheelsOntoObjects();
    FitPlane();
}

bool Tovak_Vehicle_Track_Dynamics::DropWheels()
{
    const std::span axWheels = std::span( m_axWheels ).first( m_iWheels );
    Mireo_AABB xQuery = Mireo_AABB::FromCentre( m_xPosition, WHEELS_DOWN * WHEELS_QUERY_REACH );
    for ( Vector& xWheel : axWheels )
    {
        // Added before it is raised, so the wheel widens the box without changing its height.
        xQuery.AddPoint( xWheel );
        xWheel.y -= WHEELS_DROP_HEIGHT;
    }

    std::array<float, MAX_WHEELS> afDrops;
    // Stands for no hit. With four wheels the last two entries keep it, so the test below looks at
    // the wheels in use alone.
    afDrops.fill( MIREO_LOS_MAX_DISTANCE );
    Mireo_Dynamics_System::GetLevelTrianglesInBox( xQuery );
    for ( const Mireo_CollisionTriangle& xTriangle : Mireo_Dynamics_System::GetGatheredTriangles() )
    {
        const auto& [xA, xB, xC] = xTriangle.m_axVertex;
        Mireo_AABB xBounds = MIREO_EMPTY_AABB;
        for ( const Vector& xCorner : xTriangle.m_axVertex )
            xBounds.AddPoint( xCorner );
        for ( int iWheel = 0; iWheel < m_iWheels; ++iWheel )
        {
            if ( !Wheels_IsOver( axWheels[iWheel], xBounds ) )
                continue;
            // The shortest drop wins, which is the highest ground below the ray's start.
            if ( const float fDrop = Mireo_LOS::IntersectRayTriangle( axWheels[iWheel], WHEELS_DOWN, xA, xB, xC ); fDrop > 0.0f )
                afDrops[iWheel] = std::min( afDrops[iWheel], fDrop );
        }
    }

    if ( std::ranges::max( std::span( afDrops ).first( m_iWheels ) ) >= MIREO_LOS_MAX_DISTANCE )
        return false;
    for ( int iWheel = 0; iWheel < m_iWheels; ++iWheel )
        axWheels[iWheel].y += afDrops[iWheel];
    return true;
}

void Tovak_Vehicle_Track_Dynamics::LiftWheelsOntoObjects()
{
    Tovak_ServerEntity_PhysicalObject::s_xActiveObjectList.ForEach( [&]( const Tovak_ServerEntity_PhysicalObject& xObject ) {
        // An object whose origin is further off than this, and whose box still covers a wheel,
        // must be a large one.
        if ( !xObject.GetDynamicObject() ||
             ( xObject.GetPosition() - m_xPosition ).Magnitude() <= WHEELS_CARRYING_OBJECT_DISTANCE )
            return;
        const Mireo_AABB& xBox = xObject.GetDynamicObject()->GetWorldBox();
        for ( Vector& xWheel : std::span( m_axWheels ).first( m_iWheels ) )
        {
            // Lifts but doesn't lower: with ground at 12, a top at 11 gives 11 and a top at 13
            // leaves 12.
            if ( Wheels_IsOver( xWheel, xBox ) )
                xWheel.y = std::min( xWheel.y, xBox.MinY );
        }
    } );
}

// The plane through three wheels, unless the ground rises above it under another.
bool Tovak_Vehicle_Track_Dynamics::FindSupport( int iA, int iB, int iC, Vector& xNormal ) const
{
    // Such wheels lie nearly in a line and say nothing about sideways tilt. It can happen with six
    // wheels, not with four.
    if ( iA % 2 == iB % 2 && iB % 2 == iC % 2 ) // all on one side
        return false;

    const Vector& xFirst = m_axWheels[iA];
    xNormal = Vector::CrossProduct( m_axWheels[iB] - xFirst, m_axWheels[iC] - xFirst ).Normalised();
    // Turned to point up, so that a positive distance below means a wheel above the plane. Three
    // wheels in a line give a zero normal, which is refused.
    xNormal = xNormal.y > 0.0f ? -xNormal : xNormal;
    return xNormal != Vector{} && std::ranges::none_of( std::span( m_axWheels ).first( m_iWheels ), [&]( const Vector& xWheel ) {
               return Vector::DotProduct( xNormal, xWheel - xFirst ) > WHEELS_PLANE_TOLERANCE;
           } );
}

// Adds up the normals of the supporting planes. With four wheels and the front right one raised,
// 0-1-3 and 0-2-3 pass, one tilting the nose and one the side, and the sum leans both ways.
void Tovak_Vehicle_Track_Dynamics::FitPlane()
{
    Vector xSum = {};
    for ( int iA = 0; iA < m_iWheels; ++iA )
    {
        for ( int iB = iA + 1; iB < m_iWheels; ++iB )
        {
            for ( int iC = iB + 1; iC < m_iWheels; ++iC )
            {
                if ( Vector xNormal; FindSupport( iA, iB, iC, xNormal ) )
                    xSum += xNormal;
            }
        }
    }
    m_bPlaneValid = MIREO_VERIFY( xSum != Vector{}, "Didn't find a valid plane for the tank." );
    if ( !m_bPlaneValid )
        return;

    // The first fit is taken whole. Later a frame of 0.02 s goes 0.14 of the way, and the cap
    // stops a long frame from overshooting.
    const float fShare = m_bFirstFit ? 1.0f : std::min( WHEELS_TILT_RATE * Mireo_Timers::GetGameFrameTime(), 1.0f );
    m_bFirstFit = false;
    m_xNormal = Mireo_Maths::Lerp( m_xNormal, xSum.Normalised(), fShare ).Normalised();
    // The eased normal isn't the fitted one, so the plane is pushed out anew until no wheel is
    // above it.
    m_fOffset = -Mireo_Maths::LargeFloat;
    for ( const Vector& xWheel : std::span( m_axWheels ).first( m_iWheels ) )
        m_fOffset = std::max( m_fOffset, Vector::DotProduct( m_xNormal, xWheel ) );
}

Vector Tovak_Vehicle_Track_Dynamics::GetPosition() const
{
    if ( m_bNoGround )
        return m_xPosition;
    if ( !MIREO_VERIFY( m_bPlaneValid, "Plane not valid, using weighted sum for position" ) )
    {
        // The height between the axles at the position: with 2 m to the rear and 3 m to the front,
        // 0.4 of the way from rear to front.
        const float fFrontY = ( m_axWheels[2].y + m_axWheels[3].y ) / 2.0f, fRearY = ( m_axWheels[0].y + m_axWheels[1].y ) / 2.0f;
        return { m_xPosition.x, Mireo_Maths::Lerp( fRearY, fFrontY, m_fRear / ( m_fRear + m_fFront ) ), m_xPosition.z };
    }
    if ( !MIREO_VERIFY( std::abs( m_xNormal.y ) >= WHEELS_LEAST_FLATNESS, "Plane is vertical" ) )
        return m_xPosition;
    // Moves straight down or up on to the plane. With normal ( 0, -1, 0 ), offset -11 and y 10, it
    // goes ( -11 + 10 ) / -1 = 1 m down.
    return m_xPosition + WHEELS_DOWN * ( ( m_fOffset - Vector::DotProduct( m_xNormal, m_xPosition ) ) / m_xNormal.y );
}

Mireo_Matrix_3x3 Tovak_Vehicle_Track_Dynamics::GetOrientation() const
{
    if ( m_bNoGround )
        return Mireo_Platform_Maths::MatrixFromDirection( m_xHeading );

    if ( !MIREO_VERIFY( m_bPlaneValid, "Invalid plane" ) ||
         !MIREO_VERIFY( std::abs( m_xNormal.y ) >= WHEELS_LEAST_FLATNESS, "Vertical support plane!" ) )
    {
        const float fFall = ( m_axWheels[2].y + m_axWheels[3].y - m_axWheels[0].y - m_axWheels[1].y ) / ( m_fFront + m_fRear );
        return Mireo_Platform_Maths::MatrixFromDirection( m_xHeading + WHEELS_DOWN * fFall );
    }

    // Changes the heading's y until it lies in the plane, so the vehicle pitches without veering.
    const Vector xForward =
        ( m_xHeading - WHEELS_DOWN * ( Vector::DotProduct( m_xHeading, m_xNormal ) / m_xNormal.y ) ).Normalised();
    return Mireo_Matrix_3x3::FromColumns( Vector::CrossProduct( xForward, m_xNormal ), -m_xNormal, xForward );
}
