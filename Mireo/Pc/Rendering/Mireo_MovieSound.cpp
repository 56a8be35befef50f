#include "Rendering/Mireo_MovieSound.h"

#include <algorithm>
#include <array>

namespace
{
constexpr int64_t MOVIE_SOUND_BLOCK_FRAMES = 2048;
constexpr int MOVIE_MIN_SAMPLE_RATE = 1000, MOVIE_MAX_SAMPLE_RATE = 384000;
constexpr int MOVIE_MAX_CHANNELS = AV_NUM_DATA_POINTERS;
}

// What lies before is decoded and dropped: that is quick, and exact in every format.
void Mireo_MovieSound::GoTo( int64_t llFrame )
{
    if ( m_xFeed.GetPushed() > 0 )
        StartRound();
    m_xFeed.Clear( llFrame );

    std::array<int16_t, MOVIE_SOUND_BLOCK_FRAMES * Mireo_Mixer::CHANNELS> asDropped;
    for ( int64_t llLeft = llFrame; llLeft > 0; llLeft -= MOVIE_SOUND_BLOCK_FRAMES )
        (void)Read( std::span( asDropped ).first( std::min( llLeft, MOVIE_SOUND_BLOCK_FRAMES ) * Mireo_Mixer::CHANNELS ) );
}

void Mireo_MovieSound::Fill( int64_t llRoundFrames, int64_t llUntil )
{
    int64_t llPushed = m_xFeed.GetPushed();
    llUntil = std::min( llUntil, llPushed + m_xFeed.GetRoom() );
    while ( llPushed < llUntil )
    {
        const int64_t llInRound = llPushed % llRoundFrames;
        if ( llInRound == 0 && llPushed > 0 )
            StartRound();

        const int iFrames = int( std::min( { llUntil - llPushed, llRoundFrames - llInRound, MOVIE_SOUND_BLOCK_FRAMES } ) );
        std::array<int16_t, MOVIE_SOUND_BLOCK_FRAMES * Mireo_Mixer::CHANNELS> asBlock{};
        const std::span asMissing = Read( std::span( asBlock ).first( iFrames * Mireo_Mixer::CHANNELS ) );
        m_llFramesMissing += std::ssize( asMissing ) / Mireo_Mixer::CHANNELS;
        m_xFeed.Push( asBlock.data(), iFrames );
        llPushed += iFrames;
    }
}

void Mireo_MovieSound::StartRound()
{
    m_xTrack.Rewind();
    m_pxResampler.reset();
    m_xFormat = {};
    m_llFramesMissing = 0;
}

// Gives the part that the track has no sound for, and leaves it alone.
std::span<int16_t> Mireo_MovieSound::Read( std::span<int16_t> asOut )
{
    const uint8_t* const apucNothingNew[MOVIE_MAX_CHANNELS] = {};
    asOut = Resample( apucNothingNew, 0, asOut );
    while ( !asOut.empty() )
    {
        const AVFrame* const pxFrame = m_xTrack.Decode();
        if ( !pxFrame )
            return Resample( nullptr, 0, asOut ); // the tail that the filter holds back
        PrepareResampler( { pxFrame->format, pxFrame->sample_rate, pxFrame->ch_layout.nb_channels } );
        asOut = Resample( pxFrame->extended_data, pxFrame->nb_samples, asOut );
    }
    return asOut;
}

// Gives the part of the output that is still to be filled.
std::span<int16_t> Mireo_MovieSound::Resample( const uint8_t* const* ppucPlanes, int iFrames, std::span<int16_t> asOut )
{
    if ( !m_pxResampler )
        return asOut;

    uint8_t* pucOut = reinterpret_cast<uint8_t*>( asOut.data() );
    const int iFilled = swr_convert( m_pxResampler.get(), &pucOut, int( asOut.size() / Mireo_Mixer::CHANNELS ),
                                     const_cast<const uint8_t**>( ppucPlanes ), iFrames );
    return asOut.subspan( std::max( iFilled, 0 ) * Mireo_Mixer::CHANNELS );
}

// The format may change within a file. What no resampler can be had for is left out.
void Mireo_MovieSound::PrepareResampler( const Format& xFormat )
{
    if ( std::exchange( m_xFormat, xFormat ) == xFormat )
        return;

    m_pxResampler.reset();
    if ( xFormat.m_iSampleRate < MOVIE_MIN_SAMPLE_RATE || xFormat.m_iSampleRate > MOVIE_MAX_SAMPLE_RATE ||
         xFormat.m_iChannels > MOVIE_MAX_CHANNELS )
        return;

    AVChannelLayout xIn, xOut;
    av_channel_layout_default( &xIn, xFormat.m_iChannels );
    av_channel_layout_default( &xOut, Mireo_Mixer::CHANNELS );
    SwrContext* pxNew = nullptr;
    swr_alloc_set_opts2( &pxNew, &xOut, AV_SAMPLE_FMT_S16, Mireo_Mixer::SAMPLE_RATE, &xIn,
                         AVSampleFormat( xFormat.m_iSampleFormat ), xFormat.m_iSampleRate, 0, nullptr );
    Mireo_MediaPointer<SwrContext> pxResampler( pxNew );
    if ( !pxResampler )
        return;

    // One channel is heard in full on both sides, as a voice is.
    constexpr double MONO_TO_STEREO[] = { 1.0, 1.0 };
    if ( xFormat.m_iChannels == 1 )
        swr_set_matrix( pxResampler.get(), MONO_TO_STEREO, 1 );
    if ( swr_init( pxResampler.get() ) >= 0 )
        m_pxResampler = std::move( pxResampler );
}
