// A level's modules, their links and its start positions.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "ChunkSystem/Mireo_ModuleIndexConversion.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_RecordCursor.h"
#include "Rendering/Mireo_Env_System.h"
#include "Rendering/Mireo_Module_System.h"

namespace
{
// Of the environment chunk, each named after what it added to a module.
enum
{
    ENVIRONMENT_VERSION_REGION = 3,
    ENVIRONMENT_VERSION_REQUIRED_REGIONS = 4, // and dropped the orientation
    ENVIRONMENT_VERSION_MODULE_FLAGS = 5,
    ENVIRONMENT_VERSION_COLLISION_MESH = 6,
    MIREO_CHUNK_ENVIRONMENT_MODULELIST_VERSION = ENVIRONMENT_VERSION_COLLISION_MESH
};
constexpr size_t ENVIRONMENT_LEAST_MODULE_SIZE = 16; // an empty name and a position

constexpr int MODULE_LINKING_VERSION = 1;

constexpr int START_POSITION_VERSION_INDEX = 2;
constexpr int START_POSITION_VERSION_VALUE = 3;

// What a record holds by version: up to 2 only the orientation, which is passed over; 3 the
// orientation and the region; 4 the region and the required regions; from 5 the module flags too.
// A field that a version lacks keeps its default.
Mireo_EnvModule Environment_ReadModuleRecord( Mireo_RecordCursor& xBody, int iVersion )
{
    Mireo_EnvModule xRecord;
    if ( iVersion < ENVIRONMENT_VERSION_REQUIRED_REGIONS )
        xBody.Skip( sizeof( Mireo_Matrix_3x3 ) );
    if ( iVersion >= ENVIRONMENT_VERSION_REGION )
        xBody.Field( xRecord.m_uRegion );
    if ( iVersion >= ENVIRONMENT_VERSION_REQUIRED_REGIONS )
    {
        xBody.Field( xRecord.m_uRequiredRegions );
        MIREO_ASSERT( xRecord.m_uRequiredRegions != 0 || xRecord.m_uRegion == 0,
                      "Environment has several regions but no required region assignments." );
    }
    if ( iVersion >= ENVIRONMENT_VERSION_MODULE_FLAGS )
        xBody.Field( xRecord.m_uModuleFlags );

    // No required regions, whether from an old version or stored as zero, stands for the module's
    // own region: its bit alone is set.
    if ( xRecord.m_uRequiredRegions == 0 )
        xRecord.m_uRequiredRegions = Mireo_EnvModule::GetRegionBit( xRecord.m_uRegion );
    return xRecord;
}

// Null when there is none, or a broken one; either way the body's cursor stands behind it.
std::unique_ptr<Mireo_CollisionMesh> Environment_ReadCollisionMesh( Mireo_RecordCursor& xBody )
{
    Mireo_RecordCursor xMeshBytes = xBody.SubCursor( xBody.Read<uint32_t>() );
    // A size of zero is how the file says that the module has no mesh.
    if ( xMeshBytes.GetBytesLeft() == 0 )
        return nullptr;

    auto pxMesh = std::make_unique<Mireo_CollisionMesh>();
    const bool bRead = pxMesh->Read( xMeshBytes );
    MIREO_ASSERT( !xMeshBytes.HasFailed() && xMeshBytes.GetBytesLeft() == 0, "Incorrect chunk size" );
    return bRead ? std::move( pxMesh ) : nullptr;
}

// Reads all of one module's bytes before it decides what to keep, since the next module starts
// right behind them. The module record is set each time; position and mesh are taken together, and
// only while the module has no mesh.
void Environment_ReadModule( Mireo_RecordCursor& xBody, int iVersion, Mireo_Env& xEnvironment, int iModule )
{
    xBody.ReadText(); // its name
    const auto xPosition = xBody.Read<Mireo_Vector_3>();
    xEnvironment.SetModuleRecord( iModule, Environment_ReadModuleRecord( xBody, iVersion ) );
    auto pxMesh = iVersion >= ENVIRONMENT_VERSION_COLLISION_MESH ? Environment_ReadCollisionMesh( xBody ) : nullptr;

    // The first mesh stays where it is: the trees may have been built from it.
    Mireo_Module& xDestModule = Mireo_Module_System::GetModule( iModule );
    if ( xDestModule.m_pxCollisionMesh )
    {
        MIREO_ASSERT( !pxMesh, "Duplicate collision mesh for module %i.", iModule );
        return;
    }
    xDestModule.m_xPosition = xPosition;
    xDestModule.m_pxCollisionMesh = std::move( pxMesh );
    MIREO_ASSERT( xDestModule.m_pxCollisionMesh, "No collision mesh for module. Re-export the level." );
}

// Each link is an index in the file's numbering. One that converts to MIREO_NO_MODULE is read and
// left out, so the result can be shorter than the count: four links with one such give three.
std::vector<uint16_t> Environment_ReadLinks( Mireo_RecordCursor& xBody, const Mireo_ModuleIndexConversion& xConversion )
{
    std::vector<uint16_t> ausLinks;
    for ( uint32_t uLinksLeft = xBody.ReadCount( sizeof( uint32_t ) ); uLinksLeft > 0; --uLinksLeft )
    {
        if ( const int iLink = xConversion.Convert( xBody.Read<uint32_t>() ); iLink != MIREO_NO_MODULE )
            ausLinks.push_back( static_cast<uint16_t>( iLink ) );
    }
    return ausLinks;
}
}

