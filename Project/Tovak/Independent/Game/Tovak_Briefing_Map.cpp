/*
 * Draws a movable window on a mission's map picture, with players and objectives marked on it.
 * CentreOn settles which part of the picture shows, and Zoom and Pan both go through it, so the
 * window keeps within the picture. World positions become picture fractions, then window
 * fractions, then screen fractions, and RenderIcon turns these into pixels. FindTextures must have
 * been called before anything is drawn.
 */
#include "Game/Tovak_Briefing_Map.h"

#include "Core/Mireo_Timers.h"
#include "Entity/Player/Tovak_ClientEntity_Player.h"
#include "Game/Tovak_Mission_Goal.h"
#include "Menus/Mireo_Menu_Screen.h"
#include "Rendering/Mireo_PlatformRender.h"
#include "Rendering/Mireo_TextureManagement.h"

struct Tovak_Briefing_Map::Icon
{
    Mireo_Vector_2 m_xCorner, m_xSize; // texels
    uint32_t m_uColour;
};

namespace
{
constexpr float MAP_LEAST_ZOOM = 1.0f, MAP_GREATEST_ZOOM = 3.0f;
// Holds the longer side of the window to 1 / 1.005, about 0.995 of the picture, so that rounding
// can't make the lower bound of the clamps in CentreOn pass the upper one.
constexpr float MAP_EDGE_TOLERANCE = 1.005f;
constexpr char MAP_ICONS[] = "\\HUD\\maps\\mapicons.tga";
constexpr float MAP_ICON_SHEET_SIZE = 128.0f;
constexpr float MAP_ICON_SIZE = 1.5f;                     // pixels a texel,
constexpr Mireo_Vector_2 MAP_ICON_SCREEN = { 1024, 768 }; // on such a screen
constexpr float MAP_BLINK_PERIOD = 4.0f;

constexpr uint32_t MAP_RED = 0xBF7F0000, MAP_GREEN = 0xBF003F00, MAP_GREY = 0xBF777777, MAP_BLUE = 0xFF1F1F7F,
                   MAP_BLACK = 0xFF000000;
constexpr uint32_t MAP_WHITE = 0xFFFFFFFF;

Mireo_Vector_2 Map_Scaled( Mireo_Vector_2 xVector, Mireo_Vector_2 xBy )
{
    return { xVector.x * xBy.x, xVector.y * xBy.y };
}

Mireo_Vector_2 Map_InUnitsOf( Mireo_Vector_2 xVector, Mireo_Vector_2 xUnit )
{
    return { xVector.x / xUnit.x, xVector.y / xUnit.y };
}

// Of a texel of an icon, in pixels.
Mireo_Vector_2 Map_GetTexelSize()
{
    return Map_InUnitsOf( Mireo_Menu_Screen::GetSize(), MAP_ICON_SCREEN );
}

// Flushing after each quad keeps later icons over earlier ones, which RenderPlayers counts on.
void Map_DrawAtOnce( Mireo_ScreenQuad& xQuad )
{
    Mireo_PlatformRender::DrawScreenQuad( xQuad );
    Mireo_PlatformRender::FlushScreenQuads();
}
}

Tovak_Briefing_Map::Tovak_Briefing_Map( int eMission ) : m_eMission( eMission ), m_xMap( Tovak_Mission_Map::Get( eMission ) )
{
    // This also gives the window its first size; with the zero it starts from, PictureToScreen
    // would divide by zero.
    CentreOn( m_xMap.ToWorld( { 0.5f, 0.5f } ) );
}

void Tovak_Briefing_Map::FindTextures()
{
    m_iPicture = Mireo_TextureManagement::FindOrAddTexture( m_xMap.m_szBitmap, MIREO_TEXTURE_GROUP_DEFAULT );
    m_iIcons = Mireo_TextureManagement::FindOrAddTexture( MAP_ICONS, MIREO_TEXTURE_GROUP_DEFAULT );
}

void Tovak_Briefing_Map::Zoom( float fBy )
{
    m_fZoom = std::clamp( m_fZoom + fBy, MAP_LEAST_ZOOM, MAP_GREATEST_ZOOM );
    // A smaller zoom makes a larger window, which may have to move in from an edge, so the middle
    // is worked out again.
    CentreOn( m_xCentre );
}

