/*
 * Paints a landscape poster from back to front: sky, three far ridges, the ridge with the motif,
 * then a lake or a nearer ridge, and last the foreground in plain ink. Later steps cover parts of
 * earlier ones, and the lake even reads the picture painted so far, so the steps can't change
 * places. Heights count downwards from the top edge, so a hill rises by getting a smaller y. One
 * random stream serves stars, trees, houses, grass, fence and birds, so an extra draw anywhere
 * changes what is painted after it for the same seed. Ageing is a separate pass over a finished
 * image.
 */
#include "Posters/Content_Landscape.h"

#include "Menus/Content_Palette.h"
#include "Posters/Content_Silhouettes.h"
#include "Toolkit/Content_Noise.h"

namespace
{
constexpr float LANDSCAPE_WIDTH = CONTENT_POSTER_WIDTH, LANDSCAPE_HEIGHT = CONTENT_POSTER_HEIGHT;
constexpr float LANDSCAPE_HORIZON = 420, LANDSCAPE_SHORE = 566, LANDSCAPE_DECK = 478;

struct Content_Light
{
    Content_Colour m_xZenith, m_xSky, m_xHorizon, m_xSun, m_xMist, m_xShade;
    float m_fCloudCover; // 0.5 is about half
    float m_fLamps;
    int m_iStars;
};

// clang-format off
constexpr Content_Light s_axLights[] = // by Content_Hour
{   // zenith                 sky                      horizon                  sun                      mist                     shade                   clouds lamps stars
    { Content_Rgb( 0x27455C ), Content_Rgb( 0x7E9FA3 ), Content_Rgb( 0xF7D9A4 ), Content_Rgb( 0xFFF4D6 ), Content_Rgb( 0xC9CBB4 ), Content_Rgb( 0x2B4A52 ), 0.42f, 0.8f,   0 },
    { Content_Rgb( 0x28343A ), Content_Rgb( 0x66777A ), Content_Rgb( 0xC4C6AC ), Content_Rgb( 0xE6E2C4 ), Content_Rgb( 0x9FAA9E ), Content_Rgb( 0x2C3E3C ), 0.54f, 0.9f,   0 },
    { Content_Rgb( 0x3A4540 ), Content_Rgb( 0xB08F55 ), Content_Rgb( 0xF8CE7C ), Content_Rgb( 0xFFF0C0 ), Content_Rgb( 0xD6AC6C ), Content_Rgb( 0x45432F ), 0.44f, 0.7f,   0 },
    { Content_Rgb( 0x101F33 ), Content_Rgb( 0x4B4E66 ), Content_Rgb( 0xF09A55 ), Content_Rgb( 0xFFE2A8 ), Content_Rgb( 0xBF8270 ), Content_Rgb( 0x262F48 ), 0.44f, 1.0f,  70 },
    { Content_Rgb( 0x060C18 ), Content_Rgb( 0x14283E ), Content_Rgb( 0x45687C ), Content_Rgb( 0xDCE6DC ), Content_Rgb( 0x416278 ), Content_Rgb( 0x112034 ), 0.40f, 1.0f, 260 },
};
// clang-format on

struct Content_Ridge
{
    float m_fY, m_fRise, m_fLength; // the middle of its crest, the height and the length of its hills
    float m_fNearness;              // 0 is lost in the haze, 1 is black
    float m_fTreeHeight;
};

// clang-format off
constexpr Content_Ridge s_axFarRidges[] =
{   // y   rise length nearness trees
    { 398, 130,  300,   0.14f,    0 },
    { 436, 110,  340,   0.29f,    0 },
    { 478,  90,  380,   0.45f,   13 },
};
// GetCrest knows this ridge by its address, so hand it on by reference: a copy would lose the
// mound or gorge under the motif.
constexpr Content_Ridge s_xMotifRidge = { 550, 36, 420, 0.68f, 30 };
constexpr Content_Ridge s_xNearRidge =  { 628, 70, 400, 0.85f, 52 };
// clang-format on

class Content_Landscape_Painter
{
public:
    // Keeps a reference to the view, which must outlive the painter. The hour is used unchecked as
    // an index, so the rows of s_axLights have to follow the order of Content_Hour.
    explicit Content_Landscape_Painter( const Content_View& xView )
        : m_xView( xView ), m_xLight( s_axLights[xView.m_eHour] ), m_xRandom( xView.m_uSeed )
    {
    }

