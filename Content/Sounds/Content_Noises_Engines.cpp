// Machines that run. All are loops.

#include "Sounds/Content_Noises.h"

#include "Core/Mireo_Maths.h"
#include "Toolkit/Content_Noise.h"

#include <cmath>

namespace
{
constexpr float ENGINES_LOOP_SECONDS = 3;

// Its cylinders fire in turn, each with a strength of its own, which is the beat of an engine: equal ones are a drum machine.
struct Bangs
{
    float m_fRate; // a second
    int m_iCylinders;
    float m_fHalfLife;
    float m_fHiss;   // the share of noise in a bang
    float m_fUneven; // how much weaker a cylinder may be
    float m_fWander; // of the rate
};

struct Engine
{
    Bangs m_xBangs;
    float m_fPipe, m_fSharpness, m_fTilt; // hertz of the exhaust; how much weaker each higher resonance is
    float m_fDrive;
    float m_fValves, m_fTicks; // hertz and level
};

// clang-format off
constexpr Engine s_axEngines[] =
{   //  rate cyl half-life hiss uneven wander   pipe  q     tilt  drive valves ticks
    { {  31,  6, 0.006f, 0.46f, 0.2f,  0.029f }, 117, 3.0f, 0.78f, 0.6f, 4000, 0.49f  }, // lorry idles
    { {  70,  6, 0.0045f, 0.5f, 0.05f, 0.02f  },  90, 2.8f, 0.45f, 0.8f, 3700, 0.065f }, // lorry drives
    { {  80,  6, 0.004f, 0.5f,  0.05f, 0.02f  }, 115, 2.8f, 0.42f, 0.8f, 3700, 0.065f }, // car drives
    { {  80,  6, 0.004f, 0.5f,  0.1f,  0.02f  }, 105, 2.6f, 0.50f, 0.8f, 3700, 0.12f  }, // half-track drives
    { {  31,  8, 0.006f, 0.46f, 0.2f,  0.029f }, 100, 3.0f, 0.78f, 0.6f, 4000, 0.45f  }, // armoured car idles
    { {  54,  8, 0.0055f, 0.45f, 0.03f, 0.027f },  63, 3.0f, 0.57f, 0.8f, 3200, 0.063f }, // armoured car drives
    { {  22,  2, 0.006f, 0.31f, 0.39f, 0.046f },  90, 2.8f, 0.73f, 1.5f, 2500, 0.29f  }, // motorcycle idles
    { {  50,  2, 0.003f, 0.4f,  0.05f, 0.05f  }, 100, 1.8f, 0.61f, 4.0f, 2900, 0.09f  }, // motorcycle drives
    { {  60, 12, 0.007f, 0.2f,  0.06f, 0.02f  },  59, 1.7f, 0.89f, 2.7f, 4600, 0.21f  }, // tank idles
    { { 150, 12, 0.011f, 0.5f,  0.2f,  0.005f },  50, 2.6f, 0.41f, 1.8f, 1800, 0.13f  }, // tank drives
    { {  75,  3, 0.003f, 0.45f, 0.24f, 0.015f },  83, 1.5f, 0.58f, 0.7f, 5000, 0.145f }, // aeroplane: blades, not cylinders
};
// clang-format on
static_assert( std::size( s_axEngines ) == CONTENT_ENGINE_COUNT, "one row per engine, in enum order" );

Content_Wave Engines_MakeBangs( uint32_t uSeed, const Bangs& x )
{
    constexpr int WANDERS = 9; // in the loop
    constexpr float LONGEST_SHIFT = 0.3f;
    const int iBangs = int( std::lround( ENGINES_LOOP_SECONDS * x.m_fRate / float( x.m_iCylinders ) ) ) * x.m_iCylinders;
    const Content_Wave xSpark = Content_Wave( 1.0f / Content_Wave::RATE ).Change( []( float, float ) { return 1.0f; } );
    Content_Wave xBangs( ENGINES_LOOP_SECONDS );
    for ( int i = 0; i < iBangs; ++i )
    {
        const float fShare = float( i ) / float( iBangs );
        const float fShift = LONGEST_SHIFT * x.m_fWander * Content_Noise{ uSeed, WANDERS, 1 }.Smooth( fShare * WANDERS, 0 );
        const float fStrength = 1 - x.m_fUneven * Content_CellValue( i % x.m_iCylinders, 0, uSeed );
        xBangs.Add( xSpark, fShare * ENGINES_LOOP_SECONDS + fShift, fStrength );
    }
    Content_Random xRandom( uSeed );
    const float fKept = std::exp2( -1 / ( x.m_fHalfLife * Content_Wave::RATE ) );
    float fPush = 0, fPower = 0; // where bangs overlap it is the powers of their noise that add up
    return xBangs.Loop( ENGINES_LOOP_SECONDS ).Change( [&]( float, float fSpark ) {
        fPush = fPush * fKept + fSpark;
        fPower = fPower * fKept * fKept + fSpark * fSpark;
        return fPush * ( 1 - x.m_fHiss ) + std::sqrt( fPower ) * 1.7f * x.m_fHiss * xRandom.Between( -1, 1 );
    } );
}

// Noise that turns with a blade: the same teeth come round again.
Content_Wave Engines_MakeBladeNoise( uint32_t uSeed, float fSeconds, float fTurnsPerSecond )
{
    constexpr float ALIKE = 0.7f;
    std::vector<float> afTurn( size_t( Content_Wave::RATE / fTurnsPerSecond ) );
    size_t uAt = 0;
    return Content_Wave::Noise( fSeconds, uSeed ).Change( [&]( float fTime, float fNoise ) {
        float& fTooth = afTurn[uAt++ % afTurn.size()];
        fTooth = std::lerp( fNoise, fTooth, ALIKE );
        return fTooth * ( 1 + 0.8f * std::sin( 2 * Mireo_Maths::Pi * fTurnsPerSecond * fTime ) );
    } );
}

Content_Wave Engines_MakeNoise( uint32_t uSeed, float fPitch, float fSharpness )
{
    return Content_FilterLoop( Content_Wave::Noise( ENGINES_LOOP_SECONDS, uSeed ), fPitch, fSharpness );
}

// The bonnet keeps its highs in: with them it hisses, and is taken for anything but an engine.
Content_Wave Engines_PutUnderBonnet( Content_Wave xLoop )
{
    constexpr float HIGHEST = 2500, DIES_AWAY = 0.1f;
    const float fSeconds = xLoop.GetSeconds();
    return xLoop.Add( Content_Wave( DIES_AWAY ), fSeconds ).LowPass( HIGHEST ).Loop( fSeconds );
}

Content_Wave Engines_Make( uint32_t uSeed, Content_Engine eEngine )
{
    const Engine& x = s_axEngines[eEngine];
    const Content_Wave xBangs = Engines_MakeBangs( uSeed, x.m_xBangs );
    Content_Wave xEngine;
    float fLevel = 1;
    for ( const float fResonance : { 1.0f, 2.6f, 7.0f, 18.0f } ) // from the exhaust to the bonnet
    {
        xEngine.Add( Content_FilterLoop( xBangs, std::min( 6000.0f, fResonance * x.m_fPipe ), x.m_fSharpness ), 0, fLevel );
        fLevel *= x.m_fTilt;
    }
    const Bangs xTicks = { 2 * x.m_xBangs.m_fRate, 2 * x.m_xBangs.m_iCylinders, 0.002f, 1, 0.8f, x.m_xBangs.m_fWander };
    return xEngine.Normalise( 1 )
        .Overdrive( x.m_fDrive )
        .Level( 1 )
        .Add( Content_FilterLoop( Engines_MakeBangs( uSeed, xTicks ), x.m_fValves, 0.6f ), 0, x.m_fTicks );
}
}

