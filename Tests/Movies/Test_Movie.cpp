/*
 * Plays generated films and sounds through Mireo_Movie and checks which picture is shown and which
 * samples are heard. The fixture writes a file into a test data folder, opens it and then
 * alternates Service, which fetches a due picture, with Listen, which renders the mixer. Time
 * passes for the film only as samples are rendered, so a stall is simply a long Listen without a
 * Service. Each sample of the test film is its own position plus one and each picture carries its
 * number as a colour, so expected values can be computed exactly.
 */
#include "Media/Content_MovieWriter.h"
#include "Rendering/Mireo_Movie.h"
#include "Sound/Mireo_Mixer.h"
#include "Support/Test_Film.h"
#include "Support/Test_GameFolders.h"

#include <numbers>

namespace
{
constexpr int TICK = 44100 / 60; // samples in a frame of the game

class Movie : public testing::Test
{
protected:
    // The film is asked for as intro.bik although the file has another extension and other
    // capitals, so the lookup is tested too. WAV and Ogg bytes also arrive under names that do not
    // fit them. After false there is no film, and Service must not be called.
    bool Open( std::span<const uint8_t> aucFile, bool bLooping = false, const char* szFile = "Video/Intro.avi" )
    {
        m_pxMovie.reset();
        m_xFolders.m_xData.Write( szFile, aucFile );
        m_pxMovie = Mireo_Movie::Open( "video\\intro.bik" );
        m_bLooping = bLooping;
        m_asHeard.clear();
        if ( m_pxMovie )
        {
            m_pxMovie->SetLooping( bLooping );
            m_auPicture.assign( m_pxMovie->GetWidth() * m_pxMovie->GetHeight(), 0 );
        }
        return m_pxMovie != nullptr;
    }

    // Without looping, NextFrame is left out on the last picture, so the film rests there. Frames
    // count from 1, hence the comparison with GetNumFrames.
    void Service()
    {
        if ( !m_pxMovie->IsFrameDue() )
            return;
        m_pxMovie->DoFrame();
        m_pxMovie->CopyToBuffer( m_auPicture.data(), m_pxMovie->GetWidth() * 4 );
        if ( m_bLooping || m_pxMovie->GetCurrentFrame() < m_pxMovie->GetNumFrames() )
            m_pxMovie->NextFrame();
    }

    void Listen( int iSamples )
    {
        std::vector<int16_t> asBoth( iSamples * 2 );
        Mireo_Mixer::Render( asBoth.data(), iSamples );
        for ( int i = 0; i < iSamples; ++i )
            m_asHeard.push_back( asBoth[i * 2] );
    }

    // The picture is fetched before the tick's sound, so it belongs to the start of the last tick.
    // After Play( 12 ) that is sample 11 * 735 = 8085, and at 1,764 samples a picture the fifth is
    // shown.
    void Play( int iTicks )
    {
        for ( int i = 0; i < iTicks; ++i )
        {
            Service();
            Listen( TICK );
        }
    }

    // Needs a film with pictures: for a mere sound the width is 0 and the buffer is empty.
    int GetShownFrame() const { return Test_Film::GetFrameOf( m_auPicture[0] ); }

    Test_GameFolders m_xFolders;
    std::unique_ptr<Mireo_Movie> m_pxMovie;
    bool m_bLooping = false;
    std::vector<uint32_t> m_auPicture;
    std::vector<int16_t> m_asHeard; // the left side
};

// Whole waves, so that its end joins its start; its length fits no block of a codec.
constexpr int TONE_SAMPLES = 20100;
// One wave is 100 samples and the tone has 201 of them, so the formula also holds for positions
// beyond the first loop.
int16_t GetToneSample( size_t uSample )
{
    return int16_t( 8000 * std::sin( double( uSample % 100 ) * 2 * std::numbers::pi / 100 ) );
}

std::vector<int16_t> MakeTone()
{
    std::vector<int16_t> asTone;
    for ( int i = 0; i < TONE_SAMPLES; ++i )
        asTone.insert( asTone.end(), 2, GetToneSample( i ) );
    return asTone;
}
}

