#pragma once

// A film's pictures, by their number from 0. One that the file leaves out or has damaged repeats the one before; before the first
// all is black. Only for Mireo_Movie.

#include "Rendering/Mireo_MovieTrack.h"

class Mireo_MoviePictures
{
public:
    Mireo_MovieTrack& GetTrack() { return m_xTrack; }

    bool Prepare(); // once the track is open; false when its size or rate can't be played
    void MoveTo( int iPicture );
    void CopyTo( uint8_t* pucBits, int iPitch );

    int GetWidth() const { return m_pxConverted->width; }
    int GetHeight() const { return m_pxConverted->height; }
    AVRational GetSecondsPerPicture() const { return m_xSecondsPerPicture; }

private:
    int64_t GetNumber( const AVFrame& xPicture, int64_t llUndated ) const;
    void Convert();

    Mireo_MovieTrack m_xTrack;
    AVRational m_xSecondsPerPicture = { 0, 1 };
    int m_iWanted = 0;
    const AVFrame* m_pxAhead = nullptr; // decoded, but its turn has not come
    Mireo_MediaPointer<AVFrame> m_pxCurrent{ av_frame_alloc() }, m_pxConverted{ av_frame_alloc() };
    Mireo_MediaPointer<SwsContext> m_pxConverter;
};