// The window shows as much of the world as fits its shape on the screen: a square, on a screen of 4:3.
void Tovak_Briefing_Map::CentreOn( const Mireo_Vector_3& xWorld )
{
    const Mireo_Vector_2 xSpan = m_xMap.m_xCornerB - m_xMap.m_xCornerA;
    const Mireo_Vector_2 xPixels = Map_Scaled( { PLACE.GetWidth(), PLACE.GetHeight() }, Mireo_Menu_Screen::GetSize() );
    // Both sides get the same metres to a pixel. On a screen of 1024 by 768 the place is 372 by
    // 372 pixels, so for a map of 2000 by 1000 metres at zoom 3 the window is 1/3 by 2/3 of the
    // picture, 667 metres each way.
    m_xWindowSize = Mireo_Vector_2{ 1.0f, std::abs( xSpan.x / xSpan.y ) * xPixels.y / xPixels.x } / m_fZoom;
    m_xWindowSize = m_xWindowSize / std::max( std::max( m_xWindowSize.x, m_xWindowSize.y ) * MAP_EDGE_TOLERANCE, 1.0f );

    const Mireo_Vector_2 xWanted = m_xMap.ToPicture( xWorld ), xHalf = m_xWindowSize / 2.0f;
    m_xWindowMiddle = { std::clamp( xWanted.x, xHalf.x, 1.0f - xHalf.x ), std::clamp( xWanted.y, xHalf.y, 1.0f - xHalf.y ) };
    // The clamped middle is kept, not the wanted one, so panning against an edge builds up nothing
    // that must be panned back.
    m_xCentre = m_xMap.ToWorld( m_xWindowMiddle );
}

void Tovak_Briefing_Map::RenderPicture() const
{
    Mireo_Menu_Screen::DrawRectangle( PLACE, MAP_WHITE, m_iPicture,
                                      Mireo_Menu_Screen::Box( m_xWindowMiddle - m_xWindowSize / 2.0f, m_xWindowSize ) );
    Mireo_PlatformRender::FlushScreenQuads();
}

void Tovak_Briefing_Map::RenderPlayers( uint32_t uSubjectGuid )
{
    for ( const bool bSubjectsTurn : { false, true } )
    {
        bool bFirst = true;
        Tovak_ClientEntity_Player::s_xPlayerList.ForEach( [&]( const Tovak_ClientEntity_Player& xPlayer ) {
            // The flag is used up before the test below, so the first player in the list is red
            // whichever pass draws him, and whether or not he is the subject.
            const Icon xArrow = { { 0, 0 }, { 46, 46 }, std::exchange( bFirst, false ) ? MAP_RED : MAP_BLUE };
            // The angle is 0 for a player who faces +z, which Pan takes as north.
            const Mireo_Vector_3 xAhead = xPlayer.GetOrientation().GetColumn( 2 );
            if ( ( xPlayer.GetGuid() == uSubjectGuid ) == bSubjectsTurn )
                RenderIcon( xArrow, ToScreen( xPlayer.GetPosition() ), std::atan2( xAhead.x, xAhead.z ), GetIconScale() );
        } );
    }
}

void Tovak_Briefing_Map::RenderObjective( const Tovak_Mission_Goal& xGoal, bool bFocused )
{
    // An unfinished goal shows only if it is a single objective; a completed one shows in any
    // case.
    if ( !xGoal.m_bCompleted && !xGoal.IsSingleObjective() )
        return;

    const bool bPrimary = xGoal.m_eKind == TOVAK_GOAL_OBJECTIVE;
    const uint32_t uColour = !xGoal.IsOpen() ? MAP_GREY : bPrimary ? MAP_RED : MAP_GREEN;
    const Icon xRing = { { xGoal.m_bCompleted ? 46.0f : 87.0f, 0 }, { 41, 43 }, uColour },
               xDot = { { 115, 44 }, { 14, 14 }, uColour };
    RenderIcon( bFocused ? xRing : xDot, ToScreen( xGoal.GetGoalPosition() ), 0.0f, GetIconScale() );
    if ( bFocused && bPrimary && xGoal.IsOpen() )
        RenderPointerTo( xGoal.GetGoalPosition() );
}

// While the point is outside the circle that fits the window.
void Tovak_Briefing_Map::RenderPointerTo( const Mireo_Vector_3& xWorld )
{
    constexpr float WINDOW_RADIUS = 0.5f, POINTER_RADIUS = 0.4f;
    const Mireo_Vector_2 xWay = m_xMap.ToPicture( xWorld ) - m_xWindowMiddle;
    // Measured in windows, the circle that fits has a radius of 0.5. With a window 0.5 wide, a
    // goal 0.3 to the right is 0.6 away, so its pointer is drawn 0.4 from the middle, nine tenths
    // of the way across. It shows in the first half of each blink period.
    if ( Map_InUnitsOf( xWay, m_xWindowSize ).Magnitude() <= WINDOW_RADIUS || m_fBlinkPhase >= MAP_BLINK_PERIOD / 2 )
        return;
    RenderIcon( { { 97, 59 }, { 30, 30 }, MAP_RED },
                PictureToScreen( m_xWindowMiddle + Map_Scaled( xWay.Normalised(), m_xWindowSize ) * POINTER_RADIUS ),
                std::atan2( xWay.x, -xWay.y ), 1.0f );
}