Content_Wave Content_MakeEngine( uint32_t uSeed, Content_Engine eEngine )
{
    return Engines_PutUnderBonnet( Engines_Make( uSeed, eEngine ) );
}

// What tells it from a lorry: its gears whine, its plates rattle, and it is heavy on the road.
Content_Wave Content_MakeArmouredCar( uint32_t uSeed )
{
    constexpr float GEARS = 440, WHINE = 0.09f, PLATES_PER_SECOND = 11, RATTLE = 0.08f, ROAD = 0.2f;
    constexpr float WANDERS = 3, WANDERS_TURNS = 0.5f; // a second, and by how many turns of its tone
    constexpr float TURN = 2 * Mireo_Maths::Pi;
    const Content_Noise xWander{ uSeed, int( WANDERS * ENGINES_LOOP_SECONDS ), 1 };
    Content_Wave xGears = Content_Wave( ENGINES_LOOP_SECONDS ).Change( [&]( float fTime, float ) {
        const float fTurns = std::fmod( GEARS * fTime, 1.0f ) + WANDERS_TURNS * xWander.Smooth( WANDERS * fTime, 0 );
        return std::sin( TURN * fTurns ) + 0.5f * std::sin( 2 * TURN * fTurns ) + 0.3f * std::sin( 3 * TURN * fTurns );
    } );

    Content_Random xRandom( uSeed );
    Content_Wave xPlates( ENGINES_LOOP_SECONDS );
    uint32_t uPlate = Content_Scramble( uSeed );
    for ( float fTime = 0; fTime < ENGINES_LOOP_SECONDS; fTime += xRandom.Between( 0.3f, 1.7f ) / PLATES_PER_SECOND )
    {
        const float fPitch = xRandom.Between( 900, 2600 ), fLevel = xRandom.Between( 0.2f, 1 );
        xPlates.Add( Content_MakeHiss( ++uPlate, fPitch, 1, 0.006f, 0.0005f ), fTime, fLevel )
            .Add( Content_MakeThump( 1.6f * fPitch, 1.6f * fPitch, 0.012f ), fTime, 0.25f * fLevel );
    }
    // The road has a seed of its own: the engine already uses that noise.
    return Engines_PutUnderBonnet( Engines_Make( uSeed, CONTENT_ENGINE_ARMOURED_CAR_DRIVES )
                                       .Level( 1 )
                                       .Add( xGears.Waver( uSeed, 30, 0.5f ).Level( 1 ), 0, WHINE )
                                       .Add( xPlates.Loop( ENGINES_LOOP_SECONDS ).Level( 1 ), 0, RATTLE )
                                       .Add( Engines_MakeNoise( uSeed + 1, 180, 0.5f ), 0, ROAD ) );
}

