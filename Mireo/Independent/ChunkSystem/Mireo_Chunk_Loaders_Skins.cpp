// Skins, their animations and what belongs to them. Every loader reads into a record of its own, checks it, and only then hands
// it over: a damaged chunk is reported and leaves nothing behind, and the chunks after it are read as ever.

#include "ChunkSystem/Mireo_Chunk_Loaders.h"

#include "Animation/Mireo_Animation_System.h"
#include "Animation/Mireo_Hierarchy.h"
#include "Animation/Mireo_HierarchyAnim.h"
#include "Animation/Mireo_Hierarchy_BodyPart_System.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Skins.h"
#include "Core/Mireo_Assert.h"
#include "Core/Mireo_HashID.h"
#include "Core/Mireo_NameTree.h"
#include "Mesh/Mireo_CollisionMesh.h"

#include <algorithm>

namespace
{
// ---- What all share ----

// Calls fnRead( Mireo_RecordCursor& ) with a copy of the body's cursor, whose failure therefore doesn't end the file.
template <class Read> bool ReadChecked( Mireo_RecordCursor& xBody, const char* szWhat, const char* szName, Read&& fnRead )
{
    // fnRead works on the copy alone. If all went well the body takes over its place; if not, the
    // body still stands where it was, unfailed, and the loader can answer false to have the rest
    // skipped. Infinite and NaN values count as damage, just like a body that is too short.
    Mireo_RecordCursor xCopy = xBody;
    fnRead( xCopy );
    if ( !MIREO_VERIFY( !xCopy.HasFailed() && !xCopy.HasReadNonFinite(), "Damaged %s \"%s\" in %s.", szWhat, szName,
                        Mireo_Chunk_Loaders::GetCurrentFileName() ) )
        return false;

    xBody = xCopy;
    return true;
}

// The name that a body starts with; null, and a report, when there is none.
const char* ReadName( Mireo_RecordCursor& xBody )
{
    // An empty name counts as damage, so callers need to test for null only. The report shows an
    // empty name, as szName is passed on before it is read.
    const char* szName = "";
    const bool bRead = ReadChecked( xBody, "name", szName, [&]( Mireo_RecordCursor& xRecord ) {
        szName = xRecord.ReadText();
        if ( !*szName )
            xRecord.Fail();
    } );
    return bRead ? szName : nullptr;
}

constexpr uint32_t FlagIf( bool bCondition, uint32_t uFlag )
{
    return bCondition ? uFlag : 0;
}

// ---- Skins ----

enum SkinChunkFlag : uint32_t
{
    SKIN_HAS_BONE_MESHES = 1,
    SKIN_HAS_COLLISION_BOX = 2,
    SKIN_HAS_COLLISION_MESH = 4
};

// The first version that has each.
constexpr int SKIN_VERSION_BONE_MESHES = 3;
constexpr int SKIN_VERSION_SHORT_SECTIONS = 4;
constexpr int SKIN_VERSION_COLLISION_BOX = 5;
constexpr int SKIN_VERSION_COLLISION_MESH = 6;

// The size of a section's record before version 4. Nothing in it is kept, so only the size has to
// be right.
constexpr uint32_t SKIN_LONG_SECTION_SIZE = 160;

// Far more than any model has. A chain without a limit could exhaust the stack.
constexpr int MAX_LEVELS_OF_DETAIL = 32;

// A size, then the mesh if there is one. Gives the mesh that was read: none in place of a broken one, which reports itself.
std::unique_ptr<Mireo_CollisionMesh> SizedMeshField( Mireo_RecordCursor& xRecord, const Mireo_CollisionMesh* pxToWrite )
{
    // The mesh's bytes are taken off the record by their size, so the fields behind stay in step
    // even if the mesh turns out to be broken. Size zero means no mesh.
    if ( xRecord.IsReading() )
    {
        Mireo_RecordCursor xBytes = xRecord.SubCursor( xRecord.Read<uint32_t>() );
        auto pxMesh = std::make_unique<Mireo_CollisionMesh>();
        return xBytes.GetBytesLeft() > 0 && pxMesh->Read( xBytes ) ? std::move( pxMesh ) : nullptr;
    }

    // The size stands in front of the mesh but is known only when the mesh is written, so the mesh
    // goes into a buffer first. Without a mesh the buffer is empty and the size is zero.
    std::vector<uint8_t> aucBytes;
    Mireo_RecordCursor xBytes = Mireo_RecordCursor::Writer( aucBytes );
    if ( pxToWrite )
        pxToWrite->Write( xBytes );
    xRecord.CountedArray( aucBytes );
    return nullptr;
}

void BoneMeshFields( Mireo_RecordCursor& xRecord, int iVersion, Mireo_Hierarchy& xSkin )
{
    xSkin.m_pxBoneCollisionMeshes.resize( xSkin.NumberOfBones );
    for ( std::unique_ptr<Mireo_CollisionMesh>& pxBoneMesh : xSkin.m_pxBoneCollisionMeshes )
    {
        std::string xBoneName; // not kept
        xRecord.Text( xBoneName );
        // Before version 3 there are only the bones' names, one behind the other.
        if ( iVersion < SKIN_VERSION_BONE_MESHES )
            continue;
        if ( auto pxRead = SizedMeshField( xRecord, pxBoneMesh.get() ) )
            pxBoneMesh = std::move( pxRead );
    }
}

// All behind the name. The skin has its numbers of sections and bones from the header.
void SkinFields( Mireo_RecordCursor& xRecord, int iVersion, uint32_t uFlags, Mireo_Hierarchy& xSkin )
{
    // Sections are passed over by their size alone. Three of them take 480 bytes in a version 3
    // file. The size has to follow the version, or the parent bones would be read from the wrong
    // place.
    const size_t uSectionSize =
        iVersion >= SKIN_VERSION_SHORT_SECTIONS ? Mireo_HierarchySection::RECORD_SIZE : SKIN_LONG_SECTION_SIZE;
    xRecord.Skip( static_cast<uint32_t>( xSkin.m_iNumberOfSections ) * uSectionSize );
    xRecord.Array( xSkin.ParentBone, xSkin.NumberOfBones );
    xRecord.Array( xSkin.BoneRestPose, xSkin.NumberOfBones );

    if ( uFlags & SKIN_HAS_BONE_MESHES )
        BoneMeshFields( xRecord, iVersion, xSkin );

    if ( iVersion >= SKIN_VERSION_COLLISION_BOX && ( uFlags & SKIN_HAS_COLLISION_BOX ) )
    {
        Mireo_AABB xBox = xSkin.GetCollisionBox();
        xRecord.Field( xBox );
        if ( xRecord.IsReading() )
            xSkin.SetCollisionBox( xBox );
    }

    if ( iVersion >= SKIN_VERSION_COLLISION_MESH && ( uFlags & SKIN_HAS_COLLISION_MESH ) )
    {
        if ( auto pxRead = SizedMeshField( xRecord, xSkin.GetCollisionObject() ) )
            xSkin.SetCollisionMesh( std::move( pxRead ) );
    }
}

// Whatever a file says of the root's parent, it has none.
bool AdoptParentBones( Mireo_Hierarchy& xSkin )
{
    xSkin.ParentBone[0] = MIREO_BONE_NONE;
    for ( int iBone = 1; iBone < xSkin.NumberOfBones; ++iBone )
    {
        // A parent has to come before its child: bone 3 may have 0, 1 or 2, but not itself or bone
        // 4. So there can be no loops, and every chain of parents ends at the root.
        if ( !MIREO_VERIFY( xSkin.ParentBone[iBone] >= 0 && xSkin.ParentBone[iBone] < iBone,
                            "Bone %d of skin \"%s\" has a bad parent.", iBone, xSkin.GetName() ) )
            return false;
    }
    return true;
}

// The name is read first because the later reports give it. A name that is already loaded is
// refused without a report and the first skin stays. The new skin belongs to this method until it
// is handed to AddSkin, so a failure on the way just discards it.
bool LoadSkin( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_CHUNK_HIERARCHY_SKIN_VERSION, "Unknown chunk version" ) )
        return false;
    const char* szName = ReadName( xBody );
    if ( !szName || Mireo_Animation_System::FindSkin( szName ) )
        return false;

    // Checked before anything of that size is read. AdoptParentBones writes to bone 0, so there
    // must be at least one.
    const uint32_t uBones = xHeader.m_auExtra[1];
    if ( !MIREO_VERIFY( uBones > 0, "Skin \"%s\" has no bones.", szName ) ||
         !MIREO_VERIFY( uBones <= MIREO_MAX_NO_OF_BONES_PER_MODEL,
                        "Fix this model or increase MIREO_MAX_NO_OF_BONES_PER_MODEL for your project." ) )
        return false;

    auto pxSkin = std::make_unique<Mireo_Hierarchy>( szName );
    // SkinFields takes the lengths of its arrays from these two, so they have to be set before it
    // runs.
    pxSkin->m_iNumberOfSections = static_cast<int>( xHeader.m_auExtra[0] );
    pxSkin->NumberOfBones = static_cast<int>( uBones );
    const auto fnRead = [&]( Mireo_RecordCursor& xRecord ) {
        SkinFields( xRecord, xHeader.m_iVersion, xHeader.m_uFlags, *pxSkin );
    };
    if ( !ReadChecked( xBody, "skin", szName, fnRead ) || !AdoptParentBones( *pxSkin ) )
        return false;

    pxSkin->BuildRestPose();
    return Mireo_Animation_System::AddSkin( std::move( pxSkin ) );
}

