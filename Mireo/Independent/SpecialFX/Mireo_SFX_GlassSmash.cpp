/*
 * Breaks a pane into triangles and gives each of their corners a starting velocity. Both public
 * methods supply a hit point and a rule for the push, and Glass_Smash does the rest: it lays an
 * uneven grid over the pane, cuts each cell in two, asks the rule about each corner and hands the
 * shards to a new Mireo_Shard_Effect. Until Glass_MakeShard turns them into the world, points run
 * from 0 to 1 across the pane and velocities are in the pane's axes.
 */
#include "SpecialFX/Mireo_SFX_GlassSmash.h"

#include "Core/Mireo_Assert.h"
#include "Core/Mireo_Maths.h"
#include "Entity/Object/Mireo_GlassRecords.h"
#include "SpecialFX/Mireo_Shard_System.h"

namespace
{
constexpr float GLASS_CELLS_PER_METRE = 2.0f;
constexpr float GLASS_COARSER = 0.75f;
constexpr int GLASS_MAX_SHARDS = 50;
constexpr int GLASS_LEAST_CELLS = 3; // each way
// A cell makes two shards and there are at least 3 cells the other way, so 50 / 2 / 3 = 8: 3 by 8
// gives 48 shards, 3 by 9 would give 54. The fixed arrays of lines and points rely on this bound.
constexpr int GLASS_MOST_CELLS = GLASS_MAX_SHARDS / 2 / GLASS_LEAST_CELLS;
constexpr float GLASS_JITTER = 0.45f; // of the way to the next line, so that no two points cross
constexpr float GLASS_FADE_SECONDS = 0.75f;

constexpr float GLASS_SPEED_PER_STRENGTH = 12.5f; // metres a second
constexpr float GLASS_MAX_STRENGTH = 10.0f;       // it comes in a message; the game's own are 1 at most

// Round a hit the glass is carried along, by a factor that falls with the square of the distance. Farther out it is only pushed.
constexpr float GLASS_CARRY = 5.0f, GLASS_CARRY_FALL = 222.222f, GLASS_LEAST_CARRY = 0.25f;
constexpr float GLASS_PUSH = 0.357f, GLASS_PUSH_FALL = 0.714f;
constexpr float GLASS_DELAY_SPREAD = 0.05f; // seconds either way
constexpr float GLASS_BURST_AHEAD = 1.25f;  // against the way outwards from the middle

using Mireo_GlassLines = std::array<float, GLASS_MOST_CELLS + 1>;

// In the pane's coordinates.
struct Mireo_GlassGrid
{
    int m_iColumns, m_iRows;
    Mireo_Vector_2 m_aaxPoints[GLASS_MOST_CELLS + 1][GLASS_MOST_CELLS + 1]; // [column][row]
};

struct Mireo_GlassPush
{
    Mireo_Vector_3 m_xVelocity; // in the pane's axes
    float m_fDelay = 0.0f;      // the crack runs across the pane in a second
};

// They crowd towards the hit.
Mireo_GlassLines Glass_MakeLines( int iCells, float fHit )
{
    Mireo_GlassLines afLines = {};
    for ( int i = 1; i < iCells; ++i )
    {
        const float fEven = static_cast<float>( i ) / static_cast<float>( iCells );
        // With 4 cells and a hit at 0.5, the line at 0.25 moves by 0.75 * 0.25 / 2 to about 0.344,
        // and the one at 0.75 to about 0.656. The pull is weak enough that the lines keep their
        // order.
        afLines[i] = fEven + ( 1 - std::abs( fHit - fEven ) ) * ( fHit - fEven ) / 2;
    }
    afLines[iCells] = 1.0f;
    return afLines;
}

float Glass_Jitter( const Mireo_GlassLines& afLines, int iLine, int iCells )
{
    // The outermost lines stay put, so that the shards together still fill the pane to its edges.
    if ( iLine == 0 || iLine == iCells )
        return afLines[iLine];
    return afLines[iLine] +
           GLASS_JITTER * ( Mireo_Maths::RandomFloatInRange( afLines[iLine - 1], afLines[iLine + 1] ) - afLines[iLine] );
}

Mireo_GlassGrid Glass_MakeGrid( const Mireo_Rectangle3D& xRectangle, const Mireo_Vector_2& xHit )
{
    Mireo_GlassGrid xGrid = {};
    // A pane of 4 by 2 metres starts with 8 by 4 cells, which is 64 shards and too many; at a
    // density of 1.5 it has 6 by 3, and 36 fit. The loop ends at the latest with 3 by 3 cells, 18
    // shards.
    for ( float fDensity = GLASS_CELLS_PER_METRE;; fDensity *= GLASS_COARSER )
    {
        xGrid.m_iColumns = std::max( static_cast<int>( fDensity * xRectangle.m_fWidth ), GLASS_LEAST_CELLS );
        xGrid.m_iRows = std::max( static_cast<int>( fDensity * xRectangle.m_fHeight ), GLASS_LEAST_CELLS );
        if ( 2 * xGrid.m_iColumns * xGrid.m_iRows <= GLASS_MAX_SHARDS )
            break;
    }

    const Mireo_GlassLines afAcross = Glass_MakeLines( xGrid.m_iColumns, xHit.x );
    const Mireo_GlassLines afDown = Glass_MakeLines( xGrid.m_iRows, xHit.y );
    for ( int iColumn = 0; iColumn <= xGrid.m_iColumns; ++iColumn )
    {
        // Each point is jittered once and stored, so that neighbouring cells share it and the
        // unbroken pane shows no gaps.
        for ( int iRow = 0; iRow <= xGrid.m_iRows; ++iRow )
            xGrid.m_aaxPoints[iColumn][iRow] = { Glass_Jitter( afAcross, iColumn, xGrid.m_iColumns ),
                                                 Glass_Jitter( afDown, iRow, xGrid.m_iRows ) };
    }
    return xGrid;
}

template <class Push>
Mireo_Shard Glass_MakeShard( const Mireo_GlassPane& xPane, const std::array<Mireo_Vector_2, 3>& axPoints, Push&& fnPush )
{
    Mireo_Shard xShard;
    // The corner that the crack reaches first sets the whole shard loose, hence the minimum over
    // the three.
    xShard.m_fDelay = Mireo_Maths::LargeFloat;
    for ( size_t u = 0; const Mireo_Vector_2& xPoint : axPoints )
    {
        const Mireo_GlassPush xPush = fnPush( xPoint );
        xShard.m_fDelay = std::min( xShard.m_fDelay, xPush.m_fDelay );

        Mireo_Shard::Corner& xCorner = xShard.m_axCorners[u++];
        xCorner.m_xPosition = xPane.GetPoint( xPoint.x, xPoint.y );
        xCorner.m_xVelocity = xPane.m_xRectangle.m_xOrientation * xPush.m_xVelocity;
        xCorner.m_xTextureCoordinates = { Mireo_Maths::Lerp( xPane.m_afU[0], xPane.m_afU[3], xPoint.x ),
                                          Mireo_Maths::Lerp( xPane.m_afV[0], xPane.m_afV[3], xPoint.y ) };
    }
    // A delay of exactly 0 is kept, so that the glass at the hit starts with the first step. The
    // spread may take a short delay below 0, which also means at once.
    if ( xShard.m_fDelay > 0.0f )
        xShard.m_fDelay += Mireo_Maths::RandomFloatInRange( -GLASS_DELAY_SPREAD, GLASS_DELAY_SPREAD );
    return xShard;
}

// Mireo_GlassPush fnPush( const Mireo_Vector_2& ) is asked for each corner of each shard.
template <class Push> void Glass_Smash( const Mireo_GlassPane& xPane, int iTextureID, const Mireo_Vector_2& xHit, Push&& fnPush )
{
    const Mireo_GlassGrid xGrid = Glass_MakeGrid( xPane.m_xRectangle, xHit );
    std::array<Mireo_Shard, GLASS_MAX_SHARDS> axShards;
    size_t uShards = 0;
    for ( int iColumn = 0; iColumn < xGrid.m_iColumns; ++iColumn )
    {
        for ( int iRow = 0; iRow < xGrid.m_iRows; ++iRow )
        {
            const Mireo_Vector_2 &xA = xGrid.m_aaxPoints[iColumn][iRow], &xB = xGrid.m_aaxPoints[iColumn][iRow + 1];
            const Mireo_Vector_2 &xC = xGrid.m_aaxPoints[iColumn + 1][iRow], &xD = xGrid.m_aaxPoints[iColumn + 1][iRow + 1];
            // Either diagonal splits the cell into two triangles that fill it without overlap;
            // choosing at random keeps the cuts from all running the same way.
            const bool bCutFromAToD = Mireo_Maths::RandomIntInRange( 0, 1 );
            // The push is asked for anew at a point that several shards share. Its random speed
            // differs each time, which drives neighbours apart and makes a shard tumble.
            axShards[uShards++] = Glass_MakeShard( xPane, { xA, bCutFromAToD ? xD : xC, xB }, fnPush );
            axShards[uShards++] =
                Glass_MakeShard( xPane, bCutFromAToD ? std::array{ xA, xC, xD } : std::array{ xC, xD, xB }, fnPush );
        }
    }

    // Without an effect the shards are simply dropped. Only the filled part of the array is passed
    // on.
    if ( Mireo_Shard_Effect* pxEffect = Mireo_Shard_System::CreateEffect() )
        pxEffect->Initialise( std::span( axShards ).first( uShards ), GLASS_FADE_SECONDS, xPane.m_uColour, iTextureID );
}

// Up to a quarter more or less each time.
float Glass_ChooseSpeed( float fStrength )
{
    // A strength of 1 gives 9.375 to 15.625 metres a second. The sign survives the clamp, so a
    // negative strength sends the glass the other way.
    return std::clamp( fStrength, -GLASS_MAX_STRENGTH, GLASS_MAX_STRENGTH ) * GLASS_SPEED_PER_STRENGTH *
           Mireo_Maths::RandomFloatInRange( 0.75f, 1.25f );
}
}

