/*
 * Finds the picture that belongs to a mission and converts between world places and places on that
 * picture. Get searches a fixed table by either of a row's two mission numbers and falls back to a
 * common map, so callers needn't check for a missing one. ToPicture and ToWorld then work from the
 * two corners of the map found, and undo each other except for the height.
 */
#include "Game/Tovak_Mission_Map.h"

namespace
{
// clang-format off
constexpr struct
{
    // A twin of -1 means that the row has none. In the other rows the twin is the mission's number
    // plus 37, as with 2 and 39, but the search relies on the table alone.
    int m_eMission, m_eTwin; // the twin is the same place for network games
    // The corners must differ in both x and z, since ToPicture divides by the differences. Rows
    // may share corners and still have pictures of their own, as 10 and 12 do.
    Tovak_Mission_Map m_xMap;
} s_axMissionMaps[] =
{   //  ids     picture                       top left                        bottom right
    {  2, 39, { "\\Hud\\Maps\\map01a.bmp", {  -165.62886f,    54.06774f }, {   246.25772f,  -319.05646f } } },
    {  3, 40, { "\\Hud\\Maps\\map02a.bmp", {   -93.19334f,   26.237473f }, {   179.58333f,  -260.44775f } } },
    {  4, 41, { "\\Hud\\Maps\\map02b.bmp", {  -190.06035f,   146.23184f }, {   184.96666f,   -128.1095f } } },
    {  5, 42, { "\\Hud\\Maps\\map02c.bmp", {      -107.2f,       132.1f }, {        98.5f,      -124.6f } } },
    {  6, 43, { "\\Hud\\Maps\\map02d.bmp", {  -298.98962f,   284.24075f }, {   240.71266f,   -286.0605f } } },
    {  7, 44, { "\\Hud\\Maps\\map02e.bmp", {   -151.9804f,   284.05377f }, {   183.67647f,  -154.15283f } } },
    {  8, 45, { "\\Hud\\Maps\\map03a.bmp", {  -322.40454f,   59.555065f }, {    32.97273f,  -173.99669f } } },
    {  9, 46, { "\\Hud\\Maps\\map03b.bmp", {  -110.84024f,   117.13606f }, {   156.94809f, -106.172134f } } },
    { 10, 47, { "\\Hud\\Maps\\map03c.bmp", {  -132.72841f,    3.085752f }, {   140.56407f,   -244.5942f } } },
    { 11, 48, { "\\Hud\\Maps\\map03d.bmp", {  -161.48483f,   171.39642f }, {   161.88483f,  -114.95871f } } },
    { 12, 49, { "\\Hud\\Maps\\map03e.bmp", {  -132.72841f,    3.085752f }, {   140.56407f,   -244.5942f } } },
    { 13, 50, { "\\Hud\\Maps\\map01b.bmp", {  -255.94933f,    303.0408f }, {   64.424255f,      -20.32f } } },
    { 14, 51, { "\\Hud\\Maps\\map04a.bmp", {  -285.02774f,   217.24597f }, {   125.70462f,  -140.16034f } } },
    { 15, 52, { "\\Hud\\Maps\\map04b.bmp", {  -154.38654f,   118.79358f }, {   152.01692f,  -123.81422f } } },
    { 16, 53, { "\\Hud\\Maps\\map04c.bmp", {  -130.57765f,   119.04706f }, {   187.44135f,  -267.32443f } } },
    { 17, 54, { "\\Hud\\Maps\\map05a.bmp", {  -399.33603f,   367.77478f }, {    71.11864f,   -80.81737f } } },
    { 18, 55, { "\\Hud\\Maps\\map05b.bmp", { -125.342735f,    154.3611f }, {   165.12793f,  -163.26657f } } },
    { 19, 56, { "\\Hud\\Maps\\map05c.bmp", {  -37.228756f,    49.03341f }, {   229.23691f,  -169.71252f } } },
    { 20, 57, { "\\Hud\\Maps\\map05d.bmp", {   -71.62422f,    101.9149f }, {    110.4669f,  -175.55463f } } },
    { 21, 58, { "\\Hud\\Maps\\map05e.bmp", {  -37.228756f,    49.03341f }, {   229.23691f,  -169.71252f } } },
    { 22, 59, { "\\Hud\\Maps\\map05f.bmp", { -125.342735f,    154.3611f }, {   165.12793f,  -163.26657f } } },
    { 23, 60, { "\\Hud\\Maps\\map06a.bmp", {  -201.58414f,   130.61626f }, {   184.77711f,      -126.8f } } },
    { 24, 61, { "\\Hud\\Maps\\map06b.bmp", {    -211.178f,   168.85846f }, {     165.429f,  -238.95074f } } },
    { 25, 62, { "\\Hud\\Maps\\map06c.bmp", {  -162.60188f,    200.2862f }, {   209.25258f,  -162.97281f } } },
    { 26, 63, { "\\Hud\\Maps\\map06d.bmp", {  -212.61777f,   199.53978f }, {    213.3471f,   -271.3932f } } },
    { 27, 64, { "\\Hud\\Maps\\map06e.bmp", {  -445.13895f,    257.5372f }, {   431.09158f,  -337.10132f } } },
    { 28, 65, { "\\Hud\\Maps\\map07a.bmp", {      -286.3f,       241.4f }, {       274.1f,      -238.8f } } },
    { 29, 66, { "\\Hud\\Maps\\map07b.bmp", {      -107.5f,       104.3f }, {       120.5f,      -163.1f } } },
    { 30, 67, { "\\Hud\\Maps\\map07c.bmp", {      -286.3f,       241.4f }, {       274.1f,      -238.8f } } },
    { 31, 68, { "\\Hud\\Maps\\map08a.bmp", {  -203.48917f,   171.11726f }, {    211.1644f,  -167.36685f } } },
    { 32, 69, { "\\Hud\\Maps\\map08b.bmp", {  -182.58519f,   49.014095f }, {   250.91571f,   -313.1443f } } },
    { 33, 70, { "\\Hud\\Maps\\map08c.bmp", {      -231.8f,       114.0f }, {       225.8f,      -358.1f } } },
    { 34, 71, { "\\Hud\\Maps\\map08d.bmp", {    -234.684f,   205.11111f }, {      237.48f,  -214.57129f } } },
    { 35, -1, { "\\Hud\\Maps\\mapb01.bmp", {      -86.25f,      136.04f }, {        76.8f,      -65.75f } } },
    { 36, -1, { "\\Hud\\Maps\\mapb02.bmp", {       -88.1f,        59.0f }, {        82.1f,       -29.1f } } },
};
// clang-format on

constexpr Tovak_Mission_Map s_xOtherMissionsMap = { "\\Hud\\Maps\\map02a.bmp", { -253.0f, 178.75f }, { 254.87f, -202.6f } };
}