// The name that starts a chunk which adds to a skin. Null also for a skin that was refused: its one report says it all.
const char* ReadSkinName( Mireo_RecordCursor& xBody )
{
    // The hash must be made as in LoadSkinChunk, which notes the refused ones. A second skin of a
    // loaded name is noted too, so the chunks that came with it are passed over instead of being
    // added to the first.
    const char* szName = ReadName( xBody );
    return szName && !Mireo_Animation_System::IsSkinRefused( Mireo_CalculateHashID( szName ) ) ? szName : nullptr;
}

// All behind the names of the base skin and of the level.
void LODFields( Mireo_RecordCursor& xRecord, std::vector<Mireo_HierarchySection>& axSections, float& fLODDistance )
{
    xRecord.Array( axSections, xRecord.Count( axSections.size(), Mireo_HierarchySection::RECORD_SIZE ) );
    xRecord.Field( fLODDistance );
}

// One call for each level, and 0 for a skin without any. A skin with 31 levels may still get its
// 32nd; with 32 the next is refused.
int CountLODs( const Mireo_Hierarchy& xSkin )
{
    return xSkin.m_pxNextLOD ? 1 + CountLODs( *xSkin.m_pxNextLOD ) : 0;
}

// ---- Animations ----

enum AnimChunkFlag : uint32_t
{
    ANIM_HAS_BONE_LENGTHS = 0x01,
    ANIM_IS_ADDITIVE = 0x02,
    ANIM_HAS_BOX = 0x08,
    ANIM_HAS_ROOT_TRACK = 0x10,
    // Without it a track is four 32-bit words, which ReadLongTrack handles. WriteAnimation always
    // sets it.
    ANIM_HAS_SHORT_TRACKS = 0x20
};

