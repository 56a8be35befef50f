/*
 * Draws the trees, figures and buildings of a landscape as flat outlines, with y growing
 * downwards, so that the ground is y = 0 and heights are negative. The plants, the man, the bird
 * and the arches come back as one bare shape. The buildings come back as a silhouette, whose roofs
 * are finished first and then added to the body as well, so that the body is the whole outline and
 * the roofs can be laid over it. Whatever varies draws from the caller's random source, so the
 * number and order of draws decide what every later draw yields.
 */
#include "Posters/Content_Silhouettes.h"

#include "Toolkit/Content_Colour.h"
#include "Toolkit/Content_Noise.h"

static constexpr float SILHOUETTE_FOOTING = 14; // how far walls go on below the ground

// Merges another silhouette into this one, body with body and roofs with roofs. Scaling comes
// before moving, so xPlace is in this silhouette's units and is not itself scaled. The lamps are
// bare points and need the same sum by hand: a lamp at (24, -20), added at (100, 300) with a scale
// of 0.5, lands at (112, 290).
void Content_Silhouette::Add( Content_Silhouette xOther, Mireo_Vector_2 xPlace, float fScale )
{
    m_xBody.Add( xOther.m_xBody.Scale( fScale ).Move( xPlace ) );
    m_xRoofs.Add( xOther.m_xRoofs.Scale( fScale ).Move( xPlace ) );
    for ( const Mireo_Vector_2 xLamp : xOther.m_axLamps )
    {
        m_axLamps.push_back( xPlace + xLamp * fScale );
    }
}

// Stacks ragged tiers from the top down on a thin trunk. Four tiers are 0.215 high each and begin
// at -0.98, -0.765, -0.55 and -0.335. iTiers divides, so it must be at least 1.
Content_Shape Content_ShapePine( Content_Random& xRandom, int iTiers )
{
    Content_Shape xPine = Content_Shape().Taper( { 0, 0.15f }, { 0, -1 }, 0.035f, 0.002f );
    const float fTier = 0.86f / float( iTiers );
    for ( int i = 0; i < iTiers; ++i )
    {
        const float fTop = -0.98f + fTier * float( i );
        for ( const float fSide : { -1.0f, 1.0f } )
        {
            // The reach grows with each tier and is drawn anew for each side, so the two sides
            // never mirror each other exactly. The lowest tier reaches between 0.13 and 0.23.
            const float fReach = fSide * 0.2f * ( float( i ) + 1 ) / float( iTiers ) * xRandom.Between( 0.65f, 1.15f );
            // A tip hangs 1.3 to 1.9 tiers below its own top, so it overlaps the tier beneath and
            // leaves no bare trunk between them.
            const float fTip = fTop + fTier * xRandom.Between( 1.3f, 1.9f );
            // The inner corner starts one tier higher to join the tier above. For the first of
            // four tiers that would be -1.195, and the limit of -1 keeps the pine one unit high.
            xPine.Polygon( { { 0, std::max( fTop - fTier, -1.0f ) },
                             { fReach * 0.5f, fTip - fTier * 0.9f },
                             { fReach, fTip },
                             { fReach * 0.6f, fTip + fTier * 0.15f },
                             { 0, fTip - fTier * 0.2f } } );
        }
    }
    return xPine;
}

Content_Shape Content_ShapePoplar( Content_Random& xRandom )
{
    Content_Shape xPoplar = Content_Shape().Line( { 0, 0.15f }, { 0, -0.3f }, 0.025f );
    xPoplar.Blob(
        { { 0.01f, -1.08f }, { 0.08f, -0.6f }, { 0.09f, -0.2f }, { 0, -0.08f }, { -0.09f, -0.2f }, { -0.07f, -0.6f } } );
    // Thirteen ellipses, from 0.22 to 0.82 up, roughen the smooth crown. Their sideways spread
    // shrinks with height, from about 0.075 at the lowest to 0.024 at the highest, so that the top
    // stays slender.
    for ( float fHeight = 0.22f; fHeight < 0.85f; fHeight += 0.05f )
    {
        xPoplar.Ellipse( { xRandom.Between( -0.085f, 0.085f ) * ( 1.1f - fHeight ), -fHeight }, 0.035f, 0.07f );
    }
    return xPoplar;
}

