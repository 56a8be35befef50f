#pragma once

// Owning pointers to the objects of FFmpeg's libraries. Only for the source files that read or write movies: it brings their
// headers.

extern "C"
{
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <memory>

struct Mireo_MediaDeleter
{
    void operator()( AVFormatContext* pxInput ) const { avformat_close_input( &pxInput ); }
    void operator()( AVCodecContext* pxCodec ) const { avcodec_free_context( &pxCodec ); }
    void operator()( AVFrame* pxFrame ) const { av_frame_free( &pxFrame ); }
    void operator()( AVPacket* pxPacket ) const { av_packet_free( &pxPacket ); }
    void operator()( SwrContext* pxResampler ) const { swr_free( &pxResampler ); }
    void operator()( SwsContext* pxConverter ) const { sws_freeContext( pxConverter ); }
};

template <class T> using Mireo_MediaPointer = std::unique_ptr<T, Mireo_MediaDeleter>;