// Places in the header's extra words, counted from 0. WriteAnimation lists its words in this same
// order by hand, so a change here needs one there.
enum AnimHeaderWord
{
    ANIM_WORD_BONES,
    ANIM_WORD_DURATION,
    ANIM_WORD_MOVEMENT_SPEED,
    ANIM_WORD_UNUSED,
    ANIM_WORD_KEYS,
    ANIM_WORD_OFFSETS,
    ANIM_WORD_MARKERS
};

// The first version that has each.
constexpr int ANIM_VERSION_BOX = 1;
constexpr int ANIM_VERSION_LOOP_START = 2;
constexpr int ANIM_VERSION_SOUND_EVENTS = 3;

constexpr size_t ANIM_SHORT_TRACK_SIZE = 8;

// What the header says of the body.
struct AnimLayout
{
    int m_iVersion;
    uint32_t m_uFlags;
    size_t m_uBones, m_uKeys, m_uOffsets, m_uMarkers;
};

// The four 32-bit words come in the same order as the short track's values and are kept in 16
// bits, so none may be above 65535.
Mireo_CompressedBoneAnim ReadLongTrack( Mireo_RecordCursor& xRecord )
{
    const auto [uKeys, uFirstKey, uOffsets, uFirstOffset] = xRecord.Read<std::array<uint32_t, 4>>();
    MIREO_ASSERT( uKeys <= UINT16_MAX, "too many keyframes" );
    MIREO_ASSERT( std::max( { uFirstKey, uOffsets, uFirstOffset } ) <= UINT16_MAX, "animation value out of range" );
    return { static_cast<uint16_t>( uKeys ), static_cast<uint16_t>( uFirstKey ), static_cast<uint16_t>( uOffsets ),
             static_cast<uint16_t>( uFirstOffset ) };
}