bool Mireo_Chunk_Loaders::LoadEnvironmentChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    MIREO_ASSERT( xHeader.m_iVersion <= MIREO_CHUNK_ENVIRONMENT_MODULELIST_VERSION, "Unknown chunk version" );
    const char* szName = xBody.ReadText();
    // The name stands before the modules, so it is read first and the count is held against what
    // is left. Ten modules need at least 160 bytes.
    if ( !xBody.CheckCount( xHeader.m_auExtra[0], ENVIRONMENT_LEAST_MODULE_SIZE ) )
        return false;

    const int iNumModules = static_cast<int>( xHeader.m_auExtra[0] );
    Mireo_Env* pxEnvironment = Mireo_Env_System::CreateEnvironment( szName );
    if ( !pxEnvironment || !Mireo_Module_System::AllocateModules( iNumModules ) )
        return false;

    // The records must exist before Environment_ReadModule sets them one by one. A failed cursor
    // ends the loop below, and the reader of the file reports it, so true is still the answer.
    pxEnvironment->CreateModuleRecords( iNumModules );
    for ( int iModule = 0; iModule < iNumModules && !xBody.HasFailed(); ++iModule )
        Environment_ReadModule( xBody, xHeader.m_iVersion, *pxEnvironment, iModule );
    return true;
}

bool Mireo_Chunk_Loaders::LoadModuleLinkingChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    // Done before the version is looked at, so that a level with out-of-date links still has its
    // modules created and its links marked as loaded.
    Mireo_Module_System::CreateModules();
    Mireo_Module_System::MarkLinksLoaded();
    if ( !MIREO_VERIFY( xHeader.m_iVersion != 0, "Module linking format is out of date. Please re-export this level." ) ||
         !MIREO_VERIFY( xHeader.m_iVersion == MODULE_LINKING_VERSION, "Unknown version number" ) )
        return false;

    const uint32_t uNumModules = xHeader.m_auExtra[0];
    // Built from the file's own number of modules. A module's index and the indices that it links
    // to go through the same conversion.
    const Mireo_ModuleIndexConversion xConversion( uNumModules );
    for ( uint32_t uModule = 0; uModule < uNumModules && !xBody.HasFailed(); ++uModule )
    {
        std::vector<uint16_t> ausLinks = Environment_ReadLinks( xBody, xConversion );
        // A module without usable links is passed over, and SetModuleLinks isn't called for it.
        if ( !ausLinks.empty() )
            Mireo_Module_System::SetModuleLinks( xConversion.Convert( uModule ), std::move( ausLinks ) );
    }
    return true;
}

bool Mireo_Chunk_Loaders::LoadStartPositionChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    Mireo_StartPosition xStart;
    Mireo_RecordCursor::Reader( xHeader.m_auExtra, sizeof( xHeader.m_auExtra ) )
        .Field( xStart.m_xOrientation, xStart.m_xPosition );
    // Version 1 has nothing in the body and its position goes to index 0. Version 2 brings an
    // index, version 3 the value behind it.
    const uint32_t uIndex = xHeader.m_iVersion >= START_POSITION_VERSION_INDEX ? xBody.Read<uint32_t>() : 0;
    if ( xHeader.m_iVersion >= START_POSITION_VERSION_VALUE )
        xBody.Field( xStart.m_uValue );

    Mireo_Env* pxEnvironment = Mireo_Env_System::GetEnvironment();
    // The cursor is asked first, so a cut-off index or value sets no start position.
    return !xBody.HasFailed() && MIREO_VERIFY( pxEnvironment, "Start position without an environment" ) &&
           pxEnvironment->SetStartPosition( uIndex, xStart );
}