// Draws one limb, then calls itself for two thinner ones from its end until iForks reaches 0. Each
// fork more doubles the number of tips: 5 forks give 63 limbs, of which the last 56 carry leaves,
// 504 in all. Cost grows at the same rate.
static void Content_Silhouettes_GrowBranch( Content_Shape& xTree, Content_Random& xRandom, Mireo_Vector_2 xFrom, float fAngle,
                                            float fLength, float fWidth, int iForks )
{
    const Mireo_Vector_2 xKnee = xFrom + Content_Polar( fAngle + xRandom.Between( -0.22f, 0.22f ), fLength / 2 );
    const Mireo_Vector_2 xTo = xFrom + Content_Polar( fAngle, fLength );
    // The limb bends at a knee near its middle. Tapers take full widths and circles a radius, so
    // 0.41 is half of the 0.82 where the two halves meet, and the circle fills the notch on the
    // outside of the bend.
    xTree.Taper( xFrom, xKnee, fWidth, fWidth * 0.82f ).Circle( xKnee, fWidth * 0.41f );
    xTree.Taper( xKnee, xTo, fWidth * 0.82f, fWidth * 0.7f ).Circle( xTo, fWidth * 0.35f );
    // Only the three outermost generations bear leaves, nine to a limb. Leaf size and scatter
    // follow the limb's length, so the foliage grows finer towards the tips.
    for ( int iLeaf = 0; iForks < 3 && iLeaf < 9; ++iLeaf )
    {
        const Mireo_Vector_2 xLeaf =
            xTo + Mireo_Vector_2{ xRandom.Between( -0.7f, 0.7f ), xRandom.Between( -0.4f, 0.3f ) } * fLength;
        const Mireo_Vector_2 xAlong = Content_Polar( xRandom.Between( -0.9f, 0.9f ), fLength * 0.17f );
        // This is xAlong turned by a right angle and cut to 0.55 of its length, which makes the
        // leaf a diamond.
        const Mireo_Vector_2 xAcross{ -xAlong.y * 0.55f, xAlong.x * 0.55f };
        xTree.Polygon( { xLeaf - xAlong, xLeaf - xAcross, xLeaf + xAlong, xLeaf + xAcross } );
    }
    for ( const float fSide : { -1.0f, 1.0f } )
    {
        // Both numbers are drawn even at the tips, where no limb follows. Moving the draws inside
        // the test would change everything that is later drawn from xRandom.
        const float fTurn = fSide * xRandom.Between( 0.22f, 0.68f ), fShrink = xRandom.Between( 0.66f, 0.86f );
        if ( iForks > 0 )
        {
            Content_Silhouettes_GrowBranch( xTree, xRandom, xTo, fAngle + fTurn, fLength * fShrink, fWidth * 0.64f, iForks - 1 );
        }
    }
}

Content_Shape Content_ShapeOak( Content_Random& xRandom, int iForks )
{
    Content_Shape xOak = Content_Shape().Taper( { 0, 0.1f }, { 0, -0.05f }, 0.13f, 0.055f );
    // The first limb points straight up, since y grows downwards. At the mean shrink of 0.76, the
    // limbs of five forks laid end to end make about 0.98; more forks make a taller tree.
    Content_Silhouettes_GrowBranch( xOak, xRandom, {}, -Mireo_Maths::Deg90, 0.29f, 0.06f, iForks );
    return xOak;
}

