/*
 * Turns a vehicle, described joint by joint in code, into the bytes of one file. The building
 * calls gather joints with their meshes, markers and a solid. The sizes of wheels and tracks have
 * to be set before Wheel, Axle or Tracks, which read them at once, and a joint has to exist before
 * something is hung on it. MakeFile then writes materials, skin, wrecks, loose parts and
 * animations from that one description, and there the joints' places become relative to their
 * parents.
 */
#include "Vehicles/Content_VehicleModel.h"

#include "Animation/Mireo_HierarchyAnim.h"
#include "Animation/Tovak_Animation.h"
#include "Animation/Tovak_Animation_Vehicle.h"
#include "ChunkSystem/Mireo_ChunkWriter.h"
#include "ChunkSystem/Mireo_Chunk_Skins.h"
#include "Entity/Dynamic/Vehicle/Tovak_VehicleState.h"
#include "Mesh/Mireo_CollisionMesh.h"
#include "SpecialFX/Tovak_Material_System.h"
#include "Toolkit/Content_Geometry.h"

namespace Content_Vehicles
{
namespace
{
using Catalogue = Tovak_Animation_Vehicle;

constexpr float CM = 0.01f;
constexpr Mireo_Vector_3 ACROSS = At( 1, 0, 0 );

// Of the height of a track.
constexpr float END_WHEEL_SHARE = 0.36f;
// MakeTrack and Tracks share it, so that the road wheels stand on the flat stretch of the belt. A
// track 600 long and 100 high touches the ground from -205 to 205.
constexpr float CONTACT_MARGIN = 0.95f; // from its end to where it touches the ground

constexpr float FUEL_TANK_HEIGHT = 70, FUEL_TANK_LENGTH = 100, FUEL_CAP_RADIUS = 16; // of a truck

// The values index the material list in MakeFile, so both have to keep the same order.
enum Material
{
    PAINTED,
    BURNT,
    TRACK_LINKS
};

std::unique_ptr<Mireo_CollisionMesh> MakeSolid( const Content_Mesh& xMesh, const Mireo_Vector_3& xOrigin = {} )
{
    // WriteSkin stores the null too, so that its list of solids keeps one entry for each bone.
    if ( xMesh.m_axTriangles.empty() )
        return nullptr;
    Mireo_CollisionGeometry xGeometry;
    for ( const Content_Vertex& xVertex : xMesh.m_axVertices )
        xGeometry.m_axVertices.push_back( xVertex.m_xPosition - xOrigin );
    // Corners are narrowed to 16 bits, so a mesh may have 65536 vertices at most.
    for ( const auto [uA, uB, uC] : xMesh.m_axTriangles )
        xGeometry.m_axPolys.push_back( { uint16_t( uA ), uint16_t( uB ), uint16_t( uC ) } );

    auto pxSolid = std::make_unique<Mireo_CollisionMesh>();
    pxSolid->Create( xGeometry );
    pxSolid->SetMaterial( PAINTED ); // all are metal
    return pxSolid;
}

// From afar, small triangles cost as much as large ones and are less than a pixel.
Content_Mesh MakeFarLevel( const Content_Mesh& xMesh )
{
    // A right-angled triangle with legs of 0.2 and 0.1 has 0.01 and goes; one with 0.2 and 0.2 has
    // 0.02 and stays.
    constexpr float LEAST_AREA = 0.015f; // square metres
    constexpr uint32_t UNUSED = UINT32_MAX;
    Content_Mesh xFar;
    // The new index of each old vertex. Vertices are copied at their first use, so those of
    // dropped triangles alone aren't carried along.
    std::vector<uint32_t> auNew( xMesh.m_axVertices.size(), UNUSED );
    for ( Content_Mesh::Triangle auCorners : xMesh.m_axTriangles )
    {
        const auto fnAt = [&]( int i ) { return xMesh.m_axVertices[auCorners[i]].m_xPosition; };
        if ( Mireo_Vector_3::CrossProduct( fnAt( 1 ) - fnAt( 0 ), fnAt( 2 ) - fnAt( 0 ) ).Magnitude() / 2 < LEAST_AREA )
            continue;
        for ( uint32_t& uCorner : auCorners )
        {
            uint32_t& uNew = auNew[uCorner];
            if ( uNew == UNUSED )
            {
                uNew = uint32_t( xFar.m_axVertices.size() );
                xFar.m_axVertices.push_back( xMesh.m_axVertices[uCorner] );
            }
            uCorner = uNew;
        }
        xFar.m_axTriangles.push_back( auCorners );
    }
    return xFar;
}

enum Tyre
{
    NO_TYRE,
    TORN, // it has corners
    ROUND,
};

// With holes round its hub, by which one sees it turn.
Thing MakeWheel( Stuff ePaint, float fRadius, float fWidth, Tyre eTyre )
{
    const int iHoles = eTyre == NO_TYRE ? 3 : 4; // tanks have many wheels
    const float fHalf = fWidth / 2, fRim = fRadius * ( eTyre == NO_TYRE ? 0.86f : 0.62f );
    Workbench xBench;
    if ( eTyre == NO_TYRE )
        xBench.Rod( BLUED, ACROSS * -fHalf, ACROSS * fHalf, fRadius, 12 ); // a thin rim of rubber
    else
        xBench.Lathe(
            BLUED, ACROSS * -fHalf, ACROSS,
            { { 0, fRadius * 0.84f }, { fWidth * 0.2f, fRadius }, { fWidth * 0.8f, fRadius }, { fWidth, fRadius * 0.84f } },
            eTyre == ROUND ? 16 : 10 );
    // Each layer stands out further than the one it covers, or it would be hidden inside: the disc
    // by 0.5 on each side, the holes by 1.5, the hub by 5.
    xBench.Rod( ePaint, ACROSS * -( fHalf + 0.5f ), ACROSS * ( fHalf + 0.5f ), fRim, eTyre == NO_TYRE ? 12 : 10 );
    xBench.Rod( ePaint, ACROSS * -( fHalf + 5 ), ACROSS * ( fHalf + 5 ), fRim * 0.3f, 6 );
    for ( int i = 0; i < iHoles; ++i )
    {
        // Nothing is cut out: the holes are dark rods through the disc, spread evenly about the
        // axle and clear of the hub.
        const Mireo_Vector_3 xHole = Turn( 0, 360.0f / float( iHoles ) * float( i ) ).RotateVector( At( 0, fRim * 0.66f, 0 ) );
        xBench.Rod( BLUED, xHole - ACROSS * ( fHalf + 1.5f ), xHole + ACROSS * ( fHalf + 1.5f ), fRim * 0.15f, 6 );
    }
    return xBench;
}

// A belt round two wheels that stand clear of the ground, with its inner faces. Its texture runs along it.
Content_Mesh MakeTrack( float fLength, float fHeight, float fWidth )
{
    // The end wheels reach the full height. With a height of 100 their radius is 36 and their axle
    // lies at 64, so their lowest point is 28 above the ground.
    const float fRadius = fHeight * END_WHEEL_SHARE, fAxle = fLength / 2 - fRadius, fUp = fHeight - fRadius;
    // A closed loop seen from the side, x forwards and y up: along the ground from rear to front,
    // up the front, back over the top and down the rear.
    std::vector<Mireo_Vector_2> axOutline = { { fHeight * CONTACT_MARGIN - fLength / 2, 0 },
                                              { fLength / 2 - fHeight * CONTACT_MARGIN, 0 } };
    for ( const float fSide : { 1.0f, -1.0f } )
    {
        for ( const float fDegrees : { -48.0f, -12.0f, 24.0f, 58.0f, 90.0f } )
        {
            // The rear takes the same angles in reverse, as 42 - 90 is -48 and 42 + 48 is 90.
            // Otherwise the loop would cross itself.
            const float fAngle = Mireo_Maths::DegToRad( fSide > 0 ? fDegrees : 42 - fDegrees );
            axOutline.push_back( { fSide * ( fAxle + fRadius * std::cos( fAngle ) ), fUp + fRadius * std::sin( fAngle ) } );
        }
    }

    Content_Mesh xMesh;
    float fAlong = 0;
    for ( size_t u = 0; u < axOutline.size(); ++u )
    {
        const Mireo_Vector_2 xFrom = axOutline[u], xTo = axOutline[( u + 1 ) % axOutline.size()];
        // The distance along the belt in metres is the texture coordinate. Each piece starts where
        // the last ended, so the links run on: exchange returns the old value while fAlong moves
        // to the piece's end.
        const float fStart = std::exchange( fAlong, fAlong + ( xTo - xFrom ).Magnitude() * CM );
        std::array<Content_Vertex, 4> axCorners = { { { At( -fWidth / 2, xFrom.y + 1, xFrom.x ) * CM, { fStart, 0 } },
                                                      { At( fWidth / 2, xFrom.y + 1, xFrom.x ) * CM, { fStart, 1 } },
                                                      { At( fWidth / 2, xTo.y + 1, xTo.x ) * CM, { fAlong, 1 } },
                                                      { At( -fWidth / 2, xTo.y + 1, xTo.x ) * CM, { fAlong, 0 } } } };
        xMesh.AddPolygon( axCorners );
        std::ranges::reverse( axCorners );
        xMesh.AddPolygon( axCorners );
    }
    return xMesh;
}

// The engine has room for few meshes of either kind, so the parts are shared out between both. A track must be rigid, for its
// texture to move.
void WritePart( Mireo_ChunkWriter& xFile, const char* szName, Content_Mesh xMesh, int iHitId, bool bBroken )
{
    // Tracks are rigid even when broken, wheels until they break, and the rest is skinned. Bones,
    // sections and the kind of mesh all follow from this and have to agree.
    const bool bTrack = iHitId == TOVAK_HIT_TRACK_LEFT || iHitId == TOVAK_HIT_TRACK_RIGHT;
    const bool bRigid = bTrack || ( Catalogue::IsWheelHitId( iHitId ) && !bBroken );
    const Mireo_AABB xBox = xMesh.GetBox();
    Mireo_Hierarchy xSkin( szName );
    int iBone = xSkin.AddBone( MIREO_BONE_NONE, {} );
    // A skinned part hangs on a second bone, a rigid one on the root. Box, solid, marker and
    // vertices below are tied to whichever it is.
    if ( !bRigid )
        iBone = xSkin.AddBone( iBone, {} );
    xSkin.m_iNumberOfSections = !bRigid;
    xSkin.BuildRestPose();
    xSkin.m_pxSectionBoundingBoxData.resize( xSkin.NumberOfBones );
    xSkin.m_pxSectionBoundingBoxData[iBone] = { xBox, Mireo_SectionBoundingBox::FLAG_HAS_BOX };

    // Bullets would stop at the corners of a wheel's box. But one could shoot through the belt of a track.
    const Thing xWhole = Workbench().Box( STEEL, xBox.GetCentre() / CM, xBox.GetSize() / CM );
    xSkin.m_pxBoneCollisionMeshes.resize( xSkin.NumberOfBones );
    xSkin.m_pxBoneCollisionMeshes[iBone] = MakeSolid( Catalogue::IsWheelHitId( iHitId ) ? xMesh : xWhole.m_xMesh );
    xSkin.SetupBB();
    if ( iHitId == TOVAK_HIT_FUEL_TANKS )
        xSkin.AddMarkerPoint( "cap", iBone, { xBox.MinX, xBox.MinY + FUEL_CAP_RADIUS * CM, 0 } );
    else if ( iHitId == TOVAK_HIT_DRUM )
        xSkin.AddMarkerPoint( "cap", iBone, { xBox.MinX, xBox.GetCentre().y, 0 } );
    Mireo_Chunk_Skins::WriteSkin( xFile, xSkin );

    for ( Content_Vertex& xVertex : xMesh.m_axVertices )
        xVertex.m_xBinding = iBone;
    if ( bRigid )
        Content_WriteRigidMesh( xFile, szName, xMesh, bTrack ? TRACK_LINKS : PAINTED );
    else
        Content_WriteSkinnedMesh( xFile, szName, xMesh, bBroken ? BURNT : PAINTED );

    Mireo_HierarchyAnim xRest( ( std::string( szName ) + "_rest" ).c_str() );
    xRest.NumberOfBones = xSkin.NumberOfBones;
    xRest.m_fDuration = 1;
    xRest.SetBoundingBox( &xBox );
    xRest.BoneAnims.resize( xSkin.NumberOfBones );
    xRest.BoneAnims[0].Allocate( 1, true );
    xRest.MakeCompressedKeyFrames();
    Mireo_Chunk_Skins::WriteAnimation( xFile, xRest );
}
}

// ---- Building ----

Model::Model( Tovak_Vehicle_Type eType, Stuff ePaint )
    : m_eType( eType ), m_ePaint( ePaint ), m_axBones{ { FIXED, MIREO_BONE_NONE, {} },
                                                       { FIXED, ROOT, {} },
                                                       { eType == TOVAK_VEHICLE_TIGER ? TANKS_BODY : BODY, CHASSIS, {} } }
{
}

// Returns the index by which parts, markers and further joints refer to this one. Joints are
// appended and not removed, so it stays good. xAt is measured from the model's origin, not from
// the parent.
int Model::Joint( Role eRole, int iParent, const Mireo_Vector_3& xAt )
{
    m_axBones.push_back( { eRole, iParent, xAt * CM } );
    return int( m_axBones.size() ) - 1;
}

Model& Model::Add( int iJoint, const Thing& xPart )
{
    m_axBones[iJoint].m_xMesh.Add( xPart.m_xMesh );
    return *this;
}

// Both halves hang on one joint and move together. A pair that moves separately, like two doors,
// needs two joints and two calls of Add.
Model& Model::AddPair( int iJoint, const Thing& xRightPart )
{
    m_axBones[iJoint].m_xMesh.Add( xRightPart.m_xMesh.Mirrored() );
    return Add( iJoint, xRightPart );
}

Model& Model::Solid( const Mireo_Vector_3& xCentre, const Mireo_Vector_3& xSize )
{
    m_xSolid.Add( Thing( Workbench().Box( STEEL, xCentre, xSize ) ).m_xMesh );
    return *this;
}

// The place is given in the model's axes and stored relative to the joint: height 120 on a joint
// at height 45 is kept as 0.75 metres. Joints have no turn at rest, so a subtraction will do.
Model& Model::Mark( const char* szName, int iJoint, const Mireo_Vector_3& xAt, const Mireo_Quat& xTurn )
{
    m_axMarkers.push_back( { szName, iJoint, { xAt * CM - m_axBones[iJoint].m_xAt, xTurn } } );
    return *this;
}

// The hub stands one radius above the ground, so that the tyre touches it. A steered wheel gets
// two joints at one place, the rolling one below the steering one, so that it rolls about the axle
// as steered. No mesh is added, for the wheel is a part of its own.
Model& Model::Wheel( const char* szMarker, float fRight, float fForward, bool bSteers )
{
    const Mireo_Vector_3 xHub = At( fRight, m_fWheelRadius, fForward );
    return Mark( szMarker, Joint( ROLLS, bSteers ? Joint( STEERS, CHASSIS, xHub ) : CHASSIS, xHub ), xHub );
}

Model& Model::Axle( const char* szMarkerStem, float fHalfTrack, float fForward, bool bSteers )
{
    Wheel( ( szMarkerStem + std::string( "l" ) ).c_str(), -fHalfTrack, fForward, bSteers );
    Wheel( ( szMarkerStem + std::string( "r" ) ).c_str(), fHalfTrack, fForward, bSteers );
    return Add( CHASSIS, Workbench().Rod( BLUED, At( -fHalfTrack, m_fWheelRadius, fForward ),
                                          At( fHalfTrack, m_fWheelRadius, fForward ), 7, 4 ) );
}

// Each wheel gets a joint that turns with its side's track. iRoadWheels must be 2 at least, as the
// spacing divides by one less.
Model& Model::Tracks( float fHalfTrack, float fForward, int iRoadWheels )
{
    // fReach is half the flat stretch of the belt. With 205 and five road wheels they stand at
    // -205, -102.5, 0, 102.5 and 205.
    const float fRadius = m_fTrackHeight * 0.45f, fReach = m_fTrackLength / 2 - m_fTrackHeight * CONTACT_MARGIN;
    const float fEndRadius = m_fTrackHeight * END_WHEEL_SHARE;
    for ( const float fSide : { -1.0f, 1.0f } )
    {
        const auto fnAdd = [&]( float fRight, float fUp, float fAlong, float fSize, float fWidth ) {
            const Mireo_Vector_3 xHub = At( fSide * fRight, fUp, fForward + fAlong );
            const int iWheel = Joint( fSide < 0 ? ROLLS_LEFT : ROLLS_RIGHT, CHASSIS, xHub );
            m_axBones[iWheel].m_xMesh.Add( MakeWheel( m_ePaint, fSize, fWidth, NO_TYRE ).m_xMesh, { xHub * CM } );
        };
        Mark( fSide < 0 ? "trackl" : "trackr", CHASSIS, At( fSide * fHalfTrack, 0, fForward ) );
        // These lie on the circles about which MakeTrack bends the belt, but are 2 centimetres
        // smaller, so as to stay inside it.
        for ( const float fEnd : { -1.0f, 1.0f } )
            fnAdd( fHalfTrack, m_fTrackHeight - fEndRadius, fEnd * ( m_fTrackLength / 2 - fEndRadius ), fEndRadius - 2,
                   m_fTrackWidth * 0.5f );

        // They overlap, so every other one stands further in.
        for ( int i = 0; i < iRoadWheels; ++i )
            fnAdd( fHalfTrack + m_fTrackWidth * ( i % 2 ? -0.1f : 0.24f ), fRadius + 3,
                   fReach * ( 2.0f * float( i ) / float( iRoadWheels - 1 ) - 1 ), fRadius, m_fTrackWidth * 0.3f );
    }
    return *this;
}

// The seat rocks with the hull; the boarding place hangs on the chassis, which the body's motions
// leave alone.
Model& Model::Seat( int iSeat, const Mireo_Vector_3& xFloor, const Mireo_Vector_3& xDoor, float fYaw )
{
    // Measured from straight ahead towards the right: a door at x 120, z 0 gives 90 degrees, one
    // at x -120 gives -90.
    const float fOutwards = Mireo_Maths::RadToDeg( std::atan2( xDoor.x, xDoor.z ) ); // as the game turns one who gets out
    return Mark( g_axVehicleSeats[iSeat].m_szMarker, HULL, xFloor, Turn( fYaw ) )
        .Mark( g_axVehicleSeats[iSeat].m_szBoardingMarker, CHASSIS, xDoor, Turn( fOutwards ) );
}

Model& Model::Fumes( const Mireo_Vector_3& xEngine, const Mireo_Vector_3& xExhaust, float fHalfTrack, float fRear )
{
    const Mireo_Quat xBackAndUp = Turn( 180, -40 );

    // A fire begins that far above its marker.
    Mark( "smoke", HULL, xEngine + At( 0, -30, 0 ) ).Mark( "exhaust1", HULL, xExhaust, xBackAndUp );
    return Mark( "trail1", CHASSIS, At( -fHalfTrack, 15, fRear ), xBackAndUp )
        .Mark( "trail2", CHASSIS, At( fHalfTrack, 15, fRear ), xBackAndUp );
}

Mireo_BonePose Model::GetSeat( int iSeat ) const
{
    return GetPlace( g_axVehicleSeats[iSeat].m_szMarker );
}

Mireo_Vector_3 Model::GetDoor( int iSeat ) const
{
    return GetPlace( g_axVehicleSeats[iSeat].m_szBoardingMarker ).m_xPosition;
}

// Undoes the subtraction of Mark by adding the joint's place again. Of two markers with one name
// the first counts. A missing one throws, so Seat must have been called before GetSeat or GetDoor.
Mireo_BonePose Model::GetPlace( const char* szMarker ) const
{
    const auto xFound = std::ranges::find( m_axMarkers, szMarker, &Marker::m_xName );
    if ( xFound == m_axMarkers.end() )
        throw std::runtime_error( std::string( "a vehicle has no marker " ) + szMarker );
    return { m_axBones[xFound->m_iBone].m_xAt + xFound->m_xPlace.m_xPosition, xFound->m_xPlace.m_xRotation };
}

// ---- Writing ----

std::vector<uint8_t> Model::MakeFile() const
{
    Mireo_ChunkWriter xFile;
    const Content_Material axMaterials[] = { { PLATES_TEXTURE, 0, TOVAK_MATERIAL_METAL },
                                             { BURNT_TEXTURE, 0, TOVAK_MATERIAL_METAL },
                                             { TRACK_TEXTURE, 0, TOVAK_MATERIAL_METAL } };
    Content_WriteMaterials( xFile.FileInfo(), axMaterials );

    std::set<std::string> xFarLevels;
    if ( m_eType == TOVAK_VEHICLE_NULL )
    {
        WriteSkin( xFile, Tovak_Animation::GetGunNestName( TOVAK_NEST_MG42 ), PAINTED, xFarLevels );
        for ( int eState = TOVAK_ANIM_NEST_START + 1; eState < TOVAK_ANIM_NEST_END; ++eState )
            WriteAnimation( xFile, Tovak_Animation::GetGunNestAnimName( TOVAK_NEST_MG42, eState ), eState );
        return xFile.Finish();
    }

    // One pass finds the vehicle itself and the types that are its wrecks. Each wreck is built
    // from a copy, so the live model stays as it is.
    for ( int iType = 0; iType < TOVAK_NUM_VEHICLE_TYPES; ++iType )
    {
        if ( iType == m_eType )
            WriteSkin( xFile, Catalogue::GetVehicleName( iType ), PAINTED, xFarLevels );
        else if ( Catalogue::GetLiveVehicleType( iType ) == m_eType )
            MakeWreck().WriteSkin( xFile, Catalogue::GetVehicleName( iType ), BURNT, xFarLevels );
    }
    WriteParts( xFile );

    // Some states share a name.
    std::set<std::string> xWritten;
    for ( int eState = TOVAK_ANIM_VEHICLE_START + 1; eState < TOVAK_ANIM_VEHICLE_END; ++eState )
    {
        // A null name means that there is nothing to write for the state. Of states with one name
        // the first is written and decides the movement for the others.
        if ( const char* const szName = Catalogue::MakeVehicleAnimName( m_eType, eState );
             szName && xWritten.insert( szName ).second )
            WriteAnimation( xFile, szName, eState );
    }
    return xFile.Finish();
}

// The game takes a dead tank's tracks off, so those of its wreck belong to the body.
Model Model::MakeWreck() const
{
    Model xWreck = *this;
    for ( Bone& xBone : xWreck.m_axBones )
    {
        // The mesh goes but the bone stays, or the indices that parents and markers hold would
        // shift.
        if ( xBone.m_eRole == BURNS )
            xBone.m_xMesh = {};
    }
    for ( const Marker& xMarker : m_axMarkers )
    {
        // MakeTrack builds round the origin at ground level, and the chassis lies at the model's
        // origin, so the marker's place serves as the shift unchanged.
        if ( xMarker.m_xName == "trackl" || xMarker.m_xName == "trackr" )
            xWreck.m_axBones[CHASSIS].m_xMesh.Add( MakeTrack( m_fTrackLength, m_fTrackHeight, m_fTrackWidth ),
                                                   { xMarker.m_xPlace.m_xPosition } );
        // Height and side stay as they were. The search's result is used as it comes, so a model
        // that marks its fuel tanks needs a call of Fumes as well.
        if ( xMarker.m_xName == "fueltanks" ) // that burns, and not the engine
            std::ranges::find( xWreck.m_axMarkers, "smoke", &Marker::m_xName )->m_xPlace.m_xPosition.z =
                xMarker.m_xPlace.m_xPosition.z;
    }
    return xWreck;
}

// Skeleton and animations want places from the parent: a rolling joint at the place of its
// steering joint gives 0.
Mireo_Vector_3 Model::GetOffset( const Bone& xBone ) const
{
    return xBone.m_iParent == MIREO_BONE_NONE ? xBone.m_xAt : xBone.m_xAt - m_axBones[xBone.m_iParent].m_xAt;
}

// Rays meet what is drawn, so a man can be shot through a window.
void Model::WriteSkin( Mireo_ChunkWriter& xFile, const char* szName, int iMaterial, std::set<std::string>& xFarLevels ) const
{
    constexpr size_t WORTH_A_FAR_LEVEL = 1200; // triangles: the engine has room for few skins
    constexpr float FAR_LEVEL_METRES = 28;

    Mireo_Hierarchy xSkin( szName );
    for ( const Bone& xBone : m_axBones )
        xSkin.AddBone( xBone.m_iParent, { GetOffset( xBone ) } );
    xSkin.m_iNumberOfSections = 1;
    xSkin.BuildRestPose();

    Content_Mesh xWhole;
    for ( int iBone = 0; const Bone& xBone : m_axBones )
    {
        // A copy, whose vertices are bound to their bone. In the mesh they stay in the model's
        // axes, while box and solid are taken relative to the bone.
        Content_Mesh xMesh = xBone.m_xMesh;
        Mireo_SectionBoundingBox& xBox = xSkin.m_pxSectionBoundingBoxData.emplace_back();
        for ( Content_Vertex& xVertex : xMesh.m_axVertices )
        {
            xVertex.m_xBinding = iBone;
            xBox.m_xBox.AddPoint( xVertex.m_xPosition - xBone.m_xAt );
            xBox.m_uFlags = Mireo_SectionBoundingBox::FLAG_HAS_BOX;
        }
        xSkin.m_pxBoneCollisionMeshes.push_back( MakeSolid( xMesh, xBone.m_xAt ) );
        xWhole.Add( xMesh );
        ++iBone;
    }
    xSkin.SetupBB();
    if ( auto pxSolid = MakeSolid( m_xSolid ) )
        xSkin.SetCollisionMesh( std::move( pxSolid ) );
    for ( const Marker& xMarker : m_axMarkers )
        xSkin.AddMarkerPoint( xMarker.m_xName.c_str(), xMarker.m_iBone, xMarker.m_xPlace.m_xPosition,
                              xMarker.m_xPlace.m_xRotation.ToMatrix() );

    std::string xFarName;
    if ( xWhole.m_axTriangles.size() > WORTH_A_FAR_LEVEL )
    {
        // All wrecks of one vehicle look alike from there.
        xFarName = Catalogue::GetVehicleName( m_eType ) + std::string( iMaterial == BURNT ? "_burnt_far" : "_far" );
        // The skin refers to its far level by name, so this has to precede WriteSkin, even for a
        // second wreck, whose far mesh is already in the file and is skipped below.
        xSkin.AddLOD( xFarName.c_str(), FAR_LEVEL_METRES * LEVEL_DISTANCE_PER_METRE );
    }
    Mireo_Chunk_Skins::WriteSkin( xFile, xSkin );
    Content_WriteSkinnedMesh( xFile, szName, xWhole, iMaterial );
    if ( !xFarName.empty() && xFarLevels.insert( xFarName ).second )
        Content_WriteSkinnedMesh( xFile, xFarName.c_str(), MakeFarLevel( xWhole ), iMaterial );
}

// Samples GetMotion for each joint. Key times run from 0 to 1 whatever the animation's length,
// which is set apart.
void Model::WriteAnimation( Mireo_ChunkWriter& xFile, const char* szName, int eState ) const
{
    // Sixteen steps: a full turn takes 22.5 degrees a key, whereas keys at the ends alone would
    // hold the same turn twice. An odd number also puts a key at 0.5, the middle of a half circle.
    constexpr int KEYS = 17;
    constexpr float RIDING_SPEED = 5; // metres a second
    constexpr float SWING = 1.5f;     // metres by which a turning barrel may leave the box
    constexpr uint32_t FOOT_ON_STEP = 1 << 0, DOOR_OPENS = 1 << 19, DOOR_SHUTS = 1 << 20; // what is heard of it

    Mireo_HierarchyAnim xRecord( szName );
    xRecord.NumberOfBones = int( m_axBones.size() );
    xRecord.m_fDuration = GetSeconds( eState );
    // These have to fit GetSeconds. A wheel of radius 45 turns once in its one second and so
    // covers 2.83 metres; for a track it is a circle as wide as the track is high, 3.14 metres for
    // 100.
    if ( eState == TOVAK_ANIM_VEHICLE_FORWARD || eState == TOVAK_ANIM_VEHICLE_FORWARD_SHAKE )
        xRecord.m_fMovementSpeed = RIDING_SPEED;
    else if ( eState == TOVAK_ANIM_VEHICLE_SECONDARY_WHEEL_FORWARD )
        xRecord.m_fMovementSpeed = Mireo_Maths::Deg360 * m_fWheelRadius * CM;
    else if ( eState == TOVAK_ANIM_VEHICLE_SECONDARY_WHEEL_LEFT || eState == TOVAK_ANIM_VEHICLE_SECONDARY_WHEEL_RIGHT )
        xRecord.m_fMovementSpeed = Mireo_Maths::Pi * m_fTrackHeight * CM;
    // From the driver's entry on, the states are those of the doors, as in GetSeconds. Their three
    // sounds fit the swing in GetMotion, which is open by 0.25 and shut at 1.
    if ( eState == TOVAK_ANIM_VEHICLE_RECOIL_FRONT && m_eType == TOVAK_VEHICLE_AAGUN )
        xRecord.m_pxMarkers = { { 0xC, 0.05f, 0.05f }, { 0x30, 0.2f, 0.2f } }; // its muzzles, two at a time
    else if ( eState >= TOVAK_ANIM_VEHICLE_SECONDARY_DOOR_DRIVER_ENTER )
        xRecord.m_pxMarkers = { { DOOR_OPENS, 0.03f, 0.03f }, { FOOT_ON_STEP, 0.45f, 0.45f }, { DOOR_SHUTS, 0.97f, 0.97f } };
    else if ( eState == TOVAK_ANIM_TANK_SECONDARY_HATCH_OPEN || eState == TOVAK_ANIM_VEHICLE_SECONDARY_BACKDOOR_OPEN )
        xRecord.m_pxMarkers = { { DOOR_OPENS, 0.05f, 0.05f } }; // it shuts the same way

    // Gathered from the meshes at rest. The moved poses aren't measured, which is why SWING is
    // added in the end.
    Mireo_AABB xBox = MIREO_EMPTY_AABB;
    for ( const Bone& xBone : m_axBones )
    {
        xBox.Extend( xBone.m_xMesh.GetBox() );
        Mireo_BoneAnim& xKeys = xRecord.BoneAnims.emplace_back();
        for ( int iKey = 0; iKey < KEYS; ++iKey )
        {
            const float fTime = float( iKey ) / ( KEYS - 1 );
            // Nothing means that the state leaves this joint alone. Its entry then stays without
            // keys, but it is still there, so that entries and bones keep the same index.
            if ( const std::optional<Mireo_BonePose> xMotion = GetMotion( eState, xBone.m_eRole, fTime ) )
            {
                xKeys.KeyFrames.push_back( { xMotion->m_xRotation, fTime } );
                // The motion is a shift from rest, so the rest place has to be added, or the joint
                // would land on its parent.
                xKeys.Positions.push_back( GetOffset( xBone ) + xMotion->m_xPosition );
            }
        }
    }
    // The root's role is FIXED, so the loop gave it no keys. Its entry is seen to here, before the
    // keys are compressed.
    xRecord.BoneAnims[ROOT].Allocate( 1, true );
    xBox = xBox.Grown( SWING );
    xRecord.SetBoundingBox( &xBox );
    xRecord.MakeCompressedKeyFrames();
    Mireo_Chunk_Skins::WriteAnimation( xFile, xRecord );
}

void Model::WriteParts( Mireo_ChunkWriter& xFile ) const
{
    // The null attachment counts as written from the start, which skips parts that have none.
    // Parts that share an attachment are written once, in the shape of the first.
    std::set<int> xWritten = { TOVAK_ATTACHMENT_NULL };
    for ( int iPart = 0; iPart < Catalogue::GetVehiclePartCount( Catalogue::GetVehicleAnimClass( m_eType ) ); ++iPart )
    {
        const int iHitId = Catalogue::GetPartHitId( m_eType, iPart );
        for ( const bool bBroken : { false, true } )
        {
            if ( const int iAttachable = Catalogue::GetPartAttachment( m_eType, iPart, bBroken );
                 xWritten.insert( iAttachable ).second )
                WritePart( xFile, Tovak_Animation::GetAttachableName( iAttachable ), MakePart( iHitId, bBroken ), iHitId,
                           bBroken );
        }
    }
}

// Each part is built round its own origin. bBroken changes the viewer and the wheels; the other
// shapes are the same either way.
Content_Mesh Model::MakePart( int iHitId, bool bBroken ) const
{
    const auto fnMesh = []( const Thing& xThing ) { return xThing.m_xMesh; };
    switch ( iHitId )
    {
    case TOVAK_HIT_TRACK_LEFT:
    case TOVAK_HIT_TRACK_RIGHT: return MakeTrack( m_fTrackLength, m_fTrackHeight, m_fTrackWidth );
    case TOVAK_HIT_FUEL_TANKS: return fnMesh( Workbench().Box( m_ePaint, {}, { 42, FUEL_TANK_HEIGHT, FUEL_TANK_LENGTH } ) );
    case TOVAK_HIT_DRUM: return fnMesh( Workbench().Rod( OLIVE_PAINT, ACROSS * -45, ACROSS * 45, 29, 10 ) );
    case TOVAK_HIT_FUEL_CAP:
        // With the tank's side, for whoever aims at the cap from a hundred metres hits nearly half a metre lower.
        if ( Catalogue::GetPartOfHitId( m_eType, TOVAK_HIT_FUEL_TANKS ) != TOVAK_VEHICLE_PART_NONE )
        {
            constexpr float MIDDLE = FUEL_CAP_RADIUS - FUEL_TANK_HEIGHT / 2;
            return fnMesh( Workbench()
                               .Box( m_ePaint, At( 0, MIDDLE, 0 ), { 4, FUEL_TANK_HEIGHT, FUEL_TANK_LENGTH } )
                               .Box( BLUED, At( 0, MIDDLE, -32 ), { 6, FUEL_TANK_HEIGHT, 4 } )
                               .Box( BLUED, At( 0, MIDDLE, 32 ), { 6, FUEL_TANK_HEIGHT, 4 } )
                               .Rod( BRASS, ACROSS * -8, {}, FUEL_CAP_RADIUS - 1, 12 ) );
        }
        // Without tanks there is no side to show, so the cap is the plain one of a drum.
        [[fallthrough]];
    case TOVAK_HIT_DRUM_CAP: return fnMesh( Workbench().Rod( BRASS, ACROSS * -7, ACROSS * 2, 9, 8 ) );
    case TOVAK_HIT_VIEWER: return fnMesh( Workbench().Box( bBroken ? BLUED : GLASS, {}, { 42, 10, 8 } ) );
    case TOVAK_HIT_GLASS:
    case TOVAK_HIT_DOOR_GLASS: return fnMesh( Workbench().Box( GLASS, {}, { 70, 40, 70 } ) );
    case TOVAK_HIT_FRONT_ROTOR:
        return fnMesh( Workbench().Box( WALNUT, {}, { 290, 20, 5 } ).Rod( STEEL, {}, At( 0, 0, 20 ), 14 ) );
    // Hit ids without a case of their own get a wheel, so a new kind of part needs one above. A
    // torn tyre is smaller: 45 becomes 42.3.
    default:
        return fnMesh( MakeWheel( m_ePaint, m_fWheelRadius * ( bBroken ? 0.94f : 1 ), m_fWheelWidth, bBroken ? TORN : ROUND ) );
    }
}
}
