#include "Rendering/Mireo_MoviePictures.h"

#include <algorithm>

namespace
{
constexpr AVPixelFormat MOVIE_PIXEL_FORMAT = AV_PIX_FMT_BGRA;
constexpr int MOVIE_PIXEL_BYTES = 4;
constexpr uint32_t MOVIE_BLACK = 0xFF000000;
constexpr double MOVIE_MIN_RATE = 1.0, MOVIE_MAX_RATE = 240.0; // a picture must be shorter than the sound that is kept ahead
}

bool Mireo_MoviePictures::Prepare()
{
    const AVStream& xStream = m_xTrack.GetStream();
    m_xSecondsPerPicture = xStream.avg_frame_rate.num > 0 ? av_inv_q( xStream.avg_frame_rate ) : xStream.time_base;
    const double dRate = av_q2d( av_inv_q( m_xSecondsPerPicture ) );
    if ( !( dRate >= MOVIE_MIN_RATE && dRate <= MOVIE_MAX_RATE ) )
        return false;

    m_pxConverted->width = xStream.codecpar->width;
    m_pxConverted->height = xStream.codecpar->height;
    m_pxConverted->format = MOVIE_PIXEL_FORMAT;
    if ( std::max( GetWidth(), GetHeight() ) > Mireo_MovieTrack::MAX_PICTURE_SIDE ||
         av_frame_get_buffer( m_pxConverted.get(), 0 ) < 0 )
        return false;

    const int iPixels = m_pxConverted->linesize[0] / MOVIE_PIXEL_BYTES * GetHeight();
    std::fill_n( reinterpret_cast<uint32_t*>( m_pxConverted->data[0] ), iPixels, MOVIE_BLACK );
    return true;
}

// Every picture on the way is decoded: later ones may build on it.
void Mireo_MoviePictures::MoveTo( int iPicture )
{
    if ( iPicture < std::exchange( m_iWanted, iPicture ) )
    {
        m_xTrack.Rewind();
        m_pxAhead = nullptr;
    }

    for ( int64_t llNumber = -1; llNumber < iPicture; )
    {
        if ( !m_pxAhead )
            m_pxAhead = m_xTrack.Decode();
        if ( !m_pxAhead )
            return;
        llNumber = GetNumber( *m_pxAhead, iPicture );
        if ( llNumber > iPicture )
            return;
        av_frame_unref( m_pxCurrent.get() );
        av_frame_ref( m_pxCurrent.get(), std::exchange( m_pxAhead, nullptr ) );
    }
}

// Through a picture of our own: the converter writes beyond the ends of rows, which the caller's buffer has no room for.
void Mireo_MoviePictures::CopyTo( uint8_t* pucBits, int iPitch )
{
    if ( m_pxCurrent->data[0] )
        Convert();
    for ( int iRow = 0; iRow < GetHeight(); ++iRow )
        std::copy_n( m_pxConverted->data[0] + iRow * m_pxConverted->linesize[0], GetWidth() * MOVIE_PIXEL_BYTES,
                     pucBits + ptrdiff_t( iRow ) * iPitch );
}

int64_t Mireo_MoviePictures::GetNumber( const AVFrame& xPicture, int64_t llUndated ) const
{
    if ( xPicture.best_effort_timestamp == AV_NOPTS_VALUE )
        return llUndated;
    return av_rescale_q( xPicture.best_effort_timestamp, m_xTrack.GetStream().time_base, m_xSecondsPerPicture );
}

void Mireo_MoviePictures::Convert()
{
    const AVFrame& xFrom = *m_pxCurrent;
    m_pxConverter.reset( sws_getCachedContext( m_pxConverter.release(), xFrom.width, xFrom.height, AVPixelFormat( xFrom.format ),
                                               GetWidth(), GetHeight(), MOVIE_PIXEL_FORMAT, SWS_BILINEAR, nullptr, nullptr,
                                               nullptr ) );
    if ( m_pxConverter )
        sws_scale( m_pxConverter.get(), xFrom.data, xFrom.linesize, 0, xFrom.height, m_pxConverted->data,
                   m_pxConverted->linesize );
}
