#include "Sounds/Content_Ambience.h"

#include "Content_Output.h"
#include "Media/Content_MovieWriter.h"
#include "Sounds/Content_Noises.h"
#include "Toolkit/Content_Noise.h"

namespace
{
constexpr float AMBIENCE_SECONDS = 24;

Content_Wave Ambience_MakeBirdSong( Content_Random& xRandom )
{
    const float fPitch = xRandom.Between( 2400, 4200 ), fSlide = xRandom.Between( 0.7f, 1.3f ),
                fNote = xRandom.Between( 0.05f, 0.12f );
    Content_Wave xSong;
    for ( int iNote = int( xRandom.Between( 3, 8 ) ); iNote > 0; --iNote )
    {
        const float fFrom = fPitch * xRandom.Between( 0.9f, 1.1f );
        xSong.Add( Content_Wave::Sweep( fNote, fFrom, fFrom * fSlide ).Fade( fNote / 3, fNote / 2 ),
                   float( iNote ) * 1.6f * fNote );
    }
    return xSong;
}

Content_Wave Ambience_MakeCreak( Content_Random& xRandom )
{
    return Content_MakeKnock( uint32_t( xRandom.Between( 0, 1000 ) ), xRandom.Between( 140, 300 ) );
}

Content_Wave Ambience_MakeChough( Content_Random& xRandom )
{
    const float fPitch = xRandom.Between( 2000, 2800 );
    return Content_Wave::Sweep( 0.16f, 1.25f * fPitch, fPitch ).Fade( 0.03f, 0.1f );
}

Content_Wave Ambience_MakeDrip( Content_Random& xRandom )
{
    const float fPitch = xRandom.Between( 700, 1900 );
    return Content_MakeThump( fPitch, 1.6f * fPitch, 0.009f );
}

// Both ears have the same gusts, of different noise.
template <int iPITCH> Content_Wave Ambience_MakeWind( uint32_t uSeed )
{
    return Content_MakeGusts( uSeed, 1, AMBIENCE_SECONDS, iPITCH );
}

Content_Wave Ambience_MakeRain( uint32_t uSeed )
{
    return Content_MakeRain( uSeed, AMBIENCE_SECONDS );
}

// Wind or rain, and now and then something from anywhere between left and right.
std::vector<uint8_t> Ambience_Make( Content_Wave ( *pfnMakeAir )( uint32_t uSeed ),
                                    Content_Wave ( *pfnMakeEvent )( Content_Random& ), float fMeanPause, float fLevel )
{
    Content_Random xRandom( 1 );
    Content_Wave xLeft = pfnMakeAir( 20 ).Level( 0.15f ), xRight = pfnMakeAir( 30 ).Level( 0.15f );
    for ( float fTime = 0; fTime < AMBIENCE_SECONDS; fTime += fMeanPause * xRandom.Between( 0.3f, 1.7f ) )
    {
        const Content_Wave xEvent = pfnMakeEvent( xRandom );
        const float fLoudness = xRandom.Between( 0.15f, 0.6f ), fPan = xRandom.Between( 0, 1 );
        xLeft.Add( xEvent, fTime, fLoudness * ( 1 - fPan ) );
        xRight.Add( xEvent, fTime, fLoudness * fPan );
    }
    const std::vector<int16_t> asLeft = xLeft.Loop( AMBIENCE_SECONDS ).Normalise( fLevel ).GetSamples();
    const std::vector<int16_t> asRight = xRight.Loop( AMBIENCE_SECONDS ).Normalise( fLevel ).GetSamples();
    return Content_MovieWriter::EncodeWav( Content_Wave::ToStereoAtDoubleRate( asLeft, asRight ) );
}
}

void Content_WriteAmbience( Content_Output& xOutput )
{
    xOutput.Write( CONTENT_AMBIENCE_MORNING, Ambience_Make( Ambience_MakeWind<185>, Ambience_MakeBirdSong, 1.6f, 0.06f ) );
    xOutput.Write( CONTENT_AMBIENCE_ROOM, Ambience_Make( Ambience_MakeWind<110>, Ambience_MakeCreak, 5, 0.04f ) );
    xOutput.Write( CONTENT_AMBIENCE_HEIGHTS, Ambience_Make( Ambience_MakeWind<200>, Ambience_MakeChough, 7, 0.14f ) );
    xOutput.Write( CONTENT_AMBIENCE_RAIN, Ambience_Make( Ambience_MakeRain, Ambience_MakeDrip, 0.3f, 0.14f ) );
}
