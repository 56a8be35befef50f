#include "Sound/Mireo_SoundBuffer.h"
#include "Sound/Mireo_SoundFeed.h"
#include "Support/Test_Support.h"

#include <numeric>
#include <thread>

using testing::Each;
using testing::ElementsAre;

namespace
{
std::unique_ptr<Mireo_SoundBuffer> MakeVoice( const std::vector<int16_t>& asSamples, uint32_t uRate = 44100,
                                              uint16_t usChannels = 1 )
{
    return std::make_unique<Mireo_SoundBuffer>(
        Mireo_Wave::Create( { .m_usChannels = usChannels, .m_uSamplesPerSecond = uRate, .m_usBitsPerSample = 16 },
                            { reinterpret_cast<const uint8_t*>( asSamples.data() ), asSamples.size() * 2 } ) );
}

std::vector<int16_t> Render( int iFrames )
{
    std::vector<int16_t> asOut( iFrames * 2, 12345 );
    Mireo_Mixer::Render( asOut.data(), iFrames );
    return asOut;
}

std::vector<int16_t> RenderLeft( int iFrames )
{
    const std::vector<int16_t> asBoth = Render( iFrames );
    std::vector<int16_t> asLeft;
    for ( size_t u = 0; u < asBoth.size(); u += 2 )
        asLeft.push_back( asBoth[u] );
    return asLeft;
}
}

TEST( Mixer, VolumeAndPanAreHundredthsOfADecibel )
{
    const struct
    {
        int m_iVolume, m_iPan, m_iLeft, m_iRight;
    } axCases[] = { { 0, 0, 16000, 16000 },  { -600, 0, 8019, 8019 }, { 0, 1200, 4019, 16000 }, { -600, -600, 8019, 4019 },
                    { 0, -10000, 16000, 0 }, { -10000, 0, 0, 0 },     { 500, 0, 16000, 16000 }, { 0, INT_MIN, 16000, 0 } };
    const auto pxVoice = MakeVoice( { 16000 } );
    pxVoice->Play( true );
    for ( const auto& xCase : axCases )
    {
        pxVoice->SetVolume( xCase.m_iVolume );
        pxVoice->SetPan( xCase.m_iPan );
        EXPECT_THAT( Render( 1 ), ElementsAre( xCase.m_iLeft, xCase.m_iRight ) ) << xCase.m_iVolume << " " << xCase.m_iPan;
    }
}

TEST( Mixer, AOneShotGoesOnAfterAStopAndStartsAgainAfterItsEnd )
{
    const auto pxVoice = MakeVoice( { 10, 20, 30 } );
    EXPECT_THAT( Render( 1 ), Each( 0 ) );
    pxVoice->Play( false );
    EXPECT_THAT( RenderLeft( 1 ), ElementsAre( 10 ) );
    pxVoice->Stop();
    EXPECT_THAT( Render( 1 ), Each( 0 ) );
    pxVoice->Play( false );
    EXPECT_THAT( RenderLeft( 3 ), ElementsAre( 20, 30, 0 ) );
    EXPECT_FALSE( pxVoice->IsPlaying() );
    pxVoice->Play( false );
    EXPECT_THAT( RenderLeft( 1 ), ElementsAre( 10 ) );
}

TEST( Mixer, PitchInterpolatesAlsoAcrossTheEndOfALoop )
{
    const auto pxVoice = MakeVoice( { 0, 100, 400 }, 22050 );
    pxVoice->Play( true );
    EXPECT_THAT( RenderLeft( 8 ), ElementsAre( 0, 50, 100, 250, 400, 200, 0, 50 ) );
    pxVoice->SetFrequency( 88200 );
    EXPECT_THAT( RenderLeft( 4 ), ElementsAre( 100, 0, 400, 100 ) );
}

TEST( Mixer, FormatsAreConvertedOrRefused )
{
    const uint8_t aucBytes[] = { 255, 0, 7 }; // a frame and a half
    const auto pxVoice = std::make_unique<Mireo_SoundBuffer>(
        Mireo_Wave::Create( { .m_usChannels = 2, .m_uSamplesPerSecond = 44100, .m_usBitsPerSample = 8 }, aucBytes ) );
    pxVoice->Play( false );
    EXPECT_THAT( Render( 2 ), ElementsAre( 32512, -32768, 0, 0 ) );

    const Mireo_WaveFormat axBad[] = { { .m_usFormatTag = 2, .m_usChannels = 1, .m_usBitsPerSample = 8 },
                                       { .m_usChannels = 0, .m_usBitsPerSample = 8 },
                                       { .m_usChannels = 1, .m_usBitsPerSample = 24 },
                                       { .m_usChannels = 2, .m_usBitsPerSample = 16 } };
    for ( const Mireo_WaveFormat& xFormat : axBad )
        EXPECT_EQ( Mireo_Wave::Create( xFormat, aucBytes ), nullptr );
}

