/*
 * Measures what it costs to advance and pose a crowd of animated bodies with more and more
 * animation layers, and then to test a ray against each. A Crowd builds its bodies once; Measure
 * runs whole frames over them and counts the allocations made meanwhile. The skins and clips have
 * to be added first, since the bodies ask for them by name.
 */
#include "Bench/Bench.h"
#include "Core/Mireo_LOS_Data.h"
#include "Support/Test_Bodies.h"
#include "Support/Test_Support.h"

#include <deque>

namespace
{
constexpr int BODIES = 60;
constexpr float STEP = 1.0f / 60;

// Soldiers in view, each at another point of his walk, with a turned spine and head, a weapon and a helmet.
class Crowd
{
public:
    explicit Crowd( std::initializer_list<std::pair<const char*, float>> axLayers )
    {
        for ( int iBody = 0; iBody < BODIES; ++iBody )
        {
            Mireo_TrackedAnimation& xBody = m_axBodies.emplace_back( "man" );
            xBody.PlayPrimaryFromTimeByName( "walk", static_cast<float>( iBody ) / BODIES, 1, MireoAnimationFlag_Loop, 0 );
            // Each body has its own duration, from 1 to 1.59, so that the layers of the crowd do
            // not run in step.
            for ( const auto& [szLayer, fWeight] : axLayers )
                xBody.SetDuration( 1 + iBody * 0.01f, xBody.AddAnimationRecordWithFlags( szLayer, fWeight, true, false ) );
            xBody.m_xSpineAngles = xBody.m_xHeadAngles = { 0.2f, 0.4f, 0 };

            for ( const char* szMarker : { "gun", "hel" } )
            {
                auto* pxThing = new Mireo_Animation( "thing" );
                pxThing->PlayPrimaryByName( "thing_rest", true, false );
                xBody.AttachChildAtMarker( pxThing, szMarker, true );
            }
        }
    }

    void Measure( const char* szWhat )
    {
        // A sum over all 2,000 frames, not a figure for one. It is taken inside the work, so what
        // the measuring itself allocates stays out.
        uint64_t uAllocations = 0;
        Bench_Measure( szWhat, 2000, [&] {
            const uint64_t uBefore = Test_CountAllocations();
            Test_NextFrame();
            for ( int iBody = 0; iBody < BODIES; ++iBody )
                m_axBodies[iBody].Update( { 0, 0, static_cast<float>( iBody ) }, MIREO_IDENTITY_3X3, STEP );
            uAllocations += Test_CountAllocations() - uBefore;
        } );
        std::printf( "    allocations in all frames: %d\n", static_cast<int>( uAllocations ) );
    }

    // A deque leaves its elements in place as it grows, so a body never has to be moved.
    std::deque<Mireo_TrackedAnimation> m_axBodies;
};

TEST( Bench, Bodies )
{
    Test_Bodies xBodies;
    const Mireo_Hierarchy& xMan = Test_AddHumanSkin( "man" );
    Test_AddSwayAnim( "walk", xMan, 0, TEST_HUMAN_BONES - 1 );
    Test_AddSwayAnim( "arms", xMan, 2, 20 );
    Test_AddSwayAnim( "aim", xMan, 2, 20 );
    Test_AddSwayAnim( "face", xMan, 7, 10 );
    Test_AddRestAnim( "thing_rest", Test_AddChainSkin( "thing", 1 ) );

    // A temporary crowd is gone by the end of its statement, before the next is built. The last
    // one has a name because the rays need it.
    Crowd( {} ).Measure( "60 bodies of 27 bones advanced and posed, 1 slot" );
    Crowd( { { "arms", 1 }, { "face", 1 } } ).Measure( "... 3 slots: legs, arms, face" );
    // The walk and four layers make the five slots; the two at half weight are those that fade.
    Crowd xBusy( { { "arms", 1 }, { "aim", 0.5f }, { "face", 1 }, { "face", 0.5f } } );
    xBusy.Measure( "... 5 slots, two of them fading" );

    Bench_Measure( "a ray at each of the 60", 500, [&] {
        Mireo_LOS_OutputData xOutput;
        // Each body is tested as if it stood at the origin, so one ray, coming from z = -5, serves
        // for all.
        for ( const Mireo_Animation& xBody : xBusy.m_axBodies )
            xBody.LOSTest( {}, MIREO_IDENTITY_3X3, { { 0, -1.3f, -5 }, { 0, 0, 1 } }, xOutput );
    } );
}
}
