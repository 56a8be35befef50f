/*
 * Builds small skins and animations in code and registers them with the animation system under the
 * names that the caller gives. Both skin builders get an empty skin from NewSkin, add bones parent
 * first with one box entry for each, and then build the rest pose, the bounds and two marker
 * points. The three animation builders differ in the bones, the number of keys and the turn that
 * they hand to AddAnim, which reads the skin's finished rest pose. A Test_Bodies has to exist
 * first, as it starts the systems that these calls rely on.
 */
#include "Support/Test_Bodies.h"

#include "Animation/Mireo_Hierarchy_BodyPart_System.h"
#include "Camera/Mireo_Camera.h"
#include "Core/Mireo_Timers.h"

#include <stdexcept>

namespace
{
// A row's index is its bone number, and m_iParent refers to such an index. Inserting a row
// therefore shifts the parents below it, and the bones 6 and 20 that carry the marker points. Up
// is negative y: the offsets from the root to the head add up to -1.56, and the head's box reaches
// 0.24 further, to -1.80.
struct HumanBone
{
    // -1 for the root, otherwise an earlier row, since the bones are added in table order.
    int m_iParent;
    Mireo_Vector_3 m_xOffset; // from the parent
    Mireo_AABB m_xBox;        // all zero for none
};

// clang-format off
constexpr HumanBone HUMAN_BONES[] =
{   // parent  offset                       box
    { -1, {  0,     -0.95f, 0     }, {}                                              }, // root
    {  0, {  0,      0,     0     }, { -0.18f, 0.18f, -0.10f, 0.05f, -0.12f, 0.12f } }, // pelvis
    {  1, {  0,     -0.10f, 0     }, { -0.16f, 0.16f, -0.10f, 0,     -0.11f, 0.11f } }, // spine
    {  2, {  0,     -0.10f, 0     }, { -0.17f, 0.17f, -0.12f, 0,     -0.12f, 0.12f } },
    {  3, {  0,     -0.12f, 0     }, { -0.19f, 0.19f, -0.23f, 0,     -0.13f, 0.13f } },
    {  4, {  0,     -0.23f, 0     }, { -0.06f, 0.06f, -0.06f, 0,     -0.06f, 0.06f } }, // neck
    {  5, {  0,     -0.06f, 0     }, { -0.09f, 0.09f, -0.24f, 0,     -0.11f, 0.11f } }, // head
    {  6, {  0,     -0.15f, 0.10f }, {}                                              }, // face
    {  6, {  0,     -0.12f, 0.10f }, {}                                              },
    {  6, {  0,     -0.06f, 0.10f }, {}                                              },
    {  6, {  0,     -0.03f, 0.10f }, {}                                              },
    {  4, { -0.05f, -0.18f, 0     }, {}                                              }, // left collar
    { 11, { -0.14f,  0,     0     }, { -0.28f, 0,     -0.05f, 0.05f, -0.05f, 0.05f } }, // upper arm
    { 12, { -0.28f,  0,     0     }, { -0.28f, 0,     -0.04f, 0.04f, -0.04f, 0.04f } }, // forearm
    { 13, { -0.28f,  0,     0     }, { -0.08f, 0,     -0.02f, 0.02f, -0.04f, 0.04f } }, // wrist
    { 14, { -0.08f,  0,     0     }, { -0.08f, 0,     -0.02f, 0.02f, -0.04f, 0.04f } }, // hand
    {  4, {  0.05f, -0.18f, 0     }, {}                                              }, // the same on the right
    { 16, {  0.14f,  0,     0     }, {  0,     0.28f, -0.05f, 0.05f, -0.05f, 0.05f } },
    { 17, {  0.28f,  0,     0     }, {  0,     0.28f, -0.04f, 0.04f, -0.04f, 0.04f } },
    { 18, {  0.28f,  0,     0     }, {  0,     0.08f, -0.02f, 0.02f, -0.04f, 0.04f } },
    { 19, {  0.08f,  0,     0     }, {  0,     0.08f, -0.02f, 0.02f, -0.04f, 0.04f } },
    {  1, { -0.11f,  0,     0     }, { -0.08f, 0.08f,  0.05f, 0.45f, -0.08f, 0.08f } }, // left thigh
    { 21, {  0,      0.45f, 0     }, { -0.06f, 0.06f,  0,     0.43f, -0.06f, 0.06f } }, // shin
    { 22, {  0,      0.43f, 0     }, { -0.05f, 0.05f,  0,     0.07f, -0.07f, 0.20f } }, // foot
    {  1, {  0.11f,  0,     0     }, { -0.08f, 0.08f,  0.05f, 0.45f, -0.08f, 0.08f } }, // the same on the right
    { 24, {  0,      0.45f, 0     }, { -0.06f, 0.06f,  0,     0.43f, -0.06f, 0.06f } },
    { 25, {  0,      0.43f, 0     }, { -0.05f, 0.05f,  0,     0.07f, -0.07f, 0.20f } },
};
// clang-format on
static_assert( std::size( HUMAN_BONES ) == TEST_HUMAN_BONES );

// Throws when the skin cannot be created, so that no caller goes on with a pointer that was never
// set.
Mireo_Hierarchy& NewSkin( const char* szName )
{
    Mireo_Hierarchy* pxSkin;
    if ( !Mireo_Animation_System::CreateSkin( szName, &pxSkin ) )
        throw std::logic_error( "the skin's name is taken, or there is no Test_Bodies" );
    return *pxSkin;
}

// Gives each of those bones evenly spaced keys: its rest pose, turned by fnTurn( iBone, fTime ).
template <class Turn>
Mireo_HierarchyAnim& AddAnim( const char* szName, const Mireo_Hierarchy& xSkin, int iFirstBone, int iLastBone, int iKeys,
                              Turn fnTurn )
{
    Mireo_HierarchyAnim* pxAnim;
    if ( !Mireo_Animation_System::CreateAnimation( szName, &pxAnim ) )
        throw std::logic_error( "the animation's name is taken, or there is no Test_Bodies" );

    pxAnim->NumberOfBones = xSkin.NumberOfBones;
    pxAnim->m_fDuration = 1;
    // One entry for each bone of the skin, so that both use the same index. Bones outside
    // iFirstBone to iLastBone get no keys here.
    pxAnim->BoneAnims.resize( xSkin.NumberOfBones );
    for ( int iBone = iFirstBone; iBone <= iLastBone; ++iBone )
    {
        Mireo_BoneAnim& xBone = pxAnim->BoneAnims[iBone];
        xBone.Allocate( iKeys, true );
        // Only the rotation varies from key to key; the position is given once, from the rest
        // pose.
        xBone.Positions[0] = xSkin.BoneRestPose[iBone].m_xPosition;
        for ( int iKey = 0; iKey < iKeys; ++iKey )
        {
            // Sixteen keys run from 0 in steps of a fifteenth to 1. A single key would divide 0 by
            // 0 without the lower limit of 1, and so gets time 0.
            const float fTime = static_cast<float>( iKey ) / std::max( iKeys - 1, 1 );
            xBone.KeyFrames[iKey] = { xSkin.BoneRestPose[iBone].m_xRotation * fnTurn( iBone, fTime ), fTime };
        }
    }
    pxAnim->MakeCompressedKeyFrames();
    return *pxAnim;
}

void ResetCameras()
{
    // Counts down so that camera 0 is the current one when the loop ends.
    for ( int iCamera = MIREO_MAX_NO_OF_CAMERAS - 1; iCamera >= 0; --iCamera )
    {
        Mireo_Camera::SetCurrentCamera( iCamera );
        Mireo_Camera::GetCurrentCamera() = {};
    }
    Mireo_Camera::SetNumberOfCameras( 1 );
}
}

