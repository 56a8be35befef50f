/*
 * Hands each PC resource in a chunk to the loader for its type, and reads the table of replaceable
 * sounds itself. The cursor is passed on, so each loader reads the body from where it stands. The
 * result is the loader's own where it gives one, and true where it gives none.
 */
#include "ChunkSystem/Mireo_Platform_Chunk_ResourceFile.h"

#include "ChunkSystem/Mireo_Chunk_Loaders.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_PlatformRenderCharacter.h"
#include "Rendering/Mireo_PlatformRenderObject.h"
#include "Rendering/Mireo_Platform_RenderObjectHierarchy.h"
#include "Sound/Mireo_DirectSound.h"
#include "Sound/Mireo_Sound_System.h"

namespace
{
bool PlatformResource_LoadReplaceableSounds( Mireo_RecordCursor& xBody )
{
    using Entry = std::array<uint32_t, 3>;
    const auto uVersion = xBody.Read<uint32_t>();
    MIREO_ASSERT( uVersion <= MIREO_RESOURCEFILE_PC_REPLACEABLESOUNDSINFO_VERSION, "unknown PC sound version" );
    const uint32_t uNumEntries = xBody.ReadCount( sizeof( Entry ) );
    MIREO_ASSERT( uNumEntries < MIREO_MAX_NUMBER_OF_LOADED_SOUNDS, "too many replaceable sounds" );

    // Has to come before the entries: they hold only an offset and a size, and the file they refer
    // to is named here.
    Mireo_DirectSound::InitialiseReplaceableSounds( Mireo_Chunk_Loaders::GetCurrentFileName() );
    for ( const auto& [uSoundID, uByteOffset, uByteSize] : xBody.ReadArray<Entry>( uNumEntries ) )
    {
        // Called outside the assertion, so that adding the sound doesn't depend on what the macro
        // does with its argument.
        const bool bAdded = Mireo_DirectSound::SetReplaceableSound( static_cast<int>( uSoundID ), uByteOffset, uByteSize );
        MIREO_ASSERT( bAdded, "failed to add replaceable sound info" );
    }
    return true;
}
}

bool Mireo_Platform_Chunk_ResourceFile::Load( Mireo_PlatformResourceType eType, int iVersion, const char* szName,
                                              Mireo_RecordCursor& xBody )
{
    switch ( eType )
    {
    case MireoPlatformResource_Modules: Mireo_PlatformRender::LoadModuleRenderData( xBody ); return true;
    case MireoPlatformResource_Character: return Mireo_PlatformRenderCharacter::LoadStrip( szName, xBody );
    case MireoPlatformResource_Object:
        MIREO_ASSERT( iVersion <= MIREO_CHUNK_RESOURCEFILE_PC_OBJECT_VERSION, "Unrecognised chunk version" );
        // The flag says whether the data has levels of detail: version 1 does, version 0 doesn't.
        Mireo_PlatformRenderObject::LoadStrip( xBody, iVersion >= MIREO_CHUNK_RESOURCEFILE_PC_OBJECT_VERSION );
        return true;
    case MireoPlatformResource_ReplaceableSounds: return PlatformResource_LoadReplaceableSounds( xBody );
    case MireoPlatformResource_Unused: return false;
    case MireoPlatformResource_Hierarchy: return Mireo_Platform_RenderObjectHierarchy::LoadHierarchy( szName, xBody );
    }
    // The type comes from a file and may be a number outside the enum. The switch has no default,
    // so such a number ends up here.
    MIREO_FAIL( "Unrecognised resource file subtype." );
    return false;
}