// At 20 km/h 36 links a second slap the road, each with its own ring.
Content_Wave Content_MakeTracks( uint32_t uSeed )
{
    constexpr float LINKS_PER_SECOND = 36;
    constexpr int LINKS_THAT_DIFFER = 7, LINKS = 15 * LINKS_THAT_DIFFER;
    constexpr float RESONANCES[] = { 340, 750, 1425, 2325 };
    Content_Random xRandom( uSeed );
    std::vector<Content_Wave> axLinks;
    for ( int i = 0; i < LINKS_THAT_DIFFER; ++i )
    {
        const Content_Wave xSlap = Content_MakeHiss( uSeed + i, 750, 0.7f, 0.003f, 0.002f ).Add( Content_Wave( 0.1f ) );
        Content_Wave& xLink = axLinks.emplace_back( xSlap );
        const float fDetune = xRandom.Between( 0.94f, 1.06f );
        for ( const float fPitch : RESONANCES )
            xLink.Add( Content_Wave( xSlap ).BandPass( fPitch * fDetune, 6.6f ).Normalise( 1 ), 0, 0.25f );
    }
    Content_Wave xTracks( ENGINES_LOOP_SECONDS );
    for ( int i = 0; i < LINKS; ++i )
    {
        const float fTime = ( float( i ) + xRandom.Between( 0, 0.1f ) ) / LINKS_PER_SECOND, fLevel = xRandom.Between( 0.6f, 1 );
        xTracks.Add( axLinks[i % LINKS_THAT_DIFFER], fTime, fLevel );
    }
    return xTracks.Loop( ENGINES_LOOP_SECONDS )
        .Level( 1 )
        .Add( Engines_MakeNoise( uSeed, 1500, 0.4f ).Waver( uSeed, 72, 0.6f ), 0, 0.12f )
        .Add( Engines_MakeNoise( uSeed + 1, 110, 0.5f ), 0, 0.5f );
}

