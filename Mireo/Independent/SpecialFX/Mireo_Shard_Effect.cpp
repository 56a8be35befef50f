/*
 * Moves, ages and draws the shards of one pane. Initialise copies them and measures their edges;
 * Update saves up frame time and spends it in larger steps, in which each shard whose delay is
 * over sweeps its corners through the level, pulls its edges back to length and takes new
 * velocities from where the corners ended up. Shards whose life is spent are removed, and the box
 * around the rest serves Render for culling. A step must be longer than 0 seconds, since the edge
 * correction divides by it.
 */
#include "SpecialFX/Mireo_Shard_Effect.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Timers.h"
#include "Dynamics/Mireo_Dynamics_System.h"
#include "Rendering/Mireo_Colour.h"
#include "Rendering/Mireo_Module_System.h"
#include "SpecialFX/Mireo_EffectPass.h"

#include <utility>

namespace
{
constexpr float SHARD_LEAST_STEP = 0.04f; // seconds: a pane's step is some 400 sweeps through the level
constexpr float SHARD_BOUNCE = 0.5f;
constexpr float SHARD_GRAVITY = 13.0f;
constexpr float SHARD_DRAG = 0.025f;               // of its speed, in a second
constexpr float SHARD_FRICTION = 0.5f;             // what a touching corner keeps of its speed along the ground
constexpr float SHARD_TOUCH_SQUARED = 1e-6f;       // a corner that ends so far from its free flight has met something
constexpr float SHARD_REST_SPEEDS_SQUARED = 0.75f; // of two touching corners together
constexpr float SHARD_MAX_SPEED_GAP = 10.0f;       // between the ends of an edge
constexpr float SHARD_SHARED_SPEED = 0.25f;

// Through the level, as far as it gets.
void Shard_PullTo( Mireo_Vector_3& xPoint, const Mireo_Vector_3& xTarget, float fSeconds )
{
    // The speed that covers the gap in just this step. It is a local value, so a bounce on the way
    // does not touch the corner's own velocity.
    Mireo_Vector_3 xVelocity = ( xTarget - xPoint ) / fSeconds;
    Mireo_Dynamics_System::MovePointWithBounce( xPoint, xVelocity, fSeconds, SHARD_BOUNCE );
}
}

void Mireo_Shard::Move( float fSeconds )
{
    // The positions before the step are needed twice: to tell which corners met something, and to
    // find the way each free corner really went.
    const std::array axBefore = m_axCorners;
    std::array<bool, 3> abTouches;
    bool bStands = false; // walls only touch it: it would hang there
    for ( size_t u = 0; Corner & xCorner : m_axCorners )
    {
        // Gravity adds to y, so down is positive. A y speed that is smaller after the sweep means
        // that something beneath has pushed the corner up.
        const float fFall = xCorner.m_xVelocity.y;
        Mireo_Dynamics_System::MovePointWithBounce( xCorner.m_xPosition, xCorner.m_xVelocity, fSeconds, SHARD_BOUNCE );
        const Mireo_Vector_3 xInFreeFlight = axBefore[u].m_xPosition + xCorner.m_xVelocity * fSeconds;
        abTouches[u++] = !xCorner.m_xPosition.IsWithinDistanceSquared( xInFreeFlight, SHARD_TOUCH_SQUARED );
        bStands |= xCorner.m_xVelocity.y < fFall;
    }
    // Before the velocities are worked out, so that the free corners' new directions include what
    // the edges pulled.
    KeepShape( fSeconds );

    for ( size_t u = 0; u < m_axCorners.size(); ++u )
    {
        Mireo_Vector_3& xVelocity = m_axCorners[u].m_xVelocity;
        // A touching corner keeps its bounce in y and loses half its speed along the ground. A
        // free one keeps its speed, less drag, but takes the direction of its actual move; a step
        // of 0.04 seconds leaves it 0.999 of the speed.
        if ( abTouches[u] )
            xVelocity = { xVelocity.x * SHARD_FRICTION, xVelocity.y, xVelocity.z * SHARD_FRICTION };
        else
            xVelocity = ( m_axCorners[u].m_xPosition - axBefore[u].m_xPosition ).Normalised() * xVelocity.Magnitude() *
                        ( 1.0f - SHARD_DRAG * fSeconds );
    }
    ShareVelocities();

    int iTouching = 0;
    float fSpeedsSquared = 0.0f;
    for ( size_t u = 0; u < m_axCorners.size(); ++u )
    {
        // Every touching corner is counted, but only the first two add their speed, to match the
        // limit for two.
        if ( abTouches[u] && ++iTouching <= 2 )
            fSpeedsSquared += m_axCorners[u].m_xVelocity.MagnitudeSquared();
        // After the sum, or gravity would count against coming to rest: a step of 0.04 seconds
        // adds 0.52 to the y speed.
        m_axCorners[u].m_xVelocity.y += SHARD_GRAVITY * fSeconds;
    }
    // Two corners at 0.6 each sum to 0.72 and may rest. Update takes the same time off delay and
    // life, so the delay cannot run out before the life does, and the shard is not moved again.
    if ( bStands && iTouching >= 2 && fSpeedsSquared < SHARD_REST_SPEEDS_SQUARED )
        m_fDelay = m_fLife;
}