void Mireo_SFX_GlassSmash::SmashAtPoint( const Mireo_GlassPane& xPane, int iTextureID, float fStrength,
                                         const Mireo_Vector_2& xHitCoordinates, const Mireo_Vector_3& xDirection )
{
    MIREO_ASSERT( xHitCoordinates.x >= 0.0f && xHitCoordinates.x <= 1.0f, "" );
    MIREO_ASSERT( xHitCoordinates.y >= 0.0f && xHitCoordinates.y <= 1.0f, "" );

    // Turned into the pane's axes, because Glass_MakeShard turns every velocity back out. The
    // length of the direction is dropped: speed comes from the strength alone.
    const Mireo_Vector_3 xAlong = xPane.m_xRectangle.m_xOrientation.InverseRotate( xDirection.Normalised() );
    Glass_Smash( xPane, iTextureID, xHitCoordinates, [&]( const Mireo_Vector_2& xPoint ) -> Mireo_GlassPush {
        const float fDistance = ( xHitCoordinates - xPoint ).Magnitude();
        // The distance is in pane coordinates, not metres. The factor is 5 at the hit, about 2.78
        // at 0.1, and passes 0.25 near 0.146, where the push below takes over at about the same
        // size.
        const float fCarry = GLASS_CARRY - GLASS_CARRY_FALL * fDistance * fDistance;
        if ( fCarry > GLASS_LEAST_CARRY )
            return { xAlong * fCarry * Glass_ChooseSpeed( fStrength ) };

        // It reaches 0 at a distance of 0.5; farther out the glass gets no speed of its own, and
        // just drops when its delay is over. The push is square to the pane, on the side the hit
        // was heading for.
        const float fPush = std::max( GLASS_PUSH - GLASS_PUSH_FALL * fDistance, 0.0f );
        return { { 0.0f, 0.0f, std::copysign( fPush, xAlong.z ) * Glass_ChooseSpeed( fStrength ) }, fDistance };
    } );
}

void Mireo_SFX_GlassSmash::SmashFromCentre( const Mireo_GlassPane& xPane, int iTextureID, float fStrength, bool bAlongNormal )
{
    constexpr Mireo_Vector_2 xMIDDLE = { 0.5f, 0.5f };
    Glass_Smash( xPane, iTextureID, xMIDDLE, [&]( const Mireo_Vector_2& xPoint ) -> Mireo_GlassPush {
        const float fShare = 2 * xPoint.x * ( 1 - xPoint.x ) + 2 * xPoint.y * ( 1 - xPoint.y ); // 1 in the middle
        const auto [fX, fY] = xPoint - xMIDDLE;
        // Neither offset exceeds 0.5, so the part along the normal is at least 0.25 before its
        // sign, and the whole pane bursts to one side. No delay is set: all of it goes at once.
        const Mireo_Vector_3 xWay = { fX, fY, ( GLASS_BURST_AHEAD - fX - fY ) * ( bAlongNormal ? 1.0f : -1.0f ) };
        return { xWay.Normalised() * fShare * Glass_ChooseSpeed( fStrength ) };
    } );
}
