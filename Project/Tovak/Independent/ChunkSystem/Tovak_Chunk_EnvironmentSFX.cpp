/*
 * Reads the smoke settings from the chunk's fixed fields, hands them to Tovak_SFX_Env_Smoke and
 * lets it read the volumes from the rest of the body.
 */
#include "ChunkSystem/Tovak_Chunk_EnvironmentSFX.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "SpecialFX/Tovak_SFX_Env_Smoke.h"

namespace
{
constexpr int TOVAK_CHUNK_ENVIRONMENTSFX_VERSION = 1; // the first had only the draw distance
constexpr uint32_t ENVIRONMENTSFX_FLAG_SMOKE = 0x1;
}

bool Tovak_Chunk_EnvironmentSFX::ReadChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( xHeader.m_iVersion <= TOVAK_CHUNK_ENVIRONMENTSFX_VERSION, "Unknown chunk version" );

    uint32_t uFlags;
    float fStrength;
    Mireo_Vector_3 xColour;
    Tovak_SFX_Env_Smoke::Distances xDistances;
    xBody.Field( uFlags, fStrength, xColour, xDistances.m_fDraw );
    if ( xHeader.m_iVersion >= TOVAK_CHUNK_ENVIRONMENTSFX_VERSION )
    {
        xBody.Field( xDistances.m_fFadeOutWidth, xDistances.m_fNear, xDistances.m_fFadeInWidth );
        // One more float is stored here; it is passed over so that the volumes are read from their
        // right place.
        xBody.Skip( sizeof( float ) );
    }
    // Nothing is applied before this check, so a chunk cut short in its fixed fields leaves the
    // settings alone. One that fails in LoadVolumes has already changed them.
    if ( xBody.HasFailed() )
        return false;

    Tovak_SFX_Env_Smoke::SetDistances( xDistances );
    Tovak_SFX_Env_Smoke::SetEnabled( uFlags & ENVIRONMENTSFX_FLAG_SMOKE );
    Tovak_SFX_Env_Smoke::SetProperties( fStrength, xColour.x, xColour.y, xColour.z );
    Tovak_SFX_Env_Smoke::LoadVolumes( xBody );
    return !xBody.HasFailed();
}