// The result refers to constant data that lives as long as the program, so it may be kept. Numbers
// in no row, such as 1, 38 or 72, get the common map. That one shows the same bitmap as mission 3
// but has corners of its own.
const Tovak_Mission_Map& Tovak_Mission_Map::Get( int eMission )
{
    // The row has to be taken by reference: with a copy, the map returned would be gone when the
    // loop is left.
    for ( const auto& xRow : s_axMissionMaps )
    {
        // Without the test for negative numbers, -1 would match the absent twin of mission 35 and
        // bring up that map.
        if ( eMission >= 0 && ( xRow.m_eMission == eMission || xRow.m_eTwin == eMission ) )
            return xRow.m_xMap;
    }
    return s_xOtherMissionsMap;
}

Mireo_Vector_2 Tovak_Mission_Map::ToPicture( const Mireo_Vector_3& xWorld ) const
{
    // The span in z is negative, because the top of the picture has the greater z. Dividing one
    // negative difference by another makes places run downwards from 0. On mission 5's map the
    // span is 205.7 by -256.7, so x -4.35 and z 3.75 give 102.85 / 205.7 = 0.5 and -128.35 /
    // -256.7 = 0.5, the middle.
    const Mireo_Vector_2 xSpan = m_xCornerB - m_xCornerA;
    // World z becomes the picture's y, and the height is ignored. Nothing is clamped: a place
    // outside the corners gives a value below 0 or above 1.
    return { ( xWorld.x - m_xCornerA.x ) / xSpan.x, ( xWorld.z - m_xCornerA.y ) / xSpan.y };
}

Mireo_Vector_3 Tovak_Mission_Map::ToWorld( Mireo_Vector_2 xOnPicture ) const
{
    const Mireo_Vector_2 xSpan = m_xCornerB - m_xCornerA;
    // On mission 5's map 0.25, 0.25 becomes x -107.2 + 51.425 = -55.775 and z 132.1 - 64.175 =
    // 67.925.
    return { m_xCornerA.x + xOnPicture.x * xSpan.x, 0.0f, m_xCornerA.y + xOnPicture.y * xSpan.y };
}