// Moves both ends of each edge about its middle until the length is right: ends at 0 and 1.2 with
// a length of 1 go to 0.1 and 1.1. A later edge shifts corners that an earlier one has set, so one
// pass only comes close, and the following steps go on correcting.
void Mireo_Shard::KeepShape( float fSeconds )
{
    for ( size_t u = 0; u < m_axCorners.size(); ++u )
    {
        Mireo_Vector_3& xFrom = m_axCorners[u].m_xPosition;
        Mireo_Vector_3& xTo = m_axCorners[( u + 1 ) % m_axCorners.size()].m_xPosition;
        const Mireo_Vector_3 xMiddle = ( xFrom + xTo ) / 2;
        const Mireo_Vector_3 xHalfEdge = ( xTo - xFrom ).Normalised() * m_axCorners[u].m_fEdgeLength / 2;
        Shard_PullTo( xFrom, xMiddle - xHalfEdge, fSeconds );
        Shard_PullTo( xTo, xMiddle + xHalfEdge, fSeconds );
    }
}

// Holds back corners that tear away from each other. With speeds of 0 and 12 along a line, each
// end takes a quarter of the gap, which gives 3 and 9; their sum stays the same. Gaps up to 10 are
// left alone.
void Mireo_Shard::ShareVelocities()
{
    for ( size_t u = 0; u < m_axCorners.size(); ++u )
    {
        Mireo_Vector_3& xOne = m_axCorners[u].m_xVelocity;
        Mireo_Vector_3& xOther = m_axCorners[( u + 1 ) % m_axCorners.size()].m_xVelocity;
        const Mireo_Vector_3 xGap = xOther - xOne;
        if ( xGap.Magnitude() > SHARD_MAX_SPEED_GAP )
        {
            xOne += xGap * SHARD_SHARED_SPEED;
            xOther -= xGap * SHARD_SHARED_SPEED;
        }
    }
}

void Mireo_Shard_Effect::Initialise( std::span<const Mireo_Shard> axShards, float fFadeTime, uint32_t uColour, int iTextureID )
{
    MIREO_ASSERT( !axShards.empty(), "Error, created a shard effect with no shards" );
    MIREO_ASSERT( axShards.size() <= MAX_SHARDS_PER_EFFECT, "Error, created a shard effect with too many shards" );

    m_uNumberOfActiveShards = std::min( axShards.size(), MAX_SHARDS_PER_EFFECT );
    for ( size_t uShard = 0; uShard < m_uNumberOfActiveShards; ++uShard )
    {
        // Measured on the copy while the shard still has its true shape; KeepShape pulls back to
        // these lengths from then on.
        auto& axCorners = ( m_axShards[uShard] = axShards[uShard] ).m_axCorners;
        for ( size_t u = 0; u < axCorners.size(); ++u )
            axCorners[u].m_fEdgeLength =
                ( axCorners[( u + 1 ) % axCorners.size()].m_xPosition - axCorners[u].m_xPosition ).Magnitude();
    }

    m_fFadeTime = fFadeTime;
    m_fUnspentTime = 0.0f;
    m_uColour = uColour;
    m_iTextureID = iTextureID;
    MeasureBox(); // it is drawn before its first step, or the pane would blink
}