// A circular saw that turns freely, and cuts one board.
Content_Wave Content_MakeSaw( uint32_t uSeed )
{
    constexpr float SECONDS = 6, CUTS_FROM = 0.7f, CUTS_FOR = 4.5f;
    const Content_Wave xBlade = Engines_MakeBladeNoise( uSeed, SECONDS, 50 ).Waver( uSeed, 10, 0.5f );
    Content_Wave xCut, xFree;
    for ( const auto& [fPitch, fSharpness, fLevel] :
          { std::tuple( 2600.0f, 0.5f, 1.0f ), { 6200.0f, 0.6f, 0.8f }, { 1000.0f, 0.8f, 0.45f } } )
        xCut.Add( Content_FilterLoop( xBlade, fPitch, fSharpness ), 0, fLevel );
    for ( const auto& [fPitch, fLevel] : { std::pair( 449.0f, 0.5f ), { 748.0f, 0.35f }, { 1549.0f, 0.3f }, { 2690.0f, 0.25f } } )
        xFree.Add( Content_FilterLoop( xBlade, fPitch, 25 ), 0, fLevel );
    return Content_Wave( CUTS_FROM )
        .Add( xCut.Cut( CUTS_FOR ).Fade( 0.35f, 0.5f ), CUTS_FROM )
        .Add( xFree, 0, 0.15f )
        .Waver( uSeed + 1, 2, 0.4f )
        .Add( Content_FilterLoop( Content_Wave::Noise( SECONDS, uSeed + 2 ), 5000, 0.5f ), 0, 0.08f );
}

// Four strokes of steam to a turn of the wheels, and the joints of the rails.
Content_Wave Content_MakeTrain( uint32_t uSeed )
{
    constexpr float CHUFFS[] = { 1, 0.75f, 0.9f, 0.7f };
    constexpr int NUMBER_OF_CHUFFS = 16; // 5.7 a second
    constexpr float SECONDS = 2.8f, CHUFF_SECONDS = SECONDS / NUMBER_OF_CHUFFS, JOINT_SECONDS = SECONDS / 3, AXLES_APART = 0.12f;
    const Content_Wave xSteam = Content_Wave::Noise( SECONDS, uSeed ).Change( [&]( float fTime, float fNoise ) {
        const float fChuff = fTime / CHUFF_SECONDS, fPast = fChuff - std::floor( fChuff );
        return fNoise * CHUFFS[int( fChuff ) % std::size( CHUFFS )] * std::min( 1.0f, fPast / 0.31f ) * std::exp( -2.5f * fPast );
    } );
    const Content_Wave xJoint =
        Content_MakeHiss( uSeed, 700, 0.8f, 0.01f ).Add( Content_MakeHiss( uSeed + 1, 2600, 0.6f, 0.005f ), 0, 0.4f );
    const auto fnNoise = [&]( float fPitch ) {
        return Content_FilterLoop( Content_Wave::Noise( SECONDS, ++uSeed ), fPitch, 0.5f );
    };
    Content_Wave xTrain = Content_FilterLoop( xSteam, 186, 0.7f );
    xTrain.Add( Content_FilterLoop( xSteam, 930, 0.5f ), 0, 0.52f )
        .Add( fnNoise( 150 ), 0, 0.75f )
        .Add( fnNoise( 2500 ).Waver( uSeed, 4, 0.5f ), 0, 0.09f )
        .Normalise( 1 );
    for ( int i = 0; i < 3; ++i )
        xTrain.Add( xJoint, float( i ) * JOINT_SECONDS, 0.18f ).Add( xJoint, float( i ) * JOINT_SECONDS + AXLES_APART, 0.18f );
    return xTrain.Loop( SECONDS );
}

// It stands under steam, and its pump beats.
Content_Wave Content_MakeSteam( uint32_t uSeed )
{
    Content_Wave xSteam = Engines_MakeNoise( uSeed, 2500, 0.5f ).Waver( uSeed, 4, 0.5f );
    xSteam.Add( Engines_MakeNoise( uSeed + 1, 150, 0.5f ), 0, 0.6f );
    for ( int i = 0; i < 3; ++i )
        xSteam.Add( Content_MakeHiss( uSeed + i, 500, 0.7f, 0.05f, 0.03f ), float( i ), 2 )
            .Add( Content_MakeHiss( uSeed + i, 900, 0.7f, 0.05f, 0.03f ), float( i ) + 0.45f, 1.2f );
    return xSteam.Loop( ENGINES_LOOP_SECONDS );
}

// The motor that turns a turret, with the teeth of its gear.
Content_Wave Content_MakeTurret( uint32_t uSeed )
{
    const Content_Wave xTeeth = Engines_MakeBangs( uSeed, { 180, 6, 0.001f, 0.3f, 0.5f, 0.004f } );
    return Content_FilterLoop( xTeeth, 360, 3 )
        .Add( Content_FilterLoop( xTeeth, 1300, 3 ), 0, 0.6f )
        .Add( Content_FilterLoop( xTeeth, 3100, 2 ), 0, 0.35f )
        .Add( Engines_MakeNoise( uSeed + 1, 700, 0.5f ), 0, 0.4f );
}
