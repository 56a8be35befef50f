#include "Levels/Content_Surfaces.h"
#include "Toolkit/Content_Image.h"
#include "Toolkit/Content_Noise.h"

// A weathered cliff, carved as a relief and then lit from above. Nothing in it stands out by itself: what differs over many
// metres is in the tints of the vertices, so that no eye finds the places where the texture begins again.

namespace
{
constexpr int CLIFF_SIZE = 1024;
constexpr float CLIFF_TEXEL = 20.0f / CLIFF_SIZE; // metres; the texture comes again after 20

// Patterns of so many units across and down the whole texture; coordinates from 0 to 1.
float GetCliffNoise( uint32_t uSeed, float fU, float fV, int iAcross, int iDown, int iOctaves )
{
    return Content_Noise{ uSeed, iAcross, iDown }.Fractal( ( fU + 1 ) * float( iAcross ), ( fV + 1 ) * float( iDown ),
                                                           iOctaves ) -
           0.5f;
}

// Sheets of rock that have broken away from one another: the lines of equal height of a rough pattern are their edges.
float GetSheets( float fPattern, float fSteps )
{
    const float fStep = std::floor( fPattern * fSteps ), fWithin = fPattern * fSteps - fStep;
    return ( fStep + 0.5f * fWithin + 0.5f * Content_SmoothStep( 0.86f, 1, fWithin ) ) / fSteps;
}

// Upright cracks that begin and end somewhere, from 0 to 1.
float GetCracks( uint32_t uSeed, float fU, float fV, int iAcross, int iDown )
{
    const float fOut = std::abs( GetCliffNoise( uSeed, fU, fV, iAcross, iDown, 3 ) );
    return Content_SmoothStep( 0.022f, 0, fOut ) * Content_SmoothStep( 0, 0.1f, GetCliffNoise( uSeed + 7, fU, fV, 9, 9, 2 ) );
}

// Metres towards the eye.
float CarveCliff( float fU, float fV )
{
    const float fWarp = GetCliffNoise( 841, fU, fV, 4, 5, 5 );
    const float fAcross = fU + 0.06f * fWarp, fDown = fV + 0.07f * fWarp;
    const float fSlabs = GetCliffNoise( 851, fAcross, fDown, 7, 6, 5 ), fBeds = GetCliffNoise( 861, fAcross, fDown, 5, 24, 5 );
    const float fChips = GetCliffNoise( 871, fAcross, fDown, 26, 22, 4 );
    return 3.2f * GetSheets( fSlabs, 9 ) + 1.5f * GetSheets( fBeds, 7 ) + 0.2f * GetSheets( fChips, 4 ) +
           0.14f * GetCliffNoise( 842, fU, fV, 90, 70, 3 ) - 0.06f * GetCracks( 881, fAcross, fDown, 16, 2 ) -
           0.08f * GetCracks( 885, fAcross, fDown, 34, 7 );
}

class Cliff
{
public:
    Cliff() : m_afRelief( size_t( CLIFF_SIZE ) * CLIFF_SIZE )
    {
        for ( size_t u = 0; u < m_afRelief.size(); ++u )
            m_afRelief[u] = CarveCliff( float( u % CLIFF_SIZE ) / CLIFF_SIZE, float( u / CLIFF_SIZE ) / CLIFF_SIZE );
    }

    float GetRelief( int iX, int iY ) const
    {
        return m_afRelief[size_t( iY & ( CLIFF_SIZE - 1 ) ) * CLIFF_SIZE + size_t( iX & ( CLIFF_SIZE - 1 ) )];
    }

    // How far the rock leans out below a place, within so many texels: 1 is half upright.
    float GetLedge( int iX, int iY, int iReach ) const
    {
        return ( GetRelief( iX, iY + iReach ) - GetRelief( iX, iY - iReach ) ) / ( float( 2 * iReach ) * CLIFF_TEXEL );
    }

    // What lies deeper than its neighbours gets less light.
    float GetHollow( int iX, int iY ) const
    {
        float fHollow = 0;
        for ( const int iReach : { 4, 12, 36 } )
        {
            const float fAround = GetRelief( iX - iReach, iY ) + GetRelief( iX + iReach, iY ) + GetRelief( iX, iY - iReach ) +
                                  GetRelief( iX, iY + iReach );
            fHollow += std::clamp( ( fAround / 4 - GetRelief( iX, iY ) ) / ( float( iReach ) * CLIFF_TEXEL ), -0.5f, 1.0f );
        }
        return fHollow / 3;
    }

    Content_Colour GetColour( int iX, int iY ) const
    {
        const float fU = float( iX ) / CLIFF_SIZE, fV = float( iY ) / CLIFF_SIZE;
        const float fAside = ( GetRelief( iX + 1, iY ) - GetRelief( iX - 1, iY ) ) / ( 2 * CLIFF_TEXEL );
        const float fUpwards = GetLedge( iX, iY, 1 );
        const float fFacing = ( 0.62f + 0.7f * fUpwards + 0.3f * fAside ) / std::hypot( 1, fAside, fUpwards );
        const float fStain = GetCliffNoise( 843, fU, fV, 40, 5, 3 ), fHue = GetCliffNoise( 844, fU, fV, 7, 11, 4 );
        return Content_Mix( Content_Rgb( 0x80848A ), Content_Rgb( 0x8E8A82 ), 0.5f + 1.6f * fHue )
            .Lit( ( 0.7f + 0.44f * Content_Saturate( fFacing ) ) * ( 1 - 0.85f * GetHollow( iX, iY ) ) * ( 1 + 0.3f * fStain ) );
    }

private:
    std::vector<float> m_afRelief;
};
}

