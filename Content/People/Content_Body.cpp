// The mesh of a person at rest. Limbs are described for the right side. The tables are in centimetres. A distant man is some
// thirty pixels tall: nobody sees that his tubes have no lids.

#include "People/Content_Outfit.h"
#include "People/Content_Skeleton.h"

#include <array>
#include <optional>

namespace Content_People
{
namespace
{
Content_Binding Between( const Content_Binding& xOne, const Content_Binding& xOther, float fShare = 0.5f )
{
    return Content_Binding::Mix( xOne, xOther, fShare );
}

// A level ring at a height, which is also its place on the panel.
Ring Level( float fUp, float fHalfWidth, float fFront, float fBack, const Content_Binding& xBinding, Detail eCoarsest )
{
    return { { At( 0, fUp * CM, 0 ) }, fHalfWidth * CM, fFront * CM, fBack * CM, fUp, xBinding, eCoarsest };
}

// The same for what hangs from the origin.
Ring Hanging( float fDown, float fHalfWidth, float fFront, float fBack, const Content_Binding& xBinding, Detail eCoarsest )
{
    Ring xRing = Level( -fDown, fHalfWidth, fFront, fBack, xBinding, eCoarsest );
    xRing.m_fAlong = fDown;
    return xRing;
}

Ring Moved( Ring xRing, const Mireo_Vector_3& xBy, const Mireo_Quat& xTurn = MIREO_IDENTITY_QUAT )
{
    xRing.m_xPlace = { xRing.m_xPlace.m_xPosition + xBy * CM, xTurn };
    return xRing;
}

void AddOnBothSides( Content_Mesh& xBody, const Content_Mesh& xPart, const Mireo_BonePose& xPlace = {} )
{
    Content_Mesh xRight;
    xRight.Add( xPart, xPlace );
    Content_Mesh xLeft = xRight.Mirrored();
    for ( Content_Vertex& xVertex : xLeft.m_axVertices )
    {
        for ( Content_Binding::Share& xShare : xVertex.m_xBinding.m_axShares )
            xShare.m_iBone = OnSide( LEFT, Bone( xShare.m_iBone ) );
    }
    xBody.Add( xRight );
    xBody.Add( xLeft );
}

// ---- The head ----

struct HeadRow
{
    float m_fUp, m_fHalfWidth, m_fFront, m_fBack;
    float m_fNose, m_fBesideNose; // how far the first two columns stand out
    Bone m_eFace;                 // what its front follows
    Detail m_eCoarsest;
};

// clang-format off
constexpr HeadRow s_axHeadRows[] =
{   //  up   width  front   back   nose  beside
    { 180.0f, 0,     0,     0,     0,    0,    HEAD,  FAR },
    { 178.9f, 4.1f,  4.5f,  6.0f,  0,    0,    HEAD,  NEAR },
    { 176.2f, 6.5f,  7.7f,  8.8f,  0,    0,    HEAD,  DISTANT },
    { 173.0f, 7.4f,  9.0f,  9.9f,  0,    0,    HEAD,  NEAR },
    { 170.3f, 7.6f,  9.5f, 10.1f,  0,    0.1f, BROWS, MIDDLE },
    { 168.5f, 7.5f,  8.8f, 10.0f,  0.8f, 0,    HEAD,  FAR },
    { 166.5f, 7.5f,  9.2f,  9.4f,  1.6f, 0.1f, HEAD,  NEAR },
    { 164.8f, 7.2f,  9.2f,  8.7f,  2.6f, 0.8f, HEAD,  MIDDLE },
    { 163.8f, 7.0f,  9.2f,  8.2f,  0.7f, 0.3f, HEAD,  MIDDLE },
    { 161.7f, 6.7f,  9.3f,  7.4f,  0.6f, 0.4f, LIPS,  NEAR },
    { 161.4f, 6.65f, 9.3f,  7.35f, 0.5f, 0.3f, JAW,   NEAR },
    { 158.4f, 5.9f,  9.1f,  6.7f,  0.3f, 0.3f, JAW,   FAR },
    { 156.9f, 5.4f,  7.9f,  6.6f,  0.3f, 0.3f, JAW,   MIDDLE },
    { 155.6f, 5.3f,  4.2f,  6.7f,  0,    0,    NECK,  MIDDLE },
    { 148.0f, 5.8f,  4.0f,  7.4f,  0,    0,    CHEST, DISTANT },
};
// clang-format on

// Close together where the face is: nose, its side, the eye, the cheekbone.
constexpr float s_afNearHeadAngles[] = { 0, 13, 25, 42, 65, 95, 135, 180 };
constexpr float s_afMiddleHeadAngles[] = { 0, 25, 70, 125, 180 };
constexpr float s_afFarHeadAngles[] = { 0, 50, 120, 180 };
constexpr float s_afDistantHeadAngles[] = { 0, 90, 180 };
constexpr std::span<const float> s_aafHeadAngles[NUMBER_OF_DETAILS] = { s_afNearHeadAngles, s_afMiddleHeadAngles,
                                                                        s_afFarHeadAngles, s_afDistantHeadAngles };

void ShapeFace( Content_Vertex& xVertex, const Ring& xRing, float fDegrees )
{
    const HeadRow& xRow = *std::ranges::find( s_axHeadRows, xRing.m_fAlong, &HeadRow::m_fUp );
    if ( fDegrees < 90 )
    {
        // A face is flatter than an ellipse, but the jaw comes to a point.
        const float fCosine = std::cos( Mireo_Maths::DegToRad( fDegrees ) );
        xVertex.m_xPosition.z =
            xRing.m_fFront * std::pow( fCosine, Content_Mix( 0.6f, 0.9f, Content_SmoothStep( 166, 158, xRow.m_fUp ) ) );
        xVertex.m_xPosition.z += CM * ( fDegrees == 0 ? xRow.m_fNose : fDegrees < 20 ? xRow.m_fBesideNose : 0 );
    }
    if ( xRow.m_eFace > HEAD )
        xVertex.m_xBinding = Between( HEAD, xRow.m_eFace, Content_SmoothStep( xRow.m_fUp < 160 ? 100 : 45, 10, fDegrees ) );
    else
        xVertex.m_xBinding = xRow.m_eFace == NECK ? Between( HEAD, NECK ) : xRow.m_eFace;
}

Content_Mesh MakeEar()
{
    const auto Part = []( float fUp, float fOut, float fForward, float fThickness, float fLength ) {
        return Moved( Level( fUp, fThickness, fLength, fLength, HEAD, NEAR ), At( fOut, 0, fForward ), Turn( -20 ) );
    };
    const auto PaintAsEar = []( Content_Vertex& xVertex, const Ring& xRing, float fDegrees ) {
        xVertex.m_xUV = PANEL_HEAD.GetUV( 0.48f + fDegrees / 1500, xRing.m_fAlong );
    };
    return Tube{ .m_xPanel = PANEL_HEAD,
                 .m_aiSides = { 4 },
                 .m_axRings = { Part( 170, 7.9f, -1.3f, 0, 0 ), Part( 169, 7.9f, -1.2f, 0.6f, 1.7f ),
                                Part( 166, 7.5f, -0.8f, 0.6f, 1.3f ), Part( 164.2f, 7.1f, -0.3f, 0, 0 ) },
                 .m_fnTouchUp = PaintAsEar }
        .Make( NEAR );
}

// It waits within the head, and comes forward for a blink.
Content_Mesh MakeEyelid()
{
    const auto Corner = []( float fRight, float fUp, float fForward ) {
        return Content_Vertex{ .m_xPosition = RIGHT_EYE + At( fRight, fUp, fForward ) * CM,
                               .m_xUV = PANEL_HEAD.GetUV( 0.14f + fRight / 25, 167 + fUp / 2 ),
                               .m_xBinding = EYELIDS };
    };
    Content_Mesh xLid;
    xLid.AddPolygon( { Corner( -1.6f, 0.7f, -0.2f ), Corner( 1.7f, 0.7f, -1.2f ), Corner( 1.7f, -0.7f, -1.3f ),
                       Corner( -1.6f, -0.7f, -0.3f ) } );
    return xLid;
}

// ---- The trunk ----

// How far a coat's skirt follows the thighs: more in front, where those push it. Long tails hang down behind.
float GetShareOfThighs( float fUp, float fDegrees )
{
    const float fBehind = fDegrees / 180, fTail = Content_SmoothStep( 80, 56, fUp );
    return Content_SmoothStep( 106, Content_Mix( 84.0f, 72.0f, fBehind ), fUp ) * ( 1 - 0.6f * fBehind * fBehind * fTail );
}

// The shoulders follow the collar bones, the skirts the thighs.
void BindCoat( Content_Vertex& xVertex, const Ring&, float fDegrees )
{
    const float fRight = xVertex.m_xPosition.x, fUp = -xVertex.m_xPosition.y / CM;
    const float fShoulder = Content_SmoothStep( 0.08f, 0.2f, std::abs( fRight ) ) * Content_SmoothStep( 128, 143, fUp );
    xVertex.m_xBinding = Content_Binding::Mix( xVertex.m_xBinding, fRight > 0 ? RIGHT_COLLAR : LEFT_COLLAR, 0.8f * fShoulder );

    const Content_Binding xThighs = Between( LEFT_THIGH, RIGHT_THIGH, Content_SmoothStep( -0.08f, 0.08f, fRight ) );
    xVertex.m_xBinding = Content_Binding::Mix( xVertex.m_xBinding, xThighs, GetShareOfThighs( fUp, fDegrees ) );
}

// A long coat is open below the belt: closed, it would lie stiffly from knee to knee of one who kneels. Its edges hang down a
// little, and so cover the insides of his thighs.
void OpenInFront( Content_Mesh& xCoat )
{
    constexpr float HANGS = 0.22f;
    const size_t uClosed = xCoat.m_axVertices.size();
    for ( uint32_t u = 0; u < uClosed; ++u )
    {
        const Content_Vertex xMiddle = xCoat.m_axVertices[u];
        const float fShare = ( 1 - HANGS ) * GetShareOfThighs( -xMiddle.m_xPosition.y / CM, 0 );
        if ( std::abs( xMiddle.m_xPosition.x ) > 0.001f || xMiddle.m_xPosition.z < 0 || fShare == 0 )
            continue;

        const auto uLeft = uint32_t( xCoat.m_axVertices.size() );
        xCoat.m_axVertices.push_back( xMiddle );
        xCoat.m_axVertices[u].m_xBinding = Content_Binding::Mix( PELVIS, RIGHT_THIGH, fShare );
        xCoat.m_axVertices[uLeft].m_xBinding = Content_Binding::Mix( PELVIS, LEFT_THIGH, fShare );
        for ( Content_Mesh::Triangle& xTriangle : xCoat.m_axTriangles )
        {
            if ( std::ranges::any_of( xTriangle, [&]( uint32_t x ) { return xCoat.m_axVertices[x].m_xPosition.x < -0.001f; } ) )
                std::ranges::replace( xTriangle, u, uLeft );
        }
    }
}

// The lining runs back up through the last rings, so that nobody sees through the cloth however it folds.
void Line( Tube& xTube, size_t uRings, std::optional<float> fAlong = {} )
{
    for ( Ring xRing : std::vector( xTube.m_axRings.rbegin(), xTube.m_axRings.rbegin() + std::ptrdiff_t( uRings ) ) )
    {
        xRing.m_fAlong = fAlong.value_or( xRing.m_fAlong );
        xRing.m_eCoarsest = std::min( xRing.m_eCoarsest, MIDDLE );
        xTube.m_axRings.push_back( xRing );
    }
}

Content_Mesh MakeCoat( const Outfit& xOutfit, Detail eDetail )
{
    const float fCollar = xOutfit.Has( SCARF ) ? 1.3f : 0, fHem = xOutfit.m_fHem / CM, fFlare = ( 88 - fHem ) / 14;
    Tube xCoat = { .m_xPanel = PANEL_COAT, .m_aiSides = { 12, 8, 6, 6 }, .m_fSquareness = 0.28f, .m_fnTouchUp = BindCoat };
    // clang-format off
    xCoat.m_axRings =
    {   //       up    width  front  back
        Moved( Level( 154.2f, 6.0f + fCollar / 2, 6.3f + fCollar / 2, 6.2f + fCollar / 2, Between( CHEST, NECK, 0.6f ), MIDDLE ), At( 0, 1, -1.2f ), Turn( 0, 17 ) ),
        Moved( Level( 150.2f, 7.0f + fCollar, 7.8f + fCollar, 7.2f + fCollar, CHEST, DISTANT ), At( 0, 1, -1.2f ), Turn( 0, 17 ) ),
        Moved( Level( 147.4f, 14.0f,  7.6f,  9.4f, CHEST, NEAR ), At( 0, 1.2f, 0 ) ),
        Moved( Level( 143.0f, 19.4f, 10.0f, 11.0f, CHEST, DISTANT ), At( 0, 2, 0 ) ),
        Level( 134.0f, 17.6f, 12.8f, 11.8f, CHEST, MIDDLE ),
        Level( 124.0f, 16.6f, 12.9f, 11.0f, Between( RIBS, CHEST ), NEAR ),
        Level( 113.0f, 15.8f, 12.2f, 10.2f, Between( WAIST, RIBS ), MIDDLE ),
        Level( 109.5f, 15.0f, 11.5f,  9.7f, WAIST, NEAR ),
        Level( 104.5f, 15.3f, 11.7f, 10.2f, Between( PELVIS, WAIST, 0.45f ), DISTANT ),
        Level(  97.0f, 17.8f, 12.5f, 12.6f, PELVIS, MIDDLE ),
        Level(  88.0f, 19.6f, 13.0f, 13.4f, PELVIS, NEAR ),
        Level(  fHem,  19.8f + fFlare, 13.0f + fFlare, 13.4f + fFlare, PELVIS, DISTANT ),
    };
    // clang-format on

    // Under a cape nobody sees it, and it could only come through.
    if ( xOutfit.Has( CAPE ) )
        std::erase_if( xCoat.m_axRings, []( const Ring& x ) { return x.m_fAlong < CAPE_TOP && x.m_fAlong > CAPE_BOTTOM; } );

    Line( xCoat, 3, fHem );
    xCoat.m_bHiddenStart = xCoat.m_bHiddenEnd = eDetail == DISTANT;
    Content_Mesh xMesh = xCoat.Make( eDetail );
    if ( xOutfit.IsOpenInFront() )
        OpenInFront( xMesh );
    return xMesh;
}

// ---- Where the sleeves are sewn in ----

// Near to, coat and sleeve are one skin: two that meet would show an edge. A sleeve's first ring has eight vertices.
using Armhole = std::array<Content_Vertex, 8>;

constexpr size_t COAT_COLUMNS = 13, SHOULDER_ROW = 2, SHOULDER_COLUMN = 9; // of its grid; the column on the right side

// The corners round the shoulder, from the front over the top and the back to the armpit.
constexpr std::pair<size_t, size_t> s_axArmholeCorners[] = { { 1, 0 }, { 0, 0 }, { 0, 1 }, { 0, 2 },
                                                             { 1, 2 }, { 2, 2 }, { 2, 1 }, { 2, 0 } };

// Opens both, and gives the right one.
Armhole CutArmholes( Content_Mesh& xCoat )
{
    Armhole axArmhole;
    for ( const Side eSide : BOTH_SIDES )
    {
        const auto GetVertex = [&]( size_t uDown, size_t uBackwards ) {
            const size_t uColumn = SHOULDER_COLUMN - 1 + uBackwards;
            return uint32_t( ( SHOULDER_ROW + uDown ) * COAT_COLUMNS +
                             ( eSide == RIGHT ? uColumn : COAT_COLUMNS - 1 - uColumn ) );
        };
        std::vector<uint32_t> auWithin = { GetVertex( 1, 1 ) };
        for ( size_t u = 0; u < axArmhole.size(); ++u )
        {
            auWithin.push_back( GetVertex( s_axArmholeCorners[u].first, s_axArmholeCorners[u].second ) );
            Content_Vertex& xVertex = xCoat.m_axVertices[auWithin.back()];
            xVertex.m_xBinding = Between( xVertex.m_xBinding, OnSide( eSide, RIGHT_ARM ), 0.2f );
            axArmhole[u] = xVertex;
        }
        std::erase_if( xCoat.m_axTriangles, [&]( const Content_Mesh::Triangle& x ) {
            return std::ranges::all_of( x, [&]( uint32_t u ) { return std::ranges::find( auWithin, u ) != auWithin.end(); } );
        } );
    }
    return axArmhole;
}

void SewIn( Content_Mesh& xBody, const Armhole& axArmhole )
{
    for ( const Content_Vertex& xCorner : axArmhole )
    {
        for ( const Side eSide : BOTH_SIDES )
        {
            std::vector<Content_Vertex*> apxHere;
            Mireo_Vector_3 xNormal = {};
            for ( Content_Vertex& x : xBody.m_axVertices )
            {
                if ( !x.m_xPosition.IsWithinDistanceSquared( OnSide( eSide, xCorner.m_xPosition ), 1e-8f ) )
                    continue;
                apxHere.push_back( &x );
                xNormal += x.m_xNormal;
            }
            for ( Content_Vertex* const px : apxHere )
                px->m_xNormal = xNormal.Normalised();
        }
    }
}

// A square of tent cloth: it lies on shoulders and upper arms, and its corners hang down before and behind.
struct CapeRow
{
    float m_fUp, m_fHalfWidth, m_fFront, m_fBack; // round the trunk
    float m_fDown, m_fOff;                        // from the shoulder along the arm, and from its middle; none for the collar
    float m_fArm;                                 // how far it follows the arm, and not the collar bone
    float m_fAlong;
    Detail m_eCoarsest;
};

// clang-format off
constexpr CapeRow s_axCapeRows[] =
{   //  up   width   front   back   down  off    arm   along
    { 151.2f,  8.2f,  8.9f,  8.2f,  0,  0,     0,    CAPE_TOP,    DISTANT },
    { 149.0f, 14.8f,  9.6f, 11.2f,  0,  0,     0,    145,         NEAR },
    { 142.0f, 19.0f, 12.6f, 13.6f,  1,  7.8f,  0.6f, 138,         DISTANT },
    { 125.0f, 20.0f, 15.2f, 14.2f, 14,  8.0f,  1,    127,         MIDDLE },
    { 103.0f, 21.0f, 16.8f, 16.0f, 26,  8.8f,  0.9f, 116,         FAR },
    {  77.0f, 24.0f, 19.5f, 20.0f, 35,  9.2f,  0.6f, CAPE_BOTTOM, DISTANT },
};
// clang-format on

// The cloth beside him lies on the arm and goes with it; what is between that and the trunk gives.
void DrapeCape( Content_Vertex& xVertex, const Ring& xRing, float fDegrees )
{
    constexpr float BESIDE_HIM = 25, ROUND_THE_ARM = 3.2f;
    const CapeRow& xRow = *std::ranges::find( s_axCapeRows, xRing.m_fAlong, &CapeRow::m_fAlong );
    BindCoat( xVertex, xRing, fDegrees );
    if ( fDegrees > 90 && xRow.m_fUp < 100 )
        xVertex.m_xBinding = Between( PELVIS, xVertex.m_xBinding ); // behind him it hangs freely
    if ( xRow.m_fOff == 0 || std::abs( fDegrees - 90 ) > BESIDE_HIM )
        return;

    const Side eSide = xVertex.m_xPosition.x > 0 ? RIGHT : LEFT;
    const Mireo_Vector_3 xOff = Turn( ( fDegrees - 90 ) * ROUND_THE_ARM ).RotateVector( At( xRow.m_fOff, 0, 0 ) );
    xVertex.m_xPosition =
        OnSide( eSide, ( GetRestingArm() * Mireo_BonePose{ ( xOff + At( 0, -xRow.m_fDown, 0 ) ) * CM } ).m_xPosition );
    xVertex.m_xBinding = Between( OnSide( eSide, RIGHT_COLLAR ), OnSide( eSide, RIGHT_ARM ), xRow.m_fArm );
}

Content_Mesh MakeCape( Detail eDetail )
{
    static constexpr float s_afNear[] = { 0, 50, 70, 90, 110, 130, 180 }, s_afFar[] = { 0, 70, 90, 110, 180 },
                           s_afDistant[] = { 0, 90, 180 };
    static constexpr std::span<const float> s_aafAngles[NUMBER_OF_DETAILS] = { s_afNear, s_afNear, s_afFar, s_afDistant };
    Tube xCape = { .m_xPanel = PANEL_COAT,
                   .m_aiSides = {},
                   .m_fSquareness = 0.45f,
                   .m_afAngles = s_aafAngles[eDetail],
                   .m_fnTouchUp = DrapeCape,
                   .m_bHiddenStart = true,
                   .m_bHiddenEnd = true };
    for ( const CapeRow& x : s_axCapeRows )
    {
        const Content_Binding xTrunk = Between( PELVIS, CHEST, Content_SmoothStep( 98, 136, x.m_fUp ) );
        xCape.m_axRings.push_back( Level( x.m_fUp, x.m_fHalfWidth, x.m_fFront, x.m_fBack, xTrunk, x.m_eCoarsest ) );
        xCape.m_axRings.back().m_fAlong = x.m_fAlong;
    }
    Line( xCape, 4 );
    return xCape.Make( eDetail );
}

// It hangs from the origin, its flap forward.
Content_Mesh MakeBag( const Panel& xPanel, float fWidth, float fHeight, float fDepth, Detail eDetail )
{
    const auto Part = [&]( float fShare, float fSize, Detail eCoarsest ) {
        Ring xRing = Hanging( fShare * fHeight, fSize * fWidth / 2, fSize * fDepth / 2, fDepth, PELVIS, eCoarsest );
        xRing.m_fAlong = fShare;
        return xRing;
    };
    constexpr float s_afCorners[] = { 0, 45, 135, 180 };
    return Tube{ xPanel, {}, { Part( 0, 0.85f, FAR ), Part( 0.25f, 1, NEAR ), Part( 1, 0.95f, FAR ) }, 1, s_afCorners }.Make(
        eDetail );
}

// ---- The limbs ----

Content_Mesh MakeSleeve( const Outfit& xOutfit, Detail eDetail, const Armhole* paxArmhole )
{
    Tube xSleeve = { .m_xPanel = PANEL_SLEEVE, .m_aiSides = { 8, 6, 4, 4 } };
    // clang-format off
    xSleeve.m_axRings =
    {   //        down width front back
        Moved( Hanging( -6, 0, 0, 0, RIGHT_COLLAR, FAR ), At( -2, -0.5f, 0 ) ),
        Moved( Hanging( -2, 5.0f, 5.6f, 5.6f, Between( RIGHT_COLLAR, RIGHT_ARM, 0.1f ), NEAR ), At( -2.8f, 0, 0 ), Turn( 0, 0, -14 ) ),
        Moved( Hanging( 0.5f, 5.8f, 6.2f, 6.2f, Between( RIGHT_COLLAR, RIGHT_ARM, 0.35f ), NEAR ), At( -1.9f, 0, 0 ), Turn( 0, 0, -7 ) ),
        Moved( Hanging( 3, 6.3f, 6.6f, 6.6f, Between( RIGHT_COLLAR, RIGHT_ARM, 0.6f ), DISTANT ), At( -1.1f, 0, 0 ) ),
        Hanging( 11,    5.7f, 6.2f, 6.2f, RIGHT_ARM, NEAR ),
        Hanging( 23,    5.1f, 5.2f, 5.6f, Between( RIGHT_ARM, RIGHT_FOREARM, 0.08f ), MIDDLE ),
        Hanging( 28,    5.1f, 5.0f, 6.4f, Between( RIGHT_ARM, RIGHT_FOREARM ), DISTANT ),
        Hanging( 33,    5.0f, 5.1f, 5.4f, Between( RIGHT_ARM, RIGHT_FOREARM, 0.92f ), MIDDLE ),
        Hanging( 46,    4.3f, 4.6f, 4.6f, RIGHT_FOREARM, NEAR ),
        Hanging( 54,    3.6f, 3.9f, 3.9f, RIGHT_FOREARM, DISTANT ),
    };
    // clang-format on
    if ( xOutfit.Has( CAPE ) )
        std::erase_if( xSleeve.m_axRings, []( const Ring& x ) { return x.m_fAlong < 10; } );
    if ( paxArmhole )
    {
        // clang-format off
        const Ring axShoulder[] =
        {
            Hanging( -6, 5, 5, 5, RIGHT_COLLAR, NEAR ),
            Moved( Hanging( 0, 5.8f, 6.2f, 6.4f, Between( RIGHT_COLLAR, RIGHT_ARM, 0.5f ), NEAR ), At( -1.2f, -1, 0 ), Turn( 0, 0, -32 ) ),
            Moved( Hanging( 5, 6.0f, 6.5f, 6.5f, Between( RIGHT_COLLAR, RIGHT_ARM, 0.85f ), NEAR ), At( -0.6f, 0, 0 ), Turn( 0, 0, -14 ) ),
        };
        // clang-format on
        std::erase_if( xSleeve.m_axRings, []( const Ring& x ) { return x.m_fAlong < 10; } );
        xSleeve.m_axRings.insert( xSleeve.m_axRings.begin(), std::begin( axShoulder ), std::end( axShoulder ) );
        xSleeve.m_fnTouchUp = [=]( Content_Vertex& xVertex, const Ring& xRing, float fDegrees ) {
            if ( xRing.m_fAlong > -6 )
                return;
            const auto uCorner = size_t( std::lround( fDegrees / 45 ) );
            const Content_Vertex& xCorner = ( *paxArmhole )[xVertex.m_xPosition.x > 0 || uCorner == 0 ? uCorner : 8 - uCorner];
            xVertex.m_xPosition = ( GetRestingArm().Inverse() * Mireo_BonePose{ xCorner.m_xPosition } ).m_xPosition;
            xVertex.m_xBinding = xCorner.m_xBinding;
        };
    }
    xSleeve.m_bHiddenStart = paxArmhole || xOutfit.Has( CAPE ) || eDetail == DISTANT;
    xSleeve.m_bHiddenEnd = eDetail == DISTANT;
    return xSleeve.Make( eDetail );
}

// From the wrist, half closed: it holds a grip as well as it hangs.
Content_Mesh MakeHand( Detail eDetail )
{
    const auto Bent = []( float fAlong, float fIn, float fDown, float fDegrees, float fThickness, float fWidth,
                          Detail eCoarsest ) {
        return Ring{ { At( -fIn, -fDown, 0 ) * CM, Turn( 0, 0, fDegrees ) },
                     fThickness * CM,
                     fWidth * CM,
                     fWidth * CM,
                     fAlong,
                     RIGHT_FINGERS,
                     eCoarsest };
    };
    Tube xHand = { .m_xPanel = PANEL_HAND, .m_aiSides = { 6, 4, 4 }, .m_fSquareness = 0.5f, .m_bHiddenStart = true };
    // clang-format off
    xHand.m_axRings =
    {
        Hanging( -3,   2.3f, 2.6f, 2.6f, RIGHT_FOREARM, FAR ),
        Hanging( 0.5f, 2.1f, 2.7f, 2.7f, Between( RIGHT_FOREARM, RIGHT_HAND, 0.85f ), NEAR ),
        Hanging( 4,    2.0f, 4.0f, 3.9f, RIGHT_HAND, MIDDLE ),
        //  along  in    down  bend thick width
        Bent(  9, -0.2f,  9.2f,  30, 1.7f, 4.3f, FAR ),
        Bent( 13,  3.0f, 11.4f,  95, 1.2f, 4.1f, MIDDLE ),
        Bent( 17,  5.6f,  8.6f, 150, 0.8f, 3.5f, NEAR ),
    };
    // clang-format on
    Content_Mesh xMesh = xHand.Make( eDetail );
    if ( eDetail == NEAR )
    {
        const Tube xThumb = { .m_xPanel = PANEL_HAND,
                              .m_aiSides = { 4 },
                              .m_axRings = { Hanging( 0, 1.7f, 1.7f, 1.7f, RIGHT_HAND, NEAR ),
                                             Hanging( 4, 1.4f, 1.4f, 1.4f, RIGHT_HAND, NEAR ),
                                             Moved( Hanging( 7.5f, 1, 1, 1, RIGHT_HAND, NEAR ), At( 0.8f, 0, -1.5f ) ) },
                              .m_bHiddenStart = true };
        xMesh.Add( xThumb.Make( NEAR ), { At( -0.8f, -2, 1.8f ) * CM, Turn( -55, -45 ) * Turn( 55 ) } );
    }
    return xMesh;
}

Content_Mesh MakeLeg( const Outfit& xOutfit, Detail eDetail )
{
    const auto Calf = []( float fUp, float fCloth, const Content_Binding& xBinding, Detail eCoarsest ) {
        const float fRadius = Content_Mix( 4.3f, 5.7f, Content_SmoothStep( 13, 34, fUp ) ) + fCloth;
        return Level( fUp, fRadius, fRadius, fRadius * 1.15f, xBinding, eCoarsest );
    };
    const float fBootTop = xOutfit.m_fBootTop / CM;
    Tube xLeg = { .m_xPanel = PANEL_LEG, .m_aiSides = { 8, 6, 4, 4 }, .m_bHiddenStart = true, .m_bHiddenEnd = true };
    // clang-format off
    xLeg.m_axRings =
    {   //     up width front back
        Moved( Level( 98, 6.0f, 7.0f, 8.0f, PELVIS, MIDDLE ), At( -2, 0, 0 ) ),
        Level( 86, 8.8f, 9.4f, 9.8f, Between( PELVIS, RIGHT_THIGH, 0.9f ), DISTANT ),
        Level( 72, 8.5f, 9.2f, 8.8f, RIGHT_THIGH, NEAR ),
        Level( 58, 7.1f, 7.6f, 6.8f, Between( RIGHT_THIGH, RIGHT_SHIN, 0.06f ), MIDDLE ),
        Level( 52, 6.8f, 8.2f, 6.2f, Between( RIGHT_THIGH, RIGHT_SHIN ), DISTANT ),
        Level( 46.5f, 6.6f, 7.0f, 6.8f, Between( RIGHT_THIGH, RIGHT_SHIN, 0.94f ), NEAR ),
        Calf( fBootTop + 3, 1.5f, RIGHT_SHIN, MIDDLE ),
        Calf( fBootTop, 0.2f, RIGHT_SHIN, MIDDLE ),
        Calf( Content_Mix( fBootTop, 6.0f, 0.65f ), 0, RIGHT_SHIN, NEAR ),
        Calf( 6, -0.4f, Between( RIGHT_SHIN, RIGHT_FOOT, 0.9f ), DISTANT ),
    };
    // clang-format on
    return xLeg.Make( eDetail );
}

// Its rings stand on end, their middles on the upper edge of the sole.
Content_Mesh MakeFoot( Detail eDetail )
{
    const auto Slice = []( float fForward, float fHalfWidth, float fTop, float fLift, Detail eCoarsest ) {
        constexpr float SOLE = 2.2f;
        return Ring{ { At( 0, SOLE + fLift, fForward ) * CM, Turn( 0, -90 ) },
                     fHalfWidth * CM,
                     fTop * CM,
                     SOLE * CM,
                     fForward,
                     RIGHT_FOOT,
                     eCoarsest };
    };
    Tube xFoot = { .m_xPanel = PANEL_FOOT, .m_aiSides = { 8, 6, 4, 4 }, .m_fSquareness = 0.55f };
    // clang-format off
    xFoot.m_axRings =
    {   // forward width  top  lift
        Slice( -7,    2.8f, 5.0f, 0,    DISTANT ),
        Slice( -4.5f, 4.2f, 8.6f, 0,    NEAR ),
        Slice(  3.5f, 4.5f, 9.0f, 0,    FAR ),
        Slice(  9.5f, 5.0f, 4.8f, 0,    MIDDLE ),
        Slice( 16.5f, 4.6f, 3.8f, 0.1f, NEAR ),
        Slice( 20,    2.8f, 2.0f, 0.7f, DISTANT ),
    };
    // clang-format on
    xFoot.m_bHiddenStart = xFoot.m_bHiddenEnd = eDetail == DISTANT;
    return xFoot.Make( eDetail );
}
}

Content_Mesh MakeBareHead( Detail eDetail )
{
    Tube xHead = { .m_xPanel = PANEL_HEAD,
                   .m_aiSides = {},
                   .m_afAngles = s_aafHeadAngles[eDetail],
                   .m_fnTouchUp = ShapeFace,
                   .m_bHiddenStart = eDetail == DISTANT,
                   .m_bHiddenEnd = true };
    for ( const HeadRow& x : s_axHeadRows )
        xHead.m_axRings.push_back( Level( x.m_fUp, x.m_fHalfWidth, x.m_fFront, x.m_fBack, HEAD, x.m_eCoarsest ) );
    return xHead.Make( eDetail );
}

Content_Mesh MakeBody( const Outfit& xOutfit, Detail eDetail )
{
    Content_Mesh xBody = MakeBareHead( eDetail );
    xBody.Add( MakeHeadwear( xOutfit.m_eHeadwear, PANEL_HAT, eDetail ), { At( 0, HAT_HEIGHT, 0 ) } );
    Content_Mesh xCoat = MakeCoat( xOutfit, eDetail );
    std::optional<Armhole> xArmhole;
    if ( eDetail == NEAR && !xOutfit.Has( CAPE ) )
        xArmhole = CutArmholes( xCoat );
    xBody.Add( xCoat );
    AddOnBothSides( xBody, MakeSleeve( xOutfit, eDetail, xArmhole ? &*xArmhole : nullptr ), GetRestingArm() );
    if ( xArmhole )
        SewIn( xBody, *xArmhole );
    if ( eDetail != DISTANT )
        AddOnBothSides( xBody, MakeHand( eDetail ),
                        GetRestingArm() * Mireo_BonePose{ At( 0, -ARM_LENGTH - FOREARM_LENGTH, 0 ) } );
    AddOnBothSides( xBody, MakeLeg( xOutfit, eDetail ), { At( LEG_OFFSET, 0, 0 ) } );
    AddOnBothSides( xBody, MakeFoot( eDetail ), { At( LEG_OFFSET, 0, 0 ) } );
    if ( eDetail == NEAR )
    {
        AddOnBothSides( xBody, MakeEar() );
        AddOnBothSides( xBody, MakeEyelid() );
    }
    if ( xOutfit.Has( CAPE ) )
        xBody.Add( MakeCape( eDetail ) );
    const bool bShowsKit = eDetail < FAR && !xOutfit.Has( CAPE );
    if ( xOutfit.Has( POUCHES ) && bShowsKit )
        AddOnBothSides( xBody, MakeBag( PANEL_POUCH, 10, 9, 4.5f, eDetail ), { At( 0.09f, 1.115f, 0.122f ), Turn( 20 ) } );
    if ( xOutfit.Has( HAVERSACK ) && bShowsKit )
        xBody.Add( MakeBag( PANEL_BAG, 20, 17, 7, eDetail ), { At( -0.085f, 1.08f, -0.125f ), Turn( -160, -8 ) } );
    return xBody;
}
}