void TrackFields( Mireo_RecordCursor& xRecord, const AnimLayout& xLayout, std::vector<Mireo_CompressedBoneAnim>& axTracks )
{
    // The root track is one more than the bones: 20 bones make 21 tracks.
    const size_t uTracks = xLayout.m_uBones + FlagIf( xLayout.m_uFlags & ANIM_HAS_ROOT_TRACK, 1 );
    // The short size is used for both kinds, as the least that a track can take. When writing, the
    // tracks are there already and their number has been checked by WriteAnimation.
    if ( xRecord.IsReading() && xRecord.CheckCount( uTracks, ANIM_SHORT_TRACK_SIZE ) )
        axTracks.resize( uTracks );

    for ( Mireo_CompressedBoneAnim& xTrack : axTracks )
    {
        if ( xLayout.m_uFlags & ANIM_HAS_SHORT_TRACKS )
            xRecord.Field( xTrack.m_uNumberOfKeyFrames, xTrack.m_uFirstKeyFrameIndex, xTrack.m_uNumberOfBoneOffsets,
                           xTrack.m_uFirstBoneOffsetIndex );
        else
            xTrack = ReadLongTrack( xRecord );
    }
}

// All behind the name.
void AnimFields( Mireo_RecordCursor& xRecord, const AnimLayout& xLayout, Mireo_HierarchyAnim& xAnim )
{
    // The order of these lines is the order in the file, for reading and writing alike. Key frames
    // and key times share one count. Only the sound events bring their own count; the other
    // lengths are in the layout.
    TrackFields( xRecord, xLayout, xAnim.m_pxCompressedBoneAnims );
    xRecord.Array( xAnim.m_puKeyFrames, xLayout.m_uKeys );
    xRecord.Array( xAnim.m_puKeyTimes, xLayout.m_uKeys );
    xRecord.Array( xAnim.m_pxBoneOffsets, xLayout.m_uOffsets );
    if ( xLayout.m_uFlags & ANIM_HAS_BONE_LENGTHS )
        xRecord.Array( xAnim.m_pxBoneLengths, xLayout.m_uBones );
    xRecord.Array( xAnim.m_pxMarkers, xLayout.m_uMarkers );

    if ( xLayout.m_iVersion >= ANIM_VERSION_BOX && ( xLayout.m_uFlags & ANIM_HAS_BOX ) )
    {
        Mireo_AABB xBox = xAnim.m_pxBoundingBox.value_or( Mireo_AABB{} );
        xRecord.Field( xBox );
        if ( xRecord.IsReading() )
            xAnim.SetBoundingBox( &xBox );
    }
    if ( xLayout.m_iVersion >= ANIM_VERSION_LOOP_START )
        xRecord.Field( xAnim.m_fLoopStart );
    if ( xLayout.m_iVersion >= ANIM_VERSION_SOUND_EVENTS )
        xRecord.CountedArray( xAnim.m_pxSoundEvents );
}

// The keys and the offsets of a track must lie within the arrays: first key 10 with 5 keys needs
// 15 key frames. A track has either one offset for all of its keys or one for each, so 5 keys go
// with 1 or 5 offsets. The 16-bit values are added as int and can't wrap around.
bool TrackFitsArrays( const Mireo_HierarchyAnim& xAnim, const Mireo_CompressedBoneAnim& xTrack )
{
    return xTrack.m_uFirstKeyFrameIndex + xTrack.m_uNumberOfKeyFrames <= std::ssize( xAnim.m_puKeyFrames ) &&
           xTrack.m_uFirstBoneOffsetIndex + xTrack.m_uNumberOfBoneOffsets <= std::ssize( xAnim.m_pxBoneOffsets ) &&
           ( xTrack.m_uNumberOfBoneOffsets == 1 || xTrack.m_uNumberOfBoneOffsets == xTrack.m_uNumberOfKeyFrames );
}

// One bad track doesn't spoil the others: its bone is left alone.
void ClearUnusableTracks( Mireo_HierarchyAnim& xAnim )
{
    for ( Mireo_CompressedBoneAnim& xTrack : xAnim.m_pxCompressedBoneAnims )
    {
        // A track without keys is no damage: it is cleared without a report, so that its other
        // values don't stay.
        if ( xTrack.m_uNumberOfKeyFrames == 0 ||
             !MIREO_VERIFY( TrackFitsArrays( xAnim, xTrack ), "A track of anim \"%s\" doesn't fit its keys.", xAnim.GetName() ) )
            xTrack = {};
    }
}
}

