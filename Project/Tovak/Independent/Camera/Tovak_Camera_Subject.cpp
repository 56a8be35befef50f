#include "Camera/Tovak_Camera_Subject.h"

#include "Camera/Tovak_Camera_System.h"
#include "Core/Mireo_LOS.h"

namespace
{
// Metres from his chest.
constexpr float SUBJECT_SHOULDER = 0.2f;
constexpr float SUBJECT_BESIDE_TRUNK = 1.2f; // who sees past him on both sides looks at a trunk

// Of an edge between him and the camera. Metres.
constexpr float SUBJECT_EDGE_WITHIN = 0.8f;   // to either side
constexpr float SUBJECT_EDGE_STEP = 0.1f;     // of the search
constexpr float SUBJECT_EDGE_EXACT = 0.0125f; // or the camera would tremble
constexpr float SUBJECT_POST_WITHIN = 0.35f;  // farther to the side, a post may stand there
constexpr float SUBJECT_POST_ROOM = 0.75f;    // with less before a post, the camera stays behind that
constexpr float SUBJECT_MIDDLE = 0.42f;       // of the picture, to either side, per metre ahead

// How far along the way something begins that stands so far beside it. What he stands beside, too, doesn't count.
float Subject_FindEdge( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xWay, const Mireo_Vector_3& xBeside )
{
    Mireo_LOS_InputData xRay = { .m_xStart = xFrom + xBeside, .m_xDirection = xWay, .m_fUprightsFrom = MIREO_LOS_MAX_DISTANCE };
    xRay.m_fMaxLength = xRay.m_xDirection.Normalise();
    const float fEdge = Mireo_LOS::TestStaticLOS( xRay ).m_fDistanceToIntersection;
    return fEdge < xRay.m_fMaxLength && Tovak_Camera_Subject::IsInSight( xFrom, xRay.m_xStart ) ? fEdge : Mireo_Maths::LargeFloat;
}

// How far along the way the camera may stand for what is on that side of it: a wall that ends there, or a post.
float Subject_GetReachBeforeEdge( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xWay, const Mireo_Vector_3& xAside )
{
    const auto fnFind = [&]( float fBeside ) { return Subject_FindEdge( xFrom, xWay, xAside * fBeside ); };
    float fBeside = SUBJECT_EDGE_STEP;
    float fEdge = fnFind( fBeside );
    while ( fEdge == Mireo_Maths::LargeFloat && fBeside < SUBJECT_EDGE_WITHIN )
        fEdge = fnFind( fBeside += SUBJECT_EDGE_STEP );

    // Only a wall goes on to the side.
    const bool bNoPost = fBeside > SUBJECT_POST_WITHIN || fEdge < SUBJECT_POST_ROOM;
    if ( fEdge == Mireo_Maths::LargeFloat || ( bNoPost && fnFind( SUBJECT_EDGE_WITHIN ) == Mireo_Maths::LargeFloat ) )
        return Mireo_Maths::LargeFloat;

    for ( float fStep = SUBJECT_EDGE_STEP / 2.0f; fStep >= SUBJECT_EDGE_EXACT; fStep /= 2.0f )
    {
        const float fNearer = fnFind( fBeside - fStep );
        if ( fNearer == Mireo_Maths::LargeFloat )
            continue;
        fBeside -= fStep;
        fEdge = fNearer;
    }
    constexpr float LENS = Tovak_Camera_System::HALF_SIZE;
    return std::max( fEdge - LENS, 0.0f ) + std::max( fBeside - LENS, 0.0f ) / SUBJECT_MIDDLE;
}
}

bool Tovak_Camera_Subject::IsInSight( const Mireo_Vector_3& xFrom, const Mireo_Vector_3& xPoint )
{
    Mireo_LOS_InputData xRay = { .m_xStart = xFrom, .m_xDirection = xPoint - xFrom, .m_fUprightsFrom = MIREO_LOS_MAX_DISTANCE };
    xRay.m_fMaxLength = xRay.m_xDirection.Normalise();
    return xRay.m_fMaxLength == 0.0f || Mireo_LOS::TestStaticLOS( xRay ).m_fDistanceToIntersection >= xRay.m_fMaxLength;
}

bool Tovak_Camera_Subject::IsShownTo( const Mireo_Vector_3& xCamera, bool bPasses ) const
{
    const Mireo_Vector_3 xWay = ( m_xChest - xCamera ).Horizontal().Normalised();
    const auto fnSeesBeside = [&]( float fMetres ) {
        return IsInSight( m_xChest + Mireo_Vector_3{ xWay.z, 0.0f, -xWay.x } * fMetres, xCamera );
    };
    const bool bSeen = IsInSight( m_xTarget, xCamera ) &&
                       fnSeesBeside( 0.0f ) + fnSeesBeside( SUBJECT_SHOULDER ) + fnSeesBeside( -SUBJECT_SHOULDER ) >= 2;
    return bSeen || ( bPasses && fnSeesBeside( SUBJECT_BESIDE_TRUNK ) && fnSeesBeside( -SUBJECT_BESIDE_TRUNK ) );
}

float Tovak_Camera_Subject::GetReach( const Mireo_Vector_3& xCamera ) const
{
    const Mireo_Vector_3 xWay = xCamera - m_xTarget;
    const Mireo_Vector_3 xAside = Mireo_Vector_3{ xWay.z, 0.0f, -xWay.x }.Normalised();
    return std::min( Subject_GetReachBeforeEdge( m_xTarget, xWay, xAside ),
                     Subject_GetReachBeforeEdge( m_xTarget, xWay, -xAside ) );
}
