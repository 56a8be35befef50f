/*
 * Writes the files of people: who is in them, what they carry and how both move. ChooseOutfits
 * picks a cast and may dress it for the weather; WriteCast then begins a file with the materials
 * and the persons, and the Make functions add what else that file needs. Materials go by number,
 * with the things first and the persons after them in the order of the cast, so all that writes a
 * mesh relies on that order. GetTextureName is used both for the materials and by PaintAll, which
 * keeps the names in the files and those on disk the same.
 */
#include "People/Content_People.h"

#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Table.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Skins.h"
#include "Content_Output.h"
#include "Core/Mireo_HashID.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "People/Content_Actions.h"
#include "People/Content_Outfit.h"
#include "People/Content_Rat.h"
#include "People/Content_Things.h"
#include "Toolkit/Content_Geometry.h"

#include <sstream>

namespace Content_People
{
namespace
{
constexpr int THINGS_MATERIAL = 0; // those of the people follow, in their order

// A level of detail below NEAR. Its suffix, put behind the name of a skin, gives the name of the
// mesh.
struct CoarserLevel
{
    Detail m_eDetail;
    const char* m_szSuffix;
    float m_fMetres; // from here on, in the usual view
};
// From near to far. WritePerson goes through this table twice, and its second pass counts on the
// order in which the first one added the levels.
constexpr CoarserLevel s_axCoarserLevels[] = { { MIDDLE, "_middle", 9 }, { FAR, "_far", 18 }, { DISTANT, "_distant", 38 } };

bool IsAmong( const std::string& xName, const char* szNames )
{
    // The spaces at both ends make it match whole names: "eye" isn't found in "eye_blue
    // landscape". The list must have single spaces between its names.
    return ( ' ' + std::string( szNames ) + ' ' ).find( ' ' + xName + ' ' ) != std::string::npos;
}

std::string GetTextureName( const Outfit& xOutfit )
{
    // Each wardrobe has its own folder, as the same skin has another texture in each. Whoever has
    // no cape in the rain gets the plain folder, and with it the texture he always wears.
    const char* const szWardrobe = xOutfit.Has( WRAPPED_UP ) ? "winter\\" : xOutfit.Has( CAPE ) ? "rain\\" : "";
    return std::string( "\\characters\\" ) + szWardrobe + xOutfit.m_szSkin + ".dds";
}

void WritePerson( Mireo_ChunkWriter& xFile, const Outfit& xOutfit, int iMaterial )
{
    Outfit xTarget = xOutfit;
    xTarget.m_uTraits &= ~CAPE; // a bullet that only meets loose cloth has missed him
    // With a likeness, the coarser levels bear its name and aren't written again: german_soldier2
    // uses "german_soldier1_far". The likeness must therefore be in the same file.
    const auto fnIsLikeness = [&]( Detail eDetail ) { return xOutfit.m_szLikeness && eDetail != NEAR; };
    Mireo_Hierarchy xSkin( xOutfit.m_szSkin );
    // The skeleton is built from the body without the cape, but the meshes below are made from
    // xOutfit and show it.
    BuildSkeleton( xSkin, MakeBody( xTarget, NEAR ) );
    for ( const CoarserLevel& xLevel : s_axCoarserLevels )
    {
        const std::string xWhose = fnIsLikeness( xLevel.m_eDetail ) ? xOutfit.m_szLikeness : xOutfit.m_szSkin;
        xSkin.AddLOD( ( xWhose + xLevel.m_szSuffix ).c_str(), xLevel.m_fMetres * LEVEL_DISTANCE_PER_METRE );
    }
    Mireo_Chunk_Skins::WriteSkin( xFile, xSkin );

    Content_WriteSkinnedMesh( xFile, xOutfit.m_szSkin, MakeBody( xOutfit, NEAR ), iMaterial );
    const Mireo_Hierarchy* pxLevel = &xSkin;
    for ( const CoarserLevel& xLevel : s_axCoarserLevels )
    {
        // Steps on before the test, so that a level that is borrowed still uses up its link and
        // the names stay in step with the table.
        pxLevel = pxLevel->m_pxNextLOD.get();
        if ( !fnIsLikeness( xLevel.m_eDetail ) )
            Content_WriteSkinnedMesh( xFile, pxLevel->GetName(), MakeBody( xOutfit, xLevel.m_eDetail ), iMaterial );
    }
}

std::vector<Outfit> ChooseOutfits( Cast eCast, Outfit ( *pfnChange )( Outfit ) = nullptr )
{
    std::vector<Outfit> axOutfits;
    for ( const Outfit& xOutfit : GetOutfits() )
    {
        // One common bit is enough. The order of the table is kept, and the numbers of the
        // materials follow from it.
        if ( xOutfit.m_uCasts & eCast )
            axOutfits.push_back( pfnChange ? pfnChange( xOutfit ) : xOutfit );
    }
    return axOutfits;
}

// Begins a file. Gives the hashes of the skins.
std::vector<uint32_t> WriteCast( Mireo_ChunkWriter& xFile, std::span<const Outfit> axOutfits )
{
    // The things' texture comes first even in a file without things, since persons are counted
    // from 1.
    std::vector<Content_Material> axMaterials = { { THINGS_TEXTURE } };
    for ( const Outfit& xOutfit : axOutfits )
        axMaterials.push_back( { GetTextureName( xOutfit ) } );
    Content_WriteMaterials( xFile.FileInfo(), axMaterials );

    std::vector<uint32_t> auSkins;
    // Counts up before each person, so that the first gets material 1. This must match the order
    // in which the materials were listed above.
    for ( int iMaterial = THINGS_MATERIAL; const Outfit& xOutfit : axOutfits )
    {
        WritePerson( xFile, xOutfit, ++iMaterial );
        auSkins.push_back( Mireo_CalculateHashID( xOutfit.m_szSkin ) );
    }
    return auSkins;
}

// The first bone turns through these yaws; any others go with it.
void WriteThingAnimation( Mireo_ChunkWriter& xFile, const std::string& xName, const Mireo_AABB& xBox, float fSeconds = 1,
                          std::initializer_list<float> afYaws = { 0 }, int iBones = 1 )
{
    // Every bone starts with a single key that holds it still. The first bone then has its keys
    // replaced by the yaws.
    Mireo_HierarchyAnim xRecord( xName.c_str() );
    xRecord.m_fDuration = fSeconds;
    xRecord.SetBoundingBox( &xBox );
    Mireo_BoneAnim xStill;
    xStill.Positions = { {} };
    xStill.KeyFrames = { { MIREO_IDENTITY_QUAT, 0.0f } };
    xRecord.NumberOfBones = iBones;
    xRecord.BoneAnims.assign( iBones, xStill );

    Mireo_BoneAnim& xBone = xRecord.BoneAnims.front();
    xBone.KeyFrames.clear();
    // Spreads the keys evenly from 0 to 1, whatever the length in seconds: six yaws lie 0.2 apart.
    // A single yaw would divide by zero, so the divisor is at least 1 and its key lies at 0.
    for ( const float fYaw : afYaws )
        xBone.KeyFrames.push_back(
            { Turn( fYaw ), float( xBone.KeyFrames.size() ) / std::max( float( afYaws.size() - 1 ), 1.0f ) } );
    xRecord.MakeCompressedKeyFrames();
    Mireo_Chunk_Skins::WriteAnimation( xFile, xRecord );
}

// A thing only ever moves with what it hangs on, so all that the game asks of it are the same.
void WriteThingAnimations( Mireo_ChunkWriter& xFile, const std::string& xName, const Thing& xThing )
{
    // The game's own table tells by the hash of the name whether a thing can be slung or thrown
    // away, so the name must be the one that the game knows.
    const int iType = Tovak_Animation::GetAttachableFromHash( Mireo_CalculateHashID( xName.c_str() ) );
    const auto WriteIf = [&]( bool bWanted, std::initializer_list<const char*> aszEndings ) {
        for ( const char* szEnding : aszEndings )
        {
            if ( bWanted )
                WriteThingAnimation( xFile, xName + szEnding, xThing.m_xMesh.GetBox(), 1, { 0 }, xThing.CountBones() );
        }
    };
    WriteIf( true, { "_rest" } );
    // Having a muzzle is what marks a thing as a weapon here.
    WriteIf( xThing.m_xMuzzle.has_value(), { "_rest_prone", "_rest_corpse" } );
    WriteIf( Tovak_Animation::IsSlingableAttachment( iType ), { "_sling", "_unsling", "_prone_sling", "_prone_unsling" } );
    WriteIf( Tovak_Animation::IsDiscardableAttachment( iType ), { "_discard", "_prone_discard" } );
}

void WriteThing( Mireo_ChunkWriter& xFile, const std::string& xName, const Thing& xThing, bool bSeenFromAfar )
{
    Mireo_Hierarchy xSkin( xName.c_str() );
    const int iBone = xSkin.AddBone( MIREO_BONE_NONE, {} );
    if ( xThing.m_fHeadHeight )
        xSkin.AddBone( iBone, {} );
    xSkin.BuildRestPose();

    auto& axSections = xSkin.m_pxSectionBoundingBoxData;
    // Each bone has a section, which at first takes the box of the whole mesh.
    axSections.assign( xThing.CountBones(), { xThing.m_xMesh.GetBox(), Mireo_SectionBoundingBox::FLAG_HAS_BOX } );
    // Divides the box at the height of the head. Up is negative y, so the first section keeps what
    // lies below and the second what lies above. CountBones must give 2 whenever there is a head
    // height, or there is no second section to write to.
    if ( xThing.m_fHeadHeight )
        axSections[0].m_xBox.MinY = axSections[1].m_xBox.MaxY = -*xThing.m_fHeadHeight;
    xSkin.SetupBB();
    if ( const auto& xMuzzle = xThing.m_xMuzzle )
    {
        xSkin.AddMarkerPoint( "muz", iBone, *xMuzzle );
        // At the height of the muzzle, but in the middle and at the rear end of the box.
        xSkin.AddMarkerPoint( "muzback", iBone, { 0, xMuzzle->y, xThing.m_xMesh.GetBox().MinZ } );
        xSkin.AddMarkerPoint( "eject", iBone, { 0.02f, xMuzzle->y, 0.09f } );
    }
    for ( const FarThingMaker& xFar : GetFarThings() )
    {
        // Several things may share one distant mesh. The flag is the same that decides in
        // WriteThings whether those meshes are written, so no skin names a level that was left out
        // because of it.
        if ( bSeenFromAfar && IsAmong( xName, xFar.m_szNames ) )
            xSkin.AddLOD( xFar.m_szName, xFar.m_fMetres * LEVEL_DISTANCE_PER_METRE );
    }
    Mireo_Chunk_Skins::WriteSkin( xFile, xSkin );
    Content_WriteRigidMesh( xFile, xName.c_str(), xThing.m_xMesh, THINGS_MATERIAL, xThing.CountBones() );
    WriteThingAnimations( xFile, xName, xThing );
}

void WriteThings( Mireo_ChunkWriter& xFile, bool bSeenFromAfar, auto fnIsWanted )
{
    for ( const FarThingMaker& xFar : GetFarThings() )
    {
        // Written once for all the things that use it. An entry without a maker adds no mesh here.
        if ( bSeenFromAfar && xFar.m_pfnMake )
            Content_WriteRigidMesh( xFile, xFar.m_szName, xFar.m_pfnMake().m_xMesh, THINGS_MATERIAL );
    }

    for ( const ThingMaker& xMaker : GetThings() )
    {
        // One maker may serve several names. Each wanted name gets its own skin, mesh and
        // animations.
        std::istringstream xNames( xMaker.m_szNames );
        for ( std::string xName; xNames >> xName; )
        {
            if ( fnIsWanted( xName ) )
                WriteThing( xFile, xName, xMaker.m_pfnMake(), bSeenFromAfar );
        }
    }
}

void WriteGlances( Mireo_ChunkWriter& xFile )
{
    // Keys of equal yaw hold the glance. To the left, six keys in 1.5 seconds lie 0.3 apart: the
    // eye is aside from 0.3 to 1.2 and back at the end. All of these start and end at 0, so that
    // they can follow one another or repeat without a jump.
    constexpr float ASIDE = 16;
    const Mireo_AABB xBox = Mireo_AABB{}.Grown( 2 * EYE_RADIUS );
    WriteThingAnimation( xFile, "eye_blue_left", xBox, 1.5f, { 0, -ASIDE, -ASIDE, -ASIDE, -ASIDE, 0 } );
    WriteThingAnimation( xFile, "eye_blue_right", xBox, 1.5f, { 0, ASIDE, ASIDE, ASIDE, ASIDE, 0 } );
    WriteThingAnimation( xFile, "eye_blue_left_right", xBox, 2.5f, { 0, -ASIDE, -ASIDE, -ASIDE, ASIDE, ASIDE, ASIDE, 0 } );
    WriteThingAnimation( xFile, "eye_blue_loop", xBox, 8, { 0, 0, 0, -ASIDE / 2, -ASIDE / 2, 0, 0, 0, ASIDE / 2, ASIDE / 2, 0 } );
}

// What a ray must hit to hit a head, in the frame of its bone: head, neck and hat. It is the same for all who dress for that
// weather, and nearly all wear one. It needs no peak.
void WriteHeadShape( Mireo_ChunkWriter& xFile, Headwear eHeadwear )
{
    Content_Mesh xInModel = MakeBareHead( MIDDLE );
    xInModel.Add( MakeHeadwear( eHeadwear, PANEL_HAT, MIDDLE ), { At( 0, HAT_HEIGHT, 0 ) } );
    Content_Mesh xHead;
    // Head and hat are put together in the model at rest, and then moved as one into the frame of
    // the head's bone.
    xHead.Add( xInModel, GetRestingBones()[HEAD].Inverse() );
    Mireo_CollisionGeometry xGeometry;
    for ( const Content_Vertex& xVertex : xHead.m_axVertices )
        xGeometry.m_axVertices.push_back( xVertex.m_xPosition );
    // Corners are stored in 16 bits, so the head and hat together must stay below 65536 vertices.
    for ( const auto [uA, uB, uC] : xHead.m_axTriangles )
        xGeometry.m_axPolys.push_back( { uint16_t( uA ), uint16_t( uB ), uint16_t( uC ) } );
    Mireo_CollisionMesh xSolid;
    xSolid.Create( xGeometry );
    // The material is that of the first person in the cast, whose headwear MakePlayFile passes in.
    Content_WriteShape( xFile, "Objects/head/head.mro", xSolid, xHead, THINGS_MATERIAL + 1 );
}

void WriteHumanAnimation( Mireo_ChunkWriter& xFile, int iState )
{
    const char* szName = Tovak_Animation_Table::GetAnimName( iState );
    Mireo_Chunk_Skins::WriteAnimation( xFile, Record( szName, ChooseMotion( szName ) ) );
}

std::vector<uint8_t> MakePlayFile( std::span<const Outfit> axOutfits )
{
    Mireo_ChunkWriter xFile;
    // WriteCast is an argument here and so runs first, as it must: it begins the file. The cast
    // must not be empty, because the next line looks at its first person.
    WriteBodyParts( xFile, WriteCast( xFile, axOutfits ) );
    WriteHeadShape( xFile, axOutfits.front().m_eHeadwear );
    WriteThings( xFile, true, []( const std::string& ) { return true; } );
    WriteGlances( xFile );
    WriteRats( xFile, THINGS_MATERIAL );
    // Looking up a hash gives one state for each name. Only that state writes the animation, so
    // that none is in the file twice.
    for ( int iState = 0; iState < TOVAK_NUM_ANIMS; ++iState )
    {
        // Some states share a name.
        if ( Tovak_Animation_Table::GetAnimFromHash( Tovak_Animation_Table::GetAnimHash( iState ) ) == iState )
            WriteHumanAnimation( xFile, iState );
    }
    return xFile.Finish();
}

std::vector<uint8_t> MakeMenuFile()
{
    Mireo_ChunkWriter xFile;
    WriteCast( xFile, ChooseOutfits( CAST_MENUS ) );
    // Without distant meshes, and so without levels that would ask for them.
    WriteThings( xFile, false, []( const std::string& x ) { return x == "springfield" || x == "eye_blue" || x == "landscape"; } );
    WriteHumanAnimation( xFile, TOVAK_ANIM_STAND_MACH_REST_FRONTEND );
    return xFile.Finish();
}

// It is loaded on top of a mission, and so holds nothing that is there already.
std::vector<uint8_t> MakeCoOperativeFile()
{
    Mireo_ChunkWriter xFile;
    WriteCast( xFile, ChooseOutfits( CAST_CO_OPERATIVE ) );
    return xFile.Finish();
}

void PaintAll( Content_Output& xOutput, std::span<const Outfit> axOutfits )
{
    // The creases don't depend on the outfit, so one painting serves the whole cast.
    const Content_Image xCreases = PaintCreases();
    for ( const Outfit& xOutfit : axOutfits )
        xOutput.WriteTexture( GetTextureName( xOutfit ), PaintPerson( xOutfit, xCreases ), CONTENT_TEXTURE_DXT1 );
}
}
}