bool Mireo_Chunk_Loaders::LoadSkinChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    // LoadSkin may have moved the body past the name by the time it fails, so the start is kept
    // for reading the name again.
    Mireo_RecordCursor xAtName = xBody;
    if ( LoadSkin( xHeader, xBody ) )
        return true;

    // Whatever made LoadSkin fail, the name is noted, so that ReadSkinName turns the skin's
    // further chunks away quietly.
    Mireo_Animation_System::NoteRefusedSkin( Mireo_CalculateHashID( xAtName.ReadText() ) );
    return false;
}

bool Mireo_Chunk_Loaders::LoadSkinLODChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_CHUNK_HIERARCHY_SKIN_LOD_VERSION, "Unknown chunk version" ) )
        return false;
    const char* szRootName = ReadSkinName( xBody );
    const char* szName = szRootName ? ReadName( xBody ) : nullptr;
    if ( !szName )
        return false;

    Mireo_Hierarchy* pxRootSkin = Mireo_Animation_System::FindSkin( szRootName );
    if ( !MIREO_VERIFY( pxRootSkin, "" ) || !MIREO_VERIFY( CountLODs( *pxRootSkin ) < MAX_LEVELS_OF_DETAIL,
                                                           "Skin \"%s\" has too many levels of detail.", szRootName ) )
        return false;

    std::vector<Mireo_HierarchySection> axSections;
    float fLODDistance = 0;
    const auto fnRead = [&]( Mireo_RecordCursor& xRecord ) { LODFields( xRecord, axSections, fLODDistance ); };
    if ( !ReadChecked( xBody, "level of detail", szName, fnRead ) )
        return false;

    // The level is added only now that all of its data has been read, so a damaged chunk doesn't
    // leave an empty one in the chain.
    Mireo_Hierarchy& xLevel = pxRootSkin->AddLOD( szName, fLODDistance );
    xLevel.m_iNumberOfSections = static_cast<int>( axSections.size() );
    xLevel.m_pxSections = std::move( axSections );
    return true;
}

bool Mireo_Chunk_Loaders::LoadCompressedAnimChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_CHUNK_HIERARCHY_COMPRESSEDANIM_VERSION, "Unknown chunk version" ) )
        return false;
    const char* szName = ReadName( xBody );
    if ( !szName )
        return false;
    // The first anim stays. Passing over the rest of the body and answering true means that only
    // the duplicate is reported.
    if ( !MIREO_VERIFY( !Mireo_Animation_System::FindAnimationByName( szName ),
                        "Anim with name \"%s\" already loaded. Check they are the same anim.\n", szName ) )
    {
        xBody.Skip( xBody.GetBytesLeft() );
        return true;
    }

    const uint32_t* puWords = xHeader.m_auExtra;
    const AnimLayout xLayout = { xHeader.m_iVersion,      xHeader.m_uFlags,           puWords[ANIM_WORD_BONES],
                                 puWords[ANIM_WORD_KEYS], puWords[ANIM_WORD_OFFSETS], puWords[ANIM_WORD_MARKERS] };
    auto pxAnim = std::make_unique<Mireo_HierarchyAnim>( szName );
    if ( !ReadChecked( xBody, "anim", szName, [&]( Mireo_RecordCursor& xRecord ) { AnimFields( xRecord, xLayout, *pxAnim ); } ) )
        return false;

    pxAnim->NumberOfBones = static_cast<int>( xLayout.m_uBones );
    pxAnim->m_fDuration = xHeader.GetExtraFloat( ANIM_WORD_DURATION );
    pxAnim->m_fMovementSpeed = xHeader.GetExtraFloat( ANIM_WORD_MOVEMENT_SPEED );
    pxAnim->m_bAdditive = xHeader.m_uFlags & ANIM_IS_ADDITIVE;
    pxAnim->m_bHasRootOffsetBone = xHeader.m_uFlags & ANIM_HAS_ROOT_TRACK;
    // A loop start of 1.5 becomes 1. NaN, which clamp would let through, has already been refused
    // by ReadChecked.
    pxAnim->m_fLoopStart = std::clamp( pxAnim->m_fLoopStart, 0.0f, 1.0f );
    // Needs the arrays at their final sizes, so it comes after the reading, and before the anim is
    // handed over.
    ClearUnusableTracks( *pxAnim );
    return Mireo_Animation_System::AddAnimation( std::move( pxAnim ) );
}

bool Mireo_Chunk_Loaders::LoadUncompressedAnimChunk( const Mireo_ChunkHeader&, Mireo_RecordCursor& )
{
    MIREO_FAIL( "loading uncompressed anim - no longer supported.\n" );
    return false;
}