Test_Bodies::Test_Bodies()
{
    Mireo_Timers::Initialise();
    Mireo_Animation_System::Initialise();
    Mireo_Hierarchy_BodyPart_System::Initialise();

    // Comes before the defaults and the position, which the reset would otherwise wipe out.
    ResetCameras();
    Mireo_Camera::SetDefaults();
    Mireo_Camera::SetPosition( { 0, 0, -10 } );
}

Test_Bodies::~Test_Bodies()
{
    // Leaves no camera settings to the next test. The two systems then stop in the reverse of
    // their starting order.
    ResetCameras();
    Mireo_Hierarchy_BodyPart_System::Shutdown();
    Mireo_Animation_System::Shutdown();
}

void Test_NextFrame()
{
    Mireo_Timers::Update();
}

// Needs at least one bone, as "tip" belongs to bone iBones - 1. With three, the bones start at x =
// 0, 1 and 2, and the tip lies 1 metre along the last, at x = 3.
Mireo_Hierarchy& Test_AddChainSkin( const char* szName, int iBones )
{
    Mireo_Hierarchy& xSkin = NewSkin( szName );
    for ( int iBone = 0; iBone < iBones; ++iBone )
    {
        xSkin.AddBone( iBone - 1, { { iBone == 0 ? 0.0f : 1.0f, 0, 0 } } );
        xSkin.m_pxSectionBoundingBoxData.push_back(
            { { 0, 1, -0.1f, 0.1f, -0.1f, 0.1f }, Mireo_SectionBoundingBox::FLAG_HAS_BOX } );
    }
    xSkin.BuildRestPose();
    xSkin.SetupBB();
    xSkin.AddMarkerPoint( "base", 0, {} );
    xSkin.AddMarkerPoint( "tip", iBones - 1, { 1, 0, 0 } );
    return xSkin;
}