TEST_F( Movie, ALoopingFilmKeepsStepWithItsSoundAndLeavesNoGap )
{
    ASSERT_TRUE( Open( Test_Film::Encode(), true ) );
    EXPECT_EQ( m_pxMovie->GetNumFrames(), Test_Film::FRAMES );
    EXPECT_FLOAT_EQ( m_pxMovie->GetSecondsPerFrame(), 0.04f );

    // Game frames of every length, some longer than a picture, some longer than the whole film.
    for ( int iTick = 0; iTick < 150; ++iTick )
    {
        Service();
        // Service runs once per round, so after a long round it must go straight to the right
        // picture. With 2,205 samples heard, 2205 / 1764 + 1 gives picture 2.
        ASSERT_EQ( GetShownFrame(), int( m_asHeard.size() ) % Test_Film::SAMPLES / Test_Film::SAMPLES_PER_FRAME + 1 ) << iTick;
        Listen( iTick % 50 == 49 ? 30000 : iTick % 7 == 6 ? 4000 : TICK );
    }
    // Starts after the mixer's fade-in. A gap or a repeat at the seam would shift every later
    // value.
    for ( size_t u = Mireo_Mixer::FADE_FRAMES; u < m_asHeard.size(); ++u )
        ASSERT_EQ( m_asHeard[u], int( u % Test_Film::SAMPLES + 1 ) ) << u;

    EXPECT_GT( m_auPicture.back() & 0xFF, 0xF0u );
    // The mask keeps alpha and the upper halves of red and green, so small coding errors pass.
    EXPECT_EQ( m_auPicture.back() & 0xFFF0F000, 0xFF000000 );
}

TEST_F( Movie, AFilmEndsOnItsLastPictureWithOrWithoutSound )
{
    constexpr int BEFORE_LAST_FADE = Test_Film::SAMPLES - Mireo_Mixer::FADE_FRAMES - 1;
    for ( const bool bWithSound : { true, false } )
    {
        ASSERT_TRUE( Open( Test_Film::Encode( bWithSound ) ) );
        Play( 12 );
        EXPECT_EQ( GetShownFrame(), 5 );
        Listen( 44100 ); // the game stalls beyond the end
        Play( 2 );
        EXPECT_EQ( GetShownFrame(), Test_Film::FRAMES );
        EXPECT_FALSE( m_pxMovie->IsFrameDue() );
        EXPECT_EQ( m_asHeard[BEFORE_LAST_FADE], bWithSound ? BEFORE_LAST_FADE + 1 : 0 );
        EXPECT_THAT( std::vector( m_asHeard.begin() + Test_Film::SAMPLES, m_asHeard.end() ), testing::Each( 0 ) );
    }
}

TEST_F( Movie, ALoopGoesOnAfterALongStall )
{
    ASSERT_TRUE( Open( Test_Film::Encode(), true ) );
    Play( 1 );
    Listen( 5 * 44100 );
    EXPECT_EQ( m_asHeard.back(), 0 );
    Play( 3 );
    // Sound runs dry two seconds in, and the film goes on from there instead of skipping the
    // stall. Three ticks later the last sample is 88200 + 2205 - 1, which in a film of 17,640
    // samples is position 2204 and value 2205.
    EXPECT_EQ( m_asHeard.back(), ( 2 * 44100 + 3 * TICK - 1 ) % Test_Film::SAMPLES + 1 );
}

TEST_F( Movie, PauseVolumeAndOtherTimes )
{
    ASSERT_TRUE( Open( Test_Film::Encode() ) );
    Play( 6 );
    m_pxMovie->Pause( true );
    Play( 20 );
    EXPECT_EQ( m_asHeard.back(), 0 );
    EXPECT_EQ( GetShownFrame(), 3 );

    m_pxMovie->Pause( false );
    m_pxMovie->SetVolume( Mireo_Movie::NORMAL_VOLUME / 2 );
    Play( 2 );
    // Six ticks before the pause and two after it make 5,880 samples, halved by the volume. The 20
    // paused ticks do not count.
    EXPECT_EQ( m_asHeard.back(), 8 * TICK / 2 );

    m_pxMovie->GoTo( 0.0f );
    EXPECT_EQ( m_pxMovie->GetCurrentFrame(), 1 );
    Play( 2 );
    EXPECT_EQ( GetShownFrame(), 1 );
    EXPECT_EQ( m_asHeard.back(), 2 * TICK / 2 );

    m_pxMovie->GoTo( 0.2f );
    Play( 1 );
    // 0.2 seconds are 8,820 samples, which is exactly five pictures, so the sixth is due.
    EXPECT_EQ( GetShownFrame(), 6 );
    EXPECT_NEAR( m_asHeard.back(), ( 0.2f * 44100 + TICK ) / 2, 1 );
    m_pxMovie->GoTo( 1000.0f );
    Play( 2 );
    EXPECT_EQ( GetShownFrame(), Test_Film::FRAMES );
}

