// A rat of 26 cm without its tail, looking along z. The tables are in centimetres.

#include "People/Content_Rat.h"

#include "Animation/Mireo_HierarchyAnim.h"
#include "ChunkSystem/Mireo_Chunk_Skins.h"
#include "People/Content_Skeleton.h"
#include "People/Content_Workbench.h"
#include "Toolkit/Content_Geometry.h"

namespace Content_People
{
namespace
{
// The order is shared with s_axRatBones, the turns of a RatPose, the bindings of the mesh and the
// boxes of the skin, so a new bone needs its row at the same place in the table. Each bone stands
// behind its parent. One bone carries both legs of a pair, which therefore swing together.
enum RatBone
{
    RAT_ROOT,
    RAT_RUMP,
    RAT_CHEST,
    RAT_HEAD,
    RAT_TAIL,
    RAT_TAIL_TIP,
    RAT_HIND_LEGS,
    RAT_FORE_LEGS,
    NUMBER_OF_RAT_BONES
};

// clang-format off
constexpr struct { int m_iParent; Mireo_Vector_3 m_xJoint; } s_axRatBones[NUMBER_OF_RAT_BONES] =
{
    { MIREO_BONE_NONE, At( 0, 6, -5 ) },
    { RAT_ROOT,        At( 0, 6, -5 ) },
    { RAT_RUMP,        At( 0, 6.5f, 0 ) },
    { RAT_CHEST,       At( 0, 6, 7 ) },
    { RAT_RUMP,        At( 0, 5, -11 ) },
    { RAT_TAIL,        At( 0, 2.5f, -21 ) },
    { RAT_RUMP,        At( 0, 4.5f, -6 ) },
    { RAT_CHEST,       At( 0, 4.5f, 4 ) },
};
// clang-format on

// A turn for each bone, and how far the whole of it is lifted.
struct RatPose
{
    // Relative to the parent, so a turn of the rump also carries chest, head, tail and legs along.
    std::array<Mireo_Quat, NUMBER_OF_RAT_BONES> m_axTurns;
    // In centimetres, upwards; WriteRatAnimation applies it to the root's position alone.
    float m_fLift = 0;