Content_Image Content_PaintCliff()
{
    const Cliff xCliff;
    Content_Image xImage( CLIFF_SIZE, CLIFF_SIZE );
    xImage.Change( [&]( float fX, float fY, Content_Colour ) {
        const int iX = int( fX ), iY = int( fY );
        const float fDrift = GetCliffNoise( 845, fX / CLIFF_SIZE, fY / CLIFF_SIZE, 24, 24, 4 );
        return xCliff.GetColour( iX, iY ).WithAlpha(
            Content_Saturate( 0.5f * xCliff.GetLedge( iX, iY, 6 ) + 0.6f * fDrift + 0.3f ) );
    } );
    return xImage;
}

// Broken faces, each as light as it is turned, worn edges and hollows, of every size up to a metre. But no larger light or dark
// places, which would come again in rows.
Content_Image Content_PaintRoughness()
{
    constexpr int SIZE = 1024;
    struct Faces
    {
        uint32_t m_uSeed;
        int m_iAcross, m_iDown;
        float m_fStep, m_fContrast;
    };
    constexpr Faces FACES[] = { { 871, 9, 14, 0.4f, 0.26f }, { 872, 21, 31, 0.2f, 0.22f }, { 873, 51, 67, 0.1f, 0.16f } };
    std::vector<float> afRelief( size_t( SIZE ) * SIZE ), afLight( afRelief.size() );
    for ( int i = 0; i < SIZE * SIZE; ++i )
    {
        const float fU = float( i % SIZE ) / SIZE, fV = float( i / SIZE ) / SIZE;
        const float fAcross = fU + 0.03f * GetCliffNoise( 861, fU, fV, 7, 7, 5 ),
                    fDown = fV + 0.03f * GetCliffNoise( 862, fU, fV, 7, 7, 5 );
        afRelief[i] = 0.6f * GetSheets( GetCliffNoise( 863, fAcross, fDown, 8, 8, 6 ), 6 ) +
                      0.4f * GetSheets( GetCliffNoise( 864, fAcross, fDown, 15, 17, 5 ), 6 ) +
                      0.3f * GetSheets( GetCliffNoise( 866, fAcross, fDown, 31, 29, 4 ), 5 ) +
                      0.2f * GetCliffNoise( 865, fU, fV, 80, 80, 4 );
        for ( const auto& [uSeed, iAcross, iDown, fStep, fContrast] : FACES )
        {
            const float fFace = Content_Noise{ uSeed, iAcross, iDown }
                                    .Cells( ( fAcross + 1 ) * float( iAcross ), ( fDown + 1 ) * float( iDown ) )
                                    .m_fValue;
            afRelief[i] += fStep * fFace;
            afLight[i] += fContrast * ( std::fmod( 7 * fFace, 1.0f ) - 0.5f );
        }
    }
    const auto fnRelief = [&]( int iX, int iY ) { return afRelief[( iY & ( SIZE - 1 ) ) * SIZE + ( iX & ( SIZE - 1 ) )]; };
    Content_Image xImage( SIZE, SIZE );
    xImage.Change( [&]( float fX, float fY, Content_Colour ) {
        const int iX = int( fX ), iY = int( fY );
        const float fUpwards = fnRelief( iX, iY + 1 ) - fnRelief( iX, iY - 1 ),
                    fAside = fnRelief( iX + 1, iY ) - fnRelief( iX - 1, iY );
        const float fWideUp = fnRelief( iX, iY + 7 ) - fnRelief( iX, iY - 7 ),
                    fWideAside = fnRelief( iX + 7, iY ) - fnRelief( iX - 7, iY );
        float fHollow = 0;
        for ( const int iReach : { 3, 9, 25, 60 } )
        {
            const float fAround = fnRelief( iX - iReach, iY ) + fnRelief( iX + iReach, iY ) + fnRelief( iX, iY - iReach ) +
                                  fnRelief( iX, iY + iReach );
            fHollow += ( fAround / 4 - fnRelief( iX, iY ) ) / float( iReach );
        }
        return Content_Grey(
            CONTENT_ROUGHNESS_MEAN + afLight[iY * SIZE + iX] + 3.4f * std::clamp( fUpwards + 0.5f * fAside, -0.07f, 0.035f ) +
            0.75f * std::clamp( fWideUp + 0.5f * fWideAside, -0.2f, 0.2f ) - 5.5f * std::clamp( fHollow, -0.025f, 0.05f ) );
    } );
    return xImage;
}

Content_Image Content_PaintRock()
{
    Content_Image xImage = Content_PaintRoughness().Halved();
    const float fSize = float( xImage.GetWidth() );
    xImage.Change( [=]( float fX, float fY, const Content_Colour& xRough ) {
        const float fHue = GetCliffNoise( 844, fX / fSize, fY / fSize, 5, 5, 4 );
        return Content_Mix( Content_Rgb( 0x7C8086 ), Content_Rgb( 0x8A867E ), 0.5f + 1.6f * fHue )
            .Lit( 0.65f + 0.35f * xRough.g / CONTENT_ROUGHNESS_MEAN );
    } );
    return xImage;
}
