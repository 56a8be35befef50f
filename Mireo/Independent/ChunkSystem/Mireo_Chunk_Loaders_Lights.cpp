// A level's lights and fog.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Light/Mireo_Lighting_System.h"
#include "Rendering/Mireo_Fog.h"

namespace
{
// Of the light chunk, each named after what it brought.
enum
{
    LIGHT_VERSION_PHOTONS = 2,
    LIGHT_VERSION_BOXES = 3, // and with them the present record
    LIGHT_VERSION_SECOND_VALUES = 4,
    LIGHT_VERSION_AMBIENT = 5,
    MIREO_CHUNK_LIGHT_VERSION = LIGHT_VERSION_AMBIENT
};
constexpr size_t LIGHT_OLD_RECORD_SIZE = 96;

constexpr int FOG_CHUNK_VERSION = 0;
constexpr uint32_t FOG_CHUNK_FLAG_ENABLED = 1;

// Old records take 96 bytes whatever is read of them, so the sub-cursor keeps the body in step:
// the fields, the three skipped floats and the two flag words come to 72. The cone's share is ( 1
// - cos( half the angle ) ) / 2: a cone of 180 degrees keeps half its intensity, one of 90 about
// 0.146.
Mireo_Light Lights_ReadOldRecord( Mireo_RecordCursor& xBody, int iVersion )
{
    Mireo_RecordCursor xRecord = xBody.SubCursor( LIGHT_OLD_RECORD_SIZE );
    Mireo_Light xLight;
    xRecord.Field( xLight.m_xPosition, xLight.m_xDirection, xLight.m_fRed, xLight.m_fGreen, xLight.m_fBlue, xLight.m_fIntensity,
                   xLight.m_fRange, xLight.m_fConeDegrees, xLight.m_fDarkness );
    xRecord.Skip( 3 * sizeof( float ) );

    uint32_t& uFlags = xLight.m_uFlags;
    // The baking option has a word of its own behind the flags. Whatever the flags say of that bit
    // is dropped, and the lowest bit of the next word decides.
    uFlags = xRecord.Read<uint32_t>() & ~Mireo_Light::FLAG_BAKING_OPTION;
    if ( xRecord.Read<uint32_t>() & 1 )
        uFlags |= Mireo_Light::FLAG_BAKING_OPTION;
    // Must come before the cone's test, which looks at the photon flag: a version 1 light has it
    // cleared here and so can have its intensity scaled.
    if ( iVersion < LIGHT_VERSION_PHOTONS )
        uFlags = ( uFlags & ~Mireo_Light::FLAG_MAKES_PHOTON ) | Mireo_Light::FLAG_BAKED;

    // A cone's intensity used to be that of the whole sphere: keep the share that falls into it.
    if ( xLight.m_fConeDegrees > 0.0f && xLight.m_fConeDegrees < Mireo_Light::FULL_CIRCLE_DEGREES &&
         !( uFlags & ( Mireo_Light::FLAG_KEEPS_INTENSITY | Mireo_Light::FLAG_MAKES_PHOTON ) ) )
        xLight.m_fIntensity *= ( 1.0f - std::cos( Mireo_Maths::DegToRad( xLight.m_fConeDegrees / 2.0f ) ) ) * 0.5f;
    return xLight;
}

// Takes what stands in front of the lights, so it has to run before they are counted or read.
// Version 5 starts with the ambient colour; older files set a default one, so that of an earlier
// level doesn't stay.
void Lights_ReadSettings( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    Mireo_Colour xAmbient;
    if ( xHeader.m_iVersion >= LIGHT_VERSION_AMBIENT )
        xBody.Field( xAmbient.m_fRed, xAmbient.m_fGreen, xAmbient.m_fBlue );
    Mireo_Lighting_System::SetAmbientColour( xAmbient );

    const std::array afValues = { xHeader.GetExtraFloat( 1 ), xHeader.GetExtraFloat( 2 ), xHeader.GetExtraFloat( 3 ) };
    // Files before version 4 have one set of values, which serves as the second as well. Later
    // ones overwrite the copy.
    Mireo_BakingSettings& xBaking = Mireo_Lighting_System::s_xBakingSettings = { afValues, afValues };
    if ( xHeader.m_iVersion >= LIGHT_VERSION_SECOND_VALUES )
    {
        xBody.Field( xBaking.m_afSecondValues );
        xBody.Flag( xBaking.m_bFlag );
    }
}

bool Lights_ReadLight( Mireo_RecordCursor& xBody, int iVersion )
{
    Mireo_Light* pxLight = Mireo_Lighting_System::AddLight();
    if ( !MIREO_VERIFY( pxLight, "failed to allocate Mireo_Light" ) )
        return false;

    const Mireo_Light xRecord =
        iVersion >= LIGHT_VERSION_BOXES ? xBody.Read<Mireo_Light>() : Lights_ReadOldRecord( xBody, iVersion );
    pxLight->Store( xRecord );
    pxLight->Store( xRecord ); // so that it has been there before, too
    return true;
}
}

bool Mireo_Chunk_Loaders::LoadLightChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( xHeader.m_iVersion <= MIREO_CHUNK_LIGHT_VERSION, "Unknown chunk version" );
    Lights_ReadSettings( xHeader, xBody );

    uint32_t uLightsLeft = xHeader.m_auExtra[0];
    if ( !xBody.CheckCount( uLightsLeft,
                            xHeader.m_iVersion >= LIGHT_VERSION_BOXES ? Mireo_Light::RECORD_SIZE : LIGHT_OLD_RECORD_SIZE ) )
        return false;

    Mireo_Lighting_System::AllocateLights( uLightsLeft );
    // AddLight giving out ends the loop with lights still to read. If it stops after 8 of 10, two
    // are left, the photons are built from the 8, and false has the rest skipped.
    while ( uLightsLeft > 0 && Lights_ReadLight( xBody, xHeader.m_iVersion ) )
        --uLightsLeft;
    Mireo_Lighting_System::BuildStaticPhotons(); // also when there were too many: without photons every character is black
    return uLightsLeft == 0;
}

bool Mireo_Chunk_Loaders::LoadFogChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( xHeader.m_iVersion == FOG_CHUNK_VERSION, "" );
    Mireo_Colour xColour;
    float fNear = 0.0f, fFar = 0.0f, fBlendFactor = 0.0f;
    uint32_t uMode = 0;
    xBody.Field( xColour.m_fRed, xColour.m_fGreen, xColour.m_fBlue, xColour.m_fAlpha, fNear, fFar, uMode, fBlendFactor );
    // Nothing is set until all fields are there, so a short body leaves the present fog alone.
    if ( xBody.HasFailed() )
        return false;

    Mireo_Fog::SetEnabled( xHeader.m_uFlags & FOG_CHUNK_FLAG_ENABLED );
    Mireo_Fog::SetColour( xColour );
    Mireo_Fog::SetNear( fNear );
    Mireo_Fog::SetFar( fFar );
    Mireo_Fog::SetMode( uMode );
    Mireo_Fog::SetBlendFactor( fBlendFactor );
    return true;
}