    // With every bone unturned at first, a pose needs to name just the bones it moves.
    RatPose() { m_axTurns.fill( MIREO_IDENTITY_QUAT ); }
};

// The part follows the first bone behind that place, and the second before it.
void AddBound( Content_Mesh& xRat, const Thing& xPart, RatBone eBehind, RatBone eBefore, float fForward = 0 )
{
    // A copy, because the part is const and its vertices get new bindings. The change from one
    // bone to the other is spread over 6 cm: with fForward at -21, a vertex at z = -24 cm follows
    // eBehind, one at -18 cm eBefore, and one at -21 cm both equally. Naming the same bone twice
    // makes the part rigid.
    Content_Mesh xMesh = xPart.m_xMesh;
    for ( Content_Vertex& xVertex : xMesh.m_axVertices )
        xVertex.m_xBinding = Content_Binding::Mix( eBehind, eBefore,
                                                   Content_SmoothStep( fForward - 3, fForward + 3, xVertex.m_xPosition.z / CM ) );
    xRat.Add( xMesh );
}

// The parts overlap rather than being joined: the body ends at z = 7.5 where the head has begun at
// 6, and the tail reaches to -11, inside the body that starts at -12. The body bends around z = 0,
// where the chest has its joint.
Content_Mesh MakeRat()
{
    Content_Mesh xRat;
    // clang-format off
    AddBound( xRat, Workbench().Carve( BAKELITE, { { -12, 5, 0.9f, 0.9f }, { -9, 5.8f, 3.3f, 3.4f }, { -4, 6.6f, 4.2f, 4.2f }, { 2, 6.2f, 3.4f, 3.4f }, { 7.5f, 6, 2.3f, 2.3f } }, 0 ), RAT_RUMP, RAT_CHEST );
    AddBound( xRat, Workbench().Carve( BAKELITE, { { 6, 6, 2.2f, 2.2f }, { 9, 6, 2.3f, 2.2f }, { 12, 5.3f, 1.3f, 1.3f }, { 14.5f, 4.7f, 0, 0 } }, 0 ), RAT_HEAD, RAT_HEAD );
    // The bend lies at -21, the joint of RAT_TAIL_TIP; if that joint is moved in the table, this
    // number has to follow.
    AddBound( xRat, Workbench().Carve( BEECH, { { -32, 1, 0, 0 }, { -21, 2.5f, 0.5f, 0.5f }, { -11, 5, 0.8f, 0.8f } }, 0 ), RAT_TAIL_TIP, RAT_TAIL, -21 );
    for ( const float fSide : { -1.0f, 1.0f } )
    {
        AddBound( xRat, Workbench().Rod( BEECH, At( 1.7f * fSide, 8.2f, 8 ), At( 1.9f * fSide, 8.3f, 8.3f ), 1.1f ), RAT_HEAD, RAT_HEAD );
        AddBound( xRat, Workbench().Box( BLUED, At( 1.4f * fSide, 6.5f, 10.8f ), { 0.6f, 0.6f, 0.6f } ), RAT_HEAD, RAT_HEAD );
        AddBound( xRat, Workbench().Lathe( BAKELITE, At( 2.8f * fSide, 5.5f, -6 ), At( 0, -1, 0 ), { { 0, 2 }, { 5, 0.6f } }, 4 )
                                   .Box( BEECH, At( 2.8f * fSide, 0.3f, -5 ), { 1.1f, 0.6f, 3.2f } ), RAT_HIND_LEGS, RAT_HIND_LEGS );
        AddBound( xRat, Workbench().Lathe( BAKELITE, At( 1.8f * fSide, 5, 4 ), At( 0, -1, 0 ), { { 0, 1.2f }, { 4.6f, 0.5f } }, 4 )
                                   .Box( BEECH, At( 1.8f * fSide, 0.3f, 4.6f ), { 0.9f, 0.6f, 1.8f } ), RAT_FORE_LEGS, RAT_FORE_LEGS );
    }
    // clang-format on
    return xRat;
}

// In metres, from the parent's joint to the bone's own. The chest gets 6.5 - 6 = 0.5 cm up and 0 +
// 5 = 5 cm forward. Plain subtraction is enough because no bone is turned at rest. The rump shares
// its joint with the root and gets zero.
Mireo_Vector_3 GetOffset( int iBone )
{
    const int iParent = s_axRatBones[iBone].m_iParent;
    return ( s_axRatBones[iBone].m_xJoint - ( iParent == MIREO_BONE_NONE ? Mireo_Vector_3{} : s_axRatBones[iParent].m_xJoint ) ) *
           CM;
}

void WriteRatSkin( Mireo_ChunkWriter& xFile, const char* szName, const Content_Mesh& xMesh, int iMaterial )
{
    Mireo_Hierarchy xSkin( szName );
    for ( int iBone = 0; iBone < NUMBER_OF_RAT_BONES; ++iBone )
        xSkin.AddBone( s_axRatBones[iBone].m_iParent, { GetOffset( iBone ) } );
    xSkin.m_iNumberOfSections = 1;
    xSkin.BuildRestPose();

    xSkin.m_pxSectionBoundingBoxData.assign( NUMBER_OF_RAT_BONES, {} );
    for ( const Content_Vertex& xVertex : xMesh.m_axVertices )
    {
        // A vertex counts for the box of its first share alone, even where two bones move it.
        const int iBone = xVertex.m_xBinding.m_axShares[0].m_iBone;
        // The boxes are in the space of their bone, which at rest differs from the model's just by
        // the joint's position.
        xSkin.m_pxSectionBoundingBoxData[iBone].m_xBox.AddPoint( xVertex.m_xPosition - s_axRatBones[iBone].m_xJoint * CM );
        xSkin.m_pxSectionBoundingBoxData[iBone].m_uFlags = Mireo_SectionBoundingBox::FLAG_HAS_BOX;
    }
    xSkin.SetupBB();
    Mireo_Chunk_Skins::WriteSkin( xFile, xSkin );
    Content_WriteSkinnedMesh( xFile, szName, xMesh, iMaterial );
}

void WriteRatAnimation( Mireo_ChunkWriter& xFile, const char* szName, float fSeconds, RatPose ( *pfnPose )( float fTime ) )
{
    // 16 steps give the fastest sway, of four cycles, four keys per cycle, which hit 0, 1, 0 and
    // -1. With 9 keys they would all fall on its zeros and the movement would vanish.
    constexpr int KEYS = 17;
    Mireo_HierarchyAnim xRecord( szName );
    xRecord.NumberOfBones = NUMBER_OF_RAT_BONES;
    xRecord.m_fDuration = fSeconds;
    xRecord.BoneAnims.resize( NUMBER_OF_RAT_BONES );
    for ( int iKey = 0; iKey < KEYS; ++iKey )
    {
        // Key times run from 0 to 1, as shares of the duration, with a key on both ends.
        const float fTime = float( iKey ) / ( KEYS - 1 );
        const RatPose xPose = pfnPose( fTime );
        for ( int iBone = 0; iBone < NUMBER_OF_RAT_BONES; ++iBone )
        {
            xRecord.BoneAnims[iBone].KeyFrames.push_back( { xPose.m_axTurns[iBone], fTime } );
            xRecord.BoneAnims[iBone].Positions.push_back( GetOffset( iBone ) +
                                                          At( 0, iBone == RAT_ROOT ? xPose.m_fLift * CM : 0, 0 ) );
        }
    }
    xRecord.MakeCompressedKeyFrames();
    Mireo_Chunk_Skins::WriteAnimation( xFile, xRecord );
}

// fPhase counts in cycles too. With a whole number of cycles the value at 1 is that at 0, so a
// looped animation closes without a jerk.
float Sway( float fTime, float fCycles = 1, float fPhase = 0 )
{
    return std::sin( ( fTime * fCycles + fPhase ) * Mireo_Maths::Deg360 );
}

RatPose Sniff( float fTime )
{
    RatPose xPose;
    xPose.m_fLift = -0.8f + 0.15f * Sway( fTime, 4 );
    xPose.m_axTurns[RAT_HEAD] = Turn( 25 * Sway( fTime ), 12 + 6 * Sway( fTime, 3 ) );
    xPose.m_axTurns[RAT_TAIL_TIP] = Turn( 25 + 10 * Sway( fTime ) );
    return xPose;
}

// It bounds: the hind legs push while the fore legs reach.
RatPose Bound( float fTime )
{
    RatPose xPose;
    // Between 0.5 cm below the rest height and 2.5 cm above it.
    xPose.m_fLift = 1 + 1.5f * Sway( fTime );
    xPose.m_axTurns[RAT_RUMP] = Turn( 0, -10 * Sway( fTime, 1, 0.2f ) );
    xPose.m_axTurns[RAT_CHEST] = Turn( 0, -14 * Sway( fTime ) );
    // A positive pitch swings a hanging leg backwards. At a quarter of the time the hind legs are
    // 50 degrees back and the fore legs, with the opposite sign, 50 degrees forward.
    xPose.m_axTurns[RAT_HIND_LEGS] = Turn( 0, 50 * Sway( fTime ) );
    xPose.m_axTurns[RAT_FORE_LEGS] = Turn( 0, -50 * Sway( fTime ) );
    xPose.m_axTurns[RAT_TAIL] = Turn( 0, 15 + 12 * Sway( fTime, 1, 0.2f ) );
    xPose.m_axTurns[RAT_TAIL_TIP] = Turn( 15 * Sway( fTime ) );
    return xPose;
}

// It sits up, and washes its face.
RatPose Groom( float fTime )
{
    RatPose xPose;
    xPose.m_fLift = -0.8f;
    xPose.m_axTurns[RAT_RUMP] = Turn( 0, -45 );
    // These hang on the rump and would tip with it; -45 + 50 leaves them 5 degrees from their
    // rest. The head is levelled in the same way below.
    xPose.m_axTurns[RAT_HIND_LEGS] = xPose.m_axTurns[RAT_TAIL] = Turn( 0, 50 );
    xPose.m_axTurns[RAT_HEAD] = Turn( 12 * Sway( fTime, 2 ), 50 );
    xPose.m_axTurns[RAT_FORE_LEGS] = Turn( 0, -55 + 18 * Sway( fTime, 4 ) );
    return xPose;
}

RatPose KeelOver( float fTime )
{
    // The fall is over after 60% of the time; the rest is left to the twitching legs.
    const float fDown = Content_SmoothStep( 0, 0.6f, fTime );
    RatPose xPose;
    xPose.m_fLift = -2.5f * fDown;
    xPose.m_axTurns[RAT_ROOT] = Turn( 0, 0, 95 * fDown );
    xPose.m_axTurns[RAT_CHEST] = xPose.m_axTurns[RAT_HEAD] = Turn( 0, 20 * fDown );
    // The twitch fades with 1 - fTime, so the last key holds the legs at exactly 30 degrees.
    xPose.m_axTurns[RAT_HIND_LEGS] = Turn( 0, 30 * fDown + 25 * ( 1 - fTime ) * Sway( fTime, 3 ) );
    return xPose;
}
}

void WriteRats( Mireo_ChunkWriter& xFile, int iMaterial )
{
    // Both skins share one mesh and one skeleton and differ in name alone.
    const Content_Mesh xRat = MakeRat();
    WriteRatSkin( xFile, "rat", xRat, iMaterial );
    WriteRatSkin( xFile, "ratdead", xRat, iMaterial );
    WriteRatAnimation( xFile, "rat_rest", 3, Sniff );
    WriteRatAnimation( xFile, "rat_run", 0.2f, Bound );
    WriteRatAnimation( xFile, "rat_fidget", 1, Groom );
    WriteRatAnimation( xFile, "ratdead_death", 0.6f, KeelOver );
}
}
