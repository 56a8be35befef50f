#include "Rendering/Mireo_MovieTrack.h"

namespace
{
// Nothing that a file says may make the library reach for the network.
Mireo_MediaPointer<AVFormatContext> OpenMovieFile( const std::string& xPath )
{
    AVFormatContext* pxFile = avformat_alloc_context();
    pxFile->protocol_whitelist = av_strdup( "file" );
    if ( avformat_open_input( &pxFile, ( "file:" + xPath ).c_str(), nullptr, nullptr ) < 0 )
        return nullptr;
    return Mireo_MediaPointer<AVFormatContext>( pxFile );
}

// The others are skipped from now on. A sound file's cover is no film.
AVStream* SelectStream( AVFormatContext& xFile, AVMediaType eType )
{
    AVStream* pxSelected = nullptr;
    for ( AVStream* pxStream : std::span( xFile.streams, xFile.nb_streams ) )
    {
        if ( !pxSelected && pxStream->codecpar->codec_type == eType && !( pxStream->disposition & AV_DISPOSITION_ATTACHED_PIC ) )
            pxSelected = pxStream;
        else
            pxStream->discard = AVDISCARD_ALL;
    }
    return pxSelected;
}
}

bool Mireo_MovieTrack::Open( const std::string& xPath, AVMediaType eType )
{
    m_xPath = xPath;
    m_eType = eType;
    OpenFile();
    return IsOpen();
}

// Opening again costs a millisecond and, unlike seeking, gives the very first sample in every format.
void Mireo_MovieTrack::Rewind()
{
    if ( IsOpen() )
        OpenFile();
}

int64_t Mireo_MovieTrack::GetLength( AVRational xUnit ) const
{
    if ( m_pxStream->duration > 0 )
        return av_rescale_q( m_pxStream->duration, m_pxStream->time_base, xUnit );
    return m_pxFile->duration > 0 ? av_rescale_q( m_pxFile->duration, av_get_time_base_q(), xUnit ) : 0;
}

void Mireo_MovieTrack::OpenFile()
{
    av_log_set_level( AV_LOG_FATAL );
    m_bFileEnded = false;
    m_pxFile = OpenMovieFile( m_xPath );
    m_pxStream = m_pxFile ? SelectStream( *m_pxFile, m_eType ) : nullptr;
    if ( !m_pxStream || !OpenDecoder() )
    {
        m_pxDecoder.reset();
        m_pxFile.reset();
    }
}

bool Mireo_MovieTrack::OpenDecoder()
{
    const AVCodec* const pxCodec = avcodec_find_decoder( m_pxStream->codecpar->codec_id );
    if ( !pxCodec )
        return false;

    m_pxDecoder.reset( avcodec_alloc_context3( pxCodec ) );
    m_pxDecoder->max_pixels = MAX_PICTURE_SIDE * MAX_PICTURE_SIDE;
    m_pxDecoder->pkt_timebase = m_pxStream->time_base;
    return avcodec_parameters_to_context( m_pxDecoder.get(), m_pxStream->codecpar ) >= 0 &&
           avcodec_open2( m_pxDecoder.get(), pxCodec, nullptr ) >= 0;
}

const AVFrame* Mireo_MovieTrack::Decode()
{
    while ( IsOpen() )
    {
        if ( avcodec_receive_frame( m_pxDecoder.get(), m_pxFrame.get() ) == 0 )
            return m_pxFrame.get();
        if ( m_bFileEnded )
            break;
        SendPacket();
    }
    return nullptr;
}

// A packet that the decoder refuses is lost; the next may be sound again.
void Mireo_MovieTrack::SendPacket()
{
    m_bFileEnded = av_read_frame( m_pxFile.get(), m_pxPacket.get() ) < 0;
    if ( m_bFileEnded )
        avcodec_send_packet( m_pxDecoder.get(), nullptr );
    else if ( m_pxPacket->stream_index == m_pxStream->index && m_pxPacket->size > 0 )
        avcodec_send_packet( m_pxDecoder.get(), m_pxPacket.get() );
    av_packet_unref( m_pxPacket.get() );
}