    Content_Image Paint()
    {
        PaintSky();
        for ( const Content_Ridge& xRidge : s_axFarRidges )
        {
            PaintRidge( xRidge, ShapeWoods( xRidge ) );
        }
        PaintMotif();
        if ( Has( CONTENT_SCENERY_LAKE ) )
        {
            PaintLake();
        }
        else
        {
            PaintRidge( s_xNearRidge, ShapeWoods( s_xNearRidge ) );
        }
        PaintForeground();
        return std::move( m_xImage );
    }

private:
    bool Has( Content_Scenery eScenery ) const { return m_xView.m_uScenery & eScenery; }

    // 1 at a distance of 0, falling smoothly on both sides to 0 at fWidth and staying there.
    static float GetBell( float fDistance, float fWidth ) { return Content_SmoothStep( fWidth, 0, std::abs( fDistance ) ); }

    // Level streaks, for clouds, mist and ripples. They are smooth, so a coarse grid of them is enough.
    float GetStreaks( float fX, float fY ) const
    {
        const float fColumn = fX / STREAK_STEP;
        // fX must lie in [0, CONTENT_POSTER_WIDTH), because the column to the right is read as
        // well, and fY must not be negative. Rows past the bottom wrap round: the lake asks for
        // rows up to about 400 + 201 * 5 = 1405, which becomes 637.
        const float* pfLeft = &m_afStreaks[size_t( fY ) % CONTENT_POSTER_HEIGHT * STREAK_COLUMNS + size_t( fColumn )];
        return Content_Mix( pfLeft[0], pfLeft[1], fColumn - float( int( fColumn ) ) );
    }

    std::vector<float> MakeStreaks() const
    {
        std::vector<float> afStreaks;
        for ( int iY = 0; iY < CONTENT_POSTER_HEIGHT; ++iY )
        {
            // The step through the noise grows from 1/70 per row at the top to about 0.064 at row
            // 420, so streaks there are some four and a half times thinner.
            const float fDepth = float( iY ) / 70 + float( iY * iY ) / 17000; // clouds flatten towards the horizon
            for ( int i = 0; i < STREAK_COLUMNS; ++i )
            {
                afStreaks.push_back( Content_Noise{ m_xView.m_uSeed }.Fractal( float( i ) * STREAK_STEP / 380, fDepth, 5 ) );
            }
        }
        return afStreaks;
    }

    // fSunNearness stretches the gradient. At the horizon fLow is 0.82 far from the sun, which
    // gives about 77% of the horizon's colour, and it is held at 1 beneath the sun, which gives
    // all of it.
    Content_Colour GetClearSky( float fY, float fSunNearness ) const
    {
        const float fLow = Content_Saturate( fY / LANDSCAPE_HORIZON * ( 0.82f + 0.26f * fSunNearness ) );
        const Content_Colour xHigh = Content_Mix( m_xLight.m_xZenith, m_xLight.m_xSky, Content_Saturate( fLow * 1.7f ) );
        return Content_Mix( xHigh, m_xLight.m_xHorizon, Content_SmoothStep( 0.42f, 1.0f, fLow ) );
    }

    // A crescent: a wide screen stretches the pictures, and a full moon would show it.
    static Content_Shape GetMoon()
    {
        constexpr int STEPS = 24;
        constexpr float RADIUS = 30, DARK_SHARE = 0.55f, TILT = 0.5f;
        std::vector<Mireo_Vector_2> axOutline;
        for ( int i = 0; i <= 2 * STEPS; ++i )
        {
            // The angle runs from -90 to 90 degrees for i up to 24 and then back. On the way back
            // x shrinks to 0.55, so at its widest the crescent lies between 16.5 and 30 from the
            // centre, and both arcs meet in the tips.
            const float fAngle = Mireo_Maths::Pi * float( STEPS - std::abs( STEPS - i ) ) / STEPS - Mireo_Maths::Deg90;
            const Mireo_Vector_2 xLimb = Content_Polar( fAngle, RADIUS );
            axOutline.push_back( { i <= STEPS ? xLimb.x : xLimb.x * DARK_SHARE, xLimb.y } );
        }
        return Content_Shape().Polygon( axOutline ).Turn( TILT );
    }

