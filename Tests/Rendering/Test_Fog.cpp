/*
 * Checks what the fog setters derive, and how they treat values out of range.
 */
#include "Rendering/Mireo_Fog.h"
#include "Support/Test_Support.h"

TEST( Fog, KeepsItsDerivedValuesInStep )
{
    Mireo_Fog::SetFar( 10 );
    Mireo_Fog::SetNear( 10 );
    // No distance between near and far gives 1, not a division by zero.
    EXPECT_EQ( Mireo_Fog::GetInverseRange(), 1.0f );
    Mireo_Fog::SetFar( 30 );
    EXPECT_FLOAT_EQ( Mireo_Fog::GetInverseRange(), 0.05f );

    Mireo_Fog::SetColour( { 1, 0.5f, 0, 1 } );
    EXPECT_EQ( Mireo_Fog::GetColourARGB(), 0x00FF8000u );
}

TEST( Fog, ReportsValuesOutOfRange )
{
    for ( const auto& [fGiven, fKept] : { std::pair{ 1.5f, 1.0f }, { -0.5f, 0.0f } } )
    {
        Mireo_Fog::SetBlendFactor( fGiven );
        EXPECT_REPORT( "Invalid blend factor" );
        EXPECT_EQ( Mireo_Fog::GetBlendFactor(), fKept );
    }
    Mireo_Fog::SetColour( 0, 2, 0 );
    EXPECT_REPORT( "Invalid colour value" );
    // Unlike the blend factor, the colour is reported but kept.
    EXPECT_EQ( Mireo_Fog::GetColour().m_fGreen, 2.0f );
}
