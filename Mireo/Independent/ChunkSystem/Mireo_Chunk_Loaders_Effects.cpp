// Sky, weather, coronas and fragments.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Rendering/Mireo_TextureManagement.h"
#include "SpecialFX/Mireo_Extended_Particle_Rain_System.h"
#include "SpecialFX/Mireo_Fragment_System.h"
#include "SpecialFX/Mireo_Skybox.h"
#include "SpecialFX/Mireo_StaticCorona_System.h"
#include "SpecialFX/Mireo_Weather_System.h"

namespace
{
// Of the sky's chunk, each named after what it brought.
enum
{
    SKYBOX_VERSION_COLOUR = 1,
    SKYBOX_VERSION_FACES,
    SKYBOX_VERSION_DOME,
    SKYBOX_VERSION_DOME_FLAG,
    SKYBOX_VERSION_SECOND_DOME,
    SKYBOX_VERSION_FIRST_ORIENTATION,
    SKYBOX_VERSION_SECOND_ORIENTATION,
    MIREO_CHUNK_SKYBOX_VERSION = SKYBOX_VERSION_SECOND_ORIENTATION
};

constexpr int WEATHER_OLDEST_VERSION = 5;
constexpr int WEATHER_VERSION_SECOND_VALUE = 6;
constexpr int WEATHER_CHUNK_VERSION = WEATHER_VERSION_SECOND_VALUE;

constexpr int RAIN_CHUNK_VERSION = 0;
constexpr int MIREO_CHUNK_CORONA_VERSION = 0;

constexpr int MIREO_CHUNK_FRAGMENT_VERSION = 0;
constexpr uint32_t FRAGMENT_CHUNK_FLAG_WHOLE_OBJECT = 1;

// How many names stand behind the rotation. Version 1 has no body and so none, without a report;
// version 2 has the faces, versions 3 and 4 one name more, versions 5 to 7 two more. Any other
// version is reported and gives 0, on which the caller blanks every name.
int Skybox_CountNames( int iVersion )
{
    if ( iVersion == SKYBOX_VERSION_COLOUR ||
         !MIREO_VERIFY( iVersion >= SKYBOX_VERSION_FACES && iVersion <= MIREO_CHUNK_SKYBOX_VERSION,
                        "Unexpected skybox version" ) )
        return 0;
    return Mireo_Skybox::NUMBER_OF_FACES + ( iVersion >= SKYBOX_VERSION_DOME ) + ( iVersion >= SKYBOX_VERSION_SECOND_DOME );
}

void Skybox_ReadFlags( Mireo_RecordCursor& xBody, int iVersion )
{
    if ( iVersion >= SKYBOX_VERSION_DOME_FLAG )
        Mireo_Skybox::s_bDomeLayer = xBody.ReadFlag();
    // The version is asked first, so a flag that the file doesn't have is not read but set to
    // false. Version 6 reads the first of the two alone.
    Mireo_Skybox::s_bFirstFaceOrientation = iVersion >= SKYBOX_VERSION_FIRST_ORIENTATION && xBody.ReadFlag();
    Mireo_Skybox::s_bSecondFaceOrientation = iVersion >= SKYBOX_VERSION_SECOND_ORIENTATION && xBody.ReadFlag();
    // The file holds the dome names even when the layer is off, so they are read first and blanked
    // only now.
    if ( !Mireo_Skybox::s_bDomeLayer )
    {
        Mireo_Skybox::SetTextureName( "", Mireo_Skybox::TEXTURE_DOME );
        Mireo_Skybox::SetTextureName( "", Mireo_Skybox::TEXTURE_SECOND_DOME );
    }
}
}

bool Mireo_Chunk_Loaders::LoadSkyboxChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    const int iVersion = xHeader.m_iVersion;
    MIREO_ASSERT( iVersion <= MIREO_CHUNK_SKYBOX_VERSION, "Unrecognised chunk version" );
    Mireo_Skybox::SetColour( xHeader.GetExtraFloat( 0 ), xHeader.GetExtraFloat( 1 ), xHeader.GetExtraFloat( 2 ) );

    // Version 1 is the colour in the header's extra words and nothing else. Reading a rotation or
    // flags from its body would run past the end.
    const bool bHasBody = iVersion != SKYBOX_VERSION_COLOUR;
    Mireo_Skybox::SetRotation( bHasBody ? xBody.Read<float>() : 0.0f );
    const int iNames = Skybox_CountNames( iVersion );
    // Runs over all textures, not just those with a name in the file, so that no name of an
    // earlier sky stays. A version 2 file fills the faces and blanks the rest.
    for ( int iTexture = 0; iTexture < Mireo_Skybox::NUMBER_OF_TEXTURES; ++iTexture )
        Mireo_Skybox::SetTextureName( iTexture < iNames ? xBody.ReadText() : "", iTexture );
    if ( bHasBody )
        Skybox_ReadFlags( xBody, iVersion );
    return true;
}