Content_Shape Content_ShapeMarksman()
{
    Content_Shape xMan; // in hundredths of his height
    xMan.Ellipse( { -0.6f, -91.5f }, 4.7f, 5.8f ).Polygon( { { -5, -93 }, { -6.5f, -89.8f }, { -4, -88.8f } } );
    xMan.Blob( { { -6, -94 }, { -6.5f, -99 }, { 0, -100 }, { 6, -97.5f }, { 5, -92 } } );
    xMan.Taper( { -4, -95.4f }, { -10, -93.8f }, 2.2f, 0.8f );

    // The coat with its collar up and its skirt in the wind, then legs and boots.
    xMan.Blob( { { -4, -87 },
                 { 4, -90 },
                 { 6, -84 },
                 { 10, -80 },
                 { 10, -66 },
                 { 7, -56 },
                 { 11, -44 },
                 { 19, -31 },
                 { 23, -27 },
                 { 14, -24 },
                 { 2, -26 },
                 { -10, -26 },
                 { -11, -29 },
                 { -8, -48 },
                 { -7, -57 },
                 { -10, -72 },
                 { -8, -81 },
                 { -3, -83 } } );
    xMan.Taper( { -4, -32 }, { -7, -15 }, 8, 6.4f ).Taper( { -7, -16 }, { -7, 1 }, 6.6f, 4.8f );
    xMan.Taper( { 5, -30 }, { 7.5f, -15 }, 8, 6.4f ).Taper( { 7.4f, -16 }, { 10.5f, 2 }, 6.6f, 4.8f );
    xMan.Blob( { { -4, -6 }, { -4, 3 }, { -17, 3 }, { -16, -2 }, { -10, -3.5f } } );
    xMan.Blob( { { 4, -83 }, { 15, -80 }, { 18, -66 }, { 17, -59 }, { 4, -57 } } ).Rectangle( 14, -71, 19.5f, -62, 1.5f ); // pack

    // The rifle, held low, and the arm that holds it.
    Content_Shape xRifle;
    // The rifle is drawn level about its own origin, with the muzzle towards negative x. It is
    // turned before it is moved, so it swings about that origin and not about the man's feet.
    xRifle.Polygon( { { 14, -1.5f }, { 14, 5 }, { -4, 2.2f }, { -33, 1.1f }, { -33, -1 }, { -4, -1.4f } } );
    xRifle.Rectangle( -47, -0.9f, -33, 0.3f ).Rectangle( -46, -2, -45, 0 ).Taper( { -9, -3.8f }, { -23, -3.8f }, 1.7f, 2.4f );
    xRifle.Rectangle( -12.5f, -3, -11.5f, 0 ).Rectangle( -19.5f, -3, -18.5f, 0 );
    xMan.Add( xRifle.Turn( -0.42f ).Move( { -5, -63 } ) ).Stroke( { { -4, -78 }, { -8.5f, -60 } }, 7.6f );
    // The scaling must stay last: everything before it, this forearm included, is in hundredths,
    // and the top of the hat at -100 becomes -1.
    return xMan.Stroke( { { -8, -58 }, { -19, -54.5f } }, 4.2f ).Scale( 0.01f );
}

// Each wing is a thin bent blade from the body to a tip at x = -1 or 1, so the bird is two units
// wide whatever the lift. A lift of 0.5 puts the tips at -0.5 and the upper edge of the bend at
// -0.45; a lift of 0 holds the tips level with the origin.
Content_Shape Content_ShapeBird( float fWingLift )
{
    Content_Shape xBird;
    for ( const float fSide : { -1.0f, 1.0f } )
    {
        xBird.Polygon( { { 0, -0.05f },
                         { fSide * 0.4f, -0.2f - fWingLift / 2 },
                         { fSide, -fWingLift },
                         { fSide * 0.4f, -fWingLift / 2 },
                         { 0, 0.2f } } );
    }
    return xBird;
}

Content_Silhouette Content_ShapeHouse( Content_Random& xRandom )
{
    const bool bGable = xRandom.Chance( 0.4f );
    const float fHalf = bGable ? xRandom.Between( 10, 13 ) : xRandom.Between( 15, 22 );
    const float fEaves = -xRandom.Between( 12, 21 ), fRidge = fEaves - xRandom.Between( 11, 15 );
    // A gable has no ridge to be seen from the end, so its half length is 0 and the roof's two
    // upper corners fall together into a triangle.
    const float fRidgeHalf = bGable ? 0 : fHalf - xRandom.Between( 3, 8 ), fChimney = xRandom.Between( -0.5f, 0.4f ) * fHalf;

    Content_Silhouette xHouse;
    xHouse.m_xRoofs.Polygon(
        { { -fHalf - 2.5f, fEaves }, { -fRidgeHalf, fRidge }, { fRidgeHalf, fRidge }, { fHalf + 2.5f, fEaves } } );
    xHouse.m_xBody.Rectangle( -fHalf, fEaves - 1, fHalf, SILHOUETTE_FOOTING ).Add( xHouse.m_xRoofs );
    xHouse.m_xBody.Rectangle( fChimney, fRidge - ( bGable ? 1 : 5 ), fChimney + 3.5f, fEaves );
    // Window places stand 9 apart and keep clear of the corners. A house of half width 15 has them
    // at -9, 0 and 9, one of 22 has four. Each is lit with a chance of 0.36, so a house may well
    // be dark.
    for ( float fX = 6 - fHalf; fX < fHalf - 4; fX += 9 )
    {
        if ( xRandom.Chance( 0.36f ) )
        {
            xHouse.m_axLamps.push_back( { fX, fEaves + 6 } );
        }
    }
    return xHouse;
}