    void PaintSky()
    {
        // Goes 60 below the horizon because the farthest crest can dip under it, and the ink the
        // image starts with would show in the gap.
        const Content_Shape xSky = Content_Shape().Rectangle( 0, 0, LANDSCAPE_WIDTH, LANDSCAPE_HORIZON + 60 );
        const Mireo_Vector_2 xSun = m_xView.m_xSun;
        m_xImage.Fill( xSky, [&]( float fX, float fY ) { return GetClearSky( fY, GetBell( fX - xSun.x, 800 ) ); } );
        for ( int i = 0; i < m_xLight.m_iStars; ++i )
        {
            const Mireo_Vector_2 xStar{ m_xRandom.Between( 0, LANDSCAPE_WIDTH ), m_xRandom.Between( 0, 300 ) };
            m_xImage.Fill( Content_Shape().Circle( xStar, m_xRandom.Between( 0.4f, 1.1f ) ),
                           CONTENT_PAPER.WithAlpha( 0.7f * Content_SmoothStep( 300, 0, xStar.y ) ) );
        }
        m_xImage.Glow( xSun, 260, m_xLight.m_xSun.WithAlpha( 0.3f ) );
        m_xImage.Fill( m_xView.m_eHour == CONTENT_HOUR_NIGHT ? GetMoon().Move( xSun ) : Content_Shape().Circle( xSun, 46 ),
                       m_xLight.m_xSun );

        m_xImage.Fill( xSky, [&]( float fX, float fY ) {
            // Cloud appears where the streaks exceed 1 minus the cover. With 0.42 that is 0.58
            // below row 330 and 0.63 above row 230, so the upper sky is a little clearer. Opacity
            // grows to 0.7 over the next 0.07, which softens the edges.
            const float fDensity = GetStreaks( fX, fY ) + m_xLight.m_fCloudCover - 1 - 0.05f * Content_SmoothStep( 330, 230, fY );
            if ( fDensity <= 0 )
            {
                return Content_Colour{};
            }
            // Streaks that are denser here than 4 rows further down mark the lower side of a
            // cloud. It takes the horizon's colour, most strongly near the sun's column and low in
            // the sky.
            const float fUnderside = Content_Saturate( 0.25f + 9 * ( GetStreaks( fX, fY ) - GetStreaks( fX, fY + 4 ) ) );
            const float fLit = fUnderside * ( 0.3f + 0.7f * GetBell( fX - xSun.x, 700 ) ) * Content_SmoothStep( 40, 380, fY );
            const Content_Colour xShaded = Content_Mix( GetClearSky( fY * 0.8f, 0 ), m_xLight.m_xSky, 0.25f );
            return Content_Mix( xShaded, m_xLight.m_xHorizon, fLit ).WithAlpha( 0.7f * Content_SmoothStep( 0, 0.07f, fDensity ) );
        } );
    }

    float GetCrest( const Content_Ridge& xRidge, float fX ) const
    {
        const Content_Noise xNoise{ m_xView.m_uSeed + uint32_t( xRidge.m_fY ) };
        if ( Has( CONTENT_SCENERY_MOUNTAINS ) && xRidge.m_fTreeHeight == 0 )
        {
            // The absolute value makes a sharp crease where the noise crosses 0.5. As that gives
            // the smallest y, it is a peak: up to 0.95 of the rise above m_fY, or row 274.5 for
            // the first ridge.
            const float fPeaks = std::abs( xNoise.Smooth( fX / 170, 0.5f ) - 0.5f ) + xNoise.Fractal( fX / 60, 7, 4 ) * 0.22f;
            return xRidge.m_fY + xRidge.m_fRise * ( 1.9f * fPeaks - 0.95f );
        }
        const float fCrest = xRidge.m_fY + xRidge.m_fRise * ( xNoise.Fractal( fX / xRidge.m_fLength, 0, 5 ) - 0.5f );
        if ( &xRidge != &s_xMotifRidge )
        {
            return fCrest;
        }
        constexpr float BANK = 92, GORGE = 136;
        // For the pass the ground lies 92 higher on both sides and drops by 136 in the middle, to
        // 44 below the plain crest. The factor 1.5 with its cap gives the gorge a flat floor. The
        // other motifs stand on a mound 46 high.
        const float fMiddle = GetBell( fX - m_xView.m_fMotifX, 340 );
        return m_xView.m_eMotif == CONTENT_MOTIF_PASS ? fCrest - BANK + GORGE * std::min( 1.5f * fMiddle, 1.0f )
                                                      : fCrest - 46 * fMiddle;
    }

