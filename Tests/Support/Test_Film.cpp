#include "Support/Test_Film.h"

#include "Media/Content_MovieWriter.h"

namespace
{
constexpr int FILM_RED_PER_FRAME = 24;
}

std::vector<uint8_t> Test_Film::Encode( bool bWithSound )
{
    std::vector<int16_t> asSound;
    for ( int i = 1; bWithSound && i <= SAMPLES; ++i )
        asSound.insert( asSound.end(), { int16_t( i ), int16_t( -i ) } );

    const auto Paint = []( int iFrame, std::span<uint32_t> auPixels ) {
        std::ranges::fill( auPixels.first( auPixels.size() / 2 ), ( iFrame + 1 ) * FILM_RED_PER_FRAME << 16 );
        std::ranges::fill( auPixels.last( auPixels.size() / 2 ), 0x0000FF );
    };
    return Content_MovieWriter::EncodeAvi( { WIDTH, HEIGHT, FRAMES_PER_SECOND, FRAMES, Paint, asSound } );
}

int Test_Film::GetFrameOf( uint32_t uTopPixel )
{
    return ( int( uTopPixel >> 16 & 0xFF ) + FILM_RED_PER_FRAME / 2 ) / FILM_RED_PER_FRAME;
}