// Three of each take turns, as if they were made by hand.
void Tovak_Briefing_Map::RenderCrossOff( int iLine, float fLineY, bool bTicked ) const
{
    const float fHand = static_cast<float>( iLine % 3 );
    const Icon xStroke = { { 0, 63 + 9 * fHand }, { 105, 7 }, MAP_BLACK }, xTick = { { 27 * fHand, 94 }, { 26, 34 }, MAP_BLACK };
    const Mireo_Vector_2 xScreen = Mireo_Menu_Screen::GetSize();

    Mireo_ScreenQuad xQuad = MakeQuad( xStroke );
    const Mireo_Vector_2 xStrokeSize = Map_Scaled( xStroke.m_xSize, Map_GetTexelSize() ) * 2.0f;
    xQuad.SetRectangle( xScreen.x * 0.67f, xScreen.y * ( fLineY + 0.01f ), xStrokeSize.x, xStrokeSize.y );
    Map_DrawAtOnce( xQuad );
    if ( !bTicked )
        return;

    xQuad = MakeQuad( xTick );
    const Mireo_Vector_2 xTickSize = Map_Scaled( xTick.m_xSize, Map_GetTexelSize() );
    xQuad.SetRotatedRectangle( xScreen.x * 0.665f, xScreen.y * ( fLineY + 0.025f ), xTickSize.x, xTickSize.y, 0.0f );
    Map_DrawAtOnce( xQuad );
}

Mireo_Vector_2 Tovak_Briefing_Map::ToScreen( const Mireo_Vector_3& xWorld ) const
{
    return PictureToScreen( m_xMap.ToPicture( xWorld ) );
}

Mireo_Vector_2 Tovak_Briefing_Map::PictureToScreen( Mireo_Vector_2 xOnPicture ) const
{
    // The window's middle gives 0.5, the middle of PLACE. Nothing is clamped, so a point outside
    // the window lands outside PLACE.
    const Mireo_Vector_2 xInWindow = Map_InUnitsOf( xOnPicture - m_xWindowMiddle, m_xWindowSize ) + Mireo_Vector_2{ 0.5f, 0.5f };
    return { PLACE.m_fLeft + xInWindow.x * PLACE.GetWidth(), PLACE.m_fTop + xInWindow.y * PLACE.GetHeight() };
}

float Tovak_Briefing_Map::GetIconScale() const
{
    // The longer side decides: about 1 when it spans the whole picture, and 3 at most.
    return std::min( 1.0f / std::max( m_xWindowSize.x, m_xWindowSize.y ), MAP_GREATEST_ZOOM );
}

Mireo_ScreenQuad Tovak_Briefing_Map::MakeQuad( const Icon& xIcon ) const
{
    const Mireo_Vector_2 xCorner = xIcon.m_xCorner / MAP_ICON_SHEET_SIZE, xSize = xIcon.m_xSize / MAP_ICON_SHEET_SIZE;
    Mireo_ScreenQuad xQuad;
    xQuad.m_iTextureID = m_iIcons;
    xQuad.SetTextureCoordinates( xCorner.x, xCorner.y, xSize.x, xSize.y );
    xQuad.SetColour( xIcon.m_uColour );
    return xQuad;
}

void Tovak_Briefing_Map::RenderIcon( const Icon& xIcon, Mireo_Vector_2 xOnScreen, float fAngle, float fScale )
{
    const Mireo_Vector_2 xCentre = Map_Scaled( xOnScreen, Mireo_Menu_Screen::GetSize() );
    // The height's texel size serves for both sides. At 768 pixels high, an arrow of 46 texels is
    // 69 pixels across at scale 1.
    const Mireo_Vector_2 xSize = xIcon.m_xSize * ( Map_GetTexelSize().y * MAP_ICON_SIZE * fScale ); // round on any screen
    Mireo_ScreenQuad xQuad = MakeQuad( xIcon );
    xQuad.SetRotatedRectangle( xCentre.x, xCentre.y, xSize.x, xSize.y, fAngle );
    Map_DrawAtOnce( xQuad );
    // With five icons a frame the phase moves by five frame times, so the period of 4 passes in
    // 0.8 seconds. The strokes of RenderCrossOff don't count.
    m_fBlinkPhase = std::fmod( m_fBlinkPhase + Mireo_Timers::GetFrameTime(), MAP_BLINK_PERIOD );
}
