/*
 * Holds the light and sky settings of two levels as constant records and hands each to
 * Content_WriteSky, which writes the sky from it. Other code can read the same records through the
 * header, so a change here reaches more than the sky.
 */
#include "Levels/Content_Airs.h"

#include "Levels/Content_Sky.h"

// Set up at compile time, so other static objects can read it at any moment of the start. The
// extern in the header is needed, as a const would otherwise be visible in this file alone.
// Members not named here, such as m_fPeaks and m_xSnow, keep their defaults.
constinit const Content_Air g_xContentRainyNight = {
    .m_szSkyFolder = "night",
    .m_xTowardsSun = { 0.4924f, -0.7660f, -0.4132f }, // behind the clouds, 50 degrees up
    .m_xSunlight = { 0.12f, 0.165f, 0.24f },
    .m_xSkylight = { 0.08f, 0.11f, 0.165f },
    .m_xGroundGlow = { 0.014f, 0.018f, 0.026f },
    .m_xLeastLight = { 0.022f, 0.03f, 0.046f },
    .m_xSunColour = Content_Rgb( 0x6E86AC ),
    .m_fSunIntensity = 0.6f,
    .m_xAmbient = { 0.16f, 0.19f, 0.26f },
    .m_xMist = Content_Rgb( 0x141C26 ),
    .m_xZenith = Content_Rgb( 0x080C14 ),
    .m_xMidSky = Content_Rgb( 0x0E1620 ),
    .m_xWarmHorizon = Content_Rgb( 0x202C3A ),
    .m_xCoolHorizon = Content_Rgb( 0x182230 ),
    .m_xSunDisc = Content_Rgb( 0x2A3848 ),
    .m_xHillShade = Content_Rgb( 0x0A1018 ),
    .m_xCloudTint = { 0.1f, 0.135f, 0.19f, 1 },
    .m_fGlare = 0.3f,
    .m_fCover = 1,
};

// Dark for a noon on snow: the glow that lies over the picture adds light, and most where there is much.
constinit const Content_Air g_xContentSnowyNoon = {
    .m_szSkyFolder = "pass",
    .m_xTowardsSun = { 0.3420f, -0.6428f, -0.6855f }, // south by east, 40 degrees up
    .m_xSunlight = { 0.85f, 0.8f, 0.7f },
    .m_xSkylight = { 0.255f, 0.34f, 0.46f },
    .m_xGroundGlow = { 0.17f, 0.185f, 0.21f },
    .m_xLeastLight = { 0.085f, 0.1f, 0.13f },
    .m_xSunColour = Content_Rgb( 0xFFF4E0 ),
    .m_fSunIntensity = 0.89f,
    .m_xAmbient = { 0.34f, 0.375f, 0.425f },
    .m_xMist = Content_Rgb( 0xA7ADB4 ),
    .m_xZenith = Content_Rgb( 0x355C85 ),
    .m_xMidSky = Content_Rgb( 0x7290AC ),
    .m_xWarmHorizon = Content_Rgb( 0xC2C4C2 ),
    .m_xCoolHorizon = Content_Rgb( 0xB2BBC2 ),
    .m_xSunDisc = Content_Rgb( 0xFFFCF0 ),
    .m_xHillShade = Content_Rgb( 0x425363 ),
    .m_xCloudTint = { 0.8f, 0.87f, 1.02f, 1 },
    .m_fGlare = 0.6f,
    .m_fPeaks = 1.6f,
    .m_xSnow = Content_Rgb( 0xC2C7CC, 0.9f ),
};

void Content_WriteNightSky( Content_Output& xOutput )
{
    Content_WriteSky( xOutput, g_xContentRainyNight );
}

// The sun's direction has length one in both records. To change its height, change all three
// parts: at 40 degrees the middle one is 0.6428 in size, and the other two together make 0.7660.
void Content_WriteNoonSky( Content_Output& xOutput )
{
    Content_WriteSky( xOutput, g_xContentSnowyNoon );
}