TEST( Mixer, VoicesAddUpRunOnWhileMutedAndWaitWhilePaused )
{
    auto pxFirst = MakeVoice( { 1, -1, 16000, -16000, 100, 200 }, 44100, 2 );
    const auto pxSecond = MakeVoice( { 1, -1, 16000, -16000, 100, 200 }, 44100, 2 );
    pxFirst->Play( false );
    pxSecond->Play( false );

    Mireo_Mixer::SetMuted( true );
    EXPECT_THAT( Render( 1 ), Each( 0 ) );
    Mireo_Mixer::SetMuted( false );
    Mireo_Mixer::SetPaused( true );
    EXPECT_THAT( Render( 5 ), Each( 0 ) );
    Mireo_Mixer::SetPaused( false );
    EXPECT_THAT( Render( 1 ), ElementsAre( 32000, -32000 ) );
    pxFirst.reset();
    EXPECT_THAT( Render( 1 ), ElementsAre( 100, 200 ) );
}

// Cut-off tops would be rows of equal samples, and a jump in the gain would crackle as they do.
TEST( Mixer, WhatIsTooLoudTogetherGetsQuieterInsteadOfBeingCutOff )
{
    constexpr int PERIOD = 100, SECOND = 441 * PERIOD;
    std::vector<int16_t> asTone;
    for ( int i = 0; i < PERIOD; ++i )
        asTone.push_back( int16_t( 25000 * std::sin( 2 * std::numbers::pi * i / PERIOD ) ) );
    const auto pxFirst = MakeVoice( asTone ), pxSecond = MakeVoice( asTone );
    pxFirst->Play( true );
    EXPECT_EQ( RenderLeft( PERIOD ), asTone );

    pxSecond->Play( true );
    const std::vector<int16_t> asLoud = RenderLeft( SECOND );
    EXPECT_GE( std::ranges::max( asLoud ), 32000 );
    for ( size_t u = 1; u < asLoud.size(); ++u )
        ASSERT_LT( std::abs( asLoud[u] - asLoud[u - 1] ), 4000 ) << u;
    EXPECT_LE( std::ranges::count( asLoud, INT16_MAX ), SECOND / PERIOD );

    pxSecond->Stop();
    Render( SECOND );
    EXPECT_EQ( RenderLeft( PERIOD ), asTone );
}

TEST( Mixer, AFeedKeepsItsOrderRoundTheRingAndStandsStillWhenDry )
{
    Mireo_SoundFeed xFeed;
    std::vector<int16_t> asSound( ( Mireo_SoundFeed::CAPACITY - 5 ) * 2 );
    std::iota( asSound.begin(), asSound.end(), int16_t( 1 ) );
    for ( int iRound = 1; iRound <= 2; ++iRound )
    {
        xFeed.Push( asSound.data(), Mireo_SoundFeed::CAPACITY - 5 );
        EXPECT_EQ( xFeed.GetRoom(), 5 );
        EXPECT_EQ( Render( Mireo_SoundFeed::CAPACITY - 5 ), asSound );
        EXPECT_THAT( Render( 10 ), Each( 0 ) );
        EXPECT_EQ( xFeed.GetPlayed(), iRound * ( Mireo_SoundFeed::CAPACITY - 5 ) );
    }
}

TEST( Mixer, TheDevicePlaysWhileVoicesComeAndGo )
{
    ASSERT_TRUE( Mireo_Mixer::Initialise() );
    const auto pxVoice = MakeVoice( std::vector<int16_t>( 3000, 1 ) );
    pxVoice->Play( false );
    for ( int iTry = 0; iTry < 10000 && pxVoice->IsPlaying(); ++iTry )
    {
        MakeVoice( { 1, 2, 3 } )->Play( true );
        std::this_thread::sleep_for( std::chrono::milliseconds( 1 ) );
    }
    EXPECT_FALSE( pxVoice->IsPlaying() );
    Mireo_Mixer::Shutdown();
}