Content_Silhouette Content_ShapeChurch()
{
    Content_Silhouette xChurch;
    // The second polygon covers only the left half of the spire, so that the light falls on one
    // side of it.
    xChurch.m_xRoofs.Polygon( { { 10, -30 }, { 10, -48 }, { 52, -48 }, { 63, -30 } } )
        .Polygon( { { -11, -78 }, { -4, -91 }, { 0, -128 }, { 0, -78 } } );
    xChurch.m_xBody.Rectangle( -10, -78, 10, SILHOUETTE_FOOTING ).Cut( Content_Shape().Rectangle( -3, -72, 3, -58, 3 ) );
    xChurch.m_xBody.Polygon( { { -13, -77 }, { -5, -91 }, { 0, -130 }, { 5, -91 }, { 13, -77 } } ).Circle( { 0, -130 }, 1.6f );
    xChurch.m_xBody.Rectangle( -0.5f, -140, 0.5f, -128 ).Polygon( { { 0, -139 }, { 7, -137.5f }, { 0, -135.5f } } );
    // The nave begins at 9, inside the tower's edge at 10, so no gap shows between them.
    xChurch.m_xBody.Rectangle( 9, -31, 60, SILHOUETTE_FOOTING ).Add( xChurch.m_xRoofs );
    xChurch.m_axLamps = { { 0, -42 }, { 24, -20 }, { 36, -20 }, { 48, -20 } };
    return xChurch;
}

// A long hall between its logs and a water tower.
Content_Silhouette Content_ShapeSawmill()
{
    // The radius of a log, so neighbours in a row lie 2 * LOG apart.
    constexpr float LOG = 3.6f;
    Content_Silhouette xMill;
    xMill.m_xRoofs.Polygon( { { -54, -26 }, { -46, -50 }, { 38, -50 }, { 46, -26 } } )
        .Polygon( { { 40, -18 }, { 40, -30 }, { 70, -18 } } );
    xMill.m_xBody.Rectangle( -50, -27, 42, SILHOUETTE_FOOTING )
        .Rectangle( 42, -19, 66, SILHOUETTE_FOOTING )
        .Add( xMill.m_xRoofs );
    xMill.m_xBody.Taper( { 20, -44 }, { 20, -92 }, 6, 4 ).Rectangle( 16.5f, -94, 23.5f, -91 );
    for ( const float fStack : { -140.0f, -92.0f } )
    {
        for ( int iRow = 0; iRow < 4; ++iRow )
        {
            // Each row starts one log later and shifts back by half a log, so it sits in the
            // hollows of the row below: 6, 5, 4 and 3 logs. The rise of 1.8 radii is a little more
            // than the 1.73 at which they would touch.
            for ( int i = iRow; i < 6; ++i )
                xMill.m_xBody.Circle( { fStack + ( 2 * float( i ) - float( iRow ) ) * LOG, -1.8f * LOG * float( iRow ) }, LOG );
        }
    }
    for ( const float fSide : { -1.0f, 1.0f } )
        xMill.m_xBody.Line( { 104 + fSide * 15, SILHOUETTE_FOOTING }, { 104 + fSide * 9, -60 }, 2.4f )
            .Line( { 104 + fSide * 13, -14 }, { 104 - fSide * 10, -52 }, 1.2f );
    xMill.m_xBody.Rectangle( 90, -84, 118, -60, 2 ).Polygon( { { 87, -83 }, { 104, -97 }, { 121, -83 } } );
    xMill.m_axLamps = { { -38, -14 }, { -20, -14 }, { -2, -14 }, { 54, -10 }, { 104, -54 } };
    return xMill;
}

