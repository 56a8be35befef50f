/*
 * Times the sound mixer with a hundred voices, and then the writing, opening and playing of a
 * film. The film and its music are made on the spot and written to a test folder, from which the
 * movie player opens them.
 */
#include "Bench/Bench.h"
#include "Media/Content_MovieWriter.h"
#include "Rendering/Mireo_Movie.h"
#include "Sound/Mireo_SoundBuffer.h"
#include "Support/Test_GameFolders.h"

TEST( Bench, Mixer )
{
    // 100,000 bytes are 50,000 samples of 16 bits, a little over two seconds at 22,050 a second.
    const std::vector<uint8_t> aucSound( 100000, 7 );
    std::vector<std::unique_ptr<Mireo_SoundBuffer>> apxVoices;
    for ( int i = 0; i < 100; ++i )
    {
        apxVoices.push_back( std::make_unique<Mireo_SoundBuffer>(
            Mireo_Wave::Create( { .m_usChannels = 1, .m_uSamplesPerSecond = 22050, .m_usBitsPerSample = 16 }, aucSound ) ) );
        apxVoices.back()->Play( true );
    }
    int16_t asOut[1024 * Mireo_Mixer::CHANNELS];
    Bench_Measure( "23 ms of 100 voices", 200, [&] { Mireo_Mixer::Render( asOut, 1024 ); } );
}

TEST( Bench, Movie )
{
    constexpr int WIDTH = 640, HEIGHT = 480, RATE = 25, SECONDS = 4;
    const std::vector<int16_t> asSound( SECONDS * Mireo_Mixer::SAMPLE_RATE * Mireo_Mixer::CHANNELS, 100 );
    // A grey pattern that moves one pixel to the left with each frame, so that no picture equals
    // the last. In frame 0, the pixel at x = 3, y = 1 is 3 ^ 1 = 2, which gives 0x020202.
    const auto Paint = []( int iFrame, std::span<uint32_t> auPixels ) {
        for ( size_t u = 0; u < auPixels.size(); ++u )
            auPixels[u] = uint32_t( ( ( u % WIDTH + iFrame ) ^ u / WIDTH ) % 256 * 0x010101 );
    };
    const Test_GameFolders xFolders;
    Bench_Measure( "writing 4 s of film", 1, [&] {
        xFolders.m_xData.Write( "film.avi",
                                Content_MovieWriter::EncodeAvi( { WIDTH, HEIGHT, RATE, SECONDS * RATE, Paint, asSound } ) );
    } );
    xFolders.m_xData.Write( "music.ogg", Content_MovieWriter::EncodeOgg( asSound ) );

    // Outlives the loop on purpose: the film is opened last, so that is what the frames below are
    // taken from.
    std::unique_ptr<Mireo_Movie> pxMovie;
    for ( const char* szName : { "music.ogg", "film.avi" } )
    {
        Bench_Measure( ( std::string( "starting " ) + szName ).c_str(), 9, [&] {
            pxMovie = Mireo_Movie::Open( szName );
            pxMovie->DoFrame();
        } );
    }

    std::vector<uint32_t> auPicture( WIDTH * HEIGHT );
    Bench_Measure( "a frame of 640 x 480", 300, [&] {
        int16_t asOut[Mireo_Mixer::SAMPLE_RATE / RATE * Mireo_Mixer::CHANNELS];
        // One picture's share of sound is mixed for every picture, so that sound and film advance
        // together.
        Mireo_Mixer::Render( asOut, Mireo_Mixer::SAMPLE_RATE / RATE );
        pxMovie->NextFrame();
        pxMovie->DoFrame();
        pxMovie->CopyToBuffer( auPicture.data(), WIDTH * sizeof( uint32_t ) );
    } );
}
