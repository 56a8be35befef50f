#pragma once

// The pictures or the sound of a movie file, decoded in order. Each track reads the file for itself, so that sound can run far
// ahead of the pictures, and into the next round, without anything being queued. Only for Mireo_Movie.

#include "Rendering/Mireo_MediaPointers.h"

#include <string>

class Mireo_MovieTrack
{
public:
    static constexpr int MAX_PICTURE_SIDE = 4096;

    // False, and the track stays empty, when the file has no such stream that can be decoded.
    bool Open( const std::string& xPath, AVMediaType eType );
    void Rewind(); // an empty track stays so

    // Decodes the next packet's worth. Null at the end; what it points to holds until the next call.
    const AVFrame* Decode();

    bool IsOpen() const { return m_pxDecoder != nullptr; }
    const AVStream& GetStream() const { return *m_pxStream; }
    int64_t GetLength( AVRational xUnit ) const; // as the file states it, in units of so many seconds; 0 when it doesn't

private:
    void OpenFile();
    bool OpenDecoder();
    void SendPacket();

    std::string m_xPath;
    AVMediaType m_eType = AVMEDIA_TYPE_UNKNOWN;
    Mireo_MediaPointer<AVFormatContext> m_pxFile;
    Mireo_MediaPointer<AVCodecContext> m_pxDecoder;
    AVStream* m_pxStream = nullptr;
    Mireo_MediaPointer<AVPacket> m_pxPacket{ av_packet_alloc() };
    Mireo_MediaPointer<AVFrame> m_pxFrame{ av_frame_alloc() };
    bool m_bFileEnded = false;
};