// With the arm of its barrier over the road.
Content_Silhouette Content_ShapeTollTower()
{
    Content_Silhouette xTower;
    xTower.m_xRoofs.Polygon( { { -19, -84 }, { 0, -122 }, { 19, -84 } } )
        .Polygon( { { 14, -24 }, { 20, -40 }, { 48, -40 }, { 54, -24 } } );
    // The walls go down 28, twice the usual footing, so this tower can stand where the ground
    // falls away further.
    xTower.m_xBody.Rectangle( -14, -85, 14, 2 * SILHOUETTE_FOOTING ).Rectangle( 14, -25, 50, 2 * SILHOUETTE_FOOTING );
    xTower.m_xBody.Add( xTower.m_xRoofs ).Line( { -18, -8 }, { -52, -22 }, 1.8f );
    xTower.m_axLamps = { { -4, -74 }, { 5, -46 }, { 30, -14 } };
    return xTower;
}

Content_Silhouette Content_ShapeWatchtower()
{
    Content_Silhouette xTower;
    // Gives the point of a leg at a given height, so that braces and rungs meet the leaning legs
    // exactly. A leg stands 20 from the middle at the ground and 10.64 at -72.
    const auto fnLeg = []( float fSide, float fY ) { return Mireo_Vector_2{ fSide * ( 20 + fY * 0.13f ), fY }; };
    for ( const float fSide : { -1.0f, 1.0f } )
    {
        xTower.m_xBody.Line( fnLeg( fSide, SILHOUETTE_FOOTING ), fnLeg( fSide, -72 ), 2.6f )
            .Line( { fSide * 13, -80 }, { fSide * 13, -96 }, 1.6f );
        // Three bays of 24 make up the 72 of the legs. In each, the two sides' braces cross and
        // their half rungs meet in the middle. Another leg height needs other bays.
        for ( const float fY : { 0.0f, -24.0f, -48.0f } )
        {
            xTower.m_xBody.Line( fnLeg( fSide, fY ), fnLeg( -fSide, fY - 24 ), 1.2f ).Line( { 0, fY }, fnLeg( fSide, fY ), 1.4f );
        }
    }
    xTower.m_xRoofs.Polygon( { { -20, -95 }, { 0, -107 }, { 20, -95 } } );
    xTower.m_xBody.Rectangle( -15, -83, 15, -71 ).Add( xTower.m_xRoofs );
    xTower.m_axLamps = { { 5, -90 } };
    return xTower;
}

// Traces the whole arcade as one outline: up the right end, back along the top, then from left to
// right in and out of each arch. A span of 100 gives a deck of 18, a radius of 39 and arch centres
// at 57, so fHeight should be more than 0.57 of the span, or the feet would end above the
// springing.
Content_Shape Content_ShapeArches( int iArches, float fSpan, float fHeight )
{
    const float fPier = fSpan * 0.11f, fRadius = fSpan / 2 - fPier, fDeck = fSpan * 0.18f, fLength = float( iArches ) * fSpan;
    std::vector<Mireo_Vector_2> axOutline = { { fLength, fHeight }, { fLength, 0 }, { 0, 0 }, { 0, fHeight } };
    for ( int iArch = 0; iArch < iArches; ++iArch )
    {
        const Mireo_Vector_2 xCentre{ ( float( iArch ) + 0.5f ) * fSpan, fDeck + fRadius };
        // The opening is narrower at the foot than at the springing, so the piers widen downwards,
        // from 22 to about 28 at a span of 100.
        axOutline.push_back( { xCentre.x - fRadius * 0.92f, fHeight } );
        for ( int i = 0; i <= 12; ++i )
        {
            // The angle runs from Pi to 2 Pi, which with y downwards leads from the left springing
            // over the crown to the right one. Thirteen points make twelve straight pieces.
            axOutline.push_back( xCentre + Content_Polar( Mireo_Maths::Pi * ( 1 + float( i ) / 12 ), fRadius ) );
        }
        axOutline.push_back( { xCentre.x + fRadius * 0.92f, fHeight } );
    }
    return Content_Shape().Polygon( axOutline );
}