    static Content_Shape ShapeGround( auto fnCrest, float fBottom )
    {
        // The lower corners come first, right then left, so that the crest can follow from left to
        // right without the outline crossing itself. The width is a multiple of the step of 4, so
        // the last point falls on the right edge.
        std::vector<Mireo_Vector_2> axOutline = { { LANDSCAPE_WIDTH, fBottom }, { 0, fBottom } };
        for ( float fX = 0; fX <= LANDSCAPE_WIDTH; fX += 4 )
        {
            axOutline.push_back( { fX, fnCrest( fX ) } );
        }
        return Content_Shape().Polygon( axOutline );
    }

    Content_Shape ShapeWoods( const Content_Ridge& xRidge )
    {
        Content_Shape xWoods;
        for ( float fX = 0; xRidge.m_fTreeHeight > 0 && fX < LANDSCAPE_WIDTH;
              fX += xRidge.m_fTreeHeight * m_xRandom.Between( 0.1f, 0.3f ) )
        {
            // On the two ridges below row 500 the trees keep away from the motif. At its middle 1
            // is subtracted, which noise from 0 to 1 can't make up, so nothing grows there and
            // hides it.
            const float fClearing = xRidge.m_fY > 500 ? GetBell( fX - m_xView.m_fMotifX, 380 ) : 0;
            const float fGrowth = Content_Noise{ m_xView.m_uSeed }.Smooth( fX / 120, xRidge.m_fY ) - 0.35f - fClearing;
            const float fHeight = xRidge.m_fTreeHeight * m_xRandom.Between( 0.6f, 1.1f ) * std::min( 0.5f + 2 * fGrowth, 1.2f );
            if ( fGrowth > 0 )
            {
                const int iTiers = 3 + int( fHeight / 8 );
                xWoods.Add( Content_ShapePine( m_xRandom, iTiers )
                                .Scale( fHeight )
                                .Move( { fX, GetCrest( xRidge, fX ) + fHeight * 0.12f } ) );
            }
        }
        return xWoods;
    }

    Content_Colour GetRidgeColour( float fNearness ) const
    {
        // Two blends overlap: mist to shade is complete at a nearness of about 0.65, and ink
        // begins at 0.55. So 0.14 gives 31% shade and no ink, while 0.68 gives full shade with 29%
        // ink over it.
        const Content_Colour xFar =
            Content_Mix( m_xLight.m_xMist, m_xLight.m_xShade, Content_Saturate( 0.12f + fNearness * 1.35f ) );
        return Content_Mix( xFar, CONTENT_INK, Content_Saturate( ( fNearness - 0.55f ) / 0.45f ) );
    }