bool Mireo_Chunk_Loaders::LoadSectionBBsChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_CHUNK_HIERARCHY_SECTIONBBS_VERSION,
                        "Chunk version is too new. You need new code." ) )
        return false;
    const char* szName = ReadSkinName( xBody );
    if ( !szName )
        return false;

    Mireo_Hierarchy* pxSkin = Mireo_Animation_System::FindSkin( szName );
    // The skin is tested first, as the other two tests look into it. Peek leaves the cursor in
    // front of the count, because CountedArray reads it again below.
    if ( !MIREO_VERIFY( pxSkin, "Couldn't find skin \"%s\" in order to process section BB chunk.", szName ) ||
         !MIREO_VERIFY( !pxSkin->HasSectionBoxes(), "Section BB data already loaded or generated for skin \"%s\".", szName ) ||
         !MIREO_VERIFY( xBody.Peek<int>() == pxSkin->NumberOfBones,
                        "Bone count in section BB chunk doesn't match bone count in skin \"%s\".", szName ) )
        return false;

    std::vector<Mireo_SectionBoundingBox> axBoxes;
    if ( !ReadChecked( xBody, "section boxes of", szName,
                       [&]( Mireo_RecordCursor& xRecord ) { xRecord.CountedArray( axBoxes ); } ) )
        return false;

    pxSkin->m_pxSectionBoundingBoxData = std::move( axBoxes );
    pxSkin->SetupBB();
    return true;
}

bool Mireo_Chunk_Loaders::LoadSkinSoundsChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_CHUNK_HIERARCHY_SOUNDS_VERSION,
                        "Unknown chunk version for hierarchy sounds" ) )
        return false;
    const char* szName = ReadSkinName( xBody );
    if ( !szName )
        return false;

    Mireo_Hierarchy* pxSkin = Mireo_Animation_System::FindSkin( szName );
    if ( !MIREO_VERIFY( pxSkin, "Failed to find skin for sounds." ) ||
         !MIREO_VERIFY( pxSkin->m_pxSounds.empty(), "Sounds have already been allocated for %s.Skipping this chunk.", szName ) )
        return false;

    std::vector<Mireo_HierarchySound> axSounds;
    const auto fnRead = [&]( Mireo_RecordCursor& xRecord ) {
        // The braces matter: they have the key read before the name, where the arguments of a call
        // could be read in any order. A count that is too large ends the loop as soon as the body
        // runs out.
        while ( axSounds.size() < xHeader.m_auExtra[0] && !xRecord.HasFailed() )
            axSounds.push_back( { xRecord.Read<int>(), Mireo_CalculateHashID( xRecord.ReadText() ) } );
    };
    if ( !ReadChecked( xBody, "sounds of", szName, fnRead ) )
        return false;

    // Sorted by key; sounds of the same key stay in the order of the file. Keys 7, 3, 7 become 3,
    // 7, 7 with the first 7 still in front.
    std::ranges::stable_sort( axSounds, {}, &Mireo_HierarchySound::m_iKey );
    pxSkin->m_pxSounds = std::move( axSounds );
    return true;
}

bool Mireo_Chunk_Loaders::LoadMarkerPointsChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    const char* szName = ReadSkinName( xBody );
    if ( !szName )
        return false;

    Mireo_Hierarchy* pxSkin = Mireo_Animation_System::FindSkin( szName );
    if ( !MIREO_VERIFY( pxSkin, "Failed to find skin for marker points." ) ||
         !MIREO_VERIFY( pxSkin->m_pxMarkerPoints.empty(), "Marker points have already been allocated for %s.Skipping this chunk.",
                        szName ) )
        return false;

    std::vector<Mireo_MarkerPoint> axMarkers;
    const auto fnRead = [&]( Mireo_RecordCursor& xRecord ) { xRecord.Array( axMarkers, xHeader.m_auExtra[0] ); };
    if ( !ReadChecked( xBody, "marker points of", szName, fnRead ) )
        return false;

    // The points are added one by one, and only after all have been read. A bone number below
    // MIREO_BONE_NONE is raised to it.
    for ( const Mireo_MarkerPoint& xMarker : axMarkers )
        pxSkin->AddMarkerPoint( xMarker.m_xName.GetString(), std::max( xMarker.m_iBone, MIREO_BONE_NONE ), xMarker.m_xPosition,
                                xMarker.m_xOrientation );
    return true;
}