TEST_F( Movie, PackedSoundsLoopAtTheirExactLength )
{
    for ( const auto pfnEncode : { Content_MovieWriter::EncodeWav, Content_MovieWriter::EncodeOgg } )
    {
        ASSERT_TRUE( Open( pfnEncode( MakeTone() ), true, "Video/Intro.wav" ) );
        EXPECT_EQ( m_pxMovie->GetWidth(), 0 );
        EXPECT_EQ( m_pxMovie->GetNumFrames(), 14 );
        Play( 100 );

        int iWorst = 0;
        for ( size_t u = Mireo_Mixer::FADE_FRAMES; u < m_asHeard.size(); ++u )
            iWorst = std::max( iWorst, std::abs( m_asHeard[u] - GetToneSample( u ) ) );
        // The margin allows for the loss in Ogg. 73,500 samples cross the seam three times, so an
        // error of two samples per loop would grow to six and differ by nearly 3000.
        EXPECT_LT( iWorst, 2000 );
    }
}

TEST_F( Movie, OtherRatesAndOneChannelAreConverted )
{
    constexpr char HEAD[] = "RIFF\x24\x10\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x22\x56\0\0\x22\x56\0\0\1\0\x08\0data\0\x10\0\0";
    // The last char is the literal's terminating zero and would count as a sample.
    std::vector<uint8_t> aucFile( HEAD, std::end( HEAD ) - 1 ); // 4,096 bytes at 22,050 Hz
    aucFile.insert( aucFile.end(), 4096, 128 + 32 );
    ASSERT_TRUE( Open( aucFile ) );
    Play( 12 );
    // Eight-bit sound is centred on 128, so 160 means 32, or 32 * 256 in 16 bits. At half the rate
    // 4,096 samples last for 8,192, so index 8192 is the first silent one.
    EXPECT_NEAR( m_asHeard[7900], 32 * 256, 2 );
    EXPECT_EQ( m_asHeard[8192], 0 );
}

TEST_F( Movie, TheWriterGivesTheSameBytesEveryTime )
{
    EXPECT_EQ( Test_Film::Encode(), Test_Film::Encode() );
    EXPECT_EQ( Content_MovieWriter::EncodeOgg( MakeTone() ), Content_MovieWriter::EncodeOgg( MakeTone() ) );
    EXPECT_THAT( Content_MovieWriter::EncodeAvi( { .m_iWidth = 0, .m_iFrames = 1, .m_fnPaint = {}, .m_asSound = {} } ),
                 testing::IsEmpty() );
}

TEST_F( Movie, DamagedFilesAreRefusedOrPlayed )
{
    EXPECT_EQ( Mireo_Movie::Open( "video\\missing.bik" ), nullptr );
    EXPECT_FALSE( Open( std::vector<uint8_t>( 100, 'x' ) ) );

    for ( const auto& aucFile :
          { Test_Film::Encode(), Content_MovieWriter::EncodeWav( MakeTone() ), Content_MovieWriter::EncodeOgg( MakeTone() ) } )
    {
        // Playing on is the whole test, as a damaged file has no right result. The 21,470 samples
        // run past the end of the film and of the tone.
        Test_Fuzz( aucFile, 25, [&]( std::span<const uint8_t> aucDamaged ) {
            if ( !Open( aucDamaged ) )
                return;
            Play( 2 );
            Listen( 20000 );
            Service();
        } );
    }
}