bool Mireo_Chunk_Loaders::LoadWeatherChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    // Comes before the fields, as version 5 has no second value and leaves that setting as it is
    // after this call.
    Mireo_Weather_System::Reset();
    MIREO_ASSERT( xHeader.m_iVersion >= WEATHER_OLDEST_VERSION, "Chunk version is no longer supported. Please re-export." );
    MIREO_ASSERT( xHeader.m_iVersion <= WEATHER_CHUNK_VERSION,
                  "Chunk version is newer than current build supports. You need new code." );

    Mireo_WeatherSettings& xSettings = Mireo_Weather_System::s_xSettings;
    // The extra words are read as packed bytes: the count at 0, three flags of a byte each at 4, 5
    // and 6, then one byte of padding that Align passes, and the first value at 8.
    auto xWords = Mireo_RecordCursor::Reader( xHeader.m_auExtra, sizeof( xHeader.m_auExtra ) );
    const auto uNumberOfBoxes = xWords.Read<uint32_t>();
    xWords.ByteFlag( Mireo_Weather_System::s_bRaining );
    xWords.ByteFlag( Mireo_Weather_System::s_bLensDrops );
    xWords.ByteFlag( xSettings.m_bFlag );
    xWords.Align( sizeof( uint32_t ) );
    xWords.Field( xSettings.m_fFirstValue );
    if ( xHeader.m_iVersion >= WEATHER_VERSION_SECOND_VALUE )
        xWords.Field( xSettings.m_fSecondValue );

    Mireo_Weather_System::SetBoxes( xBody.ReadArray<Mireo_WeatherBox>( uNumberOfBoxes ) );
    xBody.Field( xSettings.m_auTrailingWords );
    return true;
}

bool Mireo_Chunk_Loaders::LoadRainChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( xHeader.m_iVersion <= RAIN_CHUNK_VERSION, "Unrecognised chunk version. You may need new code." );
    // The rain's bytes are cut out by the size in front of them, so the trailer is looked for
    // right behind them, whatever ReadChunk took.
    Mireo_RecordCursor xRain = xBody.SubCursor( xBody.Read<uint32_t>() );
    const bool bRead = Mireo_Extended_Particle_Rain_System::ReadChunk( xRain );
    MIREO_ASSERT( bRead && xRain.GetBytesLeft() == 0, "Wrong number of bytes read" );
    // The trailer is checked first, so it is tested and reported even when the rain itself could
    // not be read.
    return MIREO_VERIFY( xBody.Marker( Mireo_RainSettings::TRAILER ), "Trailer check failed" ) && bRead;
}

bool Mireo_Chunk_Loaders::LoadCoronaChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( xHeader.m_iVersion <= MIREO_CHUNK_CORONA_VERSION, "Unknown chunk version" );
    // Checked against the body before anything is allocated for that number.
    if ( !xBody.CheckCount( xHeader.m_auExtra[0], Mireo_StaticCorona::RECORD_SIZE ) )
        return false;

    Mireo_StaticCorona_System::AllocateCoronas( static_cast<int>( xHeader.m_auExtra[0] ) );
    for ( int iCorona = 0; iCorona < Mireo_StaticCorona_System::GetNumberOfCoronas(); ++iCorona )
    {
        Mireo_StaticCorona& xCorona = *Mireo_StaticCorona_System::GetCorona( iCorona );
        xBody.Field( xCorona );
        // The file has its own texture indices. MIREO_TEXTURE_NONE isn't one of them and must not
        // go through the conversion.
        if ( xCorona.m_iTextureID != MIREO_TEXTURE_NONE )
            xCorona.m_iTextureID = Mireo_TextureManagement::ConvertTextureIndex( xCorona.m_iTextureID );
        Mireo_StaticCorona_System::UpdateCorona( xCorona );
    }
    return true;
}

bool Mireo_Chunk_Loaders::LoadFragmentChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( xHeader.m_iVersion <= MIREO_CHUNK_FRAGMENT_VERSION, "Unknown chunk version" );
    const auto uKey = xBody.Read<uint32_t>();
    Mireo_FragmentType* pxType = nullptr;
    // A body too short for the key is turned away before a type is made for it.
    if ( xBody.HasFailed() || !Mireo_Fragment_System::FindOrAddFragmentType( uKey, pxType ) )
        return false;

    pxType->m_bWholeObject = xHeader.m_uFlags & FRAGMENT_CHUNK_FLAG_WHOLE_OBJECT;
    xBody.CountedArray( pxType->m_axPieces );
    return true;
}