bool Mireo_Chunk_Loaders::LoadBodyPartChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_CHUNK_HIERARCHYBODYPART_VERSION, "Unknown chunk version" ) )
        return false;

    std::vector<Mireo_BodyPartSet> axSets;
    // No bytes may be left over here: if the sets don't fill the body exactly, none of them is
    // used.
    if ( !ReadChecked( xBody, "chunk", "HBPT", [&]( Mireo_RecordCursor& xRecord ) { xRecord.CountedArray( axSets ); } ) ||
         !MIREO_VERIFY( xBody.GetBytesLeft() == 0, "pcChunkBufferCopy-pcChunkBuffer == iSize" ) )
        return false;

    // Unlike a second skin or anim, a second chunk wins: it is reported, the old sets are cleared
    // and the new ones take their place.
    if ( !MIREO_VERIFY( Mireo_Hierarchy_BodyPart_System::GetBodyPartSets().empty(), "Hierarchy body part data already exists" ) )
        Mireo_Hierarchy_BodyPart_System::Reset();
    Mireo_Hierarchy_BodyPart_System::SetBodyPartSets( std::move( axSets ) );
    return true;
}

bool Mireo_Chunk_Loaders::LoadDeathAnimFileNamesChunk( const Mireo_ChunkHeader& xHeader, Mireo_RecordCursor& xBody )
{
    Mireo_NameTree* pxTree = Mireo_Hierarchy_BodyPart_System::GetAnimationTree();
    if ( !MIREO_VERIFY( xHeader.m_iVersion <= MIREO_CHUNK_DEATHANIMFILENAMES_VERSION, "Unknown chunk version" ) ||
         !MIREO_VERIFY( pxTree, "" ) )
        return false;

    // The names are gathered first and go into the tree only when all have been read, so a damaged
    // chunk adds none. The pointers last long enough, as the body's bytes live until the loader
    // returns.
    std::vector<const char*> aszNames;
    const auto fnRead = [&]( Mireo_RecordCursor& xRecord ) {
        while ( aszNames.size() < xHeader.m_auExtra[0] && !xRecord.HasFailed() )
            aszNames.push_back( xRecord.ReadText() );
    };
    if ( !ReadChecked( xBody, "chunk", "DAFN", fnRead ) )
        return false;

    int iHandle;
    for ( const char* szName : aszNames )
        pxTree->Find( szName, true, iHandle );
    return true;
}

// The lists of fields take records that they could change, but change none while they write.

void Mireo_Chunk_Skins::WriteSkin( Mireo_ChunkWriter& xFile, const Mireo_Hierarchy& xConstSkin )
{
    auto& xSkin = const_cast<Mireo_Hierarchy&>( xConstSkin );
    const bool bHasMesh = xSkin.GetCollisionObject() != nullptr;
    // A mesh takes the place of the box: the box is written only if there is no mesh and it
    // differs from the bounding box.
    const uint32_t uFlags = FlagIf( !xSkin.m_pxBoneCollisionMeshes.empty(), SKIN_HAS_BONE_MESHES ) |
                            FlagIf( !bHasMesh && xSkin.GetCollisionBox() != xSkin.m_xBoundingBox, SKIN_HAS_COLLISION_BOX ) |
                            FlagIf( bHasMesh, SKIN_HAS_COLLISION_MESH );

    xFile.Begin( "HSKN", MIREO_CHUNK_HIERARCHY_SKIN_VERSION, uFlags, { xSkin.m_iNumberOfSections, xSkin.NumberOfBones } );
    xFile.String( xSkin.m_xName );
    SkinFields( xFile.GetCursor(), MIREO_CHUNK_HIERARCHY_SKIN_VERSION, uFlags, xSkin );
    xFile.End();

    // What follows are chunks of their own that name the skin. They have to come after HSKN, as
    // their loaders look the skin up.
    if ( xSkin.HasSectionBoxes() )
    {
        xFile.Begin( "HSBB", MIREO_CHUNK_HIERARCHY_SECTIONBBS_VERSION ).String( xSkin.m_xName );
        xFile.GetCursor().CountedArray( xSkin.m_pxSectionBoundingBoxData );
        xFile.End();
    }
    if ( !xSkin.m_pxMarkerPoints.empty() )
    {
        xFile.Begin( "HMPT", 0, 0, { xSkin.m_pxMarkerPoints.size() } ).String( xSkin.m_xName );
        xFile.Array( xSkin.m_pxMarkerPoints ).End();
    }
    // Each level names the base skin, not the level before it, because LoadSkinLODChunk starts
    // from the base. They are written in the order of the chain.
    for ( Mireo_Hierarchy* pxLevel = xSkin.m_pxNextLOD.get(); pxLevel; pxLevel = pxLevel->m_pxNextLOD.get() )
    {
        xFile.Begin( "HSKL", MIREO_CHUNK_HIERARCHY_SKIN_LOD_VERSION ).String( xSkin.m_xName ).String( pxLevel->m_xName );
        LODFields( xFile.GetCursor(), pxLevel->m_pxSections, pxLevel->m_fLODDistance );
        xFile.End();
    }
}

