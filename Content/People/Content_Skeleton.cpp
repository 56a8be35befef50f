/*
 * Lays down one rest pose in model space and derives the rest of the skeleton from it.
 * GetRestingBones builds that pose from the trunk table and from limbs described for the right
 * side and mirrored for the left. BuildSkeleton turns it into places relative to the parents,
 * sorts the body's vertices into a box for each bone, and adds the markers. Shoulder and slant of
 * the arm come from GetRestingArm alone, so arm bones, fists and the markers in the hands move
 * together when it is changed. The body parts are written separately, by hashed section names.
 */
#include "People/Content_Skeleton.h"

#include "Animation/Mireo_Hierarchy_BodyPart_System.h"
#include "Animation/Tovak_Human_Bones.h"
#include "ChunkSystem/Mireo_Chunk_Skins.h"
#include "Core/Mireo_HashID.h"
#include "Toolkit/Content_Mesh.h"

namespace Content_People
{
namespace
{
// Bone numbers go into the skin as they are, so Bone has to count like the engine's own enum. A
// bone added or removed in just one of them stops the build here.
static_assert( int( HEAD ) == TOVAK_BONE_HEAD && int( LEFT_COLLAR ) == TOVAK_BONE_LEFT_COLLAR &&
               int( LEFT_THIGH ) == TOVAK_BONE_LEFT_THIGH && int( NUMBER_OF_BONES ) == TOVAK_NUM_HUMAN_BONES );

// Measured outwards from hanging straight down; 90 would stretch the arms out sideways.
constexpr float ARM_SLANT_DEGREES = 40;

// Described in the model, where it is easy to measure; AddMarkers converts it to the space of the
// bone that carries it.
struct Marker
{
    const char* m_szName;
    Bone m_eBone;
    Mireo_Vector_3 m_xPosition; // in the model at rest
    float m_fYaw = 0, m_fPitch = 0, m_fRoll = 0;
};

// clang-format off
constexpr Marker s_axMarkers[] =
{   //                          right     up   forward      yaw pitch  roll
    { "eye",          HEAD,   At(  0,     1.685f, 0.09f ) },
    { "hel",          HEAD,   At(  0,     HAT_HEIGHT, 0 ) },
    { "pk1",          CHEST,  At(  0,     1.30f, -0.12f ),   180 },
    { "pk2",          PELVIS, At( -0.165f, 1.03f, 0.085f ),  -60 },
    { "pk3",          PELVIS, At(  0.165f, 1.03f, 0.085f ),   60 },
    { "binoc",        CHEST,  At( -0.05f, 1.27f,  0.143f ),    0,   10 },
    { "knife",        PELVIS, At( -0.19f, 1.05f, -0.02f ),     0,  100 },
    { "pistol",       PELVIS, At(  0.195f, 1.04f, -0.06f ),    0,   95 },
    { "rifle",        RIBS,   At( -0.07f, 1.06f, -0.165f ),   90,  -58 },
    { "mach",         RIBS,   At(  0.08f, 1.14f, -0.155f ),  -85,  -45 },
    { "pan",          RIBS,   At(  0.03f, 1.13f, -0.19f ),   -90,  -60 },
    { "MG42",         RIBS,   At( -0.10f, 1.00f, -0.20f ),    85,  -60 },
    { "carry",        CHEST,  At(  0,     0,      0 ) },
    { "lift_pos",     ROOT,   At(  0,     0,      0 ) },
    { "gore_head",    HEAD,   At(  0,     1.70f,  0 ) },
    { "gore_u_chest", CHEST,  At(  0,     1.35f,  0 ) },
    { "gore_l_chest", WAIST,  At(  0,     1.10f,  0 ) },
};

// Halfway along a bone.
constexpr std::pair<const char*, Bone> s_axLimbMarkers[] =
{
    { "gore_ur_arm", RIGHT_ARM },   { "gore_lr_arm", RIGHT_FOREARM }, { "gore_ul_arm", LEFT_ARM },   { "gore_ll_arm", LEFT_FOREARM },
    { "gore_ur_leg", RIGHT_THIGH }, { "gore_lr_leg", RIGHT_SHIN },    { "gore_ul_leg", LEFT_THIGH }, { "gore_ll_leg", LEFT_SHIN },
};

// The names are hashed by WriteBodyParts, so a section has to bear exactly this name to be found.
constexpr std::pair<const char*, Tovak_Body_Region> s_axSections[] =
{
    { "head",        TOVAK_BODY_REGION_HEAD },
    { "torso",       TOVAK_BODY_REGION_TORSO },
    { "left_arm",    TOVAK_BODY_REGION_LEFT_ARM },
    { "right_arm",   TOVAK_BODY_REGION_RIGHT_ARM },
    { "left_leg",    TOVAK_BODY_REGION_LEFT_LEG },
    { "right_leg",   TOVAK_BODY_REGION_RIGHT_LEG },
};

// All on the middle line, hence without mirroring. The eyelids' joint is at the height of the eyes
// and 0.083 - 0.013 = 0.07 forward, the centre of the eyeballs, so that the lids slide around
// them.
constexpr std::pair<Bone, Mireo_Vector_3> s_axTrunk[] =
{
    { PELVIS,  At( 0, HIPS_HEIGHT, 0 ) },
    { WAIST,   At( 0, 1.06f,  -0.01f ) },
    { RIBS,    At( 0, 1.13f,  -0.015f ) },
    { CHEST,   At( 0, 1.28f,  -0.02f ) },
    { NECK,    At( 0, 1.485f, -0.02f ) },
    { HEAD,    At( 0, 1.585f, -0.01f ) },
    { BROWS,   At( 0, 1.705f,  0.09f ) },
    { EYELIDS, At( 0, 1.685f,  0.07f ) },
    { JAW,     At( 0, 1.64f,   0 ) },
    { LIPS,    At( 0, 1.615f,  0.09f ) },
};
// clang-format on

void PlaceLimbs( Bones& axBones, Side eSide )
{
    // xZ is not mirrored: it is FORWARD or -FORWARD here, which has no sideways part and suits
    // both sides.
    const auto Place = [&]( Bone eRight, const Mireo_Vector_3& xPosition, const Mireo_Vector_3& xBone,
                            const Mireo_Vector_3& xZ ) {
        axBones[OnSide( eSide, eRight )] = { OnSide( eSide, xPosition ), Along( OnSide( eSide, xBone ), xZ ) };
    };
    // At a slant of 40 degrees the arm runs 0.64 outwards and 0.77 down for each unit of length.
    // The bones below are strung along this line: forearm at 0.28 m, hand at 0.56, fingers at
    // 0.65.
    const Mireo_Vector_3 xShoulder = GetRestingArm().m_xPosition, xArm = GetRestingArm().m_xRotation.RotateVector( -UP );
    Place( RIGHT_COLLAR, xShoulder - RIGHTWARDS * 0.15f, RIGHTWARDS, -FORWARD );
    Place( RIGHT_ARM, xShoulder, xArm, -FORWARD );
    Place( RIGHT_FOREARM, xShoulder + xArm * ARM_LENGTH, xArm, -FORWARD );
    Place( RIGHT_HAND, xShoulder + xArm * ( ARM_LENGTH + FOREARM_LENGTH ), xArm, -FORWARD );
    Place( RIGHT_FINGERS, xShoulder + xArm * ( ARM_LENGTH + FOREARM_LENGTH + PALM_LENGTH ), xArm, -FORWARD );
    // 0.09 + 0.43 + 0.45 = 0.97 m, so the thighs start 4 cm below the hips.
    Place( RIGHT_THIGH, At( LEG_OFFSET, ANKLE_HEIGHT + SHIN_LENGTH + THIGH_LENGTH, 0 ), -UP, FORWARD );
    Place( RIGHT_SHIN, At( LEG_OFFSET, ANKLE_HEIGHT + SHIN_LENGTH, 0 ), -UP, FORWARD );
    Place( RIGHT_FOOT, At( LEG_OFFSET, FOOT_BONE_HEIGHT, 0 ), -UP, FORWARD );
}

void AddMarkers( Mireo_Hierarchy& xSkin )
{
    const Bones& axRest = GetRestingBones();
    const auto Add = [&]( const char* szName, Bone eBone, const Mireo_BonePose& xInModel ) {
        // From model space into the bone's: undoing the bone's rest pose leaves what has to be
        // attached to it.
        const Mireo_BonePose xInBone = axRest[eBone].Inverse() * xInModel;
        xSkin.AddMarkerPoint( szName, eBone, xInBone.m_xPosition, xInBone.m_xRotation.ToMatrix() );
    };
    Add( "gun", RIGHT_HAND, GetRestingFist( RIGHT ) );
    Add( "lefthand", LEFT_HAND, GetRestingFist( LEFT ) );
    // RIGHT_EYE is on the surface; going back by the radius gives the centre of the eyeball.
    Add( "eyel", HEAD, { OnSide( LEFT, RIGHT_EYE ) - FORWARD * EYE_RADIUS } );
    Add( "eyer", HEAD, { RIGHT_EYE - FORWARD * EYE_RADIUS } );
    for ( const Marker& x : s_axMarkers )
        Add( x.m_szName, x.m_eBone, { x.m_xPosition, Turn( x.m_fYaw, x.m_fPitch, x.m_fRoll ) } );
    // eBone + 1 is taken as the far end of the bone, so the table may name just bones whose
    // successor in the enum continues the same limb.
    for ( const auto& [szName, eBone] : s_axLimbMarkers )
        Add( szName, eBone, { ( axRest[eBone].m_xPosition + axRest[eBone + 1].m_xPosition ) / 2 } );
}
}

// The y axis points down, so turning about -UP brings forward to the right, and about -RIGHTWARDS
// brings it down. Products apply from right to left.
Mireo_Quat Turn( float fYaw, float fPitch, float fRoll )
{
    return Mireo_Quat::FromAxisAngle( Mireo_Maths::DegToRad( fYaw ), -UP ) *
           Mireo_Quat::FromAxisAngle( Mireo_Maths::DegToRad( fPitch ), -RIGHTWARDS ) *
           Mireo_Quat::FromAxisAngle( Mireo_Maths::DegToRad( fRoll ), FORWARD );
}

// The bone's direction is kept exactly and z gives way: it is computed anew at right angles to it.
// The two must not be parallel, nor either of them zero, or the cross product has no direction.
Mireo_Quat Along( const Mireo_Vector_3& xBone, const Mireo_Vector_3& xZ )
{
    const Mireo_Vector_3 xX = xBone.Normalised(), xY = Mireo_Vector_3::CrossProduct( xZ, xX ).Normalised();
    return Mireo_Quat::FromMatrix( Mireo_Matrix_3x3::FromColumns( xX, xY, Mireo_Vector_3::CrossProduct( xX, xY ) ) );
}

// Within a chain the parent is the preceding number; the cases are where a new chain starts, which
// would otherwise hang on the end of the last one. ROOT yields -1, which must not be used as an
// index.
int GetParent( int iBone )
{
    switch ( iBone )
    {
    case EYELIDS:
    case JAW:
    case LIPS: return HEAD;
    case LEFT_COLLAR:
    case RIGHT_COLLAR: return CHEST;
    case LEFT_THIGH:
    case RIGHT_THIGH: return PELVIS;
    default: return iBone - 1;
    }
}

// Built on the first call and kept, so the reference stays valid. The root, ten trunk bones and
// eight for each side make up all 27.
const Bones& GetRestingBones()
{
    static const Bones s_axRest = [] {
        Bones axBones;
        axBones[ROOT] = { At( 0, HIPS_HEIGHT, 0 ), Along( FORWARD, -RIGHTWARDS ) };
        for ( const auto& [eBone, xPosition] : s_axTrunk )
            axBones[eBone] = { xPosition, Along( UP, FORWARD ) };
        for ( const Side eSide : BOTH_SIDES )
            PlaceLimbs( axBones, eSide );
        return axBones;
    }();
    return s_axRest;
}

Mireo_BonePose GetRestingArm()
{
    return { At( 0.185f, 1.43f, -0.01f ), Turn( 0, 0, -ARM_SLANT_DEGREES ) };
}

// Given along the hanging arm, 0.28 + 0.28 + 0.08 = 0.64 m below the shoulder, then slanted with
// it and mirrored last. The pitch of 95 degrees lets a held thing point down along the arm.
Mireo_BonePose GetRestingFist( Side eSide )
{
    return OnSide( eSide,
                   GetRestingArm() * Mireo_BonePose{ At( -0.028f, -ARM_LENGTH - FOREARM_LENGTH - 0.08f, 0 ), Turn( 0, 95 ) } );
}

void BuildSkeleton( Mireo_Hierarchy& xSkin, const Content_Mesh& xBody )
{
    const Bones& axRest = GetRestingBones();
    // Every parent has a lower number than its child and so is added first. The root has no parent
    // to be relative to and keeps its place in the model.
    for ( int iBone = 0; iBone < NUMBER_OF_BONES; ++iBone )
        xSkin.AddBone( GetParent( iBone ), iBone == ROOT ? axRest[ROOT] : axRest[GetParent( iBone )].Inverse() * axRest[iBone] );
    xSkin.m_iNumberOfSections = 1;
    xSkin.BuildRestPose();

    // A joint's vertices count for both its bones, or rays would slip through between their boxes.
    constexpr float LEAST_WEIGHT = 0.45f;
    xSkin.m_pxSectionBoundingBoxData.assign( NUMBER_OF_BONES, {} );
    for ( const Content_Vertex& xVertex : xBody.m_axVertices )
    {
        for ( const auto [iBone, fWeight] : xVertex.m_xBinding.m_axShares )
        {
            // A vertex shared 0.5 to 0.5 enters both boxes, one shared 0.6 to 0.4 just the first.
            // The moving parts of the face get no boxes of their own.
            if ( fWeight < LEAST_WEIGHT || ( iBone >= BROWS && iBone <= LIPS ) )
                continue;
            Mireo_SectionBoundingBox& xSection = xSkin.m_pxSectionBoundingBoxData[iBone];
            // Bones are turned at rest, so the whole pose has to be undone, not just the position.
            xSection.m_xBox.AddPoint( ( axRest[iBone].Inverse() * Mireo_BonePose{ xVertex.m_xPosition } ).m_xPosition );
            xSection.m_uFlags = Mireo_SectionBoundingBox::FLAG_HAS_BOX;
        }
    }
    xSkin.SetupBB();
    AddMarkers( xSkin );
}

void WriteBodyParts( Mireo_ChunkWriter& xFile, std::vector<uint32_t> auSkinHashes )
{
    // One entry for each region, as ePart is used as an index below.
    Mireo_BodyPartSet xSet = { std::move( auSkinHashes ), std::vector<Mireo_BodyPart>( TOVAK_NUM_BODY_REGIONS ) };
    for ( const auto& [szName, ePart] : s_axSections )
    {
        xSet.m_axBodyParts[ePart].m_iId = ePart;
        xSet.m_axBodyParts[ePart].m_auSectionHashes.push_back( Mireo_CalculateHashID( szName ) );
    }
    Mireo_Chunk_Skins::WriteBodyParts( xFile, { &xSet, 1 } );
}
}
