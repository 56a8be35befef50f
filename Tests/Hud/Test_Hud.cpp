// The HUD's sums. What it shows in a game is tried by the driver's script.

#include "Camera/Tovak_Camera_System.h"
#include "Hud/Tovak_HUD_HeartRate.h"
#include "Hud/Tovak_HUD_Optics.h"
#include "Hud/Tovak_HUD_OverheadMap.h"
#include "Hud/Tovak_HUD_Weapons.h"

#include <gtest/gtest.h>

TEST( Hud, EveryPictureLiesOnItsSheet )
{
    using Sheets = Tovak_HUD_Sheets;
    const auto fnCheck = []( const Tovak_HUD_Rect& x, float fBottom = 1.0f ) {
        EXPECT_TRUE( x.x >= 0.0f && x.y >= 0.0f && x.x + x.w <= 1.0f && x.y + x.h <= fBottom ) << x.x << " " << x.y;
    };
    for ( int i = 0; i < TOVAK_NUMBER_OF_ITEM_TYPES; ++i )
    {
        const auto eType = static_cast<Tovak_Item_Type>( i );
        fnCheck( Sheets::GetWeapon( eType ).m_xRegion );
        fnCheck( Sheets::GetPickup( eType ).m_xRegion );
        fnCheck( Sheets::GetRadarIcon( Sheets::GetPickupRadarIcon( eType ) ) );
    }
    for ( int iFrame = 0; iFrame <= Sheets::LAST_WIND_FRAME; ++iFrame ) // above the view through the scope
    {
        fnCheck( Sheets::GetWindDirection( iFrame, true ), 0.25f );
        fnCheck( Sheets::GetWindStrength( iFrame, true ), 0.25f );
    }
}

TEST( Hud, WindCellsShowTheDriftAcrossTheView )
{
    const struct
    {
        Mireo_Vector_3 m_xWind;
        float m_fZoom;
        int m_iDirection, m_iStrength;
    } axCases[] = {
        { { 0, 0, 5 }, 6, 8, 0 },  { { -1, 0, 0 }, 2, 7, 2 },   { { -1, 0, 3 }, 6, 5, 6 },
        { { 1, 0, 0 }, 6, 11, 6 }, { { 2, 0, 0 }, 18, 16, 16 }, { { -2, 0, 0 }, 18, 0, 16 },
    };
    for ( const auto& xCase : axCases )
    {
        const float fDrift = Tovak_HUD_WindCell::GetDrift( { 0, 0, 1 }, xCase.m_xWind, xCase.m_fZoom );
        EXPECT_EQ( Tovak_HUD_WindDirection::GetFrame( fDrift ), xCase.m_iDirection ) << fDrift;
        EXPECT_EQ( Tovak_HUD_WindStrength::GetFrame( fDrift ), xCase.m_iStrength ) << fDrift;
    }
}

TEST( Hud, MagnificationRunsBetweenTheRiflesTwoNumbers )
{
    EXPECT_EQ( Tovak_HUD_ZoomText::GetMagnification( TOVAK_ITEM_NAGAN_SCOPE, 4, { 18, 4, 0 } ), 2 );
    EXPECT_EQ( Tovak_HUD_ZoomText::GetMagnification( TOVAK_ITEM_NAGAN_SCOPE, 18, { 18, 4, 0 } ), 6 );
    EXPECT_EQ( Tovak_HUD_ZoomText::GetMagnification( TOVAK_ITEM_SPRINGFIELD, 4.1f, { 6, 2, 0 } ), 2 );
    EXPECT_EQ( Tovak_HUD_ZoomText::GetMagnification( TOVAK_ITEM_SPRINGFIELD, 3.9f, { 6, 2, 0 } ), 1 );
    EXPECT_EQ( Tovak_HUD_ZoomText::GetMagnification( TOVAK_ITEM_MAUSER_SCOPE, 3, { 12, 3, 0 } ), 2 );
    EXPECT_EQ( Tovak_HUD_ZoomText::GetMagnification( TOVAK_ITEM_MAUSER_SCOPE, 3, { 3, 3, 0 } ), 0 );
}

TEST( Hud, AFasterHeartSwingsHigherAndTheTraceComesToRest )
{
    const auto fnHighest = []( float fRate, float fFrameSeconds ) {
        Tovak_HUD_HeartTrace xTrace;
        for ( int iFrame = 0; static_cast<float>( iFrame ) * fFrameSeconds < 1.5f; ++iFrame )
            xTrace.Advance( fFrameSeconds, iFrame == 0, fRate );
        EXPECT_EQ( xTrace.GetSample( 0 ).m_iValue, 0 );

        int iHighest = 0;
        for ( int iAge = 0; iAge < xTrace.CAPACITY; ++iAge )
            iHighest = std::max( iHighest, xTrace.GetSample( iAge ).m_iValue );
        return iHighest;
    };
    for ( const float fFrameSeconds : { 1.0f / 144, 0.05f, 9.0f } )
    {
        EXPECT_NEAR( fnHighest( 60, fFrameSeconds ), 11, 1 );
        EXPECT_EQ( fnHighest( 160, fFrameSeconds ), 20 );
    }
}

TEST( Hud, TheMapTurnsWhatIsAheadUpwards )
{
    const struct
    {
        float m_fScreenScale;
        float m_fHeading;
        Mireo_Vector_2 m_xOnPicture, m_xPixel;
    } axCases[] = {
        { 1, 0, { 0.25f, 0.5f }, { 928, 96 } },
        { 1, 0, { 0.25f, 0.4f }, { 928, 38.4f } },                  // north
        { 1, Mireo_Maths::Deg90, { 0.35f, 0.5f }, { 928, 38.4f } }, // east, facing east
        { 1, Mireo_Maths::Deg90, { 0.25f, 0.4f }, { 870.4f, 96 } }, // north is then on the left
        { 2, Mireo_Maths::Deg90, { 0.35f, 0.5f }, { 1856, 76.8f } },
    };
    for ( const auto& xCase : axCases )
    {
        const Tovak_HUD_Rect xViewport = { 0, 0, 1024 * xCase.m_fScreenScale, 768 * xCase.m_fScreenScale };
        const Mireo_Vector_2 xPixel =
            Tovak_HUD_MapView::Make( { 864, 32, 128, 128 }, xViewport, xCase.m_fScreenScale, { 0.25f, 0.5f }, xCase.m_fHeading )
                .ToPixels( xCase.m_xOnPicture );
        EXPECT_NEAR( xPixel.x, xCase.m_xPixel.x, 0.01f );
        EXPECT_NEAR( xPixel.y, xCase.m_xPixel.y, 0.01f );
    }
}