Mireo_Hierarchy& Test_AddHumanSkin( const char* szName )
{
    Mireo_Hierarchy& xSkin = NewSkin( szName );
    xSkin.m_iNumberOfSections = 1;
    for ( const HumanBone& xBone : HUMAN_BONES )
    {
        xSkin.AddBone( xBone.m_iParent, { xBone.m_xOffset } );
        // Bones without a box get an entry too, with no flag set, so that an entry's index stays
        // the bone's number.
        xSkin.m_pxSectionBoundingBoxData.push_back(
            { xBone.m_xBox, xBone.m_xBox == Mireo_AABB{} ? 0 : Mireo_SectionBoundingBox::FLAG_HAS_BOX } );
    }
    xSkin.BuildRestPose();
    xSkin.SetupBB();
    // The offsets down the right arm put bone 20 at x = 0.83, and 0.08 more reaches the far end of
    // its box, at 0.91.
    xSkin.AddMarkerPoint( "gun", 20, { 0.08f, 0, 0 } );
    xSkin.AddMarkerPoint( "hel", 6, { 0, -0.24f, 0 } );
    return xSkin;
}

Mireo_HierarchyAnim& Test_AddRestAnim( const char* szName, const Mireo_Hierarchy& xSkin )
{
    return AddAnim( szName, xSkin, 0, xSkin.NumberOfBones - 1, 1, []( int, float ) { return MIREO_IDENTITY_QUAT; } );
}

Mireo_HierarchyAnim& Test_AddBendAnim( const char* szName, const Mireo_Hierarchy& xSkin, int iBone, float fAngle,
                                       const Mireo_Vector_3& xAxis )
{
    // The two keys lie at times 0 and 1, so the first is the rest pose and the second has the
    // whole of fAngle.
    return AddAnim( szName, xSkin, iBone, iBone, 2,
                    [&]( int, float fTime ) { return Mireo_Quat::FromAxisAngle( fAngle * fTime, xAxis ); } );
}

Mireo_HierarchyAnim& Test_AddSwayAnim( const char* szName, const Mireo_Hierarchy& xSkin, int iFirstBone, int iLastBone )
{
    return AddAnim( szName, xSkin, iFirstBone, iLastBone, 16, []( int iBone, float fTime ) {
        // The constant 0.5 keeps the vector from being zero whatever the bone, so that it can be
        // normalised.
        const Mireo_Vector_3 xAxis = Mireo_Vector_3{ std::sin( iBone * 2.0f ), std::cos( iBone * 3.0f ), 0.5f }.Normalised();
        // The phase at time 1 is a full circle past that at time 0, so the last key matches the
        // first and the motion can repeat without a jump. The bone's number shifts the phase, and
        // no turn exceeds 0.6 radians.
        return Mireo_Quat::FromAxisAngle( 0.6f * std::sin( fTime * Mireo_Maths::Deg360 + iBone ), xAxis );
    } );
}