void Mireo_Shard_Effect::Update()
{
    m_fUnspentTime += Mireo_Timers::GetGameFrameTime();
    // The threshold shrinks with the time scale, so that slow motion is not jerky: at 0.5 a step
    // is due after 0.02 seconds. At a scale of 0 it would let a step of no length through, which
    // the first test stops.
    if ( m_fUnspentTime <= 0.0f || m_fUnspentTime < SHARD_LEAST_STEP * Mireo_Timers::GetTimeScale() )
        return;

    const float fSeconds = std::exchange( m_fUnspentTime, 0.0f );
    for ( size_t u = 0; u < m_uNumberOfActiveShards; )
    {
        Mireo_Shard& xShard = m_axShards[u];
        // Tested before the time is taken off, so a shard whose delay runs out within this step
        // starts with the next one.
        if ( xShard.m_fDelay <= 0.0f )
            xShard.Move( fSeconds );
        xShard.m_fLife -= fSeconds;
        xShard.m_fDelay -= fSeconds;
        if ( xShard.m_fLife > 0.0f )
            ++u;
        else
            xShard = m_axShards[--m_uNumberOfActiveShards];
    }
    MeasureBox();
}

void Mireo_Shard_Effect::MeasureBox()
{
    m_xBox = MIREO_EMPTY_AABB;
    for ( const Mireo_Shard& xShard : GetShards() )
    {
        for ( const Mireo_Shard::Corner& xCorner : xShard.m_axCorners )
            m_xBox.AddPoint( xCorner.m_xPosition );
    }
}

void Mireo_Shard_Effect::Render() const
{
    if ( !MIREO_VERIFY( m_uNumberOfActiveShards > 0, "no shards to render!" ) )
        return;

    Mireo_Colour xColour = Mireo_Colour::FromARGB( m_uColour );
    // The first shard stands for all: they start with the same life and lose the same time. With
    // 0.3 seconds left of a 0.75 second fade, alpha is multiplied by 0.4. A life above 0 and below
    // the fade time also means that the divisor is not 0.
    if ( m_axShards[0].m_fLife < m_fFadeTime )
        xColour.m_fAlpha *= m_axShards[0].m_fLife / m_fFadeTime;
    const uint32_t uColour = xColour.ToARGB();

    // Both faces lie on each other, as those of the whole pane do.
    constexpr std::array aiBOTH_FACES = { 0, 1, 2, 0, 2, 1 };
    std::array<Mireo_EffectVertex, MAX_SHARDS_PER_EFFECT * aiBOTH_FACES.size()> axVertices;
    size_t uVertices = 0;
    for ( const Mireo_Shard& xShard : GetShards() )
    {
        for ( const int iCorner : aiBOTH_FACES )
        {
            const Mireo_Shard::Corner& xCorner = xShard.m_axCorners[iCorner];
            axVertices[uVertices++] = Mireo_EffectPass::MakeVertex( xCorner.m_xPosition, uColour, xCorner.m_xTextureCoordinates );
        }
    }

    const Mireo_EffectPass xPass( MireoBlend_Alpha, m_iTextureID );
    xPass.ForEachCamera( [&]( const Mireo_CameraRecord& ) {
        // The sphere has half the box's diagonal as its radius, so it holds every corner. The
        // vertices do not depend on the camera and are built once.
        if ( Mireo_Module_System::IsSphereInCameraFrustum( m_xBox.GetCentre(), m_xBox.GetSize().Magnitude() / 2 ) )
            xPass.Draw( D3DPT::TriangleList, std::span( axVertices ).first( uVertices ) );
    } );
}