    // With what stands on it. Mist gathers at its foot, brightest under the sun.
    void PaintRidge( const Content_Ridge& xRidge, Content_Shape xShape )
    {
        const Content_Colour xColour = GetRidgeColour( xRidge.m_fNearness );
        const float fMistiness = 1.05f - xRidge.m_fNearness;
        // The ground has to reach down behind whatever is painted in front of it. The margin can
        // be small: with noise from 0 to 1 the gorge's floor may sink to 550 + 18 + 44 = 612, and
        // the ridge behind it ends at 478 + 135 = 613.
        xShape.Add( ShapeGround( [&]( float fX ) { return GetCrest( xRidge, fX ); }, xRidge.m_fY + 135 ) );
        m_xImage.Fill( xShape, [&]( float fX, float fY ) {
            // The streaks shift the edge of the mist by up to 45 rows either way. Half the ridge's
            // height is subtracted so that ridges use different rows of them, and the absolute
            // value keeps the row from going negative for tall shapes.
            const float fDepth = fY - xRidge.m_fY + 90 * ( GetStreaks( fX, std::abs( fY - xRidge.m_fY / 2 ) ) - 0.5f );
            const float fMist = Content_SmoothStep( -25, 85, fDepth ) * ( 0.55f + 0.45f * GetBell( fX - m_xView.m_xSun.x, 600 ) );
            return Content_Mix( xColour, m_xLight.m_xMist, fMist * fMistiness );
        } );
    }

    Mireo_Vector_2 GetPlot( float fFromMiddle ) const
    {
        const float fX = m_xView.m_fMotifX + fFromMiddle;
        return { fX, GetCrest( s_xMotifRidge, fX ) };
    }

    void AddHouses( Content_Silhouette& xMotif, std::initializer_list<float> afPlots, float fDownhill = 0 )
    {
        for ( const float fPlot : afPlots )
        {
            xMotif.Add( Content_ShapeHouse( m_xRandom ), GetPlot( fPlot ) + Mireo_Vector_2{ 0, fDownhill }, 1 + fDownhill / 150 );
        }
    }

    void AddPoplars( Content_Silhouette& xMotif, std::initializer_list<float> afPlots )
    {
        for ( const float fPlot : afPlots )
        {
            const float fHeight = m_xRandom.Between( 52, 76 );
            xMotif.m_xBody.Add( Content_ShapePoplar( m_xRandom ).Scale( fHeight ).Move( GetPlot( fPlot ) ) );
        }
    }

    Content_Silhouette ShapeMotif()
    {
        Content_Silhouette xMotif;
        const float fX = m_xView.m_fMotifX;
        switch ( m_xView.m_eMotif )
        {
        case CONTENT_MOTIF_VILLAGE:
            xMotif.Add( Content_ShapeChurch(), GetPlot( -10 ) );
            AddHouses( xMotif, { -168, -122, -82, -44, 80, 122, 176 } );
            AddHouses( xMotif, { -104, -52, 4, 58, 112 }, 30 );
            AddPoplars( xMotif, { -226, -206, -144, 150, 214, 232, 256 } );
            break;
        case CONTENT_MOTIF_SAWMILL:
            xMotif.Add( Content_ShapeSawmill(), GetPlot( 0 ), 1.3f );
            AddHouses( xMotif, { 190, 236 } );
            break;
        case CONTENT_MOTIF_PASS:
            xMotif.m_xBody.Add( Content_ShapeArches( 9, 56, 130 ).Move( { fX - 252, LANDSCAPE_DECK } ) );
            xMotif.Add( Content_ShapeTollTower(), { fX + 268, LANDSCAPE_DECK } );
            break;
        case CONTENT_MOTIF_WATCHTOWER:
            xMotif.Add( Content_ShapeWatchtower(), GetPlot( 0 ), 1.3f );
            AddHouses( xMotif, { -120, -70, 90 } );
            break;
        }
        return xMotif;
    }

    void PaintMotif()
    {
        Content_Silhouette xMotif = ShapeMotif();
        // Buildings, trees and ground become one shape, so a single fill gives them the same
        // colour and mist. Roofs and lamps are laid over it afterwards.
        PaintRidge( s_xMotifRidge, xMotif.m_xBody.Add( ShapeWoods( s_xMotifRidge ) ) );
        m_xImage.Fill( xMotif.m_xRoofs, m_xLight.m_xMist.WithAlpha( 0.2f ) );
        for ( const auto [fX, fY] : xMotif.m_axLamps )
        {
            m_xImage.Glow( { fX, fY }, 26, Content_Rgb( 0xFF8A30, 0.42f * m_xLight.m_fLamps ) );
            m_xImage.Fill( Content_Shape().Rectangle( fX - 1.6f, fY - 2.4f, fX + 1.6f, fY + 2.4f ),
                           CONTENT_LAMPLIGHT.Lit( 1.1f ).WithAlpha( m_xLight.m_fLamps ) );
        }
    }