void Content_WritePeople( Content_Output& xOutput )
{
    using namespace Content_People;

    // Paints every cast, the co-operative one too, in everyday clothes. The winter and rain files
    // count on the things' texture written below, and the rain file also on these textures for
    // those without a cape.
    PaintAll( xOutput, GetOutfits() );
    xOutput.WriteTexture( THINGS_TEXTURE, PaintThings(), CONTENT_TEXTURE_DXT1 );

    xOutput.Write( CONTENT_PEOPLE_FILE, MakePlayFile( ChooseOutfits( CAST_MISSIONS ) ) );
    // Repeat is given no data, so it must stay right behind the Write that it doubles.
    xOutput.Repeat( "misc\\mpchars\\mpchars.mro" );
    xOutput.Write( "misc\\mpchars\\fechars.mro", MakeMenuFile() );
    xOutput.Write( "misc\\mpchars\\cochars.mro", MakeCoOperativeFile() );
}

void Content_WriteWinterPeople( Content_Output& xOutput )
{
    using namespace Content_People;

    const std::vector<Outfit> axOutfits = ChooseOutfits( CAST_MISSIONS, WrapUp );
    // WrapUp marks everybody, so everybody needs a winter texture.
    PaintAll( xOutput, axOutfits );
    xOutput.Write( CONTENT_WINTER_PEOPLE_FILE, MakePlayFile( axOutfits ) );
}

void Content_WriteRainPeople( Content_Output& xOutput )
{
    using namespace Content_People;

    std::vector<Outfit> axOutfits = ChooseOutfits( CAST_MISSIONS, PutOnRainClothes );
    xOutput.Write( CONTENT_RAIN_PEOPLE_FILE, MakePlayFile( axOutfits ) );
    // Must come after the file is made, which needs the whole cast. From here on the list serves
    // the textures alone.
    std::erase_if( axOutfits, []( const Outfit& x ) { return !x.Has( CAPE ); } ); // the others wear what they always do
    PaintAll( xOutput, axOutfits );
}