// Takes the sounds from the caller, as the skin itself keeps only the hashes of their names and
// the file needs the text.
void Mireo_Chunk_Skins::WriteSkinSounds( Mireo_ChunkWriter& xFile, const char* szSkinName, std::span<const NamedSound> axSounds )
{
    xFile.Begin( "HSND", MIREO_CHUNK_HIERARCHY_SOUNDS_VERSION, 0, { axSounds.size() } ).String( szSkinName );
    for ( const NamedSound& xSound : axSounds )
        xFile.I32( xSound.m_iKey ).String( xSound.m_szSoundName );
    xFile.End();
}

void Mireo_Chunk_Skins::WriteAnimation( Mireo_ChunkWriter& xFile, const Mireo_HierarchyAnim& xAnimation )
{
    auto& xAnim = const_cast<Mireo_HierarchyAnim&>( xAnimation );
    // One compressed track per track of the anim is needed, since the loader works out their
    // number from the bones and the root flag. Otherwise nothing is written.
    if ( !MIREO_VERIFY( std::ssize( xAnim.m_pxCompressedBoneAnims ) == xAnim.GetNumberOfTracks(),
                        "Should have called MakeCompressedKeyFrames before this" ) )
        return;

    const uint32_t uFlags = ANIM_HAS_SHORT_TRACKS | FlagIf( !xAnim.m_pxBoneLengths.empty(), ANIM_HAS_BONE_LENGTHS ) |
                            FlagIf( xAnim.m_bAdditive, ANIM_IS_ADDITIVE ) |
                            FlagIf( xAnim.m_pxBoundingBox.has_value(), ANIM_HAS_BOX ) |
                            FlagIf( xAnim.m_bHasRootOffsetBone, ANIM_HAS_ROOT_TRACK );
    const AnimLayout xLayout = { .m_iVersion = MIREO_CHUNK_HIERARCHY_COMPRESSEDANIM_VERSION,
                                 .m_uFlags = uFlags,
                                 .m_uBones = static_cast<size_t>( xAnim.NumberOfBones ),
                                 .m_uKeys = xAnim.m_puKeyFrames.size(),
                                 .m_uOffsets = xAnim.m_pxBoneOffsets.size(),
                                 .m_uMarkers = xAnim.m_pxMarkers.size() };

    // The words stand in the order of AnimHeaderWord, with 0 in the unused place. The loader gets
    // the duration and the speed from here, not from the body.
    xFile.Begin( "HCAN", xLayout.m_iVersion, uFlags,
                 { xLayout.m_uBones, xAnim.m_fDuration, xAnim.m_fMovementSpeed, 0, xLayout.m_uKeys, xLayout.m_uOffsets,
                   xLayout.m_uMarkers } );
    xFile.String( xAnim.m_xName );
    AnimFields( xFile.GetCursor(), xLayout, xAnim );
    xFile.End();
}

void Mireo_Chunk_Skins::WriteBodyParts( Mireo_ChunkWriter& xFile, std::span<const Mireo_BodyPartSet> axSets )
{
    xFile.Begin( "HBPT", MIREO_CHUNK_HIERARCHYBODYPART_VERSION ).U32( static_cast<uint32_t>( axSets.size() ) );
    xFile.Array( axSets ).End();
}

void Mireo_Chunk_Skins::WriteDeathAnimFileNames( Mireo_ChunkWriter& xFile, Mireo_NameTree& xNames )
{
    std::vector<Mireo_NameTreeNode*> apxNodes = xNames.GetNodesByHandle();
    // Handles without a node are dropped before the number is taken, so the header's count is that
    // of the names that follow: 10 handles with 2 null ones give 8.
    std::erase( apxNodes, nullptr );

    xFile.Begin( "DAFN", MIREO_CHUNK_DEATHANIMFILENAMES_VERSION, 0, { apxNodes.size() } );
    for ( const Mireo_NameTreeNode* pxNode : apxNodes )
        xFile.String( pxNode->m_xName );
    xFile.End();
}