    // Reads the same image it fills. The mirrored rows go upwards from 565, 1.5 rows for each row
    // of water, to about 263 at the bottom, so the source stays above the shore. It has to run
    // after the motif and before the foreground, or the water would lack the one or mirror the
    // other.
    void PaintLake()
    {
        m_xImage.Fill(
            Content_Shape().Rectangle( 0, LANDSCAPE_SHORE, LANDSCAPE_WIDTH, LANDSCAPE_HEIGHT ), [&]( float fX, float fY ) {
                const float fOut = fY - LANDSCAPE_SHORE, fRipple = GetStreaks( fX, 400 + fOut * 5 ) - 0.5f;
                const Content_Colour xMirrored =
                    m_xImage.Sample( fX + fRipple * ( 8 + fOut * 0.5f ), LANDSCAPE_SHORE - 1 - fOut * 1.5f );
                const Content_Colour xWater = Content_Mix( xMirrored, m_xLight.m_xShade.Lit( 0.6f ), 0.2f + fOut / 330 );
                return Content_Mix( xWater, m_xLight.m_xMist,
                                    0.22f * Content_SmoothStep( 0.12f, 0.2f, fRipple ) + 0.25f * GetBell( fOut, 4 ) );
            } );
    }

    Mireo_Vector_2 GetForeground( float fX ) const
    {
        const float fRoughness = 26 * Content_Noise{ m_xView.m_uSeed }.Fractal( fX / 150, 3, 4 );
        return { fX, 712 + fRoughness - 96 * GetBell( fX - m_xView.m_fKnollX, 520 ) };
    }

    Content_Shape ShapeGrass()
    {
        Content_Shape xGrass;
        for ( float fX = 0; fX < LANDSCAPE_WIDTH; fX += m_xRandom.Between( 0.5f, 3 ) )
        {
            const float fTuft = Content_Noise{ m_xView.m_uSeed }.Smooth( fX / 22, 11 );
            const float fLength = m_xRandom.Between( 3, 6 + 26 * fTuft * fTuft ), fLean = m_xRandom.Between( -0.3f, 0.6f );
            const Mireo_Vector_2 xRoot = GetForeground( fX ) + Mireo_Vector_2{ 0, 2 };
            const Mireo_Vector_2 xBend = xRoot + Mireo_Vector_2{ fLean * 0.3f, -0.6f } * fLength;
            xGrass.Taper( xRoot, xBend, 1.8f, 1.1f ).Taper( xBend, xRoot + Mireo_Vector_2{ fLean, -1 } * fLength, 1.1f, 0 );
        }
        return xGrass;
    }

    Content_Shape ShapeFence( float fFrom, float fStep )
    {
        Content_Shape xFence;
        std::optional<Mireo_Vector_2> xLastTop;
        for ( int i = 0; i < 6; ++i )
        {
            const Mireo_Vector_2 xFoot = GetForeground( fFrom + fStep * float( i ) );
            const Mireo_Vector_2 xTop = xFoot + Mireo_Vector_2{ m_xRandom.Between( -6, 6 ), m_xRandom.Between( -62, -50 ) };
            xFence.Taper( xFoot + Mireo_Vector_2{ 0, 5 }, xTop, 7, 5.5f );
            for ( const Mireo_Vector_2 xDown : { Mireo_Vector_2{ 0, 8 }, Mireo_Vector_2{ 0, 27 } } )
            {
                // The first post has none before it, so its wires start and end at itself. Between
                // posts the middle point hangs 3 lower, which makes the wire sag.
                const Mireo_Vector_2 xFrom = xLastTop.value_or( xTop ) + xDown, xTo = xTop + xDown;
                xFence.Stroke( { xFrom, ( xFrom + xTo ) / 2 + Mireo_Vector_2{ 0, 3 }, xTo }, 1 );
            }
            xLastTop = xTop;
        }
        return xFence;
    }

