/*
 * Reads one resource and hands it to the system for its type. Load takes the type, a parameter and
 * the data size from the header's extra words, then the name from the body. Textures and sounds
 * are taken as one block of bytes, while the platform's loader and the sound lists go on reading
 * from the same cursor. A file resource leads back into Mireo_Chunk_Loaders::LoadFile.
 */
#include "ChunkSystem/Mireo_Chunk_ResourceFile.h"

#include "ChunkSystem/Mireo_Platform_Chunk_ResourceFile.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_RecordCursor.h"
#include "Rendering/Mireo_Platform_Texture.h"
#include "Sound/Mireo_Sound_System.h"

namespace
{
constexpr size_t RESOURCE_TEXTURE_FOLDER_LENGTH = std::string_view( "\\graphics" ).size();
constexpr size_t RESOURCE_MAX_FILE_NAME_LENGTH = 199;

// Empty for a name that is no longer than the folder's.
const char* Resource_GetTextureName( const char* szResourceName )
{
    const char* szPath = szResourceName + std::strspn( szResourceName, " " );
    // Leading spaces go first, then 9 characters, without comparing them to the folder:
    // "\graphics\wall.tga" gives "\wall.tga". The result points into the given name and lives as
    // long as it does.
    return szPath + std::min( std::strlen( szPath ), RESOURCE_TEXTURE_FOLDER_LENGTH );
}

void Resource_LoadTexture( const char* szName, std::span<const uint8_t> aucFile )
{
    const int iTextureID =
        Mireo_TextureManagement::FindOrAddTexture( Resource_GetTextureName( szName ), Mireo_TextureManagement::GetLoadGroup() );
    // A texture that is already loaded keeps its data, so the first resource of a name wins.
    if ( iTextureID != MIREO_TEXTURE_NONE && !Mireo_TextureManagement::IsTextureLoaded( iTextureID ) )
        Mireo_Platform_Texture::LoadFromMemory( aucFile, iTextureID );
}

uint32_t Resource_ReadListHeader( Mireo_RecordCursor& xBody, size_t uEntrySize )
{
    const auto iVersion = xBody.Read<int32_t>();
    MIREO_ASSERT( iVersion <= 0, "Unknown chunk version." );
    return xBody.ReadCount( uEntrySize );
}

void Resource_LoadSoundParameters( Mireo_RecordCursor& xBody )
{
    static constexpr float Mireo_LoadedSoundInfo::*s_apfParameters[] = { &Mireo_LoadedSoundInfo::m_fDefaultPitch,
                                                                         &Mireo_LoadedSoundInfo::m_fDefaultVolume,
                                                                         &Mireo_LoadedSoundInfo::m_fDefaultInnerRange,
                                                                         &Mireo_LoadedSoundInfo::m_fDefaultOuterRange };
    // An id and four floats: 20 bytes.
    constexpr size_t uENTRY_SIZE = sizeof( int32_t ) + std::size( s_apfParameters ) * sizeof( float );
    for ( uint32_t uLeft = Resource_ReadListHeader( xBody, uENTRY_SIZE ); uLeft > 0; --uLeft )
    {
        Mireo_LoadedSoundInfo* pxSound = Mireo_Sound_System::GetLoadedSoundById( xBody.Read<int32_t>() );
        for ( const auto pfParameter : s_apfParameters )
        {
            // At pitch 0 a sound would hold its voice for ever.
            const auto fValue = xBody.Read<float>();
            // The value is read even for an unknown sound, to keep the cursor in step with the
            // next entry. A refused value, such as a negative volume, leaves the default as it
            // was.
            if ( pxSound && ( pfParameter == &Mireo_LoadedSoundInfo::m_fDefaultPitch ? fValue > 0.0f : fValue >= 0.0f ) )
                pxSound->*pfParameter = fValue;
        }
    }
}

void Resource_LoadSoundMappings( Mireo_RecordCursor& xBody )
{
    using Mapping = std::array<int32_t, 2>;
    // The list header is an argument, so its version and count are read before the pairs that
    // follow them.
    for ( const auto& [iNewID, iExistingID] : xBody.ReadArray<Mapping>( Resource_ReadListHeader( xBody, sizeof( Mapping ) ) ) )
        Mireo_Sound_System::MapSound( iNewID, iExistingID );
}
}

bool Mireo_Chunk_ResourceFile::Load( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    const Mireo_ResourceType eType{ xHeader.m_auExtra[0] };
    const uint32_t uParameter = xHeader.m_auExtra[1];
    const uint32_t uDataSize = xHeader.m_auExtra[2];
    const char* szName = xBody.ReadText();
    const bool bDataIsOneBlock = eType == MireoResource_Texture || eType == MireoResource_Sound;
    // For the other types no bytes are taken here, which leaves the cursor at the start of their
    // data.
    const std::span aucData = xBody.ReadBytes( bDataIsOneBlock ? uDataSize : 0 );
    if ( xBody.HasFailed() )
        return false;

    switch ( eType )
    {
    case MireoResource_Platform:
        return Mireo_Platform_Chunk_ResourceFile::Load( Mireo_PlatformResourceType{ uParameter }, xHeader.m_iVersion, szName,
                                                        xBody );
    case MireoResource_Unused: return false;
    case MireoResource_Texture:
        if ( MIREO_VERIFY( uDataSize > 0, "Resource file texture %s is of 0 size.", szName ) )
            Resource_LoadTexture( szName, aucData );
        return true;
    case MireoResource_Sound:
        return Mireo_Sound_System::LoadSound( aucData, static_cast<int>( uParameter ), Mireo_CalculateHashID( szName ) );
    case MireoResource_SoundParameters: Resource_LoadSoundParameters( xBody ); return true;
    case MireoResource_SoundMappings: Resource_LoadSoundMappings( xBody ); return true;
    case MireoResource_File:
        // A file that can't be loaded is reported, but doesn't fail the chunk that names it.
        if ( !Mireo_Chunk_Loaders::LoadFile( std::string( szName ).substr( 0, RESOURCE_MAX_FILE_NAME_LENGTH ).c_str() ) )
            MIREO_FAIL( "\"%s\" names \"%s\", which can't be loaded", Mireo_Chunk_Loaders::GetCurrentFileName(), szName );
        return true;
    }
    MIREO_FAIL( "Unknown Resource Type" );
    return false;
}