    void PaintForeground()
    {
        // fOutwards points from the knoll to the nearer side of the poster. When negative it also
        // mirrors the marksman through his scale.
        const float fKnoll = m_xView.m_fKnollX, fOutwards = fKnoll > LANDSCAPE_WIDTH / 2 ? 1 : -1;
        const auto fnPaint = [&]( const Content_Shape& xShape ) { m_xImage.Fill( xShape, CONTENT_INK ); };
        fnPaint( ShapeGround( [&]( float fX ) { return GetForeground( fX ).y; }, LANDSCAPE_HEIGHT ).Add( ShapeGrass() ) );
        if ( Has( CONTENT_SCENERY_MARKSMAN ) )
        {
            fnPaint( Content_ShapeMarksman().Scale( 290 * fOutwards, 270 ).Move( GetForeground( fKnoll ) ) );
        }
        if ( Has( CONTENT_SCENERY_OAK ) )
        {
            fnPaint( Content_ShapeOak( m_xRandom, 7 ).Scale( 400 ).Move( GetForeground( fKnoll + 40 * fOutwards ) ) );
        }
        for ( int i = 0; Has( CONTENT_SCENERY_PINES ) && i < 3; ++i )
        {
            // The tallest pine stands farthest out: offsets 150, 72 and -6 go with heights 470,
            // 345 and 220, so the row falls towards the middle of the poster.
            const float fX = fKnoll + fOutwards * ( 150 - 78 * float( i ) ), fHeight = 470 - 125 * float( i );
            fnPaint( Content_ShapePine( m_xRandom, int( fHeight / 15 ) ).Scale( fHeight ).Move( GetForeground( fX ) ) );
        }
        if ( Has( CONTENT_SCENERY_FENCE ) )
        {
            fnPaint( ShapeFence( fKnoll - 150 * fOutwards, -74 * fOutwards ) );
        }
        for ( int i = 0; m_xView.m_eHour != CONTENT_HOUR_NIGHT && i < 6; ++i )
        {
            const Mireo_Vector_2 xBird{ m_xView.m_xSun.x + m_xRandom.Between( -190, -40 ), m_xRandom.Between( 275, 335 ) };
            const float fLift = m_xRandom.Between( -0.1f, 0.7f ), fSize = m_xRandom.Between( 4, 7 );
            m_xImage.Fill( Content_ShapeBird( fLift ).Scale( fSize ).Move( xBird ), m_xLight.m_xShade );
        }
    }

    // One column more than there are steps, 1184 / 16 + 1 = 75, gives the last step a right
    // neighbour. The width has to stay a multiple of 16 for this.
    static constexpr int STREAK_STEP = 16, STREAK_COLUMNS = CONTENT_POSTER_WIDTH / STREAK_STEP + 1;

    const Content_View& m_xView;
    const Content_Light& m_xLight;
    Content_Random m_xRandom;
    // MakeStreaks reads m_xView, so this has to be declared after it.
    const std::vector<float> m_afStreaks = MakeStreaks();
    Content_Image m_xImage{ CONTENT_POSTER_WIDTH, CONTENT_POSTER_HEIGHT, CONTENT_INK };
};
}

Content_Image Content_PaintLandscape( const Content_View& xView )
{
    return Content_Landscape_Painter( xView ).Paint();
}

void Content_AgePoster( Content_Image& xPoster )
{
    const Mireo_Vector_2 xTexel{ 2.0f / float( xPoster.GetWidth() ), 2.0f / float( xPoster.GetHeight() ) };
    xPoster.Change( [=]( float fX, float fY, const Content_Colour& xColour ) {
        // The squared distance is 0 in the middle, 1 at the middle of an edge and 2 in a corner,
        // so brightness falls to 0.91 and 0.64 there.
        const float fOutwards = Mireo_Vector_2{ fX * xTexel.x - 1, fY * xTexel.y - 1 }.MagnitudeSquared();
        const float fGrain = ( Content_CellValue( int( fX ), int( fY ), 0 ) - 0.5f ) * 0.022f;
        // The grain has an alpha of 0, so adding it doesn't make transparent parts more opaque.
        return xColour.Lit( 1 - 0.09f * fOutwards * fOutwards ) + Content_Grey( fGrain, 0 );
    } );
}
